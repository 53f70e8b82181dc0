/*
 * Keeps one HttpConnector as a task of its own, leaves the connecting phase once that is quiet,
 * and looks up names and rankings in the stored results.
 */
#include "screens/startup/FacebookLinkage.h"

#include "framework/HttpConnector.h"

#include <algorithm>

namespace Orvane {

void FacebookLinkage::OnAwake() { f_httpConnector = AddTask(MakeTask<HttpConnector>()); }

void FacebookLinkage::OnUpdate() {
  if (GetPhase() == PHASE_CONNECT && !f_httpConnector->IsConnecting()) SetPhase(PHASE_IDLE);
}

// The pointer leads into f_nameResult and holds only until that vector changes.
const std::string* FacebookLinkage::GetUserName(std::string_view userID) const {
  const auto found = std::ranges::find(f_nameResult, userID, &NameRequestResult::id);
  return found == f_nameResult.end() ? nullptr : &found->name;
}

const std::vector<FacebookLinkage::Score>* FacebookLinkage::GetRankingList(ScoreType type) const {
  const auto index = static_cast<size_t>(type);
  return index < f_scoreList.size() && f_scoreList[index] ? &*f_scoreList[index] : nullptr;
}

}  // namespace Orvane
