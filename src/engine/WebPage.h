#pragma once

#include "engine/Scene.h"

namespace engine {

class Graphic;
class ImageGraphic;
class RawImageGraphic;
class TextGraphic;

/// A page of the web in front of the game. A desktop has no browser to lend: the panel shows what follows "data:," and
/// tells every other address. All pages have loaded one frame later.
///
/// What is written that way stands on cards, with an empty line between two of them. "# " begins a heading, "![path]"
/// stands for a picture of the game: beside the words that follow it, or alone across the card. Tags for colour, bold and
/// size are read as in any text.
class WebPage final : public Component {
 public:
  DECLARE_CLASS()

  /// `receiver`: the scene object that is told `OnLoadStart` and `OnLoadFinish`.
  static WebPage* Open(Scene& scene, std::string receiver);

  bool visible = false;
  /// How often the reader has followed a link.
  int32_t linkClicks = 0;
  /// Its middle in pixels from that of the screen, y down, and its size.
  Vector2 middle, size;

  void Load(std::string address);
  void GoForward() { Go(1); }
  void GoBack() { Go(-1); }
  bool canGoForward() const { return f_at + 1 < static_cast<int>(f_history.size()); }
  bool canGoBack() const { return f_at > 0; }
  bool loading() const { return f_loading; }

  void HandleFrame() override;
  void HandleLate() override;

 private:
  /// A line of a card: words, a picture, or both side by side.
  struct Line {
    Ref<TextGraphic> text;
    Ref<RawImageGraphic> picture;
  };
  struct Card {
    Ref<ImageGraphic> ground;
    std::vector<Line> lines;
  };

  void Go(int steps);
  void Begin();
  void AddLine(Card& card, std::string_view line, bool written);
  /// Puts the cards below each other, and answers how high they are together.
  float Arrange(float width);
  float Arrange(const Line& line, float top, float width);
  bool Covers(Vector2 screenPoint) const;
  /// With a finger or the wheel, as far as the cards reach beyond the page.
  void Scroll(float unit, float beyond);
  /// How much there is, and where the reader is in it.
  void ShowRest(Vector2 room, float beyond);

  std::string f_receiver;
  std::vector<std::string> f_history;
  int f_at = -1;
  bool f_loading = false;
  float f_scrolled = 0, f_finger = 0;
  /// The finger came down on the page.
  bool f_held = false;
  /// What the cards were last arranged for, and how high they are there.
  Vector2 f_room;
  float f_height = 0;
  Ref<SceneObject> f_panel;
  Ref<Graphic> f_sheet;
  Ref<RawImageGraphic> f_ground;
  Ref<ImageGraphic> f_rest, f_track, f_handle;
  std::vector<Card> f_cards;
};

}  // namespace engine
