#pragma once

#include "ui/Dialog.h"

#include <string>

namespace Orvane {

/// The stadium has still to be opened, or it has just been: the way to it is told.
class StadiumNoticeDialog : public Dialog {
 public:
  void OnMenuSpriteSet() override;

 protected:
  StadiumNoticeDialog(const DialogLook& look, std::string_view textID);
};

class StadiumLockedDialog final : public StadiumNoticeDialog {
 public:
  StadiumLockedDialog();
};

class StadiumUnlockDialog final : public StadiumNoticeDialog {
 public:
  StadiumUnlockDialog();
};

/// The player has reached a higher class.
class TrophyDIalog final : public Dialog {
 public:
  TrophyDIalog(std::string_view text, std::string textureName);
  void OnMenuSpriteSet() override;

 private:
  const std::string f_textureName;
};

}  // namespace Orvane
