#pragma once

#include "ui/BaseMenuSprite.h"

namespace Orvane {

/// The menu sprite of all screens. Its logical render layer chooses one of two cameras and a band of sorting orders, so
/// that priorities order sprites within their layer and never across layers.
class MenuSprite : public BaseMenuSprite {
 public:
  DECLARE_CLASS()

  static constexpr int32_t DRAW_PRIORITY_RANGE = 2048;
  static constexpr int32_t DRAW_PRIORITY_MAX = DRAW_PRIORITY_RANGE - 1;

  using BaseMenuSprite::SetRenderLayer;
  void SetRenderLayer(int32_t renderLayer, Switch inChild = true, const PartAddress& address = {}) override;
  /// Read back from the camera and the band.
  int32_t GetRenderLayer(const PartAddress& address = {}) const override;
  /// Before the last change.
  int32_t GetLastRenderLayer() const { return f_lastRenderLayer; }
  /// Only the low bits count, up to `DRAW_PRIORITY_MAX`.
  void SetDrawPriority(int32_t drawPriority, const PartAddress& address = {}) override;
  void SetDrawPriority(int32_t drawPriority, Record& record) override;
  int32_t GetDrawPriority(const PartAddress& address = {}) const override;
  int32_t GetDrawPriority(const Record& record) const override;
  /// Where the band of a layer begins.
  static int32_t GetDrawPriorityOffset(int32_t renderLayer);
  /// From back to front, across both cameras.
  int32_t GetDrawPriorityOrder() const;

  /// Behind a screen that stands in front it is out of sight and reach, whatever its owner does with it (see `ScreenStack`).
  void UpdateCover();
  bool IsCovered() const { return f_covered; }
  using BaseMenuSprite::UpdatePosition;
  void UpdatePosition() override;
  using BaseMenuSprite::Hook;
  void Hook(engine::SceneObject* targetGameObject, Switch changedScale = true) override;

  /// False for sprites that stay across screens: they are not moved aside with a screen's own.
  void SetExisted(bool existed) { f_existed = existed; }
  bool IsExisted() const { return f_existed; }
  /// It shows the place itself: a story is told before it.
  void SetScenery() { f_scenery = true; }
  bool IsScenery() const { return f_scenery; }
  void SetMark(bool marked) { f_marked = marked; }
  bool IsMarkSet() const { return f_marked; }

  static std::vector<engine::Ref<MenuSprite>>& GetMenuSpriteList();
  static std::vector<engine::Ref<MenuSprite>>& GetFrontMenuSpriteList();
  static void HideInRenderLayer(int32_t renderLayer);
  /// Shows whatever was hidden so, in any layer.
  static void ShowInRenderLayer(int32_t renderLayer);

  void OnAwake() override;

 private:
  int32_t f_originalRenderLayer = 0, f_lastRenderLayer = 0;
  bool f_covered = false;
  bool f_existed = true;
  bool f_marked = false;
  bool f_scenery = false;
};

}  // namespace Orvane
