#pragma once

#include "framework/Task.h"

#include <array>

namespace Orvane {

class MenuSprite;

/// Between the halves: the score and who has scored when. The player goes on with the footer's button; where nobody could
/// press it, it closes by itself.
class HalfTime final : public Task {
 public:
  static constexpr int32_t PHASE_LOAD = 0, PHASE_OPEN = 1, PHASE_WAIT = 2, PHASE_CLOSE = 3;
  static constexpr int32_t AUTO_CLOSE_TIME = 29;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum Sprite : size_t { MENU_BASE, MENU_HEADER, MENU_NUM };

  void Load();
  void OpenPanel();
  void Wait();
  void ClosePanel();

  std::array<engine::Ref<MenuSprite>, MENU_NUM> f_sprites;
};

}  // namespace Orvane
