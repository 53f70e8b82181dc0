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

  // Readings: "<rb>", the word, "<rt>", how it is read, "</rt></rb>". A broken mark ends the conversion.
  static std::string RemoveRubyCode(std::string text);
  /// The reading stands small above its word.
  static std::string ReplaceRubyCode(std::string text);
  static std::string CreateRubyCode(std::string_view baseText, std::string_view rubyText);
};

}  // namespace Orvane
