#pragma once

#include "match/play/FieldObject.h"
#include "match/show/FieldShadow.h"

#include <string>

namespace Orvane {

class Model;
struct GimmickInfo;

/// Base of what lies on the pitch besides characters and ball. Its model tells its outline.
class GimmickObject : public FieldObject {
 public:
  explicit GimmickObject(const GimmickInfo& info) : f_info(info) {}

  static std::string GetModelFileName(int32_t gimmickID);

  GimmickState& state() { return *f_state; }
  const GimmickState& state() const { return *f_state; }
  const GimmickInfo& info() const { return f_info; }
  void JoinMatch(ObjectNo no) override;
  void LeaveMatch() override;

  bool IsReady() const { return GetPhase() != PHASE_LOAD; }
  /// Somebody has had it, or its time is over: only its end is still to be seen.
  bool HasGone() const { return GetPhase() == PHASE_KILL || IsExited(); }
  /// For one that lay there before: nothing is heard.
  void DisableAppearanceSound() { f_appearanceSoundEnabled = false; }

  /// Once it has loaded.
  virtual void OnReady() {}
  /// Between two turns. The next one waits for `IsTurnChangeEnd`, which is asked in every tick.
  virtual void OnChangeTurn() {}
  virtual bool IsTurnChangeEnd() { return true; }
  /// A play does not end before it has come to rest.
  virtual bool IsMoving() const { return false; }

  void Show() override;
  void Hide() override;
  void OnLoad() override;
  /// For the match it is no more, however long its end is seen.
  void OnKill() override;
  void OnLoading() override;
  void OnUpdatePosition() override;
  void OnUpdateRotation() override;
  void OnDestroy() override;

 protected:
  /// Whose model it shows.
  virtual int32_t GetFigureID() const { return GetID(); }
  /// It goes with the object.
  void AddShadow(FieldShadow::Type type, float size);

  const GimmickInfo& f_info;
  engine::Ref<Model> f_model;
  bool f_appearanceSoundEnabled = true;

 private:
  void BuildBody();

  Lent<GimmickState> f_state;
};

}  // namespace Orvane
