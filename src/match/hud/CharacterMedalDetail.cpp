/*
 * Shows the key facts of a character as signs on one sprite: position, attribute, rarity, level,
 * limit breaks and status condition. CreateSprites has to run before SetCharacter and the other
 * setters that write to the sprite without a check, whereas Show, Hide, Hook and SetPositionMenu
 * do nothing to a sprite that is not there. SetCharacter fills the signs and SetViewMode picks
 * which of them are seen. Places on the pitch are projected into the menu before they are used.
 */
#include "match/hud/CharacterMedalDetail.h"

#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "match/hud/PitchProjection.h"
#include "player/CharacterEntity.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <cmath>
#include <string>

namespace Orvane {

namespace {

constexpr const char* VIEW_SET_1_PREFAB_NAME = "view_1";

}  // namespace

void CharacterMedalDetail::CreateSprites() {
  // A second call keeps the existing sprite with its signs and only hides it.
  if (f_detailSprite == nullptr) {
    f_detailSprite = graphic()->AddMenuSprite(this);
    f_detailSprite->SetData(DETAIL_PREFAB_NAME);
    f_detailSprite->SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
    f_detailSprite->SetDrawPriority(Define::DRAW_PRIORITY_CHARACTER_MEDAL_DETAIL);
  }
  f_detailSprite->Hide();
}

void CharacterMedalDetail::SetCharacter(const CharacterEntity& characterEntity, bool strengthUnknown) {
  SetFieldPosition(characterEntity.info()->fieldPosition);
  SetAttribute(characterEntity.info()->attribute);
  SetRarity(characterEntity.rarity());
  // Masks level and limit breaks only; position, attribute and rarity are shown all the same.
  if (strengthUnknown) {
    SetLevelUnknown();
    return SetLimitBreakCountUnknown();
  }
  SetLevel(characterEntity.level());
  SetLimitBreakCount(characterEntity.limitBreakCount());
}

void CharacterMedalDetail::SetFieldPosition(Define::FieldPosition fieldPosition) {
  SetSign(*f_detailSprite, Data::FieldPositionImageNames, fieldPosition, "position");
}
void CharacterMedalDetail::SetAttribute(Define::Attribute attribute) {
  SetSign(*f_detailSprite, Data::AttributeImageNames, attribute, "attribute");
}
void CharacterMedalDetail::SetRarity(Define::Rarity rarity) {
  SetSign(*f_detailSprite, Data::RarityImageNames, rarity, "rarity");
}
void CharacterMedalDetail::SetLevel(int32_t level) { f_detailSprite->SetText(std::to_string(level), "text_numbers"); }
void CharacterMedalDetail::SetLevelUnknown() { f_detailSprite->SetText("??", "text_numbers"); }
void CharacterMedalDetail::SetLimitBreakCount(int32_t limitBreakCount) {
  // The image names run one ahead of the count: 0 takes number_limit_1 and 9 takes
  // number_limit_10. A count outside 0 to 9 leaves the image as it was.
  if (limitBreakCount >= 0 && limitBreakCount <= 9)
    f_detailSprite->SetImage("number_limit_" + std::to_string(limitBreakCount + 1), "limit");
}
void CharacterMedalDetail::SetLimitBreakCountUnknown() { f_detailSprite->SetImage("icon_unknown", "limit"); }

void CharacterMedalDetail::SetStatusCondition(Define::StatusCondition type, int32_t turnCount) {
  f_statusIconVisibled = type != Define::StatusCondition::None;
  // Returns before the turn text is written, so the number from the last condition stays in the
  // part.
  if (!f_statusIconVisibled) return f_detailSprite->PlayAnimation("idle", "status");
  f_detailSprite->PlayAnimation(std::to_string(StatusConditionInfo::GetStatusConditionImageID(type)), "status");
  f_detailSprite->SetText(std::to_string(turnCount), "text_turn");
}

void CharacterMedalDetail::SetViewMode(ViewMode viewMode) {
  f_viewMode = viewMode;
  if (viewMode == ViewMode::Level || viewMode == ViewMode::LimitBreaks) return;
  f_detailSprite->SetShown(viewMode != ViewMode::None, VIEW_SET_1_PREFAB_NAME);
  // With the whole set hidden, the single signs keep their state until another mode sets them.
  if (viewMode == ViewMode::None) return;
  const bool all = viewMode == ViewMode::All;
  // Attribute, FieldPosition and Rarity each leave just their own sign on, while All turns on
  // every sign, including level and limit, which the single modes hide.
  f_detailSprite->SetShown(all || viewMode == ViewMode::Attribute, "attribute");
  f_detailSprite->SetShown(all || viewMode == ViewMode::FieldPosition, "position");
  f_detailSprite->SetShown(all || viewMode == ViewMode::Rarity, "rarity");
  for (const char* part : {"level", "limit"}) f_detailSprite->SetShown(all, part);
}

void CharacterMedalDetail::SetPosition(const Vector3& position) {
  // Where the projection gives no place, the medal stays at its last one.
  if (const auto place = ToMenuPosition(position)) SetPositionMenu(*place);
}
void CharacterMedalDetail::SetPositionMenu(const Vector3& position) {
  // Remembered even while there is no sprite to move.
  f_position = position;
  if (f_detailSprite != nullptr) f_detailSprite->SetPosition(position);
}
// Takes a place on the pitch and tests it against a box centred on the view set. With a size of 80
// by 60, a distance of 39 across and 29 up lies inside, while exactly 40 across lies outside. A
// medal in mode None covers nothing.
bool CharacterMedalDetail::Covers(const Vector3& position) const {
  const auto place = ToMenuPosition(position);
  if (!place || f_viewMode == ViewMode::None) return false;
  const Vector3 way = f_detailSprite->GetPositionByAbsolute(VIEW_SET_1_PREFAB_NAME) - *place;
  const engine::Vector2 size = f_detailSprite->GetSize(VIEW_SET_1_PREFAB_NAME);
  return std::abs(way.x) < size.x / 2 && std::abs(way.y) < size.y / 2;
}
void CharacterMedalDetail::SetDrawPriority(int32_t drawPriority) { f_detailSprite->SetDrawPriority(drawPriority); }
void CharacterMedalDetail::Show() { if (f_detailSprite != nullptr) f_detailSprite->Show(); }
void CharacterMedalDetail::Hide() { if (f_detailSprite != nullptr) f_detailSprite->Hide(); }
void CharacterMedalDetail::Hook(engine::SceneObject* hookObject) {
  if (f_detailSprite != nullptr) f_detailSprite->Hook(hookObject);
}

}  // namespace Orvane
