/*
 * Goes through the arguments once, from left to right, and stops at the first one it cannot use.
 * Fields set before that keep their new values, so the caller must look at the message before it
 * uses them.
 */
#include "app/Options.h"

#include "backend/service/ServerRoad.h"
#include "engine/Numbers.h"

std::string Options::Read(std::span<char* const> arguments) {
  for (size_t i = 0; i < arguments.size(); i++) {
    const std::string_view option = arguments[i];
    // Moves the index on, so that the loop does not take the value for an option. With nothing
    // left it gives an empty text, which the branches below refuse.
    const auto value = [&] { return i + 1 < arguments.size() ? std::string(arguments[++i]) : std::string(); };
    const std::string missing = std::string(option) + " needs ";
    if (option == "--headless") {
      headless = true;
    } else if (option == "--check-content") {
      checkContent = true;
    } else if (option == "--missing-parts") {
      missingParts = true;
    } else if (option == "--frames") {
      // What is no number becomes 0 and is refused with it, so a run without end comes only from
      // leaving the option out.
      frames = engine::ParseNumber<int64_t>(value()).value_or(0);
      if (frames < 1) return missing + "a number of frames";
    } else if (option == "--relay") {
      relayPort = engine::ParseNumber<uint16_t>(value()).value_or(0);
      if (relayPort == 0) return missing + "a port";
    } else if (option == "--serve") {
      // Stays when nothing follows or the next argument begins with a dash: "--serve --headless"
      // keeps the default, "--serve 9000" takes 9000.
      servePort = KvSystem::ServerRoad::DEFAULT_PORT;
      // A port may follow.
      if (i + 1 < arguments.size() && std::string_view(arguments[i + 1]).substr(0, 1) != "-") servePort = engine::ParseNumber<uint16_t>(value()).value_or(0);
      if (servePort == 0) return missing + "a port, or nothing";
    } else if (option == "--server") {
      if ((server = value()).empty()) return missing + "the address of a server";
    } else if (option == "--size") {
      const std::string size = value();
      const size_t cross = size.find('x');
      width = engine::ParseNumber<int32_t>(size.substr(0, cross)).value_or(0);
      // Without the test, npos + 1 would wrap to 0 and "640" would pass as 640x640. For "640x1136"
      // the cross is at 3 and the height begins at 4.
      height = cross == size.npos ? 0 : engine::ParseNumber<int32_t>(size.substr(cross + 1)).value_or(0);
      if (width < 1 || height < 1 || width > 8192 || height > 8192) return missing + "a size such as 640x1136";
      exactSize = true;
    } else if (option == "--scene") {
      if ((scene = value()).empty()) return missing + "the name of a trial scene";
    } else if (option == "--touch") {
      if ((touchFile = value()).empty()) return missing + "a file of touches";
      exactSize = true;
    } else if (option == "--screenshot") {
      if ((screenshot = value()).empty()) return missing + "a file name";
    } else if (GAME_DEVTOOLS && option == "--tools") {
      // Where GAME_DEVTOOLS is off, --tools falls through to the unknown options.
      if ((tools = value()).empty()) return missing + "a list of tools";
    } else if (option == "--save") {
      if ((saveFolder = value()).empty()) return missing + "a folder for saves";
    } else if (option == "--backend") {
      if ((backendFile = value()).empty()) return missing + "a file for what players own";
    } else {
      return "unknown option " + std::string(option);
    }
  }
  // Three seconds without a display, lest a run that nobody watches goes on for ever.
  if (headless && frames == 0) frames = 90;
  return {};
}
