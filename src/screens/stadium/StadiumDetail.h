#pragma once

#include "screens/stadium/StadiumProgress.h"
#include "screens/team/TeamChoice.h"
#include "ui/Dialog.h"
#include "ui/SubScreen.h"

namespace Orvane {

struct PartAddress;

/// One stadium before a match there: what it asks and gives, whom the player may meet, and the team that is chosen. It ends with
/// `EXIT_CODE_GAME` when the match has begun, and the curtain has fallen.
class StadiumDetail final : public SubScreen {
 public:
  static constexpr int32_t EXIT_CODE_CLOSE = 0, EXIT_CODE_GAME = 3;

  explicit StadiumDetail(const StadiumProgress::Info& info);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_ERROR = 100, CHILD_MENU_GIFTS, CHILD_MENU_REWARD = 130 };

  struct DropItem {
    int32_t ID = -1, num = 0, mag = -1;
  };

  // The panel
  void SetPicture(const std::string& textureName, const PartAddress& part);
  void UpdateStageDetail();
  void SetEntryCondition();
  void SetRewards();
  void SetReward(int32_t button, int32_t itemID, int32_t num);
  void SetDrops();
  void SetRules();
  void SetSpecialReward();
  void UpdateBoost();
  void OpenReward(int32_t itemID);

  // The team
  void ChangeTeam();

  // The way to the match
  void Play();
  void SetControl(bool enabled);
  void SelectStage();
  void ConnectStadiumGameStart();
  void OnGameStarted();
  void StartGame();

  const StadiumProgress::Info f_info;
  const StageInfo& f_stage;
  engine::Ref<MenuSprite> f_panel;
  TeamChoice f_team;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  /// The front is seen, not the rules behind it.
  bool f_surface = true;
  std::vector<int32_t> f_victoryIDList;
  std::vector<DropItem> f_dropIDList;
};

}  // namespace Orvane
