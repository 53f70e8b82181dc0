#include "framework/Random.h"

#include <algorithm>

#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/SystemConfig.h"

namespace Orvane {

DEFINE_CLASS(Random, Object, "Random")

void Random::OnAwake() {
  SetName("Random");
  // Matches index the last of them, whatever the scene says.
  const SystemConfig* config = systemConfig();
  const int32_t count = std::max(config != nullptr ? config->numRandomGenerators : 0, Define::RANDOM_VOICE + 1);
  generators.reserve(count);
  for (int32_t i = 0; i < count; ++i) generators.emplace_back(Date::GetTicks());
}

}  // namespace Orvane
