// What a new rank takes, chosen and paid.
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "StarterPlayer.h"
#include "backend/requests/RankupRequests.h"
#include "masterdata/Characters.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/HomeEntities.h"
#include "player/NewPlayer.h"
#include "player/Rankup.h"
#include "player/Reward.h"

namespace Orvane {

using Define::Rarity;
using Network::Connector::CharacterRarityUp;

namespace {
// The first two name characters by their base ID. The third is one particular rank of the same
// character as the second, and is what goes into his stock.
constexpr int32_t MIDFIELDER = 490000500, VARO = 490000100, VARO_AGAIN = 100000100;
}

struct RankupPlanTest : StarterPlayer {
  /// Two kinds of boots fit the position: the later one comes first.
  RankupPlanTest() {
    for (const int32_t ID : {FIRST, SECOND}) {
      // The first parameter is the rank, the second the position and the fourth the character an
      // item is meant for; -1 leaves it open to anyone. The character is declared further down,
      // but members are ready before the constructor's body runs.
      Data::GetItemInfo(ID)->itemEffectTypeParam = {-1, +character->info()->fieldPosition, -1, -1, -1, -1};
      Reward::Add(Reward::Route::Init, ID, ID == FIRST ? 2 : 5);
    }
  }
  static std::vector<int32_t> Selected(const RankupPlan& plan) {
    std::vector<int32_t> selected;
    for (const RankupPlan::Material& material : plan.materials()) selected.push_back(material.numSelects);
    return selected;
  }

  static constexpr int32_t FIRST = 360400041, SECOND = 360400031;
  std::shared_ptr<CharacterEntity> character = Own(MIDFIELDER, {.rarity = +Rarity::B});
};

TEST_F(RankupPlanTest, MaterialsAreChosenAsFarAsTheyAreNeeded) {
  using Selects = std::vector<int32_t>;
  // Four pieces are needed and 2 and 5 are owned. The plan takes both of the first kind and fills
  // up with 2 of the second.
  RankupPlan plan(*character);
  ASSERT_EQ(plan.GetNeed(1), 4);
  EXPECT_EQ(Selected(plan), Selects({2, 2}));
  EXPECT_TRUE(plan.IsSatisfied(1));
  EXPECT_FALSE(plan.IsSatisfied(0)) << "nothing for the rank";
  // Two is as far as the second kind goes while the first covers the other two, so one more wraps
  // around to none.
  plan.Add(1);
  EXPECT_EQ(Selected(plan), Selects({2, 0})) << "beyond the last comes none";
  EXPECT_TRUE(plan.IsChanged());
  plan.Remove(1);
  EXPECT_EQ(Selected(plan), Selects({2, 2})) << "and below none as many as are missing";
  plan.Remove(0);
  EXPECT_EQ(Selected(plan), Selects({1, 2}));
  // Returns to the choice the plan started with, which is what IsChanged compares against.
  plan.SelectMax();
  EXPECT_FALSE(plan.IsChanged());

  // What few can use takes the place of the rest.
  Data::GetItemInfo(SECOND)->itemEffectTypeParam[3] = character->ID();
  plan = RankupPlan(*character);
  plan.Remove(1), plan.Remove(1);
  ASSERT_EQ(Selected(plan), Selects({2, 0}));
  // From none it wraps around to the 4 that are needed. Being meant for this character, the second
  // kind now pushes out the 2 of the first; before, it filled just what was missing.
  plan.Remove(1);
  EXPECT_EQ(Selected(plan), Selects({0, 4}));

  Data::GetItemInfo(SECOND)->itemEffectTypeParam[3] = VARO;
  EXPECT_EQ(Selected(RankupPlan(*character)), Selects({2})) << "for somebody else";
  Data::GetItemInfo(FIRST)->itemEffectTypeParam[0] = +Rarity::S;
  EXPECT_EQ(Selected(RankupPlan(*character)), Selects()) << "for another rank";
  // Above S there is no rank, so the plan has no cost and callers must expect null.
  character->SetRarity(Rarity::S);
  EXPECT_EQ(RankupPlan(*character).cost(), nullptr);
}

TEST(RankupTest, ARankIsPaidOnceOrNotAtAll) {
  const TemporaryFolder folder;
  {
    Network::Session session(folder.path + "backend.db");
    session.Begin();
    GiveFirstTeam();
    // Looked up anew on each call, because Load reads the records again and a pointer kept from
    // before might show the old ones.
    const auto character = [&] { return session.player.GetCharacterEntity(MIDFIELDER); };
    // Takes either materials or the rank of a copy. A refused request is cancelled so that the
    // next one can be sent.
    const auto rise = [&](auto what) {
      const auto request = session.Send<CharacterRarityUp>(MIDFIELDER, what);
      if (!request->IsSuccess()) session.network->CancelConnect();
      return request->IsSuccess();
    };
    ASSERT_EQ(character()->rarity(), Rarity::C);
    // Copied, because the plan it comes from is gone at the end of this statement.
    const EvolutionInfo cost = *RankupPlan(*character()).cost();
    StrengtheningMaterials materials;
    for (const NeedItem& need : cost.needItems) {
      // One more than needed. That way asking for one too many is refused for the wrong amount and
      // not for a lack of items, and one of each kind must be left at the end.
      Reward::Add(Reward::Route::Init, need.itemID, need.count + 1);
      materials.push_back({need.itemID, need.count});
    }
    const int32_t owned = Reward::GetNumPossessions(materials[0].itemID);
    session.player.home->point = cost.needPoint;
    character()->SetLevel(Define::RANKUP_ENABLE_LEVEL - 1);
    EXPECT_FALSE(rise(materials)) << "too young";
    character()->SetExp(CharacterEntity::ToExp(Rarity::C, Define::RANKUP_ENABLE_LEVEL));
    session.player.home->point = cost.needPoint - 1;
    EXPECT_FALSE(rise(materials)) << "too poor";
    // Level and points suffice again, so the refusals that follow are due to the materials: none,
    // one kind missing, one piece too many, and one kind listed twice.
    session.player.home->point = cost.needPoint;
    StrengtheningMaterials more = materials, twice = materials;
    ++more[0].num;
    twice.push_back(materials[1]);
    for (const StrengtheningMaterials& wrong : {StrengtheningMaterials(), StrengtheningMaterials{materials[0]}, more, twice})
      EXPECT_FALSE(rise(wrong));
    EXPECT_FALSE(rise(Rarity::A)) << "there is no copy of that rank";
    // After all the refusals nothing may have been taken, neither items nor points.
    EXPECT_EQ(Reward::GetNumPossessions(materials[0].itemID), owned);
    EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_POINT), cost.needPoint);

    const int32_t exp = character()->limitBreakExp();
    ASSERT_TRUE(rise(materials));
    // Reading the records back shows that the new rank and its price were saved, not just changed
    // in memory.
    session.Load();
    EXPECT_EQ(character()->rarity(), Rarity::B);
    EXPECT_EQ(character()->level(), 1);
    // The character he was at rank C counts as a copy and adds that rank's limit break experience.
    EXPECT_EQ(character()->limitBreakExp(), exp + Data::GetLimitBreakExpTableInfo(0)->requiredExp[Rarity::C]);
    EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_POINT), 0);
    for (const StrengtheningMaterial& material : materials) EXPECT_EQ(Reward::GetNumPossessions(material.itemID), 1);

    // Varo has come again, three times and with rank S. His own second move has been forgotten for another one.
    const auto varo = session.player.GetCharacterEntity(VARO);
    varo->SetRarity(Rarity::B);
    varo->AddStock(VARO_AGAIN, 3);
    ASSERT_EQ(GetStockedRarities(*varo), std::vector{Rarity::S});
    // His own second move is noted before the next line overwrites it with his first. The secret
    // book must teach the forgotten one.
    const int32_t before = varo->limitBreakExp(), move = varo->info()->specialMoveIDs[1];
    varo->specialMoves()[1]->Init(varo->info()->specialMoveIDs[0]);
    const size_t mails = session.player.mailList.size();
    const auto request = session.Send<CharacterRarityUp>(VARO, Rarity::S);
    ASSERT_TRUE(request->IsSuccess());
    ASSERT_NE(request->secretBook, nullptr);
    EXPECT_EQ(request->secretBook->specialMoveID, move);
    // The book arrives as one mail.
    EXPECT_EQ(session.player.mailList.size(), mails + 1);
    session.Load();
    const auto risen = session.player.GetCharacterEntity(VARO);
    const auto& exps = Data::GetLimitBreakExpTableInfo(0)->requiredExp;
    EXPECT_EQ(risen->rarity(), Rarity::S);
    // Of the three copies one becomes the new rank S. The other two add experience of rank S, and
    // his former self adds that of rank B.
    EXPECT_EQ(risen->limitBreakExp(), before + exps[Rarity::B] + 2 * exps[Rarity::S]);
    EXPECT_EQ(risen->GetStock(Rarity::S), nullptr);
  }
}

}  // namespace Orvane
