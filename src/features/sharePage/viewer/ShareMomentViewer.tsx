/*
 * Renders a shared moment in one of two layouts. A recording that is still followed gets a wide
 * page with live panes, and everything else gets a reading page with the shared content. The
 * choice is made anew on each render from the content mode and the live state, so the page changes
 * its layout by itself when a new `share` says that the recording is completed. Tab and reading
 * place come from the parent through `ShareTabs`, so they can outlast that change.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { formatDateTime, formatDateTimeHere } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { hasFailed } from '#models/shares/hasFailed.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { UserPlusIcon } from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import type { OpenLink } from '../refetchShare.ts';
import { SharedContent } from './SharedContent.tsx';
import { SharedContentStandIn } from './SharedContentStandIn.tsx';
import type { ShareTabs } from './shareTabs.ts';

/**
 * Only the live layout renders these panes, so their code is loaded through a dynamic import.
 */
const LiveSharePanes = lazyPart(
  'live-share-panes',
  async () => (await import('./LiveSharePanes.tsx')).LiveSharePanes,
);

/**
 * Both layouts take these props, but the live one makes no use of `link`, `seek`,
 * `playedSegmentId` and `notice`.
 */
export interface ShareMomentViewerProps extends ShareTabs {
  share: SharedMomentView;
  /** The link to load again for changes. Undefined while a live connection keeps the content up to date. */
  link?: OpenLink;
  /** Set when only title and summary have loaded. */
  isOpening?: boolean;
  /** The player, and the state of a live recording. */
  recording?: ReactNode;
  /** Plays the recording from a time in milliseconds. */
  seek?: (time: number) => void;
  playedSegmentId?: string;
  /** Name of the deployment that the link comes from. */
  sourceLabel?: string;
  headerActions?: ReactNode;
  /** Shown above the content. */
  notice?: ReactNode;
  footer?: ReactNode;
  /** Where the back button leads if the guest has come from outside the application. */
  backFallback?: string;
}

/**
 * The token is encoded so that it stays a single query value. For example, `a&b` becomes `a%26b`
 * instead of starting a second parameter.
 */
function JoinLink({ referral }: { referral: string }) {
  const { t } = useTranslation();
  const address = `${appRoutes.invite}?referral_source_token=${encodeURIComponent(referral)}`;
  return (
    <Button variant="outline" size="sm" asChild>
      <Link to={address}>
        <UserPlusIcon size={14} />
        {t('share.joinAction')}
      </Link>
    </Button>
  );
}

/**
 * Returns an empty string for a link without an expiry time, so callers can leave the text out
 * with a simple truth check.
 */
function useExpiry({ expires_at }: SharedMomentView): string {
  const { t } = useTranslation();
  return expires_at ? t('share.expiresAt', { time: formatDateTime(expires_at) }) : '';
}

/** Shows a recording that is still being made, with its live transcript and summary. */
function LiveShare({
  share,
  isOpening,
  recording,
  sourceLabel,
  headerActions,
  footer,
  backFallback,
  tab,
  onTabChange,
  placeRef,
}: ShareMomentViewerProps) {
  const { t } = useTranslation();
  const expiry = useExpiry(share);
  const { moment, live, referral_source_token: referral } = share;
  // A failed recording stays in this layout, since only `completed` leaves it. Text that arrived
  // before the failure is still shown: a transcript alone is enough to keep both panes.
  const isFailed = hasFailed(live);
  // Empty panes say that they are waiting for text, but a failed recording gets none.
  const hasPanes = !isFailed || Boolean(share.transcript || live?.markdown);
  // Missing parts are dropped before joining, so no separator is left over. With a date and a
  // source label but no expiry, the line has two parts and one dot.
  const details = [formatDateTimeHere(moment.occurred_at), expiry, sourceLabel].filter(Boolean);
  // The recording is rendered even while the link is opening, but the panes wait for the full
  // content. Their key is the moment's ID, so another moment starts with fresh panes and doesn't
  // inherit scroll and announcement state.
  return (
    <PublicPageShell
      backFallback={backFallback}
      actions={
        <>
          {headerActions}
          {referral && <JoinLink referral={referral} />}
        </>
      }
    >
      <PageFrame width="wide">
        <PageHeader
          title={moment.title || t(`moment.type.${moment.type}`)}
          description={details.join(' · ')}
        />
        {recording}
        {!isOpening && hasPanes && (
          <LiveSharePanes
            key={moment.id}
            transcript={share.transcript}
            markdown={live?.markdown ?? ''}
            isFailed={isFailed}
            tab={tab}
            onTabChange={onTabChange}
            placeRef={placeRef}
          />
        )}
        {footer}
      </PageFrame>
    </PublicPageShell>
  );
}

/**
 * Picks the layout and renders the ordinary one itself. The hooks run before the early return,
 * because React needs the same hooks in the same order when a live recording completes and the
 * other branch is taken.
 */
export function ShareMomentViewer(props: ShareMomentViewerProps) {
  const { t } = useTranslation();
  const { share, isOpening, sourceLabel, seek } = props;
  const expiry = useExpiry(share);
  const { moment, referral_source_token: referral } = share;
  const { content_mode, live } = share;
  // All three conditions are needed. A reply in follow mode without `live` tells nothing about the
  // recording, and a completed one has its final content, so both get the ordinary layout. A state
  // such as failed still counts as live.
  const isLive = content_mode === 'follow_recording' && live && live.state !== 'completed';
  if (isLive) return <LiveShare {...props} />;

  const occurredAt = formatDateTimeHere(moment.occurred_at);
  return (
    <PublicPageShell actions={props.headerActions} backFallback={props.backFallback}>
      <PageFrame width="read" bodyClassName="grid content-start gap-6">
        <PageHeader
          hero
          title={moment.title || t(`moment.type.${moment.type}`)}
          description={[t('share.sharedMoment'), sourceLabel].filter(Boolean).join(' · ')}
        />
        {props.notice}
        {(occurredAt || expiry) && (
          <dl className="flex flex-wrap gap-x-6 gap-y-3 sm:gap-x-10 text-sm">
            {occurredAt && (
              <div>
                <dt className="text-xs text-muted">{t(`moment.type.${moment.type}`)}</dt>
                <dd>{occurredAt}</dd>
              </div>
            )}
            {expiry && (
              <div>
                <dt className="text-xs text-muted">{t('share.fromLink')}</dt>
                <dd>{expiry}</dd>
              </div>
            )}
          </dl>
        )}
        {props.recording && (
          // Stays visible while the guest scrolls.
          <div className="sticky top-0 z-10 -my-2 bg-bg py-2 print:hidden">{props.recording}</div>
        )}
        {isOpening ? (
          <SharedContentStandIn share={share} />
        ) : (
          <SharedContent
            share={share}
            link={props.link}
            seek={seek}
            playedSegmentId={props.playedSegmentId}
            tab={props.tab}
            onTabChange={props.onTabChange}
            placeRef={props.placeRef}
          />
        )}
        {referral && (
          <Notice className="print:hidden" action={<JoinLink referral={referral} />}>
            {t('share.joinVorlane')}
          </Notice>
        )}
        {props.footer}
      </PageFrame>
    </PublicPageShell>
  );
}
