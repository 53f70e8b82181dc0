#pragma once

#include <gtest/gtest.h>

#include <map>

#include "engine/ContentFolder.h"
#include "engine/Resources.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "masterdata/Data.h"
#include "masterdata/SheetWriter.h"

namespace Orvane {

/// A game that knows nothing but its master data, with a task that owns the files.
class Store {
 public:
  Store() : owner(TaskManager::GetInstance()->Add(MakeTask<Task>())) {
    world.reportError = [this](std::string_view error) { errors.append(error).append("\n"); };
    Data::CreateInstance();
    Data::SetOwner(owner.get());
  }

  void Step() { world.Step(1, 1); }
  /// Until the line is empty; answers after how many frames.
  int Wait() {
    int frames = 0;
    while (Data::IsLoading() && frames < 3000) Step(), ++frames;
    EXPECT_FALSE(Data::IsLoading()) << "it does not end";
    return frames;
  }

  engine::World world;
  engine::Ref<Task> owner;
  std::string errors;
};

/// In place of the game's own content: tables that a test writes as people edit them.
class WrittenContent {
 public:
  WrittenContent() {
    engine::SetContentFolder("no content");
    f_layer = engine::AddContentLayer([this](std::string_view name, std::string* content) {
      const auto file = f_files.find(name);
      if (file == f_files.end()) return false;
      if (content != nullptr) *content = file->second;
      return true;
    });
  }
  ~WrittenContent() {
    engine::RemoveContentLayer(f_layer);
    engine::SetContentFolder("");
  }
  WrittenContent(const WrittenContent&) = delete;

  void Add(const std::string& table, std::string_view csv) {
    const std::string name = "Excels/" + table;
    const SheetEx::Bytes bytes = CompileTable(csv, name);
    AddBytes(table, {bytes.begin(), bytes.end()});
  }
  void AddBytes(const std::string& table, std::string bytes) {
    f_files["Excels/" + table + ".bytes"] = std::move(bytes);
    if (engine::World::exists()) engine::Resources::Get().UnloadUnused();
  }

 private:
  std::map<std::string, std::string, std::less<>> f_files;
  int f_layer;
};

}  // namespace Orvane
