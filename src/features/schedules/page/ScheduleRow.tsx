/*
 * Renders one appointment as a list item with its times, title, details and actions. The row keeps
 * no copy of the appointment: a change of status or a deletion goes to the parent through
 * callbacks, and the row shows whatever `event` it is given next. `ScheduleRow` hands the
 * callbacks on to `ScheduleActions`, where a single saving flag disables all the controls while a
 * change runs. `ScheduleDetails` only displays.
 */
import type { Ref } from 'react';
import { changeFailure } from '#features/profile/changeFailure.ts';
import { formatShortDateTime } from '#i18n/dates.ts';
import { formatList } from '#i18n/formatList.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { MoreMenu } from '#ui/common/MoreMenu.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import { BellIcon, CheckIcon, MapPinIcon } from '#ui/icons/icons.ts';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { ScheduleEvent } from '../schedule.ts';
import { reminderLeadLabel } from './reminderLeadLabel.ts';

export interface ScheduleRowProps {
  ref?: Ref<HTMLLIElement>;
  event: ScheduleEvent;
  confirm: Confirm;
  /**
   * Must reject if the change fails, as must `remove`, because the message for the user is made
   * from the failure that `save` receives.
   */
  setStatus: (event: ScheduleEvent, status: ScheduleEvent['status']) => Promise<void>;
  remove: (event: ScheduleEvent) => Promise<void>;
  onEdit: () => void;
}

/**
 * In milliseconds, to match the differences between results of `Date.parse`. A day is 86,400,000.
 */
const minute = 60_000;
const day = 24 * 60 * minute;

export function ScheduleRow({ ref, event, ...actions }: ScheduleRowProps) {
  const { t } = useTranslation();
  const { content, status } = event;
  // Appointments that are done or cancelled are both muted and labelled with their status, but
  // only the title of a cancelled one is struck through.
  const isOpen = status === 'scheduled';
  // An end less than 24 hours after the start is shown as a time alone, even past midnight: 22:00
  // to 01:00 lasts 10,800,000 ms. A longer appointment also needs the date of its end. Without an
  // end, the difference is NaN and the comparison is false, so `formatShortDateTime` receives the
  // missing value.
  const lasts = Date.parse(content.end_at ?? '') - Date.parse(content.start_at);
  const formatEnd = lasts < day ? formatTimeOfDay : formatShortDateTime;
  return (
    <li ref={ref} className="flex flex-wrap items-start gap-x-4 gap-y-1 py-3 sm:flex-nowrap">
      <p className="w-24 shrink-0 text-sm text-muted tabular-nums">
        {`${formatTimeOfDay(content.start_at)}${content.end_at ? '–' : ''}`}
        <span className="inline-block">{formatEnd(content.end_at)}</span>
      </p>
      <div className="order-last min-w-0 basis-full text-sm sm:order-none sm:flex-1 sm:basis-0">
        <p className={cn('font-medium wrap-anywhere', !isOpen && 'text-muted')}>
          <span className={cn(status === 'cancelled' && 'line-through')}>{content.title}</span>
          {!isOpen && (
            <span className="ml-2 rounded-full bg-surface px-2 py-0.5 text-xs font-normal">
              {t(`schedule.status.${status}`)}
            </span>
          )}
        </p>
        <ScheduleDetails event={event} />
      </div>
      <ScheduleActions event={event} {...actions} />
    </li>
  );
}

function ScheduleDetails({ event: { content, reminders } }: Pick<ScheduleRowProps, 'event'>) {
  const { t } = useTranslation();
  // Turns each reminder into its distance from the start, the earliest reminder first. For a start
  // at 09:00, reminders at 08:50 and 08:00 give 600,000 and 3,600,000 ms, which become 60 and then
  // 10 minutes. A reminder after the start has a negative distance and is shown as 0 minutes.
  // Reminders with any status other than cancelled are listed.
  const leads = reminders
    .filter(({ status }) => status !== 'cancelled')
    .map(({ remind_at }) => Date.parse(content.start_at) - Date.parse(remind_at))
    .sort((one, other) => other - one)
    .map((lead) => reminderLeadLabel(Math.max(0, Math.round(lead / minute)), t));
  const line = 'flex items-center gap-1.5 wrap-anywhere [&>svg]:shrink-0';
  return (
    <>
      <div className="flex flex-wrap gap-x-4 text-xs text-muted">
        {content.location && (
          <span className={line}>
            <MapPinIcon size={13} aria-hidden />
            {content.location}
          </span>
        )}
        <span className={line}>
          {leads.length > 0 && <BellIcon size={13} aria-hidden />}
          {formatList(leads) || t('schedule.noReminder')}
        </span>
      </div>
      {content.notes && (
        <p className="mt-1 wrap-anywhere whitespace-pre-line text-muted">{content.notes}</p>
      )}
    </>
  );
}

function ScheduleActions({ event, confirm, setStatus, remove, onEdit }: ScheduleRowProps) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  const { status, content } = event;
  const { title } = content;

  // The parameter hides the current `status` of the row: inside this function, the name means the
  // wanted one.
  const change = (status: ScheduleEvent['status']) =>
    void save(
      () => setStatus(event, status),
      (failure) => changeFailure(failure, t('common.saveFailed')),
    );

  // The question is asked outside `save`, so the row doesn't count as saving while the user
  // decides, and a refusal sends nothing.
  async function removeConfirmed(): Promise<void> {
    const isSure = await confirm({
      title: t('schedule.deleteTitle'),
      description: title,
      confirmLabel: t('common.delete'),
      danger: true,
    });
    if (!isSure) return;
    await save(
      () => remove(event),
      (failure) => changeFailure(failure, t('common.deleteFailed')),
    );
  }

  // The offered changes leave out the current status. A scheduled appointment can be marked done
  // or cancelled, a done one cancelled or reopened, and a cancelled one marked done or reopened.
  // Editing and deleting are offered in each case.
  return (
    <div className="-my-1 ml-auto flex shrink-0 pointer-coarse:gap-3">
      {status !== 'done' && (
        <Button
          variant="ghost"
          size="icon-sm"
          disabled={saving}
          tooltip={t('schedule.markDone')}
          aria-label={t('schedule.markDoneNamed', { title })}
          onClick={() => change('done')}
        >
          <CheckIcon size={16} />
        </Button>
      )}
      <EditIconButton
        disabled={saving}
        tooltip={t('common.edit')}
        label={t('common.editNamed', { name: title })}
        onClick={onEdit}
      />
      <MoreMenu label={t('schedule.ui2.more', { title })} disabled={saving}>
        {status !== 'cancelled' && (
          <DropdownMenu.Item onSelect={() => change('cancelled')}>
            {t('schedule.cancel')}
          </DropdownMenu.Item>
        )}
        {status !== 'scheduled' && (
          <DropdownMenu.Item onSelect={() => change('scheduled')}>
            {t('schedule.ui2.reopen')}
          </DropdownMenu.Item>
        )}
        <DropdownMenu.Separator />
        <DropdownMenu.Item danger onSelect={() => void removeConfirmed()}>
          {t('common.delete')}
        </DropdownMenu.Item>
      </MoreMenu>
    </div>
  );
}
