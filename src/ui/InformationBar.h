#pragma once

#include "graphics/TransformableObject.h"
#include "ui/Menu.h"

namespace Orvane {

/// One line of guidance across the screen, with a small sign when more text follows.
class InformationBar final : public Menu {
 public:
  enum class Type : int32_t { Bright, Dark, WideBright, WideDark };

  /// Percents of the way from the middle to the edge.
  static constexpr float DEFAULT_POSITION_Y = -71;

  void SetType(Type type);
  void SetMessage(std::string_view message);
  void ShowCursor(bool openAnimationPlayed = true);
  void HideCursor(bool closeAnimationPlayed = true);
  void SetRenderLayer(int32_t renderLayer);
  void SetDrawPriority(int32_t drawPriority);
  void SetPosition(float y, AttachMode attachMode);
  void SetPositionByRatio(float y, AttachMode attachMode);
  void SetDefaultPosition() { SetPositionByRatio(DEFAULT_POSITION_Y, AttachMode::Center); }
  void Reset();

  /// Screens share one such bar: who has opened it, and takes it along behind another screen.
  engine::Ref<Task> user;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override { Hide(); }

 private:
  engine::Ref<MenuSprite> f_bar, f_cursor;
  Type f_type = Type::Bright;
};

}  // namespace Orvane
