// A question a day: those of the days to come aren't shown yet.
const questions = [...shown.querySelectorAll('details')];
const show = (now) => {
  const days = (now / 1000 - asked.get('start')) / 86400;
  for (const [day, question] of questions.entries()) question.hidden = day > days;
  shown.querySelector('.tomorrow').hidden = days >= questions.length - 1;
};
show(Date.now());
// The phone's clock may be wrong.
fetch('page.js', { method: 'HEAD', cache: 'no-store' }).then((reply) => show(Date.parse(reply.headers.get('Date'))));
