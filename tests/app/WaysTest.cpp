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
#include "masterdata/Stages.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/TeamEntity.h"
#include "rules/GameInfo.h"
#include "scenes/Newcomer.h"
#include "scenes/TrialPlayer.h"
#include "screens/diorama/Diorama.h"
#include "screens/home/Header.h"
#include "screens/shop/Shop.h"
#include "screens/team/TeamEdit.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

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
    // Leagues and stadiums ask for it once.
    Work().localSaveData->config.playStyleConfirmed = true;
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
    for (int tries = 0; tries < 60 && point.x < 0; ++tries) {
      Wait(10);
      if (Work().overMenuSprite->IsShown()) continue;
      for (const auto& [name, at] : Look())
        if (name.find(part) != name.npos) point = at;
    }
    ASSERT_GE(point.x, 0) << Describe();
    Tap(static_cast<int>(point.x), static_cast<int>(point.y));
    Wait(60);
  }
  void Back() {
    world->touches().PostBackKey();
    Wait(90);
  }
  /// Twice, since everything is cached the second time. `steps` screens lie above the present one then.
  template <class F>
  void GoAndComeBack(F go, int steps = 1) {
    const std::string before = Describe();
    for (const std::string_view visit : {"first visit", "second visit"}) {
      SCOPED_TRACE(visit);
      go();
      for (int i = 0; i < steps; ++i) {
        EXPECT_TRUE(StepUntil([] { return !Work().overMenuSprite->IsShown() && Work().footer->IsOpened(Footer::Button::Back); }, 600)) << Describe();
        Back();
      }
      EXPECT_EQ(Describe(), before);
    }
  }
  void GoTo(Home::Scene scene) {
    Screens().home->OpenScene(scene);
    ASSERT_TRUE(StepUntil([scene] {
      const Home& home = *Screens().home;
      return home.GetCurrentScene() == scene && !home.IsSceneChanging() && !Work().tips && !Work().overMenuSprite->IsShown() && Work().homeFooter->IsOpened() &&
             Work().wipe->GetPlayMode() == Wipe::PlayMode::None && Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None;
    }));
    Wait(60);
  }
};

}  // namespace

TEST_F(WaysTest, AShopOpensOverAMatchThatCannotBePaid) {
  const auto buyStamina = [this] {
    Work().serverSaveData->home->SetStamina(0);
    Work().gameInfo->stageInfo()->cost = 1;
    Touch("button_box_center_play");
    Touch("button_yes");
    EXPECT_NE(Screens().interruptShop, nullptr);
  };
  GoTo(Home::Scene::Multi);
  Tap(320, 650);
  Wait(90);
  GoAndComeBack(buyStamina);
}

TEST_F(WaysTest, AShopOpensOverEveryScene) {
  const auto visitShop = [this] {
    Touch("sub_home_footer/transform/button_4");
    Touch("button_shop_velquinmart");
    EXPECT_NE(Screens().homeShop, nullptr);
  };
  for (const Home::Scene scene : {Home::Scene::Story, Home::Scene::League, Home::Scene::Rivalcrest, Home::Scene::Team}) {
    SCOPED_TRACE(+scene);
    GoTo(scene);
    // The menu with the shops is open still.
    visitShop();
    Back();
    GoAndComeBack([this] { Touch("button_shop_velquinmart"); });
  }
}

TEST_F(WaysTest, TrainingOpensOverWhateverShowsACharacter) {
  const int32_t member = Work().serverSaveData->teamDictionary[0]->memberIDs[0];
  const auto train = [member] { Screens().home->CallGrowth(Home::Function::Strengthen, member); };
  GoTo(Home::Scene::Team);
  GoAndComeBack(train);
  for (const auto transition : {TeamEdit::Transition::Formation, TeamEdit::Transition::Equipment, TeamEdit::Transition::Profile}) {
    SCOPED_TRACE(+transition);
    Screens().teamEdit->GoTo(transition);
    Wait(120);
    GoAndComeBack(train);
    // From there to the shop, and back over both.
    GoAndComeBack([&] {
      train();
      Wait(90);
      Touch("buttons_footer_character_2");
      EXPECT_NE(Screens().interruptShop, nullptr);
    }, 2);
    Back();
  }
}

TEST_F(WaysTest, WhatWasToFollowAScreenIsForgottenWithIt) {
  Home& home = *Screens().home;
  home.SetFromOtherMenu(true);
  home.CallFunction(Home::Function::Mail);
  Wait(120);
  home.CloseAndCallFunction(Home::Function::ChanceGame);
  ASSERT_TRUE(StepUntil([&home] { return home.GetBootingFunction() == Home::Function::ChanceGame && Work().footer->IsOpened(Footer::Button::Back); }));
  Wait(60);
  Back();
  EXPECT_TRUE(StepUntil([&home] { return home.CanBackKeyReaction(); })) << "no menu opens by itself";

  // Whoever wants to arrange home is led there first.
  GoTo(Home::Scene::Team);
  home.CloseAndCallFunction(Home::Function::DioramaArrange);
  EXPECT_TRUE(StepUntil([] { return Screens().diorama != nullptr && Screens().diorama->GetMode() == Diorama::Mode::DioramaMenu; }));
}
