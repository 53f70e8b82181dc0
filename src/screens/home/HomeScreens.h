#pragma once

#include "screens/home/Home.h"

namespace Orvane {

class Header;
class Shop;
class SubScreen;

/// The doors of home: which screen lies behind each way from it. Whoever makes a screen fills in its line in
/// `HomeScreens.cpp`. As long as that is empty the door stays shut, and what leads there is grey.
namespace HomeScreens {

/// To a great part of the game. Home shows one of them at a time.
struct SceneDoor {
  Home::Scene scene;
  /// The phase of home while the scene is shown.
  int32_t phase;
  int32_t childMenuNo;
  /// Null when there is nothing to show: home goes back to its own scene then.
  SubScreen* (*open)(Home& home) = nullptr;
  /// Puts what the player has changed there into the player's data. It is sent before another scene comes.
  void (*save)() = nullptr;
};

/// To a screen or dialog in front of the scene.
struct FunctionDoor {
  Home::Function function;
  int32_t childMenuNo = Home::CHILD_MENU_SUB;
  Menu* (*open)(Home& home) = nullptr;
};

/// To what opens from everywhere.
struct CommonDoors {
  Shop* (*shop)(Home& home, int32_t shopID, int32_t pageNo, bool fromShopCalled) = nullptr;
  Menu* (*realMoneyShop)(Header& header, bool openLimit) = nullptr;
  Menu* (*playGuide)(Header& header, int32_t contentID) = nullptr;
};
extern const CommonDoors COMMON;

/// Null for a scene that home does not show: the title, and what has no phase.
const SceneDoor* Find(Home::Scene scene);
const SceneDoor* FindByPhase(int32_t phase);
const SceneDoor* FindByChild(int32_t childMenuNo);
const FunctionDoor* Find(Home::Function function);
/// Each kind of ranking has a scene of its own.
Home::Scene SceneOfRanking(int32_t rankingID);

inline bool IsOpen(const auto* door) { return door != nullptr && door->open != nullptr; }

}  // namespace HomeScreens
}  // namespace Orvane
