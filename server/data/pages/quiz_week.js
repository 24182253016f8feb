// A question a day: those of the days to come aren't shown yet.
const days = (Date.now() / 1000 - asked.get('start')) / 86400;
const questions = [...shown.querySelectorAll('details')];
for (const [day, question] of questions.entries()) question.hidden = day > days;
shown.querySelector('.tomorrow').hidden = days >= questions.length - 1;
