#include "devtools/LogViewer.h"

#include "engine/Canvas.h"
#include "engine/Numbers.h"
#include "engine/Overlay.h"
#include "engine/World.h"
#include "framework/Date.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr size_t LOG_MAX = 6;
constexpr float WIDTH = 600, HEIGHT = 260, BORDER = 10;
}  // namespace

DEFINE_CLASS(LogViewer, engine::Component, "LogViewer")

LogViewer* LogViewer::Show(engine::Scene& scene) {
  engine::SceneObject* window = engine::Overlay::Add(scene, "LogViewer", 3);
  window->SetLocalPosition({0, (HEIGHT - engine::Overlay::HEIGHT) / 2, 0});
  engine::Overlay::AddPart<engine::RawImageGraphic>(window, {WIDTH, HEIGHT}, {0.4f, 0, 0, 0.6f});
  auto* text = engine::Overlay::AddPart<engine::TextGraphic>(window, {WIDTH - BORDER * 2, HEIGHT - BORDER * 2}, {1, 1, 1, 1});
  text->fontSize = 16;
  text->alignment = engine::TextAnchor::LowerLeft;
  text->richText = false;

  auto* viewer = window->parent()->AddComponent<LogViewer>();
  viewer->f_text = text;
  auto& report = engine::World::Current().reportError;
  report = [before = report, self = engine::Ref(viewer)](std::string_view message) {
    before(message);
    if (self) self->OnLogMessage(message);
  };
  return viewer;
}

std::string LogViewer::MakeLogDetail(const Log& log) {
  return engine::FormatText("{0} x{1}  {2}", Date::UnixTimeToString(log.unixTime, "HH:mm:ss"), log.count, log.text);
}

void LogViewer::OnLogMessage(std::string_view text) {
  const auto same = std::ranges::find(f_logs, text, &Log::text);
  Log log{std::string(text)};
  if (same != f_logs.end()) {
    log.count = same->count + 1;
    f_logs.erase(same);
  } else if (f_logs.size() == LOG_MAX) {
    f_logs.erase(f_logs.begin());
  }
  log.unixTime = engine::World::Current().clock().unixTime();
  f_logs.push_back(std::move(log));

  std::string all;
  for (const Log& shown : f_logs) all.append(all.empty() ? "" : "\n").append(MakeLogDetail(shown));
  f_text->SetText(all);
  f_text->sceneObject()->parent()->SetActive(true);
}

}  // namespace Orvane
