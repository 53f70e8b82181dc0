/*
 * Draws one piece of advice that fits the match just lost and shows it in a dialog with an OK
 * button. The filter reads the current game log and the rules in Work(), so both must still belong
 * to that match. Exists() applies the same filter and lets the caller skip a dialog that would
 * have only a title.
 */
#include "screens/result/GameAdviceDialog.h"

#include "analytics/GameLog.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "match/core/Clocks.h"
#include "player/LocalSaveData.h"
#include "rules/GameInfo.h"
#include "ui/DialogLooks.h"

namespace Orvane {

namespace {

/// After which defeats an advice helps: its sheet says it as the type.
enum class Defeat : int32_t { Any, WithoutGoal, DespiteMoves, Outscored, WithoutGoalInTime, WithPasses };

/// Where turns are counted, nobody has to hurry.
bool IsAgainstTime(const GameInfo& rules) {
  MatchClock clock;
  clock.mode = Clocks::ToMode(rules.formMatchInfo, rules.victoryConditionInfo.type, clock.mode);
  return !Clocks::CountsTurns(clock);
}

bool Helps(const TipsInfo& tip) {
  const GameLog& match = GameLog::Current();
  // Any, and each type that isn't listed here, falls to the default and fits every defeat.
  switch (static_cast<Defeat>(tip.type)) {
    case Defeat::WithoutGoal: return match.myScore == 0;
    case Defeat::DespiteMoves: return !match.usedSpecialMoveInfoList.empty();
    case Defeat::Outscored: return match.myScore < match.enemyScore;
    case Defeat::WithoutGoalInTime: return match.myScore == 0 && IsAgainstTime(*Work().gameInfo);
    case Defeat::WithPasses: return !Work().gameInfo->stageInfo()->IsProhibitionEnabled(Define::Prohibition::Pass);
    default: return true;
  }
}

RecordList<TipsInfo> GetAdvices() {
  RecordList<TipsInfo> tips = Data::GetTipsInfoList(TipsType::Victory, 0);
  // This removes pointers from the local list; the records themselves stay untouched.
  std::erase_if(tips, [](const TipsInfo* tip) { return !Helps(*tip); });
  return tips;
}

std::string Advice() {
  const RecordList<TipsInfo> tips = GetAdvices();
  const std::string title = "<title>" + std::string(Data::GetText("GAME_ADVICE_DIALOG_TITLE", true)) + "</title>";
  if (tips.empty()) return title;
  // The bounds are the last index and 0, so 3 and 0 for four tips. An empty list has to be gone by
  // now, as it would give -1.
  const auto drawn = static_cast<size_t>(Random::NextInt(static_cast<int32_t>(tips.size()) - 1, 0));
  return title + "<message>" + tips[drawn]->detail + "</message>";
}

}  // namespace

bool GameAdviceDialog::Exists() { return !GetAdvices().empty(); }

GameAdviceDialog::GameAdviceDialog() : TextDialog<Dialog>(Advice(), DialogLooks::OK) { SetOpenSound(Define::SE::Information); }

void GameAdviceDialog::OnUpdate() {
  Dialog::OnUpdate();
  if (!Work().localSaveData->config.gameResultAutoTransition || !IsOpened()) return;
  // A touch starts the count again, so the dialog doesn't close under the player's finger.
  f_autoCounter = input()->touchPanel()->IsTouching() ? 0 : f_autoCounter + 1;
  // Tested for equality, so the button is pressed on a single tick and not again on each one after
  // it.
  if (f_autoCounter == Data::GetDefineParam(Define::ParamType::ResultAutoSendingTime)) ChangeButtonStatusToDecided(Button::OK);
}

}  // namespace Orvane
