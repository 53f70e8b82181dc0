#pragma once

#include "engine/Canvas.h"
#include "ui/IUIWidget.h"

namespace Orvane {

/// The text label of the screens.
class UITextPro final : public engine::TextMesh, public IUIWidget {
 public:
  DECLARE_CLASS()

  WidgetType GetWidgetType() const override { return WidgetType::TextPro; }
  void HandleAwake() override { Attach(*this); }
};

}  // namespace Orvane
