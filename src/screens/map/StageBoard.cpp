/*
 * Builds the board of one area and shows on it how far the player has come. `OnUpdate` drives it
 * by phase: `Load` runs over several updates, asks for the files, creates the board and, once the
 * cut pictures are there too, adds squares, lines and cuts. After that the board rests until an
 * effect is played. `f_mapStageInfoList` ties a stage to its square, lines and cut, and the later
 * steps find their entries there. `UpdateStage` shows what is open, and `SetupStageOpen` takes
 * part of that back for the opening effect.
 */
#include "screens/map/StageBoard.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/Light.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/map/MapLayout.h"

#include <set>

namespace Orvane {

using Define::DifficultyLevel;
using Define::Series;
using Define::StageType;
using engine::ToText;

namespace {

constexpr const char* PREFAB_CREASE = "ModelPrefabs/Areas/Commons/area_crease";
constexpr int32_t PRIORITY_CREASE = 10;
constexpr engine::Vector3 SCALE_CREASE{1, 20.24f, 1};

std::string BoardName(const AreaInfo& area) { return "ModelPrefabs/Areas/" + ToText(area.ID) + "/area"; }
std::string BinaryName(const AreaInfo& area) { return "Binaries/Maps/" + ToText(area.ID); }

}  // namespace

StageBoard::StageBoard(AreaInfo& areaInfo, CallbackCreatedBoard callback)
    : f_areaInfo(areaInfo), f_callBackCreatedBoard(std::move(callback)) {}
StageBoard::~StageBoard() = default;

void StageBoard::OnAwake() {
  Board::OnAwake();
  SetName("StageBoard");
  SetPhase(PHASE_LOAD);
}

void StageBoard::OnUpdate() {
  Board::OnUpdate();
  if (GetPhase() == PHASE_LOAD) return Load();
  // While the board is idle, an update ends here.
  if (GetPhase() != PHASE_PLAY_EFFECT) return;
  switch (f_effectType) {
    case EffectType::AreaOpen: return PlayAreaOpen();
    case EffectType::StageOpen: return PlayStageOpen();
    case EffectType::StageUnlcok: return PlayStageUnlock();
    case EffectType::ItemOpen: return PlayItemOpen();
    case EffectType::None: return EndEffect();
  }
}

// Loading

bool StageBoard::HasBackGround() const {
  return !StageProgress::IsEventSeries(f_areaInfo.series) && f_areaInfo.series != Series::StrongEnemy;
}

/// The pictures beside the squares are known only once the layout is there.
void StageBoard::Load() {
  // The first update of the phase asks for the files; the later ones wait until nothing is
  // loading.
  if (GetPhaseTime() == 0) return LoadFiles();
  if (resourceLoader()->IsLoading()) return;
  // The first pass after the wait creates the board, which asks for the cut pictures. The wait
  // above then holds for those as well, and the pass after it goes on below.
  if (!std::exchange(f_loadCut, true)) return CreateBoard();
  // The squares come first, for the three steps after them look up their entries by stage number.
  CreateStages();
  PlaceStages();
  CreateLines();
  CreateCuts();
  // Positions and names have been handed over by now, and nothing below reads the layout.
  f_layout = nullptr;
  // New ways are prepared to open just after a first clear, and on Lv1.
  UpdateStage(Choices().stageFirstCleared && Work().GetDifficultyLevel(f_areaInfo.series) == DifficultyLevel::Lv1);
  SetPhase(PHASE_IDLE);
  // Called when the board is already idle, and taken out first, so that the member is empty while
  // the callback runs.
  std::exchange(f_callBackCreatedBoard, {})();
}

void StageBoard::LoadFiles() {
  ResourceLoader& loader = *resourceLoader();
  loader.LoadRsPrefab({PREFAB_CREASE, BoardName(f_areaInfo)}, this);
  loader.LoadRsPrefab(GetLayoutNames(), this);
  loader.LoadRsBinary(BinaryName(f_areaInfo), this);
  // The same condition as in `CreateBoard`, which needs these two files; the two have to change
  // together.
  if (!HasBackGround()) return;
  loader.LoadRsPrefab(BackGroundName(f_areaInfo), this);
  loader.LoadRsTexture(BoxTextureName(f_areaInfo), this);
}

void StageBoard::CreateBoard() {
  const auto file = resource()->GetRsBinary(BinaryName(f_areaInfo));
  // Without a file the layout is empty: the squares are still created, but nothing places them,
  // and there are neither lines nor cuts.
  f_layout = std::make_unique<MapLayout>(file != nullptr ? MapLayout::Read(file->GetBuffer()) : MapLayout());
  resource()->UnloadRsBinary(BinaryName(f_areaInfo), this);
  if (HasBackGround()) CreateBackGround();
  SetData(BoardName(f_areaInfo));
  model()->SetName("MapBoard");
  model()->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  // The tips that still cover it have a light of their own.
  if (const engine::SceneObject* sun = model()->GetGameObject("light"))
    if (auto* light = sun->GetComponent<engine::Light>()) light->cullingMask &= ~(1u << Define::RENDER_LAYER_FIGUREVIEW);

  f_crease = graphic()->AddSprite(this);
  f_crease->SetData(PREFAB_CREASE);
  f_crease->SetName("MapBoadCrease");
  f_crease->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  f_crease->SetDrawPriority(PRIORITY_CREASE);
  // The model must have its data by now, for the crease hangs on one of its objects.
  f_crease->Hook(model()->GetGameObject("crease"));
  if (f_areaInfo.creaseType == Define::CreaseType::Normal) f_crease->SetScale(SCALE_CREASE, "transform_0");
  else f_crease->Hide();

  // A set, so that a picture used beside several stages is requested once.
  std::set<std::string> pictures;
  for (const MapLayout::Group& group : f_layout->cuts)
    for (const MapLayout::Place& picture : group.places) pictures.insert(GetCutFileName(picture.name));
  for (const std::string& picture : pictures) resourceLoader()->LoadRsPrefab(picture, this);
}

std::string StageBoard::BackGroundName(const AreaInfo& area) { return "ModelPrefabs/Areas/Backgrounds/" + area.modelName; }
std::string StageBoard::BoxTextureName(const AreaInfo& area) { return "Textures/Areas/Boxes/" + area.boxTextureName; }

// Loads nothing itself: prefab and texture have to be requested beforehand under the same names,
// as `LoadFiles` does.
Model* StageBoard::AddBackGround(const AreaInfo& area, Task& owner) {
  Model* table = graphic()->AddModel(&owner);
  table->SetData(BackGroundName(area));
  for (const char* part : {"box_bottom", "box_up"})
    table->SetMaterialPropertyOfTexture("_MainTex", BoxTextureName(area), 0, part);
  return table;
}

void StageBoard::CreateBackGround() {
  f_backGround = AddBackGround(f_areaInfo, *this);
  f_backGround->SetName("MapBackGround");
  f_backGround->SetRenderLayer(Define::RENDER_LAYER_BG);
  // The table as a whole lies on the background layer; its part `transform_object` is then put on
  // the layer of the board.
  f_backGround->SetRenderLayer(Define::RENDER_LAYER_OBJECT, true, "transform_object");
}

void StageBoard::CreateStages() {
  for (const StageInfo* stage : StageProgress::GetStages(f_areaInfo)) {
    const engine::Own<MapBoardStageBase> square = CreateSquare(*stage);
    AddTask(square);
    MapStageInfo& entry = f_mapStageInfoList.emplace_back(stage, square.get());
    // A line starts without a sprite, and keeps none if the layout has no route for it. Whoever
    // uses `sprite` has to ask for null first.
    for (const StageInfo* next : stage->unlockStageInfoList) entry.lineInfoList.push_back({{}, next});
  }
  // Stable, so of two stages with the same number the one created first stays in front, and
  // `FindByNumber` returns that one.
  std::ranges::stable_sort(f_mapStageInfoList, {}, [](const MapStageInfo& entry) { return entry.stageInfo->number; });
}

void StageBoard::PlaceStages() {
  engine::SceneObject* ground = model()->GetGameObject("stage");
  for (const MapLayout::Place& place : f_layout->stages) {
    // The name of a place is a stage number. A place whose stage is not in the list is passed
    // over.
    const auto number = engine::ParseNumber<int32_t>(place.name);
    const MapStageInfo* entry = number ? FindByNumber(*number) : nullptr;
    if (entry == nullptr) continue;
    entry->stageSprite->Hook(ground);
    entry->stageSprite->SetPosition(place.position);
  }
}

void StageBoard::CreateLines() {
  for (const MapLayout::Group& group : f_layout->points) {
    // A name such as `3_4` is the way from stage 3 to stage 4. Without the underscore there is no
    // goal, and the group is skipped.
    const size_t between = group.name.find('_');
    const auto from = engine::ParseNumber<int32_t>(std::string_view(group.name).substr(0, between));
    const auto to = between != std::string::npos ? engine::ParseNumber<int32_t>(std::string_view(group.name).substr(between + 1))
                                                 : std::nullopt;
    MapStageInfo* start = from ? FindByNumber(*from) : nullptr;
    const MapStageInfo* finish = to ? FindByNumber(*to) : nullptr;
    if (start == nullptr || finish == nullptr) continue;
    // The direction counts: `4_3` finds a line only if stage 4 has stage 3 among those it unlocks.
    const auto line = std::ranges::find(start->lineInfoList, finish->stageInfo, &LineInfo::connectStageInfo);
    if (line == start->lineInfoList.end()) continue;
    // Made with as many parts as there are dots, which the loop below then places by the same
    // index.
    line->sprite = AddTask(MakeTask<MapBoardLine>(group.name, static_cast<int32_t>(group.places.size()),
                                                  GetLineType(*start->stageInfo, *finish->stageInfo)));
    for (int32_t i = 0; i < std::ssize(group.places); ++i) {
      const MapLayout::Place& dot = group.places[static_cast<size_t>(i)];
      line->sprite->SetPosition(i, dot.position);
      line->sprite->MapBoardGroup::SetName(i, dot.name);
    }
  }
}

void StageBoard::CreateCuts() {
  engine::SceneObject* ground = model()->GetGameObject("cut");
  for (const MapLayout::Group& group : f_layout->cuts) {
    const auto number = engine::ParseNumber<int32_t>(group.name);
    MapStageInfo* entry = number ? FindByNumber(*number) : nullptr;
    if (entry == nullptr) continue;
    std::vector<std::string> fileNames;
    for (const MapLayout::Place& picture : group.places) fileNames.push_back(GetCutFileName(picture.name));
    // The file names are moved away here, so the loop below counts the places, which stand in the
    // same order.
    entry->cutSprite = AddTask(MakeTask<MapBoardCut>(group.name, std::move(fileNames)));
    entry->cutSprite->SetParentObject(ground);
    for (int32_t i = 0; i < std::ssize(group.places); ++i)
      entry->cutSprite->SetPosition(i, group.places[static_cast<size_t>(i)].position);
  }
}

std::string StageBoard::GetCutFileName(std::string_view name) const {
  return "ModelPrefabs/Areas/" + ToText(f_areaInfo.ID) + "/cut_" + std::string(name);
}

// Squares

StageBoard::MapStageInfo* StageBoard::FindByNumber(int32_t number) {
  const auto entry =
      std::ranges::find(f_mapStageInfoList, number, [](const MapStageInfo& info) { return info.stageInfo->number; });
  // The pointer leads into the list, so it must not be kept while entries are added or sorted.
  return entry != f_mapStageInfoList.end() ? &*entry : nullptr;
}
StageBoard::MapStageInfo* StageBoard::FindByID(int32_t stageID) {
  const auto entry = std::ranges::find(f_mapStageInfoList, stageID, [](const MapStageInfo& info) { return info.stageInfo->ID; });
  return entry != f_mapStageInfoList.end() ? &*entry : nullptr;
}

MapBoardStageBase* StageBoard::GetStageSprite(int32_t stageID) const {
  const MapStageInfo* entry = FindByID(stageID);
  return entry != nullptr ? entry->stageSprite.get() : nullptr;
}
void StageBoard::SetStageStatus(int32_t stageID, ButtonStatus status) {
  if (MapBoardStageBase* stage = GetStageSprite(stageID)) stage->SetButtonStatus(status);
}
engine::Vector3 StageBoard::GetPositionStage(int32_t stageID) const {
  // An unknown stage gives a default vector, which a caller cannot tell from a stage that stands
  // there.
  const MapBoardStageBase* stage = GetStageSprite(stageID);
  return stage != nullptr ? stage->GetPosition() : Vector3{};
}

// What the player has reached

bool StageBoard::IsLineOpen(const MapStageInfo& from, const LineInfo& line) const {
  // In a fully open area this answers before `hide` of the goal is asked about.
  if (StageProgress::IsFullyOpen(f_areaInfo)) return true;
  // Both ends count: the start has to be cleared, the goal released and not hidden.
  if (!StageProgress::IsCleared(*from.stageInfo) || !StageProgress::IsReleased(*line.connectStageInfo) ||
      line.connectStageInfo->hide)
    return false;
  // In `Series1` the line also goes away again once `CleaerdDifficulyLevel` holds for the stage it
  // starts from.
  return f_areaInfo.series != Series::Series1 || !StageProgress::CleaerdDifficulyLevel(*from.stageInfo);
}

void StageBoard::UpdateStage(bool setupStageOpenAnimation) {
  for (const MapStageInfo& entry : f_mapStageInfoList) {
    const StageInfo& stage = *entry.stageInfo;
    if (entry.cutSprite != nullptr) {
      // Stage 0 shows its cut without having been cleared, and `SetupStageOpen` leaves that cut
      // alone too.
      const bool open = StageProgress::IsFullyOpen(f_areaInfo) || stage.number == 0 || StageProgress::IsCleared(stage);
      entry.cutSprite->PlayAnimation(open ? MapBoardCut::AnimationType::Wait : MapBoardCut::AnimationType::Lock);
      if (stage.hide) entry.cutSprite->Hide();
    }
    for (const LineInfo& line : entry.lineInfoList)
      if (line.sprite != nullptr) !stage.hide && IsLineOpen(entry, line) ? line.sprite->Show() : line.sprite->Hide();
    stage.hide ? entry.stageSprite->Hide() : entry.stageSprite->Update(false);
  }
  // Last, because it hides and locks again some of what the loop has just shown.
  if (setupStageOpenAnimation) SetupStageOpen();
}

void StageBoard::SetupLine(LineInfo& line, MapStageInfo& target, bool waits) {
  if (line.sprite != nullptr) line.sprite->Hide();
  if (waits) target.stageSprite->SetOpenAnimation();
  // Both lists grow by one on each call, even when the line has no sprite, so that the same index
  // means a line and the square it leads to.
  f_openStageInfo.lineSpriteList.push_back(line);
  f_openStageInfo.stageSpriteList.push_back(target.stageSprite);
}

void StageBoard::SetupStageOpen() {
  // The record of an earlier opening is replaced first. If the selected stage is not on this
  // board, just its ID is set.
  f_openStageInfo = {.ID = selectedStageID()};
  MapStageInfo* cleared = FindByID(f_openStageInfo.ID);
  if (cleared == nullptr) return;
  const StageInfo& stage = *cleared->stageInfo;
  if (cleared->cutSprite != nullptr && stage.number != 0) {
    f_openStageInfo.cutSprite = cleared->cutSprite;
    // Locked once more although the stage is cleared, so that the effect has something to open.
    cleared->cutSprite->PlayAnimation(MapBoardCut::AnimationType::Lock);
  }
  // Another way has led there before.
  const auto wasOpen = [&](const StageInfo& next) {
    // True if another stage that releases `next` is already cleared. Say stages 3 and 5 both
    // release 7, and 5 has just been cleared: if 3 was cleared earlier, 7 was open before, and its
    // square does not wait.
    return std::ranges::any_of(next.releaseConditionInfos, [&](const StageReleaseConditionInfo& condition) {
      const StageInfo* before =
          condition.releaseStageID != stage.ID ? StageProgress::FindStage(f_areaInfo, condition.releaseStageID) : nullptr;
      return before != nullptr && StageProgress::IsCleared(*before);
    });
  };
  for (LineInfo& line : cleared->lineInfoList) {
    const StageInfo& next = *line.connectStageInfo;
    MapStageInfo* target = FindByID(next.ID);
    // A way takes part if its goal is on the board and released, and neither end is hidden.
    if (target == nullptr || !StageProgress::IsReleased(next) || next.hide || stage.hide) continue;
    // The line is prepared in each of these cases. The square waits for its animation only if it
    // is no item, is unlocked and was not open before.
    SetupLine(line, *target, next.type != StageType::Item && StageProgress::IsUnlocked(next) && !wasOpen(next));
  }
}

}  // namespace Orvane
