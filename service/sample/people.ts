import { accountsOf } from '../accounts.ts';
import { hashPassword } from '../ground/password.ts';
import type { State } from '../ground/state.ts';

export const samplePassword = 'sample-pass-1';

/** Two people who can sign in on the first start: one settled, one who has just arrived. */
export function addSamplePeople(state: State) {
  const accounts = accountsOf(state);
  if (accounts.all().length > 0) return;
  for (const [username, onboarded] of [
    ['Sam', true],
    ['New', false],
  ] as const) {
    const id = state.nextId('account');
    accounts.put(id, {
      id,
      username,
      email: `${username.toLowerCase()}@example.com`,
      phone: '',
      password: hashPassword(samplePassword),
      onboarded,
      createdAt: new Date().toISOString(),
    });
  }
}
