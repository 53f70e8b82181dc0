/*
 * Fills a panel with the outcome of a match: scores, names and emblems of both teams, the goals in
 * two columns, and the verdict. `Fill` and `ShowVerdict` do not depend on each other, but both
 * read the scores from the score board and the rest from the running game and its stage, so they
 * must be called while these still exist.
 */
#include "match/hud/ScorePanel.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Game.h"
#include "match/play/GameGoals.h"
#include "match/play/Playing.h"
#include "player/Reward.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane::ScorePanel {

namespace {

constexpr std::string_view LIST = "scroll_view";

void ShowTeams(MenuSprite& panel, Task& owner) {
  for (const std::string_view rows : {"score_player_*", "score_enemy_*"}) panel.Hide(rows);
  const GameTeam own = WorkArea::GetMyTeam();
  for (const GameTeam team : {own, Turns::Opponent(own)}) {
    const bool mine = team == own;
    const std::string_view emblem = mine ? "emblem_player" : "emblem_enemy";
    const TeamParam& teamParam = *Playing().game->GetTeamParam(team);
    panel.SetNumberValue(Playing().scoreBoard->GetScore(team), mine ? AlignmentType::Right : AlignmentType::Left, false,
                         mine ? "number_score_player" : "number_score_enemy");
    panel.SetNameText(teamParam.playerName, mine ? "text_team_player" : "text_team_enemy");
    const std::string picture = IconOf(teamParam.stickerID);
    // Without a picture the emblem of the panel is left as it is; the name and the score are
    // already set.
    if (picture.empty()) continue;
    Task::resourceLoader()->LoadRsTexture(picture, &owner);
    panel.SetTexture(picture, {"texture_emblem", emblem});
  }
}

void ShowGoal(MenuSprite& row, std::string_view column, const GameGoals::GoalHistory& goal) {
  // A scorer without character data gets an empty name, but the goal keeps its line.
  const CharacterInfo* scorer = Data::GetCharacterInfo(goal.characterID);
  // A battle is short, and has no halves.
  const bool battle = Work().gameInfo->stageInfo()->IsNetworkBattle() &&
                      Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  const std::string time = Data::GetText(battle ? "GAME_TIME_SECONDS" : "GAME_TIME_MINUTES", true);
  // Both columns of a row use the same part names, "enemy" included; the column in the path tells
  // them apart.
  row.SetText(engine::FormatText(time, battle ? goal.gameTime : goal.gameTime / 100 % 60), {"text_score_enemy_time", column});
  row.SetText(scorer != nullptr ? std::string_view(scorer->name) : std::string_view(), {"text_score_enemy_name", column});
  row.SetText(battle ? " " : Data::GetText(goal.half == GameHalf::First ? "GAME_HALF_FIRST" : "GAME_HALF_SECOND", true),
              {"first_or_second", column});
  row.Show(column);
}

/// An own goal stands in the column of the side that it has helped.
void ShowGoals(MenuSprite& panel, Task& owner) {
  const auto& goals = Playing().game->goals->GetGoalHistoryList();
  // The two conditions cancel each other: a normal goal of the own team is mine (true != false),
  // its own goal is not (true != true), and an own goal of the opponent is mine again (false !=
  // true).
  const auto isMine = [](const GameGoals::GoalHistory& goal) { return (goal.team == WorkArea::GetMyTeam()) != goal.ownGoal; };
  const auto mine = std::ranges::count_if(goals, isMine);
  // The longer column sets the number of rows. With 3 goals against 1 there are three rows, and
  // the last two have only one column filled.
  const auto rowNum = std::max(mine, std::ssize(goals) - mine);
  panel.SetShown(rowNum > 0, LIST);
  panel.SetShown(rowNum == 0, "text_no_goals");
  std::vector<MenuSprite*> rows;
  for (int64_t i = 0; i < rowNum; ++i) {
    MenuSprite* row = rows.emplace_back(Task::graphic()->AddMenuSprite(&owner));
    row->SetData(ROW);
    // Both columns start hidden, and `ShowGoal` shows the one it fills, so the shorter side leaves
    // blanks.
    for (const std::string_view column : {"score_player", "score_enemy"}) row->Hide(column);
    panel.AddScrollItem(row, LIST);
  }
  panel.SetScrollItemMax(static_cast<int32_t>(rowNum), LIST);
  // The next free row of each column. Goals fill their own column from the top, so neighbours in a
  // row need not have fallen one after the other. Neither index can pass `rowNum`, the larger of
  // the two counts.
  std::array<size_t, 2> next{};
  for (const GameGoals::GoalHistory& goal : goals) {
    const bool own = isMine(goal);
    ShowGoal(*rows[next[own ? 0 : 1]++], own ? "score_player" : "score_enemy", goal);
  }
}

}  // namespace

void Fill(MenuSprite& panel, Task& owner) {
  ShowTeams(panel, owner);
  ShowGoals(panel, owner);
}

void ShowVerdict(MenuSprite& panel) {
  const ScoreBoard& board = *Playing().scoreBoard;
  const bool level = board.GetScore(WorkArea::GetMyTeam()) == board.GetScore(WorkArea::GetEnemyTeam());
  const bool cleared = Playing().game->IsGameCleared();
  // Being cleared comes before the score: a level match that clears the stage is shown as "win",
  // and "draw" needs a level score without that.
  panel.Show(cleared ? "win" : level ? "draw" : "lose");
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  // The hint appears only after a failure, on a stage that unlocks others and has not been cleared
  // before.
  panel.SetShown(!cleared && !stage.unlockStageInfoList.empty() && !StageProgress::IsCleared(stage), "text_next");
}

}  // namespace Orvane::ScorePanel
