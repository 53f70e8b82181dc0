#include "rules/EasierMatch.h"

#include "framework/WorkArea.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"

#include <memory>

namespace Orvane::EasierMatch {

namespace {
constexpr int32_t EASIER_MATCH = +TransactionEntity::Type::EasierMatch;
}

int32_t GetStageID() {
  const auto* match = Work().serverSaveData->transactionDictionary.Find(EASIER_MATCH);
  return match != nullptr && (*match)->processing ? (*match)->intValues[0].value() : -1;
}

void Wait(int32_t stageID) {
  auto& transactions = Work().serverSaveData->transactionDictionary;
  if (!transactions.Contains(EASIER_MATCH)) transactions.Add(EASIER_MATCH, std::make_shared<TransactionEntity>(EASIER_MATCH));
  TransactionEntity& match = *transactions[EASIER_MATCH];
  match.processing = true;
  match.intValues[0] = stageID;
}

bool Begin(int32_t stageID) {
  if (GetStageID() != stageID) return false;
  Work().serverSaveData->transactionDictionary[EASIER_MATCH]->Reset();
  return true;
}

}  // namespace Orvane::EasierMatch
