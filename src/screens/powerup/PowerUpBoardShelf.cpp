// The shelf of those who fit into a hole, and what the hole asks for.
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Teams.h"
#include "player/BoardEntity.h"
#include "player/CharacterEntity.h"
#include "player/LocalSaveData.h"
#include "screens/powerup/PowerUpBoard.h"
#include "screens/powerup/PowerUpBoardMenu.h"
#include "screens/team/CharacterShelf.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::ToText;

namespace {

// The bar is put away by moving it, not by hiding it.
constexpr engine::Vector3 INFOBAR_SHOW_POSITION{0, 0, 0}, INFOBAR_HIDE_POSITION{0, -5250, 0};

/// The lists that name the values of a feature; some features have records or plain numbers.
std::string NameOf(Define::CharacterFeatureType type, int32_t argument) {
  using Type = Define::CharacterFeatureType;
  using List = Data::ListType;
  // For features whose argument is itself an index into a text list.
  const auto list = [argument](List list) { return Data::GetListText(list, argument); };
  switch (type) {
    case Type::FieldPosition: return list(List::FieldPosition);
    case Type::Sex: return list(List::Sex);
    case Type::Series: return list(List::Series);
    case Type::Affiliation: {
      const AffiliationInfo* affiliation = Data::GetAffiliationInfo(argument);
      return affiliation != nullptr ? affiliation->name : std::string();
    }
    case Type::School: {
      const SchoolInfo* school = Data::GetSchoolInfo(argument);
      return school != nullptr ? school->name : std::string();
    }
    case Type::UniFormNumber: return ToText(argument);
    case Type::Attribute: return list(List::Attribute);
    case Type::SchoolYear: return list(List::SchoolYear);
    case Type::BodyHeight: return list(List::CharacterSizeType);
    // From BodyType on, features and lists run in parallel: the feature two after BodyType takes
    // the list two after CharacterBodyType. A value inserted into just one of the enums shifts
    // every name behind it.
    default: return list(static_cast<List>(+List::CharacterBodyType + +type - +Type::BodyType));
  }
}

// A type outside FieldPosition to Accessory asks for nothing in particular and reads as "anybody";
// this also keeps such types away from the arithmetic in NameOf.
std::string GetConditionText(const PowerUpBoardGearInfo::Hole& hole) {
  const Define::CharacterFeatureType type = hole.characterFeatureType;
  if (type < Define::CharacterFeatureType::FieldPosition || type > Define::CharacterFeatureType::Accessory)
    return Data::GetText("POWERUP_BOARD_HOLE_ANYBODY", true);
  return engine::FormatText(Data::GetText("POWERUP_BOARD_HOLE_FEATURE", true),
                            Data::GetListText(Data::ListType::CharacterFeatureType, +type),
                            NameOf(type, hole.characterFeatureArgument));
}

}  // namespace

// Fills the bar and the shelf for one hole. Both numbers count from 0, and the gear is shown one
// higher: gearNo 0 reads "1" and takes "icon_gear_1". Without an enabled shelf or without a gear
// nothing changes.
void PowerUpBoard::ShowCharacterShelf(int32_t gearNo, int32_t gearHoleNo) {
  CharacterShelf* shelf = f_boardMenu.GetCharacterShelf();
  const PowerUpBoardGearInfo* gear = f_boardInfo->gearInfos[static_cast<size_t>(gearNo)];
  if (shelf == nullptr || !shelf->IsShelfEnable() || gear == nullptr) return;
  const PowerUpBoardGearInfo::Hole& hole = gear->holes[static_cast<size_t>(gearHoleNo)];
  MenuSprite& bar = *f_sprites[SPRITE_INFOMATION_BAR];
  bar.SetText(ToText(gearNo + 1), "text_gear_value");
  bar.SetText(GetConditionText(hole), "text_condition");
  bar.SetText(GetEffectText(gearNo), "text_message");
  bar.SetText(engine::FormatText(Data::GetText("POWERUP_BOARD_GEAR_RANK", true),
                                 Data::GetListText(Data::ListType::Rarity, +GetGearRank(GetPowerUpBoard(f_boardId), gearNo))),
              "text_rank");
  bar.SetImage("icon_gear_" + ToText(gearNo + 1), "icon_gear");
  bar.SetPosition(INFOBAR_SHOW_POSITION);

  CharacterSortInfoList characters = GetOwnedCharacters();
  // Type None keeps every owned character; otherwise only those with the wanted feature stay.
  if (hole.characterFeatureType != Define::CharacterFeatureType::None)
    std::erase_if(characters, [&](const auto& entry) {
      return !entry->characterInfo->HasFeature(hole.characterFeatureType, hole.characterFeatureArgument);
    });
  shelf->SetCharacterData(std::move(characters));
  shelf->Refresh({}, {}, false);
  // The marks are set after the shelf has its new list.
  RefreshUseCharacter();
  f_sprites[SPRITE_SCALING_BUTTON]->Hide();
  // The footer changes only when the shelf really opens. Choosing another hole while it is open
  // finds f_shelfOpen already true and leaves the footer alone.
  if (!std::exchange(f_shelfOpen, true)) ShowFooter(true);
}

// Can be called while the shelf is already closed, as the footer then stays as it is. With
// skipFlag the camera and the disk detail are left untouched. Before the layout is set there are
// no sprites to move, hence the early return.
void PowerUpBoard::HideCharacterShelf(bool skipFlag) {
  if (!IsLayoutSet()) return;
  if (CharacterShelf* shelf = f_boardMenu.GetCharacterShelf()) shelf->SetPosition(SHELF_HIDE_POSITION);
  f_sprites[SPRITE_INFOMATION_BAR]->SetPosition(INFOBAR_HIDE_POSITION);
  f_sprites[SPRITE_SCALING_BUTTON]->Show();
  if (std::exchange(f_shelfOpen, false)) ShowFooter(false);
  if (skipFlag) return;
  SetNowZoomCamera();
  OpenSpriteDiskDetail();
}

// The shelf must exist by now, unlike in HideCharacterShelf, which also copes without one.
void PowerUpBoard::SetShelfShowPosition() { f_boardMenu.GetCharacterShelf()->SetPosition(SHELF_SHOW_POSITION); }

/// Whoever sits on a board is marked, and can be taken all the same.
void PowerUpBoard::RefreshUseCharacter() {
  // The marks are rebuilt from nothing each time, from the characters on all boards and not just
  // this one, so whoever has left a board loses the mark.
  CharacterShelf& shelf = *f_boardMenu.GetCharacterShelf();
  shelf.ResetSelectedMemberIDList();
  for (const int32_t ID : GetCharactersOnBoards()) shelf.AddSelectedMemberID(ID);
  shelf.UpdateFigureColors(-1);
}

// Returns the tapped character's ID, or -1 when no figure has been decided. The ID is read before
// the colours are updated.
int32_t PowerUpBoard::HitCharacterShelf() {
  CharacterShelf& shelf = *f_boardMenu.GetCharacterShelf();
  if (!shelf.IsFigureDecided()) return -1;
  const int32_t ID = shelf.GetHitCharacterID();
  // A tap counts once.
  shelf.UpdateFigureColors(-1);
  return ID;
}

// Returns what PutOnBoard reports: whether the character sits there afterwards. The marks are
// refreshed either way.
bool PowerUpBoard::SetCharacter(int32_t diskHoleNo, int32_t characterId) {
  const bool seated = PutOnBoard(GetPowerUpBoard(f_boardId), diskHoleNo, characterId);
  RefreshUseCharacter();
  return seated;
}

// Puts the same character into his own hole once more, which takes him out; SetCharacter then
// returns false, and that counts as success here. An empty hole gives -1 and returns false without
// touching the board.
bool PowerUpBoard::RemoveCharacter(int32_t diskHoleNo) {
  const int32_t characterID = GetPowerUpBoard(f_boardId).GetCharacterID(diskHoleNo);
  return characterID != -1 && !SetCharacter(diskHoleNo, characterID);
}

}  // namespace Orvane
