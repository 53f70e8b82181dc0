#include "match/play/CharacterEntry.h"

#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "match/core/Reaches.h"
#include "match/play/CharacterStatus.h"
#include "player/CharacterEntity.h"

namespace Orvane {

void EnterPitch(MatchState& state, CharacterNo no, const CharacterEntity& characterEntity, bool captain) {
  const CharacterInfo& info = *characterEntity.info();
  const CharacterStatus& status = characterEntity.status();
  CharacterState& character = state.character(no);
  character = {};
  character.ID = characterEntity.ID();
  character.team = no < SIDE_CHARACTER_NUM ? GameTeam::Left : GameTeam::Right;
  character.fieldPosition = characterEntity.placementFieldPosition();
  character.attribute = info.attribute;
  character.captain = captain;
  character.level = characterEntity.level();

  const auto width = [](const CharacterSizeInfo& size) { return static_cast<float>(size.width); };
  const CharacterSizeInfo& size = *info.figureInfo->sizeInfo;
  character.radius = width(size) / 100.0f * state.rules.medalScale;
  character.medalScale = width(size) / width(*Data::GetCharacterSizeInfo(Define::CharacterSizeType::Midium));
  character.weight = static_cast<float>(info.weightInfo->weight);

  character.param = status.param();
  character.maxGP = status.totalParam().GP();
  character.maxTP = status.totalParam().TP();
  Reaches::Update(character, status.totalParam(), *Data::GetRangeInfo(), *state.defines);
  character.dribbleCancelPowerRate = state.defines->ToHundredth(Define::ParamType::DribbleCancelPowerRate);
  character.collisionEndurePowerRate = state.defines->ToHundredth(Define::ParamType::CollisionEndurePowerRate);
}

}  // namespace Orvane
