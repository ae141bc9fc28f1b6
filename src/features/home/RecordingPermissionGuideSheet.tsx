/*
 * Draws the sheet that explains the permissions for a recording and decides what its main button
 * does. The `guide` prop owns the open state, the permission snapshot and the calls that ask the
 * system, while the recorder store says which sound source is chosen. A press on the main button
 * closes the sheet, completes the guide at once, or first asks for missing access and completes
 * only if the microphone may then be used.
 */
import { isStillWanted } from '#base/isStillWanted.ts';
import {
  hasMicrophoneAccess,
  type RecordingPermissionSnapshot,
} from '#features/microphone/devices/permissionStates.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { RecordingGuide } from '#features/recording/guide/useRecordingGuide.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { PermissionGuideRows } from './PermissionGuideRows.tsx';

interface RecordingPermissionGuideSheetProps {
  guide: RecordingGuide;
  /** Label of the button that starts the waiting recording. Without a label, the button only closes the sheet. */
  continueLabel?: string;
}

/**
 * Used until the guide has a snapshot, so that the texts and rows can be drawn with every state
 * unknown.
 */
const unread: RecordingPermissionSnapshot = {
  platform: 'web',
  microphone: 'unknown',
  notifications: 'unknown',
  storage: 'unknown',
  systemAudio: 'unknown',
};

/** Explains which permissions a recording needs, before the system asks for them. */
export function RecordingPermissionGuideSheet({
  guide,
  continueLabel,
}: RecordingPermissionGuideSheetProps) {
  const { t } = useTranslation();
  const { busy, snapshot = unread } = guide;
  const { platform, microphone } = snapshot;
  // Only the texts switch to the iPhone wording. The checks below still go by `platform`.
  const texts = snapshot.pausesInBackground ? 'iphone' : platform;
  const isPhone = platform === 'android' || platform === 'harmony';
  const source = useRecorderStore((recorder) => recorder.source);
  // On phones this stays false even for the source 'system', so a recording there still goes
  // through the permission request.
  const usesOnlySystemAudio = source === 'system' && !isPhone;
  // With the source 'system' on a desktop, a missing microphone neither shows the error nor
  // disables the main button.
  const isUnsupported = microphone === 'unsupported' && !usesOnlySystemAudio;
  const problem = guide.error ?? (isUnsupported ? t('errors.browserNoRecording') : undefined);

  // Phones request everything required in one call, even if the microphone is already granted.
  // Elsewhere only the microphone is requested, and a granted one returns the present snapshot
  // without asking.
  async function requestMissing(): Promise<RecordingPermissionSnapshot | undefined> {
    if (isPhone) return guide.requestRequired();
    return microphone === 'granted' ? snapshot : guide.requestMicrophone();
  }

  async function goOn(): Promise<void> {
    if (!continueLabel) return guide.close();
    // Start now, because the browser allows screen sharing only right after a click.
    const sharesScreen = source !== 'microphone' && platform === 'web';
    // Nothing above awaits, so this still runs within the click. The microphone's state isn't
    // checked on this path.
    if (usesOnlySystemAudio || sharesScreen) return guide.complete();
    // Taken before the request, so that the time the user spends in the dialog counts.
    const askedAt = Date.now();
    const allowed = await requestMissing();
    // Don't start if the user answered the system's dialog too late.
    const isWanted = isStillWanted('continue', askedAt);
    // After a late answer, a missing result or a refused microphone, nothing is completed or
    // closed here, and the user can press again.
    if (isWanted && allowed && hasMicrophoneAccess(allowed)) guide.complete();
  }

  return (
    <FloatingSheet
      open={guide.open}
      onClose={guide.close}
      placement="bottom"
      title={t('record.guide.title')}
      width="min(30rem, 100%)"
    >
      <div className="grid gap-5 text-sm">
        <p className="text-muted">{t(`record.guide.${texts}.intro`)}</p>
        <PermissionGuideRows guide={guide} snapshot={snapshot} texts={texts} />
        {problem && <ErrorNotice message={problem} />}
        {platform === 'desktop' && microphone === 'denied' && (
          <Button
            variant="link"
            size="sm"
            className="justify-self-start"
            onClick={() => void guide.openSettings('microphone')}
          >
            {t('record.permission.openSettings')}
          </Button>
        )}
        <p className="text-xs text-faint">{t('record.guide.privacy')}</p>
        <div className="flex flex-wrap justify-end gap-2">
          <Button variant="secondary" disabled={busy} onClick={guide.close}>
            {t('record.guide.later')}
          </Button>
          <Button disabled={busy || isUnsupported} onClick={() => void goOn()}>
            {continueLabel ?? t('record.guide.done')}
          </Button>
        </div>
      </div>
    </FloatingSheet>
  );
}
