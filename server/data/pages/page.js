// Each page has a section for each language, and shows the one that its address asks for: by "lang", or by
// the last folder of its path.
const asked = new URLSearchParams(location.search);
const sections = [...document.querySelectorAll('section')];
const language = asked.get('lang') || location.pathname.split('/').at(-2);
const shown = sections.find((section) => section.lang === language) || sections[0];
for (const section of sections) section.hidden = section !== shown;
// Numbers look as they do in the game.
const digits = { ar: '٠١٢٣٤٥٦٧٨٩', fa: '۰۱۲۳۴۵۶۷۸۹' }[shown.lang] || '0123456789';
const written = (text) => String(text).replace(/[0-9]/g, (digit) => digits[digit]);
// The game server's answer, for pages on which something is done.
const request = async (path, form) => {
  const reply = await fetch('/api' + path, {
    method: 'POST',
    headers: { 'Accept-Language': shown.lang },
    body: new URLSearchParams(form),
  });
  const answer = await reply.json();
  if (answer.status !== true) throw new Error(answer.message);
  return answer.data;
};
// Help is for everybody, also before they have signed in.
for (const name of document.querySelectorAll('.player')) {
  name.textContent = asked.get('username') || '';
  if (!name.textContent) name.previousSibling.data = name.previousSibling.data.trimEnd();
}
