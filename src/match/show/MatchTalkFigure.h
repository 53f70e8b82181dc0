#pragma once

#include "engine/Vector.h"
#include "framework/Task.h"

#include <array>
#include <string>
#include <vector>

namespace engine {
class Camera;
}

namespace Orvane {

class Camera;
class CharacterFigure;
class MenuSprite;
class Model;
class TeamParam;

/// Before the kick-off both sides stand on small stages of their own, seen in two panels with what is known of the teams.
/// The match lends its figures and always gets them back.
class MatchTalkFigure final : public Task {
 public:
  enum Team : size_t { Player, Enemy, Num };
  /// Up to five, the captain first.
  using Figures = std::vector<engine::Ref<CharacterFigure>>;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1, PHASE_PLAY = 2, PHASE_STOP = 3;

  /// Where a side is copied, the scene has figures of its own.
  void Load(std::array<Figures, Num> figures, const std::array<bool, Num>& copied = {});
  bool IsReady() const { return f_ready; }
  void Play();
  /// The stages close; the scene ends with that, or can be played again.
  void Stop(bool exitsWhenStopAnimation);
  /// Both sides stand there for once more.
  void Wait() { f_waited = false; }
  bool IsPlaying() const { return GetPhase() == PHASE_PLAY; }
  bool IsStopping() const { return GetPhase() == PHASE_STOP; }
  /// The play has come to its end.
  bool IsFinished() const { return f_finished; }
  /// The panels make room for the pitch.
  void Leave();
  /// Where what a side says hangs; null before it is ready.
  engine::SceneObject* GetBalloonHookObject(Team team) const;
  engine::Vector3 GetBalloonPosition(Team team) const;
  /// On the screen, by the place in the list.
  engine::Vector3 GetCharacterFigurePosition(Team team, int32_t index) const;

  // What the panels say, where no match tells it
  void SetTeamName(std::string myTeamName, std::string enemyTeamName);
  void SetTeamPowerText(std::string myTeamPower, std::string enemyTeamPower);
  void SetTeamClass(int32_t myTeamClass, int32_t enemyTeamClass);

  void OnAwake() override { SetName("MatchTalkFigure"); }
  void OnUpdate() override;
  void OnDestroy() override {
    ShowPitch();
    ReturnFigures();
  }
  using Task::Exit;
  void Exit() override;

 private:
  struct Card {
    std::string name, power;
    int32_t teamClass = 0;
  };

  void RequestFiles();
  bool IsLoading() const;
  void CreateScene();
  void TakeCard(Team team, const TeamParam& teamParam);
  void ShowCard(Team team);
  void CreateLight();
  void HookFigures(Team team);
  void ReturnFigures();
  void ShowPitch();

  std::array<Figures, Num> f_figures;
  std::array<bool, Num> f_copied{};
  std::array<Card, Num> f_cards;
  std::vector<engine::Ref<CharacterFigure>> f_hooked;
  std::array<engine::Ref<Camera>, Num> f_cameras;
  /// The pitch's, while nobody sees it.
  engine::Ref<engine::Camera> f_covered;
  engine::Ref<Model> f_model;
  engine::Ref<MenuSprite> f_panels;
  bool f_ready = false, f_waited = false, f_finished = false, f_exitsWhenStopAnimation = false;
};

}  // namespace Orvane
