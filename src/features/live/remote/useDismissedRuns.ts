import { storedTexts } from '#base/stored.ts';
import { ownKey } from '#transport/session/userStorage.ts';
import { useStateOfUser } from './useStateOfUser.ts';

const mostDismissed = 100;

/**
 * Returns the ids of the runs whose live view the user has closed, and a function that replaces them. They are stored
 * as long as the tab is open.
 */
export function useDismissedRuns(userId?: number) {
  const key = ownKey('closedRuns', userId ?? 'anonymous');
  const { read, write } = storedTexts(key, () => window.sessionStorage);
  const [runIds, setRunIds] = useStateOfUser(userId, read);
  function dismissOnly(ids: readonly string[]): void {
    const newest = [...new Set(ids)].slice(-mostDismissed);
    write(newest);
    setRunIds(newest);
  }
  return [runIds, dismissOnly] as const;
}
