// In the page, before the app: when each order is listed and heard, and how long the screen was blocked.
const panel = { listed: {}, beeps: [], longest: 0 };
window.panel = panel;

HTMLMediaElement.prototype.play = async () => void panel.beeps.push(Date.now());

new PerformanceObserver((list) => {
  for (const { duration } of list.getEntries()) panel.longest = Math.max(panel.longest, duration);
}).observe({ type: 'longtask' });

function look() {
  for (const name of document.querySelectorAll('.visitante strong')) {
    panel.listed[name.textContent.trim()] ??= Date.now();
  }
  requestAnimationFrame(look);
}
look();
