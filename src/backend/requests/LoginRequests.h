#pragma once

#include "backend/requests/ServerConnector.h"
#include "player/Mail.h"

#include <vector>

namespace Orvane {
struct LoginBonusInfo;
struct Q7iDInfo;
}

namespace Orvane::Network::Connector {

/// The player comes home. The first time on a day, every open login bonus gets a stamp, whose gift goes to the present box, and
/// what is counted by the day begins anew. Days are those of the backend's clock; stamps, gifts and their log are saved in one
/// step, so that a kill leaves all of them or none.
class Login final : public ServerConnector {
 public:
  struct Response {
    /// A sheet with a stamp for each day.
    struct LoginBonus {
      const LoginBonusInfo* info = nullptr;
      /// The stamps on it.
      int32_t day = 0;
      /// When they were given, in Unix seconds. The oldest may be forgotten.
      std::vector<int64_t> historyList;
    };

    /// Stamped by this login, in the order in which they are shown.
    std::vector<LoginBonus> loginBonusList;
    /// What ranks of the player's account have brought, each for the first time.
    std::vector<const Q7iDInfo*> q7iDRewardList;
    /// It was the first of its day.
    bool loginDateUpdated = false;
  };

  Login() : ServerConnector("Login", ApiType::Login) {}
  static ErrorInfo::Table CustomErrorInfos();
  /// Those that have got a stamp today, by this login or an earlier one.
  static std::vector<Response::LoginBonus> GetLoginBonusesOfToday();
  /// Each rank that the player's account has reached brings a reward, once. Those that are new; the caller saves, and asks the
  /// backend for the `claims`.
  static std::vector<const Q7iDInfo*> UpdateQ7iDStatusPoint(std::vector<AchievementClaim>& claims);

  Response response;

 private:
  void OnStartConnect() override;
  void ReceiveLoginBonuses(int64_t returnDate);
  bool Stamp(const LoginBonusInfo& info, bool comeback);
  void UpdateLoginDate();
  void ResetPlayerDataEveryDay() const;
  void Finish();

  /// Gifts that the backend hands out itself.
  std::vector<AchievementClaim> f_achievementList;
  /// Characters whose trial is over.
  std::vector<int32_t> f_leaving;
};

/// What was promised to those who registered before the game opened, once for each player.
class PreregisterRewardGet final : public ServerConnector {
 public:
  PreregisterRewardGet() : ServerConnector("PreregisterRewardGet", ApiType::PreregisterRewardGet) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
};

}  // namespace Orvane::Network::Connector
