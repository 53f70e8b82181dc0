#pragma once

#include "backend/requests/InformationRequests.h"
#include "ui/WebViewMenu.h"

namespace Orvane {

/// The game's news: a list with pictures, a page for each piece, and the page of the site with all of them. The player says
/// here whether it opens by itself. It also shows just one page: the site's from the title, or a banner's.
class Information final : public WebViewMenu {
 public:
  /// `First`: it has opened by itself.
  enum class Mode : int32_t { Normal, First };
  enum class Type : int32_t { Home, Title, HomeBanner };

  /// `keyName`: the news that a banner leads to.
  explicit Information(Mode mode = Mode::Normal, Type type = Type::Home, std::string keyName = {});
  /// Once after each start of the game, unless the player does not want it.
  static bool IsWanted();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  using InformationGet = Network::Connector::InformationGet;
  using InformationDetailURLGet = Network::Connector::InformationDetailURLGet;
  enum class Page : int32_t { Top, Information, ShowMore };

  static constexpr int32_t BANNER_NUM = 5, BANNER_MAX = 30;
  /// So far the list is pulled down to be read anew.
  static constexpr float PAGE_UPDATE_SCROLL_VALUE = -100;

  void Fetch(bool forceUpdated);
  void FetchTopURL(bool forceUpdated);
  void Update();
  void OpenDetail(engine::Own<InformationDetailURLGet> request);
  void ShowTop();
  void Leave();

  void OnPageLoaded() override;
  bool HasWayBack() const override { return f_type == Type::Home ? f_page != Page::Top : HasHistory(); }
  void GoBack() override;

  const Mode f_mode;
  const Type f_type;
  const std::string f_keyName;
  Page f_page = Page::Top;
  InformationGet::Informations f_informationList;
  std::string f_informationTopURL;
  /// That the reader had followed when he asked for more.
  int32_t f_linksBeforeMore = 0;
  bool f_pageUpdate = false;
};

}  // namespace Orvane
