// What the characters on a board bring about: gears that turn, lines that shine, and signs of what each gear raises.
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/BoardEntity.h"
#include "player/Reward.h"
#include "screens/powerup/PowerUpBoard.h"
#include "screens/powerup/PowerUpBoardModel.h"

namespace Orvane {

using engine::ToText;

namespace {

/// A quarter turn of a full gear, and of all gears while their lines are linked.
constexpr int32_t TIME_TURN = 140, TIME_TURN_LINKED = 60;
// Both parts get the same rotation in TurnGear, so they stay in step.
constexpr std::array TURNING_PARTS{"gear_b", "gear_t"};

// BLANK is what ImageOf falls back to, and CheckEffectType compares the header with it to learn
// whether a second sign is there.
constexpr std::string_view BLANK = "blank", LAYOUT_POWER = "layout_power", LAYOUT_ITEM = "layout_item";
// The place in the list is the value of the effect's first argument, so the order must not change:
// 0 gives "ability_gp", 7 gives "ability_catch_power".
constexpr std::array<std::string_view, 8> PARAMETER_IMAGES{"ability_gp",          "ability_tp",         "ability_kp",
                                                           "ability_sp",          "ability_kick_power", "ability_dribble_power",
                                                           "ability_block_power", "ability_catch_power"};
// These are looked up by number as well: the first by the argument of a field position condition,
// the second by the first argument of a special move effect, the third by the type of a book's
// move.
constexpr std::array<std::string_view, 4> POSITION_IMAGES{"ability_fw", "ability_mf", "ability_df", "ability_gk"},
    SKILL_IMAGES{"ability_shoot_skill", "ability_dribble_skill", "ability_block_skill", "ability_keeper_skill"},
    BOOK_IMAGES{"ability_item_shoot", "ability_item_dribble", "ability_item_block", "ability_item_keeper"};
/// The sign moves up where a second one tells for whom it is.
constexpr float HEIGHT_BELOW_HEADER = -0.6f;

// An index outside the list, such as -1 or 8 for the eight parameter images, gives BLANK instead
// of reading past the array.
template <class Images>
std::string_view ImageOf(const Images& images, int32_t index) {
  return index >= 0 && index < std::ssize(images) ? std::string_view(images[static_cast<size_t>(index)]) : BLANK;
}

/// What plays already goes on.
void Play(Sprite& sprite, std::string_view animation) {
  // CheckBoardLink goes over the effects of each gear after every change, so without this check
  // those that have not changed would start over.
  if (!sprite.IsAnimatingByName(animation)) sprite.PlayAnimation(animation);
}

}  // namespace

// Brings the picture in line with the board entity. The model calls it after a load and after
// figures have been taken off. The progress is worked out first, as the panel, the gears and the
// signs are then drawn from the same entity.
void PowerUpBoardModel::CheckBoardLink() {
  BoardEntity& board = GetPowerUpBoard(f_boardInfo->ID);
  f_board.Announce(UpdateBoardProgress(board));
  f_board.SetDetailMessages();
  const bool linked = board.IsLinked();
  bool anyFull = false;
  for (int32_t gear = 0; gear < std::ssize(f_gears); ++gear) {
    const bool full = board.IsGearFullHole(gear);
    anyFull |= full;
    // The link counts only for a gear that is full: 0 keeps the gear still, 140 turns a full one,
    // 60 a full one on a linked board.
    TurnGear(gear, !full ? 0 : linked ? TIME_TURN_LINKED : TIME_TURN);
    for (const auto& effects : {f_effectFullHoleLoops, f_effectFullHoleSingles})
      Play(*effects[static_cast<size_t>(gear)], !full ? "idle" : linked ? "link" : "normal");
    CheckEffectType(gear);
  }
  ShowLines();
  ShowLinkCount();
  // The exchange has to stand left of the test for a full gear. It then clears the flag on each
  // call, also when the board is empty, and the silence lasts for one call only.
  if (!std::exchange(f_silent, false) && anyFull)
    SOUND::SE().PLAY(linked ? Define::SE::SpecialmoveSuccess : Define::SE::BallAdsorb);
}

/// A gear looks the same after a quarter turn.
void PowerUpBoardModel::TurnGear(int32_t gearNo, int32_t time) {
  // A gear that already turns at this speed is left alone, or each change elsewhere on the board
  // would throw it back to its start. CreateBoardModel clears the stored times, so that new gears
  // are set going again.
  if (std::exchange(f_turnTimes[static_cast<size_t>(gearNo)], time) == time) return;
  Sprite& gear = *f_gears[static_cast<size_t>(gearNo)];
  for (const char* part : TURNING_PARTS) {
    // The old loop has to end and the part go back to zero first, so that the new quarter turn
    // starts from rest. With a time of 0 the gear stays there.
    gear.CancelMoveRotation(part);
    gear.SetRotation(Vector3{}, part);
    if (time > 0) gear.MoveRotation({0, 90, 0}, {time, Mode::Linear, Interpolation::LoopType::Loop}, part);
  }
}

void PowerUpBoardModel::ShowLines() {
  const BoardEntity& board = GetPowerUpBoard(f_boardInfo->ID);
  for (const PowerUpBoardInfo::Line& line : f_boardInfo->lines) {
    const int32_t first = f_boardInfo->ToGearNo(line.gearIDs[0]), second = f_boardInfo->ToGearNo(line.gearIDs[1]);
    // A line counts only when both of its gears are found on this board, as both numbers are used
    // as indices below.
    if (first == -1 || second == -1) continue;
    const bool linked = board.IsLineLinked(line);
    // The first gear of a line shines at its hole 04, the second at its hole 00, where CreateGear
    // has hooked the two sets of rings.
    Play(*f_effectSecretHoles[static_cast<size_t>(first)], linked ? "link" : "idle");
    Play(*f_effectSecretHoles2[static_cast<size_t>(second)], linked ? "link" : "idle");
    Play(*f_effectLinkLines[static_cast<size_t>((first + 1) % std::ssize(f_gears))], linked ? "normal" : "idle");
  }
}

void PowerUpBoardModel::ShowLinkCount() {
  const BoardEntity& board = GetPowerUpBoard(f_boardInfo->ID);
  const int32_t count = CountCharactersOnBoard(board);
  // The two digits are separate images: 12 characters give "number_1" and "number_2", 7 give
  // "number_0" and "number_7".
  f_effectLinkCount->SetImage("number_" + ToText(count / 10), {"0x", "number"});
  f_effectLinkCount->SetImage("number_" + ToText(count % 10), {"x0", "number"});
  // The marks of single full gears go away once the whole board is linked.
  for (int32_t gear = 0; gear < std::ssize(f_gears); ++gear)
    f_effectLinkCount->SetShown(!board.IsLinked() && board.IsGearFullHole(gear), "link_" + ToText(gear));
  Play(*f_effectLinkCount, board.IsLinked() ? "link" : board.IsDiskFullHole() ? "line" : "normal");
}

// The sign on each gear

void PowerUpBoardModel::CheckEffectType(int32_t gearNo) {
  Sprite& monitor = *f_gearMonitors[static_cast<size_t>(gearNo)];
  const PowerUpBoardEffectInfo* info = GetPowerUpBoard(f_boardInfo->ID).GetGearEffect(gearNo).info;
  // A gear without an effect leaves here, before its monitor is touched.
  if (info == nullptr) return;
  // The sign tells of the first effect alone, even if a gear has more.
  const auto& [type, arguments] = info->effects[0];
  using Type = Define::PowerUpBoardEffectType;
  using Condition = Define::PowerUpBoardEffectActivateCondition;
  // Both layouts are set each time, so the one that doesn't fit the type is hidden. A type named
  // in neither line hides both.
  monitor.SetShown(type == Type::ItemGet, LAYOUT_ITEM);
  monitor.SetShown(type == Type::ParameterRate || type == Type::ParameterFixed || type == Type::SpecialMovePowerRate ||
                       type == Type::AttributeBonusRate,
                   LAYOUT_POWER);
  if (type == Type::ItemGet) return ShowItem(gearNo);

  std::string_view power = BLANK, header = BLANK;
  if (type == Type::SpecialMovePowerRate) {
    // An attribute in the second argument goes before the kind of skill in the first; -1 there
    // means that no attribute is given.
    power = arguments[1] != -1 ? ImageOf(Data::AttributeImageNames, arguments[1]) : ImageOf(SKILL_IMAGES, arguments[0]);
  } else if (type == Type::AttributeBonusRate) {
    if (info->activateCondition == Condition::CharacterAttribute)
      power = ImageOf(Data::AttributeImageNames, info->activateConditionArgument);
  } else {
    power = ImageOf(PARAMETER_IMAGES, arguments[0]);
    if (info->activateCondition == Condition::CharacterAttribute)
      header = ImageOf(Data::AttributeImageNames, info->activateConditionArgument);
    if (info->activateCondition == Condition::FieldPosition) header = ImageOf(POSITION_IMAGES, info->activateConditionArgument);
  }
  monitor.SetImage(power, {"power", LAYOUT_POWER});
  monitor.SetImage(header, {"header", LAYOUT_POWER});
  // A condition whose argument has no image leaves the header blank too, and the sign then stays
  // in the middle.
  monitor.SetPosition(Vector3{0, header == BLANK ? 0 : HEIGHT_BELOW_HEADER, 0}, {"power", LAYOUT_POWER});
}

void PowerUpBoardModel::ShowItem(int32_t gearNo) {
  Sprite& monitor = *f_gearMonitors[static_cast<size_t>(gearNo)];
  // The icon is that of the item for linked gears, not the one from `effectValues`. LoadFiles has
  // loaded both.
  const int32_t itemID = f_boardInfo->gearInfos[static_cast<size_t>(gearNo)]->linkEffectValues[0][Define::Rarity::E];
  monitor.SetTexture(Reward::GetIconTextureFullName(itemID, Define::TextureSize::X128), {"texture_item", LAYOUT_ITEM});
  // An item that is no secret book leaves both pointers null, and the two images below then become
  // blank.
  const SecretBookInfo* book = Reward::IsSecretBook(itemID) ? Data::GetSecretBookInfo(itemID) : nullptr;
  const SpecialMoveInfo* move = book != nullptr ? book->specialMoveInfo : nullptr;
  monitor.SetImage(move != nullptr ? ImageOf(Data::AttributeImageNames, +move->attribute) : BLANK, {"attribute", LAYOUT_ITEM});
  monitor.SetImage(move != nullptr ? ImageOf(BOOK_IMAGES, +move->type) : BLANK, {"position", LAYOUT_ITEM});
  monitor.SetImage("ability_item", {"header", LAYOUT_ITEM});
  // The checkmark shows once the board entity holds a reward item for this gear, that is, anything
  // but -1.
  monitor.SetShown(GetPowerUpBoard(f_boardInfo->ID).GetRewardItemID(gearNo) != -1, {"checkmark", LAYOUT_ITEM});
}

}  // namespace Orvane
