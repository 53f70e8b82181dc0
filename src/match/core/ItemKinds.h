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
  /// The others lie there for ever.
  bool canBePickedUp = true;

  /// What gives points back, or flick points.
  constexpr bool IsRecovery() const { return countedAs <= Define::GameItem::FlickShotGageUp; }
};

inline constexpr ItemKind ITEM_KINDS[] = {
    {Define::GimmickSkill::RecoveryGP, Define::GameItem::RecoveryGP, GraphItem::RecoveryGP, "gp"},
    {Define::GimmickSkill::RecoveryTP, Define::GameItem::RecoveryTP, GraphItem::RecoveryTP, "tp"},
    {Define::GimmickSkill::RecoveryTTP, Define::GameItem::RecoveryTTP, GraphItem::RecoveryTTP, "ttp"},
    {Define::GimmickSkill::RecoveryKP, Define::GameItem::RecoveryKP, GraphItem::RecoveryKP, "kp", false},
    {Define::GimmickSkill::RecoverySP, Define::GameItem::RecoverySP, GraphItem::RecoverySP, "sp", false},
    {Define::GimmickSkill::FlickShotGageUp, Define::GameItem::FlickShotGageUp, GraphItem::FlickShotGageUp, "okp"},
    {Define::GimmickSkill::OnceAgainMyTurn, Define::GameItem::OnceAgainMyTurn, GraphItem::OnceAgainMyTurn, "turn"},
    {Define::GimmickSkill::AddPenguinGuard, Define::GameItem::FrostWall, GraphItem::AddGuard, "guard"},
    {Define::GimmickSkill::AddDropItem, Define::GameItem::Num, GraphItem::AddDrop, ""},
};

/// Null for what only lies there or gives something else, such as points of an event.
constexpr const ItemKind* FindItemKind(Define::GimmickSkill skill) {
  const ItemKind* found = std::ranges::find(ITEM_KINDS, skill, &ItemKind::skill);
  return found == std::end(ITEM_KINDS) ? nullptr : found;
}

}  // namespace Orvane
