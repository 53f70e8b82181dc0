/*
 * Runs an exchange of special moves as a task that goes from phase to phase. Play stores the
 * request; the updates then settle the result and the clock, show the clip and the rolling powers,
 * hold an extra contest if a keeper is involved, apply the outcome and let it play out on the
 * pitch. f_type, f_playMode and f_blockType choose the branch at these steps. The result is
 * fetched from the game's contests in Begin, before the powers are shown, because the later steps
 * depend on it.
 */
#include "match/play/SpecialMove.h"

#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "masterdata/Stages.h"
#include "match/clips/SpecialMoveClip.h"
#include "match/core/Clocks.h"
#include "match/core/Turns.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GamePools.h"
#include "match/play/GameView.h"
#include "match/play/KeeperWheel.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMovePower.h"
#include "match/show/BalloonEffects.h"
#include "rules/GameInfo.h"
#include "ui/Wipe.h"

#include <algorithm>
#include <array>

namespace Orvane {

using Define::SpecialMoveType;

namespace {

/// What the clock of the match gains by an exchange.
constexpr int64_t USED_TIME_MICROSECONDS = 3'000'000;
/// How long powers roll where no clip ends it.
constexpr int32_t DRUM_ROLL_TIME = 60;

/// Mere contests of powers have none.
bool HasClip(SpecialMove::PlayMode playMode) {
  using enum SpecialMove::PlayMode;
  return playMode == Movie || playMode == Cutin || playMode == CounterShoot;
}

}  // namespace

void SpecialMove::OnAwake() { SetName("SpecialMove"); }

void SpecialMove::Play(std::shared_ptr<Move> specialMove, Player* activePlayer, PlayMode playMode, Character* selectedCharacter,
                       GamePlayTurn playTurn) {
  f_specialMove = std::move(specialMove);
  f_activePlayer = activePlayer;
  f_playMode = playMode;
  f_selectedCharacter = selectedCharacter;
  f_playTurn = playTurn;
  f_blockType = playMode == PlayMode::ShootBlock ? BlockType::Shoot : BlockType::Dribble;
  // The move and its info are read right away, so neither may be null.
  f_type = f_specialMove->info->type;
  // A block mode overrides the move's own type, so whatever move is used to block is handled as a
  // block. f_blockType is Shoot only when a shot is blocked and Dribble in every other mode.
  if (playMode == PlayMode::ShootBlock || playMode == PlayMode::DribbleBlock) f_type = SpecialMoveType::Block;
  RigidBody& ball = Playing().ball->body();
  ball.isJumping = false;
  ball.ResetVelocity();
  SetPhase(PHASE_PREPARATION);
}

void SpecialMove::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_PREPARATION: return Begin();
    case PHASE_CLIP_PLAY: return PlayClip();
    case PHASE_SHOOT_CATCH: return PlayKeeperContest();
    case PHASE_JUDGE: return Judge();
    case PHASE_RESULT_REFLECT: return Reflect();
    default: return;
  }
}

void SpecialMove::Begin() {
  Game& game = *Playing().game;
  MatchState& match = Match();
  // In a duel the turn state names who dribbles and who blocks. For shots and keepers it is the
  // active player's selected character who acts. The points below go to the side of this actor.
  const CharacterNo actor = f_type == SpecialMoveType::Dribble ? match.turn.dribbled
                            : f_type == SpecialMoveType::Block ? match.turn.blocked
                                                               : ToNo(f_activePlayer->GetSelectedCharacter());
  TeamPoints& points = match.side(match.character(actor).team).points;
  points.SetAddTTP(points.addTTP() + (*match.defines)[Define::ParamType::TTPRecoveryValueOfSpecialMoveUsed]);
  match.clock.started = false;
  // A half that is over gains nothing.
  const int64_t time = Clocks::GameTime(match.clock);
  if (!Playing().gameTimerStopped) {
    // With a limit of 300 s, 100 s becomes 103 s and 299 s becomes 300 s. At 301 s the upper bound
    // is the time itself, so the clock neither gains nor jumps back. The inner max also keeps the
    // bounds of the clamp in order.
    Clocks::SetGameTime(match.clock,
                        std::clamp(time + USED_TIME_MICROSECONDS, time, std::max(time, Clocks::TimeLimit(match.clock, true))));
  }
  // What counts is the time really added after clamping, which is 0 when scripts have stopped the
  // timer.
  NetworkBattle::GetInstance().OnTimeGained(Clocks::GameTime(match.clock) - time);

  // A result the contests already hold for this type is kept. Only None is calculated, so one
  // exchange is not decided twice.
  if (game.contests->GetSpecialMoveResult(f_type) == Result::None)
    game.contests->SetSpecialMoveResult(f_type, game.contests->CalcSpecialMoveBattleResult(f_specialMove));
  f_result = game.contests->GetSpecialMoveResult(f_type);
  ShowPowers();
  // Whoever shoots back does so with what the other one had.
  SpecialMovePower& shoot = game.contests->GetSpecialMovePower(SpecialMoveType::Shoot);
  if (f_playMode == PlayMode::ShootBlock) {
    // The base for a counter is taken before the next line may lower the shot's base value. In the
    // other order a counter would start from the weakened shot.
    game.contests->SetCounterBasePower(shoot.CalcTotalPower());
    if (f_result == Result::PowerDown) shoot.baseValue = game.contests->GetSpecialMoveShootPowerAfterBlock();
  } else if (f_playMode == PlayMode::DribbleBlock) {
    game.contests->SetCounterBasePower(game.contests->GetSpecialMovePower(SpecialMoveType::Dribble).CalcTotalPower());
  }
  SetPhase(PHASE_CLIP_PLAY);
}

/// Who answers lets its power roll; that of a shot in flight is known already.
void SpecialMove::ShowPowers() {
  const TurnState& turn = Match().turn;
  const bool duel = f_type == SpecialMoveType::Dribble || f_type == SpecialMoveType::Block;
  if (duel && HasClip(f_playMode) && turn.blocked != NO_OBJECT) return;  // the winner's clip: both were told when they met
  const bool againstShoot = f_playMode == PlayMode::ShootBlock || f_type == SpecialMoveType::Keeper;
  const CharacterNo selected = ToNo(f_activePlayer->GetSelectedCharacter());
  // The pair of a duel is the default and the cases below replace parts of it. A shot stands
  // alone, a keeper takes the first place, and against a shot the second place goes to
  // turn.shooted with a power that does not roll. A shot block thus shows the blocker beside the
  // shot.
  PowerParties parties{{{turn.blocked, SpecialMoveType::Block, true}, {turn.dribbled, SpecialMoveType::Dribble, true}}};
  if (f_type == SpecialMoveType::Shoot)
    parties = {{{selected, SpecialMoveType::Shoot, true}, {NO_OBJECT, SpecialMoveType::None, false}}};
  if (f_type == SpecialMoveType::Keeper) parties[0] = {selected, SpecialMoveType::Keeper, true};
  if (againstShoot) parties[1] = {turn.shooted, SpecialMoveType::Shoot, false};
  Hud().RollPowers(parties);
}

void SpecialMove::StartClip() {
  if (!HasClip(f_playMode)) return;
  Character* user = f_type == SpecialMoveType::Dribble ? ToCharacter(Match().turn.dribbled)
                    : f_type == SpecialMoveType::Block ? ToCharacter(Match().turn.blocked)
                                                       : f_activePlayer->GetSelectedCharacter();
  const Game& game = *Playing().game;
  SpecialMoveClipDirector::Figures figures;
  // All opponents present are handed to the clip, but of the user's own side only those who form
  // the move. A list of overriding characters replaces the user, and the partners are added in
  // either case.
  for (const engine::Ref<Character>& opponent : game.GetCharacters(Turns::Opponent(user->GetTeam())))
    if (opponent != nullptr) figures.emplace_back(opponent->GetFigure());
  // A member for whom the game finds no character is left out.
  const auto add = [&](const std::vector<std::weak_ptr<CharacterEntity>>& members) {
    for (const auto& member : members)
      if (const Character* character = game.SearchCharacter(member.lock().get())) figures.emplace_back(character->GetFigure());
  };
  // Whoever forms the move together is seen in it.
  if (f_specialMove->overrideCharacterEntityList.empty()) figures.emplace_back(user->GetFigure());
  else add(f_specialMove->overrideCharacterEntityList);
  add(f_specialMove->partnerCharacterEntityList);

  const Define::Direction direction = Game::GetDirectionOfTeam(game.GetHalf(), user->GetTeam());
  using Callback = SpecialMoveClipDirector::CallbackMethod;
  // A move whose own ID is -1 is played under the ID of its info.
  f_specialMoveClipDirector = AddTask(MakeTask<SpecialMoveClipDirector>(
      f_specialMove->ID() != -1 ? f_specialMove->ID() : f_specialMove->info->ID, user, std::move(figures), direction,
      game.GetHalf(), Callback::Weak(this, [this] { OnClipStarted(); }), Callback::Weak(this, [this] { OnClipEnded(); })));
  const StageInfo* stage = Work().gameInfo->stageInfo();
  if (stage != nullptr && stage->IsNetworkBattle() && !game.IsCOMOnlyNetworkBattle()) f_specialMoveClipDirector->DisableSkip();
}

void SpecialMove::UpdateClip() {
  const SpecialMoveClipDirector& director = *f_specialMoveClipDirector;
  const int32_t duration = director.GetDuration();
  // The middle is rounded up: a duration of 61 gives 31. Without the test for a duration above 0,
  // a clip of length 0 would have its middle at 0 and stop the powers at once.
  if (director.IsClipPlaying() && duration > 0 && director.GetTime() >= (duration + 1) / 2) Hud().StopPowers();
}

void SpecialMove::OnClipStarted() {
  Work().effect->Cancel<ShootBalloonEffect>();
  Work().effect->Cancel<KeeperBalloonEffect>();
  Hud().CloseChoice();
  Playing().game->view->HideStatusConditionIcon();
  // Only a gauge that is already waiting to close is closed at once; one that is not waiting is
  // left alone.
  if (CharacterGauge* gauge = f_activePlayer->GetSelectedCharacter()->GetCharacterGuage();
      gauge != nullptr && gauge->IsCloseWait())
    gauge->QuickClose();
  auto* player = dynamic_cast<SpecialMoveClipPlayer*>(f_specialMoveClipDirector->GetClipPlayer());
  // With another kind of clip player the work ends here: nothing around the clip is hidden and no
  // capture callbacks are set.
  if (player == nullptr) return;
  Game& game = *Playing().game;
  game.view->HideUnnecessaryObjectsForClipPlayback(GameClipType::SpecialMove);
  game.ResetMovieGameSpeed();
  // The still that ends the movie lies over the match, but not over the powers.
  using Callback = SpecialMoveClipPlayer::CallbackMethod;
  player->SetCaptureCallback(Callback::Weak(this, [] { Hud().RaisePowers(true); }), Callback::Weak(this, [] {
    constexpr int32_t STILL_DRAW_PRIORITY = 259;
    if (Wipe* wipe = Work().wipe) {
      wipe->SetRenderLayer(Define::RENDER_LAYER_UI);
      wipe->SetDrawPriority(STILL_DRAW_PRIORITY);
    }
    Hud().RaisePowers(false);
  }));
}

void SpecialMove::OnClipEnded() {
  Hud().StopPowers();
  Game& game = *Playing().game;
  if (f_playMode != PlayMode::Cutin) game.view->ShowUnnecessaryObjectsForClipPlayback(GameClipType::SpecialMove);
  game.view->HideEffectRangeAll();
  game.view->ShowStatusConditionIcon();
}

void SpecialMove::PlayClip() {
  if (GetPhaseTime() == 0) StartClip();
  // As long as the clip's director has not exited, it alone decides when the powers stop. Without
  // a clip the steps below run from the first update.
  if (f_specialMoveClipDirector != nullptr && !f_specialMoveClipDirector->IsExited()) return UpdateClip();
  Hud().CloseChoice();
  Game& game = *Playing().game;
  // Phase time runs on during a clip, so after a clip longer than 60 the powers are stopped at
  // once, while without a clip they may roll until 60. The phase is not left while they still
  // roll.
  if (GetPhaseTime() >= DRUM_ROLL_TIME) Hud().StopPowers();
  if (Hud().ArePowersRolling()) return;
  // A keeper's verdict is not shown yet, since PlayKeeperContest shows it after its own contest.
  // Blocks show theirs right below.
  if (f_type == SpecialMoveType::Keeper) return SetPhase(PHASE_SHOOT_CATCH);
  if (f_playMode == PlayMode::ShootBlock || f_playMode == PlayMode::DribbleBlock) {
    const GameBlockType type = f_playMode == PlayMode::ShootBlock ? GameBlockType::Shoot : GameBlockType::Dribble;
    game.contests->PlayJudgeEffect(type, *ToCharacter(Match().turn.blocked),
                                   game.contests->GetSpecialMoveResult(SpecialMoveType::Block));
  }
  SetPhase(PHASE_JUDGE);
}

void SpecialMove::PlayKeeperContest() {
  // The first update only sets the contest up. The later ones advance it until both f_compare and
  // f_wheel are gone, and only then is the verdict shown.
  if (GetPhaseTime() == 0) return OnAdditionlEffectStart();
  OnAdditionlEffectUpdate();
  if (f_compare != nullptr || f_wheel != nullptr) return;
  Playing().game->contests->PlayJudgeEffect(GameBlockType::Catch, *f_activePlayer->GetSelectedCharacter(), f_result);
  SetPhase(PHASE_JUDGE);
}

void SpecialMove::Judge() {
  Game& game = *Playing().game;
  // The phase stays the same while a telop plays, so the next update asks again and the outcome is
  // applied only once.
  if (Hud().IsTelopPlaying()) return;
  // A counter hits whom it was won from as well.
  if (Character* damaged = game.contests->GetCounterDamagedCharacter();
      f_playMode == PlayMode::CounterShoot && damaged != nullptr) {
    Character& blocker = *ToCharacter(Match().turn.blocked);
    game.pools->StrikeBySpecialMove(blocker, *damaged, *game.contests->GetDefendSpecialMove(),
                                    {.position = &blocker.GetPosition()});
    // The record is cleared so that this character is not struck again by a later counter.
    game.contests->SetCounterDamagedCharacter(nullptr);
  }
  game.view->HideEffectRangeAll();
  switch (f_type) {
    case SpecialMoveType::Shoot: CleanupShoot(); break;
    case SpecialMoveType::Dribble: CleanupDribble(); break;
    case SpecialMoveType::Block: f_blockType == BlockType::Shoot ? CleanupShootBlock() : CleanupDribbleBlock(); break;
    default: CleanupKeeper(); break;
  }
  ClosePowers();
  SetPhase(PHASE_RESULT_REFLECT);
}

/// That of a shot stays until the shot has ended.
void SpecialMove::ClosePowers() {
  if (f_type == SpecialMoveType::Shoot) return;
  // A shooter is found only after a shot block that did not win. With PowerDown, for example, the
  // blocker's side is passed for closing and the shooter's power is announced once more. In the
  // other cases None is passed and no shot power is announced.
  const Character* shooter = f_blockType == BlockType::Shoot && !IsWinResult() ? ToCharacter(Match().turn.shooted) : nullptr;
  Hud().ClosePowers(shooter == nullptr ? GameTeam::None : Turns::Opponent(shooter->GetTeam()));
  if (shooter != nullptr) Hud().OnShootPowerChanged(shooter->GetTeam(), true);
}

// The method chosen here is called on every update for as long as the phase lasts, so it has to
// cope with being called repeatedly.
void SpecialMove::Reflect() {
  switch (f_type) {
    case SpecialMoveType::Shoot: return ReflectShoot();
    case SpecialMoveType::Dribble: return ReflectDribble();
    case SpecialMoveType::Block: return f_blockType == BlockType::Shoot ? ReflectShootBlock() : ReflectDribbleBlock();
    default: return ReflectKeeper();
  }
}

bool SpecialMove::GiveStatusCondition(Character& character, const Move& specialMove) {
  const int32_t ID = specialMove.info == nullptr ? -1 : specialMove.info->statusCondition;
  const StatusConditionInfo* info = ID == -1 ? nullptr : Data::GetStatusConditionInfo(ID);
  // Nothing is given by a move without info, by one whose condition is -1, or by one whose
  // condition has no record.
  if (info == nullptr) return false;
  const CharacterEntity* user = specialMove.parentCharacter();
  // The user's equipment is added to the move's own probability: 20 with a bonus of 10 is passed
  // on as 30. A move without a parent character gets no bonus.
  const int32_t bonus =
      user == nullptr ? 0
                      : user->GetEquipmentValue(Define::EquipmentEffectType::SpecialMoveStatusConditionRate, +info->effectType);
  return character.GiveStatusCondition(ID, specialMove.info->statusConditionProbability + bonus);
}

}  // namespace Orvane
