/*
 * Keeps the account's keys and the player's local saves consistent across several files. Keys are
 * written to the settings, a second copy and a file for udKey alone; LoadSettings puts them
 * together again from whichever could be read.
 */
#include "player/AccountSaveData.h"

#include "assets/PublishedPictures.h"
#include "framework/WorkArea.h"

namespace Orvane {

void SaveAccountKeys() {
  LocalSaveData& settings = *Work().localSaveData;
  settings.Save(true);
  Q7iDSaveData copy;
  copy.cooperation = settings.cooperation;
  copy.Save(true);
  Work().udkeySaveData->udKey = settings.cooperation.udKey;
  Work().udkeySaveData->Save(true);
}

bool LoadSettings() {
  LocalSaveData& settings = *Work().localSaveData;
  const bool loaded = settings.Load();
  if (Q7iDSaveData copy; !loaded && copy.Load()) settings.cooperation = copy.cooperation;
  UdkeySaveData& account = *Work().udkeySaveData;
  // A udKey that loads from its own file wins over the one in the settings; otherwise it is filled
  // from there. Both agree afterwards.
  if (!account.Load()) account.udKey = settings.cooperation.udKey;
  settings.cooperation.udKey = account.udKey;
  return loaded;
}

void TakeSavesOver(int32_t playerID) {
  LocalSaveData& settings = *Work().localSaveData;
  if (settings.systemSetting.playerID == playerID) return;
  // With -1 no player was set yet, so the first one takes over the saves as they are.
  if (settings.systemSetting.playerID != -1) ForgetPlayer();
  settings.systemSetting.playerID = playerID;
  settings.Save(true);
}

void ForgetPlayer() {
  LocalSaveData& settings = *Work().localSaveData;
  // Set aside before Migration works on the settings, and put back before they are saved.
  const LocalSettings::Cooperation keys = settings.cooperation;
  settings.Migration();
  settings.cooperation = keys;
  settings.area.selectedAreaID() = settings.area.productionAreaID;
  settings.Save(true);
  // The time for the missions of the day, and which pictures there was time to look at.
  Work().loginTimeSaveData->Init();
  Work().loginTimeSaveData->Save(true);
  Work().flyerSaveData->config.shownIDList.clear();
  Work().flyerSaveData->Save(true);
  Work().mangaSaveData->viewYear = Work().mangaSaveData->viewWeekNo = -1;
  Work().mangaSaveData->Save(true);
}

}  // namespace Orvane
