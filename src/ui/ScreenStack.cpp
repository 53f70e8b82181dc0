#include "ui/ScreenStack.h"

#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/Footer.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/SubScreen.h"

#include <algorithm>

namespace Orvane::ScreenStack {

namespace {

struct Entry {
  engine::Ref<SubScreen> screen;
  bool arrived = false;
  // What the screens below get back.
  int32_t bases = 0;
  Header::SubBar subBar;
};
struct Stack {
  std::vector<Entry> entries;
  engine::Ref<const Task> film;
  /// What menus get back after it.
  int32_t filmBases = 0;
};

/// Whoever was ended without his hooks is taken off here.
std::vector<Entry>& Entries() {
  auto& entries = GameState<Stack>().entries;
  std::erase_if(entries, [](const Entry& entry) {
    return entry.screen == nullptr || entry.screen->GetProcess() == Task::Process::Destroy;
  });
  return entries;
}

/// Layers of screens: below the blur of the header's layer, and beyond it.
constexpr int32_t BLURRED_LAYERS[] = {Define::RENDER_LAYER_UI, Define::RENDER_LAYER_SUBSCREEN, Define::RENDER_LAYER_FOOTER};
constexpr int32_t FRONT_LAYERS[] = {Define::RENDER_LAYER_HEADER, Define::RENDER_LAYER_HEADER_MOVED,
                                    Define::RENDER_LAYER_FRONT_SUBSCREEN, Define::RENDER_LAYER_DIALOG,
                                    Define::RENDER_LAYER_DIALOG_ON_DIALOG};

void UpdateSprites() {
  for (const auto& sprite : Work().menuSpriteList)
    if (sprite != nullptr) sprite->UpdateCover();
}

/// Screens share the card of the team and the bar that tells what to do: both belong to the one that uses them.
const Task* ParentOf(const Task& task) {
  if (const PlayerTeamCard* card = Screens().playerTeamCard; &task == card) return card->user;
  if (const InformationBar* bar = Work().informationBar; &task == bar) return bar->user;
  return task.GetParentTask();
}

bool IsOutsideFilm(const Task* task) {
  const Task* film = GameState<Stack>().film;
  if (film == nullptr) return false;
  while (task != nullptr && task != film) task = task->GetParentTask();
  return task == nullptr;
}

}  // namespace

void Enter(SubScreen& screen) {
  auto& entries = Entries();
  if (std::ranges::find(entries, &screen, [](const Entry& entry) { return entry.screen.get(); }) != entries.end()) return;
  Entry& entry = entries.emplace_back(Entry{.screen = &screen});
  if (Header* header = Work().header) entry.subBar = header->TakeSubBar();
  if (Footer* footer = Work().footer) footer->AddSet();
}

void Arrive(const SubScreen& screen) {
  auto& entries = Entries();
  const auto entry = std::ranges::find(entries, &screen, [](const Entry& each) { return each.screen.get(); });
  if (entry == entries.end() || std::exchange(entry->arrived, true)) return;
  entry->bases = Menu::TakeBases();
  // A question in front of all screens, as before coins are bought, keeps its own. Given back later it would have no owner.
  for (int32_t type = 0; type < +Menu::MenuType::Num; ++type) {
    if ((entry->bases & 1 << type) == 0 || !Menu::IsBaseWanted(Menu::MenuType(type))) continue;
    entry->bases &= ~(1 << type);
    Menu::ShowBase(Menu::MenuType(type));
  }
  UpdateSprites();
}

bool Leave(const SubScreen& screen) {
  auto& entries = Entries();
  const auto found = std::ranges::find(entries, &screen, [](const Entry& each) { return each.screen.get(); });
  if (found == entries.end()) return false;
  const auto place = static_cast<size_t>(found - entries.begin());
  Entry entry = std::move(*found);
  entries.erase(found);
  if (Footer* footer = Work().footer) footer->RemoveSet(place + 1);
  // What lay over it now lies over those below.
  if (place < entries.size()) entries[place].subBar = std::move(entry.subBar);
  else if (Header* header = Work().header) header->ReturnSubBar(std::move(entry.subBar));
  const auto above = std::find_if(entries.begin() + static_cast<ptrdiff_t>(place), entries.end(),
                                  [](const Entry& each) { return each.arrived; });
  if (entry.arrived) above != entries.end() ? void(above->bases = entry.bases) : Menu::ReturnBases(entry.bases);
  UpdateSprites();
  return true;
}

void Clear() {
  auto& entries = Entries();
  Footer* footer = Work().footer;
  for (; !entries.empty(); entries.pop_back())
    if (footer != nullptr) footer->RemoveSet(entries.size());
  GameState<Stack>() = {};
  UpdateSprites();
}

size_t GetSize() { return Entries().size(); }

size_t PlaceOf(const Task* task) {
  const auto& entries = Entries();
  if (entries.empty()) return 0;
  // Whoever has opened a screen lies below it.
  const auto opened = [task](const Entry& entry) {
    const Task* above = entry.screen;
    while (above != nullptr && above != task) above = above->GetParentTask();
    return above != nullptr && above != Work().main;
  };
  const bool opener = task != nullptr && (task == Work().homeFooter || std::ranges::any_of(entries, opened));
  bool below = false;
  // The header leads from anywhere to the shop for coins, which has pages of its own.
  for (const Task* header = Work().header; task != nullptr && task != header; task = ParentOf(*task)) {
    for (size_t i = 0; i < entries.size(); ++i)
      if (entries[i].screen == task) return i + 1;
    below |= dynamic_cast<const SubScreen*>(task) != nullptr;
  }
  return opener || (below && task == nullptr) ? 0 : entries.size();
}

bool IsBehind(const Task* task) {
  const auto& entries = Entries();
  return !entries.empty() && std::any_of(entries.begin() + static_cast<ptrdiff_t>(PlaceOf(task)), entries.end(),
                                         [](const Entry& entry) { return entry.arrived && !entry.screen->IsExited(); });
}

bool Hides(const MenuSprite& sprite) {
  const int32_t layer = sprite.GetRenderLayer();
  // Parked there while a story is told, which wants the empty scene.
  if (layer >= Define::RENDER_LAYER_UI_SAVED && layer <= Define::RENDER_LAYER_SCRIPT_SAVED) return true;
  const auto& entries = Entries();
  const Task* film = GameState<Stack>().film;
  if (entries.empty() && film == nullptr) return false;
  const bool blurred = std::ranges::find(BLURRED_LAYERS, layer) != std::end(BLURRED_LAYERS);
  if (!blurred && std::ranges::find(FRONT_LAYERS, layer) == std::end(FRONT_LAYERS)) return false;
  const Task* owner = sprite.GetOwner();
  if (IsOutsideFilm(owner)) return true;
  // The cover behind an open menu of home belongs to that menu.
  size_t place = &sprite == Work().halfMenuSprite ? 0 : PlaceOf(owner);
  if (const Footer* footer = Work().footer; owner != nullptr && owner == footer)
    place = footer->FindPlace(sprite).value_or(place);
  return std::any_of(entries.begin() + static_cast<ptrdiff_t>(place), entries.end(), [blurred](const Entry& entry) {
    return entry.arrived && (!blurred || entry.screen->GetMenuType() != Menu::MenuType::HeaderSubScreen);
  });
}

int32_t* FindStoredBases(const Task* task) {
  auto& entries = Entries();
  const auto first = std::find_if(entries.begin() + static_cast<ptrdiff_t>(PlaceOf(task)), entries.end(),
                                  [](const Entry& entry) { return entry.arrived; });
  if (first != entries.end()) return &first->bases;
  return IsOutsideFilm(task) ? &GameState<Stack>().filmBases : nullptr;
}

void BeginFilm(const Task& film) {
  auto& stack = GameState<Stack>();
  stack.filmBases = Menu::TakeBases();
  stack.film = &film;
  UpdateSprites();
}

void EndFilm(const Task& film) {
  auto& stack = GameState<Stack>();
  if (stack.film != &film) return;
  stack.film = nullptr;
  Menu::ReturnBases(std::exchange(stack.filmBases, 0));
  UpdateSprites();
}

}  // namespace Orvane::ScreenStack
