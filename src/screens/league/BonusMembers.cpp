/*
 * Finds the characters with a special skill for an event and offers them on a panel of three
 * buttons, with a scrolling list for larger numbers. Find has to run first, since Show and
 * MakeDialog work from the members it collected. Show and MakeDialog rely on the same numbering:
 * the number at the end of a button's name is the member's index, or in the list his place within
 * the row.
 */
#include "screens/league/BonusMembers.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/CharacterStatus.h"
#include "screens/items/RewardDetail.h"
#include "screens/stage/Opponents.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr size_t BUTTON_NUM = 3;
constexpr int32_t ROW_MEMBER_NUM = 5, ROWS_MAX = 7;
constexpr std::string_view BUTTON = "button_character_", ALL = "button_all",
                           ROW = "MenuPrefabs/Systems/child_scroll_league_bonus";
const DialogLook LIST_LOOK{.name = "BonusMemberList", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_league_bonus", .title = {}, .message = {}, .openSound = Define::SE::Dialog,
                           .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}};

// A null member stands for an empty place and is passed on, so that ShowWanted deals with the
// button in that case too.
void ShowMember(Menu& menu, MenuSprite& panel, int32_t place, const CharacterInfo* member, int32_t teamNo) {
  const auto& team = Work().serverSaveData->teamDictionary[teamNo]->memberIDs;
  const bool inTeam = member != nullptr && std::ranges::any_of(team, [member](int32_t ID) { return ID == member->ID; });
  Opponents::ShowWanted(menu, panel, std::string(BUTTON) + engine::ToText(place), member, inTeam);
}

/// Which of them a button stands for; -1 for another button.
int32_t PlaceOf(std::string_view buttonName) {
  // "button_character_2" gives 2; a name with the prefix but no readable number gives -1, like a
  // foreign button.
  return buttonName.starts_with(BUTTON) ? engine::ParseNumber<int32_t>(buttonName.substr(BUTTON.size())).value_or(-1) : -1;
}

/// With how much he brings.
engine::Own<Dialog> MakeCard(const CharacterInfo& member, int32_t rankingID) {
  auto card = MakeTask<RewardDetailDialog>(member.ID, RewardDetailDialog::RANK_HIDDEN);
  const CharacterSpecialSkillInfo& skills = *member.specialSkillInfo;
  const auto event = std::ranges::find(skills.eventIDs, rankingID);
  // The details run parallel to eventIDs: an event found at index 1 takes details[1]. Without a
  // match the card gets no note.
  if (event != skills.eventIDs.end()) card->SetNote(skills.details[static_cast<size_t>(event - skills.eventIDs.begin())]);
  return card;
}
}  // namespace

void BonusMembers::Find(int32_t rankingID) {
  f_rankingID = rankingID;
  // Cleared first, so a further call for another event replaces the old result.
  f_members.clear();
  for (const CharacterInfo* character : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None))
    if (CharacterEntity(character->ID).status().CanUseSpecialSkill(rankingID, false)) f_members.push_back(character);
}

void BonusMembers::Show(Menu& menu, MenuSprite& panel, int32_t teamNo) const {
  panel.SetShown(!f_members.empty(), "rate_up");
  const bool more = f_members.size() > BUTTON_NUM;
  panel.SetShown(more, {ALL, "rate_up"});
  // The last button gives its place to the list.
  const size_t shown = more ? BUTTON_NUM - 1 : f_members.size();
  // All three buttons are written, also those without a member. Three members fill all of them;
  // with five, the first two are shown and the third place is passed null beside the button for
  // the list.
  for (size_t i = 0; i < BUTTON_NUM; ++i)
    ShowMember(menu, panel, static_cast<int32_t>(i), i < shown ? f_members[i] : nullptr, teamNo);
}

engine::Own<Dialog> BonusMembers::MakeDialog(std::string_view buttonName, int32_t teamNo) const {
  // The list receives its own copy of the members, so a later Find does not change an open dialog.
  if (buttonName == ALL) return MakeTask<BonusMemberList>(f_members, f_rankingID, teamNo);
  const int32_t place = PlaceOf(buttonName);
  if (place < 0 || place >= std::ssize(f_members)) return nullptr;
  return MakeCard(*f_members[static_cast<size_t>(place)], f_rankingID);
}

// The list

BonusMemberList::BonusMemberList(std::vector<const CharacterInfo*> members, int32_t rankingID, int32_t teamNo)
    : TopDialog(LIST_LOOK), f_members(std::move(members)), f_rankingID(rankingID), f_teamNo(teamNo) {}

void BonusMemberList::OnLoad() {
  TopDialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void BonusMemberList::OnMenuSpriteSet() {
  TopDialog::OnMenuSpriteSet();
  // Rounds up to whole rows: 11 members give (11 + 4) / 5 = 3 rows.
  SetList(*f_menuSprites[SPRITE_DIALOG], ROW, ROWS_MAX,
          (static_cast<int32_t>(f_members.size()) + ROW_MEMBER_NUM - 1) / ROW_MEMBER_NUM);
  Open();
}

const CharacterInfo* BonusMemberList::FindMember(int32_t row, int32_t place) const {
  const int32_t index = row * ROW_MEMBER_NUM + place;
  // A negative place has to be refused by itself: row 1 with place -1 would give index 4, which is
  // a valid member of the row before.
  return row >= 0 && place >= 0 && index < std::ssize(f_members) ? f_members[static_cast<size_t>(index)] : nullptr;
}

void BonusMemberList::OnScrolling(MenuSprite* row, int32_t index) {
  // Places past the last member get null, so the end of an incomplete row is written too.
  for (int32_t place = 0; place < ROW_MEMBER_NUM; ++place) ShowMember(*this, *row, place, FindMember(index, place), f_teamNo);
}

void BonusMemberList::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                               int32_t groupNo) {
  const CharacterInfo* member = FindMember(itemIndex, PlaceOf(buttonName));
  // A press while a card is already open is ignored, so only one card is opened at a time.
  if (member != nullptr && GetNumChildMenus() == 0) CreateChildMenu(AddTask(MakeCard(*member, f_rankingID)), 0);
}

}  // namespace Orvane
