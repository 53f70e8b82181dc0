/*
 * Signs players up and in, lets them choose between two games, and checks what the backend
 * refuses, on several phones that share one backend. TurnOn ends the session of the last phone and
 * starts one with the next phone's own folder, while the backend's database stays the same file.
 * Through the screens a test runs from Begin over Touch and SignIn to End, which gives the exit
 * code; other tests send their requests directly. TurnOn has to come first, since the other
 * helpers work on its session.
 */
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/AccountRequests.h"
#include "backend/requests/CommonRequests.h"
#include "backend/service/Database.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "player/AccountSaveData.h"
#include "player/NewPlayer.h"
#include "player/ProfileEntities.h"
#include "screens/account/Q7iDSetup.h"

using namespace Orvane;
using namespace Network::Connector;
using Network::Q7iDConnector;

namespace {

/// Several phones at one backend. Only one of them is on.
class AccountTest : public testing::Test {
 protected:
  // Screen and session go while the temporary folder is still the root. The root is then set to
  // the parent of the folder noted at the start, because that was the persistent folder, which
  // lies inside the root.
  ~AccountTest() override {
    TurnOff();
    engine::Files::SetRootFolder(std::filesystem::path(rootBefore).parent_path());
  }

  // The setup screen runs as a task in the session, so it has to go first.
  void TurnOff() {
    setup = nullptr;
    session = nullptr;
  }
  void TurnOn(const std::string& phone) {
    TurnOff();
    // The root is changed before the session starts and the settings are loaded, so that both find
    // what this phone has kept. A phone that is turned on again under the same name therefore
    // remembers its earlier turns. A failed ASSERT leaves only this method, not the test.
    engine::Files::SetRootFolder(folder.path + phone);
    session = std::make_unique<Network::Session>(folder.path + "backend.db");
    Work().localSaveData->Load();
    ASSERT_TRUE(session->Send<Q7iDReadyUp>()->IsSuccess());
  }
  /// Whoever starts to play has a game, and perhaps a name.
  void StartPlaying(const std::string& name) {
    // An empty name leaves the player without one. The tests in Mode::Auto rely on that: only such
    // a player is asked about an account.
    session->Begin();
    session->player.profile->name = name;
    session->player.profile->nameInisialized = !name.empty();
    session->Save();
  }
  void SignIn(std::string_view name, std::string_view password) {
    const std::pair<std::string_view, std::string_view> fields[] = {{"button_name", name}, {"button_password", password}};
    for (const auto& [button, text] : fields) {
      // The text must lie ready before the field is pressed. Whether the backend accepts name and
      // password is not checked here, only that the buttons could be pressed.
      engine::Device::Current().typed = text;
      EXPECT_TRUE(Touch(button)) << button;
    }
    EXPECT_TRUE(Touch("button_yes"));
  }
  /// In the foremost layout that has such a button, once it can be pressed. One that is closing has its buttons for a while.
  bool Touch(std::string_view button) {
    // The search goes on after a hit, because the last match in the list is the foremost. The list
    // may hold null entries.
    const auto find = [&] {
      MenuSprite* found = nullptr;
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && sprite->IsShown() && sprite->GetGameObject(button) != nullptr && sprite->IsButtonEnabled(button))
          found = sprite;
      return found;
    };
    for (int tries = 0; tries < 9 && session->StepUntil([&] { return find() != nullptr; }); ++tries) {
      // A layout that was just found may be closing, so some time passes and it is looked for
      // again. If it has gone, the next try waits for another, up to nine times.
      session->world.Step(20, 20);
      MenuSprite* sprite = find();
      if (sprite == nullptr) continue;
      sprite->SetButtonStatus(ButtonStatus::Decided, button);
      session->world.Step(30, 30);
      return true;
    }
    return false;
  }
  void Touch(std::initializer_list<std::string_view> buttons) {
    for (const std::string_view button : buttons) EXPECT_TRUE(Touch(button)) << button;
  }
  void Begin(Q7iDSetup::Mode mode) { setup = engine::Own<Task>(session->Add<Q7iDSetup>(mode)); }
  // Gives -1 when the screen has not closed in the time that StepUntil allows, so a screen that
  // hangs shows up as a wrong exit code.
  int32_t End() { return session->StepUntil([this] { return setup->IsExited(); }) ? setup->GetExitCode() : -1; }

  // Declared first and so destroyed last, after the session that uses the files in it. The former
  // root is noted here too, before TurnOn changes it.
  const TemporaryFolder folder;
  const std::string rootBefore = engine::Files::PersistentFolder();
  std::unique_ptr<Network::Session> session;
  engine::Own<Task> setup;
};

constexpr int32_t SUCCESS = +Q7iDSetup::Result::Success, CANCEL = +Q7iDSetup::Result::Cancel,
                  RESTART = +Q7iDSetup::Result::Restart;

}  // namespace

TEST_F(AccountTest, AGameFollowsItsPlayerToAnotherPhone) {
  TurnOn("old");
  StartPlaying("Nell");
  Begin(Q7iDSetup::Mode::Manual);
  Touch({"button_ok", "button_signup"});
  // This password is refused and the form stays open, so the next SignIn can use the same fields.
  SignIn("nell", "short");
  SignIn("nell", "seven gates");
  Touch({"button_ok", "button_ok"});
  EXPECT_EQ(End(), RESTART);
  const int32_t nell = session->player.playerID;

  // A new player is asked once, and has an account.
  TurnOn("new");
  StartPlaying("");
  Begin(Q7iDSetup::Mode::Auto);
  Touch({"button_ok", "button_yes", "button_login"});
  // A wrong password must not link the phone, and again the form stays for another try. The name
  // with a capital then finds the account that was made as "nell".
  SignIn("nell", "eight gates");
  EXPECT_FALSE(Q7iDConnector::Current().linked);
  SignIn("Nell", "seven gates");
  Touch({"button_ok", "button_ok"});
  EXPECT_EQ(End(), RESTART);
  EXPECT_EQ(session->player.playerID, nell);

  // Both phones go on with that game, without a word.
  for (const char* phone : {"new", "old", "new"}) {
    // The new phone comes up a second time after the old one, to show that neither pushes the
    // other out. The count of keys stays at 1, so going on with a game does not add it to the
    // account again.
    TurnOn(phone);
    EXPECT_EQ(session->player.profile->name.value(), "Nell") << phone;
    Begin(Q7iDSetup::Mode::Auto);
    EXPECT_EQ(End(), SUCCESS) << phone;
    EXPECT_EQ(Q7iDConnector::Current().CountNumOfZqKeys(), 1);
  }
  // What one of them keeps in the account is there on the other.
  const std::string game = Q7iDConnector::Current().currentZqKey;
  // The loop ended with the new phone, so that one uploads and the old one downloads.
  EXPECT_TRUE(session->Send<Q7iDCloudSave>(Q7iDCloudSave::Mode::Upload, game, "a note")->IsSuccess());
  TurnOn("old");
  EXPECT_EQ(session->Send<Q7iDCloudSave>(Q7iDCloudSave::Mode::Download, game)->saveData, "a note");
  TurnOn("new");
  // Also when the settings are lost.
  const std::string key = Work().localSaveData->cooperation.zqKey;
  // Read afresh from the phone's files, apart from the local save data, and it has to hold the
  // same key.
  Q7iDSaveData copy;
  ASSERT_TRUE(copy.Load());
  EXPECT_EQ(copy.cooperation.zqKey, key);

  // The account forgets the game, and the backend the phone.
  EXPECT_TRUE(session->Send<Q7iDZqKeyRemove>(game)->IsSuccess());
  // The keys are fetched again before they are counted, so that the 0 comes from the account and
  // not from what the phone still remembered.
  EXPECT_TRUE(session->Send<Q7iDZqKeyGet>()->IsSuccess());
  EXPECT_EQ(Q7iDConnector::Current().CountNumOfZqKeys(), 0);
  EXPECT_FALSE(session->Send<SDKVersionNumberGet>()->sdkVersionNumber.empty());
  EXPECT_TRUE(session->Send<UserDataClear>()->IsSuccess());
}

TEST_F(AccountTest, OfTwoGamesOneIsChosen) {
  TurnOn("old");
  StartPlaying("Nell");
  Begin(Q7iDSetup::Mode::Manual);
  Touch({"button_ok", "button_signup"});
  SignIn("nell", "seven gates");
  Touch({"button_ok", "button_ok"});
  EXPECT_EQ(End(), RESTART);
  const int32_t nell = session->player.playerID;

  TurnOn("new");
  StartPlaying("Ruth");
  // Somebody who has a name is left in peace.
  Begin(Q7iDSetup::Mode::Auto);
  // No button is touched: the screen closes by itself, and so the login below needs Mode::Manual.
  EXPECT_EQ(End(), SUCCESS);
  Begin(Q7iDSetup::Mode::Manual);
  Touch({"button_ok", "button_login"});
  SignIn("nell", "seven gates");
  // Nell's game stands first. Not that one? Yes, that one.
  Touch({"button_yes", "button_no", "button_yes", "button_yes", "button_ok"});
  EXPECT_EQ(End(), RESTART);
  // The phone began with Ruth's game and now plays Nell's, which the same player ID proves.
  EXPECT_EQ(session->player.playerID, nell);

  // The other game's keys are worth nothing any more.
  const auto refused = session->Send<VintPlayerKeyLink>(Work().localSaveData->cooperation.udKey, "0");
  EXPECT_FALSE(refused->IsSuccess());
}

TEST_F(AccountTest, NobodyMindsBlanksAndCapitalsInHisName) {
  int phones = 0;
  // Each call comes from a phone that was never linked before, so only name and password can
  // decide. The result is empty when the backend agrees.
  const auto link = [&](const char* name, const char* password, bool signUp = false) {
    TurnOn("phone" + std::to_string(++phones));
    return session->Send<Q7iDAutoLinkDevice>(name, password, signUp)->refusal;
  };
  KvSystem::Database backend(folder.path + "backend.db");
  // The account of the newest device key, so of the phone that was linked last. It tells something
  // only right after a link that succeeded.
  const auto account = [&] { return backend.Number("SELECT account FROM device_key ORDER BY id DESC"); };
  EXPECT_EQ(link("Zoé ", "seven gates", true), "");
  const int64_t first = account();
  // Apart from the blank and the capital this is the name above, so it is taken, even with another
  // password. An accent does count: "Zoe" is somebody else. A name of blanks only is too short.
  EXPECT_EQ(link(" zoÉ", "eight gates", true), "TAKEN");
  EXPECT_EQ(link("zoé", "seven gates"), "");
  EXPECT_EQ(account(), first);
  EXPECT_EQ(link("Zoe", "seven gates"), "WRONG");
  EXPECT_EQ(link(" ", "seven gates", true), "SHORT");

  // Once these were names of two players. Each comes home, whatever his keyboard makes of it.
  EXPECT_EQ(link("Ann", "eight gates", true), "");
  const int64_t second = account();
  // Written straight into the table, since signing up would refuse the second of these names as
  // taken.
  backend.Run("UPDATE account SET name = 'Zoé ' WHERE id = ?", first);
  backend.Run("UPDATE account SET name = 'Zoé' WHERE id = ?", second);
  for (const char* name : {"Zoé", "Zoé ", "zoé"}) {
    EXPECT_EQ(link(name, "seven gates"), "") << name;
    EXPECT_EQ(account(), first) << name;
    EXPECT_EQ(link(name, "eight gates"), "") << name;
    EXPECT_EQ(account(), second) << name;
    EXPECT_EQ(link(name, "nine gates"), "WRONG") << name;
  }
  // With one password for both, the name that was typed decides.
  backend.Run("UPDATE account SET (salt, hash) = (SELECT salt, hash FROM account WHERE id = ?)", first);
  // The password now fits both accounts. Capitals still do not matter, but the blank at the end
  // does: "zoÉ" leads to the account stored as "Zoé", and "zoÉ " to the one stored as "Zoé ".
  for (const auto& [name, id] : {std::pair("Zoé", second), {"Zoé ", first}, {"zoÉ", second}, {"zoÉ ", first}}) {
    EXPECT_EQ(link(name, "seven gates"), "");
    EXPECT_EQ(account(), id) << name;
  }
}

TEST_F(AccountTest, WhoeverDeclinesIsNotAskedAgain) {
  TurnOn("phone");
  StartPlaying("");
  Begin(Q7iDSetup::Mode::Auto);
  Touch({"button_ok", "button_no"});
  EXPECT_EQ(End(), CANCEL);
  // Turned off and on again, so the refusal has to come from what was kept, not from memory. The
  // player still has no name, so that cannot be why nobody asks.
  TurnOn("phone");
  Begin(Q7iDSetup::Mode::Auto);
  EXPECT_EQ(End(), SUCCESS);
}

TEST_F(AccountTest, AnExpiredLoginIsRenewedOnce) {
  TurnOn("phone");
  auto& account = Q7iDConnector::Current();
  account.testErrorCodes[Q7iDConnector::Q7iDApi::StatusUpdate] = Q7iDConnector::SignExpired;
  // Emptied first, so that a key found there afterwards can only come from a new login.
  account.currentUDKey.clear();
  const auto status = session->Send<Q7iDStatusUpdate>(false);
  EXPECT_NE(account.currentUDKey, "") << "it has logged in";
  // The request still fails with the same code after that login, so the failure is handed on
  // instead of logging in over and over.
  ASSERT_NE(status->GetFailure(), nullptr);
  EXPECT_EQ(status->GetFailure()->info.code, Network::ErrorCode::Q7iD(Q7iDConnector::SignExpired));
}
