/*
 * Shows a guide with the text of a given ID and keeps it clear of the opponent's cards. OnAwake()
 * asks for the layout, OnUpdate() builds the sprite once that has arrived and places it anew each
 * time, and Tell() opens or closes the guide.
 */
#include "match/hud/NetworkInformation.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

#include <utility>

namespace Orvane {

void NetworkInformation::OnAwake() {
  GameGuide::OnAwake();
  SetName("NetworkInformation");
  resourceLoader()->LoadRsPrefab(LAYOUT, this);
}

void NetworkInformation::OnUpdate() {
  // The missing sprite is itself the sign that nothing has been built yet, so this runs once.
  if (f_menuSprite == nullptr && !resourceLoader()->IsLoading(this)) {
    f_menuSprite = graphic()->AddMenuSprite(this);
    f_menuSprite->SetData(LAYOUT);
    f_menuSprite->SetDrawPriority(590);
    f_menuSprite->SetRenderLayer(24);
    f_menuSprite->SetExisted(false);
    f_menuSprite->Hide();
  }
  GameGuide::OnUpdate();
  if (f_menuSprite != nullptr) Place();
}

/// While the opponent chooses a move, his cards fill the top of the screen, and below his figure there is nothing to read.
void NetworkInformation::Place() {
  constexpr float RISE = 240;
  const MoveChoice& choice = Playing().game->contests->choice;
  const engine::Ref<Character>& chooser = choice.question().character;
  // A question may have no character, so that is tested before his team is asked.
  const bool low = choice.IsOpen() && chooser && chooser->GetTeam() != WorkArea::GetMyTeam();
  f_menuSprite->SetAttachMode(low ? AttachMode::Bottom : AttachMode::Top);
  f_menuSprite->SetPosition({0, low ? RISE : 0, 0});
}

void NetworkInformation::Tell(std::string_view textID) {
  // The same ID may be told again and again without reopening the guide.
  if (f_textID == textID) return;
  f_textID = textID;
  if (textID.empty()) Close();
  else Open({}, Data::GetText(f_textID, true), false);
}

}  // namespace Orvane
