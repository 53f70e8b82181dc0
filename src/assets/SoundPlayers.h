#pragma once

#include "assets/Sound.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"

#include <map>

namespace Orvane {

struct AnnouncerVoiceInfo;
struct CharacterInfo;
struct CharacterVoiceInfo;
struct HomeCharacterInfo;
struct SoundGroupInfo;

/// Drops the cue sheets that nobody wants any more, once nothing plays from them.
class SoundManager final : public Task {
 public:
  // Names without their folder.
  void AddUnloadSheetName(std::string_view soundSheetName);
  void RemoveUnloadSheetName(std::string_view soundSheetName);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  std::vector<std::string> f_unloadSoundSheetNameList;
};

/// How game code plays sound: `SOUND::SE().PLAY(Define::SE::Decide)`. Sounds have symbolic names, or the numbers of their
/// cues; -1 is silence. Some names mean another sound in each part of the game.
class SOUND {
 public:
  /// Music: one piece at a time. The next fades in while the last fades out, and remembers where it was.
  class BGMPlayer {
   public:
    int32_t PLAY(Define::BGM bgm, float fadeTime = 0, bool restart = false) { return PLAY(SOUND_NO_GET(bgm), fadeTime, restart); }
    /// -1 when it plays already, or no channel is free.
    int32_t PLAY(int32_t bgmID, float fadeTime = 0, bool restart = false);
    void STOP(float fadeTime = 0);
    void STOP(int32_t channel, float fadeTime);
    bool IS_PLAYING() const;
    int32_t PLAYING_SOUND_NO_GET() const;
    std::vector<int32_t> PLAYING_SOUND_NO_GETS() const;
    int32_t LAST_PLAYED_BGM_ID_GET() const { return f_lastPlayedBGMID; }
    void PLAY_HISTORY_CLEAR() { f_bgmPlayHistoryDictionary.clear(); }
    bool ID_EXISTS(int32_t bgmID) const;
    void VOLUME_MASTER_SET(float volume);
    float VOLUME_MASTER_GET() const;
    void VOLUME_MUTE_SET(float volume, float fadeTime);
    static int32_t SOUND_NO_GET(Define::BGM bgm);

   private:
    int32_t f_bgmID = -1, f_lastPlayedBGMID = -1;
    /// Milliseconds, by number.
    std::map<int32_t, int64_t> f_bgmPlayHistoryDictionary;
  };

  class JinglePlayer {
   public:
    int32_t PLAY(Define::Jingle jingle) { return PLAY(SOUND_NO_GET(jingle)); }
    int32_t PLAY(int32_t jingleID);
    static int32_t SOUND_NO_GET(Define::Jingle jingle);
  };

  /// Effects and jingles share their channels.
  class SEPlayer {
   public:
    int32_t PLAY(Define::SE se, int32_t playCount = 1, float speed = 1) { return PLAY(static_cast<int32_t>(se), playCount, speed); }
    int32_t PLAY(int32_t seID, int32_t playCount = 1, float speed = 1);
    void PLAY_ONE_SHOT(Define::SE se, float speed = 1);
    bool IS_PLAYING() const;
    bool IS_PLAYING(Define::SE se) const;
    // Nothing for channel -1.
    bool IS_PLAYING(int32_t channel) const;
    void PAUSE(int32_t channel, bool paused);
    void STOP(int32_t channel, float fadeTime = 0);
    void STOP(Define::SE se, float fadeTime = 0);
    void STOP_ALL();
    void VOLUME_SET(int32_t channel, float volume);
    void SPEED_SET(int32_t channel, float speed);
    int64_t TIME_GET(int32_t channel) const;
    bool ID_EXISTS(int32_t seID) const;
    void VOLUME_MASTER_SET(float volume);
    float VOLUME_MASTER_GET() const;
  };

  /// Each speaker has a channel, on which a new line cuts the one before.
  class VoicePlayer {
   public:
    int32_t PLAY(Define::CommonVoice commonVoice) { return PLAY(static_cast<int32_t>(commonVoice)); }
    int32_t PLAY(Define::AnnouncerVoice announcerVoice);
    int32_t PLAY(int32_t channel, Define::CharacterVoice characterVoice);
    int32_t PLAY(int32_t channel, int32_t voiceID);
    int32_t PLAY(int32_t voiceID);
    bool IS_PLAYING() const;
    bool IS_PLAYING(int32_t channel) const;
    void STOP(int32_t channel, float fadeTime = 0);
    int64_t TIME_GET(int32_t channel) const;
    std::vector<int32_t> PLAYING_SOUND_NO_GETS() const;
    bool ID_EXISTS(int32_t voiceID) const;
    void VOLUME_MASTER_SET(float volume);
    float VOLUME_MASTER_GET() const;
    static int32_t SOUND_NO_GET(Define::AnnouncerVoice announcerVoice);
    static int32_t SOUND_NO_GET(int32_t channel, Define::CharacterVoice characterVoice);
  };

  /// Forgets all groups and positions.
  static void Init(SoundManager* soundManager);
  static BGMPlayer& BGM();
  static JinglePlayer& JINGLE();
  static SEPlayer& SE();
  static VoicePlayer& VOICE();

  // The music and jingles of a part of the game. Sheets that the old and the new one share stay.
  static void SOUND_GROUP_SET(int32_t soundGroupID);
  static const SoundGroupInfo* SOUND_GROUP_GET();

  static void VOICE_ANNOUNCER_GROUP_SET(int32_t announcerVoiceSetID, Task* owner);
  static const AnnouncerVoiceInfo* VOICE_ANNOUNCER_GROUP_GET();
  /// Who speaks on a channel.
  static void VOICE_CHARACTER_GROUP_SET(int32_t channel, const CharacterVoiceInfo* voiceInfo);
  static const CharacterVoiceInfo* VOICE_CHARACTER_GROUP_GET(int32_t channel);
  static void VOICE_CHARACTER_HOME_GROUP_SET(int32_t homeCharacterID);

  // Without an owner the loads of a sheet are counted, and it goes with the last.
  static void LoadVoice(std::string_view sheetName, Task* owner = nullptr);
  static void UnloadVoice(std::string_view sheetName, Task* owner = nullptr);
};

}  // namespace Orvane
