// Scripts FROM TO: makes what the game plays out of the stories and tutorials that people write, and says what is wrong
// with them. Of each come the commands and, beside them, the table of what is said.
#include "masterdata/SheetWriter.h"
#include "script/ScriptText.h"
#include "MadeFiles.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <vector>

namespace files = std::filesystem;

/// Scripts have numbers for names. What else lies beside them comes from other tools.
bool IsScript(const files::path& file) {
  const char first = file.filename().string().front();
  return first >= '0' && first <= '9';
}

int main(int argc, char** argv) {
  if (argc != 3) return std::cerr << "Scripts FROM TO\n", 2;
  const files::path from = files::path(argv[1]) / "Binaries/Scripts", to = files::path(argv[2]) / "Binaries/Scripts";
  MadeFiles made;
  int faults = 0;
  for (const auto& entry : files::recursive_directory_iterator(from)) {
    const files::path& path = entry.path();
    if (path.extension() != ".script") continue;
    std::ifstream in(path, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(in), {}};
    std::vector<std::string> wrong;
    const Orvane::CompiledScript compiled = Orvane::CompileScript(text, wrong);
    const files::path folder = to / path.parent_path().lexically_relative(from);
    const auto write = [&](std::string_view ending, const engine::Bytes& bytes) {
      if (!made.Put(folder / (path.stem().string() + std::string(ending)), bytes)) wrong.push_back("cannot write the script");
    };
    write(".bytes", compiled.script);
    write("_txt.bytes", Orvane::CompileSheet(compiled.texts));
    for (const std::string& mistake : wrong) std::cerr << path.string() << ":" << mistake << "\n";
    faults += static_cast<int>(wrong.size());
  }
  made.RemoveOthers(to, IsScript);
  return faults == 0 ? 0 : 1;
}
