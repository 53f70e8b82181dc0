#pragma once

#include "engine/Scene.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

/// What the widgets of a layout have in common: a name by which their menu sprite finds them.
class IUIWidget {
 public:
  virtual ~IUIWidget() = default;

  virtual WidgetType GetWidgetType() const = 0;
  /// Its layout now belongs to a menu sprite: it takes the application's defaults.
  virtual void Bind(BaseMenuSprite* menuSprite) {}
  /// Its layout is not finished, and would show it.
  virtual bool IsError() const { return false; }

  /// Its own, or that of its object when it was first asked for.
  virtual const std::string& GetName() const;
  virtual void SetName(std::string_view name);
  engine::SceneObject* GetGameObject() const { return f_gameObject; }

 protected:
  /// When the widget awakes.
  void Attach(const engine::Component& self);

  mutable std::string f_name;

 private:
  engine::Ref<engine::SceneObject> f_gameObject;
};

}  // namespace Orvane
