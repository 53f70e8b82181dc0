#pragma once

#include <cstdint>
#include <span>
#include <string>

struct Options {
  int32_t width = 640, height = 1136;
  /// The picture keeps that size whatever room the desktop has.
  bool exactSize = false;
  std::string scene, touchFile, screenshot;
  /// What lies over the game for those who make it.
  std::string tools;
  /// Where saves lie, and what the game's own server keeps. Two games that share the second meet each other.
  std::string saveFolder, backendFile;
  /// Where the game plays with others: "192.168.1.20/WORD". Empty: on this machine.
  std::string server;
  /// 0 goes on until the game ends.
  int64_t frames = 0;
  /// Not a game, but the place at this port where games meet.
  uint16_t relayPort = 0;
  /// Not a game either, but the server of many.
  uint16_t servePort = 0;
  bool headless = false, checkContent = false, missingParts = false;

  /// Empty when all arguments were understood, else a message.
  std::string Read(std::span<char* const> arguments);
};
