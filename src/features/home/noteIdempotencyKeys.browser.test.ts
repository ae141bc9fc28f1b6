/*
 * Checks that a stored attempt outlives the session storage of the mobile application.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { storeTokens } from '#transport/session/tokens.ts';

installMobileShell();
/**
 * Imported only now, so that the module is evaluated with the mobile shell already in place.
 */
const { firstAttempt } = await import('./noteIdempotencyKeys.ts');

test('returns the same key after the phone has ended the application, so that a note is saved only once', async () => {
  storeTokens(await service.signIn());
  const attempt = firstAttempt('On the board', new Date().toISOString());
  sessionStorage.clear();
  expect(firstAttempt('On the board', new Date().toISOString())).toEqual(attempt);
});
