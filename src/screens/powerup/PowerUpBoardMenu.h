#pragma once

#include "ui/Menu.h"

namespace Orvane {

class CharacterShelf;
class PowerUpBoard;
class PowerUpBoardSelect;

/// The power-up boards of a player: the one that is worked on, the list of all, and the shelf from which characters are taken.
class PowerUpBoardMenu final : public Menu {
 public:
  enum : int32_t { CHILD_MENU_BOARD, CHILD_MENU_BOARD_SELECT, CHILD_MENU_BOARD_SHELF };
  /// Ticks in which a touch that has just done something does nothing more.
  static constexpr int32_t HIT_IGNORE_COUNT = 3;

  /// The board can be seen and touched; until then whoever has opened it stays in sight.
  bool IsReady() const { return f_ready; }
  void SetReady();
  /// Called as the board goes: whatever lies below has to be there in the same picture.
  void SetLeaveCallback(engine::Delegate<void()> callback) { f_leaveCallback = std::move(callback); }
  bool IsBusy() const override { return !f_ready; }

  void SetIgnoreHitCount() { f_ignoreHitCount = HIT_IGNORE_COUNT; }
  int32_t GetIgnoreHitCount() const { return f_ignoreHitCount; }
  CharacterShelf* GetCharacterShelf() const { return f_characterShelf; }
  PowerUpBoard* board() const { return f_powerUpBoard; }

  /// The board that is open now and was shown last; the first one when that has closed.
  static int32_t GetPowerUpBoardId();
  static void SetPowerUpBoardId(int32_t ID);
  void RefreshBoardModel(int32_t boardId);

  bool IsShowBoardSelect() const { return f_powerUpBoardSelect != nullptr; }
  void ToggleBoardSelect();

  void OnAwake() override;
  void OnUpdate() override;
  void OnLoadedOfChildMenu(int32_t childMenuNo) override;
  void OnClosedOfChildMenu(int32_t groupNo, int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  engine::Ref<CharacterShelf> f_characterShelf;
  engine::Ref<PowerUpBoard> f_powerUpBoard;
  engine::Ref<PowerUpBoardSelect> f_powerUpBoardSelect;
  engine::Delegate<void()> f_leaveCallback;
  int32_t f_ignoreHitCount = 0;
  bool f_ready = false;
};

}  // namespace Orvane
