import type {
  PermissionState,
  RecordingPermissionSnapshot,
} from '#features/microphone/devices/permissionStates.ts';
import type { RecordingGuide } from '#features/recording/guide/useRecordingGuide.ts';
import { isMobileUserAgent } from '#hosts/visitorDevice.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  AudioLinesIcon,
  BellIcon,
  FolderLockIcon,
  MicIcon,
  MonitorUpIcon,
} from '#ui/icons/icons.ts';
import { PermissionGuideRow } from './PermissionGuideRow.tsx';

interface PermissionGuideRowsProps {
  guide: RecordingGuide;
  snapshot: RecordingPermissionSnapshot;
  /** The group of texts for this platform. */
  texts: RecordingPermissionSnapshot['platform'] | 'iphone';
}

/** Lists the permissions that a recording needs on this platform, and what it does in the background. */
export function PermissionGuideRows({ guide, snapshot, texts }: PermissionGuideRowsProps) {
  const { t } = useTranslation();
  const { busy } = guide;
  const { platform, microphone, notifications, storage, systemAudio } = snapshot;
  const isAndroidOrHarmony = platform === 'android' || platform === 'harmony';

  /** After the user has denied a permission, it can be granted only in the system's settings. */
  const actionFor = (state: PermissionState, hasSettings = true): string | undefined => {
    if (state === 'granted' || state === 'unsupported') return undefined;
    const inSettings = hasSettings && state === 'denied';
    return t(inSettings ? 'record.permission.openSettings' : 'record.guide.allow');
  };

  const microphoneAction = actionFor(microphone, isAndroidOrHarmony);
  /** Whether the recording pauses or ends if the user leaves the page. */
  const needsOpenPage = texts === 'web' || texts === 'iphone';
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
        // Only a recording that continues in the background gets the mark "Allowed".
        state={needsOpenPage ? 'unsupported' : 'granted'}
        busy={busy}
      />
    </ul>
  );
}
