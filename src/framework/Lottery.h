#pragma once

#include <cstdint>
#include <vector>

namespace Orvane {

/// A weighted draw with the general generator.
class Lottery {
 public:
  struct ElementInfo {
    int32_t uniqueID;
    int32_t weight;
  };

  void Add(int32_t uniqueID, int32_t weight) { f_elementInfoList.push_back({uniqueID, weight}); }
  void Clear() { f_elementInfoList.clear(); }
  int32_t CalcTotalWeight() const;
  /// -1 without candidates. When no weight is above 0 the first candidate wins, and nothing is drawn.
  int32_t Choice() const;

 private:
  std::vector<ElementInfo> f_elementInfoList;
};

}  // namespace Orvane
