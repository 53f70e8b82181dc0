/*
 * Plays matches one after another without the menus around them, and varies them for several
 * trials. MatchMain loads the data, asks Prepare whether it may begin, sets the stage and adds a
 * Game, and does so again whenever no game is left. The other classes override Prepare or
 * SetStage, or let its update run first and then act on the game it has made. They share the
 * stage, the save data and the running game through Work() and Playing().
 */
#include "match/play/Playing.h"
#include "scenes/MatchMain.h"

#include "backend/requests/GameStart.h"
#include "framework/Define.h"
#include "graphics/Camera.h"
#include "graphics/Effect.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "match/gimmicks/Gimmick.h"
#include "match/hud/MatchHud.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/PositionInfoData.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "rules/GameInfo.h"
#include "scenes/MasterData.h"
#include "scenes/TrialPlayer.h"
#include "script/ScriptPlayer.h"
#include "ui/Wipe.h"

#include <cstdio>

using namespace Orvane;

// Not a constant: it is read each time a lesson's stage is set, so another lesson can be chosen by
// changing it beforehand.
int32_t lessonStage = 293010101;

void MatchMain::OnUpdate() {
  TrialMain::OnUpdate();
  if (Data::IsLoading()) return;
  // Team data and formations are asked for once. The early return leaves the rest to later
  // updates, which the checks above and below hold back until both are loaded.
  if (!Work().positionInfoData) {
    Data::LoadGroupOfTeam(StageCategory::Normal, f_areaID);
    Work().positionInfoData = AddTask(MakeTask<PositionInfoData>());
    return Work().positionInfoData->Load();
  }
  // A running game ends the update here. When it is gone, the code below prints its score and
  // starts the next.
  if (Work().positionInfoData->IsLoading() || Playing().game) return;
  if (!f_began) {
    Work().serverSaveData->EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    // Prepare may refuse as often as it likes. f_began stays false until it agrees, so it is asked
    // again on the next update.
    if (!Prepare()) return;
  } else {
    const auto score = [](GameTeam team) { return Match().side(team).points.score(); };
    std::printf("%d : %d\n", score(GameTeam::Left), score(GameTeam::Right));
  }
  f_began = true;
  // The stage comes before the game and is set anew for each match, so changes made to the last
  // game info do not carry over to the new one.
  SetStage();
  WorkArea::SetGamePlayMode(GamePlayMode::AutoPlayOn);
  Playing().game = AddTask(MakeTask<Game>(MakeDisplay()));
}

std::unique_ptr<MatchDisplay> MatchMain::MakeDisplay() const { return std::make_unique<MatchHud>(); }

// The overrides in DuelMain and ThingsMain call this first and then change single values. Those in
// ResultMain and LessonMain make their own game info instead.
void MatchMain::SetStage() {
  Work().gameInfo = std::make_shared<GameInfo>(290000101, Define::DifficultyLevel::Lv1);
  // A story would wait for the player for ever.
  Work().gameInfo->stageInfo()->category = StageCategory::DayOfWeek;
  Work().gameInfo->formMatchInfo.gimmickListID = 2;
}

void MatchMain::Begin() {
  LoadMasterData(*this);
  Camera* camera = graphic()->Add3DCamera();
  for (const int32_t layer : {Define::RENDER_LAYER_3D, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_CHARACTER,
                              Define::RENDER_LAYER_BG, Define::RENDER_LAYER_GROUND}) {
    camera->AddRenderLayer(layer);
  }
  camera->SetClearFlag(Camera::ClearFlags::SolidColor);
  camera->SetBackGroundColor({127, 196, 236});
  Work().cameras[Define::CAMERA_OBJECT] = camera;
  Camera* screens = graphic()->GetCamera(Define::RENDER_LAYER_UI);
  // The UI camera clears depth only, so that the pitch drawn by the 3D camera stays visible behind
  // it.
  screens->SetClearFlag(Camera::ClearFlags::Depth);
  Work().cameras[Define::CAMERA_UI] = screens;
  Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_UI, 1600, true));
  Work().effect = AddTask(MakeTask<Effect>());
  Work().localSaveData->systemSetting.playMode = GamePlayMode::AutoPlayOn;
}

namespace {

/// A new player with a team wins as soon as the match begins, and sees what that gives.
class ResultMain final : public MatchMain {
 public:
  void OnUpdate() override {
    MatchMain::OnUpdate();
    // Checked after the base update, which may have added the game in this same call. The match is
    // cleared as soon as it reaches the play phase.
    if (Playing().game && Playing().game->GetPhase() == Game::PHASE_PLAY) Playing().game->TransitionToGameClear();
  }

 private:
  // Called on update after update until the server has answered. It waits for the player, sends
  // one request, and from then on only asks whether that has succeeded.
  bool Prepare() override {
    if (!f_player.IsReady(*this)) return false;
    if (!f_request) {
      Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_TRANSITION, 100, true));
      // With the player's data all tables came anew.
      Data::LoadGroupOfTeam(StageCategory::Normal, 280000100);
      // The request is built from the game info, so the stage must be set here already. MatchMain
      // sets it once more before the game is made.
      SetStage();
      using Network::Connector::GameStart;
      f_request = Work().network->RequestToServer(
          Network::MakeRequest<GameStart>(Work().gameInfo, GameStart::TeamOf(*Work().gameInfo)), Network::IconType::Small, false);
    }
    return f_request->IsSuccess();
  }

  void SetStage() override {
    Work().gameInfo = std::make_shared<GameInfo>(290000101, Define::DifficultyLevel::Lv1);
    Work().gameInfo->stageInfo()->teamInfo = nullptr;
    // The cost is copied from the stage by hand, as the game info is put together here without the
    // menus.
    Work().gameInfo->cost = Work().gameInfo->stageInfo()->cost;
  }

  TrialPlayer f_player;
  engine::Own<Network::ServerConnector> f_request;
};

/// The opponent passes for a person, and has something to say.
class DuelMain final : public MatchMain {
  void SetStage() override {
    MatchMain::SetStage();
    // Replaces the category that the base has just set, so the order of the two matters.
    Work().gameInfo->stageInfo()->category = StageCategory::Ranking;
    // Gives one of every stamp in the table, for the debug route.
    for (const StampInfo* stamp : Data::GetStampList()) Reward::Add(Reward::Route::Debug, stamp->ID, 1);
  }
};

/// With one of each thing that can lie on a pitch, from a goal to the middle. A stage gives parcels away as well.
class ThingsMain final : public MatchMain {
 public:
  void OnUpdate() override {
    MatchMain::OnUpdate();
    // The exchange comes last, so f_entered turns true only when a game has reached this phase.
    // From then on the line always returns, and the things are laid out once, in the first match.
    if (!Playing().game || Playing().game->GetPhase() != Game::PHASE_MEDAL_IN || std::exchange(f_entered, true)) return;
    // IDs, places and turns about the upright axis. Two of the pairs mirror each other across the
    // middle, at 25 and -25 and at 10 and -10.
    const struct {
      int32_t ID;
      engine::Vector3 position;
      float angle;
    } things[] = {{240040101, {25, 0, 38}, -145}, {240030101, {-25, 0, 24}, 0}, {240030201, {25, 0, 24}, 0}, {240020101, {0, 0, 20}, 0},
                  {240010401, {-10, 0, 14}, 0},   {240010401, {10, 0, 14}, 0},  {240010701, {12, 0, 30}, 0}};
    for (const auto& thing : things) Playing().gimmick->Entry(thing.ID, thing.position, {0, thing.angle, 0});
  }

 private:
  void SetStage() override {
    MatchMain::SetStage();
    Work().gameInfo->stageInfo()->fixedItemListID = 1;
  }

  bool f_entered = false;
};

/// A script leads the first match of a new player.
class LessonMain final : public MatchMain {
 public:
  void OnUpdate() override {
    MatchMain::OnUpdate();
    if (Playing().game == nullptr) {
      if (f_script) f_script->Exit();
    } else if (!f_script) {
      // MatchMain turns auto play on when it begins and again before each game. It is turned off
      // here in the setting as well as in the mode, after the base update, so that the lesson's
      // choice holds.
      Work().localSaveData->systemSetting.playMode = GamePlayMode::AutoPlayOff;
      WorkArea::SetGamePlayMode(GamePlayMode::AutoPlayOff);
      f_script = AddTask(MakeTask<ScriptPlayer>(Work().gameInfo->stageInfo()->tutorialIdOfGame));
    }
  }

 private:
  // The first call starts loading the tutorial team and refuses. MatchMain does not ask again
  // while data is loading, so the second call can agree without a check of its own.
  bool Prepare() override {
    if (std::exchange(f_prepared, true)) return true;
    Data::LoadGroupOfTeam(StageCategory::Tutorial, 283010100);
    return false;
  }
  void SetStage() override { Work().gameInfo = std::make_shared<GameInfo>(lessonStage, Define::DifficultyLevel::Lv1); }

  bool f_prepared = false;
  engine::Ref<ScriptPlayer> f_script;
};

/// The player's side is about to shoot, and chooses how.
class ChoiceMain final : public MatchMain {
 public:
  void OnUpdate() override {
    MatchMain::OnUpdate();
    if (!Playing().game || f_shot) return;
    // Repeated on each update until the shot, so the mode and the first team are in place before
    // play begins.
    WorkArea::SetGamePlayMode(GamePlayMode::AutoPlayOff);
    Playing().game->ForceFirstTeam(WorkArea::GetMyTeam());
    // Waits until the phase time is above 1, which leaves the first moments of play to the game
    // itself.
    if (Playing().game->GetPhase() == Game::PHASE_PLAY && Playing().game->GetPhaseTime() > 1) Shoot();
  }

 private:
  void Shoot() {
    // Set before anything else, so a team without a fitting shooter is not searched again on every
    // update.
    f_shot = true;
    Match().turn.playCount = 2;
    Character* shooter = nullptr;
    // Points are filled up before a character is asked for a special shot. The loop goes on after
    // the first who can, so that the whole team is filled.
    for (const auto& character : Playing().game->GetCharacters(WorkArea::GetMyTeam())) {
      character->state().param.SetGP(character->state().maxGP);
      character->state().param.SetTP(character->state().maxTP);
      if (shooter == nullptr && character->CanUseSpecialMove(Define::SpecialMoveType::Shoot)) shooter = character;
    }
    if (shooter == nullptr) return;
    // Nobody stands in the way but the keeper.
    for (const auto& rival : Playing().game->GetCharacters(Work().GetEnemyTeam()))
      if (rival->GetFieldPosition() != Define::FieldPosition::GK)
        rival->SetPosition(24, rival->GetPosition().y, -rival->GetPosition().z);
    // Shooter, ball and force lie on one line: the ball is 7 ahead of the shooter at z 10, and the
    // arrow points further along z.
    shooter->SetPosition(0, shooter->GetPosition().y, 10);
    Playing().ball->SetPosition(0, Playing().ball->GetPosition().y, 17);
    Player& player = *Playing().game->GetActivePlayer();
    // The player takes control of the shooter and leaves pass mode first. The range and the arrow
    // follow, and the shot comes last, when all it builds on is in place.
    player.PrepareCharacterControl(shooter, false, false);
    player.DisablePassMode(false);
    Playing().ball->ShowEffectRange(EffectRangeType::Shoot, *shooter);
    Playing().arrowShot->SetForce({0, 0, 30});
    player.Shot(shooter, false);
  }

  bool f_shot = false;
};

}  // namespace

void BuildChoice(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ChoiceMain>(); });
}

void BuildLesson(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LessonMain>(); });
}

void BuildResult(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ResultMain>(); });
}

void BuildDuel(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<DuelMain>(); });
}

void BuildThings(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ThingsMain>(); });
}

// Uses MatchMain as it is, for one match after another on auto play.
void BuildMatch(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<MatchMain>(); });
}
