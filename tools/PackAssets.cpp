// PackAssets FROM TO VERSION [BASE_URL]: makes the downloadable files and the asset list out of a folder of content.
#include <ctime>
#include <iostream>

#include "assets/AssetPacker.h"

int main(int argc, char** argv) {
  if (argc != 4 && argc != 5) return std::cerr << "PackAssets FROM TO VERSION [BASE_URL]\n", 2;
  try {
    const int count = Orvane::AssetPacker::Pack(argv[1], argv[2], {argv[3], argc == 5 ? argv[4] : "", std::time(nullptr)});
    std::cout << count << " files\n";
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
