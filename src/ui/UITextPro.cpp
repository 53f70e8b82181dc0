#include "ui/UITextPro.h"

#include "engine/Numbers.h"

namespace Orvane {

DEFINE_CLASS(UITextPro, TextMesh, "UITextPro")

namespace {
constexpr std::string_view TAG_RUBY_START = "<rb>", TAG_RUBY_KANA_START = "<rt>", TAG_RUBY_KANA_END = "</rt>",
                           TAG_RUBY_END = "</rb>";
constexpr std::string_view TAG_RUBY_FULL =
    "{0}<space={1}em><voffset=1em><size=50%><mspace=1em>{2}</size></voffset><space={3}em><mspace=1em>";

template <class F>
std::string ConvertRuby(std::string text, F&& convert) {
  for (;;) {
    const size_t start = text.find(TAG_RUBY_START), kana = text.find(TAG_RUBY_KANA_START),
                 kanaEnd = text.find(TAG_RUBY_KANA_END), end = text.find(TAG_RUBY_END);
    if (end == text.npos || !(start < kana && kana < kanaEnd && kanaEnd < end)) return text;
    const std::string mark = text.substr(start, end + TAG_RUBY_END.size() - start);
    const std::string_view word(text.data() + start + TAG_RUBY_START.size(), kana - start - TAG_RUBY_START.size());
    const std::string_view reading(text.data() + kana + TAG_RUBY_KANA_START.size(),
                                   kanaEnd - kana - TAG_RUBY_KANA_START.size());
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
  const float reading = 0.25f * static_cast<float>(engine::CountUnits(rubyText));
  return engine::FormatText(TAG_RUBY_FULL, baseText, -word - reading, rubyText, word - reading);
}

}  // namespace Orvane
