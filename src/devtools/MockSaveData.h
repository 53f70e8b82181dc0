/*
 * Declares the records that make up the readable text, and the operations on them. GameParam is
 * the root and holds lists of the smaller records beside some single ones. Data goes one way from
 * the player: Set copies it into gameParam and Save writes that out, while Load fills gameParam
 * from the file. The records are plain values without links to the live entities, so they stay
 * valid when the player's data changes. Their field lists are defined in the source file and must
 * be kept in step with the members here.
 */
#pragma once

#include "engine/Field.h"
#include "framework/DefineTypes.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace Orvane {

// Set takes it by reference, so the name is enough here and users of this header need not include
// the player's data.
class ServerSaveData;

/// What a player owns and has done, as a text that people can read and compare. Nothing of it goes back into the player.
class MockSaveData {
 public:
  // Shared by Load, Save, Delete and IsSaveData, so that they agree on one file.
  static constexpr std::string_view JSON_FILE_NAME = "MockJson.txt";

  // Dates are Unix seconds. The text has the names of these fields.
#define FIELD_LIST static std::span<const engine::Field> Fields();
  // For things of which the ID says enough. The aliases below are the same type, not separate
  // ones, so functions cannot be overloaded on them.
  struct Mark {
    int32_t ID = -1;
    FIELD_LIST
  };
  using Formation = Mark;
  using HomeBackGround = Mark;
  using PresentCode = Mark;
  using Sticker = Mark;
  using Tactics = Mark;
  using Tutorial = Mark;
  struct Area {
    int32_t ID = -1;
    int64_t releaseDate = 0, createDate = 0;
    FIELD_LIST
  };
  // Has no members and gives an empty field list, yet GameParam lists it like the others.
  struct Battle {
    FIELD_LIST
  };
  struct ChanceGame {
    int32_t ID = 0, num = 0;
    int64_t lastUpdateDate = 0;
    FIELD_LIST
  };
  // The three specialMove arrays belong together: the same index means the same slot in each, and
  // an ID of -1 means that the slot is empty.
  struct Character {
    int32_t ID = -1, exp = 0, limitBreakCount = 0, levelCap = 0;
    Define::Rarity rarity{};
    int32_t numFans = 0;
    std::array<int32_t, 3> skillFlags{};
    std::array<int32_t, 2> specialMoveIDs{-1, -1}, specialMoveLimitBreakExps{}, specialMoveGrades{};
    // Indexed by the number of the StrengtheningEXPType.
    std::array<int32_t, 49> strengtheningExps{};
    // Starts with zeros, unlike the move IDs; Set writes -1 for a slot without equipment.
    std::array<int32_t, 2> equipmentIDs{};
    bool favorite = false;
    int64_t createDate = 0;
    FIELD_LIST
  };
  struct Coach {
    // Set stores the limit break count as the level.
    int32_t ID = -1, level = 0;
    FIELD_LIST
  };
  struct Equipment {
    int32_t ID = -1, exp = 0;
    FIELD_LIST
  };
  struct Home {
    int32_t stamina = 0, point = 0, selectedBgID = 0;
    int64_t lastStaminaRecoveryDate = 0;
    FIELD_LIST
  };
  struct Item {
    int32_t ID = -1, total = 0, num = 0;
    FIELD_LIST
  };
  struct Login {
    int32_t total = 0, duration = 0, maxDurations = 0;
    int64_t createDate = 0, lastUpdateDate = 0;
    FIELD_LIST
  };
  // Carries a rewardID and no ID, which is why TakeAll leaves out the ID for it.
  struct Mail {
    int32_t rewardID = -1, num = 0;
    std::string title, detail;
    int64_t receivedDate = 0, createDate = 0;
    FIELD_LIST
  };
  struct Manager {
    int32_t ID = -1, level = 0, numWins = 0;
    FIELD_LIST
  };
  struct NormalMission {
    int32_t ID = -1;
    int64_t clearDate = 0;
    FIELD_LIST
  };
  struct DailyMission {
    int32_t ID = -1;
    std::array<int64_t, 10> clearDates{};
    int64_t createDate = 0;
    FIELD_LIST
  };
  struct EventMission {
    int32_t ID = -1;
    int64_t clearDate = 0, createDate = 0;
    FIELD_LIST
  };
  // Set fills this by position, so a new member belongs at the end, and these two must keep their
  // order.
  struct Profile {
    std::string name;
    int32_t selectedEmblemID = -1;
    FIELD_LIST
  };
  struct BestBattleRecord {
    int32_t ID = -1, numScores = 0, numShootChains = 0, numPasses = 0, numPassCombos = 0, numOverrides = 0, numShootBlacks = 0;
    std::array<int32_t, 2> maxTotalPowers{}, maxTotalPowersCharacterIDs{}, maxTotalPowersSpecialMoveIDs{};
    int32_t numUsedSpecialMoves = 0;
    FIELD_LIST
  };
  struct CharacterRecord {
    std::array<int32_t, 49> numStrengthenParams{};
    std::array<int32_t, 4> numLevelUpSpecialMoves{}, maxSpecialMoveLevels{};
    int32_t numRankUps = 0, numLevelCapBreaks = 0, maxLevels = 0, numExpItemUses = 0;
    FIELD_LIST
  };
  struct CountUpRecord {
    int32_t ID = -1, count = 0;
    FIELD_LIST
  };
  struct DailyMissionRecord {
    int32_t ID = -1, numScores = 0, numUsedSpecialMoves = 0, numUsedTactics = 0, numWins = 0, numWinsOfDailyStage = 0,
            numLeagueBattles = 0, numTrainingGroundBattles = 0;
    FIELD_LIST
  };
  struct EquipmentRecord {
    std::array<int32_t, 4> maxStrengthens{}, maxHaveKinds{};
    FIELD_LIST
  };
  // Holds a single event, although the player may have records of several; Set lets the last one
  // it meets stay.
  struct LeagueRecord {
    int32_t numAcquiredPoints = 0, maxAcquiredPoints = 0, maxConsecutiveWins = 0, numConsumePoints = 0, numPointExchanges = 0,
            numFirstPlaces = 0;
    FIELD_LIST
  };
  struct OneTimeRecord {
    int32_t ID = -1;
    // Take copies no more than these 32; further flags of the entity are left out.
    std::array<int32_t, 32> flags{};
    FIELD_LIST
  };
  struct TeamRecord {
    int32_t maxPowers = 0;
    // With fewer than six members in the source, the places after them keep -1: four IDs leave the
    // last two at -1.
    std::array<int32_t, 6> maxPowerMemberIDs{-1, -1, -1, -1, -1, -1};
    int32_t maxFans = 0;
    std::array<int32_t, 6> maxFanMemberIDs{-1, -1, -1, -1, -1, -1};
    FIELD_LIST
  };
  struct TotalBattleRecord {
    int32_t ID = -1, numMatchWins = 0, numMatchLoses = 0, numMatchDraws = 0, numMatchRetires = 0, numSoccerBattleWins = 0,
            numSoccerBattleLoses = 0, numSoccerBattleDraws = 0, numSoccerBattleRetires = 0;
    // These names are also the keys in the text, so correcting their spelling would change the
    // format of files already written.
    std::array<int32_t, 4> numUsedSpcialMoves{}, numUsedSpcialMovesOfIncarnation{}, numUsedSpcialMovesOfSoul{},
        numUsedSpcialMovesOfOverride{};
    int32_t numUsedTactics = 0, numShootBlacks = 0, numShootChains = 0, numPasses = 0, numPassCombos = 0;
    std::array<int32_t, 4> numScores{};
    std::array<int32_t, 8> numUsedRecoveryItems{};
    int32_t numSendStamps = 0;
    FIELD_LIST
  };
  // Set makes one for each level of a stage, and the record has no field for the level itself.
  struct Stage {
    int32_t ID = -1;
    int64_t firstClearDate = 0, releaseDate = 0, unlockDate = 0;
    int32_t numGetCharacters = 0;
    std::array<int64_t, 3> clearAchievementDates{};
    FIELD_LIST
  };
  struct Team {
    std::string teamName;
    int32_t formationID = -1, captainID = -1, coachID = -1, managerID = -1, tacticsID = -1;
    // Starts as the plain order, each place pointing to its own index, as homePositionIndexs does
    // for its six.
    std::array<int32_t, 5> fieldPositionIndexs{0, 1, 2, 3, 4};
    int32_t teamNo = -1;
    int64_t selectedDate = 0;
    std::array<int32_t, 6> memberIDs{-1, -1, -1, -1, -1, -1}, homePositionIndexs{0, 1, 2, 3, 4, 5};
    int32_t groupValue = 0;
    std::string playerName;
    FIELD_LIST
  };

  // The root of the text. A new kind of record needs a member here, an entry in the RECORD line of
  // GameParam and a step in Set that fills it.
  struct GameParam {
    std::vector<Area> areaList;
    Battle battle;
    std::vector<ChanceGame> chanceGameList;
    std::vector<Character> characterList;
    std::vector<Coach> coachList;
    std::vector<Equipment> equipmentList;
    std::vector<Formation> formationList;
    Home home;
    std::vector<HomeBackGround> homeBackGroundList;
    std::vector<Item> itemList;
    Login login;
    std::vector<Mail> mailList;
    std::vector<Manager> managerList;
    std::vector<NormalMission> normalMissionList;
    std::vector<DailyMission> dailyMissionList;
    std::vector<EventMission> eventMissionList;
    std::vector<PresentCode> presentCodeList;
    Profile profile;
    std::vector<BestBattleRecord> bestBattleRecordList;
    CharacterRecord characterRecord;
    std::vector<CountUpRecord> countUpRecordList;
    std::vector<DailyMissionRecord> dailyMissionRecordList;
    EquipmentRecord equipmentRecord;
    LeagueRecord leagueRecord;
    std::vector<OneTimeRecord> oneTimeRecordList;
    TeamRecord teamRecord;
    std::vector<TotalBattleRecord> totalBattleRecordList;
    std::vector<Stage> stageList;
    std::vector<Sticker> stickerList;
    std::vector<Tactics> tacticsList;
    std::vector<Team> teamList;
    std::vector<Tutorial> tutorialList;
    FIELD_LIST
  };
#undef FIELD_LIST

  // The one state of this class: Set and Load change it, Save writes it out.
  GameParam gameParam;

  /// What the player has now, instead of what was here.
  void Set(const ServerSaveData& player);

  /// A missing or broken file changes nothing.
  void Load();
  // Passes on what the writing of the file returned.
  bool Save();
  static void Delete();
  static bool IsSaveData();
};

}  // namespace Orvane
