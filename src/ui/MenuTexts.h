#pragma once

#include "framework/Color.h"
#include "graphics/PartAddress.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

class MenuSpriteInfo;

/// The operations on the texts of a layout, by part address: plain ones first, then those with rich letters. Setters
/// reach all selected texts; a question is answered by the first one with something to say.
class MenuTexts {
 public:
  /// The layout's registry of widgets; null without one.
  virtual MenuSpriteInfo* GetMenuSpriteInfo() const = 0;

  /// Input fields too. Readings must have been converted: see `UITextPro::ReplaceRubyCode`.
  void SetText(std::string_view text, const PartAddress& address = {});
  /// The name of a player or a team. One that the game has given stands there in the players' language.
  void SetNameText(std::string_view name, const PartAddress& address = {});
  /// The first that is not empty. What players type is not read.
  std::string GetText(const PartAddress& address = {}) const;
  void SetTextAlignment(TextAlignmentType textAlignmentType, const PartAddress& address = {});
  TextAlignmentType GetTextAlignment(const PartAddress& address = {}) const;
  /// Plain texts: times the height of a line. Rich ones: hundredths of a line more.
  void SetTextLineSpacing(float lineSpacing, const PartAddress& address = {});
  float GetTextLineSpacing(const PartAddress& address = {}) const;
  /// Plain texts have whole sizes.
  void SetTextFontSize(float fontSize, const PartAddress& address = {});

  // Rich texts only. The owner has loaded the file with the corner colours.
  void SetTextGradientColor(std::string_view fileName, const PartAddress& address = {});
  void SetTextGradientColor(const Color& leftTopColor, const Color& rightTopColor, const Color& leftBottomColor,
                            const Color& rightBottomColor, const PartAddress& address = {});

  /// The part takes the size of its text, now and from now on, where its layout has a fitter for it.
  void EnableTextAreaAutoFitting(const PartAddress& address = {});
  void DisableTextAreaAutoFitting(const PartAddress& address = {});
  /// Plain texts only.
  void SetTextHorizontalWrapMode(TextHorizontalWrapMode horizontalWrapMode, const PartAddress& address = {});

 protected:
  ~MenuTexts() = default;

 private:
  template <class F>
  void EachText(const PartAddress& address, F f) const;
  template <class Answer, class F>
  Answer AskText(const PartAddress& address, const Answer& none, F ask) const;
};

}  // namespace Orvane
