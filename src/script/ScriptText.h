#pragma once

#include "engine/Bytes.h"

#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

struct CompiledScript {
  engine::Bytes script;
  /// The table of its texts, as comma-separated values.
  std::string texts;
};

/// Makes the two files of a script out of the text that people edit (docs/Content.md). Mistakes are added to `wrong`,
/// each with its line.
CompiledScript CompileScript(std::string_view text, std::vector<std::string>& wrong);

}  // namespace Orvane
