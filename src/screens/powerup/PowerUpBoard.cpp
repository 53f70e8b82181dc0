/*
 * Shows a board of gears under a camera, with a panel that tells what the gears raise and how
 * strong the chosen team is. The screen passes presses on to PowerUpBoardModel, which moves the
 * camera and handles the figures, and fills the panel from the board's data. The ignore count of
 * f_boardMenu is shared: while it is not zero, presses on the board's buttons are dropped, and the
 * panel and the notices set it for that. Prizes and opened boards queue up in Announce and are
 * shown one by one by UpdateNotices. LeaveBoard saves before the screen ends.
 */
#include "screens/powerup/PowerUpBoard.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Input.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/BoardEntity.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/powerup/PowerUpBoardMenu.h"
#include "screens/powerup/PowerUpBoardModel.h"
#include "script/tutorial/Tutorials.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::ToText;
using engine::Vector3;

namespace {

// f_sprites keeps this order, so the SPRITE_ indices have to match it. The footer's buttons stay
// out of the list because they go to the footer as its custom prefab.
constexpr std::array<std::string_view, 3> LAYOUTS{"MenuPrefabs/Subs/sub_common_zoom",
                                                  "MenuPrefabs/Subs/sub_team_powerupboard_detail",
                                                  "MenuPrefabs/Systems/guide_information_bar_powerupboard"};
constexpr std::string_view FOOTER_BUTTONS = "MenuPrefabs/Systems/buttons_footer_team_powerupboard";
constexpr std::string_view BUTTON_PLUS = "button_plus", BUTTON_MINUS = "button_minus", CARD = "transform";
constexpr engine::Vector2 DISK_DETAIL_POSITION_RATIO{0, 55};
constexpr int32_t PRIORITY_ZOOM = 0, PRIORITY_DETAIL = 10;
/// How much of the way to a gear the camera goes, from near to far.
constexpr std::array CENTER_SCALES{1.12f, 1.0f, 0.25f};
constexpr int32_t ZOOM_SCALE_TIME = 4, SLIDE_TIME = 5, DIALOG_TIME = 30;
constexpr float SLIDE_WIDTH = 800;
constexpr int32_t CHILD_MENU_NOTICE = 78;

/// Attackers and kicks are red, the midfield and dribbles blue, and so on.
using Colors = std::array<std::string_view, 4>;
// Both tables hold the same four colours in different places: index 0 is red for a role but blue
// for an attribute.
constexpr Colors COLORS_BY_ROLE{"button_red", "button_blue", "button_green", "button_yellow"},
    COLORS_BY_ATTRIBUTE{"button_blue", "button_green", "button_red", "button_yellow"};

// The condition under which the effect works is asked first, then the special move, then the
// parameter, each only while no colour has been found. A special move with arguments -1 and 2
// finds no role, and attribute 2 gives red. A ParameterRate on Kick + 1 gives index 1, which is
// blue. What is left over becomes yellow.
std::string_view ColorOf(const PowerUpBoardEffectInfo& info) {
  const auto find = [](const Colors& colors, int32_t index) {
    // An index outside the table is an expected answer: the empty name lets the next source have
    // its turn.
    return index >= 0 && index < std::ssize(colors) ? colors[static_cast<size_t>(index)] : std::string_view();
  };
  const PowerUpBoardEffectInfo::Effect& effect = info.effects[0];
  std::string_view color;
  using enum Define::PowerUpBoardEffectActivateCondition;
  if (info.activateCondition == FieldPosition) color = find(COLORS_BY_ROLE, info.activateConditionArgument);
  if (info.activateCondition == CharacterAttribute) color = find(COLORS_BY_ATTRIBUTE, info.activateConditionArgument);
  if (color.empty() && effect.type == Define::PowerUpBoardEffectType::SpecialMovePowerRate) {
    color = find(COLORS_BY_ROLE, effect.arguments[0]);
    if (color.empty()) color = find(COLORS_BY_ATTRIBUTE, effect.arguments[1]);
  }
  if (color.empty() && effect.type == Define::PowerUpBoardEffectType::ParameterRate)
    color = find(COLORS_BY_ROLE, effect.arguments[0] - +Define::CharacterParameterType::Kick);
  return color.empty() ? "button_yellow" : color;
}

}  // namespace

// Life

void PowerUpBoard::OnAwake() {
  SubScreen::OnAwake();
  SetName("PowerUpBoard");
  SetPlayGuide(Define::URLType::PlayGuide_TeamPowerUpBoard);
  DisableBase();
  SetFooterButtons({Footer::Button::Back, Footer::Button::Custom, Footer::Button::Recommend});
  f_teamNumber = Work().serverSaveData->GetSelectedTeamNo();
  f_boardModel = AddTask(MakeTask<PowerUpBoardModel>(*this, f_boardMenu));
  // Needs the model made just above, as it writes the camera's limits into it.
  RefreshBoardDetails(f_boardId);
  f_boardModel->SetDistanceCamera(f_boardInfo->fieldOfView);
}

void PowerUpBoard::RefreshBoardDetails(int32_t boardId) {
  f_boardId = boardId;
  // The ID must be one the data knows, since the result is dereferenced at once.
  f_boardInfo = Data::GetPowerUpBoardInfo(boardId);
  f_boardModel->SetDistanceCameraDefault(f_boardInfo->fieldOfView);
  // The model's Min takes the larger value and its Max the smaller, in whichever order the data
  // holds them: 30 and 60 give Min 60 and Max 30.
  f_boardModel->SetDistanceCameraMin(std::max(f_boardInfo->filedOfViewMin, f_boardInfo->filedOfViewMax));
  f_boardModel->SetDistanceCameraMax(std::min(f_boardInfo->filedOfViewMin, f_boardInfo->filedOfViewMax));
  f_boardModel->RefreshModelDatas(*f_boardInfo);
  HideCharacterShelf(false);
}

void PowerUpBoard::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUTS[0], LAYOUTS[1], LAYOUTS[2], FOOTER_BUTTONS}, this); }

void PowerUpBoard::OnMenuSpriteSet() {
  f_sprites = SetData(LAYOUTS, 0, Define::CONTROL_MASK_UI);
  MenuSprite& zoom = *f_sprites[SPRITE_SCALING_BUTTON];
  zoom.SetDrawPriority(PRIORITY_ZOOM);
  zoom.SetAttachMode(AttachMode::RightBottom);
  // Holes lie beside them.
  zoom.SetScale({0.8f, 0.8f, 1});
  detail().SetPositionByRatio(DISK_DETAIL_POSITION_RATIO);
  detail().SetDrawPriority(PRIORITY_DETAIL);
  f_sprites[SPRITE_INFOMATION_BAR]->SetDrawPriority(PRIORITY_DETAIL + 1);
  for (const engine::Ref<MenuSprite>& sprite : f_sprites) sprite->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
  if (Work().footer != nullptr) Work().footer->SetCustomButtonPrefab(FOOTER_BUTTONS);
  // The layout's gears count from 1, so 0 shows no cursor.
  DispDetailCursor(0);
  HideCharacterShelf(false);
  ShowZoomType();
  // The screen opens once the board stands behind it.
  Hide(0);
}

void PowerUpBoard::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  Show(0);
  SetDetailMessages();
  SetNowZoomCamera();
}
void PowerUpBoard::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::POWERUP_BOARD_AWAKE);
}

void PowerUpBoard::OnUpdate() {
  SubScreen::OnUpdate();
  if (!IsOpened()) return;
  CenterScaleChanger();
  UpdateNotices();
  if (!f_detailAway) return;
  // While the panel is away, presses on the board are held off anew each tick. A tap higher than
  // half the panel's height below its position brings it back; a press on the footer does so
  // through OnButtonDecidedEndOfFooter.
  f_boardMenu.SetIgnoreHitCount();
  const TouchPanel& panel = *input()->touchPanel();
  if (panel.IsTapped() &&
      panel.GetTouchPosition(TouchPanel::PositionType::View).y > detail().GetPosition().y - detail().GetSize().y / 2)
    CloseSpriteDiskDetailSelect();
}

/// Who sits where goes along with the next save in any case; on the way out the player waits for it.
void PowerUpBoard::LeaveBoard() {
  // A second press while the save is under way must not start another.
  if (std::exchange(f_leaving, true)) return;
  DisableAllButton();
  ServerSaveData& player = *Work().serverSaveData;
  // The team reached with the arrows becomes the selected one only here, before the save, so that
  // it goes along.
  if (player.GetSelectedTeamNo() != f_teamNumber) WorkArea::SelectTeam(f_teamNumber);
  if (Work().network == nullptr) return Leave(EXIT_CODE_HOME);
  // The callback takes whatever result it is given, so a save that fails does not keep the player
  // here.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](auto&&...) { Leave(EXIT_CODE_HOME); }));
}

// Buttons

void PowerUpBoard::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (f_boardMenu.GetIgnoreHitCount() != 0 || f_boardMenu.IsShowBoardSelect()) return;
  constexpr std::string_view GEAR = "button_detail_";
  if (buttonName == "button_arrow_left") SlideOut(-1);
  if (buttonName == "button_arrow_right") SlideOut(1);
  if (buttonName == BUTTON_PLUS) Zoom(-1);
  if (buttonName == BUTTON_MINUS) Zoom(1);
  if (buttonName == "bar_Left") f_boardModel->FigureHoleSelectStep(-1);
  if (buttonName == "bar_Right") f_boardModel->FigureHoleSelectStep(1);
  if (!buttonName.starts_with(GEAR)) return;
  // The name button_detail_3 gives gear 3, counted from 1. A tail that is not a number is ignored.
  if (const auto gear = engine::ParseNumber<int32_t>(buttonName.substr(GEAR.size()))) f_boardModel->SetCameraTarget(*gear);
}

void PowerUpBoard::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // The order decides what a press means. With the panel away, a button only brings it back. An
  // open board list then takes the press to close itself, and an open shelf does so unless the
  // button is Recommend. Only when none of these applies does Back leave the board.
  if (f_detailAway) return CloseSpriteDiskDetailSelect();
  if (!f_boardMenu.IsReady() || f_boardMenu.GetIgnoreHitCount() != 0 || IsWipePlaying() || DialogUseCheck() || f_leaving) return;
  if (f_boardMenu.IsShowBoardSelect() || button == Footer::Button::Custom) return f_boardMenu.ToggleBoardSelect();
  if (button == Footer::Button::Recommend) return f_boardModel->RecommendFigures();
  if (f_boardModel->GetPhase() == PowerUpBoardModel::PHASE_SHELF) return f_boardModel->CloseShelf();
  if (button == Footer::Button::Back) LeaveBoard();
}

void PowerUpBoard::ShowFooter(bool shelf) {
  Footer* footer = Work().footer;
  if (footer == nullptr || !IsOpened()) return;
  // The board's three buttons and the shelf's Close replace each other, so both sides are switched
  // together. Close must not stay once the shelf has gone.
  for (const Footer::Button button : {Footer::Button::Back, Footer::Button::Custom, Footer::Button::Recommend})
    shelf ? footer->Close(button, 0, true) : footer->Open(button, 0, true);
  shelf ? footer->Open(Footer::Button::Close, 0, true) : footer->Close(Footer::Button::Close, 0, true);
}

// Zoom

float PowerUpBoard::GetDistance(ZoomType zoomType) const {
  // The field called Max belongs to the nearest step and the one called Min to the farthest.
  return zoomType == ZoomType::ZoomIn    ? f_boardInfo->filedOfViewMax
         : zoomType == ZoomType::ZoomOut ? f_boardInfo->filedOfViewMin
                                         : f_boardInfo->fieldOfView;
}
void PowerUpBoard::MoveCameraDistance(float distance) {
  f_boardModel->MoveDistanceCamera(distance, ZOOM_SCALE_TIME, Interpolation::Mode::Sub);
}
void PowerUpBoard::SetNowZoomCamera() { MoveCameraDistance(GetDistance(f_zoomType)); }
void PowerUpBoard::SetZoomInCamera() { MoveCameraDistance(GetDistance(ZoomType::ZoomIn)); }

void PowerUpBoard::Zoom(int32_t step) {
  // Plus passes -1 and minus passes 1. At either end the clamp gives back the present step, and
  // the method returns without touching the camera.
  const auto next = static_cast<ZoomType>(std::clamp(+f_zoomType + step, +ZoomType::ZoomIn, +ZoomType::ZoomOut));
  if (f_shelfOpen || next == f_zoomType) return;
  f_zoomType = next;
  ShowZoomType();
  // Sets the same target again, after ShowZoomType has given the model the new centre scale.
  f_boardModel->SetCameraTarget(f_boardModel->GetCameraTarget());
}

void PowerUpBoard::ShowZoomType() {
  f_sprites[SPRITE_SCALING_BUTTON]->InvalidateButton(f_zoomType == ZoomType::ZoomIn, BUTTON_PLUS);
  f_sprites[SPRITE_SCALING_BUTTON]->InvalidateButton(f_zoomType == ZoomType::ZoomOut, BUTTON_MINUS);
  // The zoom type is the index, so the table has to keep the order of the enum: the nearest step
  // goes 1.12 of the way to a gear, slightly past it, and the farthest only a quarter.
  f_boardModel->SetCenterScale(CENTER_SCALES[static_cast<size_t>(f_zoomType)]);
}

/// Two fingers leave the camera anywhere: the nearest step is the one from which the buttons go on.
void PowerUpBoard::CenterScaleChanger() {
  if (!input()->IsPinching() || f_shelfOpen) return;
  constexpr std::array STEPS{ZoomType::ZoomIn, ZoomType::Default, ZoomType::ZoomOut};
  const float distance = f_boardModel->GetDistanceCamera();
  // With steps at 30, 45 and 60, a camera left at 50 is 5 away from the middle one and 10 from the
  // far one, so Default is taken. On a tie min_element keeps the first, which is the nearer step.
  f_zoomType =
      *std::ranges::min_element(STEPS, {}, [&](ZoomType zoomType) { return std::abs(GetDistance(zoomType) - distance); });
  ShowZoomType();
}

// What the gears raise

void PowerUpBoard::OpenSpriteDiskDetail() {
  // A panel whose last animation was "open" is left alone, so repeated calls do not restart it. It
  // also stays as it is before the sprites are set and once the player is leaving.
  if (IsLayoutSet() && IsOpened() && !f_leaving && detail().GetAnimationName() != "open") detail().PlayAnimation("open");
}
void PowerUpBoard::CloseSpriteDiskDetail() { detail().PlayAnimation("close"); }

void PowerUpBoard::OpenSpriteDiskDetailSelect() {
  // Sends the panel away, and CloseSpriteDiskDetailSelect brings it back. f_detailAway lets each
  // act once until the other has run, and the ignore count keeps the same touch from also pressing
  // a button on the board.
  if (std::exchange(f_detailAway, true)) return;
  CloseSpriteDiskDetail();
  f_boardMenu.SetIgnoreHitCount();
}
void PowerUpBoard::CloseSpriteDiskDetailSelect() {
  if (!std::exchange(f_detailAway, false)) return;
  OpenSpriteDiskDetail();
  f_boardMenu.SetIgnoreHitCount();
}

void PowerUpBoard::DispDetailCursor(int32_t index) {
  if (!IsLayoutSet()) return;
  // An index outside 1 to GEAR_NUM hides all cursors.
  for (int32_t gear = 1; gear <= PowerUpBoardInfo::GEAR_NUM; ++gear)
    detail().SetShown(gear == index, {"anim_cursor", "button_detail_" + ToText(gear)});
}

void PowerUpBoard::SetDetailMessages() {
  if (!IsLayoutSet()) return;
  TakeBars(f_boardInfo->name);
  SetTeamCard();
  for (int32_t gear = 0; gear < PowerUpBoardInfo::GEAR_NUM; ++gear) {
    // Gears count from 0 in the data and from 1 in the layout: gear 0 fills button_detail_1 and
    // text_gear_1. Those without effect info are skipped, and GetEffectText relies on that.
    const BoardEffect& effect = GetPowerUpBoard(f_boardId).GetGearEffect(gear);
    if (effect.info == nullptr) continue;
    detail().SetImage(ColorOf(*effect.info), {"button", "button_detail_" + ToText(gear + 1)});
    detail().SetText(GetEffectText(gear), {"text_full_link", "text_gear_" + ToText(gear + 1)});
  }
}

/// A gear that is not full raises nothing; its prize is that of the lowest rank.
std::string PowerUpBoard::GetEffectText(int32_t gearNo) const {
  const BoardEntity& board = GetPowerUpBoard(f_boardId);
  const BoardEffect& effect = board.GetGearEffect(gearNo);
  // Here the value is an item's ID, so the item's name takes the place of ${0}. A linked board
  // takes its lowest prize from the table for linked boards. An item the data does not know gives
  // an empty text.
  if (effect.info->effects[0].type == Define::PowerUpBoardEffectType::ItemGet) {
    const PowerUpBoardGearInfo& gear = *f_boardInfo->gearInfos[static_cast<size_t>(gearNo)];
    const int32_t lowest = (board.IsLinked() ? gear.linkEffectValues : gear.effectValues)[0][Define::Rarity::E];
    const ItemInfo* item = Data::GetItemInfo(effect.enabled ? effect.values[0] : lowest);
    return item != nullptr ? engine::Replace(effect.info->name, "${0}", item->name) : std::string();
  }
  // Each value replaces the mark with its index. With 12 and 5, "${0} / ${1}" becomes "12 / 5", or
  // "0 / 0" while the gear is not enabled.
  std::string text = effect.info->name;
  for (size_t i = 0; i < effect.values.size(); ++i)
    text = engine::Replace(text, "${" + ToText(i) + "}", ToText(effect.enabled ? effect.values[i] : 0));
  return text;
}

// The team that gains by it

void PowerUpBoard::SetTeamCard() {
  // This is the team reached with the arrows, which may differ from the selected one until
  // LeaveBoard. An unknown number leaves the card as it was.
  const auto* team = Work().serverSaveData->teamDictionary.Find(f_teamNumber);
  if (team == nullptr) return;
  const TeamParam param(f_teamNumber);
  detail().SetNameText((*team)->teamName.value(), "text_team_name");
  detail().SetText(ToText(param.CalcTeamPower(TeamParam::MemberCategory::All, true), "#,##0"), "text_team_power_total");
  // The part named text_team_level gets the power of the Main members, not a level.
  detail().SetText(ToText(param.CalcTeamPower(TeamParam::MemberCategory::Main, true), "#,##0"), "text_team_level");
  // The pictures count from 01, so team 0 gets team_number_01.
  detail().SetImage("team_number_" + ToText(f_teamNumber + 1, "00"), "team_number");
}

void PowerUpBoard::SlideOut(int32_t step) {
  const auto num = static_cast<int32_t>(Work().serverSaveData->teamDictionary.size());
  // The number of teams is tested before the flag is set; with a single team no slide would follow
  // to clear it. After that, presses are dropped until SlideIn has ended.
  if (num < 2 || std::exchange(f_teamSliding, true)) return;
  // Adding num keeps the left end from going negative: with 5 teams, -1 from team 0 gives 4, and 1
  // from team 4 gives 0. This needs team numbers that run from 0 without a gap.
  f_teamNumber = (f_teamNumber + step + num) % num;
  detail().Hide("button_arrow_*");
  // A step of 1 sends the card to -800, and SlideIn brings it back from 800; a step of -1 does the
  // reverse.
  const float way = -SLIDE_WIDTH * static_cast<float>(step);
  detail().MovePosition({way, 0, 0}, {SLIDE_TIME, Interpolation::Mode::InOutSine}, CARD);
  // Waits one tick longer than the slide, so the text changes and the card jumps across only after
  // it has moved aside.
  EntryTimerEvent([this, way] {
    SetTeamCard();
    detail().SetPosition(Vector3{-way, 0, 0}, CARD);
    SlideIn();
  }, SLIDE_TIME + 1);
}
void PowerUpBoard::SlideIn() {
  detail().MovePosition({}, {SLIDE_TIME, Interpolation::Mode::InOutSine}, CARD);
  // The arrows and further steps come back only once the card has had time to reach its place.
  EntryTimerEvent([this] {
    detail().Show("button_arrow_*");
    f_teamSliding = false;
  }, SLIDE_TIME + 1);
}

// What has happened

void PowerUpBoard::Announce(const BoardProgress& progress) {
  // Nothing opens here. Prizes are queued before opened boards, and UpdateNotices keeps that
  // order.
  for (const BoardProgress::Prize& prize : progress.prizes) {
    f_notices.emplace_back(MakeTask<ItemGetDialog>(
        std::vector<ItemGetDialog::GotItemInfo>{{prize.itemID, prize.num}},
        Data::GetText(prize.received ? "POWERUP_BOARD_OPEN_DIALONGS_GET_ITEM" : "POWERUP_BOARD_MAIL_DETAIL", true),
        Data::GetText("POWERUP_BOARD_OPEN_DIALONGS_GET_ITEM2", true)));
    f_itemSaveFlag = true;
  }
  for (const PowerUpBoardInfo* board : progress.opened)
    f_notices.emplace_back(
        MakeTask<OKDialog>(engine::Replace(Data::GetText("POWERUP_BOARD_DIALOG_TEXT", true), "{0}", board->name)));
  // A new call starts the wait again, also for notices that were queued before.
  f_dialogTimer = DIALOG_TIME;
}

void PowerUpBoard::UpdateNotices() {
  if (f_dialog != nullptr && f_dialog->IsExited()) f_dialog = nullptr;
  if (DialogUseCheck()) f_boardMenu.SetIgnoreHitCount();
  // The timer counts only while a notice waits and no dialog is open. From 30, the thirtieth such
  // tick reaches 0 and opens the first. It then stays at or below 0, so the next one follows as
  // soon as the one before has gone, unless Announce sets it again.
  if (f_notices.empty() || f_dialog != nullptr || --f_dialogTimer > 0) return;
  // One save covers all prizes queued since the last one, and it is started before the dialog is
  // shown.
  if (std::exchange(f_itemSaveFlag, false) && Work().network != nullptr) SavePlayerData({}, -1, Network::IconType::Small);
  f_dialog = f_notices.front();
  f_notices.pop_front();
  CreateChildMenu(AddTask(f_dialog), CHILD_MENU_NOTICE);
  // The notice shown has left the queue by now, so this asks whether another one follows it.
  if (!f_notices.empty()) f_dialog->ShowBaseAtClose();
}

}  // namespace Orvane
