/*
 * Shows the settings in three pages and writes changes into the local save data. The table ITEMS
 * describes each setting, and pressed controls are looked up there by name. f_config points
 * straight at the save data, so a switch or slider changes it at once, but OnClose saves it and
 * applies picture quality and frame rate. Volumes are turned in f_soundVolumes and copied over by
 * UpdateSoundVolume. UpdatePage brings the controls in line with the values; as setting a slider
 * can report a change, f_sliderSoundEnabled is false while sliders are being set.
 */
#include "screens/home/Config.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/CommonRequests.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "rules/Choices.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/TapEffect.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using Settings = LocalSettings::Config;
using Network::Connector::PushNotificationSetting;

namespace {

constexpr std::string_view SCREEN = "MenuPrefabs/Subs/sub_setting", DIAL = "MenuPrefabs/Systems/child_setting_0",
                           ROW = "MenuPrefabs/Systems/child_scroll_setting_0";
constexpr std::array<std::string_view, 3> TABS = {"button_0", "button_1", "button_2"};
// The pairs run opposite ways: picture 1 is the chosen tab, but picture 0 is a switch that is on.
constexpr int32_t IMAGE_NO_UNSELECT = 0, IMAGE_NO_SELECTED = 1, IMAGE_NO_ON = 0, IMAGE_NO_OFF = 1;

// The numbers are stored: they are the bits of what the player has seen.
constexpr int32_t ITEM_SYSTEM_PERFORMANCE_PRIORITIZE = 15, ITEM_SYSTEM_FRAME_RATE = 16, ITEM_SYSTEM_MESSAGE_SPEED = 17;

// One setting. `no` is its bit in configAddedItemsNotify and also picks its sprite, so it has to
// be unique and stay the same, wherever the entry stands in the table.
struct Item {
  int32_t no;
  Config::Page page;
  /// In the page's list; 0 for what is not shown.
  int32_t row;
  std::string_view name;
  std::string_view title;
  // Null for volumes and sliders, whose values are not bools: UpdatePage, Reset and the handlers
  // treat those by hand.
  bool Settings::*field = nullptr;
  bool standard = false;
  Config::ItemType type = Config::ItemType::Switch;
  std::array<std::string_view, 3> labels{};
};
constexpr auto SOUND_PAGE = Config::Page::SoundVolume, GAME_PAGE = Config::Page::Game, SYSTEM_PAGE = Config::Page::System;
// The volumes have to come first, in the order of their numbers, because they are found as
// ITEMS[SOUND_VOLUME_VOICE] or among the first SOUND_VOLUME_NUM. For the rest, the order here is
// the order on the page: ChangePage adds rows as it meets them and asks of `row` only whether it
// is above 0. So 5 is listed before 4.
constexpr Item ITEMS[] = {
    {0, SOUND_PAGE, 0, "button_volume_bgm", "CONFIG_VOLUME_BGM", nullptr, false, Config::ItemType::Volume},
    {1, SOUND_PAGE, 0, "button_volume_voice", "CONFIG_VOLUME_VOICE", nullptr, false, Config::ItemType::Volume},
    {2, SOUND_PAGE, 0, "button_volume_se", "CONFIG_VOLUME_SE", nullptr, false, Config::ItemType::Volume},
    {3, GAME_PAGE, 0, "button_game_field_rotation_enable", "CONFIG_FIELD_ROTATION", &Settings::fieldRotationEnabled},
    {5, GAME_PAGE, 1, "button_game_double_touch_enable", "CONFIG_DOUBLE_TOUCH_SHOT", &Settings::doubleTouchShotEnabled},
    {4, GAME_PAGE, 2, "button_game_pull_anyware_enable", "CONFIG_PULL_ANYWARE", &Settings::pullAnywhereEnabled, true},
    {6, GAME_PAGE, 3, "button_game_screen_auto_sleep_enable", "CONFIG_SCREEN_AUTO_SLEEP_DISABLED", &Settings::gameDeviceScreenAutoSleepDisabled},
    {7, GAME_PAGE, 4, "button_game_kizuna_circle_show_enable", "CONFIG_KIZUNA_CIRCLE_SHOW_ENABLE", &Settings::gameKizunaCircleShowned},
    {8, GAME_PAGE, 5, "button_game_circle_color_enable", "CONFIG_CIRCLE_COLOR_ENABLE", &Settings::gameSpecialMoveCircleColorEnabled},
    {9, GAME_PAGE, 6, "button_game_stamp_mute_enable", "CONFIG_STAMP_MUTE_ENABLE", &Settings::gameStampMuteEnabled},
    {10, GAME_PAGE, 7, "button_game_advice_enable", "CONFIG_ADVICE_ENABLE", &Settings::gameAdviceEnabled, true},
    {11, GAME_PAGE, 8, "button_game_auto_play_enable", "CONFIG_AUTO_PLAY_ENABLE", &Settings::gameAutoPlayEnabled},
    {12, GAME_PAGE, 9, "button_game_semi_auto_enable", "CONFIG_SEMI_AUTO_ENABLE", &Settings::gameSemiAutoEnabled},
    {13, GAME_PAGE, 10, "button_game_movie_speed_up_enable", "CONFIG_MOVIE_SPEED_UP_ENABLE", &Settings::movieSpeedUpEnabled},
    {14, GAME_PAGE, 11, "button_game_result_auto_send_enable", "CONFIG_RESULT_AUTO_SENDING", &Settings::gameResultAutoTransition},
    {22, GAME_PAGE, 12, "button_game_skill_select_skip_enable", "CONFIG_SKILL_SELECT_SKIP_ENABLE", &Settings::gameSpecialMoveSelectSkip},
    {ITEM_SYSTEM_PERFORMANCE_PRIORITIZE, SYSTEM_PAGE, 1, "slider_performance_prioritize", "CONFIG_PERFORMANCE_PRIORITIZE", nullptr, false,
     Config::ItemType::Slider_3, {"CONFIG_PERFORMANCE_PRIORITIZE_LOW", "CONFIG_PERFORMANCE_PRIORITIZE_MIDDLE", "CONFIG_PERFORMANCE_PRIORITIZE_HIGH"}},
    {ITEM_SYSTEM_FRAME_RATE, SYSTEM_PAGE, 2, "slider_system_flame_rate", "CONFIG_FRAME_RATE", nullptr, false, Config::ItemType::Slider_2,
     {"CONFIG_FRAME_RATE_LOW", "CONFIG_FRAME_RATE_HIGH"}},
    {ITEM_SYSTEM_MESSAGE_SPEED, SYSTEM_PAGE, 3, "slider_system_message_speed", "CONFIG_MESSAGE_SPEED", nullptr, false, Config::ItemType::Slider_3,
     {"CONFIG_MESSAGE_SPEED_NORMAL", "CONFIG_MESSAGE_SPEED_FAST", "CONFIG_MESSAGE_SPEED_TOO_FAST"}},
    {18, SYSTEM_PAGE, 4, "button_system_touch_effect_enable", "CONFIG_TOUCH_EFFECT", &Settings::tapEffectEnabled, true},
    {19, SYSTEM_PAGE, 0, "button_system_recovery_notify_enable", "CONFIG_RECOVERY_NOTIFY", &Settings::recoveryNotifyEnabled, true},
    {20, SYSTEM_PAGE, 0, "button_system_notlogin_nofify_enable", "CONFIG_NOT_LOGIN_NOTIFY", &Settings::notLoginNotifyEnabled, true},
    {21, SYSTEM_PAGE, 0, "button_system_event_nofify_enable", "CONFIG_EVENT_NOTIFY", &Settings::eventNotifyEnabled, true},
};
// An entry added to the table needs ITEM_MAX raised with it. Its number must stay below 32, as 1u
// << no makes its bit.
static_assert(std::size(ITEMS) == Config::ITEM_MAX);
/// Known from the start: pulling anywhere, news of events, and what the list has gained last.
constexpr uint32_t ALWAYS_SEEN = 1u << 4 | 1u << 21 | 1u << 22 | 1u << 23;

/// Stops of a slider by the number of the setting.
constexpr std::array<float, 3> THREE_STOPS = {0, 0.5f, 1};
/// -1 between two stops.
int32_t StopAt(float value) {
  // Exact comparison is enough, as 0, 0.5 and 1 are exact in a float: 0.5 gives 1, while 0.3 gives
  // -1.
  const auto stop = std::ranges::find(THREE_STOPS, value);
  return stop != THREE_STOPS.end() ? static_cast<int32_t>(stop - THREE_STOPS.begin()) : -1;
}

std::string TextOf(std::string_view name) {
  // A name without a text is shown as it stands, and an empty one stays empty, which blanks the
  // labels that an entry does not use.
  const std::string text = name.empty() ? std::string() : Data::GetText(name, true);
  return text.empty() ? std::string(name) : text;
}

template <class E>
void Clamp(E& value, E first, E last, E standard) {
  // Unlike std::clamp, a value out of range becomes the standard and not the nearer end. The
  // comparison goes by the enum's numbers, so for the frame rate _60 must come before _15.
  if (value < first || value > last) value = standard;
}

}  // namespace

// Life

void Config::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("Config");
  SetPlayGuide(Define::URLType::PlayGuide_Config);
  TakeBars(Data::GetText("CONFIG_HEADER_NAME", true));
  DisableButtonAtOpened();
  // A pointer into the save data, not a copy: there is no earlier state to go back to when the
  // screen is left.
  f_config = &Work().localSaveData->config;
  for (int32_t* volume : {&f_config->bgmVolume, &f_config->voiceVolume, &f_config->seVolume})
    *volume = std::clamp(*volume, 0, 100);
  // Taken after the clamp, so the dials start within 0 to 100, as the digits and the rotation
  // expect.
  f_soundVolumes = {f_config->bgmVolume, f_config->voiceVolume, f_config->seVolume};
  Clamp(f_config->frameRate, Define::FrameRate::_60, Define::FrameRate::_15, Define::FrameRate::_30);
  Clamp(f_config->renderQuality, Define::RenderQuality::Low, Define::RenderQuality::High, Define::RenderQuality::High);
  Clamp(f_config->messageSpeed, Define::MessageSpeed::Normal, Define::MessageSpeed::All, Define::MessageSpeed::Normal);
  // Back compares with this to see whether the server has to be told.
  f_eventNotifyEnabled = f_config->eventNotifyEnabled;
  f_page = Page(Choices().configPage);
  f_config->configAddedItemsNotify |= ALWAYS_SEEN;
}

void Config::OnLoad() { resourceLoader()->LoadRsPrefab({SCREEN, DIAL, ROW}, this); }

void Config::OnMenuSpriteSet() {
  // Every place starts as a row. Then the base gets its own layout, and the SOUND_VOLUME_NUM
  // places from 1 on become dials.
  std::vector<std::string_view> layouts(SPRITE_NUM, ROW);
  layouts[SPRITE_BASE] = SCREEN;
  std::fill_n(layouts.begin() + 1, +SOUND_VOLUME_NUM, DIAL);
  f_menuSprites = SetData(layouts, 0, 1);
  MenuSprite& base = *f_menuSprites[SPRITE_BASE];
  base.SetDrawPriority(2);
  base.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided);
  base.SetPositionByRatio({0, -4});
  ChangePage(f_page);
  Open();
}

void Config::OnOpen(int32_t groupNo) {
  HeaderSubScreen::OnOpen(groupNo);
  Footer& footer = *Work().footer;
  footer.Open(Footer::BaseType::Normal);
  for (const Footer::Button button : {Footer::Button::Back, Footer::Button::Reset}) footer.Open(button, 0, true, false);
}

void Config::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  f_sliderSoundEnabled = true;
  EnableAllButton();
  // Comes after EnableAllButton, so that the centre button's own state is set last.
  UpdatePage();
}

void Config::OnClose(int32_t groupNo) {
  HeaderSubScreen::OnClose(groupNo);
  Work().localSaveData->Save(true);
  // Quality and frame rate wait until here; moving their sliders only stores them. Volume and
  // touch effect act at once.
  Work().SetRenderQuality(f_config->renderQuality);
  Work().ChangeFrameRate(f_config->frameRate, true);
  Work().footer->Close();
}

void Config::OnDestroy() { Choices().configPage = +f_page; }

void Config::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_OK_DIALOG) f_okDialog = nullptr;
}

// Pages

void Config::SetItems() {
  for (const Item& item : ITEMS) {
    MenuSprite& sprite = ItemSprite(item.no);
    if (item.type == ItemType::Volume) {
      sprite.Hook(f_menuSprites[SPRITE_BASE]->GetGameObject("null_volume_" + std::to_string(item.no)));
      sprite.SetButtonName(item.name);
      sprite.SetDrawPriority(3);
      // A dial is turned rather than pressed, so it sounds at the touch and is silent when
      // decided.
      sprite.SetButtonSound(+Define::SE::None, ButtonStatus::Decided);
      sprite.SetButtonSound(+Define::SE::Select, ButtonStatus::Touched);
    } else {
      constexpr std::pair<ItemType, std::string_view> PANELS[] = {
          {ItemType::Slider_2, "pannel_slider_2"}, {ItemType::Slider_3, "pannel_slider"}, {ItemType::Switch, "pannel_onoff"}};
      // The row layout carries a panel for each kind of control here; the one that fits is shown
      // and the others are hidden.
      for (const auto& [type, panel] : PANELS) sprite.SetShown(type == item.type, panel);
      item.type == ItemType::Switch ? sprite.SetButtonName(item.name) : sprite.SetSliderName(item.name);
      sprite.SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
      sprite.SetText(TextOf(item.labels[0]), "text_label_0");
      sprite.SetText(TextOf(item.labels[1]), "text_label_1");
      sprite.SetText(TextOf(item.labels[2]), "text_label_2");
    }
    sprite.SetText(TextOf(item.title), "text_item");
    // A clear bit means that the player has not seen the setting. For number 5 the mask is 1 << 5
    // = 32.
    sprite.SetShown((f_config->configAddedItemsNotify & 1u << item.no) == 0, "notice");
  }
}

void Config::ChangePage(Page page) {
  f_page = page;
  MenuSprite& base = *f_menuSprites[SPRITE_BASE];
  base.ClearScrollItems("scroll_view");
  // The notices are set before the loop below marks this page as seen, so a new setting keeps its
  // notice for this visit and loses it at the next change of page.
  UpdatePageNotify();
  SetItems();
  base.SetShown(page == Page::SoundVolume, "volume");
  base.SetShown(page != Page::SoundVolume, "scroll_view");
  for (size_t i = 0; i < TABS.size(); ++i) {
    const bool selected = Page(i) == page;
    base.SetSwitchImageNo(selected ? IMAGE_NO_SELECTED : IMAGE_NO_UNSELECT, TABS[i]);
    // The chosen tab cannot be pressed again, which would only rebuild the same page.
    selected ? base.DisableButton(TABS[i]) : base.EnableButton(TABS[i]);
  }
  int32_t rows = 0;
  for (const Item& item : ITEMS) {
    // Settings that are not listed count as seen as well, and so do the volumes, as the bit is set
    // before they are skipped.
    if (item.page == page) f_config->configAddedItemsNotify |= 1u << item.no;
    if (item.type == ItemType::Volume) continue;
    MenuSprite& sprite = ItemSprite(item.no);
    const bool listed = item.page == page && item.row > 0;
    sprite.SetShown(listed);
    if (!listed) continue;
    base.AddScrollItem(&sprite, "scroll_view");
    ++rows;
  }
  if (rows > 0) base.SetScrollItemMax(rows, "scroll_view");
  UpdatePage();
}

/// How many settings of each page are new to the player.
void Config::UpdatePageNotify() {
  for (size_t i = 0; i < TABS.size(); ++i) {
    const auto added = std::ranges::count_if(
        ITEMS, [&](const Item& item) { return item.page == Page(i) && (f_config->configAddedItemsNotify & 1u << item.no) == 0; });
    f_menuSprites[SPRITE_BASE]->SetShown(added > 0, {"notice", TABS[i]});
    if (added > 0) f_menuSprites[SPRITE_BASE]->SetText(std::to_string(added), {"text_value", TABS[i]});
  }
}

void Config::UpdatePage() {
  for (const Item& item : ITEMS)
    if (item.page == f_page && item.field != nullptr)
      ItemSprite(item.no).SetSwitchImageNo(f_config->*item.field ? IMAGE_NO_ON : IMAGE_NO_OFF, item.name);
  if (f_page == Page::System) {
    // The enum's number serves as the index of the stop, the reverse of StopAt, so it must lie
    // within 0 to 2.
    ItemSprite(ITEM_SYSTEM_PERFORMANCE_PRIORITIZE).SetSliderValue(THREE_STOPS[static_cast<size_t>(f_config->renderQuality)]);
    // A rate other than _60 stands at the low stop, _15 included.
    ItemSprite(ITEM_SYSTEM_FRAME_RATE).SetSliderValue(f_config->frameRate == Define::FrameRate::_60 ? 1 : 0);
    ItemSprite(ITEM_SYSTEM_MESSAGE_SPEED).SetSliderValue(THREE_STOPS[static_cast<size_t>(f_config->messageSpeed)]);
    // The centre button is awake only while it would change something; the same holds for the
    // volumes below.
    ShowCenterButton("CONFIG_FOOTER_BUTTON_ENERGY_SAVING_TEXT",
                     f_config->renderQuality != Define::RenderQuality::Low || f_config->frameRate != Define::FrameRate::_30);
  } else if (f_page == Page::SoundVolume) {
    UpdateSoundVolume();
    const auto& [bgm, voice, se] = f_soundVolumes;
    ShowCenterButton("CONFIG_FOOTER_BUTTON_ADJUST_TO_BGM_TEXT", voice != bgm || se != bgm);
  } else {
    Work().footer->Close(Footer::Button::Center);
  }
}

void Config::ShowCenterButton(std::string_view textName, bool enabled) {
  constexpr Footer::Button CENTER = Footer::Button::Center;
  Footer& footer = *Work().footer;
  footer.SetButtonLabel(CENTER, Data::GetText(textName, true));
  footer.Open(CENTER, 0, false, false);
  AllowButtonOfFooter(enabled, CENTER);
}

// How loud

void Config::UpdateSoundVolume() {
  constexpr std::pair<std::string_view, int32_t> DIGITS[] = {{"xx0", 1}, {"x0x", 10}, {"0xx", 100}};
  constexpr float DIGIT_WIDTH = 36;
  for (int32_t i = 0; i < SOUND_VOLUME_NUM; ++i) {
    const int32_t volume = f_soundVolumes[static_cast<size_t>(i)];
    MenuSprite& dial = ItemSprite(i);
    // However many there are, they stand in the middle.
    float place = volume >= 100 ? DIGIT_WIDTH : volume >= 10 ? DIGIT_WIDTH / 2 : 0;
    // The units are placed first, at the right, and each further digit 36 to the left: 42 has its
    // 2 at 18 and its 4 at -18, and 100 stands at 36, 0 and -36. Leading zeros are hidden, but the
    // units always show, so silence reads 0.
    for (const auto& [part, unit] : DIGITS) {
      dial.SetImage("number_volume_" + std::to_string(volume / unit % 10), part);
      dial.SetShown(volume >= unit || unit == 1, part);
      dial.SetPosition({place, 0, 0}, part);
      place -= DIGIT_WIDTH;
    }
    // From 230 degrees at 0, through 90 at 50, to -50 at 100: a turn of 280 in all.
    dial.SetRotation({0, 0, static_cast<float>(volume) * -2.8f + 230}, "rotation_hole");
  }
  f_config->bgmVolume = f_soundVolumes[SOUND_VOLUME_BGM];
  f_config->voiceVolume = f_soundVolumes[SOUND_VOLUME_VOICE];
  f_config->seVolume = f_soundVolumes[SOUND_VOLUME_SE];
  // The players take a share of 1: a volume of 80 becomes 0.8.
  const auto share = [this](int32_t i) { return static_cast<float>(f_soundVolumes[static_cast<size_t>(i)]) * 0.01f; };
  SOUND::BGM().VOLUME_MASTER_SET(share(SOUND_VOLUME_BGM));
  SOUND::VOICE().VOLUME_MASTER_SET(share(SOUND_VOLUME_VOICE));
  SOUND::SE().VOLUME_MASTER_SET(share(SOUND_VOLUME_SE));
}

void Config::OnButtonDowned(std::string_view buttonName, int32_t, int32_t) {
  if (buttonName == ITEMS[SOUND_VOLUME_VOICE].name) SOUND::VOICE().PLAY(Define::CommonVoice::Config);
}

/// A finger turns a dial: to the right, or round it.
void Config::OnButtonTouched(std::string_view buttonName, int32_t, int32_t, int32_t touchingTime) {
  const auto dial =
      std::find_if(ITEMS, ITEMS + SOUND_VOLUME_NUM, [buttonName](const Item& item) { return item.name == buttonName; });
  if (dial == ITEMS + SOUND_VOLUME_NUM) return;
  int32_t& volume = f_soundVolumes[static_cast<size_t>(dial->no)];
  const engine::Vector3 position = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::View);
  const engine::Vector3 last = std::exchange(f_lastTouchPosition, position);
  // The position is stored before this return, so the first movement is measured from the new
  // touch and not from where the last one ended.
  if (touchingTime == 0) return void(f_turned = 0);
  const float x = last.x - position.x, y = last.y - position.y;
  const bool upright = std::abs(y) > std::abs(x);
  // An upright stroke follows the rim of the dial, so its sense turns over at 50: below that a
  // falling y makes it quieter, from 50 on louder. A stroke with equal parts counts as sideways.
  const bool down = upright ? (volume < 50 ? y > 0 : y < 0) : x > 0;
  f_turned += down ? -std::hypot(x, y) : std::hypot(x, y);
  // Whole steps are taken and the rest is kept for the next call, so slow turning is not lost:
  // 2.75 gives 2 and leaves 0.75, -1.5 gives -1 and leaves -0.5.
  const auto steps = static_cast<int32_t>(f_turned);
  f_turned -= static_cast<float>(steps);
  volume = std::clamp(volume + steps, 0, 100);
  UpdatePage();
}

// Switches, sliders and the bar below

void Config::OnButtonDecided(std::string_view buttonName, int32_t, int32_t) {
  const auto tab = std::ranges::find(TABS, buttonName);
  if (tab == TABS.end()) return;
  // Building the page sets sliders, whose events would otherwise store values and play a sound.
  f_sliderSoundEnabled = false;
  ChangePage(Page(tab - TABS.begin()));
  f_sliderSoundEnabled = true;
}

void Config::OnScrollButtonDecided(int32_t, std::string_view buttonName, int32_t, int32_t) {
  const auto item = std::ranges::find(ITEMS, buttonName, &Item::name);
  // Sliders have no field and end here; they report through OnScrollSliderValueChanged.
  if (item == std::end(ITEMS) || item->field == nullptr) return;
  f_config->*item->field = !(f_config->*item->field);
  // The other switches are only stored here; this one takes effect at once.
  if (item->field == &Settings::tapEffectEnabled) ShowTapEffect();
}

void Config::ShowTapEffect() const { f_config->tapEffectEnabled ? Work().tapEffect->Show() : Work().tapEffect->Hide(); }

void Config::OnScrollSliderValueChanged(int32_t, std::string_view sliderName, int32_t, int32_t) {
  // Pages that are being built set their sliders.
  if (!f_sliderSoundEnabled) return;
  const auto item = std::ranges::find(ITEMS, sliderName, &Item::name);
  if (item == std::end(ITEMS)) return;
  // The value has to be read from the panel that SetItems showed for this type, as the row holds
  // both kinds of slider.
  const float value = ItemSprite(item->no).GetSliderValue({item->name, item->type == ItemType::Slider_2 ? "pannel_slider_2" : "pannel_slider"});
  // Between two stops this is -1 and a setting with three stops stays as it was; UpdatePage then
  // puts the slider back on the stored one.
  const int32_t stop = StopAt(value);
  if (item->no == ITEM_SYSTEM_FRAME_RATE) f_config->frameRate = value >= 1 ? Define::FrameRate::_60 : Define::FrameRate::_30;
  else if (item->no == ITEM_SYSTEM_PERFORMANCE_PRIORITIZE && stop != -1) f_config->renderQuality = Define::RenderQuality(stop);
  else if (item->no == ITEM_SYSTEM_MESSAGE_SPEED && stop != -1) f_config->messageSpeed = Define::MessageSpeed(stop);
  SOUND::SE().PLAY(Define::SE::Set);
  // Without this, a slider set by UpdatePage could lead back into this method.
  f_sliderSoundEnabled = false;
  UpdatePage();
  f_sliderSoundEnabled = true;
}

void Config::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (button == Footer::Button::Reset) return Reset();
  if (button == Footer::Button::Center && f_page == Page::System) return SaveEnergy();
  if (button == Footer::Button::Center && f_page == Page::SoundVolume) {
    // Voice and effects take over the bgm volume. UpdatePage then puts the centre button to sleep,
    // as nothing differs any more.
    f_soundVolumes.fill(f_soundVolumes[SOUND_VOLUME_BGM]);
    return UpdatePage();
  }
  if (button != Footer::Button::Back) return;
  // A switch turned twice is back at its first value and needs no request.
  if (f_config->eventNotifyEnabled == f_eventNotifyEnabled) return Close(true);
  using Type = PushNotificationSetting::Type;
  // The screen closes only when the request succeeds; a failure leaves it open, and pressing Back
  // tries again.
  ConnectServer(Network::MakeRequest<PushNotificationSetting>(f_config->eventNotifyEnabled ? Type::Accept : Type::Block),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType, int32_t) {
                  if (success) Close(true);
                }));
}

void Config::Reset() {
  if (f_page == Page::SoundVolume) f_soundVolumes.fill(100);
  for (const Item& item : ITEMS) {
    // Field rotation keeps the player's value. Settings that are not listed are reset too, so this
    // can change eventNotifyEnabled and make Back send a request.
    const bool turned = item.field != &Settings::fieldRotationEnabled;
    if (item.page == f_page && item.field != nullptr && turned) f_config->*item.field = item.standard;
  }
  if (f_page == Page::System) {
    f_config->messageSpeed = Define::MessageSpeed::Normal;
    f_config->frameRate = Define::FrameRate::_30;
    f_config->renderQuality = Define::RenderQuality::Middle;
    // The loop above may have turned the touch effect on, and storing the value does not show it.
    ShowTapEffect();
  }
  f_sliderSoundEnabled = false;
  UpdatePage();
  f_sliderSoundEnabled = true;
}

void Config::SaveEnergy() {
  f_menuSprites[SPRITE_BASE]->SetScrollValue(0, "scroll_view");
  f_config->renderQuality = Define::RenderQuality::Low;
  f_config->frameRate = Define::FrameRate::_30;
  f_sliderSoundEnabled = false;
  UpdatePage();
  f_sliderSoundEnabled = true;
  // Comes after the settings are stored: with the dialog still there they are set again, but no
  // second one opens.
  if (f_okDialog != nullptr) return;
  f_okDialog = CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("CONFIG_ENERGY_SAVING_NOTIFY_DIALOG", true))),
                               CHILD_MENU_OK_DIALOG);
  f_okDialog->SetOpenSound(Define::SE::Information);
}

}  // namespace Orvane
