import { useState } from 'react';
import { buildConfig } from '#base/buildConfig.ts';
import { randomUuid } from '#base/random.ts';
import { readRecordingPermissionSnapshot } from '#features/microphone/devices/permissionSnapshot.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { useFocusReturn } from '#ui/environment/focusReturn.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { BellOffIcon, CalendarIcon, PlusIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useScheduleReminderStore } from '../reminders/reminderStore.ts';
import { DueReminders } from '../reminders/ScheduleReminderNotice.tsx';
import type { ScheduleEvent } from '../schedule.ts';
import { NotificationSwitch } from './NotificationSwitch.tsx';
import { ScheduleDays } from './ScheduleDays.tsx';
import { ScheduleEditor } from './ScheduleEditor.tsx';
import { useSchedules } from './useSchedules.ts';

const inShell = buildConfig.target === 'shell';

/** Shows the user's appointments by day, and lets the user edit them. */
export default function SchedulesPage() {
  const { t } = useTranslation();
  const showToast = useToast();
  const { schedules, saveDraft, ...changes } = useSchedules();
  const permission = useScheduleReminderStore((store) => store.permission);
  const phone = useLoaded(inShell ? 'phone' : undefined, readRecordingPermissionSnapshot);
  /** The service reminds phones that allow notifications, even while the application is closed. */
  const isAlwaysReminded = phone.value?.notifications === 'granted';
  const [confirm, dialog] = useConfirm();
  /** Set while the form is open. `event` is undefined for a new appointment. `formId` is new for each opening. */
  const [edited, setEdited] = useState<{ event?: ScheduleEvent; formId: string }>();
  const latestEdited = useLatest(edited);
  const editedNow = schedules.value?.find(
    ({ schedule_id }) => schedule_id === edited?.event?.schedule_id,
  );
  // Keep the latest version. If another device then deletes the appointment, saving the form creates it again.
  if (edited && editedNow && editedNow !== edited.event) setEdited({ ...edited, event: editedNow });
  const [shownId, setShownId] = useState<string>();
  function edit(event?: ScheduleEvent): void {
    setEdited({ event, formId: randomUuid() });
    setShownId(undefined);
  }
  const returnFocus = useFocusReturn(edited !== undefined);
  function close(event?: ScheduleEvent): void {
    setEdited(undefined);
    setShownId(event?.schedule_id);
    returnFocus();
  }

  const create = (variant: 'primary' | 'secondary') => (
    <Button variant={variant} size="sm" onClick={() => edit()}>
      <PlusIcon size={16} />
      {t('schedule.new')}
    </Button>
  );
  // The reminders are pinned above the list. While a form is open, they scroll with the page, so that the form has more
  // space.
  const dueReminders = <DueReminders />;
  return (
    <PageFrame pinned={!edited && dueReminders}>
      <PageHeader
        className="vl-full-description"
        title={t('schedule.title')}
        description={t(isAlwaysReminded ? 'schedule.hint' : 'schedule.hintInBrowser')}
        actions={
          <>
            <NotificationSwitch />
            {create(edited ? 'secondary' : 'primary')}
          </>
        }
      />
      {permission === 'denied' && (
        <Notice icon={<BellOffIcon size={16} />}>{t('schedule.notificationDenied')}</Notice>
      )}
      {edited && dueReminders}
      {edited && (
        <ScheduleEditor
          key={edited.formId}
          event={edited.event}
          onSave={async (submitted) => {
            const saved = await saveDraft(submitted, edited.event);
            showToast(t('common.saved'), 'success');
            // The user may have opened another form during the request.
            if (latestEdited.current?.formId === edited.formId) close(saved);
          }}
          onCancel={() => close(edited.event)}
        />
      )}
      <LoadedView loaded={schedules} placeholder={<Skeleton variant="rows" rows={6} />}>
        {(events) =>
          events.length > 0 ? (
            <ScheduleDays
              {...changes}
              events={events}
              confirm={confirm}
              isFormOpen={edited !== undefined}
              shownId={shownId}
              onEdit={edit}
            />
          ) : (
            !edited && (
              <EmptyState
                icon={CalendarIcon}
                title={t('schedule.empty')}
                hint={t(isAlwaysReminded ? 'schedule.emptyHint' : 'schedule.emptyHintInBrowser')}
                action={create('secondary')}
              />
            )
          )
        }
      </LoadedView>
      {dialog}
    </PageFrame>
  );
}
