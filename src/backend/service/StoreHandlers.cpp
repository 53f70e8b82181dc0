#include "backend/sdk/InventoryType.h"
#include "backend/service/Backend.h"
#include "engine/Numbers.h"

#include <algorithm>

/// The device has no store of its own, so the service brings one. It shows prices, and no money changes hands. What a player
/// has paid for stands in the store's book, and the goods go out against that entry, once.
namespace KvSystem {

using engine::Json;

namespace {

const Json& FindProduct(const Backend& backend, std::string_view key, const Json& value) {
  const Json* product = backend.catalogue.Find("storeProducts", key, value);
  if (product == nullptr) throw Refusal{TalliskErrorId::RESOURCE_NOT_FOUND};
  return *product;
}

int64_t CountWaiting(Backend& backend) {
  return backend.database.Number("SELECT COUNT(*) FROM store_payment WHERE player = ? AND delivered_at IS NULL",
                                 backend.FindPlayer().value_or(-1));
}

/// Against the oldest payment that waits. Currencies come at once, anything else to the present box.
Json Deliver(Backend& backend) {
  const int64_t player = backend.Player();
  const int64_t payment =
      backend.database.Number("SELECT MIN(id) FROM store_payment WHERE player = ? AND delivered_at IS NULL", player);
  const Json& product =
      FindProduct(backend, "key", backend.database.Number("SELECT product FROM store_payment WHERE id = ?", payment));
  backend.database.Run("UPDATE store_payment SET delivered_at = ? WHERE id = ?", backend.now, payment);
  Json others = Json::List(), inventories;
  for (const Json& item : product["items"].Items()) {
    const int64_t value = item["value"].AsInteger(), quantity = item["quantity"].AsInteger(1);
    if (backend.catalogue.Find("currencies", "id", value) == nullptr) others.Append(item);
    else
      backend.database.Run("INSERT INTO balance VALUES(?1, ?2, 0, ?3) ON CONFLICT DO UPDATE SET paid = paid + ?3", player, value,
                           quantity);
  }
  inventories = GiveItems(backend, others, product["name"].AsText(), InventoryType::PURCHASED);
  Json delivered;
  delivered.Set("platform_product_unique_key", std::to_string(product["key"].AsInteger()));
  delivered.Set("inventories", std::move(inventories));
  return delivered;
}

Json StoreBalances(Backend& backend) {
  Json balances = Json::List();
  const Json all = Balances(backend);
  for (const Json& each : all.Items()) {
    Json balance;
    balance.Set("client_virtual_currency_id", each["id"]);
    balance.Set("total", each["total"]);
    balances.Append(std::move(balance));
  }
  return balances;
}

Json GetProducts(Backend& backend, const Json&) {
  Json products = Json::List(), cursor, reply;
  for (const Json& product : backend.catalogue.json["storeProducts"].Items()) {
    const int64_t price = product["price"].AsInteger();
    const std::string key = std::to_string(product["key"].AsInteger());
    Json offer, sku;
    sku.Set("platform_sku", product["sku"]);
    sku.Set("unique_key", key);
    offer.Set("unique_key", key);
    offer.Set("price", price);
    offer.Set("formatted_price", engine::FormatText("¥{0:#,##0}", price));
    offer.Set("price_amount_micros", price * 1'000'000);
    offer.Set("currency_code", "JPY");
    offer.Set("platform_product_sku", std::move(sku));
    products.Append(std::move(offer));
  }
  cursor.Set("next_cursor", "");
  reply.Set("platform_products", std::move(products));
  reply.Set("cursor", std::move(cursor));
  return reply;
}

Json Pay(Backend& backend, const Json& parameters) {
  const Json& product = FindProduct(backend, "sku", parameters["sku"]);
  // What has been paid for comes first: whoever asks again after a broken purchase would pay twice.
  if (CountWaiting(backend) > 0) throw Refusal{TalliskErrorId::PRODUCT_TRANSACTION_EXISTS};
  backend.database.Run("INSERT INTO store_payment(player, product, price, created_at) VALUES(?, ?, ?, ?)", backend.Player(),
                       product["key"].AsInteger(), product["price"].AsInteger(), backend.now);
  return Json::Object();
}

Json Purchase(Backend& backend, const Json&) {
  Deliver(backend);
  Json reply;
  reply.Set("balances", StoreBalances(backend));
  return reply;
}

Json GetPurchasingStatus(Backend& backend, const Json&) {
  Json reply;
  reply.Set("aborted_transaction_exists", CountWaiting(backend) > 0);
  reply.Set("recoverable_products", Json::List());
  return reply;
}

Json Recover(Backend& backend, const Json&) {
  Json recovered = Json::List(), reply;
  if (CountWaiting(backend) > 0) recovered.Append(Deliver(backend));
  reply.Set("balances", StoreBalances(backend));
  reply.Set("recovered_inventories", std::move(recovered));
  reply.Set("exist_uncompleted_transactions", CountWaiting(backend) > 0);
  return reply;
}

/// What was paid in one month, as it is counted where the game is at home.
Json GetPaymentHistories(Backend& backend, const Json& parameters) {
  Json payments = Json::List(), reply;
  auto rows = backend.database.Ask("SELECT product, price, created_at FROM store_payment WHERE player = ?"
                                   " AND strftime('%Y', created_at + 32400, 'unixepoch') + 0 = ? AND strftime('%m', created_at + 32400, 'unixepoch') + 0 = ? ORDER BY id",
                                   backend.Player(), parameters["year"].AsInteger(), parameters["month"].AsInteger());
  while (rows.Next()) {
    Json payment;
    payment.Set("platform_product_unique_key", rows.Text(0));
    payment.Set("platform_price", rows.Integer(1));
    payment.Set("created_at", rows.Integer(2));
    payments.Append(std::move(payment));
  }
  reply.Set("payment_histories", std::move(payments));
  return reply;
}

Json GetPurchaseCount(Backend& backend, const Json& parameters) {
  const int64_t key = std::atoll(parameters["platform_product_unique_key"].AsText().c_str());
  FindProduct(backend, "key", key);
  Json info, reply;
  info.Set("count", backend.database.Number(
                        "SELECT COUNT(*) FROM store_payment WHERE player = ? AND product = ? AND delivered_at IS NOT NULL",
                        backend.Player(), key));
  reply.Set("purchased_info", std::move(info));
  return reply;
}

}  // namespace

std::span<const HandlerEntry> StoreHandlers() {
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskPaymentGetPurchasingStatus", GetPurchasingStatus},
      {"TalliskPlatformPaymentGetProducts", GetProducts},
      {STORE_PAY, Pay},
      {"TalliskPlatformPaymentPurchase", Purchase},
      {"TalliskPlatformPaymentRecover", Recover},
      {"TalliskPlatformPaymentGetPaymentHistories", GetPaymentHistories},
      {"TalliskPlatformPaymentGetPurchaseCount", GetPurchaseCount},
  };
  return HANDLERS;
}

}  // namespace KvSystem
