/*
 * Answers requests about accounts: handlers take a Call, work on the stored Player and return
 * Json, or throw a Refusal. accountRoutes ties paths to them. Registration and both ways of
 * logging in end in signIn, which starts a session and hands out its tokens. ownerOf later decides
 * whether a session still counts, by the password count that it carries. Wrong passwords and codes
 * are charged in guess and texts in sendCode, both to world.guesses but under names that begin
 * differently.
 */
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>

#include "core/account_rules.h"
#include "core/cipher/random_text.h"
#include "core/text/text.h"
#include "server/accounts/contacts.h"
#include "server/accounts/passwords.h"
#include "server/accounts/phone_codes.h"
#include "server/call.h"
#include "server/chance.h"
#include "server/client_config.h"
#include "server/net/hearing.h"
#include "server/net/signature.h"
#include "server/players/player_data.h"
#include "server/repetition.h"
#include "server/shop/avatars.h"

// Registration, signing in, tokens and what players change about their accounts.
namespace velmora::server {

namespace {

constexpr std::string_view kDigits = "0123456789";
constexpr std::string_view kReadable = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";  // without look-alikes
constexpr int kRecoverySeconds = 3600, kRecoveryPause = 60;

// Draws until no player has the text in that column. Nothing is reserved, so the player has to be
// added before the next draw. `length` leaves out the prefix: "Player" and 6 give twelve signs.
std::string unused(World& world, const char* column, const std::string& prefix, int length,
                   std::string_view alphabet) {
  std::string text;
  do text = prefix + randomText(length, alphabet);
  while (world.findPlayer(column, text));
  return text;
}

// A call without a UDID leaves no row, so guesser can't take an empty device for a known one.
// Signing in again on the same device changes nothing.
void knowDevice(Call& call, const Player& player) {
  if (auto device = call.text("UDID"); !device.empty())
    call.world.run("INSERT OR IGNORE INTO devices VALUES (?, ?)", {player.id, device});
}

Json signIn(Call& call, const Player& player) {
  knowDevice(call, player);
  // Both tokens below are made from this session, so it has to be in place before them.
  call.session = Tokens::newSession(player);
  call.me().edition = call.edition;
  return playerData(call)
      .set("access_token", call.world.tokens.access(call.session))
      .set("refresh_token", call.world.tokens.refresh(call.session));
}

Json registerFast(Call& call) {
  Player player{.edition = call.edition};
  player.name = unused(call.world, "name", "Player", 6, kDigits);
  player.invitationCode = unused(call.world, "invitation_code", "", 6, kReadable);
  player.avatar = freeLook();
  player.hearts = kMaxHearts;
  player.heartsAt = player.seenAt = now();
  // Tokens carry this count and ownerOf compares it. As it doesn't simply start at 0, a token of
  // somebody who had the same id before is unlikely to fit.
  player.passwordChanges = chance(1'000'000'000);
  // The stored player is used from here on, since the local one was given no id and the session
  // needs it.
  const auto& added = call.world.add(player);
  tellBroker(call.world, added.id);  // somebody else may still be connected with this id
  return signIn(call, added);
}

// A player without a password has an empty hash, which no text fits. The slow work hands back
// text, so yes and no travel as "yes" and "". Its key holds hash and guess, so it changes with
// either.
bool isPassword(Call& call, const std::string& text, const std::string& hash) {
  if (hash.empty()) return false;
  return !call.slowly(hash + text, [=] { return server::isPassword(text, hash) ? "yes" : ""; }).empty();
}

// The one that a recovery mail brings.
bool isPassing(Call& call, const std::string& text, const Player& player) {
  return player.passingPasswordUntil > now() && isPassword(call, text, player.passingPassword);
}

// Refuses a guess that is wrong or comes too soon.
void guess(Call& call, const std::string& whose, const Refusal& wrong, const std::function<bool()>& isRight) {
  auto& guesses = call.world.guesses;
  // The pace is looked at before the guess, so while it is used up even a right guess is refused.
  // Right guesses cost nothing.
  if (!guesses.allowed(whose)) throw Refusal(phrases::kTooManyGuesses, wrong.code);
  if (isRight()) return;
  guesses.wrong(whose);
  throw wrong;
}

// Strangers share one pace for each account, however many they are. A device on which its player has signed
// in before has its own, so that they can't keep the player out.
std::string guesser(Call& call, const Player& player) {
  auto device = call.text("UDID");
  bool known =
      !call.world.row("SELECT 1 FROM devices WHERE player = ? AND device = ?", {player.id, device}).isNull();
  // For player 7 this is "login 7" on a strange device, shared by all of those, and "login 7 abc"
  // on the known device abc.
  return "login " + std::to_string(player.id) + (known ? " " + device : "");
}

// By name or address. Names that an earlier version has let through may hold signs that nobody sees.
Player* accountOf(Call& call, const char* field) {
  // The order decides: the name as it was sent, then as call.text gives it, then the address. The
  // first player found is taken.
  const auto name = trimmed(call.text(field));
  for (const auto& [column, text] :
       {std::pair("name", trimmed(call.form[field].toText(""))), {"name", name}, {"email", name}})
    if (auto* player = call.world.findPlayer(column, text)) return player;
  return nullptr;
}

Json login(Call& call) {
  auto password = call.password("password");
  // With a phone number the password field holds the code from the text message. A number that
  // plainPhone turns down comes back empty, and the user name is used instead.
  if (auto phone = plainPhone(call.text("phone_number")); !phone.empty()) {
    auto* player = call.world.findPlayer("phone", phone);
    if (!player) throw Refusal(phrases::kWrongCode);
    // The purpose has to read just as sendCode puts it together for sendLoginCode: "login", a
    // blank and the plain number.
    guess(call, guesser(call, *player), Refusal(phrases::kWrongCode),
          [&] { return call.world.codes.redeem("login " + phone, password, call.text("UDID")); });
    return signIn(call, *player);
  }
  auto* player = accountOf(call, "username");
  if (!player) throw Refusal(phrases::kWrongPassword);
  // No guess finds a passing password, so that it leads in whatever strangers do.
  if (!isPassing(call, password, *player))
    guess(call, guesser(call, *player), Refusal(phrases::kWrongPassword),
          [&] { return isPassword(call, password, player->password); });
  return signIn(call, *player);
}

Json refresh(Call& call) {
  auto session = call.world.tokens.readRefresh(call.text("refresh_token"));
  // readRefresh also gives back sessions whose time is over, so `endsAt` is weighed here, where it
  // is known whether the player has a password.
  const auto* player = session ? ownerOf(call.world, *session) : nullptr;
  // Whoever has no password could never sign in again.
  if (!player || (session->endsAt <= now() && !player->password.empty()))
    throw Refusal(phrases::kSignInAgain);
  // The session that changed the password still carries the old count and gets through ownerOf by
  // its id. With the new count in its tokens it goes on even after another session becomes
  // `changedBy`.
  session->password = player->passwordChanges;
  knowDevice(call, *player);
  call.top.set("access_token", call.world.tokens.access(*session))
      .set("refresh_token", call.world.tokens.refresh(*session));
  return {};
}

// `pace` names whose texts are slowed down when they get many.
void sendCode(Call& call, const std::string& purpose, const std::string& phone, const std::string& pace) {
  static constexpr Phrase kText{"رمزك هو ", "کد شما: ", "Your code is "};
  static constexpr Phrase kMany{
      "أرسلنا عدة رسائل إلى هذا الرقم. انتظر قليلا ثم حاول مرة أخرى.",
      "چند پیامک به این شماره فرستادیم. کمی صبر کنید و دوباره امتحان کنید.",
      "We've sent several messages to this number. Please wait a little and try again."};
  auto& guesses = call.world.guesses;
  // Texts are paced like wrong guesses: five at once book 5 x 20 = 100 seconds, more than the 80
  // allowed, so the sixth waits some 20 seconds. Over a longer time the slower pace takes over.
  if (!guesses.allowed("text " + pace)) throw Refusal(kMany);
  // Charged before the text is written, so asking costs the same whatever becomes of the message.
  guesses.wrong("text " + pace);
  call.world.outbox.write(phone, kText.in(call.edition) + call.world.codes.issue(purpose + " " + phone));
}

Json sendLoginCode(Call& call) {
  auto phone = plainPhone(call.text("phone_number"));
  if (phone.empty()) throw Refusal(phrases::kPhoneRules);
  const auto* player = call.world.findPlayer("phone", phone);
  if (!player) throw Refusal(phrases::kUnknownPhone);
  // The pace is that of logging in: a known device has its own, strangers share one.
  sendCode(call, "login", phone, guesser(call, *player));
  return {};
}

Json recover(Call& call) {
  static constexpr Phrase kText{
      "كلمة مرور مؤقتة لمدة ساعة. سجل الدخول بها ثم اختر كلمة مرور جديدة في الإعدادات: ",
      "رمز عبور موقت، معتبر برای یک ساعت. با آن وارد شوید و در تنظیمات رمز جدیدی بگذارید: ",
      "A temporary password, valid for one hour. Log in with it and choose a new one in the settings: "};
  auto* player = accountOf(call, "username_or_email");
  if (!player || player->email.empty()) throw Refusal(phrases::kUnknownAccount);
  // Whoever asks in somebody else's name mustn't spoil the letter that has just gone out.
  const bool justSent = player->passingPasswordUntil > now() + kRecoverySeconds - kRecoveryPause;
  // A letter sent at 1000 holds until 4600. At 1059 that is more than 1059 + 3540, so nothing new
  // goes out; at 1060 it no longer is. changePassword clears the hash but leaves the time, so the
  // hash is looked at too, and a new letter can follow at once.
  if (justSent && !player->passingPassword.empty()) return {};
  // The slow work returns one text, so password and hash come back joined by a blank. Neither has
  // a blank inside, and the first one parts them.
  auto passing = call.slowly("passing password", [] {
    auto text = randomText(10, kReadable);
    return text + " " + hashPassword(text);
  });
  // The hash is all that the player keeps; the readable half goes into the letter.
  player->passingPassword = passing.substr(passing.find(' ') + 1);
  player->passingPasswordUntil = now() + kRecoverySeconds;
  call.world.outbox.write(player->email, kText.in(player->edition) + passing.substr(0, passing.find(' ')));
  return {};
}

// How many letters it has; -1 when one of them can't be typed, such as a line break.
int length(const std::string& text) {
  int letters = 0;
  for (int32_t i = 0, size = static_cast<int32_t>(text.size()); i < size; ++letters) {
    UChar32 c;
    U8_NEXT(text.data(), i, size, c);
    constexpr UChar32 kHalfSpace = 0x200C;  // Persian words have it inside
    // U8_NEXT makes `c` negative for bytes that aren't UTF-8. u_iscntrl also covers invisible
    // format signs, which is why the half space is let through by name. Letters are counted, not
    // bytes: "a b" gives 3, and a tab anywhere gives -1.
    if (c < 0 || (c != kHalfSpace && u_iscntrl(c)) || (c != ' ' && u_isUWhiteSpace(c))) return -1;
  }
  return letters;
}

// Half spaces don't help a name to reach the least length but count towards the greatest. A name
// with signs that can't be typed has length -1 and fails the first check, as the second would let
// it pass.
bool isName(const std::string& name) {
  return length(withoutHalfSpaces(name)) >= kShortestName && length(name) <= kLongestName &&
         name.find(' ') == std::string::npos;
}

bool isEmail(const std::string& text) {
  auto at = text.find('@');
  return at != std::string::npos && at > 0 && text.find('.', at) != std::string::npos && text.size() <= 254 &&
         std::all_of(text.begin(), text.end(), [](unsigned char c) { return c > ' '; });
}

void checkFree(Call& call, const char* column, const std::string& value, const Phrase& taken) {
  auto* owner = call.world.findPlayer(column, value);
  // A value that the player already has counts as free, so a request sent twice isn't refused.
  if (owner && owner->id != call.me().id) throw Refusal(taken);
}

void changePassword(Call& call, Player& me) {
  auto fresh = call.password("new_password");
  // This also refuses a password with signs that can't be typed, as its length is -1.
  if (length(fresh) < kShortestPassword) throw Refusal(phrases::kPasswordRules);
  if (fresh != call.password("confirm_new_password")) throw Refusal(phrases::kPasswordsDiffer);
  bool repeated = false;  // since the reply was lost
  if (!me.password.empty())
    guess(call, "change " + std::to_string(me.id), Refusal(phrases::kWrongCurrent), [&] {
      // If the new password already fits the kept hash, an earlier request has done the work. It
      // then succeeds without raising the count, which would end other sessions once more.
      repeated = isPassword(call, fresh, me.password);
      const auto current = call.password("current_password");
      return repeated || isPassword(call, current, me.password) || isPassing(call, current, me);
    });
  if (repeated) return;
  // Hashing comes before any of these fields change, so a failure in it leaves the old password in
  // force.
  me.password = call.slowly("new password", [=] { return hashPassword(fresh); });
  me.passingPassword.clear();
  // The raised count ends the player's other sessions in ownerOf, and `changedBy` keeps this one
  // going with its old count.
  ++me.passwordChanges;
  me.changedBy = call.session.id;
  tellBroker(call.world, me.id);
}

// A guest chooses a name and a password at once and is no guest from then on; everybody else changes one
// thing at a time.
Json editProfile(Call& call) {
  static constexpr Phrase kConfirmed{"هذا البريد مؤكد من قبل.", "این ایمیل از قبل تأیید شده است.",
                                     "This address is confirmed already."};
  auto& me = call.me();
  auto name = trimmed(call.text("username")), email = trimmed(call.text("email"));
  // Judged by the raw text: a name made of invisible signs alone is then refused by isName instead
  // of being passed over as not given.
  const bool isNamed = !call.form["username"].toText("").empty();  // perhaps with signs that nobody sees
  if (isNamed && name != me.name) {
    if (!isName(name)) throw Refusal(phrases::kNameRules);
    if (me.nameChanged) throw Refusal(phrases::kNameOnce);
    // Either signs in, so nobody may be called as another one's address reads.
    for (auto column : {"name", "email"}) checkFree(call, column, name, phrases::kNameTaken);
    me.name = name;
    // A guest's choice doesn't use up the one change. This must read `guest` before it is cleared
    // further down.
    me.nameChanged = !me.guest;
  }
  if (!email.empty()) {
    if (!isEmail(email)) throw Refusal(phrases::kEmailRules);
    for (auto column : {"name", "email"}) checkFree(call, column, email, phrases::kEmailTaken);
    // Sending the same address again keeps its confirmation; any other has to be confirmed anew.
    if (email != me.email) me.emailConfirmed = false;
    me.email = email;
  }
  if (!call.password("new_password").empty()) changePassword(call, me);
  // It is the password that ends being a guest; a name alone doesn't.
  if (!me.password.empty()) me.guest = false;
  // An address that is still unconfirmed gets another letter each time it is sent.
  if (!email.empty() && me.emailConfirmed)
    call.top.set("message", kConfirmed.in(call.edition));
  else if (!email.empty())
    writeConfirmationLetter(call.world, me);
  return {};
}

Json givePhone(Call& call) {
  auto phone = plainPhone(call.text("phone_number"));
  if (phone.empty()) throw Refusal(phrases::kPhoneRules);
  checkFree(call, "phone", phone, phrases::kPhoneTaken);
  // The player's id is part of the purpose, so a code works just for the player who asked for it.
  // The pace goes by number, whoever asks.
  sendCode(call, "own " + std::to_string(call.me().id), phone, phone);
  return {};
}

Json confirmPhone(Call& call) {
  auto& me = call.me();
  auto phone = plainPhone(call.text("phone_number"));
  const auto request = "phone " + phone + " " + call.text("otp");
  // A repeated request is told its first reward again. Worked out anew it would be 0, as the phone
  // is set by then. The coins are those of now.
  if (auto before = ledTo(call, request); !before.isNull()) return before.set("new_coin", me.coins);
  guess(call, "own " + phone, Refusal(phrases::kWrongCode, 400), [&] {
    return call.world.codes.redeem("own " + std::to_string(me.id) + " " + phone, call.text("otp"),
                                   call.text("UDID"));
  });
  // Looked at again, since somebody else may have confirmed the number after the code went out.
  checkFree(call, "phone", phone, phrases::kPhoneTaken);
  // Has to be read before the phone is set. Changing to another number later brings no coins.
  const bool first = me.phone.empty();
  me.phone = phone;
  const int reward = first ? rewardContact(call.world, me, "phone", phone, kPhoneReward) : 0;
  auto told = Json::object({{"rewards", Json::object({{"value", reward}})}});
  // Kept without `new_coin`, which a repeated request fills in for itself.
  keep(call, request, told);
  return told.set("new_coin", me.coins);
}

}  // namespace

// Null when the player is gone, or when isCurrent turns down the session's count and it isn't the
// session that changed the password last.
Player* ownerOf(World& world, const Session& session) {
  auto* player = world.findPlayer(session.player);
  const bool goesOn =
      player && (isCurrent(session.password, player->passwordChanges) || session.id == player->changedBy);
  return goesOn ? player : nullptr;
}

std::vector<Route> accountRoutes() {
  // `true` stands with handlers that find or make their player from what the call brings.
  // editProfile, givePhone and confirmPhone rely on call.me() instead.
  return {{"/player/register/fast", registerFast, true},  {"/player/login", login, true},
          {"/player/token/refresh", refresh, true},       {"/auth/generate_otp", sendLoginCode, true},
          {"/player/password/forgot", recover, true},     {"/player/load", playerData},
          {"/player/profile/edit", editProfile},          {"/users/*/phone_number", givePhone},
          {"/users/*/phone_number/verify", confirmPhone}, {"/player/email/confirm", confirmEmail, true}};
}

}  // namespace velmora::server
