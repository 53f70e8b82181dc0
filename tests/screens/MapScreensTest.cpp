// What leads the player over the map, on the starter content.
#include "backend/requests/ServerConnector.h"
#include "engine/Touch.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "player/FriendEntities.h"
#include "player/LocalSaveData.h"
#include "player/StageEntities.h"
#include "player/StarterScreens.h"
#include "player/TeamEntity.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "screens/map/AreaOpening.h"
#include "screens/map/AreaSelect.h"
#include "screens/map/Map.h"
#include "screens/map/MapBalloon.h"
#include "screens/map/MapDialogs.h"
#include "screens/map/MapSelect.h"
#include "screens/map/MapTelop.h"
#include "screens/map/SeriesSelect.h"
#include "screens/training/DailyStageSelect.h"
#include "screens/training/TrainingGround.h"
#include "screens/training/TrainingGroundBoard.h"
#include "screens/training/TrainingGroundHeader.h"
#include "script/story/StoryPlayer.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

using Define::DifficultyLevel;

// Runs the map and the screens around it on the starter content. Tests write the player's progress
// straight into the stage and area entities, open a screen, and then act as the player would:
// through buttons, the footer and fingers on the board. WaitForPlace brings a map to rest, Touch
// chooses a square, and Play goes from the open detail to the match. A date of 1 in an entity
// stands for something that happened long ago.
struct MapScreensTest : StarterScreens {
  static constexpr int32_t FIRST = 283010100, HARBOUR = 280070100, HARBOUR_SERIES = 270070100;
  static constexpr int32_t START = 290070100, FIRST_MATCH = 290070101, SECOND_MATCH = 290070102;

  MapScreensTest() {
    // The map's board is seen through the object camera, so it has to be in Work() and draw the
    // object layer before a map is made.
    Work().cameras[Define::CAMERA_OBJECT] = Graphic::GetInstance()->Add3DCamera();
    Work().cameras[Define::CAMERA_OBJECT]->AddRenderLayer(Define::RENDER_LAYER_OBJECT);
    // All ten teams get an entity, and the player a friend entry, so that the screens find them.
    for (int32_t no = 0; no < 10; ++no) player.teamDictionary[no] = std::make_shared<TeamEntity>(no);
    player.friend_ = std::make_shared<FriendEntity>();
    LetFingersReachScreens();
  }

  const StageInfo& Stage(int32_t ID) { return *Data::GetStageInfo(ID, DifficultyLevel::Lv1); }
  // Finds the first sprite on display with this name, or null. The list can hold null entries,
  // which are passed over.
  static MenuSprite* FindSprite(std::string_view name) {
    const auto found =
        std::ranges::find_if(Work().menuSpriteList, [=](const auto& sprite) { return sprite && sprite->GetName() == name; });
    return found != Work().menuSpriteList.end() ? found->get() : nullptr;
  }
  /// The player skips whatever is told on the way, and takes note of the rest. Answers what was told.
  std::vector<int32_t> WaitForPlace(const Map& map) {
    std::vector<int32_t> told;
    // Runs on each round of StepUntil. Stories are noted and stopped, and a notice about friends
    // is answered, since either would otherwise keep the map busy.
    const auto wait = [&] {
      StoryPlayer* story = Screens().storyPlayer;
      if (story != nullptr && story->IsPlaying()) {
        told.push_back(story->GetID());
        story->Stop();
      }
      if (MenuSprite* news = FindSprite("FriendNumUpDialog")) news->SetButtonStatus(ButtonStatus::Decided, "button_ok");
      return !map.IsBusy();
    };
    // StepUntil gives up after a while, and a long way with stories can take longer, so it is
    // tried up to three times. What was told is gathered over all of them.
    EXPECT_TRUE(StepUntil(wait) || StepUntil(wait) || StepUntil(wait)) << store.errors;
    return told;
  }
  /// The detail of the chosen stage lies open, and the match is to begin.
  bool Play(const Map& map) {
    // The order matters: the detail has to be open, then the footer must accept the Play button,
    // and then the map leaves. Each wait starts only if the one before it succeeded.
    return StepUntil([&] { return map.GetMapSelect()->child() != nullptr && map.GetMapSelect()->child()->IsOpened(); }) &&
           StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); }) &&
           StepUntil([&] { return map.IsExited(); });
  }
  /// A finger on what stands on a square.
  template <class Screen>
  void Touch(const Screen& place, int32_t stageID) {
    // The square's place on the screen is worked out from where the camera is now. A camera still
    // on its way would carry the square away from under the finger, so callers let the map come to
    // rest first.
    const engine::Vector3 point = place.board()->GetCamera()->WorldToScreenPosition(place.board()->GetPositionStage(stageID));
    // One phase for each step, so the screens see the finger come, stay and go.
    for (const engine::TouchPhase phase :
         {engine::TouchPhase::Began, engine::TouchPhase::Stationary, engine::TouchPhase::Ended}) {
      store.world.touches().Post({0, phase, {point.x, point.y}});
      store.Step();
    }
  }
};

TEST_F(MapScreensTest, WhoEntersAnAreaFindsItsFirstMatchOpen) {
  Flags().tutorialFinished = true;
  const AreaInfo& area = *Data::GetAreaInfo(HARBOUR);
  const StageProgress::Entry entry = StageProgress::Enter(area);
  // Entering gives no new character here and leaves no lock waiting to be opened.
  EXPECT_FALSE(entry.characterAdded || entry.unlockWaits);
  EXPECT_TRUE(StageProgress::IsCleared(Stage(START)));
  EXPECT_TRUE(StageProgress::IsReleased(Stage(FIRST_MATCH)));
  // The start square counts as won at once, which opens the first match. The second stays closed
  // until the first is won.
  EXPECT_FALSE(StageProgress::IsCleared(Stage(FIRST_MATCH)) || StageProgress::IsReleased(Stage(SECOND_MATCH)));
  EXPECT_EQ(Choices().selectedTrekkalStageID, START);
  // The latest stage is the one to play next, not the last one won.
  EXPECT_EQ(StageProgress::GetLatestStageID(area, DifficultyLevel::Lv1), FIRST_MATCH);
  EXPECT_EQ(StageProgress::GetStageID(area, Stage(SECOND_MATCH).number), SECOND_MATCH);

  // A stage that was added behind one already won opens by itself, and the map shows that.
  player.areaDictionary[HARBOUR]->releaseDate = 1;
  // The first match is marked as won without opening what follows, as if the second had been added
  // to the content afterwards. Entering again has to make up for it.
  StageEntity::Find(Stage(FIRST_MATCH))->firstClearDate = 1;
  StageProgress::Enter(area);
  EXPECT_TRUE(StageProgress::IsReleased(Stage(SECOND_MATCH)));
  EXPECT_TRUE(Choices().stageFirstCleared);
  EXPECT_EQ(Choices().selectedTrekkalStageID, FIRST_MATCH);
  EXPECT_EQ(StageProgress::GetLatestStageID(area, DifficultyLevel::Lv1), SECOND_MATCH);

  // Harder matches are all open from the start: the first one that is not won yet comes next.
  EXPECT_EQ(StageProgress::GetLatestStageID(area, DifficultyLevel::Lv2), FIRST_MATCH);
  // Victories are kept for each difficulty apart. The win at Lv1 above did not count here, and
  // this one moves Lv2 on to the second match.
  StageEntity::Find(FIRST_MATCH, DifficultyLevel::Lv2)->firstClearDate = 1;
  EXPECT_EQ(StageProgress::GetLatestStageID(area, DifficultyLevel::Lv2), SECOND_MATCH);
}

TEST_F(MapScreensTest, AStoryIsChosenAndThenAPlace) {
  Work().footer = store.owner->AddTask(MakeTask<Footer>());
  auto& settings = Work().localSaveData->area;
  auto* shelf = store.owner->AddTask(MakeTask<SeriesSelect>(false));
  ASSERT_TRUE(StepUntil([&] { return shelf->IsOpened(); })) << store.errors;
  MenuSprite* row = shelf->GetMenuSprites(1).front();
  EXPECT_EQ(row->GetText({"text_title", "button_seriese_1"}), Data::GetSeriesInfo(HARBOUR_SERIES)->name);
  // Holds on to the screen after it has left, so that its exit code can still be read. The list of
  // areas below is kept in the same way.
  const engine::Own<SeriesSelect> chosen(shelf);
  row->SetButtonStatus(ButtonStatus::Decided, "button_seriese_1");
  ASSERT_TRUE(StepUntil([&] { return chosen->IsExited(); }));
  EXPECT_EQ(chosen->GetExitCode(), SeriesSelect::EXIT_CODE_CHANGE);
  // The code says only that the series was changed; which one it is now stands in the saved
  // settings.
  EXPECT_EQ(settings.selectedSeriesID, HARBOUR_SERIES);

  auto* list = store.owner->AddTask(MakeTask<AreaSelect>(false));
  // The series has to be set before the list opens, because the cards are made from it.
  list->SetSeriesID(settings.selectedSeriesID);
  ASSERT_TRUE(StepUntil([&] { return list->IsOpened(); })) << store.errors;
  MenuSprite* card = list->GetMenuSprites(1).front();
  EXPECT_EQ(card->GetText("text_area"), Data::GetAreaInfo(HARBOUR)->name);
  const engine::Own<AreaSelect> left(list);
  card->SetButtonStatus(ButtonStatus::Decided, "button_area");
  ASSERT_TRUE(StepUntil([&] { return left->IsExited(); }));
  // Here the exit code is the chosen area itself.
  EXPECT_EQ(left->GetExitCode(), HARBOUR);
}

TEST_F(MapScreensTest, TheMapLeadsFromPlaceToPlaceAndToAMatch) {
  Flags().tutorialFinished = true;
  // With -1 no area is named, and the map picks one by itself, the first area for a new player.
  const engine::Own<Map> map = MakeTask<Map>(-1);
  EXPECT_EQ(map->GetAreaID(), FIRST);
  store.owner->AddTask(map);
  // The box opens, the camera flies down, and the way to the first match is drawn.
  EXPECT_TRUE(WaitForPlace(*map).empty());

  MenuSprite& header = *map->GetMapSelect()->GetMenuSprites().front();
  EXPECT_FALSE(header.IsShown("button_area")) << "there is no other place yet";
  header.SetButtonStatus(ButtonStatus::Decided, "button_series");
  SeriesSelect* shelf = nullptr;
  // The cast gives null as long as the child is missing or is some other screen, so the wait goes
  // on until the shelf itself is open.
  ASSERT_TRUE(StepUntil([&] {
    shelf = dynamic_cast<SeriesSelect*>(map->GetMapSelect()->child());
    return shelf != nullptr && shelf->IsOpened();
  }));
  // Its only place is not asked for.
  shelf->GetMenuSprites(1).front()->SetButtonStatus(ButtonStatus::Decided, "button_seriese_1");
  // Choosing the series leads straight to its harbour. The same map object changes its area, and
  // no list of areas comes in between.
  ASSERT_TRUE(StepUntil([&] { return map->GetAreaID() == HARBOUR; }));
  EXPECT_EQ(WaitForPlace(*map), std::vector{Stage(FIRST_MATCH).storyIdOfstageRelease}) << "why one plays there";
  EXPECT_EQ(Choices().areaIDInMap, HARBOUR);

  // Nothing happens at the second match, which is closed; the first shows its detail when the camera has arrived.
  Touch(*map->GetMapSelect(), SECOND_MATCH);
  // Thirty steps give a detail time to appear, so that its absence means something.
  for (int i = 0; i < 30; ++i) store.Step();
  EXPECT_EQ(map->GetMapSelect()->child(), nullptr);
  Touch(*map->GetMapSelect(), FIRST_MATCH);
  ASSERT_TRUE(StepUntil([&] { return map->GetMapSelect()->child() != nullptr && map->GetMapSelect()->child()->IsOpened(); }))
      << store.errors;
  // Who turns back finds the map as it was.
  ASSERT_TRUE(StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close); }));
  ASSERT_TRUE(StepUntil([&] { return map->GetMapSelect()->child() == nullptr; }));
  // Lets the camera settle again, since Touch aims by where it is at that moment.
  for (int i = 0; i < 30; ++i) store.Step();
  Touch(*map->GetMapSelect(), FIRST_MATCH);
  ASSERT_TRUE(Play(*map)) << store.errors;
  EXPECT_EQ(map->GetExitCode(), Map::EXIT_CODE_GAME);
  // Leaving with EXIT_CODE_GAME goes together with a prepared game, which must be for the square
  // that was touched.
  EXPECT_EQ(Work().gameInfo->stageInfo()->ID, FIRST_MATCH);
}

TEST_F(MapScreensTest, AVictoryOpensTheNextSquareBeforeThePlayerGoesOn) {
  StageProgress::Enter(*Data::GetAreaInfo(HARBOUR));
  player.areaDictionary[HARBOUR]->releaseDate = 1;
  // Writes down what a victory leaves behind: the first match won, the second released and
  // unlocked, and a flag and a stage ID that tell the map what to show.
  StageEntity::Find(Stage(FIRST_MATCH))->firstClearDate = 1;
  StageEntity& next = *StageEntity::Find(Stage(SECOND_MATCH));
  next.releaseDate = next.unlockDate = 1;
  Choices().stageFirstCleared = true;
  Choices().selectedTrekkalStageID = FIRST_MATCH;

  const engine::Own<Map> map = MakeTask<Map>(HARBOUR);
  store.owner->AddTask(map);
  const MapBoardStageBase* square = nullptr;
  // The board does not exist at first, so both it and the square are looked up anew on each round.
  // The test has to catch the square while it still waits for its opening.
  ASSERT_TRUE(StepUntil([&] {
    const MapSelect* place = map->GetMapSelect();
    if (place != nullptr && place->board() != nullptr) square = place->board()->GetStageSprite(SECOND_MATCH);
    return square != nullptr && square->IsWaiting();
  })) << store.errors;
  EXPECT_TRUE(map->IsBusy());
  ASSERT_TRUE(StepUntil([&] { return !map->IsBusy(); })) << store.errors;
  // When the map is at rest the square is open and the flag is cleared, which keeps the opening
  // from being shown a second time.
  EXPECT_EQ(square->status(), MapBoardStageBase::Status::Open);
  EXPECT_FALSE(Choices().stageFirstCleared);
  // Seen once: who comes back finds it open.
  Touch(*map->GetMapSelect(), SECOND_MATCH);
  // The first map is left through a match. The second is then made from the same player's
  // progress, and its square must not wait.
  ASSERT_TRUE(Play(*map)) << store.errors;
  const engine::Own<Map> again = MakeTask<Map>(HARBOUR);
  store.owner->AddTask(again);
  ASSERT_TRUE(StepUntil([&] { return !again->IsBusy(); }));
  EXPECT_FALSE(again->GetMapSelect()->board()->GetStageSprite(SECOND_MATCH)->IsWaiting());
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, ALockOpensWhicheverDifficultyIsPlayed) {
  Flags().tutorialFinished = true;
  const AreaInfo& area = *Data::GetAreaInfo(HARBOUR);
  StageProgress::Enter(area);
  player.areaDictionary[HARBOUR]->releaseDate = 1;
  StageEntity::Find(Stage(FIRST_MATCH))->firstClearDate = 1;
  // The second match is released but has no unlock date, so a lock still hangs on it.
  StageEntity::Find(Stage(SECOND_MATCH))->releaseDate = 1;
  // The condition is put into the stage data of Lv1 while the series is played at Lv2. The lock
  // must be found and opened all the same.
  Data::GetStageInfo(SECOND_MATCH, DifficultyLevel::Lv1)->unlockConditionInfos[0] = {Define::UnlockCondition::NumOfFan, {0, -1}};
  Work().SetDifficultyLevel(area.series, DifficultyLevel::Lv2);

  const engine::Own<Map> map = MakeTask<Map>(HARBOUR);
  store.owner->AddTask(map);
  WaitForPlace(*map);
  Touch(*map->GetMapSelect(), SECOND_MATCH);
  // Looks through the sprites for a visible one whose button_item can be pressed, presses it once
  // and ends the wait. Nothing is known here about which dialog it belongs to.
  ASSERT_TRUE(StepUntil([] {
    for (const auto& sprite : Work().menuSpriteList) {
      if (sprite == nullptr || !sprite->IsShown() || !sprite->IsButtonEnabled("button_item")) continue;
      sprite->SetButtonStatus(ButtonStatus::Decided, "button_item");
      return true;
    }
    return false;
  })) << store.errors;
  // It springs open, and the map answers again.
  ASSERT_TRUE(StepUntil([&] {
    Touch(*map->GetMapSelect(), SECOND_MATCH);
    return map->GetMapSelect()->child() != nullptr;
  })) << store.errors;
  ASSERT_TRUE(Play(*map)) << store.errors;
}

TEST_F(MapScreensTest, StoriesLeadFromMatchToMatchAndCanBeHeardAgain) {
  Work().footer = store.owner->AddTask(MakeTask<Footer>());
  constexpr int32_t THIRD_MATCH = 290070103, LAST_MATCH = 290070108;
  // One visit to the map: enter, hear what is told, and leave. The step after Exit lets the map go
  // before the next visit makes a new one.
  const auto visit = [&] {
    const engine::Own<Map> map = MakeTask<Map>(HARBOUR);
    store.owner->AddTask(map);
    const std::vector<int32_t> told = WaitForPlace(*map);
    // The story player has to be gone when the map is at rest, even if a story was told.
    EXPECT_EQ(Screens().storyPlayer, nullptr);
    map->Exit();
    store.Step();
    return told;
  };
  // Puts the player in the state after a victory, with the stages behind it released and unlocked,
  // and then visits the map. It answers with the stories told on that visit.
  const auto win = [&](int32_t stageID) {
    StageEntity::Find(Stage(stageID))->firstClearDate = 1;
    for (const StageInfo* next : Stage(stageID).unlockStageInfoList) {
      StageEntity& entity = *StageEntity::Find(*next);
      entity.releaseDate = entity.unlockDate = 1;
    }
    Choices().stageFirstCleared = true;
    Choices().selectedTrekkalStageID = stageID;
    return visit();
  };
  StageProgress::Enter(*Data::GetAreaInfo(HARBOUR));
  player.areaDictionary[HARBOUR]->releaseDate = 1;
  // The match behind the first has no story that is new here, so nothing is told.
  EXPECT_TRUE(win(FIRST_MATCH).empty());
  // The story belongs to the third match, which this victory opens, and not to the one just won.
  EXPECT_EQ(win(SECOND_MATCH), std::vector{Stage(THIRD_MATCH).storyIdOfstageRelease});
  // Only the phone still knows of the victory when the game has ended before the map could tell of it.
  StageProgress::RememberUntold(Stage(SECOND_MATCH));
  EXPECT_EQ(visit(), std::vector{Stage(THIRD_MATCH).storyIdOfstageRelease});
  EXPECT_TRUE(visit().empty());
  // The last match tells a story of its own for being won, in place of one for a stage it opens.
  EXPECT_EQ(win(LAST_MATCH), std::vector{Stage(LAST_MATCH).storyIdOfstageClear});

  auto* list = store.owner->AddTask(MakeTask<AreaSelect>(false));
  list->SetSeriesID(HARBOUR_SERIES);
  ASSERT_TRUE(StepUntil([&] { return list->IsOpened(); })) << store.errors;
  // The footer's Story button turns the cards from places into lists of stories that have been
  // heard.
  list->OnButtonDecidedEndOfFooter(Footer::Button::Story, 0);
  MenuSprite* card = list->GetMenuSprites(1).front();
  // The story of the last match stands at index 3, and there is no fourth index, so stories not
  // heard yet are not offered.
  EXPECT_EQ(card->GetText({"text_label", "button_story_3"}), Stage(LAST_MATCH).storyNameOfstageClear);
  EXPECT_FALSE(card->IsShown("button_story_4"));
  card->SetButtonStatus(ButtonStatus::Decided, "button_story_3");
  ASSERT_TRUE(StepUntil([&] { return Screens().storyPlayer != nullptr && Screens().storyPlayer->IsPlaying(); })) << store.errors;
  EXPECT_EQ(Screens().storyPlayer->GetID(), Stage(LAST_MATCH).storyIdOfstageClear);
  // Back is pressed while the story plays. The list must not take it as its own and close, which
  // is checked once the story has stopped.
  list->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
  Screens().storyPlayer->Stop();
  ASSERT_TRUE(StepUntil([&] { return Screens().storyPlayer == nullptr; }));
  EXPECT_TRUE(list->IsOpened());
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, FirstStepsAreToldByLessons) {
  constexpr int32_t KICK = 293010101;
  // The shared stage data is changed for this test: winning the match now leads to the lesson on
  // strengthening. The const_cast is needed because Stage gives a constant reference.
  auto& stage = const_cast<StageInfo&>(Stage(KICK));
  stage.tutorialIdOfStageClear = TUTORIAL::ID_GET(TUTORIAL::TYPE::STRENGTHENING);
  StageProgress::Enter(*Data::GetAreaInfo(FIRST));
  player.areaDictionary[FIRST]->releaseDate = StageEntity::Find(stage)->firstClearDate = 1;
  Choices().stageFirstCleared = true;
  Choices().selectedTrekkalStageID = KICK;
  auto* teacher = store.owner->AddTask(MakeTask<TutorialPlayer>());
  // The tutorial player has to be registered before the map is made, since the map starts the
  // lesson through it.
  Screens().tutorialPlayer = teacher;
  const engine::Own<Map> map = MakeTask<Map>(FIRST);
  store.owner->AddTask(map);
  ASSERT_TRUE(StepUntil([&] { return teacher->IsPlaying() && !teacher->IsLoading(); })) << store.errors;
  EXPECT_EQ(teacher->GetInfo()->TYPE, TUTORIAL::TYPE::STRENGTHENING);
  EXPECT_TRUE(map->IsBusy());
  // The lesson is marked as done before it is stopped. The map was busy for as long as it ran and
  // now comes to rest without telling a story.
  teacher->ClearTutorial(TUTORIAL::TYPE::STRENGTHENING, false);
  teacher->Stop(true);
  EXPECT_TRUE(WaitForPlace(*map).empty());
}

TEST_F(MapScreensTest, ThoseOfAnEventTakeTurnsToTalk) {
  using Talks = MapSelect::Balloon::Talks;
  // Puts the talks into order and joins their texts, so that one short string shows who speaks
  // when.
  const auto round = [](Talks talks) {
    std::string speakers;
    for (const auto& talk : MapSelect::Balloon::ChangeOrder(std::move(talks))) speakers += talk.text;
    return speakers;
  };
  const Talks talks{{.characterID = 1, .priority = 2, .text = "a"},
                    {.characterID = 2, .priority = 2, .text = "b"},
                    {.characterID = 1, .priority = 1, .text = "c"}};
  // The higher priority speaks first, so c comes last. Character 1 says c, and the next round
  // would begin with the same one if a came first; so b opens. Twenty repeats would show an order
  // that comes out right just some of the time.
  for (int i = 0; i < 20; ++i) EXPECT_EQ(round(talks), "bac") << "whoever has spoken last waits";
  EXPECT_EQ(round({{.characterID = 1, .text = "a"}}), "a");
  // With nobody to talk the order is empty.
  EXPECT_EQ(round({}), "");

  constexpr int32_t HILL = 282010100, PUPPETS = 6;
  const engine::Own<Map> map = MakeTask<Map>(HILL);
  store.owner->AddTask(map);
  EXPECT_EQ(WaitForPlace(*map).size(), 1u);
  const auto balloon = [] { return FindSprite("Balloon"); };
  // After the story the map must be quiet, and the balloon in its waiting animation, before a
  // finger is put down.
  ASSERT_TRUE(StepUntil([&] { return WaitForPlace(*map).empty() && balloon()->GetAnimationName() == "wait"; })) << store.errors;
  // The characters of the event stand on the board as puppets, six of them here.
  EXPECT_EQ(std::ranges::count_if(Work().menuSpriteList,
                                  [](const auto& sprite) { return sprite && sprite->GetName() == "PuppetBase"; }),
            PUPPETS);
  // They hold their tongues while a match is chosen, and the match of an event knows whose it is.
  Touch(*map->GetMapSelect(), 292010101);
  // Choosing a match closes the balloon before the detail is used to start it.
  ASSERT_TRUE(StepUntil([&] { return balloon()->GetAnimationName() == "close"; }));
  ASSERT_TRUE(Play(*map)) << store.errors;
  EXPECT_EQ(Work().gameInfo->stageInfo()->ID, 292010101);
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, TheBossOfAPlaceOpensItsHarderMatches) {
  constexpr int32_t BOSS = 290070108;
  Flags().tutorialFinished = true;
  StageProgress::Enter(*Data::GetAreaInfo(HARBOUR));
  player.areaDictionary[HARBOUR]->releaseDate = 1;
  // The boss is won without the matches between. That alone has to bring the button for the
  // difficulty, while the second match stays open but never won.
  for (const int32_t stageID : {FIRST_MATCH, BOSS}) {
    StageEntity& won = *StageEntity::Find(Stage(stageID));
    won.releaseDate = won.unlockDate = won.firstClearDate = 1;
  }
  StageEntity& next = *StageEntity::Find(Stage(SECOND_MATCH));
  next.releaseDate = next.unlockDate = 1;
  const engine::Own<Map> map = MakeTask<Map>(HARBOUR);
  store.owner->AddTask(map);
  WaitForPlace(*map);
  MenuSprite* buttons = map->GetMapSelect()->GetMenuSprites()[1];
  EXPECT_TRUE(buttons->IsShown("button_difficulty"));
  buttons->SetButtonStatus(ButtonStatus::Decided, "button_difficulty");
  // One press moves the buttons from the first difficulty to the second, which shows as
  // base_nomal.
  ASSERT_TRUE(StepUntil([&] { return buttons->IsShown("base_nomal"); }));
  Touch(*map->GetMapSelect(), FIRST_MATCH);
  const auto isChosen = [&] { return map->GetMapSelect()->child() != nullptr && map->GetMapSelect()->child()->IsOpened(); };
  ASSERT_TRUE(StepUntil(isChosen)) << store.errors;
  EXPECT_EQ(Work().gameInfo->stageInfo()->difficultyLevel, DifficultyLevel::Lv2);
  // The harder match is the same stage with a stronger team, seen in the level of its first
  // member.
  EXPECT_GT(Work().gameInfo->stageInfo()->enemyTeamInfo->memberInfos[0]->level,
            Stage(FIRST_MATCH).enemyTeamInfo->memberInfos[0]->level);
  ASSERT_TRUE(StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close); }));
  ASSERT_TRUE(StepUntil([&] { return map->GetMapSelect()->child() == nullptr; }));
  for (int i = 0; i < 30; ++i) store.Step();
  // A match that was never won begins at its first level, and the map says so.
  Touch(*map->GetMapSelect(), SECOND_MATCH);
  ASSERT_TRUE(StepUntil(isChosen)) << store.errors;
  // The second match falls back to Lv1 although Lv2 is chosen on the map.
  EXPECT_EQ(Work().gameInfo->stageInfo()->difficultyLevel, DifficultyLevel::Lv1);
  ASSERT_TRUE(StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close); }));
  // The map's buttons follow the match, so they now show the easy difficulty again.
  ASSERT_TRUE(StepUntil([&] { return buttons->IsShown("base_easy"); }));
}

TEST_F(MapScreensTest, ATrainingGroundOpensItsGateAndLeadsToAMatch) {
  constexpr int32_t GROUND = 530000100, OFFENSE = 540000101, HARDER = 540000105;
  const engine::Own<TrainingGround> ground = MakeTask<TrainingGround>(*Data::GetAreaInfo(GROUND));
  store.owner->AddTask(ground);
  const auto opened = [&] { return !ground->IsBusy(); };
  const MapBoardStageBase* square = nullptr;
  // As on the map, the board comes later than the screen, and the square has to be seen while it
  // waits for its gate to open.
  ASSERT_TRUE(StepUntil([&] {
    if (ground->board() != nullptr) square = ground->board()->GetStageSprite(OFFENSE);
    return square != nullptr && square->IsWaiting();
  })) << store.errors;
  // Opening the gate can take longer than one StepUntil allows, so there is a second try.
  ASSERT_TRUE(StepUntil(opened) || StepUntil(opened)) << store.errors;
  EXPECT_EQ(square->status(), MapBoardStageBase::Status::Open);
  EXPECT_FALSE(Choices().stageFirstCleared);

  Touch(*ground, HARDER);
  // The harder match is closed. After thirty steps a detail would have appeared, and none may
  // have.
  for (int i = 0; i < 30; ++i) store.Step();
  EXPECT_EQ(ground->child(), nullptr) << "it waits for a victory";
  Touch(*ground, OFFENSE);
  ASSERT_TRUE(StepUntil([&] { return ground->child() != nullptr && ground->child()->IsOpened(); })) << store.errors;
  ASSERT_TRUE(StepUntil([&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); }));
  ASSERT_TRUE(StepUntil([&] { return ground->IsExited(); }));
  // The ground leaves with its own exit code for a game, and the prepared match is the one
  // touched.
  EXPECT_EQ(ground->GetExitCode(), TrainingGround::EXIT_CODE_GAME);
  EXPECT_EQ(Work().gameInfo->stageInfo()->ID, OFFENSE);
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, EachWeekdayHasItsOwnMatches) {
  // The rows depend on the weekday, so the test makes sure of the day first. On another day the
  // title checked below would be wrong for no fault of the screen.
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
  // The ID is kept because Work().gameInfo may be replaced when the next screen opens a match.
  const int32_t match = Work().gameInfo->stageInfo()->ID;
  EXPECT_EQ(Work().gameInfo->stageInfo()->category, StageCategory::DayOfWeek);

  // Whoever comes back from his team goes on with the match; on the map nobody asks for it.
  Choices().interruptedStageID = match;
  auto* again = store.owner->AddTask(MakeTask<DailyStageSelect>());
  ASSERT_TRUE(StepUntil([&] { return again->child() != nullptr && again->child()->IsOpened(); })) << store.errors;
  EXPECT_EQ(Work().gameInfo->stageInfo()->ID, match);
  again->Exit();
  // Set a second time for the map, which has no such match on its board. It must open nothing and
  // still clear the note, or the question would follow the player further.
  Choices().interruptedStageID = match;
  const engine::Own<Map> map = MakeTask<Map>(HARBOUR);
  store.owner->AddTask(map);
  WaitForPlace(*map);
  EXPECT_EQ(map->GetMapSelect()->child(), nullptr);
  EXPECT_EQ(Choices().interruptedStageID, -1);
  EXPECT_EQ(store.errors, "");
}

TEST_F(MapScreensTest, TitlesEndByThemselvesAndNoticesByTheirButton) {
  using enum MapTelop::Type;
  // Each kind of title ends by itself and calls back when it does. The count shows that the call
  // has come, and the type is printed if it has not.
  for (const MapTelop::Type type : {SeriesClear, AreaOpen, AreaClear}) {
    int ended = 0;
    const engine::Own<MapTelop> telop = MakeTask<MapTelop>(type, HARBOUR, [&] { ++ended; });
    store.owner->AddTask(telop);
    EXPECT_TRUE(StepUntil([&] { return ended == 1; })) << +type << store.errors;
  }
  // The banner has no callback; that it has left is seen from IsExited.
  const engine::Own<OpenAreaEffect> banner = MakeTask<OpenAreaEffect>();
  store.owner->AddTask(banner);
  EXPECT_TRUE(StepUntil([&] { return banner->IsExited(); }));
  MapBackGround* box = store.owner->AddTask(MakeTask<MapBackGround>(*Data::GetAreaInfo(HARBOUR)));
  // The animation can start only when the box has been loaded.
  ASSERT_TRUE(StepUntil([&] { return !box->IsLoading(); }));
  box->PlayAnimation(MapBackGround::AnimationType::BoxOpen);
  EXPECT_TRUE(box->IsPlaying());
  EXPECT_TRUE(StepUntil([&] { return !box->IsPlaying(); })) << store.errors;
  // Unlike the titles, this notice stays open until it is answered, so the test checks its opening
  // and that it has a message.
  auto* notice = store.owner->AddTask(MakeTask<AreaLockDialog>(Define::Series::Series7));
  ASSERT_TRUE(StepUntil([&] { return notice->IsOpened(); })) << store.errors;
  EXPECT_FALSE(notice->GetMenuSprites().front()->GetText("text_message").empty());
}

}  // namespace Orvane
