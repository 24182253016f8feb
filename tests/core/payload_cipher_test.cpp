/*
 * Holds the payload cipher to the format it shares with the server: the body in Base64, a colon
 * and the initialisation text, all in Base64 again. Fixed tokens are checked in both directions,
 * tokenWith builds those that XorTransform wouldn't send, and random input shows that CipherError
 * is the one way to fail. Base64 has its own test at the end.
 */
#include "core/cipher/payload_cipher.h"

#include <gtest/gtest.h>

#include "core/cipher/base64.h"
#include "random_numbers.h"

using namespace velmora;

namespace {

const PayloadCipher cipher({"ABCDEFGHIJ", "KLMNOPQRST", "abcdef"});

// What a server would send whose initialisation text is another one.
std::string tokenWith(std::string_view ivText, std::string_view text, std::string_view id) {
  // With the flag set and a ready key, XorTransform gives the bare body, which is then wrapped by
  // hand with the chosen initialisation text.
  auto body = cipher.XorTransform(text, {}, true, cipher.DeriveKey(id, ivText));
  return PayloadCipher::ToBase64(PayloadCipher::ToBase64(body) + ":" + std::string(ivText));
}

}  // namespace

TEST(PayloadCipher, SpeaksTheServersFormat) {
  // The id goes into the key, so "Android" has another token for 42 than for -1. An empty text and
  // an empty id are valid too.
  struct {
    const char *text, *id, *token;
  } cases[] = {
      {"Android", "42", "SlZoVkUxb0tCdz09OmFiY2RlZg=="},
      {"Android", "-1", "SlZoU1ExcFFCdz09OmFiY2RlZg=="},
      {"123", "", "VXdNSDphYmNkZWY="},
      {"3", "123", "VVE9PTphYmNkZWY="},
      {"2YbYudmF", "123", "VUR0VFBFWlJEM0U9OmFiY2RlZg=="},
      {"", "42", "OmFiY2RlZg=="},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(cipher.XorTransform(c.text, c.id), c.token) << c.text;
    EXPECT_EQ(cipher.Decrypt(c.token, c.id), c.text) << c.text;
  }
}

TEST(PayloadCipher, CarriesEveryScript) {
  for (std::string text : {"ما هي عاصمة الأردن؟", "پایتخت ایران", "a😀b", "line\nbreak"})
    EXPECT_EQ(cipher.Decrypt(cipher.XorTransform(text, "7"), "7"), text);
}

// Zeros go only from the front, and the last character stays: "000" is read as "0", and "500"
// keeps its zeros.
TEST(PayloadCipher, DropsLeadingZeros) {
  for (auto [sent, read] : {std::pair{"05", "5"}, {"000", "0"}, {"0", "0"}, {"500", "500"}})
    EXPECT_EQ(cipher.Decrypt(tokenWith("xyz", sent, "42"), "42"), read);
}

TEST(PayloadCipher, TakesTheInitialisationTextFromTheToken) {
  // The Base64 alphabet has no colon, so the first one ends the body and later ones belong to the
  // initialisation text.
  EXPECT_EQ(cipher.Decrypt(tokenWith("a:b", "hello", "9"), "9"), "hello");
  EXPECT_EQ(cipher.Decrypt(tokenWith("", "hello", "9"), "9"), "hello");
}

TEST(PayloadCipher, OwnPartsNeedTheSameParts) {
  auto token = cipher.XorTransform("coins", "9", false, {}, "0123456789abcdef", "fedcba9876543210");
  EXPECT_NE(cipher.Decrypt(token, "9"), "coins");
  EXPECT_EQ(PayloadCipher({"0123456789abcdef", "fedcba9876543210", "abcdef"}).Decrypt(token, "9"), "coins");
}

TEST(PayloadCipher, CountsACharacterOutsideAsciiAsOneQuestionMark) {
  EXPECT_EQ(PayloadCipher::Md5Hex("aس😀b"), PayloadCipher::Md5Hex("a??b"));
  EXPECT_EQ(PayloadCipher::Md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
}

TEST(PayloadCipher, RefusesWhatIsNoToken) {
  for (std::string token : {"", "plain text", "YWJj", "Kio6YWJj", "OmFiY2RlZg="})
    EXPECT_THROW(cipher.Decrypt(token, "1"), CipherError) << token;
  // The flag needs a ready key, as tokenWith passes one; without it the call is refused.
  EXPECT_THROW(cipher.XorTransform("text", "1", true), CipherError);
}

TEST(PayloadCipher, NoInputBringsItDown) {
  std::mt19937 random = randomNumbers();
  auto any = [&](size_t longest) {
    std::string bytes(random() % longest, 0);
    for (char& c : bytes) c = static_cast<char>(random());
    return bytes;
  };
  int opened = 0;
  for (int i = 0; i < 50'000; ++i) {
    // Half of the tokens are noise and half are properly wrapped, so that some get past the outer
    // checks; a third of all then have one byte overwritten.
    auto token = random() % 2 ? any(60) : Base64::encode(Base64::encode(any(40)) + ":" + any(8));
    if (random() % 3 == 0 && !token.empty()) token[random() % token.size()] = static_cast<char>(random());
    try {
      cipher.Decrypt(token, any(5));
      ++opened;
    } catch (const CipherError&) {
    }
  }
  // Without a token that opens, the loop would have tried nothing but refusals.
  EXPECT_GT(opened, 0);
}

TEST(Base64, KnowsWhatIsWellFormed) {
  for (auto [bytes, text] :
       {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}}) {
    EXPECT_EQ(Base64::encode(bytes), text);
    EXPECT_EQ(Base64::decode(text), bytes);
  }
  // White space is skipped everywhere, even between the padding signs.
  EXPECT_EQ(Base64::decode(" Zm\r\n9v\tYg = ="), "foob");
  for (auto wrong : {"Z", "Zg", "Zg=", "Zg===", "Zm9v=", "Zm9v====", "Zg==Zg==", "Zm-v", "="})
    EXPECT_FALSE(Base64::decode(wrong)) << wrong;
}
