/*
 * Offers game code its players for music, jingles, effects and voices, and decides which sound
 * sheets stay loaded. What was asked for, which groups are chosen and where music was left lies in
 * one State that SOUND::Init resets. SOUND_NO_GET turns a value of an enumeration into a cue
 * number, often by way of the chosen group or voice set, and PLAY starts that number on the
 * channels in Sound. Sheets of sound groups and home characters are loaded for SoundManager, which
 * unloads them in OnUpdate once their music and voices are silent; character and announcer voices
 * go to the loader directly.
 */
#include "assets/SoundPlayers.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "masterdata/Sounds.h"

#include <span>
#include <unordered_map>

namespace Orvane {

namespace {

using FadeMode = SoundObject::FadeMode;
using VolumeType = SoundObject::VolumeType;

// Voice channels 0 to 13 are left for characters. Sound makes at least 16 voice channels, so both
// of these numbers exist.
constexpr int32_t CHANNEL_ANNOUNCER = 14;
constexpr int32_t CHANNEL_COMMON = 15;

struct State {
  engine::Ref<SoundManager> soundManager;
  const SoundGroupInfo* soundGroupInfo = nullptr;
  int32_t soundGroupID = 0;
  int32_t announcerVoiceSetID = 0;
  const AnnouncerVoiceInfo* announcerVoiceSetInfo = nullptr;
  std::unordered_map<int32_t, const CharacterVoiceInfo*> characterVoiceSetInfos;
  /// How often a sheet was loaded without an owner.
  std::unordered_map<std::string, int32_t> loadVoiceDictionary;
  const HomeCharacterInfo* homeCharacterInfo = nullptr;
  int32_t homeCharacterID = 0;
  /// The music asked for last and not stopped since.
  int32_t bgmID = -1;
  int32_t lastPlayedBGMID = -1;
  /// Where each piece of music was stopped.
  std::unordered_map<int32_t, int64_t> bgmPlayHistoryDictionary;
};

State& Get() { return GameState<State>(); }

SoundChannels& SetOf(SoundType type) {
  Sound* sound = Sound::GetInstance();
  return type == SoundType::Stream ? sound->stream() : type == SoundType::Voice ? sound->voice() : sound->effect();
}

/// Null for -1 and for channels that the set does not have.
SoundObject* ChannelOf(SoundType type, int32_t channel) { return SetOf(type).At(channel); }

// A sound that is paused or fading out still counts, and a number can occur twice. SoundManager
// relies on this to keep a sheet until its last music or voice has gone.
std::vector<int32_t> PlayingNumbers(SoundType type) {
  std::vector<int32_t> numbers;
  for (const auto& channel : SetOf(type).channels())
    if (channel->IsPlaying()) numbers.push_back(channel->GetSoundNo());
  return numbers;
}

std::string PathOf(std::string_view sheetName) { return std::string("Sounds/").append(sheetName); }

// Sheets that the sound manager holds. An empty name is no sheet.
void Hold(const std::string& sheetName) {
  SoundManager* manager = Get().soundManager;
  if (manager == nullptr || sheetName.empty()) return;
  // The sheet may still be waiting to be unloaded; left in the list, it would go in a later update
  // although it is wanted again.
  manager->RemoveUnloadSheetName(sheetName);
  ResourceLoader::GetInstance()->LoadRsSound(PathOf(sheetName), manager);
}
void Drop(const std::string& sheetName) {
  if (SoundManager* manager = Get().soundManager) manager->AddUnloadSheetName(sheetName);
}

/// Sound numbers of an enumeration, from `first` on.
struct Numbers {
  int32_t first;
  std::span<const int32_t> numbers;

  // Both constructors point at the numbers of the caller and copy nothing, so a table is meant for
  // use within one call, while the group or voice data behind it is in place.
  Numbers(int32_t first, const int32_t& number) : first(first), numbers(&number, 1) {}
  template <size_t N>
  Numbers(int32_t first, const std::array<int32_t, N>& numbers) : first(first), numbers(numbers) {}
};

// An entry covers as many consecutive values as it has numbers. With a first value of 4 and 3
// numbers, 6 gives index 2 and so the third number, while 7 gives 3 and the search goes on. The
// first entry that fits wins, and a value outside of all gives -1, which the players take for no
// sound.
int32_t FindNumber(std::initializer_list<Numbers> table, int32_t value) {
  for (const Numbers& entry : table) {
    const int64_t index = int64_t{value} - entry.first;
    if (index >= 0 && index < static_cast<int64_t>(entry.numbers.size())) return entry.numbers[static_cast<size_t>(index)];
  }
  return -1;
}

}  // namespace

// What all players share

bool SOUND::IPlayer::IS_PLAYING() const { return SetOf(f_type).IsPlaying(); }

bool SOUND::IPlayer::IS_PLAYING(int32_t channel) const {
  const SoundObject* object = ChannelOf(f_type, channel);
  return object != nullptr && object->IsPlaying();
}

int64_t SOUND::IPlayer::TIME_GET(int32_t channel) const {
  const SoundObject* object = ChannelOf(f_type, channel);
  return object != nullptr ? object->GetTime() : 0;
}

bool SOUND::IPlayer::ID_EXISTS(int32_t cueID) const {
  return cueID != -1 && !Sound::GetInstance()->GetSoundName(f_type, cueID).empty();
}

void SOUND::IPlayer::VOLUME_MASTER_SET(float volume) { SetOf(f_type).SetVolume(VolumeType::Master, volume, 0); }
float SOUND::IPlayer::VOLUME_MASTER_GET() const { return SetOf(f_type).GetVolume(VolumeType::Master); }

// Music

int32_t SOUND::BGMPlayer::PLAY(int32_t bgmID, float fadeTime, bool restart) {
  State& state = Get();
  if (bgmID == -1 || bgmID == state.bgmID) return -1;
  const auto& channels = SetOf(f_type).channels();
  // Must be found before STOP, after which the piece just left is fading out as well and the older
  // one could not be told from it.
  const auto leaving = std::ranges::find_if(channels, [](const auto& channel) { return channel->IsFadingOut(); });
  // With a fade of 1 second the old music is gone after 0.9 seconds. STOP also sets bgmID back to
  // -1, so the new number is stored after it.
  STOP(fadeTime * 0.9f);
  state.bgmID = bgmID;
  int32_t channel = CHANNEL_PLAYABLE_GET();
  // With two channels, A fading out on 0 and B playing on 1, a request for C finds none idle, ends
  // A and takes channel 0.
  if (channel == -1 && leaving != channels.end()) {
    // Screens that change quickly: the piece before the last gives way at once.
    (*leaving)->Stop(0, FadeMode::OutStop);
    channel = static_cast<int32_t>(leaving - channels.begin());
  }
  if (channel == -1) return -1;
  SoundObject* object = ChannelOf(f_type, channel);
  // The immediate Stop above clears the number of its channel, so the new one has to be set after
  // it.
  object->SetSoundNo(bgmID);
  const auto position = state.bgmPlayHistoryDictionary.find(bgmID);
  object->Play(fadeTime, -1, restart || position == state.bgmPlayHistoryDictionary.end() ? 0 : position->second);
  return channel;
}

void SOUND::BGMPlayer::STOP(float fadeTime) {
  State& state = Get();
  for (int32_t channel = 0; ChannelOf(f_type, channel) != nullptr; ++channel) STOP(channel, fadeTime);
  // Only a real request becomes the last one played, so stopping twice does not overwrite it with
  // -1.
  if (state.bgmID != -1) state.lastPlayedBGMID = std::exchange(state.bgmID, -1);
}

void SOUND::BGMPlayer::STOP(int32_t channel, float fadeTime) {
  SoundObject* object = ChannelOf(f_type, channel);
  if (object == nullptr || !object->IsPlaying()) return;
  // The position must be taken before Stop, which without a fade clears the number that it is
  // stored under.
  if (object->GetSoundNo() != -1) Get().bgmPlayHistoryDictionary[object->GetSoundNo()] = object->GetTime();
  object->Stop(fadeTime, FadeMode::OutStop);
}

// The first channel that is not fading out decides; failing that, the first one that is, and -1 in
// silence.
int32_t SOUND::BGMPlayer::PLAYING_SOUND_NO_GET() const {
  // Screens ask for it to come back to it: the piece before may still be fading out.
  int32_t leaving = -1;
  for (const auto& channel : SetOf(f_type).channels()) {
    if (!channel->IsPlaying()) continue;
    if (!channel->IsFadingOut()) return channel->GetSoundNo();
    if (leaving == -1) leaving = channel->GetSoundNo();
  }
  return leaving;
}

std::vector<int32_t> SOUND::BGMPlayer::PLAYING_SOUND_NO_GETS() const { return PlayingNumbers(f_type); }

int32_t SOUND::BGMPlayer::CHANNEL_PLAYABLE_GET() const {
  const auto& channels = SetOf(f_type).channels();
  const auto idle = std::ranges::find_if(channels, [](const auto& channel) { return !channel->IsPlaying(); });
  return idle != channels.end() ? static_cast<int32_t>(idle - channels.begin()) : -1;
}

// A layer apart from the master volume: 0 silences the music while it plays on, 1 brings it back.
void SOUND::BGMPlayer::VOLUME_MUTE_SET(float volume, float fadeTime) {
  SetOf(f_type).SetVolume(VolumeType::Mute, volume, fadeTime);
}
void SOUND::BGMPlayer::PLAY_HISTORY_CLEAR() { Get().bgmPlayHistoryDictionary.clear(); }
int32_t SOUND::BGMPlayer::LAST_PLAYED_BGM_ID_GET() const { return Get().lastPlayedBGMID; }

int32_t SOUND::BGMPlayer::SOUND_NO_GET(Define::BGM bgm) const {
  using enum Define::BGM;
  // These pieces do not depend on the sound group, and their values serve as cue numbers directly.
  // The rest come from the chosen group and give -1 when there is none or the table lacks them.
  switch (bgm) {
    case Title:
    case Tutorial:
    case HalfTime:
    case Tournament:
    case Gacha: return +bgm;
    default: break;
  }
  const SoundGroupInfo* group = SOUND_GROUP_GET();
  if (group == nullptr) return -1;
  return FindNumber({{+Trekkal, group->trekkalBGMID},
                     {+MatchFirstHalf, group->matchFirstHalfBGMID},
                     {+MatchSecondHalf, group->matchSecondHalfBGMID},
                     {+Battle, group->battleBGMID},
                     {+Win, group->winBGMID},
                     {+Lose, group->loseBGMID},
                     {+RankingTop, group->rankingTopBGMID},
                     {+RankingRival, group->rankingRivalBGMID},
                     {+RankingRivalBattle, group->rankingRivalBattleBGMID}},
                    +bgm);
}

// Jingles

int32_t SOUND::JinglePlayer::PLAY(int32_t jingleID) {
  return jingleID == -1 ? -1 : SetOf(f_type).Play(jingleID, {});
}

// Goes through SoundChannels::Stop, so -1 stops all channels of the set at once, without the fade.
void SOUND::JinglePlayer::STOP(int32_t channel, float fadeTime) { SetOf(f_type).Stop(channel, fadeTime, FadeMode::OutStop); }

int32_t SOUND::JinglePlayer::SOUND_NO_GET(Define::Jingle jingle) const {
  // Values below 0 or above VSTelop are passed through as cue numbers, so -1 stays -1 and PLAY
  // ignores it. Values in between come from the group, and those that the table lacks give -1.
  if (+jingle < 0 || +jingle > +Define::Jingle::VSTelop) return +jingle;
  const SoundGroupInfo* group = SOUND_GROUP_GET();
  if (group == nullptr) return -1;
  using enum Define::Jingle;
  return FindNumber({{+StoryMapClear, group->storyMapClearJingleID},
                     {+Goal, group->goalJingleID},
                     {+MiniBattleLose, group->battleLoseJingleID},
                     {+MiniBattleWin, group->battleWinJingleID},
                     {+VSTelop, group->vsJingleID}},
                    +jingle);
}

// Effects

int32_t SOUND::SEPlayer::PLAY(int32_t seID, int32_t playCount, float speed) {
  // Effects use the default priority of 128, and a channel is only taken from a less important
  // sound, so -1 comes back when all are busy with equals.
  return seID == -1 ? -1 : SetOf(f_type).Play(seID, {.playCount = playCount, .speed = speed});
}

void SOUND::SEPlayer::PLAY_ONE_SHOT(Define::SE se, float speed) {
  if (se != Define::SE::None) SetOf(f_type).PlayOneShot(+se, 0, speed);
}

bool SOUND::SEPlayer::IS_PLAYING(Define::SE se) const {
  if (se == Define::SE::None) return false;
  // A one-shot of the same effect is not found, as the channels of the set do not include it.
  return std::ranges::any_of(SetOf(f_type).channels(),
                             [&](const auto& channel) { return channel->IsPlaying() && channel->GetSoundNo() == +se; });
}

// ChannelOf gives null for -1, so here it means no channel and not all of them; the same holds for
// STOP below.
void SOUND::SEPlayer::PAUSE(int32_t channel, bool paused) {
  if (SoundObject* object = ChannelOf(f_type, channel)) object->Pause(paused);
}

void SOUND::SEPlayer::STOP(int32_t channel, float fadeTime) {
  if (SoundObject* object = ChannelOf(f_type, channel)) object->Stop(fadeTime, FadeMode::OutStop);
}

void SOUND::SEPlayer::STOP(Define::SE se, float fadeTime) {
  if (se == Define::SE::None) return;
  for (const auto& channel : SetOf(f_type).channels())
    if (channel->IsPlaying() && channel->GetSoundNo() == +se) channel->Stop(fadeTime, FadeMode::OutStop);
}

void SOUND::SEPlayer::STOP_ALL(float fadeTime) { SetOf(f_type).StopAll(); }

// Play puts this layer back to full, so it must be set after the effect has started and lasts for
// that sound only.
void SOUND::SEPlayer::VOLUME_SET(int32_t channel, float volume) {
  if (SoundObject* object = ChannelOf(f_type, channel)) object->SetVolume(volume, 0);
}

void SOUND::SEPlayer::SPEED_SET(int32_t channel, float speed) {
  if (SoundObject* object = ChannelOf(f_type, channel)) object->SetSpeed(speed);
}

// Voices

int32_t SOUND::VoicePlayer::PLAY(Define::CommonVoice commonVoice) {
  // Common and announcer voices each have one fixed channel, so a new line cuts the one before it
  // there and leaves the other channels alone.
  return PLAY(CHANNEL_COMMON, SOUND_NO_GET(commonVoice), 0, true);
}
int32_t SOUND::VoicePlayer::PLAY(Define::AnnouncerVoice announcerVoice) {
  return PLAY(CHANNEL_ANNOUNCER, SOUND_NO_GET(announcerVoice), 0, true);
}
// The channel does two things: it selects the voice set registered for it, and it is where the
// line is heard.
int32_t SOUND::VoicePlayer::PLAY(int32_t channel, Define::CharacterVoice characterVoice) {
  return PLAY(channel, SOUND_NO_GET(channel, characterVoice), 0, true);
}
int32_t SOUND::VoicePlayer::PLAY(int32_t voiceID, float fadeTime, bool restart) {
  return PLAY(CHANNEL_COMMON, voiceID, fadeTime, restart);
}

int32_t SOUND::VoicePlayer::PLAY(int32_t channel, int32_t voiceID, float fadeTime, bool restart) {
  SoundObject* object = ChannelOf(f_type, channel);
  if (voiceID == -1 || object == nullptr) return -1;
  // Ends the line before at once and clears its repeats and owner. The number is cleared too, so
  // SetSoundNo has to follow.
  object->Stop(0, FadeMode::None);
  object->SetSoundNo(voiceID);
  object->Play(0, 1, 0);
  return channel;
}

void SOUND::VoicePlayer::STOP(int32_t channel, float fadeTime) { SetOf(f_type).Stop(channel, fadeTime, FadeMode::OutStop); }
std::vector<int32_t> SOUND::VoicePlayer::PLAYING_SOUND_NO_GETS() const { return PlayingNumbers(f_type); }

int32_t SOUND::VoicePlayer::SOUND_NO_GET(Define::AnnouncerVoice announcerVoice) const {
  const AnnouncerVoiceInfo* info = VOICE_ANNOUNCER_GROUP_GET();
  if (info == nullptr) return -1;
  using enum Define::AnnouncerVoice;
  // Where a field holds several numbers, its entry names only the first value and covers the ones
  // that follow, so the order of the enumeration and the size of the array must agree.
  return FindNumber({{+FirstTurn, info->firstTurnVoiceID},
                     {+FirstHalfSession, info->firstHalfSessionVoiceID},
                     {+LateHalfStart, info->lateHalfStartVoiceID},
                     {+GameOver, info->gameOverVoiceID},
                     {+ResultGeneralPurpose1, info->resultGeneralPurposeVoiceIDs},
                     {+ResultVictory, info->resultVictoryVoiceID},
                     {+ResultTying, info->resultTyingVoiceID},
                     {+ResultDefeated, info->resultDefeatedVoiceID},
                     {+ResultEnd, info->resultEndVoiceID},
                     {+SubstitutionOfPlayer, info->substitutionOfPlayerVoiceID},
                     {+NormalShootGoal, info->normalShootGoalVoiceID},
                     {+SpecialMoveShootGoal, info->specialMoveShootGoalVoiceIDs[0]},
                     {+TieGoal, info->tieGoalVoiceID},
                     {+ReversalGoal, info->reversalGoalVoiceID},
                     {+FirstGoal, info->firstGoalVoiceID},
                     {+ShootChainGoal, info->shootChainGoalVoiceID},
                     {+OwnGoal, info->ownGoalVoiceID},
                     {+SpecialMoveShootCatchSuccess1, info->specialMoveShootCatchSuccessVoiceIDs},
                     {+SpecialMoveShootBlockSuccess, info->specialMoveShootBlockSuccessVoiceID},
                     {+Foul, info->foulVoiceID},
                     {+RivalryDribbleWin, info->rivalryDribbleWinVoiceID},
                     {+RivalryBlockWin, info->rivalryBlockWinVoiceID},
                     {+RivalryBlockLose, info->rivalryBlockLoseVoiceID},
                     {+DribbleTakeOverBall, info->dribbleTakeOverBallVoiceID},
                     {+KnockedDownPower, info->knockedDownPowerVoiceID},
                     {+FailedNormalShoot, info->failedNormalShootVoiceID},
                     {+RivalyOccured, info->rivalyOccuredVoiceID},
                     {+AfterKickOff1, info->afterKickOff1VoiceID},
                     {+AfterKickOff2, info->afterKickOff2VoiceID},
                     {+AfterKickOff3, info->afterKickOff3VoiceID},
                     {+NoUseSpecialMove1, info->nouseSpecialMove1VoiceID},
                     {+NoUseSpecialMove2, info->nouseSpecialMove2VoiceID},
                     {+NoUseSpecialMove3, info->nouseSpecialMove3VoiceID},
                     {+NoUseSpecialMove4, info->nouseSpecialMove4VoiceID},
                     {+NoUseSpecialMove5, info->nouseSpecialMove5VoiceID},
                     {+AnnouncerName, info->announcerNameVoiceID},
                     {+ContinuousGoal, info->continuousGoalVoiceID},
                     {+GreatDifference, info->greatDifferenceVoiceID},
                     {+Override, info->overrideVoiceID},
                     {+NoShoot, info->noShootVoiceID},
                     {+LoseBlockMoveVoice, info->loseBlockMoveVoiceID}},
                    +announcerVoice);
}

int32_t SOUND::VoicePlayer::SOUND_NO_GET(int32_t channel, Define::CharacterVoice characterVoice) const {
  const CharacterVoiceInfo* info = VOICE_CHARACTER_GROUP_GET(channel);
  if (info == nullptr) return -1;
  using enum Define::CharacterVoice;
  return FindNumber({{+TitileCall, info->titileCallVoiceID},
                     {+TutorialStart, info->tutorialStartVoiceID},
                     {+TutorialRetry01, info->tutorialRetryVoiceIDs},
                     {+TutorialFinish01, info->tutorialFinishVoiceIDs},
                     {+SpecialMove01, info->specialMoveVoiceIDs},
                     {+CharacterGet, info->characterGetVoiceID},
                     {+Home01, info->homeVoiceIDs},
                     {+GameShot01, info->gameShotVoiceIDs},
                     {+GameSpecialMoveActivate01, info->gameSpecialMoveActivateVoiceIDs},
                     {+StoryJoy, info->storyJoyVoiceID},
                     {+StoryAnger, info->storyAngerVoiceID},
                     {+StorySorrow, info->storySorrowVoiceID},
                     {+StoryFun, info->storyFunVoiceID},
                     {+StorySurprise, info->storySurpriseVoiceID},
                     {+StoryTrouble, info->storyTroubleVoiceID},
                     {+StoryRegrets, info->storyRegretsVoiceID},
                     {+StoryCall01, info->storyCallVoiceIDs},
                     {+Detail01, info->detailVoiceIDs}},
                    +characterVoice);
}

// What is loaded

void SOUND::Init(SoundManager* soundManager) {
  // Forgets the groups, load counts and music positions of the game before. Without a manager Hold
  // and Drop do nothing, so Init has to come before groups are chosen.
  Get() = {};
  Get().soundManager = soundManager;
  // The game before may have ended in a film, which plays without music.
  BGM().VOLUME_MUTE_SET(1, 0);
}

// The players keep nothing of their own.
SOUND::BGMPlayer& SOUND::BGM() {
  static BGMPlayer player;
  return player;
}
SOUND::JinglePlayer& SOUND::JINGLE() {
  static JinglePlayer player;
  return player;
}
SOUND::SEPlayer& SOUND::SE() {
  static SEPlayer player;
  return player;
}
SOUND::VoicePlayer& SOUND::VOICE() {
  static VoicePlayer player;
  return player;
}

ResourceLoader* SOUND::resourceLoader() { return ResourceLoader::GetInstance(); }
Resource* SOUND::resource() { return Resource::GetInstance(); }
Sound* SOUND::sound() { return Sound::GetInstance(); }

void SOUND::SOUND_GROUP_SET(int32_t soundGroupID) {
  State& state = Get();
  if (soundGroupID == state.soundGroupID) return;
  // The old group must be dropped while soundGroupInfo still points to it, as -1 means the present
  // one. A sheet in both groups is only put on the unload list here, and Hold takes it off again
  // before the manager's next update, so it stays loaded.
  SOUND_GROUP_UNLOAD(-1);
  state.soundGroupID = soundGroupID;
  state.soundGroupInfo = Data::GetSoundGroupInfo(soundGroupID);
  SOUND_GROUP_LOAD(-1);
}

const SoundGroupInfo* SOUND::SOUND_GROUP_GET() { return Get().soundGroupInfo; }

void SOUND::SOUND_GROUP_LOAD(int32_t soundGroupID) {
  State& state = Get();
  const SoundGroupInfo* info = soundGroupID == -1 ? state.soundGroupInfo : Data::GetSoundGroupInfo(soundGroupID);
  if (info == nullptr) return;
  const auto names = info->GetSheetNames();
  for (auto name = names.begin(); name != names.end(); ++name) {
    // Only the first of equal names is held: with a, b, a the third is found at position 0 and
    // skipped.
    if (std::find(names.begin(), name, *name) == name) Hold(*name);
  }
}

void SOUND::SOUND_GROUP_UNLOAD(int32_t soundGroupID) {
  State& state = Get();
  const SoundGroupInfo* info = soundGroupID == -1 ? state.soundGroupInfo : Data::GetSoundGroupInfo(soundGroupID);
  if (info == nullptr) return;
  std::ranges::for_each(info->GetSheetNames(), Drop);
}

void SOUND::VOICE_ANNOUNCER_GROUP_SET(int32_t announcerVoiceSetID, Task* owner) {
  State& state = Get();
  if (announcerVoiceSetID != state.announcerVoiceSetID) {
    state.announcerVoiceSetID = announcerVoiceSetID;
    state.announcerVoiceSetInfo = Data::GetAnnouncerVoiceInfo(announcerVoiceSetID);
  }
  // Runs even when the set is unchanged, so that the sheet is also asked for on behalf of a new
  // owner.
  LoadVoice(state.announcerVoiceSetInfo, owner);
}

const AnnouncerVoiceInfo* SOUND::VOICE_ANNOUNCER_GROUP_GET() { return Get().announcerVoiceSetInfo; }

void SOUND::VOICE_CHARACTER_GROUP_SET(int32_t channel, const CharacterVoiceInfo* voiceInfo) {
  if (voiceInfo == nullptr) return;
  const CharacterVoiceInfo*& registered = Get().characterVoiceSetInfos[channel];
  if (registered == voiceInfo) return;
  // Channels can share a sheet; the count in UnloadSheet keeps it until the last of them has
  // changed.
  if (registered != nullptr) UnloadVoice(registered, nullptr);
  registered = voiceInfo;
  LoadVoice(voiceInfo, nullptr);
}

const CharacterVoiceInfo* SOUND::VOICE_CHARACTER_GROUP_GET(int32_t channel) {
  const auto& infos = Get().characterVoiceSetInfos;
  const auto found = infos.find(channel);
  return found != infos.end() ? found->second : nullptr;
}

void SOUND::VOICE_CHARACTER_HOME_GROUP_SET(int32_t homeCharacterID) {
  State& state = Get();
  if (homeCharacterID == state.homeCharacterID) return;
  // As with sound groups, the old set goes while homeCharacterInfo still points to it, and the
  // pending unload is taken back if the new one has the same sheet.
  VOICE_CHARACTER_HOME_GROUP_UNLOAD(-1);
  state.homeCharacterID = homeCharacterID;
  state.homeCharacterInfo = Data::GetHomeCharacterInfo(homeCharacterID);
  VOICE_CHARACTER_HOME_GROUP_LOAD(-1);
}

void SOUND::VOICE_CHARACTER_HOME_GROUP_LOAD(int32_t homeCharacterID) {
  State& state = Get();
  const HomeCharacterInfo* info =
      homeCharacterID == -1 ? state.homeCharacterInfo : Data::GetHomeCharacterInfo(homeCharacterID);
  if (info != nullptr) Hold(info->cueSheetName);
}

void SOUND::VOICE_CHARACTER_HOME_GROUP_UNLOAD(int32_t homeCharacterID) {
  State& state = Get();
  const HomeCharacterInfo* info =
      homeCharacterID == -1 ? state.homeCharacterInfo : Data::GetHomeCharacterInfo(homeCharacterID);
  if (info != nullptr) Drop(info->cueSheetName);
}

namespace {

// Without an owner the sheet is loaded for the main task and counted. The first call loads it, and
// a second one for the same sheet only raises the count to 2. A given owner is passed on to the
// loader uncounted.
void LoadSheet(const std::string& sheetName, Task* owner) {
  if (owner == nullptr) {
    owner = Work().main;
    if (++Get().loadVoiceDictionary[sheetName] > 1) return;
  }
  SOUND::resourceLoader()->LoadRsSound(PathOf(sheetName), owner, 0);
}

void UnloadSheet(const std::string& sheetName, Task* owner) {
  if (owner == nullptr) {
    owner = Work().main;
    auto& counts = Get().loadVoiceDictionary;
    const auto counted = counts.find(sheetName);
    if (counted != counts.end()) {
      // After two loads the first unload lowers 2 to 1 and stops here; the second erases the entry
      // and goes on to the loader.
      if (counted->second >= 2) {
        --counted->second;
        return;
      }
      counts.erase(counted);
    }
  }
  SOUND::resourceLoader()->UnloadRsSound(PathOf(sheetName), owner, 0);
}

const CharacterVoiceInfo* VoiceOf(const CharacterInfo* character) {
  return character != nullptr ? character->voiceInfo : nullptr;
}

}  // namespace

void SOUND::LoadVoice(int32_t characterID, Task* owner) { LoadVoice(Data::GetCharacterInfo(characterID), owner); }
void SOUND::LoadVoice(const CharacterInfo* characterInfo, Task* owner) { LoadVoice(VoiceOf(characterInfo), owner); }
// Without an owner the main task stands in, but nothing is counted here, so each call with a voice
// set reaches the loader.
void SOUND::LoadVoice(const AnnouncerVoiceInfo* voiceInfo, Task* owner) {
  if (voiceInfo != nullptr)
    resourceLoader()->LoadRsSound(PathOf(voiceInfo->sheetName), owner != nullptr ? owner : Work().main.get(), 0);
}
void SOUND::LoadVoice(const CharacterVoiceInfo* voiceInfo, Task* owner) {
  if (voiceInfo != nullptr) LoadSheet(voiceInfo->sheetName, owner);
}
void SOUND::UnloadVoice(int32_t characterID, Task* owner) { UnloadVoice(Data::GetCharacterInfo(characterID), owner); }
void SOUND::UnloadVoice(const CharacterInfo* characterInfo, Task* owner) { UnloadVoice(VoiceOf(characterInfo), owner); }
void SOUND::UnloadVoice(const CharacterVoiceInfo* voiceInfo, Task* owner) {
  if (voiceInfo != nullptr) UnloadSheet(voiceInfo->sheetName, owner);
}
void SOUND::UnloadVoice(const HomeCharacterInfo* homeCharacterInfo, Task* owner) {
  if (homeCharacterInfo != nullptr) UnloadSheet(homeCharacterInfo->cueSheetName, owner);
}

// The unloading task

void SoundManager::OnAwake() {
  SetName("SoundManager");
  f_unloadSoundSheetNameList.clear();
}

// Each path is listed once, and an empty name, which would become the bare folder, is left out.
void SoundManager::AddUnloadSheetName(std::string_view soundSheetName) {
  const std::string path = PathOf(soundSheetName);
  auto& list = f_unloadSoundSheetNameList;
  if (!soundSheetName.empty() && std::ranges::find(list, path) == list.end()) list.push_back(path);
}

void SoundManager::RemoveUnloadSheetName(std::string_view soundSheetName) {
  if (!soundSheetName.empty()) std::erase(f_unloadSoundSheetNameList, PathOf(soundSheetName));
}

void SoundManager::OnUpdate() {
  if (f_unloadSoundSheetNameList.empty()) return;
  std::vector<int32_t> playing = SOUND::BGM().PLAYING_SOUND_NO_GETS();
  for (int32_t number : SOUND::VOICE().PLAYING_SOUND_NO_GETS()) playing.push_back(number);
  // A sheet stays in the list while a playing piece of music or a voice has one of its cue
  // numbers, and is tried again in the next update. Stopped music may still be fading out, and
  // unloading at once would not wait for it.
  std::erase_if(f_unloadSoundSheetNameList, [&](const std::string& path) {
    const std::shared_ptr<RsSound> sheet = Resource::GetInstance()->GetRsSound(path);
    const auto holds = [&](int32_t number) { return sheet->ExistsCueID(number); };
    // The null check comes first, as holds looks into the sheet. One that is not found is still
    // passed to the loader and leaves the list.
    if (sheet != nullptr && std::ranges::any_of(playing, holds)) return false;
    // The manager is the owner that Hold loaded the sheet for, so it is also the one that gives it
    // up.
    ResourceLoader::GetInstance()->UnloadRsSound(path, this, 0);
    return true;
  });
}

}  // namespace Orvane
