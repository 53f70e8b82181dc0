/*
 * Completes the figure records after their rows are read and builds the asset names they use.
 * SetData makes the name stems from the IDs, SetReference links the other tables, and
 * AnalsysFileNames then calls each name getter once to fill the fileNames cache. A getter builds a
 * name only while its cache entry is empty, so a finished name does not follow later changes to
 * the record. An empty result means that the parts for the name are missing.
 */
#include "masterdata/Figures.h"

#include "engine/Numbers.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"

using engine::FormatText;
using engine::ToText;

namespace Orvane {

void CharacterAnimationInfo::SetData(Rows& row) {
  row.Read(this);
  // The number is padded to three digits: pose 7 becomes animation_10007.
  for (AnimationInfo& animation : animations) animation.animationName = "animation_10" + ToText(animation.poseNo, "D3");
}

// Must run before the figures are linked: their body model name is reached through this pointer
// and stays empty while it is null.
void CharacterUniformInfo::SetReference(const RecordList<CharacterUniformInfo>& list) {
  for (CharacterUniformInfo* uniform : list)
    uniform->bodyModelInfo = Data::GetCharacterBodyModelInfo(uniform->bodyModelID);
}

void CharacterFigureInfo::SetData(Rows& row) {
  row.Read(this);
  // Lets cell n of BODY_COLOR go to color n, though the four colors are separate fields.
  Color* colors[] = {&bodyEditColor0, &bodyEditColor1, &bodyEditColor2, &bodyEditColor3};
  for (int32_t n = 0; n < std::ssize(colors); ++n) *colors[n] = Color(row.Text("BODY_COLOR", n));
  // The head and the animations go by fileID, the two pictures by ID: with file ID 10201 and ID 5
  // these are head_10201 and seal_5.
  headModelName = "head_" + fileID;
  poseAnimationControllerName = "player_" + fileID;
  sealTextureName = "seal_" + ToText(ID);
  teamEditFigureTextureName = "figure_" + ToText(ID);
}

void CharacterFigureInfo::SetReference(const RecordList<CharacterFigureInfo>& list) {
  for (CharacterFigureInfo* figure : list) {
    figure->sizeInfo = Data::GetCharacterSizeInfo(figure->sizeType);
    figure->characterAnimationInfo = Data::GetCharacterAnimationInfo(figure->animationID);
    figure->characterUniformInfo = Data::GetCharacterUniformInfo(figure->uniformID);
    figure->signInfo = Data::GetSignInfo(figure->signID);
    // An empty cell is bare, and no accessory whose name has been forgotten: else everybody would wear that.
    for (size_t n = 0; n < figure->accessories.size(); ++n)
      figure->accessoriesInfos[n] = figure->accessories[n].empty() ? nullptr : Data::GetAccessoriesInfo(figure->accessories[n]);
    // Has to come last, because the names are built from the links made above.
    figure->AnalsysFileNames();
  }
}

namespace {
/// The number that groups the figure's files: the first five digits of its file ID.
std::optional<int32_t> FileNumber(std::string_view fileID) {
  // A shorter ID gives no number, and names that need a folder then stay empty. Text after the
  // fifth digit is ignored here: 10234_a gives 10234.
  constexpr size_t DIGITS = 5;
  return fileID.size() < DIGITS ? std::nullopt : engine::ParseNumber<int32_t>(fileID.substr(0, DIGITS));
}

/// Models and animations: 10201 to 10300 share the folder 10201.
std::string HundredGroup(int32_t number) { return ToText(100 * ((number - 1) / 100 % 1000) + 1, "D5"); }
/// Pictures: 10201 to 10210 share the folder 10201.
std::string TenGroup(int32_t number) { return ToText(number - (number - 1) % 10, "D5"); }

/// 0 to 2 for the sizes of a picture.
int32_t SizeIndex(Define::TextureSize size) {
  // Sizes other than X256 and X512 count as the smallest.
  return size == Define::TextureSize::X256 ? 1 : size == Define::TextureSize::X512 ? 2 : 0;
}
// Doubles 128 once per step: index 0, 1 and 2 give _128, _256 and _512.
std::string SizeSuffix(int32_t index) { return "_" + ToText(128 << index); }
}  // namespace

void CharacterFigureInfo::AnalsysFileNames() {
  using Size = Define::TextureSize;
  // The getters are called only for what they store in fileNames; their results are dropped.
  for (Size size : {Size::X128, Size::X256, Size::X512}) GetThumbnailTextureName(size), GetSealTextureName(size);
  GetBodyModelName();
  GetHeadModelName();
  GetBodyPoseAnimationControllerName();
  GetHeadPoseAnimationControllerName();
  for (int32_t type = 0; type < 4; ++type) GetUniformTextureName(static_cast<Define::TextureType>(type));
  GetUniformNumberTextureName();
  for (int32_t n = 0; n < std::ssize(accessories); ++n) GetAccessoryModelName(n);
  GetSignTextureName();
}

const std::string& CharacterFigureInfo::GetThumbnailTextureName(Define::TextureSize textureSize) {
  const int32_t index = SizeIndex(textureSize);
  // The index serves as the resource type directly, which works because the three thumbnails are
  // the first entries of ResourceType.
  std::string& name = fileNames[static_cast<ResourceType>(index)];
  // With file ID 10234, ID 7 and X256 the name ends in 10231/figure_7_256.
  if (const auto number = FileNumber(fileID); name.empty() && number)
    name = "Textures/Players/Thumbnails/" + TenGroup(*number) + "/" + teamEditFigureTextureName + SizeSuffix(index);
  return name;
}

const std::string& CharacterFigureInfo::GetSealTextureName(Define::TextureSize textureSize) {
  const int32_t index = SizeIndex(textureSize);
  // Skips the thumbnails to reach the seal of the same size; both kinds of picture share a folder.
  std::string& name = fileNames[static_cast<ResourceType>(+ResourceType::SealTextureX128 + index)];
  if (const auto number = FileNumber(fileID); name.empty() && number)
    name = "Textures/Players/Thumbnails/" + TenGroup(*number) + "/" + sealTextureName + SizeSuffix(index);
  return name;
}

const std::string& CharacterFigureInfo::GetBodyModelName() {
  std::string& name = fileNames[ResourceType::BodyModel];
  // The model belongs to the uniform, not to the figure, so both links are needed.
  if (name.empty() && characterUniformInfo != nullptr && characterUniformInfo->bodyModelInfo != nullptr)
    name = "ModelPrefabs/Players/Bodies/" + characterUniformInfo->bodyModelInfo->modelFileName;
  return name;
}

const std::string& CharacterFigureInfo::GetHeadModelName() {
  std::string& name = fileNames[ResourceType::HeadModel];
  if (const auto number = FileNumber(fileID); name.empty() && number)
    name = "ModelPrefabs/Players/Heads/" + HundredGroup(*number) + "/" + headModelName;
  return name;
}

const std::string& CharacterFigureInfo::GetBodyPoseAnimationControllerName() {
  std::string& name = fileNames[ResourceType::BodyPoseAnimation];
  if (const auto number = FileNumber(fileID); name.empty() && number)
    name = "Mecanims/Models/Players/Bodies/" + HundredGroup(*number) + "/" + poseAnimationControllerName;
  return name;
}

const std::string& CharacterFigureInfo::GetHeadPoseAnimationControllerName() {
  std::string& name = fileNames[ResourceType::HeadPoseAnimation];
  // Not every head has an animation. Without one the name stays empty, which tells callers that
  // there is nothing to load.
  if (const auto number = FileNumber(fileID); name.empty() && number && existsHeadAnimation)
    name = "Mecanims/Models/Players/Heads/" + HundredGroup(*number) + "/" + poseAnimationControllerName;
  return name;
}

const std::string& CharacterFigureInfo::GetUniformTextureName(Define::TextureType textureType) {
  constexpr std::string_view SUFFIXES[] = {"", "_normal", "_mask", "_specular"};
  // Values outside the four types fall to the nearest end, so the index fits SUFFIXES and the run
  // of uniform entries in ResourceType. Those two must keep the same order.
  const int32_t index = std::clamp(+textureType, 0, 3);
  std::string& name = fileNames[static_cast<ResourceType>(+ResourceType::UniformTexture + index)];
  if (name.empty() && characterUniformInfo != nullptr)
    name = "Textures/Players/Uniforms/" + characterUniformInfo->textureFileName + std::string(SUFFIXES[index]);
  return name;
}

const std::string& CharacterFigureInfo::GetUniformNumberTextureName() {
  std::string& name = fileNames[ResourceType::UniformNumberTexture];
  // Number 7 gives uniform_number_007. A missing uniform, one that shows no number, or a number of
  // 0 or less gives xxx.
  const bool shown = characterUniformInfo != nullptr && characterUniformInfo->shownUniformNumber && uniformNumber > 0;
  // Stored even when no uniform is linked, so a call before SetReference would fix xxx for good.
  if (name.empty()) name = "Textures/Players/Numbers/uniform_number_" + (shown ? ToText(uniformNumber, "D3") : "xxx");
  return name;
}

const std::string& CharacterFigureInfo::GetAccessoryModelName(int32_t index) {
  // Static, because the function returns a reference and an index out of range has no cache entry
  // to refer to.
  static const std::string NONE;
  if (index < 0 || index >= std::ssize(accessoriesInfos)) return NONE;
  // ResourceType has five accessory entries, so a sixth accessory would land on SignTexture.
  std::string& name = fileNames[static_cast<ResourceType>(+ResourceType::AccessoryModel00 + index)];
  const AccessoriesInfo* accessory = accessoriesInfos[index];
  if (name.empty() && accessory != nullptr && !accessory->fileName.empty())
    name = "ModelPrefabs/Players/Accessories/" + accessory->fileName;
  return name;
}

const std::string& CharacterFigureInfo::GetSignTextureName() {
  std::string& name = fileNames[ResourceType::SignTexture];
  // The sheet's name is used as it stands, with no folder put in front.
  if (name.empty() && signInfo != nullptr) name = signInfo->fileName;
  return name;
}

}  // namespace Orvane
