#pragma once

#include "ui/Dialog.h"
#include "ui/SubScreen.h"

namespace Orvane {

struct CharacterInfo;

/// A character says again what he says after a league match. A tap ends it, also before he has spoken.
class ResultRivalTalk final : public FrontSubScreen {
 public:
  ResultRivalTalk(CharacterInfo& characterInfo, Define::GameResult gameResult, std::string text)
      : f_characterInfo(characterInfo), f_gameResult(gameResult), f_text(std::move(text)) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnUpdate() override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;

 private:
  CharacterInfo& f_characterInfo;
  const Define::GameResult f_gameResult;
  const std::string f_text;
  engine::Ref<MenuSprite> f_panel, f_balloon;
  /// Since it has opened.
  int32_t f_time = 0;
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
