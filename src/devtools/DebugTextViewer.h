#pragma once

#include "engine/Events.h"
#include "engine/Scene.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {
class RawImageGraphic;
class TextGraphic;
}  // namespace engine

namespace Orvane {

/// A button in front of the game.
class DebugButton final : public engine::Component, public engine::PointerHandler {
 public:
  DECLARE_CLASS()
  /// On an overlay's canvas or a part of it, which takes touches from now on.
  static DebugButton* Add(engine::SceneObject* parent, const engine::Vector3& position, engine::Vector2 size,
                          std::string_view text, std::function<void()> onClick);

  void SetText(std::string_view text);

  uint32_t pointerWants() const override { return Press | Click; }
  void OnPointerClick(const engine::PointerEvent& event) override { f_onClick(); }

 private:
  engine::Ref<engine::TextGraphic> f_label;
  std::function<void()> f_onClick;
};

/// A long text over the whole screen, moved by a finger, while all tasks rest.
class DebugTextViewer final : public engine::Component, public engine::PointerHandler {
 public:
  DECLARE_CLASS()
  /// Hidden at first.
  static DebugTextViewer* Add(engine::Scene& scene);

  void SetText(std::string_view text, int32_t textFontSize = 16, float lineSpace = 1);
  void Show();
  void Hide();
  bool IsShown() const { return f_shown; }

  uint32_t pointerWants() const override { return Press | Drag; }
  void OnDrag(const engine::PointerEvent& event) override;

 private:
  engine::SceneObject* canvas() const { return sceneObject()->parent(); }
  void Scroll(float top);

  engine::Ref<engine::TextGraphic> f_text;
  std::string f_copied;
  float f_top = 0;
  bool f_shown = false;
};

}  // namespace Orvane
