#pragma once

#include "engine/Ref.h"
#include "graphics/Effect.h"
#include "screens/map/MapTelop.h"

namespace Orvane {

class MenuSprite;
class Model;

// How a place opens, for screens without its board.

/// The banner of a new place. It loads, plays and ends by itself.
class OpenAreaEffect : public EffectObject {
 public:
  void OnAwake() override;
  void OnUpdate() override;

 private:
  virtual void OnPlayed() {}

  engine::Ref<MenuSprite> f_sprite;
};

/// Opens an area in the same way, and whoever stands above its owner hears when it has gone.
class UnlockAreaTelop final : public OpenAreaEffect {
 public:
  void OnAwake() override;

 private:
  void OnPlayed() override;
};

/// The table with the box of a place, which opens under a banner.
class MapBackGround final : public Task {
 public:
  enum class AnimationType : int32_t { BoxOpen, BoxClose, Wait };

  explicit MapBackGround(const AreaInfo& areaInfo) : f_areaInfo(areaInfo) {}

  void PlayAnimation(AnimationType animationType);
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  /// Until the banner has gone.
  bool IsPlaying() const { return GetPhase() == PHASE_PLAY; }
  /// Null until it has loaded.
  Model* model() const { return f_model; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_PLAY };

  void OnAnimationParam(int32_t param);

  const AreaInfo& f_areaInfo;
  engine::Ref<Model> f_model;
  engine::Own<MapTelop> f_mapTelop;
};

}  // namespace Orvane
