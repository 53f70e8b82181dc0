#pragma once

#include "engine/Ref.h"
#include "engine/Vector.h"
#include "framework/Color.h"
#include "framework/Tween.h"

#include <array>
#include <limits>
#include <memory>
#include <string>

namespace engine {
class Canvas;
class CanvasScaler;
class Collider;
class Collider2D;
class GraphicRaycaster;
class Image;
class ImageRenderer;
class ParticleSystem;
class RectTransform;
class Renderer;
class Rigidbody;
class Rigidbody2D;
class SceneObject;
class TrailRenderer;
}  // namespace engine

namespace Orvane {

class ColliderListener;
class SpriteCollection;
class SpriteInfo;
class TransformableObject;
class TweenAnimation;
class UIImage;
class UIText;
class UITextPro;
class UITexture;

/// Which parts of its target's place a billboard turns towards; the others count as 0.
enum class BillBoardType : int32_t { All, X, Y, Z, XY, XZ, YZ };

/// One scene object of a loaded layout, and what the game has set on it. The stored values are the truth: the object's
/// place is written from them.
struct GraphicPartsInfo {
  static constexpr const char* COLOR_PROPERTY_DEFAULT_COLOR = "_Color";
  static constexpr int32_t TWEEN_POSITION = 0, TWEEN_ROTATION = 1, TWEEN_SCALE = 2, TWEEN_COLOR = 3, TWEEN_ALPHA = 4;
  static constexpr int32_t TWEEN_NUM = 5;

  engine::Ref<engine::SceneObject> gameObject;
  int32_t instanceID = -1;
  engine::Vector3 position, positionOffset, positionAttachment;
  engine::Vector3 rotation, rotationOffset;
  engine::Vector3 scale{1, 1, 1}, scaleOffset{1, 1, 1};
  Color color = Color::white(), mixColor = Color::white();
  std::string colorPropertyName = COLOR_PROPERTY_DEFAULT_COLOR;
  engine::Ref<engine::RectTransform> rectTransform;
  /// Before its first hook.
  engine::Ref<engine::SceneObject> firstParentGameObject;
  uint32_t tagHashCode = 0;
  std::string tag;
  /// Null when the parent is no part of the same object.
  GraphicPartsInfo* parentGraphicPartsInfo = nullptr;
  bool billBoardEnabled = false;
  engine::Ref<TransformableObject> billBoardTarget;
  BillBoardType billBoardType = BillBoardType::All;
  engine::Ref<ColliderListener> colliderListener;
  engine::Ref<engine::Collider> collider;
  engine::Ref<engine::Collider2D> collider2D;
  engine::Ref<engine::Rigidbody> rigidbody;
  engine::Ref<engine::Rigidbody2D> rigidbody2D;
  bool hitTestEnabled = false;
  engine::Ref<engine::ParticleSystem> particleSystem;
  engine::Ref<TweenAnimation> tweenAnimation;
  /// The slots that a pause of the tween animation has stopped, a bit each.
  uint32_t pausedTweens = 0;
  /// What its moves count.
  Tween::Rhythm moveRhythm = Tween::Rhythm::Time;

  /// The object's name as it was when first asked for.
  const std::string& name() const;
  void SetName(std::string_view name);
  /// Null for an index outside 0 to 4.
  Tween* GetTween(int32_t index);
  bool IsMoving() const;

 private:
  mutable std::string f_name;
  std::array<std::unique_ptr<Tween>, TWEEN_NUM> f_tweens;
};

inline const std::string& NameOf(const GraphicPartsInfo* part) { return part->name(); }
inline const GraphicPartsInfo* ParentOf(const GraphicPartsInfo* part) { return part->parentGraphicPartsInfo; }

/// What draws a part of a sprite or of a menu's layout.
struct GraphicRendererInfo {
  engine::Ref<engine::SceneObject> gameObject;
  engine::Ref<engine::ImageRenderer> spriteRenderer;
  engine::Ref<UIImage> uiImage;
  engine::Ref<UITexture> uiTexture;
  engine::Ref<UIText> uiText;
  engine::Ref<UITextPro> uiTextPro;
  engine::Ref<engine::TrailRenderer> trailRenderer;
  engine::Ref<engine::RectTransform> rectTransform;
  engine::Ref<SpriteInfo> spriteInfo;
  bool spriteCollectionOverrided = false;
  /// Made from a texture for this part alone.
  engine::Ref<SpriteCollection> spriteCollectionCreated;
  int32_t drawPriority = 0;
  // The image last shown by the game, and the one that the animation last put there, each with its name's key.
  std::shared_ptr<engine::Image> lastSprite;
  uint32_t lastSpriteHashCode = 0;
  std::shared_ptr<engine::Image> lastBaseSprite;
  uint32_t lastBaseSpriteHashCode = 0;
  /// The part's rectangle takes the size of each image that it shows.
  bool imageAutoResized = false;
  std::shared_ptr<GraphicPartsInfo> graphicPartsInfo;
  float defaultAlpha = 1;
  int32_t instanceID = -1;

  /// As new, but for the default alpha.
  void Init();
};

struct GraphicParticleInfo {
  engine::Ref<engine::SceneObject> gameObject;
  engine::Ref<engine::ParticleSystem> particleSystem;
  int32_t drawPriority = 0;
  engine::Ref<engine::Renderer> renderer;
  /// Paused by its owner's pause, and by the game.
  bool systemPaused = false, particleSystemPaused = false;
  /// 0 when it was not playing at the pause: then it does not play on either.
  float pauseKeepSpeed = 1;
  bool stoped = false;
  std::shared_ptr<GraphicPartsInfo> graphicPartsInfo;
};

struct GraphicTrailInfo {
  static constexpr float FROZEN = std::numeric_limits<float>::max();

  engine::Ref<engine::SceneObject> gameObject;
  engine::Ref<engine::TrailRenderer> trailRenderer;
  float time = 0;
  bool systemPaused = false, trailPaused = false;
  float pauseKeepTime = FROZEN;
  bool stoped = false;
};

struct GraphicCanvasInfo {
  engine::Ref<engine::SceneObject> gameObject;
  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::CanvasScaler> canvasScaler;
  engine::Ref<engine::GraphicRaycaster> graphicRaycaster;
  /// The sorting order of the layout, to which the owner's priority is added.
  int32_t drawPriority = 0;
  std::shared_ptr<GraphicPartsInfo> graphicPartsInfo;
};

}  // namespace Orvane
