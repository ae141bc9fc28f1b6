/*
 * This hook ties a microphone detector to the life of a component: it searches on mount, when the
 * recorder becomes busy or free, and when the browser reports a device change. Releasing the
 * previews or unmounting cancels the search. `onBegin` should keep its identity between renders,
 * since a new one changes `detect` and so starts another search.
 */
import { useCallback, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { createMicrophoneDetection } from '../devices/microphoneDetection.ts';
import { onReleaseMicrophonePreviews } from '../devices/previews.ts';

/** Returns the microphones of this device. The list is updated when a microphone is connected or removed. */
export function useMicrophoneDetection(recorderBusy: boolean, onBegin: () => void) {
  const [detector] = useState(createMicrophoneDetection);
  const detect = useCallback(
    (options?: { withPermission: boolean }) => {
      onBegin();
      return detector.detect(options);
    },
    [detector, onBegin],
  );
  const { detection, cancel } = detector;
  // `recorderBusy` isn't read here; it is listed so that its change repeats the search.
  useEffect(() => void detect(), [detect, recorderBusy]);
  useEffect(() => {
    const forget = onReleaseMicrophonePreviews(cancel);
    const listening = new AbortController();
    navigator.mediaDevices?.addEventListener('devicechange', () => void detect(), {
      signal: listening.signal,
    });
    return () => {
      forget();
      listening.abort();
      cancel();
    };
  }, [detect, cancel]);
  return { ...useStore(detection), detect, cancel };
}
