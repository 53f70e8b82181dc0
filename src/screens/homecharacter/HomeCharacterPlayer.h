#pragma once

#include "script/PageWindow.h"

namespace Orvane {

class Puppet;
class ScriptPlayer;
struct HomeCharacterVoiceInfo;

/// What a character of home says.
class HomeCharacterBalloonWindow final : public SpeechBalloon {
 public:
  HomeCharacterBalloonWindow(engine::SceneObject* hookObject, int32_t renderLayer, Define::SE talkSound);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 protected:
  MenuSprite* GetBalloon() const override { return f_sprite; }
  Define::SE GetTalkSound() const override { return f_talkSound; }
  /// A closed one opens first.
  void Begin() override;
  /// It is written on while it still opens: nobody sees it empty.
  bool CanUpdate() const override { return IsOpened() || IsOpening(); }

 private:
  const engine::Ref<engine::SceneObject> f_hookObject;
  const int32_t f_renderLayer;
  const Define::SE f_talkSound;
  engine::Ref<MenuSprite> f_sprite;
};

/// A character comes up from below the screen, says a line as the line's script has it, and leaves. At home it stands beside
/// the parcels; where its lines are chosen it has the screen for itself, and can be skipped.
class HomeCharacterPlayer final : public Task {
 public:
  enum class SceneType : int32_t { Home, CharacterSetting };
  enum : int32_t { PHASE_LOAD = 1, PHASE_PUPPET_IN, PHASE_SCRIPT_PLAY, PHASE_PUPPET_OUT };

  HomeCharacterPlayer(const HomeCharacterVoiceInfo& homeCharacterVoiceInfo, SceneType sceneType,
                      engine::SceneObject* hookObjectPuppet = nullptr, engine::SceneObject* hookObjectBalloonWindow = nullptr);

  // For its script
  int32_t GetVoiceID() const;
  void OpenBalloonWindow();
  void CloseBalloonWindow();
  /// An empty text stands for the line itself.
  void PlayBalloonWindow(std::string_view text);
  /// It opens, closes, or is being written on.
  bool IsAnimatingBalloon() const;

  void OnAwake() override;
  void OnUpdate() override;
  using Task::Exit;
  void Exit() override;

 private:
  void Load();
  void PlayScript();

  const HomeCharacterVoiceInfo& f_homeCharacterVoiceInfo;
  const SceneType f_sceneType;
  const engine::Ref<engine::SceneObject> f_hookObjectPuppet, f_hookObjectBalloonWindow;
  engine::Ref<Puppet> f_puppet;
  engine::Ref<HomeCharacterBalloonWindow> f_balloonWindow;
  engine::Ref<ScriptPlayer> f_scriptPlayer;
  engine::Ref<MenuSprite> f_skipButton;
};

}  // namespace Orvane
