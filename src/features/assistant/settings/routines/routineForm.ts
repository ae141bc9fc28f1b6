import { normalizeName } from '#base/normalizeName.ts';
import { truncate } from '#base/truncate.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import {
  formatClockTime,
  formatRoutineCron,
  isValidCustomCron,
  parseRoutineCron,
  type RoutineCronSchedule,
} from '../cron.ts';
import type { RoutineInput, RoutineTrigger } from '../records.ts';

export const routineLimits = { name: 80, instructions: 8000, keywords: 20, keyword: 64 };

export const routineRepeats = ['daily', 'weekdays', 'weekly', 'custom'] as const;

/** The part of a routine that the form edits. `enabled` has its own switch in the list. */
export type RoutineText = Omit<RoutineInput, 'enabled'>;

/** The fields of the form. Fields that are currently hidden keep their values. */
export interface RoutineForm {
  name: string;
  instructions: string;
  /** Empty if the routine uses no skill. */
  skill_name: string;
  mode: 'schedule' | 'event';
  repeat: (typeof routineRepeats)[number];
  /** Day 0 is Sunday. */
  days: number[];
  /** "08:00" */
  time: string;
  time_zone: string;
  cron: string;
  keywords: string[];
}

export type RoutineField = 'name' | 'instructions' | 'cron' | 'time' | 'days';

const newForm = (): RoutineForm => ({
  name: '',
  instructions: '',
  skill_name: '',
  mode: 'schedule',
  repeat: 'weekdays',
  days: [1],
  time: '08:00',
  time_zone: deviceTimeZone(),
  cron: '',
  keywords: [],
});

function triggerFields(trigger: RoutineTrigger): Partial<RoutineForm> {
  if (trigger.kind === 'event') return { mode: 'event', keywords: trigger.keywords };
  const { cron, time_zone } = trigger;
  const schedule = parseRoutineCron(cron);
  if (!schedule) return { time_zone, cron, repeat: 'custom' };
  const time = formatClockTime(schedule.hour, schedule.minute);
  const days = schedule.kind === 'weekly' ? { days: schedule.days } : {};
  return { time_zone, cron, repeat: schedule.kind, time, ...days };
}

/** Returns the form for an existing routine or for a new one. */
export const routineForm = (routine?: RoutineText): RoutineForm => ({
  ...newForm(),
  ...(routine && {
    name: routine.name,
    instructions: routine.instructions,
    skill_name: routine.skill_name ?? '',
    ...triggerFields(routine.trigger),
  }),
});

export function addRoutineKeyword(keywords: string[], typed: string): string[] {
  const keyword = truncate(typed.trim(), routineLimits.keyword);
  const isAdded =
    keyword && !keywords.includes(keyword) && keywords.length < routineLimits.keywords;
  return isAdded ? [...keywords, keyword] : keywords;
}

function cronOf({ repeat, cron, time, days }: RoutineForm): { cron: string } | RoutineField {
  if (repeat === 'custom')
    return isValidCustomCron(cron) ? { cron: cron.trim().replaceAll(/\s+/g, ' ') } : 'cron';
  if (!/^([01]\d|2[0-3]):[0-5]\d$/.test(time)) return 'time';
  if (repeat === 'weekly' && days.length === 0) return 'days';
  const [hour, minute] = time.split(':').map(Number);
  return { cron: formatRoutineCron({ kind: repeat, days, hour, minute } as RoutineCronSchedule) };
}

/** Returns the routine to save, or the name of the first invalid field. */
export function readRoutineForm(form: RoutineForm): RoutineText | RoutineField {
  const name = normalizeName(form.name);
  const instructions = form.instructions.trim();
  if (!name || name.length > routineLimits.name) return 'name';
  if (!instructions || instructions.length > routineLimits.instructions) return 'instructions';
  const input = { name, instructions, skill_name: form.skill_name || undefined };
  if (form.mode === 'event') {
    const keywords = form.keywords.reduce(addRoutineKeyword, []);
    return { ...input, trigger: { kind: 'event', event_type: 'meeting.ready', keywords } };
  }
  const found = cronOf(form);
  if (typeof found === 'string') return found;
  return { ...input, trigger: { kind: 'schedule', ...found, time_zone: form.time_zone } };
}

/** Returns the time zones to choose from, beginning with the user's own and the chosen one. */
export const routineTimeZones = (chosen: string): string[] =>
  [...new Set([deviceTimeZone(), chosen, ...(Intl.supportedValuesOf?.('timeZone') ?? [])])].filter(
    Boolean,
  );

/** The properties of each part of the form. */
export interface RoutinePartProps {
  form: RoutineForm;
  change: (changes: Partial<RoutineForm>) => void;
  /** The invalid field, if there is one. */
  wrong?: RoutineField;
}
