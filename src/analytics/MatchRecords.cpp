// What matches tell at their start and their end, member by member.
#include "analytics/CharacterJson.h"
#include "analytics/GameLog.h"
#include "analytics/LogEvents.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "player/BoardEntity.h"
#include "player/NetworkPlayer.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/LeagueProgress.h"

#include <algorithm>
#include <unordered_map>

namespace Orvane {

using engine::Json;
using Category = StageCategory;

namespace {

// Teams

Json TeamJson(const TeamEntity& team, const TeamParam& param, const ManagerEntity* manager, const CoachEntity* coach) {
  using Members = TeamParam::MemberCategory;
  Json json;
  json.Set("team_no", team.teamNo.value());
  json.Set("team_power_total", param.CalcTeamPower(Members::All, true));
  json.Set("team_power_main", param.CalcTeamPower(Members::Main, true));
  json.Set("team_power_sub", param.CalcTeamPower(Members::Bench, true));
  json.Set("team_total_fan", param.GetTotalFan());
  json.Set("equipment_deck_no", 0);
  json.Set("tactics_id", team.tacticsID.value());
  json.Set("formation_id", team.formationID.value());
  // What comes from another phone names nobody by an ID, too.
  if (manager != nullptr && manager->ID == Define::NO_MANAGER_ID) manager = nullptr;
  if (coach != nullptr && coach->ID == Define::NO_COACH_ID) coach = nullptr;
  // By now a missing manager and one with NO_MANAGER_ID are both null, so either is written as ID
  // 0 with a limit break count of 0. The same goes for the coach. The keys stay in the record in
  // both cases.
  json.Set("manager_id", manager != nullptr ? manager->ID.value() : 0);
  json.Set("manager_limit_break_count", manager != nullptr ? manager->limitBreakCount() : 0);
  json.Set("coach_id", coach != nullptr ? coach->ID.value() : 0);
  json.Set("coach_limit_break_count", coach != nullptr ? coach->limitBreakCount() : 0);
  json.Set("member_ids", HadoopLog::List(team.memberIDs));
  json.Set("field_position_indexs", HadoopLog::List(team.fieldPositionIndexs));
  return json;
}

// The slot decides the key: slot 0 gives chara_information_1, slot 1 gives chara_information_2,
// and the slot equal to TEAM_MEMBER_NUM_MAIN, the first after the main members, gives
// chara_information_sub. For an empty slot no key is written, and the later slots keep their own
// numbers.
void SetCharacter(Json& record, size_t slot, const CharacterEntity* character) {
  if (character == nullptr) return;
  record.Set("chara_information_" + (slot == Define::TEAM_MEMBER_NUM_MAIN ? std::string("sub") : std::to_string(slot + 1)),
             CharacterJson(*character));
}

void SetBoards(Json& record, const BoardDictionary* boards) {
  // The list is put into the record first and filled through the reference, so a player without
  // boards still sends an empty list and not a missing key.
  Json& list = record.Set("board_information", Json::List());
  if (boards == nullptr) return;
  for (const auto& [ID, board] : *boards) {
    Json characters = Json::List(), rarities = Json::List(), json;
    // Every hole is written, filled or not, so the same index in both lists means the same hole.
    for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) {
      characters.Append(board->GetCharacterID(hole));
      rarities.Append(board->GetCharactaerRarity(hole));
    }
    json.Set("board_id", board->ID.value());
    json.Set("board_character_ids", std::move(characters));
    json.Set("board_character_rarities", std::move(rarities));
    list.Append(std::move(json));
  }
}

// Turns an entry of a dictionary of smart pointers into a plain pointer, or null when the ID is
// not there. The dictionary keeps ownership, so the result is for use on the spot and must not
// outlive the entry.
template <class Dictionary>
auto* FindOwned(const Dictionary& owned, int32_t ID) {
  const auto* found = owned.Find(ID);
  return found == nullptr ? nullptr : found->get();
}

// Reads everything from the player's own save: the team gives only IDs, and manager, coach and
// characters are looked up by them. Without a team, team_information is an empty text, where
// SetOtherTeam writes an empty object; the boards are written in either case.
void SetOwnTeam(Json& record, const TeamEntity* team) {
  if (team == nullptr) {
    record.Set("team_information", "");
  } else {
    record.Set("team_information",
               TeamJson(*team, TeamParam(team->teamNo), FindOwned(PlayerSave().managerDictionaey, team->managerID),
                        FindOwned(PlayerSave().coachDictionaey, team->coachID)));
    for (size_t slot = 0; slot < team->memberIDs.size(); ++slot)
      SetCharacter(record, slot, PlayerSave().GetCharacterEntity(team->memberIDs[slot]).get());
  }
  SetBoards(record, PlayerSave().boardDictionary.get());
}

// Takes manager, coach, characters and boards from the player object that came with the match.
// Nothing is looked up in the save, which holds only the possessions of the player on this phone.
void SetOtherTeam(Json& record, const Network::Player& player) {
  record.Set("team_information", player.team == nullptr ? Json::Object()
                                                        : TeamJson(*player.team, TeamParam(player, nullptr),
                                                                   player.managerEntity.get(), player.coachEntity.get()));
  for (size_t slot = 0; slot < player.characters.size(); ++slot) SetCharacter(record, slot, player.characters[slot].get());
  SetBoards(record, player.boardDictionary.get());
}

// The end

Json Pairs(const GameLog::Counts& counts) {
  // Flattens the pairs into one list, so the reader must take two values at a time: {7, 2} and {9,
  // 1} become [7, 2, 9, 1]. No counts give an empty list.
  Json list = Json::List();
  for (const auto& [ID, num] : counts) {
    list.Append(ID);
    list.Append(num);
  }
  return list;
}

// Stands behind the word END in the event table. The values come from the game log of the match,
// so its results must be complete before the record is made.
void SetEnd(Json& record, const GameLog& log) {
  record.Set("is_auto", int32_t{log.autoModeEnabled});
  record.Set("result", static_cast<int32_t>(log.gameResult));
  record.Set("use_time", log.usedTime);
  record.Set("score", HadoopLog::List(std::array{log.myScore, log.enemyScore}));
  Json& moves = record.Set("use_technique", Json::List());
  // Three values for each move, in this order: character 12 using move 34 twice adds 12, 34, 2.
  for (const GameLog::SpecialMove& move : log.usedSpecialMoveInfoList)
    for (const int32_t value : {move.characterID, move.specialMoveID, move.usedCount}) moves.Append(value);
  record.Set("success_pass_combo", log.numSuccessdPassCombos);
  record.Set("formation_ids", HadoopLog::List(log.formationIDList));
  record.Set("get_item_nums", Pairs(log.gotItemInfoList));
  GameLog::Counts used;
  // The log keeps one entry for each use, so each counts as 1 and repeats are not added up: item 5
  // used twice goes out as [5, 1, 5, 1]. At an end this key means items used during play, while at
  // a start the same key is filled by CostOf with the price of the match.
  for (const int32_t ID : log.usedItemIDList) used.emplace_back(ID, 1);
  record.Set("use_item_nums", Pairs(used));
  record.Set("continue_num", log.continuedCount);
  record.Set("is_auto_restart", log.restartAutoEnabled);
}

// Single members

/// Where the match takes place. Starts name the area of the first level.
const AreaInfo* AreaOf(const StageInfo& stage, bool ofFirstLevel) {
  // Without ofFirstLevel the stage itself is used. With it, the stage of the same ID at Lv1 is
  // looked up, and if there is none the null result makes AddMatch write -1.
  const StageInfo* first = ofFirstLevel ? Data::GetStageInfo(stage.ID, Define::DifficultyLevel::Lv1) : &stage;
  return first == nullptr ? nullptr : Data::GetAreaInfo(first->areaID);
}

Json StarsOf(const StageInfo& stage) {
  const auto entity = StageEntity::Find(stage);
  Json stars = Json::Object();
  size_t slot = 0;
  for (const int32_t ID : stage.achievementIDs[0]) {
    if (ID != -1) stars.Set(std::to_string(ID), int32_t{entity != nullptr && entity->clearAchievementDates[0][slot] != 0});
    // Moves on for an empty place (-1) too, because the dates are found by position. With IDs {11,
    // -1, 13} and dates {5, 0, 0} the result is "11": 1 and "13": 0, and 13 is checked against the
    // third date.
    ++slot;
  }
  return stars;
}

std::string_view NameOf(Define::VictoryCondition condition) {
  switch (condition) {
    case Define::VictoryCondition::None: return "None";
    case Define::VictoryCondition::PreemptScore: return "PreemptScore";
    case Define::VictoryCondition::ScoreDifference: return "ScoreDifference";
    case Define::VictoryCondition::PreemptScoreInTurn: return "PreemptScoreInTurn";
    case Define::VictoryCondition::ManyScoresAtEnd: return "ManyScoresAtEnd";
    case Define::VictoryCondition::NotScored: return "NotScored";
  }
  // Reached only by a value that is none of the names above. Having no default lets compilers warn
  // when a new condition is not handled.
  return "";
}

// The pointer to member picks rank or score, so both share one lookup and one answer, 0, for a
// ranking in which the player has no entry. These are the values before the match; those after it
// come from the game log.
int32_t StandingOf(int32_t rankingID, int32_t Ranking::* value) {
  const auto ranking = Ranking::Find(rankingID);
  return ranking == nullptr ? 0 : (*ranking).*value;
}

/// Pairs of a kind and a number: 2 is an hour of the day in which points count more, 1 a day of the event.
Json FavouredTimes(int32_t rankingID) {
  Json times = Json::List();
  const RankingInfo* ranking = Data::GetRankingInfo(rankingID);
  const auto add = [&times](int32_t kind, int32_t number) {
    times.Append(kind);
    times.Append(number);
  };
  if (ranking == nullptr) return times;
  // The start time of the match is what counts, not the time of writing. With raised points at 12
  // and 20 o'clock on a favoured day the list is [2, 12, 2, 20, 1, 0]; the number behind kind 1 is
  // always 0.
  for (const int32_t hour : LeagueProgress::GetPointUpHours(*ranking, Choices().rankingGameStartTime)) add(2, hour);
  if (LeagueProgress::IsPointUpDay(*ranking, Choices().rankingGameStartTime)) add(1, 0);
  return times;
}

int32_t NumPlays(int32_t rankingID) {
  const auto* record = FindOwned(PlayerSave().rankingRecordDictionary, rankingID);
  return record == nullptr ? 0 : record->numRandomMatchPlays[0].value();
}

/// A list of one item, or of none.
Json CostOf(const MatchRecord& match, int32_t num) {
  // Serves both the price and the stock before paying: item 3 with a cost of 10 and 50 in hand
  // gives [3, 10] for use_item_nums and [3, 50] for before_user_item. An ID of -1 means that the
  // match costs no item.
  return match.costItemID == -1 ? Json::List() : Pairs({{match.costItemID, num}});
}

int32_t OpponentOf(const MatchRecord& match) {
  return match.opponent != nullptr ? match.opponent->playerID : match.opponentPlayerID;
}

using Source = Json (*)(const MatchRecord& match);
// One function for each member whose value needs nothing but the match and the global state.
// AddMatch calls a function only if the event lists its name, so each relies on its fields being
// there: is_bot needs an opponent, and the stage and ranking members need gameInfo. Whoever adds
// such a name to an event must see that its callers fill those fields.
const std::unordered_map<std::string_view, Source> SOURCES = {
    {"stage_id", [](const MatchRecord& match) -> Json { return match.gameInfo->stageInfo()->ID; }},
    {"difficulty", [](const MatchRecord& match) -> Json { return static_cast<int32_t>(match.gameInfo->stageInfo()->difficultyLevel); }},
    {"field_id", [](const MatchRecord& match) -> Json { return match.gameInfo->fieldID; }},
    {"battle_win_condition", [](const MatchRecord& match) -> Json { return NameOf(match.gameInfo->victoryConditionInfo.type); }},
    {"rule_ids", [](const MatchRecord& match) { return HadoopLog::List(match.gameInfo->ruleIDs); }},
    {"mission_star", [](const MatchRecord& match) { return StarsOf(*match.gameInfo->stageInfo()); }},

    {"use_item_nums", [](const MatchRecord& match) { return CostOf(match, match.gameInfo->cost); }},
    {"before_user_item", [](const MatchRecord& match) { return CostOf(match, match.gameInfo->valueBeforeConsumeCost); }},
    {"game_skip", [](const MatchRecord& match) -> Json { return match.gameSkipped; }},
    {"auto_restart_count", [](const MatchRecord& match) -> Json { return match.gameInfo->autoRestartCount; }},

    {"ranking_id", [](const MatchRecord& match) -> Json { return match.gameInfo->rankingID; }},
    {"score_attack_id", [](const MatchRecord& match) -> Json { return Data::GetScoreAttackID(match.gameInfo->rankingID); }},
    {"before_user_rank", [](const MatchRecord& match) -> Json { return StandingOf(match.gameInfo->rankingID, &Ranking::rank); }},
    {"before_user_ranking_point", [](const MatchRecord& match) -> Json { return StandingOf(match.gameInfo->rankingID, &Ranking::score); }},
    {"power_mode", [](const MatchRecord& match) -> Json { return static_cast<int32_t>(match.gameInfo->rankingPowerCorrectionType); }},
    {"play_count", [](const MatchRecord& match) -> Json { return NumPlays(match.gameInfo->rankingID); }},
    {"bonus_boost_item", [](const MatchRecord&) { return HadoopLog::List(Choices().rankingBattleBoostItemIDLists); }},
    {"bonus_character", [](const MatchRecord& match) {
       if (match.team == nullptr) return Json::List();
       return HadoopLog::List(
           LeagueProgress::FindBonusMembers(match.gameInfo->rankingID, *match.gameInfo->stageInfo(), match.team->teamNo));
     }},
    {"bonus_time", [](const MatchRecord& match) { return FavouredTimes(match.gameInfo->rankingID); }},

    {"matching_time", [](const MatchRecord& match) -> Json { return match.matchingTime; }},
    {"is_bot", [](const MatchRecord& match) -> Json { return int32_t{!match.opponent->realData}; }},
    {"user_id", [](const MatchRecord&) -> Json { return PlayerSave().playerID; }},
    {"opposite_user_id", [](const MatchRecord& match) -> Json { return OpponentOf(match); }},
    {"friend_battle_seq_id", [](const MatchRecord& match) -> Json { return match.gameInfo->requestKey; }},
    {"is_host", [](const MatchRecord& match) -> Json { return int32_t{match.gameInfo->host}; }},
    {"status", [](const MatchRecord& match) -> Json { return static_cast<int32_t>(match.reply); }},
    {"duration", [](const MatchRecord& match) -> Json { return Work().GetUnixTime() - match.createDate; }},

    {"is_com_weaken", [](const MatchRecord&) -> Json { return int32_t{GameLog::Current().comWeakenEnabled}; }},
    {"use_stamps", [](const MatchRecord&) { return Pairs(GameLog::Current().usedStampList); }},
    {"gain_point", [](const MatchRecord&) -> Json { return GameLog::Current().rankingScores.base; }},
    {"gain_special_point", [](const MatchRecord&) -> Json { return GameLog::Current().rankingScores.bonus; }},
    {"gain_item_point", [](const MatchRecord&) -> Json { return GameLog::Current().rankingScores.item; }},
    {"total_point", [](const MatchRecord&) -> Json { return GameLog::Current().rankingScores.total; }},
    {"after_user_rank", [](const MatchRecord&) -> Json { return GameLog::Current().resultRankingRank; }},
    {"after_user_ranking_point", [](const MatchRecord&) -> Json { return GameLog::Current().resultRankingScore; }},
};

}  // namespace

// Builds one record by going through the event's members. Each name is tried in SOURCES first,
// then as TEAM or END, then as an area or series, and last by its ending. A name that fits nowhere
// is left out without a sign, so a new member needs a source or a fitting name.
void HadoopLog::AddMatch(LogType logType, const MatchRecord& match) {
  HadoopLog* log = Current();
  if (log == nullptr) return;
  const LogEvent& event = LogEvent::Of(logType);
  const auto members = engine::Split(event.members, " ");
  // Nothing is known of a stage that the player has never met.
  const bool ofStage = logType == LogType::StageTrekkalEnd || logType == LogType::StagePickUpEnd ||
                       logType == LogType::StageTrainingGroundEnd || logType == LogType::StageStrongEnemyEnd;
  // A null gameInfo is accepted, since the records of a found stadium or ranking opponent have no
  // member that reads it.
  if (match.gameInfo != nullptr && match.gameInfo->stageInfo() == nullptr) return;
  if (ofStage && StageEntity::Find(*match.gameInfo->stageInfo()) == nullptr) return;

  Json record = Json::Object();
  for (const std::string_view member : members) {
    const auto source = SOURCES.find(member);
    // Worked out only when a member asks for it, because gameInfo may be null. The area of the
    // first level is used for starts other than StagePickUpStart; ends and that one start use the
    // stage's own area. Both event_id and series_id are filled with the series of this area.
    const auto area = [&] {
      return AreaOf(*match.gameInfo->stageInfo(), event.sessionBegins && logType != LogType::StagePickUpStart);
    };
    // The order matters: friend_battle_seq_id also ends in "seq_id", but being in SOURCES it gets
    // the request key and not the session number. TEAM means the opponent's team whenever the
    // match has an opponent, and the player's own team otherwise.
    if (source != SOURCES.end()) record.Set(member, source->second(match));
    else if (member == "TEAM") match.opponent != nullptr ? SetOtherTeam(record, *match.opponent) : SetOwnTeam(record, match.team);
    else if (member == "END") SetEnd(record, GameLog::Current());
    else if (member == "area_id") record.Set(member, area() == nullptr ? -1 : area()->ID);
    else if (member == "series_id" || member == "event_id") record.Set(member, area() == nullptr ? -1 : area()->seriesID);
    else if (member.ends_with("seq_id")) record.Set(member, log->GetSessionID(logType));
    else if (member.ends_with("battle_type")) record.Set(member, static_cast<int32_t>(match.gameInfo->formMatchInfo.type));
  }
  log->AddLoginfo(logType, std::move(record));
}

std::optional<HadoopLogType> MatchRecord::StartTypeOf(const GameInfo& gameInfo) {
  using enum HadoopLogType;
  // The game info must already have its stage, since everything below depends on the category.
  const Category category = gameInfo.stageInfo()->category;
  switch (category) {
    case Category::Normal:
    case Category::Tutorial: return StageTrekkalStart;
    case Category::Pickup:
    case Category::EventNoDifficulty: return StagePickUpStart;
    case Category::StrongEnemy: return StageStrongEnemyStart;
    case Category::Stadium: return StageStadiumStart;
    case Category::TrainingGround: return StageTrainingGroundStart;
    case Category::Friend: return StageFriendBattleStart;
    case Category::Ranking:
    case Category::RankingBoss: {
      const RankingInfo* ranking = Data::GetRankingInfo(gameInfo.rankingID);
      const bool boss = category == Category::RankingBoss;
      // Mini is tested first and wins over both boss and score attack. After that, a score attack
      // ID of -1 means an ordinary ranking, with or without a boss. A score attack has a record
      // type only for its boss, so a plain ranking match in it yields nothing.
      if (ranking != nullptr && ranking->type == Define::RankingType::Mini) return StageRankingMiniStart;
      if (Data::GetScoreAttackID(gameInfo.rankingID) == -1) return boss ? StageRankingBossStart : StageRankingStart;
      return boss ? std::optional(StageScoreAttackBossStart) : std::nullopt;
    }
    default: return std::nullopt;
  }
}

std::optional<HadoopLogType> MatchRecord::EndTypeOf(const GameInfo& gameInfo) {
  const auto start = StartTypeOf(gameInfo);
  // Adds 1 to the start, so StageStadiumStart becomes StageStadiumEnd. This holds only while each
  // end stands directly behind its start in HadoopLogType; a type put between them would give a
  // wrong record. With no start type there is no end type either.
  return start ? std::optional(static_cast<HadoopLogType>(static_cast<int32_t>(*start) + 1)) : std::nullopt;
}

// Writes the player's ID and the number of the friend battle session one after the other: player
// 1234 in session 56 gives "123456". Without a log the session counts as 0, giving "12340". There
// is no separator, so the key is to be compared as a whole and not taken apart.
std::string MatchRecord::MakeRequestKey() {
  HadoopLog* log = HadoopLog::Current();
  return std::to_string(PlayerSave().playerID) +
         std::to_string(log != nullptr ? log->GetSessionID(HadoopLogType::StageFriendBattleRequestSent) : 0);
}

}  // namespace Orvane
