import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';

/** What may be done with the words of a colleague's moment. All else is up to whoever has made it. */
export type ColleagueAccess = 'read' | 'edit';

/** Nothing in a moment says whose it is. The lists of projects do, and this tab remembers it for whoever reads them. */
const known = () =>
  storedRecord(
    `vorlane.colleagueMoments.${accessTokenUserId()}`,
    (stored) => (isRecord(stored) ? (stored as Record<number, ColleagueAccess | undefined>) : {}),
    () => window.sessionStorage,
  );

export function noteColleagueMoments(momentIds: readonly number[], access: ColleagueAccess): void {
  const noted = Object.fromEntries(momentIds.map((id) => [id, access]));
  const { read, write } = known();
  write({ ...read(), ...noted });
}

/** Nothing for the user's own moments. */
export const colleagueAccess = (momentId: number): ColleagueAccess | undefined =>
  known().read()[momentId];
