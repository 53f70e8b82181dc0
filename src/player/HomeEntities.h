#pragma once

#include "player/Entity.h"
#include "player/StaminaRecovery.h"

#include <cstdint>

namespace Orvane {

// What stands behind the home screen. Dates are Unix seconds, 0 is never.

class HomeEntity final : public TrackedEntity<HomeEntity>, public StaminaRecovery {
 public:
  HomeEntity();
  TRACKED_FIELDS(f_stamina, point, lastStaminaRecoveryDate, informationEnabled)

  void SetStamina(int32_t stamina);
  void UpdateStaminaRecovery(int64_t unixTime) { Recover(unixTime); }

  TrackedInt point{this, {.min = 0, .max = 99999999}};
  /// The news open by themselves.
  TrackedBool informationEnabled{this};
};

/// The character that greets the player, and the voices that it has been heard with.
class HomeCharacterEntity final : public TrackedEntity<HomeCharacterEntity> {
 public:
  HomeCharacterEntity();
  TRACKED_FIELDS(characterID, nextCharacterID, firstVoicePlayDate, lastVoicePlayDate, firstHomeCharacterChangeDate,
                 lastHomeCharacterChangeDate, startVoicePlayCount, numVoicesOfTodayPurchased, todayPurchaseResetDate)

  /// -1: none yet.
  TrackedInt characterID{this, {.start = -1}};
  /// Takes over on the next day.
  TrackedInt nextCharacterID{this, {.start = -1}};
  TrackedLong firstVoicePlayDate{this}, lastVoicePlayDate{this};
  TrackedLong firstHomeCharacterChangeDate{this}, lastHomeCharacterChangeDate{this};
  /// The voice that it goes on with after a change.
  TrackedInt startVoicePlayCount{this};
  TrackedInt numVoicesOfTodayPurchased{this};
  TrackedLong todayPurchaseResetDate;
};

class HomeCharacterStatusEntity final : public TrackedEntity<HomeCharacterStatusEntity> {
 public:
  explicit HomeCharacterStatusEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, playVoiceIndex)

  TrackedInt ID;
  /// The voice that was released last.
  TrackedInt playVoiceIndex{this};
};

class HomeCharacterVoiceEntity final : public MarkEntity {
 public:
  using MarkEntity::MarkEntity;
};

class DioramaEntity final : public MarkEntity {
 public:
  using MarkEntity::MarkEntity;
};

class HomeBackGroundEntity final : public MarkEntity {
 public:
  using MarkEntity::MarkEntity;
};

/// A script that the player has seen.
class ScriptEntity : public TrackedEntity<ScriptEntity> {
 public:
  explicit ScriptEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, createDate)

  TrackedInt ID;
  TrackedLong createDate{this};
};

class NotificationScriptEntity final : public ScriptEntity {
 public:
  using ScriptEntity::ScriptEntity;
};

class EventScriptEntity final : public ScriptEntity {
 public:
  using ScriptEntity::ScriptEntity;
};

}  // namespace Orvane
