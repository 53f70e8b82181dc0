/*
 * Draws a player's possessions and his first team from a Luck, so that the same seed over the same
 * data gives the same player. DrawBelongings hands things out as rewards; DrawOwnTeam then grows
 * what is owned and chooses members, equipment, positions and staff from it. A save has to come
 * between the two, because equipment is worn by its uniqueID. Both write straight into the
 * player's save data and return nothing.
 */
#include "online/GrownTeam.h"

#include "framework/WorkArea.h"
#include "masterdata/Items.h"
#include "masterdata/PowerUpBoards.h"
#include "masterdata/Staff.h"
#include "player/BoardEntity.h"
#include "player/BoardRules.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/SpecialMoveLearning.h"
#include "player/Strengthening.h"
#include "player/TeamPossessions.h"

#include <set>

using namespace Orvane;

namespace {

constexpr auto ROUTE = RewardRoute::Debug;

// The rarity is raised first, because the strengthening limits further down are looked up by the
// rarity reached.
void Grow(Luck& luck, CharacterEntity& character) {
  // Draws from 0 to most, both included, hence the + 1: upTo(3) gives 0, 1, 2 or 3. A negative
  // limit counts as 0, so that it cannot turn into a huge size_t.
  const auto upTo = [&luck](int32_t most) { return luck.Below(static_cast<size_t>(std::max(most, 0)) + 1); };
  // Adds a part of the distance to SSS: two steps below it, the rarity rises by 0, 1 or 2, and at
  // SSS it stays.
  character.SetRarity(static_cast<Define::Rarity>(+character.rarity() + upTo(+Define::Rarity::SSS - +character.rarity())));
  character.SetLevelCap(upTo(Define::CHARACTER_LEVEL_CAP_MAX));
  character.SetExp(upTo(character.maxExp()));
  character.SetLimitBreakExp(upTo(character.maxLimitBreakExp()));
  character.numFans = upTo(Define::CHARACTER_FAN_MAX);
  for (int32_t type = 0; type < +StrengtheningEXPType::Num; ++type) {
    const auto strengthened = static_cast<StrengtheningEXPType>(type);
    character.SetStrengtheningExps(strengthened, upTo(GetStrengtheningLimit(character.rarity(), strengthened)));
  }
  for (const CharacterSkillInfo::Skill* skill : GetReleasableSkills(character))
    if (luck.OneIn(2)) character.EnableSkill(skill->flagIndex);
  // One book is drawn for each character and there is no second try: whoever it does not suit
  // learns nothing from it.
  const SecretBookInfo& book = *luck.Of(Data::GetSecretBookInfoList());
  if (IsBookForLearning(character, book) && CanSetSpecialMove(character, book.specialMoveInfo))
    character.LearnSpecialMove(book.specialMoveID, LEARNING_SLOT, ROUTE, false);
  // Comes after the learning, so that a move learnt just now can grow too.
  for (const auto& move : character.specialMoves())
    if (move->ID() != -1) move->SetLimitBreakExp(upTo(move->maxLimitBreakExp()));
}

// Gives one of the dictionary's keys, or otherwise if it is empty. DrawOwnTeam passes the team's
// present ID as otherwise, so a team whose player owns nothing of a kind keeps what it has.
template <class Dictionary>
int32_t DrawKey(Luck& luck, const Dictionary& dictionary, int32_t otherwise) {
  std::vector<int32_t> IDs;
  for (const auto& [ID, entity] : dictionary) IDs.push_back(ID);
  return IDs.empty() ? otherwise : luck.Of(IDs);
}

}  // namespace

void DrawBelongings(Luck& luck) {
  for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None))
    if (luck.OneIn(2)) Reward::Add(ROUTE, info->ID, 1);
  // Every kind is given, 1 to 4 pieces of each.
  for (const EquipmentInfo* info : Data::GetEquipmentInfoList()) Reward::Add(ROUTE, info->ID, 1 + luck.Below(4));
  for (const ItemInfo* info : Data::GetItemInfoList())
    if (info->type == Define::ItemType::Boost && luck.OneIn(3)) Reward::Add(ROUTE, info->ID, 1);
  for (const FormationInfo* info : Data::GetFormationInfoList()) Reward::Add(ROUTE, info->ID, 1);
  for (const TacticsInfo* info : Data::GetTacticsInfoList()) Reward::Add(ROUTE, info->ID, 1);
  for (const CoachInfo* info : *Data::GetCoachInfoList(CoachInfoType::Base)) Reward::Add(ROUTE, info->ID, 1 + luck.Below(5));
  for (const ManagerInfo* info : *Data::GetManagerInfoList(ManagerInfoType::Base)) Reward::Add(ROUTE, info->ID, 1 + luck.Below(5));
}

void DrawOwnTeam(Luck& luck) {
  ServerSaveData& player = *Work().serverSaveData;
  // The pool from which members are taken. It must hold at least TEAM_MEMBER_NUM characters, since
  // each place below removes one.
  std::vector<CharacterEntity*> characters;
  for (const auto& [ID, character] : player.characterDictionary) {
    Grow(luck, *character);
    characters.push_back(character.get());
  }
  for (const auto& piece : player.equipmentList) piece->SetLimitBreakExp(luck.Below(static_cast<size_t>(piece->maxLimitBreakExp()) + 1));
  for (const PowerUpBoardInfo* board : Data::GetPowerUpBoardInfoList(true, 0))
    if (luck.OneIn(2)) FillBoard(GetPowerUpBoard(board->ID));

  TeamEntity& team = *player.teamDictionary[0];
  // The pieces already given out. It starts with -1, so a piece that has no number of its own yet
  // is refused like one that is worn.
  std::set<int64_t> worn{-1};
  for (int32_t place = 0; place < Define::TEAM_MEMBER_NUM; ++place) {
    const size_t drawn = static_cast<size_t>(luck.Below(characters.size()));
    const CharacterEntity& member = *characters[drawn];
    // Taken out of the pool, so that nobody fills two places.
    characters.erase(characters.begin() + static_cast<std::ptrdiff_t>(drawn));
    team.memberIDs[place] = member.ID();
    // Place 0 makes sure that there is a captain. Each later member replaces him with a chance of
    // one in five, and the last to do so stays.
    if (place == 0 || luck.OneIn(5)) team.captainID = member.ID();
    for (int32_t part = 0; part < TeamEntity::EQUIPMENT_NUM; ++part) {
      const EquipmentEntity& piece = *luck.Of(player.equipmentList);
      // CanEquip has to be asked first: insert then runs only for a piece this member can wear,
      // and a piece he cannot wear stays free for the others. A misfit leaves the part at -1.
      const bool fits = member.CanEquip(piece.ID()) && worn.insert(piece.uniqueID).second;
      team.SetEquipmentUniqueID(fits ? piece.uniqueID.value() : -1, place, part);
    }
  }
  // Shuffles the positions of the main members by swapping from the back: for place 3, other is
  // one of 0 to 3. As values only change places, no position is lost or doubled.
  for (int32_t place = Define::TEAM_MEMBER_NUM_MAIN - 1; place > 0; --place) {
    const int32_t other = luck.Below(static_cast<size_t>(place) + 1), index = team.fieldPositionIndexs[place];
    team.fieldPositionIndexs[place] = team.fieldPositionIndexs[other].value();
    team.fieldPositionIndexs[other] = index;
  }
  team.formationID = DrawKey(luck, player.formationDictionary, team.formationID);
  team.tacticsID = DrawKey(luck, player.tacticsDictionary, team.tacticsID);
  team.coachID = DrawKey(luck, player.coachDictionaey, team.coachID);
  team.managerID = DrawKey(luck, player.managerDictionaey, team.managerID);
  // Comes last, when members, equipment, positions and staff are all settled.
  team.CalcTeamCorrection();
}
