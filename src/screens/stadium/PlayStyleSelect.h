#pragma once

#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

namespace Orvane {

/// Whom the player wants to play against: somebody who plays as well, or a team that plays by itself.
class PlayStyleSelectDialog final : public Dialog {
 public:
  /// The two answers. Any other way out leaves things as they are.
  static constexpr Button AGAINST_PLAYER = Button::Item_1, AGAINST_DATA = Button::Item_2;

  PlayStyleSelectDialog();
  /// Nobody is asked again without wanting it.
  void SaveAnswer() const;
  void OnMenuSpriteSet() override;
};

/// The small button that shows what was chosen, and asks again.
class PlayStyleSelect final : public Menu {
 public:
  using CloseCallback = engine::Delegate<void()>;

  explicit PlayStyleSelect(int32_t renderLayer, CloseCallback closeCallback = {})
      : f_renderLayer(renderLayer), f_closeCallback(std::move(closeCallback)) {}

  void OpenPlayStyleDialog();
  void SetRenderLayer(int32_t renderLayer);
  void SetDrawPriority(int32_t drawPriority);
  void HideButton() { if (f_sprite != nullptr) f_sprite->Hide(); }
  void ShowButton() { if (f_sprite != nullptr) f_sprite->Show(); }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override { OpenPlayStyleDialog(); }
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_MENU_DIALOG = 100;

  void UpdateImage();

  int32_t f_renderLayer, f_drawPriority = 500;
  CloseCallback f_closeCallback;
  engine::Ref<MenuSprite> f_sprite;
  engine::Ref<PlayStyleSelectDialog> f_playStyleSelectDialog;
};

}  // namespace Orvane
