/*
 * Draws a number below the total weight and walks the candidates in the order they were added
 * until their summed weights exceed it. With weights 2 and 3, 0 and 1 pick the first.
 */
#include "framework/Lottery.h"

#include "engine/Wrap.h"
#include "framework/Random.h"

namespace Orvane {

using namespace engine;

int32_t Lottery::CalcTotalWeight() const {
  int32_t total = 0;
  for (const ElementInfo& element : f_elementInfoList) total = Wrap::Add(total, element.weight);
  return total;
}

int32_t Lottery::Choice() const {
  const int32_t drawn = Orvane::Random::NextInt(Wrap::Sub(CalcTotalWeight(), 1), 0);
  int32_t sum = 0;
  for (const ElementInfo& element : f_elementInfoList) {
    sum = Wrap::Add(sum, element.weight);
    if (drawn < sum) return element.uniqueID;
  }
  return -1;
}

}  // namespace Orvane
