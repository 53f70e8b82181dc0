/*
 * Looks up texts, parameters and switches in the tables and fills the placeholders in texts.
 * GetText finds a text by the hash of its key, lets FillNames resolve each "${NAME:ID}" and hands
 * the result to the ruby step. The ReplaceText overloads fill placeholders without an ID, such as
 * "${3}", and do their replacing in the one that takes three strings. Both ways share Resolve,
 * which turns a definition and an ID into a name.
 */
#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"
#include "ui/UITextPro.h"

namespace Orvane {

namespace {
std::string Placeholder(std::string_view name) { return "${" + std::string(name) + "}"; }

// Null gives nothing, which callers can tell from a record whose name is empty.
template <class T>
std::optional<std::string> NameOf(const T* record, std::string T::*name = &T::name) {
  return record != nullptr ? std::optional(record->*name) : std::nullopt;
}

/// What a named definition gives for an ID.
std::optional<std::string> Resolve(const ReplaceTextInfo& define, int32_t ID) {
  constexpr int32_t LAST_SHORT_ID = 99'999'999;
  const auto character = [ID] { return Data::GetCharacterInfo(ID); };
  switch (define.type) {
    using enum Define::ReplaceType;
    case Text:
      // The ID is an index here: with three texts, 0 to 2 answer and 3 gives nothing.
      if (ID < 0 || ID >= std::ssize(define.texts)) return std::nullopt;
      return define.texts[ID];
    case CharacterName:
      // 99,999,999 is still looked up among the character names, 100,000,000 among the characters
      // themselves.
      if (ID <= LAST_SHORT_ID) return NameOf(Data::GetCharacterNameInfo(ID));
      return NameOf<CharacterBaseInfo>(character(), &CharacterBaseInfo::fullName);
    case CharacterNickName: return NameOf<CharacterBaseInfo>(character());
    case CharacterFormalName: {
      CharacterInfo* record = character();
      return record != nullptr ? std::optional(record->formalName()) : std::nullopt;
    }
    case CharacterPhonetic: return NameOf<CharacterBaseInfo>(character(), &CharacterBaseInfo::phonetic);
    case SpecialMoveName: return NameOf(Data::GetSpecialMoveInfo(ID));
    case TacticsName: return NameOf(Data::GetTacticsInfo(ID));
    case ItemName: return NameOf(Data::GetItemInfo(ID));
    case CoachName: return NameOf(Data::GetCoachInfo(ID));
    case ManagerName: return NameOf(Data::GetManagerInfo(ID));
    case AreaName: return NameOf(Data::GetAreaInfo(ID));
    // The ID alone names no difficulty, so the Lv1 record speaks for the stage.
    case StageName: return NameOf(Data::GetStageInfo(ID, Define::DifficultyLevel::Lv1));
    case AffiliationName: return NameOf(Data::GetAffiliationInfo(ID));
    case FormationName: return NameOf(Data::GetFormationInfo(ID));
    case PowerupBoardName: return NameOf(Data::GetPowerUpBoardInfo(ID));
    case None:
    case TeamName: break;
  }
  return std::nullopt;
}

std::optional<std::string> Resolve(const ImportantTables& tables, std::string_view defineName, int32_t ID) {
  const auto define = tables.f_replaceTextDictionary.find(HashCode::Make(defineName));
  return define == tables.f_replaceTextDictionary.end() ? std::nullopt : Resolve(*define->second, ID);
}

/// Fills every "${NAME:ID}". One that says nothing loses its ID, so that a fault in the content shows.
std::string FillNames(const ImportantTables& tables, std::string_view text) {
  std::string filled;
  for (;;) {
    const size_t open = text.find("${"), close = text.find('}', open);
    // Covers a missing "${" as well: open is then npos, and a search from there finds no "}". An
    // unclosed placeholder stays in the text as it is.
    if (close == text.npos) return filled.append(text);
    const std::string_view inner = text.substr(open + 2, close - open - 2);
    // The last colon splits, so a name may hold colons: "A:B:7" gives "A:B" and 7.
    const size_t colon = inner.rfind(':');
    const std::string_view digits = colon == inner.npos ? std::string_view() : inner.substr(colon + 1);
    filled += text.substr(0, open);
    // Without a plain number after the colon the placeholder is copied whole. That keeps "${3}"
    // for ReplaceText to fill later; "${NAME:-1}" stays too, as the minus is no digit.
    if (digits.empty() || digits.find_first_not_of("0123456789") != digits.npos) {
      filled += text.substr(open, close + 1 - open);
    } else {
      const std::string_view name = inner.substr(0, colon);
      // Digits alone do not ensure a value: a number that fails to parse ends like an unknown ID,
      // and "${NAME:5}" becomes "${NAME}".
      const auto ID = engine::ParseNumber<int32_t>(digits);
      filled += (ID ? Resolve(tables, name, *ID) : std::nullopt).value_or(Placeholder(name));
    }
    // The scan goes on behind the placeholder, so a name just filled in is not searched for
    // placeholders itself.
    text.remove_prefix(close + 1);
  }
}
}  // namespace

std::string Data::GetText(std::string_view textName, bool removeRuby) {
  const auto& texts = tables().f_textDictionary;
  const auto text = texts.find(HashCode::Make(textName));
  if (text == texts.end()) return {};
  // Names go in before the ruby step, so that ruby codes inside them are handled too.
  std::string filled = FillNames(tables(), text->second);
  return removeRuby ? UITextPro::RemoveRubyCode(std::move(filled)) : UITextPro::ReplaceRubyCode(std::move(filled));
}

std::string Data::GetListText(ListType listType, int32_t listNo) {
  const auto& lists = tables().f_listTextDictionary;
  const auto list = lists.find(+listType);
  if (list == lists.end()) return {};
  const auto text = list->second.find(listNo);
  return text == list->second.end() ? std::string() : text->second;
}

// Counts the entries and is no upper bound for listNo: a list with the numbers 1, 2 and 5 gives 3.
int32_t Data::GetListTextNum(ListType listType) {
  const auto& lists = tables().f_listTextDictionary;
  const auto list = lists.find(+listType);
  return list == lists.end() ? 0 : static_cast<int32_t>(list->second.size());
}

std::string Data::REPLACE_NUMBER_STRING_GET(int32_t number) { return Placeholder(engine::ToText(number)); }

std::string Data::ReplaceText(std::string_view text, std::string_view oldString, std::string_view newString) {
  return engine::Replace(text, Placeholder(oldString), newString);
}
std::string Data::ReplaceText(std::string_view text, int32_t replaceNumber, std::string_view replaceString) {
  constexpr int32_t LAST_NUMBER = 20;
  // 0 to 20 are replaced; with 21 the text comes back unchanged.
  if (replaceNumber < 0 || replaceNumber > LAST_NUMBER) return std::string(text);
  return ReplaceText(text, engine::ToText(replaceNumber), replaceString);
}
// A missing list entry is passed on as an empty string, whereas the overloads with a definition
// leave the text alone when nothing resolves.
std::string Data::ReplaceText(std::string_view text, int32_t replaceNumber, ListType listType, int32_t listNo) {
  return ReplaceText(text, replaceNumber, GetListText(listType, listNo));
}
std::string Data::ReplaceText(std::string_view text, std::string_view replaceString, std::string_view defineName,
                              int32_t defineID) {
  const auto name = Resolve(tables(), defineName, defineID);
  return name ? ReplaceText(text, replaceString, *name) : std::string(text);
}
std::string Data::ReplaceText(std::string_view text, int32_t replaceNumber, std::string_view defineName,
                              int32_t defineID) {
  const auto name = Resolve(tables(), defineName, defineID);
  return name ? ReplaceText(text, replaceNumber, *name) : std::string(text);
}

// Parameters and periods

const int32_t* Data::GetDefineParamByDataInt(Define::ParamType paramType) {
  const auto& params = tables().f_defineParamDictionary;
  const auto param = params.find(+paramType);
  return param == params.end() ? nullptr : &param->second;
}
int32_t Data::GetDefineParam(Define::ParamType paramType) {
  const int32_t* param = GetDefineParamByDataInt(paramType);
  return param != nullptr ? *param : -1;
}
// A stored 150 gives 1.5. A missing parameter gives -1 unscaled, the same as a stored -100.
float Data::GetDefineParamToHundredth(Define::ParamType paramType) {
  const int32_t* param = GetDefineParamByDataInt(paramType);
  return param != nullptr ? static_cast<float>(*param) * 0.01f : -1;
}

bool Data::IsFunctionEnabled(Define::FunctionType functionType) {
  const auto& functions = tables().f_functionEnableDictionary;
  const auto enabled = functions.find(+functionType);
  return enabled != functions.end() && enabled->second;
}

// Two zeros mean no limit. Otherwise both ends belong to the period: 100 to 200 holds at 100 and
// at 200, but not at 201.
bool Data::IsInBetweenTime(int64_t nowUnixTime, int64_t beginUnixTime, int64_t endUnixTime) {
  return (beginUnixTime == 0 && endUnixTime == 0) || (beginUnixTime <= nowUnixTime && nowUnixTime <= endUnixTime);
}
bool Data::IsIndefinitePeriod(int64_t endUnixTime) { return endUnixTime > 29'999'999'999; }

}  // namespace Orvane
