#pragma once

#include <vector>

namespace Orvane {

class Display;
class GameObjectManager;
class Graphic;
class Input;
class Notification;
class Resource;
class ResourceLoader;
class Sound;
class SystemConfig;
class TaskManager;
class WebView;
class XorShift;

/// The singletons that every task and every component of the game calls by name.
struct Services {
  static Input* input();
  static Display* display();
  static Resource* resource();
  static ResourceLoader* resourceLoader();
  static Sound* sound();
  static Graphic* graphic();
  static TaskManager* taskManager();
  static GameObjectManager* gameObjectManager();
  static Notification* notification();
  static WebView* webView();
  /// Null before the system has started.
  static SystemConfig* systemConfig();
  static void SetSystemConfig(SystemConfig* config);
  /// The general generator, which no match replays.
  static XorShift& random();
  static std::vector<XorShift>& randoms();
};

}  // namespace Orvane
