/*
 * Picks the line that a character says at home and keeps the dates and counters behind it in the
 * save data. Prepare drives it all: it sets up the first character or lets ChangeCharacter bring
 * in the waiting one, then Release works out the day's line, unlocks it and leaves it in
 * Choices(). The takeover has to come before the pick, because the index of the line counts from
 * the date and the start value that the takeover sets.
 */
#include "screens/homecharacter/HomeGreeting.h"

#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "player/HomeEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "ui/Menu.h"

#include <algorithm>

namespace Orvane::HomeGreeting {

namespace {

/// Everybody's first one.
constexpr int32_t FIRST_CHARACTER_ID = 10001;
constexpr int64_t DAY = 24 * 3600, TIME_ZONE = 9 * 3600;
/// The lines of a character come again after a month.
constexpr int64_t ROUND = 30;

int32_t DateOf(int64_t unixTime) { return WorkArea::UnixTimeToDateValue(unixTime); }
HomeCharacterEntity& Entity() { return *Work().serverSaveData->homeCharacter; }

void Unlock(const HomeCharacterVoiceInfo& voice) {
  auto& voices = Work().serverSaveData->homeCharacterVoiceDictionary;
  if (!voices.Contains(voice.ID)) voices.Add(voice.ID, std::make_shared<HomeCharacterVoiceEntity>(voice.ID));
}

void Save(Menu& home) { home.SavePlayerData({}, -1, Network::IconType::None, false); }

/// Whoever was chosen yesterday takes over. Somebody who comes back goes on with the next line.
void ChangeCharacter(int64_t now) {
  HomeCharacterEntity& entity = Entity();
  const int32_t next = entity.nextCharacterID;
  // Below 0 no change is waiting. 0 is a change to nobody, and it is not reset at the end as the
  // ID of a character is.
  if (next < 0) return;
  if (next > 0 && next != entity.characterID) {
    const auto& statuses = Work().serverSaveData->homeCharacterStatusDictionary;
    const auto* status = statuses.Find(next);
    entity.lastHomeCharacterChangeDate = now;
    // With 6 as the last index the character goes on with 7; without a status it starts at 0.
    entity.startVoicePlayCount = status != nullptr ? (*status)->playVoiceIndex + 1 : 0;
  }
  entity.characterID = next;
  if (next > 0) entity.nextCharacterID = -1;
}

int32_t GetUnlockVoiceIndex(int64_t now) {
  // Counts calendar days at UTC+9, not spans of 24 hours: a change at 14:59 UTC is one day old at
  // 15:00 UTC. A clock that was set back gives 0.
  const int64_t days = (now + TIME_ZONE) / DAY - (Entity().lastHomeCharacterChangeDate + TIME_ZONE) / DAY;
  // Three days after a start value of 28 the index is 31 % 30 = 1.
  return static_cast<int32_t>((std::max<int64_t>(days, 0) + Entity().startVoicePlayCount) % ROUND);
}

void Release(const HomeCharacterInfo& character, int64_t now) {
  const int32_t index = GetUnlockVoiceIndex(now);
  Flags().homeCharacterPlayed = true;
  if (DateOf(Entity().lastVoicePlayDate) != DateOf(now)) Entity().lastVoicePlayDate = now;
  auto& statuses = Work().serverSaveData->homeCharacterStatusDictionary;
  if (!statuses.Contains(character.ID)) statuses.Add(character.ID, std::make_shared<HomeCharacterStatusEntity>(character.ID));
  statuses[character.ID]->playVoiceIndex = index;
  // A line of its own for this day goes before.
  const auto& voices = character.voiceInfoList;
  const auto ofToday = std::ranges::find_if(
      voices, [now](const auto* voice) { return voice->eventUnixTime() != 0 && DateOf(voice->eventUnixTime()) == DateOf(now); });
  const HomeCharacterVoiceInfo* voice = ofToday != voices.end() ? *ofToday : voices[static_cast<size_t>(index) % voices.size()];
  Unlock(*voice);
  Choices().homeCharacterInfo = voice->homeCharacterInfo;
  Choices().homeCharacterVoiceInfo = voice;
}

}  // namespace

bool IsFirstDay() {
  return DateOf(Work().GetUnixTime()) == DateOf(Entity().firstVoicePlayDate) && Entity().firstHomeCharacterChangeDate < 1;
}

void Prepare(Menu& home) {
  if (!Flags().homeCharacterReleased || !Flags().tutorialFinished || Work().network == nullptr) return;
  HomeCharacterEntity& entity = Entity();
  const int64_t now = Work().GetUnixTime();
  const bool newDay = DateOf(entity.lastVoicePlayDate) != DateOf(now), first = entity.lastVoicePlayDate < 1;
  if (first) {
    entity.characterID = FIRST_CHARACTER_ID;
    entity.lastHomeCharacterChangeDate = now;
    entity.firstVoicePlayDate = now;
  } else if (newDay) {
    ChangeCharacter(now);
  }
  const HomeCharacterInfo* character = Data::GetHomeCharacterInfo(entity.characterID);
  if (character == nullptr || character->voiceInfoList.empty()) {
    if (!newDay) return;
    // Without this date every visit on a day with nobody would run the takeover and save again.
    entity.lastVoicePlayDate = now;
    return Save(home);
  }
  const bool changed = !first && entity.firstHomeCharacterChangeDate < 1 && entity.characterID != FIRST_CHARACTER_ID;
  if (changed) {
    // The first change away from the starting character gives its first line as well as the one
    // that Release picks. The date set below keeps this from happening twice and ends IsFirstDay.
    Unlock(*character->voiceInfoList.front());
    entity.firstHomeCharacterChangeDate = now;
  }
  if (!newDay && !changed && Flags().homeCharacterPlayed) return;
  Release(*character, now);
  Save(home);
}

}  // namespace Orvane::HomeGreeting
