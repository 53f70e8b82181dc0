// What names something elsewhere: the numbers and names in the tables, and those of the backend.
#include "devtools/ContentChecks.h"
#include "devtools/ContentTable.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "masterdata/TimeText.h"
#include "repository/DaoFactory.h"

#include <algorithm>
#include <functional>
#include <set>

namespace Orvane::ContentChecks {

using engine::Json;
using Faults = std::vector<std::string>;

namespace {

// NO_LIMIT is itself long enough to be looked up, so it has to be put among the known numbers by
// hand.
constexpr int32_t FIRST_NUMBER = 100'000'000, NO_LIMIT = 999'999'999;  // shorter ones count and measure as well

/// What is too short to tell by itself where it leads: its column does.
struct Link {
  // Compared with what BaseOf makes of a column's name, not with the full name.
  std::string_view column;
  std::string_view home;  // a table, the beginning of several ("gacha_"), or a column that all such tables have
  // The column of the home whose cells are the values that may be named.
  std::string_view key = "ID";
  bool needed = false;       // nobody could play without one
  std::string_view of = {};  // only in tables that begin so
};
// Each entry is followed on its own, so a column whose meaning depends on the table stands here
// more than once, told apart by the beginning of the table's name. VOICE_SET_ID leads to
// character_voice_info from the character_base_ tables, but to announcer_voice_info from
// announcer_info. If two entries covered the same cell, it would have to satisfy both.
constexpr Link LINKS[] = {
    // A match
    {"FIELD_ID", "field_info", "ID", true},
    {"FORM_MATCH", "form_match_info", "NAME", true},
    {"COM_ID", "com_info", "ID", true},
    {"BALL_ID", "ball_info", "ID", true},
    {"PLACE_ID", "place_info"},
    {"FIELD_SHADOW_ID", "field_shadow_info"},
    {"ANNOUNCER_ID", "announcer_info"},
    {"GIMMICK_LIST_ID", "gimmick_list_info"},
    {"SP_ITEM_LIST_ID", "separate_item_list_info"},
    {"SOUND_SET", "sound_set_info"},
    // Teams
    {"ENEMY_TEAM_ID", "PLAYER_NAME"},
    {"MY_TEAM_ID", "PLAYER_NAME"},
    {"TEAM_ID", "PLAYER_NAME"},
    {"DUMMY_TEAM", "PLAYER_NAME"},
    {"RIVAL_TEAM_ID", "team_ranking_boss_info", "RIVAL_TEAM_ID"},
    {"TEAM_COLOR", "team_color_info"},
    // Stages
    {"PROHIBITION_ID", "prohibition_info"},
    {"PARTICIPATION", "participation_info"},
    {"ACHIEVEMENT_ID", "achievement_info"},
    {"SECRET_CONDITION", "achievement_info"},
    {"SPECIAL_REWARD_ID", "special_reward_info"},
    {"CONDITION_ID", "special_reward_condition_info"},
    {"SEARCH_NAME", "data_battle_serach_info", "NAME"},
    {"TERMS_SET", "score_attack_type_info_set"},
    {"SCORE_ATTACK_TYPE_ID", "score_attack_type_info"},
    {"ENTRY_CONDITION_SET", "mini_convention_entry_info_set"},
    {"MINI_CONVENTION_TYPE_ID", "mini_convention_entry_info"},
    // Figures and people
    {"ID", "character_figure_", "ID", true, "character_base_"},
    {"SIZE_TYPE", "character_size_info", "SIZE_TYPE", true},
    {"UNIFORM_ID", "character_uniform_info", "ID", true},
    {"BODY_MODEL_ID", "character_body_model_info", "ID", true},
    {"ANIMATION_ID", "character_animation_info"},
    {"SIGN_ID", "sign_info"},
    {"ACCESSORIES", "accessories_info", "NAME"},
    {"RARITY", "rarity_info", "RARITY", false, "character_"},
    {"RARITY", "rarity_info", "RARITY", false, "fixed_character_"},
    {"GROWTH_BASE", "growth_base_info", "NAME", true},
    {"PHYSICS", "character_physics_info", "NAME", true},
    {"WEIGHT", "character_weight_info", "NAME", true, "character_base_"},
    {"AFFLIATION_NO", "affiliation_info", "NO"},
    {"AFFILIATION_ID", "affiliation_info", "NO"},
    {"EXP_ADD_AFFILIATION", "affiliation_info", "NO"},
    {"SCHOOL_NO", "school_info", "NO"},
    {"VOICE_SET_ID", "character_voice_info", "ID", false, "character_base_"},
    {"VOICE_SET_ID", "announcer_voice_info", "ID", false, "announcer_info"},
    {"HOME_CHARA_ID", "character_home_"},
    // What they can do
    {"SKILL_ID", "skill_info"},
    {"SPECIAL_SKILL_ID", "special_skill_info"},
    {"PARTNER_CONDITION_ID", "special_move_partner_condition_info"},
    {"EFFECT_ID", "kizuna_info", "ID", false, "character_kizuna_"},
    {"EFFECT_ID", "powerup_board_effect_info", "ID", false, "powerup_board_gear_info"},
    {"BOARD_ID", "powerup_board_info"},
    {"RELEASE_CONDITION_BOARD_ID", "powerup_board_info"},
    {"GEAR_ID", "powerup_board_gear_info"},
    {"RELEASE_CONDITION_GEAR_ID", "powerup_board_gear_info"},
    {"ADDITIONAL_EFFECT_TYPE", "manager_effect_info"},
    // Shops, draws and presents
    {"SHOP_ITEM_ID", "shop_item_"},
    {"SALE_TARGET_ID", "shop_item_"},
    {"GACHA_ID", "Gachas/gacha_"},
    {"PARENT_ID", "Gachas/gacha_step_up_info"},
    {"SHEET_ID", "OPEN_CONDITION"},
    {"REWARD_TABLE_ID", "login_bonus_reward_table_info"},
};

// A beginning counts only if it ends in an underscore, so "score_attack_type_info" does not take
// in "score_attack_type_info_set". The last way finds homes by what they hold: "PLAYER_NAME"
// stands for the tables with a column of that name.
bool IsHome(const ContentTable& table, std::string_view home) {
  return table.name() == home || (home.ends_with('_') && table.name().starts_with(home)) ||
         std::ranges::find(table.columns(), home) != table.columns().end();
}

// Goes through the tables twice for each link: first to gather the keys of its homes, then to test
// the cells that name them. Faults are added to those already in the list.
void FollowLinks(const std::vector<ContentTable>& tables, Faults& faults) {
  for (const Link& link : LINKS) {
    // Holds views of the tables' own cells, so the tables must stay as they are while it is in
    // use.
    std::set<std::string_view> known;
    for (const ContentTable& table : tables)
      for (size_t row = 0; IsHome(table, link.home) && row < table.size(); ++row) known.insert(table.Get(row, link.key));
    for (const ContentTable& table : tables)
      for (size_t column = 0; table.name().starts_with(link.of) && column < table.columns().size(); ++column) {
        const std::string& name = table.columns()[column];
        if (BaseOf(name) != link.column) continue;
        // Above the teams stands the stage that they are for.
        for (size_t row = link.column == "DUMMY_TEAM" ? 1 : 0; row < table.size(); ++row) {
          const std::string& cell = table.Get(row, column);
          // A "0" is nothing only as long as no home has the key "0"; with such a row it is a name
          // like others.
          const bool none = cell.empty() || cell == "-1" || (cell == "0" && !known.contains(cell));
          // If there is no field 0, a "0" in FIELD_ID is a fault, because that link is needed,
          // while an unknown "0" in PLACE_ID passes. A cell that does name something must be among
          // the keys, needed or not.
          if (none ? !link.needed : known.contains(cell)) continue;
          const std::string place = table.name() + ": " + table.Get(row, size_t{0});
          // An ID belongs to the row itself and names nothing else, so in that column the missing
          // partner in the home is told instead of a wrong name.
          if (none) faults.push_back(place + " needs something in " + name);
          else if (name == "ID") faults.push_back(place + " has no row in " + std::string(link.home));
          else faults.push_back(place + " names " + cell + " in " + name + ", which does not exist");
        }
      }
  }
  // Without its graph a computer has nothing to go by.
  const ContentTable computers("com_info");
  // The target is a file and not a row, so no entry of LINKS could cover it. An empty FILE_NAME is
  // not excused either: it asks for a file called ".graph".
  for (size_t row = 0; row < computers.size(); ++row)
    if (const std::string& file = computers.Get(row, "FILE_NAME"); !engine::ExistsContentFile("Binaries/COMs/" + file + ".graph"))
      faults.push_back(computers.name() + ": " + computers.Get(row, "ID") + " names " + file + " in FILE_NAME, which does not exist");
}

}  // namespace

// Works with two nets. First each long number has to be known somewhere, in whatever table; then
// FollowLinks tests the columns whose home is known, short numbers and names included. The
// catalogue goes through the first net only.
Faults NumbersLeadSomewhere() {
  // Columns that give numbers out. A long number in another column is taken to refer to one of
  // these or to a script.
  static constexpr std::string_view NAMING[] = {"ID", "CUE_ID", "MISSION_ID", "ID_BASE"};
  std::set<int32_t> known{NO_LIMIT};
  for (const std::string& file : engine::Files::List(engine::ContentFolder() + "Binaries/Scripts")) {
    const std::string_view name = std::string_view(file).substr(file.rfind('/') + 1);
    // A script is known by its file name up to the first dot: "100000001.bin" would give
    // 100000001. Names that are no numbers add -1, which does no harm, since only numbers from
    // FIRST_NUMBER on are looked up.
    known.insert(engine::ParseNumber<int32_t>(name.substr(0, name.find('.'))).value_or(-1));
  }
  const auto tables = ContentTable::All();
  // Calls act for each long number, either in the naming columns or in the others. Text counts as
  // 0 and drops out together with the short numbers.
  const auto forNumbers = [&tables](bool naming, const std::function<void(const ContentTable&, size_t row, size_t column, int32_t number)>& act) {
    for (const ContentTable& table : tables)
      for (size_t column = 0; column < table.columns().size(); ++column) {
        const std::string& name = table.columns()[column];
        // Columns that begin with '#' are skipped in both rounds; the comparison with naming lets
        // each remaining column into exactly one of them.
        if (name.starts_with('#') || (std::ranges::find(NAMING, BaseOf(name)) != std::end(NAMING)) != naming) continue;
        for (size_t row = 0; row < table.size(); ++row)
          if (const auto number = engine::ParseNumber<int32_t>(table.Get(row, column)); number.value_or(0) >= FIRST_NUMBER)
            act(table, row, column, *number);
      }
  };
  // Has to finish with the tables before the next round begins, since a cell may name a row of a
  // table that comes later.
  forNumbers(true, [&](const ContentTable&, size_t, size_t, int32_t number) { known.insert(number); });
  Faults faults;
  forNumbers(false, [&](const ContentTable& table, size_t row, size_t column, int32_t number) {
    if (!known.contains(number))
      faults.push_back(table.name() + ": " + table.Get(row, size_t{0}) + " names " + engine::ToText(number) + " in " +
                       table.columns()[column] + ", which does not exist");
  });
  ForObjects(ReadCatalogue(), [&](const Json& object) {
    // A smaller value may be a plain amount, so it is let through.
    if (const int64_t number = object["value"].AsInteger(); number >= FIRST_NUMBER && !known.contains(static_cast<int32_t>(number)))
      faults.push_back("Catalogue.data.json: something gives " + engine::ToText(number) + ", which does not exist");
  });
  // Catches what the first net lets through: a SHOP_ITEM_ID that holds the ID of a skill is a
  // known number, but no key of a shop_item_ table.
  FollowLinks(tables, faults);
  return faults;
}

// Tests the catalogue against the game's own way of reading it and then against itself; the
// content tables play no part. A fault is noted and the check goes on.
Faults CatalogueHolds() {
  Faults faults;
  const Json catalogue = ReadCatalogue();
  const auto tell = [&faults](const std::string& fault) { faults.push_back("Catalogue.data.json: " + fault); };
  for (const engine::JsonMember& table : catalogue["masters"].Members()) {
    // Building the object is the whole test, and the result is dropped. The catch stands inside
    // the loop, so that one unreadable table does not hide the next.
    try {
      KvSystem::DaoFactory::CreateDao(table.name, table.value, {});
    } catch (const std::exception& error) {
      tell("the game cannot read its masters, and nobody gets past the title: " + std::string(error.what()));
    }
  }
  for (const Json& row : catalogue["masters"]["EventTime"].Items())
    for (const char* time : {"beginTime", "endTime"})
      if (!TimeText::IsValid(row[time].AsText())) tell("EventTime " + row["ID"].Write() + " has the time " + row[time].AsText());

  // Each is found by its key, and nobody finds a second one.
  constexpr std::pair<const char*, const char*> LISTS[] = {{"currencies", "id"}, {"storeProducts", "key"}, {"itemSets", "name"}, {"rankings", "id"}, {"achievements", "key"}, {"information", "id"}};
  for (const auto& [list, key] : LISTS) {
    std::set<std::string> known;
    // Keys are compared in the form that Write gives them, so numbers and texts go through the
    // same loop. The set refuses a key it already holds: one that stands there three times gives
    // two faults.
    for (const Json& entry : catalogue[list].Items())
      if (!known.insert(entry[key].Write()).second) tell(std::string(list) + " has " + entry[key].Write() + " twice");
  }
  // Compares the JSON values themselves. An empty list knows nothing, so without currencies each
  // product is a fault.
  const auto knows = [&catalogue](const char* list, const char* key, const Json& wanted) {
    return std::ranges::any_of(catalogue[list].Items(), [&](const Json& entry) { return entry[key] == wanted; });
  };
  for (const Json& product : catalogue["products"].Items()) {
    if (!knows("currencies", "id", product["currency"])) tell("product " + product["id"].Write() + " costs an unknown currency");
    for (const Json& set : product["item_sets"].Items())
      if (!knows("itemSets", "name", set)) tell("product " + product["id"].Write() + " draws from " + set.Write() + ", which does not exist");
  }
  return faults;
}

}  // namespace Orvane::ContentChecks
