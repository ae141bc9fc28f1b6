/*
 * Loads seven modules of administrator calls in parallel and merges their exports into one object.
 * Exported names must differ between the modules, because a later spread replaces an earlier
 * member.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The requests that only administrators may send. */
export const adminApi = lazyApi(async () => {
  const groups = await Promise.all([
    import('./feedback.ts'),
    import('./invites.ts'),
    import('./users.ts'),
    import('./metrics.ts'),
    import('./themes.ts'),
    import('./conferences.ts'),
    import('./growth/calls.ts'),
  ]);
  const [feedback, invites, users, metrics, themes, conferences, growth] = groups;
  return { ...feedback, ...invites, ...users, ...metrics, ...themes, ...conferences, ...growth };
});
