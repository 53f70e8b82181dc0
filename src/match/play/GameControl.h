#pragma once

#include "match/play/GameTopic.h"

#include <array>
#include <string_view>

namespace Orvane {

class COMPlayer;
class HumanPlayer;
class NetworkPlayer;
class YesNoDialog;
enum class MatchWish : int32_t;

/// Who plays each side, a person or the computer, and what the player does at the bar below the pitch.
class GameControl final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  static constexpr std::string_view COM_CONFUSION_FILE = "com_confusion";

  // Who plays a side
  void CreatePlayer();
  PlayerControlType GetPlayerControlType(Team team) const;
  void UpdateControlPlayer();
  void EnablePlayerControl();
  void DisablePlayerControl();
  void ResetSemiAuto();
  bool IsSpecialMoveMenuSkip(const Character* character) const;

  // The bar below the pitch
  void UpdateGameFooter();
  /// The player may be there.
  bool IsFooterOpenPhase() const;
  void CloseFooterScreens();
  /// The player reads or arranges something there, and his touches mean nothing on the pitch.
  bool IsFooterScreenOpened() const { return f_footerScreenOpened; }
  /// Its lesson waits and cannot be seen, as long as something else lies over the pitch.
  void CoverLesson(bool covered);

  // Giving up
  bool IsEnabledEndConfirm() const;
  bool IsShowEndConfirm() const;
  void GotoEndConfirm();

 private:
  PlayerControlType GetNextPlayerControlType(Team team) const;
  void SetPlayer(Team team, PlayerControlType type);
  /// A screen covers the match until the player leaves it.
  void OpenScreen(MatchWish wish);
  void ExitedGameFooter();
  void UpdateEndConfirm();

  Pair<COMPlayer> f_COMPlayers, f_confusionPlayers;
  Pair<HumanPlayer> f_humanPlayers;
  Pair<NetworkPlayer> f_networkPlayers;
  bool f_footerScreenOpened = false;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  bool f_endAsked = false;
  /// Who could play when it was asked: a lesson may have the turn.
  std::array<bool, 2> f_controlled{};
};

}  // namespace Orvane
