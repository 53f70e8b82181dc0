#pragma once

#include "framework/Task.h"

#include <array>
#include <vector>

namespace Orvane {

class Camera;
class CharacterFigure;
class MenuSprite;
class Model;

/// Before the kick-off both sides stand on small stages of their own, seen in two panels with what is known of the teams.
/// The match lends its figures and always gets them back.
class MatchTalkFigure final : public Task {
 public:
  enum Team : size_t { Player, Enemy, Num };
  /// Up to five, the captain first.
  using Figures = std::vector<engine::Ref<CharacterFigure>>;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1, PHASE_PLAY = 2;

  void Load(std::array<Figures, Num> figures);
  bool IsReady() const { return f_ready; }
  void Play();
  /// The play has come to its end.
  bool IsFinished() const { return f_finished; }
  /// The panels make room for the pitch.
  void Leave();
  /// Where what a side says hangs; null before it is ready.
  engine::SceneObject* GetBalloonHookObject(Team team) const;

  void OnAwake() override { SetName("MatchTalkFigure"); }
  void OnUpdate() override;
  void OnDestroy() override { ReturnFigures(); }
  using Task::Exit;
  void Exit() override;

 private:
  void RequestFiles();
  bool IsLoading() const;
  void CreateScene();
  void ShowTeam(Team team);
  void CreateLight();
  void HookFigures(Team team);
  void ReturnFigures();

  std::array<Figures, Num> f_figures;
  std::vector<engine::Ref<CharacterFigure>> f_hooked;
  std::array<engine::Ref<Camera>, Num> f_cameras;
  engine::Ref<Model> f_model;
  engine::Ref<MenuSprite> f_panels;
  bool f_ready = false, f_waited = false, f_finished = false;
};

}  // namespace Orvane
