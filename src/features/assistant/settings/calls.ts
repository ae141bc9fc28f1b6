/*
 * Defines the requests for the assistant's routines, skills, skill library and memory. Bodies are
 * built from the message schemas, and replies that carry data pass through the mappers of
 * `records.ts`, so callers work with the app's records instead of wire messages. Routines and
 * skills are changed one item at a time without a version, whereas changes to the memory carry
 * one.
 */
import {
  DeleteMemoryEntryRequestSchema,
  MemorySchema,
  SaveMemoryEntryRequestSchema,
  SetMemoryEnabledRequestSchema,
} from '#schema/vorlane/assistant/v1/memory_pb.ts';
import {
  CreateRoutineRequestSchema,
  ListRoutineRunsResponseSchema,
  ListRoutinesResponseSchema,
  RoutineRunSchema,
  RoutineSchema,
  RunRoutineRequestSchema,
  SetRoutineEnabledRequestSchema,
  UpdateRoutineRequestSchema,
} from '#schema/vorlane/assistant/v1/routine_pb.ts';
import {
  CreateSkillRequestSchema,
  InstallSkillRequestSchema,
  ListSkillLibraryResponseSchema,
  ListSkillsResponseSchema,
  SkillSchema,
  UpdateSkillRequestSchema,
} from '#schema/vorlane/assistant/v1/skill_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import {
  mapLibrarySkill,
  mapMemory,
  mapRoutine,
  mapRoutineRun,
  mapSkill,
  type RoutineInput,
  routineToWire,
  type SkillInput,
} from './records.ts';

export const listRoutines = () =>
  apiCall('GET', '/assistant/routines', {
    reply: ListRoutinesResponseSchema,
    // Unwraps the list from its response message, because the store keeps a plain array.
    read: ({ routines }) => routines.map(mapRoutine),
  });

/**
 * Repeating this after a lost response could create a second routine. `OwnEditor` therefore looks
 * for an item with the content it sent before it creates again.
 */
export const createRoutine = (input: RoutineInput) =>
  apiCall('POST', '/assistant/routines', {
    body: messageBody(CreateRoutineRequestSchema, { routine: routineToWire(input) }),
    reply: RoutineSchema,
    read: mapRoutine,
  });

/**
 * Sends no version, so the service can't notice that the routine has changed in the meantime.
 * Compare with the newest routine before calling this, as `OwnEditor` does.
 */
export const updateRoutine = (routineId: string, input: RoutineInput) =>
  apiCall('PUT', path`/assistant/routines/${routineId}`, {
    body: messageBody(UpdateRoutineRequestSchema, { routineId, routine: routineToWire(input) }),
    reply: RoutineSchema,
    read: mapRoutine,
  });

/**
 * Yields no routine, so the store has to remove its copy by id.
 */
export const deleteRoutine = (routineId: string) =>
  apiCall('DELETE', path`/assistant/routines/${routineId}`);

/**
 * Sends the wanted state instead of a toggle, so a repeated request asks for the same result.
 */
export const setRoutineEnabled = (routineId: string, enabled: boolean) =>
  apiCall('POST', path`/assistant/routines/${routineId}:setEnabled`, {
    body: messageBody(SetRoutineEnabledRequestSchema, { routineId, enabled }),
    reply: RoutineSchema,
    read: mapRoutine,
  });

/**
 * Returns the run, not the routine, so the result is nothing to pass to `putRoutine`.
 */
export const runRoutine = (routineId: string) =>
  apiCall('POST', path`/assistant/routines/${routineId}:run`, {
    body: messageBody(RunRoutineRequestSchema, { routineId }),
    reply: RoutineRunSchema,
    read: mapRoutineRun,
  });

export const listRoutineRuns = (routineId: string) =>
  apiCall('GET', path`/assistant/routines/${routineId}/runs`, {
    reply: ListRoutineRunsResponseSchema,
    read: ({ runs }) => runs.map(mapRoutineRun),
  });

export const listSkills = () =>
  apiCall('GET', '/assistant/skills', {
    reply: ListSkillsResponseSchema,
    read: ({ skills }) => skills.map(mapSkill),
  });

/**
 * Picks the four fields by name, so other properties of the object passed in are not sent. A new
 * field of the form has to be added here and in `updateSkill`.
 */
export const createSkill = ({ name, title, description, instructions }: SkillInput) =>
  apiCall('POST', '/assistant/skills', {
    body: messageBody(CreateSkillRequestSchema, {
      skill: { name, title, description, instructions },
    }),
    reply: SkillSchema,
    read: mapSkill,
  });

/**
 * The id travels in both the path and the body. As with routines, no version is sent to reveal a
 * change by somebody else.
 */
export const updateSkill = (
  skillId: string,
  { name, title, description, instructions }: SkillInput,
) =>
  apiCall('PUT', path`/assistant/skills/${skillId}`, {
    body: messageBody(UpdateSkillRequestSchema, {
      skillId,
      skill: { name, title, description, instructions },
    }),
    reply: SkillSchema,
    read: mapSkill,
  });

export const deleteSkill = (skillId: string) =>
  apiCall('DELETE', path`/assistant/skills/${skillId}`);

/**
 * Entries of the library have a mapper of their own, because they are offers with an `installed`
 * mark and not the user's skills.
 */
export const listSkillLibrary = () =>
  apiCall('GET', '/assistant/skill-library', {
    reply: ListSkillLibraryResponseSchema,
    read: ({ skills }) => skills.map(mapLibrarySkill),
  });

/**
 * Takes the id of a library entry but returns the user's new skill, which has its own `skill_id`.
 * Passing it to `putSkill` also marks the library entry as installed.
 */
export const installSkill = (libraryId: string) =>
  apiCall('POST', path`/assistant/skill-library/${libraryId}:install`, {
    body: messageBody(InstallSkillRequestSchema, { libraryId }),
    reply: SkillSchema,
    read: mapSkill,
  });

// All requests about the memory return the whole memory. A request with an outdated version fails.

export const getAssistantMemory = () =>
  apiCall('GET', '/assistant/memory', { reply: MemorySchema, read: mapMemory });

/**
 * `version` belongs to the memory that the user was shown. Two changes in a row can't rely on the
 * same one: if the first produces a newer version, the second fails with the old.
 */
export const setAssistantMemoryEnabled = (version: string, enabled: boolean) =>
  apiCall('POST', '/assistant/memory:setEnabled', {
    body: messageBody(SetMemoryEnabledRequestSchema, { version, enabled }),
    reply: MemorySchema,
    read: mapMemory,
  });

/** Changes an entry, or adds a new one if `entryId` is undefined. */
export const saveAssistantMemoryEntry = (version: string, text: string, entryId?: string) =>
  apiCall('POST', '/assistant/memory/entries', {
    body: messageBody(SaveMemoryEntryRequestSchema, { version, text, entryId }),
    reply: MemorySchema,
    read: mapMemory,
  });

/**
 * Unlike the other deletions, this one has a body, which carries the version, and returns what
 * remains.
 */
export const deleteAssistantMemoryEntry = (version: string, entryId: string) =>
  apiCall('DELETE', path`/assistant/memory/entries/${entryId}`, {
    body: messageBody(DeleteMemoryEntryRequestSchema, { version, entryId }),
    reply: MemorySchema,
    read: mapMemory,
  });
