import { useRef } from 'react';
import { titleOfNote } from '#models/moments/madeTitles.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { titleOfOthers } from '#models/moments/titleOfOthers.ts';
import { useMomentStore } from '../../momentStore.ts';

/** Returns functions that rename a moment, but don't replace a title that somebody else has set meanwhile. */
export function useRename(momentId: number, detail?: MomentDetail) {
  /** Titles that the user has seen or saved since the editor was opened. Any other title was set by somebody else. */
  const expected = useRef<string[]>([]);
  return {
    /** Remembers the title that the user sees. Must be called when the editor opens. */
    beginRename(): void {
      expected.current = [detail?.moment.title ?? ''];
    },

    /** Saves the title. If somebody else has changed the title, returns their title and saves nothing. */
    async rename(title: string): Promise<string | undefined> {
      const expectedTitles = expected.current;
      // If the user has just corrected the first words of a note, the service may have made its title from them.
      expectedTitles.push(title, titleOfNote(detail?.editable_transcript?.segments ?? []));
      const othersTitle = await titleOfOthers(momentId, expectedTitles);
      if (othersTitle !== undefined) {
        // Create a new array, because a save that is already running still uses the old one and must not accept the
        // other person's title.
        expected.current = [...expectedTitles, othersTitle];
        return othersTitle;
      }
      await useMomentStore.getState().updateMoment(momentId, { title });
      return undefined;
    },
  };
}
