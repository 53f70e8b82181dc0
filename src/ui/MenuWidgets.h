#pragma once

#include "graphics/PartAddress.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

class MenuSpriteInfo;

/// The operations on the widgets of a layout, by part address. Setters reach all selected widgets; a question is answered
/// by the first one with something to say.
class MenuWidgets {
 public:
  /// The layout's registry of widgets; null without one.
  virtual MenuSpriteInfo* GetMenuSpriteInfo() const = 0;

  // Which groups lock the widgets, and what one use of them switches off.
  void SetControlMask(uint32_t controlMask, const PartAddress& address = {});
  void UpdateControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated);
  bool HasControlComponent() const;
  void EnableByOperationMode(OperationMode operationMode);
  void DisableByOperationMode(OperationMode operationMode);
  void StoreWidgetControl();
  void RestoreWidgetControl();
  /// All buttons, sliders, scroll views, toggles and pin holes.
  void PauseWidgets(bool paused);

 protected:
  ~MenuWidgets() = default;
};

}  // namespace Orvane
