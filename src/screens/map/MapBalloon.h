#pragma once

#include "screens/map/MapSelect.h"

namespace Orvane {

/// Those who stand below the map of an event take turns to talk, for as long as the player looks at the map.
class MapSelect::Balloon final : public Menu {
 public:
  static constexpr int32_t WAIT_TIME_OPENED = 150, WAIT_TIME_CLOSED = 60;

  /// What one of them says. Whatever has a higher priority is said earlier.
  struct TeamStoryTalkInfo {
    int32_t characterID = -1, priority = 0;
    std::string text;
    Define::PuppetMotions motion{};
  };
  using Talks = std::vector<TeamStoryTalkInfo>;
  /// A new round: talks of one priority are mixed, and nobody speaks twice in a row where one round follows the other.
  static Talks ChangeOrder(Talks talks);

  Balloon(int32_t areaID, std::vector<TeamStoryPuppetInfo> puppets);

  /// After so many ticks. It goes on where it was stopped.
  void Play(int32_t delayTime = 0);
  void Stop();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;

 private:
  Talks ReadTalks() const;
  /// Its place from the left; -1 for nobody here.
  int32_t FindPuppet(int32_t characterID) const;
  void Speak();
  void Hush();

  const int32_t f_areaID;
  const std::string_view f_fileName;
  const std::vector<TeamStoryPuppetInfo> f_puppetList;
  engine::Ref<MenuSprite> f_sprite;
  Talks f_talkInfoList;
  size_t f_count = 0;
  int32_t f_restTime = 0;
  bool f_updateEnabled = true, f_speaking = false;
};

}  // namespace Orvane
