/*
 * Builds mission records from sheets of several layouts and turns the placeholders in their texts
 * into names and numbers. Each function that loads a kind names its sheet, and ReadMissions then
 * walks the rows while SetData fills one record, the kind choosing the columns. Titles and texts
 * stay templates until first asked for and are then replaced in place, once. The rest links
 * schedules, guide sheets, contracts and stage rewards to missions, events and conditions, which
 * must be loaded before that.
 */
#include "masterdata/Missions.h"

#include "engine/Numbers.h"
#include "framework/GameTime.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"

using engine::ToText;

namespace Orvane {

// missionIndex is the place of the mission within its row. A row of a character or book sheet can
// hold several missions, whose columns are read by index, while the other sheets hold one and pass
// 0.
void MissionInfo::SetData(Rows& row, DataMissionType kind, int32_t missionIndex) {
  missionType = kind;
  // The kind becomes a one-bit mask, so that it can be tested against a group such as CHARACTER |
  // BOOK. This needs kinds numbered below 32.
  const uint32_t kinds = 1u << +kind;
  row.Read(this, kinds);
  if ((kinds & (CHARACTER | BOOK)) != 0) ID = row.Integer("MISSION_ID", missionIndex);
  if ((kinds & CHARACTER) != 0) {
    // The row names the character; the place in the row stands for the rarity.
    const bool level = kind == DataMissionType::NormalCharacterLevel;
    type = level ? Define::MissionType::CharacterLevel : Define::MissionType::CharacterRarity;
    // A level mission takes its goal from the sheet. A rarity mission counts places instead, so
    // index 0 asks for rarity 1 and index 2 for rarity 3.
    typeParams = {row.Integer("ID"), level ? row.Integer("MISSION_LEVEL", missionIndex) : missionIndex + 1, 0};
    // These fields are set by hand because this branch does not go through ReadType.
    sortNum = ID;
    category = Define::MissionCategory::Figure;
    missionFlagCategory = Define::MissionFlagCategory::None;
    flagNo = -1;
  } else if (kind == DataMissionType::Daily) {
    type = static_cast<Define::MissionType>(row.Integer("TYPE_ID"));
    for (int32_t n = 0; n < TYPE_PARAM_NUM; ++n) typeParams[n] = row.Integer("TYPE_PARAM", n);
    return;  // the schedule of the day gives the reward
  } else if (kind != DataMissionType::NormalCharacterBook) {
    ReadType(row);
  }
  item = {row.Integer("REWARD_ID", missionIndex), row.Integer("REWARD_NUM", missionIndex),
          row.Text("REWARD_ACHIEVEMENT_KEY", missionIndex)};
}

// A row states its goal in one of two sets of columns. A TYPE_ID of -1 hands over to the FLAG
// columns, and any other leaves the flag category and flagNo at -1.
void MissionInfo::ReadType(const Rows& row) {
  const bool counted = row.Integer("TYPE_ID") != -1;
  type = static_cast<Define::MissionType>(counted ? row.Integer("TYPE_ID") : row.Integer("FLAG_TYPE_ID"));
  for (int32_t n = 0; n < TYPE_PARAM_NUM; ++n)
    typeParams[n] = counted ? row.Integer("TYPE_PARAM", n) : row.Integer("FLAG_PARAM", n);
  missionFlagCategory = static_cast<Define::MissionFlagCategory>(counted ? -1 : row.Integer("FLAG_CATEGRY"));
  flagNo = counted ? -1 : row.Integer("FLAG_NO");
}

namespace {
// Appends without clearing, which lets the missions of several events gather in one list. Reading
// the same event twice would enter its missions twice.
void ReadMissions(std::string_view sheetName, DataMissionType kind, int32_t missionsInRow, int32_t eventID,
                  RecordList<MissionInfo>& list) {
  // Tests a range of the enum, so the order in which the kinds are declared matters: one placed
  // between these two counts as a kind with empty places.
  const bool mayBeEmpty = kind >= DataMissionType::NormalCharacterLevel && kind <= DataMissionType::NormalCharacterBook;
  ReadTable(sheetName, MissionInfo::Columns(), [&](Rows& row) {
    for (int32_t index = 0; index < missionsInRow; ++index) {
      // An empty place does not end the row, as later places can still hold a mission.
      if (mayBeEmpty && row.Integer("MISSION_ID", index) == -1) continue;
      auto* mission = MakeRecord<MissionInfo>();
      mission->SetData(row, kind, index);
      mission->eventID = eventID;
      list.push_back(mission);
    }
  });
}

// Reloads the list from scratch, with event ID 0 for missions read without an event.
void CreateMissions(DataType dataType, DataMissionType kind, int32_t missionsInRow, RecordList<MissionInfo>& list) {
  list.clear();
  ReadMissions(GetSheetName(dataType), kind, missionsInRow, 0, list);
}

void AddMissionsOfEvent(DataType dataType, DataMissionType kind, int32_t eventID, RecordList<MissionInfo>& list) {
  // One sheet name serves as the pattern for all events: the label in it gives way to the event's
  // number.
  ReadMissions(engine::Replace(GetSheetName(dataType), REPLACE_LABEL_RANKING_ID, ToText(eventID)), kind, 1, eventID,
               list);
}
}  // namespace

void MissionInfo::CreateNormal(RecordList<MissionInfo>& list) {
  CreateMissions(DataType::NormalMissionInfo, DataMissionType::Normal, 1, list);
}
void MissionInfo::CreateNormalCharacterLevel(RecordList<MissionInfo>& list) {
  CreateMissions(DataType::NormalMissionCharacterLevelInfo, DataMissionType::NormalCharacterLevel,
                 NORMAL_MISSION_CHARACTER_LEVEL_INFO_NUM, list);
}
void MissionInfo::CreateNormalCharacterRarity(RecordList<MissionInfo>& list) {
  // Shares its missions per row with the level sheet, so a change to the constant affects how both
  // are read.
  CreateMissions(DataType::NormalMissionCharacterRarityInfo, DataMissionType::NormalCharacterRarity,
                 NORMAL_MISSION_CHARACTER_LEVEL_INFO_NUM, list);
}
void MissionInfo::CreateNormalCharacterBook(RecordList<MissionInfo>& list) {
  CreateMissions(DataType::CharacterBookInfo, DataMissionType::NormalCharacterBook,
                 NORMAL_MISSION_CHARACTER_BOOK_INFO_NUM, list);
}
void MissionInfo::CreateDaily(RecordList<MissionInfo>& list) {
  CreateMissions(DataType::DailyMissionInfo, DataMissionType::Daily, 1, list);
}
void MissionInfo::CreateBeginnersGuide(RecordList<MissionInfo>& list) {
  CreateMissions(DataType::BeginnersGuideMissionInfo, DataMissionType::BeginnersGuide, 1, list);
}
void MissionInfo::CreateEventCard(RecordList<MissionInfo>& list) {
  CreateMissions(DataType::EventCardMissionInfo, DataMissionType::EventCard, 1, list);
}
void MissionInfo::CreateEvent(int32_t eventID, RecordList<MissionInfo>& list) {
  AddMissionsOfEvent(DataType::EventMissionInfo, DataMissionType::Event, eventID, list);
}
void MissionInfo::CreateProvisionalContract(int32_t eventID, RecordList<MissionInfo>& list) {
  AddMissionsOfEvent(DataType::ProvisionalContractMissionInfo, DataMissionType::Provisional, eventID, list);
}

// Joins the lists so that the other overload handles all kinds in one call. Only pointers are
// copied, so it gets the same records.
void MissionInfo::SetEventTime(const Lists& lists) {
  RecordList<MissionInfo> all;
  for (const auto& list : lists) all.insert(all.end(), list.begin(), list.end());
  SetEventTime(all);
}

// Texts

const std::string& MissionInfo::GetReplacedTitle() {
  // Either getter prepares both strings, so it does not matter which is called first.
  ReplaceText();
  return title;
}
const std::string& MissionInfo::GetReplacedText() {
  ReplaceText();
  return text;
}

void MissionInfo::ReplaceText() {
  // Replacing overwrites the templates, so the flag keeps a second call from running over finished
  // text. Later changes to typeParams no longer show.
  if (textReplaced) return;
  if (missionType == DataMissionType::Daily) ReplaceTextDaily();
  else ReplaceTextCommon();
  textReplaced = true;
}

// This overload and those after it treat title and text alike. Where a string is due, a
// placeholder number is converted to text and passed on.
void MissionInfo::ReplaceText(std::string_view oldString, std::string_view newString) {
  for (std::string* part : {&title, &text}) *part = Data::ReplaceText(*part, oldString, newString);
}
void MissionInfo::ReplaceText(int32_t replaceNumber, std::string_view newString) {
  ReplaceText(ToText(replaceNumber), newString);
}
void MissionInfo::ReplaceText(int32_t replaceNumber, DataListType listType, int32_t listNo) {
  for (std::string* part : {&title, &text}) *part = Data::ReplaceText(*part, replaceNumber, listType, listNo);
}
void MissionInfo::ReplaceText(std::string_view replaceString, std::string_view defineName, int32_t defineID) {
  for (std::string* part : {&title, &text}) *part = Data::ReplaceText(*part, replaceString, defineName, defineID);
}
void MissionInfo::ReplaceText(int32_t replaceNumber, std::string_view defineName, int32_t defineID) {
  ReplaceText(ToText(replaceNumber), defineName, defineID);
}

void MissionInfo::ReplaceTextDaily() {
  for (int32_t n = 0; n < REPLACE_PARAM_NUM_MISSION; ++n) ReplaceText(n, ToText(typeParams[n]));
}

void MissionInfo::ReplaceTextCommon() {
  const auto& param = typeParams;
  // Unlike the two helpers below, this one puts in -1 as well.
  const auto number = [&](int32_t n) { ReplaceText(n, ToText(param[n])); };
  // A parameter of -1 names nothing, unless the kind always has one.
  const auto list = [&](int32_t n, DataListType type, bool always = false) {
    if (always || param[n] != -1) ReplaceText(n, type, param[n]);
  };
  const auto name = [&](int32_t n, const char* define, bool always = false) {
    if (always || param[n] != -1) ReplaceText(n, define, param[n]);
  };
  using enum Define::MissionType;
  // Each case says what its parameters mean. With parameters 7, 3, 0 a CoachLevel text gets the
  // name of coach 7 for placeholder 0 and the number 3 for placeholder 1.
  switch (type) {
    case NumUsedSpecialMoves: list(0, DataListType::SpecialMoveType), number(1); break;
    case NumUsedRecoveryItems: name(0, "GIMMICK_EFFECT_TYPE"), number(1); break;
    case PlayedWithCharacter: name(0, "CHARACTER_FORMAL_NAME"); break;
    case AreaCleared: name(0, "AREA_NAME"); break;
    case SecretStageOpened:
    case StageCleared: name(0, "STAGE_NAME"); break;
    case CoachLevel:
    case CoachUsedCount:
    case WinOfSpecifiedCoach: name(0, "COACH_NAME"), number(1); break;
    case ManagerLevel:
    case ManagerUsedCount:
    case WinOfSpecifiedManager: name(0, "MANAGER_NAME"), number(1); break;
    case MaxCharacterParam: list(0, DataListType::CharacterParameterType), number(1); break;
    case MaxSpecialMoveLevel:
    case NumMasterCharacterSkills:
    case NumCharacterLimitBreaks:
    case CharacterLevel:
    case CharacterStrengthenOnce:
    case CharacterRankUpOnce: name(0, "CHARACTER_FORMAL_NAME"), number(1); break;
    case NumCharacterRankUps: list(0, DataListType::Rarity), number(1); break;
    case CharacterRarity: name(0, "CHARACTER_FORMAL_NAME", true), list(1, DataListType::Rarity, true); break;
    case NumCharacterInArea: name(0, "CHARACTER_FORMAL_NAME", true), name(1, "STAGE_NAME", true); break;
    case NumCharacterOfAffiliation: name(0, "AFFILIATION_NAME"), number(1); break;
    case CharacterGet: name(0, "CHARACTER_FORMAL_NAME"), list(1, DataListType::Rarity); break;
    case NumAcquiredItems: name(0, "ITEM_NAME"), number(1); break;
    case NumAcquiredEquipmentTypes:
    case MaxEquipmentStrengthen: list(0, DataListType::EquipmentType), number(1); break;
    case FilledPowerUpBoard: number(0), name(1, "POWERUP_BOARD_NAME"); break;
    case Define::MissionType::LimitedTimeRecord: ReplaceTextOfRecord(); break;
    case CharacterChangedInGame: list(0, DataListType::FieldPosition), number(1); break;
    case WinOfSameAttributeCharacterOnly: list(0, DataListType::Attribute), number(1); break;
    case WinOfSameAffiliationCharacterOnly: name(0, "AFFILIATION_NAME"), name(1, "STAGE_NAME"), number(1); break;
    case LinkedBoard: name(0, "POWERUP_BOARD_NAME"); break;
    // A type without a case shows all three parameters as numbers, so a new type whose parameters
    // are IDs needs a case of its own.
    default: number(0), number(1), number(2); break;
  }
}

void MissionInfo::ReplaceTextOfRecord() {
  // The mission counts the record that its first parameter names, up to the second.
  const LimitedTimeRecordInfo* record = Data::GetLimitedTimeRecordInfo(typeParams[0]);
  // Without the record both placeholders stay in the text.
  if (record == nullptr) return;
  using enum Define::LimitedTimeRecordType;
  switch (record->limitedTimeRecordType) {
    case NumTimesCharacterUses:
    case NumTimesCharacterWins:
    case NumTimesCharacterScores:
    case NumTimesCharacterUsedSpecialMoves:
      // An option of -1 names no character. Placeholder 0 then stays, and the goal is still filled
      // in below.
      if (const int32_t character = record->limitedTimeRecordOptions[0]; character != -1)
        ReplaceText(0, "CHARACTER_FORMAL_NAME", character);
      break;
    default: break;
  }
  ReplaceText(1, ToText(typeParams[1]));
}

// Schedules, guide sheets and contracts

void DailyMissionScheduleInfo::Create(RecordList<DailyMissionScheduleInfo>& list) {
  list.clear();
  ReadTable(GetSheetName(DataType::DailyMissionScheduleInfo), Columns(), [&](Rows& row) {
    auto* schedule = MakeRecord<DailyMissionScheduleInfo>();
    row.Read(schedule);
    // A slot without a mission must not offer a reward, so whatever the row gave it is reset.
    for (int32_t n = 0; n < MISSION_NUM; ++n)
      if (schedule->missionIDs[n] == -1) schedule->items[n] = {};
    // The test is made at load, and a schedule that fails it does not enter the list.
    if (schedule->CanUse(0)) list.push_back(schedule);
  });
}

// The daily missions must be loaded by now. A slot of -1 keeps its pointer as it was.
void DailyMissionScheduleInfo::SetReference(const RecordList<DailyMissionScheduleInfo>& list) {
  for (DailyMissionScheduleInfo* schedule : list)
    for (int32_t n = 0; n < MISSION_NUM; ++n)
      if (schedule->missionIDs[n] != -1)
        schedule->missionInfos[n] = Data::GetMissionInfo(DataMissionType::Daily, schedule->missionIDs[n]);
}

void BeginnersGuideSheetInfo::SetReference(const RecordList<BeginnersGuideSheetInfo>& list,
                                           const RecordList<MissionInfo>& beginnersGuideMissionInfoList) {
  for (BeginnersGuideSheetInfo* sheet : list) {
    for (MissionInfo* mission : beginnersGuideMissionInfoList) {
      // The range is checked before the place serves as an index, so a mission put outside the
      // sheet is skipped. Of two missions with the same sheet and place, the later one stays.
      const int32_t place = mission->beginnersGuideSheetPutIndex;
      if (mission->beginnersGuideSheetID == sheet->ID && place >= 0 && place < MISSION_NUM)
        sheet->missionInfos[place] = mission;
    }
  }
}

void ProvisionalContractInfo::SetEventInfoTime(const RecordList<ProvisionalContractInfo>& list,
                                               const RecordMap<EventInfo>& eventInfoDictionary) {
  for (ProvisionalContractInfo* contract : list) {
    const EventInfo* event = records::Find(eventInfoDictionary, contract->eventID);
    if (event == nullptr) continue;
    // Each limit is filled in by itself, so a contract with only an opening time of its own still
    // takes the event's closing time.
    if (contract->openTimeText.empty()) contract->openTimeText = event->openTimeText;
    if (contract->closeTimeText.empty()) contract->closeTimeText = event->closeTimeText;
  }
}

RecordList<MissionInfo> ProvisionalContractInfo::GetMissionInfoList() const {
  const RecordList<MissionInfo>& open = Data::GetMissionInfoList(DataMissionType::Provisional, false, 0);
  RecordList<MissionInfo> missions;
  // The result follows the order of missionIDs and leaves out those not found in the open list. It
  // can be shorter, so an index into it is not a place in missionIDs.
  for (int32_t missionID : missionIDs)
    if (auto mission = std::ranges::find(open, missionID, &MissionInfo::ID); mission != open.end())
      missions.push_back(*mission);
  return missions;
}

int32_t ProvisionalContractInfo::GetScriptCommonID(int32_t index) const {
  // Index 0 gives Common_1, and the common scripts must follow one another in the enum without
  // gaps. Where At finds no entry the answer is -1.
  const int32_t* ID = scriptIDs.At(static_cast<ScriptType>(+ScriptType::Common_1 + index));
  return ID == nullptr ? -1 : *ID;
}

// Special rewards of stages

const std::string& SpecialRewardConditionInfo::GetReplacedText() {
  using enum Define::SpecialRewardCondition;
  // Where the first parameter is an ID, the numbers start at 1, so that placeholder 0 does not
  // show a bare ID. If that ID is -1, placeholder 0 stays.
  int32_t numbersFrom = 0;
  const bool named = typeParams[0] != -1;
  switch (type) {
    case WinOfSpecifiedCharacter:
      if (named) text = Data::ReplaceText(text, 0, "CHARACTER_NAME", typeParams[0]);
      numbersFrom = 1;
      break;
    case WinOfSpecifiedAffiliationCharacter:
      if (named) text = Data::ReplaceText(text, 0, "AFFILIATION_NAME", typeParams[0]);
      numbersFrom = 1;
      break;
    case WinOfSpecifiedSeriesCharacter:
      if (named) text = Data::ReplaceText(text, 0, DataListType::Series, typeParams[0]);
      numbersFrom = 1;
      break;
    default: break;
  }
  // The result is written back into text, so a placeholder once replaced no longer follows its
  // parameter.
  for (int32_t n = numbersFrom; n < std::ssize(typeParams); ++n)
    text = Data::ReplaceText(text, n, ToText(typeParams[n]));
  return text;
}

// Needs the conditions to be loaded, as it looks each one up by ID.
void SpecialRewardInfo::SetReference(const Dictionary& dictionary) {
  for (const auto& [ID, list] : dictionary)
    for (SpecialRewardInfo* reward : list)
      reward->conditionInfo = Data::GetSpecialRewardConditionInfo(reward->conditionID);
}

bool SpecialRewardInfo::CanUsed() const {
  // Read once, so that both limits are held against the same moment.
  const int64_t now = gameUnixTime;
  // A clock of 0 or a missing limit gives false. Both ends count: limits of 100 and 200 accept 100
  // and 200 but not 201.
  return now != 0 && !beginLimitedTime.empty() && !endLimitedTime.empty() && beginLimitedTime.unixTime() <= now &&
         now <= endLimitedTime.unixTime();
}

}  // namespace Orvane
