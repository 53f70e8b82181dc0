/*
 * Shows the own team's manager with a portrait and a shouted line, flashes over the team's face
 * icons, and then removes itself. The phases run in order: Load requests the files and builds the
 * sprites, Yell waits for the cue in the panel's opening animation, Close plays the closing
 * animations, and a last wait ends the task. Cheer sets f_heard, which IsHeard reports to the
 * outside; that happens without a manager too. The sprites are found by their position in
 * f_sprites, so the order of creation matters.
 */
#include "match/show/ManagerEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Staff.h"
#include "match/hud/GameFooter.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "player/Reward.h"
#include "player/strength/TeamParam.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view PANEL = "MenuPrefabs/Effects/effect_halftime_manager", CARD = "MenuPrefabs/Systems/child_manager_card",
                           FLASH = "MenuPrefabs/Effects/effect_halftime_flash",
                           GUIDE = "MenuPrefabs/Systems/guide_information_bar";
constexpr int32_t CARD_PRIORITY = 500, GUIDE_PRIORITY = 510;

std::string FaceOf(const ManagerInfo& manager) { return "Textures/Managers/" + manager.textureName; }
// A texture name of "m01" gives "Textures/Managers/m01" for the card and
// "Textures/Managers/m01_full" for the panel.
std::string PortraitOf(const ManagerInfo& manager) { return FaceOf(manager) + "_full"; }
const TeamParam& OwnTeam() { return *Playing().game->GetTeamParam(WorkArea::GetMyTeam()); }

}  // namespace

void ManagerEffect::OnAwake() {
  SetName("ManagerEffect");
  f_managerInfo = Data::GetManagerInfo(OwnTeam().teamEntity->managerID);
  // The record that stands for no manager is treated like a missing one, so Load needs a single
  // null test.
  if (f_managerInfo != nullptr && f_managerInfo->ID == Define::NO_MANAGER_ID) f_managerInfo = nullptr;
  // Meanwhile the player can only have the match played.
  GameFooter& footer = *Playing().gameFooter;
  // The order counts: the buttons are switched off first, then Auto is allowed again.
  footer.DisableButton();
  footer.EnableButton(GameFooter::ButtonType::Auto);
  footer.Open(GameFooter::MenuType::Face, 0, true);
}

void ManagerEffect::OnDestroy() {
  // The footer may already be gone when this task is destroyed, for example if the match is taken
  // down first.
  if (Playing().gameFooter) Playing().gameFooter->EnableCharacterCardButtonAll();
}

void ManagerEffect::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: return Load();
    case PHASE_YELL: return Yell();
    case PHASE_CLOSE: return Close();
    default:
      // PHASE_EXIT ends up here and holds the task until its phase time reaches 30.
      if (GetPhaseTime() >= EXIT_TIME) Exit();
  }
}

void ManagerEffect::Load() {
  if (f_managerInfo == nullptr) {
    // Without a manager there are no sprites, so this just sets f_heard, silently, before the task
    // leaves. Whoever polls IsHeard is not kept waiting.
    Cheer();
    return Exit();
  }
  const std::string sticker = IconOf(OwnTeam().stickerID);
  // The files are requested once, at phase time 0, under this task as owner; later updates ask
  // whether that owner still has something loading.
  if (GetPhaseTime() == 0) {
    resourceLoader()->LoadRsPrefab({PANEL, CARD, FLASH, GUIDE}, this);
    resourceLoader()->LoadRsTexture({FaceOf(*f_managerInfo), PortraitOf(*f_managerInfo)}, this);
    if (!sticker.empty()) resourceLoader()->LoadRsTexture(sticker, this);
  } else if (!resourceLoader()->IsLoading(this)) {
    CreateSprites();
    // Has to follow CreateSprites, which fills f_sprites. An empty name means no sticker, and the
    // panel keeps what its layout shows.
    if (!sticker.empty()) f_sprites[MENU_BASE]->SetTexture(sticker, "texture_sticker");
    SetPhase(PHASE_YELL);
  }
}

void ManagerEffect::CreateSprites() {
  // The order must match the Sprite enum: panel 0, card 1, guide 2. Flash appends its sprites
  // behind them, from index 3 on.
  for (const std::string_view layout : {PANEL, CARD, GUIDE}) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    sprite->SetData(layout);
    sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
    f_sprites.emplace_back(sprite);
  }
  MenuSprite &panel = *f_sprites[MENU_BASE], &card = *f_sprites[MENU_MANAGER], &guide = *f_sprites[MENU_INFORMATION];
  panel.SetText(f_managerInfo->yell, "text_manager_serif");
  panel.SetText(Data::GetText("GAME_HALF_TIME_RECOVERY", true), "text_manager_effect");
  panel.SetText(f_managerInfo->name, "text_manager");
  panel.SetTexture(PortraitOf(*f_managerInfo), {"manager", "manager_t"});
  guide.SetAttachMode(AttachMode::Bottom);
  guide.SetPositionByRatio({0, 50});
  guide.SetDrawPriority(GUIDE_PRIORITY);
  guide.SetText(Data::GetText("GAME_HALF_TIME_RECOVERY", true), "text_guide");
  guide.PlayAnimation("open");
  for (const std::string_view part : {"cursor", "selected"}) card.Hide(part);
  card.SetDrawPriority(CARD_PRIORITY);
  card.Hook(panel.GetGameObject("null_card"));
  card.SetTexture(FaceOf(*f_managerInfo), "texture_manager");
  card.SetText(f_managerInfo->name, "text_name");
  panel.PlayAnimation("open");
  Flash();
}

/// Over the face of each member below the pitch.
void ManagerEffect::Flash() {
  const MenuSprite* faces = Playing().gameFooter->GetFaceIconMenuSprite();
  if (faces == nullptr) return;
  const size_t members = Playing().charactersOf(WorkArea::GetMyTeam()).size();
  // The hook objects are numbered from 1: a team of three uses "null_team_effect_1" to
  // "null_team_effect_3".
  for (size_t i = 1; i <= members; ++i) {
    MenuSprite* flash = graphic()->AddMenuSprite(this);
    flash->SetData(FLASH);
    flash->SetRenderLayer(Define::RENDER_LAYER_UI);
    flash->SetPosition({0, 0, -10});
    flash->Hook(faces->GetGameObject("null_team_effect_" + engine::ToText(static_cast<int32_t>(i))));
    flash->PlayAnimation("open");
    f_sprites.emplace_back(flash);
  }
}

/// The panel's cue is the moment of the yell.
void ManagerEffect::Yell() {
  const MenuSprite& panel = *f_sprites[MENU_BASE];
  // The end of the animation also counts as the yell, so f_heard gets set even if no cue is seen
  // on the way.
  const bool ended = !panel.IsAnimatingByName("open");
  if (ended || panel.GetAnimationReceiveParam() != -1) Cheer();
  if (ended) SetPhase(PHASE_CLOSE);
}

void ManagerEffect::Cheer() {
  // The exchange lets the first call through and stops later ones. Yell can call this on many
  // updates in a row, and the sound must not start again each time.
  if (std::exchange(f_heard, true)) return;
  if (f_sprites.empty()) return;
  SOUND::SE().PLAY(Define::SE::MinigameBonusC);
  f_sprites[MENU_BASE]->Show("balloon");
}

void ManagerEffect::Close() {
  // The closing animations start on the first update of the phase; the test for their end belongs
  // to later updates, when the panel is already playing "close".
  if (GetPhaseTime() == 0) {
    SOUND::BGM().STOP(0);
    for (const auto& sprite : f_sprites) sprite->PlayAnimation("close");
    Hud().Close(MatchBar::Gauges);
  } else if (!f_sprites[MENU_BASE]->IsAnimating()) {
    SetPhase(PHASE_EXIT);
  }
}

}  // namespace Orvane
