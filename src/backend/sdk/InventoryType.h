#pragma once

#include <cstdint>
#include <string_view>

/// Why the backend has put something into a player's inventory. The service writes it, and the game goes by it.
namespace KvSystem::InventoryType {

inline constexpr int32_t PURCHASED = 100, GIVEN_AS_LOGIN_BONUS = 105, REWARD_FOR_INVITATION = 106, PURCHASED_WITH_VC = 108,
                         GIVEN_AS_ACHIEVEMENT = 109, GIVEN_AS_CBT_INCENTIVE = 110, GIVEN_AS_RANKING_REWARD = 111,
                         GIVEN_AS_STEP_UP_LOT = 113;

/// Whether a draw has left it there: one whose answer got lost. What coins buy has its type too, so its message begins with a mark.
inline bool IsFromDraw(int32_t type, std::string_view message) {
  return type == GIVEN_AS_STEP_UP_LOT || (type == PURCHASED_WITH_VC && message.substr(0, message.find(',')) == "ガチャ");
}

}  // namespace KvSystem::InventoryType
