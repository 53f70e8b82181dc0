#pragma once

#include "player/StampDecks.h"
#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

/// The player puts stamps at hand: held for a moment, they can be carried from the list to a place of the deck, from place to
/// place, and off the deck. A swipe over the deck brings the other one.
class StampEdit final : public HeaderSubScreen {
 public:
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  using HeaderSubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;
  void OnScreenTouchCanceled(const engine::Vector3& touchPosition) override { PutDown(); }

 private:
  using Scene = StampDecks::Scene;

  StampDecks::Deck& deck() { return f_decks[static_cast<size_t>(f_scene)]; }
  void ShowScene();
  void Refresh();
  /// The deck leaves to one side, and the other one comes in from there.
  void Switch(float direction);
  const StampInfo* FindInList(const engine::Vector2& point) const;
  void PickUp(const engine::Vector3& touchPosition);
  void PutDown();
  /// -1: beside the deck.
  void Drop(int32_t target);

  StampDecks::Decks f_decks{};
  Scene f_scene = Scene::Game;
  engine::Ref<MenuSprite> f_deckSprite, f_list, f_heldSprite;
  bool f_switching = false;

  // The present touch
  std::optional<float> f_swipeStart;
  const StampInfo* f_held = nullptr;
  bool f_fromDeck = false;
  /// Ticks until it is in the hand.
  int32_t f_holdTime = 0;
};

}  // namespace Orvane
