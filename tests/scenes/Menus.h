#pragma once

#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/SubScreen.h"

namespace Orvane {
class Camera;
}

/// A screen of one layout, which the bar's button and the back key leave.
class TrialScreen : public Orvane::SubScreen {
 public:
  TrialScreen(std::string_view layout, int depth) : f_depth(depth), f_layout(layout) {}

  std::string text(std::string_view part) const { return f_sprite->GetText(part); }

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Orvane::Footer::Button button, int32_t buttonIndex) override;

 protected:
  /// How many screens lie below.
  const int f_depth;
  Orvane::MenuSprite* f_sprite = nullptr;

 private:
  const std::string f_layout;
};

/// A screen whose buttons open one kind of dialog each, and itself once more.
class HallScreen final : public TrialScreen {
 public:
  explicit HallScreen(int depth = 0) : TrialScreen("MenuPrefabs/Trials/hall", depth) {}

  /// What the player has answered to the last dialog.
  const std::string& answer() const { return f_answer; }
  Orvane::Menu* child() const { return f_child; }

  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  void Ask(Orvane::Menu* menu) { f_child = CreateChildMenu(menu, 0); }

  engine::Ref<Orvane::Menu> f_child;
  std::string f_answer;
};

/// What a game's main task does for its screens: cameras, covers, bases and the bar.
class TrialMain : public Orvane::Task {
 public:
  void OnAwake() override;

  HallScreen* hall = nullptr;

 protected:
  /// The first screen.
  virtual void Begin();
  /// Behind the screens, for boards.
  static void AddWorldCamera();
  /// What lies behind an open dialog becomes blurred.
  void AddBlur();
  /// Those of home, with the matches chosen.
  void AddBars();

 private:
  Orvane::Camera* AddCamera(int32_t depth, std::initializer_list<int32_t> renderLayers, engine::SceneObject* object = nullptr);
};

/// A scene that starts the system and then its main task, and both anew when that task has ended.
void StartTrial(engine::Scene& scene, engine::Own<Orvane::Task> (*makeMain)());
