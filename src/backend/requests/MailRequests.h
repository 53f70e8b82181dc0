#pragma once

#include "backend/data/SaveResult.h"
#include "backend/requests/ServerConnector.h"
#include "player/AfterAcquisitionInfo.h"

#include <memory>
#include <string>
#include <vector>

namespace Orvane {
class MailEntity;
}

namespace Orvane::Network::Connector {

/// Reads the present box: the mails of the player data, and the gifts that the backend holds. What the game can keep itself
/// becomes a mail of the player data on the way; coins, tickets and rewards by key stay with the backend until they are taken.
class MailGet final : public ServerConnector {
 public:
  enum class Type : int32_t {
    MailListGet,
    BadgeGet,  ///< how many there are is enough
  };
  static constexpr size_t HISTORY_MAX = 250;

  /// Whoever receives it marks it here, for everyone who shows it.
  struct Mail {
    /// The gift's entity in the player data; null for a gift that the backend holds, which has an `inventoryID` instead.
    std::shared_ptr<MailEntity> entity;
    int64_t inventoryID = -1;
    int32_t itemID = -1, numItems = 0;
    std::string title, detail;
    /// Unix seconds. 0: it stays; it still waits.
    int64_t createDate = 0, expirationDate = 0, receivedDate = 0;
    RewardRoute route{};
    /// Tells apart what came in the same second.
    int32_t uniqueNo = 0;
  };
  using Mails = std::vector<std::shared_ptr<Mail>>;

  explicit MailGet(Type type) : ServerConnector("MailGet", ApiType::MailGet), f_type(type) {}
  static ErrorInfo::Table CustomErrorInfos();

  Mails mailList, receivedMailList;

 private:
  void OnStartConnect() override;
  void ReadPage(int32_t page);
  void Sort();
  void BindTexts();
  void AddGachaItem(const KvSystem::Inventory& gift);
  void AddMail(const KvSystem::Inventory& gift);
  void RemoveExpired();
  void SetAnswer();

  const Type f_type;
  std::vector<KvSystem::Inventory> f_inventories;
  /// What stays with the backend.
  std::vector<KvSystem::Inventory> f_achievements, f_currencies;
};

/// Takes one mail out of the present box, or all that may be taken together and for which there is room.
class MailReceive final : public ServerConnector {
 public:
  enum CustomErrorId : int32_t {
    CUSTOM_ERROR_MAIL_NO_EXIST_ALL,
    CUSTOM_ERROR_MAIL_NO_EXIST,
    CUSTOM_ERROR_MAIL_EXPIRED,
    CUSTOM_ERROR_MAIL_ITEM_POSSESSION_OVER,
  };

  explicit MailReceive(std::shared_ptr<MailGet::Mail> mail) : MailReceive(MailGet::Mails{std::move(mail)}, false) {}
  explicit MailReceive(MailGet::Mails mailList) : MailReceive(std::move(mailList), true) {}
  static ErrorInfo::Table CustomErrorInfos();

  /// What came of the gifts that were in the player data.
  AfterAcquisitionInfo afterAcquisitionInfo;

 private:
  MailReceive(MailGet::Mails mailList, bool several)
      : ServerConnector("MailReceive", ApiType::MailReceive), f_mailList(std::move(mailList)), f_several(several) {}
  enum : int32_t { HANDRING_NO_CONFIRMED_BOOST_ITEM = 0 };

  void OnStartConnect() override;
  void OnInterruptHandling(int32_t handlingNo) override;
  void ReceiveAll();
  void Receive(MailGet::Mail& mail);
  void AddHistory(const MailGet::Mail& mail);

  const MailGet::Mails f_mailList;
  const bool f_several;
};

}  // namespace Orvane::Network::Connector
