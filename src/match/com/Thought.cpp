/*
 * Answers one question for a computer side by walking a node graph over its own copy of the match.
 * The constructor lists the characters of the side with their distances and goal chances; a caller
 * who wants a special move chosen then fills `contest`, and Run finds the root for the mode and
 * keeps the node on which the walk ends. For a shot, an action search is plugged into the walk; in
 * the other modes the walk gets the selected character with its rated moves.
 */
#include "match/com/Thought.h"

#include "match/com/ActionSearch.h"
#include "match/core/BallSearches.h"
#include "match/core/Pools.h"
#include "match/core/Turns.h"

#include <algorithm>

namespace Orvane {

Thought::Thought(const MatchState& state, GameTeam team, ThinkingMode mode, std::shared_ptr<const NodeList> nodeList,
                 RouteSearchMode routeSearchMode, const XorShift& random)
    : f_state(std::make_unique<MatchState>(state)), walk(*f_state, team, random), f_mode(mode), f_nodeList(std::move(nodeList)),
      f_routeSearchMode(routeSearchMode), f_random(random) {
  const CharacterNo keeper = Rules::GetGoalKeeper(state, Turns::Opponent(team));
  for (int32_t i = 0; i < state.side(team).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(team, i);
    COMCharacterInfo& info = walk.characterInfos.emplace_back(COMCharacterInfo{.character = no});
    info.UpdateDistances(state);
    info.ballInGoalProbability =
        Pools::CalcBallInGoalProbability(state.character(no), keeper == NO_OBJECT ? nullptr : &state.character(keeper));
  }
}

void Thought::Run(std::stop_token stopped) {
  if (f_nodeList == nullptr || f_mode == ThinkingMode::None || walk.characterInfos.empty()) return;
  // Each mode has its own root, 0x100 apart: SpecialMoveDribble is 2, so it looks for the value of
  // Shot plus 0x200.
  const Node* root = f_nodeList->FindRoot(static_cast<RootNode::NodeType>(+RootNode::NodeType::Shot + 0x100 * +f_mode));
  if (root == nullptr) return;
  walk.stopped = stopped;
  const GameTeam team = f_state->character(walk.characterInfos.front().character).team;
  if (f_mode == ThinkingMode::Shot) {
    // The search draws other numbers than the walk.
    ActionSearch search(*f_state, team, f_routeSearchMode, XorShift(f_random.NextInt(2147483647, 0)), stopped);
    walk.searchActions = [&](COMCharacterInfo& info) { search.SearchMovedPosition(info, walk.characterInfos); };
    f_selectedActionNode = walk.Search(root);
    // A special move alone plays no turn, whatever the graph says.
    if (!IsSelected(ActionNode::NodeType::Tactics) && walk.selected.actionResult == nullptr) f_selectedActionNode = nullptr;
    // The callback holds a reference to `search`, which ends with this block, so it must not stay
    // behind in the walk.
    walk.searchActions = nullptr;
    f_stepCount = search.GetStepCount();
    return;
  }
  const auto user = std::ranges::find(walk.characterInfos, f_state->side(team).selectedCharacter, &COMCharacterInfo::character);
  if (user == walk.characterInfos.end()) return;
  const UsableMove* enemyMove = contest.enemyMove ? &*contest.enemyMove : nullptr;
  user->UpdateSpecialMoveResults(*f_state, contest.moves,
                                 {enemyMove, contest.enemy, enemyMove == nullptr ? nullptr : &contest.enemyPower});
  // From here the walk points into its own list and into `contest`, so neither may be changed
  // while it searches.
  walk.characterInfo = &*user;
  walk.actionResult = contest.lastAction ? &*contest.lastAction : nullptr;
  f_selectedActionNode = walk.Search(root);
}

}  // namespace Orvane
