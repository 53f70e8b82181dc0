// The game from its first picture on, as a new player meets it.
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Device.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "framework/BuildTime.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "match/play/Game.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/LocalSaveData.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/records/RecordManager.h"
#include "repository/PlayerData.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "screens/character/CharacterRankup.h"
#include "screens/diorama/Diorama.h"
#include "scenes/Newcomer.h"
#include "screens/convention/MiniConvention.h"
#include "screens/gacha/Gacha.h"
#include "screens/gacha/GachaClip.h"
#include "screens/growth/CharacterStrengthening.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/league/RankingBattle.h"
#include "screens/map/Map.h"
#include "screens/map/MapSelect.h"
#include "screens/profile/CharacterProfile.h"
#include "screens/result/GameResult.h"
#include "screens/rivalcrest/RivalcrestBase.h"
#include "screens/missions/MissionWays.h"
#include "screens/scoreattack/ScoreAttack.h"
#include "screens/shop/Shop.h"
#include "screens/startup/InitialSetup.h"
#include "screens/stage/StageDetail.h"
#include "screens/stadium/StadiumBattle.h"
#include "screens/stadium/StadiumDetail.h"
#include "screens/startup/Main.h"
#include "screens/title/Title.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamEdit.h"
#include "screens/training/TrainingGround.h"
#include "script/story/StoryPlayer.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

class StartTest : public testing::Test, protected Newcomer {
 protected:
  StartTest() { Launch(); }
  /// Whatever a player does: each layout has the parts that are spoken to.
  void TearDown() override {
    End();
    for (const std::string& part : missingParts) ADD_FAILURE() << "no such part in " << part;
  }

  /// Nothing is left of what was opened at home, and all of it can be opened again.
  void ExpectHomeIsFree() {
    const Home& home = *Work().home;
    EXPECT_TRUE(StepUntil([&home] { return home.CanBackKeyReaction() && home.IsOpened(Home::GROUP_HOME_MENU); }, 300));
    EXPECT_FALSE(Work().overMenuSprite->IsShown());
    EXPECT_TRUE(Work().homeFooter->GetMenuSprites(HomeFooter::GROUP_MAIN).front()->IsButtonEnabled("button_3"));
    EXPECT_TRUE(home.GetMenuSprites(Home::GROUP_HOME_MENU)[Home::SPRITE_MENU_R_SIDE]->IsButtonEnabled("button_submenu"));
  }
  /// The menu of all functions, the settings behind it, and the question before the title.
  void VisitFunctions() {
    ExpectHomeIsFree();
    Home& home = *Work().home;
    home.GetMenuSprites(Home::GROUP_HOME_MENU)[Home::SPRITE_MENU_R_SIDE]->SetButtonStatus(ButtonStatus::Decided, "button_submenu");
    Press("OtherMenu", "button_box_setting");
    ASSERT_TRUE(StepUntil([&home] { return home.IsSubMenuRunning() && Work().footer->IsOpened(Footer::Button::Back); }));
    for (int i = 0; i < 30; ++i) world->Step(1, 1);
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
    ASSERT_TRUE(StepUntil([&home] { return !home.IsSubMenuRunning(); }));
    // Another sticker for the card, and another name. On the way out both are kept.
    Press("OtherMenu", "button_box_profile");
    const std::shared_ptr<ProfileEntity> profile = Work().serverSaveData->profile;
    const int32_t sticker = profile->selectedStickerID;
    ASSERT_TRUE(StepUntil([&home] { return home.IsSubMenuRunning() && Work().footer->IsOpened(Footer::Button::Custom); }));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Custom, "button_1"); }));
    world->Step(30, 30);
    const auto choose = [this](std::string_view layout, std::string_view button) {
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && sprite->GetFileName() == layout) {
          sprite->SetButtonStatus(ButtonStatus::Decided, button);
          break;
        }
      world->Step(30, 30);
    };
    choose("MenuPrefabs/Subs/sub_profile_sticker_list", "button_tab_character");
    choose("MenuPrefabs/Systems/child_scroll_profile_0", "button_0");
    ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Custom, "button_2"); }));
    // A name without letters is none.
    const std::string name = profile->name.value();
    engine::Device::Current().typed = "  ";
    Press("UserNameInput", "button_user_name");
    world->Step(30, 30);
    Press("UserNameInput", "button_ok");
    world->Step(30, 30);
    EXPECT_EQ(profile->name.value(), name);
    engine::Device::Current().typed = "Lantern";
    Press("UserNameInput", "button_user_name");
    world->Step(30, 30);
    Press("UserNameInput", "button_ok");
    ASSERT_TRUE(StepUntil([&] { return profile->name.value() == "Lantern"; }));
    EXPECT_NE(profile->selectedStickerID, sticker);
    ASSERT_TRUE(StepUntil([] { return std::ranges::none_of(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->GetName() == "UserNameInput"; }); }));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); }));
    ASSERT_TRUE(StepUntil([&home] { return !home.IsSubMenuRunning(); }));
    Press("OtherMenu", "button_close");
    ExpectHomeIsFree();
    // The player arranges home itself, and comes back to it.
    home.CallFunction(Home::Function::DioramaArrange);
    ASSERT_TRUE(StepUntil([] { return Work().diorama->GetMode() == Diorama::Mode::DioramaMenu && Work().diorama->IsOpened(); }));
    for (int i = 0; i < 30; ++i) world->Step(1, 1);
    // Nothing lies over the way out of a photo. The phone asks first, once.
    constexpr int32_t GROUP_PHOTO = 1;
    Work().diorama->GetMenuSprites(GROUP_PHOTO).front()->SetButtonStatus(ButtonStatus::Decided, "button_photo");
    ASSERT_TRUE(StepUntil([] {
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && sprite->GetName() == "Dialog" && sprite->IsShown()) sprite->SetButtonStatus(ButtonStatus::Decided, "button_ok");
      return Work().footer->IsOpened(Footer::Button::Center);
    }));
    for (int i = 0; i < 60; ++i) world->Step(1, 1);
    Tap(320, 62);
    ASSERT_TRUE(StepUntil([] { return Work().footer->IsOpened(Footer::Button::Close) && Work().footer->IsClosed(+Footer::Button::Center); }));
    for (int i = 0; i < 30; ++i) world->Step(1, 1);
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close);
    ExpectHomeIsFree();
    home.CallFunction(Home::Function::Quit);
    Press("Dialog", "button_no");
    ExpectHomeIsFree();
    // Whoever asks for a scene has covered the screen already.
    Menu::DisableMenuTouch();
    home.OpenScene(Home::Scene::MailBox);
    ExpectHomeIsFree();
  }
  /// The guide names a step, and leads to where it is done.
  template <class F>
  void FollowGuide(std::string_view field, F arrived) {
    Work().home->GetMenuSprites(Home::GROUP_HOME_MENU)[Home::SPRITE_MENU_L_SIDE]->SetButtonStatus(ButtonStatus::Decided, "button_beginner");
    const auto board = [] {
      const auto found = std::ranges::find_if(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->GetFileName() == "MenuPrefabs/Subs/sub_beginner_board"; });
      return found != Work().menuSpriteList.end() ? found->get() : nullptr;
    };
    // What was done on the way here is paid first.
    ASSERT_TRUE(StepUntil([&, tick = 0]() mutable {
      if (++tick % 40 == 0)
        for (const auto& sprite : Work().menuSpriteList)
          if (sprite && sprite->IsShown() && sprite->GetName() == "ItemGetDialog") sprite->SetButtonStatus(ButtonStatus::Decided, "button_ok");
      return board() != nullptr && board()->IsButtonEnabled(field) && Work().footer->IsOpened(Footer::Button::Back);
    }));
    world->Step(60, 60);
    board()->SetButtonStatus(ButtonStatus::Decided, field);
    ASSERT_TRUE(StepUntil([] { return Work().footer->IsOpened(Footer::Button::Center) && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center); }));
    ASSERT_TRUE(StepUntil(arrived)) << field;
    world->Step(60, 60);
  }
  /// A touch on him in the team scene, then on "Train" above him. On the way back the team is there again.
  void TrainTheFirstMember() {
    Tap(85, 920);
    world->Step(20, 20);
    Tap(86, 997);
    ASSERT_TRUE(StepUntil([] { return Work().characterStrengthening != nullptr && Work().characterStrengthening->IsOpened(); }, 400));
    world->Step(60, 60);
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
    ASSERT_TRUE(StepUntil([] { return !Work().home->IsSubMenuRunning() && Work().teamEdit->CanMenuTouch(); }, 400));
    EXPECT_EQ(Work().teamEdit->GetTransition(), TeamEdit::Transition::None);
    world->Step(60, 60);
  }
  /// From the team to somebody's training, from there to his rank, to the shop for what that takes, and all the way back.
  void VisitGrowth() {
    const auto isReady = [](const SubScreen* screen) { return screen != nullptr && screen->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Back); };
    // Whoever it is, his next rank costs more than that.
    const int32_t points = Work().serverSaveData->home->point;
    Work().serverSaveData->home->point = 0;
    Work().home->CallGrowth(Home::Function::Strengthen, Work().serverSaveData->characterDictionary.begin()->first);
    ASSERT_TRUE(StepUntil([&] { return isReady(Work().characterStrengthening); }));
    Work().characterStrengthening->OnButtonDecidedEnd("button_tab_4", 0, 0);
    ASSERT_TRUE(StepUntil([&] { return isReady(Work().characterRankup); }));
    Work().characterRankup->OnButtonDecidedEnd("button_condition_2", 0, 0);
    Press("Dialog", "button_yes");
    ASSERT_TRUE(StepUntil([&] { return isReady(Work().interruptShop); }));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); }));
    ASSERT_TRUE(StepUntil([&] { return Work().interruptShop == nullptr && isReady(Work().characterRankup); }));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); }));
    ASSERT_TRUE(StepUntil([] { return Work().characterRankup == nullptr && !Work().home->IsSubMenuRunning() && Work().teamEdit->CanMenuTouch(); }));
    Work().serverSaveData->home->point = points;
  }
  /// On whatever screen it is, once it can be touched.
  void PressButton(std::string_view button) {
    MenuSprite* found = nullptr;
    ASSERT_TRUE(StepUntil([&] {
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && sprite->IsShown() && sprite->IsButtonEnabled(button)) found = sprite;
      return found != nullptr;
    })) << button;
    world->Step(30, 30);
    found->SetButtonStatus(ButtonStatus::Decided, button);
  }
  /// Somebody at home: who he is, with whom he has a bond, by a tab to his rank, and back by the way he came.
  void VisitFigureAtHome() {
    const int32_t member = Work().serverSaveData->teamDictionary[0]->memberIDs[0];
    const auto isProfile = [] { return Work().characterProfile != nullptr && Work().characterProfile->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Talk); };
    const auto back = [] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); };
    Work().home->CallFunction(Home::Function::CharacterProfile, member);
    ASSERT_TRUE(StepUntil(isProfile));
    world->Step(30, 30);
    for (const std::string_view button : {"button_kizuna", "button_character_0", "button_close"}) PressButton(button);
    world->Step(60, 60);
    PressButton("button_tab_4");
    ASSERT_TRUE(StepUntil([] { return Work().characterRankup != nullptr && Work().characterRankup->CanMenuTouch(); }));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil(back));
    ASSERT_TRUE(StepUntil(isProfile));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil(back));
    ASSERT_TRUE(StepUntil([] { return !Work().home->IsSubMenuRunning() && Work().homeFooter->IsOpened(); }));
    world->Step(30, 30);
  }
  /// Who somebody of the team is: the figure from all sides, then his rank, and back.
  void VisitProfile() {
    const auto press = [](Footer::Button button) { return Work().footer->ChangeButtonStatusToDecided(button); };
    const auto isReady = [] { return Work().characterProfile != nullptr && Work().characterProfile->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Talk); };
    Work().teamEdit->GoTo(TeamEdit::Transition::Profile);
    ASSERT_TRUE(StepUntil(isReady));
    Work().characterProfile->OnButtonDecidedEnd("button_figure", 0, 0);
    ASSERT_TRUE(StepUntil([] { return Work().footer->IsOpened(Footer::Button::Reset) && Work().cameras[Define::CAMERA_FIGURE_VIEW]->IsShown(); }));
    world->Step(60, 60);
    ASSERT_TRUE(StepUntil([&] { return press(Footer::Button::Back); }));
    ASSERT_TRUE(StepUntil(isReady));
    world->Step(30, 30);
    // A special move takes the whole screen. A touch ends it.
    Work().characterProfile->OnButtonDecidedEnd("button_play_0", 0, 0);
    ASSERT_TRUE(StepUntil([] { return !Work().footer->IsShown(); }));
    world->Step(20, 20);
    Tap(320, 500);
    ASSERT_TRUE(StepUntil([&] { return Work().field == nullptr && Work().footer->IsShown() && isReady(); }));
    world->Step(30, 30);
    Work().characterProfile->OnButtonDecidedEnd("button_evolution", 0, 0);
    ASSERT_TRUE(StepUntil([] { return Work().characterRankup != nullptr && Work().characterRankup->CanMenuTouch(); }));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil([&] { return press(Footer::Button::Back); }));
    ASSERT_TRUE(StepUntil([&] { return Work().characterRankup == nullptr && isReady(); }));
    world->Step(30, 30);
    ASSERT_TRUE(StepUntil([&] { return press(Footer::Button::Back); }));
    ASSERT_TRUE(StepUntil([] { return Work().characterProfile == nullptr && Work().teamEdit->CanMenuTouch() && Work().homeFooter->IsOpened(); }));
    world->Step(30, 30);
  }
  static bool IsKickAwaited() {
    const GachaClipDirector* clip = Work().gacha ? Work().gacha->GetClipDirector() : nullptr;
    const auto* player = clip != nullptr ? static_cast<const GachaClipPlayer*>(clip->GetClipPlayer()) : nullptr;
    return player != nullptr && player->IsKickAwaited();
  }
  /// Into the boxes of a draw.
  void KickBall() {
    ASSERT_TRUE(StepUntil(IsKickAwaited));
    Tap(320, 230);
  }
  bool IsPlayingMatch() const { return Work().game && Work().game->GetPhase() == Game::PHASE_PLAY; }
  /// One thing that a new player would do now.
  void FollowLesson() {
    using TUTORIAL::TYPE;
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite && sprite->GetName() == "Dialog" && sprite->IsShown()) sprite->SetButtonStatus(ButtonStatus::Decided, "button_yes");
    if (Phase() == Main::PHASE_TITLE && Work().title && Work().title->IsOpened(1)) Tap(320, 500);
    if (IsPlayingMatch()) return Work().game->TransitionToGameClear();
    if (Work().footer)
      for (const Footer::Button button : {Footer::Button::Center, Footer::Button::Play}) Work().footer->ChangeButtonStatusToDecided(button);
    const Map* map = Work().map;
    if (map != nullptr && !map->IsBusy() && !TutorialPlayer::PlayedTutorial(TYPE::PLAYABLE) && map->GetMapSelect()->child() == nullptr) {
      const MapBoard& board = *map->GetMapSelect()->board();
      const int32_t stageID = StageProgress::GetLatestStageID(*Data::GetAreaInfo(map->GetAreaID()), Define::DifficultyLevel::Lv1);
      const engine::Vector3 square = board.GetCamera()->WorldToScreenPosition(board.GetPositionStage(stageID));
      return Tap(static_cast<int>(square.x), static_cast<int>(square.y));
    }
    // The button of the draw, the ball, then the boxes; elsewhere the next page.
    if (IsKickAwaited()) return Tap(320, 230);
    Work().gacha && !Work().gacha->IsBusy() ? Tap(320, 227) : Tap(320, 60);
  }
  /// On the phone's keyboard. It stands on a card then, and the pictures are asked for.
  void ChooseName(const std::string& name) {
    TypeName(name);
    EXPECT_FALSE(Work().footer->IsOpened(Footer::Button::Custom)) << "nothing can be changed yet";
    EXPECT_FALSE(Work().serverSaveData->profile->name.value().empty());
    LeaveCard();
  }

  /// Each frame builds one thing, so that menus and figures come one after the other.
  bool isPhoneSlow = false;

 private:
  void OnLaunched() override {
    if (isPhoneSlow) BuildTime::SetShare(0);
  }
};

}  // namespace

TEST_F(StartTest, ANewPlayerAgreesChoosesANameAndIsKnownFromThenOn) {
  ReachTitle();
  const int32_t playerID = Work().serverSaveData->playerID;
  Begin();
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_INTIAL_SET_UP; }));
  EXPECT_EQ(Work().serverSaveData->teamDictionary.size(), 10u);

  // Killed before the name is there: the rest is.
  Launch();
  ReachTitle();
  EXPECT_EQ(Work().serverSaveData->playerID, playerID);
  Tap(320, 500);
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_INTIAL_SET_UP; }));
  ChooseName("Nell<3 and more");
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_DATA_PREPARATION; }));
  EXPECT_EQ(Work().serverSaveData->profile->name.value(), "Nell＜3 a");

  Launch();
  ReachTitle();
  Tap(320, 500);
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_DATA_PREPARATION; }));
  EXPECT_EQ(Work().serverSaveData->profile->name.value(), "Nell＜3 a");
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_HOME; }));
  EXPECT_EQ(Work().serverSaveData->stampDictionary.size(), 8u);
  EXPECT_EQ(Work().serverSaveData->teamDictionary.size(), 10u);

  // From home into a match that waits for the player, and back.
  ASSERT_TRUE(ReachHome());
  VisitFunctions();
  FollowGuide("button_panel_4", [] { return Work().characterStrengthening != nullptr && Work().characterStrengthening->CanMenuTouch() && Work().footer->IsOpened(Footer::Button::Back); });
  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
  ExpectHomeIsFree();
  // A mission of today leads there as well.
  Work().home->CallFunction(Home::Function::Mission);
  ASSERT_TRUE(StepUntil([] { return Work().home->IsSubMenuRunning() && Work().footer->IsOpened(Footer::Button::Mission); }));
  world->Step(60, 60);
  const auto card = std::ranges::find_if(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->GetFileName() == "MenuPrefabs/Systems/child_scroll_mission"; });
  ASSERT_NE(card, Work().menuSpriteList.end());
  (*card)->SetButtonStatus(ButtonStatus::Decided, "button_card");
  Press("Dialog", "button_no");
  world->Step(60, 60);
  // Another leads to a shop, which lies over the missions.
  MissionInfo shopping;
  shopping.action = Define::TransitionDestination::Shop;
  MissionWays::Go(shopping);
  ASSERT_TRUE(StepUntil([] { return Work().interruptShop != nullptr && Work().interruptShop->IsOpened(); }));
  world->Step(60, 60);
  ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back) || Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close); }));
  ASSERT_TRUE(StepUntil([] { return Work().interruptShop == nullptr; }));
  world->Step(60, 60);
  ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); }));
  ExpectHomeIsFree();
  FollowGuide("button_panel_0", [] { return Work().map != nullptr && !Work().map->IsBusy() && !Work().tips && Work().wipe->GetPlayMode() == Wipe::PlayMode::None; });
  // An event lends a character to whoever comes.
  constexpr int32_t EVENT = 285010100, GUEST = 100001600;
  Work().home->OpenScene(Home::Scene::Story, EVENT, true);
  ASSERT_TRUE(StepUntil([] { return Work().map != nullptr && Work().map->GetAreaID() == EVENT && !Work().map->IsBusy() && Work().map->GetMapSelect()->CanMenuTouch(); }));
  ASSERT_NE(Work().serverSaveData->GetCharacterEntity(GUEST), nullptr);
  EXPECT_EQ(Work().serverSaveData->GetCharacterEntity(GUEST)->provisionalContractEventID, 400030100);
  world->Step(60, 60);
  Press("MapInfo", "button_provisional_contract");
  ASSERT_TRUE(StepUntil([] { return Work().map->GetMapSelect()->GetNumChildMenus() > 0 && Work().footer->IsOpened(Footer::Button::Back); }));
  world->Step(60, 60);
  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back);
  ASSERT_TRUE(StepUntil([] { return Work().map->GetMapSelect()->GetNumChildMenus() == 0 && Work().homeFooter->IsOpened(); }));
  world->Step(60, 60);
  Work().home->OpenScene(Home::Scene::Diorama);
  ASSERT_TRUE(ReachHome());
  Work().homeFooter->ChangeMainButtonStatusToDecided(HomeFooter::MainButton::Game);
  ASSERT_TRUE(StepUntil([] { return Work().homeFooter->IsOpened(HomeFooter::GROUP_GAME) && Work().homeFooter->CanMenuTouch(); }));
  const auto menu = Work().homeFooter->GetMenuSprites(HomeFooter::GROUP_GAME);
  menu.front()->SetButtonStatus(ButtonStatus::Decided, "button_game_story");
  ASSERT_TRUE(StepUntil([&menu] { return menu[HomeFooter::SPRITE_GAME_SERIES_1]->IsButtonEnabled("button_seriese_2") && Work().homeFooter->CanMenuTouch(); }));
  world->Step(30, 30);
  menu[HomeFooter::SPRITE_GAME_SERIES_1]->SetButtonStatus(ButtonStatus::Decided, "button_seriese_2");
  const auto isMap = [] {
    return Work().home && Work().home->GetCurrentScene() == Home::Scene::Story && Work().map && !Work().map->IsBusy() && !Work().tips &&
           Work().wipe->GetPlayMode() == Wipe::PlayMode::None;
  };
  ASSERT_TRUE(StepUntil(isMap));
  // By finger: nothing of home may still lie over the map.
  world->Step(30, 30);
  const auto isPlaying = [] { return Work().game && Work().game->GetPhase() == Game::PHASE_PLAY; };
  const auto playLatestStage = [&] {
    const MapBoard& board = *Work().map->GetMapSelect()->board();
    const int32_t stageID = StageProgress::GetLatestStageID(*Data::GetAreaInfo(Work().map->GetAreaID()), Define::DifficultyLevel::Lv1);
    const engine::Vector3 square = board.GetCamera()->WorldToScreenPosition(board.GetPositionStage(stageID));
    Tap(static_cast<int>(square.x), static_cast<int>(square.y));
    EXPECT_TRUE(StepUntil([] {
      const Menu* detail = Work().map->GetMapSelect()->child();
      return detail != nullptr && detail->IsOpened() && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play);
    }));
    // Before one of them there is a lesson.
    EXPECT_TRUE(StepUntil([&] {
      if (Work().game && Work().game->GetPhase() == Game::PHASE_TUTORIAL) Tap(320, 500);
      return isPlaying();
    }));
    return stageID;
  };
  const int32_t stageID = playLatestStage();
  ASSERT_TRUE(isPlaying());
  EXPECT_TRUE(Work().footer) << "half time ends with its button";
  EXPECT_FALSE(Work().wipe->IsPlaying());
  EXPECT_EQ(Work().wipe->GetLastPlayMode(), Wipe::PlayMode::FadeIn);

  // It stands still behind its pause.
  const auto* pause = Work().game->AddTask(MakeTask<StageDetailDialog>(stageID));
  ASSERT_TRUE(StepUntil([pause] { return pause->IsOpened() && Work().footer->IsOpened(Footer::Button::Close); }));
  EXPECT_TRUE(Work().game->IsPausing());
  ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close); }));
  ASSERT_TRUE(StepUntil([] { return !Work().game->IsPausing(); }));
  EXPECT_FALSE(Work().gameTimerStopped);

  // Killed in the middle of it, the match goes on.
  Work().game->AddScore();
  Work().recordManager->RecordScoreUpdated(*Work().gameInfo, -1, GameShootType::Normal, false);
  const int32_t goals = RecordManager::GetDailyMissionRecord().numScores;
  Work().game->SaveGameData();
  const std::array scores = {Match().side(GameTeam::Left).points.score(), Match().side(GameTeam::Right).points.score()};
  Launch();
  ReachTitle();
  Tap(320, 500);
  Press("Dialog", "button_yes");
  ASSERT_TRUE(StepUntil([] { return Work().game && Work().game->GetPhase() == Game::PHASE_PLAY; }));
  EXPECT_EQ(Work().wipe->GetPlayMode(), Wipe::PlayMode::None) << "it can be seen";
  EXPECT_EQ(Match().side(GameTeam::Left).points.score(), scores[0]);
  EXPECT_EQ(Match().side(GameTeam::Right).points.score(), scores[1]);
  EXPECT_EQ(RecordManager::GetDailyMissionRecord().numScores, goals) << "missions still know its goals";

  // The match is won: its result leads back, page by page.
  const size_t mails = Work().serverSaveData->mailList.size();
  const int32_t points = Work().serverSaveData->home->point;
  Work().game->TransitionToGameClear();
  ASSERT_TRUE(StepUntil([] { return Work().result != nullptr; }));
  ASSERT_TRUE(StepUntil([&] {
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    return isMap();
  })) << "the next match is chosen there";
  EXPECT_FALSE(Work().overMenuSprite->IsShown());
  world->Step(30, 30);
  Work().home->OpenScene(Home::Scene::Diorama);
  ASSERT_TRUE(ReachHome());

  // What waits in the present box is taken out of it.
  const int32_t coins = Work().serverSaveData->freeGameMoney;
  ASSERT_TRUE(StepUntil([] { return Work().badge->GetNumUnreadMails() > 0; }));
  ExpectHomeIsFree();
  Work().home->CallFunction(Home::Function::Mail);
  ASSERT_TRUE(StepUntil([] { return Work().header->GetTitle().ends_with("通）"); }));
  world->Step(30, 30);
  ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center); }));
  Press("Dialog", "button_yes");
  Press("ItemGetDialog", "button_ok");
  EXPECT_EQ(Work().serverSaveData->freeGameMoney, coins + 5);
  EXPECT_EQ(Work().serverSaveData->mailList.size(), mails + 1);
  EXPECT_EQ(Work().badge->GetNumUnreadMails(), 0);
  world->Step(60, 60);
  ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); }));
  ExpectHomeIsFree();
  const int32_t earned = Work().serverSaveData->home->point;
  EXPECT_GT(earned, points);

  // The team gets a name, of which the card keeps as much as it can show.
  const auto teamName = [] { return (*Work().serverSaveData->teamDictionary.Find(0))->teamName.value(); };
  Work().home->OpenScene(Home::Scene::Team);
  ASSERT_TRUE(StepUntil([] { return Work().teamEdit && !Work().teamEdit->IsBusy() && !Work().homeWipe->IsPlaying(); }));
  Work().playerTeamCard->ChangeDisplayMode(TeamCard::DisplayMode::Extend);
  world->Step(30, 30);
  engine::Device::Current().typed = "Lanterns of Selik";
  Work().playerTeamCard->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_team_name");
  ASSERT_TRUE(StepUntil([&teamName] { return teamName() == "Lanterns"; }));
  world->Step(60, 60);
  Work().playerTeamCard->ChangeDisplayMode(TeamCard::DisplayMode::Normal);
  world->Step(60, 60);
  TrainTheFirstMember();
  VisitProfile();
  VisitGrowth();
  // Before a match the way back leads there, also after the training.
  Work().interruptedStageID = 290000101;
  const engine::Ref<TeamEdit> before = Work().teamEdit;
  Work().home->OpenScene(Home::Scene::Team, -1, true, true);
  ASSERT_TRUE(StepUntil([&before] { return before == nullptr && Work().teamEdit && !Work().teamEdit->IsBusy() && !Work().homeWipe->IsPlaying(); }));
  world->Step(60, 60);
  TrainTheFirstMember();
  EXPECT_TRUE(Work().footer->IsOpened(Footer::Button::Back));
  Work().interruptedStageID = -1;
  Work().home->OpenScene(Home::Scene::Diorama);
  ASSERT_TRUE(ReachHome());
  VisitFigureAtHome();

  // What was won stays so, and what was spent, whoever sends the next request.
  Work().serverSaveData->home->SetStamina(3);
  world->Step(1, 1);
  const auto saved = Work().network->RequestToServer(Network::MakeRequest<Network::Connector::PlayerDataUpdate>(), Network::IconType::None, false);
  ASSERT_TRUE(StepUntil([&saved] { return saved->IsSuccess(); }));
  Launch();
  ReachTitle();
  Tap(320, 500);
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_HOME; }));
  EXPECT_EQ(Work().serverSaveData->home->stamina(), 3);
  EXPECT_EQ(teamName(), "Lanterns");
  EXPECT_EQ(Work().serverSaveData->mailList.size(), mails + 1) << "and what it gives is not lost";
  EXPECT_EQ(Work().serverSaveData->home->point, earned);
  EXPECT_EQ(Work().serverSaveData->battle->gameID, -1);
  EXPECT_GT((*Work().serverSaveData->stageDictionary.Find(stageID)->Find(Define::DifficultyLevel::Lv1))->firstClearDate, 0);

  // A box on the map opens for good, and the map goes on.
  constexpr int32_t HARBOUR = 280070100, BOX = 290070109, BOOK = 360500021;
  ASSERT_TRUE(ReachHome());
  Work().home->OpenScene(Home::Scene::Story, HARBOUR);
  ASSERT_TRUE(StepUntil(isMap));
  StageEntity& box = *StageEntity::Find(*Data::GetStageInfo(BOX, Define::DifficultyLevel::Lv1));
  box.releaseDate = box.unlockDate = 1;
  MapSelect* place = Work().map->GetMapSelect();
  place->board()->UpdateStage(false);
  place->MoveCamera(BOX);
  world->Step(60, 60);
  const int32_t books = Reward::GetNumPossessions(BOOK);
  const engine::Vector3 boxPlace = place->board()->GetCamera()->WorldToScreenPosition(place->board()->GetPositionStage(BOX));
  Tap(static_cast<int>(boxPlace.x), static_cast<int>(boxPlace.y));
  ASSERT_TRUE(StepUntil([&] { return place->child() != nullptr && place->child()->IsOpened(); }));
  EXPECT_EQ(Reward::GetNumPossessions(BOOK), books + 2);
  place->child()->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_ok");
  ASSERT_TRUE(StepUntil([&] { return place->child() == nullptr; }));
  EXPECT_EQ(place->board()->GetStageSprite(BOX)->status(), MapBoardStageBase::Status::Open);
  EXPECT_FALSE(Work().overMenuSprite->IsShown());

  // Places follow each other behind the map's own curtain.
  world->Step(30, 30);
  const engine::Ref<MapSelect> left = place;
  place->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_area");
  ASSERT_TRUE(StepUntil([&] { return place->child() != nullptr && place->child()->IsOpened(); }));
  place->child()->GetMenuSprites(1).front()->SetButtonStatus(ButtonStatus::Decided, "button_area");
  ASSERT_TRUE(StepUntil([&] { return left == nullptr && isMap() && Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None; }));
  EXPECT_FALSE(Work().overMenuSprite->IsShown());
  EXPECT_TRUE(Work().header->IsOpened() && Work().homeFooter->IsOpened());

  // With a team of one's own the same stage can be played again, and costs again.
  playLatestStage();
  ASSERT_TRUE(isPlaying());
  // Somebody from the stage joins the team.
  constexpr int32_t ISOLDE = 100002200;
  StageInfo& stage = *Work().gameInfo->stageInfo();
  stage.getCharacterID = ISOLDE;
  stage.getCharacterProbability = 100;
  stage.numLimitGetCharacters = 1;
  Work().game->TransitionToGameClear();
  ASSERT_TRUE(StepUntil([] { return Work().result != nullptr; }));
  ASSERT_TRUE(StepUntil([&, introduced = false]() mutable {
    const int32_t phase = Work().result->GetPhase();
    if (phase == GameResult::PHASE_CHARACTER_GET) {
      introduced = true;
      Tap(320, 500);
    } else {
      Work().footer->ChangeButtonStatusToDecided(phase == GameResult::PHASE_LEVELUP ? Footer::Button::Retry : Footer::Button::Center);
    }
    return introduced && phase == GameResult::PHASE_CONFIRM_RETRY;
  }));
  EXPECT_NE(Work().serverSaveData->GetCharacterEntity(ISOLDE), nullptr);
  const int32_t stamina = Work().serverSaveData->home->stamina();
  ASSERT_TRUE(StepUntil([] { return Work().footer->IsOpened(Footer::Button::Play) && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); }));
  ASSERT_TRUE(StepUntil([&] { return Work().result == nullptr && isPlaying(); }));
  EXPECT_EQ(Work().serverSaveData->home->stamina(), stamina - Work().gameInfo->cost);
  Work().game->TransitionToGameClear();
  ASSERT_TRUE(StepUntil([] { return Work().result != nullptr; }));
  ASSERT_TRUE(StepUntil([&] {
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    return isMap();
  }));

  // Home's list of events leads to the training ground, and the way back stays open.
  Work().home->OpenScene(Home::Scene::Diorama);
  ASSERT_TRUE(ReachHome());
  ExpectHomeIsFree();
  HomeFooter& footer = *Work().homeFooter;
  footer.OpenGameMenu();
  ASSERT_TRUE(StepUntil([&] { return footer.IsGameMenuOpened(); }));
  footer.OpenEventList();
  world->Step(30, 30);
  footer.OnScrollButtonDecidedEnd(0, "button", HomeFooter::SPRITE_GAME_EVENT_1, HomeFooter::GROUP_GAME);
  ASSERT_TRUE(StepUntil([] { return Work().trainingGround != nullptr && !Work().trainingGround->IsBusy(); }));
  world->Step(60, 60);
  Work().home->OpenScene(Home::Scene::Diorama);
  ASSERT_TRUE(ReachHome());
  ExpectHomeIsFree();

  // In the stadium other teams wait. A victory there leads back to it, or to the next match when two were to be played in a row.
  Work().localSaveData->config.playStyleConfirmed = true;
  Work().home->OpenScene(Home::Scene::Multi);
  const auto isStadium = [] {
    return Work().home && Work().stadiumBattle && !Work().stadiumBattle->IsBusy() && !Work().tips && Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None &&
           Work().wipe->GetPlayMode() == Wipe::PlayMode::None;
  };
  ASSERT_TRUE(StepUntil([&] {
    if (Work().stadiumBattle && Work().tutorialPlayer && Work().tutorialPlayer->IsPlaying()) Tap(320, 500);
    return isStadium();
  }));
  world->Step(30, 30);
  Reward::Add(RewardRoute::Debug, Define::ITEM_ID_STAMINA, 20);
  Tap(320, 650);
  ASSERT_TRUE(StepUntil([] {
    const Menu* detail = Work().stadiumBattle->detail();
    if (detail == nullptr || !detail->IsOpened()) return false;
    Work().gameInfo->autoRestartCount = 1;
    return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play);
  }));
  for (int32_t left = 1; left >= 0; --left) {
    ASSERT_TRUE(StepUntil([&] {
      if (Work().result != nullptr) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      return Work().result == nullptr && isPlaying() && Work().gameInfo->autoRestartCount == left;
    })) << left << " matches left, result " << (Work().result ? Work().result->GetPhase() : -1) << ", game " << (Work().game ? Work().game->GetPhase() : -1)
        << ", detail " << (Work().stadiumBattle && Work().stadiumBattle->detail() ? Work().stadiumBattle->detail()->GetNumChildMenus() : -1);
    Work().game->TransitionToGameClear();
    ASSERT_TRUE(StepUntil([] { return Work().result != nullptr; }));
  }
  // Two victories lead to a higher class.
  ASSERT_TRUE(StepUntil([&, tick = 0]() mutable {
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    if (++tick % 40 == 0)
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && sprite->IsShown() && sprite->GetName() == "Dialog") sprite->SetButtonStatus(ButtonStatus::Decided, "button_ok");
    return isStadium();
  }));
  world->Step(30, 30);
  // A ticket wins without a match, and its pages lead back to where it was used.
  const auto tickets = [] { return Reward::GetNumPossessions(Define::ITEM_ID_UNEARNED_WIN_TICKET); };
  const auto isDetail = [] {
    const Menu* detail = Work().stadiumBattle->detail();
    return detail != nullptr && detail->IsOpened() && detail->GetNumChildMenus() == 0;
  };
  Reward::Add(RewardRoute::Debug, Define::ITEM_ID_UNEARNED_WIN_TICKET, 1);
  Tap(320, 650);
  ASSERT_TRUE(StepUntil(isDetail));
  world->Step(30, 30);
  Work().stadiumBattle->detail()->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_skip");
  ASSERT_TRUE(StepUntil([&] { return !isDetail(); }));
  world->Step(30, 30);
  Press("Dialog", "button_yes");
  ASSERT_TRUE(StepUntil([&] {
    // Only whoever can touch the screen gets on.
    if (Work().footer->CanMenuTouch()) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    return tickets() == 0 && isDetail();
  })) << tickets() << " tickets left";
  world->Step(30, 30);
  Work().home->OpenScene(Home::Scene::Diorama);
  ASSERT_TRUE(ReachHome());
  ExpectHomeIsFree();

  // A match of an event brings a place in its table, and rewards on the way.
  const auto visit = [&](int32_t event, auto find, auto begin) {
    const auto isBoard = [&] { return Work().storyPlayer == nullptr && find() != nullptr && !find()->IsBusy() && Work().homeWipe->GetPlayMode() == Wipe::PlayMode::None; };
    HomeFooter& bar = *Work().homeFooter;
    bar.OpenGameMenu();
    ASSERT_TRUE(StepUntil([&] { return bar.IsGameMenuOpened(); }));
    bar.OpenEventList();
    world->Step(30, 30);
    bar.OnScrollButtonDecidedEnd(event, "button", HomeFooter::SPRITE_GAME_EVENT_1, HomeFooter::GROUP_GAME);
    ASSERT_TRUE(StepUntil(isBoard)) << "event " << event << ", scene " << +Work().home->GetCurrentScene() << ", board " << (find() ? find()->GetNumChildMenus() : -1);
    world->Step(30, 30);
    begin(*find()->GetMenuSprites().front());
    ASSERT_TRUE(StepUntil(isPlaying));
    // A score attack pays for what was done in the match.
    Match().side(WorkArea::GetMyTeam()).points.SetScore(1);
    Work().game->TransitionToGameClear();
    ASSERT_TRUE(StepUntil([] { return Work().result != nullptr; }));
    ASSERT_TRUE(StepUntil([&, tick = 0]() mutable {
      Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      // What is pressed needs time to answer.
      if (++tick % 40 == 0)
        for (const auto& sprite : Work().menuSpriteList)
          if (sprite && sprite->IsShown() && sprite->GetName() == "ItemGetDialog") sprite->SetButtonStatus(ButtonStatus::Decided, "button_ok");
      return isBoard();
    })) << "result " << (Work().result ? Work().result->GetPhase() : -1) << ", board " << (find() ? find()->GetNumChildMenus() : -1);
    EXPECT_GT(find()->ranking()->score, 0) << "event " << event;
    EXPECT_GT(find()->ranking()->rank, 0);
  };
  const auto playFirst = [this](MenuSprite& board) {
    board.SetButtonStatus(ButtonStatus::Decided, "button_battle_0");
    ASSERT_TRUE(StepUntil([] { return Work().footer->IsOpened(Footer::Button::Play) && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); }));
  };
  visit(1, [] { return static_cast<EventBoard*>(Work().rankingBattle); }, playFirst);
  // A level has to be entered first.
  visit(2, [] { return static_cast<EventBoard*>(Work().scoreAttack); }, [&](MenuSprite& board) {
    playFirst(board);
    Press("Dialog", "button_yes");
    Press("RankingTicketDialog", "button_item_a");
  });
  const auto play = [](MenuSprite& board) { board.SetButtonStatus(ButtonStatus::Decided, "button_play"); };
  visit(3, [] { return static_cast<EventBoard*>(Work().rivalcrest); }, [&](MenuSprite& board) {
    board.SetButtonStatus(ButtonStatus::Decided, "button_entry");
    ASSERT_TRUE(StepUntil([&] { return board.IsShown("field"); }));
    play(board);
  });
  visit(5, [] { return static_cast<EventBoard*>(Work().miniConvention); }, play);
  EXPECT_EQ(RecordManager::GetRankingRecord(Work().miniConvention->ranking()->ID).numRankingMatchPlayesTotal(), 1) << "one of the day's matches is used up";
}

TEST_F(StartTest, WhoeverKnowsItAllSkipsALesson) {
  ReachTitle();
  Begin();
  ChooseName("Nell");
  const ButtonEventInfo* skip = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    for (const ButtonEventInfo* each : Graphic::GetInstance()->FindMenuSpriteButtonEventInfos(+TUTORIAL::BUTTON::BALLOON_SKIP))
      if (each->menuSprite->IsShown() && !each->menuSprite->GetText("text_talk").empty()) skip = each;
    return skip != nullptr;
  }));
  world->Step(60, 60);
  // Its other pages are never read.
  const engine::Vector2 middle = skip->menuSprite->GetButtonRange({skip->partsName, skip->parentName}).center();
  const engine::Vector3 point = Work().cameras[Define::CAMERA_UI]->WorldToScreenPosition({middle.x, middle.y, 0});
  Tap(static_cast<int>(point.x), static_cast<int>(point.y));
  EXPECT_TRUE(StepUntil([] { return TutorialPlayer::PlayedTutorial(TUTORIAL::TYPE::OPENING); }));
}

TEST_F(StartTest, ScreensTeachWhatTheyAreForAndAreFreeAfterwards) {
  ReachTitle();
  Begin();
  ChooseName("Nell");
  ASSERT_TRUE(ReachHome());
  using TUTORIAL::TYPE;
  Work().serverSaveData->tutorialDictionary.Remove(TUTORIAL::ID_GET(TYPE::STRENGTHENING));
  Work().home->CallGrowth(Home::Function::Strengthen, Work().serverSaveData->characterDictionary.begin()->first);
  ASSERT_TRUE(StepUntil([] { return Work().tutorialPlayer->IsPlaying(); }));
  EXPECT_FALSE(Graphic::GetInstance()->IsButtonEnabled());
  for (int pages = 0; pages < 20 && Work().tutorialPlayer->IsPlaying(); ++pages) {
    Tap(320, 800);
    world->Step(30, 30);
  }
  EXPECT_TRUE(TutorialPlayer::PlayedTutorial(TYPE::STRENGTHENING));
  EXPECT_TRUE(Graphic::GetInstance()->IsButtonEnabled());
}

TEST_F(StartTest, ANewPlayerIsLedToATeamWhateverHappensOnTheWay) {
  isPhoneSlow = true;
  Launch();
  using TUTORIAL::TYPE;
  ReachTitle();
  Begin();
  ChooseName("Nell");
  for (const TYPE step : {TYPE::OPENING, TYPE::PLAYABLE, TYPE::GACHA_1, TYPE::GACHA_2, TYPE::GACHA_3, TYPE::TEAM, TYPE::ENDING}) {
    SCOPED_TRACE(+step);
    EXPECT_FALSE(TutorialPlayer::PlayedTutorial(step));
    for (int tries = 0; tries < 150 && !TutorialPlayer::PlayedTutorial(step); ++tries) {
      FollowLesson();
      world->Step(20, 20);
    }
    ASSERT_TRUE(TutorialPlayer::PlayedTutorial(step));
    world->Step(30, 30);
    // Whoever leaves here goes on with the next step.
    if (step != TYPE::ENDING) Launch();
  }
  ASSERT_TRUE(ReachHome());
  ExpectHomeIsFree();
  const ServerSaveData& player = *Work().serverSaveData;
  EXPECT_EQ(player.characterDictionary.size(), 7u);
  const TeamEntity& team = **player.teamDictionary.Find(player.GetSelectedTeamNo());
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) EXPECT_NE(player.GetCharacterEntity(team.memberIDs[i]), nullptr) << i;
  EXPECT_EQ(player.GetCharacterEntity(team.memberIDs[0])->info()->fieldPosition, Define::FieldPosition::GK);
}

TEST_F(StartTest, AKillAtAnyMomentNeitherLosesNorDoublesWhatAPlayerOwns) {
  const auto agree = [] {
    constexpr std::pair<std::string_view, std::string_view> ANSWERS[] = {
        {"TermsOfServiceConfirmDialog", "button_yes"}, {"LargeOKDialog", "button_ok"}, {"Q7iDLinkConfirmDialog", "button_no"}};
    for (const auto& sprite : Work().menuSpriteList)
      for (const auto& [name, button] : ANSWERS)
        if (sprite && sprite->GetName() == name && sprite->IsShown()) sprite->SetButtonStatus(ButtonStatus::Decided, button);
  };
  int32_t playerID = 0;
  for (int frames = 30; frames < 260; frames += 46) {
    Launch();
    for (int i = 0; i < frames; ++i) {
      if (i == 80) Tap(320, 500);
      agree();
      world->Step(1, 1);
    }
    const int32_t known = Work().serverSaveData->playerID;
    if (playerID > 0 && known > 0) { EXPECT_EQ(known, playerID); }
    if (known > 0) playerID = known;
  }
  Launch();
  ReachTitle();
  ASSERT_TRUE(StepUntil([&agree] {
    agree();
    if (Work().title) Work().title->OnScreenTouchEnded({});
    return Phase() == Main::PHASE_INTIAL_SET_UP;
  }));
  const ServerSaveData& player = *Work().serverSaveData;
  EXPECT_EQ(player.playerID, playerID);
  Work().network->playerData().SyncData(SyncDataType::Common);
  EXPECT_EQ(player.home->point, 3000);
  EXPECT_EQ(player.home->stamina(), 5);
  EXPECT_EQ(player.teamDictionary.size(), 10u);
  EXPECT_EQ(player.itemDictionary.size(), 12u);
  for (const auto& [ID, item] : player.itemDictionary) EXPECT_EQ(item->num, 1) << ID;
}

TEST_F(StartTest, WhatWasBoughtAndDrawnIsThereAfterAKill) {
  ReachTitle();
  Begin();
  ChooseName("Nell");
  ASSERT_TRUE(ReachHome());
  const ServerSaveData& player = *Work().serverSaveData;
  const int32_t coins = player.freeGameMoney;
  ASSERT_GE(coins, 45);

  // A purchase is paid and kept at once; who cannot pay gets nothing.
  namespace Requests = Network::Connector;
  constexpr int32_t TRAINING_PLAN = 360500012, STAMINA = 20010001;
  const auto list = Work().network->RequestToServer(Network::MakeRequest<Requests::ShopItemGet>(Define::SHOP_ID_VELQUINMART), Network::IconType::None, false);
  ASSERT_TRUE(StepUntil([&list] { return list->IsSuccess(); }));
  const auto buy = [&](int32_t shopItemID, int32_t num) {
    const auto purchase = Work().network->RequestToServer(
        Network::MakeRequest<Requests::ShopItemPurchase>(Define::SHOP_ID_VELQUINMART, list->response.Find(shopItemID), num, Define::MoneyType::None), Network::IconType::None, false);
    StepUntil([&] { return purchase->IsSuccess() || purchase->GetFailure() != nullptr; });
    return purchase->IsSuccess();
  };
  EXPECT_TRUE(buy(20010004, 2));
  EXPECT_EQ(player.home->point, 2000);
  EXPECT_EQ(Reward::GetNumPossessions(TRAINING_PLAN), 2);
  EXPECT_FALSE(buy(20010004, 5));
  EXPECT_EQ(player.home->point, 2000);
  ASSERT_NE(list->response.Find(STAMINA), nullptr) << "what costs coins is sold by the backend";
  Press("NetworkOKDialog", "button_ok");

  // One free turn of the wheel, whose prize comes by mail.
  const size_t mails = player.mailList.size();
  Work().home->CallFunction(Home::Function::ChanceGame);
  ASSERT_TRUE(StepUntil([] { return Work().footer->IsOpened(Footer::Button::Play); }));
  for (int i = 0; i < 60; ++i) world->Step(1, 1);
  ASSERT_TRUE(Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play));
  Press("ItemGetDialog", "button_ok");
  ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); }));
  ASSERT_TRUE(StepUntil([] { return !Work().home->IsSubMenuRunning(); }));
  EXPECT_EQ(player.mailList.size(), mails + 1);

  Work().home->OpenScene(Home::Scene::Gacha);
  ASSERT_TRUE(StepUntil([] { return Work().gacha && Work().gacha->IsOpened() && !Work().homeWipe->IsPlaying(); }));
  // Whoever stands in the window shows his special move, and comes back.
  for (int i = 0; i < 60; ++i) world->Step(1, 1);
  PressButton("button_movie");
  ASSERT_TRUE(StepUntil([] { return !Work().footer->IsShown(); }));
  world->Step(20, 20);
  Tap(320, 500);
  ASSERT_TRUE(StepUntil([] { return Work().field == nullptr && Work().footer->IsShown() && !Work().gacha->IsBusy(); }));
  // The way back leads past the other gachas. Without a choice among them this one is back.
  ASSERT_TRUE(StepUntil([] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); }));
  ASSERT_TRUE(StepUntil([] { return Work().homeFooter->IsShopMenuOpened(); }));
  for (int i = 0; i < 30; ++i) world->Step(1, 1);
  Work().homeFooter->CloseShopMenu();
  ASSERT_TRUE(StepUntil([] { return Work().footer->IsOpened(Footer::Button::Back) && !Work().homeFooter->IsOpened(); }));
  // Ten for coins, and yes.
  for (int i = 0; i < 60; ++i) world->Step(1, 1);
  Tap(480, 227);
  for (int i = 0; i < 60; ++i) world->Step(1, 1);
  Tap(320, 584);
  ASSERT_TRUE(StepUntil([&] { return player.freeGameMoney == coins - 45; }));
  const size_t characters = player.characterDictionary.size();
  KickBall();
  ASSERT_TRUE(StepUntil([] { return Work().gacha->GetClipDirector() == nullptr; }));
  // All boxes at once, and on.
  for (int tap = 0; tap < 2; ++tap) {
    for (int i = 0; i < 150; ++i) world->Step(1, 1);
    Tap(320, 60);
  }
  ASSERT_TRUE(StepUntil([] { return !Work().gacha->IsBusy(); }));

  Launch();
  ReachTitle();
  Tap(320, 500);
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_HOME; }));
  EXPECT_EQ(Work().serverSaveData->characterDictionary.size(), characters);
  EXPECT_EQ(Work().serverSaveData->freeGameMoney, coins - 45);
  EXPECT_EQ(Work().serverSaveData->home->point, 2000);
  EXPECT_EQ(Work().serverSaveData->mailList.size(), mails + 1);
  const auto& turns = Work().serverSaveData->chanceGameDictionary;
  EXPECT_TRUE(!turns.empty() && !(*turns.begin()).second->CanFree());
  EXPECT_EQ(RecordManager::GetDailyMissionRecord().numShopPurchases, 1) << "what was refused does not count";
  EXPECT_EQ(RecordManager::GetCountUpRecord(RecordManager::CountUpRecordType::NumPurchaseStrengtheningMaterial).count, 2);
}

TEST_F(StartTest, AfterTheEndOfTheServiceTheTitleOnlyPaysBack) {
  ReachTitle();
  Work().localSaveData->cooperation.linkConfirmed = true;
  Work().SetUnixTime(Define::REFUND_OPEN_UNIX_TIME);
  const auto readNotice = [this] {
    Press("LargeOKDialog", "button_ok");
    EXPECT_TRUE(StepUntil([] { return Work().title->GetNumChildMenus() == 0; }));
    world->Step(60, 60);
  };
  readNotice();
  // A touch tells it once more, and leads nowhere.
  Tap(320, 500);
  readNotice();
  EXPECT_EQ(Phase(), Main::PHASE_TITLE);
  const auto band = std::ranges::find_if(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->GetFileName() == "MenuPrefabs/Subs/sub_title_footer"; });
  ASSERT_NE(band, Work().menuSpriteList.end());
  (*band)->SetButtonStatus(ButtonStatus::Decided, "button_1");
  MenuSprite* detail = Find("RefundDetailDialog");
  ASSERT_NE(detail, nullptr);
  EXPECT_FALSE(detail->IsShown("button_get_refund")) << "nothing was paid";
  detail->SetButtonStatus(ButtonStatus::Decided, "button_cancel");
  EXPECT_TRUE(StepUntil([] { return Work().title->GetNumChildMenus() == 0; }));
}

TEST_F(StartTest, ASoftRestartComesBackToTheTitle) {
  ReachTitle();
  const int32_t cameras = Graphic::GetInstance()->GetNumOfCameras();
  TaskManager::GetInstance()->ForceExitAll();
  EXPECT_TRUE(StepUntil([] { return Phase() == Main::PHASE_BOOT; }));
  ReachTitle();
  EXPECT_EQ(Graphic::GetInstance()->GetNumOfCameras(), cameras);
}
