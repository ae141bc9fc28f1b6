/*
 * Hashes passwords with scrypt and a random salt, and checks a password by hashing it again with
 * the salt kept in the hash.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { HttpError } from './httpError.ts';

/** Hashing a password is slow on purpose. The asynchronous version doesn't block the service. */
const digest = promisify<string, string, number, Buffer>(scrypt);

export async function hashPassword(password: string) {
  if (!password) throw new HttpError(400, 'AUTH_PASSWORD_REQUIRED', 'An account needs a password');
  const salt = randomBytes(16).toString('hex');
  return `${salt}:${(await digest(password, salt, 32)).toString('hex')}`;
}

export async function isPassword(password: string, hash = '') {
  const [salt, expected] = hash.split(':');
  if (!salt || !expected) return false;
  // `timingSafeEqual` throws if the lengths differ, so the 32 here must match the one in
  // `hashPassword`.
  return timingSafeEqual(await digest(password, salt, 32), Buffer.from(expected, 'hex'));
}
