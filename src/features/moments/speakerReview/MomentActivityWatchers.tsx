import { useMemo, useState } from 'react';
import { useLocation } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMomentStore } from '../momentStore.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { momentInView } from '#routing/momentInView.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { pathParams } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useSpeakerReviewWatch } from './useSpeakerReviewWatch.ts';

const most = 8;

/**
 * The pages on which the user records. The speaker review isn't shown there, because it would cover the controls of the
 * recording.
 */
const recordingPages = [appRoutes.record, appRoutes.conferenceRecord(':slug', ':sessionId')];

/** Returns the moments that the user has worked on last, the newest at the end. */
function trackMoments(
  tracked: readonly number[],
  active: readonly (number | undefined)[],
): number[] {
  const all = new Set([...tracked, ...active.filter((id) => id !== undefined)]);
  return [...all].slice(-most);
}

const SpeakerReviewPromptSheet = lazyPart(
  'speaker-review',
  async () => (await import('./SpeakerReviewPromptSheet.tsx')).SpeakerReviewPromptSheet,
);

function SpeakerReviewWatcher({ momentId }: { momentId: number }) {
  useSpeakerReviewWatch(momentId, true);
  return null;
}

/**
 * Asks the user who spoke in the moments that they have worked on last. The dialog can appear on any page except those
 * for recording.
 */
export function MomentActivityWatchers() {
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const path = useCurrentPath();
  const { search } = useLocation();
  const processed = useMomentStore(
    useShallow(({ summaryJobs }) => Object.keys(summaryJobs).map(Number)),
  );
  const recorded = useRecorderStore(
    // During a recording, its speakers aren't known yet.
    useShallow((recorder) => [
      recorder.lastSavedMomentId,
      isRecordingUnderWay(recorder) ? undefined : recorder.activeMomentId,
    ]),
  );
  const isRecording = useRecorderStore(isRecordingUnderWay);
  const reviews = useMomentStore((store) => store.speakerReviews);
  const active = useMemo(() => [...processed, ...recorded], [processed, recorded]);
  const [{ tracked, ...known }, setKnown] = useState({ active, tracked: trackMoments([], active) });
  if (known.active !== active) setKnown({ active, tracked: trackMoments(tracked, active) });
  const [dismissed, setDismissed] = useState<readonly string[]>([]);
  const [openId, setOpenId] = useState<number>();
  if (userId === undefined) return null;

  // Leave out the moment on the open page, because that page shows its own speaker review.
  const seen = momentInView(path, search);
  const watched = tracked.filter((id) => id !== seen);
  const keyOf = (id: number) => `${id}:${reviews[id]?.review_id ?? 'legacy'}`;
  // The user can answer these questions on the open page. Don't ask them again in a dialog when the user leaves it.
  if (seen !== undefined && reviews[seen]?.items.length && !dismissed.includes(keyOf(seen)))
    setDismissed([...dismissed, keyOf(seen)]);
  const undecided = watched.filter((id) => !dismissed.includes(keyOf(id)));
  const mayAsk = !recordingPages.some((page) => pathParams(page, path));
  const waiting = undecided.find((id) => mayAsk && reviews[id]?.items.length);
  // An open dialog stays until the user has closed it, even if another moment has questions, too.
  const asked = watched.find((id) => id === openId) ?? waiting;
  return (
    <>
      {undecided.map((id) => (
        <SpeakerReviewWatcher key={id} momentId={id} />
      ))}
      {/* Don't show the dialog during a recording, because it would cover the button that ends the recording. */}
      {asked !== undefined && !isRecording && (
        <SpeakerReviewPromptSheet
          key={`${userId}:${asked}`}
          momentId={asked}
          accountId={userId}
          onOpen={() => setOpenId(asked)}
          onDismiss={() => {
            setOpenId(undefined);
            setDismissed([...dismissed, keyOf(asked)]);
          }}
        />
      )}
    </>
  );
}
