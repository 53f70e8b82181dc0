#pragma once

#include "masterdata/Record.h"

namespace Orvane {

struct DataInfo {
  /// A reward: what, how many, and the achievement under which the backend grants it.
  struct Item {
    int32_t ID = -1;
    int32_t num = 0;
    std::string achievementKey;
  };
};

}  // namespace Orvane
