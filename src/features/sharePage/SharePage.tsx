import { useMemo, useRef, useState } from 'react';
import { Link, useParams } from 'react-router';
import type { RecordingPlayerHandle } from '#features/moments/playback/RecordingPlayer.tsx';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { PageSpinner } from '#ui/page/PageSpinner.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';
import { MiniProgramRecentsLink } from './miniProgram/MiniProgramRecentsLink.tsx';
import { SharedRecording } from './SharedRecording.tsx';
import { SharedRecordingStandIn } from './SharedRecordingStandIn.tsx';
import { useShare } from './useShare.ts';
import { ShareMomentViewer } from './viewer/ShareMomentViewer.tsx';
import type { ShareTab } from './viewer/shareTabs.ts';

const labels: Record<string, TextKey | undefined> = {
  'test-public': 'ui2.miniProgram.share.sourceTest',
  pre: 'ui2.miniProgram.share.sourcePre',
};

/** Name of the deployment that the link comes from. Undefined for the public deployment. */
const shareSourceLabel = labels[import.meta.env.VITE_SHARE_ENVIRONMENT as string];

const FollowedShare = lazyPart(
  'followed-share',
  async () => (await import('./follow/FollowedShare.tsx')).FollowedShare,
  (props) => <ShareMomentViewer {...props} isOpening />,
);

const MiniProgramFooter = lazyPart(
  'mini-program-footer',
  async () => (await import('./miniProgram/MiniProgramFooter.tsx')).MiniProgramFooter,
);

interface FailedShareProps {
  failure: unknown;
  onRetry: () => void;
  backFallback?: string;
}

function FailedShare({ failure, onRetry, backFallback }: FailedShareProps) {
  const { t } = useTranslation();
  return (
    <PublicPageShell backFallback={backFallback}>
      <div className="grid flex-1 place-content-center justify-items-center gap-4">
        <LoadFailedView cause={failure} onRetry={onRetry} />
        <Button asChild variant="secondary">
          <Link to={appRoutes.home}>{t('common.backHome')}</Link>
        </Button>
      </div>
    </PublicPageShell>
  );
}

/** Connects the player of the recording to the transcript. */
function useSharedPlayer() {
  /** Null until the recording has loaded. */
  const [player, setPlayer] = useState<RecordingPlayerHandle | null>(null);
  const [playedSegmentId, setPlayedSegmentId] = useState<string>();
  // Keep the same function. A new one would make all lines of the transcript render again whenever the player reaches
  // another line.
  const seek = useMemo(
    () => (player ? (time: number) => player.seekTo(time, { play: true }) : undefined),
    [player],
  );
  return {
    forTranscript: { seek, playedSegmentId },
    forPlayer: { ref: setPlayer, onSegmentChange: setPlayedSegmentId },
  };
}

function SharedPage({ token }: { token: string }) {
  const { attempt, share, isOpening, failure, replace, end, reload } = useShare(token);
  const { t } = useTranslation();
  const inMiniProgram = useIsMiniProgram();
  const { forTranscript, forPlayer } = useSharedPlayer();
  /**
   * The tab that the guest has chosen. Kept here, so that the choice stays when the live view is replaced by the
   * finished summary.
   */
  const [tab, setTab] = useState<ShareTab>();
  const placeRef = useRef<TranscriptAnchor[]>([]);
  usePageTitle(share?.moment.title);
  // The mini program has its own back button.
  const backFallback = inMiniProgram ? undefined : appRoutes.home;

  if (failure !== undefined)
    return <FailedShare failure={failure} onRetry={reload} backFallback={backFallback} />;
  if (!share) return <PageSpinner />;

  const link = { token, onChange: replace, onEnded: end };
  // While the link is opening, only the title and the summary are known.
  const recording = isOpening ? (
    <SharedRecordingStandIn />
  ) : (
    <SharedRecording {...forPlayer} link={link} share={share} />
  );
  const viewer = {
    share,
    isOpening,
    backFallback,
    recording: share.recording_available && recording,
    ...forTranscript,
    tab,
    onTabChange: setTab,
    placeRef,
    ...(inMiniProgram && {
      // Hide the invitation to join, because the mini program has its own way to create an account.
      share: { ...share, referral_source_token: undefined },
      sourceLabel: shareSourceLabel && t(shareSourceLabel),
      headerActions: <MiniProgramRecentsLink />,
      footer: !isOpening && <MiniProgramFooter token={token} moment={share.moment} />,
    }),
  };
  const isFollowed = share.content_mode === 'follow_recording' && share.live?.state !== 'completed';
  if (isOpening || !isFollowed) return <ShareMomentViewer {...viewer} link={link} />;
  return (
    <FollowedShare
      key={attempt}
      {...viewer}
      token={token}
      onCompleted={replace}
      onEnded={end}
      onRetry={reload}
    />
  );
}

/** Shows a shared moment to anybody who has the link. */
export default function SharePage() {
  const { token = '' } = useParams();
  return <SharedPage key={token} token={token} />;
}
