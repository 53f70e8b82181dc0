/*
 * Answers the version as a view of a literal, valid throughout.
 */
#include "engine/Version.h"

namespace engine {
std::string_view Version() { return "1.0.0"; }
}  // namespace engine
