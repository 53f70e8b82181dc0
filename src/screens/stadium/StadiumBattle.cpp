/*
 * Shows the stadiums as cards side by side and leads from a chosen card to its detail, and from
 * there to a match. One index runs through everything: the entry in f_listing, its sprite in
 * f_items and its page in the pager must keep the same order. The phase decides what a touch may
 * do: cards answer only in PHASE_SELECT, which Select begins and Choose ends. OnOpened switches
 * the controls off, and they come back with Select or when an alert is closed. When the detail
 * exits without a match, the screen refreshes itself and goes through ShowNext again.
 */
#include "screens/stadium/StadiumBattle.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/home/GiftBar.h"
#include "screens/stadium/PlayStyleSelect.h"
#include "screens/stadium/StadiumDetail.h"
#include "script/tutorial/Teach.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Pager.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using StadiumProgress::Info;

namespace {

// The order has to match SPRITE_BACKGROUND and SPRITE_HEADER, which pick the sprites made from
// these layouts.
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_multi_stadium_background",
                                        "MenuPrefabs/Subs/sub_multi_stadium_header"};
constexpr const char* ITEM = "MenuPrefabs/Systems/child_scroll_multi_stadium_menu";
constexpr int32_t RENDER_LAYER_BACKGROUND = 8, RENDER_LAYER_LIST = 21;
constexpr float SPACING = 400, CARD_HEIGHT = 40, INFORMATION_POSITION = -50;
/// A finger that has moved further turns the page.
constexpr float TAP_WIDTH = 5;
/// The card in the middle is the largest.
constexpr float SCALE_CENTER = 1, SCALE_SIDE = 0.8f, SCALE_STEP = 0.05f;

}  // namespace

// Life

void StadiumBattle::OnAwake() {
  SubScreen::OnAwake();
  SetName("stadiumBattle");
  SetPlayGuide(Define::URLType::PlayGuide_Stadium);
  DisableBase();
  ShareBars();
  SetPhase(PHASE_OPEN);
  if (const AreaInfo* area = Data::GetAreaInfo(Work().localSaveData->area.selectedAreaID()))
    SOUND::SOUND_GROUP_SET(area->soundSetID);
  SOUND::BGM().PLAY(Define::BGM::Tournament, 2);
  // Has to be there before OnMenuSpriteSet, where SetItems makes one card for each entry.
  f_listing = StadiumProgress::CreateList();
  f_playStyleSelect = CreateChildMenu(AddTask(MakeTask<PlayStyleSelect>(RENDER_LAYER_LIST)), CHILD_MENU_PLAY_SELECT);
}

void StadiumBattle::OnLoad() {
  Data::LoadGroupOfTeam(StageCategory::Stadium, -1);
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  resourceLoader()->LoadRsPrefab(ITEM, this);
}

void StadiumBattle::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(LAYOUTS, GROUP_SELECT);
  sprites[SPRITE_BACKGROUND]->SetRenderLayer(RENDER_LAYER_BACKGROUND);
  sprites[SPRITE_HEADER]->SetAttachMode(AttachMode::Top);
  SetHeader();
  SetItems();
  Open();
}

void StadiumBattle::OnOpen(int32_t groupNo) {
  // Without the hook of sub screens, which would put the buttons of the bars to rest.
  Menu::OnOpen(groupNo);
}

void StadiumBattle::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  // Only the group of the screen itself starts what follows, so the opening of another group
  // cannot start it again.
  if (groupNo != GROUP_SELECT) return;
  SetControl(false);
  // Back from the team, to which the player went from a stadium: he still wants so many matches in a row there.
  const int32_t stageID = std::exchange(Choices().interruptedStageID, -1);
  Choices().interruptedAreaID = -1;
  const auto left = std::ranges::find(f_listing.infoList, stageID, [](const Info& info) { return info.multiStageInfo->ID; });
  // The stage is not among the stadiums, or nothing was interrupted: the usual course begins.
  if (left == f_listing.infoList.end()) return ShowNext();
  const int32_t repeats = Work().gameInfo != nullptr ? Work().gameInfo->autoRestartCount : 0;
  // The position in the listing is also the number of the card. The count of repeats is read
  // before this call and written back after it, so that opening the detail cannot lose it.
  Choose(static_cast<int32_t>(left - f_listing.infoList.begin()));
  Work().gameInfo->autoRestartCount = repeats;
}

void StadiumBattle::OnUpdate() {
  SubScreen::OnUpdate();
  // A match that has begun takes the cards with it.
  if (IsExited()) return;
  // The pager exists only if there is at least one stadium, and UpdateItems asks it for the card
  // in the middle.
  if (f_pager != nullptr) UpdateItems();
  if (GetPhase() == PHASE_UNLOCK_EFFECT) UnlockEffect();
}

void StadiumBattle::OnDestroy() {
  SubScreen::OnDestroy();
  // The bar belongs to the work area and not to this screen, so it would stay open with the
  // message of the stadiums.
  if (InformationBar* bar = Work().informationBar) bar->Close();
}

// The cards

void StadiumBattle::SetItems() {
  const std::vector<Info>& stadiums = f_listing.infoList;
  // Without stadiums there are neither cards nor a pager, which is why other methods ask for
  // f_pager first.
  if (stadiums.empty()) return;
  // The same layout is used once per stadium. The group of their own lets OnButtonDecidedEnd take
  // the sprite index as the index of the stadium.
  f_items = SetData(std::vector<std::string_view>(stadiums.size(), ITEM), GROUP_ITEMS);
  for (size_t i = 0; i < stadiums.size(); ++i) SetItem(*f_items[i], stadiums[i]);
  UpdateRecommendMark();
  CreatePager();
}

void StadiumBattle::SetItem(MenuSprite& item, const Info& info) {
  const StageInfo& stage = *info.multiStageInfo;
  const bool stamina = stage.costType == Define::CostType::Stamina;
  item.SetRenderLayer(RENDER_LAYER_LIST);
  // The card itself stays silent, because a touch may turn out to be a swipe or only turn the
  // page. Choose plays the sound once a stadium is really taken.
  item.SetButtonSound({}, ButtonStatus::Decided);
  SetPicture(item, Define::DIRECTORY_TEXTURE_STADIUM + stage.iconName, "texture_stadium");
  item.SetText(stage.name, "text_title");
  item.SetText(
      Data::GetText(StadiumProgress::IsSoccerBattle(stage) ? "STADIUM_NEED_MEMBER_POWER" : "STADIUM_NEED_TEAM_POWER", true),
      "text_caption");
  const std::string power = StadiumProgress::GetPowerText(stage);
  item.SetText(power.empty() ? "-" : power, "text_teampower");
  SetPicture(item, IconOf(stamina ? Define::ITEM_ID_STAMINA : Define::ITEM_ID_POINT), {"texture_item", "cost"});
  item.SetText(engine::ToText(stage.cost), {"text_value", "cost"});
  // The picture stands for the first entry of one list: the drops if the stadium costs stamina,
  // otherwise the rewards for a victory. That list must not be empty.
  SetPicture(item, IconOf(stamina ? stage.dropItems.front().ID : stage.victoryRewardInfos.front().ID),
             {"texture_item", "reward"});
  SetLock(item, info);
}

void StadiumBattle::SetLock(MenuSprite& item, const Info& info) {
  // An unlock date below 1 means that the stadium is still closed. The same test, turned round,
  // decides about signs, recommendation and touches.
  const bool locked = info.stageEntity->unlockDate < 1;
  item.SetShown(locked, "locked");
  item.PlayAnimation(locked ? "wait_locked" : "wait_unlocked");
  // The text is filled in for open stadiums too, so each one needs at least one unlock condition.
  item.SetText(FormatText(Data::GetText("STADIUM_LOCKED_TEXT", true), info.multiStageInfo->unlockConditionInfos.front().param[0]),
               "text_message");
  // The signs depend on the lock, so they are set along with it.
  SetPopups(item, info);
}

/// An event can put a sign on each side of a stadium.
void StadiumBattle::SetPopups(MenuSprite& item, const Info& info) {
  const auto set = [&](const std::vector<StageInfo::StadiumPopup>& popups, std::string_view part) {
    // Searched from the back, so the last usable entry wins: if the first two of three can be used
    // now, the second is shown. Entries without a texture do not count.
    const auto shown = std::ranges::find_if(popups.rbegin(), popups.rend(), [](const StageInfo::StadiumPopup& popup) {
      return !popup.textureName.empty() && popup.CanUse(Work().GetUnixTime());
    });
    item.SetShown(shown != popups.rend() && info.stageEntity->unlockDate > 0, part);
    if (shown != popups.rend()) SetPicture(item, "Textures/" + shown->textureName, {"texture_guide", part});
  };
  set(info.multiStageInfo->stadiumPopup_L, "guide_event_0");
  set(info.multiStageInfo->stadiumPopup_R, "guide_event_1");
}

/// Where the selected team would do well.
void StadiumBattle::UpdateRecommendMark() {
  const int32_t power =
      TeamParam(Work().serverSaveData->GetSelectedTeamNo()).CalcTeamPower(TeamParam::MemberCategory::Main, true);
  for (size_t i = 0; i < f_items.size(); ++i) {
    const Info& info = f_listing.infoList[i];
    const StageInfo& stage = *info.multiStageInfo;
    // Both limits belong to the range, and a maximum below 1 means no upper limit. With a minimum
    // of 1000 and a maximum of 2000, a power of 2000 fits and 2001 does not; with a maximum of 0,
    // 5000 fits as well.
    const bool fits = power >= stage.minTeamPowers && (stage.maxTeamPowers < 1 || power <= stage.maxTeamPowers);
    // An open stadium that costs points is recommended whatever the power of the team.
    f_items[i]->SetShown(info.stageEntity->unlockDate > 0 && (fits || stage.costType == Define::CostType::Point),
                         "icon_recommend");
  }
}

void StadiumBattle::CreatePager() {
  std::vector<MenuSprite*> pages;
  for (const auto& item : f_items) pages.push_back(item);
  f_pager = AddTask(MakeTask<Pager>(pages, SPACING, 0.0f, engine::Vector2{0, CARD_HEIGHT}, Pager::Mode::Stadium));
  f_pager->SetTouchArea(-10000, -320, 10000, 380);
  f_pager->SetCursorRenderLayer(RENDER_LAYER_LIST);
  f_pager->SetCursorDrawPriority(1000);
  const int32_t saved = Work().localSaveData->diorama.multiSelectIndex;
  // A saved index that no longer has a card is ignored, and the choice held in Choices stays.
  if (saved >= 0 && saved < std::ssize(f_items)) Choices().selectedStadiumIndex = saved;
  // That choice may lie beyond the end too: with five cards, 6 becomes 4. The upper limit would be
  // -1 without cards, so SetItems must return before it gets here in that case.
  f_pager->SetCurrentPage(std::clamp(Choices().selectedStadiumIndex, 0, static_cast<int32_t>(f_items.size()) - 1));
}

void StadiumBattle::UpdateItems() {
  for (size_t i = 0; i < f_items.size(); ++i) {
    MenuSprite& item = *f_items[i];
    StageEntity& stage = *f_listing.infoList[i].stageEntity;
    const bool center = f_pager->IsNearlyCurrentPage(static_cast<int32_t>(i));
    // The size changes by one step per update, so a card needs about four updates between 0.8 and
    // 1. The clamp stops it at either end, and a card that leaves the middle shrinks at the same
    // pace.
    const float scale = std::clamp(item.GetScale().x + (center ? SCALE_STEP : -SCALE_STEP), SCALE_SIDE, SCALE_CENTER);
    item.SetScale({scale, scale, 1});
    item.SetDrawPriority(center ? 10 : 1);
    // They would look out from under the detail of one of them.
    item.SetShown(GetPhase() != PHASE_STAGE_DETAIL, "transform");
    item.SetShown(center, "guide");
    // Comes before the time is read, so that the lines below work with the state after the update.
    if (stage.boostDate > 0) StadiumProgress::UpdateBoost(stage);
    const int32_t left = StadiumProgress::GetBoostTimeLeft(stage);
    item.SetShown(left > 0, "boost");
    // The part is hidden by now, so its old texts may stay.
    if (left < 1) continue;
    item.SetText(FormatText(Data::GetText("STADIUM_BOOST", true), StadiumProgress::GetMagnification(stage)),
                 {"text_value", "boost"});
    // The remainder always gets two digits: 125 becomes 2:05.
    item.SetText(FormatText("{0}:{1:D2}", left / 60, left % 60), {"text_time", "boost"});
  }
}

// What the player does

void StadiumBattle::SetControl(bool enabled) {
  // The buttons of the screen, the pager and the play style button are separate menus and have to
  // be switched together, or one of them could still be touched behind a detail or an alert.
  enabled ? EnableAllButton() : DisableAllButton();
  if (f_pager != nullptr) {
    enabled ? f_pager->EnableScroll() : f_pager->DisableScroll();
    enabled ? f_pager->EnableButton() : f_pager->DisableButton();
  }
  if (f_playStyleSelect != nullptr) enabled ? f_playStyleSelect->EnableButton() : f_playStyleSelect->DisableButton();
}

/// Whoever is here for the first time is told what a stadium is.
void StadiumBattle::Welcome() {
  // Select is handed over as the continuation, so cards cannot be chosen before the lesson calls
  // it.
  TUTORIAL::TEACH(*this, TUTORIAL::TYPE::STADIUM, [this] { Select(); });
}

void StadiumBattle::Select() {
  SetPhase(PHASE_SELECT);
  SetControl(true);
  // Made anew each time, because Choose sends the bar away.
  f_giftBar = AddTask(MakeTask<GiftBar>());
  if (f_pager != nullptr) f_pager->ShowCursor();
  if (InformationBar* bar = Work().informationBar) {
    bar->Reset();
    bar->SetPositionByRatio(INFORMATION_POSITION, AttachMode::Center);
    bar->SetType(InformationBar::Type::Bright);
    bar->SetMessage(Data::GetText("STADIUM_INFORMATION_SELECT_MULTI", true));
    bar->Open();
    bar->HideCursor();
  }
  // The dialog sets this mark when it exits, whatever the answer was, so the question comes by
  // itself only until then.
  if (!Work().localSaveData->config.playStyleConfirmed) f_playStyleSelect->OpenPlayStyleDialog();
}

void StadiumBattle::OnScreenTouchBegan(const engine::Vector3& touchPosition) { f_touchStartPosition = touchPosition; }

void StadiumBattle::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The group is tested first: only for a card does the sprite index name a stadium, and only with
  // cards is there a pager to ask.
  if (groupNo != GROUP_ITEMS || GetPhase() != PHASE_SELECT || f_pager->IsPageMoving()) return;
  // Only the way to the side counts, measured from where OnScreenTouchBegan saw the finger. From
  // 100 to 104 is a tap, from 100 to 106 a swipe.
  const float moved = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::View).x - f_touchStartPosition.x;
  if (std::abs(moved) > TAP_WIDTH) return;
  const Info& info = f_listing.infoList[static_cast<size_t>(spriteIndex)];
  // A card at the side only comes to the middle. It takes another touch there to open its detail,
  // or the alert if it is locked.
  if (!f_pager->IsCurrentPage(spriteIndex)) f_pager->MoveToPage(spriteIndex);
  else info.stageEntity->unlockDate > 0 ? Choose(spriteIndex) : OpenLockedAlert(*info.multiStageInfo);
}

void StadiumBattle::Choose(int32_t index) {
  SOUND::SE().PLAY(Define::SE::Decide);
  // Kept for this session and in the save data, so that CreatePager puts the same stadium in the
  // middle next time.
  Choices().selectedStadiumIndex = Work().localSaveData->diorama.multiSelectIndex = index;
  Work().localSaveData->Save(true);
  SetPhase(PHASE_STAGE_DETAIL);
  SetControl(false);
  // OnOpened chooses without a touch, so the page of this stadium need not be in the middle yet.
  f_pager->SetCurrentPage(index);
  f_pager->HideCursor();
  f_playStyleSelect->HideButton();
  // There is no bar if OnOpened came here directly, without Select.
  if (f_giftBar != nullptr) f_giftBar->Exit();
  if (InformationBar* bar = Work().informationBar) bar->Close();
  // The count of automatic matches is taken out as it is handed over, so a detail opened later
  // starts with 0.
  f_detail = CreateChildMenu(AddTask(MakeTask<StadiumDetail>(f_listing.infoList[static_cast<size_t>(index)],
                                                             std::exchange(Choices().stadiumBattleAutoPlayCount, 0),
                                                             StadiumDetail::Won::Weak(this, [this] { SetHeader(); }))),
                             CHILD_MENU_DETAIL);
}

void StadiumBattle::OpenLockedAlert(const StageInfo& stage) {
  const StageUnlockConditionInfo& condition = stage.unlockConditionInfos.front();
  std::string text = Data::GetText("STADIUM_ALERT_STADIUM_LOCKED", true);
  if (condition.type == Define::UnlockCondition::NumOfFan) {
    const StageInfo* before = nullptr;
    // The first release stage with data gives the name and later ones are passed over. If none is
    // found, that place in the text stays empty.
    for (const StageReleaseConditionInfo& release : stage.releaseConditionInfos)
      if (before == nullptr) before = Data::GetStageInfo(release.releaseStageID, Define::DifficultyLevel::Lv1);
    text = FormatText(text,
                      before == nullptr ? std::string() : FormatText(Data::GetText("STADIUM_LOCKED_PLAYED", true), before->name),
                      Data::GetText("STADIUM_LOCKED_FANS", true),
                      FormatText(Data::GetText("STADIUM_LOCKED_FAN_NUM", true), condition.param[0]));
  }
  // The controls rest until OnChildMenuExited hears that the alert is gone.
  SetControl(false);
  OKDialog* alert = CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_NOTICE);
  alert->SetOpenSound(Define::SE::Alarm);
}

void StadiumBattle::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_TROPHY) return ShowNext();
  if (childMenuNo == CHILD_MENU_NOTICE) return SetControl(true);
  if (childMenuNo != CHILD_MENU_DETAIL) return;
  // The match takes over, so the screen leaves at once and nothing of it is refreshed. The code
  // has to be read before the reference is dropped below.
  if (f_detail->GetExitCode() == StadiumDetail::EXIT_CODE_GAME) return Exit(EXIT_CODE_GAME);
  f_detail = nullptr;
  // A skipped match has brought fans.
  SetHeader();
  StadiumProgress::FindUnlocked(f_listing);
  f_playStyleSelect->ShowButton();
  // Comes after the search for unlocked stadiums, since a closed one gets no mark. The team may
  // also have been changed in the detail.
  UpdateRecommendMark();
  // Leaving the detail phase lets UpdateItems show the cards again.
  SetPhase(PHASE_OPEN);
  // Whoever came straight to the detail has not seen yet what the last match brought.
  ShowNext();
}

}  // namespace Orvane
