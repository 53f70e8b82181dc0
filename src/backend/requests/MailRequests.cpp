/*
 * Fills the present box and takes gifts out of it. MailGet reads the backend's gifts page by page,
 * moves those of the game into the player data, saves, and only then builds the two lists that it
 * answers with. MailReceive works on the mails of such an answer: a mail with an entity is paid
 * out from the player data, one without is passed to the backend by its inventoryID along with the
 * save. Both share mailTextList, whose texts MailGet binds to gifts and MailReceive uses up when
 * it writes the history.
 */
#include "backend/requests/MailRequests.h"

#include "analytics/HadoopLog.h"
#include "backend/data/Operations.h"
#include "backend/requests/BoostQuestion.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/InventoryType.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "player/Mail.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"
#include "screens/home/Badge.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using namespace KvSystem;

namespace {

// The badge stops before page 5, so it reads up to 4 pages of 30, or 120 gifts, while the full
// list reads on to the end.
constexpr int32_t PAGE_ITEM_NUM = 30, BADGE_GET_PAGE_MAX = 4;
// What a gift's value is: a reward of the game, or an item of the backend.
constexpr int32_t ITEM_OF_GAME = 0, ITEM_OF_BACKEND = 1;
/// The backend writes a later one for "never".
constexpr int64_t LAST_DATE = 29'999'999'999;

// 0 stands for no end. It comes back for a missing ClosedAt and for one past LAST_DATE, such as
// 30,000,000,000.
int64_t EndOf(const Inventory& gift) { return gift.ClosedAt && *gift.ClosedAt <= LAST_DATE ? *gift.ClosedAt : 0; }

// A text with -1 has no gift yet, so asking for -1 gives null and not the first free text.
std::shared_ptr<MailTextEntity> TextOf(int64_t inventoryID) {
  const auto& texts = Work().serverSaveData->mailTextList;
  const auto found = std::ranges::find_if(texts, [&](const auto& text) { return text->inventoryID == inventoryID; });
  return inventoryID != -1 && found != texts.end() ? *found : nullptr;
}

}  // namespace

// The box

ErrorInfo::Table MailGet::CustomErrorInfos() {
  static const auto ROWS =
      RoadErrors({.apiType = ApiType::MailGet, .errorType = ErrorType::Return, .dialogType = DialogType::YesNo});
  return ROWS;
}

void MailGet::OnStartConnect() {
  f_inventories.clear();
  ReadPage(1);
}

// Each answer asks for the next page until NextId is below 1 or the badge has enough. Sort
// therefore runs after the last page, with the gifts of the earlier ones gathered in
// f_inventories.
void MailGet::ReadPage(int32_t page) {
  Await(Domain::TalliskGetInventories(page, PAGE_ITEM_NUM, {.OnlyUnreceived = true}), [this](const Response::InventoryPage& reply) {
    f_inventories.insert(f_inventories.end(), reply.EntryList.begin(), reply.EntryList.end());
    reply.NextId < 1 || (f_type == Type::BadgeGet && reply.NextId > BADGE_GET_PAGE_MAX) ? Sort() : ReadPage(reply.NextId);
  });
}

void MailGet::Sort() {
  f_achievements.clear();
  f_currencies.clear();
  std::vector<Inventory> gachaItems;
  std::vector<int64_t> taken;
  // Gifts of the backend are kept aside for SetAnswer, while those of the game are turned into
  // player data and their IDs noted in `taken`. A gift with another ItemType is passed over and
  // stays out of `taken`.
  for (Inventory& gift : std::exchange(f_inventories, {})) {
    if (gift.ItemType == ITEM_OF_BACKEND) {
      (gift.Type == InventoryType::GIVEN_AS_ACHIEVEMENT ? f_achievements : f_currencies).push_back(std::move(gift));
    } else if (gift.ItemType == ITEM_OF_GAME) {
      taken.push_back(gift.ID);
      if (InventoryType::IsFromDraw(gift.Type, gift.Message)) gachaItems.push_back(std::move(gift));
      else AddMail(gift);
    }
  }
  BindTexts();
  for (const Inventory& gift : gachaItems) AddGachaItem(gift);
  // Comes after AddMail, so that a gift that arrives already expired is marked before the answer
  // is built.
  RemoveExpired();
  const auto saved = [this](PlayerDataUpdate&) {
    SetAnswer();
    SetSuccess();
  };
  // A save follows even when nothing was taken, since texts may have been bound and mails marked
  // as removed.
  if (taken.empty()) StartChild<PlayerDataUpdate>(saved);
  else StartChild<PlayerDataUpdate>(saved, StorableDaoTransaction::Inventories(std::move(taken)));
}

/// The texts wait for the gifts that they are about: the oldest belong together.
void MailGet::BindTexts() {
  // Texts and gifts are matched by key, oldest first. With texts of one key from seconds 10 and 20
  // and gifts from 11 and 21, the gift from 11 gets the text from 10 and the other the text from
  // 20.
  std::vector<MailTextEntity*> free;
  for (const auto& text : Work().serverSaveData->mailTextList)
    if (text->inventoryID == -1) free.push_back(text.get());
  std::ranges::stable_sort(free, {}, [](const MailTextEntity* text) { return text->createDate.value(); });
  std::vector<const Inventory*> gifts;
  for (const Inventory& gift : f_achievements)
    if (TextOf(gift.ID) == nullptr) gifts.push_back(&gift);
  std::ranges::stable_sort(gifts, {}, &Inventory::CreatedAt);
  for (const Inventory* gift : gifts) {
    const auto text =
        std::ranges::find_if(free, [&](const MailTextEntity* each) { return each->achievementKey.value() == gift->Message; });
    if (text == free.end()) continue;
    (*text)->inventoryID = gift->ID;
    // A text serves one gift, so it leaves the free ones as soon as it is bound.
    free.erase(text);
  }
}

void MailGet::AddMail(const Inventory& gift) {
  const auto mail = std::make_shared<MailEntity>(-1);
  mail->itemID = gift.ItemValue;
  mail->numItems = gift.ItemCount;
  mail->inventoryID = gift.ID;
  mail->inventoryMessage = gift.Message;
  mail->mailType = +Define::MailType::None;
  mail->createDate = gift.CreatedAt;
  mail->expirationDateEnabled =
      gift.Type != InventoryType::PURCHASED && !Orvane::Mail::IsIndefinitely(Define::MailType::None, gift.ItemValue);
  // An end set by the backend takes the place of the flag. ClosedAt is ignored where the flag is
  // already false, as for purchased gifts, and one past LAST_DATE leaves an expirationDate of 0.
  if (mail->expirationDateEnabled && gift.ClosedAt) {
    mail->expirationDateEnabled = false;
    mail->expirationDate = EndOf(gift);
  }
  Work().serverSaveData->mailList.push_back(mail);
}

/// A draw whose answer got lost has left it there.
void MailGet::AddGachaItem(const Inventory& gift) {
  // A character goes straight to the player, while other items of a draw are handed to
  // CreateGachaItem.
  if (Reward::GetType(gift.ItemValue) == RewardType::Character) {
    Reward::Add(RewardRoute::Gacha, gift.ItemValue, gift.ItemCount);
    return;
  }
  // The draw stands second in the message.
  const std::string_view message = gift.Message;
  // In a message like "a,57,b" the part after the first comma is "57,b", which is cut to 57.
  // Without a comma or a number the draw is -1.
  const size_t comma = message.find(',');
  const std::string_view gachaID = comma == std::string_view::npos ? std::string_view() : message.substr(comma + 1);
  Orvane::Mail::CreateGachaItem(gift.ItemValue, gift.ItemCount,
                                engine::ParseNumber<int32_t>(gachaID.substr(0, gachaID.find(','))).value_or(-1));
}

void MailGet::RemoveExpired() {
  for (const auto& mail : Work().serverSaveData->mailList) {
    const bool waits = mail->receivedDate == 0 && mail->removedDate == 0;
    // A mail is still good in the very second of its expirationDate, and 0 does not expire.
    // Expired ones are marked and not erased; SetAnswer leaves them out by their removedDate.
    if (!waits || mail->expirationDate == 0 || mail->expirationDate >= startConnectTime) continue;
    mail->removedDate = startConnectTime;
    HadoopLog::Add(HadoopLogType::MailLost, {mail->itemID.value(), mail->numItems.value()});
  }
}

void MailGet::SetAnswer() {
  mailList.clear();
  receivedMailList.clear();
  // Titles and texts are made only for the full list, as the badge needs no more than the number
  // of mails.
  const bool worded = f_type == Type::MailListGet;
  for (const auto& entity : Work().serverSaveData->mailList) {
    if (entity->removedDate != 0) continue;
    const auto mail = std::make_shared<Mail>(Mail{.entity = entity, .itemID = entity->itemID, .numItems = entity->numItems,
                                                  .createDate = entity->createDate, .expirationDate = entity->expirationDate,
                                                  .receivedDate = entity->receivedDate, .route = RewardRoute(entity->route.value())});
    if (worded) {
      mail->title = entity->GetTitleText();
      mail->detail = entity->GetDetailText();
    }
    (mail->receivedDate != 0 ? receivedMailList : mailList).push_back(mail);
  }
  for (const auto* group : {&f_achievements, &f_currencies}) {
    for (const Inventory& gift : *group) {
      const auto mail = std::make_shared<Mail>(Mail{.inventoryID = gift.ID, .itemID = Work().serverSaveData->ConvertServerItemIDToGameItemID(gift.ItemValue),
                                                    .numItems = gift.ItemCount, .detail = gift.Message, .createDate = gift.CreatedAt,
                                                    .expirationDate = EndOf(gift), .route = RewardRoute::Mail});
      if (worded) mail->title = MailEntity::GetTitleText(mail->itemID, mail->numItems);
      // A text bound by BindTexts replaces the backend's own message and tells the route; without
      // one, the message and RewardRoute::Mail stay.
      if (const auto text = worded ? TextOf(gift.ID) : nullptr) {
        MailTextParams params;
        std::ranges::copy(text->textParams, params.begin());
        mail->detail = MailEntity::GetDetailText(Define::MailType(text->mailType.value()), params, {});
        mail->route = RewardRoute(text->route.value());
      }
      mailList.push_back(mail);
    }
  }
  if (Work().badge) Work().badge->UpdateUnreadMails(static_cast<int32_t>(mailList.size()), startConnectTime);
  // Oldest first, so that the erase cuts off the oldest: of 260 the first 10 go. The size check
  // keeps end() - HISTORY_MAX inside the list.
  std::ranges::stable_sort(receivedMailList, {}, [](const auto& mail) { return mail->receivedDate; });
  if (receivedMailList.size() > HISTORY_MAX)
    receivedMailList.erase(receivedMailList.begin(), receivedMailList.end() - HISTORY_MAX);
  // Numbers start at 1 and run on through both lists, so no two mails of an answer share one.
  int32_t no = 0;
  for (const Mails* mails : {&mailList, &receivedMailList})
    for (const auto& mail : *mails) mail->uniqueNo = ++no;
}

// Taking

ErrorInfo::Table MailReceive::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    auto rows = RoadErrors({.apiType = ApiType::MailReceive, .dialogType = DialogType::YesNo}, true);
    const auto add = [&](int32_t id, ErrorType errorType, std::string_view text) {
      rows.push_back({.apiType = ApiType::MailReceive, .code = ErrorCode::Custom(id), .errorType = errorType, .textID = text});
    };
    add(CUSTOM_ERROR_MAIL_NO_EXIST_ALL, ErrorType::None, "NETWORK_ERROR_MAIL_NO_EXIST_ALL");
    add(CUSTOM_ERROR_MAIL_NO_EXIST, ErrorType::Update, "NETWORK_ERROR_MAIL_NO_EXIST");
    add(CUSTOM_ERROR_MAIL_EXPIRED, ErrorType::Update, "NETWORK_ERROR_MAIL_EXPIRED");
    add(CUSTOM_ERROR_MAIL_ITEM_POSSESSION_OVER, ErrorType::None, "NETWORK_ERROR_MAIL_ITEM_POSSESSION_OVER");
    BoostQuestion::AddRows(rows, ApiType::MailReceive, HANDRING_NO_CONFIRMED_BOOST_ITEM);
    return rows;
  }();
  return ROWS;
}

void MailReceive::OnStartConnect() {
  afterAcquisitionInfo = {};
  const auto isExpired = [this](const auto& mail) {
    return mail->expirationDate != 0 && mail->expirationDate < startConnectTime;
  };
  // One expired mail stops the whole request, before anything has been given.
  if (std::ranges::any_of(f_mailList, isExpired)) return SetError(ErrorCode::Custom(CUSTOM_ERROR_MAIL_EXPIRED));
  // Only a single mail that still waits leads to the question. It is raised as an error with
  // nothing given yet, and OnInterruptHandling carries on with ReceiveAll.
  if (!f_several && f_mailList.front()->receivedDate == 0)
    if (const auto question = BoostQuestion::Find(f_mailList.front()->itemID, startConnectTime)) return SetError(*question);
  ReceiveAll();
}

void MailReceive::OnInterruptHandling(int32_t handlingNo) {
  if (handlingNo == HANDRING_NO_CONFIRMED_BOOST_ITEM) ReceiveAll();
}

// Takes what it can: a mail without room is passed over and the rest go on, so the request fails
// only when not one was received.
void MailReceive::ReceiveAll() {
  bool refused = false, received = false;
  std::vector<int64_t> inventories;
  // Rewards from the player data are added at once by Receive, so CanAdd sees the earlier ones.
  // Gifts of the backend are not, so a single room is used for them through the whole loop.
  RewardRoom room;
  HadoopLog::ServerGrants grants;
  // Mails that already have a receivedDate are skipped, so sending the same list again gives
  // nothing twice.
  for (const auto& mail : f_mailList) {
    if (mail->receivedDate != 0 || (f_several && !MultipleReceive::CanReceived(MultipleReceive::Type::Mail, mail->itemID)))
      continue;
    // It would be gone without having been given.
    if (mail->entity != nullptr && Reward::IsHeldByBackend(mail->itemID)) continue;
    // What the backend holds is only counted after the save.
    if (mail->entity != nullptr ? !Reward::CanAdd(mail->itemID, mail->numItems) : !room.Take(mail->itemID, mail->numItems)) {
      refused = true;
      continue;
    }
    Receive(*mail);
    if (mail->entity == nullptr) {
      inventories.push_back(mail->inventoryID);
      grants.Add(mail->itemID, mail->numItems, mail->route);
    }
    received = true;
  }
  if (!received) {
    // Lack of room is named before absence: if even one mail was refused for it, the player is
    // told that, and otherwise that there was nothing to take.
    const auto nothing = f_several ? CUSTOM_ERROR_MAIL_NO_EXIST_ALL : CUSTOM_ERROR_MAIL_NO_EXIST;
    return SetError(ErrorCode::Custom(refused ? CUSTOM_ERROR_MAIL_ITEM_POSSESSION_OVER : nothing));
  }
  const auto saved = [this](PlayerDataUpdate&) { SetSuccess(); };
  if (inventories.empty()) StartChild<PlayerDataUpdate>(saved);
  else StartChild<PlayerDataUpdate>(saved, StorableDaoTransaction::Inventories(std::move(inventories)));
}

void MailReceive::Receive(MailGet::Mail& mail) {
  mail.receivedDate = startConnectTime;
  if (mail.entity != nullptr) {
    // The entity is marked as well as the mail, because the next MailGet builds its lists from the
    // entities.
    mail.entity->receivedDate = startConnectTime;
    const AfterAcquisitionInfo::Entry entry{mail.itemID, mail.numItems};
    afterAcquisitionInfo.SetInfoAndRewardAdd(mail.route, {&entry, 1});
  } else {
    AddHistory(mail);
  }
  if (Work().badge) Work().badge->AddNumUnreadMails(-1);
}

/// The backend forgets what it has given.
void MailReceive::AddHistory(const MailGet::Mail& mail) {
  // The record has its receivedDate from the start, so SetAnswer lists it among the received mails
  // and RemoveExpired leaves it alone.
  const auto record = std::make_shared<MailEntity>(-1);
  record->itemID = mail.itemID;
  record->numItems = mail.numItems;
  record->inventoryID = mail.inventoryID;
  record->route = +mail.route;
  record->receivedDate = startConnectTime;
  record->createDate = mail.createDate;
  record->expirationDateEnabled = false;
  if (const auto text = TextOf(mail.inventoryID)) {
    record->mailType = text->mailType.value();
    // The wording is copied into the record before the text is erased. `text` is a shared pointer
    // of its own, so it stays valid while its element leaves the list.
    for (size_t i = 0; i < MailEntity::TEXT_PARAM_NUM; ++i) record->textParams[i] = text->textParams[i];
    std::erase(Work().serverSaveData->mailTextList, text);
  } else {
    record->mailType = +Define::MailType::None;
    // Without a bound text, mail.detail still holds the backend's message, as SetAnswer put it
    // there.
    record->inventoryMessage = mail.detail;
  }
  Work().serverSaveData->mailList.push_back(record);
}

}  // namespace Orvane::Network::Connector
