/*
 * Plays the game from outside, as a finger would, and reports what the screens show. A step is a
 * line of text: Do parses it, Aim turns its words into a Finger using the current Sight, and Touch
 * or one of the gesture methods posts the touches while frames go by. Settle then waits until the
 * game is calm, and the methods that find their own way, such as Learn, GoHomeByKey and
 * GoHomeByBar, repeat looking, doing and settling. Grow, Fill and Lack change the player's
 * belongings directly, while LookTwice, Describe and Compare turn screens into comparable text.
 */
#include "scenes/Walker.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "backend/service/Database.h"
#include "backend/service/RemoteService.h"
#include "devtools/MockSaveData.h"
#include "engine/Drawing.h"
#include "engine/FieldJson.h"
#include "engine/Json.h"
#include "engine/Texture.h"
#include "framework/Services.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Stages.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "player/BattleRecords.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/RewardHoldings.h"
#include "player/StageEntities.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/home/Header.h"
#include "screens/map/Map.h"
#include "screens/map/MapBoard.h"
#include "screens/map/MapSelect.h"
#include "screens/stage/ProhibitionMenu.h"
#include "screens/training/TrainingGround.h"
#include "screens/training/TrainingGroundBoard.h"
#include "ui/Loading.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

#include <algorithm>
#include <array>
#include <sstream>

using namespace Orvane;

namespace {

/// Frames that a screen stays calm before it counts as standing, and after which it counts as blocked.
constexpr int32_t CALM = 25, BLOCKED = 900;
/// A picture that has moved by less stands where it stood, in pixels.
constexpr float NEAR = 3;

// Each pointer is checked first, since these parts need not exist at the time. Tips count as busy
// by merely being there, the others only while they play, connect, show or change scenes.
bool IsBusy() {
  const WorkArea& work = Work();
  return (work.wipe && work.wipe->IsPlaying()) || (work.homeWipe && work.homeWipe->IsPlaying()) ||
         (work.network && work.network->IsConnecting()) || (work.overMenuSprite && work.overMenuSprite->IsShown()) || work.tips ||
         (Screens().home && Screens().home->IsSceneChanging());
}

// Ends Listen even if a balloon stays up however often it is touched.
constexpr int32_t PAGES_MAX = 20;

/// A row of a list is named by its number in the tables.
void ListValues(const std::string& name, const engine::Json& value, std::map<std::string, std::string>& values) {
  // Names grow like paths: a member b of a gets \"a/b\". At the top the name is empty and no slash
  // is put in front.
  const std::string above = name.empty() ? name : name + "/";
  for (const engine::JsonMember& member : value.Members()) ListValues(above + member.name, member.value, values);
  for (size_t i = 0; i < value.Items().size(); ++i) {
    const engine::Json& item = value.Items()[i];
    // An entry with ID 12 in the list \"items\" is called \"items 12\" and keeps that name when
    // the order changes; one without an ID goes by its place, as in \"items/0\".
    ListValues(item["ID"].IsNull() ? above + std::to_string(i) : name + " " + item["ID"].Write(), item, values);
  }
  // Only plain values are written down, so an empty list or object leaves no trace in the result.
  if (!value.IsObject() && !value.IsList()) values[name] = value.Write();
}

constexpr std::string_view HOME_TAB = "sub_home_footer/transform/button_1";
/// From the nearest way out to the furthest.
constexpr std::array<std::string_view, 11> WAYS_OUT{"button_skip",           "button_close",         "button_no", "button_cancel",
                                                    "button_box_left_close", "button_box_left_back", "button_ok", "button_yes",
                                                    "button_box_center",     "button_back",          HOME_TAB};

/// From the last thing to be answered to the first.
constexpr std::array<std::string_view, 8> WAYS_ON{"Q7iDLinkConfirmDialog/MenuPrefabs/Dialogs/dialog_sx7id_id/window/button_no", "button_ok", "button_yes",
                                                  "button_user_name", "button_box_center", "button_close", "button_box_left_close", "button_box_left_back"};

/// Neither back nor away.
bool LeadsOn(const Sight::Button& button) {
  // These are parts of names, looked for anywhere in the button's full path.
  constexpr std::array<std::string_view, 4> ONWARDS{"button_skip", "button_ok", "button_yes", "button_box_center"};
  return std::ranges::any_of(ONWARDS, [&](std::string_view part) { return button.name.find(part) != button.name.npos; });
}

}  // namespace

// Goes from launch to a calm home screen. The title has to be reached before Begin, and the name
// is typed before the card is left; the save is touched only once home is there.
void Walker::Start() {
  Launch();
  ReachTitle();
  Begin();
  TypeName("Nell");
  LeaveCard();
  if (!ReachHome()) throw std::runtime_error("home does not come");
  // Leagues and stadiums ask for it once.
  Work().localSaveData->config.playStyleConfirmed = true;
  Settle();
}

// Tells which things change by themselves, so that LookTwice and Describe leave them out. One
// matching part anywhere in the name is enough, so a short new entry may silence more than was
// meant.
bool Walker::IsRestless(const std::string& name) {
  constexpr std::string_view RESTLESS[] = {"child_scroll_banner", "child_page/dot", "stickpuppet_", "balloon_talk", "lamp/lamp_o",
                                           "/notice", "/new", "/guide_change_coin", "/guide_gacha_free",
                                           "button_3/transform/guide_tutorial", "sub_common_header_main/transform/guide",
                                           "display_main_500020100/transform/texture_banner", "movie/texture_movie",
                                           // The clock of a match.
                                           "/time/number_time_",
                                           // Until a finger comes down.
                                           "effect_game_telop_player_playing",
                                           // The story that was looked at last.
                                           "button_game_story/transform/texture_menu"};
  return std::ranges::any_of(RESTLESS, [&name](std::string_view part) { return name.find(part) != name.npos; });
}

bool Walker::HasLearnt() { return Flags().tutorialFinished && IsHome(); }

bool Walker::IsSpokenTo(const Sight& sight) { return sight.Find("guide_tutorial_balloon") != nullptr; }

// Picks the step taken least often so far on a screen with these same buttons. Among equals the
// first in the list wins, so the order of the push_back calls is the order of preference:
// listening and kicking come before pressing, and arbitrary buttons come last. The two taps are
// added in any case, so the list is not empty when the minimum is taken.
std::string Walker::FindStepOn() {
  const Sight sight = Look();
  std::vector<std::string> steps;
  if (IsSpokenTo(sight)) steps.push_back("listen");
  if (IsKickAwaited()) steps.push_back("kick");
  for (const std::string_view way : WAYS_ON)
    if (const Sight::Button* button = sight.Find(way); button != nullptr) steps.push_back("press " + button->name);
  if (FindSquare()) steps.push_back("square");
  const auto& screen = *engine::Drawing::Current().screen();
  // Shows wait for a touch anywhere, and a draw for one on the ball.
  for (const int32_t share : {5, 8})
    steps.push_back("tap " + std::to_string(screen.width() / 2) + " " + std::to_string(screen.height() * share / 10));
  for (const Sight::Button& button : sight.buttons) steps.push_back("press " + button.name);
  // The counts belong to the set of buttons on show. If a press leads nowhere, the same set comes
  // back with that step at 1, and the next untried step at 0 is chosen. A button that is listed
  // twice shares one count.
  std::map<std::string, int32_t>& taken = f_stepsOn[sight.ListButtons()];
  const std::string& step = *std::ranges::min_element(steps, {}, [&taken](const std::string& each) { return taken[each]; });
  ++taken[step];
  return step;
}

// Returns how many steps it took to get through the tutorial, or -1 if it is still not over after
// LESSONS_MAX + 1 of them. Old counts are dropped first, so that each run begins with the same
// preferences.
int32_t Walker::Learn() {
  engine::Device::Current().typed = "Nell";
  f_stepsOn.clear();
  for (int32_t steps = 0; steps <= LESSONS_MAX; ++steps) {
    if (HasLearnt()) return steps;
    Do(FindStepOn());
    Settle();
  }
  return -1;
}

// Returns true once the game has been calm for CALM frames in a row and offers something to do.
// While it offers nothing, it looks again after each further 25 calm frames, because Look is not
// needed on every one of them; after BLOCKED frames it gives up with false.
bool Walker::Settle() {
  Wait(10);
  for (int32_t frame = 0, calm = 0; frame < BLOCKED; ++frame) {
    Step();
    // A running story is cut short unless the walker is to read it, and the count of calm frames
    // begins again.
    if (StoryPlayer* story = Screens().storyPlayer; !readsStories && story != nullptr && story->IsPlaying())
      story->Stop(), calm = 0;
    calm = IsBusy() ? 0 : calm + 1;
    if (calm < CALM || calm % CALM != 0) continue;
    // During a film there is nothing to press but what the header has. The rules of a match have no button at all.
    const auto isFree = [](const Sight::Button& button) { return button.name.find("sub_common_header") == button.name.npos; };
    const auto isRules = [](const auto& sprite) { return sprite && sprite->IsShown() && dynamic_cast<const ProhibitionMenu*>(sprite->GetOwner()) != nullptr; };
    if (FindSquare() || std::ranges::any_of(Look().buttons, isFree) || std::ranges::any_of(Work().menuSpriteList, isRules)) return true;
  }
  return false;
}

bool Walker::IsHome() { return Screens().home && Screens().home->CanBackKeyReaction() && !Work().homeFooter->IsSubMenuOpened(); }
bool Walker::IsInMenus() { return Phase() == Main::PHASE_HOME && Screens().home != nullptr; }

// The library takes ownership of the phone line, and line is a plain pointer kept for changing
// delays and losses later. It must not be used after the library has been given another one.
void Walker::OnLaunched() {
  auto made = std::make_unique<PhoneLine>();
  line = made.get();
  KvSystem::TalliskLibrary::SetCurrent(std::move(made));
}

// Turns one spoken step into a Finger, or gives nullopt when the words are incomplete or their
// target is not to be found. A Finger with neither press nor aside stands for the back key, and
// Touch relies on that.
std::optional<Walker::Finger> Walker::Aim(const Sight& sight, std::istream& words) {
  std::string word, part;
  words >> word >> std::ws;
  if (word == "back") return Finger();
  if (word == "aside") {
    Finger rest;
    // Zero has to be refused, as Touch would take a Finger with aside 0 for the back key.
    if (!(words >> rest.aside) || rest.aside <= 0) return std::nullopt;
    return rest;
  }
  if (word == "tap") {
    float x = 0, y = 0;
    if (!(words >> x >> y)) return std::nullopt;
    // Steps count y from the top, touches from the bottom: on a screen 1000 high, y = 300 becomes
    // 700.
    return Finger{hand.PressAt({x, static_cast<float>(engine::Drawing::Current().screen()->height()) - y})};
  }
  if (word == "square") {
    int32_t stageID = -1;
    // A failed read may leave 0 in the variable, so -1 is put back; it asks FindSquare for the
    // latest stage.
    if (!(words >> stageID)) stageID = -1;
    const auto square = FindSquare(stageID);
    if (!square) return std::nullopt;
    // In pixels, on the widest map.
    constexpr float SIZE = 160;
    // Gives the object that a touch at this place would reach, or null where a menu lies above it.
    // A point within the square is accepted only if it reaches the same object as the middle does.
    const auto reached = [camera = FindBoard()->GetCamera()](const engine::Vector2& place) {
      return Graphic::GetInstance()->IsHitMenuSprite(place) ? nullptr : camera->GetGameObjectByScreenPosition({place.x, place.y, 0});
    };
    return Finger{hand.PressOn("square " + std::to_string(stageID), {square->x - SIZE / 2, square->y - SIZE / 2, SIZE, SIZE}, *square,
                               [&, object = reached(*square)](const engine::Vector2& place) { return reached(place) == object; })};
  }
  if (word != "press" || !std::getline(words, part)) return std::nullopt;
  // The words are tried as a figure of the match first and as a button name after that. If a
  // figure is found but cannot be pressed, no button is looked for.
  std::istringstream who(part);
  if (const Character* figure = FindFigure(who)) {
    const auto press = hand.PressOn(*figure);
    return press ? std::optional(Finger{press}) : std::nullopt;
  }
  const Sight::Button* button = sight.Find(part);
  if (button == nullptr) return std::nullopt;
  return Finger{hand.PressOn(button->name, button->range, button->point, [button](const engine::Vector2& place) { return button->IsAt(place); })};
}

// Returns the board of stages that a finger could reach now, or null while home's submenu is open,
// the map is busy or a child screen lies on top. The map comes before the training ground.
const StageBoard* Walker::FindBoard() {
  if (!IsInMenus() || Work().homeFooter->IsSubMenuOpened()) return nullptr;
  const auto boardOf = [](const auto& screen) { return screen.child() == nullptr ? screen.board() : nullptr; };
  if (const Map* map = Screens().map.get()) return map->IsBusy() ? nullptr : boardOf(*map->GetMapSelect());
  const TrainingGround* ground = Screens().trainingGround.get();
  return ground != nullptr ? boardOf(*ground) : nullptr;
}

// Gives the place of a stage on the screen, in pixels from the bottom, or nothing if it has no
// sprite or a menu covers it. The default of -1 stands for the latest stage of the area on the
// map, so on the training ground the ID must be given. The place may lie outside the picture;
// ListSquares checks that itself.
std::optional<engine::Vector2> Walker::FindSquare(int32_t stageID) {
  const StageBoard* board = FindBoard();
  if (board == nullptr || (stageID == -1 && Screens().map == nullptr)) return std::nullopt;
  if (stageID == -1) stageID = StageProgress::GetLatestStageID(*Data::GetAreaInfo(Screens().map->GetAreaID()), Define::DifficultyLevel::Lv1);
  if (board->GetStageSprite(stageID) == nullptr) return std::nullopt;
  const engine::Vector3 place = board->GetCamera()->WorldToScreenPosition(board->GetPositionStage(stageID));
  const engine::Vector2 point(place.x, place.y);
  return Graphic::GetInstance()->IsHitMenuSprite(point) ? std::nullopt : std::optional(point);
}

// Lists one reachable stage for each type. emplace keeps the first that it meets, so later stages
// of a type already found are passed over, and the result is in the order of the types.
std::vector<int32_t> Walker::ListSquares() {
  std::map<Define::StageType, int32_t> squares;
  const auto& screen = *engine::Drawing::Current().screen();
  const engine::Rect picture{0, 0, static_cast<float>(screen.width()), static_cast<float>(screen.height())};
  for (const auto& [ID, levels] : Work().serverSaveData->stageDictionary) {
    const auto place = FindSquare(ID);
    const StageInfo* stage = levels.empty() ? nullptr : levels.begin()->second->info();
    if (place && stage != nullptr && StageProgress::IsReleased(*stage) && picture.Contains(*place) && !Services::graphic()->IsHitMenuSprite(*place))
      squares.emplace(stage->type, ID);
  }
  std::vector<int32_t> IDs;
  for (const auto& [type, ID] : squares) IDs.push_back(ID);
  return IDs;
}

// Ends a running match as won, lost or, with any other word, at the score as it stands. It returns
// false if no match is on or its result is already up, and otherwise tells whether the result came
// and settled.
bool Walker::EndMatch(std::string_view how) {
  if (!Playing().game || Playing().result) return false;
  // No match ends at half-time: its page would take the button of the result away with it.
  StepUntil([] {
    if (Hud().IsHalfTimeShown()) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    return !Hud().IsHalfTimeShown();
  });
  // What is recorded goes by the goals.
  const auto lead = [](GameTeam winner, GameTeam loser) {
    ScoreBoard& board = *Playing().scoreBoard;
    // Raises the winner's score just as far as needed: at 0 to 2 it becomes 3, at 3 to 1 it stays
    // 3.
    board.SetScore(winner, std::max(board.GetScore(winner), board.GetScore(loser) + 1));
  };
  const GameTeam mine = WorkArea::GetMyTeam(), theirs = WorkArea::GetEnemyTeam();
  if (how == "win") lead(mine, theirs);
  if (how == "lose") lead(theirs, mine);
  // The way out follows the score and not the word, so it agrees with what gets recorded; a draw
  // takes the same way as a defeat.
  if (Playing().scoreBoard->GetScore(mine) > Playing().scoreBoard->GetScore(theirs)) Playing().game->TransitionToGameClear();
  else Playing().game->SetPhase(Game::PHASE_GAME_SET);
  return StepUntil([] { return Playing().result != nullptr; }) && Settle();
}

// Each event takes a frame of its own, so the game sees them one after another. The place is kept
// in f_finger as the last one touched.
void Walker::PostFinger(engine::TouchPhase phase, const engine::Vector2& point) {
  world->touches().Post({0, phase, f_finger = point});
  Step();
}

// Puts the finger down and leads it along the points, but leaves it down; whoever calls this has
// to post Ended. The way needs at least one point. With 4 frames from 0 to 100 the moves go to 25,
// 50, 75 and 100, so each part ends exactly on its point.
void Walker::MoveFinger(const std::vector<engine::Vector2>& way, int32_t frames, int32_t rest) {
  PostFinger(engine::TouchPhase::Began, way.front());
  Wait(rest);
  for (size_t part = 1; part < way.size(); ++part)
    for (int32_t i = 1; i <= frames; ++i)
      PostFinger(engine::TouchPhase::Moved, way[part - 1] + (way[part] - way[part - 1]) * (static_cast<float>(i) / static_cast<float>(frames)));
}

void Walker::Drag(const engine::Vector2& from, const engine::Vector2& to, int32_t frames, const std::function<void()>& meanwhile,
                  int32_t rest) {
  MoveFinger({from, to}, frames);
  Wait(rest);
  // Runs while the finger is still held at the end of its way, which lets a second finger act
  // during the drag.
  if (meanwhile) meanwhile();
  PostFinger(engine::TouchPhase::Ended, to);
}

bool Walker::DragFromTo(std::istream& words) {
  engine::Vector2 from, to;
  int32_t frames = 15;
  if (!(words >> from.x >> from.y >> to.x >> to.y)) return false;
  // With nothing left to read, the 15 stays. A \"!\" or \"+\" must come after this number, because
  // a failed read stops the stream and the sign would go unseen.
  words >> frames;
  std::function<void()> meanwhile;
  char plus = 0;
  const bool flung = words >> plus && plus == '!';
  // Without \"!\" the sign has to be \"+\", followed by a wait and a step that presses something,
  // as in \"+ 20 press button_ok\". The second finger is aimed here, on the screen as it is before
  // the drag.
  if (plus != 0 && !flung) {
    int32_t wait = 0;
    words >> wait;
    const std::optional<Finger> other = Aim(Look(), words);
    if (plus != '+' || !other || !other->press) return false;
    meanwhile = [this, wait, press = *other->press] {
      Wait(wait);
      // Posted as finger 1, since the dragging finger is 0 and still down.
      for (int32_t frame = 0; frame <= press.frames; ++frame) world->touches().Post(*press.At(frame, 1)), Step();
      Wait(30);
    };
  }
  const auto height = static_cast<float>(engine::Drawing::Current().screen()->height());
  // A flung finger is lifted as soon as it arrives; otherwise it rests first. At least one frame
  // is needed, or the finger would not move at all before it is lifted.
  Drag({from.x, height - from.y}, {to.x, height - to.y}, std::max(frames, 1), meanwhile, flung ? 0 : REST);
  return true;
}

bool Walker::Slide(std::istream& words) {
  constexpr int32_t FRAMES = 12;
  constexpr std::string_view TO = " to ";
  int32_t rest = 0;
  std::string way;
  // Expects a rest in frames and two ends, as in \"10 button_a to 300 400\". The way is split at
  // the first \" to \".
  if (!(words >> rest >> std::ws) || !std::getline(words, way) || way.find(TO) == way.npos) return false;
  const Sight sight = Look();
  const auto aim = [&](const std::string& thing) {
    std::istringstream place(thing);
    float x = 0, y = 0;
    // An end that begins with two numbers is a place on the screen, anything else the name of
    // something to press. Aim sees both ends on the same sight, before the finger comes down.
    std::istringstream step((place >> x >> y ? "tap " : "press ") + thing);
    return Aim(sight, step);
  };
  const std::optional<Finger> from = aim(way.substr(0, way.find(TO))), to = aim(way.substr(way.find(TO) + TO.size()));
  if (!from || !to) return false;
  MoveFinger({from->press->down, to->press->up}, FRAMES, rest);
  Wait(REST);
  PostFinger(engine::TouchPhase::Ended, to->press->up);
  return true;
}

bool Walker::Pinch(std::istream& words) {
  float from = 0, to = 0;
  int32_t frames = 15;
  if (!(words >> from >> to)) return false;
  words >> frames;
  const auto& screen = *engine::Drawing::Current().screen();
  const engine::Vector2 middle{static_cast<float>(screen.width()) / 2, static_cast<float>(screen.height()) / 2};
  // Sets both fingers on a level line around the middle of the screen: 200 apart on a width of
  // 1000 puts them at 400 and 600. One Step follows both posts, so the game gets them in the same
  // frame.
  const auto post = [&](engine::TouchPhase phase, float apart) {
    for (const int32_t finger : {0, 1})
      world->touches().Post({finger, phase, middle + engine::Vector2(finger == 0 ? -apart / 2 : apart / 2, 0)});
    Step();
  };
  post(engine::TouchPhase::Began, from);
  for (int32_t i = 1; i <= frames; ++i)
    post(engine::TouchPhase::Moved, from + (to - from) * static_cast<float>(i) / static_cast<float>(frames));
  post(engine::TouchPhase::Ended, to);
  return true;
}

void Walker::Listen() {
  for (int32_t pages = 0; pages < PAGES_MAX && IsSpokenTo(Look()); ++pages) TouchAnywhere(), Wait(30);
}

// Plays several fingers on one time line, each from its own frame on, and its place in the list is
// its touch number. There has to be at least one. The last frame is that of whichever finger ends
// last, which need not be the last in the list.
void Walker::Touch(const std::vector<Finger>& fingers) {
  constexpr int32_t BEFORE = 6;
  const auto endOf = [](const Finger& finger) { return finger.frame + (finger.press ? finger.press->frames : 0); };
  const int32_t end = endOf(*std::ranges::max_element(fingers, {}, endOf));
  // Begins six frames early, so that a press is asked for touches before its own frame 0, too; At
  // may answer that there is none.
  for (int32_t frame = -BEFORE; frame <= end; ++frame) {
    for (size_t i = 0; i < fingers.size(); ++i) {
      const int32_t since = frame - fingers[i].frame;
      if (fingers[i].press) {
        if (const auto touch = fingers[i].press->At(since, static_cast<int32_t>(i))) world->touches().Post(*touch);
      } else if (since == 0) {
        if (fingers[i].aside > 0) PutAside(fingers[i].aside);
        else world->touches().PostBackKey();
      }
    }
    Step();
  }
}

/// Nothing moves while it rests, but time.
void Walker::PutAside(int32_t seconds) {
  // The world is paused before the clock is moved, so the time goes by in one leap while nothing
  // else runs.
  world->SetPaused(true);
  LetTimePass(seconds);
  world->SetPaused(false);
}
// The clock counts in microseconds. The product is taken in 64 bits, since 32 would overflow from
// 2148 seconds on.
void Walker::LetTimePass(int32_t seconds) { world->virtualClock()->Advance(int64_t{seconds} * 1'000'000); }

// Answers the network's dialogs after a failed request until none is left, at most five times. A
// choice is answered with no; where there is only OK, the line is mended first, so that the retry
// can get through.
void Walker::GiveUp() {
  constexpr int32_t QUESTIONS_MAX = 5;
  for (int32_t i = 0; i < QUESTIONS_MAX && Settle(); ++i) {
    const Sight sight = Look();
    if (const Sight::Button* no = sight.Find("NetworkYesNoDialog"); no != nullptr) {
      Do("press NetworkYesNoDialog/MenuPrefabs/Dialogs/dialog_0_yesno/window/button_no");
    } else if (sight.Find("NetworkOKDialog") != nullptr) {
      // There he can only try again.
      line->lost.reset();
      Do("press NetworkOKDialog");
    } else {
      return;
    }
  }
}

// Carries out one step and returns false if it cannot be understood or its target is missing.
// Whole words and prefixes are checked first; what remains is taken for touches joined by \" + \".
// \"far\", \"lost\" and \"unheard\" call Do again with the rest of the step, so they can stand
// before any other.
bool Walker::Do(const std::string& step) {
  constexpr std::string_view MATCH = "match ", PULL = "pull ", HAND = "hand ";
  if (step.starts_with(HAND)) return hand = Hand(std::atoi(step.c_str() + HAND.size())), true;
  if (step == "kick") return Kick();
  if (step == "listen") return Listen(), true;
  if (step == "killed") return Restart(), true;
  constexpr std::string_view FAR = "far ", LOST = "lost ", UNHEARD = "unheard ", DRAG = "drag ", PINCH = "pinch ", SLIDE = "slide ",
                             NEXT = " + ";
  if (step.starts_with(PULL)) {
    std::istringstream words(step.substr(PULL.size()));
    return PullFigure(words);
  }
  if (step.starts_with(MATCH)) {
    if (!Playing().game || Playing().result) return false;
    // The number is multiplied by 30 before it is handed on, so \"match 60\" asks for 1800.
    // Afterwards the walker goes on to the next awaited kick or the result.
    LetComputerPlay(std::atoi(step.c_str() + MATCH.size()) * 30);
    return StepUntil([] { return IsKickAwaited() || Playing().result; });
  }
  if (step.starts_with(DRAG)) {
    std::istringstream words(step.substr(DRAG.size()));
    return DragFromTo(words);
  }
  if (step.starts_with(SLIDE)) {
    std::istringstream words(step.substr(SLIDE.size()));
    return Slide(words);
  }
  if (step.starts_with(PINCH)) {
    std::istringstream words(step.substr(PINCH.size()));
    return Pinch(words);
  }
  if (step.starts_with(FAR)) {
    // Long enough for another touch.
    constexpr int32_t WAY = 40;
    // The delay has to stay until Settle is through, since the answers come in during that time;
    // it is taken back whether or not the step was done.
    line->delay = WAY;
    const bool done = Do(step.substr(FAR.size()));
    if (done) Settle();
    line->delay = 0;
    return done;
  }
  if (step.starts_with(LOST) || step.starts_with(UNHEARD)) {
    // Both kinds lose something on the line; only with \"unheard\" is arrives set. GiveUp may have
    // reset lost already, and resetting it again below does no harm.
    line->arrives = step.starts_with(UNHEARD);
    line->lost.emplace();
    const bool done = Do(step.substr(step.find(' ') + 1));
    if (done) GiveUp();
    line->lost.reset();
    return done;
  }
  const Sight sight = Look();
  std::vector<Finger> fingers;
  // \"press a + 10 press b + 5 back\" gives the frames 0, 10 and 15, because each wait counts from
  // the start of the finger before. After the last part the sum wraps around, but the loop ends
  // before from is used.
  for (size_t from = 0, end = 0; end != step.npos; from = end + NEXT.size()) {
    end = step.find(NEXT, from);
    std::istringstream words(step.substr(from, end - from));
    int32_t wait = 0;
    if (from > 0) words >> wait;
    std::optional<Finger> finger = Aim(sight, words);
    // All fingers are aimed before the first one touches, so a step with one missing target does
    // nothing at all.
    if (!finger) return false;
    finger->frame = fingers.empty() ? 0 : fingers.back().frame + wait;
    fingers.push_back(*finger);
  }
  Touch(fingers);
  return true;
}

// Tries a step up to 20 times, 10 frames apart, while something lies above the menus or the target
// has not come yet. When it has been done, the result is that of Settle.
bool Walker::Follow(const std::string& step) {
  constexpr int32_t TRIES = 20, PAUSE = 10;
  for (int32_t i = 0; i < TRIES; ++i, Wait(PAUSE))
    if (!Work().overMenuSprite->IsShown() && Do(step)) return Settle();
  // Which of several alike it is may have changed.
  const size_t number = step.find('#');
  // Drops the number, so \"press row#3\" is tried once more as \"press row\". A step without a
  // number simply fails.
  return number != step.npos && Do(step.substr(0, number)) && Settle();
}

// The outer loop goes through the ways and not the buttons, so the nearest way out wins wherever
// its button stands in the sight. The pointer leads into sight and is good only as long as that
// lives.
const Sight::Button* Walker::FindWayOut(const Sight& sight, const std::set<std::string>& tried) {
  // Rows of lists have buttons of such names, too, and lead nowhere.
  for (const std::string_view way : WAYS_OUT)
    for (const Sight::Button& button : sight.buttons)
      if (button.name.find(way) != button.name.npos && !button.name.starts_with("viewport/") && !tried.contains(button.name))
        return &button;
  return nullptr;
}

void Walker::TouchAnywhere() {
  const auto& screen = *engine::Drawing::Current().screen();
  Tap(screen.width() / 2, screen.height() / 2);
}

// Goes home by the back key and returns the number of rounds needed, 0 if already there, or -1 if
// it does not get there. A round may hold a touch besides the key.
int32_t Walker::GoHomeByKey() {
  for (int32_t presses = 0; presses <= PRESSES_HOME_MAX; ++presses) {
    if (IsHome()) return presses;
    const std::string before = Look().ListButtons();
    Do("back");
    Settle();
    // If the buttons have changed, the key had an effect and is simply pressed again. Only where
    // it did nothing is another way tried.
    if (IsHome() || Look().ListButtons() != before) continue;
    // A page that only leads on has nothing that the key stands for.
    const Sight sight = Look();
    const Sight::Button* way = FindWayOut(sight);
    if (way == nullptr) TouchAnywhere();
    else if (!Do("press " + std::string(HOME_TAB)) && LeadsOn(*way)) Do("press " + way->name);
    Settle();
  }
  return -1;
}

// Goes home by buttons alone, with the same results as GoHomeByKey. What was pressed is remembered
// for each set of buttons, which keeps two screens that lead to each other from holding the walker
// in a circle.
int32_t Walker::GoHomeByBar() {
  // Whoever has come back to a screen takes another way.
  std::map<std::string, std::set<std::string>> tried;
  for (int32_t presses = 0; presses <= PRESSES_HOME_MAX; ++presses) {
    if (IsHome()) return presses;
    const Sight sight = Look();
    std::set<std::string>& triedHere = tried[sight.ListButtons()];
    const Sight::Button* button = FindWayOut(sight, triedHere);
    if (button != nullptr) Do("press " + *triedHere.insert(button->name).first);
    else TouchAnywhere(), triedHere.clear();
    Settle();
  }
  return -1;
}

// Makes a player who is far along: characters, items, areas and stages are all opened directly in
// the save. It needs home to be there, because the diorama is opened anew at the end to show the
// change.
void Walker::Grow() {
  for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None))
    Reward::Add(RewardRoute::Debug, info->ID, 1);
  for (const ItemInfo* item : Data::GetItemInfoList())
    if (!Reward::IsHeldByBackend(item->ID)) Reward::Add(RewardRoute::Debug, item->ID, 20);
  const int64_t now = Work().GetUnixTime();
  for (const AreaInfo* area : Data::GetAreaInfoList(false, 0)) {
    // Enter comes first, as the next line already relies on the area's entry in the dictionary.
    StageProgress::Enter(*area);
    Work().serverSaveData->areaDictionary[area->ID]->releaseDate = now;
  }
  for (const auto& [ID, levels] : Work().serverSaveData->stageDictionary)
    for (const auto& [level, stage] : levels)
      if (stage->info() == nullptr || stage->info()->type != Define::StageType::Secret)
        stage->releaseDate = stage->unlockDate = stage->firstClearDate = now;
  // A reference into the dictionary, so a record made below is stored there at once.
  auto& story = Work().serverSaveData->totalBattleRecordDictionary[RecordManager::BATTLE_RECORD_ID_TREKKAL];
  if (story == nullptr) story = std::make_shared<TotalBattleRecordEntity>(RecordManager::BATTLE_RECORD_ID_TREKKAL);
  // The number of wins is raised to 1 if it is lower, and a higher one is kept.
  story->numMatchWins = std::max(story->numMatchWins.value(), 1);
  Choices().stageFirstCleared = false;
  Flags().stadiumUnlocked = true;
  Work().header->Update();
  Screens().home->OpenScene(Home::Scene::Diorama, -1, true);
  Settle();
}

// Sets each holding to its maximum or to 0. Items without a holding are skipped. Where a setter
// exists it does the whole job; the others are changed in the save and in the backend's table
// alike, or the two would disagree.
void Walker::SetHoldings(bool full) {
  ServerSaveData& player = *Work().serverSaveData;
  for (const ItemInfo* item : Data::GetItemInfoList()) {
    const auto holding = FindHolding(item->ID);
    const int32_t number = holding && full ? holding->max : 0;
    if (!holding) continue;
    if (holding->set) {
      holding->set(number);
      continue;
    }
    player.SetServerGameMoney(item->serverUniqueID, number);
    // Writes the row whether or not it exists yet. The whole amount goes into free and paid
    // becomes 0, so the sum is exactly number.
    ChangeBackend("INSERT INTO balance VALUES(" + std::to_string(player.playerID) + ", " + std::to_string(item->serverUniqueID) + ", " +
                  std::to_string(number) + ", 0) ON CONFLICT DO UPDATE SET free = excluded.free, paid = 0");
  }
}

void Walker::ChangeBackend(const std::string& statement) {
  // Only a backend that runs from a local file can be changed like this; with a remote server it
  // throws before any file is opened.
  if (KvSystem::RemoteService::Server()) throw std::runtime_error("What a server keeps is not his to change.");
  KvSystem::Database(backendFile.empty() ? engine::Files::PersistentFolder() + "/backend.db" : backendFile).Run(statement);
}

// Takes away what the player could spend. Challenges on training grounds are kept in entities of
// their own, so they are set to 0 separately.
void Walker::Lack() {
  SetHoldings(false);
  for (const ItemInfo* item : Data::GetItemInfoList()) {
    if (item->itemEffectType != Define::ItemEffectType::TrainingGroundStamina) continue;
    TrainingGroundEntity& ground = GetTrainingGround(item->ID);
    ground.freeChallenges = ground.paidChallenges = 0;
  }
  Work().header->Update();
}

// Brings holdings to their limits and names to their greatest length, so that layouts have the
// most to show.
void Walker::Fill() {
  SetHoldings(true);
  ServerSaveData& player = *Work().serverSaveData;
  for (const auto kind : {Define::StickerType::Emblem, Define::StickerType::Character})
    for (const StickerInfo* sticker : *Data::GetStickerInfoList(kind))
      Reward::Add(RewardRoute::Debug, sticker->ID, 1);
  player.profile->name = std::string(ProfileEntity::NAME_LENGTH_MAX, 'W');
  for (const auto& [no, team] : player.teamDictionary) team->teamName = std::string(Define::TEAM_NAME_MAX, 'W');
  Work().header->Update();
}

// Returns what stands still, by looking twice with 40 frames in between. Anything restless, gone,
// changed or moved by more than NEAR pixels is dropped, and what is left can be compared between
// visits.
std::map<std::string, Sight::Thing> Walker::LookTwice() {
  // On a busy machine pictures come late, and each is shown a moment after the last one has come.
  constexpr int32_t SHOWN = 5;
  int32_t calm = 0;
  // Six frames in a row without loading are needed, as the count has to pass 5; a new load in
  // between sets it back to 0.
  StepUntil([&calm] { return (calm = Services::resourceLoader()->IsLoading() ? 0 : calm + 1) > SHOWN; }, BLOCKED);
  auto first = Look().things;
  Wait(40);
  const auto second = Look().things;
  std::erase_if(first, [&second](const auto& each) {
    if (IsRestless(each.first)) return true;
    const auto found = second.find(each.first);
    return found == second.end() || found->second.shows != each.second.shows ||
           (found->second.place - each.second.place).Length() > NEAR;
  });
  return first;
}

// Describes the screen as a set of lines. Numbers after \"#\" are cut off, so \"row#1\" and
// \"row#7\" with the same content become one line, and a list that has been scrolled or sorted
// reads the same. With lists false, whatever can be pulled along in a list is left out.
std::set<std::string> Walker::Describe(bool lists) {
  // The rows of a list change places.
  const auto kindOf = [](const std::string& name) { return name.substr(0, name.find('#')); };
  const auto counts = [lists](const auto& seen) { return lists || Sight::FindPulled(seen.object) == nullptr; };
  std::set<std::string> lines;
  for (const auto& [name, thing] : LookTwice())
    if (counts(thing)) lines.insert("shows " + kindOf(name) + " " + thing.shows);
  const Sight sight = Look();
  for (const Sight::Button& button : sight.buttons)
    if (!IsRestless(button.name) && counts(button)) lines.insert((button.grey ? "grey: " : "answers: ") + kindOf(button.name));
  for (const Sight::Button& button : sight.asleep)
    if (counts(button)) lines.insert("does not answer: " + kindOf(button.name));
  // Some menus take touches without having a button, so they would not appear among the lines
  // above; they are asked directly.
  for (const auto& sprite : Work().menuSpriteList) {
    const auto* menu = sprite && sprite->IsShown() ? dynamic_cast<const Menu*>(sprite->GetOwner()) : nullptr;
    // Home makes nothing of it, and the card of a team and the map ask by themselves whether they may be touched.
    constexpr std::array ASKING{"Home", "PlayerTeamCard", "MapSelect"};
    if (menu != nullptr && menu->CanMenuTouch() && std::ranges::find(ASKING, menu->GetName()) == ASKING.end())
      lines.insert("hears a finger: " + menu->GetName());
  }
  return lines;
}

// Lists the player's belongings as flat names and values by writing the save out as JSON and
// walking through it. Two such maps show what a step has changed.
std::map<std::string, std::string> Walker::ListBelongings() {
  const ServerSaveData& player = *Work().serverSaveData;
  MockSaveData data;
  data.Set(player);
  std::map<std::string, std::string> values{{"free coins", std::to_string(player.freeGameMoney)}, {"paid coins", std::to_string(player.chargedGameMoney)}};
  ListValues("", engine::Json::Parse(engine::ToJson(data.gameParam)).value_or(nullptr), values);
  return values;
}

// Tells in lines how the second picture differs from the first. The result is empty if nothing has
// changed, and also if something ending in \"_name\" shows another text, because then the two
// cannot be compared.
std::string Walker::Compare(const std::map<std::string, Sight::Thing>& first, const std::map<std::string, Sight::Thing>& second) {
  // With another name the screen tells of somebody else.
  for (const auto& [name, thing] : first) {
    const auto found = name.ends_with("_name") ? second.find(name) : second.end();
    if (found != second.end() && found->second.shows != thing.shows) return {};
  }
  // The first of each kind names it: numbers, names and lists change with what the player does.
  std::string changes;
  // A thing that merely shows something else gives no line, unless it now shows that it has ended.
  // Being moved counts only with the same content and by more than NEAR.
  for (const auto& [name, thing] : first) {
    if (name.find('#') != name.npos) continue;
    const auto found = second.find(name);
    if (found == second.end()) changes += "gone: " + name + " " + thing.shows + "\n";
    else if (found->second.shows == thing.shows && (found->second.place - thing.place).Length() > NEAR)
      changes += "moved: " + name + " " + thing.shows + "\n";
    else if (found->second.shows != thing.shows && found->second.shows == Sight::ENDED)
      changes += "ended: " + name + " " + thing.shows + "\n";
  }
  for (const auto& [name, thing] : second)
    if (name.find('#') == name.npos && !first.contains(name)) changes += "new: " + name + " " + thing.shows + "\n";
  return changes;
}
