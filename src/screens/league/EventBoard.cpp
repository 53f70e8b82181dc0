/*
 * Runs an event's ranking screen from the first server answer to the reward at its end. The answer
 * fills f_ranking and f_rankingEntity, which nearly everything else here reads, and starts the
 * loading; OnUpdate then polls Prepare until the board can open. Once open, ShowNext works through
 * the event's name, a story scene, reached point rewards and a lesson, and each step calls it
 * again when it ends. After that the buttons lead to child menus, and OnChildMenuExited puts the
 * board back. Derived classes supply the request, the ranking, the team tables and the contents of
 * the board.
 */
#include "screens/league/EventBoard.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/RankingRequests.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "rules/LeagueProgress.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/RewardDetail.h"
#include "screens/league/BoostGuides.h"
#include "screens/league/RankingBoard.h"
#include "screens/league/RankingRewardDisp.h"
#include "screens/map/MatchDetail.h"
#include "script/story/StoryPlayer.h"
#include "script/tutorial/Teach.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <deque>

namespace Orvane {

using engine::FormatText;
using engine::ToText;
using Network::ErrorType;
using namespace Network::Connector;

namespace {

constexpr const char* HEADER = "MenuPrefabs/Subs/sub_multi_ranking_header";
constexpr int32_t RENDER_LAYER_BACKGROUND = 8;
constexpr int32_t SOUND_SET_EVENTS = 20070001;
// Names of the two rows in the strip. Their parts share names such as "texture_item", so the row
// always has to be part of the address.
constexpr std::string_view TICKET = "ranking_ticket", COIN = "ranking_coin";

}  // namespace

EventBoard::EventBoard(std::string_view layout, std::string_view background, bool costsTickets)
    : MatchScreen(EXIT_CODE_GAME), f_layout(layout), f_background(background), f_costsTickets(costsTickets) {}
EventBoard::~EventBoard() = default;

// Loading

void EventBoard::OnAwake() {
  MatchScreen::OnAwake();
  ShareBars();
  ConnectRankingReadyUp();
}

// Asked on awakening, and open to derived classes later on. The first answer leads into loading;
// one that comes when the board is ready only redraws it. On None or Return the player is sent
// home, while other errors change nothing here.
void EventBoard::ConnectRankingReadyUp() {
  f_rankingReadyUp = MakeReadyUp();
  ConnectServer(f_rankingReadyUp, CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
    if (success) return Take();
    if (errorType == ErrorType::None || errorType == ErrorType::Return) Return();
  }));
}

void EventBoard::Return() { Screens().home->OpenScene(Home::Scene::Diorama, -1, true); }

// Entry point of each successful answer. Without a ranking there is nothing to show, so the player
// goes home. A player who has no entity yet gets a new one with the ranking's ID, so later code
// can use f_rankingEntity without asking for null.
void EventBoard::Take() {
  f_ranking = FindRanking();
  if (f_ranking == nullptr) return Return();
  f_rankingEntity =
      f_ranking->rankingEntity != nullptr ? f_ranking->rankingEntity : std::make_shared<RankingEntity>(f_ranking->ID);
  Choices().rankingInfo = f_ranking->info;
  // Sounds, teams and displays are there already, so a repeated answer ends here and doesn't load
  // them again.
  if (f_ready) return ShowEvent();
  const int32_t sounds = soundSetID();
  SOUND::SOUND_GROUP_SET(sounds == -1 ? SOUND_SET_EVENTS : sounds);
  Data::LoadGroupOfTeam(StageCategory::Ranking, -1);
  // The displays can't be requested in OnLoad with the other layouts, as their names depend on the
  // ranking that has just arrived.
  resourceLoader()->LoadRsPrefab(GetDisplays(), this);
}

std::string EventBoard::GetLayoutName(std::string_view layout, bool common) const {
  // The levels of a score attack are one event.
  const RankingInfo& info = *f_ranking->info;
  // An info without a parent uses its own ID, a child that of its parent. With ID 12 and no parent
  // the name ends in "12"; with ID 12 and parentID 7 it ends in "7"; with `common` it ends in
  // "common" in both cases.
  const int32_t eventID = info.parent == RankingInfo::Parent::None ? info.ID : info.parentID;
  return "MenuPrefabs/Events/" + std::string(layout) + (common ? std::string("common") : ToText(eventID));
}

std::vector<std::string> EventBoard::GetDisplays() const {
  return {GetLayoutName("sub_multi_display_main_", f_ranking->info->commonMain)};
}

int32_t EventBoard::soundSetID() const { return f_ranking->info->soundSetID; }

void EventBoard::OnLoad() {
  resourceLoader()->LoadRsPrefab({f_layout, f_background}, this);
  if (f_costsTickets) resourceLoader()->LoadRsPrefab(HEADER, this);
}

void EventBoard::OnMenuSpriteSet() {
  // SetData's sprites are read by position below: board, background, then the strip. The strip has
  // to stay last, since it is there only for events that cost tickets.
  std::vector<std::string_view> layouts{f_layout, f_background};
  if (f_costsTickets) layouts.push_back(HEADER);
  const MenuSprites sprites = SetData(layouts, 0, 1);
  f_board = sprites[0];
  sprites[1]->SetRenderLayer(RENDER_LAYER_BACKGROUND);
  sprites[1]->SetScenery();
  if (!f_costsTickets) return;
  f_header = sprites[2];
  f_header->SetAttachMode(AttachMode::Top);
}

// Called in each update until f_ready. The first phase waits for the displays and the team tables
// and then fills the board; the second waits for the pictures which that filling may have
// requested. Only then does the board open, so it isn't seen half loaded.
void EventBoard::Prepare() {
  if (f_ranking == nullptr || f_board == nullptr || Data::IsLoading()) return;
  if (!f_set) {
    // LoadTeams is reached only when nothing else is loading, so the steps run one after the
    // other. With two tables, steps 0 and 1 return true and wait, and step 2 returns false and
    // lets the setup go on.
    if (resourceLoader()->IsLoading(this) || LoadTeams(f_loadStep++)) return;
    f_set = true;
    HangDisplays();
    if (f_header != nullptr) SetHeader();
    return ShowEvent();
  }
  if (resourceLoader()->IsLoading(this)) return;
  f_ready = true;
  Open();
}

void EventBoard::OnUpdate() {
  MatchScreen::OnUpdate();
  // The base class may have ended the screen in its own update.
  if (IsExited()) return;
  if (!f_ready) return Prepare();
  const auto covers = [](const Wipe* wipe) { return wipe != nullptr && wipe->GetPlayMode() != Wipe::PlayMode::None; };
  // TellNext sets f_waits. Nothing is told while either wipe is still playing, as the player would
  // miss its beginning.
  if (f_waits && !covers(Work().homeWipe) && !covers(Work().wipe)) {
    f_waits = false;
    ShowNext();
  }
  // The exchange returns the time of the last drawing, so the texts are renewed only when the
  // clock has moved on. The initial -1 makes the first comparison differ.
  if (std::exchange(f_shownTime, Work().GetUnixTime()) != Work().GetUnixTime()) UpdateTime();
}

void EventBoard::OnOpened(int32_t groupNo) {
  MatchScreen::OnOpened(groupNo);
  // The displays open in a group of their own; only the board's group starts the telling and the
  // music.
  if (groupNo != 0) return;
  // Taken out and reset to -1, so that one interruption is answered once. If the season has ended
  // meanwhile, the player isn't led back to the match but told the news.
  const int32_t stageID = std::exchange(Choices().interruptedStageID, -1);
  const bool returned = stageID != -1 && !f_receiveDateFlag;
  // Has to come before the music, because TakeScene, called in there, may create f_telop.
  if (!returned) TellNext();
  // A banner has a jingle, and the music follows it.
  if (f_telop == nullptr) SOUND::BGM().PLAY(music(), 2, true);
  if (returned) OnReturned(stageID);
}

// The board

void EventBoard::HangDisplays() {
  // Display i hangs at place i. GetDisplays may therefore return two layouts at most, the main one
  // first.
  constexpr std::array<std::string_view, 2> PLACES{"null_display", "null_display_boss"};
  const MenuSprites displays = SetData(GetDisplays(), GROUP_DISPLAYS);
  for (size_t i = 0; i < displays.size(); ++i) displays[i]->Hook(f_board->GetGameObject(PLACES[i]));
}

void EventBoard::SetHeader() {
  SetPicture(*f_header, IconOf(f_ranking->info->staminaID), {"texture_item", TICKET});
  SetPicture(*f_header, IconOf(f_ranking->info->moneyIDs[RankingInfo::MoneyType::Event]), {"texture_item", COIN});
}

void EventBoard::ShowEvent() {
  SetPicture(*GetMenuSprites(GROUP_DISPLAYS)[0],
             "Textures/" + f_ranking->info->bannerTextureNames[RankingInfo::BannerType::EventStart], "texture_banner");
  SetBoard();
  UpdateTime();
}

// While the event is open the closing date is shown, afterwards the last moment for receiving
// rewards. The 7th of March at 5:09 gives "3/7 05:09".
void EventBoard::ShowPeriod(MenuSprite& sprite, const Ranking& ranking) {
  const bool over = !ranking.IsOpening();
  const engine::DateTime end = Date::UnixTimeToDateTime(over ? ranking.rewardReceiveCloseDate : ranking.closeDate);
  sprite.SetText(Data::GetText(over ? "RANKING_BATTLE_REWARD_RECEIPT_PERIOD" : "RANKING_BATTLE_REWARD_AGGREGATION_PERIOD", true),
                 "text_limit_index");
  sprite.SetText(FormatText("{0}/{1} {2:D2}:{3:D2}", end.month(), end.day(), end.hour(), end.minute()), "text_limit");
}

void EventBoard::UpdateTime() {
  // Renewed first, because IsRewardWaiting below reads the flag, as do OnOpened and the scene
  // choice.
  f_receiveDateFlag = !f_ranking->IsOpening();
  const bool over = f_receiveDateFlag;
  ShowPeriod(*f_board, *f_ranking);
  f_board->SetText(f_ranking->rank < 1 ? "-" : ToText(f_ranking->rank), "text_ranking");
  f_board->SetShown(over, "label_prize");
  const bool taken = f_rankingEntity->IsFlagEnabled(RankingEntity::FlagType::RankRewardSent);
  // The time for receiving has passed without the reward being taken. This hides the message even
  // from those who have points.
  const bool tooLate = !taken && Work().GetUnixTime() > f_ranking->rewardReceiveCloseDate;
  f_board->SetShown(IsRewardWaiting(), {"take", "label_prize"});
  f_board->SetShown(taken, {"stamp", "label_prize"});
  // Nobody has earned anything without points.
  f_board->SetShown(f_ranking->score > 0 && !tooLate, {"text_message", "label_prize"});
  f_board->SetShown(f_ranking->score < 1, {"text_nothing", "label_prize"});
  // Once the season is over the rate counts as 0, which hides the balloon; its text is still set
  // but not seen.
  const int32_t pointUp = over ? 0 : LeagueProgress::GetPointUpRate(*f_ranking->info, Work().GetUnixTime());
  f_board->SetShown(pointUp > 0, "guide_balloon_center_under");
  const std::string left = BoostGuides::ToTimeText(LeagueProgress::GetPointUpTimeLeft(*f_ranking->info, Work().GetUnixTime()));
  f_board->SetText(FormatText("{0} +{1}%　{2}", Data::GetText("RANKING_BATTLE_BONUS_MESSAGE_OCCURRENCE", true), pointUp, left),
                   "text_balloon_message");
  // The strip exists only for events that cost tickets, and UpdateTickets uses f_header without a
  // check.
  if (f_costsTickets) {
    UpdateTickets();
    BoostGuides::Show(*this, *f_board, f_ranking->ID);
  }
  UpdateBoard();
}

void EventBoard::UpdateTickets() {
  constexpr int32_t MAX = RankingInfo::TICKET_DISPLAY_NUM;
  const int32_t tickets = f_rankingEntity->GetStamina(true);
  f_header->SetText(ToText(std::min(tickets, MAX)), {"text_value", TICKET});
  // The number stops at MAX and the rest goes into the time field. If MAX were 5, 7 tickets would
  // show "5" and "+2", 5 would show "5" and "MAX", and 3 would show "3" and the time until the
  // next.
  f_header->SetText(tickets > MAX ? "+" + ToText(tickets - MAX) : tickets == MAX ? "MAX" : LeagueProgress::GetTicketTimeText(*f_rankingEntity), {"text_time", TICKET});
  f_header->SetText(FormatText("{0:#,0}", f_rankingEntity->GetMoney(RankingEntity::MoneyType::Event, true)),
                    {"text_value_stock", COIN});
}

engine::Vector3 EventBoard::GetTicketPosition() const {
  // Without a strip, or without the icon in it, the result is the zero vector.
  const engine::SceneObject* ticket = f_header == nullptr ? nullptr : f_header->GetGameObject({"texture_item", TICKET});
  return ticket == nullptr ? engine::Vector3() : ticket->position();
}

void EventBoard::SetControl(bool enabled) { enabled ? EnableAllButton() : DisableAllButton(); }

void EventBoard::ShowBoard(bool shown) {
  for (MenuSprite* sprite : {f_board.get(), f_header.get()})
    if (sprite != nullptr) shown ? sprite->Show() : sprite->Hide();
}

// What has happened

void EventBoard::TellNext() {
  f_waits = true;
  // Asked now and not in ShowNext, because the answer decides whether the board is hidden before
  // the curtain rises. It is kept, since TakeScene marks a scene as seen and wouldn't name it a
  // second time.
  f_firstScene = TakeScene();
  if (f_telop == nullptr && *f_firstScene < 1) return;
  // The curtain rises on the empty street.
  ShowBoard(false);
  HideBars();
}

// Shows one thing and returns; the end of that thing leads back here. What has been shown is
// removed first, so each call gets further, until only the lesson is left.
void EventBoard::ShowNext() {
  const int32_t scene = f_firstScene ? *std::exchange(f_firstScene, std::nullopt) : TakeScene();
  if (f_telop != nullptr) {
    // The scene was already taken from TakeScene, so it is kept here until the name has gone;
    // OnChildMenuExited plays it then.
    f_sceneAfterTelop = scene;
    ShowBoard(false);
    HideBars();
    SOUND::BGM().STOP(2);
    AddTask(f_telop);
    // f_telop is emptied as it is handed over, or the next call would show the name again.
    CreateChildMenu(std::exchange(f_telop, nullptr).get(), CHILD_MENU_TELOP);
    return;
  }
  if (scene > 0) return PlayScene(scene);
  // A reference into the answer itself, so what is erased here stays erased for the next call. Of
  // three rewards whose second has no items, the first opens a dialog, and the call after it skips
  // the second and opens the third.
  auto& reached = f_rankingReadyUp->scoreRewardList;
  while (!reached.empty()) {
    const RankingScoreRewardInfo reward = reached.front();
    reached.erase(reached.begin());
    std::vector<ItemGetDialog::GotItemInfo> items;
    // An ID of -1 is an empty place. A reward with nothing but such places gets no dialog.
    for (const auto& item : reward.items)
      if (item.ID != -1) items.push_back({item.ID, item.num});
    if (items.empty()) continue;
    SetControl(false);
    const std::string message = FormatText(Data::GetText("RANKING_BATTLE_DIALOG_RECEIVE_POINT_REWARD", true), reward.score);
    CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::move(items), message, std::string_view(), true)),
                    CHILD_MENU_REWARD_GET_DIALOG);
    return;
  }
  // By default OnTold enables the buttons that the reward dialogs have disabled.
  TUTORIAL::TEACH(*this, lesson(), [this] { OnTold(); });
}

void EventBoard::PlayScene(int32_t scene) {
  // On the empty street.
  ShowBoard(false);
  HideBars();
  Screens().storyPlayer = AddTask(MakeTask<StoryPlayer>(std::deque{scene}, StoryPlayer::CallbackMethodPlayEnded::Weak(this, [this] {
    // The shared pointer is cleared before the exit, so nobody finds a player that is about to go.
    std::exchange(Screens().storyPlayer, nullptr)->Exit();
    EndScene();
  })));
}

// Also used when the event's name has no scene after it. The board is back before ShowNext, which
// may open a dialog over it.
void EventBoard::EndScene() {
  ShowBoard(true);
  ShareBars();
  ShowNext();
}

// Nobody waits for the outcome; the callback is empty.
void EventBoard::SaveRanking() { SavePlayerData(CallbackMethodConnectEnded::Weak(this, [](bool, ErrorType, int32_t) {})); }

// What the player does

void EventBoard::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  MatchScreen::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // The strip with the tickets is there for an open match, too.
  const bool atMatch = f_detail != nullptr && f_detail->IsFree();
  // Checked before the test for child menus below, since that would swallow the button during an
  // open match. CallShop needs the home screen, hence the test for it.
  if (buttonName == "button_shop" && (GetNumChildMenus() == 0 || atMatch) && Screens().home != nullptr)
    return CallShop(*this, CHILD_MENU_NO_SHOP, *f_ranking->info,
                    Home::FunctionExitCallback::Weak(this, [this] { UpdateTime(); }));
  if (GetNumChildMenus() > 0) return;
  // Buttons that aren't boost signs give -1 and fall through to the names below.
  if (const int32_t boostID = BoostGuides::GetItemID(buttonName, f_ranking->ID); boostID != -1) {
    SetControl(false);
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(boostID)), CHILD_MENU_BOOST);
    return;
  }
  if (buttonName == "button_ranking") return OpenList(MakeRanking(), CHILD_MENU_RANKING);
  if (buttonName == "button_prize") return OpenList(MakeRewards(), CHILD_MENU_REWARD_LIST);
  if (buttonName == "button_center" && IsRewardWaiting()) ConnectRankingRewardSend();
}

void EventBoard::CallShop(Menu& screen, int32_t childMenuNo, const RankingInfo& ranking, engine::Delegate<void()> closed,
                          int32_t pageNo) {
  // A missing footer counts as an open shop. In the other case `closed` isn't called; the caller
  // hears of the dialog's end through `childMenuNo`.
  if (Work().homeFooter == nullptr || Work().homeFooter->ExistsEventShop())
    return Screens().home->CallInterruptShop(LeagueProgress::GetShopID(ranking), pageNo, std::move(closed));
  screen.CreateChildMenu(screen.AddTask(MakeTask<OKDialog>(Data::GetText("RANKING_BATTLE_NO_SHOP", true))), childMenuNo)
      ->SetOpenSound(Define::SE::Alarm);
}

engine::Own<SubScreen> EventBoard::MakeRanking() { return MakeTask<RankingBoard>(f_ranking->ID); }
engine::Own<SubScreen> EventBoard::MakeRewards() { return MakeTask<RankingRewardDisp>(f_ranking); }

// Hides the board and disables the buttons; the end of OnChildMenuExited undoes both.
void EventBoard::OpenList(const engine::Own<Menu>& list, int32_t childMenuNo) {
  SetControl(false);
  ShowBoard(false);
  CreateChildMenu(AddTask(list), childMenuNo);
}

void EventBoard::OpenDetail(const engine::Own<MatchDetail>& detail) {
  SetControl(false);
  // Has to follow SetControl(false), which would disable the strip again. Its shop button stays
  // usable over a match.
  if (f_header != nullptr) f_header->EnableButton();
  // On a long phone it would be seen between panel and team.
  f_board->Hide();
  f_detail = CreateChildMenu(AddTask(detail), CHILD_MENU_STAGEDETAIL);
}

bool EventBoard::IsRewardWaiting() const {
  return f_receiveDateFlag && f_ranking->IsRewardReceiveOpening() && f_ranking->score > 0 &&
         !f_rankingEntity->IsFlagEnabled(RankingEntity::FlagType::RankRewardSent);
}

void EventBoard::ConnectRankingRewardSend() {
  // Disabled before the request goes out, so a second press can't send another.
  SetControl(false);
  f_rankingRewardSend = Network::MakeRequest<RankingRewardSend>(f_ranking->ID);
  ConnectServer(f_rankingRewardSend, CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
    UpdateTime();
    // Return leaves the screen. After other failures the buttons come back for a new try; after a
    // success they stay disabled until the dialog is closed.
    if (errorType == ErrorType::Return) return Screens().home->OpenPrevScene();
    if (!success) return SetControl(true);
    for (const Define::SE sound : {Define::SE::TreasureBoxOpen, Define::SE::Itempop}) SOUND::SE().PLAY(sound);
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("RANKING_BATTLE_DIALOG_MAIL_DETAIL", true))), CHILD_MENU_REWARD);
  }));
}

void EventBoard::OnChildMenuExited(int32_t childMenuNo) {
  MatchScreen::OnChildMenuExited(childMenuNo);
  // The match is to begin, so the code is passed on and the board isn't restored.
  if (childMenuNo == CHILD_MENU_STAGEDETAIL && f_detail->GetExitCode() == EXIT_CODE_GAME) return Exit(EXIT_CODE_GAME);
  // The buttons stay disabled from one reward to the next; OnTold ends that.
  if (childMenuNo == CHILD_MENU_REWARD_GET_DIALOG) return ShowNext();
  // An open match keeps the screen.
  if (childMenuNo == CHILD_MENU_NO_SHOP && f_detail != nullptr) return;
  if (childMenuNo == CHILD_MENU_TELOP) {
    // OnOpened left the music out because of the name's jingle, and ShowNext stopped what was
    // playing.
    SOUND::BGM().PLAY(music(), 2, true);
    return f_sceneAfterTelop > 0 ? PlayScene(f_sceneAfterTelop) : EndScene();
  }
  ShareBars();
  ShowBoard(true);
  UpdateTime();
  SetControl(true);
}

}  // namespace Orvane
