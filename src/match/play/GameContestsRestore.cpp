// An exchange of special moves that an interruption has cut: the match goes on from it with the same outcome.
#include "match/play/GameContests.h"

#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Clocks.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GamePools.h"
#include "match/play/GameSavePoints.h"
#include "match/play/GameView.h"
#include "match/play/MotionDirector.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "player/GameSaveData.h"

#include <algorithm>

namespace Orvane {

using SavedMove = GameSnapshot::UsedSpecialMoveInfo::SpecialMoveType;

namespace {

// All three serve RestoreShot: the height goes into the ball's offset, the volume into its motion
// towards the goal, and the scale onto the shot effect just before it is paused.
constexpr float SHOT_HEIGHT = 2.5f, SHOT_VOLUME = 2, PAUSED_EFFECT_SCALE = 0.75f;

// In these three phases RestoreShot sets the shooter's pose but leaves out the ball's offset,
// effect and flight.
constexpr bool IsShootPhase(int32_t phase) {
  return phase == Game::PHASE_BALL_SHOOT || phase == Game::PHASE_PASS_COMBO || phase == Game::PHASE_SHOOT_CHAIN;
}

// The save names characters by ID, not by their number on the pitch. `NO_OBJECT` is written as -1,
// and FindNo turns -1 back into `NO_OBJECT`, so an empty role survives the round trip.
int32_t IDOf(CharacterNo no) { return no == NO_OBJECT ? -1 : Match().character(no).ID; }
/// `NO_OBJECT` for one who is not on the pitch.
CharacterNo FindNo(GameTeam team, int32_t ID) {
  if (team == GameTeam::None || ID == -1) return NO_OBJECT;
  return Turns::FindFirst(Match(), team, [&](CharacterNo no) { return Match().character(no).ID == ID; });
}

/// New content may have taken a move away from its player since the match was cut.
bool HasMove(GameTeam team, int32_t characterID, int32_t specialMoveID) {
  // Empty slots pass. A character of -1 means that nobody took this part, and a move of -1 is a
  // normal move, which RestoreMove fetches without a search by ID.
  if (characterID == -1 || specialMoveID == -1) return true;
  const Character* character = ToCharacter(FindNo(team, characterID));
  return character != nullptr && character->SearchSpecialMove(specialMoveID) != nullptr;
}
// Everything is checked before RestoreUsedSpecialMove changes anything, so a refusal can still
// hand an untouched turn to BeginTurnAnew. The user of the move must be found, while the attacking
// and defending slots may be empty. The defender is sought opposite the attacking team, the only
// one of the two that is saved.
bool CanRestore(const GameSnapshot::SpecialMoveExchange& exchange) {
  const GameTeam team = exchange.attackSpecialMoveTeam;
  return FindNo(exchange.specialMoveUsedTeam, exchange.specialMoveUsedCharacterID) != NO_OBJECT &&
         HasMove(team, exchange.attackCharacterID, exchange.attackSpecialMoveID) &&
         HasMove(Turns::Opponent(team), exchange.defendCharacterID, exchange.defendSpecialMoveID);
}

}  // namespace

// Writes the running exchange in four parts: who used which move, the clock and counters of the
// playing side, the power of each kind of move, and the defenders still being blown off.
// RestoreUsedSpecialMove reads these fields back, so a field added here needs its counterpart
// there.
void GameContests::StoreUsedSpecialMove(GameSaveData& saveData) {
  GameSnapshot::GameInfo& info = saveData.gameInfo;
  // Cleared ahead of the early return below, so a save made in another phase does not carry an
  // older exchange along.
  GameSnapshot::SpecialMoveExchange& exchange = info.exchange = {};
  const MatchState& match = Match();
  const TurnState& turn = match.turn;
  // The lines below look up a side by the active team and a character by the played number, so
  // both must be set.
  if (turn.activeTeam == Team::None || turn.played == NO_OBJECT || !IsSpecialMoveRestorePhase(GetPhase())) return;

  exchange.specialMoveUsedTeam = turn.activeTeam;
  exchange.specialMoveUsedCharacterID = IDOf(match.side(turn.activeTeam).selectedCharacter);
  exchange.attackCharacterDribbleType = match.character(turn.played).dribbleType;
  // Fills its three outputs only when there is a move with an owner, and returns the owner's team.
  // Otherwise it returns `None` and the outputs keep their cleared values.
  const auto store = [&](const MovePtr& specialMove, int32_t& characterID, int32_t& specialMoveID, SpecialMoveType& type) {
    if (specialMove == nullptr || specialMove->parentCharacter() == nullptr) return Team::None;
    characterID = specialMove->parentCharacter()->ID();
    specialMoveID = specialMove->info->ID;
    type = specialMove->info->type;
    return SearchCharacterTeam(specialMove->parentCharacter());
  };
  exchange.attackSpecialMoveTeam =
      store(f_attackSpecialMove, exchange.attackCharacterID, exchange.attackSpecialMoveID, exchange.attackSpecialMoveType);
  const Team defender =
      store(f_defendSpecialMove, exchange.defendCharacterID, exchange.defendSpecialMoveID, exchange.defendSpecialMoveType);
  // A lone block leaves the attacking team at `None`, so the team is derived from the defender: a
  // defender from Left gives Right as the attackers. Restoring then gets the defenders as the
  // opponent of that team.
  if (defender != Team::None) exchange.attackSpecialMoveTeam = Turns::Opponent(defender);
  exchange.shootChained = f_shootChained;
  exchange.specialMovePlayed = specialMovePlayed;
  exchange.passComboPlayed = passComboPlayed;
  exchange.playedCharacterID = IDOf(turn.played);

  const SideState& side = match.side(GetPlayingTeam());
  const PlayClock& clock = side.playClock;
  exchange.playTimerExtraTime = clock.mode == PlayTimerMode::PullExtraTime;
  exchange.playTimeMicroseconds = clock.timeMicroseconds;
  // Only the current mode's limit and offset are saved. Restoring picks the mode from the flag
  // above and puts both into that mode's slots; a mode other than PullExtraTime comes back as
  // PlayTime.
  exchange.timeLimitMicroseconds = clock.timeLimitMicroseconds[clock.mode];
  exchange.timeLimitMicrosecondOffset = clock.offsetMicroseconds[clock.mode];
  exchange.turnContinueCount = side.turnContinueCount;
  exchange.turnContinueCountMax = side.turnContinueCountMax;
  exchange.remainingPlayCountUpdated = side.remainingPlayCountUpdated;
  exchange.itemTurnContinue = turn.itemTurnContinue;
  info.tempHitCharacterID = IDOf(turn.tempHit);
  info.firstAttackedSpecialMoveType = turn.firstAttackType;
  info.previousPassedCharacterID = IDOf(turn.previousPassed);
  info.previousPassedCharacterTurn = static_cast<uint8_t>(turn.previousPassedTurn);

  // Asking for a slot also empties it, so nothing from an earlier save stays behind.
  const auto power = [&](SavedMove type) -> GameSnapshot::UsedSpecialMoveInfo& {
    return saveData.usedSpecialMoveInfos[static_cast<size_t>(type)] = {};
  };
  const SpecialMovePower& shoot = GetSpecialMovePower(SpecialMoveType::Shoot);
  shoot.Store(power(SavedMove::Shoot));
  // Fetched outside the condition because the fetch is what clears the slot. Without a chained
  // shot it stays empty.
  GameSnapshot::UsedSpecialMoveInfo& chain = power(SavedMove::ShootChain);
  if (shoot.shootChained && shoot.shootChainPower != nullptr) SpecialMovePower(*shoot.shootChainPower).Store(chain);
  GetSpecialMovePower(SpecialMoveType::Block).Store(power(SavedMove::Block));
  GetSpecialMovePower(SpecialMoveType::Dribble).Store(power(SavedMove::Dribble));

  saveData.motionInfos.fill({});
  size_t count = 0;
  // FindFirst serves as a loop here: the lambda returns false each time, so the search goes
  // through the whole defending side.
  Turns::FindFirst(match, GetNotPlayingTeam(), [&](CharacterNo no) {
    const CharacterMotion* motion =
        Playing().motionDirector->GetCharacterMotion(Define::CharacterMotionType::BlowOff, ToCharacter(no));
    if (motion != nullptr && !motion->exited)
      saveData.motionInfos[count++] = {IDOf(no), motion->blowRotationParam, motion->GetMotionTime(), motion->launchAngle};
    return false;
  });
}

/// The move that a side has brought to the exchange, and who has brought it.
GameContests::MovePtr GameContests::RestoreMove(Team team, int32_t characterID, int32_t specialMoveID, SpecialMoveType type) {
  // Null means that this side has no move in the exchange: nobody took the part, or the character
  // was not found.
  const CharacterNo no = FindNo(team, characterID);
  if (no == NO_OBJECT) return nullptr;
  TurnState& turn = Match().turn;
  Character& character = *ToCharacter(no);
  RigidBody& body = character.body();
  body.type = RigidBodyType::Static;
  body.effective = true;
  // The caller has already activated the player of the side that used the move, so a selection is
  // made here only for a team that is not active.
  if (turn.activeTeam != team) GetPlayer(team)->SelectCharacter(&character);
  // The role follows the kind of move, not the side. RestoreShot later relies on `shooted` being
  // set here.
  if (type == SpecialMoveType::Shoot) turn.shooted = no;
  if (type == SpecialMoveType::Dribble) turn.dribbled = no;
  if (type == SpecialMoveType::Block) turn.blocked = no;
  // A normal move returns early: it is neither passed to SetSpecialMove nor noted as the player's
  // `useSpecialMove`.
  if (specialMoveID == -1) return GetNomralSpecialMove(type, &character);
  MovePtr specialMove = character.SearchSpecialMove(specialMoveID);
  if (specialMove == nullptr) return nullptr;
  // A shot with the name of a block is a counter.
  if (type == SpecialMoveType::Shoot && specialMove->info->type == SpecialMoveType::Block) {
    // The saved type is Shoot, but the saved ID leads to a Block move among the character's own.
    // That block is turned into its shot again, and the player's `useSpecialMove` and the partner
    // search are left alone.
    specialMove = GetCounterShootSpecialMove(*specialMove, &character);
  } else {
    GetPlayer(team)->GetParam()->useSpecialMove = specialMove;
    character.SearchUsableSpecialMovePertner(*specialMove);
  }
  SetSpecialMove(type, specialMove);
  return specialMove;
}

// The order matters: the checks come first, then the roles of the turn, then both moves, which
// need the active team. The shot's kind, the clock and the powers follow, and the ball and the
// blown-off defenders come last.
void GameContests::RestoreUsedSpecialMove(const GameSaveData& saveData) {
  const GameSnapshot::GameInfo& info = saveData.gameInfo;
  const GameSnapshot::SpecialMoveExchange& exchange = info.exchange;
  if (!IsSpecialMoveRestorePhase(f_game.savePoints->GetRestorePhase())) return;
  if (!CanRestore(exchange)) return f_game.savePoints->BeginTurnAnew();
  MatchState& match = Match();
  TurnState& turn = match.turn;
  // The turn must already belong to the right side. The played character, the previous passer and
  // the clock are taken from the attackers, the character hit from the defenders.
  const Team attackers = GetPlayingTeam(), defenders = GetNotPlayingTeam();
  turn.selected = FindNo(exchange.specialMoveUsedTeam, exchange.specialMoveUsedCharacterID);
  ActivatePlayer(exchange.specialMoveUsedTeam, GetSelectedCharacter());
  turn.played = turn.itemGet = FindNo(attackers, exchange.playedCharacterID);
  f_game.pools->tempPlayerControlCharacter = ToCharacter(turn.played);  // has yet to pay for the shot that led here
  if (RigidBody* body = match.BodyOf(turn.played)) body->effective = true;
  turn.previousPassed = FindNo(attackers, info.previousPassedCharacterID);
  turn.previousPassedTurn = info.previousPassedCharacterTurn;
  const bool shot = exchange.attackSpecialMoveType == SpecialMoveType::Shoot;
  if (Character* played = ToCharacter(turn.played);
      played != nullptr && exchange.attackCharacterDribbleType != DribbleType::None && !shot) {
    // Started and paused at once, with a static body, so the dribble is there in its saved type
    // but does not run on. A shot skips this.
    f_game.ballPlay->StartDribble(played, exchange.attackCharacterDribbleType);
    played->PauseDribble(true);
    played->body().type = RigidBodyType::Static;
  }
  const Team team = exchange.attackSpecialMoveTeam;
  f_attackSpecialMove =
      RestoreMove(team, exchange.attackCharacterID, exchange.attackSpecialMoveID, exchange.attackSpecialMoveType);
  f_defendSpecialMove = RestoreMove(Turns::Opponent(team), exchange.defendCharacterID, exchange.defendSpecialMoveID,
                                    exchange.defendSpecialMoveType);
  f_shootChained = exchange.shootChained;
  passComboPlayed = exchange.passComboPlayed;
  specialMovePlayed = true;
  // A goal counts as what its shot was, and so does a block.
  BeginShot();
  if (shot && f_attackSpecialMove != nullptr) {
    shootType = f_attackSpecialMove->info->counterShootMode ? ShootType::Counter : ShootType::SpecialMove;
    // The chain is asked first: a shot that is both chained and a pass combo counts as ShootChain.
    SetSpecialMoveUseTiming(team, f_shootChained    ? SpecialMoveUseTiming::ShootChain
                                  : passComboPlayed ? SpecialMoveUseTiming::PassCombo
                                                    : SpecialMoveUseTiming::Normal);
  }
  if (exchange.defendSpecialMoveType == SpecialMoveType::Block)
    SetSpecialMoveUseTiming(Turns::Opponent(team), shot ? SpecialMoveUseTiming::ShootBlock : SpecialMoveUseTiming::DribbleBlock);

  SideState& side = match.side(attackers);
  PlayClock& clock = side.playClock;
  // Must precede the limit and the offset, which are indexed by `clock.mode`.
  clock.mode = exchange.playTimerExtraTime ? PlayTimerMode::PullExtraTime : PlayTimerMode::PlayTime;
  clock.timeMicroseconds = exchange.playTimeMicroseconds;
  clock.timeLimitMicroseconds[clock.mode] = exchange.timeLimitMicroseconds;
  clock.offsetMicroseconds[clock.mode] = exchange.timeLimitMicrosecondOffset;
  side.turnContinueCount = exchange.turnContinueCount;
  side.turnContinueCountMax = exchange.turnContinueCountMax;
  side.remainingPlayCountUpdated = exchange.remainingPlayCountUpdated;
  turn.itemTurnContinue = exchange.itemTurnContinue;
  turn.tempHit = FindNo(defenders, info.tempHitCharacterID);
  // Has to come before `f_blockFirst`, which is read from the turn's first attack type.
  BeginExchange(info.firstAttackedSpecialMoveType);
  f_blockFirst = turn.firstAttackType == SpecialMoveType::Block;
  f_game.ballPlay->SetLastPowerDownDistance(GetBall()->GetDistanceFromPositionShoot());
  f_game.view->EnableHitEffectOfCharacters();
  GetBall()->body().type = RigidBodyType::Static;

  const auto power = [&](SavedMove type) -> const GameSnapshot::UsedSpecialMoveInfo& {
    return saveData.usedSpecialMoveInfos[static_cast<size_t>(type)];
  };
  SpecialMovePower& shoot = GetSpecialMovePower(SpecialMoveType::Shoot);
  shoot.Restore(power(SavedMove::Shoot));
  // Read only after Restore has filled the shot's power. The chained power is a separate object,
  // built from its own slot.
  if (shoot.shootChained) {
    const auto chain = std::make_shared<SpecialMovePower>();
    chain->Restore(power(SavedMove::ShootChain));
    shoot.shootChainPower = chain;
  }
  // Assigned after Restore, so this value has the last word.
  shoot.counterShootMode = shot && f_attackSpecialMove != nullptr && f_attackSpecialMove->ID() == -1;
  GetSpecialMovePower(SpecialMoveType::Block).Restore(power(SavedMove::Block));
  GetSpecialMovePower(SpecialMoveType::Dribble).Restore(power(SavedMove::Dribble));
  // RestoreShot dereferences the attacking move, hence the null check. Without a defending
  // character the ball is not put into the air.
  if (shot && exchange.defendCharacterID != -1 && f_attackSpecialMove != nullptr) RestoreShot();

  // A slot whose ID matches no defender is passed over. The others get a new blow-off motion, set
  // to the saved rotation, launch angle and elapsed time, so it goes on from where it was.
  for (const GameSnapshot::MotionInfo& saved : saveData.motionInfos) {
    Character* character = ToCharacter(FindNo(defenders, saved.characterID));
    CharacterMotion* motion = character == nullptr ? nullptr
                                                   : Playing().motionDirector->AddCharacterMotion(
                                                         Define::CharacterMotionType::BlowOff, character, 0, {1, 1, 1});
    if (motion != nullptr) motion->SetBlowMotion(saved.blowRotation, saved.blowLaunchAngle, saved.blowElapsedTime);
  }
}

/// The ball hangs in the air again, on its way from a shooter who has just struck it.
void GameContests::RestoreShot() {
  Ball& ball = *GetBall();
  // Physics must not move the ball while it hangs there.
  ball.body().simulated = false;
  ToCharacter(Match().turn.shooted)->SetPose(+CharacterFigure::PoseTypeInGame::AfterShoot, true);
  if (!IsShootPhase(f_game.savePoints->GetRestorePhase())) {
    ball.SetPositionOffset({0, SHOT_HEIGHT, 0});
    SpecialMove::PlayShootEffect(ball, *f_attackSpecialMove);
    Playing().motionDirector->AddBallMotion(Define::BallMotionType::StraightToGoal, GetDirectionOfPlayingTeam(), SHOT_VOLUME, {},
                                            -1);
    // The effect has only just been started, so it is scaled and then frozen to match the halted
    // ball.
    ball.SetScaleOfSpecialShootEffect(PAUSED_EFFECT_SCALE);
    ball.PauseSpecialShootEffect(true);
  }
  // Runs in the shoot phases too. The caller adds the blow-off motions after this stop, so moving
  // them ahead of RestoreShot would have them stopped as well.
  Playing().motionDirector->Stop();
}

}  // namespace Orvane
