/*
 * Fills the play buttons of the gacha menu with prices, sale, free and sold-out marks and
 * guarantees, and also sets up the step-up row and the content buttons. UpdatePrice hides the play
 * buttons, chooses from the gacha type which draws to offer, and hands them to ShowPrice, which
 * ends in ShowGuarantee. Ticket gachas take the way through UpdateTicketPrice, which lets
 * ShowPrice run first and then overwrites the coin parts. The methods share the invalidated state
 * of a button: ShowPrice and UpdateTicketPrice set it, ShowGuarantee and EnablePlayButton obey it.
 */
#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "player/Reward.h"
#include "screens/gacha/GachaMenu.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

/// What the buttons of a gacha say.
namespace Orvane {

using Define::GachaType;

namespace {
// Horizontal places, read with the same index as PLAY_BUTTONS, so both must keep one order.
constexpr float PLACES[] = {-160, 160, 0};
/// One icon for each gacha of the page.
constexpr std::string_view MONEY_ICONS[] = {"texture_item_money", "texture_item_money_2"};
// The number of the guide type picks the balloon, so the order here has to follow
// Define::GachaGuideType.
constexpr std::string_view CONDITIONS[] = {"balloon_bonus_condition_1", "balloon_bonus_condition_2", "balloon_bonus_condition_3"};
constexpr std::string_view STEPS[] = {"button_step01", "button_step02", "button_step03", "button_step04", "button_step05"};

std::string Amount(int64_t amount) { return engine::FormatText("{0:N0}", amount); }

/// The picture of a rarity that a sheet names, empty for any other text.
std::string_view RarityImage(std::string_view rarity) {
  // The position in RARITY_NAMES serves as the index into Data::RarityImageNames, so the two
  // tables have to list the rarities in the same order.
  const auto* found = std::ranges::find(RARITY_NAMES, rarity);
  return found != std::end(RARITY_NAMES) ? Data::RarityImageNames[found - RARITY_NAMES] : std::string_view();
}

// A free draw counts as 0 whatever price it carries, so it beats a paid one in ShowPrice and
// brings up the free balloon.
int32_t PriceOf(const GachaMenu::Offer::Draw& draw) { return draw.free ? 0 : draw.price; }
}  // namespace

// The buttons are hidden first because ShowPrice only ever shows the one it is given; a button
// without an offer thus stays away.
void GachaMenu::UpdatePrice() {
  for (const std::string_view button : PLAY_BUTTONS) sprite(SPRITE_BUTTON_PLAY).Hide(button);
  const auto offer = [this](int32_t button, GachaDrawType drawType, DrawType type) {
    f_gachaDrawTypes[static_cast<size_t>(button)] = drawType;
    ShowPrice(button, type);
  };
  // The first gacha alone decides which kinds of draw are offered. With both kinds the single draw
  // goes left and the multiple one right, with one kind it goes to the center, and with neither no
  // button appears.
  const bool once = FindDraw(0, DrawType::Once) != nullptr, multiple = FindDraw(0, DrawType::Multiple) != nullptr;
  switch (info().type) {
    case GachaType::Ticket: return UpdateTicketPrice();
    case GachaType::Tutorial: return offer(PLAY_BUTTON_CENTER, GachaDrawType::Tutorial, DrawType::Multiple);
    default:
      if (once && multiple) {
        offer(PLAY_BUTTON_LEFT, GachaDrawType::OnceWithMoney, DrawType::Once);
        offer(PLAY_BUTTON_RIGHT, GachaDrawType::MultipleWithMoney, DrawType::Multiple);
      } else if (once || multiple) {
        offer(PLAY_BUTTON_CENTER, once ? GachaDrawType::OnceWithMoney : GachaDrawType::MultipleWithMoney,
              once ? DrawType::Once : DrawType::Multiple);
      }
  }
}

void GachaMenu::UpdateTicketPrice() {
  constexpr int32_t BUTTON = PLAY_BUTTON_CENTER;
  f_gachaDrawTypes[BUTTON] = GachaDrawType::MultipleWithTicket;
  // This has to come first: ShowPrice hides the ticket parts and shows the coin label, which the
  // lines below reverse.
  ShowPrice(BUTTON, DrawType::Once);
  MenuSprite& buttons = sprite(SPRITE_BUTTON_PLAY);
  // The count is kept in f_tickets so that RenewTickets can tell later whether it has changed.
  const int32_t tickets = f_tickets = Reward::GetNumPossessions(f_gachaGets.front()->response.costID);
  for (const std::string_view part : {"balloon_ticket", "label_ticket"}) buttons.Show({part, PLAY_BUTTONS[BUTTON]});
  buttons.Hide({"label_coin", PLAY_BUTTONS[BUTTON]});
  buttons.SetText(Amount(tickets), {"text_possession", PLAY_BUTTONS[BUTTON]});
  // This replaces the state that ShowPrice set from the stock, so the number of tickets has the
  // last word on the button.
  buttons.InvalidateButton(tickets < 1, PLAY_BUTTONS[BUTTON]);
  EnablePlayButton(true);
}

/// The shop for coins, which opens in front of this, has tickets as well.
void GachaMenu::RenewTickets() {
  // While a draw plays or another menu is in front, the old count stays in f_tickets, so a change
  // made in that time is still noticed by a later call.
  if (f_tickets == -1 || f_gachaPlaying || GetNumChildMenus() > 0 || Screens().realMoneyShop != nullptr) return;
  if (f_tickets != Reward::GetNumPossessions(f_gachaGets.front()->response.costID)) UpdateTicketPrice();
}

void GachaMenu::ShowPrice(int32_t button, DrawType type) {
  MenuSprite& buttons = sprite(SPRITE_BUTTON_PLAY);
  const std::string_view name = PLAY_BUTTONS[button];
  // Two gachas differ in what they cost. The cheaper one is named.
  const Offer::Draw* cheapest = nullptr;
  // Kept beside the draw because ShowGuarantee needs the gacha that the cheapest draw belongs to.
  int32_t cheapestIndex = 0;
  for (int32_t i = 0; i < GACHA_NUM; ++i) {
    const Offer::Draw* draw = FindDraw(i, type);
    // A gacha without this kind of draw loses its icon on the button, and the loop goes on to the
    // next.
    buttons.SetShown(draw != nullptr, {MONEY_ICONS[i], name});
    if (draw == nullptr) continue;
    const std::string icon = IconOf(f_gachaGets[static_cast<size_t>(i)]->response.costID);
    SetPicture(buttons, icon, {MONEY_ICONS[i], name});
    // On equal prices the earlier gacha stays. Prices of 300 and 250 name the second, 300 and 300
    // the first, and a free second draw wins with 0.
    if (cheapest != nullptr && PriceOf(*draw) >= PriceOf(*cheapest)) continue;
    cheapest = draw;
    cheapestIndex = i;
  }
  // Without a draw of this kind the button is left as UpdatePrice made it, hidden.
  if (cheapest == nullptr) return;
  buttons.Show(name);
  buttons.SetPosition({PLACES[button], 0, 0}, name);
  for (const std::string_view part : {"balloon_ticket", "label_ticket"}) buttons.Hide({part, name});
  buttons.Show({"label_coin", name});
  buttons.SetText(Amount(PriceOf(*cheapest)), {"text_item_price", name});
  buttons.SetText(Amount(cheapest->preSalePrice), {"text_item_price_sale", name});
  buttons.SetNumberValue(type == DrawType::Multiple ? cheapest->count : 1, AlignmentType::Center, false, {"number", name});
  buttons.SetShown(PriceOf(*cheapest) == 0, {"balloon_free", name});
  // A price before the sale below 1 means there is no sale to show; the text set above is then
  // hidden.
  for (const std::string_view part : {"balloon_sale", "text_item_price_sale"})
    buttons.SetShown(cheapest->preSalePrice >= 1, {part, name});
  // Only a stock of exactly 0 is sold out; a negative one leaves the button usable.
  const bool soldOut = cheapest->stock == 0;
  buttons.SetShown(soldOut, {"label_finished", name});
  // Must happen before ShowGuarantee, which shows nothing on an invalidated button.
  buttons.InvalidateButton(soldOut, name);
  ShowGuarantee(name, type, info(cheapestIndex));
}

/// What a draw is sure to bring.
void GachaMenu::ShowGuarantee(std::string_view button, DrawType type, const GachaInfo& gacha) {
  constexpr int32_t S = +Define::Rarity::S;
  MenuSprite& buttons = sprite(SPRITE_BUTTON_PLAY);
  // The marks of an earlier gacha are cleared before the early returns below, so none of them can
  // leave an old promise on the button.
  for (const std::string_view part : {"guide_bonus_established", "guide_bonus_established_over"}) buttons.Hide({part, button});
  for (const std::string_view part : CONDITIONS) buttons.Hide({part, button});
  // Nothing is certain where nothing is left.
  if (buttons.IsButtonInvalidated(button)) return;
  if (gacha.type == GachaType::StepUpDetail) {
    // The number is checked before it indexes CONDITIONS, so a guide type without a balloon shows
    // none.
    const int32_t kind = +gacha.guideType;
    if (kind < 0 || kind >= static_cast<int32_t>(std::size(CONDITIONS))) return;
    const std::string_view balloon = CONDITIONS[kind];
    // The sheet orders its texts by kind. For Balloon_1 they are a count, the rarity and a second
    // count; for the others the rarity comes first and the count second.
    const bool byDraws = gacha.guideType == Define::GachaGuideType::Balloon_1;
    buttons.Show({balloon, button});
    buttons.SetImage(RarityImage(gacha.guideParams[byDraws ? 1 : 0]), {"rarity", balloon});
    buttons.SetText(gacha.guideParams[byDraws ? 0 : 1], {"text_count", balloon});
    if (byDraws) buttons.SetText(gacha.guideParams[2], {"text_count_2", balloon});
    return;
  }
  if (type != DrawType::Multiple || gacha.optionType != Define::GachaOptionType::RarityConfirmed) return;
  // Clamped to stay inside the picture table: -1 would take the first picture, a number past the
  // end the last.
  const int32_t rarity = std::clamp(gacha.optionParams[0], 0, static_cast<int32_t>(std::size(Data::RarityImageNames)) - 1);
  const std::string_view guide = rarity >= S ? "guide_bonus_established" : "guide_bonus_established_over";
  buttons.SetImage(Data::RarityImageNames[rarity], {"rarity", guide});
  buttons.Show({guide, button});
}

// Enabling skips invalidated buttons, so a caller may pass true without bringing back one that is
// sold out or lacks tickets.
void GachaMenu::EnablePlayButton(bool enable) {
  MenuSprite& buttons = sprite(SPRITE_BUTTON_PLAY);
  for (const std::string_view button : PLAY_BUTTONS)
    enable && !buttons.IsButtonInvalidated(button) ? buttons.EnableButton(button) : buttons.DisableButton(button);
}

void GachaMenu::UpdateStepUpInfo() {
  if (!IsStepup()) return;
  MenuSprite& detail = sprite(SPRITE_DETAIL);
  // Steps count from 0 here and from 1 in the texture names. With f_stepCount at 2, the first two
  // steps are dark and disabled and the cursor stands on the third; steps from f_stepCountMax on
  // are hidden.
  for (int32_t i = 0; i < GachaStepUpInfo::STEP_NUM; ++i) {
    const std::string_view step = STEPS[i];
    SetPicture(detail, "Textures/" + info().textureFolderID + "/gacha_step_" + std::to_string(i + 1), {"texture_step", step});
    detail.InvalidateButton(i < f_stepCount, step);
    detail.SetColor(i < f_stepCount ? Color(110, 110, 110) : Color::white(), {"texture_step", step});
    detail.SetShown(i < f_stepCountMax, step);
    detail.SetShown(i == f_stepCount, {"anim_cursor", step});
  }
}

/// They open the lists of what the gachas can give, beside the name of it all.
void GachaMenu::UpdateContentButton() {
  MenuSprite& contents = sprite(SPRITE_BUTTON_CONTENT);
  SetPicture(contents, "Textures/" + info().textureFolderID + "/gacha_banner", "texture_banner");
  contents.SetText(info().name, "text_gacha_name");
  const auto show = [&](std::string_view button, std::string_view part, size_t gacha) {
    const std::string icon = IconOf(f_gachaGets[gacha]->response.costID);
    SetPicture(contents, icon, {part, button});
  };
  // A step-up has one button that carries both cost icons. Otherwise each gacha gets its own
  // button, and the second one appears only if there is a second gacha.
  contents.SetShown(IsStepup(), "button_gacha_detail_3");
  contents.SetShown(!IsStepup(), "button_gacha_detail_1");
  contents.SetShown(!IsStepup() && f_gachaGets.size() > 1, "button_gacha_detail_2");
  for (size_t i = 0; i < f_gachaGets.size(); ++i) {
    if (IsStepup()) show("button_gacha_detail_3", i == 0 ? "texture_item_1" : "texture_item_2", i);
    else show(i == 0 ? "button_gacha_detail_1" : "button_gacha_detail_2", "texture_item", i);
  }
}

}  // namespace Orvane
