#pragma once

#include "screens/home/Home.h"
#include "ui/Dialog.h"

namespace Orvane {

/// All functions of home on one panel. It opens none itself: its exit code is the number of the button, and 0 for the way
/// back.
class OtherMenu final : public Dialog {
 public:
  enum class OpenMode : int32_t { Normal, Fade };
  enum class OtherButton : int32_t {
    Close, Information, Mission, MailBox, Profile, Record, Belongings, Config, LoginBonus, ChanceGame, PlayGuide, Help, Title,
    StampEdit, LicenseCard, Present, CharacterBook, Comic, HomeCharacter, Diorama, Num
  };

  /// `None` for the way back.
  static Home::Function FunctionOf(int32_t exitCode);

  explicit OtherMenu(OpenMode openMode);

  void OnAwake() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnBackKey() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void UpdateNotifyMark();
  void SetNotifyMark(OtherButton otherButton, int32_t num);
  using Dialog::SetGuideMessage;
  void SetGuideMessage(OtherButton otherButton, std::string_view message);

  const OpenMode f_openMode;
  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane
