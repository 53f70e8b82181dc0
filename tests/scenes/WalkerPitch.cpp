// On the pitch: what a finger does there, and what has to come of it.
#include "engine/Drawing.h"
#include "engine/Texture.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "match/hud/Balloons.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/HumanPlayer.h"
#include "match/play/Match.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "scenes/Walker.h"

#include <algorithm>
#include <limits>
#include <sstream>

using namespace Orvane;
using engine::Vector2;
using engine::Vector3;

namespace {

/// Frames for each part of a pull.
constexpr int32_t PULL = 15;

/// "Pass here" hangs at him.
bool IsPassOffered(const Character& mate) {
  using GuideType = MedalBalloon::GuideType;
  // The medal or its balloon may be null, which counts as no sign, and a balloon that is not open
  // counts for nothing either, whatever its kind.
  const MedalBalloon* balloon = mate.GetMedal() != nullptr ? mate.GetMedal()->GetBalloon() : nullptr;
  return balloon != nullptr && balloon->IsOpened() &&
         (balloon->GetGuideType() == GuideType::PassRecieve || balloon->GetGuideType() == GuideType::PassComboAndPassRecieve);
}

}  // namespace

// Kick, ListFigureSteps, FindPass and TouchFigure rest on this answer. The game is asked for first
// because the other questions go through it. It turns false as soon as the player has moved, and
// this is how TouchFigure notices that something has come of a touch.
bool Walker::IsKickAwaited() {
  if (!Playing().game || Playing().result || Playing().game->GetPhase() != Game::PHASE_PLAY) return false;
  const Player& player = *Playing().game->GetPlayer(WorkArea::GetMyTeam());
  // The computer finishes what it has begun.
  return dynamic_cast<const HumanPlayer*>(&player) != nullptr && player.IsPlaying() && player.GetScene() == PlayerScene::Offense && !player.IsMoved();
}

Character* Walker::FindFigure(std::istream& words) {
  std::string side;
  words >> side;
  return FindFigure(words, side);
}
// Null when there is no game, no number, another word for the side, or a number past the last
// figure: with 11 figures "own 10" is the last one and "own 11" is nobody. A negative number wraps
// to a huge one and ends as null too.
Character* Walker::FindFigure(std::istream& words, std::string_view side) {
  size_t place = 0;
  if (!Playing().game || !(words >> place) || (side != "own" && side != "rival")) return nullptr;
  const auto& figures = Playing().game->GetCharacters(side == "own" ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam());
  return place < figures.size() ? figures[place].get() : nullptr;
}

// The figure nearest to the ball is pulled straight away from it. A pulled figure shoots away from
// the finger, so it then goes towards the ball.
bool Walker::Kick() {
  const Camera* camera = Work().cameras[Define::CAMERA_OBJECT];
  if (!IsKickAwaited() || camera == nullptr) return false;
  const auto seen = [camera](const FieldObject& object) {
    const Vector3 place = camera->WorldToScreenPosition(object.GetPosition());
    return Vector2(place.x, place.y);
  };
  const Vector2 ball = seen(*Playing().ball);
  const auto& mine = Playing().game->GetCharacters(WorkArea::GetMyTeam());
  // Near is meant as on the picture, in pixels, not on the ground. The keeper is among those
  // compared.
  const Character& figure = **std::ranges::min_element(mine, {}, [&](const auto& character) { return (seen(*character) - ball).Length(); });
  const float pull = static_cast<float>(engine::Drawing::Current().screen()->height()) / 7;
  const auto press = hand.PressOn(figure);
  // The end is reckoned from the figure's place, not from where the finger came down, so that it
  // lies on the line from the ball through the figure. With a picture 1400 high the pull is 200:
  // for a ball at (300, 400) and a figure at (300, 370) the finger ends at (300, 170).
  Drag(press ? press->down : seen(figure), seen(figure) + (seen(figure) - ball).Normalized() * pull, PULL);
  return true;
}

bool Walker::PullFigure(std::istream& words) {
  const Character* figure = FindFigure(words);
  const auto press = figure != nullptr ? hand.PressOn(*figure) : std::nullopt;
  if (!press) return false;
  const auto height = static_cast<float>(engine::Drawing::Current().screen()->height());
  std::vector<Vector2> way{press->down};
  // Steps count y from the top, the finger from the bottom: in a picture 1000 high "40 100"
  // becomes (40, 900). The loop ends at the first thing that is no pair of numbers.
  for (float x = 0, y = 0; words >> x >> y;) way.emplace_back(x, height - y);
  // The loop always ends with a failed read, and the stream gives nothing more until that is
  // cleared. Without this "back" would never be seen.
  words.clear();
  std::string last;
  const bool returns = words >> last && last == "back";
  // Without a place to go to, or with a last word other than "back", the step is refused before
  // the finger comes down, so that nothing has been touched yet.
  if (way.size() == 1 || (!last.empty() && !returns)) return false;
  MoveFinger(way, PULL);
  Vector2 end = way.back();
  if (returns) {
    // A far pull moves the view: he looks where the figure is then.
    Wait(PULL);
    const auto home = hand.PressOn(*figure);
    // The way back starts at the last place and leads to where the figure can be pressed now, or,
    // if it cannot, to where the finger first came down. As i runs up to PULL, the last move lands
    // exactly on the end.
    const Vector2 begin = std::exchange(end, home ? home->up : press->down);
    for (int32_t i = 1; i <= PULL; ++i) PostFinger(engine::TouchPhase::Moved, begin + (end - begin) * (static_cast<float>(i) / PULL));
  }
  Wait(REST);
  PostFinger(engine::TouchPhase::Ended, end);
  return true;
}

void Walker::LetComputerPlay(int32_t frames) {
  constexpr int32_t PATIENCE = 3000;
  const bool before = Playing().autoModeEnabled;
  // The game and its result are asked for anew before each frame, since a step may end the match.
  // With 0 frames there is no limit to how many are played.
  for (int32_t phase = -1, waited = 0, played = 0; Playing().game && !Playing().result && (frames == 0 || played < frames); ++waited, ++played) {
    if (std::exchange(phase, Playing().game->GetPhase()) != phase) waited = 0;
    if (waited == PATIENCE) break;
    // Set before each step, so that it holds for that frame whatever the last one did to it. The
    // former value comes back after the loop, however that ended.
    Playing().autoModeEnabled = true;
    Step();
  }
  Playing().autoModeEnabled = before;
}

std::vector<std::string> Walker::ListFigureSteps() const {
  // Further than the last row of the picture, and back to where letting go still counts.
  constexpr int32_t OUT = 60, BACK = 60;
  std::vector<std::string> steps;
  if (!IsKickAwaited()) return steps;
  const auto& screen = *engine::Drawing::Current().screen();
  const Camera& camera = *Work().cameras[Define::CAMERA_OBJECT];
  const auto& mine = Playing().game->GetCharacters(WorkArea::GetMyTeam());
  // The place counts the whole side, also those who are passed over below, because FindFigure
  // counts that way when the step is read again.
  for (size_t place = 0; place < mine.size(); ++place) {
    const Character& figure = *mine[place];
    if (IsKeeper(figure) || !figure.CanControl() || figure.IsPlayEnded() || !figure.IsTouchMoveEnabled() || !hand.PressOn(figure)) continue;
    const Vector3 seen = camera.WorldToScreenPosition(figure.GetPosition());
    const std::string who = "own " + std::to_string(place), x = " " + std::to_string(std::lround(seen.x)) + " ";
    const auto row = [&](int32_t down) { return x + std::to_string(down); };
    // The camera gives y from the bottom, the steps need it from the top. In a picture 1000 high a
    // figure seen at (200, 700) has its own row at 300. It is pulled through the rows 999, 1060
    // and 940, and for the step with "back" to 300 + 200 = 500. One at row 700 goes up to 500
    // instead.
    const int32_t height = screen.height(), own = height - static_cast<int32_t>(seen.y);
    steps.push_back("press " + who);
    steps.push_back("pull " + who + row(height - 1) + row(height + OUT) + row(height - BACK));
    // Well off the figure, towards the middle.
    steps.push_back("pull " + who + row(own + (own < height / 2 ? height : -height) / 5) + " back");
  }
  return steps;
}

std::string Walker::FindPass() {
  if (!IsKickAwaited()) return {};
  const auto& mine = Playing().game->GetCharacters(WorkArea::GetMyTeam());
  const auto mate = std::ranges::find_if(mine, [](const auto& character) { return IsPassOffered(*character); });
  // The distance from the first figure is the number that "press own" expects. If several mates
  // have the sign, the first one is taken.
  return mate != mine.end() ? "press own " + std::to_string(mate - mine.begin()) : std::string();
}

std::string Walker::TouchFigure(const std::string& step) {
  constexpr int32_t ANSWER = 30;
  constexpr float AWAY = 0.9f;
  std::istringstream words(step);
  std::string verb;
  words >> verb;
  const Character* figure = FindFigure(words);
  if (!IsKickAwaited() || figure == nullptr) return {};
  const Player& player = *Playing().game->GetPlayer(WorkArea::GetMyTeam());
  // The signs, the kick-off and the aim are read before the finger does anything, as is the
  // figure's place: afterwards they may have changed, and the outcome is judged by what was there
  // when it was touched.
  const bool offered = IsPassOffered(*figure), kickOff = player.GetParam()->firstPassEnabled, passAimed = player.IsPassModeEnabled();
  const Vector3 place = figure->GetPosition();
  if (!Do(step)) return {};
  // From the point on the ground under the finger to where the figure stood, so the way that a
  // shot should take. A figure at the origin with the finger let go at z = -4 is meant to go to z
  // = 1.
  const Vector3 meant = (place - Hand::GroundAt(f_finger)).Normalized();
  const bool ended = StepUntil([] { return !IsKickAwaited(); }, ANSWER);
  // Time was up before he could let go.
  if (ended && !player.IsMoved()) return {};
  const Character* moved = ended ? player.GetSelectedCharacter() : nullptr;
  // A tap is a pass only if the sign hung there beforehand. The word "back" at the end tells the
  // third kind of step in ListFigureSteps from the second.
  const bool isPass = verb == "press" && offered, isPull = verb == "pull" && !step.ends_with("back");
  const std::string what = isPass            ? "a tap on a mate with the sign \"Pass here\""
                           : verb == "press" ? "a tap on an own figure"
                           : isPull          ? "a long pull"
                                             : "a pull that comes back onto the figure";
  // Whoever stands too far away for the sign can be passed to as well.
  if (verb == "press" && passAimed && moved != nullptr && moved != figure && player.GetPassReceivedCharacter() == figure) return {};
  // Any other tap, and a pull that comes back, must move nobody, so here it is well when nothing
  // has happened.
  if (!isPass && !isPull) return moved == nullptr ? std::string() : what + (moved == figure ? " shoots it" : " moves somebody else");
  // A long pull may do nothing at a kick-off, where the first pass is due. At any other time
  // somebody has to move.
  if (moved == nullptr) return isPull && kickOff ? std::string() : what + " does nothing";
  if (isPass) return moved == figure ? what + " shoots him" : player.GetPassReceivedCharacter() != figure ? what + " passes to somebody else" : std::string();
  if (moved != figure) return what + " moves somebody else";
  // Not the way that he goes: a board or a rival may stand right before him, and a special shot is chosen first.
  const Vector3 way = Playing().arrowShot->GetForce(true).Normalized();
  // Both ways have length 1, so the sum is the cosine of the angle between them over flat ground,
  // and 0.9 allows about 26 degrees. A way of (0.6, 0, 0.8) against (0, 0, 1) gives 0.8 and is
  // reported.
  return way.x * meant.x + way.z * meant.z < AWAY ? what + " does not shoot away from the finger" : std::string();
}
