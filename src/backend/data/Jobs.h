#pragma once

#include "backend/sdk/TalliskCall.h"
#include "partner/Job.h"

namespace KvSystem {

/// The outcome of a call of the backend, for whoever polls instead of waiting for a future. Main thread only.
struct TalliskAsyncResult : IWaitObject<> {
  void Finalized(const std::string& reply);
  void Finalized(const TalliskError& error);

  bool IsDone() const override { return f_done; }
  bool IsSuccess() const override { return f_done && f_error == nullptr; }
  /// Its message is the detail that the backend tells, as JSON.
  std::shared_ptr<IErrorObject> ErrorObj() const override { return f_error; }

  /// The reply, or an error's detail.
  std::string ResultData, ErrorCode;
  int32_t ResponseCode = 0;
  /// Of a failed save it stays unknown.
  TalliskErrorId ErrorId = TalliskErrorId::UNKNOWN;

 private:
  bool f_done = false;
  std::shared_ptr<IErrorObject> f_error;
};

/// Sends one call of the backend. Its handlers, which may be empty, hear of the end before the job is done.
class TalliskCallJob : public AsyncJob<TalliskAsyncResult> {
 public:
  TalliskCallJob(std::string name, TalliskCall call, TalliskCall::OnSuccess ssc = {}, TalliskCall::OnError sec = {});

 protected:
  using Result = std::shared_ptr<TalliskAsyncResult>;
  using AsyncJob::AsyncJob;
  static void Send(const TalliskCall& call, const Result& result, const TalliskCall::OnSuccess& ssc,
                   const TalliskCall::OnError& sec);
};

struct TalliskGetMastersJob : TalliskCallJob {
  TalliskGetMastersJob(const std::vector<std::string>& names, std::string jobName);
};

struct TalliskSavePlayerDataJob : TalliskCallJob {
  TalliskSavePlayerDataJob(const std::vector<std::string>& names, const std::string& data, bool replace,
                           TalliskCall::OnSuccess ssc = {}, TalliskCall::OnError sec = {});
};

/// Makes a player for a device that has none. Only then the result holds a reply. `TalliskLoginSetting` learns who it is.
struct TalliskLoginJob : TalliskCallJob {
  explicit TalliskLoginJob(TalliskCall::OnSuccess ssc = {}, TalliskCall::OnError sec = {});
};

}  // namespace KvSystem
