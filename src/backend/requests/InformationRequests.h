#pragma once

#include "backend/requests/CommonRequests.h"
#include "framework/DefineTypes.h"

#include <memory>
#include <vector>

namespace Orvane::Network::Connector {

/// The game's news, the newest ones that the backend has, or the address of the page with all of them.
class InformationGet final : public ServerConnector {
 public:
  enum class Type : int32_t { Normal, TopURLOnly };
  struct Information {
    int32_t ID = -1;
    Define::InformationType type{};
    /// The picture is one of the game's, or has a web address.
    std::string title, textureURL;
    int64_t openUnixTime = 0;
    /// When the event is on that it tells of. May be empty.
    std::string eventOpenDateText;
    bool read = false;
    /// Its page is one that others show too.
    std::string originalTemplateName;
    std::string uniqueKey;
  };
  using Informations = std::vector<std::shared_ptr<Information>>;

  /// Forced: what was kept of the list is out of date.
  explicit InformationGet(Type type = Type::Normal, bool forceUpdated = false);
  static ErrorInfo::Table CustomErrorInfos();

  std::string topURL;
  Informations informationList;

 private:
  void OnStartConnect() override;
  void OnListed(const engine::Json& reply);

  const Type f_type;
};

/// The address of the page of one piece of news. One out of the list counts as read with it.
class InformationDetailURLGet final : public URLGet {
 public:
  explicit InformationDetailURLGet(std::shared_ptr<InformationGet::Information> information);
  explicit InformationDetailURLGet(std::string keyName)
      : URLGet(Page::Information, std::move(keyName), "InformationDetailURLGet") {}

 private:
  void OnFound() override;

  const std::shared_ptr<InformationGet::Information> f_information;
};

/// Counts the unread mails anew, unless that was done within the last hour.
class NotificationFooterCountGet : public ServerConnector {
 public:
  NotificationFooterCountGet() : NotificationFooterCountGet("NotificationFooterCountGet") {}

 protected:
  explicit NotificationFooterCountGet(std::string_view name) : ServerConnector(name, ApiType::NotificationCountGet) {}

 private:
  void OnStartConnect() override;
  virtual void OnMailsCounted() { SetSuccess(); }
};

/// Counts the same, and the news.
class NotificationHomeCountGet final : public NotificationFooterCountGet {
 public:
  enum class ConnectType : int32_t { Normal, MailGetOnly };
  explicit NotificationHomeCountGet(ConnectType connectType)
      : NotificationFooterCountGet("NotificationHomeCountGet"), f_connectType(connectType) {}

 private:
  void OnMailsCounted() override;

  const ConnectType f_connectType;
};

}  // namespace Orvane::Network::Connector
