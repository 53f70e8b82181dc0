#pragma once

#include "backend/requests/NetworkManager.h"
#include "backend/requests/StartRequests.h"
#include "engine/Files.h"
#include "framework/WorkArea.h"
#include "player/NewPlayer.h"
#include "rules/Flags.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Screens.h"

#include <filesystem>
#include <string>

/// A new player with a team, for trials that need a backend. Master data has to be there.
class TrialPlayer {
 public:
  /// Before the trial begins: it leaves the saves of whoever tries it alone, and its own last player is gone.
  static void PutSavesAside() {
    const std::string folder = engine::Files::PersistentFolder() + "/trial";
    std::filesystem::remove_all(folder);
    engine::Files::SetRootFolder(folder);
  }

  /// A new player needs no lessons any more.
  static void KnowTheGame() {
    using namespace Orvane;
    Screens().tutorialPlayer->Stop(true);
    GiveFirstTeam();
    TutorialPlayer::ClearAll();
  }

  /// Asked every tick until it is there.
  bool IsReady(Orvane::Task& owner, void (*giveTeam)() = Orvane::GiveFirstTeam) {
    using namespace Orvane;
    using ReadyUp = Network::Connector::NetworkReadyUp;
    if (!f_request) {
      Work().network = owner.AddTask(MakeTask<NetworkManager>());
      Work().network->RequestToServer(Network::MakeRequest<ReadyUp>(ReadyUp::Mode::CreateInstance), Network::IconType::Small,
                                      false);
      f_request = Work().network->RequestToServer(Network::MakeRequest<ReadyUp>(ReadyUp::Mode::InitSetting),
                                                  Network::IconType::Small, false);
    }
    if (f_request->IsConnecting() || f_ready) return f_ready;
    giveTeam();
    Flags().tutorialFinished = true;
    return f_ready = true;
  }

 private:
  engine::Own<Orvane::Network::ServerConnector> f_request;
  bool f_ready = false;
};
