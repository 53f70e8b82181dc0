#pragma once

#include <cstdint>
#include <vector>

namespace Orvane {

/// What there is to tell about a character on trial.
enum class ProvisionalContractEffect : int32_t { None = -1, ProvisionalContract, Get, Forfeit, Tips };

/// After a login. When the event is over, whoever has done all that was asked keeps the character; otherwise it leaves him and his
/// teams. What has become of it waits in the work area to be told.
/// Answers who leaves once that is saved.
std::vector<int32_t> CheckProvisionalContracts();

}  // namespace Orvane
