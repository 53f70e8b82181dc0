// The team on its stand: who stands where, what they stand on, and two who change places.
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Colliders.h"
#include "engine/Numbers.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Home.h"
#include "match/hud/PitchProjection.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "screens/character/FigureView.h"
#include "screens/diorama/Diorama.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using TouchStatus = TouchPanel::TouchStatus;

namespace {

/// One for each size of the body.
constexpr std::array<engine::Vector3, 4> ShadowScales{{{0.8f, 1, 0.8f}, {0.9f, 1, 0.9f}, {0.95f, 1, 0.95f}, {1, 1, 1}}};
/// A figure throws less shadow the higher it is.
constexpr float SHADOW_FADE = 0.075f;
/// What a finger reaches: three-dimensional things, characters, and figures that are looked at.
constexpr uint32_t TOUCH_LAYERS =
    1u << Define::RENDER_LAYER_3D | 1u << Define::RENDER_LAYER_CHARACTER | 1u << Define::RENDER_LAYER_FIGUREVIEW;
/// A finger that has gone further has pulled, however slowly.
constexpr float TAP_SLIP = 40;
// WalkFigures counts from 0 up to and including this number, so a swap takes 13 calls.
constexpr int32_t TIME_SWAP_MOVE = 12;
constexpr float SWAP_HOP = 12;

}  // namespace

// Places

void Diorama::CreatePlaces() {
  const auto addModel = [this](std::string_view name) {
    Model* model = graphic()->AddModel(this);
    model->SetData(name);
    model->SetRenderLayer(Define::RENDER_LAYER_BG);
    return model;
  };
  // The marks give the camera its edges, while the layout model below is read for the places of
  // the figures. The camera gets the marks as soon as they have their data.
  f_marksModel = addModel("ModelPrefabs/Homes/Commons/home_camera_position");
  f_layoutModel = addModel("ModelPrefabs/Homes/Commons/home_root_player");
  f_camera->SetLimits(f_marksModel);
  f_grid = graphic()->AddSprite(this);
  f_grid->SetData("SpritePrefabs/Effects/Homes/effect_home_grid");
  f_grid->SetRenderLayer(Define::RENDER_LAYER_BG);
  f_grid->Hide();

  for (int32_t i = 0; i < FIGURE_MAX; ++i) {
    // The layout model has to have a part of this name for each number below FIGURE_MAX.
    const std::string part = "null_figure_" + engine::ToText(i);
    const Vector3 scale = f_layoutModel->GetScale(part);
    engine::SceneObject* pivot = CreateGameObject("CharacterPivot", this);
    // The pivot is lifted by 2 in the scale of its place, so a scale of 0.5 lifts it by 1.
    // SetFigurePosition gives the figure an offset of -2 in return; change one and the other has
    // to follow.
    pivot->SetLocalPosition(f_layoutModel->GetPosition(part) + Vector3{0, 2 * scale.y, 0});
    pivot->SetLocalEulerAngles(f_layoutModel->GetRotation(part));
    pivot->SetLocalScale(scale);
    // The collider belongs to the place and not to the figure, so an empty place can be tapped as
    // well, and a swap need not move it. Its height of 10 around 3 reaches from -2 to 8, which
    // begins where the lift of the pivot began.
    auto* collider = pivot->AddComponent<engine::CapsuleCollider>();
    collider->center = {0, 3, 0};
    collider->radius = 4;
    collider->height = 10;
    f_places[static_cast<size_t>(i)] = {pivot, collider};

    Sprite* shadow = graphic()->AddSprite(this);
    shadow->SetData("ModelPrefabs/Homes/Commons/home_player_shadow");
    shadow->SetRenderLayer(Define::RENDER_LAYER_BG);
    shadow->Hide();
    // Shadows are numbered like the figures, not like the places: shadow 2 goes with figure 2
    // wherever that one stands.
    f_shadowSprites[static_cast<size_t>(i)] = shadow;
  }
}

int32_t Diorama::FindTouchedPlace() const {
  const Vector3 point = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen);
  // A menu sprite under the finger takes the touch, even with a figure behind it.
  if (graphic()->IsHitMenuSprite({point.x, point.y})) return -1;
  const engine::RaycastHit hit = engine::physics::Raycast(f_camera->ScreenPositionToRay(point), TOUCH_LAYERS);
  const auto place = std::ranges::find_if(f_places, [&](const Place& each) { return hit && each.collider == hit.collider; });
  return place != f_places.end() ? static_cast<int32_t>(place - f_places.begin()) : -1;
}

// Gives the place where a finger came down and went up again without pulling, or -1. It has to run
// while taps are unwelcome too, because that is when it forgets a touch that has begun.
int32_t Diorama::FindTappedPlace(bool free) {
  const TouchPanel& panel = *input()->touchPanel();
  const TouchStatus status = panel.GetTouchStatus();
  if (status == TouchStatus::Began) f_touchedPlace = FindTouchedPlace();
  // This follows the look at Began, so a touch that starts while taps are not free is dropped in
  // the same tick. A pinch drops it for good, even if one finger stays.
  if (!free || input()->IsPinching()) f_touchedPlace = -1;
  if (status != TouchStatus::Ended) return -1;
  constexpr auto VIEW = TouchPanel::PositionType::View;
  // The place is cleared with the end of the touch, whatever comes of it, so it can't count for
  // the next one.
  const int32_t place = std::exchange(f_touchedPlace, -1);
  const bool pulled = Vector3::Distance(panel.GetBeganTouchPosition(VIEW), panel.GetEndedTouchPosition(VIEW)) > TAP_SLIP;
  // The finger must leave the place on which it came down. A distance of exactly 40 is still a
  // tap, and two misses give -1 like a pull.
  return !pulled && place == FindTouchedPlace() ? place : -1;
}

// Figures

bool Diorama::HasMember(int32_t figureNo) const {
  // A place in the team counts as taken if the player has the character, not merely because an ID
  // is entered.
  return Work().serverSaveData->GetCharacterEntity(f_teamEntity->memberIDs[figureNo]) != nullptr;
}

bool Diorama::IsTeamEmpty(const TeamEntity* team) {
  // Unlike HasMember this looks at the IDs alone, and no team at all counts as empty.
  return team == nullptr || std::ranges::all_of(team->memberIDs, [](int32_t ID) { return ID == -1; });
}

void Diorama::LoadRsTextureOfTeamMember() {
  for (const int32_t ID : f_teamEntity->memberIDs)
    if (const CharacterInfo* info = Data::GetCharacterInfo(ID))
      resourceLoader()->LoadRsTexture(info->figureInfo->GetSealTextureName(Define::TextureSize::X256), this);
}

// The names come from the team that is current at the time of the call. It must therefore run
// before f_teamEntity changes, or the textures of the old team are missed.
void Diorama::UnloadRsTextureOfTeamMember() {
  for (const int32_t ID : f_teamEntity->memberIDs)
    if (const CharacterInfo* info = Data::GetCharacterInfo(ID))
      resource()->UnloadRsTexture(info->figureInfo->GetSealTextureName(Define::TextureSize::X256), this);
}

void Diorama::ChangeFigure() {
  auto& positions = f_teamEntity->homePositionIndexs;
  // The list holds one figure number per place, and a number can't stand in two places. Two zeros
  // at the start thus mean that no order was stored, and the list becomes 0, 1, 2 and so on, in
  // the team itself.
  if (positions[0] == 0 && positions[1] == 0) {
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) positions[i] = i;
  }
  // The order has to be complete before the figures are made, as SetFigureOnLayout looks up their
  // places in it.
  for (int32_t i = 0; i < FIGURE_MAX; ++i) f_swapFigureNos[static_cast<size_t>(i)] = positions[i];
  for (int32_t i = 0; i < FIGURE_MAX; ++i) ChangeFigure(i);
  ChangeTitleMainCharacter(*f_teamEntity);
  // A team without figures is complete at once; otherwise OnFigureSet asks again as the figures
  // arrive.
  ShowPhotoButton(IsFigureSetAll());
}

void Diorama::ChangeFigure(int32_t figureNo) {
  engine::Ref<CharacterFigure>& figure = f_figures[static_cast<size_t>(figureNo)];
  // The reference is emptied before the old figure goes. If that one still reports that it has
  // loaded, OnFigureSet no longer finds it.
  if (figure != nullptr) std::exchange(figure, nullptr)->Exit();
  SetFigureShown(figureNo, false);
  const CharacterInfo* info = Data::GetCharacterInfo(f_teamEntity->memberIDs[figureNo]);
  // An empty slot keeps a null figure and a hidden shadow, which the other methods accept as a
  // normal state.
  if (info == nullptr || !HasMember(figureNo)) return;
  figure = AddTask(MakeTask<CharacterFigure>());
  figure->SetLoadPriority(LOAD_PRIORITY_LOWER);
  figure->SetTeamColor({30, 160, 255});
  figure->SetRenderLayer(Define::RENDER_LAYER_BG);
  figure->SetRarity(Work().serverSaveData->GetCharacterEntity(info->ID)->rarity());
  figure->SetData(info->figureInfo, CharacterFigure::PoseCategory::Default, 0, CharacterFigure::PedestalType::Standard,
                  CharacterFigure::CallbackMethodLoadEnded::Weak(this, [this](CharacterFigure* loaded) { OnFigureSet(loaded); }));
  // It stays out of sight until OnFigureSet has put it in its place with the right size.
  figure->Hide();
  SetFigureOnLayout(figureNo);
}

void Diorama::OnFigureSet(CharacterFigure* characterFigure) {
  // The search is by pointer, so a figure that was replaced while loading is not shown. The photo
  // button is worked out anew in either case.
  const auto figure = std::ranges::find(f_figures, characterFigure, [](const auto& each) { return each.get(); });
  if (figure != f_figures.end()) {
    const auto figureNo = static_cast<int32_t>(figure - f_figures.begin());
    // Loading gives it its own size.
    SetFigureOnLayout(figureNo);
    SetFigureShown(figureNo, true);
  }
  ShowPhotoButton(IsFigureSetAll());
}

bool Diorama::IsFigureSetAll() const {
  // Empty slots count as ready; otherwise a team with a gap could never be photographed.
  return std::ranges::all_of(f_figures, [](const auto& figure) { return figure == nullptr || figure->IsReady(); });
}

void Diorama::ChangeFigureWithRarityChange() {
  for (int32_t i = 0; i < FIGURE_MAX; ++i) {
    const CharacterFigure* figure = f_figures[static_cast<size_t>(i)];
    // HasMember keeps the entity below from being null. Just the figures whose rarity differs are
    // loaded again, and the order of the places stays as it is.
    if (figure != nullptr && HasMember(i) &&
        figure->GetRarity() != Work().serverSaveData->GetCharacterEntity(f_teamEntity->memberIDs[i])->rarity())
      ChangeFigure(i);
  }
}

void Diorama::SetFigureShown(int32_t figureNo, bool shown) {
  const auto no = static_cast<size_t>(figureNo);
  if (CharacterFigure* figure = f_figures[no]) shown ? figure->Show() : figure->Hide();
  // The shadow follows even where there is no figure, which is how ChangeFigure hides the one of
  // an emptied slot.
  f_shadowSprites[no]->SetShown(shown);
}

void Diorama::SetFigureOnLayout(int32_t figureNo) {
  // The list leads from place to figure, so the way back is a search. With 2, 0, 1 in it, figure 0
  // stands on place 1.
  const auto place = std::ranges::find(f_swapFigureNos, figureNo);
  CharacterFigure* figure = f_figures[static_cast<size_t>(figureNo)];
  if (place == f_swapFigureNos.end() || figure == nullptr) return;
  const engine::SceneObject& pivot = *f_places[static_cast<size_t>(place - f_swapFigureNos.begin())].pivot;
  SetFigurePosition(figureNo, pivot.position());
  figure->SetRotation(pivot.localEulerAngles());
  figure->SetScale(pivot.localScale());
}

void Diorama::SetFigurePosition(int32_t figureNo, const Vector3& position) {
  CharacterFigure* figure = f_figures[static_cast<size_t>(figureNo)];
  if (figure == nullptr) return;
  figure->SetPosition(position);
  figure->SetPositionOffset({0, -2, 0});
  Sprite& shadow = *f_shadowSprites[static_cast<size_t>(figureNo)];
  const CharacterSizeInfo* size = figure->GetCharacterFigureInfo()->sizeInfo;
  // Without a size the second scale is used, and the clamp keeps other values within the four that
  // there are.
  const int32_t type = size != nullptr ? +size->type : 1;
  // The shadow stays on the ground at height 0 while its figure hops.
  shadow.SetPosition({position.x, 0, position.z});
  shadow.SetScale(ShadowScales[static_cast<size_t>(Mathf::Clamp(type, 0, 3))]);
  // At a height of 2 the alpha is 0.85. At 14, the top of a hop from there, the sum is -0.05,
  // which is held at 0.
  shadow.SetAlpha(Mathf::Max(0, 1 - SHADOW_FADE * position.y));
}

/// The story from which most of the team comes has its hero in the middle of the title.
void Diorama::ChangeTitleMainCharacter(const TeamEntity& team) {
  constexpr int32_t SERIES_OF_A_STORY = 3;
  std::array<int32_t, 3> counts{};
  for (const auto& ID : team.memberIDs) {
    const CharacterInfo* info = Data::GetCharacterInfo(ID);
    // Characters outside the nine series are left out, which also keeps the index within the three
    // counts.
    if (info == nullptr || info->series < Define::Series::Series1 || info->series > Define::Series::Series9) continue;
    // Three series in a row make one story: the fifth gives (5 - 1) / 3 = 1, the middle count.
    ++counts[static_cast<size_t>((+info->series - +Define::Series::Series1) / SERIES_OF_A_STORY)];
  }
  // On a tie the earlier story wins, and a team that nobody counts for gives 0.
  const auto hero = static_cast<int32_t>(std::ranges::max_element(counts) - counts.begin());
  // The save is written when the hero differs from the stored one, not on each change of team.
  if (std::exchange(Work().localSaveData->title.centerCharacterNo, hero) != hero) Work().localSaveData->Save(true);
}

void Diorama::ChangeTeam(int32_t teamNo) {
  ServerSaveData& player = *Work().serverSaveData;
  const int64_t now = Work().GetUnixTime();
  f_selectedTeamNo = teamNo;
  // The team has to be current before the scenery changes below, as both changes compare with it
  // and write to it. The figures are not touched here; that is left to ChangeFigure.
  f_teamEntity = player.teamDictionary[teamNo];
  f_returningFigureNo = -1;
  // The other teams are measured against this time. If it is 100, a date of 150 is cleared and one
  // of 90 stays.
  f_teamEntity->selectedHomeDate = now;
  // A clock that was set back must not keep an older choice alive.
  for (const auto& [no, team] : player.teamDictionary)
    if (no != teamNo && team->selectedHomeDate > now) team->selectedHomeDate = 0;
  ChangeHomeBg(f_teamEntity->bgID);
  ChangeDiorama(f_teamEntity->dioramaID);
}

// A touched figure

bool Diorama::UpdateFigureSelect(int32_t tappedPlace) {
  if (tappedPlace == -1 || !f_camera->IsFigureSelectable() || !f_enableTouchCharacter) return false;
  // A tap names a place; who stands there now is known from the list of swaps.
  const int32_t figureNo = f_swapFigureNos[static_cast<size_t>(tappedPlace)];
  if (!IsFigureReady(figureNo)) return false;
  f_returningFigureNo = -1;
  OpenFigureView(figureNo);
  return true;
}

bool Diorama::IsFigureReady(int32_t figureNo) const {
  const CharacterFigure* figure = f_figures[static_cast<size_t>(figureNo)];
  // Being loaded is not enough: the figure must also have been in its phase for POSE_TIME before
  // the view may take it over.
  return figure != nullptr && figure->IsReady() && figure->GetPhaseTime() >= FigureView::POSE_TIME;
}

void Diorama::OpenFigureView(int32_t figureNo) {
  SOUND::SE().PLAY(Define::SE::Touches);
  // KillFigureView relies on this number to put the right figure back.
  f_selectedFigureNo = figureNo;
  ChangeMode(Mode::FigureView);
  ShowBase();
  f_shadowSprites[static_cast<size_t>(figureNo)]->Hide();
  // The view works on the very figure of the stand, by reference, so the figure must exist and
  // must not be replaced while the view is open.
  f_figureView = AddTask(MakeTask<FigureView>(*f_figures[static_cast<size_t>(figureNo)]));
  f_figureView->IgnoreHitSprite();
  Screens().figureView = f_figureView;
  // No layout opens here, after which the header would answer again.
  SetHeaderAnswers(true);
}

void Diorama::KillFigureView() {
  // It may be called when no view is open; then nothing changes.
  if (f_figureView == nullptr) return;
  // The view gives the figure back before it goes. Place, size and shadow are then set again from
  // the layout.
  f_figureView->RestoreFigure();
  std::exchange(f_figureView, nullptr)->Exit();
  Screens().figureView = nullptr;
  HideBase();
  SetFigureOnLayout(f_selectedFigureNo);
  SetFigureShown(f_selectedFigureNo, true);
}

// Stand and background

void Diorama::UpdateOwned() {
  // What the player owns is matched with the master data, and an ID without an entry there is left
  // out of the choice.
  const ServerSaveData& player = *Work().serverSaveData;
  std::vector<DioramaScenery::Item> stands, backgrounds;
  for (const auto& [ID, owned] : player.dioramaDictionary)
    if (const DioramaInfo* info = Data::GetDioramaInfo(ID)) stands.push_back({ID, info->sort, info->filename, info->text});
  for (const auto& [ID, owned] : player.homeBackGroundDictionary)
    if (const HomeBgInfo* info = Data::GetHomeBgInfo(ID))
      backgrounds.push_back({ID, info->sort, info->filename, info->text, info->BGMCueID});
  f_stand.SetItems(std::move(stands));
  f_background.SetItems(std::move(backgrounds));
}

DioramaScenery* Diorama::SceneryOfMode() {
  // In the other modes there is nothing to choose from, so callers have to expect null.
  return f_mode == Mode::DioramaSelect ? &f_stand : f_mode == Mode::HomeBgSelect ? &f_background : nullptr;
}

void Diorama::ChangeDiorama(int32_t dioramaID) {
  const DioramaScenery::Item* shown = f_stand.Change(dioramaID);
  // The scenery may show something other than what was asked for, or nothing. The team keeps the
  // ID just when it is really shown and new, so a change of team that brings back the stored ID
  // records nothing.
  if (shown == nullptr || shown->ID != dioramaID || f_teamEntity->dioramaID == dioramaID) return;
  f_teamEntity->dioramaID = dioramaID;
  RecordManager::RecordChangedDiorama();
}

void Diorama::ChangeHomeBg(int32_t homeBgID) {
  const DioramaScenery::Item* shown = f_background.Change(homeBgID);
  // The same rule as for the stand: what is shown in place of the wish is not stored.
  if (shown == nullptr || shown->ID != homeBgID || f_teamEntity->bgID == homeBgID) return;
  f_teamEntity->bgID = homeBgID;
  RecordManager::RecordChangedHomeBG();
}

void Diorama::PlayBGMBySelectedHomeBg() const {
  if (const DioramaScenery::Item* background = f_background.selected()) SOUND::BGM().PLAY(background->BGMCueID, 2);
}

void Diorama::UpdateScenery() {
  // When the stand reports a change, the sharp middle and the grid have to move to the new model,
  // as they were set by the old one.
  if (f_stand.Update()) {
    f_camera->FocusOn(*f_stand.model());
    f_grid->SetPosition(f_stand.model()->GetPositionByAbsolute("null_grid"));
  }
  // Update stands first in the condition, so it runs in every mode. While a background is being
  // chosen, the music is not started from here.
  if (f_background.Update() && f_mode != Mode::HomeBgSelect) PlayBGMBySelectedHomeBg();
}

// Two change places

void Diorama::InitFigureSwap() {
  InformationBar& bar = *Work().informationBar;
  bar.Reset();
  bar.SetMessage(Data::GetText("TEAM_INFORMATION_HOME_POSITIONCHANGE", true));
  bar.Open();
  f_grid->Show();
  // Both places are open again, and a time of -1 means that nobody is walking. This is the start
  // of the mode, and also the state after a cancelled or finished swap.
  f_swapTargetPositionNos = {-1, -1};
  f_figureMoveTime = -1;
  f_cursor->Hide();
}

void Diorama::UpdateFigureSwap() {
  // The tap is asked for before the walk returns. A finger that comes down during the walk is thus
  // forgotten and can't choose a place when it ends.
  const int32_t tapped = FindTappedPlace(CanMenuTouch() && f_figureMoveTime < 0);
  if (f_figureMoveTime >= 0) return WalkFigures();
  if (tapped != -1) ChoosePlace(tapped);
}

void Diorama::ChoosePlace(int32_t place) {
  if (IsTeamEmpty(f_teamEntity.get())) {
    SOUND::SE().PLAY(Define::SE::Error);
    return;
  }
  // A place is free if the figure number listed for it has no member behind it.
  const auto isFree = [this](int32_t each) { return !HasMember(f_swapFigureNos[static_cast<size_t>(each)]); };
  auto& [first, second] = f_swapTargetPositionNos;
  // The first tap marks a place, which may be a free one, and waits for the second.
  if (first == -1) {
    first = place;
    SOUND::SE().PLAY(Define::SE::Touches);
    Work().informationBar->SetMessage(Data::GetText("TEAM_INFORMATION_HOME_SELECTPOSITION", true));
    // The point lies 11 above the pivot in the scale of the place, so the cursor is higher over
    // larger figures.
    const Vector3 head = f_places[static_cast<size_t>(place)].pivot->TransformPoint({0, 11, 0});
    if (const auto position = ToMenuPosition(head)) f_cursor->SetPositionByAbsolute(*position);
    return f_cursor->Show();
  }
  // The same place twice, or two free ones, would change nothing, so the choice starts over. One
  // free place is enough for a move.
  if (place == first || (isFree(place) && isFree(first))) {
    SOUND::SE().PLAY(Define::SE::Cancel);
    return InitFigureSwap();
  }
  second = place;
  SOUND::SE().PLAY(Define::SE::Touches);
  StartFigureSwap();
}

void Diorama::StartFigureSwap() {
  const auto [first, second] = f_swapTargetPositionNos;
  Work().informationBar->Close();
  f_cursor->Hide();
  // The order is changed before anyone walks. From here on the list says where the figures are
  // going, and WalkFigures reads it that way.
  std::swap(f_swapFigureNos[static_cast<size_t>(first)], f_swapFigureNos[static_cast<size_t>(second)]);
  // The team gets the whole new order, which ChangeFigure reads when the figures are made again.
  for (int32_t i = 0; i < FIGURE_MAX; ++i) f_teamEntity->homePositionIndexs[i] = f_swapFigureNos[static_cast<size_t>(i)];
  RecordManager::RecordChangedFigurePosition();
  // Buttons and touches stay locked until WalkFigures has finished, so the order can't change
  // under two walking figures.
  DisableAllButton();
  DisableMenuTouch();
  f_figureMoveTime = 0;
}

/// The one who was chosen first hops over the other.
void Diorama::WalkFigures() {
  const auto first = static_cast<size_t>(f_swapTargetPositionNos[0]), second = static_cast<size_t>(f_swapTargetPositionNos[1]);
  const Vector3 from = f_places[first].pivot->position(), to = f_places[second].pivot->position();
  const float passed = static_cast<float>(f_figureMoveTime) / TIME_SWAP_MOVE;
  // The list is already swapped, so the figure listed at the second place is the one chosen first.
  // The sine takes degrees: after 6 of 12 steps it is that of 90, and the hop is at its full 12.
  SetFigurePosition(f_swapFigureNos[second], from + (to - from) * passed + Vector3{0, Mathf::Sin(180 * passed) * SWAP_HOP, 0});
  // If one of the places is free, SetFigurePosition finds no figure there and does nothing, so the
  // other walks alone.
  SetFigurePosition(f_swapFigureNos[first], to + (from - to) * passed);
  // The comparison uses the count before it is raised. The step with 12 still runs, and there both
  // figures have arrived.
  if (f_figureMoveTime++ < TIME_SWAP_MOVE) return;
  // On the way just the position has changed; the turn and scale of the new place are taken on
  // here.
  for (const size_t place : {first, second}) SetFigureOnLayout(f_swapFigureNos[place]);
  InitFigureSwap();
  EnableMenuTouch();
  EnableAllButton();
}

}  // namespace Orvane
