/*
 * Lists the skills that a character can have released and releases one once the player has agreed.
 * Refresh fills f_skills, and rows, touches and requests all name a skill by its place in that
 * list. GetSkillObstacle settles both how a row looks and what Choose answers, so the two agree.
 * From a touch the way leads through Choose and its question to Release, which sends the request,
 * lets the item be absorbed and then shows the old values against the new ones.
 */
#include "screens/growth/SkillMode.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GrowthRequests.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "screens/growth/CharacterStrengthening.h"
#include "ui/Signs.h"

namespace Orvane {

using engine::ToText;
using Network::Connector::SkillRelease;

namespace {
constexpr std::string_view PANEL = "MenuPrefabs/Subs/sub_character_strengthening_skill",
                           ROW = "MenuPrefabs/Systems/child_scroll_strengthening_skill";
constexpr std::string_view GLOW = "MenuPrefabs/Effects/effect_character_display_strengthening_power",
                           TELOP = "MenuPrefabs/Effects/effect_character_telop_skill";
/// Ticks from the light to the jingle.
constexpr int32_t JINGLE_TIME = 5;
}  // namespace

SkillMode::SkillMode(CharacterStrengthening& screen) : StrengtheningMode(screen, PANEL) {}

void SkillMode::OnLoad() { f_screen.resourceLoader()->LoadRsPrefab({ROW, GLOW, TELOP}, &f_screen); }

void SkillMode::Refresh() {
  // The list is renewed before the rows are asked for, since its size gives their number and
  // OnScrolling reads from it.
  f_skills = GetReleasableSkills(character());
  const GrowthValues values = ReadGrowthValues(character());
  ShowGrowthValues(*f_panel, values, values, true);
  f_panel->SetShown(f_skills.empty(), "guide");
  f_screen.ShowList(ROW, static_cast<int32_t>(f_skills.size()));
  f_screen.ShowSelection();
}

void SkillMode::OnScrolling(MenuSprite& row, int32_t index) {
  // A negative index turns into a huge unsigned one, so the single comparison below refuses it
  // too.
  const auto place = static_cast<size_t>(index);
  if (place >= f_skills.size()) return;
  const CharacterSkillInfo::Skill& skill = *f_skills[place];
  const SkillInfo& info = *Data::GetSkillInfo(skill.effectID);
  const SkillObstacle obstacle = GetSkillObstacle(character(), f_skills, place);
  SetSign(row, Data::RarityImageNames, skill.rarity, "icon_rank");
  row.SetShown(obstacle == SkillObstacle::Rarity, "guide_locked");
  row.SetText(info.name, "text_skill_name");
  row.SetText(info.detail, "text_skill_message");

  const bool released = obstacle == SkillObstacle::Released;
  row.SetShown(released, "button_acquire_fixed");
  for (const std::string_view part : {"button_acquire", "button_item", "value"}) row.SetShown(!released, part);
  row.InvalidateButton(obstacle != SkillObstacle::None, "button_acquire");
  // Only the first needed item counts for the row and for the messages, so needItems must not be
  // empty.
  const auto& [itemID, count] = skill.needItems.front();
  const int32_t owned = Reward::GetNumPossessions(itemID);
  f_screen.SetItemIcon(row, itemID);
  row.SetText(ToText(owned), "text_value_numer");
  row.SetText("/" + ToText(count), "text_value_denom");
  // Owning 2 of 3 gives red, owning 3 of 3 dark grey.
  row.SetColor(owned < count ? Color(255, 64, 64) : Color(51, 51, 51), "text_value_numer");
}

void SkillMode::OnRowButton(int32_t index, std::string_view buttonName) {
  const auto place = static_cast<size_t>(index);
  if (place >= f_skills.size()) return;
  if (buttonName == "button_item") f_screen.ShowItem(f_skills[place]->needItems.front().itemID);
  if (buttonName == "button_acquire") Choose(place);
}

void SkillMode::Choose(size_t index) {
  const CharacterSkillInfo::Skill& skill = *f_skills[index];
  const auto nameOf = [this](size_t i) { return Data::GetSkillInfo(f_skills[i]->effectID)->name; };
  const auto alert = [this](std::string_view text, const auto&... values) {
    f_screen.Alert(engine::FormatText(Data::GetText(text, false), values...));
  };
  const auto& [itemID, count] = skill.needItems.front();
  // Each obstacle ends here with its own message; only None goes on to the question. SkillBefore
  // names the skill one place ahead in the list, so it must not come up for place 0, where index -
  // 1 would wrap around.
  switch (GetSkillObstacle(character(), f_skills, index)) {
    case SkillObstacle::Released: return;
    case SkillObstacle::Rarity: return alert("TEAM_UNABLE_SHORTAGE_RANK", Data::GetListText(DataListType::Rarity, +skill.rarity));
    case SkillObstacle::SkillBefore: return alert("TEAM_ALERT_NEED_ENABLE_SKILL_BEFORE", nameOf(index - 1));
    case SkillObstacle::Item: return alert("TEAM_ALERT_SKILL_SHORTAGE_ITEM", Reward::GetName(itemID), count);
    case SkillObstacle::None: break;
  }
  f_screen.Ask(engine::FormatText(Data::GetText("TEAM_CONFIRM_ENABLE_SKILL", false), nameOf(index)),
               [this, index] { Release(index); });
}

void SkillMode::Release(size_t index) {
  const int32_t itemID = f_skills[index]->needItems.front().itemID;
  // Read before the request goes out, because the callbacks run later: the panel first holds these
  // values while the item is absorbed, and then shows them against what the character has by then.
  const GrowthValues before = ReadGrowthValues(character());
  f_screen.Send(Network::MakeRequest<SkillRelease>(character().ID(), index), [this, before, itemID] {
    ShowGrowthValues(*f_panel, before, before, true);
    f_screen.Absorb(*f_panel, {{itemID, 1}}, {}, [this, before](MaterialEffect& effect) {
      effect.Play(GLOW, "null_back");
      effect.Play(TELOP, {"null_effect", "figure_display"});
      SOUND::SE().PLAY(Define::SE::LearningEffect);
      f_screen.EntryTimerEvent([] { SOUND::SE().PLAY(Define::SE::Learning); }, JINGLE_TIME);
      ShowGrowthValues(*f_panel, before, ReadGrowthValues(character()), true);
    });
  });
}

}  // namespace Orvane
