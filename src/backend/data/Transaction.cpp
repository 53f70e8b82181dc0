/*
 * Gathers changed rows by table, writes them as JSON and sends them alone or together with an
 * action. Register fills the change set, and MakeCall writes it out and passes it to the action,
 * or to a plain save if there is none. Commit goes through the queue and reports the result, while
 * Send goes straight out. Neither clears the change set, so the same transaction can be sent again
 * with its rows.
 */
#include "backend/data/Transaction.h"

#include "backend/data/TransactionSetting.h"
#include "backend/sdk/Services.h"
#include "engine/Numbers.h"

#include <random>

namespace KvSystem {

using engine::Json;

std::span<const engine::Field> Balance::Fields() {
  // The array has to be static, because the span that is returned only points at it.
  static const engine::Field FIELDS[] = {KEY(Balance, CurrencyId, "id"),           KEY(Balance, CurrencyName, "name"),
                                         KEY(Balance, Description, "description"), KEY(Balance, Free, "free"),
                                         KEY(Balance, Paid, "paid"),               KEY(Balance, Total, "total")};
  return FIELDS;
}

std::span<const engine::Field> Inventory::Fields() {
  using T = Inventory;
  static const engine::Field FIELDS[] = {
      KEY(T, ID, "id"),
      KEY(T, Message, "message"),
      KEY(T, ItemName, "item_name"),
      KEY(T, ItemValue, "item_value"),
      KEY(T, ItemType, "item_type"),
      KEY(T, ItemCount, "item_count"),
      KEY(T, Type, "type"),
      KEY(T, ItemSetName, "item_set_name"),
      KEY(T, CreatedAt, "created_at"),
      KEY(T, ClosedAt, "closed_at"),
      KEY(T, ReceivedAt, "received_at"),
  };
  return FIELDS;
}

std::span<const engine::Field> ClaimedAchievementPrize::Fields() {
  using T = ClaimedAchievementPrize;
  static const engine::Field FIELDS[] = {KEY(T, InventoryIds, "inventory_ids"), KEY(T, Inventories, "inventories"),
                                         KEY(T, Key, "key")};
  return FIELDS;
}

std::span<const engine::Field> SaveResult::Fields() {
  using T = SaveResult;
  static const engine::Field FIELDS[] = {
      KEY(T, DataStatus, "data_status"), KEY(T, CreatedAt, "created_at"),
      KEY(T, UpdatedAt, "updated_at"),   KEY(T, AchievementPrizes, "achievement_prizes"),
      KEY(T, Balances, "balances"),      KEY(T, MessageQueueCount, "message_queue_count"),
      KEY(T, FriendLimit, "friend_limit"),
  };
  return FIELDS;
}

void ChangeSet::Register(const std::shared_ptr<DaoEntry>& entry) {
  const std::shared_ptr<ModifiableDao> dao = entry->Parent();
  if (dao == nullptr) throw std::logic_error("only rows of a table can be saved");
  Table& table = f_tables[dao->Namespace()];
  // The table is noted before anything else is decided. When whole tables are replaced this is all
  // that is needed, since the rows are read from the table itself once the call is made.
  table.dao = dao;
  if (f_replace) return;

  Row* known = table.rows.Find(entry->ID());
  // INSERTED is kept only until the first send. A row 7 that is added and deleted before it leaves
  // no operation; if a commit lies between, SetSent has made it UPDATED and the deletion goes out
  // as a remove.
  if (known != nullptr && known->status == DiffStatus::INSERTED && entry->status == DiffStatus::DELETED) {
    // Came and went: nobody needs to know. The table stays.
    table.rows.Remove(entry->ID());
    return;
  }
  static constexpr const char* OPERATIONS[] = {"add", "replace", "remove"};
  Json operation;
  // The numeric value of the status picks the text, so the order of OPERATIONS has to follow that
  // of DiffStatus.
  operation.Set("op", OPERATIONS[static_cast<int32_t>(entry->status)]);
  if (entry->status != DiffStatus::DELETED) operation.Set("value", entry->ToDict());
  // A row whose ID reads 42 gets the path "/42". A removal has only this path to name its row, as
  // it carries no value.
  operation.Set("path", "/" + entry->IDAsString());
  // A number that this save has touched before may be known to the backend: such a row is not new to it.
  const bool isNew = known == nullptr && entry->status == DiffStatus::INSERTED;
  // The status kept here can differ from the operation. If row 7 is removed and then inserted
  // again, the operation is an add but the status becomes UPDATED, so that one more removal is
  // sent and not cancelled out.
  table.rows[entry->ID()] = {isNew || entry->status == DiffStatus::DELETED ? entry->status : DiffStatus::UPDATED,
                             std::move(operation)};
  if (isNew) entry->status = DiffStatus::UPDATED;
}

// Touches only the status and not the operation, so a repeated commit still sends an add as an
// add. What changes is how a later deletion of the row is treated.
void ChangeSet::SetSent() {
  for (auto& [name, table] : f_tables)
    for (auto& [id, row] : table.rows)
      if (row.status == DiffStatus::INSERTED) row.status = DiffStatus::UPDATED;
}

std::vector<std::string> ChangeSet::GetNamespaces() const {
  std::vector<std::string> names;
  // Walks the same map as GetUpdatePlayerDataJson, so the names agree with the tables in the JSON,
  // including those whose rows have cancelled out.
  for (const auto& [name, table] : f_tables) names.push_back(name);
  return names;
}

std::string ChangeSet::GetUpdatePlayerDataJson() const {
  Json tables = Json::Object();
  const TableSchema schema = TableSchema::Current();
  for (const auto& [name, table] : f_tables) {
    if (f_replace) {
      // Reads the table as it is now, not as it was at registration, so changes made in between go
      // out too.
      tables.Set(name, table.dao->ToDict());
      continue;
    }
    Json operations = Json::List(), mark;
    // If no rows are left, the list holds just the schema mark that follows.
    for (const auto& [id, row] : table.rows) operations.Append(row.operation);
    mark.Set("op", "replace");
    mark.Set("path", "/" + schema.key);
    mark.Set("value", schema.value);
    operations.Append(std::move(mark));
    tables.Set(name, std::move(operations));
  }
  return tables.Write();
}

StorableDaoTransaction::Action StorableDaoTransaction::Inventories(std::vector<int64_t> ids) {
  // The ids are held by value and passed on without being moved out, because the action runs anew
  // for each call that is made.
  return
      [ids = std::move(ids)](const Changes& c) { return TalliskPlayerData::SavePlayerData(c.names, c.tables, c.replace, ids); };
}
StorableDaoTransaction::Action StorableDaoTransaction::Purchase(int32_t productId, int32_t quantity, int32_t currencyId) {
  return [=](const Changes& c) {
    return TalliskPayment::PurchaseAndSave(productId, quantity, currencyId, c.names, c.tables, c.replace);
  };
}
StorableDaoTransaction::Action StorableDaoTransaction::Achievements(std::vector<std::string> keys, bool asReceived,
                                                                    bool repeated) {
  return [=, keys = std::move(keys)](const Changes& c) {
    // Both services take the same arguments; the flag is settled when the action is made and so
    // stays the same for a repeated commit.
    return repeated ? TalliskRepeatedAchievement::ClaimAchievementPrizesAndSave(keys, c.names, c.tables, asReceived, c.replace)
                    : TalliskAchievement::ClaimAchievementPrizesAndSave(keys, c.names, c.tables, asReceived, c.replace);
  };
}
StorableDaoTransaction::Action StorableDaoTransaction::FriendsLimit(int32_t limit) {
  return [=](const Changes& c) { return TalliskFriend::SetFriendsLimitAndSave(c.names, c.tables, c.replace, limit); };
}
StorableDaoTransaction::Action StorableDaoTransaction::DeleteMessages(std::vector<int32_t> ids) {
  return [ids = std::move(ids)](const Changes& c) {
    return TalliskMessageQueue::DeleteMessageQueuesAndSave(ids, c.names, c.tables);
  };
}
StorableDaoTransaction::Action StorableDaoTransaction::SendMessage(std::vector<int32_t> playerIds, std::string message,
                                                                   std::optional<int32_t> label, OptionalText expiredAt,
                                                                   bool serverDeleteFlag) {
  return [=](const Changes& c) {
    return TalliskMessageQueue::SendMessageQueuesAndSave(playerIds, message, label, expiredAt, serverDeleteFlag, c.names,
                                                         c.tables);
  };
}

namespace {

/// Two purchases of one thing read the same, and both are meant. One whose answer got lost is sent again, and known by its mark.
StorableDaoTransaction::Action Marked(StorableDaoTransaction::Action action) {
  // An empty action must stay empty. Wrapped in the lambda it would count as present, and
  // ShouldSkip and MakeCall would take it for a real one.
  if (!action) return action;
  std::random_device device;
  // Drawn once for each transaction and not for each call, so that a second commit carries the
  // same mark as the first.
  const std::string mark = engine::ToText(device(), "x8") + engine::ToText(device(), "x8");
  return [mark, action = std::move(action)](const StorableDaoTransaction::Changes& changes) {
    TalliskCall call = action(changes);
    // Puts the mark before the closing brace: {"a":1} becomes {"a":1, "transaction":"..."}. The
    // text must therefore end with that brace and hold at least one field already, or the comma
    // would stand alone.
    call.json.insert(call.json.size() - 1, ", \"transaction\":\"" + mark + "\"");
    return call;
  };
}

/// A save that is not confirmed must not pass for one. With a friend limit it is confirmed by the limit and its date alone.
SaveResult ReadSaved(const TalliskApiSteps::Reply& reply) {
  SaveResult saved = ReadReply<SaveResult>(*reply);
  // An update date with a friend limit passes, and so does one with both a data status and a
  // creation date; an update date with the data status alone throws. This runs before Finish, so
  // an unconfirmed save is not announced to listeners.
  if (!saved.UpdatedAt || !(saved.FriendLimit || (saved.DataStatus && saved.CreatedAt)))
    throw std::invalid_argument("the answer does not tell of the save");
  return saved;
}

}  // namespace

StorableDaoTransaction::StorableDaoTransaction(bool replace, Action action)
    : f_replace(replace || !TransactionSetting::Instance().useTallisk), f_action(Marked(std::move(action))),
      f_changes(f_replace) {}

void StorableDaoTransaction::Register(const std::shared_ptr<DaoEntry>& entry) {
  // Comes first because it throws for a row without a table, which then does not get into
  // f_entries. An entry stays listed there even if its insertion and deletion cancelled out.
  f_changes.Register(entry);
  if (std::ranges::find(f_entries, entry) == f_entries.end()) f_entries.push_back(entry);
}

TalliskCall StorableDaoTransaction::MakeCall() const {
  const Changes changes{f_changes.GetNamespaces(), f_changes.GetUpdatePlayerDataJson(), f_replace};
  return f_action ? f_action(changes) : TalliskPlayerData::SavePlayerData(changes.names, changes.tables, changes.replace, {});
}

IFuture<SaveResult> StorableDaoTransaction::Commit() {
  if (ShouldSkip()) return Futures::Return(SaveResult());
  f_changes.SetSent();
  // The call is written now and not when its turn in the queue comes, so rows registered after
  // this point need another commit.
  return TalliskApi<SaveResult>(MakeCall(), ReadSaved).EnqueueOrStart();
}

void StorableDaoTransaction::Send() {
  if (ShouldSkip()) return;
  f_changes.SetSent();
  // Bypasses TalliskApi, so there is no timeout, and no answer reaches the clock, the revisions or
  // the listeners from here.
  MakeCall().Send();
}

}  // namespace KvSystem
