/*
 * Repeats the opponent's turn from records that come over the line. In a turn of offence
 * OnOffenceControl moves them from the line into f_records, lets CalcRate choose a speed by how
 * far they run ahead of the match clock, and has ReplayTick pass one tick's records to Replay,
 * which moves clocks, arrows and characters. The parts of a stretched tick are tied together by
 * f_progress and by the values kept when it began. A shot or a pass is carried out in a tick shown
 * whole, and OnOffenceAction plays it once both devices agree on the places. Choices of special
 * moves use the same queue, but take its records out directly.
 */
#include "match/play/NetworkPlayer.h"

#include "match/core/Clocks.h"
#include "match/play/Arrow.h"
#include "match/play/BattleRecords.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Playing.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using BattleRecords::KeloManager;
using BattleRecords::RELIABLE;

namespace {

/// How much of the match's time a tick takes, in microseconds.
constexpr int64_t TICK = 33'333;
/// Ticks between a choice and its card.
constexpr int32_t DECISION_TIME_MAX = 30;

/// The grid on which ticks are stretched.
float GridStep(float progress) {
  // The largest step that still lands on the grid, so that a tick ends at exactly 1 and is not
  // overshot. From 0.125 the steps are 0.125, 0.25 and 0.5: 0.25, 0.5, 1. These are powers of two,
  // so float holds them exactly and the comparison with 0 is sound.
  for (const float step : {0.5f, 0.25f})
    if (std::fmod(progress, step) == 0) return step;
  return 0.125f;
}

template <class T>
T Between(T from, T to, float part) {
  // Only the difference goes through float, so a large clock value does not lose its low digits,
  // and two far-apart int32_t values cannot overflow when subtracted. The last part returns `to`
  // itself, without rounding: from 1'000'000 to 1'033'333, half gives 1'016'666 and the whole
  // exactly 1'033'333.
  return part >= 1 ? to : static_cast<T>(from + static_cast<int64_t>(part * static_cast<float>(int64_t{to} - int64_t{from})));
}

// With one of these in the queue CalcRate no longer saves up ticks: the offence is shown to its
// end without stretching.
bool EndsOffence(int32_t type) {
  switch (type) {
    case KeloManager::DATA_TYPE_SHOT_PLAY:
    case KeloManager::DATA_TYPE_PASS_PLAY:
    case KeloManager::DATA_TYPE_TACTICS_USED:
    case KeloManager::DATA_TYPE_TIME_OVER_PLAY:
    case KeloManager::DATA_TYPE_TIME_OVER_GAME:
    case KeloManager::DATA_TYPE_TURN_END_FORCE: return true;
    default: return false;
  }
}

}  // namespace

void NetworkPlayer::OnAwake() {
  Player::OnAwake();
  SetName("NetworkPlayer");
}

void NetworkPlayer::SetPullMode(PullMode pullMode) {
  Player::SetPullMode(pullMode);
  if (pullMode == PullMode::Shot) {
    // FollowShot sets the mode in f_param directly and so does not come through here: the ball is
    // returned only for a change that has a record of its own.
    ReturnBall();
    Playing().arrowShot->SetLineType(ArrowShot::LineType::Shot);
    f_param->ballKept = false;
  } else if (pullMode == PullMode::Cancel) {
    CancelControl({});
  }
}

// Records

/// False for one that nothing is done with.
bool NetworkPlayer::Read(int32_t type, engine::ByteReader data, Record& record) {
  // The fields have no names on the line: each case must take them in the order and width in which
  // they were written, even those it has no use for, or all that follow are read from the wrong
  // place. A record that is too short throws, which ReceiveRecords catches.
  record.type = type;
  const auto readArrow = [&] {
    record.characterID = data.Read<int32_t>();
    record.angle = data.Read<int32_t>();
    record.distance = data.Read<int32_t>();
  };
  const auto readPullMode = [&] {
    // The number comes from another device; clamped, it cannot become a mode beyond Cancel.
    record.pullMode = static_cast<PullMode>(std::clamp(data.Read<int32_t>(), 0, +PullMode::Cancel));
  };
  switch (type) {
    case KeloManager::DATA_TYPE_GAME_TIME:
      record.gameTime = BattleRecords::ReadTime(data);
      record.playTime = BattleRecords::ReadTime(data);
      return true;
    case KeloManager::DATA_TYPE_SPECIAL_MOVE_SELECT_TIME: record.playTime = BattleRecords::ReadTime(data); return true;
    case KeloManager::DATA_TYPE_CHARACTER_TOUCHED:
      // Not used here, but it has to be read to reach the character's ID.
      data.Read<int64_t>();
      record.characterID = data.Read<int32_t>();
      for (int32_t* distance :
           {&record.distancePass, &record.distancePassAllowance, &record.distancePassSuccess, &record.distanceAfterPass})
        *distance = data.Read<int32_t>();
      record.pullExtraTimeCanceled = data.Read<bool>();
      return true;
    case KeloManager::DATA_TYPE_ARROW_SHOT_PULLING:
    case KeloManager::DATA_TYPE_SHOT_PLAY:
      readArrow();
      record.headAngleOffset = data.Read<int32_t>();
      record.ballKept = data.Read<bool>();
      readPullMode();
      return true;
    case KeloManager::DATA_TYPE_ARROW_PASS_TOUCHING:
    case KeloManager::DATA_TYPE_PASS_PLAY:
      readArrow();
      record.targetCharacterID = data.Read<int32_t>();
      return true;
    case KeloManager::DATA_TYPE_ARROW_CONTROL_CANCEL:
      data.Read<int64_t>();
      record.pullExtraTimeCanceled = data.Read<bool>();
      return true;
    case KeloManager::DATA_TYPE_SPECIAL_MOVE_DECIDED: record.decidedSpecialMoveIndex = data.Read<int32_t>(); return true;
    case KeloManager::DATA_TYPE_ARROW_PULL_MODE_CHANGED:
      data.Read<int64_t>();
      readPullMode();
      return true;
    case KeloManager::DATA_TYPE_TIME_OVER_GAME: record.gameTime = BattleRecords::ReadTime(data); return true;
    case KeloManager::DATA_TYPE_TACTICS_USED:
    case KeloManager::DATA_TYPE_OHAJIKI_MODE_USED:
    case KeloManager::DATA_TYPE_TURN_START:
    case KeloManager::DATA_TYPE_TIME_OVER_PLAY:
    case KeloManager::DATA_TYPE_TURN_END_FORCE: return true;
    default: return false;
  }
}

/// Up to the next one that the match itself waits for.
void NetworkPlayer::ReceiveRecords() {
  KeloManager* line = BattleRecords::Line();
  const auto comes = [line] {
    // Types below GAME_TIME stay at the front for the waits of NetworkBattle. Taking one here
    // would leave that wait without its answer.
    return line != nullptr && line->GetNumOfCanReceived(RELIABLE) > 0 &&
           line->GetType(0, RELIABLE) >= KeloManager::DATA_TYPE_GAME_TIME;
  };
  // Asked before the loop empties the line, and once in each call, since it counts ticks of
  // silence. A front record that the match waits for counts as silence, too.
  NetworkBattle::GetInstance().OnListened(comes());
  while (comes()) {
    const int32_t type = line->GetType(0, RELIABLE);
    const engine::Bytes bytes = line->PopBytes(RELIABLE);
    try {
      Record record;
      if (Read(type, engine::ByteReader(bytes), record)) f_records.push_back(record);
    } catch (const std::out_of_range&) {
      // A record shorter than its type demands cannot be replayed, and skipping it would let the
      // two matches differ, so the game ends.
      return line->EndGame(true);
    }
  }
}

/// What is older belongs to turns that are over.
bool NetworkPlayer::SeekTurnStart() {
  const auto start = std::ranges::find(f_records, +KeloManager::DATA_TYPE_TURN_START, &Record::type);
  const bool found = start != f_records.end();
  // The start itself goes as well. If none has come, `start` is the end and the whole queue is
  // emptied; OnOffenceControl asks again in the next tick.
  f_records.erase(f_records.begin(), found ? start + 1 : start);
  return found;
}

// The offence

/// Ticks of the opponent to show in one of ours; 0 while there is none.
float NetworkPlayer::CalcRate() const {
  const auto newest = std::find_if(f_records.rbegin(), f_records.rend(),
                                   [](const Record& record) { return record.type == KeloManager::DATA_TYPE_GAME_TIME; });
  if (newest == f_records.rend()) return 0;
  // The lead of the newest record over the clock shown here. With ten ticks in hand, 333'330
  // microseconds, two are shown at once; with fifteen, three.
  const int64_t ahead = newest->gameTime - Match().clock.gameTimeMicroseconds;
  // Only between ticks may several be taken at once: one that is partly shown must first reach 1
  // on the grid.
  const bool begins = f_progress == 0;
  if (begins && ahead >= 15 * TICK) return 3;
  if (begins && ahead >= 10 * TICK) return 2;
  // More than six ticks in hand, or an end already known, need no stretching.
  if (ahead > 6 * TICK || std::ranges::any_of(f_records, EndsOffence, &Record::type)) return begins ? 1 : GridStep(f_progress);
  // Nearly nothing is in hand: a tick takes eight of ours, which gives the next records time to
  // come. With three or four in hand a new tick takes four, with five or six it takes two.
  if (ahead <= 2 * TICK) return 0.125f;
  return ahead <= 4 * TICK ? std::min(GridStep(f_progress), 0.25f) : GridStep(f_progress);
}

void NetworkPlayer::OnOffenceControl(int32_t updateTime) {
  ReceiveRecords();
  if (updateTime == 0) {
    f_turnStarted = false;
    f_progress = 0;
  }
  // Until the start of the turn has come nothing is replayed. Once found it is not sought again,
  // as that would throw away the queue.
  if (!f_turnStarted && !(f_turnStarted = SeekTurnStart())) return;
  const float rate = CalcRate();
  if (rate == 0) return;
  // Speed is split into whole ticks or a part of one: 3 gives three calls with a rate of 1, while
  // 0.25 gives one call with 0.25.
  for (int32_t i = 0; i < std::max(static_cast<int32_t>(rate), 1); ++i) {
    ReplayTick(std::min(rate, 1.0f));
    // Where a time is over, what follows belongs to the next tick here, too.
    if (IsDecided() || Clocks::IsTimeLimit(playClock()) || Clocks::IsTimeLimit(Match().clock, true)) return;
  }
}

/// One tick of the opponent lies between two records of its time. One that is not complete yet is shown again.
void NetworkPlayer::ReplayTick(float rate) {
  size_t end = 0;
  bool timed = false;
  for (; end < f_records.size(); ++end) {
    const Record record = f_records[end];
    // The second time record opens the next tick, so the loop stops in front of it. Records ahead
    // of the first one still belong to this tick.
    if (record.type == KeloManager::DATA_TYPE_GAME_TIME && std::exchange(timed, true)) break;
    Replay(record, rate);
    if (!IsDecided()) continue;
    // FollowTime may have held the clocks just short of their limits or partway through the tick.
    // Once decided, they take the opponent's own times, but do not go back. The tick stays in the
    // queue, and the next turn start or choice clears it.
    Match().clock.gameTimeMicroseconds = std::max(Match().clock.gameTimeMicroseconds, f_toldGameTime);
    return TakeToldPlayTime();
  }
  f_progress += rate;
  if (f_progress < 1) return;
  // Set back even if the tick is kept, so that it can be shown again from its beginning.
  f_progress = 0;
  // Whoever still pulls gets his extra time.
  if (playClock().mode == PlayTimerMode::PlayTime && IsArrowShown()) TakeToldPlayTime();
  // Without a following time record more of this tick may still come, so it stays. Its time is
  // also what CalcRate measures by.
  if (end < f_records.size()) f_records.erase(f_records.begin(), f_records.begin() + static_cast<ptrdiff_t>(end));
}

void NetworkPlayer::TakeToldPlayTime() {
  Clocks::SetTime(playClock(), std::max(playClock().timeMicroseconds, f_toldPlayTime));
}

void NetworkPlayer::Replay(const Record& record, float rate) {
  // A tick begun in parts does not shoot or pass. If the deciding record arrives in the middle,
  // the parts are finished first; while no newer tick follows, the records stay and are then shown
  // again at full rate, where the action is carried out.
  const bool whole = f_progress == 0 && rate >= 1;
  PlayClock& playClock = this->playClock();
  switch (record.type) {
    case KeloManager::DATA_TYPE_GAME_TIME:
      FollowTime(record, rate);
      break;
    case KeloManager::DATA_TYPE_CHARACTER_TOUCHED: Touch(record); break;
    case KeloManager::DATA_TYPE_ARROW_SHOT_PULLING:
    case KeloManager::DATA_TYPE_SHOT_PLAY:
      FollowShot(record, rate);
      if (!whole || record.type != KeloManager::DATA_TYPE_SHOT_PLAY || GetSelectedCharacter() == nullptr) break;
      f_param->ballKept = record.ballKept;
      Shot(GetSelectedCharacter(), false);
      break;
    case KeloManager::DATA_TYPE_ARROW_PASS_TOUCHING:
    case KeloManager::DATA_TYPE_PASS_PLAY: FollowPass(record, whole); break;
    case KeloManager::DATA_TYPE_ARROW_CONTROL_CANCEL:
      // Who takes somebody else next does not go back to whoever has the ball.
      CancelControl({.passModeReturned = record.pullExtraTimeCanceled, .pullExtraTimeCanceled = record.pullExtraTimeCanceled});
      break;
    case KeloManager::DATA_TYPE_TACTICS_USED: f_param->tacticsUsed = true; break;
    case KeloManager::DATA_TYPE_OHAJIKI_MODE_USED: PlayOhajikiMode(); break;
    case KeloManager::DATA_TYPE_ARROW_PULL_MODE_CHANGED: SetPullMode(record.pullMode); break;
    case KeloManager::DATA_TYPE_TIME_OVER_PLAY:
      HideArrow(true);
      // FollowTime stops one microsecond before the limit; this brings the clock onto it, and
      // OnOffenceControl then stops replaying.
      Clocks::SetTime(playClock, Clocks::TimeLimit(playClock));
      break;
    case KeloManager::DATA_TYPE_TIME_OVER_GAME:
      // The told time is taken without the cap of FollowTime, so here the half can reach its end.
      if (CanBe(record)) Match().clock.gameTimeMicroseconds = record.gameTime;
      break;
    case KeloManager::DATA_TYPE_TURN_END_FORCE:
      CancelControl({});
      EndTurn();
      break;
    default: break;
  }
}

/// Else this was the last word of that opponent.
bool NetworkPlayer::CanBe(const Record& record) {
  if (NetworkBattle::GetInstance().CanBe(record.gameTime)) return true;
  if (KeloManager* line = BattleRecords::Line()) line->EndGame(true);
  return false;
}

void NetworkPlayer::FollowTime(const Record& record, float rate) {
  if (!CanBe(record)) return;
  PlayClock& playClock = this->playClock();
  int64_t& gameTime = Match().clock.gameTimeMicroseconds;
  // Kept at the first part only. Each later part is measured from the same start; from the clock
  // already moved, the steps would add up unevenly.
  if (f_progress == 0) {
    f_lastGameTime = gameTime;
    f_lastPlayTime = playClock.timeMicroseconds;
  }
  f_toldGameTime = record.gameTime;
  f_toldPlayTime = record.playTime;
  // Whether its play or the half is over, the opponent says itself: it may have decided something in that very tick.
  gameTime = std::min(Between(f_lastGameTime, record.gameTime, f_progress + rate), Clocks::TimeLimit(Match().clock, true) - 1);
  Clocks::SetTime(playClock,
                  std::min(Between(f_lastPlayTime, record.playTime, f_progress + rate), Clocks::TimeLimit(playClock) - 1));
}

/// Whom the record is about.
void NetworkPlayer::Touch(const Record& record) {
  Character* touched = Playing().game->SearchCharacter(GetTeam(), record.characterID);
  // The same character comes in record after record while he is pulled. Preparing him anew each
  // time would cancel the arrow that is being followed.
  if (touched == nullptr || touched == GetSelectedCharacter()) return;
  CancelControl({.pullExtraTimeCanceled = record.pullExtraTimeCanceled});
  // Arrow records name a character too, but their distances are just the defaults of Record and
  // would overwrite his with 0.
  if (record.type == KeloManager::DATA_TYPE_CHARACTER_TOUCHED) {
    CharacterState& state = touched->state();
    state.distancePass = record.distancePass;
    state.distancePassAllowance = record.distancePassAllowance;
    state.distancePassSuccess = record.distancePassSuccess;
    state.distanceAfterPass = record.distanceAfterPass;
  }
  PrepareCharacterControl(touched, false, record.pullExtraTimeCanceled);
}

void NetworkPlayer::FollowShot(const Record& record, float rate) {
  Touch(record);
  Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return;
  if (IsPassModeEnabled()) DisablePassMode(!IsKeeper(*selected));
  ArrowShot& arrow = *Playing().arrowShot;
  // After Touch, which may have changed the character: the start values must be those of the arrow
  // now in use. An angle going from 40 to 80 stands at 70 when the part is 0.75.
  if (f_progress == 0) {
    f_lastAngle = arrow.GetAngleToInt();
    f_lastDistance = arrow.GetDistanceToInt();
    f_lastHeadAngleOffset = arrow.GetHeadAngleOffsetToInt();
  }
  const float part = f_progress + rate;
  arrow.PullFromInt(Between(f_lastAngle, record.angle, part), Between(f_lastDistance, record.distance, part));
  arrow.SetHeadAngleOffsetFromInt(Between(f_lastHeadAngleOffset, record.headAngleOffset, part));
  if (record.pullMode != f_param->pullMode) {
    f_param->pullMode = record.pullMode;
    arrow.SetLineType(record.pullMode == PullMode::Dribble ? ArrowShot::LineType::Dribble : ArrowShot::LineType::Shot);
  }
  UpdateArrowShotStatus(false);
}

void NetworkPlayer::FollowPass(const Record& record, bool whole) {
  Touch(record);
  Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return;
  Character* receiver = Playing().game->SearchCharacter(GetTeam(), record.targetCharacterID);
  // Unlike the shot's arrow this one is not stretched: it jumps to the told place in the first
  // part, and the later parts repeat it.
  Playing().arrowPass->PullFromInt(record.angle, record.distance);
  UpdateArrowPassStatus(receiver, false);
  if (!whole || record.type != KeloManager::DATA_TYPE_PASS_PLAY) return;
  if (!IsPassModeEnabled()) EnablePassMode(selected, false);
  Pass(selected, receiver);
}

/// Both devices act from the same places.
void NetworkPlayer::OnOffenceAction(int32_t) {
  // True means still waiting, so this returns in each tick until the places agree; only then is
  // the arrow pulled again and the action played.
  if (NetworkBattle::GetInstance().WaitUntilReceivedEventFieldObjectPositionSync()) return;
  NetworkBattle::AimFromPlace(*this);
  PlayAction();
}

// Special moves

void NetworkPlayer::OnSpecialMoveSelect(int32_t updateTime) {
  MoveChoice& choice = Playing().game->contests->choice;
  if (updateTime == 0) {
    f_param->specialMoveSelected = false;
    f_decisionTime = -1;
    f_param->useSpecialMove = nullptr;
    // The tick that decided the offence may still be queued, and its records have no place in the
    // choice.
    f_records.clear();
    return OpenSpecialMoveMenu(false, false, false);
  }
  if (!f_playing) return;
  if (f_decisionTime == -1 && choice.IsOpen()) {
    ReceiveRecords();
    bool timed = false;
    while (!f_records.empty() && f_decisionTime == -1) {
      const Record record = f_records.front();
      if (record.type == KeloManager::DATA_TYPE_SPECIAL_MOVE_SELECT_TIME) {
        // One time record for each tick of ours: the second stays at the front for the next call,
        // so the countdown is shown at the opponent's pace.
        if (std::exchange(timed, true)) break;
        choice.timeMicroseconds = record.playTime;
      } else if (record.type == KeloManager::DATA_TYPE_SPECIAL_MOVE_DECIDED) {
        choice.Decide(std::clamp(record.decidedSpecialMoveIndex, 0, choice.moveNum));
        // Ends the reading and starts the wait for the choice to be made. If it is still not
        // decided more than DECISION_TIME_MAX ticks later, from 131 on for a choice at 100, the
        // game ends.
        f_decisionTime = updateTime;
      }
      f_records.pop_front();
    }
  } else if (choice.IsMade()) {
    f_param->useSpecialMove = choice.GetMove();
    f_param->specialMoveSelected = true;
    f_playing = false;
  } else if (f_decisionTime != -1 && !choice.IsDecided() && updateTime > f_decisionTime + DECISION_TIME_MAX) {
    // It cannot be chosen here: the two matches have gone apart.
    if (KeloManager* line = BattleRecords::Line()) line->EndGame(true);
  }
}

}  // namespace Orvane
