/*
 * Keeps the bar's repeat button and its counter dialog in step with `autoRestartCount`, which
 * holds the matches after the next one, while the player sees and enters the total. Cost and purse
 * are read anew from the current `gameInfo`, so it has to hold a stage.
 */
#include "screens/stage/RepeatPlay.h"

#include "backend/requests/GameCost.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/Reward.h"
#include "rules/GameInfo.h"
#include "ui/CounterDialogs.h"
#include "ui/SubScreen.h"

namespace Orvane::RepeatPlay {

using Button = Footer::Button;

namespace {
int32_t Cost() { return Work().gameInfo->stageInfo()->cost; }
int32_t Held() { return Reward::GetNumPossessions(Network::Connector::GetCostItemID(*Work().gameInfo)); }
}  // namespace

void UpdateButton(SubScreen& screen) {
  const int32_t more = Work().gameInfo->autoRestartCount;
  Work().footer->SetButtonLabel(Button::RepeatPlay, more > 0 ? engine::ToText(more + 1) : "");
  // With a cost of 5, holding 9 gives 1 and stays grey, while 10 gives 2. The test of the cost
  // comes first, or a free stage would divide by zero.
  screen.AllowButtonOfFooter(Cost() > 0 && Held() / Cost() > 1, Button::RepeatPlay);
}

engine::Own<RepeatPlaySettingDialog> Ask() {
  return MakeTask<RepeatPlaySettingDialog>(
      Data::GetText("MAP_REPEAT_PLAY_SETTING", true), Data::GetText("MAP_REPEAT_PLAY_SETTING_NOTE", true),
      Network::Connector::GetCostItemID(*Work().gameInfo), Cost(), Work().gameInfo->autoRestartCount + 1, Held());
}

void Take(const RepeatPlaySettingDialog& answered) {
  // The inverse of the + 1 in Ask(): a chosen 3 is stored as 2.
  if (answered.GetSelectedButton() == Dialog::Button::OK) Work().gameInfo->autoRestartCount = answered.GetCount() - 1;
}

}  // namespace Orvane::RepeatPlay
