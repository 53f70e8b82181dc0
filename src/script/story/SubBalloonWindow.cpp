/*
 * Shows a speech balloon with a speaker beside it, and a variant with a picture panel.
 * SetCharacter loads a speaker's prefab and faces the first time, and ShowCharacter waits until
 * they are there. Opening then runs as a chain through the group callbacks: the speaker opens,
 * OnOpened opens the balloon, and once that is open the text may run. The variant opens its panel
 * along with the balloon and hangs balloon and speaker on it.
 */
#include "script/story/SubBalloonWindow.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "masterdata/Home.h"
#include "script/story/Puppet.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Systems/guide_tutorial_balloon",
                                        "MenuPrefabs/Effects/effect_common_feedpage_0"};
constexpr std::string_view PANEL = "MenuPrefabs/Subs/sub_webview_half", TEXTURES = "Textures/Campaign/";
constexpr std::string_view FORMAT_NAME_CHARATCER = "MenuPrefabs/Systems/guide_tutorial_navigator_{0}";
constexpr int32_t DRAW_PRIORITY_PANEL = 10;
}  // namespace

SubBalloonWindow::SubBalloonWindow() : SpeechBalloon("text_talk") {}

void SubBalloonWindow::OnAwake() {
  SpeechBalloon::OnAwake();
  SetName("SubBalloonWindow");
}

void SubBalloonWindow::OnLoad() {
  for (const std::string_view layout : LAYOUTS) resourceLoader()->LoadRsPrefab(layout, this);
}

void SubBalloonWindow::OnMenuSpriteSet() {
  // The sprites come in the order of LAYOUTS: the balloon first, then the feed icon that hangs on
  // it.
  const MenuSprites sprites = SetData(LAYOUTS);
  f_balloon = sprites[0];
  for (const auto& sprite : sprites) sprite->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
  f_balloon->SetName("SubBalloon");
  f_balloon->SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_WINDOW_BALLOON);
  f_balloon->SetAttachMode(AttachMode::Bottom);
  f_balloon->SetPosition(POSITION_SPRITE);
  ClearText();
  sprites[1]->SetName("SubBallonFeedIcon");
  sprites[1]->Hook(f_balloon->GetGameObject("null_feedpage"));
  SetFeedPageIcon(*sprites[1]);
  Hide();
}

// The speaker

void SubBalloonWindow::SetCharacter(int32_t puppetID) {
  const PuppetInfo* puppet = Puppet::FindInfo(puppetID);
  if (puppet == nullptr) return;
  // A new speaker gets the index at the end of the list, where it is then added: with two known,
  // the third gets 2. That cannot equal f_selectedIndex, which is -1 or below the size.
  const auto found = std::ranges::find(f_guideCharacterInfoList, puppet, &GuideCharacterInfo::puppetInfo);
  const auto index = static_cast<int32_t>(found - f_guideCharacterInfoList.begin());
  if (index == f_selectedIndex) {
    // Whoever has gone with the window comes again.
    if (f_characterSprite != nullptr && IsClosed(GROUP_CHARACTER)) SpeechBalloon::Open(GROUP_CHARACTER);
    return;
  }
  f_selectedIndex = index;
  if (found == f_guideCharacterInfoList.end()) {
    const PuppetInfo& art = Puppet::GetArt(*puppet);
    // The entry keeps the puppet itself for later lookups and its talk sound, though the prefab
    // and faces may be those of another one.
    f_guideCharacterInfoList.push_back({puppet, Puppet::FormatName(FORMAT_NAME_CHARATCER, art.ID), art.GetCollectionName()});
    const GuideCharacterInfo& info = f_guideCharacterInfoList.back();
    resourceLoader()->LoadRsPrefab(info.layoutName, this);
    resourceLoader()->LoadRsSpriteCollection(info.collectionName, this);
    f_updateMessage = false;
  }
  ShowCharacter();
}

void SubBalloonWindow::ShowCharacter() {
  if (f_balloon == nullptr || resourceLoader()->IsLoading(this)) {
    // SetCharacter may come before the sprites are set or the loading is done, so this tries again
    // by timer. It reads f_selectedIndex only when ready, so the speaker chosen last is the one
    // that appears.
    EntryTimerEvent([this] { ShowCharacter(); }, 1);
    return;
  }
  CreateCharacter(f_guideCharacterInfoList[static_cast<size_t>(f_selectedIndex)]);
  SpeechBalloon::Open(GROUP_CHARACTER);
}

void SubBalloonWindow::CreateCharacter(const GuideCharacterInfo& guideCharacterInfo) {
  f_characterSprite = SetData(guideCharacterInfo.layoutName, GROUP_CHARACTER);
  f_characterSprite->SetName("SubBalloonCharacter");
  f_characterSprite->SetCollection(guideCharacterInfo.collectionName, "face");
  f_characterSprite->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
  f_characterSprite->SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_WINDOW_CHARACTER);
  f_characterSprite->SetAttachMode(AttachMode::Bottom);
  f_characterSprite->SetPosition(POSITION_SPRITE);
}

Define::SE SubBalloonWindow::GetTalkSound() const {
  return f_selectedIndex < 0 ? SpeechBalloon::GetTalkSound()
                             : Puppet::GetTalkSound(*f_guideCharacterInfoList[static_cast<size_t>(f_selectedIndex)].puppetInfo);
}

// The window

void SubBalloonWindow::Begin() {
  // An open balloon can take the text at once; a closed one opens first, and OnOpened sets the
  // flag.
  if (IsOpened(GROUP_MENU)) f_updateMessage = true;
  else if (f_balloon != nullptr) SpeechBalloon::Open(GROUP_MENU);
}

void SubBalloonWindow::OnOpen(int32_t groupNo) {
  SpeechBalloon::OnOpen(groupNo);
  Show(groupNo);
  f_feedPageIcon->Hide();
}

void SubBalloonWindow::OnOpened(int32_t groupNo) {
  SpeechBalloon::OnOpened(groupNo);
  if (groupNo == GROUP_CHARACTER) {
    // The sound comes with the first speaker to open; the flag is not reset when the window
    // closes.
    if (!std::exchange(f_soundPlayed, true)) SOUND::SE().PLAY(Define::SE::Information);
    SpeechBalloon::Open(GROUP_MENU);
  } else if (groupNo == GROUP_MENU) {
    f_updateMessage = true;
  }
}

void SubBalloonWindow::OnClose(int32_t groupNo) {
  SpeechBalloon::OnClose(groupNo);
  ClearText();
}

void SubBalloonWindow::Hook(engine::SceneObject* target) {
  for (MenuSprite* sprite : {f_balloon.get(), f_characterSprite.get()}) {
    if (sprite == nullptr) continue;
    // On a target the sprites sit at its origin; without one they go back to their offset from the
    // bottom. A speaker that is not there yet is passed over.
    sprite->SetAttachMode(target != nullptr ? AttachMode::None : AttachMode::Bottom);
    sprite->SetPosition(target != nullptr ? engine::Vector3() : POSITION_SPRITE);
    sprite->Hook(target);
  }
}

void SubBalloonWindow::ShowSkipButton() {
  if (f_balloon != nullptr) f_balloon->Show("skip");
}
void SubBalloonWindow::HideSkipButton() {
  if (f_balloon != nullptr) f_balloon->Hide("skip");
}

// With a picture

void ImageBalloonWindow::OnAwake() {
  SubBalloonWindow::OnAwake();
  SetName("ImageBalloonWindow");
  SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
}

void ImageBalloonWindow::OnLoad() {
  SubBalloonWindow::OnLoad();
  resourceLoader()->LoadRsPrefab(PANEL, this);
}

void ImageBalloonWindow::OnMenuSpriteSet() {
  SubBalloonWindow::OnMenuSpriteSet();
  // Set in the same call as f_balloon, which ShowCharacter waits for, so CreateCharacter finds the
  // panel there.
  f_dialog = SetData(PANEL, GROUP_DIALOG, 1);
  f_dialog->SetName("ImageDialog");
  f_dialog->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
  f_dialog->SetDrawPriority(DRAW_PRIORITY_PANEL);
  f_dialog->SetAttachMode(AttachMode::Center);
  f_dialog->SetPosition(POSITION_SPRITE);
  SetTitle({});
}

void ImageBalloonWindow::OnOpen(int32_t groupNo) {
  SubBalloonWindow::OnOpen(groupNo);
  // IsOpened does not wait for the panel; it asks for the balloon and the speaker only.
  if (groupNo == GROUP_MENU) SpeechBalloon::Open(GROUP_DIALOG);
}

void ImageBalloonWindow::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  SubBalloonWindow::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == "button_simple") f_callbackDecidedSkipButton();
}

void ImageBalloonWindow::CreateCharacter(const GuideCharacterInfo& guideCharacterInfo) {
  SubBalloonWindow::CreateCharacter(guideCharacterInfo);
  // The base class puts a new speaker at the bottom of the screen, so the hook is needed again
  // after each one.
  Hook(f_dialog->GetGameObject("null_navigator"));
}

void ImageBalloonWindow::SetTitle(std::string_view title) {
  if (f_dialog != nullptr) f_dialog->SetText(title, {"text_title", "header"});
}

void ImageBalloonWindow::SetTexture(std::string_view textureName) {
  // The name is stored only once the panel exists, so a call that came too early can be repeated
  // with the same name.
  if (textureName.empty() || textureName == f_textureName || f_dialog == nullptr) return;
  f_textureName = textureName;
  SetPicture(*f_dialog, std::string(TEXTURES) + f_textureName, "texture");
}

}  // namespace Orvane
