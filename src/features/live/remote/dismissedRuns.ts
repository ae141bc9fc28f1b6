import { storedTexts } from '#base/stored.ts';
import { ownKey } from '#transport/session/ownRecords.ts';

const mostKept = 100;

/** The runs whose live view the user has closed, for as long as the tab lives. */
export function dismissedRuns(userId?: number) {
  const { read, write } = storedTexts(
    ownKey('closedRuns', userId ?? 'anonymous'),
    () => window.sessionStorage,
  );
  return {
    read,
    /** Returns the list as it is kept: each run once, the newest hundred. */
    keep(runIds: readonly string[]): string[] {
      const kept = [...new Set(runIds)].slice(-mostKept);
      write(kept);
      return kept;
    },
  };
}
