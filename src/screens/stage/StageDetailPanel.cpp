// What a stage asks and gives: its texts, its rewards, its stars, and the tabs of its difficulties.
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/core/Clocks.h"
#include "match/play/Playing.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/GameInfo.h"
#include "screens/stage/StageDetail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/UITextPro.h"

#include <algorithm>

namespace Orvane {

using enum StageCategory;
using Define::DifficultyLevel;
using engine::Numbered;

namespace {
// Fills the panel of a stage with its texts, rewards, stars and difficulty tabs. Init looks up
// f_stageEntity before anything else, because stamps, stars and the marks for characters received
// depend on it, and null there means nothing has been achieved yet. It then takes either
// SetTutorialPanel or SetStoryPanel, and the latter calls the setters for the single parts. f_copy
// may be null, so whatever writes to it tests it first.
constexpr int32_t DRAW_PRIORITY_BASE = 2011, DRAW_PRIORITY_COPY = 2012;
constexpr std::string_view POSITIONS[]{"FW", "MF", "DF", "GK"};

/// Points, stamina and free coins are amounts, even a single one.
bool IsAmount(int32_t itemID) {
  return itemID == Define::ITEM_ID_POINT || itemID == Define::ITEM_ID_STAMINA || itemID == Define::ITEM_ID_FREE_GAME_MONEY;
}
std::string CountText(int32_t num) { return engine::FormatText("×{0:N0}", num); }

// An ID of 0 or below marks an entry that is not in use.
template <class Item>
bool Exists(const Item& item) { return item.ID > 0; }
/// Null past the end, and for a free entry.
template <class Items>
auto Find(const Items& items, size_t index) { return index < items.size() && Exists(items[index]) ? &items[index] : nullptr; }

/// How high the panel stands, as a share of the screen.
float HeightOf(StageCategory category) { return category == TrainingGround ? 0.07f : 0.1f; }
}  // namespace

void StageDetailDialog::SetPicture(const std::string& textureName, const PartAddress& address) {
  // An empty name hides the part, so that no earlier picture stays behind. The Show below undoes
  // such a hiding when a later call brings a name.
  if (textureName.empty()) return f_base->Hide(address);
  Menu::SetPicture(*f_base, textureName, address);
  f_base->Show(address);
}

void StageDetailDialog::Init() {
  // The record belongs to this difficulty alone, so stars and stamps change with the difficulty
  // shown.
  f_stageEntity = StageEntity::Find(f_stageID, f_stageInfo->difficultyLevel);

  // On a range 1000 high the panel stands at 100, or at 70 for training. Base and copy get the
  // same place so that they stay aligned.
  const engine::Vector3 place{0, HeightOf(f_category) * display()->GetRangeArea().y, 0};
  f_base->SetDrawPriority(DRAW_PRIORITY_BASE);
  f_base->SetPosition(place);
  if (f_copy != nullptr) {
    f_copy->SetDrawPriority(DRAW_PRIORITY_COPY);
    f_copy->SetPosition(place);
  }
  const TeamInfo* rivals = f_stageInfo->enemyTeamInfo;
  // A stage without a name of its own goes by that of its rivals, if it has any.
  f_base->SetText(f_stageInfo->name.empty() && rivals != nullptr ? rivals->name : f_stageInfo->name, "text_stage_detail");
  CheckQualifiedProhibition();
  f_category == Tutorial ? SetTutorialPanel() : SetStoryPanel();
  SetTab();
}

// Tutorials

void StageDetailDialog::SetTutorialPanel() {
  if (Work().gameInfo->formMatchInfo.type != Define::FormMatchType::Match) f_base->SetPositionOffset({0, -100, 0});
  f_base->SetText(f_stageInfo->tutorialTelop, "text_conditions_detail");
  // Without a reward the text has the page to itself.
  if (std::ranges::none_of(f_stageInfo->firstClearItems, [](const auto& item) { return Exists(item); }))
    f_base->SetPosition({0, -38, 0}, "text_conditions_detail");
  const bool cleared = f_stageEntity != nullptr && f_stageEntity->firstClearDate > 0;
  for (int32_t i = 0; i < StageInfo::FIRST_CLEAR_ITEM_NUM; ++i) {
    const std::string button = Numbered("button_item_", i);
    const auto* item = Find(f_stageInfo->firstClearItems, static_cast<size_t>(i));
    f_base->SetShown(item != nullptr, button);
    f_base->SetShown(cleared && item != nullptr, Numbered("stamp_", i));
    // Button and stamp are already hidden for a missing item, and the lines below need one.
    if (item == nullptr) continue;
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::STAGE_DETAIL_REARD_ICON, *f_base, button);
    SetPicture(IconOf(item->ID), {"texture_item", button});
    // One piece of an ordinary item shows no number, while a single point still reads ×1.
    f_base->SetShown(item->num >= 2 || IsAmount(item->ID), {"text_value", button});
    f_base->SetText(CountText(item->num), {"text_value", button});
  }
}

// All others

void StageDetailDialog::SetStoryPanel() {
  f_base->SetText(Data::GetText("MAP_STAGEDETAIL_VICTORY_CONDITION", true), "text_conditions_index");
  f_base->SetText(
      Data::GetText(f_stageInfo->teamInfo == nullptr ? "MAP_STAGEDETAIL_USE_TEAM" : "MAP_STAGEDETAIL_LENT_TEAM", true),
      "text_team_index");
  f_base->SetText(Data::GetText("MAP_STAGEDETAIL_REWARD", true), "text_reward_index");
  // The field is that of Lv1 whatever difficulty is shown. Without a setting, the empty name makes
  // SetPicture hide the field.
  const StageSettingInfo* setting = Data::GetStageSettingInfo(f_stageID, DifficultyLevel::Lv1);
  SetPicture(setting == nullptr ? "" : Numbered("Textures/Fields/field_", setting->fieldID), "texture_field");
  // A match of an event may show more than its pitch.
  if (f_category == EventNoDifficulty || (f_areaInfo != nullptr && f_areaInfo->series == Define::Series::Collabo))
    SetPicture(f_stageInfo->getCharacterIconTextureName, "texture_visual");
  if (f_copy != nullptr) f_copy->SetText(std::to_string(f_stageInfo->cost), "text_pay");
  SetVictoryCondition();
  SetLimit();
  SetRewards();
  // Training has no stars, and nobody joins the team after it.
  if (f_category != TrainingGround) {
    SetStars();
    // Applies the mode already held, so filling the panel again does not change it.
    SetMode(f_mode);
    SetCharacterInfo(Data::GetCharacterInfo(f_stageInfo->getCharacterID));
    SetProbailityIncreaseCharacter();
  }
  SetEnemyInfos();
  SetDrops();
  // Has to follow SetMode and SetCharacterInfo, which would otherwise show the stars and the empty
  // character again.
  if (f_category == RankingBoss) HideStory();

  f_base->SetShown(f_stageInfo->rouletteCorrectionRate >= 1, "roulette_bonus");
  f_base->SetText(engine::FormatText("{0}%", f_stageInfo->rouletteCorrectionRate), "text_roulette_bonus");
}

/// Against these rivals there are no stars, nobody joins, and each victory is worth the same.
void StageDetailDialog::HideStory() {
  for (const std::string_view part : {"stars", "character_empty", "button_tab_reward_1"}) f_base->Hide(part);
  // The second tab moves into the place of the first, which has just been hidden.
  f_base->SetPosition(f_base->GetPosition("button_tab_reward_1"), "button_tab_reward_2");
  if (f_copy != nullptr) f_copy->Hide("cost");
}

void StageDetailDialog::SetVictoryCondition() { f_base->SetText(Work().gameInfo->GetAimText(), "text_conditions_detail"); }

namespace {
/// 0 where the clock runs instead.
int32_t CountTurns(const GameInfo& match) {
  // A clock of its own, so that counting ahead does not disturb a match in play.
  MatchClock clock;
  clock.mode = Clocks::ToMode(match.formMatchInfo, match.victoryConditionInfo.type, clock.mode);
  int32_t turns = 0;
  for (const GameHalf half : {GameHalf::First, GameHalf::Second}) {
    if (half == GameHalf::Second && !match.HasSecondHalf()) break;
    // The half is started before the clock is asked, because each half has its own limit. Two
    // halves of 10 turns give 20; a half that does not count turns adds nothing.
    Clocks::StartHalf(clock, half, match.formMatchInfo, match.victoryConditionInfo);
    if (Clocks::CountsTurns(clock)) turns += clock.maxGameTurn;
  }
  return turns;
}
}  // namespace

/// What the match will count: its turns, or else its time.
void StageDetailDialog::SetLimit() {
  if (f_copy == nullptr) return;
  const GameInfo& match = *Work().gameInfo;
  const FormMatchInfo& form = match.formMatchInfo;
  const int32_t turns = CountTurns(match);
  // The two conditions exclude each other, so either turns or time is shown, and never both.
  f_copy->SetShown(turns > 0, "turn");
  f_copy->SetShown(turns < 1, "time");
  if (turns > 0) return f_copy->SetText(std::to_string(turns), {"text_number", "turn"});
  // The match clock runs faster than any other: what it takes are its real seconds. During choices and scenes it stands still.
  const int32_t time = form.firstHalfRealTime + (match.HasSecondHalf() ? form.secondHalfRealTime : 0);
  f_copy->SetText(engine::FormatText(Data::GetText("MAP_STAGEDETAIL_TIME", true), time), {"text_time", "time"});
}

void StageDetailDialog::SetItem(int32_t itemID, int32_t num, std::string_view button) {
  f_base->SetShown(itemID > 0, button);
  // Picture and text of a hidden button are left as they were.
  if (itemID < 1) return;
  SetPicture(IconOf(itemID), {"texture_item", button});
  // A single piece gets no number here, not even for the items that IsAmount names.
  f_base->SetText(num > 1 ? CountText(num) : std::string(), {"text_reward", button});
}

/// Two for all the stars, then four for the first victory.
void StageDetailDialog::SetRewards() {
  // A missing item is passed on as ID -1, which makes SetItem hide the button instead of leaving
  // an old reward on it.
  const auto set = [this](const auto& items, size_t index, int32_t button) {
    const auto* item = Find(items, index);
    SetItem(item == nullptr ? -1 : item->ID, item == nullptr ? 0 : item->num, Numbered("button_item_", button));
  };
  for (int32_t i = 0; i < StageInfo::ACHIEVEMENT_COMPLETE_ITEM_NUM && f_category != TrainingGround; ++i)
    set(f_stageInfo->achievementCompleteItems, static_cast<size_t>(i), i);
  // These follow on the same row of buttons: after two rewards for the stars, the first item here
  // lands on button_item_2.
  for (int32_t i = 0; i < StageInfo::FIRST_CLEAR_ITEM_NUM; ++i)
    set(f_stageInfo->firstClearItems, static_cast<size_t>(i), i + StageInfo::ACHIEVEMENT_COMPLETE_ITEM_NUM);
  // One stamp covers all rewards of the first victory, and it needs a record with a date.
  f_base->SetShown(f_stageEntity != nullptr && f_stageEntity->firstClearDate != 0, {"stamp", "reward_clear"});

  if (f_category != TrainingGround) {
    // The text names only the first reward, even if there are more. Other categories end here, as
    // the list below belongs to training.
    const auto* first = Find(f_stageInfo->firstClearItems, 0);
    f_base->SetText(first == nullptr ? Data::GetText("GAME_NONE", true) : Reward::GetName(first->ID), "text_reward_1");
    return;
  }
  for (int32_t i = 0; i < StageInfo::FIRST_CLEAR_ITEM_NUM; ++i) {
    // The loop takes its count from the first victory rewards, so victoryRewardInfos must hold at
    // least as many entries.
    const StageInfo::VictoryItem& item = f_stageInfo->victoryRewardInfos[static_cast<size_t>(i)];
    const std::string button = Numbered("button_reward_", i);
    f_base->SetShown(Exists(item), button);
    if (!Exists(item)) continue;
    SetPicture(IconOf(item.ID), {"texture_item", button});
    f_base->SetText(item.num > 1 ? CountText(item.num) : " ", {"text_value", button});
  }
}

void StageDetailDialog::SetStars() {
  int32_t cleared = 0;
  for (size_t i = 0; i < StageInfo::ACHIEVEMENT_NORMAL_NUM; ++i) {
    // Row 0 of the dates goes with row 0 of achievementInfos in ShowAchievement. Both must keep
    // the same order, or a star would explain the wrong achievement.
    const bool won = f_stageEntity != nullptr && f_stageEntity->clearAchievementDates[0][static_cast<int32_t>(i)] != 0;
    // The bool adds 1 for a star won and 0 otherwise, which gives the sum compared below.
    cleared += won;
    // Button names count from 1 while achievements count from 0, so achievement 0 lights
    // button_star_1.
    const std::string button = Numbered("button_star_", static_cast<int32_t>(i) + 1);
    f_base->SetImage(won ? "trekkal_dialog_star" : "trekkal_dialog_star_empty", {"1", button});
    f_base->SetButtonSound(+Define::SE::EmotionQuestionMark, ButtonStatus::Downed, button);
    f_base->SetButtonSound({}, ButtonStatus::Decided, button);
  }
  const bool complete = cleared == StageInfo::ACHIEVEMENT_NORMAL_NUM;
  f_base->SetShown(complete, {"stamp", "reward_complete"});
  if (complete) f_base->SetColor({225, 204, 0, 0.87890625f}, "leaf_*");
}

void StageDetailDialog::ShowAchievement(int32_t index) {
  // Outside this mode the stars are hidden, so their text is left alone.
  if (f_mode != Mode::Achievement) return;
  AchievementInfo* achievement = f_stageInfo->achievementInfos[0][static_cast<size_t>(index)];
  // An empty achievement clears the text, or that of the star tapped before would remain.
  f_base->SetText(achievement == nullptr ? std::string() : achievement->GetReplacedText(), "text_stars_detail");
}

void StageDetailDialog::SetMode(Mode mode) {
  f_mode = mode;
  f_base->SetShown(mode == Mode::Achievement, "stars");
  // Entering the mode puts back the hint to tap a star, replacing any achievement text shown until
  // then.
  if (mode == Mode::Achievement) f_base->SetText(Data::GetText("MAP_STAGEDETAIL_VELQUIN_TAP", true), "text_stars_detail");
}

/// Whom the stage can give; null for nobody.
void StageDetailDialog::SetCharacterInfo(CharacterInfo* characterInfo) {
  // For this category neither the empty nor the received mark appears, whatever character is
  // passed in, since ShowRivals fills the place.
  const bool enemyHidden = f_category == StrongEnemy;
  f_base->SetShown(characterInfo == nullptr && !enemyHidden, "character_empty");
  f_base->SetShown(characterInfo != nullptr && !enemyHidden && f_stageEntity != nullptr && f_stageEntity->numGetCharacters > 0,
                   "character_got");
  for (const std::string_view part : {"texture_figure", "rarity", "plate_position", "text_position"})
    f_base->SetShown(characterInfo != nullptr, {part, "front"});
  f_base->SetShown(characterInfo != nullptr && !characterInfo->subtitle.empty(), "text_name_type");
  // With a limit of 1 and one character received, 1 < 1 is false and the text says that the
  // character has joined. Without a record nobody has been received yet, so joining is still
  // possible.
  const bool mayJoin = f_stageEntity == nullptr || f_stageEntity->numGetCharacters < f_stageInfo->numLimitGetCharacters;
  // No character gives an empty text. A text of the character's own goes before the two general
  // ones, whether or not the character has joined.
  if (f_copy != nullptr)
    f_copy->SetText(characterInfo == nullptr                   ? std::string()
                    : !characterInfo->stageDetailText.empty() ? characterInfo->stageDetailText
                    : Data::GetText(mayJoin ? "MAP_STAGEDETAIL_JOINS" : "MAP_STAGEDETAIL_JOINED", true),
                    "text_copy_detail");
  // Comes after the loop that may hide texture_figure, because ShowRivals can show it again with
  // the sticker of the club.
  if (enemyHidden) return ShowRivals();
  f_base->SetText(Data::GetText("MAP_STAGEDETAIL_NOBODY", true), "character_empty");
  if (characterInfo == nullptr) return f_base->SetText("", "text_name");
  f_base->SetText(UITextPro::ReplaceRubyCode(characterInfo->rubyName), "text_name");
  f_base->SetText(characterInfo->subtitle, "text_name_type");
  // A rarity outside the table takes the nearest image instead of reading past its ends.
  f_base->SetImage(
      ImageNameRaritys[static_cast<size_t>(std::clamp<int32_t>(characterInfo->rarity, 0, std::size(ImageNameRaritys) - 1))],
      {"rarity", "front"});
  // POSITIONS has to follow the order of the fieldPosition values. A value above 3 ends as GK and
  // one below 0 as FW.
  f_base->SetText(POSITIONS[static_cast<size_t>(std::clamp<int32_t>(+characterInfo->fieldPosition, 0, std::size(POSITIONS) - 1))],
                  "text_position");
  if (CharacterFigureInfo* figure = characterInfo->figureInfo)
    SetPicture(figure->GetThumbnailTextureName(Define::TextureSize::X512), "texture_figure");
}

/// Only their club is known.
void StageDetailDialog::ShowRivals() {
  // The first character stands for the whole team, so the list must have an entry 0, even if its
  // ID leads to nobody.
  const CharacterInfo* first = Data::GetCharacterInfo(f_stageInfo->dropCharacterIDs[0]);
  const AffiliationInfo* club = first != nullptr ? first->affiliationInfo : nullptr;
  f_base->SetText(club != nullptr ? club->name : Data::GetText("GAME_NONE", true), "text_name");
  if (club != nullptr) SetPicture(IconOf(club->stickerID), {"texture_figure", "front"});
}

// Difficulties

void StageDetailDialog::SetTab() {
  struct Tab {
    std::string_view button;
    /// Its ground and its word: plain, locked, selected.
    std::array<std::string_view, 2> plain, locked, selected;
    Color color, bright;
  };
  // The rows follow the numbers of DifficultyLevel: the level is used as an index here, and the
  // index is turned back into a level below. A new level needs its row in the same place.
  static const Tab TABS[]{
      {"button_tab_easy", {"tab_base", "tab_label_easy"}, {"tab_base_locked", "tab_label_easy_locked"},
       {"tab_base_selected", "tab_label_easy_selected"}, {0, 170, 255}, {72, 203, 255}},
      {"button_tab_normal", {"tab_base", "tab_label_normal"}, {"tab_base_locked", "tab_label_normal_locked"},
       {"tab_base_selected", "tab_label_normal_selected"}, {255, 158, 6}, {255, 197, 79}},
      {"button_tab_hard", {"tab_base", "tab_label_hard"}, {"tab_base_lockd", "tab_label_hard_loked"},
       {"tab_base_selected", "tab_label_hard_selected"}, {229, 33, 47}, {226, 102, 112}}};
  const auto selected = static_cast<size_t>(f_stageInfo->difficultyLevel);
  // Leaves before the table is read with a level that has no row.
  if (f_category == Tutorial || selected >= std::size(TABS)) return;
  // Training needs only the color of its level, and the tabs are passed over.
  if (f_category == TrainingGround) {
    f_base->SetColor(TABS[selected].color, "base_color");
    return UpdatePlayButton();
  }
  f_base->SetShown(f_category != EventNoDifficulty && f_category != StrongEnemy && f_category != RankingBoss, "tabs");
  // Asked once for the stage, so the normal and hard tabs are locked or open together. The easy
  // tab is never locked.
  const bool harder = WorkArea::CanPlayHardMode(f_stageID);
  for (size_t i = 0; i < std::size(TABS); ++i) {
    const Tab& tab = TABS[i];
    const bool locked = i > 0 && !harder, chosen = i == selected;
    const auto show = [&](const std::array<std::string_view, 2>& parts, bool shown) {
      for (const std::string_view part : parts) f_base->SetShown(shown, {part, tab.button});
    };
    // Just one of the three looks is shown for a tab, and being chosen goes before being locked.
    // With normal chosen and the harder levels closed, normal looks selected, hard locked and easy
    // plain.
    show(tab.plain, !chosen && !locked);
    show(tab.locked, !chosen && locked);
    show(tab.selected, chosen);
    // A match goes on as it was begun.
    f_base->SetShown(chosen || (!Playing().game && Data::GetStageInfo(f_stageID, DifficultyLevel(i)) != nullptr), tab.button);
  }
  // Strong enemies keep the colors the panel already has.
  if (f_category == StrongEnemy) return;
  f_base->SetColor(TABS[selected].color, "base_color");
  f_base->SetColor(TABS[selected].color, "base_1");
  f_base->SetColor(TABS[selected].bright, "base_under");
}

}  // namespace Orvane
