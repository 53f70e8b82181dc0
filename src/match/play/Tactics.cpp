/*
 * Takes a tactic from the command to the last roll of the ball, one phase after another. Play
 * records what is to be played, the first tick of the play phase starts a clip director, and later
 * ticks wait for it to exit. The result phase then charges and strikes the clip's actors on its
 * first tick, and spends the following ticks on the ball's hop and throw until it rests, after
 * which the task is idle again. The question of whether a side may play a tactic is answered apart
 * from this, by a dry run of the casting.
 */
#include "match/play/Tactics.h"

#include "assets/SoundPlayers.h"
#include "figures/CharacterFigure.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/clips/TacticsClip.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GamePlaces.h"
#include "match/play/GamePools.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/BalloonEffects.h"
#include "match/show/CollisionEffects.h"
#include "match/show/PlayEffect.h"
#include "match/show/TacticsGuideEffects.h"
#include "player/strength/CharacterStatus.h"
#include "rules/GameInfo.h"

#include <limits>

namespace Orvane {

using Define::ActorType;
using engine::Vector3;

namespace {

// The count from the record is held between zero and the length of the list: a count of -1 gives
// no actors, and 5 with three entries gives three. Rows keep their index in the full list, which
// ReflectActor relies on.
std::span<ClipActorInfo* const> ActorsOf(const TacticsInfo& info) {
  return std::span(info.clipActorInfoList)
      .first(std::min(info.clipActorInfoList.size(), static_cast<size_t>(std::max(info.numOfPlayingActors, 0))));
}

template <class F>
void EachCharacter(F f) {
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right})
    for (const engine::Ref<Character>& character : Playing().game->GetCharacters(team)) f(*character);
}

void LetMove(Character& character) {
  character.body().simulated = true;
  character.SetRigidBodyType(RigidBodyType::Dynamic);
}

/// Its player closest to the ball, keepers aside, has it at the feet.
bool HasBall(GameTeam team) {
  // Stays null when the side has nobody but keepers, and the answer is then no.
  const Character* closest = nullptr;
  float distance = std::numeric_limits<float>::max();
  for (const engine::Ref<Character>& character : Playing().game->GetCharacters(team)) {
    // At equal distance the character found first is kept.
    if (IsKeeper(*character) || character->GetDistanceToBall(*Playing().ball) >= distance)
      continue;
    closest = character;
    distance = character->GetDistanceToBall(*Playing().ball);
  }
  return closest != nullptr && closest->IsInRangeOfBallHad(Playing().ball);
}

// A condition without a case here is refused, so a new kind must be added before tactics that
// carry it can be played.
bool IsConditionMet(Define::InvocationCondition condition, GameTeam team) {
  const GameTeam opponent = Turns::Opponent(team);
  switch (condition) {
    case Define::InvocationCondition::None: return true;
    case Define::InvocationCondition::ExistsBallInOwnCoat: return Playing().game->ExistsBallInCoat(team);
    case Define::InvocationCondition::ExistsBallInEnemyCoat: return Playing().game->ExistsBallInCoat(opponent);
    case Define::InvocationCondition::OwnTeamHasBall: return HasBall(team);
    case Define::InvocationCondition::EnemyTeamHasBall: return HasBall(opponent);
    default: return false;
  }
}

/// An arc over so many ticks.
float Hop(int32_t time, int32_t duration, float height) {
  // Half a sine wave, in degrees: zero at time 0, the full height halfway, and back to zero at the
  // end. With a duration of 12, time 3 is 45 degrees, or about 0.71 of the height, and time 6 is
  // 90 degrees.
  return Mathf::Sin(180.0f / static_cast<float>(duration) * static_cast<float>(time)) * height;
}

}  // namespace

// Whether it may be played

TacticsActivation Tactics::DoActivationConditionOfTactics(int32_t tacticsID, GameTeam team) {
  // The refusals are tried in a fixed order, and the first that applies is the answer: no record
  // or no game, too few characters, a cost that cannot be met, and last the ball condition.
  const TacticsInfo* info = Data::GetTacticsInfo(tacticsID);
  if (info == nullptr || !Playing().game) return TacticsActivation::NotMatchActivationCondition;
  const auto actors = ActorsOf(*info);
  const auto isMain = [](const ClipActorInfo* actor) { return actor->type == ActorType::Main; };
  // One main actor with this condition is enough to take the keeper out of the choice for all
  // rows, not just for its own.
  const bool keeperStays = std::ranges::any_of(actors, [&](const ClipActorInfo* actor) {
    return isMain(actor) && actor->subConditionType == Define::ActorSubConditionType::RemoveKeeper;
  });
  BaseClipDirector::Figures candidates;
  for (const engine::Ref<Character>& character : Playing().game->GetCharacters(team)) {
    if (character->IsUnableActionState() || (keeperStays && IsKeeper(*character))) continue;
    candidates.emplace_back(character->GetFigure());
  }
  // Main rows alone are counted. With four of them and three characters able to act, casting is
  // not even tried.
  if (std::ssize(candidates) < std::ranges::count_if(actors, isMain)) return TacticsActivation::NotEnoughCharacter;

  const TacticsPositionInfo* positions = Data::GetTacticsPositionInfo(tacticsID);
  // A tactic without a position record goes in with an empty list. The direction depends on the
  // half as well as on the side.
  BaseClipDirector::ReflectPositionDictionary(
      *info, positions != nullptr ? positions->GetCharacterPositionInfoList() : std::vector<TacticsCharacterPositionInfo>(),
      Game::GetDirectionOfTeam(Playing().game->GetHalf(), team));
  // The generator is copied before the casting and put back after it, so that a mere question does
  // not shift the random numbers the match draws later.
  const XorShift luck = Match().random;
  const BaseClipDirector::Cast cast = BaseClipDirector::GetCharacterListThatMatchedCondition(
      {actors.begin(), actors.end()}, candidates, nullptr, team, nullptr, ActorType::Main);
  Match().random = luck;
  // The cast is keyed by row. A main row that changes status and found nobody counts as a
  // shortage, while an uncast row without a status change does not refuse the tactic here.
  for (size_t i = 0; i < actors.size(); ++i)
    if (isMain(actors[i]) && actors[i]->statusChanged() && !cast.contains(static_cast<int32_t>(i)))
      return TacticsActivation::ShortageGP;
  return IsConditionMet(info->invocationCondition, team) ? TacticsActivation::CanActivation
                                                         : TacticsActivation::NotMatchActivationCondition;
}

// With the directory "A" and file 7 this gives "MenuPrefabs/Telops/A/effect_telop_7"; a record
// marked as using dummy data ends in "dummy" instead of the number.
std::string Tactics::GetTelopEffectPrefabName(const TacticsInfo* tacticsInfo) {
  if (tacticsInfo == nullptr) return {};
  return std::string("MenuPrefabs/Telops/").append(tacticsInfo->directoryName()).append("/effect_telop_")
      .append(tacticsInfo->usedDummyData ? "dummy" : std::to_string(tacticsInfo->fileID));
}

// The clip

void Tactics::Play(int32_t tacticsID, GameTeam playTeam, Player* activePlayer) {
  // Nothing starts yet: PlayClip reads these fields when OnUpdate finds the play phase at time 0.
  f_tacticsID = tacticsID;
  f_playTeam = playTeam;
  f_activePlayer = activePlayer;
  SetPhase(PHASE_PLAY);
}

void Tactics::OnUpdate() {
  if (GetPhase() == PHASE_PLAY) return PlayClip();
  if (GetPhase() != PHASE_RESULT_REFLECT) return;
  // The first tick charges the actors and sets up the hop, and the ticks after it move the ball,
  // so the costs are applied once per tactic.
  if (GetPhaseTime() == 0) return ReflectResult();
  if (!UpdateBallRepel()) return;
  Playing().ball->body().simulated = true;
  SetPhase(PHASE_IDLE);
}

void Tactics::PlayClip() {
  // After the first tick there is nothing to do but wait. A director that is gone counts as
  // finished, so the phase cannot hang on it.
  if (GetPhaseTime() > 0) {
    if (f_tacticsClipDirector != nullptr && !f_tacticsClipDirector->IsExited()) return;
    return SetPhase(PHASE_RESULT_REFLECT);
  }
  const Game& game = *Playing().game;
  f_tacticsEffectList.clear();
  // The match clock stands from here on; Tactics itself does not start it again.
  Match().clock.started = false;
  f_tacticsInfo = Data::GetTacticsInfo(f_tacticsID);
  Figures figures;
  // Both sides are handed over, left before right, since the clip may need actors beyond the side
  // that plays it.
  EachCharacter([&](Character& character) { figures.emplace_back(character.GetFigure()); });
  using Callback = BaseClipDirector::CallbackMethod;
  f_tacticsClipDirector = AddTask(MakeTask<TacticsClipDirector>(
      f_tacticsID, f_playTeam, std::move(figures), Game::GetDirectionOfTeam(game.GetHalf(), f_playTeam), game.GetHalf(),
      Callback::Weak(this, [this] { OnClipStarted(); }), Callback::Weak(this, [this] { OnClipEnded(); })));
  // Skipping is taken away in network battles, except those played by the computer alone.
  if (Work().gameInfo->stageInfo()->IsNetworkBattle() && !game.IsCOMOnlyNetworkBattle()) f_tacticsClipDirector->DisableSkip();
}

void Tactics::OnClipStarted() {
  Game& game = *Playing().game;
  // Takes away the speed field objects still have from play before the clip begins.
  game.places->ResetVelocityOfFieldObject();
  game.view->HideUnnecessaryObjectsForClipPlayback(GameClipType::Tactics);
  game.ResetMovieGameSpeed();
}

void Tactics::OnClipEnded() {
  Game& game = *Playing().game;
  game.view->SetViewMode(GameViewMode::Figure, true);
  Hud().MoveToBirdsEye();
  // Must name the same clip type as OnClipStarted, so that what was hidden there is what comes
  // back.
  game.view->ShowUnnecessaryObjectsForClipPlayback(GameClipType::Tactics);
  game.ballPlay->EnableWorld(true);
  // The cast is copied out of the director here, because ReflectResult works from these lists and
  // no longer asks the director.
  f_mainCharacterFigureList = f_tacticsClipDirector->GetMainCharacterFigureList();
  f_subCharacterFigureList = f_tacticsClipDirector->GetSubCharacterFigureList();
  EachCharacter(LetMove);
}

// What it leaves on the pitch

void Tactics::ReflectResult() {
  // Needs the figure lists from OnClipEnded. Without a tactic record the actors, the balloon and
  // the notice to the game are passed over, but the ball still hops.
  Game& game = *Playing().game;
  Ball& ball = *Playing().ball;
  game.view->SetVisibleOfCharacterGuidEffect(f_playTeam, false, false);
  EachCharacter(LetMove);
  Playing().field->SetMaskMode(Field::MaskMode::Tactics);
  PlayEffect<TacticsGroundGuideEffect>();
  if (f_tacticsInfo != nullptr) {
    if (f_tacticsInfo->overallEffect == Define::TacticsOverallEffect::OnceAgainMyTurn) f_activePlayer->AddRemainingPlayCount(1);
    // Main figures and all others lie in two lists, while the rows mix them, so each list has its
    // own counter. Rows of main, other, main take main 0, other 0 and main 1. The counter moves on
    // even when a figure is missing, which keeps later rows matched to their own figures.
    size_t next[2]{};
    const auto actors = ActorsOf(*f_tacticsInfo);
    for (size_t row = 0; row < actors.size(); ++row) {
      const bool main = actors[row]->type == ActorType::Main;
      const Figures& figures = main ? f_mainCharacterFigureList : f_subCharacterFigureList;
      const size_t index = next[main ? 0 : 1]++;
      const CharacterFigure* figure = index < figures.size() ? figures[index].get() : nullptr;
      // The row goes along, not the index within the figure list, because the costs and effects
      // are looked up by row.
      if (figure != nullptr && figure->GetCharacter() != nullptr) ReflectActor(row, *figure->GetCharacter());
    }
    using Place = TacticsBallBalloonEffect::BalloonPosition;
    // Whatever is not left in the menu counts as right: it reads the second flag and puts the
    // balloon at the bottom.
    const bool right = Work().ToTeamMenuDirection(f_playTeam) != Define::TeamMenuDirection::Left;
    if (f_tacticsInfo->showedBallBalloons[right ? 1 : 0])
      PlayEffect<TacticsBallBalloonEffect>(right ? Place::Bottom : Place::Top);
    game.OnTacticsUsed(f_activePlayer, *f_tacticsInfo);
  }
  PlayEffect<TacticsBallGuideEffect>(ball.GetPosition());
  SOUND::SE().PLAY(Define::SE::EmotionEscape);
  game.view->DisableHitEffectOfCharacters();
  // Physics lets go of the ball, so that the hop moves it by its offset alone. UpdateBallRepel
  // switches it on again for the throw.
  ball.body().simulated = false;
  f_ballRepelTime = 0;
}

void Tactics::ReflectActor(size_t row, Character& character) {
  // The list holds pointers to the base type and the cast checks nothing: the row must belong to a
  // tactic's own list and lie within it.
  const auto& actor = static_cast<const TacticsInfo::TacticsClipActorInfo&>(*f_tacticsInfo->clipActorInfoList[row]);
  if (actor.statusChanged()) {
    using Status = CharacterGauge::StatusType;
    const CharacterParam& total = character.GetCharacterEntity()->status().totalParam();
    CharacterParam& param = character.state().param;
    // Costs are percentages of the character's full values, not of what is left, so they do not
    // shrink as the character tires. 12 percent of 340 is 40.8 and costs 41.
    const auto share = [](int32_t percent, int32_t whole) {
      return Mathf::RoundToInt(static_cast<float>(percent) / 100 * static_cast<float>(whole));
    };
    // The loss ends at what is left: 30 percent of 1000 would be 300, but a character with 120
    // loses 120 and drops to zero. The earlier values are kept because the gauges below run from
    // them to the new ones.
    const int32_t beforeGP = param.GP(), beforeTP = param.TP(), lostGP = std::min(share(actor.GP, total.GP()), beforeGP);
    param.SetGP(beforeGP - lostGP);
    Playing().game->OnDamagedGP(character, lostGP);
    param.SetTP(beforeTP - share(actor.TP, total.TP()));
    param.SetKP(param.KP() - share(actor.KP, total.KP()));
    param.SetSP(param.SP() - share(actor.SP, total.SP()));
    // Gauges over the character open for the other side alone; the calls to the HUD below are made
    // for both.
    if (character.GetTeam() != f_playTeam) {
      character.GetCharacterGuage()->Open(Status::GP, beforeGP, param.GP(), GaugeDisplayPosition::CharacterCenter, true);
      character.GetCharacterGuage()->Open(Status::TP, beforeTP, param.TP(), GaugeDisplayPosition::CharacterCenter, true);
    }
    Hud().OnGPChanged(character, true);
    Hud().OnTPChanged(character, true);
    Hud().OnDamaged(character);
  }
  // The mark is set before any blow-off, at the place where the clip left the character. The
  // reference is kept so that ResetTacticsEffect can close it later.
  if (Work().effect) {
    const auto mark = MakeTask<TacticsMovedGuideEffect>(character.GetPosition());
    Work().effect->Entry(mark);
    f_tacticsEffectList.emplace_back(mark.get());
  }
  using Effect = Define::TacticsEffect;
  // The effects are compared as numbers, which needs the stun kinds to follow each other turn by
  // turn in the enum.
  const int32_t effect = +actor.tacticsEffect;
  int32_t& restCount = character.state().restCount;
  if (effect == +Effect::BlowOff || (effect >= +Effect::BlowOffAndStun1Turn && effect <= +Effect::BlowOffAndStun10Turn))
    BlowOff(character);
  // The distance from the one-turn kind, plus one, is the number of turns, so two places above it
  // means three. They are added to the rest the character already has. The larger range is tested
  // first, as its values would pass the second test too.
  if (effect >= +Effect::Stun1Turn) restCount += effect - +Effect::Stun1Turn + 1;
  else if (effect >= +Effect::BlowOffAndStun1Turn) restCount += effect - +Effect::BlowOffAndStun1Turn + 1;
}

void Tactics::BlowOff(Character& character) {
  Game& game = *Playing().game;
  // Falls where it stands, barely towards its own goal.
  const float offset = game.IsOffenceOnTop(character.GetTeam()) ? 0.0001f : -0.0001f;
  game.pools->BlowOffCharacter(&character, GamePools::NO_BLOW_OFF_ANGLE, Define::BlowOffLevel::Level1, true, true, offset);
  // The look comes from the tactic as a whole, not from the actor's row. The record is present,
  // since ReflectResult checks it before it calls ReflectActor.
  game.pools->PlayAttributeEffect(f_tacticsInfo->attributeEffect, character.GetPosition(), CollisionEffectSize::Small);
}

bool Tactics::UpdateBallRepel() {
  constexpr int32_t HOP_TIME = 21, BOUNCE_TIME = 12;
  constexpr float HOP_HEIGHT = 15, BOUNCE_HEIGHT = 0.9f, THROW_DISTANCE = 30;
  Ball& ball = *Playing().ball;
  RigidBody& body = ball.body();
  // Negative while the ball hops, zero on the tick of the throw. The first call has time 0 and
  // gives -21, the 21st gives -1 and the 22nd gives 0.
  const int32_t time = f_ballRepelTime++, bounce = time - HOP_TIME;
  if (bounce < 0) {
    ball.SetPositionOffset({0, Hop(time, HOP_TIME, HOP_HEIGHT), 0});
    // The smoke comes once, on the last tick of the hop, when the ball is nearly down.
    if (bounce == -1) PlayEffect<SmokeCollisionEffect>(CollisionEffectSize::Small, ball.GetPosition());
    return false;
  }
  if (bounce == 0) {
    SOUND::SE().PLAY(Define::SE::BallIsKicked01);
    // The body has to be simulated and dynamic before the throw, since the ball was taken out of
    // the physics for the hop.
    body.simulated = true;
    body.type = RigidBodyType::Dynamic;
    ball.AddForceByThrow(0, THROW_DISTANCE);
  }
  // Physics now moves the ball along, and a small bounce is laid over it: 0.9 high at its sixth
  // tick, and nothing from the twelfth on.
  ball.SetPositionOffset({0, bounce < BOUNCE_TIME ? Hop(bounce, BOUNCE_TIME, BOUNCE_HEIGHT) : 0, 0});
  // Rest means a velocity of exactly zero. The tick of the throw is left out, so that a ball which
  // has not set off yet is not taken for one that has stopped.
  if (bounce == 0 || body.velocity != Vector3()) return false;
  ball.SetPositionOffset({});
  return true;
}

void Tactics::ResetTacticsEffect(EffectType effectType) {
  // Both tests exclude the opposite kind, so that All passes them both.
  if (effectType != EffectType::BallBalloon) {
    for (const engine::Ref<TacticsMovedGuideEffect>& mark : f_tacticsEffectList)
      if (mark != nullptr && !mark->IsExited()) mark->Close();
    f_tacticsEffectList.clear();
  }
  if (effectType != EffectType::MovedGuide) CloseBalloons<TacticsBallBalloonEffect>(Work().effect);
}

}  // namespace Orvane
