// Goals, the two halves, and how a match ends.
#include "match/play/GameGoals.h"

#include "assets/SoundPlayers.h"
#include "backend/requests/GameCost.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Fields.h"
#include "match/clips/GoalScenes.h"
#include "match/core/Clocks.h"
#include "match/core/Scores.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/Gimmick.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameContests.h"
#include "match/play/GamePlaces.h"
#include "match/play/GamePools.h"
#include "match/play/GameSavePoints.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"
#include "player/GameSaveData.h"
#include "player/NetworkPlayer.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/result/GameResult.h"

#include <algorithm>
#include <limits>

namespace Orvane {

using Voice = Define::AnnouncerVoice;

namespace {

/// From which the stadium is seen in the break.
constexpr int32_t HALF_TIME_ANGLE_NUM = 4;
/// A ball that comes into the goal as fast as this shakes the picture.
constexpr float FAST = 30, VERY_FAST = 40;

/// Before anything is saved, the player's characters are themselves again.
void TakeBackLentStrength(TeamParam& own) {
  // EndConnect and Result both call this when their phase begins, before the retirement is sent or
  // the game data is saved.
  own.DisableFriendBattleRule();
  own.DisableBoostItem();
  own.DisableRankingTicketCorrection();
}

}  // namespace

GameGoals::GameGoals(Game& game) : GameTopic(game) {}
GameGoals::~GameGoals() = default;

// Must run before the first goal: Goal, PlayGoalMoment and GoalPerformancePlay use both clips
// without a check.
void GameGoals::CreateClips() {
  f_goalMoment = f_game.AddTask(MakeTask<GoalMoment>());
  f_goalPerformance = f_game.AddTask(MakeTask<GoalPerformance>());
}

// Goals

void GameGoals::Goal() {
  // The phase begins with StartGoal, which counts the goal and may move on to a foul at once.
  // Later calls wait for the clip or the time and then leave the phase.
  if (GetPhaseTime() == 0) return StartGoal();
  if (f_game.goalClipPlayEnabled) {
    // A clip is waited for until it ends. Without one there is a short pause: times 1 to 4 return
    // here, and at 5 play goes on.
    if (f_goalMoment->IsPlaying() || (!f_goalMomentClipPlayed && GetPhaseTime() < 5)) return;
    if (f_goalMomentClipPlayed) {
      // After a clip a light shake is enough; a goal without one gets the strong shake and the
      // sound.
      Hud().PlayShake(0.25f, 5);
    } else {
      Hud().PlayShake(4, 32);
      SOUND::SE().PLAY(Define::SE::Impact);
    }
    // The special shot is forgotten only now, because StartGoal, PlayGoalMoment and CallGoal still
    // ask whether the goal came from one.
    f_game.contests->SetSpecialMove(SpecialMoveType::Shoot, nullptr);
    return SetPhase(PHASE_GOAL_PERFORMANCE_PLAY);
  }
  // The way without clips: no performance is shown, and at 15 the field is reset and the turn
  // ends.
  if (GetPhaseTime() < 15) return;
  Hud().Say(Voice::NormalShootGoal);
  f_game.characterChangeEnable = false;
  Hud().Close(MatchBar::Cards);
  f_game.places->ResetFieldGoalAfter();
  SetPhase(PHASE_TURN_END_WAIT);
}

void GameGoals::StartGoal() {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  turn.previousPassed = NO_OBJECT;
  f_game.view->HideStatusConditionIcon();
  f_goalMomentClipPlayed = false;
  // Asked once and kept, before the lines below change the turn.
  const bool foul = IsFaul();
  if (!foul) {
    AddScore();
    // Only a clock that counts turns moves on; a clock that runs by time is left alone.
    if (Clocks::CountsTurns(match.clock)) ++match.clock.gameTurn;
    // The goal ends the turn for both sides, so neither keeps plays it had left.
    for (const Team team : {Team::Left, Team::Right}) {
      ResetRestCount(team);
      match.side(team).remainingPlayCount = 0;
      match.side(team).remainingPlayCountUpdated = false;
    }
    turn.onceAgainReset = turn.itemTurnContinue = false;
    f_game.goalKickOff = true;
    if (f_game.goalClipPlayEnabled) {
      match.clock.started = false;
      Hud().OnGoal();
      Playing().ball->HideGuideEffect();
      Playing().field->HideOhajikiGroundEffect();
      EachCharacter([](Character& character) { character.GetCharacterGuage()->QuickClose(); });
      // An own goal gets its own call and no clip. The other goals try the clip first, since it
      // decides below whether the figures are shown.
      if (IsOwnGoal()) {
        Hud().Say(Voice::OwnGoal);
      } else {
        PlayGoalMoment();
        CallGoal();
        CallScore();
      }
      // The clip takes over the picture, so the change of view and the shakes below are left out.
      // Goal waits for its end.
      if (f_goalMomentClipPlayed) return;
    }
  }
  f_game.view->SetViewMode(ViewMode::Figure, true);
  Hud().FocusVertical(*Playing().ball);
  // With clips enabled but none played, Goal gives the shake a moment later, so it must not come
  // here too.
  if (!foul && f_game.goalClipPlayEnabled) return;
  const float speed = f_game.ballPlay->speedWhenBallEntersGoal;
  // A special shot shakes strongly at any speed. Otherwise 42 gives the strong shake, 35 the light
  // one and 20 none.
  if (f_game.contests->GetSpecialMove(SpecialMoveType::Shoot) != nullptr || speed >= VERY_FAST) Hud().PlayShake(2.5f, 12);
  else if (speed >= FAST) Hud().PlayShake(0.25f, 5);
  for (SideState& side : match.sides) {
    side.points.SetAddTTP(0);
    side.points.SetAddOhajikiPoint(0);
  }
  // The count is compared before it goes up: the first and second foul find 0 and 1 and lead to
  // PHASE_FOUL, the third finds 2 and leads to PHASE_THREE_FOUL. Setting the phase comes last,
  // after the points are cleared.
  if (foul) SetPhase(turn.foulCount++ >= 2 ? PHASE_THREE_FOUL : PHASE_FOUL);
}

/// Shows goals that are worth a second look.
void GameGoals::PlayGoalMoment() {
  const Character* shooter = GetLastShootedCharacter();
  const bool special = f_game.contests->GetSpecialMove(SpecialMoveType::Shoot) != nullptr;
  // A special shot is shown at any speed, an ordinary one from 30 upwards. Without a known shooter
  // there is nobody to show.
  if (shooter == nullptr || (!special && f_game.ballPlay->speedWhenBallEntersGoal < FAST)) return;
  using enum GoalMoment::ShootType;
  // A special move goes before ohajiki mode, so such a shot is shown as a special move even there.
  f_goalMoment->Play(*shooter, shooter->GetTeam(), special ? SpecialMove : IsOhajikiModeEnabled() ? Ohajiki : Normal);
  // StartGoal and Goal read this to know whether there is a clip to wait for.
  f_goalMomentClipPlayed = true;
}

void GameGoals::CallGoal() {
  const Character* shooter = GetLastShootedCharacter();
  const GameContests& contests = *f_game.contests;
  const bool special = contests.GetSpecialMove(SpecialMoveType::Shoot) != nullptr;
  // A chain needs a special shot and a shooter who used his move in it. The call below takes the
  // most particular case that fits.
  const bool chained =
      special && shooter != nullptr && contests.GetCharacterSpecialMoveUseTiming(shooter) == SpecialMoveUseTiming::ShootChain;
  Hud().Say(chained ? Voice::ShootChainGoal : special ? Voice::SpecialMoveShootGoal : Voice::NormalShootGoal);
}

/// What the goal has changed. The announcer reminds of special moves only after a while without one.
void GameGoals::CallScore() {
  constexpr int32_t GREAT_DIFFERENCE = 5;
  // The goal starts that count anew, whether or not a special move was in it.
  f_game.contests->freeCountOfSpecialMove = 0;
  const int32_t left = Match().side(Team::Left).points.score(), right = Match().side(Team::Right).points.score();
  const int32_t lead = left - right;
  // Compared with the leader from before this goal, so he must be updated last. If Left led and
  // Right makes it 2 to 2, that is a tie; when Right then makes it 2 to 3, Left is still stored
  // and the lead counts as reversed. At most one of these calls is made.
  if ((f_leadTeam == Team::Right && lead > 0) || (f_leadTeam == Team::Left && lead < 0)) Hud().Say(Voice::ReversalGoal);
  else if (lead == 0) Hud().Say(Voice::TieGoal);
  else if (left + right == 1) Hud().Say(Voice::FirstGoal);
  else if (std::abs(lead) >= GREAT_DIFFERENCE) Hud().Say(Voice::GreatDifference);
  // A tie keeps the last leader, which makes a reversal by way of a draw possible.
  if (left != right) f_leadTeam = left > right ? Team::Left : Team::Right;
}

void GameGoals::AddScore() {
  // With counting off there is no point, no history entry and no event, though StartGoal goes on
  // with the rest.
  if (!f_game.goalScoreAdditionEnabled) return;
  // AddGoal raises the score and returns the team that gained the point, which need not be the
  // shooter's.
  const Team scored = Scores::AddGoal(Match());
  const Character* shooter = GetLastShootedCharacter();
  // Without a shooter the goal goes to the team that scored, so it cannot become an own goal
  // below.
  GoalHistory goal{.team = shooter == nullptr ? scored : shooter->GetTeam(), .half = GetHalf()};
  if (shooter != nullptr) goal.characterID = shooter->GetID();
  const MatchClock& clock = Match().clock;
  const bool battle = Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  // A soccer battle stores the seconds played, other matches the time as the clock shows it.
  goal.gameTime = battle ? Clocks::ElapsedSeconds(clock) : Clocks::DisplayTime(clock);
  goal.ownGoal = goal.team != scored;
  // The entry must be in the list before OnScored, which takes the last one as the new goal.
  f_goalHistoryList.push_back(goal);
  if (shooter != nullptr) ++Match().character(shooter->no()).goalCount;
  f_game.UpdateContestsOfSides();
  f_game.OnScored();
  EachCharacter([&](Character& character) {
    character.PlayEvent(character.GetTeam() == goal.team ? GameEvent::AddPoint : GameEvent::LostPoint);
  });
  Hud().OnAllPointsChanged(true);
}

int32_t GameGoals::CountGoals(Team team, int32_t characterID) const {
  return static_cast<int32_t>(std::ranges::count_if(f_goalHistoryList, [=](const GoalHistory& goal) {
    // Own goals stay in the history but are not counted for the one who shot them.
    return !goal.ownGoal && goal.team == team && goal.characterID == characterID;
  }));
}

/// The goal fell from the first play after a restart: it counts for nobody.
void GameGoals::Foul() {
  // Serves both foul phases. The banner starts in the first call, and the field is reset only when
  // it has gone, so the mishap stays visible behind it.
  if (GetPhaseTime() == 0) {
    f_game.characterChangeEnable = false;
    Hud().Close(MatchBar::Cards);
    Hud().PlayTelop(GetPhase() == PHASE_FOUL ? TelopType::Foul : TelopType::ThreeFoul);
    Hud().Say(Voice::Foul);
  } else if (!Hud().IsTelopPlaying()) {
    f_game.places->ResetField(FieldResetType::Default);
    // After an ordinary foul the turn changes; after the third one play goes on with the gimmicks'
    // move.
    SetPhase(GetPhase() == PHASE_FOUL ? PHASE_TURN_CHANGE : PHASE_GIMMICK_MOVE);
  }
}

bool GameGoals::IsGameFinished() {
  const Scores::Verdict verdict = Scores::JudgeGoal(Match(), Work().gameInfo->victoryConditionInfo, WorkArea::GetMyTeam());
  // The verdict replaces the earlier one. A match can be finished without being cleared, which is
  // a defeat.
  f_gameCleared = verdict.cleared;
  return verdict.finished;
}

// The end of a half

void GameGoals::FinishGame() {
  f_game.contests->SetLastSpecialMoveBattleWinTeam(Team::None);
  f_game.view->HideStatusConditionIcon();
  Hud().HideCountDown();
  Hud().OnPlaying(false);
  // Both sides' play clocks stop, so no time runs off during the banners.
  for (SideState& side : Match().sides) side.playClock.started = false;
  Scores::Verdict verdict = Scores::JudgeTimeUp(Match(), Work().gameInfo->victoryConditionInfo, Playing().myTeam);
  // If neither time nor turns are set for a second half, the match ends here whatever the verdict.
  // It is then cleared by a lead of at least one goal; a draw is not enough.
  const FormMatchInfo& form = Work().gameInfo->formMatchInfo;
  // A kick-about has no second half to wait for.
  if (!verdict.finished && form.secondHalfRealTime == 0 && form.secondHalfTurnCount == 0)
    verdict = {true, Scores::GetLead(Match(), Playing().myTeam) > 0};
  // Only adds to what is known: a match already cleared does not lose that when time is up.
  f_gameCleared |= verdict.cleared;
  if (verdict.finished) return SetPhase(PHASE_GAME_SET);
  Hud().PlayTelop(TelopType::FirstHalfEnd);
  SetPhase(PHASE_HALF_TIME);
}

void GameGoals::EndFirstHalf() {
  // The first call clears the pitch and starts banner and sounds; later ones wait for the banner
  // to go before the result opens.
  if (GetPhaseTime() == 0) {
    f_game.ResetMovieGameSpeed();
    f_game.CleanUp();
    Hud().Open(MatchBar::Score);
    SOUND::BGM().STOP();
    SOUND::SE().PLAY(Define::SE::EndOfFirstHalf);
    Hud().Announce(AnnouncerType::FirstTimeEnd);
    Hud().Say(Voice::FirstHalfSession, true);
  } else if (!Hud().IsTelopPlaying()) {
    SetPhase(PHASE_HALFTIME_RESULT_OPEN);
  }
}

void GameGoals::HalfTimeResultOpen() {
  // All is set up in the first call. After that this only waits until the half-time screen has
  // been closed.
  if (GetPhaseTime() > 0) {
    if (!Hud().IsHalfTimeShown()) SetPhase(PHASE_HALFTIME_RESULT_CLOSE);
    return;
  }
  f_game.view->SetViewMode(ViewMode::Field, true);
  // The number comes from the match's own random source, and the remainder gives an angle from 0
  // to 3. The draw moves that source on, so leaving it out would change the draws after it.
  const int32_t angle = Match().random.NextInt(std::numeric_limits<int32_t>::max(), 0) % HALF_TIME_ANGLE_NUM;
  f_game.ResetSpecialMoveMotion();
  Playing().ball->Hide();
  f_game.view->HideCharacters();
  // What has appeared during play goes, what belongs to the stage stays.
  for (const engine::Ref<GimmickObject>& object : Playing().gimmick->GetGimmickObjects()) {
    if (object != nullptr &&
        (object->info().type == Define::GimmickType::Item || object->info().type == Define::GimmickType::FixedItem))
      object->Exit();
  }
  Playing().gimmick->Hide();
  f_game.GetItemGimmick()->Reset();
  f_game.places->SetBallPosition();
  Playing().field->GetDynamicWorld()->Disable();
  // Must happen in the same call as the setup, since the next one takes a screen that is not shown
  // as closed and moves on.
  Hud().ShowHalfTime(angle);
}

void GameGoals::HalfTimeResultClose() {
  Playing().ball->Show();
  Playing().gimmick->Show();
  // The half changes before ends and places do, because where a team stands and looks depends on
  // the half.
  Turns::StartSecondHalf(Match());
  f_game.ReverseEnds();
  // The clock stands still until play begins again after PHASE_VS.
  Match().clock.started = false;
  f_game.view->ShowCharacters();
  for (const engine::Ref<Player>& player : f_game.players) player->Init();
  f_game.Reset();
  SetPhase(PHASE_VS);
}

// The end of the match

void GameGoals::GameSet() {
  // A soccer battle stays in this phase until 30 and then shows how it ended. Other matches show
  // their closing banner and leave at once, so the second branch is not theirs.
  if (GetPhaseTime() == 0) {
    f_game.SetGameSpeed(GameSpeed::Normal);
    f_game.CleanUp();
    // A script may end a match in the midst of a play.
    Hud().OnPlaying(false);
    f_game.gameFinished = true;
    Hud().Open(MatchBar::Score);
    SOUND::BGM().STOP();
    const GameInfo& gameInfo = *Work().gameInfo;
    const bool battle = gameInfo.formMatchInfo.type == Define::FormMatchType::SoccerBattle;
    // A tutorial battle with a condition counts as cleared whatever the score. This must stand
    // before OnGameFinished, which gives out what a win brings.
    if (IsTutorial() && battle && gameInfo.victoryConditionInfo.type != Define::VictoryCondition::None) f_gameCleared = true;
    f_game.OnGameFinished();
    if (battle) {
      SOUND::SE().PLAY(Define::SE::EndOfFirstHalf);
      return;
    }
    Hud().PlayTelop(TelopType::SecondHalfEnd);
    Hud().Say(Voice::GameOver, true);
    SetPhase(PHASE_RESULT);
  } else if (GetPhaseTime() == 30) {
    // A draw is named only in a network battle. At 2 to 2 in other battles the banner says win or
    // lose, as the victory condition was judged.
    const bool draw =
        Match().sides[0].points.score() == Match().sides[1].points.score() && Work().gameInfo->stageInfo()->IsNetworkBattle();
    Hud().PlayTelop(draw ? TelopType::Draw : f_gameCleared ? TelopType::Win : TelopType::Lose);
    SetPhase(PHASE_RESULT);
  }
}

/// The player has given up: once the backend knows it, nothing is left to resume.
void GameGoals::EndConnect() {
  if (GetPhaseTime() == 0) {
    TakeBackLentStrength(*GetTeamParam(WorkArea::GetMyTeam()));
    Choices().selectedEventID = -1;
    // Connections are allowed before the request below is made, or it could not go out.
    if (Work().network != nullptr) Work().network->EnableConnect();
  }
  // The request is made once, then kept and asked about in the later calls. Without a network this
  // is skipped, and the match ends right away.
  if (Work().network != nullptr && f_gameRetire == nullptr) {
    // The match was broken off, and by nobody.
    if (NetworkBattle::GetInstance().IsLineLost()) Network::Connector::ReturnCost(*Work().gameInfo);
    // Only a real deficit counts as losing; giving up at a draw does not.
    const bool losing = Scores::GetLead(Match(), WorkArea::GetMyTeam()) < 0;
    if (Work().recordManager != nullptr) Work().recordManager->RecordGameRetired(*Work().gameInfo);
    const bool person = Work().gameInfo->stageInfo()->IsNetworkBattle() && Playing().opponent != nullptr;
    // Trophies are passed for an opponent in a network battle; in other matches the number is 0.
    f_gameRetire = Network::MakeRequest<Network::Connector::GameRetire>(losing, person ? Playing().opponent->numTrophies : 0);
    Work().network->RequestToServer(f_gameRetire, Network::IconType::Small, true);
  }
  if (f_gameRetire != nullptr && !f_gameRetire->IsSuccess()) {
    // Who gives up an earlier request drops the whole queue. Without another try the match would never end.
    if (!Work().network->IsQueued(*f_gameRetire)) Work().network->RequestToServer(f_gameRetire, Network::IconType::Small, true);
    return;
  }
  // The saved match goes only after the request has succeeded. If the game is closed before that,
  // there is still something to resume.
  Work().gameSaveData->Delete();
  f_game.EndResult(Game::EXIT_CODE_PLAYEND);
}

void GameGoals::Result() {
  if (GetPhaseTime() == 0) {
    TakeBackLentStrength(*GetTeamParam(WorkArea::GetMyTeam()));
    // Whoever closes the game over the banner has played to the end all the same.
    f_game.savePoints->SaveGameData();
    // What has waited for the end goes first: the backend's clock dates the prizes.
    if (Work().network != nullptr) Work().network->EnableConnect();
  }
  // Whoever has put the device away by now may find it asleep.
  if (GetPhaseTime() == DEVICE_SLEEP_DISABLE_TIME_BY_RESULT) f_game.KeepScreenOn(false);
  // The result screen is made once, after the banner has gone; later calls wait for the player to
  // leave it.
  if (f_result == nullptr) {
    if (Hud().IsTelopPlaying()) return;
    f_game.ResetSpecialMoveMotion();
    f_game.view->CancelEffectAll(true);
    f_game.view->HideStatusConditionIcon();
    Playing().gimmick->Hide();
    Hud().Close(MatchBar::Gauges);
    // A match on trial is played for nothing.
    if (Work().network == nullptr) return f_game.EndResult(Game::EXIT_CODE_PLAYEND);
    f_result = MakeTask<GameResult>();
    Playing().result = f_game.AddTask(f_result);
  } else if (f_result->IsExited()) {
    // The member is emptied before the match ends, while the temporary keeps the screen alive
    // until its exit code has been read.
    f_game.EndResult(std::exchange(f_result, nullptr)->GetExitCode());
  }
}

/// A goal has been counted. Once its banner stands, everybody sees how it is taken; the clip's end puts all in their places.
void GameGoals::GoalPerformancePlay() {
  constexpr int32_t BANNER_TIME = 40;
  if (GetPhaseTime() == 0) {
    // Everybody's rest gets shorter by one and stops at zero: 2 becomes 1, and 0 stays 0.
    for (CharacterState& character : Match().characters) character.restCount = std::max(character.restCount - 1, 0);
    f_game.pools->ConsumeNormalShotGP();
    // Saved after rest and GP have been charged, so a match resumed from here already includes
    // both.
    f_game.savePoints->SaveGameData();
    return Hud().PlayTelop(IsOwnGoal() ? TelopType::OwnGoal : TelopType::Goal);
  }
  if (GetPhaseTime() == BANNER_TIME) {
    // Until now a shooter who still slides had what he touched. From here on it is theirs who find it in their places.
    f_game.ChangeItemGetCharacter(GetPlayingTeam());
    // With a shooter the clip brings everybody back to their places. Without one there is no clip,
    // so the next line has to do it.
    if (const Character* shooter = GetLastShootedCharacter()) return f_goalPerformance->Play(*shooter, GetLastScoredTeam());
    f_game.places->ResetFieldGoalAfter();
  }
  // Nothing moves on before the banner has had its time and the clip, if there is one, has ended.
  if (GetPhaseTime() < BANNER_TIME || f_goalPerformance->IsPlaying()) return;
  // Judged after the performance, so the goal that decides a match is celebrated too. The end of
  // the turn is noted only if play goes on.
  if (IsGameFinished()) return SetPhase(PHASE_GAME_SET);
  Notes().OnGameTurnEnd();
  SetPhase(PHASE_TURN_CHANGE);
}

void GameGoals::TransitionToGameClear() {
  // Set before the change of phase, because GameSet passes the result on when it begins.
  f_gameCleared = true;
  SetPhase(PHASE_GAME_SET);
}

// The two are independent: a goal may be shown without counting, or count without being shown.
void GameGoals::SetGoalClipPlay(bool enabled, bool scoreAdditionEnabled) {
  f_game.goalClipPlayEnabled = enabled;
  f_game.goalScoreAdditionEnabled = scoreAdditionEnabled;
}

// An interrupted match

void GameGoals::Store(GameSnapshot& snapshot) const { snapshot.goalHistoryList = f_goalHistoryList; }

// Needs the characters to exist and their goal counts to be zero, since each goal is added to its
// shooter. A shooter who cannot be found is passed over.
void GameGoals::Restore(const GameSnapshot& snapshot) {
  f_goalHistoryList = snapshot.goalHistoryList;
  int32_t lead = 0;
  for (const GoalHistory& goal : f_goalHistoryList) {
    const Team scored = Match().turn.lastScoredTeam = goal.ownGoal ? Turns::Opponent(goal.team) : goal.team;
    // Replays the lead goal by goal. For Left, Right, Right it is 1, 0, -1, and the leader is
    // Left, still Left, then Right. Going through the goals in order keeps the leader across a
    // draw, which CallScore needs.
    lead += scored == Team::Left ? 1 : -1;
    if (lead != 0) f_leadTeam = lead > 0 ? Team::Left : Team::Right;
    if (Character* shooter = SearchCharacter(goal.team, goal.characterID)) ++shooter->state().goalCount;
  }
}

void GameGoals::RestoreResult() {
  // Worked out again from the score, so the score must have been restored before this is called.
  f_gameCleared = Scores::IsWon(Match(), Work().gameInfo->victoryConditionInfo, WorkArea::GetMyTeam());
}

}  // namespace Orvane
