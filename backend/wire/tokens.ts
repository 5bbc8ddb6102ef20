/*
 * Makes and checks tokens signed with HMAC-SHA256. Signing and checking hash the same text: head
 * and claims with the point between them. Reading the claims checks neither signature nor expiry,
 * so whoever relies on them needs the signature check as well.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';

/** Signed tokens as the identity client reads them: head, claims and signature, joined by points. */

export type Claims = Record<string, unknown> & { aud: string; sub: string; exp: number };

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
export const hash = (text: string, key: string) =>
  createHmac('sha256', key).update(text).digest('base64url');

export function sign(claims: Claims, key: string): string {
  const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
  return `${text}.${hash(text, key)}`;
}

export function isSigned(token: string, key: string): boolean {
  const end = token.lastIndexOf('.');
  return isSame(token.slice(end + 1), hash(token.slice(0, end), key));
}

export function isSame(a: string, b: string): boolean {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  // timingSafeEqual throws on different lengths, so these are compared first.
  return left.length === right.length && timingSafeEqual(left, right);
}

export function readClaims(token: string): Claims | null {
  try {
    // A token without a second part makes Buffer.from throw, which gives null like broken JSON
    // does.
    const claims = JSON.parse(Buffer.from(token.split('.')[1], 'base64url').toString('utf8'));
    const isWhole = [claims?.sub, claims?.aud].every((one) => typeof one === 'string');
    return isWhole && typeof claims.exp === 'number' ? claims : null;
  } catch {
    return null;
  }
}
