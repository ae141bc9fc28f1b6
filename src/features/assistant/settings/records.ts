import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { create } from '#schema/runtime.ts';
import type { Memory as MemoryMessage } from '#schema/vorlane/assistant/v1/memory_pb.ts';
import {
  type Routine as RoutineMessage,
  type RoutineRun as RoutineRunMessage,
  RoutineRunStatus,
  RoutineSchema,
} from '#schema/vorlane/assistant/v1/routine_pb.ts';
import type {
  LibrarySkill as LibrarySkillMessage,
  Skill as SkillMessage,
} from '#schema/vorlane/assistant/v1/skill_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

/** The trigger of a routine: a schedule or an event. */
export type RoutineTrigger =
  /** `cron` has five fields, from the minute to the day of the week. */
  | { kind: 'schedule'; cron: string; time_zone: string }
  /** If there are keywords, the routine runs only if at least one of them was said. */
  | { kind: 'event'; event_type: 'meeting.ready'; keywords: string[] };

/** The fields of a routine that the user can edit. */
export interface RoutineInput {
  name: string;
  instructions: string;
  skill_name?: string;
  trigger: RoutineTrigger;
  enabled: boolean;
}

/** Instructions that the assistant carries out automatically. */
export interface Routine extends RoutineInput {
  routine_id: string;
  next_run_at?: string;
  last_run_at?: string;
  last_status?: WordOf<typeof RoutineRunStatus>;
  drafted_by_assistant: boolean;
  /** The id of the thread that receives the results. */
  session_id?: string;
  created_at?: string;
  updated_at?: string;
}

export interface RoutineRun {
  run_id: string;
  status: WordOf<typeof RoutineRunStatus>;
  /** A short name for the cause of the run. */
  trigger: string;
  started_at?: string;
  finished_at?: string;
  /** The reason why the run was skipped. */
  reason?: string;
}

/** The fields of a skill that the user can edit. */
export interface SkillInput {
  /** The name that the user types after a slash to use the skill. */
  name: string;
  title: string;
  description: string;
  instructions: string;
}

export interface Skill extends SkillInput {
  skill_id: string;
  /** The id of the library skill from which this skill was installed. */
  library_id?: string;
  updated_at?: string;
}

export interface LibrarySkill extends SkillInput {
  library_id: string;
  category: string;
  installed: boolean;
}

export interface MemoryEntry {
  entry_id: string;
  text: string;
  /** Whether the assistant has learned the text in a conversation. Otherwise, the user has typed it. */
  from_conversation: boolean;
  updated_at?: string;
}

/** The texts that the assistant remembers about the user. */
export interface Memory {
  enabled: boolean;
  entries: MemoryEntry[];
  /** Sent with every change, so that the service can detect conflicts. */
  version: string;
}

function requireValue(value: string, name: string): string {
  if (!value) throw invalidReply(`assistant ${name} missing`);
  return value;
}

function mapTrigger({ trigger }: RoutineMessage): RoutineTrigger {
  if (trigger.case === 'schedule') {
    const { cron, timeZone } = trigger.value;
    return {
      kind: 'schedule',
      cron: requireValue(cron, 'routine cron'),
      time_zone: requireValue(timeZone, 'routine time zone'),
    };
  }
  if (trigger.case === 'event') {
    const { eventType: event_type, keywords } = trigger.value;
    if (event_type !== 'meeting.ready') throw new Error(`Unsupported routine event: ${event_type}`);
    return { kind: 'event', event_type, keywords };
  }
  throw invalidReply('routine trigger missing');
}

export const mapRoutine = (routine: RoutineMessage): Routine => ({
  trigger: mapTrigger(routine),
  routine_id: requireValue(routine.routineId, 'routine id'),
  name: routine.name,
  instructions: routine.instructions,
  skill_name: routine.skillName || undefined,
  enabled: routine.enabled,
  next_run_at: timestampToIso(routine.nextRunAt),
  last_run_at: timestampToIso(routine.lastRunAt),
  last_status: enumWord(RoutineRunStatus, routine.lastStatus),
  drafted_by_assistant: routine.draftedByAssistant,
  session_id: routine.sessionId || undefined,
  created_at: timestampToIso(routine.createdAt),
  updated_at: timestampToIso(routine.updatedAt),
});

export const routineToWire = ({ trigger, ...input }: RoutineInput) =>
  create(RoutineSchema, {
    name: input.name,
    instructions: input.instructions,
    skillName: input.skill_name,
    enabled: input.enabled,
    trigger:
      trigger.kind === 'schedule'
        ? { case: 'schedule', value: { cron: trigger.cron, timeZone: trigger.time_zone } }
        : {
            case: 'event',
            value: { eventType: trigger.event_type, keywords: trigger.keywords },
          },
  });

export function mapRoutineRun(run: RoutineRunMessage): RoutineRun {
  const status = enumWord(RoutineRunStatus, run.status);
  if (!status) throw invalidReply('routine run status missing');
  return {
    run_id: requireValue(run.runId, 'routine run id'),
    status,
    trigger: run.trigger,
    started_at: timestampToIso(run.startedAt),
    finished_at: timestampToIso(run.finishedAt),
    reason: run.reason || undefined,
  };
}

export const mapSkill = (skill: SkillMessage): Skill => ({
  skill_id: requireValue(skill.skillId, 'skill id'),
  name: requireValue(skill.name, 'skill name'),
  title: skill.title,
  description: skill.description,
  instructions: skill.instructions,
  library_id: skill.libraryId || undefined,
  updated_at: timestampToIso(skill.updatedAt),
});

export const mapLibrarySkill = (skill: LibrarySkillMessage): LibrarySkill => ({
  library_id: requireValue(skill.libraryId, 'library skill id'),
  name: skill.name,
  title: skill.title,
  description: skill.description,
  instructions: skill.instructions,
  category: skill.category,
  installed: skill.installed,
});

export const mapMemory = ({ enabled, entries, version }: MemoryMessage): Memory => ({
  enabled,
  version,
  entries: entries.map((entry) => ({
    entry_id: requireValue(entry.entryId, 'memory entry id'),
    text: entry.text,
    from_conversation: entry.fromConversation,
    updated_at: timestampToIso(entry.updatedAt),
  })),
});
