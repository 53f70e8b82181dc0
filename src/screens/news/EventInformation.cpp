/*
 * Plays the scheduled notification scripts that are due, after any news of a provisional contract.
 * OnLoaded reads the schedule and leaves at once if there is neither; otherwise TellOfContract and
 * PlayInformation hand on through callbacks. What was played goes into
 * notificationScriptDictionary, which GetInfoList consults to leave it out the next time. The way
 * out restores the earlier music and the touch state.
 */
#include "screens/news/EventInformation.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/World.h"
#include "framework/Date.h"
#include "framework/WorkArea.h"
#include "masterdata/SheetEx.h"
#include "player/HomeEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "screens/contract/ProvisionalContractPlayer.h"
#include "script/story/StoryPlayer.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

namespace {

/// An empty time is the beginning of all time.
int64_t TimeOf(const std::string& text) { return text.empty() ? 0 : Date::StringToUnixTime(text); }

}  // namespace

EventInformation::EventInformation(int64_t unixTime) : f_unixTime(unixTime < 1 ? Work().GetUnixTime() : unixTime) {}

void EventInformation::OnAwake() {
  Menu::OnAwake();
  SetName("EventInformation");
}

void EventInformation::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  resourceLoader()->LoadRsBinary(FILE_NAME, this, LOAD_PRIORITY_HIGH);
}

std::vector<int32_t> EventInformation::GetInfoList(std::string_view fileName, int64_t unixTime) {
  static constexpr SheetEx::ColumnInfo ID = "ID", SORT = "SORT", BEGIN_TIME = "BEGIN_TIME", END_TIME = "END_TIME";
  std::vector<std::pair<int32_t, int32_t>> due;
  try {
    const SheetEx sheet(fileName, {ID.name, SORT.name, BEGIN_TIME.name, END_TIME.name});
    for (int32_t row = 0; row < sheet.GetMaxRows(); ++row) {
      const int32_t script = sheet.GetInteger(row, ID);
      // The end is exclusive: a row from 100 to 200 is on at 199 and off at 200. An empty end
      // counts as 0, so such a row is not on at any time from 0 upwards.
      const bool on = TimeOf(sheet.GetString(row, BEGIN_TIME)) <= unixTime && unixTime < TimeOf(sheet.GetString(row, END_TIME));
      if (on && !Work().serverSaveData->notificationScriptDictionary.Contains(script))
        due.emplace_back(sheet.GetInteger(row, SORT), script);
    }
  } catch (const std::exception& error) {
    // A failure is reported and goes no further, and the rows collected before it are still used.
    engine::World::Current().reportError(error.what());
  }
  // Compares SORT alone and is stable, so rows with equal values keep the order of the sheet.
  std::ranges::stable_sort(due, {}, &std::pair<int32_t, int32_t>::first);
  std::vector<int32_t> scripts;
  for (const auto& [sort, script] : due) scripts.push_back(script);
  return scripts;
}

void EventInformation::OnLoaded() {
  f_informationList = GetInfoList(FILE_NAME, f_unixTime);
  resourceLoader()->UnloadRsBinary(FILE_NAME, this, LOAD_PRIORITY_HIGH);
  const bool contract = Choices().provisionalContractInfo != nullptr;
  if (!contract && f_informationList.empty()) return Exit();
  f_resetRayCast = !CanMenuTouch();
  if (f_resetRayCast) EnableMenuTouch();
  contract ? TellOfContract() : PlayInformation();
}

void EventInformation::TellOfContract() {
  // Both exchanges empty the pending choice, so it is not told again. The info must not be null
  // here, which OnLoaded has checked.
  const auto type = static_cast<ProvisionalContractEffect>(std::exchange(Choices().provisionalContractEffectType, -1));
  AddTask(MakeTask<ProvisionalContractPlayer>(type, *std::exchange(Choices().provisionalContractInfo, nullptr), ProvisionalContractPlayer::CallbackMethodExited::Weak(this, [this](int32_t scriptID) {
    if (scriptID != -1) Remember({scriptID});
    f_informationList.empty() ? Exit() : PlayInformation();
  })));
}

void EventInformation::PlayInformation() {
  // Noted before the story starts, so that OnPlayEndedScript can tell whether the music has
  // changed since.
  f_soundID = SOUND::BGM().PLAYING_SOUND_NO_GET();
  Screens().storyPlayer =
      AddTask(MakeTask<StoryPlayer>(std::deque<int32_t>(f_informationList.begin(), f_informationList.end()),
                                    StoryPlayer::CallbackMethodPlayEnded::Weak(this, [this] { OnPlayEndedScript(); })));
}

void EventInformation::Remember(const std::vector<int32_t>& scripts) {
  auto& seen = Work().serverSaveData->notificationScriptDictionary;
  for (const int32_t script : scripts) {
    // A script already known keeps its first createDate.
    if (seen.Contains(script)) continue;
    const auto entity = std::make_shared<NotificationScriptEntity>(script);
    entity->createDate = Work().GetUnixTime();
    seen.Add(script, entity);
  }
}

void EventInformation::OnPlayEndedScript() {
  Remember(f_informationList);
  if (StoryPlayer* player = std::exchange(Screens().storyPlayer, nullptr)) player->Exit();
  // Nothing is restarted if there was no music before, or if the same piece is still playing.
  if (f_soundID != -1 && SOUND::BGM().PLAYING_SOUND_NO_GET() != f_soundID) SOUND::BGM().PLAY(f_soundID, 2, true);
  Exit();
}

void EventInformation::Exit() {
  // The exchange clears the flag, so a second call does not turn touch off again.
  if (std::exchange(f_resetRayCast, false)) DisableMenuTouch();
  Menu::Exit();
}

}  // namespace Orvane
