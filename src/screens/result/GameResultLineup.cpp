// What is seen behind the pages: the team on its pedestals, glad or not, and in its place whoever has joined it.
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/clips/LineupClip.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameGoals.h"
#include "match/play/GameView.h"
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"
#include "player/CharacterEntity.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "screens/result/ConfettiEffect.h"
#include "screens/result/GameResult.h"

#include <algorithm>
#include <utility>

namespace Orvane {

namespace {

/// In front of all stands who has scored most, and otherwise the captain.
CharacterFigure* FindStar(GameTeam team) {
  const auto& players = Playing().game->GetCharacters(team);
  const auto star = std::ranges::max_element(players, {}, [team](const Character* player) {
    return std::pair(Playing().game->goals->CountGoals(team, player->GetID()), player->IsCaptain());
  });
  return star != players.end() ? (*star)->GetFigure() : nullptr;
}

}  // namespace

/// Whoever was not on the pitch at the end has no figure yet.
void GameResult::LoadBenchFigure() {
  const GameTeam team = WorkArea::GetMyTeam();
  const TeamParam& members = *Playing().game->GetTeamParam(team);
  const auto& players = Playing().game->GetCharacters(team);
  const auto bench = std::ranges::find_if(members.characterEntities, [&](const auto& member) {
    return member != nullptr &&
           std::ranges::none_of(players, [&](const Character* player) { return player->GetID() == member->ID(); });
  });
  if (bench == members.characterEntities.end() || (*bench)->info() == nullptr) return;
  f_benchFigure = AddTask(MakeTask<CharacterFigure>());
  f_benchFigure->SetRarity((*bench)->rarity());
  f_benchFigure->SetData((*bench)->info()->figureInfo, CharacterFigure::PoseTypeInGame::IdleFP,
                         CharacterFigure::PedestalType::GameTeamColor);
  f_benchFigure->SetShaderParamGroup(CharacterFigure::ShaderParamGroup::Game);
  f_benchFigure->SetKit(Playing().game->view->GetKit(team));
  f_benchFigure->SetTeam(team);
  if (members.teamColorInfo != nullptr) f_benchFigure->SetTeamColor(members.teamColorInfo->color3D);
  f_benchFigure->SetFieldPosition(Define::FieldPosition::None);
  f_benchFigure->SetCharacterEntity(*bench);
  f_benchFigure->Hide();
}

void GameResult::StartLineup() {
  constexpr int32_t CLIP_WON = 101, CLIP_LOST = 302;
  if (f_losed) Playing().field->SetAudienceStatus(Field::AudienceStatus::Silent);
  const GameTeam team = WorkArea::GetMyTeam();
  BaseClipDirector::Figures figures;
  for (const engine::Ref<Character>& character : Playing().game->GetCharacters(team))
    figures.emplace_back(character->GetFigure());
  if (f_benchFigure != nullptr && f_benchFigure->IsReady()) figures.emplace_back(f_benchFigure);
  f_lineupClipDirector = AddTask(MakeTask<LineupClipDirector>(
      f_losed ? CLIP_LOST : CLIP_WON, team, std::move(figures), FindStar(team), Define::Direction::BottomToTop,
      BaseClipDirector::CallbackMethod::Weak(this, [this] { OnLineupStarted(); }), BaseClipDirector::CallbackMethod()));
}

void GameResult::OnLineupStarted() {
  constexpr int32_t DRAW_PRIORITY = 1;
  if (!f_losed) f_confettiEffect = Work().effect->Entry(MakeTask<ConfettiEffect>(Define::RENDER_LAYER_UI, DRAW_PRIORITY));
  Game& game = *Playing().game;
  // Not before the clip is there: until then the pitch would be seen from below, with all that lies on it.
  Playing().gameCamera->Demo(GameCamera::DemoType::Random);
  game.view->HideEffectRangeAll();
  game.view->SetCharacterPose(+CharacterFigure::PoseTypeInGame::IdleFP, GameTeam::None);
  for (const engine::Ref<Character>& character : game.GetCharacters(WorkArea::GetMyTeam()))
    character->SetViewMode(CharacterViewMode::Figure);
  // The clip shows again whoever stands in it. The others would throw their shadows on its grass.
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right})
    for (const engine::Ref<Character>& character : game.GetCharacters(team)) character->Hide();
  Playing().ball->Hide();
  OpenResult();
}

void GameResult::EndConfetti() {
  if (f_confettiEffect != nullptr) f_confettiEffect->Exit();
}

}  // namespace Orvane
