#pragma once

#include "masterdata/Record.h"
#include "ui/SubScreen.h"

#include <array>
#include <memory>

namespace Orvane {

class CharacterDetail;
class EnearnedWinEffect;
class FadeBase;
class OKDialog;
class PlayerTeamCard;
class ProhibitionMenu;
class RepeatPlaySettingDialog;
class RewardDetailDialog;
class StageEntity;
class TeamEntity;
class TeamParam;
class TrainingGroundEntity;
class YesNoDialog;
enum class StageCategory : int32_t;
struct AreaInfo;
struct CharacterInfo;
struct PartAddress;
struct StageInfo;

/// One stage before it is played: what it asks and gives, who waits there, and the team that the player takes along. During
/// a match it is the pause. It never starts a match: its owner hears the button "Play" of the common bar as well, and finds
/// the stage in `gameInfo` and the team selected.
class StageDetailDialog final : public SubScreen {
 public:
  /// What the area of the three stars shows.
  enum class Mode : int32_t { Reward, Achievement };
  enum class Button : int32_t { None = -1, Close = 4 };

  static constexpr int32_t EXIT_CODE_CLOSE = 0;
  static constexpr std::string_view ImageNameRaritys[]{
      "trekkal_dialog_rank_e", "trekkal_dialog_rank_d", "trekkal_dialog_rank_c",  "trekkal_dialog_rank_b",
      "trekkal_dialog_rank_a", "trekkal_dialog_rank_s", "trekkal_dialog_rank_ss", "trekkal_dialog_rank_sss"};
  /// Five on the pitch and one on the bench.
  static constexpr std::array<std::string_view, 6> PartsNameMembers{"button_membar_1", "button_membar_2", "button_membar_3",
                                                                    "button_membar_4", "button_membar_5", "button_bench_1"};

  /// `retry`: over the result of a match, whose screen runs the common bar.
  explicit StageDetailDialog(int32_t stageID, bool retry = false, CallbackMethodOpened callbackMethodOpened = {});
  ~StageDetailDialog() override;

  int32_t GetStageID() const { return f_stageID; }
  Button GetSelectedButton() const { return f_selectedButton; }
  static Footer* GetFooter();
  void SetRenderLayer(int32_t renderLayer) { f_renderLayer = renderLayer; }
  /// Over a match: its own dark ground, in place of that of screens.
  void EnableBaseFade(int32_t drawPriority);
  void DisableBaseFade();

  // What happens on the team card below.
  void ExtendOpen() { DisableButton(); }
  void ExtendClose() { EnableButton(); }
  void MoveOutStart() { DisableMenuTouch(); }
  void MoveInEnded();
  void DisableSwipe();

  /// One of the rules is broken by the team.
  bool IsInProhibition() const;

  // Training ground: a stage has to be unlocked, and is played once a day.
  bool CanPlay() const;
  void SetFooterControl();
  /// What "Play" costs there, or why it rests. The owner has sold tickets.
  void UpdateFooterOfTrainingGround();
  /// The owner has unlocked the stage.
  void UpdateUnlockPlayButton();

  /// With the team card. Whoever could not begin the match gives the player another try so.
  void EnableAllButton() override;
  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnSignal(int32_t signalCode) override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  using SubScreen::OnScrollButtonDecided;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using SubScreen::OnButtonDecided;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  enum : int32_t { GROUP_DIALOG, GROUP_DROPS, GROUP_SPECIAL_DROPS };
  enum : int32_t {
    CHILD_MENU_ITEM = 3, CHILD_MENU_DETAIL = 4, CHILD_MENU_DIALOG = 6, CHILD_MENU_REPEAT_PLAY = 7, CHILD_MENU_SKIP_CONFIRM = 8,
    CHILD_MENU_SKIP = 9
  };
  enum : int32_t { PHASE_WAIT = 2, PHASE_MAIN = 3 };

  struct DropItem {
    int32_t ID = -1, num = 0, mag = -1;
  };

  // Its life
  bool IsPause() const;
  /// From the team, to which the player went from here.
  static bool IsReturned();
  void Wait();
  void SetUp();
  void SetButtonSounds();
  void OpenFooter();
  void UpdatePlayButton();
  /// Several matches in a row can be played where each costs the same.
  bool CanRepeat() const;
  /// Those that were won before can be taken as won.
  bool CanSkip() const;
  /// On the training ground each morning forgets what was won the day before.
  bool CanSkipTraining() const;
  void ResumeMatch();

  // What the player does
  void ChangeDifficulty(Define::DifficultyLevel difficultyLevel);
  void Turn();
  void SelectRewardTab(int32_t index);
  void ShowAchievement(int32_t index);
  /// What a button of the panel stands for: something to win, or who leads the other team. -1 for nothing.
  int32_t FindReward(std::string_view buttonName) const;
  void OpenRewardDetail(int32_t rewardID, bool ofFriend);
  void OpenCharacterDetail(int32_t member);
  void SetMode(Mode mode);
  void OpenProhibitions();
  void ConfirmSkip();
  void Skip();
  void Leave();
  void GoToTeam();

  // The team
  PlayerTeamCard* teamCard() const;
  void SetTeam();
  void ChangeTeam();
  void PrepareTeamCard();
  void OpenTeamCard();
  void EnableTeamCard();
  void DisableTeamCard();
  void CloseTeamCard();
  bool ExistInTeam(int32_t characterID) const;
  void CheckQualifiedProhibition();

  // The panel. All that it shows is set anew for each difficulty.
  void Init();
  void SetTab();
  using Menu::SetPicture;
  void SetPicture(const std::string& textureName, const PartAddress& address);
  void SetTutorialPanel();
  void SetStoryPanel();
  void HideStory();
  void SetVictoryCondition();
  void SetLimit();
  void SetItem(int32_t itemID, int32_t num, std::string_view button);
  void SetRewards();
  void SetStars();
  void SetCharacterInfo(CharacterInfo* characterInfo);
  void ShowRivals();

  void SetEnemyInfos();
  void SetWinRateText();
  void SetProbailityIncreaseCharacter();

  std::string_view DropRowLayout() const;
  void CollectDrops();
  void SetDrops();
  void SetDropList(int32_t groupNo, size_t numItems, std::string_view parent);

  // Training ground
  TrainingGroundEntity* trainingGround() const;
  bool ClearedLastStage() const;

  const int32_t f_stageID;
  const bool f_retry;
  CallbackMethodOpened f_callbackMethodOpened;
  Button f_selectedButton = Button::None;

  StageInfo* f_stageInfo = nullptr;
  AreaInfo* f_areaInfo = nullptr;
  /// What the player has reached there; null for nothing yet.
  std::shared_ptr<StageEntity> f_stageEntity;
  StageCategory f_category{};
  Mode f_mode = Mode::Achievement;
  /// The front is seen, not the other team behind it.
  bool f_surface = true;
  bool f_matchStopped = false;
  /// Not where a lesson had stopped it before.
  bool f_clockStopped = false;

  /// The panel, and what lies over it; some kinds have the panel alone.
  engine::Ref<MenuSprite> f_base, f_copy;
  engine::Ref<FadeBase> f_fadeBase;
  engine::Ref<ProhibitionMenu> f_prohibitionMenu;
  engine::Ref<OKDialog> f_okDialog;
  engine::Own<RepeatPlaySettingDialog> f_repeatPlay;
  engine::Own<YesNoDialog> f_skipQuestion;
  engine::Ref<EnearnedWinEffect> f_skip;
  engine::Ref<RewardDetailDialog> f_rewardDetail;
  engine::Ref<CharacterDetail> f_characterDetail;

  int32_t f_selectedTeamNo = -1;
  /// The player's, or the one that the stage lends.
  std::shared_ptr<TeamEntity> f_teamEntity;
  std::unique_ptr<TeamParam> f_enemyTeamParam;
  std::array<bool, 3> f_inProhibition{};
  std::vector<DropItem> f_dropItems, f_specialDropItems;
  bool f_specialDropDecided = false;
};

}  // namespace Orvane
