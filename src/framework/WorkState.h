#pragma once

#include "engine/Ref.h"
#include "framework/DefineTypes.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Orvane {

namespace Network {
class Player;
}
class AchievementChecker;
class Announcer;
class ArrowFinger;
class ArrowPass;
class ArrowShot;
class ArrowThrow;
class AutoModeEffect;
class Badge;
class Ball;
class BannedWord;
class BoostTimer;
class ButtonGuide;
class Cache;
class Character;
class CharacterBook;
class CharacterChange;
class CharacterFigure;
class CharacterProfile;
class CharacterRankup;
class CharacterStrengthening;
class CountDownEffect;
class DailyStageSelect;
class Diorama;
class Effect;
class EnemySpecialMenu;
class Field;
class FieldShadow;
class FigureView;
class FlyerDownloader;
class FormationEdit;
class Friend;
class FriendBattleGuest;
class FriendBattleRequestNotify;
class Gacha;
class Game;
class GameCamera;
class GameFooter;
class GameGrid;
class GamePowerMenu;
class GameResult;
class Gimmick;
class Header;
class Home;
class HomeCharacterPlayer;
class HomeFooter;
class HomeFormationEdit;
class MangaDownloader;
class Map;
class MaterialRuleEffect;
class MiniConvention;
class MissionChecker;
class MotionDirector;
class NetworkManager;
class NewsBanner;
class OtherMenu;
class Place;
class PlayTimerGauge;
class PlayerTeamCard;
class RankingBattle;
class RealMoneyShop;
class RecordManager;
class RivalcrestBase;
class ScoreAttack;
class ScoreBoard;
class Shop;
class SkillEffectPopup;
class SpecialMoveMenu;
class SpecialRewardChecker;
class StadiumBattle;
class StampMenu;
class StoryPlayer;
class TeamEdit;
class TeamMenu;
class Title;
class TrainingGround;
class TutorialPlayer;
enum class GameTeam : int32_t;
struct HomeCharacterInfo;
struct HomeCharacterVoiceInfo;
struct ProvisionalContractInfo;
struct RankingInfo;
struct ScoreAttackInfo;

/// Long-lived services and the screens that are open.
struct WorkScreens {
  engine::Ref<NetworkManager> network;
  std::shared_ptr<RecordManager> recordManager;
  std::shared_ptr<BannedWord> bannedWord;
  engine::Ref<MangaDownloader> mangaDownloader;
  engine::Ref<FlyerDownloader> flyerDownloader;
  std::shared_ptr<MissionChecker> missionChecker;
  engine::Ref<Badge> badge;
  engine::Ref<Cache> cache;

  engine::Ref<Title> title;
  engine::Ref<Home> home;
  engine::Ref<Header> header;
  engine::Ref<HomeFooter> homeFooter;
  engine::Ref<RealMoneyShop> realMoneyShop;
  engine::Ref<NewsBanner> newsBanner;
  engine::Ref<PlayerTeamCard> playerTeamCard;

  engine::Ref<HomeFormationEdit> homeFormationEdit;
  engine::Ref<TeamEdit> teamEdit;
  engine::Ref<CharacterStrengthening> characterStrengthening;
  engine::Ref<CharacterRankup> characterRankup;
  engine::Ref<CharacterProfile> characterProfile;
  engine::Ref<FormationEdit> formationEdit;
  engine::Ref<CharacterBook> characterBook;

  engine::Ref<Map> map;
  engine::Ref<TrainingGround> trainingGround;
  engine::Ref<Diorama> diorama;
  engine::Ref<TeamMenu> teamMenu;
  engine::Ref<Friend> friend_;
  engine::Ref<StadiumBattle> stadiumBattle;
  engine::Ref<RankingBattle> rankingBattle;
  engine::Ref<ScoreAttack> scoreAttack;
  engine::Ref<RivalcrestBase> rivalcrest;
  engine::Ref<MiniConvention> miniConvention;
  engine::Ref<DailyStageSelect> dailyStageSelect;
  engine::Ref<Gacha> gacha;

  engine::Ref<OtherMenu> otherMenu;
  engine::Ref<Shop> homeShop, interruptShop;
  engine::Ref<FigureView> figureView;
  engine::Ref<FriendBattleRequestNotify> friendBattleRequestNotify;
  engine::Ref<FriendBattleGuest> friendBattleGuest;
  engine::Ref<StoryPlayer> storyPlayer;
  engine::Ref<TutorialPlayer> tutorialPlayer;
  engine::Ref<HomeCharacterPlayer> homeCharacterPlayer;
};

/// The match that runs, and its switches.
struct WorkMatch {
  /// The player's side.
  GameTeam myTeam{};
  /// The opponent of a match against another player's team; null in others.
  std::shared_ptr<Network::Player> player;
  engine::Ref<Game> game;
  /// Ours on the left, theirs on the right.
  std::array<std::vector<engine::Ref<Character>>, 2> characters;
  std::vector<engine::Ref<CharacterFigure>> characterFigures;
  engine::Ref<Ball> ball, ballAlpha;
  engine::Ref<Field> field;
  engine::Ref<Place> place;
  engine::Ref<FieldShadow> fieldShadow;
  engine::Ref<Gimmick> gimmick;
  engine::Ref<GameGrid> gameGrid;
  engine::Ref<GameCamera> gameCamera;
  engine::Ref<MotionDirector> motionDirector;
  engine::Ref<Announcer> announcer;
  engine::Ref<GameResult> result;
  std::shared_ptr<AchievementChecker> achievementChecker;
  std::shared_ptr<SpecialRewardChecker> specialRewardChecker;

  // What the player aims with and sees around the pitch.
  engine::Ref<ArrowShot> arrowShot;
  engine::Ref<ArrowThrow> arrowThrow;
  engine::Ref<ArrowPass> arrowPass;
  engine::Ref<ArrowFinger> arrowFinger;
  engine::Ref<PlayTimerGauge> playTimerGauge;
  engine::Ref<ScoreBoard> scoreBoard;
  engine::Ref<GameFooter> gameFooter;
  engine::Ref<StampMenu> stampMenu;
  engine::Ref<GamePowerMenu> gamePowerMenu;
  engine::Ref<SkillEffectPopup> skillEffectPopup;
  engine::Ref<CharacterChange> characterChange;
  engine::Ref<EnemySpecialMenu> enemySpecialMenu;
  engine::Ref<SpecialMoveMenu> specialMoveMenu;
  engine::Ref<ButtonGuide> buttonGuide;
  engine::Ref<CountDownEffect> countDownEffect;
  engine::Ref<AutoModeEffect> autoModeEffect;
  engine::Ref<MaterialRuleEffect> materialRuleEffect;
  engine::Ref<BoostTimer> boostTimer;

  Define::Direction cameraDirection = Define::Direction::BottomToTop, cameraFirstDirection = Define::Direction::BottomToTop;

  /// The computer plays the other side.
  bool enemyCOMEnabled = true;
  bool comFixEnabled = false;
  bool networkPlayed = false;
  /// Stopped by scripts.
  bool playTimerStopped = false, gameTimerStopped = false;
  bool friendGameTimeExtend = false;
  /// Shots may knock characters over.
  bool characterBlowoffEnabled = true;
  bool enabledPedestalChangeInGame = false, enabledMedalColorRarity = false;
  bool enabledCharacterInfoView = false, enabledCharacterBalloon = false;
  /// Only in the other half.
  bool specialMoveShootEnableOnlyEnemyCoat = false;
  bool guardItemEveryTurnEntry = true;
  /// Resumed from a snapshot.
  bool gameRestarted = false;

  // Before and after the last change of players: five on the pitch and one on the bench. None without a change.
  std::optional<std::array<int32_t, 6>> oldMyCharacterIDs, changedMyCharacterIDs, oldEnemyCharacterIDs, changedEnemyCharacterIDs;
  /// -1: as it was.
  int32_t changedFormationID = -1, changedEnemyFormationID = -1, changedCaptainID = -1;

  bool autoModeEnabled = false;
  /// 0 normal, 1 double, 2 triple.
  int32_t gameSpeed = 0;
  bool passModeCircleEnabled = false;
  /// Turns of a network battle are limited in time.
  bool networkBattleAllottedTimeEnabled = true;
  bool gameFastModeEnabled = false;
  /// The next opponent is weaker than it was.
  bool gameWeakened = false;
  int32_t loseRetryCount = 0, loseRetryStageID = 0;
};

/// What the player has chosen, and where screens return to.
struct WorkChoices {
  RankingInfo* rankingInfo = nullptr;
  bool rankingScoreAscendingOrder = true;
  std::vector<int32_t> rankingBattleBoostItemIDLists;
  ScoreAttackInfo* scoreAttackInfo = nullptr;
  int32_t scoreAttackLevel = 0;
  int32_t selectedStadiumIndex = 0;
  int32_t selectedTrekkalStageID = 0, selectedTrainingGroundStageID = 0;
  /// Its condition has just been met.
  int32_t unlockConditionSatisfiedStageID = 0;
  int32_t selectedEventID = -1;
  /// By the last match, for the first time.
  bool stageFirstCleared = false, areaFirstCleared = false;
  int32_t interruptedStageID = -1, interruptedAreaID = -1;
  /// The event that home opens with a mode.
  int32_t homeSelectRankingID = -1, homeSelectScoreAttackID = -1, homeSelectMiniConventionID = -1, homeSelectLeagueID = -1;
  int32_t rankingSelectbattle = -1;
  /// Before the last match.
  int32_t oldRankingPoint = -1, oldTrophyNumber = -1, oldTrophyHighScore = -1, oldTrophyRank = -1;
  int32_t areaIDInMap = -1, areaIDInTrainingGround = -1, changeAreaID = 0;
  int32_t gachaID = -1;
  int32_t powerUpBoardInfoIndex = 0, belongingsPageNo = 0;
  /// By shop.
  std::map<int32_t, int32_t> shopPageNo;
  int32_t trekkalBGMNo = -1, lastHomePlayedBGM = -1;
  int32_t dioramaBootCount = 0;
  bool profileFromTeamCard = false;
  int32_t stadiumBattleAutoPlayCount = 0, rankingBattleAutoPlayCount = 0;
  int64_t rankingGameStartTime = 0;
  int32_t rankingGameBoostItemRate = 0;
  bool equipmentStrengthenEnabled = false, supporterStrengthenEnabled = false;

  ProvisionalContractInfo* provisionalContractInfo = nullptr;
  int32_t provisionalContractEffectType = -1;
  HomeCharacterInfo* homeCharacterInfo = nullptr;
  HomeCharacterVoiceInfo* homeCharacterVoiceInfo = nullptr;
  std::string q7iDStatusName, q7iDLastModifiedTime;
  int32_t q7iDStatusPoint = 0;
};

/// Which features are open, and what has happened since the start.
struct WorkFlags {
  bool equipmentReleased = true, itemExchangeReleased = true, recycleReleased = true, realMoneyShopReleased = true;
  bool powerupBoardReleased = false, stadiumUnlocked = false, friendInviteReleased = false, homeCharacterReleased = false;
  bool strengthenDone = false, skillReleaseDone = false, specialMoveStrengthenDone = false, limitBreakDone = false;
  bool tutorialFinished = false, beginnersGuideCleared = false;
  bool homeCharacterPlayed = false, informationViewed = false, enableCheckLoginMission = false;
  /// This version is under review by the store: rewards for linking accounts stay hidden.
  bool storeReviewed = false;
  /// The map has to tell of it.
  bool announceStadiumUnlock = false, announceDifficultyUnlock = false;
  bool notifyMarkEnabled = true, eventMarkEnabled = true;
  bool backGroundDownloadEnabled = false, tutorialGachaDownloadRequired = false, tutorialGachaRetry = false;
  bool updatedAssetFiles = false;
  bool gachaDummyEnabled = false, pushNotificationEnabled = false, realMoneyShopOnSale = false, rankingComOnly = false;

  /// Of the device, when the game clock moved on last. It moves while it is enabled: from the moment on that the backend has
  /// set it.
  int64_t lastUpdateUnixTime = 0;
  bool timeUpdateEnabled = false;
  /// Grows every tick: effects that move in step read it.
  int32_t sharedAnimationFrame = 0;
  /// Figures on their way.
  int32_t figureLoadingCounter = 0;
};

}  // namespace Orvane
