/*
 * Puts a rule's parameters into its text on the first request; later calls return the stored
 * result.
 */
#include "masterdata/Friends.h"

#include "engine/Numbers.h"
#include "masterdata/Data.h"

namespace Orvane {

const std::string& FriendBattleRuleInfo::GetReplacedText() {
  if (!std::exchange(textReplaced, true))
    for (int32_t n = 0; n < PARAM_NUM; ++n) text = Data::ReplaceText(text, n, engine::ToText(typeParams[n]));
  return text;
}

}  // namespace Orvane
