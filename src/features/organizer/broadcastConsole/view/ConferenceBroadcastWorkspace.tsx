/*
 * Lays out the session for the organizer: a header with status and audience links, the picture,
 * the recording card and a sidebar with transcript and summary. One set of props is handed down to
 * the parts. The transcript comes either from this device's recorder or from a remote live state,
 * and `shownTranscript` brings both into the same shape, so that the layout below needn't know the
 * source. The button in the header opens and closes the remote one.
 */
import './console.css';
import { ConferenceOrganizerCredit } from '#features/conference/frame/ConferenceOrganizerCredit.tsx';
import { ConferenceLiveWorkspace } from '#features/conference/layout/ConferenceLiveWorkspace.tsx';
import { conferenceAudienceLink } from '#features/sharing/conferenceAudienceLink.ts';
import { ConferenceAudienceQr } from '#features/sharing/ConferenceAudienceQr.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ExternalLinkIcon, RadioIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { guideMark } from '../../guideMark.ts';
import { BroadcastRecordingControl } from './BroadcastRecordingControl.tsx';
import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

/** Opens or closes the live transcript of another device's recording. */
function TranscriptButton({
  transcriptConnection,
  onConnectTranscript,
  onDisconnectTranscript,
}: BroadcastWorkspaceProps) {
  const { t } = useTranslation();
  const isConnected = transcriptConnection === 'connected';
  // While connecting, the button is disabled, so that a second click can't start another
  // connection. Its label still offers to connect, since only 'connected' switches both the label
  // and the handler.
  const isConnecting = transcriptConnection === 'connecting';
  return (
    <Button
      variant="secondary"
      size="sm"
      loading={isConnecting}
      disabled={isConnecting}
      onClick={isConnected ? onDisconnectTranscript : onConnectTranscript}
    >
      <RadioIcon size={14} />
      {t(isConnected ? 'conference.disconnectTranscript' : 'conference.connectTranscript')}
    </Button>
  );
}

/** Shows the status and the title of the session, with links for the audience. */
function SessionHeader(props: BroadcastWorkspaceProps) {
  const { t } = useTranslation();
  // The slug and the session id feed both the QR code and the link, so that both lead to the same
  // session.
  const { conference_slug, session_id, session_title, broadcast_sequence } = props.target;
  // `status` is a translation key. Comparing it with 'conference.liveBadge' marks a live session
  // in any language, whereas the translated text would differ.
  const { status, stage } = props.broadcast;
  /** Whether the audience may get sound that this device doesn't record. */
  const isElsewhere = stage === 'interrupted' || stage === 'sentElsewhere';
  // The transcript button needs a handler as well as a fitting stage. Further down, `Boolean`
  // keeps a sequence of 0 from being printed as "0", which React would do with a bare number
  // before `&&`. It also rules out null and undefined, on which the `!` in the hint relies. Before
  // the start, a sequence of 2 gives the hint with n = 2.
  return (
    <div className="-mb-3 grid gap-1.5">
      <div className="flex flex-wrap items-center gap-x-4 gap-y-1 text-xs font-medium">
        <output
          data-live={status === 'conference.liveBadge' || undefined}
          className="flex items-center gap-1.5 data-live:text-danger"
        >
          <RadioIcon size={14} />
          {t(status)}
        </output>
        <ConferenceOrganizerCredit name={props.organizerName ?? ''} />
      </div>
      <PageHeader
        className="max-sm:mb-1"
        title={session_title}
        actions={
          <>
            {isElsewhere && props.onConnectTranscript && <TranscriptButton {...props} />}
            <ConferenceAudienceQr
              conferenceSlug={conference_slug}
              sessionId={session_id}
              sessionTitle={session_title}
              guideTarget="audience-link"
              className={guideMark('audience-link', props.guideTarget).className}
            />
            <Button asChild variant="ghost" size="sm">
              <a
                href={conferenceAudienceLink(conference_slug, session_id)}
                target="_blank"
                rel="noreferrer"
              >
                <ExternalLinkIcon size={14} />
                {t('conference.record.viewPublic')}
              </a>
            </Button>
          </>
        }
      />
      {Boolean(broadcast_sequence) && stage === 'notStarted' && (
        <p className="text-sm text-muted">
          {t('conference.record.newBroadcastHint', { n: broadcast_sequence! })}
        </p>
      )}
    </div>
  );
}

/** Returns the transcript and summary of another device's recording if they are open, otherwise those of this device. */
function shownTranscript(props: BroadcastWorkspaceProps) {
  // The new names are the keys that `state` has below, so the recorder's values can be returned
  // without further mapping.
  const { remoteLiveState, segments, partialSegment: partial, liveSummary: summary } = props;
  // A remote state wins even if this device has segments of its own. If it is still there after
  // the connection ends, its text stays on screen and only `live` becomes false.
  if (remoteLiveState)
    return {
      state: remoteLiveState,
      live: props.transcriptConnection === 'connected',
      heardHere: false,
    };
  // A paused recording keeps its segments on screen but doesn't count as live, since only the
  // phase 'recording' does.
  return {
    state: { segments, partial, summary },
    live: props.phase === 'recording',
    heardHere: true,
  };
}

/**
 * Shows a session to the organizer who broadcasts it: the picture and transcript as the audience gets them, and the
 * controls.
 */
export function ConferenceBroadcastWorkspace(props: BroadcastWorkspaceProps) {
  const { tab, onTabChange, guideTarget } = props;
  // The layout may report a tab other than the two that are kept here. Anything but 'transcript'
  // is passed on as 'summary', so `onTabChange` gets no unknown value. The spread of
  // `shownTranscript` supplies `state`, `live` and `heardHere` together, so that they describe the
  // same source.
  return (
    <PageFrame width="wide" className="vl-conference-session">
      <SessionHeader {...props} />
      <ConferenceLiveWorkspace
        {...shownTranscript(props)}
        sidebarTab={tab}
        onSidebarTabChange={(next) => onTabChange(next === 'transcript' ? next : 'summary')}
        transcriptPaneRef={props.transcriptPaneRef}
        transcriptScrollRef={props.transcriptScrollRef}
        transcriptFollow={props.transcriptFollow}
        onJumpToSegment={props.onJumpToSegment}
        media={
          <div {...guideMark('broadcast-video', guideTarget, 'vl-broadcast-video')}>
            {props.publisher}
          </div>
        }
        mediaInfo={<BroadcastRecordingControl {...props} />}
      />
    </PageFrame>
  );
}
