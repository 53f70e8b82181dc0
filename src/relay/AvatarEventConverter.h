#pragma once

#include "relay/Records.h"

namespace Kelo::Internal {

/// Servers tell how far avatars move; this remembers where they are.
class AvatarEventConverter {
 public:
  void OnInitialized(const AvatarSet& avatarSet);
  /// Turns moves into positions. An avatar that is not known yet starts from 0, 0.
  AvatarEvents OnChanged(const RawAvatarEvents& avatarEvents);

 private:
  struct Position {
    int32_t x = 0, y = 0;
  };
  engine::OrderedMap<std::string, Position> f_currentAvatarMap;
};

}  // namespace Kelo::Internal
