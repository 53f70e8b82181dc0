/*
 * Puts a table of sample backend calls behind buttons, so that each can be tried by hand and its
 * answer read. BackendTrial loads the master data and waits for the player, then adds one
 * BackendScreen. The screen has two levels, the services and the calls of one service, and
 * f_service tells which of them is shown. A press either enters a service or sends a call, whose
 * answer comes back later through callbacks and ends in Say.
 */
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskManager.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "player/strength/CharacterStatus.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"

#include <iostream>

using namespace Orvane;
using namespace KvSystem;

namespace {

// A button's text and the function that builds its call. The function runs anew at every press, so
// each press sends a fresh call. It is a plain function pointer, which only lambdas without
// captures convert to.
struct SampleCall {
  std::string_view caption;
  TalliskCall (*call)();
  /// Those that nobody answers
  bool silent = false;
};
// The position of a call in operations is also the number of its button, so reordering them moves
// the buttons.
struct SampleService {
  std::string_view name;
  std::vector<SampleCall> operations;
};

// What the calls ask for
constexpr int32_t SAMPLE_PAGE = 1, SAMPLE_PER_PAGE = 10, SAMPLE_PLAYER = 237, SAMPLE_LOT = 26, SAMPLE_PRODUCT = 35,
                  SAMPLE_CURRENCY = 4, SAMPLE_RANKING = 65;
// These stand at namespace scope because the lambdas in the table capture nothing and can still
// name them here.
const std::vector<std::string> ITEM_MASTER{"item"}, ITEMS{"items"}, BASE_DATA{"base"};
const std::vector<int64_t> SAMPLE_INVENTORIES{17, 18};
const std::vector<int32_t> SAMPLE_MESSAGES{51, 2}, SAMPLE_CURRENCIES{101, 102}, SAMPLE_LOGIN_BONUSES{32};
// The first text gives the items as a whole, the second as a list of JSON Patch operations, here
// one that adds a value at index 1. Both go through the same SavePlayerData.
constexpr const char *ITEMS_TEXT = R"({"items":{"item":["axe","sword"]}})",
                     *ITEMS_PATCH = R"({"items":[{"op":"add","path":"/1","value":{"item":["axe","sword"]}}]})";
constexpr const char *CATEGORY = "tallisk_test", *TARGET = "fish1", *LAUNCH_URL = "trial://launch",
                     *LAUNCH_URL_FOX = "trial://launch-fox";

/// Tells which call it came with.
std::string Payload(const char* call) { return std::string(R"({"hello-tallisk":")") + call + R"("})"; }

// The table is built at the first call and stays unchanged until the program ends. The screen
// relies on this, as it keeps a bare pointer to one of the services.
const std::vector<SampleService>& SampleServices() {
  static const std::vector<SampleService> SERVICES{
      {"Master",
       {{"Get Masters", [] { return TalliskMaster::GetMasters(ITEM_MASTER); }}, {"Get Master Record", [] { return TalliskMaster::GetMasterRecord("item", 1); }}}},
      {"PlayerData",
       {{"Load Player Data", [] { return TalliskPlayerData::LoadPlayerData(ITEMS); }},
        {"Save Player Data", [] { return TalliskPlayerData::SavePlayerData(ITEMS, ITEMS_TEXT, false, SAMPLE_INVENTORIES); }},
        {"Save Player Data (With Inventories)", [] { return TalliskPlayerData::SavePlayerData(ITEMS, ITEMS_TEXT, false, SAMPLE_INVENTORIES); }},
        {"Save Player Data (Patch)", [] { return TalliskPlayerData::SavePlayerData(ITEMS, ITEMS_PATCH, false, SAMPLE_INVENTORIES); }}}},
      {"Inventory", {{"Get Inventory Records", [] { return TalliskInventory::GetInventoryRecords(SAMPLE_INVENTORIES); }}}},
      {"Information",
       {{"Get Information", [] { return TalliskInformation::GetInformation(SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Get Information Record", [] { return TalliskInformation::GetInformationRecord(17); }}}},
      {"Payment",
       {{"Get Lot Box Master", [] { return TalliskPayment::GetLotBoxMaster(SAMPLE_LOT, 1); }},
        {"Get Lot Box For Player", [] { return TalliskPayment::GetLotBoxForPlayer(SAMPLE_LOT); }},
        {"Upgrade Lot Box For Player", [] { return TalliskPayment::UpgradeLotBoxForPlayer(SAMPLE_LOT); }},
        {"Purchase", [] { return TalliskPayment::Purchase(SAMPLE_PRODUCT, 1, SAMPLE_CURRENCY); }},
        {"Get Remaining For Currency Ids", [] { return TalliskPayment::GetRemainingForCurrencyIds(SAMPLE_CURRENCIES); }}}},
      {"Asset", {{"Get Asset List", [] { return TalliskAsset::GetAssetList("ios"); }}}},
      {"LoginBonus",
       {{"Get Login Bonuses", [] { return TalliskLoginBonus::GetLoginBonuses(SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Increment Login Count", [] { return TalliskLoginBonus::IncrementLoginCount(); }},
        {"Get Login Bonus Statuses", [] { return TalliskLoginBonus::GetLoginBonusStatuses(SAMPLE_LOGIN_BONUSES); }},
        {"Increment Login Count Int Array", [] { return TalliskLoginBonus::IncrementLoginCount(SAMPLE_LOGIN_BONUSES); }}}},
      {"Friend",
       {{"Get Friends", [] { return TalliskFriend::GetFriends(SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Get Received Requests", [] { return TalliskFriend::GetReceivedRequests(SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Get Sent Requests", [] { return TalliskFriend::GetSentRequests(SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Accept Friend Request", [] { return TalliskFriend::AcceptFriendRequest(SAMPLE_PLAYER); }},
        {"Refuse Friend Request", [] { return TalliskFriend::RefuseFriendRequest(SAMPLE_PLAYER); }},
        {"Delete Friend Request", [] { return TalliskFriend::DeleteFriendRequest(SAMPLE_PLAYER); }},
        {"Delete Friend", [] { return TalliskFriend::DeleteFriend(SAMPLE_PLAYER); }},
        {"Set Friends Limit", [] { return TalliskFriend::SetFriendsLimit(100); }}}},
      {"MessageQueue",
       {{"Get Message Queues", [] { return TalliskMessageQueue::GetMessageQueues({}, SAMPLE_PER_PAGE); }},
        {"Delete Message Queues", [] { return TalliskMessageQueue::DeleteMessageQueues(SAMPLE_MESSAGES); }},
        {"Delete Message Queues And Save",
         [] { return TalliskMessageQueue::DeleteMessageQueuesAndSave(SAMPLE_MESSAGES, BASE_DATA, R"({"base":{"nickname":"sdktester","age":5}})"); }}}},
      {"Facebook",
       {{"Unlink Facebook", [] { return TalliskFacebook::UnlinkFacebook(); }},
        {"Get Facebook Linkage Status", [] { return TalliskFacebook::GetFacebookLinkageStatus(); }}}},
      {"Ranking",
       {{"Get Rankings", [] { return TalliskRanking::GetRankings(); }},
        {"Get Ranking Record", [] { return TalliskRanking::GetRankingRecord(SAMPLE_RANKING); }},
        {"Get Ranks Around Self", [] { return TalliskRanking::GetRanksAroundSelf(SAMPLE_RANKING, 0, -2, 2); }},
        {"Get Top Ranks", [] { return TalliskRanking::GetTopRanks(SAMPLE_RANKING, 0, SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Update Ranking Score", [] { return TalliskRanking::UpdateRankingScore(SAMPLE_RANKING, 0.5); }},
        {"Claim Ranking Rewards", [] { return TalliskRanking::ClaimRankingRewards(SAMPLE_RANKING); }}}},
      {"RegularRanking",
       {{"Get Regular Ranking Categories", [] { return TalliskRegularRanking::GetRegularRankingCategories(SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Get Regular Rankings", [] { return TalliskRegularRanking::GetRegularRankings(CATEGORY, 0, SAMPLE_PAGE, SAMPLE_PER_PAGE); }},
        {"Get Regular Ranking Top Ranks", [] { return TalliskRegularRanking::GetRegularRankingTopRanks(CATEGORY, TARGET, SAMPLE_PAGE, SAMPLE_PER_PAGE); }}}},
      {"UserToken",
       {{"Create Player", [] { return TalliskUserToken::CreatePlayer(); }},
        {"Create Player From Passphrase With PlayerId", [] { return TalliskUserToken::CreatePlayerFromPassphraseWithPlayerId(1111, "abcdefghij"); }},
        {"Get Player Status", [] { return TalliskUserToken::GetPlayerStatus(); }}}},
      {"Passphrase", {{"Get Passphrase", [] { return TalliskPassphrase::GetPassphrase(); }}}},
      {"Ad",
       {{"Set Launch Url", [] { return TalliskAd::SetLaunchURL(LAUNCH_URL); }, true},
        {"Set Launch Url With Fox", [] { return TalliskAd::SetLaunchURLWithFOX(LAUNCH_URL_FOX); }, true},
        {"Send Launch Event", [] { return TalliskAd::SendLaunchEvent(Payload("SendLaunchEvent")); }, true},
        {"Send Launch Event Without Browser Tracking", [] { return TalliskAd::SendLaunchEventWithoutBrowserTracking(Payload("SendLaunchEventWithoutBrowserTracking")); }, true},
        {"Send Launch Event With Fox", [] { return TalliskAd::SendLaunchEventWithFOX(Payload("SendLaunchEventWithFOX")); }, true},
        {"Send Resume Event", [] { return TalliskAd::SendResumeEvent(Payload("SendResumeEvent")); }, true},
        {"Send Resume Event With Fox", [] { return TalliskAd::SendResumeEventWithFOX(Payload("SendResumeEventWithFOX")); }, true},
        {"Send Analytics Event", [] { return TalliskAd::SendAnalyticsEvent("hello-tallisk-dummy-event", Payload("SendAnalyticsEvent")); }, true},
        {"Get Duid", [] { return TalliskAd::GetDUID(); }}}},
      {"Twitter",
       {{"Get Twitter Linkage Status", [] { return TalliskTwitter::GetTwitterLinkageStatus(); }},
        {"Link With Twitter", [] { return TalliskTwitter::LinkWithTwitter(false); }},
        {"Create Player From Twitter", [] { return TalliskUserToken::CreatePlayerFromTwitter(); }},
        {"Unlink Twitter", [] { return TalliskTwitter::UnlinkTwitter(); }},
        {"Call Link With Twitter After OAuth", [] { return TalliskTwitter::CallLinkWithTwitterAfterOAuth(); }, true},
        {"Call Create Player From Twitter After OAuth", [] { return TalliskTwitter::CallCreatePlayerFromTwitterAfterOAuth(); }, true},
        {"Clear Twitter Callback", [] { return TalliskTwitter::ClearCallback(); }, true}}},
      {"Line",
       {{"Get Line Linkage Status", [] { return TalliskLine::GetLineLinkageStatus(); }},
        {"Link With Line", [] { return TalliskLine::LinkWithLine(false); }},
        {"Create Player From Line", [] { return TalliskUserToken::CreatePlayerFromLine(); }},
        {"Unlink Line", [] { return TalliskLine::UnlinkLine(); }},
        {"Call Link With Line After OAuth", [] { return TalliskLine::CallLinkWithLineAfterOAuth(); }, true},
        {"Call Create Player From Line After OAuth", [] { return TalliskLine::CallCreatePlayerFromLineAfterOAuth(); }, true},
        {"Clear Line Callback", [] { return TalliskLine::ClearCallback(); }, true}}},
  };
  return SERVICES;
}

/// All services of the backend, and their calls behind them. The whole answer is written out, its beginning is shown.
class BackendScreen final : public TrialScreen {
 public:
  BackendScreen() : TrialScreen("MenuPrefabs/Trials/backend", 0) {}

  // The base comes first, then the greeting and the buttons, which both write to f_sprite.
  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    Say("SDK Started: " + TalliskLoginSetting::Instance().talliskGameId);
    ShowButtons();
  }

  // The number behind the last underscore picks the entry: "button_12" gives 12. On the upper
  // level it chooses a service, within a service it chooses a call. The number goes straight into
  // the list, so it counts on ShowButtons having hidden every button beyond the end.
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) override {
    // Has to come before the number is read, since "back" is none. Entering nothing returns to the
    // list of services.
    if (buttonName == "button_back") return Enter(nullptr);
    const auto number = engine::ParseNumber<size_t>(buttonName.substr(buttonName.rfind('_') + 1));
    // Buttons whose name does not end in a number are passed over.
    if (!number) return;
    f_service == nullptr ? Enter(&SampleServices()[*number]) : Send(f_service->operations[*number]);
  }

 private:
  // The screen addresses button_0 to button_17, which is enough for the 17 services and for the
  // calls of each. An entry past the eighteenth would get no button, so a longer list needs a
  // higher number here and as many buttons in the prefab.
  static constexpr size_t BUTTON_NUM = 18, SHOWN_LENGTH = 220;

  // Null stands for the upper level. f_service has to be set before ShowButtons, which reads it to
  // choose the list.
  void Enter(const SampleService* service) {
    f_service = service;
    Say(service ? "API: " + std::string(service->name) : "Select an API");
    ShowButtons();
  }

  // Goes through all the buttons each time, because those of the level before may still be shown.
  // For Master, with its two calls, button_0 and button_1 get a caption and the other sixteen are
  // hidden.
  void ShowButtons() {
    for (size_t i = 0; i < BUTTON_NUM; ++i) {
      const std::string button = "button_" + std::to_string(i);
      const bool used = i < (f_service ? f_service->operations.size() : SampleServices().size());
      f_sprite->SetShown(used, button);
      // The text is set for used buttons only, as the index would run past the end of the list for
      // the others.
      if (used)
        f_sprite->SetText(f_service ? f_service->operations[i].caption : SampleServices()[i].name, {"text_label", button});
    }
    // There is nothing to go back to from the list of services.
    f_sprite->SetShown(f_service != nullptr, "button_back");
  }

  // Shows what is being tried, then sends it. Nothing keeps a second call from being sent before
  // the first is answered, so every answer names its call and the latest one stays on the screen.
  void Send(const SampleCall& operation) {
    // A string of its own, which both callbacks copy and can join with the answer whenever it
    // comes.
    const std::string caption(operation.caption);
    Say("Trying : " + caption + "();");
    // Sent without callbacks, so the "Trying" line stays as the last word about it.
    if (operation.silent) return operation.call().Send();
    // The answer may come when the screen is already gone. The callbacks hold this reference
    // instead of a bare this and test it first, so a late answer is dropped.
    const engine::Ref screen(this);
    operation.call().Send(
        [screen, caption](const std::string& data) {
          if (screen) screen->Say(caption + " onSuccess: " + data);
        },
        [screen, caption](const TalliskError& error) {
          if (screen) screen->Say(caption + " onError: (" + std::to_string(error.ResponseCode) + ") " + error.ErrorCode);
        });
  }

  void Say(const std::string& message) {
    // std::endl flushes, so the message is out even if the program stops right after it.
    std::cout << message << std::endl;
    // Only the text on the screen is shortened, to 220 units. The line above has already written
    // the message in full.
    f_sprite->SetText(engine::CutUnits(message, 0, SHOWN_LENGTH), "text_answer");
  }

  // Points into the table of SampleServices and owns nothing. Null while the services themselves
  // are listed.
  const SampleService* f_service = nullptr;
};

// Brings up what the calls need before the screen can be used, and holds the player for as long as
// the trial lasts.
class BackendTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    // Asked on every update, as both the loading and the player take their time. The test for an
    // empty f_screen comes last and keeps a second screen from being added while the first one is
    // there.
    if (!Data::IsLoading() && f_player.IsReady(*this) && f_screen == nullptr) f_screen = AddTask(MakeTask<BackendScreen>());
  }

 private:
  void Begin() override {
    // A static switch, so it holds for the whole program and not just for this trial. It is set
    // before the loading starts.
    CharacterStatus::totalParamAutoCalculated = true;
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  engine::Ref<BackendScreen> f_screen;
};

}  // namespace

// The saves are put aside first, because the TrialPlayer is a member of the trial and comes to
// life only with it. StartTrial gets a function that makes the trial, not the trial itself.
void BuildBackend(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<BackendTrial>(); });
}
