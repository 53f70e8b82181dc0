/*
 * Plays one banner at a time, as a task that goes through phases. Play clears the present banner
 * and picks a row of the table; Load fetches its layouts, Show builds the sprites and takes them
 * through opening, staying and closing, and End returns to waiting. The row's course decides which
 * of these steps a banner has. The two sprite slots, the opened flag and the phase time are shared
 * by all steps, and the phase time is set back on the way so that the stay is counted from the
 * opening.
 */
#include "match/show/Telop.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Stages.h"
#include "match/core/Clocks.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/Announcer.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <string>
#include <utility>

namespace Orvane {

namespace {

using Type = Telop::Type;
using Define::SE;

/// How a banner comes and goes.
enum class Course {
  OneShot,    // plays one animation
  OpenClose,  // opens and closes
  Held,       // stays for a second
  Guide,      // stays until it is stopped
  Goal,       // and the score turns over
};

enum Trait : uint32_t { RAISED = 1, WAITS = 2 };

// One row of the table. The first animation goes to the main slot. A second layout is loaded along
// with the first, but built at different moments: with the main one for OpenClose, in ShowGoal for
// goals and in FillRule for the battle card. On another course it would be loaded and not shown.
struct Banner {
  Type type;
  Course course;
  std::string_view layout;
  SE sound = SE::None;
  /// `RAISED` above the middle of the screen; `WAITS`: has something to play while it stays.
  uint32_t traits = 0;
  std::string_view animation = "open", subLayout = {};
};

// Layouts that several banners share; the animation named in the row tells them apart.
constexpr std::string_view SHOOT = "effect_game_block_shoot", DRIBBLE = "effect_game_block_dribble",
                           KEEPER = "effect_game_block_keeper", FOUL = "effect_game_telop_fouls",
                           FOUL_CENTER = "effect_game_center_fouls", GOAL = "effect_game_telop_goal",
                           SCORE = "effect_game_goal_score";

// Looked up by type, so the order of the rows is free, but of two rows with one type the first
// would win. A type without a row makes Play clear the screen and show nothing.
constexpr Banner BANNERS[] = {
    {Type::VS, Course::Held, "effect_game_vs_match", SE::None, WAITS},
    {Type::KickOff, Course::OpenClose, "effect_game_telop_kickoff", SE::Dialog, RAISED},
    {Type::FirstHalfEnd, Course::Held, "effect_game_telop_end_half", SE::None, RAISED | WAITS},
    {Type::SecondHalfEnd, Course::Held, "effect_game_telop_gameset_match", SE::EndOfSecondHalf, RAISED},
    {Type::Goal, Course::Goal, GOAL, SE::Goal, 0, "open", SCORE},
    {Type::OwnGoal, Course::Goal, GOAL, SE::Goal, 0, "open", SCORE},
    {Type::Foul, Course::OpenClose, FOUL, SE::Whistle, 0, "open", FOUL_CENTER},
    {Type::ThreeFoul, Course::OpenClose, FOUL, SE::Whistle, 0, "open", FOUL_CENTER},

    {Type::MyTurn, Course::OpenClose, "effect_game_turn_player", SE::Dialog, RAISED},
    {Type::EnemyTurn, Course::OpenClose, "effect_game_turn_enemy", SE::Dialog, RAISED},
    {Type::MyTurnOneMore, Course::OpenClose, "effect_game_turn_player_onemore", SE::Dialog, RAISED},
    {Type::EnemyTurnOneMore, Course::OpenClose, "effect_game_turn_enemy_onemore", SE::Dialog, RAISED},
    {Type::EnemyPlaying, Course::Guide, "effect_game_telop_enemy_playing"},
    {Type::PlayerPlaying, Course::Guide, "effect_game_telop_player_playing"},
    {Type::TacticsOK, Course::OpenClose, "effect_game_telop_tactics_ok", SE::TtpMax},
    {Type::OhajikiMode, Course::OpenClose, "effect_game_telop_ohajikimode", SE::TelopOhajiki},

    {Type::ShootBlock, Course::OpenClose, SHOOT, SE::GameCommonTelop},
    {Type::BlockSuccess, Course::OneShot, SHOOT, SE::SpecialmoveSuccess, 0, "animation_00"},
    {Type::BlockFailed, Course::OneShot, SHOOT, SE::EmotionSweat, 0, "animation_01"},
    {Type::ShootSuccess, Course::OneShot, SHOOT, SE::SpecialmoveSuccess, 0, "animation_02"},
    {Type::ShootFailed, Course::OneShot, SHOOT, SE::SpecialmoveFailure, 0, "animation_03"},
    {Type::ShootPowerDownEnemy, Course::OneShot, SHOOT, SE::EmotionSweat, 0, "animation_04"},
    {Type::ShootPowerDown, Course::OneShot, SHOOT, SE::SpecialmoveSuccess, 0, "animation_05"},
    {Type::ShootCatchSuccess, Course::OneShot, KEEPER, SE::GameCommonTelop, 0, "animation_00"},
    {Type::ShootCatchFailed, Course::OneShot, KEEPER, SE::GameCommonTelop, 0, "animation_01"},
    {Type::ShootCatchBreak, Course::OneShot, KEEPER, SE::GameCommonTelop, 0, "animation_02"},
    {Type::ShootCatch, Course::OneShot, KEEPER, SE::GameCommonTelop, 0, "animation_03"},
    {Type::DribbleBlock, Course::OpenClose, DRIBBLE, SE::GameCommonTelop},
    {Type::DribbleBlockSuccess, Course::OneShot, DRIBBLE, SE::SpecialmoveSuccess, 0, "animation_00"},
    {Type::DribbleBlockFailed, Course::OneShot, DRIBBLE, SE::EmotionSweat, 0, "animation_01"},
    {Type::ThroughSuccess, Course::OneShot, DRIBBLE, SE::SpecialmoveSuccess, 0, "animation_02"},
    {Type::ThroughFailed, Course::OneShot, DRIBBLE, SE::EmotionSweat, 0, "animation_03"},
    {Type::PassCombo, Course::OpenClose, "effect_game_combo", SE::GameCommonTelop},
    {Type::ShootChain, Course::OpenClose, "effect_game_shootchain", SE::GameCommonTelop},
    {Type::Override, Course::OpenClose, "effect_game_telop_override", SE::PointOut},
    {Type::Counter, Course::OpenClose, "effect_game_telop_counter", SE::TelopCountershoot},

    {Type::Win, Course::Held, "effect_game_telop_soccerbattle_win"},
    {Type::Lose, Course::Held, "effect_game_telop_soccerbattle_lose"},
    {Type::Draw, Course::Held, "effect_game_telop_soccerbattle_draw"},
    {Type::VSTutorial, Course::Held, "effect_game_vs_tutorial", SE::None, WAITS},
    {Type::TutorialEnd, Course::Held, "effect_game_telop_gameset_tutorial", SE::None, WAITS},
    {Type::TrainingStart, Course::Held, "effect_game_vs_training", SE::None, WAITS},
    {Type::TrainingEnd, Course::Held, "effect_game_telop_gameset_training", SE::None, WAITS},
};

// Some types sound twice or differently: ShootFailed adds a second effect to the one in its row,
// while Win, Lose and Draw have no effect there and get a jingle alone.
void PlaySound(const Banner& banner) {
  if (banner.sound != SE::None) SOUND::SE().PLAY(banner.sound);
  if (banner.type == Type::ShootFailed) SOUND::SE().PLAY(SE::EmotionSad);
  if (banner.type == Type::Win || banner.type == Type::TutorialEnd) SOUND::JINGLE().PLAY(Define::Jingle::MiniBattleWin);
  if (banner.type == Type::Lose || banner.type == Type::Draw) SOUND::JINGLE().PLAY(Define::Jingle::MiniBattleLose);
}

bool IsFormat(Define::FormMatchType type) { return Work().gameInfo != nullptr && Work().gameInfo->formMatchInfo.type == type; }

/// A small match begins with what wins it.
constexpr Banner BATTLE_CARD{Type::VS, Course::Held, "effect_game_vs_soccerbattle", SE::None, 0, "open", "effect_game_vs_rule"};

// Looked up anew at each step rather than stored, so the match format has to stay the same while a
// VS card is up. The result points into constant tables and stays valid; it is null for a type
// without a row.
const Banner* BannerOf(Type type) {
  if (type == Type::VS && IsFormat(Define::FormMatchType::SoccerBattle)) return &BATTLE_CARD;
  const Banner* found = std::ranges::find(BANNERS, type, &Banner::type);
  return found == std::end(BANNERS) ? nullptr : found;
}

std::string PathOf(std::string_view layout) { return "MenuPrefabs/Effects/" + std::string(layout); }

/// What the announcer says along with a banner.
Announcer::Type MessageOf(Type type) {
  switch (type) {
    case Type::Goal: return Announcer::Type::Goal;
    case Type::OwnGoal: return Announcer::Type::OwnGoal;
    case Type::SecondHalfEnd: return Announcer::Type::GameEnd;
    case Type::Foul: return Announcer::Type::Foul;
    case Type::ThreeFoul: return Announcer::Type::ThreeFoul;
    default: return Announcer::Type::None;
  }
}

void CloseMessage() {
  if (Playing().announcer) Playing().announcer->Close();
}

/// A tutorial and a training have openers and closers of their own.
Type ForStage(Type type) {
  // Without stage data the type stays as it is. A won tutorial turns Win into TutorialEnd, a won
  // training into TrainingEnd; Lose and Draw are not replaced. Training goes before tutorial for
  // the opener, but after it for Win.
  const GameInfo* gameInfo = Work().gameInfo.get();
  if (gameInfo == nullptr || gameInfo->stageInfo() == nullptr) return type;
  const bool tutorial = gameInfo->stageInfo()->category == StageCategory::Tutorial;
  const bool training = IsFormat(Define::FormMatchType::Training);
  if (type == Type::VS) return training ? Type::TrainingStart : tutorial ? Type::VSTutorial : type;
  if (type == Type::SecondHalfEnd) return training ? Type::TrainingEnd : type;
  if (type == Type::Win) return tutorial ? Type::TutorialEnd : training ? Type::TrainingEnd : type;
  return type;
}

}  // namespace

void Telop::OnAwake() { SetName("Telop"); }

// The type is stored after ForStage, so later comparisons see VSTutorial and not VS. The load
// phase is entered only when a row exists; Load and Show rely on that and use the row without a
// null check.
void Telop::Play(Type type, float speed, int32_t renderLayer) {
  End();
  f_type = ForStage(type);
  f_speed = speed;
  f_renderLayer = renderLayer;
  if (BannerOf(f_type) != nullptr) SetPhase(PHASE_LOAD, true);
}

// A banner still loading or opening is removed at once, and so is a OneShot, which never counts as
// opened. The flag is cleared here, so a second Stop during the closing cuts that short.
void Telop::Stop() {
  if (!std::exchange(f_opened, false)) return End();
  SetPhase(PHASE_CLOSE);
}

int32_t Telop::GetReceiveParam() const {
  return f_sprites[MENU_MAIN] == nullptr ? -1 : f_sprites[MENU_MAIN]->GetAnimationReceiveParam();
}

void Telop::OnSignal(int32_t signalCode) {
  constexpr int32_t WIN = 18, LOSE = 19, DRAW = 20;
  // Goes through ForStage like any other call, so in a tutorial this shows TutorialEnd.
  if (signalCode == WIN) Play(Type::Win);
  if (signalCode == LOSE) Play(Type::Lose);
  if (signalCode == DRAW) Play(Type::Draw);
}

void Telop::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) return Load();
  if (GetPhase() == PHASE_SHOW) return Show();
  // The first waiting update after a banner also closes the announcer's message. When Play puts a
  // new banner in place at once, the phase has moved on and this step is passed over.
  if (GetPhase() == PHASE_WAIT && GetPhaseTime() == 0) CloseMessage();
  if (GetPhase() != PHASE_CLOSE) return;
  // Stop comes here only from an opened banner, and opening requires the main sprite, so it
  // exists.
  if (GetPhaseTime() == 0) f_sprites[MENU_MAIN]->PlayAnimation("close");
  else if (IsIdle(MENU_MAIN)) End();
}

void Telop::Load() {
  const Banner& banner = *BannerOf(f_type);
  // The request goes out on the first update alone; the later ones ask whether it is done. Even a
  // layout that is there already is thus shown an update later at the earliest.
  if (GetPhaseTime() == 0) {
    resourceLoader()->LoadRsPrefab(PathOf(banner.layout), this);
    if (!banner.subLayout.empty()) resourceLoader()->LoadRsPrefab(PathOf(banner.subLayout), this);
  } else if (!resourceLoader()->IsLoading(this)) {
    SetPhase(PHASE_SHOW);
  }
}

// Expects an empty slot and a loaded layout. The sprite stays in the slot until End, so the
// returned reference must not be kept beyond that.
MenuSprite& Telop::Build(Slot slot, std::string_view layout, std::string_view animation) {
  constexpr int32_t DRAW_PRIORITY = 640;
  MenuSprite* sprite = graphic()->AddMenuSprite(this);
  f_sprites[slot] = sprite;
  sprite->SetData(PathOf(layout));
  sprite->SetRenderLayer(f_renderLayer);
  sprite->SetDrawPriority(DRAW_PRIORITY);
  sprite->SetAnimationSpeed(f_speed);
  sprite->PlayAnimation(animation);
  return *sprite;
}

// An empty slot counts as idle, so banners without a second sprite need no case of their own.
bool Telop::IsIdle(Slot slot) const { return f_sprites[slot] == nullptr || !f_sprites[slot]->IsAnimating(); }

void Telop::End() {
  for (engine::Ref<MenuSprite>& sprite : f_sprites) {
    if (sprite != nullptr) graphic()->RemoveMenuSprite(sprite.get());
    sprite = nullptr;
  }
  f_opened = false;
  SetPhase(PHASE_WAIT);
}

void Telop::Show() {
  const Banner& banner = *BannerOf(f_type);
  if (f_sprites[MENU_MAIN] == nullptr) {
    MenuSprite& sprite = Build(MENU_MAIN, banner.layout, banner.animation);
    if (f_type == Type::VS || f_type == Type::VSTutorial) FillCard();
    if ((banner.traits & RAISED) != 0) sprite.SetPosition({0, OFFSET_Y, 0});
    if (banner.course == Course::Goal) {
      // Below the faces of those who are glad or sad of it, as far as the announcer leaves room.
      constexpr float LOWEST = 80, ANNOUNCER_HEIGHT = 457;
      // Moves the banner down by what half the screen height has beyond 457, from 0 to 80. A
      // height of 1000 gives 500 - 457 = 43, so y is -43; 1200 gives 143, held to 80; 900 gives
      // -7, held to 0.
      sprite.SetPosition({0, -std::clamp(display()->GetScreenHeight() / 2 - ANNOUNCER_HEIGHT, 0.0f, LOWEST), 0});
    }
    // Where no announcer speaks, nothing else tells it.
    if (f_type == Type::OwnGoal) sprite.SetText(Data::GetText("GAME_OWN_GOAL", true), "text");
    if (banner.course == Course::Guide) sprite.SetAttachMode(AttachMode::Top);
    PlaySound(banner);
    if (const Announcer::Type message = MessageOf(f_type); message != Announcer::Type::None)
      Announcer::Tell(message, Announcer::CloseMode::Self);
    if (f_type == Type::MyTurnOneMore || f_type == Type::EnemyTurnOneMore) ShowRemainingTime();
    if (banner.course == Course::OpenClose && !banner.subLayout.empty()) Build(MENU_SUB, banner.subLayout, "open");
    return;
  }
  // Until the score has turned over, ShowGoal goes by the phase time, so nothing else may set it
  // back before then.
  if (banner.course == Course::Goal && !f_opened) return ShowGoal();
  if (!f_opened) {
    // Both sprites have to finish opening, but at the end the main one alone decides.
    if (!IsIdle(MENU_MAIN) || !IsIdle(MENU_SUB)) return;
    if (banner.course == Course::OneShot) return End();
    f_opened = true;
    // The stay below counts from the opening, not from the start of the phase.
    SetPhaseTime(0);
    if (banner.course == Course::OpenClose) return CloseSprites();
    if ((banner.traits & WAITS) != 0 || banner.course == Course::Guide) f_sprites[MENU_MAIN]->PlayAnimation("wait");
    return;
  }
  // No time limit: Stop or another Play ends it.
  if (banner.course == Course::Guide) return;
  if (banner.course != Course::OpenClose) {
    // The last word is the announcer's.
    if (f_type == Type::SecondHalfEnd && Playing().announcer && !Playing().announcer->CanClose()) return SetPhaseTime(0);
    // A faster banner also stays for less: 30 at speed 1, 15 at speed 2, and 10 for an own goal at
    // speed 2. The speed divides here, so it must not be 0.
    const auto stay = static_cast<int32_t>((f_type == Type::OwnGoal ? 20.0f : 30.0f) / f_speed);
    // Equality starts the closing once. Later updates pass both tests and wait below for the main
    // sprite to finish; a "greater or equal" would restart the animation each time.
    if (GetPhaseTime() == stay) return CloseSprites();
    if (GetPhaseTime() < stay) return;
  }
  if (IsIdle(MENU_MAIN)) End();
}

void Telop::CloseSprites() {
  for (const engine::Ref<MenuSprite>& sprite : f_sprites) {
    if (sprite != nullptr) sprite->PlayAnimation("close");
  }
}

// Needs the main sprite and the game info. The stadium is written on all three cards; then the
// tutorial adds its title, the battle card its rule, and the common card the two names.
void Telop::FillCard() {
  MenuSprite& card = *f_sprites[MENU_MAIN];
  const GameInfo& gameInfo = *Work().gameInfo;
  if (const FieldInfo* field = Data::GetFieldInfo(gameInfo.fieldID)) card.SetText(field->name, "text_stadium");
  if (f_type == Type::VSTutorial) return card.SetText(gameInfo.stageInfo()->tutorialTelop, "text_title");
  if (IsFormat(Define::FormMatchType::SoccerBattle)) return FillRule();
  // Only people have names here.
  const bool named = Playing().game && gameInfo.stageInfo()->category == StageCategory::Stadium;
  for (const auto& [part, team] :
       {std::pair{"text_player_name", WorkArea::GetMyTeam()}, {"text_enemy_name", WorkArea::GetEnemyTeam()}}) {
    card.SetShown(named, part);
    if (named) card.SetNameText(Playing().game->GetTeamParam(team)->playerName, part);
  }
}

/// In one line or two.
void Telop::FillRule() {
  MenuSprite& card = *f_sprites[MENU_MAIN];
  Build(MENU_SUB, BATTLE_CARD.subLayout, "open").Hook(card.GetGameObject("null_rule"));
  const std::string rule = Work().gameInfo->GetVictoryConditionText();
  // The lines are views, so the text has to stay in a local of its own that outlives them.
  const std::vector<std::string_view> lines = engine::Split(rule, "<br>");
  const bool single = lines.size() == 1;
  // "A" goes whole to text_title_c; "A<br>B" is split between text_title_t and text_title_b. The
  // parts not used are hidden below, as is text_title, which this card never fills.
  card.SetText(lines[0], single ? "text_title_c" : "text_title_t");
  if (!single) card.SetText(lines[1], "text_title_b");
  card.SetShown(single, "text_title_c");
  for (const std::string_view part : {"text_title_t", "text_title_b"}) card.SetShown(!single, part);
  card.Hide("text_title");
}

void Telop::ShowRemainingTime() {
  if (!Playing().game) return;
  const Player& player = *Playing().game->GetActivePlayer();
  const bool limited = player.GetParam()->playTimerOpenEnabled;
  MenuSprite& sprite = *f_sprites[MENU_MAIN];
  sprite.SetShown(limited, "number_timer");
  sprite.SetShown(!limited, "number_infinity");
  // As the timer counts: a second that has begun is a whole one.
  const int64_t seconds = (Clocks::RemainingTime(player.side().playClock) + 999'999) / 1'000'000;
  // The division above rounds up: 4,200,001 left shows 5, exactly 5,000,000 also shows 5, and 0
  // shows 0. Without a limit the number is written too, but its part is hidden.
  sprite.SetNumberVolume(seconds, "number_timer");
  sprite.SetNumberVolume(1, "number_count");
}

/// First the score as it was, then the digits of the side that has scored turn over. The player's own stand on the left, as on
/// the board.
void Telop::ShowGoal() {
  // Points on the phase time, in rising order. The steps are met by equality, so each runs once,
  // and the second sprite built at SCORE_TIME has to be there for the turning after it. The speed
  // does not shorten them.
  constexpr int32_t MESSAGE_TIME = 45, SCORE_TIME = 60, TURN_TIME = 70, CHANGE_TIME = 75, END_TIME = 80;
  const int32_t time = GetPhaseTime();
  const GameTeam scored = Match().turn.lastScoredTeam;
  const auto partOf = [](GameTeam team) { return team == Playing().myTeam ? "number_player" : "number_enemy"; };
  // The points already include the new goal, so `less` gives the score before it. When a side
  // reaches 2, its part shows 1 at first and 2 after the turn.
  const auto write = [&](GameTeam team, int32_t less) {
    f_sprites[MENU_SUB]->SetNumberValue(Match().side(team).points.score() - less,
                                        team == Playing().myTeam ? AlignmentType::Right : AlignmentType::Left, false, partOf(team));
  };
  // Nobody sees a digit from behind.
  const auto turn = [&](float from, float to) {
    for (const std::string_view digit : {"x0", "0x"}) {
      f_sprites[MENU_SUB]->SetRotation({0, from, 0}, {digit, partOf(scored)});
      f_sprites[MENU_SUB]->MoveRotation({0, to, 0}, {.time = CHANGE_TIME - TURN_TIME}, {digit, partOf(scored)});
    }
  };
  if (time == MESSAGE_TIME) {
    CloseMessage();
  } else if (time == SCORE_TIME) {
    Build(MENU_SUB, BannerOf(f_type)->subLayout, "open");
    for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) write(team, team == scored ? 1 : 0);
  } else if (time == TURN_TIME) {
    // The digits turn edge-on within 5, the gap between TURN_TIME and CHANGE_TIME. There the
    // number is exchanged unseen, and the turn goes on from -90 to 0.
    turn(0, 90);
  } else if (time == CHANGE_TIME) {
    write(scored, 0);
    turn(-90, 0);
  } else if (time > END_TIME && IsIdle(MENU_MAIN)) {
    // Hands over to Show, which now counts the stay from 0 and closes the banner like a held one.
    f_opened = true;
    SetPhaseTime(0);
  }
}

}  // namespace Orvane
