#pragma once

#include "ui/Dialog.h"
#include "ui/InformationBar.h"

namespace Orvane {

/// The ways to unlock something, one in each row: a price, progress towards a goal, or a figure to own. It reports the row
/// that was picked as `Item_1` and on; what that means, and whether it is enough, is up to its owner.
class UnlockDialog : public HeaderDialog {
 public:
  enum class ContentType : int32_t { Point, ChargedGameMoney, FreeGameMoney, Ticket, Gauge, Figure, Fan, Achievement, Num };

  struct MenuContent {
    /// Drawn as available.
    bool enabled = false;
    ContentType contentType{};
    std::string label;
    /// The price, the present count, or the character's ID.
    int32_t cost = 0;
    /// The count to reach.
    int32_t max = -1;
    std::string iconTextureName1, iconTextureName2;
    /// That the figure needs.
    int32_t level = 1;
    /// For the owner.
    std::string text;
  };

  static constexpr int32_t GROUP_ROWS = 10;

  explicit UnlockDialog(std::vector<MenuContent> menuContentList = {});

  void UpdateMenuContent(std::vector<MenuContent> menuContentList);
  /// The row that was pressed last; null before.
  const MenuContent* GetSelectedMenuContent() const;
  void InvalidateMenuContent();
  void EnableMenuContent();
  void DisableMenuContent();
  bool IsButtonDecided() const override { return GetSelectedMenuContent() != nullptr || HeaderDialog::IsButtonDecided(); }

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnChildMenuSpriteSet(int32_t childMenuNo) override;
  void OnClose(int32_t groupNo) override;
  void OnBackKey() override;
  using HeaderDialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  /// A bar above the window tells what to do, as long as it is open. To be said in `OnAwake`; the place in percents of the
  /// way from the middle to the edge.
  void ShowGuide(std::string message, float positionY, InformationBar::Type type = InformationBar::Type::Bright);

 private:
  static constexpr int32_t CHILD_MENU_INFORMATION_BAR = 100;

  void ShowRows();

  std::vector<MenuContent> f_menuContentList;
  engine::Ref<InformationBar> f_informationBar;
  std::string f_guideMessage;
  float f_guidePositionY = 0;
  InformationBar::Type f_guideType{};
};

}  // namespace Orvane
