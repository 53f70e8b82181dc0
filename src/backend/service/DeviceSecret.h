#pragma once

#include <string>

namespace KvSystem {

/// The secret by which a service knows this device again, made when it is asked for first. It lies with the saves, whose folder
/// only the owner may read. Throws when that cannot be written.
std::string DeviceSecret();

}  // namespace KvSystem
