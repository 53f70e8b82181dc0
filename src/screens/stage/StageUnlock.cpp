/*
 * Lets the player open a locked stage by one of its conditions. OpenConditionDialog counts stars
 * and fans, turns the stage's conditions into rows and shows them; a picked row then leads to an
 * unlock, a question, a coin choice or an error message. Unlock writes to the local save data and
 * sends it, while UnlockForCoins has the backend do it. Both end in OnConnectedPointConsumed,
 * which closes the condition dialog, and its exit hands f_stageUnlocked to the callback. The
 * dialog's button is disabled on each pick, so every path that does not unlock has to enable it
 * again.
 */
#include "screens/stage/StageUnlock.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Stages.h"
#include "player/HomeEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/StageProgress.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/shop/Shop.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Screens.h"

namespace Orvane {

using Define::Series;
using ContentType = UnlockDialog::ContentType;

namespace {
constexpr const char* LOCK = "MenuPrefabs/Systems/child_trekkal_lock";
constexpr float POSITION_GUIDE_Y = 70;

/// A chest, unlike a match, has no sheet that lists what it gives.
std::string TellInside(const StageInfo& stage) {
  // Joins the names with commas and adds the number where it is above one: one A and three B give
  // "A, B ×3". Stages of another type and items with an ID below 1 add nothing.
  std::string names;
  for (const StageInfo::FirstClearItem& item : stage.firstClearItems) {
    if (stage.type != Define::StageType::Item || item.ID < 1) continue;
    names += (names.empty() ? "" : ", ") + Reward::GetName(item.ID);
    if (item.num > 1) names += engine::FormatText(" ×{0:N0}", item.num);
  }
  // An empty list must stay empty rather than be put into the sentence, because OnAwake takes an
  // empty f_inside as the sign to show the general guide.
  return names.empty() ? names : engine::FormatText(Data::GetText("MAP_LOCK_DIALOG_INSIDE", true), names);
}
}  // namespace

// The dialog

void StageUnlockDialog::OnAwake() {
  UnlockDialog::OnAwake();
  SetName("StageUnlockDialog");
  if (!f_inside.empty()) ShowGuide(f_inside, POSITION_GUIDE_Y);
  else if (f_type == Type::Map) ShowGuide(Data::GetText("MAP_LOCK_DIALOG_TEXT", true), POSITION_GUIDE_Y);
  else ShowGuide(Data::GetText("TRAINING_GROUND_LOCK_DIALOG_TEXT", true), POSITION_GUIDE_Y, InformationBar::Type::WideBright);
}

void StageUnlockDialog::OnLoad() {
  UnlockDialog::OnLoad();
  resourceLoader()->LoadRsPrefab(LOCK, this);
}

void StageUnlockDialog::OnMenuSpriteSet() {
  // The lock is created before the base call, since that call ends by opening the dialog, and is
  // hooked to the window's null_child afterwards.
  MenuSprite* lock = SetData(LOCK, GROUP_ICON, 1);
  UnlockDialog::OnMenuSpriteSet();
  lock->Hook(f_menuSprites[SPRITE_DIALOG]->GetGameObject("null_child"));
}

// Its ways

void StageUnlock::OnAwake() {
  Menu::OnAwake();
  SetName("StageUnlock");
  DisableBase();
}

// GetMenuContentList reads these two counts instead of counting itself, so this has to run before
// it. OnClosedShop does not call it: after shopping the rows show fresh points and coins, but the
// fans and stars counted at opening.
void StageUnlock::Update() {
  f_numAchievement = GetNumAchievement();
  f_numFan = Work().GetTotalFanNum();
}

/// The stars that the player has won in the stories that count.
int32_t StageUnlock::GetNumAchievement() const {
  const ServerSaveData& player = *Work().serverSaveData;
  int32_t count = 0;
  for (const AreaInfo* area : Data::GetAreaInfoList(false, 0)) {
    // Areas of the same series count; for series 6 those of PickUp count as well. Areas that the
    // player has no entry for are left out.
    const bool counts = area->series == f_areaInfo.series || (f_areaInfo.series == Series(6) && area->series == Series::PickUp);
    if (!counts || player.areaDictionary.Find(area->ID) == nullptr) continue;
    for (const StageInfo* stage : StageProgress::GetStages(*area)) {
      const auto entity = StageEntity::Find(*stage);
      // A star needs both an achievement ID in the first set and a clear date. With IDs 11, 0, 12
      // and dates set, set, zero, the stage adds 1. A stage without an entity adds nothing.
      for (int32_t i = 0; entity != nullptr && i < StageInfo::ACHIEVEMENT_NORMAL_NUM; ++i)
        count += stage->achievementIDs[0][static_cast<size_t>(i)] > 0 && entity->clearAchievementDates[0][i] != 0;
    }
  }
  return count;
}

std::vector<UnlockDialog::MenuContent> StageUnlock::GetMenuContentList() const {
  const ServerSaveData& player = *Work().serverSaveData;
  std::vector<MenuContent> contents;
  // The reference points into the vector and lasts only until the next row is added, so each case
  // completes its row at once.
  const auto add = [&contents](bool enabled, ContentType type, std::string_view label, int32_t cost,
                               int32_t max = -1) -> MenuContent& {
    return contents.emplace_back(
        MenuContent{.enabled = enabled, .contentType = type, .label = Data::GetText(label, true), .cost = cost, .max = max});
  };
  for (const auto& [type, param] : f_stageInfo->unlockConditionInfos) switch (type) {
      case Define::UnlockCondition::ConsumePoint:
        add(Reward::GetNumPossessions(Define::ITEM_ID_POINT) >= param[0], ContentType::Point,
            "MAP_LOCK_DIALOG_CONSUME_POINT_LABEL", param[0])
            .iconTextureName1 = IconOf(Define::ITEM_ID_POINT);
        break;
      case Define::UnlockCondition::HaveFigure: {
        // For a figure, cost carries the character's ID and not a price; the error choice in
        // OnScrollButtonDecidedEndOfChildMenu looks the character up by it. The row is enabled
        // from level param[1] upwards.
        const auto own = player.GetCharacterEntity(param[0]);
        MenuContent& content =
            add(own != nullptr && own->level() >= param[1], ContentType::Figure, "MAP_LOCK_DIALOG_HAVE_FIGURE_LABEL", param[0]);
        content.level = param[1];
        if (const CharacterInfo* character = Data::GetCharacterInfo(param[0]);
            character != nullptr && character->figureInfo != nullptr)
          content.iconTextureName1 = character->figureInfo->GetSealTextureName(Define::TextureSize::X256);
        break;
      }
      case Define::UnlockCondition::NumOfFan:
        // Here cost is the present count and max the goal, so 120 fans of 300 are drawn as a gauge
        // and not as a price.
        add(f_numFan >= param[0], ContentType::Fan, "MAP_LOCK_DIALOG_NUM_OF_FAN_LABEL", f_numFan, param[0]);
        break;
      case Define::UnlockCondition::NumOfVelquin:
        add(f_numAchievement >= param[0], ContentType::Achievement, "MAP_LOCK_DIALOG_NUM_OF_VELQUIN_LABEL", f_numAchievement,
            param[0]);
        break;
      case Define::UnlockCondition::GameMoney: {
        // The larger purse counts, not the sum, as a single kind of coin is sent with the request.
        // With 30 free and 40 paid coins a price of 50 is not met, although there are 70 together.
        const bool enough = std::max(Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY),
                                     Reward::GetNumPossessions(Define::ITEM_ID_CHAGED_GAME_MONEY)) >= param[0];
        MenuContent& content = add(enough, ContentType::FreeGameMoney, "MAP_LOCK_DIALOG_GAME_MONEY_LABEL", param[0]);
        content.iconTextureName1 = IconOf(Define::ITEM_ID_FREE_GAME_MONEY);
        content.iconTextureName2 = IconOf(Define::ITEM_ID_CHAGED_GAME_MONEY);
        break;
      }
      // Other kinds of condition get no row.
      default: break;
    }
  return contents;
}

// The stage is kept by pointer until the dialog is done, so it must outlive it. f_stageUnlocked is
// cleared so that closing without a choice reports false, and Update comes before the rows are
// built from its counts.
void StageUnlock::OpenConditionDialog(StageInfo& stageInfo) {
  f_stageInfo = &stageInfo;
  f_stageUnlocked = false;
  Update();
  f_unlockConditionDialog = CreateChildMenu(
      AddTask(MakeTask<StageUnlockDialog>(GetMenuContentList(), StageUnlockDialog::Type::Map, TellInside(stageInfo))),
      MENU_DIALOG_UNLOCK_CONDITION);
}

// The player's choice

void StageUnlock::OnScrollButtonDecidedEndOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                      int32_t groupNo, int32_t childMenuNo) {
  const MenuContent* selected =
      childMenuNo == MENU_DIALOG_UNLOCK_CONDITION ? f_unlockConditionDialog->GetSelectedMenuContent() : nullptr;
  if (selected == nullptr) return;
  f_unlockConditionDialog->DisableButton();
  // A copy is needed because the pointer leads into the dialog's own list, which UpdateMenuContent
  // replaces, while type and cost are still read after the questions and requests.
  f_selectedMenuContent = *selected;
  switch (selected->contentType) {
    case ContentType::Point:
      // The same dialog asks either to spend points or to get more; the flag tells
      // OnChildMenuExited which question a Yes answers.
      f_shortagePoint = !selected->enabled;
      return CreateYesNoDialog(f_shortagePoint ? "NETWORK_ERROR_SHORTAGE_POINT" : "MAP_CONFIRM_DIALOG_CONSUME_POINT");
    case ContentType::Figure:
      if (selected->enabled) return Unlock();
      // A figure row fails for two reasons: the character is not owned at all, or its level is too
      // low.
      return CreateOKDialog(Work().serverSaveData->GetCharacterEntity(selected->cost) == nullptr
                                ? "MAP_LOCK_DIALOG_ERROR_NOT_HAVE_CHARACTER"
                                : "MAP_LOCK_DIALOG_ERROR_SHORTAGE_LEVEL");
    case ContentType::Fan: return selected->enabled ? Unlock() : CreateOKDialog("MAP_LOCK_DIALOG_ERROR_SHORTAGE_FAN");
    case ContentType::Achievement: return selected->enabled ? Unlock() : CreateOKDialog("MAP_LOCK_DIALOG_ERROR_SHORTAGE_VELQUIN");
    // The choice of coins opens even if the row is not enabled; a shortage then comes back as an
    // error of the request in UnlockForCoins.
    case ContentType::FreeGameMoney: return CreateCoinDialog();
    default: return f_unlockConditionDialog->EnableButton();
  }
}

void StageUnlock::CreateOKDialog(std::string_view textName) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textName, true))), MENU_DIALOG_OK)->SetOpenSound(Define::SE::Alarm);
}

void StageUnlock::CreateYesNoDialog(std::string_view textName) {
  f_YesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText(textName, true))), MENU_DIALOG_YES_NO);
  f_YesNoDialog->SetOpenSound(Define::SE::Information);
}

/// Free coins or paid ones.
void StageUnlock::CreateCoinDialog() {
  const int32_t cost = f_selectedMenuContent.cost;
  f_coinSelectDialog = CreateChildMenu(
      AddTask(MakeTask<CoinSelectDialog>(engine::FormatText(Data::GetText("MAP_MONEY_SELECT_DIALOG", true), cost), cost, cost)),
      MENU_DIALOG_MONEY_SELECT);
}

// The condition dialog's exit ends the whole process, and the coin dialog's exit starts the
// purchase. What is left are the message and the Yes/No question, which share the lines below.
void StageUnlock::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  if (childMenuNo == MENU_DIALOG_UNLOCK_CONDITION) return f_callbackReleaseConditionDialogClosed(f_stageUnlocked);
  if (childMenuNo == MENU_DIALOG_MONEY_SELECT) return UnlockForCoins(f_coinSelectDialog->GetSelectedMoney());
  const bool agreed = childMenuNo == MENU_DIALOG_YES_NO && f_YesNoDialog->GetSelectedButton() == Dialog::Button::Yes;
  // Read and cleared in one step, so that the flag cannot leak into the next question.
  const bool shortage = std::exchange(f_shortagePoint, false);
  // Yes with enough points unlocks, and Yes with too few leads to the shop, where the button stays
  // disabled until OnClosedShop. No, a closed message or a missing Home fall through to the last
  // line, and the player can pick again.
  if (agreed && !shortage) return Unlock();
  if (Home* home = Screens().home; agreed && home != nullptr)
    return home->CallInterruptShop(Define::SHOP_ID_VELQUINMART, Shop::VELQUINMART_PAGE_RECOVERY,
                                   engine::Delegate<void()>::Weak(this, [this] { OnClosedShop(); }));
  f_unlockConditionDialog->EnableButton();
}

// What was bought may have made a row available, so the rows are built anew. This also drops the
// old selection.
void StageUnlock::OnClosedShop() {
  f_unlockConditionDialog->UpdateMenuContent(GetMenuContentList());
  f_unlockConditionDialog->EnableButton();
}

// Used for all ways but coins. Only points are deducted: 500 points and a cost of 200 leave 300.
// Figures, fans and stars are merely required and stay as they are.
void StageUnlock::Unlock() {
  ServerSaveData& player = *Work().serverSaveData;
  const auto stage = StageEntity::Find(*f_stageInfo);
  if (stage == nullptr) return f_unlockConditionDialog->EnableButton();
  stage->unlockDate = Work().GetUnixTime();
  f_stageUnlocked = true;
  if (f_selectedMenuContent.contentType == ContentType::Point)
    player.home->point = player.home->point - f_selectedMenuContent.cost;
  // Whatever comes of it: the stage is open, and goes along with what is saved next.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](auto...) { OnConnectedPointConsumed(); }));
}

/// Coins are the backend's to take: it opens the stage in the same step.
void StageUnlock::UnlockForCoins(Define::MoneyType moneyType) {
  using namespace Network::Connector;
  const auto stage = StageEntity::Find(*f_stageInfo);
  // Without a chosen kind of coin or a stage entity no request is sent, and the player is back at
  // the rows.
  if (moneyType == Define::MoneyType::None || stage == nullptr) return f_unlockConditionDialog->EnableButton();
  // Result of the second request. On failure the rows can be pressed again, and if the error is
  // one for the shop, the header opens the coin shop, after which OnClosedShop refreshes the rows.
  const auto ended = [this](bool success, Network::ErrorType errorType, int32_t) {
    f_stageUnlocked = success;
    if (success) return OnConnectedPointConsumed();
    f_unlockConditionDialog->EnableButton();
    if (Header* header = Work().header; header != nullptr && Network::IsForShop(errorType))
      header->CallRealMoneyShop(true, engine::Delegate<void()>::Weak(this, [this] { OnClosedShop(); }));
  };
  const engine::Own<ShopItemGet> shop = Network::MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER);
  // Two requests run in turn: the first fetches the shop's items, and the first one in category
  // Other goes into the unlock request. The lambda holds on to shop because it reads the response
  // from it. A failed request or a missing item ends with the button enabled.
  ConnectServer(shop, CallbackMethodConnectEnded::Once(this, [this, shop, moneyType, stage, ended](bool success, auto&&...) {
                  const auto coin = success ? shop->response.FirstOf(Define::ShopItemCategory::Other) : nullptr;
                  if (coin == nullptr) return f_unlockConditionDialog->EnableButton();
                  ConnectServer(Network::MakeRequest<MapStageUnlock>(coin, f_selectedMenuContent.cost, moneyType, stage),
                                CallbackMethodConnectEnded::Once(this, ended));
                }));
}

/// Points and coins run down in the header first.
void StageUnlock::OnConnectedPointConsumed() {
  Header* header = Work().header;
  const bool paid = f_selectedMenuContent.contentType == ContentType::Point ||
                    f_selectedMenuContent.contentType == ContentType::FreeGameMoney;
  // Nothing was spent, or there is no header to show it, so the dialog closes at once.
  if (!paid || header == nullptr) return f_unlockConditionDialog->Close(true);
  header->Update();
  // Closing waits for the length of the header's effect; the callback to the owner is therefore
  // delayed by the same time.
  EntryTimerEvent([this] { f_unlockConditionDialog->Close(true); }, Header::GetAddEffectTime());
}

}  // namespace Orvane
