/*
 * Runs the scene as a set of modes, with ChangeMode as the hub: it swaps f_mode, closes the last
 * mode's group of layouts, opens the next one and moves the camera. OnOpened and OnClosed then
 * compare their group with f_mode, to finish the change or to ignore what is out of date.
 * f_teamEntity holds the team that is shown, and has to be set in OnAwake before OnMenuSpriteSet
 * builds stand, background and figures from it. A figure whose page opens passes from
 * f_selectedFigureNo to f_leftFigureNo to f_returningFigureNo, which brings the player back to it.
 */
#include "screens/diorama/Diorama.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "rules/Choices.h"
#include "screens/character/FigureView.h"
#include "screens/diorama/DioramaCapture.h"
#include "screens/home/GiftBar.h"
#include "screens/home/Home.h"
#include "screens/home/NewsBanner.h"
#include "screens/team/PlayerTeamCard.h"
#include "script/tutorial/Tutorials.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Tips.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view ZOOM = "MenuPrefabs/Subs/sub_common_zoom", PHOTO = "MenuPrefabs/Subs/sub_diorama_buttons",
                           GUIDE = "MenuPrefabs/Systems/guide_index_bar";
constexpr std::string_view DIORAMA_LIST = "MenuPrefabs/Subs/sub_diorama_select_list",
                           HOME_BG_LIST = "MenuPrefabs/Subs/sub_homebg_select_list";
constexpr std::string_view CURSOR = "MenuPrefabs/Effects/effect_tutorial_arrow";
constexpr std::string_view FOOTER_ARRANGE = "MenuPrefabs/Systems/buttons_footer_diorama",
                           FOOTER_FIGURE_VIEW = "MenuPrefabs/Systems/buttons_footer_figure_view";
constexpr std::string_view LAYOUT_MODEL_NAME = "ModelPrefabs/Homes/Commons/home_root_player",
                           NULL_MODEL_NAME = "ModelPrefabs/Homes/Commons/home_camera_position";
constexpr std::string_view SHADOW_MODEL_NAME = "ModelPrefabs/Homes/Commons/home_player_shadow",
                           GRID_SPRITE_NAME = "SpritePrefabs/Effects/Homes/effect_home_grid";

/// What the swap of two figures looks down on.
constexpr float DIORAMA_MODEL_WIDTH = 57.5f;
/// Low enough for all figures to be seen.
constexpr int32_t DRAW_PRIORITY_NEWS = 50, DRAW_PRIORITY_LIST = 100, DRAW_PRIORITY_CARD = 101;
// The index here is cast to DioramaCamera::Zoom, both when a button is pressed and when it is
// greyed out, so the order has to stay that of the enum.
constexpr std::array<std::string_view, 2> ZOOM_BUTTONS{"button_plus", "button_minus"};

using Mode = Diorama::Mode;

/// The buttons on the bar while the player arranges, in their order.
struct ArrangeTab {
  std::string_view button;
  Mode mode;
};
// The index that the footer reports for a custom button picks the entry: 1 gives HomeBgSelect. A
// new tab has to stand where its button stands on the bar.
constexpr std::array<ArrangeTab, 3> ARRANGE_TABS{
    {{"button_1", Mode::DioramaSelect}, {"button_2", Mode::HomeBgSelect}, {"button_3", Mode::FigureSwap}}};
// Leans on the order of Mode: None and DioramaView lie before the range, FigureView after it. A
// mode put in between counts as arranging, and the back key then works in it.
bool IsArranging(Mode mode) { return mode >= Mode::DioramaMenu && mode <= Mode::FigureSwap; }

}  // namespace

Diorama::Diorama(bool homeWipeEnable) : f_homeWipeEnabled(homeWipeEnable) { ++Choices().dioramaBootCount; }
Diorama::~Diorama() = default;

// Life

void Diorama::OnAwake() {
  SubScreen::OnAwake();
  SetName("Diorama");
  SetPlayGuide(Define::URLType::PlayGuide_Diorama);
  SetPauseMask(Define::PAUSE_MASK_FIGUREVIEW);
  f_allButtonDisableInTransition = false;
  DisableButtonAtOpened();
  DisableBase();
  f_selectedTeamNo = Work().serverSaveData->GetSelectedHomeTeamNo();
  // Kept as a shared pointer, so the scene goes on with this team until ChangeTeam is called,
  // whatever number is selected elsewhere.
  f_teamEntity = Work().serverSaveData->teamDictionary[f_selectedTeamNo];
  UpdateOwned();
  f_camera = std::make_unique<DioramaCamera>();
  Screens().newsBanner = AddTask(MakeTask<NewsBanner>());
  Screens().newsBanner->SetRenderLayer(Define::RENDER_LAYER_UI);
  Screens().newsBanner->SetDrawPriority(DRAW_PRIORITY_NEWS);
}

void Diorama::OnLoad() {
  // With a home wipe, or when tips are already up, no second cover is made.
  if (Work().tips == nullptr && !f_homeWipeEnabled)
    Work().tips = CreateChildMenu(AddTask(MakeTask<WorldViewTips>()), CHILD_MENU_TIPS);
  resourceLoader()->LoadRsPrefab({ZOOM, PHOTO, GUIDE, DIORAMA_LIST, HOME_BG_LIST, CURSOR, FOOTER_ARRANGE, FOOTER_FIGURE_VIEW,
                                  LAYOUT_MODEL_NAME, NULL_MODEL_NAME, SHADOW_MODEL_NAME, GRID_SPRITE_NAME},
                                 this);
}

void Diorama::OnMenuSpriteSet() {
  f_zoomSprite = SetData({ZOOM}, GROUP_DIORAMA_VIEW, Define::CONTROL_MASK_FIGUREVIEW_MENU).front();
  f_zoomSprite->SetAttachMode(AttachMode::RightBottom);
  f_zoomSprite->SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided);
  f_photoSprite = SetData({PHOTO}, GROUP_DIORAMA_MENU, Define::CONTROL_MASK_FIGUREVIEW_MENU).front();
  f_photoSprite->SetAttachMode(AttachMode::RightTop);
  f_photoSprite->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
  f_photoSprite->SetDrawPriority(0);
  f_cursor = SetData({CURSOR}, GROUP_FIGURE_SWAP).front();
  f_cursor->Hide();

  // Stand and background have the same kind of list, so one lambda sets up both; the pointers
  // handed to the scenery belong to the sprites that SetData made.
  const auto makeList = [this](DioramaScenery& scenery, int32_t groupNo, std::string_view layout) {
    const MenuSprites sprites = SetData({layout, GUIDE}, groupNo);
    MenuSprite &list = *sprites[0], &guide = *sprites[1];
    list.SetDrawPriority(DRAW_PRIORITY_LIST);
    list.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided);
    list.SetPositionByRatio({0, -35});
    guide.SetPositionByRatio({0, 68});
    scenery.SetList(&list, &guide);
  };
  makeList(f_stand, GROUP_DIORAMA_SELECT, DIORAMA_LIST);
  makeList(f_background, GROUP_HOME_BG_SELECT, HOME_BG_LIST);
  // From here on the scene is filled in a fixed order: models, then what the team has chosen for
  // them, then the places, and the figures that stand on those places last.
  Idle();

  f_background.CreateModel();
  f_stand.CreateModel();
  ChangeHomeBg(f_teamEntity->bgID);
  ChangeDiorama(f_teamEntity->dioramaID);
  CreatePlaces();
  ChangeFigure();
  CloseTips();
}

void Diorama::OnUpdate() {
  SubScreen::OnUpdate();
  UpdateScenery();
  if (f_mode == Mode::DioramaView) UpdateView();
  if (f_mode == Mode::FigureSwap) UpdateFigureSwap();
}

void Diorama::OnDestroy() {
  // The camera is shared with other screens, so its effects and the ambient light have to be given
  // back before this scene is gone.
  f_camera->Leave();
  // Others reach the banner through Screens(), and must not find it after the scene has ended.
  Screens().newsBanner = nullptr;
}

bool Diorama::IsOpened() const {
  // This mode has no group of layouts to ask, so the view itself tells whether it is there.
  if (f_mode == Mode::FigureView) return f_figureView != nullptr;
  return f_mode != Mode::None && IsOpened(GroupOf(f_mode));
}

// Modes

int32_t Diorama::GroupOf(Mode mode) {
  switch (mode) {
    case Mode::DioramaView: return GROUP_DIORAMA_VIEW;
    case Mode::DioramaMenu: return GROUP_DIORAMA_MENU;
    case Mode::DioramaSelect: return GROUP_DIORAMA_SELECT;
    case Mode::HomeBgSelect: return GROUP_HOME_BG_SELECT;
    case Mode::FigureSwap: return GROUP_FIGURE_SWAP;
    // None and FigureView have no layouts. ChangeMode takes -1 to mean that there is nothing to
    // close or open.
    default: return -1;
  }
}

void Diorama::ChangeMode(Mode mode) {
  // The new mode is set before anything closes or opens, because OnOpen, OnOpened and OnClosed ask
  // f_mode which group is the current one.
  const Mode last = std::exchange(f_mode, mode);
  // Touch and buttons stay off while layouts change. OnOpened gives them back for a mode that has
  // a group.
  DisableMenuTouch();
  DisableAllButton();
  if (GroupOf(last) != -1) Close(GroupOf(last), 0, true);
  // The bar and the grid belong to the swap alone and are in no group, so closing the group would
  // leave them on the screen.
  if (last == Mode::FigureSwap) {
    Work().informationBar->Close();
    f_grid->Hide();
  }
  // Waits until the list is left, so that the music follows the background that was chosen in the
  // end.
  if (last == Mode::HomeBgSelect) PlayBGMBySelectedHomeBg();
  if (GroupOf(mode) != -1) Open(GroupOf(mode));
  // The view has its own bars and camera, and must not run into the lines below, which close the
  // banner and home's menu.
  if (mode == Mode::DioramaView) return EnterView();

  Screens().newsBanner->Close();
  Screens().home->CloseMenu();
  OpenBars();
  mode == Mode::DioramaMenu ? OpenTeamCard() : CloseTeamCard();
  switch (mode) {
    // The same position as the camera's far zoom, (0, 28, -166): coming from there, just the angle
    // and the field of view change.
    case Mode::DioramaMenu: return f_camera->MoveCamera({{0, 28, -166}, {6, 0, 0}, 30});
    case Mode::DioramaSelect: return f_camera->MoveCamera({{0, 131, -256}, {30, 0, 0}, 30});
    case Mode::HomeBgSelect: return f_camera->MoveCamera({{0, 46, -304}, {10, 0, 0}, 30});
    case Mode::FigureSwap: return f_camera->LookDown(DIORAMA_MODEL_WIDTH);
    default: return;
  }
}

void Diorama::EnterView() {
  // Marks the menu as open already, so a ShowMenu that follows returns at once and adds no second
  // gift bar.
  f_menuOpened = f_enableTouchCharacter = true;
  ShareBars();
  CloseTeamCard();
  f_camera->RestoreCameraPosition();
  Screens().home->OpenMenu();
  // The bar may still be there from before; a new one is made just when there is none or the old
  // one has gone.
  if (f_giftBar == nullptr || f_giftBar->IsExited()) f_giftBar = AddTask(MakeTask<GiftBar>());
}

void Diorama::OnOpen(int32_t groupNo) {
  Menu::OnOpen(groupNo);
  for (const auto& sprite : GetMenuSprites(groupNo)) sprite->Show();
  // What the player owns may have changed since the list was last open, so it is read again before
  // the page is filled.
  if (DioramaScenery* scenery = SceneryOfMode()) {
    UpdateOwned();
    scenery->ShowPage();
  }
  if (groupNo == GROUP_FIGURE_SWAP) InitFigureSwap();
}

void Diorama::OnOpened(int32_t groupNo) {
  // A group that finishes opening after the mode has moved on must not give touch back.
  if (groupNo != GroupOf(f_mode)) return;
  EnableMenuTouch();
  EnableAllButton();
  if (f_mode == Mode::DioramaMenu) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::REMAKE_OPENED);
  // Not yet: the layouts that opened are about to play how they wait, and would not be taken away.
  if (f_mode == Mode::DioramaView) EntryTimerEvent([this] { LeadOn(); }, 1);
}

/// Whoever has come from the menu of all functions goes back to it, and a figure that was to be trained has to wait no longer.
void Diorama::LeadOn() {
  // Taken out with exchange, so that the next time the view opens it does not send the player away
  // again. The number is kept in f_leftFigureNo for the way back.
  if (const int32_t figureNo = std::exchange(f_selectedFigureNo, -1); figureNo != -1) {
    f_leftFigureNo = figureNo;
    const int32_t characterID = f_teamEntity->memberIDs[figureNo];
    f_figureTrained ? CallStrengthen(characterID, CharacterStrengtheningMode::Strengthen)
                    : Screens().home->CallFunction(Home::Function::CharacterProfile, characterID);
  } else if (Screens().home->IsFromOtherMenu()) {
    Screens().home->CallFunction(Home::Function::OtherMenu);
  } else if (Screens().home->GetCurrentOption() == OPTION_ARRANGE) {
    // Clears the option first; otherwise each return to the view would lead into arranging again.
    Screens().home->ChangePrevOption(-1);
    OpenArrange();
  }
}

void Diorama::OnClose(int32_t groupNo) { DisableButton(groupNo); }

void Diorama::OnClosed(int32_t groupNo) {
  // A group may be opened again while it still closes. It is the current one then, and its sprites
  // have to stay.
  if (groupNo == GroupOf(f_mode)) return;
  for (const auto& sprite : GetMenuSprites(groupNo)) sprite->Hide();
}

void Diorama::ShowMenu() {
  // Does nothing when the menu is open already, so the steps below run once for each HideMenu.
  if (std::exchange(f_menuOpened, true)) return;
  f_zoomSprite->PlayAnimation(ANIMATION_NAME_OPEN);
  f_giftBar = AddTask(MakeTask<GiftBar>());
  // The player may come back from a page on which a member has risen in rank.
  ChangeFigureWithRarityChange();
  // UpdateView opens this figure again as soon as it is ready. With nobody left, -1 is handed on
  // and nothing opens.
  f_returningFigureNo = std::exchange(f_leftFigureNo, -1);
}

void Diorama::HideMenu() {
  if (!std::exchange(f_menuOpened, false)) return;
  f_zoomSprite->PlayAnimation(ANIMATION_NAME_CLOSE);
  if (f_giftBar != nullptr) f_giftBar->Exit();
}

void Diorama::SetSceneryShown(bool shown) {
  for (DioramaScenery* scenery : {&f_stand, &f_background}) scenery->SetShown(shown);
  // Showing the scene must not bring up a figure on a free place, hence the check of the member.
  for (int32_t i = 0; i < FIGURE_MAX; ++i) SetFigureShown(i, shown && HasMember(i));
}

void Diorama::CallStrengthen(int32_t characterID, CharacterStrengtheningMode mode) {
  using enum Home::Function;
  // Indexed by CharacterStrengtheningMode, while the names inside are those of Home::Function. The
  // entries have to follow the order of the former.
  static constexpr engine::EnumArray<CharacterStrengtheningMode, Home::Function> FUNCTIONS{{Strengthen, Skill, SpecialMove, LimitBreak}};
  Screens().home->CallFunction(FUNCTIONS[mode], characterID);
}

void Diorama::CallRankup(int32_t characterID) { Screens().home->CallFunction(Home::Function::Rankup, characterID); }

void Diorama::OpenArrange() {
  // Ignored in the other modes, so a late call can't break off the way in or a figure's view.
  if (f_mode == Mode::DioramaView) ChangeMode(Mode::DioramaMenu);
}

/// What has been arranged is kept.
void Diorama::ReturnToView() {
  // Keeps the player from changing anything more while the connection runs. OnOpened of the view
  // allows touch again.
  DisableMenuTouch();
  // The callback leaves its parameters unnamed: the view comes back whether the save has succeeded
  // or not.
  SavePlayerData(
      CallbackMethodConnectEnded::Weak(this, [this](bool, Network::ErrorType, int32_t) { ChangeMode(Mode::DioramaView); }), 0);
}

// The bars

void Diorama::EnableAllButton() {
  SubScreen::EnableAllButton();
  // The base class has just enabled both zoom buttons, so the remembered state has to say so.
  // UpdateZoomButton then sees a difference for the one whose end the camera stands at, and
  // disables it.
  f_zoomEnabled = {true, true};
  UpdateZoomButton();
  ShowPhotoButton(IsFigureSetAll());
}

void Diorama::DisableAllButton(bool) { SubScreen::DisableAllButton(); }

void Diorama::OpenBars() {
  const bool single = f_mode == Mode::FigureView;
  CharacterInfo* character = single ? Data::GetCharacterInfo(f_teamEntity->memberIDs[f_selectedFigureNo]) : nullptr;
  // A single figure gives its character's name as the title. Otherwise the number of the mode
  // picks the text: DioramaMenu is 2, so the key is DIORAMA_MODE_TITLE_2.
  TakeBars(character != nullptr ? character->formalName() : Data::GetText("DIORAMA_MODE_TITLE_" + engine::ToText(+f_mode), true));
  Footer& footer = *Work().footer;
  // Going from tab to tab leaves the footer as it is, and just the images and the label below are
  // renewed.
  if (!footer.IsOpened()) {
    footer.SetCustomButtonPrefab(single ? FOOTER_FIGURE_VIEW : FOOTER_ARRANGE);
    footer.SetButtonSound(Footer::Button::Scroll, Define::SE::Set);
    // The last screen's bar may still be on its way out.
    footer.Open(Footer::BaseType::Sub, 0, footer.IsClosing());
    for (const Footer::Button button : {Footer::Button::Custom, single ? Footer::Button::Back : Footer::Button::Close,
                                        single ? Footer::Button::Reset : Footer::Button::Scroll})
      footer.Open(button, 0, true, false);
  }
  if (single) return;
  // Lights the tab of the current mode. In DioramaMenu no entry matches, so none is lit.
  for (const ArrangeTab& tab : ARRANGE_TABS) footer.SetCustomButtonImage(tab.mode == f_mode, tab.button);
  UpdateSwayButton();
}

void Diorama::UpdateSwayButton() const {
  const bool enabled = Work().localSaveData->diorama.autoCameraDemoEnabled;
  Work().footer->SetButtonLabel(Footer::Button::Scroll, Data::GetText(enabled ? "DIORAMA_SWAY_ON" : "DIORAMA_SWAY_OFF", true));
}

void Diorama::OpenTeamCard() {
  // The card is made once and kept; later calls just open it again.
  if (f_playerTeamCard == nullptr) {
    f_playerTeamCard = CreatePlayerTeamCard(f_selectedTeamNo, MenuType::SubScreen);
    const auto hear = [this](auto hook) { return TeamCard::Callback::Weak(this, hook); };
    // The back of the card lies where the photo button is.
    f_playerTeamCard->SetCallbacks({
        .extendOpen = hear([this] { f_photoSprite->Hide(); }),
        .extendClose = hear([this] { f_photoSprite->Show(); }),
        .moveOutStart = hear([this] {
          // A slide to another team runs in three steps. The figures vanish and input stops as the
          // old card leaves, ChangeTeam runs as the new one comes in, and the figures are set when
          // it has arrived. f_teamMoving keeps the footer from changing the mode in between.
          f_teamMoving = true;
          ShowPhotoButton(false);
          DisableMenuTouch();
          for (int32_t i = 0; i < FIGURE_MAX; ++i) SetFigureShown(i, false);
        }),
        .moveInStart = hear([this] { ChangeTeam(f_playerTeamCard->GetCurrentTeamNo()); }),
        .moveInEnded = hear([this] {
          f_teamMoving = false;
          ChangeFigure();
          EnableMenuTouch();
        })});
    f_playerTeamCard->EnableNameChange();
    f_playerTeamCard->EnableExtendContent();
    f_playerTeamCard->EnableCharacterDetail();
    f_playerTeamCard->ShowCursor(true);
    f_playerTeamCard->ShowPageGuide(true);
    f_playerTeamCard->SetAttachMode(AttachMode::Center);
    // Puts the card below the centre by 27.5 percent of the area's height: 0.5 times 0.55 is
    // 0.275, so a height of 1000 gives -275.
    f_playerTeamCard->SetPositionOffset({0, display()->GetRangeArea().y * -0.5f * 0.55f, 0});
    f_playerTeamCard->SetDrawPriority(DRAW_PRIORITY_CARD);
  }
  // ChangeMode and the end of a photo both call this, and an open card must not be opened twice.
  if (!std::exchange(f_teamOpened, true)) f_playerTeamCard->Open();
}

void Diorama::CloseTeamCard() {
  if (!std::exchange(f_teamOpened, false) || f_playerTeamCard == nullptr) return;
  f_playerTeamCard->HideCursor(false);
  f_playerTeamCard->Close();
}

void Diorama::ShowPhotoButton(bool shown) {
  if (f_photoSprite == nullptr) return;
  f_photoSprite->InvalidateButton(!shown);
  // Whether the button is valid follows `shown`, but it takes touches in DioramaMenu alone, since
  // its layout belongs to that group.
  shown && f_mode == Mode::DioramaMenu ? f_photoSprite->EnableButton() : f_photoSprite->DisableButton();
}

void Diorama::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // While photos are taken the capture menu has the screen, and the view has no footer of its own
  // to answer.
  if (f_mode == Mode::DioramaView || f_mode == Mode::None || f_dioramaCapture != nullptr) return;
  // Leaving now would cut off two figures on their walk or a team that is just sliding in.
  if (f_figureMoveTime >= 0 || f_teamMoving) return;
  const bool back = button == Footer::Button::Back || button == Footer::Button::Close;
  if (f_mode == Mode::FigureView) {
    if (button == Footer::Button::Reset) return f_figureView->Reset();
    // Training shows the character in its own way: home comes in between.
    if (!back && button != Footer::Button::Custom) return;
    KillFigureView();
    // LeadOn sends the player to a page for whichever figure is still selected, so going back has
    // to clear it. The custom buttons leave it set.
    if (back) f_selectedFigureNo = -1;
    // The first custom button means training, the others the profile. LeadOn reads this after the
    // view has opened.
    f_figureTrained = buttonIndex == 0;
    return ChangeMode(Mode::DioramaView);
  }
  if (button == Footer::Button::Scroll) {
    bool& enabled = Work().localSaveData->diorama.autoCameraDemoEnabled;
    enabled = !enabled;
    Work().localSaveData->Save(true);
    return UpdateSwayButton();
  }
  // Leaves one level at a time: a list or the swap goes to the menu, and the menu saves and goes
  // to the view.
  if (back) return f_mode == Mode::DioramaMenu ? ReturnToView() : ChangeMode(Mode::DioramaMenu);
  if (button != Footer::Button::Custom || buttonIndex >= std::ssize(ARRANGE_TABS)) return;
  const Mode chosen = ARRANGE_TABS[static_cast<size_t>(buttonIndex)].mode;
  // A press on the lit tab closes it. In HomeBgSelect, index 1 leads to DioramaMenu, index 0 to
  // DioramaSelect.
  ChangeMode(chosen == f_mode ? Mode::DioramaMenu : chosen);
}

void Diorama::OnBackKey() {
  if (!IsArranging(f_mode) || !CanMenuTouch() || f_dioramaCapture != nullptr) return;
  // Whatever the card has open goes first, and uses up the key.
  if (f_playerTeamCard != nullptr && f_playerTeamCard->CloseBack()) return;
  // Presses the footer's button instead of changing the mode here, so that the key and the button
  // share one way out.
  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close);
}

// The player's own view

void Diorama::UpdateView() {
  const Home& home = *Screens().home;
  // Home has put the scene to rest as soon as something is about to open over it.
  const bool free = f_enabled && CanMenuTouch() && home.GetCurrentScene() == Home::Scene::Diorama && !home.IsSceneChanging() &&
                    !home.IsSubMenuRunning() && Screens().otherMenu == nullptr;
  // Asked on each tick, even when nothing may be chosen, because a tap is made of a finger that
  // came down earlier and goes up now.
  const int32_t tapped = FindTappedPlace(free);
  if (!free) return;
  // Who was looked at is looked at again.
  if (f_returningFigureNo != -1 && IsFigureReady(f_returningFigureNo))
    return OpenFigureView(std::exchange(f_returningFigureNo, -1));
  // In the tick in which a figure is chosen the camera is left alone, so that no turn or zoom
  // mixes with it.
  if (UpdateFigureSelect(tapped)) return;
  f_camera->Update();
  UpdateZoomButton();
}

void Diorama::UpdateZoomButton() {
  if (f_zoomSprite == nullptr) return;
  for (size_t zoom = 0; zoom < ZOOM_BUTTONS.size(); ++zoom) {
    // At the near end there is no nearer, at the far end no farther. In between, as after a pinch,
    // both buttons work.
    const bool enabled = !f_camera->IsAt(static_cast<DioramaCamera::Zoom>(zoom));
    // Runs on each tick, so the sprite is touched just when the state has changed.
    if (std::exchange(f_zoomEnabled[zoom], enabled) == enabled) continue;
    f_zoomSprite->InvalidateButton(!enabled, ZOOM_BUTTONS[zoom]);
    enabled ? f_zoomSprite->EnableButton(ZOOM_BUTTONS[zoom]) : f_zoomSprite->DisableButton(ZOOM_BUTTONS[zoom]);
  }
}

// Buttons of the modes

void Diorama::OnButtonDecided(std::string_view buttonName, int32_t, int32_t groupNo) {
  if (groupNo == GROUP_DIORAMA_VIEW) {
    if (const auto button = std::ranges::find(ZOOM_BUTTONS, buttonName); button != ZOOM_BUTTONS.end())
      f_camera->MoveZoom(static_cast<DioramaCamera::Zoom>(button - ZOOM_BUTTONS.begin()));
    return;
  }
  DioramaScenery* scenery = SceneryOfMode();
  if (scenery == nullptr) return;
  if (buttonName == "button_arrow_left") return scenery->TurnPage(-1);
  if (buttonName == "button_arrow_right") return scenery->TurnPage(1);
  const DioramaScenery::Item* item = scenery->FindOnPage(buttonName);
  // The button may belong to no item of this page.
  if (item == nullptr) return;
  f_mode == Mode::DioramaSelect ? ChangeDiorama(item->ID) : ChangeHomeBg(item->ID);
  scenery->TurnPage(0);
}

void Diorama::OnButtonDecidedEnd(std::string_view, int32_t, int32_t groupNo) {
  // Of the groups that end up here just the photo button's matters, and a second capture must not
  // start over the first.
  if (groupNo != GROUP_DIORAMA_MENU || f_dioramaCapture != nullptr) return;
  // What is put away from here on comes back in OnChildMenuExited, step by step. Something hidden
  // here has to be shown there too.
  DisableAllButton();
  HideBars();
  CloseTeamCard();
  f_photoSprite->Hide();
  f_dioramaCapture = CreateChildMenu(AddTask(MakeTask<DioramaCapture>()), CHILD_MENU_DIORAMA_CAPTURE);
}

void Diorama::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // The way in is a chain: the end of one child menu starts the next step. Input is stopped again
  // here, as the next one comes up after a short wait.
  if (childMenuNo == CHILD_MENU_LOGIN_BONUS || childMenuNo == CHILD_MENU_CHANCE_GAME) {
    DisableAllButton();
    DisableMenuTouch();
    EntryTimerEvent([this] { TellOfEvents(); }, 10);
  } else if (childMenuNo == CHILD_MENU_RANK_REWARD) {
    EntryTimerEvent([this] { TellOfRanks(); }, 10);
  } else if (childMenuNo == CHILD_MENU_EVENT_INFORMATION) {
    OnEventsTold();
  } else if (childMenuNo == CHILD_MENU_INFORMATION) {
    // The end of the chain: the mode is no longer None, so IsBusy turns false and the player can
    // begin.
    ChangeMode(Mode::DioramaView);
  } else if (childMenuNo == CHILD_MENU_DIORAMA_CAPTURE) {
    // Cleared first, since the footer and the back key stay deaf as long as it is set.
    f_dioramaCapture = nullptr;
    f_photoSprite->Show();
    OpenBars();
    OpenTeamCard();
    EnableAllButton();
  }
}

void Diorama::OnScreenTouchBegan(const Vector3& touchPosition) {
  const DioramaScenery* scenery = SceneryOfMode();
  // A swipe counts just when it begins on the open list while touch is allowed. It is begun in the
  // other modes as well, with false.
  f_swipe.Begin(touchPosition,
                scenery != nullptr && CanMenuTouch() && scenery->IsOnList(input()->touchPanel()->GetTouchPointOnScreen()),
                DioramaScenery::ListButtonNames);
}

void Diorama::OnScreenTouching(const Vector3& touchPosition) {
  constexpr float SWIPE = 100;
  DioramaScenery* scenery = SceneryOfMode();
  // Without a list the step is 0, and scenery, which is null then, is not used.
  if (const int32_t step = scenery != nullptr ? f_swipe.Drag(touchPosition, SWIPE) : 0; step != 0) scenery->TurnPage(step);
}

}  // namespace Orvane
