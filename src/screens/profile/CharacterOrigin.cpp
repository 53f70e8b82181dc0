/*
 * Fills the parts of a sprite that tell a character's origin, and empties or hides those for which
 * there is no data, so one sprite can serve one character after another.
 */
#include "screens/profile/CharacterOrigin.h"

#include "assets/ResourceLoader.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "ui/MenuSprite.h"

namespace Orvane {

void ShowOrigin(MenuSprite& sprite, const CharacterInfo& info, Task* owner) {
  // "Anna Berg" gives "Anna" and "Berg". The second part ends at the next space, so a third word
  // is not shown, and a name without a space leaves the last name empty.
  const size_t space = info.romanName.find(' ');
  const bool two = space != std::string::npos;
  sprite.SetText(info.romanName.substr(0, space), "text_first_name");
  sprite.SetText(two ? info.romanName.substr(space + 1, info.romanName.find(' ', space + 1) - space - 1) : std::string(),
                 "text_last_name");
  // Where it reads as it is written, once is enough.
  sprite.SetText(info.rubyName != info.fullName ? info.rubyName : std::string(), "text_name_ruby");
  // The texture is requested for the owner before it is set; an empty name only hides the part.
  const auto show = [&](const std::string& texture, std::string_view part) {
    sprite.SetShown(!texture.empty(), part);
    if (texture.empty()) return;
    ResourceLoader::GetInstance()->LoadRsTexture(texture, owner);
    sprite.SetTexture(texture, part);
  };
  const AffiliationInfo* club = Data::GetAffiliationInfo(info.affiliationNo);
  sprite.SetText(club != nullptr ? club->name : std::string(), "text_team");
  show(club != nullptr ? IconOf(club->stickerID) : std::string(), "texture_sticker");
  show(Data::GetSeriesTextureName(info.series), "texture_series_logo");
}

}  // namespace Orvane
