/*
 * Works out the numbers behind the marks and asks the backend for what they need. OnUpdate drives
 * it: this class sends nothing from there until the connection is enabled, then it checks friend
 * invitations by the minute, and friend requests, lotteries and shops by the hour. The counting
 * methods read the player's save and the master data at each call, while mails, friends and
 * lotteries rest on values kept here. The two lottery maps have different defaults: an unknown
 * lottery is not free, but has stock.
 */
#include "screens/home/Badge.h"

#include "backend/requests/CommonRequests.h"
#include "backend/requests/FriendInvitation.h"
#include "backend/requests/FriendRequests.h"
#include "backend/requests/GachaRequests.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Shops.h"
#include "player/CharacterEntity.h"
#include "player/FriendEntities.h"
#include "player/ItemEntities.h"
#include "player/MailEntities.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/ShopListing.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/records/MissionChecker.h"
#include "rules/Flags.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

template <class Dictionary>
int32_t CountNew(const Dictionary& dictionary) {
  return static_cast<int32_t>(
      std::ranges::count_if(dictionary, [](const auto& entry) { return entry.second->brandNew.value(); }));
}

}  // namespace

void Badge::SetMark(MenuSprite& menuSprite, std::string_view buttonName, int32_t num) {
  const bool shown = num != 0 && Flags().tutorialFinished && Flags().notifyMarkEnabled;
  menuSprite.SetShown(shown, {"notice", buttonName});
  if (!shown) return;
  // 99 is written out; from 100 on, notice_max takes the place of the number. SOMETHING is -1 and
  // so does not count as many.
  const bool many = num >= 100;
  menuSprite.SetShown(many, {"notice_max", buttonName});
  menuSprite.SetShown(!many, {"text_value", buttonName});
  if (!many) menuSprite.SetText(num == SOMETHING ? "!" : std::to_string(num), {"text_value", buttonName});
}

void Badge::OnUpdate() {
  AsyncServerConnector::OnUpdate();
  if (!f_asyncSereverConnectionEnabled) return;
  CheckFriendInvitation();
  // With each new hour of the clock.
  const int64_t hour = Work().GetUnixTime() / 3600;
  // Hours are counted whole, so the refresh falls on the turn of the hour and not an hour after
  // the last one: at 7199 seconds the hour is 1, at 7200 it is 2.
  if (hour == f_lastConnectedHour) return;
  using namespace Network::Connector;
  // -1 stands only before the first refresh, so this goes out once; it has to be tested before the
  // next line overwrites it.
  if (f_lastConnectedHour == -1) RequestToServerAsync(Network::MakeRequest<PushNotificationStatusGet>(true));
  f_lastConnectedHour = hour;
  RequestToServerAsync(Network::MakeRequest<FriendReceivedRequestGet>(1, false));
  UpdateGacha();
  LoadShops();
}

bool Badge::IsUpdated(Category category) const {
  switch (category) {
    case Category::Home:
      return f_numUnreadMails != 0 || Work().missionChecker->GetClearedMissionNum() != 0 ||
             MissionChecker::GetClearedBeginnersGuideNum() != 0 || GetNumArrivedClubGifts() != 0;
    case Category::Friend: return f_numReceivedFriendRequests != 0;
    case Category::Game: return GetNumNewPickUpSeries() > 0;
    case Category::Shop: return ExistNewShopItem();
    case Category::Team:
      return ExistNewCharacter() || ExistNewManager() || ExistNewCoach() || ExistNewFormation() || ExistNewTactics();
    case Category::OtherMenu: return GetNumNewStickers() > 0 || GetChanceGameFreePlayCount() != 0;
    default: return false;
  }
}

void Badge::UpdateUnreadMails(int32_t numUnreadMails, int64_t updateTime) {
  f_numUnreadMails = numUnreadMails;
  f_mailLastUpdateTime = updateTime;
}

void Badge::CheckFriendInvitation() {
  const int64_t now = Work().GetUnixTime();
  // The stored time begins at 0, so the first check needs no wait. It is stamped only after all
  // the tests have passed: while the event is closed they run again at each update, and the
  // request goes out as soon as it opens.
  if (now - f_lastConnectedTimeOf1Minute < 60 || !Flags().friendInviteReleased) return;
  if (f_serverConnectInfoFriendInvite != nullptr && f_serverConnectInfoFriendInvite->IsConnecting()) return;
  if (!WorkArea::IsEventOpening(Define::FRIEND_INVITATION_EVENT_ID_RECEIVE_REWARDS)) return;
  f_lastConnectedTimeOf1Minute = now;
  const auto check = Network::MakeRequest<Network::Connector::FriendInvitationMessageArrivedCheck>();
  // The info is kept to see whether the request is still under way, so that two do not overlap.
  // The callback holds the request because the answer is read from it; a failure leaves the last
  // answer standing.
  f_serverConnectInfoFriendInvite =
      RequestToServerAsync(check, CallbackMethodConnectEnded::Weak(this, [this, check](bool success, Network::ErrorType) {
                             if (success) f_friendInvitationMessageReceived = check->messageReceived;
                           }));
}

bool Badge::IsFriendInvitationUpdated() const {
  const FriendInvitationEntity& campaign = *PlayerSave().friendInvitation;
  return campaign.numShownReceivedRewards != campaign.numRewardReceivedFriends ||
         std::ranges::any_of(PlayerSave().invitedFriendDictionary, [](const auto& entry) {
           // The statuses are compared by number, so those that follow MissionChallenging must
           // stay behind it in the enum.
           return entry.second->status >= +InvitedFriendEntity::Status::MissionChallenging && entry.second->statusUpdated;
         });
}

int32_t Badge::GetNumNewInformations() const {
  return static_cast<int32_t>(
      std::ranges::count_if(f_infomationIDList, [](int32_t ID) { return !PlayerSave().informationDictionary.Contains(ID); }));
}

// The lottery

bool Badge::IsFreeGacha(int32_t gachaID, DrawType drawType) const {
  const auto free = f_freeGachaDictionary.find(gachaID);
  if (free == f_freeGachaDictionary.end()) return false;
  return drawType == DrawType::None ? !free->second.empty() : std::ranges::find(free->second, drawType) != free->second.end();
}

void Badge::UpdateFreeGacha(int32_t gachaID, DrawType drawType, bool free) {
  std::vector<DrawType>& drawTypes = f_freeGachaDictionary[gachaID];
  // Removing first keeps a draw type from standing in the list twice. The list may end up empty,
  // which IsFreeGacha takes as nothing free.
  std::erase(drawTypes, drawType);
  if (free) drawTypes.push_back(drawType);
}

bool Badge::ExistGachaStock(int32_t gachaID, DrawType drawType) const {
  const auto stocks = f_gachaStockDictionary.find(gachaID);
  if (stocks == f_gachaStockDictionary.end()) return true;
  // A stock of -1 counts, being other than 0: with 0 for one draw and -1 for another, the lottery
  // still has stock.
  if (drawType == DrawType::None) return std::ranges::any_of(stocks->second, [](const auto& stock) { return stock.second != 0; });
  const auto stock = stocks->second.find(drawType);
  return stock == stocks->second.end() || stock->second != 0;
}

bool Badge::ExistGachaTicketPossession() const {
  const RecordList<ItemInfo>* tickets = Data::GetGachaTicketInfoList();
  return tickets != nullptr && std::ranges::any_of(*tickets, [](const ItemInfo* ticket) { return Reward::GetNumPossessions(ticket->ID) > 0; });
}

bool Badge::ExistNewGacha() const {
  return std::ranges::any_of(Data::GetGachaInfoList(true, false, 0),
                             [](const GachaInfo* gacha) { return !PlayerSave().gachaDictionary.Contains(gacha->ID); });
}

void Badge::UpdateGacha() {
  using Network::Connector::GachaGet;
  for (const GachaInfo* gacha : Data::GetGachaInfoList(true, false, 0)) {
    const bool purchased = gacha->type == Define::GachaType::Normal || gacha->type == Define::GachaType::Event ||
                           gacha->type == Define::GachaType::Weekly;
    // The insert both tests and marks, so a lottery that has been asked about is passed over in
    // later hours. The ID goes in before the answer is there; a failure takes it out again, and
    // the next hour's pass asks once more.
    if (!purchased || !f_lastGachaIDList.insert(gacha->ID).second) continue;
    RequestToServerAsync(Network::MakeRequest<GachaGet>(gacha->ID, GachaGet::Type::FreeCheck, true),
                         CallbackMethodConnectEnded::Weak(this, [this, ID = gacha->ID](bool success, Network::ErrorType) {
                           if (!success) f_lastGachaIDList.erase(ID);
                         }));
  }
}

std::string Badge::GetDailyMissionGuide() {
  const int32_t left = Work().missionChecker->GetUnclearedDailyMissionNum();
  return left == 0 ? "" : engine::Replace(Data::GetText("DAILY_MISSION_LEFT_NUM", false), "${0}", engine::ToText(left));
}

// The shops

void Badge::LoadShops() {
  // A null list marks a shop whose goods are not there yet. Those shops go into one request, and
  // once their lists exist the hourly call passes them by.
  std::vector<int32_t> unread;
  for (const ShopInfo* shop : Data::GetShopInfoList(false, 0))
    if (Data::GetShopItemInfoList(shop->ID) == nullptr) unread.push_back(shop->ID);
  if (!unread.empty()) Data::LoadGroupOfShopItem(unread, {});
}

int32_t Badge::GetNumNewShopItems(int32_t shopID) const {
  const ShopInfo* shop = Data::GetShopInfo(shopID);
  return shop != nullptr ? ShopListing::CountNew(*shop, Work().GetUnixTime()) : 0;
}

bool Badge::ExistNewShopItem() const {
  return std::ranges::any_of(Data::GetShopInfoList(false, 0), [this](const ShopInfo* shop) { return GetNumNewShopItems(shop->ID) > 0; });
}

// What the player owns

int32_t Badge::GetNumArrivedClubGifts() const {
  // Arrival is judged against the present time, so the count can rise without any word from the
  // backend.
  return static_cast<int32_t>(
      std::ranges::count_if(PlayerSave().club->gifts, [](const auto& gift) { return gift.IsArrived(Work().GetUnixTime()); }));
}

int32_t Badge::GetNumNewStickers() const { return CountNew(PlayerSave().stickerDictionary); }
bool Badge::ExistNewCharacter() const { return CountNew(PlayerSave().characterDictionary) > 0; }
bool Badge::ExistNewCoach() const { return CountNew(PlayerSave().coachDictionaey) > 0; }
bool Badge::ExistNewManager() const { return CountNew(PlayerSave().managerDictionaey) > 0; }
bool Badge::ExistNewFormation() const { return CountNew(PlayerSave().formationDictionary) > 0; }
bool Badge::ExistNewTactics() const { return CountNew(PlayerSave().tacticsDictionary) > 0; }

int32_t Badge::GetNumNotReceivedCharacterBookRewards() const {
  return static_cast<int32_t>(std::ranges::count_if(PlayerSave().characterDictionary, [](const auto& entry) {
    const CharacterBookInfo* book = Data::GetCharacterBookInfo(entry.first);
    // Only the first mission of the book is looked at, so missionInfos must not be empty. A
    // character without a book, or without a record of that mission, is not counted.
    const auto* mission =
        book == nullptr ? nullptr : PlayerSave().characterBookMissionDictionary.Find(book->missionInfos.front().missionID);
    return mission != nullptr && (*mission)->achieved && (*mission)->clearDate < 1;
  }));
}

int32_t Badge::GetChanceGameFreePlayCount() const {
  int32_t count = 0;
  for (const ChanceGameInfo* game : Data::GetChanceGameInfoList(false, 0)) {
    const auto* played = PlayerSave().chanceGameDictionary.Find(game->ID);
    // Each game is floored at 0, so one played beyond its free count takes nothing from the
    // others: 3 free with 1 played gives 2, 1 free with 2 played gives 0, and the sum is 2.
    count += std::max(0, game->freePlayCount - (played != nullptr ? (*played)->freePlayCount.value() : 0));
  }
  return count;
}

int32_t Badge::GetNumNewPickUpSeries() const {
  return static_cast<int32_t>(
      std::ranges::count_if(Data::GetSeriesInfoList(Define::Series::None, false, 0), [](const SeriesInfo* series) {
        // The test for an empty area list comes before front(), which needs an entry. The first
        // area alone decides: once the player has a record of it, the series is no longer new.
        return series->series == Define::Series::PickUp && !series->areaInfoList.empty() &&
               !PlayerSave().areaDictionary.Contains(series->areaInfoList.front()->ID);
      }));
}

}  // namespace Orvane
