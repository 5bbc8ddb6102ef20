/** Runs in each page from its first moment, and tells what a person in front of it would notice. */
const measured = { pressed: 0, jumps: [], pressable };
window.measured = measured;

addEventListener('pointerdown', () => (measured.pressed = performance.now()), true);
new PerformanceObserver((list) => {
  measured.jumps.push(...list.getEntries().map(({ value }) => value));
}).observe({ type: 'layout-shift', buffered: true });

/** When something with this text can first be pressed: seen, in its place, and not covered. */
function pressable(text) {
  const found = [...document.querySelectorAll('ion-button, button, a, [role=link]')].some(
    (element) => {
      if (!element.textContent.includes(text)) return false;
      const { x, y, width, height } = element.getBoundingClientRect();
      return (
        element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
        element.contains(document.elementFromPoint(x + width / 2, y + height / 2))
      );
    },
  );
  if (found) return Promise.resolve(performance.now());
  return new Promise(requestAnimationFrame).then(() => pressable(text));
}
