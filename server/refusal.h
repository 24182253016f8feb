/*
 * Carries a message to the player out of whatever depth a request has reached: code throws a
 * `Refusal` with one of the phrases below, as `pay` does with `kTooFewCoins`. Each phrase gives
 * its text in Arabic, Persian and English, in this order. All three are plain strings, so the
 * compiler wouldn't notice two of them swapped. The phrases are inline constants, so the files
 * that include them share one object for each.
 */
#pragma once
#include <exception>

#include "server/edition.h"

namespace velmora::server {

// Ends a request: the player reads the message, and nothing of what the request had done so far stays.
struct Refusal : std::exception {
  // Explicit, so that a phrase doesn't turn into a refusal unasked. The phrase is copied into the
  // exception, which therefore doesn't depend on the caller's object.
  explicit Refusal(const Phrase& message, int code = 0) : message(message), code(code) {}
  // The English text, for code that knows nothing but `std::exception`. The player's language has
  // to be picked from `message`.
  const char* what() const noexcept override { return message.en; }
  Phrase message;
  int code;  // by which the client tells it from others; 0: none
};

namespace phrases {
// Blames the server and not the player's input, and asks for another try.
inline constexpr Phrase kServerTrouble{
    "حدث خطأ في الخادم. حاول مرة أخرى.",
    "سرور با مشکلی روبه‌رو شد. دوباره تلاش کنید.",
    "Something went wrong on the server. Please try again."};
// Unlike the trouble above, it doesn't invite another try at once.
inline constexpr Phrase kUnknownRequest{"هذا غير متاح حاليا.", "این بخش فعلا در دسترس نیست.",
                                        "This isn't available right now."};
inline constexpr Phrase kSignInAgain{"سجل الدخول مرة أخرى.", "دوباره وارد شوید.", "Please log in again."};

inline constexpr Phrase kNoSuchPlayer{"لم نعثر على هذا اللاعب.", "این بازیکن پیدا نشد.",
                                      "This player can't be found."};
// Names both username and password, so the reply doesn't tell which of the two was wrong.
inline constexpr Phrase kWrongPassword{"اسم المستخدم أو كلمة المرور غير صحيحة.",
                                       "نام کاربری یا رمز عبور درست نیست.",
                                       "The username or password is wrong."};
// The Persian text is made of two literals that the compiler joins. The space before the break is
// part of the text; without it two words would run together.
inline constexpr Phrase kTooManyGuesses{
    "محاولات خاطئة كثيرة. انتظر قليلا ثم حاول مرة أخرى.",
    "تلاش‌های نادرست زیاد بود. کمی صبر کنید و دوباره امتحان "
    "کنید.",
    "Too many wrong attempts. Please wait a little and try again."};
// Fits a wrong code and an expired one alike, without telling which it was.
inline constexpr Phrase kWrongCode{"الرمز غير صحيح أو انتهت صلاحيته.",
                                   "کد درست نیست یا مهلت آن تمام شده است.",
                                   "This code is wrong or has expired."};
inline constexpr Phrase kUnknownPhone{"لا يوجد حساب بهذا الرقم.", "هیچ حسابی با این شماره وجود ندارد.",
                                      "No account has this phone number."};
// Covers two cases: no account of this name, and an account that has no e-mail address.
inline constexpr Phrase kUnknownAccount{"لا يوجد حساب بهذا الاسم له بريد إلكتروني.",
                                        "حسابی با این نام که ایمیل داشته باشد پیدا نشد.",
                                        "We found no account of this name with an e-mail address."};
// The limits 3 and 16 are written out in each language and tied to no constant here. Whoever
// changes the rule has to change all three texts.
inline constexpr Phrase kNameRules{"يتكون اسم المستخدم من 3 إلى 16 حرفا دون فراغات.",
                                   "نام کاربری باید 3 تا 16 حرف و بدون فاصله باشد.",
                                   "A username has 3 to 16 characters and no spaces."};
inline constexpr Phrase kNameTaken{"هذا الاسم مستخدم. اختر اسما آخر.",
                                   "این نام گرفته شده است. نام دیگری انتخاب کنید.",
                                   "This name is taken. Please choose another one."};
inline constexpr Phrase kNameOnce{
    "يمكن تغيير اسم المستخدم مرة واحدة فقط.",
    "نام کاربری را فقط یک بار می‌توان تغییر داد.",
    "The username can be changed only once."};
// The 6 stands in all three texts, as with the rules for names.
inline constexpr Phrase kPasswordRules{"تتكون كلمة المرور من 6 أحرف على الأقل.",
                                       "رمز عبور باید دست‌کم 6 حرف باشد.",
                                       "A password has at least 6 characters."};
// About two entries that should be equal; `kWrongCurrent` below is about the password that the
// account has now.
inline constexpr Phrase kPasswordsDiffer{"كلمتا المرور غير متطابقتين.", "دو رمز عبور یکسان نیستند.",
                                         "The two passwords differ."};
inline constexpr Phrase kWrongCurrent{"كلمة المرور الحالية غير صحيحة.", "رمز عبور فعلی درست نیست.",
                                      "The current password is wrong."};
// About the form of the address. One that is well formed but belongs to another account has
// `kEmailTaken`.
inline constexpr Phrase kEmailRules{"البريد الإلكتروني غير صحيح.", "نشانی ایمیل درست نیست.",
                                    "This e-mail address isn't valid."};
inline constexpr Phrase kEmailTaken{"هذا البريد الإلكتروني مسجل في حساب آخر.",
                                    "این ایمیل برای حساب دیگری ثبت شده است.",
                                    "This e-mail address belongs to another account."};
// The same split as for e-mail: this one is for the form of the number, `kPhoneTaken` for its
// owner.
inline constexpr Phrase kPhoneRules{"رقم الهاتف غير صحيح.", "شمارهٔ موبایل درست نیست.",
                                    "This phone number isn't valid."};
inline constexpr Phrase kPhoneTaken{"رقم الهاتف مسجل في حساب آخر.", "این شماره برای حساب دیگری ثبت شده است.",
                                    "This phone number belongs to another account."};

inline constexpr Phrase kNoSuchClan{"لم نعثر على هذه العشيرة.", "این گروه پیدا نشد.",
                                    "This clan can't be found."};
inline constexpr Phrase kNoSuchGame{"لم نعثر على هذه المباراة.", "این بازی پیدا نشد.",
                                    "This game can't be found."};
// For a game that exists but has ended, where `kNoSuchGame` is for one that can't be found.
inline constexpr Phrase kGameOver{"انتهت هذه المباراة.", "این بازی تمام شده است.", "This game is over."};
inline constexpr Phrase kNotYourTurn{"الدور على منافسك.", "نوبت حریف است.", "It's your opponent's turn."};
inline constexpr Phrase kOtherAnswers{"هذه الإجابات ليست لهذه الجولة.",
                                      "این پاسخ‌ها برای این دور نیست.",
                                      "These answers don't belong to this round."};
// About the number of unfinished games; `kAlreadyPlaying` is about a single one with the same
// opponent.
inline constexpr Phrase kGameLimit{"لديك مباريات كثيرة لم تنته بعد.",
                                   "بازی‌های ناتمام زیادی دارید.",
                                   "You have too many unfinished games."};
inline constexpr Phrase kAlreadyPlaying{"لديك مباراة لم تنته مع هذا اللاعب.",
                                        "با این بازیکن یک بازی ناتمام دارید.",
                                        "You have an unfinished game with this player."};
// Says that the invitation is closed, but not how that came about.
inline constexpr Phrase kInvitationGone{"لم تعد هذه الدعوة متاحة.", "این دعوت دیگر معتبر نیست.",
                                        "This invitation is no longer open."};
// Gives no reason, so the player learns just that requests don't get through.
inline constexpr Phrase kNotReachable{
    "لا يستقبل هذا اللاعب طلباتك.",
    "این بازیکن درخواست‌های شما را نمی‌پذیرد.",
    "This player doesn't accept requests from you."};
inline constexpr Phrase kYourself{"هذا أنت! اختر لاعبا آخر.", "این خودتان هستید! بازیکن دیگری انتخاب کنید.",
                                  "That's you! Please choose another player."};
inline constexpr Phrase kNoSuchCategory{"هذه الفئة غير متاحة.", "این موضوع در دسترس نیست.",
                                        "This category isn't available."};
inline constexpr Phrase kNoSuchQuestion{"لم نعثر على هذا السؤال.", "این سؤال پیدا نشد.",
                                        "This question can't be found."};
// Thrown by `pay` when the price is above what the player has; having exactly the price is enough.
inline constexpr Phrase kTooFewCoins{"ليس لديك عملات كافية.", "سکه کافی ندارید.",
                                     "You don't have enough coins."};
// Thrown by `acceptAdvert` when the check value fits neither the player's present experience nor
// the one before. Refreshing brings the client the present totals. In the Persian text each piece
// but the last ends in a space that the sentence needs.
inline constexpr Phrase kOutdated{
    "بياناتك ليست محدثة. حدث الشاشة الرئيسية ثم حاول مرة أخرى.",
    "اطلاعات شما به‌روز نیست. صفحهٔ اصلی را تازه کنید و "
    "دوباره "
    "تلاش "
    "کنید.",
    "Your game isn't up to date. Refresh the main screen and try again."};
inline constexpr Phrase kLevelTooLow{"مستواك لا يكفي لهذا بعد.", "سطح شما هنوز برای این کافی نیست.",
                                     "Your level isn't high enough for this yet."};
// Thrown by `needHeart`, and through it by `payHeart`, after the hearts that have grown back are
// counted. `takeHeart` doesn't throw it.
inline constexpr Phrase kNoHeart{"لم يبق لديك قلب. انتظر القلب التالي أو اشتر قلوبا من المتجر.",
                                 "قلب‌هایتان تمام شده. منتظر قلب بعدی بمانید یا از فروشگاه قلب "
                                 "بگیرید.",
                                 "You have no heart left. Wait for the next one or get some in the shop."};
// The wording fits a part that doesn't exist as well as one that this player can't have.
inline constexpr Phrase kNoSuchPart{"هذه القطعة غير متاحة لك.", "این مورد در دسترس شما نیست.",
                                    "This part isn't available to you."};
inline constexpr Phrase kAdTooSoon{"لا يوجد فيديو متاح الآن. حاول لاحقا.",
                                   "الان ویدیویی آماده نیست. بعدا دوباره سر بزنید.",
                                   "No video is ready yet. Please come back later."};
}  // namespace phrases

}  // namespace velmora::server
