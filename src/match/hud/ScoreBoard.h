#pragma once

#include "framework/Tween.h"
#include "match/core/Clocks.h"
#include "match/play/Match.h"
#include "ui/Menu.h"

namespace Orvane {


/// The bar above the pitch: score, clock or turns, both teams, and what each has saved up for its tactic. It answers for time,
/// turns and score, too. The numbers are those of `Match()`; the own side stands on the left.
class ScoreBoard final : public Menu {
 public:
  using Mode = ScoreBoardMode;
  enum MenuGroup : int32_t {
    MENU_GROUP_SCORE_BOARD, MENU_GROUP_LEFT_TEAM, MENU_GROUP_RIGHT_TEAM, MENU_GROUP_LEFT_TACTICS, MENU_GROUP_RIGHT_TACTICS,
    MENU_GROUP_AUTO_MODE, MENU_GROUP_NUM
  };
  enum class TTPViewMode : int32_t { Gauge, Number };
  enum class TacticsMenuType : int32_t { Available, AvailableForEnemyTeam, AvailableForOwnTeam, NotYet };

  static constexpr int64_t SECOND = 1'000'000;
  static constexpr int32_t TURN_LIMIT_NUM = 5, CLOSING_SECONDS = 10;
  static constexpr std::string_view PARTS_NAME_TACTICS_BUTTON = "button_ttp", PARTS_NAME_SCORE_BUTTON = "button_score";

  void SetMode(Mode mode) { clock().mode = mode; }
  Mode GetMode() const { return clock().mode; }

  // Time. Whoever asks says whether additional time counts.
  void SetTimeLimit(int32_t seconds) { clock().timeLimitMicroseconds = seconds * SECOND; }
  int32_t GetTimeLimit(bool additional) const { return ToSeconds(Clocks::TimeLimit(clock(), additional)); }
  int64_t GetTimeLimitMicroseconds(bool additional) const { return Clocks::TimeLimit(clock(), additional); }
  void SetMaxDiplayTime(int32_t seconds) { clock().maxDisplayTime = seconds; }
  int32_t GetMaxDiplayTime(bool additional) const { return clock().maxDisplayTime + (additional ? clock().additionalTime : 0); }
  void SetAdditionalTime(int32_t seconds) { Clocks::SetAdditionalTime(clock(), seconds); }
  void SetMaxAdvancePlayingTime(int32_t seconds) { clock().maxAdvancePlayingTime = seconds; }
  void SetGameTime(int32_t seconds) { SetGameTimeMicroseconds(seconds * SECOND); }
  void SetGameTimeMicroseconds(int64_t microseconds) { Clocks::SetGameTime(clock(), microseconds); }
  void AddGameTime(int32_t seconds);
  void ResetGameTime() { SetGameTimeMicroseconds(0); }
  int32_t GetGameTime() const { return ToSeconds(Clocks::GameTime(clock())); }
  int64_t GetGameTimeMicroseconds() const { return Clocks::GameTime(clock()); }
  int32_t GetRemainingTime(bool additional) const { return ToSeconds(Clocks::RemainingTime(clock(), additional)); }
  int64_t GetRemainingTimeByMicroSeconds(bool additional) const { return Clocks::RemainingTime(clock(), additional); }
  int32_t GetElapsedTime() const { return Clocks::ElapsedSeconds(clock()); }
  int32_t GetElapsedTimeByMilliSecond() const { return Clocks::ElapsedMilliseconds(clock()); }
  int32_t GetDisplayTime() const { return Clocks::DisplayTime(clock()); }
  int32_t GetDisplayTimeByMilliSecond() const { return Clocks::DisplayTimeByMillisecond(clock()); }
  int32_t GetDifferenceTimeFromStart() const {
    return ToSeconds(clock().gameTimeMicroseconds - clock().startGameTimeMicroseconds);
  }
  bool IsTimeLimit(bool additional) const { return Clocks::IsTimeLimit(clock(), additional); }
  void UpdateStartGameTime() { clock().startGameTimeMicroseconds = clock().gameTimeMicroseconds; }
  void StartGameTime() { clock().started = true; }
  void StopGameTime() { clock().started = false; }
  void EnableAutoUpdateGameTime() { clock().autoUpdateEnabled = true; }
  void DisableAutoUpdateGameTime() { clock().autoUpdateEnabled = false; }
  /// The last seconds or turns of a half glow at the edges of the screen.
  void EnableTimeCountEffect() { f_enabledTimeCountEffect = true; }
  void DisableTimeCountEffect() { f_enabledTimeCountEffect = false; }

  // Turns
  bool IsEnabledTurnCount() const { return Clocks::CountsTurns(clock()); }
  void SetMaxGameTurn(int32_t turns) { clock().maxGameTurn = turns; }
  int32_t GetMaxGameTurn() const { return clock().maxGameTurn; }
  void SetElapsedGameTurn(int32_t turns) { clock().gameTurn = turns; }
  int32_t GetElapsedGameTurn() const { return clock().gameTurn; }
  void NextGameTurn() { ++clock().gameTurn; }
  void ResetGameTurn() { clock().gameTurn = 0; }
  /// What is left.
  int32_t GetGameTurn() const { return Clocks::RemainingTurns(clock()); }

  // Sides
  void SetScore(GameTeam team, int32_t score) { Match().side(team).points.SetScore(score); }
  void AddScore(GameTeam team, int32_t score) { SetScore(team, GetScore(team) + score); }
  int32_t GetScore(GameTeam team) const { return Match().side(team).points.score(); }
  void SetTeamName(GameTeam team, std::string_view name);
  void SetTeamSticker(GameTeam team, int32_t stickerID);
  void SetGameHalf(GameHalf half);
  /// Marks whose turn it is.
  void ChangePlayTurn(GameTeam team);
  void ShowPenguinGuardIcon(GameTeam team, int32_t count);

  // What a side has saved up for its tactic. Sides without a tactic show nothing of it.
  void SetTTP(GameTeam team, int32_t nowTTP);
  /// Forced: even when nothing has changed.
  void UpdateTTP(GameTeam team, int32_t beforeTTP, int32_t afterTTP, bool animationPlayed, bool forced);
  /// Takes over another maximum of the side.
  void ResetMaxTTP(GameTeam team);
  void ChangeTTPViewMode(TTPViewMode viewMode);
  bool IsEnableTactics(GameTeam team) const;
  void DisableTacticsButton(GameTeam team);
  /// The banner that tells whether the tactic can be used now.
  void ShowTacticsButton(GameTeam team, TacticsMenuType type);
  void HideTacticsButton(GameTeam team);
  void OpenButtonGuideOfTacticsUseError(GameTeam team, int32_t tacticsID, TacticsActivation result);
  engine::Vector3 GetTTPGaugePosition(GameTeam team) const;

  const engine::Vector3& GetItemStackedPosition() const { return f_itemStackedPosition; }
  bool IsTouching(const engine::Vector2& point) const;
  void SetRenderLayer(int32_t renderLayer);
  static int32_t ToMenuGroupNo(Define::TeamMenuDirection direction) { return +direction + MENU_GROUP_LEFT_TEAM; }

  using Menu::Open;
  /// Unless scripts or a substitution keep it away.
  void Open() override { Open(0, true); }
  void Open(int32_t delayTime, bool forced);
  void OpenAutoMode() { Menu::Open(MENU_GROUP_AUTO_MODE); }
  void CloseAutoMode() { Menu::Close(MENU_GROUP_AUTO_MODE); }
  void EnableOpen() { f_openEnabled = true; }
  void DisableOpen() { f_openEnabled = false; }

  bool disableGameTurn = false;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  struct TTP {
    Tween tween;
    int32_t value = 0, max = 0;
  };

  static MatchClock& clock() { return Match().clock; }
  static int32_t ToSeconds(int64_t microseconds) { return static_cast<int32_t>(microseconds / SECOND); }
  bool IsSpriteSet() const { return f_menuSprites[0] != nullptr; }
  /// Null before the board is there.
  MenuSprite* HeaderOf(GameTeam team) const;
  int32_t TacticsGroupOf(GameTeam team) const;

  void ShowMode();
  void ShowNumbers();
  void UpdateTimeCountEffect();
  void MoveTTP();
  void PlayTTPAnimation(GameTeam team);
  void OnTacticsButtonDecided(int32_t groupNo);

  std::array<engine::Ref<MenuSprite>, MENU_GROUP_NUM> f_menuSprites;
  /// What the board shows at the moment; -1 for nothing yet.
  int32_t f_shownMode = -1, f_shownTime = -1, f_shownTurn = -1, f_shownHalf = -1, f_shownTeam = -1;
  std::array<int32_t, 2> f_shownScores{-1, -1}, f_shownGuards{-1, -1};
  bool f_enabledTimeCountEffect = false, f_openEnabled = true;
  std::array<TTP, 2> f_ttps;
  TTPViewMode f_ttpViewMode = TTPViewMode::Gauge;
  engine::Vector3 f_itemStackedPosition{0, 1600, 0};
};

}  // namespace Orvane
