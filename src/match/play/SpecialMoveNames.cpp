/*
 * Builds the resource names of a special move's clip from its master data: telop, clip prefab,
 * timelines, sound sheet and highgrade texture. The single builders depend only on their arguments
 * and give an empty text for a null clip. GetResourceNames looks up the clip by move and character
 * and collects the names of all but the highgrade texture.
 */
#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "match/play/SpecialMove.h"

namespace Orvane {

using Define::ClipBranchDirection;
using Define::ClipBranchType;
using engine::ToText;

namespace {

// Two-way branches know only left and not left, so Front and None also give "_right". The
// three-way branch gives no suffix for None.
std::string_view GetBranchSuffix(ClipBranchType branchType, ClipBranchDirection direction) {
  switch (branchType) {
    case ClipBranchType::DominantFoot:
    case ClipBranchType::ShootedDirectionLeftAndRight: return direction == ClipBranchDirection::Left ? "_left" : "_right";
    case ClipBranchType::ShootedDirectionLeftAndRightAndFront:
      switch (direction) {
        case ClipBranchDirection::Left: return "_left";
        case ClipBranchDirection::Right: return "_right";
        case ClipBranchDirection::Front: return "_center";
        default: return {};
      }
    default: return {};
  }
}

}  // namespace

std::string SpecialMove::GetTelopEffectPrefabName(SpecialMoveClipInfo* clipInfo, Define::MainSeries telopSeries) {
  if (clipInfo == nullptr) return {};
  // The last digit is cleared to make room for the series. ID 1234 becomes 1230, and series 3
  // makes it 1233. Dummy data, a series outside the list or one without its own telop keeps 1230.
  int32_t number = clipInfo->ID - clipInfo->ID % 10;
  const auto& series = clipInfo->existsTelopResources;
  if (!clipInfo->usedDummyData && +telopSeries >= 0 && static_cast<size_t>(+telopSeries) < series.size() && series[+telopSeries])
    number += +telopSeries;
  return "MenuPrefabs/Telops/" + clipInfo->baseDirectoryName() + "/effect_telop_" + ToText(number);
}

std::string SpecialMove::GetClipPrefabName(SpecialMoveClipInfo* clipInfo) {
  if (clipInfo == nullptr) return {};
  return "SpritePrefabs/Effects/" + clipInfo->directoryName() + "/effect_special_" +
         (clipInfo->usedDummyData ? "dummy" : ToText(clipInfo->fileID));
}

std::string SpecialMove::GetTimelineName(SpecialMoveClipInfo* clipInfo, ClipBranchDirection clipBranchDirection) {
  if (clipInfo == nullptr) return {};
  const std::string start = "Timelines/" + clipInfo->directoryName() + "/timeline_special_";
  // Dummy clips have one timeline for all directions, hence no suffix.
  if (clipInfo->usedDummyData) return start + "dummy";
  return start + ToText(clipInfo->fileID) + std::string(GetBranchSuffix(clipInfo->branchType, clipBranchDirection));
}

std::string SpecialMove::GetSoundSheetName(const SpecialMoveClipInfo* clipInfo) {
  if (clipInfo == nullptr) return {};
  // Ten moves share a sheet, named after the first.
  const int32_t number = clipInfo->fileID % 10'000'000 / 100;
  // Numbers 21 to 30 all give 21: for 30, (30 - 1) % 10 is 9, and 30 - 9 is 21. Subtracting 1
  // first keeps 30 with its own ten.
  return "Sounds/SE_SP_" + ToText(number - (number - 1) % 10);
}

std::string SpecialMove::GetTelopEffectHighgradeTextureName(const SpecialMoveClipInfo* clipInfo, int32_t highgradeStage) {
  if (clipInfo == nullptr || clipInfo->highgradeLine == Define::SpecialMoveHighgradeLine::None) return {};
  const SpecialMoveGradeInfo* grades = clipInfo->specialMoveGradeInfo;
  // Missing grades or a stage outside the list mean that there is no texture, just like the entry
  // -1 below.
  if (grades == nullptr || highgradeStage < 0 || static_cast<size_t>(highgradeStage) >= grades->stages.size()) return {};
  const int32_t texture = grades->stages[static_cast<size_t>(highgradeStage)];
  return texture == -1 ? std::string() : "Textures/Highgrades/texture_highgrade_" + ToText(texture, "D2");
}

// The character's series picks both the clip and the telop. The result is empty if character, move
// or clip is missing, and otherwise has seven entries: telop, prefab, four timelines and sound
// sheet.
std::vector<std::string> SpecialMove::GetResourceNames(int32_t specialMoveID, int32_t usedCharacterID) {
  const CharacterInfo* character = Data::GetCharacterInfo(usedCharacterID);
  const SpecialMoveInfo* move = Data::GetSpecialMoveInfo(specialMoveID);
  SpecialMoveClipInfo* clip =
      character == nullptr || move == nullptr ? nullptr : move->GetSpecialMoveClipInfo(character->mainSeries);
  if (clip == nullptr) return {};
  std::vector<std::string> names{GetTelopEffectPrefabName(clip, character->mainSeries), GetClipPrefabName(clip)};
  // The direction is not known yet, so every one is asked for. Clips without branches then give
  // the same timeline name four times, and the list is not freed of duplicates.
  for (const auto direction :
       {ClipBranchDirection::Left, ClipBranchDirection::Right, ClipBranchDirection::Front, ClipBranchDirection::None})
    names.push_back(GetTimelineName(clip, direction));
  names.push_back(GetSoundSheetName(clip));
  return names;
}

}  // namespace Orvane
