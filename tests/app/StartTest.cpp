// The game from its first picture on, as a new player meets it.
#include "PlayedGame.h"
#include "match/play/Playing.h"
#include "ui/Screens.h"

#include "backend/data/ServerTime.h"
#include "backend/requests/NetworkManager.h"
#include "engine/ContentFolder.h"
#include "framework/BuildTime.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/LocalSaveData.h"
#include "repository/PlayerData.h"
#include "rules/StageProgress.h"
#include "screens/map/Map.h"
#include "screens/map/MapSelect.h"
#include "script/tutorial/TutorialPlayer.h"

using namespace Orvane;

namespace {

// The constructor launches the game, so a test body begins with it running. From there a test
// steps the frames, taps, answers dialogs and reads what came of it from Work() and Screens(). A
// further Launch() stands for a killed app that is opened again, while StartAnew() is the restart
// from within. References into Work() or Screens() are therefore taken after the last launch, or
// used up before the next one.
class StartTest : public PlayedGame {
 protected:
  StartTest() { Launch(); }

  /// One thing that a new player would do now.
  void FollowLesson() {
    using TUTORIAL::TYPE;
    Answer("Dialog", "button_yes");
    // No return here, unlike the branches below: the same call goes on and may tap a second place.
    if (Phase() == Main::PHASE_TITLE && Screens().title && Screens().title->IsOpened(1)) Tap(320, 500);
    // The match is not played out. It is declared won, since only the lessons around it matter
    // here.
    if (IsPlayingMatch()) return Playing().game->TransitionToGameClear();
    // The buttons of the bar are decided directly, without a finger. The result is dropped,
    // because it is no failure when neither of them can be pressed at the moment.
    if (Work().footer)
      for (const Footer::Button button : {Footer::Button::Center, Footer::Button::Play})
        Work().footer->ChangeButtonStatusToDecided(button);
    const Map* map = Screens().map;
    // Only before the lesson of the first match is over, and only while nothing lies over the
    // choice of stages. Otherwise this tap would keep the later lessons from getting theirs.
    if (map != nullptr && !map->IsBusy() && !TutorialPlayer::PlayedTutorial(TYPE::PLAYABLE) &&
        map->GetMapSelect()->child() == nullptr) {
      const MapBoard& board = *map->GetMapSelect()->board();
      const int32_t stageID = StageProgress::GetLatestStageID(*Data::GetAreaInfo(map->GetAreaID()), Define::DifficultyLevel::Lv1);
      // The stage has no fixed place on the screen, so its position on the board goes through the
      // board's own camera.
      return TapOn(*board.GetCamera(), board.GetPositionStage(stageID));
    }
    // The button of the draw, the ball, then the boxes; elsewhere the next page.
    if (IsKickAwaited()) return Tap(320, 230);
    Screens().gacha && !Screens().gacha->IsBusy() ? Tap(320, 227) : Tap(320, 60);
  }
  /// To whatever the title asks.
  static void Agree() {
    // The first two dialogs are accepted, the last one is declined.
    constexpr std::pair<std::string_view, std::string_view> ANSWERS[] = {
        {"TermsOfServiceConfirmDialog", "button_yes"}, {"LargeOKDialog", "button_ok"}, {"Q7iDLinkConfirmDialog", "button_no"}};
    for (const auto& [name, button] : ANSWERS) Answer(name, button);
  }
  // The condition does the work: each time it is asked it answers the dialogs, taps the title and
  // only then looks at the phase. The title is checked for null because it may not be there at
  // every step.
  void ReachSetup() {
    Await("the setup", [] {
      Agree();
      if (Screens().title) Screens().title->OnScreenTapped({});
      return Phase() == Main::PHASE_INTIAL_SET_UP;
    });
  }
  /// Each frame builds one thing, so that menus and figures come one after the other.
  bool isPhoneSlow = false;

 private:
  // The flag is still false when the constructor launches. A test that wants the slow phone sets
  // it and launches once more.
  void OnLaunched() override {
    if (isPhoneSlow) BuildTime::SetShare(0);
  }
};

}  // namespace

TEST_F(StartTest, ANewPlayerAgreesChoosesANameAndIsKnownFromThenOn) {
  ReachTitle();
  // Kept as a copy, to be compared with what the game knows after the next launch.
  const int32_t playerID = Work().serverSaveData->playerID;
  Begin();
  Await("the setup", [] { return Phase() == Main::PHASE_INTIAL_SET_UP; });
  // The teams are there before the player has a name.
  EXPECT_EQ(Work().serverSaveData->teamDictionary.size(), 10u);

  // Killed before the name is there: the rest is.
  Launch();
  ReachTitle();
  EXPECT_EQ(Work().serverSaveData->playerID, playerID);
  // The player is known but has no name yet, so the title leads to the setup again and not past
  // it.
  Tap(320, 500);
  Await("the setup", [] { return Phase() == Main::PHASE_INTIAL_SET_UP; });
  ChooseName("Nell<3 and more");
  Await("the preparation", [] { return Phase() == Main::PHASE_DATA_PREPARATION; });
  // Eight characters are kept of what was typed, and "<" turns into its wide form: "Nell<3 and
  // more" becomes "Nell＜3 a", where the space counts as the seventh.
  EXPECT_EQ(Work().serverSaveData->profile->name.value(), "Nell＜3 a");

  Launch();
  ReachTitle();
  Tap(320, 500);
  // With a name saved, the title leads to the preparation without asking for one again.
  Await("the preparation", [] { return Phase() == Main::PHASE_DATA_PREPARATION; });
  EXPECT_EQ(Work().serverSaveData->profile->name.value(), "Nell＜3 a");
  Await("home", [] { return Phase() == Main::PHASE_HOME; });
  EXPECT_EQ(Work().serverSaveData->stampDictionary.size(), 8u);
  EXPECT_EQ(Work().serverSaveData->teamDictionary.size(), 10u);
  ASSERT_TRUE(ReachHome());
}

TEST_F(StartTest, WhoeverKnowsItAllSkipsALesson) {
  ReachTitle();
  Begin();
  ChooseName("Nell");
  const ButtonEventInfo* skip = nullptr;
  // The balloon is looked for anew at every step until one is shown that already has text. The
  // loop has no break, so the last match is the one taken.
  ASSERT_TRUE(StepUntil([&] {
    for (const ButtonEventInfo* each : Graphic::GetInstance()->FindMenuSpriteButtonEventInfos(+TUTORIAL::BUTTON::BALLOON_SKIP))
      if (each->menuSprite->IsShown() && !each->menuSprite->GetText("text_talk").empty()) skip = each;
    return skip != nullptr;
  }));
  Wait(60);
  // Its other pages are never read.
  const engine::Vector2 middle = skip->menuSprite->GetButtonRange({skip->partsName, skip->parentName}).center();
  // The range of the button is in the coordinates of the menus, so the camera of the UI has to
  // turn its middle into a place for the finger.
  TapOn(*Work().cameras[Define::CAMERA_UI], {middle.x, middle.y, 0});
  EXPECT_TRUE(StepUntil([] { return TutorialPlayer::PlayedTutorial(TUTORIAL::TYPE::OPENING); }));
}

TEST_F(StartTest, ScreensTeachWhatTheyAreForAndAreFreeAfterwards) {
  ReachTitle();
  Begin();
  ChooseName("Nell");
  ASSERT_TRUE(ReachHome());
  using TUTORIAL::TYPE;
  // The record of this lesson is taken away, so that it is due again when the screen opens.
  Work().serverSaveData->tutorialDictionary.Remove(TUTORIAL::ID_GET(TYPE::STRENGTHENING));
  Screens().home->CallGrowth(Home::Function::Strengthen, Work().serverSaveData->characterDictionary.begin()->first);
  ASSERT_TRUE(StepUntil([] { return Screens().tutorialPlayer->IsPlaying(); }));
  // While the lesson speaks, the ordinary buttons are locked. The last line of the test checks
  // that the lock is gone.
  EXPECT_FALSE(Graphic::GetInstance()->IsButtonEnabled());
  // The bound keeps a lesson that never ends from hanging the test. It would run out of its 20
  // pages and fail at the check below.
  for (int pages = 0; pages < 20 && Screens().tutorialPlayer->IsPlaying(); ++pages) {
    Tap(320, 800);
    Wait(30);
  }
  EXPECT_TRUE(TutorialPlayer::PlayedTutorial(TYPE::STRENGTHENING));
  EXPECT_TRUE(Graphic::GetInstance()->IsButtonEnabled());
}

TEST_F(StartTest, ANewPlayerIsLedToATeamWhateverHappensOnTheWay) {
  // Set before the launch, since that is when the share of a frame is chosen.
  isPhoneSlow = true;
  Launch();
  using TUTORIAL::TYPE;
  ReachTitle();
  Begin();
  ChooseName("Nell");
  // The order is that of the lessons themselves: each one must still be unplayed when its turn
  // comes, and done before the next turn begins.
  for (const TYPE step : {TYPE::OPENING, TYPE::PLAYABLE, TYPE::GACHA_1, TYPE::GACHA_2, TYPE::GACHA_3, TYPE::TEAM, TYPE::ENDING}) {
    SCOPED_TRACE(+step);
    EXPECT_FALSE(TutorialPlayer::PlayedTutorial(step));
    // At most 150 tries with a wait of 20 after each. A lesson that gets stuck ends in the
    // assertion below, with its number in the trace.
    for (int tries = 0; tries < 150 && !TutorialPlayer::PlayedTutorial(step); ++tries) {
      // The phone is put aside while the draw is shown.
      if (Screens().gacha && Screens().gacha->GetClipDirector() != nullptr) world->SetPaused(true), world->SetPaused(false);
      FollowLesson();
      Wait(20);
    }
    ASSERT_TRUE(TutorialPlayer::PlayedTutorial(step));
    Wait(30);
    const TutorialPlayer& teacher = *Screens().tutorialPlayer;
    // Another lesson may already be speaking. Only the one just finished must not start again.
    EXPECT_FALSE(teacher.IsPlaying() && teacher.GetInfo()->TYPE == step) << "once more";
    // Whoever leaves here goes on with the next step.
    if (step != TYPE::ENDING) Launch();
  }
  ASSERT_TRUE(ReachHome());
  ExpectHomeIsFree();
  // Bound after the last launch of the loop, so it refers to the data of the game that is running
  // now.
  const ServerSaveData& player = *Work().serverSaveData;
  EXPECT_EQ(player.characterDictionary.size(), 7u);
  const TeamEntity& team = **player.teamDictionary.Find(player.GetSelectedTeamNo());
  constexpr int32_t VARO = 490000100;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    // Every place of the selected team holds somebody whom the player really owns.
    EXPECT_NE(player.GetCharacterEntity(team.memberIDs[i]), nullptr) << i;
    EXPECT_NE(team.memberIDs[i], VARO) << "whoever was drawn plays at once";
  }
  EXPECT_EQ(player.GetCharacterEntity(team.memberIDs[0])->info()->fieldPosition, Define::FieldPosition::GK);
}

TEST_F(StartTest, AKillAtAnyMomentNeitherLosesNorDoublesWhatAPlayerOwns) {
  // Zero means that no launch has got as far as a player yet.
  int32_t playerID = 0;
  // Five launches, cut off after 30, 76, 122, 168 and 214 frames.
  for (int frames = 30; frames < 260; frames += 46) {
    Launch();
    for (int i = 0; i < frames; ++i) {
      // The title is touched only in the runs that last longer than 80 frames, which are the last
      // three. The first two are cut off before it.
      if (i == 80) Tap(320, 500);
      Agree();
      Step();
    }
    const int32_t known = Work().serverSaveData->playerID;
    // A run may end before the player is known, so the two are compared only when both exist. Once
    // there is an ID, no later launch may bring another.
    if (playerID > 0 && known > 0) { EXPECT_EQ(known, playerID); }
    if (known > 0) playerID = known;
  }
  Launch();
  ReachTitle();
  ReachSetup();
  const ServerSaveData& player = *Work().serverSaveData;
  EXPECT_EQ(player.playerID, playerID);
  // Asks for the common data again before anything is counted, so that the amounts below are not
  // just what the start left behind.
  Work().network->playerData().SyncData(SyncDataType::Common);
  EXPECT_EQ(player.home->point, 3000);
  EXPECT_EQ(player.home->stamina(), 5);
  EXPECT_EQ(player.teamDictionary.size(), 10u);
  EXPECT_EQ(player.itemDictionary.size(), 12u);
  // One of each item: a gift that was handed out again after a kill would show here as 2.
  for (const auto& [ID, item] : player.itemDictionary) EXPECT_EQ(item->num, 1) << ID;
}

TEST_F(StartTest, AfterTheEndOfTheServiceTheTitleOnlyPaysBack) {
  ReachTitle();
  Work().localSaveData->cooperation.linkConfirmed = true;
  // One second before now, so the service is over already when the title looks.
  KvSystem::ServerTime::Instance().serviceEnd = Work().GetUnixTime() - 1;
  // Reads the notice away: it presses OK, waits until the title has no menu over it and then lets
  // things come to rest.
  const auto readNotice = [this] {
    Press("LargeOKDialog", "button_ok");
    EXPECT_TRUE(StepUntil([] { return Screens().title->GetNumChildMenus() == 0; }));
    Wait(60);
  };
  // The first notice comes without a touch.
  readNotice();
  // A touch tells it once more, and leads nowhere.
  Tap(320, 500);
  readNotice();
  EXPECT_EQ(Phase(), Main::PHASE_TITLE);
  MenuSprite* band = FindLayout("MenuPrefabs/Subs/sub_title_footer");
  ASSERT_NE(band, nullptr);
  band->SetButtonStatus(ButtonStatus::Decided, "button_1");
  MenuSprite* detail = Find("RefundDetailDialog");
  ASSERT_NE(detail, nullptr);
  EXPECT_FALSE(detail->IsShown("button_get_refund")) << "nothing was paid";
  detail->SetButtonStatus(ButtonStatus::Decided, "button_cancel");
  EXPECT_TRUE(StepUntil([] { return Screens().title->GetNumChildMenus() == 0; }));
}

TEST_F(StartTest, DamagedTablesAreToldBeforeAnybodyMissesThem) {
  constexpr std::string_view TABLE = "Excels/com_info.bytes";
  const std::string whole = engine::ReadContentFile(TABLE).value();
  // The layer answers for this one table only. It says yes even when no content is asked for, and
  // otherwise hands out the first half of the bytes.
  const int layer = engine::AddContentLayer([TABLE, half = whole.substr(0, whole.size() / 2)](std::string_view name, std::string* content) {
    if (name == TABLE && content != nullptr) *content = half;
    return name == TABLE;
  });
  // A shared_ptr runs its deleter even for a null pointer, so this removes the layer at the end of
  // the test, also when an assertion leaves early.
  std::shared_ptr<void> damage(nullptr, [layer](void*) { engine::RemoveContentLayer(layer); });
  ReachTitle();
  Tap(320, 500);
  Await("the word", [] {
    Agree();
    return std::ranges::any_of(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->IsShown() && sprite->GetName() == "SystemOKDialog"; });
  });
  // Runs the deleter now. The new start below has to find the whole table again.
  damage = nullptr;
  Press("SystemOKDialog", "button_ok");
  Await("the new start", [] { return Phase() == Main::PHASE_BOOT; });
  ReachTitle();
  ReachSetup();
}

TEST_F(StartTest, ASoftRestartComesBackToTheTitle) {
  ReachTitle();
  // A camera that the restart forgot to remove, or made twice, would change this number.
  const int32_t cameras = Graphic::GetInstance()->GetNumOfCameras();
  StartAnew();
  ReachTitle();
  EXPECT_EQ(Graphic::GetInstance()->GetNumOfCameras(), cameras);
}

TEST_F(StartTest, ASeasonHasATitleOfItsOwnOrNothingOfIt) {
  constexpr int32_t WINTER = 1;
  const auto restart = [&](bool withMusic) {
    Work().localSaveData->title.titleInfoID = WINTER;
    // Written to storage before the restart, which reads the settings from there.
    Work().localSaveData->Save(true);
    StartAnew();
    // The table can be changed only between its loading and the title, so the condition does it on
    // the way. The sheet name then points to music that does not exist.
    EXPECT_TRUE(StepUntil([&] {
      auto* winter = Data::IsLoading() ? nullptr : const_cast<TitleInfo*>(Data::GetTitleInfo(WINTER));
      if (winter != nullptr && !withMusic) winter->sheetName = "BGM_of_another_year";
      return Phase() == Main::PHASE_TITLE;
    }));
    ReachTitle();
    return FindLayout("MenuPrefabs/Subs/sub_title_winter") != nullptr;
  };
  ReachTitle();
  EXPECT_TRUE(restart(true));
  // Without its music, the layout of the season stays away as well.
  EXPECT_FALSE(restart(false));
}
