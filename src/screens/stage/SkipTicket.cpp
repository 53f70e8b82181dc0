/*
 * Offers the skip button while the player holds a ticket, and asks before one is used, naming the
 * number held; the count is read at each call, so neither shows a stale one.
 */
#include "screens/stage/SkipTicket.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

namespace Orvane::SkipTicket {

namespace {
int32_t Held() { return Reward::GetNumPossessions(Define::ITEM_ID_UNEARNED_WIN_TICKET); }
}  // namespace

void UpdateButton(MenuSprite& panel, bool offered) { panel.SetShown(offered && Held() > 0, BUTTON); }

engine::Own<YesNoDialog> Ask() {
  return MakeTask<YesNoDialog>(engine::FormatText(Data::GetText("STADIUM_SKIP_CONFIRM", true), Held()));
}

}  // namespace Orvane::SkipTicket
