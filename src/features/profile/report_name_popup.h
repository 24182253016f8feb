#pragma once
#include <functional>
#include <string>

#include "model/request.h"

// Asks whether a name is to be reported, sends the report and says what the server answers. `request` does
// the sending: it gets the id of whoever or whatever bears the name.
//
//   ReportNamePopup::OpenReportPopup(GetText("Report_Username"), GetText("Report_Username_Description"), id,
//                                    [](auto... report) { LocalPlayer::GetInstance().ReportUser(report...);
//                                    });
namespace velmora::ReportNamePopup {

using Request = std::function<void(int64_t id, Reply onSuccess, Reply onFailure)>;

void OpenReportPopup(const std::string& title, const std::string& text, int64_t reportingId,
                     const Request& request);

}  // namespace velmora::ReportNamePopup
