import { podeGuardar } from './local-storage';

/** To the app's other tabs. Where the browser keeps nothing they know nothing of each other: then nobody listens. */
export const canalEntreAbas = (nome: string): BroadcastChannel | MessagePort =>
  podeGuardar() ? new BroadcastChannel(nome) : new MessageChannel().port1;
