/*
 * Puts up a bar of stamp buttons for the match and its result, and plays the stamps of both sides.
 * Offer picks the deck of a scene and opens the bar; a decided button plays its stamp here and
 * sends the ID over the line. OnUpdate lets the opponent answer, by received records in a
 * networked match and otherwise by a random draw at certain moments. These paths share the scene:
 * it chooses the deck, the height of the bar and whether one stamp closes it. The sprite is null
 * until OnMenuSpriteSet, so Offer and OnUpdate return early before that.
 */
#include "match/hud/StampMenu.h"

#include "analytics/GameLog.h"
#include "assets/ResourceLoader.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Stages.h"
#include "match/core/Scores.h"
#include "match/hud/GameFooter.h"
#include "match/play/BattleRecords.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Match.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/StampEffect.h"
#include "player/Reward.h"
#include "player/records/RecordManager.h"
#include "rules/GameInfo.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

// The index of a name is the place in the deck: ShowDeck, FindPlace and OnButtonDecidedEnd all
// rely on this order.
constexpr std::array<std::string_view, StampDecks::SIZE> BUTTONS = {"button_stamp_0", "button_stamp_1", "button_stamp_2",
                                                                    "button_stamp_3", "button_stamp_4", "button_stamp_5",
                                                                    "button_stamp_6", "button_stamp_7"};
constexpr int32_t RENDER_LAYER = 21, DRAW_PRIORITY = 600;
/// Above the bar of the match, or above the one of its result.
constexpr float PLACE_GAME = 370, PLACE_RESULT = 270;

using BattleRecords::KeloManager;
// Receive counts, peeks and pops in this mode, so it has to stay the one that Send uses.
constexpr auto DATAGRAM = KeloManager::ConnectionMode::Datagram;

/// To the other person's device. One that is lost is not missed.
void Send(int32_t stampID) {
  KeloManager* line = BattleRecords::Line();
  if (line == nullptr) return;
  engine::ByteWriter record;
  record.Write(stampID);
  line->Send(record.bytes(), KeloManager::DATA_TYPE_STAMP_SEND, DATAGRAM);
}

/// One at a time: the next one waits until the last has gone.
void Receive(GameTeam enemy) {
  KeloManager* line = BattleRecords::Line();
  if (line == nullptr || StampEffect::Find(enemy) != nullptr || line->GetNumOfCanReceived(DATAGRAM) == 0) return;
  // The type is asked before the pop takes the record away. A record of another type, or with
  // fewer than four bytes, is popped as well and dropped, so that it does not block the next one.
  const int32_t type = line->GetType(0, DATAGRAM);
  const engine::Bytes record = line->PopBytes(DATAGRAM);
  if (type == KeloManager::DATA_TYPE_STAMP_SEND && record.size() >= sizeof(int32_t))
    StampEffect::Play(enemy, engine::ByteReader(record).Read<int32_t>(), 0);
}

std::string PictureOf(const StampInfo& info) { return IconOf(info.ID); }

}  // namespace

// Decks

void StampMenu::LoadPictures(Task& owner, const StampDecks::Deck& deck) {
  for (const StampInfo* info : deck)
    if (info != nullptr) owner.resourceLoader()->LoadRsTexture(PictureOf(*info), &owner);
}

void StampMenu::ShowDeck(MenuSprite& sprite, const StampDecks::Deck& deck) {
  for (size_t place = 0; place < deck.size(); ++place) {
    const PartAddress picture("texture_stamp", BUTTONS[place]);
    // An empty place hides its picture, so nothing of a deck shown earlier remains there.
    sprite.SetShown(deck[place] != nullptr, picture);
    if (deck[place] != nullptr) sprite.SetTexture(PictureOf(*deck[place]), picture);
  }
}

int32_t StampMenu::FindPlace(const MenuSprite& sprite, const engine::Vector2& point) {
  const auto found = std::ranges::find_if(BUTTONS, [&](std::string_view button) {
    return sprite.HitTest(point, {"background", button});
  });
  return found != BUTTONS.end() ? static_cast<int32_t>(found - BUTTONS.begin()) : -1;
}

// In a match

void StampMenu::OnAwake() {
  Menu::OnAwake();
  SetName("StampMenu");
}

void StampMenu::OnLoad() {
  resourceLoader()->LoadRsPrefab(DECK, this);
  f_decks = StampDecks::Load();
  // ShowDeck needs the pictures loaded, so those of each deck are requested here, before Offer
  // knows the scene.
  for (const StampDecks::Deck& deck : f_decks) LoadPictures(*this, deck);
}

void StampMenu::OnMenuSpriteSet() {
  f_sprite = SetData(DECK, 0, 1);
  f_sprite->SetName("StampMenuBase");
  f_sprite->SetRenderLayer(RENDER_LAYER);
  f_sprite->SetDrawPriority(DRAW_PRIORITY);
  f_sprite->SetAttachMode(AttachMode::Bottom);
  f_sprite->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided);
  f_sprite->Hide();
}

void StampMenu::Offer(StampDecks::Scene scene) {
  // A call while the bar is up changes nothing, so the scene cannot switch beneath an open deck.
  if (f_sprite == nullptr || IsOpening() || IsOpened()) return;
  if (scene == StampDecks::Scene::Result && NetworkBattle::GetInstance().IsOpponentGone()) return;
  f_scene = scene;
  // deck() reads f_scene, which therefore has to be set first.
  ShowDeck(*f_sprite, deck());
  for (size_t place = 0; place < BUTTONS.size(); ++place) f_sprite->InvalidateButton(deck()[place] == nullptr, BUTTONS[place]);
  f_sprite->SetPositionOffset({0, scene == StampDecks::Scene::Game ? PLACE_GAME : PLACE_RESULT, 0});
  Open();
}

void StampMenu::OnOpen(int32_t groupNo) {
  Menu::OnOpen(groupNo);
  f_sprite->Show();
}

void StampMenu::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  // Hidden when the closing has ended, not when it begins, so IsShown stays true in between.
  f_sprite->Hide();
}

bool StampMenu::IsShown() const { return f_sprite != nullptr && f_sprite->IsShown(); }

void StampMenu::OnUpdate() {
  Menu::OnUpdate();
  if (f_sprite == nullptr || Playing().game == nullptr) return;
  UpdateOpponent();
  const StampEffect* last = StampEffect::Find(WorkArea::GetMyTeam());
  // During the match any stamp of the player's that still exists blocks the next one. After it, a
  // stamp that has reached its waiting animation no longer does, so the player can send several in
  // a row.
  SetResting(last != nullptr && (f_scene == StampDecks::Scene::Game || !last->IsAnimatingWait()));
  // A touch beside it means something else.
  const TouchPanel& touch = *input()->touchPanel();
  // Acts on the tick a touch begins, and not while the bar is still opening. After the match the
  // bar stays, whatever is touched.
  if (f_scene != StampDecks::Scene::Game || !IsOpened() || touch.GetTouchStatus() != TouchPanel::TouchStatus::Began) return;
  const engine::Vector3 touched = touch.GetTouchPosition(TouchPanel::PositionType::Screen);
  const engine::Vector2 point(touched.x, touched.y);
  if (!f_sprite->HitTest(point) && !Playing().gameFooter->IsTouching(point)) Close();
}

/// One who passes for a person, though the computer plays it, sends a stamp now and then.
void StampMenu::UpdateOpponent() {
  using enum Define::StampAttribute;
  struct Reaction {
    std::array<Define::StampAttribute, 2> attributes;
    int32_t delayMin, delayMax;
  };
  // Indexed by Moment, so the rows keep the order of that enum. Moment::Ahead, for example, draws
  // GreetEnd or Grad with a delay of 30 to 60 ticks. The same attribute twice leaves no choice,
  // and the empty first row belongs to None, which returns before the lookup.
  static constexpr Reaction REACTIONS[] = {{}, {{GreetStart, GreetStart}, 60, 90}, {{Grad, Grad}, 30, 60}, {{Surprise, Surprise}, 30, 60},
                                           {{GreetEnd, Grad}, 30, 60}, {{GreetEnd, Sad}, 30, 60}, {{GreetEnd, GreetEnd}, 30, 60}};
  const GameTeam enemy = WorkArea::GetEnemyTeam();
  const Player* player = Playing().game->GetPlayer(enemy);
  if (Playing().networkPlayed) return Receive(enemy);
  // The computer that plays on in somebody's place speaks for him as well, but not once the match is over.
  if (f_scene == StampDecks::Scene::Result && NetworkBattle::GetInstance().IsOpponentGone())
    return IsOpened() ? Close() : void();
  if (player == nullptr) return;
  Moment moment = Moment::None;
  if (f_scene == StampDecks::Scene::Result) {
    const int32_t lead = Scores::GetLead(Match(), enemy);
    moment = lead > 0 ? Moment::Ahead : lead < 0 ? Moment::Behind : Moment::Level;
  } else if (const GameTeam won = Playing().game->contests->GetLastSpecialMoveBattleWinTeam(); won != GameTeam::None) {
    // A decided special move battle comes before the start scene when both apply.
    moment = won == enemy ? Moment::Won : Moment::Lost;
  } else if (player->GetScene() == PlayerScene::GameStart) {
    moment = Moment::Start;
  }
  // Speaks when the moment changes, not on each tick it lasts: None, Won, Won gives one reaction.
  // Going back to None stores that too, so a later Won counts as new.
  if (std::exchange(f_moment, moment) == moment || moment == Moment::None) return;
  const Reaction& reaction = REACTIONS[static_cast<size_t>(moment)];
  Speak(reaction.attributes, reaction.delayMin, reaction.delayMax);
}

void StampMenu::TellShot(int32_t time) {
  using enum Define::StampAttribute;
  // The ticks already spent aiming are taken off the delay: 20 leaves 10 to 40, 45 leaves 0 to 15,
  // and from 60 on the stamp comes at once.
  if (!Playing().networkPlayed) Speak({Enthusiasm, Enthusiasm}, std::max(30 - time, 0), std::max(60 - time, 0));
}

void StampMenu::Speak(const std::array<Define::StampAttribute, 2>& attributes, int32_t delayMin, int32_t delayMax) {
  const GameTeam enemy = WorkArea::GetEnemyTeam();
  if (Work().gameInfo->stageInfo()->category == StageCategory::Stadium || StampEffect::Find(enemy) != nullptr) return;
  // The draw runs from 0 to 99, which makes the parameter a percentage: with 30, the draws 0 to 29
  // go on. NextInt takes its upper bound first.
  if (Random::NextInt(99, 0) >= Data::GetDefineParam(Define::ParamType::COMStampUseProbability)) return;
  const StampInfo* info = Data::GetStampInfoAtRandom(attributes[static_cast<size_t>(Random::NextInt(1, 0))]);
  if (info != nullptr) StampEffect::Play(enemy, info->ID, Random::NextInt(delayMax, delayMin));
}

void StampMenu::SetResting(bool resting) {
  // OnUpdate calls this on each tick, but the buttons are switched only when the state changes.
  if (std::exchange(f_sent, resting) == resting) return;
  resting ? DisableButton() : EnableButton();
  GameFooter& footer = *Playing().gameFooter;
  footer.InvalidateButton(GameFooter::ButtonType::Pause, resting);
  resting ? footer.DisableButton(GameFooter::ButtonType::Pause) : footer.EnableButton(GameFooter::ButtonType::Pause);
}

void StampMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A name that is not in the list gives the index past the end, which counts as no stamp.
  const auto place = static_cast<size_t>(std::ranges::find(BUTTONS, buttonName) - BUTTONS.begin());
  const StampInfo* info = place < BUTTONS.size() ? deck()[place] : nullptr;
  if (info == nullptr || f_sent) return;
  // After the match the last stamp may still be waiting on screen; it is told to leave before the
  // new one plays.
  if (StampEffect* last = StampEffect::Find(WorkArea::GetMyTeam())) last->Exit();
  StampEffect::Play(WorkArea::GetMyTeam(), info->ID, 0);
  Send(info->ID);
  GameLog::Current().AddLogStampSent(info->ID);
  if (Work().recordManager != nullptr) RecordManager::RecordOneTime(Define::MissionType::StampSend);
  // One stamp for each opening during the match; after it the bar stays for more.
  if (f_scene == StampDecks::Scene::Game) Close();
}

}  // namespace Orvane
