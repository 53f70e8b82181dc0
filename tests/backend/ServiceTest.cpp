/*
 * Tests the way from the game's calls to the service and back: the text of parameters, the reading
 * of errors and records, two devices on one database, and the tables, transactions and jobs built
 * on top. DevicesTest calls its Backend objects directly with a time set by hand, so replies are
 * there at once. ServiceTest goes through the game's own path, where answers arrive as the world
 * is stepped; Wait and Ask do the stepping. Each test begins with an empty store, but its lines
 * build on what the lines before have left there, so their order matters.
 */
#include "../TemporaryFolder.h"
#include "analytics/HadoopLogQueue.h"
#include "assets/AssetPacker.h"
#include "backend/data/Jobs.h"
#include "backend/data/ServerTime.h"
#include "backend/data/SharedResources.h"
#include "backend/data/Transaction.h"
#include "backend/data/TransactionManager.h"
#include "backend/data/TransactionSetting.h"
#include "backend/sdk/MockServer.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskLibrary.h"
#include "backend/sdk/TalliskManager.h"
#include "backend/service/Backend.h"
#include "backend/service/LocalService.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "partner/StoredFiles.h"
#include "repository/PlayerTables.h"
#include "repository/RepositoryContext.h"

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <tuple>

using engine::Json;
using namespace KvSystem;
using T3K::Repository::RepositoryContext;

namespace {

// The text is compared letter by letter, blanks included. A missing list is written as null, while
// an unset part of the criteria or of a log entry is left out altogether. The entry is not always
// the method's name: some overloads have one of their own, such as IncrementLoginCountIntArray.
TEST(TalliskCallTest, ParametersHaveTheFormOfTheWire) {
  const struct {
    TalliskCall call;
    const char *entry, *json;
  } CASES[] = {
      {TalliskItemSet::GetItemSetRecord({}, 5, 5), "TalliskItemSetGetItemSetRecord",
       R"({"itemProbabilityDisplayDigit":5, "groupKeyProbabilityDisplayDigit":5})"},
      {TalliskUserToken::GetPlayerStatus(), "TalliskUserTokenGetPlayerStatus", ""},
      {TalliskMaster::GetDistributionSchedules(), "TalliskMasterGetDistributionSchedulesInternal", "{}"},
      {TalliskPlayerData::LoadPlayerData({}), "TalliskPlayerDataLoadPlayerData", R"({"names":null, "withToken":false})"},
      {TalliskPayment::GetProducts({.CurrencyId = 3}, 1, 20), "TalliskPaymentGetProducts", R"({"currencyId":3, "productType":0, "page":1, "ipp":20})"},
      {TalliskRanking::UpdateRankingScore(7, 1e15), "TalliskRankingUpdateRankingScore", R"({"id":7, "score":1E+15})"},
      {TalliskNgWords::Validate({{"name", "caf\u00e9\n/\""}}), "TalliskNgWordsValidate", R"({"targets":{"name":"caf\u00e9\n/\""}})"},
      {TalliskPlayerData::SearchForPlayer({.Key = "k", .EqualTo = "v"}, {}, TalliskSearchOrder::UPDATED_AT_DESC, 1, 20),
       "TalliskPlayerDataSearchForPlayer",
       R"({"key":"k", "equalTo":"v", "onlyFriends":false, "excludeAccountBan":false, "names":null, "order":8, "page":1, "ipp":20})"},
      {TalliskHadoopLog::SendLogToHadoop(std::vector<TalliskHadoopLogData>{{"e", {}}}), "TalliskHadoopLogSendLogToHadoop", R"({"logData":[{"eventId":"e"}]})"},
      {TalliskLoginBonus::IncrementLoginCount(OptionalList<int32_t>()), "TalliskLoginBonusIncrementLoginCountIntArray", R"({"ids":null})"},
  };
  for (const auto& [call, entry, json] : CASES) {
    EXPECT_EQ(call.entry, entry);
    EXPECT_EQ(call.json, json);
    EXPECT_TRUE(IsTalliskEntry(call.entry));
  }
}

// A body with a known code gives that id and its detail as it stands. One that is no JSON, or is
// missing, leaves the id to the status and becomes the message of the detail. Codes are compared
// with their case, so product_not_found is UNKNOWN.
TEST(TalliskErrorTest, EveryBodyMakesAnError) {
  const struct {
    int32_t code;
    std::optional<std::string> body;
    TalliskErrorId id;
    const char* detail;
  } CASES[] = {
      {400, R"({"error_code":"PRODUCT_NOT_FOUND","error_detail":{"a":1}})", TalliskErrorId::PRODUCT_NOT_FOUND, R"({"a":1})"},
      {503, "Service Unavailable", TalliskErrorId::INTERNAL_SERVER_ERROR, R"({"message":"Service Unavailable"})"},
      {401, {}, TalliskErrorId::SESSION_NOT_FOUND, R"({"message":null})"},
      {600, "{}", TalliskErrorId::INTERNAL_CLIENT_ERROR, nullptr},
      {400, R"({"error_code":"product_not_found"})", TalliskErrorId::UNKNOWN, nullptr},
  };
  for (const auto& each : CASES) {
    const TalliskError error(each.code, each.body);
    EXPECT_EQ(error.getErrorId(), each.id) << each.code;
    // A null pointer in the table stands for no detail at all; it cannot be handed to std::string,
    // so it is turned into nullopt first.
    EXPECT_EQ(error.ErrorDetailJSON, each.detail ? std::optional<std::string>(each.detail) : std::nullopt);
  }
  // A response code that comes as a text makes the whole reply unreadable, though 400 could be
  // made out.
  EXPECT_EQ(TalliskError::FromReply(R"({"responseCode":"400"})").ResponseCode, TalliskError::UNREADABLE_REPLY);
}

/// What a record holds of an answer, or "" when it refuses it.
template <class T>
std::string Told(const char* reply, const std::function<std::string(const T&)>& tell) {
  // ReadReply throws invalid_argument when a member is missing or of the wrong kind, and only that
  // becomes "". A reply that is no JSON throws another exception from value() and fails the test,
  // so a slip in the test's own text is not taken for a refusal.
  try {
    return tell(ReadReply<T>(Json::Parse(reply).value()));
  } catch (const std::invalid_argument&) {
    return "";
  }
}

TEST(ReplyTest, RecordsFindTheirValuesWhereTheAnswerHasThem) {
  // With an underscore at its end, as friend is a keyword. An id may come as a text, "7", but the
  // times must lie within the friend: in the second reply they stand beside it and the record is
  // refused.
  const auto friend_ = [](const char* reply) {
    return Told<Response::FriendInfo>(
        reply, [](const auto& info) { return std::to_string(info.PlayerId) + "@" + std::to_string(info.CreatedAt); });
  };
  EXPECT_EQ(friend_(R"({"friend":{"target_player_id":"7","created_at":1,"updated_at":2}})"), "7@1");
  EXPECT_EQ(friend_(R"({"friend":{"target_player_id":7},"created_at":1,"updated_at":2})"), "");

  using Page = Response::TalliskPageBase<Response::FriendRequest, "friend_requests">;
  // Tells the next page, the number of entries, and the count or -1 when there is none. A page
  // number may be the text "2", but 2.5 is refused, and so is a page without its list.
  const auto page = [](const char* reply) {
    return Told<Page>(reply, [](const Page& read) { return std::to_string(read.NextId) + "," + std::to_string(read.EntryList.size()) + "," + std::to_string(read.Count.value_or(-1)); });
  };
  EXPECT_EQ(page(R"({"current_page":1,"next_page":"2","previous_page":0,"friend_requests":[]})"), "2,0,-1");
  EXPECT_EQ(page(R"({"current_page":1,"next_page":2.5,"previous_page":0,"friend_requests":[]})"), "");
  EXPECT_EQ(page(R"({"current_page":1,"next_page":2,"previous_page":0})"), "");
  using Counted = Response::TalliskPageBase<Response::FriendRequest, "friend_requests", true>;
  // With true as the third argument the count has to be there, and the record is refused without
  // it.
  const auto count = [](const char* reply) { return Told<Counted>(reply, [](const Counted& read) { return std::to_string(read.Count); }); };
  EXPECT_EQ(count(R"({"current_page":1,"next_page":0,"previous_page":0,"friend_requests":[],"count":0})"), "0");
  EXPECT_EQ(count(R"({"current_page":1,"next_page":0,"previous_page":0,"friend_requests":[]})"), "");

  // The guild's id and the page are read from one and the same flat object: guild_id 5 and count 2
  // give "5:2".
  const auto requests = [](const char* reply) {
    return Told<Response::GuildRequestPage>(reply, [](const auto& read) { return std::to_string(read.GuildId) + ":" + std::to_string(read.Requests.Count); });
  };
  EXPECT_EQ(requests(R"({"current_page":1,"next_page":0,"previous_page":0,"guild_requests":[],"guild_id":5,"count":2})"), "5:2");
  EXPECT_EQ(requests(R"({"current_page":1,"next_page":0,"previous_page":0,"guild_requests":[],"count":2})"), "");

  // Members of an object: lists are joined, others know their names.
  const auto set = [](const char* reply) {
    // The groups are an object whose member names become the keys. A number as a value is kept as
    // its text, so B has "3"; a list in place of the object is refused.
    return Told<Response::ItemSetRecord>(reply, [](const auto& record) {
      std::string told;
      for (const auto& group : record.ProbabilityPerGroupKey) told += group.Key + "=" + group.Value + ";";
      return told + std::to_string(record.Items.size());
    });
  };
  EXPECT_EQ(set(R"({"items":[],"probability_per_group_key":{"A":"12.5 %","B":3}})"), "A=12.5 %;B=3;0");
  EXPECT_EQ(set(R"({"items":[],"probability_per_group_key":["A"]})"), "");
  // The gifts come as an object of lists, which are joined in the order in which they stand: b
  // with 4 and 2, then a with 3, gives 423. A status without a rest count means that the step has
  // no limit.
  const auto bought = [](const std::string& inventories) {
    const std::string reply =
        std::string(
            R"({"name":"n","description":"d","balances":[],"player_status":{"current_step_index":1,"current_step_count":2,)") +
        R"("total_count":3,"next_purchase_hash":"h"},"inventories":)" + inventories + "}";
    return Told<Response::StepUpPurchaseResult>(reply.c_str(), [](const auto& result) {
      std::string told = result.PlayerStatus.CurrentStepRestCount ? "some left:" : "endless:";
      for (const Inventory& gift : result.Inventories) told += std::to_string(gift.ID);
      return told;
    });
  };
  const auto gift = [](int id) {
    return R"({"message":"","item_name":"","item_value":1,"item_count":1,"type":0,"created_at":0,"id":)" + std::to_string(id) +
           "}";
  };
  EXPECT_EQ(bought(R"({"b":[)" + gift(4) + "," + gift(2) + R"(],"a":[)" + gift(3) + "]}"), "endless:423");

  // can_apply comes as the text "TRUE" and must still count as true, while can_create as the
  // number 0 is refused. A null guild_id is the same as none.
  const auto status = [](const char* more) {
    const std::string reply =
        std::string(R"({"latest_left_at":0,"next_joinable_at":0,"status":1,"point":0,"daily_point":0,"can_apply":"TRUE")") +
        more + "}";
    // back() on an empty list would be undefined, so a list without a readable secret has to
    // arrive as no list at all. An entry that is no secret, like the 5 below, is dropped and the
    // others stay.
    return Told<Response::GuildStatus>(reply.c_str(), [](const auto& read) {
      return std::string(read.GuildId ? "member" : "free") + (read.CanApply ? "+" : "-") +
             (read.GuildSecrets ? read.GuildSecrets->back().Secret : "");
    });
  };
  EXPECT_EQ(status(R"(,"can_create":false,"guild_id":null,"guild_secrets":[{"valid_on":"d","secret":"s"}])"), "free+s");
  EXPECT_EQ(status(R"(,"can_create":false,"guild_secrets":[{"valid_on":"d","secret":"s"},5])"), "free+s");
  for (const char* none : {"[]", "5", "null"})
    EXPECT_EQ(status((R"(,"can_create":false,"guild_secrets":)" + std::string(none)).c_str()), "free+");
  EXPECT_EQ(status(R"(,"can_create":0)"), "");
  // The message is an object here and is kept as its JSON text, for the receiver to parse.
  const auto message = [](const char* reply) {
    return Told<Response::MessageQueueEntry>(reply, [](const auto& read) { return read.Message.value_or("none"); });
  };
  EXPECT_EQ(message(R"({"id":1,"from_player_id":2,"message":{"a":1},"created_at":3,"server_delete_flag":"True","label":null})"),
            R"({"a":1})");
}

/// Two devices at one service.
class DevicesTest : public testing::Test {
 protected:
  /// The reply, or an error's code.
  Json Call(Backend& device, const TalliskCall& call) {
    // An error carries its code in a JSON text within the answer. If that text can be parsed the
    // code is given, otherwise the answer itself. Tests can so compare AsText() with a code or
    // look up a member, whichever they expect.
    const Json answer = Json::Parse(device.Call(call.entry, call.json, now).json).value();
    const auto body = Json::Parse(answer["responseBodyJSON"].AsText());
    return body ? (*body)["error_code"] : answer;
  }

  const TemporaryFolder folder;
  // Small enough to reckon by hand: ten coins to start with, a lottery with two steps, one login
  // bonus that begins anew after two days and one that ends after the first.
  const Catalogue catalogue{Json::Parse(R"({
    "ageZones": [{"name": "young", "to": 19}, {"name": "old", "from": 20}],
    "currencies": [{"id": 2, "name": "Coins", "start": 10}],
    "itemSets": [{"name": "any", "items": [{"value": 7, "probability": 1}]}],
    "stepUpLots": [{"key": "spring", "currency": 2, "steps": [{"price": 1, "max_count": 2, "item_sets": ["any"]}, {"price": 5, "max_count": 1, "item_sets": ["any", "any"]}]}],
    "loginBonuses": [{"id": 1, "max_count": 2, "repeat": true, "prizes": [{"count": 2, "items": [{"value": 7}]}]}, {"id": 2, "max_count": 1}]
  })").value()};
  // Both open the same file under different device names. They have to stand below folder and
  // catalogue, since members are made in the order of their declaration and these two use both.
  Backend old{folder.path + "db", "old", catalogue}, fresh{folder.path + "db", "fresh", catalogue};
  // Handed to the service with each call; a test lets time pass by adding to it.
  int64_t now = 1'600'000'000;
};

TEST_F(DevicesTest, APassphraseBringsThePlayerToOneOtherDevice) {
  const auto passphrase = [&] { return Call(old, TalliskPassphrase::GetPassphrase())["passphrase"].AsText(); };
  // The fresh device asks for player 1. With keepOthers the old device is put out of use but can
  // be activated again; without it, it has no player any more, as the last line checks.
  const auto take = [&](const std::string& text, bool keepOthers) {
    return Call(fresh, TalliskUserToken::CreatePlayerFromPassphraseWithPlayerId(1, text, keepOthers));
  };
  Call(old, TalliskUserToken::CreatePlayer());
  // The second passphrase replaces the first, and it is good for one use.
  const std::string first = passphrase(), second = passphrase();
  EXPECT_EQ(take(first, true).AsText(), "INVALID_PASSPHRASE") << "only the newest counts";
  EXPECT_EQ(take(second, true)["player_id"].AsInteger(), 1);
  EXPECT_EQ(take(second, true).AsText(), "INVALID_PASSPHRASE");
  // Whichever device he has left would save what it remembers over what he has done since.
  EXPECT_EQ(Call(old, TalliskUserToken::GetPlayerStatus()).AsText(), "INACTIVE_PLAYER_DEVICE");
  EXPECT_EQ(Call(old, TalliskUserToken::ActivateDevice())["player_id"].AsInteger(), 1);
  EXPECT_EQ(Call(fresh, TalliskPassphrase::GetPassphrase()).AsText(), "INACTIVE_PLAYER_DEVICE");
  const std::string late = passphrase();
  // 604800 seconds later the passphrase is too old, while one made now is still taken.
  now += 7 * 86400;
  EXPECT_EQ(take(late, false).AsText(), "EXPIRED_PASSPHRASE");
  EXPECT_EQ(take(passphrase(), false)["player_id"].AsInteger(), 1);
  EXPECT_EQ(Call(old, TalliskUserToken::GetPlayerStatus())["is_created"].AsInteger(), 0);
}

TEST_F(DevicesTest, PlayersAreFoundByTheirAgeAndTheirTeams) {
  // The old device comes first, so it holds player 1 and the fresh one player 2.
  for (Backend* device : {&old, &fresh}) Call(*device, TalliskUserToken::CreatePlayer());
  EXPECT_EQ(Call(old, TalliskBirthday::GetAgeZone()).AsText(), "BIRTHDAY_NOT_REGISTERED");
  // It is September 2020.
  for (const auto& [year, month] : {std::pair(2020, 13), std::pair(2020, 10), std::pair(1800, 1)})
    EXPECT_EQ(Call(old, TalliskBirthday::SetBirthday(year, month)).AsText(), "INVALID_BIRTHDAY");
  // This one has turned 20 in the month of the test and is old; the next, born a month later, is
  // still 19 and young.
  Call(old, TalliskBirthday::SetBirthday(2000, 9));
  Call(fresh, TalliskBirthday::SetBirthday(2000, 10));
  EXPECT_EQ(Call(old, TalliskBirthday::GetAgeZone())["zone_name"].AsText(), "old");
  // Asked for three, only player 1 is in his own zone: player 2 is in the other, and there is no
  // player 3.
  EXPECT_EQ(Call(old, TalliskBirthday::JudgeAgeMatching(std::vector{1, 2, 3}))["matched_player_ids"].Write(), "[1]");

  Call(fresh, TalliskPlayerData::SavePlayerData(std::vector<std::string>{"MultiBattle"},
                                                R"({"MultiBattle":{"9000":{"ID":9000,"teamName":"Gulls","numTrophies":4,"friendSearchName":"friend 0 Élise "}}})", true, {}));
  // A team is found by its whole name, with its case. A friend's name is compared without regard
  // to case and to blanks too many or at the end, but an accent counts. An unknown key finds
  // nobody, even with a range, and onlyFriends finds nobody as the two are not friends yet.
  const struct {
    TalliskPlayerCriteria criteria;
    size_t found;
  } CASES[] = {
      {{.Key = "name", .EqualTo = "Gulls"}, 1},
      {{.Key = "name", .EqualTo = "Gull"}, 0},
      {{.Key = "name", .EqualTo = "gulls"}, 0},
      {{.Key = "friend", .EqualTo = "friend 0 Élise"}, 1},
      {{.Key = "friend", .EqualTo = "friend 0  élise"}, 1},
      {{.Key = "friend", .EqualTo = "friend 0 Elise"}, 0},
      {{.Key = "Search_Friend_Name_ver1", .EqualTo = "friend 0  élise"}, 1},
      {{.Key = "Search_Friend_Name_ver1", .EqualTo = "Gulls"}, 0},
      {{.Key = "Search_Friend_Name_ver1", .EqualTo = "friend 0 Élise", .OnlyFriends = true}, 0},
      {{.Key = "numTrophies", .NumberFrom = 1, .NumberTo = 5}, 1},
      {{.Key = "numTrophies", .NumberFrom = 5}, 0},
      {{.Key = "k", .NumberFrom = 1, .NumberTo = 5}, 0},
      {{.Key = "teamName", .StringStartsWith = "Gu"}, 1},
      {{.Key = "teamName", .StringStartsWith = "ul"}, 0},
      {{.Key = "teamName", .StringStartsWith = "Gu", .OnlyFriends = true}, 0},
  };
  for (const auto& [criteria, found] : CASES)
    EXPECT_EQ(Call(old, TalliskPlayerData::SearchForPlayer(criteria, {}, TalliskSearchOrder::KEY_ASC, 1, 20))["players"].Size(),
              found)
        << *criteria.Key << " " << criteria.EqualTo.value_or("");
}

TEST_F(DevicesTest, AFriendshipBeginsAndEndsForBoth) {
  for (Backend* device : {&old, &fresh}) Call(*device, TalliskUserToken::CreatePlayer());
  const auto friends = [&](Backend& device) { return Call(device, TalliskFriend::GetFriends(1, 30))["friends"].Size(); };
  // A request alone makes no friends. Once it is accepted both have one, and when either ends it
  // both have none.
  Call(old, TalliskFriend::SendFriendRequest(2, false));
  EXPECT_EQ(friends(old) + friends(fresh), 0u);
  Call(fresh, TalliskFriend::AcceptFriendRequest(1));
  EXPECT_EQ(friends(old), 1u);
  EXPECT_EQ(friends(fresh), 1u);
  Call(old, TalliskFriend::DeleteFriend(2));
  EXPECT_EQ(friends(old), 0u);
  EXPECT_EQ(friends(fresh), 0u);
}

TEST_F(DevicesTest, NobodyTouchesWhatIsAnotherPlayers) {
  for (Backend* device : {&old, &fresh}) Call(*device, TalliskUserToken::CreatePlayer());
  // Gives the error's code, or "" when the call went well, since an answer that is an object has
  // no text.
  const auto code = [&](const std::string& entry, const std::string& json) {
    return Call(fresh, TalliskCall{entry, json}).AsText();
  };
  // The fresh device is player 2, so it may read the Profile of 2 but not that of 1.
  EXPECT_EQ(code("TalliskPlayerDataGetPlayerData", R"({"ids":[1],"names":["Profile"]})"), "NOT_PERMITTED_NAMESPACES");
  EXPECT_EQ(code("TalliskPlayerDataGetPlayerData", R"({"ids":[2],"names":["Profile"]})"), "");

  // A name where a list of them belongs.
  EXPECT_EQ(code("TalliskNgWordsGetNgWords", R"({"names":{"a":0}})"), "");

  // In the answer it would lie deeper than anybody reads.
  const std::string deep = R"({\"a\":)" + std::string(250, '[') + std::string(250, ']') + "}";
  // The lists are nested 250 deep. Once the message stands within an answer, which adds levels of
  // its own, it could no longer be read, so it is refused when it is sent.
  EXPECT_EQ(code("TalliskMessageQueueSendMessageQueues", R"({"playerIds":[1],"message":")" + deep + "\"}"), "ILLEGAL_ARGUMENT");
  // Makes lists of a thousand, the first entry and 999 more. A thousand messages to one player are
  // accepted, but he is given no more than 30. A thousand players with a thousand tables each are
  // refused.
  std::string ones = "1", tables = R"("MultiBattle")";
  for (int i = 0; i < 999; ++i) ones += ",1", tables += R"(,"MultiBattle")";
  EXPECT_EQ(code("TalliskMessageQueueSendMessageQueues", R"({"message":"{}","playerIds":[)" + ones + "]}"), "");
  EXPECT_EQ(Call(old, TalliskMessageQueue::GetMessageQueues({}, 1000))["message_queues"].Size(), 30u);
  // All others wait until it is answered.
  EXPECT_EQ(code("TalliskPlayerDataGetPlayerData", R"({"ids":[)" + ones + R"(],"names":[)" + tables + "]}"), "INTERNAL_SERVER_ERROR");

  // Nobody has to load more of a player than his team.
  const auto publish = [&](const std::string& row) {
    // A row of 200000 letters, with its quotes escaped once more because playerData is a text
    // within the JSON.
    const std::string value = R"({\"a\":\")" + std::string(200'000, 'x') + R"(\"})";
    const std::string change = R"({\"op\":\"add\",\"path\":\"/)" + row + R"(\",\"value\":)" + value + "}";
    return code("TalliskPlayerDataSavePlayerData",
                R"({"names":["MultiBattle"],"playerData":"{\"MultiBattle\":[)" + change + R"(]}"})");
  };
  // The first row fits and the second, just as long, does not, so the limit is on the table and
  // not on the single row.
  EXPECT_EQ(publish("1"), "");
  EXPECT_EQ(publish("2"), "ILLEGAL_ARGUMENT");

  // Each try asks for a new key first, which has to come back with the name and the password.
  const auto sign = [&](Backend& device, const std::string& password, bool up) {
    const std::string key = Call(device, TalliskCall{"Q7iDLogin", "{}"})["udkey"].AsText();
    const std::string json = R"({"name":"Ann","sign_up":)" + std::string(up ? "true" : "false") + R"(,"password":")" + password + R"(","udkey":")" + key + "\"}";
    // Another thread may have hashed the password before the call.
    const Backend::Hashes hashes = up ? Backend::Hashes() : device.Prepare(SIGN_IN, json)();
    return Json::Parse(device.Call(SIGN_IN, json, now, hashes).json).value()["linked"].AsBool();
  };
  EXPECT_TRUE(sign(old, "long enough", true));
  // After ten wrong passwords the right one is refused as well. 1800 seconds later it is taken
  // again, even with one wrong try just before it.
  for (int i = 0; i < 10; ++i) EXPECT_FALSE(sign(fresh, "guess " + std::to_string(i), false));
  EXPECT_FALSE(sign(fresh, "long enough", false)) << "guesses come to an end";
  now += 1800;
  EXPECT_FALSE(sign(fresh, "a slip", false));
  EXPECT_TRUE(sign(fresh, "long enough", false)) << "whose account it is may slip as well";
}

TEST_F(DevicesTest, LotteriesGoUpStepByStep) {
  // Fills a whole record from a reply. The second argument is an empty record that gives the type
  // and is then filled; a reply that does not fit throws and fails the test.
  const auto read = [](const Json& reply, auto result) {
    ReadReply(decltype(result)::Fields(), &result, reply);
    return result;
  };
  Call(old, TalliskUserToken::CreatePlayer());
  const auto detail = read(Call(old, TalliskStepUpLot::GetStepUpLotDetail("spring", 5, 5)), Response::StepUpLotDetail());
  // The second step names the same item set twice, which is shown as one lot with a count of 2.
  EXPECT_EQ(detail.Steps.at(1).Lots.at(0).Count, 2);
  const auto lot =
      read(Call(old, TalliskStepUpLot::GetStepUpLotRecords())["step_up_lots"][static_cast<size_t>(0)], Response::StepUpLot());
  EXPECT_EQ(std::pair(lot.VirtualCurrency.Id, lot.VirtualCurrency.Name), std::pair(2, std::string("Coins")));
  std::string hash = lot.PlayerStatus.NextPurchaseHash;
  // Takes hash by reference, so each purchase sends the one that is in it at that moment.
  const auto buy = [&] { return Call(old, TalliskStepUpLot::Purchase("spring", hash)); };
  // From ten coins the first step is bought twice for 1, leaving 9 and 8, and the second once for
  // 5, leaving 3. The step moves on when its count is used up: still 1 after the first purchase, 2
  // after the second, and 3, past the last, at the end.
  for (const auto& [gifts, coins, step] : {std::tuple(1u, 9, 1), std::tuple(1u, 8, 2), std::tuple(2u, 3, 3)}) {
    const auto bought = read(buy(), Response::StepUpPurchaseResult());
    EXPECT_EQ(bought.Inventories.size(), gifts);
    EXPECT_EQ(bought.Balances.at(0).Total, coins);
    EXPECT_EQ(bought.PlayerStatus.CurrentStepIndex, step);
    EXPECT_EQ(buy().AsText(), "WRONG_PURCHASE_HASH") << "nobody pays twice for one purchase";
    // Each purchase gives the hash for the next; the old one has just been refused.
    hash = bought.PlayerStatus.NextPurchaseHash;
  }
  EXPECT_EQ(buy().AsText(), "STEP_UP_LOT_TOTAL_COUNT_OVER");
}

TEST_F(DevicesTest, EachDayCountsOnceForALoginBonus) {
  Call(old, TalliskUserToken::CreatePlayer());
  // Writes each bonus that was counted as id:count+prizes, so "1:2+1 " is bonus 1 on its second
  // day with one prize. Bonuses that do not count today are not in the reply, which leaves the
  // text empty.
  const auto counted = [&] {
    std::string days;
    const Json reply = Call(old, TalliskLoginBonus::IncrementLoginCount());
    for (const Json& each : reply["login_bonuses"].Items())
      days += each["id"].Write() + ":" + each["count"].Write() + "+" + std::to_string(each["inventory_ids"].Size()) + " ";
    return days;
  };
  EXPECT_EQ(counted(), "1:1+0 2:1+0 ");
  EXPECT_EQ(counted(), "");
  // Asked for all bonuses, the service leaves out what is done for today; asked for one by its id,
  // it answers with an error.
  EXPECT_EQ(Call(old, TalliskLoginBonus::IncrementLoginCount(std::vector{1})).AsText(), "LOGIN_BONUS_ALREADY_RECEIVED");
  now += 86400;
  // Bonus 2 lasts one day and is over for good, while bonus 1 reaches its second day and gives its
  // prize.
  EXPECT_EQ(Call(old, TalliskLoginBonus::IncrementLoginCount(std::vector{2})).AsText(), "LOGIN_BONUS_FINISHED");
  EXPECT_EQ(counted(), "1:2+1 ");
  EXPECT_FALSE(Call(old, TalliskLoginBonus::GetLoginBonusStatuses(
                             std::vector{1}))["login_bonuses"][static_cast<size_t>(0)]["can_receive_next"]
                   .AsBool());
  now += 86400;
  EXPECT_EQ(counted(), "1:1+0 ") << "it begins anew";
  EXPECT_EQ(Call(old, TalliskLoginBonus::GetLoginBonusRecord(1, true, 1, 30))["login_bonus_prizes"].Size(), 1u);
}

// Runs the game's side of the calls against a service whose database is in memory, so nothing is
// carried from one test to the next. A player with the number 1 is made for each test, which is
// why a test that creates another is refused unless it has changed the service or cleared the
// login.
class ServiceTest : public testing::Test {
 protected:
  // The file and the setting come first, as CreateInstance is to make a service that goes by them.
  ServiceTest() {
    LocalService::SetFile(":memory:");
    TransactionSetting::Instance().useTallisk = true;
    TalliskManager::CreateInstance();
    EXPECT_EQ(Ask(TalliskUserToken::CreatePlayer())["player_id"].AsInteger(), 1);
  }
  ~ServiceTest() override { LocalService::SetFile(""); }

  // Steps the world until the future is done, at most 600 times. The result is a reference and
  // sure only as long as the future lives: with a temporary future it has to be copied or used
  // within the same expression.
  template <class T>
  const T& Wait(const IFuture<T>& future) {
    for (int i = 0; i < 600 && !future->IsCompleted(); i++) world.Step(1, 1);
    EXPECT_TRUE(future->IsCompleted());
    return future->Result();
  }
  // Gives the reply, or the error's code as a text, so that both can be compared in one line. Null
  // means that nothing came in 600 steps.
  Json Ask(const TalliskCall& call) {
    std::optional<Json> answer;
    call.Send([&](const std::string& data) { answer = Json::Parse(data); },
              [&](const TalliskError& error) { answer = Json(error.ErrorCode); });
    for (int i = 0; i < 600 && !answer; i++) world.Step(1, 1);
    return answer.value_or(nullptr);
  }
  // A new context each time, so what it holds has come from the service and not from the memory of
  // an earlier one.
  std::shared_ptr<RepositoryContext> Load() {
    auto context = std::make_shared<RepositoryContext>(DaoFactory::Group::Default);
    Wait(context->LoadAll());
    return context;
  }

  engine::World world;
};

TEST_F(ServiceTest, AnswersComeOneAFrameAndOnlyOnce) {
  std::vector<int> order;
  // The number is captured by value, since the callback runs long after this function has
  // returned.
  const auto send = [&](int number) {
    return TalliskUserToken::GetPlayerStatus().Send([&order, number](const std::string&) { order.push_back(number); }, {});
  };
  send(1);
  const auto canceled = send(2);
  send(3);
  // A call that still waits can be canceled and then never reports. A context that belongs to no
  // call has nothing to cancel.
  EXPECT_TRUE(canceled.CancelAPICall());
  EXPECT_FALSE(TalliskAPICallContext().CancelAPICall());
  size_t before = 0;
  for (int i = 0; i < 20; i++) {
    world.Step(1, 1);
    // One step may bring one answer at most, though three calls were sent together. The others
    // keep their order, which leaves 1 and 3.
    EXPECT_LE(order.size(), before + 1);
    before = order.size();
  }
  EXPECT_EQ(order, (std::vector{1, 3}));
  EXPECT_EQ(Ask(TalliskUserToken::CreatePlayer()).AsText(), "PLAYER_ALREADY_CREATED");
  EXPECT_EQ(Ask(TalliskGuild::GetMyGuildStatus()).AsText(), "UNSUPPORTED_API_CALLED");
}

/// Something was published for version 1.2, and somebody has spoilt the list for 1.3.
struct PublishedContent {
  // Packs one file for 1.2 and then puts a list for 1.3 beside it whose files are a number where a
  // list belongs. The content folder is named last, when all of it is there.
  PublishedContent() {
    StoredFiles::Write(folder.path + "new/Generals/Texts/news.txt", "new");
    Orvane::AssetPacker::Pack(folder.path + "new", folder.path + "Backend", {"1.2", "http://127.0.0.1/shop/", 1700000000});
    StoredFiles::Write(folder.path + "Backend/assetlist_android_1_3.data.json", R"({"files": 3})");
    engine::SetContentFolder(folder.path);
  }
  ~PublishedContent() { engine::SetContentFolder(""); }
  const TemporaryFolder folder;
};
// PublishedContent is the first base, so the folder is set before ServiceTest makes its service
// and is taken away after that has gone.
class PublishedAssetsTest : PublishedContent, public ServiceTest {};

TEST_F(PublishedAssetsTest, EachBuildIsToldWhatWasPublishedForIt) {
  const Json list = Ask(TalliskAsset::GetAssetList("assetlist_android_1_2"));
  // The slash at the end of the address that was packed is gone.
  EXPECT_EQ(list["base_url"].AsText(), "http://127.0.0.1/shop");
  EXPECT_EQ(list["files"].Size(), 2u);
  EXPECT_EQ(list["files"][size_t{0}]["file"].AsText(), "revision");
  EXPECT_TRUE(list["files"][size_t{1}]["file"].AsText().starts_with("1958685925/"));
  // The packing time, 1700000000, written out in UTC from the year down to the second.
  EXPECT_EQ(list["TALLISK_CURRENT_ASSET_REVISION"].AsText(), "20231114221320") << "a new list is a new revision";
  // The list for 1.3 is spoilt and there is none for 1.4. Both calls must still succeed, with one
  // entry and none of the packed files.
  for (const char* name : {"assetlist_android_1_3", "assetlist_android_1_4"})
    EXPECT_EQ(Ask(TalliskAsset::GetAssetList(name))["files"].Size(), 1u) << name << " names nothing to load";
}

TEST_F(ServiceTest, AChangedRowIsSavedAndLoadedAgain) {
  namespace Tables = T3K::PlayerData;
  const auto context = Load();
  ASSERT_TRUE(context->IsLoaded());
  EXPECT_EQ(DaoFactory::Names(DaoFactory::Group::Default).size(), 114u);
  for (const std::string& name : DaoFactory::Names(DaoFactory::Group::Default))
    EXPECT_TRUE(DaoFactory::IsPlayerTable(name)) << name;

  auto& teams = context->Table<Tables::Team>();
  const auto team = std::make_shared<Tables::TeamEntry>();
  team->SetID(3);
  team->teamName = "Gulls";
  team->memberIDs = {1, 2, -1};
  teams.InsertEntry(team, false);
  StorableDaoTransaction save;
  // Nothing is registered yet, so there is nothing to send.
  EXPECT_TRUE(save.ShouldSkip());
  save.Register(team);
  EXPECT_EQ(Wait(save.Commit()).DataStatus, 1);

  // A row that came and went stays at home; one that a failed save has lost arrives as a change.
  team->captainID = 9;
  // Put in and taken out again before anything was saved. The service has never heard of this row,
  // so registering it must neither store it nor fail the save.
  const auto brief = std::make_shared<Tables::TeamEntry>();
  StorableDaoTransaction second;
  teams.InsertEntry(brief, true);
  teams.RemoveEntry(brief->ID());
  second.Register(brief);
  second.Register(team);
  Wait(second.Commit());

  // Loaded afresh: the one row is the team, with the captain that only the second save has sent.
  const auto again = Load();
  const auto rows = again->Table<Tables::Team>().GetAllEntries();
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0]->ToDict(), team->ToDict());

  // A table that the service does not know is refused, even when it is empty.
  const TalliskCall unknown =
      TalliskPlayerData::SavePlayerData(std::vector<std::string>{"Nonsense"}, R"({"Nonsense":[]})", false, {});
  EXPECT_EQ(Ask(unknown).AsText(), "NOT_PERMITTED_NAMESPACES");
}

TEST_F(ServiceTest, WhateverHappensToRowsIsThereAfterTheNextStart) {
  using T3K::PlayerData::Area;
  // With a fixed seed, and an engine whose numbers the standard lays down, a failure comes again
  // on the next run.
  std::minstd_rand random(5);
  for (int round = 0; round < 60; round++) {
    const auto context = Load();
    Area& table = context->Table<Area>();
    StorableDaoTransaction save;
    // Two to nine steps on the ids 0 to 4, so the same row is often put in, changed and taken out
    // within one save.
    for (uint32_t step = 2 + random() % 8; step > 0; step--) {
      const uint32_t id = random() % 5;
      auto row = table.GetEntry(id);
      if (row == nullptr) {
        row = std::make_shared<Area::Entry>();
        row->SetID(id);
        table.InsertEntry(row, false);
      } else if (random() % 2 == 0) {
        table.RemoveEntry(id);
      }
      // Also done to a row that has just been removed. The save has to go by what the table holds
      // at the time, not by the row it was handed, or removed rows would come back.
      row->clearDate = round;
      save.Register(row);
      // It may go out any number of times.
      if (random() % 4 == 0) Wait(save.Commit());
    }
    Wait(save.Commit());
    // A map, so that the order in which the rows come does not count, only their ids and dates.
    const auto rows = [](const RepositoryContext& read) {
      std::map<uint32_t, int64_t> dates;
      for (const auto& each : read.Table<Area>().GetAllEntries()) dates[each->ID()] = each->clearDate;
      return dates;
    };
    ASSERT_EQ(rows(*Load()), rows(*context)) << "round " << round;
  }
}

TEST_F(ServiceTest, TheClockStaysInTheServicesTime) {
  const auto context = std::make_shared<RepositoryContext>(std::vector<std::string>{"EventTime"});
  Wait(context->LoadAll());
  world.Step(2, 2);
  // The virtual clock begins in 2021, after the last day.
  EXPECT_GE(ServerTime::Instance().Timestamp(), 1598886000);
  EXPECT_LT(ServerTime::Instance().Timestamp(), 1606748399);
  EXPECT_EQ(TransactionManager::Instance().RemoteMasterData.Version(), "1");
  // What is current is not loaded twice.
  EXPECT_TRUE(context->LoadAll()->IsCompleted());

  auto& container = context->container();
  // Values put in by hand share one set of names with the loaded tables: a name in use and an
  // empty value are both refused, and the container is left as it was.
  container.AddTemporary("note", 7);
  EXPECT_THROW(container.AddTemporary("EventTime", 7), std::invalid_argument) << "the table has that name";
  EXPECT_THROW(container.AddTemporary("nothing", {}), std::invalid_argument);
  EXPECT_EQ(std::any_cast<int>(container.RemoveTemporary("note")), 7);
  EXPECT_FALSE(container.GetTemporary("note").has_value());
  // The table lay under its name until now and goes with the unloading.
  context->UnloadAll();
  EXPECT_FALSE(container.GetTemporary("EventTime").has_value());
}

TEST_F(ServiceTest, WithoutAPlaceForTheSavesCallsFailUntilThereIsOne) {
  const TemporaryFolder folder;
  // A plain file that is then given as the root folder, so nothing can be put below it.
  ASSERT_TRUE(engine::Files::Replace(folder.path + "full", std::string("no folder")));
  const std::string root = std::filesystem::path(engine::Files::PersistentFolder()).parent_path();
  engine::Files::SetRootFolder(folder.path + "full");
  world.reportError = [](std::string_view) {};
  // The database itself is in memory, yet Initialize needs the folder too and fails. The service
  // is made the current one all the same, to see how it answers.
  auto service = std::make_unique<LocalService>();
  service->SetCallbackReceiverName("TalliskManager");
  EXPECT_FALSE(service->Initialize({.talliskGameId = "1"}));
  TalliskLibrary::SetCurrent(std::move(service));
  EXPECT_EQ(Ask(TalliskUserToken::CreatePlayer()).AsText(), "INTERNAL_SERVER_ERROR");
  engine::Files::SetRootFolder(root);
  // The same service is asked again, and gets going at this call once the folder can be used.
  EXPECT_EQ(Ask(TalliskUserToken::CreatePlayer())["player_id"].AsInteger(), 1);
}

TEST_F(ServiceTest, WithoutTheServiceTablesLieInPlainFiles) {
  using T3K::PlayerData::Area;
  TransactionSetting::Instance().useTallisk = false;
  // Keeps the tables in plain files and hands what it does not do itself to the LocalService that
  // it owns.
  auto files = std::make_unique<MockServer>(std::make_unique<LocalService>());
  files->SetCallbackReceiverName("TalliskManager");
  files->Initialize({.talliskGameId = "1"});
  TalliskLibrary::SetCurrent(std::move(files));
  // The files may be left from an earlier run, and the test counts on finding just its own rows.
  MockServer::ClearSavedPlayerData();

  const auto context = Load();
  const auto first = std::make_shared<Area::Entry>(), second = std::make_shared<Area::Entry>();
  // With true a new row is given its ID, which is used further down to find it again.
  for (const auto& area : {first, second}) context->Table<Area>().InsertEntry(area, true);
  second->clearDate = 5;
  StorableDaoTransaction save;
  save.Register(first);
  EXPECT_EQ(Wait(save.Commit()).DataStatus, 1);
  // Whole tables are saved, with rows that nobody has registered.
  EXPECT_EQ(Load()->Table<Area>().GetEntry(second->ID())->clearDate, 5);
  // All but the tables is the service's, also what is done together with a save. When that fails, nothing is saved.
  Ask(TalliskUserToken::CreatePlayer());
  // One commit for two things: the rows go to the files and the limit to the service.
  StorableDaoTransaction both(false, StorableDaoTransaction::FriendsLimit(40));
  first->clearDate = 7;
  both.Register(first);
  EXPECT_EQ(Wait(both.Commit()).FriendLimit, 40);
  EXPECT_EQ(Load()->Table<Area>().GetEntry(first->ID())->clearDate, 7);
  EXPECT_EQ(Ask(TalliskFriend::GetFriendsLimit())["friend_limit"].AsInteger(), 40);
  // A purchase that the service refuses. The row registered with it must stay at 7 on the disk,
  // though it is 8 in memory.
  StorableDaoTransaction refused(false, StorableDaoTransaction::Purchase(-1, 1, -1));
  first->clearDate = 8;
  refused.Register(first);
  const auto result = refused.Commit();
  // Stepped by hand, since Wait would ask for the result of a future that has failed.
  for (int i = 0; i < 60 && !result->IsCompleted(); i++) world.Step(1, 1);
  EXPECT_TRUE(result->IsFaulted());
  EXPECT_EQ(Load()->Table<Area>().GetEntry(first->ID())->clearDate, 7);

  // Lists of assets that nobody has published yet come from a file.
  TalliskMockSetting::Instance().debugAssetVersion = "000101010000";
  EXPECT_EQ(Ask(MockServer::GetVersion())["AssetVersion"].AsText(), "000101010000");
  // The setting is shared by the whole process, and while it is filled its version would go before
  // others.
  TalliskMockSetting::Instance().debugAssetVersion.clear();
  const TemporaryFolder folder;
  ASSERT_TRUE(engine::Files::Replace(folder.path + "list.json", std::string(R"({"base_url":"here"})")));
  EXPECT_EQ(Wait(MockTalliskGetAssetList("file://" + folder.path + "list.json").Start()).BaseUrl, "here");
  EXPECT_EQ(Ask(MockServer::ServerApi("file://" + folder.path + "none.json")).AsText(), "RESOURCE_NOT_FOUND");

  // At a rate of 1 the failure is not left to chance.
  TalliskMockSetting::Instance().failRate = 1;
  EXPECT_EQ(Ask(TalliskPlayerData::LoadPlayerData(std::vector<std::string>{"Area"})).AsText(), "NETWORK_ERROR");
  MockServer::ClearSavedPlayerData();
}

TEST_F(ServiceTest, OperationsFailWithTheBackendsWord) {
  // The function that would turn the reply into a record is not reached, since the call itself
  // fails.
  const auto refused = TalliskApi<TalliskResponseBase>(TalliskItemSet::GetItemSetRecord("none", 5, 5), [](const auto&) {
                         return TalliskResponseBase();
                       }).Start();
  for (int i = 0; i < 60 && !refused->IsCompleted(); i++) world.Step(1, 1);
  ASSERT_TRUE(refused->IsFaulted());
  // HandleError is true when the exception is of the kind asked for, so the id within is checked
  // only for a TalliskException, and any other fails here.
  EXPECT_TRUE(HandleError<TalliskException>(refused->Exception(), [](const TalliskException& error) {
    EXPECT_EQ(error.ErrorId, TalliskErrorId::ITEM_SET_NOT_FOUND);
  }));
}

TEST_F(ServiceTest, OperationsAnswerWithTheirRecords) {
  using namespace Domain;
  EXPECT_EQ(Wait(TalliskGetPlayerStatus().Start()).PlayerId, 1);
  EXPECT_EQ(Wait(TalliskSetFriendsLimit(40).Start()).FriendLimit, 40);
  EXPECT_EQ(Wait(TalliskGetFriends(1, 30).Start()).Count, 0);
  EXPECT_EQ(Wait(TalliskGetBlacklist(1, 30).Start()).NextId, 0);
  EXPECT_FALSE(Wait(TalliskIsOnBlacklistOf(2).Start()).IsBlacklisted);
  EXPECT_EQ(Wait(TalliskGetMessageQueues(TalliskMessageCriteria(), 30).Start()).EntryList.size(), 0u);
  EXPECT_EQ(Wait(TalliskGetPurchasingStatus().Start()).RecoverableProducts.size(), 0u);
  EXPECT_FALSE(Wait(TalliskGetLinkagePlayerToken().Start()).Token.empty());
  // One call carries all 45 ids; the next line sends as many and has to come through.
  EXPECT_EQ(Json::Parse(TalliskFriend::RefuseFriendsRequest(std::vector<int32_t>(45)).json).value()["player_ids"].Size(), 45u);
  EXPECT_EQ(Wait(TalliskRefuseFriendsRequest(std::vector<int32_t>(45)).Start()).FriendRequestCount, 0);

  const auto news = Wait(TalliskGetInformation(1, 30).Start());
  ASSERT_FALSE(news.EntryList.empty());
  EXPECT_EQ(Wait(TalliskGetInformationRecord(news.EntryList[0].ID).Start()).Title, news.EntryList[0].Title);
  EXPECT_TRUE(Wait(TalliskGetInquiryURL().Start()).UrlWithToken->starts_with("data:,"));
  // The star stands for any ending and matches a single table here, whose data is a JSON list.
  const auto masters = Wait(TalliskGetMastersWithGlob("External*", true).Start()).Datas;
  ASSERT_EQ(masters.size(), 1u);
  EXPECT_EQ(masters[0].Name, "ExternalDefineParam");
  EXPECT_TRUE(Json::Parse(masters[0].Data.value()).value().IsList());
  const auto products = Wait(TalliskGetProducts({.CurrencyId = 2}, 1, 30).Start());
  for (const Response::Product& product : products.EntryList) {
    EXPECT_TRUE(product.IsVirtualCurrencyProduct());
    // What can be bought must also be explained: each item set that a product names has to have
    // its probabilities.
    for (const std::string& set : *product.ItemSetNames)
      EXPECT_FALSE(Wait(TalliskGetItemSetRecord(set, 5, 5).Start()).ProbabilityPerGroupKey.empty()) << set;
  }

  // A prize is seen, claimed once, and found in the present box.
  const std::vector<std::string> keys{"first_clear_290000101"};
  // Asks the service anew each time, so the same line shows the prize before and after it is
  // claimed.
  const auto prize = [&] { return Wait(TalliskGetAchievementRecords(keys).Start()).EntryList.at(0); };
  EXPECT_FALSE(prize().IsReceived);
  Wait(TalliskFetchAchievement(keys).Start());
  EXPECT_TRUE(prize().IsReceived);
  const auto gifts = Wait(TalliskGetInventories(1, 30, {}).Start());
  ASSERT_EQ(gifts.EntryList.size(), 1u);
  EXPECT_EQ(gifts.EntryList[0].ItemCount, prize().ItemList.at(0).Count);
  // An id that belongs to nothing is left out of the answer and is no error.
  EXPECT_EQ(Wait(TalliskGetInventoryRecords(std::vector{gifts.EntryList[0].ID, int64_t{99}}).Start()).EntryList.size(), 1u);
  // A second claim fails, and the detail of the error names the key that was refused.
  const auto again = TalliskFetchAchievement(keys).Start();
  for (int i = 0; i < 60 && !again->IsCompleted(); i++) world.Step(1, 1);
  EXPECT_TRUE(HandleError<TalliskException>(again->Exception(), [&](const TalliskException& error) {
    EXPECT_EQ(error.Detail["keys"].Items().at(0).AsText(), keys[0]);
  }));
}

TEST_F(ServiceTest, SharedResourcesAreFoundOrMadeByTheirKeys) {
  using namespace SharedResource;
  // Works on the resources of type 3. Keys count within their type, so type 4 finds neither k1 nor
  // k2 further down.
  const SharedResourceAccessor rooms(3);
  EXPECT_EQ(Wait(rooms.GetResource("k2")), nullptr);
  const auto second = Wait(rooms.CreateResourceWithUniqueKey({"b", 60, "k2"}));
  // k1 is new and is made with "a". k2 is there already, so it keeps its id and its "b", and the
  // "c" is dropped. The answers come in the order of the keys asked for.
  const auto both = Wait(rooms.GetOrCreateResourcesWithUniqueKeys({{"a", 60, "k1"}, {"c", 60, "k2"}}));
  ASSERT_EQ(both.size(), 2u);
  EXPECT_EQ(both[0]->CurrentResource.Value, "a");
  EXPECT_EQ(both[1]->CurrentResource.Id, second->CurrentResource.Id);
  EXPECT_EQ(both[1]->CurrentResource.Value, "b");
  EXPECT_EQ(Wait(SharedResourceAccessor(4).GetResources({"k1", "k2"})).size(), 0u);

  // With 0 the whole value has to be the same; 1 is wider and finds both.
  const auto search = [&](const char* value, int32_t how) { return Wait(Domain::TalliskSearchResources({.Type = 3, .ResourceValue = value, .SearchOp = how}, 0, 1, 10).Start()).SharedResources->size(); };
  EXPECT_EQ(search("a", 0), 1u);
  EXPECT_EQ(search("", 0), 0u);
  EXPECT_EQ(search("", 1), 2u);

  Wait(second->SentMessage("hello"));
  EXPECT_EQ(second->LastSentMessage.value().Value, "hello");
  EXPECT_EQ(Json::Parse(second->LastOriginalResponse).value()["shared_resource"]["id"].AsInteger(), second->CurrentResource.Id);
  // The message travels with a save, here one without rows.
  Wait(StorableDaoTransaction(false, second->MessageWithSave("again")).Commit());
  // The same message may be sent twice, and one whose answer got lost arrives once.
  StorableDaoTransaction repeated(false, second->MessageWithSave("again"));
  // The same transaction goes out twice, as when its answer was lost, and its message arrives
  // once. That makes three: "hello", the first "again" and this one. A new transaction with the
  // same text counts as a new message.
  for (int i = 0; i < 2; i++) Wait(repeated.Commit());
  Wait(second->GetMessages(0, 1, 30));
  ASSERT_EQ(second->CurrentMessages.size(), 3u);
  // The newest comes first.
  EXPECT_EQ(second->CurrentMessages[0].Value, "again");
  EXPECT_EQ(Ask(TalliskSharedResource::CreateResourceWithUniqueKey(3, "k1", "", 60)).AsText(), "ALREADY_CREATED_SHARED_RESOURCE");
  // Once its time is over the key is free again.
  Wait(rooms.CreateResourceWithUniqueKey({"", 1, "k3"}));
  // The resource was made to last for 1 and the step is longer than that, so the key is given to a
  // new one with a new value.
  world.Step(60, 60);
  EXPECT_EQ(Wait(rooms.GetOrCreateResourceWithUniqueKey({"new", 60, "k3"}))->CurrentResource.Value, "new");
}

TEST_F(ServiceTest, JobsEndWithTheAnswerOfTheirCall) {
  // Starts a job and steps the world until it is done, then gives the result with which it ended.
  const auto run = [this](const auto& job) {
    JobManager::Run(job);
    for (int i = 0; i < 60 && !job->IsDone(); i++) world.Step(1, 1);
    EXPECT_TRUE(job->IsDone());
    return job->AsyncResult();
  };
  int heard = 0;
  // For a player that exists the callback gets an empty reply, so heard counts just those.
  const auto known = run(std::make_shared<TalliskLoginJob>([&](const std::string& reply) { heard += reply.empty(); }));
  EXPECT_TRUE(known->IsSuccess());
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(TalliskLoginSetting::Instance().playerId, 1);
  // The device forgets its player, so the next login makes a new one, and the setting has to
  // follow to number 2.
  Ask(TalliskUserToken::ClearDeviceLoginData());
  const auto made = run(std::make_shared<TalliskLoginJob>());
  EXPECT_EQ(Json::Parse(made->ResultData).value()["player_id"].AsInteger(), 2);
  EXPECT_EQ(TalliskLoginSetting::Instance().playerId, 2);

  const auto save =
      run(std::make_shared<TalliskSavePlayerDataJob>(std::vector<std::string>{"Nonsense"}, R"({"Nonsense":[]})", false));
  EXPECT_FALSE(save->IsSuccess());
  // The service's word is kept even when no id stands for it, so the two have to be looked at
  // apart.
  EXPECT_EQ(save->ErrorObj()->ErrorCode(), "NOT_PERMITTED_NAMESPACES");
  EXPECT_EQ(save->ErrorId, TalliskErrorId::UNKNOWN);
  EXPECT_TRUE(run(std::make_shared<HadoopLog::SendHadoopLogJob>("event", "{}"))->IsSuccess());
}

TEST_F(ServiceTest, AResaveKeepsEveryRow) {
  // Area is sent as an object with a member that is no row, and Item as a list. The list is stored
  // by its IDs, so [{"ID":5}] comes back as {"5":{"ID":5}}.
  const TalliskCall save = TalliskPlayerData::SavePlayerData(std::vector<std::string>{"Area", "Item"},
                                                             R"({"Area":{"3":{"ID":3},"schemaVersion":"old"},"Item":[{"ID":5}]})", true, {});
  Ask(save);
  const auto tables = [this] {
    return Ask(TalliskPlayerData::LoadPlayerData(std::vector<std::string>{"Area", "Item"}))["player"].Write();
  };
  const std::string before = tables();
  EXPECT_EQ(before, R"({"Area":{"3":{"ID":3},"schemaVersion":"old"},"Item":{"5":{"ID":5}}})");
  // Loads the tables and saves them again. The text has to be the same to the letter, with
  // schemaVersion too, which a save made from the rows alone would lose.
  Wait(Domain::ResavePlayerData({"Area", "Item"}));
  EXPECT_EQ(tables(), before);
}

}  // namespace
