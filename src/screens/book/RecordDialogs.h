#pragma once

#include "framework/DefineTypes.h"
#include "ui/Dialog.h"

#include <array>
#include <string>

namespace Orvane {

/// A league or a score attack in which the player took part. -1 for what there is not (yet).
struct RankingBattleRecordData {
  std::string bannerName;
  int32_t rank = -1, point = -1, level = -1;
  /// How it began and how it ended.
  int32_t storyName1 = -1, storyName2 = -1;
};

/// The stories of an event's place that the player has seen.
struct EventRecordData {
  static constexpr size_t STORY_NUM_MAX = 12;

  std::string bannerName;
  Define::Series series{};
  std::vector<int32_t> scriptIDs;
};

/// Tells stories once more.
class StoryReplayDialog : public Dialog {
 public:
  void OnLoad() override;
  void OnMenuSpriteSet() override;

 protected:
  StoryReplayDialog(const DialogLook& look, std::string bannerName) : Dialog(look), f_bannerName(std::move(bannerName)) {}
  void Replay(int32_t scriptID);

 private:
  const std::string f_bannerName;
};

class RecordRankingBattleDialog final : public StoryReplayDialog {
 public:
  explicit RecordRankingBattleDialog(const RankingBattleRecordData& data);

  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  const RankingBattleRecordData f_data;
};

class RecordEventDialog final : public StoryReplayDialog {
 public:
  explicit RecordEventDialog(const EventRecordData& data);

  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  const EventRecordData f_data;
};

}  // namespace Orvane
