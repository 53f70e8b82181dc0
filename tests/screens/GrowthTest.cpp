/*
 * Checks how characters, their skills and their special moves grow, through backend requests and
 * on the screens that show it. The fixture saves a new player's first team; the tests then change
 * his data in memory, send requests through Grow and compare levels, values and possessions.
 * Refused requests are often followed by a look at the possessions, which must be unchanged. After
 * session.Load the values come from what the backend has stored, which may differ from what a test
 * has set in memory.
 */
#include "../repository/NewGame.h"
#include "backend/requests/GrowthRequests.h"
#include "masterdata/Growth.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Items.h"
#include "player/HomeEntities.h"
#include "player/MissionEntities.h"
#include "player/NewPlayer.h"
#include "player/TeamPossessions.h"
#include "player/records/MissionChecker.h"
#include "screens/growth/LimitBreakDemo.h"
#include "screens/team/CharacterDetail.h"

#include <limits>

using namespace Orvane;
using namespace Network::Connector;

namespace {

constexpr int32_t PLAYER = 100000500, CAPTAIN = 100000100;

/// A new player with his first team, on a backend that keeps it.
class GrowthTest : public NewGame {
 protected:
  GrowthTest() {
    GiveFirstTeam();
    session.Save();
  }

  // Looks the entity up at each call, so it also gives the right one after session.Load. The ID
  // must be of a character the player owns.
  CharacterEntity& character(int32_t ID) { return *session.player.GetCharacterEntity(ID); }
  template <class Request, class... Args>
  bool Grow(Args&&... args) {
    const auto request = session.Send<Request>(std::forward<Args>(args)...);
    // A refusal is an expected result in these tests, so its connection is cancelled here before
    // the next request is sent.
    if (!request->IsSuccess()) session.network->CancelConnect();
    return request->IsSuccess();
  }
  static void Give(int32_t itemID, int32_t num) { Reward::Add(Reward::Route::Debug, itemID, num); }
};

TEST_F(GrowthTest, MaterialsAreTakenForWhatTheyGive) {
  constexpr int32_t TRAINING = 360500013, SHOOTING = 360500023, MOVE_LESSON = 360500261;
  const int32_t level = character(PLAYER).level(), exp = character(PLAYER).exp(),
                kick = character(PLAYER).status().totalParam().stepPointKick();
  // The wrong amounts below depend on this: with one in hand, asking for 2, or for 1 twice in the
  // same list, is too much.
  ASSERT_EQ(Reward::GetNumPossessions(TRAINING), 1);

  // Nothing is taken for what cannot be.
  const StrengtheningMaterials wrong[] = {{}, {{TRAINING, 0}}, {{TRAINING, -1}}, {{TRAINING, 2}}, {{TRAINING, 1}, {TRAINING, 1}}, {{MOVE_LESSON, 1}},
                                          {{TRAINING, 1}, {-1, 1}}, {{TRAINING, std::numeric_limits<int64_t>::max()}}, {{TRAINING, (int64_t{1} << 32) + 1}}};
  // The last amount, 2^32 + 1, would become 1 if it were cut to 32 bits, and 1 is what the player
  // has. The largest 64-bit number would overflow as soon as anything were added to it.
  for (const StrengtheningMaterials& materials : wrong) EXPECT_FALSE(Grow<CharacterStrengthen>(PLAYER, materials));
  EXPECT_EQ(character(PLAYER).exp(), exp);
  EXPECT_EQ(Reward::GetNumPossessions(TRAINING), 1);

  constexpr int32_t STRONGER_MISSION = 100100107;
  // The checker has to be in place before the request, as the mission is expected to be achieved
  // through it.
  Work().missionChecker = std::make_shared<MissionChecker>();
  ASSERT_TRUE(Grow<CharacterStrengthen>(PLAYER, StrengtheningMaterials{{TRAINING, 1}, {SHOOTING, 1}}));
  // What the backend has kept is what a killed game finds again.
  session.Load();
  EXPECT_TRUE(session.player.normalMissionDictionaey[STRONGER_MISSION]->achieved);
  // The 1000 is what both materials give together.
  EXPECT_EQ(character(PLAYER).exp(), exp + 1000);
  EXPECT_GT(character(PLAYER).level(), level);
  EXPECT_GT(character(PLAYER).status().totalParam().stepPointKick(), kick);
  EXPECT_EQ(Reward::GetNumPossessions(TRAINING), 0);
  EXPECT_EQ(Reward::GetNumPossessions(SHOOTING), 0);
}

TEST_F(GrowthTest, AHigherCapHasItsPriceAndIsForWhoHasReachedTheOldOne) {
  // Sets the purse to exactly the given points before each try, whatever the try before has left.
  const auto release = [&](int32_t characterID, int32_t points) {
    session.player.home->point = points;
    return Grow<LevelCapRelease>(characterID);
  };
  const int32_t maxLevel = character(PLAYER).maxLevel(),
                price = Data::GetRarityInfo(character(PLAYER).rarity())->levelCapInfos[0].money;
  EXPECT_FALSE(release(-1, price));
  // The price is there, but the character has not yet gathered the experience of his present cap.
  EXPECT_FALSE(release(PLAYER, price));
  character(PLAYER).SetExp(character(PLAYER).maxExp());
  EXPECT_FALSE(release(PLAYER, price - 1));
  EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_POINT), price - 1);
  EXPECT_EQ(character(PLAYER).maxLevel(), maxLevel);

  EXPECT_TRUE(release(PLAYER, price));
  // The purse is full again, but the raised cap has put the character's experience below the new
  // maximum, so he does not qualify.
  EXPECT_FALSE(release(PLAYER, price));
  session.Load();
  // The refused try had put the price back into the purse, but only in memory. Loading brings back
  // the 0 that the paid release left.
  EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_POINT), 0);
  EXPECT_EQ(character(PLAYER).level(), maxLevel);
  EXPECT_GT(character(PLAYER).maxLevel(), maxLevel);
  EXPECT_GT(character(PLAYER).maxExp(), character(PLAYER).exp());
}

TEST_F(GrowthTest, TheCardKeepsWhatTheShownTeamGives) {
  constexpr int32_t SCHOOL_SHOES = 360140011;
  CharacterEntity& captain = character(CAPTAIN);
  const auto piece = std::make_shared<EquipmentEntity>(SCHOOL_SHOES, 0, 77);
  session.player.equipmentList.push_back(piece);
  session.Save();  // which gives the piece its number
  TeamEntity& shown = *session.player.teamDictionary[session.player.GetSelectedTeamNo()];
  // The captain is alone in the shown team; -1 marks an empty place.
  for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member) shown.memberIDs[member] = member == 0 ? captain.ID() : -1;
  shown.SetEquipmentUniqueID(piece->uniqueID, 0, 0);
  // In another team, at which the missions look last, he wears nothing.
  constexpr int32_t OTHER = 9;
  const auto other = std::make_shared<TeamEntity>(OTHER);
  other->memberIDs[0] = captain.ID();
  session.player.teamDictionary[OTHER] = other;
  Work().missionChecker = std::make_shared<MissionChecker>();

  session.player.home->point = 1'000'000;
  const LevelCapInfo& cap = Data::GetRarityInfo(captain.rarity())->levelCapInfos[0];
  // A cap may cost an item besides points; -1 means that it does not.
  if (cap.itemID != -1) Give(cap.itemID, cap.itemNum);
  captain.SetExp(captain.maxExp());
  // Works the shoes into the captain's values. It has to come before kick is read, or the
  // comparison at the end would be with a captain without shoes.
  shown.CalcTeamCorrection();
  ASSERT_TRUE(captain.status().IsEquipmentCorrected());
  const int32_t kick = captain.status().totalParam().stepPointKick(), maxLevel = captain.maxLevel();

  auto* card = session.Add<CharacterDetail>(CharacterDetail::CharacterEntities{session.player.GetCharacterEntity(CAPTAIN)});
  ASSERT_TRUE(session.StepUntil([card] { return card->IsOpened(); }));
  MenuSprite& front = *card->GetMenuSprites(0).front();
  front.SetButtonStatus(ButtonStatus::Decided, "button_level_cap");
  // This condition also acts: in the step in which it finds the dialog it answers yes, and by
  // returning true it ends the waiting, so the answer is given once.
  ASSERT_TRUE(session.StepUntil([] {
    const auto question = std::ranges::find_if(
        Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->IsShown() && sprite->GetName() == "Dialog"; });
    if (question != Work().menuSpriteList.end()) (*question)->SetButtonStatus(ButtonStatus::Decided, "button_yes");
    return question != Work().menuSpriteList.end();
  }));
  // The number changes only when the card shows the new cap, so the release has gone through by
  // then.
  ASSERT_TRUE(session.StepUntil([&] { return front.GetText("text_level_denom") != std::to_string(maxLevel); }));
  ASSERT_TRUE(session.StepUntil([&] { return captain.status().IsEquipmentCorrected(); }));
  // A higher cap alone adds nothing to the kick, so any difference would come from the equipment,
  // for instance from the other team, where he wears none.
  EXPECT_EQ(captain.status().totalParam().stepPointKick(), kick);
}

TEST_F(GrowthTest, LimitsBreakForMaterialsThatFit) {
  constexpr int32_t BREAKER = 360500271, TRAINING = 360500013;
  const int32_t gain = Data::GetItemInfo(BREAKER)->itemEffectTypeParam[0],
                needed = Data::GetLimitBreakExpTableInfo(0)->requiredExp[character(PLAYER).rarity()];
  // The division rounds up, to find the fewest breakers that fill the first stage. With 100 needed
  // and a gain of 30, (100 + 29) / 30 gives 4.
  const int32_t GP = character(PLAYER).status().totalParam().GP(), owned = Reward::GetNumPossessions(BREAKER),
                num = (needed + gain - 1) / gain;
  for (const StrengtheningMaterials& materials : {StrengtheningMaterials{}, {{BREAKER, owned + 1}}, {{TRAINING, 1}}})
    EXPECT_FALSE(Grow<LimitBreak>(PLAYER, materials));
  EXPECT_EQ(Reward::GetNumPossessions(BREAKER), owned);

  // Fills the stock up to 99, however many the new player had.
  Give(BREAKER, 99 - owned);
  ASSERT_TRUE(Grow<LimitBreak>(PLAYER, StrengtheningMaterials{{BREAKER, num}}));
  session.Load();
  EXPECT_EQ(character(PLAYER).limitBreakCount(), 1);
  // What goes beyond the first stage is kept: in the example of 100 and 30, four breakers would
  // leave 120.
  EXPECT_EQ(character(PLAYER).limitBreakExp(), num * gain);
  EXPECT_GT(character(PLAYER).status().totalParam().GP(), GP);
  EXPECT_EQ(Reward::GetNumPossessions(BREAKER), 99 - num);

  // The last one may give more than there is room for; then there is none.
  character(PLAYER).SetLimitBreakExp(character(PLAYER).maxLimitBreakExp() - 1);
  EXPECT_TRUE(Grow<LimitBreak>(PLAYER, StrengtheningMaterials{{BREAKER, 1}}));
  // One point was missing, and whatever the breaker gives beyond it is cut off at the maximum.
  EXPECT_EQ(character(PLAYER).limitBreakExp(), character(PLAYER).maxLimitBreakExp());
  EXPECT_EQ(character(PLAYER).limitBreakCount(), 9);
  EXPECT_FALSE(Grow<LimitBreak>(PLAYER, StrengtheningMaterials{{BREAKER, 1}}));

  // Works on a copy of the item, so the shared master data stays as it is. Behind the gain come
  // the conditions for rarity, position and owner, where -1 fits everyone.
  const auto fits = [&](int32_t rarity, int32_t position, int32_t owner) {
    ItemInfo item = *Data::GetItemInfo(BREAKER);
    item.itemEffectTypeParam = {100, rarity, position, owner, -1, -1};
    return CanBreakLimit(character(PLAYER), item);
  };
  const int32_t rarity = +character(PLAYER).rarity(), own = +character(PLAYER).info()->fieldPosition,
                club = character(PLAYER).info()->affiliationNo;
  // The owner may be a club or a single character: the player's club number fits and so does his
  // own ID, but not the next club or the captain's ID.
  const std::tuple<int32_t, int32_t, int32_t, bool> MATERIALS[] = {
      {-1, -1, -1, true}, {rarity, own, -1, true}, {rarity + 1, -1, -1, false}, {-1, own + 1, -1, false}, {-1, -1, club, true}, {-1, -1, club + 1, false},
      {-1, -1, character(PLAYER).ID(), true}, {-1, -1, character(CAPTAIN).ID(), false}};
  for (const auto& [forRarity, position, owner, expected] : MATERIALS)
    EXPECT_EQ(fits(forRarity, position, owner), expected) << forRarity << " " << position << " " << owner;
}

TEST_F(GrowthTest, SkillsAreReleasedOneAfterTheOther) {
  constexpr int32_t BOOK = 360800011;
  const auto release = [&](int32_t characterID, size_t index) { return Grow<SkillRelease>(characterID, index); };
  const CharacterSkills skills = GetReleasableSkills(character(CAPTAIN));
  // With four skills the indices run from 0 to 3, so the 4 tried below lies just past the end.
  ASSERT_EQ(skills.size(), 4u);
  EXPECT_FALSE(release(CAPTAIN, 0)) << "without the book";
  Give(BOOK, 4);
  EXPECT_FALSE(release(CAPTAIN, 1)) << "before the first";
  EXPECT_FALSE(release(CAPTAIN, 4));
  EXPECT_FALSE(release(-1, 0));
  EXPECT_EQ(Reward::GetNumPossessions(BOOK), 4);
  ASSERT_TRUE(release(CAPTAIN, 0));
  EXPECT_FALSE(release(CAPTAIN, 0)) << "twice";
  ASSERT_TRUE(release(CAPTAIN, 1));
  session.Load();
  EXPECT_TRUE(character(CAPTAIN).IsSkllEnabled(skills[0]->flagIndex) && character(CAPTAIN).IsSkllEnabled(skills[1]->flagIndex));
  // Of the four books one is left, so the first two skills cost three together.
  EXPECT_EQ(Reward::GetNumPossessions(BOOK), 1);

  ASSERT_TRUE(release(PLAYER, 0));
  // Plenty of books, so that their lack cannot be the reason for the refusal. The obstacle is
  // asked for by name because the request tells only that it failed.
  Give(BOOK, 9);
  EXPECT_EQ(GetSkillObstacle(character(PLAYER), GetReleasableSkills(character(PLAYER)), 1), SkillObstacle::Rarity);
  EXPECT_FALSE(release(PLAYER, 1));
}

TEST_F(GrowthTest, TheGaugeCountsOneLimitBreakAfterTheOther) {
  const int32_t stage = Data::GetLimitBreakExpTableInfo(0)->requiredExp[character(PLAYER).rarity()];
  engine::SceneObject* place = session.main->CreateGameObject("figure");
  // Each row holds a gain, then the count and the experience expected at the end. In the third,
  // stage + 5 and 2 * stage make 3 * stage + 5, so three stages are full and 5 are left over. The
  // second ends exactly on a stage, which already counts.
  const std::tuple<LimitBreakDemo::Gain, int32_t, int32_t> GAINS[] = {
      {{.limitBreakExp = 20, .acquiredLimitBreakExp = 10}, 0, 30},
      {{.limitBreakExp = 20, .acquiredLimitBreakExp = stage - 20}, 1, stage},
      {{.limitBreakCount = 1, .limitBreakExp = stage + 5, .acquiredLimitBreakExp = 2 * stage}, 3, 3 * stage + 5},
      // More than there is room for, nothing, and a copy that waits for the next rank
      {{.limitBreakCount = 8, .limitBreakExp = 9 * stage - 1, .acquiredLimitBreakExp = stage}, 9, 9 * stage},
      {{.limitBreakCount = 9, .limitBreakExp = 9 * stage, .itemChanged = true}, 9, 9 * stage},
      {{.limitBreakExp = 20, .acquiredLimitBreakExp = stage, .highRarityGet = true}, 0, 20}};
  for (const auto& [gain, count, exp] : GAINS) {
    bool ended = false;
    // The callback writes to a local of this round, so the round must not end before it has run.
    // Exit comes last, as the gauge is still read after the end.
    LimitBreakDemo* demo =
        session.Add<LimitBreakDemo>(&character(PLAYER), gain, LimitBreakDemo::Place{place}, [&ended] { ended = true; });
    ASSERT_TRUE(session.StepUntil([&ended] { return ended; }));
    EXPECT_EQ(demo->GetLimitBreakCount(), count);
    EXPECT_EQ(demo->GetLimitBreakExp(), static_cast<float>(exp));
    demo->Exit();
  }
}

TEST_F(GrowthTest, BooksTeachMovesAndLessonsImproveThem) {
  // A shot that all can learn, one for players of the wind alone, and a lesson for any move
  constexpr int32_t BOOK = 360210011, WIND_BOOK = 360210041, LESSON = 360500261, SHOT = 170100200;
  const auto learn = [&](int32_t book) { return Grow<SpecialMoveLearn>(PLAYER, book); };
  const auto practise = [&](int32_t slot, const StrengtheningMaterials& materials) {
    return Grow<SpecialMoveStrengthen>(PLAYER, slot, materials);
  };
  // Finds the move again at each call, so it stays right after a load. The slot must hold a move,
  // as the pointer is followed without a test.
  const auto move = [&](size_t slot) -> CharacterEntity::SpecialMove& { return *character(PLAYER).specialMoves()[slot]; };
  // Without this the wind book would fit, and its refusal below would prove nothing.
  ASSERT_NE(character(PLAYER).info()->attribute, Define::Attribute::Wind);
  const int32_t first = move(0).ID();
  ASSERT_NE(first, SHOT);
  EXPECT_FALSE(learn(BOOK)) << "without the book";
  Give(BOOK, 3);
  Give(WIND_BOOK, 1);
  // The wind book is in hand, so it is refused for its attribute. A lesson improves a move but
  // cannot teach one.
  for (const int32_t wrong : {WIND_BOOK, LESSON, -1}) EXPECT_FALSE(learn(wrong)) << wrong;
  ASSERT_TRUE(learn(BOOK));
  EXPECT_FALSE(learn(BOOK)) << "twice";
  session.Load();
  EXPECT_EQ(move(0).ID(), first);
  EXPECT_EQ(move(1).ID(), SHOT);
  EXPECT_EQ(move(1).limitBreakExp(), 0);
  // Three were given and one was used; the refused second try has taken none.
  EXPECT_EQ(Reward::GetNumPossessions(BOOK), 2);

  const int32_t lessons = Reward::GetNumPossessions(LESSON);
  // Two books are left at this point, so 3 are too many. The last list mixes a good entry with a
  // negative one, and the good one must not be taken either.
  for (const StrengtheningMaterials& wrong :
       {StrengtheningMaterials{}, {{WIND_BOOK, 1}}, {{BOOK, 3}}, {{LESSON, lessons + 1}}, {{BOOK, 1}, {LESSON, -1}}})
    EXPECT_FALSE(practise(1, wrong));
  // The book teaches the move in slot 1. Slot 0 holds another move, slot 2 is still empty and -1
  // is no slot.
  for (const int32_t slot : {-1, 0, 2}) EXPECT_FALSE(practise(slot, {{BOOK, 1}})) << slot;
  EXPECT_EQ(Reward::GetNumPossessions(BOOK), 2);
  const int32_t power = move(1).CalcPower();
  ASSERT_TRUE(practise(1, {{BOOK, 1}}));
  ASSERT_TRUE(practise(1, {{LESSON, 1}}));
  session.Load();
  EXPECT_EQ(move(1).limitBreakCount(), 1) << "a further book is worth the first limit break";
  // The book lifts the move to the experience of its first limit break, and the lesson adds its
  // own gain on top.
  EXPECT_EQ(move(1).limitBreakExp(), CharacterEntity::SpecialMove::ToLimitBreakExp(move(1).info->rarity, 1) +
                                         Data::GetItemInfo(LESSON)->itemEffectTypeParam[0]);
  EXPECT_GT(move(1).CalcPower(), power);
  EXPECT_EQ(session.player.characterRecord->maxSpecialMoveLevels[0], 1);

  // One book is still in hand, so the refusal comes from the full move and not from a lack of
  // material.
  move(1).SetLimitBreakExp(move(1).maxLimitBreakExp());
  EXPECT_FALSE(practise(1, {{BOOK, 1}}));
}

}  // namespace
