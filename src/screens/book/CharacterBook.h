#pragma once

#include "graphics/PartAddress.h"
#include "screens/team/CharacterList.h"
#include "screens/team/TeamSort.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

/// All characters there are, on cards: those whom the player has met in colour, the others as shadows. A touch tells more.
class CharacterBook final : public SubScreen {
 public:
  /// Everybody, or one story's people; the last are guests of events.
  enum class BookPage : int32_t { All, Varo, Tovik, Renwal, Event, Num };
  static constexpr int32_t BOOK_SHELF_NUM = 5, SCROLL_ITEM_MAX = 7;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnDestroy() override;
  void OnBackKey() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_PROFILE, CHILD_MENU_SORT };

  /// A picture on a card, which comes once it is loaded.
  struct Picture {
    engine::Ref<MenuSprite> row;
    PartAddress part;
    std::string texture;
    bool shown = false;
  };

  static std::vector<CharacterInfo*> FindCharacters(BookPage page);
  bool IsFiltering() const;
  void ResetCriteria();
  void ChangePage(BookPage page);
  void UpdateList();
  void OpenBars();
  void ShowCard(MenuSprite& row, std::string_view card, const CharacterInfo& info);
  void LoadPicture(MenuSprite& row, const PartAddress& part, const std::string& texture);

  engine::Ref<MenuSprite> f_shelf, f_filterButton;
  BookPage f_page = BookPage::All;
  std::array<float, static_cast<size_t>(BookPage::Num)> f_scrollValues{};
  /// Counts for the book alone, while it is open.
  CharacterCriteria f_criteria;
  CharacterSortInfoList f_characters;
  std::vector<Picture> f_pictures;
  /// Whoever scrolls back finds the last ones that have left.
  std::vector<std::string> f_leftPictures;
};

}  // namespace Orvane
