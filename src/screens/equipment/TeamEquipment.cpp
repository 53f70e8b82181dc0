/*
 * Lets the player move equipment between a list and the team card by holding and dragging, and
 * saves on the way out. The card belongs to another screen: it is borrowed with its callbacks when
 * the layouts are set, and returned on closing or destruction. f_touch holds the state of one
 * drag, from the first touch to Drop or InitTouch, and CanTouch guards the ways in. A piece taken
 * from the card is off the card while it is carried, so whatever breaks off a drag has to go
 * through PutBack.
 */
#include "screens/equipment/TeamEquipment.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Text.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Items.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/records/RecordManager.h"
#include "screens/equipment/EquipmentSortWindow.h"
#include "screens/home/Header.h"
#include "screens/items/RewardDetail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Dialog.h"
#include "ui/InformationBar.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using engine::Vector2;
using engine::Vector3;
using Category = Define::EquipmentCategory;

namespace {

// OnMenuSpriteSet picks the sprites by their place in this array, so the order counts.
constexpr std::array<std::string_view, 5> LAYOUTS{
    "MenuPrefabs/Subs/sub_common_background_0", "MenuPrefabs/Subs/sub_team_equipment_board",
    "MenuPrefabs/Systems/child_item_0_simple", "MenuPrefabs/Effects/effect_drag_cancel",
    "MenuPrefabs/Systems/button_simple_recommend"};
constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_item_equipment",
                           CUSTOM_BUTTONS = "MenuPrefabs/Systems/buttons_footer_team_equipment";
constexpr std::string_view LIST = "scroll_view", SORT_BUTTON = "button_simple_recommend";
/// The cells of a row; on the bar below, the kinds of equipment.
constexpr std::array<std::string_view, TeamEquipment::LIST_BUTTON_NUM> ListButtonNames{"button_1", "button_2", "button_3",
                                                                                       "button_4"};
constexpr std::array<std::string_view, 2> StatusNames{"text_status_0", "text_status_1"};
/// The higher, the further in front stands what the member wears.
constexpr std::array<int32_t, Define::TEAM_MEMBER_NUM> MemberPriorities{2, 3, 4, 5, 6, 1};
// A member with priority 2 puts a piece at 1,700,000 - 200,000 = 1,500,000 plus its sort number,
// one with priority 6 at 1,100,000. Free pieces start at 9,000,000, behind everything worn. The
// groups stay apart as long as sort numbers lie below 100,000.
constexpr int32_t ORDER_GROUP = 100'000, ORDER_WORN = 1'700'000, ORDER_FREE = 9'000'000;

constexpr int32_t CHILD_MENU_REWARD_DETAIL_DIALOG = 100, CHILD_MENU_RELEASE = 110, CHILD_MENU_SET_NOT_DIALOG = 130,
                  CHILD_MENU_SORT = 140;
/// Over the shelf of characters, and below the card.
constexpr int32_t DRAW_PRIORITY_BACKGROUND = 5, DRAW_PRIORITY_BASE = 6, DRAW_PRIORITY_ITEM = 1200;
/// From the upper edge of the screen to the middle of the card.
constexpr float CARD_PLACE = -272;
// Both are counted in timer ticks, not in seconds.
constexpr int32_t TIME_ITEM_SCALE = 5, TIME_GUIDE_MESSAGE_SHOW = 120;
const Vector3 CARRIED{1.2f, 1.2f, 1}, OVER_AREA{0.6f, 0.6f, 1};
/// A piece is seen above the finger.
const Vector3 HOLD{0, 30, 0};

}  // namespace

// Life

TeamEquipment::TeamEquipment() = default;
TeamEquipment::~TeamEquipment() = default;

void TeamEquipment::OnAwake() {
  SubScreen::OnAwake();
  SetName("TeamEquipment");
  SetPlayGuide(Define::URLType::PlayGuide_TeamEquipment);
  DisableBase();
  SetFooterButtons({Footer::Button::Back, Footer::Button::Custom});
  TakeBars(Data::GetText("TEAM_HEADER_TITLE_EQUIPMENT", true));
  // The cast is unchecked: the card that Screens holds must be of the equipped kind.
  f_card = static_cast<EquippedPlayerTeamCard*>(Screens().playerTeamCard.get());
}

void TeamEquipment::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  resourceLoader()->LoadRsPrefab({ROW, CUSTOM_BUTTONS}, this);
}

void TeamEquipment::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(LAYOUTS);
  sprites[0]->SetDrawPriority(DRAW_PRIORITY_BACKGROUND);
  f_board = sprites[1];
  f_board->SetDrawPriority(DRAW_PRIORITY_BASE);
  f_board->SetAttachMode(AttachMode::Top);
  // Long screens show more of the list.
  f_board->SetSize(f_board->GetSize(LIST) + Vector2(0, 2 * GetResolutionDifference().y), LIST);
  f_item = sprites[2];
  f_cancelEffect = sprites[3];
  // Both are drawn in the header's layer, and stay hidden until a piece is taken up or let go.
  for (MenuSprite* sprite : {f_item.get(), f_cancelEffect.get()}) {
    sprite->SetRenderLayer(Define::RENDER_LAYER_HEADER);
    sprite->SetDrawPriority(DRAW_PRIORITY_ITEM);
    sprite->Hide();
  }
  f_sortButton = sprites[4];
  if (Work().header) Work().header->SetLeftButton(f_sortButton);
  else f_sortButton->Hide();
  BorrowCard();
  // The list has to be filled first, because the number of rows is worked out from it.
  ResetItemList();
  UpdateItemList();
  if (Work().footer) Work().footer->SetCustomButtonPrefab(CUSTOM_BUTTONS);
  Open();
}

void TeamEquipment::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo != 0) return;
  InitTouch();
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::EQUIPMENT_OPENED);
}

void TeamEquipment::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo != 0) return;
  // A drag that is still going on ends here, while the card is still in its equipment mode.
  InitTouch();
  ReturnCard();
}

void TeamEquipment::OnDestroy() {
  SubScreen::OnDestroy();
  // Does nothing if OnClose has returned the card already; it matters when the screen is destroyed
  // without having been closed.
  ReturnCard();
  if (Work().header) Work().header->ResetLeftButton();
}

void TeamEquipment::OnSignal(int32_t signalCode) {
  // The shop sells equipment.
  if (signalCode == Define::SIGNAL_SHOP_END && f_board != nullptr) RenewItemList();
}

// The card

void TeamEquipment::BorrowCard() {
  f_cardBorrowed = true;
  // Kept before they are replaced below, and handed back by ReturnCard.
  f_lastCallbacks = f_card->GetCallbacks();
  f_card->ChangeExtendMode(EquippedPlayerTeamCard::ExtendMode::Equip);
  f_card->ShowPageGuide(true);
  f_card->DisableNameChange();
  f_card->EnableCharacterDetail();
  f_card->SetAttachMode(AttachMode::Top);
  f_card->SetPositionOffset({0, CARD_PLACE, 0});
  f_card->SetPosition({});
  TeamCard::Callbacks callbacks;
  // A piece in the hand goes back to the team it came from before the card moves on. The flag then
  // keeps touches out until the new team has arrived.
  callbacks.moveOutStart = TeamCard::Callback::Weak(this, [this] {
    InitTouch();
    f_teamMoving = true;
  });
  callbacks.moveInEnded = TeamCard::Callback::Weak(this, [this] {
    f_teamMoving = false;
    // Another team has other wearers, so the order of the list is worked out anew.
    WorkArea::SelectTeam(f_card->GetCurrentTeamNo());
    ResetItemList();
    UpdateItemList();
  });
  f_card->SetCallbacks(std::move(callbacks));
}

void TeamEquipment::ReturnCard() {
  // The flag falls on the first call, so the card's mode and callbacks are given back once and not
  // overwritten later.
  if (f_card == nullptr || !std::exchange(f_cardBorrowed, false)) return;
  // Has to come while the card still shows the team from which the piece was taken.
  PutBack();
  f_card->SetEquipmentCategory(Category::None);
  f_card->ChangeExtendMode(EquippedPlayerTeamCard::ExtendMode::Info);
  f_card->EnableNameChange();
  f_card->SetAttachMode(AttachMode::Center);
  f_card->SetPositionOffset({});
  f_card->SetCallbacks(std::move(f_lastCallbacks));
}

// What the team wears

bool TeamEquipment::CanItemSet(Area equipmentArea, const Equipment& equipmentEntity) const {
  // Nothing to put on, or nowhere to put it, counts as allowed; Drop relies on this for empty
  // places.
  if (equipmentArea == Area::None || equipmentEntity == nullptr) return true;
  // Areas go in pairs, and flipping the lowest bit gives the other one of the pair: 4 becomes 5
  // and 5 becomes 4.
  const Equipment beside = f_card->GetEquipment(static_cast<Area>(static_cast<int32_t>(equipmentArea) ^ 1));
  // A pair may not hold two pieces of one category. The same piece is no conflict with itself:
  // when a member's two pieces swap places, the displaced one is still found beside its new area.
  return beside == nullptr || beside == equipmentEntity ||
         EquippedPlayerTeamCard::GetItemCategoryID(beside->ID()) !=
             EquippedPlayerTeamCard::GetItemCategoryID(equipmentEntity->ID());
}

bool TeamEquipment::SetEquipment(Area equipmentArea, const Equipment& equipmentEntity) {
  if (!f_card->SetEquipment(equipmentArea, equipmentEntity)) return false;
  // Recorded just when the card has accepted the piece.
  RecordManager::RecordEquippedItem(equipmentEntity->ID());
  UpdateItems();
  return true;
}

// The rows are redrawn but not sorted again, so the list does not jump under the player's finger.
void TeamEquipment::ResetEquipment(const Equipment& equipmentEntity) {
  f_card->ResetEquipment(equipmentEntity);
  UpdateItems();
}

// The list

int32_t TeamEquipment::GetOrder(const Equipment& equipmentEntity) const {
  const ItemInfo* item = Data::GetItemInfo(equipmentEntity->ID());
  // A piece without item data sorts as 0 within its group.
  const int32_t sort = item != nullptr ? item->sort : 0;
  const std::shared_ptr<CharacterEntity> wearer = f_card->GetEquippedCharacter(equipmentEntity);
  if (wearer == nullptr) return sort + ORDER_FREE;
  // With sort number 40, worn by the member whose priority is 6: 40 + 1,700,000 - 600,000 =
  // 1,100,040.
  return sort + ORDER_WORN - MemberPriorities[static_cast<size_t>(f_card->GetMemberNo(wearer->ID()))] * ORDER_GROUP;
}

void TeamEquipment::ResetItemList() {
  f_equipmentItemList.clear();
  // Without a category everything owned is listed, otherwise just the pieces whose category ID
  // matches.
  for (const Equipment& piece : Work().serverSaveData->equipmentList)
    if (f_equipmentCategory == Category::None ||
        EquippedPlayerTeamCard::GetItemCategoryID(piece->ID()) == Data::EquipmentCategoryIDs[+f_equipmentCategory])
      f_equipmentItemList.push_back({piece, GetOrder(piece)});
  // This first sort still shows after the second: both are stable, so pieces that are equal by the
  // player's choice stay in the order of their sort numbers.
  std::ranges::stable_sort(f_equipmentItemList, {}, &EquipmentItem::order);
  SortAsChosen();
  f_card->SetEquipmentCategory(f_equipmentCategory);
}

void TeamEquipment::SortAsChosen() {
  using Type = EquipmentSortWindow::SortType;
  const EquipmentSort& sort = Work().localSaveData->equipmentSort;
  const auto isLess = [type = static_cast<Type>(sort.sortType)](const EquipmentEntity& a, const EquipmentEntity& b) {
    if (type == Type::Level) return a.limitBreakCount() < b.limitBreakCount();
    // The numbers of pieces grow with each that comes in.
    if (type == Type::GetDate) return a.uniqueID.value() < b.uniqueID.value();
    // Pieces without data count as less than those with data and as equal among themselves, which
    // keeps the comparison consistent for the sort.
    if (a.info() == nullptr || b.info() == nullptr) return a.info() == nullptr && b.info() != nullptr;
    // Rank, and any stored value not handled above, compares by rarity.
    return type == Type::Name ? a.info()->name < b.info()->name : a.info()->rarity < b.info()->rarity;
  };
  std::ranges::stable_sort(f_equipmentItemList, [&](const EquipmentItem& a, const EquipmentItem& b) {
    // The player's choice holds within a group only: 1,100,040 and 1,100,900 are both in group 11
    // and compared by it, while group 15 comes after them whatever is chosen.
    if (a.order / ORDER_GROUP != b.order / ORDER_GROUP) return a.order < b.order;
    // Descending swaps the two sides instead of negating the result, so equal pieces stay equal
    // and a strict order is kept.
    return sort.order == SortOrder::Ascend ? isLess(*a.equipmentEntity, *b.equipmentEntity)
                                           : isLess(*b.equipmentEntity, *a.equipmentEntity);
  });
}

void TeamEquipment::UpdateItemList() {
  // Rounded up: 9 pieces in rows of 4 need (9 + 3) / 4 = 3 rows.
  const auto rows = static_cast<int32_t>((f_equipmentItemList.size() + LIST_BUTTON_NUM - 1) / LIST_BUTTON_NUM);
  for (const engine::Ref<MenuSprite>& row : SetList(*f_board, ROW, LIST_SPRITE_NUM, rows, LIST)) {
    row->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
    row->SetInvalidatedButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
  }
  f_board->SetText(Data::GetText("TEAM_EQUIPMENT_NONE", true), "text_message");
  f_board->SetShown(rows == 0, "text_message");
}

void TeamEquipment::RenewItemList() {
  // Read before the list is rebuilt and set again afterwards, so that the player stays where he
  // was.
  const float place = f_board->GetScrollValue(LIST);
  ResetItemList();
  UpdateItemList();
  f_board->SetScrollValue(place, LIST);
}

void TeamEquipment::UpdateItems() {
  // Fills the existing row sprites again from the list as it stands. Neither order nor number of
  // rows changes; that takes ResetItemList and UpdateItemList.
  for (const engine::Ref<MenuSprite>& row : GetMenuSprites(GROUP_LIST))
    OnScrolling(row, f_board->GetScrollIndexOfItem(row, LIST));
}

void TeamEquipment::OnScrolling(MenuSprite* row, int32_t index) {
  // Row sprites that stand for no row at the moment come with a negative index.
  if (index < 0) return;
  for (size_t cell = 0; cell < ListButtonNames.size(); ++cell) {
    const size_t item = static_cast<size_t>(index) * ListButtonNames.size() + cell;
    ShowItem(*row, ListButtonNames[cell], item < f_equipmentItemList.size() ? &f_equipmentItemList[item] : nullptr);
  }
}

void TeamEquipment::ShowItem(MenuSprite& row, std::string_view cell, const EquipmentItem* item) {
  // Rows are used again for other pieces, so showing and hiding are both set on each pass.
  row.SetShown(item != nullptr, cell);
  if (item == nullptr) return;
  const EquipmentEntity& piece = *item->equipmentEntity;
  const auto show = [&](const std::string& texture, std::string_view part) {
    SetPicture(row, texture, {part, cell});
  };
  if (const EquipmentInfo* info = piece.info()) {
    show("Textures/Items/" + info->iconFileName, "texture_item");
    row.SetText(info->name, {"text_name", cell});
    for (size_t i = 0; i < StatusNames.size(); ++i) {
      const EquipmentInfo::Effect& effect = info->effects[i];
      // An empty text wipes what the cell showed for an earlier piece.
      row.SetText(effect.type == Define::EquipmentEffectType::None ? std::string() : effect.GetEffectText(0),
                  {StatusNames[i], cell});
    }
    row.SetShown(info->conditionOhterType == Define::EquipmentConditionOhterType::CharacterID, {"guide_restricted", cell});
  }
  const std::shared_ptr<CharacterEntity> wearer = f_card->GetEquippedCharacter(item->equipmentEntity);
  if (wearer != nullptr && wearer->info()->figureInfo != nullptr)
    show(wearer->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256), "texture_seal");
  for (const std::string_view part : {"select_mark", "equip_character", "base_2"}) row.SetShown(wearer != nullptr, {part, cell});
  row.SetShown(wearer == nullptr, {"base_1", cell});
  // The cell of the carried piece is disabled. It comes back with the first redraw after f_touch
  // has been emptied, which is why InitTouch redraws last.
  item->equipmentEntity == f_touch.piece ? row.DisableButton(cell) : row.EnableButton(cell);
}

TeamEquipment::Equipment TeamEquipment::FindItem(int32_t itemIndex, std::string_view buttonName) const {
  const auto cell = std::ranges::find(ListButtonNames, buttonName);
  // A button that is no cell finds nothing, just like a place past the end of the list.
  if (itemIndex < 0 || cell == ListButtonNames.end()) return nullptr;
  const size_t item =
      static_cast<size_t>(itemIndex) * ListButtonNames.size() + static_cast<size_t>(cell - ListButtonNames.begin());
  // The reverse of OnScrolling: button_3 in row 2 is piece 2 * 4 + 2 = 10.
  return item < f_equipmentItemList.size() ? f_equipmentItemList[item].equipmentEntity : nullptr;
}

void TeamEquipment::SetCategory(Category category) {
  f_equipmentCategory = category;
  // The footer's buttons stand in the order of the categories, so the index alone tells which one
  // to light up; None lights up none of them.
  for (size_t i = 0; i < ListButtonNames.size() && Work().footer; ++i)
    Work().footer->SetCustomButtonImage(static_cast<int32_t>(i) == +category, ListButtonNames[i]);
  ResetItemList();
  UpdateItemList();
}

// A piece in the hand

bool TeamEquipment::CanTouch() const {
  // Asked again on every step of a drag and not just at its start, so a team change, a save or an
  // open dialog also stops the piece from moving.
  return CanMenuTouch() && !f_teamMoving && !f_saving && !f_card->IsTeamChanging() && GetNumChildMenus() == 0;
}

void TeamEquipment::OnScrollButtonTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                          int32_t touchingTime) {
  // A finger that has moved by then scrolls the list.
  if (touchingTime != TIME_ITEM_MOVE_START || f_touch.piece != nullptr || f_board->IsScrolling(LIST) || !CanTouch()) return;
  // No area is noted for a piece from the list, and PutBack leaves it alone: it has not been taken
  // off anybody yet.
  f_touch = {.mode = PickupMode::List, .piece = FindItem(itemIndex, buttonName)};
  if (f_touch.piece == nullptr) return;
  SOUND::SE().PLAY(Define::SE::Touches);
  TakeUp();
}

void TeamEquipment::OnScreenTouchBegan(const Vector3& touchPosition) {
  if (f_touch.piece != nullptr || !CanTouch()) return;
  const Area area = f_card->GetHitEquipmentArea(input()->touchPanel()->GetTouchPointOnScreen());
  // Nothing is taken yet. The area is remembered, and the piece follows once the finger has rested
  // long enough.
  f_touch = {.mode = area != Area::None ? PickupMode::Card : PickupMode::None, .from = area};
}

void TeamEquipment::OnScreenTouching(const Vector3& touchPosition) {
  if (!CanTouch()) return;
  // The count runs on past the limit, so a finger that has strayed from its area can still pick up
  // the piece by coming back.
  if (f_touch.piece == nullptr && f_touch.mode == PickupMode::Card && ++f_touch.time >= TIME_ITEM_MOVE_START) TakeFromCard();
  if (f_touch.piece != nullptr) MoveItem(touchPosition);
}

void TeamEquipment::TakeFromCard() {
  if (f_card->GetHitEquipmentArea(input()->touchPanel()->GetTouchPointOnScreen()) != f_touch.from) return;
  SOUND::SE().PLAY(Define::SE::Nice);
  f_touch.piece = f_card->GetEquipment(f_touch.from);
  // An empty area ends the attempt; with the mode set to None it is not tried again during this
  // touch.
  if (f_touch.piece == nullptr) {
    f_touch.mode = PickupMode::None;
    return;
  }
  // Taken off at once, while f_touch.from remembers where it belongs. Until Drop or PutBack the
  // card does not have it.
  ResetEquipment(f_touch.piece);
  TakeUp();
}

void TeamEquipment::TakeUp() {
  SetItemIcon(*f_item, f_touch.piece->ID(), 0, Define::TextureSize::X256);
  f_item->SetScale(CARRIED);
  f_item->Hide({"guide", "cross"});
  f_item->Show("cross");
  f_item->Show();
  f_cancelEffect->Hide();
  // Scrolling, changing the team and opening details would get in the way of the drag. InitTouch
  // lifts these locks again, so each way out has to end there.
  f_board->DisableScroll(LIST);
  f_card->DisableTeamChange();
  f_card->DisableCharacterDetail();
  f_card->ResetSelectedEquipmentArea();
  UpdateItems();
  // Puts the piece at the finger right away instead of waiting for the next movement.
  MoveItem(input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::View));
}

void TeamEquipment::MoveItem(const Vector3& position) {
  f_item->SetPosition(position + HOLD);
  // What counts is the point under the finger, not the picture, which is drawn a little higher.
  f_card->UpdateSelectedEquipmentArea(input()->touchPanel()->GetTouchPointOnScreen(), true);
  const Area over = f_card->GetSelectedEquipmentArea();
  // The rest runs when the area changes. Otherwise the scaling would start anew and the sound
  // would repeat on each touch update.
  if (over == std::exchange(f_touch.over, over)) return;
  f_item->MoveScale(over == Area::None ? CARRIED : OVER_AREA, {TIME_ITEM_SCALE});
  if (over != Area::None) SOUND::SE().PLAY(Define::SE::Select);
  // Everything can be put on, but not everything is of use to everybody.
  const std::shared_ptr<CharacterEntity> wearer = f_card->GetCharacterEntity(f_card->GetCharacterInEquipmentArea(over));
  // A hint and no refusal: Drop does not ask CanEquip.
  f_item->SetShown(wearer != nullptr && !wearer->CanEquip(f_touch.piece->ID()), {"guide", "cross"});
}

void TeamEquipment::OnScreenTouchEnded(const Vector3& touchPosition) {
  // A piece that was refused waits until the player has read why.
  if (GetNumChildMenus() > 0) return;
  if (f_touch.piece != nullptr) Drop();
  else f_touch = {};
}

void TeamEquipment::Drop() {
  const Area target = f_card->GetSelectedEquipmentArea();
  // The refused piece stays in f_touch while the dialog is open. When it closes, OnChildMenuExited
  // calls InitTouch, which puts a piece from the card back.
  if (!CanItemSet(target, f_touch.piece)) {
    f_item->Hide();
    SOUND::SE().PLAY(Define::SE::Information);
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("TEAM_EQUIPMENT_UNABLE_TWO_ITEM", true))),
                    CHILD_MENU_SET_NOT_DIALOG);
    return;
  }
  const Equipment displaced = f_card->GetEquipment(target);
  // In a swap the displaced piece must also fit beside what is left at the old place. If it does
  // not, InitTouch undoes the drag.
  if (f_touch.mode == PickupMode::Card && target != Area::None && !CanItemSet(f_touch.from, displaced)) {
    SOUND::SE().PLAY(Define::SE::Cancel);
    return InitTouch();
  }
  // Emptied before anything is put on, or the InitTouch at the end would put the piece back where
  // it came from.
  const Touch touch = std::exchange(f_touch, {});
  // Let go outside the areas, a piece from the card stays off, and one from the list changes
  // nothing.
  if (target == Area::None) {
    EntryCancelEffect();
  } else {
    // In a swap the displaced piece comes off first, to go where the carried one was. A piece from
    // the list comes off whoever wears it, so that it is not worn twice.
    ResetEquipment(touch.mode == PickupMode::Card ? displaced : touch.piece);
    // Both change places.
    if (touch.mode == PickupMode::Card) SetEquipment(touch.from, displaced);
    SetEquipment(target, touch.piece);
    SOUND::SE().PLAY(Define::SE::Nice);
  }
  InitTouch();
}

void TeamEquipment::EntryCancelEffect() {
  f_cancelEffect->SetPosition(f_item->GetPosition());
  f_cancelEffect->Show();
  f_cancelEffect->PlayAnimation("cancel");
  SOUND::SE().PLAY(Define::SE::StampGame);
}

void TeamEquipment::PutBack() {
  const Touch touch = std::exchange(f_touch, {});
  // Goes to the card directly, since returning a piece is not a new choice to be recorded. With
  // f_touch already emptied, a second call does nothing.
  if (touch.mode == PickupMode::Card && touch.piece != nullptr) f_card->SetEquipment(touch.from, touch.piece);
}

void TeamEquipment::InitTouch() {
  // Comes before the redraw below, so that the rows show the wearer again and no cell stays
  // disabled.
  PutBack();
  f_item->Hide();
  f_board->EnableScroll(LIST);
  f_card->EnableTeamChange();
  f_card->EnableCharacterDetail();
  f_card->ResetSelectedEquipmentArea();
  UpdateItems();
}

// What it asks and tells

void TeamEquipment::OpenYesNoDialog(int32_t itemID) {
  const EquipmentInfo* info = Data::GetEquipmentInfo(itemID);
  if (info == nullptr || GetNumChildMenus() > 0) return;
  const std::string text = engine::Replace(Data::GetText("TEAM_EQUIPMENT_RELEASE_CONFIRM", true), "${0}", info->name);
  f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(text)), CHILD_MENU_RELEASE);
  f_yesNoDialog->SetOpenSound(Define::SE::Information);
}

void TeamEquipment::OpenGuideMessage() {
  // Cancels the timer of an earlier message, which would otherwise close the new one too soon.
  CloseGuideMessage();
  Work().informationBar->SetDefaultPosition();
  Work().informationBar->SetMessage(Data::GetText("TEAM_GUIDE_EQUIPMENT_SAVE", true));
  Work().informationBar->Open();
  f_guideTimerEventID = EntryTimerEvent([this] { CloseGuideMessage(); }, TIME_GUIDE_MESSAGE_SHOW);
}

void TeamEquipment::CloseGuideMessage() {
  if (f_guideTimerEventID == -1) return;
  // Also reached from the timer itself. The ID is cleared first, so a later call finds nothing
  // left to close.
  CancelTimerEvent(std::exchange(f_guideTimerEventID, -1));
  Work().informationBar->Close();
}

// Buttons

void TeamEquipment::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                             int32_t groupNo) {
  const Equipment piece = FindItem(itemIndex, buttonName);
  // A tap shows the details. After a long press the piece is in the hand, and letting go of it is
  // no tap.
  if (piece != nullptr && f_touch.piece == nullptr && CanTouch())
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(piece->ID())), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

void TeamEquipment::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName != SORT_BUTTON || f_touch.piece != nullptr || !CanTouch()) return;
  // Kept beyond the window's closing, because OnChildMenuExited still asks it for its exit code.
  f_sortWindow = MakeTask<EquipmentSortWindow>();
  CreateChildMenu(AddTask(f_sortWindow), CHILD_MENU_SORT);
}

void TeamEquipment::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (!CanTouch()) return;
  InitTouch();
  const Category pressed = button == Footer::Button::Custom ? static_cast<Category>(buttonIndex) : Category::None;
  // Worked out before SetCategory changes the category that it depends on.
  const bool leaves = button == Footer::Button::Back && f_equipmentCategory == Category::None;
  // Pressing the lit button again shows everything. Back does the same while a category is chosen,
  // and leaves the screen just when none was.
  SetCategory(pressed == f_equipmentCategory ? Category::None : pressed);
  if (leaves) Save();
}

void TeamEquipment::Save() {
  // Without a network there is nothing to wait for, and the screen is left at once.
  if (Work().network == nullptr) return Leave(0);
  // Keeps touches out until the answer has come, so that nothing changes while it is being saved.
  f_saving = true;
  // Whoever has given up after a failure can go on all the same: the next save takes along what this one has not.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](auto&&...) { Leave(0); }));
}

void TeamEquipment::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_SORT) {
    // Both ways out of the window keep what was chosen there.
    RenewItemList();
    // A changed order starts at the top; otherwise the place that RenewItemList has restored
    // stays.
    if (std::exchange(f_sortWindow, nullptr)->GetExitCode() == EquipmentSortWindow::EXIT_CODE_CHANGE) f_board->SetScrollValue(0, LIST);
  }
  // Read before InitTouch below clears the selected area.
  const Area area = f_card->GetSelectedEquipmentArea();
  if (childMenuNo == CHILD_MENU_RELEASE && f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes && area != Area::None &&
      f_touch.piece != nullptr)
    SetEquipment(area, std::exchange(f_touch, {}).piece);
  // Runs after whichever child has closed, and so also returns a piece that Drop had refused. One
  // put on just above is no longer in f_touch and stays where it is.
  InitTouch();
}

}  // namespace Orvane
