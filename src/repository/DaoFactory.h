#pragma once

#include "backend/data/Dao.h"

#include <functional>
#include <span>

namespace KvSystem {

/// Makes tables by the names that the backend gives them. From any thread.
class DaoFactory {
 public:
  /// Which load brings a table.
  enum class Group { Default, Heartbeat, Master };

  /// `daoName` may carry a variant: "Area_ev1". Throws for an unknown table, or for rows that it cannot hold.
  static std::shared_ptr<Dao> CreateDao(std::string_view daoName, engine::Json data, const TableSchema& schema);
  /// One table for each name that `nameOf` gives to members of `data`, out of all their rows. Each member is a list.
  static std::vector<std::shared_ptr<Dao>> CreateJoinedDaos(const engine::Json& data,
                                                            const std::function<std::string(std::string_view)>& nameOf,
                                                            const TableSchema& schema);
  static bool IsPlayerTable(std::string_view name);
  static std::vector<std::string> Names(Group group);
};

}  // namespace KvSystem
