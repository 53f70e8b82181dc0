/*
 * Notes each cue that starts in a running game by comparing, frame by frame, how far the sounding
 * channels have come; Listen() rests on Hear() and on the times it kept before.
 */
#include "scenes/Ears.h"

#include "assets/Sound.h"

#include <algorithm>

using engine::CueSource;
using engine::SoundPlayer;

std::vector<const CueSource*> Ears::Hear(engine::World& world) {
  // A game that only starts has none yet.
  if (!f_sound) f_sound = world.scene().FindComponent<Orvane::Sound>();
  if (!f_sound) return {};
  std::vector<const CueSource*> heard;
  for (const CueSource* channel : f_sound->sceneObject()->GetComponentsInChildren<CueSource>())
    if (channel->status() == SoundPlayer::Status::Preparing || channel->status() == SoundPlayer::Status::Playing) heard.push_back(channel);
  return heard;
}

void Ears::Listen(engine::World& world) {
  ++f_frame;
  std::map<const CueSource*, int64_t> times;
  for (const CueSource* channel : Hear(world)) {
    const auto before = f_times.find(channel);
    // Music comes back to its beginning by itself.
    if (before == f_times.end() || (channel->time() < before->second && !channel->loop()))
      f_begun.push_back({f_frame, channel->cueSheet + " " + channel->cueName});
    times[channel] = channel->time();
  }
  // Channels that fell silent drop out here, so a cue that sounds again later counts as begun,
  // wherever its time stands.
  f_times = std::move(times);
}
