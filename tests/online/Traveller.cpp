#include "online/Traveller.h"

#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/LocalSaveData.h"
#include "player/MissionEntities.h"
#include "player/RankingEntities.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"

#include <array>
#include <map>

using namespace Orvane;

namespace {

/// From the last step before a match to the first.
constexpr std::array<std::string_view, 11> WAYS_ON{"button_box_center_play", "button_item_a", "button_yes", "button_ok", "button_entry",
                                                  "button_battle_0", "button_stadium", "child_scroll_multi_weekly_menu", "button_play", "button_close", "button_box_left_close"};
constexpr int32_t HARBOUR = 280070100;
/// A match there that anybody may play. Some let in only certain players, and the ferry leads to one of those.
constexpr std::string_view OPEN_MATCH = "square 290070102";
/// Frames in which what was pressed answers.
constexpr int32_t PAUSE = 45;

std::string Join(const std::map<std::string, int64_t>& numbers) {
  std::string text;
  for (const auto& [name, number] : numbers) text += (text.empty() ? "" : ", ") + name + " " + std::to_string(number);
  return text;
}

}  // namespace

void Traveller::GoToMatch(Home::Scene scene) {
  // The first places on the map only teach.
  if (scene == Home::Scene::Story) Choices().areaIDInMap = Work().localSaveData->area.selectedAreaID() = HARBOUR;
  Screens().home->OpenScene(scene);
  Await("the scene", [scene] { return Screens().home && Screens().home->GetCurrentScene() == scene && !Screens().home->IsSceneChanging(); });
  Settle();
  Await("the match", [this, scene, tick = 0]() mutable {
    if (Playing().game) return true;
    if (++tick % PAUSE != 0 || !Screens().home) return false;
    const Sight sight = Look();
    for (const std::string_view way : WAYS_ON)
      if (sight.Find(way) != nullptr) return Do("press " + std::string(way)), false;
    if (scene == Home::Scene::Story && Do(std::string(OPEN_MATCH))) return false;
    if (tick % 2 != 0 || !Do("square")) Tap(80 + tick * 37 % 480, 300 + tick * 61 % 500);
    return false;
  });
}

void Traveller::ComeHome() {
  constexpr int32_t TRIES = 8;
  for (int32_t i = 0; i < TRIES; ++i)
    if (GoHomeByBar() != -1) return;
  throw std::runtime_error("no way leads home");
}

std::string Traveller::DescribePossessions() {
  const ServerSaveData& player = *Work().serverSaveData;
  // In an order of their own: saves may bring them in another one.
  std::map<std::string, int64_t> numbers{{"points", player.home->point}, {"coins", player.freeGameMoney}, {"stamina", player.home->stamina()},
                                         {"match", player.battle->gameID}};
  for (const auto& [ID, character] : player.characterDictionary) numbers["experience"] += character->exp();
  for (const auto& [ID, trophy] : player.trophyDictionary) numbers["trophies of " + std::to_string(ID)] = trophy->num;
  for (const auto& [ID, ranking] : player.rankingDictionary) numbers["tickets of " + std::to_string(ID)] = ranking->GetStamina(false);
  for (const auto& [ID, record] : player.rankingRecordDictionary) numbers["matches of " + std::to_string(ID)] = record->numRankingMatchPlayesTotal();
  for (const auto& [ID, ground] : player.trainingGroundDictionary) numbers["challenges of " + std::to_string(ID)] = ground->remainingChallenges();
  return Join(numbers);
}

std::string Traveller::DescribeFinds() {
  const ServerSaveData& player = *Work().serverSaveData;
  std::map<std::string, int64_t> numbers{{"mails", std::ssize(player.mailList)}};
  for (const auto& [ID, item] : player.itemDictionary) numbers["items"] += item->num;
  for (const auto& [ID, record] : player.rankingRecordDictionary) numbers["score of " + std::to_string(ID)] = record->numAcquiredPoints;
  return Join(numbers);
}
