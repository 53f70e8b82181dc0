#pragma once

#include "script/PageWindow.h"

namespace Orvane {

/// A lesson's balloon at the edge of the screen, with the one who teaches beside it.
class TutorialBalloonWindow final : public SpeechBalloon {
 public:
  enum class Character : int32_t { Varo, Selik, Drovan, Num };
  enum class PositionType : int32_t { Bottom, SpecialMove, Top };

  TutorialBalloonWindow();

  using SpeechBalloon::Open;
  /// The teacher comes first; the balloon comes with its first page.
  void Open() override;
  using SpeechBalloon::IsOpened;
  bool IsOpened() const override { return IsOpened(GROUP_BALLOON) && IsOpened(GROUP_GUIDE); }

  void SetPosition(PositionType positionType);
  void Hook(engine::SceneObject* target);
  void SetCharacterIcon(Character character);
  /// Takes the number of a puppet; others than the three change nothing.
  void SetCharacterIcon(int32_t characterID);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;

 protected:
  MenuSprite* GetBalloon() const override { return f_balloon; }
  void Begin() override;
  bool CanUpdate() const override { return IsOpened(GROUP_GUIDE); }

 private:
  enum : int32_t { GROUP_BALLOON, GROUP_GUIDE };

  engine::Ref<MenuSprite> f_balloon, f_guide;
  bool f_SEPlayed = false;
};

}  // namespace Orvane
