/*
 * Decides whether a name is refused, by its length, by the kinds of characters in it and by a list
 * of banned words. CheckWord brings the name into the same plain form in which AddBannedWord has
 * stored the words, and sorts each character by KindOf. From that it collects the kinds that occur
 * and those that the name consists of alone, which the rules are held against before the words are
 * searched. Matches relies on the kinds that the running check has left in f_only.
 */
#include "framework/BannedWord.h"

#include "engine/Text.h"
#include "framework/BlankText.h"

#include <algorithm>

namespace Orvane {

namespace {

// Hiragana from U+3041 on, without marks and none of them small; half-width katakana from U+FF66 on in full width.
constexpr char16_t FIRST_HIRAGANA = 0x3041, FIRST_KATAKANA = 0x30A1, FIRST_HALF_KATAKANA = 0xFF66;
constexpr std::u16string_view PLAIN_HIRAGANA =
    u"ああいいううええおおかかききくくけけここささししすすせせそそたたちちつつつててととなにぬねの"
    u"はははひひひふふふへへへほほほまみむめもややゆゆよよらりるれろわわゐゑをんうかけ";
constexpr std::u16string_view FULL_KATAKANA =
    u"ヲアイウエオヤユヨツｰアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレロワン";
// Both tables are indexed by the distance from their first letter, so one letter too few or too
// many would shift all behind it.
static_assert(PLAIN_HIRAGANA.size() == 0x3097 - FIRST_HIRAGANA && FULL_KATAKANA.size() == 0xFF9E - FIRST_HALF_KATAKANA);

constexpr bool IsIn(char16_t c, char16_t first, size_t count) { return c >= first && c < first + count; }

/// All ways to write a letter are one.
char16_t Normalize(char16_t c) {
  if (IsIn(c, u'Ａ', 26)) return char16_t(c - u'Ａ' + u'A');
  if (IsIn(c, u'ａ', 26)) return char16_t(c - u'ａ' + u'A');
  if (IsIn(c, u'０', 10)) return char16_t(c - u'０' + u'0');
  // Goes on instead of returning: half-width ｶ, U+FF76, is entry 16, カ, which the katakana line
  // below turns into か.
  if (IsIn(c, FIRST_HALF_KATAKANA, FULL_KATAKANA.size())) c = FULL_KATAKANA[static_cast<size_t>(c - FIRST_HALF_KATAKANA)];
  // These have no plain form.
  if (c == u'ヰ' || c == u'ヱ' || c == u'ゎ' || c == u'ゕ' || c == u'ゖ') return c;
  if (IsIn(c, FIRST_KATAKANA, PLAIN_HIRAGANA.size())) return PLAIN_HIRAGANA[static_cast<size_t>(c - FIRST_KATAKANA)];
  if (IsIn(c, FIRST_HIRAGANA, PLAIN_HIRAGANA.size())) return PLAIN_HIRAGANA[static_cast<size_t>(c - FIRST_HIRAGANA)];
  return c;
}

std::u16string Normalize(std::string_view text) {
  std::u16string units = engine::ToUtf16(engine::ToUpper(text));
  std::ranges::transform(units, units.begin(), [](char16_t c) { return Normalize(c); });
  return units;
}

/// As the old code pages had it.
bool IsFullWidth(char16_t c) { return c >= 0x81 && !IsIn(c, 0xF8F0, 4) && !IsIn(c, 0xFF61, 0x3F); }

}  // namespace

void BannedWord::AddAvailableCharacters(uint32_t first, uint32_t last) {
  // The second condition also ends the loop for a `last` beyond 16 bits.
  for (uint32_t code = first; code <= last && code < f_available.size(); code++) f_available.set(code);
}

void BannedWord::AddBannedWord(const BannedWordInfo& info) {
  f_words.push_back({Normalize(info.word), info.matchType, info.onlyType});
}

void BannedWord::SetError(Error error) {
  if (f_error == Error::None) f_error = error;
  f_errors.set(static_cast<size_t>(error));
}

uint32_t BannedWord::KindOf(char16_t character) const {
  if (IsIn(character, u'0', 10)) return Number;
  if (IsIn(character, u'A', 26)) return Alphabet;
  // Expects normalized characters. Only plain hiragana count here; ゎ has to be named because
  // Normalize leaves it as it is.
  if (IsIn(character, u'あ', static_cast<size_t>(u'ん' - u'あ') + 1) && Normalize(character) == character && character != u'ゐ' &&
      character != u'ゑ' && character != u'ゎ')
    return Hiragana;
  if (!f_available[character]) return 0;
  return IsIn(character, 0x4E00, 0x5200) ? Kanji : Symbol;
}

bool BannedWord::CheckWord(std::string_view word) {
  f_error = Error::None;
  f_errors.reset();
  const std::u16string typed = engine::ToUtf16(word);
  // Symbols count too, and a negative maximum is taken as 0.
  if (typed.size() > static_cast<size_t>(std::max(rules.maxLength, 0))) {
    SetError(Error::OverLength);
    return true;
  }

  uint32_t hit = 0;
  std::u16string name;
  for (const char16_t c : Normalize(word)) {
    const uint32_t kind = KindOf(c);
    hit |= kind;
    if (kind == 0) SetError(Error::UnknownCharacter);
    // With '-' made available, "ba-d" is searched as "BAD".
    if (kind != Symbol || !rules.removeSymbol) name += c;
  }
  // What a name consists of alone, if it has no symbols.
  f_only = HalfWidth | FullWidth;
  if (name.empty()) f_only |= Symbol;
  else if (!(hit & Symbol) && std::ranges::all_of(name, [&](char16_t c) { return KindOf(c) == KindOf(name[0]); }))
    f_only |= KindOf(name[0]);
  if (!word.empty() && IsBlankText(word)) f_only |= Space;
  // Widths are taken from the typed text, since normalizing makes full-width letters half-width
  // and half-width katakana full-width. Each character strikes out the other width, so a mixed
  // name keeps neither.
  for (const char16_t c : typed) {
    hit |= IsFullWidth(c) ? FullWidth : HalfWidth;
    f_only &= ~static_cast<uint32_t>(IsFullWidth(c) ? HalfWidth : FullWidth);
  }

  struct Rule {
    Kind kind;
    Error only, hit;
  };
  // The order decides which error is reported: "123" with both Number and HalfWidth in bannedOnly
  // gives OnlyNumber.
  static constexpr Rule RULES[] = {
      {Space, Error::OnlySpace, Error::HitSpace}, {Number, Error::OnlyNumber, Error::HitNumber}, {Kanji, Error::OnlyKanji, Error::HitKanji},
      {Alphabet, Error::OnlyAlphabet, Error::HitAlphabet}, {Symbol, Error::OnlySymbol, Error::HitSymbol},
      {Hiragana, Error::OnlyHiragana, Error::HitHiragana}, {HalfWidth, Error::OnlyHalfWidth, Error::HitHalfWidth},
      {FullWidth, Error::OnlyFullWidth, Error::HitFullWidth}};
  const auto refuse = [this](uint32_t banned, uint32_t found, Error Rule::* error) {
    const auto rule = std::ranges::find_if(RULES, [&](const Rule& rule) { return (banned & found & rule.kind) != 0; });
    if (rule == std::end(RULES)) return false;
    // The refusal takes the place of an UnknownCharacter met earlier, whose flag stays set.
    f_error = Error::None;
    SetError(rule->*error);
    return true;
  };
  if (refuse(rules.bannedOnly, f_only, &Rule::only) || refuse(rules.bannedHit, hit, &Rule::hit)) return true;
  if (name.empty() || std::ranges::none_of(f_words, [&](const Word& banned) { return Matches(banned, name, typed.size()); }))
    return false;
  SetError(Error::BannedString);
  return true;
}

bool BannedWord::Matches(const Word& word, std::u16string_view name, size_t typedLength) const {
  if (word.onlyType == OnlyType::Alphabet && !(f_only & Alphabet)) return false;
  if (word.onlyType == OnlyType::Kanji && !(f_only & Kanji)) return false;
  // An empty word would be found in every name.
  if (word.text.empty() || typedLength < word.text.size()) return false;
  switch (word.matchType) {
    case MatchType::ForwardMatch: return name.starts_with(word.text);
    case MatchType::BackwardMatch: return name.ends_with(word.text);
    // The typed length still counts removed symbols: "bad" is a perfect match for BAD, "b-ad" with
    // its four units is not, though a partial one finds it.
    case MatchType::PerfectMatch: return typedLength == word.text.size() && name.find(word.text) != name.npos;
    case MatchType::PartialMatch: return name.find(word.text) != name.npos;
  }
  return false;
}

}  // namespace Orvane
