#pragma once

#include "match/com/Thought.h"
#include "match/play/Player.h"

#include <atomic>
#include <string>

namespace Orvane {

class COMPlayerArrowAction;

/// The computer's hand. It thinks by a decision graph on a copy of the match, beside the main thread, and plays what it has
/// found with the same arrows as a person. On the side of who holds the device it also gives way to a touch for a while.
class COMPlayer final : public Player {
 public:
  /// Takes over the record of the side's other controllers.
  COMPlayer(std::shared_ptr<Param> param, std::string_view fileName, RouteSearchMode routeSearchMode);
  ~COMPlayer() override;

  /// Every tick, whoever steers the side.
  void UpdateAlways();
  void ResetSemiAuto() { f_semiAutoWaitTime = 0; }
  bool IsStartedSemiAutoControl() const;

  void Init() override;
  void ChangeScene(Scene scene, bool forced) override;
  void EndTurn() override;
  bool IsProcessing() const override { return f_thinking != nullptr; }
  bool IsOffenceControlEnabled() const override { return true; }
  bool IsDefenseControlEnabled() const override { return true; }
  void OnAwake() override;
  void OnUpdate() override;

 protected:
  void OnOffenceControl(int32_t updateTime) override;
  void OnOffenceAction(int32_t updateTime) override;
  void OnTimeOver() override;
  void OnDefenseControl(int32_t updateTime) override { f_playing = false; }
  void OnShootControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime, ThinkingMode::SpecialMoveShoot); }
  void OnDribbleControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime, ThinkingMode::SpecialMoveDribble); }
  void OnBlockControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime, ThinkingMode::SpecialMoveBlock); }
  void OnCatchControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime, ThinkingMode::SpecialMoveKeeper); }
  void OnPassComboControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime, ThinkingMode::PassCombo); }
  void OnShootChainControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime, ThinkingMode::ShootChain); }

 private:
  using ThinkingMode = Thought::ThinkingMode;
  /// A thought on its way. The job holds both, so it may outlive the match.
  struct Job {
    std::shared_ptr<Thought> thought;
    std::stop_source stop;
    std::shared_ptr<std::atomic<bool>> done = std::make_shared<std::atomic<bool>>(false);
    int32_t ticks = 0;
  };

  static constexpr std::string_view DIRECTORY_COM_DATA = "Binaries/COMs/";
  /// Ticks after which an answer is taken up, however soon it was there: so matches repeat on any machine.
  static constexpr int32_t ANSWER_TIME_SHOT = 8, ANSWER_TIME_SPECIAL_MOVE = 2;

  void RunThinkingRoutines(ThinkingMode mode);
  void StopThinkingRoutines();
  void UpdateThinking();
  void UpdateLoadBinary();

  bool IsSpeaking(int32_t updateTime);
  void MoveArrow();
  void PlaySelected();

  void OnSpecialMoveSelect(int32_t updateTime, ThinkingMode mode);
  void EnterContest(Thought& thought) const;
  void SelectSpecialMove();
  bool IsSpecialMoveSelectThinkingCompleted(int32_t phaseTime) const;

  /// The player holds the device, and may interfere.
  bool IsSemiAuto() const;
  void UpdateAutoWaitTime();

  const std::string f_fileName;
  const RouteSearchMode f_routeSearchMode;
  std::shared_ptr<const NodeList> f_nodeList;
  std::unique_ptr<Job> f_thinking;
  /// The last answers; what the turn is played with stays while special moves are chosen.
  std::shared_ptr<const Thought> f_action, f_specialMove;
  engine::Ref<COMPlayerArrowAction> f_COMPlayerArrowAction;
  bool f_arrowMoved = false, f_shotTold = false;
  /// Ticks before it chooses a special move; -1 once it has.
  int32_t f_thinkingTime = 0;
  int32_t f_semiAutoWaitTime = 0;
  /// A finger that has rested on the screen since before the computer took over.
  bool f_earlierTouch = false;
};

}  // namespace Orvane
