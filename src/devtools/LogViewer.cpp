/*
 * Shows what the engine reports in a window over the game, with buttons to read the messages in
 * full, copy them, send them as a ticket or dismiss them. Show hooks into the world's error
 * report; from there each message goes to the list of logs on the main thread, and the window's
 * text is made anew from that list.
 */
#include "devtools/LogViewer.h"

#include "devtools/DebugTextViewer.h"
#include "devtools/Redmine.h"
#include "engine/Canvas.h"
#include "engine/Executor.h"
#include "engine/Numbers.h"
#include "engine/Overlay.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "framework/Date.h"
#include "framework/Device.h"
#include "framework/TaskManager.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr size_t LOG_MAX = 6;
constexpr float WIDTH = 600, HEIGHT = 260, BORDER = 10;
constexpr engine::Vector2 BUTTON{120, 48};
constexpr std::string_view SEND = "送信", SENDING_MESSAGE = "送信中・・・", ERROR_MESSAGE = "通信エラー";
constexpr size_t SUBJECT_MAX = 100;

std::string MakeLine(const LogViewer::Log& log) {
  return engine::FormatText("{0} x{1}  {2}", Date::UnixTimeToString(log.unixTime, "HH:mm:ss"), log.count, log.text);
}
}  // namespace

DEFINE_CLASS(LogViewer, engine::Component, "LogViewer")

LogViewer* LogViewer::Show(engine::Scene& scene) {
  engine::SceneObject* window = engine::Overlay::Add(scene, "LogViewer", 3);
  window->SetLocalPosition({0, (HEIGHT - engine::Overlay::HEIGHT) / 2, 0});
  engine::Overlay::AddPart<engine::RawImageGraphic>(window, {WIDTH, HEIGHT}, {0.4f, 0, 0, 0.6f})->raycastTarget = false;
  auto* text = engine::Overlay::AddPart<engine::TextGraphic>(window, {WIDTH - BORDER * 2, HEIGHT - BORDER * 2}, {1, 1, 1, 1});
  text->fontSize = 16;
  text->alignment = engine::TextAnchor::LowerLeft;
  text->richText = false;
  text->raycastTarget = false;

  // Sits on the window's parent, so that switching the window off does not switch off the viewer
  // as well.
  auto* viewer = window->parent()->AddComponent<LogViewer>();
  viewer->f_text = text;
  viewer->f_detail = DebugTextViewer::Add(scene);
  const auto addButton = [&](int32_t place, std::string_view label, std::function<void()> onClick) {
    // Places count from the right: 0 is centred at x = 240, 1 at 110, 2 at -20 and 3 at -150. At y
    // = 154 a button 48 high stands on the window's upper edge, which is at 130.
    const engine::Vector3 position{(WIDTH - BUTTON.x) / 2 - static_cast<float>(place) * (BUTTON.x + BORDER),
                                   (HEIGHT + BUTTON.y) / 2, 0};
    return DebugButton::Add(window, position, BUTTON, label, std::move(onClick));
  };
  addButton(2, "…", [viewer] {
    viewer->f_detail->SetText(viewer->MakeText(MakeLogDetail));
    viewer->f_detail->Show();
  });
  // Without the setup there is no button to call Send, so f_redmine stays null and HandleFrame
  // leaves the missing button alone.
  if (Redmine::IsSetUp()) viewer->f_sendButton = addButton(3, SEND, [viewer] { viewer->Send(); });
  addButton(1, "コピー", [viewer] { Device::CopyClipboard(viewer->MakeText(MakeLogDetail)); });
  addButton(0, "×", [viewer] { viewer->Dismiss(); });
  auto& report = engine::World::Current().reportError;
  // The former report is kept and called first. This hook can outlast the viewer, so self is
  // tested when the message arrives. The text is copied, because a posted call may run after the
  // view has ended.
  report = [before = report, self = engine::Ref(viewer)](std::string_view message) {
    before(message);
    const auto show = [self, text = std::string(message)] {
      if (self) self->OnLogMessage(text);
    };
    // Workers report as well, and touch nothing of the scene.
    if (engine::OnMainThread()) show();
    else engine::World::Current().executor().Post(show);
  };
  return viewer;
}

std::string LogViewer::MakeLogDetail(const Log& log) {
  constexpr std::string_view LINE = "================================";
  return engine::FormatText("{0}\nTYPE: Log\nTIME: {1}\nCOUNT:{2}\n{0}\n{3}\n", LINE,
                            Date::UnixTimeToString(log.unixTime, "yyyy/MM/dd HH:mm:ss"), log.count, log.text);
}

// Keeps the logs in the order of their last report: after A, B and A again the list is B, A, with
// A's count raised by one. A seventh different text pushes out the first entry, and its count is
// lost.
void LogViewer::OnLogMessage(std::string_view text) {
  const auto same = std::ranges::find(f_logs, text, &Log::text);
  Log log{std::string(text)};
  if (same != f_logs.end()) {
    // Must be read before the erase, which makes the iterator invalid.
    log.count = same->count + 1;
    f_logs.erase(same);
  } else if (f_logs.size() == LOG_MAX) {
    f_logs.erase(f_logs.begin());
  }
  log.unixTime = engine::World::Current().clock().unixTime();
  f_logs.push_back(std::move(log));

  f_text->SetText(MakeText(MakeLine));
  window()->SetActive(true);
}

std::string LogViewer::MakeText(std::string (*format)(const Log&)) const {
  std::string all;
  for (const Log& log : f_logs) all.append(all.empty() ? "" : "\n").append(format(log));
  return all;
}

// The task is made at the first sending and used again after that. The latest message, cut to
// SUBJECT_MAX units, becomes the subject, while the body holds the whole list.
void LogViewer::Send() {
  if (f_redmine == nullptr) f_redmine = TaskManager::GetInstance()->Add(MakeTask<Redmine>());
  f_redmine->CreateTicket(std::string(engine::CutUnits(f_logs.back().text, 0, SUBJECT_MAX)), MakeText(MakeLogDetail));
}

void LogViewer::HandleFrame() {
  if (f_redmine != nullptr)
    f_sendButton->SetText(f_redmine->IsConnecting() ? SENDING_MESSAGE : f_redmine->IsError() ? ERROR_MESSAGE : SEND);
}

// The counts go too, so a message that comes again starts afresh and brings the window back.
void LogViewer::Dismiss() {
  f_logs.clear();
  window()->SetActive(false);
}

// Relies on the text being a direct child of the window.
engine::SceneObject* LogViewer::window() const { return f_text->sceneObject()->parent(); }

}  // namespace Orvane
