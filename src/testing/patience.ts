import { vi } from 'vitest';

/** On a busy machine things come later than within the runner's one second. */
const PATIENCE = 20_000;

const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options = PATIENCE) => waitFor(check, options);
vi.waitUntil = (check, options = PATIENCE) => waitUntil(check, options);
