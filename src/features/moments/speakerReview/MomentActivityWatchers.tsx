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

/** Where the user records. A question would cover the way to the recording, or to the next one. */
const recordingPages = [appRoutes.record, appRoutes.conferenceRecord(':slug', ':sessionId')];

/** The moments that the user worked on last, the newest at the end. */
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

/** Asks who spoke in the moments that the user worked on last, on whatever other page the user is by now. */
export function MomentActivityWatchers() {
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const path = useCurrentPath();
  const { search } = useLocation();
  const processed = useMomentStore(
    useShallow(({ summaryJobs }) => Object.keys(summaryJobs).map(Number)),
  );
  const recorded = useRecorderStore(
    // While a recording runs, nobody knows yet who speaks in it.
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

  // An open moment asks by itself.
  const seen = momentInView(path, search);
  const watched = tracked.filter((id) => id !== seen);
  const keyOf = (id: number) => `${id}:${reviews[id]?.review_id ?? 'legacy'}`;
  const undecided = watched.filter((id) => !dismissed.includes(keyOf(id)));
  const mayAsk = !recordingPages.some((page) => pathParams(page, path));
  const waiting = undecided.find((id) => mayAsk && reviews[id]?.items.length);
  // An open question stays until it is answered, whatever else comes up.
  const asked = watched.find((id) => id === openId) ?? waiting;
  return (
    <>
      {undecided.map((id) => (
        <SpeakerReviewWatcher key={id} momentId={id} />
      ))}
      {/* A question must not cover the button that ends a recording. */}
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
