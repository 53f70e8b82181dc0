#pragma once

#include "framework/Dialog.h"
#include "framework/SubScreen.h"

/// A screen whose buttons open one dialog each, and itself once more.
class HallScreen final : public Orvane::SubScreen {
 public:
  explicit HallScreen(int depth = 0) : f_depth(depth) {}

  /// What the last dialog has answered.
  const std::string& answer() const { return f_answer; }
  Orvane::Menu* child() const { return f_child; }

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Orvane::Footer::Button button, int32_t buttonIndex) override;
  using Orvane::SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  const int f_depth;
  Orvane::MenuSprite* f_sprite = nullptr;
  engine::Own<Orvane::Menu> f_child;
  std::string f_answer;
};

/// What a game's main task does for its screens: cameras, covers, bases and the bar.
class TrialMain final : public Orvane::Task {
 public:
  void OnAwake() override;

  HallScreen* hall = nullptr;
};
