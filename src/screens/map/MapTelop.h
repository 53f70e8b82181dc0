#pragma once

#include "ui/Menu.h"

namespace Orvane {

struct AreaInfo;

/// A title over the whole map: a place has opened, or was won. It ends by itself.
class MapTelop final : public Menu {
 public:
  enum class Type : int32_t {
    SeriesClear, AreaOpen, AreaClear, TeamStoryStart, TeamStoryAreaClear, StrongEnemyStart, StrongEnemyAreaClear,
    TrainingGroundOpen, TrainingGroundClear, Num
  };
  using CallbackMethodPlayEnded = engine::Delegate<void()>;

  /// Only `AreaOpen` can do without an area.
  explicit MapTelop(Type type, int32_t areaID = -1, CallbackMethodPlayEnded callBackPlayEnded = {});

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnDestroy() override;

 private:
  /// A gate, under which the covers lift.
  bool IsGate() const { return f_type == Type::StrongEnemyStart || f_type == Type::TrainingGroundOpen; }
  std::string LayoutName() const;
  /// The picture that a part shows.
  std::vector<std::pair<std::string_view, std::string>> Textures() const;
  void ShowDifficulty();
  void OnRecievedAnimationParam(int32_t param);
  void CloseWipe();
  void UpdateAnimation();

  const Type f_type;
  AreaInfo* f_areaInfo;
  engine::Ref<MenuSprite> f_sprite;
  /// How loud the music was, which rests meanwhile.
  float f_volume = 0;
  CallbackMethodPlayEnded f_callBackPlayEnded;
};

}  // namespace Orvane
