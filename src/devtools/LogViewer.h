#pragma once

#include "engine/Scene.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class TextGraphic;
}

namespace Orvane {

class DebugButton;
class DebugTextViewer;
class Redmine;

/// Shows what the engine reports, hooks that failed and broken files, at the foot of the screen as it happens. Its buttons
/// open all of it, send it to the issue tracker where there is one, copy it, and put it away.
class LogViewer final : public engine::Component {
 public:
  DECLARE_CLASS()
  static LogViewer* Show(engine::Scene& scene);

  struct Log {
    std::string text;
    int32_t count = 1;
    /// When it was said, on the clock that the game goes by.
    int64_t unixTime = 0;
  };
  /// The last ones, oldest first. What is said again only counts up, and comes to the end.
  const std::vector<Log>& logs() const { return f_logs; }
  /// As it is read whole, copied and sent.
  static std::string MakeLogDetail(const Log& log);
  /// All is forgotten, until something new is reported.
  void Dismiss();

  void HandleFrame() override;

 private:
  void OnLogMessage(std::string_view text);
  /// Each by `format`.
  std::string MakeText(std::string (*format)(const Log&)) const;
  void Send();

  engine::SceneObject* window() const;

  engine::Ref<engine::TextGraphic> f_text;
  engine::Ref<DebugTextViewer> f_detail;
  engine::Ref<DebugButton> f_sendButton;
  engine::Ref<Redmine> f_redmine;
  std::vector<Log> f_logs;
};

}  // namespace Orvane
