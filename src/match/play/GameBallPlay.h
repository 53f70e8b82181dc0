#pragma once

#include "match/play/GameTopic.h"

#include <array>

namespace Orvane {

class CharacterMotion;

/// The ball rolls: whom it meets, who dribbles, passes and receives it, until all have come to rest.
class GameBallPlay final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  static constexpr int32_t SHOT_COUNT_ADD_DELAY_FRAME = 2, POSITION_CORRECT_LIMIT_TIME = 60;

  // A phase each, called once a tick.
  void BallMove();
  void BallPass();
  void Pass();
  void PassCut();
  void BlowoffEndWait();
  void PositionCorrect();
  void PassCourseSearch();
  void EffectEndWait();

  /// To `PHASE_BALL_MOVE`, whose first tick runs at once.
  void PrepareBallMove();
  /// Lets bodies move.
  void EnableWorld(bool enabled);

  // Dribbles
  void StartDribble(Character* dribbleCharacter, DribbleType dribbleType);
  void CancelDribble(Ball* ball, bool cameraTracking, RigidBodyType rigidBodyType);
  void CancelDribble(Character* character, bool cameraTracking, RigidBodyType rigidBodyType);
  bool IsBallStoleByDribble() const { return f_ballStoleByDribble; }

  // Who can act
  void UpdateFreeBallStatus();
  /// Who cannot act has ended its play.
  void UpdateEndPlay(Team team);
  bool IsUnableActionTeam(Team team) const;
  void SetEndPlayOfCharacter(Team team, bool ended, const Character* excludedCharacter);
  void EndPlayOverridePartnerCharacters(Character* character, const Move* specialMove);

  // Before somebody acts
  /// Nobody carries the ball any more.
  void ResetBallHook();
  void ResetFieldObject();
  /// Only the goal that the playing side attacks lets the ball in.
  void ResetBallInGoal();
  void UpdateBallEnterEnemyGoal();

  // Shots
  /// Away from the line of a shot.
  float CalcShotBlowOffAngle(const Character& character) const;
  void SetLastPowerDownDistance(float distance) { f_lastPowerDownDistance = distance; }
  void CorrectShootBallPosition(const Vector3& centerPosition, float maxDistance);
  void ResetCorrectShootBallPosition(bool returnPositionOfBall);

  /// Ticks until the flick counts as a shot of its character.
  int32_t shotCountAddDelay = 0;
  float speedWhenBallEntersGoal = 0;

 private:
  void BeginBallMove();
  void BeginBallPass();
  /// Who has come close enough to choose a special move, and of which kind. `NO_OBJECT` for nobody.
  struct Meeting {
    CharacterNo character = NO_OBJECT;
    SpecialMoveType type = SpecialMoveType::None;
  };
  Meeting FindMeeting(CharacterNo shooter);
  bool MeetForSpecialMove();
  bool MeetPass();
  bool MeetSpecialShoot();
  void HoldBallAt(CharacterNo no);
  void BlowOffByDribble();
  void BlowOffByShoot();
  void UpdateBlowOffAnimation();
  void UpdateBallSrowing();
  void UpdateDecelerationByMovement();
  bool IsDribbleUsed() const;
  /// Bodies that touch are pushed apart gently.
  void SetCharacterShiftInterpolation(Team team, bool enabled);
  void CleanupMotionDirectorOfDribble(const CharacterMotion& characterMotion, bool cameraTracking, RigidBodyType rigidBodyType);
  void EnterGoal();
  void CheerAtPenaltyArea();
  void SettleBallMove();

  std::array<bool, 2> f_penaltyAreaInBalls{};
  bool f_penaltyAreaCheerPlayed = false;
  bool f_ballMoved = false, f_ballSlowingAnimationPlayed = false, f_ballStoleByDribble = false;
  int32_t f_positionCorrectStep = 0;
  float f_lastPowerDownDistance = 0;
  bool f_correctedShootBallPosition = false;
  Vector3 f_lastCorrectShootBallPosition;
};

}  // namespace Orvane
