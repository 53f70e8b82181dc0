// The game's own content keeps what it promises.
#include "devtools/ContentChecks.h"
#include "engine/World.h"

#include <gmock/gmock.h>

using namespace Orvane;
using testing::IsEmpty;

namespace {

struct ContentChecksTest : testing::Test {
  ContentChecksTest() {
    world.reportError = [](std::string_view error) { ADD_FAILURE() << error; };
  }
  engine::World world;
};

}  // namespace

TEST_F(ContentChecksTest, NothingIsPromisedThatNobodyCanGet) {
  EXPECT_THAT(ContentChecks::EverythingHasASource(), IsEmpty());
  EXPECT_THAT(ContentChecks::MissionsCanBeDone(), IsEmpty());
}

TEST_F(ContentChecksTest, NumbersSayWhatIsSo) {
  EXPECT_THAT(ContentChecks::PowersAreTold(), IsEmpty());
  EXPECT_THAT(ContentChecks::OddsTellTheTruth(), IsEmpty());
}

TEST_F(ContentChecksTest, WhoeverAsksForWordsFindsThemAndTheyFit) {
  EXPECT_THAT(ContentChecks::PagesExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsOnce(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsFilled(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsFit(), IsEmpty());
}
