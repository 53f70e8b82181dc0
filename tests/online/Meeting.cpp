/*
 * Takes one of two whole games from launch through a match and back home, then starts it anew and
 * compares what its player owns. Visitor drives the game: Play prepares the player, meets the
 * other one and steps until the seat has ended, and Return launches again and takes stock a second
 * time. Its Step keeps the line going along with the game and lets the seat look once there is a
 * match. PlayMeeting runs both and turns an exception into a told error, so that the line is
 * finished after a failure too.
 */
#include "online/Meeting.h"

#include "backend/requests/FriendRequests.h"
#include "backend/requests/OtherPlayers.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/service/LocalService.h"
#include "backend/service/RemoteService.h"
#include "engine/Drawing.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "online/GrownTeam.h"
#include "online/KeloManager.h"
#include "online/Seat.h"
#include "online/Traveller.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "screens/online/FriendBattleGuest.h"
#include "screens/online/FriendBattleHost.h"

#include <sys/wait.h>
#include <unistd.h>

#include <sstream>

using namespace Orvane;

namespace {

class Visitor final : public Traveller {
 public:
  Visitor(Pair::Line& line, const Pair::Plan& plan, const std::string& backend, const std::string& server, const std::string& seen)
      : f_line(line), f_plan(plan), f_seat(line, plan, seen) {
    KvSystem::LocalService::SetFile(backend);
    // Without a server the game stays with the local service and its file. A server that cannot be
    // used is told as an error, and the game goes on.
    if (!server.empty())
      if (const std::string trouble = KvSystem::PlayAtServer(server); !trouble.empty()) f_seat.Tell("error: " + trouble);
    patience = 20'000;
  }

  void Play() {
    Prepare();
    // Noted before the search begins, to be compared once the match is over.
    const int32_t stamina = Work().serverSaveData->home->stamina();
    Meet();
    Await("the match", [] { return Playing().game != nullptr; });
    while (!f_seat.ended()) Step();
    // The phase has to be read before TakeStock, which leaves the match for home.
    const bool broken = Playing().game && Playing().game->GetPhase() == Game::PHASE_NETWORK_BATTLE_DISCONNECTION;
    TakeStock();
    if (broken && Work().serverSaveData->home->stamina() < stamina) f_seat.Tell("error: has paid for a match that was broken off");
  }
  /// After a kill everything is there, and no match waits any more.
  void Return() {
    // Empty if this process has not played itself: after a fork the child took stock, and its
    // memory is not shared. Then there is nothing to compare, and the new account is only told.
    const std::string before = f_account;
    Launch();
    ReachTitle();
    TouchAnywhere();
    TakeStock();
    if (!before.empty() && WithoutGifts(f_account) != WithoutGifts(before)) f_seat.Tell("error: owned " + before + ", then " + f_account);
  }
  void Finish() { f_line.Finish(false); }
  // Tells the buttons on screen in place of the possessions, so that the output shows where the
  // game got stuck.
  void Fail(const std::string& why) { f_seat.Tell("error: " + why + ", phase " + std::to_string(Phase())), f_seat.Tell("owns no way: " + Join(Look().ListButtons())); }

  void Step() override {
    f_line.Step();
    // Looked at in every step, because the network appears only some time after a launch, and
    // Return launches again. With a remote server the address is left as it is.
    if (!KvSystem::RemoteService::Server() && Work().network && Work().network->kelo)
      Work().network->kelo->keloParts().serverDirectoryURL = "enet://127.0.0.1:" + std::to_string(f_line.port());
    if (Playing().game) f_seat.Look();
  }

 private:
  void OnLaunched() override {
    world->reportError = [this](std::string_view error) { f_seat.Tell("error: " + std::string(error)); };
  }

  void Prepare() {
    Start();
    // Only friends play whoever comes: others look for somebody of their strength.
    const bool friends = Meeting::DrawPlace(f_plan.number) <= Meeting::Place::FriendsOfOneLevel;
    // Friends get different seeds and so different teams: number 5 gives 55 on side 0 and 56 on
    // side 1. Elsewhere both sides share one, as number 7 gives 77 to each, and come out equally
    // strong.
    Luck luck(f_plan.number * 11 + (friends ? static_cast<int32_t>(f_line.side) : 0));
    DrawBelongings(luck);
    Save();
    DrawOwnTeam(luck);
    Save();
    Work().localSaveData->config.playAgainstPlayer = true;
    Await("the relay", [] { return Work().network->kelo->keloParts().IsConnected(); });
    // Each side tells its ID and waits for the other's, where 0 means not told yet. The other
    // process may still be preparing, so the line starts only when both are known.
    f_line.TellPlayerID(Work().serverSaveData->playerID);
    while (f_line.playerIDOfOther() == 0) usleep(1000);
    f_line.Start();
    Wait(60);
  }
  // Steps the game until the request is no longer connecting and returns it. Whether it succeeded
  // is for the caller to see.
  template <class Request, class... Args>
  engine::Own<Request> Ask(Args&&... args) {
    const auto request = Work().network->RequestToServer(Network::MakeRequest<Request>(std::forward<Args>(args)...),
                                                         Network::IconType::None, false);
    Await("an answer", [&] { return !request->IsConnecting(); });
    return request;
  }
  void Save() { Ask<Network::Connector::PlayerDataUpdate>(); }

  // The ways to each other

  void Meet() {
    using enum Meeting::Place;
    const auto place = Meeting::DrawPlace(f_plan.number);
    switch (place) {
      case Friends:
      case FriendsOfOneLevel:
        Befriend();
        // Side 0 invites and side 1 accepts, so the two never wait for each other in the same
        // role.
        return f_line.side == 0 ? Invite(place == FriendsOfOneLevel) : Accept();
      case Stadium: return GoToMatch(Home::Scene::Multi);
      case League: return GoToMatch(Home::Scene::League);
      default: return GoToMatch(Home::Scene::Rivalcrest);
    }
  }
  /// Two who ask each other are friends.
  void Befriend() {
    using namespace Network::Connector;
    // The other's request may come later than this one, so the list is asked again and again until
    // he is in it.
    Ask<FriendRequestSend>(f_line.playerIDOfOther());
    while (!Ask<FriendGet>(true, false)->IsFriend(f_line.playerIDOfOther())) Wait(10);
  }
  void Invite(bool level) {
    using namespace Network::Connector;
    const auto got = Ask<PlayerDataGet>(PlayerDataGet::Type::MultiBattle, Define::PRIMARY_KEY_LATEST, std::vector{f_line.playerIDOfOther()});
    // Just one ID was asked for, so an empty list means that he was not found. The exception ends
    // in Fail.
    if (got->playerList.empty()) throw std::runtime_error("the friend is unknown");
    Screens().home->AddTask(MakeTask<FriendBattleHost>(got->playerList.front(), level));
  }
  void Accept() {
    // The guest's screen is opened only when there is an invitation, so that there is something to
    // press.
    Await("an invitation", [] { return !Work().network->kelo->battleMessageList().empty(); });
    Screens().home->CallFunction(Home::Function::FriendBattle);
    Press("button_vs");
  }
  void Press(const std::string& part) {
    constexpr int32_t PAUSE = 20;
    int32_t tick = 0;
    bool pressed = false;
    // Tries on the 20th, 40th and every further 20th look, which gives the screen time between
    // attempts. pressed remembers a success, so the button is not pressed twice.
    Await(part, [&] { return pressed |= ++tick % PAUSE == 0 && !pressed && Do("press " + part); });
  }

  // What it gives

  /// Without what time brings: tickets, stamina, and the mail of a new day, which a jump of the date may begin.
  std::string WithoutGifts(const std::string& account) const {
    const auto isGift = [this](const std::string& part) {
      return part.find("tickets") != part.npos || part.find("stamina") != part.npos ||
             (f_plan.trouble == Trouble::DateJumps && part.find("mails") != part.npos);
    };
    // Cuts the account at its commas and joins what is left: "gold 5, stamina 3, items 2" becomes
    // "gold 5 items 2". What is left out must therefore stand between commas of its own.
    std::string text;
    std::istringstream parts(account);
    for (std::string part; std::getline(parts, part, ',');)
      if (!isGift(part)) text += part;
    return text;
  }
  void TakeStock() {
    // Home first and then a save, so that the account describes a settled state.
    ComeHome();
    Save();
    f_account = DescribePossessions() + ", " + DescribeFinds();
    f_seat.Tell("owns " + f_account);
  }
  static std::string Join(std::string lines) {
    // Keeps what is told on one line.
    std::ranges::replace(lines, '\n', ' ');
    return lines;
  }

  Pair::Line& f_line;
  const Pair::Plan& f_plan;
  Seat f_seat;
  std::string f_account;
};

void PlayMeeting(Pair::Line& line, const Pair::Plan& plan, const std::string& folder, const std::string& server, const std::string& seen) {
  // Whoever is killed leaves them behind.
  std::filesystem::create_directories(folder);
  setenv("TMPDIR", folder.c_str(), 1);
  engine::NullDrawing drawing(640, 1136);
  // Drops the last character of the folder's name: "pair/0" leads to "pair/backend.db". Folders
  // that differ only there share one backend, which is how the two players can find each other.
  Visitor visitor(line, plan, folder.substr(0, folder.size() - 1) + "backend.db", server, seen);
  try {
    // The side that vanishes plays in a child process, so that its end leaves this one alive. life
    // is 0 in the child and also where nothing was forked, and both play; the parent waits for the
    // child and then takes up the line in its place.
    const pid_t life = plan.trouble == Trouble::Vanishes && plan.leaver == static_cast<int32_t>(line.side) ? fork() : 0;
    if (life == 0) visitor.Play();
    else waitpid(life, nullptr, 0), line.Start();
    visitor.Return();
  } catch (const std::exception& error) {
    visitor.Fail(error.what());
  }
  visitor.Finish();
  visitor.End();
}

}  // namespace

// GivesUp is played as None here, and so is every trouble when a server is named.
Meeting::Meeting(int32_t number, Trouble trouble, const std::string& server)
    : Pair(Plan(number, trouble == Trouble::GivesUp || !server.empty() ? Trouble::None : trouble),
           [&server](Line& line, const Plan& plan, const std::string& folder, const std::string& seen) {
             PlayMeeting(line, plan, folder, server, seen);
           }) {}
