import { useEffect, useEffectEvent } from 'react';
import { showSavedMoment } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { takeSavedRecording } from '#features/recorder/savedBeforeReload.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useUnopenedRecording } from './unopenedRecording.ts';

/** Each saved recording is told of once, whatever stands around the page meanwhile. */
let toldMomentId: number | undefined;

/** Tells in a toast that a recording is saved, and leads to it. */
export function useSavedMessage(): void {
  const { t } = useTranslation();
  const show = useToast();
  const lastSavedMomentId = useRecorderStore((recorder) => recorder.lastSavedMomentId);
  const tellSaved = useEffectEvent((id: number) => {
    const open = { label: t('common.view'), onClick: () => openAppPath(appRoutes.moment(id)) };
    const dismiss = show(t('record.savedToast'), 'success', { action: open });
    useUnopenedRecording.getState().keep(id, dismiss);
  });
  useEffect(() => {
    const saved = takeSavedRecording();
    if (saved) showSavedMoment(saved.momentId, saved.recordingKey);
  }, []);
  useEffect(() => {
    if (lastSavedMomentId === undefined || lastSavedMomentId === toldMomentId) return;
    toldMomentId = lastSavedMomentId;
    tellSaved(lastSavedMomentId);
  }, [lastSavedMomentId]);
}
