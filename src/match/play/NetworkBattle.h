#pragma once

#include "engine/Bytes.h"
#include "framework/GameState.h"
#include "framework/GameTypes.h"

namespace Orvane {

class OKDialog;
class Player;

/// A match against another person. Both devices play it whole, and agree where it counts: who begins, at each change of turns,
/// before and after each action, and before a special move is chosen. Each wait is asked in every tick until it answers
/// false; without an opponent it does so at once.
class NetworkBattle {
 public:
  static NetworkBattle& GetInstance() { return GameState<NetworkBattle>(); }

  void Begin();
  static void End();
  /// On the right side the pitch is seen from its other end.
  static void ChooseMyTeam(GameTeam team);
  /// In every tick. Without a connection the computer takes the opponent's place.
  void Update();
  /// This device has lost the connection, not the opponent: the match does not count. True from then on.
  bool IsLineLost() const;
  /// The match has begun against a person, who does not play or read any more, for whatever reason.
  bool IsOpponentGone() const;
  /// Tells why the match is over, and waits until the player has read it.
  bool IsEndConfirmed(bool friendLeft);
  void OnHalfBegan();
  /// From the first one on an opponent may not keep the match waiting.
  void OnPlayBegan();
  /// While the opponent acts or chooses, its game says something in each tick. Long silence means that it is not there, or waits
  /// for this one as well.
  void OnListened(bool heard) { f_silentTime = heard ? 0 : f_silentTime + 1; }
  /// An exchange has given time, not anybody's clock.
  void OnTimeGained(int64_t time) { f_playBeganTime += time; }
  /// Whether the half can have come so far at the opponent, whose clock leads while he acts. It never goes back, and no play
  /// takes more of it than the side has time.
  bool CanBe(int64_t gameTime) const;

  /// So much of a time in which the device stood still is played, in microseconds: what is more, no opponent would believe. There
  /// may be one at the end of a play, and one at that of its extra time.
  static constexpr int64_t LONGEST_HITCH = 5'000'000;

  enum class FirstTurn { Awaited, Drawn, Agreed, Reversed };
  void OfferFirstTurn(int32_t& randomSeed);
  /// `Drawn`: both have to offer again. `Reversed`: the player's side is the right one.
  FirstTurn WaitForFirstTurn(int32_t& randomSeed);
  bool WaitForTurnChange(bool begins);
  void SendEventSpecialMoveOpened();
  bool WaitUntilReceivedEventSpecialMoveOpened();
  void SendEventFieldObjectPositionSync();
  bool WaitUntilReceivedEventFieldObjectPositionSync();
  /// Then both devices pull the arrow again, from the place that the character has on both.
  static void AimFromPlace(Player& player);
  /// While the side chooses.
  void TellSpecialMove(GameTeam team);

  bool turnStartSynced = false, positionSynced = false;
  /// Comes with the opponent's substitute; -1 for none.
  int32_t enemyCaptainID = -1;

 private:
  template <class Read, class Apply>
  bool WaitForRecord(int32_t type, Read read, Apply apply, int32_t excluded = -1);
  int64_t ReadGameTime(engine::ByteReader& record) const;
  void SendEventTurnChanged();
  bool WaitUntilReceivedEventTurnChanged();

  int32_t f_firstTurnPriority = -1;
  /// Ticks for which the opponent's next record has been awaited.
  int32_t f_networkWaitTime = 0;
  /// Ticks for which the opponent has said nothing at all in its own turn.
  int32_t f_silentTime = 0;
  /// The match has begun with an opponent.
  bool f_met = false;
  /// When the play began, on the half's clock.
  int64_t f_playBeganTime = 0;
  bool f_playBegan = false, f_specialMoveTold = false;
  engine::Ref<OKDialog> f_okDialog;
};

}  // namespace Orvane
