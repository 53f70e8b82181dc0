// Contests of special moves, and from where all of it is seen.
#include "match/hud/MatchHud.h"

#include "assets/AssetBundleDownloader.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/hud/GamePowerMenu.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/SkillEffectPopup.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/hud/SpecialMoveRoulette.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GameView.h"
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"

#include <algorithm>

namespace Orvane {

using Mode = Interpolation::Mode;
using ViewPointType = GameCamera::ViewPointType;

namespace {

// These three follow the pointers in Playing() anew at each call and check none of them, so they
// may be used only while the match and its displays exist.
GameCamera& Eye() { return *Playing().gameCamera; }
GamePowerMenu& Panels() { return *Playing().gamePowerMenu; }
GameContests& Contests() { return *Playing().game->contests; }

}  // namespace

// Choices

void MatchHud::ShowChoice(bool buttonsEnabled) {
  // The sign of a download would lie over the moves.
  if (Work().assetDownloader) Work().assetDownloader->HideLoadingIcon();
  // The menu gets its moves even when the question is skipped; only the opening is left out then.
  SpecialMoveMenu& menu = *Playing().specialMoveMenu;
  menu.SetSpecialMove(buttonsEnabled);
  if (!Contests().choice.question().skipped) menu.Open();
}
bool MatchHud::IsChoiceShown() const { return Playing().specialMoveMenu->IsOpened(); }
// The zoom stands in place of the closing here, not before it.
void MatchHud::EndChoice(bool shownOff) { shownOff ? Playing().specialMoveMenu->PlayAnimationZoomInFigure() : CloseChoice(); }
void MatchHud::CloseChoice() { Playing().specialMoveMenu->Close(); }

// Powers

/// The panels of both sides, with the skills that have had a part in it. They roll until whoever plays the contest stops them.
void MatchHud::RollPowers(const PowerParties& parties) {
  // The work goes in three steps: find the width of the numbers, bring the panels up to date, then
  // add the skills. The width comes first because both drums need the same one.
  const GameContests& contests = Contests();
  GamePowerMenu& menu = Panels();
  // The larger total power decides for both sides. With 950 against 1200 both drums roll four
  // digits. One digit is the least, also when no party takes part.
  int32_t digits = 1;
  for (const PowerParty& party : parties)
    if (party.no != NO_OBJECT)
      digits = std::max(digits, Mathf::GetDigitNumber(Contests().GetSpecialMovePower(party.type).CalcTotalPower()));
  for (const PowerParty& party : parties) {
    if (party.no == NO_OBJECT) continue;
    const GameTeam team = Match().character(party.no).team;
    // A panel that is already open for a party that does not roll stays open, and only its number
    // changes. The call below reads the power of the shot whatever the type of the party, so this
    // way is meant for the shooter alone.
    if (!party.rolls && menu.IsPanelOpened(team)) {
      // Whom it meets may have weakened the shot.
      OnShootPowerChanged(team, true);
      continue;
    }
    menu.OpenPanel(team);
    menu.SetSpecialMovePower(team, Contests().GetSpecialMovePower(party.type), false);
    menu.PlayDrumRoll(team, digits, -1, -1);
    // Stopped in the same call, so this side does not wait for StopPowers().
    if (!party.rolls) menu.StopDrumRoll(team);
  }
  // When nobody has won the last battle, the mark of an earlier winner has to be taken away.
  const GameTeam won = contests.GetLastSpecialMoveBattleWinTeam();
  won == GameTeam::None ? menu.ResetWinTeam() : menu.SetWinTeam(won);
  SkillEffectPopup& skills = *Playing().skillEffectPopup;
  // A loop of its own, because the one above leaves early for a panel that was already open, and
  // the skills of that party count as well.
  for (const PowerParty& party : parties) {
    if (party.no == NO_OBJECT) continue;
    // Block and Keeper take the defender's move, every other type the attacker's.
    const bool defends = party.type == Define::SpecialMoveType::Block || party.type == Define::SpecialMoveType::Keeper;
    const auto& move = defends ? contests.GetDefendSpecialMove() : contests.GetAttackSpecialMove();
    skills.AddSkill(Match().character(party.no).team, move.get(), Contests().GetSpecialMovePower(party.type));
  }
  skills.Run(SkillEffectPopup::DEFAULT_DELAY);
}

// Each side is asked first, so a panel at rest is left alone.
void MatchHud::StopPowers() {
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right})
    if (Panels().IsDrumRolling(team)) Panels().StopDrumRoll(team);
}
bool MatchHud::ArePowersRolling() const { return Panels().IsDrumRolling(GameTeam::None); }

void MatchHud::OnShootPowerChanged(GameTeam team, bool told) {
  // Read before the new power overwrites it. From 1200 to 900 the effect is told -300.
  const int32_t before = Panels().GetSpecialMovePower(team);
  Panels().SetSpecialMovePower(team, Contests().GetSpecialMovePower(Define::SpecialMoveType::Shoot), true);
  if (told) Panels().PlaySkillPowerEffect(team, Panels().GetSpecialMovePower(team) - before);
}
void MatchHud::ClosePowers(GameTeam team) { Panels().ClosePanel(team); }
void MatchHud::RaisePowers(bool raised) {
  Panels().SetRenderLayer(raised ? Define::RENDER_LAYER_FRONT_SUBSCREEN : Define::RENDER_LAYER_UI);
}

void MatchHud::ShowWheel(const std::shared_ptr<KeeperWheel>& wheel) {
  // When the player's side keeps the goal, the opponents shoot, otherwise his own side does.
  const GameTeam shooters = wheel->keeps ? WorkArea::GetEnemyTeam() : WorkArea::GetMyTeam();
  // The wheel gets the layer that the shooters' panel has at this moment, so a RaisePowers() meant
  // for both has to come first.
  f_roulette = Playing().game->AddTask(MakeTask<SpecialMoveRoulette>(wheel, Panels().GetRenderLayer(shooters)));
}
bool MatchHud::IsWheelShown() const { return f_roulette != nullptr && !f_roulette->IsExited(); }

// From where it is seen

void MatchHud::LoadView() {
  // The field is looked up when the view point changes, not when the callback is set. Top,
  // BirdsEye and Place count as far and take the masks off; any other view point puts them on.
  // Only the far ones call for the goals to be shown, a near one leaves that as it is.
  Eye().SetChangeViewPointCallback(GameCamera::ProcessCallback::Weak(Playing().gameCamera, [](ViewPointType type) {
    const bool far = type == ViewPointType::Top || type == ViewPointType::BirdsEye || type == ViewPointType::Place;
    Field& field = *Playing().field;
    far ? field.DisableFieldDitherMask() : field.EnableFieldDitherMask();
    field.SetGoalDitherMask(FieldGoal::All, !far);
    if (far) field.ShowGoal(FieldGoal::All);
  }));
}

void MatchHud::BeginView(int32_t opening) {
  if (opening == -1) {
    Eye().BirdsEye();
    // Everybody stands there again, and the view of the break would show them for one picture.
    return Eye().GetFocusCamera()->ForceUpdate();
  }
  // The flight and the films both start from the place view, so it is set before either. An
  // opening of 3 plays the OpeningType with the number 2.
  Eye().Place();
  if (opening == 0) return Eye().ToBirdsEye({.time = GameCamera::MOVE_TIME_PLACE_TO_BIRDS_EYE, .mode = Mode::OutQuad});
  Eye().Opening(static_cast<GameCamera::OpeningType>(opening - 1));
}

// The order of the tests matters. At once means a plain switch, which does not stop a shake
// itself. A flight already on its way there is not started again, so repeated calls do no harm to
// it. A camera at rest that neither tracks nor sees from the bird's eye cuts, and in all other
// cases it flies.
void MatchHud::MoveToBirdsEye(bool atOnce) {
  GameCamera& camera = Eye();
  if (atOnce) return camera.BirdsEye();
  camera.StopShake();
  if (camera.IsMovingBirdsEye()) return;
  // From close by the way up would be a long sweep.
  if (!camera.IsMoving() && !camera.IsTracking() && !camera.IsBirdsEye()) return camera.CutToBirdsEye();
  camera.ToBirdsEye({.time = GameCamera::Move_TIME_TO_BIRDS_EYE, .mode = Mode::OutQuad});
}

void MatchHud::MoveToTop() {
  // While the camera is on its way up, a second call neither restarts the flight nor touches the
  // timer.
  if (Eye().IsMovingTop()) return;
  Eye().ToTop({.time = GameCamera::MOVE_TIME_BIRDS_EYE_TO_TOP, .mode = Mode::OutQuad});
  TimerOf(Match().turn.activeTeam).Hide();
}
bool MatchHud::IsViewedFromAbove() const { return Eye().IsTop(); }

void MatchHud::Track(std::initializer_list<FieldObject*> targets) {
  // The old targets go before the new ones come, or the camera would look at both. From the top,
  // or on the way there, it first has to come down to the bird's eye view; from elsewhere it
  // tracks right away.
  if (targets.size() > 0) Eye().ResetCameraLookTarget();
  for (FieldObject* target : targets) Eye().AddCameraLookTarget(target);
  if (!Eye().IsTop() && !Eye().IsMovingTop()) return Eye().Tracking();
  Eye().ToBirdsEyeAndTracking({.time = GameCamera::Move_TIME_TO_BIRDS_EYE, .mode = Mode::OutQuad});
}
void MatchHud::AddCameraLookTarget(FieldObject& target) { Eye().AddCameraLookTarget(&target); }
void MatchHud::FocusVertical(FieldObject& target, float offsetY, bool atOnce) {
  Eye().FocusVertical(&target, false, offsetY, {.time = atOnce ? 0 : GameCamera::MOVE_TIME_FOCUS, .mode = Mode::OutQuad});
}
void MatchHud::FocusShoot() { Eye().FocusShoot({.mode = Mode::OutQuad}); }
void MatchHud::PlayShake(float intensity, int32_t time) { Eye().PlayShake(intensity, time); }
void MatchHud::StopShake() { Eye().StopShake(); }
bool MatchHud::IsViewMoving() const { return Eye().IsMoving(); }

void MatchHud::TurnView() {
  Game* game = Playing().game;
  // The lambda holds a plain pointer to the game, which is why the callback is bound weakly to
  // that same game.
  Eye().Rotate(GameCamera::EventCallBack::Weak(game, [game] { game->view->ReflectCameraDirectionToFieldObject(); }));
}
void MatchHud::OnViewTurned() {
  // The angle is read at the call, so the view must already have its new direction when this is
  // told.
  Playing().countDownEffect->MoveRotation({0, Playing().viewAngle(), 0}, {10, Mode::Sub});
}
bool MatchHud::IsViewTurning() const { return Eye().IsRotating(); }

void MatchHud::WidenView(bool wide) {
  const float offset = wide ? GameCamera::HEIGHT_OFFSET_MORE_TOP : GameCamera::HEIGHT_OFFSET_TOP;
  // A height that is already reached needs no move. A wish to widen is also dropped while the
  // height still moves, so the caller has to repeat it; a wish to go back is taken up even in the
  // midst of a move.
  if (Eye().GetHeightOffset() == offset || (wide && Eye().IsHeightOffsetMoving())) return;
  Eye().MoveHeightOffset(offset, {GameCamera::MOVE_TIME_TOP_TO_MORE_TOP, Mode::OutQuad});
}
engine::Vector3 MatchHud::GetEye() const { return Eye().GetPosition(); }

}  // namespace Orvane
