#pragma once

#include "engine/Scene.h"

namespace engine {

class RawImageGraphic;
class TextGraphic;

/// A page of the web in front of the game. A desktop has no browser to lend: the panel shows the text of
/// a "data:," address and tells every other one. All pages have loaded one frame later.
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
  void Go(int steps);
  void Begin();
  /// With a finger or the wheel, as far as the text reaches beyond the page.
  void Scroll(float unit, float beyond);

  std::string f_receiver;
  std::vector<std::string> f_history;
  int f_at = -1;
  bool f_loading = false;
  float f_scrolled = 0, f_finger = 0;
  /// What the text was last measured for, and how high it is there.
  float f_width = 0, f_height = 0;
  Ref<SceneObject> f_panel;
  Ref<RawImageGraphic> f_ground;
  Ref<TextGraphic> f_text;
};

}  // namespace engine
