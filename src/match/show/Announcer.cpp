/*
 * Shows the announcer's messages in balloons and plays the matching voices. After loading, the
 * task waits until Play or Shout fills a list of pages and opens the sprites. Each tick then turns
 * the page or closes on a touch or when the time is up, and closing leads back to waiting. Voices
 * run beside this in a queue of their own, whatever the phase. In a soccer battle neither messages
 * nor voices are accepted.
 */
#include "match/show/Announcer.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Sounds.h"
#include "match/hud/GameFooter.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameChanges.h"
#include "match/play/GameControl.h"
#include "match/play/Playing.h"
#include "rules/GameInfo.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::FormatText;
using engine::Vector3;

namespace {

// In the order of the sprite indices, by which Load and CreateSprites pick them.
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Effects/effect_game_announcer",
                                        "MenuPrefabs/Effects/effect_game_balloon_announcer_normal",
                                        "MenuPrefabs/Effects/effect_game_balloon_announcer_spike"};
constexpr std::string_view TEXT = "text_talk_left";
constexpr int32_t DRAW_PRIORITY = 660, SHAKE_TIME = 30, VOICE_INTERVAL = 5;

std::string PortraitOf(const AnnouncerInfo& info) { return "Textures/Announcers/" + info.textureName; }

/// As commentators call the character.
std::string_view NameOf(int32_t characterID) {
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  return info != nullptr ? std::string_view(info->commentatorName) : std::string_view();
}

std::string_view ShooterName() {
  const Character* shooter = Playing().game ? Playing().game->GetLastShootedCharacter() : nullptr;
  // With no shooter known the placeholder itself is put in for the name. A shooter without a
  // record gives an empty name.
  return shooter != nullptr ? NameOf(shooter->GetID()) : std::string_view("{0}");
}

int32_t ScoreOf(GameTeam team) { return Playing().game ? Match().side(team).points.score() : 0; }

}  // namespace

void Announcer::Say(Voice voice, bool interrupting) {
  // Interrupting throws away the voices still waiting. One that already sounds is left to finish,
  // since PlayVoices waits for its channel.
  if (Playing().announcer) interrupting ? Playing().announcer->SetVoice(voice) : Playing().announcer->AddVoice(voice);
}
void Announcer::Tell(Type type, CloseMode closeMode) {
  if (Playing().announcer) Playing().announcer->Play(type, closeMode);
}

void Announcer::OnAwake() {
  SetName("Announcer");
  f_isBattle = Work().gameInfo != nullptr && Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  const FieldInfo* field = Work().gameInfo != nullptr ? Data::GetFieldInfo(Work().gameInfo->fieldID) : nullptr;
  // The default announcer steps in when there is no game info, no field record, or no positive
  // number in it.
  f_announcerInfo = Data::GetAnnouncerInfo(field != nullptr && field->announcerID > 0 ? field->announcerID : DEFAULT_ID);
}

void Announcer::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) Load();
  else if (GetPhase() == PHASE_PLAY) Speak();
  else if (GetPhase() == PHASE_CLOSE) Finish();
  // Outside the phases, so that voices go on while no balloon is open.
  PlayVoices();
}

void Announcer::Load() {
  if (GetPhaseTime() == 0) {
    resourceLoader()->LoadRsPrefab({LAYOUTS[MENU_MAIN], LAYOUTS[MENU_BALLOON], LAYOUTS[MENU_SHOUT]}, this);
    // Without a record the layouts are still loaded and the sprites still made, so the task
    // reaches its waiting phase, but without portrait or name.
    if (f_announcerInfo == nullptr) return;
    resourceLoader()->LoadRsTexture(PortraitOf(*f_announcerInfo), this);
    if (f_announcerInfo->voiceInfo != nullptr) SOUND::VOICE_ANNOUNCER_GROUP_SET(f_announcerInfo->voiceInfo->ID, this);
  } else if (!resourceLoader()->IsLoading(this)) {
    CreateSprites();
    SetPhase(PHASE_WAIT);
  }
}

void Announcer::CreateSprites() {
  for (size_t i = 0; i < MENU_NUM; ++i) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    f_sprites[i] = sprite;
    sprite->SetData(LAYOUTS[i]);
    sprite->SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
    sprite->SetDrawPriority(DRAW_PRIORITY);
    if (i != MENU_MAIN) {
      // The balloons hang on a node of the main sprite, which therefore has to be made before
      // them.
      sprite->Hook(f_sprites[MENU_MAIN]->GetGameObject("null_balloon"));
      sprite->Hide("right");
    }
    sprite->Hide();
  }
  MenuSprite& main = *f_sprites[MENU_MAIN];
  main.SetAttachMode(AttachMode::Bottom, AttachScreenSize::Full);
  if (f_announcerInfo == nullptr) return;
  main.SetTexture(PortraitOf(*f_announcerInfo), "announcer");
  main.SetText(f_announcerInfo->name, "text");
}

// Messages

void Announcer::Play(Type type, CloseMode closeMode) {
  // Set afresh for each message, before SetMessage, which replaces it for a character change.
  f_closeTime = DEFAULT_AUTO_CLOSE_TIME;
  if (f_isBattle || IsLoading()) return;
  f_shake = false;
  // Meanwhile the player can only have the match played, where no lesson forbids it.
  if (GameFooter* footer = Playing().gameFooter) {
    footer->DisableButton();
    if (Playing().game && !Playing().game->IsTutorial()) footer->EnableButton(GameFooter::ButtonType::Auto);
  }
  Show(type, closeMode);
}

void Announcer::Shout(Type type, CloseMode closeMode, int32_t renderLayer) {
  if (f_isBattle || IsLoading()) return;
  f_shake = true;
  if (GameFooter* footer = Playing().gameFooter) footer->DisableButton();
  for (const auto& sprite : f_sprites) sprite->SetRenderLayer(renderLayer);
  Show(type, closeMode);
}

void Announcer::Show(Type type, CloseMode closeMode) {
  f_closeMode = closeMode;
  for (const Sprite sprite : {MENU_MAIN, MENU_SHOUT}) {
    f_sprites[sprite]->Show();
    f_sprites[sprite]->PlayAnimation("open");
  }
  // Cleared before SetMessage, which sets it again for the end of the game, so that an old verdict
  // is not sent with a later message.
  f_verdictSignal = 0;
  SetMessage(type);
  if (f_messageList.empty()) return;
  WritePage(0);
  SetPhase(PHASE_PLAY);
}

void Announcer::SetMessage(Type type) {
  using Text = AnnouncerInfo::TextType;
  f_messageList.clear();
  // This is the page to be shown next; Show writes page 0 itself.
  f_pageNo = 1;
  const int32_t mine = ScoreOf(WorkArea::GetMyTeam()), theirs = ScoreOf(WorkArea::GetEnemyTeam());
  const auto add = [&](Text text, const auto&... values) {
    // Without an announcer record no page is added, and Show then stops before the play phase.
    if (f_announcerInfo != nullptr) f_messageList.push_back(FormatText(f_announcerInfo->texts[text], values...));
  };
  switch (type) {
    case Type::KickOff: return add(Text::GameStart);
    case Type::Goal:
      SOUND::SE().PLAY(Define::SE::CheerHigh);
      return add(Text::Goal, ShooterName());
    case Type::OwnGoal:
      SOUND::SE().PLAY(Define::SE::CheerLow);
      add(Text::OwnGoal, ShooterName());
      return add(Text::NowScore, mine, theirs);
    case Type::Foul: return add(Text::Foul);
    case Type::ThreeFoul: return add(Text::ThreeFoul);
    case Type::FirstTimeEnd: return add(Text::FirstEnd, mine, theirs);
    case Type::GameEnd:
      add(Text::GameEnd, mine, theirs);
      // Kept back until the page turns. At 2 to 1 the first page tells the score, and the signal
      // for a win goes out together with the second.
      f_verdictSignal = mine > theirs   ? Define::SIGNAL_ANNOUNCER_RESULT_WIN
                        : mine < theirs ? Define::SIGNAL_ANNOUNCER_RESULT_LOSE
                                        : Define::SIGNAL_ANNOUNCER_RESULT_DRAW;
      return add(mine > theirs ? Text::Win : mine < theirs ? Text::Lose : Text::Draw);
    case Type::Special: return AddText(Data::GetText("GAME_ANNOUNCER_SPECIAL", true));
    case Type::LeftTime: return AddText(Data::GetText("GAME_ANNOUNCER_LEFT_TIME", true));
    case Type::CharacterChange:
    case Type::CharacterChangeEnemy: {
      const bool own = type == Type::CharacterChange;
      const GameTeam team = own ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam();
      const auto& before = ChangeOf(team).old;
      // The newcomer is the last entry of the old list, or -1 when there is none.
      const int32_t incoming = before ? before->back() : -1;
      const int32_t outgoing = WorkArea::GetExchangedCharacter(incoming, 0, team);
      // With no exchange found the list stays empty and no message is played.
      if (outgoing == -1) return;
      f_closeTime = CHANGE_CLOSE_TIME;
      return add(own ? Text::MyPlayerChange1 : Text::EnemyPlayerChange, NameOf(outgoing), NameOf(incoming));
    }
    default: return;
  }
}

// Counts the longest line, not the whole text: "abc<br>abcdef" gives 6.
int32_t Announcer::GetMaxCharacter(std::string_view text) {
  size_t most = 0;
  for (const std::string_view line : engine::Split(text, "<br>")) most = std::max(most, engine::CountUnits(line));
  return static_cast<int32_t>(most);
}

void Announcer::SetText(std::vector<std::string> pages) {
  // An empty list is ignored, and the present pages stay.
  if (pages.empty()) return;
  f_messageList = std::move(pages);
  f_pageNo = 1;
  WritePage(0);
}

void Announcer::WritePage(int32_t pageNo) {
  for (const Sprite balloon : {MENU_BALLOON, MENU_SHOUT}) {
    // Both balloons carry the same text, whichever is in view. A sprite that is not made yet is
    // passed over.
    if (f_sprites[balloon]) f_sprites[balloon]->SetText(f_messageList[static_cast<size_t>(pageNo)], TEXT);
  }
}

void Announcer::Speak() {
  if (f_shake) Shake();
  const TouchPanel* panel = input()->touchPanel();
  const bool touched = panel != nullptr && panel->GetTouchStatus() == TouchPanel::TouchStatus::Began && panel->IsFree();
  // A touch and the end of the time do the same. Once CanClose agrees, a message in another mode
  // than Auto stays open until Close is called from elsewhere.
  if (touched || GetPhaseTime() >= f_closeTime) {
    if (!CanClose()) ShowNextPage();
    else if (f_closeMode == CloseMode::Auto) return Close();
  }
  if (!f_sprites[MENU_MAIN]->IsAnimating()) f_sprites[MENU_MAIN]->PlayAnimation("wait");
}

void Announcer::ShowNextPage() {
  // Writes the page, then moves the number on: with two pages it goes from 1 to 2 as the second
  // appears.
  WritePage(f_pageNo++);
  if (f_verdictSignal != 0 && Work().main) Work().main->Signal(f_verdictSignal);
  // Gives the new page the full time before it turns or closes.
  SetPhaseTime(0);
}

void Announcer::Shake() {
  for (const Sprite balloon : {MENU_BALLOON, MENU_SHOUT}) {
    Vector3 offset;
    // The balloons jump by up to five either way. After 30 ticks a zero offset is written, which
    // puts them back in place.
    if (GetPhaseTime() < SHAKE_TIME) {
      offset.x = static_cast<float>(Random::NextInt(10, 0) - 5);
      offset.y = static_cast<float>(Random::NextInt(10, 0) - 5);
    }
    f_sprites[balloon]->SetPositionOffset(offset, "transform_2");
  }
}

void Announcer::Close() {
  // Has an effect in the play phase alone, so a second call does not start the closing animation
  // over.
  if (GetPhase() == PHASE_PLAY) SetPhase(PHASE_CLOSE);
}

void Announcer::Finish() {
  // The animation starts on the first tick, and its end is looked for from the next one on.
  if (GetPhaseTime() == 0) {
    for (const auto& sprite : f_sprites) sprite->PlayAnimation("close");
    return;
  }
  if (f_sprites[MENU_MAIN]->IsAnimating()) return;
  // Play and Shout disabled the footer's buttons. They come back only if the game is in a phase
  // that has the footer open.
  if (Playing().gameFooter && Playing().game && Playing().game->control->IsFooterOpenPhase())
    Playing().gameFooter->EnableButton();
  f_sprites[MENU_MAIN]->PlayAnimation("idle");
  for (const auto& sprite : f_sprites) sprite->Hide();
  SetPhase(PHASE_WAIT);
}

// Voices

void Announcer::AddVoice(Voice voice) {
  // Refused voices do not enter the queue, so PlayVoices needs no such test.
  if (!f_isBattle && f_announcerInfo != nullptr && f_announcerInfo->voiceInfo != nullptr) f_voiceQueue.push_back(voice);
}

void Announcer::SetVoice(Voice voice) {
  f_voiceQueue.clear();
  AddVoice(voice);
}

void Announcer::PlayVoices() {
  if (f_voiceQueue.empty()) return;
  // The pause runs down only while a voice is waiting. After one starts, the next is held for five
  // ticks, and then for as long as the channel is still busy.
  if (f_voiceCount > 0) {
    --f_voiceCount;
    return;
  }
  constexpr int32_t CHANNEL = 14;
  if (SOUND::VOICE().IS_PLAYING(CHANNEL)) return;
  SOUND::VOICE().PLAY(f_voiceQueue.front());
  f_voiceQueue.pop_front();
  f_voiceCount = VOICE_INTERVAL;
}

}  // namespace Orvane
