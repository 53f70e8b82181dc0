#pragma once

#include "match/clips/BaseClipDirector.h"
#include "match/clips/BaseClipPlayer.h"

namespace Orvane {

struct SpecialMoveClipInfo;
struct SpecialMoveInfo;

/// Shows a special move: as a movie in place of the match, or as a cut-in over it.
class SpecialMoveClipDirector final : public BaseClipDirector {
 public:
  /// The width of the sector in front of a shooter, and of the one behind, in degrees.
  static constexpr float BRANCH_DIRECTION_FRONT_RANGE = 40;

  /// In a match.
  SpecialMoveClipDirector(int32_t specialMoveID, Character* selectedCharacter, Figures characterFigureList,
                          Define::Direction direction, GameHalf gameHalf, CallbackMethod onStartCallbackMethod,
                          CallbackMethod onEndCallbackMethod);
  /// A preview in a menu.
  SpecialMoveClipDirector(int32_t specialMoveID, CharacterFigure* selectedCharacterFigure, Figures characterFigureList,
                          CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod);

  /// With all that the others find out by themselves. What is `None` here they find out, too.
  struct Staging {
    Define::MainSeries telopSeries = Define::MainSeries::None;
    Define::Direction direction = Define::Direction::BottomToTop;
    int32_t highgradeStage = 0;
    GameTeam team = GameTeam::None;
    GameHalf half = GameHalf::First;
    Define::ClipBranchDirection clipBranchDirection = Define::ClipBranchDirection::None;
  };
  SpecialMoveClipDirector(int32_t specialMoveID, CharacterFigure* selectedCharacterFigure, Figures characterFigureList,
                          const Staging& staging, CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod);

  /// Which way a clip with several goes. `angle` leads from the shooter to the user: 0 along +x, 90 along +z.
  static Define::ClipBranchDirection GetBranchDirection(Define::ClipBranchType branchType, std::optional<float> angle,
                                                        Define::DominantFoot dominantFoot, Define::Direction direction);

  void OnAwake() override;

 protected:
  void OnLoad() override;
  void OnClipPlayStart() override;
  void OnClipPlayEnd() override;
  void InitClip() override { CastActors(false); }

 private:
  SpecialMoveClipInfo* f_specialMoveClipInfo = nullptr;
  Define::MainSeries f_telopSeries = Define::MainSeries::None;
  Define::ClipBranchDirection f_clipBranchDirection = Define::ClipBranchDirection::None;
  int32_t f_specialMoveHighgradeStage = 0;
};

/// What movies and cut-ins of special moves have in common.
class SpecialMovePlayer : public BaseClipPlayer {
 public:
  struct Telop {
    Define::MainSeries series = Define::MainSeries::None;
    int32_t gradeStage = 0;
  };

 protected:
  void SetClip(SpecialMoveClipInfo& specialMoveClipInfo, const Telop& telop, Define::Direction direction);
  /// Writes the name of a move without a banner of its own, and shows how far the move has been trained.
  void FillTelop(MenuSprite& telop) const;
  /// The voices with which the first actor calls the move.
  std::vector<int32_t> FindVoices() const;
  void SetVoice(int32_t voiceID);

  int32_t GetNumOfPlayingActors() const override;
  Define::ActorType GetActorType(int32_t index) const override;
  void OnPlaySound(SoundType soundType, SoundClip soundClip) override {}

  SpecialMoveClipInfo* f_specialMoveClipInfo = nullptr;
};

/// The movie. Its last picture stays as a still, under which the match comes back.
class SpecialMoveClipPlayer final : public SpecialMovePlayer {
 public:
  using CallbackMethod = BaseClipDirector::CallbackMethod;

  void SetData(SpecialMoveClipInfo& specialMoveClipInfo, Define::ClipBranchDirection clipBranchDirection, const Telop& telop,
               const Figures& mainCharacterFigureList, const Figures& subCharacters, Define::Direction direction);
  /// Around the moment in which the still is taken.
  void SetCaptureCallback(CallbackMethod onCaptureStart, CallbackMethod onCaptureEnd);

 protected:
  void _FadeOut() override;
  void CreateRootEffect() override;
  void CreatePlayCamera() override;
  void CreateEffectTelop() override;
  void OnPlayTimeline() override;
  void OnReceiveParam(Label label, int32_t) override { AttachTelop(label); }
  void WipeFadeIn() override;

 private:
  CallbackMethod f_onCaptureStart, f_onCaptureEnd;
};

}  // namespace Orvane
