#pragma once

#include "player/ShopListing.h"
#include "rules/LeagueProgress.h"
#include "screens/league/EventBoard.h"

namespace Orvane {

class CoinSelectDialog;
class FigureTexturer;
class Sprite;
class PlayStyleSelectDialog;
class YesNoDialog;

/// The board of a league: its three matches, and its rivals, who come and go.
class RankingBattle final : public EventBoard {
 public:
  /// Values of `Choices().rankingSelectbattle`.
  enum : int32_t { INDEX_LV1, INDEX_LV2, INDEX_LV3, INDEX_BOSS, INDEX_NUM };

  explicit RankingBattle(int32_t rankingID);

  void OnAwake() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t {
    CHILD_MENU_BOSS = CHILD_MENU_OWN, CHILD_MENU_COIN_SELECT_DIALOG, CHILD_MENU_BOSS_ENTER, CHILD_MENU_BOSS_EXIT,
    CHILD_MENU_PLAY_SELECT
  };

  engine::Own<Network::Connector::RankingReadyUp> MakeReadyUp() override;
  std::shared_ptr<Ranking> FindRanking() override { return Ranking::Find(f_receiveID); }
  bool LoadTeams(int32_t step) override;
  int32_t TakeScene() override;
  Define::BGM music() const override;

  // The board
  std::vector<std::string> GetDisplays() const override;
  MenuSprite& bossDisplay() const { return *GetMenuSprites(GROUP_DISPLAYS)[1]; }
  void SetBoard() override;
  void SetBoss();
  void ShowBossGp();
  void UpdateBoard() override;
  void OnTold() override;
  void OnReturned(int32_t stageID) override;

  // What the player does
  /// Some leagues let the player choose whom to meet.
  bool IsPlayStyleFree() const;
  void OpenPlayStyleDialog();
  const StageInfo* FindStage(int32_t index) const;
  void OpenStage(int32_t index);
  /// The rivals, or the way to call them.
  void OnCenter();
  std::string BossText(std::string_view textID) const;
  void CallBoss(LeagueProgress::BossCall call);
  void ConnectShopItemGet();
  void ConnectRankingBossCall(Define::MoneyType moneyType);
  /// Over the whole screen.
  void ShowBoss(bool comes);
  std::string GetBossTexture() const;

  const int32_t f_receiveID;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  engine::Ref<CoinSelectDialog> f_coinSelectDialog;
  engine::Ref<PlayStyleSelectDialog> f_playStyleSelectDialog;
  /// What calls the rivals for coins.
  std::shared_ptr<ShopListing::ShopItem> f_shopItem;
  /// Who leads the rivals, in the light that the event has for him.
  engine::Ref<FigureTexturer> f_bossFigure;
  engine::Ref<Sprite> f_studioSprite;
  // What the rivals have left. The gauge rises to it.
  int32_t f_bossGp = 0, f_bossGpNow = 0, f_bossGpMax = 0;
};

}  // namespace Orvane
