#include "backend/service/Backend.h"

#include <openssl/rand.h>

#include <algorithm>
#include <cmath>

namespace KvSystem {

using engine::Json;

namespace {

enum ItemType : int32_t { ITEM, VIRTUAL_CURRENCY };
constexpr int32_t GIVEN_AS_PURCHASE = 108, GIVEN_AS_ACHIEVEMENT = 109;
constexpr int64_t MOST_AT_ONCE = 1000;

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
#define INVENTORY_COLUMNS "id, message, item_name, item_value, item_type, item_count, type, item_set_name, created_at, received_at"

void AddBalance(Backend& backend, int64_t currency, int64_t count) {
  backend.database.Run("INSERT INTO balance VALUES(?1, ?2, ?3, 0) ON CONFLICT DO UPDATE SET free = free + ?3", backend.Player(),
                       currency, count);
}

/// What was given goes before what was paid for.
void Spend(Backend& backend, int64_t currency, int64_t price) {
  const int64_t player = backend.Player();
  auto balance = backend.database.Ask("SELECT free, paid FROM balance WHERE player = ? AND currency = ?", player, currency);
  const bool known = balance.Next();
  const int64_t free = known ? balance.Integer(0) : 0, paid = known ? balance.Integer(1) : 0;
  if (price > free + paid) throw Refusal{TalliskErrorId::INSUFFICIENT_CURRENCY_QUANTITY};
  const int64_t fromFree = std::min(price, free);
  backend.database.Run("UPDATE balance SET free = ?, paid = ? WHERE player = ? AND currency = ?", free - fromFree,
                       paid - (price - fromFree), player, currency);
}

int64_t Bought(Backend& backend, const Json& product) {
  return backend.database.Number("SELECT SUM(quantity) FROM payment WHERE player = ? AND product = ?", backend.Player(),
                                 product["id"].AsInteger());
}

Json GetProducts(Backend& backend, const Json& parameters) {
  std::vector<Json> products;
  for (const Json& product : backend.catalogue.json["products"].Items()) {
    const auto wanted = [&](const char* parameter, const char* key) {
      return parameters[parameter].IsNull() || parameters[parameter].AsInteger() == product[key].AsInteger();
    };
    if (!wanted("currencyId", "currency") || !wanted("label", "label") || !wanted("productType", "type")) continue;
    Json offer;
    for (const char* key : {"id", "price", "label"}) offer.Set(key, product[key].AsInteger());
    offer.Set("name", product["name"].AsText());
    offer.Set("description", product["description"].AsText());
    offer.Set("buy_limit", product["buy_limit"].AsInteger());
    offer.Set("bought_quantity", Bought(backend, product));
    offer.Set("opened_at", 0);
    offer.Set("closed_at", INT32_MAX);
    offer.Set("item_set_name_for_api", product["item_sets"].IsList() ? product["item_sets"] : Json::List());
    Json free;
    free.Set("is_next_free", false);
    offer.Set("player_normal_lot_free_state", std::move(free));
    products.push_back(std::move(offer));
  }
  return Page(parameters, "products", products);
}

/// Draws by the probabilities of a set, which need not add up to anything.
const Json& Draw(const Json& items) {
  uint64_t random = 0;
  if (items.Size() == 0 || RAND_bytes(reinterpret_cast<uint8_t*>(&random), sizeof(random)) != 1)
    throw Refusal{TalliskErrorId::ITEM_SET_NOT_FOUND};
  double sum = 0;
  for (const Json& item : items.Items()) sum += std::max(0.0, item["probability"].AsNumber());
  double place = static_cast<double>(random >> 11) * 0x1p-53 * sum;
  for (const Json& item : items.Items())
    if ((place -= std::max(0.0, item["probability"].AsNumber())) < 0) return item;
  return items.Items().back();
}

/// Everything that one piece of a product brings: what it always holds, and one draw from each of its sets.
Json Contents(Backend& backend, const Json& product) {
  Json items = Json::List();
  for (const Json& item : product["items"].Items()) items.Append(item);
  for (const Json& name : product["item_sets"].Items()) {
    const Json* set = backend.catalogue.Find("itemSets", "name", name);
    if (set == nullptr) throw Refusal{TalliskErrorId::ITEM_SET_NOT_FOUND};
    items.Append(Draw((*set)["items"]));
  }
  return items;
}

/// What is sold for several currencies has one number.
const Json& FindProduct(const Backend& backend, const Json& parameters) {
  for (const Json& product : backend.catalogue.json["products"].Items())
    if (product["id"].AsInteger() == parameters["productId"].AsInteger() &&
        product["currency"].AsInteger() == parameters["currencyId"].AsInteger())
      return product;
  throw Refusal{TalliskErrorId::PRODUCT_NOT_FOUND};
}

Json Buy(Backend& backend, const Json& parameters) {
  const Json* product = &FindProduct(backend, parameters);
  const int64_t quantity = parameters["quantity"].AsInteger();
  if (quantity < 1 || quantity > MOST_AT_ONCE) throw Refusal{TalliskErrorId::ILLEGAL_ARGUMENT};
  const int64_t limit = (*product)["buy_limit"].AsInteger();
  if (limit > 0 && Bought(backend, *product) + quantity > limit) throw Refusal{TalliskErrorId::EXCEEDED_PRODUCT_QUANTITY_LIMIT};

  const int64_t currency = (*product)["currency"].AsInteger(),
                price = std::max<int64_t>(0, (*product)["price"].AsInteger()) * quantity;
  Spend(backend, currency, price);
  backend.database.Run("INSERT INTO payment(player, product, currency, quantity, price, created_at) VALUES(?, ?, ?, ?, ?, ?)",
                       backend.Player(), (*product)["id"].AsInteger(), currency, quantity, price, backend.now);
  Json items = Json::List();
  for (int64_t i = 0; i < quantity; i++) {
    const Json contents = Contents(backend, *product);
    for (const Json& item : contents.Items()) items.Append(item);
  }
  Json reply;
  reply.Set("inventories", GiveItems(backend, items, (*product)["name"].AsText(),
                                     static_cast<int32_t>((*product)["inventory_type"].AsInteger(GIVEN_AS_PURCHASE))));
  reply.Set("balances", Balances(backend));
  return reply;
}

Json PurchaseAndSave(Backend& backend, const Json& parameters) {
  SaveTables(backend, parameters["names"], parameters["playerData"].AsText(), parameters["replace"].AsBool());
  Buy(backend, parameters);
  Json reply = SaveReply(backend);
  reply.Set("balances", Balances(backend));
  return reply;
}

Json GetRemaining(Backend& backend, const Json& parameters) {
  Json reply;
  reply.Set("balances", Balances(backend, parameters["ids"]));
  return reply;
}

Json GetGroupedProductBoughtCount(Backend& backend, const Json& parameters) {
  Json groups = Json::List();
  for (const Json& key : parameters["groupKeys"].Items()) {
    int64_t bought = 0;
    for (const Json& product : backend.catalogue.json["products"].Items())
      if (product["group"].AsInteger() == key.AsInteger()) bought += Bought(backend, product);
    Json group;
    group.Set("group_key", key.AsInteger());
    group.Set("bought_quantity", bought);
    groups.Append(std::move(group));
  }
  Json reply;
  reply.Set("product_groups", std::move(groups));
  return reply;
}

/// A purchase for coins is one step: none is ever left half done.
Json Recover(Backend&, const Json&) {
  Json reply;
  for (const char* list : {"success", "error", "recovered_inventories"}) reply.Set(list, Json::List());
  reply.Set("exist_uncompleted_transactions", false);
  return reply;
}

Json GetPayments(Backend& backend, const Json& parameters) {
  // The cursor is the id of the last payment that was told; the newest come first.
  const int64_t before = parameters["cursor"].AsText().empty() ? INT64_MAX : std::atoll(parameters["cursor"].AsText().c_str());
  auto rows = backend.database.Ask(
      "SELECT id, product, quantity, created_at FROM payment WHERE player = ? AND id < ? ORDER BY id DESC LIMIT 30",
      backend.Player(), before);
  Json payments = Json::List(), reply;
  std::string last;
  while (rows.Next()) {
    last = rows.Text(0);
    Json payment;
    payment.Set("product_id", rows.Integer(1));
    payment.Set("quantity", rows.Integer(2));
    payment.Set("created_at", rows.Integer(3));
    payments.Append(std::move(payment));
  }
  reply.Set("next_cursor", payments.Size() == 30 ? last : "");
  reply.Set("payments", std::move(payments));
  return reply;
}

Json GetNormalLotItems(Backend& backend, const Json& parameters) {
  const Json* product = backend.catalogue.Find("products", "id", parameters["productId"].AsInteger());
  if (product == nullptr) throw Refusal{TalliskErrorId::LOT_PRODUCT_NOT_FOUND};
  Json items = Json::List(), reply;
  const int64_t quantity = std::clamp<int64_t>(parameters["quantity"].AsInteger(), 1, MOST_AT_ONCE);
  for (int64_t i = 0; i < quantity; i++) {
    const Json contents = Contents(backend, *product);
    for (const Json& item : contents.Items()) {
      Json drawn;
      drawn.Set("item_value", item["value"].AsInteger());
      drawn.Set("item_count", item["quantity"].AsInteger(1));
      items.Append(std::move(drawn));
    }
  }
  reply.Set("items", std::move(items));
  return reply;
}

std::string Rate(double part, double sum) {
  // Five decimals, as the game asks for.
  std::string text = std::to_string(static_cast<int64_t>(std::llround(part / std::max(sum, 1e-9) * 1e7)));
  text.insert(0, static_cast<size_t>(std::max<int64_t>(0, 6 - std::ssize(text))), '0');
  return text.insert(text.size() - 5, ".") + " %";
}

/// What is in a set, and how likely each of it is.
Json ItemSetRecord(const Backend& backend, const Json& name) {
  const Json* set = backend.catalogue.Find("itemSets", "name", name);
  if (set == nullptr) throw Refusal{TalliskErrorId::ITEM_SET_NOT_FOUND};
  double sum = 0;
  for (const Json& item : (*set)["items"].Items()) sum += item["probability"].AsNumber();
  Json items = Json::List(), groups = Json::Object(), reply;
  for (const Json& item : (*set)["items"].Items()) {
    const std::string group = item["group"].AsText("NO_GROUP_KEY");
    Json entry;
    entry.Set("name", item["name"].AsText());
    entry.Set("value", item["value"].AsInteger());
    entry.Set("quantity", item["quantity"].AsInteger(1));
    entry.Set("probability", Rate(item["probability"].AsNumber(), sum));
    entry.Set("group_key", group);
    items.Append(std::move(entry));
    groups.Set(group, groups[group].AsNumber() + item["probability"].AsNumber());
  }
  for (const engine::JsonMember& group : groups.Members()) const_cast<Json&>(group.value) = Rate(group.value.AsNumber(), sum);
  reply.Set("items", std::move(items));
  reply.Set("probability_per_group_key", std::move(groups));
  return reply;
}

Json GetItemSetRecord(Backend& backend, const Json& parameters) { return ItemSetRecord(backend, parameters["itemSetName"]); }

const Json& FindStepUpLot(const Backend& backend, const Json& key) {
  const Json* lot = backend.catalogue.Find("stepUpLots", "key", key);
  if (lot == nullptr) throw Refusal{TalliskErrorId::STEP_UP_LOT_NOT_FOUND};
  return *lot;
}

/// Where the player stands: a step ends with its last purchase. One without a number goes on for ever.
struct StepUpPlace {
  StepUpPlace(Backend& backend, const Json& lot)
      : steps(lot["steps"].Items()), total(backend.database.Number("SELECT total FROM step_up_lot WHERE player = ? AND key = ?",
                                                                   backend.Player(), lot["key"].AsText())),
        hash(Digest(std::to_string(backend.Player()) + "/" + lot["key"].AsText() + "/" + std::to_string(total))) {
    for (count = total; step < steps.size() && !IsEndless() && count >= steps[step]["max_count"].AsInteger(); step++)
      count -= steps[step]["max_count"].AsInteger();
  }
  bool IsEndless() const { return steps[step]["max_count"].IsNull(); }
  Json ToJson() const {
    Json status;
    status.Set("current_step_index", step + 1);
    status.Set("current_step_count", count);
    if (step < steps.size() && !IsEndless()) status.Set("current_step_rest_count", steps[step]["max_count"].AsInteger() - count);
    status.Set("total_count", total);
    status.Set("next_purchase_hash", hash);
    return status;
  }

  const std::vector<Json>& steps;
  const int64_t total;
  /// Names the next purchase, so that none happens twice.
  const std::string hash;
  size_t step = 0;
  int64_t count = 0;
};

Json GetStepUpLotRecords(Backend& backend, const Json&) {
  Json lots = Json::List(), reply;
  for (const Json& lot : backend.catalogue.json["stepUpLots"].Items()) {
    Json record, currency, steps = Json::List();
    const Json* sold = backend.catalogue.Find("currencies", "id", lot["currency"]);
    currency.Set("id", lot["currency"].AsInteger());
    currency.Set("name", sold == nullptr ? "" : (*sold)["name"].AsText());
    currency.Set("description", "");
    for (const Json& step : lot["steps"].Items()) {
      Json told;
      told.Set("step_index", steps.Size() + 1);
      told.Set("virtual_currency_amount", step["price"].AsInteger());
      if (!step["max_count"].IsNull()) told.Set("max_count", step["max_count"]);
      steps.Append(std::move(told));
    }
    record.Set("name", lot["name"].AsText());
    record.Set("description", lot["description"].AsText());
    record.Set("unique_key", lot["key"].AsText());
    record.Set("virtual_currency", std::move(currency));
    record.Set("opened_at", 0);
    record.Set("closed_at", INT32_MAX);
    record.Set("steps", std::move(steps));
    record.Set("player_status", StepUpPlace(backend, lot).ToJson());
    lots.Append(std::move(record));
  }
  reply.Set("step_up_lots", std::move(lots));
  return reply;
}

Json GetStepUpLotDetail(Backend& backend, const Json& parameters) {
  const Json& lot = FindStepUpLot(backend, parameters["key"]);
  Json steps = Json::List(), reply;
  for (const Json& step : lot["steps"].Items()) {
    Json told, draws = Json::Object();
    for (const Json& set : step["item_sets"].Items()) {
      const Json* known = draws.Find(set.AsText());
      Json draw = known == nullptr ? ItemSetRecord(backend, set) : *known;
      draw.Set("count", draw["count"].AsInteger() + 1);
      draws.Set(set.AsText(), std::move(draw));
    }
    told.Set("step_index", steps.Size() + 1);
    told.Set("lots", std::move(draws));
    steps.Append(std::move(told));
  }
  reply.Set("name", lot["name"].AsText());
  reply.Set("description", lot["description"].AsText());
  reply.Set("steps", std::move(steps));
  return reply;
}

Json PurchaseStepUpLot(Backend& backend, const Json& parameters) {
  const Json& lot = FindStepUpLot(backend, parameters["key"]);
  const StepUpPlace place(backend, lot);
  if (parameters["hash"].AsText() != place.hash) throw Refusal{TalliskErrorId::WRONG_PURCHASE_HASH};
  if (place.step >= place.steps.size()) throw Refusal{TalliskErrorId::STEP_UP_LOT_TOTAL_COUNT_OVER};
  const Json& step = place.steps[place.step];
  Spend(backend, lot["currency"].AsInteger(), std::max<int64_t>(0, step["price"].AsInteger()));
  backend.database.Run("INSERT OR REPLACE INTO step_up_lot VALUES(?, ?, ?)", backend.Player(), lot["key"].AsText(),
                       place.total + 1);
  Json inventories, reply;
  inventories.Set(lot["key"].AsText(), GiveItems(backend, Contents(backend, step), lot["name"].AsText(), GIVEN_AS_PURCHASE));
  reply.Set("name", lot["name"].AsText());
  reply.Set("description", lot["description"].AsText());
  reply.Set("balances", Balances(backend));
  reply.Set("inventories", std::move(inventories));
  reply.Set("player_status", StepUpPlace(backend, lot).ToJson());
  return reply;
}

Json GetInventories(Backend& backend, const Json& parameters) {
  auto rows = backend.database.Ask("SELECT " INVENTORY_COLUMNS
                                   " FROM inventory WHERE player = ? AND (? = 0 OR received_at IS NULL) ORDER BY id",
                                   backend.Player(), parameters["onlyUnreceived"].AsBool());
  std::vector<Json> gifts;
  while (rows.Next()) {
    const Json type(rows.Integer(6));
    const auto& types = parameters["types"].Items();
    const bool one = parameters["type"].AsInteger(-1) < 0 || parameters["type"].AsInteger() == type.AsInteger();
    const auto same = [&](const Json& each) { return each.AsInteger() == type.AsInteger(); };
    if (one && (types.empty() || std::ranges::any_of(types, same))) gifts.push_back(Inventory(rows));
  }
  return Page(parameters, "inventories", gifts);
}

Json GetInventoryRecords(Backend& backend, const Json& parameters) {
  Json gifts = Json::List(), reply;
  for (const Json& id : parameters["ids"].Items()) {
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
  reply.Set("balances", Balances(backend));
  return reply;
}

const Json& FindAchievement(const Backend& backend, const Json& key) {
  const Json* achievement = backend.catalogue.Find("achievements", "key", key);
  if (achievement == nullptr) throw Refusal{TalliskErrorId::KEYS_NOT_FOUND};
  return *achievement;
}

/// What is kept of a prize that was received. One for a score in a ranking can be had again in the next season.
std::string KeptKey(const Backend& backend, const Json& achievement) {
  const int64_t season = GetRankingSeason(backend, achievement["ranking"]);
  const std::string key = achievement["key"].AsText();
  return season == 0 ? key : key + "/" + std::to_string(season);
}

Json PrizeItems(const Json& prize) {
  Json items = Json::List();
  for (const Json& item : prize["items"].Items()) {
    Json entry;
    entry.Set("item_name", item["name"].AsText());
    entry.Set("item_value", item["value"].AsInteger());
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
    if (!REPEATED && backend.database.Run("INSERT OR IGNORE INTO achievement VALUES(?, ?, ?)", player,
                                          KeptKey(backend, achievement), backend.now) == 0) {
      received.Append(key);
      continue;
    }
    Json prize, ids = Json::List(), gifts = GiveItems(backend, achievement["items"], key.AsText(), GIVEN_AS_ACHIEVEMENT);
    for (const Json& gift : gifts.Items()) ids.Append(gift["id"]);
    if (parameters["asReceived"].AsBool()) ReceiveInventories(backend, ids);
    prize.Set("key", key);
    prize.Set("inventory_ids", std::move(ids));
    prize.Set("inventories", std::move(gifts));
    prizes.Append(std::move(prize));
  }
  // A save does not fail for what was given before. Its reply tells what has come.
  if (received.Size() > 0 && parameters["playerData"].IsNull()) {
    Json detail;
    detail.Set("keys", std::move(received));
    throw Refusal{TalliskErrorId::ACHIEVEMENT_PRIZE_ALREADY_RECEIVED, std::move(detail)};
  }
  Json reply = SaveReply(backend);
  reply.Set("achievement_prizes", std::move(prizes));
  reply.Set("balances", Balances(backend));
  return reply;
}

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
  LoginCount(Backend& backend, const Json& bonus) {
    auto row = backend.database.Ask("SELECT count, received_at FROM login_bonus WHERE player = ? AND bonus = ?", backend.Player(),
                                    bonus["id"].AsInteger());
    if (row.Next()) count = row.Integer(0), receivedAt = row.Integer(1);
    const auto day = [](int64_t unixTime) { return (unixTime + 32400) / 86400; };
    isOver = !bonus["max_count"].IsNull() && count >= bonus["max_count"].AsInteger();
    if (isOver && bonus["repeat"].AsBool()) isOver = false, next = 1;
    else next = count + 1;
    isToday = day(receivedAt) == day(backend.now);
  }

  int64_t count = 0, receivedAt = 0, next = 1;
  bool isOver = false, isToday = false;
};

Json LoginBonusHead(const Json& bonus) {
  Json head;
  head.Set("id", bonus["id"]);
  for (const char* key : {"name", "description", "name_for_apis"}) head.Set(key, bonus[key].AsText());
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
    status.Set("can_receive_next", !days.isOver && !days.isToday);
    status.Set("count", days.count);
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
  const auto count = [&](const Json& bonus, const LoginCount& days) {
    backend.database.Run("INSERT OR REPLACE INTO login_bonus VALUES(?, ?, ?, ?)", backend.Player(), bonus["id"].AsInteger(),
                         days.next, backend.now);
    Json told = LoginBonusHead(bonus), inventories = Json::List();
    for (const Json& prize : bonus["prizes"].Items()) {
      if (prize["count"].AsInteger() != days.next) continue;
      const Json gifts = GiveItems(backend, prize["items"], prize["message"].AsText(), GIVEN_AS_ACHIEVEMENT);
      for (const Json& gift : gifts.Items()) inventories.Append(gift["id"]);
    }
    told.Set("count", days.next);
    told.Set("inventory_ids", std::move(inventories));
    counted.Append(std::move(told));
  };
  for (const Json& id : ids.Items()) {
    const Json& bonus = FindLoginBonus(backend, id);
    const LoginCount days(backend, bonus);
    if (days.isOver) throw Refusal{TalliskErrorId::LOGIN_BONUS_FINISHED};
    if (days.isToday) throw Refusal{TalliskErrorId::LOGIN_BONUS_ALREADY_RECEIVED};
    count(bonus, days);
  }
  if (ids.IsNull())
    for (const Json& bonus : backend.catalogue.json["loginBonuses"].Items())
      if (const LoginCount days(backend, bonus); !days.isOver && !days.isToday) count(bonus, days);
  reply.Set("login_bonuses", std::move(counted));
  return reply;
}

}  // namespace

void ReceiveInventories(Backend& backend, const Json& ids) {
  const int64_t player = backend.Player();
  for (const Json& id : ids.Items()) {
    // Only the first receipt counts.
    if (backend.database.Run("UPDATE inventory SET received_at = ? WHERE id = ? AND player = ? AND received_at IS NULL",
                             backend.now, id.AsInteger(), player) == 0)
      continue;
    auto gift = backend.database.Ask("SELECT item_type, item_value, item_count FROM inventory WHERE id = ?", id.AsInteger());
    if (gift.Next() && gift.Integer(0) == VIRTUAL_CURRENCY) AddBalance(backend, gift.Integer(1), gift.Integer(2));
  }
}

Json GiveItems(Backend& backend, const Json& items, std::string_view message, int32_t type, std::string_view itemSet) {
  Json gifts = Json::List();
  const std::optional<std::string_view> set = itemSet.empty() ? std::nullopt : std::optional(itemSet);
  for (const Json& item : items.Items()) {
    backend.database.Run(
        "INSERT INTO inventory(player, message, item_name, item_value, item_type, item_count, type, item_set_name, created_at)"
        " VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?)",
        backend.Player(), message, item["name"].AsText(), item["value"].AsInteger(), item["type"].AsInteger(ITEM),
        item["quantity"].AsInteger(1), type, set, backend.now);
    auto row = backend.database.Ask("SELECT " INVENTORY_COLUMNS " FROM inventory WHERE id = ?", backend.database.LastId());
    if (row.Next()) gifts.Append(Inventory(row));
  }
  return gifts;
}

Json Balances(Backend& backend, const Json& ids) {
  Json balances = Json::List();
  const auto wanted = [&](int64_t id) {
    return ids.IsNull() || std::ranges::any_of(ids.Items(), [&](const Json& each) { return each.AsInteger() == id; });
  };
  for (const Json& currency : backend.catalogue.json["currencies"].Items()) {
    const int64_t id = currency["id"].AsInteger();
    if (!wanted(id)) continue;
    auto row = backend.database.Ask("SELECT free, paid FROM balance WHERE player = ? AND currency = ?", backend.Player(), id);
    const bool known = row.Next();
    const int64_t free = known ? row.Integer(0) : 0, paid = known ? row.Integer(1) : 0;
    Json balance;
    balance.Set("id", id);
    balance.Set("name", currency["name"].AsText());
    balance.Set("free", free);
    balance.Set("paid", paid);
    balance.Set("total", free + paid);
    balances.Append(std::move(balance));
  }
  return balances;
}

std::span<const HandlerEntry> ShopHandlers() {
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskPaymentGetProducts", GetProducts},
      {"TalliskPaymentPurchase", Buy},
      {"TalliskPaymentPurchaseAndSave", PurchaseAndSave},
      {"TalliskPaymentGetRemainingForCurrencyIds", GetRemaining},
      {"TalliskPaymentGetGroupedProductBoughtCount", GetGroupedProductBoughtCount},
      {"TalliskPaymentRecover", Recover},
      {"TalliskPaymentGetPayments", GetPayments},
      {"TalliskNormalLotProductGetNormalLotItems", GetNormalLotItems},
      {"TalliskItemSetGetItemSetRecord", GetItemSetRecord},
      {"TalliskStepUpLotGetStepUpLotRecords", GetStepUpLotRecords},
      {"TalliskStepUpLotGetStepUpLotDetail", GetStepUpLotDetail},
      {"TalliskStepUpLotPurchase", PurchaseStepUpLot},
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
