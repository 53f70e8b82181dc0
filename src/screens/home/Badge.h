#pragma once

#include "backend/requests/AsyncServerConnector.h"
#include "masterdata/Gachas.h"

#include <map>
#include <set>
#include <vector>

namespace Orvane {

class MenuSprite;

/// How much is new to the player, and where: what the marks on home's buttons count. What the player owns is counted when
/// somebody asks; what only the backend knows is kept here by the requests that learn it, and asked for in each hour; what
/// friends have sent, in each minute.
class Badge final : public AsyncServerConnector {
 public:
  enum class Category : int32_t { Home, Friend, Game, Shop, Team, OtherMenu };
  using DrawType = GachaInfo::DrawType;
  /// Seconds for which a count of mails is good.
  static constexpr int64_t MAIL_UPDATE_INTERVAL_TIME = 3600;
  /// For a mark without a number.
  static constexpr int32_t SOMETHING = -1;

  /// The red mark on a button: "!" for -1, nothing for 0.
  static void SetMark(MenuSprite& menuSprite, std::string_view buttonName, int32_t num);

  /// The player is logged in: from now on the backend can be asked.
  void EnableAsyncSereverConnection() { f_asyncSereverConnectionEnabled = true; }
  void OnUpdate() override;

  bool IsUpdated(Category category) const;

  // Mails and friends
  void UpdateUnreadMails(int32_t numUnreadMails, int64_t updateTime);
  void SetNumUnreadMails(int32_t numUnreadMails) { f_numUnreadMails = numUnreadMails; }
  void AddNumUnreadMails(int32_t numUnreadMails) { f_numUnreadMails += numUnreadMails; }
  int32_t GetNumUnreadMails() const { return f_numUnreadMails; }
  /// The count is out of date.
  bool IsUpdaetUnreadMail(int64_t time) const { return f_mailLastUpdateTime + MAIL_UPDATE_INTERVAL_TIME < time; }
  void SetNumReceivedFriendRequests(int32_t numReceivedFriendRequests) {
    f_numReceivedFriendRequests = numReceivedFriendRequests;
  }
  int32_t GetNumReceivedFriendRequests() const { return f_numReceivedFriendRequests; }

  /// Friends have sent something to do with invitations, or one waits for the player's answer.
  bool IsFriendInvitationMessageReceived() const { return f_friendInvitationMessageReceived; }
  /// It has been dealt with. The next look may find more.
  void ResetFriendInvitationMessageReceived() { f_friendInvitationMessageReceived = false; }
  /// A friend has come by the player's invitation, or it has earned something.
  bool IsFriendInvitationUpdated() const;

  /// The IDs that the news list holds now.
  void UpdateInformations(std::vector<int32_t> informationIDList) { f_infomationIDList = std::move(informationIDList); }
  int32_t GetNumNewInformations() const;

  // The lottery. `None` stands for any kind of draw; a stock of -1 has no limit.
  bool IsFreeGacha(int32_t gachaID, DrawType drawType) const;
  void UpdateFreeGacha(int32_t gachaID, DrawType drawType, bool free);
  /// True for a lottery that nobody has asked about.
  bool ExistGachaStock(int32_t gachaID, DrawType drawType) const;
  void UpdateGachaStock(int32_t gachaID, DrawType drawType, int32_t stock) { f_gachaStockDictionary[gachaID][drawType] = stock; }
  /// The player owns a ticket for one.
  bool ExistGachaTicketPossession() const;
  /// There is one of which the player has no record.
  bool ExistNewGacha() const;

  /// How many of today's missions are left. Empty once all are done.
  static std::string GetDailyMissionGuide();

  // What the player owns
  int32_t GetNumArrivedClubGifts() const;
  int32_t GetNumNewStickers() const;
  /// Pages of the book of characters that wait to be rewarded.
  int32_t GetNumNotReceivedCharacterBookRewards() const;
  int32_t GetChanceGameFreePlayCount() const;
  int32_t GetNumNewPickUpSeries() const;
  bool ExistNewCharacter() const;
  bool ExistNewCoach() const;
  bool ExistNewManager() const;
  bool ExistNewFormation() const;
  bool ExistNewTactics() const;
  /// What a shop sells and the player has not looked at.
  int32_t GetNumNewShopItems(int32_t shopID) const;
  bool ExistNewShopItem() const;

 private:
  void CheckFriendInvitation();
  void UpdateGacha();
  static void LoadShops();

  bool f_asyncSereverConnectionEnabled = false;
  /// The hour of the last refresh, counted from the beginning of all time.
  int64_t f_lastConnectedHour = -1;
  int64_t f_lastConnectedTimeOf1Minute = 0;
  InfoPtr f_serverConnectInfoFriendInvite;
  bool f_friendInvitationMessageReceived = false;
  /// What happens to a lottery after the first look is known from its draws.
  std::set<int32_t> f_lastGachaIDList;
  int32_t f_numUnreadMails = 0, f_numReceivedFriendRequests = 0;
  int64_t f_mailLastUpdateTime = 0;
  std::vector<int32_t> f_infomationIDList;
  std::map<int32_t, std::vector<DrawType>> f_freeGachaDictionary;
  std::map<int32_t, std::map<DrawType, int32_t>> f_gachaStockDictionary;
};

}  // namespace Orvane
