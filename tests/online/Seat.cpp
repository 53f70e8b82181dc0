/*
 * Takes one side of a match as a person would and writes down what it sees. Look counts its calls
 * as ticks and follows the phases of the game: it tells a line when play begins and when the match
 * ends, brings on the planned trouble, and otherwise changes the team and moves a finger on the
 * screen. The lines hold what both games must agree on, as text that Pair compares. Chance comes
 * from one seeded source, so a draw more or less changes the rest of the match.
 */
#include "online/Seat.h"

#include "engine/Touch.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "match/Stand.h"
#include "match/hud/CharacterChange.h"
#include "match/hud/GameFooter.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "player/TeamPossessions.h"
#include "player/TeamSetup.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "scenes/Hand.h"
#include "screens/team/FormationEdit.h"

#include <iomanip>
#include <sstream>

using namespace Orvane;

namespace {

/// Without any progress, and for the whole match.
constexpr int32_t TICKS_WITHOUT_PROGRESS = 9'000, TICKS_MAX = 200'000;

}  // namespace

// Both sides get the same plan, but the trouble belongs to the leaver. Number 4 seeds the luck
// with 148 on side 0 and 149 on side 1, so the two do not make the same moves.
Seat::Seat(Pair::Line& line, const Pair::Plan& plan, const std::string& file)
    : f_line(line), f_plan(plan), f_leaves(plan.trouble != Trouble::None && plan.leaver == static_cast<int32_t>(line.side)),
      f_seen(file), f_luck(plan.number * 37 + static_cast<int32_t>(line.side)) {}

// The match

void Seat::End(const std::string& line) {
  Tell(line);
  f_ended = true;
}

void Seat::Look() {
  if (f_ended) return;
  // No game after 9000 ticks, which are 300 seconds. Pair takes a line that begins with "never" as
  // a fault, and one with "hangs" likewise.
  if (!Playing().game) return f_gameTicks == 0 && f_line.ticks() > TICKS_WITHOUT_PROGRESS ? End("never met") : void();
  ++f_gameTicks;
  const int32_t phase = Playing().game->GetPhase();
  if (phase != f_phase) {
    f_phase = phase;
    // Progress means a new phase and nothing else, so 9000 ticks within one phase count as a hang.
    f_idleTicks = 0;
    if (phase == Game::PHASE_PLAY) BeginPlay();
    if (phase == Game::PHASE_RESULT) return End(DescribeResult());
    if (phase == Game::PHASE_NETWORK_BATTLE_DISCONNECTION) return End(Pair::BROKEN);
  }
  if (++f_idleTicks == TICKS_WITHOUT_PROGRESS || f_gameTicks > TICKS_MAX) return End("hangs in phase " + std::to_string(phase));
  // Counts the ticks with a game, not those spent waiting for one.
  if (f_leaves && f_gameTicks == f_plan.leavingTick) Suffer();
  else if (phase == Game::PHASE_PLAY || Playing().characterChange) Rearrange();
  // Somebody takes over from the computer, or leaves it to it, at any moment.
  if (f_plan.byHand && f_luck.OneIn(50))
    WorkArea::SetGamePlayMode(Playing().autoModeEnabled ? GamePlayMode::AutoPlayOff : GamePlayMode::AutoPlayOn);
  // Giving up has ended the watch just above, and then no touch may follow.
  if (!f_ended) Touch();
}

void Seat::BeginPlay() {
  // The teams are told once, before the first stand. Between two people their line starts with
  // "half", so Pair counts it as a play and compares it.
  if (std::exchange(f_began, true) == false) Tell(DescribeTeams());
  Tell(DescribeStand());
  // Now and then nobody sits at the screen.
  WorkArea::SetGamePlayMode(f_luck.OneIn(f_plan.byHand ? 2 : 12) ? GamePlayMode::AutoPlayOff : GamePlayMode::AutoPlayOn);
}

void Seat::Suffer() {
  // Giving up needs the game and is done here; the other troubles belong to the line or the
  // process.
  if (f_plan.trouble != Trouble::GivesUp) return f_line.Suffer();
  Playing().game->Exit();
  End("gave up");
}

// Who sits at the screen

/// A finger that pulls somebody, passes, taps, or thinks again.
void Seat::Touch() {
  // The finger moves evenly over the ground from f_touched to f_lifted; at tick 5 of 10 it is
  // halfway. The place is turned into a screen point anew for each post, so the path on the ground
  // holds while the camera moves.
  const auto post = [this](engine::TouchPhase phase) {
    const engine::Vector3 place =
        f_touched + (f_lifted - f_touched) * (static_cast<float>(f_touchTicks) / static_cast<float>(f_touchLength));
    const engine::Vector3 screen = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(place);
    engine::World::Current().touches().Post({0, phase, {screen.x, screen.y}});
  };
  // -1 means that no finger is down. A touch of length 3 posts Moved twice and Ended on the third
  // tick. This comes before the checks below, so a touch that has begun is also ended when the
  // computer takes over.
  if (f_touchTicks >= 0) {
    if (++f_touchTicks < f_touchLength) return post(engine::TouchPhase::Moved);
    post(engine::TouchPhase::Ended);
    f_touchTicks = -1;
  }
  if (!f_plan.byHand || Playing().autoModeEnabled || Playing().characterChange || !f_luck.OneIn(20)) return;
  const GameTeam mine = WorkArea::GetMyTeam();
  const Player* player = Playing().game->GetPlayer(mine);
  if (player == nullptr || !player->IsPlaying()) return;
  if (f_phase == Game::PHASE_SPECIAL_MOVE_SELECT) return Choose(*Playing().specialMoveMenu);
  if (f_phase != Game::PHASE_PLAY) return;
  const auto& members = Playing().game->GetCharacters(f_luck.OneIn(8) ? WorkArea::GetEnemyTeam() : mine);
  const auto anybody = [&]() -> const Character& { return *members[static_cast<size_t>(f_luck.Below(members.size()))]; };
  const auto anywhere = [this] { return static_cast<float>(f_luck.Below(41) - 20); };
  const Hand hand(f_luck.Below(1000));
  const engine::Vector3 ball = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(Playing().ball->GetPosition());
  const auto press = f_luck.OneIn(6) ? hand.PressAt({ball.x, ball.y}) : hand.PressOn(anybody());
  if (!press) return;
  f_touched = Hand::GroundAt(press->down), f_lifted = Hand::GroundAt(press->up);
  f_touchLength = press->frames;
  // One press in five stays as Hand gave it. Of the others, one in four is lifted where somebody
  // stands, the rest up to 20 away along x and z, after 2 to 51 ticks.
  if (!f_luck.OneIn(5)) {
    f_lifted = f_luck.OneIn(4) ? anybody().GetPosition() : f_touched + engine::Vector3(anywhere(), 0, anywhere());
    f_touchLength = 2 + f_luck.Below(50);
  }
  f_touchTicks = 0;
  post(engine::TouchPhase::Began);
}

void Seat::Choose(SpecialMoveMenu& menu) {
  if (!menu.IsOpened() || menu.IsButtonDecided()) return;
  const auto& moves = menu.GetUsableSpecialMoveList();
  // Draws from one more than there are moves: with three of them, 3 stands for none. That and a
  // disabled button both give -1, and so does an empty list, which draws 0.
  const size_t chosen = static_cast<size_t>(f_luck.Below(moves.size() + 1));
  menu.SelectSpecialMoveBySpecialMoveID(chosen < moves.size() && moves[chosen].buttonEnabled ? moves[chosen].specialMove->ID()
                                                                                             : -1);
}

void Seat::Rearrange() {
  CharacterChange* screen = Playing().characterChange.get();
  if (screen == nullptr) {
    f_thinkingTicks = -1;
    if (f_luck.OneIn(250)) Playing().gameFooter->OnButtonDecided("button_menu_3", 0, GameFooter::MENU_GROUP_BASE);
  } else if (screen->GetPhase() == CharacterChange::PHASE_WAIT) {
    if (f_thinkingTicks < 0) {
      Decide(*screen->GetFormationEdit());
      f_thinkingTicks = f_luck.Below(100);
    } else if (f_thinkingTicks-- == 0) {
      // The press leaves the count at -1, so a screen that still waits gets another decision.
      // While the screen closes, the count runs on down from there, and at -61, after 60 ticks,
      // Exit follows.
      screen->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
    }
  } else if (screen->GetPhase() == CharacterChange::PHASE_CLOSE && --f_thinkingTicks < -60) {
    // It has told that the change comes later.
    screen->Exit(CharacterChange::EXIT_CODE_CHANGED);
  }
}

void Seat::Decide(FormationEdit& edit) {
  const TeamParam& teamParam = *Playing().game->GetTeamParam(WorkArea::GetMyTeam());
  const TeamEntity& onPitch = *teamParam.teamEntity;
  auto team = std::make_shared<TeamEntity>(onPitch.teamNo);
  // The team on the pitch is not touched; its copy supplies what is not edited here. Members,
  // formation and captain come from the screen, which may already hold an earlier decision.
  CopyTeamSetup(onPitch, *team);
  auto memberIDs = edit.GetMemberIDs();
  team->formationID = edit.GetFormationID();
  team->captainID = edit.GetCaptainID();
  constexpr size_t BENCH = Define::TEAM_MEMBER_NUM_MAIN;
  const auto anybody = [this] { return static_cast<size_t>(f_luck.Below(BENCH)); };
  switch (f_luck.Below(6)) {
    case 0: return;
    case 1:  // takes back what has been decided
      for (size_t place = 0; place < memberIDs.size(); ++place)
        memberIDs[place] = onPitch.memberIDs[static_cast<int32_t>(place)];
      team->formationID = onPitch.formationID.value();
      team->captainID = onPitch.captainID.value();
      break;
    case 2: std::swap(memberIDs[anybody()], memberIDs[anybody()]); break;
    case 3: {
      const auto left = [&](const auto& member) {
        return member != nullptr && member->ID() == memberIDs[BENCH] && member->memberChanged;
      };
      // The first member on the bench does not come on if the team lists that member as changed
      // already; the team is then set with what the screen held.
      if (std::ranges::none_of(teamParam.characterEntities, left)) std::swap(memberIDs[anybody()], memberIDs[BENCH]);
      break;
    }
    case 4: team->formationID = f_luck.Of(Data::GetFormationInfoList())->ID; break;
    default: team->captainID = memberIDs[anybody()]; break;
  }
  // Written back after the switch, because the cases change the list and not the team.
  for (size_t place = 0; place < memberIDs.size(); ++place) team->memberIDs[static_cast<int32_t>(place)] = memberIDs[place];
  edit.SetTeam(team);
}

// What is seen

/// All that the teams have grown to.
std::string Seat::DescribeTeams() {
  std::ostringstream text;
  text << (Playing().networkPlayed ? "half 0 of" : "alone, of");
  // Left before Right, and not mine before the other's, so that both games write the same order.
  for (const GameTeam side : {GameTeam::Left, GameTeam::Right}) {
    const TeamParam& team = *Playing().game->GetTeamParam(side);
    text << " tactics " << team.teamEntity->tacticsID.value() << " coach " << team.teamEntity->coachID.value();
    if (team.coachEntity) text << ' ' << team.coachEntity->limitBreakCount();
    text << " manager " << team.teamEntity->managerID.value();
    if (team.managerEntity) text << ' ' << team.managerEntity->limitBreakCount();
    for (const auto& member : team.characterEntities) {
      if (member == nullptr) continue;
      text << " member" << member->ID() << ' ' << +member->rarity() << ' ' << member->level() << " values";
      for (const int32_t value : member->status().totalParam().values) text << ' ' << value;
      text << " gives";
      for (const int32_t value : member->status().teamParam().values) text << ' ' << value;
      text << " moves";
      for (const auto& move : member->specialMoves()) text << ' ' << move->ID() << ':' << move->CalcPower() << ':' << move->CalcCost();
      text << " together";
      for (const auto& move : member->usableOverrideSpecialMoveList()) text << ' ' << move->ID() << ':' << move->CalcPower() << ':' << move->CalcCost();
    }
  }
  return text.str();
}

std::string Seat::DescribeStand() {
  // The line below prints nine significant digits, which tell any two floats apart, so even a
  // difference in the last bit of a place shows.
  const Stand stand = Stand::Now();
  std::ostringstream text;
  // To the last digit.
  text << std::setprecision(9) << (Playing().networkPlayed ? "" : "alone, ") << "half " << stand.half << " turn "
       << stand.turnChangeCount << " play " << stand.playCount << " side " << +stand.playing << " numbers";
  for (const int32_t value : stand.numbers) text << ' ' << value;
  text << " places";
  // The sign of a zero is no difference.
  for (const engine::Vector3& place : stand.places)
    text << ' ' << place.x + 0.0f << ',' << place.y + 0.0f << ',' << place.z + 0.0f;
  text << " gimmicks";
  for (const auto& [ID, gridNo] : stand.gimmicks) text << ' ' << ID << '@' << gridNo;
  text << " luck " << stand.seeds[0];
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    const TeamEntity& entity = *Playing().game->GetTeamParam(team)->teamEntity;
    text << " formation " << entity.formationID.value() << " captain " << entity.captainID.value() << " time "
         << Match().side(team).elapsedPlayTimeMicroseconds;
  }
  text << " clock " << Match().clock.gameTimeMicroseconds;
  return text.str();
}

std::string Seat::DescribeResult() {
  const int32_t left = Match().side(GameTeam::Left).points.score(), right = Match().side(GameTeam::Right).points.score();
  // IsGameCleared answers for this side, yet both sides must name the same winner. At 2:1, if Left
  // has cleared it, Left names its own team, and Right sees unequal points and names its opponent.
  // 1:1 without clearing names None.
  const GameTeam winner = Playing().game->IsGameCleared() ? WorkArea::GetMyTeam()
                          : left == right                 ? GameTeam::None
                                                          : WorkArea::GetEnemyTeam();
  return (Playing().networkPlayed ? "result " : "alone, result ") + std::to_string(left) + ":" + std::to_string(right) +
         ", winner " + std::to_string(+winner);
}
