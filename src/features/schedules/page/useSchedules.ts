import { useEffect } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { changeFailure } from '#features/profile/changeFailure.ts';
import { withCursorCheck, collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { refetchAfterConflict } from '#transport/failures/refetchAfterConflict.ts';
import { useOwnList } from '#ui/status/useOwnList.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { schedulesApi } from '../api.ts';
import type { ScheduleEvent } from '../schedule.ts';
import { subscribeScheduleChanges } from '../scheduleChanges.ts';
import { reminderDraftsOf, toReminderInputs } from './reminderDrafts.ts';
import { type ScheduleDraft, toScheduleInput } from './scheduleDraft.ts';

const statuses: ScheduleEvent['status'][] = ['scheduled', 'done', 'cancelled'];

const listAll = () =>
  collectAllPages(
    withCursorCheck((page_token) =>
      schedulesApi.listScheduleEvents({ limit: 100, statuses, page_token }),
    ),
  );

/** Loads the user's appointments, and returns the functions that change them. Only one change runs at a time. */
export function useSchedules() {
  const { t } = useTranslation();
  const showToast = useToast();
  const { saving, save } = useSaving();
  const ownList = useOwnList(listAll, ({ schedule_id }) => schedule_id);
  const { list: schedules, current, put, drop, refresh } = ownList;
  // The assistant may have changed the appointments, so load them again.
  useEffect(
    () => subscribeScheduleChanges(({ type }) => void (type === 'invalidate' && refresh())),
    [refresh],
  );

  const change = (id: string | undefined, work: () => Promise<unknown>, fallback: string) =>
    save(
      async () => {
        try {
          await work();
        } catch (failure) {
          if (id)
            await refetchAfterConflict(failure, {
              read: () => schedulesApi.getScheduleEvent(id),
              put,
              drop: () => drop(id),
            });
          throw failure;
        }
      },
      (failure) => changeFailure(failure, fallback),
    );

  return {
    schedules,
    saving,

    /**
     * Saves a new or edited appointment. If another device has deleted it, it is created again. Returns undefined if
     * saving fails.
     */
    async saveDraft(
      draft: ScheduleDraft,
      form: string,
      opened?: ScheduleEvent,
    ): Promise<ScheduleEvent | undefined> {
      let saved: ScheduleEvent | undefined;
      const work = async () => {
        const known = current().find(({ schedule_id }) => schedule_id === opened?.schedule_id);
        const input = toScheduleInput(draft, known ?? opened);
        saved = known
          ? await schedulesApi.updateScheduleEvent(
              known.schedule_id,
              { ...input, status: known.status },
              known.etag,
            )
          : await schedulesApi.createScheduleEvent(input, form);
        put(saved);
        showToast(t('common.saved'), 'success');
      };
      const isSaved = await change(opened?.schedule_id, work, t('common.saveFailed'));
      return isSaved ? saved : undefined;
    },

    setStatus: (event: ScheduleEvent, status: ScheduleEvent['status']): Promise<boolean> =>
      change(
        event.schedule_id,
        async () => {
          const { schedule_id, content, participant_relation_ids, etag } = event;
          const reminders = toReminderInputs(reminderDraftsOf(event), content.start_at);
          const input = { content, reminders, participant_relation_ids, status };
          put(await schedulesApi.updateScheduleEvent(schedule_id, input, etag));
        },
        t('common.saveFailed'),
      ),

    remove: ({ schedule_id, etag }: ScheduleEvent): Promise<boolean> =>
      change(
        schedule_id,
        async () => {
          await schedulesApi.deleteScheduleEvent(schedule_id, etag).catch(ignoreNotFound);
          drop(schedule_id);
        },
        t('common.deleteFailed'),
      ),
  };
}
