#pragma once

#include "graphics/PartAddress.h"
#include "player/Entity.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Orvane {

class MenuSprite;

/// All lessons of the game, and what screens tell them. A lesson's number is that of its script.
namespace TUTORIAL {

enum class EVENT : int32_t {
  NONE = -1,
#define EVENT(NAME, NUMBER) NAME = NUMBER,
#define BUTTON(NAME, NUMBER)
#include "script/tutorial/TutorialSignals.inc"
#undef EVENT
#undef BUTTON
};

/// Some numbers stand for two buttons, of which a screen has one.
enum class BUTTON : int32_t {
  NONE = -1,
#define EVENT(NAME, NUMBER)
#define BUTTON(NAME, NUMBER) NAME = NUMBER,
#include "script/tutorial/TutorialSignals.inc"
#undef EVENT
#undef BUTTON
};

/// The first steps of a new player are required. Lessons over screens are given once, those of a match whenever it is played.
enum class MODE : int32_t { NONE = -1, REQUIRED_MENU, REQUIRED_STAGE, MENU, STAGE };
enum class GET_MODE : int32_t { NONE = -1, ALL, REQUIRED, MENU };
enum class TYPE : int32_t {
  NONE = -1, OPENING, PLAYABLE, GACHA_1, GACHA_2, GACHA_3, TEAM, ENDING, OPENING_2, SHOT, SHOOT, CHATCH, DRIBBLE, BLOCK, PASS,
  CHEIN, TACTICS, OHAJIKI_MODE, OVERRIDE, MATCH, HOME, REMAKE, BEGGINER_GUIDE, FRIEND, RANKING, STADIUM, STORY_MAP_QUARN,
  STORY_MAP_VARO, STRENGTHENING, SPECIAL_MOVE, SKILL, LIMIT_BREAK, STRATEGY, POWERUP_BOARD, KIZUNA, EQUIPMENT, RANKUP,
  TEAM_STORY_MAP, TRAINING_GROUND, CHARACTER_BOOK, SCORE_ATTACK, STRONG_ENEMY, AUTO_MODE, KIZUNA_VOICE, RECYCLE_SHOP,
  RECYCLE_ITEM, STRONGEST_TEAM, PROVISIONAL_CONTRACT
};

struct INFO {
  int32_t ID;
  TUTORIAL::TYPE TYPE;
  TUTORIAL::MODE MODE;
  /// `High`: it is saved as soon as it is cleared.
  Entity::SavePriority SAVE_PRIORITY;
  /// Starts it when no other lesson is given.
  EVENT RECIEVED_EVENT;

  /// Over screens, and not in a match.
  bool IsMenu() const { return MODE == MODE::REQUIRED_MENU || MODE == MODE::MENU; }
};

/// A screen tells what has happened.
void EVENT_SEND(EVENT eventType);
/// Lessons hear of this button, or of all of the sprite. It may have several numbers.
void BUTTON_SET(BUTTON button, MenuSprite& menuSprite, const PartAddress& address = {});

// Null, -1 and `NONE` for what is no lesson.
const INFO* INFO_GET(int32_t tutorialID);
const INFO* INFO_GET(EVENT eventType);
const INFO* INFO_GET(TYPE tutorialType);
int32_t ID_GET(TYPE type);
TYPE TYPE_GET(int32_t tutorialID);
/// In their order. `MENU` means those of matches.
std::vector<const INFO*> INFO_LIST_GET(GET_MODE getMode);

}  // namespace TUTORIAL
}  // namespace Orvane
