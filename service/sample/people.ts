import type { State } from '../ground/state.ts';
import { hashPassword } from '../ground/password.ts';
import { accountsOf, addAccount, changeAccount } from '../signin/accounts.ts';

export const samplePassword = 'sample-pass-1';

/** Two people who can sign in on the first start: one settled, one who has just arrived. */
export function addSamplePeople(state: State) {
  if (accountsOf(state).all().length > 0) return;
  const password = hashPassword(samplePassword);
  const sam = addAccount(state, 'email', 'sam@example.com', { username: 'Sam', password });
  changeAccount(state, sam.id, { onboardingStepsDone: 4 });
  addAccount(state, 'email', 'new@example.com', { username: 'New', password });
  state.table('invites').put('WELCOME', {});
}
