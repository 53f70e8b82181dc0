#include "match/play/Game.h"
#include "match/play/Playing.h"

#include "figures/CharacterFigure.h"
#include "framework/Mathf.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/core/Pools.h"
#include "match/core/Scores.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/hud/CharacterGauge.h"
#include "match/hud/GameFooter.h"
#include "match/hud/GamePowerMenu.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SkillEffectPopup.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/MotionDirector.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Tactics.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/Announcer.h"
#include "match/show/KizunaSpurt.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

namespace Orvane {

/// After a while without a special shot.
void Game::RemindOfSpecialMoves() {
  constexpr int32_t PATIENCE = 3, GREAT_DIFFERENCE = 2;
  if (++f_freeCountOfSpecialMove <= PATIENCE) return;
  f_freeCountOfSpecialMove = 0;
  using Voice = Define::AnnouncerVoice;
  const int32_t left = Match().side(Team::Left).points.score(), right = Match().side(Team::Right).points.score();
  Voice voice = left == right ? Voice::NoUseSpecialMove4 : Voice::NoUseSpecialMove1;
  if (std::abs(left - right) > GREAT_DIFFERENCE) voice = Voice::NoUseSpecialMove5;
  else if (left + right == 0) voice = Voice::NoShoot;
  else if (left == 0 || right == 0)
    voice = Random::GetInstance().generators[Define::RANDOM_VOICE].NextInt(2, 0) != 0 ? Voice::NoUseSpecialMove3 : Voice::NoUseSpecialMove2;
  Announcer::Say(voice);
}

// A turn begins.

void Game::TurnChange() {
  MatchState& match = Match();
  const Team team = GetPlayingTeam();
  if (Playing().networkPlayed && !NetworkBattle::GetInstance().turnStartSynced) return SetPhase(PHASE_TURN_CHANGE_SYNC);
  if (GetPhaseTime() == 0) {
    if (const int32_t phase = GetChangePhase(); phase != -1) return SetPhase(phase);
    Playing().field->GetDynamicWorld()->ResetCurveCorrection();
    RemindOfSpecialMoves();
    ResetPlay();
    ResetSpecialSelectedAll();
    Playing().gameFooter->HideTurnEffect();
    if (Turns::IsHalfOver(match)) return FinishGame();
    for (const Team each : {Team::Left, Team::Right}) {
      TeamPoints& points = match.side(each).points;
      if (points.addTTP() > 0) AddTTP(each, points.addTTP(), true);
      points.SetAddTTP(0);
    }
    GetPlayer(Turns::Opponent(team))->EndTurn();
    match.turn.activeTeam = team;
    Playing().scoreBoard->ChangePlayTurn(team);
    ResetOhajikiPoint();
    DisableOhajikiMode();

    Player* active = GetActivePlayer();
    active->PrepareTurnStart();
    active->GetParam()->firstPassEnabled = f_restartField;
    if (!f_restartField) {
      active->SetPassReceivedCharacter(nullptr);
      active->SelectCharacter(nullptr);
    }
    match.turn.turnStarted = false;
  } else if (GetPhaseTime() == 1) {
    if (GetActivePlayer()->IsPassCharacterSearching()) return SetPhaseTime(1);
    if (turnStartTelopPlayEnalbed) PlayTelop(team == WorkArea::GetMyTeam() ? TelopType::MyTurn : TelopType::EnemyTurn);
    Notes().Set(MatchNotes::VariableType::TurnChangeTelopOpen);
  } else if (GetPhaseTime() >= 15) {
    if (!IsProhibition(Define::Prohibition::OhajikiMode)) {
      for (const Team each : {Team::Left, Team::Right}) {
        TeamPoints& points = match.side(each).points;
        if (points.addOhajikiPoint() > 0) AddOhajikiPoint(each, points.addOhajikiPoint());
        points.SetAddOhajikiPoint(0);
      }
    }
    SetPhase(PHASE_TURN_CHANGE_CLOSE);
  }
}

void Game::TurnChangeClose() {
  if (IsTelopPlaying()) return;
  // A match that was cut here had them already.
  const bool entered = Playing().gameRestarted && f_restorePhase == PHASE_TURN_CHANGE_CLOSE;
  if (!entered && !IsProhibition(Define::Prohibition::UseItem)) {
    f_gameItemGimmick->AddItem(GetHalf(), Match().turn.playCount);
    f_gameFixedItemGimmick->AddItem();
  }
  Playing().gameRestarted = false;
  if (f_goalKickOff) ResetGoalOhajikiPoint();
  SaveGameData();
  if (f_gameScoreAttack != nullptr && Match().turn.turnChangeCount > 0) {
    f_gameScoreAttack->EventTurnChanged(GetPlayingTeam() == WorkArea::GetMyTeam(), IsOffenceOnTop(WorkArea::GetMyTeam()));
  }
  Playing().gameFooter->TurnEffectPlayAnimation();
  Notes().Set(MatchNotes::VariableType::TurnChanged);
  SetPhase(PHASE_TELOP_BEFORE_PLAY);
}

/// Tells what the side can do in this turn: its tactics, then the flick mode.
void Game::TelopBeforePlay() {
  enum { TACTICS, OHAJIKI, NUM };
  const Team team = GetPlayingTeam();
  const TeamPoints& points = Match().side(team).points;
  if (GetPhaseTime() == 0) {
    if (f_telopBeforePlayIndex == TACTICS) {
      if (!f_tacticsTelopPlayed && team == WorkArea::GetMyTeam() && points.maxTTP > 0 && points.TTP() == points.maxTTP) {
        f_tacticsTelopPlayed = true;
        f_restartField = false;
        return PlayTelop(TelopType::TacticsOK);
      }
      ++f_telopBeforePlayIndex;
    }
    if (f_telopBeforePlayIndex == OHAJIKI) {
      if (CanStartOhajikiMode() && points.ohajikiPoint() == points.maxOhajikiPoint) {
        f_restartField = false;
        return GetActivePlayer()->PlayOhajikiMode();
      }
      ++f_telopBeforePlayIndex;
    }
    f_restartField = false;
    ShowStatusConditionIcon();
  } else if (IsTelopPlaying()) {
    return;
  } else if (f_telopBeforePlayIndex == TACTICS) {
    ++f_telopBeforePlayIndex;
    return SetPhase(PHASE_TELOP_BEFORE_PLAY, true);
  }
  SetPhase(IsTutorial() ? PHASE_PLAY : PHASE_TUTORIAL);
}

// The side acts.

void Game::Play() {
  GetPhaseTime() == 0 ? StartPlay() : UpdatePlay();
  const bool plays = GetPhase() == PHASE_PLAY;
  UpdateGroundSigns(plays);
  if (!plays) return Playing().scoreBoard->DisableTimeCountEffect();
  UpdateTopView();
  UpdateMedalDetail();
}

void Game::StartPlay() {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  const Team playing = GetPlayingTeam();
  Playing().field->GetDynamicWorld()->Disable();
  ++turn.playCount;
  if (!turn.turnStarted) {
    match.clock.startGameTimeMicroseconds = match.clock.gameTimeMicroseconds;
    ++turn.turnChangeCount;
    ResetBallInGoal();
    f_enemyPenaltyArea = Playing().field->GetPenaltyArea(GetNotPlayingTeam());
    AddTPAtTurnStart(playing);
    AddTurnStatusCondition();
    UpdateEndPlay(playing);
  }
  turn.onceAgainReset = f_goalKickOff = f_realculatedShootPower = false;
  NetworkBattle::GetInstance().OnPlayBegan();
  // The opponent's time comes with what it does.
  const bool mirrored = Playing().networkPlayed && playing != WorkArea::GetMyTeam();
  // The half may end sooner than the play. Both devices have the same time here, before a clock runs.
  GetPlayer(playing)->ApplyPlayTimeLimit();
  match.clock.autoUpdateEnabled = match.side(playing).playClock.autoUpdateEnabled = !mirrored;
  turn.ballInGoalEnabled = turn.turnStarted = true;
  turn.firstAttackType = SpecialMoveType::None;
  f_shotCountAddDelay = 0;
  characterChangeEnable = true;
  GetTeamParam(WorkArea::GetMyTeam())->LockTotalParam(true);
  Playing().gameFooter->EnableCharacterCardButtonAll();
  Playing().gameFooter->EnableButton();

  // A story waits for the player at its kick-off.
  if (!Work().gameInfo->IsPlayingStory() || turn.playCount > 1) match.clock.started = true;
  const bool mine = turn.activeTeam == WorkArea::GetMyTeam();
  // Nobody is asked for a move that the computer makes.
  if (turnGuideEnabled && !(mine && Playing().autoModeEnabled)) PlayTelop(mine ? TelopType::PlayerPlaying : TelopType::EnemyPlaying);

  Ball& ball = *Playing().ball;
  ball.ShowGuideEffect();
  ball.SetMode(Ball::Mode::Roll);
  ball.SetPositionShoot(ball.GetPosition());
  if (f_tacticsPlayed) ball.PlayAttentionToGuideEffect();
  f_tacticsPlayed = false;
  ShowTrailEffects();
  for (const engine::Ref<Player>& player : f_players) {
    player->ChangeScene(player->GetTeam() == playing ? PlayerScene::Offense : PlayerScene::Difense, true);
  }
  Notes().OnGamePlayStart(playing == WorkArea::GetMyTeam());

  turn.passed = NO_OBJECT;
  if (turn.previousPassedTurn < 1) turn.previousPassed = NO_OBJECT;
  turn.previousPassedTurn = std::max(turn.previousPassedTurn - 1, 0);
  ShowCharacterStatusEffects();
  ShowStatusConditionIcon();
  f_kizunaSpurt->Show();
  MoveToTop();
  f_tactics->ResetTacticsEffect(Tactics::EffectType::BallBalloon);
  ResetInactiveCharacterFriction();
  UpdateFreeBallStatus();
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventPlayStart();
}

void Game::UpdatePlay() {
  MatchClock& clock = Match().clock;
  const Player& active = *GetActivePlayer();
  // The side itself ends with the half, and tells its opponent: what it decides in the last moment is played on both devices.
  const bool ended = !active.IsPlaying() && active.GetScene() != PlayerScene::OffenseAction;
  if (ended && Clocks::IsTimeLimit(clock, true)) return FinishGame();
  if (active.IsTimeLimit()) {
    StopTelop();
    f_lastSpecialMoveBattleWinTeam = Team::None;
    if (!Clocks::IsTimeLimit(clock, false)) return SetPhase(PHASE_TIME_OVER);
    FinishGame();
    clock.gameTimeMicroseconds -= clock.gameTimeMicroseconds % 100'000;
    return;
  }
  if (IsUnableActionTeam(GetPlayingTeam())) {
    f_lastSpecialMoveBattleWinTeam = Team::None;
    return SetPhase(PHASE_TURN_SKIP);
  }
  if (std::ranges::none_of(f_players, [](const engine::Ref<Player>& player) { return player->IsPlaying(); })) EndPlay();
}

/// Both controllers are through with their input.
void Game::EndPlay() {
  Player& active = *GetActivePlayer();
  UpdateBallEnterEnemyGoal();
  ResetSemiAuto();
  StopTelop();
  f_kizunaSpurt->Hide();
  HideCharacterStatusEffects();
  Match().clock.started = false;
  for (const engine::Ref<PlayTimer>& timer : f_playTimers) timer->Hide();
  if (!Playing().characterChange) {
    Playing().scoreBoard->Close();
    CloseSideGauge();
  }
  for (const engine::Ref<Player>& player : f_players) player->ChangeScene(PlayerScene::Wait, false);
  f_tempPlayerControlCharacter = nullptr;
  f_lastSpecialMoveBattleWinTeam = Team::None;
  if (active.IsMoved()) return StartShot(active.GetSelectedCharacter());
  if (active.IsPassModeEnabled()) return StartPass(*active.GetSelectedCharacter());
  if (active.IsTacticsUsed()) {
    const Team team = GetPlayingTeam();
    Notes().tacticsUse = true;
    HideStatusConditionIcon();
    f_tacticsID = GetTeamParam(team)->teamEntity->tacticsID;
    SetTTP(team, 0, true);
    Match().turn.played = Match().turn.itemGet = NO_OBJECT;
    active.AddTurnContinueCount(-1);
    if (GetPlayTurn() == PlayTurn::First) f_tacticsTelopPlayed = false;
    return SetPhase(PHASE_TACTICS_PLAY);
  }
  Match().turn.itemGet = Match().turn.played;
  SetPhase(PHASE_POSITION_CORRECT);
}

void Game::StartShot(Character* selected) {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  SetViewMode(ViewMode::Figure, true);
  EnableHitEffectOfCharacters();
  f_shootType = ShootType::Normal;
  f_specialMoveUseTimings.fill(SpecialMoveUseTiming::None);
  f_tempPlayerControlCharacter = selected;
  if (selected != nullptr) {
    selected->SetPose(+CharacterFigure::PoseTypeInGame::Run, false);
    const Character* keeper = GetGoalKeeper(GetNotPlayingTeam());
    turn.ballInGoalEnabled = match.random.NextInt(99, 0) < selected->CalcBallInGoalProbability(keeper);
  }
  Character* played = ToCharacter(turn.played);
  const ArrowShot* arrow = Playing().arrowShot.get();
  const bool dribbles = arrow != nullptr && arrow->GetLineType() == ArrowShot::LineType::Dribble;
  const bool dribbleStarted = played != nullptr && dribbles && played->GetFieldPosition() != Define::FieldPosition::GK &&
                              !Playing().field->IsInPenaltyAreaByCircle(played->GetPosition(), played->GetRadius(), f_enemyPenaltyArea);
  if (dribbleStarted) {
    turn.selected = turn.played;
    StartDribble(played, DribbleType::Normal);
    played->CorrectDribbleSpeed();
  }
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventPlayActionShot(played, dribbleStarted);
  turn.itemGet = turn.played;
  AddTPAtShot(GetPlayingTeam(), selected, true);
  Playing().field->GetDynamicWorld()->Enable();
  if (played != nullptr) f_shotCountAddDelay = SHOT_COUNT_ADD_DELAY_FRAME;
  PrepareBallMove();
}

void Game::StartPass(Character& passer) {
  if (passer.GetFieldPosition() == Define::FieldPosition::GK) {
    const float rate = passer.GetTPRecoveryRate(TPRecoveryType::GKThrow);
    AddTPOfCharacter(&passer, Mathf::RoundToInt(static_cast<float>(passer.state().maxTP) * rate), false, true);
  } else {
    AddTPAtShot(GetPlayingTeam(), &passer, true);
  }
  Playing().field->GetDynamicWorld()->Enable();
  f_tempPlayerControlCharacter = &passer;
  Match().turn.itemGet = passer.no();
  SetVisibleOfCharacterGuidEffect(GetPlayingTeam(), true, true);
  SetPhase(PHASE_BALL_PASS);
}

/// The side has let its time pass, or nobody of it can act.
void Game::TimeOver() {
  if (GetPhaseTime() == 0) {
    f_tactics->ResetTacticsEffect(Tactics::EffectType::BallBalloon);
    for (const Team team : {Team::Left, Team::Right}) Playing().scoreBoard->HideTacticsButton(team);
    Playing().gameFooter->HideTurnEffect();
    SetVisibleOfCharacterGuidEffect(GetPlayingTeam(), false, true);
    for (const engine::Ref<Player>& player : f_players) player->ChangeScene(PlayerScene::Wait, false);
  } else if (GetPhaseTime() == 30) {
    GetPlayer(GetPlayingTeam())->EndTurn();
    SetPhase(PHASE_POSITION_CORRECT);
  }
}

// A play has ended.

void Game::TurnEndWait() {
  if (GetPhaseTime() == 0) {
    Playing().field->GetDynamicWorld()->ResetReduceCountAll();
    MoveToBirdsEye();
    Notes().OnGameTurnEnd();
  } else if (GetPhaseTime() == 2) {
    const Team playing = GetPlayingTeam();
    if (Turns::EndPlay(Match())) NextTurn(playing);
    ResetSpecialMoveMotion();
    ConsumeNormalShotGP();
    SetPhase(PHASE_TURN_CHANGE);
  }
}

void Game::NextTurn(Team playedTeam) {
  f_gameItemGimmick->NextTurn(GetPlayingTeam());
  SetVisibleOfCharacterGuidEffect(playedTeam, false, true);
  GetSpecialMovePower(SpecialMoveType::Shoot).counterShootCount = 0;
}

/// The same side acts once more, within its turn.
void Game::TurnContinue() {
  Player& active = *GetActivePlayer();
  if (GetPhaseTime() == 0) {
    ConsumeNormalShotGP();
    if (IsOhajikiModeEnabled()) {
      ResetOhajikiPoint();
      DisableOhajikiMode();
      active.PrepareAddTurnPassState();
    }
    active.AddTurnContinueCount(1);
    MoveToBirdsEye();
    SetViewMode(ViewMode::Figure, false);
    ShowCharacters();
  } else if (GetPhaseTime() == 1) {
    if (active.IsPassCharacterSearching()) SetPhaseTime(1);
  } else if (GetPhaseTime() == 3) {
    if (active.IsTacticsUsed()) f_tactics->ResetTacticsEffect(Tactics::EffectType::MovedGuide);
    PlayTelop(GetPlayingTeam() == WorkArea::GetMyTeam() ? TelopType::MyTurnOneMore : TelopType::EnemyTurnOneMore);
  } else if (GetPhaseTime() > 3 && !IsTelopPlaying()) {
    Playing().gameFooter->TurnOneMoreEffectPlayAnimation();
    if (active.IsTacticsUsed()) {
      active.EndTactics();
      f_tacticsPlayed = true;
    }
    active.SelectCharacter(nullptr);
    ResetPlay();
    ResetSpecialSelectedAll();
    UpdateKizunaSpurt();
    Notes().OnGameOneMoreTelopClosed();
    SetPhase(PHASE_TELOP_BEFORE_PLAY);
  }
}

void Game::ResetPlay() {
  TurnState& turn = Match().turn;
  Match().clock.started = false;
  Playing().scoreBoard->EnableTimeCountEffect();
  Playing().scoreBoard->ResetTacticsUsed();
  for (const engine::Ref<Player>& player : f_players) {
    player->ChangeScene(PlayerScene::Wait, false);
    player->GetParam()->offenceBegan = false;
  }
  if (!Playing().enemySpecialMenu && !Playing().characterChange) {
    Playing().scoreBoard->Open();
    Playing().gameFooter->Open(GameFooter::MenuType::Face, 0, false);
    OpenSideGauge();
  }

  f_telopBeforePlayIndex = 0;
  f_passComboPlayed = f_specialMovePlayed = f_specialMoveSucceeded = f_shootChained = false;
  f_tacticsID = -1;
  f_attackSpecialMove = f_defendSpecialMove = nullptr;
  f_specialMoves.values.fill(nullptr);

  Ball& ball = *Playing().ball;
  ball.SetTrailType(Ball::TrailType::Normal);
  ball.SetPositionTurnStart(ball.GetPosition());
  MoveToBirdsEye();
  SetViewMode(ViewMode::Figure, true);
  ShowCharacters();
  EachCharacter([](Character& character) {
    character.EndPlay(character.IsUnableActionState());
    character.SetBlowOff(false);
    character.state().passSucceeded = character.state().ballInDribbleRanged = false;
    if (character.GetCharacterGuage()->IsNotClose()) character.GetCharacterGuage()->Close(0);
  });
  Playing().gamePowerMenu->ClosePanel(Team::None);
  ResetSpecialMoveMotion();
  ResetBallHook();
  ResetFieldObject();
  EachCharacter([](Character& character) {
    character.SetRigidBodyType(RigidBodyType::Dynamic);
    character.itemStack.clear();
  });
  ball.GetRigidBody()->body().type = RigidBodyType::Dynamic;
  Playing().field->SetPhysicsSimulateOfPenaltyArea(FieldPenaltyArea::All, false);
  turn.played = turn.shooted = turn.dribbled = turn.blocked = turn.itemGet = NO_OBJECT;
  Playing().skillEffectPopup->Reset();
}

void Game::ResetFieldObject() {
  EachCharacter([](Character& character) { character.ResetReflectCount(); });
  Ball& ball = *Playing().ball;
  ball.ResetHitPenguin();
  ball.ResetReflectCount();
  ball.ResetHitInfo();
  ball.ResetCaught();
  ball.SetPass(true);
  Playing().field->GetDynamicWorld()->ResetReduceCountAll();
  Playing().field->ResetFieldObjectFirstHitRigidBodyType();
}

void Game::ResetBallHook() {
  EachCharacter([](Character& character) {
    if (character.IsDribble()) character.CancelDribble();
    character.HookBall(nullptr);
  });
}

void Game::ResetSpecialMoveMotion() {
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

void Game::ResetBallInGoal() {
  Playing().field->EnableBallInGoal(FieldGoal::All);
  Playing().field->DisableBallInGoal(GetPlayingTeam());
}

}  // namespace Orvane
