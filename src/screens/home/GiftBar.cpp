/*
 * Shows four parcel buttons and two event signs at the bottom of the screen and handles taps on
 * them. OnUpdate looks at the clock at intervals and has the parcels redrawn from the save data,
 * the signs from the footer's event list. A tap on an arrived parcel goes straight to Receive,
 * which empties the slot, mails the items and saves. One still under way opens the unlock dialog,
 * perhaps the coin dialog, and then Express, whose success ends in Receive too. f_selectedGift
 * carries the chosen slot through that chain, so it must stay put while a dialog is open.
 */
#include "screens/home/GiftBar.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Home.h"
#include "player/Mail.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"
#include "screens/diorama/Diorama.h"
#include "screens/gifts/GiftUnlockDialog.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/homecharacter/HomeCharacterPlayer.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/shop/Shop.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Screens.h"

#include <array>

namespace Orvane {

namespace {

constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_gift_footer";
// The position of a name is also the index of its gift in the club's save data and of its entry in
// f_giftStatuses, so the order matters.
constexpr std::array<std::string_view, 4> BUTTONS = {"button_gift_0", "button_gift_1", "button_gift_2", "button_gift_3"};
constexpr std::array<std::string_view, 2> SIGNS = {"button_signage_1", "button_signage_2"};
/// Ticks between two looks at the clock.
constexpr int32_t INTERVAL = 30;

/// It cannot be hurried any more.
bool IsNearlyHere(const ClubEntity::Gift& gift) {
  // The limit is inclusive: with 5 seconds left the answer is yes, with 6 it is no. An overdue
  // parcel gives a negative difference and counts as nearly here too.
  constexpr int64_t LAST_SECONDS = 5;
  return gift.GetArrivalTime() - Work().GetUnixTime() <= LAST_SECONDS;
}

/// It has a sign of its own, and is not over yet.
bool IsAnnounced(const HomeFooter::EventInfo& event) {
  // The null test has to stand first, as the banner name is read through the same pointer. An
  // event in its reward period is left out although it may still be in the list.
  return event.bannerInfo != nullptr && !event.bannerInfo->homeCharaBanner.empty() &&
         event.eventType != HomeFooter::EventType::TrainingGround && event.eventStatus != HomeFooter::EventStatus::RewardPeriod;
}

/// Beside the parcels somebody says the line of the day, once there is one.
void Greet(Task& bar, MenuSprite& sprite) {
  // The line is taken out of Choices, so it is spoken once and the next tick finds nothing. The
  // character info is dropped even when there is no line.
  const HomeCharacterVoiceInfo* voice = std::exchange(Choices().homeCharacterVoiceInfo, nullptr);
  Choices().homeCharacterInfo = nullptr;
  if (voice == nullptr) return;
  Screens().homeCharacterPlayer = bar.AddTask(MakeTask<HomeCharacterPlayer>(*voice, HomeCharacterPlayer::SceneType::Home,
                                                                            sprite.GetGameObject("null_home_character"),
                                                                            sprite.GetGameObject("null_balloon")));
}

}  // namespace

GiftBar::GiftBar() = default;
GiftBar::~GiftBar() = default;

// Below an hour the text has two parts, from there on three: 75 seconds give 01:15, 3599 give
// 59:59 and 3600 give 1:00:00. A time that has passed is held at 00:00 instead of turning
// negative.
std::string GiftBar::TimeTextTo(int64_t arrivalTime) {
  const int64_t left = std::max<int64_t>(arrivalTime - Work().GetUnixTime(), 0);
  return left < 3600 ? engine::FormatText("{0:D2}:{1:D2}", left / 60, left % 60)
                     : engine::FormatText("{0}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60);
}

void GiftBar::OnAwake() {
  Menu::OnAwake();
  SetName("GiftBar");
  ChangeMenuType(MenuType::SubScreen);
  DisableBase();
}

void GiftBar::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void GiftBar::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetAttachMode(AttachMode::Bottom);
  f_sprite->SetButtonSound(+Define::SE::Itempop, ButtonStatus::Decided);
  // Like the buttons below them the signs keep to the right edge: on a wide screen they would cover the team.
  const float beside = display()->GetRangeRight() - display()->GetOriginSize().x / 2;
  for (const std::string_view sign : SIGNS) f_sprite->SetPositionOffset({beside, 0, 0}, sign);
  // Both run before Open, so the bar does not come up with parcels and signs as the layout happens
  // to hold them.
  UpdateGifts();
  UpdateEventSignage();
  if (Diorama* diorama = Screens().diorama) diorama->UpdateHomeCharacterInfo();
  Open();
}

void GiftBar::OnUpdate() {
  Menu::OnUpdate();
  // This goes on whether or not the bar is open; only the greeting below waits for that.
  if (f_sprite != nullptr && GetPhaseTime() % INTERVAL == 0) {
    UpdateGifts();
    UpdateEventSignage();
  }
  if (!IsOpened()) return;
  // In the stadium nobody talks, and behind the menu of all functions nobody would see who greets.
  const Home* home = Screens().home;
  // While the condition fails the line is not taken, so it stays in Choices and can still be
  // spoken later.
  if (Screens().diorama != nullptr && (home == nullptr || !home->IsFromOtherMenu())) Greet(*this, *f_sprite);
  // Whoever greets stands where the parcels lie, and they would cover what is said.
  const bool greets = Screens().homeCharacterPlayer != nullptr;
  // The group is switched only on the tick when somebody comes or goes, not on each one.
  if (std::exchange(f_greets, greets) != greets) f_sprite->SetShown(!greets, "group_car");
}

// Works out the state of every slot from its ID and the clock and compares it with the one shown
// last. What depends on the change alone, the animation and the rare mark, is set only then; the
// time and the button's validity are set on each pass.
void GiftBar::UpdateGifts() {
  const auto& gifts = Work().serverSaveData->club->gifts;
  for (size_t i = 0; i < BUTTONS.size(); ++i) {
    const ClubEntity::Gift& gift = gifts[i];
    const std::string_view button = BUTTONS[i];
    const GiftStatus status = gift.ID() == -1                        ? GiftStatus::Idle
                              : gift.IsArrived(Work().GetUnixTime()) ? GiftStatus::Delivered
                                                                     : GiftStatus::Delivering;
    // The statuses start as Idle, so a parcel found at the first pass counts as changed and gets
    // its animation. The old value must be kept here, as the choice of animation below needs it.
    const GiftStatus before = std::exchange(f_giftStatuses[i], status);
    f_sprite->SetShown(status != GiftStatus::Idle, button);
    if (status == GiftStatus::Idle) continue;
    const bool delivering = status == GiftStatus::Delivering;
    if (status != before) {
      // The turn from car to box is played only if this bar saw the parcel on its way. One that
      // had already arrived when first seen goes from Idle to Delivered and is simply a box.
      f_sprite->PlayAnimation(delivering ? "car" : before == GiftStatus::Delivering ? "turn_to_box" : "box", {"sign", button});
      f_sprite->SetShown(gift.clubGiftInfo() != nullptr && gift.clubGiftInfo()->rareItem, {"rare", button});
    }
    f_sprite->SetText(delivering ? TimeTextTo(gift.GetArrivalTime()) : "", {"text_time", button});
    // An arrived parcel stays valid, since it is no longer delivering; only the last seconds of
    // the way block the button.
    f_sprite->InvalidateButton(delivering && IsNearlyHere(gift), button);
  }
}

void GiftBar::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  // While a dialog is open no other parcel can be picked, which keeps f_selectedGift true for
  // Express and Receive.
  if (GetNumChildMenus() > 0) return;
  if (const auto* sign = std::ranges::find(SIGNS, buttonName); sign != SIGNS.end())
    return OpenEvent(static_cast<size_t>(sign - SIGNS.begin()));
  const auto* button = std::ranges::find(BUTTONS, buttonName);
  if (button == BUTTONS.end()) return;
  f_selectedGift = static_cast<size_t>(button - BUTTONS.begin());
  const ClubEntity::Gift& gift = Work().serverSaveData->club->gifts[f_selectedGift];
  // Asked of the clock again and not of f_giftStatuses, which may be up to INTERVAL ticks old. The
  // same holds for the check of the last seconds below.
  if (gift.IsArrived(Work().GetUnixTime())) return Receive(f_selectedGift);
  if (gift.clubGiftInfo() == nullptr || IsNearlyHere(gift)) return;
  f_giftUnlockDialog = CreateChildMenu(AddTask(MakeTask<GiftUnlockDialog>(gift.GetArrivalTime(), gift.clubGiftInfo()->rareItem)),
                                       CHILD_MENU_GIFT_UNLOCK);
}

// Events

void GiftBar::UpdateEventSignage() {
  // Gathers up to two banners in the order of the footer's list, then brings the signs in line
  // with them. The array starts out null, so when the conditions below fail both signs are hidden.
  std::array<const BannerInfo*, SIGNS.size()> events{};
  const HomeFooter* footer = Work().homeFooter;
  // Beside the stadium's own matches nothing else is announced, and a beginner's next match comes first.
  if (footer != nullptr && Screens().diorama != nullptr && Flags().tutorialFinished && StageProgress::IsAnyStoryWon()) {
    auto* next = events.begin();
    for (const HomeFooter::EventInfo& event : footer->GetEventInfoList())
      if (next != events.end() && IsAnnounced(event)) *next++ = event.bannerInfo;
  }
  for (size_t i = 0; i < SIGNS.size(); ++i) {
    f_sprite->SetShown(events[i] != nullptr, SIGNS[i]);
    // The new banner is stored in any case, but its picture is loaded only when it differs from
    // the last one. A sign that has just been hidden stores null, so the same event gets its
    // picture again when it returns.
    if (std::exchange(f_signedEvents[i], events[i]) == events[i] || events[i] == nullptr) continue;
    SetPicture(*f_sprite, "Textures/" + events[i]->homeCharaBanner, {"texture_banner", SIGNS[i]});
  }
  // Without signs the parcels have the room.
  const float scale = events.front() != nullptr ? 1 : 1.2F;
  f_sprite->SetScale({scale, scale, 1}, "group_car");
}

void GiftBar::OpenEvent(size_t sign) {
  const Diorama* diorama = Screens().diorama;
  if (diorama == nullptr || diorama->GetMode() == Diorama::Mode::FigureView || Screens().home->IsSubMenuRunning()) return;
  HomeFooter& footer = *Work().homeFooter;
  // The event is looked up anew by its banner, as the list may have changed since the sign was
  // drawn. If it is gone, the tap does nothing.
  const auto event = std::ranges::find(footer.GetEventInfoList(), f_signedEvents[sign], &HomeFooter::EventInfo::bannerInfo);
  if (event != footer.GetEventInfoList().end()) footer.OpenEvent(*event, +Home::Scene::Diorama);
}

// Parcels that have arrived

void GiftBar::Receive(size_t index) {
  ClubEntity::Gift& gift = Work().serverSaveData->club->gifts[index];
  // Collected before the ID is cleared, because the parcel's info is read through the gift. The
  // list is also copied into the callback below, which outlives this call.
  std::vector<ItemGetDialog::GotItemInfo> items;
  if (const ClubGiftInfo* info = gift.clubGiftInfo())
    for (const ClubGiftInfo::Item& item : info->items)
      if (item.ID > 0) items.push_back({item.ID, item.num});
  for (const auto& item : items) Mail::CreateClubGift(item.ID, item.num);
  // -1 is what UpdateGifts takes for an empty slot, so the call below hides the button at once,
  // without waiting for the answer to the save.
  gift.SetID(-1);
  gift.postDate = 0;
  gift.expressed = false;
  UpdateGifts();
  RecordManager::RecordReceivedPresentFromFan();
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this, items](bool success, auto&&...) {
    if (!success) return;
    // A parcel without info, or with no item ID above 0, still empties its slot; the player then
    // gets a plain message with the error sound.
    if (items.empty()) {
      CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("HOMEFOOTER_GIFT_LABEL_7", true))), CHILD_MENU_OK)
          ->SetOpenSound(Define::SE::Error);
      return;
    }
    SOUND::SE().PLAY(Define::SE::Cheer);
    CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(items, Data::GetText("HOMEFOOTER_GIFT_LABEL_6", true),
                                                    Data::GetText("HOMEFOOTER_GIFT_LABEL_5", true))),
                    CHILD_MENU_ITEM_GET);
  }));
}

void GiftBar::OnChildMenuExited(int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_COIN_SELECT) {
    // The exchange lets go of the dialog, which also opens the way for the next one: the scroll
    // handler refuses to create a second while the pointer is set. Leaving without a choice gives
    // None and nothing is paid.
    const Define::MoneyType money = std::exchange(f_coinSelectDialog, nullptr)->GetSelectedMoney();
    if (money != Define::MoneyType::None) Express(money);
  }
  // What came may have fulfilled a mission, and lies in the present box.
  if (Work().missionChecker != nullptr) Work().missionChecker->CheckMission();
  if (Screens().home != nullptr) Screens().home->UpdateNotifyMark();
}

// Parcels that shall hurry

void GiftBar::OnScrollButtonDecidedEndOfChildMenu(int32_t, std::string_view, int32_t, int32_t, int32_t childMenuNo) {
  const auto item = childMenuNo == CHILD_MENU_GIFT_UNLOCK && f_giftUnlockDialog != nullptr
                        ? f_giftUnlockDialog->GetSelectedShopItem()
                        : nullptr;
  if (item == nullptr || f_coinSelectDialog != nullptr) return;
  const Define::MoneyType moneyType = item->info->moneyType;
  // For these two kinds of money the player is asked which to spend, and Express follows when that
  // dialog exits. Every other kind is paid at once.
  if (moneyType != Define::MoneyType::FreeGameMoney && moneyType != Define::MoneyType::ChargedGameMoney)
    return Express(moneyType);
  const std::string text =
      engine::FormatText(Data::GetText("HOMEFOOTER_GIFT_COIN_SELECT", true), item->GetPrice().price);
  f_coinSelectDialog =
      engine::Own<CoinSelectDialog>(CreateChildMenu(AddTask(MakeTask<CoinSelectDialog>(text, *item)), CHILD_MENU_COIN_SELECT));
  // Before the other one.
  f_coinSelectDialog->ChangeMenuType(MenuType::TopDialog);
}

void GiftBar::Express(Define::MoneyType moneyType) {
  using Network::Connector::GiftExpressChange;
  // Fetched again and not handed over, as the unlock dialog may have gone while the coin dialog
  // was open.
  const auto item = f_giftUnlockDialog != nullptr ? f_giftUnlockDialog->GetSelectedShopItem() : nullptr;
  // It may have come while he chose his coins.
  if (item == nullptr || IsNearlyHere(Work().serverSaveData->club->gifts[f_selectedGift])) return;
  ConnectServer(Network::MakeRequest<GiftExpressChange>(item, static_cast<int32_t>(f_selectedGift), moneyType),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType errorType, int32_t) {
                  if (!success) return OnExpressFailed(errorType);
                  // The unlock dialog goes first and the header counts the new amounts; then the
                  // parcel is opened as if it had arrived.
                  if (f_giftUnlockDialog != nullptr) f_giftUnlockDialog->Close();
                  if (Header* header = Work().header) header->Update();
                  Receive(f_selectedGift);
                }));
}

/// The player may come back from a shop with enough.
void GiftBar::OnExpressFailed(Network::ErrorType errorType) {
  // Shared by all ways out of a failure: the dialog, if it is still there, brings its offers up to
  // date. For the two shop errors it is handed to the shop as its exit callback; otherwise it runs
  // right here.
  const auto resume = Home::FunctionExitCallback::Weak(this, [this] {
    if (f_giftUnlockDialog != nullptr) f_giftUnlockDialog->UpdateMenuContent();
  });
  if (Work().header == nullptr || Screens().home == nullptr) return resume();
  if (errorType == Network::ErrorType::TransitionRealMoneyShop) Work().header->CallRealMoneyShop(false, resume);
  else if (errorType == Network::ErrorType::TransitionGameMoneyShop)
    Screens().home->CallInterruptShop(Define::SHOP_ID_VELQUINMART, Shop::VELQUINMART_PAGE_RECOVERY, resume);
  else resume();
}

}  // namespace Orvane
