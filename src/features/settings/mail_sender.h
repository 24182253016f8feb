#pragma once
#include <string>

#include "engine/component.h"

namespace velmora {

// Opens a mail to the support whose subject tells who writes it, and from which version.
class Mailsender : public Component {
 public:
  void SendEmail(const std::string& subjectKey);

  void created() override;
  static void describe(Describe& t);

 private:
  std::string subjectSuffix_;
};

}  // namespace velmora
