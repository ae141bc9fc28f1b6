import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { storeTokens } from '#transport/session/tokens.ts';

installMobileShell();
const { firstAttempt } = await import('./noteIdempotencyKeys.ts');

test('a note that a phone ended the application over is saved once', async () => {
  storeTokens(await service.signIn());
  const attempt = firstAttempt('On the board', new Date().toISOString());
  sessionStorage.clear();
  expect(firstAttempt('On the board', new Date().toISOString())).toEqual(attempt);
});
