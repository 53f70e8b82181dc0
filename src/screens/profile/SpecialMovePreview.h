#pragma once

#include "engine/Delegate.h"
#include "framework/Task.h"
#include "framework/GameTypes.h"

#include <memory>
#include <vector>

namespace Orvane {

class CharacterEntity;
class CharacterFigure;
class SpecialMoveClipDirector;
struct SpecialMoveClipInfo;

/// A special move as a match shows it, on a pitch of its own: its owner plays it with partners and opponents out of the
/// player's teams. It ends by itself. While the clip runs, no menu is seen; whoever starts it hears of its beginning and its end.
class SpecialMovePreview final : public Task {
 public:
  using Callback = engine::Delegate<void()>;

  SpecialMovePreview(std::shared_ptr<CharacterEntity> character, int32_t specialMoveID, Callback onStart, Callback onEnd);

  /// Null for a move without a movie: a cut-in needs a match around it.
  static SpecialMoveClipInfo* FindMovie(const CharacterEntity& character, int32_t specialMoveID);

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  enum : int32_t { PHASE_LOAD, PHASE_PLAY };

  void BuildPitch();
  void CastFigures();
  void AddFigure(const std::shared_ptr<CharacterEntity>& character, GameTeam team);
  bool IsReady() const;
  void OnClipStarted();
  void OnClipEnded();

  const std::shared_ptr<CharacterEntity> f_character;
  const int32_t f_specialMoveID;
  Callback f_onStart, f_onEnd;
  std::vector<engine::Ref<CharacterFigure>> f_figures;
  engine::Ref<SpecialMoveClipDirector> f_director;
};

}  // namespace Orvane
