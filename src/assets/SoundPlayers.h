#pragma once

#include "assets/Sound.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"

#include <string>
#include <vector>

namespace Orvane {

class ResourceLoader;
class Resource;
struct AnnouncerVoiceInfo;
struct CharacterInfo;
struct CharacterVoiceInfo;
struct HomeCharacterInfo;
struct SoundGroupInfo;

/// Unloads the cue sheets that nobody plays from any more.
class SoundManager final : public Task {
 public:
  void OnAwake() override;
  void OnUpdate() override;
  void AddUnloadSheetName(std::string_view soundSheetName);
  void RemoveUnloadSheetName(std::string_view soundSheetName);

 private:
  std::vector<std::string> f_unloadSoundSheetNameList;
};

/// How the game plays sound: `SOUND::BGM().PLAY(Define::BGM::Title, 1)`. Sounds go by their meaning, which the
/// present sound group, announcer or character fills, or by number. -1 is no sound and no channel.
class SOUND final {
 public:
  /// What all players offer. Times are those of the channel, in milliseconds.
  class IPlayer {
   public:
    virtual ~IPlayer() = default;
    virtual bool IS_PLAYING() const;
    virtual bool IS_PLAYING(int32_t channel) const;
    virtual int64_t TIME_GET(int32_t channel) const;
    virtual void STOP(int32_t channel, float fadeTime) = 0;
    virtual bool ID_EXISTS(int32_t cueID) const;
    virtual void VOLUME_MASTER_SET(float volume);
    virtual float VOLUME_MASTER_GET() const;

   protected:
    constexpr explicit IPlayer(SoundType type) : f_type(type) {}
    const SoundType f_type;
  };

  /// Music: one piece at a time, endless. A new one fades in while the old one fades out.
  class BGMPlayer final : public IPlayer {
   public:
    constexpr BGMPlayer() : IPlayer(SoundType::Stream) {}
    /// Goes on where the piece was stopped last, unless it is to restart. -1 when it plays already.
    int32_t PLAY(Define::BGM bgm, float fadeTime = 0, bool restart = false) { return PLAY(SOUND_NO_GET(bgm), fadeTime, restart); }
    int32_t PLAY(int32_t bgmID, float fadeTime = 0, bool restart = false);
    void STOP(float fadeTime = 0);
    void STOP(int32_t channel, float fadeTime) override;
    int32_t PLAYING_SOUND_NO_GET() const;
    std::vector<int32_t> PLAYING_SOUND_NO_GETS() const;
    int32_t CHANNEL_PLAYABLE_GET() const;
    void VOLUME_MUTE_SET(float volume, float fadeTime);
    void PLAY_HISTORY_CLEAR();
    int32_t LAST_PLAYED_BGM_ID_GET() const;
    int32_t SOUND_NO_GET(Define::BGM bgm) const;
  };

  class JinglePlayer final : public IPlayer {
   public:
    constexpr JinglePlayer() : IPlayer(SoundType::Effect) {}
    int32_t PLAY(Define::Jingle jingle) { return PLAY(SOUND_NO_GET(jingle)); }
    int32_t PLAY(int32_t jingleID);
    void STOP(int32_t channel, float fadeTime) override;
    int32_t SOUND_NO_GET(Define::Jingle jingle) const;
  };

  class SEPlayer final : public IPlayer {
   public:
    constexpr SEPlayer() : IPlayer(SoundType::Effect) {}
    using IPlayer::IS_PLAYING;
    int32_t PLAY(Define::SE se, int32_t playCount = 1, float speed = 1) { return PLAY(SOUND_NO_GET(se), playCount, speed); }
    int32_t PLAY(int32_t seID, int32_t playCount = 1, float speed = 1);
    void PLAY_ONE_SHOT(Define::SE se, float speed = 1);
    bool IS_PLAYING(Define::SE se) const;
    void PAUSE(int32_t channel, bool paused);
    void STOP(int32_t channel, float fadeTime) override;
    void STOP(Define::SE se, float fadeTime = 0);
    /// At once, whatever the fade time.
    void STOP_ALL(float fadeTime = 0);
    void VOLUME_SET(int32_t channel, float volume);
    void SPEED_SET(int32_t channel, float speed);
    int32_t SOUND_NO_GET(Define::SE se) const { return +se; }
  };

  /// Every kind of voice has its channel; a new voice cuts the one that speaks there.
  class VoicePlayer final : public IPlayer {
   public:
    constexpr VoicePlayer() : IPlayer(SoundType::Voice) {}
    int32_t PLAY(Define::CommonVoice commonVoice);
    int32_t PLAY(Define::AnnouncerVoice announcerVoice);
    int32_t PLAY(int32_t channel, Define::CharacterVoice characterVoice);
    int32_t PLAY(int32_t channel, int32_t voiceID, float fadeTime, bool restart);
    int32_t PLAY(int32_t voiceID, float fadeTime = 0, bool restart = false);
    void STOP(int32_t channel, float fadeTime) override;
    std::vector<int32_t> PLAYING_SOUND_NO_GETS() const;
    int32_t SOUND_NO_GET(Define::CommonVoice commonVoice) const { return +commonVoice; }
    int32_t SOUND_NO_GET(Define::AnnouncerVoice announcerVoice) const;
    int32_t SOUND_NO_GET(int32_t channel, Define::CharacterVoice characterVoice) const;
  };

  static BGMPlayer& BGM();
  static JinglePlayer& JINGLE();
  static SEPlayer& SE();
  static VoicePlayer& VOICE();

  /// Forgets groups and positions; what is loaded stays loaded.
  static void Init(SoundManager* soundManager);
  static ResourceLoader* resourceLoader();
  static Resource* resource();
  static Sound* sound();

  // Sound groups: the music and jingles of a part of the game. An id of -1 means the present group.
  static void SOUND_GROUP_SET(int32_t soundGroupID);
  static void SOUND_GROUP_LOAD(int32_t soundGroupID);
  static void SOUND_GROUP_UNLOAD(int32_t soundGroupID);
  static const SoundGroupInfo* SOUND_GROUP_GET();

  static void VOICE_ANNOUNCER_GROUP_SET(int32_t announcerVoiceSetID, Task* owner);
  static const AnnouncerVoiceInfo* VOICE_ANNOUNCER_GROUP_GET();
  /// The character who speaks on a voice channel.
  static void VOICE_CHARACTER_GROUP_SET(int32_t channel, const CharacterVoiceInfo* voiceInfo);
  static const CharacterVoiceInfo* VOICE_CHARACTER_GROUP_GET(int32_t channel);
  static void VOICE_CHARACTER_HOME_GROUP_SET(int32_t homeCharacterID);
  static void VOICE_CHARACTER_HOME_GROUP_LOAD(int32_t homeCharacterID);
  static void VOICE_CHARACTER_HOME_GROUP_UNLOAD(int32_t homeCharacterID);

  // Without an owner the main task owns the sheet, and it stays as long as anybody who loaded it so has not unloaded it.
  static void LoadVoice(int32_t characterID, Task* owner);
  static void LoadVoice(const CharacterInfo* characterInfo, Task* owner);
  static void LoadVoice(const AnnouncerVoiceInfo* voiceInfo, Task* owner);
  static void LoadVoice(const CharacterVoiceInfo* voiceInfo, Task* owner);
  static void UnloadVoice(int32_t characterID, Task* owner);
  static void UnloadVoice(const CharacterInfo* characterInfo, Task* owner);
  static void UnloadVoice(const CharacterVoiceInfo* voiceInfo, Task* owner);
  static void UnloadVoice(const HomeCharacterInfo* homeCharacterInfo, Task* owner);
};

}  // namespace Orvane
