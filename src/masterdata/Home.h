/*
 * Describes the sheets behind the home screen, the fan club, the story puppets, the title screen
 * and the tips. Voices and gifts name what they belong to, and their SetReference hangs them onto
 * the characters and fan levels. Both tables of such a pair must therefore be read before the
 * linking starts. Tips come from four sheets that share one type, with masks for the columns that
 * some of them lack.
 */
#pragma once

#include "masterdata/Record.h"

namespace Orvane {

struct HomeCharacterVoiceInfo;

struct HomeBgInfo : Table<HomeBgInfo> {
  TABLE(96, HomeBgInfo, Common, "home_bg_info", GetHomeBgInfo(ID))

  COLUMN(ID) int32_t ID = 0;
  COLUMN(FILENAME) std::string filename;
  COLUMN(TEXT) std::string text;
  COLUMN(BGM) int32_t BGMCueID = 0;
  COLUMN(SORT) int32_t sort = 0;
};

struct DioramaInfo : Table<DioramaInfo> {
  TABLE(95, DioramaInfo, Common, "diorama_info", GetDioramaInfo(ID))

  COLUMN(ID) int32_t ID = 0;
  COLUMN(FILENAME) std::string filename;
  COLUMN(TEXT) std::string text;
  COLUMN(DETAIL) std::string detail;
  COLUMN(SORT) int32_t sort = 0;
};

struct HomeCharacterInfo : Table<HomeCharacterInfo> {
  // The voice sheet has the same {series_name} placeholder. Both must be read for the same series,
  // or the voices won't find their characters.
  TABLE(90, HomeCharacterInfo, Common2, "character_home_{series_name}_info", GetHomeCharacterInfo[ID],
        GetHomeCharacterInfoList)
  const HomeCharacterVoiceInfo* GetHomeCharacterVoiceInfo(int32_t voiceID) const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN(BASE_ID) int32_t baseID = 0;
  COLUMN(PUPPET_ID) int32_t puppetID = 0;
  COLUMN(FACE_NUMBER) int32_t faceNumber = 0;
  COLUMN(TEXTURE_NAME) std::string textureName;
  COLUMN(SHEET_NAME) std::string cueSheetName;
  // No column: the voices append themselves in the order of their sheet. A new row in the middle
  // would move the later ones to other positions.
  RecordList<HomeCharacterVoiceInfo> voiceInfoList;  // the player's data keeps positions in it
};

/// A line that a character of the home screen says.
struct HomeCharacterVoiceInfo : Table<HomeCharacterVoiceInfo> {
  TABLE(91, HomeCharacterVoiceInfo, Common2, "character_home_voice_{series_name}_info")
  static void SetReference(const RecordList<HomeCharacterVoiceInfo>& list);
  int64_t eventUnixTime() const { return eventTimeText.unixTime(); }

  COLUMN(ID) int32_t ID = 0;
  // The ID of a HomeCharacterInfo. Several voices can share it, which is how a character gets more
  // than one line.
  COLUMN(HOME_CHARA_ID) int32_t homeCharacterID = 0;
  COLUMN(MESSAGE) std::string message;
  COLUMN(EVENT_DATE) TimeText eventTimeText;  // the day whose line it is
  COLUMN(CUE_ID) int32_t cueID = 0;
  COLUMN(SCRIPT_ID) int32_t scriptID = 0;
  COLUMN(SCRIPT_FACE_NUMBER) int32_t scriptFaceNumber = 0;
  // Null when no character has homeCharacterID; such a voice is in no voiceInfoList either.
  const HomeCharacterInfo* homeCharacterInfo = nullptr;
};

/// A stick puppet of the story scenes. Puppets of one character differ by their clothes.
struct PuppetInfo : Table<PuppetInfo> {
  TABLE(203, PuppetInfo, Common, "story_character_info", GetPuppetInfo(ID), GetPuppetInfoList)
  static constexpr std::string_view FORMAT_NAME_PREFAB = "MenuPrefabs/Stickpuppets/stickpuppet_{0}";
  static constexpr std::string_view FORMAT_NAME_COLLECTION = "Spritecollections/Stickpupets/stickpuppet_{0}";

  // Bound to no field, so their values are not kept in the record.
  RULE_COLUMNS(CLOTHES_DEBUG, SERIES_DEBUG)
  std::string GetPrefabName() const;
  std::string GetCollectionName() const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(ID_BASE) int32_t baseID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(CLOTHES) Define::Clothes clothes{};
  COLUMN(BODY_TYPE) int32_t bodySize = 0;
  COLUMN(TALK_SE) int32_t talkSoundType = 0;
  COLUMN(EXIST) bool exist = false;  // has pictures of its own
};

/// How many fans a won match adds, by the rarity of the character.
struct ClubFanAddInfo : Table<ClubFanAddInfo> {
  TABLE(94, ClubFanAddInfo, Common, "club_fan_add_info", GetClubFanAddInfo(rarity))

  COLUMN(ID) int32_t ID = 0;
  COLUMN(RARITY) Define::Rarity rarity{};
  COLUMN(ADD_OVER) int32_t addOver = 0;
  COLUMN(ADD_UNDER) int32_t addUnder = 0;
};

/// A level of fans, from a number on.
struct ClubFanInfo : Table<ClubFanInfo> {
  TABLE(92, ClubFanInfo, Common, "club_fan_info", GetClubFanInfo(ID), GetClubFanInfoList)
  static constexpr int TYPE_NUM = 5;

  struct Gift {
    int32_t ID = 0;
    // A share relative to the other gifts in the list, above 0 for each gift that
    // ClubGiftInfo::SetReference adds.
    int32_t weight = 0;
  };


  COLUMN(ID) int32_t ID = 0;
  COLUMN(FAN_NUM) int32_t numFans = 0;
  // Appended to by ClubGiftInfo::SetReference, which doesn't clear it first. A second run on the
  // same records would list every gift twice.
  std::vector<Gift> giftList;
};

/// What fans send.
struct ClubGiftInfo : Table<ClubGiftInfo> {
  TABLE(93, ClubGiftInfo, Common, "club_gift_info", GetClubGiftInfo[ID])
  static constexpr int ITEM_NUM = 3;

  struct Item {
    int32_t ID = 0;
    int32_t num = 0;
  };

  static void SetReference(const RecordList<ClubGiftInfo>& list, const RecordList<ClubFanInfo>& clubFanInfoList);

  COLUMN(ID) int32_t ID = 0;
  // ID names the member of Item here, not the gift's own ID above. Place n of both columns makes
  // one item with its number.
  COLUMN(ITEM_ID, ID) COLUMN(ITEM_NUM, num) std::array<Item, ITEM_NUM> items;
  COLUMN(RARE) bool rareItem = false;
  // Place n counts for the fan level at position n of the list, whatever ID that level has. With
  // weights 0, 0, 5, 5, 10 the gift is missing from the first two levels and enters the other
  // three.
  COLUMN(WEIGHT) std::array<int32_t, ClubFanInfo::TYPE_NUM> weights{};  // by fan level
};

/// A title screen for a season.
struct TitleInfo : Period, Table<TitleInfo> {
  TABLE(274, TitleInfo, Important, "title_info", GetTitleInfo(ID), GetTitleInfoList)
  /// Without a period it never takes the place of the usual one.
  bool CanUse(int64_t unixTime) const { return closeUnixTime() != 0 && Period::CanUse(unixTime); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(PREFAB) std::string prefabName;
  COLUMN(PREFAB_FOOTER) std::string footerPrefabName;
  COLUMN(SOUND_ID) int32_t soundID = 0;
  COLUMN(SHEET_NAME) std::string sheetName;
};

struct TipsInfo {
  SHEET(270, TipsNormalInfo, Important, "tips_normal_info")
  SHEET(271, TipsProverbInfo, Important, "tips_proverb_info")
  SHEET(272, TipsVictoryInfo, Important, "tips_victory_info")
  SHEET(273, TipsWorldViewInfo, Important, "tips_worldview_info")
  using TipsType = Orvane::TipsType;
  // Create reads a row with the mask 1 << type, so these two bits have to agree with the numbers
  // in TipsType: 1 for proverbs and 3 for the world view.
  static constexpr uint32_t PROVERB = 1 << 1;
  static constexpr uint32_t WORLD_VIEW = 1 << 3;

  static std::span<const Column> Columns();
  static void Create(RecordList<TipsInfo>& list, DataType dataType, TipsType tipsType);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TYPE) int32_t type = 0;
  COLUMN(TITLE) std::string title;
  COLUMN(DETAIL) std::string detail;
  // Stays 0 for tips of the other types, whose rows are read without this column.
  COLUMN_FOR(PROVERB, CHARACTER_ID) int32_t characterID = 0;
  std::string characterName;  // no sheet fills it
  COLUMN_FOR(PROVERB | WORLD_VIEW, PREFAB_NAME) std::string prefabName;
  COLUMN_FOR(WORLD_VIEW, WORLD_VIEW_TYPE) int32_t worldViewType = 0;
};

}  // namespace Orvane
