/*
 * Names a widget after its component when it attaches; while that name is empty, GetName takes the
 * scene object's name and keeps it.
 */
#include "ui/IUIWidget.h"

namespace Orvane {

void IUIWidget::Attach(const engine::Component& self) {
  f_gameObject = self.sceneObject();
  f_name = self.name();
}

const std::string& IUIWidget::GetName() const {
  if (f_name.empty() && f_gameObject) f_name = f_gameObject->name();
  return f_name;
}

void IUIWidget::SetName(std::string_view name) {
  f_name = name;
  if (f_gameObject) f_gameObject->SetName(name);
}

}  // namespace Orvane
