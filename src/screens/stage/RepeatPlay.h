#pragma once

#include "engine/Ref.h"

namespace Orvane {

class RepeatPlaySettingDialog;
class SubScreen;

/// Several matches on one stage in a row. `GameInfo::autoRestartCount` has those after the next one. The detail of a stage shows
/// the bar's button for it, asks when it is pressed, and takes the answer:
///
///   CreateChildMenu(AddTask(f_repeatPlay = RepeatPlay::Ask()), …)
namespace RepeatPlay {

/// Tells how many, and is grey while the player can pay for one alone. To be called when either may have changed, as by a shop.
void UpdateButton(SubScreen& screen);
engine::Own<RepeatPlaySettingDialog> Ask();
void Take(const RepeatPlaySettingDialog& answered);

}  // namespace RepeatPlay
}  // namespace Orvane
