/*
 * Describes a character's look: the figure itself and the body model, uniform, animations,
 * accessories and sign it refers to. A figure row holds IDs and names; linking turns them into
 * pointers, after which the asset names are built into one cache indexed by ResourceType. Uniforms
 * must be linked to their body models before the figures are, since a figure reaches its body
 * model through its uniform.
 */
#pragma once

#include "framework/Color.h"
#include "masterdata/Record.h"

namespace Orvane {

// Only pointers to these are held, so the declarations are enough here.
struct CharacterBaseInfo;
struct CharacterSizeInfo;

/// Where an accessory sits when it follows no body part.
enum class FigureHookPoint : int32_t {
  // The numbers come from the HOOK_POINT column, so the order and the gap at 8 and 9 must stay.
  // Num is 18, one past LegRight, and not the count of hook points.
  None = -1, Top, EyeLeft, EyeRight, Mouth, Forehead, EarLeft, EarRight, Neck, Back = 10, NeeLeft, NeeRight, Hip,
  HandLeft, HandRight, LegLeft, LegRight, Num
};

struct CharacterBodyModelInfo : Table<CharacterBodyModelInfo> {
  TABLE(76, CharacterBodyModelInfo, Common2, "character_body_model_info", GetCharacterBodyModelInfo(ID),
        GetCharacterBodyModelInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(FILE_NAME) std::string modelFileName;
};

struct CharacterAnimationInfo : Table<CharacterAnimationInfo> {
  TABLE(75, CharacterAnimationInfo, Common2, "character_animation_info", GetCharacterAnimationInfo(ID),
        GetCharacterAnimationInfoList)
  struct AnimationInfo {
    // Only this number is read from the sheet; SetData makes the name from it.
    int32_t poseNo = 0;
    std::string animationName;
  };

  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(POSE_NO, poseNo) std::array<AnimationInfo, 7> animations;
};

struct CharacterUniformInfo : Table<CharacterUniformInfo> {
  TABLE(78, CharacterUniformInfo, Common2, "character_uniform_info", GetCharacterUniformInfo[ID],
        GetCharacterUniformInfoList)
  static void SetReference(const RecordList<CharacterUniformInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXTURE_FILE_NAME) std::string textureFileName;
  COLUMN(BODY_MODEL_ID) int32_t bodyModelID = 0;
  // Not enough by itself: the figure also needs a uniform number above 0, or the placeholder
  // texture is used.
  COLUMN(UNIFORM_NUMBER_SHOWN) bool shownUniformNumber = false;
  COLUMN(UNIFORM_NUMBER_COLOR) Color uniformNumberColor = Color::white();
  COLUMN(CAPTAIN_MARK_SHOWN) bool canCaptainMarkShown = false;
  COLUMN(RIM_LIGHT_COLOR) Color rimRightColor = Color::white();
  COLUMN(RIM_LIGHT_POWER) int32_t rimRightPower = 0;
  COLUMN(RIM_LIGHT_CONDITION) int32_t rimRightCondition = 0;
  // Linked from bodyModelID by SetReference and null before that.
  const CharacterBodyModelInfo* bodyModelInfo = nullptr;
};

struct AccessoriesInfo : Table<AccessoriesInfo> {
  TABLE(74, AccessorriesInfo, Common2, "accessories_info", GetAccessoriesInfo(ID), GetAccessoriesInfo(name),
        GetAccessoriesInfoList)

  COLUMN(ID) int32_t ID = 0;
  // Figures refer to accessories by this name and not by ID, so renaming one here breaks the link
  // for those who wear it.
  COLUMN(NAME) std::string name;
  COLUMN(BODY_PARTS_TYPE) Define::BodyPartsType bodyPartsType{};
  COLUMN(HOOK_POINT) FigureHookPoint hookPoint{};  // counts only without a body part
  COLUMN(FILE_NAME) std::string fileName;
  COLUMN(IN_GAME_HIDDEN) bool hiddenInGame = false;
};

struct SignInfo : Table<SignInfo> {
  TABLE(79, SignInfo, Common2, "sign_info", GetSignInfo(ID), GetSignInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(FILE_NAME) std::string fileName;
};

/// How a character looks. The asset names are put together once, when the tables are linked.
struct CharacterFigureInfo : Table<CharacterFigureInfo> {
  TABLE(77, CharacterFigureInfo, Common2, "character_figure_{series_name}_info", mutable GetCharacterFigureInfo[ID],
        GetCharacterFigureInfoList)
  enum class ResourceType : int32_t {
    // The getters add an index to the first entry of a run: picture sizes, uniform textures,
    // accessories. Each run must stay unbroken and in order, and new entries must not split it.
    ThumbnailTextureX128, ThumbnailTextureX256, ThumbnailTextureX512, SealTextureX128, SealTextureX256, SealTextureX512,
    BodyModel, HeadModel, BodyPoseAnimation, HeadPoseAnimation, UniformTexture, UniformTextureNormal,
    UniformTextureMask, UniformTextureSpecular, UniformNumberTexture, AccessoryModel00, AccessoryModel01,
    AccessoryModel02, AccessoryModel03, AccessoryModel04, SignTexture, Num
  };
  enum class FigureType : int32_t { Model, Thumbnail };
  // Both ends of these ranges are included: 0 to 5 are the thumbnails and seals, and 6 to 20 run
  // from BodyModel to SignTexture. Change them along with the enum.
  static constexpr int RESOURCE_TYPE_2D_START = 0;
  static constexpr int RESOURCE_TYPE_2D_END = 5;
  static constexpr int RESOURCE_TYPE_3D_START = 6;
  static constexpr int RESOURCE_TYPE_3D_END = 20;

  // Named here because no field is bound to the column; SetData reads its four cells by hand.
  RULE_COLUMNS(BODY_COLOR)
  void SetData(Rows& row);
  static void SetReference(const RecordList<CharacterFigureInfo>& list);

  void AnalsysFileNames();
  // This getter and those below are not const, since each may fill its cache entry. The reference
  // points into fileNames and lasts as long as the record.
  const std::string& GetThumbnailTextureName(Define::TextureSize textureSize);
  const std::string& GetSealTextureName(Define::TextureSize textureSize);
  const std::string& GetBodyModelName();
  const std::string& GetHeadModelName();
  const std::string& GetBodyPoseAnimationControllerName();
  const std::string& GetHeadPoseAnimationControllerName();
  const std::string& GetUniformTextureName(Define::TextureType textureType);
  const std::string& GetUniformNumberTextureName();
  const std::string& GetAccessoryModelName(int32_t index);
  const std::string& GetSignTextureName();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(CHARACTER_ID) int32_t characterID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(DOMINANT_FOOT) Define::DominantFoot dominantFoot{};
  COLUMN(MAIN_SERIES) Define::MainSeries mainSeries{};
  COLUMN(SERIES) Define::Series series{};
  COLUMN(UNIFORM_NUMBER) int32_t uniformNumber = 0;
  COLUMN(SIGN_ID) int32_t signID = 0;
  COLUMN(SIZE_TYPE) Define::CharacterSizeType sizeType{};
  // Filled from the cells 0 to 3 of BODY_COLOR; white is only the value before reading.
  Color bodyEditColor0 = Color::white();
  Color bodyEditColor1 = Color::white();
  Color bodyEditColor2 = Color::white();
  Color bodyEditColor3 = Color::white();
  COLUMN(FILE_ID) std::string fileID;  // its first five digits group the files into folders
  COLUMN(HEAD_ANIMATION_EXISTS) bool existsHeadAnimation = false;
  COLUMN(UNIFORM_ID) int32_t uniformID = 0;
  // 1000 stands for the natural size and 1050 for five percent more.
  COLUMN(MODEL_SCALE_X) int32_t modelScaleX = 0;  // in thousandths
  COLUMN(MODEL_SCALE_Y) int32_t modelScaleY = 0;
  COLUMN(MODEL_SCALE_Z) int32_t modelScaleZ = 0;
  COLUMN(ANIMATION_ID) int32_t animationID = 0;
  COLUMN(ACCESSORIES) std::array<std::string, Define::MOUNTING_ACCESSORIES_NUM> accessories;
  COLUMN(CAPTAIN_MARK_SHOWN) bool shownCaptainMark = false;
  COLUMN(DEBUG_MODE_USED) bool usedDebugModel = false;
  COLUMN(COORDINATE_Y) int32_t coordinateY = 0;
  COLUMN(SCALING) int32_t scaling = 0;
  // These four stems are made in SetData and hold no folder; the getters add folder and size.
  std::string headModelName;
  std::string poseAnimationControllerName;
  std::string sealTextureName;
  std::string teamEditFigureTextureName;

  // Links to records of other tables, not owned and null until SetReference runs.
  const CharacterSizeInfo* sizeInfo = nullptr;
  const CharacterAnimationInfo* characterAnimationInfo = nullptr;
  const CharacterUniformInfo* characterUniformInfo = nullptr;
  const SignInfo* signInfo = nullptr;
  // Index n belongs to accessories[n], and an empty cell gives null.
  std::array<const AccessoriesInfo*, Define::MOUNTING_ACCESSORIES_NUM> accessoriesInfos{};
  // Not among the links that SetReference makes, and not const, unlike those above.
  CharacterBaseInfo* characterBaseInfo = nullptr;
  // An empty entry is either not built yet or has nothing to name; a getter tries it again on the
  // next call.
  engine::EnumArray<ResourceType, std::string> fileNames;
};

}  // namespace Orvane
