/*
 * Builds a page that exercises the moving parts of a menu sprite: a long list, a counting number,
 * a pie chart and a pinhole. The layouts are JSON texts kept here, and each is turned into a
 * sprite by way of a short-lived scene object. The rows are made from their own layout and handed
 * to the list, which has them filled through a callback.
 */
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Json.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "framework/SystemConfig.h"
#include "graphics/Graphic.h"
#include "ui/MenuSprite.h"
#include "ui/MenuSpriteInfo.h"

using namespace Orvane;
using engine::SceneObject;

namespace {

constexpr char LAYOUT[] = R"({
  "use": "layout",
  "parts": {
    "scroll_view": {"use": "list", "size": [540, 470], "at": [0, -215]},
    "number": {"use": "number", "at": [-140, 335]},
    "text": {"use": "text", "fontSize": "small", "color": "quiet", "size": [240, 40], "at": [-140, 285], "text": "Fans in the stadium"},
    "piechart": {"use": "piechart", "size": [190, 190], "at": [-140, 150]},
    "view": {
      "size": [230, 310], "at": [150, 210], "UIImage": {"image": "white", "type": "sliced", "color": "grass"},
      "parts": {
        "ball": {"use": "image", "image": "ball", "size": [90, 90]},
        "pinhole": {"UIPinHole": {"color": "night", "raycastTarget": false, "holeLineShowed": true, "holeLineSize": 0.02, "holeLineColor": "sun"}}
      }
    }
  }
})";

// The callback in BuildLists finds its parts by the names text_name and star, so a new name here
// must be changed there too.
constexpr char ROW[] = R"({
  "size": [508, 84], "anchor": "top left", "pivot": [0, 1], "MenuSpriteInfo": {},
  "parts": {
    "paper": {"use": "box", "color": "paper", "margin": [4, 4, 4, 4]},
    "text_name": {"use": "text", "align": "left", "margin": [90, 0, 20, 0]},
    "star": {"use": "image", "image": "star", "anchor": "left", "size": [44, 44], "at": [48, 0]}
  }
})";

// Reads the layout as a template, makes an object of it and builds the sprite from that object's
// MenuSpriteInfo. The text must be valid JSON, since the parsed value is used unchecked.
MenuSprite* Show(const char* layout, const char* name) {
  SceneObject* source = engine::Template::Read(*engine::Json::Parse(layout), "Lists.cpp", name)->Instantiate();
  auto* sprite = Graphic::GetInstance()->AddMenuSprite();
  sprite->SetDataByMenuSpriteInfo(source->GetComponent<MenuSpriteInfo>());
  // The object served only as a source and would otherwise stay in the scene beside the sprite.
  source->scene().DestroyNow(source);
  return sprite;
}

}  // namespace

/// A thousand rows shown by nine, a number that counts, a pie chart, and a curtain with a hole.
void BuildLists(SceneObject* page, engine::Camera* camera) {
  // A config that is already set is kept. One is made only if there is none.
  if (Orvane::Object::systemConfig() == nullptr)
    Orvane::Object::SetSystemConfig(page->scene().Create("K4")->AddComponent<SystemConfig>());
  MenuSprite* sprite = Show(LAYOUT, "lists");
  sprite->sceneObject()->SetParent(page, false);
  sprite->GetGameObject()->GetComponent<engine::Canvas>()->worldCamera = camera;
  sprite->SetScrollItemCallBack([](MenuSprite* item, int32_t index) {
    // The index starts at 0 and the label at 1. Every third row from the first, such as 0, 3 and
    // 6, gets the golden star.
    item->SetText("No. " + std::to_string(index + 1) + "  ミッドフィルダー", "text_name");
    item->SetColor(index % 3 == 0 ? Color(255, 184, 0) : Color(201, 217, 240), "star");
  });
  // The view is 470 high and a row 84, so at most seven rows can be in sight at once, and nine
  // leave some to spare.
  for (int32_t i = 0; i < 9; i++) sprite->AddScrollItem(Show(ROW, "row"));
  sprite->SetScrollItemMax(1000);
  sprite->SetScrollVelocity(-900);

  using enum Interpolation::LoopType;
  sprite->MoveNumberVolume(123456, {120, Interpolation::Mode::OutExpo, PingPong});
  const Color colors[] = {Color(28, 134, 255), Color(18, 191, 107), Color(255, 184, 0), Color(255, 90, 95)};
  // The elements get the values 4, 3, 2 and 1, each with its own color.
  for (int32_t i = 0; i < 4; i++) sprite->AddPieChartElement(4 - i, colors[i]);
  // The size is set first, to give the movement to 0.3 its starting point.
  sprite->SetPinHoleSize(0.05f);
  sprite->MovePinHoleSize(0.3f, {45, Interpolation::Mode::Linear, PingPong});
}
