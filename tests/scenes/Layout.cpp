/*
 * Shows layouts in a trial scene, either one by name or several together as a JSON file describes
 * them. For a single layout, the builder leaves the name in the world's state and the main task
 * picks it up when it begins. For several, the controller rereads the file at intervals, asks the
 * resource loader for what it names, and rebuilds its sprites when loading is done. Button states
 * are printed all the while.
 */
#include "assets/ResourceLoader.h"
#include "engine/ContentFolder.h"
#include "engine/FieldJson.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "scenes/Menus.h"
#include "scenes/Scenes.h"

#include <iostream>

using namespace Orvane;

namespace {

// Carries the name from BuildLayout to LayoutMain, as the lambda between them captures nothing.
struct ShownLayout {
  std::string name;
};

class LayoutMain final : public TrialMain {
  void Begin() override { AddTask(MakeTask<TrialScreen>(engine::World::Current().State<ShownLayout>().name, 0)); }
};

// Several together

/// A list with its rows, a button, and any layouts at their places.
struct UIViewer {
  struct MenuPrefabInfo {
    static std::span<const engine::Field> Fields();

    std::string menuPrefabName;
    AttachMode menuPrefabAttachMode = AttachMode::None;
    AttachScreenSize menuPrefabAttachScreenSize = AttachScreenSize::Adjust;
    bool menuPrefabEnabledRatio = false, menuPrefabOpenOnAwake = false;
    engine::Vector2 menuPrefabPositionByRatio;
  };
  // The JSON reader works from this table, so a new member needs an entry there as well as its
  // declaration.
  static std::span<const engine::Field> Fields();

  std::string scrollViewPrefabName, scrollItemPrefabName, buttonPrefabName;
  int32_t numOfScrollItems = 4, maxOfScrollItems = 100;
  bool scrollPrefabOpenOnAwake = false;
  std::vector<MenuPrefabInfo> menuPrefabs;
};

std::span<const engine::Field> UIViewer::MenuPrefabInfo::Fields() {
  using T = MenuPrefabInfo;
  static const engine::Field FIELDS[] = {
      FIELD(T, menuPrefabName),         FIELD(T, menuPrefabAttachMode),  FIELD(T, menuPrefabAttachScreenSize),
      FIELD(T, menuPrefabEnabledRatio), FIELD(T, menuPrefabOpenOnAwake), FIELD(T, menuPrefabPositionByRatio)};
  return FIELDS;
}

std::span<const engine::Field> UIViewer::Fields() {
  using T = UIViewer;
  static const engine::Field FIELDS[] = {
      FIELD(T, scrollViewPrefabName), FIELD(T, scrollItemPrefabName),    FIELD(T, buttonPrefabName), FIELD(T, numOfScrollItems),
      FIELD(T, maxOfScrollItems),     FIELD(T, scrollPrefabOpenOnAwake), FIELD(T, menuPrefabs)};
  return FIELDS;
}

/// Whoever edits the file while it runs sees what comes of it.
class UIViewerController final : public TrialMain {
 public:
  void OnUpdate() override {
    constexpr int64_t READ_TICKS = 15;
    TrialMain::OnUpdate();
    // Reading and showing are separate steps: Read only starts the loading, and Show follows on
    // whichever update finds nothing left to load for this task.
    if (GetPhaseTime() % READ_TICKS == 0) Read();
    if (f_loading && !resourceLoader()->IsLoading(this)) Show();
    for (const auto& sprite : f_sprites) TellButtons(*sprite);
  }

 private:
  void Begin() override {}

  void Read() {
    const auto text = engine::ReadContentFile("MenuPrefabs/Trials/layouts.data.json");
    // The exchange stores the new text and yields the old one, so an unchanged file ends here. As
    // the text is stored before it is parsed, a broken file is reported once and not again every
    // 15 ticks, and the last good layout stays on screen.
    if (!text || *text == std::exchange(f_text, *text)) return;
    const auto viewer = engine::FromJson<UIViewer>(*text);
    if (!viewer) return engine::World::Current().reportError("layouts.data.json is no JSON");
    f_viewer = *viewer;
    // These views point into f_viewer, which must stay unchanged until the loop below has passed
    // them on.
    std::vector<std::string_view> names{f_viewer.scrollViewPrefabName, f_viewer.scrollItemPrefabName, f_viewer.buttonPrefabName};
    for (const auto& info : f_viewer.menuPrefabs) names.push_back(info.menuPrefabName);
    for (const std::string_view name : names)
      if (!name.empty()) resourceLoader()->LoadRsPrefab(name, this);
    // Set even if no name was given, so that Show still runs and takes the old sprites away.
    f_loading = true;
  }

  void Show() {
    f_loading = false;
    // The old sprites are moved out first, which leaves f_sprites empty for those that Add puts in
    // below.
    for (const auto& sprite : std::exchange(f_sprites, {})) sprite->Exit();
    if (MenuSprite* list = Add(f_viewer.scrollViewPrefabName, f_viewer.scrollPrefabOpenOnAwake)) {
      list->SetScrollItemCallBack(
          OnScrollItemCallBack::Weak(this, [](MenuSprite* row, int32_t index) { row->SetText(std::to_string(index)); }));
      // A few rows serve a longer list: by default 4 sprites stand for 100 items, and the callback
      // writes the current index into a row. With no row name, Add gives null and the list stays
      // without rows.
      for (int32_t i = 0; i < f_viewer.numOfScrollItems; ++i)
        if (MenuSprite* row = Add(f_viewer.scrollItemPrefabName, false)) list->AddScrollItem(row);
      list->SetScrollItemMax(f_viewer.maxOfScrollItems);
    }
    Add(f_viewer.buttonPrefabName, false);
    for (const auto& info : f_viewer.menuPrefabs) {
      MenuSprite* sprite = Add(info.menuPrefabName, info.menuPrefabOpenOnAwake);
      if (sprite == nullptr) continue;
      sprite->SetAttachMode(info.menuPrefabAttachMode, info.menuPrefabAttachScreenSize);
      // Without the ratio flag, the position in the file is ignored and the attach mode alone
      // decides.
      if (info.menuPrefabEnabledRatio) sprite->SetPositionByRatio(info.menuPrefabPositionByRatio);
    }
  }

  // Gives null for an empty name, which is how an optional part is left out, so callers must check
  // before they use the result. The sprite is also kept in f_sprites, for Show to end it at the
  // next change.
  MenuSprite* Add(const std::string& name, bool open) {
    if (name.empty()) return nullptr;
    MenuSprite* sprite = f_sprites.emplace_back(graphic()->AddMenuSprite(this));
    sprite->SetData(name);
    sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
    if (open) sprite->PlayAnimation("open");
    return sprite;
  }

  static void TellButtons(const MenuSprite& sprite) {
    // Several states can hold at once, and each prints its own line on every update for which it
    // holds.
    const std::pair<bool, const char*> states[] = {
        {sprite.IsButtonDowned(), "Downed"}, {sprite.IsButtonTouched(), "Touched"}, {sprite.IsButtonDecided(), "Decided"}, {sprite.IsButtonCanceled(), "Canceled"}};
    for (const auto& [holds, name] : states)
      if (holds) std::cout << "# " << sprite.GetFileName() << ": Button " << name << std::endl;
  }

  std::string f_text;
  UIViewer f_viewer;
  bool f_loading = false;
  std::vector<engine::Ref<MenuSprite>> f_sprites;
};

}  // namespace

void BuildLayouts(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<UIViewerController>(); });
}

// Tries to load the template first and gives false if there is none, before the state or the scene
// is touched.
bool BuildLayout(engine::Scene& scene, const std::string& name) {
  if (engine::Resources::Get().Load<engine::Template>(name) == nullptr) return false;
  engine::World::Current().State<ShownLayout>().name = name;
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LayoutMain>(); });
  return true;
}
