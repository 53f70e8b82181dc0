#pragma once

#include "masterdata/Data.h"

#include <utility>

/// All tables, for the trial that owns them.
inline void LoadMasterData(Orvane::Task& owner, Orvane::Data::CallbackMethodLoadEnded loaded = {}) {
  using Orvane::Data;
  Data::CreateInstance();
  Data::SetOwner(&owner);
  Data::LoadGroupOfImportant();
  Data::LoadGroupOfCommon(std::move(loaded));
}
