import type { Family } from './ground/calls.ts';
import { session } from './session.ts';
import { signin } from './signin.ts';

/** Every family of resources that the service knows. */
export const families: Family[] = [session, signin];
