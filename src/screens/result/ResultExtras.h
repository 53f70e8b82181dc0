#pragma once

#include "rules/LeagueScore.h"
#include "ui/Dialog.h"
#include "ui/SubScreen.h"

namespace Orvane {

struct CharacterInfo;
struct StageInfo;

/// A character says again what he says after a league match. A tap ends it, also before he has spoken.
class ResultRivalTalk : public FrontSubScreen {
 public:
  ResultRivalTalk(CharacterInfo& characterInfo, Define::GameResult gameResult, std::string text)
      : f_characterInfo(characterInfo), f_gameResult(gameResult), f_text(std::move(text)) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnUpdate() override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;

 protected:
  /// Asked in each tick, until he does.
  virtual bool Talks();

  engine::Ref<MenuSprite> f_panel;

 private:
  CharacterInfo& f_characterInfo;
  const Define::GameResult f_gameResult;
  const std::string f_text;
  engine::Ref<MenuSprite> f_balloon;
  /// Since it has opened.
  int32_t f_time = 0;
};

/// After a match against the rivals of a league: how much of their power it has taken, and what their captain says to it. Whoever
/// opens it closes it.
class RivalResult final : public ResultRivalTalk {
 public:
  /// `stage` has a captain among its opponents.
  RivalResult(const StageInfo& stage, Define::GameResult gameResult, const RivalPower& power);

  /// Until he has spoken.
  bool IsBusy() const override { return f_restTime < TIME_REST; }

  void OnAwake() override;
  void OnMenuSpriteSet() override;
  void OnClosed(int32_t groupNo) override { Exit(); }
  void OnScreenTapped(const engine::Vector3& touchPosition) override {}
  void OnBackKey() override {}

 private:
  /// Ticks between the last blow and his words.
  static constexpr int32_t TIME_REST = 8;

  bool Talks() override;
  void ShowPower();
  void Shake();

  const RivalPower f_power;
  /// As the gauge shows it.
  int32_t f_shownPower;
  int32_t f_waitTime = 0, f_hitTime = 0, f_restTime = 0;
};

/// A car brings a present.
class SendPresentDialog final : public Dialog {
 public:
  enum class Type : int32_t { Normal, Rare };

  explicit SendPresentDialog(Type type);

  void OnMenuSpriteSet() override;

 private:
  const Type f_type;
};

}  // namespace Orvane
