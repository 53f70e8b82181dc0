/*
 * Tests how the client keeps its requests and adds up the moves of avatars, with no server
 * involved. A RequestSet numbers requests, and BeDone or Clear ends them, sets their status and
 * tells the listeners in Done. Those listeners may call back into the set or even destroy it,
 * which two of the tests do.
 */
#include <gmock/gmock.h>

#include "engine/World.h"
#include "relay/AvatarEventConverter.h"
#include "relay/Requests.h"

using namespace Kelo;

TEST(RelayRequestTest, ARequestEndsOnceAndIsForgotten) {
  engine::World world;
  // The numbering starts just below its end: after 0xFFFFFFFE comes 0, so 0xFFFFFFFF is passed
  // over.
  RequestSet requests(0xFFFFFFFE);
  const auto last = requests.Create<Stage>();
  const auto first = requests.Create<EmptyResponse>();
  EXPECT_EQ(last->Xid, 0xFFFFFFFE);
  EXPECT_EQ(first->Xid, 0u);
  EXPECT_EQ(requests.Get(0), first);

  int told = 0;
  last->Done.Add([&](IRequest& request) { told += request.IsDone() && request.StatusCode == Status::NotFound; });
  world.virtualClock()->Advance(250'500);
  // The first end returns the time since the request was created, 250'500 ticks of the clock
  // giving 250.5. The second returns 0 and changes neither status nor listeners' count.
  EXPECT_EQ(requests.BeDone(*last, Status::NotFound), 250.5);
  EXPECT_EQ(requests.BeDone(*last, Status::Success), 0);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(last->StatusCode, Status::NotFound);
  EXPECT_EQ(requests.Get(last->Xid), nullptr);
}

TEST(RelayRequestTest, NobodyWaitsForAClientThatHasGone) {
  engine::World world;
  RequestSet requests;
  const auto request = requests.Create<EmptyResponse>();
  std::shared_ptr<IRequest> again;
  // A request made by a listener while Clear is running belongs to the time after it and must stay
  // open.
  request->Done.Add([&](IRequest&) { again = requests.Create<EmptyResponse>(); });
  engine::Routine waiting = WaitForDone(request);
  waiting.Resume();
  EXPECT_FALSE(waiting.done());

  requests.Clear(Status::CanceledByClient);
  waiting.Resume();
  EXPECT_TRUE(waiting.done());
  EXPECT_EQ(request->StatusCode, Status::CanceledByClient);
  EXPECT_FALSE(again->IsDone());
}

TEST(RelayRequestTest, WhoeverIsToldMayDropTheClient) {
  engine::World world;
  auto requests = std::make_unique<RequestSet>();
  const auto first = requests->Create<EmptyResponse>(), second = requests->Create<EmptyResponse>();
  // The set is destroyed in the midst of its own Clear, which must still end the second request
  // without touching members that are gone.
  first->Done.Add([&](IRequest&) { requests.reset(); });
  requests->Clear(Status::CanceledByClient);
  EXPECT_EQ(requests, nullptr);
  EXPECT_TRUE(second->IsDone());
}

TEST(RelayRequestTest, MovesOfAvatarsAddUpToPositions) {
  Internal::AvatarEventConverter converter;
  converter.OnInitialized({{{.Id = ObjectId::Avatar("rin"), .Handle = {}, .X = 10, .Y = 20}}});
  const auto change = [&](const char* id, int x, int y, bool created = false, bool deleted = false) {
    RawAvatarEvents events;
    events.ChangeSets = {{id, x, y, created, deleted, {}, {}}};
    const auto result = converter.OnChanged(events).ChangeSets.at(0);
    return std::pair(result.X, result.Y);
  };
  EXPECT_EQ(change("rin", 1, 1), std::pair(11, 21));
  EXPECT_EQ(change("kai", 3, 4, true), std::pair(3, 4));
  EXPECT_EQ(change("kai", 1, -2), std::pair(4, 2));
  // The event that deletes an avatar still reports its last position, 4+1 and 2+1. After that the
  // position is forgotten, and the next move counts from 0.
  EXPECT_EQ(change("kai", 1, 1, false, true), std::pair(5, 3));
  EXPECT_EQ(change("kai", 1, 1), std::pair(1, 1));
  // Sums wrap around as 32-bit numbers: 11 + INT32_MAX is INT32_MIN + 10.
  EXPECT_EQ(change("rin", INT32_MAX, 0).first, INT32_MIN + 10);
}
