#pragma once

#include "scenes/Menus.h"
#include "screens/character/FigureGetEffect.h"
#include "screens/gacha/GachaEffects.h"

/// Its buttons open every common dialog, and play every wipe.
class FrontScreen final : public TrialScreen {
 public:
  FrontScreen() : TrialScreen("MenuPrefabs/Trials/dialogs", 0) {}

  /// What the last dialog has answered.
  const std::string& answer() const { return f_answer; }
  /// The dialog that is open.
  Orvane::Dialog* dialog() const { return f_dialog; }

  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Orvane::Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  void Say(std::string answer);
  void OpenDialog(std::string_view name);
  void PlayWipe(std::string_view name);
  void ShowSign(std::string_view name);
  void PlayShow(std::string_view name);
  void OpenFooter();

  engine::Own<Orvane::Dialog> f_dialog;
  engine::Ref<Orvane::FigureGetEffect> f_got;
  engine::Ref<Orvane::GachaGetItem> f_halo;
  std::string f_answer;
  Orvane::GamePlayMode f_playMode = Orvane::GamePlayMode::AutoPlayOff;
};

/// Adds what lies in front of the screens of a game.
class FrontMain final : public TrialMain {
 public:
  FrontScreen* screen = nullptr;

 protected:
  void Begin() override;
};
