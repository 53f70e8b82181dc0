/*
 * Turns a character's growth and master data into the state that the rules work on, and refreshes
 * it when totals change. EnterPitch wipes the slot, writes identity, body and parameters, and then
 * calls TakeStatus, which reads the weight and pools already stored there, so that order has to
 * stay. The two local helpers work out the rates that TakeStatus stores. The remaining functions
 * serve the running match: one brings the contests of both teams up to date, the other leads from
 * a growth back to its character on the pitch.
 */
#include "match/play/CharacterEntry.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Figures.h"
#include "masterdata/Growth.h"
#include "match/core/Reaches.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMovePower.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

namespace Orvane {

namespace {

/// 1 for a keeper too weak for the table.
float SearchBallSpeedDownRate(const CharacterStatus& status, Define::Rarity rarity) {
  const StepPointInfo* step = Data::GetStepPointInfo(status.totalParam().stepPointCatch());
  if (step == nullptr) return 1;
  // The first row within the keeper's power wins, so the order of the table counts: with rows 50
  // and 20, power 60 takes the row of 50, but would take that of 20 if it came first.
  for (const auto& info : Data::GetBallSpeedDownInfo()) {
    if (info->catchPower <= step->param.powerCatch) return info->speedDownRates[rarity];
  }
  return 1;
}

// Weight 60 against a usual 50 gives 1.2, and powerKick 30 adds 0.3, so the rate is 1.5. Without
// the usual row the weight part is 1, without a step the kick part is 0.
float CalcDribbleShootRate(const CharacterStatus& status, float weight) {
  const StepPointInfo* step = Data::GetStepPointInfo(status.param().stepPointKick());
  const CharacterWeightInfo* usual = Data::GetCharacterWeightInfo("普通");
  return (usual == nullptr ? 1 : weight / static_cast<float>(usual->weight)) +
         (step == nullptr ? 0 : static_cast<float>(step->param.powerKick) / 100.0f);
}

}  // namespace

void EnterPitch(MatchState& state, CharacterNo no, const CharacterEntity& characterEntity, bool captain) {
  const CharacterInfo& info = *characterEntity.info();
  const CharacterStatus& status = characterEntity.status();
  CharacterState& character = state.character(no);
  // Has to come before all other assignments, since it drops everything the slot held.
  character = {};
  character.ID = characterEntity.ID();
  character.team = no < SIDE_CHARACTER_NUM ? GameTeam::Left : GameTeam::Right;
  character.fieldPosition = characterEntity.placementFieldPosition();
  character.attribute = info.attribute;
  character.captain = captain;
  character.level = characterEntity.level();

  const auto width = [](const CharacterSizeInfo& size) { return static_cast<float>(size.width); };
  const CharacterSizeInfo& size = *info.figureInfo->sizeInfo;
  // The scale of the rules changes the radius only; medalScale below is the bare ratio to the
  // Midium width.
  character.radius = width(size) / 100.0f * state.rules.medalScale;
  character.medalScale = width(size) / width(*Data::GetCharacterSizeInfo(Define::CharacterSizeType::Midium));
  character.weight = static_cast<float>(info.weightInfo->weight);

  // TakeStatus caps GP and TP inside this copy, so it has to be made first.
  character.param = status.param();
  TakeStatus(character, characterEntity);
  Reaches::Update(character, status.totalParam(), *Data::GetRangeInfo(), *state.defines);
  character.dribbleCancelPowerRate = state.defines->ToHundredth(Define::ParamType::DribbleCancelPowerRate);
  character.collisionEndurePowerRate = state.defines->ToHundredth(Define::ParamType::CollisionEndurePowerRate);
}

void TakeStatus(CharacterState& character, const CharacterEntity& characterEntity) {
  const CharacterStatus& status = characterEntity.status();
  character.maxGP = status.totalParam().GP();
  character.maxTP = status.totalParam().TP();
  // Pools are only ever lowered here: 80 under a new maximum of 60 becomes 60, while 40 under 100
  // stays 40.
  character.param.SetGP(std::min(character.param.GP(), character.maxGP));
  character.param.SetTP(std::min(character.param.TP(), character.maxTP));
  character.dribbleShootRate = CalcDribbleShootRate(status, character.weight);
  character.ballSpeedDownRate = SearchBallSpeedDownRate(status, characterEntity.rarity());
}

void UpdateContestsOfMatch() {
  if (Playing().game == nullptr) return;
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    if (const TeamParam* teamParam = Playing().game->GetTeamParam(team))
      UpdateContests(Match(), *teamParam, Work().gameInfo->stageInfo());
  }
}

Character* SearchCharacter(const CharacterEntity* characterEntity) {
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    Character* character = ToCharacter(no);
    // Compares the entity object itself, so a copy with the same ID is not found.
    if (character != nullptr && character->GetCharacterEntity().get() == characterEntity) return character;
  }
  return nullptr;
}

}  // namespace Orvane
