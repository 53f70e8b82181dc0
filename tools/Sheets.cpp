// Sheets FROM TO: makes the files that the game reads out of the tables that people edit, and says what is wrong with
// them. FROM/Excels/**.csv are tables of master data, FROM/Binaries/**.csv sheets of single scripts; FROM/Texts/**.csv say
// where figures stand on the pitch.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "framework/Scramble.h"
#include "masterdata/SheetWriter.h"
#include "MadeFiles.h"

namespace files = std::filesystem;
using Bytes = Orvane::SheetEx::Bytes;

Bytes Hide(const std::string& text) {
  Bytes bytes(text.begin(), text.end());
  Orvane::Scramble::Encode(std::span(bytes));
  return bytes;
}

int main(int argc, char** argv) {
  if (argc != 3) return std::cerr << "Sheets FROM TO\n", 2;
  const files::path from = argv[1], to = argv[2];
  MadeFiles made;
  int faults = 0;
  for (const std::string_view folder : {"Excels", "Texts", "Binaries"}) {
    if (!files::exists(from / folder)) continue;
    for (const auto& entry : files::recursive_directory_iterator(from / folder)) {
      if (entry.path().extension() != ".csv") continue;
      files::path name = entry.path().lexically_relative(from);
      name.replace_extension();
      std::ifstream in(entry.path(), std::ios::binary);
      const std::string csv{std::istreambuf_iterator<char>(in), {}};
      try {
        const Bytes bytes = folder == "Texts" ? Hide(csv) : Orvane::CompileTable(csv, name.generic_string());
        const files::path file = to / (name.string() + ".bytes");
        if (!made.Put(file, bytes)) throw Orvane::SheetError("cannot write " + file.string());
      } catch (const Orvane::SheetError& error) {
        std::cerr << entry.path().string() << ": " << error.what() << "\n";
        ++faults;
      }
    }
  }
  // Other tools put their files into "Binaries".
  for (const char* folder : {"Excels", "Texts"}) made.RemoveOthers(to / folder);
  return faults == 0 ? 0 : 1;
}
