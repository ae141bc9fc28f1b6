/*
 * Turns a routine's trigger into a sentence for the user. Schedules are parsed from cron and
 * described by kind, with the raw expression shown if the form has no such kind; event triggers
 * are described by their keywords.
 */
import type { Translate } from '#i18n/texts.ts';
import { formatClockTime, parseRoutineCron } from './cron.ts';
import type { RoutineTrigger } from './records.ts';

const texts = 'assistant.settings.routines.trigger';

function describeCron(cron: string, t: Translate): string {
  const schedule = parseRoutineCron(cron);
  if (!schedule) return t(`${texts}.custom`, { cron: cron.trim() });
  const time = formatClockTime(schedule.hour, schedule.minute);
  if (schedule.kind !== 'weekly') return t(`${texts}.${schedule.kind}`, { time });
  // The cast only satisfies the type of the translation key; the days run from 0 to 6. They are
  // sorted, so Sunday is named first.
  const names = schedule.days.map((day) => t(`${texts}.weekday.${day as 0}`));
  return t(`${texts}.weekly`, { days: names.join(t(`${texts}.daySeparator`)), time });
}

/** Describes for the user when a routine runs. Names the time zone only if it differs from `zone`, the user's own. */
export function describeRoutineTrigger(
  trigger: RoutineTrigger,
  t: Translate,
  zone?: string,
): string {
  if (trigger.kind === 'schedule') {
    const text = describeCron(trigger.cron, t);
    // Without a `zone` to compare with, the trigger's own zone is not mentioned, even if it
    // differs.
    if (!zone || zone === trigger.time_zone) return text;
    return t(`${texts}.withZone`, { text, zone: trigger.time_zone });
  }
  if (trigger.keywords.length === 0) return t(`${texts}.eventAny`);
  const keywords = trigger.keywords.map((keyword) => t(`${texts}.keyword`, { keyword }));
  return t(`${texts}.eventKeywords`, { keywords: keywords.join(t(`${texts}.keywordOr`)) });
}
