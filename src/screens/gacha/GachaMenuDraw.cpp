/*
 * Takes a draw from the confirmation dialog to the stored prizes and back to a usable window.
 * ConfirmMoney or ConfirmTicket opens a dialog, and OnChildMenuExited turns its answer into
 * f_playGachaIndex and moves on to PlayGacha, which may ask once more before PlayGachaSub sends
 * the request. OnDrawn keeps the prizes and starts the show by a timer. Restart then undoes what
 * OnDrawn closed, guarded by f_gachaPlaying, which stays set from the request until a failure or
 * Restart.
 */
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Shops.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/gacha/GachaDialogs.h"
#include "screens/gacha/GachaMenu.h"
#include "screens/home/Header.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Pager.h"

#include <algorithm>

/// From a press on a button to what it has brought.
namespace Orvane {

using Define::GachaType;
using Network::ErrorType;
using namespace Network::Connector;

namespace {
/// Between the draw and its show.
constexpr int32_t TIME_DEMO_START = 20;

// Ticket draws, MultipleWithTicket included, come out as Once: several tickets are sent as a
// quantity of single draws, not as a Multiple.
GachaInfo::DrawType SoldAs(GachaDrawType drawType) {
  return drawType == GachaDrawType::MultipleWithMoney || drawType == GachaDrawType::Tutorial ? GachaInfo::DrawType::Multiple
                                                                                             : GachaInfo::DrawType::Once;
}
}  // namespace

// Questions

void GachaMenu::ConfirmMoney() {
  // -1 means that no offer takes this money, while 0 is a price: a free draw. The tests below rely
  // on the difference.
  int32_t paid = -1, free = -1, paidBefore = -1, freeBefore = -1;
  for (int32_t i = 0; i < static_cast<int32_t>(f_gachaGets.size()); ++i) {
    const Offer::Draw* draw = FindDraw(i, SoldAs(f_drawType));
    if (draw == nullptr) continue;
    // The first gacha alone sets the count shown in the title.
    if (i == 0) f_drawCount = f_drawType == GachaDrawType::OnceWithMoney ? 1 : draw->count;
    const bool free_ = f_gachaGets[static_cast<size_t>(i)]->response.costID == Define::ITEM_ID_FREE_GAME_MONEY;
    (free_ ? free : paid) = draw->free ? 0 : draw->price;
    (free_ ? freeBefore : paidBefore) = draw->preSalePrice;
  }
  // With a single offer at 300 paid money, free stays -1 and the text for charged money is chosen;
  // with both prices set, the dialog asks which money to use.
  const std::string_view message = free < 0    ? "GACHA_DIALOG_CONFIRM_CHARGED_MONEY_TEXT"
                                   : paid < 0 ? "GACHA_DIALOG_CONFIRM_FREE_MONEY_TEXT"
                                              : "GACHA_COIN_SELECT_DIALOG_MESSAGE";
  const std::string_view title = f_stepCount >= 0   ? "GACHA_DIALOG_STEPUP_TITLE"
                                 : f_drawCount == 1 ? "GACHA_DIALOG_SINGLE_TITLE"
                                                    : "GACHA_DIALOG_MULTI_TITLE";
  // A free draw has paid == 0 and so doesn't count here, nor does a window with one gacha.
  const bool rateUp = f_stepCount < 0 && paid > 0 && f_gachaGets.size() > 1;
  f_coinSelectDialog = engine::Own<CoinSelectDialog>(CreateChildMenu(
      AddTask(MakeTask<CoinSelectDialog>(Data::GetText(message, false),
                                         engine::Replace(Data::GetText(title, false), "${0}", engine::ToText(f_drawCount)), paid,
                                         free, paidBefore, freeBefore, rateUp)),
      CHILD_MENU_COIN_SELECT_DIALOG));
}

void GachaMenu::ConfirmTicket() {
  const Offer::Draw* draw = FindDraw(0, DrawType::Once);
  constexpr int32_t TICKET_MAX = 10;
  // An offer of one draw per ticket lets the player choose up to 10 tickets; a count of 2 or more,
  // or no such offer, limits the dialog to 1.
  f_ticketDialog = engine::Own<GachaTicketPaymentConfirmDialog>(
      CreateChildMenu(AddTask(MakeTask<GachaTicketPaymentConfirmDialog>(draw != nullptr && draw->count < 2 ? TICKET_MAX : 1,
                                                                        f_gachaGets.front()->response.costID)),
                      CHILD_MENU_GACHA_TICKET_PAYMENT_CONFIRM_DIALOG));
  f_ticketDialog->SetOpenSound(Define::SE::Information);
}

void GachaMenu::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::CHILD_MENU_EXIT);
  using Button = Dialog::Button;
  switch (childMenuNo) {
    case CHILD_MENU_COIN_SELECT_DIALOG: {
      // The exchange empties the member, and the dialog lives just long enough to give its answer.
      const Define::MoneyType money = std::exchange(f_coinSelectDialog, nullptr)->GetSelectedMoney();
      if (money == Define::MoneyType::None) return EnableAllButton();
      const auto paid =
          std::ranges::find_if(f_gachaGets, [money](const auto& offer) { return offer->response.costID == ItemOfMoney(money); });
      // The chosen money picks the gacha, since the offers differ in costID; without a match the
      // first one is played.
      f_playGachaIndex = paid != f_gachaGets.end() ? static_cast<int32_t>(paid - f_gachaGets.begin()) : 0;
      return PlayGacha();
    }
    case CHILD_MENU_GACHA_TICKET_PAYMENT_CONFIRM_DIALOG: {
      // Held in a local because both the number and the button are still read from it.
      const auto dialog = std::exchange(f_ticketDialog, nullptr);
      f_playGachaIndex = 0;
      f_drawCount = dialog->GetNumTicket();
      return dialog->GetSelectedButton() == Button::Yes ? PlayGacha() : EnableAllButton();
    }
    case CHILD_MENU_GACHA_PLAY_YESNO_DIALOG:
      return std::exchange(f_yesNoDialog, nullptr)->GetSelectedButton() == Button::Yes ? PlayGachaSub() : EnableAllButton();
    default: return EnableAllButton();
  }
}

// The draw

void GachaMenu::PlayGacha() {
  // f_playGachaIndex must be set by now. The extra question comes up only if the player already
  // has the whole lineup.
  if (!f_gachaLineups[static_cast<size_t>(f_playGachaIndex)].HaveAllLineupCharacter()) return PlayGachaSub();
  f_yesNoDialog = engine::Own<YesNoDialog>(
      CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText("GACHA_HAVE_ALL_CHARACTER_DIALOG_TEXT", false))),
                      CHILD_MENU_GACHA_PLAY_YESNO_DIALOG));
  f_yesNoDialog->SetOpenSound(Define::SE::Information);
}

void GachaMenu::PlayGachaSub() {
  // The list may have moved on to the next step since the offer was read.
  const GachaInfo& gacha = *Data::GetGachaInfo(GetPlayGachaID());
  // Where something good is certain, a plain box would fool nobody.
  Flags().gachaDummyEnabled =
      Flags().tutorialFinished && gacha.optionType == Define::GachaOptionType::None && gacha.type != GachaType::StepUpDetail;
  f_gachaPlaying = true;
  DisableAllButton();
  const engine::Own<Offer>& offer = f_gachaGets[static_cast<size_t>(f_playGachaIndex)];
  const auto drawn =
      CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) { OnDrawn(success, errorType); });
  if (gacha.type == GachaType::Tutorial)
    return ConnectServer(f_tutorialDraw = Network::MakeRequest<GachaDrawTutorial>(offer), drawn);
  // Seven tickets go out as Once with quantity 7; a Multiple of ten for money goes out with
  // quantity 1, as the offer itself holds the ten.
  const int32_t quantity = f_drawType == GachaDrawType::MultipleWithTicket ? f_drawCount : 1;
  ConnectServer(f_gachaDraw = Network::MakeRequest<GachaDraw>(offer, SoldAs(f_drawType), quantity), drawn);
}

void GachaMenu::OnDrawn(bool success, ErrorType errorType) {
  // Clearing the flag makes a later Restart do nothing, and the player can press again. On success
  // the flag stays set and the buttons stay off until Restart.
  if (!success) {
    f_gachaPlaying = false;
    EnableAllButton();
    return ShowFailure(errorType);
  }
  DisableMenuTouch();
  // Must come before the timer below, so that the lists are filled when the callback runs.
  TakePrizes(f_tutorialDraw ? f_tutorialDraw->prizes : f_gachaDraw->prizes);
  if (Header* header = Work().header) header->Update();
  UpdatePrice();
  if (Work().footer != nullptr) Work().footer->Close();
  // Nothing interrupts the show.
  Work().network->DisableConnect();
  EntryTimerEvent(CallbackMethod::Weak(this, [this] { f_demoPlayCallbackMethod(); }), TIME_DEMO_START);
}

void GachaMenu::TakePrizes(const GachaPrizes& prizes) {
  f_acquiredCharacterInfoList.clear();
  f_acquiredItemInfoList = prizes.limitBreakMaxItemList;
  for (const GachaPrizes::Item& prize : prizes.itemList) {
    const CharacterInfo* character = prize.character ? Data::GetCharacterInfo(prize.ID) : nullptr;
    // Items, and characters that the master data doesn't know, are kept as a plain ID and number.
    if (character == nullptr) {
      f_acquiredCharacterInfoList.emplace_back(prize.ID, prize.num);
      continue;
    }
    const auto entity = Work().serverSaveData->GetCharacterEntity(prize.ID);
    // Without an entity, owned equals the prize's rarity, so highRarityGet stays false. Owned at 3
    // with a prize of 4 sets it.
    const auto rarity = Define::Rarity(character->rarity), owned = entity != nullptr ? entity->rarity() : rarity;
    AcquiredCharacterInfo& acquired = f_acquiredCharacterInfoList.emplace_back(prize.ID, rarity);
    acquired.highRarityGet = owned < rarity;
    acquired.limitBreakExp = prize.character->startLimitBreakExp;
    // Counted at the owned rarity from the experience before this prize; the gain is passed on
    // separately in acquiredLimitBreakExp.
    acquired.limitBreakCount = CharacterEntity::ToNumLimitBreaks(owned, acquired.limitBreakExp);
    acquired.acquiredLimitBreakExp = prize.character->acquiredLimitBreakExp;
    acquired.firstGet = prize.character->firstGet;
    acquired.itemChanged = prize.character->itemConverted;
  }
}

// After the result

void GachaMenu::Restart() {
  // A second call, or one without a draw under way, returns here.
  if (!std::exchange(f_gachaPlaying, false)) return;
  // Reverses DisableConnect from OnDrawn, and has to precede SaveTutorialCharacters, which
  // connects again.
  Work().network->EnableConnect();
  if (Header* header = Work().header) header->Show();
  if (Footer* footer = Work().footer) footer->Show();
  OpenFooterButtons();
  Show(-1);
  // When the tutorial draw can't be repeated, its characters are saved at once and the buttons
  // stay disabled meanwhile.
  if (info().type == GachaType::Tutorial && !Flags().tutorialGachaRetry) return SaveTutorialCharacters();
  EnableAllButton();
}

void GachaMenu::SaveTutorialCharacters() {
  // Needs the f_tutorialDraw of the last draw, whose prizes are sent back to be saved.
  ConnectServer(Network::MakeRequest<GachaDrawTutorialCharacterSave>(f_tutorialDraw->prizes),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
                  // Success opens the way back through the footer without enabling the draw
                  // buttons again.
                  if (success) AllowButtonOfFooter(true, Footer::Button::Back);
                  if (!success && errorType == ErrorType::None) EnableButton();
                  if (!success && errorType == ErrorType::Return) Close(true);
                }));
}

}  // namespace Orvane
