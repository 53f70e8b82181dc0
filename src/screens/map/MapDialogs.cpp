/*
 * Builds three notices of the map: a place that is still locked, harder matches that have opened,
 * and a hidden way that was found. Each constructor hands a fixed look to the base and fills in
 * title and message, while text for single parts of the layout waits for OnMenuSpriteSet, when the
 * sprite is there. MapDialog opens the dialog in that same step, so whoever creates one need not
 * call Open.
 */
#include "screens/map/MapDialogs.h"

#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "rules/StageProgress.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::Series;

namespace {

constexpr const char* LAYOUT_VARO = "MenuPrefabs/Dialogs/dialog_trekkal_locked_varo";
constexpr const char* LAYOUT_SELIK = "MenuPrefabs/Dialogs/dialog_trekkal_locked_selikk";
constexpr const char* LAYOUT_DROVAN = "MenuPrefabs/Dialogs/dialog_trekkal_locked_drovan";
constexpr const char* LAYOUT_EVENT = "MenuPrefabs/Dialogs/dialog_1_ok";

// The layout here is only a starting value; the constructor puts the one that fits the series in
// its place.
const DialogLook AREA_LOCK{.name = "AreaLockDialog", .objectName = "AreaLockDialog", .layout = LAYOUT_VARO, .drawPriority = 10};
const DialogLook DIFFICULTY_RELEASE{.name = "DifficultyReleaseDialog", .objectName = "DifficultyReleaseDialog",
                                    .layout = "MenuPrefabs/Dialogs/dialog_trekkal_unlocked", .drawPriority = 2000};
const DialogLook STAGE_ROUTE_OPEN{
    .name = "StageRouteOpenDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_trekkal_secret_open"};

/// Each of the three stories has its own guide.
const char* LayoutOf(Series series) {
  // Events are tested first, and the ranges below rely on the order of the Series values. Among
  // the others, Series5 gives LAYOUT_SELIK, Series8 gives LAYOUT_DROVAN and Series1 falls through
  // to LAYOUT_VARO.
  if (StageProgress::IsEventSeries(series)) return LAYOUT_EVENT;
  if (series >= Series::Series4 && series <= Series::Series6) return LAYOUT_SELIK;
  return series >= Series::Series7 && series <= Series::Series9 ? LAYOUT_DROVAN : LAYOUT_VARO;
}

}  // namespace

void MapDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  Open();
}

AreaLockDialog::AreaLockDialog(Series series) : MapDialog(AREA_LOCK) {
  f_menuSpritePrefab = LayoutOf(series);
  const char* text = StageProgress::IsEventSeries(series) ? "MAP_EVENT_AREA_LOCK_DIALOG" : "MAP_AREA_LOCK_DIALOG";
  // Title and message come from a single text, so its wording must keep whatever SplitText divides
  // it by.
  SplitText(Data::GetText(text, false), f_title, f_message);
}

DifficultyReleaseDialog::DifficultyReleaseDialog(Series series) : MapDialog(DIFFICULTY_RELEASE) {
  f_title = Data::GetText("MAP_SERIES_CLEAR_DIALOG_TITLE", false);
  // Any series but these two shares the default text.
  f_message = Data::GetText(series == Series::PickUp    ? "MAP_SERIES_CLEAR_DIALOG_TEXT_EVENT"
                            : series == Series::Collabo ? "MAP_SERIES_CLEAR_DIALOG_TEXT_COLLABO"
                                                        : "MAP_SERIES_CLEAR_DIALOG_TEXT_DEFAULT",
                            false);
}

StageRouteOpenDialog::StageRouteOpenDialog(int32_t achievementID, TextType textType)
    : MapDialog(STAGE_ROUTE_OPEN), f_achievementInfo(Data::GetAchievementInfo(achievementID)), f_textType(textType) {
  f_title = Data::GetText("MAP_ROUTE_OPEN_DIALOG_ACHIEVEMENT_TITLE", false);
  f_message =
      Data::GetText(textType == TextType::Area ? "MAP_ROUTE_OPEN_DIALOG_TEXT_AREA" : "MAP_ROUTE_OPEN_DIALOG_TEXT_STAGE", false);
}

void StageRouteOpenDialog::OnMenuSpriteSet() {
  MapDialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  // When the achievement is unknown, the part keeps the text that it has in the layout.
  if (f_achievementInfo != nullptr) sprite.SetText(f_achievementInfo->GetReplacedText(), "text_condition");
  sprite.SetText(
      Data::GetText(f_textType == TextType::Area ? "MAP_ROUTE_OPEN_DIALOG_TITLE_AREA" : "MAP_ROUTE_OPEN_DIALOG_TITLE_STAGE",
                    false),
      "index_condition");
}

}  // namespace Orvane
