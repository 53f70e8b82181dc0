#pragma once

#include "engine/Field.h"
#include "engine/Json.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace KvSystem {

/// Refuses what was read: stored rows and answers are taken whole or not at all.
[[noreturn]] inline void Expected(std::string_view what) { throw std::invalid_argument("expected " + std::string(what)); }

/// Fills a list, each element by `read`. Null elements are passed over.
template <class Read>
void ReadItems(const engine::FieldKind& kind, void* value, const engine::Json& json, Read read) {
  if (!json.IsList()) Expected("a list");
  const std::vector<engine::Json>& items = json.Items();
  kind.resize(value, static_cast<size_t>(std::ranges::count_if(items, [](const engine::Json& item) { return !item.IsNull(); })));
  size_t at = 0;
  for (const engine::Json& item : items)
    if (!item.IsNull()) read(*kind.element(), kind.at(value, at++), item);
}

}  // namespace KvSystem
