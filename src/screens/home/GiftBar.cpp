#include "screens/home/GiftBar.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "player/Mail.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "repository/PlayerData.h"
#include "screens/home/HomeFooter.h"
#include "screens/items/ItemGetDialog.h"
#include "ui/MenuSprite.h"

#include <array>

namespace Orvane {

namespace {

constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_gift_footer";
constexpr std::array<std::string_view, 4> BUTTONS = {"button_gift_0", "button_gift_1", "button_gift_2", "button_gift_3"};
/// Ticks between two looks at the clock.
constexpr int32_t INTERVAL = 30;

/// Until it is there.
std::string TimeLeft(const ClubEntity::Gift& gift) {
  const bool rare = gift.clubGiftInfo() != nullptr && gift.clubGiftInfo()->rareItem;
  const int64_t minutes = Data::GetDefineParam(rare ? Define::ParamType::DeliveryTimeOfRare : Define::ParamType::DeliveryTimeOfNormal);
  const int64_t left = std::max<int64_t>(gift.postDate + minutes * 60 - Work().GetUnixTime(), 0);
  return left < 3600 ? engine::FormatText("{0:D2}:{1:D2}", left / 60, left % 60) : engine::FormatText("{0}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60);
}

}  // namespace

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
  UpdateGifts();
  Open();
}

void GiftBar::OnUpdate() {
  Menu::OnUpdate();
  if (f_sprite != nullptr && GetPhaseTime() % INTERVAL == 0) UpdateGifts();
}

void GiftBar::UpdateGifts() {
  const auto& gifts = Work().serverSaveData->club->gifts;
  for (size_t i = 0; i < BUTTONS.size(); ++i) {
    const bool arrived = gifts[i].IsArrived(Work().GetUnixTime());
    f_sprite->SetShown(gifts[i].ID() != -1, BUTTONS[i]);
    if (gifts[i].ID() == -1) continue;
    f_sprite->SetShown(arrived, {"box", BUTTONS[i]});
    f_sprite->SetShown(!arrived, {"car", BUTTONS[i]});
    f_sprite->SetText(arrived ? "" : TimeLeft(gifts[i]), {"text_time", BUTTONS[i]});
  }
}

void GiftBar::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  const auto* button = std::ranges::find(BUTTONS, buttonName);
  if (button == BUTTONS.end() || GetNumChildMenus() > 0) return;
  const auto index = static_cast<size_t>(button - BUTTONS.begin());
  if (Work().serverSaveData->club->gifts[index].IsArrived(Work().GetUnixTime())) Receive(index);
}

void GiftBar::Receive(size_t index) {
  ClubEntity::Gift& gift = Work().serverSaveData->club->gifts[index];
  std::vector<ItemGetDialog::GotItemInfo> items;
  if (const ClubGiftInfo* info = gift.clubGiftInfo())
    for (const ClubGiftInfo::Item& item : info->items)
      if (item.ID > 0) items.push_back({item.ID, item.num});
  for (const auto& item : items) Mail::CreateClubGift(item.ID, item.num);
  gift.SetID(-1);
  gift.postDate = 0;
  gift.expressed = false;
  UpdateGifts();
  Network::PlayerData& playerData = Work().network->playerData();
  playerData.Update(Work().serverSaveData->club);
  playerData.Update(Work().serverSaveData->mailList);
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this, items](bool success, auto&&...) {
    if (!success || items.empty()) return;
    SOUND::SE().PLAY(Define::SE::Cheer);
    CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(items, Data::GetText("HOMEFOOTER_GIFT_LABEL_6", true), Data::GetText("HOMEFOOTER_GIFT_LABEL_5", true))), CHILD_MENU_ITEM_GET);
  }));
}

void GiftBar::OnChildMenuExited(int32_t) {
  if (HomeFooter* footer = Work().homeFooter) footer->UpdateNotifyMark();
}

}  // namespace Orvane
