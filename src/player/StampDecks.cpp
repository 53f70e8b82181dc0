/*
 * Converts the stamp decks between pointers to master data, used in memory, and the plain IDs kept
 * in a sealed record on the device. Load checks every stored ID against what the player owns now,
 * and builds default decks if no record can be read.
 */
#include "player/StampDecks.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/ProfileEntities.h"
#include "player/SealedSaveData.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane::StampDecks {

namespace {

constexpr int32_t FREE = -1;

struct DeckRecord {
  void Fields(SaveArchive& archive) { archive(IDs).Reserve(32); }

  std::array<std::array<int32_t, SIZE>, static_cast<size_t>(Scene::Num)> IDs{};
};

class DeckSaveData final : public SealedRecord<DeckRecord> {
 public:
  DeckSaveData() : SealedRecord({.fileName = "stampdecks", .size = 128, .blockSize = 32, .swapCount = 16, .number = 5, .movedFromOldFolder = false}) {}
  bool Init() override {
    IDs = {};
    return true;
  }
};

}  // namespace

bool IsOwned(const StampInfo& info) { return Work().serverSaveData->stampDictionary.Contains(info.ID); }

Decks Load() {
  Decks decks{};
  DeckSaveData saved;
  if (saved.IsExisted() && saved.Load()) {
    for (size_t scene = 0; scene < decks.size(); ++scene)
      std::ranges::transform(saved.IDs[scene], decks[scene].begin(), [](int32_t ID) -> const StampInfo* {
        const StampInfo* info = Data::GetStampInfo(ID);
        // A stamp that is unknown or not owned leaves its place null; the others do not move up.
        return info != nullptr && IsOwned(*info) ? info : nullptr;
      });
    return decks;
  }
  auto place = decks[0].begin();
  // Takes owned stamps in master data order until the deck is full. With five owned, the last
  // three places stay null. The result is not saved here.
  for (const StampInfo* info : Data::GetStampList())
    if (place != decks[0].end() && IsOwned(*info)) *place++ = info;
  decks.fill(decks[0]);
  return decks;
}

void Save(const Decks& decks) {
  DeckSaveData saved;
  // Each place is written, with FREE for null, so positions survive the round trip.
  for (size_t scene = 0; scene < decks.size(); ++scene)
    std::ranges::transform(decks[scene], saved.IDs[scene].begin(),
                           [](const StampInfo* info) { return info != nullptr ? info->ID : FREE; });
  saved.Save(true);
}

}  // namespace Orvane::StampDecks
