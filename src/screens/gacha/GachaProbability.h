#pragma once

#include "screens/gacha/GachaLineup.h"
#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

/// What a gacha can give, and how likely: a page with the rate of each rarity, and a list of everything.
class GachaProbability final : public FrontSubScreen {
 public:
  explicit GachaProbability(const GachaLineup& gachaLineup) : f_gachaLineup(gachaLineup) {}

  void OnAwake() override;
  void OnBackKey() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnUpdate() override;
  using FrontSubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  using FrontSubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  /// The face of whoever comes more often than usual.
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  using LineupInfo = GachaLineup::LineupInfo;
  enum : int32_t { SPRITE_BASE, SPRITE_OVERVIEW };
  static constexpr int32_t CHILD_MENU_DETAIL = 0;
  static constexpr int32_t SCROLL_ITEM_NUM = 12;
  /// A line of the list: a thing, or the head of a category before its first one.
  struct Row {
    const LineupInfo* lineupInfo = nullptr;
    Define::Category category{};
    bool head = false;
  };

  void CreateRows();
  void SetGuaranteed();
  /// The rate in a draw that is sure to bring a rarity; nothing where it cannot bring this one.
  std::optional<float> GuaranteedRate(const LineupInfo& info) const;
  void FillOverview();
  void ShowDetails(Define::Category category);
  void ShowOverview();

  const GachaLineup f_gachaLineup;
  MenuSprites f_menuSprites, f_rows;
  std::vector<Row> f_scrollItems;
  /// The rarity that is certain; -1 without.
  int32_t f_optionParam = -1;
  /// A better rarity than the certain one may come in its place.
  bool f_isOver = false;
  float f_total = 0;
  bool f_details = false;
  /// Where the player was among the ranks.
  float f_overviewScroll = 0;
  int32_t f_blinkTime = 0;
};

}  // namespace Orvane
