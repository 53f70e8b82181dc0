/*
 * Resolves content names to files on disk or in layers, and answers whether they exist. Both
 * lookups first refuse names that IsContentName rejects. A read then asks the layers from the
 * newest down, after them the content folder, and last the folder of made files if one is set.
 * Folders and layers are function statics that come to life on first use, and SetContentFolder
 * changes both folders together.
 */
#include "engine/ContentFolder.h"

#include "engine/Files.h"

#include <filesystem>
#include <iostream>
#include <unordered_set>

namespace engine {

namespace {

std::filesystem::path ProgramFolder() {
  std::error_code error;
  const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
  // When the link cannot be read, the working directory stands in for the program's folder.
  return error ? std::filesystem::current_path(error) : program.parent_path();
}

std::string FindContent() {
  std::error_code error;
  // Climbs towards the root, nearest folder first: a program in /a/bin tries /a/bin/content,
  // /a/content, then /content. The root is its own parent, which ends the loop with a path
  // relative to the working directory.
  for (std::filesystem::path folder = ProgramFolder();; folder = folder.parent_path()) {
    if (std::filesystem::is_directory(folder / "content", error)) return (folder / "content").string() + "/";
    if (folder == folder.parent_path()) return "content/";
  }
}

struct Layer {
  int number;
  std::function<bool(std::string_view, std::string*)> find;
};

std::vector<Layer>& Layers() {
  static std::vector<Layer> layers;
  return layers;
}

std::string& Folder() {
  static std::string folder = FindContent();
  return folder;
}

std::string FindMade() { return (ProgramFolder() / "made").string() + "/"; }

/// Adds to the game's own content what tools have made out of it. Other folders stand alone.
std::string& MadeFolder() {
  static std::string folder = FindMade();
  return folder;
}

/// All that the game comes with. Loads ask for a dozen names before one is there, and the disk answers slowly.
bool ComesWithGame(std::string_view name) {
  // Filled once, on the first call, so files that appear later are not in it.
  static const std::unordered_set<std::string> names = [] {
    std::unordered_set<std::string> found;
    // The folder is listed without its slash but cut off with it, so "/a/content/ui/x.png" is kept
    // as "ui/x.png", the form in which callers ask.
    for (const std::string& folder : {FindContent(), FindMade()})
      for (const std::string& file : Files::List(folder.substr(0, folder.size() - 1))) found.insert(file.substr(folder.size()));
    return found;
  }();
  return names.contains(std::string(name));
}

}  // namespace

const std::string& ContentFolder() { return Folder(); }

bool IsContentThere() {
  if (Files::ExistsFolder(FindContent()) && Files::ExistsFolder(FindMade())) return true;
  std::cerr << "There is no content beside this program" << std::endl;
  return false;
}

void SetContentFolder(std::string folder) {
  // Must come before the next line, which fills in an empty folder; after that the two cases look
  // alike.
  MadeFolder() = folder.empty() ? FindMade() : "";
  if (folder.empty()) folder = FindContent();
  if (!folder.ends_with('/')) folder += '/';
  Folder() = std::move(folder);
}

bool IsContentName(std::string_view name) {
  if (name.empty() || name.front() == '/' || name.find('\\') != name.npos || name.find('\0') != name.npos) return false;
  // Checks whole parts between slashes: "a/../b" fails at its second part, while "a..b" passes.
  // For the last part, end is the size of the name, so start moves past it and the loop ends.
  for (size_t start = 0; start <= name.size();) {
    const size_t end = std::min(name.find('/', start), name.size());
    if (name.substr(start, end - start) == "..") return false;
    start = end + 1;
  }
  return true;
}

std::optional<std::string> ReadContentFile(std::string_view name) {
  if (!IsContentName(name)) return std::nullopt;
  std::string content;
  for (auto layer = Layers().rbegin(); layer != Layers().rend(); ++layer)
    if (layer->find(name, &content)) return content;
  auto own = Files::ReadText(ContentFolder() + std::string(name));
  // A file in the content folder wins over a made one of the same name.
  return own || MadeFolder().empty() ? own : Files::ReadText(MadeFolder() + std::string(name));
}

bool ExistsContentFile(std::string_view name) {
  if (!IsContentName(name)) return false;
  // A folder of its own, as tests have it, may still change.
  return (MadeFolder().empty() ? Files::Exists(ContentFolder() + std::string(name)) : ComesWithGame(name)) ||
         std::ranges::any_of(Layers(), [&](const Layer& layer) { return layer.find(name, nullptr); });
}

int AddContentLayer(std::function<bool(std::string_view name, std::string* content)> find) {
  // Numbers are not reused, so removing a layer twice does nothing to the others.
  static int last = 0;
  Layers().push_back({++last, std::move(find)});
  return last;
}

void RemoveContentLayer(int layer) {
  std::erase_if(Layers(), [layer](const Layer& each) { return each.number == layer; });
}

}  // namespace engine
