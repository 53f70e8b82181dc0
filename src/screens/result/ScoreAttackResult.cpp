/*
 * Shows what a score attack match has earned, row by row, with the total and the player's best
 * counting up. The constructor turns the score into rows at once, the rules first and the bonuses
 * after them, and a row without a title serves as a gap. OnMenuSpriteSet then hands their number
 * to the list, so the rows have to be complete by then. From there OnUpdate moves the two counters
 * and OnScrolling fills each row that is asked for.
 */
#include "screens/result/ScoreAttackResult.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GameEnd.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "match/play/Game.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/Playing.h"
#include "player/Ranking.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "screens/league/LeagueResult.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::FormatText;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_result_score_attack_1",
                           ROW = "MenuPrefabs/Systems/child_scroll_result_score_attack_0";
constexpr int32_t ROW_NUM = 9, DEFAULT_RULE_SET_ID = 100;

std::string ToPoints(int32_t points) { return FormatText("{0:#,0}pt", points); }

}  // namespace

// In a closed ranking the total that counts is 0, but the rows still list the points.
ScoreAttackResult::ScoreAttackResult(const GameScoreAttack& score, const RankingInfo& ranking,
                                     const Network::Connector::GameEnd& gameEnd)
    : f_gameEnd(gameEnd), f_total(gameEnd.rankingClosed ? 0 : score.CalcTotalScorePoints()) {
  AddRules(score, ranking.termsSetID == -1 ? DEFAULT_RULE_SET_ID : ranking.termsSetID);
  AddBonuses(score);
}

void ScoreAttackResult::AddRules(const GameScoreAttack& score, int32_t ruleSetID) {
  const ScoreAttackTypeInfoSet* set = Data::GetScoreAttackTypeInfoSet(ruleSetID);
  if (set == nullptr) return;
  bool parted = false;
  for (const int32_t ID : set->typeParams) {
    const ScoreAttackTypeInfo* rule = ID == -1 ? nullptr : Data::GetScoreAttackTypeInfo(ID);
    if (rule == nullptr) {
      parted = true;
      continue;
    }
    // A gap is written only when a rule follows one that is already there, so none stands at the
    // top or bottom and several become one: if 4 and 7 are known, the IDs -1, 4, -1, -1, 7, -1
    // give 4, a gap, 7. The exchange comes first in the test, so that a leading gap is forgotten
    // as well.
    if (std::exchange(parted, false) && !f_rows.empty()) f_rows.emplace_back();
    const bool rate = score.IsRateScore(rule->type);
    f_rows.push_back(
        {rule->text, rule->textDetail,
         rate ? FormatText("{0}%", score.GetRateScorePercentage(rule->type)) : ToPoints(score.GetScoreTotalPoint(rule->type))});
  }
}

/// Adds what members with a skill for it bring, and what the player has used.
void ScoreAttackResult::AddBonuses(const GameScoreAttack& score) {
  // Kept apart until the end, so that a gap goes in only when there are both rules above and
  // bonuses below.
  std::vector<Row> bonuses;
  for (const auto& member : Playing().game->GetTeamParam(WorkArea::GetMyTeam())->characterEntities) {
    const int32_t points = score.CalcCharacterSkillBonusPoints(member.get());
    if (points > 0)
      bonuses.push_back({member->info()->name, Data::GetText("SCORE_ATTACK_RESULT_MEMBER_DETAIL", true), ToPoints(points)});
  }
  if (const int32_t points = score.GetItemBoostPoint(); points > 0)
    bonuses.push_back({Data::GetText("RANKING_BATTLE_RESULT_ITEM_BONUS", true),
                       Data::GetText("RANKING_BATTLE_RESULT_ITEM_BONUS_DETAIL", true), ToPoints(points)});
  if (!bonuses.empty() && !f_rows.empty()) f_rows.emplace_back();
  f_rows.insert(f_rows.end(), bonuses.begin(), bonuses.end());
}

void ScoreAttackResult::OnAwake() {
  Menu::OnAwake();
  SetName("ScoreAttackResult");
  ChangeMenuType(MenuType::SubScreen);
  // The pitch is seen behind it.
  DisableBase();
}

void ScoreAttackResult::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this); }

void ScoreAttackResult::OnMenuSpriteSet() {
  MenuSprite& sprite = *SetData(LAYOUT);
  SetList(sprite, ROW, ROW_NUM, static_cast<int32_t>(f_rows.size()));
  sprite.SetShown(f_gameEnd.rankingClosed, "guide");
  sprite.SetText(Data::GetText("SCORE_ATTACK_CLOSED_POINT_MESSAGE", true), {"text_message", "guide"});
  sprite.SetText(FormatText("{0:#,0}", f_gameEnd.rankingTotalScore), {"text_value_total_score", "total_score"});
  LeagueResult::ShowPlace(sprite, f_gameEnd);

  const auto ranking = Ranking::Find(Work().gameInfo->rankingID);
  const int32_t before = ranking == nullptr ? 0 : ranking->score;
  constexpr Define::SE COUNTED = Define::SE::PointConsume;
  f_score.emplace(0, &sprite, "text_value_score", "score", COUNTED, COUNTED);
  f_best.emplace(before, &sprite, "text_value_best_score", "best_score", COUNTED, COUNTED);
  f_score->Update(true);
  f_best->Update(true);
  f_score->Add(f_total, f_total);
  // Only the difference is added: from 3000 to a total of 4500 it is 1500. An equal total is no
  // record.
  if (f_total > before) f_best->Add(f_total - before, f_total);
  sprite.SetShown(f_total > before, {"new_record", "best_score"});
  Open();
}

void ScoreAttackResult::OnUpdate() {
  Menu::OnUpdate();
  // Both are empty until OnMenuSpriteSet has run.
  for (std::optional<UpDownValue>* value : {&f_score, &f_best})
    if (*value) (*value)->Update(false);
}

void ScoreAttackResult::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_rows)) return;
  const Row& shown = f_rows[static_cast<size_t>(index)];
  // A gap has no title and hides its ground. Its empty texts are set all the same, or the row
  // would keep those it had before.
  row->SetShown(!shown.title.empty(), "ground");
  row->SetText(shown.title, "text_bonus");
  row->SetText(shown.detail, "text_detail");
  row->SetText(shown.value, "text_value");
}

}  // namespace Orvane
