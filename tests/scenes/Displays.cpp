#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "scenes/Menus.h"

using namespace Orvane;

namespace {

constexpr std::string_view SUBS = "MenuPrefabs/Subs/sub_game_", EFFECTS = "MenuPrefabs/Effects/effect_game_",
                           SYSTEMS = "MenuPrefabs/Systems/";

/// A layout as a match hangs it up: on an edge of the screen, or on a part of one before it.
struct Display {
  std::string_view folder, name;
  AttachMode edge = AttachMode::None;
  int32_t below = -1;  // the place of the display on which it hangs
  std::string_view part, parent;
  engine::Vector3 at;
};

using Displays = std::vector<Display>;

/// The displays of a match, a page for each of its moments. The next page comes by itself.
class DisplaysTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    constexpr int32_t PAGE_TIME = 60;
    if (resourceLoader()->IsLoading(this)) return;
    if (f_time++ % PAGE_TIME != 0) return;
    for (const auto& sprite : f_sprites) graphic()->RemoveMenuSprite(sprite);
    f_sprites.clear();
    for (const Display& display : f_pages[f_page]) Show(display);
    Fill();
    f_page = (f_page + 1) % f_pages.size();
  }

 protected:
  void Begin() override {
    using enum AttachMode;
    const auto banner = [](std::string_view name) { return Displays{{EFFECTS, name, Center}}; };
    Displays board{{SUBS, "header", Top}, {SUBS, "header_left", LeftTop}, {SUBS, "header_right", RightTop},
                   {SUBS, "side_gauge_left", Left}, {SUBS, "side_gauge_right", Right}, {SUBS, "footer", Bottom}};
    Displays play = board, moves = board;
    play.push_back({SUBS, "card_player_team", None, 5, "null_team"});
    constexpr std::string_view MEMBERS[] = {"member_1", "member_2", "member_3", "member_4", "member_5"};
    for (const std::string_view member : MEMBERS)
      play.push_back({SYSTEMS, "child_character_card", None, 6, "null_character_card", member});
    play.push_back({EFFECTS, "turn_footer_player", None, 5, "null_turn"});
    play.push_back({EFFECTS, "tactics_condition", None, 1, "null_tactics"});
    play.push_back({EFFECTS, "guide_auto", Top});
    play.push_back({SUBS, "timer_left", None, -1, {}, {}, {-210, 0, 0}});
    play.push_back({EFFECTS, "time_circle", None, -1, {}, {}, {60, 60, 0}});
    play.push_back({SYSTEMS, "medal_detail", None, -1, {}, {}, {60, 60, 0}});
    play.push_back({SYSTEMS, "figure_gauge", None, -1, {}, {}, {60, -60, 0}});
    play.push_back({EFFECTS, "balloon_pass_1", None, -1, {}, {}, {-60, 200, 0}});
    play.push_back({EFFECTS, "balloon_special_0", None, -1, {}, {}, {-60, -200, 0}});
    moves.push_back({SUBS, "footer_detail", None, 5, "null_special"});
    moves.push_back({SUBS, "card_character_detail", None, 6, "null_special"});
    moves.push_back({SYSTEMS, "child_character_card", None, 7, "null_character_card"});
    moves.push_back({SYSTEMS, "child_special_card", None, 7, "null_special_card_0"});
    moves.push_back({SYSTEMS, "child_special_card", None, 7, "null_special_card_1"});
    Displays choice{{SUBS, "footer_special_player", Bottom}};
    constexpr std::string_view BUTTONS[] = {"button_0", "button_1", "button_2"};
    for (const std::string_view button : BUTTONS)
      choice.push_back({SYSTEMS, "child_special_card_game", None, 0, "null_special_card_team", button});
    choice.push_back({SUBS, "header_special_player", RightTop});
    choice.push_back({EFFECTS, "special_count_left_0", LeftTop});
    choice.push_back({EFFECTS, "telop_special_guide", None, -1, {}, {}, {0, 190, 0}});
    const Displays wheel{{"MenuPrefabs/Effects/", "effect_linework_0"}, {SUBS, "roulette_finesave"}, {SUBS, "roulette_guide", RightBottom},
                         {SUBS, "roulette_vs", Top}, {EFFECTS, "special_count_left_0", LeftTop}, {EFFECTS, "special_count_right_0", RightTop}};
    f_pages = {board, play, moves, choice, wheel, {{EFFECTS, "vs_match"}}, banner("telop_goal"), banner("block_shoot"), banner("turn_player_onemore")};
    for (const Displays& page : f_pages)
      for (const Display& display : page) resourceLoader()->LoadRsPrefab(NameOf(display), this);
  }

 private:
  static std::string NameOf(const Display& display) { return std::string(display.folder).append(display.name); }

  void Show(const Display& display) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    sprite->SetData(NameOf(display));
    sprite->SetDrawPriority(static_cast<int32_t>(500 + f_sprites.size()));
    if (display.edge != AttachMode::None) sprite->SetAttachMode(display.edge);
    if (display.below >= 0)
      sprite->Hook(f_sprites[static_cast<size_t>(display.below)]->GetGameObject(PartAddress(display.part, display.parent)));
    sprite->SetPosition(display.at);
    sprite->PlayAnimation(display.name == "block_shoot" ? "animation_02" : "wait");
    f_sprites.emplace_back(sprite);
  }

  /// Values such as a match gives.
  void Fill() {
    constexpr struct {
      std::string_view part, value;
    } TEXTS[] = {
        {"text_name", "Glass Lake Herons"}, {"text_message", "Mika"}, {"text_gp", "120"}, {"text_gp_base", "/150"}, {"text_tp", "60"},
        {"text_tp_base", "/90"}, {"text_ttp", "45"}, {"text_ttp_base", "/60"}, {"text_special_move", "Rolling Boulder"}, {"text_power", "85"},
        {"text_total_power", "1240"}, {"tp_numer", "60"}, {"tp_denom", "90"}, {"text_turn", "2"}, {"text_numbers", "Lv 24"}, {"text_bonus", "Bonus +12%"},
        {"text_guide", "Choose a move to stop the dribble"}, {"text_stadium", "Harbour pitch"}, {"text_player_name", "Lantern Street"},
        {"text_enemy_name", "Glass Lake Herons"}, {"text_gauge_value_numer", "45"}, {"text_gauge_value_denom", "/60"}},
      IMAGES[] = {
        {"base_l", "gm_board_team_l_b"}, {"base_r", "gm_board_team_r_a"}, {"time_half", "game_time_1st"}, {"rarity", "rank_s"},
        {"attribute", "attribute_fire"}, {"position", "position_mf"}, {"limit", "number_limit_3"}, {"icon_level_cap", "number_limit_2"},
        {"icon_attribute", "game_special_icon_mountain"}, {"icon_special_move_type", "game_special_icon_shoot"}, {"special", "text_shoot"},
        {"category", "percent_block"}, {"symbol", "number_effect_plus"}};
    for (const auto& sprite : f_sprites) {
      // Each layout has some of them.
      const auto has = [&sprite](std::string_view part) { return sprite->GetGameObject(part) != nullptr; };
      for (const auto& text : TEXTS)
        if (has(text.part)) sprite->SetText(text.value, text.part);
      for (const auto& image : IMAGES)
        if (has(image.part)) sprite->SetImage(image.value, image.part);
      sprite->SetNumberVolume(12, "number*");
      sprite->SetNumberVolume(3, "number_score*");
      sprite->SetNumberVolume(1250, "number_special*");
      sprite->SetSliderValue(0.9f, "slider_*_base");
      for (const std::string_view slider : {"slider", "slider_gp", "slider_tp"})
        if (has(slider)) sprite->SetSliderValue(0.65f, slider);
      if (has("status")) sprite->PlayAnimation("2061000", "status");
      if (!has("piechart")) continue;
      for (const int32_t degrees : {80, 100, 90, 90})
        sprite->AddPieChartElement(degrees, degrees == 90 ? Color(34, 51, 119) : Color(255, 221, 0), "piechart");
    }
  }

  std::vector<Displays> f_pages;
  std::vector<engine::Ref<MenuSprite>> f_sprites;
  size_t f_page = 0;
  int32_t f_time = 0;
};

}  // namespace

void BuildDisplays(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<DisplaysTrial>(); });
}
