/*
 * Prepares text before it is laid out and moves its letters afterwards. On the way in, line feeds
 * and spaces are removed or exchanged as textOption says, and marked readings can become layout
 * tags that set small letters above a word. Once the mesh is made, OnMeshMade picks one effect,
 * which turns and shifts the four corners of the visible letters. ShrinkToWidth measures pieces of
 * the text and sets the font size to fit.
 */
#include "ui/UITextPro.h"

#include "engine/Numbers.h"
#include "ui/DisplayWidgets.h"
#include "ui/ValueWidgets.h"

namespace Orvane {

using engine::TextCharacter;
using engine::Vector2;
using engine::Vector3;

DEFINE_CLASS(UITextPro, TextMesh, "UITextPro", FIELD(UITextPro, effectType), FIELD(UITextPro, vertexCurve),
             FIELD(UITextPro, curveScale), FIELD(UITextPro, vAlignment), FIELD(UITextPro, hAlignment),
             FIELD(UITextPro, nonRotatableCharacters), FIELD(UITextPro, smallCharacters), FIELD(UITextPro, shiftCharacters),
             FIELD(UITextPro, textOption))

std::span<const engine::Field> UITextPro::ShiftCharacter::Fields() {
  // Static, because the span that is returned only points to it.
  static const engine::Field FIELDS[] = {FIELD(ShiftCharacter, character), FIELD(ShiftCharacter, point)};
  return FIELDS;
}

namespace {
constexpr engine::EnumName EFFECT_TYPES[] = {{"None", 0}, {"Curved", 1}, {"Arched", 2}, {"Vertically", 3}};
constexpr engine::EnumName V_ALIGNMENTS[] = {{"Base", 0}, {"Top", 1}, {"Bottom", 2}};
constexpr engine::EnumName TEXT_OPTIONS[] = {{"None", -1},
                                             {"RemoveLinefeedAndSpace", 0},
                                             {"RemoveLinefeed", 1},
                                             {"RemoveSpace", 2},
                                             {"ReplaceSpaceToLinefeed", 3},
                                             {"ReplaceLinefeedToLowSpace", 4},
                                             {"ReplaceLinefeedToSpace", 5}};
}  // namespace

// In these three the argument is unused; its type alone picks the table.
std::span<const engine::EnumName> NamesOf(UITextPro::EffectType) { return EFFECT_TYPES; }
std::span<const engine::EnumName> NamesOf(UITextPro::TextVAlignment) { return V_ALIGNMENTS; }
std::span<const engine::EnumName> NamesOf(UITextPro::TextOption) { return TEXT_OPTIONS; }

// Text

std::string UITextPro::ApplyTextOption(std::string text) const {
  constexpr std::string_view LINEFEED = "\n", SPACE = " ", WIDE_SPACE = "\u3000";
  const auto replace = [&](std::string_view from, std::string_view to) { text = engine::Replace(text, from, to); };
  // Both the ordinary and the full-width space count as spaces, so "a b" loses its gap in either
  // form.
  const auto replaceSpaces = [&](std::string_view to) { replace(SPACE, to), replace(WIDE_SPACE, to); };
  switch (textOption) {
    case TextOption::None: break;
    case TextOption::RemoveLinefeedAndSpace: replace(LINEFEED, ""), replaceSpaces(""); break;
    case TextOption::RemoveLinefeed: replace(LINEFEED, ""); break;
    case TextOption::RemoveSpace: replaceSpaces(""); break;
    case TextOption::ReplaceSpaceToLinefeed: replaceSpaces(LINEFEED); break;
    // Here the low space is the ordinary one; the next case puts in the full-width one.
    case TextOption::ReplaceLinefeedToLowSpace: replace(LINEFEED, SPACE); break;
    case TextOption::ReplaceLinefeedToSpace: replace(LINEFEED, WIDE_SPACE); break;
  }
  return text;
}

void UITextPro::SetTextOverride(std::string_view text) {
  SetPropertiesChanged();
  SetText(textOption == TextOption::None ? text : ApplyTextOption(std::string(text)));
}

void UITextPro::EnableTextAreaAutoFitting() { FitTextArea(*this, true); }
void UITextPro::DisableTextAreaAutoFitting() { FitTextArea(*this, false); }

void UITextPro::ShrinkToWidth() {
  if (autoSize || rectTransform() == nullptr) return;
  // The size at the first call is the full size from then on. Starting from it again keeps
  // repeated calls from shrinking the text further and lets a shorter text grow back.
  if (f_fullSize == 0) f_fullSize = fontSize;
  fontSize = f_fullSize;
  // A copy, since measuring replaces the text and the pieces point into this string.
  const std::string whole = text();
  float widest = 0;
  // With wrapping only a single word cannot be broken, so words are measured; without it, whole
  // lines.
  for (const std::string_view unbroken : engine::Split(whole, wrap ? " " : "\n")) {
    SetText(unbroken);
    widest = std::max(widest, preferredSize().x);
  }
  SetText(whole);
  // Size 40, room 200 and a widest piece of 250 give 40 * 0.99 * 200 / 250 = 31.68. The one
  // percent is a margin.
  if (const float room = rectTransform()->size().x; widest > room) fontSize *= 0.99f * room / widest;
}

void UITextPro::SetGradientColor(const Color& leftTopColor, const Color& rightTopColor, const Color& leftBottomColor,
                                 const Color& rightBottomColor) {
  cornerColors = {leftTopColor.ToEngineColor(), rightTopColor.ToEngineColor(), leftBottomColor.ToEngineColor(),
                  rightBottomColor.ToEngineColor()};
  useCornerColors = true;
  SetPropertiesChanged();
}

// Readings

namespace {
constexpr std::string_view TAG_RUBY_START = "<rb>", TAG_RUBY_KANA_START = "<rt>", TAG_RUBY_KANA_END = "</rt>",
                           TAG_RUBY_END = "</rb>";
constexpr std::string_view TAG_RUBY_FULL =
    "{0}<space={1}em><voffset=1em><size=50%><mspace=1em>{2}</size></voffset><space={3}em><mspace=1em>";

template <class F>
std::string ConvertRuby(std::string text, F&& convert) {
  // Each pass uses up a closing tag and puts none back, so the loop ends. A group that is
  // incomplete or out of order stops it and stays as it is, with all that follows.
  for (;;) {
    const size_t start = text.find(TAG_RUBY_START), kana = text.find(TAG_RUBY_KANA_START),
                 kanaEnd = text.find(TAG_RUBY_KANA_END), end = text.find(TAG_RUBY_END);
    // If the end is found, the chain of comparisons also rules out that another tag is missing,
    // because npos is larger than any position.
    if (end == text.npos || !(start < kana && kana < kanaEnd && kanaEnd < end)) return text;
    const std::string mark = text.substr(start, end + TAG_RUBY_END.size() - start);
    const std::string_view word(text.data() + start + TAG_RUBY_START.size(), kana - start - TAG_RUBY_START.size());
    const std::string_view reading(text.data() + kana + TAG_RUBY_KANA_START.size(),
                                   kanaEnd - kana - TAG_RUBY_KANA_START.size());
    // The word and the reading point into the text, so they are used up before it is assigned.
    text = engine::Replace(text, mark, convert(word, reading));
  }
}
}  // namespace

std::string UITextPro::RemoveRubyCode(std::string text) {
  return ConvertRuby(std::move(text), [](std::string_view word, std::string_view) { return std::string(word); });
}
std::string UITextPro::ReplaceRubyCode(std::string text) { return ConvertRuby(std::move(text), CreateRubyCode); }

std::string UITextPro::CreateRubyCode(std::string_view baseText, std::string_view rubyText) {
  // A letter of the reading is half as wide: back to where the reading is centred, then on to the end of the word.
  const float word = 0.5f * static_cast<float>(engine::CountUnits(baseText));
  // For a word of 2 and a reading of 2 units the spaces are -1.5 and 0.5: from 2 back to 0.5, a
  // reading 1 wide up to 1.5, then on to 2.
  const float reading = 0.25f * static_cast<float>(engine::CountUnits(rubyText));
  return engine::FormatText(TAG_RUBY_FULL, baseText, -word - reading, rubyText, word - reading);
}

// Effects

namespace {

/// In the middle of a letter, on its line.
Vector2 AnchorOf(const TextCharacter& letter) { return {(letter.bottomLeft.x + letter.topRight.x) * 0.5f, letter.baseline}; }

/// Which way a curve goes at that share of its length.
Vector2 WayOf(const engine::Curve& curve, float share, float scale) {
  constexpr float STEP = 0.0001f;
  // The slope is taken from a tiny step forward. The fixed 1 in x means that the vector cannot
  // have length zero when it is normalized.
  return Vector2{1, (curve.Evaluate(share + STEP) - curve.Evaluate(share)) * scale / STEP}.Normalized();
}

/// Turns a letter about a point so that its line runs along `way`, and takes that point to another place.
void Place(Vector3* corners, Vector2 from, Vector2 way, Vector2 to) {
  for (Vector3* corner = corners; corner != corners + 4; ++corner) {
    // This is a rotation only while `way` has length 1; otherwise the letter would change its
    // size. {1, 0} leaves it upright, {0, 1} gives it a quarter turn counter-clockwise.
    const Vector2 arm = Vector2(*corner) - from;
    *corner = {to.x + arm.x * way.x - arm.y * way.y, to.y + arm.x * way.y + arm.y * way.x, corner->z};
  }
}

}  // namespace

void UITextPro::OnMeshMade() {
  if (!enabled() || vertices().empty()) return;
  switch (effectType) {
    case EffectType::None: break;
    case EffectType::Curved: Bend(); break;
    case EffectType::Arched: Arch(); break;
    case EffectType::Vertically: StandVertically(); break;
  }
}

void UITextPro::Bend() {
  const engine::Rect bounds = textBounds();
  if (bounds.width <= 0) return;
  for (const TextCharacter& letter : characters()) {
    if (!letter.visible) continue;
    const Vector2 anchor = AnchorOf(letter);
    const float share = (anchor.x - bounds.x) / bounds.width;
    // The curve runs over shares but the text over its width, so the slope is divided by that
    // width: a rise of 1 at scale 10 over 200 units is a slope of 0.05.
    Place(&vertices()[letter.vertexIndex], anchor, WayOf(vertexCurve, share, curveScale / bounds.width),
          anchor + Vector2{0, vertexCurve.Evaluate(share) * curveScale});
  }
}

void UITextPro::Arch() {
  // One more than the letters, so that three of them read the curve at 1/4, 2/4 and 3/4. Invisible
  // letters are counted too.
  const float whole = static_cast<float>(characters().size() + 1);
  Vector2 anchor, place, way;
  float baseline = 0, low = INFINITY, high = -INFINITY, number = 0;
  for (const TextCharacter& letter : characters()) {
    ++number;
    if (!letter.visible) continue;
    const Vector2 nextAnchor = AnchorOf(letter), nextWay = WayOf(vertexCurve, number / whole, 1);
    // Low is above high only before the first visible letter, which keeps its place. Later ones go
    // on from the one before, halfway between both directions and as far as they stood apart in
    // the flat text.
    if (low > high) place = nextAnchor, baseline = letter.baseline;
    else place += (way + nextWay).Normalized() * (nextAnchor - anchor).Length();
    anchor = nextAnchor, way = nextWay;
    low = std::min(low, place.y), high = std::max(high, place.y);
    Place(&vertices()[letter.vertexIndex], anchor, way, place);
  }
  // How far the last letter fell short of its flat place. If it stood at 300 and is now at 280,
  // right alignment moves the whole text by 20 and centring by 10.
  const float late = anchor.x - place.x;
  const Vector3 shift{hAlignment == AlignmentType::Right ? late : hAlignment == AlignmentType::Center ? late * 0.5f : 0,
                      vAlignment == TextVAlignment::Bottom ? baseline - low : vAlignment == TextVAlignment::Top ? baseline - high : 0};
  for (Vector3& corner : vertices()) corner += shift;
}

void UITextPro::StandVertically() {
  std::string character;
  for (const TextCharacter& letter : characters()) {
    if (!letter.visible) continue;
    character.clear();
    engine::AppendCharacter(character, letter.unit);
    const Vector2 middle = (letter.bottomLeft + letter.topRight) * 0.5f;
    Vector2 place = middle;
    // Shifts the letter by the gap between its lower edge and the baseline: an edge 4 below lifts
    // it by 4.
    if (smallCharacters.find(character) != std::string::npos) place.y += letter.baseline - letter.bottomLeft.y;
    const auto shift = std::ranges::find_if(shiftCharacters,
                                    [&](const ShiftCharacter& shifted) { return shifted.character == character; });
    // The shift is a share of the font size: 0.1 at size 40 moves the letter by 4.
    if (shift != shiftCharacters.end()) place += shift->point * fontSize;
    const bool turned = nonRotatableCharacters.find(character) == std::string::npos;
    Place(&vertices()[letter.vertexIndex], middle, turned ? Vector2{0, 1} : Vector2{1, 0}, place);
  }
}

}  // namespace Orvane
