/*
 * Fills the team card with the teams and characters of the player's save data and draws what is
 * particular to them: the class, arrows over free places and, in equipment mode, a back with the
 * pieces that members wear. The team list holds the records themselves, so a piece that is set or
 * removed changes the team at once, and UpdateEquipment redraws afterwards. Wishes that come
 * before the layouts are loaded wait in fields until OnLoaded or OnOpen applies them. Screens
 * share one card: CreatePlayerTeamCard makes it if there is none, otherwise Init takes the data
 * anew.
 */
#include "screens/team/PlayerTeamCard.h"

#include "assets/ResourceLoader.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Rankings.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "ui/Screens.h"

namespace Orvane {

using engine::Vector2;
using engine::Vector3;

namespace {

constexpr std::string_view ARROW_LAYOUT = "MenuPrefabs/Effects/effect_tutorial_arrow";
/// Within a member's place, whose position stands above it.
const Vector3 ARROW_PLACE{0, 10, 0};

}  // namespace

// The player's teams

PlayerTeamCard::PlayerTeamCard(int32_t initTeamNo, MenuType menuType, Callbacks callbacks) : TeamCard(initTeamNo) {
  f_callbacks = std::move(callbacks);
  f_targetMenuType = menuType;
  TakeTeams();
}

// Replaces the callbacks even when none are given, so those of the previous screen cannot be
// called any more. TakeTeams also drops the records that ChangeTeam put in for that screen, and it
// runs before Reset so that the new lists are in place by then.
void PlayerTeamCard::Init(int32_t initTeamNo, MenuType menuType, Callbacks callbacks) {
  f_currentTeamNo = initTeamNo;
  f_callbacks = std::move(callbacks);
  f_targetMenuType = menuType;
  TakeTeams();
  Reset();
  ShowPageGuide(true);
  ShowMark();
}

// Each number gets an entry, null where the save data has no team, so that the index in the list
// stays the team number. ChangeTeam relies on this when it writes by number.
void PlayerTeamCard::TakeTeams() {
  f_teamEntityList.clear();
  f_characterEntityList.clear();
  for (int32_t no = 0; no < TEAM_NUM; ++no) {
    const auto* team = Work().serverSaveData->teamDictionary.Find(no);
    f_teamEntityList.push_back(team != nullptr ? *team : nullptr);
    if (team != nullptr) UpdateCharacterEntityList(**team);
  }
}

// Only adds, so characters of a record that was replaced stay in the list until TakeTeams clears
// it. One who plays in several teams is entered once, as the comparison is by pointer.
void PlayerTeamCard::UpdateCharacterEntityList(const TeamEntity& teamEntity) {
  // A match has values of its own.
  const Game* game = Playing().game;
  for (const int32_t ID : teamEntity.memberIDs) {
    // A free place has no character to look up.
    if (ID == -1) continue;
    auto character =
        game != nullptr ? game->GetCharacterEntity(Playing().myTeam, ID) : Work().serverSaveData->GetCharacterEntity(ID);
    if (character != nullptr && std::ranges::find(f_characterEntityList, character) == f_characterEntityList.end())
      f_characterEntityList.push_back(std::move(character));
  }
}

// The record must not be null, as its members are read. A number outside the list is ignored, and
// a team that is not in sight is stored without drawing.
void PlayerTeamCard::ChangeTeam(std::shared_ptr<TeamEntity> teamEntity, int32_t teamNo, int32_t overrideEffectDelay) {
  if (teamNo == -1) teamNo = teamEntity->teamNo;
  if (teamNo < 0 || teamNo >= std::ssize(f_teamEntityList)) return;
  // Has to come before the move below, which leaves teamEntity empty, and before the redraw, so
  // that the new members are already in the list.
  UpdateCharacterEntityList(*teamEntity);
  f_teamEntityList[static_cast<size_t>(teamNo)] = std::move(teamEntity);
  if (teamNo == f_currentTeamNo) UpdateContent(teamNo, overrideEffectDelay);
}

int32_t PlayerTeamCard::GetTotalFan() const { return WorkArea::GetTotalFanNum(); }

void PlayerTeamCard::UpdateExtendContent(int32_t teamNo) {
  TeamCard::UpdateExtendContent(teamNo);
  // The class follows from the number of common stadium trophies. Without such a trophy, or
  // without a class for that number, the texts of the back stay as they are.
  const auto* trophy = Work().serverSaveData->trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID);
  const ClassInfo* classInfo = trophy != nullptr ? Data::GetClassInfoByNumTrophy((*trophy)->num) : nullptr;
  if (f_cardExtendSprite == nullptr || classInfo == nullptr) return;
  f_cardExtendSprite->SetText(classInfo->text, "text_class");
  f_cardExtendSprite->SetImage(classInfo->textureName, "icon_class");
}

// Arrows over free places

void PlayerTeamCard::SetMemberEmptyGuideShown(bool shown) {
  // Kept as well as applied: before OnLoaded there are no arrows, and OnOpen then reads the wish
  // from here.
  f_tutorialMenuShown = shown;
  for (const engine::Ref<MenuSprite>& arrow : f_tutorialMenuSprites) arrow->SetShown(shown);
}

// Scale tells whether a place is free, while SetShown belongs to the guide as a whole, so neither
// undoes the other. An ID of -1 or 0 gives the arrow its full size, an ID of 25 takes it away.
void PlayerTeamCard::UpdateMember(int32_t memberNo, int32_t characterID) {
  TeamCard::UpdateMember(memberNo, characterID);
  const auto arrow = static_cast<size_t>(memberNo);
  // Before OnLoaded the list is empty and nothing is scaled. A negative number turns into a huge
  // index and fails the same test.
  if (arrow < f_tutorialMenuSprites.size()) f_tutorialMenuSprites[arrow]->SetScale(characterID < 1 ? Vector3::One() : Vector3());
}

void PlayerTeamCard::SetRenderLayer(int32_t renderLayer) {
  TeamCard::SetRenderLayer(renderLayer);
  for (const engine::Ref<MenuSprite>& arrow : f_tutorialMenuSprites) arrow->SetRenderLayer(renderLayer);
}
void PlayerTeamCard::SetDrawPriority(int32_t drawPriority) {
  TeamCard::SetDrawPriority(drawPriority);
  // One step from the card's own priority, so that the arrows do not share it with the card they
  // point at.
  for (const engine::Ref<MenuSprite>& arrow : f_tutorialMenuSprites) arrow->SetDrawPriority(drawPriority + 1);
}

void PlayerTeamCard::OnAwake() {
  TeamCard::OnAwake();
  SetName("PlayerTeamCard");
  SetPauseMask(Define::PAUSE_MASK_DIALOG);
  EnableOverrideList();
}

void PlayerTeamCard::OnLoad() {
  TeamCard::OnLoad();
  resourceLoader()->LoadRsPrefab(ARROW_LAYOUT, this, LOAD_PRIORITY_HIGH);
}

// The base class goes first because the arrows are hooked to places on its front sprite. There is
// one for each of MemberNames in the same order, which lets UpdateMember use the member's number
// as index.
void PlayerTeamCard::OnLoaded() {
  TeamCard::OnLoaded();
  f_tutorialMenuSprites = SetData(std::vector(MemberNames.size(), ARROW_LAYOUT), GROUP_TUTORIAL);
  for (size_t i = 0; i < f_tutorialMenuSprites.size(); ++i) {
    MenuSprite& arrow = *f_tutorialMenuSprites[i];
    if (engine::SceneObject* place = f_cardNormalSprite->GetGameObject(MemberNames[i])) arrow.Hook(place);
    arrow.SetPositionOffset(ARROW_PLACE);
    // Hidden until OnOpen decides by the stored wish.
    arrow.Hide();
  }
}

void PlayerTeamCard::OnOpen(int32_t groupNo) {
  TeamCard::OnOpen(groupNo);
  SetMemberEmptyGuideShown(f_tutorialMenuShown);
}

// Equipment on the back

namespace {

constexpr std::string_view BACK_LAYOUT = "MenuPrefabs/Subs/sub_team_card_extend",
                           EQUIPMENT_LAYOUT = "MenuPrefabs/Subs/sub_team_equipment_display";
// In the order of EquipmentArea, since NameOf and OnButtonDecidedEnd turn an index into an area
// and back: index 3 is button_item_bottom_2 and Member2_Bottom. A new area needs its name at the
// same position.
constexpr std::array<std::string_view, 12> EquipmentAreaNames{
    "button_item_top_1", "button_item_bottom_1", "button_item_top_2", "button_item_bottom_2", "button_item_top_3", "button_item_bottom_3",
    "button_item_top_4", "button_item_bottom_4", "button_item_top_5", "button_item_bottom_5", "button_item_top_6", "button_item_bottom_6"};
/// One for each part, with and without a mark on the piece.
constexpr std::string_view SlotColorNames[2][2] = {{"slot_1_equip", "slot_1_equip_active"},
                                                   {"slot_2_equip", "slot_2_equip_active"}};
/// Below the equipment.
constexpr float PAGING_OFFSET = -176;

using Area = EquippedPlayerTeamCard::EquipmentArea;
// With two parts to a member, Bench1_Top is 10 and gives member 5, part 0, and Member2_Bottom is 3
// and gives member 1, part 1. None must be ruled out before any of these three: -1 would give
// member 0 with part -1, and no valid index for a name.
int32_t MemberOf(Area area) { return static_cast<int32_t>(area) / TeamEntity::EQUIPMENT_NUM; }
int32_t PartOf(Area area) { return static_cast<int32_t>(area) % TeamEntity::EQUIPMENT_NUM; }
std::string_view NameOf(Area area) { return EquipmentAreaNames[static_cast<size_t>(area)]; }
// Runs from Member1_Top to Bench1_Bottom and cannot be stopped early, so a search has to remember
// by itself that it has found something.
template <class F>
void ForAreas(F f) {
  for (int32_t area = 0; area < static_cast<int32_t>(Area::Num); ++area) f(static_cast<Area>(area));
}

}  // namespace

void EquippedPlayerTeamCard::ChangeExtendMode(ExtendMode extendMode) {
  const bool changed = extendMode != f_extendMode;
  // Stored even if there is no sprite yet; OnLoaded then applies it.
  f_extendMode = extendMode;
  if (f_cardNormalSprite == nullptr || !changed) return;
  const bool equip = extendMode == ExtendMode::Equip;
  // The layout is changed first, as the sounds and the content set further down are meant for the
  // buttons and pictures of the new back.
  SetBack(equip ? EQUIPMENT_LAYOUT : BACK_LAYOUT);
  f_cardNormalSprite->SetShown(!equip, "button_swich_to_back");
  f_cardNormalSprite->SetPositionOffset({0, equip ? PAGING_OFFSET : 0, 0}, "paging");
  if (equip) f_cardNormalSprite->Hide("header_input");
  SetButtonSound();
  UpdateContent();
}

// Turning to the front is allowed in both modes, anything else only with the usual back.
void EquippedPlayerTeamCard::ChangeDisplayMode(DisplayMode displayMode) {
  if (displayMode == DisplayMode::Normal || f_extendMode == ExtendMode::Info) PlayerTeamCard::ChangeDisplayMode(displayMode);
}

void EquippedPlayerTeamCard::OnLoad() {
  PlayerTeamCard::OnLoad();
  resourceLoader()->LoadRsPrefab(EQUIPMENT_LAYOUT, this);
}

void EquippedPlayerTeamCard::OnLoaded() {
  PlayerTeamCard::OnLoaded();
  // Asked for before there was anything to change.
  const ExtendMode wanted = std::exchange(f_extendMode, ExtendMode::Info);
  // ChangeExtendMode does nothing for the mode that is already set. The field was therefore put
  // back to Info, the mode of the back as first loaded, so that a wish for Equip counts as a
  // change here. A wish for Info has nothing left to do.
  ChangeExtendMode(wanted);
}

void EquippedPlayerTeamCard::SetButtonSound() {
  PlayerTeamCard::SetButtonSound();
  if (f_extendMode == ExtendMode::Equip)
    f_cardExtendSprite->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, "button_item_*");
}

void EquippedPlayerTeamCard::MoveOut(MoveDirection moveDirection, int32_t changeTeamNo) {
  PlayerTeamCard::MoveOut(moveDirection, changeTeamNo);
  // The lit area belongs to the team that is leaving.
  ResetSelectedEquipmentArea();
}

void EquippedPlayerTeamCard::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  PlayerTeamCard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  const auto area = std::ranges::find(EquipmentAreaNames, buttonName);
  // While a child menu is open, a further press opens no second dialog.
  if (f_extendMode != ExtendMode::Equip || area == EquipmentAreaNames.end() || GetNumChildMenus() > 0) return;
  if (const Equipment piece = GetEquipment(static_cast<EquipmentArea>(area - EquipmentAreaNames.begin())))
    OpenRewardDetailDialog(piece->ID());
}

void EquippedPlayerTeamCard::UpdateExtendContent(int32_t teamNo) {
  if (f_extendMode == ExtendMode::Info) PlayerTeamCard::UpdateExtendContent(teamNo);
  else ForAreas([this](EquipmentArea area) { ShowEquipment(area); });
}

// What members wear

bool EquippedPlayerTeamCard::SetEquipment(EquipmentArea equipmentArea, const Equipment& equipmentEntity, int32_t teamNo) {
  TeamEntity* team = GetTeamEntity(teamNo);
  if (equipmentArea == EquipmentArea::None || equipmentEntity == nullptr || team == nullptr) return false;
  // The team stores the unique ID, not the piece, so two pieces of the same item stay apart.
  team->SetEquipmentUniqueID(equipmentEntity->uniqueID, MemberOf(equipmentArea), PartOf(equipmentArea));
  UpdateEquipment(teamNo);
  return true;
}

void EquippedPlayerTeamCard::ResetEquipment(const Equipment& equipmentEntity, int32_t teamNo) {
  TeamEntity* team = GetTeamEntity(teamNo);
  if (equipmentEntity == nullptr || team == nullptr) return;
  team->RemoveEquipment(equipmentEntity->uniqueID);
  UpdateEquipment(teamNo);
}

// Null has three causes: no area, no team, or a free place, which the team marks with the ID -1.
EquippedPlayerTeamCard::Equipment EquippedPlayerTeamCard::GetEquipment(EquipmentArea equipmentArea, int32_t teamNo) const {
  const TeamEntity* team = GetTeamEntity(teamNo);
  if (equipmentArea == EquipmentArea::None || team == nullptr) return nullptr;
  const int64_t uniqueID = team->GetEquipmentUniqueID(MemberOf(equipmentArea), PartOf(equipmentArea));
  return uniqueID == -1 ? nullptr : Work().serverSaveData->GetEquipmentEntity(uniqueID);
}

Area EquippedPlayerTeamCard::GetEquipmentArea(int32_t teamNo, const Equipment& equipmentEntity) const {
  Area found = Area::None;
  ForAreas([&](Area area) {
    // Without the test for null, an empty argument would match the first free place, whose piece
    // is null too. The first area that holds the piece wins.
    if (found == Area::None && equipmentEntity != nullptr && GetEquipment(area, teamNo) == equipmentEntity) found = area;
  });
  return found;
}

std::shared_ptr<CharacterEntity> EquippedPlayerTeamCard::GetEquippedCharacter(const Equipment& equipmentEntity,
                                                                              int32_t teamNo) const {
  const EquipmentArea area = GetEquipmentArea(teamNo, equipmentEntity);
  // An area other than None proves that the team exists, because GetEquipment finds no piece
  // without one. That is why the team is not tested again.
  return area == EquipmentArea::None ? nullptr : GetCharacterEntity(GetTeamEntity(teamNo)->memberIDs[MemberOf(area)]);
}

int32_t EquippedPlayerTeamCard::GetCharacterInEquipmentArea(EquipmentArea equipmentArea) const {
  const TeamEntity* team = GetTeamEntity();
  return equipmentArea == EquipmentArea::None || team == nullptr ? -1 : team->memberIDs[MemberOf(equipmentArea)];
}

void EquippedPlayerTeamCard::SetEquipmentCategory(Define::EquipmentCategory equipmentCategory) {
  f_equipmentCategory = equipmentCategory;
  UpdateEquipment();
}

void EquippedPlayerTeamCard::UpdateEquipment(int32_t teamNo) {
  // The front is redrawn in both modes, the back only while it shows equipment.
  if (f_extendMode == ExtendMode::Equip) UpdateExtendContent(teamNo);
  UpdateNormalContent(teamNo);
}

void EquippedPlayerTeamCard::ShowEquipment(EquipmentArea equipmentArea) {
  if (f_cardExtendSprite == nullptr) return;
  MenuSprite& back = *f_cardExtendSprite;
  const std::string_view place = NameOf(equipmentArea);
  const Equipment piece = GetEquipment(equipmentArea);
  // A piece without item data is drawn like an empty place from here on.
  const ItemInfo* item = piece != nullptr ? Data::GetItemInfo(piece->ID()) : nullptr;
  const std::shared_ptr<CharacterEntity> wearer =
      item != nullptr ? GetCharacterEntity(GetCharacterInEquipmentArea(equipmentArea)) : nullptr;
  // Three cases for a piece: a member who can wear it leaves the button valid, one who cannot gets
  // the cross and an invalid button, and a place without a member gets an invalid button but no
  // cross.
  const bool fits = wearer != nullptr && wearer->CanEquip(item->ID);
  back.SetShown(wearer != nullptr && !fits, {"cross", place});
  back.SetShown(item != nullptr, {"texture_item", place});
  back.SetShown(item == nullptr, {"empty", place});
  back.InvalidateButton(item != nullptr && !fits, place);
  item != nullptr ? back.EnableButton(place) : back.DisableButton(place);
  // The category is the fifth and sixth digit from the right of the item ID: 3120045 gives 312 and
  // then 12.
  const bool marked = item != nullptr && (f_equipmentCategory == Define::EquipmentCategory::None ||
                                          GetItemCategoryID(item->ID) == Data::EquipmentCategoryIDs[+f_equipmentCategory]);
  // Set before the return below, so an empty place gets its plain colour back. A marked piece in a
  // bottom place takes slot_2_equip_active.
  back.SetImage(SlotColorNames[PartOf(equipmentArea)][marked], {"slot_color", place});
  if (item == nullptr) return;
  SetPicture(back, "Textures/Items/" + item->iconFileName, {"texture_item", place});
}

// The area under a piece that is dragged

Area EquippedPlayerTeamCard::GetHitEquipmentArea(const Vector2& screenPosition) const {
  Area hit = Area::None;
  ForAreas([&](Area area) {
    if (hit == Area::None && f_cardExtendSprite != nullptr && f_cardExtendSprite->HitTest(screenPosition, {"*", NameOf(area)}))
      hit = area;
  });
  return hit;
}

void EquippedPlayerTeamCard::UpdateSelectedEquipmentArea(const Vector2& screenPosition, bool effectEnabled) {
  const EquipmentArea area = GetHitEquipmentArea(screenPosition);
  // The same area again leaves its light as it is, instead of hiding and showing it at each
  // movement of the finger.
  if (area == f_selectedEquipmentArea) return;
  ResetSelectedEquipmentArea();
  f_selectedEquipmentArea = area;
  // An area was hit, so the back exists: GetHitEquipmentArea finds none without it. The area is
  // remembered even when no light is wanted.
  if (area != EquipmentArea::None && effectEnabled && !IsTeamChanging()) f_cardExtendSprite->Show({"shine", NameOf(area)});
}

void EquippedPlayerTeamCard::ResetSelectedEquipmentArea() {
  f_selectedEquipmentArea = EquipmentArea::None;
  if (f_extendMode == ExtendMode::Equip && f_cardExtendSprite != nullptr) f_cardExtendSprite->Hide("shine");
}

// The shared card

PlayerTeamCard* CreatePlayerTeamCard(int32_t initTeamNo, Menu::MenuType menuType) {
  // A reference to the shared place itself, so the assignment below stores the new card for later
  // screens.
  engine::Ref<PlayerTeamCard>& card = Screens().playerTeamCard;
  if (card != nullptr) card->Init(initTeamNo, menuType);
  else card = TaskManager::GetInstance()->Add(MakeTask<EquippedPlayerTeamCard>(initTeamNo, menuType));
  card->user = TaskManager::GetInstance()->GetCurrentTask();
  return card;
}

}  // namespace Orvane
