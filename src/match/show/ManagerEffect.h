#pragma once

#include "framework/Task.h"

#include <vector>

namespace Orvane {

class MenuSprite;
struct ManagerInfo;

/// After half-time the own manager cheers the team on. Without a manager nothing is shown.
class ManagerEffect final : public Task {
 public:
  static constexpr int32_t PHASE_LOAD = 0, PHASE_YELL = 2, PHASE_CLOSE = 3, PHASE_EXIT = 4;
  static constexpr int32_t EXIT_TIME = 30;

  bool IsHeard() const { return f_heard; }

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  enum Sprite : size_t { MENU_BASE, MENU_MANAGER, MENU_INFORMATION, MENU_FLASH1 };

  void Load();
  void CreateSprites();
  void Flash();
  void Yell();
  void Cheer();
  void Close();

  const ManagerInfo* f_managerInfo = nullptr;
  std::vector<engine::Ref<MenuSprite>> f_sprites;
  bool f_heard = false;
};

}  // namespace Orvane
