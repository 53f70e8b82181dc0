#pragma once

#include "engine/Ref.h"
#include "engine/Vector.h"
#include "framework/Services.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

class MenuSprite;
class Model;
class Task;

/// A part of home's scene of which the player owns several: what the team stands on, or what lies behind it. It knows the one
/// that is shown, and the pages on which another is chosen.
class DioramaScenery : private Services {
 public:
  struct Kind {
    std::string_view modelFolder, pictureFolder;
    /// Names begin with it in some tables.
    std::string_view prefix;
  };
  struct Item {
    int32_t ID = 0, sort = 0;
    std::string fileName, text;
    int32_t BGMCueID = -1;
  };

  static constexpr size_t LIST_ITEM_NUM = 6;
  static constexpr std::array<std::string_view, LIST_ITEM_NUM> ListButtonNames{"button_0", "button_1", "button_2",
                                                                               "button_3", "button_4", "button_5"};

  static const Kind STAND, BACKGROUND;

  DioramaScenery(Task& owner, const Kind& kind) : f_owner(owner), f_kind(kind) {}

  /// What the player owns.
  void SetItems(std::vector<Item> items);
  void CreateModel();
  void SetShown(bool shown);
  const Model* model() const { return f_model; }
  /// What the player does not own gives way to the first of all. Null, and no change, while another one is on its way.
  const Item* Change(int32_t ID);
  /// Once a tick. True when the new one stands.
  bool Update();
  bool IsChanging() const { return f_changing; }
  const Item* selected() const { return f_selected == -1 ? nullptr : &f_items[static_cast<size_t>(f_selected)]; }

  // The pages
  void SetList(MenuSprite* list, MenuSprite* guide);
  /// A page that there is not changes nothing.
  void ShowPage(int32_t pageNo, bool soundEnabled);
  void TurnPage(int32_t direction) { ShowPage(f_pageNo + direction, true); }
  void ShowPage() { ShowPage(f_pageNo, false); }
  /// Null on an empty place.
  const Item* FindOnPage(std::string_view buttonName) const;
  bool IsOnList(const engine::Vector2& screenPosition) const;

 private:
  int32_t LastPage() const;
  const Item* ItemAt(size_t place) const;

  Task& f_owner;
  const Kind& f_kind;
  std::vector<Item> f_items;
  int32_t f_selected = -1, f_pageNo = 0;
  engine::Ref<Model> f_model;
  std::string f_prefabName, f_lastPrefabName;
  bool f_changing = false;
  engine::Ref<MenuSprite> f_list, f_guide;
};

}  // namespace Orvane
