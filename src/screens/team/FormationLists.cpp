// What a team plays by: the cards of coach, tactics and manager below the pitch, and lists with formations and all else that
// the player could take instead, six to a page.
#include "screens/team/FormationEdit.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "screens/items/RewardDetail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

using Mode = FormationEdit::Mode;

constexpr int32_t PRIORITY_SUPPORTER = 703;

/// One for each card. The last number says that there is none.
struct Supporter {
  // The list this card stands for; a press on the card tells about the choice and does not open
  // that list.
  Mode mode;
  // The object on the pitch that the card is hooked to, and the text key of its heading.
  std::string_view place, kind;
  TUTORIAL::BUTTON button;
  int32_t nobodyID;
};
// The order matters: the index here is also the index of the card in GROUP_SUPPORTER_CARD, and a
// press comes back with it as `spriteIndex`.
constexpr Supporter SUPPORTERS[] = {
    {Mode::Coach, "null_card_coach", "TEAM_FORMATION_EDIT_SUBHEADER_COACH", TUTORIAL::BUTTON::STRATEGY_CARD_COACH, Define::NO_COACH_ID},
    {Mode::Tactics, "null_card_tactics", "TEAM_FORMATION_EDIT_SUBHEADER_TACTICS", TUTORIAL::BUTTON::STRATEGY_CARD_TACTICS, Define::NO_TACTICS_ID},
    {Mode::Manager, "null_card_manager", "TEAM_FORMATION_EDIT_SUBHEADER_MANAGER", TUTORIAL::BUTTON::STRATEGY_CARD_MANAGER, Define::NO_MANAGER_ID}};

// Formation has no case of its own and falls to the default, as None does.
Define::MissionType MissionOf(Mode mode) {
  switch (mode) {
    case Mode::Tactics: return Define::MissionType::TacticsChanged;
    case Mode::Coach: return Define::MissionType::CoachChanged;
    case Mode::Manager: return Define::MissionType::ManagerChanged;
    default: return Define::MissionType::FormationChanged;
  }
}

}  // namespace

// Hands out the team's own field, so writing to the result changes the team at once, even from a
// const method. The team has to be set before. None leads to the formation, like Formation itself.
TrackedInt& FormationEdit::ChosenID(Mode mode) const {
  switch (mode) {
    case Mode::Tactics: return f_teamEntity->tacticsID;
    case Mode::Coach: return f_teamEntity->coachID;
    case Mode::Manager: return f_teamEntity->managerID;
    default: return f_teamEntity->formationID;
  }
}

void FormationEdit::SetMode(Mode mode) {
  // The new mode is stored before the comparison, so all that is called below already reads it.
  // Setting the same mode again does nothing.
  if (std::exchange(f_mode, mode) == mode) return;
  UpdatePitchButtons();
  if (mode == Mode::None) {
    Menu::Close(GROUP_NUMBER_FORMATION_LIST);
    Show(GROUP_SUPPORTER_CARD);
    return SetPhase(PHASE_EDIT);
  }
  Hide(GROUP_SUPPORTER_CARD);
  f_choices = FindChoices(mode);
  // Opens the list at the page with the current choice: entry 13 gives 13 / 6 = page 2, counted
  // from 0. A choice that is not in the list opens page 0. This has to come before ShowPage, which
  // reads both `f_choices` and `f_pageNo`.
  const auto current = std::ranges::find(f_choices, ChosenID(mode).value(), &Choice::ID);
  f_pageNo = current == f_choices.end() ? 0 : static_cast<int32_t>(current - f_choices.begin()) / LIST_NUM;
  ShowName();
  ShowPage();
  Menu::Open(GROUP_NUMBER_FORMATION_LIST);
  SetPhase(PHASE_LIST);
}

/// Nobody and nothing come last.
FormationEdit::Choices FormationEdit::FindChoices(Mode mode) const {
  const ServerSaveData& player = *Work().serverSaveData;
  Choices choices;
  // Takes those owned who have master data and are marked there as `aquire`, then adds the entry
  // for nobody. That entry is added even when nobody is owned, so these lists are never empty.
  const auto staff = [&choices](const auto& owned, auto find, const std::string& folder, int32_t nobodyID,
                                std::string_view nobody) {
    for (const auto& [ID, entity] : owned)
      if (const auto* info = find(ID); info != nullptr && info->aquire)
        choices.push_back(
            {ID, info->sort, info->name, info->GetReplacedDetail(entity->limitBreakCount()), folder + info->textureName, {}});
    // The largest sort value keeps this entry at the end; the folder decides which picture stands
    // for nobody.
    choices.push_back({nobodyID, std::numeric_limits<int32_t>::max(), Data::GetText(nobody, true), {}, folder.ends_with("Coaches/") ? folder + "coach_9000" : folder + "manager_9000", {}});
  };
  switch (mode) {
    case Mode::Tactics:
      // Tactics alone fill in a cost. The number in the texture name keeps no more than the last
      // seven digits of the ID: 30000012 % 10000000 gives 12.
      for (const TacticsInfo* info : Data::GetTacticsInfoList())
        if (player.tacticsDictionary.Contains(info->ID))
          choices.push_back({info->ID, info->sort, info->name, info->detail + " " + info->conditionEffect,
                             engine::FormatText("Textures/Tactics/tactics_{0:D7}", info->ID % 10000000),
                             std::to_string(info->consumptionTTP)});
      choices.push_back(
          {Define::NO_TACTICS_ID, std::numeric_limits<int32_t>::max(), Data::GetText("FRIEND_NO_SETTING", true), {}, {}, {}});
      break;
    case Mode::Coach: staff(player.coachDictionaey, [](int32_t ID) { return Data::GetCoachInfo(ID); }, "Textures/Coaches/", Define::NO_COACH_ID, "TEAM_NO_COACH"); break;
    case Mode::Manager: staff(player.managerDictionaey, [](int32_t ID) { return Data::GetManagerInfo(ID); }, "Textures/Managers/", Define::NO_MANAGER_ID, "TEAM_NO_MANAGER"); break;
    default:
      // The formation in use is listed even if the player does not own it, so that the list can
      // mark it. There is no entry for nothing here.
      for (const FormationInfo* info : Data::GetFormationInfoList())
        if (info->ID == GetFormationID() || (info->canGet && player.formationDictionary.Contains(info->ID)))
          choices.push_back({info->ID, info->sort, info->name, info->detail, {}, {}});
  }
  // Stable, so entries with equal sort values keep the order in which they were added, and the
  // entry for nobody stays behind others that share its value.
  std::ranges::stable_sort(choices, {}, &Choice::sort);
  return choices;
}

void FormationEdit::Choose(int32_t ID) {
  // Has to come before the new ID is written, since afterwards both would be equal and no change
  // could be seen. Taking the same entry again records nothing, but still runs the rest and the
  // callback.
  if (f_type == Type::Home && ID != ChosenID(f_mode)) RecordManager::RecordOneTime(MissionOf(f_mode));
  if (f_mode == Mode::Formation) ChangeFormation(ID, true);
  else ChosenID(f_mode) = ID;
  // A match goes on with the members where they are: another place would be a substitution.
  if (f_mode == Mode::Formation && f_type == Type::Home) PlaceMembers();
  // The cards are hidden while the list is open, but are brought up to date here so that they are
  // right when SetMode shows them again.
  ShowSupporters();
  ShowPage();
  f_changedCallback();
}

void FormationEdit::ShowPage() {
  const MenuSprites list = GetMenuSprites(GROUP_NUMBER_FORMATION_LIST);
  const auto num = static_cast<int32_t>(f_choices.size());
  for (int32_t i = 0; i < LIST_NUM; ++i) {
    // On page 2 the card 1 shows entry 2 * 6 + 1 = 13. With 14 entries that is the last one, and
    // cards 2 to 5 stay hidden.
    const int32_t entry = f_pageNo * LIST_NUM + i;
    const bool drawn = f_mode == Mode::Formation;
    // Both kinds of card exist for each of the six places; the mode decides which of the two is
    // shown.
    MenuSprite &formation = *f_formationCards[static_cast<size_t>(i)], &picture = *f_pictureCards[static_cast<size_t>(i)];
    formation.SetShown(drawn && entry < num);
    picture.SetShown(!drawn && entry < num);
    if (entry >= num) continue;
    const Choice& choice = f_choices[static_cast<size_t>(entry)];
    drawn ? ShowFormation(formation, choice) : ShowCard(picture, choice);
    (drawn ? formation : picture).SetShown(choice.ID == ChosenID(f_mode), "selected");
  }
  // One leads back and the other on. With 12 entries page 1 is the last, as (1 + 1) * 6 < 12 is
  // false; with 13 there would be a page 2.
  list[1]->SetShown(f_pageNo > 0, "transform");
  list[2]->SetShown((f_pageNo + 1) * LIST_NUM < num, "transform");
  // Name and detail belong to the chosen entry, even while another page is open. Both are emptied
  // when it is not in the list.
  const auto chosen = std::ranges::find(f_choices, ChosenID(f_mode).value(), &Choice::ID);
  list[0]->SetText(chosen != f_choices.end() ? chosen->name : std::string(), "text_name");
  list[0]->SetText(chosen != f_choices.end() ? chosen->detail : std::string(), "text_detail");
}

void FormationEdit::ShowCard(MenuSprite& card, const Choice& choice) {
  card.SetText(choice.name, "text_name");
  card.SetText(choice.cost, "text_cost");
  card.SetShown(!choice.texture.empty(), "texture");
  // Without a texture, as for no tactics, the picture is hidden and no empty path reaches
  // SetPicture.
  if (choice.texture.empty()) return;
  SetPicture(card, choice.texture, "texture");
}

void FormationEdit::ShowFormation(MenuSprite& card, const Choice& choice) {
  card.SetText(choice.name, "text_name");
  const FormationPositionInfo* positions = Data::GetFormationPositionInfo(choice.ID);
  for (int32_t place = 0; positions != nullptr && place < BENCH; ++place) {
    const std::string mark = std::to_string(place + 1);
    const Vector3 position = positions->GetPosition(place);
    card.SetImage(FormationMedal::POSITION_ICONS[positions->GetFieldPosition(place)], mark);
    // From the pitch to the card: x and z are turned round and tripled, then moved up by 60. A
    // place at x 10, z 20 lands at -30, 0.
    card.SetPosition({position.x * -3, position.z * -3 + 60, 0}, mark);
  }
}

void FormationEdit::TurnPage(int32_t step) {
  const int32_t pageNo = f_pageNo + step;
  // Refuses a page before the first or without entries, and then makes no sound. With 14 entries
  // page 2 starts at 12 and is allowed, page 3 would start at 18 and is not.
  if (pageNo < 0 || pageNo * LIST_NUM >= std::ssize(f_choices)) return;
  f_pageNo = pageNo;
  ShowPage();
  SOUND::SE().PLAY(Define::SE::PageTurn);
}

// Below the pitch

void FormationEdit::BuildSupporters() {
  // The pitch must be there already, since each card is hooked to an object in it.
  const MenuSprites cards = SetData(std::vector(std::size(SUPPORTERS), SUPPORTER_CARD), GROUP_SUPPORTER_CARD);
  for (size_t i = 0; i < std::size(SUPPORTERS); ++i) {
    cards[i]->Hook(f_pitch->GetGameObject(SUPPORTERS[i].place));
    cards[i]->SetDrawPriority(PRIORITY_SUPPORTER);
    cards[i]->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
    cards[i]->SetText(Data::GetText(SUPPORTERS[i].kind, true), "text_kind");
    TUTORIAL::BUTTON_SET(SUPPORTERS[i].button, *cards[i]);
  }
}

void FormationEdit::ShowSupporters() {
  const MenuSprites cards = GetMenuSprites(GROUP_SUPPORTER_CARD);
  for (size_t i = 0; i < std::size(SUPPORTERS); ++i) {
    const Mode mode = SUPPORTERS[i].mode;
    // Gathered anew for each card, because `f_choices` belongs to the open list.
    const Choices choices = FindChoices(mode);
    const auto chosen = std::ranges::find(choices, ChosenID(mode).value(), &Choice::ID);
    // A choice that the player does not have is shown as nobody or nothing, which is the last
    // entry. These three modes always have one, so back() is valid.
    ShowCard(*cards[i], chosen != choices.end() ? *chosen : choices.back());
    const TacticsInfo* tactics = mode == Mode::Tactics && chosen != choices.end() ? Data::GetTacticsInfo(chosen->ID) : nullptr;
    // ShowCard has written the plain cost; here it is replaced by the display that knows both the
    // full and the reduced cost. Without tactics that display is reset.
    if (tactics != nullptr && chosen->ID != Define::NO_TACTICS_ID)
      f_tacticsCost.Show(*cards[i], "text_cost", tactics->consumptionTTP, tactics->CalcTTP(GetReducedTTP()));
    else if (mode == Mode::Tactics) f_tacticsCost = {};
  }
  // In other phases, such as with an open list, the cards must not become pressable through a mere
  // redraw.
  if (GetPhase() == PHASE_EDIT) EnableButton(GROUP_SUPPORTER_CARD);
}

// Only takes presses away and gives none back, so it has to follow whatever enables the group.
void FormationEdit::DisableEmptySupporters() {
  const MenuSprites cards = GetMenuSprites(GROUP_SUPPORTER_CARD);
  for (size_t i = 0; i < cards.size(); ++i)
    if (!HasDetail(SUPPORTERS[i].mode)) cards[i]->DisableButton();
}

bool FormationEdit::HasDetail(Mode mode) const {
  if (f_teamEntity == nullptr) return false;
  // The manager's card stays pressable in such a match even with no manager, because a press then
  // tells the reason.
  if (mode == Mode::Manager && IsSoccerBattle()) return true;
  const int32_t ID = ChosenID(mode);
  return ID != -1 && std::ranges::find(SUPPORTERS, ID, &Supporter::nobodyID) == std::end(SUPPORTERS);
}

// The best single member counts and the values are not added up: 10, 25 and 5 give 25. Empty
// places are skipped, and a pitch without members gives 0.
int32_t FormationEdit::GetReducedTTP() const {
  int32_t most = 0;
  for (int32_t i = 0; i < BENCH; ++i)
    if (const auto member = GetMember(f_teamEntity->memberIDs[i]))
      most = std::max(most, member->status().totalParam().tacticsReducedTTPPercentage());
  return most;
}

void FormationEdit::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // An open child menu blocks further presses, so details do not pile up.
  if (groupNo == GROUP_SUPPORTER_CARD && GetPhase() == PHASE_EDIT && GetNumChildMenus() == 0)
    OpenDetail(SUPPORTERS[spriteIndex].mode);
}

void FormationEdit::OpenDetail(Mode mode) {
  // Comes before HasDetail, which is true here whatever the manager's ID, and would let a dialog
  // open for nobody.
  if (mode == Mode::Manager && IsSoccerBattle()) return Tell("TEAM_SOCCERBATTLE_MANAGER");
  if (!HasDetail(mode)) return;
  auto* dialog = CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(ChosenID(mode).value())), CHILD_MENU_DETAIL);
  // The same reduction that the tactics card reckons with, so that dialog and card agree.
  dialog->SetTacticsReduceTTP(GetReducedTTP());
}

}  // namespace Orvane
