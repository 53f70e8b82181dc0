/*
 * Lists the ranks of the linked account with the reward of each, and opens the details of a reward
 * when its row is tapped. The rows have no data of their own: SetList is told the length of the
 * master list, and OnScrolling and OnScrollButtonDecided look up their entry there by index.
 * TellOfRank stands apart from the list and only builds a dialog, which the caller has to add as a
 * task.
 */
#include "screens/account/Q7iDRewardListDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/RewardDetail.h"
#include "screens/team/CharacterDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <array>

namespace Orvane {

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_sx7id_reward";
constexpr int32_t SCROLL_ITEM_MAX = 8;
constexpr Dialog::ButtonInfo BUTTONS[]{{Dialog::Button::Close, "button_ok"}};
constinit const DialogLook LOOK{.name = "Q7iDRewardListDialog",
                                .layout = "MenuPrefabs/Dialogs/dialog_sx7id_reward",
                                .drawPriority = 2000,
                                .title = {"text_sub_title"},
                                .message = {"text_status"},
                                .openSound = Define::SE::Dialog,
                                .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}},
                                .buttons = BUTTONS};

/// Three steps each: silver, gold, platinum, black, diamond and VIP.
constexpr std::array RANK_POINTS = {100, 6000, 20000, 60000, 150000, 330000};

}  // namespace

Q7iDRewardListDialog::Q7iDRewardListDialog() : Dialog(LOOK) {
  f_title = Data::GetText("Q7ID_REWARD_TITLE_TEXT", true);
  // Whoever has linked no account has none yet.
  f_message = Work().q7iDStatusName.empty() ? "-" : Work().q7iDStatusName;
}

engine::Own<ItemGetDialog> Q7iDRewardListDialog::TellOfRank(const Q7iDInfo& rank) {
  // The name of the reward goes into ${1} here and the code of the rank into ${0} below. The
  // amount is not part of the text but travels with the item.
  const std::string text = engine::Replace(Data::GetText("SHOP_Q7ID_REWARD_GET", true), "${1}", Reward::GetName(rank.item.ID));
  return MakeTask<ItemGetDialog>(std::vector<ItemGetDialog::GotItemInfo>{{rank.item.ID, rank.item.num}},
                                 engine::Replace(text, "${0}", rank.statusCode),
                                 Data::GetText("SHOP_Q7ID_REWARD_GET_TITLE", true));
}

void Q7iDRewardListDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void Q7iDRewardListDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  SetList(*f_menuSprites[SPRITE_DIALOG], ROW, SCROLL_ITEM_MAX, static_cast<int32_t>(Data::GetQ7iDInfoList().size()));
  Open();
}

void Q7iDRewardListDialog::OnScrolling(MenuSprite* row, int32_t index) {
  const auto& rewards = Data::GetQ7iDInfoList();
  // The index comes from the scroll view, so it is checked before it reaches the master list.
  if (index < 0 || index >= std::ssize(rewards)) return;
  const Q7iDInfo& info = *rewards[static_cast<size_t>(index)];
  SetPicture(*row, IconOf(info.item.ID), "texture_reward");
  // Several cards may show the same person.
  const CharacterInfo* character = Data::GetCharacterInfo(info.item.ID);
  // The subtitle is left empty for rewards that are not characters. N0 groups the digits without
  // decimals, so an amount of 1200 reads ×1,200.
  row->SetText(engine::FormatText("{0}{1} ×{2:N0}", Reward::GetName(info.item.ID),
                                  character != nullptr ? character->subtitle : "", info.item.num),
               "text_reward");
  row->SetText(info.statusCode, "text_rank");
  // Counts the thresholds that the points have reached, which needs RANK_POINTS in ascending
  // order. 5999 points give 1 and 6000 give 2, since upper_bound steps past an equal value; from
  // 330000 on it is 6. Below 100 it is 0, and no cover is shown.
  const auto rank = std::ranges::upper_bound(RANK_POINTS, info.statusPoint) - RANK_POINTS.begin();
  // Each cover is set, not just the right one, because the row may have shown another rank before.
  for (int32_t i = 1; i <= std::ssize(RANK_POINTS); ++i) row->SetShown(i == rank, "base_cover_" + engine::ToText(i));
  // Rewards received are filed under the points of their rank, not under the item, so two ranks
  // that bring the same item are stamped separately.
  row->SetShown(Work().serverSaveData->q7iDRewardDictionary.Find(info.statusPoint) != nullptr, "stamp");
}

void Q7iDRewardListDialog::OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                 int32_t groupNo) {
  const auto& rewards = Data::GetQ7iDInfoList();
  // While a detail is open, further taps are ignored, so that no second one is laid over it.
  if (itemIndex < 0 || itemIndex >= std::ssize(rewards) || GetNumChildMenus() > 0) return;
  const int32_t ID = rewards[static_cast<size_t>(itemIndex)]->item.ID;
  if (Reward::GetType(ID) == RewardType::Character)
    CreateChildMenu(AddTask(CharacterDetail::AtBest(ID)), CHILD_MENU_CHARACTER)->ChangeMenuType(MenuType::TopDialog);
  else CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(ID)), CHILD_MENU_DETAIL);
}

}  // namespace Orvane
