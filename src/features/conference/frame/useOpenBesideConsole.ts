import { useLocation, useNavigate } from 'react-router';
import { isRecordingUnderWay } from '#features/recorder/phase.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { isNativeShell } from '#hosts/facts.ts';
import { t } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Leads on from the console of a broadcast, which goes on only in the page that sends it. */
export function useOpenBesideConsole(): (path: string) => void {
  const { state } = useLocation();
  const navigate = useNavigate();
  const show = useToast();
  return (path) => {
    if (!isNativeShell()) return void window.open(path, '_blank', 'noopener,noreferrer');
    const recorder = useRecorderStore.getState();
    const isBroadcasting = recorder.conferenceTarget && isRecordingUnderWay(recorder);
    if (isBroadcasting) show(t('conference.resumeStage.hint'), 'info');
    else void navigate(path, { state });
  };
}
