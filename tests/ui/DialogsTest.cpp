/*
 * Opens dialogs and screens in the world of the menu fixture, presses their buttons and reads the
 * outcome from their sprites, the selected button, the header and the shared work data. Opening,
 * closing and the header's response take steps, so the tests step the world before they look.
 * Presses go to the sprite of whatever was opened last through the fixture, while some tests call
 * a dialog's own handlers directly.
 */
#include "MenuFixture.h"
#include "assets/ResourceLoader.h"
#include "engine/Canvas.h"
#include "graphics/Graphic.h"
#include "player/HomeEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/gacha/GachaDialogs.h"
#include "screens/home/Header.h"
#include "ui/CounterDialogs.h"
#include "ui/DialogLooks.h"
#include "ui/MoneyDialogs.h"
#include "ui/ScreenStack.h"
#include "ui/SubScreen.h"
#include "ui/WebView.h"
#include "ui/WebViewMenu.h"

namespace {

class DialogsTest : public MenuTest {
 protected:
  // Adds the dialog, keeps it alive past its end and steps until it is open. From then on the
  // sprite member is that of this dialog, so a test that still needs an earlier one has to hold on
  // to it first.
  template <class T, class... Args>
  T* Open(Args&&... args) {
    T* dialog = Add<T>(std::forward<Args>(args)...);
    kept.emplace_back(dialog);
    EXPECT_TRUE(StepUntil([dialog] { return dialog->IsOpened(); }));
    sprite = dialog->GetMenuSprites().front();
    return dialog;
  }
  // The home data has to be there before the header is added. The header is also entered in the
  // work data, where others can find it.
  Header* AddHeader() {
    Work().serverSaveData->home = std::make_shared<HomeEntity>();
    Header* header = Add<Header>();
    Work().header = header;
    EXPECT_TRUE(StepUntil([header] { return header->IsLoaded(); }));
    return header;
  }
  // Marks the button as decided on the sprite of the dialog opened last, then gives the dialog
  // twelve steps to respond.
  void Press(std::string_view button) {
    sprite->SetButtonStatus(ButtonStatus::Decided, button);
    for (int i = 0; i < 12; ++i) world.Step(1, 1);
  }
  bool Ends(Dialog* dialog) {
    return StepUntil([dialog] { return dialog->IsExited(); });
  }

  engine::Ref<MenuSprite> sprite;
  /// Their answers are read after their end.
  std::vector<engine::Own<Task>> kept;
};

// Opens itself as soon as its sprite is there, so a test can wait for it like for a dialog.
struct Screen final : FrontSubScreen {
  void OnLoad() override { resourceLoader()->LoadRsPrefab(TestMenu::LAYOUT, this); }
  void OnMenuSpriteSet() override { SetData(TestMenu::LAYOUT), SubScreen::Open(); }
};

/// A press and so many more steps while the button is held.
template <class T>
void Hold(T* dialog, std::string_view button, int steps) {
  dialog->OnButtonDowned(button, 0, 0);
  for (int i = 0; i < steps; ++i) dialog->OnButtonRepeatTouched(button, 0, 0);
}

}  // namespace

TEST(DialogTextTest, TagsTellTitleAndMessage) {
  struct Case {
    std::string_view text, title, message;
  };
  // Without a title tag the old title stays. Without a message tag the whole text is the message,
  // title tag included. Breaks at the edges of a message are cut off, and a title that is never
  // closed runs to the end.
  for (const Case& c :
       {Case{"<title>A</title><message>B</message>", "A", "B"}, Case{"x<title>A</title>y", "A", "x<title>A</title>y"},
        Case{"<message><br>B<br></message>", "old", "B"}, Case{"B", "old", "B"}, Case{"<title>A", "A", "<title>A"}}) {
    SCOPED_TRACE(c.text);
    std::string title = "old", message;
    Dialog::SplitText(c.text, title, message);
    EXPECT_EQ(title, c.title);
    EXPECT_EQ(message, c.message);
  }
}

TEST_F(DialogsTest, OnlySomeButtonsEndADialog) {
  auto* count = Open<NumericInputDialog>(3, 50);
  Press("button_plus");
  // Plus is remembered as the last button but decides nothing, so the dialog stays open. The back
  // key then replaces it with No.
  EXPECT_EQ(Dialog::Button::Plus, count->GetSelectedButton());
  EXPECT_FALSE(count->IsButtonDecided() || count->IsClosing());
  count->OnBackKey();
  EXPECT_TRUE(Ends(count));
  EXPECT_EQ(Dialog::Button::No, count->GetSelectedButton());

  auto* question = Open<YesNoDialog>("Attack?");
  question->DisableAutoClose();
  Press("button_yes");
  EXPECT_TRUE(question->IsButtonDecided() && question->IsOpened()) << "its owner closes it";
  EXPECT_EQ(Dialog::Button::Yes, question->GetSelectedButton());
  question->Close();
  EXPECT_TRUE(Ends(question));

  auto* refusal = Open<YesNoDialog>("Attack?");
  // Yes is switched off, but the back key stands for No, so it still has to work.
  refusal->InvalidateButton(Dialog::Button::Yes, true);
  refusal->OnBackKey();
  EXPECT_TRUE(Ends(refusal)) << "the other button is not grey";
  EXPECT_EQ(Dialog::Button::No, refusal->GetSelectedButton());
}

TEST_F(DialogsTest, ADialogRestsBelowOneOfItsOwnType) {
  auto* lower = Open<YesNoDialog>("Attack?");
  // Opening the second dialog does not go through Open, but the lower sprite is needed under a
  // name of its own to compare it before and after.
  const engine::Ref<MenuSprite> below = sprite;
  auto* upper = lower->CreateChildMenu(lower->AddTask(MakeTask<OKDialog>("They are strong.")), 1);
  kept.emplace_back(upper);
  ASSERT_TRUE(StepUntil([upper] { return upper->IsOpened(); }));
  EXPECT_FALSE(below->IsButtonEnabled("button_yes"));
  // Both get the key in the same moment. The lower one is at rest below the other and must ignore
  // it, so only the upper one ends.
  for (Dialog* dialog : std::initializer_list<Dialog*>{lower, upper}) dialog->OnBackKey();
  EXPECT_TRUE(Ends(upper));
  EXPECT_TRUE(lower->IsOpened() && !lower->IsClosing());
  EXPECT_TRUE(below->IsButtonEnabled("button_yes"));
}

TEST_F(DialogsTest, ButtonsAreSetBeforeThereAreAny) {
  // Open would wait until the sprite exists. Here the label and the hidden button are set before
  // that, and the dialog has to apply them once it has its sprite.
  auto* dialog = Add<YesNoDialog>("Attack?");
  dialog->SetButtonLabel(Dialog::Button::Yes, std::string("Shoot"));
  dialog->HideButton(Dialog::Button::No);
  ASSERT_TRUE(StepUntil([dialog] { return dialog->IsOpened(); }));
  sprite = dialog->GetMenuSprites().front();
  EXPECT_EQ("Shoot", sprite->GetText({"text_label", "button_yes"}));
  EXPECT_FALSE(sprite->IsShown("button_no"));
  dialog->ShowButton(Dialog::Button::No);
  EXPECT_TRUE(sprite->IsShown("button_no"));
}

TEST_F(DialogsTest, NumbersJumpToTheOtherEndOnlyWithAFreshPress) {
  auto* count = Open<NumericInputDialog>(998, 2000, 0);
  EXPECT_TRUE(sprite->IsShown("count_3"));
  // The first change reaches 999, and holding on stays there although 2000 was asked for.
  Hold(count, "button_plus", 5);
  EXPECT_EQ(999, count->GetCount());
  Hold(count, "button_plus", 1);
  // A new press at the end goes round to 1.
  EXPECT_EQ(1, count->GetCount());
  Hold(count, "button_minus", 2);
  // Two changes down from 1 give 999 and then 998.
  EXPECT_EQ(998, count->GetCount());

  // With a maximum of 1 the count cannot move, so both arrows are off, while the choice itself can
  // still be confirmed.
  Open<NumericInputDialog>(1, 1);
  EXPECT_FALSE(sprite->IsButtonEnabled("button_plus") || sprite->IsButtonEnabled("button_minus")) << "there is no choice";
  EXPECT_TRUE(sprite->IsButtonEnabled("button_yes"));
}

TEST_F(DialogsTest, CountersTellWhatIsLeft) {
  auto* buy = Open<RegisterDialog>(360300031, 30'000'000, 99);
  Hold(buy, "button_minus", 1);
  // One down from 1 goes round to 99, and 99 times 30,000,000 is 2,970,000,000. That is more than
  // 32 signed bits can hold, so the total needs a wider type.
  EXPECT_EQ("2,970,000,000", sprite->GetText("text_total"));

  // Each round costs 3. With 35 items 11 rounds would be possible, but 10 is the limit and 5 items
  // are left; with 25 it is 8 rounds and 1 item is left.
  for (const auto& [items, most] : {std::pair{35, 10}, {25, 8}}) {
    auto* repeat = Open<RepeatPlaySettingDialog>("Again?", "", 360300021, 3, 1, items);
    Hold(repeat, "button_minus", 1);
    EXPECT_EQ(most, repeat->GetCount());
    EXPECT_EQ(std::to_string(items - 3 * most), sprite->GetText("text_number_after"));
  }
  // Two items do not pay for a single round and three pay for exactly one. The count has to be 1
  // in both cases.
  for (const int32_t items : {2, 3}) {
    auto* once = Open<RepeatPlaySettingDialog>("Again?", "", 360300021, 3, 5, items);
    Hold(once, "button_plus", 2);
    EXPECT_EQ(1, once->GetCount()) << "fewer than once cannot be chosen";
  }

  auto* counter = Open<CounterDialog>("Days", 10);
  Hold(counter, "button_plus", 2);
  // The text shows the whole and what remains of it: 3 of 10 are chosen, so 7 are left.
  EXPECT_EQ("10→7", sprite->GetText("text_total"));
  Hold(counter, "button_plus", 20);
  EXPECT_EQ(10, counter->GetCounterNum());
  Press("button_yes");
  // The layout's yes button is reported as OK by this dialog, whereas YesNoDialog reports it as
  // Yes.
  EXPECT_EQ(Dialog::Button::OK, counter->GetSelectedButton());
}

TEST_F(DialogsTest, CoinsAreChosenByPrice) {
  // The 100 coins in hand are fewer than the 1,200 asked, which is why the price turns red. A
  // price of 0 is shown as free instead.
  Work().serverSaveData->freeGameMoney = 100;
  auto* dialog = Open<CoinSelectDialog>("Pay?", 0, 1200, 0, 1500, true);
  const auto shown = [this](std::string_view part, std::string_view button) { return sprite->IsShown({part, button}); };
  EXPECT_EQ("1,200", sprite->GetText({"text_value", "button_item_a"}));
  EXPECT_EQ("1,500", sprite->GetText({"text_value_sale", "button_item_a"}));
  EXPECT_EQ(Color::red(), sprite->GetColor({"text_value", "button_item_a"})) << "too expensive";
  EXPECT_TRUE(shown("guide_sale", "button_item_a") && !shown("guide_free", "button_item_a"));
  EXPECT_TRUE(shown("guide_free", "button_item_b") && shown("guide_success_rate", "button_item_b"));
  EXPECT_FALSE(shown("text_value_sale", "button_item_b"));
  Press("button_item_a");
  EXPECT_TRUE(Ends(dialog));
  EXPECT_EQ(Dialog::Button::Item_A, dialog->GetSelectedButton());

  // A price of -1 means that the choice is not offered at all, unlike 0.
  Open<CoinSelectDialog>("Pay?", 5, -1);
  EXPECT_FALSE(sprite->IsShown("button_item_a"));
  EXPECT_TRUE(sprite->IsShown("button_item_b"));
}

TEST_F(DialogsTest, WhoeverAsksForAPaymentBringsTheLayout) {
  auto* dialog = Add<GachaPayConfirmDialog>(DialogLooks::YES_NO);
  kept.emplace_back(dialog);
  // This dialog is opened by its owner, so the test waits for the sprite and then calls Open
  // itself. The fixture's Open would only wait.
  ASSERT_TRUE(StepUntil([dialog] { return !dialog->GetMenuSprites().empty(); }));
  dialog->Open();
  ASSERT_TRUE(StepUntil([dialog] { return dialog->IsOpened(); }));
  sprite = dialog->GetMenuSprites().front();
  Press("button_yes");
  EXPECT_TRUE(Ends(dialog));
  EXPECT_EQ(Dialog::Button::Yes, dialog->GetSelectedButton());
}

TEST_F(DialogsTest, TheHeaderStaysClearWhileCoinsAreChosen) {
  Header* header = AddHeader();
  Open<OKDialog>("News");
  EXPECT_EQ(Define::RENDER_LAYER_HEADER_MOVED, header->GetRenderLayer());
  // An ordinary dialog moves the header to its own layer, but this one lifts it to the layer of
  // the dialogs, so that it stays clear while the player chooses.
  auto* coins = Open<CoinSelectDialog>("Pay?", 5, 5);
  EXPECT_EQ(Define::RENDER_LAYER_DIALOG, header->GetRenderLayer());
  coins->Exit();
  world.Step(2, 2);
  EXPECT_EQ(Define::RENDER_LAYER_HEADER_MOVED, header->GetRenderLayer()) << "the news is still open";
}

TEST_F(DialogsTest, TheHeaderComesBackAfterWhateverWasInFront) {
  Header* header = AddHeader();
  // Gives the menu two parts with sprites on the dialog layer, closes it and tells whether the
  // header is back on its usual layer. The parts must not count as dialogs that hold the header in
  // place.
  const auto comesBackAfter = [&](Menu* menu) {
    // Its figures have tasks of their own, and what grows on them is a menu.
    for (Task* part : {menu->AddTask(MakeTask<Task>()), static_cast<Task*>(menu->AddTask(MakeTask<Menu>()))})
      Graphic::GetInstance()->AddMenuSprite(part)->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
    EXPECT_EQ(Define::RENDER_LAYER_HEADER_MOVED, header->GetRenderLayer());
    menu->Close();
    EXPECT_TRUE(StepUntil([menu] { return menu->IsExited(); }));
    world.Step(1, 1);
    return header->GetRenderLayer() == Define::RENDER_LAYER_HEADER;
  };
  EXPECT_TRUE(comesBackAfter(Open<OKDialog>("Somebody new")));
  EXPECT_TRUE(comesBackAfter(Open<Screen>()));
}

TEST_F(DialogsTest, WhatTheHeaderOpensLiesOverEveryScreen) {
  // Unlike Screen it puts itself in front, by calling StandInFront when it awakes.
  struct Shop final : SubScreen {
    void OnAwake() override { SubScreen::OnAwake(), StandInFront(); }
    void OnLoad() override { resourceLoader()->LoadRsPrefab(TestMenu::LAYOUT, this); }
    void OnMenuSpriteSet() override { SetData(TestMenu::LAYOUT), SubScreen::Open(); }
  };
  Header* header = AddHeader();
  auto* below = Open<Screen>();
  // A screen may come while it asks something: that keeps its base, and takes it along.
  const int32_t bases = Work().baseShownFlags;
  // The question hangs below the header, not in the world beside it, as it does when the header
  // itself asks something.
  Dialog* question = header->AddTask(MakeTask<OKDialog>("How old are you?"));
  ASSERT_TRUE(StepUntil([question] { return question->IsOpened(); }));
  auto* shop = Open<Shop>();
  // The shift binds more tightly than the &, so this tests the one bit of the dialog type. It must
  // stay set although the shop came after the question.
  EXPECT_NE(0, Work().baseShownFlags & 1 << +Menu::MenuType::Dialog);
  question->Exit();
  shop->Exit();
  world.Step(2, 2);
  // Question and shop have both gone, so the flags must be exactly those from before, with neither
  // a bit lost nor one left over.
  EXPECT_EQ(bases, Work().baseShownFlags);
  Open<Shop>();
  EXPECT_TRUE(ScreenStack::IsBehind(below));
  // The shop for coins has pages of its own.
  Menu* coins = header->AddTask(MakeTask<Menu>());
  // A screen inside a menu of the header belongs to what lies in front, so the open shop does not
  // put it behind.
  EXPECT_FALSE(ScreenStack::IsBehind(coins->AddTask(MakeTask<Screen>())));
}

TEST_F(DialogsTest, TheHeaderRestsUntilTheLastDialogHasGoneWhoeverWakesIt) {
  Header* header = AddHeader();
  Flags().tutorialFinished = true;
  // One button of the header's bar stands for all of them here.
  const auto answers = [bar = header->GetMenuSprites().front()] { return !bar->IsButtonInvalidated("button_filter"); };
  for (const bool lastFirst : {false, true}) {
    SCOPED_TRACE(lastFirst ? "the upper one ends first" : "the lower one ends first");
    header->EnableButton(Header::Button::Num);
    EXPECT_TRUE(answers());
    // The elements of a braced list are evaluated in order, so the first dialog is the lower one.
    // Reversing the list lets the upper one end first.
    std::vector<OKDialog*> dialogs{Open<OKDialog>("Not enough coins"), Open<OKDialog>("How old are you?")};
    if (lastFirst) std::ranges::reverse(dialogs);
    for (OKDialog* dialog : dialogs) {
      // As a shop does that ends below them.
      header->EnableButton(Header::Button::Num);
      // The call above must not wake the header while a dialog still holds it, neither with two
      // open nor with one.
      EXPECT_TRUE(header->IsLocked());
      EXPECT_FALSE(answers());
      dialog->Exit();
      world.Step(2, 2);
    }
    EXPECT_FALSE(header->IsLocked());
    EXPECT_TRUE(answers());
  }
  Task* gone = Add<Task>();
  // The lock is tied to the task that took it, so it has to fall when that task ends without
  // unlocking.
  header->Lock(gone);
  gone->ForceExit();
  world.Step(2, 2);
  EXPECT_TRUE(answers()) << "whoever ends without a word lets go as well";
  // Its screen has put it to rest meanwhile.
  auto* dialog = Open<OKDialog>("Go on?");
  header->DisableButton(Header::Button::Num);
  dialog->Exit();
  world.Step(2, 2);
  // Enabled or not is remembered apart from the locks. With the last lock gone the header returns
  // to what its screen chose in the meantime, not to what it was before the dialog.
  EXPECT_FALSE(answers());
}

TEST_F(DialogsTest, APageUnlocksItsDialogWhenItHasLoaded) {
  class Page final : public WebViewMenu {
   public:
    void OnMenuSpriteSet() override {
      WebViewMenu::OnMenuSpriteSet();
      Open();
    }
  };
  for (const bool enabled : {false, true}) {
    SCOPED_TRACE(enabled ? "with web pages" : "without");
    Object::systemConfig()->webView.enable = enabled;
    // Removes the view left by earlier use, so that the page does not go on with one that was made
    // under the other setting.
    world.scene().DestroyNow(WebView::GetInstance()->sceneObject());
    Page* page = Open<Page>();
    EXPECT_TRUE(WebViewMenu::IsUsing());
    page->OpenURL("https://soccer.example");
    world.Step(5, 5);
    page->OnBackKey();
    // The page is still loading, so the back key has done nothing and the close button is off.
    EXPECT_FALSE(sprite->IsButtonEnabled("button_close"));
    // The button comes back only after this many further steps, and it has to do so without web
    // pages too, or the dialog could never be closed.
    for (int i = 0; i < Object::systemConfig()->webView.finishDerayTime; ++i) world.Step(1, 1);
    EXPECT_TRUE(sprite->IsButtonEnabled("button_close") && !sprite->IsButtonInvalidated());
    EXPECT_TRUE(WebView::GetInstance()->IsShown());
    page->OnBackKey();
    EXPECT_TRUE(Ends(page));
    world.Step(2, 2);
    // Closing must let go of both the view and the mark that a page is in use, as the next pass
    // begins with a new page.
    EXPECT_FALSE(WebView::GetInstance()->IsShown() || WebViewMenu::IsUsing());
  }
}
