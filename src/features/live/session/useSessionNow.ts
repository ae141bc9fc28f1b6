import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** In milliseconds. */
const interval = 10_000;

interface SessionNow {
  title: string;
  /** Everybody can open its page. */
  isPublic: boolean;
}

async function readSessionNow({
  conference_id,
  session_id,
}: ConferenceRecordingTarget): Promise<SessionNow | undefined> {
  const { conference } = await organizerApi.getOrganizerConference(conference_id);
  const sessions = await collectAllPages((page_token) =>
    programmeApi.listOrganizerConferenceSessions(conference_id, { limit: 100, page_token }),
  );
  const session = sessions.find((each) => each.session_id === session_id);
  if (!session) return undefined;
  const { title, published } = session;
  return { title, isPublic: published && conference.status === 'published' };
}

/**
 * What colleagues have made of a session since its recording began: they may rename it, or take it away from its
 * audience. Nothing where it is gone, and before it is recorded.
 */
export function useSessionNow(target?: ConferenceRecordingTarget): SessionNow | undefined {
  const isRecording = useRecorderStore((recorder) => recorder.recording);
  const subject = isRecording ? target?.session_id : undefined;
  const { value, refresh } = useLoaded(subject, () => readSessionNow(target!));
  usePolling(() => (subject === undefined ? undefined : interval), refresh);
  return value;
}
