#pragma once

#include "framework/DefineTypes.h"

#include <algorithm>
#include <string_view>

namespace Orvane {

/// How the computer's decision graphs name what lies on the pitch.
enum class GraphItem : int32_t {
  Any = 0x1000, RecoveryGP = 0x1100, RecoveryTP = 0x1110, RecoveryKP = 0x1120, RecoverySP = 0x1130, RecoveryTTP = 0x1200,
  FlickShotGageUp = 0x1300, OnceAgainMyTurn = 0x1400, FrostGuard = 0x1500, AddGuard = FrostGuard, AddDrop = 0x1600
};

/// A kind of item on the pitch. A new one is a row here, and what it does in `Game::GiveItemFast`.
struct ItemKind {
  Define::GimmickSkill skill;
  /// `Num`: nobody counts it.
  Define::GameItem countedAs;
  GraphItem graphItem;
  /// The part of the guide above it that tells what it does.
  std::string_view sign;
  /// It gives points back, or flick points.
  bool isRecovery;
  /// The others lie there for ever.
  bool canBePickedUp = true;
};

inline constexpr ItemKind ITEM_KINDS[] = {
    {Define::GimmickSkill::RecoveryGP, Define::GameItem::RecoveryGP, GraphItem::RecoveryGP, "gp", true},
    {Define::GimmickSkill::RecoveryTP, Define::GameItem::RecoveryTP, GraphItem::RecoveryTP, "tp", true},
    {Define::GimmickSkill::RecoveryTTP, Define::GameItem::RecoveryTTP, GraphItem::RecoveryTTP, "ttp", true},
    {Define::GimmickSkill::RecoveryKP, Define::GameItem::RecoveryKP, GraphItem::RecoveryKP, "kp", true, false},
    {Define::GimmickSkill::RecoverySP, Define::GameItem::RecoverySP, GraphItem::RecoverySP, "sp", true, false},
    {Define::GimmickSkill::FlickShotGageUp, Define::GameItem::FlickShotGageUp, GraphItem::FlickShotGageUp, "okp", true},
    {Define::GimmickSkill::OnceAgainMyTurn, Define::GameItem::OnceAgainMyTurn, GraphItem::OnceAgainMyTurn, "turn", false},
    {Define::GimmickSkill::AddPenguinGuard, Define::GameItem::FrostWall, GraphItem::AddGuard, "guard", false},
    {Define::GimmickSkill::AddDropItem, Define::GameItem::Num, GraphItem::AddDrop, "", false},
};

/// Null for what only lies there or gives something else, such as points of an event.
constexpr const ItemKind* FindItemKind(Define::GimmickSkill skill) {
  const ItemKind* found = std::ranges::find(ITEM_KINDS, skill, &ItemKind::skill);
  return found == std::end(ITEM_KINDS) ? nullptr : found;
}

}  // namespace Orvane
