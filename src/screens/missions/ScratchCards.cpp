/*
 * Shows mission cards page by page and pays out what the player has earned on them. OnAwake notes
 * the achieved but unclaimed fields in f_earned, and Claim later sends them in one request,
 * together with the prizes of full cards. ShowNext then drives the reveal: it scratches a field,
 * fills a card or turns a page, and a timer or a closed dialog calls it again until nothing is
 * left and Rest hands over the screen. Both phases share f_page and f_chosen, while f_resting
 * tells them apart: until it is set, the handlers here accept nothing from the player but a skip.
 */
#include "screens/missions/ScratchCards.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;
using Define::SE;

namespace {

constexpr std::string_view DETAIL = "MenuPrefabs/Subs/sub_beginner_detail";
// The index in this array is the place used in missions, in progress and in f_earned, so the order
// of the names must match them.
constexpr std::array<std::string_view, ScratchCards::FIELD_NUM> FIELDS{"button_panel_0", "button_panel_1", "button_panel_2",
                                                                       "button_panel_3", "button_panel_4", "button_panel_5",
                                                                       "button_panel_6", "button_panel_7", "button_panel_8"};
constexpr std::string_view ARROW_LEFT = "button_arrow_left", ARROW_RIGHT = "button_arrow_right";
constexpr int32_t DRAW_PRIORITY_DETAIL = 20;

constexpr float CARD_DISTANCE = 800;
constexpr int32_t TURN_TIME = 5;
/// The middle of the screen, and how far a finger moves in a tick to turn the page.
constexpr float SWIPE_HEIGHT = 400, SWIPE_DISTANCE = 30;
// Ticks that add up in Scratch: the wipe starts at 20, the panel opens at 29 and the prize appears
// at 59.
constexpr int32_t AIM_TIME = 20, SCRATCH_TIME = 9, OPEN_TIME = 30;

std::string CountOf(const DataInfo::Item& item) { return engine::FormatText("×{0:N0}", item.num); }

}  // namespace

ScratchCards::ScratchCards() = default;
ScratchCards::~ScratchCards() = default;

// Counts only missions with a clear date. Claim uses a wider test that also accepts achieved ones,
// because it claims those in the same request.
bool ScratchCards::Card::IsFull() const {
  return std::ranges::all_of(progress->missions, [](const MissionProgress& mission) { return mission.clearDate > 0; });
}

// Life

void ScratchCards::OnAwake() {
  SubScreen::OnAwake();
  SetFooterButtons({Footer::Button::Back});
  TakeBars(GetHeaderText());
  Work().missionChecker->CheckMission();
  f_cards = FindCards();
  for (size_t card = 0; card < f_cards.size(); ++card) {
    // A card completed on an earlier visit starts out stamped, so ShowNext does not take its prize
    // for a new one.
    f_cards[card].stamped = f_cards[card].progress->completedDate > 0;
    for (size_t place = 0; place < FIELD_NUM; ++place) {
      const MissionProgress& mission = f_cards[card].progress->missions[place];
      // Achieved without a clear date means that the prize is still to be claimed. Places without
      // a mission are left out, because Claim dereferences the pointer. The loops leave f_earned
      // sorted by card and then by place, and ShowNext relies on that when it looks at the front
      // alone.
      if (mission.achieved && mission.clearDate < 1 && f_cards[card].missions[place] != nullptr)
        f_earned.push_back({card, place});
    }
  }
  if (!f_earned.empty()) f_page = f_earned.front().card;
}

void ScratchCards::OnLoad() {
  resourceLoader()->LoadRsPrefab(DETAIL, this);
  for (const Card& card : f_cards) resourceLoader()->LoadRsPrefab(card.layout, this);
}

void ScratchCards::OnMenuSpriteSet() {
  std::vector<std::string_view> layouts{DETAIL};
  for (const Card& card : f_cards) layouts.push_back(card.layout);
  // The sprites are taken in the order of the layouts: the detail first, then card i at i + 1.
  const MenuSprites sprites = SetData(layouts, 0, 1);
  f_detail = sprites.front();
  f_detail->SetDrawPriority(DRAW_PRIORITY_DETAIL);
  f_detail->Hide("detail");
  for (const std::string_view arrow : {ARROW_LEFT, ARROW_RIGHT}) {
    f_detail->Hide(arrow);
    f_detail->SetButtonSound(+SE::PageTurn, ButtonStatus::Decided, arrow);
  }
  for (size_t i = 0; i < f_cards.size(); ++i) {
    f_cards[i].sprite = sprites[i + 1];
    SetUpCard(f_cards[i]);
  }
  PlaceCards(0);
  Open();
}

void ScratchCards::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == 0) OnShown();
}

// What the cards show

void ScratchCards::SetUpCard(Card& card) {
  MenuSprite& sprite = *card.sprite;
  sprite.SetButtonSound(+SE::Select, ButtonStatus::Decided);
  // The number comes from the card's address within f_cards, so the card must be an element of
  // that vector and not a copy. The second of three reads 2/3.
  sprite.SetText(engine::FormatText("{0}/{1}", &card - f_cards.data() + 1, f_cards.size()), "text_title");
  sprite.SetText(card.name, "text_name");
  sprite.SetShown(!card.closeTimeText.empty(), "date");
  sprite.SetText(engine::FormatText(Data::GetText("HOME_UNTIL", true), card.closeTimeText), "text_date");
  const auto showPrize = [&](const DataInfo::Item& item, std::string_view part) {
    SetPicture(sprite, IconOf(item.ID), {"texture_item", part});
    sprite.SetText(CountOf(item), {"text_reward", part});
  };
  showPrize(*card.item, "complete_reward");
  for (size_t place = 0; place < FIELD_NUM; ++place) {
    sprite.SetShown(card.missions[place] != nullptr, FIELDS[place]);
    if (card.missions[place] == nullptr) continue;
    showPrize(card.missions[place]->item, FIELDS[place]);
    sprite.SetText(card.missions[place]->GetReplacedTitle(), {"text_message", FIELDS[place]});
  }
  UpdateCard(card);
}

void ScratchCards::UpdateCard(const Card& card) {
  const auto index = static_cast<size_t>(&card - f_cards.data());
  card.sprite->SetShown(card.stamped, {"stamp", "complete_reward"});
  for (size_t place = 0; place < FIELD_NUM; ++place) {
    // A claimed field that still waits in f_earned stays covered, so the date alone does not give
    // away what has yet to be scratched. A fill of 1 is the whole cover, 0 is none.
    const bool open =
        card.progress->missions[place].clearDate > 0 && std::ranges::find(f_earned, Field{index, place}) == f_earned.end();
    card.sprite->SetFillAmount(open ? 0.0f : 1.0f, {"scratch", FIELDS[place]});
    card.sprite->SetShown(open, {"done", FIELDS[place]});
    card.sprite->SetShown(f_chosen == place && index == f_page, {"anim_cursor", FIELDS[place]});
  }
}

void ScratchCards::PlaceCards(int32_t time) {
  for (size_t i = 0; i < f_cards.size(); ++i) {
    // Both indices become float before the subtraction, as unsigned values would wrap below zero.
    // On page 1 of three cards, card 0 stands at -800, card 1 at 0 and card 2 at 800.
    const Vector3 place((static_cast<float>(i) - static_cast<float>(f_page)) * CARD_DISTANCE, 0, 0);
    if (time > 0) f_cards[i].sprite->MovePosition(place, {time, Interpolation::Mode::InOutSine});
    else f_cards[i].sprite->SetPosition(place);
  }
}

void ScratchCards::ShowDetail(size_t place) {
  const Card& card = f_cards[f_page];
  MissionInfo& mission = *card.missions[place];
  // Read before f_chosen changes, so the opening animation plays only when no detail was up. Going
  // from one field to another just replaces the contents.
  const bool hidden = !f_chosen;
  f_chosen = place;
  UpdateCard(card);
  f_detail->SetText(mission.GetReplacedTitle(), "text_title");
  f_detail->SetText(mission.GetReplacedText(), "text_message");
  f_detail->SetTexture(IconOf(mission.item.ID), "texture_item");
  f_detail->SetText(CountOf(mission.item), "text_reward_value");
  f_detail->SetText(Reward::GetName(mission.item.ID), "text_reward_name");
  const bool taken = card.progress->missions[place].clearDate > 0;
  const MissionChecker::MissionData state = Work().missionChecker->CheckMissionRate(mission);
  f_detail->SetShown(taken, "stamp");
  // A claimed mission fills the slider whatever the checker reports; otherwise a rate of 40 gives
  // 0.4. The count is written only where more than one is needed, and a negative count reads as 0.
  f_detail->SetSliderValue(taken ? 1 : static_cast<float>(state.clearRate) / 100, "slider");
  f_detail->SetText(
      !taken && state.countMax > 1 ? engine::FormatText("{0}/{1}", std::max(state.count, 0), state.countMax) : std::string(),
      "text_slider");
  f_detail->Show("detail");
  if (hidden) f_detail->PlayAnimation("open", "detail");
}

// f_chosen is cleared before UpdateCard so that the cursor leaves the field. OnMissionChosen is
// called only at rest, so details put away during the reveal go unreported, except one still open
// when Rest sets f_resting and comes here.
void ScratchCards::HideDetail() {
  if (!f_chosen) return;
  f_chosen.reset();
  f_detail->Hide("detail");
  UpdateCard(f_cards[f_page]);
  if (f_resting) OnMissionChosen(nullptr);
}

// What the player has earned

void ScratchCards::Claim() {
  Prizes prizes;
  for (const Field& field : f_earned) {
    const Card& card = f_cards[field.card];
    const MissionInfo& mission = *card.missions[field.place];
    prizes.push_back(
        {mission.ID, &mission.item, mission.closeUnixTime(), {card.progress, &card.progress->missions[field.place].clearDate}});
  }
  for (const Card& card : f_cards) {
    // Fields about to be claimed count as done, so the card's own prize travels with them. With
    // six missions claimed earlier and the last three achieved now, four prizes are sent.
    const bool done = std::ranges::all_of(
        card.progress->missions, [](const MissionProgress& mission) { return mission.achieved || mission.clearDate > 0; });
    if (done && !card.stamped)
      prizes.push_back({card.ID, card.item, card.closeUnixTime, {card.progress, &card.progress->completedDate}, true});
  }
  if (prizes.empty()) return Rest();
  DisableAllButton();
  f_request = MakeRequest(std::move(prizes));
  ConnectServer(f_request, CallbackMethodConnectEnded::Weak(this, [this](bool success, auto&&...) {
    if (success) return ShowNext();
    f_request->TakeBack();
    // Emptied before the redraw, so that each field is judged by its date alone and the screen
    // rests with nothing left to reveal.
    f_earned.clear();
    for (const Card& card : f_cards) UpdateCard(card);
    Rest();
  }));
}

// Takes one step per call, in a fixed order: a field on this page, then this card's own prize,
// then a turn towards the next card. Scratch and Fill lead back here through OnChildMenuExited, a
// turn through its timer.
void ScratchCards::ShowNext() {
  OpenCenterButton(Data::GetText("BUTTON_SKIP", true));
  if (!f_earned.empty() && f_earned.front().card == f_page) return Scratch(f_earned.front().place);
  const auto isDue = [](const Card& card) { return !card.stamped && card.progress->completedDate > 0; };
  if (isDue(f_cards[f_page])) return Fill();
  const auto due = static_cast<size_t>(std::ranges::find_if(f_cards, isDue) - f_cards.begin());
  // due equals the number of cards when no full card waits, so the smaller value is the first card
  // with anything to show. It cannot be the current page, which the checks above have dealt with.
  const size_t next = f_earned.empty() ? due : std::min(due, f_earned.front().card);
  if (next == f_cards.size()) return Rest();
  // Turns a single page and looks again after 10 ticks, twice the length of the movement. Getting
  // from page 0 to card 2 takes two rounds.
  Turn(next > f_page ? 1 : -1);
  EntryTimerEvent([this] { ShowNext(); }, 2 * TURN_TIME);
}

// All three timers count from the same start. The field stays in f_earned until the last of them,
// so a skip in between still finds it and includes its prize.
void ScratchCards::Scratch(size_t place) {
  ShowDetail(place);
  EntryTimerEvent([this, place] {
    SOUND::SE().PLAY(SE::Scratch);
    f_cards[f_page].sprite->MoveFillAmount(0, {SCRATCH_TIME}, {"scratch", FIELDS[place]});
  }, AIM_TIME);
  EntryTimerEvent([this, place] { f_cards[f_page].sprite->PlayAnimation({"panel_open", "panel_opened"}, {"panel_open", FIELDS[place]}); }, AIM_TIME + SCRATCH_TIME);
  EntryTimerEvent([this, place] {
    // Removed before UpdateCard, which would otherwise keep the field covered.
    f_earned.pop_front();
    UpdateCard(f_cards[f_page]);
    OpenItemDialog({f_cards[f_page].missions[place]->item}, CHILD_MENU_ITEM_DIALOG);
  }, AIM_TIME + SCRATCH_TIME + OPEN_TIME);
}

// The card stays unstamped until its dialog closes. OnChildMenuExited recognises
// CHILD_MENU_COMPLETE and stamps it then; without that, ShowNext would come back here again and
// again.
void ScratchCards::Fill() {
  HideDetail();
  SOUND::SE().PLAY(SE::EmotionInspiration);
  f_cards[f_page].sprite->PlayAnimation({"panel_open", "panel_opened"}, "panel_open");
  EntryTimerEvent([this] { OpenItemDialog({*f_cards[f_page].item}, CHILD_MENU_COMPLETE); }, OPEN_TIME);
}

void ScratchCards::Skip() {
  // The timers go first, or a pending one from Scratch would pop f_earned after it has been
  // emptied here.
  CancelTimerEventAll();
  std::vector<DataInfo::Item> items;
  for (const Field& field : f_earned) items.push_back(f_cards[field.card].missions[field.place]->item);
  f_earned.clear();
  for (Card& card : f_cards) {
    if (!card.stamped && card.progress->completedDate > 0) items.push_back(*card.item);
    // Set before the dialog opens, so that ShowNext finds nothing due when it closes. Two waiting
    // fields and one full card make a single dialog with three items.
    card.stamped = card.progress->completedDate > 0;
    UpdateCard(card);
  }
  if (items.empty()) return ShowNext();
  OpenItemDialog(std::move(items), CHILD_MENU_ITEM_DIALOG);
}

void ScratchCards::OpenItemDialog(std::vector<DataInfo::Item> items, int32_t childMenuNo) {
  std::vector<ItemGetDialog::GotItemInfo> got;
  for (const DataInfo::Item& item : items) got.push_back({item.ID, item.num});
  const std::string title = childMenuNo == CHILD_MENU_COMPLETE
                                ? engine::FormatText(Data::GetText("BEGINNERS_GUIDE_ACHIEVED_COMPLETE_TITLE", true), f_page + 1)
                                : Data::GetText("BEGINNERS_GUIDE_ACHIEVED_TITLE", true);
  CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::move(got), Data::GetText("BEGINNERS_GUIDE_ACHIEVED", true), title)),
                  childMenuNo);
}

void ScratchCards::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (Work().header) Work().header->Update();
  if (childMenuNo == CHILD_MENU_COMPLETE) {
    f_cards[f_page].stamped = true;
    UpdateCard(f_cards[f_page]);
    if (f_page + 1 == f_cards.size()) OnLastCardFilled();
  }
  // A child menu closed at rest is no part of the reveal, so the buttons come back and nothing
  // more is played.
  if (f_resting) return EnableAllButton();
  ShowNext();
}

void ScratchCards::OpenCenterButton(std::string_view label) {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  footer->SetButtonLabel(Footer::Button::Center, label);
  footer->Open(Footer::Button::Center, 0, true);
  AllowButtonOfFooter(true, Footer::Button::Center);
}

void ScratchCards::Rest() {
  f_resting = true;
  HideDetail();
  if (Work().footer) Work().footer->Close(Footer::Button::Center, 0, true);
  // The arrows depend on the page, which is why a turn at rest ends here too. On the first of
  // three cards only the right one shows, on the second both.
  f_detail->SetShown(f_page > 0, ARROW_LEFT);
  f_detail->SetShown(f_page + 1 < f_cards.size(), ARROW_RIGHT);
  EnableAllButton();
  OnRested();
}

// The player

void ScratchCards::Turn(int32_t step) {
  // Signed, so that a step back from page 0 gives -1 and is refused instead of wrapping to a huge
  // index.
  const auto page = static_cast<ptrdiff_t>(f_page) + step;
  if (page < 0 || page >= std::ssize(f_cards)) return;
  // Comes before f_page changes, because it clears the cursor on the card that is being left.
  HideDetail();
  f_page = static_cast<size_t>(page);
  PlaceCards(TURN_TIME);
  // During the reveal ShowNext does the timing. At rest, f_resting goes off for the five ticks of
  // the movement, which holds back further input until Rest has set the arrows for the new page.
  if (!f_resting) return;
  f_resting = false;
  EntryTimerEvent([this] { Rest(); }, TURN_TIME);
}

void ScratchCards::OnScreenTouchBegan(const Vector3& touchPosition) {
  f_swipe.Begin(touchPosition, IsResting() && std::abs(touchPosition.y) < SWIPE_HEIGHT, FIELDS);
}

void ScratchCards::OnScreenTouching(const Vector3& touchPosition) {
  const int32_t step = IsResting() ? f_swipe.Flick(touchPosition, SWIPE_DISTANCE) : 0;
  if (step == 0) return;
  const size_t page = f_page;
  Turn(step);
  // Turn refuses to go past either end, so the sound is kept for a page that really changed.
  if (f_page != page) SOUND::SE().PLAY(SE::PageTurn);
}

void ScratchCards::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!IsResting()) return;
  if (buttonName == ARROW_LEFT || buttonName == ARROW_RIGHT) return Turn(buttonName == ARROW_LEFT ? -1 : 1);
  // A name that is not among the fields gives the end of the array, and so FIELD_NUM.
  const auto place = static_cast<size_t>(std::ranges::find(FIELDS, buttonName) - FIELDS.begin());
  if (place == FIELD_NUM) return;
  if (f_chosen == place) return HideDetail();
  ShowDetail(place);
  OnMissionChosen(f_cards[f_page].missions[place]);
}

void ScratchCards::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (IsResting() && button == Footer::Button::Back) Leave(0);
  // An open dialog leads on to ShowNext when it closes, so the skip is taken only between dialogs.
  if (!f_resting && button == Footer::Button::Center && GetNumChildMenus() == 0) Skip();
}

}  // namespace Orvane
