/*
 * Watches the number of battle invitations and tells of them by a notice in the middle and a small
 * sign that stays. OnUpdate drives both: UpdateCenterNotify compares the current count with
 * f_lastRequestCount and opens or closes the notice, then SetFooterNotify opens or closes the sign
 * by the remembered count. The sign waits until the notice has begun to close. Two checks of the
 * screens in front decide whether each of them may appear.
 */
#include "screens/online/FriendBattleRequestNotify.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "match/play/Playing.h"
#include "online/KeloManager.h"
#include "rules/Flags.h"
#include "screens/gacha/Gacha.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/shop/Shop.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Tips.h"
#include "ui/WebView.h"

namespace Orvane {

namespace {

// OnMenuSpriteSet passes these to SetData in this order and takes the sign from index 0 and the
// notice from index 1.
constexpr std::string_view FOOTER_LAYOUT = "MenuPrefabs/Systems/guide_battle_request",
                           CENTER_LAYOUT = "MenuPrefabs/Effects/effect_notice_battle_wipe";
/// Above "Home", or what leads back there: at the left, or in the middle where a search is called off. On a wide screen both
/// stand away from its edge.
constexpr engine::Vector3 FOOTER_PLACE{-250, 120, 0}, FOOTER_PLACE_MIDDLE{0, 131, 0};
// Ticks for which the notice cannot be touched away, and after which it goes by itself.
constexpr int32_t CENTER_KEEP_TIME = 15, CENTER_TIME = 90;

// Without a network or its kelo manager the count is 0, the same as with no invitation.
int32_t CountRequests() {
  const NetworkManager* network = Work().network;
  return network != nullptr && network->kelo ? static_cast<int32_t>(network->kelo->battleMessageList().size()) : 0;
}

}  // namespace

FriendBattleRequestNotify::FriendBattleRequestNotify(Direction direction, engine::SceneObject* hookObject, Menu* hookMenu)
    : f_direction(direction), f_hookObject(hookObject), f_hookMenu(hookMenu) {}

void FriendBattleRequestNotify::OnAwake() {
  Menu::OnAwake();
  SetName("FriendBattleRequestNotify");
  DisableWaitUntilAllResourcesLoaded();
}

void FriendBattleRequestNotify::OnLoad() { resourceLoader()->LoadRsPrefab({FOOTER_LAYOUT, CENTER_LAYOUT}, this); }

void FriendBattleRequestNotify::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData({FOOTER_LAYOUT, CENTER_LAYOUT});
  f_footerSprite = sprites[0];
  f_centerSprite = sprites[1];
  f_footerSprite->SetRenderLayer(Define::RENDER_LAYER_FOOTER);
  f_footerSprite->SetDrawPriority(MenuSprite::DRAW_PRIORITY_MAX);
  f_centerSprite->SetRenderLayer(Define::RENDER_LAYER_NETWORK);
  f_footerSprite->SetShown(f_direction == Direction::Down, "button_guide_up");
  f_footerSprite->SetShown(f_direction == Direction::Up, "button_guide_down");
  if (f_hookObject != nullptr) {
    // A hooked sign goes with its object. Without a hook it is placed from the lower edge, and
    // OnUpdate goes on choosing between the two places.
    f_footerSprite->Hook(f_hookObject);
  } else {
    f_footerSprite->SetAttachMode(AttachMode::Bottom);
    f_footerSprite->SetPositionOffset(FOOTER_PLACE);
  }
  for (const auto& sprite : sprites) {
    // Both start unseen; UpdateCenterNotify and SetFooterNotify show them when they are first
    // needed.
    sprite->SetExisted(false);
    sprite->Hide();
  }
}

void FriendBattleRequestNotify::OnUpdate() {
  Menu::OnUpdate();
  // Updates can come before the sprites have been set.
  if (f_footerSprite == nullptr) return;
  // Comes first, so that the sign is decided below by this tick's count and notice.
  UpdateCenterNotify();
  // Before a screen that makes all below it blurred, the footer stands in front, and so does what points to it.
  const Footer* footer = Work().footer;
  const bool inFront = f_hookObject == nullptr && footer != nullptr && footer->IsOpened();
  const int32_t layer = inFront ? footer->GetRenderLayer() : Define::RENDER_LAYER_FOOTER;
  const bool middle = inFront && footer->IsOpened(Footer::Button::Center) && !footer->IsOpened(Footer::Button::Back);
  if (f_hookObject == nullptr) f_footerSprite->SetPositionOffset(middle ? FOOTER_PLACE_MIDDLE : FOOTER_PLACE);
  // Only then: a dialog moves both behind it.
  if (std::exchange(f_footerLayer, layer) != layer) f_footerSprite->SetRenderLayer(layer);
  // Goes by the count the player has been told of, not by the current one, so the sign cannot come
  // before the notice.
  SetFooterNotify(f_lastRequestCount > 0 && f_centerOpenTime == -1 && CanFooterNotifyDisplay());
}

// In the middle

bool FriendBattleRequestNotify::CanCenterNotifyDisplay() {
  // While this gives false, UpdateCenterNotify does not record a changed count. The notice is thus
  // put off and not lost: an invitation that comes during a match is told of afterwards, if it
  // still stands.
  const WorkArea& work = Work();
  const bool busy = Playing().game != nullptr || WebView::GetInstance()->IsShown() || Screens().realMoneyShop != nullptr ||
                    work.tips != nullptr || (Screens().tutorialPlayer != nullptr && Screens().tutorialPlayer->IsPlaying());
  const bool drawing = Screens().gacha != nullptr && Screens().gacha->IsBusy();
  // The invitations themselves are on the screen.
  const bool listed = Screens().home != nullptr && Screens().home->GetBootingFunction() == Home::Function::FriendBattle;
  return Flags().tutorialFinished && !busy && !drawing && !listed;
}

void FriendBattleRequestNotify::UpdateCenterNotify() {
  if (f_centerOpenTime != -1) {
    // The time starts at 0. Touches in ticks 1 to 14 are ignored, from 15 on a touch closes the
    // notice with a sound, and at 90 it closes without one. The increment stands first in the
    // condition, so it happens with or without a touch.
    const bool touched = ++f_centerOpenTime >= CENTER_KEEP_TIME && input()->touchPanel()->IsTouching();
    if (touched) SOUND::SE().PLAY(Define::SE::Specialmove);
    if (touched || f_centerOpenTime >= CENTER_TIME) {
      f_centerOpenTime = -1;
      f_centerSprite->PlayAnimation("close");
    }
  }
  const int32_t count = CountRequests();
  if (count == f_lastRequestCount || !CanCenterNotifyDisplay()) return;
  f_lastRequestCount = count;
  // The count has been recorded by now, so a fall to zero, or a change while the notice is still
  // open, does not open it later.
  if (count == 0 || f_centerOpenTime != -1) return;
  f_centerOpenTime = 0;
  SOUND::SE().PLAY(Define::SE::Alarm);
  f_centerSprite->Show();
  f_centerSprite->PlayAnimation({"open", "wait"});
}

// Beside the bar

bool FriendBattleRequestNotify::CanFooterNotifyDisplay() const {
  // With a hook menu only that menu and the hook count; none of the rules for home below apply.
  if (f_hookMenu != nullptr) return f_hookMenu->IsOpened() && f_hookObject != nullptr;
  const WorkArea& work = Work();
  if (Screens().home == nullptr || work.homeFooter == nullptr || work.footer == nullptr) return false;
  if (!work.homeFooter->IsOpened() && !work.footer->IsOpened()) return false;
  // With one of these shops in front, the chosen button and the scene of home no longer matter.
  if (Screens().interruptShop != nullptr || Screens().homeShop != nullptr) return true;
  // Home's own scene has a button for them.
  if (work.homeFooter->GetSelectedMainButton() != HomeFooter::MainButton::Home)
    return Screens().home->GetCurrentScene() != Home::Scene::Diorama;
  // With Home chosen the sign needs a sub menu in front, and not the one for friend battles, where
  // it would point to what is already there.
  return Screens().home->IsSubMenuRunning() && Screens().home->GetBootingFunction() != Home::Function::FriendBattle;
}

void FriendBattleRequestNotify::SetFooterNotify(bool opened) {
  // Called each tick, but only a change gets through; otherwise the opening animation would start
  // anew every time. As the flag begins as false, a sign that has not opened yet is not shown just
  // to be closed.
  if (std::exchange(f_footerOpened, opened) == opened) return;
  f_footerSprite->Show();
  if (opened) f_footerSprite->PlayAnimation({"open", "wait"});
  else f_footerSprite->PlayAnimation("close");
}

}  // namespace Orvane
