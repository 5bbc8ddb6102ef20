/*
 * The phone apps made from this one build, by package id, and the projects in which they sign people in (the web
 * configuration of each, by its id). Browsers find their establishment by the page's address instead.
 */
window.ESTABELECIMENTOS = Object.freeze({
  'com.movrel.tarvo': { pacote: 'com.movrel.tarvo', id: '', projeto: 'tarvo-agendamentos' },
});
window.AUTH = Object.freeze({});
