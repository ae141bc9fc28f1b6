import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import {
  type SuggestionEvent,
  SuggestionEventSchema,
  SuggestionEventsRequestSchema,
} from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import { isHttpError, isInternalError, isRetryableError } from '#transport/failures/errors.ts';
import { followStream, StreamDisconnected } from '#transport/streams/resumableStream.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** A change of the list of suggestions. */
export interface SuggestionChange {
  /** Ids of new and changed suggestions. */
  suggestionIds: readonly string[];
  removedSuggestionIds: readonly string[];
}

interface SuggestionEvents {
  afterSequence: bigint;
  signal: AbortSignal;
  /** Handles a change. If the promise rejects because of a connection error, the same change is reported again. */
  onChange: (change: SuggestionChange) => Promise<void>;
}

/** Reports changes of suggestions until the signal aborts. */
export const followSuggestionEvents = ({
  afterSequence,
  signal,
  onChange,
}: SuggestionEvents): Promise<never> =>
  followStream<SuggestionEvent, never>({
    name: 'suggestion event stream',
    endless: true,
    signal,
    afterSequence,
    open: () => openStream('/ws/suggestions/events', streamSubprotocols.suggestionEvents),
    openingFrame: (after) =>
      toBinary(
        SuggestionEventsRequestSchema,
        create(SuggestionEventsRequestSchema, { afterSequence: after }),
      ),
    read: (frame) => fromBinary(SuggestionEventSchema, frame),
    sequenceOf: ({ sequence }) => sequence,
    async receive({ changed }) {
      if (!changed) return;
      try {
        await onChange(changed);
      } catch (failure) {
        if (isHttpError(failure) && (isRetryableError(failure) || isInternalError(failure)))
          throw new StreamDisconnected('suggestion event stream disconnected');
        // Other errors would happen again with each attempt, and would block all later changes. So report the error and
        // skip this change.
        reportUnexpectedError(failure);
      }
    },
  });
