/*
 * Collects the skills that acted on a special move and lets them slide in as lines on both sides
 * of the screen. AddSkill fills the lists of a team, Run places the sprites and starts the delay,
 * and OnUpdate then shows the lines, waits for both animations and empties the lists through
 * EndRun. The phase guards this course: Run does nothing unless the popup is idle and loaded.
 * Lists and sprites are indexed by side, 0 for the own team and 1 for the other, whichever half
 * they play in.
 */
#include "match/hud/SkillEffectPopup.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "match/hud/GamePowerMenu.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Effects/effect_game_special_count_skill_player",
                                        "MenuPrefabs/Effects/effect_game_special_count_skill_enemy"};
constexpr std::string_view LINES[] = {"skill_1", "skill_2", "skill_3", "skill_4", "skill_5"};
constexpr int32_t DRAW_PRIORITY = 280;
/// Below the powers; in a duel, whose bands lie there, below them.
constexpr float OFFSET_POS_Y = -164, OFFSET_POS_Y_DUEL = -10;

}  // namespace

size_t SkillEffectPopup::SideOf(GameTeam team) { return team == Playing().myTeam ? 0 : 1; }

void SkillEffectPopup::OnAwake() {
  Menu::OnAwake();
  SetName("SkillEffectPopup");
  Load();
}

void SkillEffectPopup::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUTS[0], LAYOUTS[1]}, this); }

void SkillEffectPopup::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(NameList{LAYOUTS[0], LAYOUTS[1]}, 0, 1);
  // The index joins layout, sprite and list: LAYOUTS has the own side first, as SideOf counts.
  for (size_t side = 0; side < f_teamData.size(); ++side) {
    MenuSprite& sprite = *sprites[side];
    f_teamData[side].sprite = sprites[side];
    sprite.SetDrawPriority(DRAW_PRIORITY);
    sprite.SetAnimationParamReceivedCallback(
        engine::Delegate<void(int32_t)>::Weak(this, [this](int32_t param) { OnAnimationParamRecieve(param); }));
    sprite.Hide();
  }
}

// What has acted

void SkillEffectPopup::AddSkill(GameTeam team, const SpecialMove* specialMove, const MovePower& specialMovePower) {
  // SideOf would put None on the opponent's side.
  if (team == GameTeam::None) return;
  TeamData& data = f_teamData[SideOf(team)];
  const MovePower* power = &specialMovePower;
  // The first shot's skills were shown with it.
  if (power->shootChained && power->shootChainPower != nullptr) power = power->shootChainPower.get();
  // Another move, or a power without skills, starts the lists and the cursor afresh.
  if (data.specialMove != specialMove || power->skillDetailList.empty()) {
    ResetSkill(team);
    data.popCursor = 0;
  }
  if (power->skillDetailList.empty()) return;
  data.specialMove = specialMove;
  // The cursor outlives the call, so a power that has grown is read from where the last call
  // stopped. If 3 entries were read and the list now holds 5, entries 3 and 4 are added. Entries
  // without a value or an ID are passed over for good.
  for (; data.popCursor < power->skillDetailList.size(); ++data.popCursor) {
    const MovePower::SkillDetail& detail = power->skillDetailList[data.popCursor];
    if (detail.value != 0 && detail.ID != -1) AddSkill(team, detail.ID, detail.targetEnemy);
  }
}

void SkillEffectPopup::AddSkill(GameTeam team, int32_t skillID, bool enemySkill) {
  TeamData& data = f_teamData[SideOf(team)];
  std::vector<SkillData>& skills = enemySkill ? data.enemySkillList : data.skillList;
  // The list is kept sorted by skill ID, which the binary search needs. A skill that is there
  // already gains a count instead of a second line.
  const auto found = std::ranges::lower_bound(skills, skillID, {}, &SkillData::skillID);
  if (found != skills.end() && found->skillID == skillID) ++found->count;
  else skills.insert(found, {skillID, 1});
}

void SkillEffectPopup::ResetSkill(GameTeam team) {
  TeamData& data = f_teamData[SideOf(team)];
  data.skillList.clear();
  data.enemySkillList.clear();
}

// Showing it

void SkillEffectPopup::Run(int32_t delay) {
  if (IsRunning() || IsLoading()) return;
  const bool duel = Playing().game->GetPhase() == Game::PHASE_RIVALRY;
  for (size_t side = 0; side < f_teamData.size(); ++side) {
    MenuSprite& sprite = *f_teamData[side].sprite;
    sprite.SetRenderLayer(Playing().gamePowerMenu->GetRenderLayer(GameTeam::None));
    if (duel) sprite.SetAttachMode(side == 0 ? AttachMode::Left : AttachMode::Right);
    else sprite.SetAttachMode(side == 0 ? AttachMode::LeftTop : AttachMode::RightTop);
    sprite.SetPositionOffset({0, duel ? OFFSET_POS_Y_DUEL : OFFSET_POS_Y, 0});
  }
  f_delayTime = delay;
  SetPhase(PHASE_INIT);
}

void SkillEffectPopup::OnUpdate() {
  Menu::OnUpdate();
  if (GetPhase() == PHASE_INIT && GetPhaseTime() >= f_delayTime) {
    // Set to 0 before the sides are shown, as ShowSkills raises it to the larger number of lines
    // of the two.
    f_playSkillCount = 0;
    for (size_t side = 0; side < f_teamData.size(); ++side) ShowSkills(side);
    SetPhase(PHASE_RUN);
  } else if (GetPhase() == PHASE_RUN) {
    // A side without skills is hidden and does not hold up the end; if both are, the run ends at
    // the next update.
    if (std::ranges::none_of(f_teamData,
                             [](const TeamData& data) { return data.sprite->IsShown() && data.sprite->IsAnimating(); }))
      EndRun();
  }
}

/// The side's own skills first, then what the opponent has done to it.
void SkillEffectPopup::ShowSkills(size_t side) {
  // A copy, since the opponent's entries are appended to it. With 4 own and 3 suffered skills, the
  // first 5 of the 7 are shown: 4 own and 1 suffered.
  std::vector<SkillData> skills = f_teamData[side].skillList;
  const std::vector<SkillData>& suffered = f_teamData[1 - side].enemySkillList;
  skills.insert(skills.end(), suffered.begin(), suffered.end());
  MenuSprite& sprite = *f_teamData[side].sprite;
  sprite.SetShown(!skills.empty());
  if (skills.empty()) return;
  const size_t lines = std::min<size_t>(skills.size(), SKILL_POP_MAX);
  for (size_t i = 0; i < std::size(LINES); ++i) {
    const SkillInfo* info = i < lines ? Data::GetSkillInfo(skills[i].skillID) : nullptr;
    sprite.SetShown(info != nullptr, LINES[i]);
    if (info == nullptr) continue;
    const std::string_view key = skills[i].count < 2 ? "GAME_SKILL_NAME_POP_SINGLE" : "GAME_SKILL_NAME_POP_MULTI";
    // Placeholder 0 takes the name and placeholder 1 the count.
    const std::string text = Data::ReplaceText(Data::GetText(key, false), 0, info->name);
    sprite.SetText(Data::ReplaceText(text, 1, std::to_string(skills[i].count)), {"text_skill", LINES[i]});
  }
  sprite.PlayAnimation("open");
  f_playSkillCount = std::max(f_playSkillCount, static_cast<int32_t>(lines));
}

// The move and its cursor are kept, so the same power does not pop its old skills again; Reset
// forgets them too.
void SkillEffectPopup::EndRun() {
  for (TeamData& data : f_teamData) {
    // Close can come before the layout is set, when there are no sprites yet.
    if (data.sprite != nullptr) data.sprite->Hide();
    data.skillList.clear();
    data.enemySkillList.clear();
  }
  SetPhase(PHASE_IDLE);
}

void SkillEffectPopup::Close() {
  Menu::Close();
  EndRun();
}

void SkillEffectPopup::Reset() {
  for (TeamData& data : f_teamData) {
    data.specialMove = nullptr;
    data.popCursor = 0;
  }
  Close();
}

/// Each line that slides in is heard.
void SkillEffectPopup::OnAnimationParamRecieve(int32_t param) {
  // Numbers above 0 stand for lines. If the sides show 2 and 4 lines, 1 to 4 are heard and 5 is
  // silent.
  if (param == 0) SOUND::SE().PLAY(Define::SE::EmotionExclamationMark);
  else if (param > 0 && param <= f_playSkillCount) SOUND::SE().PLAY(Define::SE::FlyingBall);
}

}  // namespace Orvane
