#pragma once

#include "engine/Bytes.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// Makes the file that `NodeList` loads out of the text that people edit (docs/Content.md tells its words). Mistakes are
/// added to `wrong`, each with its line. `readText` finds the texts that are included.
engine::Bytes CompileGraph(std::string_view text,
                           const std::function<std::optional<std::string>(std::string_view name)>& readText,
                           std::vector<std::string>& wrong);

}  // namespace Orvane
