/*
 * Gives a user to-dos, appointments with reminders, and a registered phone. All dates are relative
 * to the moment of the call, so the plans lie around the present day whenever the samples are
 * created. The lists are written with plain dates and minutes, and `addSamplePlans` converts them
 * to timestamps.
 */
import { randomUUID } from 'node:crypto';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { PushDeviceSchema, PushPlatform } from '#schema/vorlane/operations/v1/push_device_pb.ts';
import {
  ScheduleEventStatus,
  ScheduleReminderStatus,
} from '#schema/vorlane/profile/v1/schedule_pb.ts';
import { clockIn } from '../core/days.ts';
import type { State } from '../core/state.ts';
import { pushDevicesOf } from '../personal/pushDevices.ts';
import { addScheduleEvent } from '../personal/schedules.ts';
import { addTodo } from '../personal/todos.ts';

/**
 * In milliseconds, to match `getTime()`.
 */
const minute = 60_000;

/**
 * A function, so that the dates are worked out when the samples are added and not when the module
 * is loaded. The same holds for `appointments`.
 */
const todos = () => [
  { title: 'Find out how much a van with a tail lift costs', due: clockIn(2, 18) },
  { title: 'Photograph the tools that nobody borrows', content: 'Daylight, one picture for each.' },
  { title: 'Write to the four people who help with the move', due: clockIn(1, 12) },
];

/**
 * `leads` are minutes before the start. The electrician comes at 14:00, so 30 and 120 give
 * reminders at 13:30 and 12:00.
 */
const appointments = () => [
  { title: 'The last boxes leave the old workshop', start: clockIn(-1, 17), isDone: true },
  {
    title: 'Electrician at Mill Lane',
    notes: 'Have him look at the socket for the lathe.',
    location: 'Mill Lane 4',
    start: clockIn(1, 14),
    end: clockIn(1, 15),
    leads: [30, 120],
  },
  { title: 'Lunch with Nadia', start: clockIn(3, 12, 30), leads: [60] },
];

/** Adds to-dos and appointments for the next days, and a phone for the reminders. */
export function addSamplePlans(state: State, uid: number) {
  // A to-do without `due` passes `undefined` on and so has no due date; only a real date is
  // converted.
  for (const { title, content, due } of todos())
    addTodo(state, uid, { content: { title, content, dueAt: due && timestampFromDate(due) } });
  // Without `leads` an appointment gets an empty list of reminders, as the one that is already
  // done.
  for (const { title, notes, location, start, end, leads = [], isDone } of appointments()) {
    // The time zone is that of the machine on which the service runs. A finished appointment
    // counts as completed at its start, since it has no end.
    addScheduleEvent(state, uid, {
      content: {
        title,
        notes,
        location,
        timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
        startAt: timestampFromDate(start),
        endAt: end && timestampFromDate(end),
      },
      reminders: leads.map((lead) => ({
        reminderId: randomUUID(),
        occurrenceId: randomUUID(),
        status: ScheduleReminderStatus.PENDING,
        remindAt: timestampFromDate(new Date(start.getTime() - lead * minute)),
      })),
      status: isDone ? ScheduleEventStatus.DONE : ScheduleEventStatus.SCHEDULED,
      completedAt: isDone ? timestampFromDate(start) : undefined,
    });
  }
  const now = timestampFromDate(new Date());
  // The device id is fixed and is also the key under which the phone is stored for this user.
  // Schedule reminders are switched on, to go with the appointments above.
  const phone = create(PushDeviceSchema, {
    deviceId: 'sample-phone',
    platform: PushPlatform.APNS,
    appVersion: '2.4.0',
    osVersion: '18.2',
    scheduleReminderEnabled: true,
    summaryCompletedEnabled: true,
    registeredAt: now,
    updatedAt: now,
  });
  pushDevicesOf(state).put(uid, phone.deviceId, phone);
}
