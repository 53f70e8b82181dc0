// Sheets FROM TO: makes TO/Excels/**.bytes, the game's sheet files, out of every FROM/Excels/**.csv and says what is
// wrong with them.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "masterdata/SheetWriter.h"

namespace files = std::filesystem;

int main(int argc, char** argv) {
  if (argc != 3) return std::cerr << "Sheets FROM TO\n", 2;
  const files::path from = argv[1], to = argv[2];
  int faults = 0;
  files::remove_all(to / "Excels");
  if (!files::exists(from / "Excels")) return 0;
  for (const auto& entry : files::recursive_directory_iterator(from / "Excels")) {
    if (entry.path().extension() != ".csv") continue;
    files::path name = entry.path().lexically_relative(from);
    name.replace_extension();
    std::ifstream in(entry.path(), std::ios::binary);
    const std::string csv{std::istreambuf_iterator<char>(in), {}};
    try {
      const auto bytes = Orvane::CompileTable(csv, name.generic_string());
      const files::path file = to / (name.string() + ".bytes");
      files::create_directories(file.parent_path());
      std::ofstream out(file, std::ios::binary);
      out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
      if (!out.flush()) throw Orvane::SheetError("cannot write " + file.string());
    } catch (const Orvane::SheetError& error) {
      std::cerr << entry.path().string() << ": " << error.what() << "\n";
      ++faults;
    }
  }
  return faults == 0 ? 0 : 1;
}
