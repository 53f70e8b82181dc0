#pragma once

#include "ui/Dialog.h"

namespace Orvane {

struct AchievementInfo;

/// Opens as soon as it can be seen.
class MapDialog : public Dialog {
 public:
  using Dialog::Dialog;
  void OnMenuSpriteSet() override;
};

/// A square leads to a place that is not open yet.
class AreaLockDialog final : public MapDialog {
 public:
  explicit AreaLockDialog(Define::Series series);
};

/// The harder matches of a story have opened.
class DifficultyReleaseDialog final : public MapDialog {
 public:
  explicit DifficultyReleaseDialog(Define::Series series);
};

/// What the player has achieved in a match has opened a hidden way.
class StageRouteOpenDialog final : public MapDialog {
 public:
  /// Where it leads.
  enum class TextType : int32_t { Area, Stage };

  StageRouteOpenDialog(int32_t achievementID, TextType textType);

  void OnMenuSpriteSet() override;

 private:
  AchievementInfo* f_achievementInfo;
  TextType f_textType;
};

}  // namespace Orvane
