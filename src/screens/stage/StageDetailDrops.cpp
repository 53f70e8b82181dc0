// What a victory at a stage can bring.
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Items.h"
#include "masterdata/Stages.h"
#include "player/Reward.h"
#include "screens/stage/StageDetail.h"
#include "ui/MenuSprite.h"
#include "ui/UIButton.h"

namespace Orvane {

using enum StageCategory;

namespace {
// Gathers what a victory at a stage can bring and shows it, either in six fixed slots or in
// scrolling rows of five buttons. CollectDrops has to run first, because drawing and presses both
// read f_dropItems and f_specialDropItems by position. SetDropList only settles how many rows
// there are, and OnScrolling fills a row once its index is known. Row index and column lead to the
// same entry in OnScrolling and in OnScrollButtonDecided.
constexpr size_t DROP_SLOT_NUM = 6, COLUMN_NUM = 5;
constexpr std::string_view BUTTON_ITEM = "button_item_";
constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_stage_detail_reward";

/// Items that may drop anywhere, unless they leave out this kind of stage.
bool Drops(const GlobalDropInfo& drop, StageCategory category, const AreaInfo* area) {
  // A stage without an area counts as series -1, which passes the Normal case just as a series
  // above 8 does, so no except flag is asked.
  const int32_t series = area == nullptr ? -1 : +area->series;
  switch (category) {
    case Normal:
      if (series < 0 || series > 8) return true;
      // Series 0 to 2 ask exceptVaro, 3 to 5 exceptSelik, 6 to 8 exceptDrovan. Series 4 therefore
      // drops unless exceptSelik is set.
      return !(series < 3 ? drop.exceptVaro : series < 6 ? drop.exceptSelik : drop.exceptDrovan);
    // Here the flag must be set for the item to drop; the flags of the other cases shut it out.
    case Tutorial: return drop.dropTutorial;
    case Pickup:
    case EventNoDifficulty: return !drop.exceptTeamStory;
    case TrainingGround: return !drop.exceptTrainingGround;
    case StrongEnemy: return !drop.exceptStrongEnemy;
    default: return true;
  }
}
}  // namespace

/// Events list all that can drop; the others show the first six in a line.
std::string_view StageDetailDialog::DropRowLayout() const {
  constexpr StageCategory LISTED[] = {TrainingGround, EventNoDifficulty, Pickup, StrongEnemy};
  // The empty view tells SetDrops to use the six fixed slots instead of lists.
  return std::ranges::find(LISTED, f_category) != std::end(LISTED) ? ROW : std::string_view();
}

void StageDetailDialog::CollectDrops() {
  f_dropItems.clear();
  const int64_t now = Work().GetUnixTime();
  // Searched afresh for each item, since push_back may invalidate iterators kept from before.
  const auto find = [this](int32_t ID) { return std::ranges::find(f_dropItems, ID, &DropItem::ID); };
  if (f_category == StrongEnemy)
    for (size_t i = 0; i < f_stageInfo->dropCharacterIDs.size(); ++i)
      if (f_stageInfo->dropCharacterIDs[i] > 0 && f_stageInfo->dropCharacterWeights[i] > 0)
        f_dropItems.push_back({f_stageInfo->dropCharacterIDs[i], 1, 1});
  for (const StageInfo::DropItem& item : f_stageInfo->dropItems) {
    if (item.ID < 1 || !item.CanUse(now)) continue;
    const auto known = find(item.ID);
    if (known == f_dropItems.end()) {
      f_dropItems.push_back({item.ID, item.num, item.magnitude});
      continue;
    }
    // An item listed twice becomes one entry: 2 pieces of magnitude 1 and 3 of magnitude 5 give
    // num 5 and mag 5.
    known->num += item.num;
    known->mag = std::max(known->mag, item.magnitude);
  }
  std::vector<int32_t> everywhere;
  for (const GlobalDropInfo* drop : Data::GetGlobalDropInfoList()) {
    // An entry that is out of use or left out is not remembered, so a later valid entry for the
    // same item still counts.
    if (!drop->CanUse(now) || !Drops(*drop, f_category, f_areaInfo) ||
        std::ranges::find(everywhere, drop->itemID) != everywhere.end())
      continue;
    everywhere.push_back(drop->itemID);
    f_dropItems.push_back({drop->itemID, 1, 1});
  }
  f_specialDropItems.clear();
  const FixedItemListInfo* fixedItems =
      f_category == EventNoDifficulty ? Data::GetFixedItemListInfo(f_stageInfo->fixedItemListID) : nullptr;
  // The magnitude of -1 keeps OnScrolling from showing a number, as it does so only above 1.
  if (fixedItems != nullptr)
    for (const int32_t ID : fixedItems->gimmickIDs)
      if (const GimmickInfo* gimmick = Data::GetGimmickInfo(ID)) f_specialDropItems.push_back({gimmick->parameters[0], 1, -1});
}

void StageDetailDialog::SetDrops() {
  CollectDrops();
  if (DropRowLayout().empty()) {
    // Runs over all six slots so that spare ones are hidden: with four drops, slots 4 and 5
    // disappear.
    for (size_t i = 0; i < DROP_SLOT_NUM; ++i) {
      const std::string slot = "button_reward_drop_" + std::to_string(i);
      f_base->SetShown(i < f_dropItems.size(), slot);
      if (i < f_dropItems.size()) SetPicture(IconOf(f_dropItems[i].ID), {"texture_item", slot});
    }
    return;
  }
  const bool second = (f_category == Pickup || f_category == EventNoDifficulty) &&
                      (f_areaInfo == nullptr || f_areaInfo->series != Define::Series::Collabo);
  if (f_category == EventNoDifficulty) SetDropList(GROUP_SPECIAL_DROPS, f_specialDropItems.size(), "reward");
  SetDropList(GROUP_DROPS, f_dropItems.size(), second ? "reward_2" : "reward");
}

void StageDetailDialog::SetDropList(int32_t groupNo, size_t numItems, std::string_view parent) {
  const PartAddress list{"scroll_view", parent};
  f_base->ClearScrollItems(list);
  // Rounds up, so 11 items need (11 + 4) / 5 = 3 rows and no items need none.
  const size_t rows = (numItems + COLUMN_NUM - 1) / COLUMN_NUM;
  for (const auto& row : SetData(std::vector<std::string_view>(rows, ROW), groupNo)) {
    f_base->AddScrollItem(row, list);
    if (groupNo != GROUP_SPECIAL_DROPS) continue;
    // The rows of both lists report as parts of the same sheet.
    const auto decide = [this](engine::RefTarget* button) {
      // Raised only during this call, so that OnScrollButtonDecided picks f_specialDropItems. Left
      // raised, it would make the next press in the other list look up the wrong entry.
      f_specialDropDecided = true;
      OnButtonDecided(dynamic_cast<UIButton*>(button));
      f_specialDropDecided = false;
    };
    row->SetButtonCallback(UIButton::ProcessCallback::Weak(this, decide), ButtonStatus::Decided);
  }
  f_base->SetScrollItemMax(static_cast<int32_t>(rows), list);
  f_base->SetScrollValue(0, list);
}

void StageDetailDialog::OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  const std::vector<DropItem>& items = f_specialDropDecided ? f_specialDropItems : f_dropItems;
  const auto column =
      buttonName.starts_with(BUTTON_ITEM) ? engine::ParseNumber<size_t>(buttonName.substr(BUTTON_ITEM.size())) : std::nullopt;
  // Row 2 and button_item_3 give entry 13. Any other button name, or one without a number, gives
  // items.size(), which the check below turns away.
  const size_t entry = column ? static_cast<size_t>(itemIndex) * COLUMN_NUM + *column : items.size();
  if (entry < items.size()) OpenRewardDetail(items[entry].ID, false);
}

void StageDetailDialog::OnScrolling(MenuSprite* row, int32_t index) {
  const MenuSprites specialRows = GetMenuSprites(GROUP_SPECIAL_DROPS);
  const bool special = std::ranges::any_of(specialRows, [row](const auto& sprite) { return sprite == row; });
  const std::vector<DropItem>& items = special ? f_specialDropItems : f_dropItems;
  for (size_t column = 0; column < COLUMN_NUM; ++column) {
    const std::string button = std::string(BUTTON_ITEM) + std::to_string(column);
    const size_t entry = static_cast<size_t>(index) * COLUMN_NUM + column;
    row->SetShown(entry < items.size(), button);
    // The last row may be part empty: with 7 entries, row 1 keeps columns 0 and 1 and hides the
    // rest.
    if (entry >= items.size()) continue;
    const DropItem& item = items[entry];
    SetPicture(*row, IconOf(item.ID), {"texture_item", button});
    row->SetShown(item.mag > 1, {"text_value", button});
    row->SetText(engine::FormatText("×{0:N0}", item.mag), {"text_value", button});
    const CharacterInfo* character = Data::GetCharacterInfo(item.ID);
    row->SetShown(character != nullptr, {"detail", button});
    if (character != nullptr) row->SetImage(Data::RarityImageNames[static_cast<size_t>(character->rarity)], {"rarity", button});
  }
}

}  // namespace Orvane
