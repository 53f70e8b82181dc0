#pragma once

#include "backend/requests/AccountRequests.h"
#include "ui/Dialog.h"

#include <vector>

namespace Orvane {

/// Room for a longer text.
class LargeOKDialog final : public TextDialog<Dialog> {
 public:
  explicit LargeOKDialog(std::string_view text);
};

/// Whether a new player has played elsewhere: yes, or no, and then the game begins.
class Q7iDLinkConfirmDialog final : public Dialog {
 public:
  Q7iDLinkConfirmDialog();
  void OnMenuSpriteSet() override;
};

/// Yes signs in, no signs up.
class Q7iDLoginConfirmDialog final : public Dialog {
 public:
  Q7iDLoginConfirmDialog();
  void OnMenuSpriteSet() override;
};

/// Name and password, typed on the phone's keyboard. It closes with yes once the device is linked.
class Q7iDLoginDialog final : public Dialog {
 public:
  explicit Q7iDLoginDialog(bool signUp);

  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void ShowTexts();
  void Link();

  const bool f_signUp;
  std::string f_name, f_password;
  /// What the keyboard writes into, while it is open.
  std::string* f_typed = nullptr;
};

/// The account has several games.
class Q7iDDataSelectDialog final : public Dialog {
 public:
  explicit Q7iDDataSelectDialog(std::vector<Q7iDPlayerInfo> list);

  int32_t GetSelectedSaveDataIndex() const { return f_selectedSaveDataIndex; }

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  const std::vector<Q7iDPlayerInfo> f_q7iDPlayerInfoList;
  int32_t f_selectedSaveDataIndex = 0;
};

/// One of them: the question before it is chosen for good, or the news that it is the only one.
class Q7iDDataConfirmDialog final : public Dialog {
 public:
  Q7iDDataConfirmDialog(Q7iDPlayerInfo info, bool onlyOne);
  void OnMenuSpriteSet() override;

 private:
  const Q7iDPlayerInfo f_q7iDPlayerInfo;
};

}  // namespace Orvane
