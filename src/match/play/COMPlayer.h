#pragma once

#include "match/play/Player.h"

#include <string>

namespace Orvane {

/// The computer's hand. It thinks by a decision graph on copies of the match's state, beside the main thread, and plays
/// what it has found with the same arrows as a person.
class COMPlayer final : public Player {
 public:
  /// Takes over the record of the side's other controllers.
  COMPlayer(std::shared_ptr<Param> param, std::string_view fileName);
  ~COMPlayer() override;

  /// Every tick, whoever steers the side.
  void UpdateAlways();
  void ResetSemiAuto();

  void Init() override;
  void ApplyTeamCharacters() override;
  void ChangeScene(Scene scene, bool forced) override;
  void EndTurn() override;
  bool IsProcessing() const override;
  bool IsOffenceControlEnabled() const override;
  bool IsDefenseControlEnabled() const override;
  void SetPullMode(PullMode pullMode) override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  void OnOffenceControlBegan() override;
  void OnOffenceControl(int32_t updateTime) override;
  void OnOffenceAction(int32_t updateTime) override;
  void OnTimeOver() override;
  void OnDefenseControl(int32_t updateTime) override;
  void OnShootControl(int32_t updateTime) override;
  void OnDribbleControl(int32_t updateTime) override;
  void OnBlockControl(int32_t updateTime) override;
  void OnCatchControl(int32_t updateTime) override;
  void OnPassComboControl(int32_t updateTime) override;
  void OnShootChainControl(int32_t updateTime) override;
  void OnSendStamp(int32_t stampID) override;
  void OnGameStart(int32_t updateTime) override;
  void OnGameResult(int32_t updateTime) override;

 private:
  struct Thinking;

  const std::string f_fileName;
  std::unique_ptr<Thinking> f_thinking;
};

}  // namespace Orvane
