/*
 * Keeps a displayed moment in step with the server and with the local store. `read` fetches the
 * full detail, while `checkForChanges` fetches only the parts needed for a comparison and calls
 * for a full load if they differ. Separately, a change of the moment in the store triggers a
 * refresh.
 */
import { useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { keepFresherRecording } from '#features/moments/store/keepFresherRecording.ts';
import { knownMoment, openDetail } from '#features/moments/store/state.ts';
import { momentsApi } from '#models/moments/api.ts';
import { isMomentOutdated, partsToCompare } from '#models/moments/isMomentOutdated.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { versionOf } from '#models/moments/versionOf.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { ignoreNotFound, isNotFoundError } from '#transport/failures/errors.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** Loads a moment, and loads it again when the moment is changed or deleted, here or on another device. */
export function useReviewedMoment(momentId: number) {
  const [isGone, setGone] = useState(false);
  async function read(_signal: AbortSignal, shown?: MomentDetail): Promise<MomentDetail> {
    try {
      const detail = await momentsApi.getMoment(momentId, ['recording_url', ...partsToCompare]);
      return keepFresherRecording(await withMomentTranscript(detail), shown);
    } catch (failure) {
      // Changes the key passed to `useLoaded`, for example from "12 false" to "12 true". The error
      // is still thrown, so that the load itself fails.
      if (isNotFoundError(failure)) setGone(true);
      throw failure;
    }
  }
  // After a deletion, the new key removes the old content, so that the error is visible.
  const loaded = useLoaded(`${momentId} ${isGone}`, read);
  const { current, refresh } = loaded;

  async function checkForChanges(): Promise<void> {
    const now = await momentsApi.getMoment(momentId, partsToCompare).catch(ignoreNotFound);
    const shown = current().value;
    // A missing `now` also leads to a refresh, whose `read` then meets the not-found error and
    // sets `isGone`.
    if (!now || !shown || isMomentOutdated(shown, now)) await refresh();
  }
  useRevalidation(checkForChanges, { eachMinute: true });

  // The selector builds a new array on each call; `useShallow` compares its two elements instead,
  // so unrelated changes in the store cause no render.
  const shownMoment = useMomentStore(
    useShallow((state) => {
      const moment = knownMoment(state, momentId);
      return [moment && versionOf(moment), openDetail(state, momentId)?.editable_transcript];
    }),
  );
  useOnChange(shownMoment, () => {
    // Before the first load has delivered a value there is nothing to bring up to date.
    if (current().value) void refresh();
  });
  return loaded;
}
