/*
 * Writes relay records as text, hashes a ServerConfig and copies a Stage without its path. The
 * Shown helpers turn optional values and object types into text first, so the format strings need
 * no cases of their own. Nothing here changes the record it is called on.
 */
#include "relay/Records.h"

#include "engine/Numbers.h"
#include "engine/Wrap.h"
#include "relay/Messages.h"

#include <functional>

namespace Kelo {
namespace {

template <class T>
std::string Shown(const std::optional<T>& value) {
  return value ? engine::ToText(*value) : std::string();
}

// Falls back to the number when the enum has no name for the value.
std::string Shown(kelo::protocol::ObjectType type) {
  const char* name = kelo::protocol::EnumNameObjectType(type);
  return *name ? name : engine::ToText(+type);
}

}  // namespace

// Comes to (961 + hash) * 31 + Port. The steps go through Wrap because the hash may fill all 32
// bits, and plain signed overflow is undefined.
int32_t ServerConfig::GetHashCode() const {
  constexpr int32_t PRIME = 31;
  const auto address = static_cast<int32_t>(std::hash<std::string>()(Address));
  return engine::Wrap::Add(engine::Wrap::Mul(engine::Wrap::Add(PRIME * PRIME, address), PRIME), Port);
}

std::string Handle::ToString() const {
  return engine::FormatText("[Handle: Uuid1={0}, Uuid2={1}, ObjectType={2}]", Uuid1, Uuid2, Shown(ObjectType));
}

std::string ObjectId::ToString() const {
  // The cast goes by number, so both enums must keep the same values.
  return engine::FormatText("[ObjectId: Type={0}, Value={1}]", Shown(kelo::protocol::ObjectType(Type)), Value);
}

std::string Avatar::ToString() const { return engine::FormatText("[Avatar: Id={0}, X={1}, Y={2}]", Id.ToString(), X, Y); }

std::string StageOption::ToString() const {
  return engine::FormatText(
      "[StageOption: Locked={0}, Capacity={1}, NotifyPlayerLeave={2}, HasPassphrase={3}, AvatarEventPublishCycle={4}, "
      "FindableInWorld={5}]",
      Shown(Locked), Shown(Capacity), Shown(NotifyPlayerLeave), Passphrase.has_value(), Shown(AvatarEventPublishCycle),
      Shown(FindableInWorld));
}

Stage Stage::Clone() const {
  Stage copy = *this;
  copy.StagePath.reset();
  return copy;
}

std::string Stage::ToString() const {
  // A missing path shows as null, an empty one as nothing, and the parts a and b as a/b.
  std::string path = StagePath ? "" : "null";
  if (StagePath)
    for (const std::string& part : *StagePath) path += (path.empty() ? "" : "/") + part;
  return engine::FormatText("[Stage: Id={0}, CreateadAt={1}, NumPlayers={2}, NumPlayersInTree={3}, StagePath={4}, Option={5}]",
                            Id, Shown(CreatedAt), Shown(NumPlayers), Shown(NumPlayersInTree), path,
                            Option ? Option->ToString() : "null");
}

}  // namespace Kelo
