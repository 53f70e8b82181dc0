#include "scenes/Dialogs.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/ServerSaveData.h"
#include "scenes/MasterData.h"
#include "screens/equipment/EquipmentConsumptionDialog.h"
#include "screens/equipment/EquipmentSortWindow.h"
#include "screens/friends/FriendDialogs.h"
#include "screens/gacha/GachaDialogs.h"
#include "screens/league/RankingSelectDialog.h"
#include "screens/online/FriendBattle.h"
#include "screens/result/ResultExtras.h"
#include "ui/CounterDialogs.h"
#include "ui/DownloadDialogs.h"
#include "ui/InformationBar.h"
#include "ui/Loading.h"
#include "ui/MoneyDialogs.h"
#include "ui/WebViewMenu.h"
#include "ui/Wipe.h"

using namespace Orvane;

namespace {

constexpr int32_t CHARACTER = 100000100;

class News final : public WebViewMenu {
 public:
  void OnMenuSpriteSet() override {
    WebViewMenu::OnMenuSpriteSet();
    f_menuSprites[SPRITE_DIALOG]->SetText("News", PARTS_NAME_TEXT_TITLE);
    for (const std::string_view name : {BUTTON_NAME_BACK, BUTTON_NAME_CHECK, BUTTON_NAME_SHOWMORE})
      f_menuSprites[SPRITE_DIALOG]->Hide(name);
    Open();
  }
  void OnOpened(int32_t groupNo) override {
    WebViewMenu::OnOpened(groupNo);
    OpenURL("https://soccer.example/news");
  }
};

}  // namespace

void FrontMain::Begin() {
  AddBlur();
  Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_TRANSITION, 100, true));
  Work().loading = AddTask(MakeTask<Loading>());
  Work().informationBar = AddTask(MakeTask<InformationBar>());
  Work().serverSaveData->freeGameMoney = 1250;
  Work().serverSaveData->chargedGameMoney = 80;
  LoadMasterData(*this);
  screen = AddTask(MakeTask<FrontScreen>());
}

void FrontScreen::Say(std::string answer) {
  f_answer = std::move(answer);
  f_sprite->SetText(f_answer, "text_answer");
}

void FrontScreen::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const std::string_view name = buttonName.substr(std::string_view("button_").size());
  OpenDialog(name);
  PlayWipe(name);
  ShowSign(name);
  PlayShow(name);
}

void FrontScreen::OpenDialog(std::string_view name) {
  const auto open = [this]<class T>(const engine::Own<T>& dialog) {
    f_dialog = engine::Own<Dialog>(CreateChildMenu(AddTask(dialog), 0));
  };
  if (name == "ok") open(MakeTask<OKDialog>("<title>Half-time</title><message>Drink something.</message>"));
  if (name == "yesno") open(MakeTask<YesNoDialog>("<title>Captain</title><message>Shall we attack?</message>"));
  if (name == "top_ok") open(MakeTask<TopOKDialog>("<title>Referee</title><message>Play on!</message>"));
  if (name == "top_yesno") open(MakeTask<TopYesNoDialog>("<title>Referee</title><message>Was that a foul?</message>"));
  if (name == "system") open(MakeTask<SystemOKDialog>("<title>Referee</title><message>The whistle is lost.</message>"));
  if (name == "network") open(MakeTask<NetworkYesNoDialog>("The other team does not answer. Try again?"));
  if (name == "count") open(MakeTask<NumericInputDialog>(7, 50));
  if (name == "buy") open(MakeTask<RegisterDialog>(Define::ITEM_ID_FREE_GAME_MONEY, 120, 500));
  if (name == "counter") open(MakeTask<CounterDialog>("Training days", 12));
  if (name == "repeat")
    open(MakeTask<RepeatPlaySettingDialog>("<title>Training</title><message>How often in a row?</message>",
                                           "It stops when you lose.", Define::ITEM_ID_STAMINA, 3, 2, 25));
  if (name == "pay")
    open(MakeTask<CoinSelectDialog>("<title>New boots</title><message>Which coins do you pay with?</message>", 120, 1000, 0, 1500,
                                    true));
  if (name == "present") open(MakeTask<SendPresentDialog>(SendPresentDialog::Type::Rare));
  if (name == "shortage") open(MakeTask<MoneyShortageDialog>(Define::MoneyType::ChargedGameMoney));
  if (name == "stake")
    open(MakeTask<GachaMoneyPaymentConfirmDialog>(GachaDrawType::MultipleWithMoney, Define::MoneyType::FreeGameMoney, 45, 1250));
  if (name == "class") open(MakeTask<RankingSelectDialog>(500010100));
  if (name == "rateup") open(MakeTask<RateUpCharacterDetail>(CHARACTER));
  if (name == "search") open(MakeTask<FriendSearchDialog>("Who is it?", "Find friends"));
  if (name == "weak")
    open(MakeTask<PowerSyncErrorDialog>("In this match nobody may be stronger than the others.", 5200, 2900, 4000, false));
  if (name == "coins") open(MakeTask<OwnMoneyDialog>());
  if (name == "download")
    open(MakeTask<DownloadConfirmDialog>(Data::GetText("NETWORK_ASSETBUNDLE_DOWNLOAD_NEW_DATA_CONFIRM", true), 42.5f));
  if (name == "web") open(MakeTask<News>());
  if (name == "sort") open(MakeTask<EquipmentSortWindow>());
  if (name == "consume") {
    std::vector<EquipmentConsumptionDialog::Item> items;
    for (const EquipmentInfo* info : Data::GetEquipmentInfoList())
      items.push_back({info->ID, static_cast<int32_t>(items.size()) + 1});
    open(MakeTask<EquipmentConsumptionDialog>(std::move(items), "Recycling", "Shall all this go?"));
  }
}

void FrontScreen::OnChildMenuExited(int32_t childMenuNo) {
  const engine::Own<Dialog> dialog = std::exchange(f_dialog, nullptr);
  static constexpr std::string_view ANSWERS[]{"OK", "Yes", "No", "Close"};
  const auto button = static_cast<size_t>(dialog->GetSelectedButton());
  std::string answer(button < std::size(ANSWERS)                             ? ANSWERS[button]
                     : dialog->GetSelectedButton() == Dialog::Button::Item_A ? "Free coins"
                                                                             : "Paid coins");
  if (const auto* counter = dynamic_cast<NumericInputDialog*>(dialog.get())) answer += ", " + std::to_string(counter->GetCount());
  if (const auto* counter = dynamic_cast<RepeatPlaySettingDialog*>(dialog.get()))
    answer += ", " + std::to_string(counter->GetCount());
  if (const auto* counter = dynamic_cast<CounterDialog*>(dialog.get())) answer += ", " + std::to_string(counter->GetCounterNum());
  Say(answer);
}

void FrontScreen::PlayWipe(std::string_view name) {
  Wipe* wipe = Work().wipe;
  // Half a second in the dark, and back.
  const auto later = [this](auto uncover) {
    return Wipe::CallbackMethod::Weak(this, [this, uncover] { EntryTimerEvent(uncover, 15); });
  };
  const auto done = [this] { Say("There you are."); };
  const auto wipeIn = [wipe, done](Wipe::Type type) {
    return [=] { wipe->WipeIn(Wipe::PlayTime::Slow, Color::black(), {0, 100}, type, done); };
  };
  const auto fadeIn = [wipe, done](Wipe::Type type) { return [=] { wipe->FadeIn(Wipe::PlayTime::Normal, type, done); }; };
  if (name == "fade") wipe->FadeOut(Wipe::PlayTime::Normal, Wipe::Type::Normal, later(fadeIn(Wipe::Type::Normal)));
  if (name == "hole")
    wipe->WipeOut(Wipe::PlayTime::Slow, Color::black(), {0, 100}, Wipe::Type::Normal, true, later(wipeIn(Wipe::Type::Normal)));
  if (name == "bands") wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::Trekkal, true, later(wipeIn(Wipe::Type::Trekkal)));
  if (name == "draw") wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::Gacha, false, later(wipeIn(Wipe::Type::Gacha)));
  if (name == "kickoff") wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::GameStart, false, later(fadeIn(Wipe::Type::Normal)));
  if (name == "still") wipe->FadeIn(Wipe::PlayTime::Slow, graphic()->GetCamera(Define::RENDER_LAYER_UI), done);
}

void FrontScreen::ShowSign(std::string_view name) {
  const auto toggle = [](auto* menu, auto open) { menu->IsOpened() ? menu->Close() : open(); };
  if (name == "loading")
    toggle(Work().loading.get(), [] { Work().loading->Open(Loading::Type::Resource, Loading::Size::Large); });
  if (name == "percent")
    toggle(Work().loading.get(), [] {
      Work().loading->Open(Loading::Type::Download, Loading::Size::Small);
      Work().loading->SetText("42.50<b>%</b>");
    });
  if (name == "guide")
    toggle(Work().informationBar.get(), [] {
      Work().informationBar->Open();
      Work().informationBar->SetDefaultPosition();
      Work().informationBar->SetMessage("Pull the arrow, and let go.");
      Work().informationBar->ShowCursor();
    });
  if (name == "bar") toggle(Work().footer.get(), [this] { OpenFooter(); });
}

void FrontScreen::PlayShow(std::string_view name) {
  // One that stands is told to go.
  if (name == "got" && f_got != nullptr) return f_got->CanClose() ? f_got->Close() : void();
  if (name == "got") f_got = AddTask(MakeTask<FigureGetEffect>(CHARACTER, Define::RENDER_LAYER_DIALOG));
  if (name != "sparks" && name != "halo") return;
  // They lie behind screens.
  Hide();
  EntryTimerEvent([this] { Show(); }, 60);
  if (name == "sparks") AddTask(MakeTask<GachaTapLightEffect>(GachaDrawType::MultipleWithMoney, engine::Vector3(0, -100, 0)));
  else if (f_halo == nullptr) f_halo = AddTask(MakeTask<GachaGetItem>());
  else if (!f_halo->IsLoading()) f_halo->IsOpened() ? f_halo->Close() : f_halo->Open(GachaGetItem::Type::Item);
}

void FrontScreen::OpenFooter() {
  Footer& footer = *Work().footer;
  using Button = Footer::Button;
  for (const Button button : {Button::Auto, Button::Play, Button::Team}) footer.Open(button);
  footer.SetAutoMode(f_playMode);
  footer.SetPlayButtonIcon(Define::CostType::Stamina);
  footer.SetButtonLabel(Button::Play, "-5");
  footer.ShowNoticeMark(Button::Team, -1, 5);
  footer.ShowButtonGuide(Button::Play, "Kick off!");
}

void FrontScreen::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button != Footer::Button::Auto) return;
  f_playMode = static_cast<GamePlayMode>((static_cast<int32_t>(f_playMode) + 1) % static_cast<int32_t>(GamePlayMode::Num));
  Work().footer->SetAutoMode(f_playMode);
}

void BuildDialogs(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<FrontMain>(); });
}
