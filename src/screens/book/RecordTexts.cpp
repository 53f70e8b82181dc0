/*
 * Turns the player's save into the lines of the book of records. The constructor gathers the match
 * totals, the best single match and the leading character of each kind once, so those figures are
 * a snapshot that a RecordTexts keeps for life. Describe then picks a value by the record's ID and
 * puts it into the format text that the record brings along. Other values, such as logins, team
 * bests and sizes of collections, are read from the save at each call.
 */
#include "screens/book/RecordTexts.h"

#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "player/CharacterEntity.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "screens/team/CharacterList.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;

namespace {

// Both ends belong to the range: 10501 to 10510 are ten IDs, one for each of the BEST_NUM slots of
// f_bestCharacters.
constexpr int32_t FIRST_BEST_CHARACTER = 10501, BEST_FANS = 10510;

// Takes 64 bits so that 32-bit counters and container sizes can share one way of writing numbers.
std::string Grouped(int64_t value) { return engine::ToText(value, "N0"); }

}  // namespace

RecordTexts::RecordTexts() {
  using Records = RecordManager::BattleRecordCategory;
  // Each call fills one total from its own category of matches, and Describe later reads these
  // copies only.
  RecordManager::CalcTotalBattleRecord(f_all, Records::All);
  RecordManager::CalcTotalBattleRecord(f_story, Records::Trekkal);
  RecordManager::CalcTotalBattleRecord(f_stadium, Records::Stadium);
  // One running best is compared with every stored record in turn, so a line about a single match
  // may take its values from different matches.
  for (const auto& [ID, record] : PlayerSave().bestBattleRecordDictionary) f_best.Compare(*record);
  for (const auto& entry : GetOwnedCharacters()) {
    // What a team adds is on no copy.
    const std::shared_ptr<CharacterEntity> character = entry->characterSaveData->CreateCopy();
    // The array answers with a pointer, and a rarity it has no slot for is left out of the count
    // instead of being written elsewhere.
    if (int32_t* num = numByRarity.At(character->rarity())) ++*num;
    if (int32_t* num = numByPosition.At(entry->characterInfo->fieldPosition)) ++*num;
    const CharacterParam& total = character->status().totalParam();
    // The order is fixed by the record IDs: slot i answers ID 10501 + i. The last entry, numFans,
    // is slot 9 and so belongs to 10510. Moving an entry here moves it to another line of the
    // book.
    const int32_t values[BEST_NUM] = {TeamParam::CalcCharacterPower(character.get(), true), total.GP(), total.TP(), total.KP(), total.SP(), total.stepPointKick(),
                                      total.stepPointDribble(), total.stepPointBlock(), total.stepPointCatch(), entry->characterSaveData->numFans};
    // With >= a later character takes the place on a tie. Slots start at 0, so even a value of 0
    // puts a name there, and characterID stays -1 as long as no character has reached 0 or more.
    for (size_t i = 0; i < BEST_NUM; ++i)
      if (values[i] >= f_bestCharacters[i].value) f_bestCharacters[i] = {entry->characterInfo->ID, values[i]};
  }
}

// The name fills the first placeholder and the value the second. When the ID finds no character,
// the format comes back unfilled.
std::string RecordTexts::DescribeBest(const std::string& format, const Best& best) {
  CharacterInfo* character = Data::GetCharacterInfo(best.characterID);
  return character == nullptr ? format : FormatText(format, character->formalName(), Grouped(best.value));
}

// The three arrays are read at the same index, so that power, character and move belong to one
// entry.
std::string RecordTexts::DescribeBestMove(const std::string& format) const {
  const int32_t power = f_best.maxTotalPowers[1];
  CharacterInfo* character = Data::GetCharacterInfo(f_best.maxTotalPowersCharacterIDs[1]);
  const SpecialMoveInfo* move = Data::GetSpecialMoveInfo(f_best.maxTotalPowersSpecialMoveIDs[1]);
  // A missing move alone does not mean there is no record: with a named character and a power of 1
  // or more the line is still written, and the text for an unused move stands in for the name.
  if (character == nullptr || character->formalName().empty() || (move == nullptr && power < 1))
    return Data::GetText("RECORD_BEST_MOVE_YET", true);
  return FormatText(format, character->formalName(), Grouped(power),
                    move != nullptr ? move->name : Data::GetText("GAME_SPECIAL_MOVE_MENU_NOT_USE", true));
}

std::string RecordTexts::Describe(const RecordInfo& recordInfo) const {
  const std::string& format = recordInfo.description;
  // A category is a heading and has nothing to fill in, so it leaves before its ID is looked at.
  if (recordInfo.isCategory) return format;
  const auto number = [&](int64_t value) { return FormatText(format, Grouped(value)); };
  // These IDs are handled before the switch because they map straight to a slot: 10503 - 10501 = 2
  // reads the third entry.
  if (recordInfo.ID >= FIRST_BEST_CHARACTER && recordInfo.ID <= BEST_FANS) {
    const Best& best = f_bestCharacters[static_cast<size_t>(recordInfo.ID - FIRST_BEST_CHARACTER)];
    // Nobody is best at what nobody has.
    return best.characterID != -1 && best.value < 1 ? "0" : DescribeBest(format, best);
  }
  // Past this point the save must hold both a login and a team record, even for lines that use
  // neither.
  const LoginEntity& login = *PlayerSave().login;
  const TeamRecordEntity& team = *PlayerSave().teamRecord;
  switch (recordInfo.ID) {
    case 10001: {
      // The format gets year, month, day, hour and minute as five separate texts, so the table
      // decides their order. Case matters: "MM" is the month, "mm" the minutes.
      const Date::DateTime date = Date::UnixTimeToDateTime(login.createDate);
      return FormatText(format, date.ToText("yyyy"), date.ToText("MM"), date.ToText("dd"), date.ToText("HH"), date.ToText("mm"));
    }
    case 10002: return number(login.total);
    case 10003: return number(login.maxDurations);
    case 10004: return number(login.duration);
    // In all matches
    case 10101: return number(f_all.numGamePlays());
    case 10102: return number(f_all.numWins());
    case 10103: return number(f_all.CountSpecialMoves());
    case 10104: return number(f_all.numUsedTactics);
    case 10105: return number(f_all.numShootBlacks);
    case 10106: return number(f_all.numShootChains);
    case 10107: return number(f_all.numPasses);
    case 10108: return number(f_all.numPassCombos);
    case 10109: return number(f_all.numUsedSpecialMovesOfOverrideTotal());
    // In one
    case 10201: return number(f_best.numScores);
    case 10202: return number(f_best.numShootChains);
    case 10203: return number(f_best.numPasses);
    case 10204: return number(f_best.numPassCombos);
    case 10205: return number(f_best.numOverrides);
    case 10206: return number(f_best.numShootBlacks);
    case 10207: return DescribeBestMove(format);
    case 10208: return number(f_best.numUsedSpecialMoves);
    // The team
    case 10301: return number(team.maxPowers);
    case 10302: {
      // The class's own text replaces the whole line here; the format is used only when no class
      // fits the number of trophies.
      const ClassInfo* trophyClass = Data::GetClassInfoByNumTrophy(team.maxTrophies);
      return trophyClass != nullptr ? trophyClass->text : format;
    }
    case 10303: return number(team.maxFans);
    // What the player holds
    case 10402: return number(std::ssize(PlayerSave().stickerDictionary));
    case 10403: return number(std::ssize(PlayerSave().characterDictionary));
    case 10404: return number(std::ssize(PlayerSave().coachDictionaey));
    case 10405: return number(std::ssize(PlayerSave().managerDictionaey));
    case 10406: return number(std::ssize(PlayerSave().tacticsDictionary));
    case 10407: return number(std::ssize(PlayerSave().formationDictionary));
    // Story and stadium
    case 10801: return number(f_story.numGamePlays());
    case 10802: return number(f_story.numWins());
    // Counted anew at each call, unlike the story totals above, which date from the constructor.
    case 10803: return number(MissionChecker::CountCompletedAreas());
    case 10804: return number(MissionChecker::CountStageGoals());
    case 10901: return number(f_stadium.numGamePlays());
    case 10902: return number(f_stadium.numWins());
    default: return format;
  }
}

}  // namespace Orvane
