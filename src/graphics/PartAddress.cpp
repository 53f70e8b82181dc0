#include "graphics/PartAddress.h"

#include "engine/Text.h"

namespace Orvane {

PartMatcher::PartMatcher(const PartAddress& address)
    : f_parts(address.parts),
      f_parent(address.parent),
      f_wildcard(address.parts.find('*') != std::string_view::npos),
      f_parentIsPath(address.parent.find('/') != std::string_view::npos) {
  if (!f_parentIsPath) return;
  if (!f_parent.starts_with('/')) f_parent.insert(0, "/");
  if (!f_parent.ends_with('/')) f_parent += "/";
}

bool PartMatcher::MatchesName(std::string_view name) const {
  return name == f_parts || (f_wildcard && engine::MatchesPattern(name, f_parts));
}

}  // namespace Orvane
