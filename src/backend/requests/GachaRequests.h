#pragma once

#include "backend/requests/ServerConnector.h"
#include "masterdata/Gachas.h"
#include "player/AfterAcquisitionInfo.h"

#include <array>

namespace Orvane::Network::Connector {

/// What a gacha sells at this moment: its draws with their prices and, if asked for, the published rates of its prizes.
class GachaGet final : public ServerConnector {
 public:
  enum class Type : int32_t { FreeCheck, GachaGet };
  using DrawType = GachaInfo::DrawType;

  struct Draw {
    DrawType type = DrawType::None;
    /// The next one costs nothing.
    bool free = false;
    int32_t price = 0;
    /// Crossed out beside the price; -1 without a sale.
    int32_t preSalePrice = -1;
    /// Prizes of one purchase.
    int32_t count = 0;
    int32_t productID = 0;
    /// Purchases left, -1 for ever.
    int32_t stock = -1;
  };
  struct Item {
    int32_t ID = 0, num = 0;
    /// Percent, as published.
    float probability = 0;
  };
  /// Characters of one rarity, or all items.
  struct Probability {
    float probability = 0;
    std::vector<Item> itemList;
  };
  struct Response {
    Draw* FindDraw(DrawType type);

    int32_t ID = 0;
    /// The coins or tickets that it takes.
    int32_t costID = 0;
    std::string itemSetName;
    std::vector<Draw> drawList;
    /// One for each `Define::Category`: rarities from E on, then items.
    std::array<Probability, static_cast<size_t>(Define::Category::Num)> probabilityList;
  };

  GachaGet(int32_t gachaID, Type type, bool asyncConnected = false);
  static ErrorInfo::Table CustomErrorInfos();
  /// After a draw the kept answers are old.
  static void ClearCache(int32_t gachaID);

  Response response;

 private:
  enum : int32_t { CUSTOM_ERROR_ID_GACHA_NOT_FOUND = 0, CUSTOM_ERROR_ID_EXPIRED = 1 };

  void OnStartConnect() override;
  void OnCacheClear() override { ClearCache(f_gachaID); }
  void OnProducts(const engine::Json& reply);
  void OnRates(const engine::Json& reply);

  const int32_t f_gachaID;
  const Type f_type;
};

/// How often the player has bought from these gachas: who draws step by step goes on where he stopped.
class GachaPurchasedCountGet final : public ServerConnector {
 public:
  explicit GachaPurchasedCountGet(std::vector<int32_t> gachaIDs)
      : ServerConnector("GachaPurchaseCountGet", ApiType::GachaPurchaseCountGet), f_gachaIDList(std::move(gachaIDs)) {}
  static ErrorInfo::Table CustomErrorInfos();
  /// As the last answer told it, with what was drawn since.
  static int32_t GetGachaPurchasedCount(int32_t gachaID);
  static void AddPurchase(int32_t gachaID);

 private:
  void OnStartConnect() override;

  const std::vector<int32_t> f_gachaIDList;
};

/// What came out of a draw, in the backend's order.
struct GachaPrizes {
  struct Item {
    int32_t ID = 0, num = 0;
    /// Filled for a character.
    std::optional<AfterAcquisitionInfo::Character> character;
  };
  std::vector<Item> itemList;
  /// What the player got for characters that cannot grow any more.
  std::vector<AfterAcquisitionInfo::Item> limitBreakMaxItemList;
};

/// Draws: pays, gives the player the characters, sends all else to the present box, and saves. When the answer got lost it
/// looks for what the draw has brought before it pays again.
class GachaDraw final : public ServerConnector {
 public:
  using DrawType = GachaInfo::DrawType;

  /// The offer is kept up to date by what the draw changes of it. Tickets are drawn several at a time.
  GachaDraw(engine::Own<GachaGet> offer, DrawType drawType, int32_t drawCount = 1);
  static ErrorInfo::Table CustomErrorInfos();

  GachaPrizes prizes;

 private:
  enum : int32_t { CUSTOM_ERROR_ID_EXPIRED = 0 };
  struct Inventory {
    int64_t ID = 0;
    int32_t itemID = 0, num = 0;
  };

  void OnStartConnect() override;
  void OnCacheClear() override { GachaGet::ClearCache(f_offer->response.ID); }
  bool CheckError();
  GachaGet::Draw& option() { return *f_offer->response.FindDraw(f_drawType); }

  void Purchase();
  void OnPurchased(const engine::Json& reply);
  void OnPurchaseFailed(Failure& failure);
  void FindLostPrizes();
  void OnLostPrizes(const engine::Json& reply);
  void Receive(const std::vector<Inventory>& inventories);

  engine::Own<GachaGet> f_offer;
  const DrawType f_drawType;
  const int32_t f_drawCount;
  /// It has paid once more without a word.
  bool f_repeated = false;
};

/// Three characters for a beginner to look at, who draws until he likes them. Nothing is given yet.
class GachaDrawTutorial final : public ServerConnector {
 public:
  static constexpr int32_t TUTORIAL_GACHA_DRAW_NUM = 3;

  explicit GachaDrawTutorial(engine::Own<GachaGet> offer)
      : ServerConnector("GachaDrawTutorial", ApiType::GachaDraw), f_offer(std::move(offer)) {}

  GachaPrizes prizes;

 private:
  /// A lottery that shows the same character twice is drawn anew, so often at most.
  static constexpr int32_t TRIES_MAX = 20;

  void OnStartConnect() override;
  void Lottery();

  engine::Own<GachaGet> f_offer;
  int32_t f_tries = 0;
};

/// Gives the beginner the characters of the draw that he has kept.
class GachaDrawTutorialCharacterSave final : public ServerConnector {
 public:
  explicit GachaDrawTutorialCharacterSave(const GachaPrizes& prizes);

 private:
  void OnStartConnect() override;

  std::vector<int32_t> f_characterIDs;
};

}  // namespace Orvane::Network::Connector
