/*
 * Lets the puppets of an area speak in turn through one balloon. Rows of a sheet are filtered and
 * put in a random order led by priority; then a countdown in ticks alternates between opening the
 * balloon at a speaker's head and closing it. Closing moves on to the next talk, and after the
 * last one the list is mixed again. Without talks the menu exits before it has a sprite.
 */
#include "screens/map/MapBalloon.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "masterdata/SheetEx.h"
#include "script/story/Puppet.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Define::PuppetMotions;

namespace {
constexpr std::string_view PREFAB_NAME = "MenuPrefabs/Effects/effect_teamstory_balloon_talk_normal",
                           FILE_NAME_TEAM_STORY = "Excels/team_story_talk_info", FILE_NAME_COLLABO = "Excels/collabo_talk_info";
/// Towards the middle of the screen.
constexpr std::array<std::string_view, 3> DIRECTIONS{"left", "center", "right"};
/// In front of everybody.
constexpr int32_t DRAW_PRIORITY = 100;

/// Guests of another series have their own.
std::string_view TalksOf(int32_t areaID) {
  const AreaInfo* area = Data::GetAreaInfo(areaID);
  return area != nullptr && area->series == Define::Series::Collabo ? FILE_NAME_COLLABO : FILE_NAME_TEAM_STORY;
}
}  // namespace

// What is said

MapSelect::Balloon::Talks MapSelect::Balloon::ChangeOrder(Talks talks) {
  if (talks.empty()) return talks;
  // Taken before sorting: when a round is over, the last entry is the talk just said, and its
  // speaker should not open the next round if another can.
  const int32_t lastSpeaker = talks.back().characterID;
  std::ranges::stable_sort(talks, std::greater(), &TeamStoryTalkInfo::priority);
  Talks order;
  while (!talks.empty()) {
    const auto begin = talks.begin();
    auto end =
        std::ranges::find_if(talks, [&](const TeamStoryTalkInfo& talk) { return talk.priority != talks.front().priority; });
    if (order.empty()) {
      // The first draw is narrowed to other speakers. With priorities 2, 2, 1 by characters 7, 8,
      // 7 and 7 as last speaker, 8 opens and both talks of 7 follow. If the whole group is by the
      // last speaker, it stays as it is.
      const auto others =
          std::stable_partition(begin, end, [&](const TeamStoryTalkInfo& talk) { return talk.characterID != lastSpeaker; });
      if (others != begin) end = others;
    }
    const auto drawn = begin + Random::NextInt(static_cast<int32_t>(end - begin) - 1, 0);
    order.push_back(std::move(*drawn));
    talks.erase(drawn);
  }
  return order;
}

MapSelect::Balloon::Talks MapSelect::Balloon::ReadTalks() const try {
  const SheetEx sheet(f_fileName);
  Talks talks;
  for (int32_t row = 0; row < sheet.GetMaxRows(); ++row) {
    TeamStoryTalkInfo talk{sheet.GetInteger(row, "CHARACTER_ID"), sheet.GetInteger(row, "PRIORITY"), sheet.GetString(row, "TEXT"),
                           PuppetMotions(sheet.GetInteger(row, "MOTION"))};
    if (sheet.GetInteger(row, "AREA_ID") == f_areaID && FindPuppet(talk.characterID) != -1) talks.push_back(std::move(talk));
  }
  return talks;
} catch (const SheetError&) {
  // Rows read before the error are dropped too, and the empty list makes OnMenuSpriteSet exit.
  return {};
}

int32_t MapSelect::Balloon::FindPuppet(int32_t characterID) const {
  const auto found = std::ranges::find_if(f_puppetList, [=](const TeamStoryPuppetInfo& info) {
    return info.puppet != nullptr && info.puppet->GetInfo()->ID == characterID;
  });
  return found != f_puppetList.end() ? static_cast<int32_t>(found - f_puppetList.begin()) : -1;
}

// Life

MapSelect::Balloon::Balloon(int32_t areaID, std::vector<TeamStoryPuppetInfo> puppets)
    : f_areaID(areaID), f_fileName(TalksOf(areaID)), f_puppetList(std::move(puppets)) {}

void MapSelect::Balloon::OnAwake() {
  Menu::OnAwake();
  SetName("Balloon");
  DisableBase();
}

void MapSelect::Balloon::OnLoad() {
  resourceLoader()->LoadRsPrefab(PREFAB_NAME, this);
  resourceLoader()->LoadRsBinary(f_fileName, this);
}

void MapSelect::Balloon::OnMenuSpriteSet() {
  f_talkInfoList = ChangeOrder(ReadTalks());
  resourceLoader()->UnloadRsBinary(f_fileName, this);
  // Speak indexes the list without a check, so an empty one must not get as far as a sprite.
  if (f_talkInfoList.empty()) return Exit();
  f_sprite = SetData(PREFAB_NAME);
  f_sprite->SetName("Balloon");
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_sprite->SetDrawPriority(DRAW_PRIORITY);
  Idle();
}

void MapSelect::Balloon::Play(int32_t delayTime) {
  f_updateEnabled = true;
  f_restTime = delayTime;
}

void MapSelect::Balloon::Stop() {
  // Hush also moves the index on, so a later Play goes on after the talk that was cut short.
  if (f_speaking) Hush();
  f_updateEnabled = false;
}

void MapSelect::Balloon::OnUpdate() {
  Menu::OnUpdate();
  // The countdown halts while stopped. A rest of 3 brings the change in the third tick, 0 or 1 in
  // the next one.
  if (f_sprite == nullptr || !f_updateEnabled || --f_restTime > 0) return;
  f_speaking ? Hush() : Speak();
}

void MapSelect::Balloon::Speak() {
  const TeamStoryTalkInfo& talk = f_talkInfoList[f_count];
  const int32_t place = FindPuppet(talk.characterID);
  Puppet* puppet = place != -1 ? f_puppetList[static_cast<size_t>(place)].puppet.get() : nullptr;
  // The rest time stays run down, so the same talk is tried again in the next tick.
  if (puppet == nullptr || puppet->GetHead() == nullptr) return;
  // Of three puppets, 0 gets left, 1 center and 2 right; a single one gets left because that is
  // tested first.
  const std::string_view direction = DIRECTIONS[place == 0 ? 0 : place + 1 == std::ssize(f_puppetList) ? 2 : 1];
  for (const std::string_view part : DIRECTIONS) f_sprite->SetShown(part == direction, part);
  f_sprite->SetText(talk.text, {"text_talk", direction});
  f_sprite->Hook(puppet->GetHead(), false);
  f_sprite->PlayAnimation({"open", "wait"});
  puppet->PlayMotion(talk.motion);
  f_speaking = true;
  f_restTime = WAIT_TIME_OPENED;
}

void MapSelect::Balloon::Hush() {
  // Looked up again, since the puppet may have gone after Speak.
  const int32_t place = FindPuppet(f_talkInfoList[f_count].characterID);
  if (place != -1) f_puppetList[static_cast<size_t>(place)].puppet->PlayMotion(PuppetMotions::Stop);
  f_sprite->PlayAnimation("close");
  f_speaking = false;
  f_restTime = WAIT_TIME_CLOSED;
  if (++f_count < f_talkInfoList.size()) return;
  f_count = 0;
  f_talkInfoList = ChangeOrder(std::move(f_talkInfoList));
}

}  // namespace Orvane
