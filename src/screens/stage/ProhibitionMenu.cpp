/*
 * Checks a team against the rules of a stage, and shows these rules in a small screen where broken
 * ones stand out. FindBrokenProhibitions goes through the rule slots; coach and manager are judged
 * directly, the members one by one or by number. The screen matches its flags with the stage's
 * rules by slot, so both must belong to the same stage. While it is up the footer is disabled.
 */
#include "screens/stage/ProhibitionMenu.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::Prohibition;

namespace {
constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_trekkal_stage_detail_rules";
constexpr int32_t DRAW_PRIORITY = 200, RENDER_LAYER = 18;

struct Member {
  const CharacterInfo& info;
  /// Null for a member that the stage lends.
  const CharacterEntity* own;

  /// The player's have risen.
  int32_t rarity() const { return own == nullptr ? info.rarity : +own->rarity(); }
  // Either of the two equipment slots is enough. A lent member has no entity and so never counts
  // as wearing anything.
  bool WearsEquipment() const {
    return own != nullptr && (own->GetEquipmentEntity(0) != nullptr || own->GetEquipmentEntity(1) != nullptr);
  }
};

/// A rule that one member can break alone.
bool IsBrokenBy(const Member& member, Prohibition type, int32_t parameter) {
  const CharacterInfo& info = member.info;
  switch (type) {
    case Prohibition::Incarnation: return info.aura == Define::Aura::Incarnation;
    case Prohibition::Aura: return info.aura != Define::Aura::None;
    case Prohibition::Armed: return info.aura == Define::Aura::Armed;
    case Prohibition::Position: return +info.fieldPosition == parameter;
    case Prohibition::CharacterAttribute: return +info.attribute == parameter;
    case Prohibition::Equipment: return member.WearsEquipment();
    // The rules with Only turn the comparison round: they are broken by whoever differs, the
    // others by whoever matches.
    case Prohibition::CharacterOnly: return info.shortID != parameter;
    case Prohibition::OnlySeries: return +info.series != parameter;
    case Prohibition::Sex: return +info.sex == parameter;
    case Prohibition::Affiliation: return info.affiliationNo == parameter;
    case Prohibition::OnlyAffiliation: return info.affiliationNo != parameter;
    // The limit itself is forbidden too: with a parameter of 3, a member of rarity 3 breaks the
    // rule and one of 4 does not.
    case Prohibition::CharactersBelowTheRarity: return member.rarity() <= parameter;
    // Rules that need more than one member to judge end here and are left to IsBroken.
    default: return false;
  }
}

bool IsBroken(const ProhibitionInfo& rule, const TeamEntity& team) {
  // Whoever stands there before anybody has been chosen does not count.
  const auto isChosen = [](int32_t ID, std::initializer_list<int32_t> nobody) {
    return ID > 0 && std::ranges::find(nobody, ID) == nobody.end();
  };
  // Coach and manager rules are answered without looking at the members.
  if (rule.type == Prohibition::Coach) return isChosen(team.coachID, {Define::NO_COACH_ID, 119000000, 119001000});
  if (rule.type == Prohibition::Manager) return isChosen(team.managerID, {Define::NO_MANAGER_ID, 129000000, 129001000});
  int32_t strong = 0;
  for (const int32_t ID : team.memberIDs) {
    // Empty places and IDs without master data are passed over; they can neither break a rule nor
    // be counted.
    const CharacterInfo* info = ID < 1 ? nullptr : Data::GetCharacterInfo(ID);
    if (info == nullptr) continue;
    // Has to stay alive as long as `member`, which holds only the bare pointer.
    const auto own = Work().serverSaveData->GetCharacterEntity(ID);
    const Member member{*info, own.get()};
    if (IsBrokenBy(member, rule.type, rule.typeParams[0])) return true;
    // Adds 1 for each member who reaches the rarity. The sum is made for every member rule, but
    // only the one on numbers uses it below.
    strong += member.rarity() >= rule.typeParams[0];
  }
  // The permitted number itself is still allowed. With parameters 4 and 2, two members of rarity 4
  // or more pass and a third breaks the rule.
  return rule.type == Prohibition::CharactersOverTheRarityOfNumberOfPeople && strong > rule.typeParams[1];
}
}  // namespace

// The result keeps the order of prohibitionIDs; a slot without a rule is never broken.
BrokenProhibitions FindBrokenProhibitions(const StageInfo& stage, const TeamEntity& team) {
  BrokenProhibitions broken{};
  for (size_t i = 0; i < broken.size(); ++i) {
    const ProhibitionInfo* rule = Data::GetProhibitionInfo(stage.prohibitionIDs[i]);
    broken[i] = rule != nullptr && IsBroken(*rule, team);
  }
  return broken;
}

void ProhibitionMenu::OnAwake() {
  FrontSubScreen::OnAwake();
  SetName("ProhibitionMenu");
  SetPauseMask(Define::PAUSE_MASK_DIALOG);
}

void ProhibitionMenu::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void ProhibitionMenu::OnMenuSpriteSet() {
  MenuSprite* sprite = SetData(LAYOUT, 0, 1);
  sprite->SetRenderLayer(RENDER_LAYER);
  sprite->SetDrawPriority(DRAW_PRIORITY);
  for (size_t i = 0; i < f_prohibitions.size(); ++i) {
    // The parts of the layout are numbered from 0, like the slots.
    const std::string rule = "rule_" + std::to_string(i);
    const ProhibitionInfo* info = Data::GetProhibitionInfo(f_stageInfo.prohibitionIDs[i]);
    sprite->SetShown(info != nullptr, rule);
    if (info != nullptr) sprite->SetText(info->GetReplacedText(), {"text_inform", rule});
    sprite->SetImage(f_prohibitions[i] ? "card_1" : "card_0", {"inform", rule});
  }
  if (Work().footer != nullptr) Work().footer->DisableAllButton();
  Open();
}

void ProhibitionMenu::OnScreenTapped(const engine::Vector3& touchPosition) {
  // A tap anywhere closes the screen, but not before it has fully opened.
  if (IsOpened()) Close(true);
}

void ProhibitionMenu::OnBackKey() {
  if (IsOpened()) Close(true);
}

void ProhibitionMenu::OnClosed(int32_t groupNo) {
  FrontSubScreen::OnClosed(groupNo);
  // Given back only once the screen is closed, so the footer cannot be pressed while it is still
  // going away.
  if (Work().footer != nullptr) Work().footer->EnableAllButton();
}

}  // namespace Orvane
