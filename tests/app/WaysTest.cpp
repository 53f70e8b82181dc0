// The ways from screen to screen, each twice, by finger and back key: whatever opens over something has the screen and a bar
// for itself, and what lies below comes back as it was.
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "rules/GameInfo.h"
#include "scenes/Walker.h"
#include "screens/diorama/Diorama.h"
#include "screens/home/Config.h"
#include "screens/home/Header.h"
#include "screens/map/Map.h"
#include "screens/shop/Shop.h"
#include "screens/stage/StageUnlock.h"
#include "screens/team/TeamEdit.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <gtest/gtest.h>

#include <set>

using namespace Orvane;

namespace {

// Opens screens over one another by touch or by a direct call and returns with the back key. Most
// tests take a picture in words of what can be pressed, with Describe(), go somewhere and expect
// the same words afterwards. GoAndComeBack() does this twice, Touch() waits for a button to
// answer, and GoTo() puts home into a settled scene first, because a picture taken during a change
// would never match.
class WaysTest : public testing::Test, protected Walker {
 protected:
  WaysTest() { Start(); }

  /// What the player can do now, and what the title says.
  std::string Describe() {
    const Sight sight = Look();
    // The rows of a list are all alike.
    std::set<std::string> names;
    // Cuts the number off, so "button#2" and "button#0" count as one name and the length of a list
    // makes no difference. A name without "#" stays whole. Buttons that are asleep are listed too,
    // so one that only sleeps for a moment does not change the picture.
    for (const Sight::Button& button : sight.asleep) names.insert(button.name.substr(0, button.name.find('#')));
    for (const Sight::Button& button : sight.buttons) names.insert(button.name.substr(0, button.name.find('#')));
    // The first line is for the title and stays empty when the header shows none.
    std::string all = Work().header->IsSubOpened() ? Work().header->GetTitle() + "\n" : "\n";
    for (const std::string& name : names) all += name + "\n";
    return all;
  }
  /// A touch on the first button whose names hold that part.
  void Touch(std::string_view part) {
    bool touched = false;
    // Up to 60 tries, each after a wait of 10. While the cover lies over the screen no press is
    // even tried, since it would be lost or hit the wrong thing.
    for (int tries = 0; tries < 60 && !touched; ++tries) {
      Wait(10);
      touched = !Work().overMenuSprite->IsShown() && Do("press " + std::string(part));
    }
    // An assertion in a helper leaves only the helper. The test goes on and may report more
    // failures that follow from this one.
    ASSERT_TRUE(touched) << part << " is not among\n" << Describe();
    Wait(60);
  }
  void Back() {
    world->touches().PostBackKey();
    Wait(90);
  }
  /// Twice, since everything is cached the second time. `steps` screens lie above the present one then.
  template <class F>
  void GoAndComeBack(F go, int steps = 1) {
    // Taken once, before the first visit, so the second visit is measured against the same picture
    // and cannot hide what the first has left behind.
    const std::string before = Describe();
    for (const std::string_view visit : {"first visit", "second visit"}) {
      SCOPED_TRACE(visit);
      go();
      for (int i = 0; i < steps; ++i) {
        // The back key is pressed only when the cover is gone and the bar offers Back or Close.
        // Pressed earlier, it could be ignored or reach the screen below.
        EXPECT_TRUE(StepUntil([] { return !Work().overMenuSprite->IsShown() && (Work().footer->IsOpened(Footer::Button::Back) || Work().footer->IsOpened(Footer::Button::Close)); }, 600)) << Describe();
        Back();
      }
      // Compared after each visit, so the trace tells whether the first or the cached one went
      // wrong.
      EXPECT_EQ(Describe(), before);
    }
  }
  void GoTo(Home::Scene scene) {
    Screens().home->OpenScene(scene);
    // To be the current scene is not enough: the change, the tips, the cover and both wipes must
    // be over and the bar of home open, or the next touch would meet something that still moves.
    ASSERT_TRUE(StepUntil([scene] {
      const Home& home = *Screens().home;
      return home.GetCurrentScene() == scene && !home.IsSceneChanging() && !Work().tips && !Work().overMenuSprite->IsShown() &&
             Work().homeFooter->IsOpened() && Work().wipe->GetPlayMode() == Wipe::PlayMode::None &&
             Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None;
    }));
    Wait(60);
  }
};

}  // namespace

TEST_F(WaysTest, AShopOpensOverAMatchThatCannotBePaid) {
  const auto buyStamina = [this] {
    // Set on each visit, since the function runs twice: with no stamina and a cost of 1, the match
    // cannot be paid.
    Work().serverSaveData->home->SetStamina(0);
    Work().gameInfo->stageInfo()->cost = 1;
    Touch("button_box_center_play");
    Touch("button_yes");
    EXPECT_NE(Screens().interruptShop, nullptr);
  };
  GoTo(Home::Scene::Multi);
  // Opens the match before the picture is taken, so coming back from the shop means coming back to
  // this and not to the bare scene.
  Tap(320, 650);
  Wait(90);
  GoAndComeBack(buyStamina);
}

TEST_F(WaysTest, OnlyATapShowsAFigureCloseUp) {
  // A gesture, and whether it may open the close view. The last one moves 10 pixels across and 6
  // up and still has to count as a tap. It stands at the end because nothing closes the view
  // again.
  constexpr std::pair<std::string_view, bool> WAYS[] = {
      {"pinch 60 200 40", false},
      {"pinch 200 60 40", false},
      {"drag 90 680 560 680 300", false},  // so slowly that nothing turns
      {"drag 320 1060 320 700 20", false}, // off "Play"
      {"drag 320 650 330 656 5", true},    // nobody's finger stands still
  };
  GoTo(Home::Scene::Diorama);
  for (const auto& [way, opens] : WAYS) {
    ASSERT_TRUE(Do(std::string(way))) << way;
    Wait(30);
    EXPECT_EQ(Screens().figureView != nullptr, opens) << way;
  }
}

TEST_F(WaysTest, AFingerThatRestsOnAMemberLeavesHimInTheTeam) {
  GoTo(Home::Scene::Team);
  const TeamEntity& team = *Work().serverSaveData->teamDictionary[0];
  // A copy, whereas `team` refers to the live data and shows what the finger has done.
  const int32_t member = team.memberIDs[1];
  // At both edges of his place, and slipping to one.
  for (const std::string way : {"134 214 to 134 214", "224 214 to 224 214", "214 214 to 226 214"}) {
    ASSERT_TRUE(Do("slide 9 " + way));
    Wait(30);
    // The first two hold still at x 134 and 224; the third slips from 214 to 226. None of them may
    // take the member out.
    EXPECT_EQ(team.memberIDs[1], member) << way;
  }
}

TEST_F(WaysTest, AFigureThatIsTappedWhileAScreenComesStaysBelowIt) {
  GoTo(Home::Scene::Diorama);
  // The menus at the sides go before it comes. Until then the figure is quicker.
  for (const auto& [button, first, last] : {std::tuple{"button_mission", 7, 10}, {"button_submenu", 3, 5}}) {
    for (int frames = first; frames <= last; ++frames) {
      // Gives for example "press button_mission + 7 tap 320 650": the button first, and the figure
      // so many frames later, while the screen is on its way.
      const std::string way = std::string("press ") + button + " + " + std::to_string(frames) + " tap 320 650";
      SCOPED_TRACE(way);
      ASSERT_TRUE(Do(way));
      // Whichever of the two wins, the screen has to come to rest and must not be left blocked.
      ASSERT_TRUE(Settle());
      // Checks that the back key finds its way home, and also puts the next round on the same
      // ground.
      EXPECT_GE(GoHomeByKey(), 0);
    }
  }
}

TEST_F(WaysTest, ASlowFingerTurnsADialAsFarBothWays) {
  Touch("button_submenu");
  Touch("button_box_setting");
  // Only `volume` is a reference and follows the setting; `before` is a plain copy of the value at
  // the start.
  const int32_t &volume = Work().localSaveData->config.bgmVolume, before = volume;
  ASSERT_TRUE(Do("drag 350 430 290 430 200"));
  // 60 pixels to the left take about 60 off the volume, even though the finger moves less than a
  // pixel per frame.
  EXPECT_NEAR(volume, before - 60, 4);
  Wait(30);
  ASSERT_TRUE(Do("drag 290 430 330 430 200"));
  // From there 40 pixels back to the right: -60 + 40 = -20. The tolerance is wider because the
  // errors of both drags add up.
  EXPECT_NEAR(volume, before - 20, 6);
}

TEST_F(WaysTest, WhoeverCannotPayADrawStillSeesWhomItMayBring) {
  Lack();
  Touch("sub_home_footer/transform/button_4");
  Touch("button_shop_gacha");
  // The banners share one name, and the number picks one of them.
  Touch("child_scroll_banner_coin_shop/button#2");
  const std::string before = Describe();
  // Who can be drawn must be on offer although the price cannot be paid.
  EXPECT_NE(before.find("button_voice_actor"), std::string::npos) << before;
  Touch("sub_gacha_1_purchase_buttons/transform/button_box_left");
  Touch("button_item_a");
  Touch("dialog_0_yesno/window/button_no");
  // After the refusal the page of the draw has to be the same as before, with nothing closed and
  // nothing added.
  EXPECT_EQ(Describe(), before);
}

/// Home saves behind a call that does not arrive, and the player does not want to try again.
TEST_F(WaysTest, HomeComesWithoutItsNewsAndKeepsItsMenus) {
  // The whole path, so that no other dialog with a "button_no" can be meant.
  constexpr std::string_view NO = "NetworkYesNoDialog/MenuPrefabs/Dialogs/dialog_0_yesno/window/button_no";
  GoTo(Home::Scene::Team);
  // What was told an hour ago would do.
  world->virtualClock()->Advance(int64_t{4000} * 1'000'000);
  // From here on this call is lost, so home has to open without its answer.
  line->lost = "TalliskIn";
  Touch("sub_home_footer/transform/button_1");
  Touch(NO);
  // After the refusal home must still come up with its menus, and not wait for the news for good.
  EXPECT_TRUE(StepUntil([this] { return Look().Find("button_mission") != nullptr; }, 300)) << Describe();
  Touch("sub_home_footer/transform/button_3");
  line->lost = "";
  Touch("button_game_story");
  Touch(NO);
  // The same for the menu of the bar: the refused call must not take its buttons away.
  EXPECT_NE(Look().Find("button_game_story"), nullptr) << Describe();
}

/// A call fails for which nobody waits.
TEST_F(WaysTest, AQuestionCanBeAnsweredWhateverALessonLocks) {
  TutorialPlayer& teacher = *Screens().tutorialPlayer;
  // Sends a call that is going to fail after that many frames, with no icon and nobody waiting.
  // The question whether to try again then comes up in the middle of whatever is shown.
  const auto lose = [this](int32_t frames) {
    line->lost = "";
    line->delay = frames;
    Work().network->RequestToServer(Network::MakeRequest<Network::Connector::GameMoneyGet>(), Network::IconType::None, false);
  };
  const auto answer = [this] {
    // The line works again before the yes, so the new try arrives and the question does not
    // return.
    line->lost.reset();
    Touch("dialog_0_yesno/window/button_yes");
  };
  // Makes the lesson due again, so that the touch below starts it.
  Work().serverSaveData->tutorialDictionary.Remove(TUTORIAL::ID_GET(TUTORIAL::TYPE::BEGGINER_GUIDE));
  // Sent before the lesson begins but failing later, so that the question meets buttons that the
  // lesson has locked.
  lose(24);
  Touch("button_beginner");
  ASSERT_TRUE(teacher.IsPlaying());
  answer();
  // The next one comes while somebody speaks, who is done before the answer.
  lose(0);
  Wait(60);
  // Ends the lesson while the question is still open. Both have a say in whether buttons answer,
  // and the order in which they finish must not leave the lock behind.
  teacher.ClearTutorial(TUTORIAL::TYPE::BEGGINER_GUIDE, false);
  teacher.Stop(true);
  answer();
  // Neither the lesson nor the question may leave the buttons locked.
  EXPECT_TRUE(Graphic::GetInstance()->IsButtonEnabled());
  // A new player's first draw goes on after its lesson.
  Flags().tutorialFinished = false;
  Work().serverSaveData->tutorialDictionary.Remove(TUTORIAL::ID_GET(TUTORIAL::TYPE::GACHA_3));
  teacher.Play(TUTORIAL::INFO_GET(TUTORIAL::TYPE::GACHA_3));
  lose(0);
  Wait(60);
  // Here too the lesson stops first and the question is answered after it, this time for a player
  // whose tutorial is not finished.
  teacher.Stop(true);
  answer();
  EXPECT_TRUE(Graphic::GetInstance()->IsButtonEnabled());
}

TEST_F(WaysTest, AMatchAndAListTakeTheBarsAndGiveThemBack) {
  // The scene to start from, and the button there that opens something over it.
  constexpr std::pair<Home::Scene, std::string_view> WAYS[] = {{Home::Scene::League, "button_battle_0"}, {Home::Scene::League, "button_ranking"}, {Home::Scene::League, "button_prize"},
                                                               {Home::Scene::DailyStage, "child_scroll_multi_weekly_menu"}};
  for (const auto& [scene, button] : WAYS) {
    SCOPED_TRACE(button);
    GoTo(scene);
    GoAndComeBack([this, button] {
      Touch(button);
      // What has opened takes the place of the bar of home. That the bar returns is seen by
      // GoAndComeBack(), which compares the buttons.
      EXPECT_FALSE(Work().homeFooter->IsOpened());
    });
  }
}

TEST_F(WaysTest, AShopOpensOverEveryScene) {
  // Goes through the menu of the bar, which is closed at first in a fresh scene.
  const auto visitShop = [this] {
    Touch("sub_home_footer/transform/button_4");
    Touch("button_shop_velquinmart");
    EXPECT_NE(Screens().homeShop, nullptr);
  };
  for (const Home::Scene scene : {Home::Scene::Story, Home::Scene::League, Home::Scene::Rivalcrest, Home::Scene::Team}) {
    SCOPED_TRACE(+scene);
    GoTo(scene);
    // The menu with the shops is open still.
    visitShop();
    Back();
    // The picture is taken with the menu open, so each way back has to end at the open menu.
    // Together with the visit above, the shop is opened three times over each scene.
    GoAndComeBack([this] { Touch("button_shop_velquinmart"); });
  }
}

TEST_F(WaysTest, TheBackKeyClosesTheMenuOfTheBarAndThenLeadsHome) {
  for (const Home::Scene scene : {Home::Scene::Story, Home::Scene::League, Home::Scene::Team}) {
    SCOPED_TRACE(+scene);
    GoTo(scene);
    // Taken before the menu opens: the first Back has to lead to exactly this and no further.
    const std::string before = Describe();
    Touch("sub_home_footer/transform/button_3");
    EXPECT_TRUE(Work().homeFooter->IsGameMenuOpened());
    Back();
    EXPECT_EQ(Describe(), before);
    // With the menu closed, the same key now leaves the scene.
    Back();
    EXPECT_TRUE(StepUntil(IsHome, 600));
  }
}

TEST_F(WaysTest, WhoeverLacksThePointsForAClosedMatchIsLedToTheShop) {
  constexpr int32_t HARBOUR = 280070100, BOATHOUSE = 290070111;
  GoTo(Home::Scene::Story);
  // No points at all, so whatever the stage costs is too much.
  Work().serverSaveData->home->point = 0;
  // The dialog is opened by a task put on the map directly, without looking for the stage by
  // finger. Its callback has nothing to do, since nothing gets unlocked here.
  auto* unlock = Screens().map->AddTask(MakeTask<StageUnlock>(*Data::GetAreaInfo(HARBOUR), [](bool) {}));
  unlock->OpenConditionDialog(*Data::GetStageInfo(BOATHOUSE, Define::DifficultyLevel::Lv1));
  Wait(60);
  // Only the touches are repeated. The dialog stays below and has to answer again on the second
  // visit.
  GoAndComeBack([this] {
    Touch("button_item");
    Touch("button_yes");
    EXPECT_NE(Screens().interruptShop, nullptr);
  });
}

TEST_F(WaysTest, TrainingOpensOverWhateverShowsACharacter) {
  const int32_t member = Work().serverSaveData->teamDictionary[0]->memberIDs[0];
  // Captures the ID by value. Training is called directly, because the way to it differs from
  // screen to screen.
  const auto train = [member] { Screens().home->CallGrowth(Home::Function::Strengthen, member); };
  GoTo(Home::Scene::Team);
  // First over the plain scene, then below over each screen that can lie on it.
  GoAndComeBack(train);
  for (const auto transition :
       {TeamEdit::Transition::Formation, TeamEdit::Transition::Equipment, TeamEdit::Transition::Profile}) {
    SCOPED_TRACE(+transition);
    Screens().teamEdit->GoTo(transition);
    // Lets the screen finish opening before its picture is taken.
    Wait(120);
    GoAndComeBack(train);
    // From there to the shop, and back over both.
    GoAndComeBack([&] {
      // Two screens are opened one over the other, training and then the shop. The 2 at the end
      // makes GoAndComeBack() press Back once for each.
      train();
      Wait(90);
      Touch("buttons_footer_character_2");
      EXPECT_NE(Screens().interruptShop, nullptr);
    }, 2);
    // Closes the screen of the team again, so that the next transition starts from the scene
    // itself.
    Back();
  }
}

TEST_F(WaysTest, WhateverClosesGivesBackWhatAnswered) {
  GoTo(Home::Scene::Team);
  // Named with its class because the Describe() of this test hides it. The one of Walker also
  // lists who hears a finger, which button names alone would not show.
  const std::set<std::string> team = Walker::Describe();
  for (const auto transition : {TeamEdit::Transition::Formation, TeamEdit::Transition::Equipment}) {
    SCOPED_TRACE(+transition);
    Screens().teamEdit->GoTo(transition);
    Wait(120);
    if (transition == TeamEdit::Transition::Formation) {
      const std::set<std::string> pitch = Walker::Describe();
      // Makes sure that the list really holds the editor. Otherwise two lists that both lack it
      // would be equal and prove nothing.
      EXPECT_TRUE(pitch.contains("hears a finger: FormationEdit"));
      Touch("buttons_footer_team_formation/transform/button_4");
      Back();
      // After the inner menu is closed, the pitch must hear the finger again.
      EXPECT_EQ(Walker::Describe(), pitch);
    }
    Back();
    EXPECT_EQ(Walker::Describe(), team);
  }
}

TEST_F(WaysTest, WhatWasToFollowAScreenIsForgottenWithIt) {
  Home& home = *Screens().home;
  home.SetFromOtherMenu(true);
  // Opens one screen as if it came from another menu, so that there is something that could follow
  // when it closes.
  home.CallFunction(Home::Function::Mail);
  Wait(120);
  home.CloseAndCallFunction(Home::Function::ChanceGame);
  // Waits for the second function itself, with its Back button in place, so that the key below
  // goes to that screen and not to the one that is closing.
  ASSERT_TRUE(StepUntil([&home] {
    return home.GetBootingFunction() == Home::Function::ChanceGame && Work().footer->IsOpened(Footer::Button::Back);
  }));
  Wait(60);
  Back();
  // Home takes the back key only when nothing is open over it. If something from before were still
  // waiting to follow, it would come up now.
  EXPECT_TRUE(StepUntil([&home] { return home.CanBackKeyReaction(); })) << "no menu opens by itself";

  // Whoever wants to arrange home is led there first.
  GoTo(Home::Scene::Team);
  home.CloseAndCallFunction(Home::Function::DioramaArrange);
  // Asked for from the team, the arranging needs another scene. It is reached when the diorama
  // exists and its own menu is in force.
  EXPECT_TRUE(
      StepUntil([] { return Screens().diorama != nullptr && Screens().diorama->GetMode() == Diorama::Mode::DioramaMenu; }));
}

TEST_F(WaysTest, EachWeekHasItsOwnDrawsWhateverPaysForThem) {
  const std::string wind = "Wind and stone", leaf = "Leaf and ember";
  // Reads the shown banners and keeps the names of the two weekly draws. It is a set, so several
  // banners of one draw, paid in different ways, count once. It goes back home at the end, so it
  // can be called again.
  const auto listWeekly = [&] {
    Touch("sub_home_footer/transform/button_4");
    Touch("button_shop_gacha");
    std::set<std::string> weekly;
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite && sprite->IsShown() && sprite->GetFileName() == "MenuPrefabs/Systems/child_scroll_banner_coin_shop")
        if (const std::string name = sprite->GetText("text_shop_name"); name == wind || name == leaf) weekly.insert(name);
    Back();
    return weekly;
  };
  const std::set<std::string> now = listWeekly();
  // One of the two and not both, however many banners there are.
  EXPECT_EQ(now.size(), 1u);
  // Seven days in microseconds. The 64 bits are needed, as 604,800 seconds give 604,800,000,000.
  world->virtualClock()->Advance(int64_t{7 * 86400} * 1'000'000);
  // The shops are asked for anew after a start; then the player goes through the title as usual.
  StartAnew();
  ReachTitle();
  Tap(160, 568);
  ASSERT_TRUE(ReachHome() && Settle());
  // A week later the other draw has taken the place of the first.
  EXPECT_EQ(listWeekly(), std::set<std::string>{now.contains(wind) ? leaf : wind});
}

TEST_F(WaysTest, EveryWayFromHomeLeadsBack) {
  const std::string home = Describe();
  // The buttons are listed once, before the first is pressed. The loop can rely on the names
  // because each round ends at home.
  const Sight sight = Look();
  // Keeps the loop from passing with little or nothing to press.
  EXPECT_GT(sight.buttons.size(), 10u);
  for (const Sight::Button& button : sight.buttons) {
    SCOPED_TRACE(button.name);
    // News turn by themselves, and home cannot be seen from further away than now.
    if (!Do("press " + button.name)) continue;
    EXPECT_TRUE(Settle()) << "blocked";
    const Sight there = Look();
    // The message is put together only when the check fails, so front() is not called on an empty
    // list.
    EXPECT_TRUE(there.dead.empty()) << there.dead.front() << " is drawn, and no touch comes to it";
    // Either the button has left home in place, or the new screen shows a button that leads out.
    // The back key alone is not enough.
    EXPECT_TRUE(IsHome() || FindWayOut(there) != nullptr) << there.ListButtons();
    // An assertion, because the remaining buttons can be pressed only from home.
    ASSERT_GE(GoHomeByKey(), 0) << Describe();
  }
  EXPECT_EQ(Describe(), home);
}

TEST_F(WaysTest, EachSettingStaysWhereTheFingerPutsItAndIsInForce) {
  using Config = LocalSettings::Config;
  // Fetched at each use and not kept as a reference, since the game is started anew in the middle
  // of the test.
  const auto config = []() -> Config& { return Work().localSaveData->config; };
  // Lists show a few rows at a time.
  const auto find = [this](std::string_view name) {
    // Turns the list by 250 pixels, at most six times, until the name can be seen. What is
    // returned is a copy, because the sight it comes from ends with the function.
    for (int pages = 0; pages < 6 && Look().Find(name) == nullptr; ++pages) Drag({160, 400}, {160, 650}, 10), Wait(30);
    const Sight sight = Look();
    const Sight::Button* found = sight.Find(name);
    if (found == nullptr) throw std::runtime_error(std::string(name) + " is not there");
    return *found;
  };
  Touch("button_submenu");
  Touch("button_box_setting");

  // Each button with the setting that it must change. The pointers to members let the same loops
  // check the running settings and those read back from storage.
  constexpr std::pair<std::string_view, int32_t Config::*> DIALS[] = {{"button_volume_bgm", &Config::bgmVolume}, {"button_volume_voice", &Config::voiceVolume}, {"button_volume_se", &Config::seVolume}};
  for (const auto& [name, volume] : DIALS) {
    const engine::Vector2 point = find(name).point;
    // Forty pixels to the left lower the volume without silencing it, which the end of the test
    // relies on.
    Drag(point, point - engine::Vector2(40, 0), 10);
    Wait(30);
  }

  Touch("sub_setting/transform/button_1");
  constexpr std::pair<std::string_view, bool Config::*> SWITCHES[] = {
      {"button_game_double_touch_enable", &Config::doubleTouchShotEnabled}, {"button_game_pull_anyware_enable", &Config::pullAnywhereEnabled}, {"button_game_screen_auto_sleep_enable", &Config::gameDeviceScreenAutoSleepDisabled},
      {"button_game_kizuna_circle_show_enable", &Config::gameKizunaCircleShowned}, {"button_game_circle_color_enable", &Config::gameSpecialMoveCircleColorEnabled}, {"button_game_stamp_mute_enable", &Config::gameStampMuteEnabled},
      {"button_game_advice_enable", &Config::gameAdviceEnabled}, {"button_game_auto_play_enable", &Config::gameAutoPlayEnabled}, {"button_game_semi_auto_enable", &Config::gameSemiAutoEnabled},
      {"button_game_movie_speed_up_enable", &Config::movieSpeedUpEnabled}, {"button_game_result_auto_send_enable", &Config::gameResultAutoTransition}, {"button_game_skill_select_skip_enable", &Config::gameSpecialMoveSelectSkip},
      {"button_system_touch_effect_enable", &Config::tapEffectEnabled}};
  // Beside three sliders, and four that no page shows.
  static_assert(std::size(DIALS) + std::size(SWITCHES) + 3 + 4 == Orvane::Config::ITEM_MAX, "a new setting has to stay as well");
  // What each switch should be after its touch, kept for the checks after saving and after the
  // restart.
  std::map<std::string_view, bool> chosen;
  // The expected value is noted before the touch, as the opposite of the present one, so it does
  // not matter how a switch starts. The call of find() is there only to bring the row into view.
  const auto press = [&](const auto& entry) {
    const auto& [name, field] = entry;
    chosen[name] = !(config().*field);
    find(name);
    Touch(name);
    EXPECT_EQ(config().*field, chosen[name]) << name;
  };
  // All but the last, which is on the next page of the settings and is pressed there.
  std::for_each(std::begin(SWITCHES), std::end(SWITCHES) - 1, press);

  Touch("sub_setting/transform/button_2");
  press(*std::prev(std::end(SWITCHES)));
  // Drags a slider to the highest stop, the lowest and one between. `first` is the value of the
  // setting at the lowest stop. With 3 stops the order is 2, 0, 1, so the slider is left at 1;
  // with 2 stops it is 1, 0, 1.
  const auto slide = [&](std::string_view name, int32_t stops, auto Config::*field, int32_t first) {
    // Not only the lowest, to which a handle goes that nobody has asked.
    for (const int32_t stop : {stops - 1, 0, stops / 2}) {
      const engine::Rect range = find(name).range;
      // The stops are spread evenly from edge to edge: of 3 stops, number 1 lies at 1 / (3 - 1),
      // half the width.
      const auto at = [&](int32_t no) { return engine::Vector2(range.x + range.width * static_cast<float>(no) / static_cast<float>(stops - 1), range.center().y); };
      // Starts from the far end, so that the finger really travels and does not just press where
      // the handle should be.
      Drag(at(stop == 0 ? stops - 1 : 0), at(stop), 10);
      // The distance without its sign, since the values of a setting may run up or down along the
      // slider.
      EXPECT_EQ(std::abs(+(config().*field) - first), stop) << name;
    }
  };
  slide("slider_performance_prioritize", 3, &Config::renderQuality, +Define::RenderQuality::Low);
  slide("slider_system_flame_rate", 2, &Config::frameRate, +Define::FrameRate::_30);
  slide("slider_system_message_speed", 3, &Config::messageSpeed, +Define::MessageSpeed::Normal);

  // A phone that is put aside may end the game before this screen closes.
  world->SetPaused(true), world->SetPaused(false);
  // A second set of settings, read from storage, shows what was really written. The running game
  // would show its own values even if nothing had been saved.
  LocalSaveData kept;
  ASSERT_TRUE(kept.Load());
  for (const auto& [name, volume] : DIALS) EXPECT_EQ(kept.config.*volume, config().*volume) << name;
  for (const auto& [name, field] : SWITCHES) EXPECT_EQ(kept.config.*field, chosen[name]) << name;

  Touch("button_box_left_back");
  // The frame rate slider was left at its second stop, and closing the screen is enough to put it
  // in force.
  EXPECT_EQ(world->clock().targetFrameRate, 60) << "at once";
  StartAnew();
  ReachTitle();
  EXPECT_EQ(world->clock().targetFrameRate, 60) << "at the next start as well";
  // Strictly between silent and full: the value that the dial was given has survived, and neither
  // a default at the end of the range nor a zero has replaced it.
  for (const auto& [name, volume] : DIALS) EXPECT_TRUE(config().*volume > 0 && config().*volume < 100) << name;
  for (const auto& [name, field] : SWITCHES) EXPECT_EQ(config().*field, chosen[name]) << name;
  // The two sliders with three stops were both left at the middle one, which for the speed of
  // messages, counted from Normal, is Fast.
  EXPECT_EQ(config().renderQuality, Define::RenderQuality::Middle);
  EXPECT_EQ(config().messageSpeed, Define::MessageSpeed::Fast);
}
