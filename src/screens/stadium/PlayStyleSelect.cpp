/*
 * Asks the player which kind of opponent he wants and keeps the answer in the local save data. A
 * small button shows the present choice and opens the dialog as its child. When that child exits,
 * the dialog writes its answer first, then the button reads the saved value again, and the
 * callback of the owner runs last.
 */
#include "screens/stadium/PlayStyleSelect.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "ui/DialogLooks.h"

namespace Orvane {

namespace {

constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_multi_button_play_style";
constexpr std::string_view BUTTON_PLAYER = "button_Interpersonal", BUTTON_DATA = "button_no_Interpersonal";
constexpr Dialog::ButtonInfo BUTTONS[] = {{PlayStyleSelectDialog::AGAINST_PLAYER, BUTTON_PLAYER},
                                          {PlayStyleSelectDialog::AGAINST_DATA, BUTTON_DATA},
                                          {Dialog::Button::OK, "button_ok"}};
const DialogLook LOOK{.name = "PlayStyleSelectDialog", .objectName = "PlayStyleSelectDialog", .layout = "MenuPrefabs/Dialogs/dialog_multi_play_style",
                      .openSound = Define::SE::Dialog, .buttonSounds = {{{Dialog::Button::OK, Define::SE::Select}}}, .buttons = BUTTONS};

}  // namespace

PlayStyleSelectDialog::PlayStyleSelectDialog() : Dialog(LOOK) {
  f_closeButtonList.insert(f_closeButtonList.end(), {AGAINST_PLAYER, AGAINST_DATA});
  f_title = Data::GetText("PLAY_STYLE_TITLE", true);
  f_message = Data::GetText("PLAY_STYLE_DETAIL", true);
}

void PlayStyleSelectDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetText(Data::GetText("PLAY_STYLE_SUB_TITLE", true), "text_sub_title");
  // Both buttons hold a part with the same name, so the name of the button goes along to tell them
  // apart.
  sprite.SetText(Data::GetText("PLAY_STYLE_AGAINST_PLAYER", true), {"text_explanation", BUTTON_PLAYER});
  sprite.SetText(Data::GetText("PLAY_STYLE_AGAINST_DATA", true), {"text_explanation", BUTTON_DATA});
  Open();
}

// With OK neither condition holds and the earlier choice stays, yet the question counts as
// answered. StadiumBattle::Select then no longer opens the dialog by itself.
void PlayStyleSelectDialog::SaveAnswer() const {
  LocalSaveData& settings = *Work().localSaveData;
  const Button answer = GetSelectedButton();
  if (answer == AGAINST_PLAYER) settings.config.playAgainstPlayer = true;
  if (answer == AGAINST_DATA) settings.config.playAgainstPlayer = false;
  settings.config.playStyleConfirmed = true;
  settings.Save(true);
}

void PlayStyleSelect::OnAwake() {
  Menu::OnAwake();
  SetName("PlayStyleSelect");
  ChangeMenuType(MenuType::SubScreen);
  DisableBase();
}

void PlayStyleSelect::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void PlayStyleSelect::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetAttachMode(AttachMode::RightTop);
  SetRenderLayer(f_renderLayer);
  UpdateImage();
  Open();
}

// May be called before the sprite exists: the value waits in the field until OnMenuSpriteSet calls
// this again, which brings the stored draw priority to the sprite as well.
void PlayStyleSelect::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  if (f_sprite != nullptr) f_sprite->SetRenderLayer(renderLayer);
  SetDrawPriority(f_drawPriority);
}

void PlayStyleSelect::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  if (f_sprite != nullptr) f_sprite->SetDrawPriority(drawPriority);
}

void PlayStyleSelect::UpdateImage() {
  const bool againstPlayer = Work().localSaveData->config.playAgainstPlayer;
  f_sprite->SetShown(againstPlayer, "base_Interpersonal");
  f_sprite->SetShown(!againstPlayer, "base_no_Interpersonal");
}

void PlayStyleSelect::OpenPlayStyleDialog() {
  // The reference doubles as the sign that a dialog is open, so a second touch makes no second
  // one.
  if (f_playStyleSelectDialog == nullptr)
    f_playStyleSelectDialog = CreateChildMenu(AddTask(MakeTask<PlayStyleSelectDialog>()), CHILD_MENU_DIALOG);
}

void PlayStyleSelect::OnChildMenuExited(int32_t childMenuNo) {
  // The answer has to be saved before the reference is dropped and before UpdateImage, which reads
  // the saved choice.
  f_playStyleSelectDialog->SaveAnswer();
  f_playStyleSelectDialog = nullptr;
  UpdateImage();
  if (f_closeCallback) f_closeCallback();
}

}  // namespace Orvane
