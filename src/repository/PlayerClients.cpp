/*
 * Ties the entities of the player's save to rows of the backend's tables, and makes the clients
 * that load and save them. A `Link` serves both ways: `link.reads` tells whether the row fills the
 * entity or the entity fills the row, and `link.added` that the row is new. Clients that need more
 * than a `Link` override `OnSync`, `OnUpdate` or `IsRead`. Changes of the profile and of the
 * common trophies are also copied to the player's published team, whose client then joins the
 * running save. The two functions at the end put the clients in order.
 */
#include "repository/PlayerClients.h"

#include "masterdata/Data.h"
#include "player/BoardEntity.h"
#include "player/FriendEntities.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/MailEntities.h"
#include "player/MissionEntities.h"
#include "player/MultiBattleEntities.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "repository/MasterData.h"
#include "repository/PlayerTables.h"
#include "repository/PublishedTeams.h"
#include "repository/TableClients.h"
#include "rules/Flags.h"
#include "script/tutorial/Tutorials.h"

#include <algorithm>
#include <numeric>

namespace Orvane::Network {

using namespace T3K::PlayerData;

// What each table holds of its entity. A new topic is a `Link` here and a line in one of the lists at the end.

/// Whose row says by its presence that the player has it.
template <class Row>
static void Link(const Columns& link, Row& row, MarkEntity&) {
  // The entity is not even named here: besides the row being there, only the time of its making is
  // handed on.
  link.Created(row.createDateText);
}
template <class Row>
static void Link(const Columns& link, Row& row, ScriptEntity& script) {
  link.Created(row.createDate, row.createDateText, script.createDate);
}

// The player.

static void Link(const Columns& link, ProfileEntry& row, ProfileEntity& profile) {
  link(row.name, profile.name);
  link(row.nameInisialized, profile.nameInisialized);
  link(row.selectedStickerID, profile.selectedStickerID);
  if (!link.added) return;
  // Goes to the row alone and only when that is new, so later saves leave the first date as it is.
  row.createDate = Work().GetUnixTime();
  link.Created(row.createDateText);
}

static void Link(const Columns& link, ServerEntry& row, ServerEntity& server) { link(row.versions, server.versions); }

static void Link(const Columns& link, TitleEntry& row, TitleEntity& title) {
  link(row.initializes, title.initializes);
  link(row.flags, title.flags);
}

static void Link(const Columns& link, TutorialEntry& row, TutorialEntity&) { link.Created(row.createDateText); }

static void Link(const Columns& link, FriendEntry& row, FriendEntity& friends) {
  link(row.limitLevel, friends.limitLevel);
  link(row.update, friends.update);
  // `Now` is given the row's text and no field of the entity, so the time of a save does not come
  // back into the game.
  link.Now(row.updateDateText);
}

static void Link(const Columns& link, Q7iDEntry& row, Q7iDEntity& account) { link(row.statusName, account.statusName); }

static void Link(const Columns& link, Q7iDRewardEntry& row, Q7iDRewardEntity&) {
  if (link.added) row.createDate = Work().GetUnixTime();
  link.Created(row.createDateText);
}

static void Link(const Columns& link, LoginEntry& row, LoginEntity& login) {
  link(row.total, login.total);
  link(row.duration, login.duration);
  link(row.maxDurations, login.maxDurations);
  link(row.comebackLoginBonusIDs, login.comebackLoginBonusIDs, -1);
  link.DateOrNone(row.firstLoginBonusGotDate, row.firstLoginBonusGotDateText, login.firstLoginBonusGotDate);
  link.Created(row.createDate, row.createDateText, login.createDate);
  link.DateOrNone(row.lastUpdateDate, row.lastUpdateDateText, login.lastUpdateDate);
}

static void Link(const Columns& link, LogEntry& row, LogEntity& log) {
  link(row.sessionIDCounts, log.sessionIDCounts);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, MultiBattleEntry& row, MultiBattleEntity& team) {
  link(row.groupValue, team.groupValue);
  link(row.playerIDSearchVersion, team.playerIDSearchVersion);
  link(row.playerName, team.playerName);
  link(row.stickerID, team.stickerID);
  link(row.totalFans, team.totalFans);
  link(row.numTrophies, team.numTrophies);
  link(row.teamName, team.teamName);
  link(row.formationID, team.formationID);
  link(row.tacticsID, team.tacticsID);
  link(row.captainID, team.captainID);
  link(row.coachID, team.coachID);
  link(row.managerID, team.managerID);
  // On reading, an order that is absent or of another length is passed over, and the entity keeps
  // the one it has. A save writes its order without this check.
  if (!link.reads || (row.fieldPositionIndexs && row.fieldPositionIndexs->size() == team.fieldPositionIndexs.size()))
    link(row.fieldPositionIndexs, team.fieldPositionIndexs);
  link(row.coachLimitBreakExp, team.coachLimitBreakExp);
  link(row.managerLimitBreakExp, team.managerLimitBreakExp);
  link.Now(row.lastUpdateDateText);
  // What follows is made up for the row from other values, so there is nothing to read back.
  if (link.reads) return;
  // Friends search by these texts, and only among the teams that players publish of their own.
  row.friendSearchName = row.friendSearchRecommendation = "";
  if (team.ID != Define::PRIMARY_KEY_LATEST) return;
  const std::string version =
      std::to_string(Work().network->masterData().GetNumber(Define::ExternalDefineParamType::SearchVersionFriendText));
  // The version goes in as argument 0 and the player's name as argument 1. When the backend gives
  // no number, the version is "0". A new number reaches the row only when this team is next saved.
  row.friendSearchName = Data::ReplaceText(Data::ReplaceText(Data::GetText("NETWORK_SEARCH_TEXT_FRIEMD_NAME", true), 0, version),
                                           1, team.playerName.value());
  row.friendSearchRecommendation =
      Data::ReplaceText(Data::GetText("NETWORK_SEARCH_TEXT_FRIEND_RECOMMENDATION", true), 0, version);
}

// Home.

static void Link(const Columns& link, HomeEntry& row, HomeEntity& home) {
  // Stamina is reached through a setter and a getter, so it cannot be handed to `link` by
  // reference like the fields below.
  if (link.reads) home.SetStamina(row.stamina);
  else row.stamina = home.stamina();
  link(row.point, home.point);
  // Has to come before the check at the end, which sets the date back to 0 for a full store; read
  // afterwards, the row's date would undo that.
  link.Date(row.lastStaminaRecoveryDate, row.lastStaminaRecoveryDateText, home.lastStaminaRecoveryDate);
  link(row.webViewEnabled, home.informationEnabled);
  // A full store does not recover.
  if (link.reads && home.stamina() >= HomeEntity::STAMINA_RECOVERY_MAX) home.lastStaminaRecoveryDate = 0;
}

static void Link(const Columns& link, HomeCharacterEntry& row, HomeCharacterEntity& home) {
  link(row.characterID, home.characterID);
  link(row.nextCharacterID, home.nextCharacterID);
  link.Date(row.firstVoicePlayDate, row.firstVoicePlayDateText, home.firstVoicePlayDate);
  link.Date(row.lastVoicePlayDate, row.lastVoicePlayDateText, home.lastVoicePlayDate);
  link.Date(row.firstHomeCharacterChangeDate, row.firstHomeCharacterChangeDateText, home.firstHomeCharacterChangeDate);
  link.Date(row.lastHomeCharacterChangeDate, row.lastHomeCharacterChangeDateText, home.lastHomeCharacterChangeDate);
  link(row.startVoicePlayCount, home.startVoicePlayCount);
  link(row.numVoicesOfTodayPurchased, home.numVoicesOfTodayPurchased);
  link.Date(row.todayPurchaseResetDate, row.todayPurchaseResetDateText, home.todayPurchaseResetDate);
}

static void Link(const Columns& link, HomeCharacterStatusEntry& row, HomeCharacterStatusEntity& status) {
  link(row.playVoiceIndex, status.playVoiceIndex);
  link.Now(row.lastUpdateDateText);
}

// What has been played.

static void Link(const Columns& link, AreaEntry& row, AreaEntity& area) {
  // A date lies in two columns, the value and its text, and both are handed over in one call
  // together with the entity's field.
  link.Date(row.releaseDate, row.releaseDateText, area.releaseDate);
  link.Created(row.createDate, row.createDateText, area.createDate);
  link.Date(row.clearDate, row.clearDateText, area.clearDate);
}

static void Link(const Columns& link, BattleEntry& row, BattleEntity& battle) {
  link(row.gameID, battle.gameID);
  link(row.stageID, battle.stageID);
  link(row.stageDifficultyLevel, battle.stageDifficultyLevel);
  link(row.eventID, battle.eventID);
  link(row.rankingPowerCorrectionType, battle.rankingPowerCorrectionType);
  link.Date(row.startDate, row.startDateText, battle.startDate);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, TrainingGroundEntry& row, TrainingGroundEntity& ground) {
  link(row.freeChallenges, ground.freeChallenges);
  link(row.paidChallenges, ground.paidChallenges);
  link(row.firstWipePlayed, ground.firstWipePlayed);
  link(row.unlockStageIDs, ground.unlockStageIDs);
  link.Date(row.lastChallengeDate, row.lastChallengeDateText, ground.lastChallengeDate);
  link.Date(row.lastResetDate, row.lastResetDateText, ground.lastResetDate);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, TrophyEntry& row, TrophyEntity& trophy) {
  link(row.num, trophy.num);
  // Derived from the trophies and written for the backend's sake only. On reading it is ignored,
  // since the entity works it out itself.
  if (!link.reads) row.rank = trophy.GetClassNumber();
  link(row.numLastWonTrophies, trophy.numLastWonTrophies);
  link(row.numConsecutiveLosses, trophy.numConsecutiveLosses);
  link.Now(row.lastUpdateDateText);
}

// The team and what it is made of.

static void Link(const Columns& link, TeamEntry& row, TeamEntity& team) {
  link(row.teamName, team.teamName);
  link(row.formationID, team.formationID);
  link(row.tacticsID, team.tacticsID);
  link(row.captainID, team.captainID);
  link(row.coachID, team.coachID);
  link(row.managerID, team.managerID);
  // An order that lacks a place is none: the team keeps the usual one.
  const auto whole = [&](const auto& column, const auto& field) {
    // Counts up from 0 to the size of the entity's own list, and a column passes if it holds just
    // these numbers in some order. For a list of 3, {2, 0, 1} passes, while {0, 0, 2} and {0, 1}
    // do not. A save skips the comparison.
    std::vector<int32_t> usual(field.size());
    std::iota(usual.begin(), usual.end(), 0);
    return !link.reads || (column && std::ranges::is_permutation(*column, usual));
  };
  if (whole(row.fieldPositionIndexs, team.fieldPositionIndexs)) link(row.fieldPositionIndexs, team.fieldPositionIndexs);
  if (whole(row.homePositionIndexs, team.homePositionIndexs)) link(row.homePositionIndexs, team.homePositionIndexs);
  link(row.selectedDate, team.selectedDate);
  link(row.selectedHomeDate, team.selectedHomeDate);
  link(row.memberIDs, team.memberIDs, -1);
  link(row.dioramaID, team.dioramaID);
  link(row.bgID, team.bgID);
  link.Now(row.lastUpdateDateText);

  auto& worn = row.equipmentUniqueIDs;
  // A save starts from a new grid, one list of `EQUIPMENT_NUM` for each member, so whatever shape
  // the row had before cannot get in the way of the loop.
  if (!link.reads) worn.emplace(Define::TEAM_MEMBER_NUM, std::vector<int64_t>(TeamEntity::EQUIPMENT_NUM));
  // After the line above this can only stop a reading: with a wrong number of members it is not
  // clear whose equipment is whose, and the whole grid is passed over.
  if (!worn || worn->size() != size_t{Define::TEAM_MEMBER_NUM}) return;
  for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; member++) {
    auto& parts = (*worn)[static_cast<size_t>(member)];
    // One member's bad list costs only that member's equipment; the others are still read.
    if (!parts || parts->size() != size_t{TeamEntity::EQUIPMENT_NUM}) continue;
    for (int32_t part = 0; part < TeamEntity::EQUIPMENT_NUM; part++) {
      if (link.reads) team.SetEquipmentUniqueID((*parts)[static_cast<size_t>(part)], member, part);
      else (*parts)[static_cast<size_t>(part)] = team.GetEquipmentUniqueID(member, part);
    }
  }
}

// Taken for an entity that has both `SetLimitBreakExp` and `numUses`. The next template demands
// that `numUses` be absent, so no entity fits both and the call stays unambiguous.
template <class Row, class Staff>
  requires requires(Staff staff) { staff.SetLimitBreakExp(0); staff.numUses; }
static void Link(const Columns& link, Row& row, Staff& staff) {
  link(row.numUses, staff.numUses);
  link(row.brandNew, staff.brandNew);
  link.Created(row.createDateText);
  if (link.reads) return;
  row.limitBreakExp = staff.limitBreakExp();
  row.limitBreakCount = staff.limitBreakCount();
}

/// Formations, tactics and stickers.
template <class Row, class Owned>
  requires(requires(Owned owned) { owned.brandNew; } && !requires(Owned owned) { owned.numUses; })
static void Link(const Columns& link, Row& row, Owned& owned) {
  link(row.brandNew, owned.brandNew);
  link.Created(row.createDateText);
}

static void Link(const Columns& link, ItemEntry& row, ItemEntity& item) {
  // What has come in since the last save.
  if (!link.reads && row.num < item.num) item.total += item.num - row.num;
  // The total must be settled before these two lines, because `row.num` still holds the count of
  // the last save until it is overwritten. With 5 in the row and 8 in the item, the total grows by
  // 3; with 2 in the item it stays. What came in and was spent between two saves counts only by
  // the difference.
  link(row.total, item.total);
  link(row.num, item.num);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, ChanceGameEntry& row, ChanceGameEntity& game) {
  link(row.freePlayCount, game.freePlayCount);
  link(row.payPlayCount, game.payPlayCount);
  link(row.totalPlayCount, game.totalPlayCount);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, TransactionEntry& row, TransactionEntity& transaction) {
  link(row.processing, transaction.processing);
  link(row.intValues, transaction.intValues, -1);
  link(row.flags, transaction.flags);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, GachaEntry& row, GachaEntity& gacha) {
  link(row.count, gacha.count);
  link.Now(row.lastUpdateDateText);
}

namespace {

using Save = ServerSaveData;

/// The player's own team as others see it, with which some changes of the player go along in the same save.
MultiBattleEntity& PublishedTeam() {
  auto& teams = Work().serverSaveData->multiBattleDictionary;
  // A new key comes with a null pointer, which the next line replaces, so callers get a team even
  // if none was loaded.
  auto& team = teams[Define::PRIMARY_KEY_LATEST];
  if (team == nullptr) team = std::make_shared<MultiBattleEntity>(Define::PRIMARY_KEY_LATEST);
  return *team;
}
// The last argument puts the client on the list that `PlayerData::UpdateRegistar` is walking at
// that moment, so the team goes out in the same transaction and not in the next one.
void SavePublishedTeam() { Work().network->playerData().Update(Work().serverSaveData->multiBattleDictionary, false, true); }

// Saves the profile, then copies the name and the sticker to the published team and has that saved
// too. Without this, others would go on seeing the old name until the team itself was changed.
class ProfileClient final : public SingleClient<&Save::profile, T3K::PlayerData::Profile> {
  bool OnUpdate(StorableDaoTransaction& transaction, Orvane::Entity& entity) override {
    SingleClient::OnUpdate(transaction, entity);
    PublishedTeam().playerName = Part()->name;
    PublishedTeam().stickerID = Part()->selectedStickerID;
    SavePublishedTeam();
    // False would end the client's update and with it the whole pass, and `SendAtOnce` would then
    // send nothing.
    return true;
  }
};

// Besides loading the finished tutorials, works out from them whether the player is through with
// the last one.
class TutorialClient final : public KeyedClient<&Save::tutorialDictionary, Tutorial> {
 public:
  void OnSync(Context& context) override {
    // Comes first, since it fills the dictionary that the next line asks; the other way round, the
    // flag would follow the load before.
    KeyedClient::OnSync(context);
    Flags().tutorialFinished = Work().serverSaveData->tutorialDictionary.Contains(TUTORIAL::ID_GET(TUTORIAL::TYPE::ENDING));
  }
};

// Saves trophies, and carries the number of one of them over to the published team.
class TrophyClient final : public KeyedClient<&Save::trophyDictionary, Trophy> {
  bool OnUpdate(StorableDaoTransaction& transaction, Orvane::Entity& entity) override {
    KeyedClient::OnUpdate(transaction, entity);
    const auto& trophy = static_cast<TrophyEntity&>(entity);
    MultiBattleEntity& team = PublishedTeam();
    // Other trophies are saved by themselves; their numbers must not overwrite the one that the
    // team shows.
    if (trophy.ID != TrophyEntity::STADIUM_COMMON_ID) return true;
    team.numTrophies = trophy.num;
    SavePublishedTeam();
    return true;
  }
};

/// Only two published teams come back: the player's latest and the last opponent's.
class MultiBattleClient final : public KeyedClient<&Save::multiBattleDictionary, MultiBattle> {
  bool IsRead(uint32_t ID) const override {
    return ID == uint32_t{Define::PRIMARY_KEY_ENEMY} || ID == uint32_t{Define::PRIMARY_KEY_LATEST};
  }
};

// Loads and saves the boards without a `Link`, since holes and gears are reached through methods
// of `BoardEntity` by their index. `OnSync` rebuilds the dictionary from the rows. `OnUpdate`
// finds or makes the row of a changed board, fills it and registers it with the transaction.
class BoardClient final : public PlayerDataClient {
 public:
  BoardClient() : PlayerDataClient("Board") {}
  // The address of the dictionary is the key by which `PlayerData::FindClient` finds this client,
  // so it must be the very object that callers pass.
  const void* Topic() const override { return &Work().serverSaveData->boardDictionary; }
  void EnterData() override {
    // Filled anew before changes are looked for, so boards that have joined the dictionary since
    // then are seen as well.
    entityList.clear();
    for (const auto& [ID, board] : *Work().serverSaveData->boardDictionary) entityList.push_back(board);
  }
  void OnSync(Context& context) override {
    // Its pointers would otherwise hold on to the boards of the previous load, which are replaced
    // below.
    entityList.clear();
    auto& boards = *Work().serverSaveData->boardDictionary;
    boards.clear();
    for (const auto& row : context.Table<Board>().GetAllEntries()) {
      const auto board = std::make_shared<BoardEntity>(static_cast<int32_t>(row->ID()));
      // A column that is absent or too short gives -1 for the places that it lacks: with two
      // values in the list, hole 2 reads -1.
      const auto read = [](const auto& column, int32_t i) {
        return column && static_cast<size_t>(i) < column->size() ? (*column)[static_cast<size_t>(i)] : -1;
      };
      for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; hole++)
        board->SetCharacterID(hole, read(row->characterIDs, hole), false);
      for (int32_t gear = 0; gear < PowerUpBoardInfo::GEAR_NUM; gear++)
        board->SetRewardItemID(gear, read(row->rewardItemIDs, gear));
      board->Store();
      boards.Add(board->ID, board);
    }
  }

 private:
  bool OnUpdate(StorableDaoTransaction& transaction, Entity& entity) override {
    auto& board = static_cast<BoardEntity&>(entity);
    auto& table = Work().network->playerData().context->Table<Board>();
    auto row = table.GetEntry(static_cast<uint32_t>(board.ID.value()));
    const bool added = row == nullptr;
    if (added) {
      row = std::make_shared<BoardEntry>();
      // The row needs its ID before it goes into the table, as later saves look it up there by
      // that ID.
      row->SetID(static_cast<uint32_t>(board.ID.value()));
      table.InsertEntry(row, false);
    }
    const Columns link(false, added);
    link.Created(row->createDateText);
    // Replaces the old list outright, as nothing below compares with the former characters.
    row->characterIDs.emplace(size_t{BoardEntity::HOLE_NUM});
    for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; hole++)
      (*row->characterIDs)[static_cast<size_t>(hole)] = board.GetCharacterID(hole);
    // Keeps the values that are there, unlike the characters above: the loop below needs the
    // former rewards to tell which are new. Missing places are filled and surplus ones cut off.
    const auto resize = [](auto& column, const auto& missing) {
      if (!column) column.emplace();
      column->resize(size_t{PowerUpBoardInfo::GEAR_NUM}, missing);
    };
    resize(row->rewardItemIDs, 0);
    resize(row->rewardItemIDGotDateText, "");
    for (int32_t gear = 0; gear < PowerUpBoardInfo::GEAR_NUM; gear++) {
      // Writes the new reward and keeps the old one for the check. A place that goes from 0 to 12
      // gets the present time as its date. From 12 to 15 the first date stays, and from 0 to -1
      // none is set.
      const int32_t before = std::exchange((*row->rewardItemIDs)[static_cast<size_t>(gear)], board.GetRewardItemID(gear));
      if (before < 1 && board.GetRewardItemID(gear) != -1) link.Now((*row->rewardItemIDGotDateText)[static_cast<size_t>(gear)]);
    }
    link.Now(row->lastUpdateDateText);
    // Follows once the row and the board agree, just as it does at the end of reading in `OnSync`.
    board.Store();
    transaction.Register(row);
    return true;
  }
};

}  // namespace

PlayerDataClients MakeImportantClients() {
  // The published team belongs to this part, so it is loaded before the common part brings the
  // trophies, whose client writes to it.
  return ClientList<ProfileClient, SingleClient<&Save::server, Server>, SingleClient<&Save::title, T3K::PlayerData::Title>,
                    TutorialClient, SingleClient<&Save::friend_, T3K::PlayerData::Friend>,
                    KeyedClient<&Save::q7iDRewardDictionary, Q7iDReward>, SingleClient<&Save::q7iD, Q7iD>,
                    SingleClient<&Save::login, Login>, SingleClient<&Save::home, T3K::PlayerData::Home>, MultiBattleClient>();
}

PlayerDataClients MakeCommonClients() {
  PlayerDataClients clients =
      ClientList<KeyedClient<&Save::areaDictionary, Area>, SingleClient<&Save::battle, Battle>, BoardClient,
                 KeyedClient<&Save::chanceGameDictionary, ChanceGame>, KeyedClient<&Save::coachDictionaey, Coach>,
                 KeyedClient<&Save::formationDictionary, Formation>, KeyedClient<&Save::gachaDictionary, T3K::PlayerData::Gacha>,
                 KeyedClient<&Save::dioramaDictionary, T3K::PlayerData::Diorama>,
                 KeyedClient<&Save::homeBackGroundDictionary, HomeBackGround>, SingleClient<&Save::homeCharacter, HomeCharacter>,
                 KeyedClient<&Save::homeCharacterVoiceDictionary, HomeCharacterVoice>,
                 KeyedClient<&Save::homeCharacterStatusDictionary, HomeCharacterStatus>, KeyedClient<&Save::itemDictionary, Item>,
                 SingleClient<&Save::log, Log>, KeyedClient<&Save::managerDictionaey, Manager>, TrophyClient,
                 KeyedClient<&Save::notificationScriptDictionary, NotificationScript>,
                 KeyedClient<&Save::eventScriptDictionary, EventScript>, KeyedClient<&Save::stampDictionary, Stamp>,
                 KeyedClient<&Save::stickerDictionary, Sticker>, KeyedClient<&Save::tacticsDictionary, Tactics>,
                 KeyedClient<&Save::teamDictionary, Team>,
                 KeyedClient<&Save::trainingGroundDictionary, T3K::PlayerData::TrainingGround>,
                 KeyedClient<&Save::transactionDictionary, Transaction>, KeyedClient<&Save::informationDictionary, Information>,
                 KeyedClient<&Save::presentCodeDictionary, PresentCode>>();
  // The clients are held by unique pointers, so they are moved out of each returned list, which is
  // dropped afterwards.
  for (const auto make : {MakePublishedTeamClients, MakeBoxClients, MakeRecordClients})
    for (auto& client : make()) clients.push_back(std::move(client));
  // These two makers give one client each, not a list. Being added at the end, they are read after
  // all the topics above, characters before stages.
  clients.push_back(MakeCharacterClient());
  clients.push_back(MakeStageClient());
  return clients;
}

}  // namespace Orvane::Network
