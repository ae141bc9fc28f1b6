/*
 * Joins the media of a session or venue and shows what the connection delivers. `join` picks the
 * request, and the connection hook uses it to connect. The resulting state decides what `stage`
 * draws: a CDN player, a grid of video feeds, a note or a button. While the CDN player runs, it
 * calls `refreshEndpoints`, which joins again to get addresses that work for longer.
 */
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { RadioIcon } from '#ui/icons/icons.ts';
import type { ConferenceMediaState } from '../connection/mediaState.ts';
import { useConferenceMediaConnection } from '../connection/useConferenceMediaConnection.ts';
import { playableEndpoints } from '../connection/viewerConnection.ts';
import { ConferenceRemoteAudio } from '../feeds/ConferenceRemoteAudio.tsx';
import { ConferenceVideoGrid } from '../feeds/ConferenceVideoGrid.tsx';
import { ConferencePlaybackGuard } from '../playback/ConferencePlaybackGuard.tsx';
import { ConferenceCdnPlayer } from './ConferenceCdnPlayer.tsx';
import { StageNote } from './StageNote.tsx';

interface ConferenceLiveViewerProps {
  slug: string;
  sessionId: number;
  venueId?: number;
  /** If undefined, the viewer sees the current broadcast of the venue. */
  broadcastId?: number;
  /** Set when the broadcast is over. */
  hasEnded: boolean;
  /** Set if the viewer has watched an earlier broadcast of this session. This broadcast then starts without a click. */
  watching: boolean;
  onWatch: () => void;
}

/**
 * A known kind of error has its own text, which takes precedence over `error`. The text of `error`
 * itself appears only for other kinds, and a general text if there is no `error` either.
 */
function useErrorText({ error, errorKind }: ConferenceMediaState): string {
  const { t } = useTranslation();
  if (errorKind === 'unsupported') return t('conference.media.unsupported');
  if (errorKind === 'disconnected') return t('conference.media.disconnected');
  if (errorKind === 'device') return t('conference.media.deviceFailed');
  return error ? errorMessage(error) : t('conference.media.connectionFailed');
}

/** Shows the live picture and sound of a session. Nothing is loaded before the viewer clicks. */
export function ConferenceLiveViewer({
  slug,
  sessionId,
  venueId,
  broadcastId,
  hasEnded,
  watching,
  onWatch,
}: ConferenceLiveViewerProps) {
  const { t } = useTranslation();
  // A given broadcast takes precedence over the venue. With venue 4 and no broadcast, the viewer
  // joins the venue; with venue 4 and broadcast 9, the viewer joins broadcast 9 through the
  // session.
  const join = () =>
    venueId !== undefined && broadcastId === undefined
      ? conferenceApi.joinConferenceVenueMedia(slug, venueId)
      : conferenceApi.joinConferenceSessionMedia(slug, sessionId, broadcastId);
  const media = useConferenceMediaConnection(join);
  // The viewer sees errors from the state of the connection.
  const connect = () => void media.connect().catch(() => {});
  // Reads `watching` when the component mounts and not again. If `onWatch` makes the parent set
  // `watching` later, this doesn't open a second connection beside the one from the click.
  const watchOn = useEffectEvent(() => {
    if (watching) connect();
  });
  useEffect(() => watchOn(), []);
  const errorText = useErrorText(media);
  const { status, playbackEndpoints, playbackExpiresAt = '', videos, audios } = media;
  const isConnected = status === 'connected' || status === 'reconnecting';

  async function refreshEndpoints() {
    const access = await join();
    const endpoints = playableEndpoints(access);
    // An empty list must be an error here. `keepPlaying` catches it and goes on with the old
    // address, so a failed renewal doesn't interrupt a stream that still plays.
    if (endpoints.length === 0) throw new Error('conference CDN playback endpoint is unavailable');
    return { endpoints, expiresAt: access.expires_at };
  }

  // The order of the checks matters, because the first match wins. The end of the broadcast hides
  // a picture that is still available, and CDN endpoints go before single video feeds. The note
  // for `connecting` appears only while there is nothing to play.
  function stage(): ReactNode {
    if (hasEnded) return <StageNote>{t('conference.phase.ended')}</StageNote>;
    if (playbackEndpoints.length > 0) {
      return (
        <ConferenceCdnPlayer
          endpoints={playbackEndpoints}
          expiresAt={playbackExpiresAt}
          refreshEndpoints={refreshEndpoints}
        />
      );
    }
    if (videos.length > 0) return <ConferenceVideoGrid feeds={videos} />;
    if (status === 'connecting') {
      return (
        <StageNote>
          <Spinner size={20} />
          {t('conference.media.connecting')}
        </StageNote>
      );
    }
    // Reached while no picture has arrived. Sound can already be heard at this point, because the
    // remote audio is rendered outside the stage. This also covers `reconnecting`, whose banner
    // then lies over this note.
    if (isConnected) {
      return (
        <StageNote>
          <RadioIcon size={20} />
          {t('conference.media.waiting')}
        </StageNote>
      );
    }
    // The same button serves for the first click and for another attempt after an error. Both call
    // `onWatch` before `connect`, so the parent knows of the viewer's choice even if the
    // connection fails.
    const hasFailed = status === 'error';
    return (
      <StageNote>
        {hasFailed && errorText}
        <Button
          onClick={() => {
            onWatch();
            connect();
          }}
        >
          {!hasFailed && <RadioIcon size={16} />}
          {t(hasFailed ? 'common.retry' : 'conference.media.join')}
        </Button>
      </StageNote>
    );
  }

  return (
    <section aria-label={t('conference.media.viewerTitle')}>
      <ConferencePlaybackGuard active={isConnected} startAudio={media.startAudio}>
        <div className="vl-live-stage">
          {stage()}
          {status === 'reconnecting' && (
            <output className="absolute inset-x-0 top-0 flex items-center justify-center gap-2 bg-black/60 p-2 text-xs">
              <Spinner size={14} />
              {t('conference.media.reconnecting')}
            </output>
          )}
        </div>
        {audios.map(({ id, track }) => (
          <ConferenceRemoteAudio key={id} track={track} />
        ))}
      </ConferencePlaybackGuard>
    </section>
  );
}
