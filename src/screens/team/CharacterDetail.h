#pragma once

#include "engine/EnumArray.h"
#include "player/CharacterEntity.h"
#include "screens/team/TeamFooter.h"
#include "ui/Menu.h"
#include "ui/Swipe.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace Orvane {

class Dialog;
class SpecialMoveCard;
struct CharacterInfo;

/// All about a character on a card with two sides: values, moves and equipment in front, origin and skills behind. Arrows and
/// a wipe lead to the next of the list that it was given, such as the members of a team. Its owner hears of its end through
/// `OnChildMenuExited`.
class CharacterDetail final : public Menu {
 public:
  using CharacterEntities = std::vector<std::shared_ptr<CharacterEntity>>;
  enum class Surface : int32_t { Front, Back };
  enum class StepPoint : int32_t { Kick, Dribble, Block, Catch, Num };

  /// In the book of all characters nobody has a rank, and whom the player has not met is grey.
  explicit CharacterDetail(CharacterEntities characterEntities, size_t index = 0, bool book = false)
      : f_characterEntities(std::move(characterEntities)), f_book(book), f_index(index) {}

  /// A member among the others of the team, whose free places are null. Null when nobody there has that ID.
  static engine::Own<CharacterDetail> OfTeam(std::span<const std::shared_ptr<CharacterEntity>> team, int32_t characterID);
  /// Somebody whom the player may not have yet, as good as he can get.
  static engine::Own<CharacterDetail> AtBest(int32_t characterID);

  /// Over screens that cannot be left from here: it neither raises a level cap nor leads to other screens.
  void DisableGrowth() { f_growthEnabled = false; }

  /// Points that the card shows on top of the character's own: 0 to 30.
  void SetBonusOfStepPoint(StepPoint stepPoint, int32_t bonus);

  const CharacterEntity& GetCharacterEntity() const { return *f_characterEntities[f_index]; }
  Surface GetSurface() const { return f_surface; }
  void ChangeSurface(Surface surface);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnBackKey() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  using Menu::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuSpriteSet(int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t childMenuNo) override;

 private:
  bool IsMine() const { return GetCharacterEntity().playerDataType == CharacterEntity::PlayerDataType::Mine; }
  /// The card leaves to one side, and the next character comes from the other.
  void Move(int32_t step);
  void UpdateContents();
  void ShowName(const CharacterInfo& info);
  void ShowGrowth();
  void ShowParameters();
  /// Whether the values are the character's alone, or what a team gives is among them.
  void ShowCorrections();
  void ShowEquipment();
  void ShowSpecialMoves();
  void ShowFavorite();
  void ShowOrigin(const CharacterInfo& info);
  void ShowSkills(const CharacterInfo& info);
  void ShowEventSkill(const CharacterInfo& info);
  void ChangeFavorite();
  void OpenEquipmentDetail(int32_t part);
  void Leave(TeamFooter::Button way);
  void ConfirmLevelCapRelease();
  void ReleaseLevelCap();
  /// What the selected team gives to its members, or nothing from any team.
  void UpdateTeamCorrection(bool inTeam);

  const CharacterEntities f_characterEntities;
  const bool f_book;
  bool f_growthEnabled = true;
  size_t f_index;
  Surface f_surface = Surface::Front;
  engine::EnumArray<StepPoint, int32_t> f_bonusOfStepPoint;
  engine::Ref<MenuSprite> f_sprite;
  MenuSprites f_skillSprites;
  std::array<engine::Ref<SpecialMoveCard>, SPECIAL_MOVE_SLOT_NUM> f_specialMoveCards;
  /// Whether to raise the level cap, and then whether to buy what that needs.
  engine::Ref<Dialog> f_question;
  Swipe f_swipe;
  /// What else the player can do for the character, where there is a way: that screen comes when the card has gone.
  engine::Ref<TeamFooter> f_footer;
  /// Of the main shop, which comes then as well.
  int32_t f_shopPage = -1;
};

}  // namespace Orvane
