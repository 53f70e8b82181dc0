#include "match/hud/NetworkInformation.h"

#include "assets/ResourceLoader.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "ui/MenuSprite.h"

#include <utility>

namespace Orvane {

void NetworkInformation::OnAwake() {
  GameGuide::OnAwake();
  SetName("NetworkInformation");
  resourceLoader()->LoadRsPrefab(LAYOUT, this);
}

void NetworkInformation::OnUpdate() {
  if (f_menuSprite == nullptr && !resourceLoader()->IsLoading(this)) {
    f_menuSprite = graphic()->AddMenuSprite(this);
    f_menuSprite->SetData(LAYOUT);
    f_menuSprite->SetDrawPriority(590);
    f_menuSprite->SetRenderLayer(24);
    f_menuSprite->SetAttachMode(AttachMode::Top);
    f_menuSprite->SetExisted(false);
    f_menuSprite->Hide();
  }
  GameGuide::OnUpdate();
}

void NetworkInformation::Tell(std::string_view textID) {
  if (f_textID == textID) return;
  f_textID = textID;
  if (textID.empty()) Close();
  else Open({}, Data::GetText(f_textID, true), false);
}

}  // namespace Orvane
