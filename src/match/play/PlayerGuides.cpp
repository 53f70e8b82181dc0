/*
 * Decides which hints lie over the pitch: balloons at the medals, the sign at the ball and the
 * rings that show how far moves reach. ShowEffectGuides sets those for a side that is not aiming
 * yet, while ShowGuideBalloonOfPassAndPassCombo and ShowEffectRange renew them during a pull. They
 * work from the current match state and from TP as it will stand after the shot. A medal has one
 * balloon that several methods write to, so the later call wins and their order matters. The
 * hiding methods at the end differ in whose hints they leave.
 */
#include "assets/SoundPlayers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/core/Encounters.h"
#include "match/core/Pools.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"
#include "match/hud/Balloons.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"

namespace Orvane {

using Define::Prohibition;
using Define::SpecialMoveType;
using GuideType = MedalBalloon::GuideType;
using RangeType = EffectRangeType;

namespace {

// The TP is passed in rather than read from the state, so callers can ask about the amount he will
// have after a shot.
bool CanUse(const Character& character, SpecialMoveType type, int32_t TP) {
  return Rules::GetNumUsableSpecialMove(Match(), character.no(), type, TP) > 0;
}
/// It can run with the ball from here.
bool CanDribble(const Character& character) {
  // Both are needed: a usable move, and the ball within that move's range.
  return character.CanUseSpecialMove(SpecialMoveType::Dribble) &&
         character.IsInRangeOfSpecialMove(SpecialMoveType::Dribble, Playing().ball.get());
}
/// With partners who stand ready.
bool CanUseOverride(const Character& character, SpecialMoveType type, int32_t TP) {
  const CharacterState& state = character.state();
  // The first moveNum entries are looked at, and one affordable move with partners is enough.
  // Without moves the answer is no.
  return Rules::IsSpecialMoveUsable(Match(), character.no(), type) &&
         std::any_of(state.moves.begin(), state.moves.begin() + state.moveNum, [&](const UsableMove& move) {
           return !move.overrideCharacters.IsEmpty() && Rules::IsMoveUsable(Match(), character.no(), move, type, TP);
         });
}
/// Once the shot has given back its share.
int32_t PredictTP(const Character& character, TPRecoveryType type) {
  const CharacterState& state = character.state();
  // The rate is a share of the maximum, not of what is left, and the sum is capped. With a maximum
  // of 200, a rate of 0.05 and 195 TP, the gain is 10 and the result 200, not 205.
  const float gain = Pools::GetTPRecoveryRate(Match(), state, type) * static_cast<float>(state.maxTP);
  return std::min(state.param.TP() + Mathf::RoundToInt(gain), state.maxTP);
}
bool IsRunToMate(Player::PullMode pullMode) {
  return pullMode == Player::PullMode::Dribble && Playing().arrowShot->IsMateReached();
}

MedalBalloon& BalloonOf(const Character& character) { return *character.GetMedal()->GetBalloon(); }
template <class F>
void ForBalloons(F f) {
  for (const auto& side : Playing().characters) {
    for (const Character* character : side) f(BalloonOf(*character));
  }
}
/// On the side that is turned away from the ball, or from where a pass goes; where values are shown, below them.
void SetBalloon(const Character& character, GuideType type, float z, MedalBalloon::Color color = MedalBalloon::Color::Normal) {
  // With z 2 for the ball and 5 for the character the balloon goes to the top; at equal z it goes
  // to the bottom. Where values are shown, only the turn of the view decides and z is ignored.
  const bool top = Playing().enabledCharacterBalloon ? Playing().isViewTurned() : z < character.GetPosition().z;
  BalloonOf(character).SetData(type, top ? MedalBalloon::HookPosition::Top : MedalBalloon::HookPosition::Bottom, color);
}

}  // namespace

void Player::ShowEffectGuides(bool forced) {
  for (Character* character : Playing().charactersOf(f_param->team)) {
    // After a received pass, a keeper's ring is left out even if he keeps the ball.
    if (character->IsBallKept() && !(IsKeeper(*character) && side().passReceivedCharacter != NO_OBJECT)) {
      character->ShowEffectRangeOfBallKeep();
    }
  }
  // Before the pass signs, which overwrite the balloon of whoever keeps the ball. A character who
  // could both shoot and pass therefore ends up with the pass sign.
  if (Playing().enabledCharacterBalloon) ShowGuideBalloonOfSpecialMove(forced);
  if (!Match().rules.IsProhibition(Prohibition::Pass) && side().passReceivedCharacter == NO_OBJECT)
    ShowGuideBalloonOfPass(forced);
  ShowEnemyEffectRangeSpecialMove();
}

/// As a turn that began now would show them: other ones are wanted, or they have been taken away.
void Player::RenewGuides() {
  // Closed first, as the methods below do not visit each balloon and would leave old signs
  // hanging.
  HideGuideBalloon();
  ShowEffectGuides(true);
  Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return;
  // The selected character's aim is laid over the general guides again, in the same order as when
  // it was begun.
  ShowGuideBalloonOfPassAndPassCombo(*selected);
  HideEffectRangeOfBallKeep(IsKeeper(*selected) ? nullptr : selected);
}

/// Shots and runs that are possible at once.
void Player::ShowGuideBalloonOfSpecialMove(bool forced) {
  const GameTeam playing = Turns::PlayingTeam(Match().turn);
  for (const auto& side : Playing().characters) {
    for (Character* character : side) {
      MedalBalloon& balloon = BalloonOf(*character);
      // Unless forced, an open balloon is left alone, even one with another sign.
      if (!forced && balloon.IsOpened()) continue;
      const bool shoot = character->CanUseSpecialMove(SpecialMoveType::Shoot), dribble = CanDribble(*character);
      if (!shoot && !dribble) {
        balloon.Close();
        continue;
      }
      // The side that is not playing gets its balloons in gray.
      SetBalloon(*character, GuideType::SpecialMove, Playing().ball->GetPosition().z,
                 character->GetTeam() == playing ? MedalBalloon::Color::Normal : MedalBalloon::Color::Gray);
      if (shoot) balloon.Open(SpecialMoveType::Shoot);
      if (dribble) balloon.Open(SpecialMoveType::Dribble);
    }
  }
}

/// Whoever has the ball can pass it; a keeper throws it. "Pass here" over a rival would be bad advice.
void Player::ShowGuideBalloonOfPass(bool forced) {
  if (f_param->team != WorkArea::GetMyTeam()) return;
  const Ball& ball = *Playing().ball;
  const bool inArea = Playing().field->IsInPenaltyArea(ball.GetPosition(), Field::PenaltyArea::All);
  for (Character* character : Playing().charactersOf(f_param->team)) {
    MedalBalloon& balloon = BalloonOf(*character);
    // A keeper who could take the ball but does not keep it yet. Only for him does an open balloon
    // matter when the call is not forced; whoever keeps the ball is always written anew.
    const bool throws = IsKeeper(*character) && inArea && !character->IsUnableActionState() &&
                        character->IsInRangeOfBallKeep(&ball) && (forced || !balloon.IsOpened());
    if (!throws && !character->IsBallKept()) continue;
    SetBalloon(*character, character->IsBallKept() ? GuideType::Pass : GuideType::Throwing, ball.GetPosition().z);
    balloon.Open();
  }
}

/// While the selected one aims: who could receive the ball, and who could shoot it on.
void Player::ShowGuideBalloonOfPassAndPassCombo(const Character& selected) {
  if (f_param->team != WorkArea::GetMyTeam()) return;
  ShowBallGuide(selected);
  const MatchRules& rules = Match().rules;
  const ArrowPass& arrowPass = *Playing().arrowPass;
  // Once the pass arrow is shown, its tail decides on which side the balloons hang, not the ball.
  const float z = arrowPass.IsShown() ? arrowPass.GetPositionTail().z : Playing().ball->GetPosition().z;
  // A keeper in pass mode throws and does not shoot, so his mates are judged by the TP they have
  // now, without the gain from a shot.
  const bool predicted = !(IsPassModeEnabled() && IsKeeper(selected));
  for (Character* mate : Playing().charactersOf(Turns::PlayingTeam(Match().turn))) {
    MedalBalloon& balloon = BalloonOf(*mate);
    // The receiver of the shot arrow counts as aimed at directly. The one under the pass arrow
    // counts only within the range where the pass succeeds.
    const bool aimed = mate == Playing().arrowShot->GetPassReceivedCharacter() ||
                       (mate == arrowPass.GetPassReceivedCharacter() && selected.IsInRangeOfPassSucceeded(*mate));
    const bool receives = IsPassModeEnabled() && selected.CanPass(*mate);
    const int32_t TP = predicted ? PredictTP(*mate, TPRecoveryType::ShotOther) : mate->state().param.TP();
    GuideType type = GuideType::None;
    if (mate == &selected || mate->IsPlayEnded()) {
      type = GuideType::None;
    } else if (rules.IsProhibition(Prohibition::PassCombo) || !CanUse(*mate, SpecialMoveType::Shoot, TP)) {
      if (receives && !rules.IsProhibition(Prohibition::Pass)) type = aimed ? GuideType::OK : GuideType::PassRecieve;
    } else {
      type = aimed ? GuideType::ComboShoot : receives ? GuideType::PassComboAndPassRecieve : GuideType::PassCombo;
    }
    if (type == GuideType::None) {
      balloon.Close();
      continue;
    }
    SetBalloon(*mate, type, z);
    balloon.Open();
  }
}

/// The selected one has the ball at his feet: he can pass it on.
void Player::ShowBallGuide(const Character& selected) {
  if (!selected.IsBallKept() || Match().rules.IsProhibition(Prohibition::Pass)) return HideBallGuide();
  Ball& ball = *Playing().ball;
  using Balloon = BallBalloon;
  // The side depends on whether the ball or the character has the larger z; at equal z it is the
  // bottom.
  ball.GetBallBalloon()->SetData(
      IsKeeper(selected) ? Balloon::GuideType::Throw : Balloon::GuideType::Pass,
      ball.GetPosition().z >= selected.GetPosition().z ? Balloon::HookPosition::Bottom : Balloon::HookPosition::Top);
  ball.GetBallBalloon()->Open(false);
  ball.Emphasize(true);
}
void Player::HideBallGuide() {
  Playing().ball->GetBallBalloon()->Close();
  Playing().ball->Emphasize(false);
}

void Player::HideGuideBalloon() {
  ForBalloons([](MedalBalloon& balloon) { balloon.Close(); });
  HideBallGuide();
}
void Player::HideGuideBalloonOfPass() {
  HideBallGuide();
  ForBalloons([](MedalBalloon& balloon) {
    // Signs for special moves and for the keeper's throw survive, as they do not belong to the
    // pass being aimed.
    const GuideType type = balloon.GetGuideType();
    if (type != GuideType::SpecialMove && type != GuideType::Throwing) balloon.Close();
  });
}
/// "Pass" hangs at the ball, also while a shot is pulled over it, and means whoever has it. All others hang at him whom they mean.
Character* Player::FindOwnerOfSign(const Vector3& ground) const {
  // A point that has no place in the menu has no sign either.
  const auto seen = ToMenuPosition(ground);
  if (!seen) return nullptr;
  // Asked before the medals, so the sign at the ball wins where it overlaps a balloon. Below, the
  // first balloon that covers the point is taken, in the order of the sides.
  if (IsPassModeEnabled() && Playing().ball->GetBallBalloon()->Covers(*seen, {})) return GetSelectedCharacter();
  for (const auto& side : Playing().characters) {
    for (Character* character : side)
      if (BalloonOf(*character).Covers(*seen, {})) return character;
  }
  return nullptr;
}
void Player::ResetMedalBalloonAnimationTime() {
  ForBalloons([](MedalBalloon& balloon) { balloon.ResetAnimationTime(); });
}

// How far moves reach

void Player::ShowEnemyEffectRangeSpecialMove() {
  for (Character* character : Playing().charactersOf(Turns::NotPlayingTeam(Match().turn))) {
    const auto show = [character](RangeType range, bool usable) {
      // A ring that is already shown is not shown again, so repeated calls leave it undisturbed.
      if (usable && !character->IsEffectRangeShown(range)) character->ShowEffectRange(range);
    };
    if (IsKeeper(*character)) {
      show(RangeType::Keeper, character->CanUseSpecialMove(SpecialMoveType::Keeper));
    } else {
      show(RangeType::Dribble, CanDribble(*character));
      show(RangeType::Block, character->CanUseSpecialMove(SpecialMoveType::Block));
    }
  }
}

/// Whoever shoots within reach of the ball is asked for a special shot, but not where he runs with it to a mate.
bool Player::IsSpecialShotOffered(const Character& character) const {
  // Counts the shooter's own gain from the shot, ShotMine, where mates are judged with ShotOther.
  return !IsKeeper(character) && !IsRunToMate(f_param->pullMode) &&
         CanUse(character, SpecialMoveType::Shoot, PredictTP(character, TPRecoveryType::ShotMine));
}

/// While the character is pulled: what it and its mates will be able to do after the shot.
void Player::ShowEffectRange(Character& character) {
  MatchState& match = Match();
  Ball& ball = *Playing().ball;
  // A keeper skips the part about his own moves, but the mates at the end are still looked at.
  if (!IsKeeper(character)) {
    const bool shoot = IsSpecialShotOffered(character);
    if (shoot) ball.ShowEffectRange(RangeType::Shoot, character);
    else ball.HideEffectRange(RangeType::Shoot);
    // Partners matter only if the special shot is offered at all; otherwise the override ring is
    // hidden along with it.
    if (shoot && CanUseOverride(character, SpecialMoveType::Shoot, PredictTP(character, TPRecoveryType::ShotMine))) {
      // This runs on every update of the pull, so the sound is tied to the moment when the ring
      // appears.
      if (!ball.IsEffectRangeShown(RangeType::Override)) SOUND::SE().PLAY(Define::SE::CircleOverride);
      ball.ShowEffectRange(RangeType::Override, match.defines->ToHundredth(Define::ParamType::OverrideSpecialMoveActivateRange),
                           f_param->team);
    } else {
      ball.HideEffectRange(RangeType::Override);
    }
    if (IsRunToMate(f_param->pullMode)) ball.HideEffectRange(RangeType::None);
    if (CanDribble(character)) {
      character.ShowEffectRange(RangeType::Dribble);
      Character* blocker = ToCharacter(Encounters::SearchCharacterRivalryBlockInBallRange(match, character.no()));
      // The blinking is started once. Without this test the rival's ring would be hidden and begun
      // anew on every update.
      if (blocker != nullptr && !blocker->IsEffectRangeBlinking(RangeType::Block)) {
        blocker->HideEffectRange();
        blocker->ShowEffectRange(RangeType::Block);
        blocker->BlinkEffectRange(RangeType::Block, true);
      }
    }
  }
  if (match.rules.IsProhibition(Prohibition::PassCombo)) return;
  for (Character* mate : Playing().charactersOf(Turns::PlayingTeam(match.turn))) {
    if (mate == &character || IsKeeper(*mate)) continue;
    // Rings are only added here. A mate who no longer qualifies keeps his until one of the hiding
    // methods is called.
    if (CanUse(*mate, SpecialMoveType::Shoot, PredictTP(*mate, TPRecoveryType::ShotOther)))
      mate->ShowEffectRange(RangeType::Shoot);
  }
}

// Hiding

void Player::HideEffectRangeOfBallKeep(const Character* excludeCharacter) {
  for (Character* character : Playing().charactersOf(f_param->team)) {
    // With nullptr nobody is excluded and the whole side loses its rings.
    if (character != excludeCharacter) character->HideEffectRangeOfBallKeep();
  }
}
void Player::HideEnemyEffectRange() {
  for (Character* character : Playing().charactersOf(Turns::NotPlayingTeam(Match().turn))) {
    // Blinking is a state apart from the ring, so it is ended explicitly before the ring is
    // hidden.
    character->BlinkEffectRange(RangeType::Block, false);
    character->HideEffectRange();
  }
}
/// What the side that plays can do. What it has to fear stays.
void Player::HideEffectRange() {
  for (Character* character : Playing().charactersOf(Turns::PlayingTeam(Match().turn))) {
    character->BlinkEffectRange(RangeType::Block, false);
    character->HideEffectRange();
  }
  // Ends the blinking that ShowEffectRange gave to a possible blocker, but his ring stays.
  for (Character* character : Playing().charactersOf(Turns::NotPlayingTeam(Match().turn))) character->BlinkEffectRange(RangeType::Block, false);
  Playing().ball->HideEffectRange(RangeType::None);
}
void Player::HideSelectedCursor() {
  for (const auto& side : Playing().characters) {
    for (Character* character : side) character->GetMedal()->Select(false);
  }
}

void Player::UpdateBallGuide() {
  for (Character* character : Playing().charactersOf(f_param->team)) {
    // The first who keeps the ball or could run with it is enough, as the colour depends on the
    // team alone. If there is none, the effect stays as it was.
    if (!character->IsBallKept() && !CanDribble(*character)) continue;
    return Playing().ball->SetGuideEffectType(f_param->team == Playing().myTeam ? Ball::GuideEffectType::Player
                                                                                : Ball::GuideEffectType::Enemy);
  }
}

}  // namespace Orvane
