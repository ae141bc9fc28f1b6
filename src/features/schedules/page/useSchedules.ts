/*
 * Loads all appointments into a list and sends the user's changes to the service. Each change of
 * an existing appointment waits its turn in a queue, then starts from the newest version in the
 * list and sends that version's etag. The answer goes back into the list, so the next change
 * builds on it. A failed change is passed to the conflict handling and then thrown to the caller.
 */
import { useEffect, useState } from 'react';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { withCursorCheck, collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { refetchAfterConflict } from '#transport/failures/refetchAfterConflict.ts';
import { useOwnList } from '#ui/status/useOwnList.ts';
import { schedulesApi } from '../api.ts';
import type { ScheduleEvent } from '../schedule.ts';
import { subscribeScheduleChanges } from '../scheduleChanges.ts';
import { reminderDraftsOf, toReminderInputs } from './reminderDrafts.ts';
import { type SubmittedSchedule, toScheduleInput } from './scheduleDraft.ts';

const statuses: ScheduleEvent['status'][] = ['scheduled', 'done', 'cancelled'];

/**
 * Defined outside the hook, so that it is the same function on every render.
 */
const listAll = () =>
  collectAllPages(
    withCursorCheck((page_token) =>
      schedulesApi.listScheduleEvents({ limit: 100, statuses, page_token }),
    ),
  );

/** Loads the user's appointments, and returns the functions that change them. These throw if the request fails. */
export function useSchedules() {
  const ownList = useOwnList(listAll, ({ schedule_id }) => schedule_id);
  const { list: schedules, current, put, drop, refresh } = ownList;
  // The assistant may have changed the appointments, so load them again.
  useEffect(
    () => subscribeScheduleChanges(({ type }) => void (type === 'invalidate' && refresh())),
    [refresh],
  );
  // The initializer runs once, so all renders of a mounted page share one queue.
  const [changes] = useState(createSerialQueue);

  // Returns undefined for a new appointment, and for one that is no longer in the list.
  const latestOf = (event?: ScheduleEvent) =>
    current().find(({ schedule_id }) => schedule_id === event?.schedule_id);

  /** Changes an appointment after its earlier changes have ended, so that `latestOf` returns their result. */
  const change = <Result>(id: string, work: () => Promise<Result>): Promise<Result> =>
    changes.inTurn(async () => {
      try {
        return await work();
      } catch (failure) {
        await refetchAfterConflict(failure, {
          read: () => schedulesApi.getScheduleEvent(id),
          put,
          drop: () => drop(id),
        });
        // The failure is thrown even after a refetch, so that the form stays open and no success
        // is shown.
        throw failure;
      }
    }, id);

  return {
    schedules,

    /** Saves a new or edited appointment. If another device has deleted it, it is created again. */
    async saveDraft(
      { draft, formId }: SubmittedSchedule,
      opened?: ScheduleEvent,
    ): Promise<ScheduleEvent> {
      const work = async () => {
        // Read only when the work runs, not when the user clicks, because an earlier change may
        // have replaced the etag.
        const known = latestOf(opened);
        // If the appointment is gone from the list, the opened version still supplies its time
        // zone, its participants and the exact times of unchanged fields.
        const input = toScheduleInput(draft, known ?? opened);
        // The form has no field for the status, so an update sends the known one again.
        const saved = known
          ? await schedulesApi.updateScheduleEvent(
              known.schedule_id,
              { ...input, status: known.status },
              known.etag,
            )
          : await schedulesApi.createScheduleEvent(input, formId);
        put(saved);
        return saved;
      };
      // A new appointment has no id yet by which it could wait for other changes.
      return opened ? change(opened.schedule_id, work) : work();
    },

    setStatus: (event: ScheduleEvent, status: ScheduleEvent['status']): Promise<void> =>
      change(event.schedule_id, async () => {
        const latest = latestOf(event) ?? event;
        const { schedule_id, content, participant_relation_ids, etag } = latest;
        // The reminders are sent along with the status, without the cancelled ones. If none are
        // left, the blank row that `reminderDraftsOf` adds is filtered out again.
        const reminders = toReminderInputs(reminderDraftsOf(latest), content.start_at);
        const input = { content, reminders, participant_relation_ids, status };
        put(await schedulesApi.updateScheduleEvent(schedule_id, input, etag));
      }),

    remove: (event: ScheduleEvent): Promise<void> =>
      change(event.schedule_id, async () => {
        const { schedule_id, etag } = latestOf(event) ?? event;
        // An appointment that is already deleted counts as removed, so it leaves the list as well.
        await schedulesApi.deleteScheduleEvent(schedule_id, etag).catch(ignoreNotFound);
        drop(schedule_id);
      }),
  };
}
