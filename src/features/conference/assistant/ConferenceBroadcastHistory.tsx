/*
 * Loads and shows the numbered broadcasts of one session, either as a plain navigation list or,
 * when compact, behind a popover button. The loader collects the pages of records,
 * conferenceBroadcastOrder turns them into numbered entries, and each entry becomes a link.
 * Nothing is listed for a session with fewer than two known broadcasts. A failed load raises a
 * toast with a retry action and also leaves a retry button in the list.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { Link } from 'react-router';
import { formatDate } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';
import {
  conferenceBroadcastOrder,
  type NumberedBroadcast,
} from '#models/conferences/broadcastOrder.ts';
import { appRoutes } from '#routing/paths.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { Button } from '#ui/base/Button.tsx';
import { Popover } from '#ui/base/Popover.tsx';
import { CheckIcon, ChevronDownIcon, HistoryIcon, RadioIcon } from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import './history.css';

interface ConferenceBroadcastHistoryProps {
  slug: string;
  sessionId: number;
  /** Number of broadcasts of the session, as far as the page knows. */
  count: number;
  /** Id of the broadcast that is shown. */
  selectedId?: number;
  /**
   * Never displayed. It is only part of the load key, so that a broadcast going live or ending
   * gives the list a new key.
   */
  selectedLive: boolean;
  /** Set when the list opens from a button. */
  compact?: boolean;
}

function BroadcastLink({
  slug,
  sessionId,
  numbered: { broadcast, number },
  selected,
  compact,
  onChoose,
}: {
  slug: string;
  sessionId: number;
  numbered: NumberedBroadcast<ConferenceBroadcastRecord>;
  selected: boolean;
  compact: boolean;
  onChoose: () => void;
}) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  const { broadcast_id, started_at, current, live } = broadcast;
  // The current broadcast is reached at the session's own address; an earlier one needs its id in
  // the address.
  const address = current
    ? appRoutes.conferenceSession(slug, sessionId)
    : appRoutes.conferenceSessionBroadcast(slug, sessionId, broadcast_id);
  return (
    <Link {...linkTo(address)} aria-current={selected ? 'page' : undefined} onClick={onChoose}>
      <span>
        <b>{t('conference.broadcasts.sequence', { n: number })}</b>
        <small>
          {formatDate(started_at)} · {formatTimeOfDay(started_at)}
        </small>
      </span>
      {live && (
        <em data-live>
          <RadioIcon size={13} />
          {t('conference.liveBadge')}
        </em>
      )}
      {current && !live && <em>{t('conference.broadcasts.current')}</em>}
      {compact && selected && <CheckIcon size={15} />}
    </Link>
  );
}

/**
 * Lists the broadcasts of a session that was broadcast more than once. Each broadcast has its own summary and replay.
 */
export function ConferenceBroadcastHistory({
  slug,
  sessionId,
  count,
  selectedId,
  selectedLive,
  compact = false,
}: ConferenceBroadcastHistoryProps) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [isOpen, setOpen] = useState(false);
  // A count of 0 or 1 withholds the load key and makes the component return null further down.
  const hasHistory = count >= 2;
  // The key joins what the list depends on, for example sharing-streets/1/3/true for three
  // broadcasts while the selected one is live. If one of the four values changes, useLoaded gets a
  // different key.
  const { value, error, reload } = useLoaded(
    hasHistory ? [slug, sessionId, count, selectedLive].join('/') : undefined,
    async () =>
      conferenceBroadcastOrder(
        await collectAllPages((page_token) =>
          conferenceApi.listConferenceSessionBroadcasts(slug, sessionId, {
            limit: 100,
            page_token,
          }),
        ),
      ),
  );
  // An effect event sees the latest texts and reload function without being a dependency of the
  // effect below.
  const reportFailure = useEffectEvent((failure: unknown) =>
    report(failure, {
      message: t('common.loadFailed'),
      action: { label: t('common.retry'), onClick: reload },
    }),
  );
  // Depends on the error alone, so another render with the same failure raises no second toast.
  useEffect(() => {
    if (error !== undefined) reportFailure(error);
  }, [error]);
  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on each render.
  if (!hasHistory) return null;

  const label = t('conference.broadcasts.label');
  // Once loaded, the length of the list replaces the count from the page: with a count of 2 and
  // three loaded entries, the text says 3.
  const countText = t('conference.broadcasts.count', { n: value?.length ?? count });
  // Undefined while the list loads or when no entry has the selected id; the compact button then
  // shows the count instead of a number. The links compare entries by identity, which works
  // because both come from the same loaded array.
  const selected = value?.find(({ broadcast }) => broadcast.broadcast_id === selectedId);
  const list = (
    <nav aria-label={label} className="vl-conference-history">
      <h3>
        <HistoryIcon size={15} />
        {label}
        <small>{countText}</small>
      </h3>
      {!value && error === undefined && <output>{t('conference.broadcasts.loading')}</output>}
      {error !== undefined && (
        <Button variant="ghost" size="sm" onClick={() => void reload()}>
          {t('common.retry')}
        </Button>
      )}
      {value?.map((numbered) => (
        <BroadcastLink
          key={numbered.broadcast.broadcast_id}
          slug={slug}
          sessionId={sessionId}
          numbered={numbered}
          selected={numbered === selected}
          compact={compact}
          onChoose={() => setOpen(false)}
        />
      ))}
    </nav>
  );
  // Both layouts share the list element. Closing on a choice matters only for the popover, since
  // the plain list doesn't read isOpen.
  if (!compact) return list;
  return (
    <Popover.Root open={isOpen} onOpenChange={setOpen}>
      <Popover.Trigger className="vl-conference-history-button">
        <HistoryIcon size={16} />
        <span>
          {label}
          <small>
            {selected ? t('conference.broadcasts.sequence', { n: selected.number }) : countText}
          </small>
        </span>
        <ChevronDownIcon size={15} />
      </Popover.Trigger>
      <Popover.Content align="end" aria-label={label} className="p-2">
        {list}
      </Popover.Content>
    </Popover.Root>
  );
}
