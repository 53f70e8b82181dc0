/*
 * Collects the possible actions of one team's characters, with what each would lead to. The
 * constructor makes f_base, a cleaned copy of the match at rest; SearchMovedPosition then fits it
 * to one character and tries shot, dribble, pass, loop shot and throw in turn. Each search copies
 * f_base into f_ahead per candidate, sets up the ball and forces, lets the look-ahead run and
 * appends a result to the character's info. Random pulls come from f_random, which runs on through
 * all searches. A requested stop ends the whole chain.
 */
#include "match/com/ActionSearch.h"

#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "match/core/BallSearches.h"
#include "match/core/Ground.h"
#include "match/core/Hits.h"
#include "match/core/Physics.h"
#include "match/core/PitchAreas.h"
#include "match/core/Pools.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"

namespace Orvane {

using engine::Vector3;

namespace {

// Indexed by the value of ControlType, so the order has to follow that enum. The entry `Num` fills
// a place that the route searches do not ask for.
constexpr std::array ROUTE_TYPES{COMPlayerParam::RouteSearchType::Shot, COMPlayerParam::RouteSearchType::Dribble,
                                 COMPlayerParam::RouteSearchType::Num, COMPlayerParam::RouteSearchType::LoopShot,
                                 COMPlayerParam::RouteSearchType::Throw};

Vector3 PointAt(const Vector3& from, float angle, float distance) { return Ground::Point(from, angle, distance, 0); }
// 1.25 becomes 125.
int32_t ToHundredths(float distance) { return engine::Wrap::To(distance * 100); }

/// The ball fits there.
bool IsPutBall(const MatchState& state, const Vector3& position) {
  const float r = state.ball.radius;
  // The point is pushed outwards by the ball's radius on both axes: with a radius of 0.5, an x of
  // -5 is tested as -5.5. So it is the outer edge of the ball that has to lie in range, not its
  // centre.
  return Areas::IsInRange(state.pitch, {position.x + (position.x > 0 ? r : -r), 0, position.z + (position.z > 0 ? r : -r)});
}

}  // namespace

// Both states are copies of its own, so the search changes nothing in the state it was given.
ActionSearch::ActionSearch(const MatchState& state, GameTeam team, RouteSearchMode mode, const XorShift& random,
                           std::stop_token stopped)
    : f_team(team), f_enemyTeam(Turns::Opponent(team)), f_mode(mode), f_stopped(std::move(stopped)), f_random(random),
      f_base(std::make_unique<MatchState>(state)), f_ahead(std::make_unique<MatchState>(state)) {
  MatchState& base = *f_base;
  Physics::ResetReduceCountAll(base);
  for (PitchObject& object : base.objects) {
    object.reflectCount = 0;
    object.hitObject = NO_OBJECT;
    object.firstHit = object.firstHitAll = HitRigidBodyType::None;
  }
  for (ObjectNo no = 0; no <= BALL_NO; ++no) {
    RigidBody* body = base.BodyOf(no);
    if (body == nullptr) continue;
    body->ResetVelocity();
    // The place on the ground comes from the object, the height stays that of the body.
    body->position = {base.object(no).position.x, body->position.y, base.object(no).position.z};
    body->SetRotation(base.object(no).rotation);
    body->type = RigidBodyType::Dynamic;
    body->simulated = true;
  }
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    // Worked on as a copy: the powers are reckoned with full GP and TP, while the real values in
    // f_base stay as they are.
    CharacterState fresh = base.character(no);
    if (fresh.ID == -1) continue;
    base.character(no).passSucceeded = false;
    fresh.param.SetGP(fresh.maxGP);
    fresh.param.SetTP(fresh.maxTP);
    f_powers[static_cast<size_t>(no)] = Rules::CalcCharacterPower(fresh);
  }
  for (size_t i = 0; i < base.gimmicks.size(); ++i) {
    base.gimmicks[i].firstHitObject = NO_OBJECT;
    // Only these are aimed at by item routes. Fixed items are left out here, but SetGimmickInfo
    // still reports them when they are hit.
    if (base.gimmicks[i].ID != -1 && base.gimmicks[i].type == Define::GimmickType::Item)
      f_items.push_back(static_cast<ObjectNo>(FIRST_GIMMICK_NO + i));
  }
  // Whoever keeps the ball may have been prepared for a pass.
  base.side(f_team).passModeEnabled = false;
  base.ball.ResetHitInfo();
  base.ball.hitPenguin = base.ball.passed = false;
  // As it will be once the ball moves.
  Areas::SetBallInGoal(base, Areas::GetGoal(base.turn, f_enemyTeam), true);
  f_enemyKeeper = Rules::GetGoalKeeper(base, f_enemyTeam);
}

// The character is set first, because limits, shoot check and preparation all depend on it, and
// all of it has to be in f_base before a candidate copies that.
void ActionSearch::SearchMovedPosition(COMCharacterInfo& info, std::span<const COMCharacterInfo> infos) {
  f_info = &info;
  f_no = info.character;
  f_base->turn.played = f_base->side(f_team).selectedCharacter = f_no;
  f_limits = ArrowForces::GetShotLimits(*f_base, f_no);
  f_shootSearched = Rules::CanUseSpecialMove(*f_base, f_no, Define::SpecialMoveType::Shoot);
  Physics::PrepareLookAhead(*f_base, f_base->object(f_no).body, f_base->object(BALL_NO).body);
  BeginCandidate();
  // A search that does not apply to this character returns true, so the chain goes on. False comes
  // only from a requested stop and skips the rest.
  SearchShotOrDribble(ControlType::Shot) && SearchShotOrDribble(ControlType::Dribble) && SearchPass(infos) &&
      SearchLoopShotOrThrow(ControlType::LoopShot) && SearchLoopShotOrThrow(ControlType::Throw);
}

// Fixed routes come first, then each item with all item routes: 10 fixed routes, 2 items and 3
// item routes make 16.
int32_t ActionSearch::GetRouteSearchParamCount(RouteSearchType type) const {
  return static_cast<int32_t>(COMPlayerParam::GetRoutes(type, f_mode).size() +
                              f_items.size() * COMPlayerParam::GetItemRoutes(type).size());
}

// The index must be below GetRouteSearchParamCount. With 10 fixed routes, 2 items and 3 item
// routes, index 14 leaves 4 after the fixed ones: item route 4 % 3 = 1 towards item 4 / 3 = 1. If
// there are no items, no index gets that far.
ActionSearch::Pull ActionSearch::DrawPull(RouteSearchType type, int32_t index) {
  const auto fixed = COMPlayerParam::GetRoutes(type, f_mode), items = COMPlayerParam::GetItemRoutes(type);
  auto i = static_cast<size_t>(index);
  const bool toItem = i >= fixed.size();
  if (toItem) i -= fixed.size();
  const COMPlayerParam::Route& route = toItem ? items[i % items.size()] : fixed[i];
  // Taking the offset away centres the draw on the route's own value: an offset of 5 draws from a
  // span of 10 and moves it to begin at -5.
  const auto spread = [&](int32_t offset) { return f_random.NextInt(2 * offset, 0) - offset; };
  // The three draws happen in this order, and also for an offset of 0. Changing that would shift
  // all later luck.
  const int32_t distance = route.distance + spread(route.distanceOffset), angle = route.angle + spread(route.angleOffset),
                headAngle = route.headAngle + spread(route.headAngleOffset);
  const int32_t itemAngle = toItem ? Mathf::RoundToInt(Ground::Angle(StartOf(f_no), StartOf(f_items[i / items.size()]))) : 0;
  // Distances are hundredths, so 80 becomes a rate of 0.8. A pull to an item already has its full
  // direction and is marked as not relative, so the caller adds no base angle.
  return {static_cast<float>(distance) * 0.01f, static_cast<float>(angle + itemAngle), static_cast<float>(headAngle), !toItem};
}

bool ActionSearch::CanDribble() const {
  const MatchState& state = *f_base;
  const auto inPenaltyArea = [&](ObjectNo no, float radius) {
    return Areas::IsInPenaltyAreaByCircle(state.pitch, state.object(no).position, radius, FieldPenaltyArea::All);
  };
  // Neither the ball nor the character may touch a penalty area, and keepers do not dribble at
  // all.
  return !IsKeeper(character()) && !inPenaltyArea(BALL_NO, state.ball.radius) && !inPenaltyArea(f_no, character().radius) &&
         Rules::IsBallKeptByUsableSpecialMoveDribble(state, f_no);
}

// The first three places hold directions to field mates, the fourth the direction to the goal. A
// single mate at 30 degrees gives 30, 30, 30 and the goal; without any mate the first three stay
// 0.
std::array<float, 4> ActionSearch::CalcDribbleAngles() const {
  std::array<float, 4> angles{};
  size_t count = 0;
  for (int32_t i = 0; i < f_base->side(f_team).characterNum && count < 3; ++i) {
    const CharacterNo mate = Turns::ToNo(f_team, i);
    if (mate != f_no && !IsKeeper(f_base->character(mate))) angles[count++] = Ground::Angle(StartOf(f_no), StartOf(mate));
  }
  // Too few mates: the last one again.
  for (; count > 0 && count < 3; ++count) angles[count] = angles[count - 1];
  angles[3] = Areas::CalcAngleToGoal(*f_base, f_enemyTeam, StartOf(f_no));
  return angles;
}

bool ActionSearch::SearchShotOrDribble(ControlType controlType) {
  const bool dribble = controlType == ControlType::Dribble;
  // True here means there is nothing to try, not that something was found.
  if (Rules::FindCondition(character(), Define::StatusCondition::Freeze) != nullptr || (dribble && !CanDribble())) return true;
  const float toBall = Ground::Angle(StartOf(f_no), StartOf(BALL_NO));
  const std::array<float, 4> angles = dribble ? CalcDribbleAngles() : std::array{toBall, toBall, toBall, toBall};
  const RouteSearchType type = ROUTE_TYPES[static_cast<size_t>(+controlType)];
  auto& results = f_info->actionResults[controlType];
  for (int32_t i = 0; i < GetRouteSearchParamCount(type); ++i) {
    const Pull pull = DrawPull(type, i);
    // The pull is already drawn, so a skipped route uses up its luck all the same.
    if (pull.headAngle != 0 && f_base->rules.IsProhibition(Define::Prohibition::BendOrbit)) continue;
    // For a dribble, routes 0 to 2 start from the mates' directions and every later fixed one from
    // the goal's. For a shot all four base angles point at the ball.
    const float angle = Mathf::AdjustAngle(pull.angle + (pull.relativeAngle ? angles[static_cast<size_t>(std::min(i, 3))] : 0));
    const float distance = f_limits.max * pull.distanceRate;
    BeginCandidate();
    Pools::AddTPAtShot(*f_ahead, f_team, f_no);
    if (dribble) PutBallToAngle(angle);
    f_ahead->ball.passed = dribble;
    // Noted after the ball has been put before a dribbler, so the way it travels is measured from
    // there.
    const Vector3 ballBefore = PositionOf(BALL_NO);
    Physics::AddTorque(body(), {0, 1, 0}, pull.headAngle);
    Physics::AddForce(*f_ahead, f_ahead->object(f_no).body, ArrowForces::CalcForce(*f_ahead->defines, f_limits, distance, angle),
                      1);

    ActionResult result{.controlType = controlType, .enabled = true, .arrowAngle = angle, .arrowAngleOffset = pull.angle,
                        .arrowHeadAngle = pull.headAngle, .arrowDistance = distance};
    // On a stop the half-played result is thrown away.
    if (!UpdateDynamicWorldUntilFieldObjectMoveEnd(dribble ? SearchType::Dribble : SearchType::Shot, result)) return false;
    ApplyMove(result, ballBefore, dribble && pull.headAngle != 0);
    results.push_back(std::move(result));
  }
  return true;
}

// Reads the outcome from f_ahead, so it must run before the next BeginCandidate.
void ActionSearch::ApplyMove(ActionResult& result, const Vector3& ballBefore, bool bentDribble) const {
  const MatchState& ahead = *f_ahead;
  const Vector3 &place = PositionOf(f_no), &ball = PositionOf(BALL_NO);
  result.firstHitRigidBodyType = ahead.object(f_no).firstHit;
  result.firstHitAllRigidBodyType = ahead.object(f_no).firstHitAll;
  result.afterMoveCharacterPosition = place;
  result.afterMoveBallPosition = ball;
  result.scored = Areas::IsGoal(ahead, ball, f_team);
  // Whoever bends a run into the goal leaves the own one open.
  result.numRiskPoints = CalcRiskPoints() + (bentDribble && result.scored ? RISK_POINT_DRIBBLE_GOAL : 0);
  result.passRecievedCharacter = GetPassSucceededCharacter();
  if (result.passRecievedCharacter != NO_OBJECT) result.targetPower = f_powers[static_cast<size_t>(result.passRecievedCharacter)];
  // The places in this list have their own order for each kind of action. Here they are: character
  // to the goal of f_team, ball to the goal of the other team, character to ball, and the way the
  // ball went.
  result.distances = {ToHundredths(Areas::CalcDistanceToGoal(ahead, f_team, place)),
                      ToHundredths(Areas::CalcDistanceToGoal(ahead, f_enemyTeam, ball)), ToHundredths(Ground::Distance(place, ball)),
                      ToHundredths(Ground::Distance(ballBefore, ball))};
  result.ballMoveDirection = SearchDestinationOfBall(ballBefore.z);
  SetGimmickInfo(result);
}

// Tries one pass to each field mate who has not finished playing. It draws no random pull, as the
// mate's place gives the direction.
bool ActionSearch::SearchPass(std::span<const COMCharacterInfo> infos) {
  if (!Rules::IsBallKept(*f_base, f_no)) return true;
  const Vector3 start = IsKeeper(character()) && f_base->rules.keeperThrowingMoveMode
                            ? Reaches::GetKeeperThrowingPosition(*f_base, f_no)
                            : StartOf(f_no);
  for (const COMCharacterInfo& mate : infos) {
    const CharacterState& receiver = f_base->character(mate.character);
    if (mate.character == f_no || receiver.playEnded || IsKeeper(receiver)) continue;
    BeginCandidate();
    body().position = start;
    // A copy, because the mate may be pushed about in the run and the distances below are meant
    // for his place before it.
    const Vector3 to = PositionOf(mate.character);
    // The limit stays 0.1 inside the range. A range of 6000 thousandths gives 5.9: a mate 8 away
    // gets the ball aimed at a point 5.9 along the way, one 4 away gets it at his own place.
    const float limit = Ground::FromThousandths(character().distancePassSuccess) - 0.1f, way = Ground::Distance(start, to);
    const float angle = Ground::Angle(start, to);
    // Asked once the passer stands at his start, but before the ball and the forces are set up.
    const bool direct = Reaches::IsInRangeOfPassSucceeded(*f_ahead, f_no, to);
    Pools::AddTPAtShot(*f_ahead, f_team, f_no);
    PutBallToAngle(angle);
    AddForceLoopShotCharacter();
    Physics::JumpToPosition(*f_ahead, f_ahead->object(BALL_NO).body, way > limit ? PointAt(start, angle, limit) : to, true, true);

    ActionResult result{.controlType = ControlType::Pass, .enabled = true, .arrowAngle = angle, .arrowDistance = std::min(way, limit),
                        .passRecievedCharacter = mate.character, .targetPower = f_powers[static_cast<size_t>(mate.character)],
                        .directPass = direct};
    if (!UpdateDynamicWorldUntilFieldObjectMoveEnd(SearchType::Pass, result)) return false;
    // Only a pass that reaches the intended mate is kept. If another one receives it, the
    // candidate is dropped.
    if (!f_ahead->character(mate.character).passSucceeded) continue;
    result.afterMoveBallPosition = PositionOf(BALL_NO);
    // A negative distance is entered as 0.
    const auto toItem = [&](SearchNode::ItemType itemType) { return std::max(mate.GetDistanceToItem(itemType), 0); };
    result.distances = {ToHundredths(Areas::CalcDistanceToGoal(*f_ahead, f_team, to)),
                        ToHundredths(Areas::CalcDistanceToGoal(*f_ahead, f_enemyTeam, to)),
                        ToHundredths(Ground::Distance(start, result.afterMoveBallPosition)), toItem(SearchNode::ItemType::Any),
                        toItem(SearchNode::ItemType::OnceAgainMyTurn), toItem(SearchNode::ItemType::FrostGuard)};
    SetGimmickInfo(result);
    f_info->actionResults[ControlType::Pass].push_back(std::move(result));
  }
  return true;
}

bool ActionSearch::SearchLoopShotOrThrow(ControlType controlType) {
  const bool throwing = controlType == ControlType::Throw;
  // Keepers throw and all others play loop shots, so exactly one of the two calls goes on for a
  // given character, and only if he has the ball.
  if (IsKeeper(character()) != throwing || !Rules::IsBallKept(*f_base, f_no)) return true;
  const Vector3 start = throwing && f_base->rules.keeperThrowingMoveMode ? Reaches::GetKeeperThrowingPosition(*f_base, f_no)
                                                                         : StartOf(f_no);
  // The throw range is used as it is, while the pass distance is stored in thousandths.
  const float reach = throwing ? character().ballThrowRange : Ground::FromThousandths(character().distancePass);
  const float ahead = Areas::GetForwardAngle(f_base->turn, f_team);
  const float ballBefore = StartOf(BALL_NO).z;
  const RouteSearchType type = ROUTE_TYPES[static_cast<size_t>(+controlType)];
  for (int32_t i = 0; i < GetRouteSearchParamCount(type); ++i) {
    BeginCandidate();
    const Pull pull = DrawPull(type, i);
    body().position = start;
    const float distance = pull.distanceRate * reach, angle = Mathf::AdjustAngle(pull.angle + (pull.relativeAngle ? ahead : 0));
    const Vector3 target = PointAt(start, angle, distance);
    const auto hitsMate = [&](CharacterNo mate) {
      return mate != f_no && f_ahead->BodyOf(mate) != nullptr &&
             Mathf::IsInRangeByPoint(PositionOf(mate), f_ahead->character(mate).radius, target);
    };
    // The target must hold the ball, lie in range and be clear of every mate's circle. Otherwise
    // the route gives no result, so there may be fewer results than routes.
    bool playable = IsPutBall(*f_ahead, target) && (throwing ? Reaches::IsInRangeOfBallThrow(*f_ahead, f_no, target)
                                                             : Reaches::IsInRangeOfPass(*f_ahead, f_no, target));
    for (int32_t mate = 0; playable && mate < f_ahead->side(f_team).characterNum; ++mate)
      playable = !hitsMate(Turns::ToNo(f_team, mate));
    if (!playable) continue;

    if (throwing) {
      CharacterState& keeper = f_ahead->character(f_no);
      const float rate = Pools::GetTPRecoveryRate(*f_ahead, keeper, TPRecoveryType::GKThrow);
      // A keeper's throw brings back a share of his maximum instead of the usual gain: a rate of
      // 0.1 with a maximum of 250 adds 25.
      Pools::AddTP(*f_ahead, keeper, Mathf::RoundToInt(rate * static_cast<float>(keeper.maxTP)));
    } else {
      Pools::AddTPAtShot(*f_ahead, f_team, f_no);
    }
    PutBallToAngle(angle);
    AddForceLoopShotCharacter();
    Physics::JumpToPosition(*f_ahead, f_ahead->object(BALL_NO).body, target, true, true);

    ActionResult result{.controlType = controlType, .enabled = true, .arrowAngle = angle, .arrowAngleOffset = pull.angle, .arrowDistance = distance};
    // Loop shots and throws fly like passes, so they run under the same rules for landing, cuts
    // and receivers.
    if (!UpdateDynamicWorldUntilFieldObjectMoveEnd(SearchType::Pass, result)) return false;
    const Vector3& ball = result.afterMoveBallPosition = PositionOf(BALL_NO);
    result.numRiskPoints = CalcRiskPoints();
    result.passRecievedCharacter = GetPassSucceededCharacter();
    // The other team's goal comes first here, in contrast to the order for passes.
    result.distances = {ToHundredths(Areas::CalcDistanceToGoal(*f_ahead, f_enemyTeam, ball)),
                        ToHundredths(Areas::CalcDistanceToGoal(*f_ahead, f_team, ball))};
    result.ballMoveDirection = SearchDestinationOfBall(ballBefore);
    if (!throwing) SetGimmickInfo(result);
    f_info->actionResults[controlType].push_back(std::move(result));
  }
  return true;
}

ActionResult::BallMoveDirection ActionSearch::SearchDestinationOfBall(float lastPositionZ) const {
  const float way = PositionOf(BALL_NO).z - lastPositionZ;
  // Forward is away from the own goal. With that goal at the top, a change of z from 2 to -1 is a
  // way of -3 and so 3 forward. Moves no longer than the offset, in either direction, count as
  // None.
  const float forward = Areas::GetGoal(f_base->turn, f_team) == FieldGoal::Top ? -way : way;
  if (forward > DESTINATION_DISTANCE_OFFSET) return ActionResult::BallMoveDirection::Front;
  return forward < -DESTINATION_DISTANCE_OFFSET ? ActionResult::BallMoveDirection::Back : ActionResult::BallMoveDirection::None;
}

void ActionSearch::SetGimmickInfo(ActionResult& result) const {
  using Define::GimmickType;
  for (const GimmickState& gimmick : f_ahead->gimmicks) {
    if (gimmick.ID != -1 && gimmick.info != nullptr &&
        (gimmick.type == GimmickType::Item || gimmick.type == GimmickType::FixedItem) &&
        (gimmick.firstHitObject == BALL_NO || gimmick.firstHitObject == f_no)) {
      result.gimmickInfoList.push_back(gimmick.info);
    }
  }
}

// Returns the first marked mate in side order, or NO_OBJECT. The constructor clears the marks in
// f_base, so a mark found here comes from the present candidate.
CharacterNo ActionSearch::GetPassSucceededCharacter() const {
  for (int32_t i = 0; i < f_ahead->side(f_team).characterNum; ++i) {
    if (f_ahead->character(Turns::ToNo(f_team, i)).passSucceeded) return Turns::ToNo(f_team, i);
  }
  return NO_OBJECT;
}

}  // namespace Orvane
