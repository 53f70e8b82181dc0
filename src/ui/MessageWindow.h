#pragma once

#include "framework/DefineTypes.h"
#include "ui/Menu.h"

namespace Orvane {

/// A window that types its message out. In every tick a balloon takes a step (`UpdateOutputMessage`) and shows what
/// `GetOutputMessage` answers.
class MessageWindow : public Menu {
 public:
  static constexpr std::string_view LINE_FEED_CODE_DEFAULT = "\n", LINE_FEED_CODE_1 = "<br>", LINE_FEED_CODE_2 = "▽";
  static constexpr std::string_view CODE_USER_NAME = "{userName}";
  /// Letters a tick, by `Define::MessageSpeed`; 0 shows the whole message at once.
  static constexpr std::array<float, 3> MessageNumsPerFrame{1, 5, 0};

  // The player's own, unless somebody says otherwise.
  void SetUserName(std::string_view userName) { f_userName = userName; }
  void SetMessageSpeed(Define::MessageSpeed speed) { f_messageNum = MessageNumsPerFrame.at(+speed); }

  /// The next message is typed from its beginning; without this, from where the last one stood.
  virtual void InitVariable();
  void SetMessage(std::string_view message);
  std::string ReplaceMessage(std::string_view message) const;
  /// Only what is read, without "<b>" and its like.
  static std::string GetMessageOfTagOmit(std::string_view message);
  void UpdateOutputMessage();
  /// The whole message, its rest unseen: no word changes its line while it is typed.
  std::string GetOutputMessage() const;
  bool OutPuttedMessage() const { return f_outputMessage == f_message; }

  void OnAwake() override;

 protected:
  std::string f_message;
  /// How far it is typed, in 16-bit units.
  float f_count = 0;
  bool f_canEnabledSkip = false;

 private:
  void TypeOn();

  std::string f_userName;
  float f_messageNum = MessageNumsPerFrame[0];
  /// The typed part. Its tags are whole.
  std::string f_outputMessage;
};

}  // namespace Orvane
