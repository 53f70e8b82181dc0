/*
 * Declares the rows of the player's tables as plain records whose numbers and flags start at 0 or
 * false. Each record derives from KvSystem::Record of itself and declares a static Fields() for
 * its columns; a PlayerTable alias then ties the record to a table name, and a RepositoryContext
 * is asked for the table by that alias. The name is part of the type, so one record can serve
 * several tables, as CharacterEntry and StageEntry do. Nothing here enforces how members relate:
 * parallel lists, flags and dates stay in step only if the code that writes them sees to it.
 */
#pragma once

#include "backend/data/Dao.h"

/// What the backend keeps of a player, a table a topic. The columns are written in the order in which they stand here;
/// tools/rows.py makes their lists. A new table is a row class, its `using`, and a line in Tables.inc. Dates are Unix
/// seconds; a column ...Text beside one holds the same moment for people.
namespace T3K::PlayerData {

using KvSystem::OptionalList;
using KvSystem::OptionalText;
using KvSystem::PlayerTable;

/// A row for each area.
struct AreaEntry : KvSystem::Record<AreaEntry> {
  // Static, since the columns belong to the class and not to one row. A span does not own its
  // elements, so the list behind it must outlive the call.
  static std::span<const engine::Field> Fields();

  // Dates take 64 bits because Unix seconds pass the int32_t limit of 2147483647 in January 2038.
  int64_t releaseDate = 0;
  OptionalText releaseDateText;
  int64_t createDate = 0;
  OptionalText createDateText;
  // A new row holds 0 here, which as Unix seconds is 1 January 1970: code that compares or shows
  // the date has to treat 0 apart.
  int64_t clearDate = 0;
  OptionalText clearDateText;
};
using Area = PlayerTable<"Area", AreaEntry>;

/// Row 0: the match that was started last.
struct BattleEntry : KvSystem::Record<BattleEntry> {
  static std::span<const engine::Field> Fields();

  // Each name carries its own = 0, since an initializer covers one declarator alone. A member
  // added to this line without one would depend on how the row is created.
  int32_t gameID = 0, stageID = 0, stageDifficultyLevel = 0, eventID = 0, rankingPowerCorrectionType = 0;
  int64_t startDate = 0;
  // The last update is kept as text alone; to compute with a moment, this row offers only
  // startDate.
  OptionalText startDateText, lastUpdateDateText;
};
using Battle = PlayerTable<"Battle", BattleEntry>;

/// A row for each page of the guide.
struct BeginnersGuideEntry : KvSystem::Record<BeginnersGuideEntry> {
  static std::span<const engine::Field> Fields();

  int32_t achievedFlag = 0;
  // Index i here and index i in clearDateTexts stand for the same moment, so both lists have to
  // grow and change together.
  OptionalList<int64_t> clearDates;
  OptionalList<OptionalText> clearDateTexts;
  int64_t completedDate = 0;
  OptionalText completedDateText, createDateText, lastUpdateDateText;
};
using BeginnersGuide = PlayerTable<"BeginnersGuide", BeginnersGuideEntry>;

/// A row for each kind of match: the best of one match.
struct BestBattleRecordEntry : KvSystem::Record<BestBattleRecordEntry> {
  static std::span<const engine::Field> Fields();

  // Best values, so a new match replaces a number only if it beats it, where
  // TotalBattleRecordEntry adds up. After matches with 40 and 30 passes, numPasses is 40 here and
  // 70 there.
  int32_t numScores = 0, numShootChains = 0, numPasses = 0, numPassCombos = 0, numOverrides = 0, numShootBlacks = 0;
  OptionalList<int32_t> maxTotalPowers, maxTotalPowersCharacterIDs, maxTotalPowersSpecialMoveIDs;
  int32_t numUsedSpecialMoves = 0;
};
using BestBattleRecord = PlayerTable<"BestBattleRecord", BestBattleRecordEntry>;

/// A row for each power-up board.
struct BoardEntry : KvSystem::Record<BoardEntry> {
  static std::span<const engine::Field> Fields();

  OptionalList<int32_t> characterIDs, rewardItemIDs;
  // No Unix date stands beside this list, so the moment at which a reward was got can be shown,
  // but not compared without parsing the text.
  OptionalList<OptionalText> rewardItemIDGotDateText;
  OptionalText createDateText, lastUpdateDateText;
};
using Board = PlayerTable<"Board", BoardEntry>;

/// Numbered. By event and kind of boost, the item that was used last.
struct BoostItemEntry : KvSystem::Record<BoostItemEntry> {
  static std::span<const engine::Field> Fields();
  // Whatever column is asked about, the answer is no, so the parameter stays unnamed. ClubEntry
  // does the same; the other records keep the rule that they inherit.
  bool IsRequired(std::string_view) const override { return false; }

  // The rows are merely numbered, so the row ID tells neither item nor event and both need columns
  // of their own. A search by item has to go through the rows.
  int32_t itemID = 0, eventID = 0, effectTime = 0;
  int64_t usedDate = 0;
  OptionalText usedDateText;
};
using BoostItem = PlayerTable<"BoostItem", BoostItemEntry>;

/// A row for each chance game.
struct ChanceGameEntry : KvSystem::Record<ChanceGameEntry> {
  static std::span<const engine::Field> Fields();

  // Three separate columns: nothing here ties totalPlayCount to the sum of the other two, so
  // setting those back leaves it as it is.
  int32_t freePlayCount = 0, payPlayCount = 0, totalPlayCount = 0;
  OptionalText lastUpdateDateText;
};
using ChanceGame = PlayerTable<"ChanceGame", ChanceGameEntry>;

/// A row for each character. The tables share the characters among them.
struct CharacterEntry : KvSystem::Record<CharacterEntry> {
  // One shape for the eight tables Character00 to Character07: a column added here is added to
  // each of them. The columns do not say from which table a row came, so a writer has to keep hold
  // of that.
  static std::span<const engine::Field> Fields();

  // level is stored beside exp and limitBreakCount beside limitBreakExp, not computed here, so
  // code that raises the experience has to bring the other number up to date as well.
  int32_t exp = 0, level = 0, limitBreakExp = 0, limitBreakCount = 0, levelCap = 0, rarity = 0, numFans = 0;
  // The lists of exps, counts and grades hold no key, so they can be matched with specialMoveIDs
  // by position alone. Removing or reordering a move has to be done in all of them.
  OptionalList<int32_t> skillFlags, specialMoveIDs, specialMoveLimitBreakExps, specialMoveLimitBreakCounts;
  OptionalList<int32_t> specialMoveGrades, strengtheningExps, strengtheningValues;
  bool favorite = false, brandNew = false;
  // numStocks holds no IDs either: its entries belong to those of stockIDs by position.
  OptionalList<int32_t> stockIDs, numStocks, flags;
  int32_t provisionalContractEventID = 0;
  int64_t createDate = 0;
  OptionalText createDateText;
  // This date has no text twin: the lastUpdateDateText that follows is for another moment.
  int64_t latestAcquisitionDate = 0;
  OptionalText lastUpdateDateText;
};
using Character00 = PlayerTable<"Character00", CharacterEntry>;
using Character01 = PlayerTable<"Character01", CharacterEntry>;
using Character02 = PlayerTable<"Character02", CharacterEntry>;
using Character03 = PlayerTable<"Character03", CharacterEntry>;
using Character04 = PlayerTable<"Character04", CharacterEntry>;
using Character05 = PlayerTable<"Character05", CharacterEntry>;
using Character06 = PlayerTable<"Character06", CharacterEntry>;
using Character07 = PlayerTable<"Character07", CharacterEntry>;

/// A row for each mission.
struct CharacterBookMissionEntry : KvSystem::Record<CharacterBookMissionEntry> {
  static std::span<const engine::Field> Fields();

  // Flag and date are independent columns, so a row with achieved set and clearDate still 0 can be
  // stored. Whoever sets one has to set the other.
  bool achieved = false;
  int64_t clearDate = 0;
  OptionalText clearDateText, createDateText;
};
using CharacterBookMission = PlayerTable<"CharacterBookMission", CharacterBookMissionEntry>;

/// Row 0.
struct CharacterRecordEntry : KvSystem::Record<CharacterRecordEntry> {
  static std::span<const engine::Field> Fields();

  // Several names on one line are still separate columns, counted from left to right: here the
  // four lists come first and the three numbers after them. Regrouping the declarations by type
  // would change the order of the columns.
  OptionalList<int32_t> numStrengthenParams, numLevelUpSpecialMoves, maxSpecialMoveLevels, numRankUps;
  int32_t numLevelCapBreaks = 0, maxLevels = 0, numExpItemUses = 0;
};
using CharacterRecord = PlayerTable<"CharacterRecord", CharacterRecordEntry>;

/// Row 0: four boxes for gifts.
struct ClubEntry : KvSystem::Record<ClubEntry> {
  static std::span<const engine::Field> Fields();
  // The answer is the same for all three lists, so none of them is singled out as required.
  bool IsRequired(std::string_view) const override { return false; }

  // A box is spread over the three lists: its gift, its post date and its flag share an index, 0
  // to 3 for the four boxes. The lists therefore have to be kept at the same length.
  OptionalList<int32_t> gistIDs;
  OptionalList<int64_t> giftPostDates;
  OptionalList<engine::Flag> expressed;
};
using Club = PlayerTable<"Club", ClubEntry>;

/// A row for each coach.
struct CoachEntry : KvSystem::Record<CoachEntry> {
  // The columns match those of ManagerEntry one for one, but the classes are separate, so a change
  // to one does not reach the other.
  static std::span<const engine::Field> Fields();

  int32_t numUses = 0;
  bool brandNew = false;
  int32_t limitBreakExp = 0, limitBreakCount = 0;
  OptionalText createDateText;
};
using Coach = PlayerTable<"Coach", CoachEntry>;

/// A row for each counter.
struct CountUpRecordEntry : KvSystem::Record<CountUpRecordEntry> {
  static std::span<const engine::Field> Fields();

  // The row ID says what is counted, so the number is all that is stored. Adding past 2147483647
  // would overflow, which is undefined for signed integers in C++.
  int32_t count = 0;
};
using CountUpRecord = PlayerTable<"CountUpRecord", CountUpRecordEntry>;

/// A row for each day.
struct DailyMissionEntry : KvSystem::Record<DailyMissionEntry> {
  static std::span<const engine::Field> Fields();

  // Twice as wide as the achievedFlag of BeginnersGuideEntry and EventCardMissionEntry: passed
  // through an int32_t, it would lose its upper half.
  int64_t achievedFlag = 0;
  OptionalList<int64_t> clearDates;
  OptionalList<OptionalText> clearDateTexts;
  int64_t createDate = 0;
  OptionalText createDateText;
};
using DailyMission = PlayerTable<"DailyMission", DailyMissionEntry>;

/// A row for each day.
struct DailyMissionRecordEntry : KvSystem::Record<DailyMissionRecordEntry> {
  static std::span<const engine::Field> Fields();

  // A new day means a new row, so the counters start at 0 by themselves and the former day's
  // numbers need no reset.
  int32_t numScores = 0, numUsedSpecialMoves = 0, numUsedTactics = 0, numWins = 0, numWinsOfDailyStage = 0;
  int32_t numStadiumBattles = 0, numTrainingGroundBattles = 0, numShopPurchases = 0, numBallPresents = 0;
  int32_t numChanceGamePlays = 0;
};
using DailyMissionRecord = PlayerTable<"DailyMissionRecord", DailyMissionRecordEntry>;

/// A row for each diorama: having the row is owning it.
struct DioramaEntry : KvSystem::Record<DioramaEntry> {
  static std::span<const engine::Field> Fields();

  // The row itself is the proof of ownership, so an absent text must not be read as an absent
  // diorama.
  OptionalText createDateText;
};
using Diorama = PlayerTable<"Diorama", DioramaEntry>;

/// Numbered, a row a piece.
struct EquipmentEntry : KvSystem::Record<EquipmentEntry> {
  static std::span<const engine::Field> Fields();

  // The row number tells the pieces apart and equipmentID tells their kind: two pieces of one kind
  // are two rows with the same equipmentID, each with its own limit break and lock.
  int32_t equipmentID = 0, limitBreakExp = 0, limitBreakCount = 0;
  bool locked = false;
  // Named lastUpdateText, where many other rows have lastUpdateDateText.
  OptionalText createDateText, lastUpdateText;
};
using Equipment = PlayerTable<"Equipment", EquipmentEntry>;

/// Row 0.
struct EquipmentRecordEntry : KvSystem::Record<EquipmentRecordEntry> {
  static std::span<const engine::Field> Fields();

  OptionalList<int32_t> maxStrengthens;
  // A list of lists in which each inner list is optional by itself and has its own length, so both
  // levels have to be checked before an index is used.
  OptionalList<OptionalList<int32_t>> maxHaveKinds;
};
using EquipmentRecord = PlayerTable<"EquipmentRecord", EquipmentRecordEntry>;

/// A row for each sheet of nine missions.
struct EventCardMissionEntry : KvSystem::Record<EventCardMissionEntry> {
  static std::span<const engine::Field> Fields();

  int32_t achievedFlag = 0;
  // With nine missions to a sheet, the lists go by mission, index 0 to 8, while completedDate is a
  // single value for the whole sheet.
  OptionalList<int64_t> clearDates;
  OptionalList<OptionalText> clearDateTexts;
  int64_t completedDate = 0;
  OptionalText completedDateText, createDateText, lastUpdateDateText;
};
using EventCardMission = PlayerTable<"EventCardMission", EventCardMissionEntry>;

/// A row for each mission.
struct EventMissionEntry : KvSystem::Record<EventMissionEntry> {
  static std::span<const engine::Field> Fields();

  bool achieved = false;
  int64_t clearDate = 0;
  OptionalText clearDateText;
  // Unlike CharacterBookMissionEntry and NormalMissionEntry, this row keeps its creation as a
  // number too, so code can compute with it.
  int64_t createDate = 0;
  OptionalText createDateText;
};
using EventMission = PlayerTable<"EventMission", EventMissionEntry>;

/// A row for each story: a row keeps it from playing again.
struct EventScriptEntry : KvSystem::Record<EventScriptEntry> {
  static std::span<const engine::Field> Fields();

  // The date only tells when; what counts is that the row exists. Clearing out old rows by this
  // date would let their stories play again.
  int64_t createDate = 0;
  OptionalText createDateText;
};
using EventScript = PlayerTable<"EventScript", EventScriptEntry>;

/// A row for each formation.
struct FormationEntry : KvSystem::Record<FormationEntry> {
  static std::span<const engine::Field> Fields();

  // Stored with the row, so the mark outlives a restart of the game. It starts as false, so
  // whoever grants a formation as new has to set it.
  bool brandNew = false;
  OptionalText createDateText;
};
using Formation = PlayerTable<"Formation", FormationEntry>;

/// Row 0.
struct FriendEntry : KvSystem::Record<FriendEntry> {
  static std::span<const engine::Field> Fields();

  int32_t limitLevel = 0;
  bool update = false;
  OptionalText updateDateText;
};
using Friend = PlayerTable<"Friend", FriendEntry>;

/// Row 0.
struct FriendInvitationEntry : KvSystem::Record<FriendInvitationEntry> {
  static std::span<const engine::Field> Fields();

  // There is a single row, so it can describe one event at a time: when eventID changes, the
  // numbers below still belong to the former event until they are set anew.
  int32_t eventID = 0, supportPlayerID = 0;
  int64_t missionCompleteDate = 0;
  OptionalText missionCompleteDateText;
  int32_t numRewardReceivedFriends = 0, numShownReceivedRewards = 0;
  int64_t lastMessageSentDate = 0;
  OptionalText lastMessageSentDateText;
  // Goes with lastMessageSentDate. Each message replaces the one before, so the row cannot tell
  // who received earlier ones.
  int32_t lastMessageSentPlayerID = 0;
};
using FriendInvitation = PlayerTable<"FriendInvitation", FriendInvitationEntry>;

/// Numbered.
struct FriendInvitationMessageEntry : KvSystem::Record<FriendInvitationMessageEntry> {
  static std::span<const engine::Field> Fields();

  // Rows go by number and not by player, so one playerID may occur in several of them.
  int32_t playerID = 0, messageType = 0;
  // Spelled recievedDate here but receivedDate in FriendPresentEntry and MailEntry, so a text
  // search for one does not find the other.
  int64_t recievedDate = 0;
  OptionalText recievedDateText;
};
using FriendInvitationMessage = PlayerTable<"FriendInvitationMessage", FriendInvitationMessageEntry>;

/// A row for each other player.
struct FriendPresentEntry : KvSystem::Record<FriendPresentEntry> {
  static std::span<const engine::Field> Fields();

  // Both directions share the row of the other player: if it was made because a present was sent,
  // receivedDate is still 0, and the other way round.
  int64_t sentDate = 0;
  OptionalText sentDateText;
  int64_t receivedDate = 0;
  OptionalText receivedDateText, lastUpdateDateText;
};
using FriendPresent = PlayerTable<"FriendPresent", FriendPresentEntry>;

/// A row for each gacha.
struct GachaEntry : KvSystem::Record<GachaEntry> {
  static std::span<const engine::Field> Fields();

  // A list despite the singular name, so one gacha can keep several counts side by side.
  OptionalList<int32_t> count;
  OptionalText lastUpdateDateText;
};
using Gacha = PlayerTable<"Gacha", GachaEntry>;

/// Row 0.
struct HomeEntry : KvSystem::Record<HomeEntry> {
  static std::span<const engine::Field> Fields();

  // stamina belongs with lastStaminaRecoveryDate: recovery that is reckoned from the date goes
  // wrong if one of them is written without the other.
  int32_t stamina = 0, point = 0;
  int64_t lastStaminaRecoveryDate = 0;
  OptionalText lastStaminaRecoveryDateText;
  bool webViewEnabled = false;
};
using Home = PlayerTable<"Home", HomeEntry>;

/// A row for each background.
struct HomeBackGroundEntry : KvSystem::Record<HomeBackGroundEntry> {
  // As in DioramaEntry, HomeCharacterVoiceEntry, PresentCodeEntry, StampEntry and TutorialEntry, a
  // creation text is the only column; what the row is about lies in its ID.
  static std::span<const engine::Field> Fields();

  OptionalText createDateText;
};
using HomeBackGround = PlayerTable<"HomeBackGround", HomeBackGroundEntry>;

/// Row 0.
struct HomeCharacterEntry : KvSystem::Record<HomeCharacterEntry> {
  static std::span<const engine::Field> Fields();

  int32_t characterID = 0, nextCharacterID = 0;
  int64_t firstVoicePlayDate = 0;
  OptionalText firstVoicePlayDateText;
  int64_t lastVoicePlayDate = 0;
  OptionalText lastVoicePlayDateText;
  int64_t firstHomeCharacterChangeDate = 0;
  OptionalText firstHomeCharacterChangeDateText;
  int64_t lastHomeCharacterChangeDate = 0;
  OptionalText lastHomeCharacterChangeDateText;
  int32_t startVoicePlayCount = 0, numVoicesOfTodayPurchased = 0;
  // Limits how long numVoicesOfTodayPurchased holds: a count of 2 from before a reset says nothing
  // about the day after it, so the two have to be read and written together.
  int64_t todayPurchaseResetDate = 0;
  OptionalText todayPurchaseResetDateText;
};
using HomeCharacter = PlayerTable<"HomeCharacter", HomeCharacterEntry>;

/// A row for each home character.
struct HomeCharacterStatusEntry : KvSystem::Record<HomeCharacterStatusEntry> {
  static std::span<const engine::Field> Fields();

  // A new row starts at index 0, which cannot be told from a 0 that was stored on purpose; only
  // lastUpdateDateText can give a hint.
  int32_t playVoiceIndex = 0;
  OptionalText lastUpdateDateText;
};
using HomeCharacterStatus = PlayerTable<"HomeCharacterStatus", HomeCharacterStatusEntry>;

/// A row for each voice.
struct HomeCharacterVoiceEntry : KvSystem::Record<HomeCharacterVoiceEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText createDateText;
};
using HomeCharacterVoice = PlayerTable<"HomeCharacterVoice", HomeCharacterVoiceEntry>;

/// A row for each notice whose page was opened.
struct InformationEntry : KvSystem::Record<InformationEntry> {
  static std::span<const engine::Field> Fields();

  // The notice is the row ID, so opening a page again leads to the same row and not to a second
  // one.
  int64_t createDate = 0;
  OptionalText createDateText;
};
using Information = PlayerTable<"Information", InformationEntry>;

/// A row for each other player.
struct InvitedFriendEntry : KvSystem::Record<InvitedFriendEntry> {
  static std::span<const engine::Field> Fields();

  // statusUpdated tells that status has changed, not what it was before: the former value is gone
  // once status is overwritten.
  int32_t status = 0;
  bool statusUpdated = false;
  OptionalText lastUpdateDateText;
};
using InvitedFriend = PlayerTable<"InvitedFriend", InvitedFriendEntry>;

/// A row for each item.
struct ItemEntry : KvSystem::Record<ItemEntry> {
  static std::span<const engine::Field> Fields();

  // A change of num does not carry over to total: a writer has to decide for each of the two
  // columns.
  int32_t num = 0, total = 0;
  OptionalText lastUpdateDateText;
};
using Item = PlayerTable<"Item", ItemEntry>;

/// Row 0.
struct Q7iDEntry : KvSystem::Record<Q7iDEntry> {
  static std::span<const engine::Field> Fields();

  // The status is kept by name and not by number, so it is compared as text and an absent name is
  // a case of its own.
  OptionalText statusName;
};
using Q7iD = PlayerTable<"Q7iD", Q7iDEntry>;

/// A row for each reward, whose ID are the points that it took.
struct Q7iDRewardEntry : KvSystem::Record<Q7iDRewardEntry> {
  static std::span<const engine::Field> Fields();

  // With the points as the row ID, the reward for 500 points is looked up as row 500, and two
  // rewards for the same number of points would share one row.
  int64_t createDate = 0;
  OptionalText createDateText;
};
using Q7iDReward = PlayerTable<"Q7iDReward", Q7iDRewardEntry>;

/// A row for each ranking.
struct LeagueWatchEntry : KvSystem::Record<LeagueWatchEntry> {
  static std::span<const engine::Field> Fields();

  // The received dates and their texts name no player, so they can be matched with
  // supportPlayerIDs by position alone.
  OptionalList<int32_t> supportPlayerIDs;
  OptionalList<int64_t> supportRewardRecievedDates;
  OptionalList<OptionalText> supportRewardRecievedDateTexts;
  OptionalText lastUpdateDateText;
};
using LeagueWatch = PlayerTable<"LeagueWatch", LeagueWatchEntry>;

/// A row for each record of the sheet.
struct LimitedTimeRecordEntry : KvSystem::Record<LimitedTimeRecordEntry> {
  static std::span<const engine::Field> Fields();

  // The same shape as CountUpRecordEntry, but the row IDs come from another numbering, so an ID of
  // one table means nothing in the other.
  int32_t count = 0;
};
using LimitedTimeRecord = PlayerTable<"LimitedTimeRecord", LimitedTimeRecordEntry>;

/// Row 0.
struct LogEntry : KvSystem::Record<LogEntry> {
  static std::span<const engine::Field> Fields();

  OptionalList<int64_t> sessionIDCounts;
  OptionalText lastUpdateDateText;
};
using Log = PlayerTable<"Log", LogEntry>;

/// Row 0.
struct LoginEntry : KvSystem::Record<LoginEntry> {
  static std::span<const engine::Field> Fields();

  // maxDurations has to be raised whenever duration passes it: if both are 5 and duration goes to
  // 6, the maximum becomes 6 too. Setting duration back leaves the maximum alone.
  int32_t total = 0, duration = 0, maxDurations = 0;
  OptionalList<int32_t> comebackLoginBonusIDs;
  int64_t firstLoginBonusGotDate = 0;
  OptionalText firstLoginBonusGotDateText;
  int64_t createDate = 0;
  OptionalText createDateText;
  // This row and LoginBonusEntry keep the last update as a number; the other rows that record it
  // under this name have the text alone.
  int64_t lastUpdateDate = 0;
  OptionalText lastUpdateDateText;
};
using Login = PlayerTable<"Login", LoginEntry>;

/// A row for each login bonus.
struct LoginBonusEntry : KvSystem::Record<LoginBonusEntry> {
  static std::span<const engine::Field> Fields();

  int32_t count = 0, numLaps = 0;
  OptionalText createDateText;
  int64_t lastUpdateDate = 0;
  OptionalText lastUpdateDateText;
};
using LoginBonus = PlayerTable<"LoginBonus", LoginBonusEntry>;

/// Numbered.
struct LoginBonusLogEntry : KvSystem::Record<LoginBonusLogEntry> {
  static std::span<const engine::Field> Fields();

  // LoginBonusEntry has one row for a bonus and overwrites it, while the log takes a new row each
  // time. The bonus therefore has to be named in a column.
  int32_t loginBonusID = 0;
  int64_t createDate = 0;
  OptionalText createDateText;
};
using LoginBonusLog = PlayerTable<"LoginBonusLog", LoginBonusLogEntry>;

/// Numbered. Mails stay after they were opened.
struct MailEntry : KvSystem::Record<MailEntry> {
  static std::span<const engine::Field> Fields();

  int32_t rewardID = 0, num = 0;
  // MailTextEntry has an inventoryID of the same width. The row numbers of the two tables are
  // independent, so only this column can connect a mail with such a text.
  int64_t inventoryID = 0;
  OptionalText inventoryMessage;
  int32_t mailType = 0;
  OptionalList<int32_t> textParams;
  int32_t route = 0;
  // Since rows stay, the existence of a row does not show that a mail is still to be opened; that
  // has to be read from its columns.
  int64_t receivedDate = 0;
  OptionalText receivedDateText;
  // The default 0 lies in the past, so a bare test of now > expirationDate would take a mail
  // without such a date for an expired one.
  int64_t expirationDate = 0;
  OptionalText expirationDateText;
  int64_t removedDate = 0;
  OptionalText removedDateText;
  int64_t createDate = 0;
  OptionalText createDateText;
};
using Mail = PlayerTable<"Mail", MailEntry>;

/// Numbered. What a gift that waits at the backend says once it is received.
struct MailTextEntry : KvSystem::Record<MailTextEntry> {
  static std::span<const engine::Field> Fields();

  // route, mailType, textParams and inventoryID have the same names and types as in MailEntry, so
  // they can be carried over unchanged when the gift becomes a mail.
  OptionalText achievementKey;
  int32_t route = 0, mailType = 0;
  OptionalList<int32_t> textParams;
  int64_t inventoryID = 0, createDate = 0;
  OptionalText createDateText;
};
using MailText = PlayerTable<"MailText", MailTextEntry>;

/// A row for each manager.
struct ManagerEntry : KvSystem::Record<ManagerEntry> {
  static std::span<const engine::Field> Fields();

  int32_t numUses = 0;
  bool brandNew = false;
  int32_t limitBreakExp = 0, limitBreakCount = 0;
  OptionalText createDateText;
};
using Manager = PlayerTable<"Manager", ManagerEntry>;

/// A row for each slot in which a team is published for others: 9000 is the player's own, 1000 the last opponent's.
struct MultiBattleEntry : KvSystem::Record<MultiBattleEntry> {
  static std::span<const engine::Field> Fields();

  // The row is a copy made for other players: a later change to the profile or to a TeamEntry does
  // not show here until the slot is written again.
  OptionalText groupValue, friendSearchName, friendSearchRecommendation;
  int32_t playerIDSearchVersion = 0;
  OptionalText playerName;
  int32_t stickerID = 0, totalFans = 0, numTrophies = 0;
  OptionalText teamName;
  int32_t formationID = 0, tacticsID = 0, captainID = 0, coachID = 0, managerID = 0;
  OptionalList<int32_t> fieldPositionIndexs;
  // Only the experience is published, not the limitBreakCount that CoachEntry and ManagerEntry
  // keep beside it. A reader who needs the count has to derive it.
  int32_t coachLimitBreakExp = 0, managerLimitBreakExp = 0;
  OptionalText lastUpdateDateText;
};
using MultiBattle = PlayerTable<"MultiBattle", MultiBattleEntry>;

/// A row for each of the same slots.
struct MultiBattleBoardEntry : KvSystem::Record<MultiBattleBoardEntry> {
  // A whole published team is made up of the rows with one ID in MultiBattle, MultiBattleBoard and
  // MultiBattleCharacter. Writing one of them alone mixes an old team with a new one.
  static std::span<const engine::Field> Fields();

  OptionalList<int32_t> boardID;
  // The outer index follows boardID, the inner one the characters on that board:
  // characterRarities[1][2] is the rarity of characterIDs[1][2]. Both lists need the same shape.
  OptionalList<OptionalList<int32_t>> characterIDs, characterRarities;
  OptionalText lastUpdateDateText;
};
using MultiBattleBoard = PlayerTable<"MultiBattleBoard", MultiBattleBoardEntry>;

/// A row for each of the same slots; each list has an entry for each of the six members.
struct MultiBattleCharacterEntry : KvSystem::Record<MultiBattleCharacterEntry> {
  static std::span<const engine::Field> Fields();

  // Laid out the other way round from CharacterEntry: there a row is one character, here a column
  // runs over the six members. The third member is index 2 in each of the lists.
  OptionalList<int32_t> characterID, exp, limitBreakExp, levelCap, rarity, numFans;
  // What is a list in CharacterEntry becomes a list of lists here, with the member as the outer
  // index: specialMoveGrades[2][0] is the first grade of the third member.
  OptionalList<OptionalList<int32_t>> skillFlags, specialMoveIDs, specialMoveLimitBreakExps, specialMoveGrades;
  // equipmentIDs gives the kinds of the pieces. The numbers of the owner's Equipment rows would
  // mean nothing to another player, who does not have those rows.
  OptionalList<OptionalList<int32_t>> strengtheningExps, kizunaRanks, equipmentIDs, equipmentLimitBreakExps;
  OptionalText lastUpdateDateText;
};
using MultiBattleCharacter = PlayerTable<"MultiBattleCharacter", MultiBattleCharacterEntry>;

/// A row for each mission.
struct NormalMissionEntry : KvSystem::Record<NormalMissionEntry> {
  static std::span<const engine::Field> Fields();

  // The same four columns in the same order as in CharacterBookMissionEntry, but the class is its
  // own, so a new column has to be added to both if both need it.
  bool achieved = false;
  int64_t clearDate = 0;
  OptionalText clearDateText, createDateText;
};
using NormalMission = PlayerTable<"NormalMission", NormalMissionEntry>;

/// A row for each notice: a row keeps it from showing again.
struct NotificationScriptEntry : KvSystem::Record<NotificationScriptEntry> {
  static std::span<const engine::Field> Fields();

  // The row has to reach the backend to have its effect: if the save is lost, the notice shows
  // again after the next load.
  int64_t createDate = 0;
  OptionalText createDateText;
};
using NotificationScript = PlayerTable<"NotificationScript", NotificationScriptEntry>;

/// A row for each kind of flags.
struct OneTimeRecordEntry : KvSystem::Record<OneTimeRecordEntry> {
  static std::span<const engine::Field> Fields();

  // The kind is the row ID, so the lists of two kinds may differ in length, and an index has to be
  // checked against the list at hand.
  OptionalList<int32_t> flags;
};
using OneTimeRecord = PlayerTable<"OneTimeRecord", OneTimeRecordEntry>;

/// A row for each code.
struct PresentCodeEntry : KvSystem::Record<PresentCodeEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText createDateText;
};
using PresentCode = PlayerTable<"PresentCode", PresentCodeEntry>;

/// Row 0.
struct ProfileEntry : KvSystem::Record<ProfileEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText name;
  int32_t selectedStickerID = 0;
  // A flag of its own, so code need not guess from the content of name whether the name was ever
  // set up.
  bool nameInisialized = false;
  int64_t createDate = 0;
  OptionalText createDateText;
};
using Profile = PlayerTable<"Profile", ProfileEntry>;

/// A row for each ranking.
struct RankingEntry : KvSystem::Record<RankingEntry> {
  static std::span<const engine::Field> Fields();

  int32_t serverUniqueKey = 0;
  OptionalList<int32_t> monies;
  // Each ranking has its own stamina with its own recovery date, apart from the one in HomeEntry.
  // Code that spends or restores stamina has to pick the right row.
  int32_t stamina = 0;
  int64_t lastStaminaRecoveryDate = 0;
  OptionalText lastStaminaRecoveryDateText;
  int32_t bossWonCount = 0;
  OptionalList<int32_t> bossCharacterGPs;
  // Boss battles and free boss battles have separate dates, so an occurrence of one kind does not
  // move the date of the other.
  int64_t bossBattleOccurredDate = 0;
  OptionalText bossBattleOccurredDateText;
  int64_t freeBossBattleOccurredDate = 0;
  OptionalText freeBossBattleOccurredDateText;
  OptionalList<int32_t> collections, flags;
  int32_t lastUpdatedScore = 0;
  OptionalText createDateText, lastUpdateDateText;
};
using Ranking = PlayerTable<"Ranking", RankingEntry>;

/// A row for each ranking.
struct RankingRecordEntry : KvSystem::Record<RankingRecordEntry> {
  static std::span<const engine::Field> Fields();

  int32_t numFinalPoints = 0, numAcquiredPoints = 0, finalRank = 0, numEventShopItemPurchases = 0;
  // A lost match sets numConsecutiveWins back to 0, while maxConsecutiveWins keeps the peak: win,
  // win, loss, win leaves 1 and 2. The maximum therefore has to be updated before the streak is
  // cleared.
  int32_t maxConsecutiveWins = 0, numConsecutiveWins = 0;
  OptionalList<int32_t> numRandomMatchPlays, numRandomMatchWins;
  int32_t numBossBattlePlays = 0, numBossBattleWins = 0;
};
using RankingRecord = PlayerTable<"RankingRecord", RankingRecordEntry>;

/// A row for each event.
struct ScoreAttackEntry : KvSystem::Record<ScoreAttackEntry> {
  static std::span<const engine::Field> Fields();

  // The row goes by event, so the ranking needs a column; RankingEntry and RankingRecordEntry go
  // by ranking and are the place to look up this ID.
  int32_t participatedRankingID = 0;
  OptionalList<int32_t> flags;
  OptionalText createDateText, lastUpdateDateText;
};
using ScoreAttack = PlayerTable<"ScoreAttack", ScoreAttackEntry>;

/// Row 0.
struct ServerEntry : KvSystem::Record<ServerEntry> {
  static std::span<const engine::Field> Fields();

  // With a single row, only the position in the list tells one version from another, so elements
  // must not be reordered or removed from the middle.
  OptionalList<int32_t> versions;
};
using Server = PlayerTable<"Server", ServerEntry>;

/// A row for each item of a shop.
struct ShopEntry : KvSystem::Record<ShopEntry> {
  static std::span<const engine::Field> Fields();

  int32_t num = 0, total = 0;
  // Has to move along with whatever a reset clears: if it stays behind, the next check finds the
  // same reset still due.
  int64_t lastResetDate = 0;
  OptionalText lastResetDateText;
  bool brandNew = false, firstIntroduced = false;
  OptionalText createDateText, lastUpdateDateText;
};
using Shop = PlayerTable<"Shop", ShopEntry>;

/// Numbered.
struct ShopLogEntry : KvSystem::Record<ShopLogEntry> {
  static std::span<const engine::Field> Fields();

  // The row number is that of the log entry and not of the item, so several entries for one item
  // are several rows with the same shopItemID. ShopEntry has the one row for each item.
  int32_t shopItemID = 0, num = 0;
  int64_t createDate = 0;
  OptionalText createDateText;
};
using ShopLog = PlayerTable<"ShopLog", ShopLogEntry>;

/// A row for each stage. Every kind of stage has a table of this shape.
struct StageEntry : KvSystem::Record<StageEntry> {
  // Shared by the 36 tables from StageDayOfWeek to StageTutorial, so a column added here is added
  // to all of them. The name in the alias makes each table a type of its own, although their rows
  // are of one class; a row alone does not show to which table it belongs.
  static std::span<const engine::Field> Fields();

  // To stay the date of the first clear, it may be written only while it is 0; otherwise each
  // later win would move it. numWins is the column that goes on changing.
  int64_t firstClearDate = 0;
  OptionalText firstClearDateText;
  int64_t releaseDate = 0;
  OptionalText releaseDateText;
  int64_t unlockDate = 0;
  OptionalText unlockDateText;
  int32_t numGetCharacters = 0;
  // Texts alone: the moments at which characters were got cannot be compared as numbers.
  OptionalList<OptionalText> characterGetDateTexts;
  // Two levels with a twin of texts: clearAchievementDateTexts[i][j] is the moment of
  // clearAchievementDates[i][j]. The two have to agree in shape, down to the length of each inner
  // list.
  OptionalList<OptionalList<int64_t>> clearAchievementDates;
  OptionalList<OptionalList<OptionalText>> clearAchievementDateTexts;
  OptionalList<int32_t> clearSecretAchievementStageIDs;
  int32_t specialRewardID = 0, specialRewardCount = 0;
  int64_t specialRewardReceiveDate = 0;
  OptionalText specialRewardReceiveDateText;
  int32_t numWins = 0;
  int64_t boostDate = 0;
  OptionalText boostDateText, lastUpdateDateText;
};
using StageDayOfWeek = PlayerTable<"StageDayOfWeek", StageEntry>;
using StageEventNoDifficultyLv1 = PlayerTable<"StageEventNoDifficultyLv1", StageEntry>;
using StageVQ01Lv1 = PlayerTable<"StageVQ01Lv1", StageEntry>;
using StageVQ01Lv2 = PlayerTable<"StageVQ01Lv2", StageEntry>;
using StageVQ01Lv3 = PlayerTable<"StageVQ01Lv3", StageEntry>;
using StageVQ02Lv1 = PlayerTable<"StageVQ02Lv1", StageEntry>;
using StageVQ02Lv2 = PlayerTable<"StageVQ02Lv2", StageEntry>;
using StageVQ02Lv3 = PlayerTable<"StageVQ02Lv3", StageEntry>;
using StageVQ03Lv1 = PlayerTable<"StageVQ03Lv1", StageEntry>;
using StageVQ03Lv2 = PlayerTable<"StageVQ03Lv2", StageEntry>;
using StageVQ03Lv3 = PlayerTable<"StageVQ03Lv3", StageEntry>;
using StageVQ04Lv1 = PlayerTable<"StageVQ04Lv1", StageEntry>;
using StageVQ04Lv2 = PlayerTable<"StageVQ04Lv2", StageEntry>;
using StageVQ04Lv3 = PlayerTable<"StageVQ04Lv3", StageEntry>;
using StageVQ05Lv1 = PlayerTable<"StageVQ05Lv1", StageEntry>;
using StageVQ05Lv2 = PlayerTable<"StageVQ05Lv2", StageEntry>;
using StageVQ05Lv3 = PlayerTable<"StageVQ05Lv3", StageEntry>;
using StageVQ06Lv1 = PlayerTable<"StageVQ06Lv1", StageEntry>;
using StageVQ06Lv2 = PlayerTable<"StageVQ06Lv2", StageEntry>;
using StageVQ06Lv3 = PlayerTable<"StageVQ06Lv3", StageEntry>;
using StageVQ07Lv1 = PlayerTable<"StageVQ07Lv1", StageEntry>;
using StageVQ07Lv2 = PlayerTable<"StageVQ07Lv2", StageEntry>;
using StageVQ07Lv3 = PlayerTable<"StageVQ07Lv3", StageEntry>;
using StageVQ08Lv1 = PlayerTable<"StageVQ08Lv1", StageEntry>;
using StageVQ08Lv2 = PlayerTable<"StageVQ08Lv2", StageEntry>;
using StageVQ08Lv3 = PlayerTable<"StageVQ08Lv3", StageEntry>;
using StageVQ09Lv1 = PlayerTable<"StageVQ09Lv1", StageEntry>;
using StageVQ09Lv2 = PlayerTable<"StageVQ09Lv2", StageEntry>;
using StageVQ09Lv3 = PlayerTable<"StageVQ09Lv3", StageEntry>;
using StageMulti = PlayerTable<"StageMulti", StageEntry>;
using StagePickupLv1 = PlayerTable<"StagePickupLv1", StageEntry>;
using StagePickupLv2 = PlayerTable<"StagePickupLv2", StageEntry>;
using StagePickupLv3 = PlayerTable<"StagePickupLv3", StageEntry>;
using StageStrongEnemyLv1 = PlayerTable<"StageStrongEnemyLv1", StageEntry>;
using StageTrainingGroundLv1 = PlayerTable<"StageTrainingGroundLv1", StageEntry>;
using StageTutorial = PlayerTable<"StageTutorial", StageEntry>;

/// A row for each stamp.
struct StampEntry : KvSystem::Record<StampEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText createDateText;
};
using Stamp = PlayerTable<"Stamp", StampEntry>;

/// A row for each sticker.
struct StickerEntry : KvSystem::Record<StickerEntry> {
  static std::span<const engine::Field> Fields();

  bool brandNew = false;
  OptionalText createDateText;
};
using Sticker = PlayerTable<"Sticker", StickerEntry>;

/// A row for each tactics.
struct TacticsEntry : KvSystem::Record<TacticsEntry> {
  // FormationEntry, StickerEntry and TacticsEntry have the same two columns, but as separate
  // classes, so the compiler does not take a row of one for a row of another.
  static std::span<const engine::Field> Fields();

  bool brandNew = false;
  OptionalText createDateText;
};
using Tactics = PlayerTable<"Tactics", TacticsEntry>;

/// A row for each team, 0 to 9.
struct TeamEntry : KvSystem::Record<TeamEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText teamName;
  // Row 0 is a team like the others, so a team number of 0 cannot stand for no team.
  int32_t formationID = 0, tacticsID = 0, captainID = 0, coachID = 0, managerID = 0;
  OptionalList<int32_t> fieldPositionIndexs;
  // Moments instead of flags: choosing a team needs no change to the other rows, and a comparison
  // shows which was chosen last. With selectedDate at 100, 300 and 200 in rows 0, 1 and 2, it is
  // row 1. Neither date has a text beside it.
  int64_t selectedDate = 0, selectedHomeDate = 0;
  OptionalList<int32_t> memberIDs, homePositionIndexs;
  int32_t dioramaID = 0, bgID = 0;
  // 64-bit numbers of single pieces, where MultiBattleCharacterEntry has 32-bit equipmentIDs for
  // kinds. Two pieces of the same kind differ here, so one cannot be put in place of the other.
  OptionalList<OptionalList<int64_t>> equipmentUniqueIDs;
  OptionalText lastUpdateDateText;
};
using Team = PlayerTable<"Team", TeamEntry>;

/// Row 0.
struct TeamRecordEntry : KvSystem::Record<TeamRecordEntry> {
  static std::span<const engine::Field> Fields();

  int32_t maxPowers = 0;
  // The members with whom maxPowers was reached: the two have to be replaced together, just as
  // maxFanMemberIDs with maxFans. maxTrophies has no such list.
  OptionalList<int32_t> maxPowerMemberIDs;
  int32_t maxFans = 0;
  OptionalList<int32_t> maxFanMemberIDs;
  int32_t maxTrophies = 0;
};
using TeamRecord = PlayerTable<"TeamRecord", TeamRecordEntry>;

/// Row 0.
struct TitleEntry : KvSystem::Record<TitleEntry> {
  static std::span<const engine::Field> Fields();

  // engine::Flag is the element type where a list of yes or no is kept, here and in ClubEntry;
  // single values are plain bool.
  OptionalList<engine::Flag> initializes;
  OptionalList<int32_t> flags;
};
using Title = PlayerTable<"Title", TitleEntry>;

/// A row for each kind of match: the sums over all matches.
struct TotalBattleRecordEntry : KvSystem::Record<TotalBattleRecordEntry> {
  static std::span<const engine::Field> Fields();

  // Matches and soccer battles are tallied in separate sets of wins, loses, draws and retires, so
  // one event may have to be counted in both.
  int32_t numMatchWins = 0, numMatchLoses = 0, numMatchDraws = 0, numMatchRetires = 0, numSoccerBattleWins = 0;
  int32_t numSoccerBattleLoses = 0, numSoccerBattleDraws = 0, numSoccerBattleRetires = 0;
  OptionalList<int32_t> numUsedSpcialMoves, numUsedSpcialMovesOfIncarnation, numUsedSpcialMovesOfSoul;
  OptionalList<int32_t> numUsedSpcialMovesOfOverride;
  int32_t numUsedTactics = 0, numShootBlacks = 0, numShootChains = 0, numPasses = 0, numPassCombos = 0;
  // numScores is a list here but a single number in BestBattleRecordEntry and
  // DailyMissionRecordEntry, so its elements have to be chosen or added before they are compared
  // with those.
  OptionalList<int32_t> numScores, numUsedRecoveryItems;
  int32_t numSendStamps = 0;
};
using TotalBattleRecord = PlayerTable<"TotalBattleRecord", TotalBattleRecordEntry>;

/// A row for each item that opens a training ground.
struct TrainingGroundEntry : KvSystem::Record<TrainingGroundEntry> {
  static std::span<const engine::Field> Fields();

  int32_t freeChallenges = 0, paidChallenges = 0;
  // The row is found by the item, so the stages that it opened need a list of their own.
  OptionalList<int32_t> unlockStageIDs;
  int64_t lastChallengeDate = 0;
  OptionalText lastChallengeDateText;
  int64_t lastResetDate = 0;
  OptionalText lastResetDateText, lastUpdateDateText;
  bool firstWipePlayed = false;
};
using TrainingGround = PlayerTable<"TrainingGround", TrainingGroundEntry>;

/// A row for each kind of operation that must not run twice.
struct TransactionEntry : KvSystem::Record<TransactionEntry> {
  // The alias Transaction names a table; the StorableDaoTransaction that carries rows to the
  // backend is something else.
  static std::span<const engine::Field> Fields();

  // To guard against a second run, true has to be saved before the operation starts and false
  // after it has ended. After a break in between, the next load finds true and shows that the
  // operation may have been cut off; a flag written only at the end would not show it.
  bool processing = false;
  // One row for each kind, so the values of one operation at a time fit in: a second of the same
  // kind would overwrite them.
  OptionalList<int32_t> intValues, flags;
  OptionalText lastUpdateDateText;
};
using Transaction = PlayerTable<"Transaction", TransactionEntry>;

/// A row for each ranking; 0 are those of the stadium.
struct TrophyEntry : KvSystem::Record<TrophyEntry> {
  static std::span<const engine::Field> Fields();

  // Since row 0 is that of the stadium, a ranking ID left at its default of 0 would read and write
  // the stadium's trophies.
  int32_t num = 0, rank = 0, numLastWonTrophies = 0, numConsecutiveLosses = 0;
  OptionalText lastUpdateDateText;
};
using Trophy = PlayerTable<"Trophy", TrophyEntry>;

/// A row for each tutorial: a row means that it was cleared.
struct TutorialEntry : KvSystem::Record<TutorialEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText createDateText;
};
using Tutorial = PlayerTable<"Tutorial", TutorialEntry>;

/// Row 0: the heartbeat.
struct RegularlyUpdateEntry : KvSystem::Record<RegularlyUpdateEntry> {
  static std::span<const engine::Field> Fields();

  // PlayerDataRegularlyUpdate reads the clock once for this number and formats updateDateText from
  // it, so the two columns show the same second.
  int64_t updateDate = 0;
  OptionalText updateDateText;
};
using RegularlyUpdate = PlayerTable<"RegularlyUpdate", RegularlyUpdateEntry>;

}  // namespace T3K::PlayerData
