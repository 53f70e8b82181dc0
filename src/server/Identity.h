#pragma once

#include <string>

/// How a server proves over TLS who it is: with the key by which it signs, in a certificate that nobody else vouches for. Games
/// remember the key.
struct Identity {
  /// `signingKey` as `Kelo::LoginToken` makes it.
  explicit Identity(const std::string& signingKey);

  /// PEM.
  std::string secret, certificate;
  /// By which games know it again: "sha256//…"
  std::string key;
};
