/*
 * Builds small trees of scene objects by code. A Create function makes an object with a rectangle,
 * adds the widget's component, then hangs dressed children below it and links them into the
 * component's fields. Make, MakeArea and MakeDress make the objects, Put lays them out, and Dress
 * picks between the caller's picture and the built-in skin. Nothing is kept here between calls,
 * and new objects go to the scene that is current at that moment. CreateText and CreateScrollBar
 * also serve the larger widgets, so a change to them shows there too.
 */
#include "ui/UICreator.h"

#include "engine/Image.h"
#include "engine/Resources.h"
#include "engine/World.h"
#include "ui/DisplayWidgets.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIButton.h"
#include "ui/UIInputField.h"
#include "ui/UIPinHole.h"
#include "ui/UIScrollView.h"
#include "ui/UISlider.h"
#include "ui/UITextPro.h"
#include "ui/UIToggle.h"
#include "ui/ValueWidgets.h"

namespace Orvane::UICreator {

using engine::RectTransform;
using engine::SceneObject;
using engine::Vector2;

namespace {

constexpr Vector2 MIDDLE{0.5f, 0.5f};

// Where the anchors coincide, size is the rectangle's own size. Where they lie apart, it is added
// to the stretch between them, so a negative size leaves a margin.
struct Place {
  Vector2 anchorMin = MIDDLE, anchorMax = MIDDLE, pivot = MIDDLE, size, position;
};
constexpr Place WHOLE{.anchorMin = {0, 0}, .anchorMax = {1, 1}};

// Writes every value, so what a Place leaves out goes back to its default. It may be used again on
// an object that has already been placed.
RectTransform* Put(SceneObject& object, const Place& place) {
  RectTransform* rect = AddRectTransform(object);
  rect->SetAnchors(place.anchorMin, place.anchorMax);
  rect->SetPivot(place.pivot);
  rect->SetSizeDelta(place.size);
  rect->SetAnchoredPosition(place.position);
  return rect;
}

// The rectangle goes on before the component, so that the component finds it from the start.
template <class T>
T* Make(std::string_view name, SceneObject* parent) {
  SceneObject* object = CreateGameObject(name, parent);
  AddRectTransform(*object);
  return object->AddComponent<T>();
}

SceneObject* MakeArea(std::string_view name, SceneObject* parent, const Place& place) {
  SceneObject* object = CreateGameObject(name, parent);
  Put(*object, place);
  return object;
}

/// An image that lies behind or inside a control.
UIImage* Dress(SceneObject& object, const Picture& sprite, BuiltinSpriteType skin,
               engine::ImageType type = engine::ImageType::Sliced) {
  auto* image = object.AddComponent<UIImage>();
  // The skin is loaded only when the caller gives no picture.
  image->image = sprite != nullptr ? sprite : GetBuiltinSprite(skin);
  image->type = type;
  return image;
}
UIImage* MakeDress(std::string_view name, SceneObject* parent, const Place& place, const Picture& sprite, BuiltinSpriteType skin,
                   engine::ImageType type = engine::ImageType::Sliced) {
  return Dress(*MakeArea(name, parent, place), sprite, skin, type);
}

// Appends an entry instead of replacing one: a second call would colour a second image as well.
void Tint(PressWidget& widget, UIImage* image) {
  widget.enabledColor = true;
  PressWidget::ColorInfo color;
  color.graphicObject = image;
  widget.colorInfos.push_back(color);
}

// Starts from CreateText, so the text takes no touches and leaves them to the field's image. Rich
// text is off, so that typed tags stay visible as they were typed.
UIText* MakeFieldText(std::string_view name, SceneObject* parent, std::string_view text, float alpha) {
  UIText* made = CreateText(parent);
  made->sceneObject()->SetName(name);
  made->SetText(text);
  made->richText = false;
  constexpr float INK = 50 / 255.0f;
  made->SetColor({INK, INK, INK, alpha});
  Place place = WHOLE;
  // In a field of 160 by 30 this leaves 140 by 17 for the text.
  place.size = {-20, -13}, place.position = {0, -0.5f};
  Put(*made->sceneObject(), place);
  return made;
}

}  // namespace

// The type is the index into BuiltinSpriteNames, so the enum and the paths must keep the same
// order. Num has no path.
Picture GetBuiltinSprite(BuiltinSpriteType type) {
  return engine::Resources::Get().Load<engine::Image>(BuiltinSpriteNames[type]);
}

SceneObject* CreateGameObject(std::string_view name, SceneObject* parent) {
  SceneObject* object = engine::World::Current().scene().Create(name);
  if (parent != nullptr) object->SetParent(parent, true);
  return object;
}

// Hands back the rectangle that is already there, which lets Make and Put both call it for one
// object.
RectTransform* AddRectTransform(SceneObject& object) {
  return object.rectTransform() != nullptr ? object.rectTransform() : object.AddComponent<RectTransform>();
}

engine::Canvas* FindCanvas() { return engine::World::Current().scene().FindComponent<engine::Canvas>(); }

// Makes a new canvas each time; to share one, ask FindCanvas first. The raycaster is what lets
// touches find the graphics on it.
engine::Canvas* CreateCanvas(SceneObject* parent) {
  auto* canvas = Make<engine::Canvas>("canvas", parent);
  canvas->sceneObject()->AddComponent<engine::CanvasScaler>();
  canvas->sceneObject()->AddComponent<engine::GraphicRaycaster>();
  return canvas;
}

MenuSpriteInfo* CreateMenuSpriteInfo(SceneObject& object) { return object.AddComponent<MenuSpriteInfo>(); }

UIImage* CreateImage(SceneObject* parent, Picture sprite) {
  auto* image = Make<UIImage>("image", parent);
  image->image = sprite != nullptr ? sprite : GetBuiltinSprite(BuiltinSpriteType::BackGround);
  image->raycastTarget = false;
  return image;
}

// For graphics that are only looked at: they must not catch touches meant for a widget behind or
// around them.
template <class T>
static T* MakeUntouchable(std::string_view name, SceneObject* parent) {
  T* graphic = Make<T>(name, parent);
  graphic->raycastTarget = false;
  return graphic;
}

UITexture* CreateTexture(SceneObject* parent) { return MakeUntouchable<UITexture>("texture", parent); }
UIPinHole* CreatePinHole(SceneObject* parent) { return MakeUntouchable<UIPinHole>("pinhole", parent); }
UIText* CreateText(SceneObject* parent) { return MakeUntouchable<UIText>("text", parent); }
UITextPro* CreateTextPro(SceneObject* parent) { return MakeUntouchable<UITextPro>("text", parent); }

UIPieChart* CreatePieChart(SceneObject* parent, Picture backgroundSprite) {
  auto* chart = Make<UIPieChart>("piechart", parent);
  UIImage* image = MakeDress("background", chart->sceneObject(), {.size = {100, 100}}, backgroundSprite, BuiltinSpriteType::Knob,
                             engine::ImageType::Filled);
  image->raycastTarget = false;
  chart->baseChartElementImage = image;
  return chart;
}

// The size of 160 by 30 belongs to the background child, not to the button's own rectangle. Unlike
// the pie chart's, this image keeps its raycastTarget as it comes.
UIButton* CreateButton(SceneObject* parent, Picture sprite) {
  auto* button = Make<UIButton>("button", parent);
  Tint(*button, MakeDress("background", button->sceneObject(), {.size = {160, 30}}, sprite, BuiltinSpriteType::Sprite));
  return button;
}

UINumber* CreateNumber(SceneObject* parent) {
  auto* number = Make<UINumber>("number", parent);
  number->numberObjects.emplace_back(MakeUntouchable<UIImage>("0", number->sceneObject())->sceneObject());
  return number;
}

// Built the other way round: the image comes first and the field joins it on the same object, so
// the frame is also the field's targetGraphic.
UIInputField* CreateInputField(SceneObject* parent) {
  UIImage* image = MakeDress("input_field", parent, {.size = {160, 30}}, nullptr, BuiltinSpriteType::InputFieldBackground);
  SceneObject* object = image->sceneObject();
  // Must follow MakeDress, whose centred placing it replaces.
  object->SetLocalPosition({30, -0.50674f, 0});
  auto* field = object->AddComponent<UIInputField>();
  field->targetGraphic = image;
  // This stays multi-line even for a single line, which UIInputField enforces itself through its
  // own line type.
  field->lineType = engine::InputLineType::MultiLineNewline;
  field->placeholder = MakeFieldText("placeholder", object, "Enter text...", 128 / 255.0f);
  field->textComponent = MakeFieldText("text_area", object, "", 1);
  return field;
}

UISlider* CreateSlider(SceneObject* parent, Picture backGroundSprite, Picture fillSprite, Picture handleSprite) {
  auto* slider = Make<UISlider>("slider", parent);
  SceneObject* object = slider->sceneObject();
  Put(*object, {.size = {160, 20}});
  // BAND is the middle half of the height: 5 to 15 of the slider's 20. LEFT_EDGE has no width of
  // its own, so the size given later is the whole width.
  constexpr Place BAND{.anchorMin = {0, 0.25f}, .anchorMax = {1, 0.75f}}, LEFT_EDGE{.anchorMin = {0, 0}, .anchorMax = {0, 1}};
  MakeDress("background", object, BAND, backGroundSprite, BuiltinSpriteType::BackGround);

  Place area = BAND;
  // Of the 160 this takes 140, moved 5 to the left: from 5 to 145.
  area.size = {-20, 0}, area.position = {-5, 0};
  Place end = LEFT_EDGE;
  end.size = {10, 0};
  slider->fillRect =
      MakeDress("fill", MakeArea("fill_area", object, area), end, fillSprite, BuiltinSpriteType::Sprite)->rectTransform();

  area = WHOLE;
  // This area runs from 10 to 150. A handle 20 wide, centred on either end of it, reaches just to
  // the slider's edge at 0 or 160.
  area.size = {-20, 0};
  end.size = {20, 0};
  UIImage* handle = MakeDress("handle", MakeArea("handle_slide_area", object, area), end, handleSprite, BuiltinSpriteType::Knob,
                              engine::ImageType::Simple);
  slider->targetGraphic = handle;
  slider->handleRect = handle->rectTransform();
  // The parts were assigned after the component was added, so the slider is told once all of them
  // are in place.
  slider->HandleFieldsChanged();
  return slider;
}

UIScrollBar* CreateScrollBar(std::string_view name, SceneObject* parent, bool horizontal, Picture backGroundSprite,
                             Picture handleSprite) {
  auto* bar = Make<UIScrollBar>(name, parent);
  SceneObject* object = bar->sceneObject();
  Dress(*object, backGroundSprite, BuiltinSpriteType::BackGround);
  bar->direction = horizontal ? engine::SlideDirection::LeftToRight : engine::SlideDirection::BottomToTop;
  // The bar lies along the bottom or the right edge and is 17 shorter than its parent. In a view
  // of 200 by 200 the horizontal one runs from 0 to 183.
  Put(*object, horizontal ? Place{.anchorMin = {0, 0}, .anchorMax = {1, 0}, .pivot = {0, 0}, .size = {-17, 20}}
                          : Place{.anchorMin = {1, 0}, .anchorMax = {1, 1}, .pivot = {1, 1}, .size = {20, -17}});
  Place track = WHOLE;
  // The track is 20 smaller than the bar and the grip 20 larger than its share of the track. A
  // grip over the whole track thus covers the bar exactly, and one with no share still measures
  // 20.
  track.size = {-20, -20};
  Place grip = WHOLE;
  grip.size = {20, 20};
  // A vertical grip starts out over the upper 61 percent of the track.
  if (!horizontal) grip.anchorMin.y = 0.39f;
  UIImage* handle =
      MakeDress("handle", MakeArea("sliding_area", object, track), grip, handleSprite, BuiltinSpriteType::Sprite);
  bar->handleRect = handle->rectTransform();
  bar->targetGraphic = handle;
  return bar;
}

UIScrollView* CreateScroll(SceneObject* parent, Picture scrollViewSprite, Picture viewportSprite) {
  auto* view = Make<UIScrollView>("scroll_view", parent);
  SceneObject* object = view->sceneObject();
  Put(*object, {.size = {200, 200}});
  Dress(*object, scrollViewSprite, BuiltinSpriteType::BackGround);

  Place window = WHOLE;
  window.pivot = {0, 1}, window.size = {17, 17};
  SceneObject* viewport = MakeDress("viewport", object, window, viewportSprite, BuiltinSpriteType::Mask)->sceneObject();
  // The mask cuts its children to the shape of the image on the same object, which is why the
  // viewport is dressed first.
  viewport->AddComponent<engine::Mask>();
  view->viewport = viewport->rectTransform();

  // The controller gives the content the length of its items, of which there are none yet.
  SceneObject* content = Make<ItemControllerLimited>("content", viewport)->sceneObject();
  // Fixed to the top edge with its pivot there, so a change of length moves only the lower end.
  view->content = Put(*content, {.anchorMin = {0, 1}, .anchorMax = {1, 1}, .pivot = {0, 1}, .size = {0, 300}});

  // The bars hang on the view and not on the viewport, or the mask would cut them too.
  view->horizontalScrollbar = CreateScrollBar("scrollbar_horizontal", object, true);
  view->verticalScrollbar = CreateScrollBar("scrollbar_vertical", object, false);
  return view;
}

UIToggle* CreateToggle(SceneObject* parent, Picture backGroundSprite, Picture checkMarkSprite) {
  auto* toggle = Make<UIToggle>("toggle", parent);
  SceneObject* object = toggle->sceneObject();
  Put(*object, {.size = {160, 20}});
  // The pivot is the box's middle, so 10 right and 10 down puts its corner into the toggle's upper
  // left corner.
  UIImage* box = MakeDress("background", object, {.anchorMin = {0, 1}, .anchorMax = {0, 1}, .size = {20, 20}, .position = {10, -10}},
                           backGroundSprite, BuiltinSpriteType::Sprite);
  Tint(*toggle, box);
  // A child of the box, so it moves along with it.
  toggle->graphic = MakeDress("checkmark", box->sceneObject(), {.size = {20, 20}}, checkMarkSprite, BuiltinSpriteType::Checkmark,
                              engine::ImageType::Simple);
  UIText* label = CreateText(object);
  label->SetText("Toggle");
  label->SetColor(engine::Color::Black());
  Place place = WHOLE;
  // 132 wide and centred at 89, the label runs from 23 to 155 and so begins 3 after the box.
  place.size = {-28, -3}, place.position = {9, -0.5f};
  Put(*label->sceneObject(), place);
  return toggle;
}

}  // namespace Orvane::UICreator
