import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';

/** Whether a moment is a favourite on this device. */
export const momentReaction = (momentId: number) =>
  storedRecord(`vorlane.moment_reaction.${momentId}`, (stored) => ({
    fav: isRecord(stored) && stored.fav === true,
  }));
