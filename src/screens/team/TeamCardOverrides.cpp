/*
 * Fills the list on the card's extended side and runs a balloon that shows how many of these moves
 * a team can play. UpdateOverrideList stores the IDs in f_overrideIDList, and the scroll and press
 * callbacks index into that stored list. UpdateOverrideBalloon notices a changed count and leads,
 * at once or through a timer, to EntryOverrideBalloon, which schedules the closing.
 * f_overrideBalloonShown decides whether that chain goes on.
 */
#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "player/strength/TeamParam.h"
#include "screens/team/Overrides.h"
#include "screens/team/TeamCard.h"

// The moves that members can play together: their list on the back, and the balloon in front that counts them.

namespace Orvane {

namespace {

constexpr std::string_view LIST = "scroll_view";
/// Ticks in which the balloon can be read.
constexpr int32_t BALLOON_TIME = 30;

}  // namespace

void TeamCard::UpdateOverrideList(int32_t startIndex) {
  const std::unique_ptr<TeamParam> teamParam = GetTeamParam();
  f_overrideIDList = GetOverrideMoves(*teamParam);
  f_cardExtendSprite->RemoveScrollItems(LIST);
  f_cardExtendSprite->SetScrollItemMax(static_cast<int32_t>(f_overrideIDList.size()), LIST);
  // The sprites form a ring: entry n sits on sprite n modulo their number. With 6 sprites and
  // startIndex 4, i = 3 puts entry 7 on sprite 1. Sprites past the end of the list are hidden and
  // not added.
  for (size_t i = 0; i < f_overrideSprites.size(); ++i) {
    MenuSprite* item = f_overrideSprites[(static_cast<size_t>(startIndex) + i) % f_overrideSprites.size()];
    const size_t entry = static_cast<size_t>(startIndex) + i;
    item->SetShown(entry < f_overrideIDList.size());
    if (entry >= f_overrideIDList.size()) continue;
    f_cardExtendSprite->AddScrollItem(item, LIST);
    ShowOverride(*item, f_overrideIDList[entry], *teamParam);
  }
}

void TeamCard::OnScrolling(MenuSprite* menuSprite, int32_t index) {
  if (IsOpened() && index >= 0 && index < std::ssize(f_overrideIDList))
    ShowOverride(*menuSprite, f_overrideIDList[static_cast<size_t>(index)], *GetTeamParam());
}

void TeamCard::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (GetNumChildMenus() > 0 || f_displayMode != DisplayMode::Extend || itemIndex < 0 ||
      itemIndex >= std::ssize(f_overrideIDList))
    return;
  f_overrideTriggerDialog =
      CreateChildMenu(AddTask(MakeTask<OverrideTriggerDialog>(f_overrideIDList[static_cast<size_t>(itemIndex)])),
                      CHILD_MENU_OVERRIDE_TRIGGER_DIALOG);
}

// The balloon

void TeamCard::ShowOverrideBalloon(bool statusChanged) {
  if (statusChanged) f_overrideBalloonShown = true;
}
void TeamCard::HideOverrideBalloon(bool statusChanged) {
  if (statusChanged) f_overrideBalloonShown = false;
  if (f_balloonSprite != nullptr) f_balloonSprite->Hide("button_balloon");
}

void TeamCard::UpdateOverrideBalloon(int32_t teamNo, int32_t overrideEffectDelay) {
  const TeamEntity* team = GetTeamEntity(teamNo);
  const int32_t count = team != nullptr ? GetPlayableOverrideCount(*team) : 0;
  // The new count is stored even while the balloon is off, so a change from that time does not
  // open it later.
  if (std::exchange(f_lastOverrideCount, count) == count || !f_overrideBalloonShown) return;
  if (overrideEffectDelay < 1) EntryOverrideBalloon();
  else EntryTimerEvent([this] { EntryOverrideBalloon(); }, overrideEffectDelay);
}

void TeamCard::EntryOverrideBalloon() {
  // A timer left from an earlier opening would close this one too soon.
  CancelTimerEvent(f_balloonTimerEventID);
  // Asked again, since HideOverrideBalloon may have run during the delay.
  if (f_balloonSprite == nullptr || !f_overrideBalloonShown) return;
  f_balloonSprite->SetText(Data::GetText("TEAM_OVERRIDE_BALLOON", true) + engine::ToText(f_lastOverrideCount), "text_message");
  f_balloonSprite->Show();
  f_balloonSprite->Show("button_balloon");
  f_balloonSprite->PlayAnimation({"open", "wait"}, 0, true);
  f_balloonSprite->DisableButton("button_balloon");
  f_balloonTimerEventID = EntryTimerEvent([this] { OnOverrideBalloonHide(); }, BALLOON_TIME);
}

void TeamCard::OnOverrideBalloonHide() {
  f_balloonSprite->PlayAnimation("close");
  f_balloonTimerEventID = -1;
}

}  // namespace Orvane
