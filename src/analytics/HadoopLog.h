#pragma once

#include "engine/Json.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"
#include "partner/Future.h"
#include "player/ProfileEntities.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

namespace Network {
class PlayerDataClient;
enum class ApiType : int32_t;
}
enum class RewardRoute : int32_t;
struct MatchRecord;

/// What can be told, by the numbers of the log service. `LogEvents.cpp` has the members of each.
enum class HadoopLogType : int32_t {
  AssetDL, TutorialClear, MailSent, MailLost, ItemGet, ItemConsume, GameMoneyGet, GameMoneyConsume, GachaDraw, MissionClear,
  StageDayOfWeekStart, StageDayOfWeekEnd, StageTrekkalStart, StageTrekkalEnd, StagePickUpStart, StagePickUpEnd,
  StageStadiumMatched, StageStadiumStart, StageStadiumEnd, StageRankingMatched, StageRankingStart, StageRankingEnd,
  StageRankingBossStart, StageRankingBossEnd, StageRankingMiniStart, StageRankingMiniEnd, StageScoreAttackBossStart,
  StageScoreAttackBossEnd, ScoreAttackDifficultySelect, StageTrainingGroundStart, StageTrainingGroundEnd,
  StageStrongEnemyStart, StageStrongEnemyEnd, StageFriendBattleRequestSent, StageFriendBattleRequestStatus,
  StageFriendBattleMatched, StageFriendBattleStart, StageFriendBattleEnd, CharacterLevelUp, CharacterLevelCapRelease,
  CharacterRarityUp, CharacterLimitBreak, CharacterParameterLevelUp, SpecialMoveGet, SpecialMoveLimitBreak,
  CharacterSkillRelease, TeamMemberChange, CoachChange, ManagerChange, CaptainChange, FormationChange, TacticsChange,
  EquipmentChange, EquipmentDeckChange, ChanceGamePlay, ScreenShot, InformationAccess, FriendList, FriendRequestSent,
  FriendRequestAssept, FriendRequestRefuse, FriendRequestDelete, FriendDelete, FriendStaminaPresent, BlackListRegister,
  BlackListRemove, FanPresentExpressed, Q7iDStatusUpdated, Reserved, ShopItemPurchase, BugInvestigate, ItemRecycle,
  ProvisionalContract, Contract, ProvisionalContractMissionClear, Num
};

/// Tells the log service what players do:
///
///   HadoopLog::Add(HadoopLog::LogType::FriendDelete, {playerID});
///
/// Most records wait until the backend has accepted the change that they are about, and are dropped with a request that is
/// given up. They live in memory alone. `NetworkManager` owns the log; without one, as in matches on trial, nothing is told.
class HadoopLog final : public Task {
 public:
  using LogType = HadoopLogType;
  using SessionType = LogEntity::SessionType;
  using Json = engine::Json;

  /// Null while nobody listens.
  static HadoopLog* Current();
  /// One record, with the event's members in their order.
  static void Add(LogType logType, std::vector<Json> values);
  /// What a match tells at its start and its end, see `MatchRecord`.
  static void AddMatch(LogType logType, const MatchRecord& match);
  static void AddGameMoneyConsume(Define::MoneyType moneyType, int32_t num, int32_t numTotals, int32_t productID,
                                  int32_t numProducts, RewardRoute route);
  /// The buttons that were pressed last, once until something has been sent.
  static void AddBugInvestigate(Define::BugInvestigateType bugInvestigateType, size_t numSends);

  /// Grants of one answer from the backend, which the player's counts do not hold yet.
  class ServerGrants {
   public:
    void Add(int32_t itemID, int32_t numItems, RewardRoute route);

   private:
    int32_t& CountOf(int32_t itemID);
    std::map<int32_t, int32_t> f_counts;
  };

  /// As the service reads them: paid and free coins.
  static Json Coins(int32_t paid, int32_t free);
  template <class Range>
  static Json List(const Range& range) {
    Json list = Json::List();
    for (const auto& each : range) list.Append(static_cast<int64_t>(each));
    return list;
  }

  /// Completes a record, and fixes its text.
  void AddLoginfo(LogType logType, Json json);
  std::string GetUniqueKey();
  /// The kind's present session. Records that begin one open a new number.
  int64_t GetSessionID(LogType logType);
  /// A request has succeeded, and has saved these tables.
  void EntryConnectedApi(Network::ApiType apiType, const std::vector<Network::PlayerDataClient*>& changed);
  /// Those of changes that the backend will never hear of.
  void RemoveAllLog() { f_waiting.clear(); }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr size_t BATCH_MAX = 10;
  static constexpr int32_t INTERNAL_RETRY_COUNT = 3;
  /// Ticks of rest for a log that nobody answers, the longer the more often: from two seconds to a minute.
  static constexpr int32_t REST_MIN = 60, REST_MAX = 1800;

  struct LogInfo {
    std::string_view eventID;
    std::string json;
  };

  void Send();
  void OnSent();

  std::map<LogType, std::vector<LogInfo>> f_waiting;
  /// Ready to go, the oldest first; the first `f_numSending` are on their way.
  std::vector<LogInfo> f_sendEnabled;
  size_t f_numSending = 0;
  KvSystem::IFuture<> f_sent;
  int32_t f_retryCounter = 0, f_uniqueKeyCounter = 0;
  /// What is left of the present rest, and how long the next one will be.
  int32_t f_restTime = 0, f_nextRest = REST_MIN;
  std::vector<Define::BugInvestigateType> f_bugInvestigateEntryList;
};

}  // namespace Orvane
