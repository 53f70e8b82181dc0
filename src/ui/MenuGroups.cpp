/*
 * Runs the open, close and free animations of the sprite groups of a menu and calls the hooks
 * around them. A request goes through `Place`, which starts it, lets it wait for its delay or
 * queues it behind the one at work, and the number of the group joins `f_animatingGroupNoList`.
 * `UpdateAnimations` takes each listed group one step further: delay, start, waiting for the
 * sprites, finish, then the next in the queue. Hooks may make new requests in the middle of this,
 * so the steps work on copies and check afterwards whether the group is still the same. Group 0
 * stands for the menu as a whole where base, header and touch are concerned.
 */
#include "framework/WorkArea.h"
#include "ui/MenuHooks.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

void Menu::GroupInfo::Init() {
  opened = openAnimating = closeAnimating = false;
  // Below zero means that no start is pending; zero or more is a delay still to be counted down.
  playingAnimation.delayTime = -1;
  playingAnimation.playing = false;
  // `numPlayed` is not reset, so `UpdateAnimation` can tell when a hook has restarted the group by
  // force.
  lastPlayAnimationName.clear();
  animationQueue.clear();
}

// Requests

void Menu::Open(CallbackMethodOpened callbackMethodOpened) {
  // Stored before the request and replaces one that has not run yet; `FinishOpen` takes it out
  // when the last group is open.
  f_callbackMethodAtOpened = std::move(callbackMethodOpened);
  Open();
}

void Menu::Close(CallbackMethodClosed callbackMethodClosed) {
  f_callbackMethodAtClosed = std::move(callbackMethodClosed);
  Close();
}

void Menu::Open(int32_t groupNo, int32_t delayTime, bool forced) {
  if (!f_enabled) return;
  ForGroups(groupNo, [&](GroupInfo& group) {
    // An open group is left alone unless it is closing; then the new opening waits in the queue
    // behind the close.
    if (group.opened && !group.closeAnimating) return;
    if (!forced && group.openAnimating) return;
    f_opened = false;
    if (forced) {
      // A close cut short still gets its closing hooks, as `OnLateClosed` gives back the touch
      // that `OnLateClose` took away.
      if (std::exchange(group.closeAnimating, false)) {
        Call(&Menu::OnClosed, group.no);
        Call(&Menu::OnLateClosed, group.no);
      }
      // Drops the queue and the running animation, so it must come before `Place`, whose request
      // it would wipe out.
      group.Init();
    }
    Place(group, {Animation::Type::Open, group.openAnimationName, delayTime});
    // Set with the request, not with the start, so `IsOpening` is already true during the delay.
    group.openAnimating = true;
    AddAnimatingGroup(group.no);
  });
}

void Menu::Close(int32_t groupNo, int32_t delayTime, bool forced) {
  if (!f_enabled) return;
  ForGroups(groupNo, [&](GroupInfo& group) {
    // A group that is still opening can be closed as well; without force the close is placed while
    // the opening is under way.
    if (!group.opened && !group.openAnimating) return;
    if (!forced && group.closeAnimating) return;
    f_closed = false;
    if (forced) {
      if (std::exchange(group.openAnimating, false)) {
        Call(&Menu::OnOpened, group.no);
        Call(&Menu::OnLateOpened, group.no);
      }
      group.Init();
    }
    Place(group, {Animation::Type::Close, group.closeAnimationName, delayTime});
    group.closeAnimating = true;
    AddAnimatingGroup(group.no);
  });
}

void Menu::PlayAnimation(std::string_view animationName, int32_t groupNo, int32_t delayTime, bool overlapPlayedByGroup) {
  if (!f_enabled) return;
  ForGroups(groupNo, [&](GroupInfo& group) {
    // The name is the last one asked for here, even if it is still queued. `Open` and `Close` do
    // not change it, except that force clears it.
    if (!overlapPlayedByGroup && group.lastPlayAnimationName == animationName) return;
    Place(group, {Animation::Type::Free, std::string(animationName), delayTime});
    AddAnimatingGroup(group.no);
    group.lastPlayAnimationName = animationName;
  });
}

void Menu::Idle(int32_t groupNo, int32_t delayTime) {
  ForGroups(groupNo, [&](GroupInfo& group) {
    PlayAnimation(ANIMATION_NAME_IDLE, group.no, delayTime);
    // Takes effect at once, whatever the delay, and without the hooks of a close.
    group.opened = false;
  });
}

void Menu::Wait(int32_t groupNo, int32_t delayTime) {
  ForGroups(groupNo, [&](GroupInfo& group) {
    PlayAnimation(ANIMATION_NAME_WAIT, group.no, delayTime);
    group.opened = true;
  });
}

void Menu::ResetStatus(int32_t groupNo) {
  ForGroups(groupNo, [&](GroupInfo& group) {
    // Finishes the hooks of whatever was under way before the state is cleared, so that nobody
    // waits for an end that was cut off.
    if (group.openAnimating) {
      Call(&Menu::OnOpened, group.no);
      Call(&Menu::OnLateOpened, group.no);
    } else if (group.closeAnimating) {
      Call(&Menu::OnClosed, group.no);
      Call(&Menu::OnLateClosed, group.no);
    }
    group.Init();
  });
}

void Menu::ChangeOpenAnimationName(int32_t groupNo, std::string_view name) {
  ForGroups(groupNo, [name](GroupInfo& group) { group.openAnimationName = name; });
}

void Menu::ChangeCloseAnimationName(int32_t groupNo, std::string_view name) {
  ForGroups(groupNo, [name](GroupInfo& group) { group.closeAnimationName = name; });
}

void Menu::ChangeWaitAnimationName(int32_t groupNo, std::string_view name) {
  ForGroups(groupNo, [name](GroupInfo& group) { group.waitAnimationName = name; });
}

void Menu::ChangeIdleAnimationName(int32_t groupNo, std::string_view name) {
  ForGroups(groupNo, [name](GroupInfo& group) { group.idleAnimationName = name; });
}

// Questions

bool Menu::IsOpening() const {
  return std::ranges::any_of(f_animatingGroupNoList, [this](int32_t no) { return IsOpening(no); });
}

bool Menu::IsOpening(int32_t groupNo) const {
  const Group group = FindGroup(groupNo);
  return group != nullptr && group->openAnimating;
}

bool Menu::IsOpened(int32_t groupNo) const {
  const Group group = FindGroup(groupNo);
  return group != nullptr && group->opened;
}

bool Menu::IsClosing() const {
  return std::ranges::any_of(f_animatingGroupNoList, [this](int32_t no) { return IsClosing(no); });
}

bool Menu::IsClosing(int32_t groupNo) const {
  const Group group = FindGroup(groupNo);
  return group != nullptr && group->closeAnimating;
}

bool Menu::IsClosed(int32_t groupNo) const {
  const Group group = FindGroup(groupNo);
  // A group that is still opening counts as closed, since `opened` is set in `FinishOpen`. A group
  // that does not exist is neither opened nor closed.
  return group != nullptr && !group->opened;
}

bool Menu::IsAnimated(int32_t groupNo) const {
  return std::ranges::any_of(f_groupInfoList, [groupNo](const Group& group) {
    // -1 asks about all groups.
    return (groupNo == -1 || group->no == groupNo) && group->IsBusy();
  });
}

// The steps of a request

void Menu::AddAnimatingGroup(int32_t groupNo) {
  // A number listed twice would get two steps per update, and a delay of 10 would be over after 5.
  if (std::ranges::find(f_animatingGroupNoList, groupNo) == f_animatingGroupNoList.end())
    f_animatingGroupNoList.push_back(groupNo);
}

void Menu::Place(GroupInfo& group, Animation animation) {
  if (group.IsBusy()) {
    // Its delay begins to count only when it reaches the front of the queue.
    group.animationQueue.push_back(std::move(animation));
    return;
  }
  group.playingAnimation = std::move(animation);
  group.playingAnimation.playing = true;
  ++group.numPlayed;
  // Without a delay the sprites and hooks start within the request itself. A delay of 2 takes two
  // updates to reach 0, and the third one starts it.
  if (group.playingAnimation.delayTime == 0) StartAnimation(group);
}

// Plays on the sprites alone: no hooks, no queue and no change to the state of the group.
void Menu::PlayDirectly(const GroupInfo& group, std::string_view animationName) const {
  if (animationName.empty()) return;
  for (const auto& sprite : group.menuSprites)
    if (sprite != nullptr) sprite->PlayAnimation(animationName);
}

void Menu::StartAnimation(GroupInfo& group) {
  // Marks it as started before any hook runs; otherwise the next update would start it again.
  group.playingAnimation.delayTime = -1;
  // The hooks may ask for something else.
  const Animation started = group.playingAnimation;
  PlayDirectly(group, started.name);
  if (started.type == Animation::Type::Open) {
    Call(&Menu::OnOpen, group.no);
    Call(&Menu::OnLateOpen, group.no);
    if (Menu* parent = f_parent) parent->Call(&Menu::OnOpenOfChildMenu, group.no, f_no);
  } else if (started.type == Animation::Type::Close) {
    Call(&Menu::OnClose, group.no);
    Call(&Menu::OnLateClose, group.no);
    if (Menu* parent = f_parent) parent->Call(&Menu::OnCloseOfChildMenu, group.no, f_no);
  }
  Tell(&Menu::OnAnimate, &Menu::OnAnimateOfChildMenu, group.no, started.name);
}

void Menu::UpdateAnimations() {
  // Hooks add groups to the list, which get their turn in the next step.
  size_t count = f_animatingGroupNoList.size();
  for (size_t i = 0; i < count;) {
    const Group group = FindGroup(f_animatingGroupNoList[i]);
    if (group != nullptr && UpdateAnimation(group)) {
      // The next number moves into this place, so `i` stays and `count` shrinks with the list.
      // Numbers added by hooks lie beyond `count`.
      f_animatingGroupNoList.erase(f_animatingGroupNoList.begin() + static_cast<ptrdiff_t>(i));
      --count;
    } else {
      ++i;
    }
  }
}

// True when the group has nothing more to do and can leave the list.
bool Menu::UpdateAnimation(const Group& group) {
  // It has taken the place of one that was still at work, and nobody has asked it for anything.
  if (group->numPlayed == 0) return true;
  if (group->playingAnimation.delayTime >= 0) {
    if (group->playingAnimation.delayTime == 0) {
      // The start uses up this step; whether the sprites are still moving is first asked in the
      // next one.
      StartAnimation(*group);
    } else {
      --group->playingAnimation.delayTime;
    }
    return false;
  }

  // A copy, because the hooks below can replace the animation while its name and type are still
  // needed.
  const Animation animation = group->playingAnimation;
  const bool animating = std::ranges::any_of(
      group->menuSprites, [](const auto& sprite) { return sprite != nullptr && sprite->IsAnimating(); });
  // One moving sprite holds the whole group. A group without sprites goes straight on to the
  // finish.
  if (animating) {
    if (animation.type == Animation::Type::Open) Tell(&Menu::OnOpening, &Menu::OnOpeningOfChildMenu, group->no);
    if (animation.type == Animation::Type::Close) Tell(&Menu::OnClosing, &Menu::OnClosingOfChildMenu, group->no);
    Tell(&Menu::OnAnimating, &Menu::OnAnimatingOfChildMenu, group->no, animation.name);
    return false;
  }
  // The sprites are done, but the finishing hooks wait until the wipe is over.
  if (const Wipe* wipe = Work().wipe; wipe != nullptr && wipe->IsPlaying()) return false;

  // `Place` raises the count when a request takes over the group, but not when it just joins the
  // queue. An equal count after the hooks therefore means that this animation is still the current
  // one.
  const int32_t numPlayed = group->numPlayed;
  if (animation.type == Animation::Type::Open) FinishOpen(*group);
  if (animation.type == Animation::Type::Close) FinishClose(*group);
  Tell(&Menu::OnAnimated, &Menu::OnAnimatedOfChildMenu, group->no, animation.name);
  const bool othersBusy = std::ranges::any_of(
      f_animatingGroupNoList, [this, &group](int32_t no) { return no != group->no && IsAnimated(no); });
  if (group->animationQueue.empty() && !othersBusy) Call(&Menu::OnAllAnimated);

  // A hook has started something new, or has put another group in the place of this one.
  if (group->numPlayed != numPlayed || FindGroup(group->no) != group) return false;
  if (!group->animationQueue.empty()) {
    group->playingAnimation = std::move(group->animationQueue.front());
    group->animationQueue.pop_front();
    // Taken over with its own delay; even with none it starts in the next update, so the group
    // must stay in the list.
    group->playingAnimation.playing = true;
    return false;
  }
  group->playingAnimation.playing = false;
  // Played after the request is over, and the group leaves the list, so the waiting animation is
  // not watched and may run without end.
  if (animation.type == Animation::Type::Open) PlayDirectly(*group, group->waitAnimationName);
  if (animation.type == Animation::Type::Close) PlayDirectly(*group, group->idleAnimationName);
  return true;
}

void Menu::FinishOpen(GroupInfo& group) {
  Call(&Menu::OnOpened, group.no);
  Call(&Menu::OnLateOpened, group.no);
  if (Menu* parent = f_parent) parent->Call(&Menu::OnOpenedOfChildMenu, group.no, f_no);
  // Set after the hooks, so in `OnOpened` the group still counts as opening and not as opened.
  group.opened = true;
  // Must be cleared before the question below: this group is still in the list and would find
  // itself opening. With groups 0 and 1 opening, the first to finish returns there and the second
  // goes on to the callback.
  group.openAnimating = false;
  if (IsOpening()) return;
  f_opened = true;
  f_closed = false;
  // Taken out of the field before it runs, so it is called once and may itself store a new one.
  Guard(std::exchange(f_callbackMethodAtOpened, nullptr));
  Call(&Menu::OnAllOpend);
}

void Menu::FinishClose(GroupInfo& group) {
  Call(&Menu::OnClosed, group.no);
  Call(&Menu::OnLateClosed, group.no);
  if (Menu* parent = f_parent) parent->Call(&Menu::OnClosedOfChildMenu, group.no, f_no);
  group.closeAnimating = false;
  group.opened = false;
  // As in `FinishOpen`, the last group to close speaks for the whole menu.
  if (IsClosing()) return;
  f_opened = false;
  f_closed = true;
  Guard(std::exchange(f_callbackMethodAtClosed, nullptr));
  Call(&Menu::OnAllClosed);
}

// What every menu does at these moments

void Menu::OnOpen(int32_t groupNo) {
  if (groupNo != 0) return;
  if (f_baseShowAtOpen) WantBase(5, {});
  if (ExistsFrontMenu()) {
    EvacuateHeaderMenu();
  } else {
    RestoreHeaderMenu();
  }
}

void Menu::OnOpened(int32_t groupNo) {
  if (f_buttonEnabledAtOpened) EnableButton(groupNo);
}

void Menu::OnClose(int32_t groupNo) {
  // The base goes when the close starts, not when it ends.
  if (groupNo == 0 && f_baseHideAtClose) HideBase();
  if (!f_buttonEnabledAtClose) DisableButton(groupNo);
}

void Menu::OnClosed(int32_t groupNo) {
  if (groupNo != 0) return;
  // Names this menu in the question, so that its own sprites do not keep the header away.
  if (!ExistsFrontMenu(this)) RestoreHeaderMenu();
  // Back to the usual values, so a different choice for the buttons lasts until the menu has
  // closed.
  f_buttonEnabledAtOpened = true;
  f_buttonEnabledAtClose = false;
}

void Menu::OnLateOpened(int32_t groupNo) {
  if (groupNo == 0 && f_allButtonDisableInTransition) EnableMenuTouch();
}

void Menu::OnLateClose(int32_t groupNo) {
  // `OnLateClosed` gives the touch back, so whoever cuts a close short has to call that hook, as
  // `Open` by force and `ResetStatus` do.
  if (groupNo == 0 && f_allButtonDisableInTransition) DisableMenuTouch();
}

void Menu::OnLateClosed(int32_t groupNo) {
  if (groupNo == 0 && f_allButtonDisableInTransition) EnableMenuTouch();
}

}  // namespace Orvane
