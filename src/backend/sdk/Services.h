/*
 * Gives typed functions for the backend's operations, so that callers need not spell entry names
 * or build JSON. Each service function returns a TalliskCall, the entry with its parameters as
 * text, and has no effect until that is sent. The criteria and info structs bundle arguments;
 * Parameters puts their members next to the plain arguments, leaves out an optional value that is
 * empty and writes an absent list as null. Since the calls are made from the declarations, the
 * names of services, functions and arguments are part of what the backend receives and cannot be
 * changed freely.
 */
#pragma once

#include "backend/Optional.h"
#include "backend/sdk/TalliskCall.h"

#include <map>

/// Every operation of the backend: a class for each service, a function for each operation. They only name the call;
/// `Send()` makes it. tools/services.py reads this header: it makes the calls out of the declarations, with a parameter for
/// each argument, and the list of entries that the local service answers. A new operation is one new line here.
namespace KvSystem {

/// The entry of an operation, where it is not called after its function.
#define ENTRY(name)

// The values are sent as numbers, so UPDATED_AT_DESC goes out as 8, and they must not be
// renumbered. Other services take their order as a plain int32_t, for which these values need not
// hold.
enum class TalliskSearchOrder : int32_t { NONE = 0, KEY_ASC = 1, KEY_DESC = 2, UPDATED_AT_ASC = 4, UPDATED_AT_DESC = 8 };

// What some operations take in one piece. Its members are parameters beside the others.
struct TalliskPlayerCriteria {
  // A search sets only the members it goes by; the optional ones left empty are not sent.
  OptionalText Key, EqualTo;
  // Optional, so that a bound of 0 differs from no bound at all.
  std::optional<int32_t> NumberFrom, NumberTo;
  OptionalText StringStartsWith;
  bool OnlyFriends = false, ExcludeAccountBan = false;
};
// Type and SearchOp have no absent state, so 0 is a real choice here and not a missing one.
struct TalliskSharedResourceSearchCriteria {
  int32_t Type = 0;
  OptionalText ResourceValue;
  int32_t SearchOp = 0;
};
// Only Label and MasterGroupName can be absent. A caller who does not set CurrencyId and
// ProductType asks for 0.
struct TalliskProductCriteria {
  int32_t CurrencyId = 0;
  std::optional<int32_t> Label;
  int32_t ProductType = 0;
  OptionalText MasterGroupName;
};
struct TalliskInventoryCriteria {
  bool OnlyUnreceived = false;
  // Minus one is none of the constants in KvSystem::InventoryType, which run from 100 to 113, so
  // an untouched Type names none of them.
  int32_t Type = -1;
  // Left absent it is sent as null, unlike an absent number, which is not sent.
  OptionalList<int32_t> Types;
};
// With Label empty the record adds nothing, and GetMessageQueues carries ipp alone.
struct TalliskMessageCriteria {
  std::optional<int32_t> Label;
};
// No member starts with a value, so an untouched record leaves just page and ipp in the call.
// AutoAccept is an optional number: 0 and absent are two different searches. The order travels in
// the record, whereas TalliskBbs::GetThreads takes it as arguments.
struct TalliskGuildCriteria {
  OptionalText Name;
  std::optional<int32_t> PointFrom, PointTo, GuildPolicyId, MasterPlayerId, AutoAccept, SortKey, SortOrder;
};
struct TalliskBbsThreadCriteria {
  int32_t Op = 0, ThreadOwnerId = 0;
  OptionalText ThreadGroup;
  bool ExcludeBlockedThreads = false;
};
struct TalliskBbsCommentCriteria {
  int32_t WriterId = 0;
  bool ExcludeDeleted = false;
};
// Serves both CreateThread and UpdateThread. The numbers have no absent state: an update that sets
// only Title still holds MaxComments 0 and ExpireDays 0, so fill in the numbers that the thread is
// to have.
struct TalliskBbsThreadInfo {
  OptionalText Title, Detail, ThreadGroup, Extra;
  int32_t MinCommentBytes = 0, MaxCommentBytes = 0, MaxComments = 0, ExpireDays = 0, ThreadScore = 0;
  OptionalList<int32_t> ReadPlayerIds, WritePlayerIds, UpdatePlayerIds;
  int32_t ApplyOwnerBlacklist = 0;
};
// ReplyTo is a plain number, so a comment that sets no target holds 0.
struct TalliskBbsCommentInfo {
  OptionalText Content, Nickname, Extra;
  int32_t ReplyTo = 0;
  bool Sage = false;
};
// Used in a list, where each record becomes an object of its own; thus one call can ask for
// several players with different counters.
struct TalliskPlayerCounterCriteria {
  int32_t PlayerId = 0;
  OptionalList<std::string> PlayerCounterMasterNames;
};
// CountDelta is a difference, not the new total: a counter that is to go from 5 to 8 takes 3.
struct TalliskPlayerCounterInfo {
  int32_t PlayerId = 0;
  OptionalText PlayerCounterMasterName;
  int32_t CountDelta = 0;
};
// Its members stand beside entityId and damage in AttackRaidbossAndSave. The record is not
// optional there, so an attack without an effect holds three zeros.
struct TalliskRaidbossEffectData {
  int32_t EffectId = 0, NumberOfTimes = 0, DurationSeconds = 0;
};
struct TalliskPushNotificationPayload {
  OptionalText Message;
  // Optional, so that 0 can be told from no value. The same goes for the badge, which iOS removes
  // at 0.
  std::optional<int32_t> TimeToLive;
  OptionalText IOSCategory;
  std::optional<int32_t> IOSBadgeNumber;
  OptionalText IOSSoundPath, AndroidMessageTitle, AndroidCollapseKey, AndroidLargeIconName, AndroidLargeIconUrl, AndroidSmallIconName, Extras;
};
// Not interchangeable with TalliskPushNotificationPayload, although many members agree: this one
// has an attachment for iOS and a channel for Android, and one icon name in place of three icon
// members.
struct TalliskFCMPushNotificationPayload {
  OptionalText Message;
  std::optional<int32_t> TimeToLive;
  OptionalText IOSCategory;
  std::optional<int32_t> IOSBadgeNumber;
  OptionalText IOSSoundPath, IOSMediaAttachment, AndroidMessageTitle, AndroidCollapseKey, AndroidIconName, AndroidChannelId, Extras;
};
// JsonData is text that itself holds JSON. It is written as a string with its quotation marks
// escaped, so it has to be parsed a second time after the call's own text.
struct TalliskLogData {
  OptionalText Label, JsonData;
};
struct TalliskHadoopLogData {
  OptionalText EventId, JsonData;
};

/// The player's account on this device.
struct TalliskUserToken {
  static TalliskCall CreatePlayer();
  static TalliskCall CreatePlayerSession();
  static TalliskCall GetPlayerStatus();
  static TalliskCall ClearDeviceLoginData();
  static TalliskCall SetDeviceName(const OptionalText& deviceName, const OptionalText& gameId);
  static TalliskCall SetUserToken(const OptionalText& userToken, const OptionalText& gameId);
  static TalliskCall GetDeviceName(const OptionalText& gameId);
  static TalliskCall GetUserToken(const OptionalText& gameId);
  // The flag is false by default, so a caller who wants the player's other devices kept has to say
  // so.
  static TalliskCall CreatePlayerFromFacebookToken(const OptionalText& accessToken,
                                                   bool keepOtherPlayerDevices = false);
  // A passphrase is not enough by itself: the call also names the player it belongs to.
  static TalliskCall CreatePlayerFromPassphraseWithPlayerId(int32_t originalPlayerId, const OptionalText& passphrase,
                                                            bool keepOtherPlayerDevices = false);
  static TalliskCall CreatePlayerFromTwitter(bool keepOtherPlayerDevices = false);
  static TalliskCall CreatePlayerFromLine(bool keepOtherPlayerDevices = false);
  static TalliskCall CreatePlayerFromFacebook(bool keepOtherPlayerDevices = false);
  static TalliskCall ActivateDevice();
  static TalliskCall SwitchPlayer(int32_t originalPlayerId);
  // From here on the flag has no default, so the caller has to decide. The last three only ask for
  // the address at which a sign-in starts.
  static TalliskCall CreatePlayerFromGoogle(bool keepOtherPlayerDevices);
  static TalliskCall CreatePlayerFromGameCenter(bool keepOtherPlayerDevices);
  static TalliskCall GetFacebookAuthenticateUrl(bool keepOtherPlayerDevices);
  static TalliskCall GetLineAuthenticateUrl(bool keepOtherPlayerDevices);
  static TalliskCall GetTwitterAuthenticateUrl(bool keepOtherPlayerDevices);
};

/// Passphrases to take the account over to another device.
struct TalliskPassphrase {
  // Neither takes an argument; the text is used with CreatePlayerFromPassphraseWithPlayerId on the
  // other device.
  static TalliskCall GetPassphrase();
  static TalliskCall GetIndefinitePassphrase();
};

/// The player's keys at the account service.
struct TalliskVint {
  // Making a player and linking the present one both take the pair of keys, while the search for
  // linked players needs udkey alone.
  static TalliskCall CreatePlayerFromVintPlayerKeys(const OptionalText& udkey, const OptionalText& zqkey,
                                                    bool keepOtherPlayerDevices);
  static TalliskCall LinkWithVintPlayerKeys(const OptionalText& udkey, const OptionalText& zqkey);
  // Absent namespaces go out as null and an empty list as [], which are two different requests.
  static TalliskCall SearchLinkedPlayers(const OptionalText& udkey, const OptionalList<std::string>& namespaces);
};

/// The player's token for the game's own servers.
struct TalliskGameServerLinkage {
  static TalliskCall GetLinkagePlayerToken();
};

struct TalliskFacebook {
  static TalliskCall UnlinkFacebook();
  static TalliskCall GetFacebookLinkageStatus();
  // Takes a token that the caller already holds; the function of the same name in
  // TalliskFacebookWithBrowser takes none, because the sign-in happens in the browser.
  static TalliskCall LinkWithFacebook(const OptionalText& accessToken, bool isOverwritable);
};

/// Linkage by a sign-in in the browser.
struct TalliskFacebookWithBrowser {
  // After the sign-in one of these two finishes the matter: the first for a new player, the second
  // for the present one. Both take codeHash, which the Twitter and LINE services do without.
  static TalliskCall CallCreatePlayerFromFacebookAfterOAuth(const OptionalText& codeHash);
  static TalliskCall CallLinkWithFacebookAfterOAuth(const OptionalText& codeHash);
  static TalliskCall ClearCallback();
  static TalliskCall GetFacebookLinkageStatus();
  static TalliskCall LinkWithFacebook(bool isOverwritable);
  static TalliskCall UnlinkFacebook();
  // This address is for a link, hence isOverwritable; the one for a new player comes from
  // TalliskUserToken and takes keepOtherPlayerDevices.
  static TalliskCall GetAuthenticateUrl(bool isOverwritable);
};

struct TalliskTwitter {
  static TalliskCall CallCreatePlayerFromTwitterAfterOAuth();
  static TalliskCall CallLinkWithTwitterAfterOAuth();
  static TalliskCall GetTwitterLinkageStatus();
  static TalliskCall LinkWithTwitter(bool isOverwritable);
  static TalliskCall UnlinkTwitter();
  static TalliskCall ClearCallback();
  static TalliskCall GetAuthenticateUrl(bool isOverwritable);
};

// The functions mirror those of TalliskTwitter, but the entries differ by service, so a sign-in
// begun with one has to be finished with the same one.
struct TalliskLine {
  static TalliskCall CallCreatePlayerFromLineAfterOAuth();
  static TalliskCall CallLinkWithLineAfterOAuth();
  static TalliskCall GetLineLinkageStatus();
  static TalliskCall LinkWithLine(bool isOverwritable);
  static TalliskCall UnlinkLine();
  static TalliskCall ClearCallback();
  static TalliskCall GetAuthenticateUrl(bool isOverwritable);
};

/// Linkage with the device's own account.
struct TalliskGoogle {
  // The link at the backend and the sign-in on the device are two things; signOutFromDevice says
  // whether the second ends too.
  static TalliskCall UnlinkGoogle(bool signOutFromDevice);
  static TalliskCall GetGoogleLinkageStatus();
  static TalliskCall LinkWithGoogle(bool isOverwritable);
  static TalliskCall SetClientId(const OptionalText& clientId);
};

struct TalliskGameCenter {
  static TalliskCall GetGameCenterLinkageStatus();
  static TalliskCall LinkWithGameCenter(bool isOverwritable);
  static TalliskCall UnlinkGameCenter();
};

struct TalliskBirthday {
  // Only year and month are handed over, so an age worked out from them is exact to the month at
  // best.
  static TalliskCall SetBirthday(int32_t year, int32_t month);
  static TalliskCall GetAgeZone();
  static TalliskCall JudgeAgeMatching(const OptionalList<int32_t>& player_ids);
};

struct TalliskPlayerLocale {
  // Country and language are two texts here, whereas TalliskSupportSite::SetLocaleAndTimeZone
  // takes one locale. The two settings are separate calls.
  static TalliskCall SetLocale(const OptionalText& country, const OptionalText& language);
  static TalliskCall GetLocale();
};

/// Moves the player's clock.
struct TalliskDebug {
  // A shift in seconds and not a point in time: one day is 86400. As an int32_t it reaches about
  // 68 years either way.
  static TalliskCall UpdatePlayerDebugTime(int32_t adjustSec);
  static TalliskCall GetPlayerDebugTime();
  static TalliskCall DeletePlayerDebugTime();
};

/// `names` are tables; `playerData` is what has changed in them, or with `replace` all of them.
struct TalliskPlayerData {
  // While TransactionSetting::useTallisk is off, MockServer answers this one, SavePlayerData and
  // GetMasters from files. It looks the parameters up by their spelling, so renaming names or
  // playerData here would break it.
  static TalliskCall LoadPlayerData(const OptionalList<std::string>& names, bool withToken = false);
  // MockServer writes each table in playerData as a whole file and looks neither at replace nor at
  // inventoryIds. So whole tables have to be sent while it stands before the backend, or the rest
  // of a table is lost.
  static TalliskCall SavePlayerData(const OptionalList<std::string>& names, const OptionalText& playerData,
                                    bool replace, const OptionalList<int64_t>& inventoryIds,
                                    const OptionalText& token = {});
  static TalliskCall SearchForPlayer(const TalliskPlayerCriteria& criteria, const OptionalList<std::string>& names,
                                     TalliskSearchOrder order, int32_t page, int32_t ipp);
  // Names the players by ids, where LoadPlayerData takes none.
  static TalliskCall GetPlayerData(const OptionalList<int32_t>& ids, const OptionalList<std::string>& names);
  static TalliskCall DeletePlayerData(const OptionalList<std::string>& names);
};

struct TalliskMaster {
  static TalliskCall GetMasters(const OptionalList<std::string>& names);
  static TalliskCall GetMasterRecord(const OptionalText& name, int32_t id);
  static TalliskCall GetMasterRecords(const OptionalText& name, const OptionalList<int32_t>& ids);
  // Of this service only GetMasters is answered from files; the other functions reach the backend
  // in either case, so their data can differ from the file tables.
  static TalliskCall GetMastersWithGlob(const OptionalText& query, bool onlyPermitted);
  // Without ENTRY the tool would name the entry after the function. The macro expands to nothing,
  // so the compiler sees a plain declaration.
  ENTRY(GetDistributionSchedulesInternal) static TalliskCall GetDistributionSchedules(std::optional<int32_t> label = {});
};

struct TalliskMasterGroup {
  static TalliskCall GetMasterGroups();
  static TalliskCall GetMasterGroupRecords(const OptionalList<std::string>& masterGroupNames);
};

struct TalliskAsset {
  static TalliskCall GetAssetList(const OptionalText& name);
  static TalliskCall GetBaseUrl();
};

struct TalliskCommonTemplate {
  static TalliskCall GetCommonTemplate(const OptionalText& name);
};

struct TalliskSharedResource {
  // effectiveSeconds is a span, 3600 for an hour, and not a point in time.
  static TalliskCall CreateResource(int32_t type, const OptionalText& resourceValue, int32_t effectiveSeconds);
  // GetResourcesByUniqueKeys wants the type beside the keys, so both are needed to find the
  // resource again.
  static TalliskCall CreateResourceWithUniqueKey(int32_t type, const OptionalText& uniqueKey,
                                                 const OptionalText& resourceValue, int32_t effectiveSeconds);
  static TalliskCall SendMessage(int32_t resourceId, const OptionalText& messageValue);
  // The suffix AndSave matters: MockServer recognizes such entries by it, writes the tables to
  // files and sends the rest to the backend with the tables emptied. A new operation that saves
  // should keep the suffix and call its tables playerData or playerSaveData.
  static TalliskCall SendMessageAndSave(int32_t resourceId, const OptionalText& messageValue,
                                        const OptionalList<std::string>& names, const OptionalText& playerData,
                                        bool replace);
  static TalliskCall GetMessages(int32_t resourceId, int32_t searchOrder, int32_t page, int32_t ipp);
  static TalliskCall SearchResources(const TalliskSharedResourceSearchCriteria& searchCriteria, int32_t searchOrder,
                                     int32_t page, int32_t ipp);
  static TalliskCall GetResourcesByIds(const OptionalList<int32_t>& resourceIds);
  static TalliskCall GetResourcesByPlayerIds(const OptionalList<int32_t>& playerIds);
  static TalliskCall GetResourcesByUniqueKeys(int32_t type, const OptionalList<std::string>& uniqueKeys);
};

/// What the game's own currencies buy.
struct TalliskPayment {
  static TalliskCall GetProducts(const TalliskProductCriteria& criteria, int32_t page, int32_t ipp);
  static TalliskCall GetProductsWithItemSetDetail(const TalliskProductCriteria& criteria, int32_t page, int32_t ipp);
  static TalliskCall Purchase(int32_t productId, int32_t quantity, int32_t currencyId);
  // replace is true unless said otherwise, so playerData has to hold whole tables; pass false to
  // send only what has changed.
  static TalliskCall PurchaseAndSave(int32_t productId, int32_t quantity, int32_t currencyId,
                                     const OptionalList<std::string>& names, const OptionalText& playerData,
                                     bool replace = true);
  static TalliskCall GetRemainingForCurrencyIds(const OptionalList<int32_t>& ids);
  static TalliskCall GetGroupedProductBoughtCount(const OptionalList<int32_t>& groupKeys);
  static TalliskCall GetPurchasingStatus();
  // TalliskPlatformPayment has a Recover too. The service in front keeps the entries apart, so
  // take the one that matches the purchase.
  static TalliskCall Recover();
  // Goes on by a cursor and not by page: without one the list begins, and the text from a reply
  // continues it.
  static TalliskCall GetPayments(const OptionalText& cursor);
  static TalliskCall GetLotBoxMaster(int32_t id, int32_t round);
  static TalliskCall GetLotBoxForPlayer(int32_t id);
  static TalliskCall UpgradeLotBoxForPlayer(int32_t id);
};

struct TalliskPaymentTransaction {
  // Open comes first: Close and Cancel name the transaction by its id, which has to be kept until
  // one of them has gone through. GetUnclosedTransactions looks for what was left open.
  static TalliskCall OpenTransaction(int32_t productId, int32_t quantity, int32_t price,
                                     const OptionalText& currencyCode);
  static TalliskCall CloseTransaction(const OptionalText& transactionId, const OptionalText& receipt, int32_t price,
                                      const OptionalText& currencyCode);
  static TalliskCall CancelTransaction(const OptionalText& transactionId);
  static TalliskCall GetUnclosedTransactions(const OptionalText& platformProductId);
};

/// Purchases in the device's store.
struct TalliskPlatformPayment {
  static TalliskCall GetProducts(const OptionalText& cursor);
  // Unlike TalliskPayment::Purchase it takes a text and no quantity, so buying two packs takes two
  // calls.
  static TalliskCall Purchase(const OptionalText& sku);
  static TalliskCall Recover();
  // One call covers one month. Going back from January means December with the year lowered by
  // one.
  static TalliskCall GetPaymentHistories(int32_t year, int32_t month);
  // Settles a purchase whose answer got lost, as StorePurchase needs: a count of 2 before and 3
  // now means that it went through, and paying again would charge the player twice.
  static TalliskCall GetPurchaseCount(const OptionalText& platform_product_unique_key);
  static TalliskCall GetSubscriptionStatuses();
  static TalliskCall ClaimSubscriptionContinuationBonus();
};

struct TalliskStepUpLot {
  static TalliskCall GetStepUpLotRecords();
  // Two digit counts of the same type stand side by side, items first and group keys second.
  // Swapped, they still compile.
  static TalliskCall GetStepUpLotDetail(const OptionalText& key, int32_t itemProbabilityDisplayDigit,
                                        int32_t groupKeyProbabilityDisplayDigit);
  // When the answer is lost, what was drawn can be told in the inventory:
  // InventoryType::IsFromDraw knows it by GIVEN_AS_STEP_UP_LOT.
  static TalliskCall Purchase(const OptionalText& key, const OptionalText& hash);
};

struct TalliskNormalLotProduct {
  static TalliskCall GetNormalLotItems(int32_t productId, int32_t quantity);
};

struct TalliskItemSet {
  static TalliskCall GetItemSetRecord(const OptionalText& itemSetName, int32_t itemProbabilityDisplayDigit,
                                      int32_t groupKeyProbabilityDisplayDigit);
};

/// What waits to be received.
struct TalliskInventory {
  // OnlyUnreceived is false by default, so a list of just what still waits has to set it in
  // criteria.
  static TalliskCall GetInventories(int32_t page, int32_t ipp, const TalliskInventoryCriteria& criteria);
  // Inventory ids are 64 bits wide, unlike the int32_t of players and products. They are written
  // as numbers of 15 digits, within which they stay exact.
  static TalliskCall GetInventoryRecords(const OptionalList<int64_t>& ids);
  static TalliskCall ReceiveVirtualCurrencyFromInventory(const OptionalList<int64_t>& ids);
};

struct TalliskMessageQueue {
  // There is ipp but no page, so a long queue cannot be leafed through as the inventory can.
  static TalliskCall GetMessageQueues(const TalliskMessageCriteria& criteria, int32_t ipp);
  static TalliskCall SendMessageQueues(const OptionalList<int32_t>& playerIds, const OptionalText& message,
                                       std::optional<int32_t> label, const OptionalText& expiredAt,
                                       bool serverDeleteFlag);
  // The tables are called playerSaveData here, and there is no replace. MockServer::CallAndSave
  // looks for playerData first and falls back on this name.
  static TalliskCall SendMessageQueuesAndSave(const OptionalList<int32_t>& playerIds, const OptionalText& message,
                                              std::optional<int32_t> label, const OptionalText& expiredAt,
                                              bool serverDeleteFlag, const OptionalList<std::string>& names,
                                              const OptionalText& playerSaveData, const OptionalText& token = {});
  static TalliskCall DeleteMessageQueues(const OptionalList<int32_t>& ids);
  static TalliskCall DeleteMessageQueuesAndSave(const OptionalList<int32_t>& ids,
                                                const OptionalList<std::string>& names,
                                                const OptionalText& playerSaveData, const OptionalText& token = {});
};

struct TalliskFriend {
  static TalliskCall GetFriends(int32_t page, int32_t ipp);
  static TalliskCall GetReceivedRequests(int32_t page, int32_t ipp);
  static TalliskCall GetSentRequests(int32_t page, int32_t ipp);
  static TalliskCall SendFriendRequest(int32_t id, bool autoAcception);
  static TalliskCall AcceptFriendRequest(int32_t id);
  // Refuses one request by id; the next function, almost the same in name, takes a list called
  // player_ids.
  static TalliskCall RefuseFriendRequest(int32_t id);
  static TalliskCall RefuseFriendsRequest(const OptionalList<int32_t>& player_ids);
  static TalliskCall DeleteFriendRequest(int32_t id);
  static TalliskCall DeleteFriend(int32_t id);
  static TalliskCall SetFriendsLimit(int32_t friendLimit);
  static TalliskCall GetFriendsLimit();
  // The parameter is called limit here and friendLimit in SetFriendsLimit. The names go to the
  // backend, so they must not be made alike.
  static TalliskCall SetFriendsLimitAndSave(const OptionalList<std::string>& names, const OptionalText& playerData,
                                            bool replace, int32_t limit);
  // One value goes to all players listed; players with different values take separate calls.
  static TalliskCall SetFriendsFavoriteValue(const OptionalList<int32_t>& playerIds, int32_t favorite);
};

struct TalliskPlayerBlacklist {
  static TalliskCall GetBlacklist(int32_t page, int32_t ipp);
  // Two directions: this asks about a player on our list, the next whether we are on his.
  static TalliskCall IsBlacklisted(int32_t playerId);
  static TalliskCall IsOnBlacklistOf(int32_t playerId);
  static TalliskCall AddToBlacklist(const OptionalList<int32_t>& playerIds);
  static TalliskCall RemoveFromBlacklist(const OptionalList<int32_t>& playerIds);
};

struct TalliskGuild {
  static TalliskCall CreateGuild(const OptionalText& name, const OptionalText& description, int32_t policyId,
                                 bool autoAccept);
  // No guild id, as the player's own guild is meant. The number and the flags have no absent
  // state, so a change of the name alone has to repeat them as they stand.
  static TalliskCall UpdateGuild(const OptionalText& name, const OptionalText& description, int32_t policyId,
                                 bool autoAccept, bool isRecruiting);
  static TalliskCall DeleteGuild();
  static TalliskCall GetGuildRecord(int32_t guildId);
  static TalliskCall GetGuildRecords(const OptionalList<int32_t>& guildIds);
  static TalliskCall GetMyGuildRecord();
  static TalliskCall GetMyGuildStatus();
  static TalliskCall GetPlayerGuildRecords(const OptionalList<int32_t>& playerIds);
  static TalliskCall SearchGuilds(const TalliskGuildCriteria& criteria, int32_t page, int32_t ipp);
  static TalliskCall GetGuildPolicyRecords();
  static TalliskCall GetGuildMembers(int32_t guildId);
  static TalliskCall GetMyGuildMembers();
  // Spellings are mixed in this service, guild_id and player_id beside guildId and playerId. Keep
  // them, since they become parameter names.
  static TalliskCall SendGuildRequest(int32_t guild_id);
  static TalliskCall DeleteGuildRequest();
  static TalliskCall JoinGuild(int32_t guild_id);
  static TalliskCall GetGuildRequests(int32_t page, int32_t ipp, int32_t sortOrder);
  static TalliskCall AcceptGuildRequest(int32_t player_id);
  static TalliskCall RejectGuildRequest(int32_t player_id);
  static TalliskCall RejectGuildRequests(const OptionalList<int32_t>& playerIds);
  static TalliskCall DeleteGuildMember(int32_t playerId);
  static TalliskCall ArrangeGuildMemberOrder(const OptionalList<int32_t>& memberPlayerIds, int32_t index);
  static TalliskCall LeaveGuild();
  static TalliskCall ResignGuildMaster();
  static TalliskCall SetDenyGuildMasterFlag(bool denyFlag);
  static TalliskCall ClaimGuildPoint();
  static TalliskCall DonateGuildPoint(int32_t point);
  static TalliskCall SaveGuildData(const OptionalText& name, const OptionalText& guildData);
  // Several names go with a single text, which therefore has to hold the data for all of them.
  static TalliskCall SaveGuildDataBulk(const OptionalList<std::string>& names, const OptionalText& guildData);
  static TalliskCall GetGuildData(int32_t guildId, const OptionalList<std::string>& names);
  static TalliskCall SaveGuildMemberData(const OptionalText& name, const OptionalText& guildMemberData);
  static TalliskCall GetGuildMemberData(int32_t guildId, const OptionalText& name);
};

struct TalliskBbs {
  static TalliskCall GetThreads(const TalliskBbsThreadCriteria& criteria, int32_t sortKey, int32_t sortOrder,
                                int32_t page, int32_t ipp);
  static TalliskCall CreateThread(const TalliskBbsThreadInfo& info);
  // threadId stands beside the members of info in one object, so no member may be named like an
  // argument.
  static TalliskCall UpdateThread(int32_t threadId, const TalliskBbsThreadInfo& info);
  static TalliskCall DeleteThread(int32_t threadId);
  static TalliskCall GetThreadComments(int32_t threadId, const TalliskBbsCommentCriteria& criteria, int32_t sortOrder,
                                       int32_t page, int32_t ipp);
  static TalliskCall GetThreadCommentRecord(int32_t threadId, int32_t commentIndex);
  static TalliskCall CreateThreadComment(int32_t threadId, const TalliskBbsCommentInfo& info);
  static TalliskCall UpdateThreadComment(int32_t threadId, int32_t commentIndex, const TalliskBbsCommentInfo& info);
  static TalliskCall DeleteThreadComment(int32_t threadId, int32_t commentIndex);
  static TalliskCall MarkThreadComment(int32_t threadId, int32_t commentIndex, int32_t markType);
  // Needs the markType that the comment was marked with, beside thread and index.
  static TalliskCall UnmarkThreadComment(int32_t threadId, int32_t commentIndex, int32_t markType);
  static TalliskCall GetThreadCommentMarks(int32_t threadId, int32_t commentIndex, int32_t markType, int32_t page,
                                           int32_t ipp);
};

struct TalliskRanking {
  static TalliskCall GetRankings();
  static TalliskCall GetRankingRecord(int32_t id);
  static TalliskCall GetRankingRecordsByKeys(const OptionalList<std::string>& keys);
  static TalliskCall GetMyRanks(const OptionalList<std::string>& uniqueKeys);
  static TalliskCall GetTopRanks(int32_t id, int32_t type, int32_t page, int32_t ipp);
  static TalliskCall GetRanksAroundSelf(int32_t id, int32_t type, int32_t from, int32_t to);
  // score is a double written with 15 digits, so whole scores up to 999999999999999 arrive exact.
  // An empty extra is left out.
  static TalliskCall UpdateRankingScore(int32_t id, double score, const OptionalText& extra = {});
  static TalliskCall ClaimRankingRewards(int32_t id);
};

struct TalliskRegularRanking {
  static TalliskCall GetRegularRankingCategories(int32_t page, int32_t ipp);
  // Rankings are named by texts here, category and target, so the int32_t ids of TalliskRanking do
  // not fit.
  static TalliskCall GetRegularRankings(const OptionalText& categoryId, int32_t sortOrderByTargetId, int32_t page,
                                        int32_t ipp);
  static TalliskCall GetRegularRankingTopRanks(const OptionalText& categoryId, const OptionalText& targetId,
                                               int32_t page, int32_t ipp);
  static TalliskCall GetRegularRankingRanksAroundTarget(const OptionalText& categoryId, const OptionalText& targetId,
                                                        int32_t from, int32_t to, std::optional<int32_t> playerId);
};

struct TalliskPlayerCounter {
  static TalliskCall GetPlayerCounterMasters(std::optional<int32_t> label, int32_t page, int32_t ipp);
  // One counter for many players; for different counters in one call, GetPlayerzEvariers takes a
  // record for each.
  static TalliskCall GetPlayerCounters(const OptionalText& playerCounterMasterName,
                                       const OptionalList<int32_t>& playerIds);
  // Do not simply repeat it after a lost answer: a delta of 3 that counts twice adds 6. Read the
  // counter first.
  static TalliskCall UpdatePlayerCounter(const OptionalText& playerCounterMasterName, int32_t playerId,
                                         int32_t countDelta);
  static TalliskCall GetPlayerzEvariers(const OptionalList<TalliskPlayerCounterCriteria>& criteria);
  static TalliskCall UpdatePlayerCounters(const OptionalList<TalliskPlayerCounterInfo>& playerCounterInfo);
};

struct TalliskRaidboss {
  // This call names the boss by uniqueKey, while joining, attacking and rewards want its entityId.
  static TalliskCall EncounterRaidboss(const OptionalText& uniqueKey);
  static TalliskCall JoinRaidboss(int32_t entityId);
  static TalliskCall GetRaidboss(int32_t entityId, int32_t playerCount, const OptionalList<std::string>& namespaces);
  static TalliskCall GetRaidbosses(const OptionalList<int32_t>& entityIds);
  static TalliskCall GetMyRaidbosses();
  static TalliskCall GetMyRaidboszEvaris();
  static TalliskCall RequestRaidbossHelp(int32_t entityId, int32_t friendPlayerCount, int32_t otherPlayerCount,
                                         const OptionalList<std::string>& namespaces, const OptionalText& searchKey,
                                         int32_t searchNumberFrom, int32_t searchNumberTo);
  // Two lists of tables: namespacesForResponse for what the reply brings, namespacesForSave for
  // what playerData writes. The members of effectData are spread among the other parameters.
  static TalliskCall AttackRaidbossAndSave(int32_t entityId, int32_t damage, int32_t attackPlayerCount,
                                           const TalliskRaidbossEffectData& effectData,
                                           const OptionalList<std::string>& namespacesForResponse,
                                           const OptionalList<std::string>& namespacesForSave,
                                           const OptionalText& playerData, bool replace);
  static TalliskCall SetRaidbossRewardsReceivedAndSave(int32_t entityId, const OptionalList<std::string>& names,
                                                       const OptionalText& playerData, bool replace);
};

struct TalliskAchievement {
  static TalliskCall GetAchievementRecords(const OptionalList<std::string>& keys);
  static TalliskCall ClaimAchievementPrizes(const OptionalList<std::string>& keys);
  // Both flags have defaults but are told apart by position: to pass replace as false, asReceived
  // has to be given too.
  static TalliskCall ClaimAchievementPrizesAndSave(const OptionalList<std::string>& keys,
                                                   const OptionalList<std::string>& names,
                                                   const OptionalText& playerData, bool asReceived = false,
                                                   bool replace = true);
};

// Same functions and arguments as TalliskAchievement, so keys given to the wrong service still
// compile; only the entry differs.
struct TalliskRepeatedAchievement {
  static TalliskCall GetAchievementRecords(const OptionalList<std::string>& keys);
  static TalliskCall ClaimAchievementPrizes(const OptionalList<std::string>& keys);
  static TalliskCall ClaimAchievementPrizesAndSave(const OptionalList<std::string>& keys,
                                                   const OptionalList<std::string>& names,
                                                   const OptionalText& playerData, bool asReceived = false,
                                                   bool replace = true);
};

struct TalliskLoginBonus {
  static TalliskCall GetLoginBonuses(int32_t page, int32_t ipp);
  static TalliskCall GetLoginBonusRecord(int32_t id, bool allPrizes, int32_t page, int32_t ipp);
  static TalliskCall GetLoginBonusStatuses(const OptionalList<int32_t>& ids);
  static TalliskCall IncrementLoginCount();
  // The overload needs an entry of its own: named after the function, both would be
  // TalliskLoginBonusIncrementLoginCount.
  ENTRY(IncrementLoginCountIntArray) static TalliskCall IncrementLoginCount(const OptionalList<int32_t>& ids);
};

struct TalliskInformation {
  static TalliskCall GetInformation(int32_t page, int32_t ipp);
  static TalliskCall GetInformationRecord(int32_t id);
  static TalliskCall GetInformationRecords(const OptionalList<std::string>& uniqueKeys);
};

struct TalliskAnnouncement {
  // With markAsRead the fetch also changes what counts as read, so a mere look has to pass false.
  // Pages go by perPage and cursor rather than page and ipp.
  static TalliskCall GetAnnouncements(bool markAsRead, const OptionalText& lang, const OptionalText& country,
                                      const OptionalText& categoryUniqueKey, int32_t perPage,
                                      const OptionalText& cursor);
  static TalliskCall GetAnnouncementCategories(const OptionalList<std::string>& categoryUniqueKeys,
                                               const OptionalText& lang);
};

struct TalliskInquiry {
  // inReplyToUid stays empty for a new inquiry and holds a uid when answering an earlier one.
  static TalliskCall SendInquiry(const OptionalText& subject, const OptionalText& body,
                                 std::optional<int32_t> inReplyToUid);
  static TalliskCall GetInquiryResponses(int32_t page, int32_t ipp);
  static TalliskCall GetInquiryResponse(int32_t uid);
  static TalliskCall GetInquiryResponsesNumber(const OptionalText& searchQuery);
  static TalliskCall SetInquiryResponseStatus(int32_t uid, int32_t state);
  static TalliskCall DeleteInquiryResponse(int32_t uid);
};

struct TalliskOpinion {
  static TalliskCall GetOpinionCategories();
  static TalliskCall PostOpinion(std::optional<int32_t> categoryId, const OptionalText& message);
};

struct TalliskNgWords {
  static TalliskCall GetNgWords();
  // The map is written as an object of texts under the caller's own keys, which tell the texts
  // apart.
  static TalliskCall Validate(const std::map<std::string, std::string>& targets);
  // Comes before ValidateAtClientSide, with FinishMorphEngine after the last check.
  static TalliskCall InitializeMorphEngine(const OptionalText& systemDicPath, const OptionalText& userDicPath,
                                           const OptionalText& ngWords);
  static TalliskCall ValidateAtClientSide(const OptionalText& text);
  static TalliskCall FinishMorphEngine();
  static TalliskCall GetMorphEngineStatus();
};

struct TalliskSupportSite {
  static TalliskCall GetToken();
  // The functions ending in URL ask for an address; opening it is up to the caller.
  static TalliskCall GetInformationURL();
  static TalliskCall GetInformationTopURL();
  static TalliskCall GetInformationDetailURL(const OptionalText& keyName);
  static TalliskCall GetInquiryURL();
  static TalliskCall GetOpinionURL();
  static TalliskCall GetCommonTemplateURL(const OptionalText& name);
  static TalliskCall GetOriginalTemplateURL(const OptionalText& name);
  static TalliskCall GetRemainingForCurrencyIdsURL(const OptionalList<int32_t>& ids);
  static TalliskCall GetConstrainedPlayerDataURL();
  static TalliskCall GetConstrainedPlayerDataEditURL(const OptionalText& label);
  static TalliskCall GetViolationReportURL(int32_t offenderPlayerId, const OptionalText& offenderPlayerName,
                                           const OptionalText& violationContentExtra);
  static TalliskCall GetGuildBbsThreadURL();
  static TalliskCall SetLocaleAndTimeZone(const OptionalText& locale, const OptionalText& timeZone);
  static TalliskCall GetLocaleAndTimeZone();
  static TalliskCall BuildUrl(const OptionalText& path, const OptionalText& lang);
};

struct TalliskPushNotification {
  static TalliskCall AcceptPushNotifications();
  static TalliskCall BlockPushNotifications();
  static TalliskCall GetPushNotificationStatus();
  static TalliskCall SetPushNotificationDeviceTokenInternal(const OptionalText& deviceToken);
  static TalliskCall RegisterPushNotificationSettings();
  static TalliskCall CreateNotificationChannel(const OptionalText& id, const OptionalText& name, int32_t importance);
  static TalliskCall SendPushNotification(const OptionalList<int32_t>& recipientIds,
                                          const TalliskPushNotificationPayload& payload);
  static TalliskCall SendPushNotificationToFriends(const TalliskPushNotificationPayload& payload);
  // There is no list of recipients: it addresses all users, so a trial belongs in
  // SendPushNotification with chosen ids.
  static TalliskCall SendPushNotificationToAllUsers(const TalliskPushNotificationPayload& payload);
};

struct TalliskFCMPushNotification {
  static TalliskCall GetFCMTokens();
  static TalliskCall AcceptPushNotification(const OptionalText& fcm_token);
  static TalliskCall AcceptPushNotificationWithTimeZoneAndLocale(const OptionalText& fcm_token,
                                                                 const OptionalText& time_zone,
                                                                 const OptionalText& locale);
  // The token is fcmToken here and fcm_token above; both spellings are parameter names and have to
  // stay.
  static TalliskCall BlockPushNotification(const OptionalText& fcmToken);
  static TalliskCall SendPushNotification(const OptionalList<int32_t>& recipientIds,
                                          const TalliskFCMPushNotificationPayload& payload);
};

/// Nobody answers these but `GetDUID`.
struct TalliskAd {
  // Nothing may depend on a reply to these, or it would wait in vain.
  static TalliskCall SendLaunchEvent(const OptionalText& payloadJson);
  static TalliskCall SendLaunchEventWithoutBrowserTracking(const OptionalText& payloadJson);
  static TalliskCall SendLaunchEventWithFOX(const OptionalText& payloadJson);
  static TalliskCall SendResumeEvent(const OptionalText& payloadJson);
  static TalliskCall SendResumeEventWithFOX(const OptionalText& payloadJson);
  static TalliskCall SendAnalyticsEvent(const OptionalText& eventId, const OptionalText& payloadJson);
  static TalliskCall SetLaunchURL(const OptionalText& url);
  static TalliskCall SetLaunchURLWithFOX(const OptionalText& url);
  static TalliskCall GetDUID();
};

struct TalliskLog {
  /// `useNewEndpoint` for lists.
  ENTRY(SendLogInternal) static TalliskCall SendLog(const OptionalList<TalliskLogData>& logData, bool useNewEndpoint = true);
};

struct TalliskHadoopLog {
  // Each record becomes an object of its own in the list, so an EventId stays with its JsonData.
  static TalliskCall SendLogToHadoop(const OptionalList<TalliskHadoopLogData>& logData);
};

#undef ENTRY

/// Whether the backend has an entry of that name: "TalliskFriendGetFriends".
bool IsTalliskEntry(std::string_view name);

}  // namespace KvSystem
