#pragma once

namespace Orvane {

/// Which features are open, and what has happened since the start.
struct GameFlags {
  bool equipmentReleased = true, itemExchangeReleased = true, recycleReleased = true, realMoneyShopReleased = true;
  bool powerupBoardReleased = false, stadiumUnlocked = false, friendInviteReleased = false, homeCharacterReleased = false;
  bool strengthenDone = false, skillReleaseDone = false, specialMoveStrengthenDone = false, limitBreakDone = false;
  bool tutorialFinished = false, beginnersGuideCleared = false;
  bool homeCharacterPlayed = false, informationViewed = false, enableCheckLoginMission = false;
  /// This version is under review by the store: rewards for linking accounts stay hidden.
  bool storeReviewed = false;
  /// The map has to tell of it.
  bool announceStadiumUnlock = false, announceDifficultyUnlock = false;
  bool notifyMarkEnabled = true, eventMarkEnabled = true;
  bool backGroundDownloadEnabled = false, tutorialGachaDownloadRequired = false, tutorialGachaRetry = false;
  bool updatedAssetFiles = false;
  bool gachaDummyEnabled = false, pushNotificationEnabled = false, realMoneyShopOnSale = false, rankingComOnly = false;
};

GameFlags& Flags();

}  // namespace Orvane
