/*
 * Plays the contest between shot and keeper as a pie chart with a needle, from opening to exit, by
 * a chain of timers. OnMenuSpriteSet builds and opens the wheel, and once it is open
 * StartRoulette, StopRoulette and ShowResult follow one another, each entering the timer for the
 * next step. The outcome belongs to the shared KeeperWheel; the needle, colours, sounds and telop
 * only follow it. Two flags tell OnUpdate whether to light the part under the needle or to blink
 * the one that was won. The menu ends itself when the group with the wheel has closed.
 */
#include "match/hud/SpecialMoveRoulette.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "match/hud/GamePowerMenu.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

#include <utility>

namespace Orvane {

namespace {

// The order is that of the enum Sprite below and of the draw priorities in OnMenuSpriteSet; all
// three change together.
constexpr std::array<std::string_view, 4> ROULETTE_LAYOUTS{
    "MenuPrefabs/Subs/sub_game_roulette_finesave", "MenuPrefabs/Subs/sub_game_roulette_guide",
    "MenuPrefabs/Subs/sub_game_roulette_vs", "MenuPrefabs/Effects/effect_linework_0"};
/// One for each `RouletteType`.
constexpr std::array<std::string_view, 2> BALLOON_LAYOUTS{"MenuPrefabs/Effects/effect_game_balloon_chance_finesavebreak",
                                                          "MenuPrefabs/Effects/effect_game_balloon_chance_finesave"};
/// One for each `Result`.
constexpr std::array<std::string_view, 2> TELOP_LAYOUTS{"MenuPrefabs/Effects/effect_game_telop_roulette_succcess",
                                                        "MenuPrefabs/Effects/effect_game_telop_roulette_failed"};
enum Sprite : size_t { SPRITE_ROULETTE, SPRITE_ROULETTE_GUIDE, SPRITE_ROULETTE_VS, SPRITE_LINEWORK };

constexpr std::string_view ROULETTE = "piechart", NEEDLE = "needle", NUMBER_COLOR = "number_color", NUMBER_LINE = "number_line",
                           TEXT_SUCCESS = "text_message_success", TEXT_BONUS = "text_bonus", TELOP_MAX = "telop_max",
                           TELOP_LIMIT_BREAK = "telop_limitbreak";
// Shared by the sprite between the powers and by the powers' own layout, so that they stay on one
// line.
constexpr float HEIGHT_OF_POWERS = -32;
/// Two turns more than the way to the part.
constexpr int32_t ROULETTE_SPEED = 720;

// Used for the chart and for the key in the guide alike, so that the key always explains the
// parts.
const Color COLOR_SUCCESS(255, 221, 0), COLOR_FAILURE(34, 51, 119);

// The bounds belong to the lower step: 25 still has the first colour, 26 the second, 85 the third
// and 86 the last.
Color GetSuccessColor(int32_t successRate) {
  if (successRate <= 25) return {255, 34, 102};
  if (successRate <= 50) return {255, 255, 34};
  return successRate <= 85 ? Color(34, 255, 255) : Color(34, 170, 255);
}

}  // namespace

// The type is read from f_wheel and not from the parameter, which has been moved from by then.
// This needs f_wheel to be declared before f_rouletteType, as members are initialised in the order
// of declaration.
SpecialMoveRoulette::SpecialMoveRoulette(std::shared_ptr<KeeperWheel> wheel, int32_t renderLayer)
    : f_wheel(std::move(wheel)), f_rouletteType(f_wheel->keeps ? RouletteType::Keeper : RouletteType::Shoot),
      f_layer(renderLayer) {}

void SpecialMoveRoulette::OnAwake() {
  Menu::OnAwake();
  SetName("SpecialMoveRoulette");
}

// The balloon depends on the side alone and one is enough, but both telops are loaded, since
// ShowResult picks between them only at the end.
void SpecialMoveRoulette::OnLoad() {
  for (const std::string_view name : ROULETTE_LAYOUTS) resourceLoader()->LoadRsPrefab(name, this);
  resourceLoader()->LoadRsPrefab(BALLOON_LAYOUTS[static_cast<size_t>(+f_rouletteType)], this);
  for (const std::string_view name : TELOP_LAYOUTS) resourceLoader()->LoadRsPrefab(name, this);
}

void SpecialMoveRoulette::OnMenuSpriteSet() {
  // Needs one priority for each name, in the same order, since the list is read by the sprite's
  // index without a check.
  const auto add = [this](const NameList& names, int32_t groupNo, std::initializer_list<int32_t> drawPriorities) {
    const MenuSprites sprites = SetData(names, groupNo, 1);
    for (size_t i = 0; i < sprites.size(); ++i) {
      sprites[i]->SetRenderLayer(f_layer);
      sprites[i]->SetDrawPriority(drawPriorities.begin()[i]);
    }
    return sprites;
  };
  // The linework is last in the list, but its 261 puts it between the wheel with 260 and the guide
  // with 262.
  const MenuSprites sprites = add(ROULETTE_LAYOUTS, SPRITE_GROUP_ROULETTE, {260, 262, 263, 261});
  f_roulette = sprites[SPRITE_ROULETTE];
  f_guide = sprites[SPRITE_ROULETTE_GUIDE];
  f_roulette->Hide("text_debug");
  f_guide->SetAttachMode(AttachMode::RightBottom, AttachScreenSize::Adjust);
  f_guide->SetColor(COLOR_SUCCESS, TEXT_SUCCESS);
  f_guide->SetColor(COLOR_FAILURE, "text_message_failed");
  sprites[SPRITE_ROULETTE_VS]->SetAttachMode(AttachMode::Top, AttachScreenSize::Adjust);
  sprites[SPRITE_ROULETTE_VS]->SetPositionByRatio({0, HEIGHT_OF_POWERS});
  const std::string_view balloon = BALLOON_LAYOUTS[static_cast<size_t>(+f_rouletteType)];
  add({balloon}, SPRITE_GROUP_BALLOON, {262}).front()->SetPositionByRatio({0, -75});
  for (const auto& telop : add(TELOP_LAYOUTS, SPRITE_GROUP_TELOP, {270, 270})) telop->SetPositionByRatio({0, 0});

  // ShowWheel fills f_elements, on which all later colouring relies. The telop group isn't opened
  // here but waits for ShowResult.
  ShowWheel();
  ShowChance(f_wheel->chance);
  ShowBonus(f_wheel->chance);
  Menu::Open(SPRITE_GROUP_ROULETTE);
  Menu::Open(SPRITE_GROUP_BALLOON);
}

// Elements are added in the order of the parts, so f_elements[i] is the chart's number of
// parts[i]; ResetColor and LightUp count on it.
void SpecialMoveRoulette::ShowWheel() {
  for (const RouletteWheel::Part& part : f_wheel->wheel.parts)
    f_elements.push_back(
        f_roulette->AddPieChartElement(part.width, ResultOf(part) == Result::Success ? COLOR_SUCCESS : COLOR_FAILURE, ROULETTE));
  // The chart is turned back by the wheel's offset. StartRoulette and UpdateColor reckon with the
  // same offset, or needle and parts would disagree.
  f_roulette->SetRotation({0, 0, static_cast<float>(-f_wheel->wheel.offset)}, ROULETTE);
}

void SpecialMoveRoulette::ShowChance(int32_t chance) {
  f_roulette->SetImage(f_rouletteType == RouletteType::Shoot ? "percent_shoot" : "percent_block", "category");
  for (const std::string_view number : {NUMBER_COLOR, NUMBER_LINE}) f_roulette->SetNumberVolume(chance, number);
  for (const std::string_view digit : {"xx0", "x0x", "0xx"}) f_roulette->SetColor(GetSuccessColor(chance), {digit, NUMBER_COLOR});
}

void SpecialMoveRoulette::ShowBonus(int32_t chance) {
  // All three are hidden first, so that a bonus below 1 can simply return.
  for (const std::string_view part : {TELOP_MAX, TELOP_LIMIT_BREAK, TEXT_BONUS}) f_roulette->Hide(part);
  const int32_t bonus = f_wheel->rates.visibleBonusRate;
  if (bonus < 1) return;
  f_roulette->SetText(Data::ReplaceText(Data::GetText("GAME_SPECIAL_MOVE_ROULETTE_BONUS", true), 0, std::to_string(bonus)),
                      TEXT_BONUS);
  f_roulette->Show(TEXT_BONUS);
  const DefineParams& defines = *Match().defines;
  const bool plain = defines[Define::ParamType::SpecialMoveRouletteDefaultBonusType] == 0,
             full = chance >= f_wheel->rates.successRateMax;
  const auto telop = static_cast<BonusTelop>(f_wheel->rates.bonusTelop);
  // At most one telop appears. With the plain type the chance alone decides: if both limits were
  // 90, 95 would show the limit break and 90 the maximum. With the other type the chance must
  // reach successRateMax, and bonusTelop names which of the two is shown, if either.
  if (plain ? chance > defines[Define::ParamType::SpecialMoveRouletteRateMax] : full && telop == BonusTelop::LimitBreak)
    f_roulette->Show(TELOP_LIMIT_BREAK);
  else if (full && (plain || telop == BonusTelop::Max)) f_roulette->Show(TELOP_MAX);
}

void SpecialMoveRoulette::OnOpen(int32_t groupNo) {
  Menu::OnOpen(groupNo);
  if (Playing().gamePowerMenu) Playing().gamePowerMenu->SetLayout(AttachMode::LeftTop, AttachMode::RightTop, HEIGHT_OF_POWERS, 1);
  if (groupNo == SPRITE_GROUP_ROULETTE) SOUND::SE().PLAY(Define::SE::Specialmove);
  if (groupNo == SPRITE_GROUP_TELOP)
    SOUND::SE().PLAY(f_wheel->IsSuccessed() ? Define::SE::SpecialmoveSuccess : Define::SE::SpecialmoveFailure);
}

void SpecialMoveRoulette::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  // The balloon and the telop are opened through the same menu; without this test they would start
  // the wheel again.
  if (groupNo != SPRITE_GROUP_ROULETTE) return;
  EntryTimerEvent([this] { StartRoulette(); }, OPEN_VIEW_TIME);
  Notes().OnSpecialMoveRouletteOpened(this);
}

void SpecialMoveRoulette::StartRoulette() {
  f_playing = true;
  f_seChannel = SOUND::SE().PLAY(Define::SE::Roulette);
  f_roulette->PlayAnimation("start");
  // Spin comes before GetStopAngle is read, as the needle's target is built on it.
  f_wheel->Spin();
  // With an offset of 30 and a stop angle of 100 the needle goes to -30 - 100 - 720 = -850.
  f_roulette->MoveRotation({0, 0, static_cast<float>(-f_wheel->wheel.offset - f_wheel->GetStopAngle() - ROULETTE_SPEED)},
                           {.time = ROULETTE_TIME, .mode = Interpolation::Mode::Sub}, NEEDLE);
  // As long as the needle's way, so that the stop falls together with its arrival.
  EntryTimerEvent([this] { StopRoulette(); }, ROULETTE_TIME);
}

void SpecialMoveRoulette::StopRoulette() {
  f_roulette->PlayAnimation("stop");
  // Leaves -1 in the field, so that no number of a stopped sound is kept.
  SOUND::SE().STOP(std::exchange(f_seChannel, -1), 0);
  f_playing = false;
  // Clears the light that UpdateColor left under the needle. From here on only a won part blinks,
  // and a lost one stays in its plain colour.
  ResetColor();
  f_blinking = f_wheel->IsSuccessed();
  EntryTimerEvent([this] { ShowResult(); }, DECIDED_VIEW_TIME);
}

void SpecialMoveRoulette::ShowResult() {
  // Its question has been answered.
  Menu::Close(SPRITE_GROUP_BALLOON);
  // The index looks reversed because it names the telop to hide: after a success the one for
  // failure goes.
  GetMenuSprites(SPRITE_GROUP_TELOP)[f_wheel->IsSuccessed() ? +Result::Failure : +Result::Success]->Hide();
  Menu::Open(SPRITE_GROUP_TELOP);
  EntryTimerEvent(
      [this] {
        // Blinking ends before the colours are reset, so that the wheel closes in its plain
        // colours and no later update lights it again.
        f_blinking = false;
        ResetColor();
        Close();
      },
      RESULT_VIEW_TIME);
}

void SpecialMoveRoulette::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  // ShowResult closes the balloon while the telop is still to come, so only the wheel's own group
  // may end the menu.
  if (groupNo == SPRITE_GROUP_ROULETTE) Exit();
}

void SpecialMoveRoulette::OnUpdate() {
  Menu::OnUpdate();
  // The two never run together: StopRoulette clears the first flag before it sets the second.
  if (f_playing) UpdateColor();
  if (f_blinking) UpdateBlink();
}

// Also restores the key in the guide, which LightUp turns white together with the part.
void SpecialMoveRoulette::ResetColor() {
  for (size_t i = 0; i < f_elements.size(); ++i)
    f_roulette->SetPieChartElementColor(
        f_elements[i], ResultOf(f_wheel->wheel.parts[i]) == Result::Success ? COLOR_SUCCESS : COLOR_FAILURE, ROULETTE);
  f_guide->SetColor(COLOR_SUCCESS, TEXT_SUCCESS);
}

/// With it whose it is in the key, so that white is nobody's colour.
void SpecialMoveRoulette::LightUp(size_t part) {
  f_roulette->SetPieChartElementColor(f_elements[part], Color::white(), ROULETTE);
  f_guide->SetColor(Color::white(), TEXT_SUCCESS);
}

/// The part under the needle lights up when it would be won.
void SpecialMoveRoulette::UpdateColor() {
  // Everything is reset before one part is lit, so that the part the needle has just left doesn't
  // stay white.
  ResetColor();
  // Undoes the reckoning of StartRoulette: with an offset of 30 and the needle at -850, -30 + 850
  // = 820, which is two turns more than the stop angle of 100.
  const float angle = Mathf::AdjustAngle(static_cast<float>(-f_wheel->wheel.offset) - f_roulette->GetRotation(NEEDLE).z);
  const size_t part = f_wheel->wheel.Find(Mathf::RoundToInt(angle));
  if (ResultOf(f_wheel->wheel.parts[part]) == Result::Success) LightUp(part);
}

// A period has 10 ticks: the part lights up at 0 and goes back at 5. The count starts at 0, so the
// first blink comes at once.
void SpecialMoveRoulette::UpdateBlink() {
  const int32_t time = f_blinkTime++ % BLINK_SWITCH_TIME;
  if (time == 0) LightUp(f_wheel->GetDecidedPart());
  else if (time == BLINK_SWITCH_TIME / 2) ResetColor();
}

}  // namespace Orvane
