// What lies over the board: the panels with their buttons, and who may be touched when.
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "player/CharacterEntity.h"
#include "player/LocalSaveData.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/records/MissionChecker.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/home/NewsBanner.h"
#include "screens/map/AreaSelect.h"
#include "screens/map/MapBalloon.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::DifficultyLevel;
using Define::MapProgress;

namespace {

// Matched by name in both OnButtonDecided and OnButtonDecidedEnd. It stays out of WAYS because the
// reward opens over the panels, without closing them first.
constexpr std::string_view BUTTON_REWARD = "button_simple";
// The header is drawn above the info panel. A badge of 99 still shows its number; from 100 on it
// shows the text for too many.
constexpr int32_t PRIORITY_HEADER = 30, PRIORITY_INFO = 20, BADGE_MAX = 99;
/// Ticks in which everybody finds his place.
constexpr int32_t TIME_BEFORE_TALK = 60;
// The place in this list is the numeric value of the difficulty level, as UpdateDifficultySprite
// compares the two. Keep the order in step with DifficultyLevel.
constexpr std::array DIFFICULTY_PARTS{"base_easy", "base_nomal", "base_hard"};

/// Buttons that lead away from the board, once the panels have gone.
constexpr std::pair<std::string_view, MapSelect::ChildMenuType> WAYS[] = {{"button_series", MapSelect::ChildMenuType::SeriesSelect},
                                                                          {"button_area", MapSelect::ChildMenuType::AreaSelect},
                                                                          {"button_mission", MapSelect::ChildMenuType::Mission},
                                                                          {"button_provisional_contract", MapSelect::ChildMenuType::ProvisionalContract}};
// The pointer leads into the constant table, so it stays valid for good. Null means that the
// button leads nowhere away from the board.
const auto* FindWay(std::string_view button) {
  const auto* way = std::ranges::find(WAYS, button, &std::pair<std::string_view, MapSelect::ChildMenuType>::first);
  return way != std::end(WAYS) ? way : nullptr;
}

/// How many rewards wait there.
void ShowMissionBadge(MenuSprite& head, int32_t waiting) {
  // With nothing waiting the badge is hidden, and the text set below is simply not seen.
  head.SetShown(waiting > 0, "notice");
  head.SetText(waiting > BADGE_MAX ? Data::GetText("MAP_TEAM_STROY_MISSION_BADGE_MAX", true) : engine::ToText(waiting),
               {"text_value", "notice"});
}

std::string_view GuideImage(bool completed) { return completed ? "guide_mini_complete" : "guide_mini_clear"; }

}  // namespace

// The texture must suit the part that OnMenuSpriteSet puts it into: the banner for events and
// strong enemies, the series logo for the rest. Both places test the same condition, so change
// them together.
std::string MapSelect::GetHeaderTexture() const {
  return f_event || f_areaInfo.series == Define::Series::StrongEnemy
             ? "Textures/" + f_areaInfo.bannerTextureNames[AreaInfo::BannerType::Record]
             : "Textures/Series/Logos/" + f_areaInfo.headerImage;
}

// Fills the panels once their layouts are there. The sprites must be stored first, since every
// later step reaches them through f_sprites by index.
void MapSelect::OnMenuSpriteSet() {
  SubScreen::OnMenuSpriteSet();
  // The sprites come in the order of GetLayouts, and the SPRITE_ constants count on that order.
  f_sprites = SetData(GetLayouts(), 0, 1);
  // What the three panels have in common. They differ in priority, in the screen edge they cling
  // to and in the sound of their buttons.
  const auto place = [](MenuSprite& sprite, std::string_view name, int32_t priority, AttachMode anchor, Define::SE sound) {
    sprite.SetName(name);
    sprite.SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
    sprite.SetDrawPriority(priority);
    sprite.SetAttachMode(anchor);
    sprite.SetButtonSound(+sound, ButtonStatus::Decided);
  };
  MenuSprite &header = *f_sprites[SPRITE_HEADER], &info = *f_sprites[SPRITE_INFO], &scale = *f_sprites[SPRITE_SCALE];
  place(header, "MapHeader", PRIORITY_HEADER, AttachMode::Top, Define::SE::Select);
  place(info, "MapInfo", PRIORITY_INFO, AttachMode::RightTop, Define::SE::Set);
  place(scale, "MapScale", PRIORITY_INFO, AttachMode::RightBottom, Define::SE::Cancel);

  // The opposite of the condition in GetHeaderTexture. Only story boards have the area's name, its
  // number, the guide and the banner filled in here.
  const bool story = !f_event && f_areaInfo.series != Define::Series::StrongEnemy;
  header.SetTexture(GetHeaderTexture(), story ? "texture_series" : "texture_banner");
  UpdateHead();
  if (story) {
    header.SetText(f_areaInfo.name, "text_area");
    // Elsewhere the list has stories to be told again.
    header.SetShown(f_areaInfo.series != Define::Series::Tutorial || AreaSelect::GetPlaces(f_areaInfo.seriesID).size() > 1,
                    "button_area");
    header.SetNumberValue(f_areaInfo.sort, AlignmentType::Center, true, "number_area");
    UpdateGuide();
    if (f_banner != nullptr) f_banner->Hook(header.GetGameObject("null_banner"));
  }
  if (f_areaInfo.series == Define::Series::Tutorial) info.Hide("button_swiching");
  else UpdateStageInfoSprite();
  UpdateDifficultySprite();
  // The button shows only while FindTrialCharacter finds somebody. Its place was settled just
  // before, in UpdateDifficultySprite.
  info.SetShown(FindTrialCharacter() != -1, "button_provisional_contract");
  SetScaleSprite(scale);
  // This moves the zoom panel upwards if a stage layout was loaded, so the panels must have been
  // placed by now.
  SetStage();
  Idle();
}

// Looks only at the first contract listed for this area. The answer is -1 without a contract,
// without an entity for its character, or when that entity has no positive
// provisionalContractEventID.
int32_t MapSelect::FindTrialCharacter() const {
  const auto& contracts = Data::GetProvisionalContractInfoList();
  const auto contract = std::ranges::find(contracts, f_areaInfo.ID, &ProvisionalContractInfo::areaID);
  if (contract == contracts.end()) return -1;
  const auto character = Work().serverSaveData->GetCharacterEntity((*contract)->characterID);
  return character != nullptr && character->provisionalContractEventID > 0 ? (*contract)->characterID : -1;
}

// Goes once through the event missions and gathers three things: the share achieved for the
// slider, the rewards not yet taken for the badge, and the mission with the highest sortNum, whose
// item becomes the reward on show.
void MapSelect::UpdateEvent() {
  MenuSprite& head = *f_sprites[SPRITE_HEADER];
  const auto& reached = Work().serverSaveData->eventMissionDictionaey;
  const MissionInfo* last = nullptr;
  int32_t num = 0, achieved = 0;
  int32_t waiting = 0;
  bool received = false;
  // The checker runs before the count, so that missions fulfilled just now are meant to be in it.
  if (Work().missionChecker) Work().missionChecker->CheckMission();
  for (const MissionInfo* mission : Data::GetMissionInfoList(DataMissionType::Event, true, 0)) {
    // On PickUp boards missions of this type are passed over entirely: they count neither for the
    // share nor for the badge, and their item is never the one on show.
    const bool sum =
        f_areaInfo.series == Define::Series::PickUp && mission->type == Define::MissionType::AllSpecifiedMissionCleared;
    if (mission->eventID != f_areaInfo.ID || sum) continue;
    const auto* progress = reached.Find(mission->ID);
    // Achieved without a clearDate means that the reward still waits; with a clearDate it was
    // taken. A mission without an entry is neither.
    const bool done = progress != nullptr && (*progress)->achieved, taken = done && (*progress)->clearDate > 0;
    ++num;
    if (done) ++achieved;
    waiting += done && !taken;
    // Everything above counts for each mission, what follows only for the last in order. On equal
    // sortNum the earlier one in the list stays.
    if (last != nullptr && last->sortNum >= mission->sortNum) continue;
    last = mission;
    received = taken;
  }
  // No missions give 0 instead of a division by zero. The percentage is cut, not rounded: 3 of 8
  // is 0.375 and shows as 37.
  const float rate = num > 0 ? static_cast<float>(achieved) / static_cast<float>(num) : 0;
  head.SetSliderValue(rate, "slider");
  head.SetText(engine::FormatText(Data::GetText("MAP_TEAM_STROY_DETAIL_PARCENTAGE", true), static_cast<int32_t>(rate * 100)),
               "text_progress");
  ShowMissionBadge(head, waiting);
  // -1 stands for no reward and hides the button. It also guards the use of last below, which is
  // null only when this is -1.
  f_rewardID = last != nullptr ? last->item.ID : -1;
  head.SetShown(f_rewardID != -1, BUTTON_REWARD);
  head.SetShown(received, "stamp");
  if (f_rewardID != -1) SetItemIcon(head, f_rewardID, last->item.num);
}

// Shows how much of the area's currency the player holds, with thousands separated, and the number
// of cleared missions as a badge. Without a mission checker the badge stays as it was.
void MapSelect::UpdateHeaderStrongEnemy() {
  MenuSprite& head = *f_sprites[SPRITE_HEADER];
  SetPicture(head, IconOf(f_areaInfo.moneyID), "texture_item");
  head.SetText(engine::FormatText("{0:N0}", Reward::GetNumPossessions(f_areaInfo.moneyID)), "text_value_stock");
  if (Work().missionChecker == nullptr) return;
  Work().missionChecker->CheckMission();
  ShowMissionBadge(head, Work().missionChecker->GetClearedMissionNum());
}

// Story boards have nothing here that changes with missions or possessions, so for them this does
// nothing.
void MapSelect::UpdateHead() {
  if (f_event) UpdateEvent();
  else if (f_areaInfo.series == Define::Series::StrongEnemy) UpdateHeaderStrongEnemy();
}

void MapSelect::OnSignal(int32_t signalCode) {
  BoardScreen::OnSignal(signalCode);
  // What the player holds may have changed in the shop. The signal can also come before the
  // layouts are set, when there is no header to update yet.
  if (signalCode == Define::SIGNAL_SHOP_END && !f_sprites.empty()) UpdateHead();
}

/// Shown once every difficulty was won.
void MapSelect::UpdateGuide() {
  // Both begin true and a single difficulty can turn them off. Completed, Completed and Cleared
  // show the guide with the image for cleared; one difficulty below Cleared hides it.
  bool cleared = true, completed = true;
  for (const DifficultyLevel level : {DifficultyLevel::Lv1, DifficultyLevel::Lv2, DifficultyLevel::Lv3}) {
    const MapProgress progress = Work().GetAreaProgress(f_areaInfo, level);
    // Relies on the order of MapProgress: whatever ranks from Cleared upwards counts as won.
    cleared = cleared && progress >= MapProgress::Cleared;
    completed = completed && progress == MapProgress::Completed;
  }
  MenuSprite& header = *f_sprites[SPRITE_HEADER];
  header.SetShown(cleared, "guide");
  header.SetImage(GuideImage(completed), "guide");
  header.SetShown(f_areaInfo.series == Define::Series::Tutorial && StageProgress::IsStoryNext(), "guide_series");
}

// Type 1 shows target_a, any other value target_b. The setting itself is changed in
// OnButtonDecided, which calls this afterwards.
void MapSelect::UpdateStageInfoSprite() {
  const bool power = Work().localSaveData->area.showInfoType == 1;
  f_sprites[SPRITE_INFO]->SetShown(power, "target_a");
  f_sprites[SPRITE_INFO]->SetShown(!power, "target_b");
}

void MapSelect::UpdateDifficultySprite() {
  MenuSprite& info = *f_sprites[SPRITE_INFO];
  const RecordList<StageInfo>& stages = StageProgress::GetStages(f_areaInfo);
  // The first match stage of the area decides for the whole board. An area without one offers no
  // choice of difficulty.
  const auto match = std::ranges::find(stages, Define::StageType::Match, &StageInfo::type);
  const bool harder = match != stages.end() && Work().CanPlayHardMode((*match)->ID);
  info.SetShown(harder, "button_difficulty");
  // Whoever is on trial stands in its place until then.
  constexpr const char* TRIAL = "button_provisional_contract";
  // The offset is the way from one button to the other: with the difficulty button at x 100 and
  // the trial button at x 40 it is 60. A zero offset puts the button back once the choice appears.
  info.SetPositionOffset(harder ? engine::Vector3() : info.GetPosition("button_difficulty") - info.GetPosition(TRIAL), TRIAL);
  if (!harder) return;
  const DifficultyLevel difficultyLevel = Work().GetDifficultyLevel(f_areaInfo.series);
  // Shows exactly the part of the current level and hides the others, so switching needs no memory
  // of the level before.
  for (int32_t i = 0; i < std::ssize(DIFFICULTY_PARTS); ++i)
    info.SetShown(i == +difficultyLevel, DIFFICULTY_PARTS[static_cast<size_t>(i)]);
  const MapProgress progress = Work().GetAreaProgress(f_areaInfo, difficultyLevel);
  info.SetShown(progress >= MapProgress::Cleared, "guide");
  info.SetImage(GuideImage(progress == MapProgress::Completed), "guide");
}

// Panels and bars

void MapSelect::OpenButtons() {
  for (const auto& sprite : f_sprites) sprite->PlayAnimation({"open", "wait"});
  OpenExtras();
}

// The balloon's talk begins only after TIME_BEFORE_TALK. Both extras are optional: the balloon
// exists on PickUp boards only, and the banner may be missing too.
void MapSelect::OpenExtras() {
  if (f_balloon != nullptr) f_balloon->Play(TIME_BEFORE_TALK);
  if (f_banner != nullptr) f_banner->Open();
}

// f_pendingChild must be set before this is called, because it decides whether a timer is started
// here. For children outside WAYS, such as the stage detail, MoveCamera starts the timer instead.
void MapSelect::CloseButtons() {
  if (f_balloon != nullptr) f_balloon->Stop();
  if (f_banner != nullptr) f_banner->Close();
  // The child waits for the slowest panel: closing times of 12, 20 and 15 give 20. The timer gets
  // at least 1, even if no animation has a length.
  int32_t frames = 0;
  for (const auto& sprite : f_sprites) {
    sprite->PlayAnimation("close");
    frames = std::max(frames, sprite->GetAnimationFrameMax());
  }
  // The others wait for the camera.
  if (std::ranges::count(WAYS, f_pendingChild, &std::pair<std::string_view, ChildMenuType>::second) > 0)
    EntryTimerEvent([this] { OpenPendingChild(); }, std::max(frames, 1));
}

// Buttons

void MapSelect::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  BoardScreen::OnButtonDecided(buttonName, spriteIndex, groupNo);
  if (buttonName == "button_swiching") {
    LocalSaveData& settings = *Work().localSaveData;
    // Only 2 turns to 1; every other value, an unset 0 included, turns to 2. Board and panel are
    // both refreshed, since each shows the type in its own way.
    settings.area.showInfoType = settings.area.showInfoType == 2 ? 1 : 2;
    settings.Save(true);
    f_board->SetStageSpriteInfo(MapBoard::Info(settings.area.showInfoType));
    UpdateStageInfoSprite();
  } else if (buttonName == "button_difficulty") {
    ChangeDifficulty();
  } else if (buttonName == "button_pin") {
    ShowLatestStage();
  } else if (FindWay(buttonName) != nullptr || buttonName == BUTTON_REWARD) {
    // The map is disabled as soon as the button is pressed, while the child follows only in
    // OnButtonDecidedEnd. Otherwise a stage could be chosen in between.
    DisableMap();
  }
}

// The second half of a press. The reward opens at once over the open panels; the ways are first
// noted as pending and open when CloseButtons has run its timer.
void MapSelect::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  SubScreen::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == BUTTON_REWARD && f_child == nullptr) return OpenChild(ChildMenuType::RewardDetail);
  const auto* way = FindWay(buttonName);
  // Lets only one way through at a time: a second button finished while the panels close, or while
  // a child is open, changes nothing.
  if (way == nullptr || f_pendingChild != ChildMenuType::None || f_child != nullptr) return;
  OpenLater(way->second);
  CloseButtons();
}

void MapSelect::OnDistanceChosen(float distance) {
  Work().localSaveData->area.cameraDistance = Mathf::RoundToInt(distance);
  Work().localSaveData->Save(true);
}

// Goes round from Lv1 to Lv2 to Lv3 and back to Lv1. The level is stored before the refresh,
// because UpdateDifficultySprite reads it again from the work area.
void MapSelect::ChangeDifficulty() {
  const DifficultyLevel now = Work().GetDifficultyLevel(f_areaInfo.series);
  const DifficultyLevel next = now >= DifficultyLevel::Lv3 ? DifficultyLevel::Lv1 : DifficultyLevel(+now + 1);
  Work().SetDifficultyLevel(f_areaInfo.series, next);
  Work().localSaveData->Save(true);
  UpdateDifficultySprite();
  f_board->UpdateStageSpriteInfo(MapBoard::Info(Work().localSaveData->area.showInfoType));
}

// Looks through the series for an area that is further on. If there is one the player moves there;
// otherwise the camera goes to the latest stage of this area.
void MapSelect::ShowLatestStage() {
  const SeriesInfo* series = Data::GetSeriesInfo(f_areaInfo.seriesID);
  const DifficultyLevel level = Work().GetDifficultyLevel(f_areaInfo.series);
  const auto& held = Work().serverSaveData->areaDictionary;
  const AreaInfo* found = nullptr;
  for (const AreaInfo* area : series != nullptr ? series->areaInfoList : RecordList<AreaInfo>()) {
    const auto* entity = held.Find(area->ID);
    if (entity == nullptr) continue;
    // On Lv1 the search has no break, so the last fitting area in the list wins: standing in area
    // 3 with 4 and 5 released in that order, it finds 5. On the harder levels the first area with
    // a released, uncleared stage to play wins, which may lie before this one.
    if (level == DifficultyLevel::Lv1) {
      if (area->sort > f_areaInfo.sort && (*entity)->releaseDate > 0 && (*entity)->createDate > 0) found = area;
    } else if (std::ranges::any_of(StageProgress::GetStages(*area, level), [](const StageInfo* stage) {
                 return StageProgress::IsPlayed(*stage) && StageProgress::IsReleased(*stage) &&
                        !StageProgress::IsCleared(*stage) && !StageProgress::IsToFind(*stage);
               })) {
      found = area;
      break;
    }
  }
  // On the harder levels the search can end at this very area. Then there is nowhere to move, and
  // the camera is enough.
  if (found != nullptr && found != &f_areaInfo) return MoveArea(found->ID);
  Choices().selectedTrekkalStageID = StageProgress::GetLatestStageID(f_areaInfo, level);
  MoveCamera(Choices().selectedTrekkalStageID);
}

// Collects the stages that the board has just shown and adds the next one to be beaten, so that
// BringIntoSight can take all of them together.
void MapSelect::ShowNextStage() {
  constexpr float BUTTONS = 112;
  const DifficultyLevel level = Work().GetDifficultyLevel(f_areaInfo.series);
  f_board->ShowArrow(level);
  std::vector<int32_t> stageIDs = f_board->GetShownStageIDs();
  const StageInfo* next = StageProgress::FindStage(f_areaInfo, StageProgress::GetLatestStageID(f_areaInfo, level));
  // A fully open area or a cleared latest stage adds nothing, and only the shown stages remain.
  if (!StageProgress::IsFullyOpen(f_areaInfo) && next != nullptr && !StageProgress::IsCleared(*next)) stageIDs.push_back(next->ID);
  BringIntoSight(stageIDs, BUTTONS);
}

}  // namespace Orvane
