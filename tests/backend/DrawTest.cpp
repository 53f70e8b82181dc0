/*
 * Buys a large number of random draws from a backend on a real database file, then compares the
 * coins spent, the items delivered and the share of each item with the odds the backend itself
 * publishes.
 */
#include "../TemporaryFolder.h"
#include "backend/service/Backend.h"

#include <gtest/gtest.h>

#include <cmath>

using engine::Json;
using namespace KvSystem;

namespace {

TEST(DrawTest, DrawsKeepToThePublishedOddsAndCostWhatTheySay) {
  // 100 purchases of 1000 draws at 2 coins cost 200000, so the start of 200001 leaves one coin,
  // too little for a further draw.
  constexpr int64_t PURCHASES = 100, DRAWS = 1000, NUM = PURCHASES * DRAWS, PRICE = 2, NOW = 1'800'000'000;
  const TemporaryFolder folder;
  // The chances need not add up to 100.
  Backend backend(folder.path + "backend.db", "device", Catalogue(Json::Parse(R"({
    "currencies": [{"id": 2, "name": "Coins", "start": 200001}],
    "products": [{"id": 7, "currency": 2, "price": 2, "item_sets": ["round"]}],
    "itemSets": [{"name": "round", "items": [{"value": 1, "probability": 0.4}, {"value": 2, "probability": 4.6},
                                             {"value": 3, "probability": 15}, {"value": 4, "probability": 60}, {"value": 5, "probability": 0}]}]
  })").value()));
  backend.Call("TalliskUserTokenCreatePlayer", "", NOW);
  const std::string purchase = R"({"productId":7, "quantity":1000, "currencyId":2})";
  for (int64_t i = 0; i < PURCHASES; ++i) ASSERT_TRUE(backend.Call("TalliskPaymentPurchase", purchase, NOW).success);
  EXPECT_FALSE(backend.Call("TalliskPaymentPurchase", R"({"productId":7, "quantity":1, "currencyId":2})", NOW).success)
      << "one coin is left";
  EXPECT_EQ(backend.database.Number("SELECT free + paid FROM balance WHERE currency = 2"), 200001 - NUM * PRICE);
  EXPECT_EQ(backend.database.Number("SELECT COUNT(*) FROM inventory"), NUM);

  const auto odds = Json::Parse(backend.Call("TalliskItemSetGetItemSetRecord", R"({"itemSetName":"round"})", NOW).json);
  ASSERT_TRUE(odds.has_value());
  ASSERT_EQ((*odds)["items"].Size(), 5u);
  for (const Json& item : (*odds)["items"].Items()) {
    // The weights add up to 80, so the published figure for weight 60 has to be 75 percent.
    const double chance = std::stod(item["probability"].AsText()) / 100;
    const int64_t drawn =
        backend.database.Number("SELECT COUNT(*) FROM inventory WHERE item_value = " + std::to_string(item["value"].AsInteger()));
    // Five standard deviations of a binomial count: about 685 around 75000 for 75 percent. A
    // chance of 0 leaves no tolerance, so value 5 must not turn up at all.
    EXPECT_NEAR(static_cast<double>(drawn), NUM * chance, 5 * std::sqrt(NUM * chance * (1 - chance)))
        << item["value"].AsInteger();
  }
}

}  // namespace
