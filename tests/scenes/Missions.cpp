/*
 * Gives a new player one finished match and a league, then shows him the screen named by the
 * template argument, again each time it has exited. OnUpdate waits for the data and the player,
 * writes the deeds once before the first screen, and from then on only replaces the screen. The
 * Build functions differ in nothing but the screen they name.
 */
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "rules/GameInfo.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/book/CharacterBook.h"
#include "screens/book/Record.h"
#include "screens/missions/BeginnerGuide.h"
#include "screens/missions/EventCardMissionMenu.h"
#include "screens/missions/MissionMenu.h"

using namespace Orvane;

namespace {

/// A new player who has won a match looks at what it was good for.
template <class Screen>
class DeedsTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_screen && !f_screen->IsExited())) return;
    // True only before the first screen. The managers are made first, because the match is
    // recorded through them, with its score before its end.
    if (!f_screen) {
      AddBars();
      Work().recordManager = std::make_shared<RecordManager>();
      Work().missionChecker = std::make_shared<MissionChecker>();
      const GameInfo game(290000101, Define::DifficultyLevel::Lv1);
      Work().recordManager->RecordScoreUpdated(game, -1, GameShootType::Normal, false);
      Work().recordManager->RecordGameFinished(game, 1, 0, false);
      constexpr int32_t LEAGUE = 500010100;
      const auto league = std::make_shared<RankingEntity>(LEAGUE);
      league->EnableFlag(RankingEntity::FlagType::FirstMoviePlayed);
      Work().serverSaveData->rankingDictionary[LEAGUE] = league;
    }
    f_screen = MakeTask<Screen>();
    AddTask(f_screen);
  }

 private:
  void Begin() override {
    AddBlur();
    CharacterStatus::totalParamAutoCalculated = true;
    // The event missions are asked for only when the master data has ended loading. The callback
    // is bound weakly to this task, which may be gone by then.
    LoadMasterData(*this, Data::CallbackMethodLoadEnded::Weak(this, [] { Data::LoadGroupOfEventMission({}); }));
  }

  TrialPlayer f_player;
  engine::Own<Screen> f_screen;
};

template <class Screen>
void BuildDeeds(engine::Scene& scene) {
  // Has to come before the trial makes its TrialPlayer.
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<DeedsTrial<Screen>>(); });
}

}  // namespace

void BuildMissions(engine::Scene& scene) { BuildDeeds<MissionMenu>(scene); }
void BuildGuide(engine::Scene& scene) { BuildDeeds<BeginnerGuide>(scene); }
void BuildCards(engine::Scene& scene) { BuildDeeds<EventCardMissionMenu>(scene); }
void BuildRecords(engine::Scene& scene) { BuildDeeds<Record>(scene); }
void BuildBook(engine::Scene& scene) { BuildDeeds<CharacterBook>(scene); }
