/*
 * Fills the text of a detail card and sets its page buttons to match. ShowDetailPage collects the
 * texts of all pages first, so that a page without text also gets a dead, faded button.
 * FindDetailMode goes the other way, from a pressed button to the page that the caller can then
 * show.
 */
#include "screens/items/DetailPages.h"

#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/Reward.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <array>

namespace Orvane {

namespace {
// Stands in the order of DetailMode, since positions here are cast to that enum and back.
// "button_detail_2" is position 2, thus Trigger.
constexpr std::array<std::string_view, 3> DetailButtonNames{"button_detail_0", "button_detail_1", "button_detail_2"};
/// Otherwise tabs look alike, whether they answer or not.
constexpr float EMPTY_PAGE = 0.45f;
}

void ShowDetailPage(MenuSprite& card, int32_t itemID, DetailMode detailMode, std::string_view textPart) {
  const SecretBookInfo* book = Data::GetSecretBookInfo(itemID);
  const SpecialMoveInfo* move = book != nullptr ? book->specialMoveInfo : nullptr;
  const std::string acquisition = move != nullptr ? move->acquisitionConditionText : std::string();
  const std::string trigger = move != nullptr && move->specialMovePartnerConditionInfo != nullptr
                                  ? move->specialMovePartnerConditionInfo->GetReplacedDetail()
                                  : std::string();
  // As in the dialog about it: "+1", not "1".
  const EquipmentInfo* equipment = Data::GetEquipmentInfo(itemID);
  // The order is again that of DetailMode. Without a move the last two texts stay empty and the
  // whole row of buttons is hidden.
  const std::array<std::string, DetailButtonNames.size()> texts{
      equipment != nullptr ? equipment->GetReplacedText(0) : Reward::GetDetail(itemID), acquisition, trigger};
  const auto open = static_cast<size_t>(detailMode);
  card.SetText(texts[open], textPart);
  card.SetShown(move != nullptr, "buttons");
  for (size_t i = 0; i < DetailButtonNames.size(); ++i) {
    card.SetSwitchImageNo(i == open, DetailButtonNames[i]);
    card.InvalidateButton(texts[i].empty(), DetailButtonNames[i]);
    card.SetAlpha(texts[i].empty() ? EMPTY_PAGE : 1, {"background", DetailButtonNames[i]});
    // The open page's button is disabled too, as pressing it would change nothing.
    i == open || texts[i].empty() ? card.DisableButton(DetailButtonNames[i]) : card.EnableButton(DetailButtonNames[i]);
  }
}

std::optional<DetailMode> FindDetailMode(std::string_view buttonName) {
  const auto button = std::ranges::find(DetailButtonNames, buttonName);
  if (button == DetailButtonNames.end()) return std::nullopt;
  return static_cast<DetailMode>(button - DetailButtonNames.begin());
}

}  // namespace Orvane
