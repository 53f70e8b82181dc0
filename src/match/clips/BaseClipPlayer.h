#pragma once

#include "framework/DefineTypes.h"
#include "match/clips/TimelinePlayer.h"
#include "match/show/FieldShadow.h"

#include <array>
#include <string>
#include <vector>

namespace Orvane {

class BaseClipSound;
class Camera;
class GraphicObject;
class MenuSprite;
class Model;
class Wipe;

/// Plays one clip: loads what it shows, lends itself the figures that act, leads all of them by a timeline, gives the
/// figures back and ends. Subclasses name the files and the actors. What is missing is not shown, and holds nothing up.
class BaseClipPlayer : public Task {
 public:
  using Label = TimelinePlayer::Label;
  using PlayMode = TimelinePlayer::PlayMode;
  using SoundType = TimelinePlayer::SoundType;
  using SoundClip = TimelinePlayer::SoundClip;
  using Figures = std::vector<engine::Ref<CharacterFigure>>;
  using HookPoint = CharacterFigure::HookPoint;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1, PHASE_PLAY_PENDING = 2, PHASE_PLAY_START = 3, PHASE_FADE_IN = 4,
                           PHASE_PLAY = 5, PHASE_FADE_OUT = 6, PHASE_CLEAN_UP = 7;
  static constexpr const char* PREFAB_NAME_EFFECT_LINEWORK = "MenuPrefabs/Effects/effect_linework_0";
  static constexpr const char* PREFAB_NAME_PLANE_SPRITE = "MenuPrefabs/Effects/effect_plane_sprite";
  /// Parts of the root effect, and words of timelines, by the actor's number.
  static constexpr const char *CHARACTER_HOOK_NAME_PLAYER = "null_player_", *CHARACTER_HOOK_NAME_ENEMY = "null_enemy_";
  static constexpr std::string_view LABEL_CHARACTER = "player_", LABEL_ENEMY = "enemy_";

  void Load() { SetPhase(PHASE_LOAD); }
  /// Waits for `Play`.
  bool IsReady() const { return GetPhase() == PHASE_PLAY_PENDING; }
  virtual void Play();
  /// As soon as it is seen.
  void Skip() { f_skipped = true; }
  bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }
  virtual void SetWipe(Wipe* wipe);
  void SetPlayMode(PlayMode playMode) { f_playMode = playMode; }
  // In ticks.
  int32_t GetTime() const { return f_timelinePlayer ? f_timelinePlayer->GetTime() : 0; }
  int32_t GetDuration() const { return f_timelinePlayer ? f_timelinePlayer->GetDuration() : 0; }

  using Task::Exit;
  void Exit() override;
  void OnAwake() override;
  void OnUpdate() override;

 protected:
  // The actors' roles, as many as the clip has.
  virtual int32_t GetNumOfPlayingActors() const = 0;
  virtual Define::ActorType GetActorType(int32_t index) const = 0;
  /// What the clip's record names for that mark of the timeline.
  virtual int32_t GetSeSoundID(int32_t index) const { return f_seSound.ID; }

  // Building
  virtual void OnLoad() {}
  virtual void OnLoaded() {}
  virtual void CreateRootEffect();
  virtual void CreatePlayCamera();
  virtual void CreateCameraEffect(Camera& camera);
  /// The first place of an actor, where lenses focus.
  engine::SceneObject* FindFirstHook() const;
  virtual void CreateEffectTelop();
  virtual void CreatePlaneSprite();
  virtual void CreateSubSprite() {}

  // Playing
  virtual void BindObjects();
  virtual void OnPlayTimeline() {}
  virtual void _FadeOut();
  virtual void WipeFadeIn();
  virtual void WipeFadeOut();
  bool IsWipePlaying() const;
  /// The last picture stays as a still, which the director lets fade.
  void BlankWipe();
  void StopSkippedSounds();
  virtual void OnCleanUp() {}

  // Figures
  /// One who acts twice needs a double.
  virtual void CreateCopyFigure(Figures& figures, Figures& copies);
  CharacterFigure* CopyFigure(const CharacterFigure& source, CharacterFigure::PoseCategory poseCategory);
  virtual void HookCharacters();
  virtual void ReturnCharacters();
  /// Puts an actor on its place, which it answers if there is one; the layer is that of the place, unless another is given.
  engine::SceneObject* HookCharacter(CharacterFigure& figure, Define::ActorType type, int32_t hookNo, int32_t anchorNo,
                                     int32_t renderLayer = -1);
  /// Calls `f(row, type, number)` for each role; a role without a side counts for the one before, where that is wanted.
  template <class F>
  void EachActor(bool noneCounts, F f) const;
  /// Null beyond the list.
  CharacterFigure* FigureOf(Define::ActorType type, int32_t number) const;
  CharacterFigure* ConvertLabelToCharacterFigure(std::string_view label) const;

  // What the timeline says
  virtual void OnPlaySound(SoundType soundType, SoundClip soundClip);
  virtual void OnReceiveParam(Label label, int32_t value) {}
  /// For clips whose words move their banner to an edge of the screen.
  void AttachTelop(Label label);
  virtual void OnPlayAnimation(Label label, TimelinePlayer::AnimationClip animationClip) {}
  virtual void OnLoopStart(Label label) {}
  virtual bool OnLooping(Label label) { return false; }
  virtual bool OnLoopEnd(Label label) { return false; }
  virtual bool OnSkipPoint(Label label) { return false; }
  virtual void OnSetCharacterFigureAnchor(Label label, HookPoint anchorPoint);

  engine::Ref<GameTimelinePlayer> f_timelinePlayer;
  engine::Ref<Model> f_clipRootEffect;
  engine::Ref<MenuSprite> f_effectTelop, f_effectLinework, f_planeSprite;
  engine::Ref<GraphicObject> f_clipSubSprite;
  engine::Ref<engine::SceneObject> f_playCameraObject;
  engine::Ref<Camera> f_camera;
  engine::Ref<Wipe> f_wipe;
  engine::Ref<BaseClipSound> f_baseClipSound;

  /// The playing side, and the other one, in the order of their roles.
  Figures f_mainCharacterFigureList, f_subCharacterFigureList;
  Figures f_copyMainCharacterFigureList, f_copySubCharacterFigureList;
  Define::Direction f_direction = Define::Direction::BottomToTop;

  std::string f_prefabNameRootEffect, f_timelineName, f_prefabNameTelopEffect, f_textureNameTelopEffect, f_prefabNameSubSprite;
  struct SoundSource {
    int32_t ID = -1;
    std::string name;
  };
  SoundSource f_seSound, f_voiceSound;

  bool f_skipped = false, f_playedSkipSE = true;
  PlayMode f_playMode = PlayMode::None;
  bool f_shownLinework = true, f_disabledMainCamera = true;
  FieldShadow::Type f_shadowType = FieldShadow::Type::Clip;
  bool f_shadowShown = true;

 private:
  void _Load();
  void _PlayStart();
  void _FadeIn();
  void _Play();
  void _CleanUp();
  void CreateTimelinePlayer();
  void CreateEffectLinework();
  MenuSprite* AddHiddenSprite(std::string_view layout, int32_t drawPriority);
  void ShowMainCamera(bool shown) const;

  bool f_charactersHooked = false;
};

template <class F>
void BaseClipPlayer::EachActor(bool noneCounts, F f) const {
  using Define::ActorType;
  int32_t mainNum = 0, subNum = 0;
  ActorType last = ActorType::Main;
  for (int32_t row = 0; row < GetNumOfPlayingActors(); ++row) {
    const ActorType type = GetActorType(row);
    if (type != ActorType::None) last = type;
    else if (!noneCounts) continue;
    int32_t& number = last == ActorType::Main ? mainNum : subNum;
    if (type != ActorType::None) f(row, type, number);
    ++number;
  }
}

}  // namespace Orvane
