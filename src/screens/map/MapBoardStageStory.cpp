/*
 * Shows one stage of the story board on a sprite and keeps it in step with the player's progress.
 * OnAwake builds the sprite, asks for the character's pictures and runs Update; OnUpdate puts
 * those pictures on once the loader is idle. Progress becomes f_status, f_status picks the object
 * and tile names, and the code for info and effects finds its parts through those names, so the
 * status has to be settled before the names. Opening effects run tick by tick in _Play, driven by
 * f_effectType, the phase time and the reports of the sprite's animations.
 */
#include "screens/map/MapBoardStageStory.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "graphics/Sprite.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"
#include "rules/StageProgress.h"
#include "screens/map/StageSquareEffects.h"

namespace Orvane {

using Define::DifficultyLevel;
using Define::Series;
using Define::StageType;
using engine::ToText;

namespace {

// Each row lists its names in the order of the INDEX_ constants: object open, object closed, tile
// open, tile closed. The base keeps only a span over this table, so it must live as long as the
// stages do.
constexpr MapBoardStageBase::Kind KINDS[]{
    {StageType::Match, {"button_player", "button_close", "battle_open", "battle_close"}},
    {StageType::Item, {"button_item_open", "button_item_close", "item", ""}},
    {StageType::AreaMovementNext, {"button_next", "", "next", ""}},
    {StageType::AreaMovementBack, {"button_prev", "", "prev", ""}},
    {StageType::Boss, {"button_match_boss_player", "button_match_boss_close", "match_boss_open", "match_boss_close"}},
    {StageType::Start, {"", "", "start", ""}},
    {StageType::SecretEntrance,
     {"button_secret_route_open", "button_secret_route_close", "secret_route_next", "secret_route_close"}},
    {StageType::SecretExit, {"button_secret_route_open", "button_secret_route_close", "secret_route_prev", "secret_route_close"}},
    {StageType::Secret, {"button_player", "button_close", "secret_battle_open", "secret_battle_close"}},
};
// The lock brings no tile of its own, so the last two names stay empty; SetDrawPriorities reads
// only the first two.
constexpr MapBoardStageBase::PartsNames LOCK_PARTS{"button_open", "button_lock", "", ""};
constexpr std::string_view BUTTON_LOCK = LOCK_PARTS[MapBoardStageBase::INDEX_OBJECT_CLOSE];

// How far the arrow hangs over what stands there.
constexpr engine::Vector3 POSITION_OFFSET_ARROW_BOSS{0, 1.75f, 0}, POSITION_OFFSET_ARROW_BATTLE{0, 0, 0};
constexpr engine::Vector3 POSITION_OFFSET_ARROW_BOARD{0, -1.75f, 0}, POSITION_OFFSET_ARROW_ITEM{0, -2.75f, 0};
// Above PRIORITY_ARROW, which at 45 is the highest priority of the base.
constexpr int32_t PRIORITY_LANDING = 55;

bool IsMatch(const StageInfo& stage) {
  return stage.type == StageType::Match || stage.type == StageType::Boss || stage.type == StageType::Secret;
}
bool IsSecretGate(const StageInfo& stage) {
  return stage.type == StageType::SecretEntrance || stage.type == StageType::SecretExit;
}

// Gives None when the stage's area is unknown; UpdateTeamParam then leaves the power text alone.
Series SeriesOf(const StageInfo& stage) {
  const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
  return area != nullptr ? area->series : Series::None;
}

}  // namespace

// Event series are tested first, so none of them gets the layout of the strong enemies or of the
// plain story.
const char* MapBoardStageStory::GetLayoutName(Series series) {
  if (StageProgress::IsEventSeries(series)) return PREFAB_NAME_STAGE_TEAM_STORY;
  return series == Series::StrongEnemy ? PREFAB_NAME_STAGE_STRONG_ENEMY : PREFAB_NAME_STAGE_STORY;
}

// f_series must stay declared before f_locked, which is worked out from it. f_locked is settled
// once: a stage made before its opening time stays locked until a new object is made, while one
// made exactly at that time is not locked. Only EventNoDifficulty looks at the time.
MapBoardStageStory::MapBoardStageStory(const StageInfo& stageInfo, Info info, int64_t unixTime)
    : MapBoardStageBase(stageInfo, info, KINDS), f_series(SeriesOf(stageInfo)),
      f_locked(f_series == Series::EventNoDifficulty && unixTime < stageInfo.openUnixTime()) {}

// The sprite comes first, since hiding, textures and Update all work on it. Update(false) shows
// the present state without waiting for an effect.
void MapBoardStageStory::OnAwake() {
  MapBoardStageBase::OnAwake();
  SetName("MapBoardStageStory");
  CreateSprite(GetLayoutName(f_series));
  SetTexture(Define::TextureSize::X256);
  for (const std::string_view part : {"button_lock", "arrow", "balloon", "button_match_player", "text"}) f_sprite->Hide(part);
  Update(false);
  SetDrawPriorities(f_partsNames);
  InitNumber();
}

void MapBoardStageStory::OnUpdate() {
  MapBoardStageBase::OnUpdate();
  // The flag limits this to one time per request; without it the textures would be set again on
  // each tick while the loader rests.
  if (f_loadTexture && !resourceLoader()->IsLoading()) SetLoadedTextures();
}

// Also called with LOCK_PARTS, so that the lock gets the same layers as the objects of the kind. A
// Start stage has no objects, hence the skip of empty names.
void MapBoardStageStory::SetDrawPriorities(const PartsNames& names) {
  f_sprite->SetDrawPriority(PRIORITY_PEDESTAL);
  f_sprite->SetDrawPriority(PRIORITY_ARROW, "arrow");
  for (const size_t i : {INDEX_OBJECT_OPEN, INDEX_OBJECT_CLOSE}) {
    const std::string_view object = names[i];
    if (object.empty()) continue;
    SetDrawPriority(PRIORITY_SHADOW, {"shadow_0", object});
    SetDrawPriority(PRIORITY_PEDESTAL, {"monument_base_0", object});
    SetDrawPriority(PRIORITY_OBJECT, {"monument_stand_0", object});
    if (IsSecretGate(f_stageInfo)) SetDrawPriority(PRIORITY_EFFECT, {"effect", object});
  }
}

// Looks

DifficultyLevel MapBoardStageStory::difficulty() const {
  // None and Num are no playable levels. GetEnemyTeamPower uses the level as an index, so both
  // become Lv1 here.
  const DifficultyLevel level = Work().GetDifficultyLevel(f_series);
  return level == DifficultyLevel::None || level == DifficultyLevel::Num ? DifficultyLevel::Lv1 : level;
}

void MapBoardStageStory::Update(bool setOpenEffectMode) {
  // UpdateStamp depends on f_status, so the base has its turn first.
  MapBoardStageBase::Update(setOpenEffectMode);
  UpdateStamp(difficulty());
  UpdatePositionArrow();
}

// The first case that fits wins. A stage whose date has not come ignores the effect mode: a
// released match of that sort ends as Lock even on Update(true). Outside the effect mode a box
// depends only on whether it was cleared, and a match that is not released is Close even when it
// is locked as well.
void MapBoardStageStory::UpdateStatus(bool setOpenEffectMode) {
  const bool released = StageProgress::IsReleased(f_stageInfo);
  if (!f_locked && setOpenEffectMode) f_status = Status::OpenEffectWait;
  else if (f_stageInfo.type == StageType::Item) f_status = StageProgress::IsCleared(f_stageInfo) ? Status::Open : Status::Close;
  else if (!released) f_status = Status::Close;
  else if (f_locked || !StageProgress::IsUnlocked(f_stageInfo)) f_status = Status::Lock;
  else f_status = f_series == Series::Series1 ? StatusByRoute() : Status::Open;
}

/// In the first story a stage closes again while one before it was only won at a harder difficulty.
MapBoardStageBase::Status MapBoardStageStory::StatusByRoute() const {
  // Only called for Series1, and SeriesOf gives that only when the area was found, so the pointer
  // is not null here.
  const AreaInfo& area = *Data::GetAreaInfo(f_stageInfo.areaID);
  const StageInfo* first = StageProgress::GetStages(area).front();
  const auto& openFirst = first->unlockStageInfoList;
  // The first stage and those on its unlock list are open without a look at their conditions.
  if (first == &f_stageInfo || std::ranges::find(openFirst, &f_stageInfo) != openFirst.end()) return Status::Open;
  const auto& conditions = f_stageInfo.releaseConditionInfos;
  // The first condition whose stage is visible and cleared decides. Unknown or hidden stages are
  // passed over, but if the last condition names one, the answer is Close. With a hidden stage
  // first and a visible, uncleared one last, the first is skipped, the last decides nothing, and
  // the loop runs out.
  for (const StageReleaseConditionInfo& condition : conditions) {
    const StageInfo* before = StageProgress::FindStage(area, condition.releaseStageID);
    if (before == nullptr || before->hide) {
      if (&condition == &conditions.back()) return Status::Close;
    } else if (StageProgress::IsCleared(*before)) {
      return StageProgress::CleaerdDifficulyLevel(f_stageInfo) ? Status::Close : Status::Open;
    }
  }
  // Still the status from the update before, because UpdateStatus assigns only after this returns.
  return f_status;
}

void MapBoardStageStory::UpdatePartsName() {
  // Without a status the names stay as they were.
  if (f_status == Status::None) return;
  const bool open = f_status == Status::Open, match = IsMatch(f_stageInfo);
  // OpenEffectWait counts as not open here, so the closed object is chosen while the effect is
  // still due.
  f_objectPartsName = f_status == Status::Lock                             ? BUTTON_LOCK
                      : open || f_stageInfo.type == StageType::Start ? f_partsNames[INDEX_OBJECT_OPEN]
                                                                           : f_partsNames[INDEX_OBJECT_CLOSE];
  // Only a match uses its closed tile. A closed match gives button_close on battle_close, a closed
  // box gives button_item_close on item, and a closed secret gate still lies on its open tile.
  f_squarePartsName = f_partsNames[!open && match ? INDEX_SQUARE_CLOSE : INDEX_SQUARE_OPEN];
}

void MapBoardStageStory::UpdateAnimation(bool setOpenEffectMode) {
  const std::string_view opened = f_partsNames[INDEX_OBJECT_OPEN], closed = f_partsNames[INDEX_OBJECT_CLOSE];
  // A Start stage has no object, so there is nothing to animate.
  if (opened.empty()) return;
  if (f_stageInfo.type == StageType::Item) {
    ShowItem(StageProgress::IsReleased(f_stageInfo));
  } else if (!setOpenEffectMode && StageProgress::IsReleased(f_stageInfo)) {
    f_sprite->PlayAnimation("normal", opened);
    if (IsSecretGate(f_stageInfo)) f_sprite->PlayAnimation("normal", closed);
  } else {
    // Reached while the opening effect is still due, and also for a stage that is not released.
    f_sprite->PlayAnimation("wait", opened);
  }
}

void MapBoardStageStory::UpdateInfo(Info info) {
  f_info = info;
  const std::string_view square = f_squarePartsName;
  if (square.empty()) return;
  // All marks are hidden first, so that a change from one info to another leaves none behind. For
  // the team power, a stage that is no match, or is not both released and unlocked, then shows no
  // mark at all.
  for (const char* part : {"check_open", "check_close", "star_open", "star_close", "text_power"}) f_sprite->Hide({part, square});
  if (info == Info::Clear) {
    f_sprite->Show({StageProgress::IsCleared(f_stageInfo) ? "check_open" : "check_close", square});
  } else if (info == Info::Velquin) {
    f_sprite->Show({"star_open", square});
    f_sprite->Show({"star_close", square});
    UpdateVelquin();
  } else if (IsMatch(f_stageInfo) && StageProgress::IsReleased(f_stageInfo) && StageProgress::IsUnlocked(f_stageInfo)) {
    f_sprite->Show({"text_power", square});
    SetDrawPriority(f_sprite->GetDrawPriority(), {"text_power", square});
    UpdateTeamParam();
  }
}

void MapBoardStageStory::UpdateVelquin() {
  const auto entity = StageEntity::Find(f_stageInfo.ID, difficulty());
  for (int32_t i = 0; i < StageInfo::ACHIEVEMENT_NORMAL_NUM; ++i) {
    // A date of 0 means not reached, and without an entity no goal counts as reached. Goals count
    // from 0 but parts from 1, so i = 0 switches star_open_1.
    const bool reached = entity != nullptr && entity->clearAchievementDates[0][i] != 0;
    f_sprite->SetShown(reached, {"star_open_" + ToText(i + 1), f_squarePartsName});
  }
}

void MapBoardStageStory::UpdateTeamParam() {
  if (f_series == Series::Tutorial || f_series == Series::None) return;
  // EventNoDifficulty is measured at Lv1 whatever difficulty is set. A negative power means that
  // no stage data was found, and empties the text.
  const int32_t power = GetEnemyTeamPower(f_series == Series::EventNoDifficulty ? DifficultyLevel::Lv1 : difficulty());
  SetText(power >= 0 ? engine::FormatText("{0:N0}", power) : "", {"text_team_powe", f_squarePartsName});
}

// The reference writes the result straight into f_teamPowers. A negative entry starts the look-up;
// once it is filled, stage stays null and the stored number is returned. If there is no stage for
// the level, the entry stays -1 and the next call looks again. The level must be one of the three
// that the array holds.
int32_t MapBoardStageStory::GetEnemyTeamPower(DifficultyLevel level) {
  int32_t& power = f_teamPowers[static_cast<size_t>(+level)];
  const StageInfo* stage = power < 0 ? Data::GetStageInfo(f_stageInfo.ID, level) : nullptr;
  if (stage != nullptr) power = TeamParam(TeamParam::Owner::Enemy, stage).CalcTeamPower(TeamParam::MemberCategory::All, true);
  return power;
}

void MapBoardStageStory::UpdateStamp(DifficultyLevel difficultyLevel) {
  // In the other states the stamp keeps its last setting.
  if (!IsMatch(f_stageInfo) || (f_status != Status::Open && f_status != Status::Lock)) return;
  const auto entity = StageEntity::Find(f_stageInfo.ID, difficultyLevel);
  const bool won = entity != nullptr && entity->numGetCharacters > 0 && f_series != Series::StrongEnemy;
  f_sprite->SetShown(won, {"stamps", f_partsNames[INDEX_OBJECT_OPEN]});
}

void MapBoardStageStory::UpdatePositionArrow() {
  // A lock outranks the kind: a released boss that is not yet unlocked gets -2.75, not 1.75. A
  // date alone does not count, as f_locked is not asked here.
  const bool locked = StageProgress::IsReleased(f_stageInfo) && !StageProgress::IsUnlocked(f_stageInfo);
  const StageType type = f_stageInfo.type;
  f_sprite->SetPositionOffset(locked || type == StageType::Item                       ? POSITION_OFFSET_ARROW_ITEM
                              : type == StageType::Match || type == StageType::Secret ? POSITION_OFFSET_ARROW_BATTLE
                              : type == StageType::Boss                               ? POSITION_OFFSET_ARROW_BOSS
                                                                                      : POSITION_OFFSET_ARROW_BOARD,
                              {"arrow", "transform"});
  // The large one points at the next match.
  if (type == StageType::Item) f_sprite->SetScale({0.6f, 0.6f, 0.6f}, {"arrow", "transform"});
}

MapBoardStageStory::LockType MapBoardStageStory::GetLockType() const {
  if (f_status != Status::Lock) return LockType::None;
  // If both the date and a condition keep it shut, the date is named.
  return f_locked ? LockType::TimedExpression : LockType::UnlockCondition;
}

// The character that can be won

void MapBoardStageStory::SetTexture(Define::TextureSize textureSize) {
  // Nothing is requested for a stage that is still shut, so it takes another call once the stage
  // has opened.
  if (f_stageInfo.hide || !StageProgress::IsReleased(f_stageInfo) || !StageProgress::IsUnlocked(f_stageInfo)) return;
  const StageInfo* stage = Data::GetStageInfo(f_stageInfo.ID, difficulty());
  const CharacterInfo* character = stage != nullptr && stage->getCharacterID > 0
                                       ? Data::GetCharacterInfo(stage->getCharacterID, CharacterInfoType::None, difficulty())
                                       : nullptr;
  if (character == nullptr || character->figureInfo == nullptr) return;
  f_textureNameFigure = character->figureInfo->GetThumbnailTextureName(textureSize);
  // Rarity and size stand side by side: rarity 3 and size 1 at X256 end in thumb_pedestal_31_256.
  // Any size other than X256 takes _512.
  f_textureNamePedestal = "Textures/Players/Thumbnails/Pedestals/0/thumb_pedestal_" + ToText(+character->rarity) +
                          ToText(+character->figureInfo->sizeType) + (textureSize == Define::TextureSize::X256 ? "_256" : "_512");
  resourceLoader()->LoadRsTexture({f_textureNameFigure, f_textureNamePedestal}, this);
  // From here OnUpdate waits for the loader; the two names are kept in members until then.
  f_loadTexture = true;
}

void MapBoardStageStory::SetLoadedTextures() {
  f_loadTexture = false;
  const std::string_view object = f_partsNames[INDEX_OBJECT_OPEN];
  f_sprite->SetTexture(f_textureNameFigure, {"monument_stand_0", object});
  f_sprite->SetTexture(f_textureNamePedestal, {"monument_base_0", object});
}

// Effects

void MapBoardStageStory::_Play() {
  // Wait stays in the playing phase and does nothing, while None leads back to idle.
  switch (f_effectType) {
    case EffectType::None: return SetPhase(PHASE_IDLE);
    case EffectType::Wait: return;
    case EffectType::UnlockStage: return PlayUnlock();
    case EffectType::OpenStage: return PlayOpen();
    case EffectType::OpenSecretStage: return PlayOpenSecret();
    case EffectType::OpenItem: return PlayItemOpen();
  }
}

void MapBoardStageStory::PlayUnlock() {
  // Phase time 0 marks the first tick, which starts the animation; later ticks only answer its
  // reports.
  if (GetPhaseTime() == 0) {
    SetDrawPriorities(LOCK_PARTS);
    return f_sprite->PlayAnimation("open_lock", BUTTON_LOCK);
  }
  // Taking a report also removes it, so it is fetched once and then compared with both values.
  const int32_t report = TakeReport(BUTTON_LOCK);
  if (report == PARAM_SE_PLAY) SOUND::SE().PLAY(Define::SE::AreaUnlockGate);
  if (report != PARAM_END) return;
  f_sprite->PlayAnimation("normal", BUTTON_LOCK);
  f_sprite->StopAnimation(BUTTON_LOCK);
  f_sprite->Hide(BUTTON_LOCK);
  // The unlocking runs on into the opening within the same phase. The phase time goes back to 0 at
  // the end, so that the new effect counts from its own start.
  f_effectType = EffectType::OpenStage;
  f_objectPartsName = f_partsNames[INDEX_OBJECT_OPEN];
  Update(true);
  SetPhaseTime(0);
}

void MapBoardStageStory::PlayOpen() {
  const std::string_view opened = f_partsNames[INDEX_OBJECT_OPEN];
  PlayStageOpen(StageUnlockEffect::FILE_NAME);
  // TakeReport uses up the report, so it stands last and runs only while a landing is still due.
  // IsPlaying is asked after PlayStageOpen, so a tick that has ended the effect brings no landing.
  // Either report, sound or end, sets it off.
  if (f_landed || opened.empty() || !IsPlaying() || TakeReport(opened) < 0) return;
  // Not set back afterwards, so an object lands once at most, even when there is no effect task to
  // show it.
  f_landed = true;
  if (Work().effect)
    Work().effect->Entry(
        MakeTask<FigureLandingEffect>(f_sprite->GetPositionByAbsolute(), f_sprite->GetRenderLayer(), PRIORITY_LANDING));
}

void MapBoardStageStory::PlayOpenSecret() {
  if (GetPhaseTime() == 0) {
    // Only the object is swapped. UpdatePartsName picks the open tile for a gate in both states,
    // so the tile needs no change.
    Hide(f_objectPartsName, {});
    f_objectPartsName = f_partsNames[INDEX_OBJECT_OPEN];
    Show(f_objectPartsName, {});
    return f_sprite->PlayAnimation("open_secret_route", f_objectPartsName);
  }
  const int32_t report = TakeReport(f_objectPartsName);
  if (report == PARAM_SE_PLAY) SOUND::SE().PLAY(Define::SE::AreaOpenGate);
  if (report == PARAM_END) EndEffect();
}

}  // namespace Orvane
