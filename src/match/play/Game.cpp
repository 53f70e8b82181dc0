
/*
 * Runs a match as a machine of phases. OnAwake resets what an earlier match left in the shared
 * play data, builds the teams and starts with the tips; OnUpdate then calls the method of the
 * current phase. Such a method often does its start-up at phase time 0, waits on later ticks and
 * sets the next phase itself. Tips, kick-off and leaving are handled here, while goals, changes
 * and other matters go to parts that hold a reference to the game. f_nextPhase says what follows
 * the tips, and -1 there means that the match is left.
 */
#include "match/play/Game.h"

#include "analytics/GameLog.h"
#include "assets/AssetBundleDownloader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/NetworkManager.h"
#include "framework/BuildTime.h"
#include "framework/Random.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "match/core/Clocks.h"
#include "match/hud/GameFooter.h"
#include "match/play/AchievementChecker.h"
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
#include "match/play/GameResources.h"
#include "match/play/GameSavePoints.h"
#include "match/play/GameView.h"
#include "match/play/ManagerEvent.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/SpecialRewardChecker.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/GameTips.h"
#include "match/show/Place.h"
#include "player/GameSaveData.h"
#include "player/LocalSaveData.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/home/Header.h"
#include "screens/result/GameResult.h"
#include "screens/team/PlayerTeamCard.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Dialog.h"
#include "ui/Footer.h"
#include "ui/Loading.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <algorithm>
#include <limits>

namespace Orvane {

namespace {
constexpr int32_t PRIORITY = 0x0FFFFF00;
constexpr int32_t MAX = std::numeric_limits<int32_t>::max();
constexpr float MUSIC_FADE_TIME = 2;

/// What it waits for would never come.
void EndLesson() {
  if (TutorialPlayer* tutorial = Screens().tutorialPlayer; tutorial != nullptr && tutorial->IsPlaying()) tutorial->Stop(true);
}
}  // namespace

// The parts receive the game while it is still being built, so their constructors must not count
// on the other parts being there.
Game::Game(std::unique_ptr<MatchDisplay> display)
    : ballPlay(std::make_unique<GameBallPlay>(*this)),
      changes(std::make_unique<GameChanges>(*this)),
      contests(std::make_unique<GameContests>(*this)),
      control(std::make_unique<GameControl>(*this)),
      places(std::make_unique<GamePlaces>(*this)),
      goals(std::make_unique<GameGoals>(*this)),
      pools(std::make_unique<GamePools>(*this)),
      savePoints(std::make_unique<GameSavePoints>(*this)),
      view(std::make_unique<GameView>(*this)),
      f_display(std::move(display)) {}
// Defined here, where the types of the parts are complete: their unique pointers need that to
// delete them.
Game::~Game() = default;

void Game::OnAwake() {
  SetName("Game");
  SetPriority(PRIORITY);
  Playing().enemyCOMEnabled = true;
  Playing().gameTimerStopped = Playing().playTimerStopped = Playing().friendGameTimeExtend = false;
  // What was decided in a match that ended before it could be done
  Playing().oldMyCharacterIDs = Playing().changedMyCharacterIDs = Playing().oldEnemyCharacterIDs =
      Playing().changedEnemyCharacterIDs = std::nullopt;
  Playing().changedFormationID = Playing().changedEnemyFormationID = Playing().changedCaptainID = -1;

  const GameInfo& gameInfo = *Work().gameInfo;
  // A fresh log, except that the number of continues is carried over.
  GameLog::Current() = {.continuedCount = GameLog::Current().continuedCount};
  RunningMatch::GetInstance().Begin();
  // Nothing in a match waits for the backend, and nobody wants to read in it that something could not be sent.
  if (Work().network) Work().network->DisableConnect();
  // A restart holds only if the save data still has a match in play; otherwise everything below
  // treats the match as a new one.
  Playing().gameRestarted &= Work().gameSaveData->gameInfo.playing;
  f_weakened = Playing().gameWeakened;
  // A resumed match keeps the side it was saved with. The choice comes before Begin and before
  // anything that asks for the player's team.
  NetworkBattle::ChooseMyTeam(Playing().gameRestarted ? Work().gameSaveData->gameInfo.myTeam : Team::Left);
  NetworkBattle::GetInstance().Begin();
  Playing().achievementChecker = std::make_shared<AchievementChecker>(*gameInfo.stageInfo());
  Playing().specialRewardChecker = SpecialRewardChecker::Create(*gameInfo.stageInfo());
  Playing().enabledPedestalChangeInGame = IsLevelForceRule() || IsTutorial();
  KeepScreenOn(true);
  CopyProhibitions(gameInfo);
  SetFieldObjectScaleByStage(gameInfo.stageInfo()->ID);
  // In some lessons the script plays the other side, too.
  if (IsTutorial()) {
    // Replaces the default of true set above.
    Playing().enemyCOMEnabled = gameInfo.stageInfo()->enemyCOMEnabled;
    Work().localSaveData->systemSetting.playMode = PlayMode::AutoPlayOff;
    WorkArea::SetGamePlayMode(PlayMode::AutoPlayOff);
  }
  f_randomSeed = Random::NextInt(MAX, 0);
  for (const Team team : {Team::Left, Team::Right}) CreateTeamParam(team);
  // Needs the team parameters created just before, as it fills them from the save.
  if (Playing().gameRestarted) savePoints->RestoreTeams(*Work().gameSaveData);
  SetGameSpeed(GameSpeed::Normal);
  if (gameInfo.victoryConditionInfo.type == Define::VictoryCondition::NotScored) {
    // Comes after CopyProhibitions and adds to what that took from the game info.
    EnableProhibition(Define::Prohibition::OhajikiMode);
  }
  // Home's bars would lie over the match. What lies in front of it has its buttons in the common one.
  Menu::HideBaseAll();
  if (Work().header) Work().header->Exit();
  Work().header = nullptr;
  if (Screens().playerTeamCard) Screens().playerTeamCard->Close();
  if (!Work().footer) Work().footer = AddTask(MakeTask<Footer>(), Work().main);
  Work().footer->Close();
  if (TutorialPlayer* tutorial = Screens().tutorialPlayer) {
    tutorial->Play(gameInfo.stageInfo()->tutorialIdOfGame);
    // Only a lesson that has really started switches the auto mode off.
    if (tutorial->IsPlaying()) Playing().autoModeEnabled = false;
  }
  // The tips come first and hand over to this phase. TipsOpen also recognises the start of a match
  // by this value.
  f_nextPhase = PHASE_FIRST_TURN_SELECT;
  SetPhase(PHASE_TIPS_OPEN);
}

void Game::OnUpdate() {
  UpdateReferenceTime();
  // Two devices may not teach at the same time.
  const TutorialPlayer* tutorial = Screens().tutorialPlayer;
  // Set anew at each update, so it falls back to false as soon as the lesson ends.
  Match().physics.marksKept = !Playing().networkPlayed && tutorial != nullptr && tutorial->IsPlaying();
  RunPhase();
  NetworkBattle::GetInstance().Update();
  // Phases are compared as numbers, so the order of their constants matters: those below
  // PHASE_FADE_IN stop here, as does a match whose players have not been made yet.
  if (GetPhase() < PHASE_FADE_IN || !players[0]) return;
  // A line that breaks is told while the match runs, but not over the question whether to give up.
  const bool quiet =
      gameFinished || control->IsShowEndConfirm() || GetPhase() == PHASE_FADE_OUT || !Work().gameSaveData->gameInfo.playing;
  if (!quiet && NetworkBattle::GetInstance().IsLineLost()) {
    // Makes the check above quiet from the next update on; without it the phase would be set again
    // at every tick.
    gameFinished = true;
    return SetPhase(PHASE_NETWORK_BATTLE_DISCONNECTION);
  }
  control->UpdateControlPlayer();
  control->UpdateGameFooter();
  view->UpdateStatusCondition();
}

void Game::OnDestroy() {
  // Undoes the DisableConnect of OnAwake.
  if (Work().network) Work().network->EnableConnect();
  if (Work().assetDownloader) Work().assetDownloader->ShowLoadingIcon();
  NetworkBattle::End();
  EndLesson();
  SetGameSpeed(GameSpeed::Normal);
  Work().localSaveData->Save(true);
  KeepScreenOn(false);
  Playing().enabledPedestalChangeInGame = false;
  for (Characters& characters : Playing().characters) characters.clear();
  for (const auto& teamParam : f_teamParams) {
    teamParam->SyncTotalParam(true);
    teamParam->LockTotalParam(false);
    teamParam->DisableSpecialSkill();
    // While lent, the points lie in the sides of the match state. They are taken back so that the
    // team parameters do not depend on it any longer.
    teamParam->TakeBackPoints();
  }
}

void Game::KeepScreenOn(bool on) {
  const std::pair<int32_t, bool> reasons[] = {{1, Work().localSaveData->config.gameDeviceScreenAutoSleepDisabled},
                                              {4, Work().gameInfo->stageInfo()->IsNetworkBattle()}};
  // Each reason has its own flag, so one can end without the other. With the setting off, a
  // network battle holds flag 4 and releases flag 1; when on is false, both are released.
  for (const auto& [flag, given] : reasons)
    (on && given) ? Work().DisableDeviceScreenAutoSleep(flag) : Work().EnableDeviceScreenAutoSleep(flag);
}

void Game::OnResume() { f_resumed = true; }

void Game::OnPause(bool paused) {
  f_resumed |= !paused;
  // A pause runs at normal speed, and the chosen speed returns with the game.
  SetGameSpeed(paused ? GameSpeed::Normal : Playing().gameSpeed);
}

void Game::OnBackKey() {
  // Whatever asks over the pitch has the key to itself.
  if (Menu::ExistsMenuOnTop(Menu::MenuType::FrontSubScreen)) return;
  // When the cards take a step back, that uses up the key, and the question whether to give up
  // does not appear.
  if (GameFooter* cards = Playing().gameFooter; cards != nullptr && cards->StepBack()) return;
  if (control->IsEnabledEndConfirm()) control->GotoEndConfirm();
}

void Game::RunPhase() {
  switch (GetPhase()) {
    case PHASE_WAIT: return;
    case PHASE_TIPS_OPEN: return TipsOpen();
    case PHASE_FIRST_TURN_SELECT: return FirstTurnSelect();
    case PHASE_LOAD: return Load();
    case PHASE_TIPS_CLOSE: return TipsClose();
    // A resumed match goes straight to the kick-off, without the versus telop, the fall of the
    // characters and the talk.
    case PHASE_FADE_IN: return SetPhase(Playing().gameRestarted ? PHASE_KICKOFF : PHASE_VS);
    case PHASE_FADE_OUT: return FadeOut();
    case PHASE_KICKOFF: return Kickoff();
    case PHASE_TELOP_BEFORE_PLAY: return TelopBeforePlay();
    case PHASE_PLAY: return Play();
    case PHASE_TURN_END_WAIT: return TurnEndWait();
    case PHASE_TIME_OVER:
    case PHASE_TURN_SKIP: return TimeOver();
    case PHASE_GOAL: return goals->Goal();
    case PHASE_HALF_TIME: return goals->EndFirstHalf();
    case PHASE_RESULT: return goals->Result();
    case PHASE_VS: return VS();
    case PHASE_MEDAL_IN: return MedalIn();
    case PHASE_MANAGER_EFFECT: return ManagerCheer();
    // A lesson has no talk, and VS prepares none for it.
    case PHASE_FIRST_CHANGE_MEDAL_TO_FIGURE: return SetPhase(IsTutorial() ? PHASE_KICKOFF : PHASE_MATCH_TALK);
    case PHASE_MATCH_TALK: return Talk();
    case PHASE_HALFTIME_RESULT_OPEN: return goals->HalfTimeResultOpen();
    case PHASE_HALFTIME_RESULT_CLOSE: return goals->HalfTimeResultClose();
    case PHASE_FOUL:
    case PHASE_THREE_FOUL: return goals->Foul();
    case PHASE_TURN_CHANGE: return TurnChange();
    case PHASE_TURN_CHANGE_CLOSE: return TurnChangeClose();
    case PHASE_TURN_CHANGE_SYNC:
      // As long as the wait is on, the phase stays. The argument is true on the first tick only.
      if (!NetworkBattle::GetInstance().WaitForTurnChange(GetPhaseTime() == 0)) SetPhase(PHASE_TURN_CHANGE);
      return;
    case PHASE_FRIEND_BATTLE_END:
    case PHASE_NETWORK_BATTLE_DISCONNECTION:
      if (!NetworkBattle::GetInstance().IsEndConfirmed(GetPhase() == PHASE_FRIEND_BATTLE_END)) return;
      // Read by TipsOpen once the fade is over, so the way out is fade, tips, end connect.
      f_nextPhase = PHASE_END_CONNECT;
      return SetPhase(PHASE_FADE_OUT);
    case PHASE_TURN_CONTINUE: return TurnContinue();
    case PHASE_END_CONNECT: return goals->EndConnect();
    case PHASE_GAME_SET: return goals->GameSet();
    case PHASE_CHANGE_FORMATION:
    case PHASE_ENEMY_CHANGE_FORMATION: return changes->FormationChange();
    case PHASE_CHARACTER_CHANGE:
    case PHASE_ENEMY_CHARACTER_CHANGE: return changes->CharacterChange();
    case PHASE_SWITCH_POSITION:
    case PHASE_ENEMY_SWITCH_POSITION: return changes->SwitchPosition();
    case PHASE_TUTORIAL_CHARACTER_RESET: return changes->TutorialCharacterReset();
    default: return RunContactPhase();
  }
}

// From the first tips to the kick-off

void Game::TipsOpen() {
  // Serves three moments: the start of a match, the way to the end connect, and leaving. Only
  // f_nextPhase tells them apart.
  const bool begins = f_nextPhase == PHASE_FIRST_TURN_SELECT;
  if (Work().loading != nullptr && Work().tips == nullptr) {
    if (begins) Work().tips = AddTask(MakeTask<GameTips>(), Work().main);
    else if (LeavesWithSaying()) Work().tips = AddTask(MakeTask<MaximTips>(), Work().main);
  }
  // The phase is not changed here, so Leave is called again on later ticks until it exits.
  if (f_nextPhase == -1) return Leave();
  if (begins && Work().loading != nullptr) {
    // The loading screen is closed only when the tips are open and can take its place.
    if (!Work().tips->IsOpened()) return;
    Work().loading->Close();
  }
  SetPhase(f_nextPhase);
}

/// The story's map has tips of its own for whoever comes back, and so has a match that follows at once. On a full device tips
/// only ask for room, which nobody needs on his way home.
bool Game::LeavesWithSaying() const {
  const bool again = GetExitCode() == EXIT_CODE_RETRY || GetExitCode() == EXIT_CODE_REPEAT;
  // The category is compared by its order in the enum, so story lessons and whatever stands before
  // them get no saying.
  return !again && Work().gameInfo->stageInfo()->category > StageCategory::Tutorial && SaveData::HasRoomToSave();
}

/// Nobody sees the pitch any more. To take down a match in one frame would hold it up, so all that it is made of goes first, a few
/// at a time.
void Game::Leave() {
  if (GetPhaseTime() == 0) {
    EndLesson();
    taskManager()->DisableUpdate(this);
    // The next match begins at once, and mostly in the same place.
    if (Playing().place && GetExitCode() == EXIT_CODE_RETRY) {
      Playing().place->Hide();
      // Under the main task the place is no longer a child of the game, and the loop below does
      // not take it down.
      Playing().place->SetParentTask(Work().main);
    }
  }
  // What is to be read comes first, and covers the rest.
  if (const Tips* tips = Work().tips; tips != nullptr && !tips->IsOpened()) return;
  const auto leaveOne = [this] {
    for (Characters& characters : Playing().characters) {
      if (characters.empty()) continue;
      // The reference keeps the character alive after pop_back until Exit has been called.
      const engine::Ref<Character> last = characters.back();
      characters.pop_back();
      if (last) last->Exit();
      return true;
    }
    // Reached only when both lists of characters are empty. False means that nothing is left, and
    // then the game itself exits.
    return taskManager()->ExitLastChild(this);
  };
  // What does not fit into this frame's time is left for the next call.
  while (BuildTime::IsLeft()) {
    const BuildTime leaving;
    if (!leaveOne()) return Exit();
    // What they were seen by takes longest, and would all go at the end of the frame.
    graphic()->scene().RunDestructions();
  }
}

void Game::FirstTurnSelect() {
  using ValueType = CharacterParam::ValueType;
  using FirstTurn = NetworkBattle::FirstTurn;
  NetworkBattle& battle = NetworkBattle::GetInstance();
  // The first tick draws. Only a network match stays in this phase and comes here, to wait until
  // both devices agree.
  if (GetPhaseTime() > 0) {
    const FirstTurn answer = battle.WaitForFirstTurn(f_randomSeed);
    // Back to the start of the phase for another draw.
    if (answer == FirstTurn::Drawn) return SetPhaseTime(0);
    if (answer == FirstTurn::Reversed) {
      // The points belong to a side of the match, not to a team's parameters. So they are taken
      // back before the swap and lent again to the side each team now has.
      for (const auto& teamParam : f_teamParams) teamParam->TakeBackPoints();
      std::swap(f_teamParams[0], f_teamParams[1]);
      for (const Team team : {Team::Left, Team::Right}) GetTeamParam(team)->LendPoints(Match().side(team).points);
    }
    return answer == FirstTurn::Awaited ? void() : SetPhase(PHASE_LOAD);
  }
  // From here on every draw counts.
  if (Tips* tips = Work().tips) tips->StopRandomStir();
  TurnState& turn = Match().turn;
  // In a story the player begins.
  if (Work().gameInfo->IsPlayingStory() && !IsTutorial()) f_forcedFirstTeam = Team::Left;
  turn.firstPlayTeam = f_forcedFirstTeam;
  if (f_forcedFirstTeam == Team::None) {
    const auto Sum = [&](Team team, ValueType type) { return GetTeamParam(team)->CalcCaracterParamValueTotal(type); };
    const Team mine = Playing().myTeam, theirs = Turns::Opponent(mine);
    // With first-turn totals of 10 against 5 and no second-turn rates, the chance is 50 + 10 - 5 =
    // 55 and wins against draws up to 54. A chance of 0 or less never wins, and one above every
    // possible draw always does.
    const int32_t chance = 50 + Sum(mine, ValueType::FirstTurnRate) - Sum(mine, ValueType::SecondTurnRate) -
                           Sum(theirs, ValueType::FirstTurnRate) + Sum(theirs, ValueType::SecondTurnRate);
    turn.firstPlayTeam = chance > Random::NextInt(100, 0) ? mine : theirs;
  }
  if (!Playing().networkPlayed) return SetPhase(PHASE_LOAD);
  // The phase does not change here; the answer is read on the following ticks.
  battle.OfferFirstTurn(f_randomSeed);
}

void Game::TipsClose() {
  if (const TutorialPlayer* tutorial = Screens().tutorialPlayer; tutorial != nullptr && tutorial->IsLoading()) return;
  if (Tips* tips = Work().tips) {
    // Close is called once. The phase then holds until the tips are gone.
    if (!tips->IsClosing()) tips->Close(true);
    return;
  }
  // No screen after the match shall take them for its own.
  Work().tips = nullptr;
  SOUND::BGM().STOP(MUSIC_FADE_TIME);
  places->SyncRigidbodyToFieldObject(true);
  // Its lesson, which has been read by now, may have said who begins.
  if (f_forcedFirstTeam != Team::None) Match().turn.firstPlayTeam = f_forcedFirstTeam;
  // Lays out a fresh half. ResumeMatch writes the saved match over it and therefore has to come
  // later.
  Reset();
  OnGameStarted();
  if (Playing().gameRestarted) ResumeMatch();
  for (const Team team : {Team::Left, Team::Right}) pools->ApplyMaxTTP(team);
  GameResources::LoadLater(this);
  SetPhase(PHASE_FADE_IN);
}

void Game::ResumeMatch() {
  // The pools hold what the formation of the snapshot lets them.
  for (const Team team : {Team::Left, Team::Right}) changes->ResetPlacementFieldPosition(team);
  savePoints->RestoreMatch(*Work().gameSaveData);
  // Asked only after RestoreMatch, which brings back the saved state of the match.
  if (GetHalf() == Half::Second) {
    ReverseEnds();
    Hud().MoveToBirdsEye(true);
  }
  TurnState& turn = Match().turn;
  // A saved active team is kept only for a special move that is taken up again; in other cases it
  // is the team whose turn it is.
  if (!IsSpecialMoveRestored() || turn.activeTeam == Team::None) turn.activeTeam = GetPlayingTeam();
  // Not one play and no change of turn yet, so the kick-off is still to come. After a goal that
  // was being celebrated it is due again.
  const bool begins = turn.playCount == 0 && turn.turnChangeCount == 0 && places->IsPassStartRuleEnabled();
  if (begins || savePoints->GetRestorePhase() == PHASE_GOAL_PERFORMANCE_PLAY) {
    places->ResetField(FieldResetType::PassStart);
    goalKickOff = true;
  } else {
    // The kick-off has long been taken: nobody waits for its ball.
    places->restartField = false;
    for (const engine::Ref<Player>& player : players) player->SetPassReceivedCharacter(nullptr);
  }
  view->UpdateKizunaSpurt();
}

void Game::VS() {
  // In the second half this phase is only passed through: the manager appears instead, unless
  // managers are prohibited.
  if (GetHalf() == Half::Second) {
    return SetPhase(IsProhibition(Define::Prohibition::Manager) ? PHASE_KICKOFF : PHASE_MANAGER_EFFECT);
  }
  if (GetPhaseTime() == 0) {
    GameSaveData& saveData = *Work().gameSaveData;
    // Without a game ID there is no record to mark as started.
    if (saveData.gameInfo.gameID != -1) {
      saveData.gameInfo.gameStarted = true;
      saveData.Save(true);
    }
    SOUND::JINGLE().PLAY(Define::Jingle::VSTelop);
    Hud().PlayTelop(TelopType::VS);
    return IsTutorial() ? void() : CreateMatchTalk();
  }
  if (!Hud().IsTelopPlaying() || Hud().IsCardRead()) SetPhase(PHASE_MEDAL_IN);
}

/// Where the captain is not on the pitch, the keeper speaks for the team.
void Game::CreateMatchTalk() {
  std::array<int32_t, 2> speakerIDs{-1, -1};
  for (const Team team : {WorkArea::GetMyTeam(), WorkArea::GetEnemyTeam()}) {
    TeamEntity& teamEntity = *GetTeamParam(team)->teamEntity;
    const Character* captain = SearchCharacter(team, teamEntity.captainID);
    // The keeper is written into the team as its captain, so the change outlasts the talk. Without
    // a keeper either, the speaker stays -1.
    if (captain == nullptr && (captain = GetGoalKeeper(team)) != nullptr) teamEntity.captainID = captain->GetID();
    if (captain == nullptr) continue;
    const CharacterInfo& info = *captain->GetCharacterInfo();
    // Index 0 is the player's own team, whichever side it plays on. A character without a base ID
    // speaks under its own ID.
    speakerIDs[team == WorkArea::GetMyTeam() ? 0 : 1] = info.baseID != 0 ? info.baseID : info.ID;
  }
  Hud().PrepareTalk(speakerIDs[0], speakerIDs[1]);
}

void Game::Talk() {
  if (Hud().IsTalkShown()) return;
  Hud().MoveToBirdsEye();
  Hud().Announce(AnnouncerType::KickOff);
  Hud().Say(Define::AnnouncerVoice::FirstTurn);
  SetPhase(PHASE_KICKOFF);
}

/// At the yell both sides get back what their managers give them.
void Game::ManagerCheer() {
  if (GetPhaseTime() == 0) {
    f_managerCheered = false;
    return Hud().ShowManager();
  }
  // The flag lets the effect happen once, though the manager may be heard over many ticks. The
  // phase also cannot end before it.
  if (!f_managerCheered && Hud().IsManagerHeard()) {
    f_managerCheered = true;
    ManagerEvent::OnHalfTimeManagerEffect();
  }
  if (f_managerCheered && !Hud().IsManagerShown()) SetPhase(PHASE_KICKOFF);
}

void Game::MedalIn() {
  if (GetPhaseTime() == 0) {
    return EachCharacter([](Character& character) {
      character.Show();
      character.Fall();
    });
  }
  // One character still in the air is enough to make this false. The game is saved only after all
  // have landed and the view is still.
  bool fallen = true;
  EachCharacter([&](const Character& character) { fallen &= character.IsFallen(); });
  if (!fallen || Hud().IsViewMoving()) return;
  savePoints->SaveGameData();
  SetPhase(PHASE_FIRST_CHANGE_MEDAL_TO_FIGURE);
}

void Game::Kickoff() {
  if (GetPhaseTime() == 0) {
    // An exchange that is taken up again is already under way, so the bars are not opened, the
    // world is not started and nobody is chosen for items.
    if (!IsSpecialMoveRestored()) {
      Hud().Open(MatchBar::Score);
      Hud().Open(MatchBar::Cards);
      view->ShowTrailEffects();
      // In a match that goes on all have come to rest: those who touch would only push each other away.
      ballPlay->EnableWorld(!Playing().gameRestarted);
      ChangeItemGetCharacter(GetPlayingTeam());
    }
    Hud().OnKickOff();
    SOUND::SE().PLAY(Define::SE::CheerMatch);
    return Hud().PlayTelop(TelopType::KickOff);
  }
  // Whistle, music and game speed wait for the telop to end.
  if (Hud().IsTelopPlaying()) return;
  SOUND::SE().PLAY(Define::SE::Whistle);
  PlayMusic();
  SetGameSpeed(Playing().gameSpeed);
  if (GetHalf() == Half::First) {
    for (const engine::Ref<Player>& player : players) player->ChangeScene(PlayerScene::GameStart, false);
  }
  if (goalKickOff) pools->ResetGoalOhajikiPoint();
  // A resumed match goes on with the phase of its save, any other with a change of turn.
  SetPhase(Playing().gameRestarted ? savePoints->GetRestoreStartPhase() : PHASE_TURN_CHANGE);
  // Has to be last: RestoreExchange clears gameRestarted, on which both this test and the choice
  // of phase above depend.
  if (IsSpecialMoveRestored()) RestoreExchange();
}

bool Game::IsSpecialMoveRestored() const {
  return Playing().gameRestarted && IsSpecialMoveRestorePhase(savePoints->GetRestorePhase());
}

void Game::RestoreExchange() {
  // Its turn has begun already, and may go on with another play.
  MatchState& match = Match();
  match.turn.turnStarted = true;
  // The turn's start is set to the present game time, so time spent before the save does not count
  // towards it.
  match.clock.startGameTimeMicroseconds = match.clock.gameTimeMicroseconds;
  ballPlay->ResetBallInGoal();
  f_enemyPenaltyArea = Playing().field->GetPenaltyArea(GetNotPlayingTeam());
  ballPlay->EnableWorld(false);
  // From here on IsSpecialMoveRestored is false, and the match runs like one that was never
  // interrupted.
  Playing().gameRestarted = false;
}

void Game::PlayMusic() {
  const GameInfo& gameInfo = *Work().gameInfo;
  const bool first = GetHalf() == Half::First;
  // The first match wins: a ranking boss has its own music in both halves, then come the forms
  // other than a plain match, and only a plain match changes its music with the half.
  const Define::BGM music = gameInfo.stageInfo()->category == StageCategory::RankingBoss         ? Define::BGM::RankingRivalBattle
                            : gameInfo.formMatchInfo.type != Define::FormMatchType::Match ? Define::BGM::Battle
                            : first                                                       ? Define::BGM::MatchFirstHalf
                                                                                          : Define::BGM::MatchSecondHalf;
  // Only the fresh start of a match begins without a fade.
  SOUND::BGM().PLAY(music, first && !Playing().gameRestarted ? 0 : MUSIC_FADE_TIME, true);
}

void Game::Reset() {
  NetworkBattle::GetInstance().OnHalfBegan();
  const GameInfo& gameInfo = *Work().gameInfo;
  // The clock is set for the current half, so the half must have been changed before Reset is
  // called.
  Clocks::StartHalf(Match().clock, GetHalf(), gameInfo.formMatchInfo, gameInfo.victoryConditionInfo);
  places->ResetField(places->IsPassStartRuleEnabled() ? FieldResetType::PassStart : FieldResetType::Default);
  view->SetViewMode(ViewMode::Figure, true);
  // Against another person the player may begin on the other side.
  view->ReflectCameraDirectionToFieldObject();
  view->InitGameCameraAngle();
}

/// Before its first play, in a few stages: the game can play the player's side.
void Game::TeachAutoMode() {
  constexpr int32_t STAGE_IDS[] = {290010101, 290040101, 290070101};
  TutorialPlayer* tutorial = Screens().tutorialPlayer;
  const bool begins = GetHalf() == Half::First && Clocks::GameTime(Match().clock) == 0;
  // The lesson can only start on the first tick of the phase, at game time 0, and for a player who
  // has not had it.
  if (GetPhaseTime() == 0 && tutorial != nullptr && begins && !TutorialPlayer::PlayedTutorial(TUTORIAL::TYPE::AUTO_MODE) &&
      std::ranges::find(STAGE_IDS, Work().gameInfo->stageInfo()->ID) != std::end(STAGE_IDS)) {
    tutorial->Play(TUTORIAL::TYPE::AUTO_MODE);
  }
  // Goes on to play in the same tick if no lesson has started; otherwise waits until it is over.
  if (tutorial == nullptr || !tutorial->IsPlaying()) SetPhase(PHASE_PLAY);
}

/// Leaves the match before its end.
void Game::FadeOut() {
  Wipe* wipe = Work().wipe;
  if (GetPhaseTime() == 0) {
    SOUND::SE().STOP_ALL(MUSIC_FADE_TIME);
    // The clean-up is done once, on the first tick. Callers must have set f_nextPhase, since the
    // tips that follow lead there.
    CleanUp();
    if (wipe != nullptr) wipe->FadeOut(Wipe::PlayTime::LittleFast);
  } else if (wipe == nullptr || !wipe->IsPlaying()) {
    SetPhase(PHASE_TIPS_OPEN);
  }
}

void Game::Retire() {
  // Also keeps a line that breaks from now on from being reported.
  gameFinished = true;
  f_nextPhase = PHASE_END_CONNECT;
  SetPhase(PHASE_FADE_OUT);
}

bool Game::IsGameCleared() const { return goals->IsGameCleared(); }
void Game::TransitionToGameClear() { goals->TransitionToGameClear(); }

/// The result has the same codes.
void Game::EndResult(int32_t exitCode) {
  if (exitCode == EXIT_CODE_PLAYEND || exitCode == EXIT_CODE_PLAYEND_HOME) {
    SOUND::BGM().PLAY(Choices().lastHomePlayedBGM, 2, true);
  } else {
    SOUND::SE().STOP_ALL(2);
    SOUND::BGM().PLAY(Define::BGM::Trekkal, 2, true);
  }
  // Set before the tips open, because LeavesWithSaying and Leave read it to see whether another
  // match follows.
  SetExitCode(exitCode);
  f_nextPhase = -1;
  SetPhase(PHASE_TIPS_OPEN);
}

// Sides

TeamParam* Game::GetTeamParam(Team team) const {
  // Team::None has no place in the array, so it gives null, and callers have to expect that.
  return team == Team::None ? nullptr : f_teamParams[static_cast<size_t>(+team)].get();
}

Player* Game::GetPlayer(Team team) const {
  return team == Team::None ? nullptr : players[static_cast<size_t>(+team)].get();
}

Player* Game::GetPlayer(PlayTurn playTurn) const {
  TurnState turn = Match().turn;
  // Works on a copy: it asks which team would play in that turn without touching the match.
  turn.playTurn = playTurn;
  return GetPlayer(Turns::PlayingTeam(turn));
}

Player* Game::GetActivePlayer() const { return GetPlayer(Match().turn.activeTeam); }

std::shared_ptr<CharacterEntity> Game::GetCharacterEntity(Team team, int32_t characterID) const {
  const TeamParam* teamParam = GetTeamParam(team);
  if (teamParam == nullptr) return nullptr;
  const auto found = std::ranges::find_if(teamParam->characterEntities, [&](const std::shared_ptr<CharacterEntity>& member) {
    // Places in the list may be empty, hence the test for null. Null is also the answer when
    // nobody has the ID.
    return member != nullptr && member->ID() == characterID;
  });
  return found == std::end(teamParam->characterEntities) ? nullptr : *found;
}

int32_t Game::GetNumTeamMembers(Team team, Member targetMember) const {
  const TeamParam* teamParam = GetTeamParam(team);
  if (teamParam == nullptr || teamParam->teamEntity == nullptr) return 0;
  // Substitutes stand behind the main members in one array. Sub starts at the first of them, Main
  // stops before them, and any other value covers both. An ID of -1 is a free place and is not
  // counted.
  const int32_t first = targetMember == Member::Sub ? Define::TEAM_MEMBER_NUM_MAIN : 0;
  const int32_t last = targetMember == Member::Main ? Define::TEAM_MEMBER_NUM_MAIN : Define::TEAM_MEMBER_NUM;
  int32_t count = 0;
  for (int32_t i = first; i < last; ++i) count += teamParam->teamEntity->memberIDs[i] != -1 ? 1 : 0;
  return count;
}

void Game::AddUnusableCharacterIDList(int32_t characterID) {
  // An ID already in the list is not added again.
  if (std::ranges::find(f_unchangeableCharacterIDs, characterID) != f_unchangeableCharacterIDs.end()) return;
  f_unchangeableCharacterIDs.push_back(characterID);
}

void Game::DebugResetGame() {
  if (Player* active = GetActivePlayer()) active->CancelControl({});
  // After the fade this leads through the tips to Leave, where the retry code keeps the place for
  // the next match.
  f_nextPhase = -1;
  SOUND::BGM().STOP();
  SOUND::SE().STOP_ALL(0);
  SetExitCode(EXIT_CODE_RETRY);
  SetPhase(PHASE_FADE_OUT);
}

}  // namespace Orvane
