import { type Ref, useEffect, useImperativeHandle } from 'react';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { VideoOffIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { ConferenceMediaState } from '../connection/mediaState.ts';
import { ConferenceVideoGrid } from '../feeds/ConferenceVideoGrid.tsx';
import { watchSleep } from '#base/watchSleep.ts';
import { keepSources } from './keptSources.ts';
import { PublisherBar } from './PublisherBar.tsx';
import { PublisherFrame, StartBroadcastButton } from './PublisherFrame.tsx';
import type { ConferencePublisherHandle } from './publisherHandle.ts';
import { usePublisherMedia } from './usePublisherMedia.ts';

interface ConferencePublisherPanelProps {
  ref?: Ref<ConferencePublisherHandle>;
  target: ConferenceRecordingTarget;
  /** Set if the caller starts and ends the broadcast through `ref`. Otherwise the panel shows buttons for that. */
  controlled?: boolean;
  /** Set when the broadcast is over. */
  ended?: boolean;
  /** Connects to the audience again after an error, while the recording continues. */
  onSendAgain?: () => void;
}

function statusKey({ status }: ConferenceMediaState, ended: boolean) {
  if (status === 'connecting') return 'conference.media.connecting';
  if (status === 'reconnecting') return 'conference.media.reconnecting';
  if (status === 'connected') return 'conference.media.broadcasting';
  return ended ? 'conference.phase.ended' : undefined;
}

function errorKey({ error, errorKind }: ConferenceMediaState) {
  if (errorKind === 'unsupported') return 'conference.media.unsupported';
  if (errorKind === 'device') return 'conference.media.deviceFailed';
  if (error) return 'common.operationFailed';
  return errorKind === 'disconnected' ? 'conference.media.disconnected' : undefined;
}

/** Shows organizers the picture that their audience sees, with buttons for camera, screen and microphone. */
export function ConferencePublisherPanel({
  ref,
  target,
  controlled = false,
  ended = false,
  onSendAgain,
}: ConferencePublisherPanelProps) {
  const { t } = useTranslation();
  const previewId = `conference-publisher-preview-${target.conference_id}-${target.session_id}`;
  const media = usePublisherMedia(target, previewId);
  const { status, transport, videos, isLive, start, disconnect } = media;
  const { leaveAudience, recordingStream } = media;
  useImperativeHandle(ref, () => ({ start, stop: disconnect, leaveAudience, recordingStream }));

  // Whether the service has opened a broadcast for this recording.
  const hasBroadcast = useRecorderStore(
    ({ conferenceAttachStatus }) =>
      target.broadcast_id !== undefined || conferenceAttachStatus === 'attached',
  );
  const isPausedOnAir = useRecorderStore(isPaused) && status === 'connected';
  const isSeen = media.cameraEnabled || media.screenShareEnabled;
  const isPushed = transport === 'volcengine';
  const isConnecting = status === 'connecting';
  const statusText =
    isPausedOnAir && !isSeen ? 'conference.recordingControl.paused' : statusKey(media, ended);
  const errorText = errorKey(media);
  function startHere(): void {
    // Forget that the camera was on in an earlier broadcast, so that this broadcast starts without it.
    keepSources({ hasCamera: false }, target.broadcast_id);
    // The panel shows errors from the state of the connection.
    start().catch(() => {});
  }
  // Ends the broadcast after the device has slept. A controlled panel leaves that to its caller.
  useEffect(() => (controlled ? undefined : watchSleep(disconnect)), [controlled, disconnect]);

  const pictures =
    videos.length > 0 ? (
      <div className="absolute inset-0">
        <ConferenceVideoGrid feeds={videos} />
      </div>
    ) : isConnecting ? (
      <Spinner size={20} />
    ) : (
      <VideoOffIcon size={22} />
    );
  return (
    <PublisherFrame
      stage={
        <>
          <div id={previewId} data-shown={isPushed || undefined} className="vl-publisher-preview" />
          {!isPushed && pictures}
          <PublisherBar media={media} status={statusText && t(statusText)} />
        </>
      }
      note={
        <>
          {errorText && (
            <ErrorNotice
              message={t(errorText)}
              onRetry={status === 'error' && !ended ? onSendAgain : undefined}
            />
          )}
          {isPausedOnAir && isSeen && (
            <output className="text-xs text-muted">{t('conference.media.pausedShown')}</output>
          )}
        </>
      }
      action={
        !controlled &&
        (isLive ? (
          <Button variant="ghost" size="sm" onClick={disconnect}>
            {t('conference.media.stopBroadcast')}
          </Button>
        ) : (
          <StartBroadcastButton
            loading={isConnecting}
            disabled={!hasBroadcast}
            onClick={startHere}
          />
        ))
      }
    />
  );
}
