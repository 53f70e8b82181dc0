/*
 * Gathers the player's records, rankings and event stories once, when the screen awakes, and shows
 * them on three pages behind tabs. OnAwake fills three lists and the two tallies for the pie
 * charts; OnMenuSpriteSet draws the charts and opens the first page. From then on f_mode decides
 * which list is meant: ChangePage sets it and hands the list's length to SetList, OnScrolling
 * fills a row by it, and a touch on a row opens a dialog with that row's data. While such a child
 * menu is open, the tabs, rows and Back do nothing.
 */
#include "screens/book/Record.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/HomeEntities.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/book/RecordTexts.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_record_page";
// The table below has one entry per Mode, in the enum's order: ChangePage indexes it by the mode,
// and OnButtonDecidedEnd turns a tab's place back into a mode, so button_tab_2 at place 2 means
// Event.
struct Page {
  std::string_view tab, row, list;
  int32_t rowMax;
};
/// The first list leaves room for the charts.
constexpr std::array<Page, static_cast<size_t>(Record::Mode::Num)> PAGES{{{"button_tab_0", "MenuPrefabs/Systems/child_scroll_record_0", "scroll_view", 12},
                                                                          {"button_tab_1", "MenuPrefabs/Systems/child_scroll_record_1", "scroll_view_event", 8},
                                                                          {"button_tab_2", "MenuPrefabs/Systems/child_scroll_record_1", "scroll_view_event", 8}}};

/// A slice of a chart, with its legend. Higher ranks than S are in none.
template <class Kind>
struct Slice {
  Kind kind;
  std::string_view point, text, colorCode;
};
constexpr Slice<Define::Rarity> RANKS[] = {{Define::Rarity::S, "point_s", "text_s", "#3377FF"}, {Define::Rarity::A, "point_a", "text_a", "#FFDD33"},
                                           {Define::Rarity::B, "point_b", "text_b", "#FF9933"}, {Define::Rarity::C, "point_c", "text_c", "#66DD44"},
                                           {Define::Rarity::D, "point_d", "text_d", "#33CCEE"}, {Define::Rarity::E, "point_e", "text_e", "#CCCCCC"}};
constexpr Slice<Define::FieldPosition> POSITIONS[] = {{Define::FieldPosition::FW, "point_fw", "text_fw", "#FF5555"}, {Define::FieldPosition::MF, "point_mf", "text_mf", "#00AAFF"},
                                                      {Define::FieldPosition::DF, "point_df", "text_df", "#55CC55"}, {Define::FieldPosition::GK, "point_gk", "text_gk", "#FFCC00"}};

// The number is written even when it is 0, but only a positive one gets a slice. With S = 3 and A
// = 0 both texts are filled, and of these two only S adds a piece. Slices are added and not
// cleared here, so this is meant to run once per sprite.
template <class Kind, size_t N>
void ShowChart(MenuSprite& sprite, std::string_view group, const Slice<Kind> (&slices)[N],
               const engine::EnumArray<Kind, int32_t>& nums) {
  for (const Slice<Kind>& slice : slices) {
    const int32_t num = nums[slice.kind];
    const Color color(slice.colorCode);
    sprite.SetText(engine::ToText(num), {slice.text, group});
    sprite.SetColor(color, {slice.point, group});
    if (num > 0) sprite.AddPieChartElement(num, color, {"piechart", group});
  }
}

std::string BannerOf(const RankingInfo& info) { return "Textures/" + info.bannerTextureNames[RankingInfo::BannerType::Record]; }

/// While the next one runs. Without a place nothing has ended yet.
void ShowLastSeason(const RankingRecordEntity& record, RankingBattleRecordData& data) {
  // The values stay -1 then, which the dialog shows as not yet. Otherwise level alone keeps its -1
  // and the dialog hides the boss line: place 42 with 9000 points gives rank 42, point 9000, level
  // -1.
  if (record.finalRank == 0) return;
  data.rank = record.finalRank;
  data.point = record.numFinalPoints;
}

/// What was told on the way to a stage and after it, as far as the player has heard it.
void AddStories(const StageInfo& stage, std::vector<int32_t>& stories) {
  const ServerSaveData& player = *Work().serverSaveData;
  const auto entity = StageEntity::Find(stage);
  if (entity == nullptr) return;
  // Answers whether the stage's next story may be looked at. An ID below 1 or one already listed
  // is passed over without stopping. One without a date, or missing from the player's scripts,
  // stops here, so the story of the clear is not listed before that of the release was heard.
  const auto add = [&](int32_t story, int64_t date) {
    if (story < 1 || std::ranges::find(stories, story) != stories.end()) return true;
    if (date == 0 || !player.eventScriptDictionary.Contains(story)) return false;
    // A full list drops further stories; the event dialog has no more buttons than this.
    if (stories.size() < EventRecordData::STORY_NUM_MAX) stories.push_back(story);
    return true;
  };
  if (add(stage.storyIdOfstageRelease, entity->unlockDate)) add(stage.storyIdOfstageClear, entity->firstClearDate);
}

}  // namespace

// Life

void Record::OnAwake() {
  SubScreen::OnAwake();
  SetName("Record");
  SetPlayGuide(Define::URLType::PlayGuide_Record);
  SetFooterButtons({Footer::Button::Back});
  TakeBars(Data::GetText("RECORD_TITLE", true));
  // Lives for this call alone, so the two tallies are copied out for the charts.
  const RecordTexts texts;
  for (const RecordInfo* info : Data::GetRecordInfoList()) f_recordDataList.push_back({info, texts.Describe(*info)});
  f_numByRarity = texts.numByRarity;
  f_numByPosition = texts.numByPosition;
  // This and FindScoreAttacks append to the same list, so the order of the calls puts rankings
  // above score attacks.
  FindRankings();
  FindScoreAttacks();
  FindEvents();
}

// The third page uses the row of the second, so two row prefabs are enough.
void Record::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, PAGES[0].row, PAGES[1].row}, this); }

void Record::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided);
  ShowChart(*f_sprite, "graph_rank", RANKS, f_numByRarity);
  ShowChart(*f_sprite, "graph_position", POSITIONS, f_numByPosition);
  ChangePage(Mode::Total);
  Open();
}

// What there is

void Record::FindRankings() {
  using Flag = RankingEntity::FlagType;
  for (const auto& [ID, ranking] : Work().serverSaveData->rankingDictionary) {
    const RankingInfo* info = Data::GetRankingInfo(ID);
    // Rankings under a score attack are left to FindScoreAttacks; taken here too, they would get
    // rows of their own beside it.
    if (info == nullptr || info->parent == RankingInfo::Parent::ScoreAttack || !ranking->IsFlagEnabled(Flag::FirstMoviePlayed))
      continue;
    RankingBattleRecordData data{.bannerName = BannerOf(*info), .storyName1 = info->scriptIdOfEventStart};
    const auto* record = Work().serverSaveData->rankingRecordDictionary.Find(ID);
    // A saved result comes first and brings the boss count with it; a record without one is read
    // as the last season. With no record at all, the three values stay -1.
    if (record != nullptr && ranking->IsFlagEnabled(Flag::ResultSaved)) {
      data.rank = (*record)->finalRank;
      data.point = (*record)->numAcquiredPoints;
      data.level = ranking->bossWonCount;
    } else if (record != nullptr) {
      ShowLastSeason(**record, data);
    }
    if (ranking->IsFlagEnabled(Flag::FinishMoviePlayed)) data.storyName2 = info->scriptIdOfEventFinished;
    f_rankingBattleDataList.push_back(std::move(data));
  }
}

void Record::FindScoreAttacks() {
  using Flag = ScoreAttackEntity::FlagType;
  const ServerSaveData& player = *Work().serverSaveData;
  for (const auto& [ID, scoreAttack] : player.scoreAttackDictionary) {
    const ScoreAttackInfo* info = scoreAttack->info();
    // The Lv1 ranking lends its banner, whichever level was played. It is null for a missing info
    // as well, so the one check below covers both before info is read.
    const RankingInfo* first =
        info == nullptr ? nullptr : Data::GetRankingInfo(info->rankingIDs[Define::ScoreAttackDifficultyLevel::Lv1]);
    if (first == nullptr || !scoreAttack->IsFlagEnabled(Flag::FirstMoviePlayed)) continue;
    RankingBattleRecordData data{.bannerName = BannerOf(*first), .storyName1 = info->scriptIdOfEventStart};
    const auto* ranking = player.rankingDictionary.Find(scoreAttack->participatedRankingID);
    const auto* record = player.rankingRecordDictionary.Find(scoreAttack->participatedRankingID);
    // Place and points come from the ranking in which the player took part, once its result is
    // saved. Until then a record under the score attack's own ID is used, if there is one.
    if (ranking != nullptr && record != nullptr && (*ranking)->IsFlagEnabled(RankingEntity::FlagType::ResultSaved)) {
      data.rank = (*record)->finalRank;
      data.point = (*record)->numFinalPoints;
      data.level = (*ranking)->bossWonCount;
    } else if (const auto* last = player.rankingRecordDictionary.Find(ID)) {
      ShowLastSeason(**last, data);
    }
    if (scoreAttack->IsFlagEnabled(Flag::FinishMoviePlayed)) data.storyName2 = info->scriptIdOfEventFinished;
    f_rankingBattleDataList.push_back(std::move(data));
  }
}

void Record::FindEvents() {
  using enum Define::Series;
  for (const AreaInfo* area : Data::GetAreaInfoList(false, 0)) {
    if (area->series != PickUp && area->series != Collabo && area->series != EventNoDifficulty) continue;
    // Stories are looked for in the Lv1 stages alone; a place without a list for that level is
    // passed over.
    const auto* stages = area->GetStageInfoList(Define::DifficultyLevel::Lv1);
    if (stages == nullptr) continue;
    EventRecordData data{.bannerName = "Textures/" + area->bannerTextureNames[AreaInfo::BannerType::Record],
                         .series = area->series};
    for (const StageInfo* stage : *stages) AddStories(*stage, data.scriptIDs);
    // A place without a heard story gets no row, so the event dialog has at least one story to
    // offer.
    if (!data.scriptIDs.empty()) f_eventDataList.push_back(std::move(data));
  }
}

// Pages

void Record::ChangePage(Mode mode) {
  // Set before SetList below, because OnScrolling reads it to choose what a row shows.
  f_mode = mode;
  const Page& page = PAGES[static_cast<size_t>(mode)];
  for (const Page& each : PAGES) {
    const bool shown = &each == &page;
    f_sprite->SetSwitchImageNo(shown, each.tab);
    shown ? f_sprite->DisableButton(each.tab) : f_sprite->EnableButton(each.tab);
    // Compared by the list's name, not by page: League and Event share one list. With shown in its
    // place, the Event entry would hide the list that the League entry has just shown.
    f_sprite->SetShown(each.list == page.list, each.list);
  }
  f_sprite->SetShown(mode == Mode::Total, "charts");
  // In the order of Mode, like the table of pages.
  const size_t counts[] = {f_recordDataList.size(), f_rankingBattleDataList.size(), f_eventDataList.size()};
  const auto count = static_cast<int32_t>(counts[static_cast<size_t>(mode)]);
  f_sprite->SetShown(count == 0, "text");
  SetList(*f_sprite, page.row, page.rowMax, count, page.list);
}

void Record::OnScrolling(MenuSprite* row, int32_t index) {
  const auto place = static_cast<size_t>(index);
  if (index < 0) return;
  if (f_mode == Mode::Total && place < f_recordDataList.size()) return ShowRecord(*row, place);
  const std::string* banner = f_mode == Mode::League && place < f_rankingBattleDataList.size()
                                  ? &f_rankingBattleDataList[place].bannerName
                              : f_mode == Mode::Event && place < f_eventDataList.size() ? &f_eventDataList[place].bannerName
                                                                                        : nullptr;
  // Null for a place beyond the end of the current list; the row is then left as it is.
  if (banner == nullptr) return;
  SetPicture(*row, *banner, "texture_banner");
}

void Record::ShowRecord(MenuSprite& row, size_t index) const {
  const RecordData& record = f_recordDataList[index];
  const bool category = record.recordInfo->isCategory;
  row.SetShown(category, "0");
  row.SetShown(!category, "1");
  // Alternate rows, categories counted too: 0, 2, 4 have the film, 1, 3, 5 do not.
  row.SetShown(index % 2 == 0, "film");
  row.SetText(record.recordInfo->title, category ? "text_category" : "text_record_index");
  if (!category) row.SetText(record.description, "text_record_count");
}

// Buttons

void Record::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const auto page = std::ranges::find(PAGES, buttonName, &Page::tab);
  if (page != PAGES.end() && GetNumChildMenus() == 0) ChangePage(static_cast<Mode>(page - PAGES.begin()));
}

void Record::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const auto place = static_cast<size_t>(itemIndex);
  if (itemIndex < 0 || GetNumChildMenus() > 0) return;
  if (f_mode == Mode::League && place < f_rankingBattleDataList.size()) {
    CreateChildMenu(AddTask(MakeTask<RecordRankingBattleDialog>(f_rankingBattleDataList[place])), CHILD_RANKING_BATTLE);
  } else if (f_mode == Mode::Event && place < f_eventDataList.size()) {
    CreateChildMenu(AddTask(MakeTask<RecordEventDialog>(f_eventDataList[place])), CHILD_EVENT_BATTLE);
  } else {
    // Rows of the Total page open nothing. Leaving here keeps the buttons alive; disabled without
    // a child menu, they would wait for an OnChildMenuExited that has no cause to come.
    return;
  }
  DisableAllButton();
}

void Record::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button == Footer::Button::Back && GetNumChildMenus() == 0) Leave(0);
}

void Record::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
  // The tab of the current page was disabled by ChangePage and has just been woken with the rest,
  // so it is disabled again.
  f_sprite->DisableButton(PAGES[static_cast<size_t>(f_mode)].tab);
}

}  // namespace Orvane
