#pragma once

#include "backend/requests/OtherPlayers.h"
#include "player/Mail.h"
#include "player/Ranking.h"

namespace Orvane {
class MailEntity;
class RankingRecordEntity;
class TransactionEntity;
}

/// Events in which players are ranked: `Ranking::List` is what these know of them.
namespace Orvane::Network::Connector {

/// Asks which rankings are open, and gives the player a record in each. Levels of a score attack wait until they are entered.
class RankingGet final : public ServerConnector {
 public:
  enum class Type : int32_t { RankingOnly, IncludingRewards };

  explicit RankingGet(Type type) : ServerConnector("RankingGet", ApiType::RankingGet), f_type(type) {}
  static ErrorInfo::Table CustomErrorInfos();
  static void CreateRankingPlayerData(Ranking& ranking);
  /// Enters a level of a score attack. False when it is not open. The caller saves.
  static bool ParticipateRanking(int32_t rankingID);

 private:
  void OnStartConnect() override;
  void Take(const engine::Json& reply);
  void GetRewards(size_t no);

  const Type f_type;
  /// Looks at the list. A ranking may close between two of them.
  int32_t f_rounds = 0;
};

/// Where players stand in a ranking, with what they have published.
class RankingRankGet : public ServerConnector {
 public:
  struct Rank {
    /// 0 for somebody without points.
    int32_t no = 0;
    int32_t playerID = 0, score = 0;
    // Told of the player alone.
    bool rankingJoined = false, rankingExist = false;
    /// Null for somebody whom the backend no longer knows.
    std::shared_ptr<Player> player;
  };
  static ErrorInfo::Table CustomErrorInfos();

  /// The best first.
  std::vector<Rank> ranks;

 protected:
  RankingRankGet(std::string_view name, int32_t rankingID)
      : ServerConnector(name, ApiType::RankingRankGet), f_rankingID(rankingID) {}
  int32_t ServerKey() const;
  void Ask(KvSystem::TalliskCall call);

  const int32_t f_rankingID;

 private:
  void SetRank(const engine::Json& reply);
  void GetPlayers();
};
class RankingMyRankGet final : public RankingRankGet {
 public:
  explicit RankingMyRankGet(int32_t rankingID) : RankingRankGet("RankingMyRankGet", rankingID) {}

 private:
  void OnStartConnect() override;
};
class RankingTopRankGet final : public RankingRankGet {
 public:
  RankingTopRankGet(int32_t rankingID, int32_t pageNo) : RankingRankGet("RankingTopRankGet", rankingID), f_pageNo(pageNo) {}

 private:
  void OnStartConnect() override;

  const int32_t f_pageNo;
};
class RankingAroundSelfRankGet final : public RankingRankGet {
 public:
  explicit RankingAroundSelfRankGet(int32_t rankingID) : RankingRankGet("RankingAroundSelfRankGet", rankingID) {}

 private:
  void OnStartConnect() override;
};

/// Whoever looks at the ranking sees the player's name and sticker with it.
KvSystem::TalliskCall MakeRankingScoreUpdate(const RankingEntity& entity, int32_t score);

/// Before an event's screen opens: the ranking with its rewards, the player's place, and the rewards for points that have
/// been reached since the last time.
class RankingReadyUp final : public ServerConnector {
 public:
  /// `scoreAttackID`: for a score attack, whose levels may all wait for the player; else -1.
  explicit RankingReadyUp(int32_t rankingID, int32_t scoreAttackID = -1)
      : ServerConnector("RankingReadyUp", ApiType::RankingReadyUp), f_rankingID(rankingID), f_scoreAttackID(scoreAttackID) {}
  static ErrorInfo::Table CustomErrorInfos();

  std::optional<RankingRankGet::Rank> rank;
  std::vector<RankingScoreRewardInfo> scoreRewardList;
  /// All points that the player has earned there.
  int32_t totalScore = 0;

 private:
  void OnStartConnect() override;
  void GetRank();
  void TellScore(const RankingRecordEntity& record);
  void GiveScoreRewards();

  const int32_t f_rankingID, f_scoreAttackID;
};

/// Takes the reward for the player's final rank, once.
class RankingRewardSend final : public ServerConnector {
 public:
  explicit RankingRewardSend(int32_t rankingID)
      : ServerConnector("RankingRewardSend", ApiType::RankingRewardSend), f_ranking(Ranking::Find(rankingID)) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
  void Claim(RankingRankGet::Rank rank);
  void Keep(const RankingRankGet::Rank& rank, bool takenBefore);

  const std::shared_ptr<Ranking> f_ranking;
};

/// What cheering in a tournament earns, once.
class LeagueSupportRewardGet final : public ServerConnector {
 public:
  struct ExpectedResult {
    LeagueSupportRewardInfo::ReawrdType rewardType{};
    /// The place of whoever was cheered; -1 for cheering at all.
    int32_t rank = -1;
  };

  LeagueSupportRewardGet(int32_t leagueID, std::vector<ExpectedResult> expectedResultList);
  static ErrorInfo::Table CustomErrorInfos();
  static bool IsReceived(int32_t leagueID);
  /// After a failure: what this request has begun to give is not received, and does not wait.
  void TakeBack();

 private:
  void OnStartConnect() override;
  void CreateMail(const LeagueSupportRewardInfo& reward);

  const int32_t f_leagueID;
  const std::vector<ExpectedResult> f_expectedResultList;
  std::vector<AchievementClaim> f_achievementList;
  std::vector<std::shared_ptr<MailEntity>> f_mails;
  bool f_begun = false;
};

/// Fetches the rewards of a ranking ahead of its screen.
class RankingRewardCache final : public ServerConnector {
 public:
  explicit RankingRewardCache(int32_t rankingUniqueKey)
      : ServerConnector("RankingRewardCache", ApiType::RankingRewardCache), f_rankingUniqueKey(rankingUniqueKey) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;

  const int32_t f_rankingUniqueKey;
};

/// Enters a level of a score attack, or changes to another one and takes the points along. The change is written down
/// before it begins, so that `Recovery` can finish one that was cut short.
class RankingParticipation final : public ServerConnector {
 public:
  enum class Type : int32_t { Normal, Recovery };

  RankingParticipation(int32_t scoreAttackID, int32_t rankingID, Type type)
      : ServerConnector("RankingParticipation", ApiType::RankingParticipation), f_scoreAttackID(scoreAttackID),
        f_rankingID(rankingID), f_type(type) {}
  static ErrorInfo::Table CustomErrorInfos();
  /// Whether a change was cut short.
  static bool IsPending();

 private:
  void OnStartConnect() override;
  void ResetScore();
  void Move();
  void Finish(bool refused);

  const int32_t f_scoreAttackID, f_rankingID;
  const Type f_type;
};

}  // namespace Orvane::Network::Connector
