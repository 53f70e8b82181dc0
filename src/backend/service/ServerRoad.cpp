/*
 * Turns an address as typed into the server that RemoteService calls, and keeps the last good word
 * for each host and port. PlayAtServer parses the text, fills in a missing word from words.json,
 * moves the root folder to servers/WORD and only then sets the server. RememberWord runs once a
 * greeting has succeeded and writes the word that a later address may leave out.
 */
#include "backend/service/ServerRoad.h"

#include "backend/service/RemoteService.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "relay/server/RelayServer.h"

#include <algorithm>
#include <filesystem>

namespace KvSystem {

namespace {

bool IsPlain(char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z'); }

/// Beside the saves of all servers: the last good word for each place.
std::string ListOfWords(const std::filesystem::path& servers) { return (servers / "words.json").string(); }
engine::Json ReadWords(const std::string& list) {
  // A list that is missing or cannot be parsed counts as empty, and the next new word replaces it.
  return engine::Json::Parse(engine::Files::ReadText(list).value_or("")).value_or(engine::Json::Object());
}

}  // namespace

std::optional<ServerAddress> ServerAddress::Read(std::string_view text) {
  ServerAddress address;
  if (const size_t slash = text.find('/'); slash != text.npos) {
    // Whoever was told it aloud types it as he likes. It names a folder as well.
    address.word = engine::ToLower(text.substr(slash + 1));
    // No dot or slash gets into the folder's name this way. "host/" is refused here, while "host"
    // passes with an empty word.
    if (address.word.empty() || address.word.size() > 64 || !std::ranges::all_of(address.word, IsPlain)) return {};
    text = text.substr(0, slash);
  }
  if (const size_t colon = text.find(':'); colon != text.npos) {
    // What is no port number becomes 0, which is refused below like a typed 0.
    address.port = engine::ParseNumber<uint16_t>(text.substr(colon + 1)).value_or(0);
    text = text.substr(0, colon);
  }
  address.host = text;
  const auto fits = [](char c) { return IsPlain(c) || (c >= 'A' && c <= 'Z') || c == '.' || c == '-'; };
  if (address.port == 0 || address.host.empty() || !std::ranges::all_of(address.host, fits)) return {};
  return address;
}

std::string ServerAddress::place() const { return host + ":" + engine::ToText(port); }
std::string ServerAddress::Write() const {
  // With the word "ab2", port 47100 gives "example.org/ab2" and port 47200
  // "example.org:47200/ab2". Without a word there is no slash, as Read would refuse it.
  return (port == ServerRoad::DEFAULT_PORT ? host : place()) + (word.empty() ? "" : "/" + word);
}

void RememberWord(const ServerAddress& address) {
  // Two steps up leads to "servers" only after PlayAtServer has set the root to servers/WORD.
  const std::string list = ListOfWords(std::filesystem::path(engine::Files::PersistentFolder()).parent_path().parent_path());
  engine::Json words = ReadWords(list);
  if (words[address.place()].AsText() == address.word) return;
  words.Set(address.place(), address.word);
  engine::Files::Replace(list, words.Write());
}

std::string PlayAtServer(std::string_view text) {
  auto address = ServerAddress::Read(text);
  if (!address) return "A server has an address such as 192.168.1.20/WORD. Whoever keeps it can tell you.";
  const std::string folder = std::filesystem::path(engine::Files::PersistentFolder()).parent_path().string() + "/servers";
  if (address->word.empty()) {
    const std::string list = ListOfWords(folder);
    address->word = ReadWords(list)[address->place()].AsText();
    if (address->word.empty()) return "Nobody has played at " + address->Write() + " from here. Its address ends with a word: " + address->Write() + "/WORD";
    // The file may have been changed by hand.
    if (!(address = ServerAddress::Read(address->Write()))) return "The words in " + list + " cannot be read";
  }
  engine::Files::SetRootFolder(folder + "/" + address->word);
  // Words are for whoever was told them.
  std::error_code error;
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
  Kelo::RelayServer::OpenNone();
  RemoteService::SetServer(std::move(address));
  return {};
}

}  // namespace KvSystem
