#pragma once

#include "masterdata/Record.h"

namespace Orvane {

/// A screen text under its key.
struct ScreenTextRow {
  static std::span<const Column> Columns();

  COLUMN(DEFINE) std::string define;
  COLUMN(TEXT) std::string text;
};

/// A short text under its list and number.
struct ListTextRow {
  static std::span<const Column> Columns();

  COLUMN(TYPE) DataListType type{};
  COLUMN(NO) int32_t no = 0;
  COLUMN(TEXT) std::string text;
};

/// A number of the game's tuning, or a feature's switch.
struct ParameterRow {
  static std::span<const Column> Columns();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(PARAM) int32_t param = 0;
};

/// A page of a talk in a speech balloon.
struct TextInfo {
  static std::span<const Column> Columns();
  static std::vector<TextInfo> GetTextInfoList(std::string_view fileName);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(PAGE_NUM) int32_t pageNumber = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(MOTIONS) Define::PuppetMotions motions{};
};

/// What a named placeholder stands for.
struct ReplaceTextInfo {
  static constexpr std::array<std::string_view, 1> TEXT_SEPARATE_STRINGS = {"<br>"};

  static std::span<const Column> Columns();
  RULE_COLUMNS(TEXTS)
  void SetData(Rows& row);

  COLUMN(CATEGORY) std::string category;
  COLUMN(TYPE) Define::ReplaceType type{};
  std::vector<std::string> texts;  // only of type `Text`
};

/// The page template of a kind of web page. Pages are found by position: one row for each type, in order.
struct URLInfo : Table<URLInfo, DataType::URLInfo> {
  static std::span<const Column> Columns();

  COLUMN(URL_TYPE) Define::URLType type{};
  COLUMN(TEMPLATE_NAME) std::string templateName;
};

struct PushNotificationInfo {
  static std::span<const Column> Columns();
  static void Create(std::vector<PushNotificationInfo>& list, const SheetEx& sheet) { list = ReadRows<PushNotificationInfo>(sheet); }

  COLUMN(NUMBER) int32_t number = 0;
  COLUMN(SEND_IMMEDIATELY) bool sendImmediately = false;
  COLUMN(SEND_DATE) std::string sendTimeText;
  COLUMN(TITLE) std::string title;
  COLUMN(MESSAGE) std::string detail;
};

/// A word that no name may contain.
struct BannedWordInfo : Table<BannedWordInfo, DataType::BannedWordInfo> {
  static std::span<const Column> Columns();

  COLUMN(WORD) std::string word;
};

/// A range of characters that names may use, as hexadecimal UTF-16 units.
struct AvaliableWordInfo : Table<AvaliableWordInfo, DataType::AvaliableWordInfo> {
  static std::span<const Column> Columns();

  COLUMN(START) std::string startWord;
  COLUMN(END) std::string endWord;
};

/// What a captain says before a match.
struct CommonMatchTalkInfo : Table<CommonMatchTalkInfo, DataType::CommonMatchTalkInfo> {
  static std::span<const Column> Columns();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(CHARACTER_ID) int32_t characterId = 0;
};

/// What two captains have to say to each other.
struct SpecialMatchTalkInfo : Table<SpecialMatchTalkInfo, DataType::SpecilaMatchTalkInfo> {
  static std::span<const Column> Columns();
  RULE_COLUMNS(CHARACTER_ID)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  int32_t characterAid = 0;
  int32_t characterBid = 0;
};

}  // namespace Orvane
