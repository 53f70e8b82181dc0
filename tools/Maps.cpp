// Maps FROM TO: makes the layouts of boards out of the texts that people edit, and says what is wrong with them.
#include "screens/map/MapLayout.h"
#include "MadeFiles.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

namespace files = std::filesystem;

int main(int argc, char** argv) {
  if (argc != 3) return std::cerr << "Maps FROM TO\n", 2;
  const files::path from = files::path(argv[1]) / "Binaries/Maps", to = files::path(argv[2]) / "Binaries/Maps";
  MadeFiles made;
  int faults = 0;
  for (const auto& entry : files::directory_iterator(from)) {
    const files::path& path = entry.path();
    if (path.extension() != ".map") continue;
    std::ifstream in(path, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(in), {}};
    std::vector<std::string> wrong;
    const engine::Bytes bytes = Orvane::MapLayout::Parse(text, wrong).Write();
    if (!made.Put(to / (path.stem().string() + ".bytes"), bytes)) wrong.push_back("cannot write the map");
    for (const std::string& mistake : wrong) std::cerr << path.string() << ":" << mistake << "\n";
    faults += static_cast<int>(wrong.size());
  }
  made.RemoveOthers(to);
  return faults == 0 ? 0 : 1;
}
