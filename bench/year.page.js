// In the page, before the app: how long it takes from a press to the first picture with certain rows.
const LONGEST = 15_000;
let pressed = 0;
addEventListener('click', ({ timeStamp }) => (pressed = timeStamp), { capture: true });

window.shown = (rows) =>
  new Promise((resolve) => {
    const look = () => {
      if (performance.now() - pressed > LONGEST) return resolve(Infinity);
      if (!document.querySelector(rows)) return requestAnimationFrame(look);
      // What is there before a picture is drawn stands on it; the timeout comes right after the picture.
      setTimeout(() => resolve(performance.now() - pressed));
    };
    requestAnimationFrame(look);
  });
