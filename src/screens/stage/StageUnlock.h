#pragma once

#include "screens/stage/UnlockDialog.h"

namespace Orvane {

struct AreaInfo;
struct StageInfo;

/// Opens stages that can be reached but are locked. It lives as long as the map that made it, and shows nothing of its own.
class StageUnlock final : public Menu {
 public:
  using CallbackReleaseConditionDialogClosed = engine::Delegate<void(bool unlockStage)>;

  StageUnlock(AreaInfo& areaInfo, CallbackReleaseConditionDialogClosed callback)
      : f_callbackReleaseConditionDialogClosed(std::move(callback)), f_areaInfo(areaInfo) {}

  /// The player chooses how to open the stage; the callback comes when that is over.
  void OpenConditionDialog(StageInfo& stageInfo);
  /// Counts the player's fans and stars again.
  void Update();

 private:
  const CallbackReleaseConditionDialogClosed f_callbackReleaseConditionDialogClosed;
  AreaInfo& f_areaInfo;
};

}  // namespace Orvane
