#pragma once

#include "backend/service/Backend.h"

#include <memory>
#include <string>

/// The file in which a service keeps what players own, and the copy that takes its place when it is damaged or lost. Both the
/// service inside the game and one for many games have such a file.
namespace KvSystem {

/// What lies in content/Backend.
Catalogue ReadCatalogue();

/// Without a healthy copy a damaged file stays as it is: better no game than an empty player in its place. `backend` may still
/// have the file open that lay there before. Throws `DatabaseError`.
std::unique_ptr<Backend> OpenBackend(const std::string& file, const std::string& device, const Catalogue& catalogue,
                                     std::unique_ptr<Backend> backend = nullptr);

/// Only of a healthy file.
void KeepCopy(Backend& backend, const std::string& file);

}  // namespace KvSystem
