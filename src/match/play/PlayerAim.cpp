#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Player.h"

#include <limits>

namespace Orvane {

Character* Player::SearchBallKeptCharacter(bool nextTurnCheck) const {
  const MatchState& match = Match();
  if (match.rules.IsProhibition(Define::Prohibition::Pass)) return nullptr;
  if (side().passReceivedCharacter != NO_OBJECT) return GetPassReceivedCharacter();
  const RigidBody* ball = match.BodyOf(BALL_NO);
  if (ball == nullptr) return nullptr;
  CharacterNo closest = NO_OBJECT;
  float distance = std::numeric_limits<float>::max();
  for (int32_t i = 0; i < side().characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(f_param->team, i);
    const CharacterState& character = match.character(no);
    if (!Reaches::IsInRangeOfBallKeep(match, no)) continue;
    if (character.fieldPosition == Define::FieldPosition::GK) {
      const bool unable = nextTurnCheck ? Rules::IsUnableActionStateNextTurn(character) : Rules::IsUnableActionState(character);
      if (!unable && Areas::IsInPenaltyArea(match.pitch, ball->position, FieldPenaltyArea::All)) return ToCharacter(no);
    } else if (!Rules::IsUnableActionState(character) && Reaches::GetDistance(match, no, ball->position) < distance) {
      distance = Reaches::GetDistance(match, no, ball->position);
      closest = no;
    }
  }
  return ToCharacter(closest);
}

void Player::CancelControl(const Cancel&) {
  if (!f_playing) return;
  ResetControlFlags();
  side().selectedCharacter = NO_OBJECT;
}

void Player::EndTurn() {
  f_playing = false;
  StopPlayTimer();
  side().passReceivedCharacter = NO_OBJECT;
  f_param->lastPassSelectedCharacter = nullptr;
  f_param->firstPassEnabled = false;
}

void Player::ResetControlFlags() {
  Param& param = *f_param;
  param.touching = param.arrowTailPositionHolding = param.arrowTailTouched = param.arrowPulling = param.moved = false;
  param.moveCanceled = param.ballKept = param.arrowPassPulling = param.GKThrowingStart = param.GKThrowingMoved = false;
  side().passModeEnabled = false;
}

void Player::ShowRangeOfKeeperThrow(Character* character) {
  SelectCharacter(character);
  Match().character(ToNo(character)).ballKept = true;
}
void Player::HideRangeOfKeeperThrow() {
  if (side().selectedCharacter != NO_OBJECT) Match().character(side().selectedCharacter).ballKept = false;
}

}  // namespace Orvane
