/*
 * Builds one side of a match from a saved team, a stage or another player's data, and works out
 * powers, sums and temporary changes over its members. The constructors lead to the Create
 * functions, which fill teamEntity with the setup and IDs, fill characterEntities with the
 * characters, and then let the team correction be calculated from them. IDs are stored by member
 * number but characters by the next free place, so the same index need not mean the same member in
 * both. Functions that enable something change the character objects themselves, which a saved
 * team shares with the player's save data, so each needs its disabling counterpart afterwards.
 */
#include "player/strength/TeamParam.h"

#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Friends.h"
#include "masterdata/Positions.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "framework/GameTypes.h"
#include "match/play/Playing.h"
#include "player/ItemEntities.h"
#include "player/NetworkPlayer.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/TeamSetup.h"
#include "player/strength/BasePower.h"
#include "player/strength/CharacterStatus.h"

#include <algorithm>

namespace Orvane {

namespace {

// Serves both as the number of main places and as the index of the bench: places 0 to 4 are on the
// pitch and 5 is the bench.
constexpr int32_t BENCH = Define::TEAM_MEMBER_NUM_MAIN;

// The bench and a missing formation both give None, which IsOnField later takes as not being on
// the pitch.
Define::FieldPosition PlaceOf(const FormationPositionInfo* formation, int32_t index) {
  return formation == nullptr || index >= BENCH ? Define::FieldPosition::None : formation->GetFieldPosition(index);
}

}  // namespace

// ---- Building ----

TeamParam::TeamParam(int32_t myTeamNo) : owner(Owner::Myself), teamEntity(std::make_shared<TeamEntity>(0)) {
  // Without a stage, CreateMyTeam cannot take the branch for a lent team and goes to the saved
  // one.
  CreateMyTeam(myTeamNo, nullptr);
}

TeamParam::TeamParam(Owner owner, const StageInfo* stageInfo) : owner(owner), teamEntity(std::make_shared<TeamEntity>(0)) {
  // The selected team number matters only if the stage lends no team; CreateMyTeam checks the
  // stage first.
  if (owner == Owner::Enemy) CreateEnemyTeam(stageInfo);
  else CreateMyTeam(Work().serverSaveData->GetSelectedTeamNo(), stageInfo);
}

TeamParam::TeamParam(const Network::Player& player, const StageInfo* stageInfo)
    : owner(Owner::Enemy), teamEntity(std::make_shared<TeamEntity>(0)) {
  // Another player always stands on the enemy side, so GetTeam and the team colour treat him like
  // a computer opponent.
  CreateNetworkPlayerTeam(player, stageInfo);
}

void TeamParam::CreateMyTeam(int32_t teamNo, const StageInfo* stageInfo) {
  teamColorInfo = Data::GetTeamColorInfo(Define::TEAM_COLOR_ID_MINE);
  if (stageInfo != nullptr && stageInfo->teamInfo != nullptr) {
    CreateMyTeamOfStage(*stageInfo);
    return;
  }
  TakeProfile();
  const ServerSaveData& player = *Work().serverSaveData;
  const auto* entry = player.teamDictionary.Find(teamNo);
  // An unknown team number leaves the side with colour, name and sticker but without characters.
  if (entry == nullptr) return;
  const TeamEntity& saved = **entry;
  CopyTeamSetup(saved, *teamEntity);
  teamEntity->teamName = saved.teamName;
  teamEntity->teamNo = teamNo;
  for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member)
    for (int32_t part = 0; part < TeamEntity::EQUIPMENT_NUM; ++part)
      teamEntity->SetEquipmentUniqueID(saved.GetEquipmentUniqueID(member, part), member, part);

  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(saved.formationID);
  // Takes a place on the pitch and the number of the member who stands there. If place 0 holds
  // member 3, memberIDs[3] gets his ID and his position is the formation's entry 3, but his
  // character goes to the first free main place, which is 0 here. So characters follow the order
  // of the places, while IDs keep their member numbers.
  const auto add = [&](int32_t place, int32_t member) {
    // A place may be marked as empty, and damaged data may name one that there is not.
    if (member < 0 || member >= Define::TEAM_MEMBER_NUM) return;
    const int32_t ID = saved.memberIDs[member];
    if (place < BENCH) teamEntity->fieldPositionIndexs[place] = member;
    teamEntity->memberIDs[member] = ID;
    AddCharacterEntity(CreateCharacterEntity(ID, owner, stageInfo, PlaceOf(formation, member), ID == saved.captainID),
                       place < BENCH ? MemberCategory::Main : MemberCategory::Bench);
  };
  // A training stage narrows down who takes part. An entry of owner 0 with the ID -1 admits any
  // member, and nobody is added in the bench category.
  if (stageInfo != nullptr && stageInfo->category == StageCategory::Training) {
    const TrainingPositionInfo* training = Data::GetTrainingPositionInfo(stageInfo->ID);
    for (int32_t place = 0; training != nullptr && place < saved.GetNumMainMember(); ++place) {
      const int32_t ID = saved.memberIDs[place];
      const bool plays = std::ranges::any_of(training->characterPositionInfoList, [ID](const auto& entry) {
        return entry.owner == 0 && (entry.ID == -1 || entry.ID == ID);
      });
      if (plays) add(place, saved.fieldPositionIndexs[place]);
    }
  } else {
    for (int32_t place = 0; place < BENCH; ++place) add(place, saved.fieldPositionIndexs[place]);
    // The bench has no entry in fieldPositionIndexs: its place and its member number are the same.
    add(BENCH, BENCH);
  }

  // The coach and the manager are looked up by the IDs in teamEntity, so the setup has to be
  // copied before this. An ID that is not found leaves the pointer null.
  if (const auto* coach = player.coachDictionaey.Find(teamEntity->coachID)) coachEntity = *coach;
  if (const auto* manager = player.managerDictionaey.Find(teamEntity->managerID)) managerEntity = *manager;
  // Has to come last, because it is given the finished list of characters and the coach.
  teamEntity->UpdateTeamCorrection(characterEntities, coachEntity.get(), true);
}

void TeamParam::TakeProfile() {
  const auto& profile = Work().serverSaveData->profile;
  // Without a profile the name and sticker stay as they were, so values set earlier by the caller
  // survive.
  if (profile == nullptr) return;
  playerName = profile->name;
  stickerID = profile->selectedStickerID;
}

/// The stage lends the player a team.
void TeamParam::CreateMyTeamOfStage(const StageInfo& stageInfo) {
  const TeamInfo& team = *stageInfo.teamInfo;
  CopyTeamSetup(team, *teamEntity);
  playerName = Network::Player::GetLeaderName(team);
  stickerID = team.stickerID;
  const TutorialPositionInfo* tutorial = nullptr;
  if (stageInfo.category == StageCategory::Tutorial) {
    // The tutorial shows the player's own name and sticker, so these are taken after the lent
    // team's and replace them.
    tutorial = Data::GetTutorialPositionInfo(stageInfo.layoutIDs[0]);
    TakeProfile();
  }
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(team.formationID);
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    const int32_t ID = team.memberIDs[i];
    // Only IDs from 1 up name a character here; anything lower is an empty place.
    if (ID < 1) continue;
    Define::FieldPosition place = PlaceOf(formation, i);
    if (tutorial != nullptr) {
      // In a tutorial only the members listed for owner 0 take part, and the listed position
      // replaces the one from the formation. Without tutorial data the whole lent team plays by
      // its formation.
      const auto entry = std::ranges::find_if(tutorial->characterPositionInfoList,
                                              [ID](const auto& entry) { return entry.owner == 0 && entry.ID == ID; });
      if (entry == tutorial->characterPositionInfoList.end()) continue;
      place = entry->fieldPosition;
      if (i < BENCH) teamEntity->fieldPositionIndexs[i] = i;
    }
    // The ID stays at index i, while the character takes the first free place of all. If member 0
    // is skipped, member 1 has his ID at index 1 and his character at 0.
    teamEntity->memberIDs[i] = ID;
    AddCharacterEntity(CreateCharacterEntity(ID, owner, &stageInfo, place, ID == team.captainID), MemberCategory::All);
  }
  coachEntity = team.coachEntity;
  managerEntity = team.managerEntity;
  teamEntity->UpdateTeamCorrection(characterEntities, coachEntity.get(), false);
}

void TeamParam::CreateEnemyTeam(const StageInfo* stageInfo) {
  teamColorInfo = Data::GetTeamColorInfo(Define::TEAM_COLOR_ID_ENEMY);
  if (stageInfo == nullptr) return;
  // For the enemy side a new character is made for each ID except -1. That one is dropped before
  // anything is written, so its index in memberIDs stays untouched.
  const auto add = [&](int32_t ID, int32_t index, Define::FieldPosition place, bool captain) {
    auto member = CreateCharacterEntity(ID, owner, stageInfo, place, captain);
    if (member == nullptr) return;
    teamEntity->memberIDs[index] = member->ID();
    if (index < BENCH) teamEntity->fieldPositionIndexs[index] = index;
    AddCharacterEntity(std::move(member), MemberCategory::All);
  };
  if (const TeamInfo* team = stageInfo->enemyTeamInfo) {
    playerName = Network::Player::GetLeaderName(*team);
    stickerID = team->stickerID;
    // The difficulty picks the computer player and is clamped to the list: a level below 0 takes
    // the first entry and one beyond the end takes the last.
    COMID = team->aiIDs[static_cast<size_t>(std::clamp(+stageInfo->difficultyLevel, 0, TeamInfo::AI_NUM - 1))];
    CopyTeamSetup(*team, *teamEntity);
    const FormationPositionInfo* formation = Data::GetFormationPositionInfo(team->formationID);
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i)
      if (team->memberIDs[i] >= 1) add(team->memberIDs[i], i, PlaceOf(formation, i), team->memberIDs[i] == team->captainID);
    coachEntity = team->coachEntity;
    managerEntity = team->managerEntity;
  } else if (stageInfo->category == StageCategory::Training) {
    // The index is that of the training entry, with the player's entries counted too. Owners 0, 1,
    // 1 put IDs at 1 and 2 and characters at 0 and 1. Entries beyond the size of a team are
    // ignored.
    const TrainingPositionInfo* training = Data::GetTrainingPositionInfo(stageInfo->ID);
    for (int32_t i = 0;
         training != nullptr && i < std::min<int32_t>(Define::TEAM_MEMBER_NUM, std::ssize(training->characterPositionInfoList));
         ++i) {
      const TutorialCharacterPositionInfo& entry = training->characterPositionInfoList[i];
      // These opponents get no position, so while that stays so, the sums that ask IsOnField leave
      // them out.
      if (entry.owner != 0) add(entry.ID, i, Define::FieldPosition::None, entry.ID == teamEntity->captainID);
    }
  }
  teamEntity->UpdateTeamCorrection(characterEntities, coachEntity.get(), false);
}

void TeamParam::CreateNetworkPlayerTeam(const Network::Player& player, const StageInfo* stageInfo) {
  teamColorInfo = Data::GetTeamColorInfo(Define::TEAM_COLOR_ID_ENEMY);
  playerName = player.playerName;
  stickerID = player.stickerID;
  // The stage's computer player is taken only if the master data knows it; otherwise the default
  // of COMID stays.
  if (stageInfo != nullptr && Data::GetCOMInfo(stageInfo->comIDs[0]) != nullptr) COMID = stageInfo->comIDs[0];
  CopyTeamSetup(*player.team, *teamEntity);
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(teamEntity->formationID);
  const auto add = [&](int32_t index, MemberCategory memberCategory) {
    // The characters come ready made with the other player and are shared, not created again. That
    // is why captain and position are set here and not by CreateCharacterEntity. An index out of
    // range counts as an empty place.
    const auto member = index < 0 || index >= Define::TEAM_MEMBER_NUM ? nullptr : player.characters[static_cast<size_t>(index)];
    if (member == nullptr) return;
    member->status().SetBecameCaptain(member->ID() == teamEntity->captainID);
    member->SetPlacementFieldPosition(PlaceOf(formation, index));
    // The boards have to be handed over before the correction is updated, since the characters
    // belong to another player and not to the local save data.
    member->SetPowerUpBoardDictionary(player.boardDictionary);
    member->UpdatePowerUpBoardCorrection();
    teamEntity->memberIDs[index] = member->ID();
    AddCharacterEntity(member, memberCategory);
  };
  // Going by place puts the characters into the main places in pitch order, as for a saved team.
  for (int32_t place = 0; place < BENCH; ++place) {
    const int32_t index = player.team->fieldPositionIndexs[place];
    teamEntity->fieldPositionIndexs[place] = index;
    add(index, MemberCategory::Main);
  }
  add(BENCH, MemberCategory::Bench);
  coachEntity = player.coachEntity;
  managerEntity = player.managerEntity;
  teamEntity->UpdateTeamCorrection(characterEntities, coachEntity.get(), false);
  // Copies the total GP and TP into the live values, so it must follow the team correction to
  // start from the corrected totals.
  InitGPAndTP();
}

// An enemy, or any member of a stage that lends a team, gets a new character that can be changed
// freely. Otherwise the result is the very object in the player's save data, and what is set on it
// here is seen wherever that character is used.
std::shared_ptr<CharacterEntity> TeamParam::CreateCharacterEntity(int32_t characterID, Owner owner, const StageInfo* stageInfo,
                                                                  Define::FieldPosition placementFieldPosition,
                                                                  bool becameCaptain) {
  if (characterID == -1) return nullptr;
  std::shared_ptr<CharacterEntity> character;
  if (owner == Owner::Enemy || (stageInfo != nullptr && stageInfo->teamInfo != nullptr))
    character = std::make_shared<CharacterEntity>(std::max(characterID, -1));
  else if (const auto* own = Work().serverSaveData->characterDictionary.Find(characterID))
    character = *own;
  if (character == nullptr) return nullptr;
  // Whoever plays keeps what the match has made of him: the pause shows the player's teams.
  if (character->status().totalParamLocked) return character;
  character->status().SetBecameCaptain(becameCaptain);
  character->SetPlacementFieldPosition(placementFieldPosition);
  return character;
}

// Puts the character into the first free place of the category. A null character also returns true
// when a place is free, but leaves it free, so the next one added lands there and no gap arises.
bool TeamParam::AddCharacterEntity(std::shared_ptr<CharacterEntity> characterEntity, MemberCategory memberCategory) {
  for (const auto& member : members(memberCategory)) {
    if (member != nullptr) continue;
    // The members are a view into characterEntities, so the distance from its start gives the
    // index in the whole array. For the bench view this yields 5, not 0.
    characterEntities[static_cast<size_t>(&member - characterEntities.data())] = std::move(characterEntity);
    return true;
  }
  return false;
}

// Goes by the place in the array, not by who is playing at the moment. The result is a view: it
// shows later changes and must not outlive this object.
std::span<const std::shared_ptr<CharacterEntity>> TeamParam::members(MemberCategory memberCategory) const {
  const std::span all(characterEntities);
  if (memberCategory == MemberCategory::Main) return all.first(BENCH);
  return memberCategory == MemberCategory::Bench ? all.last(1) : all;
}

GameTeam TeamParam::GetTeam() const { return owner == Owner::Enemy ? Work().GetEnemyTeam() : Work().GetMyTeam(); }

// ---- Power ----

int32_t TeamParam::CalcCharacterPower(const CharacterEntity* characterEntity, bool totalParamUsed,
                                      CharacterPowerCalcType characterPowerCalcType) {
  if (characterEntity == nullptr || characterEntity->ID() == -1) return 0;
  using enum CharacterStatus::ParamCorrection::Type;
  // Corrections to be left out of the power. By default the list stays empty, and then the status
  // is only read and never recalculated.
  std::vector<CharacterStatus::CorrectionType> leftOut;
  if (characterPowerCalcType == CharacterPowerCalcType::ExcludeAdujstMent) leftOut = {DifficultyLevel, Adjustment};
  else if (characterPowerCalcType == CharacterPowerCalcType::ExcludeTeamCorrection)
    leftOut = {Coach, SuitableFieldPosition, Captain};

  // The status can be changed even though the character is const. Each correction stored away
  // below must be restored before returning, or the character would stay weaker or stronger than
  // he is.
  CharacterStatus& status = characterEntity->status();
  for (const auto type : leftOut) status.StoreParamCorrection(type, true);
  // Taking a correction away shows in the totals only after recalculation, so this must come
  // before the special moves and parameters are read.
  if (!leftOut.empty()) status.CalcTotalParam();
  int32_t power = 0;
  for (const auto& move : characterEntity->specialMoves())
    if (move->ID() != -1) power += CalcBasePowerToInt(*move, *characterEntity, totalParamUsed);
  const CharacterParam& param = totalParamUsed ? status.totalParam() : status.param();
  // The power is one plain sum: the base powers of the special moves plus each parameter cell.
  // Moves worth 120 and 80 with cells adding up to 500 give 700.
  for (size_t i = 0; i < CHARACTER_PARAM_CELLS.size(); ++i) power += param.values[i];
  for (const auto type : leftOut) status.RestoreParamCorrection(type);
  // The totals still lack the corrections that were just restored, so they are calculated once
  // more.
  if (!leftOut.empty()) status.CalcTotalParam();
  return power;
}

int32_t TeamParam::CalcTeamPower(MemberCategory memberCategory, bool totalParamUsed) const {
  int32_t power = 0;
  for (const auto& member : characterEntities) {
    if (member == nullptr) continue;
    // In a match he may have come on since.
    const bool rests = member->ID() == teamEntity->memberIDs[BENCH];
    if (memberCategory == MemberCategory::All || (memberCategory == MemberCategory::Bench) == rests)
      power += CalcCharacterPower(member.get(), totalParamUsed);
  }
  return power;
}

std::shared_ptr<CharacterEntity> TeamParam::FindMinPowerCharacter(TeamMembers members) {
  std::shared_ptr<CharacterEntity> weakest;
  int32_t least = 0;
  for (const auto& member : members) {
    if (member == nullptr || member->ID() == -1) continue;
    const int32_t power = CalcCharacterPower(member.get(), true);
    // The first member is taken whatever his power, and later ones must be strictly weaker, so of
    // equals the first stays. With nobody to compare the result is null.
    if (weakest != nullptr && power >= least) continue;
    weakest = member;
    least = power;
  }
  return weakest;
}

const TeamClassInfo* TeamParam::FindTeamClassInfo(int32_t teamPower) {
  const TeamClassInfo* found = nullptr;
  for (const TeamClassInfo* info : Data::GetTeamClassInfoList()) {
    // Relies on the list rising by border. With borders 0, 1000 and 2000, a power of 1500 passes
    // the second and stops at the third, giving the second. The first class is accepted without a
    // check, so a power below every border still gets one.
    if (found != nullptr && teamPower < info->PowerBorder) break;
    found = info;
  }
  return found;
}

int32_t TeamParam::FindTeamClassNumber(int32_t teamPower) {
  const TeamClassInfo* info = FindTeamClassInfo(teamPower);
  // Class 0 stands for an empty class list.
  return info == nullptr ? 0 : info->Class;
}

// ---- Sums ----

template <class F>
int32_t TeamParam::Sum(MemberCategory memberCategory, F&& f) const {
  // Skips free places, so the functions passed in can rely on a real member.
  int32_t sum = 0;
  for (const auto& member : members(memberCategory))
    if (member != nullptr) sum += f(*member);
  return sum;
}

int32_t TeamParam::CalcCaracterParamValueTotal(ValueType valueType) const {
  return Sum(MemberCategory::All, [=](const CharacterEntity& member) { return member.status().param()[valueType]; });
}
int32_t TeamParam::CalcMainMemberParamValueTotal(ValueType valueType) const {
  return Sum(MemberCategory::Main, [=](const CharacterEntity& member) { return member.status().param()[valueType]; });
}
int32_t TeamParam::CalcCaracterTotalParamValueTotal(ValueType valueType) const {
  return Sum(MemberCategory::All, [=](const CharacterEntity& member) { return member.status().totalParam()[valueType]; });
}
int32_t TeamParam::CalcMainMemberTotalParamValueTotal(ValueType valueType) const {
  return Sum(MemberCategory::Main, [=](const CharacterEntity& member) { return member.status().totalParam()[valueType]; });
}
int32_t TeamParam::CalcMainMemberTeamParamValueTotal(ValueType valueType, const CharacterEntity* exclusionCharacter) const {
  return Sum(MemberCategory::Main, [=](const CharacterEntity& member) {
    // The excluded member is recognised by address, so it must be the object in this team and not
    // another one with the same ID. Null excludes nobody.
    return &member == exclusionCharacter ? 0 : member.status().teamParam()[valueType];
  });
}
int32_t TeamParam::CalcCharacterTotalItemGetRate(int32_t itemID) const {
  return Sum(MemberCategory::All, [=](const CharacterEntity& member) { return member.status().CalcItemDropBonusRate(itemID); });
}
int32_t TeamParam::CalcCharacterTotalItemGetFixed(int32_t itemID) const {
  return Sum(MemberCategory::All, [=](const CharacterEntity& member) { return member.status().CalcItemDropBonusFixed(itemID); });
}
int32_t TeamParam::GetTotalFan() const {
  return Sum(MemberCategory::All, [](const CharacterEntity& member) { return member.numFans.value(); });
}

/// Who was taken off during a match keeps the place, but no longer counts.
bool TeamParam::IsOnField(const CharacterEntity& member) {
  // The mark for having been taken off counts only while a game exists; outside a match it is
  // ignored.
  return member.placementFieldPosition() != Define::FieldPosition::None && !(Playing().game && member.memberChanged);
}

int32_t TeamParam::CalcGameMainMemberParamValueTotal(ValueType valueType) const {
  // Searches all places, not just the main ones, because after a substitution the one who came on
  // may still sit in the bench place.
  return Sum(MemberCategory::All, [=](const CharacterEntity& member) {
    return IsOnField(member) ? member.status().param()[valueType] : 0;
  });
}

int32_t TeamParam::CalcGameMainMemberParamValueMax(ValueType valueType) const {
  // Starting from 0 means that an empty pitch, or only negative values, gives 0.
  int32_t most = 0;
  for (const auto& member : characterEntities)
    if (member != nullptr && IsOnField(*member)) most = std::max(most, member->status().param()[valueType]);
  return most;
}

// ---- For every member ----

template <class F>
void TeamParam::Each(F&& f) const {
  // Passes members that can be changed although this function is const, since only the pointers
  // belong to the team.
  for (const auto& member : characterEntities)
    if (member != nullptr) f(*member);
}

void TeamParam::InitGPAndTP() {
  Each([](CharacterEntity& member) {
    member.status().param().SetGP(member.status().totalParam().GP());
    member.status().param().SetTP(member.status().totalParam().TP());
  });
}
void TeamParam::SyncTotalParam(bool synced) {
  Each([=](CharacterEntity& member) { member.status().SetTotalParamSynced(synced); });
}
void TeamParam::LockTotalParam(bool locked) {
  // While locked, CreateCharacterEntity returns the character as he is and sets neither captain
  // nor position. The lock has to be lifted again before a newly built team can set these on the
  // player's own characters.
  Each([=](CharacterEntity& member) { member.status().totalParamLocked = locked; });
}
void TeamParam::EnableSpecialSkill(int32_t eventID, const StageInfo* stageInfo, bool initParamCorrection) {
  Each([=](CharacterEntity& member) { member.EnableSpecialSkill(eventID, stageInfo, initParamCorrection); });
}
void TeamParam::DisableSpecialSkill() {
  Each([](CharacterEntity& member) { member.DisableSpecialSkill(); });
}
void TeamParam::CalcCorrectionSkill() {
  // Each member gets the whole team to calculate with, so the team must be complete before this is
  // called.
  Each([this](CharacterEntity& member) { member.status().CalcCorrectionSkill(*this); });
}
void TeamParam::EnableBoostItem(int32_t eventID) {
  Each([=](CharacterEntity& member) { member.status().CalcCorrectionBoostItem(eventID); });
}
void TeamParam::DisableBoostItem() {
  Each([](CharacterEntity& member) { member.status().ResetCorrectionBoostItem(); });
}
void TeamParam::EnableRankingTicketCorrection() {
  Each([](CharacterEntity& member) { member.status().EnableRankingTicketCorrection(); });
}
void TeamParam::DisableRankingTicketCorrection() {
  Each([](CharacterEntity& member) { member.status().DisableRankingTicketCorrection(); });
}

int32_t TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType itemEffectType, int32_t eventID) {
  const auto& boostItems = Work().serverSaveData->boostItemDictionary;
  int32_t value = 0;
  // Items under the key -1 act in every event. With 10 from those and 5 from the event the result
  // is 15.
  if (const auto* everywhere = boostItems.Find(-1)) value += CalcBoostItemEffectValue(itemEffectType, *everywhere);
  // An eventID of -1 means no event. Looking it up would find the items that act everywhere and
  // count them twice.
  if (const auto* ofEvent = eventID == -1 ? nullptr : boostItems.Find(eventID))
    value += CalcBoostItemEffectValue(itemEffectType, *ofEvent);
  return value;
}

int32_t TeamParam::CalcBoostItemEffectValue(Define::ItemEffectType itemEffectType,
                                            std::span<const std::shared_ptr<BoostItemEntity>> boostItemEntityList) {
  int32_t value = 0;
  // Only items that have master data, match the effect type and are in effect now are added, each
  // with its first parameter.
  for (const auto& boostItem : boostItemEntityList)
    if (boostItem->itemInfo() != nullptr && boostItem->itemInfo()->itemEffectType == itemEffectType && boostItem->IsInEffect())
      value += boostItem->itemInfo()->itemEffectTypeParam[0];
  return value;
}

// ---- Rules of friend battles ----

namespace {
float PowerSyncMagnification() { return Data::GetDefineParamToHundredth(Define::ParamType::PowerSyncLimitMagnifying); }
}  // namespace

int32_t TeamParam::CalcCharacterLimitPower(CharacterEntity* characterEntity, const CharacterEntity* limitPowerCharacter,
                                           float magnification, bool totalParamUsed,
                                           CharacterPowerCalcType characterPowerCalcType) {
  if (characterEntity == nullptr) return 0;
  // A character who is already limited is measured as he is. Applying the limit again would end in
  // the reset below, which would take away a limit that somebody else had set.
  const bool limited =
      limitPowerCharacter != nullptr && limitPowerCharacter->ID() != -1 && !characterEntity->IsUsedCharacterPowerLimit();
  if (limited) characterEntity->CalcCharacterPowerLimit(limitPowerCharacter, magnification);
  const int32_t power = CalcCharacterPower(characterEntity, totalParamUsed, characterPowerCalcType);
  if (limited) characterEntity->ResetCharacterPowerLimit();
  return power;
}

int32_t TeamParam::CalcPowerSyncTeamPower(MemberCategory memberCategory, bool totalParamUsed) const {
  // The weakest is sought in the same category that is summed, so for the main members a weaker
  // one on the bench sets no limit.
  const auto weakest = FindMinPowerCharacter(memberCategory);
  int32_t power = 0;
  for (const auto& member : members(memberCategory))
    power += CalcCharacterLimitPower(member.get(), weakest.get(), PowerSyncMagnification(), totalParamUsed);
  return power;
}

TeamParam::MemberCategory TeamParam::GetPowerSyncMemberCategory(PowerSyncMode powerSyncMode) {
  return powerSyncMode == PowerSyncMode::MainOnly ? MemberCategory::Main : MemberCategory::All;
}

void TeamParam::EnableCharacterPowerSync(PowerSyncMode powerSyncMode, MemberCategory targetMember) {
  // The mode decides among whom the weakest is sought, and targetMember decides who is limited.
  // The weakest is found before the loop, so limits set on the way cannot change the choice.
  const auto weakest = FindMinPowerCharacter(GetPowerSyncMemberCategory(powerSyncMode));
  for (const auto& member : members(targetMember))
    if (member != nullptr && member->ID() != -1) member->CalcCharacterPowerLimit(weakest.get(), PowerSyncMagnification());
}

void TeamParam::DisableCharacterPowerSync() {
  // Resets every member, so the caller need not remember which category was limited.
  Each([](CharacterEntity& member) { member.ResetCharacterPowerLimit(); });
}

bool TeamParam::IsAppliedCharacterPowerSync(PowerSyncMode powerSyncMode, MemberCategory memberCategory) const {
  // Only asks whether somebody would exceed the limit; no limit is set here.
  const auto weakest = FindMinPowerCharacter(GetPowerSyncMemberCategory(powerSyncMode));
  return std::ranges::any_of(members(memberCategory), [&](const auto& member) {
    return member != nullptr && member->IsCharacterPowerLimitOver(weakest.get(), PowerSyncMagnification());
  });
}

void TeamParam::EnableCharacterLevelForce(const CharacterEntity::LevelForceParam& levelForceParam) {
  Each([&](CharacterEntity& member) {
    if (member.ID() == -1) return;
    member.EnableCharacterLevelForce(levelForceParam);
    // The Kizuna status is reset after the level is forced. DisableCharacterLevelForce builds its
    // correction again.
    member.ResetKizunaStatus();
  });
}

void TeamParam::DisableCharacterLevelForce() {
  Each([](CharacterEntity& member) {
    if (member.ID() == -1) return;
    member.DisableCharacterLevelForce();
    member.UpdateKizunaCorrection();
    // The partner's correction is updated as well, since he need not be a member of this team and
    // the loop might not reach him.
    member.UpdateKizunaCorrectionOfKizunaPartner();
  });
}

void TeamParam::EnableFriendBattleRule(int32_t ruleID) {
  const FriendBattleRuleInfo* rule = Data::GetFriendBattleRuleInfo(ruleID);
  // An unknown rule, the default category and a team without a character in the first place all
  // leave everything unchanged.
  if (rule == nullptr || rule->category == Define::FriendBattleRuleCategory::Default || characterEntities[0] == nullptr) return;
  if (rule->rule == Define::FriendBattleRule::PowerSync) {
    EnableCharacterPowerSync(PowerSyncMode::All, MemberCategory::All);
  } else if (rule->rule == Define::FriendBattleRule::LevelForce) {
    CharacterEntity::LevelForceParam levelForceParam;
    levelForceParam.Setup(*rule);
    EnableCharacterLevelForce(levelForceParam);
  }
  // Runs after the rule has changed the members, so that the team correction is worked out from
  // their new state.
  Each([this](CharacterEntity& member) { member.UpdateTeamCorrection(characterEntities); });
}

void TeamParam::DisableFriendBattleRule() {
  // Undoes both kinds of rule without asking which one was enabled, so no rule ID is needed.
  DisableCharacterPowerSync();
  DisableCharacterLevelForce();
}

// ---- In the match ----

bool TeamParam::GiveTeamItem(const GimmickInfo* itemInfo, float effectRate) {
  if (itemInfo == nullptr) return false;
  // The effect is scaled before rounding: 10 at a rate of 1.26 adds 13 points.
  const int32_t amount = Mathf::RoundToInt(static_cast<float>(itemInfo->skillParam) * effectRate);
  switch (itemInfo->skill) {
    // Adds to what has been gathered so far instead of replacing it. The points may be lent to the
    // match's state, so they are reached through points().
    case Define::GimmickSkill::FlickShotGageUp: points().SetAddOhajikiPoint(points().addOhajikiPoint() + amount); return true;
    case Define::GimmickSkill::RecoveryTTP: points().SetAddTTP(points().addTTP() + amount); return true;
    default: return false;
  }
}

void TeamParam::ApplySpecialMoveSuccess(Define::SpecialMoveProbabilityType specialMoveProbabilityType) {
  points().ApplySpecialMoveSuccess(specialMoveProbabilityType);
}

}  // namespace Orvane
