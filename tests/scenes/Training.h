#pragma once

#include "scenes/Menus.h"

/// Everything that players touch, and what code does to the parts of a layout by their names. Each tab shows a page.
class TrainingScreen final : public TrialScreen {
 public:
  static constexpr int32_t ROWS = 5000;

  explicit TrainingScreen(int depth = 1) : TrialScreen("MenuPrefabs/Trials/training", depth) {}

  Orvane::MenuSprite& sprite() const { return *f_sprite; }

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnClose(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnSliderValueChanged(std::string_view sliderName, int32_t spriteIndex, int32_t groupNo) override;
  void OnToggleDecided(std::string_view toggleName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrolling(Orvane::MenuSprite* row, int32_t index) override;
  void OnScrollToggleDecided(int32_t itemIndex, std::string_view toggleName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void SetTexts();
  void SetLists();
  void Say(std::string_view text) { f_sprite->SetText(text, "text_answer"); }
  void Play(std::string_view buttonName);
  void CountGoal();

  int f_goals = 0;
  /// The rows with a star.
  std::vector<bool> f_stars = std::vector<bool>(ROWS);
  /// What the ball does at present, and how often it has gone in.
  std::string f_move;
  int f_hits = 0;
};

/// Nothing but this screen.
class TrainingMain final : public TrialMain {
 public:
  TrainingScreen* screen = nullptr;

 private:
  void Begin() override { screen = AddTask(Orvane::MakeTask<TrainingScreen>(0)); }
};
