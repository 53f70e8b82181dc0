/*
 * Turns one usability entry into the look of its card: its button, its TP colour and its
 * condition.
 */
#include "match/hud/UsableMoves.h"

namespace Orvane {

void ShowUsability(SpecialMoveCardBase& card, const Character::UsableSpecialMove& entry) {
  using enum SpecialMoveCardBase::UsedCondition;
  // The first match decides: with the button off but the condition met, too little GP gives
  // ShortageGP and enough gives Disable.
  const auto condition = entry.buttonEnabled              ? Active
                         : entry.conditionEnabled         ? (entry.sufficientGP ? Disable : ShortageGP)
                         : entry.memberConditionDisabled ? NotMemberCondition
                                                           : NotExistsCondition;
  card.InvalidateButton(!entry.buttonEnabled);
  card.SetTPColor(entry.sufficientTP ? SpecialMoveCardBase::TPColorType::Default : SpecialMoveCardBase::TPColorType::Red);
  card.SetUsedCondition(condition);
  card.HideLimitBreakExpGauge();
}

}  // namespace Orvane
