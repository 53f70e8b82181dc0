/*
 * Plays the clip of a tactic and then arranges the match to suit it. The director looks up the
 * tactic and its positions by ID and hands the tactic, with the figures, to a player. The player
 * turns that data into the names of effect, timeline and sounds. When the clip ends, Reflect puts
 * ball and actors on their places, turned by 180 degrees if play goes from top to bottom.
 */
#include "match/clips/TacticsClip.h"

#include "engine/Numbers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Model.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "masterdata/Teams.h"
#include "match/clips/BaseClipSound.h"
#include "match/core/Formations.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "match/play/Tactics.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

namespace Orvane {

using Define::Direction;
using engine::Vector3;

TacticsClipDirector::TacticsClipDirector(int32_t tacticsID, GameTeam team, Figures characterFigureList, Direction direction,
                                         GameHalf gameHalf, CallbackMethod onStartCallbackMethod,
                                         CallbackMethod onEndCallbackMethod)
    : BaseClipDirector(tacticsID, team, std::move(characterFigureList), direction, std::move(onStartCallbackMethod),
                       std::move(onEndCallbackMethod)),
      f_tacticsInfo(Data::GetTacticsInfo(tacticsID)),
      f_tacticsPositionInfo(Data::GetTacticsPositionInfo(tacticsID)) {
  f_gameHalf = gameHalf;
  // Without data for the ID no actors are set here, and OnLoad starts no player either.
  if (f_tacticsInfo == nullptr) return;
  SetActorInfos(*f_tacticsInfo, f_tacticsInfo->numOfPlayingActors);
  if (f_tacticsPositionInfo != nullptr)
    ReflectPositionDictionary(*f_tacticsInfo, f_tacticsPositionInfo->GetCharacterPositionInfoList(), direction);
}

void TacticsClipDirector::OnAwake() {
  BaseClipDirector::OnAwake();
  SetName("TacticsClipDirector");
}

void TacticsClipDirector::OnLoad() {
  if (f_tacticsInfo == nullptr) return;
  auto* player = AddTask(MakeTask<TacticsClipPlayer>());
  player->SetWipe(f_wipe);
  player->SetData(*f_tacticsInfo, f_team, f_mainCharacterFigureList, f_subCharacterFigureList, f_direction);
  player->Load();
  f_clipPlayer = player;
}

void TacticsClipDirector::OnClipPlayStart() { ShowGoals(); }

void TacticsClipDirector::OnClipPlayEnd() {
  ShowGoals();
  Reflect();
}

void TacticsClipDirector::Reflect() {
  for (const auto& characters : Playing().characters) {
    // Everyone becomes simulated and dynamic first, including those the tactic does not mention;
    // the actors placed below are made kinematic afterwards. This step also happens if the tactic
    // has no positions.
    for (const engine::Ref<Character>& character : characters) {
      character->body().simulated = true;
      character->SetRigidBodyType(RigidBodyType::Dynamic);
    }
  }
  if (f_tacticsPositionInfo == nullptr) return;
  // Both x and z change sign for TopToBottom, which is a half turn about the origin: a place at
  // (3, -5) becomes (-3, 5). Heights are left alone.
  const float side = f_direction == Direction::TopToBottom ? -1.0f : 1.0f;
  if (Ball* ball = Playing().ball) {
    const Vector3 place = f_tacticsPositionInfo->GetBallPosition();
    ball->body().type = RigidBodyType::Kinematic;
    ball->SetPosition({side * place.x, ball->GetPosition().y, side * place.z});
  }
  for (const TacticsCharacterPositionInfo& info : f_tacticsPositionInfo->GetCharacterPositionInfoList()) {
    // The ID is an index into the list of actor figures. Entries beyond the number of playing
    // actors or beyond the list are passed over.
    if (info.ID < 0 || info.ID >= f_tacticsInfo->numOfPlayingActors || info.ID >= std::ssize(f_actorCharacterFigureList))
      continue;
    CharacterFigure* figure = f_actorCharacterFigureList[static_cast<size_t>(info.ID)];
    if (figure == nullptr) continue;
    const Vector3 place = info.GetPosition(), position{side * place.x, place.y, side * place.z};
    Character* character = figure->GetCharacter();
    // A figure without a character in the match is just moved; body, rotation and neighbours
    // concern characters alone.
    if (character == nullptr) {
      figure->SetPosition(position);
      continue;
    }
    character->body().simulated = true;
    character->SetRigidBodyType(RigidBodyType::Kinematic);
    character->SetPosition(position);
    character->SetRotation(Formations::GetRotation(character->GetTeam(), f_gameHalf));
    ShiftCharactersFromSamePosition(*character);
  }
}

void TacticsClipDirector::ShiftCharactersFromSamePosition(const Character& character) const {
  const Vector3 taken = character.GetPosition();
  for (const auto& characters : Playing().characters) {
    for (const engine::Ref<Character>& other : characters) {
      const Vector3 position = other->GetPosition();
      // Height does not count, while x and z must match exactly; a neighbour a hair's breadth away
      // stays where it is.
      if (other == &character || position.x != taken.x || position.z != taken.z) continue;
      const auto angle = static_cast<float>(2 * Match().random.NextInt(180, 0));
      // Sine and cosine of the same angle give a step of length 1 on the ground, whatever the
      // angle.
      other->SetPosition(position + Vector3(Mathf::Sin(angle), 0, Mathf::Cos(angle)));
    }
  }
}

// The player

void TacticsClipPlayer::SetData(const TacticsInfo& tacticsInfo, GameTeam team, const Figures& mainCharacterFigureList,
                                const Figures& subCharacterFigureList, Direction direction) {
  f_tacticsInfo = &tacticsInfo;
  f_team = team;
  f_playMode = PlayMode::Hold;
  f_direction = direction;
  const std::string folder(tacticsInfo.directoryName()),
      number = tacticsInfo.usedDummyData ? "dummy" : engine::ToText(tacticsInfo.fileID);
  f_prefabNameRootEffect = "SpritePrefabs/Effects/" + folder + "/effect_tactics_" + number;
  f_timelineName = "Timelines/" + folder + "/timeline_tactics_" + number;
  f_prefabNameTelopEffect = Tactics::GetTelopEffectPrefabName(&tacticsInfo);
  f_mainCharacterFigureList = mainCharacterFigureList;
  f_subCharacterFigureList = subCharacterFigureList;
  // Ten tactics share a sheet of sounds.
  const int32_t sound = tacticsInfo.ID % 10'000'000 / 100;
  // For example, ID 10001234 gives 1234 after the remainder and 12 after the division; 12 - 11 %
  // 10 is 11, so sounds 11 to 20 all use sheet 11. The last two digits of the ID make no
  // difference to the sheet.
  f_seSound = {tacticsInfo.ID, "Sounds/SE_TA_" + engine::ToText(sound - (sound - 1) % 10)};
}

int32_t TacticsClipPlayer::GetNumOfPlayingActors() const { return f_tacticsInfo->numOfPlayingActors; }
Define::ActorType TacticsClipPlayer::GetActorType(int32_t index) const {
  // The index must lie within clipActorInfoList, and the entry there must not be null.
  return f_tacticsInfo->clipActorInfoList[static_cast<size_t>(index)]->type;
}

void TacticsClipPlayer::CreateRootEffect() {
  BaseClipPlayer::CreateRootEffect();
  if (f_clipRootEffect == nullptr) return;
  // Two separate turns: the one for the named part depends on the team, the one for the effect
  // itself on the direction of play, and both can apply.
  f_clipRootEffect->SetRotation({0, f_team == GameTeam::Left ? 180.0f : 0.0f, 0}, "transform_camera_rotate");
  if (f_direction == Direction::TopToBottom) f_clipRootEffect->SetRotation({0, 180, 0});
}

void TacticsClipPlayer::CreateEffectTelop() {
  BaseClipPlayer::CreateEffectTelop();
  if (f_effectTelop != nullptr && f_tacticsInfo->usedDummyData) f_effectTelop->SetText(f_tacticsInfo->name, "text_dummy_tactics");
}

void TacticsClipPlayer::OnPlayTimeline() { f_baseClipSound->PlaySE(f_seSound.ID); }

void TacticsClipPlayer::WipeFadeIn() {
  if (f_wipe != nullptr) f_wipe->FadeIn(Wipe::PlayTime::EvenFast, Color::white(), Wipe::Type::ScreenCapture);
}

void TacticsClipPlayer::_FadeOut() {
  // At phase time 0 the sounds are stopped and the wipe is started. Later calls wait until the
  // wipe is over, and only then does cleaning up begin.
  if (GetPhaseTime() == 0) {
    StopSkippedSounds();
    return BlankWipe();
  }
  if (!IsWipePlaying()) SetPhase(PHASE_CLEAN_UP);
}

}  // namespace Orvane
