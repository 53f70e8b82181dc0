#pragma once

#include "engine/OrderedMap.h"
#include "framework/DefineTypes.h"
#include "player/CharacterEntity.h"
#include "player/TeamEntity.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace Orvane {

class AreaEntity;
class BattleEntity;
class BeginnersGuideEntity;
class BestBattleRecordEntity;
class BoostItemEntity;
class ChanceGameEntity;
class CharacterBookMissionEntity;
class CharacterRecordEntity;
class ClubEntity;
class CoachEntity;
class CountUpRecordEntity;
class DailyMissionEntity;
class DailyMissionRecordEntity;
class DioramaEntity;
class EquipmentRecordEntity;
class EventCardMissionEntity;
class EventMissionEntity;
class EventScriptEntity;
class FormationEntity;
class FriendEntity;
class FriendInvitationEntity;
class FriendInvitationMessageEntity;
class FriendPresentEntity;
class GachaEntity;
class HomeBackGroundEntity;
class HomeCharacterEntity;
class HomeCharacterStatusEntity;
class HomeCharacterVoiceEntity;
class HomeEntity;
class InformationEntity;
class InvitedFriendEntity;
class ItemEntity;
class LeagueWatchEntity;
class LimitedTimeRecordEntity;
class LogEntity;
class LoginBonusEntity;
class LoginBonusLogEntity;
class LoginEntity;
class MailEntity;
class MailTextEntity;
class ManagerEntity;
class MultiBattleBoardEntity;
class MultiBattleCharacterEntity;
class MultiBattleEntity;
class NormalMissionEntity;
class NotificationScriptEntity;
class OneTimeRecordEntity;
class PresentCodeEntity;
class ProfileEntity;
class Q7iDEntity;
class Q7iDRewardEntity;
class RankingEntity;
class RankingRecordEntity;
class ScoreAttackEntity;
class ShopEntity;
class ShopLogEntity;
class StageEntity;
class StampEntity;
class StickerEntity;
class TacticsEntity;
class TeamRecordEntity;
class TitleEntity;
class TotalBattleRecordEntity;
class TrainingGroundEntity;
class TransactionEntity;
class TrophyEntity;
class TutorialEntity;
struct ItemInfo;

/// Which of the two parts of the player's data is read: what the title needs, and the rest.
enum class SyncDataType : int32_t { Important, Common };

/// How far the player's data has been brought up to date, by part.
class ServerEntity final : public TrackedEntity<ServerEntity> {
 public:
  TRACKED_FIELDS(versions)
  TrackedIntArray<2> versions{this};
};

/// All that the server keeps of the player. Every part stands empty until the data is loaded; the single records are null
/// until then. Loading replaces them, and who holds an old one keeps it.
class ServerSaveData {
 public:
  template <class T>
  using One = std::shared_ptr<T>;
  template <class T>
  using List = std::vector<std::shared_ptr<T>>;
  template <class T>
  using Dictionary = engine::OrderedMap<int32_t, std::shared_ptr<T>>;

  static constexpr int32_t SAVE_VERSION_IMPORTANT = 2;
  static constexpr int32_t SAVE_VERSION_COMMON = 13;

  struct GachaTicket {
    int32_t ID = 0, serverUniqueID = 0, num = 0;
  };

  ServerSaveData();
  ~ServerSaveData();

  // The team and what it is made of.
  /// One for each base character.
  CharacterDictionary characterDictionary;
  Dictionary<TeamEntity> teamDictionary;
  Dictionary<FormationEntity> formationDictionary;
  Dictionary<TacticsEntity> tacticsDictionary;
  Dictionary<CoachEntity> coachDictionaey;
  Dictionary<ManagerEntity> managerDictionaey;
  List<EquipmentEntity> equipmentList;
  /// Characters look at it too.
  const std::shared_ptr<BoardDictionary> boardDictionary = std::make_shared<BoardDictionary>();
  Dictionary<ItemEntity> itemDictionary;
  /// One list for each event, -1 for items that act everywhere. An item for several events stands under each.
  engine::OrderedMap<int32_t, List<BoostItemEntity>> boostItemDictionary;
  Dictionary<StampEntity> stampDictionary;
  Dictionary<StickerEntity> stickerDictionary;

  // The player, home and friends.
  One<ProfileEntity> profile;
  One<LoginEntity> login;
  One<TitleEntity> title;
  One<LogEntity> log;
  One<ServerEntity> server;
  One<HomeEntity> home;
  One<HomeCharacterEntity> homeCharacter;
  Dictionary<HomeCharacterStatusEntity> homeCharacterStatusDictionary;
  Dictionary<HomeCharacterVoiceEntity> homeCharacterVoiceDictionary;
  Dictionary<HomeBackGroundEntity> homeBackGroundDictionary;
  Dictionary<DioramaEntity> dioramaDictionary;
  One<ClubEntity> club;
  One<FriendEntity> friend_;
  Dictionary<FriendPresentEntity> friendPresentDictionary;
  One<FriendInvitationEntity> friendInvitation;
  List<FriendInvitationMessageEntity> friendInvitationMessageList;
  Dictionary<InvitedFriendEntity> invitedFriendDictionary;
  One<Q7iDEntity> q7iD;
  Dictionary<Q7iDRewardEntity> q7iDRewardDictionary;
  List<MailEntity> mailList;
  List<MailTextEntity> mailTextList;
  Dictionary<InformationEntity> informationDictionary;
  Dictionary<PresentCodeEntity> presentCodeDictionary;
  Dictionary<LoginBonusEntity> loginBonusDictionary;
  engine::OrderedMap<int32_t, List<LoginBonusLogEntity>> loginBonusLogDictionary;
  Dictionary<TutorialEntity> tutorialDictionary;
  Dictionary<EventScriptEntity> eventScriptDictionary;
  Dictionary<NotificationScriptEntity> notificationScriptDictionary;

  // What has been played.
  One<BattleEntity> battle;
  Dictionary<AreaEntity> areaDictionary;
  engine::OrderedMap<int32_t, engine::OrderedMap<Define::DifficultyLevel, std::shared_ptr<StageEntity>>> stageDictionary;
  Dictionary<RankingEntity> rankingDictionary;
  /// One for each ladder: 0 is the stadium, others are ranking events.
  Dictionary<TrophyEntity> trophyDictionary;
  Dictionary<ScoreAttackEntity> scoreAttackDictionary;
  Dictionary<TrainingGroundEntity> trainingGroundDictionary;
  Dictionary<ChanceGameEntity> chanceGameDictionary;
  Dictionary<LeagueWatchEntity> leagueWatchDictionary;
  Dictionary<MultiBattleEntity> multiBattleDictionary;
  Dictionary<MultiBattleCharacterEntity> multiBattleCharacterDictionary;
  Dictionary<MultiBattleBoardEntity> multiBattleBoardDictionary;

  // Shops.
  Dictionary<GachaEntity> gachaDictionary;
  Dictionary<ShopEntity> shopDictionary;
  One<ShopLogEntity> shopLog;
  Dictionary<TransactionEntity> transactionDictionary;

  // Missions. Daily ones by day as yyyyMMdd.
  Dictionary<NormalMissionEntity> normalMissionDictionaey;
  Dictionary<DailyMissionEntity> dailyMissionDictionaey;
  Dictionary<EventMissionEntity> eventMissionDictionaey;
  Dictionary<EventCardMissionEntity> eventCardMissionDictionaey;
  Dictionary<CharacterBookMissionEntity> characterBookMissionDictionary;
  Dictionary<BeginnersGuideEntity> beginnerGuideDictionary;

  // Records of play.
  One<TeamRecordEntity> teamRecord;
  One<CharacterRecordEntity> characterRecord;
  One<EquipmentRecordEntity> equipmentRecord;
  Dictionary<BestBattleRecordEntity> bestBattleRecordDictionary;
  Dictionary<TotalBattleRecordEntity> totalBattleRecordDictionary;
  Dictionary<CountUpRecordEntity> countUpRecordDictionary;
  Dictionary<OneTimeRecordEntity> oneTimeRecordDictionary;
  Dictionary<DailyMissionRecordEntity> dailyMissionRecordDictionary;
  Dictionary<RankingRecordEntity> rankingRecordDictionary;
  Dictionary<LimitedTimeRecordEntity> limitedTimeRecordDictionary;

  /// The server's number for the player.
  int32_t playerID = 0;
  /// Coins that were bought, and those that the game has given away.
  int32_t chargedGameMoney = 0, freeGameMoney = 0;
  engine::OrderedMap<int32_t, GachaTicket> gachaTicketDictionary;

  /// Around a load: corrections between characters wait for its end.
  void BeginLoad() { f_loaded = false; }
  void EndLoad() { f_loaded = true; }
  bool loaded() const { return f_loaded; }

  int32_t GetSelectedTeamNo() const;
  int32_t GetSelectedHomeTeamNo() const;
  void AddCharacter(const std::shared_ptr<CharacterEntity>& character);
  void UpdatePowerUpBoardCorrection();
  bool IsPlacedCharacterOnPowerUpBoard(int32_t characterID) const;
  /// Any ID of a character finds the one that the player has.
  std::shared_ptr<CharacterEntity> GetCharacterEntity(int32_t characterID) const;
  std::shared_ptr<EquipmentEntity> GetEquipmentEntity(int64_t uniqueID) const;

  // The server has numbers of its own for items.
  void SetItemInfoList(std::span<ItemInfo* const> itemInfoList);
  /// Coins and tickets.
  void SetServerGameMoney(int32_t serverUniqueID, int32_t num);
  int32_t ConvertServerItemIDToGameItemID(int32_t serverUniqueID) const;

  /// Brings data of older versions of the game up to date, step by step.
  void UpdateServerVersion(SyncDataType syncDataType);

 private:
  void UpdateImportantVersion();
  void UpdateCommonVersion();

  engine::OrderedMap<int32_t, ItemInfo*> f_itemInfoDictionary;
  bool f_loaded = false;
};

/// What the player of this device owns.
ServerSaveData& PlayerSave();

}  // namespace Orvane
