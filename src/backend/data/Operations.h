#pragma once

#include "backend/data/Replies.h"
#include "backend/sdk/Services.h"

#include <algorithm>

/// The operations of the backend that answer with a record. Each takes the parameters of its call, and runs by `Start` or
/// `EnqueueOrStart`; a request waits for one by `Await(TalliskGetFriends(1, 30), …)`. What else the backend tells of a
/// refusal stands in `TalliskException::Detail`. The service inside the game refuses those that the game has no use for.
namespace KvSystem::Domain {

template <class Result>
class Operation : public TalliskApi<Result> {
 public:
  explicit Operation(TalliskCall call) : TalliskApi<Result>(std::move(call), Read) {}
  /// For whoever starts it anew after a failure.
  IFuture<Result> operator()() const { return this->Start(); }

 private:
  static Result Read(const TalliskApiSteps::Reply& reply) {
    Result result;
    if constexpr (requires { Result::Fields(); }) ReadReply(Result::Fields(), &result, *reply);
    if constexpr (requires { result.OnAfterDeserialize(); }) result.OnAfterDeserialize();
    return result;
  }
};

template <class Result, auto CALL>
class TalliskOperation;
template <class Result, class... Parameters, TalliskCall (*CALL)(Parameters...)>
class TalliskOperation<Result, CALL> : public Operation<Result> {
 public:
  explicit TalliskOperation(Parameters... parameters) : Operation<Result>(CALL(parameters...)) {}
};

template <class T, TableName LIST, auto CALL>
using ListOperation = TalliskOperation<Response::TalliskEntryContainerBase<T, LIST>, CALL>;
template <class T, TableName LIST, auto CALL, bool COUNTED = false>
using PageOperation = TalliskOperation<Response::TalliskPageBase<T, LIST, COUNTED>, CALL>;
template <class T, TableName LIST, auto CALL>
using CountedPageOperation = PageOperation<T, LIST, CALL, true>;
/// Answers only that it is done.
template <auto CALL>
using PlainOperation = TalliskOperation<TalliskResponseBase, CALL>;

// The account
using TalliskCreatePlayer = TalliskOperation<Response::CreatePlayerResult, &TalliskUserToken::CreatePlayer>;
using TalliskCreatePlayerFromFacebookToken =
    TalliskOperation<Response::CreatePlayerResult, &TalliskUserToken::CreatePlayerFromFacebookToken>;
using TalliskCreatePlayerFromPassphraseWithPlayerId =
    TalliskOperation<Response::CreatePlayerResult, &TalliskUserToken::CreatePlayerFromPassphraseWithPlayerId>;
using TalliskGetPlayerStatus = TalliskOperation<Response::PlayerStatus, &TalliskUserToken::GetPlayerStatus>;
using TalliskGetLinkagePlayerToken =
    TalliskOperation<Response::LinkagePlayerToken, &TalliskGameServerLinkage::GetLinkagePlayerToken>;
using TalliskGetPassphrase = TalliskOperation<Response::Passphrase, &TalliskPassphrase::GetPassphrase>;
using TalliskFacebookWithBrowserGetLinkageStatus =
    TalliskOperation<Response::FacebookLinkageStatus, &TalliskFacebookWithBrowser::GetFacebookLinkageStatus>;
using TalliskFacebookWithBrowserLinkWithFacebook =
    TalliskOperation<Response::FacebookLinkageStatus, &TalliskFacebookWithBrowser::LinkWithFacebook>;
using TalliskFacebookWithBrowserUnlinkFacebook = PlainOperation<&TalliskFacebookWithBrowser::UnlinkFacebook>;
using TalliskGetFacebookLinkageStatus =
    TalliskOperation<Response::FacebookLinkageStatus, &TalliskFacebook::GetFacebookLinkageStatus>;
using TalliskLinkWithFacebook = PlainOperation<&TalliskFacebook::LinkWithFacebook>;
using TalliskUnlinkFacebook = PlainOperation<&TalliskFacebook::UnlinkFacebook>;
using TalliskGetTwitterLinkageStatus = TalliskOperation<Response::TwitterLinkageStatus, &TalliskTwitter::GetTwitterLinkageStatus>;
using TalliskLinkWithTwitter = PlainOperation<&TalliskTwitter::LinkWithTwitter>;
using TalliskUnlinkTwitter = PlainOperation<&TalliskTwitter::UnlinkTwitter>;
using TalliskGetAgeZone = TalliskOperation<Response::AgeZone, &TalliskBirthday::GetAgeZone>;
using TalliskJudgeAgeMatching = TalliskOperation<Response::JudgeAgeMatchingResponse, &TalliskBirthday::JudgeAgeMatching>;
using TalliskSetBirthday = PlainOperation<&TalliskBirthday::SetBirthday>;
using TalliskAcceptNotification = PlainOperation<&TalliskPushNotification::AcceptPushNotifications>;
using TalliskBlockNotification = PlainOperation<&TalliskPushNotification::BlockPushNotifications>;

struct PushNotificationCriteria {
  enum class NotificationType : int32_t { Specific, AllFriends, AllUsers };
  NotificationType Type = NotificationType::Specific;
  /// Only of `Specific`.
  std::vector<int32_t> RecipientIds;
};
class TalliskNotification : public Operation<TalliskResponseBase> {
 public:
  TalliskNotification(const PushNotificationCriteria& criteria, const TalliskPushNotificationPayload& payload)
      : Operation(Call(criteria, payload)) {}

 private:
  static TalliskCall Call(const PushNotificationCriteria& criteria, const TalliskPushNotificationPayload& payload);
};

using TalliskGetNgWords = TalliskOperation<Response::NgWords, &TalliskNgWords::GetNgWords>;
using TalliskInitializeMorphEngine = PlainOperation<&TalliskNgWords::InitializeMorphEngine>;
using TalliskValidateAtClientSide = PlainOperation<&TalliskNgWords::ValidateAtClientSide>;

// Assets and tables
using TalliskGetAssetList = TalliskOperation<Response::AssetList, &TalliskAsset::GetAssetList>;
using TalliskGetAssetBaseUrl = TalliskOperation<Response::AssetList, &TalliskAsset::GetBaseUrl>;
using TalliskLoadPlayerData = TalliskOperation<Response::PlayerDatas, &TalliskPlayerData::LoadPlayerData>;
using TalliskSavePlayerData = TalliskOperation<SaveResult, &TalliskPlayerData::SavePlayerData>;
using TalliskGetMasters = TalliskOperation<Response::MasterDatas, &TalliskMaster::GetMasters>;
using TalliskGetMastersWithGlob = TalliskOperation<Response::MasterDatas, &TalliskMaster::GetMastersWithGlob>;

// A save together with something else. `StorableDaoTransaction` makes the tables, and knows a repeated call again.
using TalliskPurchaseAndSave = TalliskOperation<SaveResult, &TalliskPayment::PurchaseAndSave>;
using TalliskClaimAchievementPrizesAndSave = TalliskOperation<SaveResult, &TalliskAchievement::ClaimAchievementPrizesAndSave>;
using TalliskClaimRepeatedAchievementPrizesAndSave =
    TalliskOperation<SaveResult, &TalliskRepeatedAchievement::ClaimAchievementPrizesAndSave>;
using TalliskSendMessageQueuesAndSave = TalliskOperation<SaveResult, &TalliskMessageQueue::SendMessageQueuesAndSave>;
using TalliskDeleteMessageQueuesAndSave = TalliskOperation<SaveResult, &TalliskMessageQueue::DeleteMessageQueuesAndSave>;
using TalliskSetFriendsLimitAndSave = TalliskOperation<SaveResult, &TalliskFriend::SetFriendsLimitAndSave>;
using TalliskSharedResourceSendMessageAndSave = TalliskOperation<SaveResult, &TalliskSharedResource::SendMessageAndSave>;

// Pages of the support site
using TalliskGetCommonTemplateURL = TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetCommonTemplateURL>;
using TalliskGetConstrainedPlayerDataEditURL =
    TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetConstrainedPlayerDataEditURL>;
using TalliskGetConstrainedPlayerDataURL =
    TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetConstrainedPlayerDataURL>;
using TalliskGetGuildBbsThreadURL = TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetGuildBbsThreadURL>;
using TalliskGetInformationDetailURL = TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetInformationDetailURL>;
using TalliskGetInquiryURL = TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetInquiryURL>;
using TalliskGetOpinionURL = TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetOpinionURL>;
using TalliskGetRemainingForCurrencyIdsURL =
    TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetRemainingForCurrencyIdsURL>;
using TalliskGetViolationReportURL = TalliskOperation<Response::UrlResult, &TalliskSupportSite::GetViolationReportURL>;

// What is sold and given
using TalliskGetProducts = PageOperation<Response::Product, "products", &TalliskPayment::GetProducts>;
using TalliskPurchase = TalliskOperation<Response::PurchaseResult, &TalliskPayment::Purchase>;
using TalliskGetPurchasingStatus = TalliskOperation<Response::PurchasingStatus, &TalliskPayment::GetPurchasingStatus>;
using TalliskRecover = TalliskOperation<Response::RecoverResponse, &TalliskPayment::Recover>;
using TalliskGetRemainingForCurrency =
    TalliskOperation<Response::BalanceEntryContainer, &TalliskPayment::GetRemainingForCurrencyIds>;
using TalliskGetNormalLotItems = ListOperation<Response::NormalLotItem, "items", &TalliskNormalLotProduct::GetNormalLotItems>;
using TalliskGetItemSetRecord = TalliskOperation<Response::ItemSetRecord, &TalliskItemSet::GetItemSetRecord>;
using TalliskGetStepUpLotRecords = ListOperation<Response::StepUpLot, "step_up_lots", &TalliskStepUpLot::GetStepUpLotRecords>;
using TalliskGetStepUpLotDetail = TalliskOperation<Response::StepUpLotDetail, &TalliskStepUpLot::GetStepUpLotDetail>;
using TalliskPurchaseStepUpLot = TalliskOperation<Response::StepUpPurchaseResult, &TalliskStepUpLot::Purchase>;
using TalliskGetInventories = TalliskOperation<Response::InventoryPage, &TalliskInventory::GetInventories>;
using TalliskGetInventoryRecords = TalliskOperation<Response::InventoryEntryContainer, &TalliskInventory::GetInventoryRecords>;
using TalliskReceiveVirtualCurrencyFromInventory =
    TalliskOperation<Response::BalanceEntryContainer, &TalliskInventory::ReceiveVirtualCurrencyFromInventory>;
using TalliskFetchAchievement = PlainOperation<&TalliskAchievement::ClaimAchievementPrizes>;
using TalliskGetAchievementRecords =
    ListOperation<Response::AchievementPrize, "achievement_prizes", &TalliskAchievement::GetAchievementRecords>;
using TalliskGetLoginBonus = PageOperation<Response::LoginBonus, "login_bonuses", &TalliskLoginBonus::GetLoginBonuses>;
using TalliskGetLoginBonusRecord = TalliskOperation<Response::LoginBonusRecord, &TalliskLoginBonus::GetLoginBonusRecord>;
using TalliskGetLoginBonusStatus =
    ListOperation<Response::LoginBonusStatus, "login_bonuses", &TalliskLoginBonus::GetLoginBonusStatuses>;

/// For these login bonuses, or for all.
class TalliskIncrementLoginCount
    : public Operation<Response::TalliskEntryContainerBase<Response::IncrementLoginCountResult, "login_bonuses">> {
 public:
  explicit TalliskIncrementLoginCount(const std::vector<int32_t>& loginBonusIds = {})
      : Operation(loginBonusIds.empty() ? TalliskLoginBonus::IncrementLoginCount()
                                        : TalliskLoginBonus::IncrementLoginCount(loginBonusIds)) {}
};

// Rankings
using TalliskGetRankingRecordsByKeys =
    ListOperation<Response::RankingRecord, "rankings", &TalliskRanking::GetRankingRecordsByKeys>;
using TalliskGetRanksAroundSelf = ListOperation<Response::RankingInfo, "ranks", &TalliskRanking::GetRanksAroundSelf>;
using TalliskGetTopRanks = PageOperation<Response::RankingInfo, "ranks", &TalliskRanking::GetTopRanks>;
using TalliskClaimRankingRewards = TalliskOperation<Response::ClaimRankingRewardsResponse, &TalliskRanking::ClaimRankingRewards>;

// Players among each other
using TalliskGetFriends = CountedPageOperation<Response::FriendInfo, "friends", &TalliskFriend::GetFriends>;
using TalliskGetReceivedFriendRequests =
    CountedPageOperation<Response::FriendRequest, "friend_requests", &TalliskFriend::GetReceivedRequests>;
using TalliskGetSentFriendRequests = CountedPageOperation<Response::FriendRequest, "friend_requests", &TalliskFriend::GetSentRequests>;
using TalliskSendFriendRequest = TalliskOperation<Response::FriendCounts, &TalliskFriend::SendFriendRequest>;
using TalliskAcceptFriendRequest = TalliskOperation<Response::FriendCounts, &TalliskFriend::AcceptFriendRequest>;
using TalliskRefuseFriendRequest = TalliskOperation<Response::FriendCounts, &TalliskFriend::RefuseFriendRequest>;
using TalliskDeleteFriendRequest = TalliskOperation<Response::FriendCounts, &TalliskFriend::DeleteFriendRequest>;
using TalliskDeleteFriend = TalliskOperation<Response::FriendCounts, &TalliskFriend::DeleteFriend>;
using TalliskGetFriendsLimit = TalliskOperation<Response::FriendsLimit, &TalliskFriend::GetFriendsLimit>;
using TalliskSetFriendsLimit = TalliskOperation<Response::FriendsLimit, &TalliskFriend::SetFriendsLimit>;
using TalliskGetBlacklist = CountedPageOperation<Response::Blacklist, "player_blacklist", &TalliskPlayerBlacklist::GetBlacklist>;
using TalliskAddToBlacklist = PlainOperation<&TalliskPlayerBlacklist::AddToBlacklist>;
using TalliskRemoveFromBlacklist = PlainOperation<&TalliskPlayerBlacklist::RemoveFromBlacklist>;
using TalliskIsOnBlacklistOf = TalliskOperation<Response::IsOnBlacklistOfResponse, &TalliskPlayerBlacklist::IsOnBlacklistOf>;
using TalliskSearchForPlayer = PageOperation<Response::PlayerEntry, "players", &TalliskPlayerData::SearchForPlayer>;
using TalliskGetMessageQueues =
    ListOperation<Response::MessageQueueEntry, "message_queues", &TalliskMessageQueue::GetMessageQueues>;
using TalliskSendMessageQueues = PlainOperation<&TalliskMessageQueue::SendMessageQueues>;
using TalliskDeleteMessageQueues = TalliskOperation<Response::MessageQueueCount, &TalliskMessageQueue::DeleteMessageQueues>;

/// Refuses so many at once; those beyond are left as they are.
class TalliskRefuseFriendsRequest : public Operation<Response::FriendCounts> {
 public:
  static constexpr size_t kMaxCount = 30;
  explicit TalliskRefuseFriendsRequest(std::vector<int32_t> playerIds)
      : Operation((playerIds.resize(std::min(playerIds.size(), kMaxCount)), TalliskFriend::RefuseFriendsRequest(playerIds))) {}
};

// Guilds
using TalliskCreateGuild = TalliskOperation<Response::GuildChange, &TalliskGuild::CreateGuild>;
using TalliskUpdateGuild = TalliskOperation<Response::GuildChange, &TalliskGuild::UpdateGuild>;
using TalliskDeleteGuild = PlainOperation<&TalliskGuild::DeleteGuild>;
using TalliskGetGuildRecord = TalliskOperation<Response::GuildRecord, &TalliskGuild::GetGuildRecord>;
using TalliskGetGuildRecords = ListOperation<Response::GuildInfo, "guilds", &TalliskGuild::GetGuildRecords>;
using TalliskGetMyGuildRecord = TalliskOperation<Response::GuildRecord, &TalliskGuild::GetMyGuildRecord>;
using TalliskGetMyGuildStatus = TalliskOperation<Response::GuildStatus, &TalliskGuild::GetMyGuildStatus>;
using TalliskGetPlayerGuildRecords =
    ListOperation<Response::PlayerGuildInfo, "player_guilds", &TalliskGuild::GetPlayerGuildRecords>;
using TalliskSearchGuilds = PageOperation<Response::GuildInfo, "guilds", &TalliskGuild::SearchGuilds>;
using TalliskGetGuildPolicyRecords = ListOperation<Response::GuildPolicy, "guild_policies", &TalliskGuild::GetGuildPolicyRecords>;
using TalliskGetGuildMembers = ListOperation<Response::GuildMember, "members", &TalliskGuild::GetGuildMembers>;
using TalliskGetMyGuildMembers = ListOperation<Response::GuildMember, "members", &TalliskGuild::GetMyGuildMembers>;
using TalliskArrangeGuildMemberOrder = TalliskOperation<Response::GuildMemberOrder, &TalliskGuild::ArrangeGuildMemberOrder>;
using TalliskSendGuildRequest = PlainOperation<&TalliskGuild::SendGuildRequest>;
using TalliskDeleteGuildRequest = PlainOperation<&TalliskGuild::DeleteGuildRequest>;
using TalliskGetGuildRequests = TalliskOperation<Response::GuildRequestPage, &TalliskGuild::GetGuildRequests>;
using TalliskAcceptGuildRequest = TalliskOperation<Response::GuildChange, &TalliskGuild::AcceptGuildRequest>;
using TalliskRejectGuildRequest = TalliskOperation<Response::GuildChange, &TalliskGuild::RejectGuildRequest>;
using TalliskRejectGuildRequests = PlainOperation<&TalliskGuild::RejectGuildRequests>;
using TalliskDeleteGuildMember = TalliskOperation<Response::GuildChange, &TalliskGuild::DeleteGuildMember>;
using TalliskLeaveGuild = PlainOperation<&TalliskGuild::LeaveGuild>;
using TalliskResignGuildMaster = TalliskOperation<Response::GuildChange, &TalliskGuild::ResignGuildMaster>;
using TalliskClaimGuildPoint = TalliskOperation<Response::GuildChange, &TalliskGuild::ClaimGuildPoint>;
using TalliskDonateGuildPoint = TalliskOperation<Response::GuildChange, &TalliskGuild::DonateGuildPoint>;

// Resources that several players read and write
using TalliskCreateResource = TalliskOperation<Response::SharedResourceResult, &TalliskSharedResource::CreateResource>;
using TalliskCreateResourceWithUniqueKey =
    TalliskOperation<Response::SharedResourceResult, &TalliskSharedResource::CreateResourceWithUniqueKey>;
using TalliskGetResourcesByIds = TalliskOperation<Response::SharedResourceList, &TalliskSharedResource::GetResourcesByIds>;
using TalliskGetResourcesByPlayerIds =
    TalliskOperation<Response::SharedResourceList, &TalliskSharedResource::GetResourcesByPlayerIds>;
using TalliskGetResourcesByUniqueKeys =
    TalliskOperation<Response::SharedResourceList, &TalliskSharedResource::GetResourcesByUniqueKeys>;
using TalliskSearchResources = TalliskOperation<Response::SharedResourceList, &TalliskSharedResource::SearchResources>;
using TalliskSharedResourceGetMessages = TalliskOperation<Response::SharedResourceMessages, &TalliskSharedResource::GetMessages>;
using TalliskSharedResourceSendMessage =
    TalliskOperation<Response::SharedResourceSentMessage, &TalliskSharedResource::SendMessage>;

// News, letters and logs
using TalliskGetInformation = PageOperation<Response::Information, "information", &TalliskInformation::GetInformation>;
using TalliskGetInformationRecord = TalliskOperation<Response::Information, &TalliskInformation::GetInformationRecord>;
using TalliskGetInquiryResponses =
    PageOperation<Response::InquiryResponse, "inquiry_responses", &TalliskInquiry::GetInquiryResponses>;
using TalliskGetInquiryResponsesNumber =
    TalliskOperation<Response::InquiryResponsesNumber, &TalliskInquiry::GetInquiryResponsesNumber>;
using TalliskSendLog = PlainOperation<&TalliskLog::SendLog>;
using TalliskSendLogToHadoop = PlainOperation<&TalliskHadoopLog::SendLogToHadoop>;

/// Whole numbers that a refusal lists, as numbers or texts: `RefusedIds(error, "invalid_guild_ids")`.
std::vector<int64_t> RefusedIds(const TalliskException& error, std::string_view key);

/// How often what is in that group is drawn: "12.5 %", or the bare number. Throws for a group that the backend has not told.
std::string ProbabilityFor(std::span<const Response::GroupProbability> groups, std::string_view groupKey, bool hasSuffix);

/// What a player of some age may pay. Both are 0 when a refused purchase had other reasons.
struct PaymentLimit {
  int32_t PaymentLimitYen = 0, MaxAge = 0;
};
PaymentLimit PaymentLimitOf(const TalliskException& error);

/// Saves these tables whole, as the backend has them: for one that asks for it, see `ResaveRequiredEvent`. No
/// other save comes in between.
IFuture<Empty> ResavePlayerData(const std::vector<std::string>& names);

}  // namespace KvSystem::Domain
