#pragma once

#include "ui/IUIWidget.h"

namespace Orvane {

class Task;

/// What the widgets that answer touches have in common: the menu sprite that they belong to, the groups that lock them,
/// and how often they may be used.
class ControlWidget : public IUIWidget {
 public:
  virtual void Enable() = 0;
  virtual void Disable() = 0;
  /// Whether a finger that comes down on it now is its own. Greyed buttons answer, too.
  virtual bool AnswersTouches() const = 0;

  void Bind(BaseMenuSprite* menuSprite) override;
  void SetMenuSprite(BaseMenuSprite* menuSprite);
  BaseMenuSprite* GetMenuSprite() const;
  /// The screen of its menu sprite: the current task while it calls anybody.
  Task* GetOwner() const;

  virtual void SetOperationMode(OperationMode mode) { f_operationMode = mode; }
  OperationMode GetOperationMode() const { return f_operationMode; }

  /// The groups that lock it, a bit each.
  virtual void SetControlMask(uint32_t controlMask) { f_controlMask = controlMask; }
  /// Locks or unlocks groups. While any of its own is locked it refuses touches; with `statusInvalidated` it is disabled too,
  /// and afterwards as it was before.
  virtual void UpdateControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated);

 protected:
  bool isControlDisabled() const { return f_appliedControlMask != 0; }
  bool isSystemStatusInvalidated() const { return f_systemStatusInvalidated; }
  /// It has been used once: its operation mode may end it, or all widgets of its sprite.
  void FinishOperation();
  /// For widgets that go off without being greyed.
  virtual void SwitchOff() { Disable(); }

  /// As its owner wants it, whatever locks it at present.
  bool f_controlEnabled = true;

 private:
  engine::Ref<BaseMenuSprite> f_menuSprite;
  OperationMode f_operationMode = OperationMode::AnyTimes;
  uint32_t f_controlMask = 1, f_appliedControlMask = 0;
  bool f_systemStatusInvalidated = false;
};

}  // namespace Orvane
