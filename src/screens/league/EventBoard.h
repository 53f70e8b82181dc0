#pragma once

#include "player/Ranking.h"
#include "screens/league/EventTelopEffect.h"
#include "screens/map/MatchScreen.h"
#include "script/tutorial/Tutorials.h"

#include <memory>
#include <optional>

namespace Orvane {

class MatchDetail;
class RankingEntity;

namespace Network::Connector {
class RankingReadyUp;
class RankingRewardSend;
}

/// The board of an event in which players are ranked. How the player stands is asked first, and with it comes which teams there
/// are to meet. It tells what has happened since the last visit, leads to the lists, the event's shop and its matches, and hands
/// out the reward when the season is over.
class EventBoard : public MatchScreen {
 public:
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_GAME = 1;

  const Ranking* ranking() const { return f_ranking.get(); }
  /// Until when points count, or rewards wait.
  static void ShowPeriod(MenuSprite& sprite, const Ranking& ranking);
  /// The event's stall over the screen, or a word that there is none today.
  static void CallShop(Menu& screen, int32_t childMenuNo, const RankingInfo& ranking, engine::Delegate<void()> closed = {},
                       int32_t pageNo = 0);
  /// The player has to wait, or something lies in front of the board.
  bool IsBusy() const override { return !IsOpened() || f_waits || GetNumChildMenus() > 0; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 protected:
  enum : int32_t {
    CHILD_MENU_RANKING = 0, CHILD_MENU_STAGEDETAIL = 1, CHILD_MENU_REWARD_LIST = 2, CHILD_MENU_REWARD = 6, CHILD_MENU_BOOST = 99,
    CHILD_MENU_NO_SHOP = 94, CHILD_MENU_TELOP = 95, CHILD_MENU_REWARD_GET_DIALOG = 96, CHILD_MENU_OWN = 200
  };

  static constexpr int32_t GROUP_DISPLAYS = 1;

  /// `costsTickets`: a strip above the board counts them, and the event's coins.
  EventBoard(std::string_view layout, std::string_view background, bool costsTickets);
  ~EventBoard() override;

  // Each event's own
  virtual engine::Own<Network::Connector::RankingReadyUp> MakeReadyUp() = 0;
  /// The one in which the player takes part. Null when the event is not open.
  virtual std::shared_ptr<Ranking> FindRanking() = 0;
  /// Begins to load the next tables of teams, from step 0. False when all are there.
  virtual bool LoadTeams(int32_t step) = 0;
  /// All but its banner and its times.
  virtual void SetBoard() = 0;
  /// In each second.
  virtual void UpdateBoard() {}
  /// The scene that is due, or -1. A season begins and ends with one, once each.
  virtual int32_t TakeScene() = 0;
  /// The player has been told everything.
  virtual void OnTold() { SetControl(true); }
  /// As soon as the curtain is up.
  void TellNext();
  /// The player is back from the team, to which the way led from a match.
  virtual void OnReturned(int32_t stageID) = 0;
  /// What new players are told there.
  virtual TUTORIAL::TYPE lesson() const { return TUTORIAL::TYPE::RANKING; }
  virtual Define::BGM music() const { return Define::BGM::RankingTop; }
  /// -1 for those of all events.
  virtual int32_t soundSetID() const;
  virtual engine::Own<SubScreen> MakeRanking();
  virtual engine::Own<SubScreen> MakeRewards();

  /// The layouts that an event may have to itself: its own, or the common one.
  std::string GetLayoutName(std::string_view layout, bool common) const;
  /// What hangs on the board: the event's banner, and what else it shows.
  virtual std::vector<std::string> GetDisplays() const;

  MenuSprite& board() const { return *f_board; }
  void UpdateTime();
  virtual void SetControl(bool enabled);
  /// With all that lies on it.
  virtual void ShowBoard(bool shown);
  void Rest() override { SetControl(false); }
  /// From where tickets fly.
  engine::Vector3 GetTicketPosition() const;
  void OpenDetail(const engine::Own<MatchDetail>& detail);
  void OpenList(const engine::Own<Menu>& list, int32_t childMenuNo);
  /// Where the player stands may have changed.
  void ConnectRankingReadyUp();
  void SaveRanking();
  /// `over`: nothing more can be won. `Entity` keeps which scenes have been seen. The first one comes after the event's name.
  template <class Entity, class Info>
  int32_t TakeScene(Entity& entity, const Info& info, bool over) {
    using Flag = typename Entity::FlagType;
    const bool begun = entity.IsFlagEnabled(Flag::FirstMoviePlayed);
    if (!begun ? f_receiveDateFlag : !over || entity.IsFlagEnabled(Flag::FinishMoviePlayed)) return -1;
    entity.EnableFlag(begun ? Flag::FinishMoviePlayed : Flag::FirstMoviePlayed);
    SaveRanking();
    if (!begun) f_telop = MakeTask<EventTelopEffect>(info.ID, info.appearSECueIDs, info.appearJingleCueID);
    return begun ? info.scriptIdOfEventFinished : info.scriptIdOfEventStart;
  }

  std::shared_ptr<Ranking> f_ranking;
  /// The player's part in it. Whoever has none yet has all tickets.
  std::shared_ptr<RankingEntity> f_rankingEntity;
  engine::Own<Network::Connector::RankingReadyUp> f_rankingReadyUp;
  /// The season is over; rewards can be received.
  bool f_receiveDateFlag = false;

 private:
  // Loading
  void Take();
  void Return();
  void Prepare();

  void HangDisplays();
  void SetHeader();
  void ShowEvent();
  void UpdateTickets();
  /// What the player has not been told yet, one after the other.
  void ShowNext();
  void PlayScene(int32_t scene);
  void EndScene();
  /// For the place, once the season is over.
  bool IsRewardWaiting() const;
  void ConnectRankingRewardSend();

  const std::string f_layout, f_background;
  const bool f_costsTickets;
  engine::Ref<MenuSprite> f_board, f_header;
  engine::Ref<MatchDetail> f_detail;
  engine::Own<Network::Connector::RankingRewardSend> f_rankingRewardSend;
  /// Due before the scene that begins the season.
  engine::Own<EventTelopEffect> f_telop;
  int32_t f_sceneAfterTelop = -1;
  /// Taken before the curtain has risen.
  std::optional<int32_t> f_firstScene;
  int32_t f_loadStep = 0;
  bool f_set = false, f_ready = false;
  /// For the curtain, before the player is told anything.
  bool f_waits = false;
  int64_t f_shownTime = -1;
};

}  // namespace Orvane
