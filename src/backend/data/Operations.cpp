#include "backend/data/Operations.h"

namespace KvSystem::Domain {

IFuture<Empty> ResavePlayerData(const std::vector<std::string>& names) {
  return TalliskApiSteps::Enqueue([names] {
    return Futures::Next(TalliskLoadPlayerData(names, false).Start(), [names](const IFuture<Response::PlayerDatas>& loaded) {
      const TalliskCall save = TalliskPlayerData::SavePlayerData(names, loaded->Result().Datas, true, std::vector<int64_t>());
      return Futures::AsEmptyFuture(TalliskApi<SaveResult>(save).Start());
    });
  });
}

}  // namespace KvSystem::Domain
