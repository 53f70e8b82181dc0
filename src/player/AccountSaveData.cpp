#include "player/AccountSaveData.h"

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
  if (!account.Load()) account.udKey = settings.cooperation.udKey;
  settings.cooperation.udKey = account.udKey;
  return loaded;
}

}  // namespace Orvane
