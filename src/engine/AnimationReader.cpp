/*
 * Builds animation controllers from JSON. ReadAnimations starts with an empty controller and
 * ReadOverride with the states of another one; both then let ReadStates add or replace states by
 * name. Each state gets its events and its tracks, where a TrackReader turns the keys of one track
 * into curves or a list of assets and then sets the slopes. Bad input is reported through the
 * reader's Expected, and reading goes on with what is left.
 */
#include "engine/AnimationReader.h"

#include "engine/Image.h"

#include <limits>

namespace engine {

namespace {

using Target = AnimationTrack::Target;

// `numbers` is how many curves the track gets. It is 0 for an image, whose keys go into the
// track's assets instead.
constexpr struct {
  std::string_view name;
  Target target;
  size_t numbers;
} TARGETS[] = {
    {"at", Target::AnchoredPosition, 2}, {"position", Target::Position, 3}, {"turn", Target::EulerAngles, 3},
    {"scale", Target::Scale, 3},         {"active", Target::Active, 1},     {"color", Target::Color, 4},
    {"alpha", Target::Alpha, 1},         {"size", Target::Size, 2},         {"image", Target::Image, 0},
};

/// A pose alone lasts a tick, so that whoever waits for its end sees it play.
constexpr float SHORTEST = 1 / 30.0f;

// How a curve runs from one key to the next, kept at the index of the key where that stretch
// begins.
enum class Way { Smooth, Linear, Step };

/// Smooth curves pass through their keys without overshooting them and rest at both ends.
void SetSlopes(Curve& curve, const std::vector<Way>& ways) {
  std::vector<Curve::Key>& keys = curve.keys;
  const auto slope = [&](size_t from) {
    const float time = keys[from + 1].time - keys[from].time;
    // Two keys may share a time, which would otherwise divide by zero here.
    return time > 0 ? (keys[from + 1].value - keys[from].value) / time : 0;
  };
  for (size_t i = 0; i < keys.size(); ++i) {
    // The first and last key lack a neighbour on one side and take 0 for it, which makes the
    // smooth slope 0 there.
    const float before = i > 0 ? slope(i - 1) : 0, after = i + 1 < keys.size() ? slope(i) : 0;
    // The harmonic mean stays near the flatter side: slopes 1 and 3 give 1.5, not 2. Where the
    // curve turns round or is level on one side, the product isn't positive and the key lies flat.
    const float smooth = before * after > 0 ? 2 * before * after / (before + after) : 0;
    const auto way = [&](size_t segment, float straight) {
      return ways[segment] == Way::Linear ? straight
             : ways[segment] == Way::Step ? std::numeric_limits<float>::infinity()
                                          : smooth;
    };
    // Looks up the stretch that ends at this key, so both ends of a linear or stepped stretch
    // follow the same entry of `ways`.
    keys[i].inTangent = i > 0 ? way(i - 1, before) : 0;
    // This also runs for the last key, so `ways` needs an entry for it although no stretch
    // follows.
    keys[i].outTangent = way(i, after);
  }
}

// Reads the keys of a single track; `f_ways` gathers one entry per accepted key, so an instance
// can't be reused for another track.
class TrackReader {
 public:
  TrackReader(ContentReader& reader, AnimationTrack& track, size_t numbers)
      : f_reader(reader), f_track(track), f_numbers(numbers) {}

  /// [[0, 1], [0.5, [2, 3], "linear"], [1, 4]]: time, value, and how it goes on from there. A value alone stays. A truth holds
  /// until the next one: half-way to it there is nothing to be seen.
  float Read(const Json& json) {
    float lastTime = 0;
    // The first item tells the two forms apart: [2, 3] is one constant value, [[0, [2, 3]]] a list
    // with one key. A constant is a single key at 0, returned before SetSlopes because `f_ways` is
    // still empty.
    if (!json[static_cast<size_t>(0)].IsList()) {
      AddKey(0, json);
      return 0;
    }
    for (const Json& key : json.Items()) {
      // A time that can't be read becomes -1, which is below the starting `lastTime` of 0 and so
      // fails the check on order. Equal times pass.
      const float time = key[static_cast<size_t>(0)].AsFloat(-1);
      if (!key.IsList() || key.Size() < 2 || key.Size() > 3 || time < lastTime) {
        f_reader.Expected(key, "a key such as [0.5, 2] or [0.5, 2, \"linear\"], in order of time");
        continue;
      }
      lastTime = time;
      AddKey(time, key[1]);
      const std::string& way = key[2].AsText();
      // An unknown word is reported, but the key stays and runs on smoothly.
      if (key.Size() == 3 && way != "linear" && way != "step" && way != "smooth")
        f_reader.Expected(key[2], "\"smooth\", \"linear\" or \"step\"");
      const bool steps = way == "step" || (way.empty() && key[1].kind() == Json::Kind::Bool);
      // Added right after the key itself, while rejected keys skip both, so the indices of
      // `f_ways` match those of the keys.
      f_ways.push_back(way == "linear" ? Way::Linear : steps ? Way::Step : Way::Smooth);
    }
    for (Curve& curve : f_track.curves) SetSlopes(curve, f_ways);
    return lastTime;
  }

 private:
  void AddKey(float time, const Json& value) {
    if (f_track.target == Target::Image) {
      f_track.assets.emplace_back(time, f_reader.FindAsset<Image>(value));
      return;
    }
    Vector4 numbers;
    // A text in a field track is read as a colour and gives four curves.
    if (f_track.target == Target::Color || (f_track.target == Target::Field && value.IsText())) {
      const Color color = f_reader.ReadAs<Color>(value);
      numbers = {color.r, color.g, color.b, color.a};
      f_track.curves.resize(4);
    } else if (value.kind() == Json::Kind::Bool) {
      numbers.x = value.AsBool();
    } else if (f_track.target == Target::EulerAngles && value.IsNumber()) {
      // A bare number turns about z: "turn": 90 puts 90 into the third curve.
      numbers.z = value.AsFloat();
    } else {
      f_reader.Read(*KindOf<Vector4>(), &numbers, value);
    }
    // The first key settles the number of curves: the target's own count, or for a field the size
    // of the list, or 1 for a single value.
    if (f_track.curves.empty()) f_track.curves.resize(f_numbers > 0 ? f_numbers : value.IsList() ? value.Size() : 1);
    const float parts[] = {numbers.x, numbers.y, numbers.z, numbers.w};
    for (size_t i = 0; i < std::min<size_t>(f_track.curves.size(), 4); ++i) f_track.curves[i].keys.push_back({time, parts[i]});
  }

  ContentReader& f_reader;
  AnimationTrack& f_track;
  size_t f_numbers;
  std::vector<Way> f_ways;
};

/// [0.2, "OnAnimationReceiver", 3], with a number, a text or nothing at the end.
void ReadEvents(ContentReader& reader, const Json& json, std::vector<AnimationEvent>& events) {
  if (!json.IsList()) reader.Expected(json, "a list of events");
  for (const Json& entry : json.Items()) {
    // Time and name are required. The third item is read both as an integer and as a text.
    if (!entry[static_cast<size_t>(0)].IsNumber() || !entry[1].IsText()) {
      reader.Expected(entry, "an event such as [0.2, \"OnAnimationReceiver\", 3]");
      continue;
    }
    events.push_back({entry[static_cast<size_t>(0)].AsFloat(), entry[1].AsText(), static_cast<int32_t>(entry[2].AsInteger()),
                      entry[2].AsText()});
  }
  // ReadState takes the last event as the latest, so the order matters; events at the same time
  // keep the order in which they were written.
  std::ranges::stable_sort(events, {}, &AnimationEvent::time);
}

AnimationState ReadState(ContentReader& reader, const std::string& name, const Json& json, bool awaited) {
  AnimationState state{name, 0};
  if (!json.IsObject()) reader.Expected(json, "a state in { }");
  for (const auto& [word, value] : json.Members()) {
    // ReadTracks raises state.length to the time of the last key.
    if (word == "tracks") state.tracks = ReadTracks(reader, value, state.length);
    else if (word == "events") ReadEvents(reader, value, state.events);
    else if (word == "loop") reader.Read(*KindOf<bool>(), &state.loop, value);
    else if (word == "speed") reader.Read(*KindOf<float>(), &state.speed, value);
    else if (word != "length") reader.Expected(value, "length, loop, speed, tracks or events, not \"" + word + "\"");
  }
  if (!state.events.empty()) state.length = std::max(state.length, state.events.back().time);
  state.length = std::max(state.length, SHORTEST);
  // Comes last so that a written length beats the derived one, even a shorter one. Keys up to 0.4
  // and an event at 0.6 give 0.6, but "length": 0.5 makes it 0.5.
  if (const Json* length = json.Find("length")) reader.Read(*KindOf<float>(), &state.length, *length);
  if (state.loop && awaited) reader.Expected(json, "no loop in \"" + name + "\", since screens wait for its end");
  return state;
}

void ReadStates(ContentReader& reader, const Json& json, AnimationController& controller) {
  static constexpr std::string_view AWAITED[] = {"open", "close", "in", "out", "start", "end", "show", "hide"};
  const Json& states = json["states"];
  // Only the layouts of screens have all four. Others rest in their "wait".
  const bool ofScreen = states.Find("open") && states.Find("close") && states.Find("wait") && states.Find("idle");
  for (const auto& [name, value] : states.Members()) {
    const bool awaited = std::ranges::find(AWAITED, name) != std::end(AWAITED) || (ofScreen && name == "wait");
    AnimationState state = ReadState(reader, name, value, awaited);
    const auto known = std::ranges::find(controller.states, name, &AnimationState::name);
    // Replacing in place keeps the index of the state, so a defaultState taken over from an
    // original still points to the same name.
    if (known != controller.states.end()) *known = std::move(state);
    else controller.states.push_back(std::move(state));
  }
  if (const Json* first = json.Find("first")) {
    // Searched after all states are in, so an override may also name a state that only its
    // original has. An unknown name leaves defaultState alone.
    const auto state = std::ranges::find(controller.states, first->AsText(), &AnimationState::name);
    if (state == controller.states.end()) reader.Expected(*first, "the name of a state");
    else controller.defaultState = static_cast<int32_t>(state - controller.states.begin());
  }
}

}  // namespace

// `lastTime` is only ever raised, so the caller has to set its starting value.
std::vector<AnimationTrack> ReadTracks(ContentReader& reader, const Json& json, float& lastTime) {
  std::vector<AnimationTrack> tracks;
  if (!json.IsObject()) reader.Expected(json, "tracks by the path of a part in { }");
  for (const auto& [path, words] : json.Members()) {
    for (const auto& [word, keys] : words.Members()) {
      AnimationTrack track;
      // "." stands for the root itself, which AnimationPose::Resolve knows by an empty path.
      track.path = path == "." ? "" : path;
      const auto target = std::ranges::find(TARGETS, word, [](const auto& entry) { return entry.name; });
      if (target != std::end(TARGETS)) {
        track.target = target->target;
      } else if (const size_t point = word.find('.', word.starts_with("engine.") ? 7 : 0); point != word.npos) {
        // The first point parts component from field, and later ones stay in the field as a path
        // into records. The search skips a leading "engine.", so "engine.Text.color" splits into
        // "engine.Text" and "color".
        track.target = Target::Field;
        track.component = word.substr(0, point);
        track.field = word.substr(point + 1);
      } else {
        reader.Expected(keys, "at, position, turn, scale, active, color, alpha, size, image or a field such as \"UIImage.fillAmount\", not \"" + word + "\"");
        continue;
      }
      const size_t numbers = target != std::end(TARGETS) ? target->numbers : 0;
      lastTime = std::max(lastTime, TrackReader(reader, track, numbers).Read(keys));
      tracks.push_back(std::move(track));
    }
  }
  return tracks;
}

std::shared_ptr<AnimationController> ReadAnimations(ContentReader& reader, const Json& json) {
  auto controller = std::make_shared<AnimationController>();
  ReadStates(reader, json, *controller);
  return controller;
}

std::shared_ptr<OverrideController> ReadOverride(ContentReader& reader, const Json& json) {
  auto controller = std::make_shared<OverrideController>();
  controller->original = reader.FindAsset<AnimationController>(json["original"]);
  if (controller->original) {
    // Copied before ReadStates, which then replaces states of the same name and appends new ones.
    // The original itself isn't changed, and without one the override starts empty.
    controller->states = controller->original->states;
    controller->otherParameters = controller->original->otherParameters;
    controller->defaultState = controller->original->defaultState;
  }
  ReadStates(reader, json, *controller);
  return controller;
}

}  // namespace engine
