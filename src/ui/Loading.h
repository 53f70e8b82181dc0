#pragma once

#include "ui/Menu.h"

namespace Orvane {

/// The sign that something loads, in the middle of the screen or small in a corner.
class Loading final : public Menu {
 public:
  enum class Type : int32_t { Network, Resource, Download, Num };
  enum class Size : int32_t { Large, Small, Num };

  using Menu::Open;
  using Menu::Close;
  /// Positions are percents of the way from the middle to the edges.
  void Open(Type type, Size size) { Open(type, size, GetDefaultPositionByRatio(type, size)); }
  void Open(Type type, Size size, float positionByRatioY);
  void Open(Type type, Size size, const engine::Vector2& positionByRatio);
  void Close() override;
  /// Without a group the one that it shows at present: the others would stand there as well.
  void Show(int32_t groupNo = -1) override { Menu::Show(groupNo == -1 ? GetSpriteIndex() : groupNo); }
  /// How far a download has come.
  void SetText(std::string_view text);
  void SetPositionByRatio(const engine::Vector2& positionByRatio);
  engine::Vector3 GetPosition() const;
  static engine::Vector2 GetDefaultPositionByRatio(Type type, Size size);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override { Show(groupNo); }
  void OnClosed(int32_t groupNo) override { Hide(groupNo); }

 private:
  /// The group that shows a kind; all small ones share one.
  int32_t GetSpriteIndex() const;
  MenuSprite* Sprite() const { return f_menuSprites[static_cast<size_t>(GetSpriteIndex())]; }

  std::array<engine::Ref<MenuSprite>, 3> f_menuSprites;
  Type f_type = Type::Network;
  Size f_size = Size::Large;
};

}  // namespace Orvane
