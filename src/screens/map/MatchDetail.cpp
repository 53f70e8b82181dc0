/*
 * Shows one stage before its match: a panel with drops and opponents, the player's team and the
 * footer. `OnAwake` sets up the match and the team, `OnMenuSpriteSet` has the subclass fill the
 * panel through `SetPanel` and opens it, and `OnOpened` frees the controls. From then on
 * `SetControl` is the lock over panel and team: it shuts before a reward or character is shown and
 * for footer buttons other than Auto, and `OnChildMenuExited` opens it again. A subclass brings
 * `SetPanel` and `Play`, and may replace `SelectStage`.
 */
#include "screens/map/MatchDetail.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/home/Home.h"
#include "screens/items/RewardDetail.h"
#include "screens/stage/Opponents.h"
#include "screens/stage/StageDetail.h"
#include "screens/team/CharacterDetail.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using engine::ToText;

namespace {

constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_stage_detail_reward";
constexpr int32_t COLUMN_NUM = 5, VISIBLE_ROWS = 3, DRAW_PRIORITY_PANEL = 200;
/// As a share of the screen, from its middle.
constexpr float PANEL_HEIGHT = 0.09f;
constexpr std::string_view BUTTON_ITEM = "button_item_", BUTTON_TURN = "button_turn";

}  // namespace

MatchDetail::MatchDetail(const StageInfo& stage, std::string_view layout, int32_t gameExitCode)
    : MatchScreen(gameExitCode), f_stage(stage), f_layout(layout) {}
MatchDetail::~MatchDetail() = default;

// Life

void MatchDetail::OnAwake() {
  MatchScreen::OnAwake();
  using enum Footer::Button;
  SetFooterButtons({Play, Close, Team, Auto});
  LocalSaveData& settings = *Work().localSaveData;
  // With auto play enabled, a mode that is off is switched on; another mode stays as it is.
  if (settings.config.gameAutoPlayEnabled && settings.systemSetting.playMode == GamePlayMode::AutoPlayOff)
    settings.systemSetting.playMode = GamePlayMode::AutoPlayOn;
  // Called from here and not from the constructor, where a subclass's own version would not be
  // reached.
  SelectStage();
  f_team.Prepare(*this, TeamChoice::Changed::Weak(this, [this] { OnTeamChanged(); }));
}

void MatchDetail::SelectStage() { Work().gameInfo = std::make_shared<GameInfo>(f_stage.ID, Define::DifficultyLevel::Lv1); }

void MatchDetail::OnLoad() { resourceLoader()->LoadRsPrefab({f_layout, ROW}, this); }

void MatchDetail::OnMenuSpriteSet() {
  f_panel = SetData(f_layout, 0, 1);
  f_panel->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
  f_panel->SetDrawPriority(DRAW_PRIORITY_PANEL);
  f_panel->SetPosition({0, PANEL_HEIGHT * display()->GetRangeArea().y, 0});
  // Before `Open`, so that the panel is filled when it comes into sight.
  SetPanel();
  Open();
}

void MatchDetail::OnOpen(int32_t groupNo) {
  MatchScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  Footer& footer = *Work().footer;
  footer.SetButtonLabel(Footer::Button::Play, ToText(f_stage.cost));
  footer.SetPlayButtonIcon(f_stage.costType);
  footer.HideButton(Footer::Button::Play, "message");
  f_team.Open();
}

void MatchDetail::OnOpened(int32_t groupNo) {
  MatchScreen::OnOpened(groupNo);
  if (groupNo == 0) SetControl(true);
}

void MatchDetail::OnClose(int32_t groupNo) {
  MatchScreen::OnClose(groupNo);
  if (groupNo == 0) f_team.Close();
}

void MatchDetail::OnDestroy() {
  MatchScreen::OnDestroy();
  // After a normal close this is the second call, so `TeamChoice::Close` has to bear being
  // repeated.
  f_team.Close();
}

// The panel

void MatchDetail::PrepareTurn() { f_panel->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided, BUTTON_TURN); }

void MatchDetail::SetDrops(std::vector<DropItem> drops) {
  f_drops = std::move(drops);
  // Rounded up to whole rows: 11 drops make (11 + 4) / 5 = 3 rows, and no drops make none.
  SetList(*f_panel, ROW, VISIBLE_ROWS, (static_cast<int32_t>(f_drops.size()) + COLUMN_NUM - 1) / COLUMN_NUM);
}

void MatchDetail::OnScrolling(MenuSprite* row, int32_t index) {
  for (int32_t column = 0; column < COLUMN_NUM; ++column) {
    const std::string button = std::string(BUTTON_ITEM) + ToText(column);
    // Row 2, column 3 shows entry 13. Cells past the last drop are hidden and not read.
    const auto entry = static_cast<size_t>(index * COLUMN_NUM + column);
    row->SetShown(entry < f_drops.size(), button);
    if (entry >= f_drops.size()) continue;
    const DropItem& item = f_drops[entry];
    SetPicture(*row, IconOf(item.ID), {"texture_item", button});
    // The text is set even when it is empty, so that nothing stays from what the row showed
    // before.
    row->SetText(item.magnitude > 1 ? FormatText("×{0:N0}", item.magnitude) : std::string(), {"text_value", button});
  }
}

void MatchDetail::SetOpponents() {
  // Kept as a member, since `OpenOpponent` looks up the members in it; until this has run, a tap
  // on them does nothing.
  f_opponents = std::make_unique<TeamParam>(TeamParam::Owner::Enemy, &f_stage);
  Opponents::ShowMembers(*this, *f_panel, *f_stage.enemyTeamInfo, *f_opponents);
}

// What the player does

void MatchDetail::SetControl(bool enabled) {
  f_free = enabled;
  enabled ? EnableAllButton() : DisableAllButton();
  f_team.SetControl(enabled);
}

void MatchDetail::OpenReward(int32_t itemID, int32_t option) {
  // One dialog at a time, and an ID below 1 opens none.
  if (itemID < 1 || GetNumChildMenus() > 0) return;
  SetControl(false);
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID, option)), CHILD_MENU_REWARD);
}

/// A member among the others, or who leads them.
void MatchDetail::OpenOpponent(std::string_view buttonName) {
  if (f_opponents == nullptr) return;
  // The leader's button is asked about first; a result of 0 or less sends the name on to the
  // members.
  if (const int32_t leader = Opponents::FindLeader(*f_stage.enemyTeamInfo, buttonName); leader > 0 && GetNumChildMenus() == 0) {
    SetControl(false);
    auto* card = CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(leader)), CHILD_MENU_REWARD);
    // The card gets a team of its own, so `f_opponents` stays here for the next look.
    return card->SetTeamParam(std::make_unique<TeamParam>(TeamParam::Owner::Enemy, &f_stage));
  }
  const auto& buttons = StageDetailDialog::PartsNameMembers;
  // An unknown name gives the size of the list, which the check below turns away before `members`
  // is read.
  const auto slot = static_cast<size_t>(std::ranges::find(buttons, buttonName) - buttons.begin());
  const auto& members = f_opponents->characterEntities;
  if (slot >= buttons.size() || members[slot] == nullptr || GetNumChildMenus() > 0) return;
  SetControl(false);
  CreateChildMenu(AddTask(CharacterDetail::OfTeam(members, members[slot]->ID())), CHILD_MENU_CHARACTER_DETAIL);
}

void MatchDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  if (buttonName != BUTTON_TURN) return OpenOpponent(buttonName);
  // Flipped first, so the animation turns to the side that is to be seen now.
  f_surface = !f_surface;
  PlayAnimation(f_surface ? "turn_to_front" : "turn_to_back", 0);
}

void MatchDetail::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  const int32_t column =
      buttonName.starts_with(BUTTON_ITEM) ? engine::ParseNumber<int32_t>(buttonName.substr(BUTTON_ITEM.size())).value_or(-1) : -1;
  // The column has to be checked as well: -1 in row 2 would point to entry 9, which may well be a
  // drop.
  const auto entry = static_cast<size_t>(itemIndex * COLUMN_NUM + column);
  if (column >= 0 && entry < f_drops.size()) OpenReward(f_drops[entry].ID);
}

void MatchDetail::OnButtonDecidedOfFooter(Footer::Button button, int32_t) {
  // Who lies in front may have the bar.
  if (button == Footer::Button::Auto || GetNumChildMenus() > 0) return;
  f_team.TurnToFront();
  // Auto has returned above: it stays on this screen, and nothing after it here would free the
  // controls again.
  SetControl(false);
}

void MatchDetail::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (GetNumChildMenus() > 0) return;
  switch (button) {
    // The controls are locked by now, so a `Play` that stays on this screen has to free them
    // again: `Refuse` does it when its dialog exits, a refused request through
    // `OnGameStartRefused`.
    case Footer::Button::Play: return Play();
    case Footer::Button::Close: return SubScreen::Leave(EXIT_CODE_CLOSE);
    case Footer::Button::Auto: return WorkArea::ChangePlayMode(true);
    case Footer::Button::Team:
      // The player comes back to this match.
      Choices().interruptedStageID = f_stage.ID;
      if (Home* home = Screens().home) home->OpenScene(Home::Scene::Team, -1, true, true);
      return;
    default: return;
  }
}

void MatchDetail::Refuse(std::string_view text, Define::SE openSound) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_NOTICE)->SetOpenSound(openSound);
}

void MatchDetail::OnChildMenuExited(int32_t childMenuNo) {
  MatchScreen::OnChildMenuExited(childMenuNo);
  SetControl(true);
}

}  // namespace Orvane
