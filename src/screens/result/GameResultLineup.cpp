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
#include "match/play/GameInfo.h"
#include "match/show/GameCamera.h"
#include "screens/character/CharacterGet.h"
#include "screens/result/ConfettiEffect.h"
#include "screens/result/GameResult.h"
#include "screens/result/GameResultMenu.h"
#include "screens/result/MatchRewards.h"

namespace Orvane {

void GameResult::StartLineup() {
  constexpr int32_t CLIP_WON = 101, CLIP_LOST = 302;
  if (f_losed) Work().field->SetAudienceStatus(Field::AudienceStatus::Silent);
  Work().gameCamera->Demo(GameCamera::DemoType::Random);
  // A lesson's team was only lent: it stays on the pitch.
  if (Work().gameInfo->stageInfo()->category == StageCategory::Tutorial) return OnLineupStarted();
  const GameTeam team = WorkArea::GetMyTeam();
  BaseClipDirector::Figures figures;
  for (const engine::Ref<Character>& character : Work().game->GetCharacters(team)) figures.emplace_back(character->GetFigure());
  f_lineupClipDirector = AddTask(MakeTask<LineupClipDirector>(f_losed ? CLIP_LOST : CLIP_WON, team, std::move(figures), Define::Direction::BottomToTop,
                                                              BaseClipDirector::CallbackMethod::Weak(this, [this] { OnLineupStarted(); }),
                                                              BaseClipDirector::CallbackMethod()));
}

void GameResult::OnLineupStarted() {
  constexpr int32_t DRAW_PRIORITY = 1;
  if (!f_losed) f_confettiEffect = Work().effect->Entry(MakeTask<ConfettiEffect>(Define::RENDER_LAYER_UI, DRAW_PRIORITY));
  Game& game = *Work().game;
  game.HideEffectRangeAll();
  game.SetCharacterPose(+CharacterFigure::PoseTypeInGame::IdleFP, GameTeam::None);
  for (const engine::Ref<Character>& character : game.GetCharacters(WorkArea::GetMyTeam())) character->SetViewMode(CharacterViewMode::Figure);
  for (const engine::Ref<Character>& character : game.GetCharacters(WorkArea::GetEnemyTeam())) character->Hide();
  Work().ball->Hide();
}

void GameResult::EndConfetti() {
  if (f_confettiEffect != nullptr) f_confettiEffect->Exit();
}

/// The stage has given a character, who introduces itself.
void GameResult::GetCharacter() {
  constexpr int32_t TIME_START = 5;
  Footer& footer = *Work().footer;
  if (GetPhaseTime() == 0) {
    footer.Close();
    f_resultMenu->HideAutomationGuide();
  } else if (GetPhaseTime() >= TIME_START && f_characterGet == nullptr) {
    f_characterGet = MakeTask<CharacterGet>(f_rewards->afterAcquisitionInfo.characterList.front(), CharacterGet::EndedCallbackMethod(), false);
    AddTask(f_characterGet);
  }
  if (f_characterGet == nullptr || !f_characterGet->IsExited()) return;
  f_characterGet = nullptr;
  if (!HasOwnTeam()) return Leave();
  footer.Open();
  footer.Open(Footer::Button::Center, 0, true);
  SetPhase(PHASE_LEVELUP);
}

}  // namespace Orvane
