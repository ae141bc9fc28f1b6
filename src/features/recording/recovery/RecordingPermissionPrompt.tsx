import { useEffect, useSyncExternalStore } from 'react';
import {
  cancelMicrophoneGuard,
  pendingMicrophoneGuard,
  recheckMicrophoneGuard,
  subscribeMicrophoneGuard,
} from '#features/microphone/devices/guard.ts';
import { openPermissionSettings } from '#features/microphone/devices/permissions.ts';
import { readRecordingPermissionSnapshot } from '#features/microphone/devices/permissionSnapshot.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { restoreLabelKey } from '#features/recorderState/restoreLabelKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Shows a toast while system audio is lost, with a button that captures it again. After the recording, the toast shows
 * that some sound is missing.
 */
function useLostSystemAudioToast(): void {
  const { t } = useTranslation();
  const show = useToast();
  const restore = useRecorderStore((recorder) => recorder.restoreSystemAudio);
  const loss = useRecorderStore((recorder) => recorder.systemAudioLoss);
  useEffect(() => {
    if (!loss) return undefined;
    return show(loss, 'warning', {
      persistent: true,
      action: restore && { label: t(restoreLabelKey()), onClick: restore },
      onClose() {
        // If capturing has failed again, the message belongs to a newer toast, so keep the message.
        if (useRecorderStore.getState().restoreSystemAudio === restore)
          writeRecorder({ systemAudioLoss: undefined });
      },
    });
  }, [restore, loss, show, t]);
}

/** Asks the user for a permission that the recording needs. */
export function RecordingPermissionPrompt() {
  const { t } = useTranslation();
  const isWaiting = useSyncExternalStore(subscribeMicrophoneGuard, pendingMicrophoneGuard);
  const permissionIssue = useRecorderStore((recorder) => recorder.permissionIssue);
  const error = useRecorderStore((recorder) => recorder.error);
  const { clearError } = useRecorderStore.getState();
  useLostSystemAudioToast();
  const kind = isWaiting ? 'microphone' : permissionIssue;

  async function recheck(): Promise<void> {
    if (isWaiting) return recheckMicrophoneGuard();
    const snapshot = await readRecordingPermissionSnapshot();
    const state = kind === 'system-audio' ? snapshot.systemAudio : snapshot.microphone;
    // macOS doesn't report that system audio is allowed, only that it is denied.
    if (state !== 'denied') clearError();
  }

  return (
    <FloatingSheet
      open={kind !== undefined}
      onClose={isWaiting ? cancelMicrophoneGuard : clearError}
      title={t('record.permission.title')}
      width="min(26rem, 100%)"
    >
      <div className="grid gap-4 text-sm">
        {!isWaiting && error && <p>{error}</p>}
        <p className="text-muted">
          {t(
            kind === 'system-audio'
              ? 'record.permission.systemAudioHint'
              : 'record.permission.microphoneHint',
          )}
        </p>
        <div className="flex flex-wrap justify-end gap-2">
          <Button variant="secondary" onClick={() => void openPermissionSettings(kind)}>
            {t('record.permission.openSettings')}
          </Button>
          <Button onClick={() => void recheck()}>{t('record.permission.recheck')}</Button>
        </div>
      </div>
    </FloatingSheet>
  );
}
