/*
 * Forms the display side of a match as one final class behind the MatchDisplay interface, so that
 * the match can speak to it without naming a menu or a camera. Commands such as ShowChoice() or
 * ShowWheel() start something on the screen, and const questions such as IsChoiceShown() or
 * IsWheelShown() tell the caller how it stands. What exists once for each side lies in arrays of
 * two, picked by the number of a GameTeam. The displays are only declared by name here, so a
 * source file that calls one has to include its header.
 */
#pragma once

#include "engine/Ref.h"
#include "match/play/MatchDisplay.h"

namespace Orvane {

class FormationGuide;
class HalfTime;
class KizunaSpurt;
class ManagerEffect;
class MatchTalk;
class NetworkInformation;
class PlayTimer;
class SideGauge;
class SpecialMoveRoulette;
class Telop;
class TeamEntity;
class TutorialFinger;

/// What a player sees of a match, and touches around the pitch: hands on what the match tells to those who show it. They are tasks
/// of the match, and `Playing()` knows the lasting ones.
class MatchHud final : public MatchDisplay {
 public:
  void Load(Game& game) override;
  bool IsLoading() const override;
  void OnBuilt(Game& game) override;

  void OnKickOff() override;
  void OnTurnPrepared() override;
  void OnTurnBegan(bool oneMore) override;
  void OnTurnEnded() override;
  void OnPlayBegan() override;
  void OnPlaying(bool plays) override;
  void OnPlayEnded() override;
  void OnGoal() override;
  void OnCleanUp() override;

  void PlayTelop(TelopType type) override;
  void StopTelop() override;
  void DismissTelop() override;
  bool IsTelopPlaying() const override;
  bool IsCardRead() const override;
  void Announce(AnnouncerType type) override;
  void Say(Define::AnnouncerVoice voice, bool interrupting) override;

  void PrepareTalk(int32_t ownCaptainID, int32_t otherCaptainID) override;
  bool IsTalkShown() const override;
  void ShowManager() override;
  bool IsManagerHeard() const override;
  bool IsManagerShown() const override;
  void ShowHalfTime(int32_t angle) override;
  bool IsHalfTimeShown() const override;

  // Bars and pages share the names Open, Close and IsOpened, and the type of the argument picks
  // the overload. A new kind of display needs a type of its own to join them.
  void Open(MatchBar bar) override;
  void Close(MatchBar bar) override;
  bool IsOpened(MatchBar bar) const override;
  void Open(MatchPage page) override;
  void Close(MatchPage page, bool closingSpared) override;
  bool IsOpened(MatchPage page) const override;
  bool IsWished(MatchWish wish) const override;
  void TakeUp(MatchWish wish) override;
  void SetButtonsEnabled(bool enabled) override;
  void SetGiveUpEnabled(bool enabled) override;
  void ResetButtons() override;

  void OnGPChanged(const Character& character, bool moving) override;
  void OnTPChanged(const Character& character, bool moving) override;
  void OnAllPointsChanged(bool moving) override;
  void OnDamaged(const Character& character) override;
  void OnAilmentsSwitched() override;
  void OnItemTaken(const GimmickInfo& item, const engine::Vector3& place, Character& character, float rate) override;
  void OnMembersChanged(GameTeam team) override;
  void OnFormationChanged(GameTeam team) override;

  void OnTTPChanged(GameTeam team, int32_t before, int32_t after, bool moving) override;
  void OnMaxTTPChanged(GameTeam team) override;
  void OnFlickPointsChanged(GameTeam team, int32_t change, bool told) override;
  void OnFlickTurnBegan(GameTeam team) override;
  void ShowTactics(GameTeam team, int32_t tacticsID, bool usable) override;
  void ExplainTactics(GameTeam team, int32_t tacticsID, TacticsActivation reason) override;

  void ShowPlayTime(GameTeam team) override;
  void HidePlayTime(GameTeam team) override;
  void OnPlayTimeReset(GameTeam team, bool scarce) override;
  void OnExtraTimeBegan(GameTeam team) override;
  void OnAiming(GameTeam team) override;
  void OnAimed(bool tooLate) override;
  void HideCountDown() override;

  void ShowChoice(bool buttonsEnabled) override;
  bool IsChoiceShown() const override;
  // With shownOff the figure is zoomed in and the menu gets no call to close, so CloseChoice()
  // remains to be called. Without it this is the same as CloseChoice().
  void EndChoice(bool shownOff) override;
  void CloseChoice() override;
  // Parties whose number is NO_OBJECT are passed over, so a contest with a single party can be
  // handed in as well.
  void RollPowers(const PowerParties& parties) override;
  void StopPowers() override;
  bool ArePowersRolling() const override;
  // The new power is set in either case; told decides whether the difference is shown by an effect
  // too.
  void OnShootPowerChanged(GameTeam team, bool told) override;
  void ClosePowers(GameTeam team) override;
  void RaisePowers(bool raised) override;
  void ShowWheel(const std::shared_ptr<KeeperWheel>& wheel) override;
  // False before the first ShowWheel() and again once the task of the wheel has exited.
  bool IsWheelShown() const override;

  // -1 begins in the bird's eye view, 0 flies there from the place view, and from 1 on it is an
  // opening film, counted from one.
  void BeginView(int32_t opening) override;
  void MoveToBirdsEye(bool atOnce) override;
  void MoveToTop() override;
  bool IsViewedFromAbove() const override;
  // An empty list keeps the targets the camera has; any other list replaces them.
  void Track(std::initializer_list<FieldObject*> targets) override;
  void AddCameraLookTarget(FieldObject& target) override;
  void FocusVertical(FieldObject& target, float offsetY, bool atOnce) override;
  void FocusShoot() override;
  void PlayShake(float intensity, int32_t time) override;
  void StopShake() override;
  bool IsViewMoving() const override;
  void TurnView() override;
  void OnViewTurned() override;
  bool IsViewTurning() const override;
  void WidenView(bool wide) override;
  engine::Vector3 GetEye() const override;

  bool IsTouched(MatchBar bar, const engine::Vector2& point) const override;
  void MakeRoom(GameTeam team, const engine::Vector2* finger) override;
  void ShowMovesOf(Character& character) override;
  void ShowTeam() override;
  void ShowControlGuide(bool bendable) override;
  void HideControlGuide() override;
  void ShowFirstPass(const Character& receiver) override;

  void TellShot(int32_t time) override;
  bool IsSpeaking(GameTeam team) const override;
  bool IsSpeechOffered() const override;
  void TellConnection(std::string_view textID) override;

 private:
  // Index 0 and 1 must fit the numbers of the two sides in GameTeam. GameTeam::None names no side
  // and must not be used as an index.
  template <class T>
  using Pair = std::array<engine::Ref<T>, 2>;

  // Gives the camera the callback that fits the masks of field and goals to each new view point.
  void LoadView();
  // Follows the reference without a check, so the timers of both sides must exist before a method
  // such as MoveToTop() asks for one.
  PlayTimer& TimerOf(GameTeam team) const { return *f_playTimers[static_cast<size_t>(+team)]; }
  SideGauge& GaugeOf(GameTeam team) const { return *f_sideGauges[static_cast<size_t>(+team)]; }

  engine::Ref<Telop> f_telop;
  engine::Ref<KizunaSpurt> f_kizunaSpurt;
  engine::Ref<MatchTalk> f_matchTalk;
  engine::Ref<ManagerEffect> f_managerEffect;
  engine::Ref<HalfTime> f_halfTime;
  // Replaced by each ShowWheel(), so IsWheelShown() speaks of the latest wheel only.
  engine::Ref<SpecialMoveRoulette> f_roulette;
  engine::Ref<NetworkInformation> f_information;
  engine::Ref<TutorialFinger> f_hand;
  /// At whom the hand points.
  engine::Ref<const Character> f_firstReceiver;
  /// What the player was arranging when the match needed him. He finds it when he comes back.
  std::shared_ptr<TeamEntity> f_unfinishedTeam;
  Pair<PlayTimer> f_playTimers;
  Pair<SideGauge> f_sideGauges;
  Pair<FormationGuide> f_formationGuides;
  /// Closed by a finger.
  bool f_gameMenuClosed = false, f_scoreBoardClosed = false, f_sideGaugeClosed = false;
};

}  // namespace Orvane
