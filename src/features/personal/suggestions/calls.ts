/*
 * Loads suggestions, asks the service to look for new ones, and reads the position from which the
 * event stream can start. Listing and refreshing send their suggestions through the same mapper,
 * so both give the same form. The filter is built as a request message first and then turned into
 * query parameters, which keeps its names and values in line with the schema.
 */
import type { Query } from '#base/query.ts';
import { type PageWanted, pageQuery } from '#features/personal/pageQuery.ts';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { create, toJson } from '#schema/runtime.ts';
import { SuggestionEventCursorSchema } from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import {
  HotwordSuggestionSource,
  ListSuggestionsRequestSchema,
  ListSuggestionsResponseSchema,
  RefreshSuggestionsRequestSchema,
  RefreshSuggestionsResponseSchema,
  SuggestionKind as SuggestionKindEnum,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings } from '#transport/failures/errorDetail.ts';
import { mapSuggestion, type SuggestionKind } from './suggestion.ts';

interface SuggestionFilter extends PageWanted {
  kind?: SuggestionKind;
  moment_id?: number;
  hotword_source?: WordOf<typeof HotwordSuggestionSource>;
}

/**
 * `moment_id` defaults to 0 because `BigInt(undefined)` throws. The remaining fields of the filter
 * are the wanted page, which `pageQuery` turns into parameters of its own.
 */
function filterQuery({ kind, moment_id = 0, hotword_source, ...page }: SuggestionFilter): Query {
  const filter = create(ListSuggestionsRequestSchema, {
    kind: enumValue(SuggestionKindEnum, kind),
    momentId: BigInt(moment_id),
    hotwordSource: enumValue(HotwordSuggestionSource, hotword_source),
  });
  // The page parameters are spread last, so they win if both parts contain the same name.
  return {
    ...toJson(ListSuggestionsRequestSchema, filter, { fieldNames: true }),
    ...pageQuery(page),
  };
}

/**
 * Repeats the same parameter for each id: the ids `a` and `b` give two `suggestion_ids` pairs. An
 * object could hold the name only once, hence the list of pairs.
 */
const idsQuery = (ids: readonly string[]): Query =>
  ids.map((id) => ['suggestion_ids', id] as const);

/**
 * Loads a page of suggestions that match the filter. If ids are given, loads exactly these suggestions and ignores the
 * filter.
 */
export const listSuggestions = ({
  suggestion_ids: ids = [],
  ...filter
}: SuggestionFilter & { suggestion_ids?: readonly string[] } = {}) =>
  apiCall('GET', '/suggestions', {
    query: ids.length > 0 ? idsQuery(ids) : filterQuery(filter),
    reply: ListSuggestionsResponseSchema,
    // A request by ids asks for a fixed set, so the page information of the reply is dropped and
    // callers get no further page from it.
    read: ({ suggestions, pageInfo }) =>
      toCursorPage(suggestions.map(mapSuggestion), ids.length > 0 ? undefined : pageInfo),
  });

/** Returns the sequence number of the newest event, from which the event stream can start. */
export const getSuggestionEventCursor = () =>
  apiCall('GET', '/suggestions/events/cursor', {
    shared: true,
    reply: SuggestionEventCursorSchema,
    read: ({ latestSequence }) => latestSequence,
  });

/** Has the service look for new suggestions of the given kinds, or of all kinds if none are given. */
export const refreshSuggestions = (kinds: readonly SuggestionKind[] = []) =>
  apiCall('POST', '/suggestions:refresh', {
    body: messageBody(RefreshSuggestionsRequestSchema, {
      kinds: kinds.map((kind) => enumValue(SuggestionKindEnum, kind)),
    }),
    reply: RefreshSuggestionsResponseSchema,
    // Besides the suggestions, the result has the time of the refresh as ISO text and the warnings
    // that came with the reply.
    read: ({ suggestions, refreshedAt, warnings }) => ({
      suggestions: suggestions.map(mapSuggestion),
      refreshed_at: timestampToIso(refreshedAt),
      warnings: mapServiceWarnings(warnings),
    }),
  });
