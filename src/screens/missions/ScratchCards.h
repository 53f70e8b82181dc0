#pragma once

#include "backend/requests/MissionClear.h"
#include "player/records/MissionChecker.h"
#include "ui/SubScreen.h"
#include "ui/Swipe.h"

#include <array>
#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace Orvane {

class MissionSheetEntity;

/// Cards with nine missions each. What the player has done since the last visit is scratched open, one field after the other,
/// and a full card gives something more. Then the player leafs through the cards and reads what is left to do.
class ScratchCards : public SubScreen {
 public:
  using Prizes = std::vector<Network::Connector::MissionSheetClear::Prize>;
  static constexpr size_t FIELD_NUM = MissionChecker::SHEET_MISSION_NUM;

  ScratchCards();
  ~ScratchCards() override;

  /// Neither claims nor moves, and nothing lies over it.
  bool IsResting() const { return f_resting && GetNumChildMenus() == 0 && CanMenuTouch(); }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 protected:
  struct Card {
    int32_t ID = 0;
    std::string name, layout;
    /// For all nine.
    const DataInfo::Item* item = nullptr;
    int64_t closeUnixTime = 0;
    std::string closeTimeText;
    MissionChecker::SheetMissions missions{};
    std::shared_ptr<MissionSheetEntity> progress;
    engine::Ref<MenuSprite> sprite;
    /// The player has seen what the full card gave.
    bool stamped = false;

    bool IsFull() const;
  };

  /// The cards are there. What was earned comes next.
  virtual void OnShown() { Claim(); }
  void Claim();
  virtual std::vector<Card> FindCards() const = 0;
  virtual engine::Own<Network::Connector::MissionSheetClear> MakeRequest(Prizes prizes) const = 0;
  virtual std::string GetHeaderText() const = 0;
  /// Nothing is shown any more: the player has the screen.
  virtual void OnRested() {}
  /// Null when the player has put the last one away.
  virtual void OnMissionChosen(const MissionInfo* mission) {}
  virtual void OnLastCardFilled() {}

  const std::vector<Card>& cards() const { return f_cards; }
  void OpenCenterButton(std::string_view label);
  void HideDetail();

 private:
  enum : int32_t { CHILD_MENU_ITEM_DIALOG = 100, CHILD_MENU_COMPLETE = 101 };
  struct Field {
    size_t card, place;
    bool operator==(const Field&) const = default;
  };

  void SetUpCard(Card& card);
  void UpdateCard(const Card& card);
  void PlaceCards(int32_t time);
  void ShowDetail(size_t place);

  /// The next thing that the player has earned, wherever it is.
  void ShowNext();
  void Scratch(size_t place);
  void Fill();
  void Skip();
  void OpenItemDialog(std::vector<DataInfo::Item> items, int32_t childMenuNo);
  void Rest();
  void Turn(int32_t step);

  std::vector<Card> f_cards;
  size_t f_page = 0;
  /// Earned, and not shown yet.
  std::deque<Field> f_earned;
  bool f_resting = false;
  std::optional<size_t> f_chosen;
  Swipe f_swipe;
  engine::Ref<MenuSprite> f_detail;
  engine::Own<Network::Connector::MissionSheetClear> f_request;
};

}  // namespace Orvane
