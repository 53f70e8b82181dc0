#include "screens/league/BonusMembers.h"

#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/CharacterStatus.h"
#include "screens/stage/Opponents.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr size_t BUTTON_NUM = 3;
constexpr std::string_view BUTTON = "button_character_";
}  // namespace

void BonusMembers::Find(int32_t rankingID) {
  f_members.clear();
  for (const CharacterInfo* character : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None))
    if (f_members.size() < BUTTON_NUM && CharacterEntity(character->ID).status().CanUseSpecialSkill(rankingID, false)) f_members.push_back(character);
}

void BonusMembers::Show(Menu& menu, MenuSprite& panel, int32_t teamNo) const {
  panel.SetShown(!f_members.empty(), "rate_up");
  const auto& team = Work().serverSaveData->teamDictionary[teamNo]->memberIDs;
  for (size_t i = 0; i < BUTTON_NUM; ++i) {
    const CharacterInfo* character = i < f_members.size() ? f_members[i] : nullptr;
    const bool inTeam = character != nullptr && std::ranges::any_of(team, [character](int32_t ID) { return ID == character->ID; });
    Opponents::ShowWanted(menu, panel, std::string(BUTTON) + engine::ToText(i), character, inTeam);
  }
}

int32_t BonusMembers::GetCharacterID(std::string_view buttonName) const {
  if (!buttonName.starts_with(BUTTON)) return -1;
  const auto i = engine::ParseNumber<size_t>(buttonName.substr(BUTTON.size())).value_or(BUTTON_NUM);
  return i < f_members.size() ? f_members[i]->ID : -1;
}

}  // namespace Orvane
