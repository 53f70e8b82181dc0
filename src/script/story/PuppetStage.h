#pragma once

#include "engine/Ref.h"

#include <cstdint>
#include <vector>

namespace Orvane {

class Puppet;

/// The puppets of a script, by the numbers that it has given them. They stand in a row, the last one in front.
class PuppetStage {
 public:
  using Puppets = std::vector<Puppet*>;

  /// A negative number becomes the next free one. One that is taken stays with its puppet.
  void Add(Puppet* puppet, int32_t index);
  /// Null for a number that no puppet has.
  Puppet* Find(int32_t index) const;
  /// Finds a puppet by the number under which the tables know it.
  Puppet* FindCharacter(int32_t characterID) const;
  Puppets GetPuppets() const;
  bool IsIdle() const;
  /// Every other one keeps its place among the rest. Places beyond the ends are the ends.
  void SetOrder(const Puppet* puppet, int32_t order);
  void PutInFront(const Puppet* puppet) { SetOrder(puppet, static_cast<int32_t>(f_puppetInfoList.size())); }

 private:
  struct ScriptPuppetInfo {
    engine::Ref<Puppet> puppet;
    int32_t index = -1;
  };

  std::vector<ScriptPuppetInfo> f_puppetInfoList;
};

}  // namespace Orvane
