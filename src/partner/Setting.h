#pragma once
#include "engine/ContentFolder.h"
#include "engine/FieldJson.h"
#include "engine/World.h"

namespace KvSystem {

/// Settings that the content may bring along, in a file "KvSystem/Settings/<class>.data.json". Without it, the class's own
/// defaults hold. T has `static constexpr const char* NAME` and a field list. Main thread only.
template <class T> class Setting {
 public:
  static std::string assetName() { return std::string("KvSystem/Settings/") + T::NAME; }

  static T& Instance() {
    auto& instance = engine::World::Current().State<std::optional<T>>();
    if (!instance) {
      const auto text = engine::ReadContentFile(assetName() + ".data.json");
      if (text) instance = engine::FromJson<T>(*text);
      if (!instance) instance.emplace();
    }
    return *instance;
  }
};

}  // namespace KvSystem
