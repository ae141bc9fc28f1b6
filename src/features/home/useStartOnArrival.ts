import { useEffect, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { isStillWanted } from '#base/isStillWanted.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { startRecordingAskedAt } from '#routing/intents.ts';
import { takeOnce } from '#routing/takeOnce.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Starts the recording that the user requested on another page, as soon as its project or conference session has
 * loaded.
 */
export function useStartOnArrival(
  projectId: string,
  isReady: boolean,
  beginRecording: () => void,
): void {
  const show = useToast();
  const { pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const waiting = useRef<{ projectId: string; askedAt: number }>(undefined);
  useEffect(() => {
    const askedAt = startRecordingAskedAt(state);
    if (askedAt !== undefined) {
      if (takeOnce(askedAt)) waiting.current = { projectId, askedAt };
      // Remove the request from the browser's history. Otherwise, Back would repeat it.
      void navigate({ pathname, search }, { replace: true });
      return;
    }
    const request = waiting.current;
    if (!request || (request.projectId === projectId && !isReady)) return;
    waiting.current = undefined;
    if (request.projectId !== projectId || isRecordingUnderWay(useRecorderStore.getState())) return;
    if (isStillWanted('begin', request.askedAt)) beginRecording();
    else show(t('errors.askedLongAgo'), 'info');
  });
}
