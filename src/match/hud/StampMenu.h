#pragma once

#include "framework/DefineTypes.h"
#include "player/StampDecks.h"
#include "ui/Menu.h"

namespace Orvane {

/// The stamps that the player can send to the opponent, as buttons in two rows: one at a time.
class StampMenu final : public Menu {
 public:
  static constexpr std::string_view DECK = "MenuPrefabs/Subs/sub_game_stamp_deck";

  // For all who show a deck. Its pictures have to be loaded.
  static void ShowDeck(MenuSprite& sprite, const StampDecks::Deck& deck);
  static void LoadPictures(Task& owner, const StampDecks::Deck& deck);
  /// Under a point of the screen, or -1.
  static int32_t FindPlace(const MenuSprite& sprite, const engine::Vector2& point);

  /// Picks one during the match, or as many as the player likes after it.
  void Offer(StampDecks::Scene scene);
  /// Until it has closed, touches are not meant for the pitch.
  bool IsShown() const;
  /// The opponent has aimed at a special shot for so many ticks.
  void TellShot(int32_t time);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  const StampDecks::Deck& deck() const { return f_decks[static_cast<size_t>(f_scene)]; }
  void SetResting(bool resting);
  void UpdateOpponent();
  /// One of these, at some tick between the two.
  static void Speak(const std::array<Define::StampAttribute, 2>& attributes, int32_t delayMin, int32_t delayMax);

  engine::Ref<MenuSprite> f_sprite;
  StampDecks::Decks f_decks{};
  StampDecks::Scene f_scene = StampDecks::Scene::Game;
  /// What the opponent has had something to say about.
  enum class Moment : int32_t { None, Start, Won, Lost, Ahead, Behind, Level };
  Moment f_moment = Moment::None;
  /// The player's last one is still seen.
  bool f_sent = false;
};

}  // namespace Orvane
