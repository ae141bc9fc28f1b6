import type { Family } from './ground/calls.ts';
import { credentials } from './signin/credentials.ts';
import { external } from './signin/external.ts';
import { handoff } from './signin/handoff.ts';
import { onboarding } from './signin/onboarding.ts';
import { passwords } from './signin/passwords.ts';
import { users } from './signin/users.ts';

/** Every family of resources that the service knows. */
export const families: Family[] = [credentials, external, handoff, onboarding, passwords, users];
