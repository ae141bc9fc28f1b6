/*
 * Combines the stored growth programmes with a built-in one and picks the one in force. The choice
 * depends on the growth clock, so moving the clock can change the result.
 */
import { timestampDate, timestampFromDate } from '@bufbuild/protobuf/wkt';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import {
  GrowthProgramSchema,
  GrowthProgramStatus,
  type GrowthProgram,
} from '#schema/vorlane/growth/v1/program_pb.ts';
import { sampleProgram } from '../sample/growth.ts';
import type { Store } from '../store.ts';
import { growthNow } from './days.ts';

/** Growth programmes that administrators have created or changed. */
export const programsOf = ({ state }: Store) =>
  state.table<GrowthProgram>('growth_program', {
    toJson: (program) => toJson(GrowthProgramSchema, program),
    fromJson: (json) => fromJson(GrowthProgramSchema, json, { lenient: true }),
  });

const start = timestampFromDate(new Date('2026-01-01T00:00:00+08:00'));
const first = create(GrowthProgramSchema, {
  ...sampleProgram,
  programId: 'growth',
  version: 1n,
  status: GrowthProgramStatus.PUBLISHED,
  timezone: 'Asia/Shanghai',
  effectiveAt: start,
  createdAt: start,
  updatedAt: start,
});

/** Returns all growth programmes, including the built-in one. */
export function allPrograms(store: Store): GrowthProgram[] {
  const stored = programsOf(store).all();
  // A stored programme with the built-in id replaces the built-in one, so the list never holds
  // both.
  const isChanged = stored.some(({ programId }) => programId === first.programId);
  return isChanged ? stored : [first, ...stored];
}

/** Returns the growth programme in force: the published one that started last. */
export function currentProgram(store: Store, programs = allPrograms(store)): GrowthProgram {
  const now = growthNow(store);
  // A programme without a start time counts as having begun long ago.
  const begins = ({ effectiveAt }: GrowthProgram) =>
    effectiveAt ? timestampDate(effectiveAt).getTime() : 0;
  const begun = programs.filter(
    (program) =>
      program.status === GrowthProgramStatus.PUBLISHED && begins(program) <= now.getTime(),
  );
  // The sort keeps the order of equal start times, so the later one in the list wins a tie. If
  // none has begun, the built-in programme applies.
  return begun.toSorted((one, other) => begins(one) - begins(other)).at(-1) ?? first;
}
