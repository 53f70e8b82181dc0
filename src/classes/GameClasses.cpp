#include "classes/GameClasses.h"

#include "devtools/CharacterViewer.h"
#include "devtools/DebugTapper.h"
#include "devtools/NormalVectorViewer.h"
#include "figures/FigureMeshConbine.h"
#include "framework/SystemConfig.h"
#include "graphics/AnimationListener.h"
#include "graphics/Camera.h"
#include "graphics/CameraEffects.h"
#include "graphics/CaptureCameraEffect.h"
#include "graphics/ColliderListener.h"
#include "graphics/DepthOfFieldLegacyCameraEffect.h"
#include "graphics/MaterialHelpers.h"
#include "graphics/ObjectHelpers.h"
#include "graphics/PostProcessingEffect.h"
#include "graphics/PrefabPreLoader.h"
#include "graphics/SpriteCollection.h"
#include "graphics/TextureScroller.h"
#include "graphics/TweenAnimation.h"
#include "match/play/ZqRigidBody.h"
#include "screens/startup/K4.h"
#include "screens/startup/SplashCanvas.h"
#include "ui/DisplayWidgets.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/TallLayout.h"
#include "ui/UIButton.h"
#include "ui/UIInputField.h"
#include "ui/UIPinHole.h"
#include "ui/UIScrollView.h"
#include "ui/UISlider.h"
#include "ui/UITextPro.h"
#include "ui/UIToggle.h"
#include "ui/ValueWidgets.h"

namespace Orvane {

std::span<const engine::ClassInfo* const> GameClasses() {
  static const engine::ClassInfo* const CLASSES[] = {
      &AnimationController::Class(),
      &AnimationListener::Class(),
      &AntialiasingCameraEffect::Class(),
      &BlendCameraEffect::Class(),
      &BloomCameraEffect::Class(),
      &BlurCameraEffect::Class(),
      &Camera::Class(),
      &CameraParam::Class(),
      &CaptureCameraEffect::Class(),
      &CharacterViewer::Class(),
      &ColliderListener::Class(),
      &ColorCorrectionCameraEffect::Class(),
      &DebugTapper::Class(),
      &DecalRenderer::Class(),
      &DepthOfFieldCameraEffect::Class(),
      &DepthOfFieldLegacyCameraEffect::Class(),
      &FigureMeshConbine::Class(),
      &FixScaling::Class(),
      &InfiniteScroll::Class(),
      &ItemControllerLimited::Class(),
      &K4::Class(),
      &MaterialAnimationHelper::Class(),
      &MenuSpriteInfo::Class(),
      &MonoToneCameraEffect::Class(),
      &MosaicCameraEffect::Class(),
      &MotionBlurCameraEffect::Class(),
      &NormalVectorViewer::Class(),
      &OutlineCameraEffect::Class(),
      &PinHoleShader::Class(),
      &PositionSynchronizer::Class(),
      &PostProcessingProfile::Class(),
      &PrefabPreLoader::Class(),
      &RasterScrollCameraEffect::Class(),
      &SplashCanvas::Class(),
      &SpriteCollection::Class(),
      &SpriteInfo::Class(),
      &StandardShaderAnimationHelper::Class(),
      &SystemConfig::Class(),
      &TallLayout::Class(),
      &TextureScroller::Class(),
      &TiltShiftCameraEffect::Class(),
      &TweenAnimation::Class(),
      &UIButton::Class(),
      &UIImage::Class(),
      &UIInputField::Class(),
      &UIMultiTexture::Class(),
      &UINumber::Class(),
      &UIPieChart::Class(),
      &UIPinHole::Class(),
      &UIScrollBar::Class(),
      &UIScrollView::Class(),
      &UISlider::Class(),
      &UIText::Class(),
      &UITextPro::Class(),
      &UITexture::Class(),
      &UIToggle::Class(),
      &ZqCollisionShape::Class(),
      &ZqCollisionShapeBox::Class(),
      &ZqCollisionShapeCapsule::Class(),
      &ZqCollisionShapePolygon::Class(),
      &ZqCollisionShapeSphere::Class(),
      &ZqRigidBody::Class(),
  };
  return CLASSES;
}

}  // namespace Orvane
