/*
 * Writes relay messages with FlatBuffers and reads them back, from single calls up to damaged
 * bytes. Request, Response and Notice let a test write one body with a fresh builder, finish it
 * into bytes and return these with a typed way in. Calls are written by OperationBuilder and read
 * straight from their tables; answers and notifications are written by hand and read by
 * OperationResultParser. The last test runs the same parser over cut and altered bytes, where
 * staying within the buffer matters more than the result.
 */
#include <gmock/gmock.h>

#include "relay/Messages.h"
#include "relay/OperationBuilder.h"
#include "relay/OperationResultParser.h"

#include <random>

using namespace Kelo;
using flatbuffers::FlatBufferBuilder;
using kelo::protocol::HandleOrId;
using kelo::protocol::Operation;
using Parser::OperationBuilder;
using Parser::OperationResultParser;
using testing::ElementsAre;
namespace protocol = kelo::protocol;

namespace {

/// A message of a relay server together with the bytes in which it lies.
template <class Body>
struct Sent {
  // Tables are views into this buffer, so a reference got from the operators below must not
  // outlive the object that holds it. Tests either keep it in a variable or finish reading within
  // one expression.
  Bytes bytes;
  const Body* operator->() const { return &**this; }
  // The bytes are checked anew at each dereference. A message that fails the check, or one with
  // another body than Body, ends the test with an exception instead of a read through null.
  const Body& operator*() const {
    const auto* message = CheckedMessage<protocol::Message>(bytes);
    const auto* body = message ? message->template body_as<Body>() : nullptr;
    if (!body) throw std::runtime_error("not a sound message");
    return *body;
  }
};

// An offset from call has a meaning only within the builder that made it, so the message is
// finished here, before the builder goes away.
template <class Call>
Sent<protocol::RpcRequest> Request(Call call) {
  FlatBufferBuilder builder;
  OperationBuilder operations(builder);
  return {FinishMessage(builder, call(operations))};
}

template <class Write>
Sent<protocol::RpcResponse> Response(Write write) {
  FlatBufferBuilder builder;
  // Result is deduced from the offset itself. The type tag and the body of the union thus come
  // from the same type and cannot disagree, which FlatBuffers would not notice while writing.
  const auto finish = [&]<class Result>(flatbuffers::Offset<Result> result) {
    constexpr auto type = protocol::OperationResultTraits<Result>::enum_value;
    return FinishMessage(builder,
                         protocol::CreateRpcResponse(builder, 0, protocol::StatusCode::Success, 0, type, result.Union()));
  };
  return {finish(write(builder))};
}

template <class Write>
Sent<protocol::Notification> Notice(Write write) {
  FlatBufferBuilder builder;
  // Takes the tag of the notification from the type of the offset, so that a test has to name its
  // table just once.
  const auto finish = [&]<class Body>(flatbuffers::Offset<Body> body) {
    return FinishMessage(builder,
                         protocol::CreateNotification(builder, protocol::NotificationBodyTraits<Body>::enum_value, body.Union()));
  };
  return {finish(write(builder))};
}

}  // namespace

TEST(RelayMessageTest, CallsThatTakeOnlyANameReachTheirOwnTables) {
  // One lambda serves tables that call their string topic_id, match_request_id, sem_id or
  // mutex_id. An op_as accessor gives null for any table but its own, so reading the name proves
  // that the operation chose the right one.
  const auto named = [](Operation operation) {
    return Request([&](OperationBuilder& call) { return call.Create(operation, "name"); });
  };
  EXPECT_EQ(named(Operation::Subscribe)->op_as_Subscribe()->topic_id()->str(), "name");
  EXPECT_EQ(named(Operation::Unsubscribe)->op_as_Unsubscribe()->topic_id()->str(), "name");
  EXPECT_EQ(named(Operation::GetPlayersInTopic)->op_as_GetPlayersInTopic()->topic_id()->str(), "name");
  EXPECT_EQ(named(Operation::CancelMatchmaking)->op_as_CancelMatchmaking()->match_request_id()->str(), "name");
  EXPECT_EQ(named(Operation::SemClose)->op_as_SemClose()->sem_id()->str(), "name");
  EXPECT_EQ(named(Operation::SemPost)->op_as_SemPost()->sem_id()->str(), "name");
  EXPECT_EQ(named(Operation::SemTryWait)->op_as_SemTryWait()->sem_id()->str(), "name");
  EXPECT_EQ(named(Operation::MutexInit)->op_as_MutexInit()->mutex_id()->str(), "name");
  EXPECT_EQ(named(Operation::MutexTryLock)->op_as_MutexTryLock()->mutex_id()->str(), "name");
  EXPECT_EQ(named(Operation::MutexUnlock)->op_as_MutexUnlock()->mutex_id()->str(), "name");
  EXPECT_EQ(named(Operation::MutexDestroy)->op_as_MutexDestroy()->mutex_id()->str(), "name");
  // Without a name the field is left out, and reading it gives null rather than an empty string.
  const auto here = Request([](OperationBuilder& call) { return call.Create(Operation::GetStageOption); });
  EXPECT_EQ(here->op_as_GetStageOption()->stage_id(), nullptr);

  // The three operations share their arguments but have tables of unrelated C++ types, which is
  // why the check below is a generic lambda.
  const auto enter = [](Operation operation) {
    return Request([&](OperationBuilder& call) {
      return call.CreateEnterStage(operation, "room", StageOption{.Capacity = 2}, "secret", false);
    });
  };
  const auto expect = [](const auto* table) {
    EXPECT_EQ(table->stage_id()->str(), "room");
    EXPECT_EQ(table->stage_option()->capacity()->value(), 2u);
    EXPECT_EQ(table->passphrase()->str(), "secret");
    EXPECT_FALSE(table->create());
  };
  expect(enter(Operation::EnterStage)->op_as_EnterStage());
  expect(enter(Operation::EnterUniqueStage)->op_as_EnterUniqueStage());
  expect(enter(Operation::ReserveStage)->op_as_ReserveStage());
}

// FlatBuffers reads a missing plain number as its default, but a missing table, string or vector
// as null. Values that may be unset therefore lie in small tables with a value() of their own.
TEST(RelayMessageTest, WhatIsNotSetStaysApartFromZeroAndEmpty) {
  // Locked is set, though to false: its table has to be there with false inside, while the fields
  // that were not named give null.
  const auto option = Request([](OperationBuilder& call) { return call.CreateSetStageOption({.Locked = false}); });
  const auto* written = option->op_as_SetStageOption()->stage_option();
  EXPECT_FALSE(written->locked()->value());
  EXPECT_EQ(written->capacity(), nullptr);
  EXPECT_EQ(written->passphrase(), nullptr);

  const auto match = [](const MatchRequest& request) {
    return Request([&](OperationBuilder& call) { return call.CreateStartMatchmaking(request, 5); });
  };
  const auto alone = match({});
  const auto* request = alone->op_as_StartMatchmaking()->match_request();
  // These plain numbers have no null to tell that they were unset, so a request without settings
  // has to read as exactly these defaults.
  EXPECT_EQ(request->match_min_players(), 0);
  EXPECT_EQ(request->match_max_player_affinity(), 0xFFFFFFFF);
  EXPECT_EQ(request->party_player_ids(), nullptr);
  EXPECT_EQ(request->extras(), nullptr);
  // A list that is set but empty is written as a vector of size 0. The request above, which left
  // both unset, gave null in the same places.
  const auto party = match({.PartyPlayerIds = Texts(), .Extras = Bytes()});
  EXPECT_EQ(party->op_as_StartMatchmaking()->match_request()->party_player_ids()->size(), 0u);
  EXPECT_EQ(party->op_as_StartMatchmaking()->match_request()->extras()->size(), 0u);
  // An empty body is written nevertheless, so whoever reads a broadcast can ask for its size
  // without finding null.
  const auto silent =
      Request([](OperationBuilder& call) { return call.CreateBroadcast("room", BroadcastAreaType::Unicast, {}, 0); });
  EXPECT_EQ(silent->op_as_Broadcast()->body()->size(), 0u);
}

TEST(RelayMessageTest, ObjectsAreNamedByHandleOrById) {
  const Handle handle{7, 8, protocol::ObjectType::Avatar};
  // The object goes into a union that holds either a Handle or an ObjectId; the type of the
  // argument decides which.
  const auto get = [](const Kelo::HandleOrId& object, std::optional<Texts> keys) {
    return Request([&](OperationBuilder& call) { return call.CreateGetObjectMetadata(object, keys); });
  };
  const auto byHandle = get(handle, Texts());
  EXPECT_EQ(byHandle->op_as_GetObjectMetadata()->obj_as_Handle()->uuid2(), 8u);
  EXPECT_NE(byHandle->op_as_GetObjectMetadata()->key_array(), nullptr);
  // The same empty list of keys as above, yet with an ObjectId it is left out and reads as null,
  // whereas with a Handle it is written as an empty vector.
  const auto byId = get(ObjectId::Player("kai"), Texts());
  EXPECT_EQ(byId->op_as_GetObjectMetadata()->obj_as_ObjectId()->id()->str(), "kai");
  EXPECT_EQ(byId->op_as_GetObjectMetadata()->obj_as_ObjectId()->type(), protocol::ObjectType::Player);
  EXPECT_EQ(byId->op_as_GetObjectMetadata()->key_array(), nullptr);

  FlatBufferBuilder builder;
  // Without pairs there is nothing to set, and a null offset comes back in place of a table. A
  // caller has to look for that before finishing a message with it.
  EXPECT_TRUE(OperationBuilder(builder).CreateSetObjectMetadata(handle, {}, true).IsNull());
  const auto set = Request([&](OperationBuilder& call) {
    return call.CreateSetObjectMetadata(handle, {{"b", {1}}, {"a", {}}}, true);
  });
  // Pairs keep the order in which they were given, b before a, and a pair with no bytes still has
  // a data vector.
  const auto* pairs = set->op_as_SetObjectMetadata()->pair_array();
  EXPECT_EQ(pairs->Get(0)->key()->str(), "b");
  EXPECT_EQ(pairs->Get(1)->data()->size(), 0u);
}

TEST(RelayMessageTest, AnswersBecomeRecords) {
  const auto stages = Response([](FlatBufferBuilder& builder) {
    // The first field of the option is null and the second holds false; the text expected below
    // shows them as an empty Capacity and as Locked=False.
    const auto option = protocol::CreateStageOption(builder, 0, protocol::CreateOptionalBool(builder, false));
    // Strings have to be in the builder before the table that refers to them is begun, since
    // FlatBuffers cannot nest one object inside another that is being written.
    const std::vector path{builder.CreateString("world"), builder.CreateString("room")};
    const std::vector all{
        protocol::CreateStageDirect(builder, "room", option, protocol::CreateHandle(builder, protocol::ObjectType::Stage, 1, 2),
                                    0, 3, &path),
        protocol::CreateStageDirect(builder, "bare")};
    return protocol::CreateStageSetDirect(builder, 250, &all);
  });
  // Count is the number the server wrote, not the length of the list: 250 here, with two stages in
  // the message.
  const StageSet set = OperationResultParser::GetStageSet(*stages).value();
  EXPECT_EQ(set.Count, 250u);
  ASSERT_EQ(set.Stages.size(), 2u);
  EXPECT_EQ(set.Stages[0].ToString(),
            "[Stage: Id=room, CreateadAt=0, NumPlayers=0, NumPlayersInTree=3, StagePath=world/room, Option=[StageOption: "
            "Locked=False, Capacity=, "
            "NotifyPlayerLeave=, HasPassphrase=False, AvatarEventPublishCycle=, FindableInWorld=]]");
  EXPECT_EQ(set.Stages[0].Handle->ToString(), "[Handle: Uuid1=1, Uuid2=2, ObjectType=Stage]");
  // The bare stage has neither handle nor path, but its Option is read without a check: the parser
  // has to supply one with nothing set even where the message has none.
  EXPECT_FALSE(set.Stages[1].Handle || set.Stages[1].StagePath || set.Stages[1].Option->Locked);

  // A server may answer with something else than was asked for.
  EXPECT_FALSE(OperationResultParser::GetStage(*stages));
  // The answer holds a StageSet, so a parser for another type finds no body of its own and returns
  // nothing; it must neither throw nor take the table for its own.
  EXPECT_FALSE(OperationResultParser::GetPlayers(*stages));

  const auto notice = Notice([](FlatBufferBuilder& builder) {
    const std::vector players{builder.CreateString("kai"), builder.CreateString("rin")};
    return protocol::CreateMatchmakingNotificationDirect(
        builder, "request", 0, "match", protocol::CreateMatchDirect(builder, "match", 1, 2, 3, &players), "host:1");
  });
  // The players of the match come back in the order written, and the extras, which were left out,
  // stay unset.
  const MatchingNotification match = OperationResultParser::GetMatchmakingNotification(*notice).value();
  EXPECT_THAT(match.Match->PlayerIds, ElementsAre("kai", "rin"));
  EXPECT_FALSE(match.Match->Extras);
  EXPECT_EQ(match.MatchServerHostport, "host:1");
}

// The length of a move tells how wide its two numbers are: no bytes mean no move, two bytes are
// signed bytes, four are 16-bit and eight are 32-bit numbers, low byte first. Any other length
// tried here is refused.
TEST(RelayMessageTest, MovesComeInFourLengths) {
  struct Case {
    Bytes bytes;
    // Empty when the notification has to be refused.
    std::optional<std::pair<int, int>> move;
  };
  // Traced: 254 as a signed byte is -2; 0, 128 is 0x8000 or -32768 and 255, 127 is 0x7FFF or
  // 32767; four times 255 is -1. Three bytes fit no width.
  const Case cases[] = {{{}, {{0, 0}}},
                        {{254, 5}, {{-2, 5}}},
                        {{0, 128, 255, 127}, {{-32768, 32767}}},
                        {{1, 0, 0, 0, 255, 255, 255, 255}, {{1, -1}}},
                        {{1, 2, 3}, {}}};
  for (const Case& each : cases) {
    const auto moved = Notice([&](FlatBufferBuilder& builder) {
      const std::vector all{
          protocol::CreateAvatarChangeSetDirect(builder, "kai", &each.bytes, nullptr, nullptr, protocol::AvatarStatus(3))};
      return protocol::CreateAvatarEventsDirect(builder, &all);
    });
    const auto events = OperationResultParser::GetAvatarEventsNotification(*moved);
    // One bad move costs the whole notification, not just the change set that holds it.
    ASSERT_EQ(events.has_value(), each.move.has_value());
    if (!events) continue;
    EXPECT_EQ(std::pair(events->ChangeSets[0].X, events->ChangeSets[0].Y), *each.move);
    EXPECT_TRUE(events->ChangeSets[0].Created && events->ChangeSets[0].Deleted);
  }
}

// Altered bytes may by chance still make a sound message, so mostly no result is asked for. A
// reader that leaves the buffer would show as a crash or in a memory checker, not as a failed
// expectation.
TEST(RelayMessageTest, CutAndGarbledMessagesAreRefusedOrReadWithinTheirBounds) {
  const auto avatars = Notice([](FlatBufferBuilder& builder) {
    const Bytes move{1, 2};
    const std::vector keys{builder.CreateString("key")};
    const std::vector all{protocol::CreateAvatarChangeSetDirect(builder, "kai", &move, &keys)};
    return protocol::CreateAvatarEventsDirect(builder, &all);
  });
  const auto match = Notice([](FlatBufferBuilder& builder) {
    const std::vector players{builder.CreateString("kai")};
    const Bytes extras{1, 2, 3};
    return protocol::CreateMatchmakingNotificationDirect(
        builder, "request", 0, "match", protocol::CreateMatchDirect(builder, "match", 1, 2, 3, &players, &extras));
  });
  const auto stages = Response([](FlatBufferBuilder& builder) {
    const std::vector path{builder.CreateString("room")};
    const std::vector all{protocol::CreateStageDirect(builder, "room", protocol::CreateStageOption(builder), 0, 1, 1, &path)};
    return protocol::CreateStageSetDirect(builder, 1, &all);
  });

  // Tells whether the message passed the check and, if so, runs parsers over its body, among them
  // some for types it does not hold. What they return is dropped, since reading is the point.
  const auto read = [](const Bytes& bytes) {
    const auto* message = CheckedMessage<protocol::Message>(bytes);
    if (!message) return false;
    if (const auto* response = message->body_as_RpcResponse()) {
      OperationResultParser::GetStageSet(*response);
      OperationResultParser::GetStage(*response);
      OperationResultParser::GetObjectMetadatas(*response);
    }
    if (const auto* notification = message->body_as_Notification()) {
      OperationResultParser::GetAvatarEventsNotification(*notification);
      OperationResultParser::GetMatchmakingNotification(*notification);
      OperationResultParser::GetPlayerLeftStageNotification(*notification);
    }
    return true;
  };
  // The fixed seed makes a failure repeat with the same bytes, as the standard lays down the
  // numbers this generator gives.
  std::mt19937 random(1);
  for (const Bytes& sound : {avatars.bytes, match.bytes, stages.bytes}) {
    ASSERT_TRUE(read(sound));
    // Fewer than eight bytes have to be refused. From eight on either outcome is accepted, and the
    // loop below just reads.
    for (size_t length = 0; length < 8; ++length) EXPECT_FALSE(read(Bytes(sound.begin(), sound.begin() + length)));
    for (size_t length = 8; length < sound.size(); ++length) read(Bytes(sound.begin(), sound.begin() + length));
    for (size_t place = 0; place < sound.size(); ++place)
      for (int turn = 0; turn < 16; ++turn) {
        // A fresh copy for each turn, so that damage does not pile up.
        Bytes garbled = sound;
        garbled[place] = static_cast<uint8_t>(random());
        // Odd turns alter a second byte, perhaps the same one. Of the 16 turns for a place, eight
        // thus change one byte and eight up to two, which can upset an offset and a length
        // together.
        if (turn % 2) garbled[random() % garbled.size()] = static_cast<uint8_t>(random());
        read(garbled);
      }
  }
}
