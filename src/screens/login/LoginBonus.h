#pragma once

#include "backend/requests/LoginRequests.h"
#include "ui/SubScreen.h"

namespace Orvane {

class Pager;

/// Sheets of stamps, one page for each login bonus. After a login that gave stamps it presses them page by page, tells what they
/// brought, and lets the player look around; later it just shows those of today.
class LoginBonus final : public SubScreen {
 public:
  enum class Mode : int32_t { RewardGet, View };
  using Bonus = Network::Connector::Login::Response::LoginBonus;

  /// At least one bonus.
  LoginBonus(Mode mode, std::vector<Bonus> loginBonusList) : f_mode(mode), f_loginBonusList(std::move(loginBonusList)) {}

  void OnAwake() override;
  void OnBackKey() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  // Groups of a page. The next page has the next two.
  enum : int32_t { GROUP_SHEET, GROUP_STAMP, GROUP_NUM };
  enum : int32_t { CHILD_MENU_REWARD_GET_DIALOG = 100, CHILD_MENU_REWARD_DETAIL_DIALOG = 200, CHILD_MENU_CHARACTER_DETAIL = 300 };

  struct StampSheet {
    engine::Ref<MenuSprite> sheetSprite;
    /// One for each frame of the sheet.
    MenuSprites stampSprites;
    /// The player hides them to see what lies below.
    bool stampShown = true;
  };

  int32_t lastPage() const { return static_cast<int32_t>(f_stampSheets.size()) - 1; }
  StampSheet BuildSheet(int32_t pageNo);
  void SetSheet(int32_t pageNo, MenuSprite& sheet);
  void SetStamps(int32_t pageNo);
  /// Today's.
  MenuSprite* StampOf(int32_t pageNo) const;
  void PressStamp(int32_t pageNo);
  void OnStampPressed(int32_t pageNo);
  void Skip();
  void OpenItemGetDialog();
  void EnableBrowsing();

  const Mode f_mode;
  const std::vector<Bonus> f_loginBonusList;
  std::vector<StampSheet> f_stampSheets;
  engine::Ref<Pager> f_pager;
  bool f_rewardGot = false, f_skipped = false;
};

}  // namespace Orvane
