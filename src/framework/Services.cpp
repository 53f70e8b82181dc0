/*
 * Gives tasks and components one place to reach the singletons, so that callers need just the
 * forward declarations in the header. Most accessors pass on to the class's own GetInstance, which
 * for Notification and Random creates the object on first use.
 */
#include "framework/Services.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/Sound.h"
#include "framework/GameObjectManager.h"
#include "framework/Input.h"
#include "framework/Notification.h"
#include "framework/Random.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "ui/WebView.h"

namespace Orvane {

Input* Services::input() { return Input::GetInstance(); }
Display* Services::display() { return Display::GetInstance(); }
Resource* Services::resource() { return Resource::GetInstance(); }
ResourceLoader* Services::resourceLoader() { return ResourceLoader::GetInstance(); }
Sound* Services::sound() { return Sound::GetInstance(); }
Graphic* Services::graphic() { return Graphic::GetInstance(); }
TaskManager* Services::taskManager() { return TaskManager::GetInstance(); }
GameObjectManager* Services::gameObjectManager() { return GameObjectManager::GetInstance(); }
Notification* Services::notification() { return Notification::GetInstance(); }
WebView* Services::webView() { return WebView::GetInstance(); }

// The configuration belongs to the current world, so it is null there until SetSystemConfig has
// stored one. Unlike GetInstance, this creates no component.
SystemConfig* Services::systemConfig() { return engine::World::Current().State<engine::Ref<SystemConfig>>(); }
void Services::SetSystemConfig(SystemConfig* config) { engine::World::Current().State<engine::Ref<SystemConfig>>() = config; }

std::vector<XorShift>& Services::randoms() { return Random::GetInstance().generators; }
// This is the generator that Random::SetSeed seeds and Random::NextInt draws from, so a draw here
// moves their sequence on too.
XorShift& Services::random() { return randoms()[0]; }

}  // namespace Orvane
