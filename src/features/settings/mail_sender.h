#pragma once
#include <string>

#include "engine/component.h"

namespace velmora {

// Opens a mail to the support whose subject tells who writes it, and from which version.
class Mailsender : public Component {
 public:
  void SendEmail(const std::string& subjectKey);

  static void describe(Describe& t);
};

}  // namespace velmora
