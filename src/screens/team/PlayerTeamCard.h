#pragma once

#include "screens/team/TeamCard.h"

namespace Orvane {

class EquipmentEntity;

/// The player's own ten teams. What it changes in them is the player's data.
class PlayerTeamCard : public TeamCard {
 public:
  PlayerTeamCard(int32_t initTeamNo, MenuType menuType, Callbacks callbacks = {});

  /// As new, for the next screen. All teams can be chosen; a screen with one team calls `DisableTeamChange` afterwards.
  void Init(int32_t initTeamNo, MenuType menuType, Callbacks callbacks = {});
  /// Another record for a team, such as one that an event has built; -1 is the record's own number.
  void ChangeTeam(std::shared_ptr<TeamEntity> teamEntity, int32_t teamNo = -1, int32_t overrideEffectDelay = 0);

  /// The screen that shows it at present.
  engine::Ref<Task> user;

  /// Arrows over places that are still free.
  void ShowMemberEmptyGuide() { SetMemberEmptyGuideShown(true); }
  void HideMemberEmptyGuide() { SetMemberEmptyGuideShown(false); }

  int32_t GetTotalFan() const override;
  void UpdateExtendContent(int32_t teamNo) override;
  using TeamCard::UpdateMember;
  void UpdateMember(int32_t memberNo, int32_t characterID) override;
  void SetRenderLayer(int32_t renderLayer) override;
  void SetDrawPriority(int32_t drawPriority) override;

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnOpen(int32_t groupNo) override;

 private:
  void TakeTeams();
  void UpdateCharacterEntityList(const TeamEntity& teamEntity);
  void SetMemberEmptyGuideShown(bool shown);

  MenuSprites f_tutorialMenuSprites;
  bool f_tutorialMenuShown = false;
};

/// The card that all screens share. Its back can show what members wear instead.
class EquippedPlayerTeamCard final : public PlayerTeamCard {
 public:
  enum class ExtendMode : int32_t { Info, Equip };
  /// Two for each member: member * 2 + part.
  enum class EquipmentArea : int32_t {
    None = -1, Member1_Top, Member1_Bottom, Member2_Top, Member2_Bottom, Member3_Top, Member3_Bottom, Member4_Top,
    Member4_Bottom, Member5_Top, Member5_Bottom, Bench1_Top, Bench1_Bottom, Num
  };
  using Equipment = std::shared_ptr<EquipmentEntity>;

  using PlayerTeamCard::PlayerTeamCard;

  void ChangeExtendMode(ExtendMode extendMode);
  /// With equipment in sight it cannot turn.
  void ChangeDisplayMode(DisplayMode displayMode) override;

  // Team -1 is the one that it shows. False for no area and for no equipment; other areas keep the piece.
  bool SetEquipment(EquipmentArea equipmentArea, const Equipment& equipmentEntity, int32_t teamNo = -1);
  void ResetEquipment(const Equipment& equipmentEntity, int32_t teamNo = -1);
  Equipment GetEquipment(EquipmentArea equipmentArea, int32_t teamNo = -1) const;
  bool IsEquipped(const Equipment& equipmentEntity, int32_t teamNo = -1) const {
    return GetEquipmentArea(teamNo, equipmentEntity) != EquipmentArea::None;
  }
  EquipmentArea GetEquipmentArea(int32_t teamNo, const Equipment& equipmentEntity) const;
  std::shared_ptr<CharacterEntity> GetEquippedCharacter(const Equipment& equipmentEntity, int32_t teamNo = -1) const;
  int32_t GetCharacterInEquipmentArea(EquipmentArea equipmentArea) const;
  bool ExistsCharacterInEquipmentArea(EquipmentArea equipmentArea) const {
    return GetCharacterInEquipmentArea(equipmentArea) != -1;
  }
  static int32_t GetItemCategoryID(int32_t itemID) { return itemID / 10000 % 100; }
  /// Marks pieces of a category; `None` marks all.
  void SetEquipmentCategory(Define::EquipmentCategory equipmentCategory);
  void UpdateEquipment(int32_t teamNo = -1);

  // While something is dragged: the area under the finger lights up.
  EquipmentArea GetHitEquipmentArea(const engine::Vector2& screenPosition) const;
  void UpdateSelectedEquipmentArea(const engine::Vector2& screenPosition, bool effectEnabled);
  EquipmentArea GetSelectedEquipmentArea() const { return f_selectedEquipmentArea; }
  void ResetSelectedEquipmentArea();

  void UpdateExtendContent(int32_t teamNo) override;

  void OnLoad() override;
  void OnLoaded() override;
  using PlayerTeamCard::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  void SetButtonSound() override;
  void MoveOut(MoveDirection moveDirection, int32_t changeTeamNo) override;

 private:
  void ShowEquipment(EquipmentArea equipmentArea);

  ExtendMode f_extendMode = ExtendMode::Info;
  EquipmentArea f_selectedEquipmentArea = EquipmentArea::None;
  Define::EquipmentCategory f_equipmentCategory = Define::EquipmentCategory::None;
};

/// The shared card, `Screens().playerTeamCard`, made anew for a screen that shows the player's teams: `Open` it, and give it
/// callbacks and place.
PlayerTeamCard* CreatePlayerTeamCard(int32_t initTeamNo, Menu::MenuType menuType);

}  // namespace Orvane
