/*
 * Runs the master data store over small sheets written by the tests. Sheets go into the content, a
 * load call queues a group, and stepping or waiting on the store lets the queued groups be read
 * and linked; only then do the static look-ups of Data show the records. Later tests rely on what
 * earlier loads leave behind: record pointers stay valid through reloads, while the look-ups move
 * on to the new records. The game clock is a global that the tests must put back themselves.
 */
#include <gmock/gmock.h>

#include "Allocations.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "framework/GameTime.h"
#include "framework/Random.h"
#include "masterdata/DataTables.h"
#include "masterdata/Store.h"

using namespace Orvane;
using testing::ElementsAre;
using testing::IsEmpty;
using Level = Define::DifficultyLevel;

namespace {
template <class T>
std::vector<int32_t> IDs(const RecordList<T>& list) {
  std::vector<int32_t> ids;
  for (const T* record : list) ids.push_back(record->ID);
  return ids;
}

/// The store over tables that the test writes.
class DataTest : public testing::Test {
 protected:
  // Queues the common tables without a callback and returns when nothing is loading any more, so
  // look-ups may follow at once. Calling it again is a full reload.
  void LoadCommon() {
    Data::LoadGroupOfCommon({});
    store.Wait();
  }

  // Declared before the store, so it is built first and destroyed last, and the sheets are there
  // for the store's whole life.
  WrittenContent content;
  Store store;
};
}  // namespace

TEST_F(DataTest, GroupsAreLoadedInLineAndLinked) {
  content.Add("game_text", "DEFINE,TEXT\nHELLO,Hello!\n");
  content.Add("area_info", "ID,SERIES,SERIES_ID\n280000100,0,7\n");
  content.Add("series_info", "ID,SERIES\n7,0\n");
  content.Add("normal_stage00_lv1_info", "ID,ENEMY_TEAM_ID\n290000101,5\n");
  // These bytes are no sheet. The tables beside this one must still load, as event 3 shows below.
  content.AddBytes("item_info", "broken");
  content.Add("event_time_info", "ID\n3\n");
  int called = 0;
  Data::LoadGroupOfImportant();
  // The callback belongs to the second of two queued groups. It has to find the links between
  // records finished, although the store still counts as loading while it runs.
  Data::LoadGroupOfCommon({[&] {
    ++called;
    EXPECT_EQ(Data::GetSeriesInfo(7)->areaInfoList[0], Data::GetAreaInfo(280000100)) << "linked before the callback";
    EXPECT_TRUE(Data::IsLoading()) << "the files are still held";
  }});
  EXPECT_TRUE(Data::IsLoading());
  EXPECT_TRUE(Data::ExistsLoadQueueInfo(DataGroup::Common2));
  // Queueing alone must not make a record visible.
  EXPECT_EQ(Data::GetAreaInfo(280000100), nullptr);
  while (Data::GetText("HELLO", true).empty()) store.Step();
  // The text can already be read although the callback has not run, so the first group is usable
  // before the second has finished.
  EXPECT_EQ(called, 0);
  store.Wait();
  EXPECT_EQ(called, 1);
  EXPECT_EQ(Data::GetAreaInfo(280000100)->GetStageInfoList(Level::Lv1)->front(),
            Data::GetStageInfo(290000101, Level::Lv1));
  EXPECT_THAT(Data::GetItemInfoList(), IsEmpty()) << "a damaged sheet costs its own table";
  EXPECT_NE(Data::GetEventInfo(3), nullptr);
  EXPECT_EQ(store.errors, "") << "nobody misses tables without a file";
  EXPECT_EQ(Resource::GetInstance()->GetNumRsObject(), 0) << "the files are released";
}

TEST_F(DataTest, ALoadNeverKeepsWaiting) {
  Data::LoadGroupOfShopItem({}, {});
  // A request for no shops must still come to an end, or this wait would not return.
  store.Wait();
  // The owner goes while files load, and then while a pass runs.
  for (int steps : {1, 4}) {
    store.owner = TaskManager::GetInstance()->Add(MakeTask<Task>());
    Data::SetOwner(store.owner.get());
    int called = 0;
    Data::LoadGroupOfCommon({[&] { ++called; }});
    store.world.Step(0, steps);
    // The owner exits in the middle of the load. The callback must still come, and come once,
    // because its caller may be waiting for it.
    store.owner->Exit();
    store.Wait();
    EXPECT_EQ(called, 1);
  }
  // The store itself goes; whoever asks the next one waits for nothing old.
  for (int steps = 0; steps < 6; ++steps) {
    // Step counts from 0 to 5 delete the store at different points of a load, the first before any
    // step has been made.
    Data::LoadGroupOfImportant();
    store.world.Step(0, steps);
    Data::DeleteInstance();
    EXPECT_EQ(Data::GetInstance(), nullptr);
    EXPECT_FALSE(Data::IsLoading());
    EXPECT_EQ(Data::GetText("HELLO", false), "") << "look-ups find nothing without a store";
    // Creating is repeatable: a second call gives back the living store instead of replacing it.
    Data* data = Data::CreateInstance();
    EXPECT_EQ(Data::CreateInstance(), data);
  }
  // Work left over from the deleted stores would run in this step and touch what is gone.
  store.Step();
}

TEST_F(DataTest, RecordsOutliveTheirReload) {
  content.Add("area_info", "ID,SERIES_ID,NAME\n280000100,7,old\n");
  content.Add("series_info", "ID\n7\n");
  content.Add("game_text", "DEFINE,TEXT\nONE,1\nTWO,2\n");
  Data::LoadGroupOfImportant();
  LoadCommon();
  // school_info has no sheet yet, so this is a reference to an empty list. The reload must fill
  // this same list, not put another in its place.
  const RecordList<SchoolInfo>& list = Data::GetSchoolInfoList();
  const AreaInfo* old = Data::GetAreaInfo(280000100);
  content.Add("area_info", "ID,SERIES_ID,NAME\n280000100,7,new\n");
  content.Add("school_info", "NO\n4\n");
  // TWO is missing from the new sheet. Texts are merged over the old ones, so ONE changes to "one"
  // and TWO keeps "2".
  content.Add("game_text", "DEFINE,TEXT\nONE,one\n");
  Data::LoadGroupOfImportant();
  LoadCommon();
  // Repeated loads would show links piling up: the series must list its one area once, not once
  // for each load.
  for (int load = 0; load < 3; ++load) LoadCommon();
  EXPECT_EQ(old->name, "old") << "plain pointers to records may be kept anywhere";
  EXPECT_EQ(Data::GetAreaInfo(280000100)->name, "new");
  EXPECT_EQ(Data::GetSeriesInfo(7)->areaInfoList.size(), 1u) << "links are made once a load";
  EXPECT_EQ(list.size(), 1u) << "a list that somebody holds is the store's own";
  EXPECT_EQ(Data::GetText("ONE", true) + Data::GetText("TWO", true), "one2") << "dropped texts stay";
}

TEST_F(DataTest, ARestartFreesTheRecordsOfAllLoads) {
  std::string series = "ID\n";
  for (int id = 1; id <= 2000; ++id) series += std::to_string(id) + "\n";
  content.Add("series_info", series);
  std::vector<int64_t> held;
  for (int restart = 0; restart < 4; ++restart) {
    Data::DeleteInstance();
    Data::CreateInstance();
    // The new store knows nothing of the owner given to the one before, so it has to be set again.
    Data::SetOwner(store.owner.get());
    for (int load = 0; load < 3; ++load) LoadCommon();
    held.push_back(AllocatedBytes());
  }
  // Two restarts lie between the figures, with 3 loads of 2000 rows each. That is 12000 rows read,
  // so a single byte lost for each would break the limit. The first restart is left out because it
  // may allocate things that are kept from then on.
  EXPECT_LT(held[3] - held[1], 10000) << testing::PrintToString(held);
}

TEST_F(DataTest, TeamsComeWithTheirStages) {
  content.Add("area_info", "ID,SERIES\n280000100,0\n280000200,4\n280000300,-1\n");
  // The second stage names team 7, which has no row in the team sheet, so its enemy team must stay
  // null rather than fail the load.
  content.Add("normal_stage00_lv1_info", "ID,ENEMY_TEAM_ID,MY_TEAM_ID\n290000101,5,6\n290000102,7,\n");
  content.Add("character_base_other_info", "ID,NAME,GROWTH_BASE\n490000001,Ann,usual\n490000002,Bo,usual\n");
  content.Add("growth_base_info", "NAME\nusual\n");
  content.Add("fixed_character_00_lv1_info",
              "ID,BASE_ID,TEAM_ID,RARITY,BENCH,CAPTAIN,LIMIT_BREAK_NUM\n"
              "130000001,490000001,5,2,,1,1\n130000004,490000002,5,2,1,,1\n");
  content.Add("team_00_info", "ID,NAME\n5,Owls\n6,Larks\n");
  LoadCommon();
  using enum StageCategory;
  Data::LoadGroupOfTeam(Normal, 280000100);
  // The same request again, and then one for an area that no sheet has, must neither disturb the
  // first request nor keep the store waiting.
  Data::LoadGroupOfTeam(Normal, 280000100);
  Data::LoadGroupOfTeam(Normal, 12345);
  EXPECT_TRUE(Data::ExistsLoadQueueInfo(DataGroup::Team00));
  EXPECT_FALSE(Data::ExistsLoadQueueInfo(DataGroup::Team10));
  store.Wait();
  const StageInfo* stage = Data::GetStageInfo(290000101, Level::Lv1);
  ASSERT_NE(stage->enemyTeamInfo, nullptr);
  const TeamInfo& owls = *stage->enemyTeamInfo;
  EXPECT_EQ(owls.name, "Owls");
  EXPECT_EQ(stage->teamInfo->name, "Larks");
  EXPECT_EQ(Data::GetStageInfo(290000102, Level::Lv1)->enemyTeamInfo, nullptr);
  // The member row has no name. It comes over BASE_ID from character_base_other_info, so the
  // tables must be linked across groups.
  EXPECT_EQ(owls.captainInfo->name, "Ann");
  // The row marked BENCH goes to index 5 instead of following the captain, and places that nobody
  // takes hold 0.
  EXPECT_THAT(owls.memberIDs, ElementsAre(130000001, 0, 0, 0, 0, 130000004)) << "everybody has one place";

  Data::LoadGroupOfTeam(Normal, 280000100);
  EXPECT_FALSE(Data::IsLoading()) << "these teams are there";
  // The store remembers the category and area it loaded last and skips a repeated request.
  // Forgetting them is what makes the same request load again.
  Data::ResetLoadGroupOfTeamCategoryAndAreaID();
  Data::LoadGroupOfTeam(Normal, 280000100);
  EXPECT_TRUE(Data::IsLoading());
  store.Wait();
  // The reference was taken before the reload, so the old team and the captain it points to must
  // both still exist.
  EXPECT_EQ(owls.captainInfo->name, "Ann") << "a screen may still show the teams of before";
  // This makes new stage records without teams. The same category and area must therefore not be
  // skipped here, or the new stages would stay unlinked.
  LoadCommon();
  Data::LoadGroupOfTeam(Normal, 280000100);
  store.Wait();
  EXPECT_NE(Data::GetStageInfo(290000101, Level::Lv1)->enemyTeamInfo, nullptr) << "stages loaded anew find their teams";

  const TeamInfo* before = Data::GetTeamInfo(5, Level::Lv1);
  // This area has SERIES 4, for which the test writes no team sheets, so team 5 disappears from
  // the look-ups.
  Data::LoadGroupOfTeam(Normal, 280000200);
  Data::LoadGroupOfTeam(Pickup, 1);
  Data::LoadGroupOfTeam(Pickup, 2);
  EXPECT_TRUE(Data::ExistsLoadQueueInfo(DataGroup::Team10));
  store.Wait();
  EXPECT_EQ(Data::GetTeamInfo(5, Level::Lv1), nullptr);
  Data::LoadGroupOfTeam(Normal, 280000100);
  store.Wait();
  // The pointer itself is compared: coming back to the first area shows the old record again and
  // does not make an equal one.
  EXPECT_EQ(Data::GetTeamInfo(5, Level::Lv1), before) << "records stay, so the same teams are not read again";
}

TEST_F(DataTest, ARankingBossJoinsTheTeams) {
  // The sheets hang together by number: RIVAL_TEAM_ID 77 leads to the boss team and to the member
  // sheet ending in 77, while the level and stage sheets end in the ranking's ID.
  content.Add("ranking_info", "ID,BOSS_LEVEL_MAX,RIVAL_TEAM_ID\n510000100,5,77\n");
  content.Add("character_base_other_info", "ID,NAME,GROWTH_BASE\n490000001,Ann,usual\n");
  content.Add("growth_base_info", "NAME\nusual\n");
  content.Add("team_ranking_info", "ID,NAME\n5,Owls\n");
  content.Add("fixed_character_ranking_info", "ID,TEAM_ID\n130000001,5\n");
  content.Add("team_ranking_boss_info", "ID,NAME,RIVAL_TEAM_ID\n9,Boss,77\n");
  content.Add("fixed_character_ranking_boss_info_77", "ID,BASE_ID,TEAM_ID,LEVEL\n130000007,490000001,9,10\n");
  content.Add("fixed_character_ranking_boss_param_info_510000100", "BOSS_LEVEL,LEVEL\n5,1\n6,30\n");
  content.Add("ranking_boss_stage_info_510000100", "ID,ENEMY_TEAM_ID\n4,9\n5,9\n6,9\n");
  LoadCommon();
  Data::LoadGroupOfTeam(StageCategory::Ranking, -1);
  Data::LoadGroupOfRankingBossTeam(1, 9);
  EXPECT_FALSE(Data::ExistsLoadQueueInfo(DataGroup::TeamRankingBoss)) << "no such ranking";
  // Level 9 is above BOSS_LEVEL_MAX, which is 5, and counts as one past it, 6. The row for 6 adds
  // 30 to the member's own 10, which makes 40.
  Data::LoadGroupOfRankingBossTeam(510000100, 9);
  store.Wait();
  ASSERT_NE(Data::GetRankingBossStageInfo(), nullptr);
  const TeamInfo* boss = Data::GetRankingBossStageInfo()->enemyTeamInfo;
  ASSERT_NE(boss, nullptr);
  EXPECT_EQ(boss->name, "Boss");
  EXPECT_EQ(boss->memberInfos[0]->level, 40) << "the row's level, and what the sixth level of the boss adds";
  EXPECT_NE(Data::GetTeamInfo(5, Level::Lv1), nullptr);

  // The level sheet has rows for 5 and 6 but none for 3, so the member must keep the 10 of its own
  // row.
  Data::LoadGroupOfRankingBossTeam(510000100, 3);
  store.Wait();
  const CharacterInfo& member = *Data::GetRankingBossStageInfo()->enemyTeamInfo->memberInfos[0];
  EXPECT_EQ(member.name, "Ann") << "a level without a row adds nothing, but its members are somebody";
  EXPECT_EQ(member.level, 10);

  // Loading the ranking teams without a boss replaces the joined set: team 9 goes and team 5
  // stays.
  Data::LoadGroupOfTeam(StageCategory::Ranking, -1);
  store.Wait();
  EXPECT_EQ(Data::GetTeamInfo(9, Level::Lv1), nullptr) << "the boss has gone";
  EXPECT_NE(Data::GetTeamInfo(5, Level::Lv1), nullptr);
}

TEST_F(DataTest, ShopsAndEventMissionsComeOneByOne) {
  content.Add("shop_info", "ID,TYPE\n3,0\n7,0\n");
  // The price repeats the shop's number, so an item taken from the wrong shop would show.
  for (const char* shop : {"3", "7"})
    content.Add("shop_item_" + std::string(shop) + "_info",
                "ID,CATEGORY,CURRENCY,PRICE\n1,1,2," + std::string(shop) + "\n");
  // Event 11 has no period and is open, 12 is hidden, and the period of 13 is long over. Event 14
  // has a sheet but no row here.
  content.Add("event_mission_schedule_info",
              "ID,EVENT_ID,HIDE,OPEN_TIME_TEXT,CLOSE_TIME_TEXT\n1,11,,,\n2,12,1,,\n3,13,,2001/01/01,2001/01/02\n");
  for (const char* event : {"11", "12", "14"})
    content.Add("event_mission_info_" + std::string(event), "ID\n" + std::string(event) + "\n");
  content.Add("provisional_contract_mission_info_12", "ID\n120\n");
  // A time in 2033, well after the period of event 13.
  gameUnixTime = 2'000'000'000;
  LoadCommon();
  // Shop 5 is neither in shop_info nor has a sheet. Asking for it must leave its list null and
  // still load shop 3.
  Data::LoadGroupOfShopItem(std::array{3, 5}, {});
  store.Wait();
  const ShopItemInfo* item = Data::GetShopItemInfo(3, 1);
  ASSERT_NE(item, nullptr);
  EXPECT_EQ(Data::GetShopItemInfoList(5), nullptr);
  Data::LoadGroupOfShopItem(std::array{7}, {});
  store.Wait();
  EXPECT_EQ(Data::GetShopItemInfo(3, 1), item) << "another shop changes nothing here";
  EXPECT_EQ(Data::GetShopItemInfo(7, 1)->price, 7);
  EXPECT_EQ(Data::GetShopItemInfo(7, 2), nullptr);

  Data::LoadGroupOfEventMission(std::array{14});
  Data::LoadGroupOfProvisionalMission({});
  store.Wait();
  // 11 is there because its schedule is open, 14 because it was asked for by number; the hidden 12
  // is missing.
  EXPECT_THAT(IDs(Data::GetMissionInfoList(DataMissionType::Event, true, 0)), ElementsAre(11, 14));
  LoadCommon();
  EXPECT_NE(Data::GetMissionInfo(14), nullptr) << "common tables leave them alone";
  // This mission comes from the provisional sheet of event 12, which loads although that schedule
  // row is hidden.
  EXPECT_NE(Data::GetMissionInfo(120), nullptr);
  Data::ClearEventMission();
  EXPECT_EQ(Data::GetMissionInfo(14), nullptr);
  // The clock is shared by the whole program, so later tests would otherwise run in 2033.
  gameUnixTime = 0;
}

TEST_F(DataTest, AMissionOnAnyRecordNamesItsNumber) {
  content.Add("limited_time_record_info", "ID,RECORD_TYPE_NO\n7,40000\n8,21200\n");
  // TYPE_PARAM[0] holds the ID of a limited time record and TYPE_PARAM[1] the number for ${1}, so
  // the titles show 3 and 12, not 7 and 8.
  content.Add("normal_mission_info",
              "ID,TITLE,TYPE_ID,TYPE_PARAM[0],TYPE_PARAM[1]\n1,Log in ${1} times,19900,7,3\n2,${1} combos,19900,8,12\n");
  LoadCommon();
  EXPECT_EQ(Data::GetMissionInfo(DataMissionType::Normal, 1)->GetReplacedTitle(), "Log in 3 times");
  EXPECT_EQ(Data::GetMissionInfo(DataMissionType::Normal, 2)->GetReplacedTitle(), "12 combos");
}

TEST_F(DataTest, ScreensReadSheetsOfTheirOwn) {
  content.Add("ranking_score_reward_info_500000001", "ID,SCORE,ITEM_ID[0],ITEM_NUM[0]\n1,100,300011,5\n2,200,,\n");
  const std::string name = "Excels/ranking_score_reward_info_500000001";
  RecordList<RankingScoreRewardInfo> rewards, none;
  // Reading a sheet that is not loaded leaves the list empty instead of failing.
  RankingScoreRewardInfo::Create(none, name);
  EXPECT_THAT(none, IsEmpty()) << "not loaded yet";
  ResourceLoader::GetInstance()->LoadRsBinary(name, store.owner.get());
  while (ResourceLoader::GetInstance()->IsLoading()) store.Step();
  RankingScoreRewardInfo::Create(rewards, name);
  // The file is given up before the records are looked at, so they must own their values and not
  // point into it.
  Resource::GetInstance()->UnloadRsObject(name, store.owner.get());
  EXPECT_THAT(IDs(rewards), ElementsAre(1, 2));
  EXPECT_EQ(rewards[0]->items[0].num, 5);
}

TEST_F(DataTest, TheServerMovesPeriods) {
  content.Add("event_time_info", "ID,OPEN_TIME_TEXT,CLOSE_TIME_TEXT\n3,2021/01/01,2021/01/02\n");
  content.Add("news_banner_info", "ID,EVENT_ID\n1,3\n");
  content.Add("series_info", "ID\n7\n");
  content.Add("provisional_contract_character_info", "CHARACTER_ID,EVENT_ID,CLOSE_TIME_TEXT\n9,3,2021/02/02\n");
  // Set before the load, because the moves are applied while the tables are read and linked. Event
  // 3 and series 7 are told apart by their kind of period as well as by number.
  Data::SetEventTimeList({{3, Define::PeriodType::Event, "2022/01/01", "2022/01/02"},
                          {7, Define::PeriodType::Series, "2023/01/01", "2023/01/02"}});
  LoadCommon();
  EXPECT_EQ(Data::GetEventInfo(3)->openTimeText.text(), "2022/01/01");
  EXPECT_EQ(Data::GetNewsBannerInfoList(true, 0)[0]->openTimeText.text(), "2022/01/01") << "borrowed after the move";
  // The contract has no opening time of its own and takes that of event 3 as the sheet has it, not
  // the moved one. Its closing time is its own.
  const ProvisionalContractInfo* contract = Data::GetProvisionalContractInfo(9);
  EXPECT_EQ(contract->openTimeText.text(), "2021/01/01") << "contracts go by the sheets alone";
  EXPECT_EQ(contract->closeTimeText.text(), "2021/02/02");
  // The sheet gives series 7 no period, which would leave it open; with the moved period it is
  // closed at time 1.
  EXPECT_THAT(Data::GetSeriesInfoList(Define::Series::None, false, 1), IsEmpty());
}

TEST_F(DataTest, TextsFillTheirPlaceholders) {
  content.Add("game_text",
              "DEFINE,TEXT\n"
              "GIVE,${WHO:490000001} gives ${ITEM:5} and ${ITEM:6} to ${0}.\n"
              "MOOD,\"${MOOD:1}, ${MOOD:7}, ${NONE:3}, ${MOOD:99999999999}, ${MOOD\"\n"
              "READ,<rb>Kick<rt>ki</rt></rb>!\n");
  // TYPE decides where a placeholder's text is looked up: 1 leads to the character's full name, 7
  // to the item's name, and 0 to the row's own TEXTS, cut at <br> and counted from 0.
  content.Add("replace_text", "CATEGORY,TYPE,TEXTS\nWHO,1,\nITEM,7,\nMOOD,0,glad<br>sad<br>calm\n");
  content.Add("list", "TYPE,NO,TEXT\n0,0,Wind\n0,2,Fire\n");
  content.Add("define_param_info", "ID,PARAM\n100,150\n");
  content.Add("function_info", "ID,PARAM\n100,0\n101,\n");
  content.Add("item_info", "ID,ITEM_TYPE,NAME\n5,2,a ball\n");
  content.Add("character_base_other_info", "ID,FULL_NAME\n490000001,Ann Hill\n");
  Data::LoadGroupOfImportant();
  LoadCommon();
  const std::string give = Data::GetText("GIVE", true);
  EXPECT_EQ(give, "Ann Hill gives a ball and ${ITEM} to ${0}.");
  // Number 1 is "sad". Number 7 is past the end, 99999999999 does not fit 32 bits and NONE has no
  // row, so these lose their number but keep their name. The last one is never closed and stays as
  // written.
  EXPECT_EQ(Data::GetText("MOOD", true), "sad, ${MOOD}, ${NONE}, ${MOOD}, ${MOOD");
  // With true the reading over the word is dropped; with false it becomes layout tags around the
  // small text.
  EXPECT_EQ(Data::GetText("READ", true), "Kick!");
  EXPECT_EQ(Data::GetText("READ", false),
            "Kick<space=-2.5em><voffset=1em><size=50%><mspace=1em>ki</size></voffset><space=1.5em><mspace=1em>!");
  EXPECT_EQ(Data::GetText("NONE", false), "");
  EXPECT_EQ(Data::ReplaceText(give, 0, DataListType::Attribute, 2), "Ann Hill gives a ball and ${ITEM} to Fire.");
  EXPECT_EQ(Data::ReplaceText("${0} ${21}", 0, "ITEM", 5), "a ball ${21}");
  EXPECT_EQ(Data::ReplaceText("${21}", 21, "x"), "${21}");
  // Item 6 has no row, so the placeholder stays instead of becoming empty.
  EXPECT_EQ(Data::ReplaceText("${A}", "A", "ITEM", 6), "${A}");
  // Rows are counted, not numbers: NO has 0 and 2, which makes 2 entries and not 3.
  EXPECT_EQ(Data::GetListTextNum(DataListType::Attribute), 2);
  EXPECT_EQ(Data::GetListText(DataListType::Sex, 0), "");

  EXPECT_EQ(Data::GetDefineParam(Define::ParamType::PlayTime), 150);
  EXPECT_EQ(Data::GetDefineParamToHundredth(Define::ParamType::PlayTime), 1.5f);
  // A missing parameter gives plain -1, not -1 divided by 100.
  EXPECT_EQ(Data::GetDefineParamToHundredth(Define::ParamType::PullExtraTime), -1);
  EXPECT_TRUE(Data::IsFunctionEnabled(Define::FunctionType::ItemExchange));
  EXPECT_FALSE(Data::IsFunctionEnabled(Define::FunctionType::RealMoneyShop));
  // Two zeros mean no period, which is open at any time, and the closing second still belongs to
  // the period. An opening time with a closing time of 0 is closed.
  EXPECT_TRUE(Data::IsInBetweenTime(5, 0, 0) && Data::IsInBetweenTime(200, 100, 200));
  EXPECT_FALSE(Data::IsInBetweenTime(201, 100, 200) || Data::IsInBetweenTime(150, 100, 0));
}

TEST_F(DataTest, LookUpsChooseByTheirRules) {
  content.Add("multi_team_power_group_info",
              "GROUP_NUMBER,TEAM_POWER_MIN,TEAM_POWER_MAX\n1,0,999\n2,1000,1999\n3,2000,\n");
  content.Add("special_move_success_probability_info",
              "RARITY,SUCCESS_PROBABILITY,TABLE_TYPE,TABLE_TYPE_PARAM\n4,1,0,\n4,2,1,\n5,3,1,\n5,4,0,\n");
  content.Add("status_condition_info", "ID,EFFECT_TYPE\n9,1\n3,1\n5,2\n");
  content.Add("class_info", "NUMBER,TROPHY_NUM_MIN,TROPHY_NUM_MAX\n1,0,99\n2,100,4999\n");
  // This table lies on its side: the first row holds stage numbers and the rows below hold teams.
  // The column under -1 serves stages that have no column, and a stage with a parent uses the
  // parent's.
  content.Add("multi_dummy_team_info", "DUMMY_TEAM[0],DUMMY_TEAM[1]\n-1,310000001\n5,6\n");
  content.Add("stadium_stage_info", "ID,PARENT_STAGE_ID\n310000002,310000001\n310000003,\n");
  content.Add("stamp_info", "ID,ATTRIBUTE[0],ATTRIBUTE[2]\n1,3,3\n2,4,\n");
  content.Add("story_character_info", "ID,ID_BASE\n501,500\n502,500\n");
  content.Add("character_base_other_info", "ID,PUPPET_BASE_ID,SEX\n490000001,500,0\n");
  content.Add("character_other_info", "ID,BASE_ID\n100000001,490000001\n");
  content.Add("shop_info", "ID,TYPE,SORT\n1,0,2\n2,1,1\n3,0,0\n");
  content.Add("event_mission_schedule_info", "ID,EVENT_ID,HIDE\n1,11,\n2,11,1\n3,12,\n");
  LoadCommon();

  const auto groups = [](int32_t power, bool down) {
    std::vector<int32_t> numbers;
    for (const auto* group : Data::GetMultiTeamPowerGroupInfoList(power, down)) numbers.push_back(group->groupNumber);
    return numbers;
  };
  // 1500 lies in group 2, and asking one down gives group 1. The lowest group has none below and
  // gives itself, while a power outside the groups gives nothing.
  EXPECT_THAT(groups(1500, false), ElementsAre(2));
  EXPECT_THAT(groups(1500, true), ElementsAre(1));
  EXPECT_THAT(groups(2500, true), ElementsAre(2));
  EXPECT_THAT(groups(500, true), ElementsAre(1)) << "nobody is weaker";
  EXPECT_THAT(groups(-5, true), IsEmpty());

  const auto chance = [](Define::SpecialMoveSuccessTable table, int32_t rarity) {
    return Data::GetSpecialMoveSuccessProbabilityInfo(table, 8, static_cast<Define::Rarity>(rarity))
        ->FPSuccessProbabilities[0];
  };
  using enum Define::SpecialMoveSuccessTable;
  // Stadium takes rows of type 0 and 1, and the later fitting row wins: 2 for rarity 4 and 4 for
  // rarity 5. Ranking passes over the row of type 1 and gets 1.
  EXPECT_THAT((std::array{chance(Stadium, 4), chance(Ranking, 4), chance(Stadium, 5)}), ElementsAre(2, 1, 4));
  // The number counts from 0 among the rows of this effect: ID 9 is 0, ID 3 is 1, and 2 is past
  // the end.
  EXPECT_EQ(Data::GetStatusConditionInfo(Define::StatusCondition::Burn, 1)->ID, 3) << "in the order of the rows";
  EXPECT_EQ(Data::GetStatusConditionInfo(Define::StatusCondition::Burn, 2), nullptr);
  EXPECT_EQ(Data::GetClassInfoByNumTrophy(0)->number, 1);
  // 7000 is above the last limit of 4999 and falls into the highest class.
  EXPECT_EQ(Data::GetClassInfoByNumTrophy(7000)->number, 2);

  const auto opponents = [](int32_t stage) { return Data::GetMultiDummyTeamInfo(stage)->teamIDs[0]; };
  EXPECT_THAT((std::array{opponents(310000001), opponents(310000002), opponents(310000003)}), ElementsAre(6, 6, 5));

  // Stamp 1 alone has this attribute, so the random choice is certain, even though the sheet skips
  // ATTRIBUTE[1] and names the attribute twice.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(Data::GetStampInfoAtRandom(Define::StampAttribute::Sad)->ID, 1);
  EXPECT_EQ(Data::GetStampInfoAtRandom(Define::StampAttribute::Worry), nullptr);
  // The way goes from the character to its base 490000001, on to puppet base 500, and there to the
  // second puppet for the second uniform. A puppet base may also be given directly, as in the next
  // line.
  EXPECT_EQ(Data::GetPuppetInfo(100000001, Define::Clothes::Uniform2)->ID, 502);
  EXPECT_EQ(Data::GetPuppetInfo(500, Define::Clothes::Uniform1)->ID, 501);
  EXPECT_EQ(Data::GetPuppetInfo(499999999, Define::Clothes::Uniform1), nullptr);
  EXPECT_EQ(Data::GetCharacterInfo(200000001), nullptr);
  EXPECT_EQ(Data::GetCharacterInfo(100000001, CharacterInfoType::None, Level::Lv2)->baseID, 490000001);

  // SORT decides the order, not the ID. Shop 2 has TYPE 1 and comes in only with true.
  EXPECT_THAT(IDs(Data::GetShopInfoList(false, 1)), ElementsAre(3, 1));
  EXPECT_THAT(IDs(Data::GetShopInfoList(true, 1)), ElementsAre(3, 2, 1));
  // With true, event 11 gives its hidden row 2, while event 12, which has no hidden row, still
  // gives row 3.
  EXPECT_EQ(Data::GetEventMissionScheduleInfo(11, true)->ID, 2);
  EXPECT_EQ(Data::GetEventMissionScheduleInfo(12, true)->ID, 3);
  // These tables have no sheets here, so the look-ups must answer without records.
  EXPECT_EQ(Data::GetScoreAttackID(1), -1);
  EXPECT_EQ(Data::GetTeamInfo(1, Level::Lv1), nullptr);
}
