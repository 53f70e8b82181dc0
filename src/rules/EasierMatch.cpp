/*
 * Keeps the pending easier match as one transaction entry in the server save data, marked with a
 * stage and a level. Wait fills the entry, both forms of IsWaiting read it through Find, and Begin
 * resets it.
 */
#include "rules/EasierMatch.h"

#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"

#include <memory>

namespace Orvane::EasierMatch {

namespace {

constexpr int32_t EASIER_MATCH = +TransactionEntity::Type::EasierMatch;
enum Value : int32_t { STAGE, LEVEL };

// Null covers both a missing entry and one whose processing flag is off.
const TransactionEntity* Find() {
  const auto* match = Work().serverSaveData->transactionDictionary.Find(EASIER_MATCH);
  return match != nullptr && (*match)->processing ? match->get() : nullptr;
}

}  // namespace

bool IsWaiting() { return Find() != nullptr; }

bool IsWaiting(const StageInfo& stage) {
  const TransactionEntity* match = Find();
  return match != nullptr && match->intValues[STAGE] == stage.ID && match->intValues[LEVEL] == +stage.difficultyLevel;
}

// An existing entry is reused, so waiting for stage 7 after stage 5 replaces the 5.
void Wait(const StageInfo& stage) {
  auto& transactions = Work().serverSaveData->transactionDictionary;
  if (!transactions.Contains(EASIER_MATCH)) transactions.Add(EASIER_MATCH, std::make_shared<TransactionEntity>(EASIER_MATCH));
  TransactionEntity& match = *transactions[EASIER_MATCH];
  match.processing = true;
  match.intValues[STAGE] = stage.ID;
  match.intValues[LEVEL] = +stage.difficultyLevel;
}

bool Begin(const StageInfo& stage) {
  if (!IsWaiting(stage)) return false;
  Work().serverSaveData->transactionDictionary[EASIER_MATCH]->Reset();
  return true;
}

}  // namespace Orvane::EasierMatch
