/*
 * Shows a bond partner, the effects of the bond, and the ways to get him. OnLoad asks for the
 * prefabs and for shop goods that are not there yet. OnMenuSpriteSet fills the dialog and opens it
 * without waiting for those goods; when they have come, OnUpdate works out the routes once more.
 * The CanGetIn functions search the master data for him, and OnScrolling fills the rows of the
 * list from f_ranks.
 */
#include "screens/character/KizunaDetail.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Shops.h"
#include "masterdata/Stages.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;

namespace {

constinit const DialogLook LOOK{.name = "KizunaDetail",
                                .layout = "MenuPrefabs/Subs/sub_character_kizuna_detail",
                                .title = {},
                                .message = {},
                                .openSound = Define::SE::Dialog,
                                .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}};
constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_character_kizuna";
constexpr int32_t SCROLL_ITEM_NUM = 5;
/// Everybody begins with them.
constexpr int32_t FIRST_FRIEND = 490001600;

/// Rewards name a character as he is or as he comes.
bool IsSame(int32_t rewardID, const CharacterInfo& character) {
  const CharacterInfo* reward = Data::GetCharacterInfo(rewardID);
  // A reward of type Definition also counts for the character it is based on: one with ID 7 and
  // baseID 3 matches character 3. An unknown ID matches nobody.
  return reward != nullptr &&
         (reward->ID == character.ID || (reward->type == CharacterInfo::Type::Definition && reward->baseID == character.ID));
}

bool IsOpen(Define::Series series) { return !Data::GetSeriesInfoList(series, false, 0).empty(); }

bool IsSold(const CharacterInfo& character) {
  for (const ShopInfo* shop : Data::GetShopInfoList(false, 0)) {
    const RecordList<ShopItemInfo>* goods = Data::GetShopItemInfoList(shop->ID);
    // Goods that are not loaded come as null, and such a shop counts as not selling him for now.
    // Of an item with several parts, one that matches is enough.
    if (goods != nullptr && std::ranges::any_of(*goods, [&](const ShopItemInfo* item) {
          return item->CanUse(0) &&
                 std::ranges::any_of(item->items, [&](const auto& part) { return IsSame(part.ID, character); });
        }))
      return true;
  }
  return false;
}

}  // namespace

KizunaDetail::KizunaDetail(KizunaPartner partner, bool canGetInGacha)
    : Dialog(LOOK), f_partner(std::move(partner)), f_canGetInGacha(canGetInGacha) {
  // Ranks without an effect are left out, so a row number is not a rank: with effects at 0 and 2,
  // row 1 shows rank 2.
  for (int32_t rank = 0; rank < KizunaTargetInfo::EFFECT_NUM; ++rank)
    if (f_partner.HasEffect(rank)) f_ranks.push_back(rank);
}

// Where to get somebody

bool KizunaDetail::CanGetInTrekkal(const CharacterInfo& character) {
  // Only stages of level 1 are searched, and an area that has none is passed over.
  for (const SeriesInfo* series : Data::GetSeriesInfoList(Define::Series::None, false, 0))
    for (const AreaInfo* area : series->areaInfoList)
      if (const RecordList<StageInfo>* stages = area->GetStageInfoList(Define::DifficultyLevel::Lv1))
        if (std::ranges::any_of(*stages, [&](const StageInfo* stage) { return IsSame(stage->getCharacterID, character); }))
          return true;
  return false;
}

// The sources are asked one after the other, and the first that has him ends the search. The
// characters of the beginning are compared by their exact ID, the rewards by IsSame.
bool KizunaDetail::CanGetInOther(const CharacterInfo& character) {
  if (character.ID == FIRST_FRIEND ||
      std::ranges::find(Define::DefaultCharacterIDs, character.ID) != std::end(Define::DefaultCharacterIDs))
    return true;
  if (character.IsOtherInPeriod(Work().GetUnixTime()) || IsSold(character)) return true;
  // Serves the missions and the list after them alike, since the entries of both keep their prize
  // in item.
  const auto isPrize = [&](const auto* info) { return IsSame(info->item.ID, character); };
  for (const DataMissionType type : {DataMissionType::BeginnersGuide, DataMissionType::Normal})
    if (std::ranges::any_of(Data::GetMissionInfoList(type, false, 0), isPrize)) return true;
  if (std::ranges::any_of(Data::GetQ7iDInfoList(), isPrize)) return true;
  return std::ranges::any_of(Data::GetTutorialStageInfoList(), [&](const StageInfo* stage) {
    const AreaInfo* area = Data::GetAreaInfo(stage->areaID);
    // A tutorial stage counts only while the series of its area is open; one whose area is not
    // found counts too.
    return IsSame(stage->getCharacterID, character) && (area == nullptr || IsOpen(area->series));
  });
}

// Life

void KizunaDetail::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab({ROW, FigureThumbnail::FigurePrefab}, this);
  std::vector<int32_t> closed;
  // Only shops whose goods are still null are asked for. If there are none, f_loadingShops stays
  // false and the routes are shown just once.
  for (const ShopInfo* shop : Data::GetShopInfoList(false, 0))
    if (Data::GetShopItemInfoList(shop->ID) == nullptr) closed.push_back(shop->ID);
  f_loadingShops = !closed.empty();
  if (f_loadingShops) Data::LoadGroupOfShopItem(closed, {});
}

void KizunaDetail::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  ShowPartner();
  SetList(*f_menuSprites[SPRITE_DIALOG], ROW, SCROLL_ITEM_NUM, static_cast<int32_t>(f_ranks.size()));
  ShowRoutes();
  Open();
}

/// What shops sell may be known later.
void KizunaDetail::OnUpdate() {
  Dialog::OnUpdate();
  // The exchange has to stand last. It clears the flag only when the sprites are there and the
  // loading is over; further to the front it would use the flag up too early, and the routes would
  // never be shown with the loaded goods. In later ticks it gives false, and the method returns
  // here.
  if (f_menuSprites.empty() || Data::IsLoading() || !std::exchange(f_loadingShops, false)) return;
  ShowRoutes();
}

/// As long as the figure is there, the header takes it for a window of its own and stays aside.
void KizunaDetail::OnClosed(int32_t groupNo) {
  f_figure->Hide();
  Dialog::OnClosed(groupNo);
}

// What it shows

void KizunaDetail::ShowPartner() {
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  const CharacterInfo& info = *f_partner.info;
  // Without an entity the player does not have him. Level and rarity are then hidden, and the
  // figure is made from the ID alone.
  const bool owned = f_partner.entity != nullptr;
  dialog.SetText(info.fullName, "text_name");
  dialog.SetText(info.subtitle, "text_name_type");
  for (const PartAddress& part : {PartAddress("level"), PartAddress{"rarity", "character_info"}}) dialog.SetShown(owned, part);
  if (owned) {
    SetSign(dialog, Data::RarityImageNames, f_partner.entity->rarity(), {"rarity", "character_info"});
    dialog.SetText(ToText(f_partner.entity->level()), {"number", "level"});
  }
  dialog.SetShown(owned, "guide_get");
  dialog.SetShown(!owned, "guide_not_get");
  f_figure =
      AddTask(MakeTask<FigureThumbnail>(owned ? FigureThumbnail::Look::Of(*f_partner.entity) : FigureThumbnail::Look{info.ID},
                                        FigureThumbnail::Animation::Wait, FigureThumbnail::TextureSize::Large));
  f_figure->SetRenderLayer(dialog.GetRenderLayer());
  f_figure->DisableButton();
  f_figure->HideParts(FigureThumbnail::Parts::Num);
  if (!owned) f_figure->ShowFigureSaturation();
  f_figure->Hook(dialog.GetGameObject("null_figure"), false);
}

void KizunaDetail::ShowRoutes() {
  // Whether the gacha has him is not searched for here; the caller told the constructor.
  const std::pair<std::string_view, bool> routes[] = {
      {"trekkal", CanGetInTrekkal(*f_partner.info)}, {"gacha", f_canGetInGacha}, {"league", false}, {"etcetera", CanGetInOther(*f_partner.info)}};
  for (const auto& [route, open] : routes) {
    // Both states set their colors, so a second call can light a route that the first one left
    // dark.
    f_menuSprites[SPRITE_DIALOG]->SetColor(open ? Color(14, 163, 90) : Color(201, 217, 240), "color_base_" + std::string(route));
    f_menuSprites[SPRITE_DIALOG]->SetColor(open ? Color::white() : Color(94, 113, 150), "index_color_" + std::string(route));
  }
}

void KizunaDetail::OnScrolling(MenuSprite* row, int32_t index) {
  // An index outside f_ranks leaves the row untouched.
  if (index < 0 || index >= std::ssize(f_ranks)) return;
  const int32_t rank = f_ranks[static_cast<size_t>(index)];
  // The effect, its parameters and the rarity sign all go by the rank, not by the row.
  const KizunaInfo* effect = Data::GetKizunaInfo(f_partner.bond->effectIDs[static_cast<size_t>(rank)]);
  if (effect == nullptr) return;
  row->SetShown(!f_partner.IsActing(rank), "locked");
  row->SetShown(f_partner.IsActing(rank), "base_on");
  SetSign(*row, Data::RarityImageNames, rank, "rank_image");
  row->SetText(effect->name, "text_skill_name");
  // Line breaks in the description become spaces, so that the text runs on within the row.
  row->SetText(
      engine::Replace(GetKizunaDescription(*effect, f_partner.bond->effectParams[static_cast<size_t>(rank)]), "<br>", " "),
      "text_message");
}

}  // namespace Orvane
