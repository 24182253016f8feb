#pragma once

using CURL = void;
struct mosquitto;

// The one check of server certificates, for requests and the real-time channel alike: the chain leads to an
// authority of the system or to the one that the settings name, and the certificate was made for the host
// that was asked for. Nothing can switch it off.
namespace velmora::CertificateCallback {

void install(CURL* connection);
void install(mosquitto* connection);

}  // namespace velmora::CertificateCallback
