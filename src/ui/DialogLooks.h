#pragma once

#include "engine/Vector.h"
#include "graphics/PartAddress.h"
#include "graphics/TransformableObject.h"
#include "ui/Dialog.h"

#include <array>

namespace Orvane {

/// How a dialog looks and sounds. Its class adds what it shows and answers.
struct DialogLook {
  struct ButtonSound {
    Dialog::Button button = Dialog::Button::None;
    Define::SE sound = Define::SE::None;
  };

  /// What the task is called, and the object in the scene; without the second it is called as its layout.
  std::string_view name, objectName;
  std::string_view layout;
  /// Without, it is that of the base class.
  Menu::MenuType menuType = Menu::MenuType::Num;
  int32_t loadPriority = 0, drawPriority = 0;
  AttachMode attachMode = AttachMode::Center;
  /// From the middle, in hundredths of the way to the screen's edge.
  engine::Vector2 place{};
  /// The parts that show title and message. `{}` where the class has none.
  PartAddress title{"text_title"}, message{"text_message"};
  Define::SE openSound = Define::SE::None;
  std::array<ButtonSound, 4> buttonSounds{};
  /// For a layout that calls its buttons by other names.
  std::span<const Dialog::ButtonInfo> buttons{};
};

/// The looks of the dialogs that all screens share, side by side. A screen's own dialogs keep theirs beside their class.
namespace DialogLooks {
extern const DialogLook OK, YES_NO, TOP_OK, TOP_YES_NO, SYSTEM_OK, NETWORK_OK, NETWORK_YES_NO;
extern const DialogLook NUMERIC_INPUT, REPEAT_PLAY, COUNTER;
extern const DialogLook OWN_MONEY, COIN_SELECT, DOWNLOAD_CONFIRM, WEB_PAGE;
}  // namespace DialogLooks

}  // namespace Orvane
