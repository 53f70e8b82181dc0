/*
 * Foretells a flick by running the real physics on a match state handed in for that purpose, then
 * spreads dots along a recorded track. Prepare resets the state, launches the character and starts
 * both lines; Run then alternates one check with one physics sub-step, and the check records
 * positions and decides when to stop. The character's line grows until the ball moves, and from
 * then on the ball's line does. Everything here writes to the given state, so callers must pass
 * one they can spare.
 */
#include "match/core/ShotPaths.h"

#include "framework/Mathf.h"
#include "match/core/BallSearches.h"
#include "match/core/Ground.h"
#include "match/core/Physics.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"

namespace Orvane {

using Define::ParamType;
using Define::SpecialMoveType;
using engine::Vector3;

namespace {

constexpr float LINE_HEIGHT = 2.4f, MARK_HEIGHT = 6.5f;

Vector3 AtHeight(const Vector3& position, float height) { return {position.x, height, position.z}; }

// Old points stay in the array, and count alone tells which are valid.
void Begin(ShotPath::Line& line, const RigidBody& body) {
  line.points[0] = AtHeight(body.position, LINE_HEIGHT);
  line.count = 1;
  line.reflect = line.jump = line.penguin = {};
}
// Does not test for room: a check adds at most one point, and IsOver ends the run as soon as a
// line holds POINT_MAX.
void Add(ShotPath::Line& line, const RigidBody& body) {
  line.points[static_cast<size_t>(line.count++)] = AtHeight(body.position, LINE_HEIGHT);
}
const Vector3& LastPoint(const ShotPath::Line& line) { return line.points[static_cast<size_t>(line.count - 1)]; }

class Prediction {
 public:
  Prediction(MatchState& ahead, const Flick& flick, ShotPath& path)
      : f_ahead(ahead), f_flick(flick), f_path(path), f_no(flick.character), f_team(ahead.character(f_no).team),
        f_body(*ahead.BodyOf(f_no)), f_ball(*ahead.BodyOf(BALL_NO)), f_object(ahead.object(f_no)),
        f_ballObject(ahead.object(BALL_NO)) {}

  void Run() {
    Prepare();
    // No frame limit is needed: a check that does not end the run has added a point to one of the
    // lines, so a full line stops it at the latest.
    while (true) {
      for (int32_t i = 0; i < f_ahead.physics.numUpdatePerFrame; ++i) {
        if (IsOver(i)) return;
        Physics::Step(f_ahead, i);
      }
    }
  }

 private:
  void Prepare() {
    for (ObjectNo no = FIRST_GIMMICK_NO; no < OBJECT_NUM; ++no) {
      if (RigidBody* body = f_ahead.BodyOf(no); body != nullptr && f_ahead.gimmick(no).shown) body->simulated = false;
    }
    // The stopping rules count bounces from the flick on, so whatever was struck earlier must be
    // wiped from both pieces.
    for (PitchObject* object : {&f_object, &f_ballObject}) {
      object->hitObject = NO_OBJECT;
      object->reflectCount = 0;
    }
    f_ahead.ball.ResetHitInfo();
    // Left set, this would make MeetHole end the run at its first check.
    f_ahead.ball.hitPenguin = false;
    f_ahead.turn.played = f_no;
    // A dribbler carries the ball, and is no heavier for having been flicked.
    f_ball.simulated = !f_flick.dribbled;
    f_ball.type = RigidBodyType::Dynamic;
    if (f_flick.dribbled) {
      f_ahead.turn.dribbled = f_no;
      f_ahead.character(f_no).dribbling = true;
    }
    Begin(f_path.character, f_body);
    Begin(f_path.ball, f_ball);
    f_path.passReceived = NO_OBJECT;
    f_path.ballMoved = false;

    Physics::AddTorque(f_body, {0, 1, 0}, f_flick.headAngle);
    Physics::AddForce(f_ahead, f_object.body, f_flick.force, 1);
    const CharacterState& character = f_ahead.character(f_no);
    // Keepers dribble at full speed. For others, the plain branch scales only the linear velocity
    // and leaves the spin as it is.
    if (f_flick.dribbled && !IsKeeper(character)) {
      const float rate = character.param.dribbleSpeedRate();
      if (f_flick.spinSlowed) f_body.MulVelocity(rate);
      else f_body.velocity *= rate;
    }
    Physics::PrepareLookAhead(f_ahead, f_object.body, f_ballObject.body);
  }

  /// Before each sub-step.
  bool IsOver(int32_t subStep) {
    // Once set, the flag stays set, so a dribbler can shoot only once. After the character's third
    // bounce the ball is no longer asked about.
    if (!f_path.ballMoved && f_object.reflectCount <= 2)
      f_path.ballMoved = f_flick.dribbled ? ShootFromDribble() : f_ball.IsVelocityUpdating();
    // A zero vector means not marked yet. A marked point lies at LINE_HEIGHT, so even a bounce at
    // the pitch's origin cannot be taken for an unmarked one.
    if (f_object.reflectCount == 1 && f_path.character.reflect == Vector3()) Reflect();
    const bool ended = f_path.ballMoved ? FollowBall(subStep) : FollowCharacter();
    // The hole is marked as well where it is the last thing that the ball strikes.
    return MeetHole() || ended ||
           f_path.character.count == ShotPath::Line::POINT_MAX || f_path.ball.count == ShotPath::Line::POINT_MAX;
  }

  /// In front of the goal the ball leaves the dribbler for it.
  bool ShootFromDribble() {
    // Latched: having been in reach of the ball once is enough, even if the dribbler is out of
    // range by the time it enters the area.
    f_ballReached = f_ballReached || Reaches::IsInRangeOfSpecialMove(f_ahead, f_no, SpecialMoveType::Dribble, BALL_NO);
    const FieldPenaltyArea attacked = Areas::GetPenaltyArea(f_ahead.turn, Turns::Opponent(f_team));
    if (!f_ballReached || !Areas::IsInPenaltyArea(f_ahead.pitch, f_body.position, attacked) ||
        !Areas::IsRunningAtGoal(f_ahead.pitch, f_body)) {
      return false;
    }
    // The ball takes over the dribbler's place and a share of its velocity, so the velocity must
    // be read before it is reset. The dribbler then leaves the simulation and cannot get in the
    // ball's way.
    f_ball.position = AtHeight(f_body.position, f_ahead.physics.ballPosY);
    f_ball.velocity = f_body.velocity * f_ahead.defines->ToHundredth(ParamType::DribbleShootPowerRate);
    f_body.ResetVelocity();
    f_body.simulated = false;
    f_ball.simulated = true;
    // The ball's line still has just its first point, so replacing it makes the line start where
    // the shot is made and not where the ball lay.
    f_path.ball.points[0] = LastPoint(f_path.character);
    return true;
  }

  void Reflect() {
    const CharacterNo met = f_object.hitObject;
    // The team-mate test comes first because the object struck need not be a character.
    if (f_flick.dribbled && IsTeamMate(met) && Reaches::IsInRangeOfPassCatch(f_ahead, f_no, met)) f_path.passReceived = met;
    f_path.character.reflect = LastPoint(f_path.character);
  }

  // Records up to the second bounce, which ends the run, as does coming to rest.
  bool FollowCharacter() {
    if (f_object.reflectCount <= 1) Add(f_path.character, f_body);
    return f_object.reflectCount > 1 || !f_body.IsVelocityUpdating();
  }

  bool FollowBall(int32_t subStep) {
    if (f_ballObject.reflectCount <= 2) Add(f_path.ball, f_ball);
    // A team-mate counts as receiver only after the ball has been struck by the flicked character;
    // this too is latched.
    f_ballTouched = f_ballTouched || f_ballObject.hitObject == f_no;
    if (f_ballTouched) {
      // Catching by nearness is tested on the last sub-step of a frame, with 4 sub-steps on number
      // 3. A direct hit on a team-mate counts on any sub-step.
      const bool catchable = subStep == f_ahead.physics.numUpdatePerFrame - 1 && Rules::IsBallSlowEnoughToCatch(f_ahead);
      for (int32_t i = 0; i < SIDE_CHARACTER_NUM; ++i) {
        const CharacterNo no = Turns::ToNo(f_team, i);
        if (!IsTeamMate(no) || IsKeeper(f_ahead.character(no))) continue;
        if (f_ballObject.hitObject == no || (catchable && Reaches::CanPassCatch(f_ahead, no))) {
          f_path.passReceived = no;
          return true;
        }
      }
    }
    if (f_ahead.physics.ballJumping) f_path.ball.jump = AtHeight(f_ahead.physics.landingPoint, MARK_HEIGHT);
    return f_ahead.physics.ballJumping || f_ballObject.reflectCount > 1 || !Rules::IsVelocityUpdating(f_ahead);
  }

  bool MeetHole() {
    if (!f_ahead.ball.hitPenguin) return false;
    f_path.ball.penguin = AtHeight(f_ball.position, MARK_HEIGHT);
    return true;
  }

  bool IsTeamMate(ObjectNo no) const {
    // The number is checked before it is used as an index. An ID of -1 marks an empty place.
    return IsCharacterNo(no) && no != f_no && f_ahead.character(no).ID != -1 && f_ahead.character(no).team == f_team;
  }

  MatchState& f_ahead;
  const Flick& f_flick;
  ShotPath& f_path;
  // Must stay declared ahead of the team and the references below, whose initialisers use it.
  const CharacterNo f_no;
  const GameTeam f_team;
  RigidBody &f_body, &f_ball;
  PitchObject &f_object, &f_ballObject;
  /// The dribbler has come near it; the flicked character has struck it.
  bool f_ballReached = false, f_ballTouched = false;
};

}  // namespace

void ShotPaths::Predict(MatchState& ahead, const Flick& flick, ShotPath& path) { Prediction(ahead, flick, path).Run(); }

// Walks the segments and carries the unused length over to the next. With points at 0, 2 and 4 and
// a space of 3, the second segment brings walked to 4; 1 is left, so the dot lies half a segment
// back from 4, at 3. Segments of no length place nothing, since walked is already below a space
// above zero.
int32_t ShotPaths::PlaceDots(const ShotPath::Line& line, float space, std::span<Dot> dots) {
  size_t count = 0;
  float walked = 0;
  for (int32_t i = 1; i < line.count; ++i) {
    const Vector3 &from = line.points[static_cast<size_t>(i - 1)], &to = line.points[static_cast<size_t>(i)];
    const float length = Ground::Distance(from, to);
    walked += length;
    for (; walked >= space; ++count) {
      if (count == dots.size()) return static_cast<int32_t>(count);
      walked -= space;
      dots[count] = {to + (from - to) * (walked / length), Ground::Angle(from, to)};
    }
  }
  return static_cast<int32_t>(count);
}

}  // namespace Orvane
