/*
 * Turns actions of the user into typed events for statistics. Each exported function builds an
 * observation, directly or through another one here, and `record` wraps it with a context and puts
 * it into the outbox. The callers get no result and don't wait for the request, because the outbox
 * sends in the background and keeps events whose sending failed.
 */
import { isId } from '#base/isId.ts';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import {
  ConflictResolution,
  ContentAction,
  ContentActionOutcome,
  ContentFormat,
  ProfileAction,
  ShareChannel,
  SuggestionDisposition,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { behaviorCodeOf, normalizedCode } from './behaviorCode.ts';
import {
  behaviorEvent,
  type BehaviorResourceKind,
  behaviorResource,
  editSessionUntilNow,
  type Observation,
  spanOf,
} from './behaviorEvents.ts';
import { keepBehaviorEvent } from './behaviorOutbox.ts';
import type { BehaviorEditSession } from './editSession.ts';

/**
 * In milliseconds: 7 × 86,400,000. Longer spans are cut to this, so an edit session that was open
 * for ten days is recorded with a duration of seven, though its start stays the real one.
 */
const sevenDays = 604_800_000;

/**
 * Each call creates a new event id and time, so recording the same action twice gives two events.
 */
const record = (observation: Observation): void => keepBehaviorEvent(behaviorEvent(observation));

/** Records that an edit was refused because the item had changed since it was loaded. */
export function recordEtagConflict(
  session: BehaviorEditSession,
  resource: {
    /**
     * Only kinds that `behaviorResource` can map are allowed here.
     */
    type: Extract<
      BehaviorResourceKind,
      'moment' | 'document' | 'goal' | 'relation' | 'hotword' | 'todo'
    >;
    id: string | number;
  },
  expectedEtag: string,
  observedEtag: string,
  resolution: WordOf<typeof ConflictResolution> = 'abandoned',
): void {
  // Without two different etags there is no conflict to record.
  if (!expectedEtag || !observedEtag || expectedEtag === observedEtag) return;
  record({
    case: 'etagConflict',
    value: {
      editSession: editSessionUntilNow(session.id, session.startedAt, sevenDays),
      resource: behaviorResource(resource.type, resource.id),
      expectedEtag,
      observedEtag,
      resolution: enumValue(ConflictResolution, resolution),
    },
  });
}

const shareChannels = {
  copy: ShareChannel.COPY_LINK,
  system: ShareChannel.SYSTEM_SHARE_SHEET,
  wechat: ShareChannel.WECHAT,
};

export function recordMomentShared(momentId: number, channel: keyof typeof shareChannels): void {
  // Checked before `BigInt`, which would throw on a number such as 1.5 and so disturb the action
  // that is being recorded.
  if (!isId(momentId)) return;
  record({
    case: 'momentShared',
    value: { momentId: BigInt(momentId), channel: shareChannels[channel] },
  });
}

/**
 * The code is kept only for the outcome "failed", where an empty one becomes "client_error". With
 * another outcome, a passed code is dropped.
 */
export function recordContentAction(
  momentId: number,
  action: WordOf<typeof ContentAction>,
  format: WordOf<typeof ContentFormat>,
  outcome: WordOf<typeof ContentActionOutcome>,
  code = '',
): void {
  if (!isId(momentId)) return;
  record({
    case: 'contentAction',
    value: {
      momentId: BigInt(momentId),
      action: enumValue(ContentAction, action),
      format: enumValue(ContentFormat, format),
      outcome: enumValue(ContentActionOutcome, outcome),
      errorCode: outcome === 'failed' ? normalizedCode(code) : '',
    },
  });
}

/** Records a failed action, unless the user has cancelled it. */
export function recordContentFailure(
  momentId: number,
  action: WordOf<typeof ContentAction>,
  format: WordOf<typeof ContentFormat>,
  failure: unknown,
): void {
  // A cancelled action is the user's choice and would distort the failure statistics.
  if (isAbortError(failure)) return;
  recordContentAction(momentId, action, format, 'failed', behaviorCodeOf(failure));
}

export const recordProfileAction = (action: WordOf<typeof ProfileAction>): void =>
  record({
    case: 'profileAction',
    value: { action: enumValue(ProfileAction, action) },
  });

/**
 * Removing a favorite is recorded too, as the same reaction with the value false.
 */
export const recordSummaryFavorite = (momentId: number, favorited: boolean): void =>
  record({
    case: 'summaryReaction',
    value: {
      resource: behaviorResource('moment', momentId),
      reaction: { case: 'favorited', value: favorited },
    },
  });

/** Records how long the user looked at a suggestion before the decision. */
export const recordSuggestionDwell = (
  suggestionId: string,
  disposition: WordOf<typeof SuggestionDisposition>,
  dwellMs = 0,
): void =>
  record({
    case: 'suggestionDwell',
    value: {
      suggestionId,
      disposition: enumValue(SuggestionDisposition, disposition),
      dwellMs: spanOf(dwellMs, sevenDays),
    },
  });
