// What all figures show at once, and views.
#include "match/play/GameView.h"

#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/MedalChoiceEffect.h"

#include <algorithm>

namespace Orvane {

// Figures

void GameView::ShowCharacters() {
  EachCharacter([](Character& character) { character.Show(); });
}
void GameView::HideCharacters() {
  EachCharacter([](Character& character) { character.Hide(); });
}
void GameView::ShowTrailEffects() {
  EachCharacter([](Character& character) { character.ShowTrailSprite(); });
}
void GameView::HideTrailEffects() {
  EachCharacter([](Character& character) { character.HideTrailSprite(); });
}
void GameView::EnableHitEffectOfCharacters() {
  EachCharacter([](Character& character) { character.EnableHitEffect(); });
}
void GameView::DisableHitEffectOfCharacters() {
  EachCharacter([](Character& character) { character.DisableHitEffect(); });
}
void GameView::ShowCharacterStatusEffects() {
  EachCharacter([](Character& character) {
    for (const auto type : {CharacterEffectType::Sweat, CharacterEffectType::Stun}) character.PlayEffect(type);
  });
}
void GameView::HideCharacterStatusEffects() {
  EachCharacter([](Character& character) {
    for (const auto type : {CharacterEffectType::Sweat, CharacterEffectType::Stun}) character.StopEffect(type);
  });
}
void GameView::UpdateKizunaSpurt() {
  EachCharacter([](Character& character) { character.UpdateKizunaSpurt(false); });
}

void GameView::ResetCharacterPose(Team team) {
  EachCharacter([&](Character& character) {
    // Leaves out this one character; the walk over the others goes on.
    if (team != Team::None && character.GetTeam() != team) return;
    const bool keeper = IsKeeper(character);
    // Keepers and field players idle in different poses, so the role is asked for each character.
    // The plus makes the enumerator the plain number that SetPose takes.
    character.SetPose(+(keeper ? CharacterFigure::PoseTypeInGame::IdleGK : CharacterFigure::PoseTypeInGame::IdleFP), true);
  });
}

void GameView::SetCharacterPose(int32_t poseType, Team team) {
  EachCharacter([&](Character& character) {
    if (team == Team::None || character.GetTeam() == team) character.SetPose(poseType, true);
  });
}

void GameView::SetVisibleOfCharacterGuidEffect(Team team, bool visible, bool animationPlay) {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    if (!visible) {
      character->HideChoiceEffect();
      continue;
    }
    // The look depends on whether the side is the player's own, not on whose turn it is. It is
    // chosen before the effect is shown, so that it appears in the right look from the start.
    character->SetChoiceEffectType(team == WorkArea::GetMyTeam() ? MedalEffectType::Player : MedalEffectType::Enemy);
    character->ShowChoiceEffect(animationPlay);
  }
}

// Ailments

void GameView::ShowStatusConditionIcon() {
  f_statusConditionEffectVisibled = true;
  // Starting at the limit makes the next counted update switch at once: 30 becomes 31, which is no
  // longer below 30. Otherwise the change would wait for a full round.
  f_statusConditionEffectTime = STATUS_CONDITION_SWITCH_TIME;
  EachCharacter([](Character& character) { character.EnableStatusConditionEffect(); });
}

void GameView::HideStatusConditionIcon() {
  // The characters are not told here. The full counter lets the next counted update hand them the
  // new flag.
  f_statusConditionEffectVisibled = false;
  f_statusConditionEffectTime = STATUS_CONDITION_SWITCH_TIME;
}

void GameView::UpdateStatusCondition() {
  constexpr int32_t RESTS[] = {PHASE_HALF_TIME,  PHASE_RESULT, PHASE_END_CONNECT, PHASE_GAME_SET, PHASE_MATCH_TALK, PHASE_FRIEND_BATTLE_END,
                               PHASE_NETWORK_BATTLE_DISCONNECTION};
  // In these phases the counter stands still, neither rising nor starting over, so the round goes
  // on afterwards from where it stopped.
  if (GetPhase() < PHASE_FADE_OUT || std::ranges::find(RESTS, GetPhase()) != std::end(RESTS)) return;
  // After a switch the counter is 0, so 29 updates return here and the thirtieth switches.
  if (++f_statusConditionEffectTime < STATUS_CONDITION_SWITCH_TIME) return;
  f_statusConditionEffectTime = 0;
  Hud().OnAilmentsSwitched();
  // Characters are called in each round even while the icons are hidden; the flag tells them which
  // of the two holds.
  EachCharacter([this](Character& character) { character.ChangeStatusCondition(f_statusConditionEffectVisibled); });
}

// Views

void GameView::SetCharacterViewMode(CharacterViewMode viewMode, bool forced) {
  if (viewMode == f_characterViewMode && !forced) return;
  f_characterViewMode = viewMode;
  // Figures may have been left in any pose, so all go back to idle before they become medals. The
  // way back to figures leaves poses alone.
  if (viewMode == CharacterViewMode::Medal) ResetCharacterPose(Team::None);
  EachCharacter([&](Character& character) { character.SetViewMode(viewMode); });
}

void GameView::SetViewMode(ViewMode viewMode, bool forced) {
  // While somebody aims, the characters alone are seen as medals.
  const auto characters = viewMode == ViewMode::Medal ? CharacterViewMode::Medal : CharacterViewMode::Figure;
  // Both modes are compared because UpdateTopView makes medals of the characters without changing
  // f_viewMode. If the view is still Figure and Figure is asked for again, the characters differ
  // and the call goes on to restore them.
  if (viewMode == f_viewMode && characters == f_characterViewMode && !forced) return;
  f_viewMode = viewMode;
  Field& field = *Playing().field;
  if (viewMode == ViewMode::Medal) {
    // Medals are seen from the side the camera had first, so a turned view is reversed before they
    // appear.
    if (Playing().cameraDirection != Playing().cameraFirstDirection) RotateView();
    // Forced, since the characters may be medals already from aiming, and the poses and each
    // character's mode are to be set all the same.
    SetCharacterViewMode(CharacterViewMode::Medal, true);
    return field.SetAudienceStatus(Field::AudienceStatus::Silent);
  }
  SetCharacterViewMode(CharacterViewMode::Figure, true);
  if (viewMode == ViewMode::Figure) field.ShowGoal(FieldGoal::All);
  // Only the silence that the medal view brings is lifted; an audience in another state keeps it.
  if (field.GetAudienceStatus() == Field::AudienceStatus::Silent) field.SetAudienceStatus(Field::AudienceStatus::Normal);
}

}  // namespace Orvane
