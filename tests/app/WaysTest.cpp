// The ways from screen to screen, each twice, by finger and back key: whatever opens over something has the screen and a bar
// for itself, and what lies below comes back as it was.
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Events.h"
#include "engine/RectTransform.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "player/HomeEntities.h"
#include "scenes/Newcomer.h"
#include "scenes/TrialPlayer.h"
#include "screens/home/Header.h"
#include "screens/shop/Shop.h"
#include "ui/ScreenStack.h"

#include <gtest/gtest.h>

#include <map>

using namespace Orvane;

namespace {

class WaysTest : public testing::Test, protected Newcomer {
 protected:
  /// By the names of a button and what it lies in: where a finger hits it, in pixels.
  using Reach = std::map<std::string, engine::Vector2>;

  WaysTest() {
    Launch();
    ReachTitle();
    Begin();
    TypeName("Nell");
    LeaveCard();
    EXPECT_TRUE(ReachHome());
  }

  static std::string NameOf(const engine::SceneObject* object) {
    std::string name;
    for (int i = 0; object != nullptr && i < 4; object = object->parent(), ++i) name = object->name() + (name.empty() ? "" : "/" + name);
    return name;
  }
  void Visit(engine::SceneObject* object, Reach& reach) {
    if (!object->activeSelf()) return;
    constexpr uint32_t PRESS = engine::PointerHandler::Press | engine::PointerHandler::Click;
    const engine::Canvas* canvas = object->rectTransform() == nullptr || engine::FindPointerTarget(object, PRESS) != object ? nullptr : object->GetComponentInParent<engine::Canvas>();
    if (const engine::Camera* camera = engine::EventCamera(canvas)) {
      const auto corners = object->rectTransform()->worldCorners();
      const engine::Vector3 point = camera->WorldToScreenPoint((corners[0] + corners[2]) * 0.5f);
      std::vector<engine::RaycastHit2> hits;
      world->scene().FindComponent<engine::EventSystem>()->RaycastAll({point.x, point.y}, hits);
      if (!hits.empty() && hits.front().object && engine::FindPointerTarget(hits.front().object, PRESS) == object) reach.emplace(NameOf(object), engine::Vector2(point.x, point.y));
    }
    for (engine::SceneObject* child : object->children()) Visit(child, reach);
  }
  /// What a finger can press now.
  Reach Look() {
    Reach reach;
    for (engine::SceneObject* root : world->scene().roots()) Visit(root, reach);
    return reach;
  }
  /// What the player can do now, and what the title says.
  std::string Describe() {
    std::string all = Work().header->IsSubOpened() ? Work().header->GetTitle() + "\n" : "\n";
    for (const auto& [name, point] : Look()) all += name + "\n";
    return all;
  }
  /// A touch on the first button whose names hold that part.
  void Touch(std::string_view part) {
    SCOPED_TRACE(part);
    engine::Vector2 point{-1, -1};
    ASSERT_TRUE(StepUntil([&, tick = 0]() mutable {
      if (++tick % 10 != 0 || Work().overMenuSprite->IsShown()) return false;
      for (const auto& [name, at] : Look())
        if (name.find(part) != name.npos) return point = at, true;
      return false;
    }, 600)) << Describe();
    Tap(static_cast<int>(point.x), static_cast<int>(point.y));
    Wait(60);
  }
  void Back() {
    world->touches().PostBackKey();
    Wait(90);
  }
};

}  // namespace
