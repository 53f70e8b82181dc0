/*
 * Describes a pitch and what belongs to it: scenery, ball, shadows, gimmicks and how keepers slow
 * a shot. Most records are filled straight from their columns, and a SetData or Create handles
 * those that need scaling, derived IDs, sorting or inheritance. FieldInfo is the hub: its
 * SetReference turns IDs into pointers, so the place, ball and shadow tables must be loaded before
 * it runs.
 */
#pragma once

#include "framework/Color.h"
#include "masterdata/Record.h"

namespace Orvane {

/// The scenery around a pitch.
struct PlaceInfo : Table<PlaceInfo> {
  TABLE(138, PlaceInfo, Common, "place_info", GetPlaceInfo(ID), GetPlaceInfoList)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  // Set by SetData to the same number as ID, not read from a column.
  int32_t fileID = 0;
  std::string fileName;  // no sheet fills it
};

// Plain data without a table or columns; whoever creates one fills it by hand.
struct ModelInfo {
  int32_t ID = 0;
  std::string name;
  std::string fileName;
};

struct BallInfo : Table<BallInfo> {
  TABLE(134, BallInfo, Common, "ball_info", GetBallInfo(ID), GetBallInfoList)
  RULE_COLUMNS(RADIUS, WEIGHT, FRICTION, RESTITUTION)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  // These four are read by hand in SetData. All but the weight are divided by 100 there, so they
  // are fractions by the time anyone reads them.
  float radius = 0;
  float weight = 0;
  float dynamicFriction = 0;
  float restitution = 0;
};

/// How the match's lamp draws one kind of shadow.
struct FieldShadowInfo : Table<FieldShadowInfo> {
  TABLE(139, FieldShadowInfo, Common, "field_shadow_info", GetFieldShadowInfo(ID), GetFieldShadowInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(FAR) float farClipPlane = 0;
  COLUMN(ASPECT_RATIO) float aspectRatio = 0;
  COLUMN(HEIGHT) float height = 0;
  COLUMN(POSITION_X) float positionX = 0;
  COLUMN(POSITION_Y) float positionY = 0;
  COLUMN(POSITION_Z) float positionZ = 0;
  COLUMN(ROTATION_X) float rotationX = 0;
  COLUMN(ROTATION_Y) float rotationY = 0;
  COLUMN(ROTATION_Z) float rotationZ = 0;
  COLUMN(TEXTURE_NAME) std::string textureName;
};

/// A pitch. Frictions and restitutions are in hundredths.
struct FieldInfo : Table<FieldInfo> {
  TABLE(135, FieldInfo, Common, "field_info", GetFieldInfo(ID), GetFieldInfoList)
  static void SetReference(const RecordList<FieldInfo>& list);
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(WEATHER) int32_t weather = 0;
  COLUMN(BAD_STATUS) int32_t abnormalState = 0;
  COLUMN(ANNOUNCER_ID) int32_t announcerID = 0;
  // Kept as the sheet's whole numbers, unlike the ball's, which are scaled on reading: 35 here and
  // 0.35 there are the same amount. Convert before combining the two.
  COLUMN(WALL_FRICTION) int32_t wallDynamicFriction = 0;
  COLUMN(WALL_RESTITUTION) int32_t wallRestitution = 0;
  COLUMN(FLOOR_FRICTION) int32_t floorDynamicFriction = 0;
  COLUMN(FLOOR_RESTITUTION) int32_t floorRestitution = 0;
  COLUMN(CORNER_FRICTION) int32_t cornerDynamicFriction = 0;
  COLUMN(CORNER_RESTITUTION) int32_t cornerRestitution = 0;
  COLUMN(PLACE_ID) int32_t placeID = 0;
  COLUMN(DITHER_WIDTH) int32_t ditherWidth = 0;
  COLUMN(DITHER_HEIGHT) int32_t ditherHeight = 0;
  COLUMN(DITHER_SIZE) int32_t ditherSize = 0;
  COLUMN(GOAL_CLIP_DITHER_ENABLED) bool goalClipDitherEnabled = false;
  COLUMN(BALL_ID) int32_t ballID = 0;
  COLUMN(SHADOW_COLOR) Color shadowColor = Color::white();
  // Index n matches index n of fieldShadowInfos, so both arrays must keep the same length and
  // order.
  COLUMN(FIELD_SHADOW_ID) std::array<int32_t, 5> fieldShadowIDs{};  // figure, item, ball, medal, clip
  COLUMN(FILE_NAME) std::string fileName;
  // The last seven digits of ID, so fields whose IDs differ only in higher digits share one file
  // number.
  int32_t fileID = 0;
  // This and the links below are null until SetReference runs, and the records are not owned.
  const PlaceInfo* placeInfo = nullptr;
  const BallInfo* ballInfo = nullptr;
  std::array<const FieldShadowInfo*, 5> fieldShadowInfos{};
};

/// How much a keeper slows a shot down, by rarity, from a catch power on.
struct BallSpeedDownInfo {
  TABLE(50, BallSpeedDownInfo, Common2, "ball_speed_down_info", GetBallSpeedDownInfo)
  /// The highest catch power comes first.
  static void Create(RecordList<BallSpeedDownInfo>& list);

  // A lower bound. Walking the sorted list, the first entry not above the keeper's power applies:
  // with 300, 200 and 100, a power of 250 lands on 200. In another order the walk would stop too
  // early.
  COLUMN(CATCH_POWER) int32_t catchPower = 0;
  COLUMN(SPEED_DOWN_RATE) engine::EnumArray<Define::Rarity, float> speedDownRates;
};

/// Something on the pitch: an item, a bumper, a guard. Empty cells take the value of the base row.
struct GimmickInfo {
  TABLE(136, GimmickInfo, Common, "gimmick_info", GetGimmickInfo(ID), GetGimmickInfoList)
  static void Create(RecordList<GimmickInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  // -1 means no base. Otherwise it names a row higher up in the same sheet, whose values are
  // copied before the filled cells overwrite them.
  COLUMN(BASE_ID) int32_t baseID = 0;
  COLUMN(HP) int32_t stamina = 0;
  COLUMN(TYPE) Define::GimmickType type{};
  COLUMN(DATA_TYPE) Define::GimmickDataType dataType{};
  COLUMN(SKILL) Define::GimmickSkill skill{};
  COLUMN(SKILL_PARAM) int32_t skillParam = 0;
  COLUMN(COLLISION_SHAPE) Define::CollisionShape collisionShape{};
  // What the three numbers mean depends on collisionShape, so change them together.
  COLUMN(COLLISION_SHAPE_PARAM) std::array<int32_t, 3> collisionShapeParams{};
  COLUMN(WEIGHT) int32_t weight = 0;
  COLUMN(FRICTION) int32_t dynamicFriction = 0;  // in hundredths
  COLUMN(RESTITUTION) int32_t restitution = 0;
  COLUMN(PARAM) std::array<int32_t, 6> parameters{};  // by type
};

struct EntryGimmickListInfo : Table<EntryGimmickListInfo> {
  TABLE(137, EntryGimmickListInfo, Common, "gimmick_list_info", GetEntryGimmickListInfo(ID))
  static constexpr int GIMMICK_ID_NUM = 10;


  COLUMN(ID) int32_t ID = 0;
  // Plain IDs with no pointers beside them; each gimmick has to be looked up separately.
  COLUMN(GIMMICK_ID) std::array<int32_t, GIMMICK_ID_NUM> gimmickIDs{};
};

// Carries nothing but an ID, so the row's presence is the information.
struct FriendBattleFieldInfo : Table<FriendBattleFieldInfo> {
  TABLE(142, FriendBattleFieldInfo, Common, "friend_battle_field_info", GetFriendBattleFieldInfoList)

  COLUMN(ID) int32_t ID = 0;
};

}  // namespace Orvane
