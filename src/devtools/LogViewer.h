#pragma once

#include "engine/Scene.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class TextGraphic;
}

namespace Orvane {

/// Shows what the engine reports, hooks that failed and broken files, at the foot of the screen as it happens.
class LogViewer final : public engine::Component {
 public:
  DECLARE_CLASS()
  static LogViewer* Show(engine::Scene& scene);

  struct Log {
    std::string text;
    int32_t count = 1;
    /// Of the clock that the game goes by.
    int64_t unixTime = 0;
  };
  /// The last ones, oldest first. What is said again only counts up, and comes to the end.
  const std::vector<Log>& logs() const { return f_logs; }
  static std::string MakeLogDetail(const Log& log);

 private:
  void OnLogMessage(std::string_view text);

  engine::Ref<engine::TextGraphic> f_text;
  std::vector<Log> f_logs;
};

}  // namespace Orvane
