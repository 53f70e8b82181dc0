#pragma once

#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// Keeps names decent: it knows a banned word also in other letters, and with symbols in between. Lengths count 16-bit
/// units.
class BannedWord {
 public:
  /// The kinds of characters that a name can consist of.
  enum Kind : uint32_t {
    Space = 1 << 0, Number = 1 << 1, Kanji = 1 << 2, Alphabet = 1 << 3, Symbol = 1 << 4, Hiragana = 1 << 5, HalfWidth = 1 << 6,
    FullWidth = 1 << 7
  };
  enum class Error : int32_t {
    None, BannedString,
    UnknownCharacter,  ///< of no kind; the name passes all the same
    OnlyNumber, OnlyKanji, OnlyAlphabet, OnlySymbol, OnlyHiragana, OnlySpace, HitNumber, HitKanji, HitAlphabet, HitSymbol,
    HitHiragana, HitSpace, OverLength, OnlyHalfWidth, OnlyFullWidth, HitHalfWidth, HitFullWidth, Num
  };
  enum class MatchType : int32_t { ForwardMatch, BackwardMatch, PartialMatch, PerfectMatch };
  /// Words that are only banned in names of one kind.
  enum class OnlyType : int32_t { None = -1, Kanji, Alphabet };

  struct Rules {
    int32_t maxLength = 10;
    /// Before words are searched.
    bool removeSymbol = true;
    /// Kinds that a name must not consist of alone, and those that it must not have at all.
    uint32_t bannedOnly = Space, bannedHit = 0;
  };
  struct BannedWordInfo {
    std::string word;
    MatchType matchType = MatchType::PartialMatch;
    OnlyType onlyType = OnlyType::None;
  };

  /// Both ends belong to it. Ideographs count as kanji, all else as symbols.
  void AddAvailableCharacters(uint32_t first, uint32_t last);
  void AddBannedWord(const BannedWordInfo& info);

  /// True when the name is refused.
  bool CheckWord(std::string_view word);
  /// The first that the last check has met.
  Error GetErrorType() const { return f_error; }
  bool GetErrorFlag(Error error) const { return f_errors[static_cast<size_t>(error)]; }

  Rules rules;

 private:
  struct Word {
    std::u16string text;
    MatchType matchType;
    OnlyType onlyType;
  };

  void SetError(Error error);
  uint32_t KindOf(char16_t character) const;
  bool Matches(const Word& word, std::u16string_view name, size_t typedLength) const;

  std::bitset<0x10000> f_available;
  std::vector<Word> f_words;
  Error f_error = Error::None;
  std::bitset<static_cast<size_t>(Error::Num)> f_errors;
  /// Kinds of letters that the last name consists of alone.
  uint32_t f_only = 0;
};

}  // namespace Orvane
