/*
 * Serves calls that list, refresh, accept and dismiss suggestions, and streams their change events
 * over a WebSocket. Listing, refreshing and asking for the cursor first let the reader catch up
 * with changed conversations. Accepting creates what was suggested and then closes the suggestion,
 * while dismissing only closes it. All of them work on one book, whose log feeds the stream: a
 * client can take the latest number from the cursor call and follow from there.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { WebSocket } from 'ws';
import { create } from '#schema/runtime.ts';
import {
  AcceptedSuggestionSchema,
  AcceptSuggestionsRequestSchema,
  AcceptSuggestionsResponseSchema,
  DismissSuggestionsRequestSchema,
  DismissSuggestionsResponseSchema,
  type AcceptSuggestionItem,
  SuggestionSkipReason,
} from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import {
  SuggestionEventCursorSchema,
  SuggestionEventSchema,
  SuggestionEventsRequestSchema,
} from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import {
  ListSuggestionsRequestSchema,
  ListSuggestionsResponseSchema,
  RefreshSuggestionsRequestSchema,
  RefreshSuggestionsResponseSchema,
  type Suggestion,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { Controller } from '../../controller.ts';
import { read, reply } from '../../core/messages.ts';
import type { ApiRequest } from '../../core/routeTypes.ts';
import { leaving, onSocketMessage, sendSocketMessage } from '../../core/socketMessages.ts';
import { createFromSuggestion } from './acceptSuggestion.ts';
import { acceptVoice } from './acceptVoice.ts';
import { ConversationReader } from './conversationReader.ts';
import { decisionReasonOf } from './decisions.ts';
import { SuggestionBook } from './suggestionBook.ts';

/** Returns the number in a suggestion's id. Later suggestions have higher numbers. */
const numberOf = ({ suggestionId }: Suggestion) => Number(suggestionId.split('-').at(-1));

type Outcome = MessageInitShape<typeof AcceptSuggestionsResponseSchema>;

/**
 * Handles requests for suggestions. From what was said in conversations, the service suggests people, to-dos,
 * appointments and the like.
 */
export const suggestions: Controller = (context) => {
  // The reader and the handlers must share this book. Its log wakes followers through an emitter
  // in memory, so events added through a second book would not wake them.
  const book = new SuggestionBook(context);
  const reader = new ConversationReader(context, book);

  async function list(call: ApiRequest) {
    const request = read(ListSuggestionsRequestSchema, call);
    const { suggestionIds, kind, momentId, hotwordSource, page } = request;
    await reader.readChanged(call.uid);
    if (suggestionIds.length > 0) {
      // Named suggestions come back newest first, not in the order of the request, and the other
      // filters and the page are ignored. Closed or already answered ones are missing.
      const named = await book.findAll(call.uid, (each) =>
        suggestionIds.includes(each.suggestionId),
      );
      return reply(ListSuggestionsResponseSchema, { suggestions: named });
    }
    // The page token is the number of a suggestion and not its position. Positions change when the user decides on
    // suggestions.
    const before = Number(page?.pageToken) || Infinity;
    const limit = page?.limit || 20;
    // Asks for one more than fits, to learn whether another page exists. With a limit of 20 and
    // open suggestions 1 to 50, it finds 50 down to 30, shows 50 to 31 and returns the token 31.
    // The next call takes only numbers below 31.
    const found = await book.findAll(
      call.uid,
      (each) =>
        numberOf(each) < before &&
        (!kind || each.kind === kind) &&
        (!momentId || each.evidence.some(({ externalId }) => externalId === String(momentId))) &&
        (!hotwordSource ||
          (each.payload.case === 'hotword' && each.payload.value.sources.includes(hotwordSource))),
      limit + 1,
    );
    const shown = found.slice(0, limit);
    const hasMore = shown.length < found.length;
    return reply(ListSuggestionsResponseSchema, {
      suggestions: shown,
      pageInfo: { hasMore, nextPageToken: hasMore ? String(numberOf(shown.at(-1)!)) : '' },
    });
  }

  async function refresh(call: ApiRequest) {
    const { kinds } = read(RefreshSuggestionsRequestSchema, call);
    await reader.readChanged(call.uid);
    const found = await book.findAll(
      call.uid,
      ({ kind }) => kinds.length === 0 || kinds.includes(kind),
    );
    return reply(RefreshSuggestionsResponseSchema, {
      suggestions: found,
      refreshedAt: timestampNow(),
    });
  }

  // Carries out a suggestion but leaves closing it to `acceptOne`. A voiceprint may yield a job
  // instead of a finished result. The caller treats a return value with neither as a missing
  // resource.
  async function make(
    uid: number,
    suggestion: Suggestion,
    item: AcceptSuggestionItem,
  ): ReturnType<typeof acceptVoice> {
    const { payload, suggestionId } = suggestion;
    if (payload.case === 'voiceprint') return acceptVoice(context, uid, payload.value, item);
    const created = createFromSuggestion(context, uid, suggestion, item);
    return { accepted: created && create(AcceptedSuggestionSchema, { suggestionId, created }) };
  }

  // Accepts one suggestion and puts its outcome into exactly one of the three lists. Expected
  // obstacles are returned as skipped, so that the remaining items are still handled.
  async function acceptOne(call: ApiRequest, item: AcceptSuggestionItem): Promise<Outcome> {
    const { suggestionId } = item;
    const skipped = (reason: SuggestionSkipReason) => ({ skipped: [{ suggestionId, reason }] });
    const suggestion = book.find(call.uid, suggestionId);
    if (!suggestion) return skipped(decisionReasonOf(context.state, suggestionId));
    // The client must name the current etag, so that the user doesn't accept content that has
    // changed since they saw it.
    if (suggestion.etag !== item.expectedEtag) return skipped(SuggestionSkipReason.STALE_ETAG);
    // Check this before creating anything, or the user would get a duplicate. The suggestion is
    // closed as accepted, although the reply gives the existing resource as the reason.
    if (book.alreadyExists(call.uid, suggestion)) {
      book.close(call.uid, [suggestionId], SuggestionSkipReason.ALREADY_ACCEPTED);
      return skipped(SuggestionSkipReason.RESOURCE_EXISTS);
    }
    const { accepted, voiceprintJob } = await make(call.uid, suggestion, item);
    if (!accepted && !voiceprintJob) {
      // The person who should get another name was deleted, so delete the suggestion, too. Other suggestions stay,
      // because a missing person may still be added.
      if (suggestion.targetResourceId) book.withdraw(call.uid, suggestionId);
      return skipped(SuggestionSkipReason.RESOURCE_MISSING);
    }
    // Close only after `make` has succeeded. Closing deletes the suggestion, so an earlier call
    // would lose it if `make` threw. A pending job closes it as well.
    book.close(call.uid, [suggestionId], SuggestionSkipReason.ALREADY_ACCEPTED);
    return accepted ? { accepted: [accepted] } : { pending: [{ suggestionId, voiceprintJob }] };
  }

  async function accept(call: ApiRequest) {
    const { items } = read(AcceptSuggestionsRequestSchema, call);
    const outcomes = [];
    // Items run one after the other, so an id that is listed twice is accepted once: the second
    // time, `find` no longer returns it.
    for (const item of items) outcomes.push(await acceptOne(call, item));
    return reply(AcceptSuggestionsResponseSchema, {
      accepted: outcomes.flatMap(({ accepted = [] }) => accepted),
      skipped: outcomes.flatMap(({ skipped = [] }) => skipped),
      pending: outcomes.flatMap(({ pending = [] }) => pending),
    });
  }

  // Returns only the ids that were still open, so unknown or already decided ones are missing from
  // the reply.
  function dismiss(call: ApiRequest) {
    const { suggestionIds } = read(DismissSuggestionsRequestSchema, call);
    return reply(DismissSuggestionsResponseSchema, {
      dismissedSuggestionIds: book.close(call.uid, suggestionIds, SuggestionSkipReason.DISMISSED),
    });
  }

  async function cursor({ uid }: ApiRequest) {
    // Search the old conversations first, so that their suggestions don't arrive as new events.
    await reader.readChanged(uid);
    return reply(SuggestionEventCursorSchema, { latestSequence: BigInt(book.log.latest(uid)) });
  }

  // Sends stored events after the client's number first, then new ones as they arrive. A client
  // that sends 12 gets event 13 next.
  const followSuggestions = (socket: WebSocket, { uid }: ApiRequest) =>
    onSocketMessage(socket, SuggestionEventsRequestSchema, async ({ afterSequence }) => {
      for await (const event of book.log.follow(uid, Number(afterSequence), leaving(socket)))
        sendSocketMessage(socket, SuggestionEventSchema, event);
    });

  return {
    calls: [
      ['GET', '/suggestions', 'user', list],
      ['GET', '/suggestions/events/cursor', 'user', cursor],
      ['POST', '/suggestions:refresh', 'user', refresh],
      ['POST', '/suggestions:accept', 'user', accept],
      ['POST', '/suggestions:dismiss', 'user', dismiss],
    ],
    streams: [
      ['/ws/suggestions/events', 'vorlane.v1.suggestion-events', 'user', followSuggestions],
    ],
  };
};
