/*
 * Builds a layout from a piece of JSON and plays the menu sprite towards the list and text code it
 * inherits. Show instantiates the layout, and GetMenuSpriteInfo hands out its info component. Find
 * reads layout without a check, so Show has to come first.
 */
#pragma once

#include "engine/Json.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "framework/SystemConfig.h"
#include "ui/MenuLists.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/MenuTexts.h"

#include <gtest/gtest.h>

/// A layout written as content, its widgets reached as a menu sprite reaches them.
class LayoutTest : public testing::Test, public Orvane::MenuLists, public Orvane::MenuTexts {
 protected:
  LayoutTest() { Orvane::Object::SetSystemConfig(world.scene().Create("K4")->AddComponent<Orvane::SystemConfig>()); }

  /// `parts` are those of the layout.
  void Show(const std::string& parts) {
    const auto json = engine::Json::Parse(R"({"size": [640, 1136], "MenuSpriteInfo": {}, "parts": )" + parts + "}");
    // ASSERT_TRUE leaves only Show, so after a failed parse the test body still goes on.
    ASSERT_TRUE(json.has_value());
    layout = engine::Template::Read(*json, "test", "layout")->Instantiate();
    GetMenuSpriteInfo()->Init(nullptr);
  }
  Orvane::MenuSpriteInfo* GetMenuSpriteInfo() const override {
    return layout != nullptr ? layout->GetComponent<Orvane::MenuSpriteInfo>() : nullptr;
  }
  template <class T>
  T* Find(std::string_view path) const {
    return layout->FindPath(path)->GetComponent<T>();
  }

  engine::World world;
  engine::SceneObject* layout = nullptr;
};
