// What has happened since the map was last seen is shown first, one thing after the other.
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"
#include "screens/contract/ProvisionalContract.h"
#include "screens/friends/FriendDialogs.h"
#include "screens/map/MapSelect.h"
#include "screens/map/MapTelop.h"
#include "screens/stadium/StadiumDialogs.h"
#include "script/story/StoryPlayer.h"
#include "script/tutorial/Teach.h"
#include "ui/Screens.h"

namespace Orvane {

using Define::DifficultyLevel;
using Define::Series;

namespace {
/// Both of the first stories begin with one, in their first place; so do the lessons that may be had in any order.
TUTORIAL::TYPE GetLesson(const AreaInfo& area) {
  switch (area.series) {
    case Series::Series1: return area.sort == 1 ? TUTORIAL::TYPE::STORY_MAP_VARO : TUTORIAL::TYPE::NONE;
    case Series::Series7: return area.sort == 1 ? TUTORIAL::TYPE::STORY_MAP_QUARN : TUTORIAL::TYPE::NONE;
    case Series::Tutorial: return StageProgress::IsFullyOpen(area) ? TUTORIAL::TYPE::OPENING_2 : TUTORIAL::TYPE::NONE;
    case Series::PickUp:
    case Series::Collabo: return TUTORIAL::TYPE::TEAM_STORY_MAP;
    case Series::EventNoDifficulty: return TUTORIAL::TYPE::PROVISIONAL_CONTRACT;
    case Series::StrongEnemy: return TUTORIAL::TYPE::STRONG_ENEMY;
    default: return TUTORIAL::TYPE::NONE;
  }
}
}  // namespace

// The order of the pushes is the order in which the player sees things. `playEffect` starts the
// queue at once, for changes on an open map; on entry it is false and the queue waits for the
// cover to lift. `unlockedStage` means that the selected stage has just lost its lock.
void MapSelect::CheckEffect(bool playEffect, bool unlockedStage) {
  WorkArea& work = Work();
  // Locks hang before the first difficulty, whichever is played now.
  const bool harder = !unlockedStage && work.GetDifficultyLevel(f_areaInfo.series) != DifficultyLevel::Lv1;
  const StageInfo* selected = StageProgress::FindStage(f_areaInfo, Choices().selectedTrekkalStageID);
  if (!harder && Choices().stageFirstCleared && selected != nullptr) AddStoryOfStage(*selected, true);
  // Has to come before `CheckHarder`, which looks in the queue for the `ConditionClear` that may
  // be added here.
  CheckRouteOpen();
  if (harder) {
    CheckHarder();
  } else if (CheckArea(unlockedStage)) {
    // Stories of the stages that this one opens are queued after `StageOpen`, so the squares
    // appear before anything is told of them.
    if (selected != nullptr)
      for (const StageInfo* next : selected->unlockStageInfoList)
        if (StageProgress::IsUnlocked(*next)) AddStoryOfStage(*next, false);
    // Lessons have no telops or announcements, but the queue still has to be started when the map
    // is already open.
    if (f_areaInfo.series == Series::Tutorial) return playEffect ? OnEffectPlayEnded() : void();
    // A stage with `clearFlag` completes the place. `SeriesClear` is queued only behind
    // `AreaClear`, so the smaller success is told first.
    if (!unlockedStage && selected != nullptr && selected->clearFlag) {
      f_effectQueue.push_back(EffectType::AreaClear);
      if (f_areaInfo.seriesCleared) f_effectQueue.push_back(EffectType::SeriesClear);
    }
    // Reading the flag also clears it, so the announcement is made once.
    if (std::exchange(Flags().announceStadiumUnlock, false)) f_effectQueue.push_back(EffectType::StadiumUnlock);
    if (std::exchange(Flags().announceDifficultyUnlock, false)) f_effectQueue.push_back(EffectType::DifficultyUnlock);
    if (selected != nullptr && selected->clearFlag && f_areaInfo.friendMaxLimitReleased && StageProgress::IsCleared(*selected))
      f_effectQueue.push_back(EffectType::FriendNumUp);
  }
  // Called for an empty queue too: it then saves and gives the map back.
  if (playEffect) OnEffectPlayEnded();
}

void MapSelect::CheckRouteOpen() {
  const StageInfo* opened = StageProgress::FindStage(f_areaInfo, Choices().unlockConditionSatisfiedStageID);
  if (opened == nullptr) return;
  const auto& conditions = opened->releaseConditionInfos;
  // Several stages may lead to the opened one. The condition that names the selected stage is the
  // one just met, and its achievement is shown in the dialog; without such a condition nothing is
  // queued.
  const auto condition =
      std::ranges::find(conditions, Choices().selectedTrekkalStageID, &StageReleaseConditionInfo::releaseStageID);
  if (condition == conditions.end()) return;
  f_routeAchievementID = condition->secretAchievementID;
  f_routeTextType = opened->type == Define::StageType::SecretEntrance ? StageRouteOpenDialog::TextType::Area
                                                                      : StageRouteOpenDialog::TextType::Stage;
  f_effectQueue.push_back(EffectType::ConditionClear);
  // After a first victory `CheckArea` or `CheckHarder` adds `StageOpen`; adding it here as well
  // would play it twice.
  if (!Choices().stageFirstCleared) f_effectQueue.push_back(EffectType::StageOpen);
}

void MapSelect::CheckHarder() {
  // A first victory opens nothing here, but for a hidden way that it has found.
  if (Choices().stageFirstCleared && std::ranges::count(f_effectQueue, EffectType::ConditionClear) > 0)
    f_effectQueue.push_back(EffectType::StageOpen);
  if (!f_itemInfoList.empty()) f_effectQueue.push_back(EffectType::StageItemGet);
  // The exchange stands first so that the mark is cleared in the tutorial as well. It has to come
  // after the check above, which still needs the mark.
  if (!std::exchange(Choices().stageFirstCleared, false) || f_areaInfo.series == Series::Tutorial) return;
  const RecordList<StageInfo>& stages = StageProgress::GetStages(f_areaInfo, Work().GetDifficultyLevel(f_areaInfo.series));
  // Squares without a match and stages still to be found do not hold the place back. With eight
  // stages cleared, three squares without a match and one stage to find, all twelve count and
  // `AreaClear` follows.
  const auto won = [](const StageInfo* stage) {
    return !StageProgress::IsPlayed(*stage) || StageProgress::IsCleared(*stage) || StageProgress::IsToFind(*stage);
  };
  if (std::ranges::all_of(stages, won))
    f_effectQueue.push_back(EffectType::AreaClear);
}

bool MapSelect::CheckArea(bool unlockedStage) {
  WorkArea& work = Work();
  AreaEntity& area = *work.serverSaveData->areaDictionary[f_areaInfo.ID];
  const bool fullyOpen = StageProgress::IsFullyOpen(f_areaInfo);
  // A date below 1 means that the place has not been entered before. It is set here, so the next
  // visit takes the branches further down.
  if (area.releaseDate < 1) {
    area.releaseDate = work.GetUnixTime();
    // There is nothing left to open on the board, but true lets `CheckEffect` go on to the stories
    // and announcements.
    if (fullyOpen) return true;
    Choices().stageFirstCleared = true;
    const bool event = StageProgress::IsEventSeries(f_areaInfo.series);
    // Events show `StageOpen` alone, strong rivals `AreaOpen` and then `StageOpen`, and the other
    // series `AreaOpen` alone.
    if (!event) f_effectQueue.push_back(EffectType::AreaOpen);
    if (event || f_areaInfo.series == Series::StrongEnemy) f_effectQueue.push_back(EffectType::StageOpen);
    return true;
  }
  if (Choices().stageFirstCleared) {
    if (fullyOpen) Choices().stageFirstCleared = false;
    f_effectQueue.push_back(EffectType::StageOpen);
    return true;
  }
  if (unlockedStage) {
    Choices().stageFirstCleared = true;
    f_effectQueue.push_back(EffectType::StageUnlock);
    const StageInfo* opened = StageProgress::FindStage(f_areaInfo, Choices().selectedTrekkalStageID);
    // The story is added here because this branch ends in false, and `CheckEffect` then skips its
    // own stories.
    if (opened != nullptr && StageProgress::IsUnlocked(*opened)) AddStoryOfStage(*opened, false);
  } else if (!f_itemInfoList.empty()) {
    f_effectQueue.push_back(EffectType::StageItemGet);
  }
  return false;
}

void MapSelect::AddStory(int32_t scriptID) {
  // -1 stands for a stage without a story.
  if (scriptID == -1) return;
  // Both queues have to grow together: `PlayStories` takes an ID for each `ScriptPlay` without
  // asking whether one is there.
  f_scriptIDQueue.push_back(scriptID);
  f_effectQueue.push_back(EffectType::ScriptPlay);
}

/// First steps are told by lessons.
void MapSelect::AddStoryOfStage(const StageInfo& stage, bool cleared) {
  if (f_areaInfo.series == Series::Tutorial)
    return AddStory(cleared ? stage.tutorialIdOfStageClear : stage.tutorialIdOfStageRelease);
  AddStory(cleared ? stage.storyIdOfstageClear : stage.storyIdOfstageRelease);
}

/// Those that follow each other share one frame.
void MapSelect::PlayStories() {
  if (f_areaInfo.series == Series::Tutorial) {
    // One lesson at a time: if another `ScriptPlay` waits, `OnEffectPlayEnded` leads back here.
    const TUTORIAL::TYPE lesson = TUTORIAL::TYPE_GET(f_scriptIDQueue.front());
    f_scriptIDQueue.pop_front();
    return TUTORIAL::TEACH(*this, lesson, [this] { OnEffectPlayEnded(); });
  }
  std::deque<int32_t> stories;
  const auto take = [&] {
    stories.push_back(f_scriptIDQueue.front());
    f_scriptIDQueue.pop_front();
  };
  // The first `take` serves the entry that `PlayNextEffect` has already removed. If `ScriptPlay`
  // and `StageOpen` still wait and the IDs are 41 and 42, it takes 41, the loop takes 42 and stops
  // at `StageOpen`, and one player tells both.
  for (take(); !f_effectQueue.empty() && f_effectQueue.front() == EffectType::ScriptPlay; f_effectQueue.pop_front()) take();
  Screens().storyPlayer = AddTask(MakeTask<StoryPlayer>(stories, StoryPlayer::CallbackMethodPlayEnded::Once(this, [this, stories] {
    if (StageProgress::IsEventSeries(f_areaInfo.series)) StageProgress::RememberStories(stories);
    // The shared pointer is cleared before the player exits, so nobody finds one there that is on
    // its way out.
    if (StoryPlayer* player = std::exchange(Screens().storyPlayer, nullptr)) player->Exit();
    OnEffectPlayEnded();
  })));
}

/// Once the map is open: the lesson speaks of the buttons around it.
void MapSelect::Teach() {
  const TUTORIAL::TYPE lesson = GetLesson(f_areaInfo);
  if (lesson != TUTORIAL::TYPE::NONE) TUTORIAL::TEACH(*this, lesson, [] {});
}

void MapSelect::PlayNextEffect() {
  // The queue must not be empty; the callers check this. The entry is removed before it plays,
  // because an effect that ends at once comes straight back for the next one.
  const EffectType effectType = f_effectQueue.front();
  f_effectQueue.pop_front();
  PlayEffect(effectType);
}

// Each effect has to end in `OnEffectPlayEnded`, or the queue stands still and the map stays
// disabled. Effects of the board and stories get there by callback, telops and dialogs through
// `OnChildMenuExited`. A new kind of menu therefore needs its case there too.
void MapSelect::PlayEffect(EffectType effectType) {
  const auto play = [this](MapBoard::EffectType type) {
    f_board->PlayEffect(type, MapBoard::CallbackPlayEndedEffect::Once(this, [this] { OnEffectPlayEnded(); }));
  };
  const auto telop = [this](MapTelop::Type type) {
    ShowChild(ChildMenuType::Telop, AddTask(MakeTask<MapTelop>(type, f_areaInfo.ID)));
  };
  const bool event = StageProgress::IsEventSeries(f_areaInfo.series), strongEnemy = f_areaInfo.series == Series::StrongEnemy;
  switch (effectType) {
    case EffectType::AreaOpen:
      return strongEnemy ? telop(MapTelop::Type::StrongEnemyStart) : play(MapBoard::EffectType::AreaOpen);
    case EffectType::StageOpen: return play(MapBoard::EffectType::StageOpen);
    case EffectType::StageUnlock: return play(MapBoard::EffectType::StageUnlcok);
    case EffectType::StageItemGet: return play(MapBoard::EffectType::ItemOpen);
    case EffectType::ScriptPlay: return PlayStories();
    case EffectType::AreaClear:
      return telop(event         ? MapTelop::Type::TeamStoryAreaClear
                   : strongEnemy ? MapTelop::Type::StrongEnemyAreaClear
                                 : MapTelop::Type::AreaClear);
    case EffectType::SeriesClear: return telop(MapTelop::Type::SeriesClear);
    case EffectType::ConditionClear:
      return ShowDialog(ChildMenuType::ConditionClearDialog,
                        AddTask(MakeTask<StageRouteOpenDialog>(f_routeAchievementID, f_routeTextType)), true);
    case EffectType::FriendNumUp: return ShowDialog(ChildMenuType::FriendNumUpDialog, AddTask(MakeTask<FriendNumUpDialog>(-1)));
    case EffectType::StadiumUnlock:
      return ShowDialog(ChildMenuType::StadiumUnlockDialog, AddTask(MakeTask<StadiumUnlockDialog>()));
    case EffectType::DifficultyUnlock:
      return ShowDialog(ChildMenuType::DifficultyUnlockDialog, AddTask(MakeTask<DifficultyReleaseDialog>(f_areaInfo.series)));
    case EffectType::ProvisionalContract:
      return ShowChild(ChildMenuType::ProvisionalContractEffect,
                       AddTask(MakeTask<ProvisionalContractDemo>(FindTrialCharacter())));
    default: return OnEffectPlayEnded();
  }
}

void MapSelect::OnEffectPlayEnded() {
  if (!f_effectQueue.empty()) return PlayNextEffect();
  // Cleared once the whole queue has been shown, because the checks that fill the queue still read
  // it.
  Choices().stageFirstCleared = false;
  if (Work().network == nullptr) return OnConnectedEffectPlayEnded();
  // The map opens even when nothing could be saved: what has changed goes with the next request.
  SavePlayerData(CallbackMethodConnectEnded::Once(this, [this](auto&&...) { OnConnectedEffectPlayEnded(); }));
}

void MapSelect::OnConnectedEffectPlayEnded() {
  // Forgotten only after it has been told; otherwise the next check would announce the same route
  // again.
  Choices().unlockConditionSatisfiedStageID = 0;
  StageProgress::ForgetUntold(f_areaInfo);
  Work().localSaveData->Save(true);
  // The effects belonged to the entry, so the entry is taken up again. With the queue now empty,
  // it opens the map or the details of an interrupted match.
  if (!IsOpened()) return OnFadeInFinished();
  // The buttons wait for the items of the box; the exit of that dialog brings them and the map
  // back.
  if (!f_itemInfoList.empty()) return OpenChild(ChildMenuType::ItemGetDialog);
  ShareBars();
  OpenButtons();
  EnableMap();
  ShowNextStage();
}

/// The player has looked at what keeps a stage locked.
void MapSelect::OnStageUnlockConditionClosed(bool opened) {
  // Nothing was unlocked, and the bars and buttons have stayed, so enabling the map is enough.
  if (!opened) return EnableMap();
  HideBars();
  CloseButtons();
  f_board->HideArrow();
  // The map is still disabled since `DecideStage`, which also chose the stage whose lock now
  // opens. The end of the queue enables it again.
  CheckEffect(true, true);
}

}  // namespace Orvane
