/*
 * Fills and opens the dialog card of a single reward ID. The constructor fixes the reward type,
 * and that one value decides the card prefab, whether OnLoad also requests an icon, and which Show
 * method writes the card in OnMenuSpriteSet. The team, the note and the tactics discount have to
 * be handed over before the sprites are set, because the card's texts are written once and later
 * setter calls do not rewrite them. Only the tactics cost keeps changing afterwards, driven by
 * OnUpdate.
 */
#include "screens/items/RewardDetail.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Items.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/play/Playing.h"
#include "player/CharacterEntity.h"
#include "player/TeamPossessions.h"
#include "player/strength/TeamParam.h"
#include "screens/character/SpecialMoveDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"
#include "ui/UITextPro.h"

namespace Orvane {

namespace {
constexpr const char* ICON = "MenuPrefabs/Systems/child_item_0_simple";
constexpr int32_t GROUP_CARD = 0, GROUP_ICON = 1, DRAW_PRIORITY_CARD = 10, DRAW_PRIORITY_ICON = 15;

constinit const DialogLook LOOK{
    .name = "RewardDetailDialog", .title = {}, .message = {}, .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}};

const char* CardOf(RewardType type, bool secretBook) {
  switch (type) {
    case RewardType::Character:
    case RewardType::CharacterBase: return "MenuPrefabs/Subs/sub_card_character_detail";
    case RewardType::Coach: return "MenuPrefabs/Subs/sub_card_coach_detail";
    case RewardType::Manager: return "MenuPrefabs/Subs/sub_card_manager_detail";
    case RewardType::Tactics: return "MenuPrefabs/Subs/sub_card_tactics_detail";
    default: return secretBook ? "MenuPrefabs/Subs/sub_card_special_item_detail" : "MenuPrefabs/Subs/sub_card_item_detail";
  }
}
}  // namespace

// An ID of type None is handled as a character, and ShowCharacter then tries it as a short ID too.
// Members are initialised in the order of their declaration, so f_type has to stay declared before
// f_secretBook, which reads it.
RewardDetailDialog::RewardDetailDialog(int32_t rewardID, int32_t option)
    : TopDialog(LOOK), f_rewardID(rewardID), f_option(option),
      f_type(Reward::GetType(rewardID) == Type::None ? Type::Character : Reward::GetType(rewardID)),
      f_secretBook(f_type == Type::Item && Reward::IsSecretBook(rewardID)) {
  f_menuSpritePrefab = CardOf(f_type, f_secretBook);
}
// Defined here, where TeamParam is a complete type: the header only declares it, and unique_ptr
// needs the whole type to delete it.
RewardDetailDialog::~RewardDetailDialog() = default;

void RewardDetailDialog::SetTeamParam(std::unique_ptr<TeamParam> teamParam) { f_teamParam = std::move(teamParam); }

// A new type that falls to the default case of OnMenuSpriteSet has to be listed here, because that
// case places the icon prefab, which OnLoad requests only for these types.
bool RewardDetailDialog::HasIcon() const {
  return f_type == Type::Item || f_type == Type::Sticker || f_type == Type::Diorama || f_type == Type::Formation ||
         f_type == Type::HomeBackGround || f_type == Type::Stamp;
}

void RewardDetailDialog::OnLoad() {
  TopDialog::OnLoad();
  if (HasIcon()) resourceLoader()->LoadRsPrefab(ICON, this);
}

void RewardDetailDialog::OnMenuSpriteSet() {
  TopDialog::OnMenuSpriteSet();
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  card.SetDrawPriority(DRAW_PRIORITY_CARD);
  switch (f_type) {
    case Type::Character:
    case Type::CharacterBase: ShowCharacter(); break;
    case Type::Coach: ShowStaff(true); break;
    case Type::Manager: ShowStaff(false); break;
    case Type::Tactics: ShowTactics(); break;
    default: {
      const EquipmentInfo* equipment = Data::GetEquipmentInfo(f_rewardID);
      card.SetText(Reward::GetName(f_rewardID), "text_name");
      // Equipment gets its text for the limit breaks counted in f_option, other rewards their
      // fixed detail.
      card.SetText(equipment == nullptr ? Reward::GetDetail(f_rewardID) : equipment->GetReplacedText(f_option), "text_detail");
      MenuSprite* icon = SetData(ICON, GROUP_ICON);
      SetItemIcon(*icon, f_rewardID, 0, Define::TextureSize::X256);
      icon->SetDrawPriority(DRAW_PRIORITY_ICON);
      icon->Hook(card.GetGameObject("null_item"));
      if (f_secretBook) ShowSpecialMove();
    }
  }
  // Also reached when a Show method has returned early for an ID without data, so the card opens
  // even then, with its remaining texts untouched.
  Open();
}

void RewardDetailDialog::ShowCharacter() {
  const CharacterInfo* character = f_rewardID == -1 ? nullptr : Data::GetCharacterInfo(f_rewardID);
  // Only when the full ID finds nothing is it compared with the short IDs of the fixed characters.
  // An ID of -1 skips the first lookup but not this one.
  if (character == nullptr)
    if (const auto* fixed = Data::GetCharacterInfoList(CharacterInfoType::Fixation, Define::DifficultyLevel::None)) {
      const auto found = std::ranges::find(*fixed, f_rewardID, &CharacterInfo::shortID);
      if (found != fixed->end()) character = *found;
    }
  if (character == nullptr) return;
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  if (character->figureInfo != nullptr)
    SetPicture(*f_menuSprites[SPRITE_DIALOG], character->figureInfo->GetSealTextureName(Define::TextureSize::X256),
               "texture_seal");
  card.SetText(UITextPro::ReplaceRubyCode(character->rubyName), "text_name");
  card.SetShown(!character->subtitle.empty(), "text_name_type");
  card.SetText(character->subtitle, "text_name_type");
  card.SetText(character->detail, "text_detail");
  card.SetText(f_note, "text_note");
  SetSign(card, Data::AttributeImageNames, character->attribute, "attribute");
  SetSign(card, Data::FieldPositionImageNames, character->fieldPosition, "position");
  SetSign(card, Data::RarityImageNames, character->rarity, "rarity");
  card.SetShown(f_option == 0, "rarity");
}

// One generic lambda serves both posts: their info types differ but share member names, and the
// member pointer picks the matching entity of the team. An ID without data and the ID of an empty
// post are treated alike, with a substitute name, an empty detail, no type line and picture 9000.
void RewardDetailDialog::ShowStaff(bool coach) {
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  const auto show = [&](const auto* info, auto TeamParam::* staff, int32_t nobody, std::string_view nobodyText,
                        std::string_view texture) {
    const bool known = info != nullptr && f_rewardID != nobody;
    card.SetText(known ? UITextPro::ReplaceRubyCode(info->name) : Data::GetText(nobodyText, true), "text_name");
    // In another team he may have learned more or less than in the player's.
    const auto leader = f_teamParam != nullptr ? (*f_teamParam).*staff : nullptr;
    // The team's limit breaks count only if its leader is the very person on the card.
    const bool leads = known && leader != nullptr && leader->ID == f_rewardID;
    card.SetText(leads   ? info->GetReplacedDetail(leader->limitBreakCount())
                 : known ? Reward::GetDetail(f_rewardID)
                         : std::string(),
                 "text_detail");
    card.SetShown(known, "text_name_type");
    if (known) card.SetText(info->description, "text_name_type");
    // Coach ID 20012003 is cut to 12003, then to 12, and padded to coach_0012.
    SetPicture(*f_menuSprites[SPRITE_DIALOG], engine::FormatText(texture, known ? f_rewardID % 10000000 / 1000 : 9000),
               "texture_character");
  };
  if (coach) show(Data::GetCoachInfo(f_rewardID), &TeamParam::coachEntity, Define::NO_COACH_ID, "TEAM_NO_EXIST_COACH", "Textures/Coaches/coach_{0:D4}");
  else show(Data::GetManagerInfo(f_rewardID), &TeamParam::managerEntity, Define::NO_MANAGER_ID, "TEAM_NO_EXIST_MANAGER", "Textures/Managers/manager_{0:D4}");
}

// Tactics

int32_t RewardDetailDialog::CalcTTP(const TacticsInfo& tactics) const {
  // With a team and a running match, the match's pools give the cost from the team alone, and the
  // tactics argument is not used. Otherwise the cost is worked out from the record, reduced by
  // what the team's characters take off, or by the number from SetTacticsReduceTTP when no team
  // was given.
  if (f_teamParam != nullptr && Playing().game) return Playing().game->pools->GetTacticsTTP(f_teamParam->GetTeam());
  return tactics.CalcTTP(f_teamParam == nullptr ? f_tacticsReducedTTP : f_teamParam->CalcCharacterTotalReduceTTP());
}

void RewardDetailDialog::ShowTactics() {
  // Set before the lookup, so the picture does not depend on the tactics data being found. Only
  // the last seven digits count: 40000123 gives tactics_0000123.
  SetPicture(*f_menuSprites[SPRITE_DIALOG], engine::FormatText("Textures/Tactics/tactics_{0:D7}", f_rewardID % 10000000),
             "texture_tactics");
  const TacticsInfo* tactics = Data::GetTacticsInfo(f_rewardID);
  if (tactics == nullptr) return;
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  card.SetText(tactics->name, "text_name");
  card.SetText(tactics->detail, "text_detail");
  card.SetText(tactics->conditionEffect, "text_condition");
  // A negative cost blanks the text. TacticsCost::Show is then never called, so its Update keeps
  // returning early for want of a sprite.
  if (tactics->consumptionTTP < 0) return card.SetText("", "text_tactics_ttp_valu");
  f_tacticsCost.Show(card, "text_tactics_ttp_valu", tactics->consumptionTTP, CalcTTP(*tactics));
}

void RewardDetailDialog::OnUpdate() {
  TopDialog::OnUpdate();
  f_tacticsCost.Update();
}

// Secret books

void RewardDetailDialog::ShowSpecialMove() {
  const SecretBookInfo* book = Data::GetSecretBookInfo(f_rewardID);
  if (book == nullptr || book->specialMoveInfo == nullptr) return;
  const SpecialMoveInfo& move = *book->specialMoveInfo;
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  ShowMoveSigns(card, move, {"text_condition", "condition_2"});
  // Two texts are called text_tp, and the second name of the path tells them apart.
  card.SetText(std::to_string(CharacterEntity::SpecialMove::CalcCost(&move, 0, 100)), {"text_tp", "tp"});
  card.SetText(std::to_string(CharacterEntity::SpecialMove::CalcPower(&move, 0, 100)), {"text_tp", "power"});
  card.SetText(move.IsAcquisitionCondition() ? move.acquisitionConditionText : Data::GetText("SPECIAL_MOVE_NO_CONDITION", true),
               {"text_condition", "condition_1"});
}

/// The buttons beside its texts lead nowhere, and leave the card open.
void RewardDetailDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!buttonName.starts_with("button_detail_")) TopDialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

}  // namespace Orvane
