#pragma once

#include "engine/Bytes.h"
#include "match/play/Player.h"

#include <deque>

namespace Orvane {

/// The opponent's hand: repeats on this device what the opponent does on its own, with the same arrows. Its records come in
/// bursts. The replay runs faster when it lags behind, and stretches the last ticks when it has few in hand.
class NetworkPlayer final : public Player {
 public:
  using Player::Player;

  void SetPullMode(PullMode pullMode) override;
  bool IsOffenceControlEnabled() const override { return true; }
  bool IsDefenseControlEnabled() const override { return true; }
  void OnAwake() override;

 protected:
  void OnOffenceControl(int32_t updateTime) override;
  void OnOffenceAction(int32_t updateTime) override;
  void OnDefenseControl(int32_t) override { f_playing = false; }
  void OnShootControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnDribbleControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnBlockControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnCatchControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnPassComboControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnShootChainControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }

 private:
  /// What has happened on the opponent's device.
  struct Record {
    int32_t type = -1;
    int64_t gameTime = 0, playTime = 0;
    int32_t characterID = -1, targetCharacterID = -1;
    int32_t angle = 0, distance = 0, headAngleOffset = 0;
    bool ballKept = false;
    int32_t decidedSpecialMoveIndex = -1;
    PullMode pullMode = PullMode::Shot;
    int32_t distancePass = 0, distancePassAllowance = 0, distancePassSuccess = 0, distanceAfterPass = 0;
    bool pullExtraTimeCanceled = false;
  };

  static bool Read(int32_t type, engine::ByteReader data, Record& record);
  void ReceiveRecords();
  bool SeekTurnStart();
  float CalcRate() const;
  void ReplayTick(float rate);
  void TakeToldPlayTime();
  bool IsDecided() const { return f_param->moved || f_param->tacticsUsed || !f_playing; }
  void Replay(const Record& record, float rate);
  static bool CanBe(const Record& record);
  void FollowTime(const Record& record, float rate);
  void Touch(const Record& record);
  void FollowShot(const Record& record, float rate);
  void FollowPass(const Record& record, bool whole);
  void OnSpecialMoveSelect(int32_t updateTime);

  /// What the opponent has done, in that order. Each of its ticks begins with its time.
  std::deque<Record> f_records;
  bool f_turnStarted = false;
  /// When the opponent has chosen its special move; -1 before.
  int32_t f_decisionTime = -1;
  /// How much of the present tick has been shown, in eighths, and what stood there when it began.
  float f_progress = 0;
  int64_t f_lastGameTime = 0, f_lastPlayTime = 0;
  /// What the opponent's clocks show in that tick.
  int64_t f_toldGameTime = 0, f_toldPlayTime = 0;
  int32_t f_lastAngle = 0, f_lastDistance = 0, f_lastHeadAngleOffset = 0;
};

}  // namespace Orvane
