#include "assets/SoundPlayers.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "masterdata/Sounds.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view FOLDER = "Sounds/";
constexpr int32_t CHANNEL_ANNOUNCER = 14, CHANNEL_COMMON = 15;

using VolumeType = SoundObject::VolumeType;

struct State {
  engine::Ref<SoundManager> soundManager;
  SOUND::BGMPlayer bgm;
  SOUND::JinglePlayer jingle;
  SOUND::SEPlayer se;
  SOUND::VoicePlayer voice;
  int32_t soundGroupID = 0;
  const SoundGroupInfo* soundGroupInfo = nullptr;
  int32_t announcerVoiceSetID = 0;
  const AnnouncerVoiceInfo* announcerVoiceSetInfo = nullptr;
  std::map<int32_t, const CharacterVoiceInfo*> characterVoiceSetInfos;
  int32_t homeCharacterID = 0;
  const HomeCharacterInfo* homeCharacterInfo = nullptr;
  /// How often each sheet was loaded without an owner.
  std::map<std::string, int32_t, std::less<>> voices;
};
State& Now() { return engine::World::Current().State<State>(); }

std::string PathOf(std::string_view sheetName) { return std::string(FOLDER).append(sheetName); }

SoundChannels& Music() { return Sound::GetInstance()->stream(); }
SoundChannels& Effects() { return Sound::GetInstance()->effect(); }
SoundChannels& Voices() { return Sound::GetInstance()->voice(); }

bool Exists(Sound::Type type, int32_t soundNo) { return soundNo != -1 && !Sound::GetInstance()->GetSoundName(type, soundNo).empty(); }

bool IsPlaying(const SoundChannels& set, int32_t channel) {
  const SoundObject* one = set.At(channel);
  return one != nullptr && one->IsPlaying();
}

int64_t TimeOf(const SoundChannels& set, int32_t channel) {
  const SoundObject* one = set.At(channel);
  return one != nullptr ? one->GetTime() : 0;
}

std::vector<int32_t> PlayingOf(const SoundChannels& set) {
  std::vector<int32_t> numbers;
  for (const auto& channel : set.channels())
    if (channel->IsPlaying()) numbers.push_back(channel->GetSoundNo());
  return numbers;
}

// Sheets that the sound manager holds. An empty name is no sheet.
void Hold(std::string_view sheetName) {
  SoundManager* manager = Now().soundManager;
  if (manager == nullptr || sheetName.empty()) return;
  manager->RemoveUnloadSheetName(sheetName);
  ResourceLoader::GetInstance()->LoadRsSound(PathOf(sheetName), manager);
}
void Drop(std::string_view sheetName) {
  if (SoundManager* manager = Now().soundManager) manager->AddUnloadSheetName(sheetName);
}

}  // namespace

void SOUND::Init(SoundManager* soundManager) {
  Now() = {};
  Now().soundManager = soundManager;
}
SOUND::BGMPlayer& SOUND::BGM() { return Now().bgm; }
SOUND::JinglePlayer& SOUND::JINGLE() { return Now().jingle; }
SOUND::SEPlayer& SOUND::SE() { return Now().se; }
SOUND::VoicePlayer& SOUND::VOICE() { return Now().voice; }

// Groups

void SOUND::SOUND_GROUP_SET(int32_t soundGroupID) {
  State& state = Now();
  if (soundGroupID == state.soundGroupID) return;
  if (state.soundGroupInfo != nullptr) std::ranges::for_each(state.soundGroupInfo->GetSheetNames(), Drop);
  state.soundGroupID = soundGroupID;
  state.soundGroupInfo = Data::GetSoundGroupInfo(soundGroupID);
  if (state.soundGroupInfo != nullptr) std::ranges::for_each(state.soundGroupInfo->GetSheetNames(), Hold);
}

const SoundGroupInfo* SOUND::SOUND_GROUP_GET() { return Now().soundGroupInfo; }

void SOUND::VOICE_CHARACTER_HOME_GROUP_SET(int32_t homeCharacterID) {
  State& state = Now();
  if (homeCharacterID == state.homeCharacterID) return;
  if (state.homeCharacterInfo != nullptr) Drop(state.homeCharacterInfo->cueSheetName);
  state.homeCharacterID = homeCharacterID;
  state.homeCharacterInfo = Data::GetHomeCharacterInfo(homeCharacterID);
  if (state.homeCharacterInfo != nullptr) Hold(state.homeCharacterInfo->cueSheetName);
}

void SOUND::VOICE_ANNOUNCER_GROUP_SET(int32_t announcerVoiceSetID, Task* owner) {
  State& state = Now();
  if (announcerVoiceSetID != state.announcerVoiceSetID) {
    state.announcerVoiceSetID = announcerVoiceSetID;
    state.announcerVoiceSetInfo = Data::GetAnnouncerVoiceInfo(announcerVoiceSetID);
  }
  if (state.announcerVoiceSetInfo == nullptr) return;
  ResourceLoader::GetInstance()->LoadRsSound(PathOf(state.announcerVoiceSetInfo->sheetName),
                                             owner != nullptr ? owner : Work().main.get());
}

const AnnouncerVoiceInfo* SOUND::VOICE_ANNOUNCER_GROUP_GET() { return Now().announcerVoiceSetInfo; }

void SOUND::VOICE_CHARACTER_GROUP_SET(int32_t channel, const CharacterVoiceInfo* voiceInfo) {
  if (voiceInfo == nullptr) return;
  const CharacterVoiceInfo*& speaker = Now().characterVoiceSetInfos[channel];
  if (speaker == voiceInfo) return;
  if (speaker != nullptr) UnloadVoice(speaker->sheetName);
  speaker = voiceInfo;
  LoadVoice(voiceInfo->sheetName);
}

const CharacterVoiceInfo* SOUND::VOICE_CHARACTER_GROUP_GET(int32_t channel) {
  const auto found = Now().characterVoiceSetInfos.find(channel);
  return found != Now().characterVoiceSetInfos.end() ? found->second : nullptr;
}

void SOUND::LoadVoice(std::string_view sheetName, Task* owner) {
  if (sheetName.empty()) return;
  if (owner == nullptr && ++Now().voices[std::string(sheetName)] > 1) return;
  ResourceLoader::GetInstance()->LoadRsSound(PathOf(sheetName), owner != nullptr ? owner : Work().main.get());
}

void SOUND::UnloadVoice(std::string_view sheetName, Task* owner) {
  if (sheetName.empty()) return;
  if (owner == nullptr) {
    auto& voices = Now().voices;
    const auto counted = voices.find(sheetName);
    if (counted != voices.end()) {
      if (--counted->second > 0) return;
      voices.erase(counted);
    }
  }
  ResourceLoader::GetInstance()->UnloadRsSound(PathOf(sheetName), owner != nullptr ? owner : Work().main.get());
}

// Music

int32_t SOUND::BGMPlayer::SOUND_NO_GET(Define::BGM bgm) {
  if (bgm >= Define::BGM::Title) return static_cast<int32_t>(bgm);
  const SoundGroupInfo* group = SOUND_GROUP_GET();
  if (group == nullptr) return -1;
  switch (bgm) {
    case Define::BGM::Trekkal: return group->trekkalBGMID;
    case Define::BGM::MatchFirstHalf: return group->matchFirstHalfBGMID;
    case Define::BGM::MatchSecondHalf: return group->matchSecondHalfBGMID;
    case Define::BGM::Battle: return group->battleBGMID;
    case Define::BGM::Win: return group->winBGMID;
    case Define::BGM::Lose: return group->loseBGMID;
    case Define::BGM::RankingTop: return group->rankingTopBGMID;
    case Define::BGM::RankingRival: return group->rankingRivalBGMID;
    case Define::BGM::RankingRivalBattle: return group->rankingRivalBattleBGMID;
    default: return -1;
  }
}

int32_t SOUND::BGMPlayer::PLAY(int32_t bgmID, float fadeTime, bool restart) {
  if (bgmID == -1 || bgmID == f_bgmID) return -1;
  STOP(fadeTime * 0.9f);
  f_bgmID = bgmID;
  const auto& channels = Music().channels();
  const auto free = std::ranges::find_if(channels, [](const auto& channel) { return !channel->IsPlaying(); });
  if (free == channels.end()) return -1;
  const auto position = f_bgmPlayHistoryDictionary.find(bgmID);
  (*free)->SetSoundNo(bgmID);
  (*free)->Play(fadeTime, -1, restart || position == f_bgmPlayHistoryDictionary.end() ? 0 : position->second);
  return static_cast<int32_t>(free - channels.begin());
}

void SOUND::BGMPlayer::STOP(float fadeTime) {
  for (size_t i = 0; i < Music().channels().size(); ++i) STOP(static_cast<int32_t>(i), fadeTime);
  if (f_bgmID != -1) f_lastPlayedBGMID = std::exchange(f_bgmID, -1);
}

void SOUND::BGMPlayer::STOP(int32_t channel, float fadeTime) {
  SoundObject* one = Music().At(channel);
  if (one == nullptr || !one->IsPlaying()) return;
  if (one->GetSoundNo() != -1) f_bgmPlayHistoryDictionary[one->GetSoundNo()] = one->GetTime();
  one->Stop(fadeTime, SoundObject::FadeMode::OutStop);
}

bool SOUND::BGMPlayer::IS_PLAYING() const { return Music().IsPlaying(); }
std::vector<int32_t> SOUND::BGMPlayer::PLAYING_SOUND_NO_GETS() const { return PlayingOf(Music()); }
int32_t SOUND::BGMPlayer::PLAYING_SOUND_NO_GET() const {
  const std::vector<int32_t> playing = PLAYING_SOUND_NO_GETS();
  return playing.empty() ? -1 : playing.front();
}
bool SOUND::BGMPlayer::ID_EXISTS(int32_t bgmID) const { return Exists(Sound::Type::Stream, bgmID); }
void SOUND::BGMPlayer::VOLUME_MASTER_SET(float volume) { Music().SetVolume(VolumeType::Master, volume, 0); }
float SOUND::BGMPlayer::VOLUME_MASTER_GET() const { return Music().GetVolume(VolumeType::Master); }
void SOUND::BGMPlayer::VOLUME_MUTE_SET(float volume, float fadeTime) { Music().SetVolume(VolumeType::Mute, volume, fadeTime); }

// Jingles

int32_t SOUND::JinglePlayer::SOUND_NO_GET(Define::Jingle jingle) {
  if (jingle >= Define::Jingle::LostPoint) return static_cast<int32_t>(jingle);
  const SoundGroupInfo* group = SOUND_GROUP_GET();
  if (group == nullptr) return -1;
  switch (jingle) {
    case Define::Jingle::StoryMapClear: return group->storyMapClearJingleID;
    case Define::Jingle::Goal: return group->goalJingleID;
    case Define::Jingle::MiniBattleLose: return group->battleLoseJingleID;
    case Define::Jingle::MiniBattleWin: return group->battleWinJingleID;
    case Define::Jingle::VSTelop: return group->vsJingleID;
    default: return -1;
  }
}

int32_t SOUND::JinglePlayer::PLAY(int32_t jingleID) { return jingleID == -1 ? -1 : Effects().Play(jingleID, {}); }

// Effects

int32_t SOUND::SEPlayer::PLAY(int32_t seID, int32_t playCount, float speed) {
  return seID == -1 ? -1 : Effects().Play(seID, {.playCount = playCount, .speed = speed});
}
void SOUND::SEPlayer::PLAY_ONE_SHOT(Define::SE se, float speed) {
  if (se != Define::SE::None) Effects().PlayOneShot(static_cast<int32_t>(se), 0, speed);
}
bool SOUND::SEPlayer::IS_PLAYING() const { return Effects().IsPlaying(); }
bool SOUND::SEPlayer::IS_PLAYING(int32_t channel) const { return IsPlaying(Effects(), channel); }
bool SOUND::SEPlayer::IS_PLAYING(Define::SE se) const {
  const std::vector<int32_t> playing = PlayingOf(Effects());
  return se != Define::SE::None && std::ranges::find(playing, static_cast<int32_t>(se)) != playing.end();
}
void SOUND::SEPlayer::PAUSE(int32_t channel, bool paused) {
  if (SoundObject* one = Effects().At(channel)) one->Pause(paused);
}
void SOUND::SEPlayer::STOP(int32_t channel, float fadeTime) {
  if (SoundObject* one = Effects().At(channel)) one->Stop(fadeTime, SoundObject::FadeMode::OutStop);
}
void SOUND::SEPlayer::STOP(Define::SE se, float fadeTime) {
  for (const auto& channel : Effects().channels())
    if (channel->IsPlaying() && channel->GetSoundNo() == static_cast<int32_t>(se)) channel->Stop(fadeTime, SoundObject::FadeMode::OutStop);
}
void SOUND::SEPlayer::STOP_ALL() { Effects().StopAll(); }
void SOUND::SEPlayer::VOLUME_SET(int32_t channel, float volume) {
  if (SoundObject* one = Effects().At(channel)) one->SetVolume(volume);
}
void SOUND::SEPlayer::SPEED_SET(int32_t channel, float speed) {
  if (SoundObject* one = Effects().At(channel)) one->SetSpeed(speed);
}
int64_t SOUND::SEPlayer::TIME_GET(int32_t channel) const { return TimeOf(Effects(), channel); }
bool SOUND::SEPlayer::ID_EXISTS(int32_t seID) const { return Exists(Sound::Type::Effect, seID); }
void SOUND::SEPlayer::VOLUME_MASTER_SET(float volume) { Effects().SetVolume(VolumeType::Master, volume, 0); }
float SOUND::SEPlayer::VOLUME_MASTER_GET() const { return Effects().GetVolume(VolumeType::Master); }

// Voices

int32_t SOUND::VoicePlayer::SOUND_NO_GET(Define::AnnouncerVoice announcerVoice) {
  using V = Define::AnnouncerVoice;
  const AnnouncerVoiceInfo* info = VOICE_ANNOUNCER_GROUP_GET();
  if (info == nullptr) return -1;
  switch (announcerVoice) {
    case V::FirstTurn: return info->firstTurnVoiceID;
    case V::FirstHalfSession: return info->firstHalfSessionVoiceID;
    case V::LateHalfStart: return info->lateHalfStartVoiceID;
    case V::GameOver: return info->gameOverVoiceID;
    case V::ResultGeneralPurpose1: return info->resultGeneralPurposeVoiceIDs[0];
    case V::ResultGeneralPurpose2: return info->resultGeneralPurposeVoiceIDs[1];
    case V::ResultVictory: return info->resultVictoryVoiceID;
    case V::ResultTying: return info->resultTyingVoiceID;
    case V::ResultDefeated: return info->resultDefeatedVoiceID;
    case V::ResultEnd: return info->resultEndVoiceID;
    case V::SubstitutionOfPlayer: return info->substitutionOfPlayerVoiceID;
    case V::NormalShootGoal: return info->normalShootGoalVoiceID;
    case V::SpecialMoveShootGoal: return info->specialMoveShootGoalVoiceIDs[0];
    case V::TieGoal: return info->tieGoalVoiceID;
    case V::ReversalGoal: return info->reversalGoalVoiceID;
    case V::FirstGoal: return info->firstGoalVoiceID;
    case V::ShootChainGoal: return info->shootChainGoalVoiceID;
    case V::OwnGoal: return info->ownGoalVoiceID;
    case V::SpecialMoveShootCatchSuccess1: return info->specialMoveShootCatchSuccessVoiceIDs[0];
    case V::SpecialMoveShootCatchSuccess2: return info->specialMoveShootCatchSuccessVoiceIDs[1];
    case V::SpecialMoveShootBlockSuccess: return info->specialMoveShootBlockSuccessVoiceID;
    case V::Foul: return info->foulVoiceID;
    case V::RivalryDribbleWin: return info->rivalryDribbleWinVoiceID;
    case V::RivalryBlockWin: return info->rivalryBlockWinVoiceID;
    case V::RivalryBlockLose: return info->rivalryBlockLoseVoiceID;
    case V::DribbleTakeOverBall: return info->dribbleTakeOverBallVoiceID;
    case V::KnockedDownPower: return info->knockedDownPowerVoiceID;
    case V::FailedNormalShoot: return info->failedNormalShootVoiceID;
    case V::RivalyOccured: return info->rivalyOccuredVoiceID;
    case V::AfterKickOff1: return info->afterKickOff1VoiceID;
    case V::AfterKickOff2: return info->afterKickOff2VoiceID;
    case V::AfterKickOff3: return info->afterKickOff3VoiceID;
    case V::NoUseSpecialMove1: return info->nouseSpecialMove1VoiceID;
    case V::NoUseSpecialMove2: return info->nouseSpecialMove2VoiceID;
    case V::NoUseSpecialMove3: return info->nouseSpecialMove3VoiceID;
    case V::NoUseSpecialMove4: return info->nouseSpecialMove4VoiceID;
    case V::NoUseSpecialMove5: return info->nouseSpecialMove5VoiceID;
    case V::AnnouncerName: return info->announcerNameVoiceID;
    case V::ContinuousGoal: return info->continuousGoalVoiceID;
    case V::GreatDifference: return info->greatDifferenceVoiceID;
    case V::Override: return info->overrideVoiceID;
    case V::NoShoot: return info->noShootVoiceID;
    case V::LoseBlockMoveVoice: return info->loseBlockMoveVoiceID;
  }
  return -1;
}

int32_t SOUND::VoicePlayer::SOUND_NO_GET(int32_t channel, Define::CharacterVoice characterVoice) {
  using V = Define::CharacterVoice;
  const CharacterVoiceInfo* info = VOICE_CHARACTER_GROUP_GET(channel);
  if (info == nullptr) return -1;
  const auto of = [characterVoice](const auto& lines, V first) {
    const auto index = static_cast<size_t>(static_cast<int32_t>(characterVoice) - static_cast<int32_t>(first));
    return index < lines.size() ? lines[index] : -1;
  };
  // Lines of a kind have a block of numbers.
  if (characterVoice >= V::Detail01) return of(info->detailVoiceIDs, V::Detail01);
  if (characterVoice >= V::StoryCall01) return of(info->storyCallVoiceIDs, V::StoryCall01);
  switch (characterVoice) {
    case V::TitileCall: return info->titileCallVoiceID;
    case V::TutorialStart: return info->tutorialStartVoiceID;
    case V::CharacterGet: return info->characterGetVoiceID;
    case V::StoryJoy: return info->storyJoyVoiceID;
    case V::StoryAnger: return info->storyAngerVoiceID;
    case V::StorySorrow: return info->storySorrowVoiceID;
    case V::StoryFun: return info->storyFunVoiceID;
    case V::StorySurprise: return info->storySurpriseVoiceID;
    case V::StoryTrouble: return info->storyTroubleVoiceID;
    case V::StoryRegrets: return info->storyRegretsVoiceID;
    default: break;
  }
  if (characterVoice >= V::GameSpecialMoveActivate01) return of(info->gameSpecialMoveActivateVoiceIDs, V::GameSpecialMoveActivate01);
  if (characterVoice >= V::GameShot01) return of(info->gameShotVoiceIDs, V::GameShot01);
  if (characterVoice >= V::Home01) return of(info->homeVoiceIDs, V::Home01);
  if (characterVoice >= V::SpecialMove01) return of(info->specialMoveVoiceIDs, V::SpecialMove01);
  if (characterVoice >= V::TutorialFinish01) return of(info->tutorialFinishVoiceIDs, V::TutorialFinish01);
  return characterVoice >= V::TutorialRetry01 ? of(info->tutorialRetryVoiceIDs, V::TutorialRetry01) : -1;
}

int32_t SOUND::VoicePlayer::PLAY(int32_t channel, int32_t voiceID) {
  SoundObject* one = Voices().At(channel);
  if (voiceID == -1 || one == nullptr) return -1;
  one->Stop(0, SoundObject::FadeMode::None);
  one->SetSoundNo(voiceID);
  one->Play(0, 1, 0);
  return channel;
}
int32_t SOUND::VoicePlayer::PLAY(int32_t voiceID) { return PLAY(CHANNEL_COMMON, voiceID); }
int32_t SOUND::VoicePlayer::PLAY(Define::AnnouncerVoice announcerVoice) { return PLAY(CHANNEL_ANNOUNCER, SOUND_NO_GET(announcerVoice)); }
int32_t SOUND::VoicePlayer::PLAY(int32_t channel, Define::CharacterVoice characterVoice) {
  return PLAY(channel, SOUND_NO_GET(channel, characterVoice));
}
bool SOUND::VoicePlayer::IS_PLAYING() const { return Voices().IsPlaying(); }
bool SOUND::VoicePlayer::IS_PLAYING(int32_t channel) const { return IsPlaying(Voices(), channel); }
void SOUND::VoicePlayer::STOP(int32_t channel, float fadeTime) { Voices().Stop(channel, fadeTime); }
int64_t SOUND::VoicePlayer::TIME_GET(int32_t channel) const { return TimeOf(Voices(), channel); }
std::vector<int32_t> SOUND::VoicePlayer::PLAYING_SOUND_NO_GETS() const { return PlayingOf(Voices()); }
bool SOUND::VoicePlayer::ID_EXISTS(int32_t voiceID) const { return Exists(Sound::Type::Voice, voiceID); }
void SOUND::VoicePlayer::VOLUME_MASTER_SET(float volume) { Voices().SetVolume(VolumeType::Master, volume, 0); }
float SOUND::VoicePlayer::VOLUME_MASTER_GET() const { return Voices().GetVolume(VolumeType::Master); }

// Sheets that nobody wants any more

void SoundManager::OnAwake() { SetName("SoundManager"); }

void SoundManager::AddUnloadSheetName(std::string_view soundSheetName) {
  if (soundSheetName.empty()) return;
  std::string path = PathOf(soundSheetName);
  if (std::ranges::find(f_unloadSoundSheetNameList, path) == f_unloadSoundSheetNameList.end())
    f_unloadSoundSheetNameList.push_back(std::move(path));
}

void SoundManager::RemoveUnloadSheetName(std::string_view soundSheetName) {
  std::erase(f_unloadSoundSheetNameList, PathOf(soundSheetName));
}

void SoundManager::OnUpdate() {
  if (f_unloadSoundSheetNameList.empty()) return;
  std::vector<int32_t> playing = PlayingOf(Music());
  std::ranges::copy(PlayingOf(Voices()), std::back_inserter(playing));
  std::erase_if(f_unloadSoundSheetNameList, [&](const std::string& path) {
    const auto sheet = resource()->GetRsSound(path);
    if (sheet != nullptr && std::ranges::any_of(playing, [&](int32_t soundNo) { return sheet->ExistsCueID(soundNo); })) return false;
    resourceLoader()->UnloadRsSound(path, this);
    return true;
  });
}

}  // namespace Orvane
