#pragma once

#include "framework/Define.h"
#include "player/AfterAcquisitionInfo.h"
#include "player/CharacterEntity.h"
#include "rules/MatchRewardsTypes.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace Orvane {

class AchievementChecker;
class StageEntity;
class TeamParam;
struct AreaInfo;
struct StageInfo;

/// One reward as the result shows it.
struct ResultReward {
  int32_t itemID = -1;
  int32_t numItems = 0;
  /// How many the members' skills have added.
  int32_t addItems = 0;
  /// `numItems` holds some that came by skills.
  bool forceBonus = false;
  /// Not in the player's hands yet: it waits in the mail.
  bool mailed = false;
};

/// What a match has earned. All of it is the player's at once, but for what the end request hands out; nothing is kept before
/// that request has saved it.
class MatchRewards {
 public:
  struct Match {
    const StageInfo& stage;
    const TeamParam& myTeam;
    int32_t enemyPower = 0;
    bool cleared = false;
    AchievementChecker& achievements;
    // For matches against other players
    int32_t myPower = 0;
    /// The player's goals.
    int32_t score = 0;
    bool draw = false;
    /// A kick-about, in which only the five on the pitch count.
    bool soccerBattle = false;
    /// What the stage gave away on the pitch.
    std::span<const FixedItem> fixedItems = {};
    /// Won by a ticket: nothing was played.
    bool skipped = false;
  };
  using Earned = MatchEarnings;
  static constexpr int32_t ACHIEVEMENT_NUM = 3;
  /// Ticks in which the most experienced member's gain is counted.
  static constexpr int32_t LEVEL_UP_TIME = 30;

  explicit MatchRewards(const Match& match);

  // In this order, once each.
  void GrantExperience();
  /// What the map knows of the stage, and which stages it opens.
  void SaveClearData();
  void GrantItems();
  /// Without a score, fans and trophies come in fixed numbers.
  void GrantUnearnedWin();

  // For the page that counts the experience up: it goes on with copies of the members.
  /// True when nothing is left to count.
  bool CountUpExperience();
  /// A member could go on if its highest level were raised.
  bool ExistLevelcapCharacter() const;

  /// Before the match, and in it.
  std::array<bool, ACHIEVEMENT_NUM> achieved{}, newAchieved{};
  std::array<std::shared_ptr<CharacterEntity>, Define::TEAM_MEMBER_NUM> characterEntities;
  std::array<int32_t, Define::TEAM_MEMBER_NUM> getExperiences{};
  std::vector<ResultReward> getItemList;
  Earned earned;
  /// The character that the stage gave, and the one that it could have given: -1 for none.
  int32_t getCharacterID = -1, missedCharacterID = -1;
  AfterAcquisitionInfo afterAcquisitionInfo;
  /// In the stadium: all fans before the match and after it, and a gift that they have sent.
  int32_t oldFanNum = 0, newFanNum = 0;
  bool presentGet = false, rareGift = false;

 private:
  using Category = StageCategory;

  /// Percent. An event favours those who belong together.
  int32_t GetAffiliationBonus() const;
  int32_t CalcExperience(int32_t slot, const CharacterEntity& member, float teamRate) const;
  void SaveFirstClear(int64_t now);
  void ReleaseStages(int64_t now);
  void ReleaseSecretStage(StageEntity& stage, int64_t now);
  void ClearTrainingGround(int64_t now);

  // The stadium
  int32_t AddStadiumExperience(int32_t gain) const;
  void SaveWinChain(int64_t now);
  void SaveTrophies();
  void AdjustNumOfFans();
  void EntryGift();
  void GetSpecialReward();
  void GetStadiumItems();

  /// Those of a victory, a draw or a defeat.
  void GetLeagueItems();

  bool DrawDrop(int32_t itemID, int32_t probability) const;
  void AddDrop(int32_t itemID, int32_t num);
  void GetGlobalDropItems();
  void GetAddedDropItems();
  void GetLoseDropItems();
  void GetStageItems();
  void AddDropItem(RewardRoute route, ResultReward reward);
  int32_t CalcSkillAdditionalPoint(const ResultReward& reward) const;
  bool CanGetCompleteReward() const;
  bool CanGetCharacter();
  bool DrawStrongEnemy();
  int32_t GetIncreaseRate(int32_t characterID, int32_t index) const;
  void AddCharacterToSaveData();
  void CountStaff() const;

  const Match f_match;
  const std::shared_ptr<StageEntity> f_stageEntity;
  /// The stage was never won before.
  const bool f_first;
  bool f_wayFound = false;
  float f_levelupAddValue = 1, f_levelupAddSums = 0;
};

}  // namespace Orvane
