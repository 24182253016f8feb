#pragma once
#include <string>

namespace velmora::server {

// A certificate authority of this installation's own, made at the first start and kept in its folder, with a
// certificate for "localhost" that server and broker show.
struct Authority {
  explicit Authority(const std::string& folder);

  std::string authorityFile;    // what clients have to trust
  std::string certificateFile;  // with its key in the next one
  std::string keyFile;

  // A certificate for clients, signed by the same authority: a PKCS#12 container.
  std::string clientContainer(const std::string& password) const;
};

}  // namespace velmora::server
