/*
 * Checks how clips are cast, played and cleaned up. A timeline written out in the test moves an
 * object and reports its labels, loops and colours through callbacks, and the object has to come
 * home afterwards. Casting is tested on bare figures with a team and a position, including how
 * many random numbers it draws. The last tests load master data, let tactics and a special move
 * run on it, and end the clip in several ways. Time passes only through Step() or the store, so
 * ticks can be counted exactly.
 */
#include "engine/RectTransform.h"
#include "engine/TimelineReader.h"
#include "framework/SystemConfig.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Store.h"
#include "masterdata/Teams.h"
#include "match/clips/ClipCasting.h"
#include "match/clips/SpecialMoveClip.h"
#include "match/clips/TimelinePlayer.h"
#include "match/play/Match.h"

using namespace Orvane;
using engine::SceneObject;
using engine::Vector3;

namespace {

struct ClipsTest : testing::Test {
  // The system configuration is set for all objects at once, not handed to each, so it has to
  // stand before a test makes its first task.
  ClipsTest() {
    Object::SetSystemConfig(store.world.scene().Create("K4")->AddComponent<SystemConfig>());
    Work().main = store.owner;
  }
  void Step(int ticks) {
    for (int i = 0; i < ticks; ++i) store.Step();
  }
  // Being in the base class, the store is built before the members of derived fixtures and
  // outlives them, so their references never point past its end.
  Store store;
};

struct TimelinePlayerTest : ClipsTest {
  TimelinePlayerTest() : player(store.owner->AddTask(MakeTask<GameTimelinePlayer>())) {
    // One second long, at 30 ticks a second: the object slides from x = 0 to 9, the sound comes at
    // tick 6, the loop spans ticks 6 to 15, and the colour fades from white to black in ticks 21
    // to 24.
    const auto json = engine::Json::Parse(R"({"duration": 1, "outputs": [
      {"name": "prefab_0", "binds": "Animator", "tracks": {".": {"position": [[0, [0, 0, 0], "linear"], [1, [9, 0, 0]]]}}},
      {"name": "words", "clips": [
        {"at": 0.2, "length": 0.1, "ParamPlayableAsset": {"label": "sound", "value": 7}},
        {"at": 0.2, "length": 0.3, "LoopPlayableAsset": {"label": "loop"}},
        {"at": 0.7, "length": 0.1, "CharacterFigureColorPlayableAsset": {"label": "player_0", "color": {"fromColor": "#FFFFFF", "toColor": "#000000"}}}]}]})");
    engine::ContentReader reader("clip.timeline.json");
    player->GetPlayableDirector()->asset = engine::ReadTimeline(reader, *json);
    player->SetPlayMode(TimelinePlayer::PlayMode::Hold);
    // A parent of its own and an uneven local position make it visible afterwards whether both
    // were given back.
    moved = store.world.scene().Create("moved", store.world.scene().Create("home"));
    moved->SetLocalPosition({1, 2, 3});
    Step(5);
  }
  engine::Ref<GameTimelinePlayer> player;
  SceneObject* moved;
};

}  // namespace

TEST_F(TimelinePlayerTest, LendsWhatItMovesAndHearsTheWordsOfItsClips) {
  int param = 0, loops = 0;
  std::vector<float> greys;
  // Any other label adds 1000, so the 7 expected below proves that the sound was told once and
  // nothing else with it.
  player->SetParamEvent([&](const std::string& label, int32_t value) { param += label == "sound" ? value : 1000; });
  // True asks for another round. The first and second end of the loop answer true and the third
  // false, which makes two extra rounds.
  player->SetLoopEndEvent([&](const std::string&) { return ++loops < 3; });
  player->SetCharacterFigureColorEvent([&](const std::string&, const Color& color) { greys.push_back(color.ToEngineColor().r); });
  player->Bind("prefab_0", moved, false);
  // No output has this name. The binding must neither fail nor disturb the one to prefab_0 made
  // before it.
  player->Bind("nowhere", moved, false);
  player->Evaluate();
  // Evaluate() alone does not make the player ready. That takes a tick, and Play() is called only
  // after it.
  EXPECT_FALSE(player->IsReady());
  Step(1);
  ASSERT_TRUE(player->IsReady());
  player->Play();
  Step(9);
  // While it plays, the object hangs under another parent. It is lent to the clip, not copied.
  EXPECT_NE(moved->parent()->name(), "home");
  EXPECT_EQ(param, 7);
  int ticks = 9;
  for (; player->IsPlaying() && ticks < 200; ++ticks) Step(1);
  // Once through, and twice more through the loop of nine frames.
  EXPECT_NEAR(ticks, 30 + 18, 3);
  EXPECT_EQ(loops, 3);
  // This has to stop the test when too few colours came, because front() and back() must not be
  // called on an empty list.
  ASSERT_GE(greys.size(), 3u);
  EXPECT_EQ(greys.front(), 1);
  EXPECT_EQ(greys.back(), 0);
  player->Release({});
  EXPECT_EQ(moved->parent()->name(), "home");
  EXPECT_EQ(moved->localPosition(), Vector3(1, 2, 3));
}

TEST_F(TimelinePlayerTest, StandsStillAsLongAsAnybodyWantsIt) {
  player->Bind("prefab_0", moved, true);
  player->Play();
  Step(3);
  // Tells whether the clip runs by letting two ticks pass and comparing the director's time.
  // Asking therefore moves the clip on.
  const auto runs = [&] {
    const double before = player->GetPlayableDirector()->time();
    Step(2);
    return player->GetPlayableDirector()->time() > before;
  };
  EXPECT_TRUE(runs());
  // OnPause() and Pause() are two separate holds. With both set, lifting the first changes
  // nothing, and only when the second is lifted as well does time go on.
  player->OnPause(true);
  EXPECT_FALSE(runs());
  player->Pause(true);
  player->OnPause(false);
  EXPECT_FALSE(runs());
  player->Pause(false);
  EXPECT_TRUE(runs());
  // Whoever ends it early gets everything back.
  player->Exit();
  EXPECT_EQ(moved->localPosition(), Vector3(1, 2, 3));
}

TEST_F(ClipsTest, RolesFindTheirActors) {
  std::vector<engine::Ref<CharacterFigure>> figures;
  using Define::FieldPosition;
  // The order gives the indices used in the table below: 0 left keeper, 1 left forward, 2 left
  // without a position, 3 right keeper, 4 right defender.
  for (const auto& [team, position] : {std::pair{GameTeam::Left, FieldPosition::GK}, {GameTeam::Left, FieldPosition::FW}, {GameTeam::Left, FieldPosition::None},
                                       {GameTeam::Right, FieldPosition::GK}, {GameTeam::Right, FieldPosition::DF}}) {
    figures.emplace_back(store.owner->AddTask(MakeTask<CharacterFigure>()));
    figures.back()->SetTeam(team);
    figures.back()->SetFieldPosition(position);
  }
  using Define::ActorConditionType;
  using Define::ActorType;
  struct Case {
    std::vector<ClipActorInfo> roles;
    ActorType type;
    std::vector<int> cast;  // -1: nobody
  };
  const ClipActorInfo user{ActorType::Main, ActorConditionType::SelectedPlayer}, opponent{ActorType::Sub, ActorConditionType::ClosestToPlayer},
      keeper{ActorType::Sub, ActorConditionType::KeeperPlayer}, same{ActorType::Main, ActorConditionType::ActorNo1Player},
      bench{ActorType::Main, ActorConditionType::BenchPlayer}, captain{ActorType::Main, ActorConditionType::CaptainPlayer};
  // Each row of a cast belongs to the role of the same index, and roles of the other actor type
  // stay empty. So {user, opponent} gives {1, -1} when asked for Main and {-1, 3} when asked for
  // Sub.
  for (const Case& c : {Case{{user, opponent}, ActorType::Main, {1, -1}}, {{user, opponent}, ActorType::Sub, {-1, 3}}, {{user, keeper}, ActorType::Sub, {-1, 3}},
                        {{user, same}, ActorType::Main, {1, 1}}, {{bench}, ActorType::Main, {2}},
                        // There is no captain: anybody on the pitch will do, until there is nobody left.
                        {{user, captain, captain}, ActorType::Main, {1, 0, -1}}}) {
    // The list holds pointers to changeable roles, while the table is constant. The cast only
    // takes the constness away for the call, and the roles live as long as the table.
    BaseClipDirector::ActorInfos roles;
    for (const ClipActorInfo& role : c.roles) roles.push_back(const_cast<ClipActorInfo*>(&role));
    const auto cast =
        BaseClipDirector::GetCharacterListThatMatchedCondition(roles, figures, figures[1], GameTeam::Left, nullptr, c.type);
    for (int row = 0; row < std::ssize(c.cast); ++row) {
      // A role that found nobody is missing from the map instead of being there with a null, so
      // both sides are turned into a pointer before they are compared.
      const auto found = cast.find(row);
      const auto expected = c.cast[static_cast<size_t>(row)];
      EXPECT_EQ(found == cast.end() ? nullptr : found->second,
                expected < 0 ? nullptr : figures[static_cast<size_t>(expected)].get())
          << "row " << row << " of " << &c;
    }
  }
  // Peers and resumed matches draw alike: two numbers for each candidate, whoever fits.
  ClipActorInfo role{ActorType::Main, ActorConditionType::ForwardPlayer};
  // A copy of the generator is moved on by ten draws, two for each of the five figures. No figure
  // plays MF, so the real one must have drawn for candidates who do not fit, too.
  XorShift expected = Match().random;
  for (int i = 0; i < 10; ++i) expected.NextInt(10, 0);
  ClipCasting(figures, GameTeam::Left, role).GetChatacterByFieldPosition(FieldPosition::MF);
  EXPECT_EQ(Match().random.GetSeed(), expected.GetSeed());
}

/// Wherever a tactic leaves its actors, the goals are not empty afterwards.
TEST_F(ClipsTest, NoTacticMovesAKeeper) {
  Data::LoadGroupOfImportant();
  Data::LoadGroupOfCommon({});
  // The groups load in the background. The list of tactics is read only after this wait.
  store.Wait();
  std::vector<engine::Ref<CharacterFigure>> figures;
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    for (int i = 0; i < 5; ++i) {
      figures.emplace_back(store.owner->AddTask(MakeTask<CharacterFigure>()));
      figures.back()->SetTeam(team);
      figures.back()->SetFieldPosition(i == 0 ? Define::FieldPosition::GK : Define::FieldPosition::MF);
    }
  }
  const auto tactics = Data::GetTacticsInfoList();
  ASSERT_FALSE(tactics.empty());
  for (const TacticsInfo* info : tactics) {
    const auto& actors = info->clipActorInfoList;
    // Only the first numOfPlayingActors entries are roles to be filled, so the rest of the list is
    // left out.
    const BaseClipDirector::ActorInfos roles(actors.begin(), actors.begin() + info->numOfPlayingActors);
    // Who is cast depends on the random numbers, so one seed would prove little. The same thirty
    // are used for each tactic, and a failure can be repeated.
    for (int32_t seed = 0; seed < 30; ++seed) {
      Match().random.SetSeed(seed);
      for (const auto type : {Define::ActorType::Main, Define::ActorType::Sub}) {
        for (const auto& [row, figure] :
             BaseClipDirector::GetCharacterListThatMatchedCondition(roles, figures, nullptr, GameTeam::Left, nullptr, type)) {
          EXPECT_NE(figure->GetFieldPosition(), Define::FieldPosition::GK) << info->name << ", actor " << row;
        }
      }
    }
  }
}

TEST_F(ClipsTest, TheWayToTheShooterChoosesTheClip) {
  using enum Define::ClipBranchDirection;
  using Define::ClipBranchType;
  using Define::Direction;
  constexpr auto THREE = ClipBranchType::ShootedDirectionLeftAndRightAndFront, TWO = ClipBranchType::ShootedDirectionLeftAndRight;
  struct Case {
    ClipBranchType type;
    std::optional<float> angle;
    Direction direction;
    Define::ClipBranchDirection expected;
  };
  // 249.9 and 250 pin the edge between Right and Front. Playing the other way swaps the sides:
  // angle 0 is Left upwards and Right downwards. Without an angle three branches fall back to
  // Front and two to None, and the dominant foot decides without looking at angle or direction.
  for (const Case& c : {Case{THREE, 70.0f, Direction::BottomToTop, Front}, {TWO, 70.0f, Direction::BottomToTop, Right}, {THREE, 110.0f, Direction::BottomToTop, Front},
                        {THREE, 249.9f, Direction::BottomToTop, Right}, {THREE, 250.0f, Direction::BottomToTop, Front}, {THREE, 0.0f, Direction::BottomToTop, Left},
                        {THREE, 0.0f, Direction::TopToBottom, Right}, {TWO, 0.0f, Direction::TopToBottom, Right}, {TWO, {}, Direction::BottomToTop, None},
                        {THREE, {}, Direction::TopToBottom, Front}, {ClipBranchType::DominantFoot, 0.0f, Direction::TopToBottom, Left}}) {
    EXPECT_EQ(SpecialMoveClipDirector::GetBranchDirection(c.type, c.angle, Define::DominantFoot::Left, c.direction), c.expected)
        << +c.type << " " << c.angle.value_or(-1) << " " << +c.direction;
  }
}

TEST_F(ClipsTest, FiguresComeBackFromAClipHoweverItEnds) {
  Data::LoadGroupOfImportant();
  Data::LoadGroupOfCommon({});
  store.Wait();
  CharacterFigure* figure = store.owner->AddTask(MakeTask<CharacterFigure>());
  figure->SetData(490000100, CharacterFigure::PoseTypeInGame::IdleFP, CharacterFigure::PedestalType::GameTeamColor);
  for (int i = 0; i < 300 && figure->IsLoading(); ++i) store.Step();
  ASSERT_TRUE(figure->IsReady());
  // The clip borrows this very object from the model. Its parent tells where it is at the moment,
  // so it is checked during the clip and after it.
  const SceneObject* body = figure->GetRootModel()->GetGameObject();
  // At its end, skipped, and taken away in the middle.
  for (const int way : {0, 1, 2}) {
    int started = 0, ended = 0;
    figure->Show();
    // The reference turns null when the director's task is gone, which is why the loop and the
    // check after each step ask for that first.
    engine::Ref<SpecialMoveClipDirector> director = store.owner->AddTask(MakeTask<SpecialMoveClipDirector>(
        170100300, figure, SpecialMoveClipDirector::Figures{engine::Ref<CharacterFigure>(figure)}, [&] { ++started; },
        [&] { ++ended; }));
    int ticks = 0, played = 0;
    for (; director != nullptr && !director->IsExited() && ticks < 400; ++ticks) {
      store.Step();
      // The counter rises only in ticks in which the clip is playing, so loading time does not
      // count. What follows runs once, in the 20th such tick.
      if (!director || !director->IsClipPlaying() || ++played != 20) continue;
      EXPECT_NE(body->parent(), figure->GetRootModel()->sceneObject());
      if (way == 1) director->Stop();
      if (way == 2) director->Exit();
    }
    store.Step();
    EXPECT_LT(ticks, 400);
    EXPECT_EQ(started, 1);
    // Stop() is a skip and still reports the end. Exit() takes the director away without telling,
    // yet the body has to come home in all three cases.
    EXPECT_EQ(ended, way == 2 ? 0 : 1);
    EXPECT_EQ(body->parent(), figure->GetRootModel()->sceneObject()) << way;
    EXPECT_FALSE(body->activeSelf());
  }
  // A move that nobody has drawn is over at once, and still tells so.
  int calls = 0;
  // Start and end share one counter here, so 2 means that both were called although nothing was
  // played.
  engine::Ref<SpecialMoveClipDirector> missing = store.owner->AddTask(
      MakeTask<SpecialMoveClipDirector>(1, figure, SpecialMoveClipDirector::Figures{}, [&] { ++calls; }, [&] { ++calls; }));
  Step(10);
  EXPECT_EQ(calls, 2);
  EXPECT_TRUE(missing == nullptr || missing->IsExited());
}
