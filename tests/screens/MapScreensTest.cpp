// What leads the player over the map, on the starter content.
#include "engine/Touch.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "match/play/GameInfo.h"
#include "player/LocalSaveData.h"
#include "player/StageEntities.h"
#include "player/StarterPlayer.h"
#include "player/TeamEntity.h"
#include "screens/map/AreaSelect.h"
#include "screens/map/Map.h"
#include "screens/map/MapDialogs.h"
#include "screens/map/MapSelect.h"
#include "screens/map/MapTelop.h"
#include "screens/map/SeriesSelect.h"
#include "screens/map/StageProgress.h"
#include "screens/training/DailyStageSelect.h"
#include "screens/training/TrainingGround.h"
#include "screens/training/TrainingGroundBoard.h"
#include "screens/training/TrainingGroundHeader.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::DifficultyLevel;

struct MapScreensTest : StarterPlayer {
  static constexpr int32_t FIRST = 283010100, HARBOUR = 280070100, HARBOUR_SERIES = 270070100;
  static constexpr int32_t START = 290070100, FIRST_MATCH = 290070101, SECOND_MATCH = 290070102;

  MapScreensTest() {
    engine::SceneObject* start = store.world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    Work().cameras[Define::CAMERA_OBJECT] = Graphic::GetInstance()->Add3DCamera();
    Work().cameras[Define::CAMERA_OBJECT]->AddRenderLayer(Define::RENDER_LAYER_OBJECT);
    Work().main = store.owner;
    for (int32_t no = 0; no < 10; ++no) player.teamDictionary[no] = std::make_shared<TeamEntity>(no);
    engine::Camera* screens = Graphic::GetInstance()->AddUICamera()->GetEngineCamera();
    for (const auto& panel : Input::GetInstance()->touchPanels) panel->SetTargetCamera(screens);
  }

  const StageInfo& Stage(int32_t ID) { return *Data::GetStageInfo(ID, DifficultyLevel::Lv1); }
  template <class F>
  bool StepUntil(F done) {
    for (int i = 0; i < 600 && !done(); ++i) store.Step();
    return done();
  }
  /// The detail of the chosen stage lies open, and the match is to begin.
  bool Play(const Map& map) {
    return StepUntil([&] { return map.GetMapSelect()->child() != nullptr && map.GetMapSelect()->child()->IsOpened(); }) &&
           StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); }) && StepUntil([&] { return map.IsExited(); });
  }
  /// A finger on what stands on a square.
  template <class Screen>
  void Touch(const Screen& place, int32_t stageID) {
    const engine::Vector3 point = place.board()->GetCamera()->WorldToScreenPosition(place.board()->GetPositionStage(stageID));
    for (const engine::TouchPhase phase : {engine::TouchPhase::Began, engine::TouchPhase::Stationary, engine::TouchPhase::Ended}) {
      store.world.touches().Post({0, phase, {point.x, point.y}});
      store.Step();
    }
  }
};

TEST_F(MapScreensTest, WhoEntersAnAreaFindsItsFirstMatchOpen) {
  Work().tutorialFinished = true;
  const AreaInfo& area = *Data::GetAreaInfo(HARBOUR);
  const StageProgress::Entry entry = StageProgress::Enter(area);
  EXPECT_FALSE(entry.characterAdded || entry.unlockWaits);
  EXPECT_TRUE(StageProgress::IsCleared(Stage(START)));
  EXPECT_TRUE(StageProgress::IsReleased(Stage(FIRST_MATCH)));
  EXPECT_FALSE(StageProgress::IsCleared(Stage(FIRST_MATCH)) || StageProgress::IsReleased(Stage(SECOND_MATCH)));
  EXPECT_EQ(Work().selectedTrekkalStageID, START);
  EXPECT_EQ(StageProgress::GetLatestStageID(area, DifficultyLevel::Lv1), FIRST_MATCH);
  EXPECT_EQ(StageProgress::GetStageID(area, Stage(SECOND_MATCH).number), SECOND_MATCH);

  // A stage that was added behind one already won opens by itself, and the map shows that.
  player.areaDictionary[HARBOUR]->releaseDate = 1;
  StageProgress::FindEntity(Stage(FIRST_MATCH))->firstClearDate = 1;
  StageProgress::Enter(area);
  EXPECT_TRUE(StageProgress::IsReleased(Stage(SECOND_MATCH)));
  EXPECT_TRUE(Work().stageFirstCleared);
  EXPECT_EQ(Work().selectedTrekkalStageID, FIRST_MATCH);
  EXPECT_EQ(StageProgress::GetLatestStageID(area, DifficultyLevel::Lv1), SECOND_MATCH);
}

TEST_F(MapScreensTest, AStoryIsChosenAndThenAPlace) {
  auto& settings = Work().localSaveData->area;
  auto* shelf = store.owner->AddTask(MakeTask<SeriesSelect>(false));
  ASSERT_TRUE(StepUntil([&] { return shelf->IsOpened(); })) << store.errors;
  MenuSprite* row = shelf->GetMenuSprites(1).front();
  EXPECT_EQ(row->GetText({"text_title", "button_seriese_1"}), Data::GetSeriesInfo(HARBOUR_SERIES)->name);
  const engine::Own<SeriesSelect> chosen(shelf);
  row->SetButtonStatus(ButtonStatus::Decided, "button_seriese_1");
  ASSERT_TRUE(StepUntil([&] { return chosen->IsExited(); }));
  EXPECT_EQ(chosen->GetExitCode(), SeriesSelect::EXIT_CODE_CHANGE);
  EXPECT_EQ(settings.selectedSeriesID, HARBOUR_SERIES);

  auto* list = store.owner->AddTask(MakeTask<AreaSelect>(false));
  list->SetSeriesID(settings.selectedSeriesID);
  ASSERT_TRUE(StepUntil([&] { return list->IsOpened(); })) << store.errors;
  MenuSprite* card = list->GetMenuSprites(1).front();
  EXPECT_EQ(card->GetText("text_area"), Data::GetAreaInfo(HARBOUR)->name);
  const engine::Own<AreaSelect> left(list);
  card->SetButtonStatus(ButtonStatus::Decided, "button_area");
  ASSERT_TRUE(StepUntil([&] { return left->IsExited(); }));
  EXPECT_EQ(left->GetExitCode(), HARBOUR);
}

TEST_F(MapScreensTest, TheMapLeadsFromPlaceToPlaceAndToAMatch) {
  Work().tutorialFinished = true;
  const engine::Own<Map> map = MakeTask<Map>(-1);
  EXPECT_EQ(map->GetAreaID(), FIRST);
  store.owner->AddTask(map);
  const auto waitForPlace = [&] { return StepUntil([&] { return !map->IsBusy(); }); };
  // The box opens, the camera flies down, and the way to the first match is drawn.
  ASSERT_TRUE(waitForPlace()) << store.errors;

  Work().localSaveData->area.selectedSeriesID = HARBOUR_SERIES;
  map->GetMapSelect()->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_area");
  AreaSelect* places = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    places = dynamic_cast<AreaSelect*>(map->GetMapSelect()->child());
    return places != nullptr && places->IsOpened();
  }));
  places->GetMenuSprites(1).front()->SetButtonStatus(ButtonStatus::Decided, "button_area");
  ASSERT_TRUE(StepUntil([&] { return map->GetAreaID() == HARBOUR; }));
  ASSERT_TRUE(waitForPlace()) << store.errors;
  EXPECT_EQ(Work().areaIDInMap, HARBOUR);

  // Nothing happens at the second match, which is closed; the first shows its detail when the camera has arrived.
  Touch(*map->GetMapSelect(), SECOND_MATCH);
  for (int i = 0; i < 30; ++i) store.Step();
  EXPECT_EQ(map->GetMapSelect()->child(), nullptr);
  Touch(*map->GetMapSelect(), FIRST_MATCH);
  ASSERT_TRUE(StepUntil([&] { return map->GetMapSelect()->child() != nullptr && map->GetMapSelect()->child()->IsOpened(); })) << store.errors;
  // Who turns back finds the map as it was.
  ASSERT_TRUE(StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close); }));
  ASSERT_TRUE(StepUntil([&] { return map->GetMapSelect()->child() == nullptr; }));
  for (int i = 0; i < 30; ++i) store.Step();
  Touch(*map->GetMapSelect(), FIRST_MATCH);
  ASSERT_TRUE(Play(*map)) << store.errors;
  EXPECT_EQ(map->GetExitCode(), Map::EXIT_CODE_GAME);
  EXPECT_EQ(Work().gameInfo->stageInfo()->ID, FIRST_MATCH);
}

TEST_F(MapScreensTest, AVictoryOpensTheNextSquareBeforeThePlayerGoesOn) {
  StageProgress::Enter(*Data::GetAreaInfo(HARBOUR));
  player.areaDictionary[HARBOUR]->releaseDate = 1;
  StageProgress::FindEntity(Stage(FIRST_MATCH))->firstClearDate = 1;
  StageEntity& next = *StageProgress::FindEntity(Stage(SECOND_MATCH));
  next.releaseDate = next.unlockDate = 1;
  Work().stageFirstCleared = true;
  Work().selectedTrekkalStageID = FIRST_MATCH;

  const engine::Own<Map> map = MakeTask<Map>(HARBOUR);
  store.owner->AddTask(map);
  const MapBoardStageBase* square = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    const MapSelect* place = map->GetMapSelect();
    if (place != nullptr && place->board() != nullptr) square = place->board()->GetStageSprite(SECOND_MATCH);
    return square != nullptr && square->IsWaiting();
  })) << store.errors;
  EXPECT_TRUE(map->IsBusy());
  ASSERT_TRUE(StepUntil([&] { return !map->IsBusy(); })) << store.errors;
  EXPECT_EQ(square->status(), MapBoardStageBase::Status::Open);
  EXPECT_FALSE(Work().stageFirstCleared);
  // Seen once: who comes back finds it open.
  Touch(*map->GetMapSelect(), SECOND_MATCH);
  ASSERT_TRUE(Play(*map)) << store.errors;
  const engine::Own<Map> again = MakeTask<Map>(HARBOUR);
  store.owner->AddTask(again);
  ASSERT_TRUE(StepUntil([&] { return !again->IsBusy(); }));
  EXPECT_FALSE(again->GetMapSelect()->board()->GetStageSprite(SECOND_MATCH)->IsWaiting());
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, ATrainingGroundOpensItsGateAndLeadsToAMatch) {
  constexpr int32_t GROUND = 530000100, OFFENSE = 540000101, HARDER = 540000105;
  const engine::Own<TrainingGround> ground = MakeTask<TrainingGround>(*Data::GetAreaInfo(GROUND));
  store.owner->AddTask(ground);
  const auto opened = [&] { return !ground->IsBusy(); };
  const MapBoardStageBase* square = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    if (ground->board() != nullptr) square = ground->board()->GetStageSprite(OFFENSE);
    return square != nullptr && square->IsWaiting();
  })) << store.errors;
  ASSERT_TRUE(StepUntil(opened) || StepUntil(opened)) << store.errors;
  EXPECT_EQ(square->status(), MapBoardStageBase::Status::Open);
  EXPECT_FALSE(Work().stageFirstCleared);

  Touch(*ground, HARDER);
  for (int i = 0; i < 30; ++i) store.Step();
  EXPECT_EQ(ground->child(), nullptr) << "it waits for a victory";
  Touch(*ground, OFFENSE);
  ASSERT_TRUE(StepUntil([&] { return ground->child() != nullptr && ground->child()->IsOpened(); })) << store.errors;
  ASSERT_TRUE(StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); }));
  ASSERT_TRUE(StepUntil([&] { return ground->IsExited(); }));
  EXPECT_EQ(ground->GetExitCode(), TrainingGround::EXIT_CODE_GAME);
  EXPECT_EQ(Work().gameInfo->stageInfo()->ID, OFFENSE);
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, EachWeekdayHasItsOwnMatches) {
  ASSERT_EQ(+Work().GetDayOfWeekToToday(), 3);
  const engine::Own<DailyStageSelect> day = MakeTask<DailyStageSelect>();
  store.owner->AddTask(day);
  ASSERT_TRUE(StepUntil([&] { return day->IsOpened(); })) << store.errors;
  MenuSprite* row = day->GetMenuSprites(1).front();
  EXPECT_EQ(row->GetText("text_title"), "Wall day: warm-up");
  row->SetButtonStatus(ButtonStatus::Decided, "button");
  ASSERT_TRUE(StepUntil([&] { return day->child() != nullptr && day->child()->IsOpened(); })) << store.errors;
  ASSERT_TRUE(StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); }));
  ASSERT_TRUE(StepUntil([&] { return day->IsExited(); }));
  EXPECT_EQ(day->GetExitCode(), DailyStageSelect::EXIT_CODE_GAME);
  EXPECT_EQ(Work().gameInfo->stageInfo()->category, StageCategory::DayOfWeek);
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, TitlesEndByThemselvesAndNoticesByTheirButton) {
  using enum MapTelop::Type;
  for (const MapTelop::Type type : {SeriesClear, AreaOpen, AreaClear}) {
    int ended = 0;
    const engine::Own<MapTelop> telop = MakeTask<MapTelop>(type, HARBOUR, [&] { ++ended; });
    store.owner->AddTask(telop);
    EXPECT_TRUE(StepUntil([&] { return ended == 1; })) << +type << store.errors;
  }
  auto* notice = store.owner->AddTask(MakeTask<AreaLockDialog>(Define::Series::Series7));
  ASSERT_TRUE(StepUntil([&] { return notice->IsOpened(); })) << store.errors;
  EXPECT_FALSE(notice->GetMenuSprites().front()->GetText("text_message").empty());
}

}  // namespace Orvane
