/*
 * Shows the short-lived layouts that pop up during a match: calls over the players and the ball,
 * banners for special moves, and numbers for gains and losses. BalloonEffect runs the shared
 * course of loading, opening, waiting and closing, while its subclasses choose a Look and fill in
 * hooks such as OnBuilt and GetPlace. PowerDetailEffect and PositionChangeBalloonEffect run a
 * course of their own. ShowRecovery and the damage numbers look at the effects already entered, to
 * keep new ones readable beside them.
 */
#include "match/show/BalloonEffects.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "match/hud/GameFooter.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <cstdlib>

namespace Orvane {

using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr const char* PREFAB_NAME_MOVE_BALLOON = "MenuPrefabs/Effects/effect_game_balloon_footer_special_0";
// The order here and in the tables below is that of the matching enums, because the enum's value
// serves as the index. A new kind needs its entry at the same place.
constexpr std::array ChancePrefabNames{
    "MenuPrefabs/Effects/effect_game_balloon_chance_shootblock", "MenuPrefabs/Effects/effect_game_balloon_chance_comboshoot",
    "MenuPrefabs/Effects/effect_game_balloon_chance_shootchain", "MenuPrefabs/Effects/effect_game_balloon_special_enemy"};
constexpr std::array KeeperPrefabNames{"MenuPrefabs/Effects/effect_game_balloon_keeper_0",
                                       "MenuPrefabs/Effects/effect_game_balloon_keeper_1"};
constexpr std::array ActionPrefabNames{
    "MenuPrefabs/Effects/effect_game_balloon_nice", "MenuPrefabs/Effects/effect_game_balloon_miss",
    "MenuPrefabs/Effects/effect_game_balloon_lucky", "MenuPrefabs/Effects/effect_game_balloon_passcut"};
constexpr std::array ChangePrefabNames{"MenuPrefabs/Effects/effect_game_balloon_playerchange",
                                       "MenuPrefabs/Effects/effect_game_balloon_positionchange"};

constexpr int32_t DRAW_PRIORITY_SPECIAL = 520, DRAW_PRIORITY_NAMED_MOVE = 530;
constexpr int32_t CHANGE_TIME = 30;
/// Above this line of the screen a balloon hangs under its figure.
constexpr float CHANGE_TOP_HEIGHT = 300;
constexpr Vector3 NAMED_MOVE_POSITION{0, 330, 0};

/// Null outside the table.
template <class Type, size_t N>
const char* NameOf(const std::array<const char*, N>& names, Type type) {
  // A None of -1 turns into the largest size_t, fails the range test and yields null, so one
  // comparison covers both ends.
  const auto index = static_cast<size_t>(type);
  return index < N ? names[index] : nullptr;
}

// Without a character there is no place, and Follow then leaves the sprite where it is.
std::optional<Vector3> Above(const Character* character, float height) {
  if (character == nullptr) return std::nullopt;
  return character->GetPosition() + Vector3(0, height, 0);
}

// Null info is allowed and gives the common sound; BlockBalloonEffect uses this for a dribble.
void PlayTelopSound(const SpecialMoveInfo* info) {
  const bool override = info != nullptr && info->category == Define::SpecialMoveCategory::Override;
  SOUND::SE().PLAY(override ? Define::SE::TelopOverride : Define::SE::GameCommonTelop);
}

}  // namespace

void BalloonEffect::OnStart() {
  if (f_look.loaded) SetPhase(PHASE_LOAD);
  else Build();
}

// OnBuilt runs only when there is a layout, so overrides may use f_menuSprite without a check. It
// comes after "open" has started, which lets an override replace that animation. Follow comes
// last, so that a balloon with a place stands there from the start.
void BalloonEffect::Build() {
  if (f_look.layout != nullptr) {
    f_menuSprite = graphic()->AddMenuSprite(this);
    f_menuSprite->SetData(f_look.layout);
    if (f_look.renderLayer != -1) f_menuSprite->SetRenderLayer(f_look.renderLayer);
    if (f_look.drawPriority != -1) f_menuSprite->SetDrawPriority(f_look.drawPriority);
    f_menuSprite->PlayAnimation("open");
    OnBuilt();
  }
  SetPhase(PHASE_OPEN);
  Follow();
}

// With no sprite every animation counts as over, so an effect without a layout passes through its
// phases one update at a time and exits, unless its Look says that it stays.
void BalloonEffect::OnUpdate() {
  const auto isOver = [this](std::string_view animation) {
    return f_menuSprite == nullptr || !f_menuSprite->IsAnimatingByName(animation);
  };
  switch (GetPhase()) {
    case PHASE_LOAD:
      // Both requests, the layout's and whatever OnLoad adds, go out in the same update; from the
      // next one on, Build waits until the loader is idle, so it finds both. The early return
      // skips Follow, as there is no sprite to move yet.
      if (GetPhaseTime() == 0) {
        resourceLoader()->LoadRsPrefab({f_look.layout}, this);
        OnLoad();
      } else if (!resourceLoader()->IsLoading()) {
        Build();
      }
      return;
    case PHASE_OPEN:
      if (!isOver("open")) break;
      if (f_menuSprite != nullptr) f_menuSprite->PlayAnimation("wait");
      SetPhase(PHASE_WAIT);
      break;
    case PHASE_WAIT:
      if (!f_look.stays && IsWaitOver()) Close();
      break;
    // Reached through Close, whether from the wait above or from outside.
    case PHASE_CLOSE:
      if (isOver("close")) return Exit();
      break;
    default: break;
  }
  Follow();
}

// The wait lasts as long as the layout's own "wait" animation. Overrides can lengthen it, as
// BlockBalloonEffect does with a minimum phase time.
bool BalloonEffect::IsWaitOver() const { return f_menuSprite == nullptr || !f_menuSprite->IsAnimatingByName("wait"); }

// May come in any phase. During loading there is no sprite yet, so the effect only changes phase
// and exits at its next update without ever being built.
void BalloonEffect::Close() {
  if (f_menuSprite != nullptr) f_menuSprite->PlayAnimation("close");
  SetPhase(PHASE_CLOSE);
}

// Runs again with each update after loading, so the balloon keeps up with a moving target. If
// there is no place, or the place has no menu position, the last position stays. Depth is set to
// 0.
void BalloonEffect::Follow() {
  const std::optional<Vector3> place = GetPlace();
  const std::optional<Vector3> position = place && f_menuSprite != nullptr ? ToMenuPosition(*place) : std::nullopt;
  if (position) f_menuSprite->SetPosition({position->x, position->y, 0});
}

// A missing character counts as the enemy's. Needs the sprite, so call it from OnBuilt.
void BalloonEffect::ShowSide(const Character* character) {
  const bool mine = character != nullptr && character->GetTeam() == Work().GetMyTeam();
  f_menuSprite->SetShown(mine, "player");
  f_menuSprite->SetShown(!mine, "enemy");
}

// Special moves

ChanceBalloonEffect::ChanceBalloonEffect(Type type, float ratio)
    : BalloonEffect({.layout = NameOf(ChancePrefabNames, type), .drawPriority = 510, .stays = true}), f_ratio(ratio) {}
// Set once: this class gives no place, so Follow doesn't move it afterwards and OnClipBegan
// doesn't end it.
void ChanceBalloonEffect::OnBuilt() { f_menuSprite->SetPositionByRatio({0, f_ratio}); }

// The two kinds behave differently: Special stays until closed and keeps the layout's position,
// while Normal follows the keeper and closes itself when its wait is over.
KeeperBalloonEffect::KeeperBalloonEffect(BalloonType balloonType, Character* character)
    : BalloonEffect(balloonType == BalloonType::Special
                        ? Look{KeeperPrefabNames[1], Define::RENDER_LAYER_SUBSCREEN, DRAW_PRIORITY_SPECIAL, true, true}
                        : Look{.layout = KeeperPrefabNames[0], .loaded = true}),
      f_balloonType(balloonType), f_character(character) {}
// The choice of side and the sound belong to the Special layout only.
void KeeperBalloonEffect::OnBuilt() {
  if (f_balloonType != BalloonType::Special) return;
  ShowSide(f_character);
  SOUND::SE().PLAY(Define::SE::GameCommonTelop);
}
std::optional<Vector3> KeeperBalloonEffect::GetPlace() const {
  return f_balloonType == BalloonType::Normal ? Above(f_character, 5) : std::nullopt;
}

ShootBalloonEffect::ShootBalloonEffect(int32_t specialMoveID, Character* character)
    : BalloonEffect(
          {"MenuPrefabs/Effects/effect_game_balloon_shoot_1", Define::RENDER_LAYER_SUBSCREEN, DRAW_PRIORITY_SPECIAL, true, true}),
      f_character(character), f_specialMoveInfo(Data::GetSpecialMoveInfo(specialMoveID)) {}
// The info may be null for an unknown ID; the sound then falls back to the common one.
void ShootBalloonEffect::OnBuilt() {
  ShowSide(f_character);
  PlayTelopSound(f_specialMoveInfo);
}

PowerFluctuationEffect::PowerFluctuationEffect(bool up, int32_t renderLayer, engine::SceneObject* target)
    : BalloonEffect({"MenuPrefabs/Effects/effect_game_special_count_arrow", renderLayer, 551, true, true}), f_up(up),
      f_target(target) {}
// Hooked to the target instead of following a point of the pitch, so GetPlace stays empty and only
// Close ends it.
void PowerFluctuationEffect::OnBuilt() {
  f_menuSprite->SetShown(f_up, "up");
  f_menuSprite->SetShown(!f_up, "down");
  f_menuSprite->Hook(f_target);
}

namespace {

// Distance in Unicode from the ASCII characters to their full-width forms: "2" is U+0032, and its
// wide form is U+FF12.
constexpr char16_t FULL_WIDTH = 0xFEE0;
constexpr float DETAIL_HEIGHT = -150;

// Shifts every unit without looking at it, so pass only text whose characters have a counterpart
// at that distance. Digits, the minus and the percent sign do; a space doesn't.
std::string MoveUnits(std::string_view text, char16_t way) {
  std::u16string units = engine::ToUtf16(text);
  for (char16_t& unit : units) unit = static_cast<char16_t>(unit + way);
  return engine::ToUtf8(units);
}

}  // namespace

std::string PowerDetailEffect::ConvertToFullWidth(std::string_view text) { return MoveUnits(text, FULL_WIDTH); }
// The negated distance wraps to 0x0120 in 16 bits, and so does the sum: 0xFF12 + 0x0120 leaves
// 0x0032, the plain "2".
std::string PowerDetailEffect::ConvertToHalfWidth(std::string_view text) {
  return MoveUnits(text, static_cast<char16_t>(-FULL_WIDTH));
}

std::string PowerDetailEffect::GetText() const {
  using enum MovePower::CorrectionType;
  const std::string_view text = f_powerBonusType == AttributeMatch                   ? "GAME_POWER_ATTRIBUTE_MATCH"
                                : f_powerBonusType == AttributeComparisonOfCharacter ? "GAME_POWER_ATTRIBUTE_COMPARISON"
                                : f_powerBonusType == NearbyKizunaCharacter          ? "GAME_POWER_KIZUNA"
                                                                                     : "";
  if (text.empty()) return {};
  // Rounding absorbs the error of the float: a rate of 0.2 becomes 20, written in full-width
  // digits, and -0.1 becomes -10 with a wide minus.
  return engine::FormatText(Data::GetText(text, true), ConvertToFullWidth(engine::ToText(Mathf::RoundToInt(f_rate * 100))));
}

// Starts a whole screen width outside its own side, -width for the left and +width for the right,
// so that the opening move brings it in to x = 0.
void PowerDetailEffect::OnStart() {
  const bool left = f_team == GameTeam::Left;
  const float width = display()->GetScreenWidth();
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData("MenuPrefabs/Effects/effect_game_special_slide_material");
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_sprite->SetDrawPriority(Define::DRAW_PRIORITY_UI_GAME);
  f_sprite->SetAttachMode(left ? AttachMode::LeftTop : AttachMode::RightTop);
  f_sprite->SetPosition({left ? -width : width, DETAIL_HEIGHT, 0});
  f_sprite->SetText(GetText(), left ? "text_left" : "text_right");
  // Both symbols get the image, whichever side is in use. A rate of exactly 0 takes the minus.
  for (const std::string_view symbol : {"symbol_left", "symbol_right"})
    f_sprite->SetImage(f_rate > 0 ? "game_special_mater_plus" : "game_special_mater_minus", symbol);
  SetPhase(PHASE_OPEN);
}

// Opening and closing work alike: phase time 0 starts the movement, and later updates wait until
// it has ended before going on. The wait between them is a plain count of ticks.
void PowerDetailEffect::OnUpdate() {
  constexpr int32_t SHOWN_TIME = 7;
  if (GetPhase() == PHASE_WAIT) return GetPhaseTime() >= SHOWN_TIME ? SetPhase(PHASE_CLOSE) : void();
  if (GetPhaseTime() > 0) {
    if (f_sprite->IsPositionMoving() || f_sprite->IsAlphaMoving()) return;
    return GetPhase() == PHASE_OPEN ? SetPhase(PHASE_WAIT) : Exit();
  }
  if (GetPhase() == PHASE_OPEN) return f_sprite->MovePosition({0, DETAIL_HEIGHT, 0}, {3, Interpolation::Mode::Sub});
  // Moving and fading start together, and Exit comes only after both have ended.
  f_sprite->MovePosition({}, {10});
  f_sprite->MoveAlpha(0, {5});
}

// The telop depends on the move and on the character's main series. If either info is missing, its
// prefab name stays empty and the balloon appears without a telop.
NamedMoveBalloonEffect::NamedMoveBalloonEffect(int32_t specialMoveID, Character* character)
    : BalloonEffect({.layout = PREFAB_NAME_MOVE_BALLOON, .drawPriority = DRAW_PRIORITY_NAMED_MOVE, .loaded = true}),
      f_specialMoveInfo(Data::GetSpecialMoveInfo(specialMoveID)), f_character(character) {
  const CharacterInfo* info = character == nullptr ? nullptr : character->GetCharacterInfo();
  if (f_specialMoveInfo == nullptr || info == nullptr) return;
  f_specialMoveClipInfo = f_specialMoveInfo->GetSpecialMoveClipInfo(info->mainSeries);
  f_prefabNameTelopEffect = SpecialMove::GetTelopEffectPrefabName(f_specialMoveClipInfo, info->mainSeries);
}
// Called right after the layout's own request, so the loading phase covers this prefab too.
void NamedMoveBalloonEffect::OnLoad() {
  if (!f_prefabNameTelopEffect.empty()) resourceLoader()->LoadRsPrefab({f_prefabNameTelopEffect}, this);
}
void NamedMoveBalloonEffect::OnBuilt() {
  ShowSide(f_character);
  if (f_prefabNameTelopEffect.empty()) return;
  f_telop = graphic()->AddMenuSprite(this);
  f_telop->SetData(f_prefabNameTelopEffect);
  // Dummy clip data has no artwork of the move's name, so the name is written as text.
  if (f_specialMoveClipInfo->usedDummyData) f_telop->SetText(f_specialMoveInfo->name, "text_dummy_special");
  // Hangs on a node of the balloon's layout, which makes it move along with the balloon.
  f_telop->Hook(f_menuSprite->GetGameObject("null_telop"));
  f_telop->SetDrawPriority(DRAW_PRIORITY_NAMED_MOVE);
}

// The base has to run first, as it picks the side and adds the telop. The position is then fixed,
// since no place is given to follow.
void DribbleBalloonEffect::OnBuilt() {
  NamedMoveBalloonEffect::OnBuilt();
  f_menuSprite->SetPosition(NAMED_MOVE_POSITION);
  PlayTelopSound(f_specialMoveInfo);
}

// None hides the head image, Dribble also moves the balloon to the fixed position, and Shoot
// leaves it where the layout has it.
void BlockBalloonEffect::OnBuilt() {
  NamedMoveBalloonEffect::OnBuilt();
  const bool dribble = f_blockType == BlockType::Dribble;
  if (f_blockType == BlockType::None) f_menuSprite->Hide("head");
  else f_menuSprite->SetImage(dribble ? "block_dribble" : "block_shoot", "head");
  if (dribble) f_menuSprite->SetPosition(NAMED_MOVE_POSITION);
  // A dribble passes null on purpose: it gets the common sound even if the move is an Override.
  PlayTelopSound(dribble ? nullptr : f_specialMoveInfo);
}

// Numbers

void NumberBalloonEffect::OnBuilt() {
  // IsAt compares the same hook and offset height that are applied here, which is how ShowRecovery
  // finds the lines already taken.
  f_menuSprite->SetNumberVolume(f_volume);
  if (f_hookObject != nullptr) f_menuSprite->Hook(f_hookObject);
  f_menuSprite->SetPositionOffset(f_offsetPosition);
}

// This Look and the two after it leave `loaded` and `stays` false, so these numbers are built at
// once and close by themselves after the wait.
GPRecoverBalloonEffect::GPRecoverBalloonEffect(int32_t volume, const Vector3& offsetPosition, SceneObject* hookObject,
                                               int32_t drawPriority)
    : NumberBalloonEffect({"MenuPrefabs/Effects/effect_game_number_plus_gp", Define::RENDER_LAYER_SUBSCREEN, drawPriority},
                          volume, offsetPosition, hookObject) {}
TPRecoverBalloonEffect::TPRecoverBalloonEffect(int32_t volume, const Vector3& offsetPosition, SceneObject* hookObject,
                                               int32_t drawPriority)
    : NumberBalloonEffect({"MenuPrefabs/Effects/effect_game_number_plus_tp", Define::RENDER_LAYER_SUBSCREEN, drawPriority},
                          volume, offsetPosition, hookObject) {}
TTPRecoverBalloonEffect::TTPRecoverBalloonEffect(int32_t volume, const Vector3& offsetPosition, SceneObject* hookObject,
                                                 int32_t drawPriority)
    : NumberBalloonEffect({"MenuPrefabs/Effects/effect_game_number_plus_ttp", Define::RENDER_LAYER_UI, drawPriority}, volume,
                          offsetPosition, hookObject) {}

// Does nothing for the other team, or while the footer, its face icons or the effect list is
// missing.
void ShowRecovery(const Character& character, int32_t GP, int32_t TP) {
  constexpr float HEIGHT = 70, LINE_HEIGHT = 48, INSET = 8;
  constexpr int32_t PRIORITY = 695;
  const GameFooter* footer = Playing().gameFooter;
  const MenuSprite* faces = footer == nullptr ? nullptr : footer->GetFaceIconMenuSprite();
  if (faces == nullptr || Work().effect == nullptr || character.GetTeam() != WorkArea::GetMyTeam()) return;
  // Nodes count from 1 and cards from 0: card 2 hangs on "null_team_item_3". Its GP number gets
  // priority 695 + 20 = 715 and its TP number 720; steps of 10 keep the cards apart.
  const int32_t card = character.no() % SIDE_CHARACTER_NUM, priority = PRIORITY + 10 * card;
  SceneObject* hook = faces->GetGameObject("null_team_item_" + engine::ToText(card + 1));
  // Over what is still to be read there.
  const auto findPlace = [=] {
    // The outer ones are wider than the room beside their cards.
    Vector3 place(card == 0 ? INSET : card == SIDE_CHARACTER_NUM - 1 ? -INSET : 0, HEIGHT, 0);
    // Comparing floats exactly works because all heights come from the same steps: 70, 118, 166
    // and so on. The first one free of both GP and TP numbers on this card is taken.
    const auto isThere = [&](const NumberBalloonEffect* other) { return other->IsAt(hook, place.y); };
    while (std::ranges::any_of(Work().effect->GetEffectObjects<GPRecoverBalloonEffect>(), isThere) ||
           std::ranges::any_of(Work().effect->GetEffectObjects<TPRecoverBalloonEffect>(), isThere))
      place.y += LINE_HEIGHT;
    return place;
  };
  // Each number looks for its place just before it is entered, TP ahead of GP.
  if (TP > 0) Work().effect->Entry(MakeTask<TPRecoverBalloonEffect>(TP, findPlace(), hook, priority + 5));
  if (GP > 0) Work().effect->Entry(MakeTask<GPRecoverBalloonEffect>(GP, findPlace(), hook, priority));
}

// On the pitch

namespace {
// Starts from 200, so the first number gets 201. With 201 and 204 still standing the next gets
// 205, and once all have gone the count is back at 201.
int32_t NextDamagePriority() {
  int32_t highest = 200;
  if (Work().effect == nullptr) return highest + 1;
  for (const DamagesNumberEffect* other : Work().effect->GetEffectObjects<DamagesNumberEffect>())
    highest = std::max(highest, other->GetDrawPriority());
  return highest + 1;
}
}  // namespace

DamagesNumberEffect::DamagesNumberEffect(const Character* character, int32_t damageVolume,
                                         Define::StatusCondition statusCondition)
    : BalloonEffect({.layout = "MenuPrefabs/Effects/effect_game_number_minus_gp", .drawPriority = NextDamagePriority()}),
      f_character(character), f_damageVolume(damageVolume), f_statusCondition(statusCondition) {}
void DamagesNumberEffect::OnBuilt() {
  // The layout gets the bare amount, and the symbol marks a loss: -120 shows 120 with it, +120
  // without it.
  f_menuSprite->SetNumberVolume(std::abs(f_damageVolume));
  f_menuSprite->SetShown(f_damageVolume < 0, "symbol");
  if (f_statusCondition == Define::StatusCondition::None) return;
  const int32_t imageID = StatusConditionInfo::GetStatusConditionImageID(f_statusCondition);
  // An ID of -1 means that the condition has no image, so the "status" part is left alone.
  if (imageID != -1) f_menuSprite->PlayAnimation(std::to_string(imageID), "status");
}
std::optional<Vector3> DamagesNumberEffect::GetPlace() const { return Above(f_character, 11); }

KickBalloonEffect::KickBalloonEffect(Character* character, int32_t shout)
    : BalloonEffect({.layout = "MenuPrefabs/Effects/effect_game_balloon_shoot_0"}), f_character(character), f_shout(shout) {}
// The number becomes part of the image's name, so 2 picks "voice_shoot_2"; the caller keeps it
// within the images that exist.
void KickBalloonEffect::OnBuilt() { f_menuSprite->SetImage("voice_shoot_" + engine::ToText(f_shout), "2"); }
std::optional<Vector3> KickBalloonEffect::GetPlace() const { return Above(f_character, 11); }

CharacterActionEffect::CharacterActionEffect(Type type, const Vector3& position)
    : BalloonEffect({.layout = NameOf(ActionPrefabNames, type), .renderLayer = Define::RENDER_LAYER_UI}), f_position(position) {}
// A type of None has no layout, so Build skips this and no sound is played.
void CharacterActionEffect::OnBuilt() { SOUND::SE().PLAY(Define::SE::Nice); }

TacticsBallBalloonEffect::TacticsBallBalloonEffect(BalloonPosition balloonPosition)
    : BalloonEffect({"MenuPrefabs/Effects/effect_game_balloon_tactics", Define::RENDER_LAYER_UI, 200, false, true}),
      f_balloonPosition(balloonPosition) {}
// Only the pointer for the chosen side remains. "wait" replaces the "open" that Build has just
// started, so the opening phase ends at the next update.
void TacticsBallBalloonEffect::OnBuilt() {
  f_menuSprite->Hide(f_balloonPosition == BalloonPosition::Bottom ? "t" : "b");
  f_menuSprite->PlayAnimation("wait");
}
// Includes the ball's own offset, so the pointer goes along with that as well. Without a ball it
// stays where it was.
std::optional<Vector3> TacticsBallBalloonEffect::GetPlace() const {
  const Ball* ball = Playing().ball;
  if (ball == nullptr) return std::nullopt;
  return ball->GetPosition() + ball->GetPositionOffset();
}

PositionChangeBalloonEffect::PositionChangeBalloonEffect(BalloonType type, Character* character)
    : f_type(type), f_targetCharacter(character) {}

// Follow must come before the height is read, since the position decides which half shows: 299
// gives "t", 300 gives "b". The choice is made once and doesn't change if the character moves on.
void PositionChangeBalloonEffect::OnAwake() {
  EffectObject::OnAwake();
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(ChangePrefabNames[static_cast<size_t>(f_type)]);
  Follow();
  const bool low = f_menuSprite->GetPosition().y < CHANGE_TOP_HEIGHT;
  f_menuSprite->SetShown(low, "t");
  f_menuSprite->SetShown(!low, "b");
  f_menuSprite->PlayAnimation("open");
}
// Ends by count alone, with no closing animation.
void PositionChangeBalloonEffect::OnUpdate() {
  if (GetPhaseTime() >= CHANGE_TIME) Exit();
}
// Also runs before each render. Unlike the balloons' Follow it keeps the depth that ToMenuPosition
// returns.
void PositionChangeBalloonEffect::Follow() {
  const std::optional<Vector3> place = Above(f_targetCharacter, 5);
  const std::optional<Vector3> position = place && f_menuSprite != nullptr ? ToMenuPosition(*place) : std::nullopt;
  if (position) f_menuSprite->SetPosition(*position);
}

}  // namespace Orvane
