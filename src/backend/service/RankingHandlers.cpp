/*
 * Answers the requests about rankings: lists them, takes scores, tells ranks and pays rewards. A
 * handler first turns the id or name it was given into the catalogue's entry with the id and dates
 * of one season, and that shifted id is the key to the rows of ranking_score. Ranks are stored
 * nowhere but counted whenever they are asked for, from the whole part of the scores. Before ranks
 * are read, LetNeighboursCompete is called for the season, by Own or by GetTopRanks itself.
 */
#include "backend/service/Backend.h"

#include <algorithm>

namespace KvSystem {

using engine::Json;

namespace {

/// Each season of a ranking has a number of its own, which tells both.
constexpr int64_t NUMBERS_PER_SEASON = 1000;

/// A ranking that comes `again_after` so many seconds, with the dates of one of its seasons.
Json Season(Json ranking, int64_t season) {
  // Ranking 7 in season 3 becomes 3007, which FindRanking takes apart again, so ids in the
  // catalogue must stay below 1000. The ranking is a copy: the catalogue keeps its first dates,
  // from which all seasons are reckoned.
  ranking.Set("id", ranking["id"].AsInteger() + season * NUMBERS_PER_SEASON);
  for (const char* date : {"opened_at", "competition_closed_at", "reward_opened_at", "closed_at"})
    ranking.Set(date, ranking[date].AsInteger() + season * ranking["again_after"].AsInteger());
  return ranking;
}

// Seasons count from 0. Opened at 1000 and coming again after 600, a ranking is at 2300 in season
// 1300 / 600 = 2. Before the opening it is season 0, and a length of 0 or less means a single
// season and no division.
int64_t SeasonOf(const Backend& backend, const Json& ranking) {
  const int64_t length = ranking["again_after"].AsInteger();
  return length <= 0 ? 0 : std::max<int64_t>(backend.now - ranking["opened_at"].AsInteger(), 0) / length;
}
Json CurrentSeason(const Backend& backend, const Json& ranking) { return Season(ranking, SeasonOf(backend, ranking)); }

Json FindRanking(Backend& backend, const Json& id) {
  // For 3007 this looks up ranking 7, and the next line gets season 3. Past seasons can still be
  // read, but one that has not begun is refused.
  const Json* ranking = backend.catalogue.Find("rankings", "id", id.AsInteger() % NUMBERS_PER_SEASON);
  const int64_t season = id.AsInteger() / NUMBERS_PER_SEASON;
  if (ranking == nullptr || season > SeasonOf(backend, *ranking)) throw Refusal{TalliskErrorId::RANKING_NOT_FOUND};
  return Season(*ranking, season);
}

// A name carries no season, so it leads to the current one only. Empty for an unknown name, where
// FindRanking throws.
std::optional<Json> FindRankingByName(Backend& backend, const Json& name) {
  const Json* ranking = backend.catalogue.Find("rankings", "name_for_api", name);
  return ranking == nullptr ? std::nullopt : std::optional(CurrentSeason(backend, *ranking));
}

// The score is the whole part of the stored one. Rank 0 stands for having no place.
struct Place {
  int64_t player, rank, score;
  std::string extra;
};

/// Equal scores share a rank, and without points there is none: who goes to another level of a score attack leaves a 0 behind.
int64_t RankOf(Backend& backend, const Json& ranking, int64_t score) {
  // One more than the number of players with a higher whole score. Of 50, 40.7 and 40.2 the last
  // two both have rank 2, as only 50 is above 40.
  return 1 + backend.database.Number("SELECT COUNT(*) FROM ranking_score WHERE ranking = ?1 AND score >= ?2"
                                     " AND CAST(score AS INTEGER) > ?2",
                                     ranking["id"].AsInteger(), score);
}

/// So many from a place on, the best one's being 0.
std::vector<Place> Places(Backend& backend, const Json& ranking, int64_t from, int64_t count) {
  std::vector<Place> places;
  auto rows = backend.database.Ask(
      "SELECT player, CAST(score AS INTEGER), extra FROM ranking_score WHERE ranking = ? AND score >= 1"
      " ORDER BY score DESC, updated_at, player LIMIT ? OFFSET ?",
      ranking["id"].AsInteger(), count, from);
  while (rows.Next()) {
    const int64_t score = rows.Integer(1);
    // The first row's rank is counted, since its equals may stand before `from`. After that the
    // position is enough: from 10 on, with scores 50, 50 and 40, the third row gets 10 + 2 + 1 =
    // 13.
    const int64_t rank = places.empty()                 ? RankOf(backend, ranking, score)
                         : places.back().score == score ? places.back().rank
                                                        : from + std::ssize(places) + 1;
    places.push_back({rows.Integer(0), rank, score, rows.Text(2)});
  }
  return places;
}

Json Write(const Place& place) {
  Json rank;
  rank.Set("player_id", place.player);
  rank.Set("rank", place.rank);
  rank.Set("score", place.score);
  rank.Set("extra", place.extra);
  return rank;
}

// Empty when the player has no row in this season or a score below 1.
std::optional<Place> Own(Backend& backend, const Json& ranking) {
  LetNeighboursCompete(backend, ranking);
  const int64_t player = backend.Player();
  auto row = backend.database.Ask(
      "SELECT CAST(score AS INTEGER), extra FROM ranking_score WHERE ranking = ? AND player = ? AND score >= 1",
      ranking["id"].AsInteger(), player);
  if (!row.Next()) return {};
  return Place{player, RankOf(backend, ranking, row.Integer(0)), row.Integer(0), row.Text(1)};
}

/// Without a place it is 0.
Json WriteOwn(Backend& backend, const std::optional<Json>& ranking) {
  const auto own = ranking ? Own(backend, *ranking) : std::nullopt;
  return Write(own.value_or(Place{backend.Player(), 0, 0, {}}));
}

Json GetRankings(Backend& backend, const Json&) {
  Json rankings = Json::List(), reply;
  for (const Json& each : backend.catalogue.json["rankings"].Items()) {
    Json ranking = CurrentSeason(backend, each);
    // A season may close before the next one opens. Open from 0 to 500 and again after 600, a
    // ranking is left out at 550 and is back at 600.
    if (backend.now >= ranking["opened_at"].AsInteger() && backend.now < ranking["closed_at"].AsInteger())
      rankings.Append(std::move(ranking));
  }
  reply.Set("rankings", std::move(rankings));
  return reply;
}

Json GetRankingRecord(Backend& backend, const Json& parameters) {
  Json reply;
  reply.Set("ranking", FindRanking(backend, parameters["id"]));
  return reply;
}

Json GetRankingRecordsByKeys(Backend& backend, const Json& parameters) {
  Json rankings = Json::List(), reply;
  for (const Json& key : parameters["keys"].Items())
    if (auto ranking = FindRankingByName(backend, key)) rankings.Append(std::move(*ranking));
  reply.Set("rankings", std::move(rankings));
  return reply;
}

Json GetMyRanks(Backend& backend, const Json& parameters) {
  Json ranks = Json::List(), reply;
  for (const Json& key : parameters["uniqueKeys"].Items()) {
    const auto ranking = FindRankingByName(backend, key);
    Json rank = WriteOwn(backend, ranking);
    // An unknown ranking and a missing score both give rank 0, and these two flags tell them
    // apart. They are texts, not booleans.
    rank.Set("ranking_not_found", ranking ? "false" : "true");
    rank.Set("ranking_player_not_found", rank["rank"].AsInteger() == 0 ? "true" : "false");
    ranks.Append(std::move(rank));
  }
  reply.Set("ranks", std::move(ranks));
  return reply;
}

Json GetTopRanks(Backend& backend, const Json& parameters) {
  const Json ranking = FindRanking(backend, parameters["id"]);
  LetNeighboursCompete(backend, ranking);
  // Those behind the page only count.
  std::vector<Json> ranks(static_cast<size_t>(RankOf(backend, ranking, 0) - 1));
  // Page gets the list from the best place on, so page 3 of 30 needs the first 90 places read.
  const int64_t read = std::clamp<int64_t>(parameters["page"].AsInteger(1), 1, 1'000'000) *
                       std::clamp<int64_t>(parameters["ipp"].AsInteger(30), 1, 1000);
  // The list has room for every whole score above 0, the same rows that Places selects. If the two
  // conditions came to differ, this could write past its end.
  std::ranges::transform(Places(backend, ranking, 0, read), ranks.begin(), Write);
  return Page(parameters, "ranks", ranks);
}

/// From so many places before the player to so many behind.
Json GetRanksAroundSelf(Backend& backend, const Json& parameters) {
  const Json ranking = FindRanking(backend, parameters["id"]);
  const auto own = Own(backend, ranking);
  if (!own) throw Refusal{TalliskErrorId::RANKING_PLAYER_NOT_FOUND};
  // Counts who stands before the player, in the same order as Places sorts, so the result serves
  // as an offset there.
  const int64_t place = backend.database.Number(
      "SELECT COUNT(*) FROM ranking_score AS r JOIN ranking_score AS own ON own.ranking = r.ranking AND own.player = ?2"
      " WHERE r.ranking = ?1 AND r.score >= own.score AND (-r.score, r.updated_at, r.player) < (-own.score, own.updated_at, own.player)",
      ranking["id"].AsInteger(), own->player);
  const auto distance = [&](const char* name) { return std::clamp<int64_t>(parameters[name].AsInteger(), -1000, 1000); };
  const int64_t from = std::max<int64_t>(place + distance("from"), 0);
  Json ranks = Json::List(), reply;
  // At place 1, from -2 to 2 starts at 0 and reads 1 + 2 - 0 + 1 = 4 rows. The count must not fall
  // below 0, as SQLite takes a negative LIMIT for none at all.
  for (const Place& each : Places(backend, ranking, from, std::max<int64_t>(place + distance("to") - from + 1, 0)))
    ranks.Append(Write(each));
  reply.Set("ranks", std::move(ranks));
  return reply;
}

Json UpdateRankingScore(Backend& backend, const Json& parameters) {
  const Json ranking = FindRanking(backend, parameters["id"]);
  if (backend.now >= ranking["competition_closed_at"].AsInteger()) throw Refusal{TalliskErrorId::RANKING_SAVE_CLOSED};
  // All who look at the ranks read it.
  constexpr size_t LONGEST_EXTRA = 1000;
  if (parameters["extra"].AsText().size() > LONGEST_EXTRA) throw Refusal{TalliskErrorId::ILLEGAL_ARGUMENT};
  const int64_t id = ranking["id"].AsInteger();
  // The latest score counts, even a lower one, and its new date puts the player behind others with
  // the same score. `rewarded` is left as it was.
  backend.database.Run("INSERT INTO ranking_score(ranking, player, score, extra, updated_at) VALUES(?1, ?2, ?3, ?4, ?5)"
                       " ON CONFLICT DO UPDATE SET score = ?3, extra = ?4, updated_at = ?5",
                       id, backend.Player(), parameters["score"].AsNumber(), parameters["extra"].AsText(), backend.now);
  return WriteOwn(backend, ranking);
}

Json ClaimRankingRewards(Backend& backend, const Json& parameters) {
  const Json ranking = FindRanking(backend, parameters["id"]);
  if (backend.now < ranking["reward_opened_at"].AsInteger() || backend.now >= ranking["closed_at"].AsInteger())
    throw Refusal{TalliskErrorId::RANKING_NOT_REWARD_PERIOD};
  const auto own = Own(backend, ranking);
  if (!own) throw Refusal{TalliskErrorId::RANKING_PLAYER_NOT_FOUND};
  // Test and mark are one statement: a second claim finds no row with rewarded = 0 and changes
  // nothing. Own has already shown that the row exists.
  if (backend.database.Run("UPDATE ranking_score SET rewarded = 1 WHERE ranking = ? AND player = ? AND rewarded = 0",
                           ranking["id"].AsInteger(), own->player) == 0)
    throw Refusal{TalliskErrorId::RANKING_REWARD_TAKEN};
  for (const Json& reward : ranking["rewards"].Items()) {
    // Both bounds belong to the range, and the first range that fits is the only one paid. Without
    // a low_rank it reaches down to the last place.
    if (own->rank < reward["high_rank"].AsInteger() || own->rank > reward["low_rank"].AsInteger(INT64_MAX)) continue;
    Json items = Json::List(), ids = Json::List(), reply;
    for (const Json& each : reward["items"].Items()) {
      Json item;
      item.Set("value", each["item_value"]);
      item.Set("quantity", each["item_count"]);
      item.Set("type", each["item_type"].AsInteger());
      items.Append(std::move(item));
    }
    const Json gifts = GiveItems(backend, items, ranking["message"].AsText(), 0);
    for (const Json& gift : gifts.Items()) ids.Append(gift["id"]);
    reply.Set("inventory_ids", std::move(ids));
    return reply;
  }
  throw Refusal{TalliskErrorId::RANKING_REWARD_NOT_FOUND};
}

}  // namespace

// Gives 0 for an unknown name too, which a caller cannot tell from the first season.
int64_t GetRankingSeason(const Backend& backend, const Json& name) {
  const Json* ranking = backend.catalogue.Find("rankings", "name_for_api", name);
  return ranking == nullptr ? 0 : SeasonOf(backend, *ranking);
}

std::span<const HandlerEntry> RankingHandlers() {
  // Static, because the span that is returned only points to it.
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskRankingGetRankings", GetRankings},
      {"TalliskRankingGetRankingRecord", GetRankingRecord},
      {"TalliskRankingGetRankingRecordsByKeys", GetRankingRecordsByKeys},
      {"TalliskRankingGetMyRanks", GetMyRanks},
      {"TalliskRankingGetTopRanks", GetTopRanks},
      {"TalliskRankingGetRanksAroundSelf", GetRanksAroundSelf},
      {"TalliskRankingUpdateRankingScore", UpdateRankingScore},
      {"TalliskRankingClaimRankingRewards", ClaimRankingRewards},
  };
  return HANDLERS;
}

}  // namespace KvSystem
