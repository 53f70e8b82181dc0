#pragma once

#include "player/BoardRules.h"
#include "ui/Dialog.h"
#include "ui/SubScreen.h"

#include <array>
#include <deque>
#include <optional>

namespace Orvane {

class CharacterShelf;
class PowerUpBoardMenu;
class PowerUpBoardModel;
struct PowerUpBoardGearInfo;
struct PowerUpBoardInfo;

/// One power-up board: what its gears raise, the team that gains by it, and for a hole that is chosen the shelf of those who
/// fit. The board itself lies in the world behind it.
class PowerUpBoard final : public SubScreen {
 public:
  enum class ZoomType : int32_t { ZoomIn, Default, ZoomOut, Num };
  static constexpr engine::Vector3 SHELF_SHOW_POSITION{0, -250, 0}, SHELF_HIDE_POSITION{0, -5250, 0};
  static constexpr int32_t EXIT_CODE_HOME = 0;

  PowerUpBoard(int32_t boardId, PowerUpBoardMenu& powerUpBoardMenu) : f_boardId(boardId), f_boardMenu(powerUpBoardMenu) {}

  int32_t GetPowerUpBoardId() const { return f_boardId; }
  void RefreshBoardDetails(int32_t boardId);
  bool IsLayoutSet() const { return !f_sprites.empty(); }

  // The camera
  ZoomType GetZoomType() const { return f_zoomType; }
  void SetNowZoomCamera();
  void SetZoomInCamera();
  /// On the buttons and in the board.
  void ShowZoomType();

  // The panel with the gears' effects
  void SetDetailMessages();
  void OpenSpriteDiskDetail();
  void CloseSpriteDiskDetail();
  /// Puts it away until a touch where it was, or "Back", brings it back.
  void OpenSpriteDiskDetailSelect();
  void CloseSpriteDiskDetailSelect();
  /// Marks a gear, 1 to 4, or none for the board's middle.
  void DispDetailCursor(int32_t index);

  // The shelf. Its buttons on the bar stand in for those of the board.
  void ShowCharacterShelf(int32_t gearNo, int32_t gearHoleNo);
  /// `skipFlag` leaves camera and panel as they are.
  void HideCharacterShelf(bool skipFlag);
  void SetShelfShowPosition();
  /// Who has been tapped, or -1.
  int32_t HitCharacterShelf();
  /// False when the character has left the hole in which it sat.
  bool SetCharacter(int32_t diskHoleNo, int32_t characterId);
  /// False when nobody sat there.
  bool RemoveCharacter(int32_t diskHoleNo);

  /// Tells the player, one after the other.
  void Announce(const BoardProgress& progress);
  Dialog* GetNotice() const { return f_dialog.get(); }
  bool DialogUseCheck() const { return f_dialog != nullptr || !f_notices.empty(); }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  enum : int32_t { SPRITE_SCALING_BUTTON, SPRITE_DISK_DETAIL, SPRITE_INFOMATION_BAR };

  MenuSprite& detail() const { return *f_sprites[SPRITE_DISK_DETAIL]; }
  float GetDistance(ZoomType zoomType) const;
  void MoveCameraDistance(float distance);
  void Zoom(int32_t step);
  void CenterScaleChanger();

  std::string GetEffectText(int32_t gearNo) const;
  void SetTeamCard();
  void SlideOut(int32_t step);
  void SlideIn();

  void ShowFooter(bool shelf);
  void RefreshUseCharacter();
  void UpdateNotices();
  void LeaveBoard();

  int32_t f_boardId;
  PowerUpBoardMenu& f_boardMenu;
  const PowerUpBoardInfo* f_boardInfo = nullptr;
  engine::Ref<PowerUpBoardModel> f_boardModel;
  MenuSprites f_sprites;
  ZoomType f_zoomType = ZoomType::ZoomOut;
  int32_t f_teamNumber = 0;
  bool f_teamSliding = false, f_shelfOpen = false, f_leaving = false, f_detailAway = false;

  std::deque<engine::Own<Dialog>> f_notices;
  engine::Own<Dialog> f_dialog;
  int32_t f_dialogTimer = 0;
  /// A prize has been given that is not saved yet.
  bool f_itemSaveFlag = false;
};

}  // namespace Orvane
