/*
 * Answers the game's shop calls out of the catalogue, which says what is sold and what can be
 * drawn, and the database, which keeps balances, payments and step-up totals for each player. Both
 * kinds of purchase take the same path: find what is sold, check the limit or the hash, Spend the
 * price, record the purchase, then draw Contents and pass them to GiveItems. Balances are read
 * after that, so the reply shows what is left. A call is turned down by throwing a Refusal with
 * its error id. ShopHandlers hands out the table that ties call names to these functions.
 */
#include "backend/sdk/InventoryType.h"
#include "backend/service/Backend.h"

#include <openssl/rand.h>

#include <algorithm>
#include <cmath>

namespace KvSystem {

using engine::Json;

namespace {

// Bounds the quantity in Buy and GetNormalLotItems, and with it the number of draws that one
// request can cause.
constexpr int64_t MOST_AT_ONCE = 1000;

struct Balance {
  int64_t free = 0, paid = 0;
};
// A player without a row for this currency has nothing of it: the zeros of Balance stand in, and
// no row is created.
Balance BalanceOf(Backend& backend, int64_t currency) {
  auto row = backend.database.Ask("SELECT free, paid FROM balance WHERE player = ? AND currency = ?", backend.Player(), currency);
  return row.Next() ? Balance{row.Integer(0), row.Integer(1)} : Balance();
}

/// What was given goes before what was paid for.
void Spend(Backend& backend, int64_t currency, int64_t price) {
  // Without a row both parts are zero, so a price above zero is refused here, and a price of zero
  // passes while the UPDATE below finds nothing to change.
  const auto [free, paid] = BalanceOf(backend, currency);
  if (price > free + paid) throw Refusal{TalliskErrorId::INSUFFICIENT_CURRENCY_QUANTITY};
  // With 30 free and 100 paid, a price of 50 takes 30 from the free part and the other 20 from the
  // paid part, which leaves 0 and 80. The check above keeps both results from falling below zero.
  const int64_t fromFree = std::min(price, free);
  backend.database.Run("UPDATE balance SET free = ?, paid = ? WHERE player = ? AND currency = ?", free - fromFree,
                       paid - (price - fromFree), backend.Player(), currency);
}

// Counts pieces, not payments, over the whole history of the player. Only the product id is
// compared, so a product sold for several currencies shares one count, and with it one buying
// limit.
int64_t Bought(Backend& backend, const Json& product) {
  return backend.database.Number("SELECT SUM(quantity) FROM payment WHERE player = ? AND product = ?", backend.Player(),
                                 product["id"].AsInteger());
}

Json GetProducts(Backend& backend, const Json& parameters) {
  std::vector<Json> products;
  for (const Json& product : backend.catalogue.json["products"].Items()) {
    // A filter that the request leaves out lets every product through; one that is given must be
    // equal. All three must agree for a product to be listed.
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
    // Products have no selling period here: the span from zero to the largest 32-bit time keeps
    // each one open.
    offer.Set("opened_at", 0);
    offer.Set("closed_at", INT32_MAX);
    // The reply holds a list in either case, so a product that only has fixed items gets an empty
    // one.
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
  // An empty set and a failing random source end in the same refusal, so the code below can count
  // on at least one item.
  if (items.Size() == 0 || RAND_bytes(reinterpret_cast<uint8_t*>(&random), sizeof(random)) != 1)
    throw Refusal{TalliskErrorId::ITEM_SET_NOT_FOUND};
  // A negative probability counts as zero, both here and in the walk below. The two must treat it
  // alike, or the place could land outside the weights.
  double sum = 0;
  for (const Json& item : items.Items()) sum += std::max(0.0, item["probability"].AsNumber());
  // Dropping 11 of 64 bits leaves 53, as many as a double holds exactly, so the fraction lies from
  // 0 up to but not including 1. With weights 1 and 3 the sum is 4; a fraction of 0.5 gives place
  // 2, the first item brings it to 1, the second to -2, and the second is drawn. An item of weight
  // zero cannot bring the place below zero.
  double place = static_cast<double>(random >> 11) * 0x1p-53 * sum;
  for (const Json& item : items.Items())
    if ((place -= std::max(0.0, item["probability"].AsNumber())) < 0) return item;
  // Reached when all weights are zero, or when rounding leaves the place at zero or just above it
  // after the last item. The result is a reference into the given list, which must outlive it.
  return items.Items().back();
}

/// Everything that one piece of a product brings: what it always holds, and one draw from each of its sets.
Json Contents(Backend& backend, const Json& product) {
  Json items = Json::List();
  for (const Json& item : product["items"].Items()) items.Append(item);
  // A name that stands twice in the list gives two independent draws. One unknown name refuses the
  // whole piece.
  for (const Json& name : product["item_sets"].Items()) {
    const Json* set = backend.catalogue.Find("itemSets", "name", name);
    if (set == nullptr) throw Refusal{TalliskErrorId::ITEM_SET_NOT_FOUND};
    items.Append(Draw((*set)["items"]));
  }
  return items;
}

/// What is sold for several currencies has one number.
const Json& FindProduct(const Backend& backend, const Json& parameters) {
  // Both the number and the currency have to match, since the number alone may fit several entries
  // with different prices. The first match wins, and the result refers into the catalogue.
  for (const Json& product : backend.catalogue.json["products"].Items())
    if (product["id"].AsInteger() == parameters["productId"].AsInteger() &&
        product["currency"].AsInteger() == parameters["currencyId"].AsInteger())
      return product;
  throw Refusal{TalliskErrorId::PRODUCT_NOT_FOUND};
}

Json Buy(Backend& backend, const Json& parameters) {
  const Json* product = &FindProduct(backend, parameters);
  const int64_t quantity = parameters["quantity"].AsInteger();
  // Checked before any arithmetic: a quantity below one would turn the price to zero or less, and
  // the upper bound limits the loop further down.
  if (quantity < 1 || quantity > MOST_AT_ONCE) throw Refusal{TalliskErrorId::ILLEGAL_ARGUMENT};
  // Zero or less means no limit. With a limit of 5 and 3 bought, 2 more pass and 3 more are
  // refused as a whole; the quantity is not cut down to what would fit.
  const int64_t limit = (*product)["buy_limit"].AsInteger();
  if (limit > 0 && Bought(backend, *product) + quantity > limit) throw Refusal{TalliskErrorId::EXCEEDED_PRODUCT_QUANTITY_LIMIT};

  // A negative price in the catalogue counts as zero, so a purchase cannot add to the balance.
  const int64_t currency = (*product)["currency"].AsInteger(),
                price = std::max<int64_t>(0, (*product)["price"].AsInteger()) * quantity;
  // Throws when the balance is too small, and so has to come before the payment is written and
  // anything is given.
  Spend(backend, currency, price);
  // This row is what Bought adds up for the limit and what GetPayments lists. One purchase makes
  // one row, whatever its quantity, and the price in it is the total.
  backend.database.Run("INSERT INTO payment(player, product, currency, quantity, price, created_at) VALUES(?, ?, ?, ?, ?, ?)",
                       backend.Player(), (*product)["id"].AsInteger(), currency, quantity, price, backend.now);
  Json items = Json::List();
  // Contents is asked anew for each piece, so three pieces of a product with two sets make six
  // separate draws. The items are gathered into one list and given in a single call.
  for (int64_t i = 0; i < quantity; i++) {
    const Json contents = Contents(backend, *product);
    for (const Json& item : contents.Items()) items.Append(item);
  }
  Json reply;
  // The inventory type falls back to PURCHASED_WITH_VC when the product names none.
  reply.Set("inventories",
            GiveItems(backend, items, (*product)["name"].AsText(),
                      static_cast<int32_t>((*product)["inventory_type"].AsInteger(InventoryType::PURCHASED_WITH_VC))));
  reply.Set("balances", Balances(backend));
  return reply;
}

// Saves first and buys second. The reply of Buy is dropped: the caller gets the SaveReply, built
// only after the purchase, with the new balances added.
Json PurchaseAndSave(Backend& backend, const Json& parameters) {
  SaveTables(backend, parameters["names"], parameters["playerData"].AsText(), parameters["replace"].AsBool());
  Buy(backend, parameters);
  Json reply = SaveReply(backend);
  reply.Set("balances", Balances(backend));
  return reply;
}

// Without ids in the request Balances tells all currencies of the catalogue.
Json GetRemaining(Backend& backend, const Json& parameters) {
  Json reply;
  reply.Set("balances", Balances(backend, parameters["ids"]));
  return reply;
}

Json GetGroupedProductBoughtCount(Backend& backend, const Json& parameters) {
  Json groups = Json::List();
  // Each key asked for gets its entry, in the order of the request, with zero when no product
  // belongs to that group.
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
  // A full page may have more behind it, so its last id becomes the cursor. With payments 1 to 45
  // the first call tells 45 to 16 and the cursor 16; the next tells 15 to 1 and an empty cursor.
  // The 30 must equal the LIMIT of the query, and the size has to be read before the list is moved
  // away below.
  reply.Set("next_cursor", payments.Size() == 30 ? last : "");
  reply.Set("payments", std::move(payments));
  return reply;
}

// Rolls the contents as Buy would and only tells the result: nothing is spent, recorded or given.
// The product is looked up by its number alone, without a currency.
Json GetNormalLotItems(Backend& backend, const Json& parameters) {
  const Json* product = backend.catalogue.Find("products", "id", parameters["productId"].AsInteger());
  if (product == nullptr) throw Refusal{TalliskErrorId::LOT_PRODUCT_NOT_FOUND};
  Json items = Json::List(), reply;
  // Unlike in Buy, a quantity out of range is brought into it: 0 becomes 1 and 5000 becomes 1000.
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

// Works in whole hundred-thousandths of a percent, so that the digits can be cut as text. A part
// of 1 in 3 becomes 3333333 and then "33.33333 %". The floor under the sum avoids a division by
// zero when nothing in the set has a probability.
std::string Rate(double part, double sum) {
  // Five decimals, as the game asks for.
  std::string text = std::to_string(static_cast<int64_t>(std::llround(part / std::max(sum, 1e-9) * 1e7)));
  // Six digits are the least that leave one before the point. A part of 0.0001 in 1 gives "1000",
  // padded to "001000" and told as "0.01000 %".
  text.insert(0, static_cast<size_t>(std::max<int64_t>(0, 6 - std::ssize(text))), '0');
  return text.insert(text.size() - 5, ".") + " %";
}

/// What is in a set, and how likely each of it is.
Json ItemSetRecord(const Backend& backend, const Json& name) {
  const Json* set = backend.catalogue.Find("itemSets", "name", name);
  if (set == nullptr) throw Refusal{TalliskErrorId::ITEM_SET_NOT_FOUND};
  // The rates are shares of this sum, so the probabilities of a set may be written in any scale.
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
    // Groups collect plain numbers during this loop, since the rates are text and could not be
    // added up.
    groups.Set(group, groups[group].AsNumber() + item["probability"].AsNumber());
  }
  // Turns each sum into its rate, in place and only after the last item was added. Weights 1 and 2
  // in one group out of a sum of 4 give "75.00000 %", rounded once instead of once per item. Only
  // values change here, no members are added, so the iteration stays valid.
  for (const engine::JsonMember& group : groups.Members()) const_cast<Json&>(group.value) = Rate(group.value.AsNumber(), sum);
  reply.Set("items", std::move(items));
  reply.Set("probability_per_group_key", std::move(groups));
  return reply;
}

Json GetItemSetRecord(Backend& backend, const Json& parameters) { return ItemSetRecord(backend, parameters["itemSetName"]); }

// The result refers into the catalogue, as does what StepUpPlace keeps of it.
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
    // Walks the steps and takes each finished one off the total. With steps of 1, 3 and endless
    // and a total of 5, the count goes 5, 4, 1 and stops in the third step with 1 purchase made
    // there. If the last step has a number and is used up, step ends equal to the number of steps,
    // which means sold out.
    for (count = total; step < steps.size() && !IsEndless() && count >= steps[step]["max_count"].AsInteger(); step++)
      count -= steps[step]["max_count"].AsInteger();
  }
  // Indexes the steps without a check, so step must be tested against their number first, as both
  // callers do.
  bool IsEndless() const { return steps[step]["max_count"].IsNull(); }
  Json ToJson() const {
    Json status;
    // Steps are counted from 1 for the game and from 0 in here.
    status.Set("current_step_index", step + 1);
    status.Set("current_step_count", count);
    // Left out for an endless step and when all steps are used up, as there is no rest to tell in
    // either case.
    if (step < steps.size() && !IsEndless()) status.Set("current_step_rest_count", steps[step]["max_count"].AsInteger() - count);
    status.Set("total_count", total);
    status.Set("next_purchase_hash", hash);
    return status;
  }

  // Refers to the list inside the lot, so a place must not outlive the lot it was made from. The
  // order of these members matters: they are initialised in it, and the hash is made from the
  // total.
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
      // A step told without this number is an endless one, the same sign that StepUpPlace goes by.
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
      // A step may name a set several times, once per draw. The names A, A, B become two entries,
      // A with count 2 and B with count 1; a repeated name takes the record already made and only
      // raises its count.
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
  // The hash covers the player, the lot and the total so far. A repeated request carries the hash
  // of a total that has since gone up, and is refused here before anything is paid.
  if (parameters["hash"].AsText() != place.hash) throw Refusal{TalliskErrorId::WRONG_PURCHASE_HASH};
  // Must come before the line below, which would otherwise read past the last step of a lot that
  // is sold out.
  if (place.step >= place.steps.size()) throw Refusal{TalliskErrorId::STEP_UP_LOT_TOTAL_COUNT_OVER};
  const Json& step = place.steps[place.step];
  Spend(backend, lot["currency"].AsInteger(), std::max<int64_t>(0, step["price"].AsInteger()));
  // Moves the player on by one purchase, which also changes the next hash. It comes after Spend,
  // so a player without enough money stays where he was.
  backend.database.Run("INSERT OR REPLACE INTO step_up_lot VALUES(?, ?, ?)", backend.Player(), lot["key"].AsText(),
                       place.total + 1);
  Json inventories, reply;
  inventories.Set(lot["key"].AsText(),
                  GiveItems(backend, Contents(backend, step), lot["name"].AsText(), InventoryType::PURCHASED_WITH_VC));
  reply.Set("name", lot["name"].AsText());
  reply.Set("description", lot["description"].AsText());
  reply.Set("balances", Balances(backend));
  reply.Set("inventories", std::move(inventories));
  // The place made at the start still holds the old total and hash, so a new one is read for the
  // reply. The game needs its hash for the next purchase.
  reply.Set("player_status", StepUpPlace(backend, lot).ToJson());
  return reply;
}

}  // namespace

// No ids at all means every currency, while an empty list means none. The catalogue leads the
// loop, so ids it does not know are passed over, and a currency the player never had is told with
// zeros.
Json Balances(Backend& backend, const Json& ids) {
  Json balances = Json::List();
  const auto wanted = [&](int64_t id) {
    return ids.IsNull() || std::ranges::any_of(ids.Items(), [&](const Json& each) { return each.AsInteger() == id; });
  };
  for (const Json& currency : backend.catalogue.json["currencies"].Items()) {
    const int64_t id = currency["id"].AsInteger();
    if (!wanted(id)) continue;
    const auto [free, paid] = BalanceOf(backend, id);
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
  // Static, because the span that is returned only points at the table.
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
  };
  return HANDLERS;
}

}  // namespace KvSystem
