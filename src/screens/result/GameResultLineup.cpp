// What is seen behind the pages: the team on its pedestals, glad or not, and in its place whoever has joined it.
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "match/clips/LineupClip.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"
#include "rules/GameInfo.h"
#include "screens/result/ConfettiEffect.h"
#include "screens/result/GameResult.h"

namespace Orvane {

void GameResult::StartLineup() {
  constexpr int32_t CLIP_WON = 101, CLIP_LOST = 302;
  if (f_losed) Playing().field->SetAudienceStatus(Field::AudienceStatus::Silent);
  Playing().gameCamera->Demo(GameCamera::DemoType::Random);
  // A lesson's team was only lent: it stays on the pitch.
  if (Work().gameInfo->stageInfo()->category == StageCategory::Tutorial) return OnLineupStarted();
  const GameTeam team = WorkArea::GetMyTeam();
  BaseClipDirector::Figures figures;
  for (const engine::Ref<Character>& character : Playing().game->GetCharacters(team)) figures.emplace_back(character->GetFigure());
  f_lineupClipDirector = AddTask(MakeTask<LineupClipDirector>(f_losed ? CLIP_LOST : CLIP_WON, team, std::move(figures), Define::Direction::BottomToTop,
                                                              BaseClipDirector::CallbackMethod::Weak(this, [this] { OnLineupStarted(); }),
                                                              BaseClipDirector::CallbackMethod()));
}

void GameResult::OnLineupStarted() {
  constexpr int32_t DRAW_PRIORITY = 1;
  if (!f_losed) f_confettiEffect = Work().effect->Entry(MakeTask<ConfettiEffect>(Define::RENDER_LAYER_UI, DRAW_PRIORITY));
  Game& game = *Playing().game;
  game.view->HideEffectRangeAll();
  game.view->SetCharacterPose(+CharacterFigure::PoseTypeInGame::IdleFP, GameTeam::None);
  for (const engine::Ref<Character>& character : game.GetCharacters(WorkArea::GetMyTeam())) character->SetViewMode(CharacterViewMode::Figure);
  for (const engine::Ref<Character>& character : game.GetCharacters(WorkArea::GetEnemyTeam())) character->Hide();
  Playing().ball->Hide();
}

void GameResult::EndConfetti() {
  if (f_confettiEffect != nullptr) f_confettiEffect->Exit();
}

}  // namespace Orvane
