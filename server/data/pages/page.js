// Each page has a section for each language, and shows the one that its address asks for.
const asked = new URLSearchParams(location.search);
const sections = [...document.querySelectorAll('section')];
const shown = sections.find((section) => section.lang === asked.get('lang')) || sections[0];
for (const section of sections) section.hidden = section !== shown;
for (const name of document.querySelectorAll('.player')) name.textContent = asked.get('username') || '';
