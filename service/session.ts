/*
 * Returns the caller's own account, found by the `uid` of the request.
 */
import { accountsOf } from './accounts.ts';
import type { Family } from './ground/calls.ts';

/** The signed-in user. */
export const session: Family = ({ state }) => ({
  calls: [
    [
      'GET',
      '/users/me',
      'user',
      ({ uid }) => {
        // The `!` assumes an account for this `uid`. Without one, the destructuring throws.
        const { id, username, email, phone, createdAt, onboarded } = accountsOf(state).get(uid)!;
        const status = `USER_ONBOARDING_STATUS_${onboarded ? 'COMPLETED' : 'NOT_STARTED'}`;
        return {
          body: { id: String(id), username, email, phone, createdAt, onboardingStatus: status },
        };
      },
    ],
  ],
});
