// Where something of a match is seen, so that fingers and arrows can point at it.
#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/gimmicks/Gimmick.h"
#include "match/hud/GameFooter.h"
#include "match/hud/PitchProjection.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SideGauge.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Arrow.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "script/MatchTerms.h"
#include "script/ScriptPlayer.h"
#include "ui/Footer.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using engine::Vector3;
using namespace MatchTerms;
using Arguments = const ScriptArguments&;

/// Into the variable there and the next one.
void SetPlace(Arguments arguments, int32_t index, const Vector3& place) {
  // Only x and y are stored. A command that also wants the depth has to store z itself, as
  // GAME_CHARACTER_POSITION_GET does.
  arguments.Set(index, engine::Wrap::To(place.x));
  arguments.Set(index + 1, engine::Wrap::To(place.y));
}
void SetGroundPlace(Arguments arguments, int32_t index, const Vector3& ground) {
  // If the point on the ground has no place in the menu's coordinates, both variables keep their
  // old values, so the script can't tell this from a result.
  if (const auto place = ToMenuPosition(ground)) SetPlace(arguments, index, *place);
}

void GetItemPlace(ScriptPlayer&, Arguments arguments) {
  // Entries can be null and are skipped. The first object with the wanted ID ends the search; if
  // there is none, the script's variables stay untouched.
  for (const GimmickObject* gimmick : Playing().gimmick->GetGimmickObjects()) {
    if (gimmick == nullptr || gimmick->GetID() != arguments[0]) continue;
    const Vector3 place = GetMedalPosition(*gimmick);
    // Argument 0 holds the ID, so the place goes into 1 and 2. It is rounded to whole numbers
    // first, unlike the other places in this group.
    return SetPlace(arguments, 1, {Mathf::Round(place.x), Mathf::Round(place.y), 0});
  }
}

// Unknown parts, 3 to 5 among them, give a default Vector3, and the caller stores that too. The
// script's variables are thus written for every number.
Vector3 FindButton(int32_t part) {
  using enum GameFooter::ButtonType;
  const GameFooter& footer = *Playing().gameFooter;
  switch (part) {
    case 0: return footer.GetButtonPosition(Auto);
    case 1: return footer.GetButtonPosition(SubMenu);
    case 2: return footer.GetButtonPosition(Pause);
    case 6: return footer.GetButtonPosition(GiveUp);
    case 7: return footer.GetButtonPosition(Team);
    case 8: return footer.GetButtonPosition(EnemyTeam);
    // This button belongs to the general footer and not to that of the match. That footer may not
    // exist, which gives the same result as an unknown part.
    case 9: return Work().footer != nullptr ? Work().footer->GetPositionOfButton(Footer::Button::Back) : Vector3();
    default: return {};
  }
}

constexpr auto ACTIONS = InMatch({
    {GAME_CHARACTER_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // Argument 0 is the character and 4 the team; 1 to 3 receive the result.
       const Character* character = FindCharacter(SelectTeam(arguments[4]), arguments[0]);
       if (character == nullptr) return;
       SetPlace(arguments, 1, GetMedalPosition(*character));
       // The depth comes from a projection of the character's position on the pitch, separate from
       // the medal's place above. If that projection gives nothing, x and y are already stored and
       // only variable 3 keeps its old value.
       if (const auto place = ToMenuPosition(character->GetPosition())) arguments.Set(3, engine::Wrap::To(place->z));
     }},
    {GAME_MEDAL_POSITION_2D_GET,
     [](ScriptPlayer&, Arguments arguments) {
       const Character* character = FindCharacter(ToTeam(arguments[1]), arguments[0]);
       // Here the team stands in argument 1, directly after the character, so the place goes into
       // 2 and 3.
       if (character != nullptr) SetPlace(arguments, 2, GetMedalPosition(*character));
     }},
    {GAME_BALL_POSITION_GET, [](ScriptPlayer&, Arguments arguments) { SetPlace(arguments, 0, GetMedalPosition(*Playing().ball)); }},
    {GAME_ITEM_POSITION_GET, GetItemPlace},
    {GAME_MEDAL_SHOT_GUIDE_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) { SetGroundPlace(arguments, 0, Playing().arrowShot->GetArrowShotGuide()->GetPositionTail()); }},
    {GAME_MEDAL_PASS_GUIDE_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) { SetGroundPlace(arguments, 0, Playing().arrowPass->GetArrowPassGuide()->GetPositionTail()); }},
    {GAME_MEDAL_ARROW_SHOT_BUTTON_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) { SetPlace(arguments, 0, Playing().arrowShot->GetDecisionPosition()); }},
    {GAME_MEDAL_ARROW_FINGER_BUTTON_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) { SetPlace(arguments, 0, Playing().arrowFinger->GetDecisionPosition()); }},
    {GAME_SCORE_BOARD_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) {
       const GameTeam team = ToTeam(arguments[0]);
       // The gauge is only asked for a real team. With none, a default Vector3 is stored, so the
       // variables are written in either case.
       SetPlace(arguments, 1, team != GameTeam::None ? Playing().scoreBoard->GetTTPGaugePosition(team) : Vector3());
     }},
    {GAME_SPECIAL_MOVE_BUTTON_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) {
       const int32_t card = arguments[0];
       // A card outside the menu leaves the variables as they were.
       if (card >= 0 && card < SpecialMoveMenu::CARD_NUM)
         SetPlace(arguments, 1, Playing().specialMoveMenu->GetSpcialMoveCardPosition(card));
     }},
    {GAME_SIDE_GAUGE_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) {
       if (const Player* player = FindPlayer(ToTeam(arguments[0]))) SetPlace(arguments, 1, player->GetSideGauge()->GetGaugePosition());
     }},
    {GAME_MENU_PARTS_POSITION_GET, [](ScriptPlayer&, Arguments arguments) { SetPlace(arguments, 0, FindButton(arguments[2])); }},
});

}  // namespace

// Like the other groups, this hands out a view of a table that lives as long as the program.
std::span<const ScriptAction> ScriptGroups::MatchPlaces() { return ACTIONS; }

}  // namespace Orvane
