/*
 * Turns a character's rarity into the box it arrives in and, for some, a plainer box and lower
 * rarity to show first.
 */
#include "screens/gacha/AcquiredCharacterInfo.h"

#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "rules/Flags.h"

#include <limits>

namespace Orvane {

using Define::Rarity;
using enum GachaBoxDesign;

void AcquiredCharacterInfo::SetRarity(Rarity value) {
  const auto draw = [] { return Random::NextInt(std::numeric_limits<int32_t>::max(), 0); };
  f_rarity = f_dummyRarity = value;
  switch (value) {
    case Rarity::E:
    case Rarity::D: f_boxDesign = A; break;
    case Rarity::C:
    case Rarity::B: f_boxDesign = B; break;
    case Rarity::A: f_boxDesign = C; break;
    case Rarity::S: f_boxDesign = draw() % 2 == 0 ? C : D; break;
    case Rarity::SS: f_boxDesign = draw() % 2 == 0 ? D : GachaBoxDesign::E; break;
    case Rarity::SSS: f_boxDesign = F; break;
    default: break;
  }
  // The dummy equals the real box unless the tests below all pass. Then a character of rarity A or
  // higher, on an even draw, is first seen as rarity E in box A or B.
  f_dummyBoxDesign = f_boxDesign;
  if (!Flags().tutorialFinished || !Flags().gachaDummyEnabled) return;
  if (draw() % 2 != 0 || value < Rarity::A) return;
  f_dummyBoxDesign = draw() % 100 > 49 ? B : A;
  f_dummyRarity = Rarity::E;
}

}  // namespace Orvane
