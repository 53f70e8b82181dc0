#pragma once

#include "match/com/COMPlayerParam.h"
#include "match/com/GraphWalk.h"

#include <optional>

namespace Orvane {

/// A question to a computer opponent, and all that it needs to answer. It takes a copy of the match along, so it thinks on any
/// thread; what it has found lives as long as it does.
class Thought {
  const std::unique_ptr<MatchState> f_state;

 public:
  /// `Shot` asks what to do with the turn, the others which special move to use.
  enum class ThinkingMode : int32_t {
    None = -1, Shot, SpecialMoveShoot, SpecialMoveDribble, SpecialMoveBlock, SpecialMoveKeeper, PassCombo, ShootChain
  };

  /// The special moves to choose from, and the one to answer.
  struct Contest {
    std::vector<UsableMove> moves;
    std::optional<UsableMove> enemyMove;
    /// What the match calls a plain action is rewritten for the next one, perhaps while this is still thought about.
    std::shared_ptr<const SpecialMoveInfo> enemyMoveInfo;
    CharacterNo enemy = NO_OBJECT;
    MovePower enemyPower;
    /// What the side is about to do.
    std::optional<ActionResult> lastAction;
  };

  Thought(const MatchState& state, GameTeam team, ThinkingMode mode, std::shared_ptr<const NodeList> nodeList,
          RouteSearchMode routeSearchMode, const XorShift& random);

  /// Once. Stopped, it has no answer.
  void Run(std::stop_token stopped);

  ThinkingMode mode() const { return f_mode; }
  /// Null without an answer.
  const Node* selectedActionNode() const { return f_selectedActionNode; }
  bool IsSelected(ActionNode::NodeType nodeType) const {
    return f_selectedActionNode != nullptr && f_selectedActionNode->nodeType == +nodeType;
  }
  const GraphWalk::ResultInfo& selected() const { return walk.selected; }
  int64_t stepCount() const { return f_stepCount; }

  /// What a choice between special moves is about.
  Contest contest;
  /// What else it has to know is entered here.
  GraphWalk walk;

 private:
  const ThinkingMode f_mode;
  const std::shared_ptr<const NodeList> f_nodeList;
  const RouteSearchMode f_routeSearchMode;
  XorShift f_random;
  const Node* f_selectedActionNode = nullptr;
  int64_t f_stepCount = 0;
};

}  // namespace Orvane
