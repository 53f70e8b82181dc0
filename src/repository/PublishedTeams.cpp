/*
 * Moves copies of teams between live entities, the saved records in `ServerSaveData` and table
 * rows. Publishing goes through `UpdateMultiBattleDataAll`, which makes a header, the members and
 * the boards under each key, and the `Link` overloads turn members and boards into columns or
 * back. `CreateNetworkPlayer` joins the three records of one key into a `Player`, and
 * `UpdateEnemySaveData` does the reverse for an opponent. The `Create...` functions near the end
 * build the same entities straight from rows of others and check the IDs against the master data.
 * Search texts have to be set after publishing, because publishing replaces the header that holds
 * them.
 */
#include "repository/PublishedTeams.h"

#include "engine/Text.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "player/BoardEntity.h"
#include "player/GivenNames.h"
#include "player/MissionEntities.h"
#include "player/MultiBattleEntities.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/TeamSetup.h"
#include "player/strength/TeamParam.h"
#include "repository/MasterData.h"
#include "repository/PlayerTables.h"
#include "repository/TableClients.h"

#include <algorithm>
#include <numeric>

namespace Orvane::Network {

using namespace T3K::PlayerData;
using KvSystem::OptionalList;

namespace {

constexpr size_t MEMBERS = Define::TEAM_MEMBER_NUM, MOVES = SPECIAL_MOVE_SLOT_NUM, EQUIPMENTS = TeamEntity::EQUIPMENT_NUM;
// Ranks run from 0 to SSS, so this is the first number that is not a rank.
constexpr int32_t RARITY_NUM = +Define::Rarity::SSS + 1;

// Columns of rows that anybody may have written.

int32_t At(const OptionalList<int32_t>& column, size_t i, int32_t missing = 0) {
  // A column that is absent and one that is too short give the same answer, so callers need no
  // checks of their own.
  return column && i < column->size() ? (*column)[i] : missing;
}
/// A list of another length is none.
template <size_t N>
std::array<int32_t, N> ListAt(const OptionalList<OptionalList<int32_t>>& column, size_t i, int32_t missing = 0) {
  // The array is filled before the length is looked at, so the result has N usable entries in any
  // case. With N = 4, a stored list of 3 gives four times `missing`, not three values and a gap.
  std::array<int32_t, N> list;
  list.fill(missing);
  if (column && i < column->size() && (*column)[i] && (*column)[i]->size() == N) std::ranges::copy(*(*column)[i], list.begin());
  return list;
}
// The outer column must already exist and reach beyond i; only the inner list is made here. `Link`
// sizes the columns before the first call.
void Put(OptionalList<OptionalList<int32_t>>& column, size_t i, const auto& list) {
  (*column)[i].emplace(std::begin(list), std::end(list));
}

/// Null for nobody, and for who is not in this version of the game.
std::shared_ptr<CharacterEntity> ReadMember(const MultiBattleCharacterEntry& row, size_t i) {
  // The default is -1 and not 0, so a missing ID column reads as nobody instead of as a character
  // with ID 0.
  const int32_t ID = At(row.characterID, i, -1);
  if (ID == -1 || Data::GetCharacterInfo(ID) == nullptr) return nullptr;
  // Used for the rarity and for the ranks below. A rarity outside the range falls back to 0, while
  // a rank outside it becomes -1.
  const auto known = [](int32_t rank) { return rank >= 0 && rank < RARITY_NUM; };
  CharacterGrowth growth;
  growth.rarity = known(At(row.rarity, i)) ? At(row.rarity, i) : 0;
  growth.exp = At(row.exp, i);
  growth.levelCap = At(row.levelCap, i);
  growth.limitBreakExp = At(row.limitBreakExp, i);
  growth.numFans = At(row.numFans, i);
  growth.skillFlags = ListAt<Define::CHARACTER_SKILL_FLAG_NUM>(row.skillFlags, i);
  // The experience list is optional in the growth, so it is created first and then filled in
  // place.
  std::ranges::copy(ListAt<+StrengtheningEXPType::Num>(row.strengtheningExps, i), growth.strengtheningExps.emplace().begin());
  growth.specialMoveIDs = ListAt<MOVES>(row.specialMoveIDs, i, -1);
  // A move that the master data does not have turns into -1, the mark of an empty slot. Its
  // experience and grade are read by slot all the same, so the three lists stay in step.
  for (int32_t& move : *growth.specialMoveIDs)
    if (move != -1 && Data::GetSpecialMoveInfo(move) == nullptr) move = -1;
  growth.specialMoveLimitBreakExps = ListAt<MOVES>(row.specialMoveLimitBreakExps, i);
  growth.specialMoveGrades = ListAt<MOVES>(row.specialMoveGrades, i);
  growth.kizunaRanks = ListAt<Define::KIZUNA_CHARACTER_NUM>(row.kizunaRanks, i, -1);
  // A rank of -1 fails the test too and is simply set to -1 again, so "no rank" survives the
  // reading.
  for (int32_t& rank : growth.kizunaRanks)
    if (!known(rank)) rank = -1;
  const auto equipmentIDs = ListAt<EQUIPMENTS>(row.equipmentIDs, i, -1),
             exps = ListAt<EQUIPMENTS>(row.equipmentLimitBreakExps, i);
  // Equipment is rebuilt from its ID and experience alone. A part with -1 is skipped and keeps the
  // empty entry of a new growth, which matches what `WriteMember` stores for a part without
  // equipment.
  for (size_t part = 0; part < EQUIPMENTS; ++part)
    if (equipmentIDs[part] != -1)
      growth.equipmentEntities[part] = std::make_shared<EquipmentEntity>(equipmentIDs[part], exps[part], -1);
  return std::make_shared<CharacterEntity>(ID, growth, CharacterEntity::PlayerDataType::Enemy);
}

// Counterpart of `ReadMember`. A null member is written too, with -1 as ID and rarity, so that
// places after him keep their index and an older value cannot stay in the row.
void WriteMember(MultiBattleCharacterEntry& row, size_t i, const CharacterEntity* member) {
  std::array<int32_t, MOVES> moves, moveExps{}, grades{};
  std::array<int32_t, EQUIPMENTS> equipments, equipmentExps{};
  // 0 would read back as an ID, so empty slots need -1. Experience and grades start at 0 through
  // their braces.
  moves.fill(-1);
  equipments.fill(-1);
  if (member != nullptr) {
    for (size_t slot = 0; slot < MOVES; ++slot) {
      const CharacterEntity::SpecialMove& move = *member->specialMoves()[slot];
      moves[slot] = move.ID();
      moveExps[slot] = move.limitBreakExp();
      grades[slot] = move.grade;
    }
    for (size_t part = 0; part < EQUIPMENTS; ++part) {
      const auto& equipment = member->GetEquipmentEntity(static_cast<int32_t>(part));
      if (equipment == nullptr) continue;
      equipments[part] = equipment->ID();
      equipmentExps[part] = equipment->limitBreakExp();
    }
  }
  (*row.characterID)[i] = member == nullptr ? -1 : member->ID();
  (*row.rarity)[i] = member == nullptr ? -1 : +member->rarity();
  (*row.exp)[i] = member == nullptr ? 0 : member->exp();
  (*row.levelCap)[i] = member == nullptr ? 0 : member->levelCap();
  (*row.limitBreakExp)[i] = member == nullptr ? 0 : member->limitBreakExp();
  (*row.numFans)[i] = member == nullptr ? 0 : member->numFans.value();
  // Nobody gets default lists here, so the inner list exists at index i in each of these columns.
  Put(row.skillFlags, i, member == nullptr ? SkillFlags() : member->SkillFlagsToArray());
  Put(row.strengtheningExps, i, member == nullptr ? StrengtheningExps() : member->GetStrengtheningExps());
  Put(row.kizunaRanks, i, member == nullptr ? KizunaRanks() : member->kizunaRanks());
  Put(row.specialMoveIDs, i, moves);
  Put(row.specialMoveLimitBreakExps, i, moveExps);
  Put(row.specialMoveGrades, i, grades);
  Put(row.equipmentIDs, i, equipments);
  Put(row.equipmentLimitBreakExps, i, equipmentExps);
}

}  // namespace

// The player's own tables.

static void Link(const Columns& link, MultiBattleCharacterEntry& row, MultiBattleCharacterEntity& team) {
  // One function serves both directions. Reading assigns every place, null included, so members
  // from an earlier read do not remain; that matters because `ApplyCharacters` reads again.
  if (link.reads) {
    for (size_t i = 0; i < MEMBERS; ++i) team.characterEntities[i] = ReadMember(row, i);
    return;
  }
  // `WriteMember` assigns by index, so the columns must have their full length before the loop
  // starts.
  for (auto* column : {&row.characterID, &row.exp, &row.limitBreakExp, &row.levelCap, &row.rarity, &row.numFans})
    column->emplace(MEMBERS);
  // These are lists of optional lists: the outer one gets its length here, and each inner one
  // stays empty until `Put` fills it.
  for (auto* column : {&row.skillFlags, &row.specialMoveIDs, &row.specialMoveLimitBreakExps, &row.specialMoveGrades,
                       &row.strengtheningExps, &row.kizunaRanks, &row.equipmentIDs, &row.equipmentLimitBreakExps})
    column->emplace(MEMBERS);
  for (size_t i = 0; i < MEMBERS; ++i) WriteMember(row, i, team.characterEntities[i].get());
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, MultiBattleBoardEntry& row, MultiBattleBoardEntity& team) {
  if (link.reads) {
    // The ID column alone decides how many boards there are. Where one of the other two is
    // shorter, `ListAt` gives -1 for the holes. Boards are appended to whatever the list holds
    // already.
    for (size_t i = 0; row.boardID && i < row.boardID->size(); ++i) {
      const auto board = std::make_shared<BoardEntity>((*row.boardID)[i]);
      const auto IDs = ListAt<BoardEntity::HOLE_NUM>(row.characterIDs, i, -1),
                 rarities = ListAt<BoardEntity::HOLE_NUM>(row.characterRarities, i, -1);
      for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) {
        board->SetCharacterID(hole, IDs[hole], false);
        board->SetCharacterRarity(hole, rarities[hole]);
      }
      team.boardEntityList.push_back(board);
    }
    return;
  }
  const size_t num = team.boardEntityList.size();
  row.boardID.emplace(num);
  // Each board gets a list with one entry per hole, so the loop below can assign by index. The
  // rarities take over the same shape on the next line, and the zeros in both are overwritten. No
  // boards give empty columns, not absent ones.
  row.characterIDs.emplace(num, std::vector<int32_t>(BoardEntity::HOLE_NUM));
  row.characterRarities = row.characterIDs;
  for (size_t i = 0; i < num; ++i) {
    const BoardEntity& board = *team.boardEntityList[i];
    (*row.boardID)[i] = board.ID;
    for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) {
      (*(*row.characterIDs)[i])[hole] = board.GetCharacterID(hole);
      (*(*row.characterRarities)[i])[hole] = board.GetCharactaerRarity(hole);
    }
  }
  link.Now(row.lastUpdateDateText);
}

namespace {

/// The last opponent's copy is the only one that comes back.
template <auto TOPIC, class Table>
class PublishedClient final : public KeyedClient<TOPIC, Table> {
  // Copies under the player's own keys are written for others and made from the live team, so
  // their rows are not needed here. The braces let the compiler refuse a negative key, which a
  // cast would turn into a huge one.
  bool IsRead(uint32_t ID) const override { return ID == uint32_t{Define::PRIMARY_KEY_ENEMY}; }
};

using MembersClient = PublishedClient<&ServerSaveData::multiBattleCharacterDictionary, MultiBattleCharacter>;

/// The record under that key, made when there is none.
template <class Record>
Record& RecordOf(ServerSaveData::Dictionary<Record>& records, int32_t primaryKey) {
  // This has to be a reference: looking up an unknown key makes an empty entry, and the new record
  // must land in that entry and not in a local pointer.
  auto& record = records[primaryKey];
  if (record == nullptr) record = std::make_shared<Record>(primaryKey);
  return *record;
}

// Builds a whole new header and puts it in place of the old one at the end. Whatever is not set
// here goes back to its default, `groupValue` included.
void UpdateMultiBattleData(const TeamEntity& team, int32_t primaryKey) {
  ServerSaveData& player = *Work().serverSaveData;
  const auto entity = std::make_shared<MultiBattleEntity>(primaryKey);
  entity->playerIDSearchVersion = Work().network->masterData().GetNumber(Define::ExternalDefineParamType::SearchVersionPlayerID);
  entity->playerName = player.profile->name.value();
  entity->stickerID = player.profile->selectedStickerID;
  entity->totalFans = WorkArea::GetTotalFanNum();
  // Trophies, like the coach and the manager below, may be missing from the dictionaries; the new
  // entity then keeps its default.
  if (const auto* trophy = player.trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID)) entity->numTrophies = (*trophy)->num;
  entity->teamName = team.teamName.value();
  CopyTeamSetup(team, *entity);
  for (size_t i = 0; i < entity->fieldPositionIndexs.size(); ++i)
    entity->fieldPositionIndexs[i] = team.fieldPositionIndexs[i].value();
  if (const auto* coach = player.coachDictionaey.Find(team.coachID)) entity->coachLimitBreakExp = (*coach)->limitBreakExp();
  if (const auto* manager = player.managerDictionaey.Find(team.managerID))
    entity->managerLimitBreakExp = (*manager)->limitBreakExp();
  player.multiBattleDictionary[primaryKey] = entity;
}

// Makes a separate entity from the player's own character, so that a power limit set on the copy
// does not reach the original. Null when the place holds an ID that is not among the player's
// characters.
std::shared_ptr<CharacterEntity> CopyMember(const TeamEntity& team, int32_t member) {
  const ServerSaveData& player = *Work().serverSaveData;
  const auto* found = player.characterDictionary.Find(team.memberIDs[member]);
  if (found == nullptr) return nullptr;
  const CharacterEntity& own = **found;
  CharacterGrowth growth{.rarity = +own.rarity(), .exp = own.exp(), .levelCap = own.levelCap(), .limitBreakExp = own.limitBreakExp(),
                         .numFans = own.numFans, .skillFlags = own.SkillFlagsToArray(), .strengtheningExps = own.GetStrengtheningExps(),
                         .kizunaRanks = own.kizunaRanks()};
  // The three lists are optional and must exist before the loop assigns to their slots.
  growth.specialMoveIDs.emplace();
  growth.specialMoveLimitBreakExps.emplace();
  growth.specialMoveGrades.emplace();
  for (size_t slot = 0; slot < MOVES; ++slot) {
    const CharacterEntity::SpecialMove& move = *own.specialMoves()[slot];
    (*growth.specialMoveIDs)[slot] = move.ID();
    (*growth.specialMoveLimitBreakExps)[slot] = move.limitBreakExp();
    (*growth.specialMoveGrades)[slot] = move.grade;
  }
  // The team says which piece of equipment a place wears by unique ID; the player's possessions
  // turn that into the entity.
  for (int32_t part = 0; part < TeamEntity::EQUIPMENT_NUM; ++part)
    growth.equipmentEntities[static_cast<size_t>(part)] = player.GetEquipmentEntity(team.GetEquipmentUniqueID(member, part));
  return std::make_shared<CharacterEntity>(own.ID(), growth, CharacterEntity::PlayerDataType::MultiBattle);
}

void UpdateMultiBattleCharacterData(const TeamEntity& team, int32_t primaryKey, bool powerSyncEnabled) {
  // Unlike the header, this record is kept and changed in place, and its counter goes up after the
  // members are replaced.
  auto& record = RecordOf(Work().serverSaveData->multiBattleCharacterDictionary, primaryKey);
  auto& members = record.characterEntities;
  for (size_t i = 0; i < MEMBERS; ++i) members[i] = CopyMember(team, static_cast<int32_t>(i));
  if (powerSyncEnabled) {
    // The weakest is looked for once, before anybody is limited, so each member is measured
    // against the same character. The search has to come after the copying, since it works on the
    // copies. When no place is taken the loop calls nothing, whatever this returned.
    const std::shared_ptr<CharacterEntity> weakest = TeamParam::FindMinPowerCharacter(members);
    const float magnification = Data::GetDefineParamToHundredth(Define::ParamType::PowerSyncLimitMagnifying);
    for (const auto& member : members)
      if (member != nullptr) member->CalcCharacterPowerLimit(weakest.get(), magnification);
  }
  record.counter += 1;
}

void UpdateMultiBattleBoardData(int32_t primaryKey) {
  ServerSaveData& player = *Work().serverSaveData;
  auto& record = RecordOf(player.multiBattleBoardDictionary, primaryKey);
  // Without this a second publishing under the same key would add the boards again to those of the
  // first.
  record.boardEntityList.clear();
  for (const auto& [ID, own] : *player.boardDictionary) {
    // A new board is made for each own one, so later changes to the player's board do not show in
    // the copy. Holes with -1 are skipped and stay as a new board has them.
    const auto board = std::make_shared<BoardEntity>(ID);
    for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole)
      if (own->GetCharacterID(hole) != -1) board->SetCharacterID(hole, own->GetCharacterID(hole), true);
    record.boardEntityList.push_back(board);
  }
  record.counter += 1;
}

}  // namespace

void UpdateMultiBattleDataAll(const TeamEntity& teamEntity, std::span<const int32_t> primaryKeys, bool powerSyncEnabled) {
  // Each key gets entities of its own, so two keys lead to two headers, two sets of members and
  // two sets of boards. `CreateNetworkPlayer` needs all three parts of a key.
  for (const int32_t primaryKey : primaryKeys) {
    UpdateMultiBattleData(teamEntity, primaryKey);
    UpdateMultiBattleCharacterData(teamEntity, primaryKey, powerSyncEnabled);
    UpdateMultiBattleBoardData(primaryKey);
  }
}

void UpdateMultiDataOfSearchText(std::span<const int32_t> primaryKeys, std::span<const std::string> searchTexts) {
  auto& teams = Work().serverSaveData->multiBattleDictionary;
  // What the longer list has in excess is ignored: with three keys and two texts, the third key is
  // left alone. A key without a header gets a new one that has only this text set, and a later
  // `UpdateMultiBattleData` would drop it.
  for (size_t i = 0; i < std::min(primaryKeys.size(), searchTexts.size()); ++i)
    RecordOf(teams, primaryKeys[i]).groupValue = searchTexts[i];
}

// Opponents.

void UpdateEnemySaveData(const Player& player) {
  constexpr int32_t KEY = Define::PRIMARY_KEY_ENEMY;
  ServerSaveData& save = *Work().serverSaveData;
  // The player is const but the entity behind his pointer is not, so the caller's own header gets
  // the new ID. It must match the key under which the header is stored next.
  player.multiBattle->ID = KEY;
  save.multiBattleDictionary[KEY] = player.multiBattle;
  auto& characters = RecordOf(save.multiBattleCharacterDictionary, KEY);
  // The pointers are copied, not the characters, so the save and the player go on sharing the same
  // entities. The same is true of the boards below.
  characters.characterEntities = player.characters;
  characters.counter += 1;
  auto& boards = RecordOf(save.multiBattleBoardDictionary, KEY);
  // A player from `CreateNetworkPlayer` has a dictionary of his own, so emptying this list does
  // not take away the boards that are about to be added from him.
  boards.boardEntityList.clear();
  for (const auto& [ID, board] : *player.boardDictionary) boards.boardEntityList.push_back(board);
  boards.counter += 1;
}

// A client made for this one call is enough, since the result lands in the save data. `ReadMember`
// looks up each ID again, so a character that was unknown at the first load can now be found.
void ApplyCharacters() { MembersClient().OnSync(*Work().network->playerData().context); }

std::shared_ptr<Player> CreateNetworkPlayer(int32_t primaryKey) {
  ServerSaveData& save = *Work().serverSaveData;
  const auto* header = save.multiBattleDictionary.Find(primaryKey);
  const auto* characters = save.multiBattleCharacterDictionary.Find(primaryKey);
  const auto* boards = save.multiBattleBoardDictionary.Find(primaryKey);
  // A key that has only some of its parts, such as a header made for a search text, counts as
  // none.
  if (header == nullptr || characters == nullptr || boards == nullptr) return nullptr;
  // The dictionary is new, but the boards in it are those of the save, as are the header and the
  // characters.
  const auto boardDictionary = std::make_shared<BoardDictionary>();
  for (const auto& board : (*boards)->boardEntityList) boardDictionary->Add(board->ID, board);
  return std::make_shared<Player>(*header, (*characters)->characterEntities, boardDictionary);
}

// From the rows of others.

bool CreateMultiBattleEntity(const MultiBattleEntry* entry, std::shared_ptr<MultiBattleEntity>& multiBattleEntity) {
  // The caller's pointer is replaced whatever the row holds. The ID is 0 until
  // `UpdateEnemySaveData` gives it the opponent's key.
  multiBattleEntity = std::make_shared<MultiBattleEntity>(0);
  MultiBattleEntity& team = *multiBattleEntity;
  // An empty row stands in for a missing one, so the code below can read fields without asking
  // each time. It must outlive `row`, which may refer to it.
  const MultiBattleEntry none;
  const MultiBattleEntry& row = entry == nullptr ? none : *entry;
  // Nobody can type a longer one, and pictures of it would take seconds.
  const auto cut = [](const std::string& name) { return std::string(engine::CutUnits(name, 0, 64)); };
  team.playerName = row.playerName && !row.playerName->empty() ? cut(*row.playerName) : GivenNames::PLAYER;
  team.teamName = entry == nullptr ? GivenNames::FIRST_TEAM : cut(row.teamName.value_or(""));
  team.playerIDSearchVersion = row.playerIDSearchVersion;
  team.totalFans = row.totalFans;
  team.numTrophies = row.numTrophies;
  team.captainID = entry == nullptr ? -1 : row.captainID;
  team.coachLimitBreakExp = row.coachLimitBreakExp;
  team.managerLimitBreakExp = row.managerLimitBreakExp;

  bool replaced = entry == nullptr;
  // Only whether `info` is null counts. An unknown ID 900 with a default of 1 gives 1 and marks
  // the team as replaced; an unknown ID that equals the default changes nothing and is not marked.
  const auto take = [&replaced](TrackedInt& field, int32_t ID, const void* info, int32_t otherwise) {
    field = info == nullptr ? otherwise : ID;
    replaced |= field != ID;
  };
  take(team.stickerID, row.stickerID, Data::GetStickerInfo(row.stickerID), Define::INIT_STICKER_ID);
  take(team.formationID, row.formationID, Data::GetFormationInfo(row.formationID), Define::INIT_FORMATION_ID);
  take(team.tacticsID, row.tacticsID, Data::GetTacticsInfo(row.tacticsID), Define::INIT_TACTICS_ID);
  take(team.coachID, row.coachID, Data::GetCoachInfo(row.coachID), Define::INIT_COACH_ID);
  take(team.managerID, row.managerID, Data::GetManagerInfo(row.managerID), Define::INIT_MANAGER_ID);

  // The positions must be the numbers from 0 upwards, each exactly once. For three places, 2 0 1
  // would pass, while 0 0 2 or a list of two would not; the entity then keeps the order it was
  // made with, and the answer is true.
  std::vector<int32_t> usual(team.fieldPositionIndexs.size());
  std::iota(usual.begin(), usual.end(), 0);
  if (!row.fieldPositionIndexs || !std::ranges::is_permutation(*row.fieldPositionIndexs, usual)) return true;
  for (size_t i = 0; i < usual.size(); ++i) team.fieldPositionIndexs[i] = (*row.fieldPositionIndexs)[i];
  return replaced;
}

bool CreateCharacterEntities(const MultiBattleCharacterEntry* entry, Player::Characters& characterEntities) {
  // Every place is assigned, so nobody from an earlier opponent stays in the caller's array.
  for (size_t i = 0; i < MEMBERS; ++i) characterEntities[i] = entry == nullptr ? nullptr : ReadMember(*entry, i);
  return entry == nullptr;
}

std::vector<std::shared_ptr<BoardEntity>> CreateBoardEntityList(const MultiBattleBoardEntry* entry) {
  std::vector<std::shared_ptr<BoardEntity>> boards;
  if (entry == nullptr || !entry->boardID || !entry->characterIDs || !entry->characterRarities) return boards;
  const size_t num = entry->boardID->size();
  // The columns belong together by index, so different lengths make the whole row unusable and the
  // list stays empty.
  if (entry->characterIDs->size() != num || entry->characterRarities->size() != num) return boards;
  for (size_t i = 0; i < num; ++i) {
    // Unknown boards are left out without a gap, so an index in the result need not be the index
    // in the row.
    if (Data::GetPowerUpBoardInfo((*entry->boardID)[i]) == nullptr) continue;
    const auto board = std::make_shared<BoardEntity>((*entry->boardID)[i]);
    // His own characters sit there, not those of the same numbers that the player may have.
    const auto IDs = ListAt<BoardEntity::HOLE_NUM>(entry->characterIDs, i, -1),
               rarities = ListAt<BoardEntity::HOLE_NUM>(entry->characterRarities, i, -1);
    for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) {
      // ID and rarity are dropped together, so a hole without a known character does not keep a
      // rarity.
      const bool known = IDs[hole] != -1 && Data::GetCharacterInfo(IDs[hole]) != nullptr;
      board->SetCharacterID(hole, known ? IDs[hole] : -1, false);
      board->SetCharacterRarity(hole, known ? rarities[hole] : -1);
    }
    board->Store();
    boards.push_back(board);
  }
  return boards;
}

// Both clients are a `PublishedClient`, so the rule about which rows come back holds for members
// and boards alike.
PlayerDataClients MakePublishedTeamClients() {
  return ClientList<MembersClient, PublishedClient<&ServerSaveData::multiBattleBoardDictionary, MultiBattleBoard>>();
}

}  // namespace Orvane::Network
