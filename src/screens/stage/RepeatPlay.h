#pragma once

#include "engine/Ref.h"

namespace Orvane {

class RepeatPlaySettingDialog;

/// Several matches on one stage in a row. `GameInfo::autoRestartCount` has those after the next one. The detail of a stage shows
/// the bar's button for it, asks when it is pressed, and takes the answer:
///
///   CreateChildMenu(AddTask(f_repeatPlay = RepeatPlay::Ask()), …)
namespace RepeatPlay {

/// Tells how many, and is grey while the player can pay for one alone. To be called whenever the bar's buttons are enabled.
void UpdateButton();
engine::Own<RepeatPlaySettingDialog> Ask();
void Take(const RepeatPlaySettingDialog& answered);

}  // namespace RepeatPlay
}  // namespace Orvane
