/*
 * Lets the computer player think on a full line-up and checks what it decides. Ask() builds a
 * Thought with a fixed seed and runs it to the end on the calling thread, so the answer can be
 * read as soon as it returns. Other tests question the steps below it, the search for actions and
 * the place a keeper throws from. Each test first arranges the shared match with Place(), Keep()
 * or SendAway(), as the thinking starts from what stands there.
 */
#include "LineUp.h"

#include "match/com/ActionSearch.h"
#include "match/com/Thought.h"
#include "match/core/Reaches.h"

namespace Orvane {

using ControlType = ActionResult::ControlType;
using ThinkingMode = Thought::ThinkingMode;

class ThoughtTest : public LineUp {
 protected:
  // Numbers of the left side begin at 0 and those of the right side at 5, with the keeper first on
  // each.
  static constexpr CharacterNo KEEPER = 0, DEFENDER = 1, WING = 2, STRIKER = 4, ENEMY_KEEPER = 5;

  std::unique_ptr<Thought> Ask(ThinkingMode mode, const std::string& graph = "com_usual", std::stop_token stopped = {}) {
    auto thought = std::make_unique<Thought>(state, GameTeam::Left, mode, LoadGraph(graph), RouteSearchMode::Normal, XorShift(3));
    // The contest must be handed over before Run(), which does all the thinking.
    thought->contest = contest;
    thought->Run(stopped);
    return thought;
  }
  // Who has the ball is written in two places, the character's flag and the side's number, and
  // both must agree. Only for characters of the left side.
  void Keep(CharacterNo no) {
    for (CharacterState& character : state.characters) character.ballKept = false;
    state.character(no).ballKept = true;
    state.side(GameTeam::Left).ballKeptCharacter = no;
  }
  /// Far from everything.
  void SendAway(std::initializer_list<CharacterNo> characters) {
    // Even numbers go to one side line and odd ones to the other, each 2 further along: 5 lands at
    // x -24, z -26. No two share a place.
    for (const CharacterNo no : characters) Place(no, {no % 2 == 0 ? 24.0f : -24.0f, 0, -36 + 2.0f * no});
  }

  Thought::Contest contest;
};

TEST_F(ThoughtTest, AnOpenGoalIsShotAt) {
  SendAway({DEFENDER, WING, ENEMY_KEEPER, 6, 7, 8, 9});
  Place(BALL_NO, {0, 0, 30});
  Place(STRIKER, {0, 0, 22});
  // A copy of the whole match from before the thinking, to show that the trial shots leave the
  // real ball and the real random numbers alone.
  const MatchState before = state;
  const auto thought = Ask(ThinkingMode::Shot);
  ASSERT_TRUE(thought->IsSelected(ActionNode::NodeType::Shot));
  EXPECT_EQ(thought->selected().characterInfo->character, STRIKER);
  EXPECT_TRUE(thought->selected().actionResult->scored);
  EXPECT_EQ(state.random.GetSeed(), before.random.GetSeed());
  EXPECT_EQ(state.BodyOf(BALL_NO)->position, before.BodyOf(BALL_NO)->position);

  // Same seed and same match must give the same shot after the same number of steps.
  const auto again = Ask(ThinkingMode::Shot);
  EXPECT_EQ(again->selected().actionResult->arrowAngle, thought->selected().actionResult->arrowAngle);
  EXPECT_EQ(again->stepCount(), thought->stepCount());
  std::stop_source source;
  source.request_stop();
  // The stop was requested before the start, so no decision may come out.
  EXPECT_EQ(Ask(ThinkingMode::Shot, "com_usual", source.get_token())->selectedActionNode(), nullptr);
}

TEST_F(ThoughtTest, WhoKeepsTheBallCanDoMoreWithIt) {
  // Searches the actions of one character. All five of the side are listed in order of their
  // numbers, so a number is also the index. The results are returned as a copy because the list
  // ends here.
  const auto search = [&](CharacterNo no) {
    std::vector<COMCharacterInfo> infos;
    for (CharacterNo mate = 0; mate < SIDE_CHARACTER_NUM; ++mate) infos.push_back({.character = mate});
    ActionSearch(state, GameTeam::Left, RouteSearchMode::Normal, XorShift(3), {})
        .SearchMovedPosition(infos[static_cast<size_t>(no)], infos);
    return infos[static_cast<size_t>(no)].actionResults;
  };
  Place(STRIKER, {0, 0, -6});
  auto results = search(STRIKER);
  // Without the ball at his feet the striker has 24 shots and nothing else to do with it. The
  // count is the measure for the item below.
  EXPECT_EQ(results[ControlType::Shot].size(), 24u);
  EXPECT_TRUE(results[ControlType::Pass].empty() && results[ControlType::LoopShot].empty());

  // An item that has just come has no body yet.
  state.gimmicks[0].ID = 1;
  state.gimmicks[0].type = Define::GimmickType::Item;
  // The item adds shots to try, and the search must manage without asking for its body.
  EXPECT_GT(search(STRIKER)[ControlType::Shot].size(), 24u);
  // Taken away again so that it does not add to the searches that follow.
  state.gimmicks[0] = {};

  Keep(STRIKER);
  results = search(STRIKER);
  EXPECT_EQ(results[ControlType::Dribble].size(), 16u);
  EXPECT_EQ(results[ControlType::Dribble][6].arrowAngle, 0) << "straight to the goal from where the striker stands";
  EXPECT_FALSE(results[ControlType::Pass].empty());
  EXPECT_FALSE(results[ControlType::LoopShot].empty());
  EXPECT_TRUE(results[ControlType::Throw].empty());
  for (const ActionResult& pass : results[ControlType::Pass])
    EXPECT_TRUE(state.character(pass.passRecievedCharacter).team == GameTeam::Left);

  // With bent shots forbidden every shot found must leave the arrow's head straight.
  state.rules.prohibitions[Define::Prohibition::BendOrbit] = true;
  results = search(STRIKER);
  for (const ActionResult& shot : results[ControlType::Shot]) EXPECT_EQ(shot.arrowHeadAngle, 0);

  // Whoever has a bond with him and is near by then makes his moves stronger.
  const auto strongest = [&](CharacterSet partners) {
    state.character(STRIKER).kizunaCharacters = partners;
    int32_t power = 0;
    for (const auto& actions : search(STRIKER))
      for (const ActionResult& action : actions)
        for (const auto& met : action.contests) power = std::max(power, met.powerMine);
    return power;
  };
  // The wing is captain and stands near in both searches, so the bond is all that differs between
  // them.
  state.character(WING).captain = true;
  Place(WING, {2, 0, -4});
  const int32_t alone = strongest({});
  // Without a contest both powers would be 0 and the comparison below would say nothing.
  EXPECT_GT(alone, 0);
  EXPECT_GT(strongest({WING}), alone);
}

TEST_F(ThoughtTest, AKeeperGetsRidOfTheBall) {
  Place(BALL_NO, {2, 0, -34});
  Place(STRIKER, {10, 0, -14});
  Keep(KEEPER);
  const auto thought = Ask(ThinkingMode::Shot);
  ASSERT_NE(thought->selectedActionNode(), nullptr);
  const ActionResult& action = *thought->selected().actionResult;
  EXPECT_TRUE(action.controlType == ControlType::Pass || action.controlType == ControlType::Throw);
  // The ball starts at z -34, so it has to end more than 6 further up the pitch.
  EXPECT_GT(action.afterMoveBallPosition.z, -28);
  if (action.controlType == ControlType::Pass) {
    EXPECT_TRUE(state.character(action.passRecievedCharacter).team == GameTeam::Left);
  }
}

TEST_F(ThoughtTest, KeepersThrowFromBehindTheBallWhoeverBegan) {
  for (const auto playTurn : {GamePlayTurn::First, GamePlayTurn::Second}) {
    // Which side began must not turn the pitch round: the left keeper stands behind the ball at
    // lower z, the right one at higher z.
    state.turn.playTurn = playTurn;
    Place(BALL_NO, {0, 0, -30});
    EXPECT_LT(Reaches::GetKeeperThrowingPosition(state, KEEPER).z, -30);
    Place(BALL_NO, {0, 0, 30});
    EXPECT_GT(Reaches::GetKeeperThrowingPosition(state, ENEMY_KEEPER).z, 30);
  }
}

TEST_F(ThoughtTest, TheMoveThatWinsIsUsed) {
  // The thought is about the selected character, so this is set before the first question.
  state.side(GameTeam::Left).selectedCharacter = STRIKER;
  EXPECT_TRUE(Ask(ThinkingMode::SpecialMoveShoot)->IsSelected(ActionNode::NodeType::SpecialMoveNotUse))
      << "nothing to choose from";
  const CharacterState& striker = state.character(STRIKER);
  contest.moves = {striker.moves[0], striker.moves[1]};
  const auto thought = Ask(ThinkingMode::SpecialMoveShoot);
  ASSERT_TRUE(thought->IsSelected(ActionNode::NodeType::SpecialMove));
  // The left side's numbers begin at 0, so the striker's number is also his index in the list.
  const auto& results = thought->walk.characterInfos[STRIKER].specialMoveResults;
  ASSERT_EQ(results.size(), 2u);
  const auto* chosen = thought->selected().specialMoveResult;
  for (const auto& result : results) {
    // An enemy power of 0 means that there is nobody to beat and does not count as a win. The
    // chosen move has to win only if one of the two can.
    const bool wins = result.myPower > result.enemyPower && result.enemyPower != 0;
    if (wins) {
      EXPECT_GT(chosen->myPower, chosen->enemyPower) << "the cheapest that wins";
    }
  }
}

}  // namespace Orvane
