#pragma once

#include "masterdata/Record.h"

namespace Orvane {

/// A screen text under its key.
struct ScreenTextRow {
  SHEET(251, GameText, Important, "game_text")
  SHEET(252, TrekkalText, Important, "trekkal_text")
  SHEET(253, TeamText, Important, "team_text")
  SHEET(254, GachaText, Important, "gacha_text")
  SHEET(255, ButtonText, Important, "button_text")
  SHEET(256, SortText, Important, "sort_text")
  SHEET(257, MailText, Important, "mail_text")
  SHEET(258, NetworkText, Important, "network_text")
  SHEET(259, TestMapText, Important, "testmap_text")
  SHEET(260, ShopText, Important, "shop_text")
  SHEET(261, HomeText, Important, "home_text")
  SHEET(262, TitleText, Important, "title_text")
  SHEET(263, FriendText, Important, "friend_text")
  SHEET(264, PowerUpBoardText, Important, "powerup_board_text")
  SHEET(265, StadiumText, Important, "stadium_text")
  SHEET(266, RankingBattleText, Important, "ranking_battle_text")
  SHEET(267, RecordText, Important, "record_text")
  SHEET(268, TrainingGroundText, Important, "training_ground_text")
  SHEET(269, ProvisionalContractText, Important, "provisional_contract_text")
  static std::span<const Column> Columns();

  COLUMN(DEFINE) std::string define;
  COLUMN(TEXT) std::string text;
};

/// A short text under its list and number.
struct ListTextRow {
  SHEET(0, ListText, Important, "list")
  static std::span<const Column> Columns();

  COLUMN(TYPE) DataListType type{};
  COLUMN(NO) int32_t no = 0;
  COLUMN(TEXT) std::string text;
};

/// A number of the game's tuning, or a feature's switch.
struct ParameterRow {
  SHEET(97, DefineParamInfo, Important, "define_param_info")
  SHEET(98, FunctionInfo, Important, "function_info")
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
  SHEET(250, ReplaceText, Important, "replace_text")
  static constexpr std::array<std::string_view, 1> TEXT_SEPARATE_STRINGS = {"<br>"};

  static std::span<const Column> Columns();
  RULE_COLUMNS(TEXTS)
  void SetData(Rows& row);

  COLUMN(CATEGORY) std::string category;
  COLUMN(TYPE) Define::ReplaceType type{};
  std::vector<std::string> texts;  // only of type `Text`
};

/// The page template of a kind of web page. Pages are found by position: one row for each type, in order.
struct URLInfo : Table<URLInfo> {
  TABLE(275, URLInfo, Important, "url_info", GetURLInfoList)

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
struct BannedWordInfo : Table<BannedWordInfo> {
  TABLE(193, BannedWordInfo, Important, "banned_word_info", GetBannedWordInfoList)

  COLUMN(WORD) std::string word;
};

/// A range of characters that names may use, as hexadecimal UTF-16 units.
struct AvaliableWordInfo : Table<AvaliableWordInfo> {
  TABLE(194, AvaliableWordInfo, Important, "avaliable_word_info", GetAvaliableWordInfoList)

  COLUMN(START) std::string startWord;
  COLUMN(END) std::string endWord;
};

/// What a captain says before a match.
struct CommonMatchTalkInfo : Table<CommonMatchTalkInfo> {
  TABLE(3, CommonMatchTalkInfo, Common, "Match/Common/match_talk_info", GetCommonMatchTalkInfo(ID),
        GetCommonMatchTalkInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(CHARACTER_ID) int32_t characterId = 0;
};

/// What two captains have to say to each other.
struct SpecialMatchTalkInfo : Table<SpecialMatchTalkInfo> {
  TABLE(7, SpecilaMatchTalkInfo, Common, "Match/Special/match_talk_special_info", GetSpecialMatchTalkInfo(ID),
        GetSpecialMatchTalkInfoList)
  RULE_COLUMNS(CHARACTER_ID)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  int32_t characterAid = 0;
  int32_t characterBid = 0;
};

}  // namespace Orvane
