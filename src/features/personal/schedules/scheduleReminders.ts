import '#base/unbuilt.ts';

/** Reminds the user of schedules that are due; `open` shows them. */
export const startScheduleReminders =
  (_userId: number, _open: () => void): (() => void) =>
  () =>
    undefined;
