import {
  ConflictResolution,
  ContentAction,
  ContentActionOutcome,
  ContentFormat,
  ProfileAction,
  RecordUserBehaviorRequestSchema,
  ShareChannel,
  SuggestionDisposition,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { messageBody } from '#transport/http/apiCall.ts';
import { errorCode, errorStatus, isAbortError } from '#transport/http/errors.ts';
import { randomUuid } from '#transport/http/random.ts';
import {
  type BehaviorResourceKind,
  behaviorResource,
  editSessionUntilNow,
  newBehaviorEventContext,
  type Observation,
  spanOf,
} from './behaviorEvents.ts';
import { keepBehaviorEvent } from './behaviorOutbox.ts';

const sevenDays = 604_800_000;

/** An edit that has begun. `startedAt` is in milliseconds since the epoch. */
export interface BehaviorEditSession {
  id: string;
  startedAt: number;
}

const record = (observation: Observation): void =>
  keepBehaviorEvent(
    messageBody(RecordUserBehaviorRequestSchema, {
      context: newBehaviorEventContext(),
      observation,
    }),
  );

const isMomentId = (id: number): boolean => Number.isSafeInteger(id) && id > 0;

export const beginEditSession = (): BehaviorEditSession => ({
  id: randomUuid(),
  startedAt: Date.now(),
});

/** An edit met a newer version of what it changed. */
export function recordEtagConflict(
  session: BehaviorEditSession,
  resource: {
    type: Extract<
      BehaviorResourceKind,
      'moment' | 'document' | 'goal' | 'relation' | 'hotword' | 'todo'
    >;
    id: string | number;
  },
  expectedEtag: string,
  observedEtag: string,
  resolution: 'retried' | 'abandoned' = 'abandoned',
): void {
  if (!expectedEtag || !observedEtag || expectedEtag === observedEtag) return;
  record({
    case: 'etagConflict',
    value: {
      editSession: editSessionUntilNow(session.id, session.startedAt, sevenDays),
      resource: behaviorResource(resource.type, resource.id),
      expectedEtag,
      observedEtag,
      resolution:
        resolution === 'retried' ? ConflictResolution.RETRIED : ConflictResolution.ABANDONED,
    },
  });
}

const shareChannels = {
  copy: ShareChannel.COPY_LINK,
  system: ShareChannel.SYSTEM_SHARE_SHEET,
  wechat: ShareChannel.WECHAT,
};

export function recordMomentShared(momentId: number, channel: keyof typeof shareChannels): void {
  if (!isMomentId(momentId)) return;
  record({
    case: 'momentShared',
    value: { momentId: BigInt(momentId), channel: shareChannels[channel] },
  });
}

const contentFormats = {
  long_image: ContentFormat.LONG_IMAGE,
  docx: ContentFormat.DOCX,
  pdf: ContentFormat.PDF,
  link: ContentFormat.LINK,
};

const normalizedCode = (code: string): string =>
  code
    .trim()
    .toLowerCase()
    .replaceAll(/[^a-z0-9_]+/g, '_')
    .replaceAll(/^_+|_+$/g, '')
    .slice(0, 64) || 'client_error';

export function recordContentAction(
  momentId: number,
  action: 'export' | 'share',
  format: keyof typeof contentFormats,
  outcome: 'succeeded' | 'failed',
  code = '',
): void {
  if (!isMomentId(momentId)) return;
  const hasFailed = outcome === 'failed';
  record({
    case: 'contentAction',
    value: {
      momentId: BigInt(momentId),
      action: action === 'export' ? ContentAction.EXPORT : ContentAction.SHARE,
      format: contentFormats[format],
      outcome: hasFailed ? ContentActionOutcome.FAILED : ContentActionOutcome.SUCCEEDED,
      errorCode: hasFailed ? normalizedCode(code) : '',
    },
  });
}

const codesOfStatus: Record<number, string> = {
  400: 'bad_request',
  401: 'unauthorized',
  404: 'not_found',
  409: 'failed_precondition',
  412: 'failed_precondition',
  429: 'rate_limited',
};

const codesOfClient: Record<string, string> = {
  ERR_NETWORK: 'network',
  ECONNABORTED: 'network',
  ETIMEDOUT: 'network',
  ERR_BAD_RESPONSE: 'invalid_response',
};

function behaviorCodeOf(failure: unknown): string {
  const { behaviorCode, code, message } = (failure ?? {}) as Record<string, unknown>;
  return (
    errorCode(failure) ||
    (typeof behaviorCode === 'string' && behaviorCode) ||
    codesOfStatus[errorStatus(failure) ?? 0] ||
    codesOfClient[String(code)] ||
    (/network error|failed to fetch|network request failed/i.test(String(message)) && 'network') ||
    'client_error'
  );
}

/** The same for an action that failed; one that the user broke off is no failure. */
export function recordContentFailure(
  momentId: number,
  action: 'export' | 'share',
  format: keyof typeof contentFormats,
  failure: unknown,
): void {
  if (isAbortError(failure)) return;
  recordContentAction(momentId, action, format, 'failed', behaviorCodeOf(failure));
}

export const recordProfileAction = (action: 'viewed' | 'shared'): void =>
  record({
    case: 'profileAction',
    value: { action: action === 'viewed' ? ProfileAction.VIEWED : ProfileAction.SHARED },
  });

export const recordSummaryFavorite = (momentId: number, favorited: boolean): void =>
  record({
    case: 'summaryReaction',
    value: {
      resource: behaviorResource('moment', momentId),
      reaction: { case: 'favorited', value: favorited },
    },
  });

/** How long the user looked at a suggestion before deciding. */
export const recordSuggestionDwell = (
  suggestionId: string,
  disposition: 'accepted' | 'dismissed',
  dwellMs = 0,
): void =>
  record({
    case: 'suggestionDwell',
    value: {
      suggestionId,
      disposition:
        disposition === 'accepted'
          ? SuggestionDisposition.ACCEPTED
          : SuggestionDisposition.DISMISSED,
      dwellMs: spanOf(dwellMs, sevenDays),
    },
  });
