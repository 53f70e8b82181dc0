/*
 * Stages a looping scene in which figures stand on animated pedestals. The director looks up the
 * clip's record when it is constructed and, on loading, hands record and figures to a player that
 * it adds as a task. The player makes the pedestals in the order of the record's rows, then hooks
 * each one to its place and the figure to a node of the pedestal, so the pedestals have to exist
 * before the figures are hooked.
 */
#include "match/clips/LineupClip.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Model.h"
#include "masterdata/Data.h"

#include <array>
#include <limits>

namespace Orvane {

namespace {

/// States of a pedestal, by animation type.
constexpr std::array<std::string_view, 4> ANIMATION_NAMES{"win_", "draw_", "lose_", "defeat_"};
// The remainder by START_FRAME_NUM keeps the first frame of a pedestal's animation below 30.
constexpr int32_t START_FRAME_NUM = 30, RANDOM_MAX = std::numeric_limits<int32_t>::max();

}  // namespace

LineupClipDirector::LineupClipDirector(int32_t lineupID, GameTeam team, Figures characterFigureList, CharacterFigure* star,
                                       Define::Direction direction, CallbackMethod onStartCallbackMethod,
                                       CallbackMethod onEndCallbackMethod)
    : BaseClipDirector(lineupID, team, std::move(characterFigureList), direction, std::move(onStartCallbackMethod),
                       std::move(onEndCallbackMethod)),
      f_lineupClipInfo(Data::GetLineupClipInfo(lineupID)) {
  f_selectedCharacterFigure = star;
  if (f_lineupClipInfo != nullptr) SetActorInfos(*f_lineupClipInfo, f_lineupClipInfo->numOfPlayingActors);
}

void LineupClipDirector::OnAwake() {
  BaseClipDirector::OnAwake();
  SetName("LineupClipDirector");
}

void LineupClipDirector::OnLoad() {
  // Without a record there is nothing to give to SetData, so no player is made.
  if (f_lineupClipInfo == nullptr) return;
  auto* player = AddTask(MakeTask<LineupClipPlayer>());
  player->SetData(*f_lineupClipInfo, f_mainCharacterFigureList, f_subCharacterFigureList, f_direction);
  player->SetPlayMode(LineupClipPlayer::PlayMode::Loop);
  player->Load();
  f_clipPlayer = player;
  f_captureWipeEnabled = f_skipEnabled = false;
}

// The player

void LineupClipPlayer::SetData(const LineupClipInfo& lineupClipInfo, const Figures& mainCharacterFigureList,
                               const Figures& subCharacterFigureList, Define::Direction direction) {
  // Only the address is kept, so the record has to outlive the player.
  f_lineupClipInfo = &lineupClipInfo;
  f_shownLinework = f_playedSkipSE = false;
  f_direction = direction;
  const std::string number = engine::ToText(lineupClipInfo.fileID);
  f_prefabNameRootEffect = "SpritePrefabs/Effects/Lineups/effect_game_lineup_" + number;
  f_timelineName = "Timelines/Games/Lineups/timeline_lineup_" + number;
  f_prefabNameSubSprite = "SpritePrefabs/Effects/Lineups/effect_game_lineup_player";
  f_mainCharacterFigureList = mainCharacterFigureList;
  f_subCharacterFigureList = subCharacterFigureList;
}

void LineupClipPlayer::CreatePlayCamera() {
  BaseClipPlayer::CreatePlayCamera();
  // HookCharacters puts figures and pedestals on this layer; a camera without it would not show
  // them.
  if (f_camera != nullptr) f_camera->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
}

void LineupClipPlayer::CreateLight() {
  f_light = graphic()->AddLight(this);
  f_light->SetLightType(Light::LightType::Directional);
  // Cut down to one layer, the light falls on figures and pedestals and leaves the other layers as
  // they are.
  f_light->ClearRenderLayer();
  f_light->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  f_light->SetIntensity(1.1f);
  f_light->SetRotation({78, -104, 0});
  f_light->Hide();
}

/// The pedestals move, each from another moment on.
void LineupClipPlayer::CreateSubSprite() {
  std::string_view kind;
  // Ends with the shorter list: 11 figures and 5 actor rows make 5 pedestals.
  for (size_t i = 0; i < f_mainCharacterFigureList.size() && i < f_lineupClipInfo->clipActorInfoList.size(); ++i) {
    Model* pedestal = graphic()->AddModel(this);
    pedestal->SetData(f_prefabNameSubSprite);
    const auto& actor = static_cast<const LineupClipInfo::LineupClipActorInfo&>(*f_lineupClipInfo->clipActorInfoList[i]);
    // A type outside the table keeps the kind of the pedestal before it, since kind lives outside
    // the loop: types 0, 3, 9 give win, defeat, defeat.
    if (actor.animationType >= 0 && actor.animationType < std::ssize(ANIMATION_NAMES))
      kind = ANIMATION_NAMES[static_cast<size_t>(actor.animationType)];
    // -1 asks for a pose by chance: a draw of 23 leaves 23 % 7 = 2, which for type 0 plays
    // "win_2".
    const int32_t number = actor.animationNo != -1 ? actor.animationNo : Random::NextInt(RANDOM_MAX, 0) % ANIMATION_NUM;
    pedestal->PlayAnimation(std::string(kind) + engine::ToText(number), Random::NextInt(RANDOM_MAX, 0) % START_FRAME_NUM, true);
    f_clipSubModels.emplace_back(pedestal);
  }
}

void LineupClipPlayer::HookCharacters() {
  EachActor(true, [this](int32_t row, Define::ActorType type, int32_t number) {
    CharacterFigure* figure = FigureOf(type, number);
    if (figure == nullptr) return;
    engine::SceneObject* place = HookCharacter(*figure, type, number, row, Define::RENDER_LAYER_FIGUREVIEW);
    // Pedestals were added row by row, so the row is also their index; a row beyond the last one
    // has none.
    Model* pedestal = row < std::ssize(f_clipSubModels) ? f_clipSubModels[static_cast<size_t>(row)].get() : nullptr;
    if (place == nullptr || pedestal == nullptr) return;
    pedestal->Hook(place);
    pedestal->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
    // The figure moves from its place onto the pedestal's node and follows its motion. Without
    // that node it stays where HookCharacter has put it.
    if (engine::SceneObject* stand = pedestal->GetGameObject("null_player")) figure->Hook(stand);
  });
}

void LineupClipPlayer::OnPlayTimeline() { f_light->Show(); }

}  // namespace Orvane
