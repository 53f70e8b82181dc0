/*
 * Turns a prize wheel whose result the server decides. Loading picks the game and shuffles its
 * prizes over the cells; then the sprites, the puppets and the play button are set up. A turn runs
 * from Play through OnPlayed, Spin, OnStopped and ShowPrize, joined by the server's reply and
 * timers, and ends when the prize dialog closes and Release frees the buttons. The stopping angle
 * is worked out to fit the prize already chosen. f_chanceGamePlay is set for the length of a turn
 * and blocks the footer; f_costID, left behind by UpdatePlayButton, tells Play what to pay with.
 */
#include "screens/gacha/ChanceGame.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ItemEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/RewardDetail.h"
#include "script/story/Puppet.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Orvane {

using Define::SE;
using Network::ErrorType;

namespace {

// sprite() finds a layout by its place in this list, so the order must stay that of
// SPRITE_ROULETTE, SPRITE_GUIDE and SPRITE_TICKET.
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_roulette", "MenuPrefabs/Systems/guide_chance_game",
                                        "MenuPrefabs/Systems/child_footer_money"};
constexpr std::string_view CELL_BUTTON = "button_item_", WHEEL = "roulette_rotation", TICKETS = "text_value";
constexpr int32_t DRAW_PRIORITY_ROULETTE = 1, DRAW_PRIORITY_PUPPET = 5, DRAW_PRIORITY_BAR = 2010;
// The wheel starts at -18 degrees, which divided by 36 and cut to a whole number is cell 0. LINE
// is how many degrees a stop keeps away from either edge of a cell.
constexpr float CELL_ANGLE = 36, START_ROTATION = -CELL_ANGLE / 2, LINE = 3;
/// Degrees for each tick, whole turns before the last one, and cells beyond them at most.
constexpr int32_t SPEED = 8, TURNS = 720, EXTRA = 6 * 36;
constexpr int32_t TIME_PRIZE = 30, TIME_ADD_EFFECT = 20, TIME_SHOP = 5;
constexpr float SCALE_ADD_DEMO = 1.5f;

// Cell 7 becomes button_item_7. OnButtonDecidedEnd cuts the same prefix off again to get the
// number back.
std::string CellOf(int32_t cell) { return std::string(CELL_BUTTON) + engine::ToText(cell); }

}  // namespace

// The result of Find is dereferenced as it is, so a game must be chosen and have its entry in the
// dictionary. OnLoad adds the entry if it is missing.
ChanceGameEntity& ChanceGame::played() const { return **Work().serverSaveData->chanceGameDictionary.Find(f_chanceGameInfo->ID); }

// Life

void ChanceGame::OnAwake() {
  SubScreen::OnAwake();
  SetName("ChanceGame");
  SetPlayGuide(Define::URLType::PlayGuide_ChanceGame);
  // The two ways out differ in look alone: OnButtonDecidedEndOfFooter treats Close and Back alike.
  SetFooterButtons({f_autoCloseEnabled ? Footer::Button::Close : Footer::Button::Back, Footer::Button::Play});
}

void ChanceGame::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  resourceLoader()->LoadRsTexture(IconOf(Define::ITEM_ID_CHANCE_GAME_TICKET), this);
  // The shown and the real count start out equal, so OnUpdate has nothing to count until AddTicket
  // finds a change.
  f_displayTicket = f_currentTicket = Reward::GetNumPossessions(Define::ITEM_ID_CHANCE_GAME_TICKET);
  const RecordList<ChanceGameInfo>& games = Data::GetChanceGameInfoList(false, 0);
  // Without a game f_chanceGameInfo stays null. The screen still opens, with blank cells and play
  // disabled, and OnOpened puts up an error dialog whose end leaves the screen.
  if (games.empty()) return;
  f_chanceGameInfo = games.front();
  auto& dictionary = Work().serverSaveData->chanceGameDictionary;
  if (!dictionary.Contains(f_chanceGameInfo->ID))
    dictionary.Add(f_chanceGameInfo->ID, std::make_shared<ChanceGameEntity>(f_chanceGameInfo->ID));
  if (played().CanFree()) f_playMode = PlayMode::Free;
  f_startRotation = START_ROTATION;
  // The list starts as 0, 1, 2 and so on, and the swaps below keep each number in it exactly once.
  // OnPlayed relies on that to find the cell of an item.
  std::iota(f_rouletteItems.begin(), f_rouletteItems.end(), 0);
  constexpr int32_t SWAPS = 100;
  for (int32_t i = 0; i < SWAPS; ++i) {
    const int32_t a = Random::NextInt(CELL_NUM - 1, 0), b = Random::NextInt(CELL_NUM - 1, 0);
    std::swap(f_rouletteItems[static_cast<size_t>(a)], f_rouletteItems[static_cast<size_t>(b)]);
  }
  for (const ChanceGameInfo::Item& item : f_chanceGameInfo->items) resourceLoader()->LoadRsTexture(IconOf(item.ID), this);
}

void ChanceGame::OnMenuSpriteSet() {
  f_menuSprites = SetData(NameList(LAYOUTS));
  MenuSprite &wheel = sprite(SPRITE_ROULETTE), &guide = sprite(SPRITE_GUIDE), &tickets = sprite(SPRITE_TICKET);
  wheel.SetDrawPriority(DRAW_PRIORITY_ROULETTE);
  wheel.SetButtonSound(+SE::Dialog, ButtonStatus::Decided, "button_item_*");
  for (MenuSprite* bar : {&guide, &tickets}) {
    bar->SetRenderLayer(Define::RENDER_LAYER_FOOTER);
    bar->SetDrawPriority(DRAW_PRIORITY_BAR);
  }
  guide.SetAttachMode(AttachMode::Bottom, AttachScreenSize::Adjust);
  tickets.SetAttachMode(AttachMode::Right);
  tickets.SetTexture(IconOf(Define::ITEM_ID_CHANCE_GAME_TICKET), "texture_item");
  tickets.SetText(engine::ToText(f_displayTicket), TICKETS);
  if (Footer* footer = Work().footer) footer->Hook(&tickets);
  if (f_chanceGameInfo != nullptr) CreatePuppets();
  DrawCells();
  SOUND::SE().PLAY(SE::MedalPull);
  Open();
}

void ChanceGame::CreatePuppets() {
  // Days change at midnight nine hours ahead of UTC. Day 0 of Unix time was a Thursday, and the 4
  // makes Sunday 0: time 0 gives 4, and 54000, which is 15:00 UTC, gives 86400 / 86400 + 4 = 5, a
  // Friday.
  const auto today = Define::DayOfWeek(((Work().GetUnixTime() + 9 * 3600) / 86400 + 4) % 7);
  f_chanceGameCharacterInfo = Data::GetChanceGameCharacterInfo(today);
  if (f_chanceGameCharacterInfo == nullptr) return;
  const int32_t renderLayer = sprite(SPRITE_ROULETTE).GetRenderLayer();
  for (int32_t i = 0; i < PUPPET_NUM; ++i) {
    Puppet* puppet = AddTask(MakeTask<Puppet>(f_chanceGameCharacterInfo->characterIDs[static_cast<size_t>(i)], renderLayer,
                                              DRAW_PRIORITY_PUPPET, true));
    // The nodes on the wheel count from 1, so puppet 0 hangs on null_puppet_1.
    puppet->Hook(sprite(SPRITE_ROULETTE).GetGameObject("null_puppet_" + engine::ToText(i + 1)), true);
    puppet->SetPosition(engine::Vector3());
    f_puppets.emplace_back(puppet);
  }
  ShowFaces(f_chanceGameCharacterInfo->characterDefaultFaceIDs);
}

void ChanceGame::ShowFaces(const std::array<int32_t, PUPPET_NUM>& faces) {
  for (size_t i = 0; i < f_puppets.size(); ++i) f_puppets[i]->SetFace(faces[i], false);
}

void ChanceGame::DrawCells() {
  MenuSprite& wheel = sprite(SPRITE_ROULETTE);
  for (int32_t cell = 0; cell < CELL_NUM; ++cell) {
    const std::string button = CellOf(cell);
    wheel.SetShown(f_chanceGameInfo != nullptr, {"texture", button});
    wheel.SetText(f_chanceGameInfo != nullptr ? engine::FormatText("×{0:N0}", ItemOf(cell).num) : "", {TICKETS, button});
    if (f_chanceGameInfo != nullptr) wheel.SetTexture(IconOf(ItemOf(cell).ID), {"texture", button});
  }
  // The picture is turned half a cell less than the counted angle, here -18 - 18 = -36 degrees.
  // Spin takes off the same half, so the two must change together.
  wheel.SetRotation({0, 0, f_startRotation - CELL_ANGLE / 2}, WHEEL);
}

void ChanceGame::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (Footer* footer = Work().footer)
    footer->SetButtonText(Footer::Button::Play, Data::GetText("CHANCE_GAME_TODAY_END", false), "text_message");
  // While the screen opens, play stays disabled but already has its label and icon. OnOpened
  // enables it.
  UpdatePlayButton(true);
}

void ChanceGame::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  UpdatePlayButton(false);
  if (f_chanceGameInfo != nullptr) return;
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("HOME_CHANCE_GAME_ERROR_DIALOG", false))), CHILD_MENU_ERROR_DIALOG)
      ->SetOpenSound(SE::Information);
}

void ChanceGame::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  sprite(SPRITE_GUIDE).Hide();
  // The message belongs to the shared footer and not to this screen's sprites, so it has to be
  // hidden separately.
  if (Footer* footer = Work().footer) footer->HideButton(Footer::Button::Play, "message");
}

void ChanceGame::OnUpdate() {
  SubScreen::OnUpdate();
  // When the next day comes the button is redrawn once, because UpdatePlayButton sets f_newDay and
  // that closes this check. During a turn or under a dialog it has to wait, or the button that
  // Play disabled would be enabled again.
  if (IsOpened() && !f_newDay && !f_chanceGamePlay && GetNumChildMenus() == 0 && IsNewDay()) UpdatePlayButton(false);
  if (f_displayTicket != f_currentTicket && !f_menuSprites.empty()) UpdateTicket();
}

/// The shop sells what a turn costs.
void ChanceGame::OnSignal(int32_t signalCode) {
  SubScreen::OnSignal(signalCode);
  // AddTicket draws on the sprites, so nothing is done before they exist. It runs ahead of Release
  // because the button's cost depends on the new ticket count.
  if (f_menuSprites.empty() || signalCode != Define::SIGNAL_SHOP_END) return;
  AddTicket();
  if (IsOpened()) Release();
}

// The button that turns the wheel

/// The turns of the last login are not those of today any more.
bool ChanceGame::IsNewDay() const {
  const auto network = Work().network;
  // 0 stands for no known next day, as when there is no network, and does not count as a new one.
  const int64_t nextDay = network ? network->GetNetxtDayDateTime() : 0;
  return nextDay != 0 && Work().GetUnixTime() >= nextDay;
}

// Derives the whole play button from the game, the mode, the tickets and the day, and stores in
// f_costID what the next Play sends. A ticket goes before points. With 2 of 5 paid turns used and
// one ticket held, left is 3, the label is 1 and the ticket is the cost; without a ticket the
// label is the game's cost in points. forceDisabled keeps the button and the guide off, while the
// message still follows left.
void ChanceGame::UpdatePlayButton(bool forceDisabled) {
  f_newDay = IsNewDay();
  Footer* footer = Work().footer;
  MenuSprite& guide = sprite(SPRITE_GUIDE);
  guide.Hide();
  if (footer == nullptr) return;
  constexpr auto PLAY = Footer::Button::Play;
  const bool enabled = f_chanceGameInfo != nullptr && !forceDisabled;
  int32_t left = 0;
  if (f_chanceGameInfo != nullptr) {
    // The real ticket count decides here, not the one that may still be running on the display.
    const bool free = f_playMode == PlayMode::Free, ticket = !free && f_currentTicket > 0;
    left =
        free ? f_chanceGameInfo->freePlayCount - played().freePlayCount : f_chanceGameInfo->payPlayCount - played().payPlayCount;
    // The next turn leads to a new login, which gives all of them back.
    if (f_newDay && !free) left = f_chanceGameInfo->payPlayCount;
    f_costID = free ? -1 : ticket ? Define::ITEM_ID_CHANCE_GAME_TICKET : Define::ITEM_ID_POINT;
    footer->ChangePlayButtonIcon(ticket ? Footer::PlayButtonIcon::ChanceGameTicket : Footer::PlayButtonIcon::Point);
    footer->SetButtonLabel(PLAY, engine::ToText(free ? 0 : ticket ? 1 : f_chanceGameInfo->cost));
    guide.SetText(engine::ToText(left), "text_count");
    guide.SetShown(enabled && !free && left > 0);
    left > 0 ? footer->HideButton(PLAY, "message") : footer->ShowButton(PLAY, "message");
  }
  AllowButtonOfFooter(enabled && left > 0, PLAY);
}

void ChanceGame::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!CanMenuTouch() || GetNumChildMenus() > 0 || f_chanceGameInfo == nullptr || !buttonName.starts_with(CELL_BUTTON)) return;
  // What follows the prefix must be a number below CELL_NUM, since ItemOf uses it as an index
  // without a check.
  const auto cell = engine::ParseNumber<int32_t>(buttonName.substr(CELL_BUTTON.size()));
  if (cell && *cell >= 0 && *cell < CELL_NUM)
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(ItemOf(*cell).ID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

void ChanceGame::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // f_chanceGamePlay is held from Play until the request fails or the prize dialog closes, so
  // neither leaving nor a second turn can begin in between.
  if (GetNumChildMenus() > 0 || f_chanceGamePlay) return;
  if (button == Footer::Button::Back || button == Footer::Button::Close) return Leave(0);
  if (button == Footer::Button::Play && f_chanceGameInfo != nullptr) Play();
}

// A turn

void ChanceGame::Play() {
  // The footer is locked before the request goes out. Release unlocks it after a failure or once
  // the prize has been seen.
  if (Footer* footer = Work().footer) {
    footer->InvalidateAllButton(true);
    footer->DisableAllButton();
  }
  f_chanceGamePlay = Network::MakeRequest<Network::Connector::ChanceGamePlay>(f_chanceGameInfo->ID, f_costID);
  ConnectServer(f_chanceGamePlay, CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
                  OnPlayed(success, errorType);
                }));
}

void ChanceGame::OnPlayed(bool success, ErrorType errorType) {
  // The server names an index into the game's items, and its place in the shuffled list is the
  // cell: if f_rouletteItems begins 4, 7, 2, index 7 stops the wheel at cell 1.
  if (success)
    return Spin(
        static_cast<int32_t>(std::ranges::find(f_rouletteItems, f_chanceGamePlay->selectedItemIndex) - f_rouletteItems.begin()));
  // While the request is held the footer's buttons are ignored, so a failed one has to be dropped.
  f_chanceGamePlay = nullptr;
  Release();
  if (errorType != ErrorType::TransitionGameMoneyShop) return;
  // The buttons are free again by now, and the signal follows 5 ticks later. The failed turn is
  // not repeated; the player has to press play again.
  EntryTimerEvent([] { Work().main->Signal(Define::SIGNAL_SHORTAGE_POINT); }, TIME_SHOP);
}

// Takes a random angle at least two whole turns ahead and moves it on by single cells until it
// lies in the wanted one, so cell must be one of the wheel's. From -18 with a random 100 the angle
// is 802, and 802 / 36 = 22 means cell 2. For cell 5 three steps lead to 910, which is 10 degrees
// into its cell. The way of 928 degrees at 8 a tick then takes 116 ticks.
void ChanceGame::Spin(int32_t cell) {
  DisableAllButton(true);
  sprite(SPRITE_GUIDE).Hide();
  f_stopCellIndex = cell;
  f_stopRotation = f_startRotation + static_cast<float>(Random::NextInt(EXTRA, 0) + TURNS);
  while (static_cast<int32_t>(f_stopRotation / CELL_ANGLE) % CELL_NUM != cell) f_stopRotation += CELL_ANGLE;
  // On the line between two prizes nobody could tell which one it is.
  const float inCell = std::fmod(f_stopRotation, CELL_ANGLE);
  // 1 degree into the cell becomes 3, 35 becomes 33, and 10 stays as it is. The cell itself does
  // not change.
  f_stopRotation += std::clamp(inCell, LINE, CELL_ANGLE - LINE) - inCell;
  const int32_t time = static_cast<int32_t>(std::abs(f_startRotation - f_stopRotation)) / SPEED;
  MenuSprite& wheel = sprite(SPRITE_ROULETTE);
  wheel.MoveRotation({0, 0, f_stopRotation - CELL_ANGLE / 2}, {time, Interpolation::Mode::Sub}, WHEEL);
  wheel.PlayAnimation("start");
  f_seChannel = SOUND::SE().PLAY(SE::Roulette);
  // Nothing interrupts the wheel.
  Work().network->DisableConnect();
  // The timer gets the same time as the rotation, so OnStopped comes as the wheel comes to rest.
  EntryTimerEvent([this] { OnStopped(); }, time);
  // The holding is read again after the reply, so that a spent ticket counts down while the wheel
  // turns.
  AddTicket();
  if (Header* header = Work().header) header->Update();
}

void ChanceGame::OnStopped() {
  // Counterpart of DisableConnect in Spin; every turn of the wheel needs both.
  Work().network->EnableConnect();
  SOUND::SE().STOP(std::exchange(f_seChannel, -1), 0);
  SOUND::SE().PLAY(SE::Cheer);
  sprite(SPRITE_ROULETTE).PlayAnimation("shine_" + engine::ToText(f_stopCellIndex));
  if (f_chanceGameCharacterInfo != nullptr) ShowFaces(f_chanceGameCharacterInfo->characterFaceIDs);
  EntryTimerEvent([this] { ShowPrize(); }, TIME_PRIZE);
}

void ChanceGame::ShowPrize() {
  const ChanceGameInfo::Item& prize = ItemOf(f_stopCellIndex);
  CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::vector<ItemGetDialog::GotItemInfo>{{prize.ID, prize.num}},
                                                  Data::GetText("HOME_CHANCE_GAME_ITEM_GET_1", false),
                                                  Data::GetText("HOME_CHANCE_GAME_ITEM_GET_0", false))),
                  CHILD_MENU_ITEM_GET_DIALOG);
  SOUND::SE().PLAY(SE::LoginBonus);
  if (f_chanceGameCharacterInfo != nullptr) ShowFaces(f_chanceGameCharacterInfo->characterDefaultFaceIDs);
}

void ChanceGame::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_ERROR_DIALOG) return Leave(0);
  if (childMenuNo == CHILD_MENU_ITEM_GET_DIALOG) {
    f_chanceGamePlay = nullptr;
    if (f_autoCloseEnabled) return Leave(0);
    sprite(SPRITE_ROULETTE).PlayAnimation("reset");
    // The next turn starts where this one stopped. The angle keeps growing past 360, which does no
    // harm to the choice of cell because Spin takes the remainder by CELL_NUM.
    f_startRotation = f_stopRotation;
    // The mode has to change before Release below, which redraws the button with the cost of a
    // paid turn.
    if (!played().CanFree()) f_playMode = PlayMode::Pay;
  }
  Release();
}

// Undoes the locks of Play and Spin. UpdatePlayButton comes last, so that play is disabled again
// where no turn is left.
void ChanceGame::Release() {
  if (Footer* footer = Work().footer) footer->InvalidateAllButton(false);
  EnableAllButton();
  UpdatePlayButton(false);
}

// Tickets count up or down to what is left.

void ChanceGame::AddTicket() {
  f_currentTicket = Reward::GetNumPossessions(Define::ITEM_ID_CHANCE_GAME_TICKET);
  const int32_t change = f_currentTicket - f_displayTicket;
  if (change == 0) return;
  // The step is never 0 and brings the count home in at most 20 updates, the length of the effect
  // below. A gain of 45 gives 45 / 20 + 1 = 3 and takes 15 updates; a loss of 1 gives -1.
  f_addTicket = (std::abs(change) / TIME_ADD_EFFECT + 1) * (change > 0 ? 1 : -1);
  MenuSprite& tickets = sprite(SPRITE_TICKET);
  tickets.SetScale({SCALE_ADD_DEMO, SCALE_ADD_DEMO, 1}, TICKETS);
  tickets.MoveScale({1, 1, 1}, {TIME_ADD_EFFECT, Interpolation::Mode::Sub}, TICKETS);
  tickets.SetColor(change > 0 ? Color(255, 255, 0) : Color(255, 0, 0), TICKETS);
  tickets.MoveColor(Color::white(), {TIME_ADD_EFFECT}, TICKETS);
}

void ChanceGame::UpdateTicket() {
  const int32_t next = f_displayTicket + f_addTicket;
  // The last step is cut at the real count: from 3 to 24 the step is 2, and after 23 comes 24, not
  // 25. Once both are equal OnUpdate stops calling.
  f_displayTicket = f_addTicket > 0 ? std::min(next, f_currentTicket) : std::max(next, f_currentTicket);
  sprite(SPRITE_TICKET).SetText(engine::ToText(f_displayTicket), TICKETS);
}

}  // namespace Orvane
