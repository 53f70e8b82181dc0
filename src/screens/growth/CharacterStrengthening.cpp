#include "screens/growth/CharacterStrengthening.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GrowthRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "match/play/CharacterStatus.h"
#include "match/play/TeamParam.h"
#include "player/CharacterEntity.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/records/MissionChecker.h"
#include "screens/growth/LevelCapReleaseDialog.h"
#include "screens/home/Header.h"
#include "screens/items/RewardDetail.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::ToText;
using Network::Connector::CharacterStrengthen;
using Network::Connector::LevelCapRelease;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_character_strengthening_power", ROW = "MenuPrefabs/Systems/child_scroll_strengthening_status";
constexpr std::string_view LIST = "scroll_view";
/// Ticks in which the panel counts up to what the character has become.
constexpr int32_t COUNT_TIME = 40;
/// The list stands still under a finger that counts.
constexpr int32_t SCROLL_LOCK_TIME = 15;

/// By figure: the type that raises it, and its button, which shows the materials of that type alone.
struct Parameter {
  StrengtheningType type;
  std::string_view button;
};
constexpr Parameter PARAMETERS[] = {
    {StrengtheningType::CharacterExp, "button_level"}, {StrengtheningType::GP, "button_gp"}, {StrengtheningType::TP, "button_tp"},
    {StrengtheningType::Kick, "button_kick"}, {StrengtheningType::Dribble, "button_dribble"}, {StrengtheningType::Block, "button_block"},
    {StrengtheningType::Catch, "button_catch"}};

float Share(int64_t part, int64_t whole) { return whole > 0 ? std::clamp(static_cast<float>(part) / static_cast<float>(whole), 0.0f, 1.0f) : 0; }

/// What is for few comes first in each kind, the small before the great.
int64_t SortKey(const ItemInfo& item) {
  const auto& [amount, attribute, fieldPosition, owner, unused4, unused5] = item.itemEffectTypeParam;
  int64_t key = +item.itemEffectType * int64_t{100'000'000};
  key += int64_t{amount} * (attribute != -1 ? 4000 : fieldPosition != -1 ? 2000 : owner == -1 ? 10000 : 0);
  if (Reward::GetType(owner) != Reward::Type::CharacterBase) key += Data::GetEventInfo(owner) != nullptr ? 20 : owner == -1 ? 100 : 40;
  key += (fieldPosition == -1 ? 80 : 0) + (attribute == -1 ? 10 : 0);
  return key + (attribute == -1 && fieldPosition == -1 && owner == -1 ? item.ID % 10000 : 500);
}

}  // namespace

CharacterStrengthening::CharacterStrengthening(int32_t characterID) {
  const auto find = [&] {
    const auto found = std::ranges::find(f_characterList, characterID, [](const auto& entry) { return entry->characterInfo->ID; });
    f_pageNo = static_cast<size_t>(found - f_characterList.begin());
    return found != f_characterList.end();
  };
  const LocalSaveData& local = *Work().localSaveData;
  f_characterList = GetListSort(local.sort, local.specialMoveSort, GetOwnedCharacters(), false);
  if (find()) return;
  // A filter of the shelf hides him.
  f_characterList = GetOwnedCharacters();
  find();
}
CharacterStrengthening::~CharacterStrengthening() = default;

// Life

void CharacterStrengthening::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("CharacterStrengthen");
  SetFooterButtons({Footer::Button::Back, Footer::Button::Center, Footer::Button::Reset});
}

void CharacterStrengthening::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this); }

void CharacterStrengthening::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetText(Data::GetText("TEAM_NO_EXIST_STRENGTHEN", false), "text_empty");
  for (const std::string_view arrow : {"button_arrow_left", "button_arrow_right"}) {
    f_sprite->SetShown(f_characterList.size() > 1, arrow);
    f_sprite->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided, arrow);
  }
  if (Work().footer) Work().footer->SetButtonLabel(Footer::Button::Center, "強化");
  ShowCharacter();
  Open();
}

void CharacterStrengthening::EnableAllButton() {
  HeaderSubScreen::EnableAllButton();
  UpdateFooterButtons();
}

void CharacterStrengthening::OnUpdate() {
  HeaderSubScreen::OnUpdate();
  if (f_disableScrollCount > 0 && --f_disableScrollCount == 0) EnableScroll();
  if (f_countTime > 0) ShowFigures(f_before, f_before.Between(f_after, 1 - static_cast<float>(--f_countTime) / COUNT_TIME));
}

void CharacterStrengthening::Turn(int32_t step) {
  const size_t count = f_characterList.size();
  f_pageNo = (f_pageNo + count + static_cast<size_t>(step)) % count;
  ShowCharacter();
}

void CharacterStrengthening::ShowCharacter() {
  const CharacterInfo& info = *character().info();
  f_sprite->SetText(info.fullName, "text_name");
  SetSign(*f_sprite, Data::RarityImageNames, character().rarity(), "rarity");
  SetSign(*f_sprite, Data::FieldPositionImageNames, info.fieldPosition, "position");
  const std::string& seal = info.figureInfo->GetSealTextureName(Define::TextureSize::X256);
  resourceLoader()->LoadRsTexture(seal, this);
  f_sprite->SetTexture(seal, "texture_character");
  Refresh();
  UpdateSelection();
}

// Figures

CharacterStrengthening::Figures CharacterStrengthening::Read(const CharacterEntity& character) {
  const StrengtheningAmounts learnt = GetStrengthening(character), limits = GetStrengtheningLimits(character);
  const CharacterParam& total = character.status().totalParam();
  Figures figures;
  figures.values = {static_cast<float>(character.level()), static_cast<float>(total.GP()), static_cast<float>(total.TP()), static_cast<float>(total.stepPointKick()),
                    static_cast<float>(total.stepPointDribble()), static_cast<float>(total.stepPointBlock()), static_cast<float>(total.stepPointCatch())};
  for (size_t i = 1; i < std::size(PARAMETERS); ++i) figures.shares[i] = Share(learnt[static_cast<size_t>(PARAMETERS[i].type)], limits[static_cast<size_t>(PARAMETERS[i].type)]);
  figures.power = static_cast<float>(TeamParam::CalcCharacterPower(&character, true, TeamParam::CharacterPowerCalcType::ExcludeAdujstMent));
  figures.exp = "MAX";
  const int32_t reached = CharacterEntity::ToExp(character.rarity(), character.level()), next = CharacterEntity::ToExp(character.rarity(), character.level() + 1);
  if (character.exp() >= character.maxExp() || next <= reached) return figures;
  figures.values[0] += std::min(Share(character.exp() - reached, next - reached), 0.999f);
  figures.exp = ToText(character.exp() - reached) + "/" + ToText(next - reached);
  return figures;
}

CharacterStrengthening::Figures CharacterStrengthening::Figures::Between(const Figures& other, float rate) const {
  if (rate >= 1) return other;
  Figures between = other;
  const auto mix = [rate](float from, float to) { return from + (to - from) * rate; };
  std::ranges::transform(values, other.values, between.values.begin(), mix);
  std::ranges::transform(shares, other.shares, between.shares.begin(), mix);
  between.power = mix(power, other.power);
  return between;
}

/// The bright part of a gauge is what was there before, the one behind it what comes along.
void CharacterStrengthening::ShowFigures(const Figures& before, const Figures& now) {
  const auto show = [this](float from, float to, std::string_view part) {
    const int32_t value = static_cast<int32_t>(to), gain = value - static_cast<int32_t>(from);
    f_sprite->SetText(ToText(value), {"text_value", part});
    f_sprite->SetText(gain > 0 ? "+" + ToText(gain) : std::string(), {"text_plus", part});
  };
  for (size_t i = 0; i < std::size(PARAMETERS); ++i) {
    const std::string_view button = PARAMETERS[i].button;
    show(before.values[i], now.values[i], button);
    f_sprite->SetSliderValue(before.shares[i], {"slider", button});
    f_sprite->SetSliderValue(now.shares[i], {"slider_base", button});
  }
  const float level = std::floor(now.values[0]);
  f_sprite->SetSliderValue(level > before.values[0] ? 0 : before.values[0] - level, {"slider", "button_level"});
  f_sprite->SetSliderValue(now.exp == "MAX" && f_countTime == 0 ? 1 : now.values[0] - level, {"slider_base", "button_level"});
  f_sprite->SetText("/" + ToText(character().maxLevel()), "text_level_denom");
  f_sprite->SetText(now.exp, "text_value_next");
  show(before.power, now.power, "power");
}

// Materials

void CharacterStrengthening::Refresh() {
  f_items.clear();
  for (const ItemInfo* item : *Data::GetStrengtheningMaterialInfoList()) {
    const int32_t num = Reward::GetNumPossessions(item->ID);
    if (num > 0 && item->CanUse(0) && CanStrengthen(character(), *item)) f_items.push_back({item, GetStrengthenType(item->itemEffectType), num});
  }
  std::ranges::stable_sort(f_items, {}, [](const ScrollItemInfo& item) { return SortKey(*item.itemInfo); });
  ShowList(f_strengtheningItemType);
}

void CharacterStrengthening::ShowList(StrengtheningType type) {
  f_strengtheningItemType = type;
  for (const Parameter& parameter : PARAMETERS) f_sprite->SetShown(parameter.type == type, {"anim_cursor", parameter.button});
  const auto count = type == StrengtheningType::All ? std::ssize(f_items) : std::ranges::count(f_items, type, &ScrollItemInfo::type);
  f_sprite->SetShown(count == 0, "guide_empty");
  SetList(*f_sprite, ROW, SCROLL_ITEM_MAX, static_cast<int32_t>(count));
}

CharacterStrengthening::ScrollItemInfo* CharacterStrengthening::FindItem(int32_t index) {
  for (ScrollItemInfo& item : f_items)
    if ((f_strengtheningItemType == StrengtheningType::All || item.type == f_strengtheningItemType) && index-- == 0) return &item;
  return nullptr;
}

StrengtheningAmounts CharacterStrengthening::GetAdditions() const {
  StrengtheningAmounts additions{};
  for (const ScrollItemInfo& item : f_items) additions[static_cast<size_t>(item.type)] += item.numSelects * item.itemInfo->itemEffectTypeParam[0];
  return additions;
}

void CharacterStrengthening::OnScrolling(MenuSprite* row, int32_t index) {
  const ScrollItemInfo* item = FindItem(index);
  if (item == nullptr) return;
  const auto type = static_cast<size_t>(item->type);
  SetItemIcon(*row, item->itemInfo->ID);
  row->SetText(item->itemInfo->name, "text_item_name");
  row->SetText(item->itemInfo->detail, "text_item_detail");
  row->SetText(ToText(item->numSelects), "text_value_numer");
  row->SetText("/" + ToText(item->num), "text_value_denom");
  const int64_t reached = GetStrengthening(character())[type], limit = GetStrengtheningLimits(character())[type];
  // At the highest level it leads to the next ones.
  const bool leadsOn = item->type == StrengtheningType::CharacterExp && CanReleaseLevelCap(character());
  row->InvalidateButton(!leadsOn && (item->numSelects == item->num || reached + GetAdditions()[type] >= limit), "button_plus");
  row->InvalidateButton(item->numSelects == 0, "button_minus");
}

/// The character is only that strong while its figures are read.
void CharacterStrengthening::UpdateSelection() {
  f_countTime = 0;
  const StrengtheningAmounts present = GetStrengthening(character());
  const Figures before = Read(character());
  AddStrengthening(character(), GetAdditions());
  const Figures after = Read(character());
  SetStrengthening(character(), present);
  ShowFigures(before, after);
  f_sprite->SetShown(CanReleaseLevelCap(character()), "button_level_cap");
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, f_sprite->GetScrollIndexOfItem(row, LIST));
  UpdateFooterButtons();
}

void CharacterStrengthening::UpdateFooterButtons() {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  const bool chosen = std::ranges::any_of(f_items, [](const ScrollItemInfo& item) { return item.numSelects > 0; });
  for (const Footer::Button button : {Footer::Button::Center, Footer::Button::Reset}) {
    footer->InvalidateButton(!chosen, button);
    chosen ? footer->EnableButton(button) : footer->DisableButton(button);
  }
}

void CharacterStrengthening::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_arrow_left") return Turn(-1);
  if (buttonName == "button_arrow_right") return Turn(1);
  if (buttonName == "button_level_cap") return ConfirmLevelCapRelease();
  const auto* parameter = std::ranges::find(PARAMETERS, buttonName, &Parameter::button);
  // A second touch brings them all back.
  if (parameter != std::end(PARAMETERS)) ShowList(parameter->type == f_strengtheningItemType ? StrengtheningType::All : parameter->type);
}

void CharacterStrengthening::OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  ScrollItemInfo* item = FindItem(itemIndex);
  const bool plus = buttonName == "button_plus";
  if (item == nullptr || (!plus && buttonName != "button_minus") || !CanMenuTouch() || GetNumChildMenus() > 0) return;
  DisableScroll();
  f_disableScrollCount = SCROLL_LOCK_TIME;
  if (plus) return Select(*item);
  if (item->numSelects == 0) return;
  --item->numSelects;
  SOUND::SE().PLAY(Define::SE::Select);
  UpdateSelection();
}

/// The last one may give more than there is room for.
void CharacterStrengthening::Select(ScrollItemInfo& item) {
  const auto type = static_cast<size_t>(item.type);
  const int64_t reached = GetStrengthening(character())[type], limit = GetStrengtheningLimits(character())[type];
  if (item.type == StrengtheningType::CharacterExp && CanReleaseLevelCap(character())) {
    ConfirmLevelCapRelease();
  } else if (reached >= limit) {
    Alert(Data::GetText(item.type == StrengtheningType::CharacterExp ? "TEAM_ALERT_UNABLE_STRENGTHEN_1" : "TEAM_ALERT_UNABLE_STRENGTHEN_4", false));
  } else if (reached + GetAdditions()[type] >= limit) {
    SOUND::SE().PLAY(Define::SE::Error);
  } else if (item.numSelects < item.num) {
    ++item.numSelects;
    SOUND::SE().PLAY(Define::SE::Select);
    UpdateSelection();
  }
}

void CharacterStrengthening::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const ScrollItemInfo* item = FindItem(itemIndex);
  if (item == nullptr || buttonName != "button_item" || !CanMenuTouch() || GetNumChildMenus() > 0) return;
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(item->itemInfo->ID)), CHILD_MENU_REWARD_DIALOG);
}

// Growing

void CharacterStrengthening::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (!CanMenuTouch() || GetNumChildMenus() > 0) return;
  if (button == Footer::Button::Back) Leave(0);
  if (button == Footer::Button::Center) ConfirmStrengthen();
  if (button == Footer::Button::Reset) ResetSelection();
}

void CharacterStrengthening::ResetSelection() {
  for (ScrollItemInfo& item : f_items) item.numSelects = 0;
  UpdateSelection();
}

void CharacterStrengthening::Alert(std::string_view text) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_DIALOG)->SetOpenSound(Define::SE::Alarm);
}

void CharacterStrengthening::ConfirmStrengthen() {
  const StrengtheningAmounts reached = GetStrengthening(character()), limits = GetStrengtheningLimits(character()), additions = GetAdditions();
  for (size_t type = 0; type < additions.size(); ++type) {
    if (additions[type] == 0 || reached[type] + additions[type] <= limits[type]) continue;
    const std::string_view text = type == 0 ? "TEAM_ALERT_SHORTAGE_STRENGTHEN_1" : "TEAM_ALERT_SHORTAGE_STRENGTHEN_2";
    f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText(text, false))), CHILD_MENU_CONFIRM);
    return f_yesNoDialog->SetOpenSound(Define::SE::Information);
  }
  Strengthen();
}

void CharacterStrengthening::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
  if (childMenuNo == CHILD_MENU_CONFIRM && f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes) Strengthen();
  if (childMenuNo == CHILD_MENU_LEVEL_CAP && f_levelCapReleaseDialog->GetSelectedButton() == Dialog::Button::Yes) ReleaseLevelCap();
}

void CharacterStrengthening::Strengthen() {
  StrengtheningMaterials materials;
  for (const ScrollItemInfo& item : f_items)
    if (item.numSelects > 0) materials.push_back({item.itemInfo->ID, item.numSelects});
  if (!materials.empty()) Grow(Network::MakeRequest<CharacterStrengthen>(character().ID(), std::move(materials)), Define::SE::StatusUp);
}

void CharacterStrengthening::ConfirmLevelCapRelease() {
  const LevelCapInfo* step = GetLevelCapRelease(character());
  if (step == nullptr) return;
  ResetSelection();
  f_levelCapReleaseDialog = CreateChildMenu(AddTask(MakeTask<LevelCapReleaseDialog>(character().maxLevel(), step->releaseLevel, step->money)), CHILD_MENU_LEVEL_CAP);
}

void CharacterStrengthening::ReleaseLevelCap() {
  const LevelCapInfo* step = GetLevelCapRelease(character());
  if (step == nullptr) return;
  const int32_t points = Reward::GetNumPossessions(Define::ITEM_ID_POINT);
  const bool itemMissing = step->itemID != -1 && Reward::GetNumPossessions(step->itemID) < step->itemNum;
  if (itemMissing) {
    const std::string_view text = points < step->money ? "TEAM_ALERT_SHORTAGE_BOTH" : "TEAM_ALERT_SHORTAGE_ITEM";
    return Alert(engine::FormatText(Data::GetText(text, false), Reward::GetName(step->itemID), step->itemNum, step->money, points));
  }
  if (points < step->money) return Alert(engine::FormatText(Data::GetText("TEAM_ALERT_SHORTAGE_POINT", false), points, step->money));
  Grow(Network::MakeRequest<LevelCapRelease>(character().ID()), Define::SE::LevelcapUnlock);
}

void CharacterStrengthening::Grow(engine::Own<Network::ServerConnector> request, Define::SE sound) {
  DisableAllButton();
  f_before = Read(character());
  f_serverConnector = std::move(request);
  ConnectServer(f_serverConnector, CallbackMethodConnectEnded::Weak(this, [this, sound](bool success, auto&&...) {
    Refresh();
    UpdateSelection();
    EnableAllButton();
    if (!success) return;
    f_after = Read(character());
    f_countTime = COUNT_TIME;
    SOUND::SE().PLAY(sound);
    if (Work().header) Work().header->Update();
    Work().missionChecker->CheckMission();
  }));
}

}  // namespace Orvane
