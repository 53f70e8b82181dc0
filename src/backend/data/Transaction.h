#pragma once

#include "backend/data/Dao.h"
#include "backend/data/SaveResult.h"

namespace KvSystem {

/// The rows that a save carries. Each goes out as it was when it was last registered.
class ChangeSet {
 public:
  /// Whole tables go out instead of single rows.
  explicit ChangeSet(bool replace) : f_replace(replace) {}

  /// After every change of a row, its insertion and removal included.
  void Register(const std::shared_ptr<DaoEntry>& entry);
  /// The backend may know its rows from now on, whatever becomes of the save. They go out again as they are.
  void SetSent();
  bool Exists() const { return !f_tables.empty(); }
  std::vector<std::string> GetNamespaces() const;
  std::string GetUpdatePlayerDataJson() const;

 private:
  struct Row {
    DiffStatus status;
    engine::Json operation;
  };
  struct Table {
    std::shared_ptr<ModifiableDao> dao;
    engine::OrderedMap<uint32_t, Row> rows;
  };

  const bool f_replace;
  engine::OrderedMap<std::string, Table> f_tables;
};

/// A save of player data, alone or in one step with something else that must not happen without it. It can be committed
/// again after a failure, and then sends the same.
class StorableDaoTransaction {
 public:
  struct Changes {
    std::vector<std::string> names;
    std::string tables;
    bool replace;
  };
  /// What happens together with the save. The functions below make them.
  using Action = std::function<TalliskCall(const Changes& changes)>;
  static Action Inventories(std::vector<int64_t> ids);
  static Action Purchase(int32_t productId, int32_t quantity, int32_t currencyId);
  static Action Achievements(std::vector<std::string> keys, bool asReceived, bool repeated);
  static Action FriendsLimit(int32_t limit);
  static Action DeleteMessages(std::vector<int32_t> ids);
  static Action SendMessage(std::vector<int32_t> playerIds, std::string message, std::optional<int32_t> label,
                            OptionalText expiredAt, bool serverDeleteFlag);

  explicit StorableDaoTransaction(bool replace = false, Action action = {});

  /// A commit sends nothing.
  bool WithoutCommit = false;

  void Register(const std::shared_ptr<DaoEntry>& entry);
  /// Without rows nothing is sent, unless there is an action: that must reach the backend.
  bool ShouldSkip() const { return WithoutCommit || (!f_action && !f_changes.Exists()); }
  /// Saves go out one after the other. What is skipped succeeds at once, with an empty result.
  IFuture<SaveResult> Commit();
  /// Goes out in this very moment, past all others. Nobody hears whether it has arrived.
  void Send();
  const std::vector<std::shared_ptr<DaoEntry>>& Entries() const { return f_entries; }

 private:
  TalliskCall MakeCall() const;

  const bool f_replace;
  const Action f_action;
  ChangeSet f_changes;
  std::vector<std::shared_ptr<DaoEntry>> f_entries;
};

}  // namespace KvSystem
