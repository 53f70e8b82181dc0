/*
 * Copies a player's data out of the live entities into plain records and keeps those records as a
 * text file. The first part describes the records' fields for the JSON reader and writer. Set then
 * walks the player's collections through TakeAll, which makes one record for each entity, and
 * Take, which copies a field whatever shape it has on the entity's side. Load, Save and Delete
 * move gameParam between memory and the file or remove that file; the old folder is still looked
 * into, but Save writes to the current one.
 */
#include "devtools/MockSaveData.h"

#include "engine/FieldJson.h"
#include "player/BattleRecords.h"
#include "player/File.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/MailEntities.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"

#include <algorithm>

namespace Orvane {

// Needs a type called Self in scope, which RECORD sets up, so it works only within the arguments
// of RECORD.
#define F(member) FIELD(Self, member)
// Defines the Fields() that the struct declares. The list is built on the first call and is static
// because the returned span merely points into it; a local vector would leave the span dangling. A
// member added to a struct must be added to its line here too, or the engine is not told of it.
#define RECORD(Record, ...)                                      \
  std::span<const engine::Field> MockSaveData::Record::Fields() { \
    using Self = Record;                                          \
    static const std::vector<engine::Field> fields{__VA_ARGS__};  \
    return fields;                                                \
  }
// Serves Formation, HomeBackGround, PresentCode, Sticker, Tactics and Tutorial as well: they are
// aliases of Mark, so a line for one of them would define the same function twice.
RECORD(Mark, F(ID))
RECORD(Area, F(ID), F(releaseDate), F(createDate))
std::span<const engine::Field> MockSaveData::Battle::Fields() { return {}; }
RECORD(ChanceGame, F(ID), F(num), F(lastUpdateDate))
RECORD(Character, F(ID), F(exp), F(limitBreakCount), F(levelCap), F(rarity), F(numFans), F(skillFlags),
       F(specialMoveIDs), F(specialMoveLimitBreakExps), F(specialMoveGrades), F(strengtheningExps), F(equipmentIDs),
       F(favorite), F(createDate))
RECORD(Coach, F(ID), F(level))
RECORD(Equipment, F(ID), F(exp))
RECORD(Home, F(stamina), F(point), F(selectedBgID), F(lastStaminaRecoveryDate))
RECORD(Item, F(ID), F(total), F(num))
RECORD(Login, F(total), F(duration), F(maxDurations), F(createDate), F(lastUpdateDate))
RECORD(Mail, F(rewardID), F(num), F(title), F(detail), F(receivedDate), F(createDate))
RECORD(Manager, F(ID), F(level), F(numWins))
RECORD(NormalMission, F(ID), F(clearDate))
RECORD(DailyMission, F(ID), F(clearDates), F(createDate))
RECORD(EventMission, F(ID), F(clearDate), F(createDate))
RECORD(Profile, F(name), F(selectedEmblemID))
RECORD(BestBattleRecord, F(ID), F(numScores), F(numShootChains), F(numPasses), F(numPassCombos), F(numOverrides),
       F(numShootBlacks), F(maxTotalPowers), F(maxTotalPowersCharacterIDs), F(maxTotalPowersSpecialMoveIDs),
       F(numUsedSpecialMoves))
RECORD(CharacterRecord, F(numStrengthenParams), F(numLevelUpSpecialMoves), F(maxSpecialMoveLevels), F(numRankUps),
       F(numLevelCapBreaks), F(maxLevels), F(numExpItemUses))
RECORD(CountUpRecord, F(ID), F(count))
RECORD(DailyMissionRecord, F(ID), F(numScores), F(numUsedSpecialMoves), F(numUsedTactics), F(numWins),
       F(numWinsOfDailyStage), F(numLeagueBattles), F(numTrainingGroundBattles))
RECORD(EquipmentRecord, F(maxStrengthens), F(maxHaveKinds))
RECORD(LeagueRecord, F(numAcquiredPoints), F(maxAcquiredPoints), F(maxConsecutiveWins), F(numConsumePoints),
       F(numPointExchanges), F(numFirstPlaces))
RECORD(OneTimeRecord, F(ID), F(flags))
RECORD(TeamRecord, F(maxPowers), F(maxPowerMemberIDs), F(maxFans), F(maxFanMemberIDs))
RECORD(TotalBattleRecord, F(ID), F(numMatchWins), F(numMatchLoses), F(numMatchDraws), F(numMatchRetires),
       F(numSoccerBattleWins), F(numSoccerBattleLoses), F(numSoccerBattleDraws), F(numSoccerBattleRetires),
       F(numUsedSpcialMoves), F(numUsedSpcialMovesOfIncarnation), F(numUsedSpcialMovesOfSoul),
       F(numUsedSpcialMovesOfOverride), F(numUsedTactics), F(numShootBlacks), F(numShootChains), F(numPasses),
       F(numPassCombos), F(numScores), F(numUsedRecoveryItems), F(numSendStamps))
RECORD(Stage, F(ID), F(firstClearDate), F(releaseDate), F(unlockDate), F(numGetCharacters), F(clearAchievementDates))
RECORD(Team, F(teamName), F(formationID), F(captainID), F(coachID), F(managerID), F(tacticsID), F(fieldPositionIndexs),
       F(teamNo), F(selectedDate), F(memberIDs), F(homePositionIndexs), F(groupValue), F(playerName))
RECORD(GameParam, F(areaList), F(battle), F(chanceGameList), F(characterList), F(coachList), F(equipmentList),
       F(formationList), F(home), F(homeBackGroundList), F(itemList), F(login), F(mailList), F(managerList),
       F(normalMissionList), F(dailyMissionList), F(eventMissionList), F(presentCodeList), F(profile),
       F(bestBattleRecordList), F(characterRecord), F(countUpRecordList), F(dailyMissionRecordList),
       F(equipmentRecord), F(leagueRecord), F(oneTimeRecordList), F(teamRecord), F(totalBattleRecordList),
       F(stageList), F(stickerList), F(tacticsList), F(teamList), F(tutorialList))
#undef RECORD
#undef F

namespace {

/// Lists are taken as far as both reach.
template <class To, class From>
void Take(To& to, const From& from) {
  // A std::string would pass the test for `to[0] = 0` too, so it is kept out by name and assigned
  // whole further down. The smaller size decides how much is copied: 40 flags for an array of 32
  // lose the last eight, while 3 flags fill the first three and leave the other 29 as they were.
  // Elements go through Take again, so wrapped ones are unwrapped one by one.
  if constexpr (requires { to[0] = 0, from.size(); } && !std::is_same_v<To, std::string>) {
    for (size_t i = 0; i < std::min<size_t>(to.size(), from.size()); ++i) Take(to[i], from[i]);
  } else if constexpr (requires { from.value(); }) {
    // Wrapped values hand out their plain content through value().
    to = from.value();
  } else {
    // What is left must be assignable as it stands, so types that do not fit are noticed when
    // compiling.
    to = from;
  }
}

// Some entities give their ID through a method, others as a plain member. The branch that does not
// fit the type is dropped at compile time, so both kinds pass through TakeAll.
template <class E>
int32_t IdOf(const E& entity) {
  if constexpr (requires { entity.ID(); }) return entity.ID();
  else return entity.ID;
}

/// One record for each entity, in their order; `fill` adds what is not its ID.
template <class Record, class Entities, class Fill>
void TakeAll(std::vector<Record>& list, const Entities& entities, const Fill& fill) {
  // Without this a second Set would append to the records of the first.
  list.clear();
  for (const auto& entry : entities) {
    // A dictionary's entry is a pair whose `second` is the pointer, a list's entry is the pointer
    // itself. The lambda returns a reference, so the entity is not copied. The pointer must be
    // set, as it is followed without a test.
    const auto& entity = [&]() -> const auto& {
      if constexpr (requires { entry.second; }) return *entry.second;
      else return *entry;
    }();
    // Begins with the defaults of the struct, which stay in the fields that `fill` leaves alone.
    // The reference holds until the next emplace_back, so `fill` must not keep it.
    Record& record = list.emplace_back();
    // Mail has no field called ID, and for it this step falls away.
    if constexpr (requires { record.ID; }) record.ID = IdOf(entity);
    fill(record, entity);
  }
}

// For collections of which nothing but the ID is taken over.
constexpr auto NOTHING_MORE = [](auto&, const auto&) {};

}  // namespace

// Works where the record is called `to`, the entity `from`, and the member has the same name in
// both. The blocks at the end of Set declare locals with these names for that reason.
#define SAME(member) Take(to.member, from.member)

// Rebuilds the lists in the order in which the player's collections are walked, then fills the
// single records. A list comes out empty when the player has no such entities, while a single
// record that the player lacks keeps what gameParam held before.
void MockSaveData::Set(const ServerSaveData& player) {
  GameParam& all = gameParam;
  TakeAll(all.areaList, player.areaDictionary, [](Area& to, const AreaEntity& from) { SAME(releaseDate), SAME(createDate); });
  TakeAll(all.chanceGameList, player.chanceGameDictionary, NOTHING_MORE);
  TakeAll(all.characterList, player.characterDictionary, [](Character& to, const CharacterEntity& from) {
    // These are methods on the entity, so SAME, which names a plain member, does not fit.
    to.exp = from.exp(), to.levelCap = from.levelCap(), to.rarity = from.rarity();
    SAME(numFans), SAME(skillFlags), SAME(favorite), SAME(createDate);
    // Writes to the arrays by index and without the limit that Take applies, so an entity may have
    // no more slots than the two that Character holds.
    for (size_t i = 0; i < from.specialMoves().size(); ++i) {
      const CharacterEntity::SpecialMove* move = from.specialMoves()[i].get();
      // An empty slot keeps its ID of -1, and the others keep their places: a move in the second
      // slot alone gives the IDs -1 and then its own.
      if (move == nullptr) continue;
      to.specialMoveIDs[i] = move->ID(), to.specialMoveLimitBreakExps[i] = move->limitBreakExp(),
      to.specialMoveGrades[i] = move->grade;
    }
    // The type's number is the index in the array, so Num must not exceed the 49 places there.
    for (int32_t i = 0; i < +StrengtheningEXPType::Num; ++i)
      to.strengtheningExps[static_cast<size_t>(i)] = from.GetStrengtheningExps(static_cast<StrengtheningEXPType>(i));
    // The array starts with zeros, so a slot without equipment has to be written as -1 here.
    for (int32_t i = 0; i < static_cast<int32_t>(to.equipmentIDs.size()); ++i) {
      const auto& equipment = from.GetEquipmentEntity(i);
      to.equipmentIDs[static_cast<size_t>(i)] = equipment ? equipment->ID() : -1;
    }
  });
  // What the record calls level is the coach's limit break count; managers are treated alike.
  TakeAll(all.coachList, player.coachDictionaey, [](Coach& to, const CoachEntity& from) { to.level = from.limitBreakCount(); });
  TakeAll(all.equipmentList, player.equipmentList,
          [](Equipment& to, const EquipmentEntity& from) { to.exp = from.limitBreakExp(); });
  TakeAll(all.formationList, player.formationDictionary, NOTHING_MORE);
  TakeAll(all.homeBackGroundList, player.homeBackGroundDictionary, NOTHING_MORE);
  TakeAll(all.itemList, player.itemDictionary, [](Item& to, const ItemEntity& from) { SAME(num); });
  TakeAll(all.mailList, player.mailList, [](Mail& to, const MailEntity& from) { SAME(receivedDate), SAME(createDate); });
  TakeAll(all.managerList, player.managerDictionaey,
          [](Manager& to, const ManagerEntity& from) { to.level = from.limitBreakCount(); });
  TakeAll(all.normalMissionList, player.normalMissionDictionaey,
          [](NormalMission& to, const NormalMissionEntity& from) { SAME(clearDate); });
  TakeAll(all.dailyMissionList, player.dailyMissionDictionaey,
          [](DailyMission& to, const DailyMissionEntity& from) { SAME(createDate); });
  TakeAll(all.eventMissionList, player.eventMissionDictionaey,
          [](EventMission& to, const EventMissionEntity& from) { SAME(clearDate), SAME(createDate); });
  TakeAll(all.presentCodeList, player.presentCodeDictionary, NOTHING_MORE);
  TakeAll(all.bestBattleRecordList, player.bestBattleRecordDictionary, [](BestBattleRecord& to, const BestBattleRecordEntity& from) {
    SAME(numScores), SAME(numShootChains), SAME(numPasses), SAME(numPassCombos), SAME(numOverrides), SAME(numShootBlacks);
    SAME(maxTotalPowers), SAME(maxTotalPowersCharacterIDs), SAME(maxTotalPowersSpecialMoveIDs), SAME(numUsedSpecialMoves);
  });
  TakeAll(all.countUpRecordList, player.countUpRecordDictionary,
          [](CountUpRecord& to, const CountUpRecordEntity& from) { SAME(count); });
  TakeAll(all.dailyMissionRecordList, player.dailyMissionRecordDictionary, [](DailyMissionRecord& to, const DailyMissionRecordEntity& from) {
    SAME(numScores), SAME(numUsedSpecialMoves), SAME(numUsedTactics), SAME(numWins), SAME(numWinsOfDailyStage);
    SAME(numTrainingGroundBattles);
    // Written out because the entity has another name for this count.
    to.numLeagueBattles = from.numStadiumBattles;
  });
  TakeAll(all.oneTimeRecordList, player.oneTimeRecordDictionary,
          [](OneTimeRecord& to, const OneTimeRecordEntity& from) { SAME(flags); });
  TakeAll(all.totalBattleRecordList, player.totalBattleRecordDictionary, [](TotalBattleRecord& to, const TotalBattleRecordEntity& from) {
    SAME(numMatchWins), SAME(numMatchLoses), SAME(numMatchDraws), SAME(numMatchRetires);
    SAME(numSoccerBattleWins), SAME(numSoccerBattleLoses), SAME(numSoccerBattleDraws), SAME(numSoccerBattleRetires);
    // The record spells these names differently from the entity, so SAME cannot pair them.
    Take(to.numUsedSpcialMoves, from.numUsedSpecialMoves);
    Take(to.numUsedSpcialMovesOfIncarnation, from.numUsedSpecialMovesOfIncarnation);
    Take(to.numUsedSpcialMovesOfSoul, from.numUsedSpecialMovesOfSoul);
    Take(to.numUsedSpcialMovesOfOverride, from.numUsedSpecialMovesOfOverride);
    SAME(numUsedTactics), SAME(numShootBlacks), SAME(numShootChains), SAME(numPasses), SAME(numPassCombos);
    SAME(numScores), SAME(numUsedRecoveryItems), SAME(numSendStamps);
  });
  // Stages lie two deep, by ID and then by level, while TakeAll walks one collection. They are
  // gathered in a flat list first, which shares the entities and does not copy them. Two IDs with
  // three levels each become six records.
  std::vector<std::shared_ptr<StageEntity>> stages;
  for (const auto& [ID, levels] : player.stageDictionary)
    for (const auto& [level, stage] : levels) stages.push_back(stage);
  TakeAll(all.stageList, stages, [](Stage& to, const StageEntity& from) {
    SAME(firstClearDate), SAME(releaseDate), SAME(unlockDate), SAME(numGetCharacters);
    // Of the entity's dates the element at index 0 goes over, up to the three that the record has
    // room for.
    Take(to.clearAchievementDates, from.clearAchievementDates[0]);
  });
  TakeAll(all.stickerList, player.stickerDictionary, NOTHING_MORE);
  TakeAll(all.tacticsList, player.tacticsDictionary, NOTHING_MORE);
  TakeAll(all.teamList, player.teamDictionary, [](Team& to, const TeamEntity& from) {
    SAME(teamNo), SAME(teamName), SAME(formationID), SAME(tacticsID), SAME(captainID), SAME(coachID), SAME(managerID);
    SAME(fieldPositionIndexs), SAME(selectedDate), SAME(memberIDs), SAME(homePositionIndexs);
  });
  TakeAll(all.tutorialList, player.tutorialDictionary, NOTHING_MORE);

  // Before the first load there are none of these.
  if (player.home) all.home.stamina = player.home->stamina(), all.home.point = player.home->point;
  if (player.login) {
    Login& to = all.login;
    const LoginEntity& from = *player.login;
    SAME(total), SAME(duration), SAME(maxDurations), SAME(createDate), SAME(lastUpdateDate);
  }
  // Filled by position, so the order must match the struct: first the name, then selectedEmblemID,
  // which receives the selected sticker's ID.
  if (player.profile) all.profile = {player.profile->name.value(), player.profile->selectedStickerID};
  if (player.characterRecord) {
    CharacterRecord& to = all.characterRecord;
    const CharacterRecordEntity& from = *player.characterRecord;
    SAME(numStrengthenParams), SAME(numLevelUpSpecialMoves), SAME(maxSpecialMoveLevels);
    SAME(numLevelCapBreaks), SAME(maxLevels), SAME(numExpItemUses);
  }
  if (player.teamRecord) {
    TeamRecord& to = all.teamRecord;
    const TeamRecordEntity& from = *player.teamRecord;
    SAME(maxPowers), SAME(maxPowerMemberIDs), SAME(maxFans), SAME(maxFanMemberIDs);
  }
  // There is room for one event: the last that the player has joined.
  for (const auto& [ID, record] : player.rankingRecordDictionary) {
    // Each turn overwrites the one before, so the order of the dictionary decides what stays. With
    // 50 points in the first event and 20 in the last, the record ends at 20, not at the higher
    // number.
    LeagueRecord& to = all.leagueRecord;
    const RankingRecordEntity& from = *record;
    SAME(numAcquiredPoints), SAME(maxConsecutiveWins);
  }
}

#undef SAME

// The first folder that has the file ends the search, whether or not its text can be read, so a
// broken file in the current folder does not lead on to the old one. The text is read into a
// separate object and moved into gameParam only on success, which keeps the present data whole
// otherwise.
void MockSaveData::Load() {
  for (const std::string_view folder : {File::DOCUMENT_DIRECTORY_NAME, File::DOCUMENT_DIRECTORY_NAME_OLD}) {
    if (!File::Exists(JSON_FILE_NAME, folder)) continue;
    if (auto loaded = engine::FromJson<GameParam>(File::ReadText(JSON_FILE_NAME, folder))) gameParam = std::move(*loaded);
    return;
  }
}

// Writes to the current folder even if the data came from the old one. As Load looks in the
// current folder first, the new file then takes precedence.
bool MockSaveData::Save() { return File::WriteText(JSON_FILE_NAME, File::DOCUMENT_DIRECTORY_NAME, engine::ToJson(gameParam)); }

// Clears both folders, since a copy left in the old one would be found by the next Load. What
// gameParam holds in memory stays.
void MockSaveData::Delete() {
  for (const std::string_view folder : {File::DOCUMENT_DIRECTORY_NAME, File::DOCUMENT_DIRECTORY_NAME_OLD})
    if (File::Exists(JSON_FILE_NAME, folder)) File::Delete(JSON_FILE_NAME, folder);
}

// Looks just where Save writes. A file that lies in the old folder alone gives false, although
// Load would read it.
bool MockSaveData::IsSaveData() { return File::Exists(JSON_FILE_NAME, File::DOCUMENT_DIRECTORY_NAME); }

}  // namespace Orvane
