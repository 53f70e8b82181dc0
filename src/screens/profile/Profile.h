#pragma once

#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

class StickerEntity;
class UserNameInputDialog;

/// The player's own card: the name, the ID, which friends ask for, and one of the stickers that the player owns.
class Profile final : public HeaderSubScreen {
 public:
  enum class Mode : int32_t {
    Normal,
    First,  ///< a new player sees it with the name that was just chosen, and nothing can be changed
  };
  explicit Profile(Mode mode = Mode::Normal) : f_mode(mode) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  using HeaderSubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnBackKey() override;

 private:
  enum : int32_t { CHILD_MENU_USER_ID_COPY_DIALOG = 100, CHILD_MENU_NAME_INPUT_DIALOG = 101 };
  using Stickers = std::vector<std::shared_ptr<StickerEntity>>;

  const Stickers& stickers() const { return f_stickers[static_cast<size_t>(f_stickerType)]; }
  void ShowCard();
  void SelectSticker(int32_t stickerID);
  /// From the bottom of the screen; the card makes room.
  void OpenStickerList(bool opened);
  void ChangeStickerType(Define::StickerType stickerType);
  void UpdateNotifyMark();
  /// Those that the player has seen are no longer new.
  void RemoveNewMarks();
  void CopyID();
  void OpenNameInput();
  /// The backend looks at the name. `next` follows when card and backend agree.
  void Register(const std::string& name, void (Profile::*next)());
  void CloseNameInput();
  void CloseList() { OpenStickerList(false); }
  void SaveAndLeave();

  /// The card is handed over.
  void Present();

  const Mode f_mode;
  engine::Ref<MenuSprite> f_card, f_list;
  engine::Ref<UserNameInputDialog> f_nameInputDialog;
  std::array<Stickers, +Define::StickerType::Num> f_stickers;
  Define::StickerType f_stickerType = Define::StickerType::Character;
  /// What the card shows; the backend hears of it when the list closes.
  int32_t f_stickerID = -1;
  bool f_stickerListOpened = false;
  Stickers f_viewedStickers;
};

}  // namespace Orvane
