// Bonds between characters of the starter content.
#include "engine/Touch.h"
#include "masterdata/Characters.h"
#include "player/StarterScreens.h"
#include "screens/character/CharacterKizuna.h"
#include "screens/character/KizunaDetail.h"
#include "ui/MenuSprite.h"

namespace Orvane {

// The three IDs name characters of the starter content. Ownership is what the tests vary: a test
// calls Own for the characters it wants present, and a partner not owned counts as absent.
struct KizunaTest : StarterScreens {
  static constexpr int32_t VARO = 490000100, FIRST_PARTNER = 490014100, SECOND_PARTNER = 490000500;
};

TEST_F(KizunaTest, APartnerHelpsMoreWithEachRank) {
  const std::shared_ptr<CharacterEntity> varo = Own(VARO);
  // The effects are worked out anew on each call from Varo's partners, so a call after Own sees
  // the newcomer.
  const auto effects = [&] { return KizunaEffects(GetKizunaPartners(*varo->info())); };
  EXPECT_EQ(effects().acting, 0) << "nobody is there yet";
  ASSERT_EQ(effects().all, 8);

  Own(FIRST_PARTNER, {.rarity = +Define::Rarity::C});
  EXPECT_EQ(effects().acting, 1);
  EXPECT_EQ(effects().list.front().count, 10);

  Own(SECOND_PARTNER, {.rarity = +Define::Rarity::SSS});
  const KizunaEffects both = effects();
  // The first partner alone gave one acting effect. The second, at SSS, brings the total to 4 of
  // the 8.
  EXPECT_EQ(both.acting, 4);
  EXPECT_EQ(both.list.size(), 6u) << "what both partners do is one line";
  // The shared line adds up: 10 from each partner makes 20.
  EXPECT_EQ(both.list.front().count, 20);
  EXPECT_EQ(both.list.back().count, 0) << "the third partner is still missing";
}

TEST_F(KizunaTest, EverybodyHasHisOwnPage) {
  for (const int32_t ID : {VARO, FIRST_PARTNER}) Own(ID);
  for (const int32_t ID : {VARO, FIRST_PARTNER}) {
    CharacterKizuna* screen = store.owner->AddTask(MakeTask<CharacterKizuna>(CharacterSortInfoList(), ID));
    ASSERT_TRUE(StepUntil([=] { return screen->CanMenuTouch(); })) << store.errors;
    EXPECT_EQ(screen->GetMenuSprites()[0]->GetText("text_name"), Data::GetCharacterInfo(ID)->formalName());
    screen->Exit();
    store.Step();
  }
}

TEST_F(KizunaTest, EachPartnerTellsWhereHeIs) {
  Own(VARO);
  Own(FIRST_PARTNER);
  CharacterKizuna* screen = store.owner->AddTask(MakeTask<CharacterKizuna>(CharacterSortInfoList(), VARO));
  ASSERT_TRUE(StepUntil([=] { return screen->CanMenuTouch(); })) << store.errors;
  const auto board = screen->GetMenuSprites()[1];
  EXPECT_FALSE(board->IsShown({"lock", "button_character_0"}));
  EXPECT_TRUE(board->IsShown({"lock", "button_character_1"}));
  // Partner 0 is owned and has no lock, partner 1 is not and has one, and place 4 has no partner
  // and so no button.
  EXPECT_FALSE(board->IsShown("button_character_4"));

  // The handler is called directly, so it has to cope with a place whose button is hidden.
  screen->OnButtonDecidedEnd("button_character_4", 1, 0);
  EXPECT_EQ(screen->GetNumChildMenus(), 0) << "there is nobody";
  for (const std::string_view partner : {"button_character_0", "button_character_1"}) {
    // The locked partner opens a page just as the owned one does.
    screen->OnButtonDecidedEnd(partner, 1, 0);
    ASSERT_EQ(screen->GetNumChildMenus(), 1);
    // The back key is posted again on each round, so a key that comes too early for the page does
    // no harm.
    ASSERT_TRUE(StepUntil([=, this] {
      store.world.touches().PostBackKey();
      return screen->GetNumChildMenus() == 0;
    })) << store.errors;
  }

  const CharacterInfo &varo = *Data::GetCharacterInfo(VARO), &stranger = *Data::GetCharacterInfo(SECOND_PARTNER);
  EXPECT_TRUE(KizunaDetail::CanGetInOther(varo)) << "everybody begins with him";
  EXPECT_TRUE(screen->ExistInGacha(varo));
  EXPECT_FALSE(KizunaDetail::CanGetInOther(stranger));
}

}  // namespace Orvane
