#pragma once

#include "framework/XorShift.h"
#include "match/com/Candidates.h"

#include <functional>
#include <span>
#include <stop_token>

namespace Orvane {

/// One walk along a decision graph: searches offer candidates, conditions let them through, and the first action that is
/// reached is the answer. Everything that it reads belongs to it, so it runs on any thread.
class GraphWalk {
 public:
  using SpecialMoveResult = COMCharacterInfo::SpecialMoveResult;
  static constexpr int32_t STORED_RESULT_INFO_MAX = 10;

  /// A choice; of a feint, with the node that has noted it.
  struct ResultInfo {
    int32_t nodeID = -1;
    const COMCharacterInfo* characterInfo = nullptr;
    const ActionResult* actionResult = nullptr;
    const SpecialMoveResult* specialMoveResult = nullptr;
  };

  GraphWalk(const MatchState& state, GameTeam team, const XorShift& random) : f_state(state), f_team(team), f_random(random) {}

  /// Null when nothing fits, or when somebody has stopped it.
  const Node* Search(const Node* node);

  // What it knows
  std::vector<COMCharacterInfo> characterInfos;
  /// Plays the actions of a character through. Once for each.
  std::function<void(COMCharacterInfo&)> searchActions;
  /// The receiver of the pass that has opened the turn: nobody else may act.
  CharacterNo onlyPlayCharacter = NO_OBJECT;
  bool tacticsUsable = false, comFixEnabled = false;
  /// The match's drops, by letter.
  std::array<int32_t, 3> fixedItemIDs{-1, -1, -1};
  std::stop_token stopped;

  // Where it stands, and what it has chosen
  COMCharacterInfo* characterInfo = nullptr;
  const ActionResult* actionResult = nullptr;
  const SpecialMoveResult* specialMoveResult = nullptr;
  ResultInfo selected;
  std::vector<ResultInfo> stored;

 private:
  const Node* ProcessBranch(const Node& node);
  const Node* ProcessSearch(const Node& node);
  const Node* ProcessCharacters(const Node& node);
  /// As the node wants them, those whom it does not look at left out.
  void SortCharacters(const Node& node, std::vector<COMCharacterInfo*>& list);
  const Node* ProcessActions(const Node& node, ActionResult::ControlType controlType);
  const Node* ProcessSpecialMoves(const Node& node);
  const Node* ProcessAction(const Node& node);

  bool IsConditionFulfilled(const Node& node);
  bool IsCharacterFulfilled(const Node& node, const CharacterState& character) const;
  bool IsPartnerFulfilled(const Node& node, bool combo) const;
  bool IsAreaFulfilled(const Node& node, const engine::Vector3& position) const;
  bool IsActionFulfilled(const Node& node) const;
  bool IsSpecialMoveUsed(const Node& node) const;
  bool IsIncludedItemType(ConditionNode::ItemType itemType, ConditionNode::DropItemType dropItemType) const;
  /// What it would have after a shot of its own or of a team-mate.
  int32_t CalcTPAfterShot(const CharacterState& character, bool own) const;

  bool IsPlayable(CharacterNo no) const;
  COMCharacterInfo* FindInfo(CharacterNo no);
  /// If the node asks for it.
  template <class T>
  void Shuffle(const Node& node, std::vector<T>& list);
  /// Tries the node's child with each of the list as the current one, which it puts back in the end.
  template <class T, class Current>
  const Node* Offer(const Node& node, const std::vector<T>& list, Current& current);
  int32_t DrawNumber() { return f_random.NextInt(2147483647, 0); }

  const MatchState& f_state;
  const GameTeam f_team;
  XorShift f_random;
};

}  // namespace Orvane
