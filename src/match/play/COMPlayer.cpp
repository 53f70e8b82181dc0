/*
 * Plays a side for the computer. Each phase of control starts a thought on the executor at its
 * tick 0; after a fixed number of ticks the answer moves into f_action for shots or f_specialMove
 * for the rest, and later ticks act on it through the arrows or the choice of special moves. While
 * f_thinking is set no answer is used, and the main thread takes the result only once the done
 * flag is up. Where the player may interfere, touches start a waiting time that is counted down
 * here.
 */
#include "match/play/COMPlayer.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/RsKinds.h"
#include "engine/Executor.h"
#include "engine/World.h"
#include "framework/Device.h"
#include "framework/Mathf.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/play/Arrow.h"
#include "match/play/BattleRecords.h"
#include "match/play/COMPlayerArrowAction.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GameControl.h"
#include "match/play/GamePools.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"

#include <algorithm>

namespace Orvane {

using Define::ParamType;
using Define::SpecialMoveType;

namespace {

const LocalSaveData::Config& Config() { return Work().localSaveData->config; }
constexpr float TICKS_PER_SECOND = 30;

}  // namespace

// The record is shared with the base class, which also takes side and turn from it. The full path
// is built once, since loading, fetching and unloading must all use the same name.
COMPlayer::COMPlayer(std::shared_ptr<Param> param, std::string_view fileName, RouteSearchMode routeSearchMode)
    : Player(param->team, param->playTurn, param), f_fileName(std::string(DIRECTORY_COM_DATA).append(fileName)),
      f_routeSearchMode(routeSearchMode) {}

// Asks a running thought to stop but does not wait for it; the job on the executor holds what it
// needs.
COMPlayer::~COMPlayer() { StopThinkingRoutines(); }

void COMPlayer::OnAwake() {
  Player::OnAwake();
  SetName("ComPlayer");
  f_COMPlayerArrowAction = AddTask(MakeTask<COMPlayerArrowAction>(this));
  ResourceLoader::GetInstance()->LoadRsBinary(f_fileName, this);
}

void COMPlayer::OnUpdate() {
  UpdateLoadBinary();
  UpdateThinking();
  Player::OnUpdate();
}

void COMPlayer::UpdateLoadBinary() {
  // Runs each tick until a list exists. If the file cannot be had, an empty list is stored, so it
  // is not tried again.
  if (f_nodeList != nullptr || ResourceLoader::GetInstance()->IsLoading(this)) return;
  auto nodeList = std::make_shared<NodeList>();
  if (const auto file = Resource::GetInstance()->GetRsBinary(f_fileName)) {
    nodeList->Load(file->CopyBuffer());
    ResourceLoader::GetInstance()->UnloadRsBinary(f_fileName, this);
  }
  // Published when it is complete, and const from then on, so a thought on another thread can
  // share it without a lock.
  f_nodeList = std::move(nodeList);
}

void COMPlayer::Init() {
  Player::Init();
  f_semiAutoWaitTime = 0;
  // Remembers a finger already on the screen, so that it does not count as a wish to take over.
  f_earlierTouch = GetTouchStatus(0) != TouchPanel::TouchStatus::None;
}

void COMPlayer::ChangeScene(Scene scene, bool forced) {
  Player::ChangeScene(scene, forced);
  // Other scenes leave the thought and the arrow running; going to Wait drops both.
  if (scene != Scene::Wait) return;
  StopThinkingRoutines();
  if (f_COMPlayerArrowAction) f_COMPlayerArrowAction->CancelMoveArrow();
}

void COMPlayer::EndTurn() {
  Player::EndTurn();
  f_COMPlayerArrowAction->CancelMoveArrow();
}

void COMPlayer::OnTimeOver() { f_COMPlayerArrowAction->CancelMoveArrow(); }

// Thinking

void COMPlayer::RunThinkingRoutines(ThinkingMode mode) {
  // At most one thought may answer. The older job is let go here, so its result can no longer
  // reach f_action or f_specialMove.
  StopThinkingRoutines();
  (mode == ThinkingMode::Shot ? f_action : f_specialMove) = nullptr;
  // What it draws by itself leaves the match's luck alone.
  f_thinking = std::make_unique<Job>();
  // One number drawn here seeds the thought's own generator. However many numbers it then uses,
  // Random has moved on by that single draw.
  f_thinking->thought = std::make_shared<Thought>(Match(), GetTeam(), mode, f_nodeList, f_routeSearchMode,
                                                  XorShift(Random::NextInt(2147483647, 0)));
  Thought& thought = *f_thinking->thought;
  // From here to Run everything the walk needs is filled in on the main thread. Once the job is
  // handed over, another thread reads these fields and they must not be written any more.
  thought.walk.onlyPlayCharacter = ToNo(f_param->onlyPlayCharacter.get());
  thought.walk.tacticsUsable = f_param->tacticsButtonEnabled && !Playing().game->pools->IsOhajikiPointUsed(GetTeam());
  thought.walk.comFixEnabled = Playing().comFixEnabled;
  const auto& drops = Playing().game->GetFixedItemGimmick()->items();
  // Stops at the shorter of the two lists; further drops are not told to the walk.
  for (size_t i = 0; i < std::min(drops.size(), thought.walk.fixedItemIDs.size()); ++i)
    thought.walk.fixedItemIDs[i] = drops[i].itemID;
  if (mode != ThinkingMode::Shot) EnterContest(thought);
  // The job captures shared pointers and a stop token but not this object, so it can go on after
  // the player is gone.
  engine::World::Current().executor().Run([thought = f_thinking->thought, stopped = f_thinking->stop.get_token(), done = f_thinking->done] {
    // Whoever waits must not wait for a thought that has failed.
    struct End {
      std::atomic<bool>& done;
      // Runs on every way out of the job, an exception included. Setting the atomic also publishes
      // the result: who reads true sees what Run has written.
      ~End() { done = true; }
    } end{*done};
    thought->Run(stopped);
  });
}

void COMPlayer::StopThinkingRoutines() {
  // Only a request. The thought ends when it next looks at its token, and nobody waits for it
  // here.
  if (f_thinking != nullptr) f_thinking->stop.request_stop();
  f_thinking = nullptr;
}

void COMPlayer::UpdateThinking() {
  if (f_thinking == nullptr) return;
  const bool shot = f_thinking->thought->mode() == ThinkingMode::Shot;
  // Counts its own updates: for a shot the first seven return here and the eighth may take the
  // answer, even if that was ready after one.
  if (++f_thinking->ticks < (shot ? ANSWER_TIME_SHOT : ANSWER_TIME_SPECIAL_MOVE)) return;
  // A slow device delays the answer, not the picture. Where time follows the frames it is always ready by now.
  if (!*f_thinking->done) return;
  (shot ? f_action : f_specialMove) = std::move(f_thinking->thought);
  // Ends IsProcessing, so the control methods may use the answer from now on.
  f_thinking = nullptr;
}

// The offence

void COMPlayer::OnOffenceControl(int32_t updateTime) {
  // A new turn of control: both steps, speaking and aiming, are open again before the thought
  // starts.
  if (updateTime == 0) {
    f_arrowMoved = f_shotTold = false;
    return RunThinkingRoutines(ThinkingMode::Shot);
  }
  // An answer may come without a chosen node; then nothing is aimed or played.
  if (!IsProcessing() && f_action != nullptr && f_action->selectedActionNode() != nullptr) {
    if (f_action->IsSelected(ActionNode::NodeType::Tactics)) {
      f_param->tacticsUsed = true;
      return;
    }
    // Two steps over many ticks: MoveArrow starts the plan and sets the flag, and PlaySelected
    // follows when the plan has run out.
    if (f_arrowMoved) {
      if (!f_COMPlayerArrowAction->IsArrowMoving()) PlaySelected();
    } else if (!IsSpeaking(updateTime)) {
      MoveArrow();
    }
  }
  // For the player's own side, and just until something has moved.
  if (!f_param->moved && GetTeam() == Playing().myTeam && Config().gameSemiAutoEnabled) {
    // To give up a pull in its extra time would end the turn on the opponent's device, before it hears of the tactics.
    if (UseTactics())
      return CancelControl({.effectShowed = true, .eventSent = true, .passModeReturned = false, .pullExtraTimeCanceled = false});
    UpdateAutoWaitTime();
  }
  const Character* selected = GetSelectedCharacter();
  // Repeated each tick while the arrow is seen. Tell drops it unless the side is played at this
  // device.
  if (selected != nullptr && Playing().arrowShot->IsShown()) {
    BattleRecords::Tell(GetTeam(), BattleRecords::KeloManager::DATA_TYPE_ARROW_SHOT_STAY, selected->GetID());
  }
}

/// One who passes for a person may have something to say before a special shot, and aims once that is seen.
bool COMPlayer::IsSpeaking(int32_t updateTime) {
  // Speaking belongs to the opponent's side; the player's own side aims at once.
  if (GetTeam() != WorkArea::GetEnemyTeam()) return false;
  const ActionResult& action = *f_action->selected().actionResult;
  // The exchange sets the flag even if there is nothing to tell, so the shot is looked at once a
  // turn. Needs a selected action, which the caller has checked.
  if (!std::exchange(f_shotTold, true) && action.IsMove() && action.contests[SpecialMoveType::Shoot].used)
    Hud().TellShot(updateTime);
  return Hud().IsSpeaking(GetTeam());
}

void COMPlayer::MoveArrow() {
  const GraphWalk::ResultInfo& chosen = f_action->selected();
  using Mode = COMPlayerArrowAction::ArrowMoveMode;
  Mode mode = Mode::Pass;
  if (chosen.actionResult->IsMove()) {
    const bool surely = chosen.actionResult->contests[SpecialMoveType::Shoot].used;
    // A shot that uses a special move is aimed straight. Otherwise a draw decides between straight
    // and wavering; the draw is skipped in the first case.
    mode = surely || Random::NextInt(1, 0) == 0 ? Mode::Simple : Mode::Worry;
  }
  Character* character = ToCharacter(chosen.characterInfo->character);
  Character* before = GetSelectedCharacter();
  // Someone else is still under control: he is remembered as the last one selected for a pass, and
  // his control is given up before the new character is prepared.
  if (before != nullptr && before != character && !f_param->onlyPassControlled) {
    f_param->lastPassSelectedCharacter = before;
    CancelControl({.effectShowed = true, .eventSent = true, .passModeReturned = false, .pullExtraTimeCanceled = false});
  }
  PrepareCharacterControl(character, true, true);
  f_COMPlayerArrowAction->MoveArrow(mode, f_action);
  // Set last, so the next tick waits for the arrow instead of starting a second plan.
  f_arrowMoved = true;
}

void COMPlayer::PlaySelected() {
  const GraphWalk::ResultInfo& chosen = f_action->selected();
  // The selection may have been lost while the arrow moved, so the planned character is chosen
  // again. If that fails too, nothing is played this tick.
  if (GetSelectedCharacter() == nullptr) SelectCharacter(ToCharacter(chosen.characterInfo->character));
  Character* character = GetSelectedCharacter();
  if (character == nullptr) return;
  // The receiver is whoever the arrow points out now, not the one in the plan. A shot waits until
  // the arrow's head has come to rest, and is tried again next tick.
  if (!chosen.actionResult->IsMove()) Pass(character, Playing().arrowPass->GetPassReceivedCharacter());
  else if (!Playing().arrowShot->IsHeadAngleOffsetMoving()) Shot(character, true);
}

void COMPlayer::OnOffenceAction(int32_t updateTime) {
  if (updateTime == 0) PlayAction();
}

// Special moves

void COMPlayer::OnSpecialMoveSelect(int32_t updateTime, ThinkingMode mode) {
  // Tick 0 opens the menu and starts the thought; later ticks wait, choose once, and carry out
  // what was chosen.
  if (updateTime == 0) {
    f_param->specialMoveSelected = false;
    f_param->useSpecialMove = nullptr;
    const bool semiAuto = IsSemiAuto(),
               skip = !semiAuto && Playing().game->control->IsSpecialMoveMenuSkip(GetSelectedCharacter());
    if (semiAuto) {
      // Seconds to ticks: a setting of 2 at time scale 1 gives 60 ticks.
      f_thinkingTime = Mathf::RoundToInt(Match().defines->ToHundredth(ParamType::SemiAutoSpecialMoveSelectTime) *
                                         Device::GetTimeScale() * TICKS_PER_SECOND);
    } else {
      // At least 15 ticks, half a second, so the answer does not come at once. A skipped menu
      // needs no such pause.
      f_thinkingTime = skip ? 0 : 15 + Random::NextInt(15, 0);
    }
    OpenSpecialMoveMenu(semiAuto, true, skip);
    return RunThinkingRoutines(mode);
  }
  if (!f_playing) return;
  NetworkBattle::GetInstance().TellSpecialMove(GetTeam());
  // The answer has to be there and the waiting time over. SelectSpecialMove sets the time to -1,
  // which keeps this from happening twice.
  if (!IsProcessing() && f_thinkingTime >= 0 && IsSpecialMoveSelectThinkingCompleted(updateTime)) SelectSpecialMove();
  // Called whether or not the computer has just chosen, as the player may have decided instead.
  TakeSpecialMove();
}

void COMPlayer::EnterContest(Thought& thought) const {
  const MoveChoice& choice = Playing().game->contests->choice;
  Thought::Contest& contest = thought.contest;
  if (f_action != nullptr && f_action->selected().actionResult != nullptr)
    contest.lastAction = *f_action->selected().actionResult;
  const Character* user = GetSelectedCharacter();
  for (const Character::UsableSpecialMove& usable : choice.moves) {
    // Without a selected character no moves are offered, and those not active are left out.
    if (user != nullptr && usable.IsActive())
      contest.moves.push_back(ToUsableMove(*usable.specialMove, *user->GetCharacterEntity()));
  }
  // The move this choice replies to. Without one, or for a type not listed below, the contest
  // keeps no opponent.
  const MoveChoice::MovePtr& enemyMove = choice.question().answered;
  if (enemyMove == nullptr || enemyMove->info == nullptr) return;
  const TurnState& turn = Match().turn;
  switch (enemyMove->info->type) {
    case SpecialMoveType::Shoot: contest.enemy = turn.shooted; break;
    case SpecialMoveType::Dribble: contest.enemy = turn.dribbled; break;
    case SpecialMoveType::Block: contest.enemy = turn.blocked; break;
    default: return;
  }
  const Character* enemy = ToCharacter(contest.enemy);
  if (enemy == nullptr) return;
  contest.enemyMove = ToUsableMove(*enemyMove, *enemy->GetCharacterEntity());
  // The thought gets a copy of its own and the pointer is bent to it, so it does not hang on data
  // that the match may drop while the thought still runs.
  contest.enemyMoveInfo = std::make_shared<SpecialMoveInfo>(*enemyMove->info);
  contest.enemyMove->info = contest.enemyMoveInfo.get();
  contest.enemyPower = Playing().game->contests->GetSpecialMovePower(enemyMove->info->type);
}

void COMPlayer::SelectSpecialMove() {
  f_thinkingTime = -1;
  // A missing answer, or one that is no special move, is passed on as -1, so the choice is decided
  // in any case.
  const GraphWalk::SpecialMoveResult* result =
      f_specialMove != nullptr && f_specialMove->IsSelected(ActionNode::NodeType::SpecialMove)
          ? f_specialMove->selected().specialMoveResult
          : nullptr;
  // Unless the player has been quicker
  Playing().game->contests->choice.DecideByID(result == nullptr ? -1 : result->specialMoveInfo->ID);
}

bool COMPlayer::IsSpecialMoveSelectThinkingCompleted(int32_t phaseTime) const {
  // The phase must have lasted long enough before any clock is asked.
  if (phaseTime < f_thinkingTime) return false;
  const MoveChoice& choice = Playing().game->contests->choice;
  // A lesson may have stopped the clocks.
  if (Playing().playTimerStopped || (choice.IsOpen() && !choice.started)) return true;
  // Half a second before the end it answers in any case.
  constexpr int64_t LEAST_TIME = 499'999;
  // Ticks to microseconds: 15 ticks become 500,000. The product is formed in float, as an int32_t
  // would overflow from 2,148 ticks on.
  const auto time = static_cast<int64_t>(static_cast<float>(f_thinkingTime) * 1'000'000 / TICKS_PER_SECOND);
  return choice.timeMicroseconds >= time || choice.GetRemainingTime() <= LEAST_TIME;
}

// The player interferes

bool COMPlayer::IsSemiAuto() const {
  // Not while time runs faster than normal, nor while a screen from the footer is open.
  return Device::GetTimeScale() <= 1 && Config().gameSemiAutoEnabled && GetTeam() == Playing().myTeam &&
         !Playing().game->control->IsFooterScreenOpened();
}
bool COMPlayer::IsStartedSemiAutoControl() const { return Config().gameSemiAutoEnabled && f_semiAutoWaitTime > 0; }

void COMPlayer::UpdateAutoWaitTime() {
  // Only a fresh touch counts: not one that has rested since before, not one on a menu, and none
  // after the Offense scene.
  if (!IsSemiAuto() || f_earlierTouch ||
      GetTouchStatus(0) == TouchPanel::TouchStatus::None || GetScene() > Scene::Offense ||
      IsTouchingMenu(GetTouchPosition(0, TouchPanel::PositionType::Screen))) {
    return;
  }
  // Each such touch starts the full time again; a setting of 3 gives 90 ticks.
  f_semiAutoWaitTime = (*Match().defines)[ParamType::SemiAutoManualControlTime] * static_cast<int32_t>(TICKS_PER_SECOND);
}

void COMPlayer::UpdateAlways() {
  const TouchPanel::TouchStatus touch = GetTouchStatus(0);
  const bool resting = touch != TouchPanel::TouchStatus::None && touch != TouchPanel::TouchStatus::Began;
  // Can only fall here. Lifting the finger or putting it down anew clears both marks, after which
  // touches count.
  f_earlierTouch &= resting;
  f_param->touchedBefore &= resting;
  if (f_semiAutoWaitTime <= 0) return;
  if (GetScene() > Scene::Offense || Device::GetTimeScale() > 1) {
    f_semiAutoWaitTime = 0;
    return;
  }
  // An arrow that waits for its second touch is not given up.
  if (!f_param->arrowTailPositionHolding) --f_semiAutoWaitTime;
  // Comes after the countdown, so a finger that stays down keeps the time full.
  UpdateAutoWaitTime();
}

}  // namespace Orvane
