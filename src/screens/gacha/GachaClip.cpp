/*
 * Plays the show between a draw and its results, together with the doors that cover the screen for
 * it. The director's constructor collects the box designs and the best rarity they suggest and
 * picks an effect, and OnLoad hands these to a player. _Load waits for the clip and the doors;
 * then _Play watches the player's scene and tells the owner first that the screen is covered,
 * later that the next one may open. GachaWipe loads its own prefab in an extra phase before it
 * acts as an ordinary wipe.
 */
#include "screens/gacha/GachaClip.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Device.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"

#include <algorithm>
#include <limits>

namespace Orvane {

using Define::GachaDrawCount;
using Define::Rarity;

namespace {

constexpr int32_t DRAW_PRIORITY_WIPE = 1600;
constexpr float BGM_FADE_TIME_GACHA = 2;

// lots is the divisor and must not be 0; ChooseEffect returns before it would draw from an empty
// list.
size_t DrawLot(size_t lots) { return static_cast<size_t>(Random::NextInt(std::numeric_limits<int32_t>::max(), 0)) % lots; }

/// Each effect has as many lots as its weight for the best that is seen. -1 if there are none.
int32_t ChooseEffect(GachaDrawCount drawCount, Rarity highestRarity) {
  using Probability = GachaEffectInfo::Probability;
  const RecordList<GachaEffectInfo>* effects = Data::GetGachaEffectInfoList(drawCount);
  if (effects == nullptr) return -1;
  const Probability probability = highestRarity >= Rarity::S   ? Probability::S
                                  : highestRarity == Rarity::A ? Probability::A
                                                               : Probability::B;
  // Weights of 3, 0 and 1 put the first ID in the list three times and the third once, so the
  // first wins 3 times in 4. A negative weight counts as 0. The shuffle below does not change
  // these odds.
  std::vector<int32_t> lots;
  for (const GachaEffectInfo* effect : *effects)
    lots.insert(lots.end(), static_cast<size_t>(std::max(0, effect->probabilities[probability])), effect->ID);
  if (lots.empty()) return -1;
  for (int32_t& lot : lots) std::swap(lot, lots[DrawLot(lots.size())]);
  return lots[DrawLot(lots.size())];
}

}  // namespace

GachaClipDirector::GachaClipDirector(int32_t gachaID, const std::vector<AcquiredCharacterInfo>& acquiredCharacterInfoList,
                                     CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod,
                                     int32_t gachaEffectID)
    : BaseClipDirector(gachaID, GameTeam::Left, {}, Define::Direction::BottomToTop, std::move(onStartCallbackMethod),
                       std::move(onEndCallbackMethod)),
      f_gachaInfo(Data::GetGachaInfo(gachaID)) {
  Rarity highestRarity = Rarity::E;
  for (const AcquiredCharacterInfo& acquired : acquiredCharacterInfoList) {
    highestRarity = std::max(highestRarity, acquired.dummyRarity());
    f_gachaBoxDesignList.push_back(acquired.dummyBoxDesign());
  }
  const int32_t chosen =
      ChooseEffect(f_gachaBoxDesignList.size() == 1 ? GachaDrawCount::Single : GachaDrawCount::Multiple, highestRarity);
  // An ID of 0 or more overrules the choice, though the lot has been drawn by then.
  f_gachaEffectInfo = Data::GetGachaEffectInfo(gachaEffectID >= 0 ? gachaEffectID : chosen);
}

void GachaClipDirector::OnAwake() {
  f_captureWipeEnabled = f_skipEnabled = false;
  BaseClipDirector::OnAwake();
  SetName("GacahClipDirector");
  const Wipe& screens = *Work().wipe;
  f_wipe = AddTask(MakeTask<GachaWipe>(screens.GetInitRenderLayer(), screens.GetInitDrawPriority(), true,
                                       f_gachaInfo != nullptr ? f_gachaInfo->wipeName : ""));
  // f_drawPriority keeps this value, and the doors take it on when their prefab has loaded.
  f_wipe->SetDrawPriority(DRAW_PRIORITY_WIPE);
}

void GachaClipDirector::OnDestroy() {
  BaseClipDirector::OnDestroy();
  Resource::UnloadUnusedAssets();
  Device::StartGarbageCollection();
}

/// What was drawn is shown all the same if there is nothing to show it with.
void GachaClipDirector::OnLoad() {
  if (f_gachaInfo == nullptr || f_gachaEffectInfo == nullptr) return;
  auto* player = AddTask(MakeTask<GachaClipPlayer>());
  player->SetData(*f_gachaInfo, f_gachaBoxDesignList, *f_gachaEffectInfo);
  player->SetWipe(f_wipe);
  player->Load();
  f_clipPlayer = player;
}

void GachaClipDirector::_Load() {
  // The first tick of the phase starts the base class's loading. Later ones wait until the clip
  // and the doors are both ready, since the doors must show as the clip begins.
  if (GetPhaseTime() == 0) return BaseClipDirector::_Load();
  if (!IsReady() || static_cast<const GachaWipe&>(*f_wipe).IsLoading()) return;
  f_wipe->Show(Wipe::Type::Gacha);
  Play();
}

void GachaClipDirector::OnClipPlayStart() {
  // Asked before PLAY, after which music would be running in any case. If there was silence
  // before, OnClipPlayEnd stops the gacha's music; otherwise it plays on until Gacha returns to
  // the earlier piece.
  f_bgmPlayed = SOUND::BGM().IS_PLAYING();
  const int32_t music = f_gachaInfo->bgmSheetName.empty() ? SOUND::BGM().SOUND_NO_GET(Define::BGM::Gacha) : f_gachaInfo->bgmID;
  SOUND::BGM().PLAY(music, BGM_FADE_TIME_GACHA, true);
}

void GachaClipDirector::OnClipPlayEnd() {
  if (!f_bgmPlayed) SOUND::BGM().STOP(BGM_FADE_TIME_GACHA);
}

// Start comes first, so that a skip before the doors have closed still reports both events in
// order. Each callback is swapped for an empty one as it is called, so the owner hears it once
// even if the scene lasts for many ticks.
void GachaClipDirector::End() {
  Start();
  std::exchange(f_onEndCallbackMethod, {})();
}

void GachaClipDirector::_Play() {
  auto* player = static_cast<GachaClipPlayer*>(f_clipPlayer.get());
  // Without a player, or with one that has finished, the cover is reported at once and the base
  // class does the rest.
  if (player == nullptr || player->IsExited()) {
    Start();
    return BaseClipDirector::_Play();
  }
  if (player->CanSkip() && input()->touchPanel()->IsTapped()) {
    player->Skip();
    End();
  } else if (player->GetScene() == GachaClipPlayer::Scene::MenuIn) {
    End();
  } else if (player->GetScene() == GachaClipPlayer::Scene::DoorCovers) {
    Start();
  }
}

// The doors

GachaWipe::GachaWipe(int32_t initRenderLayer, int32_t initDrawPriority, bool raycastEnabled, std::string_view prefabName)
    : Wipe(initRenderLayer, initDrawPriority, raycastEnabled),
      f_wipeName("MenuPrefabs/Effects/" + std::string(prefabName.empty() ? "effect_gacha_wipe_0" : prefabName)),
      f_drawPriority(initDrawPriority) {}

// Begins in the loading phase without sprites, and OnUpdate ends that phase once the prefab is
// there.
void GachaWipe::OnAwake() {
  SetName("GachaWipe");
  CreateSprites({});
  SetPhase(PHASE_LOAD);
}

void GachaWipe::SetDrawPriority(int32_t drawPriority, Type type) {
  f_drawPriority = drawPriority;
  // During loading there is no sprite to set yet, so the value is just kept for the end of
  // OnUpdate.
  if (!IsLoading()) Wipe::SetDrawPriority(drawPriority, type);
}

void GachaWipe::OnUpdate() {
  if (!IsLoading()) return Wipe::OnUpdate();
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab(f_wipeName, this);
  if (resourceLoader()->IsLoading(this)) return;
  SetData(f_wipeName, Type::Gacha);
  SetRenderLayer(GetInitRenderLayer(), Type::Gacha);
  // The phase must change before SetDrawPriority, which passes the kept value on only when
  // IsLoading is false.
  SetPhase(PHASE_IDLE);
  SetDrawPriority(f_drawPriority, Type::Gacha);
}

}  // namespace Orvane
