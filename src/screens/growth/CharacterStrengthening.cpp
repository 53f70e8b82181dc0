/*
 * Runs the growth screen around four modes, one for each tab. All modes are loaded and given their
 * panels, but updates, presses and scrolling go to the current one alone. The screen lends them
 * what they share: the figure, the list, the footer, dialogs, requests and the effect of used
 * materials. IsReady guards the input, and f_sending and f_absorbing block it during a request and
 * an effect. When either is over, the mode is refreshed and the buttons wake again. Answers to
 * questions come back through OnChildMenuExited.
 */
#include "screens/growth/CharacterStrengthening.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/EnumArray.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "screens/character/GrowthTabs.h"
#include "screens/growth/LimitBreakMode.h"
#include "screens/growth/PowerMode.h"
#include "screens/growth/SkillMode.h"
#include "screens/growth/SpecialMoveMode.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/items/RewardDetail.h"
#include "screens/shop/Shop.h"
#include "screens/team/FigureThumbnail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Dialog.h"
#include "ui/Screens.h"
#include "ui/Signs.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view BOARD = "MenuPrefabs/Subs/sub_character_strengthening_board", LIST = "scroll_view";
constexpr int32_t SCROLL_LOCK_TIME = 15;
constexpr float FIGURE_SCALE = 1.2f;

}  // namespace

CharacterStrengthening::CharacterStrengthening(CharacterSortInfoList characters, int32_t characterID, Mode firstMode)
    : f_pager(*this, std::move(characters), characterID, [this] {
        // This runs when the pager changes the character. It reaches into f_modes, which is filled
        // only in the body below, so the pager must not call it while it is being constructed.
        ShowCharacter();
        mode().Refresh();
      }), f_mode(firstMode) {
  // A mode's slot is its enum value. SetMode uses the same index for GROWTH_TABS, so the order of
  // the enum and that of the tabs must agree.
  const auto add = [this](Mode mode, auto made) { f_modes[static_cast<size_t>(mode)] = std::move(made); };
  add(Mode::Strengthen, std::make_unique<PowerMode>(*this));
  add(Mode::Skill, std::make_unique<SkillMode>(*this));
  add(Mode::SpecialMove, std::make_unique<SpecialMoveMode>(*this));
  add(Mode::LimitBreak, std::make_unique<LimitBreakMode>(*this));
}
CharacterStrengthening::~CharacterStrengthening() = default;

// Life

void CharacterStrengthening::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("CharacterStrengthen");
  SetPlayGuide(Define::URLType::PlayGuide_TeamStrengthen);
  SetFooterButtons({Footer::Button::Back});
}

void CharacterStrengthening::OnLoad() {
  resourceLoader()->LoadRsPrefab({BOARD, FigureThumbnail::FigurePrefab}, this);
  resourceLoader()->LoadRsPrefab(MaterialEffect::LAYOUTS, this);
  for (const auto& mode : f_modes) {
    if (mode == nullptr) continue;
    resourceLoader()->LoadRsPrefab(mode->panelName, this);
    mode->OnLoad();
  }
}

void CharacterStrengthening::OnMenuSpriteSet() {
  std::vector<std::string_view> layouts{BOARD};
  for (const auto& mode : f_modes)
    if (mode != nullptr) layouts.push_back(mode->panelName);
  // The board comes first, then one panel for each mode that exists, in the order of f_modes.
  const MenuSprites sprites = SetData(layouts, 0, 1);
  f_sprite = sprites.front();
  // The iterator starts at the board and is advanced before each use, so the first mode gets the
  // second sprite. An empty slot must not advance it, since it added no layout above.
  for (auto panel = sprites.begin(); const auto& mode : f_modes)
    if (mode != nullptr) mode->OnMenuSpriteSet(**++panel);
  f_pager.CreateFigure(*f_sprite, FIGURE_SCALE);
  for (const auto sign : {FigureThumbnail::Parts::Attribute, FigureThumbnail::Parts::FieldPosition})
    f_pager.figure().ShowParts(sign);
  ShowGrowthTabs(*f_sprite, Home::Function::Strengthen);
  ShowCharacter();
  SetMode(f_mode);
  Open();
}

void CharacterStrengthening::EnableAllButton() {
  HeaderSubScreen::EnableAllButton();
  // Waking everything would ignore the selection, so the footer is brought back in line with the
  // mode afterwards.
  UpdateFooterButtons();
}

void CharacterStrengthening::OnUpdate() {
  HeaderSubScreen::OnUpdate();
  if (f_sprite == nullptr) return;
  // After LockScroll the count falls from 15 by one per update, and the fifteenth lets the list
  // scroll again. Another lock in between starts the count anew.
  if (f_disableScrollCount > 0 && --f_disableScrollCount == 0) EnableScroll();
  mode().OnUpdate();
  // The absorbing ends only when the effect is gone and the mode has finished what it shows
  // itself.
  if (!f_absorbing || f_materialEffect != nullptr || mode().IsBusy()) return;
  // Clears f_absorbing, so the steps below run once for each Absorb.
  AllowLeaving(true);
  // What has been taken in is the character's own now: nothing goes on as if it were still to be decided.
  RefreshMode(false);
  ShowNotice();
  EnableAllButton();
}

void CharacterStrengthening::OnSignal(int32_t signalCode) {
  HeaderSubScreen::OnSignal(signalCode);
  // The signal can reach a screen whose sprites are not set yet, and everything below needs them.
  if (signalCode != Define::SIGNAL_SHOP_END || f_sprite == nullptr) return;
  RefreshMode(true);
  ShowNotice();
  EnableAllButton();
}

// Refreshing may fill the list anew, so its position is read before and put back after. With
// `restocked` the mode is told that the player may have bought something, through Restock instead
// of Refresh.
void CharacterStrengthening::RefreshMode(bool restocked) {
  f_pager.ForgetTeams();
  const float scrolled = f_sprite->GetScrollValue(LIST);
  restocked ? mode().Restock() : mode().Refresh();
  f_sprite->SetScrollValue(scrolled, LIST);
}

// Switches panels and tabs together. f_mode has to change first, because the loop and mode() both
// read it. A tab whose slot is empty is hidden.
void CharacterStrengthening::SetMode(Mode newMode) {
  f_mode = newMode;
  for (size_t i = 0; i < f_modes.size(); ++i) {
    const bool chosen = static_cast<Mode>(i) == f_mode;
    f_sprite->SetShown(f_modes[i] != nullptr, GROWTH_TABS[i].button);
    f_sprite->SetSwitchImageNo(chosen, GROWTH_TABS[i].button);
    if (f_modes[i] != nullptr) f_modes[i]->SetShown(chosen);
  }
  f_pager.ForgetTeams();
  mode().Refresh();
  // While the screen is still being set up nothing is sent here; OnOpened sends the lesson of the
  // first tab.
  if (IsOpened()) SendLesson();
}

/// Each tab has one of its own.
void CharacterStrengthening::SendLesson() const {
  using enum TUTORIAL::EVENT;
  // The events stand in the order of the enum, so Skill, the second value, finds SKILL_AWAKE. A
  // new mode needs its event at the same place.
  constexpr engine::EnumArray<Mode, TUTORIAL::EVENT> EVENTS{STRENGTHENING_AWAKE, SKILL_AWAKE, SPECIAL_MOVE_AWAKE,
                                                            LIMIT_BREAK_OPENED};
  TUTORIAL::EVENT_SEND(EVENTS[f_mode]);
}

void CharacterStrengthening::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  if (groupNo == 0) SendLesson();
}

void CharacterStrengthening::OnAllOpend() {
  HeaderSubScreen::OnAllOpend();
  // Before the screen is open UpdateFooterButtons sets only the label and returns, so the buttons
  // themselves are settled here.
  UpdateFooterButtons();
}

void CharacterStrengthening::OnScreenTouchBegan(const engine::Vector3& touchPosition) {
  f_pager.OnTouchBegan(touchPosition, IsOpened() && IsReady(), PowerMode::BUTTON_LEVEL);
}
void CharacterStrengthening::OnScreenTouching(const engine::Vector3& touchPosition) { f_pager.OnTouching(touchPosition); }

void CharacterStrengthening::ShowCharacter() {
  MarkAsSeen(character().ID());
  TakeBars(character().info()->formalName());
  f_sprite->SetText(character().info()->formalName(), "text_name");
  SetSign(*f_sprite, Data::RarityImageNames, character().rarity(), "rarity");
  ShowNotice();
  f_pager.figure().SetPartsShown(FigureThumbnail::Parts::ProvisionalContract, character().provisionalContractEventID > 0);
}

/// He can rise in rank.
void CharacterStrengthening::ShowNotice() { f_sprite->SetShown(character().CanEvolution(), {"notice", "button_tab_4"}); }

// The list

void CharacterStrengthening::ShowList(std::string_view row, int32_t count) {
  SetList(*f_sprite, row, SCROLL_ITEM_MAX, count, LIST);
}

void CharacterStrengthening::OnScrolling(MenuSprite* row, int32_t index) { mode().OnScrolling(*row, index); }

void CharacterStrengthening::ShowSelection() {
  // A row's sprite is not tied to one entry, so the list is asked which index each sprite shows at
  // the moment.
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, f_sprite->GetScrollIndexOfItem(row, LIST));
  UpdateFooterButtons();
}

/// Nobody leaves before everything has been taken in.
void CharacterStrengthening::AllowLeaving(bool allowed) {
  // This flag is also what IsReady and OnUpdate look at, so blocking the way out and blocking the
  // input cannot drift apart.
  f_absorbing = !allowed;
  for (const Footer::Button button : {Footer::Button::Back, Footer::Button::Shop}) AllowButtonOfFooter(allowed, button);
}

// With something chosen, Center and Reset are open and Shop is closed. With nothing chosen,
// Strengthen and SpecialMove show only Shop of these three, and Skill and LimitBreak show none.
void CharacterStrengthening::UpdateFooterButtons() {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  footer->SetButtonLabel(Footer::Button::Center, Data::GetText(mode().GetDecideLabel(), true));
  if (!IsOpened()) return;
  const bool chosen = mode().IsChosen(), hasShop = f_mode == Mode::Strengthen || f_mode == Mode::SpecialMove;
  chosen ? footer->Open(Footer::Button::Center) : footer->Close(Footer::Button::Center);
  // They share a place.
  chosen ? footer->Close(Footer::Button::Shop) : footer->Close(Footer::Button::Reset);
  if (chosen || hasShop) footer->Open(chosen ? Footer::Button::Reset : Footer::Button::Shop);
  else footer->Close(Footer::Button::Shop);
}

void CharacterStrengthening::CallShop(int32_t shopID, int32_t pageNo) {
  if (Screens().home != nullptr) Screens().home->CallInterruptShop(shopID, pageNo);
}

void CharacterStrengthening::LockScroll() {
  DisableScroll();
  f_disableScrollCount = SCROLL_LOCK_TIME;
}

// Presses

void CharacterStrengthening::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The pager has the first say; a press it takes goes no further.
  if (!IsReady() || f_pager.OnButton(buttonName)) return;
  // The index of the button is also the mode: index 1 is Skill. A name that is not in the table
  // gives the table's length, which is never below the number of modes, so it falls into the
  // branch below. There OnGrowthTab may take it, and what it leaves goes to the mode.
  const auto tab = static_cast<size_t>(std::ranges::find(GROWTH_TABS, buttonName, &GrowthTab::button) - std::begin(GROWTH_TABS));
  if (tab >= f_modes.size())
    return OnGrowthTab(buttonName, Home::Function::Strengthen, character().ID()) ? void() : mode().OnButton(buttonName);
  if (const auto chosen = static_cast<Mode>(tab); chosen != f_mode) SetMode(chosen);
}

void CharacterStrengthening::OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                         int32_t groupNo) {
  if (IsReady()) mode().OnRowButtonRepeat(itemIndex, buttonName);
}

void CharacterStrengthening::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                      int32_t groupNo) {
  if (IsReady()) mode().OnRowButton(itemIndex, buttonName);
}

void CharacterStrengthening::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (!IsReady()) return;
  if (button == Footer::Button::Back) Leave(0);
  // The mode is asked again at the press, so nothing is decided without a selection.
  if (button == Footer::Button::Center && mode().IsChosen()) mode().Decide();
  if (button == Footer::Button::Reset) mode().Reset();
  if (button == Footer::Button::Shop)
    f_mode == Mode::SpecialMove ? CallShop(Define::SHOP_ID_HIHOUDO, 0)
                                : CallShop(Define::SHOP_ID_VELQUINMART, Shop::VELQUINMART_PAGE_TRAINING);
}

// Dialogs and requests

void CharacterStrengthening::Alert(std::string_view text) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_DIALOG)->SetOpenSound(Define::SE::Alarm);
}

void CharacterStrengthening::Ask(std::string_view text, std::function<void()> yes) {
  auto* dialog = AddTask(MakeTask<YesNoDialog>(text));
  dialog->SetOpenSound(Define::SE::Information);
  Ask(dialog, std::move(yes), [this] { mode().Reset(); });
}

// There is room for one question. Asking another before the first is answered would replace its
// dialog and both of its answers.
void CharacterStrengthening::Ask(Dialog* dialog, std::function<void()> yes, std::function<void()> no) {
  f_question = CreateChildMenu(dialog, CHILD_MENU_CONFIRM);
  f_yes = std::move(yes);
  f_no = std::move(no);
}

void CharacterStrengthening::OfferShop(std::string_view text, int32_t pageNo) {
  Ask(text, [this, pageNo] { CallShop(Define::SHOP_ID_VELQUINMART, pageNo); });
}

void CharacterStrengthening::ShowDetail(Dialog* dialog) { CreateChildMenu(dialog, CHILD_MENU_DETAIL); }
void CharacterStrengthening::ShowItem(int32_t itemID) { ShowDetail(AddTask(MakeTask<RewardDetailDialog>(itemID))); }

void CharacterStrengthening::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
  if (childMenuNo != CHILD_MENU_CONFIRM) return;
  // The answer may ask the next question.
  const auto yes = std::exchange(f_yes, nullptr), no = std::exchange(f_no, nullptr);
  // Whatever closed the dialog, anything but Yes counts as no. The answers were moved out
  // beforehand, so an Ask made inside one of them can store its own without having them wiped.
  f_question->GetSelectedButton() == Dialog::Button::Yes ? yes() : no();
}

void CharacterStrengthening::Send(engine::Own<Network::ServerConnector> request, std::function<void()> succeeded) {
  DisableAllButton();
  f_sending = true;
  f_serverConnector = std::move(request);
  ConnectServer(f_serverConnector, CallbackMethodConnectEnded::Weak(this, [this, succeeded](bool success, auto&&...) {
    // The order matters. The flag falls and the mode shows the new state before `succeeded` runs,
    // and the buttons wake before it too, because it may call Absorb, which puts them to sleep
    // again. After a failure the mode is refreshed and usable, but `succeeded` is not called.
    f_sending = false;
    RefreshMode(false);
    EnableAllButton();
    if (!success) return;
    succeeded();
    // Not before the player has seen what has come of it.
    if (!f_absorbing) ShowNotice();
    if (Work().header) Work().header->Update();
  }));
}

// Returns at once; OnUpdate notices the end and undoes the blocking. `absorbed` is handed to the
// effect, which calls it with itself.
void CharacterStrengthening::Absorb(MenuSprite& panel, const StrengtheningMaterials& materials, MaterialEffect::Targets targets,
                                    std::function<void(MaterialEffect&)> absorbed) {
  DisableAllButton();
  AllowLeaving(false);
  f_materialEffect = AddTask(
      MakeTask<MaterialEffect>(panel, materials, std::move(targets), MaterialEffect::Absorbed::Weak(this, std::move(absorbed))));
}

}  // namespace Orvane
