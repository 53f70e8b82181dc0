/*
 * Fills the two panels above the bar of home, ways to play and shops, and answers the buttons on
 * them. The Set methods read tables and the player's data into member lists, filter and sort them,
 * and pass the length to FillList. The Update methods dress one banner or row by its index in the
 * same list, and a touch is answered by looking up that index again, so list and panel have to be
 * renewed together. SetShopMenu also runs SetGachaList; UpdateShopGuide and UpdateShopNotifyMark
 * then work from what those two left behind.
 */
#include "assets/ResourceLoader.h"
#include "backend/requests/StoreRequests.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Gachas.h"
#include "masterdata/Rankings.h"
#include "masterdata/Shops.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/Ranking.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"
#include "rules/TrainingProgress.h"
#include "script/tutorial/Tutorials.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/home/HomeScreens.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>
#include <optional>

namespace Orvane {

using Define::TransitionDestination;
using Scene = Home::Scene;

namespace {

constexpr std::string_view BUTTON_STORY = "button_game_story", BUTTON_STADIUM = "button_game_stadium",
                           BUTTON_EVENT = "button_game_event", BUTTON_TUTORIAL = "button_game_tutorial";
// The place in this array is the column in the row: UpdateSeries dresses by it and OnSeriesChosen
// turns it back into an entry. COLUMNS must stay equal to its length, since it bounds the loop
// that indexes it.
constexpr std::array<std::string_view, 3> SERIES_BUTTONS = {"button_seriese_0", "button_seriese_1", "button_seriese_2"};
constexpr int32_t COLUMNS = 3, FIRST_SERIES_ID = 270010100;
constexpr int32_t TUTORIAL_PLACES[] = {Define::TUTORIAL_1_AREA_ID, Define::TUTORIAL_2_AREA_ID, Define::TUTORIAL_3_AREA_ID};

// Same order as the slots of f_usualShopInfoList, which SetShopMenu sizes from this array. The
// first two are fixed shops, the last one stands for the whole list of event shops.
constexpr std::array<std::string_view, 3> SHOP_BUTTONS = {"button_shop_velquinmart", "button_shop_ziruzuve", "button_shop_event"};
constexpr std::string_view BUTTON_GACHA = "button_shop_gacha", BUTTON_SALE = "button_shop_limited_1";
// The length is also the limit of coins on the banner of an event shop. A lottery uses the first
// part for its price.
constexpr std::array<std::string_view, 3> COIN_PARTS = {"texture_item", "texture_item_1", "texture_item_2"};

/// Greyed, it does not answer either.
void SetUsable(MenuSprite& sprite, std::string_view button, bool usable) {
  // Greying and answering are two separate states. The stadium button needs the one without the
  // other, so SetGameMenu sets them by hand.
  sprite.InvalidateButton(!usable, button);
  usable ? sprite.EnableButton(button) : sprite.DisableButton(button);
}

/// Nobody is told to trade coins of which he has none, or too few.
bool BuysSomething(int32_t coinID, const ShopInfo& shop) {
  // With 30 coins and goods at 50 and 20 the answer is yes, because of the second. Goods priced in
  // another coin do not count, while a moneyID below 1 fits whichever coin is asked about. A shop
  // without a list of goods counts as soon as one coin is owned.
  const int32_t owned = Reward::GetNumPossessions(coinID);
  const RecordList<ShopItemInfo>* goods = Data::GetShopItemInfoList(shop.ID);
  return owned > 0 && (goods == nullptr || std::ranges::any_of(*goods, [&](const ShopItemInfo* info) {
           return info->price <= owned && (info->moneyID < 1 || info->moneyID == coinID);
         }));
}

std::string TimeTextOf(int64_t unixTime) {
  const engine::DateTime time = Date::UnixTimeToDateTime(unixTime);
  return engine::FormatText(Data::GetText("HOME_UNTIL", true), engine::FormatText("{0:D2}/{1:D2} {2:D2}:{3:D2}", time.month(),
                                                                                  time.day(), time.hour(), time.minute()));
}

/// The steps of one lottery share a page, and so do its prices.
int32_t PageOf(const GachaInfo& gacha) {
  // Rounding down to tens makes the page: ID 1234 belongs to page 1230. A step goes by its parent
  // instead, so steps whose own IDs lie far apart still meet on one page.
  const int32_t ID = gacha.type == Define::GachaType::StepUpDetail ? gacha.parentID : gacha.ID;
  return ID - ID % 10;
}
// Two IDs are asked for each page, the round one and the next: 1230 and 1231 for page 1230. Pass a
// result of PageOf, not the ID of a lottery.
bool IsFree(int32_t page) {
  const Badge& badge = *Work().badge;
  return badge.IsFreeGacha(page, Badge::DrawType::None) || badge.IsFreeGacha(page + 1, Badge::DrawType::None);
}
/// Once for each player, and sold out then.
bool IsUnique(const GachaInfo& gacha) { return gacha.type == Define::GachaType::Event && +gacha.optionType == 0; }
// Stock matters for the unique kind alone. Other lotteries count as available whatever the badge
// says of their stock.
bool IsSoldOut(const GachaInfo& gacha) {
  return IsUnique(gacha) && !Work().badge->ExistGachaStock(gacha.ID, Badge::DrawType::None);
}

/// The week of the rotation in which a lottery is open, on one page for both kinds of coins.
std::optional<size_t> FindWeekOf(const GachaInfo& gacha) {
  // Both sides are rounded to their page, so 1231 in the rotation also finds lottery 1230. The
  // result is the position in the rotation, counted from 0, and it is empty for a lottery that
  // takes no part in it.
  const std::vector<int32_t>& rotation = Data::GetWeeklyRotationGachaIDList();
  const auto week = std::ranges::find(rotation, PageOf(gacha), [](int32_t ID) { return ID - ID % 10; });
  return week != rotation.end() ? std::optional(static_cast<size_t>(week - rotation.begin())) : std::nullopt;
}

/// What ends before then ends soon.
int64_t SoonLimit() {
  // The parameter is in minutes. The factor is 64 bits wide so that the product cannot overflow 32
  // bits.
  return Work().GetUnixTime() + int64_t{60} * Data::GetDefineParam(Define::ParamType::RankingCloselyLeftMinute);
}

/// 0 for a lottery that stays. One of a round makes room for the next when its week is over.
int64_t EndOf(const GachaInfo& gacha) {
  // A real closing time goes before the rotation. An indefinite one is treated as if there were
  // none.
  if (gacha.closeUnixTime() > 0 && !Data::IsIndefinitePeriod(gacha.closeUnixTime())) return gacha.closeUnixTime();
  if (!FindWeekOf(gacha)) return 0;
  const int64_t now = Work().GetUnixTime();
  // Counts the days left after today up to Saturday: Sunday is 0 and adds six, Wednesday adds
  // three, Saturday adds none, so each day of a week leads to the same end. The minute taken off
  // keeps the text within the old week instead of naming the first moment of the new one.
  return WorkArea::GetUnixTimeOfNextDay(now) + int64_t{86400} * (6 - Date::UnixTimeToDateTime(now).dayOfWeek()) - 60;
}

// The type follows from where the banner leads, and much hangs on it: the scene, the label, and
// whether SetEventList looks for a ranking.
HomeFooter::EventType TypeOf(const BannerInfo& banner) {
  using Type = HomeFooter::EventType;
  switch (banner.transition) {
    case TransitionDestination::Stadium: return Type::Stadium;
    case TransitionDestination::Pickup: return Type::TeamStoryMap;
    case TransitionDestination::TrainingGround: return Type::TrainingGround;
    case TransitionDestination::StrongEnemy: return Type::StrongEnemy;
    case TransitionDestination::EventNoDifficulty: return Type::EventNoDifficulty;
    case TransitionDestination::League:
    case TransitionDestination::LeaguePrize: {
      // Both league destinations serve two kinds of event, so the event's own record decides.
      // Without a record it is taken for a ranking battle.
      const EventInfo* event = Data::GetEventInfo(banner.transitionID);
      return event != nullptr && event->eventType == Define::EventTypeSort::ScoreAttack ? Type::ScoreAttack : Type::RankingBattle;
    }
    // Destinations without a case of their own are handled as rankings too: SceneOf then asks
    // HomeScreens for the scene by transitionID.
    default: return Type::RankingBattle;
  }
}

/// Nothing once not even rewards are to be had. An event that the backend has not told of yet counts as open.
std::optional<HomeFooter::EventStatus> StatusOf(int32_t rankingID) {
  using enum HomeFooter::EventStatus;
  // Say a ranking closes at 5000, gives rewards until 9000, and the limit for soon is 600 seconds.
  // At 3000 the status is None, from 4400 to 5000 CloseSoon, from 5001 to 9000 RewardPeriod, and
  // from 9001 on there is no status, which makes SetEventList drop the event.
  const auto ranking = Ranking::Find(rankingID);
  if (ranking == nullptr) return None;
  const int64_t now = Work().GetUnixTime();
  if (ranking->rewardReceiveCloseDate < now) return std::nullopt;
  return ranking->closeDate < now ? RewardPeriod : ranking->closeDate <= SoonLimit() ? CloseSoon : None;
}

/// The pitch on which the player was last.
std::string PictureOfStadium() {
  const MultiModeInfo* stadium = Data::GetMultiModeInfo(Define::STADIUM_SELECT_ID);
  // A negative index from the phone becomes the first pitch. One beyond the list, or a missing
  // stadium, gives an empty name, and SetGameMenu then leaves the picture alone.
  const auto index = static_cast<size_t>(std::max(Work().localSaveData->diorama.multiSelectIndex, 0));
  return stadium == nullptr || index >= stadium->stageInfoList.size()
             ? ""
             : Define::DIRECTORY_TEXTURE_STADIUM + stadium->stageInfoList[index]->iconName;
}

// Rankings are told apart by their transitionID, so bannerInfo must be set before this is called.
Scene SceneOf(const HomeFooter::EventInfo& event) {
  using Type = HomeFooter::EventType;
  switch (event.eventType) {
    case Type::TeamStoryMap:
    case Type::StrongEnemy:
    case Type::EventNoDifficulty: return Scene::Story;
    case Type::TrainingGround: return Scene::TrainingGround;
    case Type::Stadium: return Scene::Multi;
    default: return HomeScreens::SceneOfRanking(event.bannerInfo->transitionID);
  }
}

}  // namespace

// The ways to play

void HomeFooter::SetGameMenu() {
  MenuSprite& base = *BaseOf(GROUP_GAME);
  base.InvalidateButton(false, BUTTON_STORY);
  base.Hide({"locked", BUTTON_STORY});
  // Stays ahead of the lines that read stadiumUnlocked, so that a change it makes to the flag
  // shows in the lock and the greying at once.
  WorkArea::CheckStadiumUnlock();
  base.SetShown(!Flags().stadiumUnlocked, {"locked", BUTTON_STADIUM});
  // Whoever touches it too early is told how it opens.
  base.InvalidateButton(!Flags().stadiumUnlocked, BUTTON_STADIUM);
  // SetUsable would not do here: it would disable the greyed button, and OnGameButton could no
  // longer open the dialog about the lock.
  base.EnableButton(BUTTON_STADIUM);
  if (const std::string picture = PictureOfStadium(); !picture.empty()) {
    SetPicture(base, picture, {"texture_field", BUTTON_STADIUM}, LOAD_PRIORITY_HIGH);
  }
  // Works with the events as SetEventList last left them. SetEventList sets this button again
  // after a rebuild, so the two may run in either order.
  SetUsable(base, BUTTON_EVENT, !f_eventInfoList.empty());
  UpdateTutorialMenu();
}

/// The way to the beginning is there until it has been played.
void HomeFooter::UpdateTutorialMenu() {
  const AreaInfo* area = Data::GetAreaInfo(Define::TUTORIAL_2_AREA_ID);
  const bool reached = Work().serverSaveData->areaDictionary.Contains(Define::TUTORIAL_2_AREA_ID);
  // Finished takes three things: the area is in the tables, the player's data know it, and each
  // match or boss stage in it is cleared. Stages of other types are passed over. The null test has
  // to come first, as the area is dereferenced right after it.
  const bool finished = area != nullptr && reached && std::ranges::all_of(StageProgress::GetStages(*area), [](const StageInfo* stage) {
    const bool match = stage->type == Define::StageType::Match || stage->type == Define::StageType::Boss;
    return !match || StageProgress::IsCleared(*stage);
  });
  BaseOf(GROUP_GAME)->SetShown(!finished, BUTTON_TUTORIAL);
}

// Stories and events open a list within the panel. The stadium and the tutorial change the scene,
// or merely close the menu when the player is there already.
void HomeFooter::OnGameButton(std::string_view buttonName) {
  Home& home = *Screens().home;
  if (buttonName == BUTTON_STORY) {
    f_seriesInfoList.empty() ? OpenOKDialog("HOME_SERIES_ZERO_DIALOG") : OpenSeriesList();
  } else if (buttonName == BUTTON_EVENT) {
    f_eventInfoList.empty() ? OpenOKDialog("HOME_EVENT_ZERO_DIALOG") : OpenEventList();
  } else if (buttonName == BUTTON_STADIUM && !Flags().stadiumUnlocked) {
    OpenStadiumLockedDialog();
  } else if (buttonName == BUTTON_STADIUM) {
    home.GetCurrentScene() == Scene::Multi ? CloseGameMenu() : home.OpenScene(Scene::Multi);
  } else if (buttonName == BUTTON_TUTORIAL) {
    const int32_t areaID = Work().localSaveData->area.selectedAreaID();
    // Being in a story is not enough: the area remembered on the phone must be the one on the map,
    // and it must be one of the tutorial places. In all other cases the jump is made.
    const bool there = home.GetCurrentScene() == Scene::Story && areaID == Choices().areaIDInMap &&
                       std::ranges::find(TUTORIAL_PLACES, areaID) != std::end(TUTORIAL_PLACES);
    there ? CloseGameMenu() : home.JumpToLastTutorial();
  }
}

// Events

void HomeFooter::SetEventList() {
  // Entries are destroyed here, so a reference taken from GetEventInfoList must not be kept across
  // this call.
  f_eventInfoList.clear();
  for (BannerInfo* banner : RecordList<BannerInfo>(Data::GetFooterBannerInfoList(false, 0))) {
    EventInfo event{.eventType = TypeOf(*banner), .bannerInfo = banner};
    // An event whose scene has no screen is left out, since OpenEvent would have nowhere to lead.
    if (!Home::HasScreen(SceneOf(event))) continue;
    const bool ranking = event.eventType == EventType::RankingBattle || event.eventType == EventType::ScoreAttack;
    // Stays null for the other types, which therefore skip both the status and the board below and
    // go by the banner's own times.
    if (ranking) event.rankingInfo = Data::GetRankingInfo(banner->transitionID);
    if (event.rankingInfo != nullptr) {
      const auto status = StatusOf(banner->transitionID);
      // An empty status means that even the rewards are over. That differs from EventStatus::None,
      // with which the event is listed as usual.
      if (!status) continue;
      event.eventStatus = *status;
    }
    // The banner of a ranking stays for the days on which rewards are given.
    const auto board = event.rankingInfo != nullptr ? Ranking::Find(banner->transitionID) : nullptr;
    const int64_t end = board != nullptr ? board->closeDate : banner->closeUnixTime();
    // A text written for the banner goes before a computed one. Without such a text and without an
    // end the period stays empty, and UpdateEvent hides the capsule unless the status or the daily
    // count fills it.
    event.periodText = banner->periodText.empty() && end > 0 ? TimeTextOf(end) : banner->periodText;
    f_eventInfoList.push_back(std::move(event));
  }
  // Small numbers come first, and equal ones keep the order of the table. It has to happen before
  // FillList, because banners and touches refer to entries by position.
  std::ranges::stable_sort(f_eventInfoList, {}, [](const EventInfo& event) { return event.bannerInfo->sort; });
  SetUsable(*BaseOf(GROUP_GAME), BUTTON_EVENT, !f_eventInfoList.empty());
  // The sprites for events run from 1 up to, not including, 7, which makes six. The number of
  // events is passed apart from that and may be larger.
  FillList(GROUP_GAME, "list", SPRITE_GAME_EVENT_1, SPRITE_GAME_SERIES_1 - SPRITE_GAME_EVENT_1,
           static_cast<int32_t>(f_eventInfoList.size()));
}

void HomeFooter::UpdateEvent(MenuSprite& banner, size_t index) {
  if (index >= f_eventInfoList.size()) return;
  const EventInfo& event = f_eventInfoList[index];
  // Indexed by EventType, so a new type needs its label at the same position. An empty string, as
  // for DayOfWeek and TrainingGround, hides the label.
  constexpr std::array<std::string_view, static_cast<size_t>(EventType::Num)> LABELS = {
      "button_label_ranking_battle", "button_label_team_story_map", "", "", "button_label_score_attack", "button_label_campaign",
      "button_label_strong_enemy", "button_label_special_map"};
  const std::string_view label = LABELS[static_cast<size_t>(event.eventType)];
  banner.SetShown(!label.empty(), "label");
  if (!label.empty()) banner.SetImage(label, "label");
  const auto today = static_cast<Define::DayOfWeek>(Date::UnixTimeToDateTime(Work().GetUnixTime()).dayOfWeek());
  const bool daily = event.eventType == EventType::TrainingGround;
  // The training ground has a picture for each day of the week, the other types a single one.
  const std::string picture = "Textures/" + (daily ? event.bannerInfo->weekBanners[today] : event.bannerInfo->iconFileName);
  SetPicture(banner, picture, "texture_banner");
  // Later lines overrule earlier ones: first the period, then the challenges left today, then the
  // status. SetEventList gives a status to rankings alone, so it does not displace the daily
  // count.
  std::string guide = event.periodText;
  if (daily)
    guide = engine::FormatText(Data::GetText("TRAINING_GROUND_TODAY_LIMIT_NUM", true),
                               TrainingProgress::GetRemainingChallengesToday(event.bannerInfo->transitionID));
  if (event.eventStatus == EventStatus::RewardPeriod) guide = Data::GetText("RANKING_BANNER_REWARD_PERIOD", true);
  if (event.eventStatus == EventStatus::CloseSoon) guide = Data::GetText("RANKING_BANNER_FINISH_SOON", true);
  banner.SetShown(!guide.empty(), "capsule");
  banner.SetText(guide, "text_guide");
  banner.EnableButton();
}

void HomeFooter::OnEventChosen(size_t index) {
  if (index >= f_eventInfoList.size()) return;
  // The menu is closed here just when the player is there already. After a dialog or a change of
  // scene OpenEvent returns false and this method leaves the menu as it is.
  if (OpenEvent(f_eventInfoList[index], +Screens().home->GetCurrentScene())) CloseGameMenu();
}

bool HomeFooter::OpenEvent(const EventInfo& eventInfo, int32_t scene) {
  const int32_t ID = eventInfo.bannerInfo->transitionID;
  const Scene target = SceneOf(eventInfo);
  // Pairs each scene with the ID of what it shows now. Multi is paired with the ID asked for, so
  // there the scene alone decides. With area 5 on the map, an event for area 5 counts as reached,
  // while one for area 7 is opened.
  const std::pair<Scene, int32_t> shown[] = {{Scene::League, Choices().homeSelectRankingID}, {Scene::Rivalcrest, Choices().homeSelectRankingID}, {Scene::MiniConvention, Choices().homeSelectRankingID},
                                             {Scene::ScoreAttack, Choices().homeSelectScoreAttackID}, {Scene::Story, Choices().areaIDInMap}, {Scene::TrainingGround, Choices().areaIDInTrainingGround},
                                             {Scene::Multi, ID}};
  if (+target == scene && std::ranges::find(shown, std::pair(target, ID)) != std::end(shown)) return true;
  // Asked again at the touch, because the banner may have run out since SetEventList built the
  // list.
  if (!eventInfo.bannerInfo->CanUse(0)) {
    OpenOKDialog("HOME_EVENT_ERROR_DIALOG");
  } else if (target == Scene::Multi && !Flags().stadiumUnlocked) {
    OpenStadiumLockedDialog();
  } else {
    // Touches are shut off before the scene changes, so that a second press cannot ask for another
    // one meanwhile.
    DisableMenuTouch();
    target == Scene::Multi ? Screens().home->OpenScene(target) : Screens().home->OpenScene(target, ID, true);
  }
  return false;
}

// Stories, three in a row

void HomeFooter::SetSeriesList() {
  f_seriesInfoList.clear();
  for (SeriesInfo* series : RecordList<SeriesInfo>(Data::GetSeriesInfoList(Define::Series::None, false, 0))) {
    // These series are kept out of the list of stories; StrongEnemy and TrainingGround have event
    // types of their own.
    const bool apart = StageProgress::IsEventSeries(series->series) || series->series == Define::Series::TrainingGround ||
                       series->series == Define::Series::StrongEnemy;
    // Until the tutorial is finished its series is the sole one on offer. Afterwards it stays in
    // the list beside the others.
    const bool open = Flags().tutorialFinished ? !apart : series->series == Define::Series::Tutorial;
    // OnSeriesChosen takes the first area without a check, so a series without areas must not get
    // into the list.
    if (open && !series->areaInfoList.empty() && series->CanUse(0)) f_seriesInfoList.push_back(series);
  }
  std::ranges::stable_sort(f_seriesInfoList, {}, &SeriesInfo::sort);
  // Rounds up, as the list counts rows and not stories: 7 stories give (7 + 2) / 3 = 3 rows, 6
  // give 2, and none gives 0.
  const int32_t rows = (static_cast<int32_t>(f_seriesInfoList.size()) + COLUMNS - 1) / COLUMNS;
  FillList(GROUP_GAME, "list_2", SPRITE_GAME_SERIES_1, SPRITE_GAME_NUM - SPRITE_GAME_SERIES_1, rows);
}

bool HomeFooter::IsAnySeriesPlayed() const { return std::ranges::any_of(f_seriesInfoList, WorkArea::IsSeriesPlayed); }
bool HomeFooter::ExistsSeries(Define::Series series) const {
  return std::ranges::find(f_seriesInfoList, series, &SeriesInfo::series) != f_seriesInfoList.end();
}

void HomeFooter::UpdateSeries(MenuSprite& row, int32_t index) {
  using Define::MapProgress;
  // True during the tutorial as well. The balloons further down need it false, so they appear just
  // between the end of the tutorial and the first story played.
  const bool played = !Flags().tutorialFinished || IsAnySeriesPlayed();
  const EventDateTimeInfo* labelling = Data::GetEventDateTimeInfo(Define::EventDateTimeType::StoryVaroLabeling);
  const bool labelled = played && labelling != nullptr && labelling->IsOpening(0);
  row.Hide("anim_cursor");
  for (int32_t column = 0; column < COLUMNS; ++column) {
    const std::string_view button = SERIES_BUTTONS[static_cast<size_t>(column)];
    // Row 2, column 1 is entry 7. With 7 stories the last is entry 6, so that button is hidden and
    // disabled, and row 2 keeps its first column alone.
    const auto entry = static_cast<size_t>(index * COLUMNS + column);
    row.SetShown(entry < f_seriesInfoList.size(), button);
    if (entry >= f_seriesInfoList.size()) {
      row.DisableButton(button);
      continue;
    }
    const SeriesInfo& series = *f_seriesInfoList[entry];
    const std::string picture = "Textures/Series/" + series.fileName;
    SetPicture(row, picture, {"texture_series", button}, LOAD_PRIORITY_HIGH);
    row.SetText(series.name, {"text_title", button});
    const bool playing = WorkArea::IsSeriesPlaying(&series);
    row.SetShown(playing, {"guide_playing", button});
    // Dressing a row also reaches outside it: the story being played lends its picture to the
    // story button of the panel.
    if (playing) BaseOf(GROUP_GAME)->SetTexture(picture, {"texture_menu", BUTTON_STORY});

    const bool complete = WorkArea::GetSeriesProgress(series, Define::DifficultyLevel::None) == MapProgress::Completed;
    // Completion is asked over no particular difficulty, clearing at Lv1. The comparison relies on
    // the order of MapProgress. A complete story counts as cleared too, and the image then tells
    // the two apart.
    const bool cleared = complete || WorkArea::GetSeriesProgress(series, Define::DifficultyLevel::Lv1) >= MapProgress::Cleared;
    row.SetShown(cleared, {"guide", button});
    if (cleared) row.SetImage(complete ? "guide_complete" : "guide_clear", {"guide", button});

    // Ribbon and tutorial balloon write to the same text part. They cannot meet, since labelled
    // requires played and the balloon requires the opposite; keep it so when changing either
    // condition.
    const bool ribbon = labelled && !cleared && series.ID == FIRST_SERIES_ID;
    row.SetShown(ribbon, {"guide_ribbon", button});
    if (ribbon) row.SetText(Data::GetText("HOME_FOOTER_GAME_GUIDE_SERIES_VARO", true), {"text_message", button});

    constexpr std::pair<int32_t, std::string_view> GUIDES[] = {
        {FIRST_SERIES_ID, "HOME_FOOTER_MAP_GUIDE_MESSAGE_VARO"}, {273010400, "HOME_FOOTER_MAP_GUIDE_MESSAGE_TUTORIAL"}, {270070100, "HOME_FOOTER_MAP_GUIDE_MESSAGE_DROVAN"}};
    const auto guide = std::ranges::find(GUIDES, series.ID, &std::pair<int32_t, std::string_view>::first);
    // One of them has the next match.
    const bool next = (series.series == Define::Series::Tutorial) != StageProgress::IsStoryNext();
    // When a story is next, the series other than the tutorial pass; otherwise the tutorial alone
    // does. A series that is not in GUIDES gets no balloon even then.
    const std::string message = !played && next && guide != std::end(GUIDES) ? Data::GetText(guide->second, true) : "";
    row.SetShown(!message.empty(), {"guide_tutorial", button});
    if (!message.empty()) row.SetText(message, {"text_message", button});
    row.EnableButton(button);
  }
}

void HomeFooter::OnSeriesChosen(int32_t row, std::string_view buttonName) {
  const auto column = std::ranges::find(SERIES_BUTTONS, buttonName);
  // For an unknown button the column is one past the last and this number means nothing. The next
  // line returns before it is used. The row is not negative, as OnScrollButtonDecidedEnd has
  // checked it.
  const auto entry = static_cast<size_t>(row * COLUMNS + (column - SERIES_BUTTONS.begin()));
  if (column == SERIES_BUTTONS.end() || entry >= f_seriesInfoList.size()) return;
  const SeriesInfo& series = *f_seriesInfoList[entry];
  LocalSettings::Area& settings = Work().localSaveData->area;
  const int32_t last = settings.selectedAreaIDs[static_cast<size_t>(LocalSettings::Area::GetSeriesIndex(series.ID))];
  // Where the player was last in this story, or as far as the way there is open. The phone may remember a place that the
  // player's data do not know: the game has ended before they were saved.
  int32_t areaID = series.areaInfoList.front()->ID;
  // Walks from the first area towards the remembered one and keeps the latest that the player's
  // data know. With areas A, B, C, D, a remembered C and data that know A and B, the result is B.
  // A remembered 0 stops at once and leaves A.
  for (const AreaInfo* area : series.areaInfoList) {
    if (last == 0) break;
    if (Work().serverSaveData->areaDictionary.Contains(area->ID)) areaID = area->ID;
    if (area->ID == last) break;
  }
  if (Screens().home->GetCurrentScene() == Scene::Story && areaID == Choices().areaIDInMap) return CloseGameMenu();
  DisableMenuTouch();
  Screens().home->OpenScene(Scene::Story, areaID, true);
}

void HomeFooter::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t groupNo) {
  // The negative index is turned away before the cast, which would make a huge number of it.
  if (itemIndex < 0 || Screens().home == nullptr || !Screens().home->CanMenuCall()) return;
  const auto index = static_cast<size_t>(itemIndex);
  // The same list names mean different things on the two panels, so both panel and list must be
  // compared.
  if (groupNo == GROUP_GAME && IsListShown(groupNo, "list")) return OnEventChosen(index);
  if (groupNo == GROUP_GAME && IsListShown(groupNo, "list_2")) return OnSeriesChosen(itemIndex, buttonName);
  if (groupNo == GROUP_SHOP && IsListShown(groupNo, "list")) {
    if (index >= f_gachaInfoList.size()) return;
    // Which step comes next is known there.
    const GachaInfo& gacha = *f_gachaInfoList[index];
    // A step is opened by its own ID, other lotteries by their page. The comparison with
    // Choices().gachaID uses the same number that OpenGacha receives.
    const int32_t ID = gacha.type == Define::GachaType::StepUpDetail ? gacha.ID : PageOf(gacha);
    if (Screens().home->GetCurrentScene() == Scene::Gacha && Choices().gachaID == ID) CloseShopMenu();
    else Screens().home->OpenGacha(ID, true);
    return;
  }
  if (groupNo != GROUP_SHOP || index >= f_eventShopInfoList.size()) return;
  DisableButton();
  Screens().home->CallHomeShop(f_eventShopInfoList[index]->ID);
}

// Shops

void HomeFooter::SetShopMenu(bool) {
  // Slots start out null, which means closed, and stay so unless the loop finds a shop for them.
  f_usualShopInfoList.assign(SHOP_BUTTONS.size(), nullptr);
  f_eventShopInfoList.clear();
  f_eventShopItemIDList.clear();
  const int64_t now = Work().GetUnixTime();
  for (ShopInfo* shop : RecordList<ShopInfo>(Data::GetShopInfoList(false, 0))) {
    if (shop->ID == Define::SHOP_ID_RECYCLE && !Flags().itemExchangeReleased) continue;
    // The two fixed shops go straight to their slots. They pass by the checks for closing times
    // and coins, and do not enter the list of event shops.
    if (shop->ID == Define::SHOP_ID_VELQUINMART || shop->ID == Define::SHOP_ID_HIHOUDO) {
      f_usualShopInfoList[shop->ID == Define::SHOP_ID_VELQUINMART ? 0 : 1] = shop;
      continue;
    }
    const auto owned = [](int32_t itemID) { return itemID > 0 && Reward::GetNumPossessions(itemID) > 0; };
    // A closing time of 0 means no end. A closed shop remains if its haveItemCloseUnixTime is
    // later than its closing time and the player owns at least one of haveItemIDs.
    const bool closed = shop->closeUnixTime() != 0 && shop->closeUnixTime() < now;
    // Past its end it serves those who still have its coins.
    if (closed && (shop->haveItemCloseUnixTime() <= shop->closeUnixTime() || std::ranges::none_of(shop->haveItemIDs, owned)))
      continue;
    bool hasCoins = false;
    for (const int32_t itemID : shop->eventItemIDs) {
      if (!WorkArea::IsEventCoin(itemID)) continue;
      // One event coin among its items is enough for a shop to be listed. SHOP_ID_ZEVARI is
      // stricter once closed: the player must own that very coin.
      hasCoins |= shop->ID != Define::SHOP_ID_ZEVARI || !closed || owned(itemID);
      // A coin that two shops take is entered twice, and then gets two turns in UpdateShopGuide.
      if (BuysSomething(itemID, *shop)) f_eventShopItemIDList.push_back(itemID);
    }
    if (hasCoins) f_eventShopInfoList.push_back(shop);
  }
  // The last button stands for all shops of events.
  if (!f_eventShopInfoList.empty()) f_usualShopInfoList.back() = f_eventShopInfoList.front();
  // Large numbers come first here, unlike the events and stories. The last slot was filled before
  // the sort; it may hold another shop than the top of the list, as its users need it to be set,
  // not to be first.
  std::ranges::stable_sort(f_eventShopInfoList, std::greater(), &ShopInfo::sort);

  MenuSprite& base = *BaseOf(GROUP_SHOP);
  for (size_t i = 0; i < SHOP_BUTTONS.size(); ++i) {
    const bool open = f_usualShopInfoList[i] != nullptr && HomeScreens::COMMON.shop != nullptr;
    SetUsable(base, SHOP_BUTTONS[i], open);
    // UpdateShopNotifyMark skips closed slots, so an old mark on such a button has to be taken
    // away here.
    if (!open) base.Hide({"notice", SHOP_BUTTONS[i]});
  }
  // Needs both shop lists complete, as it counts over them.
  UpdateShopNotifyMark();
  SetGachaList();
  FillList(GROUP_SHOP, "list_2", SPRITE_SHOP_EVENT_BANNER_1, SPRITE_SHOP_NUM - SPRITE_SHOP_EVENT_BANNER_1,
           static_cast<int32_t>(f_eventShopInfoList.size()));
}

/// What has come in since the player was there.
void HomeFooter::UpdateShopNotifyMark() {
  const Badge& badge = *Work().badge;
  int32_t all = 0;
  for (size_t i = 0; i < f_usualShopInfoList.size(); ++i) {
    if (f_usualShopInfoList[i] == nullptr) continue;
    // The last slot adds up all event shops: with 2 new items in one and 3 in another its button
    // shows 5. The bar gets no number, just the sign that there is something.
    int32_t num = 0;
    if (i + 1 == f_usualShopInfoList.size())
      for (const ShopInfo* shop : f_eventShopInfoList) num += badge.GetNumNewShopItems(shop->ID);
    else num = badge.GetNumNewShopItems(f_usualShopInfoList[i]->ID);
    Badge::SetMark(*BaseOf(GROUP_SHOP), SHOP_BUTTONS[i], num);
    all += num;
  }
  SetNotifyMark(MainButton::Shop, all > 0 ? Badge::SOMETHING : 0);
}

/// Balloons: the coins of an event can be spent, or a draw is free. On the bar they take turns, once a beginner has won.
void HomeFooter::UpdateShopGuide() {
  MenuSprite &bar = *BaseOf(GROUP_MAIN), &shops = *BaseOf(GROUP_SHOP);
  const bool won = Flags().tutorialFinished && StageProgress::IsAnyStoryWon(), coins = won && !f_eventShopItemIDList.empty(),
             free = won && f_freeGachaExisted;
  // With both balloons due, even turns belong to the coins and odd ones to the free draw. While
  // the panel is open the bar shows neither, and the panel can show both together.
  const bool menu = IsShopMenuOpened(), freeNow = free && (!coins || f_shopGuideTurn % 2 == 1);
  bar.SetShown(coins && !menu && !freeNow, "guide_change_coin");
  bar.SetShown(free && !menu && freeNow, "guide_gacha_free");
  shops.SetShown(coins && menu, "guide_change_coin");
  shops.SetShown(free && menu, "guide_gacha_free");
  if (!coins || freeNow) return;
  // With a free draw in between, a coin moves on every second turn: coins A and B give A, free, B,
  // free, A. Without one the turn is the index itself, wrapped at the end. The return above makes
  // sure that the list is not empty.
  const int32_t coin = f_eventShopItemIDList[f_shopGuideTurn / (free ? 2 : 1) % f_eventShopItemIDList.size()];
  const std::string picture = IconOf(coin);
  resourceLoader()->LoadRsTexture(picture, this, LOAD_PRIORITY_HIGH);
  for (MenuSprite* sprite : {&bar, &shops}) sprite->SetTexture(picture, {"texture_item", "guide_change_coin"});
}

void HomeFooter::SetGachaList() {
  f_gachaInfoList.clear();
  const size_t numWeeks = Data::GetWeeklyRotationGachaIDList().size();
  const engine::DateTime today = Date::UnixTimeToDateTime(Work().GetUnixTime());
  // Weeks begin on Sunday, the first with the year.
  const engine::DateTime newYear(today.year(), 1, 1);
  // In a year that begins on a Wednesday (3), 1 January gives 3 / 7 = 0, Saturday the 4th 6 / 7 =
  // 0, and Sunday the 5th 7 / 7 = 1.
  const int32_t week = (newYear.dayOfWeek() + (today - newYear).days()) / 7;
  for (GachaInfo* gacha : RecordList<GachaInfo>(Data::GetGachaInfoList(true, false, 0))) {
    // Week 5 in a rotation of four picks position 1. An empty rotation does not lead to a division
    // by zero: FindWeekOf then finds nothing, and the remainder is not computed. Lotteries outside
    // the rotation pass.
    if (const auto itsWeek = FindWeekOf(*gacha); itsWeek && *itsWeek != static_cast<size_t>(week) % numWeeks) continue;
    // The first lottery of a page stands for the page; later ones with the same page are dropped.
    // The order of the table therefore decides which ID, name and price the banner carries.
    if (std::ranges::find(f_gachaInfoList, PageOf(*gacha), [](const GachaInfo* each) { return PageOf(*each); }) ==
        f_gachaInfoList.end())
      f_gachaInfoList.push_back(gacha);
  }
  std::ranges::stable_sort(f_gachaInfoList, std::greater(), &GachaInfo::sort);
  // Runs after the sort and keeps its order within both halves, so sold out lotteries move to the
  // end and are otherwise ranked as before.
  std::ranges::stable_partition(f_gachaInfoList, [](const GachaInfo* gacha) { return !IsSoldOut(*gacha); });
  f_freeGachaExisted = std::ranges::any_of(f_gachaInfoList, [](const GachaInfo* gacha) { return IsFree(PageOf(*gacha)); });
  FillList(GROUP_SHOP, "list", SPRITE_SHOP_GACHA_BANNER_1, SPRITE_SHOP_EVENT_BANNER_1 - SPRITE_SHOP_GACHA_BANNER_1,
           static_cast<int32_t>(f_gachaInfoList.size()));
  SetUsable(*BaseOf(GROUP_SHOP), BUTTON_GACHA, Home::HasScreen(Scene::Gacha) && !f_gachaInfoList.empty());
  if (!Flags().tutorialFinished)
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::HOME_FOOTER_GACHA_BANNER, *f_sprites[GROUP_SHOP][SPRITE_SHOP_GACHA_BANNER_1]);
}

void HomeFooter::UpdateGacha(MenuSprite& banner, size_t index) {
  if (index >= f_gachaInfoList.size()) return;
  const GachaInfo& gacha = *f_gachaInfoList[index];
  struct Guide {
    std::string_view text;
    Color color;
  };
  // The first match wins: a step-up lottery with a free draw is still marked as step-up. An
  // ordinary one without a free draw gets an empty text, which hides the mark.
  const Guide guide = gacha.type == Define::GachaType::StepUpDetail ? Guide{"GACHA_BANNER_STEP_UP", Color(255, 136, 0)}
                      : gacha.type == Define::GachaType::Ticket     ? Guide{"GACHA_BANNER_TICKET", Color(0, 170, 255)}
                      : IsUnique(gacha)                             ? Guide{"GACHA_BANNER_UNIQUE", Color(170, 0, 255)}
                      : IsFree(PageOf(gacha))                       ? Guide{"GACHA_BANNER_FREE", Color(255, 95, 95)}
                                                                    : Guide{"", Color()};
  banner.SetShown(!guide.text.empty(), "guide");
  banner.SetText(Data::GetText(guide.text, true), "text_message");
  banner.SetColor(guide.color, "base_color");
  banner.SetShown(IsSoldOut(gacha), "label_finished");
  banner.SetText(gacha.name, "text_shop_name");
  SetPicture(banner, "Textures/" + gacha.textureFolderID + "/gacha_banner", "texture_shop_banner", LOAD_PRIORITY_HIGH);
  if (const std::string price = IconOf(gacha.costID); !price.empty()) {
    SetPicture(banner, price, COIN_PARTS.front(), LOAD_PRIORITY_HIGH);
  }
  // 0 stands for a lottery that stays, and hides the capsule. Otherwise the text is the time, or
  // the notice that it ends soon once the end lies within SoonLimit.
  const int64_t end = EndOf(gacha);
  banner.SetShown(end > 0, "capsule");
  if (end > 0)
    banner.SetText(end <= SoonLimit() ? Data::GetText("GACHA_BANNER_FINISH_SOON", true) : TimeTextOf(end), "text_guide");
  banner.EnableButton();
}

bool HomeFooter::ExistsEventShop() {
  // More than a question: the whole shop menu is rebuilt, with marks and lotteries, so that the
  // answer fits the present time. Entries read before the call may have moved.
  SetShopMenu();
  return !f_eventShopInfoList.empty();
}

// Measured on the first lottery banner, so the sprites of the shop panel must exist by then.
engine::Vector2 HomeFooter::GetBannerSize() const { return f_sprites[GROUP_SHOP][SPRITE_SHOP_GACHA_BANNER_1]->GetSize({}); }

int32_t HomeFooter::GetShopID(Shop shop) const {
  // Follows the order of Shop, whose value is the index. The answer is as old as the last
  // SetShopMenu; before the first one it is -1, because the slots are still empty.
  constexpr std::array<int32_t, static_cast<size_t>(Shop::Num)> IDS = {Define::SHOP_ID_VELQUINMART, Define::SHOP_ID_HIHOUDO,
                                                          Define::SHOP_ID_EVENT};
  const int32_t ID = IDS[static_cast<size_t>(shop)];
  const auto isIt = [ID](const ShopInfo* info) { return info != nullptr && info->ID == ID; };
  return std::ranges::any_of(f_usualShopInfoList, isIt) ? ID : -1;
}

/// Above the menu, as long as there is something for the player.
void HomeFooter::ShowRealMoneyShopSaleButton() {
  MenuSprite& base = *BaseOf(GROUP_SHOP);
  // Hidden first, since the answer of the backend comes later. The button returns when that answer
  // brings an icon, and stays away if the request fails.
  base.Hide(BUTTON_SALE);
  if (!Flags().realMoneyShopReleased || HomeScreens::COMMON.realMoneyShop == nullptr) return;
  const auto request = Network::MakeRequest<Network::Connector::ShopItemIconGet>();
  // The request is captured because its icon is read when the answer comes. The panel is looked up
  // again there instead of holding on to the local reference.
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, Network::ErrorType, int32_t) {
    Flags().realMoneyShopOnSale = success && request->icon != nullptr;
    if (!Flags().realMoneyShopOnSale) return;
    SetPicture(*BaseOf(GROUP_SHOP), "Textures/" + request->icon->iconTextureName, {"texture_image", BUTTON_SALE});
    BaseOf(GROUP_SHOP)->Show(BUTTON_SALE);
  }), -1, Network::IconType::Small, false);
}

void HomeFooter::OnShopButton(std::string_view buttonName) {
  if (buttonName == BUTTON_SALE) {
    CloseShopMenu();
    return Work().header->CallRealMoneyShop(true);
  }
  if (buttonName == BUTTON_GACHA) return f_gachaInfoList.empty() ? OpenOKDialog("SHOP_GACHA_ZERO_DIALOG") : OpenGachaList();
  const auto button = std::ranges::find(SHOP_BUTTONS, buttonName);
  if (button == SHOP_BUTTONS.end()) return;
  const auto index = static_cast<size_t>(button - SHOP_BUTTONS.begin());
  // The size is tested first, as the slots do not exist before the first SetShopMenu. The two
  // fixed shops share one message, the event button has its own.
  if (index >= f_usualShopInfoList.size() || f_usualShopInfoList[index] == nullptr)
    return OpenOKDialog(index < 2 ? "SHOP_ERROR_DIALOG_TEXT_VELQUINMART" : "SHOP_ERROR_DIALOG_TEXT_EVENT");
  const int32_t ID = f_usualShopInfoList[index]->ID;
  // Whatever is in the last slot, its button leads to the list and not to that one shop.
  if (ID != Define::SHOP_ID_VELQUINMART && ID != Define::SHOP_ID_HIHOUDO) return OpenEventShopList();
  DisableButton();
  Screens().home->CallHomeShop(ID);
}

void HomeFooter::UpdateEventShop(MenuSprite& banner, size_t index) {
  if (index >= f_eventShopInfoList.size()) return;
  const ShopInfo& shop = *f_eventShopInfoList[index];
  size_t coins = 0;
  for (const int32_t itemID : shop.eventItemIDs) {
    // Once three coins are placed the rest are passed over, which keeps the index below within
    // COIN_PARTS. A coin without an icon takes no place, so the pictures stand without gaps.
    if (coins == COIN_PARTS.size() || !WorkArea::IsEventCoin(itemID)) continue;
    const std::string picture = IconOf(itemID);
    if (picture.empty()) continue;
    SetPicture(banner, picture, COIN_PARTS[coins++], LOAD_PRIORITY_HIGH);
  }
  constexpr std::array<std::string_view, 3> LAYOUTS = {"item_layout_single", "item_layout_double", "item_layout_triple"};
  // Exactly one layout is shown. No coin at all falls back to the single one, two coins give the
  // double, three the triple.
  for (size_t i = 0; i < LAYOUTS.size(); ++i) banner.SetShown(i + 1 == std::max<size_t>(coins, 1), LAYOUTS[i]);
  banner.SetText(shop.name, "text_shop_name");
  // The name stands in for a missing banner picture and gives way when there is one.
  banner.SetShown(shop.halfMenuBanner.empty(), "text_shop_name");
  if (!shop.halfMenuBanner.empty()) {
    SetPicture(banner, "Textures/" + shop.halfMenuBanner, "texture_shop_banner", LOAD_PRIORITY_HIGH);
  }
  // A shop past its closing time that still serves owners of its coins shows no time, nor does one
  // without a real end.
  const bool limited = shop.closeUnixTime() >= Work().GetUnixTime() && !Data::IsIndefinitePeriod(shop.closeUnixTime());
  banner.SetShown(limited, "capsule");
  if (limited) banner.SetText(TimeTextOf(shop.closeUnixTime()), "text_guide");
  Badge::SetMark(banner, "button", Work().badge->GetNumNewShopItems(shop.ID));
  banner.EnableButton();
}

}  // namespace Orvane
