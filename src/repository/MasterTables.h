#pragma once

#include "backend/data/Dao.h"

/// Small tables that the backend's keepers change without a new version of the game's data.
namespace T3K::MasterData {

using KvSystem::MasterTable;
using KvSystem::OptionalText;

/// A row for each master record whose period is not as its sheet says. `type` is a `Define::PeriodType`.
struct EventTimeEntry : KvSystem::Record<EventTimeEntry> {
  static std::span<const engine::Field> Fields();
  bool IsRequired(std::string_view column) const override { return column == "ID" || column == "type"; }

  int32_t type = 0;
  OptionalText beginTime, endTime;
};
using EventTime = MasterTable<"EventTime", EventTimeEntry>;
/// The table of the same shape for development.
using DebugEventTime = MasterTable<"DebugEventTime", EventTimeEntry>;

/// A row for each `Define::ExternalDefineParamType`.
struct ExternalDefineParamEntry : KvSystem::Record<ExternalDefineParamEntry> {
  static std::span<const engine::Field> Fields();

  int32_t numberValue = 0;
  OptionalText stringValue;
};
using ExternalDefineParam = MasterTable<"ExternalDefineParam", ExternalDefineParamEntry>;

/// Which kinds of buttons work. No screen asks for it yet, so it is in none of the lists that are loaded.
struct ButtonControlEntry : KvSystem::Record<ButtonControlEntry> {
  static std::span<const engine::Field> Fields();
  bool IsRequired(std::string_view column) const override { return column == "ID" || column == "type"; }

  int32_t type = 0;
  bool buttonEnabled = false;
};
using ButtonControl = MasterTable<"ButtonControl", ButtonControlEntry>;

}  // namespace T3K::MasterData
