#pragma once

#include "masterdata/Record.h"
#include "ui/SubScreen.h"

#include <array>
#include <memory>

namespace Orvane {

namespace Network {
class Player;
}
struct StageInfo;

/// One stage before it is played: what it asks and gives, who waits there, and the team that the player takes along. During
/// a match it is the pause. It never starts a match: its owner hears the button "Play" of the common bar as well, and finds
/// the stage in `gameInfo` and the team selected.
class StageDetailDialog final : public SubScreen {
 public:
  /// What the area of the three stars shows.
  enum class Mode : int32_t { Reward, Achievement };
  enum class Button : int32_t { None = -1, Close = 4 };

  static constexpr int32_t EXIT_CODE_CLOSE = 0;

  /// `retry`: over the result of a match, whose screen runs the common bar.
  explicit StageDetailDialog(int32_t stageID, bool retry = false, CallbackMethodOpened callbackMethodOpened = {});
  /// Against another player's team.
  StageDetailDialog(int32_t stageID, std::shared_ptr<Network::Player> player);

  int32_t GetStageID() const { return f_stageID; }
  Button GetSelectedButton() const { return f_selectedButton; }
  static Footer* GetFooter();
  void SetRenderLayer(int32_t renderLayer) { f_renderLayer = renderLayer; }
  /// Over a match: its own dark ground, since the pitch has none.
  void EnableBaseFade(int32_t drawPriority);
  void DisableBaseFade();

  // What happens on the team card below. The owner passes it on.
  void ExtendOpen() { DisableButton(); }
  void ExtendClose() { EnableButton(); }
  void MoveOutStart() { DisableMenuTouch(); }
  void MoveOutEnded() {}
  void MoveInStart() {}
  void MoveInEnded();
  void DisableSwipe();
  /// Whether members can be looked at more closely.
  void EnableDetail();
  void DisableDetail();

  // Training ground: a stage has to be unlocked, and is played once a day.
  bool CanPlay() const;
  void SetFooterControl();
  /// The owner has unlocked the stage.
  void UpdateUnlockPlayButton();

 private:
  int32_t f_stageID = -1;
  Button f_selectedButton = Button::None;
};

}  // namespace Orvane
