/*
 * Splits the showing of a tactic between a director, which looks up the data, starts a player task
 * and afterwards places characters and ball in the match, and a player, which derives the asset
 * names from the same data and supplies the timeline's actors.
 */
#pragma once

#include "match/clips/BaseClipDirector.h"
#include "match/clips/BaseClipPlayer.h"

namespace Orvane {

struct TacticsPositionInfo;

/// Shows a tactic. At its end actors and ball stand where the tactic puts them.
class TacticsClipDirector final : public BaseClipDirector {
 public:
  TacticsClipDirector(int32_t tacticsID, GameTeam team, Figures characterFigureList, Define::Direction direction,
                      GameHalf gameHalf, CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod);

  void OnAwake() override;

 protected:
  void OnLoad() override;
  void OnClipPlayStart() override;
  void OnClipPlayEnd() override;

 private:
  void Reflect();
  /// Whoever stands on the very same spot steps aside.
  void ShiftCharactersFromSamePosition(const Character& character) const;

  // Looked up once in the constructor; either can be null when the ID has no such data.
  const TacticsInfo* const f_tacticsInfo;
  const TacticsPositionInfo* const f_tacticsPositionInfo;
};

class TacticsClipPlayer final : public BaseClipPlayer {
 public:
  void SetData(const TacticsInfo& tacticsInfo, GameTeam team, const Figures& mainCharacterFigureList,
               const Figures& subCharacterFigureList, Define::Direction direction);

 protected:
  int32_t GetNumOfPlayingActors() const override;
  Define::ActorType GetActorType(int32_t index) const override;
  void _FadeOut() override;
  void CreateRootEffect() override;
  void CreateEffectTelop() override;
  void OnPlayTimeline() override;
  void OnPlaySound(SoundType soundType, SoundClip soundClip) override {}
  void OnReceiveParam(Label label, int32_t) override { AttachTelop(label); }
  void WipeFadeIn() override;

 private:
  // Set by SetData and read without a check by the functions that describe the actors, so SetData
  // has to come first.
  const TacticsInfo* f_tacticsInfo = nullptr;
  GameTeam f_team = GameTeam::None;
};

}  // namespace Orvane
