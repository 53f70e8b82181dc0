/*
 * Shows one character of a list at a time, with figure, texts, voice, special moves and either
 * growth gauges or a book page. The pager holds the list and the current character, and its
 * callback ShowCharacter repaints everything from there. Taps pass through IsIdle, with one
 * exception for the figure view, and then lead to growth screens of the home screen, to child
 * menus or to a special move preview. What a child menu has hidden or closed comes back in
 * OnChildMenuExited, and OnUpdate repaints when the screen is enabled again.
 */
#include "screens/profile/CharacterProfile.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/MissionClear.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "screens/character/FigureView.h"
#include "screens/diorama/Diorama.h"
#include "screens/home/Home.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/profile/CharacterOrigin.h"
#include "screens/profile/CharacterTalk.h"
#include "screens/profile/GrowthRates.h"
#include "screens/profile/SpecialMovePreview.h"
#include "screens/team/CharacterDetail.h"
#include "screens/team/CharacterList.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Signs.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;
using engine::Vector3;

namespace {

constexpr std::string_view BACKGROUND = "MenuPrefabs/Subs/sub_common_background_0",
                           DISPLAY = "MenuPrefabs/Subs/sub_team_character_display",
                           GAUGES = "MenuPrefabs/Subs/sub_character_menu",
                           BOOK_PAGE = "MenuPrefabs/Subs/sub_character_book_detail",
                           CUSTOM_BUTTONS = "MenuPrefabs/Systems/buttons_footer_team_character";
constexpr std::string_view BUTTON_VOICE = "button_voice_actor", BUTTON_FIGURE = "button_figure", BUTTON_KIZUNA = "button_kizuna";
constexpr std::string_view PLAY_BUTTONS[] = {"button_play_0", "button_play_1"};
/// Over the team, which stays until the profile has opened.
constexpr int32_t DRAW_PRIORITY_BACKGROUND = 1600, DRAW_PRIORITY = 1610;
constexpr float FIGURE_SCALE = 1.9f;

/// Something that grows, and where.
struct Gauge {
  // Names both the button and the parent of its slider and percent parts in the layout.
  std::string_view button;
  float GrowthRates::*rate;
  Home::Function function;
};
// ShowGauges, EnableAllButton and OnButtonDecidedEnd all run over this table, so a new row gets
// its gauge, its locking and its tap together, provided that the layout has a button of that name.
constexpr Gauge GAUGE_BUTTONS[] = {{"button_power", &GrowthRates::power, Home::Function::Strengthen},
                                   {"button_limitbreak", &GrowthRates::limitBreak, Home::Function::LimitBreak},
                                   {"button_skill", &GrowthRates::skill, Home::Function::Skill},
                                   {"button_special", &GrowthRates::specialMove, Home::Function::SpecialMove},
                                   {"button_evolution", &GrowthRates::rank, Home::Function::Rankup},
                                   {BUTTON_KIZUNA, &GrowthRates::kizuna, Home::Function::Kizuna}};

// The growth screens are opened through the home screen, so without it no gauge leads anywhere.
bool IsReachable(const Gauge& gauge) { return Screens().home != nullptr && Home::HasScreen(gauge.function); }

}  // namespace

// The callback draws on f_display and f_gauges, which exist only from OnMenuSpriteSet on.
CharacterProfile::CharacterProfile(CharacterSortInfoList characters, int32_t characterID, bool book)
    : f_book(book), f_pager(*this, std::move(characters), characterID, [this] { ShowCharacter(); }) {}
CharacterProfile::~CharacterProfile() = default;

// Life

void CharacterProfile::OnAwake() {
  SubScreen::OnAwake();
  SetName("CharacterProfile");
  DisableBase();
  SetPlayGuide(f_book ? Define::URLType::PlayGuide_TeamFigureDetail : Define::URLType::PlayGuide_TeamCharacterTraining);
  SetFooterButtons({Footer::Button::Back, Footer::Button::Custom, Footer::Button::Talk});
  Screens().characterProfile = this;
}

// Loads either the book page or the gauges; OnMenuSpriteSet has to make the same choice.
void CharacterProfile::OnLoad() { resourceLoader()->LoadRsPrefab({BACKGROUND, DISPLAY, f_book ? BOOK_PAGE : GAUGES, CUSTOM_BUTTONS, FigureThumbnail::FigurePrefab}, this); }

void CharacterProfile::OnMenuSpriteSet() {
  // The sprites come in the order of the names. In book mode f_gauges therefore holds the book
  // page, and what hides or shows f_gauges works on either.
  const MenuSprites sprites = SetData({BACKGROUND, DISPLAY, f_book ? BOOK_PAGE : GAUGES});
  sprites[0]->SetDrawPriority(DRAW_PRIORITY_BACKGROUND);
  f_display = sprites[1];
  f_gauges = sprites[2];
  f_display->SetDrawPriority(DRAW_PRIORITY);
  f_gauges->SetDrawPriority(DRAW_PRIORITY);
  f_display->SetButtonSound(+Define::SE::None, ButtonStatus::Decided, BUTTON_VOICE);
  // The figure has to exist before ShowCharacter below, which places the character's figure on it.
  f_pager.CreateFigure(*f_display, FIGURE_SCALE);
  f_pager.figure().HideParts(FigureThumbnail::Parts::Num);
  if (Work().footer) Work().footer->SetCustomButtonPrefab(CUSTOM_BUTTONS);
  ShowCharacter();
  Open();
}

void CharacterProfile::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (groupNo == 0) OpenBars();
}

// Also runs after a child menu has closed, which is why the header and the custom buttons are set
// anew each time.
void CharacterProfile::OpenBars() {
  TakeBars(Data::GetText("TEAM_HEADER_CULTIVATION", true));
  if (Work().footer) Work().footer->SetCustomButtonPrefab(CUSTOM_BUTTONS);
  OpenFooterButtons();
}

// Back stays open, because the talk and the figure view are left through it.
void CharacterProfile::CloseSideButtons() {
  if (Work().footer == nullptr) return;
  for (const auto button : {Footer::Button::Custom, Footer::Button::Talk}) Work().footer->Close(button, 0, true);
}

// The base class enables every button, so those that must stay locked are disabled again
// afterwards. Until the layout is set there is nothing to lock.
void CharacterProfile::EnableAllButton() {
  SubScreen::EnableAllButton();
  if (f_gauges == nullptr) return;
  for (const Gauge& gauge : GAUGE_BUTTONS)
    if (!f_book && !IsReachable(gauge)) f_gauges->DisableButton(gauge.button);
  if (f_voices.IsEmpty() || !IsOwned()) f_display->DisableButton(BUTTON_VOICE);
}

// f_awake keeps f_enabled from the tick before. The rest runs only in the first tick in which the
// screen is enabled after one in which it was not: false then true passes, true then true returns.
void CharacterProfile::OnUpdate() {
  SubScreen::OnUpdate();
  // The character has been in training.
  if (std::exchange(f_awake, f_enabled) || !f_enabled) return;
  f_pager.UpdateFigure();
  ShowCharacter();
  EnableAllButton();
}

// An open talk does not block the screen as long as it is the only child menu and idle itself, so
// the player can still turn to another character meanwhile. The preview is asked for separately,
// since it is a plain task and not counted as a child menu.
bool CharacterProfile::IsIdle() const {
  const bool free =
      GetNumChildMenus() == 0 || (GetNumChildMenus() == 1 && f_characterTalk != nullptr && f_characterTalk->IsIdle());
  return f_enabled && free && f_specialMovePreview == nullptr && !f_pager.IsTurning() && CanMenuTouch();
}

// What it shows

void CharacterProfile::ShowCharacter() {
  const CharacterEntity& character = *f_pager.character();
  const CharacterInfo& info = *character.info();
  // Showing a character is enough to count him as seen.
  MarkAsSeen(character.ID());
  if (info.figureInfo != nullptr) f_pager.figure().PlaceFigure(*info.figureInfo);
  f_display->SetText(info.fullName, "text_name");
  f_display->SetText("Lv " + ToText(character.level()) + "/" + ToText(character.maxLevel()), "text_level");
  SetSign(*f_display, Data::RarityImageNames, character.rarity(), "rarity");
  SetSign(*f_display, Data::FieldPositionImageNames, info.fieldPosition, "position");
  SetSign(*f_display, Data::AttributeImageNames, info.attribute, "attribute");
  f_display->SetText(info.detail, "text_detail");
  f_display->SetShown(character.provisionalContractEventID >= 1, "texture_provisional_contract");
  ShowOrigin(*f_display, info, this);
  f_book ? ShowBookPage() : ShowGauges();
  ShowSpecialMoves();
  // The voices must be set for the new character before IsEmpty is asked below.
  f_voices.SetCharacter(info, this);
  f_display->SetShown(!info.voiceActor.empty(), BUTTON_VOICE);
  f_display->SetText(info.voiceActor, "text_voice_actor");
  // Whom the player has not met keeps his voice and his moves to himself.
  const bool silent = f_voices.IsEmpty() || !IsOwned();
  // The condition is the same as in EnableAllButton; if they differed, the button would change
  // with the next call there.
  f_display->InvalidateButton(silent, BUTTON_VOICE);
  silent ? f_display->DisableButton(BUTTON_VOICE) : f_display->EnableButton(BUTTON_VOICE);
  // An open talk follows when the pager turns to somebody else.
  if (f_characterTalk != nullptr) f_characterTalk->SetCharacter(f_pager.character());
}

// A rate of 0.25 fills the base slider to a quarter and reads "25%". From 1 on the base slider is
// empty, the max slider full and the text "MAX". The percentage is cut off and not rounded, so
// 0.996 reads "99%".
void CharacterProfile::ShowGauges() {
  const GrowthRates rates(GetCharacterEntity());
  for (const Gauge& gauge : GAUGE_BUTTONS) {
    const float rate = rates.*gauge.rate;
    const bool full = rate >= 1;
    f_gauges->SetSliderValue(full ? 0 : std::max(rate, 0.0f), {"slider_base", gauge.button});
    f_gauges->SetSliderValue(full ? 1 : 0, {"slider_max", gauge.button});
    f_gauges->SetText(full ? "MAX" : ToText(static_cast<int32_t>(rate * 100)) + "%", {"text_percent", gauge.button});
  }
  // A negative kizuna rate means that there is none: the empty sign takes the button's place, so
  // the text written for it above is not seen.
  f_gauges->SetShown(rates.kizuna >= 0, BUTTON_KIZUNA);
  f_gauges->SetShown(rates.kizuna < 0, "button_kizuna_empty");
  f_gauges->SetShown(GetCharacterEntity().CanEvolution(), {"notice", "button_evolution"});
}

// A move gets its button only if the character is owned and a movie is found for it. The slot
// number links PLAY_BUTTONS with specialMoves(), in PlaySpecialMove as well.
void CharacterProfile::ShowSpecialMoves() {
  for (size_t slot = 0; slot < std::size(PLAY_BUTTONS); ++slot) {
    const int32_t ID = GetCharacterEntity().specialMoves()[slot]->ID();
    const bool playable = IsOwned() && SpecialMovePreview::FindMovie(GetCharacterEntity(), ID) != nullptr;
    f_display->SetShown(playable, PLAY_BUTTONS[slot]);
    if (playable) f_display->SetText(Data::GetSpecialMoveInfo(ID)->name, {"text_move", PLAY_BUTTONS[slot]});
  }
}

// Fingers

void CharacterProfile::OnScreenTouchBegan(const Vector3& touchPosition) { f_pager.OnTouchBegan(touchPosition, IsIdle()); }
void CharacterProfile::OnScreenTouching(const Vector3& touchPosition) { f_pager.OnTouching(touchPosition); }

void CharacterProfile::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The pager comes first and may use up the button; only what it does not take is compared below.
  if (!IsIdle() || f_pager.OnButton(buttonName)) return;
  if (buttonName == BUTTON_VOICE) return f_voices.PlayNext();
  if (buttonName == "button_get_reward") return AskBookReward();
  // In the book the figure opens only for owned characters. A swipe that ends on the figure is no
  // tap, and under an open talk the figure does not react.
  if (buttonName == BUTTON_FIGURE && (!f_book || IsOwned()) && !f_pager.IsSwiped() && f_characterTalk == nullptr)
    return OpenFigureView();
  const auto* play = std::ranges::find(PLAY_BUTTONS, buttonName);
  if (play != std::end(PLAY_BUTTONS)) return PlaySpecialMove(static_cast<size_t>(play - std::begin(PLAY_BUTTONS)));
  const Gauge* gauge = std::ranges::find(GAUGE_BUTTONS, buttonName, &Gauge::button);
  if (gauge != std::end(GAUGE_BUTTONS) && IsReachable(*gauge))
    Screens().home->CallGrowth(gauge->function, GetCharacterEntity().ID());
}

void CharacterProfile::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Must come before IsIdle: the figure view is itself a child menu, so IsIdle is false while it
  // is open and Back would do nothing.
  if (f_figureView != nullptr) {
    if (button == Footer::Button::Back) f_figureView->Exit();
    return;
  }
  if (!IsIdle()) return;
  // Back closes just the talk here, not the whole profile; the other buttons do nothing meanwhile.
  if (f_characterTalk != nullptr) {
    if (button == Footer::Button::Back) f_characterTalk->Leave(0);
    return;
  }
  if (button == Footer::Button::Back) return Leave(0);
  if (button == Footer::Button::Custom) return OpenCard();
  if (button == Footer::Button::Talk) OpenTalk();
}

// What opens over it

void CharacterProfile::OpenCard() {
  // What the last team has given to its members stays on them.
  const auto* team = Work().serverSaveData->teamDictionary.Find(f_teamNo);
  // Done before the card gets the entities: either the team's corrections are calculated anew, or,
  // if there is no team with this number, they are dropped.
  team != nullptr ? (*team)->CalcTeamCorrection() : f_pager.ForgetTeams();
  CharacterDetail::CharacterEntities characters;
  // The card gets the characters in the pager's order, so that GetPageNo points to the same one in
  // both.
  for (const auto& entry : f_pager.characters()) characters.push_back(entry->characterSaveData);
  f_detail =
      CreateChildMenu(AddTask(MakeTask<CharacterDetail>(std::move(characters), f_pager.GetPageNo(), f_book)), CHILD_MENU_CARD);
}

// Only f_gauges makes room for the talk; f_display with the figure stays. OnChildMenuExited shows
// the gauges again.
void CharacterProfile::OpenTalk() {
  CloseSideButtons();
  f_gauges->Hide();
  f_characterTalk = CreateChildMenu(AddTask(MakeTask<CharacterTalk>(f_pager.character())), CHILD_MENU_TALK);
  f_characterTalk->SetDrawPriority(DRAW_PRIORITY);
}

void CharacterProfile::OpenFigureView() {
  CloseSideButtons();
  // Reset belongs to the figure view alone and is closed again in OnChildMenuExited.
  if (Work().footer) Work().footer->Open(Footer::Button::Reset, 0, true);
  for (MenuSprite* sprite : {f_display.get(), f_gauges.get()}) sprite->Hide();
  f_pager.figure().Hide();
  f_figureView = CreateChildMenu(AddTask(MakeTask<FigureView>(GetCharacterEntity().ID(), GetCharacterEntity().rarity())),
                                 CHILD_MENU_FIGURE_VIEW);
  f_figureView->IgnoreHitSprite();
  if (f_book) f_figureView->HidePedestal();
}

void CharacterProfile::PlaySpecialMove(size_t slot) {
  using Callback = SpecialMovePreview::Callback;
  // The buttons stay disabled until the preview reports its end through OnSpecialMovie(false).
  DisableAllButton();
  if (Work().loading) Work().loading->Open(Loading::Type::Resource, Loading::Size::Large);
  f_specialMovePreview = AddTask(MakeTask<SpecialMovePreview>(
      f_pager.character(), GetCharacterEntity().specialMoves()[slot]->ID(),
      Callback::Weak(this, [this] { OnSpecialMovie(true); }), Callback::Weak(this, [this] { OnSpecialMovie(false); })));
}

/// What stands at home would stand on the pitch.
void CharacterProfile::OnSpecialMovie(bool playing) {
  // Closed on both calls, so the loading sign also goes when the end is reported without a start.
  if (Work().loading) Work().loading->Close();
  if (Diorama* diorama = Screens().diorama) playing ? diorama->HideAllModels() : diorama->ShowAllModels();
  if (!playing) EnableAllButton();
}

void CharacterProfile::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // After Yes the method returns with the buttons still disabled; they are enabled when the item
  // dialog exits. Any other answer enables them at once below.
  if (childMenuNo == CHILD_MENU_ITEM_GET_CONFIRM && f_rewardConfirm->GetSelectedButton() == Dialog::Button::Yes)
    return TakeBookReward();
  if (childMenuNo == CHILD_MENU_ITEM_GET_CONFIRM || childMenuNo == CHILD_MENU_ITEM_GET_DIALOG) return EnableAllButton();
  if (childMenuNo == CHILD_MENU_CARD) {
    // The player has leafed on there.
    f_pager.TurnTo(f_detail->GetCharacterEntity().ID());
  } else {
    // Talk and figure view share this branch, so both pointers are cleared and both sheets shown,
    // whichever was open. With the pointers gone, Back in the footer leaves the profile again.
    f_figureView = nullptr;
    f_characterTalk = nullptr;
    if (Work().footer) Work().footer->Close(Footer::Button::Reset, 0, true);
    for (MenuSprite* sprite : {f_display.get(), f_gauges.get()}) sprite->Show();
    f_pager.figure().Show();
    OpenBars();
  }
  // If the screen is disabled at this moment, OnUpdate enables the buttons once it wakes.
  if (f_enabled) EnableAllButton();
}

}  // namespace Orvane
