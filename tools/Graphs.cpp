// Graphs FROM TO: makes the files that computer opponents think along out of the texts that people edit, and says what is
// wrong with them. A text whose name begins with "parts" is only there for others to include.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "match/com/GraphText.h"
#include "MadeFiles.h"

namespace files = std::filesystem;

std::optional<std::string> ReadText(const files::path& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) return std::nullopt;
  return std::string{std::istreambuf_iterator<char>(in), {}};
}

int main(int argc, char** argv) {
  if (argc != 3) return std::cerr << "Graphs FROM TO\n", 2;
  const files::path from = files::path(argv[1]) / "Binaries/COMs", to = files::path(argv[2]) / "Binaries/COMs";
  MadeFiles made;
  int faults = 0;
  for (const auto& entry : files::directory_iterator(from)) {
    const files::path& path = entry.path();
    if (path.extension() != ".graph" || path.stem().string().starts_with("parts")) continue;
    std::vector<std::string> wrong;
    const auto include = [&](std::string_view name) { return ReadText(from / (std::string(name) + ".graph")); };
    const engine::Bytes bytes = Orvane::CompileGraph(ReadText(path).value_or(""), include, wrong);
    if (!made.Put(to / (path.stem().string() + ".bytes"), bytes)) wrong.push_back("cannot write the graph");
    for (const std::string& mistake : wrong) std::cerr << path.string() << ":" << mistake << "\n";
    faults += static_cast<int>(wrong.size());
  }
  made.RemoveOthers(to);
  return faults == 0 ? 0 : 1;
}
