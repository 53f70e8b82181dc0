#pragma once

#include "ui/Menu.h"

namespace Orvane {

class CharacterEntity;
class FigureThumbnail;

/// Experience beyond the limit counts up over a figure, one limit break after the other. It stays until its owner ends it.
class LimitBreakDemo final : public Menu {
 public:
  using GaugeUpdateEndedCallbackMethod = engine::Delegate<void()>;
  enum class TelopType : int32_t { LimitBreak, ExpGet, RankUp, ItemChange };

  struct Gain {
    /// What the character had before.
    Define::Rarity rarity{};
    int32_t limitBreakCount = 0, limitBreakExp = 0;
    int32_t acquiredLimitBreakExp = 0;
    /// It had no use for any more, and turned into an item.
    bool itemChanged = false;
    /// A copy of a higher rank waits for the character: nothing is counted.
    bool highRarityGet = false;
  };
  /// Where the gauge hangs.
  struct Place {
    engine::Ref<engine::SceneObject> hook;
    int32_t renderLayer = 0, drawPriority = 0;
    float positionShiftY = 0;
  };

  /// The callback comes with the closing telop. `characterEntity` can be null for what the player does not own.
  LimitBreakDemo(const CharacterEntity* characterEntity, const Gain& gain, Place place,
                 GaugeUpdateEndedCallbackMethod gaugeUpdateEndedCallbackMethod);
  /// Over a figure, which knows who it shows.
  LimitBreakDemo(const FigureThumbnail& figureThumbnail, const Gain& gain,
                 GaugeUpdateEndedCallbackMethod gaugeUpdateEndedCallbackMethod);

  void ShowGauge() { SetGaugeShown(true); }
  void HideGauge() { SetGaugeShown(false); }
  // As far as it has counted.
  int32_t GetLimitBreakCount() const { return f_tempLimitBreakCount; }
  float GetLimitBreakExp() const { return f_limitBreakExp; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnDestroy() override;

 private:
  void SetGaugeShown(bool shown);
  void UpdateGauge();
  void EntryTelop(TelopType type);
  void OnExpAddStart();
  void OnExpAddUpdate();
  void OnLimitBreakDemo();
  void OnExpAddEnded();
  void StopLimitBreakSE();

  const Gain f_gain;
  const Place f_place;
  const GaugeUpdateEndedCallbackMethod f_gaugeUpdateEndedCallbackMethod;
  /// The character's rarity now, whose stages are counted.
  const Define::Rarity f_rarity;
  engine::Ref<MenuSprite> f_gauge, f_telop;
  bool f_gaugeShown = true;
  int32_t f_tempLimitBreakCount;
  float f_limitBreakExp, f_totalLimitBreakExp;
  // The stage that is counted, and how much comes along in a tick.
  float f_baseLimitBreakExp = 0, f_nextLimitBreakExp = 0, f_addLimitBreakExp = 0;
  int32_t f_seChannel = -1;
};

}  // namespace Orvane
