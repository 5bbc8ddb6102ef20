/**
 * Loads a part of the app in the browser, in place of `import(file)`. Firefox never again runs a file that it missed
 * once, nor one that needs it: there all of them are fetched first, and it is asked to run only what has come.
 */
export async function loadPart(file) {
  if (navigator.userAgent.includes('Firefox/')) {
    const ready = (loadPart.ready ??= new Set());
    const asked = new Set();
    const fetchWithNeeded = async (name) => {
      if (ready.has(name) || asked.has(name)) return;
      asked.add(name);
      const answer = await fetch(name);
      if (!answer.ok) throw new TypeError(`${name}: ${answer.status}`);
      const needed = (await answer.text()).matchAll(/(?:from|import)"(\.\/chunk-[^"]+)"/g);
      await Promise.all([...needed].map(([, part]) => fetchWithNeeded(part)));
    };
    await fetchWithNeeded(file);
    asked.forEach((name) => ready.add(name));
  }
  return import(file);
}
