/*
 * Feeds small CSV tables through the loaders of the record types and checks what comes out: areas
 * and types derived from numbers, defaults for empty cells, running totals and links between
 * records. A test first registers its sheets with tables.Add, then calls the Create functions,
 * which fill lists and dictionaries that the test owns, and then SetReference where records have
 * to be joined. The expected values come from the rows in the test itself, so nothing here depends
 * on real content. The workbook test at the end needs no fixture: it lays out cells in memory and
 * reads them back.
 */
#include <gmock/gmock.h>

#include "masterdata/Areas.h"
#include "masterdata/Fields.h"
#include "masterdata/Gachas.h"
#include "masterdata/Growth.h"
#include "masterdata/Home.h"
#include "masterdata/Items.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "masterdata/Sheet.h"
#include "masterdata/Shops.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Staff.h"
#include "masterdata/Tables.h"
#include "masterdata/Teams.h"
#include "masterdata/Texts.h"

using namespace Orvane;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

/// What the rules of single tables make of their rows.
class RuleTest : public testing::Test {
 protected:
  // Runs after each test of the fixture, so the tests need no check for faults of their own. A
  // test that provokes a fault on purpose would fail here.
  void TearDown() override { EXPECT_THAT(tables.load.faults, IsEmpty()); }

  /// Reads a table into a list.
  template <class T>
  RecordList<T> Read(DataType dataType, std::string_view csv) {
    // The sheet has to be registered first, because Create is handed only the list and finds the
    // rows by itself. This suits types whose Create takes a single list; the others are called by
    // hand in their tests.
    tables.Add(dataType, csv);
    RecordList<T> list;
    T::Create(list);
    return list;
  }

  // Holds the registered sheets and, in load, what the loaders report back, such as faults and
  // positionFiles. Each test gets a fixture of its own and so starts with a fresh one.
  Tables tables;
};

TEST_F(RuleTest, StagesKnowTheirKindAreaAndRewards) {
  tables.Add(DataType::NormalStage00Lv1Info,
             "ID,EXP_RATE,DROP_ITEM_ID[0],AREA_ID,UNLOCK_STAGE_ID[1]\n290000103,,7,5,9\n");
  // LOCK_WEEK[1] has no column. The loader has to cope with such a gap and still find the 6 behind
  // it.
  tables.Add(DataType::TrainingGroundStageInfo, "ID,AREA_ID,LOCK_WEEK[0],LOCK_WEEK[2]\n540000001,12,0,6\n");
  StageInfo::Lists lists;
  StageInfo::Dictionaries dictionaries;
  RecordList<StageInfo> training;
  StageInfo::CreateCommon(lists, dictionaries);
  StageInfo::CreateTrainingGround(training);
  ASSERT_EQ(lists[0].size(), 1u);
  const StageInfo& stage = *lists[0][0];
  // The AREA_ID cell says 5 and is not used. The expected area is the stage number 290000103 less
  // 10000000, with its last two digits set to zero.
  EXPECT_EQ(stage.areaID, 280000100) << "the area follows from the ID";
  // The EXP_RATE cell is empty, so 10 is what a stage gets without a rate, not a value from the
  // sheet.
  EXPECT_EQ(stage.expRateForEnemyTeamPower, 10);
  // The list has its full 20 places although the sheet has a column for the first one only, so a
  // reader can index it without asking for its size. In the same way the release condition at
  // index 1 is filled without a column for index 0.
  EXPECT_EQ(stage.dropItems.size(), 20u);
  EXPECT_EQ(stage.dropItems[0].ID, 7);
  EXPECT_EQ(stage.releaseConditionInfos[1].releaseStageID, 9);

  ASSERT_EQ(training.size(), 1u);
  // Here the area cell does count: 530000000 plus 12 times 100 gives 530001200.
  EXPECT_EQ(training[0]->areaID, 530001200);
  // LOCK_WEEK lists the days on which the stage is open, despite its name. Saturday is listed and
  // not locked, Monday is missing and locked. The stage further down has no such columns at all
  // and stays open on Monday.
  EXPECT_FALSE(training[0]->LockStage(Define::DayOfWeek::Saturday));
  EXPECT_TRUE(training[0]->LockStage(Define::DayOfWeek::Monday));
  EXPECT_FALSE(stage.LockStage(Define::DayOfWeek::Monday));

  // GetCategory judges by the number alone, so no table is needed. The last number belongs to no
  // known range and has to give None instead of the nearest kind.
  constexpr std::pair<int32_t, StageCategory> KINDS[] = {{12, StageCategory::RankingBoss},
                                                         {290000101, StageCategory::Normal},
                                                         {292000101, StageCategory::Pickup},
                                                         {293000101, StageCategory::Tutorial},
                                                         {295000101, StageCategory::EventNoDifficulty},
                                                         {310000001, StageCategory::Stadium},
                                                         {319000001, StageCategory::Friend},
                                                         {510000001, StageCategory::Ranking},
                                                         {560000001, StageCategory::StrongEnemy},
                                                         {990000001, StageCategory::None}};
  // The unary plus turns an enum into its number, so that a failure prints readable values.
  for (const auto& [ID, category] : KINDS) EXPECT_EQ(+StageInfo::GetCategory(ID), +category) << ID;

  // The kind of an achievement or prohibition comes from a sheet.
  StageInfo flags;
  // Flag n is bit n % 32 of word n / 32. Kinds 32 and 63 set the lowest and highest bit of the
  // second word, which makes 0x80000001, and 31 sets the top bit of the first word and is cleared
  // again below. The kinds -1 and 64 fall outside the two words and must change nothing.
  for (int32_t kind : {-1, 31, 32, 63, 64}) flags.EnableProhibition(static_cast<Define::Prohibition>(kind));
  flags.DisableProhibition(static_cast<Define::Prohibition>(31));
  EXPECT_THAT(flags.prohibitionEnableFlags, ElementsAre(0u, 0x80000001u));
}

TEST_F(RuleTest, MissionsCountSomethingOrWatchAFlag) {
  // Both rows fill the flag columns, but only the first has a TYPE_ID, and that cell decides. With
  // 3 in it the mission takes 50 as its parameter and its flag category becomes -1. When it is
  // empty, type and parameter come from FLAG_TYPE_ID and FLAG_PARAM, here 9 and 10.
  tables.Add(DataType::NormalMissionInfo,
             "ID,TYPE_ID,TYPE_PARAM[0],FLAG_CATEGRY,FLAG_NO,FLAG_TYPE_ID,FLAG_PARAM[0],REWARD_ID,REWARD_NUM\n"
             "1,3,50,7,8,9,10,500,2\n2,,50,7,8,9,10,500,2\n");
  // One row makes a mission for each filled MISSION_ID, so this one gives missions 5 and 6. The
  // second comes from index 2: its rarity is therefore 3, not its position in the list, and its
  // reward is the one at the same index.
  tables.Add(DataType::NormalMissionCharacterRarityInfo, "ID,MISSION_ID[0],MISSION_ID[2],REWARD_ID[2]\n77,5,6,500\n");
  RecordList<MissionInfo> normal, rarity;
  MissionInfo::CreateNormal(normal);
  MissionInfo::CreateNormalCharacterRarity(rarity);
  ASSERT_EQ(normal.size(), 2u);
  EXPECT_EQ(+normal[0]->type, 3);
  EXPECT_EQ(normal[0]->typeParams[0], 50);
  EXPECT_EQ(+normal[0]->missionFlagCategory, -1);
  EXPECT_EQ(+normal[1]->type, 9);
  EXPECT_EQ(normal[1]->typeParams[0], 10);
  EXPECT_EQ(normal[1]->flagNo, 8);
  EXPECT_EQ(normal[1]->item.num, 2);

  EXPECT_THAT(IDs(rarity), ElementsAre(5, 6));
  EXPECT_THAT(rarity[1]->typeParams, ElementsAre(77, 3, 0)) << "the character, and the rarity by its place";
  EXPECT_EQ(rarity[1]->item.ID, 500);
}

TEST_F(RuleTest, TablesOfStepsAddUpTheirTotals) {
  // A total is the sum of the rows before it, without the row itself: 0, then 100, then 100 + 200.
  // The 300 of the last row appears in no total.
  tables.Add(DataType::CoachExpTableInfo, "COUNT,EXP\n0,100\n1,200\n2,300\n");
  // The two dimensions share one flat column index, with four values to a type: 6 is 1 * 4 + 2,
  // hence type 1 and value 2 in the check below.
  tables.Add(DataType::EquipmentExpTableInfo, "COUNT,REQUIRED_EXP[6]\n0,5\n1,6\n2,7\n");
  // A single row makes ten steps. The step at index n costs n + 1 times the EXP cell, so index 2
  // costs 300 and has a total of 100 + 200 before it. RARITY 4 selects the value that is filled.
  tables.Add(DataType::SpecialMoveLimitBreakExpTableInfo, "RARITY,EXP\n4,100\n");
  RecordMap<CoachExpTableInfo> coaches;
  RecordMap<EquipmentExpTableInfo> equipment;
  RecordList<SpecialMoveExpTableInfo> moveList;
  RecordMap<SpecialMoveExpTableInfo> moves;
  CoachExpTableInfo::Create(coaches);
  EquipmentExpTableInfo::Create(equipment);
  SpecialMoveExpTableInfo::Create(moveList, moves);
  // Walks a map in its own order, so the sequences below hold only while that order follows the
  // steps. The caller passes the access to the total because each type keeps it at a different
  // depth.
  const auto totals = [](const auto& records, auto&& total) {
    std::vector<int32_t> result;
    for (const auto& [count, record] : records) result.push_back(total(*record));
    return result;
  };
  EXPECT_THAT(totals(coaches, [](const auto& record) { return record.totaldExp; }), ElementsAre(0, 100, 300));
  EXPECT_THAT(
      totals(equipment, [](const auto& record) { return record.equipmentTypes.values[1].totaldExps.values[2]; }),
      ElementsAre(0, 5, 11));
  EXPECT_THAT(totals(moves, [](const auto& record) { return record.totaldExp.values[4]; }),
              ElementsAre(0, 100, 300, 600, 1000, 1500, 2100, 2800, 3600, 4500));
  EXPECT_EQ(moveList[2]->requiredExp.values[4], 300);
}

TEST_F(RuleTest, EquipmentBarsWhomTheSheetMarks) {
  tables.Add(DataType::EquipmentInfo,
             "ID,EQUIPMENT_CONDITION_POSITION_GK,EQUIPMENT_EFFECT_PARAM_NORMAL[5],EQUIPMENT_EFFECT_PARAM_NORMAL[6]\n"
             "380020001,1,10,5\n380050001,,,\n");
  tables.Add(DataType::SecretBookInfo, "ID,SPECIAL_MOVE_ID\n370000001,9\n");
  tables.Add(DataType::ItemInfo, "ID,ITEM_TYPE,DETAIL\n1,1,book\n2,6,boost\n");
  RecordList<EquipmentInfo> equipment;
  RecordMap<EquipmentInfo> equipmentByID;
  RecordList<SecretBookInfo> books;
  RecordMap<SecretBookInfo> booksByID;
  RecordList<ItemInfo> items;
  RecordMap<ItemInfo> itemsByID;
  ItemInfo::CategoryLists categories;
  // Three loaders append to the same item list and map, one after the other. The order of these
  // calls is the order of the numbers expected below.
  EquipmentInfo::CreateEquipment(equipment, equipmentByID, items, itemsByID);
  SecretBookInfo::CreateSecretBook(books, booksByID, items, itemsByID);
  ItemInfo::Create(categories, items, itemsByID);

  EXPECT_THAT(IDs(items), ElementsAre(380020001, 380050001, 370000001, 1, 2));
  // Compares pointers: the map of items leads to the book record itself, so book and item can't
  // drift apart.
  EXPECT_EQ(*itemsByID.Find(370000001), books[0]);
  // The sheet has no column for the effect type, so the loader has to supply it.
  EXPECT_EQ(+books[0]->itemEffectType, 103);
  EXPECT_THAT(IDs(categories[DataItemType::BoostItem]), ElementsAre(2));
  // This is item 1, whose DETAIL cell says book. The text is dropped and the detail stays empty.
  EXPECT_EQ(items[3]->detail, "");
  EXPECT_EQ(equipment[0]->serverUniqueID, -1) << "the backend knows no equipment";
  // The field reads the other way round from its column: a 1 in the sheet bars the goalkeeper and
  // gives false, an empty cell lets him use it and gives true.
  EXPECT_FALSE(equipment[0]->conditionPositionGK);
  EXPECT_TRUE(equipment[1]->conditionPositionGK);
  // No column names the type, so it has to come from the number. The two numbers differ in their
  // fifth digit, 2 for Grove and 5 for Shoes.
  EXPECT_EQ(equipment[0]->equipmentType, Define::EquipmentType::Grove);
  EXPECT_EQ(equipment[1]->equipmentType, Define::EquipmentType::Shoes);
  // Columns 5 and 6 are the first two of the five values of effect 1. The total starts at 10 and
  // rises to 15, then each of the three empty cells adds its -1, which gives 14, 13 and 12.
  EXPECT_THAT(equipment[0]->effects[1].normalValuesTotal, ElementsAre(10, 15, 14, 13, 12)) << "empty cells are -1";
}

TEST_F(RuleTest, ShopItemsAreSoldOnTheirDays) {
  // Midnight at UTC+9 is still Thursday, 31 December in UTC. Days and dates thus have to be
  // reckoned at UTC+9, or the expected sales would shift.
  constexpr int64_t DAY = 86400, FRIDAY = 1609426800;  // 2021-01-01 at UTC+9
  // Item 1 has no limits, 2 is sold on weekdays 6 and 0, Saturday and Sunday, 3 on the third of a
  // month, and 4 closed before the first day tested. So Friday the 1st sells only 1, Saturday adds
  // 2, and Sunday the 3rd adds 3. The number of the shop is part of the table's name.
  tables.Add("shop_item_7_info",
             "ID,CATEGORY,NAME,ITEM_ID[0],CURRENCY,DAYOFWEEK[0],DAYOFWEEK[2],AVAILABLE_DAY[3],CLOSE_TIME_TEXT\n"
             "1,1,all,5,2,,,,\n2,1,weekend,5,2,6,0,,\n3,1,third,5,2,,,3,\n4,1,over,5,2,,,,2020/12/31\n");
  ShopItemInfo::Dictionaries dictionaries;
  ShopItemInfo::Lists lists;
  // Captures the lists by reference and so sees the goods of whichever Create ran last.
  const auto sold = [&](int64_t time) {
    std::vector<int32_t> result;
    for (const ShopItemInfo* item : lists[7])
      if (item->CanUse(time)) result.push_back(item->ID);
    return result;
  };
  ShopItemInfo::Create(7, Define::ShopType::Normal, dictionaries, lists);
  // Loading a shop again has to replace its goods. If they were appended, the numbers below would
  // appear twice.
  ShopItemInfo::Create(7, Define::ShopType::Normal, dictionaries, lists);
  EXPECT_THAT(sold(FRIDAY), ElementsAre(1));
  EXPECT_THAT(sold(FRIDAY + DAY), ElementsAre(1, 2));
  EXPECT_THAT(sold(FRIDAY + 2 * DAY), ElementsAre(1, 2, 3));
  // The list keeps its places even when unused, so a reader has to test for an ID of -1 instead of
  // counting the entries.
  const auto& items = lists[7][0]->items;
  EXPECT_TRUE(items[0].ID == 5 && items[1].ID == -1 && items[14].ID == -1) << "the unused ones are empty";

  // The same rows as another kind of shop: weekdays and days of the month no longer count, so 2
  // and 3 are sold on Friday as well, while the closing date still keeps 4 out. The item number 5
  // is not taken over either.
  ShopItemInfo::Create(7, Define::ShopType::Other, dictionaries, lists);
  EXPECT_THAT(sold(FRIDAY), ElementsAre(1, 2, 3)) << "such shops know no days";
  EXPECT_EQ(lists[7][0]->items[0].ID, -1);
  EXPECT_EQ(lists[7][0]->limitTotalCount, -1);
  ShopItemInfo::Create(7, Define::ShopType::RealMoney, dictionaries, lists);
  // The CURRENCY cells say 2, so for this kind of shop the loader sets the money type itself.
  EXPECT_EQ(+lists[7][0]->moneyType, 4);

  ShopInfo shop;
  // The time of day is Friday's midnight at UTC+9, so one second later the shop is shut. The
  // second closing time, a day further on, then lets CanUse give true for the same moment.
  shop.closeTimeText = "2021/01/01 00:00:00";
  EXPECT_FALSE(shop.CanUse(FRIDAY + 1));
  shop.haveItemCloseTimeText = "2021/01/02 00:00:00";
  EXPECT_TRUE(shop.CanUse(FRIDAY + 1)) << "who holds its items may still come in";
}

TEST_F(RuleTest, StepsOfAGachaTakeOverWhatTheirGroupShows) {
  tables.Add(DataType::GachaStepUpDetailInfo, "ID,NAME,PARENT_ID,STEP_NUM\n21,one,9,1\n22,two,9,2\n23,lone,8,1\n");
  tables.Add(DataType::GachaTicketInfo, "ID,OPTION_TYPE\n30,0\n");
  tables.Add(DataType::GachaStepUpInfo,
             "ID,NAME,BANNER,MOVE_TEXTURE[1],TEXTURE[4],OPEN_DATE[3],CLOSE_DATE[3],OPEN_TIME_TEXT,CLOSE_TIME_TEXT\n"
             "9,group,flag,usual,special,2021/01/01,2021/01/02,2021/01/01,2021/02/01\n");
  GachaInfo::Lists lists;
  RecordMap<GachaInfo> dictionary;
  RecordList<GachaStepUpInfo> groups;
  GachaInfo::Create(lists, dictionary);
  GachaStepUpInfo::Create(groups);
  // Has to come last, because it joins what both Create calls have made. It finds the steps whose
  // PARENT_ID is the number of the group and passes on banner, times and pictures. The name of a
  // step stays its own.
  GachaStepUpInfo::SetReference(groups, lists);
  EXPECT_THAT(IDs(groups[0]->stepUpGachaInfoList), ElementsAre(21, 22));
  const GachaInfo& step = **dictionary.Find(22);
  EXPECT_EQ(step.name, "two");
  EXPECT_EQ(step.banner, "flag");
  EXPECT_EQ(step.closeUnixTime(), groups[0]->closeUnixTime());
  const GachaInfo::PickupInfo& pickup = step.pickupInfos[1];
  // Each pickup has three pictures, so TEXTURE[4] is picture 1 of pickup 1, as 1 * 3 + 1, and
  // OPEN_DATE[3] belongs to its picture 0. Pictures without a texture of their own take
  // MOVE_TEXTURE[1].
  EXPECT_THAT(pickup.moveTextures, ElementsAre("usual", "special", "usual"));
  // The opening moment itself already belongs to the period.
  EXPECT_TRUE(pickup.CanUse(0, pickup.openDates[0].unixTime()));
  EXPECT_FALSE(pickup.CanUse(1, 0)) << "a picture without dates is never shown";
  // Step 23 names group 8, which has no row. It stays in the dictionary and its banner remains
  // empty.
  EXPECT_EQ((*dictionary.Find(23))->banner, "");
  EXPECT_EQ((*dictionary.Find(30))->optionType, Define::GachaOptionType::None);
}

TEST_F(RuleTest, SpecialMovesChooseTheirClipsAndPartners) {
  const auto clips = Read<SpecialMoveClipInfo>(DataType::SpecialMoveClipInfo,
                                               "ID,BASE_ID,MAIN_SERIES,TYPE,FILE_ID,DUMY_DATA_USED,ACTOR_TYPE[0]\n"
                                               "510020101,7,0,0,,,0\n2,7,2,3,510000001,,\n3,7,0,1,,1,\n4,8,3,0,,,\n");
  // Type 0 leads to Shoots and type 3 to Keepers. A clip with FILE_ID can have a base directory
  // that differs from its own, and a mark in DUMY_DATA_USED sends the clip to the dummies instead.
  const auto directory = [&](size_t n) { return std::pair(clips[n]->directoryName(), clips[n]->baseDirectoryName()); };
  EXPECT_EQ(directory(0), std::pair(std::string("Specials/Shoots/201"), std::string("Specials/Shoots/201")));
  EXPECT_EQ(directory(1), std::pair(std::string("Specials/Keepers/901"), std::string("Specials/Keepers/001")));
  EXPECT_EQ(directory(2).first, "Specials/_Dummies");
  EXPECT_EQ(clips[0]->clipActorInfoList.size(), 8u);
  // The 0 in ACTOR_TYPE[0] is a type and counts; the seven empty places don't.
  EXPECT_EQ(clips[0]->numOfMainActors(), 1);

  tables.Add(DataType::SpecialMovePartnerConditionInfo,
             "ID,PARTNER_CONDITION[0],PARTNER_CONDITION_PARAM[0],PARTNER_CONDITION[1],PARTNER_CONDITION_PARAM[1],"
             "PARTNER_CONDITION[3],PARTNER_CONDITION_PARAM[3]\n5,5,0,1,2,5,1\n6,,,,,,\n");
  tables.Add(DataType::SpecialMoveInfo,
             "ID,TYPE,EFFECT,LONG_SHOOT,PARTNER_CONDITION_ID,ACQUISITION_CONDITION_BODY_SHAPE[2]\n"
             "7,0,0,1,5,\n8,3,,,6,1\n9,1,,,-1,\n");
  RecordMap<SpecialMovePartnerConditionInfo> partners;
  RecordList<SpecialMoveInfo> moves;
  RecordMap<SpecialMoveInfo> movesByID;
  SpecialMovePartnerConditionInfo::Create(partners);
  SpecialMoveInfo::Create(moves, movesByID);
  // Needs all three tables. Clips are found by their BASE_ID, which is the number of the move, and
  // partners by PARTNER_CONDITION_ID.
  SpecialMoveInfo::SetReference(moves, clips, partners);
  const auto clipOf = [&](size_t move, int32_t series) {
    const SpecialMoveClipInfo* clip = moves[move]->GetSpecialMoveClipInfo(static_cast<Define::MainSeries>(series));
    return clip == nullptr ? -1 : clip->ID;
  };
  // Move 7 has one clip for series 2 and two for series 0, the common ones. Series 2 finds its
  // own. Series 1 has none and falls back to the last common clip, while asking for series 0
  // itself gives the first. Move 8 has only a clip of series 3, which then serves series 1 too.
  EXPECT_EQ(clipOf(0, 2), 2);
  EXPECT_EQ(clipOf(0, 1), 3) << "the last common one";
  EXPECT_EQ(clipOf(0, 0), 510020101);
  EXPECT_EQ(clipOf(1, 1), 4) << "any is better than none";
  EXPECT_EQ(clipOf(2, 0), -1);

  // Slots 0 and 3 both ask for condition 5 and become one group with two parameters, in the place
  // of the first. Slot 2 has no column and leaves no empty group behind.
  const auto& groups = (*partners.Find(5))->conditionInfoList;
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0].numSpecialMovePartnerConditionParams, 2);
  EXPECT_EQ(+groups[1].specialMovePartnerCondition, 1);
  // Pointing at a partner row is not enough: moves 7 and 8 both do, but row 6 has only empty cells
  // and so sets no condition.
  EXPECT_TRUE(moves[0]->IsExistenceCondition());
  EXPECT_FALSE(moves[1]->IsExistenceCondition());
  EXPECT_TRUE(moves[1]->IsAcquisitionCondition());
  using enum Define::SpecialMoveDetailType;
  // Detail types overlap. A long shot also belongs to ShootAll, but the LONG_SHOOT mark takes it
  // out of the plain Shoot.
  EXPECT_TRUE(moves[0]->IsSpecialMoveDetailType(LongShoot) && moves[0]->IsSpecialMoveDetailType(ShootAll));
  EXPECT_FALSE(moves[0]->IsSpecialMoveDetailType(Shoot));
  EXPECT_TRUE(moves[1]->IsSpecialMoveDetailType(Punch) && !moves[1]->IsSpecialMoveDetailType(Catch));
}

TEST_F(RuleTest, SkillsHaveTwoEffectsAndSpecialOnesTwelve) {
  const auto skills = Read<SkillInfo>(DataType::SkillInfo, "ID,EFFECT_TYPE[1],EFFECT_VALUE[1]\n1,200,5\n");
  EXPECT_EQ(skills[0]->effects.size(), 2u);
  EXPECT_EQ(skills[0]->effects[1].value, 5);
  const auto special =
      Read<SpecialSkillInfo>(DataType::SpecialSkillInfo,
                             "ID,EFFECT_TYPE[1],EFFECT_VALUE[4],EFFECT_VALUE[6],EFFECT_VALUE[7]\n1,200,10,-5,30\n");
  ASSERT_EQ(special[0]->effects.size(), 12u);
  std::vector<std::pair<int32_t, int32_t>> effects;
  // Four values share one type, so EFFECT_TYPE[1] covers effects 4 to 7. There 10 and 30 stay,
  // while the empty cell and the -5 both become 0. Effects 3 and 8 are the neighbours on either
  // side, whose types are empty.
  for (size_t n = 3; n < 9; ++n) effects.emplace_back(+special[0]->effects[n].type, special[0]->effects[n].value);
  EXPECT_THAT(effects, ElementsAre(std::pair(-1, 0), std::pair(200, 10), std::pair(200, 0), std::pair(200, 0),
                                   std::pair(200, 30), std::pair(-1, 0)));
}

TEST_F(RuleTest, StaffReadsBonusesAsPeopleWriteThem) {
  tables.Add(DataType::ManagerInfo, "ID,AFFILIATION_GP,AFFILIATION_TP,RECOVERY_MAX_OKP[9]\n1,15, 20 % ,4\n2,,some,\n");
  tables.Add(DataType::CoachInfo, "ID,EFFECT_VALUE[53]\n1,8\n");
  RecordList<ManagerInfo> managers, allManagers;
  RecordList<CoachInfo> coaches, allCoaches;
  ManagerInfo::CreateBase(managers, allManagers);
  CoachInfo::CreateBase(coaches, allCoaches);
  const auto bonuses = [&](size_t n) {
    const ManagerInfo& manager = *managers[n];
    return std::array{manager.affiliationMatchGP, manager.affiliationMatchRateGP, manager.affiliationMatchTP,
                      manager.affiliationMatchRateTP};
  };
  // A plain number is a fixed bonus and a percentage goes into the rate, with blanks around number
  // and sign allowed. The unused one of each pair is 0.
  EXPECT_THAT(bonuses(0), ElementsAre(15, 0, 0, 20));
  // An empty cell and a word without a number both mean no bonus, and the word is not reported as
  // a fault.
  EXPECT_THAT(bonuses(1), Each(0));
  EXPECT_EQ(managers[0]->effectsMax[9].recoveryRates[5], 4);
  // The flat column 53 belongs to effect 1 at (1, 3). The neighbour at (1, 4) stays 0, which shows
  // that the index is not off by one.
  EXPECT_EQ(coaches[0]->effects[1].GetValue(1, 3), 8);
  EXPECT_EQ(coaches[0]->effects[1].GetValue(1, 4), 0);
}

TEST_F(RuleTest, GimmicksTakeEmptyCellsFromTheirBase) {
  const auto gimmicks = Read<GimmickInfo>(
      DataType::GimmickInfo, "ID,BASE_ID,HP,WEIGHT,PARAM[1],PARAM[2]\n1,,5,6,7,8\n2,1,0,,,9\n3,2,,,,\n4,99,,,,\n");
  const auto values = [&](size_t n) {
    const GimmickInfo& gimmick = *gimmicks[n];
    return std::array{gimmick.stamina, gimmick.weight, gimmick.parameters[1], gimmick.parameters[2]};
  };
  // Gimmick 2 has a 0 under HP, which is a value and stays; only the empty cells for weight and
  // the first parameter come from gimmick 1.
  EXPECT_THAT(values(1), ElementsAre(0, 6, 7, 9));
  // The chain goes on: gimmick 3 has nothing of its own and gets from 2 what that one had partly
  // taken from 1.
  EXPECT_EQ(values(2), values(1));
  EXPECT_EQ(gimmicks[2]->baseID, 2);
  // Base 99 doesn't exist. The cells then stay empty, and that is no fault.
  EXPECT_THAT(values(3), Each(-1));
}

TEST_F(RuleTest, RankingsFindOpponentsInBandsAndStandIns) {
  tables.Add(DataType::RankingTeamPowerGroupInfo,
             "GROUP_NUMBER,TEAM_POWER_MIN[1],TEAM_POWER_MAX[0],TEAM_POWER_MAX[1]\n1,10,20,21\n2,30,,31\n");
  tables.Add(DataType::MultiDummyTeamInfo, "DUMMY_TEAM[0],DUMMY_TEAM[1]\n-1,310000001\n5,6\n,7\n");
  TeamPowerGroupInfo::Dictionary bands;
  TeamPowerGroupInfo::Create(bands);
  const auto& band = bands[Define::RankingDifficultyLevel::Lv2];
  EXPECT_EQ(bands.size(), 3u);
  EXPECT_EQ(band[0]->maxTeamPowers, 21);
  // The sheet says 31, but the last band has to be open upwards, so that the strongest teams find
  // opponents too.
  EXPECT_EQ(band[1]->maxTeamPowers, TeamPowerGroupInfo::UNBOUNDED);

  RecordList<DummyTeamInfo> teams;
  // The sheet is read by columns: each one is a record, with the stage in the first row and the
  // teams below. An empty cell leaves -1 in the list, as under the 5.
  DummyTeamInfo::Create(teams, DataType::MultiDummyTeamInfo);
  ASSERT_EQ(teams.size(), 2u);
  EXPECT_EQ(teams[1]->stageID, 310000001);
  EXPECT_THAT(std::span(teams[1]->teamIDs).first(3), ElementsAre(6, 7, -1));
  EXPECT_THAT(std::span(teams[0]->teamIDs).first(2), ElementsAre(5, -1));

  const auto rankings = Read<RankingInfo>(DataType::RankingInfo, "ID,TYPE,VERSUS_TYPE\n1,,\n2,3,0\n");
  // Neither cell of ranking 1 is filled, so both values are defaults. Nothing in the sheet names
  // the score reward; type 3 with versus type 0 turns it off for ranking 2.
  EXPECT_EQ(rankings[0]->versusType, Define::RankingVersusType::VsHumanSelect);
  EXPECT_TRUE(rankings[0]->scoreRewardEnabled);
  EXPECT_FALSE(rankings[1]->scoreRewardEnabled);
}

TEST_F(RuleTest, ABossJoinsTheTeamsAndOtherGroupsReplaceThem) {
  tables.Add(DataType::Team00Info, "ID,COM_ID[0],COM_ID[1],RIVAL_TEAM_ID\n5,1,2,8\n");
  tables.Add(DataType::TeamMultiInfo, "ID,COM_ID[0],COM_ID[1]\n6,1,2\n");
  tables.Add(DataType::TeamRankingBossInfo, "ID,RIVAL_TEAM_ID\n7,8\n");
  TeamInfo::Lists lists;
  TeamInfo::Dictionaries dictionaries;
  CharacterInfo::FixedDictionaries characters;
  // Puts an empty dictionary of characters into the first slot, so that there is one to look in
  // while teams are loaded.
  characters[0].emplace();
  // Lists and dictionaries live on between the calls, so each result below depends on the calls
  // before it.
  const auto load = [&](DataGroup group) {
    TeamInfo::Create(group, lists, dictionaries, characters);
    return IDs(*lists[0]);
  };
  EXPECT_THAT(load(DataGroup::TeamRankingBoss), ElementsAre(7));
  EXPECT_THAT(load(DataGroup::Team00), ElementsAre(5));
  // The sheet names rival 8, but for this group the cell is not taken over.
  EXPECT_EQ(lists[0]->front()->rivalTeamID, 0);
  EXPECT_EQ(lists[0]->front()->aiIDs[1], 2);
  EXPECT_THAT(load(DataGroup::TeamRankingBoss), ElementsAre(5, 7));
  // Loading the boss a second time must not add it twice.
  EXPECT_THAT(load(DataGroup::TeamRankingBoss), ElementsAre(5, 7));
  EXPECT_TRUE(dictionaries[0]->Contains(5));
  EXPECT_THAT(load(DataGroup::TeamMulti), ElementsAre(6));
  // COM_ID[1] is 2 in both sheets. Teams of this group use the first one, 1, in the second place
  // as well.
  EXPECT_EQ(lists[0]->front()->aiIDs[1], 1);
  EXPECT_THAT(*lists[1], IsEmpty());
}

TEST_F(RuleTest, FormationsAndTacticsAskForTheirPositions) {
  const auto formations = Read<FormationInfo>(DataType::FormationInfo, "ID,CAN_GET\n200004000,0\n");
  const auto tactics = Read<TacticsInfo>(DataType::TacticsInfo, "ID,DUMMY_DATA_USED,ACTOR_EFFECT[7]\n210000123,1,20\n");
  EXPECT_TRUE(formations[0]->canGet) << "any mark counts";
  // Loading only notes which files of positions are needed, in the order in which the tables were
  // read. The dummy mark of the tactics changes their directory, not this name.
  EXPECT_THAT(tables.load.positionFiles, ElementsAre("Texts/Formations/200004000", "Texts/Tactics/210000123"));
  EXPECT_EQ(tactics[0]->fileID, 123);
  EXPECT_EQ(tactics[0]->directoryName(), "Tactics/_Dummies");
  EXPECT_EQ(tactics[0]->clipActorInfoList.size(), 8u);
}

TEST(WorkbookTest, CellsAreFoundByNumberAndByReference) {
  auto data = std::make_shared<ExcelData>();
  // The sheets lie one behind the other in one flat array: the first has a single cell, the second
  // 2 rows of 28 from index 1 on, 57 in all. The filled cell is start 1, plus one row of 28, plus
  // column 27.
  data->sheetNames = {"first", "second"};
  data->rowMaxes = {1, 2};
  data->cellMaxes = {1, 28};
  data->startIndexes = {0, 1};
  data->cellDatas.resize(57);
  data->cellDatas[1 + 28 + 27] = "12";
  // One colour fewer than there are cells, so the last cell has none.
  data->cellColors.resize(56, Sheet::COLOR_NO_DEFAULT);
  Sheet sheet(data);
  EXPECT_TRUE(sheet.IsEmpty(0, 0));
  sheet.ChangeCurrentSheet("second");
  EXPECT_EQ(sheet.GetInteger(27, 1), 12);
  // Letters count as in a spreadsheet: AB is column 27 from zero, and row 2 is index 1.
  EXPECT_EQ(sheet.GetString("AB2"), sheet.GetString(27, 1));
  EXPECT_EQ(sheet.GetBgColorNo(0, 0), -1);
  EXPECT_EQ(sheet.GetBgColorNo(27, 1), -1) << "the colours end early";
  // The first two lie just past the last column and the last row. The others are no valid
  // references: row 0, small letters, a missing part, and a column too long for an integer.
  for (const char* outside : {"AC1", "A3", "A0", "ab2", "7", "", "A", "ZZZZZZZZZZZZ1"})
    EXPECT_EQ(sheet.GetString(outside), nullptr) << outside;
}
