/*
 * Turns the special move sheets into linked records and answers questions about a move. Reading a
 * row fills one record; SetReference then joins moves to their clips and partner conditions, and
 * clips to their grade textures, so it must come after all of these are loaded. Directory names
 * and the partner text are worked out on first use and kept in the record. The experience table is
 * the exception to one record for each row: its rows are gathered by rarity first and then spread
 * over the limit break counts.
 */
#include "masterdata/SpecialMoves.h"

#include "engine/Numbers.h"
#include "engine/Wrap.h"
#include "masterdata/Data.h"

namespace Orvane {

// Clips

void SpecialMoveClipInfo::SetData(Rows& row) {
  row.Read(this);
  // A file number of -1 means that the clip uses files under its own ID. This has to follow the
  // read and come before directoryName, which builds on fileID.
  if (fileID == -1) fileID = ID;
  existsTelopResources[0] = true;
  // Series 0 is always present and has no cell, so the cells lag by one: series 3 looks at cell 2.
  // Any content counts as a yes.
  for (int32_t series = 1; series < std::ssize(existsTelopResources); ++series)
    existsTelopResources[series] = !row.Cell("TELOP_RESOURCE_EXISTS", series - 1).IsEmpty();
  // Adds eight actors whatever numOfPlayingActors says, so that the index matches the column
  // number. The list is appended to, so a record should be filled once only.
  for (int32_t n = 0; n < ACTOR_NUM; ++n) {
    auto* actor = MakeRecord<ClipActorInfo>();
    actor->type = static_cast<Define::ActorType>(row.Integer("ACTOR_TYPE", n));
    actor->conditionType = static_cast<Define::ActorConditionType>(row.Integer("ACTOR_CONDITION", n));
    actor->subConditionType = static_cast<Define::ActorSubConditionType>(row.Integer("ACTOR_SUB_CONDITION_TYPE", n));
    clipActorInfoList.push_back(actor);
  }
}

void SpecialMoveClipInfo::SetReference(const RecordList<SpecialMoveClipInfo>& list) {
  for (SpecialMoveClipInfo* clip : list)
    clip->specialMoveGradeInfo = Data::GetSpecialMoveGradeInfo(clip->highgradeLine);
}

const std::string& SpecialMoveClipInfo::directoryName() {
  return MakeDirectoryName(fileID, directoryID, f_directoryName);
}
const std::string& SpecialMoveClipInfo::baseDirectoryName() {
  return MakeDirectoryName(ID, baseDirectoryID, f_baseDirectoryName);
}

// Example: number 12345 gives 12345 / 100 = 123, then (123 - 1) / 100 = 1, so the directory is 1 *
// 100 + 1 = 101. It holds the numbers 10100 to 20099. The remainder by 10 makes the directories
// repeat after ten steps.
const std::string& SpecialMoveClipInfo::MakeDirectoryName(int32_t number, int32_t& directoryID,
                                                          std::string& name) const {
  // A filled name is the mark that the work is done. Later changes to the number or type have no
  // effect.
  if (!name.empty()) return name;
  // The cast to an unsigned type turns a negative value into a huge one, so the single comparison
  // below catches both ends of the range.
  const auto kind = static_cast<size_t>(+type);
  // Leaves before directoryID is set, which therefore stays 0 for dummies.
  if (usedDummyData || kind >= TypeDirectoryNames.size()) return name = "Specials/_Dummies";
  // A directory holds a hundred groups of a hundred numbers.
  directoryID = (number / 100 - 1) / 100 % 10 * 100 + 1;
  return name = engine::FormatText("Specials/{0}/{1:D3}", TypeDirectoryNames[kind], directoryID);
}

// Special moves

void SpecialMoveInfo::SetReference(const RecordList<SpecialMoveInfo>& list,
                                   const RecordList<SpecialMoveClipInfo>& clipInfoList,
                                   const RecordMap<SpecialMovePartnerConditionInfo>& partnerConditionInfoDictionary) {
  std::unordered_map<int32_t, RecordList<SpecialMoveClipInfo>> clips;
  // Grouping first spares a walk over all clips for each move, and it keeps the clips in the order
  // of their list.
  for (SpecialMoveClipInfo* clip : clipInfoList) clips[clip->baseID].push_back(clip);
  for (SpecialMoveInfo* move : list) {
    // A move without clips gets an empty list here, for which GetSpecialMoveClipInfo returns null.
    move->specialMoveClipInfos = clips[move->ID];
    move->specialMovePartnerConditionInfo = records::Find(partnerConditionInfoDictionary, move->partnerConditionID);
  }
}

// A match ends the search at once. Otherwise the whole list is walked, so the last of several
// common clips wins, and the first clip serves only if there is no common one.
SpecialMoveClipInfo* SpecialMoveInfo::GetSpecialMoveClipInfo(Define::MainSeries mainSeries) const {
  if (specialMoveClipInfos.empty()) return nullptr;
  SpecialMoveClipInfo* fallback = specialMoveClipInfos.front();
  for (SpecialMoveClipInfo* clip : specialMoveClipInfos) {
    if (clip->mainSeries == mainSeries) return clip;
    if (clip->mainSeries == Define::MainSeries::Common) fallback = clip;
  }
  return fallback;
}

bool SpecialMoveInfo::CanFilterOn(int64_t unixTime) const { return HasBegun(unixTime, filterOnUnixTime()); }

bool SpecialMoveInfo::IsAcquisitionCondition() const {
  // The number -1 is the value that asks for nothing. One other value among the conditions is
  // enough for a yes.
  const auto asks = [](auto value) { return +value != -1; };
  return asks(acquisitionConditionAttribute) || asks(acquisitionConditionSex) ||
         std::ranges::any_of(acquisitionConditionBodyHeights, asks) ||
         std::ranges::any_of(acquisitionConditionBodyShapes, asks);
}

bool SpecialMoveInfo::IsExistenceCondition() const {
  // A partner record that names no kind of condition counts as no condition.
  return enemyCoatOnly ||
         (specialMovePartnerConditionInfo != nullptr && !specialMovePartnerConditionInfo->conditionInfoList.empty());
}

// Settles the cases that need the data of the move and leaves the rest to the version that knows
// just the type. A long shot is thus LongShoot and not Shoot, and also ShootAll through the last
// line.
bool SpecialMoveInfo::IsSpecialMoveDetailType(Define::SpecialMoveDetailType detailType) const {
  using enum Define::SpecialMoveDetailType;
  switch (type) {
    case Define::SpecialMoveType::Shoot:
      if (detailType == LongShoot) return longShoot;
      if (detailType == Shoot) return !longShoot;
      break;
    case Define::SpecialMoveType::Keeper:
      if (detailType == Catch) return keeperEffect() == Define::SpecialMoveKeeperEffect::Catch;
      // Whatever is not a catch counts as a punch, so a new keeper effect would land here.
      if (detailType == Punch) return keeperEffect() != Define::SpecialMoveKeeperEffect::Catch;
      break;
    default: break;
  }
  return IsSpecialMoveDetailType(type, detailType);
}

// Knows the type alone. Shoot and LongShoot are therefore false here even for a shot, and a block
// answers yes to dribble blocks and shot blocks alike.
bool SpecialMoveInfo::IsSpecialMoveDetailType(Define::SpecialMoveType specialMoveType,
                                              Define::SpecialMoveDetailType detailType) {
  using enum Define::SpecialMoveDetailType;
  switch (specialMoveType) {
    case Define::SpecialMoveType::Shoot: return detailType == ShootAll;
    case Define::SpecialMoveType::Dribble: return detailType == Dribble;
    case Define::SpecialMoveType::Block:
      return detailType == DribbleBlock || detailType == ShootBlock || detailType == BlockAll;
    case Define::SpecialMoveType::Keeper: return detailType == CatchAll;
    default: return false;
  }
}

// Partners

void SpecialMovePartnerConditionInfo::ConditionInfo::AddParam(int32_t param) {
  if (numSpecialMovePartnerConditionParams < PARTNER_CONDITION_PARAM_NUM)
    specialMovePartnerConditionParams[numSpecialMovePartnerConditionParams++] = param;
}

void SpecialMovePartnerConditionInfo::SetData(Rows& row) {
  row.Read(this);
  for (int32_t n = 0; n < PARTNER_CONDITION_PARAM_NUM; ++n) {
    // Slot n of the kinds belongs to slot n of the values. Kinds Sex, Attribute, Sex with values
    // 1, 4, 2 become two groups: Sex with 1 and 2, Attribute with 4. A kind of None drops its
    // value too.
    const Define::SpecialMovePartnerCondition kind = specialMovePartnerConditions[n];
    if (kind == Define::SpecialMovePartnerCondition::None) continue;
    auto group = std::ranges::find(conditionInfoList, kind, &ConditionInfo::specialMovePartnerCondition);
    if (group == conditionInfoList.end())
      group = conditionInfoList.insert(group, {.specialMovePartnerCondition = kind});
    group->AddParam(specialMovePartnerConditionParams[n]);
  }
}

const std::string& SpecialMovePartnerConditionInfo::GetReplacedDetail() {
  // Sets the mark and tests its old value in one step. The text is fixed by the first call, so the
  // data it draws names from has to be loaded by then.
  if (std::exchange(textReplaced, true)) return detail;
  for (int32_t n = 0; n < PARTNER_CONDITION_PARAM_NUM; ++n) {
    const int32_t value = specialMovePartnerConditionParams[n];
    // The slot number goes along with the value, so the text refers to values by position, and a
    // skipped slot does not shift the others.
    const auto list = [&](DataListType type) { detail = Data::ReplaceText(detail, n, type, value); };
    using enum Define::SpecialMovePartnerCondition;
    switch (specialMovePartnerConditions[n]) {
      case Attribute: list(DataListType::Attribute); break;
      case CharacterSize: list(DataListType::CharacterSizeType); break;
      // Move names go by a text key, while the other kinds name one of the data lists.
      case HaveSpecialMove: detail = Data::ReplaceText(detail, n, "SPECIAL_MOVE_NAME", value); break;
      case BodyHeight: list(DataListType::BodyHeight); break;
      case BodyShape: list(DataListType::BodyShape); break;
      case Sex: list(DataListType::Sex); break;
      case FieldPosition: list(DataListType::FieldPosition); break;
      default: break;
    }
  }
  return detail;
}

// Limit breaks

void SpecialMoveExpTableInfo::Create(RecordList<SpecialMoveExpTableInfo>& list,
                                     RecordMap<SpecialMoveExpTableInfo>& dictionary) {
  constexpr int32_t LIMIT_BREAK_COUNTS = 10;
  list.clear();
  dictionary.clear();
  engine::EnumArray<Define::SpecialMoveRarity, int32_t> step;
  ReadTable(GetSheetName(DataType::SpecialMoveLimitBreakExpTableInfo), Columns(), [&](Rows& row) {
    int32_t* exp = step.At(static_cast<Define::SpecialMoveRarity>(row.Integer("RARITY")));
    // A rarity outside the enum is reported as a failure of the row, before the null pointer could
    // be written through.
    if (exp == nullptr) row.Fail("RARITY", "no such rarity");
    *exp = row.Integer("EXP");
  });
  // The counts run from 0 to 9. With 50 in the sheet, count 3 requires 50 * 4 = 200, and its total
  // is 50 * (3 * 4 / 2) = 300, the sum of the 50, 100 and 150 that counts 0 to 2 require.
  for (int32_t count = 0; count < LIMIT_BREAK_COUNTS; ++count) {
    auto* record = MakeRecord<SpecialMoveExpTableInfo>();
    record->count = count;
    for (size_t rarity = 0; rarity < step.size(); ++rarity) {
      record->requiredExp.values[rarity] = engine::Wrap::Mul(step.values[rarity], count + 1);
      record->totaldExp.values[rarity] = engine::Wrap::Mul(step.values[rarity], count * (count + 1) / 2);
    }
    list.push_back(record);
    // List and dictionary share the same record.
    dictionary.Add(count, record);
  }
}

}  // namespace Orvane
