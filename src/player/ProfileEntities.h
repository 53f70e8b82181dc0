#pragma once

#include "engine/EnumArray.h"
#include "player/Entity.h"

#include <cstdint>

namespace Orvane {

struct StickerInfo;

// Who the player is, and when the player was here. Dates are Unix seconds, 0 is never.

class LoginEntity final : public TrackedEntity<LoginEntity> {
 public:
  TRACKED_FIELDS(total, duration, maxDurations, comebackLoginBonusIDs, firstLoginBonusGotDate, createDate, lastUpdateDate)

  bool IsCamebackLoginBonusID(int32_t loginBonusID) const;
  /// Ten can be open at once.
  void AddCamebackLoginBonusID(int32_t loginBonusID);
  void RemoveCamebackLoginBonusID(int32_t loginBonusID);

  /// Days with a login: in all, in a row, and in the longest row.
  TrackedInt total{this, DAYS}, duration{this, DAYS}, maxDurations{this, DAYS};
  /// Bonuses for having come back after a month; -1 is a free place.
  TrackedIntArray<10> comebackLoginBonusIDs{this, {.start = -1}};
  TrackedLong firstLoginBonusGotDate{this}, createDate{this};
  TrackedLong lastUpdateDate{this, {.savePriority = SavePriority::Low}};

 private:
  static constexpr TrackedRange<int32_t> DAYS{.min = 0, .max = 999999999};
};

class LoginBonusEntity final : public TrackedEntity<LoginBonusEntity> {
 public:
  explicit LoginBonusEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, num, numLaps, lastUpdateDate)

  TrackedInt ID;
  /// The day that was reached, from 1.
  TrackedInt num{this, {.min = 0, .max = 999999999}};
  TrackedInt numLaps{this, {.min = 0}};
  TrackedLong lastUpdateDate{this};
};

/// One day of a bonus that was received.
class LoginBonusLogEntity final : public TrackedEntity<LoginBonusLogEntity> {
 public:
  /// -1 for a new one.
  explicit LoginBonusLogEntity(int64_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, loginBonusID, createDate)

  TrackedLong ID;
  TrackedInt loginBonusID{this};
  TrackedLong createDate{this};
};

/// What the start of the game has done for the account already.
class TitleEntity final : public TrackedEntity<TitleEntity> {
 public:
  enum class FlagTypeOld : int32_t { PlayerData, PushNotification, Num };
  enum class FlagType : int32_t { PreregisterRewardDistributed = 2, PushNotificationInitialized, Apology_1_0_6 };

  TRACKED_FIELDS(initializes, flags)

  void EnableFlag(FlagType flagType) { flags.Set(+flagType, true); }
  void DisableFlag(FlagType flagType) { flags.Set(+flagType, false); }
  bool IsFlagEnabled(FlagType flagType) const { return flags.IsSet(+flagType); }

  /// One for each `FlagTypeOld`.
  TrackedBoolArray<+FlagTypeOld::Num> initializes{this};
  TrackedFlags<3> flags{this};
};

/// The linked account of the publisher.
class Q7iDEntity final : public TrackedEntity<Q7iDEntity> {
 public:
  TRACKED_FIELDS(statusName)

  TrackedString statusName{this};
};

/// One for each status whose reward was granted.
class Q7iDRewardEntity final : public MarkEntity {
 public:
  using MarkEntity::MarkEntity;
};

/// A tutorial that the player has finished.
class TutorialEntity final : public TrackedEntity<TutorialEntity> {
 public:
  TutorialEntity(int32_t ID, SavePriority savePriority) : ID(this, {.start = ID, .savePriority = savePriority}) {}
  TRACKED_FIELDS(ID)

  TrackedInt ID;
};

class ProfileEntity final : public TrackedEntity<ProfileEntity> {
 public:
  static constexpr int32_t NAME_LENGTH_MAX = 8;

  TRACKED_FIELDS(name, selectedStickerID, nameInisialized)

  TrackedString name{this, {.max = NAME_LENGTH_MAX}};
  /// -1 for none.
  TrackedInt selectedStickerID{this, {.start = -1}};
  /// The player has chosen the name.
  TrackedBool nameInisialized{this};
};

class StickerEntity final : public TrackedEntity<StickerEntity> {
 public:
  explicit StickerEntity(int32_t ID) { SetID(ID); }
  TRACKED_FIELDS(f_ID, brandNew)

  int32_t ID() const { return f_ID; }
  void SetID(int32_t ID);
  const StickerInfo* info() const { return f_info; }

  TrackedBool brandNew{this, true};

 private:
  TrackedInt f_ID{this};
  const StickerInfo* f_info = nullptr;
};

/// How many sessions of each kind the player has begun: the log numbers them.
class LogEntity final : public TrackedEntity<LogEntity> {
 public:
  enum class SessionType : int32_t {
    Gacha, Trekkal, PuckUp, Stadium, Ranking, RankingBoss, FriendBattle, TrainingGround, StrongEnemy, ScoreAttackBoss,
    RankingMini, Num
  };

  TRACKED_FIELDS(sessionIDCounts)

  TrackedLongArray<+SessionType::Num> sessionIDCounts{this, {.min = 0}};
};

class StampEntity final : public MarkEntity {
 public:
  using MarkEntity::MarkEntity;
};

}  // namespace Orvane
