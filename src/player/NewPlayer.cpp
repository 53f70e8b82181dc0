#include "player/NewPlayer.h"

#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/FriendEntities.h"
#include "player/GivenNames.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/MissionEntities.h"
#include "player/MultiBattleEntities.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/StrongestTeam.h"
#include "repository/PublishedTeams.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace Orvane {

namespace {

constexpr int32_t FIRST_AREA = 283010100;
constexpr int32_t FIRST_STICKER = 351000310;
constexpr int32_t TEAM_NUM = 10;

struct Gift {
  int32_t ID, num;
};
constexpr Gift GIFTS[] = {
    {Define::ITEM_ID_STAMINA, 5}, {Define::ITEM_ID_POINT, 3000},
    // Home backgrounds and dioramas.
    {340100100, 1}, {340400100, 1}, {340700100, 1}, {322010020, 1}, {322040010, 1}, {322070020, 1}, {324200010, 1},
    // Stamps and stickers.
    {420010100, 1}, {420010200, 1}, {420010300, 1}, {420010400, 1}, {420010500, 1}, {420010600, 1}, {420010700, 1}, {420010800, 1},
    {FIRST_STICKER, 1}, {353000010, 1}, {353001640, 1}, {353002600, 1},
    // What makes characters stronger.
    {360210381, 1}, {360220251, 1}, {360230011, 1}, {360240011, 1}, {360500013, 1}, {360500023, 1}, {360500033, 1}, {360500043, 1},
    {360500053, 1}, {360500261, 1}, {360500271, 1}, {360500641, 1},
};

void OpenFirstArea(ServerSaveData& player, int32_t areaID, int64_t unixTime) {
  const auto area = std::make_shared<AreaEntity>(areaID);
  area->createDate = unixTime;
  player.areaDictionary.Add(areaID, area);
  constexpr auto EASY = Define::DifficultyLevel::Lv1;
  const AreaInfo* info = Data::GetAreaInfo(areaID);
  const auto* stages = info == nullptr ? nullptr : info->GetStageInfoList(EASY);
  if (stages == nullptr) return;
  for (const StageInfo* stageInfo : *stages) {
    const auto stage = std::make_shared<StageEntity>(stageInfo->ID, EASY);
    // The story begins with its prologue behind the player.
    if (stageInfo->number <= 1) stage->releaseDate = stage->unlockDate = unixTime;
    if (stageInfo->number == 0) stage->firstClearDate = unixTime;
    player.stageDictionary[stageInfo->ID][EASY] = stage;
  }
}

/// They join after the first match. Varo comes as he began.
constexpr int32_t FIRST_FRIENDS[] = {100000103, 100016400, 100026000, 100016000};
/// A team for those who have no friends yet: the keeper, four on the pitch, who is on the bench, and two more.
constexpr int32_t FIRST_CHARACTERS[] = {100000300, 100000400, 100000200, 100000500, 100000100, 100014100, 100000600, 100000700};
constexpr int32_t FIRST_LEVEL = 5;
/// What the team can play by: formations, tactics, a coach and a manager.
constexpr int32_t FIRST_STRATEGIES[] = {200004000, 200012000, 200001000, 200002000, 192010000, 110010000, 120010000};

}  // namespace

void CreateNewPlayer(int64_t unixTime) {
  ServerSaveData& player = *Work().serverSaveData;
  OpenFirstArea(player, FIRST_AREA, unixTime);
  player.friend_->limitLevel = 1;
  player.friend_->update = true;
  player.home->informationEnabled = true;
  for (const Gift& gift : GIFTS) Reward::Add(RewardRoute::Init, gift.ID, gift.num);
  player.profile->selectedStickerID = FIRST_STICKER;

  for (int32_t no = 0; no < TEAM_NUM; no++) {
    const auto team = std::make_shared<TeamEntity>(no);
    team->teamName = GivenNames::TeamName(no);
    if (no == 0) team->selectedDate = team->selectedHomeDate = unixTime;
    player.teamDictionary.Add(no, team);
  }
  player.multiBattleDictionary[Define::PRIMARY_KEY_LATEST] = std::make_shared<MultiBattleEntity>(Define::PRIMARY_KEY_LATEST);
  player.trophyDictionary[TrophyEntity::STADIUM_COMMON_ID] = std::make_shared<TrophyEntity>(TrophyEntity::STADIUM_COMMON_ID);
  player.server->versions[static_cast<size_t>(SyncDataType::Common)] = ServerSaveData::SAVE_VERSION_COMMON;
  player.server->versions[static_cast<size_t>(SyncDataType::Important)] = ServerSaveData::SAVE_VERSION_IMPORTANT;
  player.title->initializes[static_cast<size_t>(TitleEntity::FlagTypeOld::PlayerData)] = true;
  // Nothing is new to somebody who has seen nothing yet.
  Work().localSaveData->config.configAddedItemsNotify = ~0u;
}

void GiveFirstFriends() {
  for (const int32_t ID : FIRST_FRIENDS) Reward::Add(RewardRoute::StageFirstClear, ID, 1);
}

namespace {

/// All train together, and those who have a place learn what to play by.
template <class F>
void BeginTogether(F form) {
  ServerSaveData& player = *Work().serverSaveData;
  for (const int32_t ID : FIRST_STRATEGIES) Reward::Add(RewardRoute::Init, ID, 1);
  std::vector<CharacterEntity*> friends;
  for (const auto& [ID, character] : player.characterDictionary) {
    character->SetExp(std::max(character->exp(), CharacterEntity::ToExp(character->rarity(), FIRST_LEVEL)));
    friends.push_back(character.get());
  }
  TeamEntity& team = *player.teamDictionary[player.GetSelectedTeamNo()];
  form(team, friends);
  team.CalcTeamCorrection();
  // Friends can see it before its first match.
  constexpr int32_t LATEST[] = {Define::PRIMARY_KEY_LATEST};
  Network::UpdateMultiBattleDataAll(team, LATEST, false);
}

}  // namespace

/// Whoever was drawn plays: if there is one too many, Varo waits, who has led the player here.
void FormFirstTeam() {
  BeginTogether([](TeamEntity& team, std::vector<CharacterEntity*> friends) {
    const CharacterInfo* varo = Data::GetCharacterInfo(FIRST_FRIENDS[0]);
    if (varo != nullptr && friends.size() > Define::TEAM_MEMBER_NUM)
      std::erase_if(friends, [varo](const CharacterEntity* each) { return each->ID() == varo->baseID; });
    FormStrongestTeam(team, friends);
  });
}

std::vector<int32_t> ListFirstBelongings() {
  std::vector<int32_t> IDs(std::begin(FIRST_FRIENDS), std::end(FIRST_FRIENDS));
  IDs.insert(IDs.end(), std::begin(FIRST_STRATEGIES), std::end(FIRST_STRATEGIES));
  for (const Gift& gift : GIFTS) IDs.push_back(gift.ID);
  return IDs;
}

void GiveFirstTeam() {
  for (const int32_t ID : FIRST_CHARACTERS) Reward::Add(RewardRoute::Init, ID, 1);
  BeginTogether([](TeamEntity& team, const std::vector<CharacterEntity*>& friends) {
    for (size_t i = 0; i < std::min(friends.size(), size_t{Define::TEAM_MEMBER_NUM}); ++i)
      team.memberIDs[static_cast<int32_t>(i)] = friends[i]->ID();
    if (!friends.empty()) team.captainID = (*std::ranges::max_element(friends, {}, &CharacterEntity::rarity))->ID();
  });
}

}  // namespace Orvane
