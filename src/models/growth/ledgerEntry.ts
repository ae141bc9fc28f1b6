/*
 * Turns a ledger entry from the server into a plain record, with checked numbers, a word for the
 * source and ISO times. An empty task ID or user ID becomes undefined.
 */
import { enumWord } from '#schema/readers/enumWords.ts';
import { type GrowthLedgerEntry, GrowthLedgerSource } from '#schema/vorlane/growth/v1/ledger_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Reads a change of a user's points. */
export const mapGrowthLedgerEntry = (entry: GrowthLedgerEntry) => ({
  entry_id: entry.entryId,
  xp_delta: toSafeInteger(entry.xpDelta, 'XP delta'),
  total_xp: toSafeInteger(entry.totalXp, 'total XP'),
  source: enumWord(GrowthLedgerSource, entry.source),
  task_id: entry.taskId || undefined,
  event_id: entry.eventId,
  program_id: entry.programId,
  program_version: toSafeInteger(entry.programVersion, 'program version'),
  adjustment: entry.adjustment,
  created_at: timestampToIso(entry.createdAt),
  user_id: entry.userId ? toSafeInteger(entry.userId, 'user ID') : undefined,
});

/**
 * The mapper sets neither of the extra fields, so they are undefined on an entry that comes
 * straight from it.
 */
export type GrowthLedgerEntryRecord = ReturnType<typeof mapGrowthLedgerEntry> & {
  /** The points before the multiplier was applied. */
  base_xp_delta?: number;
  /**
   * In basis points, 10,000 is a factor of 1, and 15,000 is a factor of 1.5.
   */
  experience_multiplier_basis_points?: number;
};
