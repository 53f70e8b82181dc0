/*
 * Shows what each side has saved up for its tactic, as a gauge or as a number, and handles taps on
 * it. `ResetMaxTTP` has to bring the maximum from `Match()` first, because `SetTTP` caps the value
 * with it. `UpdateTTP` sets a new value at once or starts a tween, which `MoveTTP` carries forward
 * from `OnUpdate`, again through `SetTTP`. The view mode is shared by both sides, while value,
 * maximum and tween are kept per team.
 */
#include "match/hud/ScoreBoard.h"
#include "match/play/Playing.h"

#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Teams.h"
#include "match/hud/GameGuide.h"
#include "match/play/Game.h"
#include "match/play/HumanPlayer.h"
#include "match/show/ItemGotEffect.h"
#include "match/show/PlayEffect.h"
#include "player/strength/TeamParam.h"
#include "ui/MenuSprite.h"

#include <typeinfo>

namespace Orvane {

namespace {

constexpr int32_t DRAW_PRIORITY_TTP_BALLOON = 550;
constexpr std::string_view BUTTON = ScoreBoard::PARTS_NAME_TACTICS_BUTTON, SKILL_BUTTON = "button_ttp_skill";

// Gives -1 when there is no game yet or the team has no parameters.
int32_t TacticsOf(GameTeam team) {
  const TeamParam* teamParam = Playing().game ? Playing().game->GetTeamParam(team) : nullptr;
  return teamParam != nullptr ? teamParam->teamEntity->tacticsID : -1;
}

Define::InvocationCondition ConditionOf(int32_t tacticsID) {
  const TacticsInfo* tactics = Data::GetTacticsInfo(tacticsID);
  return tactics != nullptr ? tactics->invocationCondition : Define::InvocationCondition::None;
}

}  // namespace

// There are two ways to have no tactic: -1 from `TacticsOf`, and the id reserved for it. A true
// result also means that `Playing().game` exists.
bool ScoreBoard::IsEnableTactics(GameTeam team) const {
  const int32_t tacticsID = TacticsOf(team);
  return tacticsID != -1 && tacticsID != Define::NO_TACTICS_ID;
}

void ScoreBoard::DisableTacticsButton(GameTeam team) {
  if (MenuSprite* header = HeaderOf(team)) header->Hide(BUTTON);
}

void ScoreBoard::ResetMaxTTP(GameTeam team) {
  MenuSprite* header = HeaderOf(team);
  if (header == nullptr || !IsEnableTactics(team)) return;
  const int32_t max = f_ttps[static_cast<size_t>(+team)].max = Match().side(team).points.maxTTP;
  const std::string text = "/" + std::to_string(max);
  header->SetText(text, {"text_ttp_base", BUTTON});
  const TacticsInfo* tactics = Data::GetTacticsInfo(TacticsOf(team));
  // The skill button gets the maximum only if this differs from what the tactic consumes. With a
  // maximum of 300 and a cost of 200 both buttons are written; with 300 and 300 only the first.
  // Missing tactic data counts as a cost of 0.
  if (max != (tactics != nullptr ? tactics->consumptionTTP : 0)) header->SetText(text, {"text_ttp_base", SKILL_BUTTON});
  PlayTTPAnimation(team);
}

// Callers must have checked that the header exists.
void ScoreBoard::PlayTTPAnimation(GameTeam team) { HeaderOf(team)->PlayAnimation("ttp", "change_animation"); }

// Caps the value at the maximum: 250 of 200 is kept as 200 and fills the slider to 1. A maximum of
// 0 leaves the slider at 0 and avoids a division by zero. On reaching 0 or the maximum, the
// current view mode is applied again, which in the gauge view replays the animation of both
// headers.
void ScoreBoard::SetTTP(GameTeam team, int32_t nowTTP) {
  MenuSprite* header = HeaderOf(team);
  if (header == nullptr || !IsEnableTactics(team)) return;
  TTP& ttp = f_ttps[static_cast<size_t>(+team)];
  ttp.value = std::min(nowTTP, ttp.max);
  header->SetSliderValue(ttp.max != 0 ? static_cast<float>(ttp.value) / static_cast<float>(ttp.max) : 0, {"slider", "player"});
  const std::string text = std::to_string(ttp.value);
  for (const std::string_view button : {BUTTON, SKILL_BUTTON}) header->SetText(text, {"text_ttp", button});
  // A full gauge and an empty one catch the eye anew.
  if (ttp.value == 0 || ttp.value == ttp.max) ChangeTTPViewMode(f_ttpViewMode);
}

void ScoreBoard::UpdateTTP(GameTeam team, int32_t beforeTTP, int32_t afterTTP, bool animationPlayed, bool forced) {
  if ((beforeTTP == afterTTP && !forced) || HeaderOf(team) == nullptr || !IsEnableTactics(team)) return;
  TTP& ttp = f_ttps[static_cast<size_t>(+team)];
  // An older move must end first, or `MoveTTP` would go on writing its values over the new one.
  ttp.tween.CancelMove();
  if (!animationPlayed) return SetTTP(team, afterTTP);
  // Starts from the value on display, not from `beforeTTP`, so a move that interrupts another goes
  // on without a jump.
  ttp.tween.Move({static_cast<float>(ttp.value), 0, 0}, {static_cast<float>(afterTTP), 0, 0}, {10});
  // Sound and effects are for gains of the own side only. The balloon gets the difference: from
  // 120 to 150 it is 30, even if the gauge is capped below that.
  if (team != Playing().myTeam || afterTTP <= beforeTTP) return;
  SOUND::SE().PLAY(Define::SE::LoginBonus);
  engine::SceneObject* place = HeaderOf(team)->GetGameObject("null_ttp");
  PlayEffect<TTPRecoverEffect>(place);
  PlayEffect<TTPRecoverBalloonEffect>(afterTTP - beforeTTP, engine::Vector3(), place, DRAW_PRIORITY_TTP_BALLOON);
}

void ScoreBoard::MoveTTP() {
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    Tween& tween = f_ttps[static_cast<size_t>(+team)].tween;
    // The cast drops the fraction, so a progress of 137.8 is shown as 137.
    if (tween.Update()) SetTTP(team, static_cast<int32_t>(tween.GetProgress().x));
  }
}

// Applies to both headers, whichever of them was tapped. `SetTTP` also calls it with the unchanged
// mode, just to replay the animation.
void ScoreBoard::ChangeTTPViewMode(TTPViewMode viewMode) {
  f_ttpViewMode = viewMode;
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    MenuSprite* header = HeaderOf(team);
    if (header == nullptr || !IsEnableTactics(team)) continue;
    if (viewMode == TTPViewMode::Gauge) PlayTTPAnimation(team);
    header->SetShown(viewMode == TTPViewMode::Number, {"number", BUTTON});
    header->SetShown(viewMode == TTPViewMode::Gauge, {"gauge", BUTTON});
  }
}

// The banners follow the same left and right order as the headers. The second plus turns the enum
// into a number.
int32_t ScoreBoard::TacticsGroupOf(GameTeam team) const { return MENU_GROUP_LEFT_TACTICS + +Work().ToTeamMenuDirection(team); }

void ScoreBoard::ShowTacticsButton(GameTeam team, TacticsMenuType type) {
  if (!IsSpriteSet() || !IsEnableTactics(team)) return;
  const int32_t group = TacticsGroupOf(team);
  MenuSprite& banner = *f_menuSprites[static_cast<size_t>(group)];
  // An earlier call may have left another part visible, and only one of them is to be seen.
  for (const std::string_view part : {"condition_*", "enemy", "max"}) banner.Hide(part);
  const Player* player = Playing().game->GetPlayer(Playing().game->GetPlayTurn());
  // Compares the exact type, so a class derived from `HumanPlayer` would not count as a person.
  // Without a person on turn, "enemy" is shown whatever `type` says.
  const bool person = player != nullptr && typeid(*player) == typeid(HumanPlayer);
  banner.Show(!person                                           ? "enemy"
              : type == TacticsMenuType::AvailableForOwnTeam   ? "condition_0"
              : type == TacticsMenuType::AvailableForEnemyTeam ? "condition_1"
              : type == TacticsMenuType::NotYet                ? "condition_2"
                                                                : "max");
  Menu::Open(group);
}

// Closing ends in `OnClosed`, which hides the group.
void ScoreBoard::HideTacticsButton(GameTeam team) { Menu::Close(TacticsGroupOf(team)); }

engine::Vector3 ScoreBoard::GetTTPGaugePosition(GameTeam team) const {
  const MenuSprite* header = HeaderOf(team);
  return header != nullptr ? header->GetPositionByAbsolute(BUTTON) : engine::Vector3();
}

// A tap uses the tactic when it is this side's turn and all is saved up; any other turns gauges into numbers and back.
void ScoreBoard::OnTacticsButtonDecided(int32_t groupNo) {
  const Game* game = Playing().game;
  // While tactics are prohibited a tap only makes a sound; even the view stays as it is.
  if (game == nullptr || game->IsProhibition(Define::Prohibition::Tactics)) {
    SOUND::SE().PLAY(Define::SE::Set);
    return;
  }
  const Player* active = game->GetActivePlayer();
  if (active != nullptr && groupNo == ToMenuGroupNo(Work().ToTeamMenuDirection(active->GetTeam())) && active->CanUseTactics()) {
    // Only leaves a request in the player's parameters; the tactic is not carried out here.
    active->GetParam()->tacticsAsked = true;
    SOUND::SE().PLAY(Define::SE::DecideSpecialMove);
    return;
  }
  ChangeTTPViewMode(f_ttpViewMode == TTPViewMode::Gauge ? TTPViewMode::Number : TTPViewMode::Gauge);
  SOUND::SE().PLAY(Define::SE::Set);
}

void ScoreBoard::OpenButtonGuideOfTacticsUseError(GameTeam team, int32_t tacticsID, TacticsActivation result) {
  // Picks the text for the reason of the refusal. If the condition was not met, the text depends
  // on which condition the tactic has. Other results and conditions give an empty key: the lookup
  // is skipped, and the guide opens without text.
  const auto key = [&]() -> std::string_view {
    if (result == TacticsActivation::ShortageGP) return "GAME_TACTICS_ERROR_SHORTAGE_GP";
    if (result == TacticsActivation::NotEnoughCharacter) return "GAME_TACTICS_ERROR_REST_CHARACTER";
    if (result != TacticsActivation::NotMatchActivationCondition) return {};
    switch (ConditionOf(tacticsID)) {
      case Define::InvocationCondition::ExistsBallInOwnCoat: return "GAME_TACTICS_ERROR_NOT_EXISTS_BALL_IN_MY_COAT";
      case Define::InvocationCondition::ExistsBallInEnemyCoat: return "GAME_TACTICS_ERROR_NOT_EXISTS_BALL_IN_ENEMY_COAT";
      case Define::InvocationCondition::OwnTeamHasBall: return "GAME_TACTICS_ERROR_MY_TEAM_NOT_HAVE_BALL";
      case Define::InvocationCondition::EnemyTeamHasBall: return "GAME_TACTICS_ERROR_ENEMY_TEAM_NOT_HAVE_BALL";
      default: return {};
    }
  }();
  const MenuSprite* header = HeaderOf(team);
  if (header == nullptr || Playing().buttonGuide == nullptr) return;
  const std::string text = key.empty() ? std::string() : std::string(Data::GetText(key, true));
  Playing().buttonGuide->Open(header->GetPositionByAbsolute("ttp") + engine::Vector3(-50, -100, 0), text, true);
}

}  // namespace Orvane
