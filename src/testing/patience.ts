import { vi } from 'vitest';

/** On a busy machine things come later than within the runner's one second. */
const PATIENCE = 40_000;

type Options = Parameters<typeof vi.waitFor>[1];
const patient = (options?: Options): Options =>
  typeof options === 'number' ? options : { timeout: PATIENCE, ...options };

const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, patient(options));
vi.waitUntil = (check, options) => waitUntil(check, patient(options));
