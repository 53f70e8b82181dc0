#pragma once

#include "graphics/PartAddress.h"
#include "ui/SubScreen.h"

namespace Orvane {

/// A list in front of the map, with the way back in the common bar.
class MapList : public SubScreen {
 public:
  void OnAwake() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 protected:
  static constexpr int32_t GROUP_SCROLL = 1;

  /// `showBlur` darkens the map behind it.
  MapList(std::string_view name, bool showBlur) : f_listName(name), f_showBlur(showBlur) {}

  MenuSprite* CreateSprite(std::string_view layout);
  /// In the place of those that there were.
  void SetRows(std::string_view layout, size_t rows, int32_t entries, const PartAddress& button = {});
  /// Once. With `keepBase` the next list lies on the same base.
  void Leave(int32_t exitCode, bool keepBase = false, int32_t delayTime = 0);

 private:
  const std::string_view f_listName;
  const bool f_showBlur;
  engine::Ref<MenuSprite> f_sprite;
  bool f_left = false;
};

}  // namespace Orvane
