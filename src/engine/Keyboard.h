#pragma once

#include <string>
#include <string_view>

namespace engine {

/// The device's on-screen keyboard. On a desktop the real keys type into it; tests type by hand.
class Keyboard {
 public:
  enum class Status { Closed, Visible, Done, Cancelled };

  struct Settings {
    std::string text;
    bool numberPad = false;
    bool multiLine = false;
    bool secure = false;
  };

  /// Of the running world.
  static Keyboard& Current();

  void Open(Settings settings);
  void Close() { f_status = Status::Closed; }
  Status status() const { return f_status; }
  bool visible() const { return f_status == Status::Visible; }
  const Settings& settings() const { return f_settings; }

  const std::string& text() const { return f_text; }
  void SetText(std::string_view text) { f_text = text; }

  // What the player does.
  void Type(std::string_view text);
  void DeleteLast();
  void Finish() { End(Status::Done); }
  void Cancel() { End(Status::Cancelled); }

 private:
  void End(Status status) {
    if (f_status == Status::Visible) f_status = status;
  }

  Settings f_settings;
  std::string f_text;
  Status f_status = Status::Closed;
};

}  // namespace engine
