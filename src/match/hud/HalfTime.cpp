/*
 * Runs the half-time screen as a chain of phases: load the layouts, play the opening clip, wait,
 * play the closing clip. OnUpdate calls the method of the current phase, which moves on by
 * SetPhase or, at the end, leaves by Exit. In opening and closing, a phase time of 0 marks the
 * update that starts the clips; later ones only watch the base sprite's clip.
 */
#include "match/hud/HalfTime.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/hud/ScorePanel.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "rules/GameInfo.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view HEADER = "MenuPrefabs/Subs/sub_common_title_header";

/// Nobody is asked in a network battle.
bool IsNetworkBattle() { return Work().gameInfo->stageInfo()->IsNetworkBattle(); }
// In auto mode nobody is expected to press the button either.
bool ClosesByItself() { return IsNetworkBattle() || Playing().autoModeEnabled; }

}  // namespace

void HalfTime::OnAwake() {
  SetName("HalfTime");
  resourceLoader()->LoadRsPrefab({ScorePanel::LAYOUT, HEADER, ScorePanel::ROW}, this);
  SetPhase(PHASE_LOAD);
}

void HalfTime::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: return Load();
    case PHASE_OPEN: return OpenPanel();
    case PHASE_WAIT: return Wait();
    default: return ClosePanel();
  }
}

void HalfTime::Load() {
  // The sprites below take their data from these prefabs, so the phase is held until they are
  // there.
  if (resourceLoader()->IsLoading(this)) return;
  for (const Sprite sprite : {MENU_BASE, MENU_HEADER}) {
    f_sprites[sprite] = graphic()->AddMenuSprite(this);
    f_sprites[sprite]->SetData(sprite == MENU_BASE ? ScorePanel::LAYOUT : HEADER);
    f_sprites[sprite]->SetRenderLayer(8);
  }
  f_sprites[MENU_HEADER]->SetAttachMode(AttachMode::Top);
  f_sprites[MENU_HEADER]->SetText(Data::GetText("GAME_HALF_TIME", true), "text_subtitle");
  f_sprites[MENU_BASE]->SetPosition({0, display()->GetRangeArea().y * 0.375f, 0});
  ScorePanel::Fill(*f_sprites[MENU_BASE], *this);
  SetPhase(PHASE_OPEN);
}

void HalfTime::OpenPanel() {
  Footer* footer = Work().footer;
  if (GetPhaseTime() == 0) {
    SOUND::BGM().PLAY(Define::BGM::HalfTime, 2, true);
    if (!ClosesByItself()) {
      footer->SetButtonLabel(Footer::Button::Center, Data::GetText("GAME_HALF_TIME_NEXT", true));
      footer->Open(Footer::Button::Center, 0, true, false);
      footer->Open();
    }
    for (const auto& sprite : f_sprites) sprite->PlayAnimation("open");
  } else if (!f_sprites[MENU_BASE]->IsAnimating()) {
    footer->EnableAllButton();
    SetPhase(PHASE_WAIT);
  }
}

void HalfTime::Wait() {
  Footer* footer = Work().footer;
  // The time has to pass 29, so with ticks of one the first update that gets through has phase
  // time 30. With a player to ask, only the button counts, however long it takes.
  if (ClosesByItself() ? GetPhaseTime() <= AUTO_CLOSE_TIME : !footer->IsButtonDecided(Footer::Button::Center)) return;
  footer->DisableAllButton();
  SetPhase(PHASE_CLOSE);
}

void HalfTime::ClosePanel() {
  if (GetPhaseTime() == 0) {
    for (const auto& sprite : f_sprites) sprite->PlayAnimation("close");
    if (!IsNetworkBattle()) Work().footer->Close();
  } else if (!f_sprites[MENU_BASE]->IsAnimating()) {
    Exit();
  }
}

}  // namespace Orvane
