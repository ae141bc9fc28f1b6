import { useState } from 'react';
import { useLocation } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { momentInView } from '#routing/momentInView.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { pathParams } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useMomentStore } from '../momentStore.ts';
import { useActiveMoments } from './useActiveMoments.ts';
import { useSpeakerReviewWatch } from './useSpeakerReviewWatch.ts';

/**
 * The pages on which the user records. The speaker review isn't shown there, because it would cover the controls of the
 * recording.
 */
const recordingPages = [appRoutes.record, appRoutes.conferenceRecord(':slug', ':sessionId')];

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
  const activeIds = useActiveMoments();
  const isRecording = useRecorderStore(isRecordingUnderWay);
  const reviews = useMomentStore((store) => store.speakerReviews);
  /** Keys of the reviews that the user has already seen, here or on the page of their moment. */
  const [seenReviews, setSeenReviews] = useState<readonly string[]>([]);
  /** The moment whose dialog is open. */
  const [openId, setOpenId] = useState<number>();
  if (userId === undefined) return null;

  const keyOf = (id: number) => `${id}:${reviews[id]?.review_id ?? ''}`;
  const isSeen = (id: number) => seenReviews.includes(keyOf(id));
  const markSeen = (id: number) => setSeenReviews([...seenReviews, keyOf(id)]);
  const hasNewQuestions = (id: number) => Boolean(reviews[id]?.items.length) && !isSeen(id);

  // The page of a moment shows the moment's questions itself. Don't ask them again when the user leaves that page.
  const viewedId = momentInView(path, search);
  if (viewedId !== undefined && hasNewQuestions(viewedId)) markSeen(viewedId);

  const otherIds = activeIds.filter((id) => id !== viewedId);
  const mayAsk = !recordingPages.some((page) => pathParams(page, path));
  // An open dialog stays until the user has closed it, even if another moment has questions, too.
  const askedId =
    otherIds.find((id) => id === openId) ?? (mayAsk ? otherIds.find(hasNewQuestions) : undefined);
  return (
    <>
      {otherIds.map((id) => !isSeen(id) && <SpeakerReviewWatcher key={id} momentId={id} />)}
      {/* Don't show the dialog during a recording, because it would cover the button that ends the recording. */}
      {askedId !== undefined && !isRecording && (
        <SpeakerReviewPromptSheet
          key={`${userId}:${askedId}`}
          momentId={askedId}
          userId={userId}
          onOpen={() => setOpenId(askedId)}
          onDismiss={() => {
            setOpenId(undefined);
            markSeen(askedId);
          }}
        />
      )}
    </>
  );
}
