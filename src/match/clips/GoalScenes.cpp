/*
 * Runs the two scenes that follow a goal: the goal itself and the way it is taken. Play of either
 * scene chooses a clip ID and calls Begin, which stops the match clock and enters the play phase.
 * The first update in that phase creates a GoalClipDirector, and later ones wait for it to exit
 * before going idle. The start and end callbacks hide and restore the surroundings of the match.
 * The performance also handles the music, the jingle and the points for the goal.
 */
#include "match/clips/GoalScenes.h"

#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Figures.h"
#include "match/clips/GoalClip.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GamePlaces.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/play/ZqRigidBody.h"

#include <limits>

namespace Orvane {

namespace {

constexpr int32_t RANDOM_MAX = std::numeric_limits<int32_t>::max();
/// Each kind of shot has three clips in a row.
constexpr std::array<int32_t, 3> GOAL_CLIP_IDS{401, 501, 601};
// Must match the number of clips in each row, as it bounds the random variant.
constexpr uint32_t CLIP_NUM = 3;
constexpr float MUSIC_FADE_TIME = 0.2f, JINGLE_FADE_TIME = 0.3f;

}  // namespace

// Stores the address of the character, which must outlive the scene. The fields are set before the
// phase, because OnUpdate reads them as soon as the play phase begins.
void GoalScene::Begin(const Character& scoredCharacter, GameTeam scoredTeam, int32_t goalClipID) {
  f_scoredCharacter = &scoredCharacter;
  f_scoredTeam = scoredTeam;
  f_goalClipID = goalClipID;
  Match().clock.started = false;
  SetPhase(PHASE_PLAY);
}

void GoalScene::OnUpdate() {
  if (GetPhase() != PHASE_PLAY) return;
  // Any update after the first one of the phase merely watches the director, so it is created once
  // per Begin.
  if (GetPhaseTime() > 0) {
    if (f_goalClipDirector == nullptr || f_goalClipDirector->IsExited()) SetPhase(PHASE_IDLE);
    return;
  }
  using Callback = BaseClipDirector::CallbackMethod;
  const Game& game = *Playing().game;
  // The direction comes from the team of the character who shot, while the main actors come from
  // the team that gets the goal. In an own goal these differ, and GoalClipPlayer turns the scene
  // round to make up for it.
  f_goalClipDirector = AddTask(MakeTask<GoalClipDirector>(
      f_goalClipID, f_scoredTeam, GetActors(), Game::GetDirectionOfTeam(game.GetHalf(), f_scoredCharacter->GetTeam()),
      IsCovered(), Callback::Weak(this, [this] { OnGoalPerformanceClipStarted(); }),
      Callback::Weak(this, [this] { OnGoalPerformanceClipEnded(); })));
}

void GoalScene::Prepare(GameClipType clipType) const {
  Game& game = *Playing().game;
  game.view->HideUnnecessaryObjectsForClipPlayback(clipType);
  game.view->HideTrailEffects();
  game.ResetMovieGameSpeed();
}

// The goal itself

void GoalMoment::Play(const Character& scoredCharacter, GameTeam scoredTeam, ShootType shootType) {
  // Drawn from the match's own random source. The remainder is 0 to 2, so a shot type of 1 with
  // variant 2 plays clip 501 + 2 = 503.
  const auto variant = static_cast<uint32_t>(Match().random.NextInt(RANDOM_MAX, 0)) % CLIP_NUM;
  Begin(scoredCharacter, scoredTeam, GOAL_CLIP_IDS[static_cast<size_t>(+shootType)] + static_cast<int32_t>(variant));
}

// Gives the ball back to the match: offset cleared, normal mode, physics running again. The view
// then returns to the ball before the hidden objects are shown.
void GoalMoment::OnGoalPerformanceClipEnded() {
  Game& game = *Playing().game;
  Ball& ball = *Playing().ball;
  ball.SetPositionOffset({});
  ball.SetMode(BallMode::Normal);
  ball.body().simulated = true;
  Hud().StopShake();
  Hud().FocusVertical(ball, 0, true);
  game.view->ShowUnnecessaryObjectsForClipPlayback(GameClipType::GoalMoment);
}

// How it is taken

bool GoalPerformance::IsOwnGoal() const { return f_scoredTeam != f_scoredCharacter->GetTeam(); }

// The order of the tests matters: an own goal comes first, whichever side it helps, then a scorer
// outside the player's team, and the size counts only for the player's own scorers.
int32_t GoalPerformance::ChooseClip(const Character& scorer) const {
  if (f_scoredTeam != scorer.GetTeam()) return GOAL_CLIP_ID_SCORED_MY_ONWGOAL;
  // The lowest bit picks one of two neighbouring IDs, so the second enemy clip must directly
  // follow the first.
  if (!Playing().game->ExistsCharacterInMyTeam(&scorer))
    return GOAL_CLIP_ID_SCORED_ENEMY_NORMAL_1 + (Random::NextInt(RANDOM_MAX, 0) & 1);
  switch (scorer.GetCharacterInfo()->figureInfo->sizeType) {
    case Define::CharacterSizeType::Midium: return GOAL_CLIP_ID_SCORED_MY_CHARA_SIZE_MIDIUM;
    case Define::CharacterSizeType::Large:
    case Define::CharacterSizeType::ExtraLarge: return GOAL_CLIP_ID_SCORED_MY_CHARA_SIZE_LARGE;
    default: return GOAL_CLIP_ID_SCORED_MY_CHARA_SIZE_SMALL;
  }
}

void GoalPerformance::Play(const Character& scoredCharacter, GameTeam scoredTeam) {
  // Needed before Begin, although Begin sets it too: ChooseClip is evaluated as an argument first
  // and compares this team with the scorer's.
  f_scoredTeam = scoredTeam;
  Begin(scoredCharacter, scoredTeam, ChooseClip(scoredCharacter));
  f_goalJingleChannel = -1;
  // Own goals get a single sound effect; the music plays on and the jingle channel stays -1.
  if (IsOwnGoal()) {
    SOUND::SE().PLAY(Define::SE::EmotionShockPiano);
    return;
  }
  MuteMusic(true);
  // Relies on the order of the IDs: the clips for the player's own scorers must lie below the
  // first enemy one.
  const bool conceded = f_goalClipID >= GOAL_CLIP_ID_SCORED_ENEMY_NORMAL_1;
  f_goalJingleChannel = SOUND::JINGLE().PLAY(conceded ? Define::Jingle::LostPoint : Define::Jingle::Goal);
}

// Offers the figures of both sides as candidates, skipping empty places; casting the roles is left
// to the director.
GoalScene::Figures GoalPerformance::GetActors() const {
  Figures figures;
  for (const auto& side : Playing().characters)
    for (const Character* character : side)
      if (character != nullptr) figures.emplace_back(character->GetFigure());
  return figures;
}

// The flag remembers whether the music is still down, so that OnDestroy can bring it back.
void GoalPerformance::MuteMusic(bool muted) {
  f_musicMuted = muted;
  SOUND::BGM().VOLUME_MUTE_SET(muted ? 0 : 1, MUSIC_FADE_TIME);
}

// Covers a scene that is destroyed before its clip ends; otherwise the music would stay silent.
void GoalPerformance::OnDestroy() {
  if (f_musicMuted) MuteMusic(false);
}

void GoalPerformance::OnUpdate() {
  GoalScene::OnUpdate();
  // Forgets the channel once the jingle has finished, so that the end of the clip does not try to
  // stop it.
  if (f_goalJingleChannel != -1 && !SOUND::JINGLE().IS_PLAYING(f_goalJingleChannel)) f_goalJingleChannel = -1;
}

void GoalPerformance::OnGoalPerformanceClipStarted() {
  Prepare(GameClipType::GoalPerformance);
  Playing().game->view->ResetCharacterPose(GameTeam::None);
}

void GoalPerformance::OnGoalPerformanceClipEnded() {
  Game& game = *Playing().game;
  game.view->SetViewMode(GameViewMode::Figure, true);
  game.view->ShowUnnecessaryObjectsForClipPlayback(GameClipType::GoalPerformance);
  game.places->ResetFieldGoalAfter();
  Hud().MoveToBirdsEye(true);
  MuteMusic(false);
  // An own goal earns nobody TTP. For other goals the recovery value is added to what is already
  // pending, not put in its place.
  if (!IsOwnGoal()) {
    TeamPoints& points = Match().side(f_scoredTeam).points;
    points.SetAddTTP(points.addTTP() + (*Match().defines)[Define::ParamType::TTPRecoveryValueOfGoal]);
  }
  // Who is in a hurry hears no more than what has been seen.
  if (game.IsGameSpeedUpped() && f_goalJingleChannel != -1) SOUND::JINGLE().STOP(f_goalJingleChannel, JINGLE_FADE_TIME);
  // At normal speed the jingle rings on after the clip; the scene just stops keeping track of it.
  f_goalJingleChannel = -1;
}

}  // namespace Orvane
