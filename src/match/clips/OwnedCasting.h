#pragma once

#include "match/clips/BaseClipDirector.h"

#include <memory>

namespace Orvane {

class CharacterEntity;

using OwnedCharacters = std::vector<std::shared_ptr<CharacterEntity>>;

/// Who of a player's characters could act in a clip that a menu shows, by the number of the role: the first who fits. The
/// first of all has chosen the clip. A role for which nobody is left is missing in the answer.
std::map<int32_t, std::shared_ptr<CharacterEntity>> CastOwnedCharacters(const BaseClipDirector::ActorInfos& roles,
                                                                        OwnedCharacters candidates,
                                                                        const SpecialMovePartnerConditionInfo* partnerInfo,
                                                                        Define::ActorType actorType);

}  // namespace Orvane
