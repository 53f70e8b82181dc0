#pragma once

#include <optional>
#include <string>
#include <vector>

namespace KvSystem {

/// The backend tells nothing from an empty text or list, in rows as in calls.
using OptionalText = std::optional<std::string>;
template <class T>
using OptionalList = std::optional<std::vector<T>>;

}  // namespace KvSystem
