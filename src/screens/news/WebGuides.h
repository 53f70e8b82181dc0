#pragma once

#include "ui/WebViewMenu.h"

namespace Orvane {

/// A page of the game's site, with links to others. Pages go by their place in the table of templates.
class WebGuide : public WebViewMenu {
 public:
  void OnAwake() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;

 protected:
  /// `otherwise` is shown when there is no such page.
  WebGuide(std::string_view name, std::string_view titleID, int32_t contentID, int32_t otherwise = -1);
  /// A page that no screen leads to by number.
  WebGuide(std::string_view name, std::string_view titleID, std::string_view templateName) : f_name(name), f_titleID(titleID) {
    f_templateName = templateName;
  }

 private:
  const std::string_view f_name, f_titleID;
};

class Help final : public WebGuide {
 public:
  explicit Help(Define::URLType page = Define::URLType::Help);
};

class Comic final : public WebGuide {
 public:
  explicit Comic(Define::URLType page = Define::URLType::Comic);
};

/// How to play: a page for each screen.
class PlayGuide final : public WebGuide {
 public:
  explicit PlayGuide(Define::URLType page = Define::URLType::PlayGuide);
};

/// For whoever needs help from somebody.
class ContactUs final : public WebGuide {
 public:
  ContactUs() : WebGuide("ContactUs", "WEBVIEW_TITLE_TEXT_CONTACTUS", "contact") {}
};

// What the law wants a shop for real money to say.

class MoneySettlement final : public WebGuide {
 public:
  MoneySettlement();
};

class SpecifiedCommercialTransaction final : public WebGuide {
 public:
  SpecifiedCommercialTransaction();
};

/// Whom a scout brings for one of his coins.
class ScoutCoinProbability final : public WebGuide {
 public:
  explicit ScoutCoinProbability(Define::URLType page);
};

}  // namespace Orvane
