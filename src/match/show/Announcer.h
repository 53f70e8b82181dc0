#pragma once

#include "framework/Define.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"
#include "match/play/MatchDisplay.h"

#include <array>
#include <deque>
#include <string>
#include <vector>

namespace Orvane {

class MenuSprite;
struct AnnouncerInfo;

/// Who comments on the match: a face with a balloon, page by page, and a voice. The pitch decides who it is. A soccer
/// battle has nobody.
class Announcer final : public Task {
 public:
  using Type = AnnouncerType;
  /// Goes by itself after the last page, or stays until `Close`.
  enum class CloseMode : int32_t { Auto, AutoTimeOnly, Self };
  using Voice = Define::AnnouncerVoice;

  static constexpr int32_t PHASE_LOAD = 0, PHASE_WAIT = 2, PHASE_PLAY = 3, PHASE_CLOSE = 4;
  /// Ticks that a page stays unless the player touches the screen.
  static constexpr int32_t DEFAULT_AUTO_CLOSE_TIME = 75, CHANGE_CLOSE_TIME = 50;
  static constexpr int32_t DEFAULT_ID = 10100;

  // These speak to the announcer of the present match, if it has one
  /// After those that wait, or in place of them.
  static void Say(Voice voice, bool interrupting = false);
  static void Tell(Type type, CloseMode closeMode);

  /// Not before it has loaded.
  void Play(Type type, CloseMode closeMode);
  /// Trembling, on a layer of the caller's.
  void Shout(Type type, CloseMode closeMode, int32_t renderLayer);
  void Close();
  /// The last page has been shown.
  bool CanClose() const { return f_pageNo >= std::ssize(f_messageList); }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  bool IsClosed() const { return GetPhase() == PHASE_WAIT; }
  bool IsPlaying() const { return !IsLoading() && !IsClosed(); }

  // Voices wait for each other.
  void AddVoice(Voice voice);
  /// In place of all that wait.
  void SetVoice(Voice voice);

  // Words of the caller's
  void SetText(std::vector<std::string> pages);
  void AddText(std::string page) { f_messageList.push_back(std::move(page)); }
  void SetCloseTime(int32_t closeTime) { f_closeTime = closeTime; }
  /// How many letters the longest line has.
  static int32_t GetMaxCharacter(std::string_view text);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum Sprite : size_t { MENU_MAIN, MENU_BALLOON, MENU_SHOUT, MENU_NUM };

  void Load();
  void CreateSprites();
  void Show(Type type, CloseMode closeMode);
  void SetMessage(Type type);
  void WritePage(int32_t pageNo);
  void ShowNextPage();
  void Speak();
  void Shake();
  void Finish();
  void PlayVoices();

  std::array<engine::Ref<MenuSprite>, MENU_NUM> f_sprites;
  CloseMode f_closeMode = CloseMode::Auto;
  int32_t f_closeTime = DEFAULT_AUTO_CLOSE_TIME;
  bool f_shake = false, f_isBattle = false;
  std::vector<std::string> f_messageList;
  /// Pages shown so far.
  int32_t f_pageNo = 0;
  /// What the verdict's page makes everybody hear; 0 for none.
  int32_t f_verdictSignal = 0;
  const AnnouncerInfo* f_announcerInfo = nullptr;
  std::deque<Voice> f_voiceQueue;
  int32_t f_voiceCount = 0;
};

}  // namespace Orvane
