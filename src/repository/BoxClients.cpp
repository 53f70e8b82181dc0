/*
 * Links the rows of what a player owns and receives with their entities, and builds the clients
 * for them. The Columns object passed to a Link decides whether values flow from row to entity
 * (reads) or back, and whether the row is written for the first time (added). The client classes
 * add what some topics need beyond that: trimming old rows, sorting days, or writing a log without
 * loading it.
 */
#include "player/FriendEntities.h"
#include "player/ItemEntities.h"
#include "player/MailEntities.h"
#include "player/ProfileEntities.h"
#include "player/TeamPossessions.h"
#include "repository/PlayerTables.h"
#include "repository/TableClients.h"

namespace Orvane::Network {

using namespace T3K::PlayerData;

// What comes to the player: equipment, mails, purchases, gifts, bonuses, and news of friends.

static void Link(const Columns& link, EquipmentEntry& row, EquipmentEntity& piece) {
  link(row.locked, piece.locked);
  link.Created(row.createDateText);
  link.Now(row.lastUpdateText);
  // Loading stops here: ID, limitBreakExp and limitBreakCount go into the row but are not taken
  // from it by this function.
  if (link.reads) return;
  row.equipmentID = piece.ID();
  row.limitBreakExp = piece.limitBreakExp();
  row.limitBreakCount = piece.limitBreakCount();
}

static void Link(const Columns& link, BoostItemEntry& row, BoostItemEntity& use) {
  if (link.reads) return;
  row.itemID = use.itemID();
  link(row.eventID, use.eventID);
  link(row.effectTime, use.effectTime);
  link.Date(row.usedDate, row.usedDateText, use.usedDate);
}

static void Link(const Columns& link, MailEntry& row, MailEntity& mail) {
  static constexpr int64_t KEPT = 30 * 24 * 60 * 60;
  link(row.rewardID, mail.itemID);
  link(row.num, mail.numItems);
  link(row.inventoryID, mail.inventoryID);
  link(row.inventoryMessage, mail.inventoryMessage);
  link(row.mailType, mail.mailType);
  // Places the row lacks are read as -1 instead of 0: after two stored values, the third field and
  // those behind it become -1.
  link(row.textParams, mail.textParams, -1);
  link(row.route, mail.route);
  link.Created(row.createDate, row.createDateText, mail.createDate);
  // Needs the createDate that the line above has just set, and must precede the link of
  // expirationDate so that the row receives it. Done at the first save only: a mail created at
  // 1,000,000 expires at 3,592,000, and later saves do not move that.
  if (link.added && mail.expirationDateEnabled) mail.expirationDate = mail.createDate + KEPT;
  link.DateOrNone(row.receivedDate, row.receivedDateText, mail.receivedDate);
  link.DateOrNone(row.expirationDate, row.expirationDateText, mail.expirationDate);
  link.DateOrNone(row.removedDate, row.removedDateText, mail.removedDate);
}

static void Link(const Columns& link, MailTextEntry& row, MailTextEntity& text) {
  link(row.achievementKey, text.achievementKey);
  link(row.route, text.route);
  link(row.mailType, text.mailType);
  link(row.textParams, text.textParams, -1);
  link(row.inventoryID, text.inventoryID);
  link.Created(row.createDate, row.createDateText, text.createDate);
}

static void Link(const Columns& link, LoginBonusEntry& row, LoginBonusEntity& bonus) {
  link(row.count, bonus.num);
  link(row.numLaps, bonus.numLaps);
  link.DateOrNone(row.lastUpdateDate, row.lastUpdateDateText, bonus.lastUpdateDate);
  link.Created(row.createDateText);
}

static void Link(const Columns& link, LoginBonusLogEntry& row, LoginBonusLogEntity& day) {
  link(row.loginBonusID, day.loginBonusID);
  link.Created(row.createDate, row.createDateText, day.createDate);
}

static void Link(const Columns& link, ShopEntry& row, ShopEntity& article) {
  // total adds up over all periods, num only within the present one. So a save adds just what the
  // row has not counted yet, unless resetEnabled is set: then article.total is written as it
  // stands, and the flag is cleared so that this holds for one save.
  if (link.reads) {
    article.total = row.total;
  } else if (std::exchange(article.resetEnabled, false)) {
    row.total = article.total;
  } else if (article.num != 0) {
    // The row knows what was bought until the last save. With a new period the count has begun anew.
    const int32_t known = row.lastResetDate == article.lastResetDate ? row.num : 0;
    // With row.total 10 and row.num 3, a num of 5 in the same period gives 10 + 5 - 3 = 12; in a
    // new period known is 0 and it gives 15. The sum is 64 bits wide, so it cannot overflow before
    // it is clamped to between 0 and maxValue.
    article.total = row.total =
        static_cast<int32_t>(std::clamp<int64_t>(int64_t{row.total} + article.num - known, 0, article.total.maxValue));
  }
  // num and lastResetDate may only be written now, since the sum above needs the row's old values.
  link(row.num, article.num);
  link.Date(row.lastResetDate, row.lastResetDateText, article.lastResetDate);
  link(row.brandNew, article.brandNew);
  link(row.firstIntroduced, article.firstIntroduced);
  link.Created(row.createDateText);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, ClubEntry& row, ClubEntity& club) {
  const size_t count = club.gifts.size();
  if (!link.reads) {
    row.gistIDs.emplace(count);
    row.giftPostDates.emplace(count);
    row.expressed.emplace(count);
  }
  // A row may lack a list or hold a shorter one; gifts beyond its end keep what they have.
  const auto has = [](const auto& column, size_t i) { return column && i < column->size(); };
  for (size_t i = 0; i < count; i++) {
    ClubEntity::Gift& gift = club.gifts[i];
    if (!link.reads) (*row.gistIDs)[i] = gift.ID();
    else if (has(row.gistIDs, i)) gift.SetID((*row.gistIDs)[i]);
    if (has(row.giftPostDates, i)) link((*row.giftPostDates)[i], gift.postDate);
    if (!link.reads) (*row.expressed)[i] = gift.expressed.value();
    else if (has(row.expressed, i)) gift.expressed = (*row.expressed)[i];
  }
}

static void Link(const Columns& link, FriendPresentEntry& row, FriendPresentEntity& present) {
  link.DateOrNone(row.sentDate, row.sentDateText, present.sentDate);
  link.DateOrNone(row.receivedDate, row.receivedDateText, present.receivedDate);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, FriendInvitationEntry& row, FriendInvitationEntity& campaign) {
  link(row.eventID, campaign.eventID);
  link(row.supportPlayerID, campaign.supportPlayerID);
  link(row.numRewardReceivedFriends, campaign.numRewardReceivedFriends);
  link(row.numShownReceivedRewards, campaign.numShownReceivedRewards);
  link.DateOrNone(row.missionCompleteDate, row.missionCompleteDateText, campaign.missionCompleteDate);
  link(row.lastMessageSentPlayerID, campaign.lastMessageSentPlayerID);
  link.DateOrNone(row.lastMessageSentDate, row.lastMessageSentDateText, campaign.lastMessageSentDate);
}

static void Link(const Columns& link, FriendInvitationMessageEntry& row, FriendInvitationMessageEntity& message) {
  link(row.playerID, message.playerID);
  link(row.messageType, message.messageType);
  link.Date(row.recievedDate, row.recievedDateText, message.recievendDate);
}

static void Link(const Columns& link, InvitedFriendEntry& row, InvitedFriendEntity& invited) {
  link(row.status, invited.status);
  link(row.statusUpdated, invited.statusUpdated);
  link.Now(row.lastUpdateDateText);
}

namespace {

using Save = ServerSaveData;

constexpr size_t LOG_ROWS = 1024, OLD_MAILS = 250;

class MailClient final : public NumberedClient<&Save::mailList, T3K::PlayerData::Mail> {
  /// Those that still wait stay, however many.
  void OnAllUpdated(StorableDaoTransaction& transaction) override {
    KeepNewest(transaction, OLD_MAILS, &MailEntry::receivedDate);
    KeepNewest(transaction, OLD_MAILS, &MailEntry::removedDate);
  }
};

class LoginBonusClient final : public KeyedClient<&Save::loginBonusDictionary, LoginBonus> {
  void OnAllUpdated(StorableDaoTransaction& transaction) override {
    KeepNewest(transaction, LOG_ROWS, &LoginBonusEntry::lastUpdateDate);
  }
};

class LoginBonusLogClient final : public NumberedClient<&Save::loginBonusLogDictionary, LoginBonusLog> {
 public:
  void OnSync(Context& context) override {
    NumberedClient::OnSync(context);
    // Sorted after the base class has synced, so that the order covers what it leaves in Part().
    // Each ID's days run from oldest to newest, and days of equal date keep their order.
    for (auto& [ID, days] : Part()) std::ranges::stable_sort(days, {}, [](const auto& day) { return day->createDate.value(); });
  }

 private:
  void OnAllUpdated(StorableDaoTransaction& transaction) override {
    KeepNewest(transaction, LOG_ROWS, &LoginBonusLogEntry::createDate);
  }
};

/// Every purchase is a row that nobody reads back.
class ShopLogClient final : public TableClient<&Save::shopLog, ShopLog> {
 public:
  // The part itself is the only entity, which is why OnUpdate can cast to ShopLogEntity.
  void EnterData() override { entityList = {Part()}; }

 private:
  // Inserts a new row at each call instead of changing an old one, so two purchases of the same
  // item stay two rows.
  bool OnUpdate(StorableDaoTransaction& transaction, Entity& entity) override {
    auto& purchase = static_cast<ShopLogEntity&>(entity);
    const auto row = std::make_shared<ShopLogEntry>();
    Rows().InsertEntry(row, true);
    row->shopItemID = purchase.ID;
    row->num = purchase.num;
    row->createDate = Work().GetUnixTime();
    // No Link runs for this row, so a Columns is made for this one text. It needs added = true,
    // without which Created writes nothing.
    Columns(false, true).Created(row->createDateText);
    purchase.Store();
    transaction.Register(row);
    return true;
  }
  void OnAllUpdated(StorableDaoTransaction& transaction) override {
    KeepNewest(transaction, LOG_ROWS, &ShopLogEntry::createDate);
  }
};

}  // namespace

PlayerDataClients MakeBoxClients() {
  // Topics without special needs use the plain templates. Each topic but ShopLog has its Link
  // above for its row and entity types; ShopLog fills its rows in its own OnUpdate instead.
  return ClientList<OwnedClient<NumberedClient<&Save::equipmentList, Equipment>>,
                    NumberedClient<&Save::boostItemDictionary, BoostItem>, MailClient,
                    OwnedClient<NumberedClient<&Save::mailTextList, MailText>>, LoginBonusClient, LoginBonusLogClient,
                    ShopLogClient, KeyedClient<&Save::shopDictionary, T3K::PlayerData::Shop>, SingleClient<&Save::club, Club>,
                    OwnedClient<KeyedClient<&Save::friendPresentDictionary, FriendPresent>>,
                    SingleClient<&Save::friendInvitation, FriendInvitation>,
                    OwnedClient<NumberedClient<&Save::friendInvitationMessageList, FriendInvitationMessage>>,
                    KeyedClient<&Save::invitedFriendDictionary, InvitedFriend>>();
}

}  // namespace Orvane::Network
