#pragma once

#include "backend/requests/OtherPlayers.h"

#include <functional>

namespace Orvane {
enum class HadoopLogType : int32_t;
struct FriendLimitInfo;
}

/// Friends, those who want to be, and those whom the player does not want to meet. Lists of players may be an hour old;
/// whatever changes one drops what is kept of it.
namespace Orvane::Network::Connector {

/// All friends, and what they have published of themselves, unless only the limit is asked for.
class FriendGet final : public ServerConnector {
 public:
  static constexpr int32_t PAGE_ITEM_NUM = 50;
  using Type = BasePlayerDataGet::Type;

  FriendGet(bool forcedUpdate, bool playerDataRead, Type type = Type::Friend);
  static void ClearCache();
  static ErrorInfo::Table CustomErrorInfos();
  bool IsFriend(int32_t playerID) const;

  const FriendLimitInfo* friendLimitInfo = nullptr;
  std::vector<std::shared_ptr<Player>> friendList;

 private:
  void OnStartConnect() override;
  void Restart();
  void GetPage(int32_t pageNo);
  void GetPlayerData();

  const bool f_playerDataRead;
  const Type f_type;
  std::vector<int32_t> f_friendIDList;
  bool f_repeated = false;
};

/// The backend refuses to do again what it has done. When that was done by the try before, whose answer got lost, all is well.
class SecondTry {
 public:
  /// To be told of each failure.
  bool FindsItDone(const ErrorCode& code);

 private:
  bool f_unheard = false;
};

/// One call about another player, after which some lists are out of date.
class FriendAction : public ServerConnector {
 protected:
  /// `told` is what the log hears of it.
  FriendAction(std::string_view name, ApiType apiType, KvSystem::TalliskCall call, std::vector<std::string_view> staleLists,
               HadoopLogType logType, std::vector<engine::Json> told)
      : ServerConnector(name, apiType), f_call(std::move(call)), f_staleLists(std::move(staleLists)), f_logType(logType),
        f_told(std::move(told)) {}
  virtual void OnDone() {}

 private:
  void OnStartConnect() override;

  const KvSystem::TalliskCall f_call;
  const std::vector<std::string_view> f_staleLists;
  const HadoopLogType f_logType;
  const std::vector<engine::Json> f_told;
  SecondTry f_secondTry;
};

class FriendDelete final : public FriendAction {
 public:
  explicit FriendDelete(int32_t playerID);
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnDone() override;

  const int32_t f_playerID;
};
class FriendRequestSend final : public FriendAction {
 public:
  explicit FriendRequestSend(int32_t playerID);
  static ErrorInfo::Table CustomErrorInfos();
};
class FriendRequestAccept final : public FriendAction {
 public:
  explicit FriendRequestAccept(int32_t playerID);
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnDone() override;
};
class BlackListRemove final : public FriendAction {
 public:
  explicit BlackListRemove(int32_t playerID);
  static ErrorInfo::Table CustomErrorInfos();
};

/// Ends requests one by one. Of several, that have expired, some may be gone already.
class FriendRequestRemoval : public ServerConnector {
 protected:
  using MakeCall = KvSystem::TalliskCall (*)(int32_t playerID);
  FriendRequestRemoval(std::string_view name, ApiType apiType, MakeCall makeCall, std::string_view list,
                       std::vector<int32_t> playerIDList, bool expired)
      : ServerConnector(name, apiType), f_makeCall(makeCall), f_list(list), f_playerIDList(std::move(playerIDList)),
        f_expired(expired) {}
  virtual void OnRemoved() {}

 private:
  void OnStartConnect() override;
  void RemoveNext();
  void Go();

  const MakeCall f_makeCall;
  const std::string_view f_list;
  const std::vector<int32_t> f_playerIDList;
  const bool f_expired;
  size_t f_counter = 0;
  SecondTry f_secondTry;
};
/// What the player has received.
class FriendRequestRefuse final : public FriendRequestRemoval {
 public:
  explicit FriendRequestRefuse(int32_t playerID) : FriendRequestRefuse({playerID}, false) {}
  explicit FriendRequestRefuse(std::vector<int32_t> expiredPlayerIDList)
      : FriendRequestRefuse(std::move(expiredPlayerIDList), true) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  FriendRequestRefuse(std::vector<int32_t> playerIDList, bool expired);
  void OnRemoved() override;
};
/// What the player has sent.
class FriendRequestDelete final : public FriendRequestRemoval {
 public:
  explicit FriendRequestDelete(int32_t playerID) : FriendRequestDelete({playerID}, false) {}
  explicit FriendRequestDelete(std::vector<int32_t> expiredPlayerIDList)
      : FriendRequestDelete(std::move(expiredPlayerIDList), true) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  FriendRequestDelete(std::vector<int32_t> playerIDList, bool expired);
};

/// A page of requests, once all those that are older than a month have been ended.
class FriendRequestPage : public ServerConnector {
 public:
  static constexpr int32_t PAGE_ITEM_NUM = 30;

  std::vector<std::shared_ptr<Player>> friendRequestList;
  /// On all pages.
  int32_t num = 0;
  bool isFriendExpired(int32_t playerID) const;

 protected:
  FriendRequestPage(std::string_view name, ApiType apiType, int32_t pageNo, bool playerDataRequested)
      : ServerConnector(name, apiType), f_specifiedPageNo(pageNo), f_playerDataRequested(playerDataRequested) {}
  virtual KvSystem::TalliskCall MakeCall(int32_t pageNo) const = 0;
  virtual void OnPageRead() {}
  /// Then calls `next`.
  virtual void RemoveExpired(const std::vector<int32_t>& playerIDList, std::function<void()> next) = 0;

 private:
  void OnStartConnect() override;
  void Check(int32_t pageNo);
  void ReadPage();

  const int32_t f_specifiedPageNo;
  const bool f_playerDataRequested;
  std::vector<int32_t> f_expiredPlayerIDList;
};
class FriendReceivedRequestGet final : public FriendRequestPage {
 public:
  FriendReceivedRequestGet(int32_t pageNo, bool playerDataRequested);
  static void ClearCache();
  static ErrorInfo::Table CustomErrorInfos();

 private:
  KvSystem::TalliskCall MakeCall(int32_t pageNo) const override;
  void OnPageRead() override;
  void RemoveExpired(const std::vector<int32_t>& playerIDList, std::function<void()> next) override;
};
class FriendSentRequestGet final : public FriendRequestPage {
 public:
  explicit FriendSentRequestGet(int32_t pageNo);
  static void ClearCache();
  static ErrorInfo::Table CustomErrorInfos();

 private:
  KvSystem::TalliskCall MakeCall(int32_t pageNo) const override;
  void RemoveExpired(const std::vector<int32_t>& playerIDList, std::function<void()> next) override;
};

/// Finds players by one of three ways.
class FriendSearch : public ServerConnector {
 public:
  static ErrorInfo::Table CustomErrorInfos();

  std::vector<std::shared_ptr<Player>> playerList;

 protected:
  explicit FriendSearch(std::string_view name) : ServerConnector(name, ApiType::FriendSearch) {}
  void Search(std::string searchKeyName, std::string searchText);
};
class FriendSearchID final : public FriendSearch {
 public:
  explicit FriendSearchID(int32_t playerID) : FriendSearch("FriendSearchID"), f_playerID(playerID) {}

 private:
  void OnStartConnect() override;

  const int32_t f_playerID;
};
class FriendSearchName final : public FriendSearch {
 public:
  explicit FriendSearchName(std::string playerName) : FriendSearch("FriendSearchName"), f_playerName(std::move(playerName)) {}

 private:
  void OnStartConnect() override;

  const std::string f_playerName;
};
/// Whoever has played since the last change of the game's friend search.
class FriendSearchRecommendation final : public FriendSearch {
 public:
  FriendSearchRecommendation() : FriendSearch("FriendSearchRecommendation") {}

 private:
  void OnStartConnect() override;
};

class BlackListGet final : public ServerConnector {
 public:
  enum class Type : int32_t { Default, ListCountGet };
  static constexpr int32_t PAGE_ITEM_NUM = 30;

  BlackListGet(int32_t pageNo, Type type)
      : ServerConnector("BlackListGet", ApiType::BlackListGet), f_pageNo(pageNo), f_type(type) {}
  static void ClearCache();
  static ErrorInfo::Table CustomErrorInfos();

  std::vector<std::shared_ptr<Player>> playerList;
  int32_t num = 0;

 private:
  void OnStartConnect() override;

  const int32_t f_pageNo;
  const Type f_type;
};
class BlackListRegister final : public ServerConnector {
 public:
  explicit BlackListRegister(int32_t playerID)
      : ServerConnector("BlackListRegister", ApiType::BlackListRegister), f_playerID(playerID) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;

  const int32_t f_playerID;
};

/// Before the friends' screens open: who is still a friend, who wants to be, and the stamina that friends have sent.
class FriendReadyUp final : public ServerConnector {
 public:
  FriendReadyUp() : ServerConnector("FriendReadyUp", ApiType::FriendReadyUp) {}
  static ErrorInfo::Table CustomErrorInfos();

  std::vector<std::shared_ptr<Player>> friendList;
  /// What came in.
  int32_t stamina = 0;

 private:
  void OnStartConnect() override;
  void ForgetFormerFriends();
  void GetPresents();
  void TakePresents(const engine::Json& reply);
};

/// Gives stamina to friends, one each a day and so many in all. It costs the player nothing.
class FriendStaminaPresent final : public ServerConnector {
 public:
  enum CustomError : int32_t { CUSTOM_ERROR_ID_EXCEEDED_SENT_COUNT, CUSTOM_ERROR_ID_NOT_EXITS, CUSTOM_ERROR_ID_ALREADY_SENT };

  explicit FriendStaminaPresent(int32_t playerID);
  /// To as many as the day allows, who played last first.
  explicit FriendStaminaPresent(std::vector<std::shared_ptr<Player>> friendList);
  static ErrorInfo::Table CustomErrorInfos();

  static int32_t GetSentPresentCount();
  static int32_t GetReceivedPresentCount();
  /// That are left for today.
  static int32_t GetSendPresentLimitCount();

  int32_t numSents = 0;

 private:
  void OnStartConnect() override;

  const bool f_single;
  std::vector<int32_t> f_playerIDList;
};

/// Fills what is kept of the lists, so that the screens open at once.
class FriendCache final : public ServerConnector {
 public:
  enum class List : int32_t { Friends, SentRequests, BlackList };
  explicit FriendCache(List list);

 private:
  void OnStartConnect() override { GetPage(1); }
  void GetPage(int32_t pageNo);

  const List f_list;
};

}  // namespace Orvane::Network::Connector
