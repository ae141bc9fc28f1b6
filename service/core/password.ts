import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import { HttpError } from './httpError.ts';

export function hashPassword(password: string) {
  if (!password) throw new HttpError(400, 'AUTH_PASSWORD_REQUIRED', 'An account needs a password');
  const salt = randomBytes(16).toString('hex');
  return `${salt}:${scryptSync(password, salt, 32).toString('hex')}`;
}

export function isPassword(password: string, hash = '') {
  const [salt, expected] = hash.split(':');
  if (!salt || !expected) return false;
  return timingSafeEqual(scryptSync(password, salt, 32), Buffer.from(expected, 'hex'));
}
