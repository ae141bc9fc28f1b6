import { useCallback, useEffect, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { isId } from '#base/isId.ts';
import { hasSound, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { appRoutes } from '#routing/paths.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { loadConferenceTargets, type RequestedSession } from './conferenceTargets.ts';

/** Returns the session that the URL requests to record, or undefined if the URL names no session. */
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

/** Forgets a conference session after its recording. Otherwise, the next recording would belong to that session. */
function useEndOfSession(isRequested: boolean, selectOrdinaryRecording: () => void): void {
  const isIdle = !useRecorderStore(isRecordingUnderWay);
  useEffect(() => {
    if (isIdle && !isRequested) useRecorderStore.getState().setConferenceTarget(undefined);
  }, [isIdle, isRequested]);
  useEffect(() => {
    if (!isRequested) return undefined;
    return useRecorderStore.subscribe((recorder, before) => {
      const hasEnded = hasSound(before) && !isRecordingUnderWay(recorder);
      // After an error, the session may continue.
      if (hasEnded && !recorder.error) selectOrdinaryRecording();
    });
  }, [isRequested, selectOrdinaryRecording]);
}

/** Manages the target of the next recording: the user alone, or a conference session. */
export function useConferenceTargets(userId?: number) {
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const conferenceTarget = useRecorderStore((recorder) => recorder.conferenceTarget);
  const { setConferenceTarget } = useRecorderStore.getState();
  const request = readRequest(query);
  const [isChoosingSession, setChoosingSession] = useState(false);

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
  useEndOfSession(request !== undefined, selectOrdinaryRecording);

  return {
    conferenceSlug: query.get('conference')?.trim() ?? '',
    conferenceTarget,
    conferenceTargets: targets,
    targetLoading: request !== undefined && !value && error === undefined,
    /** Why the session that the URL requests can't be recorded. */
    targetError: request && error,
    reloadTargets: reload,
    /** Whether the user wants to record a session, but still has to choose one of several. */
    isChoosingSession,
    selectOrdinaryRecording,
    /** Opens the console in which a session is recorded. By default, this is the chosen session or the only one. */
    selectConferenceRecording(chosen?: ConferenceRecordingTarget): void {
      const target = chosen ?? conferenceTarget ?? (targets.length > 1 ? undefined : targets[0]);
      if (!target) {
        setChoosingSession(targets.length > 0);
        return;
      }
      setConferenceTarget(target);
      const { conference_slug, session_id } = target;
      void navigate(appRoutes.conferenceRecord(conference_slug, session_id), {
        replace: true,
        // Keeps the application's frame around the console.
        state: { inApp: true },
      });
    },
  };
}
