#pragma once

#include "assets/Resource.h"
#include "engine/ContentFolder.h"
#include "engine/World.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "graphics/Graphic.h"

#include <gtest/gtest.h>

/// The registry of drawables with an owner for them, and content that a test writes itself.
class DrawablesTest : public testing::Test {
 protected:
  DrawablesTest() {
    Orvane::Object::SetSystemConfig(world.scene().Create("K4")->AddComponent<Orvane::SystemConfig>());
    graphic = Orvane::Graphic::GetInstance();
    owner = Orvane::TaskManager::GetInstance()->Add(Orvane::MakeTask<Orvane::Task>());
    world.Step(1, 1);
  }
  ~DrawablesTest() override {
    if (f_layer) engine::RemoveContentLayer(*f_layer);
  }

  /// Takes files by their names, with the endings.
  void SetContent(std::map<std::string, std::string, std::less<>> files) {
    f_layer = engine::AddContentLayer([files = std::move(files)](std::string_view name, std::string* content) {
      const auto found = files.find(name);
      if (found != files.end() && content != nullptr) *content = found->second;
      return found != files.end();
    });
  }

  engine::World world;
  Orvane::Graphic* graphic;
  Orvane::Task* owner;

 private:
  std::optional<int> f_layer;
};
