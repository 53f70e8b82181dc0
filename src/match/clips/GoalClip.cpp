/*
 * Plays a goal clip from its master data. The director looks the data up by ID, hands out the
 * roles, and on loading creates a player and gives it the data, the cast and the direction. The
 * player derives its prefab and timeline names from the data, then turns the scene, sets up camera
 * and effects and hooks the figures. Both hold a pointer to the same GoalClipInfo, whose goal
 * status decides rotation, mirroring and the net sound. SetData has to run before the player's
 * other methods, which read that pointer unchecked.
 */
#include "match/clips/GoalClip.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/CameraEffects.h"
#include "graphics/DepthOfFieldCameraEffect.h"
#include "graphics/DepthOfFieldLegacyCameraEffect.h"
#include "graphics/Model.h"
#include "masterdata/Data.h"
#include "match/clips/BaseClipSound.h"
#include "match/core/Turns.h"
#include "ui/Wipe.h"

namespace Orvane {

using Define::Direction;
using Define::GoalTimeStatus;

// An unknown ID leaves `f_goalClipInfo` null: no roles are handed out and OnLoad creates no
// player. `f_captureWipeEnabled` is inherited, so it is set in the body rather than in the
// initializer list.
GoalClipDirector::GoalClipDirector(int32_t goalClipID, GameTeam team, Figures characterFigureList, Direction direction,
                                   bool captureWipeEnabled, CallbackMethod onStartCallbackMethod,
                                   CallbackMethod onEndCallbackMethod)
    : BaseClipDirector(goalClipID, team, std::move(characterFigureList), direction, std::move(onStartCallbackMethod),
                       std::move(onEndCallbackMethod)),
      f_goalClipInfo(Data::GetGoalClipInfo(goalClipID)) {
  f_captureWipeEnabled = captureWipeEnabled;
  if (f_goalClipInfo != nullptr) SetActorInfos(*f_goalClipInfo, f_goalClipInfo->numOfPlayingActors);
}

void GoalClipDirector::OnAwake() {
  BaseClipDirector::OnAwake();
  SetName("GoalClipDirector");
}

// SetData goes before Load because it fills in the prefab and timeline names as well as the cast.
void GoalClipDirector::OnLoad() {
  if (f_goalClipInfo == nullptr) return;
  auto* player = AddTask(MakeTask<GoalClipPlayer>());
  player->SetWipe(f_wipe);
  player->SetData(*f_goalClipInfo, f_mainCharacterFigureList, f_subCharacterFigureList, f_direction);
  player->Load();
  f_clipPlayer = player;
  f_skipEnabled = false;
}

// The master data has one flag for the goal of the scoring team and one for the opponent's, so a
// clip can hide a goal that would be in the way.
void GoalClipDirector::OnClipPlayStart() {
  SetGoalShown(f_team, f_goalClipInfo->shownGoalOfMainTeam);
  SetGoalShown(Turns::Opponent(f_team), f_goalClipInfo->shownGoalOfSubTeam);
}
// Counterpart of OnClipPlayStart, which may have left a goal hidden.
void GoalClipDirector::OnClipPlayEnd() { ShowGoals(); }

// The player

void GoalClipPlayer::SetData(const GoalClipInfo& goalClipInfo, const Figures& mainCharacterFigureList,
                             const Figures& subCharacterFigureList, Direction direction) {
  // Kept as a pointer, so the master data must outlive the player; the figure lists are copied.
  f_goalClipInfo = &goalClipInfo;
  f_playMode = PlayMode::Hold;
  f_direction = direction;
  f_mainCharacterFigureList = mainCharacterFigureList;
  f_subCharacterFigureList = subCharacterFigureList;
  // A file ID of 12 gives "game_goal_12" and "timeline_game_goal_12", so both assets must carry
  // the same number.
  const std::string number = engine::ToText(goalClipInfo.fileID);
  f_prefabNameRootEffect = "ModelPrefabs/Games/Goals/game_goal_" + number;
  f_timelineName = "Timelines/Games/Goals/timeline_game_goal_" + number;
}

void GoalClipPlayer::CreateRootEffect() {
  BaseClipPlayer::CreateRootEffect();
  if (f_clipRootEffect == nullptr) return;
  // Playing upwards turns the scene by 180 degrees, and an own goal reverses that: upwards with an
  // own goal gives 0, downwards with an own goal gives 180.
  const bool up = f_direction == Direction::BottomToTop, own = f_goalClipInfo->goalTimeStatus == GoalTimeStatus::OwnGoal;
  f_clipRootEffect->SetRotation({0, up != own ? 180.0f : 0.0f, 0});
  // Seen from the other end, the ball still comes in from the same side.
  if (f_goalClipInfo->goalTimeStatus == GoalTimeStatus::GoalMoment && !up) f_clipRootEffect->SetScale({-1, 1, 1});
}

void GoalClipPlayer::CreatePlayCamera() {
  BaseClipPlayer::CreatePlayCamera();
  if (f_camera == nullptr) return;
  // Drops the layers set so far, so that the camera draws just the ones listed here.
  // RENDER_LAYER_FIGUREVIEW must stay in the list, since HookCharacters puts the actors on it.
  f_camera->ClearRenderLayer();
  for (const int32_t layer : {Define::RENDER_LAYER_3D, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_CHARACTER,
                              Define::RENDER_LAYER_BG, Define::RENDER_LAYER_GROUND, Define::RENDER_LAYER_FIGUREVIEW})
    f_camera->AddRenderLayer(layer);
}

// The values are set after the base method has run, so they are not replaced by its own. An effect
// that the camera lacks is passed over.
void GoalClipPlayer::CreateCameraEffect(Camera& camera) {
  if (auto* legacy = camera.GetEffect<DepthOfFieldLegacyCameraEffect>()) legacy->SetEnabled(false);
  BaseClipPlayer::CreateCameraEffect(camera);
  if (auto* lens = camera.GetEffect<DepthOfFieldCameraEffect>()) {
    lens->focalSize = 0.08f;
    lens->aperture = 0.63f;
  }
  if (auto* bloom = camera.GetEffect<BloomCameraEffect>()) {
    bloom->threshold = 0.4f;
    bloom->intensity = 0.5f;
    bloom->blurSize = 3;
    bloom->blurIterations = 2;
    bloom->resolution = BaseCameraEffect::Resolution::Eighth;
  }
}

// Passes a layer of its own, which takes precedence over the layer of the hook in the effect.
void GoalClipPlayer::HookCharacters() {
  EachActor(true, [this](int32_t, Define::ActorType type, int32_t number) {
    if (CharacterFigure* figure = FigureOf(type, number))
      HookCharacter(*figure, type, number, number, Define::RENDER_LAYER_FIGUREVIEW);
  });
}

void GoalClipPlayer::WipeFadeIn() {
  if (f_wipe != nullptr) f_wipe->FadeIn(Wipe::PlayTime::EvenFast, Wipe::Type::ScreenCapture);
}

// The first update of the phase starts the wipe and returns; later ones wait until it has finished
// before cleaning up. Without a wipe there is nothing to start, and the first update can already
// move on.
void GoalClipPlayer::_FadeOut() {
  if (GetPhaseTime() == 0 && f_wipe != nullptr) return BlankWipe();
  if (!IsWipePlaying()) SetPhase(PHASE_CLEAN_UP);
}

// The arguments play no part: the event means the ball in the net, which is heard in GoalMoment
// clips alone. The plus sign turns the enum into its number.
void GoalClipPlayer::OnPlaySound(SoundType, SoundClip) {
  if (f_goalClipInfo->goalTimeStatus == GoalTimeStatus::GoalMoment) f_baseClipSound->PlaySE(+Define::SE::GoalNet);
}

// Parameters that arrive outside the play phase are dropped, so no sound starts once the clip is
// fading out. `value` is the number of the sound effect for both labels.
void GoalClipPlayer::OnReceiveParam(Label label, int32_t value) {
  if (GetPhase() != PHASE_PLAY) return;
  if (label == LABEL_SOUND) f_baseClipSound->PlaySE(value);
  // Stops the effect wherever it was started, as it asks the shared SE player by sound and not by
  // channel.
  if (const auto sound = static_cast<Define::SE>(value); label == LABEL_SOUND_MUTE && SOUND::SE().IS_PLAYING(sound))
    SOUND::SE().STOP(sound);
}

}  // namespace Orvane
