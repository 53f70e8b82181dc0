/*
 * Holds the constant table of lessons, looks rows up by number, event or type, and passes what
 * screens report on to the current tutorial player. The lookups return pointers into the table,
 * which stay valid for the whole run and are not to be freed. Without a tutorial player, events
 * and button registrations are dropped without an error.
 */
#include "script/tutorial/Tutorials.h"

#include "framework/WorkArea.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane::TUTORIAL {

namespace {

constexpr auto High = Entity::SavePriority::High, Low = Entity::SavePriority::Low;
constexpr EVENT NONE = EVENT::NONE;

// Order matters: a search stops at the first match, and lists keep the order of the rows. `MATCH`
// stands here twice, so a search by type gives 220115010, while 220116010 is reached by its number
// or through a list.
constexpr INFO INFOS[] = {
    {220101010, TYPE::OPENING, MODE::REQUIRED_MENU, High, NONE},
    {220102010, TYPE::PLAYABLE, MODE::REQUIRED_STAGE, Low, NONE},
    {220103010, TYPE::GACHA_1, MODE::REQUIRED_MENU, High, NONE},
    {220103050, TYPE::GACHA_2, MODE::REQUIRED_MENU, High, NONE},
    {220103060, TYPE::GACHA_3, MODE::REQUIRED_MENU, High, NONE},
    {220213010, TYPE::TEAM, MODE::REQUIRED_MENU, High, NONE},
    {220104010, TYPE::ENDING, MODE::REQUIRED_MENU, High, NONE},
    {220106010, TYPE::SHOT, MODE::STAGE, Low, NONE},
    {220107010, TYPE::SHOOT, MODE::STAGE, Low, NONE},
    {220108010, TYPE::CHATCH, MODE::STAGE, Low, NONE},
    {220109010, TYPE::DRIBBLE, MODE::STAGE, Low, NONE},
    {220110010, TYPE::BLOCK, MODE::STAGE, Low, NONE},
    {220111010, TYPE::PASS, MODE::STAGE, Low, NONE},
    {220112010, TYPE::CHEIN, MODE::STAGE, Low, NONE},
    {220113010, TYPE::TACTICS, MODE::STAGE, Low, NONE},
    {220114010, TYPE::OHAJIKI_MODE, MODE::STAGE, Low, NONE},
    {220118010, TYPE::OVERRIDE, MODE::STAGE, Low, NONE},
    {220115010, TYPE::MATCH, MODE::STAGE, Low, NONE},
    {220116010, TYPE::MATCH, MODE::STAGE, Low, NONE},
    {220105010, TYPE::OPENING_2, MODE::MENU, Low, NONE},
    {220119010, TYPE::HOME, MODE::MENU, High, EVENT::HOME_OPENED},
    {220202010, TYPE::REMAKE, MODE::MENU, High, EVENT::REMAKE_OPENED},
    {220214010, TYPE::BEGGINER_GUIDE, MODE::MENU, High, EVENT::BEGGINER_GUIDE_OPENED},
    {220203010, TYPE::FRIEND, MODE::MENU, High, EVENT::FRIEND_OPENED},
    {220208010, TYPE::RANKING, MODE::MENU, High, EVENT::RANKING_OPENED},
    {220201010, TYPE::STADIUM, MODE::MENU, High, EVENT::STADIUM_OPENED},
    {220215010, TYPE::STORY_MAP_QUARN, MODE::MENU, Low, NONE},
    {220223010, TYPE::STORY_MAP_VARO, MODE::MENU, Low, NONE},
    {220204010, TYPE::STRENGTHENING, MODE::MENU, High, EVENT::STRENGTHENING_AWAKE},
    {220205010, TYPE::SPECIAL_MOVE, MODE::MENU, High, EVENT::SPECIAL_MOVE_AWAKE},
    {220207010, TYPE::SKILL, MODE::MENU, High, EVENT::SKILL_AWAKE},
    {220216010, TYPE::LIMIT_BREAK, MODE::MENU, High, EVENT::LIMIT_BREAK_OPENED},
    {220218010, TYPE::STRATEGY, MODE::MENU, High, EVENT::STRATEGY_OPENED},
    {220206010, TYPE::POWERUP_BOARD, MODE::MENU, High, EVENT::POWERUP_BOARD_AWAKE},
    {220217010, TYPE::KIZUNA, MODE::MENU, High, EVENT::KIZUNA_OPENED},
    {220209010, TYPE::EQUIPMENT, MODE::MENU, High, EVENT::EQUIPMENT_OPENED},
    {220212010, TYPE::RANKUP, MODE::MENU, High, EVENT::RANKUP_OPENED},
    {220221010, TYPE::TEAM_STORY_MAP, MODE::MENU, Low, NONE},
    {220222010, TYPE::TRAINING_GROUND, MODE::MENU, High, NONE},
    {220224010, TYPE::CHARACTER_BOOK, MODE::MENU, High, EVENT::CHARACTER_BOOK_OPENED},
    {220225010, TYPE::SCORE_ATTACK, MODE::MENU, High, EVENT::SCORE_ATTACK_OPENED},
    {220226010, TYPE::STRONG_ENEMY, MODE::MENU, Low, NONE},
    {220120010, TYPE::AUTO_MODE, MODE::STAGE, Low, NONE},
    {220227010, TYPE::KIZUNA_VOICE, MODE::MENU, High, EVENT::KIZUNA_VOICE_OPENED},
    {220228010, TYPE::RECYCLE_SHOP, MODE::MENU, High, EVENT::RECYCLE_SHOP_OPENED},
    {220229010, TYPE::RECYCLE_ITEM, MODE::MENU, High, EVENT::RECYCLE_ITEM_OPENED},
    {220230010, TYPE::STRONGEST_TEAM, MODE::MENU, High, EVENT::TEAM_CHARACTER_SET},
    {220231010, TYPE::PROVISIONAL_CONTRACT, MODE::MENU, Low, NONE},
};

// `field` chooses the column to compare, so one linear search serves the three overloads of
// `INFO_GET`. Reaching the end of the table becomes null, which callers have to check.
const INFO* Find(const auto& value, auto INFO::*field) {
  const auto* found = std::ranges::find(INFOS, value, field);
  return found != std::end(INFOS) ? found : nullptr;
}

}  // namespace

void EVENT_SEND(EVENT eventType) {
  if (TutorialPlayer* player = Screens().tutorialPlayer) player->OnEventRecieved(eventType);
}

// Nothing is remembered when there is no player yet. A screen that was set up before the player
// came has to call this again for its buttons to be heard.
void BUTTON_SET(BUTTON button, MenuSprite& menuSprite, const PartAddress& address) {
  TutorialPlayer* player = Screens().tutorialPlayer;
  if (player == nullptr) return;
  menuSprite.SetButtonEventID(+button, ButtonEventCallback::Weak(player, [player](const ButtonEventInfo& eventInfo, ButtonStatus buttonStatus) {
    player->OnRecievedButtonStatus(eventInfo, buttonStatus);
  }), address);
}

const INFO* INFO_GET(int32_t tutorialID) { return Find(tutorialID, &INFO::ID); }
// Meant for a real event. Many rows hold `NONE`, and asking for that would give the first of them,
// 220101010, rather than null.
const INFO* INFO_GET(EVENT eventType) { return Find(eventType, &INFO::RECIEVED_EVENT); }
const INFO* INFO_GET(TYPE tutorialType) { return Find(tutorialType, &INFO::TYPE); }

// Turns a missing row into -1, so callers can compare numbers without handling a pointer. For a
// type with two rows this is the number of the upper one.
int32_t ID_GET(TYPE type) {
  const INFO* info = INFO_GET(type);
  return info != nullptr ? info->ID : -1;
}

TYPE TYPE_GET(int32_t tutorialID) {
  const INFO* info = INFO_GET(tutorialID);
  return info != nullptr ? info->TYPE : TYPE::NONE;
}

std::vector<const INFO*> INFO_LIST_GET(GET_MODE getMode) {
  std::vector<const INFO*> list;
  for (const INFO& info : INFOS) {
    // Both required modes count, whether over screens or in a match. `REQUIRED` thus gives the
    // seven rows from 220101010 to 220104010, with the playable match 220102010 among them.
    const bool required = info.MODE == MODE::REQUIRED_MENU || info.MODE == MODE::REQUIRED_STAGE;
    const bool wanted = getMode == GET_MODE::ALL || (getMode == GET_MODE::REQUIRED && required) ||
                        (getMode == GET_MODE::MENU && info.MODE == MODE::STAGE);
    // The list holds addresses of table rows and no copies. `GET_MODE::NONE` meets none of the
    // conditions and gives an empty list.
    if (wanted) list.push_back(&info);
  }
  return list;
}

}  // namespace Orvane::TUTORIAL
