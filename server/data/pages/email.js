// Opening the link of a letter confirms the address that it was sent to.
const show = (name) => {
  const part = shown.querySelector('.' + name);
  part.hidden = false;
  return part;
};
request('/player/email/confirm', { player: asked.get('player'), proof: asked.get('proof') }).then(
  ({ reward }) => {
    show('done');
    if (reward) show('reward').querySelector('b').textContent = written(reward);
  },
  (problem) => {
    const why = show('problem').querySelector('.why');
    if (problem.constructor === Error) why.textContent = problem.message;  // what the server says
  },
);
