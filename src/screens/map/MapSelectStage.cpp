// Who stands at the lower edge of the map: those of whom an event tells, or the rival whom nobody has beaten.
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Areas.h"
#include "screens/map/MapBalloon.h"
#include "script/story/Puppet.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Define::Series;
using engine::ToText;

namespace {
// The puppets start with this priority. On PickUp boards CreatePuppets then spreads them over its
// multiples.
constexpr int32_t PRIORITY_PUPPET = 10;
/// From where the buttons for near and far stand elsewhere, to above whoever stands there and what he says.
constexpr float ABOVE_STAGE = 160, ABOVE_BALLOONS = 300;
}

// The first three layouts are always there, in the order of header, info and scale. Stage layouts
// come after them, from SPRITE_STAGE on, and depend on the series alone, even for an event.
std::vector<std::string> MapSelect::GetLayouts() const {
  const Series series = f_areaInfo.series;
  const std::string ID = ToText(f_areaInfo.ID);
  std::vector<std::string> layouts{f_event                         ? "MenuPrefabs/Subs/sub_teamstory_top_banner"
                                   : series == Series::StrongEnemy ? "MenuPrefabs/Subs/sub_strong_enemy_header"
                                                                   : "MenuPrefabs/Subs/sub_trekkal_header",
                                   "MenuPrefabs/Subs/sub_trekkal_buttons", "MenuPrefabs/Subs/sub_common_zoom"};
  if (series == Series::PickUp) layouts.push_back("MenuPrefabs/Subs/sub_teamstory_top_stage");
  if (series == Series::StrongEnemy) layouts.push_back("MenuPrefabs/Events/sub_strong_enemy_top_stage_" + ID);
  if (series == Series::Collabo)
    layouts.insert(layouts.end(),
                   {"MenuPrefabs/Events/sub_collabo_top_stage_l_" + ID, "MenuPrefabs/Events/sub_collabo_top_stage_r_" + ID});
  return layouts;
}

void MapSelect::SetStage() {
  // Most series bring no stage layout. Then the zoom buttons keep their place and no puppets are
  // made.
  if (f_sprites.size() <= SPRITE_STAGE) return;
  // Two stage sprites mean a left and a right half, the left one first, as GetLayouts lists them.
  const bool sides = f_sprites.size() > SPRITE_STAGE + 1;
  for (size_t i = SPRITE_STAGE; i < f_sprites.size(); ++i) {
    MenuSprite& stage = *f_sprites[i];
    stage.SetName("MapStage");
    stage.SetRenderLayer(Define::RENDER_LAYER_UI);
    stage.SetAttachMode(!sides ? AttachMode::Bottom : i == SPRITE_STAGE ? AttachMode::LeftBottom : AttachMode::RightBottom);
  }
  // The buttons for near and far make room.
  f_sprites[SPRITE_SCALE]->SetPosition({0, f_areaInfo.series == Series::PickUp ? ABOVE_BALLOONS : ABOVE_STAGE, 0});
  CreatePuppets();
}

void MapSelect::CreatePuppets() {
  const bool sides = f_areaInfo.series == Series::Collabo;
  if (!sides && f_areaInfo.series != Series::PickUp) return;
  // The place numbers the puppet, its priority and its anchor alike, so both lists must be equally
  // long. A puppet without info is skipped, and those after it keep their own anchors.
  for (size_t place = 0; place < f_areaInfo.puppetIDs.size(); ++place) {
    if (Puppet::FindInfo(f_areaInfo.puppetIDs[place]) == nullptr) continue;
    Puppet* puppet = AddTask(MakeTask<Puppet>(f_areaInfo.puppetIDs[place], Define::RENDER_LAYER_UI, PRIORITY_PUPPET, true));
    // With two halves the even places stand on the left and the odd ones on the right:
    // null_stickpuppet_2 is looked for in the left sprite.
    MenuSprite& stage = *f_sprites[SPRITE_STAGE + (sides ? place % 2 : 0)];
    puppet->Hook(stage.GetGameObject("null_stickpuppet_" + ToText(place)), true);
    f_teamStoryPuppetInfoList.push_back({puppet, f_areaInfo.puppetPriorities[place]});
  }
  if (sides) return;
  // Sorts a copy, because the balloon gets the list in the order of places. The highest priority
  // is drawn first, at the back: priorities 3, 1 and 2 get draw priorities 10, 30 and 20. Equal
  // ones keep their order.
  std::vector<TeamStoryPuppetInfo> rows = f_teamStoryPuppetInfoList;
  std::ranges::stable_sort(rows, std::greater(), &TeamStoryPuppetInfo::priority);
  for (int32_t i = 0; i < std::ssize(rows); ++i) rows[static_cast<size_t>(i)].puppet->SetDrawPriority(PRIORITY_PUPPET * (i + 1));
  f_balloon = AddTask(MakeTask<Balloon>(f_areaInfo.ID, f_teamStoryPuppetInfoList));
  // The balloon stays silent until OpenExtras plays it.
  f_balloon->Stop();
}

}  // namespace Orvane
