#pragma once
#include <openssl/x509.h>

#include <string>

#include "core/settings.h"

namespace velmora {

// Whom every connection to a server trusts: the system's authorities, and the one of the settings if there is
// any. The connections check the chain up to them and the host's name, without exception.
struct CertificateAuthorities {
  std::string file = Settings::text("tls.authorityFile");  // PEM; empty for none
  std::string folder = X509_get_default_cert_dir();
};

}  // namespace velmora
