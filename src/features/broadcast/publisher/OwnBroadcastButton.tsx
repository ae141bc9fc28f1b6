import { useEffect } from 'react';
import { watchSleep } from '#base/watchSleep.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { Button } from '#ui/base/Button.tsx';
import { StartBroadcastButton } from './PublisherFrame.tsx';
import type { PublisherMedia } from './usePublisherMedia.ts';

interface OwnBroadcastButtonProps {
  media: PublisherMedia;
  target: ConferenceRecordingTarget;
}

/** Starts and ends a broadcast for which the page has no other buttons. Also ends it after the device has slept. */
export function OwnBroadcastButton({ media, target }: OwnBroadcastButtonProps) {
  const { t } = useTranslation();
  const { status, isLive, start, disconnect } = media;
  // Whether the service has opened a broadcast for this recording.
  const hasBroadcast = useRecorderStore(
    ({ conferenceAttachStatus }) =>
      target.broadcast_id !== undefined || conferenceAttachStatus === 'attached',
  );
  useEffect(() => watchSleep(disconnect), [disconnect]);
  // The panel shows errors from the state of the connection.
  const startHere = () => void start().catch(() => {});
  if (isLive)
    return (
      <Button variant="ghost" size="sm" onClick={disconnect}>
        {t('conference.media.stopBroadcast')}
      </Button>
    );
  return (
    <StartBroadcastButton
      loading={status === 'connecting'}
      disabled={!hasBroadcast}
      onClick={startHere}
    />
  );
}
