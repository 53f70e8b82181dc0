/*
 * Shows one change of characters as an animated card while the gauges of the match bar are closed.
 * On the first tick Load asks for the layout and both seal textures; once they are there it fills
 * the card through ShowCharacter and starts it. From then on OnUpdate moves to the next phase
 * whenever the card's animation has ended, and the last step opens the gauges again and exits.
 */
#include "match/show/CharacterChangeEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

std::string LayoutOf(GameTeam team) {
  return std::string("MenuPrefabs/Effects/effect_game_change_") + (team == Playing().myTeam ? "player" : "enemy");
}
constexpr float CARD_HEIGHT = 48;

}  // namespace

void CharacterChangeEffect::OnAwake() {
  SetName("CharacterChangeEffect");
  Hud().Close(MatchBar::Gauges);
}

void CharacterChangeEffect::OnUpdate() {
  // Has to come before the animation check, since f_card is set only at the end of the loading
  // phase.
  if (GetPhase() == PHASE_LOAD) return Load();
  if (f_card->IsAnimating()) return;
  if (GetPhase() == PHASE_OPEN) {
    // This animation has to end by itself, or the card never closes.
    f_card->PlayAnimation("wait");
    SetPhase(PHASE_WAIT);
  } else if (GetPhase() == PHASE_WAIT) {
    f_card->PlayAnimation("close");
    SetPhase(PHASE_CLOSE);
  } else {
    Hud().Open(MatchBar::Gauges);
    Exit();
  }
}

void CharacterChangeEffect::Load() {
  if (GetPhaseTime() == 0) {
    resourceLoader()->LoadRsPrefab(LayoutOf(f_team), this);
    for (const int32_t ID : {f_outgoingID, f_incomingID}) {
      const CharacterInfo* info = Data::GetCharacterInfo(ID);
      // Asks for the same name and size as ShowCharacter, so the texture set there has been waited
      // for here.
      if (info != nullptr) resourceLoader()->LoadRsTexture(info->figureInfo->GetSealTextureName(Define::TextureSize::X256), this);
    }
    return;
  }
  if (resourceLoader()->IsLoading(this)) return;
  f_card = graphic()->AddMenuSprite(this);
  f_card->SetData(LayoutOf(f_team));
  f_card->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  f_card->SetPosition({0, CARD_HEIGHT, 0});
  ShowCharacter("before", "text_name_before", f_outgoingID);
  ShowCharacter("after", "text_name_after", f_incomingID);
  f_card->PlayAnimation("open");
  SOUND::SE().PLAY(Define::SE::CardTurn);
  SOUND::SE().PLAY(Define::SE::Cheer, 1, 0.5f);
  SetPhase(PHASE_OPEN);
}

void CharacterChangeEffect::ShowCharacter(std::string_view side, std::string_view namePart, int32_t characterID) {
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  // Without data for the character, its side of the card stays as the layout has it.
  if (info == nullptr) return;
  f_card->SetTexture(info->figureInfo->GetSealTextureName(Define::TextureSize::X256), PartAddress("texture_seal", side));
  f_card->SetText(info->fullName, namePart);
}

}  // namespace Orvane
