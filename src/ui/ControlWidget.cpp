/*
 * Ties a widget to its menu sprite and folds the locks of several groups into one state,
 * remembering whether the widget was enabled so that it can be put back.
 */
#include "ui/ControlWidget.h"

#include "ui/BaseMenuSprite.h"

namespace Orvane {

void ControlWidget::Bind(BaseMenuSprite* menuSprite) { SetMenuSprite(menuSprite); }
void ControlWidget::SetMenuSprite(BaseMenuSprite* menuSprite) { f_menuSprite = menuSprite; }
BaseMenuSprite* ControlWidget::GetMenuSprite() const { return f_menuSprite; }
Task* ControlWidget::GetOwner() const { return f_menuSprite ? f_menuSprite->GetOwner() : nullptr; }

void ControlWidget::UpdateControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated) {
  // Only the widget's own groups are recorded: with f_controlMask 1, locking mask 3 stores 1.
  if (functionDisabled) f_appliedControlMask |= controlMask & f_controlMask;
  else f_appliedControlMask &= ~controlMask;
  if (isControlDisabled() && statusInvalidated) {
    if (f_systemStatusInvalidated) return;
    const bool enabled = f_controlEnabled;
    Disable();
    // Whatever Disable does to f_controlEnabled is undone, so that the branch below still knows
    // whether to call Enable.
    f_controlEnabled = enabled;
    f_systemStatusInvalidated = true;
  } else if (f_systemStatusInvalidated) {
    if (f_controlEnabled) Enable();
    f_systemStatusInvalidated = statusInvalidated;
  }
}

void ControlWidget::FinishOperation() {
  if (f_operationMode == OperationMode::OnlyOnce) SwitchOff();
  else if (f_operationMode == OperationMode::OnlyOnceInGroup && f_menuSprite)
    f_menuSprite->DisableByOperationMode(f_operationMode);
}

}  // namespace Orvane
