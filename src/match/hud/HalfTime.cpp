#include "match/hud/HalfTime.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameInfo.h"
#include "match/play/TeamParam.h"
#include "match/play/ZqDynamicWorld.h"
#include "player/Reward.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view BASE = "MenuPrefabs/Subs/sub_result_1", HEADER = "MenuPrefabs/Subs/sub_common_title_header",
                           ROW = "MenuPrefabs/Systems/child_scroll_result_score_player", LIST = "scroll_view";

/// Nobody is asked in a network battle.
bool IsNetworkBattle() { return Work().gameInfo->stageInfo()->IsNetworkBattle(); }
bool ClosesByItself() { return IsNetworkBattle() || Work().autoModeEnabled; }

}  // namespace

void HalfTime::OnAwake() {
  SetName("HalfTime");
  if (Work().field) Work().field->GetDynamicWorld()->Disable();
  resourceLoader()->LoadRsPrefab({BASE, HEADER, ROW}, this);
  SetPhase(PHASE_LOAD);
}

void HalfTime::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: return Load();
    case PHASE_OPEN: return OpenPanel();
    case PHASE_WAIT: return Wait();
    default: return ClosePanel();
  }
}

void HalfTime::Load() {
  if (resourceLoader()->IsLoading(this)) return;
  for (const Sprite sprite : {MENU_BASE, MENU_HEADER}) {
    f_sprites[sprite] = graphic()->AddMenuSprite(this);
    f_sprites[sprite]->SetData(sprite == MENU_BASE ? BASE : HEADER);
    f_sprites[sprite]->SetRenderLayer(8);
  }
  f_sprites[MENU_HEADER]->SetAttachMode(AttachMode::Top);
  f_sprites[MENU_HEADER]->SetText("ハーフタイム", "text_subtitle");
  f_sprites[MENU_BASE]->SetPosition({0, display()->GetRangeArea().y * 0.375f, 0});
  ShowTeams();
  ShowGoals();
  SetPhase(PHASE_OPEN);
}

void HalfTime::ShowTeams() {
  MenuSprite& base = *f_sprites[MENU_BASE];
  for (const std::string_view rows : {"score_player_*", "score_enemy_*"}) base.Hide(rows);
  const GameTeam own = Work().myTeam;
  for (const GameTeam team : {own, Turns::Opponent(own)}) {
    const bool mine = team == own;
    const std::string_view emblem = mine ? "emblem_player" : "emblem_enemy";
    const TeamParam& teamParam = *Work().game->GetTeamParam(team);
    base.SetNumberValue(Work().scoreBoard->GetScore(team), mine ? AlignmentType::Right : AlignmentType::Left, false,
                        mine ? "number_score_player" : "number_score_enemy");
    base.SetText(teamParam.playerName, mine ? "text_team_player" : "text_team_enemy");
    const std::string picture = Reward::GetIconTextureFullName(teamParam.stickerID, Define::TextureSize::X256);
    if (picture.empty()) continue;
    resourceLoader()->LoadRsTexture(picture, this);
    base.SetTexture(picture, {"texture_emblem", emblem});
  }
}

// An own goal stands in the column of the side that it has helped.
void HalfTime::ShowGoals() {
  MenuSprite& base = *f_sprites[MENU_BASE];
  const auto& goals = Work().game->GetGoalHistoryList();
  const auto isMine = [](const Game::GoalHistory& goal) { return (goal.team == Work().myTeam) != goal.ownGoal; };
  const auto mine = std::ranges::count_if(goals, isMine);
  const auto rowNum = std::max(mine, std::ssize(goals) - mine);
  base.Show(LIST);
  std::vector<MenuSprite*> rows;
  for (int64_t i = 0; i < rowNum; ++i) {
    MenuSprite* row = rows.emplace_back(graphic()->AddMenuSprite(this));
    row->SetData(ROW);
    for (const std::string_view column : {"score_player", "score_enemy"}) row->Hide(column);
    base.AddScrollItem(row, LIST);
  }
  base.SetScrollItemMax(static_cast<int32_t>(rowNum), LIST);
  std::array<size_t, 2> next{};
  for (const Game::GoalHistory& goal : goals) {
    const bool own = isMine(goal);
    const std::string_view column = own ? "score_player" : "score_enemy";
    MenuSprite& row = *rows[next[own ? 0 : 1]++];
    const CharacterInfo* scorer = Data::GetCharacterInfo(goal.characterID);
    row.SetText(std::to_string(goal.gameTime / 100 % 60) + "分", {"text_score_enemy_time", column});
    row.SetText(scorer != nullptr ? std::string_view(scorer->name) : std::string_view(), {"text_score_enemy_name", column});
    row.SetText(goal.half == GameHalf::First ? "前半" : "後半", {"first_or_second", column});
    row.Show(column);
  }
}

void HalfTime::OpenPanel() {
  Footer* footer = Work().footer;
  if (GetPhaseTime() == 0) {
    SOUND::BGM().PLAY(Define::BGM::HalfTime, 2, true);
    if (!ClosesByItself()) {
      footer->SetButtonLabel(Footer::Button::Center, "つぎへ");
      footer->Open(Footer::Button::Center, 0, true, false);
      footer->Open();
    }
    for (const auto& sprite : f_sprites) sprite->PlayAnimation("open");
  } else if (!f_sprites[MENU_BASE]->IsAnimating()) {
    footer->EnableAllButton();
    SetPhase(PHASE_WAIT);
  }
}

void HalfTime::Wait() {
  Footer* footer = Work().footer;
  if (ClosesByItself() ? GetPhaseTime() <= AUTO_CLOSE_TIME : !footer->IsButtonDecided(Footer::Button::Center)) return;
  footer->DisableAllButton();
  SetPhase(PHASE_CLOSE);
}

void HalfTime::ClosePanel() {
  if (GetPhaseTime() == 0) {
    for (const auto& sprite : f_sprites) sprite->PlayAnimation("close");
    if (!IsNetworkBattle()) Work().footer->Close();
  } else if (!f_sprites[MENU_BASE]->IsAnimating()) {
    Exit();
  }
}

}  // namespace Orvane
