import { expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { colleagueAccess, noteColleagueMoments } from './colleagueMoments.ts';

test('a moment that is a colleague’s for one user can be the own one of the next in the same tab', async () => {
  storeTokens(await service.signIn());
  noteColleagueMoments([7], 'read');
  expect(colleagueAccess(7)).toBe('read');
  storeTokens(await service.signIn('maud@example.com'));
  expect(colleagueAccess(7)).toBeUndefined();
});
