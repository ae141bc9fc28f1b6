/*
 * Builds the one fixed growth programme from the sample data, adding its id, version, published
 * status and time zone, with a start at midnight in that zone.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { GrowthProgramSchema, GrowthProgramStatus } from '#schema/vorlane/growth/v1/program_pb.ts';
import { sampleProgram } from '../sample/growth.ts';

const start = timestampFromDate(new Date('2026-01-01T00:00:00+08:00'));

/** The growth programme of all users. */
export const program = create(GrowthProgramSchema, {
  ...sampleProgram,
  programId: 'growth',
  version: 1n,
  status: GrowthProgramStatus.PUBLISHED,
  timezone: 'Asia/Shanghai',
  effectiveAt: start,
  createdAt: start,
  updatedAt: start,
});
