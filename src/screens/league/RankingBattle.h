#pragma once

#include "player/Ranking.h"
#include "player/ShopListing.h"
#include "screens/league/LeagueProgress.h"
#include "ui/SubScreen.h"

#include <array>
#include <memory>

namespace Orvane {

class CoinSelectDialog;
class RankingStageDetail;
class YesNoDialog;
struct PartAddress;

namespace Network::Connector {
class RankingReadyUp;
class RankingRewardSend;
}

/// The board of a league: its three matches and its rivals, the player's tickets, points and place. When the season is over it
/// hands out the reward.
class RankingBattle final : public SubScreen {
 public:
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_GAME = 1;
  /// Of `Work().rankingSelectbattle`.
  enum : int32_t { INDEX_LV1, INDEX_LV2, INDEX_LV3, INDEX_BOSS, INDEX_NUM };

  /// Any other one that is open takes the place of a league that is not.
  explicit RankingBattle(int32_t rankingID);
  ~RankingBattle() override;

  const Ranking* ranking() const { return f_ranking.get(); }
  /// The player has to wait, or something lies in front of the board.
  bool IsBusy() const override { return !IsOpened() || f_waits || GetNumChildMenus() > 0; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : size_t { SPRITE_RANKING_BASE, SPRITE_RANKING_HEADER, SPRITE_RANKING_BACKGROUND };
  enum : int32_t {
    CHILD_MENU_RANKING = 0, CHILD_MENU_STAGEDETAIL = 1, CHILD_MENU_REWARD_LIST = 2, CHILD_MENU_REWARD = 6, CHILD_MENU_BOSS = 94, CHILD_MENU_OK_DIALOG = 95,
    CHILD_MENU_REWARD_GET_DIALOG = 96, CHILD_MENU_COIN_SELECT_DIALOG = 201
  };

  // Loading
  void ConnectRankingReadyUp();
  void Take();
  void Prepare();
  void Return();

  // The board
  MenuSprite& board() const { return *f_menuSprites[SPRITE_RANKING_BASE]; }
  void SetPicture(MenuSprite& sprite, const std::string& textureName, const PartAddress& part);
  void SetBoard();
  void SetBoss();
  void UpdateTime();
  void UpdateTickets();
  void UpdateBoss();
  void OpenBars();
  void SetControl(bool enabled);
  /// What the player has not been told yet, one after the other.
  void ShowNext();
  /// A season begins and ends with a scene, once each. -1 when none is due.
  int32_t TakeScene();

  // What the player does
  const StageInfo* FindStage(int32_t index) const;
  void OpenStage(int32_t index);
  void OnCenter();
  std::string BossText(std::string_view textID) const;
  void CallBoss(LeagueProgress::BossCall call);
  void ConnectShopItemGet();
  void ConnectRankingBossCall(Define::MoneyType moneyType);
  void ShowBoss();
  void SaveRanking();
  void ConnectRankingRewardSend();

  const int32_t f_receiveID;
  std::shared_ptr<Ranking> f_ranking;
  engine::Own<Network::Connector::RankingReadyUp> f_rankingReadyUp;
  engine::Own<Network::Connector::RankingRewardSend> f_rankingRewardSend;
  MenuSprites f_menuSprites;
  engine::Ref<RankingStageDetail> f_stageDetail;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  engine::Ref<CoinSelectDialog> f_coinSelectDialog;
  /// What calls the rivals for coins.
  std::shared_ptr<ShopListing::ShopItem> f_shopItem;
  bool f_set = false, f_ready = false;
  /// For the curtain, before the player is told anything.
  bool f_waits = false;
  /// The season is over; rewards can be received.
  bool f_receiveDateFlag = false;
  int64_t f_shownTime = -1;
};

}  // namespace Orvane
