#pragma once

#include "engine/Animator.h"
#include "engine/Canvas.h"
#include "framework/Color.h"
#include "ui/IUIWidget.h"

namespace Orvane {

/// The text label of the screens. Its letters may stand on a curve or downwards, with readings above the words.
class UITextPro final : public engine::TextMesh, public IUIWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::TextPro;

  /// An arch keeps the distances between the letters. A vertical text lies in a part that is turned by -90 degrees.
  enum class EffectType : int32_t { None, Curved, Arched, Vertically };
  /// Which end of an arch stands where the straight text stood.
  enum class TextVAlignment : int32_t { Base, Top, Bottom };
  /// What becomes of the line breaks and spaces of a text.
  enum class TextOption : int32_t {
    None = -1, RemoveLinefeedAndSpace, RemoveLinefeed, RemoveSpace, ReplaceSpaceToLinefeed, ReplaceLinefeedToLowSpace,
    ReplaceLinefeedToSpace
  };
  /// A letter that stands elsewhere in a vertical text, by so many em.
  struct ShiftCharacter {
    static std::span<const engine::Field> Fields();

    std::string character;
    engine::Vector2 point;
  };

  EffectType effectType = EffectType::None;
  /// Over the width of the text, 0 to 1.
  engine::Curve vertexCurve{{{0, 0}, {0.5f, 0.25f}, {1, 0}}};
  /// Layout pixels; for the curved text only.
  float curveScale = 100;
  TextVAlignment vAlignment = TextVAlignment::Base;
  AlignmentType hAlignment = AlignmentType::Left;
  /// For vertical texts: letters that lie along the line, small ones that stand beside its middle, and others.
  std::string nonRotatableCharacters = "ー＝…";
  std::string smallCharacters = "ぁぃぅぇぉっゃゅょァィゥェォッャュョ";
  std::vector<ShiftCharacter> shiftCharacters{{"、", {0, 0.6f}}, {"。", {0, 0.6f}}};
  TextOption textOption = TextOption::None;

  /// As `textOption` wants it; a fitted area takes the new size at once.
  void SetTextOverride(std::string_view text);
  std::string ApplyTextOption(std::string text) const;
  /// The part takes the size of its text, where its layout has a fitter.
  void EnableTextAreaAutoFitting();
  void DisableTextAreaAutoFitting();
  /// Smaller letters for a text that is too wide, instead of a break inside a word. The next one begins with the layout's again.
  void ShrinkToWidth();
  void SetGradientColor(const Color& leftTopColor, const Color& rightTopColor, const Color& leftBottomColor,
                        const Color& rightBottomColor);

  // Readings: "<rb>", the word, "<rt>", how it is read, "</rt></rb>". A broken mark ends the conversion.
  static std::string RemoveRubyCode(std::string text);
  /// The reading stands small above its word.
  static std::string ReplaceRubyCode(std::string text);
  static std::string CreateRubyCode(std::string_view baseText, std::string_view rubyText);

  WidgetType GetWidgetType() const override { return TYPE; }
  void HandleAwake() override { Attach(*this); }
  // The effect comes and goes with the label.
  void HandleEnable() override { SetPropertiesChanged(); }
  void HandleDisable() override { SetPropertiesChanged(); }

 protected:
  void OnMeshMade() override;

 private:
  void Bend();
  void Arch();
  void StandVertically();

  /// Of its letters in the layout, once they may shrink.
  float f_fullSize = 0;
};

std::span<const engine::EnumName> NamesOf(UITextPro::EffectType);
std::span<const engine::EnumName> NamesOf(UITextPro::TextVAlignment);
std::span<const engine::EnumName> NamesOf(UITextPro::TextOption);

}  // namespace Orvane
