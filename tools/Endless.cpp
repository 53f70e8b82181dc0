// Whole matches between computers, one after the other, each in a process of its own: finds what breaks only rarely, and
// tells how many goals fall. A match follows from its number alone.
#include "backend/requests/PlayerDataRequests.h"
#include "classes/GameClasses.h"
#include "engine/ContentFolder.h"
#include "engine/Drawing.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Picture.h"
#include "engine/SceneDrawing.h"
#include "engine/Touch.h"
#include "engine/World.h"
#include "framework/GameTypes.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Items.h"
#include "masterdata/Teams.h"
#include "match/RandomTeams.h"
#include "match/Stand.h"
#include "match/clips/TimelineClips.h"
#include "match/core/BallSearches.h"
#include "match/core/Reaches.h"
#include "match/play/Character.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/MotionDirector.h"
#include "match/play/Playing.h"
#include "online/Duel.h"
#include "online/Meeting.h"
#include "online/Traveller.h"
#include "player/CharacterEntity.h"
#include "player/GameSaveData.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "scenes/Hand.h"
#include "scenes/MatchMain.h"
#include "scenes/TrialPlayer.h"

#include "StoryTries.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cinttypes>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <map>
#include <optional>
#include <random>
#include <string>
#include <tuple>

using namespace Orvane;

#ifdef __SANITIZE_ADDRESS__
/// GCC 12's sanitizer guesses the extent of thread-local blocks of loaded libraries, and about one in 256 wrongly.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif

namespace {

constexpr int32_t WIDTH = 640, HEIGHT = 1136;
constexpr int32_t TICKS_MAX = 90'000, TICKS_WITHOUT_PROGRESS = 3'000;
/// The player at the screen may leave a dialog open for a while.
constexpr int32_t TICKS_WITHOUT_PROGRESS_BY_HAND = 30'000;
/// Real time that a hundred ticks may take.
constexpr uint32_t SECONDS_MAX = 900;
constexpr int32_t SAVED_GAME_ID = 7;
/// A resumed match goes on for a while, but only its first play has to be as it was: the computers' whims are drawn anew.
constexpr size_t RESUMED_PLAYS = 6;

struct Options {
  int32_t from = 1, matches = 0, processes = 2;
  /// Of the story, or 0 for all of them.
  int32_t level = 0;
  /// Whole matches between computers of one kind, in which nobody interferes.
  bool fair = false;
  /// Always the two teams of the first stage.
  bool firstStage = false;
  /// The left team plays against its like.
  bool equal = false;
  /// The teams have changed sides.
  bool swapped = false;
  /// The right side is led by the beginners' opponent.
  bool calm = false;
  /// Tells how each goal fell.
  bool goals = false;
  /// Plays each match once more with its clips skipped, or without anything around the pitch: nothing else may change.
  bool skipped = false, unseen = false;
  /// Every frame is drawn, not one in twenty.
  bool drawn = false;
  /// The matches of the story, led for a player who has won those before it once: is any of them a wall?
  bool story = false;
  /// Every stage of the content, on all its levels, one after the other.
  bool stages = false;
  /// Between two games that meet over the relay; or between two players, from home to home.
  bool duels = false, meetings = false;
  /// Where the meetings are; empty: at a service of their own.
  std::string server;
  /// Each match is killed and goes on.
  bool interrupted = false;
  /// On a phone whose pictures come late and unevenly.
  bool slow = false;
};

/// A match of which everything is drawn: stage, rules, teams and who leads them.
class RandomMain final : public MatchMain {
 public:
  static inline int32_t seed = 0;
  static inline Options options;
  static inline const GameSnapshot* cut = nullptr;
  static inline bool unseen = false;
  static inline StoryTries::Match storyMatch;

  RandomMain() {
    if (!options.firstStage) f_areaID = 280070100;
  }

 private:
  void SetStage() override {
    Random::SetSeed(seed);
    if (cut != nullptr) {
      static_cast<GameSnapshot&>(*Work().gameSaveData) = *cut;
      Playing().gameRestarted = true;
    }
    if (options.story) return SetStoryStage();
    if (options.stages) return SetStageOfContent();
    if (options.firstStage) MatchMain::SetStage();
    else DrawStage();
    StageInfo& stage = *Work().gameInfo->stageInfo();
    if (options.swapped) std::swap(stage.teamInfo, stage.enemyTeamInfo);
    if (options.equal) f_teams[1] = *stage.teamInfo, stage.enemyTeamInfo = &f_teams[1];
    if (options.fair) stage.enemyTeamInfo->aiIDs.fill(options.calm ? Computers::CALM : Computers::USUAL);
  }

  std::unique_ptr<MatchDisplay> MakeDisplay() const override {
    return unseen ? std::make_unique<MatchDisplay>() : MatchMain::MakeDisplay();
  }

  bool Prepare() override {
    if (!options.story && !options.stages) return true;
    if (!f_player.IsReady(*this, GiveStoryTeam)) return false;
    if (std::exchange(f_prepared, true)) return true;
    // With the player's data all tables came anew.
    const StageInfo* stage = options.stages ? FindStageOfContent() : nullptr;
    Data::LoadGroupOfTeam(stage != nullptr ? stage->category : StageCategory::Normal, stage != nullptr ? stage->areaID : f_areaID);
    return false;
  }

  static const StageInfo* FindStageOfContent() {
    std::vector<const StageInfo*> stages;
    for (const AreaInfo* area : Data::GetAreaInfoList(true, 0))
      for (const auto level : {Define::DifficultyLevel::Lv1, Define::DifficultyLevel::Lv2, Define::DifficultyLevel::Lv3})
        if (const auto* list = area->GetStageInfoList(level))
          // Lessons wait for a finger, and pages of the story for a reader.
          std::ranges::copy_if(*list, std::back_inserter(stages), [](const StageInfo* stage) { return stage->category != StageCategory::Tutorial && stage->enemyTeamID > 0; });
    return stages[static_cast<size_t>(seed - 1) % stages.size()];
  }
  void SetStageOfContent() {
    const StageInfo& played = *FindStageOfContent();
    Work().gameInfo = std::make_shared<GameInfo>(played.ID, played.difficultyLevel);
    StageInfo& stage = *Work().gameInfo->stageInfo();
    if (stage.category == StageCategory::Normal) stage.category = StageCategory::DayOfWeek;
  }

  /// Those who join by themselves, and three of the first draw: a keeper, a defender and a friend.
  static void GiveStoryTeam() {
    GiveFirstFriends();
    for (const int32_t ID : {100026300, 100000400, 100000800}) Reward::Add(RewardRoute::Gacha, ID, 1);
    FormFirstTeam();
  }

  /// Those of the area in which there is a match.
  static RecordList<StageInfo> GetStages(const AreaInfo& area, Define::DifficultyLevel level) {
    RecordList<StageInfo> stages = *area.GetStageInfoList(level);
    std::erase_if(stages, [](const StageInfo* stage) { return stage->enemyTeamInfo == nullptr; });
    return stages;
  }

  /// One level of the story after the other: what was won on an easier one counts.
  void SetStoryStage() {
    using enum Define::DifficultyLevel;
    std::vector<std::pair<const AreaInfo*, StageInfo*>> stages;
    size_t easier = 0;
    for (const auto level : {Lv1, Lv2, Lv3}) {
      if (+level + 1 == options.level) easier = stages.size();
      for (const AreaInfo* area : Data::GetSeriesInfo(Data::GetAreaInfo(f_areaID)->seriesID)->areaInfoList)
        for (StageInfo* stage : GetStages(*area, level)) stages.emplace_back(area, stage);
      if (+level + 1 == options.level) break;
    }
    const size_t numTried = stages.size() - easier, played = easier + static_cast<size_t>(seed - 1) % numTried;
    for (size_t i = 0; i < played; ++i) Grow(*stages[i].second);
    const auto& [area, match] = stages[played];
    if (match->difficultyLevel != Lv1) TrainFor(*match);
    storyMatch = {numTried, +match->difficultyLevel + 1};
    area->name.copy(storyMatch.place.data(), storyMatch.place.size() - 1);
    match->name.copy(storyMatch.name.data(), storyMatch.name.size() - 1);
    Work().gameInfo = std::make_shared<GameInfo>(match->ID, match->difficultyLevel);
    StageInfo& stage = *Work().gameInfo->stageInfo();
    stage.teamInfo = nullptr;
    // A person plays better than the computer in his place.
    stage.enemyTeamInfo->aiIDs.fill(Computers::CALM);
    // Nobody is there to read stories.
    stage.category = StageCategory::DayOfWeek;
  }

  /// Takes what a victory there gives, training plans shared by all. Whatever else there is to win or to draw is left aside.
  static void Grow(const StageInfo& stage) {
    ServerSaveData& player = *Work().serverSaveData;
    const int32_t power = TeamParam(TeamParam::Owner::Enemy, &stage).CalcTeamPower(TeamParam::MemberCategory::All, true);
    double plans = 0;
    const auto add = [&plans](const auto& item, double number) {
      const ItemInfo* info = Data::GetItemInfo(item.ID);
      if (info != nullptr && info->itemEffectType == Define::ItemEffectType::StrengtheningOfCharacterEXP)
        plans += number * info->itemEffectTypeParam[0];
    };
    for (const auto& item : stage.firstClearItems) add(item, item.num);
    for (const auto& item : stage.dropItems) add(item, item.num * item.probability / 100.0);
    const int32_t gain = std::max(stage.getCharacterExperiencePoint, 0) + stage.expRateForEnemyTeamPower * power / 100 +
                         static_cast<int32_t>(plans / Define::TEAM_MEMBER_NUM);
    for (const int32_t ID : player.teamDictionary[player.GetSelectedTeamNo()]->memberIDs)
      if (const auto member = player.GetCharacterEntity(ID)) member->SetExp(std::min(member->exp() + gain, member->maxExp()));
  }

  /// On the harder levels nobody gets far without training: there he comes with a team that is clearly stronger.
  static void TrainFor(const StageInfo& stage) {
    using enum TeamParam::Owner;
    const auto power = [&stage](TeamParam::Owner owner) {
      return TeamParam(owner, &stage).CalcTeamPower(TeamParam::MemberCategory::All, true);
    };
    ServerSaveData& player = *Work().serverSaveData;
    for (bool grows = true; grows && power(Myself) < power(Enemy) * 5 / 4;) {
      grows = false;
      for (const int32_t ID : player.teamDictionary[player.GetSelectedTeamNo()]->memberIDs) {
        const auto member = player.GetCharacterEntity(ID);
        if (member == nullptr || (member->exp() == member->maxExp() && member->rarity() == Define::Rarity::SSS)) continue;
        grows = true;
        if (const int32_t max = member->maxExp(); member->exp() < max)
          member->SetExp(std::min(CharacterEntity::ToExp(member->rarity(), member->level() + 1), max));
        else member->IncreaseRarity(Define::Rarity(+member->rarity() + 1), RewardRoute::Debug, false);
      }
    }
  }

  void DrawStage() {
    Luck luck(seed);
    const RecordList<StageInfo> stages = GetStages(*Data::GetAreaInfo(f_areaID), Define::DifficultyLevel::Lv1);
    Work().gameInfo = std::make_shared<GameInfo>(luck.Of(stages)->ID, Define::DifficultyLevel::Lv1);
    GameInfo& gameInfo = *Work().gameInfo;
    gameInfo.fieldID = luck.Of(Data::GetFieldInfoList())->ID;
    FormMatchInfo& form = gameInfo.formMatchInfo;
    form.firstHalfRealTime = form.secondHalfRealTime = options.fair ? 180 : 60 + luck.Below(121);
    form.gimmickListID = luck.Below(3);
    StageInfo& stage = *gameInfo.stageInfo();
    // In a ranking the opponent passes for a person, who sends stamps, and takes time for them while somebody looks.
    stage.category = seed % 3 == 0 && !options.unseen ? StageCategory::Ranking : StageCategory::DayOfWeek;
    for (TeamInfo& team : f_teams) DrawTeam(luck, team);
    stage.teamInfo = &f_teams[0];
    stage.enemyTeamInfo = &f_teams[1];
  }

  std::array<TeamInfo, 2> f_teams;
  TrialPlayer f_player;
  bool f_prepared = false;
};

/// What the parent learns of a match.
struct Report {
  bool ended = false, won = false;
  std::array<int32_t, 2> scores{}, plainGoals{}, specialShots{}, powers{};
  int32_t stageID = 0, ticks = 0, plays = 0, faults = 0;
  StoryTries::Match story;
  float seconds = 0;
  /// How much faster than played.
  double speed = 0;
  /// A sum over all stands.
  uint64_t checksum = 0;
};

uint64_t Checksum(const std::vector<Stand>& stands) {
  uint64_t sum = 14695981039346656037u;
  const auto add = [&sum](int64_t part) { sum = (sum ^ static_cast<uint64_t>(part)) * 1099511628211u; };
  for (const Stand& stand : stands) {
    for (const int32_t number : {+stand.playing, stand.half, stand.playCount, stand.turnChangeCount}) add(number);
    for (const int32_t number : stand.numbers) add(number);
    for (const engine::Vector3& place : stand.places) add(std::llround(place.x * 1000)), add(std::llround(place.z * 1000));
    for (const auto& [ID, cell] : stand.gimmicks) add(ID), add(cell);
    for (const auto seed : stand.seeds) add(seed);
  }
  return sum;
}

/// Each look costs time, as building does on a slow phone: what is left waits for a later frame.
class SlowClock final : public engine::VirtualClock {
 public:
  int64_t UptimeMicroseconds() override {
    Advance(700);
    return VirtualClock::UptimeMicroseconds();
  }
};

class WholeMatch {
 public:
  WholeMatch(int32_t seed, const Options& options, const GameSnapshot* cut, Report& report)
      : world(options.slow ? std::make_unique<SlowClock>() : nullptr), f_options(options), f_seed(seed), f_luck(seed * 31 + 7), f_report(report), f_byHand(!options.fair && seed % 4 == 0),
        f_cutPlay(options.fair || f_byHand || seed % 4 == 1 ? -1 : 1 + f_luck.Below(24)) {
    engine::LeavePicturesClear();
    world.reportError = [this](std::string_view error) { Blame(std::string(error)); };
    RandomMain::cut = cut;
    StartTrial(world.scene(), []() -> engine::Own<Task> { return MakeTask<RandomMain>(); });
    for (int32_t frame = 0; frame < 2000 && !Playing().game; ++frame) Step(frame);
    if (!Playing().game) Blame("the match does not begin");
    f_resumed = cut != nullptr;
  }

  void Play() {
    int32_t idle = 0;
    for (; Playing().game && !Playing().game->IsExited(); ++f_ticks) {
      if (f_ticks % 100 == 0) alarm(SECONDS_MAX);
      if (f_byHand) Touch(idle > 1000);
      if (hurried) SkipClip();
      const Before before = Look();
      // What no replay needs is drawn anew in a resumed match, and the computers' whims are of that kind.
      Random::SetSeed(f_seed + 1000 * before.phase + Playing().game->GetPhaseTime());
      Step(f_ticks);
      if (!Playing().game) break;
      const int32_t phase = Playing().game->GetPhase();
      CheckAlways();
      // Behind it the player would look at rewards.
      if ((f_options.story || f_options.stages || f_options.slow) && phase == Game::PHASE_RESULT) {
        f_report.won = Playing().game->IsGameCleared();
        break;
      }
      if (phase != before.phase) {
        idle = 0;
        if (phase == Game::PHASE_PLAY) BeginPlay();
        if (phase == Game::PHASE_BALL_MOVE && before.phase == Game::PHASE_PLAY) f_shotFrom = before.ball;
        if (phase == Game::PHASE_BALL_SHOOT) ++f_report.specialShots[Turns::PlayingTeam(Match().turn) == GameTeam::Left ? 0 : 1];
        if (phase == Game::PHASE_BALL_CATCH) f_contest = true;
        if (before.phase == Game::PHASE_SPECIAL_MOVE_PLAY && std::exchange(f_contest, false)) TellContest();
        if (phase == Game::PHASE_TELOP_BEFORE_PLAY && !f_resumed && cut == nullptr) KeepCut();
      }
      CountGoals(before);
      if (++idle == (f_byHand ? TICKS_WITHOUT_PROGRESS_BY_HAND : TICKS_WITHOUT_PROGRESS)) {
        return Blame("hangs in phase " + std::to_string(phase) + WhatMoves());
      }
      if (f_ticks == TICKS_MAX) return Blame("does not end");
      if (f_resumed && stands.size() > RESUMED_PLAYS) return;
    }
    f_report.ended = true;
  }

  engine::World world;
  /// One for each play; in a resumed match from the cut on.
  std::vector<Stand> stands;
  std::unique_ptr<GameSnapshot> cut;
  /// The first play after the cut.
  size_t firstStand = 0;
  std::map<std::string, int32_t> faults;
  bool hurried = false;

  int32_t ticks() const { return f_ticks; }
  void Blame(const std::string& fault) {
    if (faults[fault]++ == 0) std::fprintf(stderr, "  tick %d: %s\n", f_ticks, fault.c_str());
  }

 private:
  struct Before {
    int32_t phase = 0;
    std::array<int32_t, 2> scores{};
    /// A special shot flies, or the side may only flick.
    bool special = false, flick = false;
    engine::Vector3 ball;
    int32_t keeperGP = 0, keeperMaxGP = 0;
    float keeperDistance = 0, keeperReach = 0;
  };

  /// Never to draw would not do: blurred backgrounds and wipes wait for a picture.
  void Step(int32_t frame) {
    engine::SetSceneSeen(f_options.drawn || frame % 20 == 0);
    if (!f_options.slow) return world.Step(1, 1);
    // Some ticks a picture, and now and then a hitch.
    const float seconds = f_luck.OneIn(12) ? 0.25f : static_cast<float>(1 + f_seed % 5) / 30;
    if (Playing().game && f_luck.OneIn(200)) Playing().game->SetGameSpeed(f_luck.OneIn(2) ? GameSpeed::Normal : GameSpeed::Fastest);
    world.virtualClock()->Advance(static_cast<int64_t>(seconds * 1e6f));
    world.RunFrame(seconds);
  }

  static Before Look() {
    const MatchState& match = Match();
    Before before{.phase = Playing().game->GetPhase(),
                  .special = Playing().game->contests->GetSpecialMove(Define::SpecialMoveType::Shoot) != nullptr,
                  .flick = match.rules.ohajikiMode,
                  .ball = match.object(BALL_NO).position};
    for (size_t side = 0; side < 2; ++side) before.scores[side] = match.sides[side].points.score();
    const CharacterNo no = Rules::GetGoalKeeper(match, Turns::NotPlayingTeam(match.turn));
    if (no == NO_OBJECT) return before;
    const CharacterState& keeper = match.character(no);
    before.keeperGP = keeper.param.GP(), before.keeperMaxGP = keeper.maxGP;
    before.keeperDistance = Reaches::GetDistance(match, no, BALL_NO);
    before.keeperReach = Reaches::GetSpecialMoveRange(keeper, Define::SpecialMoveType::Keeper);
    return before;
  }

  void CountGoals(const Before& before) {
    for (size_t side = 0; side < 2; ++side) {
      const int32_t score = Match().sides[side].points.score();
      if (score == before.scores[side]) continue;
      if (score != before.scores[side] + 1) Blame("the score jumps");
      f_report.scores[side] = score;
      f_report.plainGoals[side] += before.special ? 0 : 1;
      if (!f_options.goals) continue;
      std::fprintf(stderr, "  goal %s by %d, %s, from %.0f, %.0f; keeper with %d of %d GP, %.0f away and reaching %.0f\n", side == 0 ? "left" : "right",
                   Match().turn.played, before.special ? "special" : before.flick ? "flicked" : "plain", f_shotFrom.x, f_shotFrom.z, before.keeperGP,
                   before.keeperMaxGP, before.keeperDistance, before.keeperReach);
    }
  }

  /// Between a special shot and the keeper.
  void TellContest() const {
    if (!f_options.goals) return;
    const auto power = [](Define::SpecialMoveType type) {
      return Playing().game->contests->GetSpecialMovePower(type).CalcTotalPower(true, true);
    };
    std::fprintf(stderr, "  shot %d against keeper %d\n", power(Define::SpecialMoveType::Shoot),
                 power(Define::SpecialMoveType::Keeper));
  }

  static std::string WhatMoves() {
    const MatchState& match = Match();
    std::string text = "; played " + std::to_string(match.turn.played);
    if (Playing().game->IsPausing()) text += ", paused";
    if (Playing().motionDirector && Playing().motionDirector->IsPlaying()) text += ", a motion";
    for (ObjectNo no = 0; no < OBJECT_NUM; ++no) {
      const RigidBody* body = match.BodyOf(no);
      if (body == nullptr || (body->velocity.Length() == 0 && (no >= BALL_NO || !match.character(no).dribbling))) continue;
      std::array<char, 120> line;
      std::snprintf(line.data(), line.size(), ", object %d at %.1f %.1f %.1f by %.3f %.3f %.3f type %d", no, body->position.x,
                    body->position.y, body->position.z, body->velocity.x, body->velocity.y, body->velocity.z, +body->type);
      text += line.data();
    }
    // Whoever waits for a touch is among these.
    text += "; open:";
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite != nullptr && sprite->sceneObject()->activeInHierarchy() && !sprite->sceneObject()->children().empty())
        text += " " + sprite->sceneObject()->children().front()->name();
    return text;
  }

  /// In every tick.
  void CheckAlways() {
    const MatchState& match = Match();
    for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
      const CharacterState& character = match.character(no);
      if (character.ID == -1) continue;
      if (character.param.GP() < 0 || character.param.GP() > character.maxGP) Blame("GP out of range");
      if (character.param.TP() < 0 || character.param.TP() > character.maxTP) Blame("TP out of range");
      if (character.restCount < 0) Blame("rest count below 0");
    }
    for (ObjectNo no = 0; no <= BALL_NO; ++no) {
      const RigidBody* body = match.BodyOf(no);
      if (body == nullptr) continue;
      for (const engine::Vector3& value : {body->position, body->velocity}) {
        if (!std::isfinite(value.x) || !std::isfinite(value.y) || !std::isfinite(value.z)) Blame("a body without a place");
      }
    }
  }

  /// Everybody stands still.
  void BeginPlay() {
    const MatchState& match = Match();
    ++f_report.plays;
    stands.push_back(Stand::Now());
    for (ObjectNo no = 0; no <= BALL_NO; ++no) {
      const RigidBody* body = match.BodyOf(no);
      if (body == nullptr || (no != BALL_NO && match.character(no).ID == -1)) continue;
      const PitchRect& pitch = match.pitch.rect;
      if (std::abs(body->position.x - pitch.x) > pitch.width / 2 || std::abs(body->position.z - pitch.z) > pitch.height / 2) {
        Blame((no == BALL_NO ? "the ball" : "character " + std::to_string(no)) +
              " has left the pitch: " + std::to_string(body->position.x) + ", " + std::to_string(body->position.z));
      }
    }
    for (const SideState& side : match.sides) {
      if (side.remainingPlayCount < 0) Blame("plays below 0");
    }
    if (f_resumed || f_options.fair) return;
    // Only a match that the server knows is saved.
    if (f_report.plays == f_cutPlay) Work().gameSaveData->gameInfo.gameID = SAVED_GAME_ID;
    if (f_cutPlay < 0) ChangeTeam();
  }

  /// As the player's screen does it: places, the one change of players, or the formation.
  void ChangeTeam() {
    if (!f_luck.OneIn(8) || Turns::PlayingTeam(Match().turn) != WorkArea::GetMyTeam()) return;
    const TeamEntity& team = *Playing().game->GetTeamParam(WorkArea::GetMyTeam())->teamEntity;
    if (f_luck.OneIn(2)) {
      const int32_t formationID = f_luck.Of(Data::GetFormationInfoList())->ID;
      Playing().changedFormationID = formationID == team.formationID ? -1 : formationID;
      return;
    }
    std::array<int32_t, Define::TEAM_MEMBER_NUM> before{};
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) before[static_cast<size_t>(i)] = team.memberIDs[i];
    auto after = before;
    const size_t bench = std::exchange(f_substituted, true) ? static_cast<size_t>(f_luck.Below(5)) : 5;
    std::swap(after[static_cast<size_t>(f_luck.Below(5))], after[bench]);
    if (after == before) return;
    Playing().oldMyCharacterIDs = before;
    Playing().changedMyCharacterIDs = after;
  }

  /// At the save point of the turn that begins.
  void KeepCut() {
    GameSaveData& save = *Work().gameSaveData;
    if (save.gameInfo.gameID != SAVED_GAME_ID || save.gameInfo.savePhase != Game::PHASE_TURN_CHANGE_CLOSE) return;
    cut = std::make_unique<GameSnapshot>(save);
    firstStand = stands.size();
    save.gameInfo.gameID = -1;
  }

  /// A touch ends it.
  void SkipClip() {
    // A finger lies there for a while.
    if (f_ticks % 4 != 0) return;
    const int32_t phase = Playing().game->GetPhase();
    const bool clip =
        phase == Game::PHASE_SPECIAL_MOVE_PLAY || phase == Game::PHASE_TACTICS_PLAY || phase == Game::PHASE_GOAL_PERFORMANCE_PLAY;
    if (!f_touching && !clip) return;
    f_touching = !f_touching;
    world.touches().Post({0, f_touching ? engine::TouchPhase::Began : engine::TouchPhase::Ended, {WIDTH / 2.0f, HEIGHT / 2.0f}});
  }

  /// Somebody at the screen who touches this and that, and pulls at figures. Who is lost in a dialog taps for the way out.
  void Touch(bool lost) {
    using enum engine::TouchPhase;
    const auto post = [&](engine::TouchPhase phase) { world.touches().Post({0, phase, f_finger}); };
    if (f_touchTicks == 0) {
      if (!lost && !f_luck.OneIn(30)) return;
      f_touchTicks = 2 + f_luck.Below(20);
      // Most buttons lie along the lower edge, and all that lead back in the lower third.
      const int32_t height = lost ? HEIGHT / 3 : f_luck.OneIn(3) ? HEIGHT / 10 : HEIGHT;
      f_finger = {static_cast<float>(f_luck.Below(WIDTH)), static_cast<float>(f_luck.Below(static_cast<size_t>(height)))};
      const Hand hand(f_luck.Below(1000));
      Hand::Press press = hand.PressAt(f_finger);
      const auto& side = f_luck.Of(Playing().characters);
      if (!lost && f_luck.OneIn(2) && !side.empty()) press = hand.PressOn(*f_luck.Of(side)).value_or(press);
      f_finger = press.down;
      const auto step = [this] { return static_cast<float>(f_luck.Below(41) - 20); };
      f_pull = {step(), step()};
      if (lost || f_luck.OneIn(3)) f_touchTicks = press.frames, f_pull = (press.up - press.down) / static_cast<float>(press.frames);
      return post(Began);
    }
    f_finger = {f_finger.x + f_pull.x, f_finger.y + f_pull.y};
    post(--f_touchTicks == 0 ? Ended : Moved);
  }

  const Options& f_options;
  const int32_t f_seed;
  Luck f_luck;
  Report& f_report;
  const bool f_byHand;
  const int32_t f_cutPlay;
  bool f_resumed = false, f_substituted = false, f_contest = false, f_touching = false;
  int32_t f_ticks = 0, f_touchTicks = 0;
  engine::Vector2 f_finger, f_pull;
  engine::Vector3 f_shotFrom;
};

std::string Compare(const Stand& a, const Stand& b) {
  std::string text = " (half " + std::to_string(a.half) + ", turn " + std::to_string(a.turnChangeCount) + ", play " +
                     std::to_string(a.playCount) + ")";
  const auto add = [&](const std::string& name, auto before, auto after) {
    if (before != after) text += " " + name + " " + std::to_string(before) + "/" + std::to_string(after);
  };
  add("side", +a.playing, +b.playing);
  add("half", a.half, b.half);
  add("play", a.playCount, b.playCount);
  add("turn", a.turnChangeCount, b.turnChangeCount);
  for (size_t i = 0; i < std::min(a.numbers.size(), b.numbers.size()); ++i)
    add("number" + std::to_string(i), a.numbers[i], b.numbers[i]);
  for (size_t i = 0; i < std::min(a.places.size(), b.places.size()); ++i) {
    add("x" + std::to_string(i), a.places[i].x, b.places[i].x);
    add("z" + std::to_string(i), a.places[i].z, b.places[i].z);
  }
  if (a.gimmicks != b.gimmicks) text += " gimmicks";
  return a.seeds == b.seeds ? text : text + " luck";
}

/// In a process of its own.
void PlayMatch(int32_t seed, const Options& options, Report& report) {
  const auto start = std::chrono::steady_clock::now();
  const auto root = std::filesystem::temp_directory_path() / ("soccer-endless-" + std::to_string(getpid()));
  engine::Files::SetRootFolder(root);
  engine::NullDrawing drawing(WIDTH, HEIGHT);
  RandomMain::seed = seed;
  RandomMain::options = options;
  std::unique_ptr<GameSnapshot> cut;
  std::optional<Stand> first;
  std::vector<Stand> stands;
  int32_t faults = 0;
  {
    WholeMatch match(seed, options, nullptr, report);
    report.stageID = Work().gameInfo ? Work().gameInfo->stageInfo()->ID : 0;
    report.story = RandomMain::storyMatch;
    const double before = engine::ThreadSeconds();
    match.Play();
    report.speed = match.ticks() / 30.0 / (engine::ThreadSeconds() - before);
    for (size_t side = 0; side < 2; ++side) report.powers[side] = Match().sides[side].teamPower;
    report.ticks = match.ticks();
    faults += static_cast<int32_t>(match.faults.size());
    cut = std::move(match.cut);
    if (cut != nullptr && match.firstStand < match.stands.size()) first = match.stands[match.firstStand];
    stands = std::move(match.stands);
    report.checksum = Checksum(stands);
  }
  const auto playWithout = [&](const std::string& what) {
    Report again;
    WholeMatch match(seed, options, nullptr, again);
    match.hurried = !RandomMain::unseen;
    match.Play();
    const auto [a, b] = std::ranges::mismatch(stands, match.stands);
    if (a != stands.end() && b != match.stands.end()) match.Blame("without " + what + " it differs:" + Compare(*a, *b));
    else if (a != stands.end() || b != match.stands.end()) match.Blame("without " + what + " it has another length");
    std::fprintf(stderr, "  %zu plays, %d ticks; without %s %zu plays, %d ticks\n", stands.size(), report.ticks, what.c_str(),
                 match.stands.size(), match.ticks());
    faults += static_cast<int32_t>(match.faults.size());
  };
  if (options.skipped) playWithout("its clips");
  if (options.unseen) {
    RandomMain::unseen = true;
    playWithout("displays");
    RandomMain::unseen = false;
  }
  if (cut != nullptr) {
    Report again;
    WholeMatch match(seed, options, cut.get(), again);
    match.Play();
    if (first && !match.stands.empty() && *first != match.stands.front()) {
      match.Blame("the resumed match differs:" + Compare(*first, match.stands.front()));
    }
    faults += static_cast<int32_t>(match.faults.size());
  }
  report.faults = faults;
  report.seconds = std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count();
  std::filesystem::remove_all(root);
}

/// Both games have to see the same.
void PlayPair(int32_t seed, bool whole, const std::string& server, Report& report) {
  const auto start = std::chrono::steady_clock::now();
  const Trouble trouble = Duel::DrawTrouble(seed);
  const Pair duel = whole ? Pair(Meeting(seed, trouble, server)) : Pair(Duel(seed, trouble));
  for (const auto& seen : duel.seen) std::fprintf(stderr, "  %zu lines, the last one: %s\n", seen.size(), seen.back().c_str());
  for (const auto& owned : duel.owned)
    for (const std::string& line : owned) std::fprintf(stderr, "  %s\n", line.c_str());
  for (const std::string& fault : duel.faults) std::fprintf(stderr, "  %s\n", fault.c_str());
  report.plays = static_cast<int32_t>(duel.seen[0].size());
  report.faults = static_cast<int32_t>(duel.faults.size());
  report.ended = true;
  report.seconds = std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count();
}

/// Plays the same match twice, and once it is killed on the way. Either way he has the same afterwards.
class InterruptedPlayer final : public Traveller {
 public:
  InterruptedPlayer(int32_t seed, Report& report) : f_seed(seed), f_luck(seed), f_report(report) {
    constexpr std::array SCENES{Home::Scene::Story, Home::Scene::Multi, Home::Scene::League, Home::Scene::DailyStage, Home::Scene::TrainingGround,
                                Home::Scene::Rivalcrest, Home::Scene::ScoreAttack, Home::Scene::MiniConvention};
    f_scene = SCENES[static_cast<size_t>(seed) % SCENES.size()];
    f_ticks = f_luck.Below(3'000), f_ticksOfResult = f_luck.OneIn(3) ? 1 + f_luck.Below(600) : 0;
    patience = 20'000;
  }

  void Play() {
    Start();
    Grow();
    // Nobody else is looked for.
    Work().localSaveData->config.playAgainstPlayer = false;
    Work().localSaveData->Save(true);
    Save();
    // While he grew he won what can be won once a day. What is played, and against whom, depends on the day as well.
    constexpr int64_t DAY = 86'400'000'000;
    engine::VirtualClock nextDay = *world->virtualClock();
    nextDay.Advance(DAY);
    End();
    const TemporaryFolder saves;
    StoreSaves(saves.path);
    // Only a result counts after a kill where somebody might have been the opponent.
    const bool alone = f_scene == Home::Scene::Story || f_scene == Home::Scene::DailyStage || f_scene == Home::Scene::TrainingGround;
    if (!alone && f_ticksOfResult == 0) f_ticksOfResult = 1 + f_luck.Below(600);
    std::vector<std::string> owned;
    for (const bool killed : {false, false, true}) {
      TakeSaves(saves.path);
      f_begin = nextDay;
      Return();
      GoToMatch(f_scene);
      Await("the match", IsPlaying);
      for (int32_t tick = 0; tick < f_ticks && !Playing().result; ++tick) Playing().autoModeEnabled = true, Step();
      if (killed && f_ticksOfResult == 0) Return();
      Win();
      Wait(f_ticksOfResult);
      if (killed && f_ticksOfResult != 0) Return(), Win();
      ComeHome();
      // Some prizes are given where the match was chosen.
      Screens().home->OpenScene(f_scene);
      Settle();
      ComeHome();
      Save();
      owned.push_back(DescribePossessions() + ", " + DescribeFinds());
      std::fprintf(stderr, "  %s after %d ticks, %d of the result: %s\n", killed ? "killed" : "whole", f_ticks, f_ticksOfResult, owned.back().c_str());
    }
    f_report.faults += owned[1] != owned[2];
    f_report.ended = true;
  }

 private:
  static bool IsPlaying() { return Playing().game && (Playing().result || Playing().game->GetPhase() == Game::PHASE_PLAY); }
  void Step() override {
    engine::SetSceneSeen(f_frames++ % 20 == 0);
    // Prizes that are drawn after a match have to be the same each time, however long an answer takes.
    if (Phase() == Main::PHASE_GAME) Random::SetSeed(f_seed);
    world->Step(1, 1);
  }
  std::unique_ptr<engine::ClockSource> MakeClock() override {
    const auto begin = std::exchange(f_begin, std::nullopt);
    return begin ? std::make_unique<engine::VirtualClock>(*begin) : Traveller::MakeClock();
  }
  void OnLaunched() override {
    world->reportError = [this](std::string_view error) {
      ++f_report.faults;
      std::fprintf(stderr, "  %s\n", std::string(error).c_str());
    };
  }
  void Return() {
    Launch();
    ReachTitle();
    TouchAnywhere();
    Await("the game", [this, tick = 0]() mutable {
      if (Phase() == Main::PHASE_GAME_RESTART_CONFIRM && ++tick % 40 == 0) Do("press button_yes") || Do("press button_ok");
      return Phase() == Main::PHASE_GAME || IsInMenus();
    });
    if (IsInMenus()) ComeHome();
  }
  void Win() {
    if (Phase() != Main::PHASE_GAME) return;
    Await("a play", IsPlaying);
    if (!Playing().result) {
      // A match that goes on counts its goals.
      ScoreBoard& board = *Playing().scoreBoard;
      board.SetScore(WorkArea::GetMyTeam(), board.GetScore(WorkArea::GetEnemyTeam()) + 1);
      Playing().game->TransitionToGameClear();
    }
    // The banner that tells it comes first. From here on the match counts, whenever the game ends.
    Await("the end", [] { return Playing().result != nullptr || Playing().game->GetPhase() == Game::PHASE_RESULT; });
  }
  void Save() {
    const auto request = Work().network->RequestToServer(Network::MakeRequest<Network::Connector::PlayerDataUpdate>(), Network::IconType::None, false);
    Await("an answer", [&] { return !request->IsConnecting(); });
  }

  const int32_t f_seed;
  Luck f_luck;
  Report& f_report;
  Home::Scene f_scene{};
  int32_t f_ticks, f_ticksOfResult, f_frames = 0;
  /// The moment at which he starts the game next; without one the phone's clock goes on.
  std::optional<engine::VirtualClock> f_begin;
};

void PlayInterrupted(int32_t seed, Report& report) {
  engine::NullDrawing drawing(WIDTH, HEIGHT);
  InterruptedPlayer player(seed, report);
  try {
    player.Play();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "  %s, phase %d\n%s", error.what(), Newcomer::Phase(), player.Look().ListButtons().c_str());
  }
}

struct Sums {
  int32_t matches = 0, goals = 0, plainGoals = 0, left = 0, right = 0, strongerWins = 0, decided = 0, faulty = 0;

  void Add(const Report& report) {
    ++matches;
    const auto& [l, r] = report.scores;
    goals += l + r;
    plainGoals += report.plainGoals[0] + report.plainGoals[1];
    left += l > r, right += r > l;
    if (l == r || report.powers[0] == report.powers[1]) return;
    ++decided;
    strongerWins += (l > r) == (report.powers[0] > report.powers[1]);
  }
  void Print() const {
    const double n = std::max(matches, 1);
    std::printf(
        "%d matches: %.1f goals each, %.1f of them plain; left won %d, right %d, the stronger side %d of %d; %d with faults\n",
        matches, goals / n, plainGoals / n, left, right, strongerWins, decided, faulty);
  }
};

void Print(int32_t seed, const Report& report, int status, std::FILE* log) {
  const auto& [scores, plain, special, powers] = std::tie(report.scores, report.plainGoals, report.specialShots, report.powers);
  std::printf("match %d: %d:%d, plain %d:%d, special shots %d:%d, power %d:%d, stage %d, %d plays, %d ticks, %.0f s, "
              "%.0f times as fast as played, checksum %016" PRIx64 "%s\n",
              seed, scores[0], scores[1], plain[0], plain[1], special[0], special[1], powers[0], powers[1], report.stageID, report.plays,
              report.ticks, report.seconds, report.speed, report.checksum,
              WIFSIGNALED(status)        ? (std::string(", KILLED by signal ") + std::to_string(WTERMSIG(status))).c_str()
              : WEXITSTATUS(status) != 0 ? ", DIED"
              : report.faults > 0        ? ", FAULTS"
                                         : "");
  std::rewind(log);
  std::array<char, 4096> line;
  for (int32_t lines = 0; lines < 120 && std::fgets(line.data(), line.size(), log) != nullptr; ++lines)
    std::fputs(line.data(), stdout);
  std::fflush(stdout);
}

int PlayAll(const Options& options) {
  struct Run {
    int32_t seed = 0;
    std::FILE* log = nullptr;
    Report* report = nullptr;
  };
  std::map<pid_t, Run> runs;
  Sums sums;
  StoryTries story;
  const auto end = options.matches > 0 ? int64_t{options.from} + options.matches : INT32_MAX;
  for (int64_t next = options.from; next < end || !runs.empty();) {
    // What is clear is not tried again.
    if (next < end && story.IsClear(static_cast<int32_t>(next))) {
      next = story.AreAllClear() ? end : next + 1;
      continue;
    }
    if (next < end && std::ssize(runs) < options.processes) {
      Run run{static_cast<int32_t>(next++), std::tmpfile()};
      // Shared with the child.
      run.report = new (mmap(nullptr, sizeof(Report), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Report;
      const pid_t child = fork();
      if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        dup2(fileno(run.log), STDERR_FILENO);
        if (std::freopen("/dev/null", "w", stdout) == nullptr) return 1;
        if (options.interrupted) return PlayInterrupted(run.seed, *run.report), 0;
        options.duels || options.meetings ? PlayPair(run.seed, options.meetings, options.server, *run.report) : PlayMatch(run.seed, options, *run.report);
        return 0;
      }
      runs.emplace(child, run);
      continue;
    }
    int status = 0;
    const auto ended = runs.find(wait(&status));
    if (ended == runs.end()) continue;
    const Run run = ended->second;
    runs.erase(ended);
    if (status != 0 || run.report->faults > 0 || !run.report->ended) ++sums.faulty;
    if (status == 0 && run.report->ended) sums.Add(*run.report);
    if (options.story) story.Add(run.seed, run.report->story, run.report->powers, run.report->won);
    Print(run.seed, *run.report, status, run.log);
    std::fclose(run.log);
    munmap(run.report, sizeof(Report));
    if (sums.matches % 10 == 0) sums.Print();
  }
  sums.Print();
  const int32_t walls = options.story ? story.Print() : 0;
  return sums.faulty > 0 || walls > 0 ? 1 : 0;
}

}  // namespace

int main(int argc, char** argv) {
  Options options;
  const std::map<std::string_view, int32_t*> numbers{
      {"--from", &options.from}, {"--matches", &options.matches}, {"--processes", &options.processes},
      {"--level", &options.level}};
  const std::map<std::string_view, bool*> switches{{"--fair", &options.fair},       {"--first-stage", &options.firstStage}, {"--equal", &options.equal},
                                                   {"--swapped", &options.swapped}, {"--calm", &options.calm},              {"--goals", &options.goals},
                                                   {"--skipped", &options.skipped}, {"--unseen", &options.unseen},   {"--drawn", &options.drawn},     {"--story", &options.story},
                                                   {"--duels", &options.duels},     {"--meetings", &options.meetings}, {"--stages", &options.stages},
                                                   {"--interrupted", &options.interrupted}, {"--slow", &options.slow}};
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    if (const auto found = switches.find(name); found != switches.end()) {
      *found->second = true;
      continue;
    }
    if (name == "--server" && i + 1 < argc) {
      options.server = argv[++i];
      options.meetings = true;
      continue;
    }
    const auto found = numbers.find(name);
    const std::string_view value = ++i < argc ? argv[i] : "";
    if (found == numbers.end() || std::from_chars(value.begin(), value.end(), *found->second).ptr != value.end() ||
        value.empty() || options.level < 0 || options.level > +Define::DifficultyLevel::Num) {
      std::fprintf(stderr,
                   "Endless [--from NUMBER] [--matches NUMBER] [--processes NUMBER] [--fair] [--first-stage] [--equal] [--swapped] [--calm] [--goals] [--skipped] [--unseen] [--drawn] [--story] [--level NUMBER] [--stages] [--duels] [--meetings] [--server ADDRESS] [--interrupted] [--slow]\n"
                   "Plays on until it is stopped, unless --matches limits it. \"--from N --matches 1\" plays match N again.\n"
                   "--fair keeps to whole matches that nobody disturbs, and so do --first-stage with its two teams, --equal with the same team on both sides and\n"
                   "--calm with the beginners' opponent on the right. --swapped changes the sides of the teams, --goals tells how each goal fell.\n"
                   "--skipped plays each of them again without its clips, --unseen without anything around the pitch, and both compare. --drawn draws every frame instead of one in twenty.\n"
                   "--story looks for walls: it tries each match of the story until it is clear whether at least half of all win it, or only one in five.\n"
                   "A computer leads the team of a player who has won all before it once, and has trained for the harder levels. --level keeps to one of the three.\n"
                   "--stages plays every stage of the content, on all its levels.\n"
                   "--duels lets two games meet over the relay: both have to see the same, though sometimes a line breaks or a player goes.\n"
                   "--meetings does the same from home to home, with grown teams, where people meet: friends, the stadium, a league, the crest.\n"
                   "--server plays these at a server for many, such as 192.168.1.20/WORD, where nobody troubles them.\n"
                   "--interrupted plays a match of the story or of an event, then again, killed at some moment: both have to give the same.\n"
                   "--slow plays on a phone whose pictures come late and unevenly.\n"
                   "The checksum of a match depends on nothing but its number: neither on the cores, nor on what is drawn.\n");
      return 2;
    }
  }
  options.fair |= options.firstStage || options.equal || options.calm || options.skipped || options.unseen || options.story || options.stages || options.slow;
  setenv("ALSOFT_DRIVERS", "null", 0);
  if (!engine::IsContentThere()) return 1;
  engine::classes::Add(Orvane::GameClasses());
  engine::ClipKind::Add(Orvane::GameClipKinds());
  return PlayAll(options);
}
