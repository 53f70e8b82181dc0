#pragma once

#include "engine/EnumArray.h"

#include <memory>
#include <string_view>

namespace engine {
class Canvas;
class Image;
class RectTransform;
class SceneObject;
}  // namespace engine

namespace Orvane {

class MenuSpriteInfo;
class UIButton;
class UIImage;
class UIInputField;
class UINumber;
class UIPieChart;
class UIPinHole;
class UIScrollBar;
class UIScrollView;
class UISlider;
class UIText;
class UITextPro;
class UITexture;
class UIToggle;

/// Builds widgets without a layout, for tools and trials. Without an image of their own they wear the built-in skin;
/// without a parent they stand at the top of the scene.
namespace UICreator {

enum class BuiltinSpriteType : int32_t { BackGround, Sprite, Knob, Mask, Checkmark, InputFieldBackground, Num };
inline constexpr engine::EnumArray<BuiltinSpriteType, std::string_view> BuiltinSpriteNames{
    "UI/Skin/Background.psd", "UI/Skin/UISprite.psd",  "UI/Skin/Knob.psd",
    "UI/Skin/UIMask.psd",     "UI/Skin/Checkmark.psd", "UI/Skin/InputFieldBackground.psd"};

using Picture = std::shared_ptr<engine::Image>;

Picture GetBuiltinSprite(BuiltinSpriteType type);
/// It stays where it was made, at the origin of the world, whatever its parent does.
engine::SceneObject* CreateGameObject(std::string_view name, engine::SceneObject* parent);
engine::RectTransform* AddRectTransform(engine::SceneObject& object);
/// The first there is, or null.
engine::Canvas* FindCanvas();
engine::Canvas* CreateCanvas(engine::SceneObject* parent);
MenuSpriteInfo* CreateMenuSpriteInfo(engine::SceneObject& object);

UIImage* CreateImage(engine::SceneObject* parent, Picture sprite = nullptr);
UITexture* CreateTexture(engine::SceneObject* parent);
UIPinHole* CreatePinHole(engine::SceneObject* parent);
UIPieChart* CreatePieChart(engine::SceneObject* parent, Picture backgroundSprite = nullptr);
UIButton* CreateButton(engine::SceneObject* parent, Picture sprite = nullptr);
UIText* CreateText(engine::SceneObject* parent);
UITextPro* CreateTextPro(engine::SceneObject* parent);
UINumber* CreateNumber(engine::SceneObject* parent);
UIInputField* CreateInputField(engine::SceneObject* parent);
UISlider* CreateSlider(engine::SceneObject* parent, Picture backGroundSprite = nullptr, Picture fillSprite = nullptr,
                       Picture handleSprite = nullptr);
UIScrollBar* CreateScrollBar(std::string_view name, engine::SceneObject* parent, bool horizontal,
                             Picture backGroundSprite = nullptr, Picture handleSprite = nullptr);
UIScrollView* CreateScroll(engine::SceneObject* parent, Picture scrollViewSprite = nullptr, Picture viewportSprite = nullptr);
UIToggle* CreateToggle(engine::SceneObject* parent, Picture backGroundSprite = nullptr, Picture checkMarkSprite = nullptr);

}  // namespace UICreator
}  // namespace Orvane
