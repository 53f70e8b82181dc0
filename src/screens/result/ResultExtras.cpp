/*
 * Shows what a character says after a league match, and the dialog for a present. The talk sets up
 * a panel and a hidden balloon, opens, and then asks Talks() in each tick until it says yes, which
 * brings up the balloon. RivalResult answers later than its base: it first waits, lets the gauge
 * run down and rests, and the count of that rest also ends its IsBusy. SendPresentDialog stands
 * apart from them; it picks a picture and opens.
 */
#include "screens/result/ResultExtras.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "masterdata/Characters.h"
#include "masterdata/Figures.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Define::GameResult;

namespace {
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_result_ranking_boss",
                                        "MenuPrefabs/Effects/effect_figureget_balloon_talk_normal"};
constexpr int32_t TIME_TALK = 5;
// The rivals' power goes down in so many steps, after a moment, and trembles from the first one on.
constexpr int32_t STEP_NUM = 16, TIME_WAIT = 10, TIME_SHAKE = 20;
constexpr float SHAKE_WIDTH = 8;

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
  f_panel->Hide("gauge");
  Open();
}

void ResultRivalTalk::OnOpen(int32_t groupNo) {
  FrontSubScreen::OnOpen(groupNo);
  f_panel->PlayAnimation(f_gameResult == GameResult::Win ? "win" : f_gameResult == GameResult::Draw ? "draw" : "lose");
}

void ResultRivalTalk::OnUpdate() {
  FrontSubScreen::OnUpdate();
  // Talks() is asked last, so its counters start once the panel is open and stand still when the
  // balloon is up.
  if (!IsOpened() || f_balloon->IsShown() || !Talks()) return;
  f_balloon->Show();
  f_balloon->PlayAnimation(ANIMATION_NAME_OPEN);
}

bool ResultRivalTalk::Talks() { return ++f_time >= TIME_TALK && !f_panel->IsAnimating(); }

void ResultRivalTalk::OnScreenTapped(const engine::Vector3& touchPosition) {
  SOUND::SE().PLAY(Define::SE::Select);
  Leave(0);
}

// The rivals

namespace {
StageInfo::RivalTextType TextOf(GameResult gameResult) {
  using enum StageInfo::RivalTextType;
  return gameResult == GameResult::Win ? Win : gameResult == GameResult::Draw ? Draw : Lose;
}
}  // namespace

RivalResult::RivalResult(const StageInfo& stage, GameResult gameResult, const RivalPower& power)
    : ResultRivalTalk(*stage.enemyTeamInfo->captainInfo, gameResult, stage.rivalTexts[TextOf(gameResult)]), f_power(power),
      f_shownPower(power.before) {}

void RivalResult::OnAwake() {
  ResultRivalTalk::OnAwake();
  SetName("RivalResult");
  // The bar leads on.
  ChangeMenuType(MenuType::SubScreen);
  DisableBase();
}

void RivalResult::OnMenuSpriteSet() {
  ResultRivalTalk::OnMenuSpriteSet();
  // The base hides the gauge, so it can be shown only after the base has run.
  f_panel->Show("gauge");
  ShowPower();
}

void RivalResult::ShowPower() {
  const auto rate = [this](int32_t power) {
    return f_power.max < 1 ? 0 : static_cast<float>(power) / static_cast<float>(f_power.max);
  };
  f_panel->SetText(engine::FormatText("{0:N0}/{1:N0}", f_shownPower, f_power.max), "text_boss_gp");
  f_panel->SetSliderValue(rate(f_shownPower), "slider_base");
  // One slider follows the shown power, the other never goes above what is left, and the gap
  // between them is what is still to fall. With 800 before, 480 left and a max of 1000 they start
  // at 0.8 and 0.48.
  f_panel->SetSliderValue(rate(std::min(f_shownPower, f_power.left)), "slider");
}

void RivalResult::Shake() {
  const float width = f_hitTime < TIME_SHAKE ? SHAKE_WIDTH : 0;
  // Sideways it turns every tick, up and down every second one: (8, 4), (-8, 4), (8, -4), (-8,
  // -4). At a hit time of 20 the width is 0 and the gauge is set back in place, which is why
  // Talks() still calls it then.
  f_panel->SetPositionOffset({f_hitTime % 2 == 0 ? width : -width, f_hitTime % 4 < 2 ? width / 2 : -width / 2, 0}, "gauge");
}

bool RivalResult::Talks() {
  if (f_panel->IsAnimating() || ++f_waitTime <= TIME_WAIT) return false;
  if (f_power.left < f_power.before && f_hitTime <= TIME_SHAKE) {
    if (f_hitTime == 0) SOUND::SE().PLAY(Define::SE::BallIsKicked03);
    Shake();
    ++f_hitTime;
  }
  // Also true from the start when nothing was lost; then only the rest of 8 ticks follows the
  // wait.
  if (f_shownPower <= f_power.left) return ++f_restTime >= TIME_REST;
  // A fall from 800 to 480 takes 20 a tick, 16 ticks in all. A loss of 10 would divide to 0, so at
  // least 1 goes, and the outer max stops a last uneven step at what is left.
  f_shownPower = std::max(f_shownPower - std::max((f_power.before - f_power.left) / STEP_NUM, 1), f_power.left);
  ShowPower();
  return false;
}

// Presents

SendPresentDialog::SendPresentDialog(Type type) : Dialog(PRESENT), f_type(type) {}

void SendPresentDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetImage(f_type == Type::Rare ? "car_1" : "car_0", "item_car");
  Open();
}

}  // namespace Orvane
