// Scripts FROM TO: makes what the game plays out of the stories and tutorials that people write, and says what is wrong
// with them. Of each come the commands and, beside them, the table of what is said.
#include "masterdata/SheetWriter.h"
#include "script/ScriptText.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <vector>

namespace files = std::filesystem;

/// Scripts have numbers for names. What else lies beside them comes from other tools.
void RemoveOldScripts(const files::path& folder) {
  if (!files::exists(folder)) return;
  std::vector<files::path> scripts;
  for (const auto& entry : files::recursive_directory_iterator(folder)) {
    const char first = entry.path().filename().string().front();
    if (entry.is_regular_file() && first >= '0' && first <= '9') scripts.push_back(entry.path());
  }
  for (const files::path& script : scripts) files::remove(script);
}

int main(int argc, char** argv) {
  if (argc != 3) return std::cerr << "Scripts FROM TO\n", 2;
  const files::path from = files::path(argv[1]) / "Binaries/Scripts", to = files::path(argv[2]) / "Binaries/Scripts";
  RemoveOldScripts(to);
  int faults = 0;
  for (const auto& entry : files::recursive_directory_iterator(from)) {
    const files::path& path = entry.path();
    if (path.extension() != ".script") continue;
    std::ifstream in(path, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(in), {}};
    std::vector<std::string> wrong;
    const Orvane::CompiledScript compiled = Orvane::CompileScript(text, wrong);
    const files::path folder = to / path.parent_path().lexically_relative(from);
    files::create_directories(folder);
    const auto write = [&](std::string_view ending, const engine::Bytes& bytes) {
      std::ofstream out(folder / (path.stem().string() + std::string(ending)), std::ios::binary);
      out.write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
      if (!out.flush()) wrong.push_back("cannot write the script");
    };
    write(".bytes", compiled.script);
    write("_txt.bytes", Orvane::CompileSheet(compiled.texts));
    for (const std::string& mistake : wrong) std::cerr << path.string() << ":" << mistake << "\n";
    faults += static_cast<int>(wrong.size());
  }
  return faults == 0 ? 0 : 1;
}
