import { functions as accounts } from './accounts';
import type { ServerFunction } from './function';

/** What the app may call by name, domain by domain. */
export const functions: Record<string, ServerFunction> = { ...accounts };
