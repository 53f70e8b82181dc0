#include "player/ServerSaveData.h"

namespace Orvane {

ServerSaveData::ServerSaveData() : server(std::make_shared<ServerEntity>()) {}

ServerSaveData::~ServerSaveData() = default;

}  // namespace Orvane
