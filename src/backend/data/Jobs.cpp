#include "backend/data/Jobs.h"

#include "backend/data/Reply.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskManager.h"

namespace KvSystem {

using engine::Json;

namespace {

void KeepPlayerId(const Json& reply) {
  if (const auto id = ReplyNumber(reply["player_id"])) TalliskLoginSetting::Instance().playerId = static_cast<int32_t>(*id);
}

}  // namespace

void TalliskAsyncResult::Finalized(const std::string& reply) {
  ResultData = reply;
  ResponseCode = 200;
  f_done = true;
}

void TalliskAsyncResult::Finalized(const TalliskError& error) {
  ResultData = error.ErrorDetailJSON.value_or("");
  ErrorCode = error.ErrorCode;
  ResponseCode = error.ResponseCode;
  ErrorId = error.getErrorId();
  f_error = std::make_shared<SimpleErrorObject>(ErrorCode, ResultData);
  f_done = true;
}

void TalliskCallJob::Send(const TalliskCall& call, const Result& result, const TalliskCall::OnSuccess& ssc,
                          const TalliskCall::OnError& sec) {
  const auto end = [result](const auto& handler, const auto& outcome) {
    if (handler) handler(outcome);
    result->Finalized(outcome);
  };
  call.Send([=](const std::string& reply) { end(ssc, reply); }, [=](const TalliskError& error) { end(sec, error); });
}

TalliskCallJob::TalliskCallJob(std::string name, TalliskCall call, TalliskCall::OnSuccess ssc, TalliskCall::OnError sec)
    : AsyncJob([=] {
        const auto result = std::make_shared<TalliskAsyncResult>();
        Send(call, result, ssc, sec);
        return result;
      }, std::move(name)) {}

TalliskGetMastersJob::TalliskGetMastersJob(const std::vector<std::string>& names, std::string jobName)
    : TalliskCallJob(std::move(jobName), TalliskMaster::GetMasters(names)) {}

TalliskSavePlayerDataJob::TalliskSavePlayerDataJob(const std::vector<std::string>& names, const std::string& data, bool replace,
                                                   TalliskCall::OnSuccess ssc, TalliskCall::OnError sec)
    : TalliskCallJob([=, call = TalliskPlayerData::SavePlayerData(names, data, replace, {})] {
        const auto result = std::make_shared<TalliskAsyncResult>();
        call.Send([=](const std::string& reply) {
          if (ssc) ssc(reply);
          result->Finalized(reply);
        }, [=](const TalliskError& error) {
          if (sec) sec(error);
          result->Finalized(error);
          result->ErrorId = TalliskErrorId::UNKNOWN;
        });
        return result;
      }, "TalliskSavePlayerDataJob") {}

TalliskLoginJob::TalliskLoginJob(TalliskCall::OnSuccess ssc, TalliskCall::OnError sec)
    : TalliskCallJob([=] {
        const auto result = std::make_shared<TalliskAsyncResult>();
        const auto created = [=](const std::string& reply) {
          KeepPlayerId(Json::Parse(reply).value_or(nullptr));
          if (ssc) ssc(reply);
        };
        const auto looked = [=](const std::string& reply) {
          const Json status = Json::Parse(reply).value_or(nullptr);
          KeepPlayerId(status);
          if (ReplyNumber(status["is_created"]).value_or(0) == 0)
            return Send(TalliskUserToken::CreatePlayer(), result, created, sec);
          if (ssc) ssc("");
          result->Finalized(std::string());
        };
        TalliskUserToken::GetPlayerStatus().Send(looked, [=](const TalliskError& error) {
          if (sec) sec(error);
          result->Finalized(error);
        });
        return result;
      }, "TalliskLoginJob") {}

}  // namespace KvSystem
