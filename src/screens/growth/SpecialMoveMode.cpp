/*
 * Strengthens a character's special moves with lessons or further books, or puts a new move into
 * the learning slot. The chosen slot and the kind of change belong together: Choose sets both and
 * rebuilds f_items, which holds the offered materials and how many of each are selected. Every
 * change of the selection ends in UpdateSelection, which previews the result on the cards. Decide
 * asks where needed and hands over to Strengthen or Learn, which send the request and play the
 * effects. After strengthening, OnUpdate waits for the card to finish counting and then refreshes
 * everything.
 */
#include "screens/growth/SpecialMoveMode.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GrowthRequests.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "match/hud/SpecialMoveCard.h"
#include "player/Reward.h"
#include "player/SpecialMoveLearning.h"
#include "player/strength/CharacterStatus.h"
#include "screens/character/SpecialMoveDetail.h"
#include "screens/growth/CharacterStrengthening.h"
#include "screens/team/TeamEdit.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using engine::ToText;
using Network::Connector::SpecialMoveLearn;
using Network::Connector::SpecialMoveStrengthen;
using SpecialMove = CharacterEntity::SpecialMove;

namespace {

constexpr std::string_view PANEL = "MenuPrefabs/Subs/sub_character_strengthening_special",
                           ROW = "MenuPrefabs/Systems/child_scroll_strengthening_special",
                           CARD = "MenuPrefabs/Systems/child_special_card",
                           GLOW = "MenuPrefabs/Effects/effect_character_display_strengthening_power",
                           BURST = "MenuPrefabs/Effects/effect_character_burst_normal";
// Indexed by slot, so it needs an entry for each card in f_specialMoveCards.
constexpr std::string_view CARD_PLACES[] = {"base_0", "base_1"};
constexpr std::string_view BOOK = "contents_1", LESSON = "contents_2", BOOK_BUTTON = "button_special";
constexpr auto DISPLAY_MODE = SpecialMoveSortDialog::DisplayMode::Strengthen;
/// Ticks in which the card counts up to what the move has become.
constexpr int32_t COUNT_TIME = 30;

bool IsForAll(const ItemInfo& item) { return item.itemEffectTypeParam[3] == -1; }

/// What is for few comes first, whatever the direction.
int64_t SortKey(const ItemInfo& item, bool descending) {
  // The key is sorted upwards in both directions. With a first parameter of 500 the ascending keys
  // are -99500 for a single character, -9500 for another restriction and 500 for all. The groups
  // stay apart as long as that parameter lies between 0 and 9999.
  const int64_t owner = IsForAll(item)                                                                ? 0
                        : Reward::GetType(item.itemEffectTypeParam[3]) == Reward::Type::CharacterBase ? 100000
                                                                                                      : 10000;
  // Descending, the same three items get -100500, -10500 and -500: the groups keep their order,
  // while within a group the larger parameter now comes first.
  return descending ? -(item.itemEffectTypeParam[0] + owner) : item.itemEffectTypeParam[0] - owner;
}

}  // namespace

SpecialMoveMode::SpecialMoveMode(CharacterStrengthening& screen)
    : MaterialMode(screen, PANEL), f_sort(SpecialMoveSortDialog::GetDefaultSort(DISPLAY_MODE)) {
  // An open team editor lends its sort settings, and OpenSort writes changes back to it, so both
  // screens list moves alike.
  if (Screens().teamEdit != nullptr) f_sort = Screens().teamEdit->specialMoveSort;
}

void SpecialMoveMode::OnLoad() { f_screen.resourceLoader()->LoadRsPrefab({ROW, CARD, GLOW, BURST}, &f_screen); }

// The cards are made here once for each slot. Refresh, Choose and UpdateSelection use them without
// a check, so this has to run before them.
void SpecialMoveMode::OnMenuSpriteSet(MenuSprite& panel) {
  MaterialMode::OnMenuSpriteSet(panel);
  panel.SetText(Data::GetText("TEAM_STRENGTHEN_INFORMATION", false), "text_message");
  for (size_t slot = 0; slot < f_specialMoveCards.size(); ++slot) {
    auto* card = f_screen.AddTask(MakeTask<SpecialMoveCard>(f_screen.characterEntity(), static_cast<int32_t>(slot)));
    card->SetRenderLayer(panel.GetRenderLayer());
    card->SetDrawPriority(1);
    card->Hook(panel.GetGameObject({"null_card", CARD_PLACES[slot]}));
    f_specialMoveCards[slot] = card;
  }
}

// Brings the cards up to date and drops any choice, which also empties the list, because the kind
// None lists nothing.
void SpecialMoveMode::Refresh() {
  for (size_t slot = 0; slot < f_specialMoveCards.size(); ++slot)
    f_specialMoveCards[slot]->ChangeSpecialMove(f_screen.characterEntity(), static_cast<int32_t>(slot));
  f_panel->SetText(ToText(character().status().totalParam().TP()), "text_character_tp");
  Choose(-1, SpecialMoveStrengthenType::None);
}

void SpecialMoveMode::Restock() {
  // Refresh resets both members, so they are copied first and chosen again afterwards. The list is
  // thereby rebuilt with new stocks, and selected numbers start again from zero.
  const int32_t slot = f_slot;
  const SpecialMoveStrengthenType type = f_specialMoveStrengthenType;
  Refresh();
  Choose(slot, type);
}

void SpecialMoveMode::OnUpdate() {
  // While a card counts up, nothing else is handled. The refresh has to wait for the end of it,
  // since it sets the card to its final state and clears the choice.
  if (f_growingCard != nullptr) {
    if (IsSkipped()) f_growingCard->CancelMoveLimitBreakExpGauge();
    if (f_growingCard->IsLimitBreakExpGaugeMoving()) return;
    f_growingCard = nullptr;
    return Refresh();
  }
  // The cards' buttons are switched only when the readiness of the screen changes, not on every
  // tick.
  if (const bool ready = f_screen.IsReady(); ready != f_cardsEnabled) {
    f_cardsEnabled = ready;
    for (const auto& card : f_specialMoveCards) ready ? card->ResetButtonEnable() : card->DisableButton();
  }
  // A slot without a move opens no detail, and one dialog at most is opened in a tick because of
  // the return.
  for (const auto& card : f_specialMoveCards)
    if (card->IsButtonDecidedEnd() && f_cardsEnabled && card->GetSpecialMove()->info != nullptr)
      return f_screen.ShowDetail(
          f_screen.AddTask(MakeTask<SpecialMoveDetailDialog>(card->GetSpecialMove(), f_screen.characterEntity())));
}

// What the player wants

void SpecialMoveMode::OnButton(std::string_view buttonName) {
  using enum SpecialMoveStrengthenType;
  if (buttonName == "button_filter") return OpenSort();
  // Apart from the filter, button_edit_1 strengthens slot 0 and button_edit_2 the learning slot.
  // Whatever else arrives, such as button_edit_3 or button_edit_4, means a change of the learning
  // slot.
  const int32_t slot = buttonName == "button_edit_1" ? 0 : LEARNING_SLOT;
  const auto type = buttonName == "button_edit_1" || buttonName == "button_edit_2" ? Add : Change;
  // A second touch puts it back.
  slot == f_slot && type == f_specialMoveStrengthenType ? Choose(-1, None) : Choose(slot, type);
}

// A slot of -1 with the kind None means that nothing is chosen: no card matches it and the list
// stays empty. Since the list is always rebuilt at the end, materials selected for an earlier
// choice are lost.
void SpecialMoveMode::Choose(int32_t slot, SpecialMoveStrengthenType type) {
  f_slot = slot;
  f_specialMoveStrengthenType = type;
  // An empty slot still has an entry in specialMoves(); only its info is null.
  const bool changes = type == SpecialMoveStrengthenType::Change,
             empty = character().specialMoves()[LEARNING_SLOT]->info == nullptr;
  for (size_t i = 0; i < f_specialMoveCards.size(); ++i) {
    const bool chosen = static_cast<int32_t>(i) == slot;
    f_panel->SetShown(chosen, {"anim_cursor", CARD_PLACES[i]});
    // A move about to be replaced gets the cursor, but its card does not enter the strengthening
    // mode.
    chosen && !changes ? f_specialMoveCards[i]->StartStrengthenMode() : f_specialMoveCards[i]->EndStrengthenMode();
  }
  f_panel->SetSwitchImageNo(slot == 0, "button_edit_1");
  f_panel->SetSwitchImageNo(slot == LEARNING_SLOT && !changes, "button_edit_2");
  for (const std::string_view button : {"button_edit_3", "button_edit_4"}) f_panel->SetSwitchImageNo(changes, button);
  f_panel->SetShown(slot != -1, "text_message");
  // An empty learning slot has nothing to strengthen or replace, so button_edit_4 takes the place
  // of the other two buttons.
  f_panel->SetShown(!empty, "button_edit_2");
  f_panel->SetShown(!empty, "button_edit_3");
  f_panel->SetShown(empty, "button_edit_4");
  ShowList();
}

void SpecialMoveMode::OpenSort() {
  // The settings from before are kept for comparison: if the dialog leaves them as they were, the
  // list is not rebuilt and the selection survives.
  f_screen.Ask(f_screen.AddTask(MakeTask<SpecialMoveSortDialog>(f_sort, DISPLAY_MODE)), [this, before = f_sort] {
    if (f_sort == before) return;
    if (Screens().teamEdit != nullptr) Screens().teamEdit->specialMoveSort = f_sort;
    ShowList();
  });
}

// The list

void SpecialMoveMode::ShowList() {
  f_items.clear();
  if (f_specialMoveStrengthenType == SpecialMoveStrengthenType::Change) ListMoves();
  if (f_specialMoveStrengthenType == SpecialMoveStrengthenType::Add) ListLessons();
  f_panel->SetShown(f_items.empty(), "guide_empty");
  // An empty list has two reasons: no slot has been chosen yet, or nothing owned fits the chosen
  // one.
  f_panel->SetText(Data::GetText(f_slot == -1 ? "TEAM_SELECT_SPECIALMOVE" : "TEAM_NO_EXIST_SPECIALMOVE", false), "text_empty");
  f_panel->SetSwitchImageNo(SpecialMoveSortDialog::IsFilterActive(f_sort), "button_filter");
  f_screen.ShowList(ROW, static_cast<int32_t>(f_items.size()));
  // The new items have nothing selected, so the cards must go back from a preview to the present
  // values.
  UpdateSelection();
}

// Appends to f_items without clearing it. A book gets in only if it is owned, has a move, can be
// used, passes `fits` and is not filtered out by the sort settings.
void SpecialMoveMode::AddBooks(const std::function<bool(const SecretBookInfo&)>& fits) {
  for (const SecretBookInfo* book : Data::GetSecretBookInfoList()) {
    const int32_t num = Reward::GetNumPossessions(book->ID);
    if (num > 0 && book->specialMoveInfo != nullptr && book->CanUse(0) && fits(*book) &&
        !SpecialMoveSortDialog::CanFiltered(*book->specialMoveInfo, f_sort))
      f_items.push_back({book, num, 0, book->specialMoveInfo});
  }
}

/// Books about moves that the character does not have.
void SpecialMoveMode::ListMoves() {
  AddBooks([this](const SecretBookInfo& book) { return IsBookForLearning(character(), book); });
  const bool descending = f_sort.order == SortOrder::Descend;
  // Stable in both directions, so books with equal keys keep the order in which AddBooks found
  // them.
  const auto sort = [&](auto key) {
    descending ? std::ranges::stable_sort(f_items, std::greater(), key) : std::ranges::stable_sort(f_items, std::less(), key);
  };
  const auto sortType = static_cast<SpecialMoveSortDialog::SortType>(f_sort.sortType);
  if (sortType == SpecialMoveSortDialog::SortType::Name)
    return sort([](const ScrollItemInfo& item) { return FoldKana(item.specialMoveInfo->phonetic); });
  // A book that is not for all gets a key lower by one. If two books both have 40, the restricted
  // one counts as 39 and so comes earlier ascending and later descending.
  sort([&](const ScrollItemInfo& item) {
    return SpecialMoveSortDialog::GetSortKey(*item.specialMoveInfo, sortType, descending) - (IsForAll(*item.itemInfo) ? 0 : 1);
  });
}

/// What makes the chosen move stronger: further books about it, and lessons for any move.
void SpecialMoveMode::ListLessons() {
  const auto sort = [this] {
    // The direction is already part of SortKey, so the sort itself always runs upwards.
    std::ranges::stable_sort(
        f_items, {}, [this](const ScrollItemInfo& item) { return SortKey(*item.itemInfo, f_sort.order == SortOrder::Descend); });
  };
  const auto fits = [this](const ItemInfo& item) { return CanStrengthenSpecialMove(character(), f_slot, item); };
  ListMaterials(fits);
  sort();
  // Lessons are moved out so that books are collected into an empty list and sorted by themselves.
  // Sorted together, the two kinds would mix by their keys.
  std::vector<ScrollItemInfo> lessons = std::exchange(f_items, {});
  AddBooks(fits);
  sort();
  const int32_t priority = f_sort.filter1[static_cast<size_t>(SpecialMoveSortDialog::Filter1Type::Priority)];
  // The lessons go in as one block, ahead of the books or behind them, as the priority filter
  // says.
  f_items.insert(priority == SpecialMoveSortDialog::PRIORITY_ITEMS ? f_items.begin() : f_items.end(), lessons.begin(),
                 lessons.end());
}

void SpecialMoveMode::OnScrolling(MenuSprite& row, int32_t index) {
  const ScrollItemInfo* item = FindItem(index);
  if (item == nullptr) return;
  const SpecialMoveInfo* move = item->specialMoveInfo;
  row.SetShown(move != nullptr, BOOK);
  row.SetShown(move == nullptr, LESSON);
  // The book's picture has a sign of its own, of the same name: it comes last.
  if (move != nullptr) ShowMoveSigns(row, *move);
  MaterialMode::OnScrolling(row, index);
  const ScrollItemInfo* book = GetChosenBook();
  // Lessons are drawn by the base class. Once a book is chosen they can no longer be added,
  // because a book is used alone.
  if (move == nullptr) {
    if (book != nullptr) row.InvalidateButton(true, "button_plus");
    return;
  }
  row.SetShown(move->IsExistenceCondition(), "icon_special_condition");
  row.SetText(move->name, {"text_item_name", BOOK});
  row.SetText(ToText(move->TPCost), "text_tp");
  row.SetText(ToText(move->power), "text_power");
  row.SetText("×" + ToText(item->num, "N0"), "text_value");
  row.SetButtonColor(+move->type, BOOK_BUTTON);
  row.SetShown(item == book, "anim_cursor");
  // One thing at a time; and some moves are not for everybody.
  row.InvalidateButton((IsChosen() && item != book) || !CanSetSpecialMove(character(), move), BOOK_BUTTON);
}

void SpecialMoveMode::OnRowButton(int32_t index, std::string_view buttonName) {
  ScrollItemInfo* item = FindItem(index);
  if (item != nullptr && buttonName == BOOK_BUTTON) return TouchBook(*item);
  MaterialMode::OnRowButton(index, buttonName);
}

// A book is selected once or not at all, so numSelects flips between 0 and 1. The checks apply
// only to a book not yet chosen; taking back the chosen one is always possible.
void SpecialMoveMode::TouchBook(ScrollItemInfo& item) {
  if (GetChosenBook() != &item) {
    if (IsChosen()) return;
    // Room matters only when strengthening. A change replaces the move, so the experience of the
    // old one plays no part.
    if (f_specialMoveStrengthenType == SpecialMoveStrengthenType::Add && !HasRoom(item)) return OnFull(item);
    if (!CanSetSpecialMove(character(), item.specialMoveInfo))
      return f_screen.Alert(
          FormatText(Data::GetText("TEAM_UNABLE_SET_SPECIALMOVE", false), item.specialMoveInfo->acquisitionConditionText));
  }
  // A second touch puts it back.
  item.numSelects = 1 - item.numSelects;
  UpdateSelection();
}

// What is chosen

const MaterialMode::ScrollItemInfo* SpecialMoveMode::GetChosenBook() const {
  // TouchBook lets no second book be selected, so the first hit is the only one. The pointer leads
  // into f_items and is valid only until the list is rebuilt.
  const auto book = std::ranges::find_if(
      f_items, [](const ScrollItemInfo& item) { return item.specialMoveInfo != nullptr && item.numSelects > 0; });
  return book != f_items.end() ? &*book : nullptr;
}

// The sum is not capped: 300 present and two items of 100 make 500, even if the move can take only
// 450. Callers that show or price the result cap it themselves.
int64_t SpecialMoveMode::GetChosenExp() const {
  int64_t exp = move().limitBreakExp();
  for (const ScrollItemInfo& item : f_items) exp += item.numSelects * GetSpecialMoveExp(*item.itemInfo);
  return exp;
}

bool SpecialMoveMode::HasRoom(const ScrollItemInfo& item) const {
  // Room is judged before the new item is added, so the last one may overshoot. With a maximum of
  // 1000 and 950 chosen, an item of 100 is still accepted and makes 1050; Decide then asks about
  // the surplus.
  return GetChosenBook() == nullptr && GetChosenExp() < move().maxLimitBreakExp();
}

void SpecialMoveMode::OnFull(const ScrollItemInfo& item) {
  if (move().limitBreakExp() < move().maxLimitBreakExp()) return MaterialMode::OnFull(item);
  // The move is at its maximum even without materials, so the whole choice is given up. This
  // clears f_items, and an item that lies in it must not be used afterwards.
  Choose(-1, SpecialMoveStrengthenType::None);
  f_screen.Alert(Data::GetText("TEAM_ALERT_UNABLE_STRENGTHEN_2", false));
}

/// The card of the chosen move shows what would become of it.
void SpecialMoveMode::UpdateSelection() {
  for (size_t slot = 0; slot < f_specialMoveCards.size(); ++slot) {
    SpecialMoveCard& card = *f_specialMoveCards[slot];
    const SpecialMove& present = *character().specialMoves()[slot];
    const bool grows =
        f_specialMoveStrengthenType == SpecialMoveStrengthenType::Add && static_cast<int32_t>(slot) == f_slot && IsChosen();
    // Only the card being strengthened shows the chosen total, capped at its maximum; the others
    // show what they have. This also undoes an earlier preview when the selection becomes empty.
    card.SetLimitBreakExp(grows ? static_cast<int32_t>(std::min<int64_t>(GetChosenExp(), present.maxLimitBreakExp()))
                                : present.limitBreakExp());
    const int32_t cost = grows ? GetNewCost() : present.CalcCost();
    // The pair of old and new cost appears only if the selection changes the cost, which
    // experience alone need not do.
    if (cost == present.CalcCost()) {
      card.HideUpdateTPValue();
    } else {
      card.SetUpdateTPValue(ToText(present.CalcCost()), ToText(cost));
      card.ShowUpdateTPValue();
    }
  }
  f_screen.ShowSelection();
}

// The capped experience gives the number of limit breaks for the move's rarity, and that number
// gives the cost. The slot must hold a move, because its info is read without a check.
int32_t SpecialMoveMode::GetNewCost() const {
  return move().CalcCost(SpecialMove::ToNumLimitBreaks(
      move().info->rarity, static_cast<int32_t>(std::min<int64_t>(GetChosenExp(), move().maxLimitBreakExp()))));
}

std::string_view SpecialMoveMode::GetDecideLabel() const {
  if (f_specialMoveStrengthenType == SpecialMoveStrengthenType::Change) return "TEAM_SPECIALMOVE_CHANGE_FOOTER_BUTTON";
  return GetChosenBook() != nullptr ? "BUTTON_OK" : MaterialMode::GetDecideLabel();
}

// Growing

/// A move that costs more than the character can ever have is of no use, but the player may want it all the same.
void SpecialMoveMode::Decide() {
  const int32_t technique = character().status().totalParam().TP();
  const ScrollItemInfo* book = GetChosenBook();
  const auto strengthen = [this] { Strengthen(); };
  // The list for a change consists of books only, so any selection is a book. Something must be
  // selected before this is called, as the pointer is used unchecked.
  if (f_specialMoveStrengthenType == SpecialMoveStrengthenType::Change) {
    const bool tooMuch = book->specialMoveInfo->TPCost > technique, empty = move().info == nullptr;
    // A cost above the character's TP is reported first, ahead of whether the slot is empty or a
    // move gets replaced. With a cost of 60 and 50 TP the player is warned, yet agreeing still
    // leads to Learn.
    const std::string_view text = tooMuch ? "TEAM_ALERT_CHANGE_TP_OVER"
                                  : empty ? "TEAM_CONFIRM_SET_SPECIALMOVE"
                                          : "TEAM_ALERT_SWITCH_SPECIALMOVE";
    return f_screen.Ask(FormatText(Data::GetText(text, false), book->specialMoveInfo->name, empty ? "" : move().info->name),
                        [this] { Learn(); });
  }
  if (book != nullptr)
    return f_screen.Ask(FormatText(Data::GetText("TEAM_CONFIRM_ADD_SPECIALMOVE", false), book->specialMoveInfo->name),
                        strengthen);
  // At most one question is asked, and the cost takes precedence over surplus experience. If
  // neither applies, the request goes out at once.
  if (GetNewCost() > technique) return f_screen.Ask(Data::GetText("TEAM_ALERT_ADD_TP_OVER", false), strengthen);
  if (GetChosenExp() > move().maxLimitBreakExp())
    return f_screen.Ask(Data::GetText("TEAM_ALERT_SHORTAGE_STRENGTHEN_2", false), strengthen);
  Strengthen();
}

/// Until all has been taken in, the cards show what was.
void SpecialMoveMode::Strengthen() {
  const StrengtheningMaterials materials = GetSelection();
  // Taken before the request, since the card's move has its new experience when the reply is
  // handled.
  const int32_t exp = move().limitBreakExp();
  SpecialMoveCard& card = *f_specialMoveCards[static_cast<size_t>(f_slot)];
  f_screen.Send(Network::MakeRequest<SpecialMoveStrengthen>(character().ID(), f_slot, materials), [this, materials, exp, &card] {
    // If the move had 300 and now has 450, the gain is 150. The card is put back to 300 and later
    // counts up by those 150, so it ends at the real value.
    const int32_t gain = card.GetSpecialMove()->limitBreakExp() - exp;
    card.SetLimitBreakExp(exp);
    f_screen.Absorb(*f_panel, materials, {card.GetEffectHookGameObject()}, [this, gain, &card](MaterialEffect& effect) {
      effect.Play(GLOW, "null_back");
      effect.Play(BURST, card.GetEffectHookGameObject());
      SOUND::SE().PLAY(Define::SE::StatusUp);
      card.AddLimitBreakExp(gain, COUNT_TIME);
      // From here OnUpdate takes over: it watches this card until the gauge stands still and then
      // refreshes the panel.
      f_growingCard = &card;
    });
  });
}

void SpecialMoveMode::Learn() {
  const StrengtheningMaterials book = GetSelection();
  SpecialMoveCard& card = *f_specialMoveCards[LEARNING_SLOT];
  // One book at most can be selected, so the first material is the whole selection. The card's
  // move is captured before the request, because the reply brings a different one.
  f_screen.Send(Network::MakeRequest<SpecialMoveLearn>(character().ID(), book.front().itemID), [this, book, &card,
                                                                                                before = card.GetSpecialMove()] {
    // The old move stays on the card while the book is absorbed; the new one appears together with
    // the stamp.
    card.ChangeSpecialMove(f_screen.characterEntity(), before, -1);
    f_screen.Absorb(*f_panel, book, {card.GetEffectHookGameObject()}, [this, &card](MaterialEffect&) {
      card.ChangeSpecialMove(f_screen.characterEntity(), LEARNING_SLOT);
      f_panel->PlayAnimation("animation_0", "null_special_move");
      SOUND::SE().PLAY(Define::SE::Stamp);
    });
  });
}

}  // namespace Orvane
