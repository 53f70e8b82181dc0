/*
 * Describes characters and the tables around them: the person, its variants, the members of the
 * computer's teams, and the skills, bonds and features that belong to a character's ID. Column
 * marks bind fields to sheet columns, and where a plain binding is not enough, SetData finishes
 * the row. Several kinds of row share CharacterInfo, with masks choosing the columns of each.
 * Pointers to other records are empty after reading and are set by the SetReference functions,
 * base characters first, because the other kinds are built from them.
 */
#pragma once

#include "engine/Vector.h"
#include "masterdata/Record.h"

namespace Orvane {

struct CharacterFigureInfo;
struct CharacterVoiceInfo;
struct GrowthBaseInfo;
struct PuppetInfo;

/// The values of a character, or a correction to them. Sheets give the first eight as "PARAM".
struct CharacterParamInfo {
  // The four powers are outside this count. A further value has to be entered in
  // CHARACTER_PARAM_CELLS and in the table that Add uses in Characters.cpp.
  static constexpr int CELL_NUM = 8;

  int32_t GP = 0;
  int32_t TP = 0;
  int32_t KP = 0;  // only armed characters have it
  int32_t SP = 0;  // only soul characters have it
  int32_t stepPointKick = 0;
  int32_t stepPointDribble = 0;
  int32_t stepPointBlock = 0;
  int32_t stepPointCatch = 0;
  // The powers start at zero, and adding a correction leaves them as they are.
  int32_t powerKick = 0;
  int32_t powerDribble = 0;
  int32_t powerBlock = 0;
  int32_t powerCatch = 0;

  /// All but the four powers, which only step points give.
  void Add(const CharacterParamInfo& other);
};

/// The eight by their number, which is the same wherever something counts them.
inline constexpr std::array<int32_t CharacterParamInfo::*, CharacterParamInfo::CELL_NUM> CHARACTER_PARAM_CELLS = {
    &CharacterParamInfo::GP, &CharacterParamInfo::TP, &CharacterParamInfo::KP, &CharacterParamInfo::SP,
    &CharacterParamInfo::stepPointKick, &CharacterParamInfo::stepPointDribble, &CharacterParamInfo::stepPointBlock,
    &CharacterParamInfo::stepPointCatch};

/// An item and how many of it something needs.
struct NeedItem {
  COLUMN(ITEM_ID) int32_t itemID = 0;
  COLUMN(NUM) int32_t count = 0;
};

/// What ranking a character up costs.
struct EvolutionInfo {
  // Sizes the array and also ends the loop in CharacterEvolutionInfo::SetData, so the two cannot
  // drift apart.
  static constexpr int NEED_ITEM_NUM = 3;

  COLUMN(POINT) int32_t needPoint = 0;
  COLUMN(ITEM_ID, itemID) COLUMN(NUM, count) std::array<NeedItem, NEED_ITEM_NUM> needItems;
};

struct CharacterEvolutionInfo : Table<CharacterEvolutionInfo> {
  TABLE(51, CharacterEvolutionInfo, Common2, "character_evolution_info", GetCharacterEvolutionInfo(ID),
        GetCharacterEvolutionInfoList)
  RULE_COLUMNS(ITEM_ID, NUM)

  COLUMN(ID) int32_t ID = 0;
  // Only needPoint is bound here. The items stand under RULE_COLUMNS, which SetData reads by name
  // and number.
  COLUMN(POINT, needPoint) EvolutionInfo evolutionInfo;
  /// Fills the needed items as well.
  void SetData(Rows& row);
};

struct CharacterPhysicsInfo : Table<CharacterPhysicsInfo> {
  // Found by name and not by number: the physics text of a character is this key, and
  // SetReferenceBase turns it into a pointer.
  TABLE(38, CharacterPhysicsInfo, Common2, "character_physics_info", GetCharacterPhysicsInfo(name),
        GetCharacterPhysicsInfoList)

  COLUMN(NAME) std::string name;
  // A value of 35 stands for a friction of 0.35.
  COLUMN(FRICTION) int32_t dynamicFriction = 0;  // in hundredths
  COLUMN(RESTITUTION) int32_t restitution = 0;
};

struct CharacterWeightInfo : Table<CharacterWeightInfo> {
  // Like the physics, found by the name that a character's weight column holds.
  TABLE(42, CharacterWeightInfo, Common2, "character_weight_info", GetCharacterWeightInfo(name),
        GetCharacterWeightInfoList)

  COLUMN(NAME) std::string name;
  COLUMN(WEIGHT) int32_t weight = 0;
};

struct CharacterSizeInfo : Table<CharacterSizeInfo> {
  TABLE(39, CharacterSizeInfo, Common2, "character_size_info", GetCharacterSizeInfo(type), GetCharacterSizeInfoList)

  COLUMN(SIZE_TYPE) Define::CharacterSizeType type{};
  COLUMN(WIDTH) int32_t width = 0;
  COLUMN(HEIGHT) int32_t height = 0;
};

/// One place of a formation, read from its position file.
struct CharacterPositionInfo {
  Define::FieldPosition fieldPosition{};
  int32_t positionX = 0;
  int32_t positionY = 0;
  int32_t positionZ = 0;

  // Converts each axis to a float without scaling. Floats hold whole numbers exactly up to
  // 16,777,216, so ordinary coordinates lose nothing.
  engine::Vector3 GetPosition() const;
};

/// A bond with another character: effect j counts from bond rank j on.
struct KizunaTargetInfo {
  // Sizes both effect arrays. The same place in each belongs to one effect, so places 0 to 7 have
  // to be read as pairs.
  static constexpr int EFFECT_NUM = 8;

  int32_t targetCharacterID = 0;
  std::array<int32_t, EFFECT_NUM> effectIDs{};
  std::array<int32_t, EFFECT_NUM> effectParams{};
  // When set, the target, effects and parameters are overwritten with -1 after reading. The entry
  // keeps its place, so the other bonds do not shift.
  bool kizunaHide = false;
};

// The bonds as one character sees them, found by that character's ID. The opposite direction is
// worked out from them and kept in kizunaPartnerIDList.
struct CharacterKizunaInfo : Table<CharacterKizunaInfo> {
  TABLE(36, CharacterKizunaInfo, Common2, "character_kizuna_{series_name}_info", GetCharacterKizunaInfo[characterID],
        GetCharacterKizunaInfoList)
  int32_t Key() const { return characterID; }
  void SetData(Rows& row);

  COLUMN(ID) int32_t characterID = 0;
  COLUMN(TARGET_ID, targetCharacterID) COLUMN(EFFECT_ID, effectIDs) COLUMN(EFFECT_PARAM, effectParams)
  COLUMN(KIZUNA_HIDE, kizunaHide) std::array<KizunaTargetInfo, Define::KIZUNA_CHARACTER_NUM> kizunaTarget;
};

struct KizunaInfo : Table<KizunaInfo> {
  TABLE(47, KizunaInfo, Common2, "kizuna_info", GetKizunaInfo(ID))

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN(DESCRIPTION) std::string description;
  COLUMN(EFFECT_TYPE) Define::KizunaEffectType effectType{};
  COLUMN(EFFECT_ARGUMENT) int32_t effectArgument = 0;
};

// Characters refer to it by affiliationNo. SetReferenceBase keeps the pointer, while HasFeature
// compares the number itself.
struct AffiliationInfo : Table<AffiliationInfo> {
  TABLE(31, AffiliationInfo, Common2, "affiliation_info", GetAffiliationInfo(no), GetAffiliationInfoList)

  COLUMN(NO) int32_t no = 0;
  COLUMN(NAME) std::string name;
  COLUMN(SERIES) Define::Series series{};
  COLUMN(STICKER_ID) int32_t stickerID = 0;
};

struct AffiliationCategorizeInfo : Table<AffiliationCategorizeInfo> {
  TABLE(32, AffiliationCategorizeInfo, Common2, "affiliation_categorize_info", GetAffiliationCategorizeInfoList)

  COLUMN(SERIES) Define::CharacterBookSeries series{};
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(AFFILIATION_ID) int32_t affiliationID = 0;
};

// Characters refer to it by schoolNo. Variants and team members have that number set to 0, so ask
// their base character for the school.
struct SchoolInfo : Table<SchoolInfo> {
  TABLE(33, SchoolInfo, Common2, "school_info", GetSchoolInfo(no), GetSchoolInfoList)

  COLUMN(NO) int32_t no = 0;
  COLUMN(NAME) std::string name;
};

struct CharacterSeriesInfo : Table<CharacterSeriesInfo> {
  TABLE(52, CharacterSeriesInfo, Common2, "character_series_info")

  COLUMN(SERIES) Define::Series series{};
  COLUMN(TEXTURE_NAME) std::string textureName;
};

struct CharacterFeatureInfo : Table<CharacterFeatureInfo> {
  TABLE(89, CharacterFeatureInfo, Common2, "character_feature_{series_name}_info")
  struct Feature {
    // An entry answers HasFeature only if its type and its argument both match; the two halves of
    // different entries do not combine.
    Define::CharacterFeatureType type{};
    int32_t argument = 0;
  };


  COLUMN(ID) int32_t characterID = 0;
  COLUMN(FEATURE_TYPE, type) COLUMN(FEATURE_ARGUMENT, argument) std::array<Feature, 15> features;
};

/// The skills that a character can release, at the rarity at which each slot opens.
struct CharacterSkillInfo : Table<CharacterSkillInfo> {
  TABLE(40, CharacterSkillInfo, Common2, "character_skill_{series_name}_info", GetCharacterSkillInfo[characterID],
        GetCharacterSkillInfoList)
  static constexpr int SKILL_NUM = 70;
  // Seventy slots in steps of ten span the rarities 1 to 7, so changing either constant alone
  // changes which rarities can occur.
  static constexpr int SKILL_RARITY_NUM = 10;
  static constexpr int NEED_ITEM_NUM = 1;

  struct Skill {
    int32_t flagIndex = 0;  // the slot
    int32_t effectID = 0;
    Define::Rarity rarity{};
    std::array<NeedItem, NEED_ITEM_NUM> needItems;
  };

  RULE_COLUMNS(SKILL_ID, ITEM_ID, ITEM_NUM)
  int32_t Key() const { return characterID; }
  void SetData(Rows& row);

  COLUMN(ID) int32_t characterID = 0;
  // Filled in slot order, so flagIndex rises along the list and the rarity does not fall.
  std::vector<Skill> skillList;  // only slots that hold a skill
};

struct CharacterSpecialSkillInfo : Table<CharacterSpecialSkillInfo> {
  TABLE(41, CharacterSpecialSkillInfo, Common2, "character_special_skill_{series_name}_info",
        GetCharacterSpecialSkillInfo[characterID])
  static constexpr int TARGET_EVENT_ID_NUM = 8;
  static constexpr int SPECIAL_SKILL_NUM = 5;

  int32_t Key() const { return characterID; }

  COLUMN(ID) int32_t characterID = 0;
  COLUMN(TARGET_EVENT_ID) std::array<int32_t, TARGET_EVENT_ID_NUM> eventIDs{};
  COLUMN(ACTIVATE_RARITY) Define::Rarity activateCharacterRarity{};
  COLUMN(SPECIAL_SKILL_ID) std::array<int32_t, SPECIAL_SKILL_NUM> specialSkillIDs{};
  COLUMN(DETAILS) std::array<std::string, TARGET_EVENT_ID_NUM> details;
};

/// When a character enters the book and how its figure stands on its card.
struct CharacterBookInfo : Table<CharacterBookInfo> {
  TABLE(53, CharacterBookInfo, Common2, "character_book_{series_name}_info", GetCharacterBookInfo(characterID),
        GetCharacterBookInfoList)
  static constexpr int MISSION_NUM = 1;

  struct MissionInfo {
    int32_t missionID = 0;
    std::string rewardAchievementKey;
    int32_t rewardID = 0;
    int32_t rewardNum = 0;
  };

  int64_t openUnixTime() const { return openTimeText.unixTime(); }
  // Looks at the opening time alone, because an entry of the book has no closing time.
  bool CanUse(int64_t unixTime) const { return HasBegun(unixTime, openUnixTime()); }

  COLUMN(ID) int32_t characterID = 0;
  COLUMN(OPEN_TIME_TEXT) TimeText openTimeText;
  COLUMN(COORDINATE_X) float coordinateX = 0;
  COLUMN(COORDINATE_Y) float coordinateY = 0;
  COLUMN(SCALING) float scaling = 0;
  COLUMN(ANGLE) float angle = 0;
  COLUMN(NEVER_GET) bool neverGet = false;
  COLUMN(MISSION_ID, missionID) COLUMN(REWARD_ACHIEVEMENT_KEY, rewardAchievementKey) COLUMN(REWARD_ID, rewardID)
  COLUMN(REWARD_NUM, rewardNum) std::array<MissionInfo, MISSION_NUM> missionInfos;
};

/// A person of the game. Rows of three kinds fill it: people themselves, their obtainable variants, and members of
/// the computer's teams.
struct CharacterBaseInfo {
  static constexpr int RANKING_RESULT_TEXT = 3;
  // Each bit stands for a kind of row, and Read is given the bits of the row at hand. A
  // first-level enemy is read with 4 | 8 = 12 and a higher level with 4, so fields marked FIXED_1
  // get nothing from the higher sheets.
  static constexpr uint32_t BASE = 1;
  static constexpr uint32_t DEFINITION = 2;
  static constexpr uint32_t FIXED = 4;    // of every difficulty level
  static constexpr uint32_t FIXED_1 = 8;  // of the first level only: the others build on it

  COLUMN(ID) int32_t ID = 0;
  // Leads to the CharacterNameInfo that gathers characters of the same short name.
  COLUMN_FOR(BASE, SHORT_ID) int32_t shortID = 0;
  COLUMN_FOR(BASE, FULL_NAME) std::string fullName;
  COLUMN_FOR(BASE, NAME) std::string name;
  COLUMN_FOR(BASE, ROMAN_NAME) std::string romanName;
  COLUMN_FOR(BASE, RUBY_NAME) std::string rubyName;
  COLUMN_FOR(BASE, PHONETIC) std::string phonetic;
  COLUMN_FOR(BASE, SORT_NAME) std::string sortName;
  COLUMN_FOR(BASE, COMMENTATOR_NAME) std::string commentatorName;
  COLUMN_FOR(BASE, VOICE_ACTOR) std::string voiceActor;
  COLUMN_FOR(BASE, DETAIL) std::string detail;
  COLUMN_FOR(BASE, GACHA_LINE) std::string gachaLine;
  COLUMN_FOR(BASE, GACHA_BALLOON) std::string gachaBalloon;
  COLUMN_FOR(BASE, STAGE_DETAIL_TEXT) std::string stageDetailText;
  COLUMN_FOR(BASE, SEX) Define::Sex sex{};
  COLUMN_FOR(BASE, DOMINANT_FOOT) Define::DominantFoot dominantFoot{};
  COLUMN_FOR(BASE, HEIGHT) Define::BodyHeight bodyHeight{};
  COLUMN_FOR(BASE, BODY_SHAPE) Define::BodyShape bodyShape{};
  COLUMN_FOR(BASE, MAIN_SERIES) Define::MainSeries mainSeries{};
  COLUMN_FOR(BASE, SERIES) Define::Series series{};
  COLUMN_FOR(BASE, AFFLIATION_NO) int32_t affiliationNo = 0;
  COLUMN_FOR(BASE, SCHOOL_NO) int32_t schoolNo = 0;
  COLUMN_FOR(BASE, SCHOOL_YEAR) Define::SchoolYear schoolYear{};
  // An enemy's row may name its own attribute; None leaves the one of the record it builds on. The
  // field position works the same way.
  COLUMN_FOR(BASE | FIXED_1, ATTRIBUTE) Define::Attribute attribute{};
  COLUMN_FOR(BASE | FIXED_1, FIELD_POSITION) Define::FieldPosition fieldPosition{};
  COLUMN_FOR(BASE, UNIFORM_NUMBER) int32_t uniformNumber = 0;
  // An empty name in an enemy's row keeps the growth table of the source. A base character needs a
  // name that can be found, or no enemy can be completed from it.
  COLUMN_FOR(BASE | FIXED_1, GROWTH_BASE) std::string growthBase;  // name of the growth table
  COLUMN_FOR(BASE, GROWTH_SPEED) Define::GrowthSpeed growthSpeed{};
  COLUMN_FOR(BASE, GROWTH_TYPE) Define::GrowthType growthType{};
  COLUMN_FOR(BASE, AURA) Define::Aura aura{};
  // Once SetReferenceBase has run, the values that do not go with the aura are zero.
  COLUMN_FOR(BASE, PARAM) CharacterParamInfo characterParamInfo{};
  COLUMN_FOR(BASE, WEIGHT) std::string weight;
  COLUMN_FOR(BASE, PHYSICS) std::string physics;
  // Base rows keep what they say. In the other kinds -1 becomes FROM_SOURCE, and the source's move
  // from the same place takes over.
  COLUMN(SPECIAL_MOVE_ID) std::array<int32_t, 2> specialMoveIDs{};
  // In a base row -1 is replaced by the default material for that place. Completed enemies have
  // zeros throughout.
  COLUMN_FOR(BASE, EVOLUTION_MATERIAL_ID) std::array<int32_t, 7> evolutionMaterialIDs{};  // by the rarity that is left
  COLUMN_FOR(BASE, VOICE_SET_ID) int32_t voiceSetID = 0;
  COLUMN_FOR(BASE, SUBTITLE) std::string subtitle;
  COLUMN_FOR(BASE, BOOK_CODE) std::string bookCode;
  // Here -1 means no puppets. Characters may share a base ID, and each then gets its own copy of
  // the puppet list.
  COLUMN_FOR(BASE, PUPPET_BASE_ID) int32_t puppetBaseID = 0;
  // Cleared in variants and team members together with the closing time, so the second period has
  // to be asked of the base character.
  COLUMN_FOR(BASE, OPEN_TIME_OTHER) TimeText openTimeOther;
  COLUMN_FOR(BASE, CLOSE_TIME_OTHER) TimeText closeTimeOther;
  COLUMN_FOR(BASE, EVENT_ID) int32_t eventID = 0;
  COLUMN_FOR(BASE, SCRIPT_ID) int32_t scriptID = 0;
  COLUMN_FOR(BASE, RANKING_WIN_TEXT) std::array<std::string, RANKING_RESULT_TEXT> rankingWinTexts;
  COLUMN_FOR(BASE, RANKING_DRAW_TEXT) std::array<std::string, RANKING_RESULT_TEXT> rankingDrawTexts;
  COLUMN_FOR(BASE, RANKING_LOSE_TEXT) std::array<std::string, RANKING_RESULT_TEXT> rankingLoseTexts;

  // These pointers lead into other tables and own nothing. They are null until SetReferenceBase
  // has run, and the code there still tests some of them afterwards, so test before use.
  const GrowthBaseInfo* growthBaseInfo = nullptr;
  const CharacterWeightInfo* weightInfo = nullptr;
  const CharacterPhysicsInfo* physicsInfo = nullptr;
  const CharacterSkillInfo* skillInfo = nullptr;
  const CharacterSpecialSkillInfo* specialSkillInfo = nullptr;
  const CharacterKizunaInfo* kizunaInfo = nullptr;
  // Not const like its neighbours, because SetReferenceBase writes the way back into the figure.
  // Variants share the figure, yet it points to the base character.
  CharacterFigureInfo* figureInfo = nullptr;
  // Null in variants and team members, so it is no sign that they lack features; HasFeature does
  // its own lookup.
  const CharacterFeatureInfo* featureInfo = nullptr;
  const CharacterVoiceInfo* voiceInfo = nullptr;
  const AffiliationInfo* affiliationInfo = nullptr;
  bool specialSkillEnabled = false;
  // Empty in variants and team members. A character with two bonds to this one is listed twice.
  std::vector<int32_t> kizunaPartnerIDList;  // who names this character as a partner
  RecordList<PuppetInfo> puppetInfoList;

  /// The full name with the subtitle.
  const std::string& formalName();
  /// Whether the character's second period is running; without one it never is.
  bool IsOtherInPeriod(int64_t unixTime) const;

 private:
  // Empty until formalName is first called. A copied person takes it along, which fits, because
  // the full name and subtitle are copied too.
  std::string f_formalName;
};

// Adds to a person what a variant or a team member has besides. The type tells which kind of row
// made the record and so which fields have a meaning: a variant has a rarity and a sort value, but
// no team.
struct CharacterInfo : CharacterBaseInfo {
  SHEET(34, CharacterBaseInfo, Common, "character_base_{series_name}_info")
  SHEET(35, CharacterInfo, Common, "character_{series_name}_info")
  SHEET(114, FixedCharacter00Lv1Info, Team00, "fixed_character_00_lv1_info")
  SHEET(115, FixedCharacter00Lv2Info, Team00, "fixed_character_00_lv2_info")
  SHEET(116, FixedCharacter00Lv3Info, Team00, "fixed_character_00_lv3_info")
  SHEET(117, FixedCharacter10Lv1Info, Team10, "fixed_character_10_lv1_info")
  SHEET(118, FixedCharacter10Lv2Info, Team10, "fixed_character_10_lv2_info")
  SHEET(119, FixedCharacter10Lv3Info, Team10, "fixed_character_10_lv3_info")
  SHEET(120, FixedCharacter20Lv1Info, Team20, "fixed_character_20_lv1_info")
  SHEET(121, FixedCharacter20Lv2Info, Team20, "fixed_character_20_lv2_info")
  SHEET(122, FixedCharacter20Lv3Info, Team20, "fixed_character_20_lv3_info")
  SHEET(123, FixedCharacterTestInfo, TeamTest, "fixed_character_test_info")
  SHEET(124, FixedCharacterTutorialInfo, TeamTutorial, "fixed_character_tutorial_info")
  SHEET(125, FixedCharacterMultiInfo, TeamMulti, "fixed_character_multi_info")
  SHEET(126, FixedCharacterRankingInfo, TeamRanking, "fixed_character_ranking_info")
  SHEET(127, FixedCharacterRankingBossInfo, TeamRankingBoss, "fixed_character_ranking_boss_info_{enemy_id}")
  SHEET(128, FixedCharacterPickupLv1Info, TeamPickup, "fixed_character_pickup_lv1_info")
  SHEET(129, FixedCharacterPickupLv2Info, TeamPickup, "fixed_character_pickup_lv2_info")
  SHEET(130, FixedCharacterPickupLv3Info, TeamPickup, "fixed_character_pickup_lv3_info")
  SHEET(131, FixedCharacterDayOfWeekInfo, TeamDayOfWeek, "fixed_character_day_of_week_info")
  SHEET(132, FixedCharacterTrainingGroundInfo, TeamTrainingGround, "fixed_character_training_ground_info")
  SHEET(133, FixedCharacterStrongEnemyInfo, TeamStrongEnemy, "fixed_character_strong_enemy_info")
  using Type = CharacterInfoType;
  // With FROM_SOURCE as its ID, an enemy's equipment is taken from the same place of the record it
  // builds on.
  struct Equipment {
    int32_t ID = 0;
    int32_t limitBreakCount = 0;
  };

  /// Stands in cells that leave a value to the record that this one builds on.
  static constexpr int32_t FROM_SOURCE = -2;

  static std::span<const Column> Columns();
  static void CreateBase(RecordList<CharacterInfo>& list, RecordMap<CharacterInfo>& dictionary);
  static void CreateCommon(RecordList<CharacterInfo>& list, RecordMap<CharacterInfo>& dictionary);
  // Has to run before SetReferenceCommon and SetReferenceFixed, because both copy what it links.
  static void SetReferenceBase(const RecordList<CharacterInfo>& list);
  static void SetReferenceCommon(const RecordList<CharacterInfo>& list);

  /// The members of the computer's teams, by difficulty level; a level without a sheet has no list.
  using FixedLists = std::array<std::optional<RecordList<CharacterInfo>>, 3>;
  using FixedDictionaries = std::array<std::optional<RecordMap<CharacterInfo>>, 3>;
  static void CreateFixed(DataGroup group, RecordList<CharacterInfo>& list, RecordMap<CharacterInfo>& dictionary,
                          FixedLists& lists, FixedDictionaries& dictionaries);
  // Can be called again for a new boss without loading the rest of the team group anew.
  static void CreateFixedRankingBoss(int32_t bossLevel, int32_t rivalTeamID, RecordList<CharacterInfo>& list,
                                     RecordMap<CharacterInfo>& dictionary, FixedLists& lists,
                                     FixedDictionaries& dictionaries);
  static void SetReferenceFixed(const FixedLists& lists);
  // The span may hold null entries, which are passed over. The base characters have to be linked
  // by then.
  static void SetReferenceFixedRankingBoss(std::span<CharacterInfo* const> members, int32_t bossLevel);

  void SetData(Rows& row, Type type);
  // At a higher level the ID no longer equals the one in the sheet, as the level's number has been
  // added to it.
  void SetDataOfFixation(Rows& row, Define::DifficultyLevel difficultyLevel);
  const PuppetInfo* GetPuppetInfo(Define::Clothes clothes) const;
  /// What holes and lines of power-up boards ask for.
  bool HasFeature(Define::CharacterFeatureType type, int32_t argument) const;
  /// What ranks the character up from `rarity` when its sheet names nothing; -1 without a field position.
  static int32_t GetDefaultEvolutionMaterialID(Define::FieldPosition fieldPosition, Define::Attribute attribute,
                                               int32_t rarity);

  Type type{};
  // The base character of a variant or enemy. An enemy of a higher level holds the ID from its
  // sheet here until it is completed.
  COLUMN_FOR(DEFINITION | FIXED_1, BASE_ID) int32_t baseID = 0;
  COLUMN_FOR(DEFINITION, SORT) int32_t sort = 0;
  // In an enemy's row -1 or FROM_SOURCE leaves the rarity open, to be taken from the source and
  // raised.
  COLUMN_FOR(DEFINITION | FIXED, RARITY) int32_t rarity = 0;
  COLUMN_FOR(DEFINITION, VERSION_NO) int32_t versionNo = 0;
  // Before SetReferenceFixed this is only the share that the enemy's own row gives; afterwards it
  // is the full level.
  COLUMN_FOR(FIXED, LEVEL) int32_t level = 0;
  // Team, bench and captain are read at the first level alone. The higher levels copy them, so a
  // member keeps its place in the team.
  COLUMN_FOR(FIXED_1, TEAM_ID) int32_t teamID = 0;
  COLUMN_FOR(FIXED_1, BENCH) bool bench = false;
  COLUMN_FOR(FIXED_1, CAPTAIN) bool captain = false;
  // Counted from zero once read: a 1 in a first-level sheet becomes 0. Higher levels hold an
  // increase, which is not shifted.
  COLUMN_FOR(FIXED, LIMIT_BREAK_NUM) int32_t limitBreakCount = 0;
  COLUMN_FOR(FIXED, SPECIAL_MOVE_LIMIT_BREAK_NUM) std::array<int32_t, 2> numSpecialMoveLimitBreaks{};
  COLUMN_FOR(FIXED, EQUIPMENT_ID, ID) COLUMN_FOR(FIXED, EQUIPMENT_LIMIT_BREAK_COUNT, limitBreakCount)
  std::array<Equipment, 2> equipments;
  COLUMN_FOR(FIXED, KIZUNA_RANK) int32_t kizunaRank = 0;
  Define::DifficultyLevel difficultyLevel{};
  // Anything but -1 marks a ranking boss, so boss level 0 already counts as one.
  int32_t bossLevel = -1;
  COLUMN_FOR(FIXED, PARAM) CharacterParamInfo adjustmentParamInfo{};
  int32_t skillID = -1;
};

/// A short name that several characters share.
struct CharacterNameInfo : Table<CharacterNameInfo> {
  TABLE(37, CharacterNameInfo, Common2, "character_name_info", GetCharacterNameInfo[ID], GetCharacterNameInfoLIst)
  static void SetReference(const RecordList<CharacterNameInfo>& list,
                           const RecordList<CharacterInfo>& characterBaseInfoList);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  // Base characters only, sorted by ID once SetReference has run.
  RecordList<CharacterInfo> characterInfoList;
};

/// How much a difficulty level, or the level of a ranking boss, raises the computer's characters.
struct FixedCharacterDifficultyParamInfo {
  SHEET(113, FixedCharacterDifficultyParamInfo, Common, "fixed_character_difficulty_param_info")
  SHEET(200, FixedCharacterRankingBossParamInfo, TeamRankingBoss, "fixed_character_ranking_boss_param_info_{ranking_id}")
  enum class Type : int32_t { None = -1, Normal, RankingBoss };
  // Both sheets fill this record, but their rows are told apart by different keys: a difficulty in
  // the normal sheet, a boss level in the other.
  static constexpr uint32_t NORMAL = 1;
  static constexpr uint32_t RANKING_BOSS = 2;

  static std::span<const Column> Columns();
  // Empties the whole list, boss rows included, so CreateRankingBoss has to come after it.
  static void Create(RecordList<FixedCharacterDifficultyParamInfo>& list);
  static void CreateRankingBoss(int32_t rankingID, RecordList<FixedCharacterDifficultyParamInfo>& list);

  // Set by the code, as no column holds it. It lets CreateRankingBoss drop old boss rows from a
  // list that also holds the normal ones.
  Type type = Type::None;
  COLUMN_FOR(NORMAL, DIFFICULTY) Define::DifficultyLevel difficultyLevel{};
  // An amount to add and not a level to reach. The numbers default to zero, so Complete can use an
  // empty record where no row exists.
  COLUMN(LEVEL) int32_t level = 0;
  COLUMN(RANK) int32_t rarity = 0;
  COLUMN(LIMIT_BREAK_NUM) int32_t limitBreakCount = 0;
  COLUMN(PARAM) CharacterParamInfo adjustmentParamInfo{};
  COLUMN(KIZUNA_RANK) int32_t kizunaRank = 0;
  COLUMN(SPECIAL_MOVE_LIMIT_BREAK_NUM) std::array<int32_t, 2> numSpecialMoveLimitBreaks{};
  COLUMN(EQUIPMENT_LIMIT_BREAK_COUNT) std::array<int32_t, 2> numEquipmentLimitBreaks{};
  COLUMN_FOR(RANKING_BOSS, BOSS_LEVEL) int32_t bossLevel = 0;
};

}  // namespace Orvane
