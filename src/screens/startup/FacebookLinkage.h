#pragma once

#include "framework/Task.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Texture2D;
}

namespace Orvane {

class HttpConnector;

/// What the game would ask of a social network: friends, their names and pictures, scores, messages. There is none to ask,
/// so requests do nothing, and every answer is that of somebody without friends.
class FacebookLinkage final : public Task {
 public:
  enum : int32_t { PHASE_IDLE, PHASE_CONNECT };
  enum class Result : int32_t { Connecting, Success, Cancelled, Failure };
  enum class ScoreType : int32_t { Type0, Type1, Num };
  enum class Filter : int32_t { User, Non, All };

  struct FriendInfo {
    std::string userID, iconURL;
  };
  struct FeedInformation {
    std::string toId, linkName, linkCaption, linkDescription, picture, mediaSource, actionName, actionLink, reference;
  };
  struct Score {
    std::array<int32_t, 2> scores{};
  };
  struct NameRequestResult {
    std::string name, id, error_code, error_message;
  };
  struct SendFriendRequestResult {
    std::string to, request, error_code, error_message;
  };
  struct Gift {};

  void Initialize() {}
  void Login() {}
  void Logout() {}
  void RequestPlayingFriendList() {}
  void RequestNoPlayFriendList() {}
  void RequestUserIcon(std::string_view userID) {}
  void RequestUserName(std::string_view userID) {}
  void FeedAboutGame(const FeedInformation& feedInformation) {}
  void UpdateMyScore(int32_t score, ScoreType type) {}
  void RequestMyScore(ScoreType type) {}
  void RequestRankingList() {}
  void SendRequestToFriend(Filter filter, std::string_view title, std::string_view message, std::string_view additional,
                           std::optional<int32_t> max = {}) {}

  bool IsLogin() const { return false; }
  /// None for a player who has not logged in.
  std::optional<std::string> GetUserID() const { return {}; }
  bool IsBusy() const { return f_busy; }
  Result GetResult() const { return f_result; }
  const std::vector<FriendInfo>& GetPlayingFriendList() const { return f_playingFriendList; }
  const std::vector<FriendInfo>& GetNoPlayFriendList() const { return f_noPlayFriendList; }
  std::shared_ptr<engine::Texture2D> GetUserIcon(std::string_view userID) const { return nullptr; }
  /// Null for somebody whose name was never asked for.
  const std::string* GetUserName(std::string_view userID) const;
  int32_t GetMyScore(ScoreType type) const { return 0; }
  /// Null before a ranking has come.
  const std::vector<Score>* GetRankingList(ScoreType type) const;

  void InitStartCallback() {}
  void InitEndCallback(bool isGameShown) { f_busy = false; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  bool f_busy = true;
  Result f_result = Result::Connecting;
  std::vector<FriendInfo> f_playingFriendList, f_noPlayFriendList;
  std::array<std::optional<std::vector<Score>>, static_cast<size_t>(ScoreType::Num)> f_scoreList;
  std::vector<NameRequestResult> f_nameResult;
  engine::Ref<HttpConnector> f_httpConnector;
};

}  // namespace Orvane
