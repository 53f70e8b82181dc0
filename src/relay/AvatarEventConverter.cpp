/*
 * Adds up the moves of each avatar by its ID, starting from the first list, and puts the sums in
 * place of the moves.
 */
#include "relay/AvatarEventConverter.h"

#include "engine/Wrap.h"

namespace Kelo::Internal {

void AvatarEventConverter::OnInitialized(const AvatarSet& avatarSet) {
  f_currentAvatarMap.clear();
  for (const Avatar& avatar : avatarSet.Avatars) f_currentAvatarMap[avatar.Id.Value] = {avatar.X, avatar.Y};
}

AvatarEvents AvatarEventConverter::OnChanged(const RawAvatarEvents& avatarEvents) {
  AvatarEvents result = avatarEvents;
  for (AvatarEvents::ChangeSet& change : result.ChangeSets) {
    Position& position = f_currentAvatarMap[change.AvatarId];
    // An ID created anew does not go on from its old place.
    if (change.Created) position = {};
    position = {engine::Wrap::Add(position.x, change.X), engine::Wrap::Add(position.y, change.Y)};
    change.X = position.x;
    change.Y = position.y;
    // Last, because position refers into this entry.
    if (change.Deleted) f_currentAvatarMap.Remove(change.AvatarId);
  }
  return result;
}

}  // namespace Kelo::Internal
