#pragma once

#include "engine/World.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"

namespace Orvane {

/// Whoever has ended holds no lock any more.
inline bool HasEnded(const engine::Ref<Task>& owner) { return owner == nullptr || owner->IsExited(); }

// How the parts of `Menu` reach its groups and its parent. Hooks may replace groups in the middle of a walk.

template <class F>
void Menu::ForGroups(int32_t groupNo, F f) const {
  if (groupNo != -1) {
    if (const Group group = FindGroup(groupNo)) f(*group);
    return;
  }
  const auto groups = f_groupInfoList;
  for (const Group& group : groups) f(*group);
}

template <class F>
void Menu::ForSprites(int32_t groupNo, F f) const {
  ForGroups(groupNo, [&f](GroupInfo& group) {
    for (const auto& sprite : group.menuSprites)
      if (sprite != nullptr) f(*sprite);
  });
}

template <class F>
void Menu::Guard(F call) {
  try {
    call();
  } catch (const std::exception& error) {
    engine::World::Current().ReportHookError(GetName(), error.what());
  }
}

template <class Hook, class... Args>
void Menu::Call(Hook hook, const Args&... args) {
  Guard([&] { (this->*hook)(args...); });
}

template <class Hook, class OfChild, class... Args>
void Menu::Tell(Hook hook, OfChild ofChild, const Args&... args) {
  Call(hook, args...);
  if (Menu* parent = f_parent) parent->Call(ofChild, args..., f_no);
}

}  // namespace Orvane
