#pragma once

#include "engine/Ref.h"
#include "framework/DefineTypes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace Orvane {

namespace Network {
class Player;
}
class AchievementChecker;
class Announcer;
class ArrowFinger;
class ArrowPass;
class ArrowShot;
class ArrowThrow;
class AutoModeEffect;
class Ball;
class BoostTimer;
class ButtonGuide;
class Character;
class CharacterChange;
class CharacterFigure;
class CountDownEffect;
class EnemySpecialMenu;
class Field;
class FieldShadow;
class Game;
class GameCamera;
class GameFooter;
class GameGrid;
class GamePowerMenu;
class GameResult;
class Gimmick;
class MaterialRuleEffect;
class MotionDirector;
class Place;
class PlayTimerGauge;
class ScoreBoard;
class SkillEffectPopup;
class SpecialMoveMenu;
class SpecialRewardChecker;
class StampMenu;
enum class GameSpeed : int32_t;
enum class GameTeam : int32_t;

/// The tasks of the match that is played, and its switches.
struct PlayedMatch {
  /// The player's side.
  GameTeam myTeam{};
  /// The opponent of a match against another player's team; null in others.
  std::shared_ptr<Network::Player> opponent;
  engine::Ref<Game> game;
  /// Ours on the left, theirs on the right.
  std::array<std::vector<engine::Ref<Character>>, 2> characters;
  std::vector<engine::Ref<Character>>& charactersOf(GameTeam team) { return characters[static_cast<size_t>(team)]; }
  std::vector<engine::Ref<CharacterFigure>> characterFigures;
  engine::Ref<Ball> ball, ballAlpha;
  engine::Ref<Field> field;
  engine::Ref<Place> place;
  engine::Ref<FieldShadow> fieldShadow;
  engine::Ref<Gimmick> gimmick;
  engine::Ref<GameGrid> gameGrid;
  engine::Ref<GameCamera> gameCamera;
  engine::Ref<MotionDirector> motionDirector;
  engine::Ref<Announcer> announcer;
  engine::Ref<GameResult> result;
  std::shared_ptr<AchievementChecker> achievementChecker;
  std::shared_ptr<SpecialRewardChecker> specialRewardChecker;

  // What the player aims with and sees around the pitch.
  engine::Ref<ArrowShot> arrowShot;
  engine::Ref<ArrowThrow> arrowThrow;
  engine::Ref<ArrowPass> arrowPass;
  engine::Ref<ArrowFinger> arrowFinger;
  engine::Ref<PlayTimerGauge> playTimerGauge;
  engine::Ref<ScoreBoard> scoreBoard;
  engine::Ref<GameFooter> gameFooter;
  engine::Ref<StampMenu> stampMenu;
  engine::Ref<GamePowerMenu> gamePowerMenu;
  engine::Ref<SkillEffectPopup> skillEffectPopup;
  engine::Ref<CharacterChange> characterChange;
  engine::Ref<EnemySpecialMenu> enemySpecialMenu;
  engine::Ref<SpecialMoveMenu> specialMoveMenu;
  engine::Ref<ButtonGuide> buttonGuide;
  engine::Ref<CountDownEffect> countDownEffect;
  engine::Ref<AutoModeEffect> autoModeEffect;
  engine::Ref<MaterialRuleEffect> materialRuleEffect;
  engine::Ref<BoostTimer> boostTimer;

  Define::Direction cameraDirection = Define::Direction::BottomToTop, cameraFirstDirection = Define::Direction::BottomToTop;
  /// The pitch is seen from its top end.
  bool isViewTurned() const { return cameraDirection != Define::Direction::BottomToTop; }
  /// Degrees by which all that faces the player is turned.
  float viewAngle() const { return isViewTurned() ? 180 : 0; }

  /// The computer plays the other side.
  bool enemyCOMEnabled = true;
  bool comFixEnabled = false;
  bool networkPlayed = false;
  /// Stopped by scripts.
  bool playTimerStopped = false, gameTimerStopped = false;
  bool friendGameTimeExtend = false;
  /// Shots may knock characters over.
  bool characterBlowoffEnabled = true;
  bool enabledPedestalChangeInGame = false, enabledMedalColorRarity = false;
  bool enabledCharacterInfoView = false, enabledCharacterBalloon = false;
  /// Only in the other half.
  bool specialMoveShootEnableOnlyEnemyCoat = false;
  bool guardItemEveryTurnEntry = true;
  /// Resumed from a snapshot.
  bool gameRestarted = false;

  // Before and after the last change of players: five on the pitch and one on the bench. None without a change.
  std::optional<std::array<int32_t, 6>> oldMyCharacterIDs, changedMyCharacterIDs, oldEnemyCharacterIDs, changedEnemyCharacterIDs;
  /// -1: as it was.
  int32_t changedFormationID = -1, changedEnemyFormationID = -1, changedCaptainID = -1;

  bool autoModeEnabled = false;
  /// What the player has chosen. Some moments run at their own.
  GameSpeed gameSpeed{};
  bool passModeCircleEnabled = false;
  /// Turns of a network battle are limited in time.
  bool networkBattleAllottedTimeEnabled = true;
  bool gameFastModeEnabled = false;
  /// The next opponent is weaker than it was.
  bool gameWeakened = false;
  int32_t loseRetryCount = 0, loseRetryStageID = 0;
};

PlayedMatch& Playing();

}  // namespace Orvane
