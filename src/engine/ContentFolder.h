#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// Where the built-in content lies, with a slash at its end: the folder "content" beside the program or above it. Files
/// that the build makes out of it lie in the folder "made" beside the program.
const std::string& ContentFolder();
/// What programs ask before they play the game. Says so when one was copied away from its content.
bool IsContentThere();
/// For tests. An empty text goes back to the game's own content.
void SetContentFolder(std::string folder);

/// The whole file, or nothing. The name is relative to the content folder and may not lead out of it.
std::optional<std::string> ReadContentFile(std::string_view name);
bool ExistsContentFile(std::string_view name);
/// Lays other files over the content folder, such as those of an open bundle; the last layer is the uppermost. `find` tells
/// whether it has the file, and reads it when `content` is not null.
int AddContentLayer(std::function<bool(std::string_view name, std::string* content)> find);
void RemoveContentLayer(int layer);
/// False for names that are rooted or climb upwards.
bool IsContentName(std::string_view name);

}  // namespace engine
