/*
 * Defines for `Joypad` what `DECLARE_CLASS` declares, with `InputObject` as base.
 */
#include "framework/Joypad.h"

namespace Orvane {

DEFINE_CLASS(Joypad, InputObject, "Joypad")

}  // namespace Orvane
