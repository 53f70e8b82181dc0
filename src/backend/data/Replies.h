#pragma once

#include "backend/data/Dao.h"
#include "backend/data/SaveResult.h"

#include <algorithm>

/// What the operations of the backend answer. Times are Unix seconds; what may be missing is optional. tools/rows.py makes
/// the field lists.
namespace KvSystem::Response {

/// Where the answer has the next member, if not under its own name. "friend.id" lies in the object "friend"; "" is the whole
/// answer. "groups.*" are the members of an object as a list: each is an object that has its name as "key", a plain one with
/// its "value"; lists among them are joined. "secrets.?" are the objects in what may be anything. A text may be any JSON.
#define AT(place)

/// One list out of an answer.
template <class T, TableName LIST>
struct TalliskEntryContainerBase : TalliskResponseBase {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD_NAMED(TalliskEntryContainerBase, EntryList, LIST)};
    return FIELDS;
  }

  std::vector<T> EntryList;
};

/// One page of a long list. Whoever wants all asks for `NextId` until it is below 1. Some lists are always counted.
template <class T, TableName LIST, bool COUNTED = false>
struct TalliskPageBase : TalliskResponseBase {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {
        FIELD_NAMED(TalliskPageBase, CurrentId, "current_page"),   FIELD_NAMED(TalliskPageBase, NextId, "next_page"),
        FIELD_NAMED(TalliskPageBase, PreviousId, "previous_page"), FIELD_NAMED(TalliskPageBase, EntryList, LIST),
        FIELD_NAMED(TalliskPageBase, Count, "count"),
    };
    return FIELDS;
  }

  int32_t CurrentId = 0, NextId = 0, PreviousId = 0;
  std::vector<T> EntryList;
  /// How many there are on all pages, where the backend counts them.
  std::conditional_t<COUNTED, int32_t, std::optional<int32_t>> Count{};
};

using BalanceEntryContainer = TalliskEntryContainerBase<Balance, "balances">;
using InventoryEntryContainer = TalliskEntryContainerBase<Inventory, "inventories">;
using InventoryPage = TalliskPageBase<Inventory, "inventories">;

// The account

struct CreatePlayerResult : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  int32_t PlayerId = 0, PlayerAccountStatus = 0;
};

struct PlayerStatus : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::optional<int32_t> PlayerId;
  /// Not 0: this device has a player.
  int32_t IsCreated = 0;
  std::optional<int32_t> PlayerAccountStatus;
};

/// The address of a page of the support site; the player's token is in it.
struct UrlResult : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("tss_temporary_token") OptionalText Token;
  OptionalText UrlWithToken;
};

struct LinkagePlayerToken : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("tallisk_player_game_linkage_token") std::string Token;
  int64_t ExpiredAt = 0;
};

struct Passphrase : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("passphrase") std::string PassPhrase;
  int64_t ExpiredAt = 0;
};

/// Whether the player is linked with an account elsewhere, and with whose.
struct FacebookLinkageStatus : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("facebook_linkage") std::optional<bool> linkage;
  AT("facebook_uid") std::optional<int64_t> uid;
  AT("facebook_name") OptionalText name;
};
struct TwitterLinkageStatus : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("twitter_linkage") std::optional<bool> linkage;
};

/// Both ends belong to the zone.
struct AgeZone : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("age_ge") std::optional<int32_t> AgeGreaterThanOrEqual;
  AT("age_le") std::optional<int32_t> AgeLessThanOrEqual;
  OptionalText ZoneName;
};

struct JudgeAgeMatchingResponse : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("matched_player_ids") std::vector<int32_t> PlayerIds;
};

struct NgWords : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("ng_words") std::vector<std::string> Words;
};

// Assets and tables

struct AssetFile {
  static std::span<const engine::Field> Fields();

  std::string File, HashValue;
  int64_t LastUpdatedAt = 0;
};

struct AssetList : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::string BaseUrl;
  std::optional<std::vector<AssetFile>> Files;
};

struct PlayerDatas : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  /// The player's tables as JSON.
  AT("player") std::string Datas;
  int32_t DataStatus = 0;
};

struct MasterData {
  static std::span<const engine::Field> Fields();

  AT("key") std::string Name;
  /// JSON.
  OptionalText Data;
  std::string Label;
};

struct MasterDatas : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("master.*") std::vector<MasterData> Datas;
};

// What is sold and given

struct Product {
  static std::span<const engine::Field> Fields();
  /// Not sold in the device's store.
  bool IsVirtualCurrencyProduct() const { return !PlatformProductId; }

  AT("id") uint32_t ID = 0;
  OptionalText PlatformProductId, Description;
  std::string Name;
  std::optional<uint32_t> Price;
  AT("imageUrl") OptionalText ImageURL;
  std::optional<int64_t> PriceAmountMicros;
  int64_t BuyLimit = 0;
  std::optional<int64_t> BoughtQuantity;
  int32_t Label = 0;
  int64_t OpenedAt = 0, ClosedAt = 0;
  OptionalText CurrencyCode;
  AT("item_set_name_for_api") OptionalList<std::string> ItemSetNames;
  std::optional<int64_t> GroupKey;
};

struct PurchaseResult : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::vector<Balance> Balances;
  std::vector<Inventory> Inventories;
};

struct VirtualCurrency {
  static std::span<const engine::Field> Fields();

  int32_t Id = 0;
  std::string Name, Description;
  int32_t Quantity = 0;
};

struct RecoverableProduct {
  static std::span<const engine::Field> Fields();

  uint32_t ProductId = 0;
};

struct PurchasingStatus : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  bool AbortedTransactionExists = false;
  std::vector<RecoverableProduct> RecoverableProducts;
};

/// Purchases that had broken off, and what came of each.
struct RecoverResponse : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  struct RecoverSuccess {
    static std::span<const engine::Field> Fields();

    uint32_t ProductId = 0;
    AT("response.inventories") std::vector<Inventory> Inventories;
    AT("response.balances") std::vector<Balance> Balances;
    AT("response.purchased_virtual_currency") std::optional<VirtualCurrency> PurchasedVirtualCurrency;
  };
  std::vector<RecoverSuccess> Success;
  std::vector<RecoverableProduct> Error;
};

/// How often what is in a group is drawn: "12.5 %".
struct GroupProbability {
  static std::span<const engine::Field> Fields();

  std::string Key, Value;
};

struct NormalLotItem {
  static std::span<const engine::Field> Fields();

  int32_t ItemValue = 0, ItemCount = 0;
};

struct LotItem {
  static std::span<const engine::Field> Fields();

  std::string Name;
  uint32_t Value = 0;
  int32_t Quantity = 0;
  std::string Probability;
  OptionalText GroupKey;
};

struct ItemSetRecord : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::vector<LotItem> Items;
  AT("probability_per_group_key.*") std::vector<GroupProbability> ProbabilityPerGroupKey;
};

/// A lottery whose price and prizes change from step to step.
struct StepUpLot {
  static std::span<const engine::Field> Fields();
  void OnAfterDeserialize() { std::ranges::sort(Steps, {}, &Step::StepIndex); }

  struct VirtualCurrencyInfo {
    static std::span<const engine::Field> Fields();

    int32_t Id = 0;
    std::string Name, Description;
  };
  struct Step {
    static std::span<const engine::Field> Fields();

    int32_t StepIndex = 0, VirtualCurrencyAmount = 0;
    std::optional<int32_t> MaxCount;
  };
  struct PlayerStatusInfo {
    static std::span<const engine::Field> Fields();

    int32_t CurrentStepIndex = 0, CurrentStepCount = 0;
    std::optional<int32_t> CurrentStepRestCount;
    int32_t TotalCount = 0;
    /// Goes with the next purchase.
    std::string NextPurchaseHash;
  };
  std::string Name, Description, UniqueKey;
  /// What it is paid with.
  VirtualCurrencyInfo VirtualCurrency;
  int64_t OpenedAt = 0, ClosedAt = 0;
  std::vector<Step> Steps;
  PlayerStatusInfo PlayerStatus;
};

struct StepUpLotDetail : TalliskResponseBase {
  static std::span<const engine::Field> Fields();
  void OnAfterDeserialize() { std::ranges::sort(Steps, {}, &Step::Index); }

  struct Lot {
    static std::span<const engine::Field> Fields();

    std::string Key;
    int32_t Count = 0;
    std::vector<LotItem> Items;
    AT("probability_per_group_key.*") std::vector<GroupProbability> ProbabilityPerGroupKey;
  };
  struct Step {
    static std::span<const engine::Field> Fields();

    AT("step_index") int32_t Index = 0;
    AT("lots.*") std::vector<Lot> Lots;
  };
  std::string Name, Description;
  std::vector<Step> Steps;
};

struct StepUpPurchaseResult : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::string Name, Description;
  std::vector<Balance> Balances;
  AT("inventories.*") std::vector<Inventory> Inventories;
  StepUpLot::PlayerStatusInfo PlayerStatus;
};

/// What the prize of an achievement or of a login bonus holds. `Type` 1 is an item, 2 a currency.
struct Item {
  static std::span<const engine::Field> Fields();

  AT("item_name") std::string Name;
  AT("item_value") int32_t Value = 0;
  AT("item_count") int32_t Count = 0;
  AT("item_type") int32_t Type = 0;
};

struct AchievementPrize {
  static std::span<const engine::Field> Fields();

  std::string Key, Message;
  bool IsReceived = false;
  AT("items") std::vector<Item> ItemList;
};

struct LoginBonus {
  static std::span<const engine::Field> Fields();

  int32_t ID = 0;
  std::string Name, Description;
  int64_t OpenedAt = 0, ClosedAt = 0;
};

/// Campaigns are told in the same words.
using CampaignRecord = LoginBonus;

struct LoginBonusPrize {
  static std::span<const engine::Field> Fields();

  int32_t RequiredCount = 0;
  std::string InventoryMessage;
  std::optional<bool> IsLot;
  AT("items") std::vector<Item> ItemList;
};
using LoginBonusPrizePage = TalliskPageBase<LoginBonusPrize, "login_bonus_prizes">;

struct LoginBonusRecord : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("") LoginBonusPrizePage Prizes;
  int32_t ID = 0;
  std::string Name, Description;
  std::optional<int32_t> MaxCount, MaxPeriod;
  bool RepeatWithCount = false, RepeatWithPeriod = false;
  int64_t OpenedAt = 0, ClosedAt = 0;
};

struct LoginBonusStatus {
  static std::span<const engine::Field> Fields();

  int32_t ID = 0;
  std::string NameForApis;
  bool CanReceiveNext = false;
  int32_t Count = 0;
  std::optional<int64_t> LastReceivedAt;
};

struct IncrementLoginCountResult {
  static std::span<const engine::Field> Fields();

  int32_t ID = 0;
  std::string Name, NameForApis;
  int32_t Count = 0;
  std::vector<int64_t> InventoryIds;
};

/// What waits in the present box since.
struct ClaimRankingRewardsResponse : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::vector<int64_t> InventoryIds;
};

struct RankingRecord {
  static std::span<const engine::Field> Fields();

  AT("id") int32_t RankingId = 0;
  std::string NameForApi;
};

struct RankingInfo {
  static std::span<const engine::Field> Fields();

  int32_t PlayerId = 0, Rank = 0, Score = 0;
  OptionalText Extra;
};

// Players among each other

struct FriendInfo {
  static std::span<const engine::Field> Fields();

  AT("friend.target_player_id") int32_t PlayerId = 0;
  AT("friend.created_at") int64_t CreatedAt = 0;
  AT("friend.updated_at") int64_t UpdatedAt = 0;
};

struct FriendRequest {
  static std::span<const engine::Field> Fields();

  AT("player.id") int32_t PlayerId = 0;
  int64_t CreatedAt = 0, UpdatedAt = 0;
};

/// After a change of friends or requests: what is left of either.
struct FriendCounts : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::optional<int32_t> FriendCount, FriendRequestCount;
};

struct FriendsLimit : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  int32_t FriendLimit = 0;
  std::optional<int64_t> UpdatedAt;
};

struct Blacklist {
  static std::span<const engine::Field> Fields();

  enum class Blacklister : int32_t { Player, Developer };
  AT("player_id") int32_t BlacklistedPlayerId = 0;
  int64_t CreatedAt = 0;
  Blacklister CreatedBy = Blacklister::Player;

  void OnAfterDeserialize() { CreatedBy = CreatedBy == Blacklister::Developer ? Blacklister::Developer : Blacklister::Player; }
};

struct IsOnBlacklistOfResponse : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("blacklisted") bool IsBlacklisted = false;
};

struct PlayerEntry {
  static std::span<const engine::Field> Fields();

  uint32_t PlayerId = 0;
  bool IsFriend = false;
  /// The tables that were asked for, as JSON.
  OptionalText PlayerData;
};

struct MessageQueueEntry {
  static std::span<const engine::Field> Fields();

  int32_t Id = 0, FromPlayerId = 0;
  /// JSON.
  OptionalText Message;
  int64_t CreatedAt = 0;
  bool ServerDeleteFlag = false;
  std::optional<int32_t> Label;
};

struct MessageQueueCount : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("message_queue_count") int32_t Count = 0;
};

// Guilds

struct GuildInfo {
  static std::span<const engine::Field> Fields();

  int32_t GuildId = 0;
  std::string Name, Description;
  int32_t MasterPlayerId = 0, PolicyId = 0;
  std::string PolicyName, PolicyDescription;
  int32_t Point = 0, Rank = 0;
  /// Told of one guild, not in lists.
  std::optional<int32_t> RestPointToNextRank;
  int32_t MemberLimitNum = 0, MemberCount = 0;
  bool AutoAccept = false, IsRecruiting = false;
  int64_t CreatedAt = 0, UpdatedAt = 0;
};

struct GuildRecord : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("") GuildInfo Guild;
};

/// The player's own standing with guilds.
struct GuildStatus : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  struct GuildSecret {
    static std::span<const engine::Field> Fields();

    std::string ValidOn, Secret;
  };
  std::optional<int32_t> GuildId;
  int64_t LatestLeftAt = 0;
  std::optional<int32_t> LatestLeftReason;
  int64_t NextJoinableAt = 0;
  OptionalText GuildHash;
  AT("guild_secrets.?") std::optional<std::vector<GuildSecret>> GuildSecrets;
  int32_t Status = 0, Point = 0, DailyPoint = 0;
  bool CanApply = false, CanCreate = false;
};

struct GuildMember {
  static std::span<const engine::Field> Fields();

  int32_t PlayerID = 0;
  int64_t CreatedAt = 0;
  /// The place among the members, which the master arranges.
  int32_t Index = 0;
};

struct GuildMemberOrder : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  int32_t GuildId = 0, MemberCount = 0;
  AT("members") std::vector<GuildMember> EntryList;
};

struct GuildPolicy {
  static std::span<const engine::Field> Fields();

  int32_t ID = 0;
  std::string Name, Description, Extra;
};

struct GuildRequest {
  static std::span<const engine::Field> Fields();

  int32_t PlayerID = 0;
  int64_t CreatedAt = 0;
};

using CountedGuildRequests = TalliskPageBase<GuildRequest, "guild_requests", true>;

/// Those who want to join the player's guild.
struct GuildRequestPage : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("") CountedGuildRequests Requests;
  int32_t GuildId = 0;
};

struct PlayerGuildInfo {
  static std::span<const engine::Field> Fields();

  int32_t PlayerId = 0;
  /// None for a player without a guild.
  std::optional<int32_t> GuildId;
  OptionalText GuildName;
};

/// After a change of a guild: what it concerns is there.
struct GuildChange : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  std::optional<int32_t> GuildId, NewMasterPlayerId, MemberLimitNum, MemberCount, RequestCount;
  std::optional<int32_t> Point, DailyPoint, PlayerGuildPoint;
  std::optional<int64_t> UpdatedAt, LatestPointAddedAt;
};

// Resources that several players read and write

struct SharedResource {
  static std::span<const engine::Field> Fields();

  /// `PlayerId` is the owner, `Type` the game's own.
  int32_t Id = 0, PlayerId = 0, Type = 0;
  std::string Value;
  int64_t CreatedAt = 0, UpdatedAt = 0, ExpiredAt = 0;
  OptionalText UniqueKey;
};

struct SharedResourceMessage {
  static std::span<const engine::Field> Fields();

  int64_t Id = 0;
  int32_t SharedResourceId = 0, PlayerId = 0;
  std::string Value;
  int64_t CreatedAt = 0;
};

struct SharedResourceResult : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("shared_resource") SharedResource Resource;
};

struct SharedResourceSentMessage : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("shared_resource") SharedResource Resource;
  AT("message") std::optional<SharedResourceMessage> SentMessage;
  /// The whole answer as JSON, for whoever has agreed on more with the backend.
  AT("") std::string OriginalResponse;
};

struct SharedResourceList : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  OptionalList<SharedResource> SharedResources;
  /// Pages and results of a search.
  std::optional<int32_t> Count, CurrentPage, NextPage, PreviousPage;
};

struct SharedResourceMessages : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  AT("shared_resource") SharedResource Resource;
  OptionalList<SharedResourceMessage> Messages;
  int32_t Count = 0, CurrentPage = 0, NextPage = 0, PreviousPage = 0;
};

// News and letters

struct Information : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  int32_t ID = 0;
  std::string Title;
  int32_t Kind = 0;
  std::string KindName, ContentType, Description;
  OptionalText UniqueKey;
  int32_t Severity = 0;
  std::string Extra;
  int64_t OpenedAt = 0, CreatedAt = 0, UpdatedAt = 0;
  bool NewFlag = false;
};

/// An answer of the support, with what letters have in their head.
struct InquiryResponse {
  static std::span<const engine::Field> Fields();

  struct InquiryAddress {
    static std::span<const engine::Field> Fields();

    OptionalText Host;
    AT("mailbox") OptionalText MailBox;
    OptionalText Name;
  };
  int32_t UID = 0;
  std::optional<int64_t> Date;
  std::optional<InquiryAddress> From, ReplyTo, Sender, To;
  OptionalText InReplyTo, MessageID, Subject;
  /// "Seen", "Deleted", "Recent".
  std::vector<std::string> Flags;
};

struct InquiryResponsesNumber : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  int32_t NumReplies = 0;
};

#undef AT

}  // namespace KvSystem::Response
