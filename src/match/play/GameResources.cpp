/*
 * Builds the lists of resource names for a match and hands them to ResourceLoader in two waves.
 * LoadFirst asks for prefabs and textures without an owner or a priority; LoadLater asks for
 * further prefabs with both. The names are put together from a common start and a list of endings
 * or a span of numbers, so many full names cannot be found here by searching for them.
 */
#include "match/play/GameResources.h"

#include "assets/ResourceLoader.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

namespace {

using Names = std::vector<std::string>;
using Texts = std::initializer_list<std::string_view>;

constexpr int32_t LATER_PRIORITY = -10;

// Each end is joined to a fresh copy of the start, so both may be views of temporaries that live
// until the call returns. The new names go behind those already in the list.
void Add(Names& names, std::string_view start, Texts ends) {
  for (const std::string_view end : ends) names.push_back(std::string(start).append(end));
}
// Both ends are included and the numbers get no leading zeros: 0 to 3 adds four names. If first is
// greater than last, nothing is added.
void AddNumbers(Names& names, std::string_view start, int32_t first, int32_t last) {
  for (int32_t number = first; number <= last; ++number) names.push_back(std::string(start) + std::to_string(number));
}

}  // namespace

void GameResources::LoadFirst() {
  Names prefabs, textures;
  Add(prefabs, "Dependencies/Textures/", {"atlas_particle_collision", "atlas_game_effect", "atlas_game_telop", "atlas_game_gui"});
  Add(prefabs, "SpritePrefabs/Effects/Games/effect_game_",
      {"circle_2", "tactics_move", "tactics_ground", "circle_3", "circle_special", "circle_override", "guide_turn",
       "guide_tactics", "guide_ball_dribble", "keeper_catch_0", "keeper_punching_0"});
  // Two looks with eight endings each make 16 names, such as effect_game_circle_simple_kp_enemy.
  for (const std::string_view look : {"normal", "simple"}) {
    Add(prefabs, std::string("SpritePrefabs/Effects/Games/effect_game_circle_").append(look),
        {"_player", "_enemy", "_kp_player", "_kp_enemy", "_fp_player", "_fp_enemy", "_kp_penalty_player", "_kp_penalty_enemy"});
  }
  Add(prefabs, "ModelPrefabs/Games/Objects/", {"ball_dribble_effect"});
  Add(prefabs, "MenuPrefabs/",
      {"Tests/menu_sample_play", "Subs/sub_game_stack_0", "Subs/sub_game_stack_1", "Systems/medal_detail",
       "Systems/child_character_card", "Systems/child_special_card", "Systems/medal_character",
       "Systems/buttons_footer_game_formation"});
  Add(prefabs, "MenuPrefabs/Effects/effect_game_",
      {"balloon_ball_0", "guide_0", "guide_change", "gimmick_guide", "balloon_nice", "cancel"});
  AddNumbers(textures, "Textures/Games/number_count_", 0, 3);
  // The number follows the start directly, so these are gimmick_00101 to gimmick_00106.
  AddNumbers(textures, "Textures/Gimmicks/gimmick_0010", 1, 6);
  AddNumbers(textures, "Textures/Gimmicks/gimmick_0060", 1, 3);
  ResourceLoader::GetInstance()->LoadRsPrefab(prefabs);
  ResourceLoader::GetInstance()->LoadRsTexture(textures);
}

void GameResources::LoadLater(Task* owner) {
  Names names;
  // These three kinds are numbered 1 to 4, which makes 12 names. The 13 kinds after them stop at
  // 3, which makes 39.
  for (const std::string_view kind : {"onomatope", "shock", "team"})
    AddNumbers(names, std::string("SpritePrefabs/Effects/Collisions/effect_collision_").append(kind).append("_"), 1, 4);
  for (const std::string_view kind :
       {"ball", "smoke", "fire", "water", "wind", "soil", "thunder", "ice", "light", "dark", "impact", "shot", "wall"})
    AddNumbers(names, std::string("SpritePrefabs/Effects/Collisions/effect_collision_").append(kind).append("_"), 1, 3);
  // Named, because the loop below uses the list for three starts, which makes 21 names. Only these
  // seven also get a foot mark; the six IDs after them are asked for as medal and figure alone.
  const Texts ailments{"2051000", "2061000", "2071000", "2081000", "2091000", "2101000", "2111000"};
  for (const std::string_view start :
       {"Medals/effect_status_medal_", "Figures/effect_status_figure_", "Figures/effect_status_foot_"})
    Add(names, std::string("SpritePrefabs/Effects/Status/").append(start), ailments);
  for (const std::string_view start : {"Medals/effect_status_medal_", "Figures/effect_status_figure_"})
    Add(names, std::string("SpritePrefabs/Effects/Status/").append(start),
        {"1011000", "1011001", "2011000", "2021000", "2031000", "2041000"});
  Add(names, "SpritePrefabs/Effects/Status/Figures/effect_status_",
      {"line_1011000", "line_1011001", "top_1011000", "top_1011001"});
  Add(names, "MenuPrefabs/Effects/effect_game_",
      {"time_count_left", "time_count_right", "balloon_miss", "balloon_lucky", "balloon_passcut", "balloon_chance_shootblock",
       "balloon_chance_comboshoot", "balloon_chance_shootchain", "balloon_special_enemy", "balloon_tactics", "balloon_shoot_0",
       "balloon_playerchange", "balloon_positionchange", "particle_ttp_1", "stack_trail", "stack_burst", "special_count_arrow",
       "special_slide_material", "number_minus_gp", "number_plus_gp", "number_plus_tp", "number_plus_ttp"});
  Add(names, "MenuPrefabs/Effects/effect_", {"linework_0", "screen_rotate"});
  // All names go in one call, so they share the owner and the priority.
  ResourceLoader::GetInstance()->LoadRsPrefab(names, owner, LATER_PRIORITY);
}

}  // namespace Orvane
