/*
 * Defines, as constant data, the looks of dialogs that several screens share: which layout to
 * load, where it stands, how it is ordered and what is heard. Each look is constinit, so it is
 * complete before any dynamic initialiser runs. Sounds are copied into the look, while a list of
 * buttons is only a span, so the arrays behind it must live as long as the looks do. A field left
 * out keeps its default from DialogLook.
 */
#include "ui/DialogLooks.h"

namespace Orvane::DialogLooks {

using Button = Dialog::Button;
using MenuType = Menu::MenuType;
using SE = Define::SE;

namespace {
// Only two of the four places are filled. The others keep the pair of Button::None and SE::None,
// so Yes sounds as Decide, No as Cancel, and two places name no button.
constexpr std::array<DialogLook::ButtonSound, 4> ANSWERS{{{Button::Yes, SE::Decide}, {Button::No, SE::Cancel}}};
constexpr std::array<DialogLook::ButtonSound, 4> CLOSE{{{Button::Close, SE::Cancel}}};

// Ties each button value to the part that carries it in the layout. Here the part button_yes
// stands for Button::OK, so code that waits for Button::Yes would not match it.
constexpr Dialog::ButtonInfo COUNTER_BUTTONS[]{
    {Button::OK, "button_yes"}, {Button::No, "button_no"}, {Button::Plus, "button_plus"}, {Button::Minus, "button_minus"}};
constexpr Dialog::ButtonInfo DOWNLOAD_BUTTONS[]{{Button::No, "button_no"}, {Button::Yes, "button_yes"}};
}  // namespace

// A title and a message

constinit const DialogLook OK{.name = "OKDialog",
                              .objectName = "Dialog",
                              .layout = "MenuPrefabs/Dialogs/dialog_1_ok",
                              .loadPriority = Menu::LOAD_PRIORITY_HIGH};
// No menuType is given, so it stays Num and the type of the base class applies. TOP_YES_NO uses
// the same layout but asks for System.
constinit const DialogLook YES_NO{.name = "YesNoDialog",
                                  .objectName = "Dialog",
                                  .layout = "MenuPrefabs/Dialogs/dialog_1_yesno",
                                  .loadPriority = Menu::LOAD_PRIORITY_HIGH,
                                  .buttonSounds = ANSWERS};
constinit const DialogLook TOP_OK{.name = "OKDialog",
                                  .objectName = "Dialog",
                                  .layout = "MenuPrefabs/Dialogs/dialog_1_ok",
                                  .menuType = MenuType::System,
                                  .openSound = SE::Dialog};
constinit const DialogLook TOP_YES_NO{.name = "YesNoDialog",
                                      .objectName = "Dialog",
                                      .layout = "MenuPrefabs/Dialogs/dialog_1_yesno",
                                      .menuType = MenuType::System,
                                      .drawPriority = 2000,
                                      .openSound = SE::Dialog,
                                      .buttonSounds = ANSWERS};
// Without buttonSounds all four places stay at None. The draw priority of 1984 is 16 below the
// 2000 of the two network dialogs, so their values never tie.
constinit const DialogLook SYSTEM_OK{.name = "SystemOKDialog",
                                     .objectName = "SystemOKDialog",
                                     .layout = "MenuPrefabs/Dialogs/dialog_0_ok",
                                     .drawPriority = 1984,
                                     .openSound = SE::Error};
constinit const DialogLook NETWORK_OK{.name = "NetworkOKDialog",
                                      .objectName = "NetworkOKDialog",
                                      .layout = "MenuPrefabs/Dialogs/dialog_0_ok",
                                      .drawPriority = 2000,
                                      .openSound = SE::Alarm};
constinit const DialogLook NETWORK_YES_NO{.name = "NetworkYesNoDialog",
                                          .objectName = "NetworkYesNoDialog",
                                          .layout = "MenuPrefabs/Dialogs/dialog_0_yesno",
                                          .drawPriority = 2000,
                                          .openSound = SE::Alarm,
                                          .buttonSounds = ANSWERS};

// A number to choose. Its steps have a sound of their own, also while a button is held.

constinit const DialogLook NUMERIC_INPUT{
    .name = "NumericInputDialog",
    .layout = "MenuPrefabs/Subs/sub_shop_counter",
    .attachMode = AttachMode::None,
    .place = {0, -25},
    .title = {},
    .message = {},
    .buttonSounds = {
        {{Button::Plus, SE::None}, {Button::Minus, SE::None}, {Button::Yes, SE::TitleDecide}, {Button::No, SE::Cancel}}}};
// The four pairs fill the array, and a fifth would not compile. The answers here are OK and Close,
// where NUMERIC_INPUT has Yes and No, so the sounds have to name those buttons.
constinit const DialogLook REPEAT_PLAY{
    .name = "RepeatPlaySettingDialog",
    .objectName = "Dialog",
    .layout = "MenuPrefabs/Dialogs/dialog_farming_detail",
    .loadPriority = Menu::LOAD_PRIORITY_HIGH,
    .buttonSounds = {
        {{Button::Plus, SE::None}, {Button::Minus, SE::None}, {Button::OK, SE::TitleDecide}, {Button::Close, SE::Cancel}}}};
// The place {0, -30} keeps it in the middle on the first axis and moves it 30 hundredths of the
// way to the edge on the second. The message goes to the part index_total, and there is no title
// to fill.
constinit const DialogLook COUNTER{.name = "CounterDialog",
                                   .layout = "MenuPrefabs/Subs/sub_common_counter",
                                   .drawPriority = 50,
                                   .attachMode = AttachMode::None,
                                   .place = {0, -30},
                                   .title = {},
                                   .message = "index_total",
                                   .buttons = COUNTER_BUTTONS};

// Money, downloads, pages

constinit const DialogLook OWN_MONEY{.name = "OwnMoneyDialog",
                                     .layout = "MenuPrefabs/Dialogs/dialog_money_shop_3",
                                     .drawPriority = 2000,
                                     .attachMode = AttachMode::None,
                                     .openSound = SE::Dialog};
// The second name is that of a parent: text_title is meant below window, and text_message below
// table.
constinit const DialogLook COIN_SELECT{.name = "CoinSelectDialog",
                                       .layout = "MenuPrefabs/Dialogs/dialog_select_money",
                                       .title = {"text_title", "window"},
                                       .message = {"text_message", "table"},
                                       .buttonSounds = CLOSE};
// The message goes to text_message_t, which leaves text_message_b for the notes that
// DownloadConfirmDialog writes itself. Only No has a sound in this list, though DOWNLOAD_BUTTONS
// also holds Yes.
constinit const DialogLook DOWNLOAD_CONFIRM{.name = "Dialog",
                                            .objectName = "DownloadConfirmDialog",
                                            .layout = "MenuPrefabs/Dialogs/dialog_download_confirm",
                                            .message = "text_message_t",
                                            .openSound = SE::Information,
                                            .buttonSounds = {{{Button::No, SE::Cancel}}},
                                            .buttons = DOWNLOAD_BUTTONS};
/// Whoever derives from it writes the title.
constinit const DialogLook WEB_PAGE{.name = "WebViewMenu",
                                    .layout = "MenuPrefabs/Subs/sub_webview",
                                    .place = {0, 10},
                                    .title = {},
                                    .message = {},
                                    .buttonSounds = CLOSE};

}  // namespace Orvane::DialogLooks
