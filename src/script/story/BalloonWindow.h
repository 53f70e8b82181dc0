#pragma once

#include "script/PageWindow.h"

#include <array>

namespace Orvane {

/// What the puppets of a story say: a balloon of one of four shapes, with the speaker's name, and a tail towards the speaker.
class BalloonWindow final : public SpeechBalloon {
 public:
  enum class Type : int32_t { None = -1, Normal, Shout, Narration, Smoke, Num };

  BalloonWindow();

  void SetType(Type type);
  /// Points the tail at the speaker's place on the stage.
  void SetPositionTail(int32_t grid);
  void SetCharacterName(std::string_view characterName);
  void SetTalkSound(Define::SE talkSound) { f_talkSound = talkSound; }
  bool IsShown() const;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override {}
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 protected:
  MenuSprite* GetBalloon() const override { return f_balloons[static_cast<size_t>(f_type)]; }
  Define::SE GetTalkSound() const override { return f_talkSound; }
  /// Only a balloon that stands is written on.
  bool CanType() const override;

 private:
  void HookFeedPageIcon();

  Type f_type = Type::Normal;
  std::array<engine::Ref<MenuSprite>, static_cast<size_t>(Type::Num)> f_balloons;
  Define::SE f_talkSound = Define::SE::MessageBoy;
};

}  // namespace Orvane
