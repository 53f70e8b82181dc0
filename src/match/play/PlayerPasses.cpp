/*
 * Finds out whom the playing side can pass to. A search clears the old pass marks, looks for the
 * character who keeps the ball and has that character's reach measured through the executor. The
 * result goes into the live match before the receivers are searched. passCharacterSearching is up
 * from the start of the measurement until that search is done.
 */
#include "engine/World.h"
#include "engine/Executor.h"
#include "framework/WorkArea.h"
#include "match/core/PassRanges.h"
#include "match/core/Turns.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"

namespace Orvane {

void Player::PrepareTurnStart() {
  ResetPlayTimer();
  SearchPassRange(true);
  ResetTurnContinueCount();
  Playing().ball->SetGuideEffectType(Ball::GuideEffectType::Default);
}

void Player::PrepareAddTurnPassState() {
  side().passReceivedCharacter = side().selectedCharacter = NO_OBJECT;
  SearchPassRange(false);
  Playing().ball->SetGuideEffectType(Ball::GuideEffectType::Default);
}

void Player::SearchPassRange(bool nextTurnCheck) {
  MatchState& match = Match();
  for (CharacterState& character : Turns::Characters(match, Turns::PlayingTeam(match.turn))) {
    character.ballKept = false;
    character.distancePass = character.distancePassAllowance = 0;
  }
  Character* kept = SearchBallKeptCharacter(nextTurnCheck);
  // With nobody keeping the ball there is nothing to measure, so the receivers are searched at
  // once and passCharacterSearching stays as it was.
  if (kept == nullptr) return SearchCharacterInPassRange();
  kept->SetBallKept(true);
  f_param->passCharacterSearching = true;
  const CharacterNo no = kept->no();
  // The measurement works on its own copy of the match, so later changes to the live one do not
  // reach it. The reference to the player is tested before the result is delivered.
  engine::World::Current().executor().Run(
      [ahead = std::make_shared<MatchState>(match), no] { return PassRanges::Measure(*ahead, no); },
      [player = engine::Ref<Player>(this), no](const PassReach& reach) {
        if (player) player->OnPassRangeMeasured(no, reach);
      });
}

void Player::OnPassRangeMeasured(CharacterNo no, const PassReach& reach) {
  CharacterState& character = Match().character(no);
  character.distancePass = reach.distancePass;
  character.distancePassAllowance = reach.distancePassAllowance;
  character.distancePassSuccess = reach.distancePassSuccess;
  character.distanceAfterPass = reach.distanceAfterPass;
  SearchCharacterInPassRange();
  f_param->passCharacterSearching = false;
}

void Player::SearchCharacterInPassRange() { PassRanges::SearchReceivers(Match(), Turns::PlayingTeam(Match().turn)); }

}  // namespace Orvane
