/*
 * Reads a content folder into a map of resources, joins the sound files of each sheet, then writes
 * every resource under a hashed name and the asset list after them. Sounds are written as they
 * are, everything else is packed and wrapped with the names of the resources it refers to. The map
 * must be complete before the first resource is wrapped, because references are recognised by
 * looking them up in it.
 */
#include "assets/AssetPacker.h"

#include "assets/AssetBundleDecodeStream.h"
#include "assets/AssetFile.h"
#include "assets/AssetInfo.h"
#include "assets/RsKinds.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "framework/Convert.h"
#include "framework/HashCode.h"
#include "partner/StoredFiles.h"

namespace Orvane {

namespace {

using engine::Json;

// ReadResources and AddSoundData put at least one file into each entry, which is why files[0] is
// read elsewhere without a check.
struct PackedResource {
  std::string_view groupDirectory = AssetFile::HASH_CODE_NECESSARY_DIRECTORY;
  std::vector<engine::AssetBundle::File> files;
};
using PackedResources = engine::OrderedMap<std::string, PackedResource>;

// Pairs the folder looked for in the source with the folder that takes its place in the output.
constexpr std::pair<std::string_view, std::string_view> GROUPS[] = {
    {AssetFile::NECESSARY_DIRECTORY, AssetFile::HASH_CODE_NECESSARY_DIRECTORY},
    {AssetFile::GENERAL_DIRECTORY, AssetFile::HASH_CODE_GENERAL_DIRECTORY},
    {AssetFile::EXPANSION_DIRECTORY, AssetFile::HASH_CODE_EXPANSION_DIRECTORY},
    {AssetFile::PRIORITIZE_DIRECTORY, AssetFile::HASH_CODE_PRIORITIZE_DIRECTORY}};

bool IsSound(std::string_view name) { return name.find("Sounds/") != name.npos; }

/// The sound files that a sheet names lie one behind the other in its second file. Downloaded music and voices are only
/// whole with that one, so it stays empty where tones make the sound.
void AddSoundData(PackedResources& resources) {
  // New entries wait here until the loop is over, as the map may not grow while it is walked.
  PackedResources added;
  // Joined files are also removed only after the loop: two sheets may name the same sound, and the
  // second must still find it.
  std::vector<std::string> packed;
  for (auto& [name, resource] : resources) {
    if (!name.ends_with(RsSound::ACB_FILE_EXTENSION)) continue;
    const std::string folder = name.substr(0, name.rfind('/') + 1),
                      sheetName = name.substr(folder.size(), name.rfind('.') - folder.size());
    std::string& sheet = resource.files[0].second;
    std::string data;
    // A sheet that cannot be parsed counts as one without cues.
    Json json = Json::Parse(sheet).value_or(Json()), cues = Json::List();
    for (Json cue : json["cues"].Items()) {
      if (const Json* file = cue.Find("file")) {
        packed.push_back(folder + file->AsText());
        const PackedResource* sound = resources.Find(packed.back());
        if (!sound) throw std::runtime_error(name + ":" + std::to_string(file->line()) + ": cannot find " + packed.back());
        const std::string& bytes = sound->files[0].second;
        cue.Set("file", AssetFile::MakeHashCodeFileName(sheetName).append(RsSound::AWB_FILE_EXTENSION));
        // The start is taken before the bytes are appended. Sounds of 300 and 200 bytes get start
        // 0 and start 300, and data ends up with 500 bytes. A sound named by two cues is stored
        // twice.
        cue.Set("start", data.size());
        cue.Set("size", bytes.size());
        data += bytes;
      }
      cues.Append(std::move(cue));
    }
    // The sheet's text is only rewritten when bytes were gathered; otherwise it keeps its exact
    // content.
    if (!data.empty()) {
      json.Set("cues", std::move(cues));
      sheet = json.Write();
    } else if (!RsSound::NeedsSoundData(sheetName)) {
      continue;
    }
    std::string dataName = folder + sheetName + std::string(RsSound::AWB_FILE_EXTENSION);
    // The sound data takes over the sheet's group, so both land in the same folder.
    added[dataName] = {resource.groupDirectory, {{dataName, std::move(data)}}};
  }
  for (const std::string& name : packed) resources.Remove(name);
  for (auto& [name, resource] : added) resources[name] = std::move(resource);
}

/// Sounds are known by their whole name, since each of their files is downloaded by itself.
std::string ResourceOf(std::string_view name) {
  // Cuts at the first dot behind the last slash: "UI/icon.png" and "UI/icon.json" both become
  // "UI/icon", and so does "UI/icon.big.png".
  const size_t end = IsSound(name) ? name.npos : name.find('.', name.rfind('/') + 1);
  return std::string(name.substr(0, end));
}

// The folder must end with a slash, which Pack sees to: the names are cut from the paths by its
// length.
PackedResources ReadResources(const std::string& from) {
  PackedResources resources;
  for (const std::string& path : engine::Files::List(from.substr(0, from.size() - 1))) {
    std::string name = path.substr(from.size());
    std::string_view group = AssetFile::HASH_CODE_NECESSARY_DIRECTORY;
    for (const auto& [folder, hashed] : GROUPS)
      if (name.starts_with(folder)) {
        group = hashed;
        name.erase(0, folder.size());
        break;
      }
    // What lies in no folder is for the build, and nobody asks for it by name. The backend keeps its tables to itself.
    if (name.find('/') == name.npos || name.starts_with("Backend/")) continue;
    auto content = engine::Files::ReadText(path);
    if (!content) throw std::runtime_error("cannot read " + path);
    // The key is taken before ".bytes" is appended below, so the added ending never shows in a
    // resource's name.
    PackedResource& resource = resources[ResourceOf(name)];
    // Each file sets the group again. If one name lies in two groups, the file listed last
    // decides.
    resource.groupDirectory = group;
    // Compiled files have no ending of their own.
    if (name.find('.', name.rfind('/') + 1) == name.npos) name += ".bytes";
    resource.files.emplace_back(std::move(name), std::move(*content));
  }
  // The game reads what was made of a source, never the source itself.
  for (auto& [name, resource] : resources) {
    const auto made = std::ranges::find_if(resource.files, [](const auto& file) { return file.first.ends_with(".bytes"); });
    // The file is copied first, because made points into the vector that is being replaced.
    if (made != resource.files.end()) resource.files = {engine::AssetBundle::File(*made)};
  }
  // Comes last, since a sheet may name any sound that was read.
  AddSoundData(resources);
  return resources;
}

/// The other resources that a description names.
void FindDependencies(const Json& json, const PackedResources& resources, std::string_view self,
                      std::vector<std::string>& found) {
  // Any text equal to a resource's key counts as a reference, so "UI/icon" is found but
  // "UI/icon.png" is not. Each name is noted once, in the order of its first appearance.
  if (json.IsText() && json.AsText() != self && resources.Contains(json.AsText()) &&
      std::ranges::find(found, json.AsText()) == found.end())
    found.push_back(json.AsText());
  for (const Json& item : json.Items()) FindDependencies(item, resources, self, found);
  for (const engine::JsonMember& member : json.Members()) FindDependencies(member.value, resources, self, found);
}

std::vector<uint8_t> WrapResource(const std::string& name, const PackedResource& resource, const PackedResources& all) {
  std::vector<std::string> dependencies;
  for (const auto& [fileName, content] : resource.files)
    if (fileName.ends_with(".json"))
      if (const auto json = Json::Parse(content)) FindDependencies(*json, all, name, dependencies);
  const auto bundle = engine::AssetBundle::Pack(resource.files);
  // What has not changed since the last time stays the same file, and nobody loads it again.
  const uint32_t stamp = HashCode::Make({reinterpret_cast<const char*>(bundle.data()), bundle.size()});
  return AssetBundleDecodeStream::Wrap(name, stamp, dependencies, bundle);
}

}  // namespace

int32_t AssetPacker::Pack(std::string from, std::string to, const Options& options) {
  for (std::string* folder : {&from, &to})
    if (!folder->ends_with('/')) *folder += '/';
  const PackedResources resources = ReadResources(from);
  const std::string files = to + std::string(AssetFile::GetPlatformDirectoryName()) + "/" + options.assetVersion + "/";
  const auto row = [&](std::string file, std::string hashValue) {
    return Json({{"file", std::move(file)}, {"hash_value", std::move(hashValue)}, {"last_updated_at", options.time}});
  };
  Json list = Json::List();
  // The revision row stands first and has no digest. It is not part of the returned count: five
  // resources give six rows and the answer 5.
  list.Append(row("revision", ""));
  for (const auto& [name, resource] : resources) {
    // A sound's ending stays outside the hash: "Sounds/a.awb" becomes the hash of "Sounds/a" with
    // ".awb" behind it.
    const size_t ending = IsSound(name) ? name.rfind('.') : name.size();
    const std::string file = std::string(resource.groupDirectory) + AssetFile::MakeHashCodeFileName(name.substr(0, ending)) +
                             (IsSound(name) ? name.substr(ending) : std::string(AssetFile::ASSET_ENCODE_FILE_EXTENSION));
    const auto bytes = IsSound(name) ? engine::Bytes(resource.files[0].second.begin(), resource.files[0].second.end())
                                     : WrapResource(name, resource, resources);
    KvSystem::StoredFiles::Write(files + file, bytes);
    // Size and digest share one field: a file of 1200 bytes gets "1200_" and then its MD5.
    list.Append(row(file, std::to_string(bytes.size()) + "_" + Convert::BytesToMD5(bytes)));
  }
  const std::string_view baseURL(options.baseURL);
  // Drops all slashes at the end; an address of nothing but slashes becomes empty.
  const Json reply({{"base_url", baseURL.substr(0, baseURL.find_last_not_of('/') + 1)}, {"files", std::move(list)}});
  // Written after all files, so an exception on the way leaves an earlier list untouched.
  KvSystem::StoredFiles::Write(to + AssetList::GetFileName(options.assetVersion) + ".data.json", reply.Write(true));
  return static_cast<int32_t>(resources.size());
}

}  // namespace Orvane
