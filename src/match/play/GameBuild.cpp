// Teams, characters, ball and pitch of the match that begins.
#include "match/play/Game.h"

#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Growth.h"
#include "masterdata/Rankings.h"
#include "masterdata/Teams.h"
#include "match/core/Clocks.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/Gimmick.h"
#include "match/gimmicks/PenguinGuards.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Field.h"
#include "match/play/GameContests.h"
#include "match/play/GameControl.h"
#include "match/play/GamePlaces.h"
#include "match/play/GameGoals.h"
#include "match/play/GamePools.h"
#include "match/play/GameResources.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/PositionInfoData.h"
#include "match/play/Tactics.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/FieldShadow.h"
#include "match/show/Medal.h"
#include "match/show/Place.h"
#include "player/LocalSaveData.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr int32_t CHARACTER_PRIORITY = 0x10000080;
constexpr float BALL_SHADOW_SIZE = 15;

// The defaults apply to each stage that ScalesOfStage does not list.
struct Scales {
  float medal = 0.9f, ball = 0.9f;
};

// The first number is for the medal, the second for the ball. Stage 299990110 gives 1.2 and 1.3,
// and an unlisted stage gives 0.9 for both.
Scales ScalesOfStage(int32_t stageID) {
  switch (stageID) {
    case 299990100:
    case 299990101:
    case 299990102:
    case 299990103:
    case 299990107:
    case 299990108:
    case 299990109:
    case 299990119: return {1, 0.9f};
    case 299990105: return {0.8f, 0.8f};
    case 299990106: return {0.95f, 0.9f};
    case 299990110: return {1.2f, 1.3f};
    default: return {};
  }
}

/// What lies on every pitch, and on that of the stage.
std::array<int32_t, 2> GimmickLayoutIDs() { return {200000000, Work().gameInfo->stageInfo()->ID}; }

/// A match that has followed at once finds the place of the last one.
void EnterPlace(Game& game, int32_t placeID) {
  // A reference to the shared place, so the assignment below replaces it for everybody. When the
  // ID matches, the place is kept without loading again, but it has to be hung under the new game
  // and switched on.
  engine::Ref<Place>& place = Playing().place;
  if (place && place->GetID() == placeID) {
    place->SetParentTask(&game);
    place->EnableUpdate();
    return place->Show();
  }
  if (place) place->Exit();
  place = game.AddTask(MakeTask<Place>());
  place->SetData(placeID);
}

}  // namespace

// Rules of the stage

void Game::CopyProhibitions(const GameInfo& gameInfo) {
  for (int32_t i = 0; i < +Define::Prohibition::Num; ++i) {
    const auto prohibition = static_cast<Define::Prohibition>(i);
    Match().rules.prohibitions[prohibition] = gameInfo.stageInfo()->IsProhibitionEnabled(prohibition);
  }
  MatchRules& rules = Match().rules;
  // Cleared first, since the loop only adds bits.
  rules.prohibitedMoveTypes = rules.prohibitedMoveAttributes = 0;
  for (const ProhibitionInfo* info : gameInfo.stageInfo()->prohibitionInfos) {
    // A negative parameter names nothing and could not be used as a shift.
    if (info == nullptr || info->typeParams[0] < 0) continue;
    // The remainder is taken before the shift, so each value becomes one bit: 3 gives 8, and 35
    // gives 8 as well.
    const uint32_t named = 1U << info->typeParams[0] % 32;
    if (info->type == Define::Prohibition::SpecialMove) rules.prohibitedMoveTypes |= named;
    if (info->type == Define::Prohibition::SpecialMoveAttribute) rules.prohibitedMoveAttributes |= named;
  }
}

void Game::SetFieldObjectScaleByStage(int32_t stageID) {
  const Scales scales = ScalesOfStage(stageID);
  Match().rules.medalScale = scales.medal;
  Match().rules.ballScale = scales.ball;
}

// Teams

void Game::CreateTeamParam(Team team) {
  const GameInfo& gameInfo = *Work().gameInfo;
  const StageInfo* stageInfo = gameInfo.stageInfo();
  const bool mine = team == WorkArea::GetMyTeam();
  auto& place = f_teamParams[static_cast<size_t>(+team)];
  // The opponent's own data is used only in a network battle in which an opponent is known.
  // Otherwise the other side is built as the enemy of the stage.
  const bool another = !mine && stageInfo->IsNetworkBattle() && Playing().opponent != nullptr;
  if (another) place = std::make_unique<TeamParam>(*Playing().opponent, stageInfo);
  else place = std::make_unique<TeamParam>(mine ? TeamParam::Owner::Myself : TeamParam::Owner::Enemy, stageInfo);
  TeamParam& teamParam = *place;
  teamParam.LendPoints(Match().side(team).points);
  // Special skills are reflected for teams that belong to a player, not for an enemy that the
  // stage provides.
  if (mine || another) pools->ReflectSpecialSkill(teamParam);
  for (const auto& member : teamParam.characterEntities) {
    if (member != nullptr) member->memberChanged = false;
  }
  const StageCategory category = stageInfo->category;
  const bool ranking = category == StageCategory::Ranking || category == StageCategory::RankingBoss;
  // The boost and the ticket correction are for the player's own team alone, and the correction
  // also needs the Full type.
  if (mine && ranking) {
    teamParam.EnableBoostItem(Choices().selectedEventID);
    if (gameInfo.rankingPowerCorrectionType == Define::RankingPowerCorrectionType::Full)
      teamParam.EnableRankingTicketCorrection();
  }
  if (category == StageCategory::Friend) {
    // A rule ID of -1 is an empty entry. Unlike the boost, the rules apply to whichever team is
    // being made.
    for (const int32_t ruleID : gameInfo.ruleIDs) {
      if (ruleID != -1) teamParam.EnableFriendBattleRule(ruleID);
    }
  }
  pools->SetupTeamParam(teamParam);
  // Comes last, so that the setup above cannot overwrite the GP that the boss has left.
  if (!mine && category == StageCategory::RankingBoss) KeepDamageOfBoss(teamParam);
}

/// What earlier battles have taken from it stays taken.
void Game::KeepDamageOfBoss(TeamParam& teamParam) {
  const RankingInfo* info = Choices().rankingInfo;
  // In a score attack the boss keeps the GP from its setup, and so it does below when no record of
  // this ranking exists.
  if (info != nullptr && info->type == Define::RankingType::ScoreAttack) return;
  const auto* ranking = Work().serverSaveData->rankingDictionary.Find(Work().gameInfo->rankingID);
  if (ranking == nullptr) return;
  // Members and saved GPs belong together by slot, so an empty slot is passed over without
  // shifting the others.
  for (size_t slot = 0; slot < teamParam.characterEntities.size(); ++slot) {
    const auto& member = teamParam.characterEntities[slot];
    if (member != nullptr) member->status().param().SetGP((*ranking)->bossCharacterGPs[slot]);
  }
}

// Phase 3

void Game::Load() {
  // The seed is set before any object is made, so that random draws during the building already
  // follow it. Later ticks only ask whether loading has ended, and the change of phase makes
  // EndBuilding run once.
  if (GetPhaseTime() == 0) {
    Match().random.SetSeed(f_randomSeed);
    GameResources::LoadFirst();
    CreateObjects();
  } else if (!IsBuilding()) {
    EndBuilding();
    SetPhase(PHASE_TIPS_CLOSE);
  }
}

void Game::CreateObjects() {
  // Both team params must exist by now, because CreateCharacter reads the members from them.
  for (const Team team : {Team::Left, Team::Right}) CreateCharacter(team);
  const FieldInfo& info = *Data::GetFieldInfo(Work().gameInfo->fieldID);
  Playing().ball = AddTask(MakeTask<Ball>(Ball::Type::Normal));
  Playing().ball->SetData(info.ballID);
  // A second ball with the same data. It is loaded along with the rest and hidden at the end of
  // the building.
  Playing().ballAlpha = AddTask(MakeTask<Ball>(Ball::Type::Alpha));
  Playing().ballAlpha->SetData(info.ballID);
  Playing().field = AddTask(MakeTask<Field>());
  Playing().field->SetData(info.ID);
  EnterPlace(*this, info.placeID);
  Playing().fieldShadow = AddTask(MakeTask<FieldShadow>());
  Playing().fieldShadow->SetData(info.fieldShadowInfos, info.shadowColor);
  Playing().gimmick = AddTask(MakeTask<Gimmick>());
  // All layouts are added before the one call of Load. EndBuilding enters the same IDs once they
  // have arrived.
  for (const int32_t ID : GimmickLayoutIDs()) Work().positionInfoData->AddData("Texts/Gimmicks/" + std::to_string(ID));
  Work().positionInfoData->Load();
  f_gameGuardGimmick = AddTask(MakeTask<GameGuardGimmick>());
  f_gameItemGimmick = AddTask(MakeTask<GameItemGimmick>());
  f_gameItemGimmick->Initialize(Work().gameInfo->formMatchInfo.gimmickListID);
  f_gameFixedItemGimmick = AddTask(MakeTask<GameFixedItemGimmick>());
  f_gameFixedItemGimmick->Initialize(Work().gameInfo->stageInfo()->fixedItemListID);

  Playing().arrowShot = AddTask(MakeTask<ArrowShot>());
  Playing().arrowThrow = AddTask(MakeTask<ArrowThrow>());
  Playing().arrowPass = AddTask(MakeTask<ArrowPass>());
  Playing().arrowFinger = AddTask(MakeTask<ArrowFinger>());
  Hud().Load(*this);
  f_tactics = AddTask(MakeTask<Tactics>());
  Playing().motionDirector = AddTask(MakeTask<MotionDirector>());
  // From seconds to microseconds: 10 becomes 10,000,000. The int64_t factor keeps the product from
  // overflowing 32 bits, which would happen above 2147 seconds.
  contests->choice.timeLimitMicroseconds = Data::GetDefineParam(Define::ParamType::SpecialMoveSelectTime) * int64_t{1'000'000};
}

void Game::CreateCharacter(Team team) {
  const TeamParam& teamParam = *GetTeamParam(team);
  Characters& characters = GetCharacters(team);
  characters.clear();
  for (int32_t slot = 0; slot < Define::TEAM_MEMBER_NUM_MAIN; ++slot) {
    const auto member = GetCharacterEntity(team, teamParam.teamEntity->memberIDs[slot]);
    // An empty slot leaves no gap in the numbers. With slots 0 and 2 filled, the character of slot
    // 2 gets its number from index 1, while its slot stays 2.
    if (member == nullptr) continue;
    characters.emplace_back(AddCharacter(team, slot, member, Turns::ToNo(team, static_cast<int32_t>(characters.size()))));
  }
  Match().side(team).characterNum = static_cast<int32_t>(characters.size());
  // Only after the loop, since each character is compared with all the others of its side.
  AssociateCharacterByKizunaSpurt(team);
}

Character* Game::AddCharacter(Team team, int32_t slot, const std::shared_ptr<CharacterEntity>& member, ObjectNo no) {
  const TeamParam& teamParam = *GetTeamParam(team);
  Character* character = AddTask(MakeTask<Character>());
  // Steps of 5 keep the two teams apart as long as slots stay below 5. With a team value of 1 and
  // slot 2, the priority is 7 above the base.
  character->SetPriority(CHARACTER_PRIORITY + 5 * +team + slot);
  character->SetData(member->ID());
  const Color& teamColor = teamParam.teamColorInfo->color3D;
  const Color& rarityColor = Data::GetRarityInfo(member->rarity())->pedestalEditColor1;
  // The two switches work in opposite directions: the first gives the pedestal the team colour
  // instead of the rarity colour, the second gives the medal the rarity colour instead of the team
  // colour.
  character->SetTeamColor(Playing().enabledPedestalChangeInGame ? teamColor : rarityColor);
  character->SetMedalColor(Playing().enabledMedalColorRarity ? rarityColor : teamColor);
  character->SetCaptain(member->ID() == teamParam.teamEntity->captainID);
  character->SetCharacterEntity(member);
  // Six channels for each team, so team value 1 and slot 2 use channel 8.
  character->SetVoiceChannel(6 * +team + slot);
  if (team != WorkArea::GetMyTeam() && Work().gameInfo->stageInfo()->category == StageCategory::StrongEnemy)
    character->SetupStrongEnemyMedalDetail();
  // Joins once its data, colours and entity are set. The number comes from the caller and need not
  // equal the slot.
  character->JoinMatch(no);
  return character;
}

void Game::EnterField(Character& character) {
  // Needs the loaded figure and medal, whose models are handed to the shadows below.
  Playing().field->AddFieldObject(&character);
  // Substitutes come onto a pitch that may be seen from the other end.
  character.OnRotateCamera(Playing().cameraDirection);
  FieldShadow& shadow = *Playing().fieldShadow;
  const float size = character.GetShadowSize();
  shadow.AddShadow(character.GetFigure()->GetRootModel(), FieldShadow::Type::Figure, Define::RENDER_LAYER_GROUND, size);
  shadow.AddShadow(character.GetMedal()->GetModel(), FieldShadow::Type::Medal, Define::RENDER_LAYER_GROUND, size);
}

bool Game::IsBuilding() const {
  const WorkArea& work = Work();
  // Asked again on each tick of Load. An object whose data EndBuilding relies on has to be listed
  // here, or the building would end before it is ready.
  return Playing().field->IsLoading() || Playing().place->IsLoading() || Playing().ballAlpha->IsLoading() ||
         Playing().fieldShadow->IsLoading() || Playing().arrowShot->IsLoading() || Playing().arrowThrow->IsLoading() ||
         Playing().arrowPass->IsLoading() || Playing().arrowFinger->IsLoading() || f_gameItemGimmick->IsLoading() ||
         f_gameFixedItemGimmick->IsLoading() || work.positionInfoData->IsLoading() || Hud().IsLoading() ||
         AnyFieldObject([](const FieldObject& object) { return object.IsLoading(); });
}

void Game::EndBuilding() {
  Field& field = *Playing().field;
  // From here on everything has finished loading, so the models and the light rotation of the
  // field can be read.
  field.AddFieldObject(Playing().ball.get());
  EachCharacter([&](Character& character) { EnterField(character); });
  FieldShadow& shadow = *Playing().fieldShadow;
  shadow.SetLightRotation(field.GetLightRotation());
  shadow.AddShadow(Playing().ball->GetBallModel(), FieldShadow::Type::Ball, Define::RENDER_LAYER_GROUND, BALL_SHADOW_SIZE);
  for (const int32_t ID : GimmickLayoutIDs()) Playing().gimmick->EnterLayout(ID);
  f_gameItemGimmick->Setup();
  f_gameFixedItemGimmick->Setup();
  Work().SetRenderQuality(Work().localSaveData->config.renderQuality);
  contests->CreateSpecialMove();
  goals->CreateClips();
  // Has to come before the story settings below, which go through the players.
  control->CreatePlayer();
  SetupScoreAttackModule();
  UpdateContestsOfSides();

  Hud().OnBuilt(*this);

  const GameInfo& gameInfo = *Work().gameInfo;
  MatchClock& clock = Match().clock;
  // The mode that the clock already has is passed in too, so it can play a part in the result.
  clock.mode = Clocks::ToMode(gameInfo.formMatchInfo, gameInfo.victoryConditionInfo.type, clock.mode);
  // In a story match the time that play may run ahead has its own limit, and the play timer does
  // not open for any player.
  if (gameInfo.IsPlayingStory()) {
    clock.maxAdvancePlayingTime = Data::GetDefineParam(Define::ParamType::StoryModeMaxAdvancePlayingTime);
    for (const engine::Ref<Player>& player : players) player->GetParam()->playTimerOpenEnabled = false;
  }
  if (IsTutorial()) places->SetTutorialPositionInfo(gameInfo.stageInfo()->layoutIDs[0]);
  if (gameInfo.stageInfo()->category == StageCategory::Training) places->SetTrainingPositionInfo(gameInfo.stageInfo()->ID);
  Playing().ballAlpha->Hide();
}

void Game::SetupScoreAttackModule() {
  const StageCategory category = Work().gameInfo->stageInfo()->category;
  const bool event = category == StageCategory::Ranking || category == StageCategory::RankingBoss;
  // Rankings are looked up only for the two event categories. Elsewhere the pointer stays null and
  // no score attack is made, which is why PassCut checks for one before it reports.
  const RankingInfo* ranking = event ? Data::GetRankingInfo(Work().gameInfo->rankingID) : nullptr;
  if (ranking == nullptr || (ranking->type != Define::RankingType::ScoreAttack && ranking->type != Define::RankingType::Mini))
    return;
  f_gameScoreAttack = std::make_shared<GameScoreAttack>(ranking->termsSetID);
  // The callback uses the score attack without a check, as it is set only after that has been
  // made. It holds this game, so it must not be called once the game is gone.
  Playing().field->GetDynamicWorld()->onFlyPassUsed = [this] { f_gameScoreAttack->EventFlyPassUsed(GetPlayingTeam()); };
}

/// Partners know of each other while they stand on the same side.
void Game::AssociateCharacterByKizunaSpurt(Team team) {
  // Not the match's own switches: during a flick they are others.
  const bool prohibited = Work().gameInfo->stageInfo()->IsProhibitionEnabled(Define::Prohibition::Kizuna);
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    // Emptied before any of the checks, so that a repeated call leaves no partners from an earlier
    // line-up, even where Kizuna is prohibited.
    character->state().kizunaCharacters = {};
    if (prohibited) continue;
    const CharacterKizunaInfo* info = character->GetCharacterInfo()->kizunaInfo;
    if (info == nullptr) continue;
    for (const KizunaTargetInfo& target : info->kizunaTarget) {
      // An ID of -1 marks an unused target.
      if (target.targetCharacterID == -1) continue;
      for (const engine::Ref<Character>& partner : GetCharacters(team)) {
        const CharacterInfo& partnerInfo = *partner->GetCharacterInfo();
        // The player's own people are their own base, opponents only build on one.
        const int32_t baseID = partnerInfo.baseID != 0 ? partnerInfo.baseID : partnerInfo.ID;
        // Works in one direction: the partner gets this character in return only if its own
        // targets name it. Several partners with the same base are all added.
        if (partner != character && baseID == target.targetCharacterID) character->AddKizunaCharacter(*partner);
      }
    }
  }
}

void Game::UpdateContestsOfSides() { UpdateContestsOfMatch(); }

}  // namespace Orvane
