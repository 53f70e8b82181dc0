/*
 * Pages through a list of characters with a single thumbnail whose content is exchanged. Arrows
 * and swipes meet in Turn, which slides the figure out; a timer then changes the page and slides
 * it in from the other side. Page changes end in SetPageNo, which redraws the figure and then
 * calls f_turned. CreateFigure has to come before them, since they use f_figure unchecked.
 */
#include "screens/character/FigurePager.h"

#include "assets/SoundPlayers.h"
#include "masterdata/Characters.h"
#include "player/CharacterEntity.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;
using Mode = Interpolation::Mode;

namespace {

constexpr std::string_view ARROW_LEFT = "button_arrow_left", ARROW_RIGHT = "button_arrow_right";
constexpr float SLIDE = 500;
constexpr int32_t SLIDE_TIME = 3;
/// Half the height of the figure, and how far a finger moves in a tick to turn the page.
constexpr float SWIPE_HEIGHT = 100, SWIPE_DISTANCE = 10;

}  // namespace

FigurePager::FigurePager(Menu& owner, CharacterSortInfoList characters, int32_t characterID, Turned turned)
    : f_owner(owner), f_characters(characters.empty() ? GetShelfOrder(characterID) : std::move(characters)),
      f_turned(std::move(turned)) {
  // An ID that is not in the list leaves the pager on the first page. The list itself must not be
  // empty, as character() reads the entry without a check.
  if (const size_t page = FindPage(characterID); page < f_characters.size()) f_pageNo = page;
}

size_t FigurePager::FindPage(int32_t characterID) const {
  const auto found = std::ranges::find(f_characters, characterID, [](const auto& entry) { return entry->characterInfo->ID; });
  return static_cast<size_t>(found - f_characters.begin());
}

void FigurePager::CreateFigure(MenuSprite& display, float scale) {
  f_display = &display;
  for (const std::string_view arrow : {ARROW_LEFT, ARROW_RIGHT}) {
    display.SetShown(f_characters.size() > 1, arrow);
    display.SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided, arrow);
  }
  f_figure = f_owner.AddTask(MakeTask<FigureThumbnail>(FigureThumbnail::Look::Of(*character()), FigureThumbnail::Animation::Wait,
                                                       FigureThumbnail::TextureSize::Large));
  f_figure->SetRenderLayer(display.GetRenderLayer());
  f_figure->DisableButton();
  f_figure->Hook(display.GetGameObject("null_figure"), false);
  f_figure->SetScale({scale, scale, 1});
}

void FigurePager::UpdateFigure() {
  f_figure->ChangeCharacter(FigureThumbnail::Look::Of(*character()), FigureThumbnail::Animation::Wait,
                            FigureThumbnail::TextureSize::Large, false);
}

void FigurePager::ForgetTeams() const {
  for (const auto& entry : f_characters) entry->characterSaveData->ResetTeamCorrection();
}

void FigurePager::SetPageNo(size_t pageNo) {
  f_pageNo = pageNo;
  UpdateFigure();
  f_turned();
}

void FigurePager::TurnTo(int32_t characterID) {
  if (const size_t page = FindPage(characterID); page < f_characters.size()) SetPageNo(page);
}

bool FigurePager::IsTurning() const { return f_figure != nullptr && f_figure->IsPositionMoving(); }

void FigurePager::Turn(int32_t step) {
  // Refused while a slide is under way, so that quick presses do not queue several page changes.
  if (f_characters.size() < 2 || IsTurning()) return;
  // For step 1 the figure leaves towards -500 and the next one comes in from 500; for step -1 it
  // is the other way round.
  const Vector3 side(SLIDE * static_cast<float>(step), 0, 0);
  f_figure->MovePosition(-side, {SLIDE_TIME, Mode::InQuad});
  f_owner.EntryTimerEvent([this, step, side] {
    // What may be left of the outward slide has to end before the figure is put on the other side,
    // or it would go on pulling it away.
    f_figure->CancelMovePosition();
    f_figure->SetPosition(side);
    f_figure->MovePosition({}, {SLIDE_TIME, Mode::OutQuad});
    const size_t count = f_characters.size();
    // The count is added so that a step back from page 0 does not end below zero, which an
    // unsigned number cannot hold. Of five pages, page 0 and step -1 give (0 + 5 - 1) % 5 = 4.
    SetPageNo((f_pageNo + count + static_cast<size_t>(step)) % count);
  }, SLIDE_TIME);
}

bool FigurePager::OnButton(std::string_view buttonName) {
  if (buttonName != ARROW_LEFT && buttonName != ARROW_RIGHT) return false;
  Turn(buttonName == ARROW_LEFT ? -1 : 1);
  return true;
}

void FigurePager::OnTouchBegan(const Vector3& touchPosition, bool idle, std::string_view button) {
  // Only the height decides: a finger 80 above the middle is on the figure, one 120 above is not,
  // wherever it is sideways.
  const bool onFigure = f_display != nullptr &&
                        std::abs(touchPosition.y - f_display->GetPositionByAbsolute("null_swipe").y) <= SWIPE_HEIGHT;
  f_swipe.Begin(touchPosition, idle && onFigure, {&button, 1});
}

void FigurePager::OnTouching(const Vector3& touchPosition) {
  const int32_t step = f_swipe.Flick(touchPosition, SWIPE_DISTANCE);
  if (step == 0 || f_characters.size() < 2) return;
  // The arrows have this sound as their button sound; a swipe has to play it itself.
  SOUND::SE().PLAY(Define::SE::PageTurn);
  Turn(step);
}

}  // namespace Orvane
