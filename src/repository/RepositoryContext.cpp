/*
 * Fetches a group of backend tables in one request and swaps them into the context when all are
 * built. The answer is checked for its shape, a worker turns each member into a table, and the
 * last step, back on the coroutine executer, replaces the container. Master tables are skipped
 * while their version is still the current one.
 */
#include "repository/RepositoryContext.h"

#include "backend/data/TransactionManager.h"
#include "backend/sdk/Services.h"

namespace T3K::Repository {

using namespace KvSystem;

namespace {

/// An answer with many tables, which stay in it until a worker makes them.
struct TablesReply : TalliskResponseBase {
  TalliskApiSteps::Reply reply;
  std::optional<int32_t> DataStatus;
};

TablesReply ReadTablesReply(const TalliskApiSteps::Reply& reply, std::string_view key) {
  if (!(*reply)[key].IsObject()) throw std::invalid_argument(std::string(key) + ": expected an object");
  TablesReply read;
  read.reply = reply;
  if (const auto status = ReplyNumber((*reply)["data_status"])) read.DataStatus = static_cast<int32_t>(*status);
  return read;
}

}  // namespace

IFuture<Empty> RepositoryContext::LoadAll(const OptionalText& variant) {
  const bool master = f_group == Group::Master;
  TransactionManager& manager = TransactionManager::Instance();
  if (master && f_version && f_version == manager.RemoteMasterData.Version()) {
    f_loaded = true;
    return Futures::Return(Empty::Default);
  }
  const auto names = DataNamespace::NameWithVariant(f_names, variant);
  const char* key = master ? "master" : "player";
  const TalliskApi<TablesReply> load(master ? TalliskMaster::GetMasters(names) : TalliskPlayerData::LoadPlayerData(names),
                                     [key](const TalliskApiSteps::Reply& reply) { return ReadTablesReply(reply, key); });
  const auto answered = master ? load.Start() : load.EnqueueOrStart();
  // The schema is taken here, when LoadAll runs, and not later on the worker. A master table has
  // its rows under "data", a player table is the value itself.
  const auto made = Futures::Next(answered, [=, schema = TableSchema::Current()](const IFuture<TablesReply>& source) {
    return Futures::StartNew([=, answer = source->Result()] {
      Tables tables;
      for (const engine::JsonMember& table : (*answer.reply)[key].Members())
        tables.push_back(DaoFactory::CreateDao(table.name, master ? table.value["data"] : table.value, schema));
      return tables;
    }, ThreadPoolExecuter::Instance());
  });
  // The new container is filled aside and moved in whole, so a failed result leaves the members
  // untouched. `self` keeps the context alive until then.
  return Futures::Select(Futures::NextOn(made, CoroutineExecuter::Instance()), [=, self = shared_from_this()](const IFuture<Tables>& source) {
    DaoContainer loaded;
    for (const auto& table : source->Result()) loaded.Add(table);
    self->f_container = std::move(loaded);
    self->f_loaded = true;
    if (master) self->f_version = answered->Result().MasterVersion;
    return Empty::Default;
  });
}

// Without a version the next LoadAll asks the backend again, even for unchanged master data.
void RepositoryContext::UnloadAll() {
  f_container.ClearTemporary();
  f_loaded = false;
  f_version.reset();
}

}  // namespace T3K::Repository
