#pragma once

#include "screens/home/Home.h"
#include "screens/team/CharacterList.h"
#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

class TeamEntity;

/// The pages about a character that open in front of home, one at a time: who he is, and where he grows. Each leads to the
/// others. Whoever has begun with the profile comes back to it from all of them.
class DioramaTeamEditMenu final : public SubScreen {
 public:
  enum class Menu : int32_t { Profile, Parameter, Strengthening, Evolution, Kizuna, Skill, SpecialMove, LimitBreak };

  /// The player leafs through the members of that team. Without one, or for somebody else, it is the shelf.
  DioramaTeamEditMenu(const TeamEntity* team, int32_t characterID, Menu menu);

  /// Home's ways to him.
  static Menu MenuOf(Home::Function function);
  /// After the page that is there.
  void ChangePage(Menu menu, int32_t characterID);
  /// Whoever was shown last, once a page has closed.
  int32_t GetCharacterID() const { return f_characterID; }

  using SubScreen::Close;
  /// With its page.
  void Close(int32_t groupNo, int32_t delayTime = 0, bool forced = true) override;
  using SubScreen::IsOpened;
  bool IsOpened() const override { return f_page != nullptr && f_page->IsOpened(); }
  bool IsBusy() const override { return f_page == nullptr || f_page->IsBusy(); }

  void OnAwake() override;
  void OnBackKey() override {}
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_PROFILE = 1, CHILD_MENU_STRENGTHEN = 2, CHILD_MENU_RANKUP = 3, CHILD_MENU_KIZUNA = 4 };

  bool IsExistList(int32_t characterID) const;
  void OpenPage(Menu menu);
  /// Whom the player has leafed to.
  int32_t GetCharacterIDOfPage(int32_t childMenuNo) const;

  int32_t f_teamNo = -1;
  CharacterSortInfoList f_characterSortInfoList;
  int32_t f_characterID;
  const Menu f_menu;
  /// Follows the page that closes.
  std::optional<Menu> f_nextMenu;
  bool f_leaving = false;
  engine::Ref<SubScreen> f_page;
};

}  // namespace Orvane
