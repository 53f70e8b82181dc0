#pragma once

#include "ui/Menu.h"

namespace Orvane {

/// An arrow that a script puts beside something on the screen.
class TutorialArrow final : public Menu {
 public:
  void SetPosition(const engine::Vector3& position);
  void SetRotation(const engine::Vector3& rotation);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;

 private:
  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane
