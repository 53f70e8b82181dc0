#pragma once

#include "framework/SubScreen.h"
#include "masterdata/Texts.h"

namespace Orvane {

/// What the player reads while the game loads: one tip at a time, a gauge, and, with some kinds, a picture. It turns the
/// page by itself or at a touch. Whoever loads opens it, drives the gauge and closes it.
class Tips : public FrontSubScreen {
 public:
  static constexpr int32_t TIME_TIPS_UPDATE = 150;

  // The gauge.
  void SetMessage(std::string_view message);
  void ShowGauge();
  void HideGauge();
  /// `now` is shown as a percentage.
  void SetGauge(float now, float max);
  void SetCounter(int32_t now, int32_t max);
  /// The window with the tip.
  void ShowMessage();
  void HideMessage();

  virtual void NextPage();
  /// From then on the pages no longer turn by themselves.
  virtual void SetTipsPageNo(int32_t pageNo);
  virtual void AddTipsPageNo(int32_t addNo) { SetTipsPageNo(f_tipsPageNo + addNo); }
  void ChangeTipsInfoType(TipsInfo::TipsType tipsType);
  /// While it is shown every generator draws once a tick, so that nobody can foresee what comes after. A match stops
  /// this when it chooses who begins.
  void StopRandomStir() { f_randomStirStopped = true; }

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnUpdate() override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;

 protected:
  static constexpr int32_t SPRITE_FRAME_T = 0, SPRITE_FRAME_B = 1, SPRITE_GAUGE = 2, SPRITE_MESSAGE = 3, SPRITE_RAYCAST = 4;

  virtual RecordList<TipsInfo> GetTipsInfo() const;
  virtual void OnTipsUpdate();
  virtual void UpdateTips();
  /// Both frames and the window.
  void PlayFrames(std::string_view animationName);

  MenuSprites f_menuSprites;
  RecordList<TipsInfo> f_tipsInfoList;
  int32_t f_tipsPageNo = 0;

 private:
  void StartTimer();

  bool f_randomStirStopped = false;
};

/// A picture that the server has published.
class PictureTips : public Tips {
 public:
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override { FrontSubScreen::OnOpened(groupNo); }
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override {}

 protected:
  RecordList<TipsInfo> GetTipsInfo() const override { return {}; }
  virtual class PublishedPictures* Pictures() const = 0;
};

class FlyerTips final : public PictureTips {
 protected:
  PublishedPictures* Pictures() const override;
};

class MangaTips final : public PictureTips {
 protected:
  PublishedPictures* Pictures() const override;
};

/// The panel of one of the stories, with tips about its world.
class WorldViewTips final : public Tips {
 public:
  void ChangeTipSseriesInfoNo(int32_t seriesInfoNo);

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;

 protected:
  RecordList<TipsInfo> GetTipsInfo() const override;

 private:
  int32_t f_seriesInfoNo = 0;
  engine::Ref<MenuSprite> f_panelSprite;
};

}  // namespace Orvane
