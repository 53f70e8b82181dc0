/*
 * Runs a league's board: it fills in stages, points and rivals, keeps them fresh, and turns button
 * presses into matches or into a call for the rivals. A call comes from a full set of collections,
 * a free question or a purchase, and each of these routes ends in ShowBoss, which redraws the
 * rivals and plays an effect as a child menu. Control is taken away before such a step and has to
 * be given back where nothing further opens. OnChildMenuExited carries the chain on by reading the
 * answer of the dialog that has just closed.
 */
#include "screens/league/RankingBattle.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/RankingRequests.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Numbers.h"
#include "engine/Texture.h"
#include "figures/FigureTexturer.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "player/LocalSaveData.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "screens/home/Header.h"
#include "screens/league/RankingStageDetail.h"
#include "screens/stadium/PlayStyleSelect.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Screens.h"

namespace Orvane {

using engine::FormatText;
using engine::Numbered;
using engine::ToText;
using LeagueProgress::BossCall;
using Network::ErrorType;
using namespace Network::Connector;

namespace {

constexpr const char *BOARD = "MenuPrefabs/Subs/sub_multi_ranking_board_ver2",
                     *BACKGROUND = "MenuPrefabs/Subs/sub_multi_ranking_background";
constexpr std::string_view STUDIO = "effect_multi_figure_studio_";
constexpr std::string_view BUTTON_BATTLE = "button_battle_", CENTER = "button_center", PLAY_STYLE = "button_play_style";
constexpr int32_t HINT_SECONDS = 3;

}  // namespace

RankingBattle::RankingBattle(int32_t rankingID) : EventBoard(BOARD, BACKGROUND, true), f_receiveID(rankingID) {}

void RankingBattle::OnAwake() {
  EventBoard::OnAwake();
  SetName("RankingBattle");
  SetPlayGuide(Define::URLType::PlayGuide_Ranking);
}

engine::Own<RankingReadyUp> RankingBattle::MakeReadyUp() { return Network::MakeRequest<RankingReadyUp>(f_receiveID); }

bool RankingBattle::LoadTeams(int32_t step) {
  // Only step 0 loads anything; later steps answer false.
  if (step > 0) return false;
  Data::LoadGroupOfRankingBossTeam(f_ranking->ID, f_rankingEntity->bossWonCount);
  return true;
}

Define::BGM RankingBattle::music() const {
  return LeagueProgress::IsBossPresent(*f_rankingEntity) ? Define::BGM::RankingRival : Define::BGM::RankingTop;
}

// The board

std::vector<std::string> RankingBattle::GetDisplays() const {
  std::vector<std::string> displays = EventBoard::GetDisplays();
  // Goes in behind the displays of EventBoard. bossDisplay() takes index 1 of that group, so the
  // order here and the number of displays from the base have to fit it.
  displays.push_back(GetLayoutName("sub_multi_display_boss_", f_ranking->info->commonRival));
  return displays;
}

void RankingBattle::SetBoard() {
  const RankingInfo& info = *f_ranking->info;
  Choices().homeSelectRankingID = f_ranking->ID;
  resourceLoader()->LoadRsPrefab(GetLayoutName(STUDIO, info.commonStudio), this);
  for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i) {
    const int32_t ID = info.collectionIDs[static_cast<size_t>(i)];
    // An ID of 0 or less marks a slot without an item, and its picture is left alone.
    if (ID > 0) SetPicture(board(), IconOf(ID), Numbered("texture_item_", i));
  }
  for (int32_t i = 0; i < RankingInfo::STAGE_NUM; ++i) {
    const StageInfo* stage = FindStage(i);
    const std::string button = Numbered(BUTTON_BATTLE, i);
    board().SetShown(stage != nullptr, button);
    if (stage == nullptr) continue;
    board().SetText(stage->name, {"text_title", button});
    // pointMagnification counts in hundredths: 150 is shown as ×1.5.
    board().SetText(FormatText("×{0:f1}", static_cast<float>(stage->pointMagnification) / 100), {"text_point", button});
    board().SetText(stage->minTeamPowers > 0 ? FormatText("{0:#,0}+", stage->minTeamPowers) : std::string("-"),
                    {"text_team_power", button});
  }
  // The answer may hold no rank, which then reads as 0 points.
  const auto& rank = f_rankingReadyUp->rank;
  board().SetText(FormatText("{0:#,0}", rank ? rank->score : 0), {"text_point", "point"});
  SetBoss();
}

/// The rivals as they are now; they may be stronger than the last ones.
void RankingBattle::SetBoss() {
  const StageInfo* stage = FindStage(INDEX_BOSS);
  board().SetShown(stage != nullptr, CENTER);
  if (stage == nullptr) return;
  const TeamInfo& rivals = *stage->enemyTeamInfo;
  const TeamParam team(TeamParam::Owner::Enemy, stage);
  int32_t gp = 0, full = 0;
  // gp adds up what the entity has stored for the filled slots, full what their status gives as a
  // total. Empty slots count in neither.
  for (size_t slot = 0; slot < team.characterEntities.size(); ++slot) {
    if (team.characterEntities[slot] == nullptr) continue;
    gp += f_rankingEntity->bossCharacterGPs[static_cast<int32_t>(slot)];
    full += team.characterEntities[slot]->status().totalParam().GP();
  }
  // Keeps the maximum from falling below what is left, so the gauge can't pass its end: 900 left
  // against a total of 800 is shown out of 900.
  full = std::max(full, gp);
  bossDisplay().SetText(rivals.name, "text_team_name");
  bossDisplay().SetText(FormatText("{0:#,0}", team.CalcTeamPower(TeamParam::MemberCategory::Main, true)), "text_boss_team_power");
  f_bossGp = gp;
  // Starting from 0 makes OnUpdate raise the gauge anew after each SetBoss.
  f_bossGpNow = 0;
  f_bossGpMax = full;
  ShowBossGp();
  const CharacterInfo* captain = rivals.captainInfo;
  if (captain == nullptr) return;
  // SetBoss runs again with every ShowBoss, so the figure is made once and afterwards only changed
  // to the present captain.
  if (f_bossFigure == nullptr) f_bossFigure = AddTask(MakeTask<FigureTexturer>(captain->ID));
  f_bossFigure->ChangeFigure(captain->ID, Define::Rarity(captain->rarity));
  f_bossFigure->SetPose(stage->rivalPoseNo);
  f_bossFigure->ShowPedestal();
  f_bossFigure->SetCameraRotation({12, 0, 0});
  bossDisplay().SetTexture(f_bossFigure->GetTexture(), "texture_boss");
}

void RankingBattle::ShowBossGp() {
  bossDisplay().SetText(FormatText("{0:#,0}/{1:#,0}", f_bossGpNow, f_bossGpMax), "text_boss_gp");
  // Without the test, rivals with no GP at all would lead to a division by zero. The casts keep
  // the fraction that whole numbers would drop.
  bossDisplay().SetSliderValue(f_bossGpMax < 1 ? 0 : static_cast<float>(f_bossGpNow) / static_cast<float>(f_bossGpMax), "slider");
}

/// Who leads them. Empty when nobody does.
std::string RankingBattle::GetBossTexture() const {
  const StageInfo* stage = FindStage(INDEX_BOSS);
  const CharacterInfo* captain = stage == nullptr ? nullptr : stage->enemyTeamInfo->captainInfo;
  return captain == nullptr || captain->figureInfo == nullptr
             ? std::string()
             : captain->figureInfo->GetThumbnailTextureName(Define::TextureSize::X512);
}

void RankingBattle::OnOpen(int32_t groupNo) {
  EventBoard::OnOpen(groupNo);
  // The studio is added at the first opening of group 0 and not again, even if that group opens
  // once more.
  if (groupNo != 0 || f_studioSprite != nullptr) return;
  f_studioSprite = graphic()->AddSprite(this);
  f_studioSprite->SetData(GetLayoutName(STUDIO, f_ranking->info->commonStudio));
}

void RankingBattle::UpdateBoard() {
  RankingEntity& entity = *f_rankingEntity;
  for (int32_t i = 0; i < RankingInfo::STAGE_NUM; ++i) board().InvalidateButton(f_receiveDateFlag, Numbered(BUTTON_BATTLE, i));
  // At most one of the two labels is shown, and neither while f_receiveDateFlag is set.
  const bool present = !f_receiveDateFlag && LeagueProgress::IsBossPresent(entity);
  board().SetShown(present, "label_boss");
  board().SetShown(!present && !f_receiveDateFlag, "label_holes");
  bossDisplay().SetText(LeagueProgress::GetBossTimeText(*f_ranking), "text_limit_time");
  for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i)
    board().SetShown(entity.GetCollection(i, true) > 0, Numbered("texture_item_", i));
  const bool againstPlayer = Work().localSaveData->config.playAgainstPlayer;
  board().SetShown(IsPlayStyleFree(), PLAY_STYLE);
  board().SetShown(againstPlayer, {"base_Interpersonal", PLAY_STYLE});
  board().SetShown(!againstPlayer, {"base_no_Interpersonal", PLAY_STYLE});
  // Two hints take turns.
  const char* hint =
      Work().GetUnixTime() / HINT_SECONDS % 2 == 0 ? "RANKING_BATTLE_GUIDE_BALOON_1" : "RANKING_BATTLE_GUIDE_BALOON_2";
  // A free call not yet used goes before both hints. Otherwise they change every HINT_SECONDS:
  // times 0 to 2 give the first, 3 to 5 the second.
  if (!LeagueProgress::IsFreeCallUsed(entity)) hint = "RANKING_BATTLE_GUIDE_BALOON_FREE";
  board().SetText(Data::GetText(hint, true), {"text_message", "label_holes"});
}

void RankingBattle::OnUpdate() {
  EventBoard::OnUpdate();
  if (IsBusy()) return;
  if (f_bossGpNow < f_bossGp) {
    // An eighth and 1 more per update fills the gauge in at most eight steps and still moves it
    // when f_bossGp is below 8. With 800 it goes 101, 202 and so on to 707, and then stops at 800.
    f_bossGpNow = std::min(f_bossGpNow + f_bossGp / 8 + 1, f_bossGp);
    ShowBossGp();
  }
  // They leave in front of the player, not behind a shop or a story.
  RankingEntity& entity = *f_rankingEntity;
  // A time left of 0 still counts as being there; only a negative one sends them off. While the
  // menu can't be touched or a story plays, the test is simply repeated at the next update.
  if (f_receiveDateFlag || !LeagueProgress::IsBossPresent(entity) || LeagueProgress::GetBossTimeLeft(entity) >= 0 ||
      !CanMenuTouch() || Screens().storyPlayer != nullptr)
    return;
  // The entity has to change before ShowBoss, which chooses the music and redraws the rivals from
  // it.
  entity.bossBattleOccurredDate = 0;
  SaveRanking();
  ShowBoss(false);
}

int32_t RankingBattle::TakeScene() {
  const RankingInfo& info = *f_ranking->info;
  // Having won maxBossLevels times counts the same here as f_receiveDateFlag.
  return EventBoard::TakeScene(*f_rankingEntity, info, f_receiveDateFlag || f_rankingEntity->bossWonCount >= info.maxBossLevels);
}

void RankingBattle::OnTold() {
  // This way returns without SetControl(true), because ShowBoss needs the control withheld for its
  // effect. CallBoss gives it back itself if there is no stage for the rivals.
  if (!f_receiveDateFlag && !LeagueProgress::IsBossPresent(*f_rankingEntity) &&
      LeagueProgress::HoldsCollections(*f_rankingEntity))
    return CallBoss(BossCall::Collected);
  SetControl(true);
  // Where the play style is free, the dialog opens unasked until the configuration says that it
  // has been confirmed.
  if (IsPlayStyleFree() && !Work().localSaveData->config.playStyleConfirmed) OpenPlayStyleDialog();
}

// What the player does

bool RankingBattle::IsPlayStyleFree() const {
  return !f_receiveDateFlag && f_ranking->info->versusType == Define::RankingVersusType::VsHumanSelect;
}

void RankingBattle::OpenPlayStyleDialog() {
  SetControl(false);
  f_playStyleSelectDialog = CreateChildMenu(AddTask(MakeTask<PlayStyleSelectDialog>()), CHILD_MENU_PLAY_SELECT);
}

const StageInfo* RankingBattle::FindStage(int32_t index) const {
  // The rivals' stage isn't among stageIDs. One without an enemy team counts as none, so callers
  // need to test only the stage before they read enemyTeamInfo.
  if (index == INDEX_BOSS) {
    const StageInfo* stage = Data::GetRankingBossStageInfo();
    return stage == nullptr || stage->enemyTeamInfo == nullptr ? nullptr : stage;
  }
  // Indices 0 to 2 read stageIDs. A negative index, or one past INDEX_BOSS, finds nothing instead
  // of reading outside the array.
  return index < 0 || index > INDEX_BOSS
             ? nullptr
             : Data::GetStageInfo(f_ranking->info->stageIDs[static_cast<size_t>(index)], Define::DifficultyLevel::Lv1);
}

void RankingBattle::OpenStage(int32_t index) {
  const StageInfo* stage = FindStage(index);
  if (stage == nullptr || f_receiveDateFlag) return SetControl(true);
  // Remembered so that OnReturned can open the same stage again.
  Choices().rankingSelectbattle = index;
  OpenDetail(MakeTask<RankingStageDetail>(f_ranking, *stage, GetTicketPosition()));
}

/// Rivals who have left meanwhile are seen to leave.
void RankingBattle::OnReturned(int32_t) {
  // The limit is the one of OnUpdate: with a time left of 0 the player still gets back to the
  // rivals' stage.
  const bool gone = Choices().rankingSelectbattle == INDEX_BOSS &&
                    (!LeagueProgress::IsBossPresent(*f_rankingEntity) || LeagueProgress::GetBossTimeLeft(*f_rankingEntity) < 0);
  gone ? TellNext() : OpenStage(Choices().rankingSelectbattle);
}

void RankingBattle::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  EventBoard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // The base has seen the press by now. The board's own buttons do nothing while a child menu is
  // open, so no second dialog is laid over the first.
  if (GetNumChildMenus() > 0 || f_receiveDateFlag) return;
  if (buttonName == CENTER) return OnCenter();
  if (buttonName == PLAY_STYLE) return OpenPlayStyleDialog();
  // "button_battle_2" opens stage 2. An ending that is no number becomes -1, for which FindStage
  // has no stage.
  if (buttonName.starts_with(BUTTON_BATTLE))
    OpenStage(engine::ParseNumber<int32_t>(buttonName.substr(BUTTON_BATTLE.size())).value_or(-1));
}

void RankingBattle::OnCenter() {
  // Rivals who are there are met. Otherwise the free call is offered, and the shop is asked only
  // once that has been used.
  if (LeagueProgress::IsBossPresent(*f_rankingEntity)) return OpenStage(INDEX_BOSS);
  SetControl(false);
  if (LeagueProgress::IsFreeCallUsed(*f_rankingEntity)) return ConnectShopItemGet();
  f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(BossText("RANKING_BATTLE_CALL_BOSS_NOW_FREE"))), CHILD_MENU_BOSS);
}

/// A question about the rivals.
std::string RankingBattle::BossText(std::string_view textID) const {
  // Needs a stage for the rivals. SetBoss hides the centre button when there is none, which keeps
  // the questions from being asked then.
  return "<title>" + FindStage(INDEX_BOSS)->enemyTeamInfo->name + "</title><message>" + Data::GetText(textID, true) +
         "</message>";
}

void RankingBattle::CallBoss(BossCall call) {
  const StageInfo* stage = FindStage(INDEX_BOSS);
  if (stage == nullptr) return SetControl(true);
  // Changed and saved before ShowBoss, since the gauge and the music there are read from the
  // entity.
  LeagueProgress::OccurreBossBattle(*f_rankingEntity, call, *stage, Work().GetUnixTime());
  SaveRanking();
  ShowBoss(true);
}

void RankingBattle::ConnectShopItemGet() {
  const engine::Own<ShopItemGet> request = Network::MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER);
  // The callback holds the request itself, because it reads the response out of it. A failed
  // connection and a shop without such an item end alike, with control given back and no dialog.
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this, request](bool success, ErrorType, int32_t) {
                  const auto call = request->response.FirstOf(Define::ShopItemCategory::RankingBossCall);
                  if (!success || call == nullptr) return SetControl(true);
                  f_shopItem = call;
                  f_coinSelectDialog =
                      CreateChildMenu(AddTask(MakeTask<CoinSelectDialog>(BossText("RANKING_BATTLE_CALL_BOSS_NOW"), *call)),
                                      CHILD_MENU_COIN_SELECT_DIALOG);
                }));
}

void RankingBattle::ConnectRankingBossCall(Define::MoneyType moneyType) {
  // The exchange empties f_shopItem while handing it over, so an item fetched once goes into one
  // request; another call has to pass through ConnectShopItemGet again.
  ConnectServer(Network::MakeRequest<RankingBossCall>(std::exchange(f_shopItem, nullptr), f_ranking->ID, *FindStage(INDEX_BOSS), moneyType),
                CallbackMethodConnectEnded::Once(this, [this](bool success, ErrorType errorType, int32_t) {
                  if (success) return ShowBoss(true);
                  SetControl(true);
                  // Control is back before the shop is called, and the shop comes only for errors
                  // that IsForShop accepts and while there is a header.
                  if (Network::IsForShop(errorType) && Work().header != nullptr) Work().header->CallRealMoneyShop(true);
                }));
}

void RankingBattle::ShowBoss(bool comes) {
  if (Header* header = Work().header) header->Update();
  SetBoss();
  SetControl(false);
  ShowBoard(false);
  HideBars();
  SOUND::BGM().PLAY(music(), 2, true);
  const RankingInfo& info = *f_ranking->info;
  // Only an arrival has a burst; a departure passes an empty name.
  const std::string burst = comes ? GetLayoutName("effect_multi_burst_item_", info.commonItem) : std::string();
  constexpr int32_t SOUNDS[]{+Define::SE::AreaOpenThunder, +Define::SE::Specialmove, +Define::SE::PointOut, +Define::SE::Cheer};
  // The number given to the effect decides what follows it in OnChildMenuExited: the board's own
  // animation after an arrival, OnTold after a departure.
  CreateChildMenu(AddTask(MakeTask<EventTelopEffect>(GetLayoutName("effect_multi_display_boss_", info.commonAppear),
                                                     comes ? "boss_enter" : "boss_exit", GetBossTexture(), SOUNDS, -1, burst)),
                  comes ? CHILD_MENU_BOSS_ENTER : CHILD_MENU_BOSS_EXIT);
}

// A confirmed free call and a chosen kind of money return before the base is told, as both lead
// straight on to the next step. Any other exit reaches EventBoard first and then whatever the
// board adds.
void RankingBattle::OnChildMenuExited(int32_t childMenuNo) {
  // The season may have ended over the question.
  if (childMenuNo == CHILD_MENU_BOSS && f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes && f_ranking->IsOpening())
    return CallBoss(BossCall::Free);
  if (childMenuNo == CHILD_MENU_COIN_SELECT_DIALOG) {
    const Define::MoneyType money = f_coinSelectDialog->GetSelectedMoney();
    if (money != Define::MoneyType::None) return ConnectRankingBossCall(money);
  }
  if (childMenuNo == CHILD_MENU_PLAY_SELECT) f_playStyleSelectDialog->SaveAnswer();
  EventBoard::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_BOSS_ENTER) PlayAnimation("boss_enter", 0);
  // All glasses may have been found meanwhile.
  if (childMenuNo == CHILD_MENU_BOSS_EXIT) OnTold();
}

}  // namespace Orvane
