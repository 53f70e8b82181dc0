#pragma once

#include "framework/Task.h"
#include "framework/Tween.h"
#include "framework/DefineTypes.h"

#include <array>
#include <memory>

namespace Orvane {

class Character;

/// A movement that a script of play gives to the ball or a character, tick by tick.
class BaseMotion {
 public:
  virtual ~BaseMotion() = default;

  /// Starts it, then moves it on.
  void Run();
  /// Ends it, once.
  void Clear();
  void Exit() { exited = true; }

  Define::MotionCategory category{};
  /// A `CharacterMotionType` or a `BallMotionType`, as the category says.
  int32_t motionType = 0;
  float volume = 0;
  engine::Vector3 vector3;
  int32_t effectID = -1;
  Define::Direction direction{};
  int32_t time = 0;
  bool exited = false, cleared = false;

 protected:
  virtual void OnStart() {}
  virtual void OnUpdate() {}
  virtual void OnDestroy() {}

 private:
  bool f_started = false;
};

class CharacterMotion final : public BaseMotion {
 public:
  engine::Ref<Character> character;
  /// How far a blown-off character is: steps of its arc, and the draws that chose its spin.
  float launchAngle = 90;
  engine::Vector3 blowRotationParam;

  float GetMotionTime() const { return f_tween.GetElapsedTime(); }
  /// How fast a body must leave at that angle to come down at the target; 0 where no speed does.
  static float ComputeVectorFromAngle(const engine::Vector3& startPosition, const engine::Vector3& targetPosition, float angle);
  /// So fast, towards the target, and up by the angle.
  static engine::Vector3 ConvertFloatToVector3(float vector, float angle, const engine::Vector3& startPosition,
                                               const engine::Vector3& targetPosition);

  /// Goes on where a snapshot has left it.
  void SetBlowMotion(const engine::Vector3& rotationParam, float launchAngle, float motionTime);

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void StartBlowOff();
  void StartSpin();
  void LiftFigure();
  void UpdateMoveStraight();

  Tween f_tween;
  bool f_skipStart = false;
};

/// The ball on its way to the goal, past all physics.
class BallMotion final : public BaseMotion {
 public:
  const engine::Vector3& GetVelocity() const { return f_velocity; }

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

  engine::Vector3 f_goalPosition;
  /// One unit long, along the ground.
  engine::Vector3 f_velocity;
};

/// Runs what a script of play moves. A motion that has ended keeps its slot, and what it has done to the figure, until it
/// is removed.
class MotionDirector final : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_PLAY = 1, MOTION_NUM = 20;

  void Play() { SetPhase(PHASE_PLAY); }
  void Stop() { SetPhase(PHASE_IDLE); }
  bool IsPlaying() const { return GetPhase() == PHASE_PLAY; }

  void AddBallMotion(Define::BallMotionType type, Define::Direction direction, float volume, const engine::Vector3& vector3,
                     int32_t effectID);
  /// Null when the character has one of that type, and when all slots are taken.
  CharacterMotion* AddCharacterMotion(Define::CharacterMotionType type, Character* character, float volume,
                                      const engine::Vector3& vector3, int32_t effectID = -1);
  /// Takes any character for null.
  CharacterMotion* GetCharacterMotion(Define::CharacterMotionType type, const Character* character = nullptr) const;
  bool IsCharacterMotionPlaying(Define::CharacterMotionType type, const Character* character = nullptr) const {
    return GetCharacterMotion(type, character) != nullptr;
  }
  bool IsBallMotionPlaying(Define::BallMotionType type) const;
  void RemoveBallMotion(Define::BallMotionType type);
  void RemoveCharacterMotion(const CharacterMotion* motion);
  void RemoveCharacterMotion(Define::CharacterMotionType type, const Character* character = nullptr);
  void RemoveMotions();
  int32_t GetNumOfMotions() const;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  template <class T>
  T* Add(Define::MotionCategory category, int32_t motionType, float volume, const engine::Vector3& vector3, int32_t effectID);
  BaseMotion* Find(Define::MotionCategory category, int32_t motionType, const Character* character = nullptr) const;
  void Remove(const BaseMotion* motion);

  std::array<std::unique_ptr<BaseMotion>, MOTION_NUM> f_motionList;
};

}  // namespace Orvane
