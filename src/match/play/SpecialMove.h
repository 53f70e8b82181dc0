#pragma once

#include "framework/Task.h"
#include "framework/GameTypes.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/RigidBody.h"
#include "player/CharacterEntity.h"

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Orvane {

class Ball;
class Character;
class KeeperWheel;
class Player;
class SpecialMoveClipDirector;
class SpecialMovePower;
class SpecialMovePowerCompare;

/// A contest that ends an exchange of special moves: whatever it is asked for success, the player's own side has won.
class ISpecialMoveAdditionalEvent {
 public:
  virtual bool IsFinished() const = 0;
  virtual bool IsSuccessed() const = 0;
  virtual bool IsFailed() const = 0;

 protected:
  ~ISpecialMoveAdditionalEvent() = default;
};

/// Plays an exchange of special moves: the clip, the contest, and what it leaves on the pitch.
class SpecialMove final : public Task {
 public:
  using Move = CharacterEntity::SpecialMove;
  using PlayMode = SpecialMovePlayMode;
  using Result = SpecialMoveResult;
  using UseTiming = SpecialMoveUseTiming;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_CLIP_PLAY = 5, PHASE_PREPARATION = 15, PHASE_RESULT_REFLECT = 16,
                           PHASE_SHOOT_CATCH = 20, PHASE_JUDGE = 22;

  void Play(std::shared_ptr<Move> specialMove, Player* activePlayer, PlayMode playMode, Character* selectedCharacter,
            GamePlayTurn playTurn);
  bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }
  Result GetResult() const { return f_result; }
  bool IsWinResult() const { return f_result == Result::Success || f_result == Result::CounterShoot; }
  // Between a shot and the keeper. It has ended once nothing is left to update.
  void OnAdditionlEffectStart();
  void OnAdditionlEffectUpdate();

  static bool GiveStatusCondition(Character& character, const Move& specialMove);
  static void PlayShootEffect(Ball& ball, const Move& specialMove);
  static void SetBallKeepCharacter(const Character* wonCharacter);
  /// Who of the user's side takes part, in the order of the clip's roles.
  static std::vector<Character*> GetCharacterListThatMatchedCondition(Character* user, const Move& specialMove,
                                                                      const std::vector<Character*>& exclusionCharacterList,
                                                                      Define::ActorType actorType);

  // Partners: the first candidate who meets the condition. The user is none.
  static Character* FindCharacterSatisfyPartnerCondition(const Character* user, std::span<Character* const> characters,
                                                         const SpecialMovePartnerConditionInfo* partnerInfo, GameTeam team);
  static CharacterEntity* FindCharacterSatisfyPartnerCondition(const CharacterEntity* user, TeamMembers characterEntities,
                                                               const SpecialMovePartnerConditionInfo* partnerInfo);
  static CharacterInfo* FindCharacterSatisfyPartnerCondition(const CharacterInfo* user,
                                                             std::span<CharacterInfo* const> characterInfos,
                                                             const SpecialMovePartnerConditionInfo* partnerInfo);
  static bool IsCharacterSatisfyPartnerCondition(const CharacterEntity* characterEntity,
                                                 const SpecialMovePartnerConditionInfo* partnerInfo);

  // What a move is shown with. Empty for a missing record.
  static std::string GetTelopEffectPrefabName(SpecialMoveClipInfo* clipInfo, Define::MainSeries telopSeries);
  static std::string GetClipPrefabName(SpecialMoveClipInfo* clipInfo);
  static std::string GetTimelineName(SpecialMoveClipInfo* clipInfo, Define::ClipBranchDirection clipBranchDirection);
  static std::string GetSoundSheetName(const SpecialMoveClipInfo* clipInfo);
  static int32_t GetSoundSheetNo(const SpecialMoveClipInfo& clipInfo) { return clipInfo.fileID + 170'000'000; }
  static std::string GetTelopEffectHighgradeTextureName(const SpecialMoveClipInfo* clipInfo, int32_t highgradeStage);
  static std::vector<std::string> GetResourceNames(int32_t specialMoveID, int32_t usedCharacterID);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum class BlockType : int32_t { Dribble, Shoot };

  // What is shown, and settled on the way
  void Begin();
  void ShowPowers();
  void PlayClip();
  void StartClip();
  /// Both sides know their numbers by the middle of the clip.
  void UpdateClip();
  void OnClipStarted();
  void OnClipEnded();
  void PlayKeeperContest();
  void Judge();
  void ClosePowers();

  // What the exchange leaves on the pitch: at once, then tick by tick until it is over
  void CleanupShoot();
  void CleanupDribble();
  void CleanupShootBlock();
  void CleanupDribbleBlock();
  void CleanupKeeper();
  void Reflect();
  void ReflectShoot();
  void ReflectDribble();
  void ReflectShootBlock();
  void ReflectDribbleBlock();
  void ReflectKeeper();
  void BounceOff();
  void Finish();

  /// To the ball's closest side of the character.
  void BringBallTo(const Character& character, RigidBodyType type, bool bounds);
  void TakeBall(const Character& winner);
  void PutBallDown(const Character* keeper, RigidBodyType type);

  Result f_result = Result::None;
  PlayMode f_playMode = PlayMode::Movie;
  Define::SpecialMoveType f_type = Define::SpecialMoveType::None;
  BlockType f_blockType = BlockType::Dribble;
  std::shared_ptr<Move> f_specialMove;
  engine::Ref<Player> f_activePlayer;
  engine::Ref<Character> f_selectedCharacter;
  GamePlayTurn f_playTurn = GamePlayTurn::First;
  engine::Ref<SpecialMoveClipDirector> f_specialMoveClipDirector;
  /// Decides between shot and keeper: the powers alone, or the wheel.
  engine::Own<SpecialMovePowerCompare> f_compare;
  std::shared_ptr<KeeperWheel> f_wheel;
};

}  // namespace Orvane
