// Asks the game server what is paid for, pays, and hands the outcome to the game in the last address.
const ask = (path) => request('/v2/payments/page' + path, { payment: asked.get('payment') });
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
