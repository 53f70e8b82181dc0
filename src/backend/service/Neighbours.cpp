/*
 * Keeps made-up players, the neighbours, beside the real one and lets them behave as others would.
 * SettleNeighbours writes them from the catalogue into the same tables that players use, and the
 * other two functions work on those rows. An id above FIRST_NEIGHBOUR marks a neighbour
 * throughout. Nothing runs by itself: each call of LetNeighboursAct or LetNeighboursCompete
 * catches up with the time that has passed. The table meta remembers what has been done already,
 * so calls may come as often as they like.
 */
#include "backend/service/Backend.h"
#include "framework/Define.h"
#include "repository/PlayerTables.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace KvSystem {

using engine::Json;

namespace {

/// The team that played last, and the one of rankings.
constexpr uint32_t PUBLISHED_TEAMS[] = {9000, 9010};
// The length of each list in Members. The captain is taken from the last place but one.
constexpr size_t MEMBERS = 6;

/// What the game itself publishes of its player, so that all lists of players show neighbours alike.
Json Team(uint32_t slot, const Json& neighbour, const Json& file) {
  T3K::PlayerData::MultiBattleEntry row;
  row.SetID(slot);
  row.playerName = neighbour["name"].AsText();
  row.groupValue = "";
  // Needs playerName, which is set above: the search name is the file's prefix followed by that
  // name.
  row.friendSearchName = file["searchName"].AsText() + *row.playerName;
  row.friendSearchRecommendation = file["searchRecommendation"].AsText();
  row.teamName = neighbour["team"].AsText();
  row.stickerID = static_cast<int32_t>(neighbour["sticker"].AsInteger());
  row.totalFans = static_cast<int32_t>(neighbour["fans"].AsInteger());
  row.numTrophies = static_cast<int32_t>(neighbour["trophies"].AsInteger());
  // From here on, whatever the file does not name gets a fixed id, so that the row is complete.
  row.formationID = static_cast<int32_t>(neighbour["formation"].AsInteger(Orvane::Define::INIT_FORMATION_ID));
  row.tacticsID = static_cast<int32_t>(neighbour["tactics"].AsInteger(192010000));
  row.coachID = static_cast<int32_t>(neighbour["coach"].AsInteger(110010000));
  row.managerID = static_cast<int32_t>(neighbour["manager"].AsInteger(120010000));
  row.captainID = static_cast<int32_t>(neighbour["members"][MEMBERS - 2]["id"].AsInteger());
  row.fieldPositionIndexs = {0, 1, 2, 3, 4};
  return row.ToDict();
}

// The columns are lists side by side: place i in each of them belongs to the same character. All
// get their full length first, and limitBreakExp and numFans stay as they are made then.
Json Members(uint32_t slot, const Json& neighbour) {
  constexpr int32_t LEVEL_CAP = 3;  // the last step
  T3K::PlayerData::MultiBattleCharacterEntry row;
  row.SetID(slot);
  for (auto* column : {&row.characterID, &row.exp, &row.rarity, &row.levelCap, &row.limitBreakExp, &row.numFans})
    column->emplace(MEMBERS);
  row.specialMoveIDs.emplace(MEMBERS);
  for (size_t i = 0; i < MEMBERS; i++) {
    // A place that the file leaves empty gets the id -1.
    const Json& member = neighbour["members"][i];
    (*row.characterID)[i] = static_cast<int32_t>(member["id"].AsInteger(-1));
    (*row.exp)[i] = static_cast<int32_t>(member["exp"].AsInteger());
    (*row.rarity)[i] = static_cast<int32_t>(member["rank"].AsInteger());
    (*row.levelCap)[i] = LEVEL_CAP;
    for (const Json& move : member["moves"].Items()) {
      // The inner list is made with the first move, so a character without moves has no list
      // rather than an empty one.
      if (!(*row.specialMoveIDs)[i]) (*row.specialMoveIDs)[i].emplace();
      (*row.specialMoveIDs)[i]->push_back(static_cast<int32_t>(move.AsInteger()));
    }
  }
  return row.ToDict();
}

}  // namespace

void SettleNeighbours(Backend& backend) {
  const Json& file = backend.catalogue.json["neighbours"];
  // Written anew when the file has changed, not at each start.
  const auto edition = static_cast<int64_t>(std::hash<std::string>()(file.Write()));
  // A missing row reads as 0, which differs from practically any hash, so the first start writes.
  // Without neighbours in the catalogue, whatever was written earlier stays.
  if (file.IsNull() || backend.database.Number("SELECT value FROM meta WHERE name = 'neighbours'") == edition) return;
  const auto write = [&](int64_t player, std::string_view table, uint32_t slot, const Json& row) {
    backend.database.Run("INSERT OR REPLACE INTO player_row VALUES(?, ?, ?, ?)", player, table, slot, row.Write());
  };
  for (const Json& neighbour : file["neighbours"].Items()) {
    const int64_t player = neighbour["id"].AsInteger();
    // Rows are replaced below, so an id outside the neighbours' range could overwrite a real
    // player's tables.
    if (player <= FIRST_NEIGHBOUR) continue;
    // A neighbour who exists already keeps his row and its times; just his teams are written anew.
    backend.database.Run("INSERT OR IGNORE INTO player(id, created_at, updated_at) VALUES(?1, ?2, ?2)", player,
                         Backend::FIRST_DAY);
    for (const uint32_t slot : PUBLISHED_TEAMS) {
      write(player, T3K::PlayerData::MultiBattle::NAME, slot, Team(slot, neighbour, file));
      write(player, T3K::PlayerData::MultiBattleCharacter::NAME, slot, Members(slot, neighbour));
    }
  }
  // Comes last: if a write before it throws, the edition is not noted and the next start tries
  // again.
  backend.database.Run("INSERT OR REPLACE INTO meta VALUES('neighbours', ?)", edition);
}

// Does what is due for the current player, and nothing while there is none. Steps either take away
// or change what they have dealt with, or leave a mark in meta, so a second call at the same
// moment repeats nothing.
void LetNeighboursAct(Backend& backend) {
  constexpr int64_t DAY = 86400, HOUR = 3600, TIME_TO_ANSWER = 60;
  const auto found = backend.FindPlayer();
  if (!found) return;
  const int64_t player = *found;
  // In the update below, times are spread by id over the last 50000 seconds, almost 14 hours: an
  // id of 1007 would give 7974433 % 50000, or 24433 seconds ago. A row is touched again when it is
  // more than a day old. The plus sign keeps SQLite from using an index on updated_at.
  Database& database = backend.database;

  // They have all played within the last hours.
  database.Run("UPDATE player SET updated_at = ?1 - id * 7919 % 50000 WHERE id > ?2 AND +updated_at < ?1 - 86400", backend.now,
               FIRST_NEIGHBOUR);

  // Whoever is asked agrees after a while.
  constexpr const char* ANSWERED = "FROM friend_request WHERE sender = ?1 AND receiver > ?2 AND created_at < ?3";
  // Taken once, so that the two inserts and the delete speak of exactly the same requests.
  const int64_t askedBefore = backend.now - TIME_TO_ANSWER;
  for (const char* friendship :
       {"INSERT OR IGNORE INTO friend SELECT sender, receiver, ?4 ", "INSERT OR IGNORE INTO friend SELECT receiver, sender, ?4 "})
    database.Run(std::string(friendship) + ANSWERED, player, FIRST_NEIGHBOUR, askedBefore, backend.now);
  // A friendship is two rows, one for each side, and both are read from the requests. These may go
  // only afterwards.
  database.Run(std::string("DELETE ") + ANSWERED, player, FIRST_NEIGHBOUR, askedBefore);

  // Two of them ask somebody new.
  const auto once = [&](const std::string& name, int64_t value) {
    // A missing mark reads as 0, so 0 must not be used as a value: it would count as done. Just
    // the latest value is kept for a name.
    if (database.Number("SELECT value FROM meta WHERE name = ?", name) == value) return false;
    database.Run("INSERT OR REPLACE INTO meta VALUES(?, ?)", name, value);
    return true;
  };
  // The call of once writes its mark and so has to stand last. Before the hour is over it would
  // use up the one time, and nobody would ever ask.
  if (database.Number("SELECT created_at FROM player WHERE id = ?", player) < backend.now - HOUR &&
      once("asked." + std::to_string(player), 1))
    database.Run("INSERT OR IGNORE INTO friend_request SELECT id, ?1, ?2 FROM player WHERE id > ?3"
                 " AND id NOT IN (SELECT friend FROM friend WHERE player = ?1 UNION SELECT receiver FROM friend_request WHERE sender = ?1"
                 " UNION SELECT blocked FROM blacklist WHERE player = ?1) ORDER BY id LIMIT 2",
                 player, backend.now, FIRST_NEIGHBOUR);

  // One friend invites the player to the campaign.
  constexpr int32_t CAMPAIGN = 1, INVITES = 0, ACCEPTS = 1, HAS_DONE_ALL = 3;
  // Waits until a friendship with a neighbour is an hour old; here, too, the mark comes last.
  if (database.Number("SELECT COUNT(*) FROM friend WHERE player = ? AND friend > ? AND created_at < ?", player, FIRST_NEIGHBOUR,
                      backend.now - HOUR) > 0 &&
      once("invited." + std::to_string(player), 1))
    database.Run("INSERT INTO message(receiver, sender, message, label, server_delete, created_at)"
                 " SELECT ?1, friend, json_object('playerID', friend, 'messageType', ?4), ?5, 0, ?2 FROM friend WHERE player = ?1 AND friend > ?3 ORDER BY friend LIMIT 1",
                 player, backend.now, FIRST_NEIGHBOUR, INVITES, CAMPAIGN);

  // Whoever is invited says yes after a while, and has done all that it takes a day later. The invitation keeps how far that is.
  constexpr int32_t ON_THE_WAY = 10, DONE = 11;
  // Moves the player's invitations from one state to the next, once they are older than the given
  // time. That time runs from the invitation itself, as its created_at stays.
  const auto answer = [&](int32_t state, int64_t after, int32_t messageType, int32_t nextState) {
    const std::string invitations =
        "FROM message WHERE sender = ?1 AND receiver > ?2 AND label = ?3 AND json_extract(message, '$.messageType') = ?4 AND "
        "created_at < ?5";
    // The answer goes the other way, so sender and receiver change places. It must precede the
    // update, after which the condition no longer finds these invitations.
    database.Run("INSERT INTO message(receiver, sender, message, label, server_delete, created_at)"
                 " SELECT sender, receiver, json_object('playerID', receiver, 'messageType', ?6), label, 0, ?7 " + invitations,
                 player, FIRST_NEIGHBOUR, CAMPAIGN, state, backend.now - after, messageType, backend.now);
    database.Run("UPDATE message SET message = json_object('messageType', ?6) WHERE id IN (SELECT id " + invitations + ")",
                 player, FIRST_NEIGHBOUR, CAMPAIGN, state, backend.now - after, nextState);
  };
  // The later step goes first. The other way round, an invitation that is already a day old would
  // be accepted and completed in the same call.
  answer(ON_THE_WAY, DAY, HAS_DONE_ALL, DONE);
  answer(INVITES, TIME_TO_ANSWER, ACCEPTS, ON_THE_WAY);

  // Friends send stamina once a day, which begins when the game's does: a second one on the same day would be lost.
  constexpr int64_t TIME_ZONE = 9 * HOUR;
  // The value is the number of the day, which changes at 15:00 UTC. After three days away it has
  // grown by three, but one round of presents is sent, not three.
  if (once("presents." + std::to_string(player), (backend.now + TIME_ZONE) / DAY))
    database.Run("INSERT INTO message(receiver, sender, message, label, server_delete, created_at)"
                 " SELECT ?1, friend, json_object('playerID', friend), 0, 0, ?2 FROM friend WHERE player = ?1 AND friend > ?3",
                 player, backend.now, FIRST_NEIGHBOUR);
}

// Shares depend on the id: 7 and 12 have no common divisor, so twelve ids in a row get twelve
// different shares, from 1/12 to the whole. With 700 for the best, an id divisible by 12 has 58. A
// changed score leaves updated_at at the opening.
void LetNeighboursCompete(Backend& backend, const Json& ranking) {
  const int64_t opened = ranking["opened_at"].AsInteger(), closed = ranking["competition_closed_at"].AsInteger();
  // The part of the competition that is over, from 0 to 1: opened at 1000 and closed at 2000, it
  // is 0.5 at 1500. It stays at 1 after the end, so scores stop growing. The lower bound of 1
  // avoids a division by zero when both times are equal.
  const double played = static_cast<double>(std::clamp(backend.now, opened, closed) - opened) /
                        static_cast<double>(std::max<int64_t>(closed - opened, 1));
  // What the best of them has after the first hours, and in the end. The others have a share of it.
  const double first = ranking["neighbour_start"].AsNumber(), last = ranking["neighbour_score"].AsNumber();
  // Nothing is written while nobody has more than before.
  backend.database.Run("INSERT INTO ranking_score(ranking, player, score, extra, updated_at)"
                       " SELECT ?1, id, CAST(?2 * (1 + id * 7 % 12) / 12 AS INTEGER), '', ?3 FROM player WHERE id > ?4"
                       " ON CONFLICT DO UPDATE SET score = excluded.score WHERE score <> excluded.score",
                       ranking["id"].AsInteger(), std::lerp(first, last, played), opened, FIRST_NEIGHBOUR);
}

}  // namespace KvSystem
