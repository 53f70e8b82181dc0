#pragma once

#include <cstdint>
#include <vector>

namespace Orvane {

class CharacterEntity;
struct ProvisionalContractInfo;

/// What there is to tell about a character on trial.
enum class ProvisionalContractEffect : int32_t { None = -1, ProvisionalContract, Get, Forfeit, Tips };

/// 0 for never. Whoever comes after the days of the contract stays for as many.
int64_t GetEndOfTrial(const ProvisionalContractInfo& contract, const CharacterEntity& character);

/// After a login. When the trial is over, whoever has done all that was asked keeps the character; otherwise it leaves him and his
/// teams. What has become of it waits in the work area to be told.
/// Answers who leaves once that is saved.
std::vector<int32_t> CheckProvisionalContracts();
/// After any login: the game may have ended before home told who had left.
void RecallFarewell();

}  // namespace Orvane
