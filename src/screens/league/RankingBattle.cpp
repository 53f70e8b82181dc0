#include "screens/league/RankingBattle.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/RankingRequests.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/play/CharacterStatus.h"
#include "match/play/TeamParam.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "repository/PlayerData.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/league/RankingBoard.h"
#include "screens/league/RankingRewardDisp.h"
#include "screens/league/RankingStageDetail.h"
#include "script/story/StoryPlayer.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Wipe.h"

#include <deque>

namespace Orvane {

using engine::FormatText;
using engine::ToText;
using LeagueProgress::BossCall;
using Network::ErrorType;
using namespace Network::Connector;
using Flag = RankingEntity::FlagType;

namespace {

constexpr const char *BOARD = "MenuPrefabs/Subs/sub_multi_ranking_board_ver2", *HEADER = "MenuPrefabs/Subs/sub_multi_ranking_header",
               *BACKGROUND = "MenuPrefabs/Subs/sub_multi_ranking_background";
constexpr int32_t RENDER_LAYER_BACKGROUND = 8;
constexpr std::string_view BUTTON_BATTLE = "button_battle_", TICKET = "ranking_ticket", COIN = "ranking_coin", CENTER = "button_center";

std::string IconOf(int32_t itemID) { return Reward::GetIconTextureFullName(itemID, Define::TextureSize::X256); }
std::string Numbered(std::string_view stem, int32_t number) { return std::string(stem) + ToText(number); }

}  // namespace

RankingBattle::RankingBattle(int32_t rankingID) : f_receiveID(rankingID) {}
RankingBattle::~RankingBattle() = default;

// Loading: how the player stands is asked first, and with it comes which teams there are to meet.

void RankingBattle::OnAwake() {
  SubScreen::OnAwake();
  SetName("RankingBattle");
  ConnectRankingReadyUp();
}

void RankingBattle::ConnectRankingReadyUp() {
  f_rankingReadyUp = Network::MakeRequest<RankingReadyUp>(f_receiveID);
  ConnectServer(f_rankingReadyUp, CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
    if (success) return Take();
    if (errorType == ErrorType::None || errorType == ErrorType::Return) Return();
  }));
}

void RankingBattle::Return() { Work().home->OpenScene(Home::Scene::Diorama, -1, true); }

void RankingBattle::Take() {
  f_ranking = Ranking::Find(f_receiveID);
  if (f_ranking == nullptr || f_ranking->rankingEntity == nullptr) return Return();
  Work().rankingInfo = f_ranking->info;
  Work().homeSelectRankingID = f_ranking->ID;
  SOUND::SOUND_GROUP_SET(f_ranking->info->soundSetID);
  Data::LoadGroupOfTeam(StageCategory::Ranking, -1);
  Data::LoadGroupOfRankingBossTeam(f_ranking->ID, f_ranking->rankingEntity->bossWonCount);
}

void RankingBattle::OnLoad() { resourceLoader()->LoadRsPrefab({BOARD, HEADER, BACKGROUND}, this); }

void RankingBattle::OnMenuSpriteSet() {
  f_menuSprites = SetData({BOARD, HEADER, BACKGROUND}, 0, 1);
  f_menuSprites[SPRITE_RANKING_BACKGROUND]->SetRenderLayer(RENDER_LAYER_BACKGROUND);
  f_menuSprites[SPRITE_RANKING_HEADER]->SetAttachMode(AttachMode::Top);
}

void RankingBattle::Prepare() {
  if (f_ranking == nullptr || f_menuSprites.empty() || Data::IsLoading()) return;
  if (!std::exchange(f_set, true)) return SetBoard();
  if (resourceLoader()->IsLoading(this)) return;
  f_ready = true;
  Open();
}

void RankingBattle::OnUpdate() {
  SubScreen::OnUpdate();
  if (!f_ready) return Prepare();
  const auto covers = [](const Wipe* wipe) { return wipe != nullptr && wipe->GetPlayMode() != Wipe::PlayMode::None; };
  if (f_waits && !covers(Work().homeWipe) && !covers(Work().wipe)) {
    f_waits = false;
    ShowNext();
  }
  if (std::exchange(f_shownTime, Work().GetUnixTime()) != Work().GetUnixTime()) UpdateTime();
}

void RankingBattle::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo != 0) return;
  OpenBars();
  SOUND::BGM().PLAY(LeagueProgress::IsBossPresent(*f_ranking->rankingEntity) ? Define::BGM::RankingRival : Define::BGM::RankingTop, 2, true);
  // From the team, to which the player went from a match.
  if (std::exchange(Work().interruptedStageID, -1) != -1) OpenStage(Work().rankingSelectbattle);
  else f_waits = true;
}

// The board

void RankingBattle::SetPicture(MenuSprite& sprite, const std::string& textureName, const PartAddress& part) {
  resourceLoader()->LoadRsTexture(textureName, this);
  sprite.SetTexture(textureName, part);
}

void RankingBattle::SetBoard() {
  const RankingInfo& info = *f_ranking->info;
  MenuSprite &base = board(), &header = *f_menuSprites[SPRITE_RANKING_HEADER];
  SetPicture(header, IconOf(info.staminaID), {"texture_item", TICKET});
  SetPicture(header, IconOf(info.moneyIDs[RankingInfo::MoneyType::Event]), {"texture_item", COIN});
  SetPicture(base, "Textures/" + info.bannerTextureNames[RankingInfo::BannerType::EventStart], "texture_banner");
  for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i) {
    const int32_t ID = info.collectionIDs[static_cast<size_t>(i)];
    if (ID > 0) SetPicture(base, IconOf(ID), Numbered("texture_item_", i));
  }
  for (int32_t i = 0; i < RankingInfo::STAGE_NUM; ++i) {
    const StageInfo* stage = FindStage(i);
    const std::string button = Numbered(BUTTON_BATTLE, i);
    base.SetShown(stage != nullptr, button);
    if (stage == nullptr) continue;
    base.SetText(stage->name, {"text_title", button});
    base.SetText(FormatText("×{0:f1}", static_cast<float>(stage->pointMagnification) / 100), {"text_point", button});
    base.SetText(stage->minTeamPowers > 0 ? FormatText("{0:#,0}+", stage->minTeamPowers) : std::string("-"), {"text_team_power", button});
  }
  const auto& rank = f_rankingReadyUp->rank;
  base.SetText(!rank || rank->no == 0 ? "-" : ToText(rank->no), "text_ranking");
  base.SetText(FormatText("{0:#,0}", rank ? rank->score : 0), {"text_point", "point"});
  SetBoss();
  UpdateTime();
}

/// The rivals as they are now; they may be stronger than the last ones.
void RankingBattle::SetBoss() {
  const StageInfo* stage = FindStage(INDEX_BOSS);
  board().SetShown(stage != nullptr, CENTER);
  if (stage == nullptr) return;
  const TeamInfo& rivals = *stage->enemyTeamInfo;
  const TeamParam team(TeamParam::Owner::Enemy, stage);
  int32_t gp = 0, full = 0;
  for (size_t slot = 0; slot < team.characterEntities.size(); ++slot) {
    if (team.characterEntities[slot] == nullptr) continue;
    gp += f_ranking->rankingEntity->bossCharacterGPs[static_cast<int32_t>(slot)];
    full += team.characterEntities[slot]->status().totalParam().GP();
  }
  full = std::max(full, gp);
  board().SetText(rivals.name, "text_team_name");
  board().SetText(FormatText("{0:#,0}", team.CalcTeamPower(TeamParam::MemberCategory::Main, true)), "text_boss_team_power");
  board().SetText(FormatText("{0}/{1}", gp, full), "text_boss_gp");
  board().SetSliderValue(full < 1 ? 0 : static_cast<float>(gp) / static_cast<float>(full), "slider");
  if (rivals.captainInfo != nullptr && rivals.captainInfo->figureInfo != nullptr)
    SetPicture(board(), rivals.captainInfo->figureInfo->GetThumbnailTextureName(Define::TextureSize::X512), "texture_boss");
}

/// Each second.
void RankingBattle::UpdateTime() {
  f_receiveDateFlag = !f_ranking->IsOpening();
  const bool over = f_receiveDateFlag;
  const engine::DateTime end = Date::UnixTimeToDateTime(over ? f_ranking->rewardReceiveCloseDate : f_ranking->closeDate);
  board().SetText(Data::GetText(over ? "RANKING_BATTLE_REWARD_RECEIPT_PERIOD" : "RANKING_BATTLE_REWARD_AGGREGATION_PERIOD", true), "text_limit_index");
  board().SetText(FormatText("{0}/{1} {2:D2}:{3:D2}", end.month(), end.day(), end.hour(), end.minute()), "text_limit");
  for (int32_t i = 0; i < RankingInfo::STAGE_NUM; ++i) board().InvalidateButton(over, Numbered(BUTTON_BATTLE, i));
  const int32_t pointUp = over ? 0 : LeagueProgress::GetPointUpRate(*f_ranking->info, Work().GetUnixTime());
  board().SetShown(pointUp > 0, "guide_balloon_center_under");
  board().SetText(FormatText("{0} +{1}%", Data::GetText("RANKING_BATTLE_BONUS_MESSAGE_OCCURRENCE", true), pointUp), "text_balloon_message");
  UpdateTickets();
  UpdateBoss();
}

void RankingBattle::UpdateTickets() {
  RankingEntity& entity = *f_ranking->rankingEntity;
  entity.UpdateStaminaRecovery(Work().GetUnixTime());
  MenuSprite& header = *f_menuSprites[SPRITE_RANKING_HEADER];
  constexpr int32_t MAX = RankingInfo::TICKET_DISPLAY_NUM;
  const int32_t tickets = entity.GetStamina(true);
  header.SetText(ToText(std::min(tickets, MAX)), {"text_value", TICKET});
  header.SetText(tickets > MAX ? "+" + ToText(tickets - MAX) : tickets == MAX ? "MAX" : LeagueProgress::GetTicketTimeText(entity), {"text_time", TICKET});
  header.SetText(FormatText("{0:#,0}", entity.GetMoney(RankingEntity::MoneyType::Event, true)), {"text_value_stock", COIN});
}

void RankingBattle::UpdateBoss() {
  RankingEntity& entity = *f_ranking->rankingEntity;
  if (LeagueProgress::IsBossPresent(entity) && LeagueProgress::GetBossTimeLeft(entity) < 0) {
    entity.bossBattleOccurredDate = 0;
    SaveRanking();
    SOUND::BGM().PLAY(Define::BGM::RankingTop, 2, true);
  }
  const bool present = !f_receiveDateFlag && LeagueProgress::IsBossPresent(entity);
  board().SetShown(present, "label_boss");
  board().SetShown(!present && !f_receiveDateFlag, "label_holes");
  board().SetShown(f_receiveDateFlag, "label_prize");
  board().SetShown(entity.IsFlagEnabled(Flag::RankRewardSent), {"stamp", "label_prize"});
  const int64_t left = std::max<int64_t>(LeagueProgress::GetBossTimeLeft(entity), 0);
  board().SetText(FormatText("{0:D2}:{1:D2}", left / 60, left % 60), {"text_limit_time", "label_boss"});
  for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i) board().SetShown(entity.GetCollection(i, true) > 0, Numbered("texture_item_", i));
}

void RankingBattle::OpenBars() {
  if (Header* header = Work().header; header != nullptr && !header->IsOpened()) header->Open();
  if (HomeFooter* footer = Work().homeFooter; footer != nullptr && !footer->IsOpened()) footer->Open();
}

void RankingBattle::SetControl(bool enabled) {
  enabled ? EnableAllButton() : DisableAllButton();
  if (HomeFooter* footer = Work().homeFooter) enabled ? footer->EnableButton() : footer->DisableButton();
}

int32_t RankingBattle::TakeScene() {
  RankingEntity& entity = *f_ranking->rankingEntity;
  const RankingInfo& info = *f_ranking->info;
  const bool begun = entity.IsFlagEnabled(Flag::FirstMoviePlayed), over = f_receiveDateFlag || entity.bossWonCount >= info.maxBossLevels;
  if (!begun ? f_receiveDateFlag : !over || entity.IsFlagEnabled(Flag::FinishMoviePlayed)) return -1;
  entity.EnableFlag(begun ? Flag::FinishMoviePlayed : Flag::FirstMoviePlayed);
  SaveRanking();
  return begun ? info.scriptIdOfEventFinished : info.scriptIdOfEventStart;
}

void RankingBattle::ShowNext() {
  const MenuSprites lists{f_menuSprites[SPRITE_RANKING_BASE], f_menuSprites[SPRITE_RANKING_HEADER]};
  if (const int32_t scene = TakeScene(); scene != -1) {
    // On the empty street.
    for (const auto& sprite : lists) sprite->Hide();
    Work().storyPlayer = AddTask(MakeTask<StoryPlayer>(std::deque{scene}, StoryPlayer::CallbackMethodPlayEnded::Weak(this, [this, lists] {
      std::exchange(Work().storyPlayer, nullptr)->Exit();
      for (const auto& sprite : lists) sprite->Show();
      ShowNext();
    })));
    return;
  }
  auto& reached = f_rankingReadyUp->scoreRewardList;
  while (!reached.empty()) {
    const RankingScoreRewardInfo reward = reached.front();
    reached.erase(reached.begin());
    std::vector<ItemGetDialog::GotItemInfo> items;
    for (const auto& item : reward.items)
      if (item.ID != -1) items.push_back({item.ID, item.num});
    if (items.empty()) continue;
    SetControl(false);
    const std::string message = FormatText(Data::GetText("RANKING_BATTLE_DIALOG_RECEIVE_POINT_REWARD", true), reward.score);
    CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::move(items), message, std::string_view(), true)), CHILD_MENU_REWARD_GET_DIALOG);
    return;
  }
  RankingEntity& entity = *f_ranking->rankingEntity;
  if (!f_receiveDateFlag && !LeagueProgress::IsBossPresent(entity) && LeagueProgress::HoldsCollections(entity)) return CallBoss(BossCall::Collected);
  SetControl(true);
}

// What the player does

const StageInfo* RankingBattle::FindStage(int32_t index) const {
  if (index == INDEX_BOSS) {
    const StageInfo* stage = Data::GetRankingBossStageInfo();
    return stage == nullptr || stage->enemyTeamInfo == nullptr ? nullptr : stage;
  }
  return index < 0 || index > INDEX_BOSS ? nullptr : Data::GetStageInfo(f_ranking->info->stageIDs[static_cast<size_t>(index)], Define::DifficultyLevel::Lv1);
}

void RankingBattle::OpenStage(int32_t index) {
  const StageInfo* stage = FindStage(index);
  if (stage == nullptr || f_receiveDateFlag) return SetControl(true);
  Work().rankingSelectbattle = index;
  SetControl(false);
  if (HomeFooter* footer = Work().homeFooter) footer->Close();
  const engine::SceneObject* ticket = f_menuSprites[SPRITE_RANKING_HEADER]->GetGameObject({"texture_item", TICKET});
  f_stageDetail = CreateChildMenu(AddTask(MakeTask<RankingStageDetail>(f_ranking, *stage, ticket == nullptr ? engine::Vector3() : ticket->position())), CHILD_MENU_STAGEDETAIL);
}

void RankingBattle::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  SubScreen::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (GetNumChildMenus() > 0) return;
  if (buttonName == CENTER) return OnCenter();
  if (buttonName == "button_shop" && Work().home != nullptr)
    return Work().home->CallInterruptShop(f_ranking->ID, 0, Home::FunctionExitCallback::Weak(this, [this] { UpdateTime(); }));
  if (buttonName.starts_with(BUTTON_BATTLE)) return OpenStage(engine::ParseNumber<int32_t>(buttonName.substr(BUTTON_BATTLE.size())).value_or(-1));
  SubScreen* list = nullptr;
  if (buttonName == "button_ranking") list = CreateChildMenu(AddTask(MakeTask<RankingBoard>(f_ranking->ID)), CHILD_MENU_RANKING);
  if (buttonName == "button_prize") list = CreateChildMenu(AddTask(MakeTask<RankingRewardDisp>(f_ranking)), CHILD_MENU_REWARD_LIST);
  if (list == nullptr) return;
  SetControl(false);
  f_menuSprites[SPRITE_RANKING_HEADER]->Hide();
  if (HomeFooter* footer = Work().homeFooter) footer->Close();
}

/// The rivals, or the way to call them; after the season the reward.
void RankingBattle::OnCenter() {
  const RankingEntity& entity = *f_ranking->rankingEntity;
  if (f_receiveDateFlag) {
    if (f_rankingReadyUp->rank && f_rankingReadyUp->rank->score > 0) ConnectRankingRewardSend();
    return;
  }
  if (LeagueProgress::IsBossPresent(entity)) return OpenStage(INDEX_BOSS);
  SetControl(false);
  if (LeagueProgress::IsFreeCallUsed(entity)) return ConnectShopItemGet();
  f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(BossText("RANKING_BATTLE_CALL_BOSS_NOW_FREE"))), CHILD_MENU_BOSS);
}

/// A question about the rivals.
std::string RankingBattle::BossText(std::string_view textID) const {
  return "<title>" + FindStage(INDEX_BOSS)->enemyTeamInfo->name + "</title><message>" + Data::GetText(textID, true) + "</message>";
}

void RankingBattle::CallBoss(BossCall call) {
  const StageInfo* stage = FindStage(INDEX_BOSS);
  if (stage == nullptr) return SetControl(true);
  LeagueProgress::OccurreBossBattle(*f_ranking->rankingEntity, call, *stage, Work().GetUnixTime());
  SaveRanking();
  ShowBoss();
}

void RankingBattle::ConnectShopItemGet() {
  const engine::Own<ShopItemGet> request = Network::MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER);
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this, request](bool success, ErrorType, int32_t) {
    const auto& categories = request->response.shopItemCategoryList;
    const auto calls = std::ranges::find(categories, Define::ShopItemCategory::RankingBossCall, [](const ShopListing::Category& category) { return category.info.category; });
    if (!success || calls == categories.end() || calls->shopItemList.empty()) return SetControl(true);
    f_shopItem = calls->shopItemList.front();
    const int32_t price = f_shopItem->priceList.front().price;
    f_coinSelectDialog = CreateChildMenu(AddTask(MakeTask<CoinSelectDialog>(BossText("RANKING_BATTLE_CALL_BOSS_NOW"), price, price)), CHILD_MENU_COIN_SELECT_DIALOG);
  }));
}

void RankingBattle::ConnectRankingBossCall(Define::MoneyType moneyType) {
  ConnectServer(Network::MakeRequest<RankingBossCall>(std::exchange(f_shopItem, nullptr), f_ranking->ID, *FindStage(INDEX_BOSS), moneyType),
                CallbackMethodConnectEnded::Once(this, [this](bool success, ErrorType errorType, int32_t) {
                  if (success) return ShowBoss();
                  SetControl(true);
                  const bool unpaid = errorType == ErrorType::TransitionRealMoneyShop || errorType == ErrorType::TransitionGameMoneyShop;
                  if (unpaid && Work().header != nullptr) Work().header->CallRealMoneyShop(true);
                }));
}

void RankingBattle::ShowBoss() {
  if (Header* header = Work().header) header->Update();
  SetBoss();
  UpdateBoss();
  PlayAnimation("boss_enter", 0);
  SOUND::SE().PLAY(Define::SE::Cheer);
  SOUND::BGM().PLAY(Define::BGM::RankingRival, 2, true);
  SetControl(true);
}

void RankingBattle::SaveRanking() {
  Reward::UpdatePlayerData();
  Work().network->playerData().Update(Work().serverSaveData->rankingDictionary);
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [](bool, ErrorType, int32_t) {}));
}

void RankingBattle::ConnectRankingRewardSend() {
  SetControl(false);
  f_rankingRewardSend = Network::MakeRequest<RankingRewardSend>(f_ranking->ID);
  ConnectServer(f_rankingRewardSend, CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
    UpdateBoss();
    if (errorType == ErrorType::Return) return Work().home->OpenPrevScene();
    if (!success) return SetControl(true);
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("RANKING_BATTLE_DIALOG_MAIL_DETAIL", true))), CHILD_MENU_REWARD);
  }));
}

void RankingBattle::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  switch (childMenuNo) {
    case CHILD_MENU_STAGEDETAIL:
      if (f_stageDetail->GetExitCode() == RankingStageDetail::EXIT_CODE_GAME) return Exit(EXIT_CODE_GAME);
      break;
    case CHILD_MENU_BOSS:
      if (f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes) return CallBoss(BossCall::Free);
      break;
    case CHILD_MENU_COIN_SELECT_DIALOG: {
      const Dialog::Button button = f_coinSelectDialog->GetSelectedButton();
      if (button == Dialog::Button::Item_A) return ConnectRankingBossCall(Define::MoneyType::FreeGameMoney);
      if (button == Dialog::Button::Item_B) return ConnectRankingBossCall(Define::MoneyType::ChargedGameMoney);
      break;
    }
    case CHILD_MENU_REWARD_GET_DIALOG: return ShowNext();
    default: break;
  }
  OpenBars();
  f_menuSprites[SPRITE_RANKING_HEADER]->Show();
  UpdateTime();
  SetControl(true);
}

}  // namespace Orvane
