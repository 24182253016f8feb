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
    part('title').textContent = payment.title;
    part('price').textContent = [payment.price, asked.get('gateway')].filter(Boolean).join(' · ');
  });
}
part('pay').onclick = (event) => {
  event.preventDefault();
  attempt(async () => {
    const result = await ask('/pay');
    location.replace('payment.html?result=' + encodeURIComponent(JSON.stringify(result)));
  });
};
