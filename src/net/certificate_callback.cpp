/*
 * Sets up certificate checks on a libcurl handle or a mosquitto client, which has to happen before
 * it connects. Both overloads read the same setting for an extra authority.
 */
#include "net/certificate_callback.h"

#include <curl/curl.h>
#include <mosquitto.h>

#include "core/log.h"
#include "core/settings.h"

namespace velmora::CertificateCallback {

void install(CURL* connection) {
  // This is the lowest version accepted, not the only one.
  curl_easy_setopt(connection, CURLOPT_SSLVERSION, CURL_SSLVERSION_TLSv1_2);
  curl_easy_setopt(connection, CURLOPT_SSL_VERIFYPEER, 1L);
  // The value 2 compares the host name; without it, a valid certificate of some other host would
  // pass.
  curl_easy_setopt(connection, CURLOPT_SSL_VERIFYHOST, 2L);
  // It takes the place of the system's one file; the system's folder of authorities stays.
  auto authority = Settings::text("tls.authorityFile");
  if (!authority.empty()) curl_easy_setopt(connection, CURLOPT_CAINFO, authority.c_str());
}

void install(mosquitto* connection) {
  mosquitto_int_option(connection, MOSQ_OPT_TLS_USE_OS_CERTS, 1);
  auto authority = Settings::text("tls.authorityFile");
  if (!authority.empty() && mosquitto_tls_set(connection, authority.c_str(), nullptr, nullptr, nullptr,
                                              nullptr) != MOSQ_ERR_SUCCESS)
    Log::error("the authority file of the settings can't be read: " + authority);
  // The 1 demands a valid certificate from the broker; it is set even if the authority file failed
  // to load.
  mosquitto_tls_opts_set(connection, 1, "tlsv1.2", nullptr);
}

}  // namespace velmora::CertificateCallback
