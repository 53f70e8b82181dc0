// What hangs over the pitch, and the short effects on it, with the game's own content.
#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "masterdata/Store.h"
#include "match/hud/Balloons.h"
#include "match/play/Match.h"
#include "match/show/BalloonEffects.h"
#include "match/show/CollisionEffects.h"
#include "match/show/ItemGotEffect.h"
#include "match/show/MedalChoiceEffect.h"
#include "match/show/StatusEffect.h"
#include "match/show/TacticsGuideEffects.h"
#include "screens/map/AreaOpening.h"

namespace Orvane {

using engine::Vector3;

// Shows balloons and short effects frame by frame and checks when they open, what they cover and
// how long they live. The fixture puts an Effect task under the store's owner and makes it the
// shared one in the work area, where effects started by other code are entered too. A test first
// loads the prefabs it needs with Load, then hands an effect to Play, which enters it and counts
// ticks until it has exited. Balloons are added to the owner directly and driven by Open, Rotate
// and Close. Most tests end by checking that no error was reported on the way.
struct BalloonsTest : testing::Test {
  BalloonsTest() : effects(store.owner->AddTask(MakeTask<Effect>())) { Work().effect = effects; }

  void Load(const NameList& names) {
    Task::resourceLoader()->LoadRsPrefab(names, store.owner);
    for (int i = 0; i < 300 && Task::resourceLoader()->IsLoading(); ++i) store.Step();
    // A failed assertion leaves only this method; the test itself goes on without its prefabs and
    // fails further down.
    ASSERT_FALSE(Task::resourceLoader()->IsLoading()) << store.errors;
  }
  /// Ticks until it has ended; 200 for one that stays.
  template <class T>
  int32_t Play(const engine::Own<T>& effect) {
    // The caller's handle keeps the effect alive, so it can still be asked after it has ended.
    effects->Entry(effect);
    int32_t ticks = 0;
    for (; ticks < 200 && !effect->IsExited(); ++ticks) store.Step();
    return ticks;
  }

  // Has to stand before effects, which is created under this store's owner.
  Store store;
  engine::Ref<Effect> effects;
};

TEST_F(BalloonsTest, ABalloonOpensOnceAndTurnsWithTheView) {
  // Counts the calls of the hooks, so that the tests see when the base class really opens, closes
  // or animates.
  struct Counting final : FieldObjectBalloon {
    void OnOpen() override { ++opened; }
    void OnClose() override { ++closed; }
    void OnAnimationUpdate(int32_t time) override { animationTime = time; }
    int32_t opened = 0, closed = 0, animationTime = 0;
  };
  auto* balloon = store.owner->AddTask(MakeTask<Counting>());
  for (int i = 0; i < 4; ++i) store.Step();
  EXPECT_EQ(balloon->animationTime, 0) << "closed, it does nothing";
  // Closing what is not open does not reach OnClose.
  balloon->Close();
  EXPECT_EQ(balloon->closed, 0);

  balloon->Open(false);
  // Opening an open balloon again does nothing, unless true forces it to start anew.
  balloon->Open(false);
  EXPECT_EQ(balloon->opened, 1);
  balloon->Open(true);
  EXPECT_EQ(balloon->opened, 2);
  for (int i = 0; i < 4; ++i) store.Step();
  const int32_t time = balloon->animationTime;
  EXPECT_GT(time, 1);
  // Turning to the side it already has changes nothing. Turning to the other one moves the hook to
  // the bottom and opens it again, because its layout differs there.
  balloon->Rotate(false);
  EXPECT_EQ(balloon->opened, 2);
  balloon->Rotate(true);
  EXPECT_EQ(balloon->opened, 3);
  EXPECT_EQ(balloon->GetHookPosition(), FieldObjectBalloon::HookPosition::Bottom);

  balloon->Close();
  // A closed balloon may be turned without opening it.
  balloon->Rotate(false);
  EXPECT_EQ(balloon->opened, 3);
  balloon->Open(false);
  for (int i = 0; i < 3; ++i) store.Step();
  EXPECT_GT(balloon->animationTime, time) << "time goes on where it stopped";
  // Taken afresh, since the Open above has counted as well.
  const int32_t opened = balloon->opened;
  balloon->ResetAnimationTime();
  EXPECT_EQ(balloon->opened, opened + 1) << "what it shows begins anew, too";
}

TEST_F(BalloonsTest, AMedalsBalloonTellsWhenItHasChanged) {
  using Hook = FieldObjectBalloon::HookPosition;
  using Guide = MedalBalloon::GuideType;
  Load(MedalBalloon::PrefabNames());
  auto* balloon = store.owner->AddTask(MakeTask<MedalBalloon>());
  // True means that the balloon has to be opened for the new data. Until it has been opened once,
  // the same data keeps answering true.
  EXPECT_TRUE(balloon->SetData(Guide::SpecialMove, Hook::Top, MedalBalloon::Color::Normal));
  EXPECT_TRUE(balloon->SetData(Guide::SpecialMove, Hook::Top, MedalBalloon::Color::Normal)) << "not opened since";
  balloon->Open(Define::SpecialMoveType::Shoot);
  // Opened for another move while still open, which has to work without an error.
  balloon->Open(Define::SpecialMoveType::Keeper);
  EXPECT_FALSE(balloon->SetData(Guide::SpecialMove, Hook::Top, MedalBalloon::Color::Normal));
  for (int i = 0; i < 70; ++i) store.Step();
  balloon->Rotate(true);
  // The hook is compared as it was asked for, not as it is after turning: Top is still the same
  // data although the balloon now hangs at the Bottom.
  EXPECT_FALSE(balloon->SetData(Guide::SpecialMove, Hook::Top, MedalBalloon::Color::Normal)) << "seen from the other side";
  EXPECT_EQ(balloon->GetHookPosition(), Hook::Bottom);
  // Another guide type is new data, so it has to be opened again.
  EXPECT_TRUE(balloon->SetData(Guide::PassComboAndPassRecieve, Hook::Top, MedalBalloon::Color::Normal));
  balloon->Open();
  for (int i = 0; i < 70; ++i) store.Step();
  balloon->Close();
  EXPECT_EQ(store.errors, "");
}

TEST_F(BalloonsTest, ABalloonTellsWhatItCovers) {
  Load(MedalBalloon::PrefabNames());
  auto* balloon = store.owner->AddTask(MakeTask<MedalBalloon>());
  const engine::Vector2 word(44, 32);
  // Above and below differ only in the sign of y, so turning the balloon must swap their answers.
  // Beside has the height of above but lies too far to the right.
  const Vector3 above(50, 60, 0), below(50, -60, 0), beside(100, 60, 0);
  balloon->SetData(MedalBalloon::GuideType::PassRecieve, FieldObjectBalloon::HookPosition::Top, MedalBalloon::Color::Normal);
  EXPECT_FALSE(balloon->Covers(above, word)) << "closed";
  balloon->Open();
  // Gives the balloon a few frames to be laid out before it is asked.
  for (int i = 0; i < 4; ++i) store.Step();
  EXPECT_TRUE(balloon->Covers(above, word));
  EXPECT_FALSE(balloon->Covers(beside, word));
  EXPECT_FALSE(balloon->Covers(below, word));
  balloon->Rotate(true);
  EXPECT_TRUE(balloon->Covers(below, word));
  EXPECT_FALSE(balloon->Covers(above, word));
  balloon->Close();
  EXPECT_FALSE(balloon->Covers(below, word));
  EXPECT_EQ(store.errors, "");
}

TEST_F(BalloonsTest, EffectsEndByThemselvesOrStay) {
  // Everything played below has to be named here. An effect without its prefab ends after a few
  // ticks and would miss its lower bound.
  Load({"MenuPrefabs/Effects/effect_game_balloon_nice", "MenuPrefabs/Effects/effect_game_number_plus_tp", "MenuPrefabs/Effects/effect_game_number_minus_gp",
        "MenuPrefabs/Effects/effect_game_balloon_chance_shootblock", "MenuPrefabs/Effects/effect_game_balloon_shoot_0",
        "SpritePrefabs/Effects/Games/effect_game_tactics_ground", "SpritePrefabs/Effects/Games/effect_game_tactics_move",
        "SpritePrefabs/Effects/Games/effect_game_guide_tactics", "MenuPrefabs/Effects/effect_game_special_slide_material",
        "MenuPrefabs/Effects/effect_game_particle_ttp_0", "MenuPrefabs/Effects/windzone_game_ttp",
        "MenuPrefabs/Effects/effect_team_statusup", "MenuPrefabs/Effects/effect_team_statusdown"});
  // Every upper bound is below 200, so an effect that stays fails here instead of passing as a
  // long one.
  const auto lasts = [this](const auto& effect, int32_t min, int32_t max) {
    const int32_t ticks = Play(effect);
    EXPECT_GE(ticks, min) << effect->GetName();
    EXPECT_LE(ticks, max);
  };
  lasts(MakeTask<CharacterActionEffect>(CharacterActionEffect::Type::Nice, Vector3()), 20, 60);
  // A type with nothing to show must still end by itself, or it would stay in the list of effects.
  lasts(MakeTask<CharacterActionEffect>(CharacterActionEffect::Type::None, Vector3()), 1, 10);
  lasts(MakeTask<TPRecoverBalloonEffect>(12, Vector3(), nullptr, 700), 15, 60);
  lasts(MakeTask<KeeperBalloonEffect>(KeeperBalloonEffect::BalloonType::Normal, nullptr), 15, 70);
  lasts(MakeTask<PositionChangeBalloonEffect>(PositionChangeBalloonEffect::BalloonType::substitution, nullptr), 30, 35);
  lasts(MakeTask<TacticsGroundGuideEffect>(), 5, 30);
  lasts(MakeTask<TacticsBallGuideEffect>(), 5, 40);
  lasts(MakeTask<PowerDetailEffect>(GameTeam::Left, MovePower::CorrectionType::AttributeMatch, 0.2f), 15, 40);
  lasts(MakeTask<TTPGotEffect>(Vector3()), 1, 150);
  lasts(MakeTask<TeamStatusUpEffect>(Vector3(), 100, nullptr), 5, 150);
  lasts(MakeTask<TeamStatusDownEffect>(Vector3(), 100, nullptr), 5, 150);
  lasts(MakeTask<UnlockAreaTelop>(), 20, 190);

  const auto stays = [this](const auto& effect) {
    EXPECT_EQ(Play(effect), 200);
    // What stays needs Close, and then has 20 ticks to fade and exit.
    effect->Close();
    for (int i = 0; i < 20; ++i) store.Step();
    EXPECT_TRUE(effect->IsExited());
  };
  stays(MakeTask<KeeperBalloonEffect>(KeeperBalloonEffect::BalloonType::Special, nullptr));
  stays(MakeTask<ChanceBalloonEffect>(ChanceBalloonEffect::Type::ShootBlock, 80.0f));
  stays(MakeTask<TacticsMovedGuideEffect>());
  const auto guide = MakeTask<MedalGuideEffect>();
  EXPECT_EQ(Play(guide), 200);
  // This one is driven by SetType, Hide and Exit instead of Close; here only the errors are
  // checked afterwards.
  guide->SetType(MedalEffectType::Player);
  guide->Hide();
  guide->Exit();
  EXPECT_EQ(store.errors, "");

  std::array<engine::Ref<DamagesNumberEffect>, 3> damages;
  for (auto& damage : damages)
    damage = Work().effect->Entry(MakeTask<DamagesNumberEffect>(nullptr, -12, Define::StatusCondition::Burn));
  // The first number gets 201 and each further one that is still alive one more: 201, 202, 203.
  EXPECT_EQ(damages[2]->GetDrawPriority(), 203) << "later ones cover earlier ones";
  for (int i = 0; i < 80; ++i) store.Step();
  // After 80 ticks the three have ended and the count is back at its start. The priority is
  // settled when the effect is made, before it is entered.
  EXPECT_EQ(MakeTask<DamagesNumberEffect>(nullptr, -1, Define::StatusCondition::None)->GetDrawPriority(), 201);

  // The match's random numbers follow from this seed. A draw by a mere effect would change all
  // that the match draws later.
  const auto luck = Match().random.GetSeed();
  Play(MakeTask<KickBalloonEffect>(nullptr, 0));
  EXPECT_EQ(Match().random.GetSeed(), luck) << "what is only shown draws no luck of the match";
}

TEST_F(BalloonsTest, AClipEndsWhatHangsOverThePitchAlone) {
  Load({"MenuPrefabs/Effects/effect_game_balloon_nice", "MenuPrefabs/Effects/effect_game_number_plus_tp"});
  const auto nice = MakeTask<CharacterActionEffect>(CharacterActionEffect::Type::Nice, Vector3());
  const auto gained = MakeTask<TPRecoverBalloonEffect>(12, Vector3(), nullptr, 700);
  effects->Entry(nice), effects->Entry(gained);
  for (int i = 0; i < 5; ++i) store.Step();
  // A clip ends the balloon over the pitch, but the number of the gained TP goes on.
  effects->OnClipBegan();
  EXPECT_TRUE(nice->IsExited());
  EXPECT_FALSE(gained->IsExited());
  // The type named is the one spared, so the number survives the first call and ends with the
  // second.
  effects->CancelAllBut<TPRecoverBalloonEffect>();
  EXPECT_FALSE(gained->IsExited());
  effects->CancelAllBut<CharacterActionEffect>();
  EXPECT_TRUE(gained->IsExited());
}

TEST_F(BalloonsTest, BurstsTakeTheLayoutOfTheirSize) {
  using enum CollisionEffectSize;
  // Cuts off the folder. Without a slash, rfind gives npos and adding 1 wraps to 0, so the whole
  // name is kept, even an empty one.
  const auto name = [](const BaseCollisionEffect& effect) {
    const std::string fileName = effect.GetFileName();
    return fileName.substr(fileName.rfind('/') + 1);
  };
  // Each kind has its own range of layouts: no size still gives fire its 1, and OverLarge stops at
  // 3 for fire but reaches 4 for shock.
  EXPECT_EQ(name(FireCollisionEffect(None)), "effect_collision_fire_1");
  EXPECT_EQ(name(FireCollisionEffect(OverLarge)), "effect_collision_fire_3");
  EXPECT_EQ(name(ShockCollisionEffect(OverLarge)), "effect_collision_shock_4");
  // An empty name means that this size has no layout at all.
  EXPECT_EQ(name(OnomatopeCollisionEffect(Small)), "");
  EXPECT_EQ(name(OnomatopeCollisionEffect(Medium)), "effect_collision_onomatope_2");

  // Has to run before the Load below, since the same effect lasts longer once its prefab is there.
  EXPECT_LE(Play(MakeTask<WallCollisionEffect>(Medium, Vector3(3, 4, 5))), 4) << "what has not been loaded is soon over";
  Load({WallCollisionEffect(Medium).GetFileName()});
  EXPECT_GT(Play(MakeTask<WallCollisionEffect>(Medium, Vector3(3, 4, 5))), 8);
}

}  // namespace Orvane
