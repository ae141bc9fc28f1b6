import { timestampNow } from '@bufbuild/protobuf/wkt';
import { SuggestionEventCursorSchema } from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import {
  ListSuggestionsResponseSchema,
  RefreshSuggestionsResponseSchema,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { Family } from '../ground/calls.ts';
import { reply } from '../ground/messages.ts';

/** Nothing here reads conversations for hints, so there never is a suggestion. */
export const suggestions: Family = () => ({
  calls: [
    ['GET', '/suggestions', 'user', () => reply(ListSuggestionsResponseSchema)],
    ['GET', '/suggestions/events/cursor', 'user', () => reply(SuggestionEventCursorSchema)],
    [
      'POST',
      '/suggestions:refresh',
      'user',
      () => reply(RefreshSuggestionsResponseSchema, { refreshedAt: timestampNow() }),
    ],
  ],
  streams: [['/ws/suggestions/events', 'vorlane.v1.suggestion-events', 'user', () => undefined]],
});
