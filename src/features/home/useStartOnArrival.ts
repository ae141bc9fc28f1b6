import { useEffect, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { isStartRecordingIntent } from '#routing/intents.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** Starts the recording that another page has sent the user here for, once and as soon as all is known for it. */
export function useStartOnArrival(isReady: boolean, beginRecording: () => void): void {
  const { key, pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const handled = useRef(new Set<string>());
  useEffect(() => {
    if (!isReady || !isStartRecordingIntent(state) || handled.current.has(key)) return;
    handled.current.add(key);
    void navigate({ pathname, search }, { replace: true });
    if (!isRecordingUnderWay(useRecorderStore.getState())) beginRecording();
  });
}
