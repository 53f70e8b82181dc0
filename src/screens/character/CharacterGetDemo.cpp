/*
 * Introduces one character at full size: name, signs, figure and jingle, then a spoken line in a
 * balloon. CharacterDemo loads and fills what depends only on the character, and CharacterGetDemo
 * adds the course of events. That runs on timers from OnOpened to OnMessageOpen, after which a tap
 * ends it through End. OpenInformation can break in and replace the balloon with the information
 * bar, closed by a tap or by OK. Either way OnClosed runs the callback handed in at construction.
 */
#include "screens/character/CharacterGetDemo.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <utility>

namespace Orvane {

using Define::Rarity;
using Define::SE;

namespace {
// The middle entry is only the balloon used when BalloonOf finds no better one; the base and the
// cursor are the same for everybody.
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_common_figureget_",
                                        "MenuPrefabs/Effects/effect_figureget_balloon_talk_normal",
                                        "MenuPrefabs/Effects/effect_common_feedpage_0"};
// Kept in the order of Rarity from E to SSS, because ShowFigure uses the rarity's value as the
// index.
constexpr std::string_view RARITY_ANIMATIONS[] = {"rarity_e_fade", "rarity_d_fade", "rarity_c_fade", "rarity_b_fade",
                                                  "rarity_a_fade", "rarity_s_fade", "rarity_ss_fade", "rarity_sss_fade"};
/// How a character speaks, as the sheets call it.
constexpr std::pair<std::string_view, std::string_view> BALLOONS[] = {{"雲", "MenuPrefabs/Effects/effect_figureget_balloon_talk_smoke"},
                                                                      {"ギザギザ", "MenuPrefabs/Effects/effect_figureget_balloon_talk_spike"}};
// MESSAGE_TIME is the wait before the balloon opens, TIME_VIEW_ENDED the wait before a tap is
// accepted.
constexpr int32_t MESSAGE_TIME = 5, TIME_VIEW_ENDED = 15;

std::string_view BalloonOf(const CharacterInfo& character) {
  // The mark may stand anywhere in the text, and the first match in the order of BALLOONS wins. A
  // text without a known mark, an empty one included, gets the normal balloon.
  for (const auto& [mark, layout] : BALLOONS)
    if (character.gachaBalloon.find(mark) != std::string::npos) return layout;
  return LAYOUTS[1];
}

// Only A and above have a jingle of their own; B and everything below share the one for C.
SE JingleOf(Rarity rarity) {
  switch (rarity) {
    case Rarity::A: return SE::FiguregetNewA;
    case Rarity::S: return SE::FiguregetNewS;
    case Rarity::SS: return SE::FiguregetNewSs;
    case Rarity::SSS: return SE::FiguregetNewSss;
    default: return SE::FiguregetNewC;
  }
}
}  // namespace

// Whoever it is

CharacterDemo::CharacterDemo(int32_t characterID, Rarity rarity, std::string_view layout)
    : f_characterInfo(Data::GetCharacterInfo(characterID)), f_rarity(rarity), f_layout(layout) {}

void CharacterDemo::OnLoad() {
  // The character's entry is used without a check from here on, so the ID given at construction
  // must be one that the table knows.
  f_seriesLogo = Data::GetSeriesTextureName(f_characterInfo->series);
  // Without an affiliation the emblem's name stays empty, and the loop below does not ask for it.
  if (const AffiliationInfo* team = f_characterInfo->affiliationInfo) f_emblem = IconOf(team->stickerID);
  resourceLoader()->LoadRsPrefab({f_layout, FigureThumbnail::FigurePrefab}, this);
  for (const std::string& texture : {f_seriesLogo, f_emblem})
    if (!texture.empty()) resourceLoader()->LoadRsTexture(texture, this);
}

void CharacterDemo::Introduce(MenuSprite& base) const {
  base.SetTexture(f_seriesLogo, "texture_series");
  base.SetTexture(f_emblem, "texture_sticker");
  base.SetText(f_characterInfo->fullName, "text_name");
  // Hides the part when its text is empty and shows it again when it is not, so a character
  // without a subtitle leaves no empty field behind.
  const auto setText = [&base](const std::string& text, std::string_view part) {
    base.SetText(text, part);
    base.SetShown(!text.empty(), part);
  };
  setText(f_characterInfo->subtitle, "text_name_type");
  setText(f_characterInfo->phonetic, "text_name_ruby");
  SetSign(base, Data::AttributeImageNames, f_characterInfo->attribute, "attribute");
  SetSign(base, Data::FieldPositionImageNames, f_characterInfo->fieldPosition, "position");
}

void CharacterDemo::ShowFigure(MenuSprite& base, std::string_view node) {
  // The range is checked first because the value goes straight into the array as an index.
  if (f_rarity >= Rarity::E && f_rarity <= Rarity::SSS) base.PlayAnimation(RARITY_ANIMATIONS[+f_rarity]);
  // A figure handed in at construction is used as it is; a new one is made only when there is
  // none.
  if (f_figureThumbnail == nullptr)
    f_figureThumbnail = AddTask(MakeTask<FigureThumbnail>(FigureThumbnail::Look{f_characterInfo->ID, f_rarity},
                                                          FigureThumbnail::Animation::Wait, FigureThumbnail::TextureSize::Large));
  f_figureThumbnail->SetRenderLayer(base.GetRenderLayer());
  f_figureThumbnail->DisableButton();
  f_figureThumbnail->Hook(base.GetGameObject(node), false);
}

// Somebody new

CharacterGetDemo::CharacterGetDemo(int32_t characterID, Rarity rarity, bool newMarkEnabled, CallbackMethod endedCallbackMethod,
                                   bool figureDisappearAtClose)
    : CharacterDemo(characterID, rarity, LAYOUTS[SPRITE_BASE]), f_newMarkEnabled(newMarkEnabled),
      f_endedCallbackMethod(std::move(endedCallbackMethod)), f_figureDisappearAtClose(figureDisappearAtClose) {}

// A delegating constructor can initialise no members itself, so the figure is stored in the body.
// ShowFigure then finds it and moves it to the demo instead of making another.
CharacterGetDemo::CharacterGetDemo(FigureThumbnail& figureThumbnail, bool newMarkEnabled, CallbackMethod endedCallbackMethod,
                                   bool figureDisappearAtClose)
    : CharacterGetDemo(figureThumbnail.GetCharacterID(), figureThumbnail.GetRarity(), newMarkEnabled,
                       std::move(endedCallbackMethod), figureDisappearAtClose) {
  f_figureThumbnail = &figureThumbnail;
}

void CharacterGetDemo::OnAwake() {
  DemoScreen::OnAwake();
  SetName("CharacterGetDemo");
  DisableButtonAtOpened();
  DisableButtonAtClose();
  DisableBase();
}

void CharacterGetDemo::OnLoad() {
  CharacterDemo::OnLoad();
  // Only the balloon and the cursor; the base layout was already asked for by
  // CharacterDemo::OnLoad.
  resourceLoader()->LoadRsPrefab({BalloonOf(*f_characterInfo), LAYOUTS[SPRITE_CURSOR]}, this);
}

void CharacterGetDemo::OnMenuSpriteSet() {
  // The sprites come back in the order of this list and are picked by the SPRITE_ constants, so
  // the two orders must agree. BalloonOf gives the same layout here as in OnLoad, since it depends
  // on the character alone.
  f_menuSprites = SetData({LAYOUTS[SPRITE_BASE], BalloonOf(*f_characterInfo), LAYOUTS[SPRITE_CURSOR]});
  MenuSprite &base = *f_menuSprites[SPRITE_BASE], &balloon = *f_menuSprites[SPRITE_BALLOON],
             &cursor = *f_menuSprites[SPRITE_CURSOR];
  Introduce(base);
  base.SetShown(f_newMarkEnabled, "new");
  balloon.Hook(base.GetGameObject("null_balloon"));
  balloon.SetDrawPriority(10);
  // The balloon and the cursor wait hidden until OnMessageOpen.
  balloon.Hide();
  cursor.SetDrawPriority(11);
  cursor.Hide();
  Open();
}

void CharacterGetDemo::OnOpen(int32_t groupNo) {
  DemoScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  // The figure stands on a different node when it is to remain after the demo.
  ShowFigure(*f_menuSprites[SPRITE_BASE], f_figureDisappearAtClose ? "null_figure" : "null_figure_limitbreak");
  // The music is silenced for the jingle. OnMessageOpen brings it back, or OpenInformation if that
  // comes first.
  SOUND::BGM().VOLUME_MUTE_SET(0, 0);
  SOUND::SE().PLAY(JingleOf(f_rarity));
}

void CharacterGetDemo::OnOpened(int32_t groupNo) {
  DemoScreen::OnOpened(groupNo);
  if (groupNo == 0) EntryTimerEvent([this] { OnMessageOpen(); }, MESSAGE_TIME);
}

void CharacterGetDemo::OnMessageOpen() {
  MenuSprite &balloon = *f_menuSprites[SPRITE_BALLOON], &cursor = *f_menuSprites[SPRITE_CURSOR];
  balloon.SetText(f_characterInfo->fullName, "text_name_center");
  balloon.SetText(f_characterInfo->gachaLine, "text_talk_center");
  balloon.Show();
  balloon.PlayAnimation(ANIMATION_NAME_OPEN);
  // The cursor belongs to the balloon's layout and not to the base, so it follows the balloon.
  cursor.Hook(balloon.GetGameObject("null_feedpage"));
  cursor.Show();
  cursor.PlayAnimation(ANIMATION_NAME_WAIT);
  SOUND::BGM().VOLUME_MUTE_SET(1, 5);
  // Taps made before this are dropped, so a hasty one cannot skip the line just opened.
  EntryTimerEvent([this] { f_waitingForTouch = true; }, TIME_VIEW_ENDED);
}

void CharacterGetDemo::OnScreenTapped(const engine::Vector3& touchPosition) {
  // Taking the flag down while testing it lets one tap through; later ones find it false.
  if (!std::exchange(f_waitingForTouch, false)) return;
  SOUND::SE().PLAY(SE::Select);
  End();
}

void CharacterGetDemo::End() {
  // The balloon's visibility tells which way the demo went: OpenInformation hides it, and then the
  // bar is what has to be closed.
  if (f_menuSprites[SPRITE_BALLOON]->IsShown()) f_menuSprites[SPRITE_BALLOON]->PlayAnimation(ANIMATION_NAME_CLOSE);
  else Work().informationBar->Close();
  Close(true);
}

void CharacterGetDemo::OpenInformation(bool endWithOKButton) {
  // A timer still running could open the balloon over the bar or accept a tap too early, so all of
  // them go first.
  CancelTimerEventAll();
  // Needed here as well, because the cancelled timer may have been the one that would have brought
  // the music back.
  SOUND::BGM().VOLUME_MUTE_SET(1, 5);
  f_menuSprites[SPRITE_BALLOON]->Hide();
  f_menuSprites[SPRITE_CURSOR]->Hide();
  InformationBar& bar = *Work().informationBar;
  bar.Reset();
  bar.SetRenderLayer(f_menuSprites[SPRITE_BASE]->GetRenderLayer());
  bar.SetMessage(f_characterInfo->fullName + Data::GetText("GACHA_INFORMATION_BAR_MESSAGE_GET", true));
  bar.Open();
  // The old view may already have been waiting for a tap. The flag is cleared so that the bar gets
  // its own full wait.
  f_waitingForTouch = false;
  f_endWithOKButton = endWithOKButton;
  // Only one way out is prepared: with a cursor the timer lets taps in again, with OK the flag
  // stays false and taps do nothing.
  if (!endWithOKButton) {
    bar.ShowCursor();
    EntryTimerEvent([this] { f_waitingForTouch = true; }, TIME_VIEW_ENDED);
  } else if (Footer* footer = Work().footer) {
    SetFooterButtons({Footer::Button::Center});
    footer->SetButtonLabel(Footer::Button::Center, Data::GetText("BUTTON_OK", true));
  }
}

void CharacterGetDemo::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  // The button is compared first, so another button does not use up the flag. The flag then lets
  // OK end the demo once.
  if (button == Footer::Button::Center && std::exchange(f_endWithOKButton, false)) End();
}

void CharacterGetDemo::OnClosed(int32_t groupNo) {
  // Emptied before it is called, so it runs once at most, and it comes before the base class
  // finishes closing. For CharacterGet this is the moment its own figure appears.
  std::exchange(f_endedCallbackMethod, {})();
  DemoScreen::OnClosed(groupNo);
}

}  // namespace Orvane
