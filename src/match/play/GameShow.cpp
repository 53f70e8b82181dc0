// What all figures show at once, banners and views.
#include "match/play/Game.h"
#include "match/play/Playing.h"

#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "match/hud/GameFooter.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/show/MedalChoiceEffect.h"
#include "match/show/Telop.h"

#include <algorithm>

namespace Orvane {

// The ball must exist before this is called, since it is dereferenced after the last character.
void Game::EachFieldObject(const std::function<void(FieldObject&)>& f) const {
  EachCharacter(f);
  f(*Playing().ball);
}

bool Game::AnyFieldObject(const std::function<bool(const FieldObject&)>& f) const {
  bool any = false;
  // The |= does not stop at the first hit, so f runs for each object even when the answer is
  // already known. A test with side effects relies on that.
  EachFieldObject([&](FieldObject& object) { any |= f(object); });
  return any;
}

// Figures

void Game::ShowCharacters() {
  EachCharacter([](Character& character) { character.Show(); });
}
void Game::HideCharacters() {
  EachCharacter([](Character& character) { character.Hide(); });
}
void Game::ShowTrailEffects() {
  EachCharacter([](Character& character) { character.ShowTrailSprite(); });
}
void Game::HideTrailEffects() {
  EachCharacter([](Character& character) { character.HideTrailSprite(); });
}
void Game::EnableHitEffectOfCharacters() {
  EachCharacter([](Character& character) { character.EnableHitEffect(); });
}
void Game::DisableHitEffectOfCharacters() {
  EachCharacter([](Character& character) { character.DisableHitEffect(); });
}
void Game::ShowCharacterStatusEffects() {
  EachCharacter([](Character& character) {
    // Both effects are asked for on each character. Whether one of them is due is not tested here.
    for (const auto type : {CharacterEffectType::Sweat, CharacterEffectType::Stun}) character.PlayEffect(type);
  });
}
void Game::HideCharacterStatusEffects() {
  EachCharacter([](Character& character) {
    for (const auto type : {CharacterEffectType::Sweat, CharacterEffectType::Stun}) character.StopEffect(type);
  });
}
void Game::UpdateKizunaSpurt() {
  EachCharacter([](Character& character) { character.UpdateKizunaSpurt(false); });
}

void Game::ResetCharacterPose(Team team) {
  EachCharacter([&](Character& character) {
    // Team::None stands for both sides here, so nobody is left out. SetCharacterPose reads it in
    // the same way.
    if (team != Team::None && character.GetTeam() != team) return;
    const bool keeper = character.GetFieldPosition() == Define::FieldPosition::GK;
    // A goalkeeper has an idle pose of his own. The unary plus turns the enum value into the
    // number that SetPose takes.
    character.SetPose(+(keeper ? CharacterFigure::PoseTypeInGame::IdleGK : CharacterFigure::PoseTypeInGame::IdleFP), true);
  });
}

void Game::SetCharacterPose(int32_t poseType, Team team) {
  EachCharacter([&](Character& character) {
    if (team == Team::None || character.GetTeam() == team) character.SetPose(poseType, true);
  });
}

void Game::SetVisibleOfCharacterGuidEffect(Team team, bool visible, bool animationPlay) {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    if (!visible) {
      // Hiding ignores animationPlay, which only matters for showing.
      character->HideChoiceEffect();
      continue;
    }
    // The type is set before the effect is shown, so it does not appear in the look of the other
    // side.
    character->SetChoiceEffectType(team == WorkArea::GetMyTeam() ? MedalEffectType::Player : MedalEffectType::Enemy);
    character->ShowChoiceEffect(animationPlay);
  }
}

void Game::ChangeItemGetCharacter(Team team) {
  const int32_t number = Match().side(team).characterNum;
  Match().turn.itemGet = number == 0 ? NO_OBJECT : Turns::ToNo(team, number / 2);
}

Character* Game::GetGoalKeeper(Team team) const {
  const auto& characters = GetCharacters(team);
  const auto keeper = std::ranges::find_if(characters, [](const engine::Ref<Character>& character) {
    return character->GetFieldPosition() == Define::FieldPosition::GK;
  });
  // Null when the side has no goalkeeper, so callers have to test it. With two of them the first
  // in the list is taken.
  return keeper == characters.end() ? nullptr : keeper->get();
}

// Ailments

void Game::ShowStatusConditionIcon() {
  f_statusConditionEffectVisibled = true;
  // The timer starts full, so the next UpdateStatusCondition that is not held back switches at
  // once instead of waiting a whole interval.
  f_statusConditionEffectTime = STATUS_CONDITION_SWITCH_TIME;
  EachCharacter([](Character& character) { character.EnableStatusConditionEffect(); });
}

void Game::HideStatusConditionIcon() {
  // The characters are not told here. They get the false with the next switch in
  // UpdateStatusCondition, which the full timer below brings on soon.
  f_statusConditionEffectVisibled = false;
  f_statusConditionEffectTime = STATUS_CONDITION_SWITCH_TIME;
}

void Game::UpdateStatusCondition() {
  constexpr int32_t RESTS[] = {PHASE_HALF_TIME,  PHASE_RESULT, PHASE_END_CONNECT, PHASE_GAME_SET, PHASE_MATCH_TALK, PHASE_FRIEND_BATTLE_END,
                               PHASE_NETWORK_BATTLE_DISCONNECTION};
  // The first test relies on the order of the phase numbers: PHASE_LOAD is 3 and lies before
  // PHASE_FADE_OUT, which is 6. In these phases the timer stands still, it is not reset.
  if (GetPhase() < PHASE_FADE_OUT || std::ranges::find(RESTS, GetPhase()) != std::end(RESTS)) return;
  // Counted from 0, the switch comes with the call that brings the timer up to
  // STATUS_CONDITION_SWITCH_TIME.
  if (++f_statusConditionEffectTime < STATUS_CONDITION_SWITCH_TIME) return;
  f_statusConditionEffectTime = 0;
  // Footer and characters switch in the same call, so that both change in step.
  Playing().gameFooter->ChangeStatusCondition();
  EachCharacter([this](Character& character) { character.ChangeStatusCondition(f_statusConditionEffectVisibled); });
}

// Banners

void Game::PlayTelop(TelopType type) { f_telop->Play(type); }
void Game::StopTelop() { f_telop->Stop(); }
bool Game::IsTelopPlaying() const { return f_telop->IsPlaying(); }
Telop* Game::GetTelop() const { return f_telop; }
KizunaSpurt* Game::GetKizunaSpurt() const { return f_kizunaSpurt; }

// Views

void Game::SetCharacterViewMode(CharacterViewMode viewMode, bool forced) {
  // With forced the mode is handed to the characters again even if it has not changed.
  if (viewMode == f_characterViewMode && !forced) return;
  f_characterViewMode = viewMode;
  if (viewMode == CharacterViewMode::Medal) ResetCharacterPose(Team::None);
  EachCharacter([&](Character& character) { character.SetViewMode(viewMode); });
}

void Game::SetViewMode(ViewMode viewMode, bool forced) {
  // While somebody aims, the characters alone are seen as medals.
  const auto characters = viewMode == ViewMode::Medal ? CharacterViewMode::Medal : CharacterViewMode::Figure;
  // SetCharacterViewMode can change the characters alone, so both modes are compared. If the match
  // is in Figure but the characters are still medals, the call goes on and brings them back.
  if (viewMode == f_viewMode && characters == f_characterViewMode && !forced) return;
  f_viewMode = viewMode;
  Field& field = *Playing().field;
  if (viewMode == ViewMode::Medal) {
    if (Playing().cameraDirection != Playing().cameraFirstDirection) RotateView();
    // Forced, because the decision was made above. Otherwise characters that are medals already
    // would be skipped, and their poses would not be reset.
    SetCharacterViewMode(CharacterViewMode::Medal, true);
    return field.SetAudienceStatus(Field::AudienceStatus::Silent);
  }
  SetCharacterViewMode(CharacterViewMode::Figure, true);
  // A mode that is neither Medal nor Figure leaves the goals as they are.
  if (viewMode == ViewMode::Figure) field.ShowGoal(FieldGoal::All);
  // Only the silence of the medal view is taken back. Another status of the audience is kept.
  if (field.GetAudienceStatus() == Field::AudienceStatus::Silent) field.SetAudienceStatus(Field::AudienceStatus::Normal);
}

}  // namespace Orvane
