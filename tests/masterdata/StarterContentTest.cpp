/*
 * Loads the real tables of the game through Data and Store and checks that they fit together:
 * links lead to records, characters and stages are complete, and numbers that the code asks for
 * exist. The fixture loads the important and common groups before each test. Teams and shop goods
 * are not part of these, so the tests load them per area or shop and wait for the store before
 * they read. Data is reached through static functions, so what was loaded last is what the next
 * lookup sees.
 */
#include <gmock/gmock.h>

#include <iostream>
#include <set>

#include "engine/Numbers.h"
#include "framework/Scramble.h"
#include "masterdata/DataTables.h"
#include "masterdata/Store.h"
#include "player/Reward.h"

using namespace Orvane;
using testing::IsEmpty;
using Level = Define::DifficultyLevel;

namespace {
/// The tables that the game comes with, loaded as the game loads them.
class StarterContentTest : public testing::Test {
 protected:
  // Faults of loading go to std::clog, so its output is caught for the time of loading and has to
  // be empty, together with the errors of the store.
  StarterContentTest() {
    std::ostringstream faults;
    std::streambuf* const log = std::clog.rdbuf(faults.rdbuf());
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    // Loading may still be under way when the calls return. Without the wait, faults could be
    // missed and the tests would read unfinished tables.
    store.Wait();
    // Has to happen before faults goes out of scope, or std::clog would write into a buffer that
    // no longer exists.
    std::clog.rdbuf(log);
    EXPECT_EQ(faults.str() + store.errors, "");
  }

  // Needed before a test reads the teams of a stage. The caller gives the category and the area,
  // and the teams are ready on return.
  void LoadTeams(StageCategory category, int32_t areaID) {
    Data::LoadGroupOfTeam(category, areaID);
    store.Wait();
  }

  // As a member it is built before the constructor's body runs, so it is there when the first
  // group is loaded.
  Store store;
};

/// Every number of a link leads to a record; -1 and 0 lead nowhere on purpose.
template <class List, class Number, class Find>
void ExpectLinks(const char* what, const List& list, Number number, Find find) {
  const auto check = [&](int32_t ID) { EXPECT_TRUE(ID == -1 || ID == 0 || find(ID) != nullptr) << what << " " << ID; };
  for (const auto* record : list) {
    // std::invoke accepts a pointer to a member as well as a function. The member may be one
    // number or an array of them; the next line tells them apart at compile time by begin().
    const auto& value = std::invoke(number, *record);
    if constexpr (requires { value.begin(); }) std::ranges::for_each(value, check);
    else check(value);
  }
}
// Gives the item lookup a short name that can also be passed to ExpectLinks.
ItemInfo* Item(int32_t ID) { return Data::GetItemInfo(ID); }
}  // namespace

TEST_F(StarterContentTest, SixtyCharactersAreComplete) {
  const auto& people = *Data::GetCharacterInfoList(CharacterInfoType::Base, Level::None);
  EXPECT_EQ(people.size(), 60u);
  EXPECT_EQ(Data::GetCharacterInfoList(CharacterInfoType::Definition, Level::None)->size(), 61u) << "Varo comes twice";
  for (const int32_t granted : {100000103, 100016400, 100026000, 100016000}) EXPECT_NE(Data::GetCharacterInfo(granted), nullptr);
  std::set<std::string> names;
  // Shirt numbers by team. Inserting a number a second time reports false, which is how doubles
  // are noticed; the count of keys at the end is the count of teams.
  std::map<int32_t, std::set<int32_t>> numbers;
  for (const CharacterInfo* person : people) {
    SCOPED_TRACE(person->fullName);
    EXPECT_TRUE(names.insert(person->fullName).second);
    EXPECT_TRUE(numbers[person->affiliationNo].insert(person->uniformNumber).second) << "two of one number in a team";
    EXPECT_TRUE(person->growthBaseInfo && person->weightInfo && person->physicsInfo && person->skillInfo &&
                person->kizunaInfo && person->affiliationInfo && person->featureInfo);
    // ASSERT and not EXPECT, because the next line dereferences the pointer. The same goes for the
    // other asserts before an access.
    ASSERT_NE(person->figureInfo, nullptr);
    const CharacterFigureInfo& figure = *person->figureInfo;
    EXPECT_TRUE(figure.sizeInfo && figure.characterAnimationInfo && figure.characterUniformInfo && figure.signInfo);
    EXPECT_TRUE(figure.characterUniformInfo->bodyModelInfo);
    EXPECT_FALSE(person->puppetInfoList.empty());
    EXPECT_NE(Data::GetLevelUpParamInfo(person->growthType, person->growthSpeed, 60), nullptr);
    EXPECT_NE(Data::GetCharacterNameInfo(person->shortID), nullptr);
    const CharacterParamInfo& values = person->characterParamInfo;
    EXPECT_TRUE(values.GP > 0 && values.TP > 0 && values.stepPointKick > 0 && values.stepPointCatch > 0);
    EXPECT_FALSE(person->detail.empty());
    const SpecialMoveInfo* move = Data::GetSpecialMoveInfo(person->specialMoveIDs[0]);
    ASSERT_NE(move, nullptr);
    // Works both ways: a goalkeeper's first move is a keeper's move, and no other player has one
    // in that place.
    EXPECT_EQ(move->type == Define::SpecialMoveType::Keeper, person->fieldPosition == Define::FieldPosition::GK);
    // Each of the five rarities needs its evolution material, as a gap would stop a character
    // halfway.
    for (int32_t rarity = 0; rarity < 5; ++rarity)
      EXPECT_NE(Data::GetCharacterEvolutionInfo(person->evolutionMaterialIDs[rarity]), nullptr) << rarity;
  }
  EXPECT_EQ(numbers.size(), 8u);
}

TEST_F(StarterContentTest, EveryLinkLeadsSomewhere) {
  const auto& people = *Data::GetCharacterInfoList(CharacterInfoType::Base, Level::None);
  const auto character = [](int32_t ID) { return Data::GetCharacterInfo(ID); };
  ExpectLinks("specialMoveIDs", people, &CharacterInfo::specialMoveIDs, Data::GetSpecialMoveInfo);
  ExpectLinks("baseID", *Data::GetCharacterInfoList(CharacterInfoType::Definition, Level::None), &CharacterInfo::baseID,
              character);
  // The targets are nested one level deeper than ExpectLinks can follow, so they are walked by
  // hand. Here only -1 means none; a 0 counts as a broken link.
  for (const auto* kizuna : Data::GetCharacterKizunaInfoList()) {
    for (const KizunaTargetInfo& target : kizuna->kizunaTarget) {
      EXPECT_TRUE(target.targetCharacterID == -1 || character(target.targetCharacterID));
      for (int32_t ID : target.effectIDs) EXPECT_TRUE(ID == -1 || Data::GetKizunaInfo(ID));
    }
  }
  // Unlike most links here, neither may be empty: each skill needs an effect that exists and an
  // item in the first place.
  for (const auto* skills : Data::GetCharacterSkillInfoList())
    for (const auto& skill : skills->skillList)
      EXPECT_TRUE(Data::GetSkillInfo(skill.effectID) && Item(skill.needItems[0].itemID)) << skill.effectID;
  for (const auto* step : Data::GetCharacterEvolutionInfoList())
    for (const NeedItem& need : step->evolutionInfo.needItems) EXPECT_TRUE(Item(need.itemID)) << need.itemID;
  for (const auto* rarity : Data::GetRarityInfoList())
    for (const LevelCapInfo& cap : rarity->levelCapInfos) {
      // A cap may do without an item, but both of its levels have to be in the table of
      // experience.
      EXPECT_TRUE(cap.itemID == -1 || Item(cap.itemID)) << cap.itemID;
      EXPECT_TRUE(Data::GetExpTableInfo(cap.conditionLevel) && Data::GetExpTableInfo(cap.releaseLevel));
    }
  for (const auto* move : Data::GetSpecialMoveInfoList()) {
    EXPECT_EQ(move->specialMoveClipInfos.size(), 1u) << move->name;
    // Looks for a book that teaches exactly this move, by comparing the records themselves.
    const bool taught =
        std::ranges::any_of(Data::GetSecretBookInfoList(), [&](const auto* book) { return book->specialMoveInfo == move; });
    // Several players bring their own moves together for the others.
    EXPECT_EQ(taught, move->category != Define::SpecialMoveCategory::Override) << move->name;
    EXPECT_TRUE(move->statusCondition == -1 || Data::GetStatusConditionInfo(move->statusCondition)) << move->name;
    // Fails both for a number without a record and for a record without a number.
    EXPECT_EQ(move->partnerConditionID != -1, move->specialMovePartnerConditionInfo != nullptr) << move->name;
  }
  ExpectLinks("recycleItemID", Data::GetItemInfoList(), &ItemInfo::recycleItemID, Item);
  ExpectLinks("stickerID", Data::GetAffiliationInfoList(), &AffiliationInfo::stickerID, Data::GetStickerInfo);

  // Goods are loaded shop by shop. They have to be there before the list is asked for, so the loop
  // waits each time.
  for (const auto* shop : Data::GetShopInfoList(true, 0)) {
    Data::LoadGroupOfShopItem(std::array{shop->ID}, {});
    store.Wait();
    const auto* goods = Data::GetShopItemInfoList(shop->ID);
    ASSERT_TRUE(goods != nullptr && !goods->empty()) << shop->name;
    for (const ShopItemInfo* good : *goods) {
      // The store knows its prices itself.
      if (shop->ID == Define::SHOP_ID_REAL_MONEY) continue;
      EXPECT_GT(good->price, 0);
      // Sells one by one what is no thing, to whoever asks for it elsewhere.
      if (shop->ID == Define::SHOP_ID_OTHER) continue;
      // A shop may sell things or characters, and both are given by a number in the same field.
      EXPECT_TRUE(Item(good->items[0].ID) || Data::GetCharacterInfo(good->items[0].ID)) << good->name;
      // A good whose category has no tab in this shop could not be found by the player.
      EXPECT_TRUE(
          std::ranges::any_of(shop->categories, [&](const auto& tab) { return tab.category == good->category; }));
      EXPECT_NE(Data::GetShopItemCategoryInfo(good->category), nullptr);
    }
    // Stands after the loop over the goods, so it holds for the two exceptional shops as well.
    EXPECT_NE(Data::GetPuppetInfo(shop->puppetID), nullptr);
  }

  for (const auto* field : Data::GetFieldInfoList()) {
    EXPECT_TRUE(field->placeInfo && field->ballInfo && field->fieldShadowInfos[4]) << field->name;
    EXPECT_NE(Data::GetAnnouncerInfo(field->announcerID), nullptr);
  }
  for (const auto* character : Data::GetHomeCharacterInfoList()) EXPECT_EQ(character->voiceInfoList.size(), 6u);
  const auto cue = [](SoundCueType type, int32_t ID) { return Data::GetSoundCueInfo(type, ID) != nullptr; };
  for (const auto* set : Data::GetSoundGroupInfoList()) {
    // A sound set may leave none of these out: there is no exception for -1, unlike with the links
    // above.
    for (int32_t ID :
         {set->trekkalBGMID, set->battleBGMID, set->matchFirstHalfBGMID, set->winBGMID, set->rankingTopBGMID})
      EXPECT_TRUE(cue(SoundCueType::BGM, ID)) << ID;
    for (int32_t ID : {set->battleWinJingleID, set->vsJingleID, set->goalJingleID, set->storyMapClearJingleID})
      EXPECT_TRUE(cue(SoundCueType::Jingle, ID)) << ID;
  }
}

/// The backend counts coins and scout tickets: without a key that it knows, nobody would ever receive them.
TEST_F(StarterContentTest, CoinsAndScoutTicketsAreGivenByTheirKeys) {
  // Tells which rewards the backend keeps count of: both kinds of coins and the tickets.
  // Everything else is not counted there.
  const auto isCounted = [](int32_t ID) {
    const auto type = Reward::GetItemType(ID);
    return type == Reward::ItemType::FreeGameMoney || type == Reward::ItemType::ChargedGameMoney ||
           type == Reward::ItemType::GachaTicket;
  };
  const auto catalogue = engine::ReadContentFile("Backend/Catalogue.data.json");
  ASSERT_TRUE(catalogue);
  const auto expectKey = [&](const auto& item) {
    // Searches the catalogue as plain text, without parsing it. The file therefore has to write
    // the key with one space after the colon.
    const bool known = catalogue->find("\"key\": \"" + item.achievementKey + "\"") != std::string::npos;
    // Without a key the item must be one that isn't counted. With a key, the catalogue has to know
    // it, even if the item would not need one. Coins with an empty key fail, and so does a stone
    // with a misspelt one.
    EXPECT_TRUE(item.achievementKey.empty() ? !isCounted(item.ID) : known) << item.ID << " " << item.achievementKey;
  };
  // Only first clears and completed achievements may give counted things, since their items carry
  // a key. Drops, gifts, special rewards and shop goods must not contain any.
  for (const auto* series : Data::GetSeriesInfoList(Define::Series::None, true, 0))
    for (const AreaInfo* area : series->areaInfoList)
      for (const StageInfo* stage : *area->GetStageInfoList(Level::Lv1)) {
        for (const auto& item : stage->firstClearItems) expectKey(item);
        for (const auto& item : stage->achievementCompleteItems) expectKey(item);
        for (const auto& item : stage->dropItems) EXPECT_FALSE(isCounted(item.ID)) << stage->name;
      }
  // Gifts are numbered from 1 without a gap. The loop ends at the first number that is missing, so
  // gifts behind a gap would go unchecked.
  for (int32_t ID = 1; const ClubGiftInfo* gift = Data::GetClubGiftInfo(ID); ++ID)
    for (const auto& item : gift->items) EXPECT_FALSE(isCounted(item.ID)) << "from the fans: " << ID;
  for (const SpecialRewardInfo* reward : *Data::GetSpecialRewardInfoList(1))
    EXPECT_FALSE(isCounted(reward->item.ID)) << reward->item.ID;
  for (const auto* shop : Data::GetShopInfoList(true, 0)) {
    // The backend itself delivers what is paid there.
    if (shop->ID == Define::SHOP_ID_REAL_MONEY) continue;
    Data::LoadGroupOfShopItem(std::array{shop->ID}, {});
    store.Wait();
    for (const ShopItemInfo* good : *Data::GetShopItemInfoList(shop->ID))
      for (const auto& item : good->items) EXPECT_FALSE(isCounted(item.ID)) << good->name;
  }
}

/// What a match asks for by a fixed number or name.
TEST_F(StarterContentTest, AMatchFindsItsRecords) {
  for (int32_t clip : {101, 102, 103, 201, 301, 302, 401, 402, 403, 501, 502, 503, 601, 602, 603})
    EXPECT_NE(Data::GetGoalClipInfo(clip), nullptr) << clip;
  for (int32_t clip : {101, 302}) EXPECT_NE(Data::GetLineupClipInfo(clip), nullptr) << clip;
  // This record is found by its name, so the spelling has to match the table exactly.
  EXPECT_NE(Data::GetCharacterWeightInfo("普通"), nullptr);
  // Checked first because two null pointers would be equal in the next line and hide a missing
  // record.
  ASSERT_NE(Data::GetStatusConditionInfo(29000), nullptr);
  EXPECT_EQ(Data::GetStatusConditionInfo(29000), Data::GetStatusConditionInfo(Define::StatusCondition::Kavir, 0));
  for (const auto* tactics : Data::GetTacticsInfoList()) {
    EXPECT_NE(Data::GetTacticsOccurInfo(tactics->invocationCondition), nullptr) << tactics->name;
    EXPECT_LE(+tactics->invocationCondition, 3) << "nobody could use it";
  }
  // The classes must leave no gap, as between 99 and 100 trophies, and the highest must have no
  // upper end that 5000 would pass.
  for (int32_t trophies : {0, 99, 100, 750, 5000}) EXPECT_NE(Data::GetClassInfoByNumTrophy(trophies), nullptr) << trophies;
  for (const auto* card : Data::GetMatchingStickerInfo()) EXPECT_NE(Data::GetStickerInfo(card->ID), nullptr) << card->ID;
  EXPECT_EQ(Data::GetMatchingStickerInfo().size(), 10u);
  const auto& slowDown = Data::GetBallSpeedDownInfo();
  EXPECT_LT(slowDown.front()->speedDownRates.values[0], slowDown.back()->speedDownRates.values[0])
      << "the best keeper slows a shot most";
  EXPECT_NE(Data::GetAnnouncerInfo(10100)->voiceInfo, nullptr);
  for (const StageInfo* stadium : Data::tables().f_multiStageInfoList)
    for (const int32_t ID : stadium->prohibitionIDs)
      if (const ProhibitionInfo* rule = Data::GetProhibitionInfo(ID)) {
        EXPECT_TRUE(stadium->IsProhibitionEnabled(rule->type)) << stadium->name << ": " << rule->text;
      }

  std::set<Define::SpecialMoveCategory> categories;
  std::set<Define::GimmickType> gimmicks;
  for (const auto* move : Data::GetSpecialMoveInfoList()) categories.insert(move->category);
  for (const auto* gimmick : Data::GetGimmickInfoList()) gimmicks.insert(gimmick->type);
  // As many different categories as the enum has, so each one is used by at least one move.
  EXPECT_EQ(categories.size(), static_cast<size_t>(+Define::SpecialMoveCategory::Num));
  EXPECT_EQ(gimmicks.size(), 7u);
  // The result of a combination has to exist. Among its parts, -1 marks a place that isn't used.
  for (const auto* condition : Data::GetSpecialMoveOverrideConditionInfoList()) {
    EXPECT_NE(Data::GetSpecialMoveInfo(condition->overrideSpecialMoveID), nullptr);
    for (const auto& part : condition->conditions)
      EXPECT_TRUE(part.specialMoveID == -1 || Data::GetSpecialMoveInfo(part.specialMoveID));
  }
}

TEST_F(StarterContentTest, TheMapCanBePlayedFromTheFirstStageToTheLast) {
  constexpr int32_t STRONG_ENEMY_AREA = 550000100;
  std::set<int32_t> rivals;
  // The area of the strong enemies is put in by its number, and the areas of all series are added
  // behind it.
  std::vector<const AreaInfo*> areas{Data::GetAreaInfo(STRONG_ENEMY_AREA)};
  for (const auto* series : Data::GetSeriesInfoList(Define::Series::None, true, 0)) {
    EXPECT_FALSE(series->areaInfoList.empty()) << series->name;
    areas.insert(areas.end(), series->areaInfoList.begin(), series->areaInfoList.end());
  }
  for (const AreaInfo* area : areas) {
    SCOPED_TRACE(area->name);
    EXPECT_NE(Data::GetSoundGroupInfo(area->soundSetID), nullptr);
    for (const Level level : {Level::Lv1, Level::Lv2, Level::Lv3}) {
      const auto* stages = area->GetStageInfoList(level);
      // Only the first level is required. Higher ones may be missing altogether or have an empty
      // list.
      if (level != Level::Lv1 && (stages == nullptr || stages->empty())) continue;
      ASSERT_NE(stages, nullptr);
      // The category of the first stage stands for the whole list. The teams have to be there
      // before enemyTeamInfo is read further down.
      LoadTeams(stages->front()->category, area->ID);
      std::set<int32_t> reachable;
      for (const StageInfo* stage : *stages) {
        SCOPED_TRACE(stage->name);
        const int32_t before = stage->releaseConditionInfos[0].releaseStageID;
        // A stage may be open from the start, follow an earlier one of this list, or wait for one
        // found elsewhere at the same level.
        EXPECT_TRUE(before == -1 || reachable.contains(before) || Data::GetStageInfo(before, level)) << before;
        reachable.insert(stage->ID);
        const StageSettingInfo* setting = Data::GetStageSettingInfo(stage->ID, level);
        ASSERT_TRUE(setting != nullptr && setting->formMatchInfo != nullptr);
        EXPECT_NE(Data::GetFieldInfo(setting->fieldID), nullptr);
        const std::string goal = setting->GetVictoryConditionText();
        // A $ that is left over would be a placeholder nobody has filled in, and the player would
        // see it.
        EXPECT_TRUE(!goal.empty() && goal.find('$') == goal.npos) << goal;
        for (const auto& item : stage->firstClearItems)
          EXPECT_TRUE(item.ID == -1 || !Reward::GetName(item.ID).empty()) << item.ID;
        for (const auto& item : stage->dropItems) EXPECT_TRUE(item.ID == -1 || Item(item.ID)) << item.ID;
        // Number and record have to agree for each of the three achievements: both are there or
        // both are missing.
        for (int n = 0; n < 3; ++n)
          EXPECT_EQ(stage->achievementIDs[0][n] != -1, stage->achievementInfos[0][n] != nullptr) << n;
        EXPECT_TRUE(stage->getCharacterID == -1 || Data::GetCharacterInfo(stage->getCharacterID));
        using enum Define::StageType;
        // Stages of other types are skipped because the checks below need an opponent.
        if (stage->type != Match && stage->type != Boss && stage->type != Secret) continue;
        ASSERT_NE(stage->enemyTeamInfo, nullptr);
        EXPECT_EQ(stage->teamID != -1, stage->teamInfo != nullptr);
        // An opponent is required, while the player's side may come without a fixed team. The line
        // above makes sure that a null here means no team was asked for.
        for (const TeamInfo* team : {stage->enemyTeamInfo, stage->teamInfo}) {
          if (team == nullptr) continue;
          // Collected over all areas and levels; the check at the end wants each of the eight
          // teams to turn up.
          rivals.insert(team->stickerID);
          EXPECT_TRUE(team->formationInfo && team->captainInfo && Data::GetStickerInfo(team->stickerID));
          EXPECT_NE(Data::GetTeamColorInfo(team->teamColor), nullptr);
          for (int32_t ID : team->aiIDs) {
            EXPECT_NE(Data::GetCOMInfo(ID), nullptr);
            EXPECT_NE(ID, 20000) << "an easier match would cost coins and change nothing";
          }
          for (const CharacterInfo* member : team->memberInfos) {
            ASSERT_NE(member, nullptr) << "six places";
            EXPECT_FALSE(member->fullName.empty());
          }
          EXPECT_EQ(+team->memberInfos[0]->fieldPosition, +Define::FieldPosition::GK) << "the keeper stands first";
        }
      }
    }
  }
  EXPECT_EQ(rivals.size(), 8u) << "every team plays somewhere";
}

TEST_F(StarterContentTest, PositionsLieOnThePitch) {
  // The names that formations and tactics noted while the fixture loaded them.
  std::vector<std::string> files = Data::TakePositionFiles();
  // Lessons put both teams where they like.
  std::erase_if(files, [](const std::string& name) { return name.starts_with("Texts/Tutorials/"); });
  // One file for each formation and tactic. This holds only after the lessons are taken out.
  EXPECT_EQ(files.size(), Data::GetFormationInfoList().size() + Data::GetTacticsInfoList().size());
  for (const std::string& name : files) {
    SCOPED_TRACE(name);
    auto text = engine::ReadContentFile(name + ".bytes");
    ASSERT_TRUE(text);
    // The files are stored scrambled and are decoded in place, so the text can be split only after
    // this.
    Scramble::Decode(std::span(reinterpret_cast<uint8_t*>(text->data()), text->size()));
    const auto lines = engine::Split(*text, "\n");
    ASSERT_GE(lines.size(), 3u);
    // Formations keep to their own half. Tactics may lead anywhere, and theirs is the other way round: they attack towards +z.
    const int32_t nearest = name.starts_with("Texts/Tactics/") ? -41 : 0;
    for (size_t n = 1; n < lines.size() && !lines[n].empty(); ++n) {
      const auto fields = engine::Split(lines[n], ",");
      ASSERT_GE(fields.size(), 4u);
      // Field 1 may go 28 to either side of the middle, and field 3 is z. Both have to be whole
      // numbers, as the result of parsing is used without a check.
      EXPECT_LE(std::abs(*engine::ParseNumber<int32_t>(fields[1])), 28);
      const int32_t z = *engine::ParseNumber<int32_t>(fields[3]);
      EXPECT_TRUE(z >= nearest && z <= 41) << z;
    }
  }
}

TEST_F(StarterContentTest, TheGameIsTuned) {
  for (int32_t type : {100, 210, 220, 234, 252, 370, 400, 974})
    EXPECT_NE(Data::GetDefineParamByDataInt(static_cast<Define::ParamType>(type)), nullptr) << type;
  EXPECT_NE(Data::GetStepPointInfo(999), nullptr);
  // Index 999 is the upper end that is asked for, here as with the step points, so the table has
  // to reach that far.
  EXPECT_GT(Data::GetRangeInfo()->arrowPullRangePercentages[999], 0);
  // The rates are looked up one by one, so not a single percentage from 50 to 100 may be missing.
  for (int32_t rate = 50; rate <= 100; ++rate) EXPECT_NE(Data::GetSpecialmoveRouletteInfo(rate), nullptr);
  // Includes Enthusiasm itself, whereas the loop over the rarities stops before Num, which is a
  // count and no rarity.
  for (int32_t mood = 0; mood <= +Define::StampAttribute::Enthusiasm; ++mood)
    EXPECT_NE(Data::GetStampInfoAtRandom(static_cast<Define::StampAttribute>(mood)), nullptr) << mood;
  for (int32_t rarity = 0; rarity < +Define::Rarity::Num; ++rarity) {
    EXPECT_NE(Data::GetRarityInfo(static_cast<Define::Rarity>(rarity)), nullptr);
    EXPECT_GT(Data::GetLimitBreakExpTableInfo(9)->totalExp.values[rarity], 0);
    const auto* chances = Data::GetSpecialMoveSuccessProbabilityInfo({}, -1, static_cast<Define::Rarity>(rarity));
    ASSERT_NE(chances, nullptr);
    const auto& chance = chances->FPSuccessProbabilities;
    // The three chances share one hundred per cent. What is left of it is the chance that none of
    // them applies.
    EXPECT_LE(chance[0] + chance[1] + chance[2], 100);
  }
}
