#pragma once

#include "backend/requests/LoginRequests.h"
#include "screens/diorama/DioramaCamera.h"
#include "screens/diorama/DioramaScenery.h"
#include "screens/growth/CharacterStrengtheningTypes.h"
#include "screens/home/Home.h"
#include "ui/SubScreen.h"
#include "ui/Swipe.h"

#include <array>
#include <memory>

namespace engine {
class Component;
}

namespace Orvane {

class CharacterFigure;
class DioramaCapture;
class FigureView;
class GiftBar;
class PlayerTeamCard;
class Sprite;
class TeamEntity;

/// Home's own scene: the team that the player has chosen for it stands as figures on a stand, before a background. A touched
/// figure comes near. The player arranges all of it, for each team in its own way, and takes photos. Whoever comes home is
/// logged in here, and gets what the day brings, before anything can be touched.
class Diorama final : public SubScreen {
 public:
  enum class Mode : int32_t { None, DioramaView, DioramaMenu, DioramaSelect, HomeBgSelect, FigureSwap, FigureView };
  static constexpr int32_t FIGURE_MAX = 5;
  /// The player comes to arrange it.
  static constexpr int32_t OPTION_ARRANGE = 1;

  /// `homeWipeEnable`: home has shown another scene before.
  explicit Diorama(bool homeWipeEnable);
  ~Diorama() override;

  Mode GetMode() const { return f_mode; }
  /// The player stands at home, and nothing is on its way any more.
  bool IsDioramaView() const { return f_mode == Mode::DioramaView && Menu::IsOpened(GROUP_DIORAMA_VIEW); }
  /// Home's menus come and go with what belongs to the view.
  void ShowMenu();
  void HideMenu();
  /// A clip has the pitch of the scene for itself.
  void HideAllModels() { SetSceneryShown(false); }
  void ShowAllModels() { SetSceneryShown(true); }
  /// All take their places anew: the team has changed.
  void ChangeFigure();
  /// One for each member of the team; null on a free place.
  const std::array<engine::Ref<CharacterFigure>, FIGURE_MAX>& GetFigures() const { return f_figures; }
  /// While a finger holds something that lies over them, it means no figure.
  void EnableTouchCharacter() { f_enableTouchCharacter = true; }
  void DisableTouchCharacter() { f_enableTouchCharacter = false; }
  /// Nobody on the pitch nor on the bench.
  static bool IsTeamEmpty(const TeamEntity* team);
  /// The faces that cards and lists show of the team.
  void LoadRsTextureOfTeamMember();
  void UnloadRsTextureOfTeamMember();
  /// Pages about a character in front of home, one of the figures or somebody else.
  void CallStrengthen(int32_t characterID, CharacterStrengtheningMode mode);
  void CallRankup(int32_t characterID);
  /// One of the figures is looked at there.
  bool IsFigureLeft() const { return f_leftFigureNo != -1; }
  /// Who greets the player today, and how.
  void UpdateHomeCharacterInfo();
  /// A free game, and then what else the day brings.
  void OnChanceGame();
  /// The player changes how home looks.
  void OpenArrange();

  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;
  using SubScreen::IsOpened;
  bool IsOpened() const override;
  /// Until the player has got what the day brings.
  bool IsBusy() const override { return f_mode == Mode::None; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnBackKey() override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnTipsExited() override;

 private:
  enum : int32_t {
    GROUP_DIORAMA_VIEW, GROUP_DIORAMA_MENU, GROUP_FIGURE_SWAP = 3, GROUP_DIORAMA_SELECT = 5, GROUP_HOME_BG_SELECT
  };
  enum : int32_t {
    CHILD_MENU_TIPS = 110, CHILD_MENU_LOGIN_BONUS = 210, CHILD_MENU_CHANCE_GAME = 310, CHILD_MENU_EVENT_INFORMATION = 410,
    CHILD_MENU_INFORMATION = 510, CHILD_MENU_DIORAMA_CAPTURE = 710, CHILD_MENU_RANK_REWARD = 910
  };
  using Vector3 = engine::Vector3;

  // The way in
  void CloseTips();
  void WaitForStage();
  void FadeIn();
  void WaitForFadeIn();
  void ConnectQ7iDStatusUpdate();
  void ConnectLogin();
  void OnConnectedOfLogin(bool success);
  void TellOfRanks();
  void StampLoginBonus();
  void TellOfEvents();
  void OnEventsTold();

  // Modes
  static int32_t GroupOf(Mode mode);
  void ChangeMode(Mode mode);
  void EnterView();
  void LeadOn();
  void OpenBars();
  void OpenTeamCard();
  void CloseTeamCard();
  void UpdateSwayButton() const;
  void ReturnToView();
  void UpdateView();
  void UpdateZoomButton();
  void ShowPhotoButton(bool shown);

  // Figures
  /// Where one stands, and what of it is touched.
  struct Place {
    engine::Ref<engine::SceneObject> pivot;
    engine::Ref<engine::Component> collider;
  };
  void CreatePlaces();
  void ChangeTeam(int32_t teamNo);
  void ChangeFigure(int32_t figureNo);
  /// Those who have risen in rank meanwhile look different.
  void ChangeFigureWithRarityChange();
  void OnFigureSet(CharacterFigure* characterFigure);
  bool IsFigureSetAll() const;
  void SetSceneryShown(bool shown);
  void SetFigureShown(int32_t figureNo, bool shown);
  void SetFigureOnLayout(int32_t figureNo);
  void SetFigurePosition(int32_t figureNo, const Vector3& position);
  bool HasMember(int32_t figureNo) const;
  static void ChangeTitleMainCharacter(const TeamEntity& team);
  /// Under the finger, or -1.
  int32_t FindTouchedPlace() const;
  /// In the tick in which the finger goes up from whom it came down on, else -1. `free`: a touch means somebody now.
  int32_t FindTappedPlace(bool free);
  bool UpdateFigureSelect(int32_t tappedPlace);
  bool IsFigureReady(int32_t figureNo) const;
  void OpenFigureView(int32_t figureNo);
  void KillFigureView();

  // Stand and background
  void UpdateOwned();
  void ChangeDiorama(int32_t dioramaID);
  void ChangeHomeBg(int32_t homeBgID);
  void PlayBGMBySelectedHomeBg() const;
  void UpdateScenery();
  DioramaScenery* SceneryOfMode();

  // Two change places
  void InitFigureSwap();
  void UpdateFigureSwap();
  void ChoosePlace(int32_t place);
  void StartFigureSwap();
  void WalkFigures();

  const bool f_homeWipeEnabled;
  Mode f_mode = Mode::None;
  bool f_tipsClosing = false;
  engine::Own<Network::Connector::Login> f_login;
  std::unique_ptr<DioramaCamera> f_camera;
  DioramaScenery f_stand{*this, DioramaScenery::STAND}, f_background{*this, DioramaScenery::BACKGROUND};
  engine::Ref<Model> f_layoutModel, f_marksModel;

  int32_t f_selectedTeamNo = 0;
  std::shared_ptr<TeamEntity> f_teamEntity;
  engine::Ref<PlayerTeamCard> f_playerTeamCard;
  bool f_teamOpened = false, f_menuOpened = false;
  /// The card slides to another team, and brings its figures.
  bool f_teamMoving = false;
  engine::Ref<MenuSprite> f_zoomSprite, f_photoSprite;
  engine::Ref<GiftBar> f_giftBar;
  /// Nearer and farther, as they stand now.
  std::array<bool, 2> f_zoomEnabled{};

  std::array<engine::Ref<CharacterFigure>, FIGURE_MAX> f_figures;
  std::array<engine::Ref<Sprite>, FIGURE_MAX> f_shadowSprites;
  std::array<Place, FIGURE_MAX> f_places;
  /// The member who stands at each place.
  std::array<int32_t, FIGURE_MAX> f_swapFigureNos{};
  /// Where the finger came down, as long as that may become a tap.
  int32_t f_touchedPlace = -1;
  int32_t f_selectedFigureNo = -1;
  bool f_enableTouchCharacter = true;
  /// The player wants to train it, not to look at its profile.
  bool f_figureTrained = false;
  /// Its training or profile is open, and is over. -1: nobody's.
  int32_t f_leftFigureNo = -1, f_returningFigureNo = -1;
  engine::Ref<FigureView> f_figureView;
  engine::Ref<DioramaCapture> f_dioramaCapture;

  engine::Ref<Sprite> f_grid;
  /// Over the first of the two.
  engine::Ref<MenuSprite> f_cursor;
  /// The places that change; -1 until chosen. They walk from tick 0 on.
  std::array<int32_t, 2> f_swapTargetPositionNos{-1, -1};
  int32_t f_figureMoveTime = -1;

  Swipe f_swipe;
};

}  // namespace Orvane
