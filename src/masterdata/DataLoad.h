#pragma once

#include "masterdata/DataTables.h"

namespace Orvane {

/// One pass over the sheets of a group. It reads into tables of its own beside the game, and touches nothing else.
struct DataPass {
  void Read();
  /// A file of it could not be read, or only half of it.
  bool IsDamaged() const { return f_brokenOff || !DamagedFiles().empty(); }
  /// All files of a pass that broke off: any of them may be the reason.
  std::vector<std::string> DamagedFiles() const;
  std::vector<std::string> UnreadableFiles() const;

  DataGroup group{};
  std::vector<int32_t> options;
  Define::ShopType shopType{};
  TableLoad load;
  DataTables tables;

 private:
  void ReadImportant();
  void ReadCommon();
  void ReadCommon2();
  void ReadTeams();
  void ReadRankingBoss();

  bool f_brokenOff = false;
};

/// Before its damaged files are fetched anew: what came as it was published, and cannot be read, would come back each time.
void RememberUnreadable(const DataPass& pass);

// Both see to the common tables that are made of marks.
void LinkRecords(DataTables& tables);
void MoveRecords(DataTables& tables);

/// Refers the records of the common tables to each other, and moves the periods that the server has moved.
void LinkCommon(DataTables& tables);
/// Makes the teams that a group has brought complete and gives them to the stages that play against them.
void LinkTeams(DataTables& tables, DataGroup group, std::span<const int32_t> options);
/// Stages that play against a group's teams.
void LinkStagesOfTeams(DataTables& tables, DataGroup group);

}  // namespace Orvane
