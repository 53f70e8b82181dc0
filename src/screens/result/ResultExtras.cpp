#include "screens/result/ResultExtras.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "masterdata/Characters.h"
#include "masterdata/Figures.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::GameResult;

namespace {
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_result_ranking_boss", "MenuPrefabs/Effects/effect_figureget_balloon_talk_normal"};
constexpr int32_t TIME_TALK = 5;

constinit const DialogLook PRESENT{.name = "SendPresentDialog",
                                   .objectName = "Dialog",
                                   .layout = "MenuPrefabs/Dialogs/dialog_gift_get",
                                   .title = {},
                                   .message = {},
                                   .openSound = Define::SE::MinigameBonusA};
}  // namespace

void ResultRivalTalk::OnAwake() {
  FrontSubScreen::OnAwake();
  SetName("ResultRivalDisp");
  DisableButtonAtOpened();
}

void ResultRivalTalk::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  resourceLoader()->LoadRsTexture(f_characterInfo.figureInfo->GetThumbnailTextureName(Define::TextureSize::X512), this);
}

void ResultRivalTalk::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(LAYOUTS);
  f_panel = sprites[0];
  f_balloon = sprites[1];
  f_panel->SetTexture(f_characterInfo.figureInfo->GetThumbnailTextureName(Define::TextureSize::X512), "texture_boss");
  f_balloon->Hook(f_panel->GetGameObject("null_balloon"));
  f_balloon->SetDrawPriority(100);
  f_balloon->SetText(f_characterInfo.formalName(), "text_name_center");
  f_balloon->SetText(f_text, "text_talk_center");
  f_balloon->Hide();
  Open();
}

void ResultRivalTalk::OnOpen(int32_t groupNo) {
  FrontSubScreen::OnOpen(groupNo);
  f_panel->PlayAnimation(f_gameResult == GameResult::Win ? "win" : f_gameResult == GameResult::Draw ? "draw" : "lose");
}

void ResultRivalTalk::OnUpdate() {
  FrontSubScreen::OnUpdate();
  if (!IsOpened() || f_balloon->IsShown() || ++f_time < TIME_TALK || f_panel->IsAnimating()) return;
  f_balloon->Show();
  f_balloon->PlayAnimation(ANIMATION_NAME_OPEN);
}

void ResultRivalTalk::OnScreenTouchEnded(const engine::Vector3& touchPosition) {
  if (!CanMenuTouch()) return;
  SOUND::SE().PLAY(Define::SE::Select);
  Leave(0);
}

SendPresentDialog::SendPresentDialog(Type type) : Dialog(PRESENT), f_type(type) {}

void SendPresentDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetImage(f_type == Type::Rare ? "car_1" : "car_0", "item_car");
  Open();
}

}  // namespace Orvane
