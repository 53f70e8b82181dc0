/*
 * Drives the news list, the play guide and the event notices the way a player would, on a newly
 * started game. The fixture opens a menu, presses buttons by setting their status on the menu's
 * sprites, and steps the world until the network and the screen have settled. Read marks and the
 * news switch are then checked on the sprites, on the badge and again after a reload. The badge is
 * reached through Work(), so the fixture registers it before a test opens anything.
 */
#include "../repository/NewGame.h"
#include "assets/ResourceLoader.h"
#include "framework/Date.h"
#include "player/HomeEntities.h"
#include "player/MailEntities.h"
#include "screens/home/Badge.h"
#include "screens/news/EventInformation.h"
#include "screens/news/Information.h"
#include "screens/news/WebGuides.h"
#include "ui/WebView.h"

using namespace Orvane;
using Network::Connector::InformationGet;

namespace {

class NewsTest : public NewGame {
 protected:
  NewsTest() {
    session.Save();
    Work().badge = session.Add<Badge>();
  }
  template <class T, class... Args>
  engine::Own<T> Open(Args&&... args) {
    const engine::Own<T> menu(session.Add<T>(std::forward<Args>(args)...));
    // EXPECT rather than ASSERT, since a fatal assertion cannot be used in a function that returns
    // a value.
    EXPECT_TRUE(session.StepUntil([&] { return menu->IsOpened(); }));
    Wait();
    return menu;
  }
  /// For the backend, and for what moves on the screen.
  void Wait() {
    // Ends once about 60 steps have passed without a connection, or after 3000 steps at the
    // latest. A connection starts the count over: if step 10 is the last busy one, the loop ends
    // after step 69.
    for (int i = 0, still = 0; i < 3000 && still < 60; ++i, ++still) {
      session.world.Step(1, 1);
      if (session.network->IsConnecting()) still = 0;
    }
  }
  void Press(const Menu& menu, std::string_view button, int32_t groupNo = 0) {
    // Takes the first sprite of the group, so the group must not be empty; for the list that is
    // the top row.
    menu.GetMenuSprites(groupNo).front()->SetButtonStatus(ButtonStatus::Decided, button);
    Wait();
  }
};

}  // namespace

TEST_F(NewsTest, APieceIsNewUntilItsPageWasOpenedAndTheSwitchIsKept) {
  auto list = session.Send<InformationGet>();
  ASSERT_TRUE(list->IsSuccess());
  ASSERT_EQ(list->informationList.size(), 2u) << "the others are not out yet";
  EXPECT_FALSE(list->informationList.front()->read);
  EXPECT_EQ(Work().badge->GetNumNewInformations(), 2);

  const auto news = Open<Information>(Information::Mode::First);
  const auto rows = news->GetMenuSprites(Menu::GROUP_LIST);
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows.front()->GetText("text_title"), list->informationList.front()->title);
  EXPECT_TRUE(rows.front()->IsShown("new"));
  // Opening the list in First mode has used up the wish to show it.
  EXPECT_FALSE(Information::IsWanted()) << "once after a start";

  Press(*news, "button", Menu::GROUP_LIST);
  EXPECT_TRUE(WebView::GetInstance()->IsShown());
  const MenuSprite& window = *news->GetMenuSprites().front();
  // A page hides the list behind it and brings its own two buttons.
  EXPECT_TRUE(window.IsShown("button_back") && window.IsShown("button_showmore") && !window.IsShown("scroll_view"));
  Press(*news, "button_showmore");
  EXPECT_FALSE(window.IsShown("button_showmore"));
  // The way back has two stages: from the further page to the piece, then with the back key from
  // the piece to the list.
  Press(*news, "button_back");
  EXPECT_TRUE(WebView::GetInstance()->IsShown() && window.IsShown("button_showmore")) << "back at the piece";
  news->OnBackKey();
  Wait();
  EXPECT_FALSE(WebView::GetInstance()->IsShown() || window.IsShown("button_back"));
  // The rows fetched at the start are still the ones on screen, so their marks can be read again
  // here. Only the opened piece loses its mark.
  EXPECT_FALSE(rows.front()->IsShown("new"));
  EXPECT_TRUE(rows.back()->IsShown("new"));

  // The switch is kept although a page lies in front.
  Press(*news, "button", Menu::GROUP_LIST);
  Press(*news, "button_check");
  Press(*news, "button_close");
  ASSERT_TRUE(session.StepUntil([&] { return news->IsExited(); }));
  // Loading again shows that both the switch and the read mark were stored, not just held by the
  // menu; the badge falls from 2 to 1.
  session.Load();
  EXPECT_FALSE(session.player.home->informationEnabled);
  EXPECT_EQ(Work().badge->GetNumNewInformations(), 1);
}

TEST_F(NewsTest, AGuideWithoutItsPageShowsTheFirstOne) {
  // Either ID must still bring up the web view, and the guide must close normally afterwards.
  for (const int32_t contentID : {999, 7}) {
    const auto guide = Open<PlayGuide>(Define::URLType(contentID));
    EXPECT_TRUE(WebView::GetInstance()->IsShown());
    Press(*guide, "button_close");
    EXPECT_TRUE(session.StepUntil([&] { return guide->IsExited(); }));
  }
}

TEST_F(NewsTest, AnEventIsToldOnceWhileItIsOn) {
  constexpr int64_t FIRST = 1'599'577'200;
  const int64_t END = Date::StringToUnixTime("9999/12/31 23:59:59");
  Work().SetUnixTime(FIRST);
  // The notice goes by the time it is given, one second before the event starts, and leaves by
  // itself although the clock already stands at FIRST.
  const engine::Own<EventInformation> told(session.Add<EventInformation>(FIRST - 1));
  ASSERT_TRUE(session.StepUntil([&] { return told->IsExited(); })) << "nothing is due";
  ResourceLoader::GetInstance()->LoadRsBinary(EventInformation::FILE_NAME);
  // GetInfoList reads the loaded file, and loading takes several steps, so the queries have to
  // wait for it.
  ASSERT_TRUE(session.StepUntil([] { return !ResourceLoader::GetInstance()->IsLoading(); }));
  EXPECT_EQ(EventInformation::GetInfoList(EventInformation::FILE_NAME, FIRST).size(), 1u);
  EXPECT_TRUE(EventInformation::GetInfoList(EventInformation::FILE_NAME, END).empty());
  const int32_t script = EventInformation::GetInfoList(EventInformation::FILE_NAME, FIRST).front();
  // An entry under the script's ID marks the event as told. The same query at the same time, which
  // gave one script before, now gives none.
  session.player.notificationScriptDictionary.Add(script, std::make_shared<NotificationScriptEntity>(script));
  EXPECT_TRUE(EventInformation::GetInfoList(EventInformation::FILE_NAME, FIRST).empty());
}
