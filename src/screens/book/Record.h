/*
 * Declares a screen with three pages whose lists are built once and then read by place, so that a
 * row's index leads both to what is drawn on it and to the dialog it opens.
 */
#pragma once

#include "screens/book/RecordDialogs.h"
#include "ui/SubScreen.h"

#include <string>
#include <vector>

namespace Orvane {

struct RecordInfo;
struct StageInfo;

/// The book of records: what was counted since the first day, and the events that the player has seen, with their stories.
class Record final : public SubScreen {
 public:
  // The values index the table of pages and the row counts in Record.cpp, so a new page needs an
  // entry at the same place in both; Num is the number of pages.
  enum class Mode : int32_t { Total, League, Event, Num };

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_RANKING_BATTLE = 1000, CHILD_EVENT_BATTLE = 1001 };
  struct RecordData {
    const RecordInfo* recordInfo = nullptr;
    std::string description;
  };

  void FindRankings();
  void FindScoreAttacks();
  void FindEvents();
  void ChangePage(Mode mode);
  void ShowRecord(MenuSprite& row, size_t index) const;

  Mode f_mode = Mode::Total;
  std::vector<RecordData> f_recordDataList;
  // Rankings first, then score attacks.
  std::vector<RankingBattleRecordData> f_rankingBattleDataList;
  std::vector<EventRecordData> f_eventDataList;
  // Taken from RecordTexts in OnAwake, drawn in OnMenuSpriteSet.
  engine::EnumArray<Define::Rarity, int32_t> f_numByRarity;
  engine::EnumArray<Define::FieldPosition, int32_t> f_numByPosition;
  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane
