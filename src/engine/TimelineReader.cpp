/*
 * Builds a timeline from JSON, one track for each output. An output may carry animation tracks,
 * clips or both, and the timeline's duration grows to the latest key or clip end found. Errors go
 * to the reader and reading continues, so one mistake does not hide the next.
 */
#include "engine/TimelineReader.h"

#include "engine/AnimationReader.h"

namespace engine {

namespace {

TimelineClip ReadClip(ContentReader& reader, const Json& json) {
  // A clip without a length lasts a thirtieth of a second: at 0.5 it ends at about 0.533.
  TimelineClip clip{0, 1.0 / 30};
  for (const auto& [word, value] : json.Members()) {
    if (word == "at") {
      reader.Read(*KindOf<double>(), &clip.start, value);
    } else if (word == "length") {
      reader.Read(*KindOf<double>(), &clip.duration, value);
    } else if (const ClipKind* kind = ClipKind::Find(word)) {
      clip.name = word;
      clip.asset = kind->make();
      reader.ReadRecord(kind->fields(), clip.asset.get(), value);
    } else {
      reader.Expected(value, "at, length or a kind of clip, not \"" + word + "\"");
    }
  }
  if (clip.asset == nullptr) reader.Expected(json, "a clip such as {\"at\": 0.5, \"ParamPlayableAsset\": {}}");
  return clip;
}

}  // namespace

std::shared_ptr<TimelineAsset> ReadTimeline(ContentReader& reader, const Json& json) {
  auto timeline = std::make_shared<TimelineAsset>();
  if (!json["outputs"].IsList()) reader.Expected(json, "a list \"outputs\"");
  for (const Json& output : json["outputs"].Items()) {
    TimelineTrack& track = timeline->tracks.emplace_back();
    track.streamName = output["name"].AsText();
    const std::string& target = output["binds"].AsText();
    track.target = target == "Animator"      ? TimelineTrack::Target::Animator
                   : target == "AudioSource" ? TimelineTrack::Target::AudioSource
                                             : TimelineTrack::Target::None;
    if (const Json* tracks = output.Find("tracks")) {
      float last = 0;
      track.animation = ReadTracks(reader, *tracks, last);
      timeline->duration = std::max(timeline->duration, double{last});
    }
    for (const Json& clip : output["clips"].Items()) {
      track.clips.push_back(ReadClip(reader, clip));
      timeline->duration = std::max(timeline->duration, track.clips.back().start + track.clips.back().duration);
    }
  }
  // Read last, so a written duration overrules the computed one, even when it is shorter and cuts
  // off clips.
  if (const Json* duration = json.Find("duration")) reader.Read(*KindOf<double>(), &timeline->duration, *duration);
  return timeline;
}

}  // namespace engine
