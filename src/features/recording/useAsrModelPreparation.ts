/*
 * Requests a speech recognition model at moments when a recording may come next, and passes on
 * what prompted the request. One effect compares user, mode and readiness with the previous
 * observation, and a listener repeats the request when the page becomes visible.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { prepareAsrModel } from '#features/realtime/asrReservation.ts';
import { isRecording, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { TranscriptionModeChoice } from '#features/recorderState/state.ts';

interface Observation {
  userId?: number;
  mode: TranscriptionModeChoice;
  ready: boolean;
}

/**
 * Asks the service to keep a speech recognition model ready, so that the next recording doesn't have to wait for one.
 */
export function useAsrModelPreparation(): void {
  const userId = useAuthStore(({ user }) => user?.id);
  const mode = useRecorderStore(({ transcriptionMode }) => transcriptionMode);
  const ready = useRecorderStore((recorder) => !isRecordingUnderWay(recorder));
  const recording = useRecorderStore(isRecording);
  const last = useRef<Observation>(undefined);
  const hasRecorded = useRef(false);

  useEffect(() => {
    if (recording) hasRecorded.current = true;
  }, [recording]);

  useEffect(() => {
    const before = last.current;
    // Stored before the early return, so that the end of a recording can be recognised by
    // `before.ready` being false.
    last.current = { userId, mode, ready };
    if (userId === undefined || !ready) return;
    const sameUser = before?.userId === userId;
    // A start that fails also turns `ready` off and on again, but without `hasRecorded` it counts
    // as 'page', not 'finished'.
    const hasFinished = sameUser && !before.ready && hasRecorded.current;
    hasRecorded.current = false;
    if (sameUser && before.mode !== mode) prepareAsrModel(mode, 'mode');
    else prepareAsrModel(mode, hasFinished ? 'finished' : 'page');
  }, [userId, mode, ready]);

  // Reads the latest `mode` and `ready`, so the listener is added only once.
  const prepareAgain = useEffectEvent(() => {
    if (document.visibilityState === 'visible' && ready) prepareAsrModel(mode, 'visible');
  });
  useEffect(() => {
    const listener = () => prepareAgain();
    document.addEventListener('visibilitychange', listener);
    return () => document.removeEventListener('visibilitychange', listener);
  }, []);
}
