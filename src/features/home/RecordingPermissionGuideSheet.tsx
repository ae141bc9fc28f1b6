import { isStillWanted } from '#base/isStillWanted.ts';
import { isMobileUserAgent } from '#hosts/visitorDevice.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  AudioLinesIcon,
  BellIcon,
  FolderLockIcon,
  MicIcon,
  MonitorUpIcon,
} from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { RecordingGuide } from '#features/recording/guide/useRecordingGuide.ts';
import {
  hasMicrophoneAccess,
  type PermissionState,
  type RecordingPermissionSnapshot,
} from '#features/microphone/devices/permissionStates.ts';
import { PermissionGuideRow } from './PermissionGuideRow.tsx';

interface RecordingPermissionGuideSheetProps {
  guide: RecordingGuide;
  /** Label of the button that starts the waiting recording. Without a label, the button only closes the sheet. */
  continueLabel?: string;
}

const unread: RecordingPermissionSnapshot = {
  platform: 'web',
  microphone: 'unknown',
  notifications: 'unknown',
  storage: 'unknown',
  systemAudio: 'unknown',
};

/** Returns the group of texts for this platform. */
const textsFor = ({ platform, pausesInBackground }: RecordingPermissionSnapshot) =>
  pausesInBackground ? 'iphone' : platform;

function GuideRows({ guide }: { guide: RecordingGuide }) {
  const { t } = useTranslation();
  const { busy, snapshot = unread } = guide;
  const { platform, microphone, notifications, storage, systemAudio } = snapshot;
  const isPhone = platform === 'android' || platform === 'harmony';

  /** After the user has denied a permission, it can be granted only in the system's settings. */
  const actionFor = (state: PermissionState, hasSettings = true): string | undefined => {
    if (state === 'granted' || state === 'unsupported') return undefined;
    const inSettings = hasSettings && state === 'denied';
    return t(inSettings ? 'record.permission.openSettings' : 'record.guide.allow');
  };

  const microphoneAction = actionFor(microphone, isPhone);
  const texts = textsFor(snapshot);
  const needsPage = texts === 'web' || texts === 'iphone';
  // Phone browsers have their own text, because a phone may turn off the microphone while the page is in the
  // background.
  const isInPhoneBrowser = texts === 'web' && isMobileUserAgent(navigator.userAgent);

  return (
    <ul className="grid gap-4">
      <PermissionGuideRow
        icon={MicIcon}
        title={t('record.guide.microphoneTitle')}
        description={t('record.guide.microphoneDescription')}
        state={microphone}
        action={microphoneAction && busy ? t('common.loading') : microphoneAction}
        onAction={guide.requestMicrophone}
        busy={busy}
      />
      {platform === 'android' && (
        <PermissionGuideRow
          icon={BellIcon}
          title={t('record.guide.notificationTitle')}
          description={t('record.guide.notificationDescription')}
          state={notifications}
          action={actionFor(notifications)}
          onAction={guide.requestNotifications}
          busy={busy}
        />
      )}
      {platform === 'android' && storage !== 'unsupported' && (
        <PermissionGuideRow
          icon={FolderLockIcon}
          title={t('record.guide.storageTitle')}
          description={t('record.guide.storageDescription')}
          state={storage}
          action={actionFor(storage)}
          onAction={guide.requestStorage}
          busy={busy}
        />
      )}
      {platform === 'desktop' && (
        <PermissionGuideRow
          icon={MonitorUpIcon}
          title={t('record.guide.systemAudioTitle')}
          description={t('record.guide.systemAudioDescription')}
          state={systemAudio}
          action={systemAudio === 'denied' ? t('record.permission.openSettings') : undefined}
          onAction={() => guide.openSettings('system-audio')}
          busy={busy}
        />
      )}
      <PermissionGuideRow
        icon={platform === 'web' ? MonitorUpIcon : AudioLinesIcon}
        title={t(`record.guide.${texts}.backgroundTitle`)}
        description={t(
          isInPhoneBrowser
            ? 'record.guide.web.phoneDescription'
            : `record.guide.${texts}.backgroundDescription`,
        )}
        state={needsPage ? 'unsupported' : 'granted'}
        busy={busy}
      />
    </ul>
  );
}

/** Explains which permissions a recording needs, before the system asks for them. */
export function RecordingPermissionGuideSheet({
  guide,
  continueLabel,
}: RecordingPermissionGuideSheetProps) {
  const { t } = useTranslation();
  const { busy, snapshot = unread } = guide;
  const { platform, microphone } = snapshot;
  const isPhone = platform === 'android' || platform === 'harmony';
  const source = useRecorderStore((recorder) => recorder.source);
  const usesOnlySystemAudio = source === 'system' && !isPhone;
  const isUnsupported = microphone === 'unsupported' && !usesOnlySystemAudio;
  const problem = guide.error ?? (isUnsupported ? t('errors.browserNoRecording') : undefined);

  /** Requests the permissions that are still missing. */
  async function requestMissing(): Promise<RecordingPermissionSnapshot | undefined> {
    if (isPhone) return guide.requestRequired();
    return microphone === 'granted' ? snapshot : guide.requestMicrophone();
  }

  async function goOn(): Promise<void> {
    if (!continueLabel) return guide.close();
    // Start now, because the browser allows screen sharing only right after a click.
    const sharesScreen = source !== 'microphone' && platform === 'web';
    if (usesOnlySystemAudio || sharesScreen) return guide.complete();
    const askedAt = Date.now();
    const allowed = await requestMissing();
    // Don't start if the user answered the system's dialog too late.
    const isWanted = isStillWanted('continue', askedAt);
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
        <p className="text-muted">{t(`record.guide.${textsFor(snapshot)}.intro`)}</p>
        <GuideRows guide={guide} />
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
