// Whatever a player owns comes back as it was saved, also when the game is killed.
#include "../TemporaryFolder.h"
#include "Session.h"
#include "backend/requests/NetworkManager.h"
#include "backend/service/Database.h"
#include "engine/ContentFolder.h"
#include "masterdata/Data.h"
#include "masterdata/SheetWriter.h"
#include "player/BattleRecords.h"
#include "player/BoardEntity.h"
#include "player/FriendEntities.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/MailEntities.h"
#include "player/MissionEntities.h"
#include "player/MultiBattleEntities.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "repository/PlayerData.h"
#include "repository/SpareTables.h"

#include <functional>
#include <sstream>

using engine::Json;
using namespace Orvane;
using namespace Orvane::Network;

namespace {

// Gives each test a folder for its database and lays one small table over the starter content.
// Tests open a Session on that database, often twice or with a Load in between, to tell what was
// stored from what was only in memory.
class PlayerDataTest : public testing::Test {
 protected:
  // The layer is registered outside this object, so it has to be taken away here or it would stay
  // for the tests that follow.
  ~PlayerDataTest() override { engine::RemoveContentLayer(f_layer); }
  const TemporaryFolder folder;

 private:
  /// The starter content has no ranking event.
  const int f_layer = engine::AddContentLayer([](std::string_view name, std::string* content) {
    // False passes on every other name. For this one, `content` may be null, when only the
    // presence of the table is asked for.
    if (name != "Excels/ranking_info.bytes") return false;
    // The one row has ID 7, the same as KEY, under which the dictionaries below are filled.
    const SheetEx::Bytes bytes = CompileTable("ID,BOSS_LEVEL_MAX\n7,5\n", "Excels/ranking_info");
    if (content != nullptr) content->assign(bytes.begin(), bytes.end());
    return true;
  });
};

// Both the ID of most new entities and their place in the dictionaries. Filled leaves fields with
// this value alone, so that the two keep agreeing.
constexpr int32_t KEY = 7;

/// Calls `f` with the name and the place of every part that is saved and read back.
template <class F>
void EachPart(ServerSaveData& p, const F& f) {
// The name comes from the member itself, so a failed check names the right part. A part that isn't
// listed here is neither filled nor compared by these tests.
#define PART(member) f(#member, p.member)
  PART(teamDictionary), PART(formationDictionary), PART(tacticsDictionary), PART(coachDictionaey), PART(managerDictionaey);
  PART(equipmentList), PART(itemDictionary), PART(boostItemDictionary), PART(stampDictionary), PART(stickerDictionary);
  PART(profile), PART(login), PART(title), PART(log), PART(server), PART(home), PART(homeCharacter),
      PART(homeCharacterStatusDictionary);
  PART(homeCharacterVoiceDictionary), PART(homeBackGroundDictionary), PART(dioramaDictionary), PART(club), PART(friend_),
      PART(q7iD);
  PART(q7iDRewardDictionary), PART(mailList), PART(mailTextList), PART(informationDictionary), PART(presentCodeDictionary);
  PART(loginBonusDictionary), PART(loginBonusLogDictionary), PART(tutorialDictionary), PART(eventScriptDictionary);
  PART(notificationScriptDictionary), PART(battle), PART(areaDictionary), PART(trophyDictionary), PART(rankingDictionary),
      PART(scoreAttackDictionary);
  PART(trainingGroundDictionary), PART(chanceGameDictionary), PART(leagueWatchDictionary), PART(gachaDictionary),
      PART(shopDictionary);
  PART(transactionDictionary), PART(normalMissionDictionaey), PART(dailyMissionDictionaey), PART(eventMissionDictionaey);
  PART(eventCardMissionDictionaey), PART(characterBookMissionDictionary), PART(beginnerGuideDictionary), PART(teamRecord);
  PART(characterRecord), PART(equipmentRecord), PART(bestBattleRecordDictionary), PART(totalBattleRecordDictionary);
  PART(countUpRecordDictionary), PART(oneTimeRecordDictionary), PART(dailyMissionRecordDictionary), PART(rankingRecordDictionary);
  PART(limitedTimeRecordDictionary), PART(friendPresentDictionary), PART(friendInvitation), PART(friendInvitationMessageList);
  PART(invitedFriendDictionary), PART(multiBattleDictionary), PART(characterDictionary), PART(stageDictionary);
#undef PART
}

// Makes an entity with the arguments its constructor asks for. The order of the cases matters: a
// constructor that takes an int64_t also accepts an int32_t, so mails and login logs have to be
// picked out before the general case, or they would get KEY instead of -1.
template <class Entity>
std::shared_ptr<Entity> New() {
  if constexpr (std::is_same_v<Entity, EquipmentEntity>) return std::make_shared<Entity>(360140011, 0, -1);
  else if constexpr (std::is_same_v<Entity, BoostItemEntity>) return std::make_shared<Entity>(KEY, 360140011, 5, 6, -1);
  else if constexpr (std::is_same_v<Entity, TutorialEntity>) return std::make_shared<Entity>(KEY, Entity::SavePriority::High);
  else if constexpr (std::is_same_v<Entity, CoachEntity> || std::is_same_v<Entity, ManagerEntity>)
    return std::make_shared<Entity>(KEY, 0);
  else if constexpr (std::is_same_v<Entity, MultiBattleEntity>) return std::make_shared<Entity>(Define::PRIMARY_KEY_LATEST);
  else if constexpr (std::is_same_v<Entity, MailEntity> || std::is_same_v<Entity, MailTextEntity> ||
                     std::is_same_v<Entity, LoginBonusLogEntity>)
    return std::make_shared<Entity>(int64_t{-1});
  else if constexpr (std::is_constructible_v<Entity, int32_t>) return std::make_shared<Entity>(KEY);
  else return std::make_shared<Entity>();
}

/// Another value in every field that names nothing.
template <class Entity>
std::shared_ptr<Entity> Filled() {
  // Fields are counted from 1 and take their number as value: a third field of 0 becomes 3, a text
  // there "text3", while a bool is flipped. Different values let a mix-up of two fields show. Left
  // alone are values from 1000 on, such as 360140011, which name something in the master data,
  // then KEY, and a -1 in the first field, the ID of an entity that has no number yet.
  const auto entity = New<Entity>();
  int32_t number = 0;
  entity->EachField([&](auto& field) {
    using Value = std::decay_t<decltype(field.value())>;
    // Counted before the checks, so a field that is left alone uses up its number too.
    number++;
    if constexpr (std::is_same_v<Value, std::string>) field = "text" + std::to_string(number);
    else if constexpr (std::is_same_v<Value, bool>) field = !field.value();
    else if (field.value() < 1000 && field.value() != KEY && !(number == 1 && field.value() == -1)) field = Value(number);
  });
  return entity;
}

// One overload for each shape of part; the type of the member picks it. This one replaces what was
// there.
template <class Entity>
void Fill(std::shared_ptr<Entity>& single) {
  single = Filled<Entity>();
}
// Appends, so each further call of GiveAll makes the list one longer, where a dictionary has its
// entry replaced.
template <class Entity>
void Fill(std::vector<std::shared_ptr<Entity>>& list) {
  list.push_back(Filled<Entity>());
}
// A multi battle is kept under the latest key, the same one New gives it as ID; all others under
// KEY.
template <class Entity>
void Fill(ServerSaveData::Dictionary<Entity>& dictionary) {
  dictionary[std::is_same_v<Entity, MultiBattleEntity> ? int32_t{Define::PRIMARY_KEY_LATEST} : KEY] = Filled<Entity>();
}
// The group is found by the entity's own field, read after filling, so key and content agree.
// Which of the two fields there is gets decided when the template is compiled.
template <class Entity>
void Fill(engine::OrderedMap<int32_t, std::vector<std::shared_ptr<Entity>>>& groups) {
  const auto entity = Filled<Entity>();
  if constexpr (requires { entity->eventID; }) groups[entity->eventID].push_back(entity);
  else groups[entity->loginBonusID].push_back(entity);
}

/// All values of one part, in their order.
template <class Part>
std::string Tell(Part& part) {
  // A part without any field gives an empty text, which is how the first test notices a part that
  // GiveAll has missed.
  std::ostringstream text;
  EachTrackedField([&](auto& field) { text << field.value() << ' '; }, part);
  return text.str();
}

// Keyed by the name of the part, so a difference can be reported for the one part that has it.
std::map<std::string, std::string> TellAll(ServerSaveData& player) {
  std::map<std::string, std::string> all;
  EachPart(player, [&](const char* name, auto& part) { all[name] = Tell(part); });
  return all;
}

/// Something of everything.
void GiveAll(ServerSaveData& player) {
  EachPart(player, [](const char*, auto& part) {
    // Parts that no Fill overload takes are passed over. Characters are excluded by name and added
    // below through AddCharacter. The type is compared with its &, because `part` is declared as a
    // reference.
    if constexpr (requires { Fill(part); } && !std::is_same_v<decltype(part), CharacterDictionary&>) Fill(part);
  });
  // An order of places has each of them.
  TeamEntity& team = *player.teamDictionary[KEY];
  // Filled has put field numbers here, which are no valid order. Counting down gives each place
  // once: with five places 4, 3, 2, 1, 0, which can't be mistaken for a plain count upwards.
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM_MAIN; ++i) team.fieldPositionIndexs[i] = Define::TEAM_MEMBER_NUM_MAIN - 1 - i;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) team.homePositionIndexs[i] = Define::TEAM_MEMBER_NUM - 1 - i;
  const auto character = std::make_shared<CharacterEntity>(490000100, CharacterGrowth{.rarity = 2, .exp = 500, .numFans = 3},
                                                           CharacterEntity::PlayerDataType::Mine);
  character->favorite = true;
  player.AddCharacter(character);
  const auto stage = std::make_shared<StageEntity>(290000101, Define::DifficultyLevel::Lv1);
  // Without its master data the stage would be no fair sample, so the filling stops here.
  ASSERT_NE(stage->info(), nullptr);
  stage->numWins = 4;
  // Only the third date of the first kind is set; those before it stay as they were, so a list
  // with gaps is saved too.
  stage->firstClearDate = stage->clearAchievementDates[0][2] = 1'650'000'000;
  player.stageDictionary[stage->ID()].Add(stage->difficultyLevel, stage);
}

TEST_F(PlayerDataTest, EverythingComesBackAndAKillTakesOnlyWhatWasNotConfirmed) {
  std::map<std::string, std::string> confirmed;
  {
    Session game(folder.path + "backend.db");
    GiveAll(game.player);
    game.Save();
    // Taken after the save, since saving itself changes values, such as the total of a shop.
    confirmed = TellAll(game.player);
    for (const auto& [name, values] : confirmed) EXPECT_NE(values, "") << name;

    // Never saved: the session ends with the block, and the number stored before has to come back
    // instead of 99.
    game.player.itemDictionary[KEY]->num = 99;
  }
  Session game(folder.path + "backend.db");
  const auto found = TellAll(game.player);
  for (const auto& [name, values] : confirmed) EXPECT_EQ(found.at(name), values) << name;
}

TEST_F(PlayerDataTest, ATeamIsSavedAtOnceWhateverElseIsHalfDone) {
  int32_t items = 0;
  {
    Session game(folder.path + "backend.db");
    GiveAll(game.player);
    game.Save();
    items = game.player.itemDictionary[KEY]->num;
    // Both the item and the team are changed, but only the team is handed to SendAtOnce.
    game.player.itemDictionary[KEY]->num = items + 1;
    game.player.teamDictionary[KEY]->captainID = 12;
    Work().network->playerData().SendAtOnce({&game.player.teamDictionary});
    // Lets the world run on, so that the request is carried out before the session closes.
    game.world.Step(30, 30);
  }
  Session game(folder.path + "backend.db");
  EXPECT_EQ(game.player.teamDictionary[KEY]->captainID, 12);
  // The item keeps its stored number: sending the team must not take along other changes.
  EXPECT_EQ(game.player.itemDictionary[KEY]->num, items);
}

/// The same row with `change` in place of each value, also in lists.
Json Changed(const Json& row, const std::function<Json(const Json&)>& change) {
  // The ID stays as it is, so the row still belongs to the same entity and is read back as that
  // one.
  Json changed = Json::Object();
  for (const engine::JsonMember& member : row.Members())
    changed.Set(member.name, member.name == "ID" ? member.value : change(member.value));
  return changed;
}

TEST_F(PlayerDataTest, DamagedRowsStopNeitherTheGameNorASave) {
  // Puts one number in place of every integer, however deep in lists: with -7, [[1,2],"a"] becomes
  // [[-7,-7],"a"]. Texts, bools and objects stay.
  const auto numbers = [](int64_t number) {
    return std::function<Json(const Json&)>([number](const Json& value) {
      // A lambda can't call itself by name, so it is handed to itself as first argument.
      const auto replace = [number](const auto& self, const Json& each) -> Json {
        if (each.kind() == Json::Kind::Integer) return number;
        if (!each.IsList()) return each;
        Json list = Json::List();
        for (const Json& item : each.Items()) list.Append(self(self, item));
        return list;
      };
      return replace(replace, value);
    });
  };
  // Repeats the items of a list: with 3, [1,2] becomes [1,2,1,2,1,2], with 0 it becomes empty.
  // Other values stay, and lists inside a list are repeated whole.
  const auto lists = [](size_t times) {
    return std::function<Json(const Json&)>([times](const Json& value) {
      if (!value.IsList()) return value;
      Json list = Json::List();
      for (size_t i = 0; i < times; ++i)
        for (const Json& item : value.Items()) list.Append(item);
      return list;
    });
  };
  // The two high numbers differ in kind: the first still fits into 32 bits, the second doesn't.
  const std::pair<const char*, std::function<Json(const Json&)>> DAMAGES[] = {
      {"nothing but the ID", [](const Json&) { return Json(); }}, {"empty lists", lists(0)}, {"long lists", lists(3)},
      {"low numbers", numbers(INT64_MIN)}, {"-7", numbers(-7)}, {"high numbers", numbers(INT32_MAX)}, {"higher numbers", numbers(INT64_MAX)}};
  // One session goes through all damages, so each round also begins with what the last one left.
  // There is no check at the end of a round; coming through load, change, save and load again is
  // the test.
  Session game(folder.path + "backend.db");
  for (const auto& [name, damage] : DAMAGES) {
    SCOPED_TRACE(name);
    GiveAll(game.player);
    game.Save();
    {
      // A second connection to the file the game has open; it is closed before the game loads.
      KvSystem::Database database(folder.path + "backend.db");
      // All rows are read first, so no query is still running over the table while it is updated.
      std::vector<std::tuple<std::string, int64_t, std::string>> rows;
      for (auto stored = database.Ask("SELECT name, id, json FROM player_row"); stored.Next();)
        rows.emplace_back(stored.Text(0), stored.Integer(1), stored.Text(2));
      // Makes sure that there is something to damage.
      EXPECT_GT(rows.size(), 60u);
      for (const auto& [table, ID, row] : rows)
        database.Run("UPDATE player_row SET json = ? WHERE name = ? AND id = ?",
                     Changed(Json::Parse(row).value(), damage).Write(), table, ID);
    }
    game.Load();
    // Flipping each bool changes the damaged parts in memory, so the save after it has something
    // to write from them.
    EachPart(game.player, [](const char*, auto& part) { EachTrackedField([](auto& field) {
      if constexpr (std::is_same_v<std::decay_t<decltype(field.value())>, bool>) field = !field.value();
    }, part); });
    game.Save();
    game.Load();
  }
}

TEST_F(PlayerDataTest, APrizeThatWasGivenBeforeHoldsUpNothing) {
  using Network::Connector::AchievementReceive;
  Session game(folder.path + "backend.db");
  auto& items = game.player.itemDictionary;
  items[KEY] = New<ItemEntity>();
  // The new number is set but not saved by hand. The request has to carry it along, and has to
  // succeed even if one of its prizes was given before.
  const auto claim = [&](int32_t num, std::vector<AchievementClaim> claims) {
    items[KEY]->num = num;
    EXPECT_TRUE(game.Send<AchievementReceive>(AchievementReceive::Type::Normal, std::move(claims), false)->IsSuccess());
  };
  const AchievementClaim first{.achievementKey = "first_clear_290070101"}, second{.achievementKey = "first_clear_290070102"};
  claim(1, {first});
  claim(2, {first, second});
  // Three claims were sent, but the first prize was in both requests and brought only one mail.
  EXPECT_EQ(game.player.mailTextList.size(), 2u) << "one for each prize";
  game.Load();
  // No Save came before the Load, so the second request has stored the 2 although one of its
  // claims was a repeat.
  EXPECT_EQ(items[KEY]->num, 2);
}

TEST_F(PlayerDataTest, WhoPlaysAsStrongAsAllOthersIsSavedAsHimself) {
  constexpr int32_t ID = 490000100;
  Session game(folder.path + "backend.db");
  const auto character = std::make_shared<CharacterEntity>(ID, CharacterGrowth{.exp = 100}, CharacterEntity::PlayerDataType::Mine);
  game.player.AddCharacter(character);
  game.Save();
  // The forced level and rarity apply to play only. The save after this must write the character's
  // own growth, rarity E and 100 exp, and not the A set here.
  character->EnableCharacterLevelForce({.Level = 30, .Rarity = Define::Rarity::A, .LimitBreak = 2, .SpecialMoveLevel = 1});
  game.Save();
  game.Load();
  const auto saved = game.player.GetCharacterEntity(ID);
  ASSERT_NE(saved, nullptr);
  EXPECT_EQ(saved->rarity(), Define::Rarity::E);
  EXPECT_EQ(saved->exp(), 100);
}

TEST_F(PlayerDataTest, ARowGoesWithItsPieceButNotWithALoad) {
  Session game(folder.path + "backend.db");
  // Stays good across a Load, which fills the same player again.
  auto& pieces = game.player.equipmentList;
  // All three are made with -1 as ID. That one erased later leaves exactly two shows that the save
  // has given each a row of its own.
  for (int i = 0; i < 3; i++) pieces.push_back(New<EquipmentEntity>());
  game.Save();
  // The list was complete when the piece went, so the save has to delete its row as well.
  pieces.erase(pieces.begin());
  game.Save();
  game.Load();
  EXPECT_EQ(pieces.size(), 2u);

  // The title saves before it has read them.
  game.network->playerData().SyncData(SyncDataType::Important);
  // Here an empty list means that the pieces were not read yet. The save has to write the new name
  // without taking the two rows for deleted.
  pieces.clear();
  game.player.profile->name = "Pia";
  game.Save();
  game.Load();
  EXPECT_EQ(game.player.profile->name.value(), "Pia");
  EXPECT_EQ(pieces.size(), 2u);
}

TEST_F(PlayerDataTest, MoreFriendsAreAllowedInOneStepWithASave) {
  Session game(folder.path + "backend.db");
  // Changed without a Save of its own; the request below has to store it together with the higher
  // limit.
  game.player.friend_->limitLevel = 2;
  const auto more = game.Send<Connector::PlayerDataUpdate>(KvSystem::StorableDaoTransaction::FriendsLimit(40));
  EXPECT_TRUE(more->IsSuccess());
  EXPECT_EQ(more->result.FriendLimit, 40);
  game.Load();
  EXPECT_EQ(game.player.friend_->limitLevel, 2);
}

TEST_F(PlayerDataTest, OldMailsGoAndWaitingOnesStay) {
  Session game(folder.path + "backend.db");
  auto& mails = game.player.mailList;
  // Each round adds one waiting mail and one received on a date from 1000 down to 741. The 250
  // latest of the received ones stay, 1000 to 751, and the ten from 750 down go. All 260 waiting
  // ones stay, though they are more than 250.
  for (int i = 0; i < 260; i++) {
    mails.push_back(New<MailEntity>());
    mails.push_back(New<MailEntity>());
    mails.back()->receivedDate = 1000 - i;
  }
  game.Save();
  game.Load();
  EXPECT_EQ(mails.size(), 260u + 250u);
  EXPECT_TRUE(
      std::ranges::none_of(mails, [](const auto& mail) { return mail->receivedDate > 0 && mail->receivedDate <= 1000 - 250; }));
}

TEST_F(PlayerDataTest, OldDataIsBroughtUpToDateOnce) {
  constexpr int32_t STAGE = 290011216;
  // The versions are kept in a list with one place for each sync type, so the enum is turned into
  // an index.
  constexpr size_t COMMON = static_cast<size_t>(SyncDataType::Common);
  {
    Session game(folder.path + "backend.db");
    const auto stage = std::make_shared<StageEntity>(STAGE, Define::DifficultyLevel::Lv1);
    // Every achievement of the first kind is met, which is what the stadium trophy is checked for
    // at the end.
    for (TrackedLong& date : stage->clearAchievementDates[0]) date = 1'650'000'000;
    game.player.stageDictionary[STAGE].Add(stage->difficultyLevel, stage);
    // The step from old to new is taken here, by hand, and brings one mail.
    game.player.UpdateServerVersion(SyncDataType::Common);
    EXPECT_EQ(game.player.mailList.size(), 1u);
    game.Save();
  }
  Session game(folder.path + "backend.db");
  EXPECT_EQ(game.player.server->versions[COMMON], ServerSaveData::SAVE_VERSION_COMMON);
  // Still one mail: the stored version keeps a later session from taking the same step again.
  EXPECT_EQ(game.player.mailList.size(), 1u);
  EXPECT_TRUE(game.player.trophyDictionary.Contains(TrophyEntity::STADIUM_COMMON_ID));
}

TEST_F(PlayerDataTest, EachKindOfStageHasItsTable) {
  using enum Define::DifficultyLevel;
  struct Case {
    int32_t ID;
    Define::DifficultyLevel level;
    const char* table;
  };
  // The table follows from the ID and, for some kinds, from the level: 290070101 is listed with
  // Lv1 and Lv3 and has to land in two tables.
  constexpr Case CASES[] = {
      {290000101, Lv1, "StageVQ01Lv1"},   {290070101, Lv1, "StageVQ07Lv1"},           {290070101, Lv3, "StageVQ07Lv3"},
      {292010100, Lv2, "StagePickupLv2"}, {293010100, Lv1, "StageTutorial"},          {310000101, Lv1, "StageMulti"},
      {260000101, Lv1, "StageDayOfWeek"}, {540000100, Lv1, "StageTrainingGroundLv1"}, {560000100, Lv1, "StageStrongEnemyLv1"},
      {295010100, Lv1, "StageEventNoDifficultyLv1"},
  };
  Session game(folder.path + "backend.db");
  auto& stages = game.player.stageDictionary;
  const auto add = [&](int32_t ID, Define::DifficultyLevel level) {
    stages[ID].Add(level, std::make_shared<StageEntity>(ID, level));
  };
  for (const Case& stage : CASES) add(stage.ID, stage.level);
  game.Save();
  game.Load();
  size_t rows = 0;
  // Goes through all default tables, not only the expected ones. Those that hold no stages give
  // null and are passed over. With ten cases the sum must be 10, so no stage is stored twice or in
  // a further table.
  for (const std::string& name : KvSystem::DaoFactory::Names(KvSystem::DaoFactory::Group::Default))
    if (const auto* table = game.network->playerData().context->Rows<T3K::PlayerData::StageEntry>(name)) rows += table->size();
  EXPECT_EQ(rows, std::size(CASES));
  for (const Case& stage : CASES) {
    EXPECT_NE(game.network->playerData()
                  .context->Rows<T3K::PlayerData::StageEntry>(stage.table)
                  ->GetEntry(static_cast<uint32_t>(stage.ID)),
              nullptr)
        << stage.table;
    // The way back: read from its table, the stage has to be under its own level again.
    EXPECT_TRUE(stages[stage.ID].Contains(stage.level)) << stage.table;
  }

  // Nothing is kept of matches with friends.
  add(319900101, Lv1);
  EXPECT_FALSE(game.Send<Connector::PlayerDataUpdate>()->IsSuccess());
}

TEST(SpareTablesTest, TheyHoldRowsAndAreNeverAskedFor) {
  using namespace T3K::PlayerData;
  // Reading and writing again shows what the table keeps: the null between 100 and 200 is dropped,
  // numWins has no place in it and is gone, and fields the row didn't have come out as 0 or null.
  const auto table = std::make_shared<StageVQ01>();
  table->Read(
      engine::Json::Parse(R"([{"ID":7,"clearAchievementDates":[100,null,200],"specialRewardCount":-1,"numWins":3}])").value(),
      {});
  EXPECT_EQ(table->ToList().Write(),
            R"([{"ID":7,"firstClearDate":0,"firstClearDateText":null,"releaseDate":0,"releaseDateText":null,"unlockDate":0,)"
            R"("unlockDateText":null,"numGetCharacters":0,"characterGetDateTexts":null,"clearAchievementDates":[100,200],)"
            R"("clearAchievementDateTexts":null,"specialRewardID":0,"specialRewardCount":-1,"specialRewardReceiveDate":0,)"
            R"("specialRewardReceiveDateText":null}])");
  // Stages with levels keep a list for each kind of achievement. What is none costs only itself.
  engine::World world;
  std::vector<std::string> reports;
  world.reportError = [&](std::string_view text) { reports.emplace_back(text); };
  const auto training = std::make_shared<StageTraining>();
  training->Read(engine::Json::Parse(R"([{"ID":7,"clearAchievementDates":[[1,2,3]],"numWins":3}])").value(), {});
  EXPECT_EQ(reports.size(), 1u);
  // One report, and yet the row is there: a value that doesn't fit is left out without losing its
  // entry.
  ASSERT_NE(training->GetEntry(7), nullptr);
  // These tables can be used directly, as above, but the factory refuses to make them by name.
  for (const std::string_view name : {StageVQ01::NAME, StageTraining::NAME, StagePickup::NAME, LoginLog::NAME})
    EXPECT_THROW(KvSystem::DaoFactory::CreateDao(name, engine::Json::List(), {}), std::invalid_argument) << name;
}

TEST_F(PlayerDataTest, AShopCountsWhatWasBoughtSinceTheLastSave) {
  Session game(folder.path + "backend.db");
  auto& articles = game.player.shopDictionary;
  articles[KEY] = New<ShopEntity>();
  // Sets the number bought, saves, and returns the total as the save has left it.
  const auto save = [&](int32_t num) {
    articles[KEY]->num = num;
    game.Save();
    return articles[KEY]->total.value();
  };
  EXPECT_EQ(save(5), 5);
  // Only the rise since the last save is added: 5 to 7 adds 2. The fall to 0 adds nothing, and the
  // 2 after it counts from 0, which makes 9.
  EXPECT_EQ(save(7), 7);
  EXPECT_EQ(save(0), 7);
  EXPECT_EQ(save(2), 9);
  // A new day begins, and both it and the next purchase wait for one save.
  articles[KEY]->lastResetDate = 86400;
  // The number goes from 2 to 1, which alone would look like a fall. With the new reset date the 1
  // counts in full, and 9 becomes 10.
  EXPECT_EQ(save(1), 10);
  articles[KEY]->total = 0;
  // Marks the total as one that starts over: the 0 has to stand after the save and after a load,
  // and the old 10 must not return.
  articles[KEY]->resetEnabled = true;
  EXPECT_EQ(save(0), 0);
  game.Load();
  EXPECT_EQ(articles[KEY]->total, 0);
}

}  // namespace
