/*
 * Registers the fields of the lens effects and manages their own focus object.
 * SetFocusObjectPositon does nothing until CreateFocusObject has run.
 */
#include "graphics/DepthOfFieldCameraEffect.h"

namespace Orvane {

DEFINE_CLASS(FocusingCameraEffect, BaseCameraEffect, "FocusingCameraEffect", FIELD(FocusingCameraEffect, objectFocus))

#define SETTING(name) FIELD(DepthOfFieldCameraEffect, name)
DEFINE_CLASS(DepthOfFieldCameraEffect, FocusingCameraEffect, "DepthOfFieldCameraEffect", SETTING(visualizeFocus),
             SETTING(focalLength), SETTING(focalSize), SETTING(aperture), SETTING(maxBlurSize), SETTING(highResolution),
             SETTING(blurSampleCount), SETTING(nearBlur), SETTING(foregroundOverlap))
#undef SETTING

void FocusingCameraEffect::CreateFocusObject(std::string_view) {
  // The earlier object goes, so there is one at most. objectFocus is not changed here:
  // BindFocusObject must be called again to focus on the new one.
  if (f_focusObject) scene().Destroy(f_focusObject);
  f_focusObject = scene().Create("FocusObject", sceneObject());
}

void FocusingCameraEffect::SetFocusObjectPositon(const engine::Vector3& position, bool local) {
  if (f_focusObject) local ? f_focusObject->SetLocalPosition(position) : f_focusObject->SetPosition(position);
}

}  // namespace Orvane
