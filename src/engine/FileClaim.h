#pragma once

#include <string>

namespace engine {

/// Whether a file, made if need be, belongs to this process from now on. It does until the process ends, however it ends.
enum class FileClaim { Mine, Taken, Unwritable };
FileClaim ClaimFile(const std::string& path);

}  // namespace engine
