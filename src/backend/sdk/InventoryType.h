#pragma once

#include <cstdint>
#include <string_view>

/// Why the backend has put something into a player's inventory. The service writes it, and the game goes by it.
namespace KvSystem::InventoryType {

/// For money, for coins or from a draw, for an achievement, and from a set that is drawn step by step.
inline constexpr int32_t PAID = 100, BOUGHT = 108, ACHIEVEMENT = 109, DRAWN = 113;

/// Whether a draw has left it there: one whose answer got lost. What coins buy has its type too, so its message begins with a mark.
inline bool IsFromDraw(int32_t type, std::string_view message) {
  return type == DRAWN || (type == BOUGHT && message.substr(0, message.find(',')) == "ガチャ");
}

}  // namespace KvSystem::InventoryType
