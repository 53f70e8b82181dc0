/*
 * Builds the screen on which two sides meet and carries the wait from its start to its end.
 * OnMenuSpriteSet hangs the profiles on places inside f_base, OnOpen starts the waiting sound, and
 * the subclass looks for the opponent. The wait ends in CallOff, which hands over to OnCanceled,
 * or in Announce, which turns the first guest's card into the opponent's. Cancelling is disabled
 * at first, and the subclass allows it.
 */
#include "screens/online/MatchingScreen.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "player/MissionEntities.h"
#include "player/NetworkPlayer.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"

namespace Orvane {

namespace {

constexpr std::string_view BASE_LAYOUT = "MenuPrefabs/Subs/sub_multi_matching",
                           PROFILE_LAYOUT = "MenuPrefabs/Subs/sub_fc_friend_profile";
constexpr int32_t GROUP_BASE = 0, GROUP_HOST = 1, GROUP_GUESTS = 2;
// Guests lie below the team cards at 100 until Announce lifts the first of them to 101.
constexpr int32_t DRAW_PRIORITY_BASE = 1, DRAW_PRIORITY_GUESTS = 2;
constexpr int32_t CARD_MOVE_TIME = 5;
constexpr float BELOW_THE_SCREEN = -1000;

}  // namespace

void MatchingScreen::OnAwake() {
  HeaderSubScreen::OnAwake();
  DisableBase();
  DisableButtonAtOpened();
  SetFooterButtons({Footer::Button::Center});
}

void MatchingScreen::OnLoad() {
  resourceLoader()->LoadRsPrefab({BASE_LAYOUT, PROFILE_LAYOUT}, this);
  f_teamCard = CreatePlayerTeamCard(Work().serverSaveData->GetSelectedTeamNo(), MenuType::HeaderSubScreen);
  f_teamCard->DisableTeamChange();
  f_teamCard->DisableExtendContent();
  f_teamCard->DisableCharacterDetail();
  f_teamCard->HidePageGuide(true);
  f_teamCard->HideCursor(true);
  f_teamCard->HideMark();
  f_teamCard->SetDrawPriority(DRAW_PRIORITY_TEAM_CARD);
}

void MatchingScreen::OnMenuSpriteSet() {
  // Has to be set first, since the profiles below are hooked to objects inside it.
  f_base = SetData(BASE_LAYOUT, GROUP_BASE);
  f_base->SetDrawPriority(DRAW_PRIORITY_BASE);
  f_base->SetText("", "text_time");
  MenuSprite* host = SetData(PROFILE_LAYOUT, GROUP_HOST);
  host->SetDrawPriority(DRAW_PRIORITY_PROFILE);
  host->Hook(f_base->GetGameObject({"null_card_host", HOST}));
  const ServerSaveData& player = *Work().serverSaveData;
  // A player without this trophy entry counts as having 0.
  const auto* trophy = player.trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID);
  ShowProfile(*host, player.profile->name.value(), trophy != nullptr ? (*trophy)->num.value() : 0,
              player.profile->selectedStickerID);

  f_guests = SetData(std::vector(static_cast<size_t>(f_numGuests), PROFILE_LAYOUT), GROUP_GUESTS);
  // Places are numbered from 01, so index 0 hooks to null_card_guest_01. The base layout has to
  // hold a place for each guest.
  for (size_t i = 0; i < f_guests.size(); ++i) {
    f_guests[i]->SetDrawPriority(DRAW_PRIORITY_GUESTS);
    f_guests[i]->Hook(f_base->GetGameObject({engine::FormatText("null_card_guest_{0:D2}", i + 1), GUEST}));
  }
  f_teamCard->SetPosition(PlaceOfTeamCard(HOST));
  f_teamCard->Open();
}

engine::Vector3 MatchingScreen::PlaceOfTeamCard(std::string_view side) const {
  // A side other than HOST gets the guest's place.
  return f_base->GetPosition({side == HOST ? "null_team_card_host" : "null_team_card_guest", side});
}

void MatchingScreen::ShowProfile(MenuSprite& card, const std::string& userName, int32_t numTrophies, int32_t stickerID) {
  for (const char* part : {"card_case", "button_block", "user_login"}) card.Hide(part);
  card.Show("class");
  card.SetNameText(userName, "text_user_name");
  card.SetText(Data::GetText("STADIUM_LEAGUE_CLASS", true), "text_index_class");
  // Without a class for this number of trophies, the card keeps the class text and icon it had. An
  // empty sticker name below likewise leaves the picture alone.
  if (const ClassInfo* info = Data::GetClassInfoByNumTrophy(numTrophies)) {
    card.SetText(info->text, "text_class");
    card.SetImage(info->textureName, "icon_class");
  }
  const std::string sticker = IconOf(stickerID);
  if (sticker.empty()) return;
  SetPicture(card, sticker, "texture_sticker");
}

void MatchingScreen::ShowProfile(MenuSprite& card, const Network::Player& player) {
  ShowProfile(card, player.playerName, player.numTrophies, player.stickerID);
}

void MatchingScreen::OnOpen(int32_t groupNo) {
  HeaderSubScreen::OnOpen(groupNo);
  // The profiles are groups of their own. If one of them got past this check, a second sound would
  // start and the number of the first would be lost.
  if (groupNo != GROUP_BASE) return;
  Work().footer->SetButtonLabel(Footer::Button::Center, Data::GetText("FRIEND_VS_HOST_FOOTER_BUTTON_LABEL", false));
  Work().footer->SetButtonSound(Footer::Button::Center, Define::SE::Cancel);
  SetCancelEnabled(false);
  f_waitingSound = SOUND::SE().PLAY(Define::SE::Matching, -1);
}

void MatchingScreen::OnClose(int32_t groupNo) {
  HeaderSubScreen::OnClose(groupNo);
  if (groupNo != GROUP_BASE) return;
  StopWaitingSound();
  f_teamCard->Close();
}

void MatchingScreen::OnDestroy() {
  HeaderSubScreen::OnDestroy();
  // A screen can be destroyed without having been closed, so the clean-up is repeated here. The
  // null checks cover one that ends before OnLoad has made the card, or after the footer has gone.
  StopWaitingSound();
  if (f_teamCard != nullptr) f_teamCard->Close();
  if (Work().footer) Work().footer->SetDefaultButtonSound();
}

void MatchingScreen::StopWaitingSound() {
  // The number returns to -1 as the sound is stopped, so closing, destroying, calling off and
  // announcing can all ask for it and the sound is stopped once.
  if (f_waitingSound != -1) SOUND::SE().STOP(std::exchange(f_waitingSound, -1), 0);
}

void MatchingScreen::SetCancelEnabled(bool enabled) { AllowButtonOfFooter(enabled, Footer::Button::Center); }

void MatchingScreen::OnBackKey() {
  // The back key presses Center and does not call off by itself, so a subclass that holds back
  // that button holds back the key too.
  if (CanMenuTouch() && Work().footer->IsOpened()) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
}

void MatchingScreen::OnButtonDecidedOfFooter(Footer::Button button, int32_t) {
  // At once: somebody may come while the button still moves.
  if (button == Footer::Button::Center) CallOff();
}

void MatchingScreen::CallOff() {
  // The button and a subclass whose time is up may both get here. The flag is set before anything
  // else, so OnCanceled runs once.
  if (std::exchange(f_canceled, true)) return;
  DisableAllButton();
  SetCancelEnabled(false);
  StopWaitingSound();
  f_base->PlayAnimation("cancel_player");
  OnCanceled();
}

void MatchingScreen::Announce(const Network::Player& opponent) {
  StopWaitingSound();
  SOUND::SE().PLAY(Define::SE::MatchingComplete);
  f_base->PlayAnimation("decided");
  f_teamCard->MovePosition({0, BELOW_THE_SCREEN, 0}, CARD_MOVE_TIME, Interpolation::Mode::Add);
  // There must be at least one guest. The first card stays and is filled anew below, whatever
  // profile it showed while waiting.
  for (const auto& guest : f_guests) guest->SetShown(guest == f_guests.front());
  f_guests.front()->SetDrawPriority(DRAW_PRIORITY_PROFILE);
  ShowProfile(*f_guests.front(), opponent);
}

}  // namespace Orvane
