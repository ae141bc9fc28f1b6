/*
 * Shows an organizer the controls to start, resume or end the broadcast of one session. A hook
 * loads the session's broadcasts when they can matter, finds the open one and works out what may
 * be started; the component turns that answer into at most one start control, with a button to end
 * the open broadcast beside it. Ending asks for confirmation, awaits the caller's `onEnd` and then
 * reloads the list, so the controls follow what the service reports. A failed load leaves a retry
 * button.
 */
import { useEffect, useEffectEvent } from 'react';
import { Link } from 'react-router';
import { useConferenceLink } from '#features/conference/useConferenceLink.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import {
  type OwnBroadcast,
  readOrganizerBroadcasts,
} from '#models/conferences/readOrganizerBroadcasts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { RadioIcon, SquareIcon } from '#ui/icons/icons.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { type GuideTarget, guideMark } from '../guideMark.ts';
import { sessionStartAvailability } from './sessionStartAvailability.ts';

interface SessionBroadcastControlsProps {
  conference: ConferenceRecord;
  session: ConferenceSessionRecord;
  /**
   * Disables the start and end controls; the retry button stays usable.
   */
  busy: boolean;
  /** Whether this device can continue an interrupted recording of the session. */
  recoverable: boolean;
  /**
   * Called for a first broadcast only: resuming or starting another one goes through a link to the
   * console instead.
   */
  onStart: () => void;
  /** Ends the broadcast, and shows an error if that fails. */
  onEnd?: (broadcast: ConferenceBroadcastRecord) => Promise<unknown>;
  /** The element that the guide highlights. */
  guideTarget?: GuideTarget;
}

/** Loads the open broadcast of a session, and returns it with what the organizer can start. */
function useOpenBroadcast({
  conference,
  session,
  recoverable,
  onEnd,
}: SessionBroadcastControlsProps) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const { session_id, etag, broadcast_count, live } = session;
  // Without `onEnd`, or for a session with no broadcast, not live and nothing to recover, there is
  // nothing to ask for, and availability rests on the session alone.
  const isNeeded = onEnd !== undefined && (broadcast_count > 0 || live || recoverable);
  // A change in any of these gives another string: session 12 with etag "a", two broadcasts and
  // not live gives "12 a 2 false".
  const subject = [session_id, etag, broadcast_count, live].join(' ');
  const loaded = useLoaded(isNeeded ? subject : undefined, () => readOrganizerBroadcasts(session));
  const { value: broadcasts, error, loading, reload } = loaded;

  // As an effect event it reads the latest texts and `reload` without being a dependency, so a new
  // render alone doesn't report the same error again.
  const reportFailure = useEffectEvent((failure: unknown) => {
    const action = { label: t('common.retry'), onClick: () => void reload() };
    return report(failure, { message: t('common.loadFailed'), action });
  });
  // What `report` returns becomes the effect's cleanup, which React runs when the error changes or
  // the component unmounts.
  useEffect(() => (error === undefined ? undefined : reportFailure(error)), [error]);

  // An ended broadcast doesn't count as open, even if it is still marked resumable.
  const open = broadcasts?.find(({ broadcast }) => broadcast.resumable && !broadcast.ended_at);
  // `false` counts as a report too. With a single broadcast marked `resumable: false` and a
  // session that says it is live, `live` is overridden and the answer is 'another', not 'resume'.
  // An empty list reports nothing, so the session and `recoverable` decide.
  const isReported = broadcasts?.some(({ broadcast }) => broadcast.resumable !== undefined);
  // `isMissing` stays true after a failed first load, until a retry brings a list; `hasFailed`
  // turns false while loading.
  return {
    open,
    // If the service reports which broadcasts can be resumed, ignore what the page knows about the session.
    availability: isReported
      ? sessionStartAvailability(conference, { ...session, live: false }, open !== undefined)
      : sessionStartAvailability(conference, session, recoverable),
    isMissing: isNeeded && broadcasts === undefined,
    hasFailed: error !== undefined && !loading,
    reload,
  };
}

/** Tells the console whether to resume the open broadcast or to start another one. */
const consoleLinks = {
  resume: { query: '?resume=1', label: 'conference.manage.resumeLive' },
  another: { query: '?new_broadcast=1', label: 'conference.manage.startAnotherLive' },
} as const;

interface ConsoleLinkProps extends Pick<
  SessionBroadcastControlsProps,
  'conference' | 'session' | 'guideTarget'
> {
  /**
   * The keys equal two of the availability values, so the component can pass its availability on
   * unchanged.
   */
  to: keyof typeof consoleLinks;
  disabled: boolean;
}

/**
 * A link has no native disabled state, so `disabled` is made up of three parts: the ARIA
 * attribute, removal from the tab order, and a click handler that cancels navigation.
 */
function ConsoleLink({ conference, session, guideTarget, to, disabled }: ConsoleLinkProps) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  const { query, label } = consoleLinks[to];
  return (
    <Button
      asChild
      size="sm"
      {...guideMark('session-start', guideTarget, 'aria-disabled:opacity-45')}
    >
      <Link
        {...linkTo(appRoutes.conferenceRecord(conference.slug, session.session_id) + query)}
        aria-disabled={disabled || undefined}
        tabIndex={disabled ? -1 : undefined}
        onClick={(event) => {
          // React Router doesn't navigate once the default is prevented, and neither does the
          // browser.
          if (disabled) event.preventDefault();
        }}
      >
        <RadioIcon size={14} />
        {t(label)}
      </Link>
    </Button>
  );
}

/** Links to the broadcast console of a session, and ends a broadcast that is still open. */
export function SessionBroadcastControls(props: SessionBroadcastControlsProps) {
  const { conference, session, busy, onStart, onEnd, guideTarget } = props;
  const { t } = useTranslation();
  const [confirm, question] = useConfirm();
  const { saving: ending, save } = useSaving();
  const { has_minutes, status, title } = session;
  const { open, availability, isMissing, hasFailed, reload } = useOpenBroadcast(props);
  // Until the list arrives, availability is only a guess from the session, so nothing can be
  // started on it.
  const disabled = busy || ending || isMissing;

  // Declining the question leaves everything as it was. The number in the question tells the
  // organizer which of several broadcasts is meant.
  async function end({ broadcast, number }: OwnBroadcast): Promise<void> {
    const isSure = await confirm({
      title: t('conference.media.stopBroadcast'),
      description: (
        <span className="grid gap-1">
          <b className="font-semibold">{title}</b>
          <span>{t('conference.broadcasts.sequence', { n: number })}</span>
          <span>{t('conference.editor.endHint')}</span>
        </span>
      ),
      confirmLabel: t('conference.media.stopBroadcast'),
      danger: true,
    });
    if (!isSure) return;
    await save(async () => {
      // The button that calls `end` is rendered only if `onEnd` is set. Its result isn't read:
      // once it resolves, the reloaded list decides what is shown, and if it rejects, the reload
      // is skipped.
      await onEnd!(broadcast);
      await reload();
    }, t('common.operationFailed'));
  }

  // While ending, the end button shows its loading state instead of the disabled one. An
  // unavailable session that has minutes gets no start control; without minutes, a scheduled one
  // is told to publish, since only an unpublished conference or session can then be the cause.
  return (
    <>
      {availability === 'first' && (
        <Button
          variant="secondary"
          size="sm"
          disabled={disabled}
          onClick={onStart}
          {...guideMark('session-start', guideTarget)}
        >
          <RadioIcon size={14} />
          {t('conference.manage.startLive')}
        </Button>
      )}
      {(availability === 'resume' || availability === 'another') && (
        <ConsoleLink {...{ conference, session, guideTarget, disabled }} to={availability} />
      )}
      {open && onEnd && (
        <Button
          variant="secondary"
          size="sm"
          loading={ending}
          disabled={disabled && !ending}
          onClick={() => void end(open)}
        >
          <SquareIcon size={13} />
          {t('conference.media.stopBroadcast')}
        </Button>
      )}
      {availability === 'unavailable' && !has_minutes && (
        <Button
          variant="secondary"
          size="sm"
          aria-disabled
          tooltip={t(
            status === 'scheduled'
              ? 'conference.manage.publishToStart'
              : 'conference.manage.sessionNotScheduled',
          )}
          {...guideMark('session-start', guideTarget, 'opacity-45')}
        >
          <RadioIcon size={14} />
          {t('conference.manage.startLive')}
        </Button>
      )}
      {hasFailed && (
        <Button variant="ghost" size="sm" onClick={() => void reload()}>
          {t('common.retry')}
        </Button>
      )}
      {question}
    </>
  );
}
