/*
 * Asks for consent to the terms of service in a dialog and shows the terms themselves in a web
 * view. Both take their title from the master data and open themselves once their sprite is set.
 * Neither opens the other: the button for reading closes the dialog and leaves Item_0 as its
 * selection.
 */
#include "screens/title/TermsOfService.h"

#include "masterdata/Data.h"
#include "masterdata/Texts.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Button = Dialog::Button;

namespace {
constexpr Dialog::ButtonInfo BUTTONS[] = {
    {Button::No, "button_no"}, {Button::Yes, "button_yes"}, {Button::Item_0, "button_serviceterms"}};
const DialogLook LOOK{.name = "TermsOfServiceConfirmDialog",
                      .objectName = "TermsOfServiceConfirmDialog",
                      .layout = "MenuPrefabs/Dialogs/dialog_serviceterms",
                      .buttonSounds = {{{Button::No, Define::SE::Cancel}, {Button::Item_0, Define::SE::Select}}},
                      .buttons = BUTTONS};
}  // namespace

TermsOfServiceConfirmDialog::TermsOfServiceConfirmDialog() : Dialog(LOOK) {
  f_title = Data::GetText("TITLE_DIALOG_TITLE_SERVICE", true);
  f_message = Data::GetText("TITLE_DIALOG_MESSAGE_SERVICE", true);
}

void TermsOfServiceConfirmDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  Open();
}

void TermsOfServiceConfirmDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // The base class handles the press first; the extra close is for the reading button alone.
  if (GetSelectedButton() == Button::Item_0) Close();
}

TermOfService::TermOfService() {
  constexpr size_t TERMS = 1;
  const auto& pages = Data::GetURLInfoList();
  // TERMS counts from 0, so the list needs at least two entries. With one, 1 > 1 is false and the
  // template name is not set here.
  if (pages.size() > TERMS) f_templateName = pages[TERMS]->templateName;
}

void TermOfService::OnAwake() {
  WebViewMenu::OnAwake();
  SetName("TermOfService");
}

void TermOfService::OnMenuSpriteSet() {
  WebViewMenu::OnMenuSpriteSet();
  sprite().SetText(Data::GetText("WEBVIEW_TITLE_TEXT_TERM_OF_SERVICE", true), PARTS_NAME_TEXT_TITLE);
  Open();
}

}  // namespace Orvane
