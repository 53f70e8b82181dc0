#pragma once

#include "match/clips/BaseClipDirector.h"
#include "match/clips/BaseClipPlayer.h"
#include "screens/gacha/AcquiredCharacterInfo.h"
#include "ui/Wipe.h"

#include <array>

namespace Orvane {

struct GachaEffectInfo;
struct GachaInfo;

/// The show between a draw and its boxes: the player kicks a ball into a pile of boxes, and those that were won line up.
/// How it goes depends on what the boxes seem to hold.
class GachaClipDirector final : public BaseClipDirector {
 public:
  /// The first callback hears that the screen is covered, the second that the next one may open below the cover. Both come
  /// once, in this order. Without an effect's ID chance chooses.
  GachaClipDirector(int32_t gachaID, const std::vector<AcquiredCharacterInfo>& acquiredCharacterInfoList,
                    CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod, int32_t gachaEffectID = -1);

  void OnAwake() override;
  void OnDestroy() override;

 protected:
  void InitClip() override {}
  void OnLoad() override;
  void OnClipPlayStart() override;
  void OnClipPlayEnd() override;
  void _Load() override;
  void _Play() override;

 private:
  void Start() { std::exchange(f_onStartCallbackMethod, {})(); }
  void End();

  const GachaInfo* const f_gachaInfo;
  const GachaEffectInfo* f_gachaEffectInfo = nullptr;
  /// As the boxes look before they open.
  std::vector<GachaBoxDesign> f_gachaBoxDesignList;
  bool f_bgmPlayed = false;
};

class GachaClipPlayer final : public BaseClipPlayer {
 public:
  enum class Scene : int32_t { None = -1, DoorCovers, MenuIn, BallKick, ChipLineup };
  enum class GimmickType : int32_t { TireStrap1, TireStrap2, Ball, Num };
  /// The boxes of the draw, the one that a single ball hits, and two that only stand about.
  enum class Box : int32_t { Chip_01, Chip_10 = 9, Chip_01_Hit, Chip_51, Chip_52, Num };

  void SetData(const GachaInfo& gachaInfo, const std::vector<GachaBoxDesign>& gachaBoxDesignList,
               const GachaEffectInfo& gachaEffectInfo);
  void SetWipe(Wipe* wipe) override;
  bool CanSkip() const { return f_skipEnabled; }
  Scene GetScene() const { return f_scene; }
  /// The ball waits for the player's foot.
  bool IsKickAwaited() const { return f_labelTaped && !f_ballKicked; }
  static Box FindBox(std::string_view partsName);
  bool IsGimmickEntered(GimmickType gimmickType) const;

  void OnUpdate() override;

 protected:
  int32_t GetNumOfPlayingActors() const override { return -1; }
  Define::ActorType GetActorType(int32_t index) const override { return Define::ActorType::Main; }
  void OnLoad() override;
  void CreateRootEffect() override;
  void CreatePlaneSprite() override {}
  void CreateSubSprite() override;
  void BindObjects() override;
  void WipeFadeIn() override {}
  void WipeFadeOut() override {}
  void OnReceiveParam(Label label, int32_t value) override;
  void OnLoopStart(Label label) override;
  bool OnLooping(Label label) override;
  bool OnLoopEnd(Label label) override;

 private:
  static constexpr float BALL_SHOOT_DEGREE_MAX = 30, BALL_SHOOT_DEGREE_RANGE = 45;
  static constexpr size_t TOUCH_POSITION_MAX = 5;

  void CreateBall();
  void GatherBoxes();
  std::string GetChipTextureName(GachaBoxDesign design) const;
  void SetChipTexture(Box box, GachaBoxDesign design);
  bool IsTouchedBall() const;
  void TouchBall();
  void KickBall();

  const GachaInfo* f_gachaInfo = nullptr;
  const GachaEffectInfo* f_gachaEffectInfo = nullptr;
  std::array<GachaBoxDesign, +Box::Num> f_gachaBoxDesigns{};
  int32_t f_numOutputGachaBoxes = 0;
  engine::Ref<Model> f_ballModel;
  Scene f_scene = Scene::None;
  bool f_skipEnabled = false, f_labelTaped = false;
  // The ball spins under the finger, ever faster, and flies off when it is let go.
  bool f_ballTapped = false, f_ballKicked = false;
  engine::Vector3 f_ballRotation, f_ballRotationVelocity;
  /// Oldest first.
  std::array<engine::Vector3, TOUCH_POSITION_MAX> f_touchPositions{};
};

/// The doors in front of the show. Each gacha may have its own.
class GachaWipe final : public Wipe {
 public:
  GachaWipe(int32_t initRenderLayer, int32_t initDrawPriority, bool raycastEnabled, std::string_view prefabName);

  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  void SetDrawPriority(int32_t drawPriority, Type type = Type::Num) override;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr int32_t PHASE_LOAD = 3;

  const std::string f_wipeName;
  int32_t f_drawPriority;
};

}  // namespace Orvane
