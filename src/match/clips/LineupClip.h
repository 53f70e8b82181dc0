#pragma once

#include "match/clips/BaseClipDirector.h"
#include "match/clips/BaseClipPlayer.h"

namespace Orvane {

class Light;

/// A team on its pedestals after a match, glad or not. It goes on until whoever has added it ends it.
class LineupClipDirector final : public BaseClipDirector {
 public:
  /// `star` takes the role of the selected player.
  LineupClipDirector(int32_t lineupID, GameTeam team, Figures characterFigureList, CharacterFigure* star,
                     Define::Direction direction, CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod);

  void OnAwake() override;

 protected:
  void OnLoad() override;
  void OnClipPlayStart() override { ShowGoals(); }
  void OnClipPlayEnd() override { ShowGoals(); }

 private:
  const LineupClipInfo* f_lineupClipInfo = nullptr;
};

class LineupClipPlayer final : public BaseClipPlayer {
 public:
  /// Poses of each kind.
  static constexpr int32_t ANIMATION_NUM = 7;

  void SetData(const LineupClipInfo& lineupClipInfo, const Figures& mainCharacterFigureList,
               const Figures& subCharacterFigureList, Define::Direction direction);

 protected:
  int32_t GetNumOfPlayingActors() const override { return f_lineupClipInfo->numOfPlayingActors; }
  Define::ActorType GetActorType(int32_t index) const override {
    return f_lineupClipInfo->clipActorInfoList[static_cast<size_t>(index)]->type;
  }
  int32_t GetSeSoundID(int32_t index) const override {
    const auto& IDs = f_lineupClipInfo->seSoundIDs;
    return index >= 0 && index < std::ssize(IDs) ? IDs[static_cast<size_t>(index)] : -1;
  }
  void OnLoaded() override { CreateLight(); }
  void CreatePlayCamera() override;
  void CreateSubSprite() override;
  void HookCharacters() override;
  void OnPlayTimeline() override;

 private:
  void CreateLight();

  const LineupClipInfo* f_lineupClipInfo = nullptr;
  /// A pedestal for each actor.
  std::vector<engine::Ref<Model>> f_clipSubModels;
  engine::Ref<Light> f_light;
};

}  // namespace Orvane
