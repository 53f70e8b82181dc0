#pragma once

#include "engine/Delegate.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"
#include "masterdata/Clips.h"

#include <map>
#include <vector>

namespace Orvane {

class BaseClipPlayer;
class Character;
class CharacterFigure;
class Wipe;
struct SpecialMovePartnerConditionInfo;
struct TacticsCharacterPositionInfo;
struct TacticsInfo;

/// Directs one clip from its start to its end: chooses who acts, freezes the picture before it where that is wanted, has the
/// clip played, and lets its last picture fade. A touch may end it early. Whoever adds it waits until it has exited.
class BaseClipDirector : public Task {
 public:
  using CallbackMethod = engine::Delegate<void()>;
  using Figures = std::vector<engine::Ref<CharacterFigure>>;
  using ActorInfos = std::vector<ClipActorInfo*>;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1, PHASE_CAPTURE = 2, PHASE_PLAY = 3, PHASE_FADE_IN = 4,
                           PHASE_DOWNLOAD = 5, PHASE_ADDITIONAL_EFFECT = 6;
  static constexpr float BGM_VOLUME_DEFAULT = 1, BGM_VOLUME_MUTE = 0.2f, BGM_FADE_TIME = 1;

  BaseClipPlayer* GetClipPlayer() const { return f_clipPlayer; }
  bool IsReady() const;
  bool IsClipPlaying() const { return GetPhase() == PHASE_PLAY; }
  void Stop();
  // In ticks.
  int32_t GetTime() const;
  int32_t GetDuration() const;
  void EnableSkip() { f_skipEnabled = true; }
  void DisableSkip() { f_skipEnabled = false; }
  const Figures& GetMainCharacterFigureList() const { return f_mainCharacterFigureList; }
  const Figures& GetSubCharacterFigureList() const { return f_subCharacterFigureList; }
  const Figures& GetActorCharacterFigureList() const { return f_actorCharacterFigureList; }

  /// Something of the owner's that follows the clip and belongs to it. It lasts until both are taken away again.
  void SetAdditionalEffectCallback(CallbackMethod onStart, CallbackMethod onUpdate);
  /// How the cover is drawn. Until the start callback has returned.
  void SetWipeProperty(int32_t renderLayer, int32_t drawPriority);

  // Casting. A row without anybody who fits is missing in the answer.
  using Cast = std::map<int32_t, CharacterFigure*>;
  static Cast GetCharacterListThatMatchedCondition(const ActorInfos& clipActorInfos, const Figures& characterFigures,
                                                   CharacterFigure* selectedCharacterFigure, GameTeam activateTeam,
                                                   const SpecialMovePartnerConditionInfo* specialMovePartnerConditionInfo,
                                                   Define::ActorType actorType);
  static Character* GetLastShootedCharacter();
  /// Where a tactic wants its actors, as seen from the side that plays it. Kept until the next director ends.
  static void ReflectPositionDictionary(const TacticsInfo& tacticsInfo,
                                        const std::vector<TacticsCharacterPositionInfo>& positions, Define::Direction direction);

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  BaseClipDirector(int32_t ID, GameTeam team, Figures characterFigureList, Define::Direction direction,
                   CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod);

  /// Makes the player, hands it the actors and starts to load it. Without a player the clip is over at once.
  virtual void OnLoad() = 0;
  virtual void OnClipPlayStart() = 0;
  virtual void OnClipPlayEnd() = 0;
  virtual void InitClip() { CastActors(true); }
  /// The order of the choices is that of their draws.
  void CastActors(bool mainFirst);
  void SetActorInfos(const BaseClipInfo& clipInfo, int32_t numOfPlayingActors);

  virtual void _Load();
  virtual void _Play();
  virtual void Capture();
  virtual void Play();
  virtual void FadeIn();

  /// Goals change sides at half-time.
  void SetGoalShown(GameTeam team, bool shown) const;
  void ShowGoal(GameTeam team) const { SetGoalShown(team, true); }
  void HideGoal(GameTeam team) const { SetGoalShown(team, false); }
  void ShowGoals() const {
    ShowGoal(GameTeam::Left);
    ShowGoal(GameTeam::Right);
  }
  void MuteMusic(bool muted);

  const int32_t f_ID;
  Figures f_mainCharacterFigureList, f_subCharacterFigureList, f_actorCharacterFigureList;
  /// Who may act.
  Figures f_characterFigureList;
  ActorInfos f_actorInfos;
  const Define::Direction f_direction;
  engine::Ref<CharacterFigure> f_selectedCharacterFigure;
  GameTeam f_team;
  GameHalf f_gameHalf = GameHalf::First;
  engine::Ref<Wipe> f_wipe;
  CallbackMethod f_onStartCallbackMethod, f_onEndCallbackMethod;
  engine::Ref<BaseClipPlayer> f_clipPlayer;
  bool f_captureWipeEnabled = true, f_skipEnabled = true, f_bgmVolumeMuteEnabled = false;
  SpecialMovePartnerConditionInfo* f_specialMovePartnerConditionInfo = nullptr;
  bool f_additionalEffectEnabled = false;

 private:
  static void ClearPositionDictionary();
  void _Capture();
  void _FadeIn();
  void GiveWipeBack();
  void _AdditionalEffect();
  void Close();
  void FreeUnused() const;

  CallbackMethod f_onStartAdditionalEffectCallbackMethod, f_onUpdateAdditionalEffectCallbackMethod;
  int32_t f_wipeRenderLayer = 8, f_wipeDrawPriority = 1600;
  bool f_musicMuted = false, f_wipeTaken = false;
};

}  // namespace Orvane
