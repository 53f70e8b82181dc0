/*
 * Answers the calls about the inventory, achievements and login bonuses through the table of
 * handlers at the end. What can be had is in the catalogue; what a player has had is in the
 * database. Login bonuses, and achievements that do not repeat, first record that something was
 * earned. Then their items go through GiveItems, which puts them into the inventory unreceived.
 * ReceiveInventories marks them as received, at once or in a later call, and there currency
 * reaches the balance. What may not be had is answered by throwing a Refusal.
 */
#include "backend/sdk/InventoryType.h"
#include "backend/service/Backend.h"

#include <algorithm>

/// What players are given: the inventory in which it waits, achievements, and bonuses for each day.
namespace KvSystem {

using engine::Json;

namespace {

// The numbers are kept in the inventory and decide in ReceiveInventories whether the balance
// grows, so their order must stay.
enum ItemType : int32_t { ITEM, VIRTUAL_CURRENCY };

// Reads the columns by their place in INVENTORY_COLUMNS. The two must change together, and a
// question whose rows come here must ask for exactly that list.
Json Inventory(Database::Rows& row) {
  Json gift;
  gift.Set("id", row.Integer(0));
  gift.Set("message", row.Text(1));
  gift.Set("item_name", row.Text(2));
  gift.Set("item_value", row.Integer(3));
  gift.Set("item_type", row.Integer(4));
  gift.Set("item_count", row.Integer(5));
  gift.Set("type", row.Integer(6));
  // A key without a value would fail the reader.
  if (!row.IsNull(7)) gift.Set("item_set_name", row.Text(7));
  gift.Set("created_at", row.Integer(8));
  if (!row.IsNull(9)) gift.Set("received_at", row.Integer(9));
  return gift;
}
#define INVENTORY_COLUMNS \
  "id, message, item_name, item_value, item_type, item_count, type, item_set_name, created_at, received_at"

// The first amount of a currency makes its row. A later one meets that row and is added to free
// instead: another 30 raises it by 30.
void AddBalance(Backend& backend, int64_t currency, int64_t count) {
  backend.database.Run("INSERT INTO balance VALUES(?1, ?2, ?3, 0) ON CONFLICT DO UPDATE SET free = free + ?3", backend.Player(),
                       currency, count);
}

// The database picks by player and receipt, the loop by kind. Without onlyUnreceived the second
// question mark is 0, so "0 = 0" lets received gifts through as well. The order by id keeps the
// pages in the same order from call to call.
Json GetInventories(Backend& backend, const Json& parameters) {
  auto rows = backend.database.Ask("SELECT " INVENTORY_COLUMNS
                                   " FROM inventory WHERE player = ? AND (? = 0 OR received_at IS NULL) ORDER BY id",
                                   backend.Player(), parameters["onlyUnreceived"].AsBool());
  std::vector<Json> gifts;
  while (rows.Next()) {
    const Json type(rows.Integer(6));
    const auto& types = parameters["types"].Items();
    // A missing type reads as -1, and a negative one lets all kinds through. An empty list of
    // types does the same. Where both are given, a gift must match both.
    const bool one = parameters["type"].AsInteger(-1) < 0 || parameters["type"].AsInteger() == type.AsInteger();
    const auto same = [&](const Json& each) { return each.AsInteger() == type.AsInteger(); };
    if (one && (types.empty() || std::ranges::any_of(types, same))) gifts.push_back(Inventory(rows));
  }
  return Page(parameters, "inventories", gifts);
}

// An id that is unknown or belongs to another player is left out without an error, so the reply
// may be shorter than the list that was asked for.
Json GetInventoryRecords(Backend& backend, const Json& parameters) {
  Json gifts = Json::List(), reply;
  for (const Json& id : parameters["ids"].Items()) {
    // Declared inside the loop, because an answer has to end before the same question is asked
    // again.
    auto row = backend.database.Ask("SELECT " INVENTORY_COLUMNS " FROM inventory WHERE id = ? AND player = ?", id.AsInteger(),
                                    backend.Player());
    if (row.Next()) gifts.Append(Inventory(row));
  }
  reply.Set("inventories", std::move(gifts));
  return reply;
}

Json ReceiveFromInventory(Backend& backend, const Json& parameters) {
  ReceiveInventories(backend, parameters["ids"]);
  Json reply;
  // Read after the receipt, so that currency which has just come is counted.
  reply.Set("balances", Balances(backend));
  return reply;
}

// One unknown key refuses the whole call, for questions and claims alike.
const Json& FindAchievement(const Backend& backend, const Json& key) {
  const Json* achievement = backend.catalogue.Find("achievements", "key", key);
  if (achievement == nullptr) throw Refusal{TalliskErrorId::KEYS_NOT_FOUND};
  return *achievement;
}

/// What is kept of a prize that was received. One for a score in a ranking can be had again in the next season.
std::string KeptKey(const Backend& backend, const Json& achievement) {
  // Season 0 leaves the key as it is; in season 3 the key "top" becomes "top/3". Claims write this
  // form and GetAchievementRecords looks for it, so both have to build it here.
  const int64_t season = GetRankingSeason(backend, achievement["ranking"]);
  const std::string key = achievement["key"].AsText();
  return season == 0 ? key : key + "/" + std::to_string(season);
}

// The form in which prizes are described before they are given. A missing quantity means one.
Json PrizeItems(const Json& prize) {
  Json items = Json::List();
  for (const Json& item : prize["items"].Items()) {
    Json entry;
    entry.Set("item_name", item["name"].AsText());
    entry.Set("item_value", item["value"].AsInteger());
    // An item, 0 in the catalogue, becomes 1 here, and currency becomes 2. The inventory keeps 0
    // and 1, so these entries must not be passed to GiveItems.
    entry.Set("item_count", item["quantity"].AsInteger(1));
    // Prizes count the kinds of items from 1 on.
    entry.Set("item_type", item["type"].AsInteger(ITEM) + 1);
    items.Append(std::move(entry));
  }
  return items;
}

Json GetAchievementRecords(Backend& backend, const Json& parameters) {
  Json prizes = Json::List(), reply;
  for (const Json& key : parameters["keys"].Items()) {
    Json prize;
    const Json& achievement = FindAchievement(backend, key);
    prize.Set("key", key);
    prize.Set("message", key);
    // No row answers 0, which means not received. Claims of repeated achievements write no row, so
    // they do not turn this true.
    prize.Set("is_received", backend.database.Number("SELECT 1 FROM achievement WHERE player = ? AND key = ?", backend.Player(),
                                                     KeptKey(backend, achievement)) != 0);
    prize.Set("items", PrizeItems(achievement));
    prizes.Append(std::move(prize));
  }
  reply.Set("achievement_prizes", std::move(prizes));
  return reply;
}

/// A prize may be claimed again only where it repeats.
template <bool REPEATED>
Json ClaimAchievementPrizes(Backend& backend, const Json& parameters) {
  const int64_t player = backend.Player();
  Json prizes = Json::List(), received = Json::List();
  for (const Json& key : parameters["keys"].Items()) {
    const Json& achievement = FindAchievement(backend, key);
    // Asks and records in one step: no changed row means that the key was there already. A key
    // that is named twice in one call is therefore given once. For repeated achievements the
    // condition ends before the insert, and nothing is recorded.
    if (!REPEATED && backend.database.Run("INSERT OR IGNORE INTO achievement VALUES(?, ?, ?)", player,
                                          KeptKey(backend, achievement), backend.now) == 0) {
      received.Append(key);
      continue;
    }
    Json prize, ids = Json::List(),
                gifts = GiveItems(backend, achievement["items"], key.AsText(), InventoryType::GIVEN_AS_ACHIEVEMENT);
    for (const Json& gift : gifts.Items()) ids.Append(gift["id"]);
    // With asReceived the gifts do not wait in the inventory: they are marked now, and their
    // currency is part of the balances read below.
    if (parameters["asReceived"].AsBool()) ReceiveInventories(backend, ids);
    prize.Set("key", key);
    prize.Set("inventory_ids", std::move(ids));
    prize.Set("inventories", std::move(gifts));
    prizes.Append(std::move(prize));
  }
  // A save does not fail for what was given before. Its reply tells what has come.
  if (received.Size() > 0 && parameters["playerData"].IsNull()) {
    // One key that was received before is enough to refuse a plain claim. The detail names all
    // such keys, which is why the loop goes on after the first.
    Json detail;
    detail.Set("keys", std::move(received));
    throw Refusal{TalliskErrorId::ACHIEVEMENT_PRIZE_ALREADY_RECEIVED, std::move(detail)};
  }
  Json reply = SaveReply(backend);
  reply.Set("achievement_prizes", std::move(prizes));
  reply.Set("balances", Balances(backend));
  return reply;
}

// Saves first, so that SaveReply is made after both the save and the prizes. The playerData that
// is saved here also tells the claim not to refuse keys received before.
template <bool REPEATED>
Json ClaimAchievementPrizesAndSave(Backend& backend, const Json& parameters) {
  SaveTables(backend, parameters["names"], parameters["playerData"].AsText(), parameters["replace"].AsBool());
  return ClaimAchievementPrizes<REPEATED>(backend, parameters);
}

const Json& FindLoginBonus(const Backend& backend, const Json& id) {
  const Json* bonus = backend.catalogue.Find("loginBonuses", "id", id);
  if (bonus == nullptr) throw Refusal{TalliskErrorId::LOGIN_BONUS_NOT_FOUND};
  return *bonus;
}

/// How many days count so far, and whether today may.
struct LoginCount {
  // A player without a row keeps the defaults: nothing counted, and day 1 is next.
  LoginCount(Backend& backend, const Json& bonus) {
    auto row = backend.database.Ask("SELECT count, received_at FROM login_bonus WHERE player = ? AND bonus = ?", backend.Player(),
                                    bonus["id"].AsInteger());
    if (row.Next()) count = row.Integer(0), receivedAt = row.Integer(1);
    // Days begin nine hours before those of UTC, at 15:00 UTC. Second 53999 is still in day 0, as
    // 86399 / 86400 is 0; second 54000 is in day 1.
    const auto day = [](int64_t unixTime) { return (unixTime + 32400) / 86400; };
    // Without max_count a bonus never ends. With a max_count of 7 and 7 days counted it is over,
    // unless it repeats: then the next day is 1 again. After 6 days the next is 7 in both cases.
    isOver = !bonus["max_count"].IsNull() && count >= bonus["max_count"].AsInteger();
    if (isOver && bonus["repeat"].AsBool()) isOver = false, next = 1;
    else next = count + 1;
    // Does not look at isOver: a bonus that starts its next round still has to wait for another
    // day.
    isToday = day(receivedAt) == day(backend.now);
  }

  int64_t count = 0, receivedAt = 0, next = 1;
  bool isOver = false, isToday = false;
};

Json LoginBonusHead(const Json& bonus) {
  Json head;
  head.Set("id", bonus["id"]);
  for (const char* key : {"name", "description", "name_for_apis"}) head.Set(key, bonus[key].AsText());
  // Bonuses have no period of their own: they are open from second 0 to the last one that a signed
  // 32-bit number can hold.
  head.Set("opened_at", 0);
  head.Set("closed_at", INT32_MAX);
  return head;
}

Json GetLoginBonuses(Backend& backend, const Json& parameters) {
  std::vector<Json> bonuses;
  for (const Json& bonus : backend.catalogue.json["loginBonuses"].Items()) bonuses.push_back(LoginBonusHead(bonus));
  return Page(parameters, "login_bonuses", bonuses);
}

/// With all its prizes, or those that still lie ahead.
Json GetLoginBonusRecord(Backend& backend, const Json& parameters) {
  const Json& bonus = FindLoginBonus(backend, parameters["id"]);
  // After 3 days next is 4, and the prizes for days 1 to 3 are left out. A full bonus that repeats
  // starts from 1 and shows them all; one that is finished has none ahead. With allPrizes the 0
  // lets each day from 1 on through.
  const int64_t next = parameters["allPrizes"].AsBool() ? 0 : LoginCount(backend, bonus).next;
  std::vector<Json> prizes;
  for (const Json& prize : bonus["prizes"].Items()) {
    if (prize["count"].AsInteger() < next) continue;
    Json told;
    told.Set("required_count", prize["count"].AsInteger());
    told.Set("inventory_message", prize["message"].AsText());
    told.Set("items", PrizeItems(prize));
    prizes.push_back(std::move(told));
  }
  Json reply = Page(parameters, "login_bonus_prizes", prizes);
  const Json head = LoginBonusHead(bonus);
  // Page has made the reply with its list; the description of the bonus is laid beside that list,
  // not within it.
  for (const engine::JsonMember& member : head.Members()) reply.Set(member.name, member.value);
  if (!bonus["max_count"].IsNull()) reply.Set("max_count", bonus["max_count"]);
  reply.Set("repeat_with_count", bonus["repeat"].AsBool());
  reply.Set("repeat_with_period", false);
  return reply;
}

Json GetLoginBonusStatuses(Backend& backend, const Json& parameters) {
  Json statuses = Json::List(), reply;
  for (const Json& id : parameters["ids"].Items()) {
    const Json& bonus = FindLoginBonus(backend, id);
    const LoginCount days(backend, bonus);
    Json status;
    status.Set("id", id);
    status.Set("name_for_apis", bonus["name_for_apis"].AsText());
    // The same two conditions make IncrementLoginCount refuse, so the answer here and the refusal
    // there must stay in step.
    status.Set("can_receive_next", !days.isOver && !days.isToday);
    status.Set("count", days.count);
    // Left out until the first day has counted, as 0 would read as a real time.
    if (days.receivedAt != 0) status.Set("last_received_at", days.receivedAt);
    statuses.Append(std::move(status));
  }
  reply.Set("login_bonuses", std::move(statuses));
  return reply;
}

/// Today counts for these bonuses, or for all that are open. The day's prizes go to the present box.
Json IncrementLoginCount(Backend& backend, const Json& parameters) {
  const Json& ids = parameters["ids"];
  Json counted = Json::List(), reply;
  // Works with days as they were read before the write, so the stored count, the prize and the
  // reply all speak of the same day.
  const auto count = [&](const Json& bonus, const LoginCount& days) {
    // Replaces the player's row for this bonus. The new time is what makes isToday true for the
    // rest of the day.
    backend.database.Run("INSERT OR REPLACE INTO login_bonus VALUES(?, ?, ?, ?)", backend.Player(), bonus["id"].AsInteger(),
                         days.next, backend.now);
    Json told = LoginBonusHead(bonus), inventories = Json::List();
    for (const Json& prize : bonus["prizes"].Items()) {
      // Just the prize of exactly this day is given. A day without one still counts, with an empty
      // list of ids.
      if (prize["count"].AsInteger() != days.next) continue;
      const Json gifts = GiveItems(backend, prize["items"], prize["message"].AsText(), InventoryType::GIVEN_AS_ACHIEVEMENT);
      for (const Json& gift : gifts.Items()) inventories.Append(gift["id"]);
    }
    told.Set("count", days.next);
    told.Set("inventory_ids", std::move(inventories));
    counted.Append(std::move(told));
  };
  for (const Json& id : ids.Items()) {
    const Json& bonus = FindLoginBonus(backend, id);
    // Read anew for each id: one that is named twice finds today counted already and is refused.
    const LoginCount days(backend, bonus);
    if (days.isOver) throw Refusal{TalliskErrorId::LOGIN_BONUS_FINISHED};
    if (days.isToday) throw Refusal{TalliskErrorId::LOGIN_BONUS_ALREADY_RECEIVED};
    count(bonus, days);
  }
  // Without a list nobody asked for a certain bonus, so those that are finished or counted today
  // are passed over instead of refused. An empty list is not the same as none: it counts nothing.
  if (ids.IsNull())
    for (const Json& bonus : backend.catalogue.json["loginBonuses"].Items())
      if (const LoginCount days(backend, bonus); !days.isOver && !days.isToday) count(bonus, days);
  reply.Set("login_bonuses", std::move(counted));
  return reply;
}

}  // namespace

// Ids that are unknown, received before or another player's change no row and are skipped
// silently. Repeating a call therefore adds no currency twice.
void ReceiveInventories(Backend& backend, const Json& ids) {
  const int64_t player = backend.Player();
  for (const Json& id : ids.Items()) {
    // Only the first receipt counts.
    if (backend.database.Run("UPDATE inventory SET received_at = ? WHERE id = ? AND player = ? AND received_at IS NULL",
                             backend.now, id.AsInteger(), player) == 0)
      continue;
    // Needs no player in its condition: the update above has just shown that the gift is his.
    auto gift = backend.database.Ask("SELECT item_type, item_value, item_count FROM inventory WHERE id = ?", id.AsInteger());
    // For currency, item_value says which one and item_count how much. Other items are just
    // marked.
    if (gift.Next() && gift.Integer(0) == VIRTUAL_CURRENCY) AddBalance(backend, gift.Integer(1), gift.Integer(2));
  }
}

// Writes one row for each item and reads it back, so that callers get the ids and the same form
// that GetInventories answers. Nothing is received yet, not even currency.
Json GiveItems(Backend& backend, const Json& items, std::string_view message, int32_t type, std::string_view itemSet) {
  Json gifts = Json::List();
  for (const Json& item : items.Items()) {
    backend.database.Run(
        "INSERT INTO inventory(player, message, item_name, item_value, item_type, item_count, type, item_set_name, created_at)"
        " VALUES(?, ?, ?, ?, ?, ?, ?, NULLIF(?, ''), ?)",
        backend.Player(), message, item["name"].AsText(), item["value"].AsInteger(), item["type"].AsInteger(ITEM),
        item["quantity"].AsInteger(1), type, itemSet, backend.now);
    // LastId belongs to the latest insert, so no other insert may come between the two statements.
    auto row = backend.database.Ask("SELECT " INVENTORY_COLUMNS " FROM inventory WHERE id = ?", backend.database.LastId());
    if (row.Next()) gifts.Append(Inventory(row));
  }
  return gifts;
}

std::span<const HandlerEntry> GiftHandlers() {
  // Static, because the span that is returned points into it. Calls for repeated achievements
  // share the code of the others and differ in the template's argument alone.
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskInventoryGetInventories", GetInventories},
      {"TalliskInventoryGetInventoryRecords", GetInventoryRecords},
      {"TalliskInventoryReceiveVirtualCurrencyFromInventory", ReceiveFromInventory},
      {"TalliskLoginBonusGetLoginBonuses", GetLoginBonuses},
      {"TalliskLoginBonusGetLoginBonusRecord", GetLoginBonusRecord},
      {"TalliskLoginBonusGetLoginBonusStatuses", GetLoginBonusStatuses},
      {"TalliskLoginBonusIncrementLoginCount", IncrementLoginCount},
      {"TalliskLoginBonusIncrementLoginCountIntArray", IncrementLoginCount},
      {"TalliskAchievementGetAchievementRecords", GetAchievementRecords},
      {"TalliskAchievementClaimAchievementPrizes", ClaimAchievementPrizes<false>},
      {"TalliskAchievementClaimAchievementPrizesAndSave", ClaimAchievementPrizesAndSave<false>},
      {"TalliskRepeatedAchievementGetAchievementRecords", GetAchievementRecords},
      {"TalliskRepeatedAchievementClaimAchievementPrizes", ClaimAchievementPrizes<true>},
      {"TalliskRepeatedAchievementClaimAchievementPrizesAndSave", ClaimAchievementPrizesAndSave<true>},
  };
  return HANDLERS;
}

}  // namespace KvSystem
