/*
 * Raises a character's rank in one of two ways, shows the result beforehand and plays the effects
 * afterwards. When f_copies has entries, the player picks one of those ranks and f_copyNo holds
 * the pick; otherwise f_plan holds the chosen materials and the target is the next rank.
 * ShowCharacter rebuilds both from the current character, and UpdateSelection redraws whatever
 * depends on the choice. Confirm leads to Rise, which asks the backend; on success the phases go
 * from gather (materials only) through burst to telop, driven partly by OnUpdate, until EndRise
 * redraws the screen and makes it idle again.
 */
#include "screens/character/CharacterRankup.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/RankupRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "player/strength/CharacterStatus.h"
#include "screens/character/EvolutionConfirmDialog.h"
#include "screens/character/GrowthTabs.h"
#include "screens/growth/MaterialEffect.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/items/RewardDetail.h"
#include "screens/team/FigureThumbnail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/CounterDialogs.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Signs.h"

#include <algorithm>
#include <ranges>

namespace Orvane {

using engine::ToText;
using engine::Vector3;
using Define::Rarity;
using Network::Connector::CharacterRarityUp;

namespace {

constexpr std::string_view DISPLAY = "MenuPrefabs/Subs/sub_character_evolution_display",
                           BOARD = "MenuPrefabs/Subs/sub_character_evolution_board";
constexpr std::string_view MATERIAL_ROW = "MenuPrefabs/Systems/child_scroll_strengthening_status",
                           COPY_ROW = "MenuPrefabs/Systems/child_scroll_evolution_ver2";
constexpr std::string_view BURST = "MenuPrefabs/Effects/effect_character_burst_rarity",
                           TELOP = "MenuPrefabs/Effects/effect_character_telop_rarity";
constexpr std::string_view LIST = "scroll_view";
// The place here is also the number of the need in f_plan and in the cost's needItems. ShowNeeds
// writes to it for each number below RankupPlan::NEED_NUM, so the array must be at least that
// long.
constexpr std::string_view NEEDS[] = {"button_material_1", "button_material_2", "button_material_3"};
// The effects have a group of their own, so that EndRise can remove both at once and leave the
// display and the board alone.
constexpr int32_t GROUP_EFFECT = 2, SCROLL_ITEM_MAX = 4;
/// The list stands still under a finger that counts.
constexpr int32_t SCROLL_LOCK_TIME = 5;
constexpr float FIGURE_SCALE = 1.2f;

/// A row of the comparison.
struct Parameter {
  // The node in the display that holds both columns: "text_value" for now and
  // "text_value_evolution" for after the rise.
  std::string_view part;
  CharacterParam::ValueType type;
};
using ValueType = CharacterParam::ValueType;
constexpr Parameter PARAMETERS[] = {{"gp", ValueType::GP}, {"tp", ValueType::TP}, {"kick", ValueType::StepPointKick},
                                    {"dribble", ValueType::StepPointDribble}, {"block", ValueType::StepPointBlock}, {"catch", ValueType::StepPointCatch}};

std::string RankName(Rarity rarity) { return Data::GetListText(DataListType::Rarity, +rarity); }

}  // namespace

CharacterRankup::CharacterRankup(CharacterSortInfoList characters, int32_t characterID)
    : f_pager(*this, std::move(characters), characterID, [this] { ShowCharacter(); }) {}
// Defined here because the header only declares CharacterRarityUp, while this file knows the whole
// type that f_request owns.
CharacterRankup::~CharacterRankup() = default;

// Life

void CharacterRankup::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("CharacterRankup");
  SetPlayGuide(Define::URLType::PlayGuide_TeamRankUp);
  SetFooterButtons({Footer::Button::Back, Footer::Button::Center, Footer::Button::Reset});
}

void CharacterRankup::OnLoad() {
  resourceLoader()->LoadRsPrefab({DISPLAY, BOARD, MATERIAL_ROW, COPY_ROW, BURST, TELOP, FigureThumbnail::FigurePrefab}, this);
  resourceLoader()->LoadRsPrefab(MaterialEffect::LAYOUTS, this);
}

void CharacterRankup::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData({DISPLAY, BOARD});
  f_display = sprites[0];
  f_board = sprites[1];
  f_pager.CreateFigure(*f_display, FIGURE_SCALE);
  if (Work().footer) Work().footer->SetButtonLabel(Footer::Button::Center, Data::GetText("TEAM_RANKUP_FOOTER_BUTTON", true));
  ShowGrowthTabs(*f_board, Home::Function::Rankup);
  // Sets only the buttons and the label. The numbers follow from ShowCharacter, which ends in
  // ShowParameters, so the mode has to be settled first.
  SetParamMode(ParamMode::Max);
  ShowCharacter();
  Open();
}

void CharacterRankup::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::RANKUP_OPENED);
}

void CharacterRankup::EnableAllButton() {
  HeaderSubScreen::EnableAllButton();
  // The base class knows nothing of the plan, so the states of "Rank up" and "Reset" are put right
  // again after it has switched the buttons on.
  UpdateFooterButtons();
}

void CharacterRankup::OnUpdate() {
  HeaderSubScreen::OnUpdate();
  // Counts updates since the last plus or minus. From 5 the list is released on the fifth update;
  // a finger held down sets the count back to 5 with each repeat, so the list stays still until
  // the repeats stop.
  if (f_disableScrollCount > 0 && --f_disableScrollCount == 0) EnableScroll();
  // The figure changes only when the burst is over, so the new look isn't given away before the
  // effect has played.
  if (GetPhase() == PHASE_BURST && !f_burst->IsAnimating()) {
    f_pager.UpdateFigure();
    f_burst->PlayAnimation(ANIMATION_NAME_WAIT);
    SetPhase(PHASE_TELOP);
    TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::EFFECT_PLAY_ENDED);
  }
  // The telop starts together with the burst, so it may already be over when its phase begins. The
  // test of the phase time keeps EndRise out of the update in which the lines above have just set
  // the phase, provided that a new phase starts at 0.
  if (GetPhase() == PHASE_TELOP && GetPhaseTime() > 0 && !f_telop->IsAnimating()) EndRise();
}

/// The player may have bought what was missing.
void CharacterRankup::OnSignal(int32_t signalCode) {
  HeaderSubScreen::OnSignal(signalCode);
  // Restock reads f_plan, which is empty until ShowCharacter has run for the first time, so an
  // unopened screen ignores the signal.
  if (signalCode == Define::SIGNAL_SHOP_END && IsOpened()) Restock();
}

// From one character to the next

void CharacterRankup::OnScreenTouchBegan(const Vector3& touchPosition) { f_pager.OnTouchBegan(touchPosition, IsIdle()); }
void CharacterRankup::OnScreenTouching(const Vector3& touchPosition) { f_pager.OnTouching(touchPosition); }

// What it shows

Rarity CharacterRankup::GetTarget() const {
  // With copies there is no target until a row is tapped: f_copyNo -1 gives None, 1 gives the
  // second rank in the list. Without copies it is the rank one number higher, or None when the
  // plan has no cost.
  if (!f_copies.empty()) return f_copyNo >= 0 ? f_copies[static_cast<size_t>(f_copyNo)] : Rarity::None;
  return f_plan->cost() != nullptr ? static_cast<Rarity>(+character()->rarity() + 1) : Rarity::None;
}

// A chosen copy is enough by itself; level, points and materials count only when there are no
// copies.
bool CharacterRankup::CanRankup() const { return f_copies.empty() ? f_plan->CanRankup() : f_copyNo >= 0; }

void CharacterRankup::ShowCharacter() {
  // The old plan goes, together with the player's selection, so anyone who wants to keep that must
  // save it first, as Restock does.
  f_plan.emplace(*character());
  f_copies = GetStockedRarities(*character());
  // The number pointed into the old list and means nothing in the new one.
  f_copyNo = -1;
  CharacterInfo& info = *character()->info();
  TakeBars(info.formalName());
  f_display->SetText(info.formalName(), "text_name");
  SetSign(*f_display, Data::RarityImageNames, character()->rarity(), "rarity");
  f_pager.figure().SetPartsShown(FigureThumbnail::Parts::ProvisionalContract, character()->provisionalContractEventID > 0);
  f_board->SetShown(character()->CanEvolution(), {"notice", "button_tab_4"});
  // Three cases share the board. Copies come first, even if the plan has a cost; then the
  // materials; and with neither, the text for the highest rank stands alone over an empty list.
  const bool materials = f_copies.empty() && f_plan->cost() != nullptr;
  f_board->SetShown(materials, "needs");
  f_board->SetShown(!materials, "base_over");
  f_board->SetText(Data::GetText(f_copies.empty() ? "TEAM_RANKUP_HIGHEST" : "TEAM_RANKUP_COPIES", false), "text_over");
  // Three kinds of material give 3 rows, two stocked ranks give 2. At the highest rank the count
  // is 0, but "text_empty" stays hidden, because it speaks only of missing materials.
  const auto count = static_cast<int32_t>(materials ? f_plan->materials().size() : f_copies.size());
  f_board->SetShown(materials && count == 0, "text_empty");
  for (const auto& row : SetList(*f_board, materials ? MATERIAL_ROW : COPY_ROW, SCROLL_ITEM_MAX, count))
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::RANKUP_CHARACTER, *row, materials ? "button_plus" : "button_figuire");
  UpdateSelection();
}

void CharacterRankup::Restock() {
  // Kept as a rank and not as a number, since the list may have changed in the meantime. Without
  // copies GetTarget would give the next rank, and a copy of that rank would then be chosen though
  // nobody tapped it; hence None.
  const Rarity copy = f_copies.empty() ? Rarity::None : GetTarget();
  const StrengtheningMaterials chosen = f_plan->GetSelection();
  // The old plan is set to its maximum only to compare. If that is 3 and the player had 3, there
  // was no choice of his own and the new plan keeps the selection it starts with; if he had 2, it
  // is tried again below.
  f_plan->SelectMax();
  const bool ownChoice = chosen != f_plan->GetSelection();
  const float scrolled = f_board->GetScrollValue(LIST);
  ShowCharacter();
  // What was chosen may no longer be possible. Then Select returns false and the maximum takes its
  // place.
  if (ownChoice && !f_plan->Select(chosen)) f_plan->SelectMax();
  if (const auto place = std::ranges::find(f_copies, copy); place != f_copies.end())
    f_copyNo = static_cast<int32_t>(place - f_copies.begin());
  f_board->SetScrollValue(scrolled, LIST);
  // ShowCharacter has already drawn once, but before the choice was put back, so the rows, needs
  // and parameters are drawn again.
  UpdateSelection();
}

/// Copies of the character, so that he does not grow by being looked at.
void CharacterRankup::ShowParameters() {
  const Rarity target = GetTarget();
  const bool rising = target != Rarity::None;
  const std::shared_ptr<CharacterEntity> now = character()->CreateCopy(), then = character()->CreateCopy();
  // Only the copy rises. The experience for the limit break is worked out from the real character,
  // which is still at its old rank.
  if (rising) Rankup(*then, target, GetRankupLimitBreakExp(*character(), target));
  if (f_paramMode == ParamMode::Max) {
    now->SetMaxParameter();
    then->SetMaxParameter();
  } else {
    now->SetExp(0);
    then->SetLevelCap(Define::CHARACTER_LEVEL_CAP_MAX);
  }
  // Without a target both copies are alike, so the second column shows a dash instead of the same
  // number twice.
  const auto show = [&](std::string_view part, const std::string& before, const std::string& after) {
    f_display->SetText(before, {"text_value", part});
    f_display->SetText(rising ? after : "-", {"text_value_evolution", part});
  };
  const auto level = [](const CharacterEntity& entity) { return ToText(entity.level()) + "/" + ToText(entity.maxLevel()); };
  show("level", level(*now), level(*then));
  for (const auto& [part, type] : PARAMETERS)
    show(part, ToText(now->status().totalParam()[type]), ToText(then->status().totalParam()[type]));
  // The picture names count from 1: a character without any limit break gets "number_limit_1".
  for (const auto& [entity, part] : {std::pair(now, "icon_limitbreak"), std::pair(then, "icon_limitbreak_evolution")})
    f_display->SetImage("number_limit_" + ToText(entity->limitBreakCount() + 1), part);
  f_display->SetShown(rising, "icon_limitbreak_evolution");
  f_display->SetShown(rising, {"arrow", "rank"});
  f_display->SetShown(rising, "rarity_evolution");
  if (rising) SetSign(*f_display, Data::RarityImageNames, target, "rarity_evolution");
}

void CharacterRankup::SetParamMode(ParamMode paramMode) {
  f_paramMode = paramMode;
  // The button on show is the one that leads to the other mode. The numbers aren't redrawn here,
  // so a caller has to go on with ShowParameters or ShowCharacter.
  f_display->SetShown(f_paramMode == ParamMode::Min, "button_max");
  f_display->SetShown(f_paramMode == ParamMode::Max, "button_min");
  f_display->SetText(Data::GetText(f_paramMode == ParamMode::Max ? "TEAM_RANKUP_BEST_LEVEL" : "TEAM_RANKUP_FIRST_LEVEL", true),
                     {"label", "level"});
}

/// What is missing is red.
void CharacterRankup::ShowNeeds() {
  const auto show = [this](std::string_view part, const std::string& text, bool satisfied) {
    f_board->SetText(text, {"text_value", part});
    f_board->SetColor(satisfied ? Color(20, 35, 63) : Color(214, 48, 56), {"text_value", part});
    f_board->SetShown(satisfied, {"checkmark", part});
  };
  // Needs a plan with a cost. UpdateSelection, the only caller, checks that first.
  const EvolutionInfo& cost = *f_plan->cost();
  show("button_condition_1", ToText(character()->level()) + "/" + ToText(Define::RANKUP_ENABLE_LEVEL), f_plan->IsLevelReached());
  show("button_condition_2", ToText(cost.needPoint, "#,##0"), f_plan->HasPoints());
  // With 2 chosen out of 3 needed the text is "2/3"; the colour and the check mark follow the
  // plan's own answer, not this text.
  for (size_t need = 0; need < RankupPlan::NEED_NUM; ++need) {
    show(NEEDS[need], ToText(f_plan->GetNumSelects(need)) + "/" + ToText(f_plan->GetNeed(need)), f_plan->IsSatisfied(need));
    const std::string icon = Reward::GetIconTextureFullName(cost.needItems[need].itemID, Define::TextureSize::X128);
    SetPicture(*f_board, icon, {"texture_item", NEEDS[need]});
  }
}

void CharacterRankup::OnScrolling(MenuSprite* row, int32_t index) {
  // A negative index becomes a huge number here and fails both range checks, so a row that has no
  // place in the list is left as it is.
  const auto place = static_cast<size_t>(index);
  if (f_copies.empty()) {
    if (place >= f_plan->materials().size()) return;
    const RankupPlan::Material& material = f_plan->materials()[place];
    SetCounterSounds(*row);
    SetItemIcon(*row, material.item->ID);
    row->SetText(material.item->name, "text_item_name");
    row->SetText(material.item->detail, "text_item_detail");
    row->SetText(ToText(material.numSelects), "text_value_numer");
    row->SetText("/" + ToText(material.num), "text_value_denom");
  } else if (place < f_copies.size()) {
    CharacterInfo& info = *character()->info();
    SetPicture(*row, info.figureInfo->GetSealTextureName(Define::TextureSize::X256), "texture_seal");
    SetSign(*row, Data::RarityImageNames, f_copies[place], "rarity");
    row->SetText(info.formalName(), "text_item_name");
    // The ranks in f_copies were taken from the stock of this same character, so a stock is
    // expected for each of them.
    row->SetText("×" + ToText(character()->GetStock(f_copies[place])->num.value()), "text_value");
    row->SetShown(index == f_copyNo, "anim_cursor");
  }
}

// Choosing

void CharacterRankup::UpdateSelection() {
  // Fills the existing rows again instead of setting the list anew, so it can run on every tap
  // while the player is in the middle of the list.
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, f_board->GetScrollIndexOfItem(row, LIST));
  if (f_copies.empty() && f_plan->cost() != nullptr) ShowNeeds();
  ShowParameters();
  UpdateFooterButtons();
}

void CharacterRankup::UpdateFooterButtons() {
  // EnableAllButton can be called before the first ShowCharacter, when there is no plan to ask.
  if (!f_plan) return;
  // At the highest rank the button is switched off altogether, not just greyed, because a tap
  // would lead to ExplainShortage, which reads a cost that isn't there.
  const bool highest = f_copies.empty() && f_plan->cost() == nullptr;
  // A grey "Rank up" tells what is missing.
  highest ? AllowButtonOfFooter(false, Footer::Button::Center) : InvalidateButtonOfFooter(!CanRankup(), Footer::Button::Center);
  AllowButtonOfFooter(f_copies.empty() && f_plan->IsChanged(), Footer::Button::Reset);
}

void CharacterRankup::OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                  int32_t groupNo) {
  const bool plus = buttonName == "button_plus";
  // Plus and minus belong to the materials; with copies the plan isn't in use. The cast also turns
  // away a negative index.
  if (!IsIdle() || !f_copies.empty() || (!plus && buttonName != "button_minus") ||
      static_cast<size_t>(itemIndex) >= f_plan->materials().size())
    return;
  DisableScroll();
  f_disableScrollCount = SCROLL_LOCK_TIME;
  plus ? f_plan->Add(static_cast<size_t>(itemIndex)) : f_plan->Remove(static_cast<size_t>(itemIndex));
  SOUND::SE().PLAY(Define::SE::Select);
  UpdateSelection();
}

void CharacterRankup::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                               int32_t groupNo) {
  // The negative index has to go first: the comparison with f_copies below is signed and would let
  // -1 through.
  if (!IsIdle() || itemIndex < 0) return;
  if (buttonName == "button_item" && static_cast<size_t>(itemIndex) < f_plan->materials().size()) {
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_plan->materials()[static_cast<size_t>(itemIndex)].item->ID)),
                    CHILD_MENU_REWARD_DETAIL);
  } else if (buttonName == "button_figuire" && itemIndex < std::ssize(f_copies)) {
    f_copyNo = itemIndex;
    UpdateSelection();
  }
}

void CharacterRankup::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The pager and the growth tabs have the first say, and a button that one of them takes goes no
  // further.
  if (!IsIdle() || f_pager.OnButton(buttonName) || OnGrowthTab(buttonName, Home::Function::Rankup, character()->ID())) return;
  if (buttonName == "button_max") return SetParamMode(ParamMode::Max), ShowParameters();
  if (buttonName == "button_min") return SetParamMode(ParamMode::Min), ShowParameters();
  // The two conditions answer only while they aren't met. Once met, the name falls through to the
  // search below, finds nothing in NEEDS and has no effect.
  if (buttonName == "button_condition_1" && !f_plan->IsLevelReached())
    return Ask(Data::GetText("TEAM_RANKUP_LEVEL_SHORTAGE", false), CHILD_MENU_TO_TRAINING);
  if (buttonName == "button_condition_2" && !f_plan->HasPoints())
    return Ask(Data::GetText("TEAM_RANKUP_POINT_SHORTAGE", false), CHILD_MENU_TO_SHOP);
  const auto need = static_cast<size_t>(std::ranges::find(NEEDS, buttonName) - std::begin(NEEDS));
  if (need < std::size(NEEDS))
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_plan->cost()->needItems[need].itemID)), CHILD_MENU_REWARD_DETAIL);
}

void CharacterRankup::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (!IsIdle()) return;
  if (button == Footer::Button::Back) return Leave(0);
  // Goes back to the plan's own proposal, not to an empty selection.
  if (button == Footer::Button::Reset) return f_plan->SelectMax(), UpdateSelection();
  if (button != Footer::Button::Center) return;
  // After this line f_copyNo is -1 for materials and at least 0 for copies, so the question about
  // the ranks left out comes only for a copy behind the first in the list.
  if (!CanRankup()) return ExplainShortage();
  // The lower ranks are left out.
  f_copyNo > 0 ? Ask(Data::GetText("TEAM_RANKUP_OVER_RANK", false), CHILD_MENU_OVER_RANK) : Confirm();
}

void CharacterRankup::Ask(std::string_view text, int32_t childMenuNo) {
  // The dialog is kept so that OnChildMenuExited can read the answer; the number passed in decides
  // there what a Yes leads to.
  f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(text)), childMenuNo);
  f_yesNoDialog->SetOpenSound(Define::SE::Alarm);
}

/// Points come last: they can be bought at once.
void CharacterRankup::ExplainShortage() {
  const auto isSatisfied = [this](size_t need) { return f_plan->IsSatisfied(need); };
  // The first reason that applies wins: no copy chosen, level too low, materials missing. With the
  // points there, something else must be missing, so that is the text about items. If points and a
  // material are both short, the items are named too. Only when points alone are short does the
  // text stay null and the question about the shop follow.
  const char* text = !f_copies.empty()           ? "TEAM_ALERT_UNABLE_RANKUP_CHARACTER"
                     : !f_plan->IsLevelReached() ? "TEAM_ALERT_UNABLE_RANKUP"
                     : f_plan->HasPoints() || !std::ranges::all_of(std::views::iota(size_t{0}, RankupPlan::NEED_NUM), isSatisfied)
                         ? "TEAM_ALERT_UNABLE_RANKUP_ITEM_VER3"
                         : nullptr;
  if (text != nullptr) {
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(text, false))), CHILD_MENU_DIALOG)->SetOpenSound(Define::SE::Alarm);
    return;
  }
  const int32_t points = Reward::GetNumPossessions(Define::ITEM_ID_POINT);
  Ask(engine::FormatText(Data::GetText("TEAM_ALERT_SHORTAGE_POINT", false), ToText(points, "#,##0"),
                         ToText(f_plan->cost()->needPoint, "#,##0")),
      CHILD_MENU_TO_SHOP);
}

void CharacterRankup::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  // Comes before the answers are looked at, because Rise switches the buttons off again and that
  // has to last.
  EnableAllButton();
  if (childMenuNo == CHILD_MENU_CONFIRM) {
    if (f_confirmDialog->GetSelectedButton() == Dialog::Button::Yes) Rise();
    return;
  }
  // Relies on the order of the enum: from CHILD_MENU_OVER_RANK on, each number belongs to a dialog
  // made by Ask. For the lower ones f_yesNoDialog may be unset or hold an earlier answer, so it
  // must not be read.
  if (childMenuNo < CHILD_MENU_OVER_RANK || f_yesNoDialog->GetSelectedButton() != Dialog::Button::Yes) return;
  if (childMenuNo == CHILD_MENU_OVER_RANK) return Confirm();
  // When the shop has closed, OnSignal calls Restock and the new points are counted.
  if (childMenuNo == CHILD_MENU_TO_SHOP) return Work().main->Signal(Define::SIGNAL_SHORTAGE_POINT);
  // Only CHILD_MENU_TO_TRAINING is left here.
  if (Home* home = Screens().home) home->CallGrowth(Home::Function::Strengthen, character()->ID());
}

// Rising

void CharacterRankup::Confirm() {
  f_confirmDialog = CreateChildMenu(AddTask(MakeTask<EvolutionConfirmDialog>(character(), GetTarget())), CHILD_MENU_CONFIRM);
}

void CharacterRankup::Rise() {
  DisableAllButton();
  // The phase is still PHASE_IDLE until the answer comes, so this flag alone keeps IsIdle false in
  // the meantime.
  f_rising = true;
  // The backend gets either the chosen materials or the rank of the chosen copy, never both.
  f_request = f_copies.empty() ? Network::MakeRequest<CharacterRarityUp>(character()->ID(), f_plan->GetSelection())
                               : Network::MakeRequest<CharacterRarityUp>(character()->ID(), GetTarget());
  ConnectServer(f_request, CallbackMethodConnectEnded::Weak(this, [this](bool success, auto&&...) {
    f_rising = false;
    f_pager.ForgetTeams();
    // No phase was begun, so it is enough to read the stock again, with the player's choice kept
    // where possible, and to give the buttons back.
    if (!success) return Restock(), EnableAllButton();
    if (Work().header) Work().header->Update();
    // f_copies is still the list from before the rise and so tells which way was taken. A copy
    // uses up no materials, so there is nothing to gather and the burst comes at once. For
    // materials, Burst waits until MaterialEffect reports that they are absorbed.
    if (!f_copies.empty()) return Burst();
    SetPhase(PHASE_GATHER);
    AddTask(MakeTask<MaterialEffect>(*f_display, f_plan->GetSelection(), MaterialEffect::Targets(),
                                     MaterialEffect::Absorbed::Weak(this, [this](MaterialEffect&) { Burst(); })));
  }));
}

void CharacterRankup::Burst() {
  SOUND::SE().PLAY(Define::SE::RankUp);
  const MenuSprites effects = SetData({BURST, TELOP}, GROUP_EFFECT);
  f_burst = effects[0];
  f_telop = effects[1];
  SetSign(*f_telop, Data::RarityImageNames, character()->rarity(), "rarity");
  f_burst->Hook(f_display->GetGameObject({"null_effect", "figure_display"}));
  f_telop->Hook(f_display->GetGameObject("null_telop"));
  // Both start now, but OnUpdate waits for them one after the other.
  for (const auto& [effect, priority] : {std::pair(f_burst, 10000), std::pair(f_telop, 10100)}) {
    effect->SetDrawPriority(priority);
    effect->PlayAnimation(ANIMATION_NAME_OPEN);
  }
  // Set last, since from the next update on OnUpdate asks f_burst whether it is still moving.
  SetPhase(PHASE_BURST);
}

void CharacterRankup::EndRise() {
  ResetData(GROUP_EFFECT);
  // Idle comes before the redraw and the buttons, so that the screen takes input again as soon as
  // they are back.
  SetPhase(PHASE_IDLE);
  ShowCharacter();
  EnableAllButton();
  // The request is kept as a member beyond the answer so that its secret book can be read here,
  // after the effects. Without one the rise ends in silence; otherwise a dialog names the rank and
  // the special move.
  if (f_request->secretBook == nullptr) return;
  const std::string text = engine::FormatText(Data::GetText("RANKUP_CHANGED_TO_SECRETBOOK", false),
                                              RankName(character()->rarity()), f_request->secretBook->specialMoveInfo->name);
  CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_DIALOG)->SetOpenSound(Define::SE::Alarm);
}

}  // namespace Orvane
