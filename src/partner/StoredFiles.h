#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// The files of the framework's stores. Failures throw std::runtime_error.
namespace KvSystem::StoredFiles {

/// The path of a name below a folder that ends with "/"; empty when the name would lead out of it. No file has the
/// empty path, so a refused name reads as missing and cannot be written.
std::string PathInside(std::string_view folder, std::string_view name, std::string_view extension = {});

std::vector<uint8_t> Read(const std::string& path);
/// Makes the folder and replaces the file as a whole.
void Write(const std::string& path, std::span<const uint8_t> data);
void Write(const std::string& path, std::string_view text);

}  // namespace KvSystem::StoredFiles
