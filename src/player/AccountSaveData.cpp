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

}  // namespace Orvane
