/*
 * Fills an empty store with sample accounts, once. A marker in the table `first_start` is set
 * before the first account and removed after the last step, which tells a finished first start
 * from an interrupted one. After an interruption all accounts are deleted and the work starts
 * over; otherwise existing accounts end it at once.
 */
import { InterestTopic } from '#schema/vorlane/identity/v1/user_pb.ts';
import { hashPassword } from '../core/password.ts';
import { accountsOf, addAccount, changeAccount, changeProfile } from '../signin/accounts.ts';
import { deleteAccount } from '../signin/deleteAccount.ts';
import type { Store } from '../store.ts';
import { addSampleConferences } from './conferences/conferences.ts';
import { addSampleKnowledge } from './knowledge.ts';
import { addSampleLibrary } from './library.ts';
import { addSampleNews } from './news.ts';
import { samplePassword } from './password.ts';
import { addSamplePlans } from './plans.ts';
import { addSampleProfile } from './profile.ts';
import { addSampleProjectFiles } from './projectFiles.ts';
import { addSampleWork } from './work.ts';

/**
 * Creates the sample accounts on the first start: Sam with some weeks of work, Maud with a whole year, a new user and
 * an administrator.
 */
export async function addSampleAccounts(store: Store) {
  const { state } = store;
  const accounts = accountsOf(state);
  const underWay = state.table('first_start');
  // If the first start was interrupted, begin again. No user can have signed in yet.
  if (underWay.get('samples')) for (const { id } of accounts.all()) await deleteAccount(store, id);
  if (accounts.all().length > 0) return;
  // Hashed once and shared by all four accounts.
  const password = await hashPassword(samplePassword);
  // Has to precede the first account. If the process stopped between an account and a later
  // marker, the next start would see accounts, take the samples for complete and return.
  underWay.put('samples', {});
  const sam = addAccount(state, 'email', 'sam@example.com', { username: 'Sam', password });
  changeAccount(state, sam.id, { onboardingStepsDone: 4 });
  changeProfile(state, sam.id, {
    displayName: 'Sam',
    occupation: 'Product manager',
    industry: 'Software',
    interestTopics: [InterestTopic.WORK_EFFICIENCY, InterestTopic.DESIGN_CREATION],
  });
  addAccount(state, 'email', 'new@example.com', { username: 'New', password });
  const maud = addAccount(state, 'email', 'maud@example.com', { username: 'Maud', password });
  changeAccount(state, maud.id, { onboardingStepsDone: 4 });
  changeProfile(state, maud.id, {
    displayName: 'Maud',
    occupation: 'Potter',
    interestTopics: [InterestTopic.DESIGN_CREATION, InterestTopic.FILM_READING],
  });
  addAccount(state, 'email', 'admin@example.com', { username: 'Admin', password });
  state.table('invites').put('WELCOME', {});
  addSampleNews(state);
  // The order of these calls matters. Knowledge looks for the library's conversations by title,
  // work answers questions from them, and the profile quotes their lines. The project files go
  // into a project that `addSampleWork` creates.
  await addSampleLibrary(store, sam.id);
  addSampleKnowledge(store, sam.id);
  await addSampleWork(store, sam.id);
  addSamplePlans(state, sam.id);
  await addSampleProjectFiles(store, sam.id, 'sample-tool-library');
  await addSampleProfile(store, sam.id);
  await addSampleConferences(store, sam.id);
  // Must stay the last step: as long as the marker exists, the next start deletes every account.
  underWay.delete('samples');
}
