/*
 * Shows banners that lead to other parts of the game, as pages that loop and turn by themselves in
 * the news, or as a single picture in a story. OnAwake chooses and sorts the records and starts
 * loading; OnUpdate waits for that and has the sprites made. Open may be called earlier: the wish
 * is kept and met once the sprites exist. While open, UpdateMain handles arrows, touches and the
 * timed turn, and a chosen banner goes through Choose to Go. Records and page sprites share one
 * index, so both lists must keep the same order.
 */
#include "screens/home/NewsBanner.h"

#include "assets/ResourceLoader.h"
#include "engine/Device.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "rules/Flags.h"
#include "screens/diorama/Diorama.h"
#include "screens/home/Header.h"
#include "screens/home/HomeScreens.h"
#include "screens/stadium/StadiumDialogs.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Pager.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using Define::TransitionDestination;

namespace {

constexpr std::string_view FRAME = "MenuPrefabs/Subs/sub_common_banner", BANNER = "MenuPrefabs/Systems/child_scroll_banner";
constexpr std::string_view DOT = "MenuPrefabs/Systems/child_page", ARROW_LEFT = "button_arrow_left",
                           ARROW_RIGHT = "button_arrow_right";
constexpr float BANNER_SCALE = 0.82f;
/// How large a banner is seen.
constexpr engine::Vector2 BANNER_SIZE{357, 128};
constexpr float ARROW_DISTANCE = 190;
/// After a touch the pages rest for longer.
constexpr int32_t TOUCHED = -60;

std::string PictureOf(const BannerInfo& banner) { return "Textures/" + banner.iconFileName; }

}  // namespace

// Life

void NewsBanner::OnAwake() {
  Menu::OnAwake();
  SetName("NewsBanner");
  // A layer that was set before awaking is kept; -1 stands for none.
  if (f_renderLayer == -1) f_renderLayer = Define::RENDER_LAYER_SUBSCREEN;
  const RecordList<BannerInfo>& open =
      f_mode == Mode::TeamStory ? Data::GetFooterBannerInfoList(false, 0) : Data::GetNewsBannerInfoList(false, 0);
  // A story keeps only the record with f_firstID, the team's story only banners that lead to a
  // pickup or an event without difficulty, and the news all that are open.
  std::ranges::copy_if(open, std::back_inserter(f_bannerLists), [this](const BannerInfo* banner) {
    if (f_mode == Mode::Story) return banner->ID == f_firstID;
    if (f_mode == Mode::TeamStory)
      return banner->transition == TransitionDestination::Pickup ||
             banner->transition == TransitionDestination::EventNoDifficulty;
    return f_mode == Mode::News;
  });
  // Banners with equal sort values keep the order of the data. Sorting has to be done before the
  // pages are made from this list.
  std::ranges::stable_sort(f_bannerLists, {}, &BannerInfo::sort);
  resourceLoader()->LoadRsPrefab({FRAME, BANNER, DOT}, this);
  for (const BannerInfo* banner : f_bannerLists) resourceLoader()->LoadRsTexture(PictureOf(*banner), this);
  DisableWaitUntilAllResourcesLoaded();
  SetPhase(PHASE_LOAD);
}

void NewsBanner::OnUpdate() {
  Menu::OnUpdate();
  switch (GetPhase()) {
    case PHASE_LOAD:
      if (resourceLoader()->IsLoading(this)) return;
      // The phase has to change first: CreateSprites may call Open, which sets a phase of its own,
      // and that would be overwritten.
      SetPhase(PHASE_MAIN);
      return CreateSprites();
    case PHASE_OPEN:
      if (f_pager != nullptr) f_pager->SetPositionXOfHookObject(0);
      if (f_menuSprite->IsAnimatingByName(ANIMATION_NAME_OPEN)) return;
      // The time until the first turn counts from the end of the opening animation.
      f_touchFreeCount = 0;
      return SetPhase(PHASE_MAIN);
    case PHASE_MAIN: return UpdateMain();
    default: return;
  }
}

void NewsBanner::CreateSprites() {
  // Without banners f_menuSprite stays null, and opening then only notes the request.
  if (f_bannerLists.empty()) return;
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(FRAME);
  f_menuSprite->SetRenderLayer(f_renderLayer);
  f_menuSprite->SetControlMask(Define::CONTROL_MASK_UI);
  f_menuSprite->PlayAnimation(ANIMATION_NAME_IDLE);
  std::vector<MenuSprite*> pages;
  for (const BannerInfo* banner : f_bannerLists) {
    MenuSprite* page = graphic()->AddMenuSprite(this);
    page->SetData(BANNER);
    page->SetTexture(PictureOf(*banner), "texture_banner");
    page->SetRenderLayer(f_renderLayer);
    page->SetControlMask(Define::CONTROL_MASK_UI);
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::BANNER, *page);
    f_bannerSprites.emplace_back(page);
    pages.push_back(page);
  }
  engine::SceneObject* viewport = f_menuSprite->GetGameObject("viewport");
  // A story shows one page and needs no pager; its page hangs directly in the viewport.
  const bool paged = f_mode != Mode::Story, several = pages.size() > 1;
  for (const std::string_view arrow : {ARROW_LEFT, ARROW_RIGHT}) {
    f_menuSprite->SetShown(several && !f_simpleBanner, arrow);
    f_menuSprite->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided, arrow);
  }
  if (paged) {
    f_pager = AddTask(MakeTask<Pager>(pages, pages.front()->GetSize().x * 0.85f, 0, engine::Vector2(), Pager::Mode::Loop));
    f_pager->Hook(viewport);
    f_pager->LieUnderMask();
    f_pager->HideCursor();
    f_pager->SetInertiaRate(0.01f);
    f_pager->SetTurnPageSE(Define::SE::PageTurn);
    f_pager->DisableScroll();
    for (MenuSprite* page : pages) page->SetScale({BANNER_SCALE, BANNER_SCALE, 1});
  } else {
    pages.front()->Hook(viewport);
  }
  // Hook may have been called before there was a sprite, so its target is applied now.
  if (f_hookTarget != nullptr) f_menuSprite->Hook(f_hookTarget);
  // Comes after the pager is made, because SetPosition does no more than remember the value
  // without one.
  f_mode == Mode::News ? SetPositionByRatio(0, 95) : SetPosition(f_position);
  SetDrawPriority(f_drawPriority);
  // f_opened is still false here, so this also hides the pages until Open.
  SetEnabled(false);
  if (f_pager != nullptr) f_pager->HidePageDot();
  // Meets a request that came during loading. The team's story opens without being asked.
  if (f_openRequested || f_mode == Mode::TeamStory) Open();
}

void NewsBanner::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  if (f_menuSprite != nullptr) f_menuSprite->SetDrawPriority(drawPriority);
  for (const auto& page : f_bannerSprites) page->SetDrawPriority(drawPriority);
}

// Both values are percentages of the way from the middle to the edge of the display: with a top of
// 500, a y of 95 gives 475.
void NewsBanner::SetPositionByRatio(float x, float y) {
  SetPosition({x / 100 * display()->GetRangeRight(), y / 100 * display()->GetRangeTop(), 0});
}

void NewsBanner::SetPosition(const engine::Vector3& position) {
  f_position = position;
  if (f_pager == nullptr) return;
  // With y 475 and a display top of 500 the frame is at 495, the lower edge of the banner at 295,
  // its middle at 359 and the dots at 281.
  const engine::Vector3 frame = position + engine::Vector3(0, 20, 0);
  f_menuSprite->SetPosition(frame);
  // The higher the screen, the further down: below it stand the dots.
  const float bottom = frame.y - display()->GetRangeTop() * 0.4f, middle = bottom + BANNER_SIZE.y / 2;
  f_pager->SetPageIndex({position.x, bottom - 14, 0}, f_renderLayer, f_drawPriority + 1);
  // Banner and arrows are placed relative to the frame, -136 in that example, while dots and touch
  // area take positions on the display.
  f_pager->SetBannerPositionOffset(position.x, middle - frame.y);
  f_pager->SetTouchArea(engine::Rect(position.x - BANNER_SIZE.x / 2, bottom, BANNER_SIZE.x, BANNER_SIZE.y));
  f_menuSprite->SetPosition({-ARROW_DISTANCE, middle - frame.y, 0}, ARROW_LEFT);
  f_menuSprite->SetPosition({ARROW_DISTANCE, middle - frame.y, 0}, ARROW_RIGHT);
}

void NewsBanner::Hook(engine::SceneObject* target) {
  f_hookTarget = target;
  if (f_menuSprite != nullptr) f_menuSprite->Hook(target);
}

// Opening and closing

void NewsBanner::Open() {
  // Also done when the banner is open already: it restarts the count and lets figures be touched
  // again.
  SetTouched(false);
  // True only while there is no sprite to open, so a call after loading clears an old request.
  f_openRequested = f_menuSprite == nullptr;
  if (f_openRequested || f_opened) return;
  // Has to be set before SetEnabled, which shows the pages according to it.
  f_opened = true;
  f_menuSprite->Show();
  SetEnabled(true);
  f_menuSprite->PlayAnimation({ANIMATION_NAME_OPEN, ANIMATION_NAME_WAIT});
  if (f_simpleBanner) {
    // A simple banner stays visible but takes no touch, and in the idle phase UpdateMain does not
    // run, so its pages do not turn.
    SetEnabled(false);
    return SetPhase(PHASE_IDLE);
  }
  if (f_pager != nullptr) {
    f_pager->ResetMove();
    // Each opening starts from the first page again.
    f_pager->SetCurrentPage(0);
    f_pager->EnableScroll();
    f_pager->ShowPageDot();
  }
  SetPhase(PHASE_OPEN);
}

void NewsBanner::Close() {
  // Closing during loading takes back a request that has not been met yet.
  f_openRequested = false;
  SetTouched(false);
  // f_opened is true only if the sprite exists, so the lines below can use it. A second call ends
  // here.
  if (!std::exchange(f_opened, false)) return;
  // As f_opened is false by now, the pages vanish at once, and only the frame plays the closing
  // animation.
  SetEnabled(false);
  f_menuSprite->PlayAnimation(ANIMATION_NAME_CLOSE);
  if (f_pager != nullptr) {
    f_pager->HidePageDot();
    f_pager->DisableScroll();
  }
  SetPhase(PHASE_IDLE);
}

void NewsBanner::SetEnabled(bool enabled) {
  for (const auto& page : f_bannerSprites) {
    // Visibility follows f_opened and not the argument: a page can be shown while its button is
    // off.
    page->SetShown(f_opened);
    enabled ? page->EnableButton() : page->DisableButton();
  }
  enabled ? f_menuSprite->EnableButton() : f_menuSprite->DisableButton();
  if (!enabled && f_pager != nullptr) f_pager->Disable();
}

void NewsBanner::SetTouched(bool touched) {
  f_touchFreeCount = touched ? TOUCHED : 0;
  // While the banner is being touched the figures of the diorama do not react, so one finger does
  // not reach both.
  if (Diorama* diorama = Screens().diorama) touched ? diorama->DisableTouchCharacter() : diorama->EnableTouchCharacter();
}

// What the player touches

void NewsBanner::UpdateMain() {
  // Whatever the menu sprite above shows has the input, and the timed turn rests meanwhile.
  if (f_menuSprite == nullptr || !f_opened || Work().overMenuSprite->IsShown()) return;
  if (f_pager != nullptr) {
    const bool next = f_menuSprite->IsButtonDecided(ARROW_RIGHT), previous = f_menuSprite->IsButtonDecided(ARROW_LEFT);
    if (next) f_pager->MoveToNextPage(true, false);
    if (previous) f_pager->MoveToPrevPage(true, false);
    if (next || previous) SetTouched(false);
  }
  for (size_t i = 0; i < f_bannerSprites.size(); ++i) {
    // A touch puts the count back to -60, so the pages rest for as long as it is reported.
    if (f_bannerSprites[i]->IsButtonTouched()) SetTouched(true);
    else if (f_bannerSprites[i]->IsButtonDecidedEnd()) return Choose(*f_bannerLists[i]);
  }
  if (f_mode != Mode::News || f_pager == nullptr) return;
  // The count passes zero 60 updates after the last touch, counting that one, and the figures can
  // be touched again. From there it takes BANNER_SLIDE_TIME more until the page turns.
  if (++f_touchFreeCount == 0) SetTouched(false);
  if (f_touchFreeCount < BANNER_SLIDE_TIME) return;
  f_pager->MoveToNextPage(true, false);
  f_touchFreeCount = 0;
}

void NewsBanner::Choose(const BannerInfo& banner) {
  // The two kinds of browser come before CanUse, so the limit is asked only for banners that lead
  // into the game.
  if (banner.action == Define::BannerClickAction::ExternalBrowser) {
    engine::Device::Current().Do(engine::Device::Action::OpenAddress, banner.url);
  } else if (banner.action == Define::BannerClickAction::InnerBrowser) {
    Screens().home->CallFunction(Home::Function::Information, -1, true, {}, banner.webViewKeyName);
  } else if (banner.CanUse(0)) {
    Go(banner);
  } else if (f_okDialog == nullptr || f_okDialog->IsExited()) {
    f_okDialog = AddTask(MakeTask<OKDialog>(Data::GetText("NEWSBANNER_OUTOF_LIMIT", true)));
  }
}

void NewsBanner::Go(const BannerInfo& banner) {
  Home& home = *Screens().home;
  using Scene = Home::Scene;
  constexpr int32_t USUAL_GACHA = 1000100;
  const int32_t ID = banner.transitionID;
  // Whatever does not lead away takes the cover off again.
  Menu::DisableMenuTouch();
  switch (banner.transition) {
    // An ID below 1 names no target: 0 opens the usual lottery, while 1000200 would open just that
    // one. The shop below does the same with its default.
    case TransitionDestination::Gacha: return home.OpenGacha(ID < 1 ? USUAL_GACHA : ID, true);
    case TransitionDestination::Shop: return home.CallInterruptShop(ID < 1 ? Define::SHOP_ID_VELQUINMART : ID, -1);
    case TransitionDestination::Stadium:
      if (Flags().stadiumUnlocked) return home.OpenScene(Scene::Multi);
      // The locked stadium leads nowhere, so home stays and only the dialog appears.
      AddTask(MakeTask<StadiumLockedDialog>());
      break;
    case TransitionDestination::League: return home.OpenScene(HomeScreens::SceneOfRanking(ID), ID, true);
    case TransitionDestination::Story: return home.OpenScene(Scene::Story);
    case TransitionDestination::DayOfWeek: return home.OpenScene(Scene::DailyStage);
    case TransitionDestination::Pickup:
    case TransitionDestination::StrongEnemy:
    // These three open the story at the given ID, unlike the plain story above, which passes none.
    case TransitionDestination::EventNoDifficulty: return home.OpenScene(Scene::Story, ID, true);
    case TransitionDestination::TrainingGround: return home.OpenScene(Scene::TrainingGround, ID, true);
    case TransitionDestination::Monetize:
    case TransitionDestination::Monetize_Limit: Work().header->CallRealMoneyShop(true); break;
    default: break;
  }
  Menu::EnableMenuTouch();
}

}  // namespace Orvane
