// Asks the game server what is paid for, pays, and hands the outcome to the game in the last address.
const language = shown.lang;
const ask = async (path) => {
  const reply = await fetch('/api/v2/payments/page' + path, {
    method: 'POST',
    headers: { 'Accept-Language': language },
    body: new URLSearchParams({ payment: asked.get('payment') }),
  });
  const answer = await reply.json();
  if (answer.status !== true) throw new Error(answer.message);
  return answer.data;
};
// Numbers look as they do in the game.
const digits = { ar: '٠١٢٣٤٥٦٧٨٩', fa: '۰۱۲۳۴۵۶۷۸۹' }[language] || '0123456789';
const written = (text) => text.replace(/[0-9]/g, (digit) => digits[digit]);
const part = (name) => shown.querySelector('.' + name);
const attempt = async (step) => {
  part('problem').hidden = true;
  try {
    await step();
  } catch (problem) {
    part('problem').hidden = false;
  }
};

if (asked.get('payment')) {
  attempt(async () => {
    const payment = await ask('');
    part('title').textContent = written(payment.title);
    part('price').textContent = [written(payment.price), asked.get('gateway')].filter(Boolean).join(' · ');
  });
}
part('pay').onclick = (event) => {
  event.preventDefault();
  attempt(async () => {
    const result = await ask('/pay');
    location.replace('payment.html?result=' + encodeURIComponent(JSON.stringify(result)));
  });
};
