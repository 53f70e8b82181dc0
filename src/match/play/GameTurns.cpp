/*
 * Leads the match from one turn to the next. TurnChange settles the last turn, TurnChangeClose
 * hands out items and saves, TelopBeforePlay announces what the side can do, and Play runs until
 * EndPlay sends the choice on as shot, pass, tactics or nothing. TurnEndWait then lets the turn
 * rules decide whether the side changes, while TurnContinue prepares a further action of the same
 * side. The handlers use the phase time as their step counter, with time 0 for work that is done
 * once on entry. They share the turn state and a few flags that one step sets and a later one uses
 * up.
 */
#include "match/play/Game.h"

#include "figures/CharacterFigure.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/core/Pools.h"
#include "match/core/Scores.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameChanges.h"
#include "match/play/GameContests.h"
#include "match/play/GameControl.h"
#include "match/play/GameGoals.h"
#include "match/play/GamePlaces.h"
#include "match/play/GamePools.h"
#include "match/play/GameSavePoints.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/Tactics.h"
#include "match/play/ZqDynamicWorld.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

namespace Orvane {

// A turn begins.

void Game::TurnChange() {
  MatchState& match = Match();
  const Team team = GetPlayingTeam();
  // In a network match nothing of the turn is touched until its start is synchronised.
  if (Playing().networkPlayed && !NetworkBattle::GetInstance().turnStartSynced) return SetPhase(PHASE_TURN_CHANGE_SYNC);
  if (GetPhaseTime() == 0) {
    // A waiting change goes first. Nothing has been reset yet at this point, so the whole step can
    // run when the phase is entered again at time 0.
    if (const int32_t phase = changes->GetChangePhase(); phase != -1) return SetPhase(phase);
    Playing().field->GetDynamicWorld()->ResetCurveCorrection();
    contests->RemindOfSpecialMoves();
    ResetPlay();
    ResetSpecialSelectedAll();
    Hud().OnTurnEnded();
    // Leaves before points are paid out and the next side is prepared, since there is no next turn
    // in this half.
    if (Turns::IsHalfOver(match)) return goals->FinishGame();
    for (const Team each : {Team::Left, Team::Right}) {
      TeamPoints& points = match.side(each).points;
      // What was collected is paid out here and then set to 0. Without that it would be paid again
      // at the next turn change.
      if (points.addTTP() > 0) pools->AddTTP(each, points.addTTP(), true);
      points.SetAddTTP(0);
    }
    // The playing side is already the new one, so its opponent is the one whose turn ends.
    GetPlayer(Turns::Opponent(team))->EndTurn();
    match.turn.activeTeam = team;
    pools->ResetOhajikiPoint();
    pools->DisableOhajikiMode();

    Player* active = GetActivePlayer();
    active->PrepareTurnStart();
    active->GetParam()->firstPassEnabled = places->restartField;
    // After a restart the receiver and the selected character are kept. In a normal turn the side
    // begins with nobody chosen.
    if (!places->restartField) {
      active->SetPassReceivedCharacter(nullptr);
      active->SelectCharacter(nullptr);
    }
    // Tells StartPlay to do its work for a new turn. TurnContinue leaves the mark alone, so a
    // further action is not taken for a new turn.
    match.turn.turnStarted = false;
  } else if (GetPhaseTime() == 1) {
    // Holds this step while the search for somebody to pass to is running. The return keeps the
    // telop and the note back until it is done.
    if (GetActivePlayer()->IsPassCharacterSearching()) return SetPhaseTime(1);
    if (turnStartTelopPlayEnalbed) Hud().PlayTelop(team == WorkArea::GetMyTeam() ? TelopType::MyTurn : TelopType::EnemyTurn);
    Notes().Set(MatchNotes::VariableType::TurnChangeTelopOpen);
  } else if (GetPhaseTime() >= 15) {
    // While the mode is forbidden the collected points are neither paid nor set to 0. They wait
    // for a turn change at which it is allowed.
    if (!IsProhibition(Define::Prohibition::OhajikiMode)) {
      for (const Team each : {Team::Left, Team::Right}) {
        TeamPoints& points = match.side(each).points;
        if (points.addOhajikiPoint() > 0) pools->AddOhajikiPoint(each, points.addOhajikiPoint());
        points.SetAddOhajikiPoint(0);
      }
    }
    SetPhase(PHASE_TURN_CHANGE_CLOSE);
  }
}

void Game::TurnChangeClose() {
  if (Hud().IsTelopPlaying()) return;
  // A match that was cut here had them already.
  const bool entered = Playing().gameRestarted && savePoints->GetRestorePhase() == PHASE_TURN_CHANGE_CLOSE;
  if (!entered && !IsProhibition(Define::Prohibition::UseItem)) {
    f_gameItemGimmick->AddItem(GetHalf(), Match().turn.playCount);
    f_gameFixedItemGimmick->AddItem();
  }
  // Counts for one turn change only. If it stayed set, a match restored in this phase would get no
  // items in its later turns either.
  Playing().gameRestarted = false;
  if (goalKickOff) pools->ResetGoalOhajikiPoint();
  // Saved after the items and points are in place, so that the snapshot holds them. That is why a
  // match restored here must not add the items again.
  savePoints->SaveGameData();
  // The count is still 0 before the first play, as StartPlay raises it. The opening turn is
  // therefore not reported as a change.
  if (f_gameScoreAttack != nullptr && Match().turn.turnChangeCount > 0) {
    f_gameScoreAttack->EventTurnChanged(GetPlayingTeam() == WorkArea::GetMyTeam(), IsOffenceOnTop(WorkArea::GetMyTeam()));
  }
  Hud().OnTurnBegan(false);
  Notes().Set(MatchNotes::VariableType::TurnChanged);
  SetPhase(PHASE_TELOP_BEFORE_PLAY);
}

/// Tells what the side can do in this turn: its tactics, then the flick mode.
void Game::TelopBeforePlay() {
  // The steps that f_telopBeforePlayIndex walks through. ResetPlay puts it back to the first one.
  enum { TACTICS, OHAJIKI, NUM };
  const Team team = GetPlayingTeam();
  const TeamPoints& points = Match().side(team).points;
  if (GetPhaseTime() == 0) {
    if (f_telopBeforePlayIndex == TACTICS) {
      // The maximum must be above 0, or an empty gauge without a maximum would count as full. The
      // telop is shown once for each filling: EndPlay clears the mark when the player's side uses
      // its tactics.
      if (!f_tacticsTelopPlayed && team == WorkArea::GetMyTeam() && points.maxTTP > 0 && points.TTP() == points.maxTTP) {
        f_tacticsTelopPlayed = true;
        places->restartField = false;
        return Hud().PlayTelop(TelopType::TacticsOK);
      }
      ++f_telopBeforePlayIndex;
    }
    if (f_telopBeforePlayIndex == OHAJIKI) {
      // The index stays at OHAJIKI here. If the phase is still this one afterwards, the later
      // calls wait for the telop and then go on, without starting the mode twice.
      if (pools->CanStartOhajikiMode() && points.ohajikiPoint() == points.maxOhajikiPoint) {
        places->restartField = false;
        return GetActivePlayer()->PlayOhajikiMode();
      }
      ++f_telopBeforePlayIndex;
    }
    // The mark of a restart has done its work in TurnChange. Each way through this step clears it,
    // so the next turn starts as a normal one.
    places->restartField = false;
    view->ShowStatusConditionIcon();
  } else if (Hud().IsTelopPlaying()) {
    return;
  } else if (f_telopBeforePlayIndex == TACTICS) {
    ++f_telopBeforePlayIndex;
    // Forced, because the match is in this phase already. The step at time 0 then runs once more
    // with the index at 1, and the flick mode gets its chance after the tactics.
    return SetPhase(PHASE_TELOP_BEFORE_PLAY, true);
  }
  SetPhase(IsTutorial() ? PHASE_PLAY : PHASE_TUTORIAL);
}

// The side acts.

void Game::Play() {
  GetPhaseTime() == 0 ? StartPlay() : UpdatePlay();
  // Asked only after the step, which may have left the phase. In that case the display is told so,
  // and the views are no longer updated.
  const bool plays = GetPhase() == PHASE_PLAY;
  Hud().OnPlaying(plays);
  if (!plays) return;
  view->UpdateTopView();
  view->UpdateMedalDetail();
}

void Game::StartPlay() {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  const Team playing = GetPlayingTeam();
  // The physics world rests while the side aims. StartShot and StartPass switch it on again.
  Playing().field->GetDynamicWorld()->Disable();
  // Counts each play, also a further one within the same turn. The count of turn changes below
  // goes up once a turn.
  ++turn.playCount;
  // Done once a turn. A further action of the same side gets neither the points of a turn start
  // nor new ailments from here.
  if (!turn.turnStarted) {
    match.clock.startGameTimeMicroseconds = match.clock.gameTimeMicroseconds;
    ++turn.turnChangeCount;
    ballPlay->ResetBallInGoal();
    f_enemyPenaltyArea = Playing().field->GetPenaltyArea(GetNotPlayingTeam());
    pools->AddTPAtTurnStart(playing);
    pools->AddTurnStatusCondition();
    ballPlay->UpdateEndPlay(playing);
  }
  turn.onceAgainReset = goalKickOff = contests->realculatedShootPower = false;
  NetworkBattle::GetInstance().OnPlayBegan();
  // The opponent's time comes with what it does.
  const bool mirrored = Playing().networkPlayed && playing != WorkArea::GetMyTeam();
  // The half may end sooner than the play. Both devices have the same time here, before a clock runs.
  GetPlayer(playing)->ApplyPlayTimeLimit();
  // The clock of the match and that of the side are switched together. When the opponent plays on
  // another device, neither runs on by itself here.
  match.clock.autoUpdateEnabled = match.side(playing).playClock.autoUpdateEnabled = !mirrored;
  turn.ballInGoalEnabled = turn.turnStarted = true;
  turn.firstAttackType = SpecialMoveType::None;
  ballPlay->shotCountAddDelay = 0;
  characterChangeEnable = true;
  GetTeamParam(WorkArea::GetMyTeam())->LockTotalParam(true);
  Hud().SetButtonsEnabled(true);

  // A story waits for the player at its kick-off.
  if (!Work().gameInfo->IsPlayingStory() || turn.playCount > 1) match.clock.started = true;
  const bool mine = turn.activeTeam == WorkArea::GetMyTeam();
  // Nobody is asked for a move that the computer makes.
  if (turnGuideEnabled && (!mine || control->GetPlayerControlType(turn.activeTeam) == PlayerControlType::Human))
    Hud().PlayTelop(mine ? TelopType::PlayerPlaying : TelopType::EnemyPlaying);

  Ball& ball = *Playing().ball;
  ball.ShowGuideEffect();
  ball.SetMode(Ball::Mode::Roll);
  ball.SetPositionShoot(ball.GetPosition());
  if (f_tacticsPlayed) ball.PlayAttentionToGuideEffect();
  // Used up here. TurnContinue sets it after tactics, so the guide of the ball draws attention in
  // the one play that follows.
  f_tacticsPlayed = false;
  view->ShowTrailEffects();
  for (const engine::Ref<Player>& player : players) {
    player->ChangeScene(player->GetTeam() == playing ? PlayerScene::Offense : PlayerScene::Difense, true);
  }
  Notes().OnGamePlayStart(playing == WorkArea::GetMyTeam());

  turn.passed = NO_OBJECT;
  // The previous passer is kept for as many plays as previousPassedTurn says. With 2 he is kept
  // and the count falls to 1, with 1 he is kept and it falls to 0, and with 0 he is forgotten. The
  // max keeps the count from going below 0.
  if (turn.previousPassedTurn < 1) turn.previousPassed = NO_OBJECT;
  turn.previousPassedTurn = std::max(turn.previousPassedTurn - 1, 0);
  view->ShowCharacterStatusEffects();
  view->ShowStatusConditionIcon();
  Hud().OnPlayBegan();
  Hud().MoveToTop();
  f_tactics->ResetTacticsEffect(Tactics::EffectType::BallBalloon);
  pools->ResetInactiveCharacterFriction();
  ballPlay->UpdateFreeBallStatus();
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventPlayStart();
}

void Game::UpdatePlay() {
  MatchClock& clock = Match().clock;
  const Player& active = *GetActivePlayer();
  // The side itself ends with the half, and tells its opponent: what it decides in the last moment is played on both devices.
  const bool ended = !active.IsPlaying() && active.GetScene() != PlayerScene::OffenseAction;
  if (ended && Clocks::IsTimeLimit(clock, true)) return goals->FinishGame();
  // The side has used up its own time. If the half still has some, only this play is lost,
  // otherwise the game is finished.
  if (active.IsTimeLimit()) {
    Hud().StopTelop();
    contests->SetLastSpecialMoveBattleWinTeam(Team::None);
    if (!Clocks::IsTimeLimit(clock, false)) return SetPhase(PHASE_TIME_OVER);
    goals->FinishGame();
    // Cuts the time down to full tenths of a second: 2,345,678 microseconds become 2,300,000.
    clock.gameTimeMicroseconds -= clock.gameTimeMicroseconds % 100'000;
    return;
  }
  if (ballPlay->IsUnableActionTeam(GetPlayingTeam())) {
    // Nobody is asked for a move who cannot make one.
    Hud().StopTelop();
    contests->SetLastSpecialMoveBattleWinTeam(Team::None);
    return SetPhase(PHASE_TURN_SKIP);
  }
  // One player who is still busy is enough to hold the play open, the defending one too.
  if (std::ranges::none_of(players, [](const engine::Ref<Player>& player) { return player->IsPlaying(); })) EndPlay();
}

/// Both controllers are through with their input.
void Game::EndPlay() {
  Player& active = *GetActivePlayer();
  ballPlay->UpdateBallEnterEnemyGoal();
  control->ResetSemiAuto();
  Hud().OnPlayEnded();
  view->HideCharacterStatusEffects();
  Match().clock.started = false;
  // What the active player has chosen is read only after this. Changing to Wait must therefore
  // leave move, pass and tactics as they are.
  for (const engine::Ref<Player>& player : players) player->ChangeScene(PlayerScene::Wait, false);
  pools->tempPlayerControlCharacter = nullptr;
  contests->SetLastSpecialMoveBattleWinTeam(Team::None);
  // The first choice that applies wins, in the order shot, pass, tactics. If none does, the play
  // ends without an action and goes on to the correction of positions.
  if (active.IsMoved()) return StartShot(active.GetSelectedCharacter());
  if (active.IsPassModeEnabled()) return StartPass(*active.GetSelectedCharacter());
  if (active.IsTacticsUsed()) {
    const Team team = GetPlayingTeam();
    Notes().tacticsUse = true;
    view->HideStatusConditionIcon();
    tacticsID = GetTeamParam(team)->teamEntity->tacticsID;
    pools->SetTTP(team, 0, true);
    // Tactics are no act of a single character, so nobody is noted as played or as the one to get
    // an item.
    Match().turn.played = Match().turn.itemGet = NO_OBJECT;
    // Makes up for the 1 that TurnContinue adds. A count of 0 goes to -1 and back to 0, so tactics
    // do not use up a further action.
    active.AddTurnContinueCount(-1);
    if (team == WorkArea::GetMyTeam()) f_tacticsTelopPlayed = false;
    return SetPhase(PHASE_TACTICS_PLAY);
  }
  Match().turn.itemGet = Match().turn.played;
  SetPhase(PHASE_POSITION_CORRECT);
}

void Game::StartShot(Character* selected) {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  view->SetViewMode(ViewMode::Figure, true);
  view->EnableHitEffectOfCharacters();
  contests->BeginShot();
  pools->tempPlayerControlCharacter = selected;
  if (selected != nullptr) {
    selected->SetPose(+CharacterFigure::PoseTypeInGame::Run, false);
    const Character* keeper = GetGoalKeeper(GetNotPlayingTeam());
    // Decided at the moment of the shot: with a probability of 30 a draw of 29 lets the ball in
    // and a draw of 30 does not. The keeper may be null. With nobody selected there is no draw,
    // and the true from StartPlay stands.
    turn.ballInGoalEnabled = match.random.NextInt(99, 0) < selected->CalcBallInGoalProbability(keeper);
  }
  Character* played = ToCharacter(turn.played);
  const ArrowShot* arrow = Playing().arrowShot.get();
  const bool dribbles = arrow != nullptr && arrow->GetLineType() == ArrowShot::LineType::Dribble;
  // A dribble needs a played character, an arrow drawn as a dribble and a player who is no keeper.
  // He must also stand with his whole circle outside the opponent's penalty area. If one of these
  // is missing, it remains an ordinary shot.
  const bool dribbleStarted =
      played != nullptr && dribbles && !IsKeeper(*played) &&
      !Playing().field->IsInPenaltyAreaByCircle(played->GetPosition(), played->GetRadius(), f_enemyPenaltyArea);
  if (dribbleStarted) {
    turn.selected = turn.played;
    ballPlay->StartDribble(played, DribbleType::Normal);
    played->CorrectDribbleSpeed();
  }
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventPlayActionShot(played, dribbleStarted);
  turn.itemGet = turn.played;
  pools->AddTPAtShot(GetPlayingTeam(), selected, true);
  Playing().field->GetDynamicWorld()->Enable();
  // StartPlay has set the delay to 0, and it stays so when nobody was played.
  if (played != nullptr) ballPlay->shotCountAddDelay = GameBallPlay::SHOT_COUNT_ADD_DELAY_FRAME;
  ballPlay->PrepareBallMove();
}

void Game::StartPass(Character& passer) {
  if (IsKeeper(passer)) {
    const float rate = passer.GetTPRecoveryRate(TPRecoveryType::GKThrow);
    // A throw by the keeper pays a share of his own maximum: with a maxTP of 250 and a rate of 0.1
    // he gets 25. Other passers are paid as for a shot.
    pools->AddTPOfCharacter(&passer, Mathf::RoundToInt(static_cast<float>(passer.state().maxTP) * rate), false, true);
  } else {
    pools->AddTPAtShot(GetPlayingTeam(), &passer, true);
  }
  Playing().field->GetDynamicWorld()->Enable();
  pools->tempPlayerControlCharacter = &passer;
  Match().turn.itemGet = passer.no();
  view->SetVisibleOfCharacterGuidEffect(GetPlayingTeam(), true, true);
  SetPhase(PHASE_BALL_PASS);
}

/// The side has let its time pass, or nobody of it can act.
void Game::TimeOver() {
  if (GetPhaseTime() == 0) {
    f_tactics->ResetTacticsEffect(Tactics::EffectType::BallBalloon);
    Hud().OnTurnEnded();
    view->SetVisibleOfCharacterGuidEffect(GetPlayingTeam(), false, true);
    // Input ends at once, but the turn itself only at time 30, which leaves the telop and effects
    // a moment.
    for (const engine::Ref<Player>& player : players) player->ChangeScene(PlayerScene::Wait, false);
  } else if (GetPhaseTime() == 30) {
    GetPlayer(GetPlayingTeam())->EndTurn();
    SetPhase(PHASE_POSITION_CORRECT);
  }
}

// A play has ended.

void Game::TurnEndWait() {
  if (GetPhaseTime() == 0) {
    Playing().field->GetDynamicWorld()->ResetReduceCountAll();
    Hud().MoveToBirdsEye();
    Notes().OnGameTurnEnd();
  } else if (GetPhaseTime() == 2) {
    // Read before Turns::EndPlay, which may hand the turn to the other side. NextTurn needs both:
    // the side that has played, and the new one from GetPlayingTeam.
    const Team playing = GetPlayingTeam();
    if (Turns::EndPlay(Match())) NextTurn(playing);
    ResetSpecialMoveMotion();
    pools->ConsumeNormalShotGP();
    SetPhase(PHASE_TURN_CHANGE);
  }
}

void Game::NextTurn(Team playedTeam) {
  f_gameItemGimmick->NextTurn(GetPlayingTeam());
  view->SetVisibleOfCharacterGuidEffect(playedTeam, false, true);
  // The count of counter shots belongs to one exchange and must not reach into the turn of the
  // other side.
  contests->GetSpecialMovePower(SpecialMoveType::Shoot).counterShootCount = 0;
}

/// The same side acts once more, within its turn.
void Game::TurnContinue() {
  Player& active = *GetActivePlayer();
  if (GetPhaseTime() == 0) {
    pools->ConsumeNormalShotGP();
    // The flick mode covers one action. It is switched off here because a further action does not
    // pass through TurnChange.
    if (IsOhajikiModeEnabled()) {
      pools->ResetOhajikiPoint();
      pools->DisableOhajikiMode();
      active.PrepareAddTurnPassState();
    }
    active.AddTurnContinueCount(1);
    Hud().MoveToBirdsEye();
    view->SetViewMode(ViewMode::Figure, false);
    view->ShowCharacters();
  } else if (GetPhaseTime() == 1) {
    if (active.IsPassCharacterSearching()) SetPhaseTime(1);
  } else if (GetPhaseTime() == 3) {
    if (active.IsTacticsUsed()) f_tactics->ResetTacticsEffect(Tactics::EffectType::MovedGuide);
    Hud().PlayTelop(GetPlayingTeam() == WorkArea::GetMyTeam() ? TelopType::MyTurnOneMore : TelopType::EnemyTurnOneMore);
  } else if (GetPhaseTime() > 3 && !Hud().IsTelopPlaying()) {
    // The side is made ready only when its telop has gone. Until then no step below has begun.
    Hud().OnTurnBegan(true);
    if (active.IsTacticsUsed()) {
      active.EndTactics();
      // Remembered for StartPlay, since EndTactics comes first and the player may no longer tell.
      f_tacticsPlayed = true;
    }
    active.SelectCharacter(nullptr);
    ResetPlay();
    ResetSpecialSelectedAll();
    view->UpdateKizunaSpurt();
    Notes().OnGameOneMoreTelopClosed();
    SetPhase(PHASE_TELOP_BEFORE_PLAY);
  }
}

void Game::ResetPlay() {
  TurnState& turn = Match().turn;
  // Stands still from here until StartPlay lets it run, so telops and preparations cost no match
  // time.
  Match().clock.started = false;
  for (const engine::Ref<Player>& player : players) {
    player->ChangeScene(PlayerScene::Wait, false);
    player->GetParam()->offenceBegan = player->GetParam()->tacticsAsked = false;
  }
  Hud().OnTurnPrepared();

  f_telopBeforePlayIndex = 0;
  tacticsID = -1;
  contests->Reset();

  Ball& ball = *Playing().ball;
  ball.SetTrailType(Ball::TrailType::Normal);
  ball.SetPositionTurnStart(ball.GetPosition());
  Hud().MoveToBirdsEye();
  view->SetViewMode(ViewMode::Figure, true);
  view->ShowCharacters();
  EachCharacter([](Character& character) {
    character.EndPlay(character.IsUnableActionState());
    character.SetBlowOff(false);
    character.state().passSucceeded = character.state().ballInDribbleRanged = false;
    if (character.GetCharacterGuage()->IsNotClose()) character.GetCharacterGuage()->Close(0);
  });
  // Motions are taken away before the objects are reset and their bodies made dynamic below. In
  // the other order a motion could still act on a body that was already set right.
  ResetSpecialMoveMotion();
  ballPlay->ResetBallHook();
  ballPlay->ResetFieldObject();
  EachCharacter([](Character& character) {
    character.SetRigidBodyType(RigidBodyType::Dynamic);
    character.itemStack.clear();
  });
  ball.body().type = RigidBodyType::Dynamic;
  Playing().field->SetPhysicsSimulateOfPenaltyArea(FieldPenaltyArea::All, false);
  // The passers are left out on purpose of this list: StartPlay clears passed itself and lets
  // previousPassed run down over several plays.
  turn.played = turn.shooted = turn.dribbled = turn.blocked = turn.itemGet = NO_OBJECT;
}

void Game::ResetSpecialMoveMotion() {
  // There may be no director, and then there are no motions to take away.
  if (!Playing().motionDirector) return;
  Playing().motionDirector->RemoveMotions();
  Playing().motionDirector->Stop();
}

void Game::ResetSpecialSelectedAll() {
  EachCharacter([](Character& character) {
    character.ResetSpecialMoveSelectedAll();
    character.SetSpecialMoveUsed(false);
  });
}

void Game::ChangeItemGetCharacter(Team team) {
  const int32_t number = Match().side(team).characterNum;
  Match().turn.itemGet = number == 0 ? NO_OBJECT : Turns::ToNo(team, number / 2);
}

/// Nobody acts and nothing moves any more.
void Game::CleanUp() {
  control->CloseFooterScreens();
  contests->choice.End();
  Hud().OnCleanUp();
  for (const engine::Ref<Player>& player : players) {
    // Control is cancelled before the scene changes and the turn ends, so no input that is still
    // open can act on a turn that is over.
    player->CancelControl({});
    player->ChangeScene(PlayerScene::Wait, false);
    player->EndTurn();
  }
  pools->ResetOhajikiPoint();
  Playing().field->GetDynamicWorld()->Disable();
  // Stays off until the next StartPlay allows changes again.
  characterChangeEnable = false;
  Playing().ball->HideGuideEffect();
  for (const Team team : {Team::Left, Team::Right}) view->SetVisibleOfCharacterGuidEffect(team, false, false);
  view->CancelEffectAll(false);
  // After a kick that of a keeper is still there, and the ends change.
  view->HideEffectRangeAll();
  view->HideStatusConditionIcon();
  f_tactics->ResetTacticsEffect(Tactics::EffectType::All);
  pools->DisableOhajikiMode();
  pools->ResetStatusCondition();
  f_tacticsPlayed = false;
  Turns::ForgetPasser(Match().turn);
}

void Game::ReverseEnds() {
  // Both directions turn together. If only the current one did, SetViewMode would find them
  // different at the next medal view and rotate the camera.
  Playing().cameraDirection = Playing().cameraFirstDirection = WorkArea::ReverseDirection(Playing().cameraDirection);
  view->ReflectCameraDirectionToFieldObject();
}

void Game::ChangeTurn(Team team) {
  Player* active = GetActivePlayer();
  if (active != nullptr) {
    // With an active player the change starts from his EndTurn, and nothing is switched here.
    // Without one the turn state is switched directly. If the side already has the turn, nothing
    // happens in either case.
    if (active->GetTeam() != team) active->EndTurn();
  } else if (team != GetPlayingTeam()) {
    Turns::Switch(Match().turn);
  }
}

void Game::ToPlay() {
  // Makes StartPlay treat the play as the first of a turn, with its points and counts, although
  // TurnChange and the telops are passed over.
  Match().turn.turnStarted = false;
  SetPhase(PHASE_PLAY);
}

}  // namespace Orvane
