/*
 * Keeps the slots of the cheered players of one ranking and draws them on a card. The IDs live in
 * a LeagueWatchEntity of the save data, with -1 for a free slot, while f_ranks holds the matching
 * places and scores in this object alone. f_ranks starts out empty, so Find has to be given pages
 * of ranks before Show can name players chosen earlier; Add brings its rank along. Both arrays are
 * indexed by slot and have to change together.
 */
#include "screens/rivalcrest/CheeredPlayers.h"

#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/NetworkPlayer.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;

namespace {

constexpr std::string_view BUTTON_USER = "button_user_", BUTTON_REMOVE = "button_remove_";

// Buttons count from 1 and slots from 0: "button_user_2" gives slot 1. A name without the stem
// gives -1, and so does a stem without a readable number, as 0 - 1.
int32_t SlotOf(std::string_view buttonName, std::string_view stem) {
  return buttonName.starts_with(stem) ? engine::ParseNumber<int32_t>(buttonName.substr(stem.size())).value_or(0) - 1 : -1;
}

}  // namespace

CheeredPlayers::CheeredPlayers(int32_t rankingID) {
  // A reference into the dictionary, so the new entity assigned below lands in the save data.
  auto& watch = Work().serverSaveData->leagueWatchDictionary[rankingID];
  if (watch == nullptr) {
    watch = std::make_shared<LeagueWatchEntity>(rankingID);
    watch->Store();  // to look on is no news
  }
  f_watch = watch;
}

bool CheeredPlayers::IsAny() const {
  return std::ranges::any_of(f_watch->supportPlayerIDs, [](int32_t ID) { return ID != -1; });
}
bool CheeredPlayers::IsCheered(int32_t playerID) const {
  return std::ranges::any_of(f_watch->supportPlayerIDs, [playerID](int32_t ID) { return ID == playerID; });
}

bool CheeredPlayers::Find(const std::vector<Rank>& ranks) {
  bool missing = false;
  for (int32_t slot = 0; slot < NUM; ++slot) {
    const int32_t ID = f_watch->supportPlayerIDs[slot];
    auto& known = f_ranks[static_cast<size_t>(slot)];
    // A player who is not on this page keeps what an earlier page gave, so pages can be passed in
    // one after another.
    if (const auto rank = std::ranges::find(ranks, ID, &Rank::playerID); rank != ranks.end()) known = *rank;
    // A free slot does not count as missing.
    missing |= ID != -1 && !known;
  }
  return missing;
}

void CheeredPlayers::Add(const Rank& rank) {
  if (IsCheered(rank.playerID)) return;
  for (int32_t slot = 0; slot < NUM; ++slot) {
    if (f_watch->supportPlayerIDs[slot] != -1) continue;
    f_watch->supportPlayerIDs[slot] = rank.playerID;
    f_ranks[static_cast<size_t>(slot)] = rank;
    return;
  }
}

void CheeredPlayers::Remove(int32_t slot) {
  // The other slots do not move up: once slot 0 has been removed, Add fills slot 0 first. The slot
  // has to lie between 0 and NUM - 1.
  f_watch->supportPlayerIDs[slot] = -1;
  f_ranks[static_cast<size_t>(slot)].reset();
}

const CheeredPlayers::Rank* CheeredPlayers::GetRank(std::string_view buttonName) const {
  const int32_t slot = SlotOf(buttonName, BUTTON_USER);
  return slot < 0 || slot >= NUM || !f_ranks[static_cast<size_t>(slot)] ? nullptr : &*f_ranks[static_cast<size_t>(slot)];
}

int32_t CheeredPlayers::GetRemoved(std::string_view buttonName) {
  const int32_t slot = SlotOf(buttonName, BUTTON_REMOVE);
  return slot < NUM ? slot : -1;
}

void CheeredPlayers::Show(Menu& menu, MenuSprite& card, bool removable) const {
  int32_t best = INT32_MAX, total = 0;
  bool complete = true;
  for (int32_t slot = 0; slot < NUM; ++slot) {
    const auto& rank = f_ranks[static_cast<size_t>(slot)];
    const std::string number = ToText(slot + 1), button = std::string(BUTTON_USER) + number;
    const bool cheered = f_watch->supportPlayerIDs[slot] != -1;
    card.SetShown(cheered, button);
    card.SetShown(cheered && removable, std::string(BUTTON_REMOVE) + number);
    // Best and total appear only if each slot has a rank: places 4, 10 and 25 give 4 and 39, but
    // with one of them unknown both read "-". So the INT32_MAX that best starts from does not
    // reach the card.
    complete &= rank.has_value();
    if (rank) {
      best = std::min(best, rank->no);
      total += rank->no;
    }
    const Network::Player* player = rank ? rank->player.get() : nullptr;
    if (rank) card.SetNameText(player == nullptr ? std::string() : player->playerName, {"text_name", button});
    else card.SetText(Data::GetText("RIVAL_CREST_FAR_BEHIND", true), {"text_name", button});
    card.SetText(rank ? ToText(rank->no) : "-", {"text_rank", button});
    card.SetText(rank ? engine::FormatText("{0:#,0}", rank->score) : "-", {"text_point", button});
    const bool sealed = player != nullptr && Data::GetStickerInfo(player->stickerID) != nullptr;
    card.SetShown(sealed, {"texture_seal", button});
    if (!sealed) continue;
    menu.SetPicture(card, IconOf(player->stickerID), {"texture_seal", button});
  }
  card.SetText(complete ? ToText(best) : "-", {"text_highest_rank", "highest_rank"});
  card.SetText(complete ? ToText(total) : "-", {"text_total_rank", "total_rank"});
}

}  // namespace Orvane
