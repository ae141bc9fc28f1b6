/*
 * Checks pairs of a URL and a page host: plain HTTP passes only if both are loopback.
 */
import { expect, test } from 'vitest';
import { isSecureAddress } from './secureAddress.ts';

test.each([
  ['https://files.example/put', 'vorlane.example', true],
  ['http://files.example/put', 'vorlane.example', false],
  ['http://files.example/put', 'localhost', false],
  ['http://localhost:9000/put', 'vorlane.example', false],
  ['http://127.0.0.1:9000/put', 'localhost', true],
  ['http://[::1]:9000/put', '127.0.0.1', true],
  ['http://127.0.0.1.files.example/put', 'localhost', false],
  ['ftp://localhost/put', 'localhost', false],
  ['/put', 'localhost', false],
])('%s is secure for a page on %s: %s', (url, pageHost, secure) => {
  expect(isSecureAddress(url, pageHost)).toBe(secure);
});
