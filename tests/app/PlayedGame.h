#pragma once

#include "graphics/Camera.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/ProfileEntities.h"
#include "scenes/Newcomer.h"
#include "screens/gacha/Gacha.h"
#include "screens/gacha/GachaClip.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/Screens.h"

#include <gtest/gtest.h>

/// The whole game, as a player plays it. Whatever he does: each layout has the parts that are spoken to.
class PlayedGame : public testing::Test, protected Newcomer {
 protected:
  void TearDown() override {
    End();
    for (const std::string& part : missingParts) ADD_FAILURE() << "no such part in " << part;
  }

  /// On the phone's keyboard. It stands on a card then, and the pictures are asked for.
  void ChooseName(const std::string& name) {
    TypeName(name);
    EXPECT_FALSE(Orvane::Work().footer->IsOpened(Orvane::Footer::Button::Custom)) << "nothing can be changed yet";
    EXPECT_FALSE(Orvane::Work().serverSaveData->profile->name.value().empty());
    LeaveCard();
  }
  /// Nothing is left of what was opened at home, and all of it can be opened again.
  void ExpectHomeIsFree() {
    using namespace Orvane;
    const Home& home = *Screens().home;
    EXPECT_TRUE(StepUntil([&home] { return home.CanBackKeyReaction() && home.IsOpened(Home::GROUP_HOME_MENU); }, 300));
    EXPECT_FALSE(Work().overMenuSprite->IsShown());
    EXPECT_TRUE(Work().homeFooter->GetMenuSprites(HomeFooter::GROUP_MAIN).front()->IsButtonEnabled("button_3"));
    EXPECT_TRUE(home.GetMenuSprites(Home::GROUP_HOME_MENU)[Home::SPRITE_MENU_R_SIDE]->IsButtonEnabled("button_submenu"));
  }

  /// In the footer, as soon as it can be pressed.
  void PressFooter(Orvane::Footer::Button button, std::string_view what) {
    Await(what, [button] { return Orvane::Work().footer->ChangeButtonStatusToDecided(button); });
  }
  void GoBack() { PressFooter(Orvane::Footer::Button::Back, "the way back"); }
  /// On whatever screen it is, once it can be touched.
  void PressButton(std::string_view button) {
    Orvane::MenuSprite* found = nullptr;
    Await(button, [&] {
      for (const auto& sprite : Orvane::Work().menuSpriteList)
        if (sprite && sprite->IsShown() && !sprite->GetMenuSpriteInfo()->GetButtonList(button)->empty() &&
            sprite->IsButtonEnabled(button))
          found = sprite;
      return found != nullptr;
    });
    Wait(30);
    found->SetButtonStatus(Orvane::ButtonStatus::Decided, button);
  }
  /// On all dialogs of that name that stand open.
  static void Answer(std::string_view dialog, std::string_view button) {
    for (const auto& sprite : Orvane::Work().menuSpriteList)
      if (sprite && sprite->IsShown() && sprite->GetName() == dialog)
        sprite->SetButtonStatus(Orvane::ButtonStatus::Decided, button);
  }
  /// The first sprite of a layout, null without one.
  static Orvane::MenuSprite* FindLayout(std::string_view layout) {
    for (const auto& sprite : Orvane::Work().menuSpriteList)
      if (sprite && sprite->GetFileName() == layout) return sprite;
    return nullptr;
  }
  void TapOn(const Orvane::Camera& camera, const engine::Vector3& position) {
    const engine::Vector3 point = camera.WorldToScreenPosition(position);
    Tap(static_cast<int>(point.x), static_cast<int>(point.y));
  }
  static bool IsKickAwaited() {
    using namespace Orvane;
    const GachaClipDirector* clip = Screens().gacha ? Screens().gacha->GetClipDirector() : nullptr;
    const auto* player = clip != nullptr ? static_cast<const GachaClipPlayer*>(clip->GetClipPlayer()) : nullptr;
    return player != nullptr && player->IsKickAwaited();
  }
  /// Into the boxes of a draw.
  void KickBall() {
    Await("the kick", IsKickAwaited);
    Tap(320, 230);
  }
  static bool IsPlayingMatch() {
    return Orvane::Playing().game && Orvane::Playing().game->GetPhase() == Orvane::Game::PHASE_PLAY;
  }
};
