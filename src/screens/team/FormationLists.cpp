// What a team can play by: formations, tactics, a coach and a manager, six to a page.
#include "screens/team/FormationEdit.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

TrackedInt& FormationEdit::ChosenID() {
  switch (f_mode) {
    case Mode::Tactics: return f_teamEntity->tacticsID;
    case Mode::Coach: return f_teamEntity->coachID;
    case Mode::Manager: return f_teamEntity->managerID;
    default: return f_teamEntity->formationID;
  }
}

void FormationEdit::SetMode(Mode mode) {
  if (std::exchange(f_mode, mode) == mode) return;
  if (mode == Mode::None) {
    Menu::Close(GROUP_NUMBER_FORMATION_LIST);
    return SetPhase(PHASE_EDIT);
  }
  FindChoices();
  const auto current = std::ranges::find(f_choices, ChosenID().value(), &Choice::ID);
  f_pageNo = current == f_choices.end() ? 0 : static_cast<int32_t>(current - f_choices.begin()) / LIST_NUM;
  ShowName();
  ShowPage();
  Menu::Open(GROUP_NUMBER_FORMATION_LIST);
  SetPhase(PHASE_LIST);
}

/// Nobody and nothing come last.
void FormationEdit::FindChoices() {
  const ServerSaveData& player = *Work().serverSaveData;
  f_choices.clear();
  const auto staff = [this](const auto& owned, auto find, const std::string& folder, int32_t nobodyID, std::string_view nobody) {
    for (const auto& [ID, entity] : owned)
      if (const auto* info = find(ID)) f_choices.push_back({ID, info->sort, info->name, info->GetReplacedDetail(entity->limitBreakCount()), folder + info->textureName, {}});
    f_choices.push_back({nobodyID, std::numeric_limits<int32_t>::max(), Data::GetText(nobody, true), {}, folder.ends_with("Coaches/") ? folder + "coach_9000" : folder + "manager_9000", {}});
  };
  switch (f_mode) {
    case Mode::Tactics:
      for (const TacticsInfo* info : Data::GetTacticsInfoList())
        if (player.tacticsDictionary.Contains(info->ID)) f_choices.push_back({info->ID, info->sort, info->name, info->detail, {}, std::to_string(info->consumptionTTP)});
      f_choices.push_back({Define::NO_TACTICS_ID, std::numeric_limits<int32_t>::max(), Data::GetText("FRIEND_NO_SETTING", true), {}, {}, {}});
      break;
    case Mode::Coach: staff(player.coachDictionaey, [](int32_t ID) { return Data::GetCoachInfo(ID); }, "Textures/Coaches/", Define::NO_COACH_ID, "TEAM_NO_COACH"); break;
    case Mode::Manager: staff(player.managerDictionaey, [](int32_t ID) { return Data::GetManagerInfo(ID); }, "Textures/Managers/", Define::NO_MANAGER_ID, "TEAM_NO_MANAGER"); break;
    default:
      for (const FormationInfo* info : Data::GetFormationInfoList())
        if (info->ID == GetFormationID() || (info->canGet && player.formationDictionary.Contains(info->ID))) f_choices.push_back({info->ID, info->sort, info->name, info->detail, {}, {}});
  }
  std::ranges::stable_sort(f_choices, {}, &Choice::sort);
}

void FormationEdit::Choose(int32_t ID) {
  if (f_mode == Mode::Formation) ChangeFormation(ID);
  else ChosenID() = ID;
  ShowPage();
  f_changedCallback();
}

void FormationEdit::ShowPage() {
  const MenuSprites list = GetMenuSprites(GROUP_NUMBER_FORMATION_LIST);
  const auto num = static_cast<int32_t>(f_choices.size());
  for (int32_t i = 0; i < LIST_NUM; ++i) {
    const int32_t entry = f_pageNo * LIST_NUM + i;
    const bool drawn = f_mode == Mode::Formation;
    MenuSprite &formation = *f_formationCards[static_cast<size_t>(i)], &picture = *f_pictureCards[static_cast<size_t>(i)];
    formation.SetShown(drawn && entry < num);
    picture.SetShown(!drawn && entry < num);
    if (entry < num) ShowCard(drawn ? formation : picture, f_choices[static_cast<size_t>(entry)]);
  }
  list[1]->SetShown(f_pageNo > 0, "transform");
  list[2]->SetShown((f_pageNo + 1) * LIST_NUM < num, "transform");
  const auto chosen = std::ranges::find(f_choices, ChosenID().value(), &Choice::ID);
  list[0]->SetText(chosen != f_choices.end() ? chosen->name : std::string(), "text_name");
  list[0]->SetText(chosen != f_choices.end() ? chosen->detail : std::string(), "text_detail");
}

void FormationEdit::ShowCard(MenuSprite& card, const Choice& choice) {
  card.SetText(choice.name, "text_name");
  card.SetShown(choice.ID == ChosenID().value(), "selected");
  if (f_mode != Mode::Formation) {
    card.SetText(choice.cost, "text_cost");
    card.SetShown(!choice.texture.empty(), "texture");
    if (choice.texture.empty()) return;
    resourceLoader()->LoadRsTexture(choice.texture, this);
    return card.SetTexture(choice.texture, "texture");
  }
  const FormationPositionInfo* positions = Data::GetFormationPositionInfo(choice.ID);
  for (int32_t place = 0; positions != nullptr && place < BENCH; ++place) {
    const std::string mark = std::to_string(place + 1);
    const Vector3 position = positions->GetPosition(place);
    card.SetImage(FormationMedal::POSITION_ICONS[positions->GetFieldPosition(place)], mark);
    card.SetPosition({position.x * -3, position.z * -3 + 60, 0}, mark);
  }
}

void FormationEdit::TurnPage(int32_t step) {
  const int32_t pageNo = f_pageNo + step;
  if (pageNo < 0 || pageNo * LIST_NUM >= std::ssize(f_choices)) return;
  f_pageNo = pageNo;
  ShowPage();
  SOUND::SE().PLAY(Define::SE::PageTurn);
}

}  // namespace Orvane
