/*
 * Answers a fixed version text, viewing a literal that outlives callers.
 */
#include "engine/Version.h"

namespace engine {
std::string_view Version2() { return "1.0.0"; }
}  // namespace engine
