/*
 * Applies text operations to the labels that an address selects, plain and rich ones alike where
 * both kinds can do it. Setters run through `EachText`, or through `ForWidgets` where one kind
 * alone or input fields too are meant; getters run through `AskText`. The small overloads at the
 * top hide where the two kinds store alignment and size differently, so that one generic lambda
 * serves both. The registry is asked for anew on each call, and without one setters change nothing
 * and getters give their default.
 */
#include "ui/MenuTexts.h"

#include "assets/Resource.h"
#include "engine/Numbers.h"
#include "engine/Resources.h"
#include "engine/Wrap.h"
#include "player/GivenNames.h"
#include "ui/DisplayWidgets.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIInputField.h"
#include "ui/UITextPro.h"

namespace Orvane {

namespace {

/// One for each `TextAlignmentType`.
constexpr engine::TextAlignment ALIGNMENTS[] = {
    engine::TextAlignment::TopLeft,    engine::TextAlignment::Top,    engine::TextAlignment::TopRight,
    engine::TextAlignment::Left,       engine::TextAlignment::Center, engine::TextAlignment::Right,
    engine::TextAlignment::BottomLeft, engine::TextAlignment::Bottom, engine::TextAlignment::BottomRight};

// Relies on `engine::TextAnchor` numbering the nine places as `TextAlignmentType` does; the rich
// form needs the table instead.
void Align(UIText& text, TextAlignmentType type) { text.alignment = static_cast<engine::TextAnchor>(type); }
// No range check here: `type` must be one of the nine, which `SetTextAlignment` ensures.
void Align(UITextPro& text, TextAlignmentType type) { text.alignment = ALIGNMENTS[+type]; }

TextAlignmentType AlignmentOf(const UIText& text) { return static_cast<TextAlignmentType>(text.alignment); }
// The position in the table is the type: `Right` stands at index 5, the value of
// `TextAlignmentType::Right`. An alignment outside the table reads as `LeftTop`.
TextAlignmentType AlignmentOf(const UITextPro& text) {
  const auto* found = std::ranges::find(ALIGNMENTS, text.alignment);
  return found != std::end(ALIGNMENTS) ? static_cast<TextAlignmentType>(found - ALIGNMENTS) : TextAlignmentType::LeftTop;
}

void Resize(UIText& text, float size) { text.fontSize = engine::Wrap::To(size); }
void Resize(UITextPro& text, float size) { text.fontSize = size; }

}  // namespace

template <class F>
void MenuTexts::EachText(const PartAddress& address, F f) const {
  if (const MenuSpriteInfo* info = GetMenuSpriteInfo()) info->Expect({WidgetType::Text, WidgetType::TextPro}, address);
  ForWidgets<UIText>(GetMenuSpriteInfo(), address, f);
  ForWidgets<UITextPro>(GetMenuSpriteInfo(), address, f);
}
// `none` doubles as "no answer": for line spacing, where it is 1.0, texts at 1.0 and 1.5 give 1.5.
// Rich texts are asked when the plain ones yield `none`.
template <class Answer, class F>
Answer MenuTexts::AskText(const PartAddress& address, const Answer& none, F ask) const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return none;
  info->Expect({WidgetType::Text, WidgetType::TextPro}, address);
  const Answer answer = AskWidgets<UIText>(info->GetTextList(address), none, ask);
  return answer == none ? AskWidgets<UITextPro>(info->GetTextProList(address), none, ask) : answer;
}

// Not built on `EachText`, which would note an address as missing when it names an input field
// alone.
void MenuTexts::SetText(std::string_view text, const PartAddress& address) {
  if (const MenuSpriteInfo* info = GetMenuSpriteInfo())
    info->Expect({WidgetType::Text, WidgetType::TextPro, WidgetType::InputField}, address);
  ForWidgets<UIText>(GetMenuSpriteInfo(), address, [&](UIText& label) { label.SetText(text); });
  ForWidgets<UITextPro>(GetMenuSpriteInfo(), address, [&](UITextPro& label) { label.SetTextOverride(text); });
  ForWidgets<UIInputField>(GetMenuSpriteInfo(), address, [&](UIInputField& field) { field.SetText(text); });
}
void MenuTexts::SetNameText(std::string_view name, const PartAddress& address) {
  SetText(GivenNames::Read(name), address);
  // Comes after the text is set, so that the shrinking works on the new name. Plain texts are not
  // shrunk.
  ForWidgets<UITextPro>(GetMenuSpriteInfo(), address, [](UITextPro& label) { label.ShrinkToWidth(); });
}
std::string MenuTexts::GetText(const PartAddress& address) const {
  return AskText(address, std::string(), [](const auto& text) { return text.text(); });
}
void MenuTexts::SetTextAlignment(TextAlignmentType type, const PartAddress& address) {
  // Keeps a value outside the nine from reading beyond the ends of `ALIGNMENTS`.
  if (type < TextAlignmentType::LeftTop || type > TextAlignmentType::RightBottom) return;
  EachText(address, [&](auto& text) { Align(text, type); });
}
TextAlignmentType MenuTexts::GetTextAlignment(const PartAddress& address) const {
  return AskText(address, TextAlignmentType::LeftTop, [](const auto& text) { return AlignmentOf(text); });
}
void MenuTexts::SetTextLineSpacing(float lineSpacing, const PartAddress& address) {
  EachText(address, [&](auto& text) { text.lineSpacing = lineSpacing; });
}
float MenuTexts::GetTextLineSpacing(const PartAddress& address) const {
  return AskText(address, 1.0f, [](const auto& text) { return text.lineSpacing; });
}
void MenuTexts::SetTextFontSize(float fontSize, const PartAddress& address) {
  EachText(address, [&](auto& text) { Resize(text, fontSize); });
}

void MenuTexts::SetTextGradientColor(std::string_view fileName, const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsPrefab(fileName);
  const auto warn = [&](std::string_view what) {
    engine::World::Current().reportError(engine::FormatText("[WARNING] File is not {0}! <{1}>", what, fileName));
  };
  // A named file without a resource gets the warning "loaded". An empty name passes this check
  // and, with no resource behind it, ends at the second warning, as does a resource that holds
  // some other kind of object. After either warning the colours stay as they were.
  if (!fileName.empty() && resource == nullptr) return warn("loaded");
  const auto preset = resource != nullptr ? std::dynamic_pointer_cast<engine::ColorGradient>(resource->GetObject()) : nullptr;
  if (preset == nullptr) return warn("ColorGradientPreset");
  SetTextGradientColor(Color(preset->topLeft), Color(preset->topRight), Color(preset->bottomLeft), Color(preset->bottomRight),
                       address);
}
void MenuTexts::SetTextGradientColor(const Color& leftTopColor, const Color& rightTopColor, const Color& leftBottomColor,
                                     const Color& rightBottomColor, const PartAddress& address) {
  // Plain texts at the address are passed over, and an address that finds no rich text is not
  // noted.
  ForWidgets<UITextPro>(GetMenuSpriteInfo(), address, [&](UITextPro& text) {
    text.SetGradientColor(leftTopColor, rightTopColor, leftBottomColor, rightBottomColor);
  });
}

void MenuTexts::EnableTextAreaAutoFitting(const PartAddress& address) {
  EachText(address, [](auto& text) { text.EnableTextAreaAutoFitting(); });
}
void MenuTexts::DisableTextAreaAutoFitting(const PartAddress& address) {
  EachText(address, [](auto& text) { text.DisableTextAreaAutoFitting(); });
}
void MenuTexts::SetTextHorizontalWrapMode(TextHorizontalWrapMode horizontalWrapMode, const PartAddress& address) {
  // Any mode but `Wrap` turns wrapping off.
  ForWidgets<UIText>(GetMenuSpriteInfo(), address,
                     [&](UIText& text) { text.wrap = horizontalWrapMode == TextHorizontalWrapMode::Wrap; });
}

}  // namespace Orvane
