// What a player does from home, each journey on its own. All of them begin as the same player.
#include "PlayedGame.h"
#include "match/play/GameGoals.h"
#include "match/play/GameSavePoints.h"
#include "match/play/Playing.h"
#include "match/show/Place.h"
#include "rules/Choices.h"
#include "ui/Screens.h"

#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Device.h"
#include "engine/TypingBox.h"
#include "graphics/Camera.h"
#include "graphics/Model.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/LocalSaveData.h"
#include "player/MissionEntities.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/StageEntities.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "screens/character/CharacterRankup.h"
#include "screens/character/FigureView.h"
#include "screens/convention/MiniConvention.h"
#include "screens/diorama/Diorama.h"
#include "screens/gacha/Gacha.h"
#include "screens/gacha/GachaClip.h"
#include "screens/growth/CharacterStrengthening.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/league/RankingBattle.h"
#include "screens/map/Map.h"
#include "screens/map/MapSelect.h"
#include "screens/missions/MissionWays.h"
#include "screens/profile/CharacterProfile.h"
#include "screens/result/GameResult.h"
#include "screens/rivalcrest/RivalcrestBase.h"
#include "screens/scoreattack/ScoreAttack.h"
#include "screens/shop/Shop.h"
#include "screens/stadium/StadiumBattle.h"
#include "screens/stadium/StadiumDetail.h"
#include "screens/stage/StageDetail.h"
#include "screens/team/Overrides.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamEdit.h"
#include "screens/training/TrainingGround.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

using namespace Orvane;

namespace {

// Plays whole journeys through the game, from home to the map, the team, events, the shop and
// back, by touches and button presses, and checks what the player's data hold afterwards. A single
// newcomer is played up to home once, his saves are stored, and each test starts from a copy of
// them after a fresh launch, so no test sees what another has changed. The helpers go from one
// settled state to the next: each presses something and then awaits a condition on screens, footer
// and wipes before the next press. The screens, the player's data and the running match are
// reached through Screens(), Work() and Playing(), which are asked anew because a change of scene
// or a launch replaces what they hold. Several conditions press a button as well as look, so their
// order of terms matters.
class JourneyTest : public PlayedGame {
 protected:
  /// Everybody goes on from where one newcomer has come home for the first time.
  void SetUp() override {
    // Both are static, so the folder with the saves outlives the single test and is filled by
    // whichever test of this process runs first.
    static const TemporaryFolder atHome;
    static bool known = false;
    if (!known) {
      Launch();
      ReachTitle();
      Begin();
      ChooseName("Nell");
      ASSERT_TRUE(ReachHome());
      End();
      // Stored only after End(), when the game has stopped. The flag is set last: if the assertion
      // above leaves SetUp early, it stays false and the next test builds the newcomer again.
      StoreSaves(atHome.path);
      known = true;
    }
    // The first test also takes the stored copy instead of going on in the game it has just
    // played, so all tests come home by the same path.
    TakeSaves(atHome.path);
    Return();
    ASSERT_TRUE(ReachHome());
  }

  /// The game is killed wherever it is, and started again.
  void Return() {
    // No End() comes before this launch, so whatever was not saved by now is lost. Tests use that
    // to prove what is kept. The wait ends with the phase alone; home may still be showing
    // something then, which is why SetUp calls ReachHome() afterwards.
    Launch();
    ReachTitle();
    Tap(320, 500);
    Await("home", [] { return Phase() == Main::PHASE_HOME; });
  }
  void GoHome() {
    Screens().home->OpenScene(Home::Scene::Diorama);
    ASSERT_TRUE(ReachHome());
  }

  // The map
  static constexpr int32_t HARBOUR = 280070100;
  static bool IsMap() {
    // The pointers are tested before they are used, since home and map may both be absent during a
    // change of scene. A map that exists is not enough: tips or a running wipe would still take
    // the next touch.
    return Screens().home && Screens().home->GetCurrentScene() == Home::Scene::Story && Screens().map &&
           !Screens().map->IsBusy() && !Work().tips && Work().wipe->GetPlayMode() == Wipe::PlayMode::None;
  }
  void TapStage(int32_t stageID) {
    // The point is worked out through the board's own camera, so the touch follows wherever the
    // map has been scrolled. The stage has to be in view; a test that wants a distant one moves
    // the camera first.
    const MapBoard& board = *Screens().map->GetMapSelect()->board();
    TapOn(*board.GetCamera(), board.GetPositionStage(stageID));
  }
  int32_t PlayLatestStage() {
    // Stages are looked up at the first level of difficulty in the area the map shows now, so the
    // map must be open before this is called.
    const int32_t stageID =
        StageProgress::GetLatestStageID(*Data::GetAreaInfo(Screens().map->GetAreaID()), Define::DifficultyLevel::Lv1);
    // Three steps follow: the touch opens the stage's panel, the panel's button starts the match,
    // and taps carry the player through a lesson if one comes. The ID is handed back so that a
    // test can look up the stage's record later.
    TapStage(stageID);
    Await("the stage", [] {
      const Menu* detail = Screens().map->GetMapSelect()->child();
      // The press is the last term of the condition, so it is tried only when the panel is open,
      // and the wait ends when the footer accepts it.
      return detail != nullptr && detail->IsOpened() && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play);
    });
    // Before one of them there is a lesson.
    Await("the match", [this] {
      if (Playing().game && Playing().game->GetPhase() == Game::PHASE_TUTORIAL) Tap(320, 500);
      return IsPlayingMatch();
    });
    return stageID;
  }
  void WinMatch() {
    // The match is ended by its own transition and not played out, so the score stays as the test
    // has left it. Whoever needs a certain score sets it before this call.
    Playing().game->TransitionToGameClear();
    Await("the result", [] { return Playing().result != nullptr; });
  }
  /// Page by page.
  void LeaveResultForMap() {
    Await("the map, where the next match is chosen", [] {
      // The button is pressed at each look, whether or not it is accepted, because the number of
      // pages depends on what the match has brought.
      Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      return IsMap();
    });
  }

  // The team
  void OpenTeam() {
    // Opening is over only when the scene is no longer busy and home's wipe has ended. The members
    // are then touched by position, so the pause lets the picture settle.
    Screens().home->OpenScene(Home::Scene::Team);
    Await("the team", [] { return Screens().teamEdit && !Screens().teamEdit->IsBusy() && !Work().homeWipe->IsPlaying(); });
    Wait(30);
  }
  /// A touch on him in the team scene, then on "Train" above him. On the way back the team is there again.
  void TrainTheFirstMember() {
    // A finger that rests takes him up.
    for (int32_t number = 1; hand.PressAt({85, 920}).frames > 4; ++number) hand = Hand(number);
    // The loop above tries hands numbered 1, 2, 3 and so on until one presses this point for at
    // most four frames. A longer press would lift the member instead of choosing him, and "Train"
    // would not appear for the second touch.
    Tap(85, 920);
    Wait(20);
    Tap(86, 997);
    Await("the training",
          [] { return Screens().characterStrengthening != nullptr && Screens().characterStrengthening->IsOpened(); });
    Wait(60);
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
    // The team scene stays beneath the training, so its pointer alone says nothing. The submenu
    // must have ended and the team must take touches again.
    Await("the team", [] { return !Screens().home->IsSubMenuRunning() && Screens().teamEdit->CanMenuTouch(); });
    // A transition left over here would mean that the scene still believes itself on the way to
    // another one.
    EXPECT_EQ(Screens().teamEdit->GetTransition(), TeamEdit::Transition::None);
    Wait(60);
  }
  // The footer is asked too, because the profile object goes on existing while other screens lie
  // over it. Its "Talk" button tells that the profile is the one in front.
  static bool IsProfile() { return Screens().characterProfile != nullptr && Screens().characterProfile->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Talk); }
  /// A special move has the picture to itself.
  static bool IsFilm() { return Work().footer->GetBackMenuSprite()->IsCovered(); }
  // The null test comes first, since the screen exists only while it is used and tests also wait
  // for it to vanish.
  static bool IsRankup() { return Screens().characterRankup != nullptr && Screens().characterRankup->CanMenuTouch(); }

  /// The guide names a step, and leads to where it is done.
  template <class F>
  void FollowGuide(std::string_view field, F arrived) {
    // The journey starts with home's left menu and ends when the caller's condition holds. The
    // field is the name of the panel's button on the board and also the name of the wait, so a
    // failure tells which step was not reached.
    Screens().home->GetMenuSprites(Home::GROUP_HOME_MENU)[Home::SPRITE_MENU_L_SIDE]->SetButtonStatus(ButtonStatus::Decided,
                                                                                                     "button_beginner");
    MenuSprite* board = nullptr;
    // What was done on the way here is paid first.
    Await("the guide", [&, tick = 0]() mutable {
      // The counter lives in the lambda, which therefore has to be mutable. Only the 40th, 80th,
      // 120th look and so on answers a dialog, which leaves each one time to close before the next
      // press.
      if (++tick % 40 == 0) Answer("ItemGetDialog", "button_ok");
      board = FindLayout("MenuPrefabs/Subs/sub_beginner_board");
      // The board is looked up at each turn and kept outside the lambda, because the press below
      // needs the sprite that was found last.
      return board != nullptr && board->IsButtonEnabled(field) && Work().footer->IsOpened(Footer::Button::Back);
    });
    Wait(60);
    board->SetButtonStatus(ButtonStatus::Decided, field);
    // Pressing the panel only shows the step; the centre button of the footer then leads there. It
    // is pressed once, as the wait ends when it is accepted.
    Await("the way there", [] { return Work().footer->IsOpened(Footer::Button::Center) && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center); });
    Await(field, arrived);
    Wait(60);
  }

  // Events
  void ChooseEvent(int32_t place) {
    HomeFooter& footer = *Work().homeFooter;
    // The list of events lies behind the menu of matches, so that menu must be fully open first.
    // The place counts the entries from 0: the tests here use 0 for the training ground, 1 for the
    // league, 2 for the score attack, 3 for the crest and 5 for the day's cup.
    footer.OpenGameMenu();
    Await("the menu of matches", [&] { return footer.IsGameMenuOpened(); });
    footer.OpenEventList();
    Wait(30);
    footer.OnScrollButtonDecidedEnd(place, "button", HomeFooter::SPRITE_GAME_EVENT_1, HomeFooter::GROUP_GAME);
  }
  /// A match of an event brings a place in its table, and rewards on the way.
  template <class Find, class Begin>
  void WinMatchOfEvent(int32_t place, Find find, Begin begin) {
    // Find is a function and not a pointer, because the board does not exist yet when this helper
    // starts and is asked for again after the match. A story still playing also keeps the board
    // from being ready.
    const auto isBoard = [&] { return Screens().storyPlayer == nullptr && find() != nullptr && !find()->IsBusy() && Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None; };
    // How matches against others are controlled is asked once.
    Work().localSaveData->config.playStyleConfirmed = true;
    ChooseEvent(place);
    // The flag gathers over the whole opening: once the header has been open together with a child
    // menu of the board, it stays true. It is updated before the board is tested, so the last look
    // counts as well.
    bool answers = false;
    Await("the event's board", [&] {
      answers |= find() != nullptr && find()->GetNumChildMenus() > 0 && Work().header->IsOpened();
      return isBoard();
    });
    EXPECT_FALSE(answers) << "the header below the banner";
    Wait(30);
    // The caller presses whatever its event needs, beginning with the board's first sprite. It
    // need not wait for the match, which is awaited here for all events alike.
    begin(*find()->GetMenuSprites().front());
    Await("the match", IsPlayingMatch);
    // A score attack pays for what was done in the match.
    Match().side(WorkArea::GetMyTeam()).points.SetScore(1);
    WinMatch();
    // Result pages and reward dialogs may come in any number and mixture, so the footer is pressed
    // at each look and the dialog answered at each 40th, until the board is free.
    Await("the event's board after the match", [&, tick = 0]() mutable {
      Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      // What is pressed needs time to answer.
      if (++tick % 40 == 0) Answer("ItemGetDialog", "button_ok");
      return isBoard();
    });
    // Any positive value will do: the table has to know the player, whatever his place. The entity
    // is read through find() again, after the match.
    EXPECT_GT(find()->ranking()->score, 0);
    EXPECT_GT(find()->ranking()->rank, 0);
  }
  void PlayFirst(MenuSprite& board, std::string_view button = "button_battle_0") {
    // The event's board leads to a stage panel, whose button starts the match or brings up the
    // event's own questions. The default is the first entry; another name chooses another level.
    board.SetButtonStatus(ButtonStatus::Decided, button);
    Await("the stage", [] {
      return Work().footer->IsOpened(Footer::Button::Play) && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play);
    });
  }
};

}  // namespace

// ---- At home ----

/// The menu of all functions, the settings behind it, and another sticker and name for the card.
TEST_F(JourneyTest, TheMenuOfFunctionsLeadsToTheCardAndBack) {
  // Checked before and after, so that anything this journey leaves lying over home shows at the
  // end.
  ExpectHomeIsFree();
  Home& home = *Screens().home;
  home.GetMenuSprites(Home::GROUP_HOME_MENU)[Home::SPRITE_MENU_R_SIDE]->SetButtonStatus(ButtonStatus::Decided, "button_submenu");
  Press("OtherMenu", "button_box_setting");
  // The submenu counts as running before its buttons are there, so the footer's way back is
  // awaited with it.
  Await("the settings", [&home] { return home.IsSubMenuRunning() && Work().footer->IsOpened(Footer::Button::Back); });
  Wait(30);
  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
  Await("the menu of functions", [&home] { return !home.IsSubMenuRunning(); });
  // On the way out both are kept.
  Press("OtherMenu", "button_box_profile");
  // The pointer is held for the whole test, so the name can be compared before and after without
  // looking up the player's data again.
  const std::shared_ptr<ProfileEntity> profile = Work().serverSaveData->profile;
  // Remembered before the choice, because the check at the end only asks that the sticker is
  // another one, not which.
  const int32_t sticker = profile->selectedStickerID;
  Await("the card", [&home] { return home.IsSubMenuRunning() && Work().footer->IsOpened(Footer::Button::Custom); });
  Wait(30);
  // The footer's custom button has several parts, told apart by name: the first leads to the
  // stickers, the second to the name. The press is repeated until the footer takes it.
  const auto change = [this](std::string_view button) {
    Await(button, [&] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Custom, button); });
  };
  // The assertion leaves only this lambda, not the test. A missing layout is therefore reported by
  // name, and the journey goes on to the next step.
  const auto choose = [this](std::string_view layout, std::string_view button) {
    MenuSprite* sprite = FindLayout(layout);
    ASSERT_NE(sprite, nullptr) << layout;
    sprite->SetButtonStatus(ButtonStatus::Decided, button);
    Wait(30);
  };
  change("button_1");
  Wait(30);
  choose("MenuPrefabs/Subs/sub_profile_sticker_list", "button_tab_character");
  choose("MenuPrefabs/Systems/child_scroll_profile_0", "button_0");
  change("button_2");
  // A name without letters is none.
  const std::string name = profile->name.value();
  // Two blanks are typed, and "OK" must then leave the old name in place. Without this check a
  // card could end up with nothing to read on it.
  engine::Device::Current().typed = "  ";
  Press("UserNameInput", "button_user_name");
  Wait(30);
  Press("UserNameInput", "button_ok");
  Wait(30);
  EXPECT_EQ(profile->name.value(), name);
  // In a window the keyboard stays open, and whoever has typed the name touches "OK".
  engine::Device::Current().hasKeys = true;
  Press("UserNameInput", "button_user_name");
  Wait(30);
  // The text is put into the open keyboard itself, as a player at a window would type it, instead
  // of being handed over as a finished answer.
  engine::Device::Current().keyboard()->text = "Lantern";
  // The place is that of "OK". The typing box must let a touch through there, or the tap below
  // would never reach the game's button.
  EXPECT_TRUE(engine::TypingBox::LetsThrough({450, 396}));
  Tap(450, 396);
  // Set back before the journey goes on, since the device is shared and later typing would
  // otherwise use the window's way as well.
  engine::Device::Current().hasKeys = false;
  Await("the new name", [&] { return profile->name.value() == "Lantern"; });
  EXPECT_NE(profile->selectedStickerID, sticker);
  // The list may hold empty entries, so each sprite is tested before its name is read. The wait
  // ends when no name box is left, whichever sprite of the list it was.
  Await("the card", [] { return std::ranges::none_of(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->GetName() == "UserNameInput"; }); });
  Wait(30);
  GoBack();
  Await("the menu of functions", [&home] { return !home.IsSubMenuRunning(); });
  Press("OtherMenu", "button_close");
  ExpectHomeIsFree();
}

TEST_F(JourneyTest, HomeIsArrangedPhotographedAndLeftForNothing) {
  Home& home = *Screens().home;
  // The mode alone does not tell that the buttons can be used, so the wait also asks whether the
  // diorama has opened.
  home.CallFunction(Home::Function::DioramaArrange);
  Await("the arrangement",
        [] { return Screens().diorama->GetMode() == Diorama::Mode::DioramaMenu && Screens().diorama->IsOpened(); });
  Wait(30);
  // Nothing lies over the way out of a photo. The phone asks first, once.
  constexpr int32_t GROUP_PHOTO = 1;
  Screens().diorama->GetMenuSprites(GROUP_PHOTO).front()->SetButtonStatus(ButtonStatus::Decided, "button_photo");
  // The dialog is answered inside the wait because it comes only the first time. If none is there,
  // the footer alone decides when the photo is ready.
  Await("the photo", [] {
    Answer("Dialog", "button_ok");
    return Work().footer->IsOpened(Footer::Button::Center);
  });
  Wait(60);
  // A real touch at the top of the picture, not a press on the sprite: it fails if anything
  // invisible covers the button.
  Tap(320, 62);
  // The centre button must be gone as well as the other one there, since the two belong to the
  // photo and to the arrangement and may overlap during the change.
  Await("the arrangement",
        [] { return Work().footer->IsOpened(Footer::Button::Close) && Work().footer->IsClosed(+Footer::Button::Center); });
  Wait(30);
  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close);
  ExpectHomeIsFree();
  // The player asks to leave the game and then thinks better of it. Saying no must give home back
  // as it was.
  home.CallFunction(Home::Function::Quit);
  Press("Dialog", "button_no");
  ExpectHomeIsFree();
  // Whoever asks for a scene has covered the screen already.
  Menu::DisableMenuTouch();
  home.OpenScene(Home::Scene::MailBox);
  ExpectHomeIsFree();
}

TEST_F(JourneyTest, WhoeverIsLookedAtComesNearAgainWithANewRank) {
  constexpr std::string_view BUTTONS = "MenuPrefabs/Systems/buttons_footer_figure_view";
  const auto isNear = [] {
    return Screens().figureView != nullptr && Screens().figureView->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Reset);
  };
  // It is held by its neck.
  const auto height = [this] { return world->scene().Find("Pivot")->child(0)->localPosition().y; };
  // The touch falls on the figure that stands at home, so this also proves that it can be reached
  // by finger.
  Tap(320, 456);
  Await("the figure", isNear);
  // Taken before the rank changes, as the measure for the second view. What is compared is the
  // local height of the first child below the pivot.
  const float before = height();
  Wait(30);
  FindLayout(BUTTONS)->SetButtonStatus(ButtonStatus::Decided, "button_1");
  Await("the training", [] { return Screens().characterStrengthening != nullptr && Screens().characterStrengthening->CanMenuTouch(); });
  // All characters rise by one rank, so the test need not know which of them stands at home. The
  // unary plus turns the rank into a number, to which one is added.
  for (const auto& [ID, character] : Work().serverSaveData->characterDictionary)
    character->SetRarity(static_cast<Define::Rarity>(+character->rarity() + 1));
  Wait(30);
  GoBack();
  Await("the figure again", isNear);
  // Half a unit of play is allowed, because the figure of the new rank may differ a little. A view
  // that has lost its hold would be off by more.
  EXPECT_NEAR(height(), before, 0.5f);
}

TEST_F(JourneyTest, TheGuideAndTheMissionsLeadToWhatTheyAskFor) {
  // The first panel tried leads to a training that lies over home, so the footer's way back is
  // enough to return. The last one, further down, leads away to the map and therefore closes the
  // test.
  FollowGuide("button_panel_4", [] { return Screens().characterStrengthening != nullptr && Screens().characterStrengthening->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Back); });
  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
  ExpectHomeIsFree();
  // A mission of today leads there as well.
  Screens().home->CallFunction(Home::Function::Mission);
  Await("the missions", [] { return Screens().home->IsSubMenuRunning() && Work().footer->IsOpened(Footer::Button::Mission); });
  Wait(60);
  // The lookup goes by layout and gives one card, whichever mission it shows. The press must raise
  // a question, and "no" must leave the missions open for the next step.
  MenuSprite* card = FindLayout("MenuPrefabs/Systems/child_scroll_mission");
  ASSERT_NE(card, nullptr);
  card->SetButtonStatus(ButtonStatus::Decided, "button_card");
  Press("Dialog", "button_no");
  Wait(60);
  // Another leads to a shop, which lies over the missions.
  MissionInfo shopping;
  shopping.action = Define::TransitionDestination::Shop;
  // The mission is made by hand with nothing but its destination set, so the way is tested without
  // needing a mission of that kind today.
  MissionWays::Go(shopping);
  Await("the shop", [] { return Screens().interruptShop != nullptr && Screens().interruptShop->IsOpened(); });
  Wait(60);
  // Either button may be the shop's way out. The second is tried only if the first is refused, so
  // no look presses both with success.
  Await("the way out of the shop", [] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back) || Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close); });
  // The shop has to be gone entirely; the missions were beneath it all the time and need not be
  // opened again.
  Await("the missions", [] { return Screens().interruptShop == nullptr; });
  Wait(60);
  GoBack();
  ExpectHomeIsFree();
  FollowGuide("button_panel_0", [] { return Screens().map != nullptr && !Screens().map->IsBusy() && !Work().tips && Work().wipe->GetPlayMode() == Wipe::PlayMode::None; });
}

/// Who he is, with whom he has a bond, by a tab to his rank, and back by the way the player came.
TEST_F(JourneyTest, SomebodyAtHomeTellsOfHimself) {
  // The first member of the first team is taken, who is there for any newcomer that has a team.
  Screens().home->CallFunction(Home::Function::CharacterProfile, Work().serverSaveData->teamDictionary[0]->memberIDs[0]);
  Await("his profile", IsProfile);
  Wait(30);
  // The three presses go into the list of bonds, to one character in it, and out again. Each
  // relies on the one before having opened what it touches.
  for (const std::string_view button : {"button_kizuna", "button_character_0", "button_close"}) PressButton(button);
  Wait(60);
  PressButton("button_tab_4");
  Await("his rank", IsRankup);
  Wait(30);
  // Whoever leafs on there comes back to the profile of somebody else of the team.
  PressButton("button_arrow_right");
  Wait(30);
  // Read after the arrow has been pressed and before going back, because the rank screen is gone
  // once the profile shows. The profile must have followed to the same character.
  const int32_t shown = Screens().characterRankup->character()->ID();
  GoBack();
  Await("his profile", IsProfile);
  EXPECT_EQ(Screens().characterProfile->GetCharacterEntity().ID(), shown);
  Wait(30);
  GoBack();
  Await("home", [] { return !Screens().home->IsSubMenuRunning() && Work().homeFooter->IsOpened(); });
  ExpectHomeIsFree();
}

TEST_F(JourneyTest, WhateverSceneFollowsAnotherHomeIsFreeAfterwards) {
  using enum Home::Scene;
  // Nobody waits for what a scene shows first. The second time everything is there already, and answers sooner.
  for (int32_t round = 0; round < 2; ++round) {
    // Team and Story come twice, once after a different scene each time, so both are also entered
    // when they have been left before. Seven scenes in two rounds make fourteen changes.
    for (const Home::Scene scene : {Team, Gacha, Story, Friend, Multi, Team, Story}) {
      Screens().home->OpenScene(scene);
      Await("scene " + std::to_string(+scene), [scene] {
        // The scene's number changes early, so it is not enough: the wipe must have ended and the
        // cover above the menus must be gone. A cover left behind would swallow touches in the
        // scene after.
        return Screens().home->GetCurrentScene() == scene && Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None &&
               !Work().overMenuSprite->IsShown();
      });
      Wait(60);
    }
    // Each round ends at home, so a disturbance left by the first is found before the second
    // begins.
    GoHome();
    ExpectHomeIsFree();
  }
}

// ---- The team ----

TEST_F(JourneyTest, TheTeamIsNamedAndItsMembersAreTrained) {
  // The card keeps as much of the name as it can show.
  const auto teamName = [] { return (*Work().serverSaveData->teamDictionary.Find(0))->teamName.value(); };
  OpenTeam();
  Screens().playerTeamCard->ChangeDisplayMode(TeamCard::DisplayMode::Extend);
  Wait(30);
  // Seventeen characters are typed and the first eight stay, up to the blank: "Lanterns". The wait
  // compares the stored name, not the picture on the card.
  engine::Device::Current().typed = "Lanterns of Selik";
  Screens().playerTeamCard->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_team_name");
  Await("the team's name", [&teamName] { return teamName() == "Lanterns"; });
  Wait(60);
  {
    const TeamParam side(0);
    // The same name can be changed from a second place, the side's moves. This part checks that
    // both write to the same team.
    const engine::Ref<OverrideDetail> detail = Work().main->AddTask(MakeTask<OverrideDetail>(side));
    Await("the side's moves", [&detail] { return detail->IsOpened(); });
    engine::Device::Current().typed = "Kites";
    detail->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_team_name");
    Await("another name", [&teamName] { return teamName() == "Kites"; });
    Wait(60);
    detail->Close();
    // The reference turns null when the task has ended, which is how the test knows that it is
    // gone and not merely closing.
    Await("its end", [&detail] { return detail == nullptr; });
  }
  Screens().playerTeamCard->ChangeDisplayMode(TeamCard::DisplayMode::Normal);
  Wait(60);
  TrainTheFirstMember();
  // Before a match the way back leads there, also after the training.
  Choices().interruptedStageID = 290000101;
  // The scene to come is of the same kind as the one that is open. Only the old one's end proves
  // that the team seen afterwards is the new one, so its reference is kept.
  const engine::Ref<TeamEdit> before = Screens().teamEdit;
  Screens().home->OpenScene(Home::Scene::Team, -1, true, true);
  Await("the team before a match", [&before] {
    return before == nullptr && Screens().teamEdit && !Screens().teamEdit->IsBusy() && !Work().homeWipe->IsPlaying();
  });
  Wait(60);
  TrainTheFirstMember();
  // This button is the way back to the match. It has to survive the visit to the training, which
  // has a back button of its own.
  EXPECT_TRUE(Work().footer->IsOpened(Footer::Button::Back));
  // With no interrupted stage set, the next scene is again an ordinary one and GoHome() has no
  // match to return to.
  Choices().interruptedStageID = -1;
  GoHome();

  // What was spent stays so, whoever sends the next request.
  Work().serverSaveData->home->SetStamina(3);
  Step();
  const auto saved = Work().network->RequestToServer(Network::MakeRequest<Network::Connector::PlayerDataUpdate>(),
                                                     Network::IconType::None, false);
  // The game is killed below only after the save has succeeded; sooner, the old value could come
  // back and the test would prove nothing.
  Await("the save", [&saved] { return saved->IsSuccess(); });
  Return();
  EXPECT_EQ(Work().serverSaveData->home->stamina(), 3);
  EXPECT_EQ(teamName(), "Kites");
}

/// The figure from all sides, a special move, then the rank, and back.
TEST_F(JourneyTest, SomebodyOfTheTeamShowsWhatHeCan) {
  OpenTeam();
  // The transition is called directly, because the touch on a member leads to the training in the
  // other test. From here on, the profile is the base to which each side journey returns.
  Screens().teamEdit->GoTo(TeamEdit::Transition::Profile);
  Await("his profile", IsProfile);
  Screens().characterProfile->OnButtonDecidedEnd("button_figure", 0, 0);
  // The button and the camera are awaited together: the first tells that the view can be left, the
  // second that the figure is on screen.
  Await("the figure",
        [] { return Work().footer->IsOpened(Footer::Button::Reset) && Work().cameras[Define::CAMERA_FIGURE_VIEW]->IsShown(); });
  Wait(60);
  GoBack();
  Await("his profile", IsProfile);
  Wait(30);
  // A special move takes the whole screen. A touch ends it.
  Screens().characterProfile->OnButtonDecidedEnd("button_play_0", 0, 0);
  Await("the special move", IsFilm);
  Wait(20);
  Tap(320, 500);
  // The field on which the move was shown must be cleared away, the cover gone and the profile
  // usable. Any one of them alone may come too early.
  Await("his profile", [] { return Playing().field == nullptr && !IsFilm() && IsProfile(); });
  Wait(30);
  Screens().characterProfile->OnButtonDecidedEnd("button_evolution", 0, 0);
  Await("his rank", IsRankup);
  Wait(30);
  GoBack();
  // The rank screen must have gone before the profile counts, or the next step back could be taken
  // by the wrong screen.
  Await("his profile", [] { return Screens().characterRankup == nullptr && IsProfile(); });
  Wait(30);
  GoBack();
  Await("the team", [] {
    return Screens().characterProfile == nullptr && Screens().teamEdit->CanMenuTouch() && Work().homeFooter->IsOpened();
  });
}

/// To the shop for what that takes, and all the way back.
TEST_F(JourneyTest, TrainingLeadsToARankAndToTheShopForIt) {
  // It takes the common base of these screens and accepts null, so the same test serves training,
  // rank and shop, whether or not they exist yet.
  const auto isReady = [](const SubScreen* screen) {
    return screen != nullptr && screen->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Back);
  };
  OpenTeam();
  // The first character below rank A is taken, as he still has a rank to gain. The player must own
  // at least one, because the entry found is used without a further check.
  const auto rising = std::ranges::find_if(Work().serverSaveData->characterDictionary, [](const auto& entry) {
    return entry.second->rarity() < Define::Rarity::A;
  });
  // His next rank costs more than that.
  Work().serverSaveData->home->point = 0;
  // Nine of each item that raises a rank are given, so the items are there and the points, set to
  // 0 above, are what is lacking.
  for (const ItemInfo* item : Data::GetItemInfoList())
    if (item->itemEffectType == Define::ItemEffectType::RarityUp) Reward::Add(Reward::Route::Debug, item->ID, 9);
  Screens().home->CallGrowth(Home::Function::Strengthen, (*rising).first);
  Await("the training", [&] { return isReady(Screens().characterStrengthening); });
  Screens().characterStrengthening->OnButtonDecidedEnd("button_tab_4", 0, 0);
  Await("the rank", [&] { return isReady(Screens().characterRankup); });
  // The footer's reset button can be pressed only when there is a choice to take back, so it tells
  // whether one has been made.
  const auto hasChosen = [] { return !Work().footer->IsButtonInvalidated(Footer::Button::Reset); };
  EXPECT_FALSE(hasChosen());
  // One press on "minus" is a choice already. The check before it shows that the state really
  // changes here and was not so from the beginning.
  Screens().characterRankup->OnScrollButtonRepeatTouched(0, "button_minus", 0, 0);
  EXPECT_TRUE(hasChosen());
  Screens().characterRankup->OnButtonDecidedEnd("button_condition_2", 0, 0);
  Press("Dialog", "button_yes");
  Await("the shop", [&] { return isReady(Screens().interruptShop); });
  Wait(30);
  GoBack();
  Await("the rank", [&] { return Screens().interruptShop == nullptr && isReady(Screens().characterRankup); });
  // The rank screen stays beneath the shop, so its choice has to be found again on return,
  // unchanged by the detour.
  EXPECT_TRUE(hasChosen()) << "the shop has cost him his choice";
  Wait(30);
  GoBack();
  Await("the team", [] {
    return Screens().characterRankup == nullptr && !Screens().home->IsSubMenuRunning() && Screens().teamEdit->CanMenuTouch();
  });
}

// ---- The map ----

TEST_F(JourneyTest, AMatchGoesOnAfterAKillAndWhatItBringsIsKept) {
  // This journey goes through home's own menus instead of opening the scene directly, as the
  // others do, so it also tests the way a player takes to the map.
  Work().homeFooter->ChangeMainButtonStatusToDecided(HomeFooter::MainButton::Game);
  Await("the menu of matches",
        [] { return Work().homeFooter->IsOpened(HomeFooter::GROUP_GAME) && Work().homeFooter->CanMenuTouch(); });
  const auto menu = Work().homeFooter->GetMenuSprites(HomeFooter::GROUP_GAME);
  menu.front()->SetButtonStatus(ButtonStatus::Decided, "button_game_story");
  Await("the list of stories", [&menu] {
    return menu[HomeFooter::SPRITE_GAME_SERIES_1]->IsButtonEnabled("button_seriese_2") && Work().homeFooter->CanMenuTouch();
  });
  Wait(30);
  // The phone remembers a place that the player's data do not know: the game had ended before they were saved.
  constexpr int32_t STREET = 280000100;
  // The case is worth testing only if the player's data do not know the place yet, so this is a
  // condition of the test and ends it if it fails.
  ASSERT_FALSE(Work().serverSaveData->areaDictionary.Contains(STREET));
  Work().localSaveData->area.selectedAreaIDs[static_cast<size_t>(LocalSettings::Area::GetSeriesIndex(Data::GetAreaInfo(STREET)->seriesID))] = STREET;
  menu[HomeFooter::SPRITE_GAME_SERIES_1]->SetButtonStatus(ButtonStatus::Decided, "button_seriese_2");
  Await("the map", IsMap);
  // The map must open at the place that the phone remembers, although the player's data have to
  // learn of it first.
  EXPECT_EQ(Choices().areaIDInMap, STREET);
  // By finger, as a player does: nothing of home may still lie over the map.
  Wait(30);
  const int32_t stageID = PlayLatestStage();
  EXPECT_TRUE(Work().footer) << "half-time ends with its button";
  EXPECT_FALSE(Work().wipe->IsPlaying());
  EXPECT_EQ(Work().wipe->GetLastPlayMode(), Wipe::PlayMode::FadeIn);

  // It stands still behind its pause. A clock that a lesson has stopped does not run on behind it.
  for (const bool stopped : {true, false}) {
    // The loop runs once with the clock stopped and once with it running. Both states must come
    // out of the pause as they went in, so the pause may neither start nor stop it.
    Playing().gameTimerStopped = stopped;
    // The dialog is added to the game as a task, and this plain pointer is used only until it has
    // opened; after the closing press nothing touches it.
    const auto* pause = Playing().game->AddTask(MakeTask<StageDetailDialog>(stageID));
    Await("the pause", [pause] { return pause->IsOpened() && Work().footer->IsOpened(Footer::Button::Close); });
    // Taken up again, the phone wants to know the time. That waits for the end of the match, and closes no button.
    world->SetPaused(true), world->SetPaused(false);
    Wait(30);
    // Coming back from the background must not end the pause, so the match has to be standing
    // still after the wait too.
    EXPECT_TRUE(Playing().game->IsPausing());
    PressFooter(Footer::Button::Close, "the end of the pause");
    Await("the match", [] { return !Playing().game->IsPausing(); });
    EXPECT_EQ(Playing().gameTimerStopped, stopped);
  }

  // Killed in the middle of it, the match goes on.
  Playing().game->goals->AddScore();
  // The goal is counted in two places, the match and the player's record. Both must be written
  // before the save point, since the test compares both after the kill.
  Work().recordManager->RecordScoreUpdated(*Work().gameInfo, -1, GameShootType::Normal, false);
  const int32_t goals = RecordManager::GetDailyMissionRecord().numScores;
  Playing().game->savePoints->SaveGameData();
  // The scores are copied out as numbers, because the launch that follows replaces the match they
  // belong to.
  const std::array scores = {Match().side(GameTeam::Left).points.score(), Match().side(GameTeam::Right).points.score()};
  Launch();
  ReachTitle();
  Tap(320, 500);
  // The question is whether to go on with the match. Return() is not used here, because it waits
  // for home and this start leads straight into the match.
  Press("Dialog", "button_yes");
  Await("the interrupted match", IsPlayingMatch);
  // A wipe still on screen would leave the match running behind a cover, where the player could
  // not see it.
  EXPECT_EQ(Work().wipe->GetPlayMode(), Wipe::PlayMode::None) << "it can be seen";
  EXPECT_EQ(Match().side(GameTeam::Left).points.score(), scores[0]);
  EXPECT_EQ(Match().side(GameTeam::Right).points.score(), scores[1]);
  EXPECT_EQ(RecordManager::GetDailyMissionRecord().numScores, goals) << "missions still know its goals";

  // A badge, and what falls in each match.
  const size_t mails = Work().serverSaveData->mailList.size() + 2;
  const int32_t points = Work().serverSaveData->home->point;
  WinMatch();
  LeaveResultForMap();
  EXPECT_FALSE(Work().overMenuSprite->IsShown());
  Wait(30);
  GoHome();

  // What waits in the present box is taken out of it.
  const int32_t coins = Work().serverSaveData->freeGameMoney;
  Await("the mail", [] { return Work().badge->GetNumUnreadMails() > 0; });
  ExpectHomeIsFree();
  Screens().home->CallFunction(Home::Function::Mail);
  // The title ends with a bracket when it shows the number of mails, which tells that the list has
  // been loaded.
  Await("the present box", [] { return Work().header->GetTitle().ends_with(")"); });
  Wait(30);
  PressFooter(Footer::Button::Center, "the button that takes all");
  Press("Dialog", "button_yes");
  Press("ItemGetDialog", "button_ok");
  // Taking all gives five coins and leaves no mail unread, but the list keeps its length: a mail
  // that has been emptied is marked and not removed.
  EXPECT_EQ(Work().serverSaveData->freeGameMoney, coins + 5);
  EXPECT_EQ(Work().serverSaveData->mailList.size(), mails);
  EXPECT_EQ(Work().badge->GetNumUnreadMails(), 0);
  Wait(60);
  GoBack();
  ExpectHomeIsFree();
  const int32_t earned = Work().serverSaveData->home->point;
  EXPECT_GT(earned, points);

  // What was won stays so.
  Return();
  EXPECT_EQ(Work().serverSaveData->mailList.size(), mails) << "and what it gives is not lost";
  EXPECT_EQ(Work().serverSaveData->home->point, earned);
  EXPECT_EQ(Work().serverSaveData->battle->gameID, -1);
  EXPECT_GT((*Work().serverSaveData->stageDictionary.Find(stageID)->Find(Define::DifficultyLevel::Lv1))->firstClearDate, 0);
}

TEST_F(JourneyTest, WhoeverGivesUpAMatchLeavesItWhateverFails) {
  Screens().home->OpenScene(Home::Scene::Story, HARBOUR);
  Await("the harbour", IsMap);
  Wait(30);
  PlayLatestStage();
  // The question for the time waits until the match is over, and whoever gives it up gives up all that wait behind it.
  world->SetPaused(true), world->SetPaused(false);
  // Giving up sends something to the backend. The wait below breaks off the first connection it
  // sees, to show that the player gets back to the map without an answer.
  Playing().game->Retire();
  bool givenUp = false;
  Await("the map", [&] {
    // The flag lets this happen once. Cancelling again and again would also stop what the map
    // needs later.
    if (!givenUp && Work().network->IsConnecting()) Work().network->CancelConnect(), givenUp = true;
    return IsMap();
  });
  // Without this check the test would pass even if no connection had ever been open to be broken
  // off.
  EXPECT_TRUE(givenUp);
  EXPECT_EQ(Work().serverSaveData->battle->gameID, -1);
  Wait(60);
  GoHome();
}

TEST_F(JourneyTest, AnEventLendsACharacterToWhoeverComes) {
  constexpr int32_t EVENT = 285010100, GUEST = 100001600;
  Screens().home->OpenScene(Home::Scene::Story, EVENT, true);
  // The area's ID is compared as well, because a map of another place would satisfy the remaining
  // conditions.
  Await("the event's map", [] { return Screens().map != nullptr && Screens().map->GetAreaID() == EVENT && !Screens().map->IsBusy() && Screens().map->GetMapSelect()->CanMenuTouch(); });
  // The guest must be there on arrival, without a press. The assertion guards the next line, which
  // reads from him.
  ASSERT_NE(Work().serverSaveData->GetCharacterEntity(GUEST), nullptr);
  EXPECT_EQ(Work().serverSaveData->GetCharacterEntity(GUEST)->provisionalContractEventID, 400030100);
  Wait(60);
  Press("MapInfo", "button_provisional_contract");
  // The contract is a child menu of the map's selection, so the number of children tells when it
  // has come and, further down, when it has gone.
  Await("the contract",
        [] { return Screens().map->GetMapSelect()->GetNumChildMenus() > 0 && Work().footer->IsOpened(Footer::Button::Back); });
  Wait(60);
  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
  Await("the event's map",
        [] { return Screens().map->GetMapSelect()->GetNumChildMenus() == 0 && Work().homeFooter->IsOpened(); });
  Wait(60);
  GoHome();
}

TEST_F(JourneyTest, ABoxOnTheMapOpensForGoodAndPlacesFollowEachOther) {
  constexpr int32_t BOX = 290070109, BOOK = 360500021;
  Screens().home->OpenScene(Home::Scene::Story, HARBOUR);
  Await("the harbour", IsMap);
  // A reference into the player's own data, so the dates set below count for the game at once.
  StageEntity& box = *StageEntity::Find(*Data::GetStageInfo(BOX, Define::DifficultyLevel::Lv1));
  box.releaseDate = box.unlockDate = 1;
  MapSelect* place = Screens().map->GetMapSelect();
  // The board has drawn the box as it was before. It must be brought up to date after the dates
  // change, and the camera moved there, before a finger can open it.
  place->board()->UpdateStage(false);
  place->MoveCamera(BOX);
  Wait(60);
  // Counted just before the touch: the box holds two of these, and they must be owned as soon as
  // its contents are shown, before "OK" is pressed.
  const int32_t books = Reward::GetNumPossessions(BOOK);
  TapStage(BOX);
  Await("what was in the box", [&] { return place->child() != nullptr && place->child()->IsOpened(); });
  EXPECT_EQ(Reward::GetNumPossessions(BOOK), books + 2);
  place->child()->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_ok");
  Await("the harbour", [&] { return place->child() == nullptr; });
  // The box has to look open on the board as well, without the map being loaded again.
  EXPECT_EQ(place->board()->GetStageSprite(BOX)->status(), MapBoardStageBase::Status::Open);
  EXPECT_FALSE(Work().overMenuSprite->IsShown());

  // The next place comes behind the map's own curtain.
  Wait(30);
  // The reference turns null when the old place goes. The plain pointer beside it is still used to
  // press the two buttons, but no longer after the change has been awaited.
  const engine::Ref<MapSelect> left = place;
  place->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_area");
  Await("the list of places", [&] { return place->child() != nullptr && place->child()->IsOpened(); });
  place->child()->GetMenuSprites(1).front()->SetButtonStatus(ButtonStatus::Decided, "button_area");
  Await("the next place", [&] { return left == nullptr && IsMap() && Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None; });
  EXPECT_FALSE(Work().overMenuSprite->IsShown());
  EXPECT_TRUE(Work().header->IsOpened() && Work().homeFooter->IsOpened());
}

TEST_F(JourneyTest, AStageBringsSomebodyAndCanBePlayedAgainForItsPrice) {
  Screens().home->OpenScene(Home::Scene::Story, HARBOUR);
  Await("the harbour", IsMap);
  Wait(30);
  PlayLatestStage();
  constexpr int32_t ISOLDE = 100002200;
  // The stage is changed for the running match, so this has to stand after the match has begun and
  // before it is won. A probability of 100 takes chance out of the test.
  StageInfo& stage = *Work().gameInfo->stageInfo();
  stage.getCharacterID = ISOLDE;
  stage.getCharacterProbability = 100;
  stage.numLimitGetCharacters = 1;
  WinMatch();
  // The pages differ by phase: the new character wants a touch, a rise in level the retry button,
  // the rest the centre button. The wait ends only if the character has really been shown on the
  // way.
  Await("the question for another match", [this, introduced = false]() mutable {
    const int32_t phase = Playing().result->GetPhase();
    if (phase == GameResult::PHASE_CHARACTER_GET) {
      introduced = true;
      Tap(320, 500);
    } else {
      Work().footer->ChangeButtonStatusToDecided(phase == GameResult::PHASE_LEVELUP ? Footer::Button::Retry
                                                                                    : Footer::Button::Center);
    }
    return introduced && phase == GameResult::PHASE_CONFIRM_RETRY;
  });
  EXPECT_NE(Work().serverSaveData->GetCharacterEntity(ISOLDE), nullptr);
  // Taken after the first match is paid for, so the check below sees the price of the second one
  // alone.
  const int32_t stamina = Work().serverSaveData->home->stamina();
  // The reference would be null if the place were torn down between the matches. The comparison
  // after the second start asks for the very same object, not for a similar one.
  const engine::Ref<Place> place = Playing().place;
  Await("the stage", [] { return Work().footer->IsOpened(Footer::Button::Play); });
  // Somebody's card has found too few points.
  Work().main->Signal(Define::SIGNAL_SHORTAGE_POINT);
  Await("the shop", [] { return Screens().interruptShop != nullptr && Screens().interruptShop->CanMenuTouch(); });
  Wait(30);
  GoBack();
  Await("the stage again", [] {
    return Screens().interruptShop == nullptr && Work().footer->IsOpened(Footer::Button::Play) &&
           Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play);
  });
  Await("the second match", [] { return Playing().result == nullptr && IsPlayingMatch(); });
  EXPECT_TRUE(place && place == Playing().place && place->GetPlaceModel()->IsShown()) << "the harbour is still there";
  EXPECT_EQ(Work().serverSaveData->home->stamina(), stamina - Work().gameInfo->cost);
  WinMatch();
  LeaveResultForMap();
}

// ---- Stadiums and events ----

TEST_F(JourneyTest, TheStadiumLeadsFromMatchToMatchAndBack) {
  Work().localSaveData->config.playStyleConfirmed = true;
  Screens().home->OpenScene(Home::Scene::Multi);
  const auto isStadium = [] {
    return Screens().home && Screens().stadiumBattle && !Screens().stadiumBattle->IsBusy() && !Work().tips &&
           Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None && Work().wipe->GetPlayMode() == Wipe::PlayMode::None;
  };
  // A first visit brings a lesson, which is tapped away while it runs. The stadium counts as
  // reached only when both wipes have ended and no tips are left.
  Await("the stadium", [&] {
    if (Screens().stadiumBattle && Screens().tutorialPlayer && Screens().tutorialPlayer->IsPlaying()) Tap(320, 500);
    return isStadium();
  });
  Wait(30);
  // Two matches are to be played in a row.
  Reward::Add(RewardRoute::Debug, Define::ITEM_ID_STAMINA, 20);
  Tap(320, 650);
  Await("the stadium's panel", [] {
    const Menu* detail = Screens().stadiumBattle->detail();
    if (detail == nullptr || !detail->IsOpened()) return false;
    // Set before the press, since the match takes over the number when it starts. One restart
    // makes two matches in all.
    Work().gameInfo->autoRestartCount = 1;
    return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play);
  });
  // The count runs 1, then 0. The first match starts with one restart left, the second with none,
  // so comparing the number keeps the first match from being taken for the second.
  for (int32_t left = 1; left >= 0; --left) {
    Await("a match with " + std::to_string(left) + " left", [left] {
      if (Playing().result != nullptr) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      return Playing().result == nullptr && IsPlayingMatch() && Work().gameInfo->autoRestartCount == left;
    });
    WinMatch();
  }
  // Two victories lead to a higher class.
  Await("the stadium after two victories", [&, tick = 0]() mutable {
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    if (++tick % 40 == 0) Answer("Dialog", "button_ok");
    return isStadium();
  });
  Wait(30);
  // A ticket wins without a match, and its pages lead back to where it was used.
  const auto isDetail = [] {
    const Menu* detail = Screens().stadiumBattle->detail();
    return detail != nullptr && detail->IsOpened() && detail->GetNumChildMenus() == 0;
  };
  Reward::Add(RewardRoute::Debug, Define::ITEM_ID_UNEARNED_WIN_TICKET, 1);
  Tap(320, 650);
  Await("the stadium's panel", isDetail);
  Wait(30);
  Screens().stadiumBattle->detail()->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_skip");
  Await("the question for the ticket", [&] { return !isDetail(); });
  Wait(30);
  Press("Dialog", "button_yes");
  Await("the stadium's panel without the ticket", [&] {
    // Only whoever can touch the screen gets on.
    if (Work().footer->CanMenuTouch()) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    // Both are needed: the panel could be seen before the ticket is used up, and the ticket is
    // gone while the pages of the victory still show.
    return Reward::GetNumPossessions(Define::ITEM_ID_UNEARNED_WIN_TICKET) == 0 && isDetail();
  });
  Wait(30);
  GoHome();
  ExpectHomeIsFree();
}

TEST_F(JourneyTest, HomesListOfEventsLeadsToTheTrainingGround) {
  // No match is played here. Entry 0 leads to a screen of its own and not to a board with a table,
  // so the common helper for events is not used.
  ChooseEvent(0);
  Await("the training ground", [] { return Screens().trainingGround != nullptr && !Screens().trainingGround->IsBusy(); });
  Wait(60);
  GoHome();
  ExpectHomeIsFree();
}

TEST_F(JourneyTest, AMatchOfTheLeagueCounts) {
  // The cast gives the pointer the common type of all event boards, through which the helper reads
  // menus, ranking and busy state.
  WinMatchOfEvent(
      1, [] { return static_cast<EventBoard*>(Screens().rankingBattle); }, [this](MenuSprite& board) { PlayFirst(board); });
}

TEST_F(JourneyTest, AScoreAttackCounts) {
  WinMatchOfEvent(2, [] { return static_cast<EventBoard*>(Screens().scoreAttack); }, [this](MenuSprite& board) {
    // A level has to be entered first.
    PlayFirst(board);
    // The level is entered with a ticket, so after the stage two more questions stand before the
    // match: the first asks whether to go on, the second which ticket to use.
    Press("Dialog", "button_yes");
    Press("RankingTicketDialog", "button_item_a");
  });
  // Nobody gives up his place for another level that he has no ticket for.
  const ScoreAttackEntity& event = *Work().scoreAttackEntity;
  // Kept as a number, because the event is held by reference and would show a changed level at
  // once.
  const int32_t joined = event.participatedRankingID;
  // With nothing left to pay with, asking for the second level must lead to the shop. The place in
  // the first level has to be the same afterwards.
  Work().serverSaveData->rankingDictionary[joined]->SetStamina(0, true);
  PlayFirst(*Screens().scoreAttack->GetMenuSprites().front(), "button_battle_1");
  Press("Dialog", "button_yes");
  Await("the event's shop", [] { return Screens().interruptShop != nullptr; });
  EXPECT_EQ(event.participatedRankingID, joined);
}

TEST_F(JourneyTest, AMatchForTheCrestCounts) {
  WinMatchOfEvent(3, [] { return static_cast<EventBoard*>(Screens().rivalcrest); }, [this](MenuSprite& board) {
    board.SetButtonStatus(ButtonStatus::Decided, "button_entry");
    // Entering shows the field on the same board, and its play button can be used only then. There
    // is no stage panel on this way, so PlayFirst() is not used.
    Await("the field of the crest", [&] { return board.IsShown("field"); });
    board.SetButtonStatus(ButtonStatus::Decided, "button_play");
  });
}

TEST_F(JourneyTest, AMatchOfTheDaysCupCountsAndIsUsedUp) {
  WinMatchOfEvent(
      5, [] { return static_cast<EventBoard*>(Screens().miniConvention); },
      [](MenuSprite& board) { board.SetButtonStatus(ButtonStatus::Decided, "button_play"); });
  // One match has been played, and the record must say exactly one, read under the ID of this
  // cup's ranking.
  EXPECT_EQ(RecordManager::GetRankingRecord(Screens().miniConvention->ranking()->ID).numRankingMatchPlayesTotal(), 1);
}

// ---- The shop and the draws ----

TEST_F(JourneyTest, WhatWasBoughtAndDrawnIsThereAfterAKill) {
  // The reference serves until the launch near the end. After that the data are asked for through
  // Work() again.
  const ServerSaveData& player = *Work().serverSaveData;
  const int32_t coins = player.freeGameMoney;
  // The ten draws further down cost 45 coins, so a newcomer with fewer could not finish this
  // journey.
  ASSERT_GE(coins, 45);

  // A purchase is paid and kept at once; who cannot pay gets nothing.
  namespace Requests = Network::Connector;
  constexpr int32_t TRAINING_PLAN = 360500012, STAMINA = 20010001, SCOUTS_ROUND = 1100011;
  // A purchase needs an item from the shop's answer, so the list is fetched first and its response
  // is kept for all that follows.
  const auto list = Work().network->RequestToServer(Network::MakeRequest<Requests::ShopItemGet>(Define::SHOP_ID_VELQUINMART),
                                                    Network::IconType::None, false);
  Await("the list of goods", [&list] { return list->IsSuccess(); });
  const auto buy = [&](int32_t shopItemID, int32_t num) {
    const auto purchase = Work().network->RequestToServer(
        Network::MakeRequest<Requests::ShopItemPurchase>(Define::SHOP_ID_VELQUINMART, list->response.Find(shopItemID), num,
                                                         Define::MoneyType::None),
        Network::IconType::None, false);
    // A refusal is an expected outcome here, so the wait ends with either answer and the result
    // tells which it was.
    StepUntil([&] { return purchase->IsSuccess() || purchase->GetFailure() != nullptr; });
    return purchase->IsSuccess();
  };
  // Two go through and leave 2000 points; five more are refused, and the points stay at 2000. The
  // refusal also opens a dialog, which is closed below before home is used again.
  EXPECT_TRUE(buy(20010004, 2));
  EXPECT_EQ(player.home->point, 2000);
  EXPECT_EQ(Reward::GetNumPossessions(TRAINING_PLAN), 2);
  EXPECT_FALSE(buy(20010004, 5));
  EXPECT_EQ(player.home->point, 2000);
  ASSERT_NE(list->response.Find(STAMINA), nullptr) << "what costs coins is sold by the backend";
  Press("NetworkOKDialog", "button_ok");

  // One free turn of the wheel, whose prize comes by mail.
  const size_t mails = player.mailList.size();
  // The prize goes into the mail list and not straight to the player, so the list must be longer
  // by one, and the free turn used up, even after the kill.
  Screens().home->CallFunction(Home::Function::ChanceGame);
  Await("the wheel", [] { return Work().footer->IsOpened(Footer::Button::Play); });
  Wait(60);
  ASSERT_TRUE(Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play));
  Press("ItemGetDialog", "button_ok");
  GoBack();
  Await("home", [] { return !Screens().home->IsSubMenuRunning(); });
  EXPECT_EQ(player.mailList.size(), mails + 1);

  Screens().home->OpenGacha(SCOUTS_ROUND, false);
  Await("the draws", [] { return Screens().gacha && Screens().gacha->IsOpened() && !Work().homeWipe->IsPlaying(); });
  // Whoever stands in the window shows his special move, and comes back.
  Wait(60);
  PressButton("button_movie");
  Await("the special move", IsFilm);
  Wait(20);
  Tap(320, 500);
  // The field of the special move has to be cleared and the cover gone before the draws can be
  // used again.
  Await("the draws", [] { return Playing().field == nullptr && !IsFilm() && !Screens().gacha->IsBusy(); });
  // The way back leads past the other gachas. Without a choice among them this one is back.
  GoBack();
  Await("the other draws", [] { return Work().homeFooter->IsShopMenuOpened(); });
  Wait(30);
  Work().homeFooter->CloseShopMenu();
  // The home footer must have made way for the one of the draws, or the touch on the price would
  // meet the wrong buttons.
  Await("the first draws", [] { return Work().footer->IsOpened(Footer::Button::Back) && !Work().homeFooter->IsOpened(); });
  // Ten for coins, and yes.
  Wait(60);
  Tap(480, 227);
  Wait(60);
  Tap(320, 584);
  // The price is taken before the ball is kicked. With 60 coins, say, 15 are left at this point.
  Await("the price of ten", [&] { return player.freeGameMoney == coins - 45; });
  // Counted after payment but before the boxes open. The same number is expected after the kill,
  // so the drawn characters must have joined the player together with the price.
  const size_t characters = player.characterDictionary.size();
  KickBall();
  Await("the end of the kick", [] { return Screens().gacha->GetClipDirector() == nullptr; });
  // All boxes at once. The way on opens when they have told all that they bring.
  PressFooter(Footer::Button::Center, "the boxes");
  // The same button serves twice, first to open the boxes and then to go on. Seeing it blocked in
  // between keeps the second press from being taken for the first.
  Await("what is in them", [] { return Work().footer->IsButtonInvalidated(Footer::Button::Center); });
  PressFooter(Footer::Button::Center, "the way on");
  Await("the end of the draw", [] { return !Screens().gacha->IsBusy(); });

  Return();
  EXPECT_EQ(Work().serverSaveData->characterDictionary.size(), characters);
  EXPECT_EQ(Work().serverSaveData->freeGameMoney, coins - 45);
  EXPECT_EQ(Work().serverSaveData->home->point, 2000);
  EXPECT_EQ(Work().serverSaveData->mailList.size(), mails + 1);
  const auto& turns = Work().serverSaveData->chanceGameDictionary;
  // The dictionary is tested for being empty first, since its first entry is read next.
  EXPECT_TRUE(!turns.empty() && !(*turns.begin()).second->CanFree());
  EXPECT_EQ(RecordManager::GetDailyMissionRecord().numShopPurchases, 1) << "what was refused does not count";
  // This record counts pieces and not purchases: one purchase of two plans makes two, while the
  // daily record above makes it one.
  EXPECT_EQ(RecordManager::GetCountUpRecord(RecordManager::CountUpRecordType::NumPurchaseStrengtheningMaterial).count, 2);
}

TEST_F(JourneyTest, ADeviceThatHasFilledUpIsToldOfAndGoesOnWithRoom) {
  Launch();
  ReachTitle();
  // Storage shrinks only after the title has been reached, so the shortage is found by the start
  // that the touch sets off.
  engine::Device::Current().freeStorage = 40;
  Tap(320, 500);
  Await("the warning", [] { return Phase() == Main::PHASE_LOW_STORAGE; });
  Press("SystemOKDialog", "button_ok");
  // Room is made only after the warning has been answered, so the warning is seen with the device
  // full. The game then begins again from its first phase.
  engine::Device::Current().freeStorage = 1000;
  Await("a new start", [] { return Phase() == Main::PHASE_BOOT; });
  ReachTitle();
  Tap(320, 500);
  // It fills up again while the game gets ready.
  Await("the tips", [] { return Work().tips && Work().tips->IsOpened(); });
  // This time the shortage comes behind the tips, when the start is already under way, and it must
  // be noticed there too.
  engine::Device::Current().freeStorage = 40;
  // The first answer changes nothing, as the device is still full, so the question has to come
  // again. Room is made only after the second answer, and then the same start must reach home.
  Press("Dialog", "button_ok");
  Wait(60);
  Press("Dialog", "button_ok");
  engine::Device::Current().freeStorage = 1000;
  Await("home", [] { return Phase() == Main::PHASE_HOME; });
}
