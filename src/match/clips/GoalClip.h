/*
 * Declares the pair that shows a goal clip: a director, which lives as a task and owns the course
 * of the clip, and the player it creates on loading. The base classes drive both through the
 * overrides, and the answers come from the clip's master data.
 */
#pragma once

#include "match/clips/BaseClipDirector.h"
#include "match/clips/BaseClipPlayer.h"

namespace Orvane {

/// Shows how a goal falls, or how it is taken. No touch ends it.
class GoalClipDirector final : public BaseClipDirector {
 public:
  /// `team` has scored: its figures are the main actors.
  GoalClipDirector(int32_t goalClipID, GameTeam team, Figures characterFigureList, Define::Direction direction,
                   bool captureWipeEnabled, CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod);

  void OnAwake() override;

 protected:
  void OnLoad() override;
  void OnClipPlayStart() override;
  void OnClipPlayEnd() override;

 private:
  // Null if there is no clip with the given ID; OnLoad checks this before it creates a player.
  const GoalClipInfo* f_goalClipInfo = nullptr;
};

// Usable once SetData has been called, since the overrides read the clip data without a null
// check.
class GoalClipPlayer final : public BaseClipPlayer {
 public:
  // Labels that OnReceiveParam understands; the value sent along is a sound effect number.
  static constexpr std::string_view LABEL_SOUND = "sound", LABEL_SOUND_MUTE = "sound_mute";

  void SetData(const GoalClipInfo& goalClipInfo, const Figures& mainCharacterFigureList, const Figures& subCharacterFigureList,
               Define::Direction direction);

 protected:
  int32_t GetNumOfPlayingActors() const override { return f_goalClipInfo->numOfPlayingActors; }
  // `index` must lie within the actor list, as it is not checked here.
  Define::ActorType GetActorType(int32_t index) const override {
    return f_goalClipInfo->clipActorInfoList[static_cast<size_t>(index)]->type;
  }
  // Unlike the actor type, a sound index may be out of range: with two IDs, index 2 gives -1.
  int32_t GetSeSoundID(int32_t index) const override {
    const auto& IDs = f_goalClipInfo->seSoundIDs;
    return index >= 0 && index < std::ssize(IDs) ? IDs[static_cast<size_t>(index)] : -1;
  }
  void _FadeOut() override;
  void CreateRootEffect() override;
  void CreatePlayCamera() override;
  void CreateCameraEffect(Camera& camera) override;
  void HookCharacters() override;
  void OnPlaySound(SoundType soundType, SoundClip soundClip) override;
  void OnReceiveParam(Label label, int32_t value) override;
  void WipeFadeIn() override;

 private:
  // Borrowed from the caller of SetData, not owned.
  const GoalClipInfo* f_goalClipInfo = nullptr;
};

}  // namespace Orvane
