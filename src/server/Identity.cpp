/*
 * Derives all that the server shows over TLS from its signing key: the private key and a
 * self-signed certificate as PEM, and a hash of the public key. The constructor does it in one go
 * and throws when the key cannot be read or the certificate cannot be signed. The same signing key
 * gives the same `key` at each start, so games still know the server.
 */
#include "server/Identity.h"

#include "engine/Encoding.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/sha.h>
#include <openssl/x509.h>

#include <memory>
#include <stdexcept>

namespace {

template <class Write>
std::string WritePem(Write write) {
  const std::unique_ptr<BIO, decltype(&BIO_free_all)> target(BIO_new(BIO_s_mem()), BIO_free_all);
  if (!target || write(target.get()) != 1) throw std::runtime_error("the server's key cannot be written");
  char* text = nullptr;
  const long size = BIO_get_mem_data(target.get(), &text);
  // The text belongs to the memory BIO, so it is copied before that is freed on return.
  return {text, static_cast<size_t>(size)};
}

}  // namespace

Identity::Identity(const std::string& signingKey) {
  // Ed25519 takes exactly 32 bytes. Text that is not hex becomes an empty array, which yields no
  // key and ends in the exception below.
  const auto bytes = engine::FromHex(signingKey).value_or(engine::Bytes());
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> pair(
      EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytes.data(), bytes.size()), EVP_PKEY_free);
  const std::unique_ptr<X509, decltype(&X509_free)> paper(X509_new(), X509_free);
  if (!pair || !paper) throw std::runtime_error("the server's key cannot be read");
  X509_set_version(paper.get(), X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(paper.get()), 1);
  // No clock matters: the key alone counts.
  ASN1_TIME_set_string(X509_getm_notBefore(paper.get()), "20200101000000Z");
  ASN1_TIME_set_string(X509_getm_notAfter(paper.get()), "99991231235959Z");
  X509_set_pubkey(paper.get(), pair.get());
  X509_NAME_add_entry_by_txt(X509_get_subject_name(paper.get()), "CN", MBSTRING_ASC, engine::AsBytes("soccer").data(), -1, -1, 0);
  X509_set_issuer_name(paper.get(), X509_get_subject_name(paper.get()));
  // No digest is named, because Ed25519 does its own hashing and refuses another.
  if (X509_sign(paper.get(), pair.get(), nullptr) == 0) throw std::runtime_error("the server's certificate cannot be signed");
  secret = WritePem([&](BIO* to) { return PEM_write_bio_PrivateKey(to, pair.get(), nullptr, nullptr, 0, nullptr, nullptr); });
  certificate = WritePem([&](BIO* to) { return PEM_write_bio_X509(to, paper.get()); });

  uint8_t* open = nullptr;
  // With a null pointer given, OpenSSL allocates the buffer itself, hence the `OPENSSL_free` after
  // hashing.
  const int size = i2d_PUBKEY(pair.get(), &open);
  if (size <= 0) throw std::runtime_error("the server's key has no other half");
  uint8_t digest[SHA256_DIGEST_LENGTH];
  SHA256(open, static_cast<size_t>(size), digest);
  OPENSSL_free(open);
  key = "sha256//" + engine::ToBase64(digest);
}
