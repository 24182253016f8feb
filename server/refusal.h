#pragma once
#include <exception>

#include "server/edition.h"

namespace velmora::server {

// Ends a request: the player reads the message, and nothing of what the request had done so far stays.
struct Refusal : std::exception {
  explicit Refusal(const Phrase& message) : message(message) {}
  const char* what() const noexcept override { return message.en; }
  Phrase message;
};

namespace phrases {
inline constexpr Phrase kServerTrouble{
    "حدث خطأ في الخادم. حاول مرة أخرى.",
    "سرور با مشکلی روبه‌رو شد. دوباره تلاش کن.",
    "Something went wrong on the server. Please try again."};
inline constexpr Phrase kUnknownRequest{"هذا غير متاح حاليًا.", "این بخش فعلاً در دسترس نیست.",
                                        "This isn't available right now."};
inline constexpr Phrase kSignInAgain{"سجّل الدخول مرة أخرى.", "دوباره وارد شو.", "Please sign in again."};

inline constexpr Phrase kNoSuchPlayer{"لم نعثر على هذا اللاعب.", "این بازیکن پیدا نشد.",
                                      "This player can't be found."};
inline constexpr Phrase kWrongPassword{"اسم المستخدم أو كلمة المرور غير صحيحة.",
                                       "نام کاربری یا رمز عبور درست نیست.",
                                       "The user name or password is wrong."};
inline constexpr Phrase kWrongCode{"الرمز غير صحيح أو انتهت صلاحيته.",
                                   "کد درست نیست یا مهلت آن تمام شده است.",
                                   "This code is wrong or has expired."};
inline constexpr Phrase kUnknownPhone{"لا يوجد حساب بهذا الرقم.", "هیچ حسابی با این شماره وجود ندارد.",
                                      "No account has this phone number."};
inline constexpr Phrase kUnknownAccount{"لم نعثر على حساب له بريد إلكتروني بهذا الاسم.",
                                        "حسابی با این نام که ایمیل داشته باشد پیدا نشد.",
                                        "We found no account of this name with an e-mail address."};
inline constexpr Phrase kNameRules{"يتكوّن اسم المستخدم من 3 إلى 16 حرفًا دون فراغات.",
                                   "نام کاربری باید ۳ تا ۱۶ نویسه و بدون فاصله باشد.",
                                   "A user name has 3 to 16 characters and no blanks."};
inline constexpr Phrase kNameTaken{"هذا الاسم مستخدم. اختر اسمًا آخر.",
                                   "این نام گرفته شده است. نام دیگری انتخاب کن.",
                                   "This name is taken. Please choose another one."};
inline constexpr Phrase kNameOnce{
    "يمكن تغيير اسم المستخدم مرة واحدة فقط.",
    "نام کاربری را فقط یک بار می‌توان تغییر داد.",
    "The user name can be changed only once."};
inline constexpr Phrase kPasswordRules{"تتكوّن كلمة المرور من 6 أحرف على الأقل.",
                                       "رمز عبور باید دست‌کم ۶ نویسه باشد.",
                                       "A password has at least 6 characters."};
inline constexpr Phrase kPasswordsDiffer{"كلمتا المرور غير متطابقتين.", "دو رمز عبور یکسان نیستند.",
                                         "The two passwords differ."};
inline constexpr Phrase kWrongCurrent{"كلمة المرور الحالية غير صحيحة.", "رمز عبور فعلی درست نیست.",
                                      "The current password is wrong."};
inline constexpr Phrase kEmailRules{"البريد الإلكتروني غير صحيح.", "نشانی ایمیل درست نیست.",
                                    "This e-mail address isn't valid."};
inline constexpr Phrase kEmailTaken{"هذا البريد الإلكتروني مسجّل في حساب آخر.",
                                    "این ایمیل برای حساب دیگری ثبت شده است.",
                                    "This e-mail address belongs to another account."};
inline constexpr Phrase kPhoneRules{"رقم الهاتف غير صحيح.", "شماره تلفن درست نیست.",
                                    "This phone number isn't valid."};
inline constexpr Phrase kPhoneTaken{"رقم الهاتف مسجّل في حساب آخر.", "این شماره برای حساب دیگری ثبت شده است.",
                                    "This phone number belongs to another account."};

inline constexpr Phrase kNoSuchGame{"لم نعثر على هذه المباراة.", "این بازی پیدا نشد.",
                                    "This game can't be found."};
inline constexpr Phrase kGameOver{"انتهت هذه المباراة.", "این بازی تمام شده است.", "This game is over."};
inline constexpr Phrase kNotYourTurn{"الدور على خصمك.", "نوبت حریف است.", "It's your opponent's turn."};
inline constexpr Phrase kGameLimit{"لديك مباريات كثيرة لم تنتهِ بعد.",
                                   "بازی‌های ناتمام زیادی داری.",
                                   "You have too many unfinished games."};
inline constexpr Phrase kAlreadyPlaying{"لديك مباراة لم تنتهِ مع هذا اللاعب.",
                                        "با این بازیکن یک بازی ناتمام داری.",
                                        "You have an unfinished game with this player."};
inline constexpr Phrase kInvitationGone{"لم تعد هذه الدعوة متاحة.", "این دعوت دیگر معتبر نیست.",
                                        "This invitation is no longer open."};
inline constexpr Phrase kNotReachable{
    "لا يستقبل هذا اللاعب طلباتك.",
    "این بازیکن درخواست‌های تو را نمی‌پذیرد.",
    "This player doesn't accept requests from you."};
inline constexpr Phrase kYourself{"هذا أنت! اختر لاعبًا آخر.", "این خودت هستی! بازیکن دیگری انتخاب کن.",
                                  "That's you! Please choose another player."};
inline constexpr Phrase kNoSuchCategory{"هذه الفئة غير متاحة.", "این دسته در دسترس نیست.",
                                        "This category isn't available."};
inline constexpr Phrase kTooFewCoins{"ليس لديك عملات كافية.", "سکهٔ کافی نداری.",
                                     "You don't have enough coins."};
inline constexpr Phrase kLevelTooLow{"مستواك لا يكفي لهذا بعد.", "سطح تو هنوز برای این کافی نیست.",
                                     "Your level isn't high enough for this yet."};
inline constexpr Phrase kNoSuchPart{"هذا الجزء غير متاح لك.", "این بخش در دسترس تو نیست.",
                                    "This part isn't available to you."};
inline constexpr Phrase kAdTooSoon{"لا يوجد فيديو متاح الآن. حاول لاحقًا.",
                                   "الان ویدیویی آماده نیست. بعداً سر بزن.",
                                   "No video is ready yet. Please come back later."};
}  // namespace phrases

}  // namespace velmora::server
