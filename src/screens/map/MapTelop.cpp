/*
 * Shows one announcement over the map, such as an area opened or cleared, and reports back when it
 * is gone. The type given at construction picks layout, textures and sounds. OnLoad requests the
 * files, OnMenuSpriteSet puts them on the sprite and opens it, and OnOpen starts the sound.
 * Ordinary announcements leave in OnOpened; gates play their own animation and are watched tick by
 * tick until it ends. Either way the callback runs in OnDestroy.
 */
#include "screens/map/MapTelop.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

namespace Orvane {

using engine::ToText;

namespace {

// The table below is read with the value of Type as index, so its order must follow that enum, and
// a new type needs an entry of its own.
struct Look {
  std::string_view name, layout;
};
/// One for each type; "{0}" is the area.
constexpr std::array<Look, 9> LOOKS{{{"MapTelopSeriesClear", "MenuPrefabs/Effects/effect_area_telop_clear_complete"},
                                     {"MapTelopAreaOpen", "MenuPrefabs/Effects/effect_area_telop_open"},
                                     {"MapTelopAreaClear", "MenuPrefabs/Effects/effect_area_telop_clear"},
                                     {"MapTelopTeamStoryStart", "MenuPrefabs/Events/effect_event_telop_"},
                                     {"MapTelopTeamStoryClear", "MenuPrefabs/Effects/effect_area_telop_clear_team_story"},
                                     {"MapTelopStrongEnemyStart", "MenuPrefabs/Effects/effect_strong_enemy_wipe_0"},
                                     {"MapTelopStrongEnemyAreaClear", "MenuPrefabs/Effects/effect_area_telop_clear_strong_enemy"},
                                     {"TrainingGroundTelop", "MenuPrefabs/Effects/effect_traning_ground_wipe_0"},
                                     {"TrainingGroundTelop", "MenuPrefabs/Effects/effect_training_ground_telop_clear"}}};
constexpr std::string_view ANIMATION_NAME_WIPE = "animation_0";
// Numbers that the animation sends at certain moments. OnRecievedAnimationParam reads 0 and 1 for
// gates and 100 for the start of a team story.
constexpr int32_t PARAM_TEAM_STORY_START = 100, PARAM_STRONG_ENEMY_0 = 0, PARAM_STRONG_ENEMY_1 = 1;
constexpr int32_t TIME_WIPE = 5;
constexpr float POSITION_Y_EVENT_NO_DIFFICULTY = 80;

}  // namespace

// An areaID of 0 or less leaves the area null, for announcements that belong to none. Whoever uses
// f_areaInfo has to test it.
MapTelop::MapTelop(Type type, int32_t areaID, CallbackMethodPlayEnded callBackPlayEnded)
    : f_type(type), f_areaInfo(areaID > 0 ? Data::GetAreaInfo(areaID) : nullptr),
      f_callBackPlayEnded(std::move(callBackPlayEnded)) {}

void MapTelop::OnAwake() {
  Menu::OnAwake();
  SetName("MapTelop");
}

std::string MapTelop::LayoutName() const {
  std::string name(LOOKS[static_cast<size_t>(+f_type)].layout);
  // This layout is made for each event: area 12 loads effect_event_telop_12.
  if (f_type == Type::TeamStoryStart && f_areaInfo != nullptr) name += ToText(f_areaInfo->ID);
  return name;
}

// Pairs of sprite part and texture. OnLoad and OnMenuSpriteSet both ask here, so that exactly the
// loaded textures are set. Types without an entry, and those without an area, need nothing beyond
// their layout.
std::vector<std::pair<std::string_view, std::string>> MapTelop::Textures() const {
  if (f_areaInfo == nullptr) return {};
  const std::string ID = ToText(f_areaInfo->ID);
  // Called only by the types that show an emblem, so the others never look up the sticker.
  const auto emblem = [&] { return IconOf(f_areaInfo->stickerID); };
  switch (f_type) {
    case Type::SeriesClear: {
      const SeriesInfo* series = Data::GetSeriesInfo(f_areaInfo->seriesID);
      return {{"texture_series", series != nullptr ? "Textures/Series/" + series->fileName : ""},
              {"texture_logo", Data::GetSeriesTextureName(f_areaInfo->series)}};
    }
    case Type::AreaClear: return {{"texture_emblem", emblem()}, {"texture_emblem_shadow", emblem()}};
    case Type::TeamStoryAreaClear: return {{"texture_team_story", "Textures/TeamStorys/" + ID + "/telop_team_story_logo"}};
    case Type::StrongEnemyStart: return {{"texture_logo", "Textures/StrongEnemy/" + ID + "/telop_strong_enemy_logo"}};
    case Type::StrongEnemyAreaClear: return {{"texture_emblem", emblem()}};
    default: return {};
  }
}

void MapTelop::OnLoad() {
  resourceLoader()->LoadRsPrefab(LayoutName(), this);
  for (const auto& [part, texture] : Textures()) resourceLoader()->LoadRsTexture(texture, this);
}

void MapTelop::OnMenuSpriteSet() {
  f_sprite = SetData(LayoutName());
  f_sprite->SetName(LOOKS[static_cast<size_t>(+f_type)].name);
  for (const auto& [part, texture] : Textures()) f_sprite->SetTexture(texture, part);
  if (f_type == Type::AreaClear && f_areaInfo != nullptr) f_sprite->SetText(f_areaInfo->name, "text_area");
  if (f_type == Type::AreaClear || f_type == Type::TeamStoryAreaClear) ShowDifficulty();
  if (f_type == Type::TeamStoryStart) f_sprite->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  if (IsGate()) {
    // Gates lie one layer above the dialogs, and so above the start of a team story too.
    f_sprite->SetRenderLayer(Define::RENDER_LAYER_DIALOG + 1);
    f_sprite->SetDrawPriority(110);
  }
  if (f_type == Type::TeamStoryStart || IsGate())
    f_sprite->SetAnimationParamReceivedCallback(
        engine::Delegate<void(int32_t)>::Weak(this, [this](int32_t param) { OnRecievedAnimationParam(param); }));
  // Must come last: opening starts the animation, and its numbers would be lost if the callback
  // were not yet set.
  Open();
}

void MapTelop::ShowDifficulty() {
  const bool without = f_areaInfo == nullptr || f_areaInfo->series == Define::Series::EventNoDifficulty;
  f_sprite->SetShown(!without, "difficltylevel_t");
  // Without a difficulty to show, the sprite is moved to fill the room.
  if (without) return f_sprite->SetPosition({0, POSITION_Y_EVENT_NO_DIFFICULTY, 0});
  // The parts count from 1, the levels from 0: a level of value 0 takes difficltylevel_1_leaf and
  // difficltylevel_1_logo.
  const std::string level = "difficltylevel_" + ToText(+Work().GetDifficultyLevel(f_areaInfo->series) + 1);
  for (const char* leaf : {"leaf_l", "leaf_r"}) f_sprite->SetImage(level + "_leaf", leaf);
  f_sprite->SetImage(level + "_logo", "logo");
}

void MapTelop::OnOpen(int32_t groupNo) {
  // Gates pass by Menu::OnOpen and play the wipe themselves. After TIME_WIPE ticks the black wipes
  // beneath are taken away, and from the next tick on UpdateAnimation waits for the end.
  if (IsGate()) {
    f_sprite->PlayAnimation(ANIMATION_NAME_WIPE);
    EntryTimerEvent([this] { CloseWipe(); }, TIME_WIPE);
    EntryTimerEvent([this] { UpdateAnimation(); }, 1);
    return;
  }
  Menu::OnOpen(groupNo);
  switch (f_type) {
    case Type::SeriesClear: SOUND::JINGLE().PLAY(Define::Jingle::JingleClearMap); break;
    case Type::AreaOpen: SOUND::SE().PLAY(Define::SE::AreaOpenTelop); break;
    case Type::TeamStoryStart:
      // The master volume is kept here and given back in OnOpened.
      f_volume = SOUND::BGM().VOLUME_MASTER_GET();
      SOUND::BGM().STOP();
      break;
    default: SOUND::JINGLE().PLAY(Define::Jingle::StoryMapClear); break;
  }
}

void MapTelop::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  // A gate leaves through UpdateAnimation, when its animation is over, not here.
  if (IsGate()) return;
  if (f_type == Type::TeamStoryStart) SOUND::BGM().VOLUME_MASTER_SET(f_volume);
  Exit();
}

void MapTelop::OnDestroy() {
  Menu::OnDestroy();
  // The member is emptied before the call, so the callback cannot run a second time through it.
  std::exchange(f_callBackPlayEnded, {})();
}

void MapTelop::OnRecievedAnimationParam(int32_t param) {
  if (IsGate()) {
    // Nobody waits behind the gate of a training ground.
    if (param == PARAM_STRONG_ENEMY_1 && f_type == Type::StrongEnemyStart) SOUND::SE().PLAY(Define::SE::Rivalry);
    if (param == PARAM_STRONG_ENEMY_0) SOUND::SE().PLAY(Define::SE::AreaOpenGate);
  } else if (param == PARAM_TEAM_STORY_START && f_areaInfo != nullptr) {
    // A negative jingleID means that the area has no jingle of its own; 0 and above are played as
    // they are.
    SOUND::JINGLE().PLAY(f_areaInfo->jingleID < 0 ? +Define::Jingle::Eyecatch10 : f_areaInfo->jingleID);
  }
}

void MapTelop::CloseWipe() {
  // Either wipe may be missing. Both are cleared at once, since the gate covers the screen in
  // their stead.
  for (Wipe* wipe : {Work().wipe.get(), Work().homeWipe.get()})
    if (wipe != nullptr) wipe->FadeIn(Wipe::PlayTime::Moment);
}
void MapTelop::UpdateAnimation() {
  // Asks again every tick by setting a new timer, until the animation has stopped; then no timer
  // is set and the telop leaves.
  if (!f_sprite->IsAnimating()) return Exit();
  EntryTimerEvent([this] { UpdateAnimation(); }, 1);
}

}  // namespace Orvane
