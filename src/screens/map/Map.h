#pragma once

#include "ui/SubScreen.h"

namespace Orvane {

class MapSelect;
struct AreaInfo;

/// Leads over the map: it shows one place at a time, and the next one when the player goes there.
class Map final : public SubScreen {
 public:
  /// The match of `Work().gameInfo` is to begin; back to home.
  static constexpr int32_t EXIT_CODE_GAME = 1, EXIT_CODE_HOME_MENU = 2;

  /// A negative ID means where the player was last.
  explicit Map(int32_t areaID);

  /// Null between two places.
  MapSelect* GetMapSelect() const { return f_mapSelect; }
  int32_t GetAreaID() const;
  bool IsBusy() const override;

  void OnAwake() override;
  void OnStart() override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t MENU_MAP_SELECT = 0, EXIT_CODE_LAST = 6;

  void GoTo(int32_t areaID);
  void CreateMap();

  AreaInfo* f_areaInfo = nullptr;
  engine::Ref<MapSelect> f_mapSelect;
};

}  // namespace Orvane
