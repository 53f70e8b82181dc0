/*
 * Collects the entry conditions of an event and tests a team against one of them at a time. IsMet
 * splits the type of a condition into a kind and a flag for its forbidden form. Kinds that concern
 * the team as a whole are answered on the spot; for the others Count is summed over the members,
 * and hands the kinds it does not list to CountFeatures. Nothing here changes the team or the save
 * data.
 */
#include "screens/convention/EntryConditions.h"

#include "engine/Numbers.h"
#include "framework/DefineTypes.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "masterdata/Rankings.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"

#include <algorithm>

namespace Orvane::EntryConditions {

using Define::CharacterFeatureType;
using Type = Define::MiniConventionType;

namespace {

// A cell that cannot be read as a number becomes -1 and raises no error.
int32_t ToInteger(const std::string& cell) { return engine::ParseNumber<int32_t>(cell).value_or(-1); }

/// Kinds that look at the members' features stand in the order of these, two for each.
int32_t CountFeatures(const CharacterInfo& member, Type kind, int32_t argument) {
  if (member.featureInfo == nullptr) return 0;
  // Halving the distance skips the forbidden twin of each kind: a kind 4 after HairStyle gives the
  // feature type 2 after HairStyle. Both enums must keep the same order for this to hold.
  const auto type = static_cast<CharacterFeatureType>(+CharacterFeatureType::HairStyle + (+kind - +Type::HairStyle) / 2);
  return static_cast<int32_t>(std::ranges::count_if(
      member.featureInfo->features, [=](const auto& feature) { return feature.type == type && feature.argument == argument; }));
}

/// How often the member has what is wanted.
int32_t Count(const CharacterInfo& member, Type kind, const std::string& wanted) {
  const int32_t value = ToInteger(wanted);
  switch (kind) {
    case Type::School: return member.schoolNo == value;
    case Type::Attrib: return +member.attribute == value;
    case Type::Position: return +member.fieldPosition == value;
    case Type::Sex: return +member.sex == value;
    case Type::Series: return +member.series == value;
    case Type::UniformNumber: return member.uniformNumber == value;
    case Type::Affiliation: return member.affiliationNo == value;
    case Type::BodyHeight: return +member.bodyHeight == value;
    case Type::BodyShape: return +member.bodyShape == value;
    case Type::Rank: {
      // The record of a base character knows no rarity: it grows with the player's own.
      const auto own = Work().serverSaveData->GetCharacterEntity(member.ID);
      // A member whom the player does not have counts as 0.
      return own != nullptr && +own->rarity() == value;
    }
    // Compares the cell itself, as a subtitle is text and not a number.
    case Type::Subtitle: return member.subtitle == wanted;
    default: return CountFeatures(member, kind, value);
  }
}

/// Whoever waits on the bench has no place on the pitch.
Define::FieldPosition GetPlace(const TeamEntity& team, int32_t characterID) {
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(team.formationID);
  const int32_t place = team.GetFieldPositionIndex(characterID);
  // Two steps: the place in the team gives the position index the team has stored, and the
  // formation turns that into a field position.
  return formation == nullptr || place == -1
             ? Define::FieldPosition::None
             : formation->GetFieldPosition(team.fieldPositionIndexs[static_cast<size_t>(place)]);
}

}  // namespace

std::vector<const MiniConventionEntryInfo*> Find(const RankingInfo& event) {
  std::vector<const MiniConventionEntryInfo*> conditions;
  const MiniConventionEntryInfoSet* set = Data::GetMiniConventionTypeInfoSet(event.entryConditionSetID);
  // No set means an empty list, so there is nothing for a team to fail.
  if (set == nullptr) return conditions;
  for (const int32_t ID : set->typeParams)
    if (const MiniConventionEntryInfo* condition = Data::GetMiniConventionTypeInfo(ID)) conditions.push_back(condition);
  return conditions;
}

bool IsMet(const MiniConventionEntryInfo& condition, const TeamEntity& team, int32_t mainPower, int32_t teamPower) {
  if (condition.type <= Type::None || condition.type >= Type::Num) return true;
  // Kinds come in pairs: what is wanted, and what is forbidden.
  const bool forbidden = +condition.type % 2 == 1;
  // Even types are wanted and odd ones forbidden: type 7 becomes kind 6 with the flag set.
  const auto kind = static_cast<Type>(+condition.type - forbidden);
  const int32_t value = ToInteger(condition.typeParams[0]), number = ToInteger(condition.typeParams[1]);
  const auto& members = team.memberIDs;
  switch (kind) {
    case Type::SchoolYear:
    case Type::Manager:
    case Type::Formation:
    case Type::Tactics: return true;
    // Here the second cell is the ID of a member and the first a field position. The member must
    // be in the team in both forms; the flag only turns round the test of the position.
    case Type::PositionId:
      return std::ranges::any_of(members, [number](int32_t ID) { return ID == number; }) &&
             (+GetPlace(team, number) == value) != forbidden;
    // The limit itself is allowed either way: with 5000, a power of exactly 5000 passes both
    // forms.
    case Type::TeamPowerUnder: return forbidden ? teamPower >= value : teamPower <= value;
    case Type::MainPowerUnder: return forbidden ? mainPower >= value : mainPower <= value;
    case Type::Coach: return (team.coachID == value) != forbidden;
    default: break;
  }
  int32_t count = 0;
  // One member can add more than 1 if several features match. IDs without a character record are
  // skipped.
  for (const int32_t ID : members)
    if (const CharacterInfo* member = Data::GetCharacterInfo(ID)) count += Count(*member, kind, condition.typeParams[0]);
  if (forbidden) return count == 0;
  // One matching uniform number is enough, whatever the second cell says. Other kinds need the
  // number in it: with 3 wanted, a count of 2 fails.
  return count >= (kind == Type::UniformNumber ? 1 : number);
}

}  // namespace Orvane::EntryConditions
