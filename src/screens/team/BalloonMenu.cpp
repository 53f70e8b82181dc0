/*
 * Shows a balloon with one of two button rows at a given point. Open with a type picks the row,
 * and SetPosition and HitTest measure that same row, so the type has to be chosen before either is
 * called.
 */
#include "screens/team/BalloonMenu.h"

#include "assets/ResourceLoader.h"
#include "graphics/Display.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Systems/buttons_balloon_team_2";
/// One row of buttons for each type.
constexpr std::string_view ROWS[] = {"buttons_1", "buttons_2"};
constexpr int32_t DRAW_PRIORITY = 2000;
constexpr float MARGIN = 8;

}  // namespace

void BalloonMenu::OnAwake() {
  Menu::OnAwake();
  SetName("BalloonMenu");
  ChangeMenuType(MenuType::SubScreen);
  DisableBase();
}

void BalloonMenu::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void BalloonMenu::OnMenuSpriteSet() {
  f_menuSprite = SetData(LAYOUT);
  f_menuSprite->SetDrawPriority(DRAW_PRIORITY);
  f_menuSprite->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::TEAM_SUB_STRENGTHENING, *f_menuSprite, STRENGTHENING);
  Idle();
}

void BalloonMenu::Open(BalloonType balloonType) {
  f_balloonType = balloonType;
  for (size_t type = 0; type < std::size(ROWS); ++type)
    f_menuSprite->SetShown(static_cast<BalloonType>(type) == balloonType, ROWS[type]);
  Open();
}

void BalloonMenu::SetPosition(const engine::Vector3& position) {
  const float width = f_menuSprite->GetSize({"ground", ROWS[static_cast<size_t>(f_balloonType)]}).x;
  // The farthest the window may lie from the middle. A range 1136 wide and a row of 336 leave
  // (1136 - 336) / 2 - 8 = 392. A row too wide gives 0, because a negative room would swap the
  // bounds of std::clamp, which it does not allow.
  const float room = std::max((Display::GetInstance()->GetRangeArea().x - width) / 2 - MARGIN, 0.0f);
  f_menuSprite->SetPosition(position);
  // Only the window is shifted against the sprite: at x 500 with a room of 392 it moves by -108.
  f_menuSprite->SetPosition({std::clamp(position.x, -room, room) - position.x, 0, 0}, "window");
}

engine::Vector3 BalloonMenu::GetNozzlePosition() const { return f_menuSprite->GetPositionByAbsolute("window_nozzle"); }
bool BalloonMenu::HitTest(const engine::Vector2& position) const {
  return IsOpened() && f_menuSprite->HitTest(position, {"ground", ROWS[static_cast<size_t>(f_balloonType)]});
}
void BalloonMenu::SetNotice(bool shown) { f_menuSprite->SetShown(shown, "notice"); }

}  // namespace Orvane
