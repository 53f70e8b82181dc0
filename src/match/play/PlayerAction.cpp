/*
 * Carries out what the side has decided in its offence. Shot and Pass only record the choice and
 * tell it; PlayAction then reads that record, starts tactics or plays a pass or a shot, and clears
 * away arrows, guides and timers. A shot gives the selected character a force and a torque, while
 * a pass settles where its arrow ends, with random misses for far ones. The rest answers who could
 * catch a pass and whether tactics that were asked for are on.
 */
#include "assets/SoundPlayers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "framework/XorShift.h"
#include "match/core/Ground.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"
#include "match/play/Arrow.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Ball.h"
#include "match/play/BattleRecords.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GamePlaces.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "player/strength/TeamParam.h"

namespace Orvane {

using BattleRecords::KeloManager;
using BattleRecords::Tell;
using Define::ParamType;
using engine::Vector3;

namespace {

constexpr size_t VOICE_GENERATOR = 4;
/// How far from its aim a missed pass comes down: hundredths of a ball's radius, and degrees around either side.
constexpr int32_t PASS_MISS_ERROR_DISTANCE_MIN = 500, PASS_MISS_ERROR_DISTANCE_MAX = 600, PASS_MISS_ERROR_ANGLE = 90;

}  // namespace

// Only decides: moved is what Offense waits for. Clearing the receiver does not make this a shot,
// as PlayAction chooses by the pass mode. With nobody selected moved is set all the same, but
// nothing is told and PlayAction plays no move.
void Player::Shot(Character* selectedCharacter, bool eventSent) {
  SelectCharacter(selectedCharacter);
  SetPassReceivedCharacter(nullptr);
  f_param->moved = true;
  if (!eventSent || selectedCharacter == nullptr) return;
  const ArrowShot& arrow = *Playing().arrowShot;
  Tell(f_param->team, KeloManager::DATA_TYPE_SHOT_PLAY, selectedCharacter->GetID(), arrow.GetAngleToInt(),
       arrow.GetDistanceToInt(), arrow.GetHeadAngleOffsetToInt(), f_param->ballKept, +f_param->pullMode);
}

void Player::Pass(Character* selectedCharacter, Character* passReceivedCharacter) {
  // A receiver whose play has ended, who is on the other team or who is the passer himself is
  // dropped, but the pass still counts as decided and is told with -1 as its receiver.
  if (passReceivedCharacter != nullptr &&
      (passReceivedCharacter->IsPlayEnded() || passReceivedCharacter->GetTeam() != f_param->team ||
       passReceivedCharacter == selectedCharacter)) {
    passReceivedCharacter = nullptr;
  }
  SelectCharacter(selectedCharacter);
  SetPassReceivedCharacter(passReceivedCharacter);
  if (passReceivedCharacter != nullptr) Notes().Set(MatchNotes::VariableType::PassCharacterDecided);
  f_param->moved = true;
  if (selectedCharacter == nullptr) return;
  Tell(f_param->team, KeloManager::DATA_TYPE_PASS_PLAY, selectedCharacter->GetID(), Playing().arrowPass->GetAngleToInt(),
       Playing().arrowPass->GetDistanceToInt(), passReceivedCharacter == nullptr ? -1 : passReceivedCharacter->GetID());
}

void Player::PlayAction() {
  Param& param = *f_param;
  // Only for this device's own side. The places are sent before the steps below reset or move the
  // ball and the characters.
  if (Playing().networkPlayed && param.team == WorkArea::GetMyTeam()) {
    // The half stands where the opponent is told: in an exchange its clock may lead next.
    Match().clock.started = false;
    NetworkBattle::GetInstance().SendEventFieldObjectPositionSync();
    NetworkBattle::AimFromPlace(*this);
  }
  Ball& ball = *Playing().ball;
  Playing().ballAlpha->Hide();
  HideGuideBalloon();
  HideEffectRangeOfBallKeep(nullptr);
  HideSelectedCursor();
  HideEnemyEffectRange();
  ball.Select(false);
  ball.SetPositionOffset({});
  ball.SetHitFieldObject(nullptr);
  Character* selected = GetSelectedCharacter();
  param.tacticsUsed ? Hud().Close(MatchBar::Cards) : Hud().ShowTeam();
  Hud().OnAimed(false);
  if (param.tacticsUsed) {
    StartTactics();
  } else if (param.moved && selected != nullptr) {
    // The upper bound comes first. The draw is added to GameShot01, so a 1 gives the voice after
    // it, and the shot voices must stay consecutive in the enum.
    const int32_t voice = randoms()[VOICE_GENERATOR].NextInt(2, 0);
    SOUND::VOICE().PLAY(selected->GetVoiceChannel(),
                        static_cast<Define::CharacterVoice>(+Define::CharacterVoice::GameShot01 + voice));
    Match().turn.played = selected->no();
    Playing().game->places->ResetVelocityOfFieldObject();
    ball.ResetHitInfo();
    if (IsPassModeEnabled()) {
      // After a pass IsMoved answers false; after a shot it stays true.
      param.moved = false;
      PlayActionPass(*selected);
    } else {
      PlayActionShot(*selected);
    }
    Playing().arrowShot->GetArrowShotGuide()->Hide();
  }
  StopPlayTimer();
  ClosePlayTimer();
  param.confusion = false;
  // Only now, since the pass and the shot above read angle, force and end from the arrows.
  HideArrow(true);
  HideEffectRange();
  Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
  f_playing = false;
}

void Player::StartTactics() {
  CancelControl({.effectShowed = false, .passModeReturned = false});
  EndTactics();
  Playing().ball->Select(false);
}

void Player::PlayActionShot(Character& selected) {
  const ArrowShot& arrow = *Playing().arrowShot;
  Ball& ball = *Playing().ball;
  for (CharacterState& character : Turns::Characters(Match(), f_param->team)) character.passSucceeded = false;
  Playing().game->ballPlay->ResetFieldObject();
  selected.SetRotation(0, arrow.GetAngle(), 0);
  selected.EnableHitEffect();
  RigidBody& ballBody = ball.body();
  ballBody.type = RigidBodyType::Dynamic;
  ballBody.simulated = true;
  ball.state().frictionMode = BallFrictionMode::Shot;
  selected.GetRigidBody()->AddTorque({0, 1, 0}, arrow.GetHeadAngleOffset());
  selected.GetRigidBody()->AddForce(arrow.GetForce(true), selected.state().param.flyPassSuccessRate());
  ball.SetPass(f_param->ballKept);
  ball.state().specialMoveUsables[Define::SpecialMoveType::Shoot] = IsSpecialShotOffered(selected);
  Hud().AddCameraLookTarget(selected);
}

/// The ball flies to the end of the arrow. Far passes may miss it.
void Player::PlayActionPass(Character& passer) {
  MatchState& match = Match();
  ArrowPass& arrow = *Playing().arrowPass;
  Ball& ball = *Playing().ball;
  const Character* receiver = GetPassReceivedCharacter();
  ball.state().frictionMode = BallFrictionMode::Shot;
  ball.SetPass(true);
  f_param->passFailed = false;
  const Vector3 tail = arrow.GetPositionTail();
  // Within the sure range the arrow stays as aimed and no random number is drawn.
  if (passer.IsInRangeOfPassSucceeded(tail)) return;
  // Needs a receiver: without one the pass can still be sent astray below, but passFailed stays
  // false.
  if (receiver != nullptr && !passer.IsInRangeOfPassSucceeded(*receiver)) f_param->passFailed = true;
  if (passer.IsInRangeOfPassAllowance(tail)) {
    const bool midfielder = passer.GetCharacterInfo()->fieldPosition == Define::FieldPosition::MF;
    const int32_t chance = (*match.defines)[midfielder ? ParamType::PassCatchOutRangeRate_MF : ParamType::PassCatchOutRangeRate];
    // With a chance of 30, draws from 0 to 29 succeed. Success also takes back a passFailed set
    // above.
    if (match.random.NextInt(99, 0) < chance) {
      f_param->passFailed = false;
      return;
    }
  }
  const auto error = [&](int32_t hundredths) { return static_cast<int32_t>(static_cast<float>(hundredths) * ball.GetRadius()); };
  // With a ball radius of 1.5 the bounds are 750 and 900, and a draw of 800 gives a distance of 8.
  // The miss is thus about 5 to 6 radii from the aim.
  const float distance =
      static_cast<float>(match.random.NextInt(error(PASS_MISS_ERROR_DISTANCE_MAX), error(PASS_MISS_ERROR_DISTANCE_MIN))) / 100.0f;
  float angle = receiver != nullptr ? passer.CalcAngleTo(receiver->GetPosition()) : arrow.GetAngle();
  // A coin decides the side, then up to 45 degrees are added or taken away. From an angle of 30,
  // the +90 side and a draw of 60 give 30 + 90 + 15 = 135.
  angle += match.random.NextInt(99, 0) < 50 ? -90 : 90;
  angle += static_cast<float>(match.random.NextInt(PASS_MISS_ERROR_ANGLE, 0) - PASS_MISS_ERROR_ANGLE / 2);
  arrow.PullByWorldPosition(Ground::Point(tail, angle, distance, tail.y));
}

// Who would get the ball

Character* Player::SearchPassCaughtCharacter(const Character& passedCharacter, const Vector3& ballPosition,
                                             float ballRadius) const {
  const MatchState& match = Match();
  for (int32_t i = 0; i < match.side(passedCharacter.GetTeam()).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(passedCharacter.GetTeam(), i);
    if (no == passedCharacter.no() || IsKeeper(match.character(no))) continue;
    // The first in the side's order wins, not the nearest: if those at index 2 and 5 both reach
    // the ball, the one at 2 is returned.
    if (Reaches::IsInRangeOfPassCatch(match, no, ballPosition, ballRadius)) return ToCharacter(no);
  }
  return nullptr;
}

bool Player::UseTactics() {
  Param& param = *f_param;
  // The request is cleared as it is read, so one asking brings at most one explanation.
  if (!std::exchange(param.tacticsAsked, false)) return false;
  if (param.tacticsButtonEnabled) param.tacticsUsed = true;
  else Hud().ExplainTactics(param.team, param.teamParam->teamEntity->tacticsID, param.tacticsActivationConditionResult);
  return param.tacticsUsed;
}

}  // namespace Orvane
