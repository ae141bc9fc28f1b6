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
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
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

/**
 * Shows a session to the organizer who broadcasts it: the picture and transcript as the audience gets them, and the
 * controls.
 */
export function ConferenceBroadcastWorkspace(props: BroadcastWorkspaceProps) {
  const { t } = useTranslation();
  const { target, remoteLiveState, tab, onTabChange, guideTarget, error } = props;
  const { conference_slug, session_id, session_title, broadcast_sequence } = target;
  const { status, stage } = props.broadcast;
  /** Whether the audience may get sound that this device doesn't record. */
  const isElsewhere = stage === 'interrupted' || stage === 'sentElsewhere';
  const isLive = remoteLiveState
    ? props.transcriptConnection === 'connected'
    : props.phase === 'recording';
  return (
    <PageFrame width="wide" className="vl-conference-session">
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
                className={guideMark('audience-link', guideTarget).className}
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
      <ConferenceLiveWorkspace
        state={
          remoteLiveState ?? {
            segments: props.segments,
            partial: props.partialSegment,
            summary: props.liveSummary,
          }
        }
        live={isLive}
        heardHere={!remoteLiveState}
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
      {error && <ErrorNotice message={error} />}
    </PageFrame>
  );
}
