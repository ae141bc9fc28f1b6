import {
  type SuggestionEvent,
  SuggestionEventSchema,
  SuggestionEventsRequestSchema,
} from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import { isHttpError, isInternalError, isRetryableError } from '#transport/failures/errors.ts';
import { followStream, StreamDisconnected } from '#transport/streams/resumableStream.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** What has changed among the suggestions. */
export interface SuggestionChange {
  /** New ones and changed ones. */
  suggestionIds: readonly string[];
  removedSuggestionIds: readonly string[];
}

interface SuggestionEvents {
  afterSequence: bigint;
  signal: AbortSignal;
  /** Takes one change after the other. A lost connection there brings the change again. */
  onChange: (change: SuggestionChange) => Promise<void>;
}

/** Follows what changes among the suggestions until the signal stops it. */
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
        // What is refused or cannot be read now cannot be read later either, and must not hold back what follows.
        reportUnexpectedError(failure);
      }
    },
  });
