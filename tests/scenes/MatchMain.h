#pragma once

#include "match/play/MatchDisplay.h"
#include "scenes/Menus.h"

/// A whole match between two computers, and after it the next one. The score goes to the console.
class MatchMain : public TrialMain {
 public:
  void OnUpdate() override;

 protected:
  /// False while something is still to be done before the first match.
  virtual bool Prepare() { return true; }
  /// Decides what is played, by whom and by which rules.
  virtual void SetStage();

  /// Who shows it.
  virtual std::unique_ptr<Orvane::MatchDisplay> MakeDisplay() const;

  void Begin() override;

  /// Whose teams there are.
  int32_t f_areaID = 280000100;

 private:
  bool f_began = false;
};
