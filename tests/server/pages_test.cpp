#include <gtest/gtest.h>
#include <httplib.h>

#include "core/settings.h"
#include "support/local_server.h"

using namespace velmora;

TEST(Pages, AreThereWhereTheSettingsSay) {
  LocalServer server;
  Settings::load(server.settings());
  httplib::SSLClient client("localhost", std::stoi(Settings::text("server.mena").substr(18)));
  client.set_ca_cert_path(Settings::text("tls.authorityFile"));
  for (auto link :
       {"privacyArabic", "privacyPersian", "privacyEnglish", "faqInternational", "faqRegional", "blog",
        "community", "start", "telegram", "instagram", "facebook", "twitter", "storeInternational"}) {
    const auto page = client.Get(Settings::link(link).substr(Settings::text("server.mena").size()));
    ASSERT_TRUE(page) << link;
    EXPECT_EQ(page->status, 200) << link;
    EXPECT_NE(page->body.find("<section lang=\"ar\""), std::string::npos) << link;
  }
  const auto form =
      client.Post("/api/v1/player/login", httplib::MultipartFormDataItems{{"username", "Amal"}});
  ASSERT_TRUE(form);
  EXPECT_EQ(form->status, 415) << "requests are no such forms";
}
