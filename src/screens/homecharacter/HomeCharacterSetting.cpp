/*
 * Runs the screen on which a character for home is chosen and its lines are played or unlocked.
 * f_character tells which page is up: null is the grid of all characters, anything else the lines
 * of that one, and the lists, footer and presses follow it. The choice itself lies in the player's
 * save data and is read back through GetChosenID. An unlock goes from AskToUnlock through
 * OfferUnlock and Buy to PlayUnlock, with OnChildMenuExited joining the dialogs and
 * f_selectVoiceID carrying the line along. While a line plays, f_voicePlayed holds back presses
 * until OnUpdate finds the player gone.
 */
#include "screens/homecharacter/HomeCharacterSetting.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/homecharacter/HomeCharacterPlayer.h"
#include "screens/homecharacter/HomeCharacterVoiceUnlock.h"
#include "screens/homecharacter/HomeGreeting.h"
#include "script/story/Puppet.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using Define::MoneyType;
using Network::ErrorType;
using Network::Connector::ShopItemGet;

namespace {

constexpr std::string_view STAGE = "MenuPrefabs/Subs/sub_home_character_setting",
                           CHARACTERS = "MenuPrefabs/Subs/sub_home_character_setting_list",
                           VOICES = "MenuPrefabs/Subs/sub_home_character_setting_voice",
                           CHARACTER_ROW = "MenuPrefabs/Systems/child_scroll_profile_0",
                           VOICE_ROW = "MenuPrefabs/Systems/child_scroll_home_character_voice";
// The buttons of one row of the grid, from left to right. An entry's number is its row times
// COLUMNS plus its place here; filling the rows and reading presses both count that way.
constexpr std::string_view ENTRIES[] = {"button_0", "button_1", "button_2", "button_3"};
constexpr int32_t COLUMNS = static_cast<int32_t>(std::size(ENTRIES)), CHARACTER_ROWS = 5, VOICE_ROWS = 8;
constexpr int32_t PRIORITY_PUPPET = 5, PRIORITY_LIST = 10;
/// Ticks in which a lock springs open.
constexpr int32_t TIME_UNLOCK = 20;
constexpr Footer::Button BALLOON = Footer::Button::Balloon, CENTER = Footer::Button::Center;

std::string Text(std::string_view textID) { return Data::GetText(textID, true); }
std::string PictureOf(const HomeCharacterInfo& character) { return "Textures/Stickers/" + character.textureName; }
// Being in the dictionary is enough; the entry itself is not looked at. It takes a pointer so that
// count_if can run it over a character's list directly.
bool IsUnlocked(const HomeCharacterVoiceInfo* voice) {
  return Work().serverSaveData->homeCharacterVoiceDictionary.Contains(voice->ID);
}

// With 3 of 12 lines unlocked this gives `3 / 12`.
std::string CountOf(const HomeCharacterInfo& character) {
  const auto unlocked = static_cast<int32_t>(std::ranges::count_if(character.voiceInfoList, IsUnlocked));
  return engine::FormatText("{0} / {1}", unlocked, static_cast<int32_t>(character.voiceInfoList.size()));
}

}  // namespace

namespace Network::Connector {

// Buys one piece of the item. The item does not tell which line is meant, since OfferUnlock takes
// the first of its category, so the ID of the line travels beside it.
HomeCharacterVoiceUnlock::HomeCharacterVoiceUnlock(std::shared_ptr<ShopListing::ShopItem> shopItem, MoneyType moneyType,
                                                   int32_t unlockVoiceID)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), 1, moneyType), f_unlockVoiceID(unlockVoiceID) {}

// Enters the purchase in the player's data: the line in the dictionary that IsUnlocked asks, and
// one more in the count of the day. A line that is there already is not added twice, but the count
// rises all the same.
void HomeCharacterVoiceUnlock::OnPurchaseIngameCurrency() {
  ServerSaveData& player = *Work().serverSaveData;
  if (!player.homeCharacterVoiceDictionary.Contains(f_unlockVoiceID))
    player.homeCharacterVoiceDictionary.Add(f_unlockVoiceID, std::make_shared<HomeCharacterVoiceEntity>(f_unlockVoiceID));
  player.homeCharacter->numVoicesOfTodayPurchased += 1;
}

}  // namespace Network::Connector

// Life

HomeCharacterSetting::HomeCharacterSetting() = default;
HomeCharacterSetting::~HomeCharacterSetting() = default;

void HomeCharacterSetting::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("HomeCharacterSetting");
  SetFooterButtons({Footer::Button::Back});
  TakeBars(Text("HOME_CHARACTER_SUBHEADER_0"));
  SetPlayGuide(Define::URLType::PlayGuide_KizunaVoice);
}

void HomeCharacterSetting::OnLoad() {
  resourceLoader()->LoadRsPrefab({STAGE, CHARACTERS, VOICES, CHARACTER_ROW, VOICE_ROW}, this);
  // The pictures of all characters are loaded beforehand, because rows are given theirs while the
  // list scrolls.
  for (const HomeCharacterInfo* character : Data::GetHomeCharacterInfoList())
    resourceLoader()->LoadRsTexture(PictureOf(*character), this);
}

void HomeCharacterSetting::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(NameList{STAGE, CHARACTERS, VOICES});
  f_stage = sprites[0];
  f_characters = sprites[1];
  f_voices = sprites[2];
  for (const auto& list : {f_characters, f_voices}) list->SetDrawPriority(PRIORITY_LIST);
  // One entry more than there are characters, for nobody, and then rounded up to whole rows: 9
  // characters make 10 entries and (10 + 3) / 4 = 3 rows.
  const auto numEntries = static_cast<int32_t>(Data::GetHomeCharacterInfoList().size()) + 1;
  SetList(*f_characters, CHARACTER_ROW, CHARACTER_ROWS, (numEntries + COLUMNS - 1) / COLUMNS, "scroll_view", GROUP_CHARACTERS);
  ShowPuppet();
  // Comes after the SetList of the characters, whose rows its Refresh goes through. The screen is
  // not open yet, so the footer is left to OnOpened.
  ChangePage(nullptr);
  Open();
}

void HomeCharacterSetting::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  // Only group 0 touches the footer and tells the tutorial.
  if (groupNo != 0) return;
  UpdateFooter();
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::KIZUNA_VOICE_OPENED);
}

void HomeCharacterSetting::OnClose(int32_t groupNo) {
  HeaderSubScreen::OnClose(groupNo);
  // UpdateFooter keeps just one of the two buttons open, and the page tells which one there is to
  // close.
  if (groupNo == 0 && Work().footer) Work().footer->Close(f_character == nullptr ? BALLOON : CENTER, 0, true);
}

void HomeCharacterSetting::OnUpdate() {
  HeaderSubScreen::OnUpdate();
  // Waits for the end of a line started by Play. Clearing the flag makes the rest happen once, and
  // UpdateFooter runs after EnableAllButton so that its rule for the button in the centre has the
  // last word.
  if (!f_voicePlayed || (Screens().homeCharacterPlayer != nullptr && !Screens().homeCharacterPlayer->IsExited())) return;
  f_voicePlayed = false;
  EnableAllButton();
  UpdateFooter();
}

// The choice

/// What will count tomorrow goes before what counts today.
int32_t HomeCharacterSetting::GetChosenID() {
  const HomeCharacterEntity& entity = *Work().serverSaveData->homeCharacter;
  // A negative next ID means that no change is waiting. Next -1 and today 3 give 3, next 0 and
  // today 3 give 0, and -1 for both gives 0, which is nobody.
  return std::max(entity.nextCharacterID >= 0 ? entity.nextCharacterID.value() : entity.characterID.value(), 0);
}

void HomeCharacterSetting::Choose(int32_t characterID) {
  const auto& entity = Work().serverSaveData->homeCharacter;
  // On the first day the choice replaces today's character; later it waits in nextCharacterID. The
  // answer is kept for the callback, so the dialog speaks of the field that was really written.
  const bool atOnce = HomeGreeting::IsFirstDay();
  (atOnce ? entity->characterID : entity->nextCharacterID) = characterID;
  // The screen shows the choice at once, without waiting for the server. Only the dialog depends
  // on its answer.
  ShowPuppet();
  Refresh();
  UpdateFooter();
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this, atOnce](bool success, auto&&...) {
    if (!success) return;
    const HomeCharacterEntity& saved = *Work().serverSaveData->homeCharacter;
    // The text about tomorrow is for a real change only: 5 chosen while 2 is at home gets it,
    // while 2 chosen again, or anybody on the first day, gets the other.
    const bool tomorrow = !atOnce && saved.characterID != saved.nextCharacterID;
    auto* dialog = CreateChildMenu(
        AddTask(MakeTask<OKDialog>(Text(tomorrow ? "HOME_CHARACTER_CHANGE_DIALOG_TEXT" : "HOME_CHARACTER_SAME_DIALOG_TEXT"))),
        CHILD_MENU_CHANGE_DIALOG);
    dialog->SetOpenSound(Define::SE::Information);
  }));
}

void HomeCharacterSetting::ShowPuppet() {
  const HomeCharacterInfo* chosen = Data::GetHomeCharacterInfo(GetChosenID());
  f_stage->SetShown(chosen == nullptr, "text_message");
  // No record for the chosen ID: the message takes the puppet's place. f_puppet is emptied as the
  // puppet is sent away, so the next choice makes a new one.
  if (chosen == nullptr) {
    if (Puppet* puppet = std::exchange(f_puppet, nullptr)) puppet->Exit();
    return;
  }
  // Made and hooked once; a change from one character to another only gives the same puppet new
  // data and a new face.
  if (f_puppet == nullptr) {
    f_puppet = AddTask(MakeTask<Puppet>(chosen->puppetID, f_stage->GetRenderLayer(), PRIORITY_PUPPET, true));
    f_puppet->Hook(f_stage->GetGameObject("null_puppet"), true);
  }
  f_puppet->SetData(chosen->puppetID, false);
  f_puppet->SetFace(chosen->faceNumber, true);
}

// Pages

void HomeCharacterSetting::ChangePage(const HomeCharacterInfo* character) {
  // Set before the rest, because Refresh, UpdateFooter and OnScrolling ask it which page is meant.
  f_character = character;
  f_characters->SetShown(character == nullptr);
  f_voices->SetShown(character != nullptr);
  // The list of lines is built anew for each character, as its length differs. The grid was built
  // in OnMenuSpriteSet and is only shown or hidden.
  if (character != nullptr)
    SetList(*f_voices, VOICE_ROW, VOICE_ROWS, static_cast<int32_t>(character->voiceInfoList.size()), "scroll_view", GROUP_VOICES);
  TakeBars(character != nullptr ? character->name : Text("HOME_CHARACTER_SUBHEADER_0"));
  Refresh();
  if (IsOpened()) UpdateFooter();
}

/// All characters: with or without their words. One of them: this one, please.
void HomeCharacterSetting::UpdateFooter() {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  // The button of the other page is closed first, unless it is closed already, so that the two are
  // not left standing together.
  const Footer::Button shown = f_character == nullptr ? BALLOON : CENTER, hidden = f_character == nullptr ? CENTER : BALLOON;
  if (!footer->IsClosed(+hidden)) footer->Close(hidden, 0, true);
  footer->Open(shown, 0, true);
  footer->SetButtonLabel(BALLOON, Text(Work().localSaveData->homeCharacter.balloonEnabled ? "HOME_CHARACTER_BALLOON_ON"
                                                                                          : "HOME_CHARACTER_BALLOON_OFF"));
  // On the page of the character already chosen the button gets another label and cannot be
  // pressed. On the grid `chosen` is false, but there the button is closed.
  const bool chosen = f_character != nullptr && f_character->ID == GetChosenID();
  footer->SetButtonLabel(CENTER, Text(chosen ? "HOME_CHARACTER_SET_FOOTER_TEXT" : "HOME_CHARACTER_FOOTER_TEXT"));
  AllowButtonOfFooter(!chosen, CENTER);
}

void HomeCharacterSetting::Refresh() {
  // Writes the existing rows anew without building the lists again. The grid is done even while it
  // is hidden, since a choice moves its cursor and an unlock changes its counts while the lines
  // are up.
  for (const auto& row : GetMenuSprites(GROUP_CHARACTERS))
    ShowCharacter(*row, f_characters->GetScrollIndexOfItem(row, "scroll_view"));
  if (f_character == nullptr) return;
  f_voices->SetText(engine::FormatText("{0}  {1}", f_character->name, CountOf(*f_character)), "text_count");
  f_voices->SetTexture(PictureOf(*f_character), "texture_sticker");
  for (const auto& row : GetMenuSprites(GROUP_VOICES)) OnScrolling(row, f_voices->GetScrollIndexOfItem(row, "scroll_view"));
}

void HomeCharacterSetting::OnScrolling(MenuSprite* row, int32_t index) {
  // Both lists report here, so the row is looked for among those of the grid to tell which one it
  // belongs to.
  if (std::ranges::any_of(GetMenuSprites(GROUP_CHARACTERS), [row](const auto& each) { return each == row; }))
    return ShowCharacter(*row, index);
  // A row may come with an index outside the list, or when no character is open; it is then left
  // as it is. The number written for a line starts at 1, so index 0 shows 1.
  if (f_character == nullptr || index < 0 || index >= std::ssize(f_character->voiceInfoList)) return;
  row->SetText(engine::ToText(index + 1), "text_value");
  ShowVoice(*row, *f_character->voiceInfoList[static_cast<size_t>(index)]);
}

/// The last entry is nobody.
void HomeCharacterSetting::ShowCharacter(MenuSprite& row, int32_t index) {
  const auto& characters = Data::GetHomeCharacterInfoList();
  for (int32_t column = 0; column < COLUMNS; ++column) {
    const std::string_view button = ENTRIES[column];
    // With 9 characters row 2 covers the entries 8 to 11: 8 is the last character, 9 is nobody, 10
    // and 11 are hidden. This is why the tests let the entry equal the size.
    const int32_t entry = index * COLUMNS + column;
    row.SetShown(index >= 0 && entry <= std::ssize(characters), button);
    if (index < 0 || entry > std::ssize(characters)) continue;
    const HomeCharacterInfo* character = entry < std::ssize(characters) ? characters[static_cast<size_t>(entry)] : nullptr;
    row.Hide({"notice", button});
    row.SetShown(character != nullptr, {"texture_sticker", button});
    // Nobody counts as ID 0, the same that GetChosenID gives when nothing is set, so the cursor
    // then stands on the last entry.
    row.SetShown((character != nullptr ? character->ID : 0) == GetChosenID(), {"cursor", button});
    row.SetText(character != nullptr ? character->name + "\n" + CountOf(*character) : Text("HOME_CHARACTER_NOT_SET"),
                {"text_name", button});
    if (character != nullptr) row.SetTexture(PictureOf(*character), {"texture_sticker", button});
  }
}

// Which button is shown decides what a press does: OnScrollButtonDecidedEnd plays the line for
// `button_play` and offers to unlock it otherwise. The words of a locked line are not given away.
void HomeCharacterSetting::ShowVoice(MenuSprite& row, const HomeCharacterVoiceInfo& voice) {
  const bool unlocked = IsUnlocked(&voice);
  row.SetText(unlocked ? voice.message : Text("HOME_CHARACTER_VOICE_UNRELEASED"), "text_detail");
  row.SetShown(unlocked, "button_play");
  row.SetShown(!unlocked, "button_voice");
}

// Buttons

void HomeCharacterSetting::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  // Refuses a press while the menu takes no touch, a dialog is up or a line is playing, so a
  // second purchase or line cannot start on top of the first.
  if (!CanMenuTouch() || GetNumChildMenus() > 0 || f_voicePlayed || itemIndex < 0) return;
  if (f_character == nullptr) {
    const auto& characters = Data::GetHomeCharacterInfoList();
    // Puts row and column together again: `button_2` in row 1 is 1 * 4 + 2 = 6.
    const auto entry = itemIndex * COLUMNS + (std::ranges::find(ENTRIES, buttonName) - std::begin(ENTRIES));
    // A character opens its page and is chosen only there. The entry after the last one is nobody,
    // who has no page and is chosen directly, unless that is the choice already.
    if (entry < std::ssize(characters)) ChangePage(characters[static_cast<size_t>(entry)]);
    else if (GetChosenID() != 0) Choose(0);
  } else if (itemIndex < std::ssize(f_character->voiceInfoList)) {
    const HomeCharacterVoiceInfo& voice = *f_character->voiceInfoList[static_cast<size_t>(itemIndex)];
    buttonName == "button_play" ? Play(voice) : AskToUnlock(voice);
  }
}

void HomeCharacterSetting::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (!CanMenuTouch() || GetNumChildMenus() > 0 || f_voicePlayed) return;
  if (button == Footer::Button::Back) {
    // One step at a time: from the lines to the grid, and from the grid off the screen.
    f_character != nullptr ? ChangePage(nullptr) : Leave(0);
  } else if (button == BALLOON) {
    // HomeCharacterPlayer reads this switch when it starts, so it counts from the next line on.
    bool& enabled = Work().localSaveData->homeCharacter.balloonEnabled;
    enabled = !enabled;
    Work().localSaveData->Save(true);
    UpdateFooter();
  } else if (button == CENTER && f_character != nullptr && f_character->ID != GetChosenID()) {
    Choose(f_character->ID);
  }
}

// Lines

void HomeCharacterSetting::Play(const HomeCharacterVoiceInfo& voice) {
  // There is one place for a player in Screens(). The last one is ended first, which also stops
  // the voice of its script before the new line begins.
  if (HomeCharacterPlayer* last = Screens().homeCharacterPlayer) last->Exit();
  DisableAllButton();
  // Without this flag OnUpdate would not look for the end of the line, and the buttons would stay
  // disabled.
  f_voicePlayed = true;
  Screens().homeCharacterPlayer = AddTask(MakeTask<HomeCharacterPlayer>(voice, HomeCharacterPlayer::SceneType::CharacterSetting));
}

/// The first line comes by itself to whoever chooses the character on the first day.
void HomeCharacterSetting::AskToUnlock(const HomeCharacterVoiceInfo& voice) {
  // Kept because the purchase comes several dialogs later: Buy and PlayUnlock read it there.
  f_selectVoiceID = voice.ID;
  // Comparing addresses works because `voice` refers to an element of this very list. Later lines,
  // and any line after the first day, go straight to the offer.
  if (&voice != f_character->voiceInfoList.front() || !HomeGreeting::IsFirstDay()) return OfferUnlock();
  // Asks for the character of today, not for the chosen one. If it is at home already, Yes leads
  // back there; otherwise Yes goes on to the purchase.
  const bool atHome = Work().serverSaveData->homeCharacter->characterID == f_character->ID;
  f_yesNoDialog = MakeTask<YesNoDialog>(
      Text(atHome ? "HOME_CHARACTER_VOICE_FIRST_HOME_DIALOG_TEXT" : "HOME_CHARACTER_VOICE_FIRST_COIN_DIALOG_TEXT"));
  AddTask(f_yesNoDialog);
  CreateChildMenu(f_yesNoDialog.get(), atHome ? CHILD_MENU_FIRST_HOME_DIALOG : CHILD_MENU_FIRST_COIN_DIALOG);
  f_yesNoDialog->SetOpenSound(Define::SE::Information);
}

void HomeCharacterSetting::OfferUnlock() {
  const engine::Own<ShopItemGet> request = Network::MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER);
  // The callback holds the request, because it reads the item from its response. If the call fails
  // or the shop has no such item, no dialog opens.
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, ErrorType, int32_t) {
                  const auto unlock = request->response.FirstOf(Define::ShopItemCategory::HomeCharacterVoiceUnlock);
                  if (!success || unlock == nullptr) return;
                  f_shopItem = unlock;
                  // The dialog is kept in a member so that OnChildMenuExited can ask it for the
                  // money chosen.
                  f_coinSelectDialog =
                      MakeTask<CoinSelectDialog>(Text("HOME_CHARACTER_VOICE_UNLOCK_MONEY_SELECT_DIALOG"), *unlock, 1,
                                                 Text("HOME_CHARACTER_VOICE_UNLOCK_MONEY_SELECT_DIALOG_SUB"));
                  AddTask(f_coinSelectDialog);
                  CreateChildMenu(f_coinSelectDialog.get(), CHILD_MENU_COIN_SELECT_DIALOG);
                }));
}

void HomeCharacterSetting::Buy(MoneyType moneyType) {
  using Network::Connector::HomeCharacterVoiceUnlock;
  ConnectServer(Network::MakeRequest<HomeCharacterVoiceUnlock>(f_shopItem, moneyType, f_selectVoiceID),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
                  // Stands before the test for success, since an error that leads to the shop is a
                  // failure too and would otherwise end without a word.
                  if (Network::IsForShop(errorType) && Work().header != nullptr) Work().header->CallRealMoneyShop(true);
                  if (!success) return;
                  if (Work().header) Work().header->Update();
                  SOUND::SE().PLAY(Define::SE::AreaOpenTelop);
                  // Refresh comes before the animation, so the row already has its words and its
                  // play button when the lock springs open.
                  Refresh();
                  PlayUnlock();
                }));
}

void HomeCharacterSetting::PlayUnlock() {
  const auto rows = GetMenuSprites(GROUP_VOICES);
  const auto row = std::ranges::find_if(rows, [this](const auto& each) {
    const int32_t index = f_voices->GetScrollIndexOfItem(each, "scroll_view");
    return f_character != nullptr && index >= 0 && index < std::ssize(f_character->voiceInfoList) &&
           f_character->voiceInfoList[static_cast<size_t>(index)]->ID == f_selectVoiceID;
  });
  // Only the rows on hand are searched. If the line has none, there is nothing to animate, and
  // touch has not been taken away yet.
  if (row == rows.end()) return;
  (*row)->Show("unlocked_animation");
  (*row)->PlayAnimation("unlock", "unlocked_animation");
  DisableMenuTouch();
  // Gives touch back after 20 ticks. The row is tested because it may be gone by then;
  // EnableMenuTouch must run either way, or the screen would stay dead to touch.
  EntryTimerEvent([row = *row] {
    if (row != nullptr) row->Hide("unlocked_animation");
    EnableMenuTouch();
  }, TIME_UNLOCK);
}

void HomeCharacterSetting::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_COIN_SELECT_DIALOG) {
    // Empties the member while the dialog is still asked for its answer. `None` means that no
    // money was chosen, and nothing is bought.
    const MoneyType money = std::exchange(f_coinSelectDialog, nullptr)->GetSelectedMoney();
    if (money != MoneyType::None) Buy(money);
  } else if (childMenuNo == CHILD_MENU_FIRST_COIN_DIALOG || childMenuNo == CHILD_MENU_FIRST_HOME_DIALOG) {
    // Any answer but Yes ends here. After Yes the number of the dialog tells the way: the coin one
    // goes on to OfferUnlock, the other leaves the screen for home.
    if (std::exchange(f_yesNoDialog, nullptr)->GetSelectedButton() != Dialog::Button::Yes) return;
    if (childMenuNo == CHILD_MENU_FIRST_COIN_DIALOG) return OfferUnlock();
    if (Screens().home) Screens().home->SetFromOtherMenu(false);
    Leave(0);
  }
}

}  // namespace Orvane
