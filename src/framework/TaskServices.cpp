/*
 * Hands a task the shared services, each through a short accessor. An accessor asks the service's
 * own `GetInstance` on every call and keeps no pointer between calls.
 */
#include "assets/ResourceLoader.h"
#include "assets/Sound.h"
#include "framework/Input.h"
#include "framework/Task.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"

namespace Orvane {

Input* Task::input() { return Input::GetInstance(); }
Display* Task::display() { return Display::GetInstance(); }
Resource* Task::resource() { return Resource::GetInstance(); }
ResourceLoader* Task::resourceLoader() { return ResourceLoader::GetInstance(); }
Sound* Task::sound() { return Sound::GetInstance(); }
Graphic* Task::graphic() { return Graphic::GetInstance(); }

}  // namespace Orvane
