/*
 * Runs a whole trial match tick by tick and checks how changes of line-up, captain and formation
 * reach the left side. A change goes from the editor on the screen into the pending values of
 * Playing(), and a later turn change moves it from there into the team entity and the characters.
 * Some tests work the screen, others write the pending values themselves. The state behind
 * Playing(), Match() and Work() is shared by the helpers and the tests, so the match has to be in
 * open play before a test body starts.
 */
#include "engine/Touch.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "graphics/Model.h"
#include "masterdata/Characters.h"
#include "masterdata/Growth.h"
#include "match/hud/CharacterChange.h"
#include "match/hud/EnemySpecialMenu.h"
#include "match/hud/GameFooter.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/HumanPlayer.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "player/LocalSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "scenes/Scenes.h"
#include "screens/team/FormationEdit.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

// GoogleTest builds a new fixture for each test, so the constructor below sets up the match scene
// anew every time.
class ChangesTest : public testing::Test {
 protected:
  using MemberIDs = FormationEdit::MemberIDs;

  // The scene makes the game only after some ticks, so it is stepped until Playing().game exists,
  // for 600 ticks at the most. The settings follow after that because they act on the running
  // match.
  ChangesTest() {
    FindTrialScene("match")->build(world.scene());
    for (int32_t frame = 0; frame < 600 && !Playing().game; ++frame) world.Step(1, 1);
    // The bar of the match plays as it is set there.
    Work().localSaveData->systemSetting.playMode = GamePlayMode::AutoPlayOff;
    Playing().autoModeEnabled = Playing().enemyCOMEnabled = false;
    Playing().gameTimerStopped = Playing().playTimerStopped = true;
    Playing().game->ForceFirstTeam(GameTeam::Left);
    ReachPlay();
  }

  // Asks before the first step, so a condition that already holds costs no tick, and gives up
  // after 3000. The condition is asked once more for the result, so it must still hold then and
  // must bear two calls on the same tick.
  template <class F>
  bool StepUntil(F done) {
    for (int32_t tick = 0; tick < 3000 && !done(); ++tick) world.Step(1, 1);
    return done();
  }
  // A failed ASSERT leaves just this helper, not the test that called it. The same goes for the
  // other helpers that use ASSERT.
  void ReachPlay() {
    ASSERT_TRUE(StepUntil([] { return Playing().game->GetPhase() == Game::PHASE_PLAY && Playing().gameFooter->IsOpened(); }));
    world.Step(30, 30);
  }
  /// As after a goal.
  void KickOff() {
    // A turn change that starts from a count of 0 also carries out changes of places and of the
    // formation.
    Match().turn.turnChangeCount = 0;
    Playing().game->ToTurnChange();
    // One tick passes first, since ReachPlay takes the phase and the footer as it finds them.
    world.Step(1, 1);
    ReachPlay();
  }
  // Needs an open screen, because it reaches through characterChange.
  static FormationEdit& Editor() { return *Playing().characterChange->GetFormationEdit(); }
  void OpenScreen() {
    Playing().gameFooter->OnButtonDecided("button_menu_3", 0, GameFooter::MENU_GROUP_BASE);
    // characterChange is tested first because the other two conditions reach through it.
    ASSERT_TRUE(StepUntil(
        [] { return Playing().characterChange && Playing().characterChange->CanQuickClose() && Editor().IsEnableMenu(); }));
    world.Step(30, 30);
  }
  void PressFooter(Footer::Button button) {
    // The press is tried again each tick until the footer takes it.
    ASSERT_TRUE(StepUntil([=] { return Work().footer->ChangeButtonStatusToDecided(button); }));
    world.Step(30, 30);
  }
  /// What is told when the screen has closed is read and put away.
  void LeaveScreen(bool told) {
    PressFooter(Footer::Button::Back);
    MenuSprite* dialog = nullptr;
    const auto findDialog = [&] {
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && sprite->GetName() == "Dialog" && sprite->IsShown()) dialog = sprite;
      return dialog != nullptr;
    };
    // With told false the search is not run and false equals false, so nothing is claimed about a
    // dialog. With told true one has to turn up within the limit of StepUntil.
    ASSERT_EQ(told && StepUntil(findDialog), told);
    world.Step(30, 30);
    if (dialog != nullptr) dialog->SetButtonStatus(ButtonStatus::Decided, "button_ok");
    ASSERT_TRUE(StepUntil([] { return !Playing().characterChange; }));
  }
  // Gives a copy, so a line-up kept before a change stays as it was. Index 5 is the one the tests
  // bring on; exchanges among the lower indexes only change places.
  static MemberIDs OnPitch() {
    MemberIDs memberIDs;
    for (int32_t i = 0; i < 6; ++i) memberIDs[static_cast<size_t>(i)] = Team().memberIDs[i];
    return memberIDs;
  }
  static TeamEntity& Team() { return *Playing().game->GetTeamParam(GameTeam::Left)->teamEntity; }
  /// With what follows from it.
  static void ExpectEverybodyStandsInPlace() {
    // Line-up, number, match state and body must agree for each character. A change that reaches
    // only some of them fails here.
    const auto& characters = Playing().game->GetCharacters(GameTeam::Left);
    for (size_t i = 0; i < characters.size(); ++i) {
      const Character& character = *characters[i];
      const CharacterState& state = character.state();
      EXPECT_EQ(character.GetID(), OnPitch()[i]) << i;
      EXPECT_EQ(character.no(), static_cast<ObjectNo>(i));
      EXPECT_EQ(state.ID, character.GetID());
      EXPECT_EQ(Match().BodyOf(character.no()), &character.body());
      EXPECT_EQ(state.captain, character.GetID() == Team().captainID);
      // The maxima have to come from the entity that now fills the place. The current values may
      // be lower but not higher.
      const CharacterParam& total = character.GetCharacterEntity()->status().totalParam();
      EXPECT_TRUE(state.maxGP == total.GP() && state.maxTP == total.TP());
      EXPECT_TRUE(state.param.GP() <= state.maxGP && state.param.TP() <= state.maxTP);
      // The partners are worked out again from the bond targets and then compared with the state.
      // A target of -1 matches nobody, and the comparison uses baseID, not what GetID returns.
      CharacterSet partners;
      if (const CharacterKizunaInfo* bonds = character.GetCharacterInfo()->kizunaInfo) {
        for (const auto& mate : characters) {
          const int32_t ID = mate->GetCharacterInfo()->baseID;
          const auto bound = [ID](const KizunaTargetInfo& target) {
            return target.targetCharacterID != -1 && target.targetCharacterID == ID;
          };
          if (mate != characters[i] && std::ranges::any_of(bonds->kizunaTarget, bound))
            partners.Add(mate->no());
        }
      }
      EXPECT_TRUE(state.kizunaCharacters == partners) << i;
    }
  }

  engine::World world;
};

}  // namespace

TEST(BondsTest, APlayersOwnPeopleKnowEachOther) {
  engine::World world;
  FindTrialScene("result")->build(world.scene());
  // The characters are filled in some ticks after the scene is built, so the ID of the first one
  // is awaited.
  for (int32_t frame = 0; frame < 3000 && Match().characters[0].ID <= 0; ++frame) world.Step(1, 1);
  EXPECT_TRUE(std::ranges::any_of(Match().characters, [](const CharacterState& state) {
    return state.ID >= 490'000'000 && !state.kizunaCharacters.IsEmpty();
  }));
}

TEST_F(ChangesTest, WhatIsDecidedWhileTheMatchGoesOnIsPlayedOutWhenItsTimeHasCome) {
  const MemberIDs before = OnPitch();
  ASSERT_NE(before[5], -1);
  // Opening and leaving without a change must leave the pending line-up unset.
  OpenScreen();
  LeaveScreen(false);
  EXPECT_FALSE(Playing().oldMyCharacterIDs) << "nothing was changed";

  OpenScreen();
  // Exchanging 3 and 5 gives the order 0, 1, 2, 5, 4, 3, and exchanging 1 and 2 after it gives 0,
  // 2, 1, 5, 4, 3, which is the wanted line-up below.
  Editor().ExchangeMedal(before[3], before[5]);
  world.Step(20, 20);
  Editor().ExchangeMedal(before[1], before[2]);
  world.Step(20, 20);
  LeaveScreen(true);
  EXPECT_EQ(OnPitch(), before) << "the pitch waits";
  const MemberIDs wanted{before[0], before[2], before[1], before[5], before[4], before[3]};
  EXPECT_EQ(Playing().changedMyCharacterIDs, wanted);

  // The next turn of the side brings the new player on. Who leaves is afraid no longer.
  constexpr int32_t FEAR = 5;
  Character& outgoing = *Playing().game->GetCharacters(GameTeam::Left)[3];
  // The status is bound before the change, so the later reading concerns the player who left and
  // not whoever then stands at index 3.
  const auto fear = [&status = outgoing.GetCharacterEntity()->status()] {
    return status.GetParamCorrection(CharacterStatus::CorrectionType::StatusCondition, CharacterParam::ValueType::StepPointKick)
        .rateValue;
  };
  outgoing.GetStatusCondition().SetStatusCondition(FEAR, 9);
  // The negative value shows that the condition has an effect, so the 0 after the change means
  // that it was lifted.
  EXPECT_LT(fear(), 0);
  // turnChangeCount is left alone here, unlike in KickOff, so just the exchange of 3 and 5 is
  // carried out and that of 1 and 2 goes on waiting.
  Playing().game->ToTurnChange();
  world.Step(1, 1);
  ReachPlay();
  EXPECT_EQ(OnPitch(), (MemberIDs{before[0], before[1], before[2], before[5], before[4], before[3]}));
  ExpectEverybodyStandsInPlace();
  EXPECT_EQ(fear(), 0);
  EXPECT_TRUE(Playing().oldMyCharacterIDs) << "places change at a kick-off";
  EXPECT_TRUE(Playing().game->GetCharacterEntity(GameTeam::Left, before[3])->memberChanged);

  OpenScreen();
  EXPECT_EQ(Editor().GetMemberIDs(), wanted) << "what waits is shown";
  const int32_t formationID = Editor().GetFormationID();
  PressFooter(Footer::Button::Custom);
  ASSERT_EQ(Editor().GetMode(), FormationEdit::Mode::Formation);
  // Takes whichever of the two is not in use, so the choice is a change from either start.
  Editor().Choose(formationID == 200012000 ? 200004000 : 200012000);
  // This Back leaves the formation mode only. LeaveScreen presses it again to close the screen.
  PressFooter(Footer::Button::Back);
  EXPECT_EQ(Editor().GetMode(), FormationEdit::Mode::None);
  LeaveScreen(true);
  EXPECT_EQ(Team().formationID, formationID);

  KickOff();
  EXPECT_NE(Team().formationID, formationID);
  EXPECT_EQ(OnPitch(), wanted);
  ExpectEverybodyStandsInPlace();
  // Everything has been carried out, so the pending values are unset again, which for the
  // formation means -1.
  EXPECT_FALSE(Playing().oldMyCharacterIDs || Playing().changedMyCharacterIDs);
  EXPECT_EQ(Playing().changedFormationID, -1);
}

TEST_F(ChangesTest, PlacesChangeOnceWhileASubstituteWaitsForTheTurn) {
  const MemberIDs before = OnPitch();
  // The pending values are written directly, as if decided on the screen: 1 and 2 change places,
  // and 5 is to come on for 3.
  Playing().oldMyCharacterIDs = before;
  Playing().changedMyCharacterIDs = {before[0], before[2], before[1], before[5], before[4], before[3]};
  // The first pass has places to change. The second finds them changed and may count no more than
  // one tick of PHASE_SWITCH_POSITION. The substitute stays off both times, because the turn is
  // that of the rivals.
  for (const bool first : {true, false}) {
    Match().turn.playTurn = GamePlayTurn::Second;
    Match().turn.turnChangeCount = 0;
    Playing().game->ToTurnChange();
    int32_t ticks = 0;
    ASSERT_TRUE(StepUntil([&ticks] {
      // Counts calls, one for each tick. The repeated call at the end finds PHASE_PLAY and adds
      // nothing.
      ticks += Playing().game->GetPhase() == Game::PHASE_SWITCH_POSITION ? 1 : 0;
      return Playing().game->GetPhase() == Game::PHASE_PLAY;
    }));
    EXPECT_EQ(ticks > 1, first);
    EXPECT_EQ(OnPitch(), (MemberIDs{before[0], before[2], before[1], before[3], before[4], before[5]}));
  }
}

TEST_F(ChangesTest, ASubstituteOfTheSecondHalfIsSeenTheRightWayUp) {
  const MemberIDs before = OnPitch();
  Playing().game->ReverseEnds();
  Playing().oldMyCharacterIDs = before;
  Playing().changedMyCharacterIDs = {before[0], before[1], before[2], before[5], before[4], before[3]};
  Playing().game->ToTurnChange();
  world.Step(1, 1);
  ReachPlay();
  const auto& characters = Playing().game->GetCharacters(GameTeam::Left);
  ASSERT_EQ(characters[3]->GetID(), before[5]);
  // The newcomer is measured against a mate who stayed on, so no angle has to be known here.
  const auto turnOf = [](Character& character) { return character.GetMedal()->GetModel()->GetRotation(); };
  EXPECT_EQ(turnOf(*characters[3]), turnOf(*characters[2]));
}

TEST_F(ChangesTest, ANewCaptainLeadsFromTheNextTurnOfTheSide) {
  // Takes index 1, or 2 when 1 is the captain already, so the new captain differs from the old
  // one.
  const int32_t before = Team().captainID, next = OnPitch()[before == OnPitch()[1] ? 2 : 1];
  Playing().changedCaptainID = next;
  Match().turn.playTurn = GamePlayTurn::Second;
  Playing().game->ToTurnChange();
  world.Step(1, 1);
  // Waits for the phase alone, without the opened footer that ReachPlay also asks for.
  ASSERT_TRUE(StepUntil([] { return Playing().game->GetPhase() == Game::PHASE_PLAY; }));
  EXPECT_EQ(Team().captainID, before) << "the rivals have their turn";
  Match().turn.playTurn = GamePlayTurn::First;
  Playing().game->ToTurnChange();
  world.Step(1, 1);
  ReachPlay();
  EXPECT_EQ(Team().captainID, next);
  EXPECT_EQ(Playing().changedCaptainID, -1);
  ExpectEverybodyStandsInPlace();
}

TEST_F(ChangesTest, WhatIsTakenBackIsToldAndThenForgotten) {
  const MemberIDs before = OnPitch();
  for (const bool changed : {true, false}) {
    OpenScreen();
    // The first pass exchanges 3 and 5. The second names them the other way round and so restores
    // the old line-up.
    Editor().ExchangeMedal(changed ? before[3] : before[5], changed ? before[5] : before[3]);
    world.Step(20, 20);
    LeaveScreen(changed);
  }
  // An opponent has to learn that everybody stays.
  EXPECT_EQ(Playing().oldMyCharacterIDs, before);
  // Set but equal is not the same as unset: the pending values stay until the next turn change
  // clears them.
  EXPECT_EQ(Playing().changedMyCharacterIDs, before);
  Playing().game->ToTurnChange();
  world.Step(1, 1);
  ReachPlay();
  EXPECT_EQ(OnPitch(), before);
  EXPECT_FALSE(Playing().oldMyCharacterIDs || Playing().changedMyCharacterIDs);
}

TEST_F(ChangesTest, AKickAboutHasNoBenchForTheBestPlacesEither) {
  const int32_t keeperID = OnPitch()[0];
  OpenScreen();
  // The keeper is put at index 5 first, so the recommendation has a reason to fetch him back.
  Editor().ExchangeMedal(keeperID, OnPitch()[5]);
  world.Step(20, 20);
  Work().gameInfo->formMatchInfo.type = Define::FormMatchType::SoccerBattle;
  Editor().SetRecommendPosition();
  EXPECT_EQ(Editor().GetMemberIDs()[5], keeperID);
}

TEST_F(ChangesTest, ALineUpIsArrangedToItsEndWhateverTheMatchAsksFor) {
  const MemberIDs before = OnPitch(), wanted{before[0], before[1], before[2], before[5], before[4], before[3]};
  Work().localSaveData->config.gameSemiAutoEnabled = true;
  MoveChoice& choice = Playing().game->contests->choice;
  const auto chooseMove = [&] {
    Playing().game->contests->AskForSpecialMove(3, PlayerScene::Shoot);
    ASSERT_TRUE(StepUntil([&] { return choice.IsOpen(); }));
    world.Step(10, 10);
  };
  OpenScreen();
  // The screen is not left after this exchange, so it stays a draft and does not enter the pending
  // values.
  Editor().ExchangeMedal(before[3], before[5]);
  world.Step(20, 20);
  // Whoever plays by hand has to see the choice.
  chooseMove();
  EXPECT_FALSE(Playing().characterChange);
  // By hand the choice has to be decided before it closes. In the automatic mode further down it
  // closes by itself.
  choice.DecidePlain();
  ASSERT_TRUE(StepUntil([&] { return !choice.IsOpen(); }));
  KickOff();
  EXPECT_FALSE(Playing().oldMyCharacterIDs) << "he has not decided anything";

  // The computer chooses by itself, also where the player may interfere, and no touch on the page does.
  OpenScreen();
  EXPECT_EQ(Editor().GetMemberIDs(), wanted) << "he goes on where he was";
  Playing().autoModeEnabled = true;
  world.touches().Post({.phase = engine::TouchPhase::Began, .position = {320, 500}});
  world.Step(10, 10);
  // The touch must not hand the side back to a HumanPlayer.
  EXPECT_FALSE(dynamic_cast<const HumanPlayer*>(Playing().game->GetPlayer(GameTeam::Left)));
  world.touches().CancelAll();
  chooseMove();
  ASSERT_TRUE(StepUntil([&] { return !choice.IsOpen(); }));
  ASSERT_TRUE(Playing().characterChange);
  LeaveScreen(true);
  EXPECT_EQ(Playing().changedMyCharacterIDs, wanted);
  KickOff();
  EXPECT_TRUE(Playing().autoModeEnabled);
  EXPECT_EQ(OnPitch(), wanted) << "whoever was chosen comes on";
}

TEST_F(ChangesTest, APressThatTheWhistleOvertakesOpensNothingAfterIt) {
  for (const std::string_view button : {"button_menu_2", "button_menu_3"}) {
    // The press comes while changes are disabled and the footer is closed. It must not be kept and
    // served after the kick-off.
    Playing().game->characterChangeEnable = false;
    Playing().gameFooter->Close();
    Playing().gameFooter->OnButtonDecided(button, 0, GameFooter::MENU_GROUP_BASE);
    world.Step(30, 30);
    KickOff();
    EXPECT_FALSE(Playing().characterChange || Playing().enemySpecialMenu) << button;
  }
}

TEST_F(ChangesTest, WhatWasDecidedInAMatchThatWasGivenUpDoesNotReachTheNextOne) {
  const MemberIDs before = OnPitch();
  Playing().oldMyCharacterIDs = before;
  Playing().changedMyCharacterIDs = {before[0], before[1], before[2], before[5], before[4], before[3]};
  Playing().changedCaptainID = before[5];
  Playing().game->Exit();
  // The old game has to be seen going first, otherwise it would satisfy the wait for the next one
  // at once.
  ASSERT_TRUE(StepUntil([] { return !Playing().game; }));
  ASSERT_TRUE(StepUntil([] { return Playing().game != nullptr; }));
  EXPECT_FALSE(Playing().oldMyCharacterIDs || Playing().changedMyCharacterIDs);
  EXPECT_EQ(Playing().changedCaptainID, -1);
}
