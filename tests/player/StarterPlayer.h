/*
 * Brings a test to the point where a game could begin: master data is loaded first, then the
 * positions, then the clock is set and the player's own loading is ended. Derived fixtures find
 * the running `store` and the `player` ready, and `Own` gives the player characters.
 */
#pragma once

#include "framework/WorkArea.h"
#include "masterdata/Store.h"
#include "match/play/PositionInfoData.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

/// A player who has nothing yet, in a game that knows the starter content.
class StarterPlayer : public testing::Test {
 protected:
  StarterPlayer() {
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    store.Wait();
    PositionInfoData* positions = store.owner->AddTask(MakeTask<PositionInfoData>());
    positions->Load();
    // Loading needs frames. Running out of them is reported with `EXPECT`, since a constructor
    // cannot use `ASSERT`.
    for (int frames = 0; positions->IsLoading() && frames < 100; ++frames) store.Step();
    EXPECT_FALSE(positions->IsLoading());
    Work().SetUnixTime(1'700'000'000);
    player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
  }
  // The switch is static and would otherwise stay on for later tests.
  ~StarterPlayer() override { CharacterStatus::totalParamAutoCalculated = false; }

  std::shared_ptr<CharacterEntity> Own(int32_t ID, const CharacterGrowth& growth = {}) {
    auto character = std::make_shared<CharacterEntity>(ID, growth, CharacterEntity::PlayerDataType::Mine);
    player.AddCharacter(character);
    return character;
  }

  Store store;
  // Bound once, after `store` has been built; it does not follow if `serverSaveData` is replaced
  // later.
  ServerSaveData& player = *Work().serverSaveData;
};

}  // namespace Orvane
