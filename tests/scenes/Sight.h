#pragma once

#include "engine/Scene.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

/// What somebody sees who holds the phone, and what his finger reaches. Names are an object's own and those of the three that it
/// lies in, with a number behind the second of the same name.
struct Sight {
  struct Button {
    std::string name;
    /// Where a finger hits it, in pixels, y up.
    engine::Vector2 point;
    /// It may answer that it is closed, or nothing at all.
    bool grey = false;
    /// Of which a part may lie behind something else.
    engine::Rect range;
    engine::Ref<engine::SceneObject> object;

    /// A finger there is on this button.
    bool IsAt(const engine::Vector2& place) const;
  };
  struct Thing {
    /// A text in quotes, or the name of a picture.
    std::string shows;
    engine::Vector2 place;
    engine::Ref<engine::SceneObject> object;
  };

  /// What a picture shows that somebody has taken away.
  static constexpr std::string_view ENDED = "a picture that has ended";

  static Sight Look(const engine::Scene& scene);
  /// What a finger pulls that slides from there: a list, the page of one, or the handle of a slider. Null for nothing.
  static engine::SceneObject* FindPulled(const engine::Ref<engine::SceneObject>& object);

  /// The first whose name holds that part; null without one.
  const Button* Find(std::string_view part) const;
  /// One of those that do not answer, by its whole name; null without one.
  const Button* FindAsleep(std::string_view name) const;
  /// The names of all buttons, a line each.
  std::string ListButtons() const;
  /// What all things show.
  std::string ListThings() const;

  std::vector<Button> buttons;
  /// Drawn, with nothing in front of them, and no touch ever comes to them.
  std::vector<std::string> dead;
  /// A finger reaches them, and they do not answer: the tab that is lit, or a dialog that is still opening.
  std::vector<Button> asleep;
  std::map<std::string, Thing> things;
};
