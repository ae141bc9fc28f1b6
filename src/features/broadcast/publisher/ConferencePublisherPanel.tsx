/*
 * Joins the media connection of a session to the frame that organizers see. `usePublisherMedia`
 * owns the connection; its state decides the picture, the status text and the error, while its
 * functions go to the bar, to the panel's own button and, through `ref`, to the caller.
 */
import { type Ref, useImperativeHandle } from 'react';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { VideoOffIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { ConferenceMediaState } from '../connection/mediaState.ts';
import { ConferenceVideoGrid } from '../feeds/ConferenceVideoGrid.tsx';
import { OwnBroadcastButton } from './OwnBroadcastButton.tsx';
import { PublisherBar } from './PublisherBar.tsx';
import { PublisherFrame } from './PublisherFrame.tsx';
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

/**
 * The connection comes before `ended`: a broadcast that is over but still connected reads as
 * broadcasting. An idle or failed connection gives no text until `ended` is set.
 */
function statusKey({ status }: ConferenceMediaState, ended: boolean) {
  if (status === 'connecting') return 'conference.media.connecting';
  if (status === 'reconnecting') return 'conference.media.reconnecting';
  if (status === 'connected') return 'conference.media.broadcasting';
  return ended ? 'conference.phase.ended' : undefined;
}

/**
 * The specific kinds are tested before `error`, so a device failure that also carries an error
 * keeps its own message. A plain disconnection comes last and shows only without an error.
 */
function errorKey({ error, errorKind }: ConferenceMediaState) {
  if (errorKind === 'unsupported') return 'conference.media.unsupported';
  if (errorKind === 'device') return 'conference.media.deviceFailed';
  if (error) return 'common.operationFailed';
  return errorKind === 'disconnected' ? 'conference.media.disconnected' : undefined;
}

/** Shows the pictures that are sent through a media room. */
function RoomPictures({ media: { videos, status } }: { media: ConferenceMediaState }) {
  if (videos.length > 0)
    return (
      <div className="absolute inset-0">
        <ConferenceVideoGrid feeds={videos} />
      </div>
    );
  return status === 'connecting' ? <Spinner size={20} /> : <VideoOffIcon size={22} />;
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
  // Conference 1 and session 2 give `conference-publisher-preview-1-2`, so panels of different
  // sessions don't share an id in the page.
  const previewId = `conference-publisher-preview-${target.conference_id}-${target.session_id}`;
  const media = usePublisherMedia(target, previewId);
  const { status, transport, start, disconnect, recordingStream } = media;
  // Without a dependency list the handle is renewed after every render, because `start` is a new
  // function each time. Callers should read `ref.current` when they need it, not keep an old
  // handle.
  useImperativeHandle(ref, () => ({ start, stop: disconnect, recordingStream }));

  // A paused recorder counts only while the audience is connected. During a reconnection the text
  // about the connection stays.
  const isPausedOnAir = useRecorderStore(isPaused) && status === 'connected';
  // The preview element is rendered in either case, since `start` passes its id to the connection.
  // This flag only decides whether it is shown or `RoomPictures` takes its place.
  const isPushed = transport === 'volcengine';
  const statusText = isPausedOnAir ? 'conference.recordingControl.paused' : statusKey(media, ended);
  const errorText = errorKey(media);
  return (
    <PublisherFrame
      stage={
        <>
          <div id={previewId} data-shown={isPushed || undefined} className="vl-publisher-preview" />
          {!isPushed && <RoomPictures media={media} />}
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
          {isPausedOnAir && (
            <output className="text-xs text-muted">{t('conference.media.pausedHidden')}</output>
          )}
        </>
      }
      action={!controlled && <OwnBroadcastButton media={media} target={target} />}
    />
  );
}
