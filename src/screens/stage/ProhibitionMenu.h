#pragma once

#include "masterdata/Record.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

class TeamEntity;
struct ProhibitionInfo;
struct StageInfo;

/// Which of a stage's rules the team breaks. Only rules about who and what may come along can be broken before a match.
using BrokenProhibitions = std::array<bool, 3>;
BrokenProhibitions FindBrokenProhibitions(const StageInfo& stage, const TeamEntity& team);

/// The rules of a stage, each kept or broken. The next touch closes it, or the back key.
class ProhibitionMenu final : public FrontSubScreen {
 public:
  ProhibitionMenu(const StageInfo& stageInfo, const BrokenProhibitions& prohibitions)
      : f_stageInfo(stageInfo), f_prohibitions(prohibitions) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;
  void OnBackKey() override;
  void OnClosed(int32_t groupNo) override;

 private:
  const StageInfo& f_stageInfo;
  const BrokenProhibitions f_prohibitions;
};

}  // namespace Orvane
