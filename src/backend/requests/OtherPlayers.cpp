/*
 * Brings other players' published data and finds the opponent for a stadium or ranking match.
 * Players come either by ID, in blocks, or by one page of a text search, and a common reader
 * appends both to the same kind of list. For an opponent, one of the stage's own teams is put
 * ready first; then a search runs as a child request, and anybody it finds takes that team's
 * place. Both ways rest on the same team power groups.
 */
#include "backend/requests/OtherPlayers.h"

#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/sdk/Services.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/MissionEntities.h"
#include "player/MultiBattleEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "repository/MasterData.h"
#include "rules/GameInfo.h"

#include <algorithm>
#include <cstdlib>

namespace Orvane::Network::Connector {

using Category = StageInfo::Category;

namespace {

constexpr size_t ITEM_MAX_NUM = 50;
constexpr int32_t OPPONENTS_PER_SEARCH = 30;

// Ranking stages take their groups by the difficulty of the Lv1 record with the same ID, so the
// levels of one stage share them; without such a record the stage's own value serves.
const RecordList<TeamPowerGroupInfo>& GroupsOf(const StageInfo& stage, int32_t teamPower, bool rankDown) {
  if (stage.category != Category::Ranking) return Data::GetMultiTeamPowerGroupInfoList(teamPower, rankDown);
  const StageInfo* first = Data::GetStageInfo(stage.ID, Define::DifficultyLevel::Lv1);
  return Data::GetRankingTeamPowerGroupInfoList(teamPower, (first != nullptr ? *first : stage).rankingDifficultyLevel, rankDown);
}

}  // namespace

// The game info must have a stage. A ladder without an entry yields a fresh entity that is not put
// into the dictionary here.
std::shared_ptr<TrophyEntity> TrophyOf(const GameInfo& gameInfo) {
  const int32_t ladder =
      gameInfo.stageInfo()->category == Category::Ranking ? gameInfo.rankingID : TrophyEntity::STADIUM_COMMON_ID;
  const auto* trophy = Work().serverSaveData->trophyDictionary.Find(ladder);
  return trophy != nullptr ? *trophy : std::make_shared<TrophyEntity>(ladder);
}

ErrorInfo::Table BasePlayerDataGet::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    auto rows = RoadErrors({.apiType = ApiType::PlayerDataGet, .dialogType = DialogType::YesNo}, false);
    rows.push_back({.apiType = ApiType::PlayerDataGet,
                    .code = KvSystem::TalliskErrorId::PLAYER_ID_NOT_FOUND,
                    .textID = "NETWORK_ERROR_NO_EXIST_PLAYER_ID"});
    return rows;
  }();
  return ROWS;
}

const std::vector<std::string>& BasePlayerDataGet::DataNames() const {
  static const std::vector<std::string> WHOLE{"MultiBattle", "MultiBattleCharacter", "MultiBattleBoard", "RegularlyUpdate"};
  static const std::vector<std::string> PARTIAL{"MultiBattle", "RegularlyUpdate"};
  return f_type == Type::PartialFriend ? PARTIAL : WHOLE;
}

// Appends without clearing, since the blocks of one request add up; each OnStartConnect clears the
// list first.
void BasePlayerDataGet::Read(const engine::Json& reply) {
  for (const engine::Json& player : reply["players"].Items()) {
    const engine::Json& data = player["player_data"];
    // Who plays on without a save tells it by a table of its own.
    const int64_t loginDate = data["RegularlyUpdate"]["0"]["updateDate"].AsInteger(player["updated_at"].AsInteger());
    playerList.push_back(
        std::make_shared<Player>(static_cast<int32_t>(player["player_id"].AsInteger()), f_primaryKey, loginDate, data));
  }
}

void PlayerDataGet::OnStartConnect() {
  playerList.clear();
  f_next = 0;
  GetNext();
}

// An empty ID list succeeds without a call; 120 IDs go out as 50, 50 and 20. The position moves
// only after an answer has been read, and by the number asked, so an ID that brings no player does
// not shift the next block.
void PlayerDataGet::GetNext() {
  if (f_next >= f_playerIDList.size()) return SetSuccess();
  const auto from = f_playerIDList.begin() + static_cast<ptrdiff_t>(f_next);
  const size_t num = std::min(ITEM_MAX_NUM, f_playerIDList.size() - f_next);
  Call(KvSystem::TalliskPlayerData::GetPlayerData(std::vector<int32_t>(from, from + static_cast<ptrdiff_t>(num)), DataNames()),
       [this, num](const engine::Json& reply) {
         Read(reply);
         f_next += num;
         GetNext();
       });
}

void PlayerDataSearch::OnStartConnect() {
  playerList.clear();
  Call(KvSystem::TalliskPlayerData::SearchForPlayer({.Key = f_searchKeyName, .EqualTo = f_searchText}, DataNames(),
                                                    KvSystem::TalliskSearchOrder::UPDATED_AT_DESC, f_pageNo, f_numPageItems),
       [this](const engine::Json& reply) {
         Read(reply);
         SetSuccess();
       });
}

std::vector<SearchInfo> GetSearchInfoList(const GameInfo& gameInfo, int32_t teamPower, bool rankDown) {
  constexpr size_t NUM = DataBattleSearchInfo::SEARCH_KEY_MAX;
  const StageInfo* stage = gameInfo.stageInfo();
  if (stage == nullptr || stage->dataBattleSearchInfo == nullptr) return {};
  const bool ranking = stage->category == Category::Ranking;
  RecordList<TeamPowerGroupInfo> groups = GroupsOf(*stage, teamPower, rankDown);
  if ((!ranking && stage->category != Category::Stadium) || groups.empty() || groups.size() > NUM) return {};
  // Fills up a copy of the list with groups drawn from those at hand, so that each key gets one; a
  // single group goes under every key.
  while (groups.size() < NUM)
    groups.push_back(groups[static_cast<size_t>(Random::NextInt(static_cast<int32_t>(groups.size()) - 1, 0))]);

  // Placeholders 0, 1, 2 and 4 are the same for all keys and are filled first; 3 waits for the
  // group number in the loop. PlayerDataSearch asks for equal text, so after a change to any part,
  // teams published under the former text are no longer found.
  std::string text = Data::GetText(ranking ? "NETWORK_SEARCH_TEXT_RANKING" : "NETWORK_SEARCH_TEXT_STADIUM", true);
  const int32_t version = Work().network->masterData().GetNumber(Define::ExternalDefineParamType::SearchVersionBattle);
  text = Data::ReplaceText(text, 0, "31");
  text = Data::ReplaceText(text, 1, std::to_string(version));
  text = Data::ReplaceText(text, 2, std::to_string(TrophyOf(gameInfo)->GetMatchingSearchNumber()));
  text = Data::ReplaceText(text, 4, std::to_string(ranking ? stage->ID : +gameInfo.formMatchInfo.type));

  std::vector<SearchInfo> list;
  // Shifts which group goes under which key, yet uses each entry once: with three keys and offset
  // 2, keys 0, 1 and 2 take groups 2, 0 and 1.
  const auto offset = static_cast<size_t>(Random::NextInt(2, 0));
  for (size_t i = 0; i < NUM; ++i)
    list.push_back({stage->dataBattleSearchInfo->searchPrimaryKey[i],
                    Data::ReplaceText(text, 3, std::to_string(groups[(offset + i) % NUM]->groupNumber)),
                    stage->dataBattleSearchInfo->searchKeyNames[i]});
  return list;
}

// The trophy entity is made from the member, as the parameter has been moved from by then;
// f_gameInfo must therefore stay declared before f_trophy.
EnemyGet::EnemyGet(std::shared_ptr<const GameInfo> gameInfo, int32_t teamPower)
    : ServerConnector("EnemyGet", ApiType::EnemyGet, RevisionCheckType::None), f_gameInfo(std::move(gameInfo)),
      f_teamPower(teamPower), f_trophy(TrophyOf(*f_gameInfo)) {}

ErrorInfo::Table EnemyGet::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = RoadErrors({.apiType = ApiType::EnemyGet, .errorType = ErrorType::Return}, false);
  return ROWS;
}

void EnemyGet::OnStartConnect() {
  // Chosen before the search, so that Choose has something to fall back on when nobody is found.
  // It may be null.
  player = ChooseDummyPlayer();
  const std::vector<SearchInfo> searches = GetSearchInfoList(*f_gameInfo, f_teamPower, f_trophy->CanTeamPowerGroupDown());
  if (searches.empty()) return Choose({});
  const auto draw = [&]() -> const SearchInfo& {
    return searches[static_cast<size_t>(Random::NextInt(static_cast<int32_t>(searches.size()) - 1, 0))];
  };
  // Key and text are drawn apart, because the random shift in GetSearchInfoList can put a group's
  // text under any of the keys.
  const SearchInfo &key = draw(), &text = draw();
  StartChild<PlayerDataSearch>([this](PlayerDataSearch& search) { Choose(search.playerList); }, key.searchKeyName,
                               text.searchText, BasePlayerDataGet::Type::MultiBattle, key.primaryKey, 1, OPPONENTS_PER_SEARCH);
}

/// Chooses one of the stage's own teams that is about as strong, or the nearest.
std::shared_ptr<Player> EnemyGet::ChooseDummyPlayer() const {
  const StageInfo& stage = *f_gameInfo->stageInfo();
  const bool ranking = stage.category == Category::Ranking;
  // The range starts inverted so that the first group sets both ends: groups of 100 to 200 and 200
  // to 300 give 100 to 300. Without groups no team fits, and the nearest is taken.
  int32_t low = 999999999, high = 0;
  for (const TeamPowerGroupInfo* group : GroupsOf(stage, f_teamPower, f_trophy->CanTeamPowerGroupDown())) {
    low = std::min(low, group->minTeamPowers);
    high = std::max(high, group->maxTeamPowers);
  }
  if (const StageInfo* first = ranking ? Data::GetStageInfo(stage.ID, Define::DifficultyLevel::Lv1) : nullptr) {
    // The Lv1 limits of a ranking stage can only narrow the range; zero or less means no limit.
    if (first->minTeamPowers > 0) low = std::max(low, first->minTeamPowers);
    if (first->maxTeamPowers > 0) high = std::min(high, first->maxTeamPowers);
  }

  const DummyTeamInfo* teams = ranking ? Data::GetRankingDummyTeamInfo(stage.ID) : Data::GetMultiDummyTeamInfo(stage.ID);
  if (teams == nullptr) return nullptr;
  const bool battle = f_gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  const auto category = battle ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All;
  struct Candidate {
    std::shared_ptr<Player> player;
    int32_t power;
  };
  std::vector<Candidate> fitting;
  Candidate nearest{};
  for (const TeamInfo* team : teams->teamInfos) {
    if (team == nullptr) continue;
    const auto dummy = std::make_shared<Player>(*team);
    const Candidate candidate{dummy, TeamParam(*dummy, nullptr).CalcTeamPower(category, true)};
    // Strictly less, so the first of two equally distant teams stays: for a power of 500, a team
    // of 470 listed before one of 530 is kept.
    if (nearest.player == nullptr || std::abs(candidate.power - f_teamPower) < std::abs(nearest.power - f_teamPower))
      nearest = candidate;
    if (candidate.power >= low && candidate.power <= high) fitting.push_back(candidate);
  }
  return fitting.empty() ? nearest.player
                         : fitting[static_cast<size_t>(Random::NextInt(static_cast<int32_t>(fitting.size()) - 1, 0))].player;
}

void EnemyGet::Choose(const std::vector<std::shared_ptr<Player>>& players) {
  if (!players.empty()) {
    player = players[static_cast<size_t>(Random::NextInt(static_cast<int32_t>(players.size()) - 1, 0))];
  } else if (player != nullptr) {
    // Only a team of the stage's own gets its trophies here, from the player's ladder; the number
    // is held in two places, which must agree.
    player->numTrophies = f_trophy->GetTrophiesInMatchingSearchRange();
    player->multiBattle->numTrophies = player->numTrophies;
  } else {
    return SetError(KvSystem::TalliskErrorId::INTERNAL_CLIENT_ERROR);
  }
  SetSuccess();
}

}  // namespace Orvane::Network::Connector
