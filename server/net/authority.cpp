/*
 * Keeps a small chain of certificates in files: an authority that signs itself, and a certificate
 * for localhost signed by it. The constructor leaves the files alone if isWhole() finds that they
 * can be read, fit together and hold now, and otherwise makes all four anew. clientContainer()
 * later signs further certificates with the stored key. Failing OpenSSL calls become exceptions
 * through need(), and unique pointers free what was made until then.
 */
#include "server/net/authority.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/pkcs12.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

#include <memory>
#include <stdexcept>

#include "core/files.h"

namespace velmora::server {

namespace {

// Turns one of OpenSSL's free functions into a deleter type, so the pointers below need to store
// no function.
template <auto Free>
struct With {
  template <class Thing>
  void operator()(Thing* thing) const {
    Free(thing);
  }
};
using Key = std::unique_ptr<EVP_PKEY, With<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, With<X509_free>>;
using Bytes = std::unique_ptr<BIO, With<BIO_free_all>>;

// Takes pointers as well as numbers: null and 0 count as failure, any other value passes, even -1.
template <class Thing>
Thing need(Thing thing) {
  if (!thing)
    throw std::runtime_error("can't make a certificate: " +
                             std::string(ERR_error_string(ERR_get_error(), nullptr)));
  return thing;
}

void extend(X509* certificate, X509* issuer, int kind, const char* value) {
  X509V3_CTX context;
  // The context names both certificates because some values are worked out from them: "hash" from
  // the subject's key, "keyid" from the issuer's identifier.
  X509V3_set_ctx(&context, issuer, certificate, nullptr, nullptr, 0);
  std::unique_ptr<X509_EXTENSION, With<X509_EXTENSION_free>> extension(
      need(X509V3_EXT_conf_nid(nullptr, &context, kind, value)));
  // Adds a copy, so the pointer above still frees its own; -1 puts it at the end.
  need(X509_add_ext(certificate, extension.get(), -1));
}

// Without an issuer it signs itself and is an authority.
Certificate certify(EVP_PKEY* key, const char* name, X509* issuer, EVP_PKEY* issuerKey) {
  Certificate certificate(need(X509_new()));
  // Versions count from zero, so 2 means X.509 v3, the one that can have extensions.
  X509_set_version(certificate.get(), 2);
  uint64_t serial;
  // Compared with 1, since RAND_bytes can also return -1, which need() alone would let pass.
  need(RAND_bytes(reinterpret_cast<unsigned char*>(&serial), sizeof serial) == 1);
  // The shift clears the top bit and keeps the number below 2^63.
  ASN1_INTEGER_set_uint64(X509_get_serialNumber(certificate.get()), serial >> 1);
  // Whatever the clock says: the second date means that it never ends.
  ASN1_TIME_set_string_X509(X509_getm_notBefore(certificate.get()), "19700101000000Z");
  ASN1_TIME_set_string_X509(X509_getm_notAfter(certificate.get()), "99991231235959Z");
  // Key and name are set before what follows: the key identifier is a hash of the key, and a
  // certificate that signs itself copies the issuer's name from its own subject.
  X509_set_pubkey(certificate.get(), key);
  X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate.get()), "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
  X509* signer = issuer ? issuer : certificate.get();
  X509_set_issuer_name(certificate.get(), X509_get_subject_name(signer));
  extend(certificate.get(), signer, NID_basic_constraints, issuer ? "critical,CA:FALSE" : "critical,CA:TRUE");
  // Has to come before the authority's identifier, because an authority is its own issuer and
  // "keyid" is then read from this very certificate.
  extend(certificate.get(), signer, NID_subject_key_identifier, "hash");
  extend(certificate.get(), signer, NID_authority_key_identifier, "keyid");
  // Clients compare the host they connect to with these names. An authority gets the right to sign
  // certificates instead.
  if (issuer)
    extend(certificate.get(), signer, NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1");
  else
    extend(certificate.get(), signer, NID_key_usage, "critical,keyCertSign,cRLSign");
  // Last, as the signature covers everything set above.
  need(X509_sign(certificate.get(), issuerKey, EVP_sha256()));
  return certificate;
}

Key newKey() { return Key(need(EVP_EC_gen("P-256"))); }

std::string text(BIO* bytes) {
  char* data = nullptr;
  // The data still belongs to the BIO, so it is copied out, and by its size, as a PKCS#12
  // container can have zero bytes inside.
  auto size = BIO_get_mem_data(bytes, &data);
  return {data, static_cast<size_t>(size)};
}

std::string pem(EVP_PKEY* key) {
  Bytes bytes(need(BIO_new(BIO_s_mem())));
  need(PEM_write_bio_PrivateKey(bytes.get(), key, nullptr, nullptr, 0, nullptr, nullptr));
  return text(bytes.get());
}
std::string pem(X509* certificate) {
  Bytes bytes(need(BIO_new(BIO_s_mem())));
  need(PEM_write_bio_X509(bytes.get(), certificate));
  return text(bytes.get());
}

Bytes open(const std::string& path) {
  // A missing file becomes an empty BIO, in which the PEM readers find nothing and return null.
  const auto content = Files::readIfThere(path).value_or("");
  Bytes bytes(need(BIO_new(BIO_s_mem())));
  BIO_write(bytes.get(), content.data(), static_cast<int>(content.size()));
  return bytes;
}
// None when the file is missing or damaged.
Key keyIn(const std::string& path) {
  return Key(PEM_read_bio_PrivateKey(open(path).get(), nullptr, nullptr, nullptr));
}
Certificate certificateIn(const std::string& path) {
  return Certificate(PEM_read_bio_X509(open(path).get(), nullptr, nullptr, nullptr));
}

std::string authorityKeyFile(const std::string& authorityFile) { return authorityFile + ".key"; }

// Former versions made certificates that hold for some years.
bool holdsNow(const X509* certificate) {
  // A null first argument means the usual check against the present time; 0 says that it lies
  // between the two dates.
  return X509_cmp_timeframe(nullptr, X509_get0_notBefore(certificate), X509_get0_notAfter(certificate)) == 0;
}

// Clients connect only when all of it belongs together.
bool isWhole(const Authority& files) {
  const auto authority = certificateIn(files.authorityFile), own = certificateIn(files.certificateFile);
  const auto authorityKey = keyIn(authorityKeyFile(files.authorityFile)), key = keyIn(files.keyFile);
  // The pointers are tested first, because the checks behind them need all four.
  const bool whole = authority && own && authorityKey && key &&
                     X509_check_private_key(authority.get(), authorityKey.get()) == 1 &&
                     X509_check_private_key(own.get(), key.get()) == 1 &&
                     X509_verify(own.get(), authorityKey.get()) == 1 && holdsNow(authority.get()) &&
                     holdsNow(own.get());
  // Failed attempts leave entries in OpenSSL's queue, and need() reports the oldest one; left
  // there, they would be named as the cause of a later error.
  ERR_clear_error();
  return whole;
}

}  // namespace

Authority::Authority(const std::string& folder)
    : authorityFile(folder + "/authority.pem"),
      certificateFile(folder + "/server.pem"),
      keyFile(folder + "/server.key") {
  if (isWhole(*this)) return;
  // A new authority has a new key, so clients that trust the former one have to be given the new
  // file.
  auto authorityKey = newKey(), key = newKey();
  auto authority = certify(authorityKey.get(), "Velmora local authority", nullptr, authorityKey.get());
  auto certificate = certify(key.get(), "localhost", authority.get(), authorityKey.get());
  // If writing stops halfway, the new key doesn't fit the authority's certificate, which is
  // written last, so isWhole() fails at the next start and everything is made again.
  Files::write(authorityKeyFile(authorityFile), pem(authorityKey.get()), Files::Access::Private);
  Files::write(keyFile, pem(key.get()), Files::Access::Private);
  Files::write(certificateFile, pem(certificate.get()));
  Files::write(authorityFile, pem(authority.get()));
}

std::string Authority::clientContainer(const std::string& password) const {
  const auto authority = certificateIn(authorityFile);
  const auto authorityKey = keyIn(authorityKeyFile(authorityFile));
  // Made for this container alone and stored nowhere else; two calls give two different keys.
  auto key = newKey();
  auto certificate = certify(key.get(), "Velmora client", authority.get(), authorityKey.get());
  // The container doesn't include the authority's certificate. The zeros leave the ciphers and
  // iteration counts to the library's defaults.
  std::unique_ptr<PKCS12, With<PKCS12_free>> container(need(PKCS12_create(
      password.c_str(), "Velmora client", key.get(), certificate.get(), nullptr, 0, 0, 0, 0, 0)));
  Bytes bytes(need(BIO_new(BIO_s_mem())));
  need(i2d_PKCS12_bio(bytes.get(), container.get()));
  return text(bytes.get());
}

}  // namespace velmora::server
