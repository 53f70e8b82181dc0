#pragma once

#include "engine/Vector.h"
#include "framework/Task.h"

#include <string>
#include <vector>

namespace Orvane {

class Sprite;

/// Pictures that lie on a board and belong together, below an object of their own. Index -1 means all.
class MapBoardGroup : public Task {
 public:
  using Vector3 = engine::Vector3;

  void SetPosition(int32_t index, const Vector3& position);
  Vector3 GetPosition(int32_t index) const;
  void SetName(int32_t index, std::string_view name);
  void Show(int32_t index = -1) { SetShown(index, true); }
  void Hide(int32_t index = -1) { SetShown(index, false); }
  void SetParentObject(engine::SceneObject* parent);

 protected:
  MapBoardGroup(std::string_view objectName, const Vector3& position) : f_objectName(objectName), f_position(position) {}

  Sprite* AddSprite(std::string_view fileName);
  template <class F>
  void ForSprites(int32_t index, F f) const;

  std::vector<engine::Ref<Sprite>> f_sprites;

 private:
  void SetShown(int32_t index, bool shown);
  engine::SceneObject* parentObject();

  const std::string f_objectName;
  const Vector3 f_position;
  engine::Ref<engine::SceneObject> f_parentObject;
};

/// The way from one square to the next: dots that appear one after the other when it opens.
class MapBoardLine final : public MapBoardGroup {
 public:
  enum class Type : int32_t {
    StoryMap_Default, StoryMap_Secret, StoryMap_Num, TrainingGround_XXX_0, TrainingGround_XXX_1, TrainingGround_offence,
    TrainingGround_XXX_2, TrainingGround_defence, TrainingGround_XXX_3, TrainingGround_physical, TrainingGround_specialMove,
    TrainingGround_XXX_4, TrainingGround_Num
  };
  enum class MapType : int32_t { StoryMap, TrainingGround };
  /// Ticks before each dot.
  enum class WaitTime : int32_t { Fast = 5, Normal = 10 };

  static constexpr const char* PREFAB_NAME_STORY = "ModelPrefabs/Areas/Commons/area_line";
  static constexpr const char* PREFAB_NAME_TRAINING_GROUND = "ModelPrefabs/Areas/Commons/area_line_training_ground";

  MapBoardLine(std::string_view name, int32_t num, Type type) : MapBoardGroup(name, {0, 1, 0}), f_num(num), f_type(type) {}

  static MapType GetMapType(Type type);
  int32_t GetNumLine() const { return f_num; }
  void SetType(Type type);
  /// From where it stands: whoever plays it has hidden the dots.
  void Play(WaitTime waitTime, bool skipAnimation);
  bool IsAnimating() const { return GetPhase() == PHASE_PLAY; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_IDLE, PHASE_PLAY };

  const int32_t f_num;
  const Type f_type;
  int32_t f_spriteIndex = -1, f_waitTime = -1;
};

/// What a won match uncovers beside its square.
class MapBoardCut final : public MapBoardGroup {
 public:
  enum class AnimationType : int32_t { Wait, Lock, Unlock };

  MapBoardCut(std::string_view name, std::vector<std::string> fileNames)
      : MapBoardGroup(name, {0, 0.1f, 0}), f_fileNames(std::move(fileNames)) {}

  int32_t GetNumCut() const { return static_cast<int32_t>(f_fileNames.size()); }
  /// One after the other is up to the caller: of all, only the last is unlocked.
  void PlayAnimation(AnimationType animationType, int32_t index = -1);
  bool IsAnimating() const { return GetPhase() == PHASE_ANIMATION; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_IDLE, PHASE_ANIMATION };

  const std::vector<std::string> f_fileNames;
  int32_t f_index = -1;
};

}  // namespace Orvane
