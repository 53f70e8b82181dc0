#pragma once

#include "ui/Menu.h"

namespace Orvane {

struct StageInfo;

/// From here the player reaches everything. It owns the bars around the screens and shows one great part of the game at a
/// time, a scene. When a match is to begin, it ends.
class Home final : public Menu {
 public:
  enum class Scene : int32_t {
    None = -1, Story, Team, Diorama, Multi, Gacha, MailBox, Friend, Shop, League, DailyStage, TrainingGround, Rivalcrest, ScoreAttack,
    MiniConvention, Title
  };
  static constexpr int32_t EXIT_CODE_GAME = 1;

  explicit Home(Scene scene = Scene::Diorama) : f_nextScene(scene) {}

  /// The scene that is shown already stays as it is.
  void OpenScene(Scene openScene);
  Scene GetCurrentScene() const { return f_currentScene; }
  /// Null outside the story.
  Menu* map() const { return f_map; }
  /// The footer shows where the player is.
  void SetHomeFooterButton() { SetHomeFooterButton(f_currentScene); }
  static void SetHomeFooterButton(Scene scene);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnBackKey() override;
  void OnDestroy() override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { PHASE_LOAD = 0, PHASE_STORY = 1, PHASE_DIORAMA = 3, PHASE_EXIT = 99 };
  enum : int32_t { CHILD_MENU_HEADER = 0, CHILD_MENU_FOOTER = 1, CHILD_MENU_HOMEFOOTER = 2, CHILD_MENU_STORY = 11 };
  static constexpr int32_t GROUP_GROUND = 0;

  void OpenFirstScene();
  void Diorama();
  static StageInfo* NextStage();
  void OpenMap();
  /// That of `Work().gameInfo`.
  void PlayMatch();
  void End();

  engine::Ref<Menu> f_map;
  Scene f_currentScene = Scene::None, f_nextScene;
};

}  // namespace Orvane
