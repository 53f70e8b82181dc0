/*
 * Shows pages of the game's site in a web view, each under its own title. The constructor turns a
 * page's number into a template name, the title is set once the sprites are there, and the screen
 * then opens itself. The classes at the end differ only in what they pass on.
 */
#include "screens/news/WebGuides.h"

#include "masterdata/Data.h"
#include "masterdata/Texts.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"

namespace Orvane {

WebGuide::WebGuide(std::string_view name, std::string_view titleID, int32_t contentID, int32_t otherwise)
    : f_name(name), f_titleID(titleID) {
  const auto& pages = Data::GetURLInfoList();
  // The first number that lies within the table and gives a name wins. If neither does, as with a
  // bad `contentID` and the default -1, the name stays empty.
  for (const int32_t ID : {contentID, otherwise})
    if (f_templateName.empty() && ID >= 0 && ID < std::ssize(pages))
      f_templateName = pages[static_cast<size_t>(ID)]->templateName;
}

void WebGuide::OnAwake() {
  WebViewMenu::OnAwake();
  SetName(f_name);
}

void WebGuide::OnMenuSpriteSet() {
  WebViewMenu::OnMenuSpriteSet();
  sprite().SetText(Data::GetText(f_titleID, true), PARTS_NAME_TEXT_TITLE);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::DIALOG_COMMON_CLOSE, sprite(), "button_close");
  Open();
}

void WebGuide::OnOpened(int32_t groupNo) {
  WebViewMenu::OnOpened(groupNo);
  // With no template there is nothing to show, so the screen closes as soon as group 0 has opened.
  if (groupNo == 0 && f_templateName.empty()) Close();
}

Help::Help(Define::URLType page) : WebGuide("Help", "WEBVIEW_TITLE_TEXT_HELP", +page) {}
Comic::Comic(Define::URLType page) : WebGuide("Comic", "WEBVIEW_TITLE_TEXT_COMIC", +page) {}
PlayGuide::PlayGuide(Define::URLType page)
    : WebGuide("PlayGuide", "WEBVIEW_TITLE_TEXT_PLAY_GUIDE", +page, +Define::URLType::PlayGuide) {}
MoneySettlement::MoneySettlement()
    : WebGuide("MoneySettlement", "WEBVIEW_TITLE_TEXT_MONEY_SETTLEMENT", +Define::URLType::MoneySettlement) {}
SpecifiedCommercialTransaction::SpecifiedCommercialTransaction()
    : WebGuide("SpecifiedCommercialTransaction", "WEBVIEW_TITLE_TEXT_SPECIFIED_COMMERCIAL_TRANSACTION",
               +Define::URLType::SpecifiedCommercialTransaction) {}
ScoutCoinProbability::ScoutCoinProbability(Define::URLType page)
    : WebGuide("ScoutCoinProbability", "WEBVIEW_TITLE_TEXT_SCOUT_COIN", +page) {}

}  // namespace Orvane
