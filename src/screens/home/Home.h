#pragma once

#include "ui/Menu.h"

#include <array>

namespace Orvane {

class Dialog;
class MapTelop;
class SubScreen;
class YesNoDialog;

namespace HomeScreens {
struct SceneDoor;
}

/// From here the player reaches everything. It owns the bars around the screens, shows one great part of the game at a
/// time, a scene, and opens functions in front of it, one at a time as well. Which screens these are stands in
/// `HomeScreens.cpp`. When a match is to begin, it ends.
class Home final : public Menu {
 public:
  enum class Scene : int32_t {
    None = -1, Story, Team, Diorama, Multi, Gacha, MailBox, Friend, Shop, League, DailyStage, TrainingGround, Rivalcrest,
    ScoreAttack, MiniConvention, Title
  };
  enum class Function : int32_t {
    None, Mission, Mail, Information, OtherMenu, Shop, RealMoneyShop, Beginner, FriendBattle, Profile, Strengthen, Skill,
    SpecialMove, LimitBreak, Rankup, DioramaArrange, ChanceGame, Record, PlayGuide, Help, LoginBonus, Belongings, Config,
    StampEdit, CharacterBook, EventCardMission, Comic, HomeCharacter, FriendInvitation, Quit, Kizuna, CharacterProfile
  };
  using FunctionExitCallback = engine::Delegate<void()>;

  enum : int32_t {
    EXIT_CODE_GAME = 1, EXIT_CODE_GAME_VS_FRIEND = 2, EXIT_CODE_MULTI = 3, EXIT_CODE_TITLE = 4, EXIT_CODE_DAILY = 5,
    EXIT_CODE_LEAGUE = 6, EXIT_CODE_TRAINING_GROUND = 7, EXIT_CODE_RIVAL_CREST = 8, EXIT_CODE_SCORE_ATTACK = 9,
    EXIT_CODE_MINI_CONVENTION = 10, EXIT_CODE_DOWNLOAD = 30
  };
  /// Beside those of the scenes.
  enum : int32_t {
    CHILD_MENU_HEADER = 0, CHILD_MENU_FOOTER = 1, CHILD_MENU_HOMEFOOTER = 2, CHILD_MENU_INTERRUPT_SHOP = 18,
    CHILD_MENU_HOME_SHOP = 19, CHILD_MENU_SUB = 100, CHILD_MENU_DIALOG = 101, CHILD_MENU_MISSION = 102,
    CHILD_MENU_OTHERMENU = 200, CHILD_MENU_TITLE_CONFIRM = 201, CHILD_MENU_INFORMATION = 202
  };
  static constexpr int32_t GROUP_HOME_MENU = 0;
  enum : int32_t { SPRITE_MENU_L_SIDE, SPRITE_MENU_R_SIDE, SPRITE_NUM };

  struct Place {
    Scene scene = Scene::None;
    int32_t option = -1;
  };

  explicit Home(Scene scene = Scene::Diorama, int32_t option = -1) : f_next{scene, option} {}
  /// Where a new player goes on.
  static Place GetPlaceOfBeginner();

  // Scenes. An option is a number that the scene understands, such as the ID of a place or a lottery; -1 is none.
  /// Whoever asks may have covered the screen: a request that is refused uncovers it. `forced` shows the present scene
  /// anew, `notPreventBySub` closes a function that is in the way.
  void OpenScene(Scene openScene, int32_t option = -1, bool forced = false, bool notPreventBySub = false);
  void OpenGacha(int32_t gachaID, bool forced) { OpenScene(Scene::Gacha, gachaID, forced); }
  void OpenPrevScene();
  void ChangePrevOption(int32_t option) { f_prev.option = f_current.option = option; }
  /// To the last place of the beginning that the player has reached.
  void JumpToLastTutorial();
  Scene GetCurrentScene() const { return f_current.scene; }
  int32_t GetCurrentOption() const { return f_current.option; }
  bool IsSceneChanging() const { return GetPhase() == PHASE_PHASE_CHANGE; }
  /// A scene has been shown before: the next one comes in with home's own wipe.
  bool IsWipeEnabled() const { return f_wipeEnable; }
  /// Behind a curtain: the exit code says which part of the game comes next.
  void End(int32_t exitCode);
  /// Whether there is a screen for it.
  static bool HasScreen(Scene scene);
  /// The footer shows where the player is.
  void SetHomeFooterButton() { SetHomeFooterButton(f_current.scene); }
  static void SetHomeFooterButton(Scene scene);

  // Functions
  /// Opens at once, or when the side menus have closed. The callback comes with the end of the next menu below home.
  void CallFunction(Function function, int32_t parameter = -1, bool immediately = false,
                    FunctionExitCallback functionExitCallback = {}, std::string_view parameterString = {});
  /// After the function that runs.
  void CloseAndCallFunction(Function function, int32_t parameter = -1, FunctionExitCallback functionExitCallback = {});
  /// A page on which a character grows, from the team or from another one of these. The team shows what has become of him.
  void CallGrowth(Function function, int32_t characterID);
  /// Over whatever screen is shown. An event's ID stands for its shop.
  void CallInterruptShop(int32_t shopID, int32_t pageNo, FunctionExitCallback functionExitCallback = {},
                         bool fromShopCalled = false);
  void CallHomeShop(int32_t shopID, int32_t pageNo = -1);
  static bool IsEventID(int32_t ID);
  static int32_t ConvertEventIDToShopID(int32_t eventID);
  /// Whether there is a screen for it.
  static bool HasScreen(Function function);
  /// Nothing is in the way of a function.
  bool CanMenuCall() const;
  bool IsSubMenuRunning() const { return f_subMenu != nullptr; }
  Function GetBootingFunction() const { return f_bootingFunction; }
  int32_t GetFunctionParameter() const { return f_functionParameter; }
  const std::string& GetParameterString() const { return f_parameterString; }
  /// It was chosen in the menu of all functions, which opens again after it.
  void SetFromOtherMenu(bool fromOtherMenu) { f_fromOtherMenu = fromOtherMenu; }
  bool IsFromOtherMenu() const { return f_fromOtherMenu; }

  // The menus at both sides of home's own scene
  void OpenMenu();
  void CloseMenu();
  void UpdateNotifyMark();
  /// The scene behind a function rests.
  void EnableMainMenu();
  void DisableMainMenu();
  /// With those of the bars and of the scene.
  void EnableAllButton();
  void DisableAllButton();
  bool CanBackKeyReaction() const;

  using Menu::EnableButton;
  void EnableButton(int32_t groupNo = -1) override;
  void Lock(Task* owner = nullptr) override;
  void Unlock(Task* owner = nullptr) override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnBackKey() override;
  void OnDestroy() override;
  void OnOpened(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnClosedOfChildMenu(int32_t groupNo, int32_t childMenuNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  /// Whoever has too few points is led to the shop.
  void OnSignal(int32_t signalCode) override;

 private:
  enum : int32_t { PHASE_LOAD = 0, PHASE_TELOP = 50, PHASE_PHASE_CHANGE = 90, PHASE_TIPS_OPEN = 91, PHASE_EXIT = 99 };
  struct Request : Place {
    bool forced = false, notPreventBySub = false;
  };

  static void CheckPlumwoodCollabo();
  void OpenFirstScene();
  void RefuseScene();
  void OpenSceneSub();
  void ApplyOption(const Place& place);
  void ActScene(const Place& place);
  void ChangeScene();
  void EnterScene();
  void OpenTips();
  void PlayTelop();
  void ShowScene(const HomeScreens::SceneDoor& door);
  bool IsSceneOpened() const;
  void Uncover();
  void LeadBeginner();
  bool CanLead() const;
  void OnSceneExited(Scene scene, int32_t exitCode);
  void UpdateExit();

  void CreateSubMenu();
  void ForgetFunctions();
  void OpenQuitDialog();
  void OnExitSubMenu();
  void OnExitOtherMenu(int32_t exitCode);
  void RestoreMenu();
  void OnExitShop();
  bool IsOwnScene() const;
  bool IsSceneFree() const;
  void LoadSideMenus();
  /// Friends who want to play are waiting.
  void UpdateBattleNotifyMark();

  std::array<engine::Ref<MenuSprite>, SPRITE_NUM> f_menuSprites;
  /// The menu of the scene.
  engine::Ref<SubScreen> f_mainMenu;
  // What runs in front of it: a screen or a dialog.
  engine::Ref<SubScreen> f_subMenu;
  engine::Ref<Dialog> f_subDialog;
  engine::Ref<Menu> f_otherMenu;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  engine::Ref<MapTelop> f_telopEffect;

  Place f_current, f_next, f_prev{Scene::Diorama};
  Request f_request;
  bool f_wipeEnable = false;
  /// The screen of the scene has not been seen yet.
  bool f_covered = false;
  /// The player is new here.
  bool f_beginnerLed = false;

  /// Waits for the way to be free, opens after the one that runs, was opened last.
  Function f_function = Function::None, f_afterCloseFunction = Function::None, f_bootingFunction = Function::None;
  int32_t f_functionParameter = -1;
  std::string f_parameterString;
  FunctionExitCallback f_functionExitCallback, f_afterCloseExitCallback, f_interruptShopExitCallback;
  bool f_fromOtherMenu = false;
  /// As the side menu counts them.
  int32_t f_numBattleMessages = 0;
};

}  // namespace Orvane
