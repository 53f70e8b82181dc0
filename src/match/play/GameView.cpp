// From where the match is seen, and what would hide or disturb it.
#include "match/play/GameView.h"

#include "framework/Device.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Figures.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/GroundEffects.h"
#include "match/show/PlayEffect.h"
#include "match/show/StampEffect.h"
#include "player/CharacterEntity.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

namespace Orvane {

namespace {

/// The ways into a match: from afar into the stadium, or one of four round the pitch.
constexpr int32_t OPENING_NUM = 5;

}  // namespace

// From where

void GameView::InitGameCameraAngle() {
  // The view is drawn by lot only when the first half opens and the game has not been restarted;
  // otherwise -1 goes to the HUD and no number is drawn from the match's random source. The
  // remainder by five brings the draw into range: 12 gives 2.
  const bool opens = GetHalf() == Half::First && !Playing().gameRestarted;
  Hud().BeginView(opens ? Match().random.NextInt(std::numeric_limits<int32_t>::max(), 0) % OPENING_NUM : -1);
}

/// Who aims sees medals from above.
void GameView::UpdateTopView() {
  // Not forced, so repeated calls end early once the characters are medals. Only the characters
  // change: f_viewMode stays as it is, and SetViewMode has to compare both to bring the figures
  // back.
  if (Hud().IsViewedFromAbove()) SetCharacterViewMode(CharacterViewMode::Medal, false);
}

/// The button "Values" tells on the medals who somebody is, and above them what can be done at once.
void GameView::UpdateMedalDetail() {
  const bool shown = Playing().enabledCharacterBalloon;
  const auto viewMode = shown ? MedalDetailViewMode::All : MedalDetailViewMode::None;
  // Signs turn with the view, but plates hang above everybody from either side.
  const bool turned = std::exchange(f_detailTurned, Playing().isViewTurned()) != Playing().isViewTurned();
  // Both exchanges store the new value before anything is decided, so a turn made while the values
  // are hidden is remembered and causes no work later. With the mode unchanged, the medals are set
  // again only if the values are shown and the view has just turned.
  if (std::exchange(f_characterMedalDetailViewMode, viewMode) == viewMode && !(shown && turned)) return;
  EachCharacter([viewMode](Character& character) { character.SetMedalDetailViewMode(viewMode); });
  GetActivePlayer()->RenewGuides();
}

/// The player's own side is blue, as all is that belongs to him. The other one wears what most of it brings along, and its dark
/// shirts if that is blue, too.
std::string GameView::GetKit(Team team) const {
  constexpr int32_t OWN_KIT = 1;
  // Also the fallback for the other side, if none of its members brings a kit along.
  const CharacterUniformInfo* kit = Data::GetCharacterUniformInfo(OWN_KIT);
  const bool own = team == WorkArea::GetMyTeam();
  if (!own) {
    std::vector<std::pair<int32_t, const CharacterUniformInfo*>> worn;
    for (const auto& member : GetTeamParam(team)->characterEntities) {
      const CharacterInfo* info = member != nullptr ? Data::GetCharacterInfo(member->ID()) : nullptr;
      if (info == nullptr || info->figureInfo == nullptr || info->figureInfo->characterUniformInfo == nullptr) continue;
      // Kits are told apart by address, so members count together when their figures point to the
      // same record.
      const auto known = std::ranges::find(worn, info->figureInfo->characterUniformInfo, &decltype(worn)::value_type::second);
      // Either branch yields a reference to a pair within the list, and its count goes up by one.
      // Members with kits A, B, A leave A with 2 and B with 1.
      ++(known == worn.end() ? worn.emplace_back(0, info->figureInfo->characterUniformInfo) : *known).first;
    }
    // On a tie the first largest count wins, so the kit met earliest among the members is taken:
    // B, A, A, B gives B.
    if (!worn.empty()) kit = std::ranges::max_element(worn, {}, &decltype(worn)::value_type::first)->second;
  }
  // Reached without a kit if the table has no row for OWN_KIT and no member has supplied one. The
  // caller then gets an empty name.
  if (kit == nullptr) return {};
  const Color& color = kit->rimRightColor;
  // Blue must exceed both other parts; a colour with equal green and blue does not count.
  const bool blue = color.b() > color.r() && color.b() > color.g();
  return "Textures/Players/Uniforms/" + kit->textureFileName + (!own && blue ? "_away" : "");
}

void GameView::RotateView() {
  // A turn during a running effect does not start it anew, but the direction is still reversed
  // below, so two quick calls end at the first side.
  if (!Work().effect->IsPlaying<RotateScreenEffect>()) PlayEffect<RotateScreenEffect>();
  Playing().cameraDirection = WorkArea::ReverseDirection(Playing().cameraDirection);
  Hud().TurnView();
}

void GameView::ReflectCameraDirectionToFieldObject() {
  Hud().OnViewTurned();
  EachFieldObject([](FieldObject& object) { object.OnRotateCamera(Playing().cameraDirection); });
}

void GameView::HideCharactersOfFront(const Character* mainTargetCharacter, const Character* subTargetCharacter) {
  if (mainTargetCharacter == nullptr) return;
  // The distance from the eye to the main target is the reach of the test. Direction plays no
  // part: with the target 10 away, somebody 6 away is hidden even if he stands to one side. Nobody
  // is shown again here. The second target may be null, as no character has that address.
  const engine::Vector3 camera = Hud().GetEye();
  const float distance = engine::Vector3::Distance(camera, mainTargetCharacter->GetPosition());
  EachCharacter([&](Character& character) {
    if (&character == mainTargetCharacter || &character == subTargetCharacter) return;
    if (Mathf::IsInRangeByCircle(character.GetPosition(), character.GetRadius(), camera, distance)) character.Hide();
  });
}

Define::Direction GameView::GetDirectionOfEnabledGoalDitherMask(float positionZ) {
  const float distance = std::abs(Hud().GetEye().z);
  // The eye has to be at least half the pitch's height from the middle, and no nearer to it than
  // the position. With a height of 40, an eye at z -25 passes for a position at 12, which gives
  // TopToBottom; an eye at -15 gives None.
  if (distance < Match().pitch.rect.height / 2 || distance < std::abs(positionZ)) return Define::Direction::None;
  return positionZ > 0 ? Define::Direction::TopToBottom : Define::Direction::BottomToTop;
}

void GameView::DisableGoalDitherMask(const Character* mainCharacter) {
  const auto direction =
      mainCharacter == nullptr ? Define::Direction::None : GetDirectionOfEnabledGoalDitherMask(mainCharacter->GetPosition().z);
  Field& field = *Playing().field;
  // Both goals are restored before the early return, so one hidden by an earlier call comes back
  // even when there is no character or no goal in the way.
  field.SetGoalDitherMask(FieldGoal::All, false);
  field.ShowGoal(FieldGoal::All);
  if (direction == Define::Direction::None) return;
  const FieldGoal hidden = direction == Define::Direction::TopToBottom ? FieldGoal::Top : FieldGoal::Bottom;
  field.SetGoalDitherMask(hidden, true);
  field.HideGoal(hidden);
}

// Speed

float GameView::ConvertFixedAnimationSpeed(float baseSpeed) {
  const float timeScale = Device::GetTimeScale();
  // Dividing cancels the time scale: a base speed of 1 at scale 2 becomes 0.5, which plays at 1
  // again. A stopped clock gives 0 instead of a division by zero.
  return timeScale == 0 ? 0 : baseSpeed / timeScale;
}

// Clips

void GameView::HideEffectRangeAll() {
  EachCharacter([](Character& character) {
    character.BlinkEffectRange(EffectRangeType::Block, false);
    character.HideEffectRange();
    character.HideEffectRangeOfBallKeep();
  });
  Playing().ball->HideEffectRange(EffectRangeType::None);
  // The field's mask goes back to player movement as well, so a caller who wants another mask must
  // set it after this call.
  Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
}

void GameView::CancelEffectAll(bool stampsToo) {
  if (Work().effect) stampsToo ? Work().effect->CancelAll() : Work().effect->CancelAllBut<StampEffect>();
  // Runs whatever stampsToo says, and even when there is no effect object to cancel anything on.
  EachCharacter([](Character& character) { character.StopEffect(CharacterEffectType::Num); });
}

void GameView::HideUnnecessaryObjectsForClipPlayback(ClipType clipType) {
  clipPlaying = true;
  HideEffectRangeAll();
  Hud().Close(MatchBar::Score);
  Hud().Close(MatchBar::Gauges);
  // The next second shows it again.
  Hud().HideCountDown();
  if (Work().effect) Work().effect->OnClipBegan();
  Ball& ball = *Playing().ball;
  // Scale and pause of the shot's effect are put back before the ball is hidden, so that it does
  // not return with what was set before the clip.
  ball.SetScaleOfSpecialShootEffect(1);
  ball.PauseSpecialShootEffect(false);
  ball.Hide();
  f_game.ballPlay->ResetCorrectShootBallPosition(true);
  HideCharacters();
  Playing().gimmick->Hide();
  Field& field = *Playing().field;
  const FieldInfo* info = Data::GetFieldInfo(field.GetID());
  // A field without a record counts as one that does not ask for dithering at the goal.
  const bool moment = clipType == ClipType::GoalMoment && info != nullptr && info->goalClipDitherEnabled;
  const bool move = clipType == ClipType::SpecialMove;
  // The goals are masked for a special move alone, the field for a special move or a goal moment
  // that its record allows. Such a goal moment thus has the field masked and the goals not; other
  // clips clear both.
  field.SetGoalDitherMask(FieldGoal::All, move);
  moment || move ? field.EnableFieldDitherMask() : field.DisableFieldDitherMask();
}

void GameView::ShowUnnecessaryObjectsForClipPlayback(ClipType) {
  // The clip's type makes no difference here. Score, gauges and dither masks are not touched, so
  // they do not come back through this call itself.
  clipPlaying = false;
  f_game.SetGameSpeed(Playing().gameSpeed);
  ShowCharacters();
  Playing().ball->Show();
  Playing().gimmick->Show();
}

}  // namespace Orvane
