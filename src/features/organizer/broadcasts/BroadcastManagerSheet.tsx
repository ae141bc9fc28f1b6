/*
 * Shows the broadcasts of one session in a sheet, with a link to each public one and a button to
 * delete it. The sheet loads the list and keeps it fresh, the list asks for confirmation and
 * tracks the deletion under way, and the rows only display what they are given. A deletion passes
 * from the row through the confirmation to the sheet, which calls its owner and then refreshes the
 * list.
 */
import { formatDate } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import {
  type OwnBroadcast,
  readOrganizerBroadcasts,
} from '#models/conferences/readOrganizerBroadcasts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { ExternalLinkIcon, RadioIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useKeyedSaving } from '../useKeyedSaving.ts';
import { isOpenBroadcast } from './isOpenBroadcast.ts';

interface BroadcastManagerSheetProps {
  conference: ConferenceRecord;
  /** The session whose broadcasts are shown. The sheet is closed if undefined. */
  session?: ConferenceSessionRecord;
  onClose: () => void;
  /** Resolves to whether the broadcast was deleted. */
  onDelete: (broadcastId: number) => Promise<boolean>;
}

interface BroadcastRowProps {
  numbered: OwnBroadcast;
  /** The path of the page on which the audience sees the broadcast. Undefined if the session isn't public. */
  address?: string;
  /**
   * The id of the broadcast that is being deleted, as a string. Empty if there is none.
   */
  pending: string;
  onDelete: () => void;
}

function BroadcastRow({ numbered, address, pending, onDelete }: BroadcastRowProps) {
  const { t } = useTranslation();
  const { broadcast, number } = numbered;
  const { started_at, live, current } = broadcast;
  // An open broadcast can't be deleted. Its button is only marked with `aria-disabled`, so that it
  // can still be focused and its tooltip can give the reason. That attribute doesn't block clicks,
  // so the handler is left out, too.
  const isOpen = isOpenBroadcast(broadcast);
  // The row being deleted shows its progress, while the buttons of the other rows are disabled. So
  // only one deletion can be started at a time.
  const isPending = pending === String(broadcast.broadcast_id);
  return (
    <li className="flex flex-wrap items-center gap-x-4 gap-y-2 py-3">
      <span className="grid min-w-0 flex-1 basis-[12rem] gap-0.5">
        <span className="flex flex-wrap items-center gap-2 font-medium">
          {t('conference.broadcasts.sequence', { n: number })}
          {live && (
            <Badge tone="danger">
              <span className="inline-flex items-center gap-1">
                <RadioIcon size={11} />
                {t('conference.liveBadge')}
              </span>
            </Badge>
          )}
          {current && !live && <Badge>{t('conference.broadcasts.current')}</Badge>}
        </span>
        <time dateTime={started_at} className="text-sm text-muted tabular-nums">
          {`${formatDate(started_at)} · ${formatTimeOfDay(started_at)}`}
        </time>
      </span>
      {address && (
        <Button asChild variant="ghost" size="sm">
          <a href={publicPageUrl(address)} target="_blank" rel="noreferrer">
            {t('conference.manage.broadcastView')}
            <ExternalLinkIcon size={13} />
          </a>
        </Button>
      )}
      <Button
        variant="ghost"
        size="sm"
        className="text-danger aria-disabled:opacity-45"
        aria-disabled={isOpen || undefined}
        disabled={pending !== '' && !isPending}
        loading={isPending}
        tooltip={isOpen ? t('conference.manage.broadcastDeleteActive') : undefined}
        onClick={isOpen ? undefined : onDelete}
      >
        {t('conference.manage.broadcastDelete')}
      </Button>
    </li>
  );
}

function BroadcastList({
  conference,
  session,
  list,
  onDelete,
}: {
  conference: ConferenceRecord;
  session: ConferenceSessionRecord;
  list: OwnBroadcast[];
  onDelete: (broadcastId: number) => Promise<boolean>;
}) {
  const { t } = useTranslation();
  const toast = useToast();
  // `question` is the element of the confirmation and has to be rendered below, or the user could
  // never answer.
  const [confirm, question] = useConfirm();
  const { pending, save } = useKeyedSaving();
  // The audience can open the pages only if both the conference and the session are published.
  // Otherwise the rows get no link.
  const isPublic = conference.status === 'published' && session.published;

  // The current broadcast is shown on the page of the session itself. The others have addresses
  // that include their own id.
  function addressOf({ broadcast: { broadcast_id, current } }: OwnBroadcast): string | undefined {
    const { slug } = conference;
    const { session_id } = session;
    if (!isPublic) return undefined;
    return current
      ? appRoutes.conferenceSession(slug, session_id)
      : appRoutes.conferenceSessionBroadcast(slug, session_id, broadcast_id);
  }
  // Nothing is marked as pending until the user has confirmed, so cancelling leaves the list as it
  // was.
  async function remove({ broadcast: { broadcast_id }, number }: OwnBroadcast): Promise<void> {
    const isSure = await confirm({
      title: t('conference.manage.broadcastDeleteConfirm', { n: number }),
      description: t('conference.manage.broadcastDeleteDescription'),
      confirmLabel: t('conference.manage.broadcastDelete'),
      danger: true,
    });
    if (!isSure) return;
    // The key must be the id as a string, because the rows compare it with `pending` in that form.
    await save(String(broadcast_id), async () => {
      // The success message depends on the result, so a deletion that resolves to false isn't
      // reported as done.
      if (await onDelete(broadcast_id)) toast(t('conference.manage.broadcastRemoved'), 'success');
    });
  }

  // This return has to stay below the hooks, which React requires to run in the same order on each
  // render.
  if (list.length === 0)
    return <EmptyState compact icon={RadioIcon} title={t('conference.manage.broadcastEmpty')} />;
  return (
    <>
      <ol className="divide-y divide-line">
        {list.map((numbered) => (
          <BroadcastRow
            key={numbered.broadcast.broadcast_id}
            numbered={numbered}
            address={addressOf(numbered)}
            pending={pending}
            onDelete={() => void remove(numbered)}
          />
        ))}
      </ol>
      {question}
    </>
  );
}

/** Lists the broadcasts of a session, so that organizers can open or delete them. */
export function BroadcastManagerSheet({
  conference,
  session,
  onClose,
  onDelete,
}: BroadcastManagerSheetProps) {
  const { t } = useTranslation();
  // The key contains the number of broadcasts, so a change from "7 2" to "7 3" stands for a new
  // list of the same session. It is undefined while the sheet is closed, and the assertion in the
  // loader relies on nothing being loaded then.
  const loaded = useLoaded(session && `${session.session_id} ${session.broadcast_count}`, () =>
    readOrganizerBroadcasts(session!),
  );
  // `reload` serves the retry after a failure, while `refresh` updates a list that is already
  // there. That is why the regular refresh waits until there is a value.
  const { value, error, loading, reload, refresh } = loaded;
  // Refresh the list, because other organizers start, end and delete broadcasts, too.
  useRevalidation(refresh, { eachMinute: true, canRefresh: () => value !== undefined });
  // The refresh is awaited before the result is returned, so the row stays pending until the list
  // is up to date. It also runs if the result is false, as the list may have changed in the
  // meantime. If `onDelete` throws, the refresh is skipped.
  async function remove(broadcastId: number): Promise<boolean> {
    const isDeleted = await onDelete(broadcastId);
    await refresh();
    return isDeleted;
  }
  // The length of the loaded list takes precedence over the count in the session record, which
  // serves until the list has arrived. An empty list counts as 0 and doesn't fall back to the
  // record.
  const count = value?.length ?? session?.broadcast_count;
  // The spinner and the failure appear only without a value, so an error beside a loaded list
  // doesn't hide the list. During a retry, `loading` brings back the spinner in place of the old
  // error.
  return (
    <FloatingSheet
      placement="bottom"
      open={session !== undefined}
      title={
        <>
          {t('conference.manage.broadcastManagerTitle')}
          <small className="block text-sm font-normal text-muted">
            {`${session?.title} · ${t('conference.manage.broadcastCount', { n: count ?? 0 })}`}
          </small>
        </>
      }
      onClose={onClose}
    >
      {!value && (loading || error === undefined) && (
        <output className="flex items-center gap-2 py-6 text-sm text-muted">
          <Spinner size={16} />
          {t('conference.broadcasts.loading')}
        </output>
      )}
      {!value && !loading && error !== undefined && (
        <LoadFailedView message={errorMessage(error)} cause={error} onRetry={reload} />
      )}
      {value && session && (
        <BroadcastList conference={conference} session={session} list={value} onDelete={remove} />
      )}
    </FloatingSheet>
  );
}
