/*
 * Shows a bar of five buttons and remembers which one was pressed, for its owner to read with
 * GetSelectedButton. Whether the equipment button and the notice are shown may be set before the
 * layout is there: the setters store it, and OnMenuSpriteSet applies it to the new bar before it
 * opens the menu.
 */
#include "screens/team/TeamFooter.h"

#include "assets/ResourceLoader.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_footer_team_character";
// The index is the value of Button, from Back at 0 to Kizuna at 4, so both orders must change
// together. None is -1 and must not be passed to NameOf.
constexpr std::array<std::string_view, 5> ButtonNames{"button_back", "button_1", "button_2", "button_3", "button_4"};
/// Over the card.
constexpr int32_t DRAW_PRIORITY = 10;

std::string_view NameOf(TeamFooter::Button button) { return ButtonNames[static_cast<size_t>(button)]; }

}  // namespace

void TeamFooter::OnAwake() {
  Menu::OnAwake();
  SetName("TeamFooter");
  ChangeMenuType(MenuType::Dialog);
}

void TeamFooter::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void TeamFooter::OnMenuSpriteSet() {
  f_bar = SetData(LAYOUT);
  f_bar->SetAttachMode(AttachMode::Bottom, AttachScreenSize::Adjust);
  f_bar->SetDrawPriority(DRAW_PRIORITY);
  f_bar->SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, NameOf(Button::Back));
  SetEquipmentShown(f_equipmentShown);
  SetNotice(f_notice);
  Open();
}

void TeamFooter::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const auto button = std::ranges::find(ButtonNames, buttonName);
  // Back is final: a later press cannot replace it, while another choice can still change.
  if (button != ButtonNames.end() && f_selectedButton != Button::Back)
    f_selectedButton = static_cast<Button>(button - ButtonNames.begin());
}

void TeamFooter::SetButtonPushed(Button button) {
  for (const Button each : {Button::Equipment, Button::Strengthen, Button::Rankup, Button::Kizuna})
    f_bar->SetSwitchImageNo(each == button, NameOf(each));
}

void TeamFooter::SetEquipmentShown(bool shown) {
  f_equipmentShown = shown;
  if (f_bar != nullptr) f_bar->SetShown(shown, NameOf(Button::Equipment));
}

void TeamFooter::SetNotice(bool canRankup) {
  f_notice = canRankup;
  if (f_bar != nullptr) f_bar->SetShown(canRankup, {"notice", NameOf(Button::Rankup)});
}

}  // namespace Orvane
