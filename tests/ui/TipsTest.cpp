/*
 * Runs tip screens in a test world and reads back what they show after a known number of ticks.
 * The numbered variant gives each record its own index as text, so the message sprite tells which
 * page is open. Open adds a screen and waits until it reports itself opened; Step then moves time
 * on by single ticks, which the waits for page turns are counted in. The shared work area ties the
 * tips to the other screens, so tests that need this link store the pointer there first.
 */
#include "ui/Tips.h"

#include "assets/PublishedPictures.h"
#include "engine/Device.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "graphics/Quality.h"
#include "player/LocalSaveData.h"
#include "ui/Loading.h"
#include "ui/MenuFixture.h"

namespace {

constexpr int PAGES = 4;

/// Tips "0" to "3", from the first one on.
class NumberedTips : public Tips {
 public:
  // The vector gets its final size here and is not resized later, so the pointers in f_list stay
  // valid. f_list is as long as the index of the record being filled, which gives "0" first.
  explicit NumberedTips(int pages) : f_records(static_cast<size_t>(pages)) {
    for (TipsInfo& record : f_records) {
      record.detail = std::to_string(f_list.size());
      f_list.push_back(&record);
    }
  }
  void OnLoaded() override {
    Tips::OnLoaded();
    // Without records the upper bound is -1 raised to 0, so page 0 is the one allowed value. The
    // start page may differ between loads, hence the reset that lets tests count from "0".
    EXPECT_TRUE(f_tipsPageNo >= 0 && f_tipsPageNo <= std::max<int32_t>(std::ssize(f_records) - 1, 0));
    f_tipsPageNo = 0;
  }
  std::string Text(int32_t sprite, std::string_view part) const { return f_menuSprites[sprite]->GetText(part); }
  std::string Page() const { return Text(SPRITE_MESSAGE, "text_message"); }
  MenuSprite& Gauge() const { return *f_menuSprites[SPRITE_GAUGE]; }

 protected:
  RecordList<TipsInfo> GetTipsInfo() const override { return f_list; }

 private:
  std::vector<TipsInfo> f_records;
  RecordList<TipsInfo> f_list;
};

class TipsTest : public MenuTest {
 protected:
  template <class T, class... Args>
  T* Open(Args&&... args) {
    T* tips = Add<T>(std::forward<Args>(args)...);
    EXPECT_TRUE(StepUntil([tips] { return tips->IsOpened(); }));
    return tips;
  }
  void Step(int ticks) {
    for (int i = 0; i < ticks; ++i) world.Step(1, 1);
  }
};

}  // namespace

TEST_F(TipsTest, PagesTurnByTimeAndTouch) {
  auto* tips = Open<NumberedTips>(PAGES);
  // The last "0" is the wrap after "3". The loop still turns that page, so "1" is open afterwards
  // and the touch leads to "2".
  for (const char* page : {"0", "1", "2", "3", "0"}) {
    EXPECT_EQ(tips->Page(), page);
    Step(Tips::TIME_TIPS_UPDATE - 1);
    EXPECT_EQ(tips->Page(), page);
    Step(1);
  }
  Step(100);
  tips->OnScreenTapped({});
  EXPECT_EQ(tips->Page(), "2");
  Step(Tips::TIME_TIPS_UPDATE - 1);
  EXPECT_EQ(tips->Page(), "2") << "the touch begins a new wait";
  Step(1);
  EXPECT_EQ(tips->Page(), "3");

  tips->SetTipsPageNo(-1);
  EXPECT_EQ(tips->Page(), "3");
  tips->AddTipsPageNo(1);
  EXPECT_EQ(tips->Page(), "0");
  // A running timer would turn twice in this time and show "2".
  Step(Tips::TIME_TIPS_UPDATE * 2);
  EXPECT_EQ(tips->Page(), "0") << "who chooses a page keeps it";
}

TEST_F(TipsTest, WhatNobodyCouldReadIsThereTheNextTime) {
  // Static, because a member function of a local struct cannot use an automatic variable of the
  // test.
  static std::vector<TipsInfo> records(50);
  struct ManyTips : Tips {
    RecordList<TipsInfo> GetTipsInfo() const override {
      RecordList<TipsInfo> list;
      for (TipsInfo& record : records) list.push_back(&record);
      return list;
    }
    int32_t page() const { return f_tipsPageNo; }
  };
  const auto load = [this](int ticks) {
    auto* tips = Open<ManyTips>();
    // Read before any waiting, so load returns the page at opening and not the one at exit.
    const int32_t first = tips->page();
    Step(ticks);
    tips->Exit();
    Step(2);
    return first;
  };
  // Two loads of 50 ticks keep the page. The third outlasts one wait, so the fourth opens one page
  // on, with 49 followed by 0.
  const int32_t first = load(50);
  EXPECT_EQ(load(50), first);
  EXPECT_EQ(load(Tips::TIME_TIPS_UPDATE + 10), first);
  EXPECT_EQ(load(0), (first + 1) % 50) << "the page had turned by then";
}

TEST_F(TipsTest, WithoutTipsTheWindowIsEmpty) {
  auto* tips = Open<NumberedTips>(0);
  tips->OnScreenTapped({});
  tips->SetTipsPageNo(-1);
  tips->NextPage();
  EXPECT_EQ(tips->Page(), "");
}

TEST_F(TipsTest, TheLoadingTaskDrivesTheGauge) {
  auto* tips = Open<NumberedTips>(PAGES);
  EXPECT_FALSE(tips->Gauge().IsShown());
  tips->ShowGauge();
  // The slider takes the fraction 42.5 / 100 = 0.425, while the text shows the percentage with two
  // decimals.
  tips->SetGauge(42.5f, 100);
  tips->SetCounter(3, 7);
  tips->SetMessage("Grass");
  EXPECT_TRUE(tips->Gauge().IsShown());
  EXPECT_FLOAT_EQ(tips->Gauge().GetSliderValue(), 0.425f);
  EXPECT_EQ(tips->Text(Tips::SPRITE_GAUGE, "text_resource_percent"), "42.50<b>%</b>");
  EXPECT_EQ(tips->Text(Tips::SPRITE_GAUGE, "text_fraction"), "3/7");
  EXPECT_EQ(tips->Text(Tips::SPRITE_GAUGE, "text_message"), "Grass");
}

TEST_F(TipsTest, EveryGeneratorMovesOnUntilTheMatchStopsIt) {
  auto* tips = Open<NumberedTips>(PAGES);
  // The first one also serves effects.
  XorShift& generator = Random::GetInstance().generators.back();
  // A copy to draw from by hand, beside the reference to the live generator. Equal seeds after 20
  // ticks and 20 draws mean one draw a tick.
  XorShift expected = generator;
  Step(20);
  for (int i = 0; i < 20; ++i) expected.NextInt(2147483647, 0);
  EXPECT_EQ(generator.GetSeed(), expected.GetSeed());
  tips->StopRandomStir();
  Step(20);
  EXPECT_EQ(generator.GetSeed(), expected.GetSeed());
}

TEST_F(TipsTest, ScreensHearThatTheTipsAreOver) {
  struct Screen : SubScreen {
    void OnTipsExited() override { ++told; }
    int told = 0;
  };
  auto* screen = Add<Screen>();
  auto* tips = Open<NumberedTips>(PAGES);
  Work().tips = tips;
  world.Step(5, 5);
  EXPECT_EQ(screen->told, 0);
  // The notice repeats in every tick after the exit, so three ticks count three, until the pointer
  // in the work area is cleared.
  tips->Exit();
  Step(3);
  EXPECT_EQ(screen->told, 3) << "until somebody puts them away";
  Work().tips = nullptr;
  world.Step(1, 1);
  EXPECT_EQ(screen->told, 3);
}

TEST_F(TipsTest, AfterTheirSceneThePlayersQualityCounts) {
  auto* tips = Open<NumberedTips>(PAGES);
  Work().localSaveData->config.renderQuality = Define::RenderQuality::Low;
  tips->InitCamera(world.scene().Create("camera"), false);
  EXPECT_EQ(Quality::GetQualityLevelName(), "Orvane_1.0");
  tips->Exit();
  Step(3);
  EXPECT_EQ(Quality::GetQualityLevelName(), "Orvane_0.5");
}

TEST_F(TipsTest, KindsOpenWithoutAnythingToShow) {
  // The whole list is built before the first round, so all five kinds are open together while the
  // first is closed.
  for (Tips* tips :
       {static_cast<Tips*>(Open<WorldViewTips>()), static_cast<Tips*>(Open<TrainingTips>()),
        static_cast<Tips*>(Open<MaximTips>()), static_cast<Tips*>(Open<FlyerTips>()), static_cast<Tips*>(Open<MangaTips>())}) {
    tips->OnScreenTapped({});
    Step(Tips::TIME_TIPS_UPDATE + 1);
    tips->Close();
    // The reference compares equal to null once the object is gone; the raw pointer would keep its
    // old value.
    EXPECT_TRUE(StepUntil([tips = engine::Ref(tips)] { return tips == nullptr; }));
  }
}

TEST_F(TipsTest, ASayingStaysUntilItCanBeRead) {
  auto* tips = Open<MaximTips>();
  Work().tips = tips;
  EXPECT_FALSE(tips->IsRead());
  // Whatever loads meanwhile.
  auto* loading = Add<Loading>();
  EXPECT_TRUE(StepUntil([loading] { return !loading->IsLoading(); }));
  loading->Open(Loading::Type::Network, Loading::Size::Large);
  Step(MaximTips::TIME_TO_READ);
  EXPECT_TRUE(loading->IsClosed(0)) << "no icon lies over it";
  EXPECT_TRUE(tips->IsRead());
}
