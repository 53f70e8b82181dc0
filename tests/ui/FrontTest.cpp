// What lies in front of screens: the bar of buttons, wipes, and the dark under dialogs.
#include "MenuFixture.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/Canvas.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/FadeBase.h"
#include "ui/Footer.h"
#include "ui/InformationBar.h"
#include "ui/Loading.h"
#include "ui/SubScreen.h"
#include "ui/UIPinHole.h"
#include "ui/Wipe.h"

namespace {

using Button = Footer::Button;

// The helpers add a widget and step the world until its sprites have loaded, so a test can use
// them straight away.
class FrontTest : public MenuTest {
 protected:
  Footer* AddFooter() {
    Footer* footer = Add<Footer>();
    EXPECT_TRUE(StepUntil([footer] { return footer->GetBackMenuSprite() != nullptr; }));
    return footer;
  }
  // Loading is put into Work() before the wipe is added, because a wipe may be asked to show the
  // waiting sign. The wait is for that sign's prefabs.
  Wipe* AddWipe() {
    Work().loading = Add<Loading>();
    Wipe* wipe = Add<Wipe>(Define::RENDER_LAYER_TRANSITION, 100, true);
    EXPECT_TRUE(StepUntil([] { return !Work().loading->IsLoading(); }));
    return wipe;
  }
  // The callback holds a pointer to the fixture, so it must not outlive the test.
  Wipe::CallbackMethod Count() {
    return [this] { ++calls; };
  }

  // Runs on through a test unless set back, so the expected numbers add up from one wipe to the
  // next.
  int calls = 0;
};

}  // namespace

TEST_F(FrontTest, TheBarOpensWithItsFirstButton) {
  Footer* footer = AddFooter();
  footer->Open(Button::Back);
  EXPECT_TRUE(StepUntil([footer] { return footer->IsOpened(Button::Back); }));
  EXPECT_TRUE(footer->IsOpened());
  EXPECT_EQ("wait", footer->GetBackMenuSprite()->GetAnimationName());

  footer->Open(Button::Custom);
  world.Step(1, 1);
  // A single tick is enough: with the bar already open, a further button starts its own animation
  // without waiting for the base.
  EXPECT_EQ("zoomin", footer->GetCustomMenuSprite()->GetAnimationName()) << "the bar is there already";
  EXPECT_TRUE(StepUntil([footer] { return footer->IsOpened(Button::Custom); }));

  // Between the two signals the bar refuses decisions, even for a button that is fully open.
  footer->OnSignal(Define::SIGNAL_OVERRIDE_START);
  EXPECT_FALSE(footer->ChangeButtonStatusToDecided(Button::Back));
  footer->OnSignal(Define::SIGNAL_OVERRIDE_END);
  EXPECT_TRUE(footer->ChangeButtonStatusToDecided(Button::Back));
  EXPECT_FALSE(footer->ChangeButtonStatusToDecided(Button::Close)) << "heard, though it does not stand there";
  EXPECT_TRUE(footer->IsButtonDecided(Button::Back));

  // Another screen borrows the bar.
  footer->SaveOpenedButton();
  // Saving comes first, since the saved set is taken from the buttons that are open at that
  // moment. Back and Custom must both return from it.
  footer->CloseOpenedButton();
  EXPECT_TRUE(StepUntil([footer] { return footer->IsClosed(+Button::Back); }));
  footer->OpenSavedButton();
  EXPECT_TRUE(StepUntil([footer] { return footer->IsOpened(Button::Back) && footer->IsOpened(Button::Custom); }));

  // Grey buttons, a hooked sprite and a foreign layer are all left behind on purpose. Closing has
  // to clear the grey and put the layer back, or the next user of the bar would inherit them.
  footer->InvalidateAllButton(true);
  footer->Hook(footer->GetBackMenuSprite());
  footer->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  footer->Close();
  EXPECT_TRUE(StepUntil([footer] { return footer->IsClosed() && footer->IsClosed(+Button::Back); }));
  EXPECT_FALSE(footer->IsButtonInvalidated(Button::Back));
  EXPECT_EQ(Define::RENDER_LAYER_FOOTER, footer->GetRenderLayer());
}

// Open is called again in each tick until the bar is open. If a repeated call restarted the
// opening, this would run until the wait gives up.
TEST_F(FrontTest, TheBarOpensForWhoeverAsksInEveryTick) {
  Footer* footer = AddFooter();
  EXPECT_TRUE(StepUntil([footer] {
    footer->Open();
    return footer->IsOpened();
  }));
}

TEST_F(FrontTest, AButtonWakesAsItHasOpenedUnlessItsScreenHasSpoken) {
  Footer* footer = AddFooter();
  for (const Button button : {Button::Back, Button::Reset, Button::Custom}) footer->Open(button);
  // The last word on each button counts. Custom is disabled and then woken by EnableAllButton,
  // while Reset is disabled once more after that. All of it happens before the opening ends, and
  // the end of the opening must not wake Reset.
  footer->DisableButton(Button::Reset);
  footer->DisableButton(Button::Custom);
  footer->EnableAllButton();
  footer->DisableButton(Button::Reset);
  ASSERT_TRUE(StepUntil([footer] { return footer->IsOpened(Button::Reset) && footer->IsOpened(Button::Custom); }));
  EXPECT_TRUE(footer->ChangeButtonStatusToDecided(Button::Back));
  EXPECT_TRUE(footer->ChangeButtonStatusToDecided(Button::Custom));
  EXPECT_FALSE(footer->ChangeButtonStatusToDecided(Button::Reset));
  footer->EnableButton(Button::Reset);
  EXPECT_TRUE(footer->ChangeButtonStatusToDecided(Button::Reset));
}

TEST_F(FrontTest, WhatRestsStaysAtRestWhoeverWakesTheBar) {
  // Asks for its three buttons once its layout is there. Work().footer has to be set before one is
  // added, as that is where the bar is found.
  struct Screen : SubScreen {
    void OnLoad() override { resourceLoader()->LoadRsPrefab(TestMenu::LAYOUT, this); }
    void OnMenuSpriteSet() override {
      SetData(TestMenu::LAYOUT);
      SetFooterButtons({Button::Back, Button::Center, Button::Reset});
      SubScreen::Open();
    }
  };
  // StandInFront comes after the base class has awoken. Such a screen gets buttons of its own and
  // leaves those of the screen below as they are.
  struct InFront final : Screen {
    void OnAwake() override { Screen::OnAwake(), StandInFront(); }
  };
  Footer* footer = AddFooter();
  Work().footer = footer;
  // Waits for the screen and for its last button, since looks are compared only once the bar has
  // settled. It hands the pointer back so that it can wrap Add.
  const auto open = [&]<class T>(T* screen) {
    EXPECT_TRUE(StepUntil([&] { return screen->IsOpened() && footer->IsOpened(Button::Reset); }));
    return screen;
  };
  // Grey, and whether it answers all the same.
  const auto looks = [footer](Button button) {
    // The first sprite of the group is the one that belongs to the lower screen, even while a
    // screen in front has added its own.
    const engine::Ref<MenuSprite> sprite = footer->GetMenuSprites(+button).front();
    return std::pair(sprite->IsButtonInvalidated(), sprite->IsButtonEnabled());
  };
  // The pairs read grey, then answering. AWAKE is a normal button, TELLS is grey but can still be
  // pressed, and SLEEPS is grey and deaf.
  constexpr std::pair AWAKE(false, true), TELLS(true, true), SLEEPS(true, false);
  // Back is expected to be awake in every call, so a test that puts it to sleep must wake it again
  // before the next call.
  const auto expect = [&](std::string_view when, std::pair<bool, bool> center, std::pair<bool, bool> reset) {
    SCOPED_TRACE(when);
    EXPECT_EQ(looks(Button::Back), AWAKE);
    EXPECT_EQ(looks(Button::Center), center);
    EXPECT_EQ(looks(Button::Reset), reset);
  };

  Screen* screen = open(Add<Screen>());
  expect("as it opens", AWAKE, AWAKE);
  // Disallowing a button makes it grey and deaf, whereas invalidating it only makes it grey. The
  // two calls therefore give SLEEPS for Center and TELLS for Reset.
  screen->AllowButtonOfFooter(false, Button::Center);
  screen->InvalidateButtonOfFooter(true, Button::Reset);
  expect("once told", SLEEPS, TELLS);
  // These calls go to the bar itself and not through the screen. What the screen has said about
  // its buttons must outlast them.
  footer->InvalidateAllButton(false);
  footer->EnableAllButton();
  footer->EnableButton(Button::Center);
  expect("after a shop has woken all", SLEEPS, TELLS);
  // The bar is closed behind the screen's back, so the screen has to ask for its buttons again.
  // Its earlier words must be applied to them anew.
  footer->Close();
  ASSERT_TRUE(StepUntil([&] { return footer->IsClosed(); }));
  screen->OpenFooterButtons();
  open(screen);
  expect("after the bar was closed under it", SLEEPS, TELLS);

  for (const bool inFront : {false, true}) {
    SCOPED_TRACE(inFront ? "a screen with a bar of its own" : "a screen that takes the bar");
    Screen* next = inFront ? Add<InFront>() : Add<Screen>();
    ASSERT_TRUE(StepUntil([next] { return next->IsOpened(); }));
    next->EnableAllButton();
    // A screen that takes the bar starts with fresh buttons, so the sprites look awake. One with
    // its own bar leaves the lower sprites as they were, although it has just enabled all of its
    // buttons.
    inFront ? expect("below the other", SLEEPS, TELLS) : expect("under the other", AWAKE, AWAKE);
    if (inFront) {
      // As when a request of its own is answered meanwhile.
      screen->AllowButtonOfFooter(false, Button::Back);
      // The lower screen's word reaches its own sprite, while the footer's query answers for the
      // screen in front. The two results differ for the same button.
      EXPECT_EQ(looks(Button::Back), SLEEPS);
      EXPECT_FALSE(footer->IsButtonInvalidated(Button::Back)) << "that of the screen in front";
      screen->AllowButtonOfFooter(true, Button::Back);
    }
    // Reset is put to SLEEPS here, while the first screen wants TELLS. If the state leaked from
    // one screen to the other, the check after the closing would show it.
    next->AllowButtonOfFooter(false, Button::Reset);
    next->Close(true);
    // The Ref compares equal to null once the screen is destroyed. The raw pointer could not tell
    // that.
    ASSERT_TRUE(StepUntil([next = engine::Ref(next)] { return next == nullptr; }));
    open(screen);
    expect("when that has gone", SLEEPS, TELLS);
  }

  // The later call decides the whole state. Center goes from SLEEPS to TELLS, so invalidating also
  // lets it answer again, and Reset goes from TELLS to AWAKE.
  screen->InvalidateButtonOfFooter(true, Button::Center);
  screen->AllowButtonOfFooter(true, Button::Reset);
  expect("told otherwise", TELLS, AWAKE);
  // The screen speaks while the global lock is on. Lifting the lock must restore what was said
  // meanwhile and not the state from before it, or Reset would come back awake.
  Graphic::GetInstance()->DisableButton(false);
  world.Step(1, 1);
  screen->AllowButtonOfFooter(false, Button::Reset);
  Graphic::GetInstance()->EnableButton();
  world.Step(1, 1);
  expect("told while a lesson has locked all buttons", TELLS, SLEEPS);
}

TEST_F(FrontTest, ABarThatOpensWhileItLoadsLooksLikeAnyOther) {
  Footer* footer = Add<Footer>();
  // Layer and button are set before the prefabs have loaded, so the bar must remember them and
  // apply them to the sprites afterwards.
  footer->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  footer->Open(Button::Back);
  ASSERT_TRUE(StepUntil([footer] { return footer->IsOpened(Button::Back); }));
  const engine::Ref<MenuSprite> base = footer->GetMenuSprites(Footer::GROUP_BASE).front();
  // On the dialog layer the base shows its second picture in place of the first.
  EXPECT_FALSE(base->IsShown("base_1"));
  EXPECT_TRUE(base->IsShown("base_2"));
  EXPECT_EQ(base->GetRenderLayer(), Define::RENDER_LAYER_DIALOG);

  // Guests keep an order of their own, in front of the buttons that belong to the bar.
  MenuSprite* guest = Graphic::GetInstance()->AddMenuSprite(main);
  guest->SetData("MenuPrefabs/Systems/button_box_center");
  footer->Hook(guest);
  const auto sorts = [](const MenuSprite& sprite) {
    return std::ranges::any_of(*sprite.GetCanvasList(), [](const auto& info) { return info->canvas->overrideSorting; });
  };
  // A guest's canvas overrides sorting, while the bar's own buttons take the order of the bar.
  EXPECT_TRUE(sorts(*guest));
  EXPECT_FALSE(sorts(*footer->GetBackMenuSprite()));
}

TEST_F(FrontTest, AWipeMayHaveOnePictureOfItsOwn) {
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Effects/effect_gacha_wipe_0";
  struct OwnWipe final : Wipe {
    OwnWipe() : Wipe(Define::RENDER_LAYER_TRANSITION, 100, true) {}
    void OnAwake() override {
      SetName("OwnWipe");
      // The empty list keeps the base class from making its usual sprites. Only the Gacha picture
      // is then supplied, which is why asking for Trekkal gives null.
      CreateSprites({});
      resource()->LoadRsPrefab(LAYOUT, this);
      SetData(LAYOUT, Type::Gacha);
    }
  };
  auto* wipe = Add<OwnWipe>();
  EXPECT_EQ(nullptr, wipe->GetGameObject(Wipe::Type::Trekkal));
  wipe->WipeOut(Wipe::PlayTime::LittleSlow, Wipe::Type::Gacha, false, Count());
  EXPECT_TRUE(StepUntil([wipe] { return !wipe->IsPlaying(); }));
  EXPECT_EQ(1, calls);
  EXPECT_EQ(Wipe::PlayMode::Blank, wipe->GetPlayMode());
}

TEST_F(FrontTest, TheBarTakesTheLayerOfWhoeverOpensIt) {
  class Opener final : public TestMenu {
   public:
    explicit Opener(MenuType type) : f_type(type) {}
    // The type is changed on waking, before the first update opens the bar, because the bar takes
    // its layer from the type.
    void OnAwake() override { TestMenu::OnAwake(), ChangeMenuType(f_type); }
    void OnUpdate() override {
      // std::exchange returns the old flag, so Open is called in the first update only. It names
      // no layer, so the bar has to work that out from its caller.
      if (!std::exchange(f_asked, true)) Work().footer->Open();
    }

   private:
    MenuType f_type;
    bool f_asked = false;
  };
  Footer* footer = AddFooter();
  Work().footer = footer;
  for (const auto& [type, layer] : {std::pair{Menu::MenuType::Dialog, Define::RENDER_LAYER_DIALOG},
                                    {Menu::MenuType::SubScreen, Define::RENDER_LAYER_FOOTER}}) {
    Opener* opener = Add<Opener>(type);
    EXPECT_TRUE(StepUntil([footer] { return footer->IsOpened(); }));
    EXPECT_EQ(layer, footer->GetRenderLayer());
    opener->Exit();
    // The bar is fully closed before the next round, so the second opener cannot pass on a layer
    // left by the first.
    footer->Close();
    EXPECT_TRUE(StepUntil([footer] { return footer->IsClosed(); }));
  }
}

TEST_F(FrontTest, LabelsOfTheBarFindTheirPart) {
  Footer* footer = AddFooter();
  const auto shown = [footer](Button button, std::string_view part) {
    return footer->GetMenuSprites(+button).front()->IsShown(part);
  };
  const auto text = [footer](Button button, std::string_view part) {
    return footer->GetMenuSprites(+button).front()->GetText(part);
  };
  // The length of the label picks the part: "12" goes to the one ending in 2, "1234" to the one
  // ending in 4, and the part used before is hidden.
  footer->SetButtonLabel(Button::Right, "12");
  EXPECT_EQ("12", text(Button::Right, "text_1_count_2"));
  footer->SetButtonLabel(Button::Right, "1234");
  EXPECT_EQ("1234", text(Button::Right, "text_1_count_4"));
  EXPECT_FALSE(shown(Button::Right, "text_1_count_2"));
  footer->SetButtonLabel(Button::Play, "-5");
  EXPECT_EQ("-5", text(Button::Play, "text_pay"));
  // Without further arguments the mark reads "!". With -1 its text is empty, and hiding it takes
  // away the whole notice part.
  footer->ShowNoticeMark(Button::Back);
  EXPECT_EQ("!", text(Button::Back, "text_value"));
  footer->ShowNoticeMark(Button::Back, -1, 5);
  EXPECT_EQ("", text(Button::Back, "text_value"));
  footer->HideNoticeMark(Button::Back);
  EXPECT_FALSE(shown(Button::Back, "notice"));
}

TEST_F(FrontTest, AWipeCoversAndUncovers) {
  Wipe* wipe = AddWipe();
  // With nothing to uncover, the callback runs inside the call itself, before any tick.
  wipe->FadeIn(Wipe::PlayTime::Normal, Wipe::Type::Normal, Count());
  EXPECT_TRUE(calls == 1 && !wipe->IsPlaying()) << "nothing is covered";

  // The second cover is refused while the first runs, but its callback still fires at once, which
  // makes calls 2. The first reports at its end and makes it 3.
  wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::Normal, true, Count());
  wipe->FadeOut(Wipe::PlayTime::Normal, Wipe::Type::Normal, Count());
  EXPECT_EQ(2, calls) << "it is under way";
  EXPECT_TRUE(StepUntil([wipe] { return !wipe->IsPlaying(); }));
  EXPECT_TRUE(calls == 3 && wipe->GetPlayMode() == Wipe::PlayMode::Blank);
  // A hole of size 0 means that the screen is fully covered.
  EXPECT_EQ(0, world.scene().Find("pinhole")->GetComponent<UIPinHole>()->holeSize);
  EXPECT_TRUE(StepUntil([] { return Work().loading->IsOpened(); })) << "the wait is told";

  wipe->WipeIn(Wipe::PlayTime::LittleSlow, Wipe::Type::Normal, Count());
  for (int i = 0; i < 6; ++i) world.Step(1, 1);
  EXPECT_EQ(1, wipe->GetAlpha(Wipe::Type::Normal)) << "still, while the hole is small";
  // Blank cuts off the WipeIn that is running. That callback is dropped, so calls is still 3 after
  // twenty more ticks, and the cover stays in the new colour.
  wipe->Blank(Color::yellow());
  EXPECT_EQ(Color::yellow().ToEngineColor(), world.scene().Find("pinhole")->GetComponent<engine::Graphic>()->color());
  for (int i = 0; i < 20; ++i) world.Step(1, 1);
  EXPECT_TRUE(!wipe->IsPlaying() && calls == 3);
  wipe->FadeIn(Wipe::PlayTime::None, Wipe::Type::Normal, Count());
  EXPECT_TRUE(StepUntil([wipe] { return !wipe->IsPlaying(); }));
  EXPECT_TRUE(calls == 4 && wipe->GetPlayMode() == Wipe::PlayMode::None);

  // The animated covers; the kick-off ends in plain black.
  for (const auto type : {Wipe::Type::Trekkal, Wipe::Type::Gacha, Wipe::Type::GameStart}) {
    SCOPED_TRACE(+type);
    calls = 0;
    wipe->WipeOut(Wipe::PlayTime::Normal, type, false, Count());
    EXPECT_TRUE(StepUntil([wipe] { return !wipe->IsPlaying(); }));
    EXPECT_TRUE(calls == 1 && wipe->GetPlayMode() == Wipe::PlayMode::Blank);
    // The kick-off is lifted by a plain fade without a type. Its callback is left out, and calls
    // is not checked again in that round.
    type == Wipe::Type::GameStart ? wipe->FadeIn(Wipe::PlayTime::Normal) : wipe->WipeIn(Wipe::PlayTime::Normal, type, Count());
    EXPECT_TRUE(StepUntil([wipe] { return !wipe->IsPlaying(); }));
    EXPECT_EQ(Wipe::PlayMode::None, wipe->GetPlayMode());
  }
}

TEST_F(FrontTest, TheDarkFadesFromWhereItIs) {
  Resource::GetInstance()->LoadRsPrefab("MenuPrefabs/Effects/effect_pinholemask_0", main);
  auto* fade = Add<FadeBase>(Define::RENDER_LAYER_SUBSCREEN, 0, false);
  // The newest sprite stands last in the list, so it must be fetched before anything else adds
  // one.
  const MenuSprite* sprite = MenuSprite::GetMenuSpriteList().back();
  fade->Show(5, FadeBase::Depth::Normal);
  // Hide overtakes a Show that has not had a tick yet, and the dark must still end up hidden.
  fade->Hide(5);
  EXPECT_TRUE(StepUntil([fade] { return !fade->IsShown(); })) << "gone before it came";
  fade->Show(0, FadeBase::Depth::Dark);
  world.Step(1, 1);
  // A duration of 0 reaches full depth within one tick. For Dark that is 192 / 255, about 0.753,
  // and not 1.
  EXPECT_FLOAT_EQ(192 / 255.0f, sprite->GetAlpha());
  EXPECT_FALSE(fade->IsBusy());
  fade->Hide(10);
  for (int i = 0; i < 5; ++i) world.Step(1, 1);
  // Five of ten ticks in, an even fade from 0.753 would stand near 0.38. The bounds are wide, and
  // only rule out a fade that has not started or has already ended.
  EXPECT_TRUE(fade->IsShown() && sprite->GetAlpha() < 0.7f && sprite->GetAlpha() > 0.1f);
  EXPECT_TRUE(StepUntil([fade] { return !fade->IsShown(); }));
  EXPECT_FALSE(sprite->IsShown());
}

TEST_F(FrontTest, SignsShowWhatTheyAreAskedFor) {
  auto* bar = Add<InformationBar>();
  // The type is chosen before the prefabs are there, and must hold once they have loaded.
  bar->SetType(InformationBar::Type::WideDark);
  auto* loading = Add<Loading>();
  EXPECT_TRUE(StepUntil([&] { return !bar->IsLoading() && !loading->IsLoading(); }));
  bar->Open();
  const auto sprites = bar->GetMenuSprites();
  EXPECT_TRUE(sprites[0]->IsShown("wide") && sprites[0]->IsShown("dark") && !sprites[0]->IsShown("normal"));
  bar->Reset();
  EXPECT_EQ(Define::RENDER_LAYER_SUBSCREEN, sprites[0]->GetRenderLayer());
  // Reset also restores the order of drawing, with the second sprite just in front of the first.
  EXPECT_TRUE(sprites[0]->GetDrawPriority() == 100 && sprites[1]->GetDrawPriority() == 101);

  // Group 2 holds the small sign and group 1 the large one.
  const auto small = loading->GetMenuSprites(2).front();
  loading->Open(Loading::Type::Download, Loading::Size::Small);
  loading->SetText("7%");
  EXPECT_TRUE(small->IsShown("text_percent") && small->GetText("text_percent") == "7%");
  // The type changes without a Close in between, so the parts of the former type must be hidden by
  // Open.
  loading->Open(Loading::Type::Network, Loading::Size::Small);
  EXPECT_TRUE(small->IsShown("access") && !small->IsShown("text_percent"));
  EXPECT_TRUE(StepUntil([loading] { return loading->IsOpened(2); }));
  loading->Open(Loading::Type::Resource, Loading::Size::Large);
  // Opening the other size closes the one that was open, so the two do not stay up together.
  EXPECT_TRUE(StepUntil([loading] { return loading->IsOpened(1) && loading->IsClosed(2); }));
  EXPECT_FALSE(small->IsShown());
}
