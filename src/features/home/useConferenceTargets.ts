import { isId } from '#base/isId.ts';
import { useCallback, useEffect, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { hasSound, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { loadConferenceTargets, type RequestedSession } from './conferenceTargets.ts';

/** What the address asks for; nothing without a conference and a session. */
function readRequest(query: URLSearchParams): RequestedSession | undefined {
  const slug = query.get('conference')?.trim() ?? '';
  const sessionId = Number(query.get('session'));
  if (!slug || !isId(sessionId)) return undefined;
  return {
    slug,
    sessionId,
    isResume: query.get('resume') === '1',
    isNewBroadcast: query.get('new_broadcast') === '1',
  };
}

/** What the next recording is for: the user alone, or a session of a conference. */
export function useConferenceTargets(userId?: number) {
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const conferenceTarget = useRecorderStore((recorder) => recorder.conferenceTarget);
  const { setConferenceTarget } = useRecorderStore.getState();
  const request = readRequest(query);
  const [isChoosingSession, setChoosingSession] = useState(false);

  // Once the recorder is free, what is recorded here belongs to the user alone, whatever was recorded before.
  const isForgotten = !useRecorderStore(isRecordingUnderWay) && !request;
  useEffect(() => {
    if (isForgotten) setConferenceTarget(undefined);
  }, [isForgotten, setConferenceTarget]);

  const { value, error, reload } = useLoaded(
    JSON.stringify([userId, request]),
    async (signal): Promise<ConferenceRecordingTarget[]> => {
      try {
        const { targets, requested } = await loadConferenceTargets(request, userId);
        if (requested && !signal.aborted) setConferenceTarget(requested);
        return targets;
      } catch (failure) {
        if (request && !signal.aborted) setConferenceTarget(undefined);
        throw failure;
      }
    },
  );
  const targets = error === undefined ? (value ?? []) : [];

  const selectOrdinaryRecording = useCallback((): void => {
    setChoosingSession(false);
    setConferenceTarget(undefined);
    void navigate(appRoutes.record, { replace: true });
  }, [navigate, setChoosingSession, setConferenceTarget]);
  const isRequested = request !== undefined;
  useEffect(() => {
    if (!isRequested) return undefined;
    return useRecorderStore.subscribe((recorder, before) => {
      // Whoever has ended a talk speaks for themselves again. One that broke off may go on.
      const hasEnded = hasSound(before) && !isRecordingUnderWay(recorder);
      if (hasEnded && !recorder.error) selectOrdinaryRecording();
    });
  }, [isRequested, selectOrdinaryRecording]);

  return {
    conferenceSlug: query.get('conference')?.trim() ?? '',
    conferenceTarget,
    conferenceTargets: targets,
    targetLoading: request !== undefined && !value && error === undefined,
    /** Why the session that the address asks for cannot be recorded. */
    targetError: request && error,
    reloadTargets: reload,
    /** The recording is to be for one of several sessions, and nobody has said for which. */
    isChoosingSession,
    selectOrdinaryRecording,
    /** Without one, the chosen or the only one. Its recording is made in the console of the session. */
    selectConferenceRecording(wanted?: ConferenceRecordingTarget): void {
      const target = wanted ?? conferenceTarget ?? (targets.length > 1 ? undefined : targets[0]);
      if (!target) {
        setChoosingSession(targets.length > 0);
        return;
      }
      setConferenceTarget(target);
      const { conference_slug, session_id } = target;
      void navigate(appRoutes.conferenceRecord(conference_slug, session_id), {
        replace: true,
        // The frame of the application stays around it.
        state: { inApp: true },
      });
    },
  };
}
