/*
 * Holds the content tables, the backend's catalogue, pages, scripts and maps against each other
 * and tells each contradiction as one line of text. A check takes no arguments and returns its
 * faults, an empty list when it finds none, so All can run them in a row and join the results. Raw
 * cells are read through ContentTable, while checks that need records as the game builds them keep
 * a LoadedTables, which fills Data and steps the world until loading ends. FindGiven is the common
 * ground for the checks that ask whether something can be had at all. LoadedTables sets a global
 * switch and resets it when it goes, so two of them must not overlap.
 */
#include "devtools/ContentChecks.h"

#include "assets/AssetInfo.h"
#include "assets/RsKinds.h"
#include "devtools/ContentTable.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Numbers.h"
#include "engine/Resources.h"
#include "engine/Texture.h"
#include "engine/Version.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/DataLoad.h"
#include "masterdata/Events.h"
#include "masterdata/Items.h"
#include "masterdata/Rankings.h"
#include "masterdata/Shops.h"
#include "masterdata/Stages.h"
#include "player/NewPlayer.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "screens/map/MapLayout.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>

namespace Orvane::ContentChecks {

using engine::Json;
using Faults = std::vector<std::string>;
using Level = Define::DifficultyLevel;

namespace {

// Where things come from

constexpr std::string_view THINGS[] = {"item_info",    "secret_book_info",    "equipment_info",         "coach_info",
                                       "manager_info", "tactics_info",        "formation_info",         "home_bg_info",
                                       "stamp_info",   "sticker_emblem_info", "sticker_character_info", "diorama_info"};
// Columns whose cells name something a player receives. They are compared with the column name
// without its index, so "REWARD_ID" covers "REWARD_ID[0]" and "REWARD_ID[1]" alike. A new kind of
// prize column has to be entered here, or what it gives counts as having no source.
constexpr std::string_view GIVING[] = {"REWARD_ID", "REWARD", "ITEM_ID", "DROP_ITEM_ID", "FIRST_REWARD", "COMPLETE_REWARD", "VICTORY_REWARD_ID",
                                       "LOSE_DROP_ITEM_ID", "DRAW_DROP_ITEM_ID", "LIMIT_BREAK_MAX_REWAR_ID"};
/// What rules give: trophies come with victories in the stadium.
constexpr int32_t BY_RULE[] = {Define::ITEM_ID_STADIUM_TROPHY};

/// Skills and ranks of characters cost things.
bool IsPriceList(const std::string& table) {
  return table.starts_with("character_skill") || table.starts_with("character_evolution");
}

// Gathers the numbers of everything that some place gives: by rule, as first belongings, through
// the prize columns of the tables, and in the catalogue. A cell that is no number goes in as -1,
// so the set may contain -1, and callers must not take a hit on it for a real item.
std::set<int32_t> FindGiven() {
  std::set<int32_t> given(std::begin(BY_RULE), std::end(BY_RULE));
  for (const int32_t ID : ListFirstBelongings()) given.insert(ID);
  for (const ContentTable& table : ContentTable::All()) {
    if (IsPriceList(table.name())) continue;
    for (size_t column = 0; column < table.columns().size(); ++column) {
      if (std::ranges::find(GIVING, BaseOf(table.columns()[column])) == std::end(GIVING)) continue;
      for (size_t row = 0; row < table.size(); ++row)
        given.insert(engine::ParseNumber<int32_t>(table.Get(row, column)).value_or(-1));
    }
  }
  // Looks at objects of the catalogue without regard to what they describe. An object without one
  // of the two members adds -1 for it.
  ForObjects(ReadCatalogue(), [&](const Json& object) {
    for (const char* name : {"value", "item_value"}) given.insert(static_cast<int32_t>(object[name].AsInteger(-1)));
  });
  // The backend counts some of them under numbers of its own.
  const ContentTable items("item_info");
  // Has to come after the catalogue has been read, because it translates what is already in the
  // set. If item 7 has the SERVER_UNIQUE_ID 42 and the catalogue gives 42, then 7 counts as given
  // too.
  for (size_t row = 0; row < items.size(); ++row)
    if (const int32_t currency = items.Number(row, "SERVER_UNIQUE_ID"); currency > 0 && given.contains(currency))
      given.insert(items.Number(row, "ID"));
  return given;
}

// Counts rows, not distinct numbers: contains adds 1 or 0 for each row, and an ID that stands in
// two of the tables counts twice.
int32_t CountGiven(const std::set<int32_t>& given, std::initializer_list<const char*> tables) {
  int32_t count = 0;
  for (const char* name : tables) {
    const ContentTable table(name);
    for (size_t row = 0; row < table.size(); ++row) count += given.contains(table.Number(row, "ID"));
  }
  return count;
}

}  // namespace

// Looks one step back only. A thing passes as soon as one place names it, and whether a player can
// get to that place is not asked here.
Faults EverythingHasASource() {
  Faults faults;
  const std::set<int32_t> given = FindGiven();
  for (const std::string_view name : THINGS) {
    const ContentTable table{std::string(name)};
    for (size_t row = 0; row < table.size(); ++row)
      if (!given.contains(table.Number(row, "ID")))
        faults.push_back(table.name() + ": nothing gives " + table.Get(row, "ID") + " " + table.Get(row, "NAME"));
  }
  return faults;
}

// Items with a SERVER_UNIQUE_ID above 0 are counted by the backend. A table that gives one must
// therefore name an achievement key from the catalogue, and the number in the table must equal the
// quantity there. After the prizes, key columns are looked through once more, whatever they pay.
Faults CountedPrizesHaveKeys() {
  Faults faults;
  std::set<int32_t> counted;
  const ContentTable items("item_info");
  for (size_t row = 0; row < items.size(); ++row)
    if (items.Number(row, "SERVER_UNIQUE_ID") > 0) counted.insert(items.Number(row, "ID"));
  std::map<std::string, int64_t> known;
  const Json catalogue = ReadCatalogue();
  // Of the items of an achievement, the quantity of the first is what counts here. If a key
  // appears twice, the later entry replaces the earlier one.
  for (const Json& achievement : catalogue["achievements"].Items())
    known[achievement["key"].AsText()] = achievement["items"][size_t{0}]["quantity"].AsInteger();
  for (const ContentTable& table : ContentTable::All()) {
    // What is paid in the shop for coins comes from the backend itself.
    if (IsPriceList(table.name()) || table.name() == "shop_item_" + engine::ToText(Define::SHOP_ID_REAL_MONEY) + "_info")
      continue;
    for (const std::string& column : table.columns()) {
      // Splits the column into name and index, so that the index can be put behind the names of
      // the sister columns. Without an index the place is empty and those names simply end there.
      const std::string_view base = BaseOf(column), place = std::string_view(column).substr(base.size());
      if (std::ranges::find(GIVING, base) == std::end(GIVING)) continue;
      // "REWARD_ID[1]" has its number in "REWARD_NUM[1]" and its key in "REWARD_ACHIEVEMENT_KEY[1]".
      const std::string prize(base.ends_with("_ID") ? base.substr(0, base.size() - 3) : base), at(place);
      for (size_t row = 0; row < table.size(); ++row) {
        if (!counted.contains(engine::ParseNumber<int32_t>(table.Get(row, column)).value_or(-1))) continue;
        const std::string gives = table.name() + ": " + table.Get(row, size_t{0}) + " gives " + table.Get(row, column);
        // The key is looked up under two names. For "ITEM_ID[0]" the prize is "ITEM", so
        // "ITEM_ACHIEVEMENT_KEY[0]" is asked first and, when that is empty, "ITEM_KEY[0]". A base
        // without "_ID", such as "REWARD", stays whole and leads to "REWARD_ACHIEVEMENT_KEY".
        const std::string& key = table.Get(row, prize + "_ACHIEVEMENT_KEY" + at);
        const auto given = known.find(key.empty() ? table.Get(row, prize + "_KEY" + at) : key);
        if (given == known.end()) faults.push_back(gives + " without a key that the backend knows");
        else if (given->second != table.Number(row, prize + "_NUM" + at)) faults.push_back(gives + " in another number than the backend");
      }
    }
    // A save that claims an unknown one is refused as a whole, whatever the prize is. Every other lap of a calendar has its own.
    for (const std::string& column : table.columns())
      if (const std::string_view base = BaseOf(column); base.ends_with("ACHIEVEMENT_KEY") || base == "REWARD_KEY")
        for (size_t row = 0; row < table.size(); ++row)
          if (const std::string& key = table.Get(row, column);
              !key.empty() && !(known.contains(engine::FormatText(key, 0)) && known.contains(engine::FormatText(key, 1))))
            faults.push_back(table.name() + ": " + table.Get(row, size_t{0}) + " claims " + key + ", which the backend does not know");
  }
  return faults;
}

// Finds asset lists in the Backend folder that the game does not ask for. It works in that
// direction only: a list that is asked for and is not there goes unreported.
Faults DownloadsAreAskedFor() {
  Faults faults;
  const std::string version = engine::ReadContentFile("Texts/version.txt").value_or("");
  std::set<std::string> asked{AssetList::GetFileName(engine::Version())};
  // The second line of the version file may name another version, whose list is then accepted as
  // well. With a missing file or a single line, only the list for the engine's version is
  // expected.
  if (const auto lines = RsText::DivideText(version); lines.size() > 1) asked.insert(AssetList::GetFileName(lines[1]));
  for (const std::string& path : engine::Files::List(engine::ContentFolder() + "Backend")) {
    // Cuts the folder off and everything from the first dot on, because the asked names are
    // compared without an ending.
    const std::string file = path.substr(path.rfind('/') + 1), name = file.substr(0, file.find('.'));
    if (name.starts_with("assetlist_") && !asked.contains(name))
      faults.push_back("Backend/" + file + ": this game asks for " + *asked.begin());
  }
  return faults;
}

// Missions

Faults MissionsCanBeDone() {
  using enum Define::MissionType;
  // The highest level anyone can reach is the greatest RELEASE_LEVEL in the first row of this
  // table. Further rows are not looked at.
  const ContentTable ranks("rarity_info");
  int32_t highestLevel = 0;
  for (const std::string& column : ranks.columns())
    if (BaseOf(column) == "RELEASE_LEVEL") highestLevel = std::max(highestLevel, ranks.Number(0, column));
  int32_t stars = 0, areas = 0;
  for (const ContentTable& table : ContentTable::All()) {
    // Stars and areas are counted on the first level alone, so the same stage on a harder level
    // does not raise the limit.
    if (table.name().starts_with("normal_stage") && table.name().ends_with("lv1_info"))
      for (size_t row = 0; row < table.size(); ++row) {
        // Each of the three places for a star adds one if it holds an ID above 0, so a stage
        // contributes between 0 and 3.
        for (const char* column : {"ACHIEVEMENT_ID[0]", "ACHIEVEMENT_ID[1]", "ACHIEVEMENT_ID[2]"})
          stars += table.Number(row, column) > 0;
        areas += table.Number(row, "CLEAR_FLAG") == 1;
      }
  }
  const std::set<int32_t> given = FindGiven();
  // The greatest number each type of mission can reach with this content. Types that are not
  // listed have no limit here and pass unchecked, so a new countable type needs a line of its own.
  const std::map<Define::MissionType, int32_t> most{
      {NumCoaches, CountGiven(given, {"coach_info"})}, {NumManagers, CountGiven(given, {"manager_info"})}, {NumTactics, CountGiven(given, {"tactics_info"})},
      {NumFormations, CountGiven(given, {"formation_info"})}, {NumStickers, CountGiven(given, {"sticker_emblem_info", "sticker_character_info"})},
      {NumSecretBookTypes, CountGiven(given, {"secret_book_info"})}, {NumAcquiredEquipmentTypes, CountGiven(given, {"equipment_info"})},
      {MaxCharacterLevel, highestLevel}, {CharacterLevel, highestLevel}, {NumTotalAchievementClears, stars}, {NumClearedAreas, areas},
      {NumCharacters, static_cast<int32_t>(ContentTable("character_name_info").size())},
  };
  Faults faults;
  // Wanting exactly the limit is fine. With 10 coaches to be had, a mission for 10 passes and one
  // for 11 is a fault.
  const auto expect = [&](const ContentTable& table, size_t row, int32_t wanted, int32_t limit) {
    if (wanted > limit)
      faults.push_back(table.name() + ": " + table.Get(row, "ID") + " wants " + engine::ToText(wanted) + ", and there are " +
                       engine::ToText(limit));
  };
  for (const ContentTable& table : ContentTable::All()) {
    if (table.name().find("mission") == std::string::npos) continue;
    for (size_t row = 0; row < table.size(); ++row) {
      for (const std::string& column : table.columns())
        if (BaseOf(column) == "MISSION_LEVEL") expect(table, row, table.Number(row, column), highestLevel);
      // The wanted number stands in the first parameter, except for CharacterLevel, which has it
      // in the second. A type that is missing from the map leaves the row alone.
      if (const auto limit = most.find(static_cast<Define::MissionType>(table.Number(row, "TYPE_ID"))); limit != most.end())
        expect(table, row, table.Number(row, limit->first == CharacterLevel ? "TYPE_PARAM[1]" : "TYPE_PARAM[0]"), limit->second);
    }
  }
  return faults;
}

// Rules of matches

namespace {

/// What a match allows, as its rows say it.
struct Allowed {
  // Holds values of Define::Prohibition, not row IDs of prohibition_info. Turns tells whether the
  // match has a count of turns that a star could refer to.
  std::set<int32_t> forbidden;
  bool bench = true, turns = false;
};

// Tells whether a star can be earned under these rules. Stars without a case pass, so one that
// depends on a ban has to be added here before the check can see it.
bool IsAllowed(Define::Achievement star, const Allowed& match) {
  using Ban = Define::Prohibition;
  // True when not a single ban of the list is in force. A star that needs several things therefore
  // falls with the first of them.
  const auto none = [&match](std::initializer_list<Ban> bans) {
    return std::ranges::none_of(bans, [&match](Ban ban) { return match.forbidden.contains(+ban); });
  };
  switch (star) {
    using enum Define::Achievement;
    case ClearBySpecifiedTurnRemaining:
    case EarnScoresBySpecifiedTurnRemaining: return match.turns;
    case CharacterChange: return match.bench && none({Ban::CharacterChange});
    case ActivateTacticsOfOffenseOfDefense:
    case ActivateTacticsFixedID: return none({Ban::Tactics});
    case SucceedPass: return none({Ban::Pass});
    // A fly pass is a pass too, so either ban rules it out, while a ban on FlyPass alone leaves
    // SucceedPass possible.
    case SucceedFlyPass: return none({Ban::Pass, Ban::FlyPass});
    case GetScoreOfPassCombo:
    case PerformComboShoot: return none({Ban::Pass, Ban::PassCombo, Ban::SpecialMoveAll});
    case SucceedTheSpecialMove:
    case SucceedTheAllSpecialMove:
    case SucceedShootBlock:
    case GetScoreOfShootChain:
    case PerformShootChain:
    case ClearWithShootSkill: return none({Ban::SpecialMoveAll});
    default: return true;
  }
}

/// What a thing on the pitch gives can be spent.
bool IsOfUse(Define::GimmickSkill gift, const Allowed& match) {
  using enum Define::GimmickSkill;
  // Finds the one ban that would make the gift worthless. Num stands for "no such ban", so gifts
  // that are not named here count as useful.
  const auto ban = gift == RecoveryTTP                                  ? Define::Prohibition::Tactics
                   : gift == RecoveryTP                                 ? Define::Prohibition::SpecialMoveAll
                   : gift == FlickShotGageUp || gift == AddPenguinGuard ? Define::Prohibition::OhajikiMode
                                                                        : Define::Prohibition::Num;
  // Under a ban on UseItem the answer is true for any gift, so nothing is reported for such a
  // match.
  return match.forbidden.contains(+Define::Prohibition::UseItem) || !match.forbidden.contains(+ban);
}

/// The row that has this text in that column, or one behind the last.
size_t FindRow(const ContentTable& table, std::string_view column, const std::string& text) {
  // Goes through the rows in order, so the first of several matches wins. Without a match the
  // result equals size(). Some callers compare it with size() and others hand it straight to Get
  // or Number, which therefore have to bear a row behind the end.
  size_t row = 0;
  while (row < table.size() && table.Get(row, column) != text) ++row;
  return row;
}

}  // namespace

// Works out for each stage what its match allows, then tests its stars and the things its form
// lays on the pitch against that. The forms met on the way are noted in played, and those left
// over at the end are reported as never used.
Faults MatchesKeepTheirRules() {
  const ContentTable stars("achievement_info"), forms("form_match_info"), bans("prohibition_info"), lists("gimmick_list_info"),
      things("gimmick_info");
  Faults faults;
  std::set<size_t> played;
  for (const ContentTable& table : ContentTable::All()) {
    if (table.name().find("stage") == std::string::npos) continue;
    // Harder levels are played by the rules of the first.
    const size_t level = table.name().find("_lv");
    // A table "x_lv3_info" leads to "x_lv1_info", and a name without "_lv" leads to itself. The
    // row there is found by ID, not by position.
    const ContentTable first(level == std::string::npos ? table.name() : table.name().substr(0, level) + "_lv1_info");
    for (size_t row = 0; row < table.size(); ++row) {
      const std::string& ID = table.Get(row, "ID");
      const size_t rules = FindRow(first, "ID", ID), form = FindRow(forms, "NAME", first.Get(rules, "FORM_MATCH"));
      played.insert(form);
      Allowed match;
      match.bench = forms.Number(form, "TYPE") != +Define::FormMatchType::SoccerBattle;
      const auto aim = static_cast<Define::VictoryCondition>(first.Number(rules, "VICTORY_CONDITION"));
      // Two of the aims bring a count of turns with them. Without an aim, the form decides: its
      // first half must have more than 0 turns. Other aims leave turns false, and stars about
      // remaining turns are then faults.
      match.turns = aim == Define::VictoryCondition::PreemptScoreInTurn || aim == Define::VictoryCondition::NotScored ||
                    (aim == Define::VictoryCondition::None && forms.Number(form, "FIRST_HALF_TIME_TURN_COUNT") > 0);
      // A stage names rows of prohibition_info, and the TYPE of that row is what goes into the
      // set. This has to be finished for all columns before the first star is tested, since a ban
      // may stand behind it in the row.
      for (const std::string& column : table.columns())
        if (BaseOf(column) == "PROHIBITION_ID") match.forbidden.insert(bans.Number(FindRow(bans, "ID", table.Get(row, column)), "TYPE"));
      for (const std::string& column : table.columns()) {
        if (BaseOf(column) != "ACHIEVEMENT_ID") continue;
        // An ID that is not in achievement_info, such as that of an empty place, gives a row
        // behind the end and is passed over without a fault.
        const size_t star = FindRow(stars, "ID", table.Get(row, column));
        if (star < stars.size() && !IsAllowed(static_cast<Define::Achievement>(stars.Number(star, "TYPE")), match))
          faults.push_back(table.name() + ": " + ID + " asks for the star " + stars.Get(star, "ID") + ", which its rules forbid");
      }
      // What lies on the pitch hangs on the form, not on the stage. The same list is thus tested
      // again for each stage that uses the form, because the bans may differ.
      const size_t laid = FindRow(lists, "ID", forms.Get(form, "GIMMICK_LIST_ID"));
      for (const std::string& column : lists.columns()) {
        if (BaseOf(column) != "GIMMICK_ID") continue;
        const size_t thing = FindRow(things, "ID", lists.Get(laid, column));
        if (thing < things.size() && !IsOfUse(static_cast<Define::GimmickSkill>(things.Number(thing, "SKILL")), match))
          faults.push_back(table.name() + ": " + ID + " lays " + things.Get(thing, "ID") + ", which is of no use by its rules");
      }
    }
  }
  // What only it lays on the pitch would never be seen.
  for (size_t form = 0; form < forms.size(); ++form)
    if (!played.contains(form)) faults.push_back("form_match_info: no match is a " + forms.Get(form, "NAME"));
  return faults;
}

// Powers

namespace {

/// The master data, loaded as the game loads it.
class LoadedTables {
 public:
  // Loads the important and the common group under a task of its own and returns when loading has
  // ended or Wait has given up. The switch is set before the first load, so that it already holds
  // for whatever is built while reading.
  LoadedTables() : f_owner(TaskManager::GetInstance()->Add(MakeTask<Task>())) {
    CharacterStatus::totalParamAutoCalculated = true;
    Data::CreateInstance();
    Data::SetOwner(f_owner.get());
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    Wait();
  }
  // Sets the switch to false, not to what it was before. A second LoadedTables that is still alive
  // would lose it, so each check keeps its own and lets it go before the next begins.
  ~LoadedTables() {
    CharacterStatus::totalParamAutoCalculated = false;
    f_owner->Exit();
  }
  // A copy would share the task, and its destructor would end that task and reset the switch while
  // the first is still in use.
  LoadedTables(const LoadedTables&) = delete;

  /// What a shop sells, with its prices as the game reads them.
  const RecordList<ShopItemInfo>& GetGoods(int32_t shopID) const {
    // Loads the shop on demand and waits. A shop without a list gets one shared empty list, so
    // callers can loop over the result without testing for null.
    Data::LoadGroupOfShopItem({&shopID, 1}, {});
    Wait();
    static const RecordList<ShopItemInfo> none;
    const auto* goods = Data::GetShopItemInfoList(shopID);
    return goods != nullptr ? *goods : none;
  }

  // Gives the strength of the enemy team, or 0 when the stage has none. The team's group is loaded
  // first, and enemyTeamInfo is tested only after the wait, so that teams which arrive with the
  // load are seen.
  int32_t GetPower(const StageInfo& stage, int32_t areaID) const {
    Data::LoadGroupOfTeam(stage.category, areaID);
    Wait();
    return stage.enemyTeamInfo == nullptr
               ? 0
               : TeamParam(TeamParam::Owner::Enemy, &stage).CalcTeamPower(TeamParam::MemberCategory::All, true);
  }

 private:
  static void Wait() {
    // Loading goes on while the world steps, so waiting means stepping. After 3000 steps it
    // returns even if loading has not ended, which keeps a stuck load from hanging the checks.
    // Callers then work with what is there.
    for (int32_t frames = 0; Data::IsLoading() && frames < 3000; ++frames) engine::World::Current().Step(1, 1);
  }

  engine::Ref<Task> f_owner;
};

}  // namespace

Faults TablesCanBeRead() {
  // Has to stand first: the lists of rankings, schedules and shops below come from Data and are
  // needed to know what else to read.
  const LoadedTables loaded;
  // Reads the files once and keys them by path without ".bytes". A table whose file cannot be read
  // is left out here.
  TableLoad::Files files;
  for (const ContentTable& table : ContentTable::All())
    if (const auto made = engine::ReadContentFile("Excels/" + table.name() + ".bytes"))
      files.emplace("Excels/" + table.name(), SheetEx::Bytes(made->begin(), made->end()));
  std::set<std::string> faults;
  // Reads one group from these files in a pass of its own and collects the faults. As they go into
  // a set, a table that belongs to several groups tells the same fault once, and the result comes
  // out sorted.
  const auto read = [&](DataGroup group, std::vector<int32_t> options = {}, Define::ShopType shopType = {}) {
    DataPass pass;
    pass.group = group, pass.options = std::move(options), pass.shopType = shopType, pass.load.files = files;
    pass.Read();
    faults.insert(pass.load.faults.begin(), pass.load.faults.end());
  };
  // Relies on the order of DataGroup: a group added between these two is read without further
  // work, one behind TeamStrongEnemy is not. TeamRankingBoss is left out because it needs options,
  // which the next loop supplies for each ranking.
  for (int32_t group = +DataGroup::Important; group <= +DataGroup::TeamStrongEnemy; ++group)
    if (group != +DataGroup::TeamRankingBoss) read(static_cast<DataGroup>(group));
  for (const RankingInfo* ranking : Data::GetRankingInfoList()) read(DataGroup::TeamRankingBoss, {ranking->ID, 1, ranking->rivalTeamID});
  for (const EventMissionScheduleInfo* schedule : Data::GetEventMissionScheduleInfoList())
    read(schedule->hide ? DataGroup::ProvisionalMission : DataGroup::EventMission, {schedule->eventID});
  for (const ShopInfo* shop : Data::GetShopInfoList(true, 0)) read(DataGroup::ShopItem, {shop->ID}, shop->type);
  return {faults.begin(), faults.end()};
}

// Compares told powers with calculated ones, then the borders for the chances, then the rise of
// power within each area. The borders are walked by number and each is held against the one
// before, so these ParamType values must follow one another without a gap.
Faults PowersAreTold() {
  // Both are shares of a calculated power. A team with 1000 may be told as 800 to 1200, and after
  // a team with 1000 the next may have up to 1250.
  constexpr double TOLD = 0.2, STEP = 1.25;
  Faults faults;
  const LoadedTables tables;
  const ContentTable days("day_of_week_stage_info");
  for (size_t row = 0; row < days.size(); ++row) {
    const StageInfo* stage = Data::GetStageInfo(days.Number(row, "ID"), Level::Lv1);
    // A stage that Data does not know counts with power 0. The tolerance is then 0 as well, so any
    // told power other than 0 becomes a fault.
    const int32_t told = days.Number(row, "TEAM_POWER"), power = stage != nullptr ? tables.GetPower(*stage, -1) : 0;
    if (std::abs(told - power) > power * TOLD)
      faults.push_back(days.name() + ": " + days.Get(row, "ID") + " tells " + engine::ToText(told) + " of a team with " +
                       engine::ToText(power));
  }
  // The sheet of a match tells the chances, from the greatest lead down.
  for (int32_t border = +Define::ParamType::WinRatePowerDifference2; border <= +Define::ParamType::WinRatePowerDifference6;
       ++border)
    if (Data::GetDefineParam(Define::ParamType(border)) >= Data::GetDefineParam(Define::ParamType(border - 1)))
      faults.push_back("define_param_info: " + engine::ToText(border) + " asks for no smaller lead than the one before");
  for (const AreaInfo* area : Data::GetAreaInfoList(true, 0))
    for (const Level level : {Level::Lv1, Level::Lv2, Level::Lv3}) {
      const auto* stages = area->GetStageInfoList(level);
      // Starts anew for each area and level, so the first team of a level has nothing to be
      // measured against.
      int32_t strongest = 0;
      for (const StageInfo* stage : stages != nullptr ? *stages : RecordList<StageInfo>()) {
        const int32_t power = stage->enemyTeamID > 0 ? tables.GetPower(*stage, area->ID) : 0;
        if (strongest > 0 && power > strongest * STEP)
          faults.push_back(area->name + ", " + stage->name + ": a team with " + engine::ToText(power) + " after one with " +
                           engine::ToText(strongest));
        // Keeps the maximum, not the last power. After 1000 and 700 a team with 1200 passes, since
        // the border stays at 1250, and one with 1300 is a fault. Stages without an enemy have 0
        // and change nothing.
        strongest = std::max(strongest, power);
      }
    }
  return faults;
}

// Holds each level against the one below it, 2 against 1 and 3 against 2. Just the stages that
// cost more are judged: if the cost goes from 10 to 12 while ADD_EXP stays at 50, that is a fault,
// and 51 would do.
Faults HarderLevelsBringMore() {
  Faults faults;
  for (const ContentTable& table : ContentTable::All())
    for (const auto& [level, below] : {std::pair("_lv2_info", "_lv1_info"), std::pair("_lv3_info", "_lv2_info")}) {
      const std::string_view name = table.name();
      if (name.find("_stage") == name.npos || !name.ends_with(level)) continue;
      const ContentTable easier(std::string(name.substr(0, name.size() - std::string_view(level).size())) + below);
      // Rows are paired by position, so both tables must list their stages in the same order. Rows
      // that only the longer table has are not compared.
      for (size_t row = 0; row < std::min(table.size(), easier.size()); ++row)
        if (table.Number(row, "COST") > easier.Number(row, "COST") && table.Number(row, "ADD_EXP") <= easier.Number(row, "ADD_EXP"))
          faults.push_back(table.name() + ": " + table.Get(row, "ID") + " costs more than on the level below and brings no more");
    }
  return faults;
}

// Goods

Faults GoodsCanBeBought() {
  Faults faults;
  // Comes from the raw tables and the catalogue, whereas the goods below are records from Data.
  // The two meet in the item numbers.
  const std::set<int32_t> given = FindGiven();
  const LoadedTables tables;
  const ContentTable shops("shop_info");
  for (size_t row = 0; row < shops.size(); ++row) {
    const auto& goods = tables.GetGoods(shops.Number(row, "ID"));
    const std::string shop = shops.Get(row, "NAME");
    if (goods.empty()) faults.push_back(shop + ": nothing is sold there");
    for (const ShopItemInfo* item : goods) {
      // Goods for real money are not paid with an item, so there is no source to look for.
      if (item->moneyType == Define::MoneyType::RealMoney) continue;
      const std::string thing = shop + ": " + engine::ToText(item->ID) + " " + item->name;
      // The test for 0 and below comes before the look into the set, because FindGiven may have
      // put -1 there and such a price would pass. The price is tested apart, so one item can bring
      // two faults.
      if (item->moneyID <= 0) faults.push_back(thing + " costs something that does not exist");
      else if (!given.contains(item->moneyID)) faults.push_back(thing + " costs " + engine::ToText(item->moneyID) + ", which nothing gives");
      if (item->price <= 0) faults.push_back(thing + " has no price");
    }
  }
  return faults;
}

// Pitches, pages and draws

Faults StagesHavePitches() {
  constexpr int32_t FIRST_STAGE = 100'000'000;
  Faults faults;
  for (const ContentTable& table : ContentTable::All()) {
    // The name is tested in the condition of the loop, so tables without "_stage" end it at once.
    // Rows with an ID below FIRST_STAGE need no list.
    for (size_t row = 0; row < table.size() && table.name().find("_stage") != std::string::npos; ++row)
      if (const std::string& ID = table.Get(row, "ID");
          table.Number(row, "ID") >= FIRST_STAGE && !engine::ExistsContentFile("Texts/Gimmicks/" + ID + ".csv"))
        faults.push_back(table.name() + ": no list of what lies on the pitch of " + ID);
  }
  return faults;
}

// Matches the stages of each area with the places on its map by number. Only the first level is
// looked at, and places that no stage uses are not reported.
Faults StagesStandOnMaps() {
  Faults faults;
  const LoadedTables loaded;
  for (const AreaInfo* area : Data::GetAreaInfoList(true, 0)) {
    // A missing map is read as empty bytes and does not stop the check.
    const std::string map = "Binaries/Maps/" + engine::ToText(area->ID), file = engine::ReadContentFile(map + ".bytes").value_or("");
    std::set<std::string> places;
    for (const MapLayout::Place& place : MapLayout::Read(SheetEx::Bytes(file.begin(), file.end())).stages) places.insert(place.name);
    // Each stage takes its place out of the set, so that no two can share one. If two stages have
    // the number 3 and the map has one place "3", the first takes it and the second is reported.
    const auto* stages = area->GetStageInfoList(Level::Lv1);
    for (const StageInfo* stage : stages != nullptr ? *stages : RecordList<StageInfo>())
      if (places.erase(engine::ToText(stage->number)) == 0)
        faults.push_back(map + ".map: no place of its own for " + engine::ToText(stage->ID) + " " + stage->name + ", number " + engine::ToText(stage->number));
  }
  return faults;
}

// Works in two directions: each template that url_info names needs a text in the catalogue that is
// not empty, and each picture that a page of the catalogue shows must load as a texture.
Faults PagesExist() {
  Faults faults;
  const Json catalogue = ReadCatalogue();
  const ContentTable pages("url_info");
  for (size_t row = 0; row < pages.size(); ++row)
    if (const std::string& name = pages.Get(row, "TEMPLATE_NAME"); catalogue["pages"][name].AsText().empty())
      faults.push_back("Catalogue.data.json: no page " + name);
  for (const engine::JsonMember& page : catalogue["pages"].Members()) {
    // The piece before the first "![" holds no picture, which is why the loop starts at 1. "Hi
    // ![a] and ![b]" falls into "Hi ", "a] and " and "b]", and cutting at the bracket leaves a and
    // b.
    const auto pieces = engine::Split(page.value.AsText(), "![");
    for (size_t i = 1; i < pieces.size(); ++i)
      if (const std::string picture(pieces[i].substr(0, pieces[i].find(']'))); !engine::Resources::Get().Load<engine::Texture>(picture))
        faults.push_back("page " + std::string(page.name) + ": no picture " + picture);
  }
  return faults;
}

// Whatever pages and scripts put in quotes must be found somewhere as a name, either in a menu
// layout or as the whole content of a table cell. Case and spaces count, since texts are compared
// as they are.
Faults QuotedNamesExist() {
  // Hands each file of a folder to act, with its name without the path. A file that cannot be read
  // arrives as empty text.
  const auto read = [](const char* folder, const std::function<void(const std::string& file, std::string_view text)>& act) {
    for (const std::string& file : engine::Files::List(engine::ContentFolder() + folder))
      act(file.substr(file.rfind('/') + 1), engine::Files::ReadText(file).value_or(""));
  };
  constexpr std::string_view QUOTE = "\"";
  // The comparison with std::less<> lets contains take a string_view without making a string of it
  // first.
  std::set<std::string, std::less<>> names;
  // Takes the pieces inside and outside the quotes of a layout alike, so the set is wider than the
  // names alone.
  read("MenuPrefabs", [&](const std::string&, std::string_view layout) {
    for (const std::string_view piece : engine::Split(layout, QUOTE)) names.emplace(piece);
  });
  for (const ContentTable& table : ContentTable::All())
    for (size_t row = 0; row < table.size(); ++row)
      for (size_t column = 0; column < table.columns().size(); ++column) names.insert(table.Get(row, column));
  Faults faults;
  const auto check = [&](std::string_view text, const std::string& where) {
    const auto pieces = engine::Split(text, QUOTE);
    // Splitting at the quotes leaves the quoted text at the odd places: 'Open "Shop" now' gives
    // "Open ", "Shop" and " now", and only number 1 is looked up.
    for (size_t quoted = 1; quoted < pieces.size(); quoted += 2)
      if (!names.contains(pieces[quoted])) faults.push_back(where + ": nothing is called " + std::string(pieces[quoted]));
  };
  const Json catalogue = ReadCatalogue();
  for (const engine::JsonMember& page : catalogue["pages"].Members()) check(page.value.AsText(), "page " + std::string(page.name));
  // Scripts are checked line by line, so a single quote mark without a partner cannot shift the
  // pairs of the lines after it. Lines that do not begin with two spaces are skipped.
  read("Binaries/Scripts", [&](const std::string& file, std::string_view script) {
    for (const std::string_view line : engine::Split(script, "\n"))
      if (line.starts_with("  ")) check(line, file);
  });
  return faults;
}

// Compares the weights in each sheet of a draw with the probabilities in the catalogue. Weights
// and probabilities have different scales, so their proportions are compared, not the numbers
// themselves.
Faults OddsTellTheTruth() {
  constexpr std::string_view SHEET = "Gachas/gacha_info_";
  constexpr double NEAR = 0.01;
  Faults faults;
  const Json catalogue = ReadCatalogue();
  // What a draw tells is the odds of the first of its sets.
  const auto findOdds = [&](int32_t gachaID) {
    // The way leads from the product with this label to the name of its first set, and from there
    // to the set's items. An empty map means that no product with such a set was found, which the
    // caller reports as a draw that nobody sells.
    std::map<int32_t, double> odds;
    for (const Json& product : catalogue["products"].Items()) {
      if (product["label"].AsInteger() != gachaID || product["item_sets"].Size() == 0) continue;
      for (const Json& set : catalogue["itemSets"].Items())
        if (set["name"] == product["item_sets"][size_t{0}])
          for (const Json& item : set["items"].Items())
            odds[static_cast<int32_t>(item["value"].AsInteger())] = item["probability"].AsNumber();
    }
    return odds;
  };
  for (const ContentTable& table : ContentTable::All()) {
    if (!table.name().starts_with(SHEET)) continue;
    const int32_t gachaID = engine::ParseNumber<int32_t>(std::string_view(table.name()).substr(SHEET.size())).value_or(-1);
    // The page to compare with is the draw that ends in 1 within the same ten: 123 leads to 121.
    const auto odds = findOdds(gachaID), page = findOdds(gachaID - gachaID % 10 + 1);
    const auto oddsOf = [](const std::map<int32_t, double>& all, int32_t ID) { return all.contains(ID) ? all.at(ID) : 0; };
    if (odds.empty()) faults.push_back(table.name() + ": nobody sells it");
    double scale = 0;
    for (size_t row = 0; row < table.size(); ++row) {
      const int32_t ID = table.Number(row, "ID");
      const double weight = table.Number(row, "WEIGHT"), chance = oddsOf(odds, ID);
      // The first sets of a beginner's draw differ, and the sheet lists them all.
      if (chance == 0) continue;
      // The first row with a chance fixes the scale. A weight of 300 at 0.03 makes it 10000, so a
      // row at 0.01 should weigh 100. With NEAR, 101 still passes and 102 does not. If that first
      // row is the wrong one, the faults show up at the others.
      if (scale == 0) scale = weight / chance;
      if (std::abs(weight - chance * scale) > weight * NEAR)
        faults.push_back(table.name() + ": " + table.Get(row, "ID") + " has a weight that its chance has not");
      // A row marked as increased must have a greater chance than on the page, where an item that
      // is missing counts as 0. A draw that ends in 1 is its own page, so a mark there is reported
      // whenever the row gets this far.
      if (!table.Get(row, "INCREASE").empty() && chance <= oddsOf(page, ID))
        faults.push_back(table.name() + ": " + table.Get(row, "ID") + " comes no more often than elsewhere");
    }
  }
  // A balloon promises a rank, and the page of odds tells who may come then.
  const ContentTable steps("Gachas/gacha_step_up_detail_info");
  for (size_t row = 0; row < steps.size(); ++row)
    if (!steps.Get(row, "GUIDE_TYPE").empty() && steps.Get(row, "OPTION_TYPE").empty())
      faults.push_back(steps.name() + ": " + steps.Get(row, "ID") + " promises a rank and tells no odds of it");
  return faults;
}

Faults EquipmentExplainsItself() {
  Faults faults;
  // Maps the ID of a character, kept as text, to the full name, which the text of a piece must
  // contain further down.
  std::map<std::string, std::string> people;
  for (const ContentTable& table : ContentTable::All())
    if (table.name().starts_with("character_base_"))
      for (size_t row = 0; row < table.size(); ++row) people[table.Get(row, "ID")] = table.Get(row, "FULL_NAME");
  const ContentTable pieces("equipment_info");
  for (size_t row = 0; row < pieces.size(); ++row) {
    const std::string &detail = pieces.Get(row, "DETAIL"), piece = pieces.name() + ": " + pieces.Get(row, "NAME");
    const int32_t level = pieces.Number(row, "EQUIPMENT_CONDITION_LEVEL");
    // The text needs this placeholder as the spot for the value. Level 1 is no condition worth
    // telling, so only higher levels have to appear, written as "level 5".
    if (detail.find("${0}") == detail.npos) faults.push_back(piece + " does not tell what it gives");
    if (level > 1 && detail.find("level " + engine::ToText(level)) == detail.npos)
      faults.push_back(piece + " does not tell that it takes level " + engine::ToText(level));
    // Values stay as they were at the kick-off. Contests look at what is worn whenever a goal has fallen.
    for (int32_t effect = 0; effect < EquipmentInfo::EQUIPMENT_EFFECT_NUM; ++effect) {
      using Condition = Define::EquipmentEffectSpecialCondition;
      // Builds the name of the column for this effect, for example "EQUIPMENT_EFFECT_TYPE[2]" for
      // the third.
      const auto of = [&](std::string_view column) { return pieces.Number(row, engine::FormatText("{0}[{1}]", column, effect)); };
      // The comparison below relies on the order of EquipmentEffectType: what stands before
      // SpecialMoveSuccessRate is taken as a value fixed at the kick-off. A new type has to be put
      // on the right side of it.
      const auto condition = static_cast<Condition>(of("EQUIPMENT_EFFECT_SPECIAL_CONDITION"));
      if ((condition == Condition::ScoreDifferenceOfWinner || condition == Condition::ScoreDifferenceOfLoser) &&
          of("EQUIPMENT_EFFECT_TYPE") < +Define::EquipmentEffectType::SpecialMoveSuccessRate)
        faults.push_back(piece + " looks at the score for what no goal changes");
    }
    // The owners are looked at only when the condition is about a character. For other kinds the
    // same columns are not read as IDs of people.
    if (pieces.Number(row, "EQUIPMENT_CONDITION_OHTER_TYPE") != +Define::EquipmentConditionOhterType::CharacterID) continue;
    // Whoever wears it counts as a person, in all versions.
    for (const std::string& column : pieces.columns()) {
      const std::string& owner = pieces.Get(row, column);
      // Parameters may be left empty, and those name nobody.
      if (!column.starts_with("EQUIPMENT_CONDITION_OTHER_PARAM") || owner.empty()) continue;
      if (const auto person = people.find(owner); person == people.end()) faults.push_back(piece + " is for " + owner + ", who is nobody");
      else if (detail.find(person->second) == detail.npos) faults.push_back(piece + " does not tell that it is for " + person->second);
    }
  }
  return faults;
}

Faults TeamNamesFitCards() {
  Faults faults;
  const auto check = [&faults](const std::string& place, const std::string& name) {
    // A name with exactly TEAM_NAME_MAX units still fits.
    if (engine::CountUnits(name) > Define::TEAM_NAME_MAX)
      faults.push_back(engine::FormatText("{0}: \"{1}\" has more than {2} letters", place, name, Define::TEAM_NAME_MAX));
  };
  // A file that is missing or cannot be parsed becomes an empty value, so the loop over the
  // neighbours finds nothing and the tables are still checked.
  const auto people = Json::Parse(engine::ReadContentFile("Backend/Neighbours.data.json").value_or("")).value_or(Json());
  for (const Json& neighbour : people["neighbours"].Items()) check("Neighbours", neighbour["team"].AsText());
  // In the tables, only teams with a PLAYER_NAME are held to the limit.
  for (const ContentTable& table : ContentTable::All())
    for (size_t row = 0; table.name().starts_with("team_") && row < table.size(); ++row)
      if (!table.Get(row, "PLAYER_NAME").empty()) check(table.name(), table.Get(row, "NAME"));
  return faults;
}

// Runs the checks one after another and joins their faults in the order of this list. A check that
// is not entered here is not run by All, and a new one must have the same signature, since the
// list is one of function pointers.
Faults All() {
  Faults faults;
  for (const auto check : {EverythingHasASource, CountedPrizesHaveKeys, NumbersLeadSomewhere, CatalogueHolds, TablesCanBeRead, DownloadsAreAskedFor, MissionsCanBeDone, MissionsAreCounted, MatchesKeepTheirRules, PowersAreTold, HarderLevelsBringMore, GoodsCanBeBought,
                           StagesHavePitches, StagesStandOnMaps, PagesExist, QuotedNamesExist, TextsExist, TextsOnce, TextsWhole, TextsFilled, OddsTellTheTruth,
                           EquipmentExplainsItself, TeamNamesFitCards, FeaturesHaveExamples, KindsExist, SoundsExist, LayoutsExist, ControlsExist, SignalsAreSent, TextsFit, TextsStandFree,
                           TextsCanBeSeen})
    std::ranges::move(check(), std::back_inserter(faults));
  return faults;
}

}  // namespace Orvane::ContentChecks
