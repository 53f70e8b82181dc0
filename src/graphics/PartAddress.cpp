/*
 * Decides whether names fit an address and lists the addresses that found nothing. The matcher
 * copies the texts, so it may outlive the address, and it finds out once, when built, whether it
 * needs the slower pattern or path comparison.
 */
#include "graphics/PartAddress.h"

#include "engine/Text.h"
#include "framework/GameState.h"

#include <algorithm>

namespace Orvane {

std::vector<std::string>& MissingParts::Get() {
  struct Addresses {
    std::vector<std::string> all;
  };
  return ProgramState<Addresses>().all;
}

void MissingParts::Note(std::string_view layout, const PartAddress& address) {
  if (!f_enabled || layout.empty() || address.all() || address.parts.find('*') != std::string_view::npos) return;
  std::string text(layout);
  text.append(": ").append(address.parent).append(address.parent.empty() ? "" : "/").append(address.parts);
  auto& addresses = Get();
  if (std::ranges::find(addresses, text) == addresses.end()) addresses.push_back(std::move(text));
}

PartMatcher::PartMatcher(const PartAddress& address)
    : f_parts(address.parts),
      f_parent(address.parent),
      f_wildcard(address.parts.find('*') != std::string_view::npos),
      f_parentIsPath(address.parent.find('/') != std::string_view::npos) {
  if (!f_parentIsPath) return;
  // Slashes at both ends make whole names match: "/list/frame/" is found in
  // "root/list/frame/icon/", but not in "root/mylist/frame/icon/".
  if (!f_parent.starts_with('/')) f_parent.insert(0, "/");
  if (!f_parent.ends_with('/')) f_parent += "/";
}

bool PartMatcher::MatchesName(std::string_view name) const {
  return name == f_parts || (f_wildcard && engine::MatchesPattern(name, f_parts));
}

}  // namespace Orvane
